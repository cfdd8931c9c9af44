/*
 * Fits an object to the quality level by switching parts off or capping its particles. The parts
 * follow each change of the setting while the component is enabled. The cap is set once, in Awake,
 * from the automatic level.
 */
#include "render/effects/PrefabQualityAdaptive.h"

#include "facade/Quality.h"
#include "host/particles/ParticleSystem.h"
#include "render/quality/QualityMod.h"

using SlgGame::QualityMod;

REGISTER(PrefabQualityAdaptive);
REGISTER(SetParticleMaxSize);

void PrefabQualityAdaptive::QualityLevelConfig::ApplyHideObjects(bool isHide) const {
  for (host::GameObject* object : HideObjects)
    if (object) object->SetActive(!isHide);
}

void PrefabQualityAdaptive::Refresh(int qualityLevel) {
  // At level 2 the indexes from 1 up are hidden, and index 0 is shown again. The wider type keeps
  // the subtraction from overflowing.
  for (const QualityLevelConfig& config : QualityLevels)
    config.ApplyHideObjects(config.QualityLevelIndex >= int64_t(qualityLevel) - 1);
}

void PrefabQualityAdaptive::FollowTier() { Refresh(int(QualityMod::Inst().Level())); }
void PrefabQualityAdaptive::OnEnable() {
  SlgGame::Facade::Quality::OnQualitySettingChanged += {this, &PrefabQualityAdaptive::FollowTier};
  FollowTier();
}
void PrefabQualityAdaptive::OnDisable() {
  SlgGame::Facade::Quality::OnQualitySettingChanged -= {this, &PrefabQualityAdaptive::FollowTier};
}

void SetParticleMaxSize::Awake() {
  auto* particles = GetComponent<host::ParticleSystem>();
  if (!particles) return Enabled(false);
  const int byLevel[] = {0, Low, Middle, Height, Height};
  // A negative level becomes a huge number here and fails the range check.
  auto level = size_t(QualityMod::Inst().AutoLevel());
  if (level < std::size(byLevel) && byLevel[level] > 0) particles->Main().maxParticles = byLevel[level];
}
