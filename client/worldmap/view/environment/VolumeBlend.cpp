/*
 * Fades post-processing effect by effect, matched by type. Begin pairs a start and an end for each
 * effect; Step then writes the mixture into a working profile that the volume shows, leaving the
 * source profiles untouched.
 */
#include "worldmap/view/environment/VolumeBlend.h"

#include <algorithm>

#include "facade/Cam.h"
#include "host/draw/Camera.h"

namespace Velkin::BigSceneFx {

using host::VolumeComponent;
using host::VolumeProfile;

static std::unique_ptr<VolumeComponent> FirstValues(const VolumeComponent& effect) {
  return std::unique_ptr<VolumeComponent>(effect.GetType().New<VolumeComponent>());
}

void VolumeBlend::Begin(host::Volume* volume, const VolumeProfile* from, const VolumeProfile* to) {
  if (_working && volume == _volume.get()) {
    for (Effect& effect : _effects) {
      // The start is what is on screen now, so `from` is ignored here. The end is reset to first
      // values, so that effects the new target lacks fade out.
      if (const VolumeComponent* shown = _working->Get(effect.to->GetType())) effect.from = shown->Clone();
      effect.to = FirstValues(*effect.to);
    }
  } else {
    _volume = volume;
    _working = nullptr;
    _effects.clear();
    if (from)
      for (const auto& effect : from->Components())
        if (effect->active) _effects.push_back({effect->Clone(), FirstValues(*effect)});
  }
  if (!to) return;
  for (const auto& effect : to->Components()) {
    if (!effect->active) continue;
    auto same = std::ranges::find_if(_effects, [&](const Effect& one) { return &one.to->GetType() == &effect->GetType(); });
    if (same == _effects.end()) _effects.push_back({FirstValues(*effect), effect->Clone()});
    else same->to = effect->Clone();
  }
}

void VolumeBlend::Step(float t) {
  if (!_volume) return;
  bool isNew = !_working;  // at first, and after a temporary ambient had the volume for a while
  if (isNew) _volume->Profile(_working = new VolumeProfile);
  for (const Effect& effect : _effects) {
    const Type& type = effect.to->GetType();
    // Must be asked before Add, which puts the type there. The camera is then told once per step,
    // however many effects are new.
    isNew |= !_working->Get(type);
    _working->Add(type).Blend(*effect.from, *effect.to, t);
  }
  if (isNew) SlgGame::Facade::Cam::ChangeCameraState(_volume->GetComponent<host::Camera>());
}

}  // namespace Velkin::BigSceneFx
