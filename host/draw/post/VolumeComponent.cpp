/*
 * Lets code that knows no concrete class blend, copy and read its values. Parameters enter their
 * owner's list as they are constructed, in the order of their declaration, so two components of
 * one class have matching lists and can be paired by index. Hence the check for the same class
 * before two are combined.
 */
#include "host/draw/post/VolumeComponent.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "host/base/Numbers.h"

namespace host {

VolumeParameter::VolumeParameter(VolumeComponent* owner, const char* name) : name_(name) { owner->parameters_.push_back(this); }

template <class T>
void Parameter<T>::Value(const T& value) {
  // fmax and fmin pass over NaN, so NaN ends at the lower limit.
  if constexpr (std::is_same_v<T, float>) value_ = std::fmin(std::fmax(value, min_), max_);
  else if constexpr (std::is_same_v<T, int>)
    value_ = float(value) < min_ ? Truncate(min_) : float(value) > max_ ? Truncate(max_) : value;
  else value_ = value;
}

template <class T>
void Parameter<T>::Blend(const VolumeParameter& from, const VolumeParameter& to, float t) {
  // Copied before anything is written, because Override passes this same parameter as `from`.
  const T a = static_cast<const Parameter&>(from).value_, b = static_cast<const Parameter&>(to).value_;
  overrideState = from.overrideState || to.overrideState;
  value_ = t > 0 ? b : a;
  if (t <= 0 || t >= 1) return;
  if constexpr (std::is_same_v<T, float>) value_ = std::lerp(a, b, t);
  // In double, since a float cannot hold every int exactly, then rounded: halfway from 0 to 3
  // gives 2.
  if constexpr (std::is_same_v<T, int>) value_ = int(std::lround(std::lerp(double(a), double(b), t)));
  if constexpr (std::is_same_v<T, Color>)
    value_ = {std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t), std::lerp(a.b, b.b, t), std::lerp(a.a, b.a, t)};
}

template <class T>
void Parameter<T>::Read(FieldList& f) {
  std::optional<T> given;
  if (overrideState) given = value_;
  f(name_, given);
  // Goes through Override, so that a number from a file is held to its limits: a bloom intensity
  // of 1000 becomes 100.
  if (given) Override(*given);
}

// The definitions above are in no header, so a type without its line here fails to link.
template class Parameter<float>;
template class Parameter<int>;
template class Parameter<Color>;
template class Parameter<Ref<Texture>>;

void VolumeComponent::SetAllOverridesTo(bool state) {
  for (VolumeParameter* parameter : parameters_) parameter->overrideState = state;
}

void VolumeComponent::Reset() {
  for (VolumeParameter* parameter : parameters_) parameter->Reset();
}

void VolumeComponent::RequireSameClass(const VolumeComponent& other) const {
  if (&other.GetType() != &GetType()) throw std::invalid_argument("a " + other.GetType().Name() + " is no " + GetType().Name());
}

void VolumeComponent::Blend(const VolumeComponent& from, const VolumeComponent& to, float t) {
  RequireSameClass(from);
  RequireSameClass(to);
  for (size_t i = 0; i < parameters_.size(); ++i) parameters_[i]->Blend(*from.parameters_[i], *to.parameters_[i], t);
}

void VolumeComponent::Override(const VolumeComponent& other, float weight) {
  RequireSameClass(other);
  for (size_t i = 0; i < parameters_.size(); ++i)
    if (other.parameters_[i]->overrideState) parameters_[i]->Blend(*parameters_[i], *other.parameters_[i], weight);
}

std::unique_ptr<VolumeComponent> VolumeComponent::Clone() const {
  std::unique_ptr<VolumeComponent> copy(GetType().New<VolumeComponent>());
  // Blending from itself to itself at 1 copies values and override states unchanged; `active` is
  // no parameter and needs its own line.
  copy->Blend(*this, *this, 1);
  copy->active = active;
  return copy;
}

void VolumeComponent::Fields(FieldList& f) {
  f("active", active);
  for (VolumeParameter* parameter : parameters_) parameter->Read(f);
}

}  // namespace host
