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
  const bool cutsShort = !from && _working && volume == _volume.get();
  _volume = to ? volume : nullptr;
  if (!_volume) return;
  if (cutsShort) {  // another blend: from what is on the screen
    for (Effect& effect : _effects) effect = {_working->Add(effect.to->GetType()).Clone(), FirstValues(*effect.to)};
  } else {
    _effects.clear();
    if (!from) from = volume->SharedProfile();
    if (from)
      for (const auto& effect : from->Components())
        if (effect->active) _effects.push_back({effect->Clone(), FirstValues(*effect)});
  }
  for (const auto& effect : to->Components()) {
    if (!effect->active) continue;
    auto same = std::ranges::find_if(_effects, [&](const Effect& one) { return &one.to->GetType() == &effect->GetType(); });
    if (same == _effects.end()) _effects.push_back({FirstValues(*effect), effect->Clone()});
    else same->to = effect->Clone();
  }
  _working = nullptr;
}

void VolumeBlend::Step(float t) {
  if (!_volume) return;
  const bool isNew = !_working;  // at first, and after a temporary ambient had the volume for a while
  if (isNew) _volume->Profile(_working = new VolumeProfile);
  for (const Effect& effect : _effects) _working->Add(effect.to->GetType()).Blend(*effect.from, *effect.to, t);
  if (isNew) SlgGame::Facade::Cam::ChangeCameraState(_volume->GetComponent<host::Camera>());
}

}  // namespace Velkin::BigSceneFx
