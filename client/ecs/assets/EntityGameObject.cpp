/*
 * Gives each entity a scene object copied from a loaded template, and keeps released ones for
 * reuse. The asset class hands out a spare or new instance under a number, converts it by that
 * number and moves it back to the spares on release. An instance thus goes through Init, Convert
 * and Release again and again, until Destroy. Its scene object is made by the first Convert and
 * afterwards only switched on and off. Effects add colour, scale, layer and playback to this.
 */
#include "ecs/assets/EntityGameObject.h"

#include "ecs/helper/EntityHelper.h"
#include "ecs/motion/Attachments.h"
#include "ecs/world/EntitySettings.h"
#include "ecs/world/Links.h"
#include "ecs/world/Math.h"
#include "engine/core/D.h"
#include "host/entities/EntityManager.h"
#include "host/entities/Transforms.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/TrailRenderer.h"
#include "render/effects/EffectInfo.h"

namespace ECS {

using host::GameObject;
using VlkGame::D;

void ObjectInstance::Init(uint32_t id, EntityManager& entityManager) {
  id_ = id;
  mEntityManager = &entityManager;
  OnInit();
}

void ObjectInstance::Convert(Entity entity, host::Object* assetObject, const AssetRequest& request) {
  mAssetObject = assetObject;
  // Must precede OnConvert, where the effect compares it with the template's layer.
  Setlayer = request.Params.IntParam;
  OnConvert(entity);
}

void ObjectInstance::Release() {
  OnRelease();
  id_ = 0;
}

void ObjectInstance::Destroy() {
  OnDestroy();
  id_ = 0;
  mAssetObject = nullptr;
}

Ref<host::Transform> GameObjectInstance::sRoot;

void GameObjectInstance::OnInit() {
  // All instances share one root, made by the first Init and kept across scene changes.
  if (sRoot) return;
  GameObject* root = GameObject::Create("ECSGameObject");
  host::Scene::DontDestroyOnLoad(root);
  sRoot = root->transform();
}

// Usable only once Convert has set the asset; throws std::bad_cast where that is something other
// than a GameObject.
const GameObject& GameObjectInstance::Template() const { return dynamic_cast<GameObject&>(*mAssetObject); }

void GameObjectInstance::CreateGameObject() {
  // An outer object takes the entity's pose, so that the pose the template itself has stays intact
  // on the copy below it.
  mGameObject = GameObject::Create(Template().Name(), sRoot);
  GameObject::Instantiate(&Template(), mGameObject->transform());
}

void GameObjectInstance::OnConvert(Entity entity) {
  if (!mGameObject) CreateGameObject();
  mTransform = mGameObject->transform();
  if (const auto* at = mEntityManager->Find<Translation>(entity)) mTransform->LocalPosition(at->Value);
  if (const auto* turn = mEntityManager->Find<Rotation>(entity)) mTransform->LocalRotation(turn->Value);
  // Written even where the entity has no Scale, because OnRelease leaves the last entity's scale
  // on the object.
  const auto* scale = mEntityManager->Find<Scale>(entity);
  mTransform->LocalScale(Vec3(scale ? scale->Value : 1));
  mEntityManager->AddComponentObject(entity, mTransform.get());
  mGameObject->SetActive(true);
}

void GameObjectInstance::OnRelease() {
  // An instance may be released before it was ever converted, and then has no object yet.
  if (!mGameObject) return;
  // OnConvert sets position and rotation only for entities that have them, so they are reset here
  // for the next one.
  mTransform->LocalPose(Vec3(0), kNoRotation, mTransform->LocalScale());
  mGameObject->SetActive(false);
}

void GameObjectInstance::OnDestroy() { host::DestroyNow(mGameObject); }

void EffectInstance::CreateGameObject() {
  mParticleSystems = nullptr;
  ownColors_.clear();
  mTrailRenderers.clear();
  mDuration = 0;
  // A template with an EffectInfo is copied straight below the root, without an outer object, and
  // brings its own duration. The particle and trail lists then stay empty, and the rest of the
  // class tells the two kinds apart by mEffectInfo.
  if (Template().GetComponent<EffectInfo>()) {
    mGameObject = GameObject::Instantiate(&Template(), sRoot);
    mEffectInfo = mGameObject->GetComponent<EffectInfo>();
    mDuration = mEffectInfo->Duration;
    return;
  }
  GameObjectInstance::CreateGameObject();
  mParticleSystems = std::make_shared<ParticleSystemArray::element_type>();
  for (host::ParticleSystem* particles : mGameObject->GetComponentsInChildren<host::ParticleSystem>()) {
    const host::ParticleMain& main = particles->Main();
    mParticleSystems->push_back(particles);
    ownColors_.push_back(main.startColor);
    float emits = particles->Emission().rateOverTime > 0 ? main.duration : 0;
    // The longest system decides. With a delay of 0.5, a duration of 4 and a lifetime of up to 1,
    // it lasts 0.5 + 4 = 4.5 if it emits over time, and 0.5 + 1 = 1.5 if it doesn't.
    mDuration = std::max(mDuration, main.startDelay + std::max(emits, main.startLifetime.max));
  }
  for (host::TrailRenderer* trail : mGameObject->GetComponentsInChildren<host::TrailRenderer>()) mTrailRenderers.push_back(trail);
}

// The description scales the effect's inside, so the entity mustn't scale it again.
void EffectInstance::HandScaleToInfo(Entity entity) {
  CAttachment* attachment = mEntityManager->FindWritable<CAttachment>(entity);
  // An attachment that applies its target's scale leaves the inside at 1.
  if (attachment && attachment->ApplyScale) return mEffectInfo->SetScale(1);
  float inside = 1;
  if (Scale* scale = mEntityManager->FindWritable<Scale>(entity)) {
    inside = scale->Value;
    scale->Value = 1;
  }
  // The attachment's scale wins over the entity's: with Scale 2 and LocalScale 3, both become 1
  // and the inside gets 3.
  if (attachment) {
    inside = attachment->LocalScale;
    attachment->LocalScale = 1;
  }
  mEffectInfo->SetScale(inside);
}

void EffectInstance::OnConvert(Entity entity) {
  // Has to come first: it creates the object, and with it the duration, particle list and
  // EffectInfo used below.
  GameObjectInstance::OnConvert(entity);
  EntityManager& entities = *mEntityManager;
  // A copy, since it is read again after components were added, which can move the entity's data.
  CEffect effect = entities.HasComponent<CEffect>(entity) ? entities.Read<CEffect>(entity) : CEffect();
  // A duration of 0 means that none is known, so no timed destruction is set up.
  if (effect.UseEffectDuration && mDuration > Math::Epsilon) entities.AddComponentData(entity, CDelayDestroy::Create(mDuration));
  if (entities.HasComponent<CColor>(entity)) {
    SetColor(entities.GetComponentData<CColor>(entity).Value);
    entities.AddComponentData(entity, CEffectParticles::Create(mParticleSystems));
  }
  if (mEffectInfo) {
    HandScaleToInfo(entity);
    if (mEffectInfo->LodLevelCount > 1)
      entities.AddComponentData(entity, EntitySettings::CreatLodGroup(mEffectInfo->LodLevelCount, 1));
    entities.AddComponentObject(entity, mEffectInfo.get());
  }
  // Who was hidden when it was asked for may have come out while it loaded.
  if (effect.DefaultDisable && !EntityHelper::IsEntityVisible(entity, entities)) mGameObject->SetActive(false);
  // Read before the layer is changed, so that OnRelease can put it back.
  OriLayer = mGameObject->Layer();
  if (Setlayer != 0 && Setlayer != OriLayer) mGameObject->SetLayerRecursively(Setlayer);
  Play();
}

void EffectInstance::Play() {
  if (mEffectInfo) return mEffectInfo->Play();
  if (mParticleSystems)
    for (host::ParticleSystem* particles : *mParticleSystems)
      if (particles && particles->Emission().enabled) particles->Play(false);
  for (host::TrailRenderer* trail : mTrailRenderers)
    if (trail) trail->Clear();
}

void EffectInstance::SetColor(const host::Color& color) { SEffectParticles::SetColor(mParticleSystems, color); }

void EffectInstance::OnRelease() {
  if (!mGameObject) return;
  for (host::TrailRenderer* trail : mTrailRenderers)
    if (trail) trail->Clear();
  // The next entity gets neither this one's colour nor its level.
  for (size_t i = 0; i < ownColors_.size(); ++i)
    if (host::ParticleSystem* particles = (*mParticleSystems)[i]) particles->Main().startColor = ownColors_[i];
  if (mEffectInfo) {
    mEffectInfo->Stop();
    mEffectInfo->SetLod(0);
  }
  // The same test as in OnConvert; Setlayer still holds this entity's value, as only the next
  // Convert replaces it.
  if (Setlayer != 0 && Setlayer != OriLayer) mGameObject->SetLayerRecursively(OriLayer);
  GameObjectInstance::OnRelease();
}

void EffectInstance::OnDestroy() {
  mParticleSystems = nullptr;
  ownColors_.clear();
  mTrailRenderers.clear();
  mEffectInfo = nullptr;
  mDuration = 0;
  GameObjectInstance::OnDestroy();
}

void EntityGameObjectBase::OnLoadComplete() { mAssetObject = LoadedAs<GameObject>(); }

void EntityGameObjectBase::OnAcquire(Entity, uint32_t& instanceId) {
  std::unique_ptr<ObjectInstance> instance = mFreeInstances.empty() ? NewInstance() : std::move(mFreeInstances.back());
  // The moved-out pointer is still in the list until here, so this test gives the same answer as
  // the one above.
  if (!mFreeInstances.empty()) mFreeInstances.pop_back();
  // Release sets the id to 0, so a spare with another id was never properly released. It is logged
  // and used all the same.
  if (instance->Id() != 0) D::Error("EntityGameObject.Instance {0} has not released", mResName);
  // Counts from 1, as 0 marks a spare. A released number isn't handed to the next taker, so a late
  // call with it can't reach another entity's object.
  instanceId = mNextInstanceId++;
  instance->Init(instanceId, *mEntityManager);
  mActiveInstances[instanceId] = std::move(instance);
}

void EntityGameObjectBase::ConvertImpl(Entity entity, uint32_t instanceId) {
  auto found = mActiveInstances.find(instanceId);
  if (found == mActiveInstances.end()) return D::Error("EntityObject.Instance {0} not exist", instanceId);
  found->second->Convert(entity, mAssetObject, mRequest);
}

bool EntityGameObjectBase::OnRelease(uint32_t instanceId) {
  // Takes the entry out together with its ownership, so the instance can move to the spares.
  auto active = mActiveInstances.extract(instanceId);
  if (!active) return D::Error("EntityObject.Instance {0} not exist", instanceId), false;
  active.mapped()->Release();
  mFreeInstances.push_back(std::move(active.mapped()));
  return true;
}

void EntityGameObjectBase::OnDestroy() {
  for (auto& instance : std::exchange(mFreeInstances, {})) instance->Destroy();
  for (auto& [id, instance] : std::exchange(mActiveInstances, {})) instance->Destroy();
  // Numbering starts over, ready for the asset object's next use from the pool.
  mNextInstanceId = 1;
}

}  // namespace ECS
