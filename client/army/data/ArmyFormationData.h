#pragma once
// How many models an army in row formation shows, and how they share its rows.
#include <vector>

#include "army/data/ArmyEnums.h"
#include "army/data/BlobAssetData.h"

namespace ECS::Zarn {

struct BlobArmyFormationPosition {
  int32_t RowMutexId = 0;  // another id starts a new row
  Vec2 ModelSize{0};       // width and depth
  float ShowCountRatio = 0;
  Vec2 PosRandomRange{0};
  EFormationRowMix RowMixType{};
  int32_t SortPriority = 0;
  float ModelScaleCoef = 0;
  void Fields(host::FieldList& f);
};

struct BlobArmyFormationLayout {
  std::vector<BlobArmyFormationPosition> Positions;  // by EFormationPosition
  void Fields(host::FieldList& f);
};

// The asset holds them as jobs read them.
using ArmyFormationPositionData = BlobArmyFormationPosition;
using ArmyFormationLayoutData = BlobArmyFormationLayout;

struct BlobArmyFormation {
  // The smallest of all layouts, and 1 at most.
  float GetShowCountRatio(EFormationPosition position) const;
  // Both layouts are there, with all their positions.
  bool Complete() const;

  float CountCutRatio = 0;  // times the root of the army's count, that is its models
  int32_t MaxModelCount = 0, RallyMaxModelCount = 0;
  Vec2 Space{0};
  float MinColumnRatio = 0, MinRadius = 0, RadiusExpand = 0, MainHeroZOffset = 0;
  std::vector<BlobArmyFormationLayout> Layouts;  // by EFormationLayout
};

class ArmyFormationData;
extern template class BlobAssetData<ArmyFormationData, BlobArmyFormation>;

class ArmyFormationData : public BlobAssetData<ArmyFormationData, BlobArmyFormation>, public BlobArmyFormation {
  DESCRIBE(ArmyFormationData, host::DataAsset)

 public:
  static constexpr const char* ResName = "army_formation.asset";

  bool Valid() const { return !Layouts.empty(); }
  void BuildBlob(BlobArmyFormation& blob) override { blob = *this; }
  void Fields(host::FieldList& f) override;
};

}  // namespace ECS::Zarn
