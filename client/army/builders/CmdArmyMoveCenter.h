/*
 * Declares how a map object becomes a CmdArmyMove. The static type of the pointer picks the
 * overload, and the plain MapSingle one forwards unchanged to CreateCmdArmyMove.
 */
#pragma once
#include <string>

namespace ECS::Zarn {
struct CmdArmyMove;
}

namespace SlgGame {

class MapArmy;
class MapCommonMarch;
class MapObjBase;
class MapSingle;

// Gives none for an object without a route.
class CmdArmyMoveCenter {
 public:
  using Cmd = ::ECS::Zarn::CmdArmyMove;

  static Cmd* MoveArmyCmd(MapObjBase* obj, bool isMoveFight, const std::string& runAnim);
  static Cmd* MoveArmyCmd(MapSingle* obj, bool isMoveFight, const std::string& runAnim) {
    return CreateCmdArmyMove(obj, isMoveFight, runAnim);
  }
  // With what each kind adds.
  static Cmd* MoveArmyCmd(MapArmy* obj, bool isMoveFight, const std::string& runAnim);
  // A caller that holds only a MapSingle pointer bypasses this overload and the one above.
  static Cmd* MoveArmyCmd(MapCommonMarch* obj, bool isMoveFight, const std::string& runAnim);

  static Cmd* CreateCmdArmyMove(MapSingle* obj, bool isMoveFight, const std::string& runAnim);
};

}  // namespace SlgGame
