#pragma once
// How many models an army shows, and where they stand: offsets from its origin, x across and z forward. These touch only
// their arguments, so jobs may call them. The layouts sort the infos, and fill the lists anew.
#include <span>
#include <vector>

#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

struct ArmyUnitInfo;
struct BlobArmyFormation;
struct BlobArmyFormationLayout;

struct ArmyUnitPosition {
  int64_t UnitId = 0;
  int32_t UnitIndex = 0;           // among those of its id
  int32_t SortedIndex = 0;         // of its info, in a row formation
  glm::ivec2 IndexInFormation{0};  // column and row
  Vec3 Position{0};
};

class FormationLayout {
 public:
  using UnitInfos = std::span<ArmyUnitInfo>;
  using Positions = std::vector<ArmyUnitPosition>;

  // Both write each ShowCount, and tell whether the army has any units. This one shows them all.
  static bool CalcArmyUnitsShowCount(UnitInfos unitInfos);
  // A row formation shows about the root of its count, and one of each kind at least.
  static bool CalcArmyUnitsShowCount(const BlobArmyFormation& data, UnitInfos unitInfos, bool disableSoldier, bool isRally,
                                     int32_t& totalShowCount, int32_t& maxColumn);

  // Rows from front to back, with the main hero or the first model at the origin. `layout` must have the infos' positions.
  // `armyRowSize` gets each row's width and depth.
  static void CalcFormationLayout(Xorshift& rand, const BlobArmyFormation& data, const BlobArmyFormationLayout& layout,
                                  UnitInfos unitInfos, std::vector<Vec2>& armyRowSize, Positions& armyUnitPositions,
                                  BoundingSphere& bounds, int32_t totalShowCount, float scale, int32_t maxColumn,
                                  bool isFightingLayout);
  // The first info's pattern; slots that it has no place for are at the origin. The bounds stay as they are.
  static void CalcFormationLayoutByBattle(Xorshift& rand, UnitInfos unitInfos, Positions& armyUnitPositions,
                                          BoundingSphere& /*bounds*/, float scale);
  static void CalcFormationLayoutByMonster(Xorshift& rand, UnitInfos unitInfos, Positions& armyUnitPositions,
                                           BoundingSphere& bounds, int32_t gridWidth, int32_t gridHeight, bool /*autoPatrol*/);
  // A row for each kind. Two mechas may share the first, and must then sort first.
  static void CalcFormationLayoutByMarch(Xorshift& /*rand*/, UnitInfos unitInfos, Positions& armyUnitPositions,
                                         BoundingSphere& bounds, float mechaHeightOffset, bool twoMarchMechaInOneRow);

  // Copies a run of the list `n` places up, numbering the columns from its end.
  static void MoveFormationPosition(Positions& armyUnitPositions, int32_t minIndex, int32_t count, int32_t n, int32_t iColumn);
};

}  // namespace ECS::Zarn
