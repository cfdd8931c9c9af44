#pragma once
#include <map>
#include <string>
#include <vector>

#include "worldmap/objects/home/animation/CollapsibleAnimation.h"
#include "worldmap/objects/home/eCollapsibleState.h"

namespace SlgGame::Collapsiable {

// Where the node of a tag stands, and how it and each of its models move.
struct NodeConfig {
  using Info = std::shared_ptr<const AnimationInfoBase>;

  NodeConfig(uint32_t tag, std::string name, const host::Vec3& localPosition, const host::Quat& localRotation, bool isWordPosition)
      : tag(tag),
        name(std::move(name)),
        localPosition(localPosition),
        isWordPosition(isWordPosition),
        localRotation(localRotation) {}
  void SetNodeAnimation(eCollapsibleAnimationState state, Info info) { nodeAnimationMap[state] = std::move(info); }
  void SetModelAnimation(eCollapsibleAnimationState state, Info info) { modelAnimationMap[state] = std::move(info); }

  uint32_t tag;
  std::string name;
  host::Vec3 localPosition;
  bool isWordPosition;
  host::Quat localRotation;
  std::map<eCollapsibleAnimationState, Info> nodeAnimationMap, modelAnimationMap;
};

struct CollapsibleHelper {
  // Seconds, and units a second.
  static float MinmumMoveDuration, MaxmumMoveDuration, NormalMoveSpeed;
  static float MinmumZoomDuration, MaxmumZoomDuration, NormalZoomingSpeed;
  static float WaitChildDataMaxTime, WaitChildModelLoadMaxTime;
  static float DefaultHomeGroundOffset;
  static eCollapsibleState StateAfterAllocFSM;
  static std::vector<NodeConfig> DefulatNodeConfigs;  // the hot-update half's

  static const NodeConfig* GetNodeConfig(uint32_t tag);
  static bool IsCanTrans(eCollapsibleState from, eCollapsibleState to);
  // A speed of 0 or less means the normal one. A zoom at another speed takes as long as it takes.
  static float CalcMovingTime(const host::Vec3& current, const host::Vec3& target, float speed);
  static float CalcZoomingTime(float current, float target, float speed);
  static float GetMinmumDist(bool canExpand);
};

}  // namespace SlgGame::Collapsiable
