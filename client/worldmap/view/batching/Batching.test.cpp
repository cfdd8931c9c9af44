/*
 * Plants small woods through the visual interface, runs frames and checks which trees the recorded
 * draws contain. The fixture turns those draws into a string with one digit for each tree, so a
 * missing, doubled or misplaced tree shows up as a different text. The tests share one loaded wood
 * asset within a fixture and often change it before planting, since a visual copies the places
 * when it builds its data. They cover levels of detail, thinning, caching, refused assets and the
 * effects of breaking areas.
 */
#include "facade/BigScene.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/contents/LodContent.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/view/batching/BatchRenderingSystem.h"
#include "worldmap/view/batching/BatchingObjectRender.h"
#include "worldmap/view/batching/RenderMesh.h"
#include "worldmap/view/batching/SBatchingGroupRender.h"
#include "worldmap/view/batching/SOverride.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/testing/ViewTest.h"
#include "worldmap/view/visuals/ATUtils.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/IGameObjMgr.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx::View {
namespace {

// The shader code reads none of these effect uniforms: the tests look at the values recorded with
// a draw, not at pixels.
constexpr const char* kTreeShader = R"(keywords TREE_FALL _BURN_EFFECT _BLOW_EFFECT
#vertex
uniform float _HidePercent;
uniform float _FallPercent;
uniform float _Level;
uniform vec4 _BurnParams;
uniform vec4 _BlowParams;
void main() { gl_Position = _ViewProjection * _World * vec4(position, 1.0); }
#fragment
void main() { pixel = vec4(1.0); }
)";

// A wood is a row of ten trees, one unit apart, from its visual's position on along x. The near level ends at 30 scaled units.
class Forest : public ViewTest {
 protected:
  Forest()
      : ViewTest({{"wood/Pine.asset", R"({"BatchingAsset": {"LodMeshIndexOffset": [1, 2], "LodDistanceSqr": [900, 160000],
                                          "LocalBounds": {"extents": [0.1, 0.1, 0.1]}, "Meshes": [{}, {}]}})"},
                  {"wood/Wood.asset",
                   R"({"BatchingAssetObject": {"asset": "Pine.asset", "Bounds": {"center": [4.5, 0, 0], "extents": [5, 1, 1]},
                                          "Transforms": [[0, 0, 0, 0, 0, 0, 1, 1, 1]]}})"}}) {
    // Both levels share this one triangle. Their materials differ in _Level, which is how a
    // recorded draw tells its level.
    auto* mesh = Make<host::Mesh>();
    mesh->Vertices(std::vector<Vec3>{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh->Triangles(std::vector{0, 1, 2});
    for (size_t level : {0, 1}) {
      wood->asset->Meshes[level] = {mesh, 0, Make<host::Material>(host::Shader::Add("tree", kTreeShader))};
      wood->asset->Meshes[level].material->SetFloat("_Level", float(level));
    }
    // The file places just the tree at x 0; the trees at 1 to 9 are added here. The bounds in the
    // file already span all ten, from -0.5 to 9.5.
    for (int x = 1; x < 10; ++x) wood->Transforms.push_back({{x, 0, 0}});
    NodeWorldySystem::Inst().AddOverrideSystem();
    NodeWorldySystem::Inst().World()->GetExistingSystem<SOverride>()->LastUpdateTime = 0;  // the clock has begun anew
  }

  // The setters come before Load because the visual reads position, type and flags when it builds
  // its data, and later changes would not reach the trees. A key other than -1 lets a test fetch
  // the visual again from the cache.
  int Plant(Vec3 offset = Vec3(0), ESceneResType kind = ESceneResType::Tree, int64_t key = -1) {
    int handle = VF::CreateGameObject(ATUtils::COM_BatchingObjectRender | ATUtils::COM_TweenAlpha, key);
    VF::SetResName(handle, "Wood.asset");
    VF::SetPosition(handle, kStart + offset, false, 0);
    VF::SetResType(handle, int(kind));
    VF::SetCanOverride(handle, true);
    VF::SetCanFall(handle, true);
    VF::SetCanFire(handle, canFire);
    VF::Load(handle, nullptr);
    EXPECT_TRUE(Until([&] { return VF::IsLoaded(handle); }));
    return handle;
  }
  // Of the next frame's draws with that keyword, or without any: the x of each tree, from the middle of the view.
  std::string Trees(const std::string& keyword = "") {
    // Draws holds what the last frame recorded, so a frame has to run first for recent changes to
    // show.
    Frames();
    std::vector<int> xs;
    for (const auto& draw : Draws(keyword))
      for (const host::Mat4& world : draw.worlds) xs.push_back(int(world[3].x - kStart.x));
    // Draws come in no promised order; sorting makes the text comparable. A tree drawn in two
    // levels at once would give its digit twice.
    std::ranges::sort(xs);
    std::string text;
    for (int x : xs) text += ToText(x);
    return text;
  }
  std::vector<host::RecordingGpu::DrawCall> Draws(const std::string& keyword = "") {
    auto draws = gpu.draws;
    // Without _Level the draw is not of a tree. An empty keyword asks for standing trees, so a
    // draw with one of the three effect keywords is dropped too.
    std::erase_if(draws, [&](const auto& draw) {
      auto has = [&](const std::string& name) { return std::ranges::count(draw.keywords, name) > 0; };
      return !draw.uniforms.contains("_Level") ||
             (keyword.empty() ? has("TREE_FALL") || has("_BURN_EFFECT") || has("_BLOW_EFFECT") : !has(keyword));
    });
    return draws;
  }
  void ZoomTo(float dist) {
    Control().ResetDist(dist);
    Frames(3);
  }

  // Initialised after the base has its assets and before the constructor body, which fills in
  // meshes and places through this pointer.
  BatchingAssetObject* wood = resources->GetAssetSync<BatchingAssetObject>("Wood.asset");
  bool canFire = true;
};

// The near level still serves at 50 and the far one at 100. Distance thins trees to 0, 1, 2, 4, 6
// and 8 at 200 and to a single one at 300, while the Default type keeps all ten there.
TEST_F(Forest, EachTreeIsDrawnOnceInItsLevelUnlessThinnedOut) {
  using enum ESceneResType;
  const struct {
    ESceneResType kind;
    float dist;
    const char* trees;
    float level;
  } cases[] = {{Tree, 50, "0123456789", 0}, {Tree, 20, "0123456", 0},  {Tree, 100, "0123456789", 1},   {Tree, 200, "012468", 1},
               {Tree, 300, "0", 1},         {Grass, 50, "0123468", 0}, {Default, 300, "0123456789", 1}};
  for (auto [kind, dist, trees, level] : cases) {
    int handle = Plant(Vec3(0), kind);
    ZoomTo(dist);
    EXPECT_EQ(Trees(), trees) << dist;
    EXPECT_EQ(Draws().at(0).uniforms["_Level"][0], level) << dist;
    VF::DestroyGameObject(handle, false, false);
  }
  Plant();
  // A distance at which the 30 scaled units fall inside the row: some trees are drawn near, the
  // rest far. Two draws with ten different digits prove that no tree is in both levels or in
  // neither.
  ZoomTo(84.95f);
  EXPECT_EQ(Trees(), "0123456789");
  EXPECT_EQ(Draws().size(), 2u) << "the levels meet within the wood";
}

TEST_F(Forest, WoodsComeAndGoWithoutDisturbingEachOther) {
  // One tree for each wood, so a digit in the text stands for a whole wood.
  wood->Transforms.resize(1);
  int first = Plant({1, 0, 0}), second = Plant({2, 0, 0}, ESceneResType::Tree, 5);
  Plant({3, 0, 0});
  VF::DestroyGameObject(first, false, false);
  EXPECT_EQ(Trees(), "23");
  Plant({4, 0, 0});
  VF::SetVisible(second, false);
  EXPECT_EQ(Trees(), "34");
  VF::FadeIn(second, 0.2f);
  EXPECT_EQ(Trees(), "234");
  float hidden = 0;
  for (auto& draw : Draws()) hidden += draw.uniforms["_HidePercent"][0];
  // One frame into the fade a quarter is shown, so 0.75 is still hidden. The other two woods add 0
  // to the sum.
  EXPECT_NEAR(hidden, 0.75, 1e-3);

  // Version, delay and the second argument of the destroy send this wood to the cache instead of
  // ending it. Its group leaves the renderer, so two woods remain with two batches each, one for
  // each level.
  VF::SetVersion(second, 1);
  VF::SetDelayDestroyTime(second, 9);
  VF::DestroyGameObject(second, true, false);
  EXPECT_EQ(BatchRenderingSystem::Inst().GetDebugString(),
            "Enable=True, True, BatchGroupCount=2, BatchCount=4, GrassDensityPercent=100, TreeDensityPercent=100");
  // Key 5 is the one the second wood was planted with, so no name, position or load is needed.
  VF::CreateGameObject(ATUtils::COM_BatchingObjectRender, 5);
  EXPECT_EQ(Trees(), "234") << "back from the cache";
  BatchRenderingSystem::Inst().Enable(false);
  EXPECT_EQ(Trees(), "");
  BatchRenderingSystem::Inst().Enable(true);

  // The renderer forgets its groups while the visuals still hold their ids. When the manager
  // disposes of the visuals, they ask to remove groups that are gone, which is logged.
  BatchRenderingSystem::Inst().Clear();
  Plant({5, 0, 0});
  EXPECT_EQ(Trees(), "5");
  IGameObjMgr::Inst().Dispose();
  EXPECT_TRUE(Logged("[SBatchingRender.RemoveBatchingGroup] not found entity"));
}

TEST_F(Forest, ASpentWoodLeavesNothingToTheNext) {
  int handle = Plant({3, 0, 0});
  VF::DestroyGameObject(handle, false, false);
  handle = VF::CreateGameObject(ATUtils::COM_BatchingObjectRender | ATUtils::COM_TweenAlpha, -1);
  // An empty name followed by position 0 gives just "0": neither is left over from the destroyed
  // wood.
  EXPECT_EQ(VF::GetResName(handle) + ToText(VF::GetPosition(handle).x), "0");
  VF::SetResName(handle, "Wood.asset");
  VF::SetPosition(handle, kStart, false, 0);
  VF::Load(handle, nullptr);
  EXPECT_TRUE(Until([&] { return VF::IsLoaded(handle); }));
  // No type was set this time. Had the type Tree survived, one tree would be left at this
  // distance, as in the first test.
  ZoomTo(300);
  EXPECT_EQ(Trees(), "0123456789") << "only trees thin out";
}

TEST_F(Forest, AWoodCanBeALevelOfDetail) {
  LodContent levels;
  levels.AddLodInfo(1, {.assetType = ESceneAssetType::BatchingAssetObject, .resName = "Wood.asset", .pos = kStart});
  levels.OnShow();
  levels.UpdateLodLevel(1);
  EXPECT_TRUE(Until([&] { return levels.IsLoaded(); }));
  EXPECT_EQ(Trees(), "0123456789");
  levels.OnRemove();
  EXPECT_EQ(Trees(), "");
}

TEST_F(Forest, TheScenesDensityThinsAWoodAlsoWhileItShows) {
  // All thousand trees stand at x 0, so each adds exactly one character and the length of the text
  // is their number.
  wood->Transforms.assign(1000, {});
  int handle = 0;
  // The rows hold a density with the least and the most trees expected. Starting at 0 also shows
  // that a wood with nothing to draw comes back when the density rises.
  const int cases[][3] = {{0, 0, 0}, {30, 250, 370}, {100, 1000, 1000}, {30, 250, 370}};
  for (auto [density, least, most] : cases) {
    map->Active->TreeDensityPercent = uint32_t(density);
    // The first round plants the wood; the later ones announce the new density, and the same
    // visual has to rebuild itself.
    if (handle) Facade::Common::OnSceneQualityRefreshd();
    else handle = Plant();
    int trees = int(Trees().size());
    EXPECT_TRUE(trees >= least && trees <= most) << trees << " at " << density;
  }
}

TEST_F(Forest, BrokenAssetsAreRefusedInOneLine) {
  BatchingAsset& pine = *wood->asset;
  // In turn: one instance over the limit of 1023, no instances, two levels with one distance, a
  // level end of 3 with two meshes, a mesh without material, and a submesh the triangle does not
  // have.
  const std::function<void()> faults[] = {[&] { wood->Transforms.resize(1024); },     [&] { wood->Transforms.clear(); },
                                          [&] { pine.LodDistanceSqr.pop_back(); },    [&] { pine.LodMeshIndexOffset[1] = 3; },
                                          [&] { pine.Meshes[1].material = nullptr; }, [&] { pine.Meshes[0].subMeshIndex = 1; }};
  for (auto& spoil : faults) {
    // Copies of the good values, put back after each round so that the faults do not add up.
    auto sound = std::tuple(wood->Transforms, pine.LodDistanceSqr, pine.LodMeshIndexOffset, pine.Meshes);
    spoil();
    // A refused visual still counts as loaded, since its state has left None; otherwise the wait
    // in Plant would fail.
    Plant();
    EXPECT_EQ(log.Take(), "[BatchingObjectRender.ProcessBatchingData] data invalid: Wood.asset\n");
    std::tie(wood->Transforms, pine.LodDistanceSqr, pine.LodMeshIndexOffset, pine.Meshes) = sound;
  }
  // The asset is sound again, but the refused visuals do not try anew by themselves.
  EXPECT_EQ(Trees(), "");
  EXPECT_EQ(BatchRenderingSystem::Inst().AddBatchingGroup({}), -1);
  EXPECT_EQ(log.Take(), "AddBatchingGroup instCount=0\n");
  EXPECT_THROW(VF::Detach(Plant()), std::logic_error);
}

// The area around x 3 with radius 1.5 reaches from 1.5 to 4.5, so it takes trees 2, 3 and 4. They
// vanish without an effect where none is asked for or the wood cannot burn, and stay where the
// filter leaves trees out.
TEST_F(Forest, AreasClearFellBurnAndBlowAway) {
  constexpr uint32_t kTrees = 1 << int(ESceneResType::Tree);
  const struct {
    uint32_t effect, filter;
    bool burns;
    const char *standing, *keyword, *value;
    float lasts;
  } cases[] = {{0, kTrees, true, "0156789", "", "", 0},
               {0, ~kTrees, true, "0123456789", "", "", 0},
               {EOverrideEffect::Fire, kTrees, false, "0156789", "", "", 0},
               {EOverrideEffect::Falling, kTrees, true, "0156789", "TREE_FALL", "_FallPercent", 7},
               {EOverrideEffect::Fire, kTrees, true, "0156789", "_BURN_EFFECT", "_BurnParams", 6},
               {EOverrideEffect::Blow, kTrees, true, "0156789", "_BLOW_EFFECT", "_BlowParams", 2}};
  for (auto [effect, filter, burns, standing, keyword, value, lasts] : cases) {
    SCOPED_TRACE(keyword);
    canFire = burns;
    int handle = Plant();
    Frames();
    // Counted after a frame with the wood in place, so a later difference can come only from the
    // area and its effect.
    int things = host::Object::Count();
    map->Active->CreateBreakingArea(1, kStart + Vec3(3, 0, 0), 1.5f, effect, filter);
    Seconds(0.5f);
    EXPECT_EQ(Trees(), standing);
    if (lasts > 0) {
      // Half a second has passed, so this stops half a second before the end: at 6.5 of 7 for
      // falling. The next second goes half a second beyond it.
      Seconds(lasts - 1);
      EXPECT_EQ(Trees(keyword), "234");
      EXPECT_GT(Draws(keyword).at(0).uniforms[value].back(), 0.5f);
      Seconds(1);
      EXPECT_EQ(Trees(keyword), "");
      EXPECT_EQ(Trees(), standing) << "they are gone for good";
    }
    EXPECT_EQ(host::Object::Count(), things) << "their materials went with them";
    // Each round uses area id 1 again, so the area goes before the next one is made.
    map->Active->RemoveBreakingTreeArea(1);
    VF::DestroyGameObject(handle, false, false);
  }

  // The radius of 20 covers the whole row, yet at this zoom no tree is taken.
  Plant();
  ZoomTo(100);
  map->Active->CreateBreakingArea(1, kStart, 20, 0, kTrees);
  Seconds(1);
  EXPECT_EQ(Trees(), "0123456789") << "not at map level 3";
}

TEST_F(Forest, FallingTreesGoWithTheMap) {
  Plant();
  Frames();
  map->Active->CreateBreakingArea(1, kStart, 20, EOverrideEffect::Falling, 1 << int(ESceneResType::Tree));
  // Well short of the seven seconds a fall lasts, so the map is unloaded while trees are still
  // falling.
  Seconds(0.5f);
  auto& entities = NodeWorldySystem::Inst().EntityManager();
  const auto falling = entities.CreateEntityQuery(host::entities::QueryDesc().All<SCDRenderMesh>());
  const Ref<host::Material> material = entities.GetSharedComponentData<SCDRenderMesh>(falling.ToEntityArray().at(0)).material;
  map->UnloadBigScene();
  host::RunDestroys();
  // The Ref reads as null once its material is destroyed, so this checks both the entities and
  // what they drew with.
  EXPECT_TRUE(falling.IsEmpty() && !material);
}

}  // namespace
}  // namespace Velkin::BigSceneFx::View
