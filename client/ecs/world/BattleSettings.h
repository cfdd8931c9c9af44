#pragma once
#include <cstdint>

namespace ECS::Zarn {

// How much of armies is shown. The map tells how near the camera is; the switches are the hot-update half's. They outlast
// restarts. Main thread only.
class BattleSettings {
 public:
  // Raised by a change, and lowered by who has acted on it. MapLodChanged serves both levels.
  static bool SimpleModeChanged, MapLodChanged;
  static bool DisableHeroSkillEffect, DisableSoldierSkillEffect, DisableFightingEffect;
  static int32_t PlayEffectProb;  // of optional effects, in percent
  static int32_t LowQualityUnitScore, MediumQualityUnitScore, HighQualityUnitScore;
  static bool MarchMechaFlyHeightState;  // marching mechas fly high

  // No soldiers in row formations, and no effects of other players' skills.
  static bool SimpleMode() { return sSimpleMode; }
  static void SimpleMode(bool simple) {
    SimpleModeChanged |= simple != sSimpleMode;
    sSimpleMode = simple;
  }
  static int32_t MapLod() { return sMapLod; }  // 1 to 4
  static void MapLod(int32_t lod) {
    MapLodChanged |= lod != sMapLod;
    sMapLod = lod;
  }
  static int32_t ViewLod() { return sViewLod; }  // 1 to 7
  static void ViewLod(int32_t lod) {
    MapLodChanged |= lod != sViewLod;
    sViewLod = lod;
  }
  static bool IsPlayingRTS() { return sPlayingRTS; }
  static void IsPlayingRTS(bool playing) { sPlayingRTS = playing; }
  // That of SArmyUnitGlobalScale; 1 without a world.
  static float ArmyUnitGlobalScale();
  static void ArmyUnitGlobalScale(float scale);

  static bool DisableUnits() { return sViewLod > 2; }
  static bool DisableSoldier() { return sSimpleMode || DisableUnits(); }
  static bool ShowIcon() { return sViewLod > 2; }
  static bool ForceShowIcon() { return sViewLod > 3; }
  // The quality is Low, or the device is rated so.
  static bool IsLowMode();
  static bool IsInHome();
  static bool IsOutHome();
  static int32_t UnitQualityScoreLimit();

 private:
  static bool sSimpleMode, sPlayingRTS;
  static int32_t sMapLod, sViewLod;
};

}  // namespace ECS::Zarn
