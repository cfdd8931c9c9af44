#pragma once
// One castle of the map with all that it opens into: nodes by their tags, models by their ids. CollapsibleMod hands it out, and
// Release gives it back. A root that serves again has no models, but still its nodes and both versions of the child data.
#include <tsl/ordered_map.h>

#include "worldmap/objects/home/CollapsibleNode.h"

namespace ECS {
class ScenePrefabInfo;
}

namespace SlgGame::Collapsiable {

class CollapsibleStateMachine;
struct NodeConfig;

class CollapsibleRoot : public CollapsibleNode {
 public:
  static constexpr uint32_t MainNodeTag = CollapseModelTag::OuterMainBuilding;

  CollapsibleRoot();
  ~CollapsibleRoot() override;

  int64_t ObjId = 0;
  bool IsCentral = false;
  bool ForceExpand = false, DisableExpand = false;  // the hot-update half's
  // While locked, an open home raises the action, once for each zoom out, instead of folding.
  bool IsLockCollapsing = false, IsInvokedLockCollapsingAction = false;
  Action<> LockCollapsingAction;
  CollapsibleStateMachine* StateMachine = nullptr;  // only where it may expand

  void BindParent(host::GameObject* parent);
  void SetStateMachine(CollapsibleStateMachine* machine, eCollapsibleState initState);
  CollapsibleStateMachine* ReleaseStateMachine();
  eCollapsibleState CurrentState() const;
  void Release();
  void Dispose() {}

  CollapsibleNode* GetOrCreateNode(uint32_t tag, std::string_view name, bool initByConfig);
  CollapsibleNode* GetNode(uint32_t tag);
  void InitDefaultNode(bool skipOuterMainBuilding);
  void SetNodeVisible(uint32_t tag, bool visible);
  void SetNodeRenderVisible(uint32_t tag, bool visible);
  void SetNodeVisibleByPosition(uint32_t tag, bool visible);
  template <class T>
  void SetNodeComponentEnable(uint32_t tag, bool enable) {
    if (CollapsibleNode* node = GetNode(tag)) node->SetComponentEnable<T>(enable);
  }
  void SetNodeVisibleExclude(uint32_t excludeTag, bool visible);
  void SetNodeRenderVisibleExclude(uint32_t excludeTag, bool visible);
  void SetAllNodeVisible(bool visible) { SetNodeVisibleExclude(CollapseModelTag::None, visible); }
  void SetAllNodeRenderVisible(bool visible) { SetNodeRenderVisibleExclude(CollapseModelTag::None, visible); }
  void PlayAnimations(eCollapsibleAnimationState state, uint32_t tag);
  bool HasAnimationPlaying() const;  // of any castle

  // Ids start at 1.
  CollapsibleModel* GetOrCreateModel(int64_t objId, uint32_t parentNodeTag);
  CollapsibleModel* GetModel(int64_t objId) const;
  CollapsibleModel* ChangeModelObjId(int64_t oldId, int64_t newId, uint32_t /*parentNodeTag*/);
  CollapsibleModel* FindModel(const host::GameObject* go, bool includeChildren) const;
  void OnRemoveModel(int64_t objId) { _modelObjMap.erase(objId); }
  void OnRemoveModel(const CollapsibleModel& model);             // also one that was destroyed, and so has lost its id
  void ChangeColor(const host::Color& color, float saturation);  // also of later models
  // Appends each model that a sphere along the ray hits, once.
  void Raycast(const host::Ray& ray, float radius, float maxDistance, std::vector<CollapsibleModel*>& result) const;
  void Raycast(const host::Ray& ray, float radius, float maxDistance, std::vector<int64_t>& result) const;
  template <class T>
  void Raycast(const Vec3& origin, const Vec3& direction, float radius, float maxDistance, std::vector<T>& result) const {
    Raycast(host::Ray{origin, direction}, radius, maxDistance, result);
  }

  // Children are all nodes but the main one. The hot-update half makes their models, and sets both versions.
  uint32_t ChildDataVersion = 0, NewestChildDataVersion = 0;
  bool IsChildDataOk() const { return ChildDataVersion != 0 && ChildDataVersion == NewestChildDataVersion; }
  void RequestChildData();
  void LoadAllChildModel(LoadProgressGroup* progressGroup);
  bool IsAllChildModelLoaded() const;
  bool IsAnyModelAwaited() const;  // also the castle's own, which the hall grows out of; those that have failed aren't
  void SynWorldCastlePosition();
  std::string GetChildModelLoadInfoForDebug() const;
  std::string GetDebugString() const { return GetChildModelLoadInfoForDebug(); }

  // The morph between castle and home. The lerps do nothing unless InitFade has found hall, castle and wall.
  void InitFade(bool keepParam);
  void UpdateFade();
  // Each from 0, at home, to 1: the halls' size, the inner hall's place, the wall's width.
  void LerpFade(float t, float t1, float t2);
  void LerpAmbient(float t);
  void LerpGrassScale(float t);
  void LerpArmyScale(float t);
  void ResetOuterNode();
  void SetOuterNodeForceHide(bool hide);
  float InnerHallRadiusWithScale() const;

 private:
  // What is done to one may add others.
  template <class Do>
  void EachNodeBut(uint32_t tag, Do action) const {
    for (size_t i = 0; i < _nodeTagMap.size(); ++i)
      if (CollapsibleNode& node = *_nodeTagMap.nth(i)->second; node.Tag != tag) action(node);
  }
  host::Transform* FirstChild(uint32_t tag, const char* error);

  tsl::ordered_map<int64_t, std::shared_ptr<CollapsibleModel>> _modelObjMap;
  tsl::ordered_map<uint32_t, std::unique_ptr<CollapsibleNode>> _nodeTagMap;
  bool _changeColor = false, _isDefaultNodeInit = false;
  host::Color _color;
  float _saturation = CollapsibleModel::DefaultSaturation;

  bool mInitOK = false;
  Ref<host::Transform> mInnerHall, mOuterNode, mWallNode;
  Ref<ECS::ScenePrefabInfo> mWallPrefabInfo;
  Vec3 mOuterHallPos{0}, mInnerHallPos{0};
  Ref<CollapsibleModel> mInnerHallModel;
  float mInnerHallRadius = 0, mOuterHallInitScale = 1, mInvOutHallInitScale = 1;
};

}  // namespace SlgGame::Collapsiable
