/*
 * Gives the acts a place to play: a field with its light and camera, and calls to put figures,
 * effects, marks and scenery there. Figures hang under one root entity, while effects, marks and
 * scenery are kept apart, and Clear takes them all away between acts. Update runs the repeating
 * steps, then moves the camera, the shadows and the listener to where Look and the zoom want them.
 * The constructor changes settings that belong to the whole program, and the destructor puts the
 * light and the shadow distance back.
 */
#include "sample/hotfix/crowd/Stage.h"

#include "ecs/animation/Requests.h"
#include "ecs/assets/EntityDataCache.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/rendering/SRenderer.h"
#include "ecs/world/EntitySettings.h"
#include "facade/Audio.h"
#include "host/base/Clock.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/GameObject.h"
#include "resources/TheResources.h"

using namespace ECS;
using host::GameObject;

namespace SlgGame::Hotfix {

REGISTER(CrowdCurves);

static auto* Resources() { return Velkin::Resources::TheResources(); }

void CrowdCurves::Fields(host::FieldList& f) {
  f("sideways", sideways);
  f("upwards", upwards);
  f("dash", dash);
  f("swell", swell);
  f("flash", flash);
  f("rim", rim);
}

// The name is noted only after the asset was found, so the destructor releases just what was
// loaded. A name loaded twice is noted twice, and so released twice.
template <class T>
T* Stage::Load(const std::string& name) {
  T* asset = Resources()->GetAssetSync<T>(name);
  if (!asset) throw std::runtime_error("The crowd can't do without " + name);
  loaded_.push_back(name);
  return asset;
}

Stage::Stage() {
  const CrowdCurves& curves = *Load<CrowdCurves>("CrowdCurves.asset");
  sideways = EntityDataCache::BuildCurve(curves.sideways);
  upwards = EntityDataCache::BuildCurve(curves.upwards);
  dash = EntityDataCache::BuildCurve(curves.dash);
  swell = EntityDataCache::BuildCurve(curves.swell);
  curves.flash.BuildBlob(flash);
  curves.rim.BuildBlob(rim);
  EntitySettings::MatEffectKeywords = {"_FLASH", "_RIM"};
  field_ = GameObject::Instantiate(Load<GameObject>("Field.prefab"));
  camera_ = field_->transform()->Find("Camera");

  host::Environment& light = host::Environment::Current();
  light.ambientMode = host::AmbientMode::Trilight;
  light.ambientSkyColor = {0.5f, 0.55f, 0.64f};
  light.ambientEquatorColor = {0.56f, 0.56f, 0.58f};
  light.ambientGroundColor = {0.4f, 0.4f, 0.32f};
  light.fog = true;
  light.fogColor = {0.78f, 0.86f, 0.93f};
  light.fogStartDistance = 60;
  light.fogEndDistance = 380;
  light.skybox = sky_ = new host::Material("skybox");
  sky_->SetColor("_HorizonColor", light.fogColor);
  sky_->SetColor("_GroundColor", light.fogColor);
  // Has to be read before the first Update, which overwrites it.
  foundShadowDistance_ = host::PipelineAsset::Current().shadowDistance;
  // Also makes the first root, which Put needs.
  Clear();
}

Stage::~Stage() {
  Clear();
  // Clear has just made a fresh root, and this one goes too.
  Entities().DestroyEntity(root_);
  SAssetManage::Inst()->Release();
  host::Environment::Current() = found_;
  host::PipelineAsset::Current().shadowDistance = foundShadowDistance_;
  // Only after the light was put back, as until then it uses this sky.
  host::Destroy(sky_);
  host::DestroyNow(field_);
  // Last, when nothing made from these assets is left on the stage.
  for (const std::string& name : loaded_) Resources()->ReleaseAsset(name);
}

void Stage::Clear() {
  // The steps hold entities that are about to go, so they are dropped first.
  beats_.clear();
  Lean(false);
  Entities().DestroyEntity(std::exchange(effects_, {}));
  Entities().DestroyEntity(std::exchange(marks_, {}));
  Entities().DestroyEntity(root_);
  host::DestroyNow(scenery_);
  root_ = Entities().CreateEntity(Entities().CreateArchetype<Translation, ChildEntity>());
  // Both are set, so the new act starts at its own distance and doesn't glide there.
  zoom_ = zoomed_ = 1;
}

void Stage::Update() {
  float delta = host::Clock::DeltaTime();
  // A step must not call Every or Clear, since they change the list this loop is walking.
  for (Beat& beat : beats_)
    if ((beat.due -= delta) <= 0) {
      // Counts from now, so lateness isn't made up for. A beat of 0 seconds is due on every
      // update.
      beat.due = beat.seconds;
      beat.step();
    }
  // Forgets effects that have ended by themselves, so StopEffects doesn't meet them.
  std::erase_if(effects_, [](Entity effect) { return !EntityHelper::IsLive(effect); });

  // Closes part of the gap each time: a fifth of it at 0.05 seconds. The limit of 1 keeps a frame
  // longer than a quarter of a second from overshooting.
  zoomed_ += (zoom_ - zoomed_) * std::min(delta * 4, 1.0f);
  float distance = distance_ * zoomed_;
  camera_->EulerAngles({pitch_, 0, 0});
  // Steps back from the point along the camera's own view, so the angles have to be set first.
  camera_->Position(at_ - camera_->Forward() * distance);
  host::PipelineAsset::Current().shadowDistance = distance * 2;
  Facade::Audio::SetListenerPosition(at_, distance);
}

// Only notes the view; the next Update moves the camera.
void Stage::Look(const Vec3& at, float distance, float pitch) {
  at_ = at;
  distance_ = distance;
  pitch_ = pitch;
}

void Stage::ToggleHidden() { EntityHelper::SetEntityVisible(root_, !EntityHelper::IsEntityVisible(root_, Entities())); }

void Stage::Lean(bool lean) {
  SRenderer::IsDisableRenderer = lean;
  World::Default()->GetOrCreateSystem<SSkinnedMeshRender>().Enabled(lean);
  host::Shader::GlobalKeywords().Keyword("_LEAN", lean);
}

// The model is only asked for here and may come later, so callers check HasAnimation before they
// use bones or materials.
Entity Stage::Put(const char* asset, const Vec3& at, float heading, const host::Color& color, EAssetType type) {
  Entity entity = Entities().CreateEntity(WorldSystem::Inst()->AttachmentArchetype());
  EntityHelper::AddChildEntity(root_, entity);
  EntityHelper::SetEntityVisible(entity, true);
  EntityHelper::SetEntityPosition(entity, at);
  EntityHelper::SetEntityRotation(entity, host::FromEuler({0, heading, 0}));
  EntityHelper::SetEntityColor(entity, color);
  EntityHelper::AppendBufferElement(entity, AssetRequest::Create(type, asset, true, 0, true));
  return entity;
}

// The horse is attached to the rider, so only the rider is returned, and whoever moves him moves
// both.
Entity Stage::Rider(const Vec3& at, float heading, const host::Color& color) {
  Entity rider = Put("Lancer.asset", at, heading, color), mount = Put("Charger.asset", at, heading, color);
  Entities().AddComponentData(mount,
                              CAttachment{.Target = rider, .ApplyRotation = true, .ApplyScale = true, .SynLocalWorld = true});
  EntityHelper::AppendBufferElement(rider, CSkinEntityReference::Create(mount, true));
  return rider;
}

void Stage::Play(Entity figure, const char* clip, float offset) {
  Entities().AddComponentData(figure, CPlayAnimation::Create(clip, false, ELoopType::None, offset, "idle"));
}

// The ending of the name decides the kind: "Aura.prefab" is a scene object, "Bonfire.asset" is
// made of entities. For the latter, a rotation given by the caller is replaced.
Entity Stage::Effect(std::string_view asset, EntityHelper::PlayEffectParams param) {
  bool sceneObject = asset.ends_with(".prefab");
  param.ResName = {sceneObject ? EAssetType::Effect : EAssetType::NormalComponent, asset};
  // Those of entities are made with z as up.
  if (!sceneObject) param.LocalRotation = host::FromEuler({-90, 0, 0});
  return effects_.emplace_back(EntityHelper::PlayEffect(param));
}

void Stage::StopEffects() {
  // Stopped effects stay in the list until Update finds them no longer live.
  for (Entity effect : effects_) EntityHelper::StopEffect(effect);
}

Entity Stage::Mark(const EntityHelper::CreateResParams& param) { return marks_.emplace_back(EntityHelper::CreateMesh(param)); }

// Only one piece is remembered, so call this once between two Clears.
GameObject* Stage::Scenery(const std::string& name) { return scenery_ = GameObject::Instantiate(Load<GameObject>(name)); }

// The time due starts at 0, so the first run comes with the next Update, not after the given
// seconds.
void Stage::Every(float seconds, std::function<void()> step) { beats_.push_back({seconds, 0, std::move(step)}); }

}  // namespace SlgGame::Hotfix
