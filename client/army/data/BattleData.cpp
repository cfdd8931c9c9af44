/*
 * Turns the battle tuning asset into its blob and works out how likely optional effects are to
 * play. BuildBlob copies the shared BattleTuning part whole, then converts resources, angles and
 * curves one by one. It also changes state outside the blob: it prepares EffectCountCut on the
 * asset itself and writes the global EntitySettings. CalcEffectProb therefore depends on an
 * earlier build.
 */
#include "army/data/BattleData.h"

#include "ecs/assets/EntityDataCache.h"
#include "host/objects/Fields.h"
#include "worldmap/scene/data/UIParamProfiles.h"

namespace ECS::Zarn {

REGISTER(BattleData);

void BattleData::EffectCountCutData::Init() {
  // Widened to 64 bits first, so that limits far apart can't overflow the subtraction.
  int64_t range = int64_t(ArmyCount.y) - ArmyCount.x;
  // An empty or reversed range gives 0. The cut is then zero for every count, and the probability
  // stays at EffectProb.y.
  mInvArmyCountRange = range >= 1 ? 1 / float(range) : 0;
}

// Falls in a straight line and is clamped at both ends. With ArmyCount (100, 300) and EffectProb
// (20, 80), 200 units cut 100/200 * 60 = 30 and give 50; 50 units give 80, and 400 give 20.
int32_t BattleData::EffectCountCutData::CalcEffectProb(int32_t armyCount) const {
  float cut = mInvArmyCountRange * (float(armyCount) - float(ArmyCount.x)) * (float(EffectProb.y) - float(EffectProb.x));
  // The cut loses its fraction, so 7.9 takes off 7. Clamping comes before the cast, which keeps
  // the value within int32_t however large the count.
  return int32_t(std::max<double>(std::min<double>(double(EffectProb.y) - std::trunc(cut), EffectProb.y), EffectProb.x));
}

void BattleData::BuildBlob(BlobBattleData& blob) {
  // Assigns just the common base, so a field added to BattleTuning reaches the blob by itself,
  // while one added to BattleData needs its own line below.
  static_cast<BattleTuning&>(blob) = *this;
  blob.FakeShadowMaterialResName = FakeShadowMaterialResName;
  ArmyMoveEffect.BuildBlob(blob.ArmyMoveEffect);
  UnitDeadEffect.BuildBlob(blob.UnitDeadEffect);
  BurnedEffect.BuildBlob(blob.BurnEffect);
  BlowEffect.BuildBlob(blob.BlowEffect);
  HeroReliveEffect.BuildBlob(blob.HeroReliveEffect);
  // A cosine can be compared with the dot product of two unit directions, without an acos. The
  // comparison turns round, as a smaller angle has the larger cosine: 60 degrees gives 0.5, 0
  // degrees gives 1.
  blob.FightFollowAngleCos = std::cos(glm::radians(FightFollowAngle));
  blob.ArmyTurnMinAngleCos = std::cos(glm::radians(ArmyTurnMinAngle));
  // The values follow the order of the blob struct's members, so a change of order there must be
  // made here too. The signed ranges become unsigned, so they must not be negative.
  blob.FightingEffect = {FightingEffect.SelfEffectName.CreateBlob(),
                         FightingEffect.TargetEffectName.CreateBlob(),
                         FightingEffect.StartDelayRange,
                         FightingEffect.IntervalRange,
                         FightingEffect.CountRatio,
                         glm::radians(FightingEffect.MaxAngle),
                         FightingEffect.CityArmyEffectNumRange};
  blob.TrailArray = EntityDataCache::BuildResDescArray(TrailArray);
  blob.MechaMarchPlaneResName = MechaMarchPlaneResName;
  blob.SmallMonsterUnderFootModel = SmallMonsterUnderFootModel;
  blob.BigMonsterUnderFootModel = BigMonsterUnderFootModel;
  // With no default profile the blob's rim fields stay as they were, which in a new blob means no
  // duration and no colour. A profile set later has no effect until the next build.
  if (const auto& profile = Velkin::BigSceneFx::UIParamProfiles::Default) {
    const auto& rim = profile->RimColorData;
    blob.RimColorDuration = rim.Duration;
    blob.RimColorEffectType = int32_t(rim.EffectType);
    blob.RimColor = rim.Color;
    blob.RimColorCurve = EntityDataCache::BuildFloat4Curve(rim.ParamCurve);
  }
  // The inverse range is derived and not among the fields, so it has to be computed after they are
  // loaded.
  EffectCountCut.Init();

  // These values are shared by everything that reads EntitySettings, and the last BattleData built
  // decides them.
  EntitySettings::FrameRateDetection = FrameRateDetection;
  EntitySettings::LodMinDistance2Levels = LodMinDistance2Levels;
  EntitySettings::LodMinDistance3Levels = LodMinDistance3Levels;
  EntitySettings::LodMinDistance4Levels = LodMinDistance4Levels;
  EntitySettings::LodMinDistance5Levels = LodMinDistance5Levels;
  EntitySettings::LodBaseRadius = LodBaseRadius;
  EntitySettings::LodDistanceScaleRange = LodDistanceScaleRange;
  EntitySettings::MatEffectKeywords = MatEffectKeywords;
}

void BattleData::FightingEffectData::Fields(host::FieldList& f) {
  f("SelfEffectName", SelfEffectName);
  f("TargetEffectName", TargetEffectName);
  f("StartDelayRange", StartDelayRange);
  f("IntervalRange", IntervalRange);
  f("CountRatio", CountRatio);
  f("MaxAngle", MaxAngle);
  f("CityArmyEffectNumRange", CityArmyEffectNumRange);
}

// Whoever changes ArmyCount after the build must call Init again, or the old range stays in use.
void BattleData::EffectCountCutData::Fields(host::FieldList& f) {
  f("ArmyCount", ArmyCount);
  f("EffectProb", EffectProb);
}

// Lists the inherited BattleTuning members along with the asset's own, as that base has no Fields.
// A new tuning value needs a line here, even though the blob gets it through the base copy.
void BattleData::Fields(host::FieldList& f) {
  f("FrameRateDetection", FrameRateDetection);
  f("SimpleModeMinArmyCount", SimpleModeMinArmyCount);
  f("LodMinDistance2Levels", LodMinDistance2Levels);
  f("LodMinDistance3Levels", LodMinDistance3Levels);
  f("LodMinDistance4Levels", LodMinDistance4Levels);
  f("LodMinDistance5Levels", LodMinDistance5Levels);
  f("LodBaseRadius", LodBaseRadius);
  f("LodDistanceScaleRange", LodDistanceScaleRange);
  f("MatEffectKeywords", MatEffectKeywords);
  f("DefaultGravity", DefaultGravity);
  f("RotateDuration", RotateDuration);
  f("FakeShadowColor", FakeShadowColor);
  f("FakeShadowColorInHome", FakeShadowColorInHome);
  f("FakeShadowHeight", FakeShadowHeight);
  f("FakeShadowHeightInHome", FakeShadowHeightInHome);
  f("FakeShadowSize", FakeShadowSize);
  f("FakeShadowSizeInHome", FakeShadowSizeInHome);
  f("FollowArmySpeed", FollowArmySpeed);
  f("FollowArmyRotationSpeed", FollowArmyRotationSpeed);
  f("FakeShadowMaterialResName", FakeShadowMaterialResName);
  f("ArmyMoveEffect", ArmyMoveEffect);
  f("UnitDeadEffect", UnitDeadEffect);
  f("UnitDeadEffectTimeLong", UnitDeadEffectTimeLong);
  f("HeroHaloEffectScale", HeroHaloEffectScale);
  f("BurnedEffect", BurnedEffect);
  f("BlowEffect", BlowEffect);
  f("HeroReliveEffect", HeroReliveEffect);
  f("HeroReliveEffectTime", HeroReliveEffectTime);
  f("FightFollowAngle", FightFollowAngle);
  f("FightingEffect", FightingEffect);
  f("FightingSoundResId", FightingSoundResId);
  f("ArmyTurnMinAngle", ArmyTurnMinAngle);
  f("ArmyTurnSmallAngleDist", ArmyTurnSmallAngleDist);
  f("HitFlyDistRange", HitFlyDistRange);
  f("HitFlySpeedXZRange", HitFlySpeedXZRange);
  f("HitFlyGravity", HitFlyGravity);
  f("HitFlyProb", HitFlyProb);
  f("DeadDropDelay", DeadDropDelay);
  f("DeadDropDuration", DeadDropDuration);
  f("DeadDropGravity", DeadDropGravity);
  f("EarlyWarningFadeInTime", EarlyWarningFadeInTime);
  f("EarlyWarningFadeOutTime", EarlyWarningFadeOutTime);
  f("EffectCountCut", EffectCountCut);
  f("MaxArmyCommandPreFrame", MaxArmyCommandPreFrame);
  f("MaxArmyCommandBlockFrameCount", MaxArmyCommandBlockFrameCount);
  f("TrailArray", TrailArray);
  f("MechaMarchPlaneResName", MechaMarchPlaneResName);
  f("SmallMonsterUnderFootModel", SmallMonsterUnderFootModel);
  f("BigMonsterUnderFootModel", BigMonsterUnderFootModel);
}

}  // namespace ECS::Zarn
