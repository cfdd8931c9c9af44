#pragma once
// The tuning of armies and their fights. Times are seconds.
#include "army/data/ArmyEnums.h"
#include "army/data/BlobAssetData.h"
#include "ecs/assets/Curves.h"
#include "ecs/assets/Records.h"
#include "ecs/world/EntitySettings.h"

namespace ECS::Zarn {

// What the asset and its blob hold alike.
struct BattleTuning {
  float DefaultGravity = 0;
  float RotateDuration = 0;  // of a unit's turn
  // "InHome" is for entity groups and matrices.
  host::Color FakeShadowColor = kNoColor, FakeShadowColorInHome = kNoColor;
  float FakeShadowHeight = 0, FakeShadowHeightInHome = 0, FakeShadowSize = 0, FakeShadowSizeInHome = 0;
  float FollowArmySpeed = 0, FollowArmyRotationSpeed = 0;
  float UnitDeadEffectTimeLong = 0, HeroHaloEffectScale = 0, HeroReliveEffectTime = 0;
  int32_t FightingSoundResId = 0;
  float ArmyTurnMinAngle = 0;  // degrees; a march that turns less starts up to ArmyTurnSmallAngleDist further on
  float ArmyTurnSmallAngleDist = 0;
  // The throw of a killing hit.
  Vec2 HitFlyDistRange{0}, HitFlySpeedXZRange{0};
  float HitFlyGravity = 0;
  int32_t HitFlyProb = 0;  // percent
  float DeadDropDelay = 0, DeadDropDuration = 0, DeadDropGravity = 0;
  float EarlyWarningFadeInTime = 0, EarlyWarningFadeOutTime = 0;
};

struct BlobBattleData : BattleTuning {
  static constexpr EAssetType kUnused = EAssetType::None;

  struct FightingEffectData {
    BlobResDesc SelfEffectName{kUnused}, TargetEffectName{kUnused};
    glm::uvec2 StartDelayRange{0}, IntervalRange{0};  // milliseconds
    float CountRatio = 0;                             // effects a unit
    float MaxAngle = 0;                               // radians
    glm::uvec2 CityArmyEffectNumRange{0};
  };

  FixedString64 FakeShadowMaterialResName;
  BlobResDesc ArmyMoveEffect{kUnused}, UnitDeadEffect{kUnused}, BurnEffect{kUnused}, BlowEffect{kUnused}, HeroReliveEffect{kUnused};
  float FightFollowAngleCos = 0, ArmyTurnMinAngleCos = 0;
  FightingEffectData FightingEffect;
  Blob<BlobResDescArray> TrailArray;
  FixedString32 MechaMarchPlaneResName, SmallMonsterUnderFootModel, BigMonsterUnderFootModel;
  // From the map's UI profile.
  float RimColorDuration = 0;
  int32_t RimColorEffectType = 0;
  host::Color RimColor = kNoColor;
  Blob<BlobFloat4Curve> RimColorCurve;
};

class BattleData;
extern template class BlobAssetData<BattleData, BlobBattleData>;

class BattleData : public BlobAssetData<BattleData, BlobBattleData>, public BattleTuning {
  DESCRIBE(BattleData, host::DataAsset)

 public:
  static constexpr const char* ResName = "battle_data.asset";

  struct FightingEffectData {
    ResDesc SelfEffectName, TargetEffectName;
    glm::ivec2 StartDelayRange{0}, IntervalRange{0};
    float CountRatio = 0;
    float MaxAngle = 0;  // degrees
    glm::ivec2 CityArmyEffectNumRange{0};
    void Fields(host::FieldList& f);
  };

  // The more units march, the fewer optional effects play.
  class EffectCountCutData {
   public:
    void Init();
    // In percent: from EffectProb.y at ArmyCount.x units down to EffectProb.x at ArmyCount.y.
    int32_t CalcEffectProb(int32_t armyCount) const;
    void Fields(host::FieldList& f);

    glm::ivec2 ArmyCount{0}, EffectProb{0};

   private:
    float mInvArmyCountRange = 0;
  };

  // Also writes the EntitySettings.
  void BuildBlob(BlobBattleData& blob) override;
  void Fields(host::FieldList& f) override;

  FrameRateDetectionData FrameRateDetection{0, 0, 0};
  int32_t SimpleModeMinArmyCount = 0;
  float LodMinDistance2Levels = 0;
  Vec2 LodMinDistance3Levels{0};
  Vec3 LodMinDistance4Levels{0};
  Vec4 LodMinDistance5Levels{0};
  float LodBaseRadius = 0;
  Vec2 LodDistanceScaleRange{0};
  std::vector<std::string> MatEffectKeywords;
  std::string FakeShadowMaterialResName;
  ResDesc ArmyMoveEffect, UnitDeadEffect, BurnedEffect, BlowEffect, HeroReliveEffect;
  float FightFollowAngle = 0;  // degrees
  FightingEffectData FightingEffect;
  EffectCountCutData EffectCountCut;
  int32_t MaxArmyCommandPreFrame = 0, MaxArmyCommandBlockFrameCount = 0;
  std::optional<std::vector<ResDescAndBindings>> TrailArray;
  std::string MechaMarchPlaneResName, SmallMonsterUnderFootModel, BigMonsterUnderFootModel;
};

}  // namespace ECS::Zarn
