#include "sample/hotfix/map/Sights.h"

#include "engine/core/TimerMod.h"
#include "facade/Message.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "messages/game/map_sync.h"
#include "sample/hotfix/map/Following.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/world/WorldMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/CameraPathController.h"

namespace Map = Velkin::BigSceneFx;
using host::Vec3;
using Control = Map::CameraControlComponent;
using Mode = Map::CameraControlMode;
using VlkGame::TimerMod;

namespace SlgGame::Hotfix {
namespace {

constexpr float kSeconds = 5;

Control& Camera() { return *MapMod::Engine().Camera->GetComponent<Control>(); }
Vec3 Castle() { return {WorldMod::Inst().Home().x, MapMod::Ground, WorldMod::Inst().Home().y}; }

}  // namespace

Sights& Sights::Inst() {
  static Sights inst;
  return inst;
}

// Over the castle and its land: the town and the fog go by the view, which the other modes leave as it was.
void Sights::LookFromTower() { MapPlay::Inst().GoToCastle("name_own_castle", {this, &Sights::BorrowTowerCamera}); }
void Sights::Orbit() { MapPlay::Inst().GoToCastle("name_own_castle", {this, &Sights::BeginOrbit}); }
void Sights::FlyOver() { MapPlay::Inst().GoOutside({this, &Sights::BeginFlight}); }

void Sights::TakeCamera(const char* news) {
  Following::Inst().End();
  End();
  view_ = {Camera().ViewPos(), Camera().ViewDist(), Camera().Context().Rotation()};
  prop_ = host::GameObject::Create("CameraProp");
  TimerMod::SetTimeout({this, &Sights::TimeIsUp}, kSeconds, false, false);
  News::Say(news);
}

void Sights::TimeIsUp() {
  End();
  News::Say("news_view_back");
}

void Sights::End() {
  if (!prop_) return;
  TimerMod::RemoveTimeaction({this, &Sights::TimeIsUp});
  Camera().SetMode(Mode::StandardSlg, Control::SlgModeParams{view_.place});
  Camera().ResetPos(view_.place, view_.distance, view_.rotation);
  Map::ActiveScene()->ForceCullingNextFrame(true);
  host::Destroy(std::exchange(prop_, nullptr));
}

void Sights::BeginFlight() {
  TakeCamera("news_flyover");
  const Vec3 start = Map::ActiveScene()->CameraTransform()->Position();
  auto path = Map::CameraPath::Get();
  for (Vec3 aside : {Vec3(0), Vec3(25, 8, 10), Vec3(10, 12, 35), Vec3(0)}) path->AddPos(start + aside, view_.rotation);
  path->TotalTime(kSeconds - 0.2f);
  Camera().SetMode(Mode::Path, Control::PathModeParams{path, {this, &Sights::TimeIsUp}});
}

void Sights::BorrowTowerCamera() {
  TakeCamera("news_tower");
  auto* other = prop_->AddComponent<host::Camera>();
  other->Enabled(false);
  other->FieldOfView(35);
  prop_->transform()->Position(Castle() + Vec3(-12, 12, -12));
  prop_->transform()->LookAt(Castle());
  Camera().SetMode(Mode::Timeline, Control::TimelineModeParams{other});
}

void Sights::BeginOrbit() {
  TakeCamera("news_orbit");
  prop_->transform()->Position(Castle() + Vec3(0, 1, 0));
  Camera().SetMode(
      Mode::CameraRig,
      Control::CameraRigModeParams{
          .resName = "MapOrbit.prefab", .followTarget = prop_, .lookAtTarget = prop_, .centerPos = Castle(), .radius = 30});
}

void Sights::SeeThrong() {
  MapPlay::Inst().GoTo({500, 500}, 84, Lang::Get("name_throng"), [] {
    auto cue = Message::CSDoActionCallBack::New();
    cue->ParamsList({"throng.show"});
    Facade::Message::PushMsg(cue);
  });
}

}  // namespace SlgGame::Hotfix
