/*
 * Gives armies and their units a common vocabulary of states, positions and flags, with small
 * tests that sort the positions. The values of EFormationPosition also serve as indices into the
 * position lists of formations and matrices, so their order is part of the asset data.
 */
#pragma once
// What armies are, what they do, and where their units stand.
#include "ecs/Ecs.h"

namespace ECS::Zarn {

enum class EArmy : int32_t { Army, Monster, Build, SingleUnit, March, Other, End };
enum class EArmyState : int32_t { Normal, Move, Fight, Death, Alert, End };
enum class EArmyInOutBuildingState : int32_t { Normal, InBuilding, OutBuilding, OutAndInBuilding };
enum class EActorOffset : int32_t { Stay, Move, Fight, Beset, End };
enum class EFormationType : int32_t { None = 0, Melee = 21, MidRanged, Ranged };
enum class EFormationLayout : int32_t { Idle, Fight };
enum class EFormationRowMix : int32_t { Append, TwoSide };
enum class EUnitLayout : int32_t { None, Vertical, Horizontal, Grid, Random, Custom_Nx2, Dice_5, Num };

// Num stays last, as the size checks on those lists compare with it. A position put in the middle
// would shift the index of each one after it.
enum class EFormationPosition : int32_t {
  None,
  Near1,
  Near2,
  Middle1,
  Middle2,
  Flank1,
  Flank2,
  Far1,
  Far2,
  Far3,
  MainHero,
  SecondHero,
  StandardBearer,
  Mecha_First,
  Mecha_Second,
  BattleMecha,
  Cannon,
  Num
};

constexpr bool IsHero(EFormationPosition fp) { return fp == EFormationPosition::MainHero || fp == EFormationPosition::SecondHero; }
// Whatever is left over counts as a soldier, so Cannon, BattleMecha and both marching mechas do
// too; Mecha_First passes this test and IsMarchMecha.
constexpr bool IsSoldier(EFormationPosition fp) {
  return fp != EFormationPosition::None && fp != EFormationPosition::StandardBearer && !IsHero(fp);
}
constexpr bool IsMarchMecha(EFormationPosition fp) {
  return fp == EFormationPosition::Mecha_First || fp == EFormationPosition::Mecha_Second;
}

// Masks.
enum class EIgnoreHeightMask : int32_t { Army = 1, Move = 2 };
// Bit numbers.
enum class EArmyLogicFlags : int32_t { UnitFollowArmyRotaion = 1, IgnoreLodChg, BigModelArmy, IgnoreSmoothRotate };

// The numbers start at 1: UnitFollowArmyRotaion gives 2, IgnoreSmoothRotate gives 16, and bit 0
// has no name.
constexpr int32_t FlagMask(EArmyLogicFlags flag) { return 1 << int32_t(flag); }
constexpr bool HasFlag(int32_t logicFlags, EArmyLogicFlags flag) { return logicFlags & FlagMask(flag); }

struct BoundingSphere {
  Vec3 Center{0};
  float Radius = 0;
  void Fields(host::FieldList& f);
};

// A colour that nobody has set.
inline constexpr host::Color kNoColor{0, 0, 0, 0};

}  // namespace ECS::Zarn
