/*
 * Makes the renderers below an object pulse by writing an intensity through one shared property
 * block. StartColorWave has to come first, as it collects the renderers that later writes go to.
 * Stopping or disabling writes 1 once more.
 */
#include "render/effects/CSMatColorIndensity.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

REGISTER(CSMatColorIndensity);

void CSMatColorIndensity::StartColorWave(float min, float max, float speed) {
  // Collected anew at each start, so children added since then join in.
  auto found = gameObject()->GetComponentsInChildren<host::Renderer>();
  renders.emplace(found.begin(), found.end());
  _minIndensity = min;
  _maxIndensity = max;
  _speed = speed;
  playingWave = true;
}

void CSMatColorIndensity::StopColorWave() {
  playingWave = false;
  ChangeMatColor(1);
}

void CSMatColorIndensity::OnDisable() {
  // If no wave was ever started there is nothing to reset, and ChangeMatColor would only log an
  // error.
  if (renders) StopColorWave();
}

void CSMatColorIndensity::Update() {
  if (!playingWave) return;
  // A triangle wave with a period of 2: time times speed of 0, 0.5, 1 and 1.5 gives 0, 0.5, 1 and
  // 0.5.
  float wave = 1 - std::abs(float(std::fmod(host::Clock::Time() * _speed, 2)) - 1);
  ChangeMatColor(std::lerp(_minIndensity, _maxIndensity, wave));
}

void CSMatColorIndensity::ChangeMatColor(float indensity) {
  static const host::PropertyId BaseColorIndensityKey = "_BaseColorIndensity";
  if (!renders) return VlkGame::D::Error("[CSMaterialColorIndensity.ChangeMatColor]没有Render组件，不能使用此脚本！");
  propertyBlock.SetFloat(BaseColorIndensityKey, indensity);
  for (host::Renderer* renderer : *renders)
    if (renderer) renderer->SetPropertyBlock(&propertyBlock);
}

}  // namespace SlgGame
