// Does the map show what it was told last, whatever came before? Its objects go through a random history; what they show then is
// compared with the same objects freshly created. On the way, in every frame, what hangs over them must be in its place, and
// nothing of it may flash up or blink. fuzz/play starts it. Models may load in their own time, so a rare finding may take a seed
// several runs.
#include <gmock/gmock.h>

#include "army/commands/CommandCenter.h"
#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/LookCommands.h"
#include "army/commands/MoveCommands.h"
#include "battle/FightShared.h"
#include "engine/core/ClearMode.h"
#include "engine/core/TimerMod.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/MapObjects.h"
#include "facade/March.h"
#include "facade/Player.h"
#include "facade/UI.h"
#include "facade/World.h"
#include "fuzz/Plates.h"
#include "fuzz/Seeds.h"
#include "fuzz/Sights.h"
#include "fuzz/Spares.h"
#include "game/GameState.h"
#include "game/OpStateMain.h"
#include "game/Profiles.h"
#include "game/TimerModPasueBack.h"
#include "host/base/Strings.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Text.h"
#include "host/draw/Picture.h"
#include "host/objects/Loop.h"
#include "messages/game/alliance.h"
#include "messages/game/features.h"
#include "render/effects/EffectMgr.h"
#include "render/quality/QualityMod.h"
#include "resources/manager/StandardResourceManager.h"
#include "ui/widgets/loading/LazyLoadImage.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/cities/models/MapModelMgr.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/DynamicClientObjectMgrMod.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/client/MapAssistMark.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/AllianceRecords.h"
#include "worldmap/objects/testing/CityTables.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/objects/testing/MarchesTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace {

using namespace SlgGame;
using namespace Message;
using Velkin::BigSceneFx::NodeHelper;
using Velkin::BigSceneFx::View::VF;

// Plays one seeded history against the game's real client code and compares text pictures of the
// result. History keeps the server's side as records: a step alters them, sends messages about
// them or moves the camera, and Sights and WrongPlate judge the frames in between. At the end Play
// takes a Picture, enters an empty map to count what was left behind, then builds the same records
// anew and takes a second Picture that must match line by line. The constructor has to leave a map
// without objects, as Play measures its baseline there first. Much of the state sits in the game's
// singletons, so the destructor puts it back.
enum class Step {
  Change,
  Delete,
  View,
  ViewSome,
  Zoom,
  Cross,
  Glide,
  Wait,
  Load,
  Select,
  Aim,
  Talk,
  Icons,
  Lands,
  Ally,
  Lead,
  Enemy,
  OwnCastle,
  Move,
  Act,
  Operate,
  Hold,
  Mark,
  Trial,
  Home,
  Speak,
  Window,
  Emigrate,
  Reconnect,
  NextMap
};
// One entry is drawn with equal chance, so repeating a step is its weight: Change stands here five
// times among 45 entries and comes up about once in nine steps, while Emigrate comes once in 45.
constexpr Step kSteps[] = {
    Step::Change, Step::Change,    Step::Change,    Step::Change,    Step::Change, Step::Delete, Step::View,    Step::View,
    Step::View,   Step::ViewSome,  Step::ViewSome,  Step::Zoom,      Step::Cross,  Step::Cross,  Step::Cross,   Step::Glide,
    Step::Glide,  Step::Glide,     Step::Aim,       Step::Aim,       Step::Talk,   Step::Icons,  Step::Lands,   Step::Wait,
    Step::Load,   Step::Select,    Step::Ally,      Step::Lead,      Step::Enemy,  Step::Hold,   Step::Operate, Step::Mark,
    Step::Mark,   Step::OwnCastle, Step::OwnCastle, Step::Move,      Step::Move,   Step::Act,    Step::Trial,   Step::Home,
    Step::Speak,  Step::Window,    Step::Emigrate,  Step::Reconnect, Step::NextMap};
// Also the distance between the random seeds of neighbouring histories in Play. A history with
// more steps than this would share draws with the next seed.
constexpr int kLength = 40;
constexpr float kZooms[] = {1, 20, 30, 50, 200, 405};
constexpr eOpState kOperations[] = {eOpState::None, eOpState::MoveCity, eOpState::AllianceBuilding, eOpState::AllianceTrap,
                                    eOpState::CommonBuilding};
constexpr int64_t kAlliance = AllianceRecords::kAlliance;
// RenameOwnCastle switches the castle between this id and kPlayer, and Look accepts widgets under
// either of them.
constexpr int64_t kOtherId = ObjectsRig::kPlayer + 900;  // of the player's castle

// The two differ in whether the blue or the green part is above zero, which is all that PaintOf
// reads of a banner's colour. A third banner would need a difference that PaintOf can see.
constexpr const char* kBanners[] = {"1#1#0000FF", "1#1#00FF00"};
// These ids must not run into each other: own markers use 5 and 6, the alliance's 7 and 8, and the
// seats 20 and 21 are the row ids of MapPos_InstanceDeploy below.
constexpr int64_t kBookmark = 5, kAllianceMark = 7, kLandmark = 11, kSeat = 20;  // and the next of each sort but the landmark

// Other code here relies on some of these ids. Mark gives the player's markers row 1 of Map_Mark
// and the alliance's rows 2 to 4, and Alter may turn a mine into row 402.
constexpr const char* kOwnRows = R"({
    "Map_Resource": [{"id": 402, "ResourceModelId": 401, "CurrencyType": "ResFood", "ResourceLevel": 2}],
    "MapPos_AllianceResource": [{"id": 2300002, "ModelID": 1, "ResourcesType": 1, "Position": [490, 105, 500]}],
    "Map_Mark": [{"id": 1, "MarkType": 1, "Icon": "pin.png"}, {"id": 2, "MarkType": 2, "Icon": "flag.png", "Effect": "Glow.prefab"},
                 {"id": 3, "MarkType": 2, "Icon": "horn.png", "Effect": "Burst.prefab"}, {"id": 4, "MarkType": 2, "Icon": "star.png"}],
    "Alliance_Boss_Main": [{"id": 1, "Name": "trap", "State": 1, "ModelId": 101, "Size": [3, 4]}],
    "MapPos_Instance": [{"id": 1, "Position": [500, 105, 500], "SceneObj": "Plinth.prefab", "SceneObjPosition": [1, 0, 0]}],
    "MapPos_InstanceDeploy": [{"id": 20, "InstanceId": 1, "ObjType": 3, "LocalPosition": [1, 0, 0], "Rotation": [0, 0, 0]},
                              {"id": 21, "InstanceId": 1, "ObjType": 3, "LocalPosition": [2, 0, 0], "Rotation": [0, 0, 0]}],
    "Common_Params": [
      {"id": 1005, "ParameterName": "RoyalCityProtectEffect", "ParameterValue": "Shield.prefab"},
      {"id": 1006, "ParameterName": "RoyalCityProtectEffectScale", "ParameterValue": "2"},
      {"id": 1007, "ParameterName": "RoyalTowerProtectEffect", "ParameterValue": "GoldShield.prefab"},
      {"id": 1008, "ParameterName": "RoyalTowerProtectEffectScale", "ParameterValue": "2"},
      {"id": 1014, "ParameterName": "GVEMonster_play_birtheffectRes", "ParameterValue": "Birth.prefab"},
      {"id": 1015, "ParameterName": "GVEMonster_play_birtheffectTime", "ParameterValue": "1"},
      {"id": 1009, "ParameterName": "BurnEffect_low", "ParameterValue": "Fire.prefab"},
      {"id": 1010, "ParameterName": "BigMapSmokeEffect_low", "ParameterValue": "Smoke.prefab"},
      {"id": 1011, "ParameterName": "ProtectEffect_low", "ParameterValue": "Shield.prefab"},
      {"id": 1012, "ParameterName": "CrossProtectEffect_low", "ParameterValue": "GoldShield.prefab"},
      {"id": 1013, "ParameterName": "BeAttackedEffect_low", "ParameterValue": "Boom.prefab"}]})";

// The bases are complete before the members are initialised, so loadsAtOnce_ can already draw from
// the random source of RandomHistory. Its draw therefore comes before those in the constructor's
// body, and moving it changes what a given seed plays.
struct History : PlatesRig, host::Tracked, RandomHistory {
  explicit History(int seed) : PlatesRig(Models()), RandomHistory(seed), seed_(seed) {
    for (const char* rows : {MarchesTest::kMarchRows, AllianceRecords::kRows, EventKinds::kRows, CityTables::kRows, kOwnRows})
      Rows(rows);
    FightShared::Clear();
    Facade::MapSetting::ShowMarchLine = true;
    // Every asset counts as present whatever its name, so nothing is held back for a download. The
    // destructor takes the function away again.
    Facade::Download::AssetExist = [](const std::string&) { return true; };
    player.AllianceId = kAlliance;
    // Has to run while records_ is still empty. AddMarches and TellLine find the battle, mine and
    // rally marches at the indices 0, 1 and 2.
    AddMarches();
    // One castle in this list must carry the player's own id, since RenameOwnCastle dereferences
    // the one it finds without asking whether there is any.
    for (const auto& record : {line_,
                               Castle(),
                               Castle(kPlayer, 5),
                               Castle(kCastle + 1, 9),
                               Castle(kCastle + 2, 13),
                               Mine(),
                               Mine(401, kMine + 1),
                               Monster(),
                               Monster(2, kMonster + 1),
                               Monster(5, kMonster + 2),
                               Monster(8, kMonster + 3),
                               Monster(10, kMonster + 4),
                               Monster(21, kMonster + 5),
                               AllianceRecords::Building(AllianceRecords::kFlag),
                               AllianceRecords::Building(AllianceRecords::kFortress, AllianceRecords::kBuilding + 1),
                               AllianceRecords::Building(AllianceRecords::kFood, AllianceRecords::kBuilding + 2),
                               AllianceRecords::Trap(1),
                               EventKinds::Bounty(),
                               EventKinds::Flag(),
                               EventKinds::Tower(),
                               EventKinds::Vortex(),
                               EventKinds::Arsenal(),
                               EventKinds::Drop()})
      records_.push_back(record);
    for (const auto& record : records_)
      if (record->AllianceBuilding()) record->AllianceBuilding()->AlncSimple()->Banner(kBanners[0]);
    for (int32_t row : {CityTables::kTown, CityTables::kCentre, CityTables::kTower}) AddCity(row);
    // Drawn with repetition, so there may be fewer than five different ones. Take prefers them,
    // which lets several steps hit the same object before it has come to rest.
    for (int i = 0; i < 5; ++i) favourites_.push_back(records_[size_t(Below(int(records_.size())))]);
    MakeHome();
    // What is built at one quality keeps it, so a history has the same throughout.
    (QualityMod::Inst().qualityConfig = Make<QualityConfig>())->qualityInfos.resize(4);
    QualityMod::Inst().Level(Any({QualityLevel::Low, QualityLevel::High}));
    // Throws away what the setup has logged. From here on each line in the log counts against the
    // history, apart from the one message that Play strips.
    log.Take();
    MapObjMgrMod::MaxTypeDataCacheSize = Maybe() ? 0 : 128;  // whether what is out of view is soon forgotten
    NextMap();
  }
  // All of this is global and outlives the object, so a history that follows in the same process
  // would start with it. The trial is left first, while the rig beneath it still stands, because
  // the bases are destroyed after this body.
  ~History() override {
    LeaveTrial();
    QualityMod::Inst() = QualityMod();
    player.AllianceId = player.CrossServerID = 0;
    player.WatchServerID(-1);
    Facade::MapSetting::ShowMarchLine = false;
    GameState::SceneState(ESceneState::Noraml);
    Facade::Download::AssetExist = nullptr;
  }

  // What is wrong on its way and at its end.
  std::string Play(const std::vector<bool>& steps) {
    // The baseline is taken before the first Show, on the empty map that the constructor entered.
    // The hooks are added only afterwards, so neither the measuring nor its zooming is watched.
    const std::string unused = InUse();
    // Runs early in a frame and Watch at its drawing, so in such a history the loads of a frame
    // are finished before its widgets are judged.
    if (loadsAtOnce_) host::Loop::Early() += {this, &History::EndLoads};
    host::Loop::Draw() += {this, &History::Watch};
    Show(records_);
    // Each step seeds the random source anew, even one that is switched off. Step 7 of seed 3
    // starts from 3 * 40 + 7 = 127 whatever was played before it, so steps can be left out to
    // narrow a finding down without shifting the draws of the others.
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) {
        // What a step sets off may rightly change the widgets over an object, so the watch is told
        // before the step and not after it.
        sights_.Excuse();
        Take(Any(kSteps));
        // From none to nine frames, often too few for loading and movement to end, so that the
        // next step meets objects halfway.
        Frames(Below(10));
      }
    // From here on only the end result counts. The clearing up below changes much at once and
    // isn't to be judged as blinking.
    host::Loop::Early() -= {this, &History::EndLoads};
    host::Loop::Draw() -= {this, &History::Watch};
    // The next lines take back what only the client knows: selection, operation, aim, shown lands,
    // speech and switched-off icons. No record holds any of it, so the fresh map couldn't show it
    // and the pictures would differ without a reason.
    for (int64_t id : Ids())
      if (auto* obj = registry.GetObject(id)) obj->EventHandler().Notify_Select(false, true);
    Operate(eOpState::None);
    LetGo(false);
    ShowLands(false);
    // Asks for zero seconds of speech from each object that was ever made to speak, even if its
    // time has run out long ago.
    for (auto [id, type] : talkers_) Say(id, type, 0);
    for (auto [layer, off] : iconsOff_) module.DisableLayerLOD3UI(layer, false, true);
    // Half of the histories end with one more change of distance. It goes into distance_, so the
    // fresh picture is taken from the same place.
    if (Maybe()) Take(Step::Zoom);

    const auto shown = Picture();
    std::string wrong = blinks_;
    // Markers, trial and alliance are set aside because NextMap would bring them back by itself,
    // and the count of what is left must be made without them.
    const auto marks = std::exchange(marks_, {});
    const bool inTrial = std::exchange(inTrial_, false);
    const int64_t alliance = std::exchange(player.AllianceId, 0);
    NextMap();
    // Both counts are compared as text. Any difference is reported, fewer as well as more, since
    // either means that something wasn't given back or was given back twice.
    if (const std::string left = InUse(); left != unused) wrong += "  at first " + unused + "\n  left     " + left + "\n";
    DropSpares();
    marks_ = marks;
    inTrial_ = inTrial;
    player.AllianceId = alliance;
    // Marks, trial and alliance are in place again by now, so this map is told everything that the
    // history's last one knew. Picture then sends the records themselves.
    NextMap();
    const auto fresh = Picture();
    // The lines can be paired by index because Ids builds its list from the same marks and records
    // both times, and the marches' lines come last in either picture.
    for (size_t i = 0; i < fresh.size(); ++i)
      if (shown[i] != fresh[i]) wrong += "  shown " + shown[i] + "\n  fresh " + fresh[i] + "\n";
    // A castle whose fight begins before its model has come says so, and sinks later.
    const std::string logged = host::ReplaceAll(log.Take(), "对象还未加载完！！\n", "");
    // Whatever else was logged counts as wrong even if the pictures agree. An empty result means
    // that the history passed.
    return logged.empty() ? wrong : wrong + "  logged " + logged + "\n";
  }

 private:
  using MapHooks = Velkin::BigSceneFx::Facade::Common;
  static inline InstanceObjMod& trial = InstanceObjMod::Inst();
  static inline Collapsiable::CollapsibleMod& home = Collapsiable::CollapsibleMod::Inst();

  // Static, because the result is an argument to the constructor of PlatesRig and no member exists
  // at that time.
  static Files Models() {
    Files files = MarchesTest::MarchFiles();
    for (const Files& more : {AllianceRecords::Files(), EventKinds::Files(), CityTables::Files()})
      files.insert(files.end(), more.begin(), more.end());
    const auto png = host::Picture(1, 1).Png();
    files.push_back({"flags/Alliance_default.png", {png.begin(), png.end()}});
    files.push_back({"marches/eff_sence_shipsmoke02_low.prefab", "{}"});
    // The one model with a collider, a mesh and a material of its own. BuildHome asks for it by
    // name as the main building.
    files.push_back(
        {"home/Hall.prefab",
         R"({"components": {"BoxCollider": {"size": [4, 1, 2]}, "MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]}}})"});
    for (std::string name : {"jiahao_01", "shuzi_1", "shuzi_2"})
      files.push_back({"trial/eff_scene_fuben_dige_" + name + ".prefab", "{}"});
    return files;
  }
  // The server knows it by the id that its row has on this server.
  void AddCity(int32_t row) {
    // The row stays recoverable from the id, which Emigrate uses to work out the id that the same
    // city has on another server.
    auto record = Record(MapCityMgr::ConfigIdToObjId(row));
    if (row == CityTables::kTown) record->FamousCity(MapObjectFamousCity::New());
    else if (row == CityTables::kCentre) record->RoyalCity(MapObjectRoyalCity::New());
    else record->RoyalCityTower(MapObjectRoyalCityTower::New());
    records_.push_back(record);
  }
  void AddMarches() {
    // The id is kMarch plus the number of records so far, which gives kMarch to kMarch + 7 for
    // these eight. Alter names kMarch + 1, the mining march, as the one that holds a mine or is a
    // monster's enemy. The last two are the player's own, the others a stranger's.
    for (HMarchType type : {HM_BATTLE, HM_MINE, HM_RALLY, HM_ESCORT, HM_SCOUT, HM_BOSS_INVADE, HM_GARRISON, HM_EXPLORE})
      records_.push_back(MarchesTest::March(type, MarchesTest::kMarch + int64_t(records_.size()),
                                            type == HM_GARRISON || type == HM_EXPLORE ? kPlayer : MarchesTest::kStranger));
    auto &battle = *records_[0]->HMarch(), &mine = *records_[1]->HMarch(), &rally = *records_[2]->HMarch();
    battle.TargetObjId(kMonster);
    battle.MarchLineObjId(MarchesTest::kLine);
    mine.TargetObjId(kMine);
    rally.TargetObjId(kMonster + 1);
    rally.RallyInfo(DHMarchRallyInfo::New());
    // The rally's only member is the record pushed last, the exploring march. Another type added
    // at the end of the list would take its place.
    rally.RallyInfo()->MemsList({MapObjMgrMod::IdOf(records_.back().get())});
  }

  // The server tells of the objects that the client asks for, and of no others.
  void View(const Records& records) {
    // Empties the list of sent messages first, so that the requests read below can only be answers
    // to this reply.
    sent.clear();
    keepSent = true;
    const int32_t serial = Ask();
    // The first of two rounds: the short entries go out and the client answers with requests for
    // those of which it wants the full data.
    Recv(SimpleReply(serial, records));
    std::set<int64_t> asked;
    for (const auto& request : Sent<CSReqFullMapData>()) asked.insert(request->ObjIdsList().begin(), request->ObjIdsList().end());
    Records wanted = records;
    // Keeps only what was asked for. A client that forgets to ask goes without the data here as it
    // would in play, and the final comparison can show it.
    std::erase_if(wanted, [&](const auto& record) { return !asked.contains(MapObjMgrMod::IdOf(record.get())); });
    if (!wanted.empty()) Recv(FullReply(serial, wanted));
  }
  void Show(const Records& records) {
    // View ends as soon as the messages are handed over, so a caller that wants the objects
    // settled has to come through here.
    View(records);
    Settle();
  }

  // Within the picture's time, or long after it.
  int32_t Soon() { return In(Any({0, 2, 5, 10, 100'000})); }
  // Worked out anew at each call, since RenameOwnCastle and Emigrate change ids and Mark adds and
  // removes them. A marker of the alliance is known by a generated id, the player's own by its
  // plain one.
  std::vector<int64_t> Ids() const {
    std::vector<int64_t> ids{CityTables::kPoint, kLandmark, kSeat, kSeat + 1};
    for (const auto& [key, marker] : marks_) ids.push_back(key.first ? MapAssistData::GenID(key.second, 1, "1") : key.second);
    for (const auto& record : records_) ids.push_back(MapObjMgrMod::IdOf(record.get()));
    return ids;
  }

  // The objects live with four different owners, so each is asked in turn. Null is an ordinary
  // answer: an object may be deleted, out of view or not loaded yet, and the seats have a manager
  // only at times.
  ObjectDataBase* Find(int64_t id) const {
    if (ObjectDataBase* obj = registry.GetObject(id)) return obj;
    if (ObjectDataBase* mark = DynamicClientObjectMgrMod::Inst().MarkMgr()->GetObject(id)) return mark;
    if (ObjectDataBase* landmark = StrongholdMgrMod::Inst().ModelMgr().GetObject(id)) return landmark;
    return trial.SeatMgr ? trial.SeatMgr->GetObject(id) : nullptr;
  }

  void Take(Step step) {
    // Most of what happens, happens to a few.
    const auto& among = Below(4) ? favourites_ : records_;
    // Three times in four this is a favourite, as Below(4) is 0 only in the fourth case. It is
    // drawn for each step, even for those that have no use for a record, so the draws that follow
    // start from the same point for all of them.
    const Held<MapObject> record = among[size_t(Below(int(among.size())))];
    const int64_t id = MapObjMgrMod::IdOf(record.get());
    switch (step) {
      case Step::Change: {
        // The alliance's list and the object itself come in separate messages, and both orders are
        // tried.
        const bool membersFirst = Maybe();
        // The work is done in the last argument: Alter changes the record and returns the text for
        // the log. Dropping the line as mere logging would leave the record as it was.
        Tell("change {0}: {1}", id, Alter(*record));
        // Nobody joins another alliance before he has left his own.
        if (membersFirst || (record->Castle() && record->Castle()->AllianceId())) TellMember(*record);
        Change(record);
        // Sent again in any case. If the castle has just left the alliance and the first call said
        // so, it is neither a former nor a present member now and this call sends nothing;
        // otherwise a member is told a second time as moved.
        TellMember(*record);
        // The line of the first march takes its alliances from that march, so it has to be changed
        // along with it.
        if (id == line_->MarchLine()->MarchObjId()) {
          TellLine();
          Change(line_);
        }
        return;
      }
      case Step::Delete: {
        const auto reason = SyncMapObjReasonType(Below(eSMORT_Disappear_Delay + 1));
        Tell("delete {0}: {1}", id, NameOf(reason));
        Change(record, eSMOCT_Del, reason);
        // Two times in three it stays away until a later step shows it again. The record itself
        // remains in records_, so the final picture contains it once more.
        if (Below(3)) return;
        const int frames = Below(40);  // it rises before all of it is gone, or another gets its id
        Tell("  and add it {0} frames later: {1}", frames, Alter(*record));
        // Up to 39 frames of a tenth of a second, so the new object may meet the old one at any
        // point of the first 3.9 seconds of its going.
        Frames(frames, 0.1f);
        // The permission given before the step was for the deletion. The return of the object is a
        // second change and needs its own.
        sights_.Excuse();
        return Change(record, eSMOCT_Add);
      }
      case Step::View: {
        const bool all = Maybe();
        Tell(all ? "view all" : "view none");
        return Show(all ? records_ : Records{});
      }
      case Step::ViewSome: return ViewSome();
      // The assignment inside the argument matters: distance_ is where InUse and Picture bring the
      // camera back to.
      case Step::Zoom: Tell("zoom {0}", distance_ = Any(kZooms)); return Zoom(distance_);
      case Step::Cross: return Cross();
      case Step::Glide: return Glide();
      case Step::Wait: {
        const int frames = Below(60);
        Tell("wait {0} frames", frames);
        return Frames(frames, 0.05f);
      }
      case Step::Load: Tell("load"); return FinishLoads();
      case Step::Select: return Select(id);
      // Works in turns. If something is aimed at, this step lets go of it, with or without sending
      // a march, whatever record was drawn; only otherwise does it take a new aim.
      case Step::Aim:
        if (aimed_) return LetGo(Maybe());
        Tell("aim at {0}", aimed_ = id);
        return TellObject(id, [](auto& bus) { bus.Notify_MarchTargetEnter(0, 1); });
      case Step::Talk: {
        const auto type = Any({EHeadUIType::BountyMirrorPVPDialogue, EHeadUIType::BountyAlliancHelpDone});
        const float seconds = Any({0.0f, 1.0f, 3.0f, -1.0f});
        Tell("{0} speaks for {1} s, {2}", id, seconds, NameOf(type));
        // Noted even when the object doesn't exist at the moment or speaks for no time at all, so
        // that Play can silence everyone without knowing how each speech went.
        talkers_.emplace(id, type);
        return Say(id, type, seconds);
      }
      case Step::Icons: {
        const int layer = Any({module.LayerIDMapCastle, module.LayerIDMapResMine, module.LayerIDAllianceFortress,
                               module.LayerIDCity, module.LayerIDAllianceMapRes});
        // Flips the layer's entry, which starts as false, so the first time turns the icons off
        // and the second time on again. Play and NextMap rely on this map to know what is still
        // off.
        const bool off = iconsOff_[layer] = !iconsOff_[layer];
        Tell("icons of layer {0} {1}", layer, off ? "off" : "on");
        return module.DisableLayerLOD3UI(layer, off, true);
      }
      case Step::Lands: {
        const bool show = Maybe();
        Tell(show ? "show the alliance's lands" : "hide the alliance's lands");
        return ShowLands(show);
      }
      case Step::Ally:
        // The id is set before the event, as those who hear of it will read it. It may also be the
        // same as before, which is a case of its own: joining the alliance one is already in.
        player.AllianceId = Maybe() ? kAlliance : 0;
        Tell("alliance {0}", player.AllianceId);
        player.AllianceId ? Facade::Player::OnAllianceJoin() : Facade::Player::OnAllianceOut();
        Facade::UI::ChangeMyAllianceRefreshCityData();
        // Sometimes a frame or more passes between the event and the new list of members, in which
        // the client has to get along with neither.
        if (Maybe()) Frames();
        TellMembers();
        return Frames();
      case Step::Lead: return Lead();
      case Step::Enemy:
        // The same three values that Alter gives to objects as their alliance, so that an enemy
        // has something on the map that can be his. 0 stands for none.
        enemy_ = Any({int64_t(0), int64_t(5), kAlliance});
        Tell("enemies: {0}", enemy_);
        TellEnemies();
        return Frames();
      case Step::OwnCastle: return RenameOwnCastle();
      case Step::Move: return MoveCastle();
      case Step::Act: return Act(*record);
      case Step::Operate: {
        const eOpState state = Any(kOperations);
        Tell("operate {0}", int(state));
        return Operate(state);
      }
      case Step::Hold: Tell("hold the point: {0}", pointHolder_ = Any({0, 5, 7})); return HoldPoint();
      case Step::Mark: return Mark();
      case Step::Trial: return Trial();
      case Step::Home: return VisitHome();
      case Step::Speak: Speak(!SpeaksGerman()); return Tell(SpeaksGerman() ? "speak German" : "speak English");
      case Step::Window: {
        const auto [width, height] = Any({std::pair(kWidth, kHeight), {1600, 600}, {600, 800}});
        Tell("window {0} x {1}", width, height);
        return TurnWindow(width, height);
      }
      case Step::Emigrate: return Emigrate();
      case Step::Reconnect:
        Tell("reconnect");
        // The client forgets what the server told it, so all that doesn't hang on an object, such
        // as markers, enemies and members, is told again before the objects come.
        module.Clear(ClearMode::ForReconnect);
        TellMarks();
        TellEnemies();
        TellMembers();
        return Show(records_);
      case Step::NextMap:
        // Set before the map is entered and kept until this step comes again, so the map for the
        // fresh picture is of the same sort.
        GameState::SceneState(Any({ESceneState::Noraml, ESceneState::BloodBattle, ESceneState::LeagueDuel}));
        Tell("next map, of sort {0}", int(GameState::SceneState()));
        return NextMap();
    }
  }
  // An open home folds, and has changed how near the camera may come.
  void Zoom(float distance) {
    FoldHome();
    // The folding home can raise the least distance again while the camera moves, which would keep
    // it from getting near. So the limit is put back to 1 and the zoom repeated until a round
    // passes without that.
    do {
      profile->minDist = 1;
      // Watch keeps quiet until three frames after this number, so it has to be noted again in
      // each round.
      jumped_ = host::Clock::FrameCount();
      PlatesRig::Zoom(distance);
    } while (profile->minDist > 1);
  }
  // It belongs to whom its march does.
  void TellLine() {
    const auto& march = *records_[0]->HMarch();
    line_->MarchLine()->AllianceId(march.AllianceId());
    line_->MarchLine()->TarAlncId(march.TarAlncId());
  }
  // The player zooms and drags.
  void Glide() {
    constexpr auto kEvenly = Velkin::BigSceneFx::Interpolation::Method::Linear;
    FoldHome();
    // A home that is still folding holds the camera back, and the glide would not reach its
    // distance. The step is passed over then.
    if (profile->minDist > 1) return;
    // From 0.1 to 2 seconds. distance_ takes the new value at once, though the camera gets there
    // only at the end.
    const float from = std::exchange(distance_, Any(kZooms)), seconds = float(1 + Below(20)) / 10;
    // Half of the glides go straight, a quarter by -30 to 29 to the side, and a quarter by 300.
    const host::Vec3 aside(float(Any({0, 0, Below(60) - 30, 300})), 0, 0);  // at 300 nothing is left in view
    Tell("glide from {0} to {1} in {2} s, {3} aside", from, distance_, seconds, aside.x);
    auto& orders = Part<Velkin::BigSceneFx::CameraControlCommandQueueComponent>();
    // Zooming and dragging take the same time at an even pace, so they run side by side. Unlike
    // Zoom and Cross, a glide doesn't set jumped_, and so its frames are watched all the way.
    orders.Push_Zooming(distance_, seconds, -1, kEvenly);
    orders.Push_MoveView_Parallel(kStart + aside, seconds, -1, kEvenly);
    orders.Execute(Velkin::BigSceneFx::CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
    // Twenty frames to each second and five more: a glide of 1.5 s gets 35.
    Frames(int(seconds * 20) + 5);
  }
  // Much changes in the moment in which the camera gets there.
  void Cross() {
    FoldHome();
    const int frames = Below(4);
    Tell("zoom {0}, and {1} frames later:", distance_ = Any(kZooms), frames);
    for (const auto& record : records_)
      if (Below(3) == 0) {
        // No Change message goes out here. The raised version is what makes the entry in the list
        // below differ from the one the client has.
        Renew(*record);
        Tell("  change {0}: {1}", MapObjMgrMod::IdOf(record.get()), Alter(*record));
      }
    // The line is renewed even if its march was not among those drawn, which costs nothing and
    // spares the question.
    Renew(*line_);
    TellLine();
    profile->minDist = 1;
    jumped_ = host::Clock::FrameCount();
    Control().ResetPos(kStart, distance_);
    // None to three frames, so that the new data falls into the camera's arrival and not behind
    // it.
    Frames(frames);
    // TellMember itself passes over whatever isn't a castle, so all records can be handed to it.
    for (const auto& record : records_) TellMember(*record);
    sights_.Excuse();
    Show(records_);
  }
  void ViewSome() {
    Records some;
    std::string ids;
    for (const auto& record : records_)
      if (Maybe()) {
        some.push_back(record);
        ids += Format(" {0}", MapObjMgrMod::IdOf(record.get()));
      }
    const int frames = Below(6);
    Tell("view for {0} frames:{1}", frames, ids);
    // Uses View and not Show: nothing waits for the models, and the next step may take the objects
    // away while they are being loaded.
    View(some);
    Frames(frames);
  }
  void Select(int64_t id) {
    ObjectDataBase* obj = Find(id);
    if (!obj) return;
    const bool briefly = Maybe();
    Tell(briefly ? "select {0} briefly" : "select {0}", id);
    obj->EventHandler().Notify_Select(true, true);
    // One call of Frames lies between selecting and deselecting, so that what a selection puts up
    // is taken down while it is still being made.
    if (briefly) {
      Frames();
      sights_.Excuse();
      obj->EventHandler().Notify_Select(false, true);
    }
  }
  template <class Notify>
  void TellObject(int64_t id, Notify notify) {
    if (ObjectDataBase* obj = Find(id)) notify(obj->EventHandler());
  }
  // The player's finger leaves the object to which he would send a march.
  void LetGo(bool sends) {
    if (!aimed_) return;
    // Logged before the exchange below, which sets aimed_ to 0. It is cleared even if the object
    // has gone meanwhile, so the next Aim can choose a new target.
    Tell(sends ? "send a march to {0}" : "let go of {0}", aimed_);
    TellObject(std::exchange(aimed_, 0), [&](auto& bus) { bus.Notify_MarchTargetExit(0, sends); });
  }
  void Say(int64_t id, EHeadUIType type, float seconds) {
    TellObject(id, [&](auto& bus) { bus.Notify_ShowBuildingDialog(int32_t(type), "hello", "face.png", seconds); });
  }
  void ShowLands(bool show) {
    for (int64_t id : Ids()) TellObject(id, [&](auto& bus) { bus.Notify_AllianceFlagSelect(show, kAlliance); });
  }
  void Operate(eOpState state) {
    // The message carries no state with it, so the new one has to be in place before the objects
    // are told to look.
    OpStateMain::CurrentState = state;
    for (int64_t id : Ids())
      if (auto* obj = registry.GetObject(id)) obj->EventHandler().Notify_OpStateChanged();
  }
  // With 5 the point goes to alliance 5, called A5. With 0 a removal is sent instead, and the
  // message filled in above is not used.
  void HoldPoint() {
    auto holder = AllianceSimpleMsg::New();
    holder->AllianceId(pointHolder_);
    holder->Nike(Format("A{0}", pointHolder_));
    holder->Banner(kBanners[0]);
    const int64_t ids[] = {CityTables::kPoint};
    const AllianceSimpleMsg* holders[] = {holder.get()};
    pointHolder_ ? StrongholdMgrMod::Inst().RecvMapAlncResMsg(ids, holders) : StrongholdMgrMod::Inst().RecvRemoveMapAlncResMsg(ids);
  }
  // A marker of the player's or of his alliance, which has each once. The server adds, changes or deletes it.
  void Mark() {
    const bool alliance = Maybe();
    // Only two ids for each side, so that the same marker is soon met again and can be changed or
    // deleted.
    const int64_t id = (alliance ? kAllianceMark : kBookmark) + Below(2);
    auto change = SCMapMarker::New();
    change->Alliance(alliance);
    change->MarkerId(id);
    change->ServerId(1);
    change->MapConfId("1");
    auto found = marks_.find({alliance, id});
    // A marker that exists is deleted one time in three and updated otherwise; one that doesn't
    // exist is added. So the server never deletes what it hasn't sent. After the erase the
    // iterator is no longer valid, and this branch doesn't touch it again.
    if (found != marks_.end() && Below(3) == 0) {
      Tell("unmark {0}", id);
      marks_.erase(found);
      change->OptType(MapAssistData::Delete);
    } else {
      change->OptType(found != marks_.end() ? MapAssistData::Update : MapAssistData::Add);
      auto marker = MapMarkerMsg::New();
      marker->MarkerId(id);
      marker->CfgId(alliance ? 2 + Below(3) : 1);
      marker->ServerId(1);
      marker->MapConfId("1");
      marker->Pos(MarchesTest::East(float(Below(4))));
      marker->Content(Any({"here", "there"}));
      // Kept here as well as sent, since TellMarks repeats it after a reconnection and on the next
      // map, and Ids lists it for the pictures.
      marks_[{alliance, id}] = marker;
      change->MarkersList({marker});
      Tell("mark {0} as {1} at {2}: {3}", id, marker->CfgId(), marker->Pos()->X(), marker->Content());
    }
    Recv(change);
    Frames();
  }
  void TellMarks() {
    // Each side gets its message even if its list is empty. That is how the client hears that
    // there are none.
    for (bool alliance : {false, true}) {
      std::vector<Held<MapMarkerMsg>> markers;
      for (const auto& [key, marker] : marks_)
        if (key.first == alliance) markers.push_back(marker);
      auto all = SCMapMarker::New();
      all->OptType(MapAssistData::All);
      all->Alliance(alliance);
      all->MarkersList(markers);
      Recv(all);
    }
  }
  void Lead() {
    if (!player.AllianceId) return;
    // Nobody, the player or one of two other castles. The choice is kept because TellMembers sends
    // it along with each full list.
    leader_ = Any({int64_t(0), kPlayer, kCastle, kCastle + 1});
    auto change = SCLeaderChange::New();
    change->LeaderPlayerId(leader_);
    Tell("{0} leads", leader_);
    Recv(change);
    Frames();
  }
  Records Castles() const {
    Records castles;
    for (const auto& record : records_)
      if (record->Castle()) castles.push_back(record);
    return castles;
  }
  // The version is part of the short entry in a list. Whoever alters a record and sends it in a
  // list must raise it, or the client may take the data it has for the latest.
  static void Renew(MapObject& record) {
    auto* simple = record.ObjHeader()->SimpleMapObj();
    simple->Version(simple->Version() + 1);
  }
  // The server tells of it by itself, and may give it another id.
  void RenameOwnCastle() {
    auto& own =
        **std::ranges::find_if(records_, [](const auto& one) { return one->Castle() && one->Castle()->Playerid() == kPlayer; });
    // May be the id it has already. Then this is a plain repetition of known data under a higher
    // version.
    const int64_t before = MapObjMgrMod::IdOf(&own), now = Any({kPlayer, kOtherId});
    own.ObjHeader()->SimpleMapObj()->ObjId(now);
    Renew(own);
    // Aim and speech are remembered by id and have to follow the castle. Otherwise LetGo, and Play
    // at its end, would look for an object that no longer goes by the old id.
    if (aimed_ == before) aimed_ = now;
    for (auto [id, type] : std::exchange(talkers_, {})) talkers_.emplace(id == before ? now : id, type);
    auto reply = SCRetPlayerCastle::New();
    // A copy goes out, because later steps go on altering the record.
    reply->PlayerCatle(Copy(own));
    Tell("the player's castle is {0}", now);
    Recv(reply);
    Frames();
  }
  void MoveCastle() {
    const Records castles = Castles();
    const auto& castle = castles[size_t(Below(int(castles.size())))];
    // Copied before the place changes, so that the deletion still speaks of the old place while
    // the record already has the new one.
    const auto before = Copy(*castle);
    castle->ObjHeader()->Pos(MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(float(Below(30)), 0, float(Below(8)))));
    const int frames = Below(5);
    const auto reason = Any({eSMORT_Move, eSMORT_None});
    Tell("{0} moves in {1} frames, {2}", MapObjMgrMod::IdOf(castle.get()), frames, NameOf(reason));
    Change(before, eSMOCT_Del, reason);
    // None to four frames in which the castle is nowhere. The list of members may name the new
    // place in that time, before the castle itself is back.
    Frames(frames);
    if (Maybe()) TellMember(*castle);
    Renew(*castle);
    Change(castle, eSMOCT_Add, reason);
    TellMember(*castle);
  }
  void Act(const MapObject& record) {
    const int64_t id = MapObjMgrMod::IdOf(&record);
    // Only monsters and marches are told to act, and only those that the client has at the moment.
    if ((!record.Monster() && !record.HMarch()) || !registry.GetMapObj(id)) return;
    auto action = SCDoAction::New();
    action->ObjId(id);
    action->Type(ActionLogicType(ALT_TALK + Below(ALT_TIMELINE)));
    action->ParamsList({"wolf", "1"});
    Tell("{0} does {1}", id, int(action->Type()));
    Recv(action);
    Frames();
  }
  // The player goes over to another server, or comes home. The cities there are others, with new ids.
  void Emigrate() {
    // Comes first, while the object aimed at can still be found under its old id.
    LetGo(false);
    player.CrossServerID = player.CrossServerID ? 0 : 2;
    // -1 means that no other server is being watched, which the destructor restores too.
    player.WatchServerID(player.CrossServerID ? 2 : -1);
    Tell("cross to server {0}", player.CurrentServerID());
    for (const auto& record : records_) {
      record->ObjHeader()->ServerId(player.CurrentServerID());
      const bool isCity = record->FamousCity() || record->RoyalCity() || record->RoyalCityTower();
      auto* simple = record->ObjHeader()->SimpleMapObj();
      // Goes from the id to the row and back to an id. The second half reads the current server,
      // so that has to be set before this loop. Castles, marches and the rest keep their ids.
      if (isCity) simple->ObjId(MapCityMgr::ConfigIdToObjId(MapCityMgr::ObjIdToConfigId(simple->ObjId())));
    }
    // The cities have other ids now, so what was seen under the old ones says nothing about what
    // is to come.
    sights_.Clear();
    // One time in three the whole map is exchanged. Otherwise the scene stays and only the
    // registry is emptied, with the city ids brought up to date before the event that lets others
    // look at them.
    if (Below(3) == 0) return NextMap();
    registry.Clear(ClearMode::CrossServer);
    MapCityMgr::Inst().CrossServerSynCityID();
    Facade::CrossServer::OnCrossServerOrSceneStateChg(player.CurrentServerID(), player.MapConfID, 0);
    Frames(Below(5));
    TellMembers();
    Show(records_);
  }

  // The player tries a battle out, on seats that show while he drags a troop.
  void Trial() {
    // Asks the game whether a trial is running. inTrial_ holds what the history wants, and NextMap
    // goes by it to enter the trial again after it had to leave.
    if (!trial.IsInInstance) {
      Tell("enter the trial");
      inTrial_ = true;
      return EnterTrial();
    }
    // Inside a trial it ends one time in three; otherwise the troop is picked up or let go in
    // turns.
    if (Below(3) == 0) {
      Tell("leave the trial");
      inTrial_ = false;
      return LeaveTrial();
    }
    Tell(drags_ ? "let the troop go" : "drag a troop");
    trial.SeatMgr->RefreshVisible(drags_ = !drags_);
  }
  void EnterTrial() {
    trial.Start();
    trial.EnterInstance(0, 1, InstanceTypeDefine::IPT_Prairie);
    trial.SeatMgr->LoadCreateSeat();
    // The seats must exist before their visibility is set. drags_ may still be on from an earlier
    // trial or map, so it is applied at once.
    trial.SeatMgr->RefreshVisible(drags_);
  }
  void LeaveTrial() {
    // Does nothing outside a trial, so that NextMap and the destructor can call it without asking.
    if (trial.IsInInstance) {
      trial.ExitInstance();
      trial.Dispose();
    }
  }
  // The hot-update half's part: a town with a hall, a wall and a house.
  void MakeHome() {
    ZoomProfiles::Default = Make<ZoomProfiles>();
    ObjectsRig::Run(Collapsiable::CollapsibleAnimationMod::Inst());
    Facade::Gun::InitCollapsibleGunModel = {
        this, [](Collapsiable::CollapsibleRoot* root) { return root->GetOrCreateModel(9, root->MainNodeTag); }};
    // These three make a circle: the first finds the home empty and raises the wanted version, the
    // second builds the parts and levels the versions, and the third passes each change of state
    // on to the player's castle.
    home.OnRefreshDataVersion += {this, &History::CheckHome};
    home.OnRequestChildData += {this, &History::BuildHome};
    home.OnCollapsibleStateChanged += {this, &History::TellCastle};
  }
  void CheckHome(Collapsiable::CollapsibleRoot* root) {
    // Model 1 stands for all of them. With a version of 0 and no model the newest becomes 1, one
    // ahead, until BuildHome sets both to 1.
    if (!root->GetModel(1)) root->NewestChildDataVersion = root->ChildDataVersion + 1;
  }
  void BuildHome(Collapsiable::CollapsibleRoot* root) {
    using Tag = Collapsiable::CollapseModelTag;
    // The id 1 of the hall is the one that CheckHome looks for. Nodes and models are fetched or
    // created, so building twice doesn't double them.
    for (auto [id, tag, name] : {std::tuple{1, Tag::InnerMainBuilding, "Hall.prefab"},
                                 {2, Tag::Wall, "Quarry.prefab"},
                                 {3, Tag::OtherChildBuilding, "Sawmill.prefab"}}) {
      root->GetOrCreateNode(tag, "", true);
      auto* model = root->GetOrCreateModel(id, tag);
      model->ModelParam.ResName(name);
      model->ModelParam.Position(root->Position());
      model->Version = 1;
      model->UseAutoGenKey = true;
    }
    root->ChildDataVersion = root->NewestChildDataVersion = 1;
  }
  void TellCastle(int64_t, Collapsiable::eCollapsibleState now, Collapsiable::eCollapsibleState) {
    // Counts as open in every state but the folded one, also while it is still unfolding or
    // folding.
    opened_ = now != Collapsiable::eCollapsibleState::Collapsed;
    if (MapCastle::MyCastle && MapCastle::MyCastle->Content())
      MapCastle::MyCastle->Content()->OnCollapsibleStateChanged(int32_t(now));
  }
  void VisitHome() {
    MapCastle* own = MapCastle::MyCastle;
    // A home can only be entered from near by, through a castle that stands there complete, and
    // not twice.
    if (!own || !own->IsLoadedAndVisible() || module.ViewLod > 2 || opened_) return;
    const int inside = Below(30);
    Tell("visit the home for {0} frames", inside);
    FinishLoads();
    // Loading may have replaced the castle. The pointers are compared first, so the old one is
    // only used if it is still the player's castle.
    if (MapCastle::MyCastle != own || !own->IsLoadedAndVisible()) return;  // it was going
    MapHooks::EnterHomeScene(true);
    Frames(2);
    if (Maybe()) FinishLoads();
    Frames(inside);
    // Half of the visits are left open. Zoom, Glide and Cross fold the home themselves before they
    // move the camera.
    if (Maybe()) FoldHome();
  }
  void FoldHome() {
    if (opened_) {
      MapHooks::ExitHomeScene();
      Frames(5);
    }
  }
  void NextMap() {
    // The order matters: the trial is left while its scene exists, and icons and aim are forgotten
    // because the new map knows nothing of them. After Enter everything is told again that the
    // server would tell at the start, except the objects. Play depends on their absence when it
    // counts what was left.
    LeaveTrial();
    map->UnloadBigScene();
    iconsOff_.clear();
    aimed_ = 0;
    Enter();
    auto landmark = std::make_shared<MapModel>();
    landmark->InitData(kLandmark, 201, std::array{503.f, 105.f, 503.f}, std::array{0.f, 90.f, 0.f});
    StrongholdMgrMod::Inst().ModelMgr().Add(landmark);
    TellMarks();
    HoldPoint();
    TellEnemies();
    TellMembers();
    if (inTrial_) EnterTrial();
  }

  static Held<AlncSimpleCastle> Entry(const MapObject& record) {
    const auto& castle = *record.Castle();
    const auto* head = record.ObjHeader();
    auto entry = AlncSimpleCastle::New();
    entry->SimpleObj(head->SimpleMapObj());
    entry->Pos(head->Pos());
    entry->ServerId(head->ServerId());
    entry->MapConfId("1");
    entry->Playerid(castle.Playerid());
    entry->PlayerName(castle.PlayerName());
    entry->AllianceNick(castle.AllianceNick());
    entry->Race(castle.Race());
    entry->Lv(castle.Lv());
    // Copied as a whole, as it was put together from the record's own header entry and place,
    // which the next steps alter.
    return Copy(*entry);
  }
  bool IsMember(const MapObject& record) const {
    return record.Castle() && player.AllianceId && record.Castle()->AllianceId() == player.AllianceId;
  }
  // As the server keeps the list of his alliance's castles up to date.
  void TellMember(const MapObject& record) {
    // The player's own castle gets no such update; its news come in RenameOwnCastle's message or
    // as an object.
    if (!record.Castle() || record.Castle()->Playerid() == kPlayer || !player.AllianceId) return;
    const int64_t id = MapObjMgrMod::IdOf(&record);
    auto update = SCAlncCastleUpdate::New();
    // Compares what the client was told last with what holds now. A castle going from the alliance
    // to none gives a removal, the way back an addition, and one that stays in gives a move, even
    // if nothing has moved.
    const bool was = members_.contains(id), is = IsMember(record);
    if (!was && !is) return;
    update->UpdateType(was && is ? eACUT_MOVE : is ? eACUT_ADD : eACUT_REMOVE);
    update->AlncCastle(Entry(record));
    is ? void(members_.insert(id)) : void(members_.erase(id));
    sights_.Excuse();
    Recv(update);
  }
  void TellMembers() {
    // Emptied even without an alliance, so that joining later starts from an empty list and not
    // from the former one.
    members_.clear();
    if (!player.AllianceId) return;
    std::vector<Held<AlncSimpleCastle>> entries;
    for (const auto& record : records_)
      if (IsMember(*record)) {
        entries.push_back(Entry(*record));
        members_.insert(MapObjMgrMod::IdOf(record.get()));
      }
    auto list = SCRetAlncCastleList::New();
    list->AlncId(player.AllianceId);
    list->LeaderPlayerId(leader_);
    list->CastlelistList(entries);
    // The client is made to forget its list and to ask for a new one, and only then gets the
    // answer.
    registry.ClearAlncCacheId();
    registry.ReqAllianceMemberCastleData();
    Recv(list);
  }
  void TellEnemies() {
    // Takes both possible enemies away before adding the chosen one, so that two never remain from
    // different steps.
    for (int64_t alliance : {int64_t(5), kAlliance}) player.RemoveEnemyAlliance(alliance);
    if (enemy_) player.AddEnemyAlliance(enemy_);
    registry.OnAllianceEnemyChange();
  }

  // Tells what it is now.
  std::string Alter(MapObject& record) {
    // The draws at the top serve all sorts of objects, so that the fields of one record fit
    // together: whoever has an alliance has its name, and whoever fights says so in each of his
    // fields.
    const int state = Below(4);
    const int64_t alliance = Any({int64_t(0), int64_t(5), kAlliance});
    const std::string nick = alliance ? Format("A{0}", alliance) : "", name = Any({"Ada", "Bob"});
    const bool fights = Below(3) == 0;
    const int32_t end = Soon();
    record.ObjHeader()->BatState(fights);
    record.ObjHeader()->ExpandBatGround(Maybe());
    record.ObjHeader()->GoingAttackMarhcNum(Below(3));
    record.ObjHeader()->GoingPlayerIdList({kPlayer});
    record.BattleState(BattleState::New());
    record.BattleState()->IsInBattle(fights);
    record.BattleState()->Garrison(Garrison::New());
    // State 0 leaves nobody alive, state 3 leaves 30 of 40.
    record.BattleState()->Garrison()->AliveNum(10 * state);
    record.BattleState()->Garrison()->TotalNum(40);
    if (record.Castle() && Maybe())
      record.ObjHeader()->Pos(MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(float(Below(8)), 0, float(Below(8)))));
    // In(0) is the present moment, so the log shows the seconds that remain and not a point in
    // time.
    std::string now =
        Format("state {0} until {1}, alliance {2}, name {3}{4}", state, end - In(0), alliance, name, fights ? ", fights" : "");
    if (record.Castle() || record.Mine() || record.Monster()) {
      auto bounty = BountyHeadMapObject::New();
      bounty->OwnerPlayerId(Any({int64_t(0), kPlayer, int64_t(7)}));
      bounty->BountyId(5);
      bounty->IsBountyObj(record.Castle() && Maybe());
      now += Format(", bounty of {0}{1}", bounty->OwnerPlayerId(), bounty->IsBountyObj() ? " himself" : "");
      record.ObjHeader()->BountyHead(bounty);
    }
    if (record.HMarch()) {
      auto& march = *record.HMarch();
      march.MarchState(HMarchState(HS_MOVING + Below(HS_RALLY_GOING)));
      march.AllianceId(alliance);
      march.AllianceNickName(nick);
      march.UnfoldBattle(Maybe());
      march.TarAlncId(Any({int64_t(0), kAlliance}));
      march.RetreatState(Below(4) == 0);
      march.PlayerName(name);
      now += Format(", {0}, unfolds {1}", NameOf(march.MarchState()), march.UnfoldBattle());
      if (march.Escort()) {
        march.Escort()->PlunderedCnt(Below(3));
        now += Format(", robbed {0} times", march.Escort()->PlunderedCnt());
      }
    } else if (record.Castle()) {
      auto& castle = *record.Castle();
      // Three castles in four have exactly one of eight bits set, for example 1 << 3 = 8; the
      // fourth has none.
      castle.BitState(Below(4) ? 1 << Below(8) : 0);
      castle.AllianceId(alliance);
      castle.AllianceNick(nick);
      castle.KingdomTitle(Below(3));
      castle.AllianceBanner(Any({"", "1|2|3"}));
      castle.IbbfRank(Below(3));
      castle.PlayerIcon(Any({"", "1"}));
      castle.Lv(1 + state % 2);
      castle.GiantsLv(Maybe());
      castle.PlayerName(name);
      // Below(5) / 4 is 1 only for 4, so one castle in five comes from server 2 and the others
      // from server 1.
      castle.PlayerServerId(1 + Below(5) / 4);
      castle.DressUpInfosList({MapObjDressUpInfo::New()});
      castle.DressUpInfosList()[0]->DressType("MainCity");
      castle.DressUpInfosList()[0]->DressId(Below(4) ? "" : "palace");
      now += Format(", bits {0}, server {1}, dress {2}", castle.BitState(), castle.PlayerServerId(),
                    castle.DressUpInfosList()[0]->DressId());
    } else if (record.Mine()) {
      auto& mine = *record.Mine();
      // One time in three the mine becomes another sort under the same id, so the client has to
      // exchange the model of an object that it keeps. Monsters and some of the alliance's
      // buildings do likewise below.
      if (Below(3) == 0) {
        mine.MineResId(Any({101, 201, 401, 402}));
        now += Format(", row {0}", mine.MineResId());
      }
      // Odd states are held: 1 gives a mine with 500 left and a march in it, 2 a free one with
      // 1000, and 0 an exhausted one that nobody holds.
      const bool held = state % 2;
      mine.MarchObjId(held ? MarchesTest::kMarch + 1 : 0);
      mine.PlayerId(held ? MarchesTest::kStranger : 0);
      mine.AllianceId(held ? alliance : 0);
      mine.PlayerName(held ? name : "");
      mine.MineRemainCnt(500 * state);
      mine.AllianceNike(held ? nick : "");
      mine.ExpireTime(end);
      mine.GatherSpeed(float(Below(3)));
    } else if (record.Monster()) {
      if (Below(3) == 0) {
        record.Monster()->MonsterTabId(Any({1, 2, 5, 8, 10, 21}));
        now += Format(", type {0}", record.Monster()->MonsterTabId());
      }
      record.Monster()->Status(Below(MonsterStat_Rest + 1));
      record.Monster()->State(fights ? EMGS_Battle : EMGS_Normal);
      now += Format(", {0}", record.Monster()->Status());
      record.Monster()->ShowHP(DMonsterHP::New());
      record.Monster()->Direction(Below(360));
      record.Monster()->EnemyObjId(Any({int64_t(0), MarchesTest::kMarch + 1}));
      // Out of four, so a monster always lacks some of its strength, and at state 0 all of it.
      record.Monster()->ShowHP()->AliveNum(state);
      record.Monster()->ShowHP()->TotalNum(4);
      record.Monster()->Gve(DMonsterGVE::New());
      record.Monster()->MapCity(DMonsterMapCity::New());
      record.Monster()->Gve()->OwnerAllianceId(alliance);
      record.Monster()->Gve()->OwnerAllianceNick(nick);
      record.Monster()->MapCity()->MarchCnt(state);
      record.Monster()->MapCity()->NextRestoreTime(end);
    } else if (record.AllianceBuilding()) {
      auto& building = *record.AllianceBuilding();
      // Only the four rows from kOre on are exchanged for each other. A building with a lower row
      // keeps it for the whole history.
      if (building.BuildId() >= AllianceRecords::kOre && Below(3) == 0) {
        building.BuildId(AllianceRecords::kOre + Below(4));
        now += Format(", row {0}", building.BuildId());
      }
      building.State(AllianceBuildingState(state));
      building.PlayerNum(state % 3);
      building.Fire(Maybe());
      building.Battle(fights);
      building.Hp(10 + Below(90));
      building.AlncSimple()->AllianceId(alliance);
      building.AlncSimple()->Nike(nick);
      building.ExpiredTime(end);
      building.PlayerNum(Below(3));
      building.MapCityKernel(Maybe());
      building.AlncSimple()->Banner(Any(kBanners));
      now += Format(", fire {0}, hp {1}, {2} gather, kernel {3}, banner {4}", building.Fire(), building.Hp(), building.PlayerNum(),
                    building.MapCityKernel(), building.AlncSimple()->Banner());
    } else if (record.AllianceTrap()) {
      auto& trap = *record.AllianceTrap();
      trap.State(1 + state % 2);
      trap.AllianceId(alliance);
      trap.AllianceNick(nick);
      trap.StateEndTime(end);
      trap.AttackAction(fights);
    } else if (record.Bounty()) {
      auto& bounty = *record.Bounty();
      // Only state 0 has no such time; the others share the end with EndTime.
      bounty.ProBar(state ? end : 0);
      bounty.Name(name);
      bounty.CastleLv(state);
      bounty.CastleState(Below(3));
      bounty.EndTime(end);
      bounty.Banner(Any({"", "1|2|3"}));
      now += Format(", castle {0}", bounty.CastleState());
    } else if (record.FamousCityFlag()) {
      auto& flag = *record.FamousCityFlag();
      flag.State(state % 3);
      flag.AllianceId(alliance);
      flag.AllianceNick(nick);
      flag.EndTime(end);
      flag.AllianceIcon(Any({"", "1|2|3"}));
    } else if (record.WormTower()) {
      record.WormTower()->ActId(1 + state % 2);
      record.WormTower()->AllianceId(alliance);
      record.WormTower()->AllianceNick(nick);
      record.WormTower()->NextMarchSec(end);
    } else if (record.WormVortex()) {
      record.WormVortex()->ActId(1 + state % 2);
      record.WormVortex()->AllianceId(alliance);
    } else if (record.ArsenalCity()) {
      record.ArsenalCity()->State(state);
      record.ArsenalCity()->StateEndTime(end);
      record.ArsenalCity()->AllianceId(alliance);
      record.ArsenalCity()->AllianceNick(nick);
      record.ArsenalCity()->OccupyFirstAllianceId(Any({int64_t(0), alliance}));
    } else if (record.InstanceDrop()) {
      record.InstanceDrop()->DropCnt(10 * state);
    } else if (record.FamousCity()) {
      auto& city = *record.FamousCity();
      city.State(state);
      city.SubState(Below(9));
      city.StateEndTime(end);
      city.SubStateEndTime(end);
      city.OccupyId(alliance);
      city.OccupyNick(nick);
      city.OccupyName(nick);
      // Either nobody controls the city or the same alliance that occupies it. The nickname is
      // sent in both cases.
      city.ControlId(Any({int64_t(0), alliance}));
      city.ControlNick(nick);
      city.OpenProtect(Maybe());
      city.ColorId(Below(4));
      now += Format(", phase {0}", city.SubState());
    } else if (record.RoyalCity()) {
      auto& city = *record.RoyalCity();
      city.State(state);
      city.SubState(Below(4));
      city.StateEndTime(end);
      city.SubStateEndTime(end);
      city.ControlAllianceId(alliance);
      city.ControlAllianceNick(nick);
      city.OccupyAllianceId(Any({int64_t(0), alliance}));
      city.OccupyAllianceNick(nick);
      city.ColorId(Below(4));
      city.ControlServerId(1 + Below(2));
      city.OccupyServerId(1 + Below(2));
      now += Format(", phase {0}", city.SubState());
    } else if (record.RoyalCityTower()) {
      auto& tower = *record.RoyalCityTower();
      tower.State(state);
      tower.SubState(Below(4));
      tower.StateEndTime(end);
      tower.SubStateEndTime(end);
      tower.ControlAllianceId(alliance);
      tower.ControlAllianceNick(nick);
      tower.ControlServerId(1 + Below(2));
      now += Format(", phase {0}", tower.SubState());
    }
    return now;
  }

  void EndLoads() {
    // Runs frames' worth of loading out at once, until all three counts of the loader are down to
    // zero.
    Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
  }
  // Once all is done that comes before drawing.
  void Watch() {
    // Checked in each drawn frame, also in those after a jump of the camera and in histories whose
    // models take their time.
    Complain(WrongPlate());
    // What loads slowly may come just as it has to go again.
    if (!loadsAtOnce_ || host::Clock::FrameCount() < jumped_ + 3) return sights_.Clear();
    const float distance = map->Active->currentKnow.ViewDist;
    // Counts how many limits the camera is beyond: past three of the six and short of the hiding
    // distance gives 3, one limit further gives 4. A change from the last frame means that widgets
    // may rightly come or go.
    int level = distance > ZoomProfiles::Default->BuildingLevelHideDis;
    for (int viewLod = 1; viewLod <= 6; ++viewLod) level += distance > Velkin::BigSceneFx::BigSceneUtils::GetViewLodDist(viewLod);
    if (std::exchange(level_, level) != level) sights_.Excuse();
    for (int64_t id : Ids()) {
      ObjectDataBase* obj = Find(id);
      const bool inView = IsInView(obj);
      // An object out of view is reported too, with no widgets, so that its absence isn't taken
      // for a gap in its record.
      Complain(sights_.See(id, inView, inView ? HeadsOf(*obj) : std::set<std::string>()));
    }
  }
  void Complain(const std::string& what) {
    // Only the first finding is kept, since what follows is often its consequence. It is also put
    // into the log at the moment it happens.
    if (blinks_.empty() && !what.empty()) {
      blinks_ = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }
  // On a map without objects.
  std::string InUse() {
    // Always measured from distance 30, as the number of nodes may depend on the view. distance_
    // is left alone and the camera goes back to it below.
    Zoom(30);
    // Six seconds, in which effects can end and timers run out before anything is counted.
    Frames(30, 0.2f);
    FinishLoads();
    Frames();
    Zoom(distance_);
    int handles = 0;
    // Tries each handle below 3000 and counts those that still lead to an object.
    for (int handle = 1; handle < 3000; ++handle) handles += VF::GetSafeObj(handle) != nullptr;
    return Format("{0} nodes, {1} handles, {2} effects, {3} timers, {4} widgets", NodeHelper::NodeCount(), handles,
                  Zarn::Effect::EffectMgr::Inst().PlayingCount(),
                  VlkGame::TimerMod::Functions().size() + TimerModPasueBack::Functions().size(), widgets.size());
  }

  // What there is to see once all has come to rest: a line for each object, and one for the marches' lines.
  std::vector<std::string> Picture() {
    // Ten seconds, then two more. A time that Alter set at most ten seconds ahead runs out within
    // them, and the second round shows what the server says after that. Those set 100,000 seconds
    // ahead don't end.
    for (int frames : {50, 10}) {
      // When a city's state ends, the server tells of the next.
      for (const auto& record : records_)
        if (record->FamousCity() || record->RoyalCity() || record->RoyalCityTower()) Renew(*record);
      Show(records_);
      Frames(frames, 0.2f);
      Zoom(distance_);  // a home that went late holds the camera back
    }
    FinishLoads();
    Frames(10, 0.2f);  // until a castle has sunk for its battle
    std::vector<std::string> picture;
    // An object that isn't there gets a line as well, reading "nothing", so that one that is
    // missing on one side is noticed.
    for (int64_t id : Ids()) picture.push_back(Format("{0}: {1}", id, Look(Find(id))));
    // Lines are listed by the name of their resource alone and sorted, because the handles differ
    // between the two maps.
    std::multiset<std::string> lines;
    for (int handle = 1; handle < 3000; ++handle)
      if (auto* line = VF::TryGetGameObject(handle);
          line && line->ActiveInHierarchy() && VF::GetResName(handle).starts_with("marchline_"))
        lines.insert(std::string(VF::GetResName(handle)));
    picture.push_back("lines:" + Listed(lines));
    return picture;
  }
  static bool IsInView(const ObjectDataBase* obj) {
    // Look and HeadsOf use the content without asking, so both depend on this test having come
    // first.
    return obj && obj->baseContent && obj->node && NodeHelper::IsVisible(obj->node);
  }
  static std::set<std::string> HeadsOf(const ObjectDataBase& obj) {
    std::set<std::string> heads;
    for (int type = 1; type < 500; ++type)
      if (type == int(EHeadUIType::CaveBubble)) continue;  // its time may run out at any moment
      else if (auto ui = ContentOf(&obj).BaseResProxy->UIProxy->Get3DHead(EHeadUIType(type))) {
        // Widgets that are hidden or show no graphic don't count here, as the watch is for what
        // the player sees. Look below does list them for the final picture.
        const std::string look = Look(*ui);
        if (look != "()" && look != "(hidden)") heads.insert(NameOf(EHeadUIType(type)) + look);
      }
    return heads;
  }
  std::string Look(ObjectDataBase* obj) {
    if (!IsInView(obj)) return "nothing";
    // One that fell in an open battle doesn't stand up again; the server is about to take it away.
    if (auto* monster = dynamic_cast<MapMonster*>(obj); monster && monster->IsInDeath()) return "dead";
    auto& content = ContentOf(obj);
    std::multiset<std::string> seen;
    // The widgets of the player's castle may still be listed under the id it had before
    // RenameOwnCastle, so both of its ids count.
    for (const auto& [id, type] : widgets)
      if (id == obj->id || (obj == MapCastle::MyCastle && (id == kPlayer || id == kOtherId))) seen.insert("widget-" + NameOf(type));
    for (int type = 1; type < 500; ++type)
      // That of a treasure goes with it, when it has been dug out.
      if (type == int(EHeadUIType::CaveBubble)) continue;
      else if (auto ui = content.BaseResProxy->UIProxy->Get3DHead(EHeadUIType(type)))
        seen.insert(NameOf(EHeadUIType(type)) + Look(*ui));
    if (content.MainGO()) {
      // Parts go by name and paint into a sorted list. The order in which they were made doesn't
      // matter, but how many there are of one name does.
      for (host::Transform* part : content.MainGO()->GetComponentsInChildren<host::Transform>())
        if (IsSeen(part, content.MainGO()->transform())) seen.insert(part->Name() + PaintOf(*part->gameObject()));
      const host::Vec3 place = content.MainGO()->transform()->Position();
      // From afar there is nothing that could sink.
      if (dynamic_cast<MapBuild*>(obj))
        seen.insert(Format("at {0} {1} {2}", std::round(place.x * 10) / 10, module.ViewLod > 2 ? 0 : std::round(place.y * 10) / 10,
                           std::round(place.z * 10) / 10));
    }
    // A building's is only a place for those who come to fight: once made, it stays.
    if (obj->ecsState == eObjECSState::Show && !dynamic_cast<MapBuildBattle*>(obj)) seen.insert("army-" + DoingOf(*obj));
    if (content.BaseResProxy->ColliderRingVisiable()) seen.insert("ring");
    if (obj->IsSelecting) seen.insert("selected");
    // The number is the state of the object's own state machine. If nothing at all is seen, it is
    // left out.
    return seen.empty() ? "nothing" : Format("state {0}:{1}", int(content.BaseFSM->CurrentStateType()), Listed(seen));
  }
  // Its soldiers, and what they were told last. A march that stops on its way walks on to the end of it.
  static std::string DoingOf(const ObjectDataBase& obj) {
    using namespace ECS::Zarn;
    const bool marches = obj.ObjType() == eMapObjType::March;
    std::string who, does, paint;
    auto colour = [](const host::Color& c) { return Format("#{0:F1},{1:F1},{2:F1}", c.r, c.g, c.b); };
    // Goes through the posted commands in order and lets each overwrite what the earlier ones
    // said, so the last one holds. A creation followed by a move and then by a move with isPause
    // ends as "halts", and another creation starts afresh.
    for (const auto& posted : CommandCenter::Inst().WaitingCommands()) {
      if (!posted || posted->ObjectID != obj.id) continue;
      if (auto* made = dynamic_cast<CmdArmyCreate*>(posted.get())) {
        who = Format("{0}x{1}", made->unitInfo ? made->unitInfo->unitId : 0, made->scale);
        does = "stands";
        for (const auto& unit : made->unitInfos) who += Format("+{0}", unit.unitInfo ? unit.unitInfo->unitId : 0);
        paint = colour(made->CampColor);
      }
      if (auto* camp = dynamic_cast<CmdArmyCampColor*>(posted.get())) paint = colour(camp->CampColor);
      if (dynamic_cast<CmdArmyNormal*>(posted.get()) || dynamic_cast<CmdArmyLeaveFight*>(posted.get())) does = "stands";
      if (auto* skill = dynamic_cast<CmdArmySkill*>(posted.get())) does = skill->skillId == "attack" ? "attacks" : "stands";
      if (auto* fight = dynamic_cast<CmdArmyFight*>(posted.get())) does = Format("fights {0}", fight->targetId);
      if (auto* walk = dynamic_cast<CmdArmyMove*>(posted.get())) does = walk->isPause ? "halts" : "walks";
      if (dynamic_cast<CmdArmyGluing*>(posted.get())) does = "clings";
    }
    // For a march only the troops and their colour are told.
    return marches ? who + paint : who + paint + ":" + does;
  }
  // What is written and painted on a widget.
  static std::string Look(const GameSceneUIBase& ui) {
    if (ui.State != E3DUIState::Showing || !ui.gameObject || !ui.gameObject->ActiveInHierarchy()) return "(hidden)";
    std::string look;
    for (auto* part : ui.gameObject->GetComponentsInChildren<host::Graphic>()) {
      auto* text = dynamic_cast<host::Text*>(part);
      auto* image = dynamic_cast<VkGUI::LazyLoadImage*>(part);
      std::string words = text ? text->text() : image ? image->SpriteName() : "";
      if (text && words.find(':') != words.npos) words.clear();  // a clock, which may have stopped
      look += "|" + part->Name() + "=" + words;
      // Only a graphic that isn't plain opaque white gets its colour written down. White at an
      // alpha of 128 adds up to 893, less than 1020, and becomes "#255,255,255,128".
      if (auto [r, g, b, a] = host::ToColor32(part->Color()); r + g + b + a < 4 * 255)
        look += Format("#{0},{1},{2},{3}", r, g, b, a);
    }
    return "(" + look + ")";
  }
  static std::string PaintOf(const host::GameObject& part) {
    auto* renderer = part.GetComponent<host::Renderer>();
    auto* material = renderer ? renderer->SharedMaterial() : nullptr;
    // A renderer that has a list of materials but no shared one is marked as bare, so a lost
    // material shows up as a difference. A part without a renderer adds nothing.
    if (!material) return renderer && !renderer->SharedMaterials().empty() ? "(bare)" : "";
    const host::Color banner = material->GetColor("_BannerColor");
    // Notes whether the part is see-through and which of the two entries in kBanners it carries.
    return Format("{0}{1}{2}", material->GetColor("_BaseColor").a < 1 ? "(faded)" : "", banner.b > 0 ? "(blue)" : "",
                  banner.g > 0 ? "(green)" : "");
  }
  static bool IsSeen(host::Transform* part, host::Transform* root) {
    // These only hold others, and are made when they are first needed; the last is a glitter that ends by itself.
    for (std::string_view passed :
         {"CollapsibleRoot", "OuterMainBuilding", "MapObject", "GameObject", "Eff_dashijie_baoxiangshanguang(Clone)"})
      if (part->Name() == passed) return false;
    if (part == root || !part->gameObject()->ActiveInHierarchy()) return false;
    // A part counts as hidden if its own renderer or that of a parent below the root is switched
    // off. Parts without a renderer don't decide anything.
    for (; part && part != root; part = part->Parent())
      if (auto* renderer = part->GetComponent<host::Renderer>(); renderer && !renderer->Enabled()) return false;
    return true;
  }
  static std::string Listed(const std::multiset<std::string>& names) {
    std::string list;
    for (const auto& name : names) list += " " + name;
    return list;
  }

  const int seed_;
  const Held<MapObject> line_ = MarchesTest::Line();  // that of the first march
  // The state of the world as the server has it; all messages are made from these. The first three
  // keep their places, as AddMarches and TellLine use them by index.
  Records records_, favourites_;
  std::map<std::pair<bool, int64_t>, Held<MapMarkerMsg>> marks_;  // by whose they are
  bool inTrial_ = false, drags_ = false, opened_ = false;
  float distance_ = 30;
  // For each of these 0 means that there is none.
  int64_t pointHolder_ = 0, aimed_ = 0, leader_ = 0, enemy_ = 0;
  // The castles that the client believes to be in its alliance, and not those that are. TellMember
  // needs the difference.
  std::set<int64_t> members_;
  std::set<std::pair<int64_t, EHeadUIType>> talkers_;
  std::map<int, bool> iconsOff_;  // by layer
  Sights sights_;
  // Drawn once for each history. If false, models come in their own time and Watch only checks the
  // places of the widgets, not their blinking.
  const bool loadsAtOnce_ = Maybe();
  // The count of limits that the camera was beyond in the last frame watched, and the frame in
  // which it was last moved at one go.
  int level_ = 0, jumped_ = 0;
  std::string blinks_;
};

}  // namespace

int main(int count, char** words) { return PlayHistories<History>(count, words, kLength); }
