/*
 * Shows the world's objects on the map. Place gives each a scene node, and the node's layer makes
 * a Thing for it, which carries the visuals. A march has two nodes under one id: a moving one in
 * the layer of its kind, and a line to its target in the lines layer. Thing::Refresh decides which
 * visual shows, after a change of view, of zoom or of the march. A Thing keeps just the id and
 * looks its object up in WorldMod, so the object must be there while its Thing shows.
 */
#include "sample/hotfix/map/MapThings.h"

#include "facade/BigScene.h"
#include "host/base/Format.h"
#include "sample/hotfix/map/MapMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/scene/SceneInitParam.h"
#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/layers/Layer.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/paths/MarchPath.h"
#include "worldmap/view/visuals/ATUtils.h"
#include "worldmap/view/visuals/VF.h"

namespace Map = Velkin::BigSceneFx;
using host::Vec3;
using Map::NodeHelper;
using Map::View::ATUtils;
using Map::View::VF;
using State = Map::eViewContentState;
using MapHooks = Map::Facade::Common;

namespace SlgGame::Hotfix {
namespace {

constexpr uint32_t kAllLevels = 255, kNearLevels = 15;
constexpr uint32_t kPlants = 1 << int(Map::ESceneResType::Tree) | 1 << int(Map::ESceneResType::Grass);

Vec3 OnGround(host::Vec2 place) { return {place.x, MapMod::Ground, place.y}; }

// Blue for the player's own; others get a colour by their lord's id, so lords 2 and 6 share the
// orange one. The cast keeps the index in range for a negative id: -1 gives 3, where a signed
// remainder would give -1.
host::Color ColorOf(const WorldObject& object) {
  static const host::Color alliances[] = {
      {0.85f, 0.26f, 0.22f, 1}, {0.62f, 0.36f, 0.78f, 1}, {0.95f, 0.6f, 0.16f, 1}, {0.2f, 0.68f, 0.66f, 1}};
  return object.lord == WorldMod::Inst().HomeId() ? host::Color{0.25f, 0.5f, 0.95f, 1} : alliances[uint64_t(object.lord) % 4];
}

// Its object's model or line from near, and a marker from far. Each is loaded when it first shows.
class Thing : public Map::Content {
 public:
  Thing(int64_t id, bool line) : id_(id), line_(line) { Flag = 1; }

  int model = 0;

  Vec3 GetPosition() const override { return OnGround(Object().place); }
  // Either will do, because from far a castle may have its marker and no model yet.
  bool IsLoaded() const override { return VF::IsLoaded(model) || VF::IsLoaded(marker_); }

  void OnInit() override { ViewState(State::Inited); }
  void OnShow() override {
    ViewState(State::Showing);
    // The line of a march lies still; its model has to be moved each frame.
    UpdatePerframe = Object().kind == WorldObject::March && !line_;
    NeedUpdate(UpdatePerframe);
    Refresh();
  }
  void OnHide() override { ViewState(State::Hide), Refresh(); }
  void OnRelease() override {
    ViewState(State::Released);
    for (int* visual : {&model, &marker_}) VF::DestroyGameObject(*visual, true, false);
  }
  // The node travels along the path, while the object's place stays where the march set out.
  void OnUpdate() override { VF::SetPosition(model, NodeHelper::GetPosition(NodeHelper::GetEntityHandle(id_, LayerId)), false, 0); }
  // Matches the new in LazyCreateContent; nothing may use the Thing after this.
  void Free() override { delete this; }

  void Refresh() {
    // Visuals are made when first needed and from then on just shown or hidden. At level 3 a
    // castle swaps its model for the marker, while a mine or a march shows nothing. When hidden,
    // the object isn't looked up, so this also works once it has left the world.
    bool shows = ViewState() == State::Showing, far = MapMod::Inst().Level() > 2;
    if (shows && !far) line_ ? ShowLine() : ShowModel();
    if (shows && far && Object().kind == WorldObject::Castle) ShowMarker();
    VF::SetVisible(model, shows && !far);
    VF::SetVisible(marker_, shows && far);
  }

 private:
  // Throws if the object has left the world.
  const WorldObject& Object() const { return WorldMod::Inst().Objects().at(id_); }

  // False where it was there already.
  bool Make(int& visual, uint32_t parts, const std::string& name) {
    if (VF::IsValid(visual)) return false;
    // The address tells the two visuals of one entity apart, so the caller must pass the member
    // itself and not a copy of its handle.
    int64_t key = VF::GetKeyForLayerEntity(LayerId, int(id_), &visual == &marker_);
    visual = VF::CreateGameObject(ATUtils::COM_GameObjectRender | ATUtils::COM_GameObjectMaterialEffect | parts, key);
    VF::SetResName(visual, name + ".prefab");
    VF::SetPosition(visual, GetPosition(), false, 0);
    if (Object().kind != WorldObject::Mine && !line_) VF::ChangeColor(visual, ColorOf(Object()), 0);
    VF::Load(visual, nullptr);
    return true;
  }

  void ShowModel() {
    const WorldObject& object = Object();
    if (object.kind == WorldObject::Mine) {
      Make(model, 0, host::Format("MapMine{0}", object.row));
    } else if (object.kind == WorldObject::Castle) {
      if (Make(model, ATUtils::COM_Animation | ATUtils::COM_Particle, "MapCastle")) VF::PlayAnimation(model, "wave");
    } else {
      if (Make(model, ATUtils::COM_Animation, "MapMarch")) VF::PlayAnimation(model, "walk");
      VF::SetRotation(model, host::LookRotation(OnGround(object.target) - OnGround(object.place), {0, 1, 0}));
      // Make put a new model where the march set out; this moves it at once to where the march is
      // now.
      OnUpdate();
    }
  }
  void ShowLine() {
    Make(model, ATUtils::COM_Line, "MapLine");
    // Set on each refresh, not just when the line is made, because the target may have changed.
    VF::SetLinePositions(
        model, std::make_shared<std::vector<Vec3>>(std::vector{OnGround(Object().place), OnGround(Object().target)}), true);
  }
  void ShowMarker() {
    Make(marker_, 0, "MapMarker");
    // Growing with the distance keeps the size on the screen: at a distance of 1000 the player's
    // own castle gets 7 and another 4.
    VF::SetScale(marker_, MapHooks::GetViewDist() * (id_ == WorldMod::Inst().HomeId() ? 0.007f : 0.004f));
    VF::SetPosition(marker_, GetPosition(), true, 1.6f);  // above the trees
  }

  const int64_t id_;
  const bool line_;
  int marker_ = 0;
};

class ThingLayer : public Map::LayerLogicHandler {
 public:
  explicit ThingLayer(bool lines) : lines_(lines) {}
  Map::Content* LazyCreateContent(int64_t key) override { return new Thing(key, lines_); }

 private:
  bool lines_;
};

// Null while the layer has no content for the id. The cast holds because ThingLayer makes nothing
// but Things.
Thing* Find(Map::Layer* layer, int64_t id) { return static_cast<Thing*>(layer->GetContentByKey(id)); }

}  // namespace

// One body for two events: the level comes as an int and goes through, since models and markers
// may swap; the distance comes as a float.
template <class Change>
void MapThings::Refresh(Change) {
  // Markers keep their size on the screen; models need nothing while the distance changes.
  if (std::is_floating_point_v<Change> && MapMod::Inst().Level() <= 2) return;
  for (Map::Layer* layer : layers_)
    for (Map::Content* content : layer->GetContentList()) static_cast<Thing*>(content)->Refresh();
}

MapThings::MapThings() {
  // The order is the index: lines at kLines, then castles 1, marches 2 and mines 3. The values of
  // WorldObject::Kind must match it, because layers_ is read by kind.
  for (int i = 0; const char* name : {"LayerSampleLines", "LayerSampleCastles", "LayerSampleMarches", "LayerSampleMines"}) {
    layers_[i] =
        Map::LayerSystem::Inst().CreateLayer(name, std::make_unique<ThingLayer>(i == kLines), MapModMain::Inst().LayerMapObject);
    Map::SceneInitParam nothingOfTheLand;
    nothingOfTheLand.scene = MapModMain::Inst().LayerMapObject->OwnerScene;
    layers_[i++]->Init(nothingOfTheLand);
  }
  WorldMod& world = WorldMod::Inst();
  // What the world holds already is placed here; Changed brings what comes later.
  for (auto& [id, object] : world.Objects()) Place(object);
  world.Changed += {this, &MapThings::Place};
  world.Gone += {this, &MapThings::Remove};
  MapHooks::OnMapLodChangd += {this, &MapThings::Refresh<int32_t>};
  MapHooks::OnViewDistChanged += {this, &MapThings::Refresh<float>};
}

MapThings::~MapThings() {
  WorldMod& world = WorldMod::Inst();
  for (auto& [id, object] : world.Objects()) Remove(object);
  world.Changed -= {this, &MapThings::Place};
  world.Gone -= {this, &MapThings::Remove};
  MapHooks::OnMapLodChangd -= {this, &MapThings::Refresh<int32_t>};
  MapHooks::OnViewDistChanged -= {this, &MapThings::Refresh<float>};
}

int MapThings::LayerId(WorldObject::Kind kind) const { return layers_[kind]->ID; }
// For a march this is the moving node, not its line.
int64_t MapThings::Node(const WorldObject& object) const { return NodeHelper::GetEntityHandle(object.id, LayerId(object.kind)); }

void MapThings::Place(const WorldObject& object) {
  Vec3 at = OnGround(object.place);
  int layer = LayerId(object.kind);
  bool known = NodeHelper::Exist(object.id, layer);
  if (object.kind != WorldObject::March) {
    // A change to a castle or mine that has its node alters nothing here; it would have to go and
    // come again.
    if (known) return;
    bool castle = object.kind == WorldObject::Castle;
    NodeHelper::CreateNode(object.id, layer, at.x, at.y, at.z, 4, castle ? kAllLevels : kNearLevels, 0, 1.5f, false, 0, false,
                           false);
    return NodeHelper::SetOverrideArea(Node(object), castle ? 2.6f : 1.7f, 0, kPlants);
  }

  Map::MarchPath path;
  Vec3 ends[] = {at, OnGround(object.target)};
  path.SyncPos = at, path.SyncPosTimeMS = object.reach - object.duration;
  path.ReachTimeMs = object.reach, path.TotalTimeMs = object.duration;
  // Times are in milliseconds and the speed is per second: 50 units in 20000 ms give 2.5. The
  // duration divides, so it must not be 0.
  path.Speed = glm::distance(ends[0], ends[1]) * 1000 / float(object.duration);
  path.CurRouteIndex = 1;
  path.RoutePosList() = {{.pos = at, .reachTime = path.SyncPosTimeMS},
                         {.pos = ends[1], .reachTime = object.reach, .duration = float(object.duration) / 1000}};
  if (known) {
    NodeHelper::SetMovingData(Node(object), path);
    // Both the line and the model depend on the target. Where one is out of view there is no
    // Thing, and it reads the new target when it shows.
    for (Map::Layer* one : {layers_[kLines], layers_[object.kind]})
      if (Thing* thing = Find(one, object.id)) thing->Refresh();
  } else {
    NodeHelper::CreateNode(object.id, layer, at.x, at.y, at.z, 2, kNearLevels, 0, &path, false, 0, false);
    NodeHelper::CreateNode(object.id, layers_[kLines]->ID, ends, 18, 0);
  }
}

void MapThings::Remove(const WorldObject& object) {
  // The lines layer is gone through for each kind, though just marches have a node there.
  for (Map::Layer* layer : {layers_[kLines], layers_[object.kind]}) {
    if (Thing* thing = Find(layer, object.id)) layer->RemoveContent(thing);
    NodeHelper::RemoveNode(object.id, layer->ID);
  }
}

const WorldObject* MapThings::Nearest(const Vec3& point, float reach) const {
  uint64_t layers = 0;
  // One bit for each layer's ID, so IDs 5, 6 and 7 give 224, and an ID must stay below 64. The
  // lines are left out, as they can't be picked.
  for (auto kind : {WorldObject::Castle, WorldObject::March, WorldObject::Mine}) layers |= uint64_t(1) << LayerId(kind);
  std::vector<int64_t> ids;
  NodeHelper::QueryNearest(point, 0, layers, 0, true, ids, 1, false);
  if (ids.empty()) return nullptr;
  const WorldObject& object = WorldMod::Inst().Objects().at(ids[0]);
  // The query gives the nearest at whatever distance, so the reach is checked here: with a reach
  // of 3, one at 4 is none. A march is measured from where its node is now, not from where it set
  // out.
  return glm::distance(NodeHelper::GetPosition(Node(object)), point) <= reach ? &object : nullptr;
}

host::GameObject* MapThings::Model(const WorldObject& object) const {
  Thing* thing = Find(layers_[object.kind], object.id);
  return thing ? VF::TryGetGameObject(thing->model) : nullptr;
}

void MapThings::Hop(const WorldObject& object) {
  if (Thing* thing = Find(layers_[object.kind], object.id))
    VF::DoJump(thing->model, OnGround(object.place), 0.5f, 1, 0.35f, nullptr);
}

}  // namespace SlgGame::Hotfix
