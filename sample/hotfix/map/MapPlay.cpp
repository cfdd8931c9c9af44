#include "sample/hotfix/map/MapPlay.h"

#include "engine/core/TimerMod.h"
#include "facade/BigScene.h"
#include "facade/Touch.h"
#include "host/base/Format.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/map/MapMod.h"
#include "worldmap/objects/PlayerBaseDataMain.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/navmesh/RecastDetour.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/systems/AsyncEventSystem.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/CameraPathController.h"
#include "worldmap/view/visuals/VF.h"

namespace Map = Velkin::BigSceneFx;
using host::GameObject;
using host::Vec3;
using Map::NodeHelper;
using Map::View::VF;
using VlkGame::TimerMod;
using Control = Map::CameraControlComponent;
using Mode = Map::CameraControlMode;

namespace SlgGame::Hotfix {
namespace {

constexpr auto kSmooth = Map::Interpolation::Method::SimulatedAccelerationAndDeceleration;
constexpr float kShowSeconds = 5;

Map::Scene& Scene() { return *MapMod::Engine().Active; }
Control& Camera() { return *MapMod::Engine().Camera->GetComponent<Control>(); }
Map::CameraControlCommandQueueComponent& Orders() {
  return *MapMod::Engine().Camera->GetComponent<Map::CameraControlCommandQueueComponent>();
}

std::string NameOf(int64_t id) {
  auto found = WorldMod::Inst().Objects().find(id);
  if (found == WorldMod::Inst().Objects().end()) return "something";
  const WorldObject& object = found->second;
  if (object.kind == WorldObject::Mine) return host::Format("{0}, level {1}", object.name, object.level);
  if (object.kind == WorldObject::March) return "the march of " + object.owner;
  return id == WorldMod::Inst().HomeId() ? "your castle" : "the castle of " + object.owner;
}

}  // namespace

MapPlay& MapPlay::Inst() {
  static MapPlay inst;
  return inst;
}

void MapPlay::Begin() {
  castle_.SetPos(int32_t(WorldMod::Inst().Home().x * 100), int32_t(WorldMod::Inst().Home().y * 100));
  PlayerBaseDataMain::Inst().MyCastle = &castle_;
  things_ = std::make_unique<MapThings>();
  news_ = "Drag to look around, zoom with the wheel, and tap what you see";
  Wire(true);
}

void MapPlay::End() {
  if (!things_) return;
  Wire(false);
  StopFollowing();
  if (moving_) ToggleMoving();
  GiveCameraBack();
  things_.reset();
  PlayerBaseDataMain::Inst().MyCastle = nullptr;
}

void MapPlay::Wire(bool on) {
  auto wire = [&](auto& slot, auto member) { on ? slot += {this, member} : slot -= {this, member}; };
  wire(Facade::Touch::OnSceneClicked, &MapPlay::Tapped);
  wire(WorldMod::Inst().Changed, &MapPlay::Changed);
  wire(NodeHelper::OnNearTargetAction, &MapPlay::Near);
  wire(NodeHelper::OnFarTargetAction, &MapPlay::Far);
  wire(Map::Facade::Common::OnCentralRaycastHit, &MapPlay::Centred);
}

void MapPlay::Tapped(int x, int y) {
  Vec3 point;
  if (Camera().CurrentMode() != Mode::StandardSlg || !Scene().GetScreenGroundPos(Vec3(x, y, 0), point)) return;
  if (moving_) return TrySite(point);
  StopFollowing();
  const WorldObject* object = things_->Nearest(point, 2.5f);
  news_ = host::Format("At {0:F0}, {1:F0}: {2}", point.x, point.z, object ? NameOf(object->id) : "open land");
  if (object && object->kind == WorldObject::March) Follow(*object);
  else if (object) things_->Hop(*object);
}

void MapPlay::Centred(int32_t, int64_t id, bool hit) {
  if (hit) news_ = "Before you: " + NameOf(id);
}

void MapPlay::GoTo(host::Vec2 place, float distance, const std::string& name, Func<void> arrived) {
  if (!things_) return;
  StopFollowing();
  Map::AsyncEventSystem::Inst().RemoveByTag("home");
  Orders().Push_MoveView({place.x, MapMod::Ground, place.y}, 1.6f, -1, kSmooth);
  Orders().Push_Zooming_Parallel(distance, 1.6f, -1, kSmooth);
  Func<void> done{this, [this, name, arrived] {
                    Scene().ForceCullingNextFrame(true);
                    news_ = "Arrived at " + name;
                    if (arrived) arrived();
                  }};
  if (Orders().Execute(Map::CameraActionPlayMode::StopOthers, done, nullptr, true)) news_ = "On the way to " + name;
  else Orders().ClearCurrentCacheCmd();
}

void MapPlay::GoHome() {
  GoTo(WorldMod::Inst().Home(), 30, "your land",
       {this, [this] {
          Func<void, Map::Content*> loaded{this, [this](Map::Content*) {
                                             news_ = "Welcome home";
                                             things_->Hop(WorldMod::Inst().Objects().at(WorldMod::Inst().HomeId()));
                                           }};
          Map::AsyncEventSystem::Inst().AddEventHandler(std::make_shared<Map::ContentShowEventHandler>(
              things_->LayerId(WorldObject::Castle), WorldMod::Inst().HomeId(), loaded, nullptr, 5, false, "home"));
        }});
}

void MapPlay::ToggleMoving() {
  if (!things_) return;
  moving_ = !moving_;
  VF::DestroyGameObject(way_, false, false);
  if (moving_) Scene().ShowMoveCityObstacle("MoveCityObstacle.prefab", "MoveCityObstacle.mat");
  else Scene().HideMoveCityObstacle();
  news_ = moving_ ? "Tap a site for your castle" : "";
}

void MapPlay::TrySite(const Vec3& point) {
  VF::DestroyGameObject(way_, false, false);
  auto way = std::make_shared<std::vector<Vec3>>();
  if (Scene().MovecityDetour()->IsInBlock(point, 1.5f)) {
    news_ = "No castle can stand there";
  } else if (!Scene().MovecityDetour()->FindPath(castle_.Position(), point, *way)) {
    news_ = "No way leads there";
  } else {
    news_ = way->size() > 2 ? "A good site; the way there winds a little" : "A good site, straight ahead";
    for (Vec3& corner : *way) corner.y = MapMod::Ground;
    way_ = VF::CreateCommonlyGameObject(Map::View::CommonlyGameObjType::LineRenderGameObject, -1);
    VF::SetResName(way_, "MapLine.prefab");
    VF::SetLinePositions(way_, std::move(way), true);
    VF::SetVisible(way_, true);
    VF::Load(way_, nullptr);
  }
}

void MapPlay::Follow(const WorldObject& march) {
  GameObject* model = things_->Model(march);
  if (!model) return;
  followed_ = things_->Node(march);
  NodeHelper::AddWatchNearObject(followed_, things_->LayerId(WorldObject::Mine), 3);
  Orders().Push_Following(model, {this, &MapPlay::StopFollowing}, kSmooth);
  Orders().Execute(Map::CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
}

// A following never ends by itself.
void MapPlay::StopFollowing() {
  int64_t node = std::exchange(followed_, 0);
  if (node == 0) return;
  if (NodeHelper::FindEntity(node)) NodeHelper::RemoveAllWatchNearObject(node);
  Orders().StopCurrent();
}

void MapPlay::Near(int32_t, int64_t, int32_t, int64_t mine) { news_ = "The march comes near a mine: " + NameOf(mine); }
void MapPlay::Far(int32_t, int64_t, int32_t, int64_t mine) { news_ = "The march leaves a mine: " + NameOf(mine); }

// A march changes when it has arrived and turns.
void MapPlay::Changed(const WorldObject& object) {
  if (object.kind != WorldObject::March || things_->Node(object) != followed_) return;
  StopFollowing();
  constexpr std::pair<uint32_t, const char*> kHarms[] = {
      {Map::EOverrideEffect::Falling, "fall"}, {Map::EOverrideEffect::Fire, "burn"}, {Map::EOverrideEffect::Blow, "blow away"}};
  auto [effect, words] = kHarms[arrivals_++ % 3];
  Scene().RemoveBreakingTreeArea(1);
  Scene().CreateBreakingArea(1, {object.place.x, MapMod::Ground, object.place.y}, 8, effect, 1 << int(Map::ESceneResType::Tree));
  news_ = std::string("The march has arrived, and the trees around it ") + words;
}

bool MapPlay::TakeCamera(const std::string& news) {
  if (!things_ || prop_) return false;
  StopFollowing();
  view_ = {Camera().ViewPos(), Camera().ViewDist(), Camera().Context().Rotation()};
  prop_ = GameObject::Create("CameraProp");
  TimerMod::SetTimeout({this, &MapPlay::GiveCameraBack}, kShowSeconds, false, false);
  news_ = news;
  return true;
}

void MapPlay::GiveCameraBack() {
  if (!prop_) return;
  TimerMod::RemoveTimeaction({this, &MapPlay::GiveCameraBack});
  Camera().SetMode(Mode::StandardSlg, Control::SlgModeParams{view_.place});
  Camera().ResetPos(view_.place, view_.distance, view_.rotation);
  Scene().ForceCullingNextFrame(true);
  host::Destroy(std::exchange(prop_, nullptr));
  news_ = "The view is yours again";
}

void MapPlay::FlyOver() {
  if (!TakeCamera("A flight over the land")) return;
  Vec3 start = Scene().CameraTransform()->Position();
  auto path = Map::CameraPath::Get();
  for (Vec3 aside : {Vec3(0), Vec3(25, 8, 10), Vec3(10, 12, 35), Vec3(0)}) path->AddPos(start + aside, view_.rotation);
  path->TotalTime(kShowSeconds - 0.2f);
  Camera().SetMode(Mode::Path, Control::PathModeParams{path, {this, &MapPlay::GiveCameraBack}});
}

void MapPlay::LookFromTower() {
  if (!TakeCamera("Through the watchman's camera")) return;
  auto* other = prop_->AddComponent<host::Camera>();
  other->Enabled(false);
  other->FieldOfView(35);
  prop_->transform()->Position(view_.place + Vec3(-12, 12, -12));
  prop_->transform()->LookAt(view_.place);
  Camera().SetMode(Mode::Timeline, Control::TimelineModeParams{other});
}

void MapPlay::Orbit() {
  if (!TakeCamera("Once around your castle")) return;
  prop_->transform()->Position(castle_.Position() + Vec3(0, 1, 0));
  Camera().SetMode(
      Mode::CameraRig,
      Control::CameraRigModeParams{
          .resName = "MapOrbit.prefab", .followTarget = prop_, .lookAtTarget = prop_, .centerPos = castle_.Position(), .radius = 30});
}

}  // namespace SlgGame::Hotfix
