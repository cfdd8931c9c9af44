/*
 * Turns stored names, monster rows and icon ids into what the player sees. Robot names need Init
 * first, as it loads the text they are formatted with; nothing else here keeps state. The polygon
 * test stands apart and works on plain numbers.
 */
#include "platform/GameUtils.h"

#include "config/tables/TableDressUp.h"
#include "config/tables/TableMonster_Template.h"
#include "config/tables/TableMonster_TemplateReplace.h"
#include "host/physics/PolygonCollider2D.h"
#include "localization/Lang.h"

namespace SlgGame {

char GameUtils::MirrorReplaceChar = '&';
std::string GameUtils::MirrorReplaceInfo;

// No error where the text is missing: a game may have no robots.
void GameUtils::Init() { LangMainMod::Inst().GetInto(MirrorReplaceInfo, "Mercenary_Dig2_pvp_robotname", {}, false); }

std::string GameUtils::ReplacePlayerName(std::string_view playerName) {
  // One closing mark is cut, so "Ann&&" is formatted as "Ann&".
  if (!playerName.ends_with(MirrorReplaceChar)) return std::string(playerName);
  return Format(MirrorReplaceInfo, playerName.substr(0, playerName.size() - 1));
}

std::optional<std::string> GameUtils::ReplaceMonsterName(const TableMain::TableMonster_Template& monster) {
  std::vector<TableMain::TableMonster_TemplateReplace*> rows;
  TableMain::TableMonster_TemplateReplace::GetConfig("TemplateId", monster.id, rows);
  // Null entries are passed over and the first row left wins, so with several rows for one
  // TemplateId the order from GetConfig decides.
  const auto row = std::ranges::find_if(rows, [](const auto* read) { return read != nullptr; });
  if (row == rows.end()) return {};
  return Lang::Get((*row)->LangMonsterName);
}

std::string GameUtils::GetPlayerIcon(std::string_view headIcon) {
  // A row for an id that starts with "avatars" has no effect. An icon that is present but empty
  // still replaces the id.
  auto* dress = headIcon.empty() || headIcon.starts_with("avatars") ? nullptr : TableMain::TableDressUp::Get(headIcon);
  return std::string(dress && !dress->icon.Absent() ? std::string_view(dress->icon) : headIcon);
}

std::string GameUtils::GetPlayerName(std::string_view playerName, std::string_view nickName) {
  return nickName.empty() ? std::string(playerName) : Format("[{0}]{1}", nickName, playerName);
}

bool GameUtils::CheckPointInPolygon(const host::Vec3& p, std::span<const float> polygonPoint) {
  static_assert(sizeof(host::Vec2) == 2 * sizeof(float));
  // Height p.y plays no part, and an odd last number is dropped.
  return host::InsidePolygon({reinterpret_cast<const host::Vec2*>(polygonPoint.data()), polygonPoint.size() / 2}, {p.x, p.z});
}

}  // namespace SlgGame
