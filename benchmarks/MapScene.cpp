/*
 * Measures the map's scene without drawing in mind: frames of a drag among many nodes, the search
 * for the nearest ones, the queues that show and release contents, and rays to the ground. Crowd
 * scatters nodes over the map and notes a circle for each, so a plain loop over these circles can
 * answer the same question as the scene. The last two measurements instead set the scene against
 * itself at a tenth of the size or height. Map adds layers and unloads the scene at its end, which
 * has to happen before the next map is made.
 */
#include <random>

#include "benchmarks/Bench.h"
#include "game/TimeMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/height/IGround.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/paths/MarchPath.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/testing/ViewRig.h"

using namespace Velkin::BigSceneFx;

namespace {

constexpr float kFrame = 1.0f / 60;

struct Map : ViewRig {
  ~Map() override { map->UnloadBigScene(); }

  // The profile has to be listed before the layer is created under its name. The message about
  // missing content is off because Crowd makes nodes with ids that belong to no content.
  Layer* AddLayer(const std::string& name) {
    LayerProfiles::Inst->ConfigList.push_back({.name = name, .needCreateContentQueue = true});
    Layer* layer = LayerSystem::Inst().CreateLayer(name, std::make_unique<CommonLayerHandler>());
    layer->Init({.scene = map->Active});
    layer->LogicHandler()->PrintErrorWhenContentNotFound = false;
    return layer;
  }
};

// 100,000 still nodes and some that walk, all over the map; and more where the camera doesn't come.
struct Crowd : Map {
  struct Circle {
    Vec3 center;
    float radius;
    int64_t id;
    bool visible = false;
  };

  // The order matters: the still nodes are noted first, then the walkers, then those out of view.
  // With 1,000 walkers, the first 101,000 circles are thus the same ones with and without the
  // distant crowd.
  explicit Crowd(int walkers, int outOfView = 0) {
    for (int i = 0; i < 100'000; ++i) Stand(Anywhere());
    int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
    for (int i = 0; i < walkers; ++i) {
      Vec3 from = Anywhere();
      MarchPath march;
      // The march takes 20,000,000 ms, over five and a half hours. Even corner to corner, 1,414
      // units, that is about 0.07 units a second, so walkers neither arrive nor stray far from
      // their noted circles.
      march.RoutePosList() = {{.pos = from, .reachTime = now}, {.pos = Anywhere(), .reachTime = now + 20'000'000}};
      NodeHelper::CreateNode(Note(from), layer->ID, from.x, from.y, from.z, 1, ~0u, 0, &march, false, 0, false);
    }
    while (outOfView > 0)
      if (Vec3 place = Anywhere(); glm::distance(place, kStart) > 200) {
        // Only a place that was accepted counts, so exactly the requested number is added.
        Stand(place);
        --outOfView;
      }
    // Lets the scene take in the new nodes before anything is timed.
    Frames(30, kFrame);
  }

  Vec3 Anywhere() { return {across(random), kStart.y, across(random)}; }
  // Ids are the position in the list plus one, so the first node has 1.
  int64_t Note(const Vec3& place) { return circles.emplace_back(place, 1, std::ssize(circles) + 1).id; }
  void Stand(const Vec3& place) {
    NodeHelper::CreateNode(Note(place), layer->ID, true, ~0u, 0, false, 0, false, place.x, place.y, place.z, 1, false);
  }

  // Whole frames of a drag to and fro, against testing the first 101,000 circles.
  void Drag(bench::Ratio& bench) {
    auto& touch = Part<TouchBridgeComponent>();
    touch.OnSingleTouchBegin(100, 360);
    int step = 0;
    bench.Ours([&] {
      // The finger runs from 100 to 1100 and back in 200 steps of 10: step 100 gives 1100, step
      // 200 gives 100 again. It never jumps, however many rounds are timed.
      touch.OnSingleTouchMoved(1100 - 10 * std::abs(++step % 200 - 100), 360);
      Frames(1, kFrame);
    });
    bench.Theirs([&] {
      CViewport view = NodeHelper::World->Entities().GetSingleton<CViewport>();
      // Needs a crowd with at least 1,000 walkers, or there are fewer circles than this. A circle
      // is seen if it touches the view; comparing squares saves the root.
      for (Circle& circle : std::span(circles).first(101'000)) {
        float reach = circle.radius + view.ViewRadius;
        circle.visible = GroundDistanceSqr(circle.center, view.ViewCenter) < reach * reach;
      }
      bench::Keep(circles);
    });
    touch.OnSingleTouchEnd(100, 360, true);
  }

  Layer* layer = AddLayer("LayerCrowd");
  std::vector<Circle> circles;
  // The fixed seed gives each Crowd the same sequence of places, so separate maps can be compared.
  std::minstd_rand random{1};
  std::uniform_real_distribution<float> across{0, 1000};
};

}  // namespace

RATIO("map: a frame of a drag among 101,000 nodes / test every circle", 1) { Crowd(1000).Drag(bench); }

// There is one map at a time, so each is set against the same plain loop.
RATIO("map: that frame with ten times the nodes, out of view / without", 1.3) {
  // Each crowd is a temporary and gone before the next is built. Dividing two ratios cancels much
  // of a change in the machine's speed between them: 0.9 with the distant nodes and 0.8 without
  // give 1.125. The seconds shown are those of the two drags.
  bench::Ratio many, few;
  Crowd(1000, 900'000).Drag(many);
  Crowd(1000).Drag(few);
  bench.result = many.result / few.result;
  bench.oursSeconds = many.oursSeconds;
  bench.theirsSeconds = few.oursSeconds;
}

RATIO("map: the nearest within 10 of 100,000 nodes / scan and partial sort", 0.03) {
  constexpr int kWanted = 10;
  Crowd crowd(0);
  std::vector<int64_t> ids;
  std::vector<std::pair<float, int64_t>> found;
  bench.Ours([&] {
    ids.clear();
    NodeHelper::QueryNearest(crowd.Anywhere(), 10, ~uint64_t(0), 0, false, ids, kWanted, false);
  });
  bench.Theirs([&] {
    Vec3 center = crowd.Anywhere();
    found.clear();
    for (const auto& circle : crowd.circles) {
      // A node counts if its circle touches the search circle, so its centre may be up to 11 away.
      // At 100,000 nodes on 1000 by 1000 that is about 38 hits.
      float distance = GroundDistanceSqr(circle.center, center), reach = circle.radius + 10;
      if (distance <= reach * reach) found.emplace_back(distance, circle.id);
    }
    // Near the map's edge there may be fewer hits than wanted, and the end of the sorted part must
    // not lie beyond them.
    std::ranges::partial_sort(found, found.begin() + std::min<ptrdiff_t>(kWanted, std::ssize(found)));
    bench::Keep(found);
  });
}

RATIO("map: show, hide and release 30,000 contents / 3,000", 12) {
  // Each step reports its state at once, so what is timed is the work of the layer and its queues.
  struct Plain : Content {
    void OnInit() override { ViewState(eViewContentState::Inited); }
    void OnShow() override { ViewState(eViewContentState::Showing); }
    void OnHide() override { ViewState(eViewContentState::Hide); }
    void OnRelease() override { ViewState(eViewContentState::Released); }
  };
  // Made in full and before the map: the layer gets pointers into this vector, so it must neither
  // grow nor go before the map does.
  std::vector<Plain> contents(30'000);
  Map map;
  Layer* layer = map.AddLayer("LayerPlain");
  for (Plain& content : contents) layer->AddContent(&content);
  auto& queues = ContentSystem::Inst();
  auto cycle = [&](size_t count) {
    for (auto change : {&Content::OnVisible, &Content::OnInvisible}) {
      for (Plain& content : std::span(contents).first(count)) (content.*change)();
      host::Clock::Advance(1);
      host::Clock::NextFrame();
      // Asked for anew before each Update, so that one pass finishes the whole queue instead of a
      // part of it.
      queues.ForceCompleteLoadingNextFrame(true);
      queues.ForceCompleteUnloadingNextFrame(true);
      queues.Update();
    }
    // A queue left half done would look fast, so the last content of the batch has to have
    // arrived.
    if (contents[count - 1].ViewState() != eViewContentState::Released) throw std::logic_error("contents were not released");
  };
  bench.Ours([&] { cycle(30'000); });
  bench.Theirs([&] { cycle(3000); });
}

RATIO("map: a ray to the ground from ten times the height", 1.2) {
  auto heights = std::make_shared<HeightQueryImpl_HeightArray>();
  GroundImpl_Height ground(heights);
  int turn = 0;  // the same ray twice is answered from memory
  auto cast = [&](float height) {
    Vec3 hit;
    // The direction has length 1. Over ground at height 0, a ray from 2000 travels 2500 and one
    // from 200 only 250, so stepping along the ray would show in the ratio.
    if (!ground.GetRayHitGroundPos({{float(++turn % 500), height, 0}, {0, -0.8f, 0.6f}}, hit)) throw std::logic_error("no ground");
    bench::Keep(hit);
  };
  bench.Ours([&] { cast(2000); });
  bench.Theirs([&] { cast(200); });
}
