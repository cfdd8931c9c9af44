#include "scene/entities/Entity.h"

#include "scene/base/Services.h"
#include "scene/entities/VlkEntityAttachment.h"

using namespace Velkin::Scenes;
using Velkin::Entities::VlkEntityComponent;

namespace VelkinImpl::Entities {

int Entity::idCounter = 1;

Entity::Entity(const Velkin::Common::Archetype* archetype) : BaseUpdatedContainer(archetype, Unstarted()) {
  Start();
  id = idCounter++;
}

void Entity::BuildComponents() { provider_ = GetComponent<IRendererProvider>(); }

IRendererProvider& Entity::Provider() const {
  if (!provider_) throw std::logic_error(name_ + " has no renderer provider");
  return *provider_;
}

host::Vec3 Entity::Orientation() const { return IsLoaded() ? Rotation() * host::kForward : mOri; }

void Entity::Orientation(const Vec3& direction) {
  Rotation(host::LookRotation(direction));
  mOri = direction;
}

void Entity::ResetLayer() {
  if (provider_) provider_->ResetLayer();
}

// Whoever is called from here on may remove the entity from its scene, which may be the last to hold it.
void Entity::TellAll(void (VlkEntityComponent::*call)()) {
  ForEach([&](VlkEntityComponent& component) { (component.*call)(); });
}

STTask<> Entity::Load(bool reload) {
  if (loadingTcs) throw std::logic_error("上一个加载操作还未完成");
  const bool destroyed = destroying_ || (provider_ && ComponentCount() == 0);
  if (destroyed) return STTaskCompletionSource<>().Task();  // whoever waits for it ends where he stands
  EntityPtr held = shared_from_this();
  const bool loaded = IsLoaded(), renamed = loadedName_ != name_;
  loadedName_ = name_;
  if (loaded && !reload && !renamed) {
    RaiseLoaded();
    return STTask<>();
  }
  STTask<> task = loadingTcs.emplace().Task();
  if (reload || loaded) {
    // Or its object would take them along.
    if (auto* attachments = GetComponent<Velkin::Entities::VlkEntityAttachment>()) attachments->RemoveAllAttachments();
    TellAll(&VlkEntityComponent::OnDestroy);
  }
  TellAll(&VlkEntityComponent::OnLoad);
  paused = false;
  return task;
}

void Entity::CompleteLoadResource() {
  EntityPtr held = shared_from_this();
  TellAll(&VlkEntityComponent::OnLoadRes);
  TellAll(&VlkEntityComponent::OnPostLoad);
  if (std::exchange(pausedInLoad_, false)) TellAll(&VlkEntityComponent::Pause);  // then there was nothing to halt yet
  if (loadingTcs) loadingTcs->TrySetResult();
  loadingTcs.reset();
  RaiseLoaded();
}

// Whoever hears of it first may remove the entity: then nobody else does.
void Entity::RaiseLoaded() {
  if (ComponentCount()) _onLoadResource();
  if (ComponentCount()) _onLoadResourceObj(this);
}

void Entity::Pause() {
  EntityPtr held = shared_from_this();
  TellAll(&VlkEntityComponent::Pause);
  paused = true;
  pausedInLoad_ = IsLoading();
}

void Entity::Resume() {
  EntityPtr held = shared_from_this();
  TellAll(&VlkEntityComponent::Resume);
  paused = pausedInLoad_ = false;
  TellAll(&VlkEntityComponent::OnResumed);
}

void Entity::Update() {
  EntityPtr held = shared_from_this();
  BaseUpdatedContainer::Update();
}

void Entity::LateUpdate() {
  EntityPtr held = shared_from_this();
  BaseUpdatedContainer::LateUpdate();
}

void Entity::OnLeaveScene() {
  EntityPtr held = shared_from_this();
  TellAll(&VlkEntityComponent::OnLeaveScene);
}

void Entity::Destroy() {
  if (destroying_) return;
  EntityPtr held = shared_from_this();
  Base::Raised destroying(destroying_);
  Velkin::Entities::VlkEntityAttachmentExtensions::Detach(this);
  OnDestroy();
  // Those who wait for the load mostly hold the entity, and would keep each other for good.
  if (loadingTcs && !loadingTcs->IsCompleted()) std::exchange(loadingTcs, std::nullopt);
}

}  // namespace VelkinImpl::Entities
