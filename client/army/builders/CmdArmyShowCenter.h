/*
 * Offers show and hide commands for map objects, either by the runtime kind through the MapObjBase
 * overloads or directly for a known class.
 */
#pragma once

namespace host {
class Transform;
}
namespace ECS::Zarn {
struct CmdArmyShow;
}

namespace SlgGame {

class MapArmy;
class MapCommonMarch;
class MapObjBase;
class MapSingle;

class CmdArmyShowCenter {
 public:
  using Cmd = ::ECS::Zarn::CmdArmyShow;

  static Cmd* ShowArmyCmd(MapObjBase* obj, host::Transform* transform);
  static Cmd* HideArmyCmd(MapObjBase* obj, host::Transform* transform);
  static Cmd* ShowArmyCmd(MapSingle* obj, host::Transform* transform) { return CreateCmd(obj, true, transform); }
  static Cmd* HideArmyCmd(MapSingle* obj, host::Transform* transform) { return CreateCmd(obj, false, transform); }
  // With what each kind adds.
  static Cmd* ShowArmyCmd(MapArmy* obj, host::Transform* transform);
  static Cmd* HideArmyCmd(MapArmy* obj, host::Transform* transform);
  // A march has no hiding overload of its own: the MapSingle one serves it, and leaves
  // armyMoveState unset.
  static Cmd* ShowArmyCmd(MapCommonMarch* obj, host::Transform* transform);

  // Reads obj without a check, so callers must rule out null first.
  static Cmd* CreateCmd(MapSingle* obj, bool isShow, host::Transform* transform);
};

}  // namespace SlgGame
