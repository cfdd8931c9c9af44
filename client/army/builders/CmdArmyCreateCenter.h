#pragma once
// Like every builder, it gives a filled command to post, or none for an object that it doesn't serve.
#include "host/base/Math.h"

namespace host {
class Transform;
}
namespace ECS::Zarn {
struct CmdArmyCreate;
}

namespace SlgGame {

class MapAllianceTrap;
class MapArmy;
class MapBattleArmy;
class MapCommonMarch;
class MapMonster;
class MapObjBase;
class MapSceneMonster;
class MapSingle;

class CmdArmyCreateCenter {
 public:
  using Cmd = ::ECS::Zarn::CmdArmyCreate;
  static constexpr host::Vec3 CenterPos{700, 105, 700};
  static constexpr float CenterDistance = 756.25f;  // squared

  // By its kind.
  static Cmd* CreateArmyCmd(MapObjBase* mapObj, host::Transform* transform, float scaleRatio);
  // As one unit.
  static Cmd* CreateArmyCmd(MapSingle* mapSingle, host::Transform* transform, float scaleRatio);
  // With what each kind adds.
  static Cmd* CreateArmyCmd(MapArmy* mapArmy, host::Transform* transform, float scaleRatio);
  static Cmd* CreateArmyCmd(MapCommonMarch* march, host::Transform* transform, float scaleRatio);
  static Cmd* CreateArmyCmd(MapBattleArmy* battleArmy, host::Transform* transform, float scaleRatio);
  static Cmd* CreateArmyCmd(MapMonster* mapMonster, host::Transform* transform, float scaleRatio);
  static Cmd* CreateArmyCmd(MapAllianceTrap* trap, host::Transform* transform, float scaleRatio);
  static Cmd* CreateArmyCmd(MapSceneMonster* sceneMonster, host::Transform* transform, float scaleRatio);

  // What all that move have in common.
  static Cmd* CreateCmd(MapSingle* mapSingle, host::Transform* transform, float scaleRatio);
  static bool IsInCenter(const host::Vec3& pos) { return glm::dot(pos - CenterPos, pos - CenterPos) < CenterDistance; }
};

}  // namespace SlgGame
