/*
 * Fills an alliance component from messages and empties it again. Both load methods hand the
 * fields that a message has to the setters, which compare them with what is held, and the banner
 * text also feeds the flag that Color() reads. GiveUpOccupation goes through the same setters, so
 * losing an alliance is marked like gaining one.
 */
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"

#include "messages/game/basics.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

void MapObjAllianceInfoComponent::AllianceBanner(std::string_view banner) {
  if (!Store(banner_, banner, Bit::AllianceBannerChanged)) return;
  // An empty banner resets the flag without calling Recv, so no former alliance's flag stays
  // behind.
  if (banner_.empty()) flagData_ = {};
  else flagData_.Recv(banner_, false);
}

void MapObjAllianceInfoComponent::Leader(const Message::AllianceLeaderSimpleMsg* leader) {
  std::optional<AllianceLeader> sent;
  // A null leader leaves sent empty, which removes the stored leader.
  if (leader)
    sent = {leader->PlayerId(), std::string(leader->PlayerName()), std::string(leader->Icon()), std::string(leader->IconFrame())};
  Store(leader_, sent, Bit::PlayerChanged);
}

host::Color MapObjAllianceInfoComponent::Color() const { return id_ < 1 ? color_ : flagData_.BgColor(); }

bool MapObjAllianceInfoComponent::IsMyAlliance() const { return id_ >= 1 && id_ == PlayerBaseDataMain::Inst().AllianceId; }

void MapObjAllianceInfoComponent::SetDeBuffs(std::span<const int32_t> ids) {
  DeBuffs.assign(ids.begin(), ids.end());
  // Marked even when the new list equals the old one.
  _dirty |= Bit::StateChanged;
}

void MapObjAllianceInfoComponent::LoadIdentity(const Message::AllianceSimpleMsg& alliance) {
  if (alliance.HasAllianceId()) AllianceId(alliance.AllianceId());
  if (alliance.HasNike()) AllianceNick(alliance.Nike());
  if (alliance.HasName()) AllianceName(alliance.Name());
  if (alliance.HasBanner()) AllianceBanner(alliance.Banner());
  if (alliance.HasLevel()) AllianceLevel(alliance.Level());
}

void MapObjAllianceInfoComponent::LoadData(const Message::AllianceSimpleMsg& alliance) {
  LoadIdentity(alliance);
  if (alliance.HasLeader()) Leader(alliance.Leader());
}

void MapObjAllianceInfoComponent::GiveUpOccupation() {
  AllianceId(0);
  AllianceNick("");
  AllianceName("");
  AllianceBanner("");
  AllianceLevel(0);
  Leader(nullptr);
}

void MapObjAllianceInfoComponent::Clear() {
  GiveUpOccupation();
  DeBuffs.clear();
  // Must come last, because the setters above have just marked their own changes.
  _dirty = 0;
}

}  // namespace SlgGame
