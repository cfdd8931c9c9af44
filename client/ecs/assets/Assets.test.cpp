/*
 * Runs the asset manager against a small set of files in memory and looks at what reaches the
 * entities. A test puts a request on an entity with Ask or plays an effect, Load steps the world
 * until no entity waits, and then the test reads components, scene objects, counts and the log.
 * The manager is shared by the whole test and its ids count up from 1, so the order of requests
 * matters where a test names an id. Taking the log also empties it, so each look sees only what
 * came since the last.
 */
#include "ecs/EcsTest.h"
#include "ecs/animation/AnimationData.h"
#include "ecs/assets/EffectEntityData.h"
#include "ecs/assets/EntityDataCache.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/world/SEntityStats.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Renderer.h"
#include "host/particles/ParticleSystem.h"
#include "render/effects/EffectInfo.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

namespace ECS {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// One triangle with positions and nothing else: 3 vertices of 3 floats of 4 bytes make the 36
// bytes of its buffer.
const char* kTriangle = R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}],
  "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}],
  "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}], "bufferViews": [{"buffer": 0, "byteLength": 36}],
  "buffers": [{"byteLength": 36, "uri": "data:application/octet-stream;base64,AAAAAAAAAAAAAAAAAAAAAAAAgD8AAAAAAACAPwAAAAAAAAAA"}]})";

// `renderer` lands inside the Renderer object and `more` after it, so both must begin with a comma
// if they aren't empty. The module Custom is left out on purpose: a caller that wants a valid
// system passes it in `more`.
std::string Particles(const std::string& more, const std::string& renderer = "") {
  return R"({"Main": {"Duration": 100, "MaxParticles": 500}, "Emission": {}, "Shape": {}, "VelocityOverLifeTime": {},
    "LimitVelocityOverLifeTime": {}, "ColorOverLifeTime": {}, "SizeOverLifeTime": {}, "RotationOverLifeTime": {},
    "TextureSheetAnimation": {}, "Trail": {"Enabled": true}, "Renderer": {"Material": "paint.mat")" +
         renderer + "}" + more + "}";
}
std::string Effect(const std::string& fields) { return R"({"EffectEntityData": {)" + fields + "}}"; }

class Assets : public EcsTest {
 protected:
  // A destructor's body runs before the members go, so the world and its assets end while
  // `resources` is still there to take back what they borrowed.
  ~Assets() override { world.reset(); }

  // This only leaves the request in the entity's buffer; a test must then call Run or Load for
  // anything to come of it.
  Entity Ask(EAssetType type, const char* name, int layer = 0, bool autoDestroy = false) {
    Entity entity = Body({});
    EntityHelper::AppendBufferElement(entity, AssetRequest::Create(type, name, autoDestroy, layer, false));
    return entity;
  }
  // Loading takes hardly any of the game's time.
  void Load() {
    Query loading = entities.CreateEntityQuery(QueryDesc().All<LoadingAsset>());
    // What the first round converts may make entities with requests of their own, as the
    // attachments of man.asset do. The second round steps at least one more frame and waits for
    // those too.
    for (int round = 0; round < 2; ++round)
      ASSERT_TRUE(resources.Run([&] {
        // The frame lasts no time, so timers of effects stand still however many frames a load
        // takes.
        Run(1, 0);
        return loading.IsEmpty();
      }));
  }
  // Whether somebody still holds a reference of the resource manager's.
  bool Held(const std::string& name) {
    // The reference taken here is given back at once, so the collection spares the object only if
    // another holder is left. The Ref doesn't keep it alive and turns false when it is destroyed.
    Ref<host::Object> object = resources->GetAssetSync(name);
    resources->ReleaseAsset(name);
    resources->ForceGC();
    host::RunDestroys();
    return object;
  }
  // Gives a copy, so a test can still ask after the children when their parent has changed or is
  // gone.
  std::vector<Entity> Children(Entity entity) {
    std::vector<Entity> children;
    for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(entity)) children.push_back(child.Value);
    return children;
  }
  // Only for an entity that has its scene object by now; without one the Transform is null.
  host::GameObject* Shown(Entity entity) { return entities.GetComponentObject<host::Transform>(entity)->gameObject(); }

  SAssetManage& manager = *SAssetManage::Inst();
  // Requests leave out the folder `fx/`. In tree.asset the root lists record 2 and then record 0,
  // and record 0 lists record 1, so the effect has three entities below its root. In circle.asset
  // record 0 lists itself, and beyond.asset asks for record 1 where only record 0 exists.
  Velkin::Resources::ResourcesTest resources{{
      {"fx/paint.mat", R"({"shader": "unlit"})"},
      {"fx/one.gltf", kTriangle},
      {"fx/torch.asset", R"({"SimpleMeshEntityData": {"Renderer": {"SharedMesh": "one.gltf", "SharedMaterials": ["paint.mat"]}}})"},
      {"fx/man.asset", R"({"MeshEntityData": {"Scale": 2, "Renderer": {"SharedMesh": "one.gltf", "SharedMaterials": ["paint.mat"]},
          "Attachment": {"Attachments": [{"ResName": {"ResType": "Mesh", "ResName": "torch.asset"}},
                                         {"ResName": {"ResType": "NormalComponent", "ResName": "torch.asset"}}]}}})"},
      {"fx/tree.asset",
       Effect(R"("Duration": 1, "LodLevelCount": 3, "Children": [2, 0], "ChildrenData": [
          {"Lod": 1, "Children": [1]}, {"ParticleSystem": )" +
              Particles(R"(, "Custom": {}, "StopDelay": 1)", R"(, "TrailMaterial": "paint.mat")") +
              R"(}, {"Transform": {"Position": [1, 2, 3]}, "ParticleSystem": )" + Particles(R"(, "Custom": {})") + "}]")},
      {"fx/fire.asset", Effect(R"("ParticleSystem": )" + Particles(R"(, "Custom": {})"))},
      {"fx/circle.asset", Effect(R"("Children": [0], "ChildrenData": [{"Children": [0]}])")},
      {"fx/beyond.asset", Effect(R"("Children": [1], "ChildrenData": [{}])")},
      {"fx/lacking.asset", Effect(R"("ParticleSystem": )" + Particles(""))},
      {"fx/smoke.prefab",
       R"({"components": {"ParticleSystem": {"main": {"duration": 1, "startDelay": 0.5, "startLifetime": 2, "playOnAwake": false}}}})"},
      {"fx/glow.prefab", R"({"children": [{"name": "fine", "components": {"MeshRenderer": {}}}], "components": {"EffectInfo":
          {"Duration": 4, "ScaleTransform": "fine", "LodLevelCount": 2, "ChildrenConfig": [{"Renderer": "fine", "Lod": 1}]}}})"},
  }};
};

TEST_F(Assets, ManyShareOneLoadWhichGoesHalfAMinuteAfterTheLast) {
  std::vector<Entity> torches;
  for (int i = 0; i < 500; ++i) torches.push_back(Ask(EAssetType::Mesh, "torch.asset", 3, true));
  Entity other = Ask(EAssetType::Mesh, "torch.asset", 4);
  Load();
  // The 500 requests are equal and share the asset with id 1. The other one differs in its layer
  // and in autoDestroy, so it has an asset of its own, though both load the same file.
  EXPECT_EQ(manager.AssetCount(), 2);
  EXPECT_EQ(manager.GetAssetById(1, true)->RefCount(), 500);
  EXPECT_EQ(entities.GetSharedComponentData<CMeshRenderer>(torches[499]).Layer, 3);

  entities.DestroyEntity(torches);
  entities.DestroyEntity(other);
  // 100 frames of 0.25 s are 25 s, which is short of the 30 s that an unused asset is kept.
  Run(100, 0.25f);
  EXPECT_FALSE(entities.Exists(other));
  // A new user comes and goes, which starts the 30 s afresh. Otherwise the asset would be gone 5 s
  // from here.
  entities.DestroyEntity((torches[0] = Ask(EAssetType::Mesh, "torch.asset", 3, true), Run(), torches[0]));
  // 120 frames make just 30 s, and the asset is still there; the next half second takes it. The
  // second asset has had no user for longer, but it stays because it was asked for without
  // autoDestroy.
  Run(120, 0.25f);
  EXPECT_EQ(manager.AssetCount(), 2);
  Run(2, 0.25f);
  EXPECT_EQ(manager.AssetCount(), 1);

  // The data outlives the first of its two holders.
  other = Ask(EAssetType::Mesh, "torch.asset", 4);
  // A single frame is enough, since the asset that was kept is ready and converts the entity as it
  // is acquired.
  Run();
  EXPECT_TRUE(entities.HasComponent<CMeshRenderer>(other));
  EXPECT_TRUE(Held("torch.asset"));
  manager.Release();
  Run(3);
  EXPECT_FALSE(Held("torch.asset"));
}

TEST_F(Assets, ALoadThatEndsAfterItsAssetIsGivenBack) {
  Entity early = Ask(EAssetType::Mesh, "torch.asset");
  Run();
  // The load is still under way here. The entity keeps waiting for asset 1, which the manager no
  // longer knows, and that is what the log tells.
  manager.Release();
  Run(4);
  EXPECT_THAT(log.Take(), HasSubstr("Asset 1 not exist"));
  Entity late = Ask(EAssetType::Renderer, "man.asset");
  Run();
  // Release doesn't start the ids again, so the new asset gets 2 and can't be taken for the one
  // that `early` waits for.
  EXPECT_EQ(manager.GetAssetById(2, true)->State(), EntityAsset::EState::Loading);
  Load();
  EXPECT_FALSE(entities.HasComponent<CMeshRenderer>(early));
  EXPECT_EQ(entities.Read<Scale>(late).Value, 2);
  manager.Release();
  Run(3);
  // This covers the load of `early` as well: it found its asset gone and had to give the object
  // back by itself.
  EXPECT_FALSE(Held("torch.asset"));
}

TEST_F(Assets, ALoadThatFailedIsTriedAgainInTime) {
  for (int time = 0; time < 2; ++time) {
    // It asks without autoDestroy and is never destroyed, so its asset is still there in the
    // second round and has to start its load anew when it is acquired.
    Ask(EAssetType::Effect, "absent.prefab");  // and goes on standing there
    Entity explosion = EntityHelper::PlayEffect({.ResName = {EAssetType::Effect, "absent.prefab"}, .UseEffectDuration = true});
    Load();
    EXPECT_THAT(log.Take(), HasSubstr("absent.prefab")) << time;
    // 125 frames of 0.25 s make 31.25 s, enough for a failed load to be tried again. The explosion
    // is long gone by then, since an effect that fails to come gets a delay of 0.
    Run(125, 0.25f);
    EXPECT_FALSE(entities.Exists(explosion));
  }
}

TEST_F(Assets, AnUpdateMayBringAnotherClipOfTheSameName) {
  auto* clip = Make<AnimationClipData>();
  clip->Name("run");
  clip->Frames.resize(2);
  clip->FPS = 1;
  // Both rounds use the same clip under the same name, and only its length changes. After Release
  // the blob must be built from the clip as it is now.
  for (float length : {1, 2}) {
    clip->Length = length;
    Run();
    EXPECT_EQ(EntityDataCache::BuildAnimationClip(clip)->Length, length);
    manager.Release();
    Run(3);
  }
}

TEST_F(Assets, WhatIsBrokenIsNamedAndLeavesItsEntitiesWithoutIt) {
  // The complaints come from different steps: the first from the load itself, the next three from
  // the type check once the object is there, and the last three from the check of the effect's
  // records.
  const struct {
    EAssetType type;
    const char *name, *complaint;
  } cases[] = {
      {EAssetType::Effect, "absent.prefab", "absent.prefab"},
      {EAssetType::Renderer, "paint.mat", "paint.mat is not valid EntityData"},
      {EAssetType::Material, "torch.asset", "torch.asset is not valid Material"},
      {EAssetType::Effect, "torch.asset", "torch.asset is not valid GameObject"},
      {EAssetType::NormalComponent, "circle.asset", "child 0 lies below itself"},
      {EAssetType::NormalComponent, "beyond.asset", "there is no child 1"},
      {EAssetType::NormalComponent, "lacking.asset", "lacks the module Custom"},
  };
  int before = entities.Count();
  for (const auto& one : cases) {
    Entity first = Ask(one.type, one.name);
    Load();
    EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr(one.name), HasSubstr(one.complaint)));
    // The second request meets an asset that has already failed. It must neither wait nor complain
    // again, which the empty log below confirms.
    Entity second = Ask(one.type, one.name);
    Run();
    // Sharing a chunk means having the same set of components, so neither entity keeps anything
    // from the attempt. The count shows that no child was left behind either.
    EXPECT_EQ(entities.GetChunk(first), entities.GetChunk(second));
    EXPECT_EQ(entities.Count(), before + 2);
    entities.DestroyEntity(std::array{first, second});
    Run();
    EXPECT_EQ(log.Take(), "");
  }
  // Num is the count of the types and not a type. None is -1 and Renderer 0, which makes it 6.
  Ask(EAssetType::Num, "torch.asset");
  Run();
  EXPECT_THAT(log.Take(), HasSubstr("Unsupport AssetRequestType: 6"));
}

TEST_F(Assets, OnlyMeshesWithUvsAreBaked) {
  auto* mesh = Make<host::Mesh>();
  mesh->Vertices(std::array{Vec3(0, 0, 0), Vec3(0, 4, 0), Vec3(2, 0, 0)});
  mesh->Triangles(std::array{0, 2, 1});
  BlobMesh blob;
  // The mesh has no UVs yet, and that alone must make the bake throw.
  EXPECT_THROW(EntityDataCache::BuildMesh(mesh, blob), std::invalid_argument);
  mesh->Uvs(std::array{Vec2(0), Vec2(0, 1), Vec2(1, 0)});
  EntityDataCache::BuildMesh(mesh, blob);
  // The mesh was given no colours, so each channel of the vertex colour is 1.
  EXPECT_THAT(blob.Vertices.at(1), testing::FieldsAre(Vec3(0, 4, 0), Vec2(0, 1), Vec4(1)));
  EXPECT_THAT(blob.Indices, ElementsAre(0, 2, 1));
  // The extent is half the size: the triangle spans 2 by 4 by 0.
  EXPECT_THAT(blob.BoundsExtent, At(1, 2, 0));
}

TEST_F(Assets, AttachmentsRideOnTheirFigureInItsColour) {
  auto& quality = SlgGame::QualityMod::Inst();
  const auto usual = quality.Level();
  quality.Level(SlgGame::QualityLevel::Low);
  Entity plain = Ask(EAssetType::Renderer, "man.asset");
  Load();
  // On the low level the figure comes without its attachments. The level is read at each
  // conversion and not kept with the asset, so the next figure has them.
  EXPECT_THAT(Children(plain), testing::IsEmpty());
  quality.Level(usual);  // the same asset makes the next
  log.Take();            // there are no tiers to apply
  // The first type finds its asset loaded, the second has to load it, and the third finds it
  // ready. The colour must reach the attachments in each case.
  for (EAssetType type : {EAssetType::Renderer, EAssetType::NormalComponent, EAssetType::NormalComponent}) {
    Entity man = Ask(type, "man.asset");
    EntityHelper::SetEntityColor(man, {1, 0, 0});
    Load();
    ASSERT_EQ(Children(man).size(), 2u);
    for (Entity torch : Children(man)) {
      EXPECT_TRUE(entities.GetSharedComponentData<CMeshRenderer>(torch).CurrentMesh);
      EXPECT_EQ(entities.Read<CColor>(torch).Value.g, 0);
    }
  }
}

TEST_F(Assets, AnEntityEffectIsATreeThatStopsPartByPart) {
  Entity effect = EntityHelper::PlayEffect(
      {.ResName = {EAssetType::NormalComponent, "tree.asset"}, .ParticleSystemScale = 2, .UseEffectDuration = true});
  Load();
  std::vector<Entity> children = Children(effect);
  ASSERT_EQ(children.size(), 2u);
  // children[0] is record 2 and children[1] is record 0, in the order of the root's list. The one
  // below children[1] is record 1, the only part with a StopDelay.
  Entity lingering = Children(children[1]).at(0);
  EXPECT_THAT(Position(children[0]), At(1, 2, 3));
  // Record 0 has Lod 1 of 3, seen up to a distance of 50, and 50 * 50 is 2500.
  EXPECT_EQ(entities.Read<CViewDistance>(children[1]).SqrDistance, 2500);
  EXPECT_EQ(entities.Read<CDelayDestroy>(effect).DelayTime, 1);
  CParticleSystem particles = entities.Read<CParticleSystem>(lingering);
  EXPECT_EQ(particles.Scale, 2);
  // The file asks for 500 particles, and the conversion caps them at 128.
  EXPECT_EQ(particles.Data->Main.MaxParticles, 128);
  // Record 1 lists no children; it has the buffer because of its trail.
  EXPECT_TRUE(entities.HasComponent<Prefab>(particles.TrailPrefab) && entities.HasComponent<ChildEntity>(lingering));
  EXPECT_EQ(SEntityStats::Inst()->GetEntityParticleSystemCount(), 2);

  // False says that the effect isn't over: one part goes at once, while the part with a StopDelay
  // is still stopping.
  EXPECT_FALSE(EntityHelper::StopEffect(effect));
  EXPECT_FALSE(entities.IsAlive(children[0]));
  EXPECT_EQ(entities.Read<CParticleSystem>(lingering).State, CParticleSystem::EState::Stopping);
  // Nothing may wait for the part that was taken away by hand: the rest of the tree and the prefab
  // of its trail must go too.
  entities.DestroyEntity(lingering);
  manager.Release();
  Run(5);
  EXPECT_EQ(SEntityStats::Inst()->GetEntityEffectCount(), 0);
  EXPECT_FALSE(entities.Exists(effect) || entities.Exists(children[1]) || entities.Exists(particles.TrailPrefab));
}

TEST_F(Assets, ASceneObjectEffectIsTintedAndComesBackClean) {
  EntityHelper::PlayEffectParams smoke{
      .ResName = {EAssetType::Effect, "smoke.prefab"}, .Layer = 9, .LocalPosition = {1, 2, 3}, .UseEffectDuration = true};
  Entity first = EntityHelper::PlayEffect(smoke);
  // The colour is set before there is a scene object, so it has to be kept and applied when the
  // load ends.
  EntityHelper::SetEntityColor(first, {1, 0, 0});
  Load();
  host::GameObject* object = Shown(first);
  auto* particles = object->GetComponentInChildren<host::ParticleSystem>();
  EXPECT_THAT(particles->transform()->Position(), At(1, 2, 3));
  EXPECT_EQ(particles->gameObject()->Layer(), 9);
  EXPECT_EQ(particles->Main().startColor, (host::Color{1, 0, 0}));
  // The start delay of 0.5 and the lifetime of 2 make 2.5; the system's duration of 1 isn't added.
  EXPECT_EQ(entities.Read<CDelayDestroy>(first).DelayTime, 2.5f);
  EXPECT_EQ(SEntityStats::Inst()->GetGameObjectParticleSystemCount(), 1);
  EntityHelper::SetEntityColor(first, {0, 1, 0});
  Run(8);
  EXPECT_EQ(particles->Main().startColor, (host::Color{0, 1, 0}));
  EXPECT_GT(particles->ParticleCount(), 0);

  EXPECT_TRUE(EntityHelper::StopEffect(first));
  Run();
  // The stopped object is only switched off and kept. The next effect of the same name gets this
  // very object, playing again and without the green tint.
  EXPECT_FALSE(object->ActiveSelf());
  Entity second = EntityHelper::PlayEffect(smoke);
  Run();
  EXPECT_EQ(Shown(second), object);
  EXPECT_TRUE(particles->IsPlaying());
  EXPECT_EQ(particles->Main().startColor, host::Color());

  manager.Release();
  Run(4);
  // The entity outlives the asset, but its scene object is taken from it.
  EXPECT_EQ(entities.GetComponentObject<host::Transform>(second), nullptr);
}

TEST_F(Assets, ADescribedEffectScalesItselfAndThinsOutFarAway) {
  Entity glow = EntityHelper::PlayEffect({.ResName = {EAssetType::Effect, "glow.prefab"}, .LocalScale = 3});
  Load();
  auto* fine = Shown(glow)->GetComponentInChildren<host::Renderer>();
  EXPECT_THAT(fine->transform()->LossyScale(), At(3, 3, 3));
  // From 3 to 2: a later change of the entity's scale must reach the part that the EffectInfo
  // names as ScaleTransform.
  EntityHelper::SetEntityScale(glow, EntityHelper::GetEntityScale(glow) - 1);
  Run();
  EXPECT_THAT(fine->transform()->LossyScale(), At(2, 2, 2));
  EXPECT_TRUE(fine->Enabled());
  // Distance 51 is just beyond what Lod 1 allows, so the fine renderer is switched off.
  EntityHelper::SetEntityPosition(glow, {0, 0, 51});
  Run();
  EXPECT_FALSE(fine->Enabled());
  EntityHelper::StopEffect(glow);
  Run();
  // The object will be used again, so a renderer that was switched off for distance must be on
  // when it is given back.
  EXPECT_TRUE(fine->Enabled());

  Entity giant = Body({});
  EntityHelper::SetEntityScale(giant, 2);
  Run();
  Entity trace =
      EntityHelper::PlayEffect({.TargetEntity = giant, .ResName = {EAssetType::Effect, "glow.prefab"}, .ApplyScale = true});
  Run(3);
  // The scale set here replaces the one taken from the giant: the result is 3 and not 2 * 3.
  EntityHelper::SetEntityScale(trace, 3);
  Run();
  EXPECT_THAT(Shown(trace)->GetComponentInChildren<host::Renderer>()->transform()->LossyScale(), At(3, 3, 3));
}

TEST_F(Assets, RecordedSpawnsAreLinkedPlacedAndTimedLikeDirectOnes) {
  WorldSystem& system = *WorldSystem::Inst();
  Entity target = Body({5, 0, 0});
  EntityHelper::PlayEffectParams beam{.TargetEntity = target,
                                      .ResName = {EAssetType::Effect, "glow.prefab"},
                                      .Duration = 3,
                                      .Follow = true,
                                      .LinkEffect = true,
                                      .LinkEndPosition = {2, 0, 0}};
  EntityHelper::CreateResParams mark{.Entity = target,
                                     .MeshParams = {4, 2, 0, 0},
                                     .ResName = "paint.mat",
                                     .Duration = 3,
                                     .Follow = true,
                                     .FollowOnGround = true,
                                     .FadeInTime = 1};
  Entity direct = EntityHelper::PlayEffect(beam);
  // A linked effect is stretched along its line, so its facing times its scale is the way from the
  // target to the end.
  EXPECT_THAT(Facing(direct) * entities.Read<Scale>(direct).Value, At(2, 0, 0));
  EntityHelper::CreateMesh(mark);
  CommandBuffer& commands = system.CreateCommandBuffer();
  EntityHelper::PlayEffect(system.EffectArchetypeSynVisable(), nullptr, commands, 0, beam, false);
  EntityHelper::CreateMesh(system.MeshArchetype(), commands, 0, mark);
  mark.ResName = "torch.asset";
  mark.FollowOnGround = false;
  EntityHelper::AddAttachmentSkinMesh(system.AttachmentArchetype(), commands, 0, mark, true, true);
  // The three recorded spawns exist only once their commands are played back, hence after the two
  // direct ones in the target's list.
  Load();

  std::vector<Entity> made = Children(target);
  ASSERT_EQ(made.size(), 5u);
  std::vector<Vec3> places;
  for (Entity entity : made) places.push_back(Position(entity));
  // A link stands at its middle: the target is at 5 and the end 2 further, which gives 6. The
  // marks that follow on the ground are raised, and the attachment, recorded without
  // FollowOnGround, stays at the target.
  EXPECT_THAT(places, ElementsAre(At(6, 0, 0), At(5, 105, 0), At(6, 0, 0), At(5, 105, 0), At(5, 0, 0)));
  // Its last argument was false when it was recorded.
  EXPECT_FALSE(entities.Read<CVisible>(made[2]).Value);
  // The fade-in of 1 is part of the duration of 3, so 2 remain.
  EXPECT_EQ(entities.Read<CFadeInOut>(made[3]).StayTime, 2);
  EXPECT_EQ(entities.GetSharedComponentData<CMeshRenderer>(made[1]).CurrentMaterials->at(0)->Name(), "paint");
  Run(32);
  // The effects and marks have outlived their 3 s. The attachment was given the same Duration and
  // stays all the same.
  EXPECT_THAT(Children(target), ElementsAre(made[4]));
}

TEST_F(Assets, WhatAFigureHoldsIsSeenWithItAndInItsHand) {
  WorldSystem& system = *WorldSystem::Inst();
  const Entity passenger = Ask(EAssetType::Mesh, "torch.asset");
  Load();
  // An army may be no more than the parent of its men.
  Entity army = entities.CreateEntity(entities.CreateArchetype<Translation, ChildEntity>()),
         man = Ask(EAssetType::Renderer, "man.asset");
  EntityHelper::AddChildEntity(army, man);
  EntityHelper::SetEntityPosition(man, {0, 0, 10});
  EntityHelper::AddAttachmentMesh(system.AttachmentArchetype(), system.CreateCommandBuffer(), 0,
                                  {.Entity = man, .ResName = "torch.asset", .Follow = true});
  EntityHelper::AddChildEntity(man, passenger);
  entities.AddComponentData(passenger, CAttachment{.Target = man});
  Run(3);
  // The torch comes second, though it was asked for first: its command waits for playback, while
  // the passenger was linked at once. The man's own attachments aren't there yet, as he still
  // loads.
  const Entity torch = Children(man).at(1);
  auto isSeen = [&](Entity entity) { return entities.Read<CCullingState>(entity).Visible == 1; };
  ASSERT_TRUE(entities.HasComponent<CMeshRenderer>(torch));
  EXPECT_FALSE(isSeen(torch)) << "the man still loads";
  EXPECT_TRUE(isSeen(passenger)) << "he is somebody by himself";
  Load();
  Run();
  EXPECT_TRUE(isSeen(man) && isSeen(torch));
  EntityHelper::SetEntityPosition(man, {1, 0, 10});
  Run();
  // The torch's matrix must follow the man within the same frame, without lagging one behind.
  EXPECT_THAT(entities.Read<LocalToWorld>(torch).Position(), At(1, 0, 10));
  // Destroying the army reaches the man as its child. The torch may go with him or a little later,
  // but it must not be seen meanwhile.
  entities.DestroyEntity(army);
  Run();
  EXPECT_FALSE(entities.IsAlive(man));
  EXPECT_FALSE(entities.IsAlive(torch) && isSeen(torch));
}

TEST_F(Assets, AnEffectStandsAndHidesWithWhomItFollows) {
  const BlobResDesc smoke{EAssetType::Effect, "smoke.prefab"};
  // This one only gets the prefab loaded, so the trail below has its scene object after a single
  // frame.
  EntityHelper::PlayEffect({.ResName = smoke});
  Load();
  Entity soldier = entities.CreateWith(Translation{{5, 0, 0}}, Rotation{}, Scale{}, LocalToWorld{}, CVisible{true});
  entities.AddComponent<ChildEntity>(soldier);
  Entity trail = EntityHelper::PlayEffect({.TargetEntity = soldier, .ResName = smoke, .Follow = true, .ApplyScale = true});
  Run();
  EXPECT_THAT(Shown(trail)->transform()->Position(), At(5, 0, 0));
  EXPECT_THAT(Shown(trail)->transform()->LossyScale(), At(1, 1, 1));
  for (bool visible : {false, true}) {
    EntityHelper::SetEntityVisible(soldier, visible);
    Run(2);
    EXPECT_EQ(Shown(trail)->ActiveSelf(), visible);
  }
}

TEST_F(Assets, AnEffectThatIsHiddenWhileItLoadsStaysHidden) {
  Entity fire = EntityHelper::PlayEffect({.ResName = {EAssetType::NormalComponent, "fire.asset"}});
  EntityHelper::SetEntityVisible(fire, false);
  Load();
  EXPECT_TRUE(entities.HasComponent<CParticleSystem>(fire));
  // Converting the effect makes its child entities visible but must leave the root's own CVisible
  // as it was set.
  EXPECT_FALSE(entities.Read<CVisible>(fire).Value);
}

TEST_F(Assets, AnEffectShowsIfItsBearerIsOutOnceItHasLoaded) {
  WorldSystem& system = *WorldSystem::Inst();
  EntityHelper::PlayEffect({.ResName = {EAssetType::Effect, "smoke.prefab"}});
  Load();
  for (auto [before, now] : {std::pair(true, false), {false, true}, {false, false}}) {
    Entity soldier = Body({}, CVisible{before});
    // defaultDisable is fixed while the soldier is still in his earlier state. He changes before
    // the effect exists, and the effect must go by what holds once it has loaded.
    EntityHelper::PlayEffectParams trail{
        .TargetEntity = soldier, .ResName = {EAssetType::Effect, "glow.prefab"}, .Follow = true, .defaultDisable = !before};
    EntityHelper::PlayEffect(system.EffectArchetypeSynVisable(), nullptr, system.CreateCommandBuffer(), 0, trail, true);
    entities.SetComponentData(soldier, CVisible{now});
    Load();
    EXPECT_EQ(Shown(Children(soldier).at(0))->ActiveSelf(), now) << before;
  }
}

}  // namespace
}  // namespace ECS
