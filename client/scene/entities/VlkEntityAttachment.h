#pragma once
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

// Hangs other entities on the bind points of this one. They follow it, and leave the scene with it.
class VlkEntityAttachment : public VlkEntityComponent {
  DESCRIBE(VlkEntityAttachment, VlkEntityComponent)

 public:
  IEntity* Parent() const { return parent_; }
  void Parent(IEntity* parent) { parent_ = parent; }
  const std::vector<EntityPtr>& Attachments() const { return attachments; }

  // Both throw std::logic_error where there is no such bind point, as before the load. The caller loads the new entity; without
  // an archetype it is a standard one.
  EntityPtr AddAttach(const std::string& name, const std::string& bindPoint, const Archetype* archetype = nullptr);
  void AddAttach(IEntity* attachment, const std::string& bindPoint);
  void RemoveAttach(IEntity* attachment, bool noDelete = false);
  void RemoveAllAttachments();

  void OnResumed() override;
  void OnDestroy() override { RemoveAllAttachments(); }

 private:
  Scenes::BindingPointPtr Find(const std::string& bindPoint, const std::string& owner) const;

  std::vector<EntityPtr> attachments;
  Ref<IEntity> parent_;
};

struct VlkEntityAttachmentExtensions {
  // Puts it exactly on the bind point, or with no parent takes it off. Failures are logged.
  static void SetParent(IEntity* entity, IEntity* parent, Scenes::BindingPointPtr bindPoint);
  static IEntity* GetParent(const IEntity* entity);
  static EntityPtr AddAttach(IEntity* entity, const std::string& name, const std::string& bindPoint,
                             const Archetype* archetype = nullptr);
  static void AddAttach(IEntity* entity, IEntity* attachment, const std::string& bindPoint);
  static void RemoveAttach(IEntity* entity, IEntity* attachment, bool noDelete = false);
  // It leaves its parent and stays in the scene.
  static void Detach(IEntity* entity) { RemoveAttach(GetParent(entity), entity, true); }
  static const std::vector<EntityPtr>* GetAttachments(const IEntity* entity);
};

}  // namespace Velkin::Entities
