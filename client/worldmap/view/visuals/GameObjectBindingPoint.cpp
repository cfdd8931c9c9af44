/*
 * Lets visuals follow a scene transform in two ways: attached ones have its placement copied to
 * them in Update, while riders become its children through Carry.
 */
#include "worldmap/view/visuals/GameObjectBindingPoint.h"

#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace Velkin::BigSceneFx::View {

GameObjectBindingPoint* GameObjectBindingPoint::Get(host::Transform* transform) {
  GameObjectBindingPoint* point = ObjectPool<GameObjectBindingPoint>::Inst().CreateObject();
  point->Transform = transform;
  point->_lent = true;
  return point;
}

void GameObjectBindingPoint::Release(GameObjectBindingPoint* point) {
  // Points that didn't come from Get, or were already released, are left alone, so none enters the
  // pool twice.
  if (!std::exchange(point->_lent, false)) return;
  point->Transform = nullptr;
  ObjectPool<GameObjectBindingPoint>::Inst().Release(point);
}

void GameObjectBindingPoint::OnAttachEntity(IGameObj* obj) { _attachedGameObj.emplace_back(obj); }

void GameObjectBindingPoint::OnDetachEntity(IGameObj* obj) {
  auto found = std::ranges::find(_attachedGameObj, obj, &Ref<IGameObj>::get);
  // A null obj would match an entry whose visual is gone, hence the check.
  if (obj && found != _attachedGameObj.end()) _attachedGameObj.erase(found);
}

void GameObjectBindingPoint::Carry(host::Transform* rider) {
  rider->Parent(Transform, false);
  // Clears out riders that are gone or have moved elsewhere, and this rider's older entry, so that
  // it is listed once.
  std::erase_if(_riders, [&](const auto& one) { return !one || one->Parent() != Transform.get() || one.get() == rider; });
  _riders.emplace_back(rider);
}

void GameObjectBindingPoint::LetRidersOff() const {
  // A rider that has since been given another parent keeps it.
  for (host::Transform* rider : _riders)
    if (rider && Transform && rider->Parent() == Transform.get()) rider->Parent(nullptr);
}

void GameObjectBindingPoint::Update() {
  for (IGameObj* obj : _attachedGameObj) {
    if (!obj || !Transform) continue;
    obj->Position(Position());
    obj->Rotation(Rotation());
    obj->Scale(Transform->LossyScale());
  }
}

}  // namespace Velkin::BigSceneFx::View
