/*
 * Connects the hooks of the map's objects to this half of the game. WireMapHooks runs five helpers
 * in turn, each of which pairs hooks with handlers on the Wiring it is given, and then sets two
 * switches for march lines. Some handlers pass the call on: texts go to News, picked objects to
 * MapOrders, camera flights to MapPlay and marches to be watched to Following. Others play
 * effects, fill in data on castles and bounties, or give a fixed answer about things this world
 * doesn't have.
 */
#include "sample/hotfix/map/MapHooks.h"

#include "config/tables/TableKPMecha_Equip.h"
#include "engine/core/facade/Common.h"
#include "facade/Assets.h"
#include "facade/Battle.h"
#include "facade/Common.h"
#include "facade/MapObjects.h"
#include "facade/March.h"
#include "game/OpStateMain.h"
#include "host/base/Numbers.h"
#include "localization/Lang.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_sync.h"
#include "sample/hotfix/map/Following.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/world/WorldMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/constants/DefAttrType.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/bounty/MapBounty.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/client/MapSpace.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame::Hotfix {
namespace {

using Fix = MapMainFix;
using host::Vec3;

// The first answers the TROOPS_NumberAdd property, the second is the city id given for the current
// bounty task; both are used in WirePlayer.
constexpr int32_t kMostMarches = 5, kHighmoor = 2001;
// PlaceTask creates the object under this id and EndTask knows it again by the same one.
constexpr int64_t kTask = 1;

void Say(const char* key) { News::Say(key); }
// The id becomes part of the text key: 12 looks up tip_12.
void ShowTip(int32_t id) { News::Tip(Lang::Get(host::Format("tip_{0}", id))); }

// Both view hooks end here. A distance of zero or less stands for the default one, and the height
// of the place is dropped because GoTo takes a point of the ground, x and z. The result is always
// true; the callback, not the result, tells of the arrival.
bool Fly(const Vec3& place, float distance, const Action<>& arrived) {
  MapPlay::Inst().GoTo({place.x, place.z}, distance > 0 ? distance : MapUtils::GetDefaultOutSideDist(), Lang::Get("name_place"),
                       [arrived] { arrived(); });
  return true;
}

// The player has one task: to send a march past the crossroads.
void PlaceTask() {
  bool isNew;
  MapSpace* space = MapSpaceMgr::Inst->GetOrCreateMapObj(kTask, isNew);
  // The hook may call again while the object exists. It must then be neither moved nor given a
  // second node.
  if (!isNew) return;
  const host::Vec2 place = WorldMod::Inst().Home() + host::Vec2(8, 4);
  // The second part of a Vec2 is the map's z. With a home at (685, 432) the task lies at x 693 and
  // z 436, and its height is that of flat terrain.
  space->SetPosition(place.x, MapUtils::TerrainFlat, place.y);
  MapSpaceMgr::Inst->CreateNode(space);
}

// Comes for near objects of other layers too, so layer and id must both match. The exchange stands
// last in the condition: something else coming near doesn't use up the flag. As a static it lasts
// as long as the program, so the news is told once even if the map is loaded again.
void EndTask(int32_t, int64_t, int32_t layer, int64_t id) {
  static bool isDone = false;
  if (layer == MapModMain::Inst().LayerIDMapSpace && id == kTask && !std::exchange(isDone, true)) News::Tip(Lang::Get("news_task"));
}

void WireTips(const Wiring& wire) {
  wire(Fix::ShowTips, &ShowTip);
  wire(Fix::ShowTips4,
       [](int32_t id, Fix::Text a, Fix::Text b, Fix::Text c) { News::Tip(Lang::Get(host::Format("tip_{0}", id), a, b, c)); });
  wire(Fix::ShowCommonTips3, [](Fix::Text text, host::RectTransform*) { News::Tip(text); });
  wire(Message::MsgDef::SCMsgResponse, [](const Facade::Message::Object& message) {
    // The cast gives null for a message of another type. Code 100200 is passed over in silence;
    // another one, say 100201, shows tip_100201.
    if (auto* refusal = MessageAs<Message::SCMsgResponse>(message); refusal && refusal->ResCode() != 100'200)
      ShowTip(refusal->ResCode());
  });
  wire(Fix::UIMarkPopupLogicPlayMarkEffect, [] { Say("news_bookmarks"); });
  wire(Fix::MapAssistBroadcastMsgForMark, [](int32_t, int32_t x, int32_t y) {
    // The caller wants the text back, and it is read from News afterwards, so Say must come first.
    News::Say("news_mark_told", x, y);
    return std::string(News::Shown());
  });
}

void WireSelection(const Wiring& wire) {
  // This hook and the next rebuild the menu and leave the selection alone. Only ChangeSelectObject
  // goes through Select, which also takes null, to deselect.
  wire(Fix::OnClick, [](ObjectDataBase* object, Velkin::BigSceneFx::Content*) { MapOrders::Inst().Offer(object); });
  wire(Fix::OnShowUI3DInteraction, [](ObjectDataBase* object, bool) { MapOrders::Inst().Offer(object); });
  wire(Fix::ChangeSelectObject, [](ObjectDataBase* object, bool) { MapOrders::Inst().Select(object); });
  wire(Fix::AllianceTerritoryMod_OnSelectedFortress, [](bool selected, int64_t alliance) {
    const auto& all = MapObjMgrMod::Inst().AllMapObjs();
    // Slots of the list can be empty, hence the check before each use.
    for (int slot = 0; slot < all.IndexedListCount(); ++slot)
      if (all[slot]) all[slot]->EventHandler().Notify_AllianceFlagSelect(selected, alliance);
  });
  wire(Fix::MapAssistClear, [] {
    if (!Trial::Inst().Runs()) MapOrders::Inst().Select(nullptr);  // its orders stay
  });
  wire(Fix::MarchOpMod_ShowDragSelect,
       [](int64_t id, const Vec3&, float, host::GameObject*) { OpStateMain::SelectedMapArmyId = id; });
  // Zero stands for no march, as ids are kept here rather than pointers.
  wire(Fix::MarchOpMod_HideDragSelect, [](int64_t) { OpStateMain::SelectedMapArmyId = 0; });
  wire(Fix::ShowCreateMyArmyUI, [](int64_t seat) { Trial::Inst().Seat(seat); });
  // The callback runs at once, whether or not the march is to be followed, so the caller never
  // waits for a camera move. The march is read only when following is asked for.
  wire(Fix::LookAtArmy, [](MapSingle* march, bool, bool follow, const Action<>& done, bool) {
    if (follow) Following::Inst().Begin(*march);
    done();
  });
  wire(Fix::ClearLookAtArmy, [](MapSingle* march) {
    // A late call for an earlier march must not end the following of a newer one.
    if (march == Following::Inst().March()) Following::Inst().End();
  });
  wire(Fix::ViewPosWithDist,
       [](const Vec3& place, float distance, const Action<>& done, float, float) { return Fly(place, distance, done); });
  // Same flight as above, but here the distance comes fifth, after two numbers that aren't used.
  wire(Fix::ViewPosInDefaultOutSideDist, [](const Vec3& place, const Action<>& done, float, float, float distance,
                                            Velkin::BigSceneFx::CameraActionPlayMode) { return Fly(place, distance, done); });
}

void WireCastles(const Wiring& wire) {
  wire(Fix::OnMapCityMoveBegin, [](MapCastle*, const Vec3& place) { EffectSlot::PlayAt("Eff_move_out.prefab", place); });
  // No place is handed over here, unlike in the other two, so the effect plays where the castle
  // stands at the time of the call.
  wire(Fix::OnMapCityMoveGetNewPos, [](MapCastle* castle, bool) { EffectSlot::PlayAt("Eff_move_in.prefab", castle->Position()); });
  wire(Fix::OnOnlyPlayMapCityMove, [](const Vec3& place) { EffectSlot::PlayAt("Eff_move_out.prefab", place); });
  // No record tells a castle who is at its walls.
  wire(Facade::HBigSceneBattle::AddFakeBattleInfo, [](int64_t march, int64_t target) {
    // The mask starts empty, goes through SetObjId and is then handed to the refresh, so these
    // calls must keep their order. A target that isn't found as a castle is left alone.
    uint64_t changed = 0;
    auto* castle = MapObjMgrMod::Inst().GetMapObj<MapCastle>(target);
    if (castle) {
      castle->SetObjId(march, changed);
      castle->RefreshDataDirectly(changed);
    }
  });
  // Without an answer every monster looks like the wolf that stands in for a missing model.
  wire(Facade::Download::AssetExist, &VlkGame::Facade::Common::External::AssetExist);
  wire(Facade::Gun::InitCollapsibleGunModel,
       [](Collapsiable::CollapsibleRoot* root) { return root->GetOrCreateModel(1, root->MainNodeTag); });
  wire(Facade::IronBlood::GetPlayerType, [](MapCastle* castle) { return castle->RelationType(); });
}

// This server's bounties all last ten minutes.
void WireBounties(const Wiring& wire) {
  wire(Facade::Bounty::CreateOrDelete, [](ObjectDataBase* object, bool created) {
    // The start is reckoned back from the end in seconds: an end at 5000 gives a birth at 4400.
    // Objects of other kinds fail the cast, and a deletion changes nothing.
    if (auto* bounty = dynamic_cast<MapBounty*>(object); bounty && created) bounty->BirthTime(host::WrapSub(bounty->EndTime, 600));
  });
  // The client's plate has a name for castles only. It takes this one away with the model.
  wire(Facade::Bounty::BountyEnable, [](ObjectDataBase* object, host::GameObject*) {
    // Without content, or with content of another class, the cast gives null and no plate is
    // shown.
    if (auto* content = dynamic_cast<CommonContent*>(object->baseContent); content && object->ObjType() == eMapObjType::Bounty)
      content->BaseResProxy->Show3DUI(EHeadUIType::CastleOfficer);
  });
  wire(Facade::Common::OnBountyPlayOpenBoxEnd, [](const Vec3&) { Say("news_treasure"); });
}

// The one skin, for parades, is made of other mechas' pieces.
std::string SkinData(const std::string&, int32_t type, int32_t what) {
  constexpr int32_t kBody = 2;
  constexpr std::array kPieces = {"hammer", "brass_body", "steel_legs", "shield", "gun"};  // by type, from 1
  // Types count from 1 and the array from 0, so type 1 is the hammer and type 5 the gun. Type 0
  // and negative ones wrap to a huge unsigned number and fail the same test as 6. These, like a
  // piece without a table row, end in an empty string.
  const auto* piece = size_t(type) - 1 < kPieces.size() ? TableMain::TableKPMecha_Equip::Get(kPieces[size_t(type) - 1]) : nullptr;
  if (!piece) return "";
  switch (what) {
    case 0: return std::string(piece->bigmap_skin);
    // The body, type 2, gives its skin here as well, where the other pieces give their root.
    case 1: return std::string(type == kBody ? piece->bigmap_skin : piece->bigmap_root);
    case 2: return std::string(piece->BigMapFakeBattleAnim);
    default: return std::to_string(piece->bigmap_id);
  }
}

// This world has no events, no explorers and no lords to visit.
void WirePlayer(const Wiring& wire) {
  wire(Fix::GetBigSceneSkinData, &SkinData);
  wire(Fix::MapSpaceMgr_OnSingleTaskUpdate, &PlaceTask);
  wire(Velkin::BigSceneFx::NodeHelper::OnNearTargetAction, &EndTask);
  // Only this one property has a value, 5; each other id is answered with 0.
  wire(Fix::PlayerPropertyData_GetPropertyIntValue,
       [](int32_t id) { return id == DefAttrType::TROOPS_NumberAdd ? kMostMarches : 0; });
  wire(Fix::AllianceWarData_IsMyRallyHead, [](int64_t) { return false; });
  wire(Fix::ContainsTransportCity, [](MapCity*) { return false; });
  wire(Fix::IsExploreCampBuilded, [] { return false; });
  wire(Fix::CheckMapObjIsIntelligenceTarget, [](int64_t) { return 0; });
  wire(Fix::ExploreMod_ReqGetAward, [](int64_t) { Say("news_reward"); });
  wire(Fix::AllianceWarMod_OnSCGetAllRally, [](const Message::SCGetAllRally*) { Say("news_rallies"); });
  wire(Fix::AllianceWarMod_OnSCSyncRallyInfo, [](const Message::SCSyncRallyInfo*) { Say("news_rally"); });
  wire(Facade::MapObjSkin::HaveChangeSkinInfo, [](eMapObjType) { return false; });
  wire(Facade::Bounty::FromTabIdGetBountyQuality, [](int64_t) { return 3; });
  wire(Facade::Bounty::GetCurrentTaskFamousCityID, [] { return kHighmoor; });
}

}  // namespace

void WireMapHooks(const Wiring& wire) {
  WireTips(wire);
  WireSelection(wire);
  WireCastles(wire);
  WireBounties(wire);
  WirePlayer(wire);
  // These are plain values and not calls, so they are set here and not wired.
  Facade::MapSetting::ShowMarchLine = Facade::MapSetting::ShowescEscortMarchLine = true;
}

}  // namespace SlgGame::Hotfix
