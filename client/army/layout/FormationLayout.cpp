/*
 * Decides how many models of each unit type are shown and where they stand around the army's
 * origin. For row formations CalcArmyUnitsShowCount comes first, since CalcFormationLayout needs
 * its show counts and column limit; that sorts the types, has RowFiller deal the models into rows,
 * and then turns rows into positions and a bounding sphere. The battle, march and monster layouts
 * place models directly by a pattern or in rows behind each other. Apart from the battle layout,
 * they reorder the caller's unit infos, so indexes taken before a call no longer hold.
 */
#include "army/layout/FormationLayout.h"

#include "army/components/ArmyUnitInfo.h"
#include "army/data/ArmyFormationData.h"
#include "ecs/world/Math.h"
#include "host/base/Numbers.h"
#include "host/entities/Xorshift.h"

namespace ECS::Zarn {
namespace {

using enum EFormationPosition;
using UnitInfos = FormationLayout::UnitInfos;
using Positions = FormationLayout::Positions;
using host::RoundToInt;

// Sums in 64 bits, since several large 32-bit counts could overflow together.
int64_t TotalCount(UnitInfos infos) {
  int64_t sum = 0;
  for (const ArmyUnitInfo& info : infos) sum += info.Count;
  return sum;
}

// Stable, and without the memory that std::stable_sort asks for: there are few.
void Sort(UnitInfos infos) {
  auto before = [](const ArmyUnitInfo& a, const ArmyUnitInfo& b) { return a.CompareTo(b) < 0; };
  // All before `next` is in order already. The rotation moves `next` behind its equals: 1 3 2
  // becomes 1 2 3.
  for (auto next = infos.begin(); next != infos.end(); ++next)
    std::rotate(std::upper_bound(infos.begin(), next, *next, before), next, next + 1);
}

// Gives each model of a row formation its place in the list and its row, and tells how many rows there are.
class RowFiller {
 public:
  RowFiller(Positions& slots, int32_t minColumns, int32_t maxColumn, bool fighting)
      : slots_(slots), minColumns_(minColumns), maxColumn_(maxColumn), fighting_(fighting) {}

  int32_t Fill(UnitInfos infos, const BlobArmyFormationLayout& layout) {
    for (size_t i = 0; i < infos.size(); ++i) {
      if (infos[i].ShowCount <= 0) continue;
      // The last type has itself as next, so it counts as sharing its row, and a small rest of it
      // may still get a row of its own.
      const ArmyUnitInfo& next = infos[std::min(i + 1, infos.size() - 1)];
      Add(infos[i], int32_t(i), layout.Positions.at(size_t(infos[i].FormationPosition)),
          layout.Positions.at(size_t(next.FormationPosition)).RowMutexId);
    }
    slots_.resize(size_t(written_));
    // Some rows may be empty, as a full row opens the next at once and a change of group opens
    // another. They take no depth, since CalcFormationLayout moves back only where it meets a
    // slot.
    return row_ + 1;
  }

 private:
  void Add(const ArmyUnitInfo& info, int32_t sortedIndex, const BlobArmyFormationPosition& place, int32_t nextGroup) {
    const bool soldier = info.IsSoldier();
    // Such soldiers stand on both sides of those already in the row; others are added at its right
    // end. It has to be asked before `group_` changes.
    bool flanks =
        soldier && place.RowMutexId == group_ && (place.RowMixType == EFormationRowMix::TwoSide || (fighting_ && row_ == 0));
    if (group_ >= 0 && place.RowMutexId != group_) OpenRow();
    // In a fight a hero stands among those who follow him.
    group_ = fighting_ && !soldier ? nextGroup : place.RowMutexId;
    if (info.FormationPosition == MainHero) heroColumn_ = inRow_;

    const int32_t least = std::max(2, RoundToInt(place.ShowCountRatio * float(minColumns_)));
    // The first row has room for one more. This is worked out once per type, so a type that begins
    // there keeps the extra place in its later rows.
    const int64_t capacity = int64_t(std::max(least, RoundToInt(place.ShowCountRatio * float(maxColumn_)))) + (row_ == 0);
    const bool sharesWithNext = place.RowMutexId == nextGroup;
    for (int32_t placed = 0; placed < info.ShowCount;) {
      const int32_t rest = info.ShowCount - placed;
      // A type with a smaller capacity than the one before may find the row overfull. Then `n` is
      // 0 or less, nothing is placed, and the row is closed below.
      auto n = int32_t(std::min<int64_t>(rest, capacity - inRow_));
      if (rest - n < least && !sharesWithNext) n = rest;  // too few for a row of their own

      const int32_t present = flanks ? inRow_ : 0;
      const int32_t middle = heroColumn_ < 0 || !soldier || row_ > 0 ? present / 2 : heroColumn_;
      // Puts as many on the left as bring the middle one, or the main hero in the first row, to
      // the centre. With the hero alone and n = 4 that is 5 / 2 - 0 = 2, so two stand on either
      // side of him.
      const int32_t left = flanks ? std::max(0, std::min(n, (n + present) / 2 - middle)) : 0;
      if (n > 0) {
        slots_.resize(std::max(slots_.size(), size_t(written_ + n)));
        // A row's slots are contiguous, so those present make room by moving right. With one
        // present, two left and two right, slot 0 moves to 2, and the new ones take 0, 1, 3 and 4.
        FormationLayout::MoveFormationPosition(slots_, written_ - present, present, left, left);
        for (int32_t k = 0; k < n; ++k)
          slots_[size_t(written_ + k - (k < left ? present : 0))] = {info.UnitId, placed + k, sortedIndex, {0, row_}};
        placed += n;
        inRow_ += n;
        written_ += n;
      }
      // Follows the hero to his new column, for the next type that flanks him.
      heroColumn_ += left;
      if (inRow_ >= capacity) {
        OpenRow();
        flanks = false;
      }
    }
  }

  void OpenRow() {
    ++row_;
    inRow_ = 0;
  }

  Positions& slots_;
  const int32_t minColumns_, maxColumn_;
  const bool fighting_;
  int32_t row_ = 0, inRow_ = 0, written_ = 0, group_ = -1, heroColumn_ = -1;
};

// The place of the k-th of `count` that stand one apart around 0.
float Centred(int32_t k, int32_t count) { return float(k) - float(count - 1) / 2; }

// A slot without a place in the pattern keeps the position it was made with: the sixth of Dice_5,
// or any in a Grid whose count isn't a square.
void PlaceInPattern(ArmyUnitPosition& slot, EUnitLayout pattern, int32_t count, Vec2 size, float y, Xorshift& rand) {
  const int32_t k = slot.UnitIndex, half = count / 2;
  const bool odd = count % 2;
  auto put = [&](float x, float z, glm::ivec2 index) {
    slot.Position = {size.x * x, y, size.y * z};
    slot.IndexInFormation = index;
  };
  switch (pattern) {
    case EUnitLayout::Vertical: return put(0, Centred(k, count), odd && k == half ? glm::ivec2(0, k) : glm::ivec2(k, 0));
    case EUnitLayout::Horizontal: return put(Centred(k, count), 0, {k, 0});
    case EUnitLayout::Grid:
      // With 9 the side is 3, and k = 5 stands at x = 0, z = 1 before scaling.
      if (auto side = int32_t(std::sqrt(count)); side * side == count)
        put(Centred(k / side, side), Centred(k % side, side), {side - 1 - k / side, k % side});
      return;
    case EUnitLayout::Random: {
      // Drawn one after the other, since the order in which function arguments are evaluated isn't
      // fixed.
      float x = rand.NextFloat(), z = rand.NextFloat();
      return put(x / 2 - 0.25f, z / 2 - 0.25f, {0, 0});
    }
    case EUnitLayout::Custom_Nx2:
      // An even count makes two equal rows, the first at the back. An odd one puts the smaller
      // half in front: 5 gives two ahead of three. One alone has half = 0, and so must not reach
      // the division.
      if (!odd) return put(Centred(k % half, half), float(k / half) - 0.5f, {2 - k / half, k % half});
      return k < half ? put(Centred(k, half), 0.5f, {k, 0}) : put(Centred(k - half, count - half), -0.5f, {k, 0});
    case EUnitLayout::Dice_5: {
      constexpr Vec2 kPips[] = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0, 0}, {-0.5f, 0.5f}, {0.5f, 0.5f}};
      if (k < 5) put(kPips[k].x, kPips[k].y, {0, 0});
      return;
    }
    default: return;
  }
}

// From the middle outwards, right before left. The middle one or two stand ahead of the rest.
void AddMarchRow(Positions& slots, const ArmyUnitInfo& info, float z, float mechaHeight) {
  const bool odd = info.ShowCount % 2;
  const float lead = info.UnitMarchHeightOffset / 2;
  // Goes on from models of the same unit in earlier rows, so that an index isn't given twice.
  const auto before = int32_t(std::ranges::count(slots, info.UnitId, &ArmyUnitPosition::UnitId));
  for (int32_t k = 0; k < info.ShowCount; ++k) {
    const int32_t fromMiddle = odd ? (k + 1) / 2 : k / 2;
    const float side = (k % 2 == 1) == odd ? 1 : -1;
    // In widths, five stand at 0, 1, -1, 2, -2, and four at 0.5, -0.5, 1.5, -1.5.
    const float x = info.UnitMarchWidth * (float(fromMiddle) + (odd ? 0 : 0.5f)) * side;
    const float y = odd && k == 0 && IsMarchMecha(info.FormationPosition) ? mechaHeight : info.HeightOffset;
    slots.push_back({.UnitId = info.UnitId, .UnitIndex = before + k, .Position = {x, y, fromMiddle == 0 ? z + lead : z - lead}});
  }
}

}  // namespace

bool FormationLayout::CalcArmyUnitsShowCount(UnitInfos unitInfos) {
  for (ArmyUnitInfo& info : unitInfos) info.ShowCount = info.Count;
  return TotalCount(unitInfos) > 0;
}

bool FormationLayout::CalcArmyUnitsShowCount(const BlobArmyFormation& data, UnitInfos unitInfos, bool disableSoldier, bool isRally,
                                             int32_t& totalShowCount, int32_t& maxColumn) {
  totalShowCount = maxColumn = 0;
  const auto sum = float(TotalCount(unitInfos));
  // Also keeps `1 / sum` from dividing by zero; the show counts stay as they were.
  if (sum <= 0) return false;
  const int32_t limit =
      std::min(isRally ? data.RallyMaxModelCount : data.MaxModelCount, RoundToInt(std::sqrt(sum) * data.CountCutRatio));
  int32_t inColumns = 0;
  for (ArmyUnitInfo& info : unitInfos) {
    int32_t share = RoundToInt(data.GetShowCountRatio(info.FormationPosition) * (1 / sum * float(info.Count) * float(limit)));
    // Any type present shows at least one, so the total may exceed `limit`. Count is tested first
    // because std::clamp needs its lower bound not to be above the upper.
    info.ShowCount = info.Count < 1 || (disableSoldier && info.IsSoldier()) ? 0 : std::clamp(share, 1, info.Count);
    totalShowCount += info.ShowCount;
    if (info.FormationPosition != SecondHero && info.FormationPosition != StandardBearer) inColumns += info.ShowCount;
  }
  // About as wide as deep: 10 models give 4 columns.
  maxColumn = int32_t(std::ceil(std::sqrt(float(inColumns))));
  return true;
}

void FormationLayout::CalcFormationLayout(Xorshift& rand, const BlobArmyFormation& data, const BlobArmyFormationLayout& layout,
                                          UnitInfos unitInfos, std::vector<Vec2>& armyRowSize, Positions& armyUnitPositions,
                                          BoundingSphere& bounds, int32_t totalShowCount, float scale, int32_t maxColumn,
                                          bool isFightingLayout) {
  Positions& slots = armyUnitPositions;
  for (ArmyUnitInfo& info : unitInfos) info.SortPriority = layout.Positions.at(size_t(info.FormationPosition)).SortPriority;
  Sort(unitInfos);
  // RowFiller writes over these slots and cuts the list to what it has placed.
  slots.resize(size_t(std::max(totalShowCount, 0)));
  const int32_t minColumns = std::max(2, RoundToInt(data.MinColumnRatio * float(maxColumn)));
  armyRowSize.assign(size_t(RowFiller(slots, minColumns, maxColumn, isFightingLayout).Fill(unitInfos, layout)), Vec2(0));

  // Each row from x = 0 to the right, and about z = 0.
  size_t anchor = 0;
  float heroX = 0;
  for (size_t k = 0; k < slots.size(); ++k) {
    ArmyUnitPosition& slot = slots[k];
    const ArmyUnitInfo& info = unitInfos[size_t(slot.SortedIndex)];
    const BlobArmyFormationPosition& place = layout.Positions[size_t(info.FormationPosition)];
    const int32_t row = slot.IndexInFormation.y;
    const bool hero = info.FormationPosition == MainHero;
    const Vec2 size = (place.ModelSize + data.Space) * scale;
    // Draws from 0 to 1 become offsets from -range to +range. The braces fix the order of the two
    // draws, so a seed gives the same layout.
    const Vec2 jitter = 2.0f * place.PosRandomRange * Vec2{rand.NextFloat(), rand.NextFloat()} - place.PosRandomRange;
    Vec2& rowSize = armyRowSize[size_t(row)];
    // Slots of one row follow each other, so a column is counted on from the slot before.
    slot.IndexInFormation.x = k > 0 && slots[k - 1].IndexInFormation.y == row ? slots[k - 1].IndexInFormation.x + 1 : 0;
    slot.Position = {rowSize.x + size.x / 2 + jitter.x * scale, info.HeightOffset * scale,
                     (jitter.y + (hero ? data.MainHeroZOffset : 0)) * scale};
    rowSize = {rowSize.x + size.x, std::max(rowSize.y, size.y)};
    if (hero && row == 0) {
      anchor = k;
      heroX = slot.Position.x;
    }
  }

  // The rows behind each other. Where the first stands doesn't matter, since the anchor becomes the origin.
  float z = 0, depthBefore = 0;
  for (ArmyUnitPosition& slot : slots) {
    const Vec2& rowSize = armyRowSize[size_t(slot.IndexInFormation.y)];
    if (slot.IndexInFormation.x == 0) {
      // Neighbouring rows are half of both depths apart: depths 2 and 4 give z = -1 and -4.
      z -= (depthBefore + rowSize.y) / 2;
      depthBefore = rowSize.y;
    }
    // The first row is centred on the main hero, those behind on their own widths: 6 wide runs
    // from -3 to 3.
    slot.Position += Vec3(slot.IndexInFormation.y == 0 ? -heroX : -rowSize.x / 2, 0, z);
  }

  // A copy, taken before the loop moves the anchor itself. Its height is left out, so models keep
  // theirs.
  const Vec3 origin = slots.empty() ? Vec3(0) : slots[anchor].Position * Vec3(1, 0, 1);
  Vec3 low(0), high(0);
  for (ArmyUnitPosition& slot : slots) {
    slot.Position -= origin;
    low = glm::min(low, slot.Position);
    high = glm::max(high, slot.Position);
  }
  // Half the diagonal of the box on the ground, which includes the origin. From (-3, -5) to (3, 3)
  // it is 5, and the centre lies at z = -1.
  const float halfDiagonal = std::sqrt(std::max(Math::SqrDistanceXZ(low, high), Math::Epsilon)) / 2;
  bounds = {{0, 0, (low.z + high.z) / 2}, std::max(halfDiagonal, data.MinRadius * scale) + data.RadiusExpand * scale};
}

void FormationLayout::CalcFormationLayoutByBattle(Xorshift& rand, UnitInfos unitInfos, Positions& armyUnitPositions,
                                                  BoundingSphere&, float scale) {
  if (unitInfos.empty()) return;
  // Only the first type is laid out, by its `totalLayoutCount` and not its show count. The bounds
  // are left alone.
  const ArmyUnitInfo& info = unitInfos[0];
  armyUnitPositions.clear();
  for (int32_t k = 0; k < info.totalLayoutCount; ++k)
    PlaceInPattern(armyUnitPositions.emplace_back(info.UnitId, k), info.UnitLayout, info.totalLayoutCount,
                   Vec2(info.UnitBattleWidth, info.UnitBattleHeight) * scale, info.BattleHeightOffset, rand);
}

void FormationLayout::CalcFormationLayoutByMonster(Xorshift& rand, UnitInfos unitInfos, Positions& armyUnitPositions,
                                                   BoundingSphere& bounds, int32_t gridWidth, int32_t gridHeight, bool) {
  if (unitInfos.empty()) return;
  CalcFormationLayoutByMarch(rand, unitInfos, armyUnitPositions, bounds, 0, false);
  // One that is alone stands in the very middle.
  if (armyUnitPositions.size() == 1)
    armyUnitPositions[0].Position = {0, std::ranges::max_element(unitInfos, {}, &ArmyUnitInfo::ShowCount)->HeightOffset, 0};
  // Replaces the march's bounds by half the longer side of the grid: 3 by 5 gives 2.5.
  bounds = {Vec3(0), float(std::max(gridWidth, gridHeight)) / 2};
}

void FormationLayout::CalcFormationLayoutByMarch(Xorshift&, UnitInfos unitInfos, Positions& armyUnitPositions,
                                                 BoundingSphere& bounds, float mechaHeightOffset, bool twoMarchMechaInOneRow) {
  if (unitInfos.empty()) return;
  Sort(unitInfos);
  armyUnitPositions.clear();
  const ArmyUnitInfo *left = nullptr, *right = nullptr;
  // Finds the first two march mechas in sorted order. One alone is treated like any other row.
  for (const ArmyUnitInfo& info : unitInfos)
    if (twoMarchMechaInOneRow && !right && IsMarchMecha(info.FormationPosition)) (left ? right : left) = &info;

  float z = 0, radius = 0;
  if (right) {
    if (left->FormationPosition > right->FormationPosition) std::swap(left, right);
    armyUnitPositions.push_back({.UnitId = left->UnitId, .Position = {-left->UnitMarchWidth, mechaHeightOffset, 0}});
    // The second model of the same unit has index 1; a different unit starts at 0.
    armyUnitPositions.push_back({.UnitId = right->UnitId,
                                 .UnitIndex = right->UnitId == left->UnitId,
                                 .Position = {right->UnitMarchWidth, mechaHeightOffset, 0}});
    radius = std::max({left->UnitMarchWidth, left->UnitMarchHeight, right->UnitMarchWidth, right->UnitMarchHeight});
    z = -std::max(left->UnitMarchHeight, right->UnitMarchHeight) / 2;
  }
  // Relies on the pair having been sorted to the first two places.
  for (size_t j = right ? 2 : 0; j < unitInfos.size(); ++j) {
    const ArmyUnitInfo& info = unitInfos[j];
    if (j == 0) {
      // `z` is the front edge of the next row, so the first row is centred on 0. Heights of 4 and
      // 2 put the rows at 0 and -3.
      z = info.UnitMarchHeight / 2;
      radius = std::max(info.UnitMarchWidth, info.UnitMarchHeight);
    }
    AddMarchRow(armyUnitPositions, info, z - info.UnitMarchHeight / 2, mechaHeightOffset);
    z -= info.UnitMarchHeight;
  }
  bounds = {Vec3(0), radius};
}

void FormationLayout::MoveFormationPosition(Positions& armyUnitPositions, int32_t minIndex, int32_t count, int32_t n,
                                            int32_t iColumn) {
  if (n == 0) return;
  // Goes from the last to the first, so that with a positive `n` no slot is overwritten before it
  // has been moved. The list must already reach to the last target, or `at` throws.
  // CalcFormationLayout later numbers the columns anew.
  for (int32_t i = minIndex + count - 1; i >= minIndex; --i) {
    ArmyUnitPosition& moved = armyUnitPositions.at(size_t(i + n)) = armyUnitPositions.at(size_t(i));
    moved.IndexInFormation.x = iColumn++;
  }
}

}  // namespace ECS::Zarn
