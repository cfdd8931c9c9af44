#pragma once
// How players and monsters are named and pictured.
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "host/base/Math.h"

namespace SlgGame {

namespace TableMain {
struct TableMonster_Template;
}

struct GameUtils {
  static char MirrorReplaceChar;         // ends the name of a robot
  static std::string MirrorReplaceInfo;  // how such a name is shown; empty before Init

  static void Init();
  static std::string ReplacePlayerName(std::string_view playerName);
  // None where the monster keeps its own.
  static std::optional<std::string> ReplaceMonsterName(const TableMain::TableMonster_Template& monster);
  static std::string GetPlayerIcon(std::string_view headIcon);
  static std::string GetPlayerName(std::string_view playerName, std::string_view nickName);  // "[nick]name"
  // On the ground: the corners are x, z, x, z...
  static bool CheckPointInPolygon(const host::Vec3& p, std::span<const float> polygonPoint);
};

}  // namespace SlgGame
