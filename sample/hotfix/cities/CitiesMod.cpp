/*
 * Runs the cities' side of the map between Begin and End: it answers territory queries, shows the
 * name of the area in view, and keeps the gate and the alliances' lands going each frame. When
 * holders have changed, Update hands the resource points over, but not before the area data is
 * unpacked, because a point finds its city through the area it lies in. An area's id serves as the
 * city's table id too.
 */
#include "sample/hotfix/cities/CitiesMod.h"

#include "config/tables/TableFamousCity_Main.h"
#include "engine/core/ClearMode.h"
#include "facade/Alliance.h"
#include "facade/Assets.h"
#include "facade/Territory.h"
#include "game/GameState.h"
#include "host/assets/TextAsset.h"
#include "localization/Lang.h"
#include "messages/game/basics.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/Trial.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameLabel.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/cities/models/MapModelMgr.h"
#include "worldmap/objects/cities/points/MapAlncRes.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/territory/TerritoryMod.h"
#include "worldmap/objects/territory/areas/AreaFile.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

using namespace VlkGame;
using Ostrel::MapTileManage;

namespace SlgGame::Hotfix {
namespace {

constexpr int32_t kLakeford = 1001, kGate = 1'690'001, kLandmark = 8109, kActivity = 1;
constexpr int64_t kPoints[] = {2'300'001, 2'300'002, 2'300'003};

void ReadAreas(const std::string& name, host::Object* asset) {
  auto* file = dynamic_cast<host::TextAsset*>(asset);
  // With an asset of another type nothing is unpacked, so AreaInView goes on giving 0 and no
  // points are handed over.
  if (!file) return;
  MapTileManage::Instance().mapTileData = Ostrel::AreaFile::Read(file->Bytes());
  MapTileManage::Instance().UnCompressData();
  SlgGame::Facade::Assets::ReleaseAsset(name);
}

// A city's record names its holder; his banner is that of his castles.
std::string BannerOf(int64_t alliance) {
  // The first castle found decides, and empty entries are passed over. An alliance with no castle
  // among the current objects gets an empty banner.
  const auto& all = MapObjMgrMod::Inst().AllMapObjs();
  for (int i = 0; i < all.IndexedListCount(); ++i)
    if (MapObjBase* object = all[i]; object && object->ObjType() == eMapObjType::Castle && object->AllianceId() == alliance)
      return object->GetAllianceInfo()->AllianceBanner();
  return "";
}

class AreaUI : public UILogicBase {
 public:
  // ShowArea polls the view, so it needs an Update each frame.
  AreaUI() { NeedUpdateByFrame = true; }

  void OnLanguageChanged() override {
    UILogicBase::OnLanguageChanged();
    // AreaInView gives 0 or more, so -1 matches no area and the name is set again in the new
    // language even if the view has not moved.
    shown_ = -1;
    ShowArea();
  }
  void Update() override {
    UILogicBase::Update();
    ShowArea();
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Plate", plate_);
    ui("Plate:Name", name_);
  }

 private:
  void ShowArea() {
    const int32_t area = CitiesMod::AreaInView();
    // The exchange stores the new area and gives the old one: going from 0 to 1001 shows the plate
    // and sets the name, staying at 1001 ends here, and going back to 0 hides the plate.
    if (area == std::exchange(shown_, area)) return;
    plate_->SetActive(area != 0);
    if (area) name_->SetLanguageParams("area_of", Lang::Get(TableMain::TableFamousCity_Main::Get(area)->Name));
  }

  int32_t shown_ = -1;
  Ptr<GameUIComponent> plate_;
  Ptr<GameLabel> name_;
};

}  // namespace

REGISTER_UI(CitiesMod::ScreenName, AreaUI);

CitiesMod& CitiesMod::Inst() {
  static CitiesMod inst;
  return inst;
}

// Begin and End both pass through this list, so whatever is hooked up here is also unhooked.
void CitiesMod::Wire(Wiring wire) {
  using namespace SlgGame::Facade;
  wire(Territory::GetCurActivityId, [] { return kActivity; });
  wire(Territory::GetLastActivityId, [] { return kActivity; });
  wire(Alliance::OnRoyalControlAllianceIDChange, [] { Territory::ActivityChangeRefreshCityEffect(true); });
  wire(Alliance::OnCityAllianceChange, {this, &CitiesMod::HolderChanged});
}

void CitiesMod::Begin() {
  if (std::exchange(playing_, true)) return;
  Wire({true});
  if (!MapTileManage::Instance().bUnCompressData)
    SlgGame::Facade::Assets::GetAsset("mapArea.bytes", &ReadAreas, SlgGame::Facade::Assets::Priority::HighPrior);
  VlkGame::Facade::UI::ShowUI(ScreenName);

  StrongholdMgrMod& strongholds = StrongholdMgrMod::Inst();
  // If the city is not there, gate_ stays empty and Update passes over it.
  if (MapCity* city = strongholds.FindCityBuildingByTabId(kLakeford)) gate_ = std::make_unique<Gate>(city, kGate);
  auto landmark = std::make_shared<MapModel>();
  const float place[] = {646, MapMod::Ground, 496}, turn[] = {0, 0, 0};
  if (landmark->InitData(1, kLandmark, place, turn)) strongholds.ModelMgr().Add(landmark);
}

void CitiesMod::End() {
  if (!std::exchange(playing_, false)) return;
  // Unhooked before the clearing below, so that events it may raise do not come back here.
  Wire({false});
  gate_.reset();
  lands_.clear();
  VlkGame::Facade::UI::HideUI(ScreenName);
  SlgGame::Facade::Territory::SetMapCityRegionVisible(false);
  TerritoryMod::Inst().Clear(ClearMode::ForLogin);
}

int32_t CitiesMod::AreaInView() {
  if (!MapMod::Inst().Stands() || Trial::Inst().Runs() || !MapTileManage::Instance().bUnCompressData) return 0;
  // The view may swing out beyond the edge.
  const host::Vec3 place = glm::clamp(MapMod::Engine().Active->currentKnow.ViewPos, 0.0f, 1399.0f);
  // A negative id becomes 0, which stands for no area.
  return std::max(MapTileManage::Instance().GetAreaIDByWorldPos(place), 0);
}

void CitiesMod::Update() {
  if (!playing_) return;
  // The order of the conditions matters: the flag is taken back only once the areas can be read.
  // The other way round, a change that came earlier would be lost.
  if (MapTileManage::Instance().bUnCompressData && std::exchange(holdersChanged_, false)) HandOverPoints();
  if (gate_) gate_->Update();
  for (auto& [point, land] : lands_) land->Update();
}

// Who holds a city holds the points in its land.
void CitiesMod::HandOverPoints() {
  StrongholdMgrMod& strongholds = StrongholdMgrMod::Inst();
  for (const int64_t& id : kPoints) {
    auto* point = dynamic_cast<MapAlncRes*>(strongholds.GetObject(id));
    MapCity* city =
        point ? strongholds.FindCityBuildingByTabId(MapTileManage::Instance().GetAreaIDByWorldPos(point->Position())) : nullptr;
    // A point that is absent, lies in no city's land or already has the right holder is left as it
    // is, along with its land.
    if (!city || city->AllianceId() == point->AlncID) continue;
    // The former holder's land goes first, so a new one starts again from its first flag.
    lands_.erase(id);
    if (city->AllianceId() == 0) {
      // A city without an alliance leaves its point to nobody: the point is removed and gets no
      // new land.
      strongholds.RecvRemoveMapAlncResMsg({&id, 1});
      continue;
    }
    auto holder = Message::AllianceSimpleMsg::New();
    holder->AllianceId(city->AllianceId());
    holder->Nike(city->AllianceNick());
    holder->Name(city->AllianceNick());
    holder->Banner(BannerOf(city->AllianceId()));
    // The manager takes ids and holders side by side, here one of each; holder keeps the message
    // alive during the call.
    const Message::AllianceSimpleMsg* holders[] = {holder.get()};
    strongholds.RecvMapAlncResMsg({&id, 1}, holders);
    // The second point lies in the land of the first.
    if (id != kPoints[1])
      lands_[id] = std::make_unique<AllianceLand>(point->Position(), city->AllianceId(), std::string(holder->Banner()));
  }
}

}  // namespace SlgGame::Hotfix
