#pragma once
// A thing in a scene (a hero, a projectile, an effect): a list of components, made from an archetype.
//
//   EntityPtr hero = VlkSceneEntityExtensions::AddEntity(scenes, "Hero.prefab", DefaultEntityArchetypes::StandardActorEntity());
//   co_await hero->Load(false);
//   VlkSceneEntityExtensions::RemoveEntity(scenes, hero.get());
//
// Entities are shared. One that is held after its removal has no components, and still answers with its last values.
#include "engine/core/STTask.h"
#include "host/base/Action.h"
#include "host/base/Vectors.h"
#include "scene/base/BaseUpdatedContainer.h"

namespace Velkin::Resources {
enum class LoadPriority : int32_t;
}

namespace Velkin::Scenes {

using host::Quat;
using host::Vec3;

class IEntity;
class IRendererProvider;
using EntityPtr = std::shared_ptr<IEntity>;

class IEntity : public virtual Common::IVlkContainer, public host::Tracked, public std::enable_shared_from_this<IEntity> {
 public:
  virtual int ID() const = 0;
  // Also that of the template that it loads.
  virtual const std::string& Name() const = 0;
  virtual void Name(std::string name) = 0;
  virtual Common::IVlkContainer* Scene() const = 0;
  virtual void Scene(Common::IVlkContainer* scene) = 0;
  virtual float CollisionRadius() const = 0;  // below 0: it neither blocks nor is blocked
  virtual void CollisionRadius(float radius) = 0;

  // These go to the renderer provider. Without one they throw std::logic_error, but for IsLoaded and ResetLayer.
  virtual IRendererProvider* RendererProvider() const = 0;
  virtual bool IsLoaded() const = 0;
  virtual Vec3 Position() const = 0;
  virtual void Position(const Vec3& position) = 0;
  virtual Vec3 LocalPosition() const = 0;
  virtual void LocalPosition(const Vec3& position) = 0;
  virtual Quat Rotation() const = 0;
  virtual void Rotation(const Quat& rotation) = 0;
  virtual Quat LocalRotation() const = 0;
  virtual void LocalRotation(const Quat& rotation) = 0;
  virtual Vec3 Orientation() const = 0;  // where it faces
  virtual void Orientation(const Vec3& direction) = 0;
  virtual Vec3 Scale() const = 0;
  virtual void Scale(const Vec3& scale) = 0;
  virtual bool Visible() const = 0;
  virtual void Visible(bool visible) = 0;
  virtual int Layer() const = 0;
  virtual void Layer(int layer) = 0;
  virtual int InitLayer() const = 0;
  virtual void InitLayer(int layer) = 0;
  virtual void ResetLayer() = 0;

  // May be complete when it returns; ends also where there is no such template. Throws while another load is pending. What is
  // there already stays, unless it is to be reloaded or the entity has another name since.
  // Those who wait for an entity that is destroyed meanwhile end where they stand.
  virtual STTask<> Load(bool reload) = 0;
  virtual bool IsLoading() const = 0;
  virtual Resources::LoadPriority LoadPriority() const = 0;
  virtual void LoadPriority(Resources::LoadPriority priority) = 0;
  // For the renderer provider.
  virtual void CompleteLoadResource() = 0;
  // Raised in this order, after the load's task has completed.
  virtual Action<>& OnLoadResource() = 0;
  virtual Action<IEntity*>& OnLoadResourceObj() = 0;

  // A paused one is still updated: each component knows what pausing means for it.
  virtual bool Paused() const = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  // For the scene.
  virtual void Update() = 0;
  virtual void LateUpdate() = 0;
  virtual void OnLeaveScene() = 0;
  virtual void Destroy() = 0;
};

}  // namespace Velkin::Scenes

namespace Velkin::Entities {

using Common::Archetype;
using host::Quat;
using host::Vec3;
using Scenes::EntityPtr;
using Scenes::IEntity;

// Disabled until it enables itself. Order of calls: Start (the entity has no name or scene then), OnLoad, OnLoadRes,
// OnPostLoad, the updates, OnLeaveScene, OnDestroy; a reload calls OnDestroy and goes on with OnLoad. A load may end without an
// object, and may end before the later components have had their OnLoad.
class VlkEntityComponent : public Scenes::Base::BaseUpdatedComponent {
  DESCRIBE(VlkEntityComponent, BaseUpdatedComponent)

 public:
  VlkEntityComponent() { mEnable = false; }

  virtual void OnLoad() {}
  virtual void OnLoadRes() {}
  virtual void OnPostLoad() {}
  virtual void Pause() {}
  virtual void Resume() {}
  virtual void OnResumed() {}  // when all components of its entity go on
  virtual void OnLeaveScene() {}

  // None where its owner is no entity.
  IEntity* Entity() const {
    if (asked_ != Owner()) {
      asked_ = Owner();
      entity_ = dynamic_cast<IEntity*>(asked_);
    }
    return entity_;
  }

 private:
  mutable Common::IVlkContainer* asked_ = nullptr;
  mutable IEntity* entity_ = nullptr;
};

// None also for no entity.
template <class T>
T* ComponentOf(const IEntity* entity) {
  return entity ? entity->GetComponent<T>() : nullptr;
}

}  // namespace Velkin::Entities

namespace Velkin::Scenes {

using IEntityComponent = Velkin::Entities::VlkEntityComponent;

// A named place on an entity, on which others hang.
class IBindingPoint {
 public:
  virtual ~IBindingPoint() = default;
  virtual Vec3 Position() const = 0;
  virtual Quat Rotation() const = 0;
  virtual void OnAttachEntity(IEntity* entity) = 0;
  virtual void OnDetachEntity(IEntity* entity) = 0;
};

using BindingPointPtr = std::shared_ptr<IBindingPoint>;

// The component that owns an entity's scene object, or stands in for one.
class IRendererProvider : public IEntityComponent {
  DESCRIBE(IRendererProvider, IEntityComponent)

 public:
  virtual Vec3 Position() const = 0;
  virtual void Position(const Vec3& position) = 0;
  virtual Vec3 LocalPosition() const = 0;
  virtual void LocalPosition(const Vec3& position) = 0;
  virtual Quat Rotation() const = 0;
  virtual void Rotation(const Quat& rotation) = 0;
  virtual Quat LocalRotation() const = 0;
  virtual void LocalRotation(const Quat& rotation) = 0;
  virtual Vec3 Scale() const = 0;
  virtual void Scale(const Vec3& scale) = 0;
  virtual int Layer() const = 0;
  virtual void Layer(int layer) = 0;
  virtual int InitLayer() const = 0;  // the one that ResetLayer goes back to
  virtual void InitLayer(int layer) = 0;
  virtual void ResetLayer() = 0;
  virtual bool Visible() const = 0;  // the whole object
  virtual void Visible(bool visible) = 0;
  virtual bool RenderVisible() const = 0;  // its renderers alone
  virtual void RenderVisible(bool visible) = 0;
  virtual bool IsLoaded() const = 0;
  // "self" is the entity's own place.
  virtual BindingPointPtr GetBindingPoint(const std::string& name) = 0;
  virtual void AttachTo(BindingPointPtr bindingPoint) = 0;
  virtual void Detach() = 0;
};

// None also where the entity has no renderer provider.
inline BindingPointPtr BindingPointOf(const IEntity& entity, const std::string& name) {
  IRendererProvider* provider = entity.RendererProvider();
  return provider ? provider->GetBindingPoint(name) : nullptr;
}

}  // namespace Velkin::Scenes
