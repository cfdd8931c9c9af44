/*
 * Lets an entity without a scene object carry others: its bind points remember who hangs on them,
 * and LateUpdate moves those to where the points are now.
 */
#include "scene/entities/VlkEntityDummyRenderer.h"

namespace Velkin::Entities {

void VlkEntityDummyRenderer::DummyBindingPoint::OnAttachEntity(IEntity* entity) {
  // Taken out first, so that no entity is listed twice.
  OnDetachEntity(entity);
  attachments.emplace_back(entity);
}

void VlkEntityDummyRenderer::DummyBindingPoint::OnDetachEntity(IEntity* entity) {
  std::erase_if(attachments, [&](const Ref<IEntity>& one) { return !one || one.get() == entity; });
}

void VlkEntityDummyRenderer::DummyBindingPoint::Carry() const {
  for (IEntity* entity : attachments)
    if (entity) entity->Position(Position());
}

Scenes::BindingPointPtr VlkEntityDummyRenderer::GetBindingPoint(const std::string& name) {
  if (auto found = virtualBPs.find(name); found != virtualBPs.end()) return found->second;
  // Made at the first request, then shared by all names that aren't virtual ones.
  if (!bp) bp = std::make_shared<DummyBindingPoint>(this, Vec3(0));
  return bp;
}

void VlkEntityDummyRenderer::LateUpdate() {
  if (bp) bp->Carry();
  for (auto& [name, point] : virtualBPs) point->Carry();
}

void VlkEntityDummyRenderer::OnLoad() {
  loaded_ = true;
  Entity()->CompleteLoadResource();
}

}  // namespace Velkin::Entities
