/*
 * Takes one requested resource from its load to its users and back. Acquire counts an entity in
 * and either converts it at once or marks it with LoadingAsset. When the load ends, SetAssetObject
 * lets the subclass take up what came. Release counts users out and notes when the last one went,
 * and Clear gives back what was borrowed.
 */
#include "ecs/assets/EntityAsset.h"

#include "ecs/assets/EntityData.h"
#include "ecs/world/Links.h"
#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/draw/Material.h"
#include "host/entities/EntityManager.h"
#include "resources/TheResources.h"

using Velkin::Resources::TheResources;

namespace ECS {

using VlkGame::D;

// waiting_ is the lasting owner of what `asker` points to. Once Clear resets it, a load that is
// still running finds nobody and returns its object by itself.
struct EntityAsset::Loader {
  // By task, since a callback never hears of a name that is unknown.
  static STTask<> Load(std::weak_ptr<EntityAsset*> asker, std::string name) {
    Ref<host::Object> object;
    try {
      if (!TheResources()) throw std::logic_error("there is no resource manager");
      object = co_await TheResources()->GetAsset(name);
    } catch (...) {
      D::Error("[EntityAsset.Load] {0}: {1}", name, host::ExceptionText());
    }
    if (auto asset = asker.lock()) {
      (*asset)->borrowed_ = object;
      (*asset)->SetAssetObject(object);
    } else if (object && TheResources()) {
      TheResources()->ReleaseAsset(name);
    }
  }
};

void EntityAsset::Init(EntityManager& entityManager, uint32_t id, const AssetRequest& request) {
  mEntityManager = &entityManager;
  id_ = id;
  mRequest = request;
  mResName = request.ResName.View();
  Load();
}

void EntityAsset::Load() {
  if (state_ != EState::None) return;
  state_ = EState::Loading;
  waiting_ = std::make_shared<EntityAsset*>(this);
  Loader::Load(waiting_, mResName);
}

// A failed load ends here too, with null: it counts as Ready, and readyTime_ starts the wait
// before Acquire may try again. If OnLoadComplete throws, borrowed_ stays set, so there is no new
// try.
void EntityAsset::SetAssetObject(host::Object* object) {
  waiting_ = nullptr;
  mAssetObject = object;
  state_ = EState::Ready;
  readyTime_ = host::Clock::RealTime();
  try {
    OnLoadComplete();
  } catch (...) {
    D::Error("[EntityAsset.OnLoadComplete] {0}: {1}", mResName, host::ExceptionText());
    mAssetObject = nullptr;
  }
}

host::Object* EntityAsset::LoadedAs(const Type& type) const {
  // Null passes without a word, since the failed load has been logged already.
  if (!mAssetObject || mAssetObject->GetType().Is(type)) return mAssetObject;
  D::Error("{0} is not valid {1}", mResName, type.Name());
  return nullptr;
}

// The resource is given back by name, so that must happen before mResName is cleared.
void EntityAsset::Clear() {
  OnDestroy();
  // What is gone already went with all of the resource manager's counts.
  if (std::exchange(borrowed_, nullptr) && TheResources()) TheResources()->ReleaseAsset(mResName);
  waiting_ = nullptr;
  mAssetObject = nullptr;
  state_ = EState::None;
  mRequest.Clear();
  mResName.clear();
  id_ = refCount_ = 0;
  freeTime_ = 0;
}

void EntityAsset::Acquire(Entity entity) {
  // What failed, perhaps for want of a connection, may come another time.
  if (state_ == EState::Ready && !mAssetObject && !borrowed_ && host::Clock::RealTime() - readyTime_ > DestroyDelay) {
    state_ = EState::None;
    Load();
  }
  ++refCount_;
  uint32_t instanceId = 0;
  OnAcquire(entity, instanceId);
  mEntityManager->AddBuffer<AssetReference>(entity).Add({id_, instanceId});
  if (state_ == EState::Loading || HasPendingAsset()) mEntityManager->AddBuffer<LoadingAsset>(entity).Add({id_, instanceId});
  else Convert(entity, instanceId);
}

void EntityAsset::Convert(Entity entity, uint32_t instanceId) {
  try {
    if (mAssetObject) ConvertImpl(entity, instanceId);
  } catch (...) {
    D::Error("[EntityAsset.Convert] {0}: {1}", mResName, host::ExceptionText());
  }
  // An effect that doesn't come is over.
  const CEffect* effect = mAssetObject ? nullptr : mEntityManager->Find<CEffect>(entity);
  if (effect && effect->UseEffectDuration) mEntityManager->AddComponentData(entity, CDelayDestroy::Create(0));
}

// False means that the instance was refused or that more was released than acquired. freeTime_ is
// set at each fall to zero, so a user in between starts the wait afresh.
bool EntityAsset::Release(uint32_t instanceId, double elapsedTime) {
  if (!OnRelease(instanceId)) return false;
  if (--refCount_ < 0) return D::Error("Entity {0} RefCount {1}", mResName, refCount_), false;
  if (refCount_ == 0) freeTime_ = elapsedTime;
  return true;
}

void EntityComponent::OnDestroy() {
  if (EntityData* data = std::exchange(data_, nullptr)) data->Drop();
}

void EntityComponent::OnLoadComplete() {
  // The qualified call drops older data without running a subclass's override.
  EntityComponent::OnDestroy();
  EntityData* data = LoadedAs<EntityData>();
  if (data) data->Hold();
  data_ = data;
}

void EntityComponent::ConvertImpl(Entity entity, uint32_t) {
  if (data_) data_->Convert(*mEntityManager, entity, mRequest.Params);
}

// An asset can be Ready and still make its entities wait, namely for what its data needs.
bool EntityRenderer::HasPendingAsset() const { return data_ && data_->HasPendingAsset(); }

// Entities share this array through CMeshRenderer, so its one slot is emptied in place and they
// lose the material too.
void EntityMaterial::OnDestroy() {
  if (materials_) std::exchange(materials_, nullptr)->front() = nullptr;
}

void EntityMaterial::OnLoadComplete() {
  host::Material* material = LoadedAs<host::Material>();
  materials_ = material ? std::make_shared<MaterialArray::element_type>(1, material) : nullptr;
}

void EntityMaterial::ConvertImpl(Entity entity, uint32_t) {
  if (materials_)
    mEntityManager->AddSharedComponentData(entity, CMeshRenderer::Create(nullptr, materials_, mRequest.Params.IntParam));
}

}  // namespace ECS
