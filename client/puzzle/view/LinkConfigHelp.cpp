/*
 * Answers which equipment type belongs to a colour from a map that is built out of two tables on
 * the first lookup, and dropped at a restart so that the next lookup reads them anew.
 */
#include "puzzle/view/LinkConfigHelp.h"

#include "config/tables/TableKPChip_Function.h"
#include "config/tables/TableLink_Chip.h"
#include "engine/core/AtRestart.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

bool isInit = false;
std::map<EColor, int32_t> LinkColor2EquipTypeDic;

}  // namespace

void LinkConfigHelp::InitConfig() {
  if (std::exchange(isInit, true)) return;
  // The first chip of a colour that has a function row decides; a chip without one leaves its
  // colour open to a later chip.
  for (const TableLink_Chip* chip : TableLink_Chip::array()) {
    if (!chip || chip->color == 0 || LinkColor2EquipTypeDic.contains(EColor(chip->color))) continue;
    if (const auto* function = SlgGame::TableMain::TableKPChip_Function::Get(chip->id))
      LinkColor2EquipTypeDic[EColor(chip->color)] = function->equip_type;
  }
}

void LinkConfigHelp::Forget() {
  isInit = false;
  LinkColor2EquipTypeDic.clear();
}
static const VlkGame::AtRestart renew(&LinkConfigHelp::Forget);

int32_t LinkConfigHelp::ChipFromColorGetId(EColor color) {
  InitConfig();
  auto found = LinkColor2EquipTypeDic.find(color);
  return found == LinkColor2EquipTypeDic.end() ? 0 : found->second;
}

}  // namespace Assets::AOTAssembly::Game::Link
