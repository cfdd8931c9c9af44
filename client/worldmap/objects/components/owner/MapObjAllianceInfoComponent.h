/*
 * Holds an object's alliance: its identity, leader, flag, colour and debuffs. Id, names, banner
 * and leader go through the base's Store with a bit for the kind of change, while level and colour
 * are plain assignments. Text getters return references into the component, so a later setter
 * changes what their holders see.
 */
#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class AllianceLeaderSimpleMsg;
class AllianceSimpleMsg;
}  // namespace Message

struct AllianceLeader {
  int64_t PlayerId = 0;
  std::string PlayerName, Icon, IconFrame;
  // Lets Store compare whole leaders: the same four values sent again are no change.
  bool operator==(const AllianceLeader&) const = default;
};

// The alliance that an object belongs to; an id below 1 is none.
class MapObjAllianceInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t AllianceId() const { return id_; }
  void AllianceId(int64_t id) { Store(id_, id, Bit::AllianceChanged); }
  const std::string& AllianceNick() const { return nick_; }
  // Shares its bit with AllianceName, so a listener cannot tell which of the two changed.
  void AllianceNick(std::string_view nick) { Store(nick_, nick, Bit::AllianceNameChanged); }
  const std::string& AllianceName() const { return name_; }
  void AllianceName(std::string_view name) { Store(name_, name, Bit::AllianceNameChanged); }
  const std::string& AllianceBanner() const { return banner_; }
  void AllianceBanner(std::string_view banner);
  const SlgGame::AllianceFlagData& AllianceFlagData() const { return flagData_; }
  int32_t AllianceLevel() const { return level_; }
  void AllianceLevel(int32_t level) { level_ = level; }
  const std::optional<AllianceLeader>& Leader() const { return leader_; }
  void Leader(const Message::AllianceLeaderSimpleMsg* leader);
  host::Color Color() const;  // the banner's; without an alliance the object's own
  void Color(const host::Color& color) { color_ = color; }
  bool IsMyAlliance() const;

  // Writing here directly sets no bit; SetDeBuffs does.
  std::vector<int32_t> DeBuffs;
  void SetDeBuffs(std::span<const int32_t> ids);

  void LoadData(const Message::AllianceSimpleMsg& alliance);
  void LoadIdentity(const Message::AllianceSimpleMsg& alliance);  // all but the leader
  void GiveUpOccupation();
  void Clear() override;

 private:
  int64_t id_ = 0;
  std::string nick_, name_, banner_;
  int32_t level_ = 0;
  std::optional<AllianceLeader> leader_;
  // Derived from banner_ and written only together with it, in AllianceBanner().
  SlgGame::AllianceFlagData flagData_;
  host::Color color_;
};

}  // namespace SlgGame
