/*
 * Turns taps, drags and travel orders on the loaded map into selections, camera moves and news.
 * Begin and End wire and unwire the same set of events. A tap passes one possible owner after
 * another until one takes it, and what is left selects an object; a drag goes to the trial while
 * that runs, and otherwise aims a march. Journeys pass through GoTo, which queues camera commands
 * and runs a callback on arrival, and the other ways of travelling build on that callback.
 */
#include "sample/hotfix/map/MapPlay.h"

#include "facade/BigScene.h"
#include "facade/Castle.h"
#include "facade/Localize.h"
#include "facade/Message.h"
#include "facade/Player.h"
#include "facade/Touch.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/home/HomeMod.h"
#include "sample/hotfix/map/Following.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapTouch.h"
#include "sample/hotfix/map/Names.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/OwnMarches.h"
#include "sample/hotfix/map/Pick.h"
#include "sample/hotfix/map/Sights.h"
#include "sample/hotfix/map/SiteSearch.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/world/WorldMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/systems/AsyncEventSystem.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/visuals/VF.h"

namespace Map = Velkin::BigSceneFx;
using host::Vec3;
using Map::View::VF;
using Control = Map::CameraControlComponent;

namespace SlgGame::Hotfix {
namespace {

constexpr auto kSmooth = Map::Interpolation::Method::SimulatedAccelerationAndDeceleration;

Control& Camera() { return *MapMod::Engine().Camera->GetComponent<Control>(); }
Map::CameraControlCommandQueueComponent& Orders() {
  return *MapMod::Engine().Camera->GetComponent<Map::CameraControlCommandQueueComponent>();
}

// Where there is no object for the id, InNews answers null with the name of open land.
std::string NameOf(int64_t id) { return Names::InNews(MapObjMgrMod::Inst().GetObject(id)); }

}  // namespace

MapPlay& MapPlay::Inst() {
  static MapPlay inst;
  return inst;
}

void MapPlay::Begin() {
  News::Say("news_begin");
  MapOrders::EnterState(eOpState::Normal);
  PlayerMarchData::Inst()._nearStrongholdInfoDic = {{MapModMain::Inst().LayerIDMapSpace, 2}};
  MarchStateMod::ZoruvMoveSpeedSqrt = 20;  // who follows even the quickest march sees the land ahead of it
  Wire(true);
}

void MapPlay::End() {
  // End has to come while the map is still loaded, or it returns here and the events stay wired.
  if (!MapMod::Inst().IsLoaded()) return;
  // Unwired first, so that nothing the steps below set off comes back through these handlers.
  Wire(false);
  Trial::Inst().Leave();
  MapOrders::Inst().Select(nullptr);
  Following::Inst().End();
  SiteSearch::Inst().End();
  Sights::Inst().End();
  News::Clear();
}

void MapPlay::Wire(bool on) {
  OwnMarches::Inst().Wire(on);
  Following::Inst().Wire(on);
  const Wiring wire{on};
  wire(Facade::Touch::OnSceneClicked, {this, &MapPlay::Tapped});
  wire(MapTouch::Inst().Takes, {this, &MapPlay::TakesFinger});
  wire(MapTouch::Inst().Moved, {this, &MapPlay::FingerMoved});
  wire(MapTouch::Inst().Lost, {this, &MapPlay::FingerLost});
  // Pointers, because a list of the actions themselves would hold copies, and the wiring would go
  // to those.
  for (Action<>* change : {&Facade::Castle::OnMyCastlePosChange, &Facade::Player::OnAllianceJoin, &Facade::Player::OnAllianceOut})
    wire(*change, {&MapOrders::Inst(), &MapOrders::OfferAnew});
  wire(Facade::Castle::OnMyCastlePosChange, [] { News::Say("news_moved"); });
  wire(Facade::Localize::OnLangChanged, &News::Clear);
  wire(Map::Facade::Common::OnCentralRaycastHit, {this, &MapPlay::Centred});
}

void MapPlay::Tapped(int x, int y) {
  if (BattleWatch::Inst().IsOpen()) return;  // its page covers what a tap would offer
  // Before the checks below, so that the list closes even on a tap that does nothing else.
  Sights::Inst().ListOpen = false;
  Vec3 point;
  if (Camera().CurrentMode() != Map::CameraControlMode::StandardSlg ||
      !Map::ActiveScene()->GetScreenGroundPos(Vec3(x, y, 0), point))
    return;
  // While a site is searched, the search gets the tap alone: nothing is selected and following
  // goes on.
  if (SiteSearch::Inst().IsOn()) return SiteSearch::Inst().Try(point, Pick({x, y}, false));
  if (HomeMod::Inst().TakesTap({x, y})) return;
  // Where the finger aimed slowly, its end is no tap.
  if (OpStateMain::CurrentState == eOpState::MoveArmy && Pick({x, y}, false) != MapCastle::MyCastle) return;
  ObjectDataBase* object = Pick({x, y});
  // A tap on the followed march keeps the camera with it; one on another object or on open land
  // lets it go.
  if (object != Following::Inst().March()) Following::Inst().End();
  if (!Trial::Inst().Runs()) MapOrders::Inst().Tap(object, point);
  else if (object && object->ObjType() == eMapObjType::CreateSeat) object->EventHandler().Notify_Clicked();
}

// True keeps the finger from the camera. The handlers for its moves and its loss ask Runs() again,
// so a drag stays with whoever took it only as long as that answer holds.
bool MapPlay::TakesFinger(int x, int y) {
  return Trial::Inst().Runs() ? Trial::Inst().BeginDragging({x, y}) : MapOrders::Inst().BeginAiming({x, y});
}

void MapPlay::FingerMoved(int x, int y, bool letGo) {
  Trial::Inst().Runs() ? Trial::Inst().Drag({x, y}, letGo) : MapOrders::Inst().Aim({x, y}, letGo);
}

void MapPlay::FingerLost() { Trial::Inst().Runs() ? Trial::Inst().PutBack() : MapOrders::Inst().EndAiming(); }

void MapPlay::Centred(int32_t, int64_t id, bool hit) {
  // Built alike for a hit and for its end, since the text is what the news is taken back by.
  const std::string news = Lang::Get("news_before", NameOf(id));
  const bool isWithin = GameState::HomeState() == EHomeState::InHome;  // in his castle's town
  hit && !isWithin ? News::Tell(news) : News::TakeBack(news);
}

void MapPlay::GoTo(host::Vec2 place, float distance, const std::string& name, Func<void> arrived) {
  if (!MapMod::Inst().IsLoaded()) return;
  Following::Inst().End();
  Sights::Inst().End();
  // An earlier GoHome may still wait for the castle to show; its news would be out of place on
  // this new journey.
  Map::AsyncEventSystem::Inst().RemoveByTag("home");
  Orders().Push_MoveView({place.x, MapMod::Ground, place.y}, 1.6f, -1, kSmooth);
  Orders().Push_Zooming_Parallel(distance, 1.6f, -1, kSmooth);
  // Two fingers may have turned the view.
  const Vec3 upright = Map::MapLodProfiles::Default->CameraDefaultAngle;
  // The remainder measures the shorter way round: 359.95 degrees against 0 gives -0.05 and no
  // turn, where a plain difference would be 359.95. A view at 350 gives -10 and is turned back.
  if (std::abs(std::remainder(Camera().RotationEuler().y - upright.y, 360.0f)) > 0.1f)
    Orders().Push_Rotate_Parallel(upright, 1.6f, kSmooth);
  const std::string onWay = Lang::Get("news_on_way", name);
  Func<void> done{this, [name, onWay, arrived] {
                    Map::ActiveScene()->ForceCullingNextFrame(true);
                    News::TakeBack(onWay);
                    if (!News::HasTask()) News::Say("news_arrived", name);
                    // Last, so that a callback which starts the next journey doesn't have its news
                    // mixed up with this one's.
                    if (arrived) arrived();
                  }};
  // Where the queue refuses, the commands pushed above are dropped, or they would be played with
  // the next journey's.
  if (Orders().Execute(Map::CameraActionPlayMode::StopOthers, done, nullptr, true)) News::Tell(onWay);
  else Orders().ClearCurrentCacheCmd();
}

void MapPlay::GoHome() {
  Trial::Inst().Leave();
  Func<void, Map::Content*> shown{this, [](Map::Content*) { News::Say("news_home"); }};
  // The handler is added on arrival and not before, because GoTo removes what is tagged "home" as
  // it sets out.
  GoToCastle("name_own_land", [shown] {
    Map::AsyncEventSystem::Inst().AddEventHandler(std::make_shared<Map::ContentShowEventHandler>(
        MapModMain::Inst().LayerIDMapCastle, PlayerBaseDataMain::Inst().PlayerId, shown, nullptr, 5, false, "home"));
  });
}

// What moved the castle while the player was in his town shows only as he leaves it.
void MapPlay::GoToCastle(const char* name, Func<void> arrived) {
  const host::Vec2 place = WorldMod::Inst().Home();
  // Starts again if the castle moved on the way: setting out for (10, 10) and finding Home() at
  // (40, 10) on arrival leads to a second journey. The name is kept as a pointer until then, so it
  // must outlive the journey, as a literal does. Unlike GoTo, this calls arrived unchecked, so it
  // must not be empty.
  GoTo(place, 30, Lang::Get(name), [this, place, name, arrived] {
    if (WorldMod::Inst().Home() == place) arrived();
    else GoToCastle(name, arrived);
  });
}

void MapPlay::GoOutside(Func<void> arrived) {
  // Asked before Leave, after which the trial can't tell that he was in it.
  const bool isElsewhere = Trial::Inst().Runs() || GameState::HomeState() == EHomeState::InHome;
  Trial::Inst().Leave();
  Sights::Inst().End();
  isElsewhere ? GoToCastle("name_own_land", arrived) : arrived();
}

void MapPlay::GoToMark() {
  const auto& marks = MapAssistData::Inst();
  MapAssistData::Marks list = marks.CanShowBookMarkInfos();
  list.insert(list.end(), marks.CanShowAlncMarkInfos().begin(), marks.CanShowAlncMarkInfos().end());
  if (list.empty()) {
    SiteSearch::Inst().End();
    GoOutside([] {});
    return News::Tip(Lang::Get("news_no_marks"));
  }
  Trial::Inst().Leave();
  MapAssistMod::Inst().ClearAlncMarkRedPoint();
  // The newest, and then with each tap the one before.
  std::ranges::stable_sort(list, {}, &MapMarkInfo::MakeTime);
  const int64_t newest = list.back()->MakeTime;
  // True when the newest time differs from that of the last call, also if the newest mark was
  // deleted; the round then starts over.
  const bool isNew = std::exchange(newestMark_, newest) != newest;
  const auto isLast = [this](const auto* mark) { return lastMark_ == std::pair(mark->MapMarkType, mark->MarkerId); };
  const auto at = std::ranges::find_if(list, isLast);
  // With marks made at 10, 20 and 30, the calls lead to 30, 20, 10 and then 30 again. A last mark
  // that is no longer listed also leads to the newest. Both ends are ruled out before at[-1] is
  // read.
  const auto* mark = isNew || at == list.begin() || at == list.end() ? list.back() : at[-1];
  lastMark_ = {mark->MapMarkType, mark->MarkerId};
  GoTo(mark->Pos, 50, Lang::Get("name_mark", mark->Content));
}

void MapPlay::DrawWay(int& handle, std::vector<Vec3> corners) {
  for (Vec3& corner : corners) corner.y = MapMod::Ground;
  const bool isNew = VF::IsInvalid(handle);
  if (isNew) handle = VF::CreateCommonlyGameObject(Map::View::CommonlyGameObjType::LineRenderGameObject, -1);
  VF::SetLinePositions(handle, std::make_shared<std::vector<Vec3>>(std::move(corners)), true);
  // A line that was there already needs just its new corners. The caller keeps the handle written
  // above and passes it again to move the line.
  if (!isNew) return;
  VF::SetResName(handle, "MapLine.prefab");
  VF::SetVisible(handle, true);
  VF::Load(handle, nullptr);
}

}  // namespace SlgGame::Hotfix
