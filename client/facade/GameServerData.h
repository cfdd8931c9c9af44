#pragma once
#include <cstdint>
#include <string>

namespace ServerData {

// The game server that the player is on, and who he is there.
struct GameServerData {
  int32_t accountid = 0;
  std::string addr;
  int32_t playerid = 0;
  std::string port;
  int32_t ret = 0;
  int32_t serverid = 0;
  int32_t tempkey = 0;
};

}  // namespace ServerData
