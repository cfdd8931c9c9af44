/*
 * Takes over a player's data from several kinds of march record and derives what is displayed from
 * it. A name passes through three stages: as sent, as replaced by GameUtils, and as the full name
 * with the alliance's nick and an added text. Pictures are looked up on first request after their
 * id changes. OnRefreshEvent brings the full name up to date after changes to the player or the
 * alliance.
 */
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"

#include "config/tables/TableDressUp.h"
#include "config/tables/TableMap_Main.h"
#include "engine/core/D.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/marches.h"
#include "platform/GameUtils.h"
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using SlgGame::TableMain::TableDressUp;

namespace SlgGame {

// The owner must not be null. AllianceInfo is a plain pointer to the component added to the same
// owner.
MapObjPlayerInfoComponent::MapObjPlayerInfoComponent(ObjectDataBase* owner)
    : IMapObjDataComponent(owner), AllianceInfo(owner->AddComponent<MapObjAllianceInfoComponent>()) {}

// The lower bound keeps an object without a player (id 0) from matching while the own id is still
// 0.
bool MapObjPlayerInfoComponent::IsMy() const { return playerId_ >= 1 && playerId_ == PlayerBaseDataMain::Inst().PlayerId; }

bool MapObjPlayerInfoComponent::IsMyAllianceLeader() const { return playerId_ == PlayerBaseDataMain::Inst().AllianceMasterId; }

void MapObjPlayerInfoComponent::MapConfId(std::string_view id) {
  if (!Store(mapConfId_, id, Bit::MapConfIdChanged)) return;
  auto* map = TableMain::TableMap_Main::Get(id, false);
  // An id without a row in the table gives type 0.
  MapType = map ? map->Type : 0;
}

void MapObjPlayerInfoComponent::PlayerName(std::string_view name) {
  // Compared with the name as sent, not as shown: a replaced name would otherwise differ from the
  // same name sent again.
  if (Store(sentName_, name, Bit::PlayerNameChanged)) Localize();
}

// Starts from sentName_ each time, so it can be repeated without a new record.
bool MapObjPlayerInfoComponent::Localize() { return Store(name_, GameUtils::ReplacePlayerName(sentName_), Bit::PlayerNameChanged); }

void MapObjPlayerInfoComponent::BuildFullName() {
  fullName_ = AllianceId() < 1 || AllianceNick().empty() ? name_ : NickAndName(AllianceNick(), name_);
  // With full name "AB" and added text "x", left gives "xAB" and right gives "ABx"; an empty text
  // adds nothing.
  fullName_.insert(appendLeft_ ? 0 : fullName_.size(), appendName_);
}

const std::string& MapObjPlayerInfoComponent::FullName() {
  // Only fills a gap; a full name that is already there stays until a refresh or a SetFullName.
  if (fullName_.empty() && !name_.empty()) BuildFullName();
  return fullName_;
}

void MapObjPlayerInfoComponent::SetFullName(std::string_view name, bool isLeft) {
  if (name.empty()) return;
  appendName_ = name;
  appendLeft_ = isLeft;
  BuildFullName();
}

const std::string& MapObjPlayerInfoComponent::PlayerIcon() {
  // The exchange lowers the flag, so one change of id costs one lookup.
  if (std::exchange(iconStale_, false)) icon_ = GameUtils::GetPlayerIcon(iconId_);
  return icon_;
}

const std::string& MapObjPlayerInfoComponent::PlayerIconFrameIcon() {
  if (!frameStale_) return frame_;
  auto* dress = frameId_.empty() ? nullptr : TableDressUp::Get(frameId_);
  frame_ = dress ? std::string_view(dress->icon) : "";
  // Unlike the icon, a frame that was not found stays stale, so the next call searches and logs
  // again.
  frameStale_ = frame_.empty();
  if (frameStale_) VlkGame::D::Error("TableDressUp中找不到id:{0}的数据，请检查", frameId_);
  return frame_;
}

void MapObjPlayerInfoComponent::DressUpInfos(Message::List<Message::MapObjDressUpInfo*> infos) {
  for (auto* info : infos) {
    // Other dress types are passed over.
    if (info->DressType() == "MainCity") CastleSkinId(info->DressId());
    else if (info->DressType() == "Nameplate") NameBoardId(info->DressId());
  }
}

void MapObjPlayerInfoComponent::Rcv(const Message::MarchPlayerInfo& player) {
  if (player.HasPlayerId()) PlayerId(player.PlayerId());
  // An empty name counts as not sent and keeps the old one; the other fields have their own Has
  // test.
  if (!player.PlayerName().empty()) PlayerName(player.PlayerName());
  if (player.HasPlayerIcon()) PlayerIconId(player.PlayerIcon());
  if (player.HasIconFrame()) PlayerIconFrameId(player.IconFrame());
  if (player.HasRace()) Race(player.Race());
  if (!player.HasAllianceSimple()) return;
  if (player.AllianceSimple()) AllianceInfo->LoadIdentity(*player.AllianceSimple());
  else AllianceInfo->Clear();
}

void MapObjPlayerInfoComponent::RecvHMarch(const Message::MapObjectHMarch& march) {
  if (march.HasPlayerId()) PlayerId(march.PlayerId());
  if (!march.PlayerName().empty()) PlayerName(march.PlayerName());
  if (march.HasAllianceId()) AllianceInfo->AllianceId(march.AllianceId());
  if (march.HasAllianceNickName()) AllianceInfo->AllianceNick(march.AllianceNickName());
  if (march.HasAllianceName()) AllianceInfo->AllianceName(march.AllianceName());
}

void MapObjPlayerInfoComponent::RecvHMarchLine(const Message::MapObjectMarchLine& line) {
  if (line.HasPlayerId()) PlayerId(line.PlayerId());
  if (line.HasAllianceId()) AllianceInfo->AllianceId(line.AllianceId());
}

void MapObjPlayerInfoComponent::Clear() {
  playerId_ = 0;
  serverId_ = level_ = race_ = kingdomTitleId_ = MapType = 0;
  for (auto* text : {&mapConfId_, &sentName_, &name_, &fullName_, &appendName_, &iconId_, &frameId_, &icon_, &frame_,
                     &castleSkinId_, &nameBoardId_})
    text->clear();
  // Lowered along with the emptied ids, so the picture getters return empty texts without a
  // lookup.
  appendLeft_ = iconStale_ = frameStale_ = false;
  _dirty = 0;
}

void MapObjPlayerInfoComponent::OnRefreshEvent(uint64_t& mask) {
  // Comes first, because the bits it adds to the mask decide below whether the full name is
  // rebuilt.
  AllianceInfo->OnRefreshEvent(mask);
  if (Pending(Bit::PlayerNameChanged) || (mask & (Bit::AllianceChanged | Bit::AllianceNameChanged))) {
    BuildFullName();
    // Set for an alliance change too, since the full name contains the nick even if the player's
    // own name is the same.
    mask |= Bit::PlayerNameChanged;
  }
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
