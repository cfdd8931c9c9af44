/*
 * Measures what is seen of the map: culling and drawing a large forest, the life of a single
 * visual, and the camera's allocations during a drag. Forest fills the scene's own batching
 * renderer and keeps, beside it, a box for each tree and a record for each batch, from which a
 * plain sight test and the culling pass work. Each measurement compares the map's way with a barer
 * one for the same result, apart from the last, which counts. The rig has to exist before a
 * Forest, and the Forest must go before the rig.
 */
#include <GLES3/gl32.h>

#include <random>

#include "benchmarks/Bench.h"
#include "benchmarks/TapedGpu.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Light.h"
#include "host/draw/Sight.h"
#include "host/objects/GameObject.h"
#include "host/window/Window.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/view/batching/SBatchingGroupRender.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/testing/ViewRig.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"
#include "worldmap/view/visuals/VF.h"

using namespace Velkin::BigSceneFx;
using host::Bounds;
using host::Mat4;

namespace {

// 400 woods of 500 trees in two levels of detail, around the middle of the view. About a twentieth of them is seen.
struct Forest {
  // Together 200,000 trees on a square of 250 by 250.
  static constexpr int kWoodsInAxis = 20, kTrees = 500;
  static constexpr float kWoodSize = 12.5f;

  // The renderer is borrowed from the running world, so the destructor clears it rather than
  // destroying it. The camera is set first and given three frames to get there.
  explicit Forest(ViewRig& rig) : renderer(*NodeWorldySystem::Inst().World()->GetExistingSystem<SBatchingGroupRender>()) {
    rig.Control().ResetDist(100);
    rig.Frames(3);
    // The near level has 12 sides, the far one 5, each with its own material.
    const RenderMesh levels[] = {{Cone(rig, 12), 0, rig.Make<host::Material>("lit")},
                                 {Cone(rig, 5), 0, rig.Make<host::Material>("lit")}};
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> within(-kWoodSize / 2, kWoodSize / 2);
    for (int wood = 0; wood < kWoodsInAxis * kWoodsInAxis; ++wood) {
      // Columns and rows run from -9.5 to 9.5, which centres the grid on the start of the view;
      // the outer woods have their middles 118.75 away.
      Vec3 middle = ViewRig::kStart + Vec3(wood % kWoodsInAxis - 9.5f, 0, wood / kWoodsInAxis - 9.5f) * kWoodSize;
      // The bounds must enclose whole trees, not just their feet: a trunk may stand 6.25 from the
      // middle and its cone reaches 0.3 further, within the margin of 0.5.
      InstancingBatchGroup group{.worldBounds = {middle, {kWoodSize / 2 + 0.5f, 1.5f, kWoodSize / 2 + 0.5f}},
                                 .instanceCount = kTrees,
                                 .perInstanceCulling = true,
                                 .checkOverride = true,
                                 .ResType = ESceneResType::Tree,
                                 .assetLocalBounds = levels[0].mesh->Bounds()};
      for (int i = 0; i < kTrees; ++i) {
        group.transforms.push_back(host::Compose(middle + Vec3{within(random), 0, within(random)}, host::kNoRotation, Vec3(1)));
        // Kept in world space, for the plain test of each tree.
        boxes.push_back(group.assetLocalBounds.Transformed(group.transforms.back()));
      }
      int id = renderer.AddBatchingGroup(group);
      for (int level : {0, 1}) {
        // The limits are squared distances: the fine level serves up to 35, the coarse one from 35
        // to 400, so a tree is drawn in one level at a time.
        renderer.AddBatch(id, {levels[level], nullptr, group.worldBounds, kTrees, true, true, false, level ? 35.0f * 35 : 0,
                               level ? 400.0f * 400 : 35 * 35, group.transforms});
        // Each batch gets its own stretch of 500 places in the list of visible trees; the third
        // batch starts at 1000. The records have to follow the order in which batches are added.
        records.push_back({int(records.size()) * kTrees, kTrees, 0});
      }
      renderer.SetBatchingGroupActive(id, true);
    }
  }
  ~Forest() { renderer.Clear(); }

  // A cone without a base. Corner 0 is the tip and the ring starts at 1, so the last triangle has
  // to wrap round: with 5 sides it is 0, 5, 1.
  static host::Mesh* Cone(ViewRig& rig, int sides) {
    std::vector<Vec3> corners{{0, 1.5f, 0}};
    std::vector<int> triangles;
    for (int i = 0; i < sides; ++i) {
      corners.push_back(host::FromEuler({0, 360.0f * float(i) / float(sides), 0}) * Vec3(0, 0, 0.3f));
      triangles.insert(triangles.end(), {0, i + 1, (i + 1) % sides + 1});
    }
    auto* mesh = rig.Make<host::Mesh>();
    mesh->Vertices(corners);
    mesh->Triangles(triangles);
    mesh->RecalculateNormals();
    return mesh;
  }

  SBatchingGroupRender& renderer;
  std::vector<Bounds> boxes;
  std::vector<host::BatchGroup::Visibility> records;
};

}  // namespace

RATIO("map: cull 200,000 trees in 400 woods, a twentieth in view / a sight test of each", 0.1) {
  ViewRig rig;
  Forest forest(rig);
  host::Camera& eye = rig.Eye();
  host::Sight sight(eye.View(), eye.Projection());
  // Each tree has a place in both of its levels, 400,000 in all, as the records lay them out.
  std::vector<int> seen(forest.boxes.size() * 2);
  host::BatchGroup::Culling pass{
      eye.FrustumPlanes(), {eye.transform()->Position(), false, 0, eye.FieldOfView()}, false, forest.records, seen};
  int plain = 0, ours = 0;
  bench.Ours([&] { forest.renderer.OnPerformCulling(pass); });
  bench.Theirs([&] {
    // Starts again in each run; otherwise the index would grow past the end of the list.
    plain = 0;
    for (size_t i = 0; i < forest.boxes.size(); ++i)
      if (sight.Sees(forest.boxes[i])) seen[size_t(plain++)] = int(i);
  });
  // Proves that both sides did the same work. The two levels are added up, since a tree shows in
  // only one; a few trees at the edge may be judged differently. The range holds the count near a
  // twentieth of 200,000, that is 10,000.
  for (const auto& record : forest.records) ours += record.visibleCount;
  if (std::abs(ours - plain) > 10 || ours < 9000 || ours > 12000)
    throw std::runtime_error(Format("{0} trees against {1}", ours, plain));
}

RATIO("map: draw the visible forest / the same draws, bare", 1.2) {
  ViewRig rig;
  host::Window::Open({.width = ViewRig::kWidth, .height = ViewRig::kHeight, .offScreen = true});
  {
    // This block ends before the window closes, so that the tape and the forest are gone while the
    // window is still there.
    bench::TapedGpu gpu;
    Forest forest(rig);
    host::GameObject::Create("sun")->AddComponent<host::Light>()->transform()->EulerAngles({50, -30, 0});
    auto draw = [] {
      host::Graphics::DrawCameras();
      // GL calls may return before their work is done; waiting here puts that work into the time
      // measured.
      glFinish();
    };
    // The first picture brings one-time work, which must not get onto the tape that is played
    // back.
    draw();
    gpu.Record(draw);
    bench.Ours(draw);
    bench.Theirs([&] {
      gpu.Play();
      glFinish();
    });
  }
  host::Window::Close();
}

RATIO("map: a warm visual, from its creation to its end / its instance from the resource manager alone", 1.5) {
  using namespace View;
  ViewRig rig({{"models/Mine.prefab", R"({"children": [{"name": "Hut", "components": {"MeshRenderer": {}}},
                                                       {"name": "Cart", "components": {"MeshRenderer": {}}}]})"}});
  const std::string name = "Mine.prefab";
  int handle = 0;
  // Starts the load but doesn't wait for it. The parameter object is handed back as soon as it has
  // been set.
  auto create = [&] {
    handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::NormalGameObject, 7);
    SimpleGameObjParam* param = SimpleGameObjParam::Get();
    param->ResName(name);
    param->Position(ViewRig::kStart);
    VF::SetParam(handle, *param);
    param->Release();
    VF::Load(handle, nullptr);
  };
  // One whole life before the measurement loads the model, so that the timed ones are warm.
  create();
  rig.Until([&] { return VF::IsLoaded(handle); });
  VF::DestroyGameObject(handle, true, true);

  bench.Ours([&] {
    for (create(); !VF::IsLoaded(handle);) rig.resources->Update();
    VF::DestroyGameObject(handle, true, true);
  });
  // Static, so that the callback can reach it without a capture. It is cleared in each round, or
  // the wait would end on the instance of the round before.
  static host::GameObject* instance;
  bench.Theirs([&] {
    instance = nullptr;
    rig.resources->Instantiate<host::GameObject>(name, [](const std::string&, host::GameObject* got) { instance = got; });
    while (!instance) rig.resources->Update();
    instance->transform()->Position(ViewRig::kStart);
    instance->SetActive(true);
    rig.resources->ReleaseInstance(name, instance);
  });
}

FACT("map: the camera during a drag, heap allocations") {
  ViewRig rig;
  auto& touch = rig.Part<TouchBridgeComponent>();
  // Moves the clock and the camera by hand instead of running whole frames, so that nothing else
  // is counted. The finger goes from 100 to 395 in steps of 5 and is lifted at 400.
  auto drag = [&] {
    touch.OnSingleTouchBegin(100, 100);
    for (int step = 0; step < 60; ++step) {
      host::Clock::Advance(1.0 / 60);
      host::Clock::NextFrame();
      touch.OnSingleTouchMoved(100 + step * 5, 100);
      rig.map->Camera->Update();
      rig.map->Camera->LateUpdate();
    }
    touch.OnSingleTouchEnd(400, 100, true);
  };
  // The first drag makes what is kept for later ones; the second is counted.
  drag();
  return std::to_string(bench::AllocationsOf(drag));
}
