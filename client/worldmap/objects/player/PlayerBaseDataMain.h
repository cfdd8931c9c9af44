#pragma once
#include <string>
#include <unordered_set>

#include "game/eRaceType.h"
#include "host/base/Math.h"
#include "worldmap/objects/player/ZarnDataBaseMain.h"

namespace SlgGame {

class MapCastle;

// What the world map knows of the player. The hot-update half fills it; his castle enters itself and its places.
class PlayerBaseDataMain : public ZarnDataBaseMain {
 public:
  static PlayerBaseDataMain& Inst();

  int64_t PlayerId = 0;
  eRaceType RaceType = eRaceType::None;
  int64_t AllianceId = 0;  // 0 or less for none
  int64_t AllianceMasterId = 0;
  MapCastle* MyCastle = nullptr;
  int32_t DestServerId = 0;   // his home
  int32_t CrossServerID = 0;  // where he has crossed to
  host::Vec3 OriginalCastlePos{0}, CrossCastlePos{0};
  std::string PlayerName, PlayerIcon, PlayerIconFrame;
  std::string MapConfID;  // the row of the map that he is on
  int64_t MapInstanceID = 0;
  int32_t VipLevel = 0;

  void Init() override { PlayerId = AllianceId = AllianceMasterId = 0; }
  void Clear(int clearMode) override;

  bool InCrossServer() const { return CrossServerID != 0 && CrossServerID != DestServerId; }
  // His home while he watches none (below 0).
  int32_t WatchServerID() const { return watchServerID < 0 ? DestServerId : watchServerID; }
  void WatchServerID(int32_t serverId) { watchServerID = serverId; }
  bool InWatchServer() const { return PresentServer() != WatchServerID(); }
  // The one that the map shows.
  int32_t CurrentServerID() const { return InWatchServer() ? watchServerID : PresentServer(); }
  int32_t CastleLevel() const;  // 1 without a castle

  bool IsEnemyPlayer(int64_t playerId) const { return _enemyPlayerIdList.contains(playerId); }
  void AddEnemyPlayer(int64_t playerId) { _enemyPlayerIdList.insert(playerId); }
  bool RemoveEnemyPlayer(int64_t playerId) { return _enemyPlayerIdList.erase(playerId); }
  bool IsEnemyAlliance(int64_t allianceId) const { return _enemyAllianceIdList.contains(allianceId); }
  void AddEnemyAlliance(int64_t allianceId) { _enemyAllianceIdList.insert(allianceId); }
  bool RemoveEnemyAlliance(int64_t allianceId) { return _enemyAllianceIdList.erase(allianceId); }

 private:
  int32_t PresentServer() const { return InCrossServer() ? CrossServerID : DestServerId; }

  int32_t watchServerID = -1;
  std::unordered_set<int64_t> _enemyAllianceIdList, _enemyPlayerIdList;
};

}  // namespace SlgGame
