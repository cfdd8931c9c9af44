/*
 * Runs the render systems against a recording GPU and checks what reaches it: how many instances,
 * in how many draws, with which meshes, matrices and instance values. A test puts entities or a
 * wall into the world, runs a frame through Draws() or Drawn(), and compares the record, the
 * components the systems wrote back, or the log. Draws of different meshes are told apart by their
 * index count, so each test mesh has its own number of triangles. Where a second renderer is
 * tested, the first one is disabled before it is created, as both would draw the same entities.
 */
#include "ecs/EcsTest.h"
#include "ecs/rendering/LODGroupExtensions.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/MeshRendererData.h"
#include "ecs/rendering/SDynamicBatchRenderer.h"
#include "ecs/rendering/SRenderer.h"
#include "ecs/rendering/ScenePrefabRenderer.h"
#include "ecs/world/EntitySettings.h"
#include "host/device/Screen.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/RecordingGpu.h"
#include "host/draw/RenderQuality.h"
#include "render/quality/QualityMod.h"

namespace ECS {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Holds the camera, the recording GPU and one set of renderer data, which a test may change before
// it calls Show().
class Rendering : public EcsTest {
 protected:
  Rendering() {
    // A square picture at 90 degrees makes the view reach as far to each side as it is deep: at z
    // 10 it spans x from -10 to 10. The culling cases count on this.
    host::Screen::Resize(100, 100);
    camera->FieldOfView(90);
    things.emplace_back(
        host::Shader::Add("figure",
                          "keywords FLASH\n#vertex\nin vec4 _Color;\nin vec4 _MatEffectParam;\nin float _FrameIndex;\n"
                          "in float _PreFrameIndex;\nin float frameIndex;\nin vec4 changeColors;\n#fragment\n"));
    data.SharedMesh = Triangles(1);
    // The array is shared with the entities shown later, so changing its contents also changes
    // what is drawn for those already in the world.
    data.SharedMaterials = std::make_shared<MaterialArray::element_type>(1, Make<host::Material>("figure"));
    data.Radius = 0.6f;
  }
  // These settings are static and would otherwise leak into the next test, whether or not this one
  // failed.
  ~Rendering() override {
    data.OnFree();
    EntitySettings::MatEffectKeywords = {};
    EntitySettings::LodBias = 0;
    host::RenderQuality::Current() = {};
  }

  // Draws tell meshes apart by their number of indices.
  host::Mesh* Triangles(int count) {
    auto* mesh = Make<host::Mesh>();
    mesh->Vertices(std::array{Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0)});
    // Two equal submeshes give a second material something to draw. The indices are all 0, as only
    // their number matters.
    for (int submesh : {0, 1}) mesh->Triangles(std::vector<int>(3 * count), submesh);
    return mesh;
  }
  template <class... More>
  Entity Show(const Vec3& at, More... more) {
    Entity entity = Body(at, more...);
    data.AddComponentData(entities, entity, {});
    return entity;
  }
  const std::vector<host::RecordingGpu::DrawCall>& Draws() {
    // Emptied first, so that the record holds just what this call's frame drew. The result is a
    // reference to it: a draw that is needed after the next call must be copied.
    gpu.draws.clear();
    Run();
    return gpu.draws;
  }
  int Drawn() {
    int count = 0;
    for (const auto& draw : Draws()) count += draw.instances;
    return count;
  }

  host::RecordingGpu gpu;
  MeshRendererData data;
};

// An entity hides everything below it, even through a visible one in between, so "below" stays
// unseen although its own CVisible is true.
TEST_F(Rendering, CullsByWishFrustumAndDistance) {
  Entity hidden = Body({}, CVisible{false}), between = Body({}, CVisible{true}), below = Show({0, 0, 10}, CVisible{true}),
         large = Show({17, 0, 10});
  EntityHelper::AddChildEntity(hidden, between);
  EntityHelper::AddChildEntity(between, below);
  EntityHelper::SetEntityScale(large, 3);
  // The side plane is x = z, and the radius of 0.6 counts as 2, the least CBounds::Create allows.
  // At x 12.7 the centre is 2.7 / 1.414 = 1.91 outside, so the sphere still touches; at 13 it is
  // 2.12 and does not. The large one is 7 / 1.414 = 4.95 outside, within its scaled radius of 6. A
  // view distance of 50 shows 49.9 but no longer 50.
  const std::pair<Entity, bool> cases[] = {
      {Show({12.7f, 0, 10}), true},
      {Show({13, 0, 10}), false},
      {Show({0, 0, -3}), false},
      {large, true},
      {below, false},
      {Show({0, 0, 10}, CVisible{false}), false},
      {Show({0, 0, 49.9f}, CViewDistance::Create(50)), true},
      {Show({0, 0, 50}, CViewDistance::Create(50)), false},
  };
  EXPECT_EQ(Drawn(), 3);
  for (const auto& one : cases) EXPECT_EQ(entities.Read<CCullingState>(one.first).Visible, one.second) << &one - cases;
  SRenderer::IsDisableRenderer = true;
  EXPECT_EQ(Drawn(), 0);
  // Static as well, and not reset by the fixture, so it has to be put back here.
  SRenderer::IsDisableRenderer = false;
}

TEST_F(Rendering, AShadowGoesWithItsSoldierAndHisArmy) {
  Entity army = Body({}), soldier = Body({}), shadow = Show({0, 0, 10});
  EntityHelper::AddChildEntity(army, soldier);
  EntityHelper::AddChildEntity(soldier, shadow);
  EXPECT_EQ(Drawn(), 1);
  // Only the top of the chain is destroyed; the shadow two levels below must go with it.
  entities.DestroyEntity(army);
  EXPECT_EQ(Drawn(), 0);
}

TEST_F(Rendering, DrawsEachSubmeshOfAtMostSoManyWithOrWithoutInstancing) {
  data.SharedMaterials->push_back(Make<host::Material>("figure"));
  Entity first = Show({0, 0, 10});
  // With the first one this makes 2049 entities, one more than are drawn. Two materials draw both
  // submeshes of the other 2048.
  for (int i = 1; i < 2049; ++i) entities.Instantiate(first);
  EXPECT_EQ(Drawn(), 2 * 2048);
  EXPECT_LE(gpu.draws.size(), 6u);
  // A missing material leaves out its submesh, so one draw for each of the 2048 entities remains
  // once instancing is off.
  data.SharedMaterials->front() = nullptr;
  host::RenderQuality::Current().instancing = false;
  EXPECT_EQ(Draws().size(), 2048u);
}

TEST_F(Rendering, CrowdsThatAreStagedSideBySideKeepTheirOwnPlacesAndColours) {
  for (int kind : {1, 2, 3}) {
    data.SharedMesh = Triangles(kind);
    // The kind is written into the mesh, the x position and the alpha, so an instance that got
    // another crowd's data shows up. Quarters are exact as floats, and alpha is not converted from
    // gamma, so == is enough.
    Entity first = Show({kind, 0, 10}, CColor{{1, 1, 1, float(kind) / 4}});
    for (int i = 1; i < 2000 + kind; ++i) entities.Instantiate(first);
  }
  int drawn[4] = {};
  for (const auto& draw : Draws()) {
    const size_t kind = draw.count / 3;
    // Matrices and colours are matched by the same index i within a draw. Only instances where
    // both fit their mesh are counted.
    for (size_t i = 0; i < draw.worlds.size(); ++i)
      drawn[kind] += draw.worlds[i][3].x == float(kind) && draw.instanceValues.at("_Color")[i].a == float(kind) / 4;
  }
  EXPECT_THAT(drawn, ElementsAre(0, 2001, 2002, 2003));
}

TEST_F(Rendering, BothRenderersHandOverFramesAndColours) {
  // The frame handed to the shader is the start of the animation plus the position in it: 10 + 2.5
  // = 12.5.
  CAnimationState state{.IsPlaying = 1, .CurrentAnimation = {.AnimationFrameIndex = 10, .CurrentFrame = 2.5f, .TotalFrames = 9}};
  Show({1, 0, 10}, state, CColor{{1, 0.5f, 0, 0.5f}});
  Show({2, 0, 10});
  // A copy, since the next Draws() empties the record. The colour arrives in linear space, where
  // 0.5 becomes 0.214; without a CColor it is white. With no previous animation the previous frame
  // is -1.
  auto plain = Draws().at(0);
  EXPECT_THAT(plain.instanceValues["_Color"], ElementsAre(Near(Vec4(1, 0.214f, 0, 0.5f)), Vec4(1)));
  EXPECT_EQ(plain.instanceValues["_FrameIndex"][0].x, 12.5f);
  EXPECT_EQ(plain.instanceValues["_PreFrameIndex"][0].x, -1);

  // From here on only the skinned renderer draws. It leaves out the entity without an animation
  // state, and passes the colour on unconverted.
  world->GetExistingSystem<SRenderer>()->Enabled(false);
  world->GetOrCreateSystem<SSkinnedMeshRender>();
  auto skinned = Draws().at(0);
  EXPECT_THAT(skinned.worlds, ElementsAre(plain.worlds[0]));
  EXPECT_EQ(skinned.instanceValues["frameIndex"][0].x, 12.5f);
  EXPECT_THAT(skinned.instanceValues["changeColors"], ElementsAre(Vec4(1, 0.5f, 0, 0.5f)));
}

TEST_F(Rendering, LevelsFollowDistanceAndBias) {
  // These are levels 1 and 2; level 0 is the data's own mesh. They name no materials and so use
  // those of level 0.
  data.LodGroup =
      std::make_shared<LodGroupData>(LodGroupData{{LodGroupData::ItemData{Triangles(2)}, LodGroupData::ItemData{Triangles(3)}}});
  Entity figure = Show({});
  const struct {
    float distance;
    int bias;
    // A level begins exactly at its distance, so 20 is already level 1. The bias is added
    // afterwards and the sum is kept within the levels: at 5, bias 5 gives 0 + 5, cut to 2; at 25,
    // bias -3 gives 1 - 3, raised to 0.
    size_t triangles;
  } cases[] = {{19.9f, 0, 1}, {20, 0, 2}, {50, 0, 3}, {5, 0, 1}, {5, 1, 2}, {5, 5, 3}, {25, -3, 1}};
  for (const auto& one : cases) {
    EntityHelper::SetEntityPosition(figure, {0, 0, one.distance});
    EntitySettings::LodBias = one.bias;
    EXPECT_EQ(Draws().at(0).count, 3 * one.triangles) << &one - cases;
  }
}

// Needs both the keyword in the settings and a MaterialGroup in the data before the entity is
// shown.
TEST_F(Rendering, AMaterialEffectFlashesOnceOrSwings) {
  EntitySettings::MatEffectKeywords = {"FLASH"};
  data.MaterialGroup = std::make_shared<MaterialGroupData>();
  auto curve = std::make_shared<BlobFloat4Curve>(std::vector{Vec4(0), Vec4(2)});
  Entity figure = Show({0, 0, 10});
  auto play = [&](bool lasting) {
    entities.AddComponentData(figure, CMaterialEffect::Create(0.25f, 1, {}, curve, lasting));
    std::vector<float> seen;
    while (seen.size() < 9) {
      const auto& draw = Draws().at(0);
      // The value is -1 in frames drawn without the FLASH keyword, which sets "no effect" apart
      // from an effect whose curve is at 0.
      seen.push_back(std::ranges::count(draw.keywords, "FLASH") ? draw.instanceValues.at("_MatEffectParam")[0].x : -1);
    }
    return seen;
  };
  // Each frame moves on by half of the curve from 0 to 2. An effect that isn't lasting ends after
  // its last value and takes its component along; a lasting one stays at the end for a while and
  // then runs back.
  EXPECT_THAT(play(false), ElementsAre(0, 1, 2, -1, -1, -1, -1, -1, -1));
  EXPECT_FALSE(entities.HasComponent<CMaterialEffect>(figure));
  EXPECT_THAT(play(true), ElementsAre(0, 1, 2, 2, 2, 1, 0, 0, 0));

  // Effect ids start at 1, so with a single keyword id 2 is out of range. The message names the
  // index, 1, and the entity isn't drawn at all.
  entities.AddComponentData(figure, CMaterialEffect::Create(1, 2, {}, curve, false));
  EXPECT_EQ(Drawn(), 0);
  EXPECT_THAT(log.Take(), HasSubstr("invalid effect id 1"));
}

TEST_F(Rendering, DynamicGeometryIsPackedWithinItsLimitsOrDrawnOneByOne) {
  std::vector<Entity> all;
  // The first two fill one batch, 16000 + 16768 = 32768, so the 3 start another. 40000 and 58000
  // are each too large to share and get their own. The 0 is skipped. The 400 exceed the total
  // limit, and what follows in the same chunk is left out too, even the last 3.
  for (int vertices : {16000, 16768, 3, 40000, 0, 58000, 400, 3}) {
    Entity entity = all.emplace_back(Body({0, 0, 10}, CDynamicBatch::Create(vertices == 40000)));
    entities.AddBuffer<ParticleVertex>(entity).Resize(vertices);
    entities.AddBuffer<ParticleIndex>(entity).AddRange(std::array<ParticleIndex, 3>{0, 1, 2});
    entities.AddSharedComponentData(entity, CDynamicMeshRenderer::Create(data.SharedMaterials->front(), 0));
  }
  // The next chunk's may still fit.
  Entity small = Body({0, 0, 10}, CDynamicBatch::Create(false), CVisible{true});
  entities.AddBuffer<ParticleVertex>(small).Resize(3);
  entities.AddBuffer<ParticleIndex>(small).Add(0);
  entities.AddSharedComponentData(small, CDynamicMeshRenderer::Create(data.SharedMaterials->front(), 0));
  // Four batches come from the loop's entities and one from the small entity, which doesn't fit in
  // beside the 58000.
  EXPECT_EQ(Drawn(), 5);
  EXPECT_TRUE(entities.Read<CDynamicBatch>(small).Valid());
  // Otherwise it would be counted among the draws of the other renderer below. The places read
  // next are still those of the last frame.
  entities.DestroyEntity(small);
  EXPECT_THAT(entities.Read<CDynamicBatch>(all[1]), testing::FieldsAre(false, 16000, 16000, 3));
  EXPECT_THAT(entities.Read<CDynamicBatch>(all[2]), testing::FieldsAre(false, 32768, 0, 6));
  for (int left : {4, 6, 7}) EXPECT_FALSE(entities.Read<CDynamicBatch>(all[left]).Valid());

  // With nothing to draw, it hands out the last frame's meshes again.
  auto& batches = *world->GetExistingSystem<SDynamicBatchRenderer>();
  // Without indices no entity is placed, yet the update has set the count of used meshes back to
  // 0, so AllocMesh() starts again at the first.
  for (Entity entity : all) entities.GetBuffer<ParticleIndex>(entity).Clear();
  EXPECT_EQ(Drawn(), 0);
  host::Mesh* first = batches.AllocMesh();
  // The second entity's indices are moved on by the 16000 vertices before it in the batch.
  EXPECT_THAT(first->Triangles(), ElementsAre(0, 1, 2, 16000, 16001, 16002));
  EXPECT_THAT(first->Vertices().back(), At(0, 0, 10));
  batches.AllocMesh();
  // The third mesh belongs to the entity of 40000 vertices, which are in world space already and
  // so are not moved to z 10.
  EXPECT_THAT(batches.AllocMesh()->Vertices().back(), At(0, 0, 0));

  batches.Enabled(false);
  world->GetOrCreateSystem<SDynamicMeshRenderer>();
  for (Entity entity : all) entities.GetBuffer<ParticleIndex>(entity).AddRange(std::array<ParticleIndex, 3>{0, 1, 2});
  // All but the entity without vertices, each with a draw of its own. Its position is now in the
  // draw's matrix and not in the vertices.
  EXPECT_EQ(Drawn(), 7);
  EXPECT_THAT(Vec3(gpu.draws.at(0).worlds.at(0)[3]), At(0, 0, 10));
}

TEST_F(Rendering, AnIndexOfNoVertexHidesOnlyItsOwnEntity) {
  // Index 9 points past the 3 vertices, index 2 is the last one that is allowed.
  for (int last : {9, 2}) {
    Entity entity = Body({0, 0, 10}, CDynamicBatch{});
    entities.AddBuffer<ParticleVertex>(entity).Resize(3);
    entities.AddBuffer<ParticleIndex>(entity).AddRange(std::array<ParticleIndex, 3>{0, 1, uint16_t(last)});
    entities.AddSharedComponentData(entity, CDynamicMeshRenderer::Create(data.SharedMaterials->front(), 0));
  }
  // Each renderer remembers for itself which entities it has reported, so this holds afresh for
  // the second one.
  auto expectOne = [&] {
    EXPECT_EQ(Drawn(), 1);
    EXPECT_THAT(log.Take(), HasSubstr("an index of a vertex that isn't there"));
    EXPECT_EQ(Drawn(), 1);
    EXPECT_EQ(log.Take(), "") << "once is enough";
  };
  expectOne();
  world->GetExistingSystem<SDynamicBatchRenderer>()->Enabled(false);
  world->GetOrCreateSystem<SDynamicMeshRenderer>();
  expectOne();
}

TEST_F(Rendering, DynamicGeometryGetsAMeshForEachLayerAndNormalsWhereItIsComplex) {
  std::vector<Entity> all;
  for (int layer : {0, 1, 1}) {
    // The size is read before the new entity is added, which puts the three at x 0, 1 and 2.
    Entity entity = all.emplace_back(Body({float(all.size()), 0, 10}, CDynamicBatch{}));
    for (Vec3 corner : {Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0)})
      entities.AddBuffer<ParticleVertex>(entity).Add({corner, Vec4(1), {}, {}});
    entities.AddBuffer<ParticleIndex>(entity).AddRange(std::array<ParticleIndex, 3>{0, 1, 2});
    entities.AddSharedComponentData(entity, CDynamicMeshRenderer{data.SharedMaterials->front(), layer, layer == 1});
  }
  // The two on layer 1 have equal renderer values and share a batch. The one on layer 0 can't join
  // them.
  EXPECT_EQ(Drawn(), 2);
  for (Entity entity : all) entities.GetBuffer<ParticleIndex>(entity).Clear();
  EXPECT_EQ(Drawn(), 0);
  auto& batches = *world->GetExistingSystem<SDynamicBatchRenderer>();
  EXPECT_THAT(batches.AllocMesh()->Vertices(), ElementsAre(At(0, 0, 10), At(0, 1, 10), At(1, 0, 10)));
  host::Mesh* complex = batches.AllocMesh();
  EXPECT_THAT(complex->Vertices(), ElementsAre(At(1, 0, 10), At(1, 1, 10), At(2, 0, 10), At(2, 0, 10), At(2, 1, 10), At(3, 0, 10)));
  // The corners run so that the cross product of (0, 1, 0) and (1, 0, 0) gives (0, 0, -1).
  EXPECT_THAT(complex->Normals(), testing::Each(At(0, 0, -1)));
}

TEST_F(Rendering, GeneratedMeshesHaveTheirSizeAndFaceAndAreShared) {
  using enum CCreateMesh::EMeshType;
  auto generate = [&](CCreateMesh request) {
    Entity entity = entities.CreateEntity(WorldSystem::Inst()->MeshArchetype());
    entities.SetComponentData(entity, request);
    // The request has to wait through these frames, as the entity has no material yet. The mesh
    // comes in the run after the material is set, and the request is then removed, even if its
    // type is unknown.
    Run(2);
    entities.SetSharedComponentData(entity, CMeshRenderer::Create(nullptr, data.SharedMaterials, 0));
    Run();
    EXPECT_FALSE(entities.HasComponent<CCreateMesh>(entity));
    return std::pair(entities.GetSharedComponentData<CMeshRenderer>(entity).CurrentMesh.get(),
                     entities.Read<LocalToWorld>(entity).Value);
  };
  EXPECT_EQ(generate({CCreateMesh::EMeshType(7)}).first, nullptr);
  EXPECT_THAT(log.Take(), HasSubstr("Unsupport CreateMeshType: 7"));
  const struct {
    CCreateMesh request;
    int vertices, indices;
    Vec2 low, high;
  } cases[] = {
      {{Rect, {4, 2, 0, 0}}, 4, 6, {-2, -1}, {2, 1}},
      {{Circle, {3, 360, 0, 0}}, 74, 216, {-3, -3}, {3, 3}},
      {{Circle, {1, 180, 0, 0}}, 38, 108, {-1, 0}, {1, 1}},
      {{Ring, {2, 360, 1.5f, 0}}, 146, 432, {-2, -2}, {2, 2}},
      {{Ring, {2.8f, 360, 1.5f, 0}}, 146, 432, {-2.8f, -2.8f}, {2.8f, 2.8f}},
      {{V3Grid, {2, 6, 0.2f, 0.8f}}, 8, 18, {-1, -3}, {1, 3}},
      {{CustomMesh1, {2, 0, 0, 0}}, 366, 1800, {-3.8f, -5.4f}, {3.8f, 5.4f}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    auto [mesh, matrix] = generate(one.request);
    EXPECT_EQ(mesh->VertexCount(), one.vertices);
    EXPECT_EQ(mesh->IndexCount(), one.indices);
    // Measured through the entity's matrix, so the size counts wherever it is kept, in the
    // vertices or in the matrix.
    host::Bounds box = mesh->Bounds().Transformed(matrix);
    EXPECT_LT(glm::distance(Vec4(box.Min().x, box.Min().z, box.Max().x, box.Max().z), Vec4(one.low, one.high)), 0.15f);
    // Worked out anew from the triangles, so the check is on their winding: up for all but
    // CustomMesh1, which faces down.
    mesh->RecalculateNormals();
    EXPECT_THAT(mesh->Normals(), testing::Each(At(0, one.request.MeshType == CustomMesh1 ? -1 : 1, 0)));
    EXPECT_EQ(generate(one.request).first, mesh);
  }
}

class Wall : public Rendering {
 protected:
  // Pieces along x, one apart, from the middle of the picture to the right.
  ScenePrefabInfo* Build(int pieces, host::Mesh* mesh) {
    host::GameObject* object = host::GameObject::Create("wall");
    // Kept inactive until the groups are filled in, so that the component starts with its data
    // complete.
    object->SetActive(false);
    object->transform()->Position({0, 0, 10});
    auto* wall = object->AddComponent<ScenePrefabInfo>();
    BatchGroupData& group = wall->BatchGroups.emplace_back(BatchGroupData{mesh, *data.SharedMaterials});
    group.Bounds = host::Bounds::Between({}, {pieces, 0, 0});
    group.MeshBounds.extents = Vec3(0.25f);
    group.DisableQualityMask = 2;
    for (int i = 0; i < pieces; ++i) group.Instances.push_back({glm::translate(Mat4(1), {i, 0, 0}), i == 3});
    object->SetActive(true);
    return wall;
  }
};

TEST_F(Wall, ShowsWhatIsInSightOutsideTheHideArea) {
  ScenePrefabInfo* wall = Build(20, data.SharedMesh);
  auto* lamp = host::GameObject::Create("lamp")->AddComponent<host::MeshRenderer>();
  lamp->transform()->Position({3, 0, 12});
  wall->HideAbleObjects = {{lamp->transform(), lamp, nullptr, 1.5f}};
  wall->BlendTerrainMaterials = *data.SharedMaterials;
  wall->TerrainLocalSize = {10, 0, 0};
  // Pieces 0 to 10 are in sight. Piece 11 is 1 / 1.414 = 0.71 outside the side plane, and its box
  // reaches only 0.35 towards it.
  EXPECT_EQ(Drawn(), 11);
  for (auto [height, drawn] : {std::pair(90, 0), {0, 11}}) {
    wall->transform()->Position({0, height, 10});
    EXPECT_EQ(Drawn(), drawn) << "it takes its pieces along";
  }
  // The new area takes effect with the next OnTransformChanged(), not before. Its height of 50
  // doesn't matter. The lamp stands 2 from its centre, within 1 + 1.5.
  wall->SetHideArea({3, 50, 10}, 1);
  EXPECT_EQ(Drawn(), 11);
  wall->OnTransformChanged();
  EXPECT_EQ(Drawn(), 9);
  EXPECT_FALSE(lamp->Enabled());
  EXPECT_THAT(wall->BlendTerrainMaterials[0]->GetVector("_PosAndSize"), Near(Vec4(0, 10, 10, 0.01f)));

  // The mask has one bit for each quality level; with the current one set, the group isn't drawn.
  // The renderer has to be built again to take up the change.
  wall->BatchGroups[0].DisableQualityMask = 1 << int(SlgGame::QualityMod::Inst().Level());
  wall->Renderer()->Destroy();
  wall->Renderer()->Init(*wall, wall->transform());
  EXPECT_EQ(Drawn(), 0);
  // Calling this by hand draws all 20 pieces, including those out of sight and in spite of the
  // mask. The second call doesn't double them.
  wall->Renderer()->DrawMeshInstance();
  wall->Renderer()->DrawMeshInstance();
  EXPECT_EQ(Drawn(), 20);
}

TEST_F(Wall, ComplainsOfWhatItCannotDraw) {
  Build(1, nullptr);
  EXPECT_EQ(Drawn(), 0);
  ScenePrefabInfo* wall = Build(600, data.SharedMesh);
  wall->Renderer()->Init(*wall, wall->transform());
  // From 910 away the view is wide enough for all 600 pieces, so only the limit of 512 holds any
  // back.
  camera->transform()->Position({0, 0, -900});
  EXPECT_EQ(Drawn(), 512);
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("ScenePrefab wall has null mesh"),
                                         HasSubstr("ScenePrefab wall BatchGroup 0 instance count 600 > 512"),
                                         HasSubstr("ScenePrefabRenderer.Init repeat!")));
}

TEST_F(Rendering, PlanesAgreeOneByOneAndInPackets) {
  using Result = FrustumPlanes::IntersectResult;
  camera->transform()->Position({0, 0, 5});
  std::array<Vec4, 6> planes;
  FrustumPlanes::FromCamera(*camera, planes);
  EXPECT_THROW(FrustumPlanes::FromCamera(*camera, std::span(planes).first(5)), std::invalid_argument);
  std::vector<FrustumPlanes::PlanePacket4> packets;
  FrustumPlanes::BuildSOAPlanePackets(planes, packets);
  // Seen from z 5, the view is 10 wide to each side at z 15, so x 10 lies on the side plane and 14
  // is 2.83 outside it. The far plane is at 1005. Box, sphere and packets must agree on every
  // case.
  const std::pair<Vec3, Result> cases[] = {{{0, 0, 15}, Result::In}, {{10, 0, 15}, Result::Partial},  {{14, 0, 15}, Result::Out},
                                           {{0, 0, 3}, Result::Out}, {{0, 0, 1005}, Result::Partial}, {{0, 0, 1007}, Result::Out}};
  for (auto [center, result] : cases) {
    EXPECT_EQ(FrustumPlanes::Intersect(planes, {center, Vec3(1)}), result);
    EXPECT_EQ(FrustumPlanes::Intersect(planes, center, 1), result);
    EXPECT_EQ(FrustumPlanes::Intersect2(packets, {center, Vec3(1)}), result);
  }

  auto view = LODGroupExtensions::CalculateLODParams(*camera);
  // The results fit distances doubled by the 90 degree view, 2 * tan 45 = 2. 11 away counts as 22,
  // past two limits, which is level 2; 21 counts as 42, past all four, and the mask is 1 << 4 =
  // 16.
  EXPECT_EQ(LODGroupExtensions::CalculateCurrentLODLevel({10, 20, 30, 40}, {0, 0, 16}, view), 2);
  EXPECT_EQ(LODGroupExtensions::CalculateCurrentLODMask({10, 20, 30, 40}, {0, 0, 26}, view), 16);
}

}  // namespace
}  // namespace ECS
