#pragma once
// What commands of several kinds do alike.
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"

namespace ECS::Zarn {

inline Entity Registered(int64_t id) { return ArmyManager::Inst().FindEntity(id); }
// Buildings get the same skill commands, and have neither a CArmy nor a rotation.
inline bool IsArmy(Entity entity) { return MainEntities().HasComponent<CArmy>(entity); }
// Beyond view level 2, where no soldier shows.
bool IsViewTooFar();

// Plays the puff with which a figure comes or goes.
void PlayAppearance(Entity figure, bool appears, int32_t layer = 0, bool changeAnim = false);
// False where the target has no entity yet. An id below 1 leaves the aim as it is.
bool AimAt(Entity army, int64_t targetArmyId);
// Ends its way and its fight, and takes it off whom it sticks to. The caller stores what it has read of the army.
void Halt(Entity army, CArmy& a);
// In its formation, for an army that stands so. Whatever moved the unit: who is out or was pushed won't return to where he was.
void PutInSlot(Entity unit, const CArmy& army, const Vec3& origin, const Quat& rotation);
// Ends what it does out of its place: a walk, a sprint or a dash of a skill, or a mecha's step aside.
void CallBack(Entity unit);
// Ends a walk, but no sprint: that leads home.
void StopWalk(Entity unit);
// Shows a unit that may still be behind the gate. Sub-units show only in fights, and the cannon when it fires.
void ComeOut(Entity unit);
void RemoveBreakingTreeArea(int64_t armyId);

}  // namespace ECS::Zarn
