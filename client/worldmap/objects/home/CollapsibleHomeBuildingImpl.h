/*
 * Separates the home's logic from the way a building is drawn: the logic speaks to an interface,
 * and the class below carries it out with a model that is attached and detached from outside.
 * Before Attach and after Detach, only a given object can still answer.
 */
#pragma once
#include "worldmap/objects/home/CollapsibleModel.h"

namespace SlgGame {

// What the home's logic, in the hot-update half, asks of a building's picture.
class IHomeBuildingModel {
 public:
  // Virtual, so that an implementation can be deleted through the interface.
  virtual ~IHomeBuildingModel() = default;
  virtual int64_t ObjID() const = 0;
  virtual std::string ResName() const = 0;
  virtual bool ChangeShaderOffset() const = 0;
  virtual void ChangeShaderOffset(bool change) = 0;
  // The two forms differ in kind: this one takes a finished object, the other the name of a
  // resource to load.
  virtual void ChangeRes(host::GameObject* go) = 0;
  virtual void ChangeRes(const std::string& resName, float scale, Action<> callback) = 0;
  virtual void SwitchRes(const std::string& resName, float scale, Action<> callback) = 0;
  virtual host::GameObject* GameObject() const = 0;
  virtual host::Vec3 Position() const = 0;
  virtual void Position(const host::Vec3& position) = 0;
  virtual int Layer() const = 0;
  virtual void Layer(int layer) = 0;
  virtual void Release() = 0;
  virtual void OnRemove() = 0;
  virtual void SetVisible(bool visible, bool render) = 0;
  virtual void PlayAnimation(Collapsiable::eCollapsibleAnimationState state) = 0;
  virtual void StopAnimation() = 0;
  virtual void SetZOffset(float offset) = 0;
};

// A building as a model under the castle's root. An object that is given with ChangeRes goes before the model where object,
// position and layer are asked for.
class CollapsibleHomeBuildingImpl : public IHomeBuildingModel {
 public:
  // Raised by SetVisible and SetChildVisible, so a change to a mere child raises them as well.
  Action<> OnShow, OnHide;

  // The model must already belong to a shared_ptr, or shared_from_this throws. A null detaches.
  void Attach(Collapsiable::CollapsibleModel* model) { _model = model ? model->shared_from_this() : nullptr; }
  void Detach() { _model = nullptr; }

  // An id of 0 stands for no model; a given object has no influence on id or resource name.
  int64_t ObjID() const override { return _model ? _model->ObjId : 0; }
  std::string ResName() const override { return _model ? _model->ModelParam.ResName() : ""; }
  bool ChangeShaderOffset() const override { return changeShaderOffset_; }
  // The flag is only stored here for others to read back.
  void ChangeShaderOffset(bool change) override { changeShaderOffset_ = change; }
  // The model stays attached behind the object. A null takes the object away, and the model
  // answers again.
  void ChangeRes(host::GameObject* go) override { _customerObject = go; }
  void ChangeRes(const std::string& resName, float scale, Action<> callback) override;
  void SwitchRes(const std::string& resName, float scale, Action<> callback) override;
  host::GameObject* GameObject() const override;
  host::Vec3 Position() const override;
  void Position(const host::Vec3& position) override;
  int Layer() const override;
  void Layer(int layer) override;
  void Release() override;   // the model stays attached
  void OnRemove() override;  // it leaves its node
  void SetVisible(bool visible, bool render) override;
  void PlayAnimation(Collapsiable::eCollapsibleAnimationState state) override;
  void StopAnimation() override;
  void SetZOffset(float offset) override;

  bool IsVisible() const;
  bool IsRenderVisible() const;
  void SetRenderVisible(bool render);
  void SetChildVisible(const std::string& childName, bool visible);
  void CollapsibleVisibleCallback(Action<bool> callback);
  void ChangeColor(const host::Color& color);

 private:
  // Only the object's own switch is asked, so it counts as shown even under an inactive parent.
  bool CustomerShows() const { return _customerObject && _customerObject->ActiveSelf(); }

  // A share in the model, which keeps it alive for as long as it is attached.
  std::shared_ptr<Collapsiable::CollapsibleModel> _model;
  // The object belongs to whoever gave it; this class never destroys it.
  Ref<host::GameObject> _customerObject;
  bool changeShaderOffset_ = false;
};

}  // namespace SlgGame
