/*
 * Blends the profiles of the enabled volumes into the settings for one camera. Volumes enter a
 * list common to all cameras when enabled and leave it when disabled; VolumeStack::Update sorts
 * that list, skips what does not apply to the camera and lays the rest over the first values.
 * Update has to run before the stack is read, or the values are those of an earlier call.
 */
#include "host/draw/post/Volume.h"

#include <algorithm>
#include <stdexcept>

#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(VolumeProfile);
REGISTER(Volume);

namespace {

using Components = std::vector<std::unique_ptr<VolumeComponent>>;

std::vector<Volume*> volumes;

VolumeComponent* Find(const Components& components, const Type& type) {
  for (const auto& component : components)
    if (&component->GetType() == &type) return component.get();
  return nullptr;
}

VolumeComponent& Append(Components& components, const Type& type) {
  if (!type.Is(TypeOf<VolumeComponent>()) || !type.CanCreate())
    throw std::invalid_argument(type.Name() + " is no volume component");
  return *components.emplace_back(type.New<VolumeComponent>());
}

}  // namespace

VolumeComponent* VolumeProfile::Get(const Type& type) const { return Find(components_, type); }

VolumeComponent& VolumeProfile::Add(const Type& type, bool overrides) {
  // `overrides` has no effect on a component that is already there.
  if (VolumeComponent* known = Get(type)) return *known;
  VolumeComponent& component = Append(components_, type);
  component.SetAllOverridesTo(overrides);
  return component;
}

VolumeProfile* VolumeProfile::Clone() const {
  auto* copy = new VolumeProfile;
  copy->Name(Name());
  for (const auto& component : components_) copy->components_.push_back(component->Clone());
  return copy;
}

void VolumeProfile::Fields(FieldList& f) {
  // Entered only where the file names the class.
  struct Named {
    VolumeProfile& profile;
    const Type& type;
    void Fields(FieldList& f) { profile.Add(type).Fields(f); }
  };
  for (const Type* type : Type::Derived(TypeOf<VolumeComponent>())) {
    Named named{*this, *type};
    if (type != &TypeOf<VolumeComponent>()) f(type->Name().c_str(), named);
  }
}

VolumeProfile& Volume::Profile() {
  // Once the copy has been destroyed, the next call makes a new one from the shared profile.
  if (!own_) own_ = shared_ ? shared_->Clone() : new VolumeProfile;
  return *own_;
}

void Volume::Profile(VolumeProfile* profile) {
  // Handing in the profile it already owns must do nothing, or that profile would be destroyed
  // while in use.
  if (profile != own_) DestroyNow(std::exchange(own_, profile));
}

void Volume::OnEnable() { volumes.push_back(this); }
void Volume::OnDisable() { std::erase(volumes, this); }
void Volume::OnDestroyed() {
  Component::OnDestroyed();
  Profile(nullptr);
}

void Volume::Fields(FieldList& f) {
  f("profile", shared_);
  f("isGlobal", global_);
  f("weight", weight_);
  f("priority", priority_);
}

VolumeComponent& VolumeStack::Get(const Type& type) {
  if (VolumeComponent* known = Find(components_, type)) return *known;
  VolumeComponent& component = Append(components_, type);
  // Asking for a class that no volume has set must not make it look active.
  component.active = false;
  return component;
}

void VolumeStack::Update(const Camera& camera) {
  for (const auto& component : components_) {
    component->Reset();
    component->active = false;
  }
  auto lower = [](const Volume* a, const Volume* b) { return a->priority_ < b->priority_; };
  // An insertion sort that puts each volume behind those of equal priority, so that ties keep
  // their order: 0, 2, 1 becomes 0, 1, 2.
  for (auto at = volumes.begin(); at != volumes.end(); ++at)
    std::rotate(std::upper_bound(volumes.begin(), at, *at, lower), at, at + 1);
  for (const Volume* volume : volumes) {
    const VolumeProfile* profile = volume->own_ ? volume->own_ : volume->shared_;
    // Written so that a weight of NaN is skipped too. The layer is the number of a bit: layer 3
    // needs the 8 in the mask.
    if (!profile || !(volume->weight_ > 0) || !(camera.VolumeLayerMask() >> volume->gameObject()->Layer() & 1)) continue;
    if (!volume->global_ && volume->gameObject() != camera.gameObject()) continue;
    for (const auto& component : profile->Components()) {
      if (!component->active) continue;
      VolumeComponent& blended = Get(component->GetType());
      blended.Override(*component, volume->weight_);
      blended.active = true;
    }
  }
}

}  // namespace host
