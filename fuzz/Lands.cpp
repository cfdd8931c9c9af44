// Whose land is it? Alliances win and lose cities, raise and burn their own buildings, and change their banners, while the player
// looks from near and far, selects and places things, and goes to other maps or begins anew. In every frame each city's land must
// have its holder's colour on the one overlay that suits the distance, every part of a city or building may be there only once, and
// none may blink. In the end all must look as on a fresh map. fuzz/play starts it.
#include <gmock/gmock.h>

#include "engine/core/AtRestart.h"
#include "engine/core/ClearMode.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "facade/Player.h"
#include "facade/Territory.h"
#include "fuzz/Plates.h"
#include "fuzz/Seeds.h"
#include "fuzz/Sights.h"
#include "fuzz/Spares.h"
#include "game/GameState.h"
#include "game/OpStateMain.h"
#include "host/base/Strings.h"
#include "host/draw/Picture.h"
#include "host/objects/Loop.h"
#include "messages/game/features.h"
#include "render/quality/QualityMod.h"
#include "resources/manager/StandardResourceManager.h"
#include "util/pools/AllObjectPool.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/territory/CelledRegionGroup.h"
#include "worldmap/objects/territory/TerritoryMod.h"
#include "worldmap/objects/territory/tiles/TileMap.h"
#include "worldmap/objects/testing/AllianceRecords.h"
#include "worldmap/objects/testing/CityTables.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace {

using namespace SlgGame;
using namespace Message;
using host::GameObject, host::Vec3;
using Velkin::BigSceneFx::BigSceneUtils, Velkin::BigSceneFx::NodeHelper, Velkin::BigSceneFx::ViewDistWatcher;

constexpr int kLength = 40;
constexpr float kZooms[] = {20, 30, 50, 100, 140, 160, 200, 405};
constexpr int32_t kTowns[] = {CityTables::kTown, 11, 12, 13};
constexpr int64_t kAlliances[] = {0, 5, AllianceRecords::kAlliance};
constexpr const char* kOverlays[] = {"HMapRegionMesh", "HLodMapRegionMesh", "HMapMiniMap"};

constexpr const char* kOwnRows = R"({
    "FamousCity_Main": [
      {"id": 11, "Name": "town", "Areaid": 5, "Level": 1, "CityModel": 1, "BuildingArea": [4, 4], "RavagesofWar": [10], "RealCityPos": [53000, 50000]},
      {"id": 12, "Name": "town", "Areaid": 5, "Level": 1, "CityModel": 1, "BuildingArea": [4, 4], "RavagesofWar": [10], "RealCityPos": [46000, 50500]},
      {"id": 13, "Name": "town", "Areaid": 5, "Level": 1, "CityModel": 1, "BuildingArea": [4, 4], "RavagesofWar": [10], "RealCityPos": [50000, 55000]}],
    "Map_Color": [{"id": 1, "ColorCode": "#ff0000", "BoundaryColorCode": "#800000"}, {"id": 2, "ColorCode": "#00ff00", "BoundaryColorCode": "#008000"},
                  {"id": 3, "ColorCode": "#0000ff", "BoundaryColorCode": "#000080"}],
    "Alliance_Flag": [{"id": 1001, "UnionFlagLevel": 1, "Res1": "round.png", "Res2": "rim.png"}, {"id": 1002, "UnionFlagLevel": 1, "Res1": "forked.png", "Res2": "edge.png"},
                      {"id": 2001, "UnionFlagLevel": 2, "Res1": "star.png"}, {"id": 2002, "UnionFlagLevel": 2, "Res1": "crown.png"}],
    "MapPos_AllianceResource": [{"id": 2300002, "ModelID": 1, "ResourcesType": 1, "Position": [490, 105, 500]}],
    "Common_Params": [
      {"id": 1006, "ParameterName": "RoyalCityProtectEffectScale", "ParameterValue": "2"},
      {"id": 1007, "ParameterName": "RoyalTowerProtectEffectScale", "ParameterValue": "2"},
      {"id": 1001, "ParameterName": "RoyalCityProtectEffect", "ParameterValue": "Shield.prefab"},
      {"id": 1002, "ParameterName": "RoyalTowerProtectEffect", "ParameterValue": "GoldShield.prefab"},
      {"id": 1003, "ParameterName": "BurnEffect_low", "ParameterValue": "Fire.prefab"},
      {"id": 1004, "ParameterName": "BeAttackedEffect_low", "ParameterValue": "Boom.prefab"},
      {"id": 1005, "ParameterName": "AllianceColorSchedule", "ParameterValue": "ff0000#00ff00#0000ff"}]})";

struct History : PlatesRig, host::Tracked, RandomHistory {
  explicit History(int seed) : PlatesRig(Models()), RandomHistory(seed), seed_(seed) {
    for (const char* rows : {EventKinds::kRows, CityTables::kRows, AllianceRecords::kRows, kOwnRows}) Rows(rows);
    Facade::Download::AssetExist = [](const std::string&) { return true; };
    Facade::Territory::GetLastActivityId = [this] { return activity_; };
    ObjectsRig::Run(TerritoryMod::Inst());
    Facade::Territory::SetCityColorAndState += {this, &History::TakeColour};
    (QualityMod::Inst().qualityConfig = Make<QualityConfig>())->qualityInfos.resize(4);
    QualityMod::Inst().Level(QualityLevel::High);
    player.AllianceId = AllianceRecords::kAlliance;
    for (int32_t row : kTowns) AddCity(row)->FamousCity(MapObjectFamousCity::New());
    AddCity(CityTables::kCentre)->RoyalCity(MapObjectRoyalCity::New());
    AddCity(CityTables::kTower)->RoyalCityTower(MapObjectRoyalCityTower::New());
    for (int i = 0; i < 3; ++i) {
      records_.push_back(AllianceRecords::Building(AllianceRecords::kFlag, AllianceRecords::kBuilding + i));
      records_.back()->ObjHeader()->Pos(MapUtils::ClientPosToMsgMapPos(kStart + Vec3(15 * i - 20, 0, 12)));
    }
    records_.push_back(AllianceRecords::Building(AllianceRecords::kFortress, AllianceRecords::kBuilding + 3));
    records_.push_back(AllianceRecords::Building(AllianceRecords::kFood, AllianceRecords::kBuilding + 4));
    records_.push_back(EventKinds::Flag());
    for (const auto& record : records_) Alter(*record);
    for (int& favourite : favourites_) favourite = Below(int(records_.size()));
    map->UnloadBigScene();
    Frames(2);
    unused_ = Roots();
    log.Take();
    NextMap();
    BeginLands();
    FinishLoads();
  }
  ~History() override {
    Facade::Territory::SetCityColorAndState -= {this, &History::TakeColour};
    QualityMod::Inst() = QualityMod();
    player.AllianceId = 0;
    Facade::Territory::GetLastActivityId = nullptr;
    Facade::Download::AssetExist = nullptr;
  }

  std::string Play(const std::vector<bool>& steps) {
    host::Loop::Early() += {this, &History::EndLoads};
    host::Loop::Draw() += {this, &History::Watch};
    Show(records_);
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) {
        sights_.Excuse();
        Take();
        Frames(Below(10));
      }
    loadsAtOnce_ = true;
    sights_.Excuse();
    for (int64_t id : Ids()) {
      TellObject(id, [](auto& bus) {
        bus.Notify_Select(false, true);
        bus.Notify_MarchTargetExit(0, false);
        bus.Notify_SCDoActionEvent(8);
      });
      for (int64_t alliance : kAlliances) TellObject(id, [&](auto& bus) { bus.Notify_AllianceFlagSelect(false, alliance); });
    }
    Operate(eOpState::None);
    Frames(30);
    if (!viewsAll_) Show(records_);
    const auto shown = Picture();
    std::string wrong = wrong_;
    const Vec3 place = map->Active->currentKnow.ViewPos;
    NextMap();
    DropSpares();
    Control().ResetPos(place, distance_);
    Show(records_);
    const auto fresh = Picture();
    for (size_t i = 0; i < fresh.size(); ++i)
      if (shown[i] != fresh[i]) wrong += "  shown " + shown[i] + "\n  fresh " + fresh[i] + "\n";
    map->UnloadBigScene();
    Frames(60, 0.1f);
    host::Loop::Early() -= {this, &History::EndLoads};
    host::Loop::Draw() -= {this, &History::Watch};
    for (const auto& [name, count] : Roots())
      if (count > unused_[name]) wrong += Format("  {0} {1} outlive their map, not {2}\n", count, name, unused_[name]);
    std::string logged = log.Take();
    // There is nothing to set.
    for (const char* line : {"FindRendererFeature: MapOutline not exist\n",
                             "[Scene.SetQuality] there is no profile BigSceneQualityProfiles_Low.asset\n",
                             "[Scene.SetQuality] there is no profile BigSceneQualityProfiles_High.asset\n"})
      logged = host::ReplaceAll(logged, line, "");
    return logged.empty() ? wrong : wrong + "  logged " + logged + "\n";
  }

 private:
  static Files Models() {
    Files files = CityTables::Files();
    for (auto& [name, content] : files)
      if (name == "c/City.prefab") content.insert(1, R"("tag": "ChangeColor", )");
    for (const Files& more : {AllianceRecords::Files(), EventKinds::Files()}) files.insert(files.end(), more.begin(), more.end());
    // Its flag has a cloth.
    std::erase_if(files, [](const auto& file) { return file.first.ends_with("Post.prefab"); });
    files.push_back({"alliance/Post.prefab",
                     R"({"tag": "ChangeColor", "components": {"MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]},
        "SlgGame.MapModelSetting": {"MeshRenderer": ""}}, "children": [{"name": "effect"}, {"name": "flag", "children": [
        {"name": "Cloth", "components": {"MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]}}}]}]})"});
    std::string bindings, lands;
    for (int32_t row : kTowns) {
      const char* comma = bindings.empty() ? "" : ", ";
      bindings += Format(R"({0}{{"key": "{1}", "renderer": "{1}"}})", comma, row);
      lands += Format(R"({0}{{"name": "{1}", "components": {{"MeshRenderer": {{}}}}}})", comma, row);
    }
    for (std::string name : kOverlays)
      files.push_back({"lands/" + name + ".prefab",
                       R"({"components": {"MiniMapBinding": {"Bindings": [)" + bindings + R"(]}}, "children": [)" + lands + "]}"});
    files.push_back({"lands/SpriteDefaultMat.mat", R"({"shader": "unlit"})"});
    const auto png = host::Picture(1, 1).Png();
    for (std::string name : {"miniMap_mask1", "miniMap_mask2", "miniMap_mask3", "Alliance_default", "Eff_round", "Eff_rim",
                             "Eff_forked", "Eff_edge", "Eff_star", "Eff_crown"})
      files.push_back({"lands/" + name + ".png", std::string(png.begin(), png.end())});
    return files;
  }
  MapObject* AddCity(int32_t row) { return records_.emplace_back(Record(MapCityMgr::ConfigIdToObjId(row))).get(); }

  static int64_t IdOf(const Held<MapObject>& record) { return MapObjMgrMod::IdOf(record.get()); }
  std::vector<int64_t> Ids() const {
    std::vector<int64_t> ids{CityTables::kPoint};
    for (const auto& record : records_) ids.push_back(MapObjMgrMod::IdOf(record.get()));
    return ids;
  }
  template <class Notify>
  void TellObject(int64_t id, Notify notify) {
    if (ObjectDataBase* obj = registry.GetObject(id)) notify(obj->EventHandler());
  }

  void Take() {
    // Most of what happens, happens to a few.
    const auto& record = records_[size_t(Below(4) ? favourites_[Below(2)] : Below(int(records_.size())))];
    using Move = Chance<History, const Held<MapObject>&>;
    static constexpr Move kMoves[] = {
        {2, &History::Select},
        {1, &History::Deselect},
        {1, &History::Delete},
        {2, &History::ViewAllOrNone},
        {1, &History::ChangeZoom},
        {4, &History::Glide},
        {1, &History::Wait},
        {1, &History::ChangeAlliance},
        {1, &History::OperateAny},
        {1, &History::ChangeLoads},
        {1, &History::ChangeQuality},
        {1, &History::ShowOrHideLands},
        {1, &History::ChangeActivity},
        {1, &History::Reconnect},
        {1, &History::GoToNextMap},
        {1, &History::Restart},
        {1, &History::GoHome},
        {2, &History::ShowBuildingsLand},
        {1, &History::Aim},
        {2, &History::ViewSome},
        {1, &History::Stutter},
        {1, &History::GiveTask},
        {1, &History::LogInAnew},
        {3, &History::BeginOrEndBattle},
        {1, &History::GoToServer},
        {3, &History::TakeGround},
        {1, &History::TellTime},
        {1, &History::ChangeLanguage},
        {1, &History::ResizeWindow},
        {7, &History::AlterRecord},
    };
    Draw(kMoves).Take(*this, record);
  }
  void Select(const Held<MapObject>& record) {
    Tell("select {0}", IdOf(record));
    TellObject(IdOf(record), [](auto& bus) { bus.Notify_Select(true, true); });
  }
  void Deselect(const Held<MapObject>& record) {
    Tell("deselect {0}", IdOf(record));
    TellObject(IdOf(record), [](auto& bus) { bus.Notify_Select(false, true); });
  }
  void Delete(const Held<MapObject>& record) {
    Tell("delete {0}", IdOf(record));
    Change(record, eSMOCT_Del);
    viewsAll_ = false;
  }
  void ViewAllOrNone() {
    const bool all = Below(4);
    Tell(all ? "view all" : "view none");
    Show(all ? records_ : Records{});
    viewsAll_ = all;
  }
  void ChangeZoom() {
    Tell("zoom {0}", distance_ = Any(kZooms));
    Zoom(distance_);
  }
  void Wait() {
    const int frames = Below(60);
    Tell("wait {0} frames", frames);
    Frames(frames);
  }
  void ChangeAlliance() {
    player.AllianceId = Any(kAlliances);
    Tell("alliance {0}", player.AllianceId);
    player.AllianceId ? Facade::Player::OnAllianceJoin() : Facade::Player::OnAllianceOut();
    Facade::Territory::AlncInfoChgRefreshCityFlag();
  }
  void OperateAny() {
    const eOpState state = Any({eOpState::None, eOpState::MoveCity, eOpState::AllianceBuilding, eOpState::CommonBuilding});
    Tell("operate {0}", int(state));
    Operate(state);
  }
  void ChangeLoads() {
    loadsAtOnce_ = !loadsAtOnce_;
    Tell(loadsAtOnce_ ? "loads are fast" : "loads are slow");
  }
  void ChangeQuality() {
    if (staysHere_) return;
    const auto level = Any({QualityLevel::Low, QualityLevel::High});
    rebuilt_ = true;  // what stands keeps the places of the old one
    Tell("quality {0}", int(level));
    QualityMod::Inst().Level(level);
  }
  void ShowOrHideLands() {
    showsLands_ = !showsLands_;
    mini_ = false;
    Tell(showsLands_ ? "show the lands" : "hide the lands");
    Facade::Territory::SetMapCityRegionVisible(showsLands_);
  }
  void ChangeActivity() {
    activity_ = Below(2);
    Tell("activity {0}", activity_);
    Facade::Territory::ActivityChangeRefreshCityEffect(activity_);
  }
  void Reconnect() {
    Tell("reconnect");
    module.Clear(ClearMode::ForReconnect);
    Show(records_);
  }
  void GoToNextMap() {
    Tell("next map");
    NextMap();
    Show(records_);
  }
  void GoHome() {
    const int frames = Below(20);
    if (distance_ > 50) return;
    Tell("at home for {0} frames", frames);
    GameState::HomeState(EHomeState::InHome);
    Frames(frames);
    sights_.Excuse();
    GameState::HomeState(EHomeState::OutHome);
  }
  void ShowBuildingsLand() {
    const bool show = Maybe();
    const int64_t alliance = Any(kAlliances);
    Tell(show ? "show the buildings' land of {0}" : "hide the buildings' land of {0}", alliance);
    for (int64_t other : Ids()) TellObject(other, [&](auto& bus) { bus.Notify_AllianceFlagSelect(show, alliance); });
  }
  void Aim(const Held<MapObject>& record) {
    const bool lets = Maybe(), sends = Maybe();
    Tell(lets ? sends ? "send a march to {0}" : "let go of {0}" : "aim at {0}", IdOf(record));
    TellObject(IdOf(record), [&](auto& bus) { lets ? bus.Notify_MarchTargetExit(0, sends) : bus.Notify_MarchTargetEnter(0, 1); });
  }
  void ViewSome() {
    Records some;
    std::string ids;
    for (const auto& one : records_)
      if (Maybe()) {
        some.push_back(one);
        ids += Format(" {0}", MapObjMgrMod::IdOf(one.get()));
      }
    Tell("view{0}", ids);
    View(some);
    viewsAll_ = false;
  }
  void Stutter() {
    Tell("stutter");
    Frames(4, 0.4f);
  }
  void GiveTask(const Held<MapObject>& record) {
    Tell("the task is at {0}", IdOf(record));
    TellObject(IdOf(record), [&](auto& bus) { bus.Notify_SCDoActionEvent(Maybe() ? 4 : 8); });
  }
  void LogInAnew() {
    Tell("log in anew");
    LogIn();
  }
  void BeginOrEndBattle(const Held<MapObject>& record) {
    if (!record->AllianceBuilding()) return;
    wars_[IdOf(record)] = !wars_[IdOf(record)];
    Tell(wars_[IdOf(record)] ? "battle at {0}" : "peace at {0}", IdOf(record));
    TellWar(*record);
  }
  void GoToServer() {
    if (staysHere_) return;
    ViewServer();
  }
  void TellTime() {
    Tell("the time is told");
    Facade::Game::OnSyncServerTime();
  }
  void ChangeLanguage() {
    Speak(!SpeaksGerman());
    Tell(SpeaksGerman() ? "speak German" : "speak English");
  }
  void ResizeWindow() {
    const auto [width, height] = Any({std::pair(kWidth, kHeight), {1600, 600}, {600, 800}});
    Tell("window {0} x {1}", width, height);
    TurnWindow(width, height);
  }
  void AlterRecord(const Held<MapObject>& record) {
    Tell("change {0}: {1}", IdOf(record), Alter(*record));
    Change(record);
  }
  // An alliance wins a piece of ground, or loses one. Both ways to draw its border must go around all that it has.
  void TakeGround() {
    constexpr int kSide = 24;
    const int id = Below(8);
    const GeoLib::CelledRegion piece{id, 1 + Below(14), 1 + Below(14), 1 + Below(8), 1 + Below(8)};
    const bool loses = ground_.RemoveRegion(id);
    if (!loses) ground_.AddRegion(piece);
    Tell(loses ? "lose the ground {0}" : "win the ground {0}", loses ? ToText(id) : piece.ToString());
    std::vector<uint8_t> outside;
    std::multiset<std::pair<int, int>> corners, cells, tiles, squares;
    auto owns = [&](int x, int z) { return ground_.ContainsCell(x, z); };
    for (int x = 0; x < kSide; ++x)
      for (int z = 0; z < kSide; ++z) {
        outside.push_back(!owns(x, z));
        const int four = owns(x, z) + owns(x + 1, z) + owns(x, z + 1) + owns(x + 1, z + 1);
        if (four % 4) corners.insert({x + 1, z + 1});
        bool inner = true;
        for (int i = 0; i < 9; ++i) inner &= owns(x + i % 3 - 1, z + i / 3 - 1);
        if (owns(x, z) && !inner) cells.insert({x, z});
      }
    if (!border_) border_ = std::make_unique<VkTileMap3D::TileMap>(outside, 1, Vec3(0), kSide, kSide);
    border_->SetBitMap(outside);
    border_->DrawPartCount = 0;
    border_->AddDrawPart(0, 0, kSide + 2, kSide + 2);
    for (const host::Mat4& tile : border_->partMatrix4x4) tiles.insert({int(tile[3].x), int(tile[3].z)});
    const auto corner = ground_.CreateMesh()->GenerateEdgeMesh(true)->Vertices();
    for (size_t i = 0; i < corner.size(); i += 4) squares.insert({int(corner[i].x), int(corner[i].z)});
    if (tiles != corners) Complain(Format("the border has {0} tiles, not {1}", tiles.size(), corners.size()));
    if (squares != cells) Complain(Format("the border has {0} squares, not {1}", squares.size(), cells.size()));
  }
  // It comes without the building's own part.
  void TellWar(const MapObject& building) {
    const int64_t id = MapObjMgrMod::IdOf(&building);
    auto record = Record(id);
    auto &header = *record->ObjHeader(), &own = *building.ObjHeader();
    header.SimpleMapObj(own.SimpleMapObj());
    header.Pos(own.Pos());
    header.ServerId(own.ServerId());
    header.BatState(wars_[id]);
    header.ExpandBatGround(true);
    Change(record);
  }
  // The player zooms and drags.
  void Glide() {
    constexpr auto kEvenly = Velkin::BigSceneFx::Interpolation::Method::Linear;
    const float from = std::exchange(distance_, Any(kZooms)), seconds = float(1 + Below(20)) / 10;
    const Vec3 aside(float(Below(3) ? 0 : Below(100) - 50), 0, float(Below(3) ? 0 : Below(100) - 50));
    Tell("glide from {0} to {1} in {2} s, {3}, {4} aside", from, distance_, seconds, aside.x, aside.z);
    auto& orders = Part<Velkin::BigSceneFx::CameraControlCommandQueueComponent>();
    orders.Push_Zooming(distance_, seconds, -1, kEvenly);
    orders.Push_MoveView_Parallel(kStart + aside, seconds, -1, kEvenly);
    orders.Execute(Velkin::BigSceneFx::CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
    Frames(int(seconds * 20) + 5);
  }
  void Operate(eOpState state) {
    OpStateMain::CurrentState = state;
    for (int64_t id : Ids()) TellObject(id, [](auto& bus) { bus.Notify_OpStateChanged(); });
  }
  void NextMap() {
    map->UnloadBigScene();
    sights_.Clear();
    above_ = -1;
    Enter();
    Zoom(distance_);
  }
  // The hot-update half's part.
  void BeginLands() {
    Facade::Game::GameConfigInitComplete();
    Facade::Game::EnterOrOutHome(true);
    begun_ = true;
  }
  // The cities there are others, with new ids.
  void ViewServer() {
    const int32_t server = Any({1, 2, 3});
    Tell("view the server {0}", server);
    player.WatchServerID(server);
    registry.Clear(ClearMode::CrossServer);
    MapCityMgr::Inst().CrossServerSynCityID();
    NameCities();
    renamed_ = true;  // their widgets are noted under the old names
    for (const auto& record : records_) Tell("  {0} is {1}", MapObjMgrMod::IdOf(record.get()), Alter(*record));
    sights_.Clear();
    Show(records_);
    viewsAll_ = true;
  }
  void NameCities() {
    for (const auto& record : records_) {
      auto& header = *record->ObjHeader();
      header.ServerId(player.CurrentServerID());
      header.SimpleMapObj()->Version(header.SimpleMapObj()->Version() + 1);
      if (record->FamousCity() || record->RoyalCity() || record->RoyalCityTower())
        header.SimpleMapObj()->ObjId(MapCityMgr::ConfigIdToObjId(MapCityMgr::ObjIdToConfigId(header.SimpleMapObj()->ObjId())));
    }
  }
  void LogIn() {
    map->UnloadBigScene();
    for (auto* running : modules_) running->Clear(ClearMode::ForLogin);
    BeginAnew();
  }
  void Restart() {
    Tell("restart");
    for (auto* running : modules_) running->Dispose();
    map->UnloadBigScene();
    Utils::AllObjectPool::Clear();
    Frames(2);
    VlkGame::AtRestart::RenewAll();
    GameState::EnterState(GameState::NORMAL);
    GameState::HomeState(EHomeState::OutHome);
    for (auto* running : modules_) running->Start();
    BeginAnew();
  }
  void BeginAnew() {
    player.PlayerId = kPlayer;
    player.DestServerId = 1;
    player.MapConfID = "1";
    player.AllianceId = AllianceRecords::kAlliance;
    NameCities();
    told_.clear();
    showsLands_ = true;
    mini_ = begun_ = false;
    NextMap();
    BeginLands();
    Show(records_);
  }

  // Tells what it is now.
  std::string Alter(MapObject& record) {
    const int state = Below(4), colour = Below(4);
    // A building of an alliance has one.
    const int64_t alliance = kAlliances[record.AllianceBuilding() ? 1 + Below(2) : Below(3)];
    const std::string nick = alliance ? Format("A{0}", alliance) : "";
    const std::string banner = alliance == 5 ? "1001#2001#0" : alliance ? "1002#2002#1" : "";
    const bool fights = Below(3) == 0;
    record.ObjHeader()->BatState(fights);
    record.ObjHeader()->ExpandBatGround(Maybe());
    record.ObjHeader()->GoingAttackMarhcNum(Below(3));
    record.ObjHeader()->GoingPlayerIdList({kPlayer});
    std::string now = Format("state {0}, alliance {1}{2}", state, alliance, fights ? ", fights" : "");
    if (record.FamousCity()) {
      record.FamousCity(MapObjectFamousCity::New());
      auto& city = *record.FamousCity();
      city.State(state);
      city.SubState(Below(9));
      city.ControlId(alliance);
      city.OccupyId(alliance);
      city.OccupyNick(nick);
      if (colour) {
        city.ColorId(colour);
        city.LineId(Below(4));
      }
      now += Format(", phase {0}, colour {1}, line {2}", city.SubState(), city.ColorId(), city.LineId());
    } else if (record.RoyalCity()) {
      auto& city = *record.RoyalCity();
      city.State(state);
      city.SubState(Below(4));
      city.ControlAllianceId(alliance);
      city.ControlAllianceNick(nick);
      now += Format(", phase {0}", city.SubState());
    } else if (record.RoyalCityTower()) {
      auto& tower = *record.RoyalCityTower();
      tower.State(state);
      tower.SubState(Below(4));
      tower.ControlAllianceId(alliance);
      tower.ControlAllianceNick(nick);
      now += Format(", phase {0}", tower.SubState());
    } else if (record.AllianceBuilding()) {
      auto& building = *record.AllianceBuilding();
      if (building.BuildId() >= AllianceRecords::kOre) building.BuildId(AllianceRecords::kOre + Below(4));
      building.State(AllianceBuildingState(state));
      building.Fire(Maybe());
      building.Battle(fights);
      building.Hp(10 + Below(90));
      auto& owner = *building.AlncSimple();
      owner.AllianceId(alliance);
      owner.Nike(nick);
      owner.Banner(banner);
      now += Format(", fire {0}, hp {1}", building.Fire(), building.Hp());
    } else if (record.FamousCityFlag()) {
      auto& flag = *record.FamousCityFlag();
      flag.State(state % 3);
      flag.AllianceId(alliance);
      flag.AllianceNick(nick);
      flag.AllianceIcon(banner);
    }
    return now;
  }

  void EndLoads() {
    if (loadsAtOnce_) Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
  }
  void Complain(const std::string& what) {
    if (wrong_.empty() && !what.empty()) {
      wrong_ = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }

  // Once all is done that comes before drawing.
  void Watch() {
    WatchLands();
    WatchParts();
    Complain(WrongPlate());
  }
  // The lands as painted: each city's colour, and on the mini-map its border and its pattern too.
  void WatchLands() {
    std::string shows;
    std::set<std::string> there;
    for (host::Scene* scene : host::Scene::All())
      for (host::Transform* root : scene->Roots()) {
        const std::string name(root->Name().substr(0, root->Name().find('(')));
        if (!std::ranges::count(kOverlays, name)) continue;
        there.insert(name);
        if (root->gameObject()->ActiveSelf()) {
          shows += name;
          WatchColours(*root, name == kOverlays[2]);
        }
      }
    const float distance = ViewDistWatcher::Inst().CurrentViewDist();
    const int above = distance > TerritoryMod::ShowMinimapDistance;
    if (!begun_ || !map->Active || !there.contains(kOverlays[1])) return;
    if (std::exchange(above_, above) != above && showsLands_) mini_ = above;
    const bool far = distance > BigSceneUtils::GetViewLodDist(2);
    const std::string suits = !showsLands_                            ? ""
                              : mini_ && there.contains(kOverlays[2]) ? kOverlays[2]
                              : far || !there.contains(kOverlays[0])  ? kOverlays[1]
                                                                      : kOverlays[0];
    unsuited_ = shows == suits ? 0 : unsuited_ + 1;
    // The near mesh waits for a quiet moment, up to five seconds.
    if (unsuited_ > (shows == kOverlays[1] && suits == kOverlays[0] ? 100 : 2) || (shows.empty() && unsuited_))
      Complain(Format("the lands show as \"{0}\", not as \"{1}\", from {2}", shows, suits, distance));
  }
  void WatchColours(host::Transform& overlay, bool mini) {
    for (int32_t row : kTowns) {
      const auto told = told_.find(row);
      host::Color inner, outer;
      if (told != told_.end()) TerritoryMod::FromtMapColorIdGetColor(told->second.first, inner, outer);
      const auto* renderer = overlay.Find(ToText(row))->GetComponent<host::Renderer>();
      std::string right = LandOf(inner), now = LandOf(host::Color());
      if (!mini) {
        if (const auto* block = renderer->GetPropertyBlock()) now = LandOf(block->GetColor("_Color"));
      } else if (const auto* material = renderer->SharedMaterial(); material && told != told_.end()) {
        const int line = told->second.second;
        auto* mask = material->GetTexture("_MaskFlag");
        right += LandOf(outer) + (line > 0 ? Format("miniMap_mask{0}", line) : "");
        now = LandOf(material->GetColor("_InColor")) + LandOf(material->GetColor("_OutColor"));
        if (material->IsKeywordEnabled("_MASKENABLE_ON"))
          now += mask ? host::ReplaceAll(std::string(mask->Name()), ".png", "") : "no mask";
      }
      if (now != right) Complain(Format("the land of {0} shows as {1}, not as {2}, on {3}", row, now, right, overlay.Name()));
    }
  }
  static std::string LandOf(const host::Color& color) {
    auto [r, g, b, a] = host::ToColor32(color);
    return Format("<{0},{1},{2}>", r, g, b);
  }
  void TakeColour(int64_t id, int32_t colour, int32_t line) {
    const int32_t row = MapCityMgr::ObjIdToConfigId(id);
    if (colour >= 0 || told_.contains(row)) told_[row] = {colour, line};
  }
  void WatchParts() {
    if (!loadsAtOnce_) return sights_.Clear();
    const float distance = map->Active ? map->Active->currentKnow.ViewDist : 0;
    int level = 0;
    for (int viewLod = 1; viewLod <= 6; ++viewLod) level += distance > BigSceneUtils::GetViewLodDist(viewLod);
    if (std::exchange(level_, level) != level) sights_.Excuse();
    for (int64_t id : Ids()) {
      const ObjectDataBase* obj = registry.GetObject(id);
      const bool inView = IsInView(obj);
      const auto parts = inView ? PartsOf(*obj) : std::multiset<std::string>();
      std::set<std::string> looks;
      for (const auto& part : parts) {
        if (parts.count(part) > 1) Complain(Format("{0}: {1} shows {2} times", id, part, parts.count(part)));
        // What makes room for a battle does so half a second after it has begun.
        if (part != "Gate") looks.insert(host::ReplaceAll(host::ReplaceAll(part, "<faded>", ""), "<lit>", ""));
      }
      Complain(sights_.See(id, inView, looks));
    }
  }

  // What there is to see, but for the lands.
  static std::map<std::string, int> Roots() {
    std::map<std::string, int> roots;
    for (host::Scene* scene : host::Scene::All())
      for (host::Transform* root : scene->Roots()) {
        const std::string name(root->Name().substr(0, root->Name().find('(')));
        if (root->gameObject()->ActiveSelf() && !std::ranges::count(kOverlays, name) && name != "ResourcePoolRoot") ++roots[name];
      }
    return roots;
  }
  std::vector<std::string> Picture() {
    for (const auto& record : records_)
      if (record->AllianceBuilding()) TellWar(*record);
    Frames(50, 0.1f);
    FinishLoads();
    Frames(20, 0.1f);
    std::vector<std::string> picture;
    for (int64_t id : Ids()) {
      const ObjectDataBase* obj = registry.GetObject(id);
      std::string look = Format("{0}:", id);
      if (IsInView(obj))
        for (const auto& part : PartsOf(*obj, !rebuilt_ && module.ViewLod < 3)) look += " " + host::ReplaceAll(part, "_low", "");
      for (const auto& [owner, type] : widgets)
        if (owner == id && !renamed_) look += " widget-" + NameOf(type);
      picture.push_back(look);
    }
    return picture;
  }
  static bool IsInView(const ObjectDataBase* obj) {
    return obj && obj->baseContent && obj->node && NodeHelper::IsVisible(obj->node) && ContentOf(obj).MainGO();
  }
  static std::multiset<std::string> PartsOf(const ObjectDataBase& obj, bool placed = false) {
    std::multiset<std::string> parts;
    GameObject* object = ContentOf(&obj).MainGO();
    host::Transform* root = object->transform();
    for (host::Transform* part : object->GetComponentsInChildren<host::Transform>()) {
      if (part == root || !part->gameObject()->ActiveInHierarchy() || part->Name() == "GameObject") continue;
      if (part->Name().starts_with("ep_public_anniu_") && part->Name() != "ep_public_anniu_loop(Clone)") continue;  // they pass
      bool seen = true;
      for (host::Transform* at = part; at && at != root; at = at->Parent())
        if (auto* renderer = at->GetComponent<host::Renderer>(); renderer && !renderer->Enabled()) seen = false;
      if (!seen) continue;
      const Vec3 at = part->Position();
      parts.insert(std::string(part->Name()) + PaintOf(*part->gameObject()) +
                   (placed ? Format(" {0:F1} {1:F1} {2:F1} x{3:F1}", at.x, at.y, at.z, part->LossyScale().x) : ""));
    }
    return parts;
  }
  static std::string PaintOf(const GameObject& part) {
    auto* renderer = part.GetComponent<host::Renderer>();
    auto* material = renderer ? renderer->SharedMaterial() : nullptr;
    if (!material) return "";
    std::string paint = material->IsKeywordEnabled("_SURFACE_TYPE_TRANSPARENT") ? "<faded>" : "";
    if (const auto* block = renderer->GetPropertyBlock(); block && block->GetFloat("_Glow") > 0) paint += "<lit>";
    if (material->GetColor("_ChangeColor").a > 0 && part.Name() != "Cloth") {
      auto [r, g, b, a] = host::ToColor32(material->GetColor("_ChangeColor"));
      paint += Format("<in {0},{1},{2}>", r, g, b);
    }
    if (part.Name().find("FlagArea") != std::string_view::npos) {
      auto [r, g, b, a] = host::ToColor32(material->GetColor("_BaseColor"));
      paint += Format("<{0}: {1},{2},{3}>", material->Name(), r, g, b);
    }
    if (part.Name() == "Cloth") {
      for (const char* layer : {"_FrameTex", "_ShapeTex", "_PatternTex"}) {
        auto* texture = material->GetTexture(layer);
        paint += Format("<{0}>", texture ? texture->Name() : "");
      }
      auto [r, g, b, a] = host::ToColor32(material->GetColor("_BannerColor"));
      paint += Format("<{0},{1},{2}>", r, g, b);
    }
    return paint;
  }

  const int seed_;
  const bool staysHere_ = Maybe();  // with this server and quality, so that more can be compared
  Records records_;
  std::map<int32_t, std::pair<int32_t, int32_t>> told_;  // each city's colour and line, since the login
  int favourites_[2];
  std::map<int64_t, bool> wars_;  // whether the building is fought over
  Sights sights_;
  std::map<std::string, int> unused_;
  GeoLib::CelledRegionGroup ground_{std::make_shared<GeoLib::CellConfig>(1, GeoLib::CellTexCfg::Normal()), 0};
  std::unique_ptr<VkTileMap3D::TileMap> border_;
  float distance_ = 30;
  bool loadsAtOnce_ = true, showsLands_ = true, viewsAll_ = true;
  int32_t activity_ = 1;
  int level_ = 0, above_ = -1, unsuited_ = 0;
  bool begun_ = false, mini_ = false, renamed_ = false, rebuilt_ = false;
  std::string wrong_;
};

}  // namespace

int main(int count, char** words) { return PlayHistories<History>(count, words, kLength); }
