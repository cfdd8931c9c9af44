/*
 * Gives visuals without a scene object a render that stores values and throws on what it can't
 * carry out. StoredRender holds what its derived classes have in common and offers them Refuse;
 * ECSObjectRender adds two visibility flags and refuses the rest. The setters do nothing beyond
 * storing, so a changed value has an effect just where other code reads it.
 */
#pragma once
#include <stdexcept>

#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

// Base of the renders that have no scene object: they keep what they are told, and refuse what would need one.
class StoredRender : public IGameObjectRender {
  DESCRIBE_AS("Velkin.BigSceneFx.View.StoredRender", StoredRender, IGameObjectRender)

 public:
  const std::string& Name() const override { return _name; }
  void Name(const std::string& name) override { _name = name; }
  const std::string& ResName() const override { return _resName; }
  void ResName(const std::string& name) override { _resName = name; }
  // Position and LocalPosition are stored apart: setting one leaves the other as it was, since no
  // parent is known to derive it from. The same goes for the rotations.
  Vec3 Position() const override { return _position; }
  void Position(const Vec3& position) override { _position = position; }
  Vec3 LocalPosition() const override { return _localPosition; }
  void LocalPosition(const Vec3& position) override { _localPosition = position; }
  Quat Rotation() const override { return _rotation; }
  void Rotation(const Quat& rotation) override { _rotation = rotation; }
  Quat LocalRotation() const override { return _localRotation; }
  void LocalRotation(const Quat& rotation) override { _localRotation = rotation; }
  Vec3 Scale() const override { return _scale; }
  void Scale(const Vec3& scale) override { _scale = scale; }
  int Layer() const override { return _layer; }
  void Layer(int layer) override { _layer = layer; }

  void AttachTo(IBindingPoint*) override { Refuse("AttachTo"); }
  void Detach() override { Refuse("Detach"); }
  void SetChildVisible(const std::string&, bool) override { Refuse("SetChildVisible"); }
  void ChangeColor(const host::Color&, float) override { Refuse("ChangeColor"); }
  void SetZOffset(float) override { Refuse("SetZOffset"); }

 protected:
  // Being noreturn, it lets GetBindingPoint end without a return value. typeid of *this gives the
  // run-time class, so the message names the derived render even if the call sits in the base.
  [[noreturn]] void Refuse(const char* operation, const char* why = "not supported") const {
    throw std::logic_error(host::ShortName(typeid(*this)) + "." + operation + " is " + why);
  }

 private:
  std::string _name, _resName;
  // The scale is 0, not 1, until it is set.
  Vec3 _position{0}, _localPosition{0}, _scale{0};
  Quat _rotation = host::kNoRotation, _localRotation = host::kNoRotation;
  int _layer = 0;
};

// For a visual that entities draw: it only keeps the values.
class ECSObjectRender : public StoredRender {
  DESCRIBE_AS("Velkin.BigSceneFx.View.ECSObjectRender", ECSObjectRender, StoredRender)

 public:
  bool Visible() const override { return _visible; }
  void Visible(bool visible) override { _visible = visible; }
  bool RenderVisible() const override { return _renderVisible; }
  void RenderVisible(bool visible) override { _renderVisible = visible; }
  // Stays false whatever is set, as this render loads no object.
  bool IsLoaded() const override { return false; }

  IBindingPoint* GetBindingPoint(const std::string&) override { Refuse("GetBindingPoint"); }
  void SetTransparent(float) override { Refuse("SetTransparent"); }
  void SetOpaque() override { Refuse("SetOpaque"); }
  void SetCanOverride(bool) override { Refuse("SetCanOverride"); }
  void SetCanFall(bool) override { Refuse("SetCanFall", "not implemented"); }
  void SetCanFire(bool) override { Refuse("SetCanFire", "not implemented"); }
  void SetResType(int) override { Refuse("SetResType", "not implemented"); }

 private:
  // Both start as hidden, and setting one leaves the other alone.
  bool _visible = false, _renderVisible = false;
};

}  // namespace Velkin::BigSceneFx::View
