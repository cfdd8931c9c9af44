/*
 * Fills the plates over alliance buildings, resource points and traps. Each plate takes its object
 * in OnShow, reads that object's components in OnRefresh and lets go of it in OnHide, so a refresh
 * has to cope with having none. The two name plates redraw only what the dirty mask names, while
 * the trap plate sets everything anew at each refresh.
 */
#include "worldmap/objects/heads/plates/AlliancePlates.h"

#include "config/tables/TableAlliance_Boss_Main.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "messages/game/map_objects.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameImage.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/points/MapAlncRes.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/heads/icons/UIAllianceFlagComponent.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using Bit = SlgGame::DataRefreshedBitFlag;

namespace SlgGame {
namespace {

// One of these bits is enough to redraw name and banner together.
constexpr uint64_t kAllianceBits = Bit::AllianceChanged | Bit::AllianceBannerChanged | Bit::AllianceNameChanged;
// Compared as whole values, not tested as bits: a state of 3 is none of them, and ShowState then
// hides the state area.
constexpr int kTrapEmpty = 1, kTrapFighting = 2, kTrapResting = 4;
constexpr host::Vec3 kTrapOffset{0, -1, 0};
constexpr host::Color kOwnTrap{0x1b / 255.0f, 0xba / 255.0f, 0xcd / 255.0f, 1}, kFightingTrap{1, 0, 0, 1}, kOtherTrap{1, 1, 1, 1};

}  // namespace

void AlliancePlate::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _objData = ObjectOf(param);
  // Undoes the hiding by a refresh that found no object.
  if (_objData) _group->SetVisible(true);
}

void AlliancePlate::OnHide() {
  MapHeadWidget::OnHide();
  _objData = nullptr;
}

// Ids start at 1. For a lower one the flag is hidden and its data left alone, so callers may pass
// 0 with a null banner.
void AlliancePlate::ShowBanner(int64_t allianceId, const AllianceFlagData* banner) {
  _flagItem->SetVisible(allianceId >= 1);
  if (allianceId >= 1 && banner) _flagItem->SetData(*banner);
}

void UI3DAllianceName::OnInit() {
  AlliancePlate::OnInit();
  Bind(_group, "Root");
  Bind(_textName, "TxtName");
  Bind(_flagItem, "ItemAllianceItem");
  ScaleBetween(0.7f, 1);
  InitDistance = 12;
}

void UI3DAllianceName::OnRefresh(uint64_t dataDirtyMask) {
  AlliancePlate::OnRefresh(dataDirtyMask);
  if (!_objData) return _group->SetVisible(false);
  if (!(dataDirtyMask & kAllianceBits)) return;
  _textName->Text(MapUtils::PassingShowName(_objData, false));
  // The component goes first. A resource point without one carries the alliance's id and flag
  // itself, and for other objects the 0 hides the banner.
  if (const auto* alliance = _objData->GetComponent<MapObjAllianceInfoComponent>())
    ShowBanner(alliance->AllianceId(), &alliance->AllianceFlagData());
  else if (const auto* point = dynamic_cast<const MapAlncRes*>(_objData.get()))
    ShowBanner(point->AlncID, point->AllianceFlagData());
  else ShowBanner(0, nullptr);
}

void UI3DAllianceNameSmall::OnInit() {
  AlliancePlate::OnInit();
  Bind(_group, "Root");
  Bind(_textName, "Root:Controlsize:ImgBackName:TxtName");
  Bind(_flagItem, "Root:Controlsize:ImgBackName:ItemAllianceItem");
  Bind(_buildIcon, "BuildIcon");
  AutoClose = IsCanScale = false;
  UseProfileLists(ProfileLists::CastleFlag);
  UseScaleRange({"LODAlnc"});
}

void UI3DAllianceNameSmall::OnShow(const std::any& param) {
  AlliancePlate::OnShow(param);
  // Sets the mark at once, since OnRefresh touches it only when StateChanged is in the mask.
  // Without an object this hides it.
  RefreshBuildState();
}

void UI3DAllianceNameSmall::OnRefresh(uint64_t dataDirtyMask) {
  AlliancePlate::OnRefresh(dataDirtyMask);
  if (!_objData) return _group->SetVisible(false);
  if (dataDirtyMask & kAllianceBits) {
    const auto* alliance = _objData->GetComponent<MapObjAllianceInfoComponent>();
    if (!alliance) return _flagItem->SetVisible(false);
    _textName->Text("[" + host::AsWritten(alliance->AllianceNick()) + "]");
    ShowBanner(alliance->AllianceId(), &alliance->AllianceFlagData());
  }
  // Kept apart from the alliance bits, so a change of building state alone leaves tag and banner
  // as they are.
  if (dataDirtyMask & Bit::StateChanged) RefreshBuildState();
}

// The mark needs three things: an object that is a flag or a fortress, its building component, and
// the state BUILD_STATE_BUILD. Whatever is missing hides it, as does another state such as
// BUILD_STATE_FAIL.
void UI3DAllianceNameSmall::RefreshBuildState() {
  bool marked =
      _objData && (_objData->ObjType() == eMapObjType::AllianceFlag || _objData->ObjType() == eMapObjType::AllianceFortress);
  const auto* building = marked ? _objData->GetComponent<MapObjAllianceBuildingInfoComponent>() : nullptr;
  _buildIcon->Visible(building && building->AlncBuildState() == Message::AllianceBuildingState::BUILD_STATE_BUILD);
}

void UI3DAllianceTrapName::OnInit() {
  MapHeadWidget::OnInit();
  Bind(nameRoot, "Root:Imgmark:e_ImgNameBg");
  Bind(_Name_txt, "Root:Imgmark:e_ImgNameBg:TxtName");
  Bind(_imgLodIcon, "Root:LodIcon");
  Bind(trapContent, "e_Content");
  Bind(m_StateArea, "e_StateArea");
  Bind(m_txtState, "e_txtState");
  Bind(m_txtTime, "e_txtTime");
  Bind(m_NameArea, "e_NameArea");
  Bind(m_txtName, "e_txtName");
  Bind(m_txtPos, "e_txtPos");
  AutoClose = false;
  UseScaleRange();
}

void UI3DAllianceTrapName::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  ObjectDataBase* object = ObjectOf(param);
  // An object without the trap component is dropped here. OnRefresh relies on this when it
  // dereferences the component without a check.
  _mapTrap = object && object->GetComponent<MapObjAllianceTrapComponent>() ? object : nullptr;
  if (!_mapTrap) VlkGame::D::Error("{0}  [UI3DAllianceTrapName.OnShow] Param is not a valid MapMonster!!", Describe(param));
  FollowOffset = kTrapOffset;
  Watch(ViewLodDist(2));
}

void UI3DAllianceTrapName::OnHide() {
  MapHeadWidget::OnHide();
  // Ends the countdown that ShowState may have started, before the trap is let go.
  m_txtTime->Stop();
  _mapTrap = nullptr;
}

// First puts the plate in a neutral state, with the time stopped and blank, and then lets
// ShowState fill it for the player's own alliance. That order keeps an earlier state's text from
// lingering when the new one shows no time.
void UI3DAllianceTrapName::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  if (!_mapTrap) return;
  FollowOffset = kTrapOffset;
  const auto& trap = *_mapTrap->GetComponent<MapObjAllianceTrapComponent>();
  const auto* row = trap.BossMainConfig();
  std::string name = row ? Lang::Get(row->Name) : "";
  bool mine = trap.AllianceId == PlayerBaseDataMain::Inst().AllianceId;
  m_StateArea->SetVisible(mine);
  m_NameArea->SetVisible(false);
  m_txtTime->StopAndSetText("");
  // Ownership is asked first, so another alliance's trap stays white even while it fights, and its
  // colour does not tell its state.
  _Name_txt->Color(!mine ? kOtherTrap : trap.State == kTrapFighting ? kFightingTrap : kOwnTrap);
  if (mine) ShowState(trap, name);
  // Without a config row the icon name is empty and the text below is the tag alone.
  _imgLodIcon->Show(row ? std::string_view(row->LodIcon) : "");
  _Name_txt->Text("[" + host::AsWritten(trap.allianceNick) + "]" + name);
}

// Called only for a trap of the player's alliance, after OnRefresh has shown the state area and
// blanked the time. An empty trap gets a fixed text, a fighting or resting one a countdown, and an
// unknown state hides the area again.
void UI3DAllianceTrapName::ShowState(const MapObjAllianceTrapComponent& trap, const std::string& name) {
  Vec3 place = _mapTrap->Position();
  // The second map coordinate is the world's z, though it is labelled Y.
  m_txtPos->Text(host::Format("(X:{0} Y:{1})", host::Truncate(place.x), host::Truncate(place.z)));
  bool timed = trap.State == kTrapFighting || trap.State == kTrapResting;
  if (!timed && trap.State != kTrapEmpty) return m_StateArea->SetVisible(false);
  m_txtTime->SetVisible(timed);
  m_txtState->SetVisible(!timed);
  m_txtName->Text(timed ? name : Lang::Get("Alliance_Boss_UI_27"));
  if (!timed) return m_txtState->Text(Lang::Get("Alliance_Boss_UI_31"));
  // With an end time already past, no countdown starts: the time stays visible but keeps the empty
  // text from OnRefresh.
  if (int64_t left = SecondsUntil(trap.StateEndTime); left > 0) {
    m_txtTime->ShowFormat = Lang::Get(trap.State == kTrapFighting ? "Alliance_Boss_UI_99" : "Alliance_Boss_UI_93");
    m_txtTime->StartRun(double(left));
  }
}

// Far away only the icon remains; nearer, the name and the content replace it.
void UI3DAllianceTrapName::OnViewDist(bool far, float) {
  if (!_mapTrap) return;
  _imgLodIcon->Visible(far);
  nameRoot->Visible(!far);
  trapContent->Visible(!far);
}

}  // namespace SlgGame
