#pragma once
#include "ecs/assets/AssetRequest.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/world/ReferencePool.h"
#include "host/objects/Object.h"

namespace ECS {

class EntityData;

// One loaded thing, shared by all entities that made an equal request. It comes from the reference pool, and lets go of
// the thing when it is given back. Where the load fails it is ready and empty, and converts nothing; whoever asks half a
// minute later has it tried again.
class EntityAsset : public IReference {
 public:
  enum class EState { None, Loading, Ready };
  static constexpr float DestroyDelay = 30;

  // Starts the load, which may end before this returns.
  void Init(EntityManager& entityManager, uint32_t id, const AssetRequest& request);
  void Load();
  // In place of a load: it isn't given back to the resource manager.
  void SetAssetObject(host::Object* object);
  void Clear() override;

  // Converts it onto the entity: at once, or by way of a LoadingAsset.
  void Acquire(Entity entity);
  void Convert(Entity entity, uint32_t instanceId);
  // False where the entity didn't hold it.
  bool Release(uint32_t instanceId, double elapsedTime);

  uint32_t Id() const { return id_; }
  EState State() const { return state_; }
  const AssetRequest& Request() const { return mRequest; }
  bool AutoDestroy() const { return mRequest.AutoDestroyAsset; }
  int32_t RefCount() const { return refCount_; }
  double FreeTime() const { return freeTime_; }  // when the count last fell to 0

 protected:
  virtual void OnDestroy() = 0;
  virtual void OnLoadComplete() = 0;
  virtual void OnAcquire(Entity entity, uint32_t& instanceId) = 0;
  virtual void ConvertImpl(Entity entity, uint32_t instanceId) = 0;
  virtual bool OnRelease(uint32_t instanceId) { return true; }
  // Its conversion asks for further assets.
  virtual bool HasPendingAsset() const { return false; }

  // None where the load failed; also, with a line in the log, where it is something else.
  template <class T>
  T* LoadedAs() const {
    return static_cast<T*>(LoadedAs(TypeOf<T>()));
  }

  AssetRequest mRequest;
  std::string mResName;
  Ref<host::Object> mAssetObject;
  EntityManager* mEntityManager = nullptr;

 private:
  struct Loader;
  host::Object* LoadedAs(const Type& type) const;

  uint32_t id_ = 0;
  EState state_ = EState::None;
  int32_t refCount_ = 0;
  double freeTime_ = 0, readyTime_ = 0;
  Ref<host::Object> borrowed_;             // from the resource manager
  std::shared_ptr<EntityAsset*> waiting_;  // the load at hand answers only while this lives
};

// An EntityData.
class EntityComponent : public EntityAsset {
 protected:
  void OnDestroy() override;
  void OnLoadComplete() override;
  void OnAcquire(Entity, uint32_t& instanceId) override { instanceId = 0; }
  void ConvertImpl(Entity entity, uint32_t instanceId) override;

  Ref<EntityData> data_;
};

// An EntityData that is a mesh, and may have attachments.
class EntityRenderer : public EntityComponent {
 protected:
  bool HasPendingAsset() const override;
};

// A material, for a mesh that is generated.
class EntityMaterial : public EntityAsset {
 protected:
  void OnDestroy() override;
  void OnLoadComplete() override;
  void OnAcquire(Entity, uint32_t& instanceId) override { instanceId = 0; }
  void ConvertImpl(Entity entity, uint32_t instanceId) override;

 private:
  MaterialArray materials_;
};

}  // namespace ECS
