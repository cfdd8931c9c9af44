// The one member of util/CommonUtil.h that needs the map.
#include "host/base/Format.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame {

std::string CommonUtil::PlayerInfo::GetPlayerInfo() {
  return host::Format("CastleLevel={0},MainTaskId={1},MainTaskState={2}", MapCastle::MyCastle ? MapCastle::MyCastle->Level() : -1,
                      MainTaskId, MainTaskState);
}

}  // namespace SlgGame
