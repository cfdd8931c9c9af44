#pragma once
#include <string>
#include <vector>

namespace SlgGame::Hotfix {

enum class ServerState { Smooth, Busy, Full };

// One of the worlds that a player can choose.
struct ServerInfo {
  int id = 0;
  std::string name;  // "S12 Ravenhold"
  ServerState state = ServerState::Smooth;
  int players = 0;
  int ownLevel = 0;  // of the player's castle there; 0 for none
};

// The newest first.
std::vector<ServerInfo> MakeServers(int count);

// Where the player most likely wants to go: the own castle of the highest level, else the emptiest world.
const ServerInfo* RecommendedServer(const std::vector<ServerInfo>& servers);

}  // namespace SlgGame::Hotfix
