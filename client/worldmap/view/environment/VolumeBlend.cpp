#include "worldmap/view/environment/VolumeBlend.h"

namespace Velkin::BigSceneFx {

void VolumeBlend::Begin(host::Volume* volume, host::VolumeProfile* from, host::VolumeProfile* to) {
  Clear();
  _volume = volume;
  _from = from;
  if (!from && volume) {
    // Where it cuts another blend short, from what is on the screen.
    if (volume->HasInstantiatedProfile()) _halfWay = volume->Profile().Clone();
    _from = _halfWay ? _halfWay.get() : volume->SharedProfile();
  }
  _to = to;
  _working = nullptr;
}

void VolumeBlend::Clear() {
  _volume = nullptr;
  host::DestroyNow(std::exchange(_halfWay, nullptr));
}

void VolumeBlend::Step(float t) {
  if (!_volume || !_from || !_to) return;
  // Also after a temporary ambient had the volume for a while.
  if (!_working) _volume->Profile(_working = _from->Clone());
  for (const host::VolumeProfile* profile : {_from.get(), _to.get()}) {
    for (const auto& component : profile->Components()) {
      if (!component->active) continue;
      const Type& type = component->GetType();
      host::VolumeComponent& current = _working->Add(type);
      current.Blend(Side(*_from, type), Side(*_to, type), t);
      current.active = true;
    }
  }
}

const host::VolumeComponent& VolumeBlend::Side(const host::VolumeProfile& profile, const Type& type) {
  if (const host::VolumeComponent* own = profile.Get(type); own && own->active) return *own;
  for (const auto& plain : _defaults)
    if (&plain->GetType() == &type) return *plain;
  return *_defaults.emplace_back(type.New<host::VolumeComponent>());
}

}  // namespace Velkin::BigSceneFx
