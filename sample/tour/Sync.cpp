/*
 * Plays one long session on a single map, each scene starting from the state the one before it has
 * left, so their order in the list at the end matters. Login brings in the one march that Order
 * counts from and comes back to, and Mark leaves an alliance's mark that Reconnect counts before
 * and after the loss. The checks compare what the client's registries hold, what is drawn and what
 * is sent to the server. Moves of the view go through LookAt, and events of the server are set off
 * by Cue.
 */
#include "facade/Audio.h"
#include "facade/Common.h"
#include "facade/Message.h"
#include "messages/game/map_sync.h"
#include "sample/tour/objects/Scene.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/client/DynamicClientObjectMgrMod.h"
#include "worldmap/objects/kinds/client/MapAssistMark.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneUtils.h"

using namespace SlgGame;
using host::TouchPhase;
using host::Vec2;
using host::Vec3;
using sample::LookAt;
using sample::OnTheMap;
using sample::Tour;
using enum eMapObjType;

namespace {

MapObjMgrMod& Registry() { return MapObjMgrMod::Inst(); }
CommonContent& ContentOf(ObjectDataBase* object) { return static_cast<CommonContent&>(*object->baseContent); }
// Null gives false, so empty results of a lookup can be passed in. The content is read only once
// the object is loaded and visible, because ContentOf follows baseContent without a test.
bool Draws(ObjectDataBase* object) {
  return object && object->IsLoadedAndVisible() && ContentOf(object).BaseFSM->CurrentStateType() == EObjectViewStateType::Model;
}

// The indexed list has empty slots, so it is walked by index and the gaps are skipped.
int WithNodes() {
  int count = 0;
  for (int slot = 0; slot < Registry().AllMapObjs().IndexedListCount(); ++slot)
    if (auto* object = Registry().AllMapObjs()[slot]) count += object->node != 0;
  return count;
}

// What the registry asks the server.
struct Requests : host::Tracked {
  // Counting starts with the construction, so a scene makes its Requests right before the moves it
  // wants to measure. Both casts give null for a message of another kind, which then leaves no
  // trace here.
  Requests() {
    Facade::Message::DoSendMsgDirectly += {this, [this](const Facade::Message::Object& message) {
                                             views += dynamic_cast<Message::CSReqSimpleMapData*>(message.get()) != nullptr;
                                             if (auto* full = dynamic_cast<Message::CSReqFullMapData*>(message.get()))
                                               records.insert(records.end(), full->ObjIdsList().begin(), full->ObjIdsList().end());
                                           }};
  }
  int views = 0;
  std::vector<int64_t> records;
};

void Login(Tour& tour, OnTheMap& map) {
  // Counts the login answers that come while the map isn't loaded yet. The handler has to be in
  // place before Enter is tapped, and a count of exactly 1 says that such an answer came once,
  // ahead of the map.
  struct Watch : host::Tracked {
    int early = 0;
  } watch;
  tour.ToServerList();
  Facade::Common::OnGotLoginCharData += {&watch, [&](const std::string&) { watch.early += !MapModMain::Inst().IsLoaded; }};
  tour.Tap("UI-ServerList.prefab", "Bottom/Enter");
  tour.Until("the map is loaded", [] { return MapModMain::Inst().IsLoaded; });
  tour.Check(watch.early == 1 && MapCastle::MyCastle && PlayerMarchData::Inst().AllCount() == 1,
             "castle and march have waited for the map");
  int nodes = WithNodes();
  // Each pass compares the count with that of the pass before. From 10 nodes, counts of 42, 50 and
  // 50 make 32, 8 and 0: the first two are within the limit, and the third ends the wait. A pass
  // that adds nothing while there are 40 or fewer doesn't end it.
  tour.Until("the neighbourhood is there", [&] {
    const int made = WithNodes() - nodes;
    tour.Check(made <= 32, "at most 32 nodes come in a frame");
    return (nodes += made) > 40 && made == 0;
  });
  map.UntilItStands();
  LookAt(map, map.kHome, 60);
  tour.Picture("1-login");
}

void Roam(Tour& tour, OnTheMap& map) {
  LookAt(map, map.kHome, 30);
  // The view is refreshed and given time before Requests exists, so that what this asks for isn't
  // counted below.
  Registry().RefreshViewPort();
  tour.Wait(1);
  Requests requests;
  LookAt(map, map.kHome + Vec3(3, 0, 0), 30);
  tour.Check(requests.views == 0, "nothing is asked inside the margin");
  LookAt(map, map.kHome + Vec3(70, 0, -20), 30);
  tour.Check(requests.views == 1 && !requests.records.empty(), "one view is asked for beyond it");
  // Only the records are cleared, so they hold what the way back asks for, while views goes on
  // from 1 to 2.
  requests.records.clear();
  LookAt(map, map.kHome, 30);
  // Castles and mines were fetched on the first visit and must not be asked for by id again.
  // Records of other types may be.
  auto stands = [](int64_t id) { return MapObjRule::ToClientObjType(id) == Castle || MapObjRule::ToClientObjType(id) == ResMine; };
  tour.Check(requests.views == 2 && std::ranges::none_of(requests.records, stands), "what is unchanged isn't fetched again");
}

void Zoom(Tour& tour, OnTheMap& map) {
  // Lets the camera come as near as 1.5, the first distance of the table.
  Velkin::BigSceneFx::BigSceneUtils::SetMinViewDist(1);
  struct Level {
    int lod;
    float distance;
    bool mines, monsters;
  };
  // Each row is a view distance with the level it must lead to and what is drawn there: at 220 the
  // level is 3, and the castle shows, but neither mines nor monsters.
  for (auto [lod, distance, mines, monsters] :
       {Level{1, 1.5f, true, false}, {2, 75, true, true}, {3, 220, false, false}, {4, 515, false, false}}) {
    LookAt(map, map.kHome, distance);
    tour.Check(MapModMain::Inst().MapLod == lod && Draws(MapCastle::MyCastle), Format("the castle shows at level {0}", lod));
    // Comparing with the flag checks both ways: at level 2 some monster must be drawn, at the
    // other levels none may be.
    tour.Check(std::ranges::any_of(map.InView(Monster), Draws) == monsters,
               Format("monsters keep to their table at level {0}", lod));
    if (lod > 1)
      tour.Check(std::ranges::any_of(map.InView(ResMine), Draws) == mines, Format("mines keep to their table at level {0}", lod));
    if (lod > 1) tour.Picture(Format("3-level{0}", lod));
  }
}

void Order(Tour& tour, OnTheMap& map) {
  LookAt(map, map.kHome, 60);
  MapObjBase* mine = map.InView(ResMine).at(0);
  const int64_t mineId = mine->id;
  auto hasRing = [](MapObjBase* object) { return ContentOf(object).BaseResProxy->ColliderRingVisiable(); };
  tour.Tap(tour.PointOf(mine->Position()));
  tour.UntilShown("Gather");
  tour.Wait(0.4f);
  tour.Check(hasRing(mine), "a tapped mine has its ring");
  tour.Picture("4-mine");

  tour.TapText("Find a site");
  // One unit beside the mine is too close to build, which brings the warning and the footprints.
  tour.Tap(tour.PointOf(mine->Position() + Vec3(1, 0, 0)));
  tour.UntilShown("Something stands in the way");
  tour.Picture("4-footprints");
  tour.Check(hasRing(map.InView(Castle).at(1)) && std::ranges::all_of(map.InView(ResMine), hasRing),
             "buildings show their footprints");
  // The same entry that began the search for a site ends it.
  tour.TapText("Find a site");
  tour.Check(!hasRing(mine), "and hide them again");

  std::vector<int> sounds;
  const auto addSound = Facade::Audio::AddSound;
  Facade::Audio::AddSound = [&](int32_t id, bool loop) {
    sounds.push_back(id);
    return addSound(id, loop);
  };
  const Vec2 from = tour.PointOf(map.kHome), to = tour.PointOf(mine->Position());
  // The castle is tapped first, and the drag then starts from it. Ten even moves lead to the mine,
  // the fifth being halfway, and the finger stays down until the picture is taken, since ring and
  // sound belong to the aiming.
  tour.Tap(from);
  tour.Finger(TouchPhase::Began, from);
  for (int step = 1; step <= 10; ++step) tour.Finger(TouchPhase::Moved, glm::mix(from, to, float(step) / 10));
  tour.Wait(0.4f);
  Facade::Audio::AddSound = addSound;
  tour.Check(!map.Seen("ep_public_anniu_loop").empty() && std::ranges::count(sounds, ResDef::AUDIO_MARCHTARGET),
             "aiming rings the target, and is heard");
  tour.Picture("4-aim");
  tour.Finger(TouchPhase::Ended, to);
  // One march has been there since the login, so the new one makes two, and it is taken from the
  // end of the list. Once the count is back at 1 the pointer to it is no longer used.
  tour.Until("the march sets out", [] { return PlayerMarchData::Inst().AllCount() == 2; }, 2);
  const MapSingle* march = PlayerMarchData::Inst().AllArmys().back();
  tour.Check(march->TargetObjectId() == mineId, "for the mine");

  tour.Until("it is out of the gate", [&] { return glm::distance(march->Position(), map.kHome) > 3; }, 5);
  tour.Tap(tour.PointOf(march->Position()));
  // Taken before the order, as the measure for the wait below.
  const float speed = march->Speed();
  tour.TapText("Speed up");
  tour.Until("it hurries", [&] { return march->Speed() > speed; }, 3);
  tour.TapText("Recall");
  tour.Until("it turns", [&] { return march->HMarchState() == Message::HS_BACKING; }, 3);
  tour.Until("it is home", [] { return PlayerMarchData::Inst().AllCount() == 1; }, 10);
  LookAt(map, map.kHome, 60);
}

void Mark(Tour& tour, OnTheMap& map) {
  auto& marks = MapAssistData::Inst();
  const Vec3 place = map.InView(ResMine).at(1)->Position();
  // Looks at the place again before each tap, because the scenes in between move the camera and
  // the place must be on the screen to be hit.
  auto order = [&](const std::string& label) {
    LookAt(map, place, 50);
    tour.Tap(tour.PointOf(place));
    tour.TapText(label);
    tour.Wait(0.3f);
  };
  // Null as long as there is no such mark, and again after the deletion, which the checks below
  // rely on.
  auto shown = [&] { return DynamicClientObjectMgrMod::Inst().MarkMgr()->GetObject(1); };
  LookAt(map, place, 50);
  tour.Tap(tour.PointOf(place));
  tour.UntilShown("Bookmark");
  LookAt(map, place + Vec3(18, 0, 0), 50);
  tour.Check(!tour.Shows("Bookmark"), "what can be done with a mine leaves the screen with it");
  order("Bookmark");
  tour.Check(tour.Shows("The place is bookmarked") && shown() && !Draws(shown()), "a bookmark doesn't show from near");
  order("Stress mark");
  LookAt(map, place, 200);
  tour.Check(marks.GetBookMarkCount() == 1 && marks.BookMarkInfos()[0]->Content.ends_with("!") && Draws(shown()),
             "edited, it shows from far");
  tour.Picture("5-bookmark");
  order("Delete mark");
  tour.Check(tour.Shows("The bookmark is gone") && !shown(), "and is deleted");
  // Made a second time so that, at the end, there is an older mark for the second tap on Marks to
  // lead to.
  order("Bookmark");

  map.Cue("alliance.join");
  tour.Wait(0.5f);
  map.Cue("alliance.mark");
  tour.Check(tour.Node(map.kScreen, "Play/Marks/New"), "a friend's mark lights the red point");
  // A mark's position has two coordinates, and its y is the z of the world; 105 is the height of
  // the ground used here.
  LookAt(map, {marks.AlncMarkInfos().at(0)->Pos.x, 105, marks.AlncMarkInfos()[0]->Pos.y}, 50);
  tour.Picture("5-alliance");
  tour.TapText("Marks");
  tour.UntilShown("Arrived at the mark");
  tour.Check(!tour.Node(map.kScreen, "Play/Marks/New"), "looking at it puts that out");
  // Leads the view away from the alliance's mark. The next tap must then reach the player's own
  // bookmark at place, not stay where it is.
  tour.Drag(tour.Middle(), tour.Middle() + 90.0f, 0.5f);
  tour.TapText("Marks");
  tour.Wait(2);
  tour.Check(glm::distance(map.Camera().ViewPos(), place) < 1, "the next tap leads to the one before it");
}

void Reconnect(Tour& tour, OnTheMap& map) {
  LookAt(map, map.kHome, 60);
  // Holds numbers only, so an ally who moved leaves it unchanged; where the allies stand is
  // compared apart from it.
  auto census = [&] {
    return std::array{map.Seen("MapCastle").size(), Registry().GetMyAllianceCastle().size(),
                      MapAssistData::Inst().AlncMarkInfos().size()};
  };
  auto alliesStandAt = [] {
    std::vector<Vec3> places;
    for (const MapCastle* ally : Registry().GetMyAllianceCastle()) places.push_back(ally->Position());
    return places;
  };
  const auto before = census();
  const auto places = alliesStandAt();
  const auto* castle = MapCastle::MyCastle;
  // Held beside the castle's pointer to tell a castle that stayed from one whose object was built
  // anew.
  const Ref<host::GameObject> root = ContentOf(MapCastle::MyCastle).MainGO();
  // Listens from before the loss, so that the first view asked for afterwards marks the return of
  // the connection.
  Requests requests;
  map.Cue("alliance.slipAway");
  tour.Until("the connection is back", [&] { return requests.views > 0; });
  map.Settle();
  tour.Check(alliesStandAt() != places, "an ally stands where he has gone meanwhile");
  tour.Check(MapCastle::MyCastle == castle && root && root->ActiveInHierarchy(), "the player's castle has stayed");
  tour.Check(requests.records.size() < 10 && census() == before && PlayerMarchData::Inst().AllCount() >= 1,
             Format("after so short a loss all else has stayed, too, but for {0}", requests.records.size()));
  tour.Picture("6-reconnected");
}

}  // namespace

STOP(sync, "the map in step with the server: login, roaming, zooming, orders, marks, a lost connection") {
  OnTheMap map(tour);
  for (auto scene : {Login, Roam, Zoom, Order, Mark, Reconnect}) scene(tour, map);
}
