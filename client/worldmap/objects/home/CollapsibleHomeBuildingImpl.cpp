/*
 * Passes what is asked of a building's picture on to its model or to an object given in its place.
 * For object, position and layer the given object comes first, while resources, colour and
 * animation concern the model alone. With neither of them, reads give a null, zero or false and
 * changes do nothing.
 */
#include "worldmap/objects/home/CollapsibleHomeBuildingImpl.h"

#include "worldmap/objects/home/CollapsibleNode.h"

namespace SlgGame {

using Collapsiable::CollapsibleModel;

namespace {

// Whether that was a change.
bool Toggle(host::GameObject* go, bool active) {
  if (!go || go->ActiveSelf() == active) return false;
  go->SetActive(active);
  return true;
}

}  // namespace

host::GameObject* CollapsibleHomeBuildingImpl::GameObject() const {
  if (_customerObject) return _customerObject;
  return _model ? _model->TryGetGameObject() : nullptr;
}

host::Vec3 CollapsibleHomeBuildingImpl::Position() const {
  if (_customerObject) return _customerObject->transform()->Position();
  return _model ? _model->Position() : host::Vec3(0);
}

void CollapsibleHomeBuildingImpl::Position(const host::Vec3& position) {
  if (_customerObject) _customerObject->transform()->Position(position);
  else if (_model) _model->Position(position);
}

int CollapsibleHomeBuildingImpl::Layer() const {
  if (_customerObject) return _customerObject->Layer();
  return _model ? _model->Layer() : 0;
}

void CollapsibleHomeBuildingImpl::Layer(int layer) {
  if (_customerObject) _customerObject->Layer(layer);
  else if (_model) _model->Layer(layer);
}

bool CollapsibleHomeBuildingImpl::IsVisible() const {
  using host::Same;
  // SetVisible hides a model by its position, so its own flag isn't enough and the place is
  // compared too. An active given object is enough by itself.
  return (_model && _model->IsVisible() && !Same(_model->Position(), CollapsibleModel::HidePosition)) || CustomerShows();
}

bool CollapsibleHomeBuildingImpl::IsRenderVisible() const { return (_model && _model->IsRenderVisible()) || CustomerShows(); }

// With a model, the given object isn't touched, and OnShow or OnHide runs at each call, even a
// repeated one. Without a model they run only when the object really changes. The second argument
// has no effect.
void CollapsibleHomeBuildingImpl::SetVisible(bool visible, bool) {
  if (_model) _model->SetVisibleByPosition(visible);
  else if (!Toggle(_customerObject, visible)) return;
  (visible ? OnShow : OnHide)();
}

void CollapsibleHomeBuildingImpl::SetRenderVisible(bool render) {
  if (_model) render ? _model->Show() : _model->Hide(true);
}

void CollapsibleHomeBuildingImpl::SetChildVisible(const std::string& childName, bool visible) {
  // Here the given object goes before the model, the other way round than in SetVisible. A child
  // that is absent or already in that state raises no event.
  if (_customerObject) {
    host::Transform* child = _customerObject->transform()->Find(childName);
    if (!child || !Toggle(child->gameObject(), visible)) return;
  } else if (_model) {
    _model->SetChildActive(childName, visible);
  } else {
    return;
  }
  (visible ? OnShow : OnHide)();
}

void CollapsibleHomeBuildingImpl::CollapsibleVisibleCallback(Action<bool> callback) {
  if (_model) _model->CollapsibleVisibleCallback = std::move(callback);
}

void CollapsibleHomeBuildingImpl::ChangeColor(const host::Color& color) {
  if (_model) _model->ChangeColor(color, CollapsibleModel::DefaultSaturation);
}

void CollapsibleHomeBuildingImpl::ChangeRes(const std::string& resName, float scale, Action<> callback) {
  // Without a model the callback is dropped and not called.
  if (_model) _model->ChangeModel(resName, scale, std::move(callback));
}

void CollapsibleHomeBuildingImpl::SwitchRes(const std::string& resName, float scale, Action<> callback) {
  if (_model) _model->SwitchModel(resName, scale, std::move(callback));
}

void CollapsibleHomeBuildingImpl::PlayAnimation(Collapsiable::eCollapsibleAnimationState state) {
  if (_model) _model->PlayAnimation(state);
}

void CollapsibleHomeBuildingImpl::StopAnimation() {
  if (_model) _model->StopAnimation();
}

void CollapsibleHomeBuildingImpl::SetZOffset(float offset) {
  if (_model) _model->SetZOffset(offset);
}

void CollapsibleHomeBuildingImpl::Release() {
  // The pointer is kept, so later calls still reach the destroyed model until Detach or another
  // Attach.
  if (_model) _model->Destroy();
}

void CollapsibleHomeBuildingImpl::OnRemove() {
  // The node gets a bare pointer, while _model keeps the model alive through the removal.
  if (_model && _model->Node) _model->Node->RemoveModel(_model.get());
}

}  // namespace SlgGame
