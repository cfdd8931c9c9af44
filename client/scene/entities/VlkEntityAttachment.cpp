/*
 * Links entities in both directions: a parent's component holds shared pointers to what hangs on
 * it, and each attachment's component holds a reference back to the parent. Adding finds the bind
 * point first, then goes through SetParent, which records the parent and moves the renderer
 * provider. Removing calls the same function with nulls, and the entity leaves the scene as well
 * unless noDelete is set. The static functions do nothing, or answer null, where ComponentOf finds
 * no such component.
 */
#include "scene/entities/VlkEntityAttachment.h"

#include "scene/acts/VlkEntityActComponent.h"
#include "scene/base/Services.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Scenes::Base;
using Velkin::Scenes::VlkSceneEntityExtensions;

namespace Velkin::Entities {

Scenes::BindingPointPtr VlkEntityAttachment::Find(const std::string& bindPoint, const std::string& owner) const {
  Scenes::BindingPointPtr point = BindingPointOf(*Entity(), bindPoint);
  if (!point) throw std::logic_error(owner + "无法找到绑定点:" + bindPoint);
  return point;
}

EntityPtr VlkEntityAttachment::AddAttach(const std::string& name, const std::string& bindPoint, const Archetype* archetype) {
  // Looked up before anything is created, so a missing bind point throws without leaving a new
  // entity in the scene.
  auto point = Find(bindPoint, Entity()->Name());
  EntityPtr attachment =
      VlkSceneEntityExtensions::AddEntity(TheScenes(), name, archetype ? archetype : DefaultEntityArchetypes::StandardEntity());
  VlkEntityAttachmentExtensions::SetParent(attachment.get(), Entity(), point);
  return attachments.emplace_back(attachment);
}

void VlkEntityAttachment::AddAttach(IEntity* attachment, const std::string& bindPoint) {
  // Here too the lookup comes first: if it throws, the attachment still hangs on its former
  // parent.
  auto point = Find(bindPoint, "");
  VlkEntityAttachmentExtensions::Detach(attachment);  // or it would go with its former parent
  VlkEntityAttachmentExtensions::SetParent(attachment, Entity(), point);
  attachments.push_back(attachment->shared_from_this());
}

void VlkEntityAttachment::RemoveAttach(IEntity* attachment, bool noDelete) {
  if (!attachment) return;
  // The list or the scene may hold the last pointer, so this one keeps the entity alive up to the
  // erase below.
  EntityPtr held = attachment->shared_from_this();
  VlkEntityAttachmentExtensions::SetParent(attachment, nullptr, nullptr);
  if (!noDelete) VlkSceneEntityExtensions::RemoveEntity(TheScenes(), attachment);
  std::erase(attachments, held);
}

// Its parent's acts may still freeze it.
void VlkEntityAttachment::OnResumed() {
  if (auto* acts = ComponentOf<Act::VlkEntityActComponent>(Parent())) acts->OnResumed();
}

void VlkEntityAttachment::RemoveAllAttachments() {
  // The member is emptied before the loop, which runs over the old list. The erase in RemoveAttach
  // then finds nothing and can't disturb the iteration.
  for (const EntityPtr& attachment : std::exchange(attachments, {})) RemoveAttach(attachment.get());
}

void VlkEntityAttachmentExtensions::SetParent(IEntity* entity, IEntity* parent, Scenes::BindingPointPtr bindPoint) {
  if (!entity) return;
  Guarded([&] {
    if (auto* own = entity->GetComponent<VlkEntityAttachment>()) own->Parent(parent);
    else if (parent) LogError("attachment == null：" + entity->Name());
    auto* provider = entity->RendererProvider();
    if (!provider) throw std::logic_error(entity->Name() + " has no renderer provider");
    // Done for a new parent as well, so that the former bind point forgets the entity before the
    // next one takes it.
    provider->Detach();
    if (!parent) return;
    provider->AttachTo(bindPoint);
    // Counted from the bind point, hence after AttachTo. A VlkEntityGameObject that isn't loaded
    // yet keeps both values and applies them when it attaches again at its load.
    entity->LocalPosition(Vec3(0));
    entity->LocalRotation(host::kNoRotation);
  });
}

IEntity* VlkEntityAttachmentExtensions::GetParent(const IEntity* entity) {
  auto* own = ComponentOf<VlkEntityAttachment>(entity);
  return own ? own->Parent() : nullptr;
}

EntityPtr VlkEntityAttachmentExtensions::AddAttach(IEntity* entity, const std::string& name, const std::string& bindPoint,
                                                   const Archetype* archetype) {
  auto* own = ComponentOf<VlkEntityAttachment>(entity);
  return own ? own->AddAttach(name, bindPoint, archetype) : nullptr;
}

void VlkEntityAttachmentExtensions::AddAttach(IEntity* entity, IEntity* attachment, const std::string& bindPoint) {
  if (auto* own = ComponentOf<VlkEntityAttachment>(entity)) own->AddAttach(attachment, bindPoint);
}

void VlkEntityAttachmentExtensions::RemoveAttach(IEntity* entity, IEntity* attachment, bool noDelete) {
  if (auto* own = ComponentOf<VlkEntityAttachment>(entity)) own->RemoveAttach(attachment, noDelete);
}

const std::vector<EntityPtr>* VlkEntityAttachmentExtensions::GetAttachments(const IEntity* entity) {
  auto* own = ComponentOf<VlkEntityAttachment>(entity);
  return own ? &own->Attachments() : nullptr;
}

}  // namespace Velkin::Entities
