#pragma once
#include <string>

#include "game/eRaceType.h"
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// Where a march goes and what for, with the name that its target is shown under.
class MapObjTargetComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t MarchType() const { return marchType_; }  // one of MapObjConst's MOT_
  void MarchType(int32_t type);
  bool MarchTypeDirty() const { return marchTypeDirty_; }
  int64_t ObjId() const { return objId_; }
  void ObjId(int64_t id);
  int32_t TabId() const { return tabId_; }  // the row of a mine, of a monster's deployment or of a building
  void TabId(int32_t id);
  // Before their last change.
  int32_t LastMarchType = 0, LastTabId = 0;
  int64_t LastObjId = 0;

  int64_t PlayerId = 0;
  eRaceType RaceType{};
  std::string PlayerIcon, PlayerFrameIcon, AllianceName;
  const std::string& PlayerName() const { return playerName_; }
  void PlayerName(std::string_view name) { Rename(playerName_, name); }
  const std::string& AllianceNick() const { return allianceNick_; }
  void AllianceNick(std::string_view nick) { Rename(allianceNick_, nick); }
  int64_t AllianceId() const { return allianceId_; }
  void AllianceId(int64_t id) { Store(allianceId_, id, Bit::TargetChanged); }

  const host::Vec3& Position() const { return position_; }
  void SetPos(ServerPos pos) {
    if (Store(lastPos_, pos)) position_ = WorldPosition(pos);
  }

  // Of the target as of the last refresh, in the language of the moment.
  const std::string& FullName();
  const std::string& LangName() const { return langName_; }  // the key of that text, where it has one

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  void Rename(std::string& field, std::string_view text) {
    if (Store(field, text)) playerDirty_ = fullNameDirty_ = true;
  }
  void BuildName();
  void NameBuilding();
  void NamePlayer();
  void Name(std::string_view name) {
    fullName_ = name;
    langName_.clear();
  }
  void NameByKey(std::string_view key) {
    fullName_.clear();
    langName_ = key;
  }
  bool TakeTabChange() { return std::exchange(tabIdDirty_, false); }

  int32_t marchType_ = 0, tabId_ = 0;
  int64_t objId_ = 0, allianceId_ = 0;
  std::string playerName_, allianceNick_, fullName_, langName_;
  ServerPos lastPos_;
  host::Vec3 position_{0};
  bool marchTypeDirty_ = false, tabIdDirty_ = false, playerDirty_ = false, fullNameDirty_ = false;
};

}  // namespace SlgGame
