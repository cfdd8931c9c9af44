/*
 * Builds a made-up list of worlds from a seeded generator, and ranks such a list to pick the one
 * to offer first.
 */
#include "sample/hotfix/login/ServerList.h"

#include <algorithm>
#include <random>

#include "host/base/Format.h"

namespace SlgGame::Hotfix {

std::vector<ServerInfo> MakeServers(int count) {
  constexpr const char *first[] = {"Raven", "Storm", "Iron",  "Ember", "Frost", "Silver",
                                   "Wolf",  "Sun",   "Thorn", "Moon",  "Stone", "Lion"},
                       *last[] = {"hold", "gate", "mere", "ford", "crest", "watch", "fall", "haven", "reach", "moor"};
  std::mt19937 random(3);  // the same worlds every time
  std::vector<ServerInfo> servers;
  // The draws start at the highest id, so another count gives the same id another name and crowd.
  for (int id = count; id > 0; --id) {
    ServerInfo server{
        .id = id, .name = host::Format("S{0} {1}{2}", id, first[random() % std::size(first)], last[random() % std::size(last)])};
    server.players = 300 + int(random() % 9'700);
    server.state = server.players > 9'000 ? ServerState::Full : server.players > 6'000 ? ServerState::Busy : ServerState::Smooth;
    if (id % 250 == 12) server.ownLevel = 12;  // as on the one map that lies behind them all
    servers.push_back(std::move(server));
  }
  return servers;
}

const ServerInfo* RecommendedServer(const std::vector<ServerInfo>& servers) {
  // The tuple compares from left to right: a world with room beats a full one even if the player's
  // castle is in the full one, then the higher castle wins, then the smaller crowd.
  auto best = std::ranges::max_element(servers, {}, [](const ServerInfo& server) {
    return std::tuple(server.state != ServerState::Full, server.ownLevel, -server.players);
  });
  // Points into the caller's vector, so it lasts only as long as that stays unchanged.
  return best == servers.end() ? nullptr : &*best;
}

}  // namespace SlgGame::Hotfix
