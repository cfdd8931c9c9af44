/*
 * Stands between the map scene, the game's events and the map components. Start fills the hooks,
 * wires the events and starts the components; a loaded scene then sets BigScene and IsLoaded, on
 * which most of the other work depends. In each Update the scene's record of the view is read
 * first and its changes are handed on, then the home state is compared, and last the components
 * that are due run. Unloading lets the components leave before the scene pointer is dropped, and
 * Dispose undoes what Start set up.
 */
#include "worldmap/objects/MapModMain.h"

#include "battle/FightShared.h"
#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "facade/BigScene.h"
#include "facade/Localize.h"
#include "facade/Player.h"
#include "facade/Wiring.h"
#include "host/base/Clock.h"
#include "messages/game/MsgDef.h"
#include "messages/game/alliance.h"
#include "messages/game/march_commands.h"
#include "platform/GameUtils.h"
#include "util/TimerEventCtrl.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/display/ResUtilsMain.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/client/DynamicClientObjectMgrMod.h"
#include "worldmap/objects/kinds/client/ExploreObjectMgrMod.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/model/ContentFlags.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/player/ZarnDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/sync/NearObjectMgrMod.h"
#include "worldmap/objects/sync/SCDoActionMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

namespace SlgGame {

using namespace Message;
using Hooks = Velkin::BigSceneFx::MapObjectHooks;
using SceneFacade = Velkin::BigSceneFx::Facade::Common;
using Velkin::BigSceneFx::ViewDistWatcher;

namespace {

// Makes a plain function of a registry method, so that it can be wired like any other handler.
// What arrives while no map is loaded is dropped, not kept for later.
template <auto operation, class... Args>
void WhileLoaded(Args... args) {
  if (MapModMain::Inst().IsLoaded) (MapObjMgrMod::Inst().*operation)(args...);
}

// Also those that are known already.
void NameRobots() {
  GameUtils::Init();
  const auto& objects = MapObjMgrMod::Inst().AllMapObjs();
  // Slots of the list may be empty and an object may have no owner, so both are checked. Only an
  // object whose owner's Localize returns true is refreshed.
  for (int slot = 0; slot < objects.IndexedListCount(); ++slot) {
    MapObjBase* obj = objects[slot];
    auto* owner = obj ? obj->GetPlayerInfo() : nullptr;
    if (owner && owner->Localize()) obj->RefreshData(true);
  }
}

}  // namespace

MapModMain& MapModMain::Inst() {
  static auto* inst = new MapModMain;
  return *inst;
}

// The order here is the order in which the components get each call. Their constructors run while
// the static in MapModMain::Inst is still being initialised, so none of them may call Inst.
MapModMain::MapModMain()
    : _mapComponentList{&ZarnDataMain::Inst(),     &ResUtilsMain::Inst(),        &MapObjMgrMod::Inst(),
                        &StrongholdMgrMod::Inst(), &ExploreObjectMgrMod::Inst(), &DynamicClientObjectMgrMod::Inst(),
                        &NearObjectMgrMod::Inst(), &SCDoActionMod::Inst(),       &MapAssistMod::Inst()} {}

bool MapModMain::EnableInCurrentState() const {
  return GameState::CurrentState() == GameState::ENTERING_MAP || GameState::CurrentState() == GameState::NORMAL;
}

// One list serves both directions, Start with true and Dispose with false, so an event entered
// here is also let go of.
void MapModMain::Wire(bool on) {
  using Registry = MapObjMgrMod;
  const Wiring wire{on};
  wire(SceneFacade::OnBigSceneLoaded, {this, &MapModMain::OnBigSceneLoaded});
  wire(SceneFacade::OnBigSceneUnload, {this, &MapModMain::OnBigSceneUnload});
  wire(Facade::Localize::OnLangChanged, &NameRobots);
  wire(Facade::Player::OnAllianceJoin, &WhileLoaded<&Registry::OnJoinAlliance>);
  wire(Facade::Player::OnAllianceOut, &WhileLoaded<&Registry::OnQuitAlliance>);
  wire(Facade::Player::MyMarchUpdate, &WhileLoaded<&Registry::OnMyMarchUpdate, int64_t>);
  wire(Facade::Battle::OnBuildObjRefresh, &WhileLoaded<&Registry::OnBuildObjRefresh, int64_t, uint64_t>);
  wire(Facade::Battle::OnTeamObjRefresh, &WhileLoaded<&Registry::OnTeamObjRefresh, int64_t>);
  wire(MsgDef::SCGetAllRally, {this, &MapModMain::OnSCGetAllRally});
  wire(MsgDef::SCSyncRallyInfo, {this, &MapModMain::OnSCSyncRallyInfo});
  wire(MsgDef::SCAlncTerritory, {this, &MapModMain::OnSCAlncTerritory});
  wire(MsgDef::SCGetAlncBuildingInfo, {this, &MapModMain::OnSCGetAlncBuildingInfo});
}

void MapModMain::OnSCGetAllRally(const Facade::Message::Object& message) {
  // When the registry says that the message must be cached, it isn't handed on now.
  if (MapObjMgrMod::Inst().CheckMapMsgNeedCached(MsgDef::SCGetAllRally, message)) return;
  MapMainFix::AllianceWarMod_OnSCGetAllRally(MessageAs<SCGetAllRally>(message));
}

void MapModMain::OnSCSyncRallyInfo(const Facade::Message::Object& message) {
  if (MapObjMgrMod::Inst().CheckMapMsgNeedCached(MsgDef::SCSyncRallyInfo, message)) return;
  MapMainFix::AllianceWarMod_OnSCSyncRallyInfo(MessageAs<SCSyncRallyInfo>(message));
}

void MapModMain::OnSCAlncTerritory(const Facade::Message::Object& message) {
  // Unlike the rally messages, this one is handed on at once, whether or not a map is loaded.
  MapMainFix::AllianceMsgSubMod_OnSCAlncTerritory(MessageAs<SCAlncTerritory>(message));
}

void MapModMain::OnSCGetAlncBuildingInfo(const Facade::Message::Object& message) {
  MapMainFix::AllianceMsgSubMod_OnSCGetAlncBuildingInfo(MessageAs<SCGetAlncBuildingInfo>(message));
}

void MapModMain::Start() {
  Hooks::InitLayers = {this, &MapModMain::InitLayers};
  // This hook and those below look the value up whenever they are called, so the scene needn't be
  // told when it changes.
  Hooks::MapLod = [] { return Inst().MapLod; };
  Hooks::LastCompleteSerialNumInLod2 = [] { return MapObjMgrMod::Inst().OldestShownSerial(); };
  Hooks::MapConfID = [] { return PlayerBaseDataMain::Inst().MapConfID; };
  Hooks::OnSceneContentResLoad = [] { return MapMainFix::OnSceneContentResLoad; };
  Hooks::MyCastlePosition = [] {
    const MapCastle* castle = PlayerBaseDataMain::Inst().MyCastle;
    // Without a castle the answer is empty, which the scene can tell apart from a castle at the
    // origin.
    return castle ? std::optional(castle->Position()) : std::nullopt;
  };
  // Comes before the components start, so that an event raised from within a Start already finds
  // these handlers.
  Wire(true);
  for (MapComponent* component : _mapComponentList) {
    // A component that fails to start is logged by its type name, and those behind it still start.
    try {
      component->Start();
    } catch (...) {
      VlkGame::D::Error("MapComponent: {0}.Start error: {1}", host::ShortName(typeid(*component)), host::ExceptionText());
    }
  }
}

void MapModMain::Dispose() {
  // The map may be unloaded later, when nobody listens any more.
  if (IsLoaded) OnBigSceneUnload();
  Clear(ClearMode::ForLogin);  // after a restart there is no world yet
  // The events are cut off before the components are disposed, so that none reaches a component
  // that is already gone.
  Wire(false);
  for (MapComponent* component : _mapComponentList) component->Dispose();
  Hooks::Clear();
}

void MapModMain::Clear(int mode) {
  // Left set, this would keep the registry standing still in the next session, too.
  DisableRefreshViewPort = false;
  for (MapComponent* component : _mapComponentList) component->Clear(mode);
}

void MapModMain::OnBigSceneLoaded() {
  // Both fields are set before the components are called, as these reach the scene through
  // BigScene().
  BigScene = Velkin::BigSceneFx::ActiveScene();
  IsLoaded = true;
  FightShared::LoadFightConstConfig();
  GameUtils::Init();
  // Two full passes: when the first OnEnterBigScene runs, each component has finished its
  // OnEnterBigSceneFirst and may be relied on.
  for (MapComponent* component : _mapComponentList) component->OnEnterBigSceneFirst();
  for (MapComponent* component : _mapComponentList) component->OnEnterBigScene();
}

void MapModMain::OnBigSceneUnload() {
  if (auto* timers = Utils::TimerEventCtrl::Instance()) timers->Clear();
  // The components leave while BigScene and IsLoaded still hold, so they can still reach the scene
  // to clean up.
  for (MapComponent* component : _mapComponentList) component->OnExitBigScene();
  BigScene = nullptr;
  IsLoaded = false;
  ViewPos = Vec3(0);  // or a next map that opens at this place would tell nobody
}

void MapModMain::Update() {
  if (!IsLoaded) return;
  // Comes before the components, which thus work with this frame's view and not the last one's.
  ReadKnowledge();
  FollowHomeState();
  const double now = host::Clock::Time();
  for (MapComponent* component : _mapComponentList) {
    // An interval of 0 means each frame. With an interval of 0.5 and 10.0 as the recorded time,
    // the component is passed over at 10.3 and due at 10.5.
    if (component->UpdateInterval > 0 && now - component->_lastUpdateTime < component->UpdateInterval) continue;
    component->_lastUpdateTime = host::Clock::Coarse(now);
    component->Update();
  }
}

void MapModMain::ReadKnowledge() {
  // A copy, so the flags forced below don't reach the scene's own record, and the values outlast a
  // handler that unloads the map.
  auto know = BigScene->currentKnow;
  // From version 4 to 5 the scene's own flags are right. From 4 to 7 two changes went unread, so
  // all five flags are set and everything is told anew from the current values. From 4 to 4
  // nothing is told.
  const int before = std::exchange(_lastKnowledgeVersion, know.Version);
  if (!know.IsViewportEnable || before == know.Version) return;
  // A change is news for one frame only, and this module stands still while the game reconnects.
  if (before != know.Version - 1)
    know.IsLodChanged = know.IsViewLodChanged = know.IsViewPosChanged = know.IsViewDistChanged = know.IsRotationChanged = true;
  if (know.IsLodChanged) OnLodChanged(know.CurrentLod);
  if (know.IsViewLodChanged) {
    // Stored before the contents hear of the new level, so that IsSeenFromAfar already answers for
    // the new distance. OnViewDistChanged follows further down.
    ViewDist = know.ViewDist;
    OnViewLodChanged(know.CurrentViewLod);
  }
  // The end of a movement is told once, at the first new version in which the position has not
  // changed.
  const bool wasChanging = std::exchange(_viewPosChanging, know.IsViewPosChanged);
  if (know.IsViewPosChanged) OnViewPosChanged(know.ViewPos, know.TargetViewPos);
  else if (wasChanging && IsLoaded) SceneFacade::OnViewPosChangedEnd(know.ViewPos);
  if (know.IsViewDistChanged) OnViewDistChanged(ViewDist = know.ViewDist);
  if (know.IsRotationChanged) Event_OnViewRotateChanged(know.CameraRotation);

  const bool moved = know.IsViewPosChanged || know.IsViewDistChanged || know.IsRotationChanged;
  // The handlers called above may have unloaded the map, so IsLoaded is asked again before
  // BigScene is used. The corners are worked out only when somebody listens.
  const bool hasMiniMap = know.CurrentViewLod > 2 || GameState::SceneState() == ESceneState::LeagueDuel;
  if (moved && hasMiniMap && IsLoaded && Event_OnMiniViewportChanged)
    Event_OnMiniViewportChanged(BigScene->GetScreenCornerWorldGroundPos());
}

void MapModMain::OnLodChanged(int lod) {
  // Kept even without a map, so that MapLod is right when one loads. With a map, the components
  // hear of the level first, then the contents, and the listeners outside last.
  MapLod = lod;
  if (!IsLoaded) return;
  for (MapComponent* component : _mapComponentList) component->OnLodChanged(lod);
  LodChangeEvent event;
  event.Lod = lod;
  NotifyShowingContent(event, LayerIDDynamic, ContentFlags::FocusLod);
  PlayerMarchData::Inst().NotifyMyObjsContentLodChanged(lod);
  Event_OnLodChanged(lod);
  SceneFacade::OnMapLodChangd(lod);
}

void MapModMain::OnViewLodChanged(int viewLod) {
  if (!IsLoaded) return;
  // The camera may jump over the very level at which something comes or goes.
  do {
    ViewLodChangeEvent event;
    // Moves one level towards the goal: from 2 to 5 the contents are told 3, 4 and 5, from 5 to 2
    // they are told 4, 3 and 2. If the level is already right the step is 0 and they are told
    // once, which a forced retelling needs.
    event.ViewLod = ViewLod += (viewLod > ViewLod) - (viewLod < ViewLod);
    NotifyShowingContent(event, LayerIDDynamic, ContentFlags::FocusLod);
  } while (ViewLod != viewLod);
  // Listeners outside hear only the final level, not the steps between.
  Event_OnViewLodChanged(viewLod);
  SceneFacade::OnViewLodChanged(viewLod);
}

void MapModMain::OnViewPosChanged(const Vec3& current, const Vec3& target) {
  // Compares with the last position that was accepted, so slow drift adds up: with steps of
  // 0.00004 along x from 0, the first two are ignored and the third, at 0.00012, is told. A change
  // of height alone is not told.
  if (std::abs(current.x - ViewPos.x) < 0.0001f && std::abs(current.z - ViewPos.z) < 0.0001f) return;
  ViewPos = current;
  if (!IsLoaded) return;
  for (MapComponent* component : _mapComponentList) component->OnViewPosChanged(current, target);
  Event_OnViewPosChanged(current.x, current.z);
  SceneFacade::OnViewPosChanged(current);
}

// Stores nothing itself: ReadKnowledge has set ViewDist before the call, so a component that asks
// ViewDist() gets the same value as the argument.
void MapModMain::OnViewDistChanged(float distance) {
  if (!IsLoaded) return;
  for (MapComponent* component : _mapComponentList) component->OnViewDistChanged(distance);
  Event_OnViewDistChanged(distance);
  SceneFacade::OnViewDistChanged(distance);
}

void MapModMain::FollowHomeState() {
  OnHomeStateChangeEvent event;
  event.HomeState = GameState::HomeState();
  // The state is polled, and the contents hear of it only when it differs from the last one seen.
  // As _homeState starts at zero, a first state other than zero counts as a change.
  if (std::exchange(_homeState, event.HomeState) != event.HomeState)
    NotifyShowingContent(event, LayerIDDynamic, ContentFlags::FocusLod);
}

// A distance exactly at the limit of level 2 still counts as near.
bool MapModMain::IsSeenFromAfar() const { return ViewDist > Velkin::BigSceneFx::BigSceneUtils::GetViewLodDist(2); }

bool MapModMain::GetHeight(Vec3& position) const {
  // Only y is overwritten; x and z stay as the caller gave them. There is no place without a
  // height, hence the constant true.
  position.y = MapUtils::TerrainFlat;
  return true;
}

host::Vec3 MapModMain::ParseWorldPosHeight(float x, float z) const { return {x, MapUtils::TerrainFlat, z}; }

void MapModMain::AddViewDistThresholdEventHandler(float distThreshold, ThresholdHandler handler) {
  ViewDistWatcher::Inst().RegisterEventHandler(distThreshold, std::move(handler), true);
}

// Takes the threshold as well as the handler, so a caller must keep both from when it added them.
void MapModMain::RemoveViewDistThresholdEventHanlder(float distThreshold, const ThresholdHandler& handler) {
  ViewDistWatcher::Inst().UnRegisterEventHandler(distThreshold, handler);
}

}  // namespace SlgGame
