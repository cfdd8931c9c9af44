#pragma once
// Assets of which each entity gets a scene object of its own. Those are kept, inactive, for the next entity.
#include <unordered_map>

#include "ecs/assets/EntityAsset.h"
#include "ecs/rendering/SEffectParticles.h"

class EffectInfo;
namespace host {
class TrailRenderer;
class Transform;
}  // namespace host

namespace ECS {

class ObjectInstance {
 public:
  virtual ~ObjectInstance() = default;

  void Init(uint32_t id, EntityManager& entityManager);
  void Convert(Entity entity, host::Object* assetObject, const AssetRequest& request);
  void Release();
  void Destroy();

  uint32_t Id() const { return id_; }  // 0 while it is spare
  bool Inited() const { return mAssetObject.Assigned(); }

  int32_t Setlayer = 0;  // 0 keeps the template's

 protected:
  virtual void OnInit() {}
  virtual void OnDestroy() {}
  virtual void OnConvert(Entity entity) {}
  virtual void OnRelease() {}

  Ref<host::Object> mAssetObject;
  EntityManager* mEntityManager = nullptr;

 private:
  uint32_t id_ = 0;
};

// A copy of the template, below an object that stands where the entity does.
class GameObjectInstance : public ObjectInstance {
 protected:
  void OnInit() override;
  void OnDestroy() override;
  void OnConvert(Entity entity) override;
  void OnRelease() override;
  virtual void CreateGameObject();

  const host::GameObject& Template() const;

  static Ref<host::Transform> sRoot;
  Ref<host::GameObject> mGameObject;
  Ref<host::Transform> mTransform;
};

// The same, played. With an EffectInfo that says how; else all its particle systems play, in the entity's colour.
class EffectInstance : public GameObjectInstance {
 public:
  void Play();
  void SetColor(const host::Color& color);

  int32_t OriLayer = 0;

 protected:
  void OnDestroy() override;
  void OnConvert(Entity entity) override;
  void OnRelease() override;
  void CreateGameObject() override;

 private:
  void HandScaleToInfo(Entity entity);

  ParticleSystemArray mParticleSystems;
  std::vector<host::Color> ownColors_;
  std::vector<Ref<host::TrailRenderer>> mTrailRenderers;
  Ref<EffectInfo> mEffectInfo;
  float mDuration = 0;
};

class EntityGameObjectBase : public EntityAsset {
 protected:
  virtual std::unique_ptr<ObjectInstance> NewInstance() const = 0;

  void OnDestroy() override;
  void OnLoadComplete() override;
  void OnAcquire(Entity entity, uint32_t& instanceId) override;
  void ConvertImpl(Entity entity, uint32_t instanceId) override;
  bool OnRelease(uint32_t instanceId) override;

 private:
  uint32_t mNextInstanceId = 1;
  std::vector<std::unique_ptr<ObjectInstance>> mFreeInstances;
  std::unordered_map<uint32_t, std::unique_ptr<ObjectInstance>> mActiveInstances;
};

template <class TInstance>
class EntityGameObject : public EntityGameObjectBase {
  std::unique_ptr<ObjectInstance> NewInstance() const override { return std::make_unique<TInstance>(); }

  // Other instances may want other things than templates.
  void OnLoadComplete() override {
    if constexpr (std::is_base_of_v<GameObjectInstance, TInstance>) EntityGameObjectBase::OnLoadComplete();
  }
};

}  // namespace ECS
