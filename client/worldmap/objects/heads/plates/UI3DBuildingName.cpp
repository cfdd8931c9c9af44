/*
 * Draws the plate over castles and other buildings: name, level, server, rank, bounty time and the
 * marks of the cross-server war. OnShow takes the object, starts the distance watch and refreshes
 * everything. OnRefresh then rewrites what the mask names, RefreshCastle adds what only castles
 * have, and ShowParts decides last which groups are visible. That choice rests on far_ and the two
 * m_IsShow flags, which OnViewDist, OnShow and ShowRoyalWar set beforehand. OnHide puts the
 * default look back, so the next object starts from it.
 */
#include "worldmap/objects/heads/plates/UI3DBuildingName.h"

#include "config/tables/TableDressUp.h"
#include "config/tables/TableRoyalCity_Param.h"
#include "engine/core/D.h"
#include "facade/Castle.h"
#include "facade/Common.h"
#include "facade/Territory.h"
#include "game/GameState.h"
#include "game/Profiles.h"
#include "localization/Lang.h"
#include "ui/framework/controls/GameCountDown.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using Bit = SlgGame::DataRefreshedBitFlag;
using Opt = VlkGame::ECountDownOpt;

namespace SlgGame {

static bool IsForeign(const MapCastle& castle) { return castle.PlayerServerId() != PlayerBaseDataMain::Inst().DestServerId; }
static bool IsOnIronBloodMap(const MapCastle& castle) { return castle.MapType() == MapCastle::kIronBloodMap; }

void UI3DBuildingName::OnInit() {
  MapHeadWidget::OnInit();
  Bind(_nameBg, "Root/Controlsize");
  Bind(_imgMiddle, "Root/Controlsize/ImgBackName/ImgMiddle");
  Bind(_ImageLevelBg, "Root/Controlsize/ImageLevel/ImgBackLevel");
  Bind(_txtName, "Root/Controlsize/ImgBackName/TxtName");
  Bind(_ImageLevel, "Root/Controlsize/ImageLevel");
  Bind(_txtLevel, "Root/Controlsize/ImageLevel/ImgBackLevel/TxtLevel");
  Bind(_TimeNode, "Root/e_ImgTime");
  Bind(_txtTime, "Root/e_ImgTime/ImgBackTime/e_TxtTime");
  Bind(_nameRoot, "Root/Controlsize/ImgBackName");
  Bind(_serverRoot, "Root/Controlsize/ImageService");
  Bind(_imgServerNameBg, "Root/Controlsize/ImageService/ImgbgService");
  Bind(_txtServerName, "Root/Controlsize/ImageService/ImgbgService/TxtService");
  Bind(_ironBloodRoot, "Root/e_IronBloodRank");
  Bind(_ibTopRankRoot, "Root/e_IronBloodRank/e_bgNO123");
  Bind(_imgTopRank, "Root/e_IronBloodRank/e_bgNO123/e_iconplace");
  Bind(_txtTopRank, "Root/e_IronBloodRank/e_bgNO123/e_TxtPlace");
  Bind(_ibNormalRankRoot, "Root/e_IronBloodRank/e_bgNormal");
  Bind(_txtNormalRank, "Root/e_IronBloodRank/e_bgNormal/e_TxtPlace");
  Bind(m_CrossServiceRC, "Root/e_CrossServiceRC");
  Bind(m_Intruder, "Root/e_CrossServiceRC/e_Intruder");
  Bind(m_TxtIntruder, "Root/e_CrossServiceRC/e_Intruder/e_TxtIntruder");
  Bind(m_ExpeditionaryForce, "Root/e_CrossServiceRC/e_ExpeditionaryForce");
  Bind(m_TxtExpeditionaryForce, "Root/e_CrossServiceRC/e_ExpeditionaryForce/e_TxtExpeditionaryForce");
  Bind(m_CrossServiceRC_Traget, "Root/e_CrossServiceRC_Traget");
  Bind(m_Img, "Root/e_CrossServiceRC_Traget/bg/e_img");
  Bind(m_Traget, "Root/e_CrossServiceRC_Traget/bg/e_traget");
  AutoClose = false;
  UseScaleRange();
  _imgMiddle->SetVisible(false);
}

void UI3DBuildingName::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _objData = ObjectOf(param);
  if (!_objData) return VlkGame::D::Error("[UI3DBuildingName.OnShow] invalid param!");
  // Cleared before the watch starts, so a distance the watch reports is not overwritten, and
  // before RefreshAll, whose result depends on it.
  far_ = false;
  if (HasName() && ZoomProfiles::Default) Watch(ZoomProfiles::Default->BuildingLevelHideDis);
  RefreshAll();
}

void UI3DBuildingName::OnHide() {
  MapHeadWidget::OnHide();
  _objData = nullptr;
  _txtTime->Stop();
  // Undoes the name switch, which may have been on when this object left.
  ShowName(true);
  _nameBg->Show(defaultNameBoard);
  _imgServerNameBg->Sprite(defaultServerBoard);
  _ImageLevelBg->Show(defaultLevelBoard);
  _serverRoot->SetVisible(false);
  m_IsShowCrossServiceRC = m_IsShowCrossServiceTargetRC = false;
}

void UI3DBuildingName::OnRefresh(uint64_t mask) {
  MapHeadWidget::OnRefresh(mask);
  // Compares the whole mask, not one bit: a bounty change that comes alone just applies the name
  // switch and skips the hiding of the time below. Mixed with other bits it takes the full way.
  if (_objData && mask == Bit::TreasureStateChange) return ShowName(!Facade::Castle::DisableCastlebuildingName);
  // Hidden first in each full refresh; RefreshCastle shows it again while the castle has a bounty,
  // so an ended one needs no case of its own.
  HideTime();
  if (!_objData) return;

  if (mask & (Bit::PlayerNameChanged | Bit::PlayerServerChanged | Bit::RelationChanged)) WriteName();
  const auto* building = dynamic_cast<const MapBuild*>(_objData.get());
  if (building && mask & Bit::LevelChanged) _txtLevel->Text(host::ToText(building->Level()));
  if (const auto* castle = dynamic_cast<const MapCastle*>(building)) RefreshCastle(*castle, mask);
  ShowName(!Facade::Castle::DisableCastlebuildingName);
  // Has to come after RefreshCastle, which sets the flags it reads.
  ShowParts();
}

void UI3DBuildingName::RefreshCastle(const MapCastle& castle, uint64_t mask) {
  const bool crossServer = IsForeign(castle), ironBlood = IsOnIronBloodMap(castle);
  // On the iron-blood map the relation makes an enemy, elsewhere a foreign server does.
  ShowBoards(castle.NameBoardId(), ironBlood ? castle.RelationType() == eRelationType::Enemy : crossServer);
  if (castle.IsBountyObj) {
    _TimeNode->SetVisible(true);
    // Set before the run starts, so it is in place however little time is left.
    _txtTime->SetEndCallBack({this, &UI3DBuildingName::HideTime});
    _txtTime->StartRun(double(SecondsUntil(castle.BountyExpireTime)),
                       Opt::HourValueHaveShow | Opt::MinuteValueHaveShow | Opt::SecondValid);
  }
  if (mask & Bit::PlayerServerChanged) {
    // On the iron-blood map home castles carry their server's name too, though on the ordinary
    // board; the other board is for foreign ones.
    bool named = ironBlood || crossServer;
    _serverRoot->Visible(named);
    if (named) _txtServerName->Text(MapMainFix::Ask(Facade::Common::FromIdGetServerName, castle.PlayerServerId()));
    _imgServerNameBg->Sprite(crossServer ? defaultCrossServerBoard : defaultServerBoard);
  }
  if (mask & Bit::MapCastleIbRankChanged && ironBlood) ShowRank(castle.IronBloodRank());
  ShowRoyalWar(castle, crossServer);
}

void UI3DBuildingName::ShowBoards(const std::string& nameBoardId, bool enemy) {
  const auto* dress = nameBoardId.empty() ? nullptr : TableMain::TableDressUp::Get(nameBoardId);
  if (!dress) _imgMiddle->SetVisible(false);
  // A dress keeps its own boards even on an enemy, unless its row lets them be covered. An empty
  // or unknown id has no row and gets the default look.
  if (dress && !(enemy && dress->CanBeCovered)) {
    _nameBg->Show(dress->showResource);
    _ImageLevelBg->Show(dress->icon2);
  } else {
    _nameBg->Show(enemy ? defaultCrossNameBoard : defaultNameBoard);
    _ImageLevelBg->Show(enemy ? defaultCrossLevelBoard : defaultLevelBoard);
  }
}

void UI3DBuildingName::ShowRank(int rank) {
  // Ranks count from 1 and the pictures from 0, so rank 3 takes picture 2. Ranks beyond the
  // pictures go to the plain board as "No.4" and so on, and those below 1 show the text for none
  // there.
  bool medal = rank >= 1 && rank <= int(std::size(GameConst::RankImgRes));
  _ibTopRankRoot->Visible(medal);
  _ibNormalRankRoot->Visible(!medal);
  if (medal) _imgTopRank->Sprite(GameConst::RankImgRes[size_t(rank - 1)]);
  (medal ? _txtTopRank : _txtNormalRank)->Text(rank < 1 ? Lang::Get("rank_ui_none") : host::Format("No.{0}", rank));
}

void UI3DBuildingName::ShowRoyalWar(const MapCastle& castle, bool crossServer) {
  ESceneState scene = GameState::SceneState();
  // Cleared before the early returns below, so a mark from an earlier refresh does not outlive its
  // reason.
  m_IsShowCrossServiceTargetRC = false;
  m_IsShowCrossServiceRC = MapMainFix::Ask(Facade::Territory::IsCrossServiceRoyalCityActivityOpen) &&
                           (scene == ESceneState::CSRoyalCity || scene == ESceneState::Noraml);
  if (!m_IsShowCrossServiceRC) return;

  const auto& player = PlayerBaseDataMain::Inst();
  bool abroad = player.InCrossServer() || player.InWatchServer();
  // Away from home, castles of the player's current server are the expeditionary force; at home,
  // those of another server are intruders. At most one of the two shows.
  m_ExpeditionaryForce->Visible(abroad && !crossServer);
  m_Intruder->Visible(!abroad && crossServer);
  if (m_ExpeditionaryForce->Visible()) m_TxtExpeditionaryForce->Text(Lang::Get("UI_3DBuildingName_Force"));
  if (m_Intruder->Visible()) m_TxtIntruder->Text(Lang::Get("UI_3DBuildingName_Intruder"));

  if (!crossServer) return;
  const auto* rules = TableMain::TableRoyalCity_Param::Get(1);
  m_IsShowCrossServiceTargetRC =
      castle.IsMy() || (rules && std::abs(int64_t(player.CastleLevel()) - castle.Level()) > rules->TargetLevelDif);
  if (!m_IsShowCrossServiceTargetRC) return;
  m_Img->Visible(false);
  m_Traget->Text(Lang::Get("UI_3DBuildingName_NoPillagable"));
}

void UI3DBuildingName::OnViewDist(bool far, float) {
  if (!_objData) return;
  far_ = far;
  if (!far) WriteName();
  ShowParts();
}

// Reads the object without a test, so callers must have one.
bool UI3DBuildingName::HasName() const {
  return _objData->ObjType() == eMapObjType::Castle || _objData->ObjType() == eMapObjType::AllianceMapTrap;
}

void UI3DBuildingName::ShowParts() {
  const auto* building = dynamic_cast<const MapBuild*>(_objData.get());
  // A null building gives a null castle, so for other kinds of object the parts below are simply
  // hidden.
  const auto* castle = dynamic_cast<const MapCastle*>(building);
  _nameBg->Visible(!far_ && HasName());
  // An alliance trap has a name but shows no level.
  _ImageLevel->Visible(!far_ && building && building->ObjType() != eMapObjType::AllianceMapTrap);
  _ironBloodRoot->Visible(!far_ && castle && IsOnIronBloodMap(*castle));
  m_CrossServiceRC->Visible(!far_ && m_IsShowCrossServiceRC);
  m_CrossServiceRC_Traget->Visible(!far_ && m_IsShowCrossServiceTargetRC);
}

void UI3DBuildingName::WriteName() {
  const auto* castle = dynamic_cast<const MapCastle*>(_objData.get());
  // The flag marks a castle of another server, except on the iron-blood map, where servers do not
  // make enemies.
  _txtName->Text(MapUtils::PassingShowName(_objData, castle && IsForeign(*castle) && !IsOnIronBloodMap(*castle)));
}

void UI3DBuildingName::ShowName(bool show) {
  _nameRoot->Visible(show);
  // Switches off just the picture, not the node: the level and the server's name lie beneath the
  // same node and have to stay visible.
  _nameBg->SpriteEnable(show);
}

void UI3DBuildingName::HideTime() { _TimeNode->SetVisible(false); }

}  // namespace SlgGame
