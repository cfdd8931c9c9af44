/*
 * Collects a name, placement, layer and load priority for a visual, and remembers which of them
 * were set. A getter answers a default where nothing was set, so a caller asks the matching Has
 * method to tell a default from a chosen value. Clear forgets everything, which a pooled record
 * needs before its next use.
 */
#pragma once
#include <optional>
#include <string>

#include "resources/IResourceManager.h"
#include "worldmap/view/ViewMath.h"

namespace Velkin::BigSceneFx::View {

// What a visual shows and where, for VF::SetParam, which copies what was set. Take one with Get and Release it afterwards, or
// keep one of your own.
class SimpleGameObjParam {
 public:
  static SimpleGameObjParam* Get();
  static void Release(SimpleGameObjParam* p);
  void Release() { Release(this); }
  void Clear();

  const std::string& ResName() const { return _res; }
  // An empty name counts as set too, so SetParam passes it on to the visual.
  void ResName(std::string_view name) {
    _res = name;
    _hasResName = true;
  }
  bool HasResName() const { return _hasResName; }

  Vec3 Position() const { return _position.value_or(Vec3(0)); }
  void Position(const Vec3& position) { _position = position; }
  bool HasPosition() const { return _position.has_value(); }
  Vec3 LocalPosition() const { return _localPosition.value_or(Vec3(0)); }
  void LocalPosition(const Vec3& position) { _localPosition = position; }
  bool HasLocalPosition() const { return _localPosition.has_value(); }

  Quat Rotation() const { return _rotation.value_or(host::kNoRotation); }
  void Rotation(const Quat& rotation) { _rotation = rotation; }
  bool HasRotation() const { return _rotation.has_value(); }
  Quat LocalRotation() const { return _localRotation.value_or(host::kNoRotation); }
  void LocalRotation(const Quat& rotation) { _localRotation = rotation; }
  bool HasLocalRotation() const { return _localRotation.has_value(); }

  // The default is 1 on each axis, since 0 would shrink the visual to nothing.
  Vec3 Scale() const { return _scale.value_or(Vec3(1)); }
  void Scale(const Vec3& scale) { _scale = scale; }
  bool HasScale() const { return _scale.has_value(); }
  int32_t Layer() const { return _layer.value_or(-1); }
  void Layer(int32_t layer) { _layer = layer; }
  bool HasLayer() const { return _layer.has_value(); }
  Resources::LoadPriority LoadPriority() const { return _loadPriority.value_or(Resources::LoadPriority::Default); }
  void LoadPriority(Resources::LoadPriority priority) { _loadPriority = priority; }
  bool HasLoadPriority() const { return _loadPriority.has_value(); }

  void SetRotation(float eulerY) { Rotation(host::FromEuler({0, eulerY, 0})); }
  void SetLocalRotation(float euler) { LocalRotation(host::FromEuler({euler, 0, 0})); }  // about x
  void SetScale(float s) { Scale(Vec3(s)); }
  // Turns about y, where SetLocalRotation turns about x. With 90 and 2 the point (0, 0, 1) of the
  // visual lands 2 along x from its position.
  void SetLocalRotationAndScale(float eulerY, float scale) {
    SetScale(scale);
    LocalRotation(host::FromEuler({0, eulerY, 0}));
  }

 private:
  std::string _res;
  bool _hasResName = false;
  // Empty means not set, which a zero vector couldn't tell from a position at the origin.
  std::optional<Vec3> _position, _localPosition, _scale;
  std::optional<Quat> _rotation, _localRotation;
  std::optional<int32_t> _layer;
  std::optional<Resources::LoadPriority> _loadPriority;
};

}  // namespace Velkin::BigSceneFx::View
