// Does the map show what there is? Things stand and march on its land while the camera is dragged and flown, layers and filters
// change, and the player leaves for other maps. In every frame there must be land below, whatever has been in view for two seconds
// must show, and whatever has left it must not. fuzz/play starts it.

#include "fuzz/Seeds.h"
#include "game/TimeMod.h"
#include "host/base/Format.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/objects/Transform.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/paths/MarchPath.h"
#include "worldmap/scene/tiles/TileLayerHandler.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/testing/ViewRig.h"

namespace {

using namespace Velkin::BigSceneFx;
using host::Format, host::Vec2, host::Vec3;
using enum eViewContentState;

constexpr int kLength = 40, kLayers = 3;
constexpr float kPatience = 2, kSpeed = 8;

struct Thing : Content {
  ~Thing() override { --count; }
  void OnInit() override { ViewState(Inited); }
  void OnShow() override { ViewState(Showing); }
  void OnHide() override { ViewState(Hide); }
  void OnRelease() override { ViewState(Released); }
  void Free() override { delete this; }
  static inline int count = 0;

  int layer = 0;
  bool mayMarch = false, marches = false;
  MarchPath path;
  Vec3 place{0};
  float radius = 0;
  uint32_t tag = 0;
  int forced = 0;  // 1 to show, -1 to hide
  bool belongs = false;
  double since = 0;  // when it came into view, or left it
};

class Country : public ViewRig, public RandomHistory {
 public:
  explicit Country(int seed) : ViewRig(Tiles()), seed_(seed) { Enter(); }

  void Live(const std::vector<bool>& steps) {
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) {
        Take();
        Pass(1 + Below(5));
      }
    loads_ = true;
    Jump();
    Pass(60);
    map->UnloadBigScene();
    if (int nodes = NodeHelper::NodeCount()) Complain(Format("{0} nodes outlive their map", nodes));
    if (Thing::count) Complain(Format("{0} contents outlive their map", Thing::count));
    if (const std::string logged = log.Take(); !logged.empty()) Complain("logged " + logged);
  }
  std::string wrong;

 private:
  // Ten by ten, each with near and far land.
  static Files Tiles() {
    auto land = [](int guid, int x, int z) {
      return Format(R"({{"AssetGuid": {0}, "ResType": "Terrain", "ViewLodConfigIndex": {1}, "Pos": [{2}, 105, {3}]}})", guid,
                    guid - 1, x, z);
    };
    Files files{{"land/Near.prefab", "{}"}, {"land/Far.prefab", "{}"}};
    std::string tiles;
    for (int id = 0; id < 100; ++id) {
      const int x = id % 10 * 100, z = id / 10 * 100;
      tiles += Format(R"({0}{{"tileId": {1}, "tileX": {2}, "tileZ": {3}, "anchorPosition": [{4}, 105, {5}], "data": "{1}.asset"}})",
                      id ? "," : "", id, id % 10, id / 10, x, z);
      files.emplace_back(
          Format("land/{0}.asset", id),
          Format(R"({{"SceneTileDataV3": {{"viewlodAssetInstances": [{{"Pos": [{0}, 105, {1}], "Radius": 71, "ViewLodMask": 255,
                                   "Items": [{{"Instances": [{2}]}}, {{"Instances": [{3}]}}]}}]}}}})",
                 x + 50, z + 50, land(1, x, z), land(2, x, z)));
    }
    files.emplace_back("land/Land.asset", R"({"TiledSceneDataV3": {"WorldSize": 1000, "TileCountInAxis": 10, "ViewLodConfigList":
        [{"minViewLod": 0, "maxViewLod": 3}, {"minViewLod": 4, "maxViewLod": 7}], "ResList": [{"Guid": 1, "ResName": "Near.prefab"},
        {"Guid": 2, "ResName": "Far.prefab"}], "TileList": [)" +
                                              tiles + "]}}");
    return files;
  }
  void Enter() {
    map->UnloadBigScene();
    things_.clear();
    shown_.fill(true);
    filter_ = 0;
    map->LoadBigScene({{"bigscenedata", "Land.asset"}}, nullptr);
    map->Active->EnableMovingPreloading = true;
    LayerProfiles::Inst->ConfigList.resize(1);
    for (int i = 0; i < kLayers; ++i) {
      const std::string name = Format("LayerOf{0}", i);
      LayerProfiles::Inst->ConfigList.push_back(
          {.name = name, .needCreateContentQueue = true, .releaseMode = EContentReleaseMode(i), .delayReleaseTime = 0.5f});
      layers_[size_t(i)] = LayerSystem::Inst().CreateLayer(name, std::make_unique<CommonLayerHandler>());
      layers_[size_t(i)]->Init({.scene = map->Active});
    }
    Jump();
  }

  Vec3 Anywhere() { return {Below(1000), 105, Below(1000)}; }
  Vec3 Near() {
    const Vec3& view = map->Active->currentKnow.ViewPos;
    return glm::clamp(view + Vec3(Below(140) - 70, 0, Below(140) - 70), Vec3(0, 105, 0), Vec3(999, 105, 999));
  }
  void Complain(const std::string& what) {
    if (wrong.empty()) {
      wrong = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }

  void Take() {
    constexpr bool kOfThing = true;
    static constexpr Chance<Country, int, Thing*> kMoves[] = {
        {2, &Country::Leave, kOfThing},
        {3, &Country::March, kOfThing},
        {2, &Country::ForceOrFree, kOfThing},
        {2, &Country::PutElsewhere, kOfThing},
        {1, &Country::Grow, kOfThing},
        {1, &Country::ChangeSides, kOfThing},
        {1, &Country::ShowOrHideLayer},
        {1, &Country::Filter},
        {1, &Country::LeaveMap},
        {1, &Country::JumpSomewhere},
        {2, &Country::Fly},
        {1, &Country::KeepLand},
        {1, &Country::MarkCastle},
        {1, &Country::Wait},
        {1, &Country::Stutter},
        {1, &Country::ChangeLoads},
        {1, &Country::ChangeQuality},
        {5, &Country::Drag},
    };
    const int id = 1 + Below(12);
    const auto found = things_.find(id);
    const auto& move = Draw(kMoves);
    if (move.marked && found == things_.end()) return Come(id);
    move.Take(*this, id, move.marked ? found->second : nullptr);
  }
  void Leave(int id, Thing* thing) {
    Tell("{0} goes", id);
    Go(things_.find(id));
  }
  void March(int id, Thing* thing) {
    if (!thing->mayMarch) return;
    Tell("{0} sets out", id);
    SetOut(*thing);
  }
  void ForceOrFree(int id, Thing* thing) {
    thing->forced = Below(3) - 1;
    Tell("{0} is {1}", id, thing->forced ? thing->forced > 0 ? "always shown" : "hidden" : "free");
    NodeHelper::SetForceVisible(NodeOf(id), false);
    NodeHelper::SetForceInvisible(NodeOf(id), false);
    if (thing->forced > 0) NodeHelper::SetForceVisible(NodeOf(id), true);
    if (thing->forced < 0) NodeHelper::SetForceInvisible(NodeOf(id), true);
  }
  void PutElsewhere(int id, Thing* thing) {
    thing->place = Near();
    thing->marches = false;
    Tell("{0} is put to {1}, {2}", id, thing->place.x, thing->place.z);
    NodeHelper::SetPosition(NodeOf(id), thing->place.x, 105, thing->place.z, false);
  }
  void Grow(int id, Thing* thing) {
    Tell("{0} grows", id);
    NodeHelper::SetCullingRadius(NodeOf(id), thing->radius = float(Below(30)));
  }
  void ChangeSides(int id, Thing* thing) {
    Tell("{0} changes sides", id);
    NodeHelper::SetTag(NodeOf(id), thing->tag = uint32_t(Below(4)));
  }
  void ShowOrHideLayer() {
    const int layer = Below(kLayers);
    shown_[size_t(layer)] = !shown_[size_t(layer)];
    Tell("layer {0} {1}", layer, shown_[size_t(layer)] ? "shows" : "hides");
    map->Active->SetLayerVisible(layers_[size_t(layer)]->ID, shown_[size_t(layer)], false);
  }
  void Filter() {
    filter_ = uint32_t(Below(4));
    Tell("only the sides {0}", filter_);
    map->Active->SetNodeTagFilter(filter_);
  }
  void LeaveMap() {
    Tell("leave the map");
    Enter();
  }
  void JumpSomewhere() {
    const Vec3 to = Anywhere();
    Tell("jump to {0}, {1}", to.x, to.z);
    Control().ResetPos(to, float(20 + Below(200)));
    Jump();
  }
  void KeepLand() {
    const bool forced = Maybe();
    Tell(forced ? "keep all land" : "let land go");
    map->Active->SetAllTileForceVisible(forced, false, nullptr);
  }
  void MarkCastle() {
    Tell("land near the castle");
    TileLayerHandler::Find()->MarkNearMyCastleTiles(std::array{Below(100)}, Maybe());
  }
  void Wait() {
    Tell("wait");
    Pass(30);
  }
  void Stutter() {
    Tell("stutter");
    Pass(3, 0.4f);
  }
  void ChangeLoads() {
    loads_ = !loads_;
    Tell(loads_ ? "loads are fast" : "loads are slow");
    Jump();
  }
  void ChangeQuality() {
    const bool low = map->Active->DisableTerrainLOD0 = Maybe();
    Tell(low ? "low quality" : "high quality");
    map->Active->RefreshTerrainLod();
  }
  int64_t NodeOf(int id) { return NodeHelper::GetEntityHandle(id, layers_[size_t(things_.at(id)->layer)]->ID); }
  void Come(int id) {
    auto* thing = things_[id] = new Thing;
    ++Thing::count;
    thing->layer = Below(kLayers);
    thing->place = Near();
    thing->radius = float(Below(10));
    thing->tag = uint32_t(Below(4));
    Layer* layer = layers_[size_t(thing->layer)];
    layer->AddContent(thing, id);
    Tell("{0} comes to {1}, {2}", id, thing->place.x, thing->place.z);
    const Vec3& at = thing->place;
    if ((thing->mayMarch = Maybe()))
      NodeHelper::CreateNode(id, layer->ID, at.x, 105, at.z, thing->radius, ~0u, thing->tag, nullptr, false, Below(2), false);
    else
      NodeHelper::CreateNode(id, layer->ID, true, ~0u, thing->tag, false, Below(2), false, at.x, 105, at.z, thing->radius, Maybe());
    Judge(*thing, true);
  }
  void Go(std::map<int, Thing*>::iterator found) {
    NodeHelper::RemoveNode(NodeOf(found->first));
    layers_[size_t(found->second->layer)]->RemoveContent(found->second);
    things_.erase(found);
  }
  void SetOut(Thing& thing) {
    thing.path = {};
    thing.path.Speed = kSpeed;
    thing.marches = true;
    int64_t time = SlgGame::TimeMod::Inst().GetServerTimeMS();
    Vec3 at = thing.path.SyncPos = thing.place;
    for (int leg = 2 + Below(3); leg > 0; --leg) {
      thing.path.RoutePosList().push_back({.pos = at, .reachTime = time});
      const Vec3 next = Near();
      time += int64_t(glm::distance(at, next) / kSpeed * 1000);
      at = next;
    }
    const auto node = NodeHelper::GetEntityHandle(thing.LayerMapKey, thing.LayerId);
    NodeHelper::SetPosition(node, thing.place.x, 105, thing.place.z, false);
    NodeHelper::SetMovingData(node, thing.path);
  }

  void Fly() {
    const Vec3 to = Anywhere();
    // A tile is there some frames after it comes into view.
    const float seconds = glm::distance(to, map->Active->currentKnow.ViewPos) / float(100 + Below(300)) + 0.1f;
    Tell("fly to {0}, {1} in {2} s", to.x, to.z, seconds);
    auto& orders = Part<CameraControlCommandQueueComponent>();
    orders.Push_MoveView(to, seconds, -1, Interpolation::Method::Linear);
    if (Maybe()) orders.Push_Zooming_Parallel(float(20 + Below(200)), seconds, -1, Interpolation::Method::Linear);
    orders.Execute(CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
    Pass(int(seconds * 30));
  }
  void Drag() {
    auto& touch = Part<TouchBridgeComponent>();
    Vec2 finger{100 + Below(1000), 100 + Below(500)};
    const Vec2 step{Below(160) - 80, Below(80) - 40};
    Tell("drag by {0}, {1}", step.x, step.y);
    touch.OnSingleTouchBegin(int(finger.x), int(finger.y));
    for (int i = 0; i < 10; ++i) {
      finger += step;
      touch.OnSingleTouchMoved(int(finger.x), int(finger.y));
      Pass(1);
    }
    touch.OnSingleTouchEnd(int(finger.x), int(finger.y), true);
  }
  void Jump() { lands_ = 15; }

  // Loads take no time, unless they are slow.
  void Pass(int frames, float seconds = 0.033f) {
    for (int i = 0; i < frames && wrong.empty(); ++i) {
      Frames(1, seconds);
      if (loads_) Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
      const Knowledge& know = map->Active->currentKnow;
      // What a flight passes needn't show before it ends.
      const bool flies = know.IsMoving || know.IsZooming;
      for (auto& [id, thing] : things_) {
        if (thing->marches) WatchMarch(*thing, kSpeed * (0.3f + seconds));
        if (Judge(*thing, flies || seconds > 0.1f); host::Clock::RealTime() - thing->since < kPatience) continue;
        if (thing->belongs != (thing->ViewState() == Showing))
          Complain(Format("{0} {1} at {2}, {3}, seen from {4}, {5}", id, thing->belongs ? "doesn't show" : "shows", thing->place.x,
                          thing->place.z, know.ViewPos.x, know.ViewPos.z));
      }
      if (loads_ && --lands_ < 0) WatchLand(know);
    }
  }
  // Its place is worked out a few times a second.
  void WatchMarch(Thing& march, float lag) {
    march.place = march.path.CalculatePosition(false);
    const Vec3 at = NodeHelper::GetPosition(NodeHelper::GetEntityHandle(march.LayerMapKey, march.LayerId));
    if (GroundDistanceSqr(at, march.place) > lag * lag)
      Complain(
          Format("{0} is taken to be at {1}, {2}, not at {3}, {4}", march.LayerMapKey, at.x, at.z, march.place.x, march.place.z));
  }
  void Judge(Thing& thing, bool excused) {
    const Knowledge& know = map->Active->currentKnow;
    const float beyond = std::sqrt(GroundDistanceSqr(thing.place, know.ViewPos)) - thing.radius - know.ViewRadius;
    const bool admitted = shown_[size_t(thing.layer)] && (!filter_ || !thing.tag || thing.tag & filter_);
    const bool belongs = thing.forced ? thing.forced > 0 : admitted && beyond < 0;
    const bool close = !thing.forced && admitted && std::abs(beyond) < 3;
    if (std::exchange(thing.belongs, belongs) != belongs || close || excused) thing.since = host::Clock::RealTime();
  }
  void WatchLand(const Knowledge& know) {
    std::map<std::pair<int, int>, int> land;
    for (host::Scene* scene : host::Scene::All())
      for (host::Transform* root : scene->Roots())
        if (root->gameObject()->ActiveSelf() && (root->Name().starts_with("Near") || root->Name().starts_with("Far")))
          ++land[{int(root->Position().x) / 100, int(root->Position().z) / 100}];
    std::erase_if(twice_, [&](auto& tile) { return land[tile.first] < 2; });
    for (auto& [tile, layers] : land)
      if (layers > 1 && ++twice_[tile] > 15) Complain(Format("land lies {0} times at {1}, {2}", layers, tile.first, tile.second));
    const float aside = (know.ViewRadius - 5) * 0.7f;
    for (Vec2 way : {Vec2(0), Vec2(aside), Vec2(-aside), Vec2(aside, -aside), Vec2(-aside, aside)}) {
      const Vec2 at = Vec2(know.ViewPos.x, know.ViewPos.z) + way;
      if (at.x >= 0 && at.x < 1000 && at.y >= 0 && at.y < 1000 && !land[{int(at.x) / 100, int(at.y) / 100}])
        Complain(
            Format("no land at {0}, {1}, seen from {2}, {3}, {4} away", at.x, at.y, know.ViewPos.x, know.ViewPos.z, know.ViewDist));
    }
  }

  const int seed_;
  std::array<Layer*, kLayers> layers_{};
  std::array<bool, kLayers> shown_{};
  uint32_t filter_ = 0;
  std::map<int, Thing*> things_;
  std::map<std::pair<int, int>, int> twice_;  // for how many frames land has lain there twice
  bool loads_ = true;
  int lands_ = 0;  // for how many frames more there may be none
};

}  // namespace

int main(int count, char** words) {
  return PlaySeeds(count, words, [](int seed) {
    return PlayShortest(kLength, [seed](const std::vector<bool>& steps) {
      Country country(seed);
      country.Live(steps);
      return country.wrong.empty() ? country.wrong : country.told + country.wrong;
    });
  });
}
