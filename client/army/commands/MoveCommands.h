#pragma once
// Commands that move, stop, place, turn and glue armies. Their positions are centres, not origins.
#include <vector>

#include "army/commands/ArmyCommandBase.h"
#include "worldmap/scene/paths/BPVector3.h"

namespace ECS::Zarn {

// A march along a route of the server.
struct CmdArmyMove : ArmyCommand<CmdArmyMove> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::vector<BPVector3> routePosList;
  int32_t routeIndex = 0;
  float moveSpeed = 0, rotSpeed = 0;
  std::string runAni;  // empty: "run"
  Vec3 position{0};
  Quat rotation = kNoRotation;
  int32_t version = 0;  // the one that the army moves by already changes only the pause and the clips
  bool isMoveFighting = false, ForceSynPos = false;
  EArmyInOutBuildingState armyMoveState = EArmyInOutBuildingState::Normal;
  bool isPause = false;
  int64_t curTime = 0;
  Vec3 birthPos{0};
  bool DontFixPos = false, PlayMoveEffect = true;
  float VehicleOffset = 0, MiniMoveDistance = 0;
  bool CheckHaveMecha = false;  // mechas march with MechaRunAni
  std::string MechaRunAni;
};

// A walk along a siege path of a city. Forwards the army vanishes at its end; backwards the hot-update half is told.
struct CmdArmyPathMove : ArmyCommand<CmdArmyPathMove> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t BuildId = 0;
  int32_t PathId = -1;
  bool IsReverse = false, IsVisible = true;
};

// Stop and stand.
struct CmdArmyNormal : ArmyCommand<CmdArmyNormal> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  Vec3 position{0};
  Quat rotation = kNoRotation;
  std::string idleAni;     // empty: "idle"
  bool ForceStay = false;  // the units are put in their places, instead of walking there
  bool CleanCityInfo = false;
};

struct CmdArmySetPos : ArmyCommand<CmdArmySetPos> {
  void OnExecute(Entity army, Units units) override;

  Vec3 pos{0};
  Quat rot = kNoRotation;
};

struct CmdArmyRotate : ArmyCommand<CmdArmyRotate> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  Quat Rotation = kNoRotation;
  bool CareOriCenter = false;  // about the centre, not the origin
  float AddSpeed = 0;
};

// The units face another army.
struct CmdArmyAlert : ArmyCommand<CmdArmyAlert> {
  void OnExecute(Entity army, Units units) override;

  int64_t targetArmyId = 0;
};

// The army sticks to another and fights it.
struct CmdArmyGluing : ArmyCommand<CmdArmyGluing> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t targetId = 0;
  EArmy targetType = EArmy::End;
  Vec3 Offset{0};  // from a target that is not shown
  Vec3 position{0};
  Quat rotation = kNoRotation;
};

struct CmdArmyPlayPatrol : ArmyCommand<CmdArmyPlayPatrol> {
  std::string ToDebug() const override { return "CmdArmyPlayPatrol"; }
  void OnExecute(Entity army, Units units) override;
};

}  // namespace ECS::Zarn
