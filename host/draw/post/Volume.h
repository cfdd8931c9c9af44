#pragma once
#include <memory>
#include <vector>

#include "host/draw/post/VolumeComponent.h"
#include "host/objects/Component.h"
#include "host/objects/DataAsset.h"

namespace host {

class Camera;

// At most one component of each class. Its file: { "VolumeProfile": { "Bloom": { "intensity": 0.6, "active": true } } }
class VolumeProfile : public DataAsset {
  DESCRIBE(VolumeProfile, DataAsset)

 public:
  const std::vector<std::unique_ptr<VolumeComponent>>& Components() const { return components_; }
  // None where it has none of exactly that class.
  VolumeComponent* Get(const Type& type) const;
  template <class T>
  T* Get() const {
    return static_cast<T*>(Get(TypeOf<T>()));
  }
  // The one it has, or a new one with all or none of its values overridden.
  VolumeComponent& Add(const Type& type, bool overrides = false);
  template <class T>
  T& Add(bool overrides = false) {
    return static_cast<T&>(Add(TypeOf<T>(), overrides));
  }
  VolumeProfile* Clone() const;

  void Fields(FieldList& f) override;
  bool Strict() const override { return true; }

 private:
  std::vector<std::unique_ptr<VolumeComponent>> components_;
};

// Puts a profile in force for the cameras whose volume layer mask has its layer.
class Volume : public Component {
  DESCRIBE(Volume, Component)

 public:
  VolumeProfile* SharedProfile() const { return shared_; }
  void SharedProfile(VolumeProfile* profile) { shared_ = profile; }
  // The working copy, made from the shared profile (or empty) when first asked for. While there is one it counts instead.
  VolumeProfile& Profile();
  // The volume owns it from now on, and destroys the one it had. None: the shared profile counts again.
  void Profile(VolumeProfile* profile);
  bool HasInstantiatedProfile() const { return bool(own_); }

  // One that isn't holds only for the camera on its own object.
  bool IsGlobal() const { return global_; }
  void IsGlobal(bool global) { global_ = global; }
  float Weight() const { return weight_; }  // 0 to 1
  void Weight(float weight) { weight_ = weight; }
  float Priority() const { return priority_; }  // the highest has the last word
  void Priority(float priority) { priority_ = priority; }

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;

 private:
  friend class VolumeStack;
  Ref<VolumeProfile> shared_, own_;
  bool global_ = true;
  float weight_ = 1, priority_ = 0;
};

// All volumes of a camera, blended over the first values. A component is active where some volume's is.
class VolumeStack {
 public:
  void Update(const Camera& camera);
  template <class T>
  const T& Get() {
    return static_cast<T&>(Get(TypeOf<T>()));
  }

 private:
  VolumeComponent& Get(const Type& type);
  std::vector<std::unique_ptr<VolumeComponent>> components_;
};

}  // namespace host
