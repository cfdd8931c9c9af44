#pragma once
// One group of settings for the picture as a whole. The game adds its own, which its passes read from the VolumeStack:
//
//   class Frost : public VolumeComponent {
//     DESCRIBE(Frost, VolumeComponent)
//    public:
//     Parameter<float> strength{this, "strength", 0, 0, 1};
//   };
//   REGISTER(Frost);
#include <limits>
#include <memory>
#include <vector>

#include "host/draw/Texture.h"
#include "host/objects/Fields.h"

namespace host {

class VolumeComponent;

class VolumeParameter {
 public:
  // Only overridden values count when volumes are blended. In a file, all that are named are.
  bool overrideState = false;

  VolumeParameter(VolumeComponent* owner, const char* name);
  VolumeParameter(const VolumeParameter&) = delete;

 protected:
  ~VolumeParameter() = default;
  const char* const name_;

 private:
  friend class VolumeComponent;
  virtual void Reset() = 0;
  virtual void Blend(const VolumeParameter& from, const VolumeParameter& to, float t) = 0;
  virtual void Read(FieldList& f) = 0;
};

// For float, int, Color and Ref<Texture>. Numbers are held between their limits; a texture switches as soon as a blend begins.
template <class T>
class Parameter final : public VolumeParameter {
 public:
  Parameter(VolumeComponent* owner, const char* name, T value = {}, float min = std::numeric_limits<float>::lowest(),
            float max = std::numeric_limits<float>::max())
      : VolumeParameter(owner, name), value_(value), first_(value), min_(min), max_(max) {}

  const T& Value() const { return value_; }
  void Value(const T& value);
  void Override(const T& value) {
    Value(value);
    overrideState = true;
  }

 private:
  void Reset() override {
    value_ = first_;
    overrideState = false;
  }
  void Blend(const VolumeParameter& from, const VolumeParameter& to, float t) override;
  void Read(FieldList& f) override;

  T value_, first_;
  float min_, max_;
};

class VolumeComponent {
  DESCRIBE(VolumeComponent)

 public:
  VolumeComponent() = default;
  virtual ~VolumeComponent() = default;
  VolumeComponent(const VolumeComponent&) = delete;

  bool active = true;

  void SetAllOverridesTo(bool state);
  // Back to the values of a new one.
  void Reset();
  // The others must be of this class. Becomes `from` at 0 and `to` at 1, and overrides what either overrides.
  void Blend(const VolumeComponent& from, const VolumeComponent& to, float t);
  // Moves towards the values that `other` overrides.
  void Override(const VolumeComponent& other, float weight);
  std::unique_ptr<VolumeComponent> Clone() const;
  void Fields(FieldList& f);

 private:
  friend class VolumeParameter;
  void RequireSameClass(const VolumeComponent& other) const;
  std::vector<VolumeParameter*> parameters_;
};

}  // namespace host
