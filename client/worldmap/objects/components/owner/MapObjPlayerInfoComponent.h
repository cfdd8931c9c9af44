#pragma once
#include "protocol/worldmap/MessageBase.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"

namespace SlgGame {

namespace Message {
class MapObjDressUpInfo;
class MapObjectHMarch;
class MapObjectMarchLine;
class MarchPlayerInfo;
}  // namespace Message

// The player that an object belongs to. Adding it to an object adds his alliance's component, too.
class MapObjPlayerInfoComponent : public IMapObjDataComponent {
 public:
  explicit MapObjPlayerInfoComponent(ObjectDataBase* owner);

  MapObjAllianceInfoComponent* AllianceInfo;
  int64_t AllianceId() const { return AllianceInfo->AllianceId(); }
  const std::string& AllianceNick() const { return AllianceInfo->AllianceNick(); }
  const std::string& AllianceName() const { return AllianceInfo->AllianceName(); }
  bool IsMy() const;
  bool IsMyAlliance() const { return AllianceInfo->IsMyAlliance(); }
  bool IsMyAllianceLeader() const;

  int64_t PlayerId() const { return playerId_; }
  void PlayerId(int64_t id) { Store(playerId_, id, Bit::PlayerChanged); }
  int32_t PlayerServerId() const { return serverId_; }
  void PlayerServerId(int32_t id) { Store(serverId_, id, Bit::PlayerServerChanged); }
  const std::string& MapConfId() const { return mapConfId_; }
  void MapConfId(std::string_view id);
  int32_t MapType = 0;  // of the map that he is on
  int32_t Level() const { return level_; }
  void Level(int32_t level) { Store(level_, level, Bit::LevelChanged); }
  int32_t Race() const { return std::max(race_, 1); }
  void Race(int32_t race) { race_ = race; }
  int32_t KingdomTitleId() const { return kingdomTitleId_; }
  void KingdomTitleId(int32_t id) { Store(kingdomTitleId_, id, Bit::KingdomTitleIdChanged); }
  host::Color Color() const { return {}; }

  const std::string& PlayerName() const { return name_; }  // as it is shown
  void PlayerName(std::string_view name);
  bool Localize();                // a robot's name is in the player's language; true where it has changed
  const std::string& FullName();  // with his alliance's short name
  const std::string& FullPlayerName() { return FullName(); }
  // A text that stands before or behind the full name from now on.
  void SetFullName(std::string_view name, bool isLeft);
  // In place of it, until name or alliance change.
  void SetFullName(std::string_view name) { fullName_ = name; }

  const std::string& PlayerIconId() const { return iconId_; }
  void PlayerIconId(std::string_view id) { iconStale_ |= Store(iconId_, id, Bit::IconChanged); }
  const std::string& PlayerIconFrameId() const { return frameId_; }
  void PlayerIconFrameId(std::string_view id) { frameStale_ |= Store(frameId_, id, Bit::IconChanged); }
  // The pictures of those two.
  const std::string& PlayerIcon();
  const std::string& PlayerIconFrameIcon();
  const std::string& CastleSkinId() const { return castleSkinId_; }
  void CastleSkinId(std::string_view id) { Store(castleSkinId_, id, Bit::CastleSkinChange); }
  const std::string& NameBoardId() const { return nameBoardId_; }
  void NameBoardId(std::string_view id) { Store(nameBoardId_, id, Bit::NameBoardChange); }
  void DressUpInfos(Message::List<Message::MapObjDressUpInfo*> infos);

  void Rcv(const Message::MarchPlayerInfo& player);
  void RecvHMarch(const Message::MapObjectHMarch& march);
  void RecvHMarchLine(const Message::MapObjectMarchLine& line);

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  void BuildFullName();

  int64_t playerId_ = 0;
  int32_t serverId_ = 0, level_ = 0, race_ = 0, kingdomTitleId_ = 0;
  std::string mapConfId_, sentName_, name_, fullName_, appendName_;
  std::string iconId_, frameId_, icon_, frame_, castleSkinId_, nameBoardId_;
  bool appendLeft_ = false, iconStale_ = false, frameStale_ = false;
};

}  // namespace SlgGame
