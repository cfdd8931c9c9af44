#include "sample/hotfix/home/HomeMod.h"

#include <sstream>

#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "game/LayerConst.h"
#include "game/Profiles.h"
#include "host/assets/TextAsset.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "render/quality/VkSwitchHomeSetting.h"
#include "sample/hotfix/map/Following.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/SiteSearch.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/home/CollapsibleHelper.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/CSAmbientProfilesUser.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace Map = Velkin::BigSceneFx;

namespace SlgGame::Hotfix {

using namespace Collapsiable;
using host::Vec3;
using HouseTag = CollapseModelTag;
using Hooks = Map::Facade::Common;

namespace {

constexpr char kPlan[] = "HomePlan.txt";
constexpr int64_t kFirstId = 11;  // those below are left to the castle's own parts
constexpr float kFloor = 0.03f;
constexpr float kMetre = 0.14f;  // of the plan, in the map's units
constexpr float kTownRadius = 4;
constexpr float kReach = 5, kOutOfSight = 8;  // from the castle, in the town

}  // namespace

HomeMod& HomeMod::Inst() {
  static HomeMod inst;
  return inst;
}

void HomeMod::Start() {
  auto& nodes = CollapsibleHelper::DefulatNodeConfigs;
  nodes.clear();
  for (auto [tag, name] : {std::pair{HouseTag::OuterMainBuilding, "OuterMainBuilding"},
                           {HouseTag::InnerMainBuilding, "Hall"},
                           {HouseTag::Wall, "Wall"},
                           {HouseTag::Floor, "Floor"},
                           {HouseTag::OtherChildBuilding, "Buildings"}})
    nodes.emplace_back(tag, name, Vec3(0), host::Quat(1, 0, 0, 0), false);
  auto rise = std::make_shared<TransformAnimationInfo>();
  rise->MovingAxisFlag = TransformValues::AxisIgnore_X | TransformValues::AxisIgnore_Z;
  rise->FromPos.y = -0.7f;
  rise->ToPos.y = kFloor;
  rise->Duration = 0.7f;
  nodes.back().SetModelAnimation(eCollapsibleAnimationState::Expanding, rise);
  Wire({true});
}

void HomeMod::Dispose() {
  Wire({false});
  builders_.Forget();
  folk_.Leave();
  buildings_.clear();
  CollapsibleHelper::DefulatNodeConfigs.clear();
  state_ = State::Collapsed;
}

void HomeMod::Wire(Wiring wire) {
  CollapsibleMod& castles = CollapsibleMod::Inst();
  wire(castles.OnRefreshDataVersion, {this, &HomeMod::CheckTown});
  wire(castles.OnRequestChildData, {this, &HomeMod::AskForPlan});
  wire(castles.OnCollapsibleStateChanged, {this, &HomeMod::StateChanged});
  wire(MapMainFix::CastleHomeSwitchMod_Setup_MyHomeData, {this, &HomeMod::AskForPlan});
  wire(MapMainFix::CastleHomeSwitchMod_FindHomeBuilding, {this, &HomeMod::FindBuilding});
  // No fog lies over the town, and no other lord's can be visited.
  wire(MapMainFix::CastleHomeSwitchMod_LoadMyHomeFog, [](Root*) {});
  wire(MapMainFix::CastleHomeSwitchMod_IsInOtherHomeState, [] { return false; });
}

// A root that serves again remembers its versions, but has lost its models.
void HomeMod::CheckTown(Root* root) {
  if (!root->GetModel(kFirstId)) root->NewestChildDataVersion = root->ChildDataVersion + 1;
}

void HomeMod::AskForPlan(Root* root) {
  auto got = [self = Ref(this), root = Ref(root)](const std::string& name, host::Object* asset) {
    auto* plan = dynamic_cast<host::TextAsset*>(asset);
    if (plan && self && root && root->StateMachine) self->Build(*root, plan->Text());
    if (asset) Facade::Assets::ReleaseAsset(name);
  };
  Facade::Assets::GetAsset(kPlan, got, Facade::Assets::Priority::HighPrior);
}

// Each line: the node's tag, a template, x, z, turn and scale.
void HomeMod::Build(Root& root, std::string_view plan) {
  root.InitDefaultNode(true);
  const uint32_t version = root.ChildDataVersion = root.NewestChildDataVersion = root.ChildDataVersion + 1;
  std::istringstream lines{std::string(plan)};
  uint32_t tag;
  std::string name;
  float x, z, turn, scale;
  for (int64_t id = kFirstId; lines >> tag >> name >> x >> z >> turn >> scale; ++id) {
    CollapsibleModel* model = root.GetOrCreateModel(id, tag);
    if (!model) continue;
    model->ModelParam.ResName(builders_.HaveBuilt(id) ? Builders::kManor : name);
    model->ModelParam.LocalPosition({x, kFloor, z});
    model->ModelParam.SetRotation(turn);
    model->ModelParam.SetScale(scale);
    model->Version = int32_t(version);
    model->UseAutoGenKey = true;
    buildings_[id].Attach(model);
  }
  root.LoadAllChildModel(nullptr);
  root.SetNodeRenderVisibleExclude(Root::MainNodeTag, false);
  Grow();
}

IHomeBuildingModel* HomeMod::FindBuilding(int64_t id, bool isMine) {
  auto found = buildings_.find(id);
  return isMine && found != buildings_.end() ? &found->second : nullptr;
}

static void EndOrders() {
  SiteSearch::Inst().End();
  if (!Trial::Inst().Runs()) MapOrders::Inst().Select(nullptr);
}

// They, their lines and what marks a choice have the map's scale, and would tower over the houses.
static void ShowMarches(bool show) {
  constexpr unsigned kMarches = 1 << LayerConst::Layer_MapActor | 1 << LayerConst::Layer_MapEffect;
  host::Camera* camera = Map::ActiveScene()->Camera();
  const unsigned before = camera ? camera->CullingMask() : 0, now = show ? before | kMarches : before & ~kMarches;
  if (!camera || now == before) return;
  camera->CullingMask(now);
  if (!show) EndOrders();
}

static CollapsibleRoot& OwnRoot() { return *CollapsibleMod::Inst().GetCollapsibleRoot(MapCastle::MyCastle->id); }

// A town that is open still stands where the castle has left.
static bool LooksAtCastle(float reach = kReach) {
  return MapCastle::MyCastle && MapCastle::MyCastle->IsLoadedAndVisible() &&
         glm::distance(Map::ActiveScene()->currentKnow.ViewPos, MapCastle::MyCastle->Content()->MainGO()->transform()->Position()) <
             reach;
}

// By way of a place above the castle, so that it is there when the camera comes down.
void HomeMod::Enter() {
  if (GameState::HomeState() == EHomeState::InHome) return Descend();  // he may have lost sight of it
  MapPlay::Inst().GoToCastle("name_own_castle", {this, &HomeMod::Descend});
}

// The castle may move away before him.
void HomeMod::Descend() {
  const host::Vec2 place = WorldMod::Inst().Home();
  MapPlay::Inst().GoTo(place, ZoomProfiles::Default->DefaultDistAfterEnterHome, Lang::Get("name_own_town"),
                       [this, place] { WorldMod::Inst().Home() == place || LooksAtCastle() ? Welcome() : Enter(); });
}

void HomeMod::StateChanged(int64_t, State now, State before) {
  state_ = now;
  // The first time all of it has to load, while the player stands before a closed castle.
  if ((now == State::BeforeExpanding) != (before == State::BeforeExpanding))
    Facade::Assets::IncreaseLoadingPriority(now == State::BeforeExpanding);
  // A restart in mid-way ends the light first.
  if (before == State::Expanding && Map::AmbientMgr::Inst().AmbinetUser())
    Map::TimeOfDayMgr::Inst().EndLerpAmbient(goesIn_ == (now == State::Expanded));
  if (MapCastle::MyCastle && MapCastle::MyCastle->Content())
    MapCastle::MyCastle->Content()->OnCollapsibleStateChanged(int32_t(now));

  if (before == State::Expanded) News::TakeBack(Lang::Get("news_town"));
  // Aimed at either end, the morph would last one frame.
  if (now == State::BeforeExpanding || now == State::Expanding) OwnRoot().StateMachine->AimState = State::Expanding;
  if (now == State::BeforeExpanding) return;
  if (now == State::Expanding) BeginMorph(before == State::BeforeExpanding);
  builders_.Leave();
  if (now != State::Collapsed) Grow();
  // From the first step outside on the map is there again, with its shadows.
  if (now != State::Expanding || !goesIn_) SwitchHome(now == State::Expanded);
  if (now == State::Expanded) Welcome();
  if (now == State::Collapsed) CollapsibleMod::Inst().InvokeExitHomeCallBack();
}

void HomeMod::BeginMorph(bool goesIn) {
  goesIn_ = goesIn;
  OwnRoot().SetOuterNodeForceHide(false);  // its lamps burn as long as it shows
  Map::TimeOfDayMgr::Inst().BeginLerpAmbient(goesIn ? "Home" : "World");
  if (goesIn) OwnRoot().PlayAnimations(eCollapsibleAnimationState::Expanding, HouseTag::OtherChildBuilding);
  // Where the game has asked for the way out, the camera must take it; if the player holds it back, he stays.
  const bool sentOut = !goesIn && distance_ <= ZoomProfiles::Default->Expand_Full_Camera_Dist && LooksAtCastle();
  sentOutUntil_ = sentOut ? host::Clock::Time() + 2 : 0;
  if (sentOut) MapPlay::Inst().GoHome();
}

void HomeMod::SwitchHome(bool inside) {
  const EHomeState where = inside ? EHomeState::InHome : EHomeState::OutHome;
  if (where != GameState::HomeState()) {
    GameState::HomeState(where);
    VkSwitchHomeSettingMgr::OnHomeStateChange();
    Facade::Game::EnterOrOutHome(inside);
  }
  if (inside) EndOrders();
}

// The floor and the houses come out of the castle with its wall, and go back.
void HomeMod::Grow() {
  const float start = ZoomProfiles::Default->Expand_Start_Camera_Dist, full = ZoomProfiles::Default->Expand_Full_Camera_Dist;
  const float size =
      state_ == State::Expanded ? 1 : host::Clamp01((start - Map::ActiveScene()->currentKnow.ViewDist) / (start - full));
  if (auto* floor = OwnRoot().GetNode(HouseTag::Floor)) floor->Transform()->LocalScale({size, 1, size});
  if (auto* houses = OwnRoot().GetNode(HouseTag::OtherChildBuilding)) houses->Transform()->LocalScale(Vec3(size));
}

// Also after the news of the arrival, which may come later.
void HomeMod::Welcome() {
  if (state_ == State::Expanded) News::Say(builders_.Work() ? "news_builders" : "news_town");
}

void HomeMod::Populate() {
  const bool live = state_ == State::Expanded && MapMod::Inst().Stands() && MapCastle::MyCastle;
  if (live == folk_.AreThere()) return;
  if (live) folk_.Come(OwnRoot().GetNode(HouseTag::OtherChildBuilding)->Transform()->TransformPoint({0, kFloor, 0}), kMetre);
  else folk_.Leave();
}

void HomeMod::Update() {
  Populate();
  if (!MapMod::Inst().Stands()) return void(distance_ = 0);
  FollowCamera();
  builders_.GoOn();
}

void HomeMod::FollowCamera() {
  constexpr float kLongestZoomStep = 8;  // more is a jump
  const float start = ZoomProfiles::Default->Expand_Start_Camera_Dist, full = ZoomProfiles::Default->Expand_Full_Camera_Dist;
  const float now = Map::ActiveScene()->currentKnow.ViewDist, before = std::exchange(distance_, now);
  const bool near = LooksAtCastle(state_ == State::Expanded ? kOutOfSight : kReach);
  // What loads only as the camera passes would stand there at once.
  Root* root = near && state_ == State::Collapsed ? MapCastle::MyCastle->Content()->ResProxy->GetCollapsibleRoot() : nullptr;
  if (root && !root->GetModel(kFirstId) && root->NewestChildDataVersion == root->ChildDataVersion) {
    CheckTown(root);
    AskForPlan(root);
  }
  if (state_ == State::Expanding) Grow();
  const bool isOpen = state_ == State::Expanding || state_ == State::Expanded;
  ShowMarches(!isOpen || !near || now > (start + full) / 2);
  const bool zoomsIn = now < before - 0.01f && before - now < kLongestZoomStep;
  const bool looksElsewhere = Trial::Inst().Runs() || Following::Inst().March();
  if (state_ == State::Collapsed && near && now < start && zoomsIn && !looksElsewhere) Hooks::EnterHomeScene(true);
  else if (state_ == State::Expanded && (!near || now > full)) Hooks::ExitHomeScene();
  else if (state_ == State::BeforeExpanding && (!near || now >= start)) Hooks::ExitHomeScene();
  else if (state_ == State::Expanding && MapCastle::MyCastle)
    OwnRoot().StateMachine->AimState = !near || now >= start                                ? State::Collapsed
                                       : now <= full && host::Clock::Time() > sentOutUntil_ ? State::Expanded
                                                                                            : State::Expanding;
}

bool HomeMod::TakesTap(host::Vec2 point) {
  if (state_ != State::Expanded) return false;
  std::vector<int64_t> hit;
  OwnRoot().Raycast(CameraUtils::ScreenPointToRayExtend(Map::ActiveScene()->Camera(), Vec3(point, 0)), 0.02f, 100, hit);
  IHomeBuildingModel* house = hit.empty() ? nullptr : MapCastle::MyCastle->Content()->FindHomeBuilding(hit.front());
  if (house) builders_.SendTo(*house);
  return true;
}

bool HomeMod::Covers(const Vec3& ground) const {
  auto* floor = state_ == State::Expanding && MapCastle::MyCastle ? OwnRoot().GetNode(HouseTag::Floor) : nullptr;
  return floor && glm::distance(ground, MapCastle::MyCastle->Position()) < kTownRadius * floor->Transform()->LocalScale().x;
}

}  // namespace SlgGame::Hotfix
