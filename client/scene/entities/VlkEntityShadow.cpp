/*
 * Switches an entity between shadows. The fake one is an attached entity, which ShadowType adds
 * and removes; the real one is a material in the second slot of the renderers, which AddRealShadow
 * and RemoveRealShadow handle without touching the recorded type. Those two do nothing until
 * OnPostLoad has found go.
 */
#include "scene/entities/VlkEntityShadow.h"

#include "host/assets/BuiltIn.h"
#include "scene/entities/VlkEntityAttachment.h"

namespace Velkin::Entities {

void VlkEntityShadow::ShadowType(EntityShadowTypes type) {
  if (type == curShadowType) return;
  VlkEntityAttachmentExtensions::RemoveAttach(Entity(), std::exchange(fakeShadow, nullptr).get());
  if (type == EntityShadowTypes::FakeShadow) {
    fakeShadow = VlkEntityAttachmentExtensions::AddAttach(Entity(), "FakeShadow.prefab", "self");
    if (fakeShadow) fakeShadow->Load(false);
  }
  curShadowType = type;
}

void VlkEntityShadow::AddRealShadow() {
  static Ref<host::Material> realShadowMat;
  if (!go) return;
  if (!realShadowMat) realShadowMat = host::BuiltIn::Load<host::Material>("RealShadow");
  if (realShadowMat) PutSecond(realShadowMat);
}

void VlkEntityShadow::RemoveRealShadow() {
  if (go) PutSecond(nullptr);
}

void VlkEntityShadow::PutSecond(const host::Material* material) {
  for (auto& [renderer, copies] : go->RendererMaterials()) {
    if (!renderer || (!material && copies.size() < 2)) continue;
    if (copies.size() < 2) copies.resize(2);
    // Each renderer has its own clone, and the one it replaces is destroyed, so adding twice piles
    // up no copies. Taking off leaves the slot there, with null in it.
    host::DestroyNow(std::exchange(copies[1], material ? material->Clone() : nullptr));
  }
  go->UpdateRendererMaterials();
}

void VlkEntityShadow::OnDestroy() {
  ShadowType(EntityShadowTypes::None);
  go = nullptr;
}

}  // namespace Velkin::Entities
