#include "worldmap/view/environment/VolumeBlend.h"

#include <algorithm>

#include "facade/Cam.h"
#include "host/draw/Camera.h"
#include "host/draw/post/PostEffects.h"

namespace Velkin::BigSceneFx {

using host::VolumeComponent;
using host::VolumeProfile;

namespace {

// With its first values, one of each class that an ambient has had.
std::vector<std::unique_ptr<VolumeComponent>> effects;

void Know(const VolumeProfile* ambient) {
  if (!ambient) return;
  for (const auto& effect : ambient->Components()) {
    const Type& type = effect->GetType();
    // Dialogs turn this one on, also where an ambient lists it.
    if (&type == &TypeOf<host::TemporalBlur>() && !effect->active) continue;
    if (std::ranges::none_of(effects, [&](const auto& known) { return &known->GetType() == &type; }))
      effects.emplace_back(type.New<VolumeComponent>());
  }
}

const VolumeComponent* ActiveIn(const VolumeProfile& profile, const Type& type) {
  const VolumeComponent* effect = profile.Get(type);
  return effect && effect->active ? effect : nullptr;
}

}  // namespace

void VolumeBlend::Begin(host::Volume* volume, VolumeProfile* from, VolumeProfile* to) {
  Clear();
  if (!volume || !to) return;
  for (const VolumeProfile* ambient : {volume->SharedProfile(), from, to}) Know(ambient);
  _volume = volume;
  _from = from;
  _to = to;
  if (from) return;
  // Where it cuts another blend short, from what is on the screen.
  VolumeProfile& working = volume->Profile();
  _from = _halfWay = working.Clone();
  // Where the tier or the last ambient has one off, the first step adds it anew and asks the tier.
  for (const auto& plain : effects)
    if (!ActiveIn(working, plain->GetType())) working.Take(plain->GetType(), nullptr);
}

void VolumeBlend::Clear() {
  _volume = nullptr;
  host::DestroyNow(std::exchange(_halfWay, nullptr));
}

void VolumeBlend::Step(float t) {
  if (!_volume || !_from || !_to) return;
  VolumeProfile& working = _volume->Profile();
  bool isNew = false;
  for (const auto& plain : effects) {
    const Type& type = plain->GetType();
    const VolumeComponent *from = ActiveIn(*_from, type), *to = ActiveIn(*_to, type);
    if (!from && !to) {
      working.Take(type, nullptr);  // of a temporary ambient, which had the volume for a while
      continue;
    }
    isNew |= !working.Get(type);
    working.Add(type).Blend(from ? *from : *plain, to ? *to : *plain, t);
  }
  if (isNew) SlgGame::Facade::Cam::ChangeCameraState(_volume->GetComponent<host::Camera>());
}

void VolumeBlend::Show(host::Volume& volume, const VolumeProfile* ambient) {
  Know(volume.SharedProfile());
  Know(ambient);
  for (const auto& plain : effects) volume.Profile().Take(plain->GetType(), ambient);
}

void VolumeBlend::Share(host::Volume& volume, VolumeProfile* ambient) {
  if (volume.HasInstantiatedProfile()) Show(volume, ambient);
  volume.SharedProfile(ambient);
}

}  // namespace Velkin::BigSceneFx
