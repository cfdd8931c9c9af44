/*
 * Tells how far a position's share of models is cut and whether both layouts can be indexed in
 * full, and lists the fields of the asset.
 */
#include "army/data/ArmyFormationData.h"

#include "host/objects/Fields.h"

namespace ECS::Zarn {

REGISTER(ArmyFormationData);

// A layout too short to hold the position is passed over. Ratios of 0.8 and 0.5 give 0.5; a
// position found in no layout gives 1.
float BlobArmyFormation::GetShowCountRatio(EFormationPosition position) const {
  float ratio = 1;
  for (const BlobArmyFormationLayout& layout : Layouts)
    if (size_t(position) < layout.Positions.size()) ratio = std::fmin(ratio, layout.Positions[size_t(position)].ShowCountRatio);
  return ratio;
}

// Once this holds, Idle and Fight can be looked up with a position below Num without more size
// checks. Valid() asks for less: a single layout will do.
bool BlobArmyFormation::Complete() const {
  constexpr auto kPositions = size_t(EFormationPosition::Num);
  return Layouts.size() >= 2 && Layouts[0].Positions.size() >= kPositions && Layouts[1].Positions.size() >= kPositions;
}

void BlobArmyFormationPosition::Fields(host::FieldList& f) {
  f("RowMutexId", RowMutexId);
  f("ModelSize", ModelSize);
  f("ShowCountRatio", ShowCountRatio);
  f("PosRandomRange", PosRandomRange);
  f("RowMixType", RowMixType);
  f("SortPriority", SortPriority);
  f("ModelScaleCoef", ModelScaleCoef);
}

void BlobArmyFormationLayout::Fields(host::FieldList& f) { f("Positions", Positions); }

void ArmyFormationData::Fields(host::FieldList& f) {
  f("CountCutRatio", CountCutRatio);
  f("MaxModelCount", MaxModelCount);
  f("RallyMaxModelCount", RallyMaxModelCount);
  f("Space", Space);
  f("MinColumnRatio", MinColumnRatio);
  f("MinRadius", MinRadius);
  f("RadiusExpand", RadiusExpand);
  f("MainHeroZOffset", MainHeroZOffset);
  f("Layouts", Layouts);
}

}  // namespace ECS::Zarn
