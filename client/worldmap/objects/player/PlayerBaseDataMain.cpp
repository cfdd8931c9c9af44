#include "worldmap/objects/player/PlayerBaseDataMain.h"

#include "engine/core/ClearMode.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame {

PlayerBaseDataMain& PlayerBaseDataMain::Inst() {
  static auto* inst = new PlayerBaseDataMain;
  return *inst;
}

void PlayerBaseDataMain::Clear(int clearMode) {
  _enemyAllianceIdList.clear();
  _enemyPlayerIdList.clear();
  if (clearMode != ClearMode::ForLogin) return;
  PlayerId = AllianceId = AllianceMasterId = 0;
  VipLevel = 0;
  MapConfID.clear();
  CrossServerID = 0;
  watchServerID = -1;  // or the next world would take no marches but those of another
  // The next castle hasn't moved here from the last one's place.
  MyCastle = MapCastle::MyCastle = nullptr;
  OriginalCastlePos = CrossCastlePos = host::Vec3(0);
}

int32_t PlayerBaseDataMain::CastleLevel() const { return MyCastle ? MyCastle->Level() : 1; }

}  // namespace SlgGame
