#pragma once
// Small components of armies, matrices and their units.
#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

// Asks for an army's or a matrix's units to be made anew from its buffer of infos. An army's commands wait while it is there.
struct CCreateArmyUnits {
  static CCreateArmyUnits Create(bool disableTransArmyOrigin, bool enableDeadAction, bool force) {
    return {disableTransArmyOrigin, force, enableDeadAction};
  }

  bool DisableTransArmyOrigin = false, Force = false, EnableDeadAction = false;
};

// What stands for an army from far away.
struct CArmyIcon {
  static CArmyIcon Create(Entity army, float speed) { return {army, speed}; }
  void EntityFields(EntityVisitor visit) { visit(Army); }

  Entity Army;
  float RotateSpeed = 0;  // radians a second
};

struct CArmyMatrix {
  int64_t Id = 0;
};

struct CArmySubMatrix {
  static CArmySubMatrix Create(const BoundingSphere& bounds) { return {bounds}; }

  BoundingSphere Bounds;
};

struct CArmyMatrixUnit {
  void EntityFields(EntityVisitor visit) { visit(Army); }

  Entity Army;
  int32_t UnitId = 0;
};

// The unit grows with the view distance.
struct CDynamicScale {
  static CDynamicScale Create(float scale, float scaleRatio, float baseDis, float maxDis) {
    return {scale, scale * scaleRatio, baseDis, maxDis};
  }

  float BaseScale = 0, MaxScale = 0, BaseDistance = 0, MaxDistance = 0;
};

struct CGameEntity {
  static CGameEntity Create(int64_t id) { return {id}; }

  int64_t Id = 0;
};

// A unit on a building's walls.
struct CGarrison {
  static CGarrison Create(Entity build, const Quat& defaultRot, bool isPatrol) { return {build, defaultRot, isPatrol}; }
  void EntityFields(EntityVisitor visit) { visit(Build); }

  Entity Build;
  Quat DefaultRot = kNoRotation;
  bool IsPatrol = false;
};

// A unit that shows only while its army fights.
struct CSubUnit {
  static CSubUnit Create(int32_t subIndex, bool unitDeath) { return {subIndex, unitDeath}; }

  int32_t SubIndex = 0;
  bool UnitDeath = false;
};

// The circle that shows an army's bounds.
struct CArmyBounds {
  static CArmyBounds Create() { return {}; }
};
// Rays can pick the army.
struct CArmyClick {
  static CArmyClick Create() { return {}; }
};
struct CDisableUnitGlobalScale {
  static CDisableUnitGlobalScale Create() { return {}; }
};
// The army's scene object is placed in the world, and not under its parent.
struct CCopyArmyWordTransform {
  static CCopyArmyWordTransform Create() { return {}; }
};
struct CEntityGroupUnit {
  static CEntityGroupUnit Create() { return {}; }
};
struct CSubUnitArmy {
  static CSubUnitArmy Create() { return {}; }
};

}  // namespace ECS::Zarn
