/*
 * Loads the chip table into a map by id, links each chip to its property row and answers lookups
 * by id, bonus, colour or type. Forget merely sets a flag; the next GetInstance rebuilds the
 * catalogue. LevelController's static getters all go through that call, so they see the new rows.
 */
#include "puzzle/basics/LevelConf.h"

#include "config/tables/TableLink_ChipProperty.h"
#include "engine/core/AtRestart.h"
#include "puzzle/basics/Match3Config.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// By chip id.
constexpr std::array kColors = {ColorNone, ColorBlue, ColorGreen, ColorOrange, ColorPurple, ColorRed, ColorYellow};

bool forgotten = false;

}  // namespace

LevelConf& LevelConf::GetInstance() {
  LevelConf& conf = SingletonBase::GetInstance();
  if (forgotten) {
    // Assigned in place, so references to the catalogue stay good, though chip pointers got
    // earlier may not match it. The flag falls only afterwards: if the constructor throws, the
    // next caller tries again.
    conf = LevelConf();
    forgotten = false;
  }
  return conf;
}

void LevelConf::Forget() { forgotten = true; }
static const VlkGame::AtRestart renew(&LevelConf::Forget);

LevelConf::LevelConf() {
  auto properties = SlgGame::TableMain::TableLink_ChipProperty::array();
  for (TableLink_Chip* chip : TableLink_Chip::array()) {
    // Of rows with the same id the first is kept, and later ones get no properties linked.
    if (!chip || !m_chipDefs.emplace(chip->ChipId(), chip).second) continue;
    auto found = std::ranges::find_if(properties, [&](auto* row) { return row && row->id == chip->id; });
    // The link is written into the table's own row. It is null for a chip without a property row,
    // so callers must check it.
    chip->Properties = found == properties.end() ? nullptr : *found;
  }
  TableLink_Chip *blue = GetChipData(BLUE), *red = GetChipData(RED);
  if (!blue || !red) throw std::out_of_range("Link_Chip lacks the blue chip (1) or the red one (5)");
  const Match3Config& config = Match3Config::Instance();
  origin_blue_icon = std::string_view(blue->Icon);
  origin_red_icon = std::string_view(red->Icon);
  origin_blue_skin = std::string_view(blue->Skin);
  origin_red_skin = std::string_view(red->Skin);
  origin_blue_DestroyChipDefaultEffect = config.DestroyChipDefaultEffect.at(BLUE);
  origin_red_DestroyChipDefaultEffect = config.DestroyChipDefaultEffect.at(RED);
  origin_blue_DestroyChipEffect = config.DestroyChipEffect.at(BLUE);
  origin_red_DestroyChipEffect = config.DestroyChipEffect.at(RED);
}

TableLink_Chip* LevelConf::GetChipData(uint32_t chipId) const {
  auto found = m_chipDefs.find(chipId);
  return found == m_chipDefs.end() ? nullptr : found->second;
}

TableLink_Chip* LevelConf::GetChipData(EBonusType bonusType) const { return FirstWith(&TableLink_Chip::bonus_type, bonusType); }
TableLink_Chip* LevelConf::GetChipData(EColor color) const { return FirstWith(&TableLink_Chip::color, color); }
TableLink_Chip* LevelConf::GetChipByType(EChipType chipType) const { return FirstWith(&TableLink_Chip::_ChipType, chipType); }

TableLink_Chip* LevelConf::FirstWith(int32_t TableLink_Chip::* column, int32_t value) const {
  // The map keeps the order of insertion, which is that of the table: if chips 7 to 10 share a
  // type, 7 is given.
  for (const auto& [id, chip] : m_chipDefs)
    if (chip->*column == value) return chip;
  return nullptr;
}

EColor LevelConf::GetChipColor(uint32_t chipId) const { return chipId < kColors.size() ? kColors[chipId] : ColorNone; }

uint32_t LevelConf::GetChipIDFromColor(EColor color) const {
  // ColorNone is found at index 0, so 0 comes back both for it and for a colour not listed.
  auto found = std::ranges::find(kColors, color);
  return found == kColors.end() ? 0 : uint32_t(found - kColors.begin());
}

std::string LevelConf::GetSkinColor(EColor color) const {
  // Only the name is swapped, not the chip: with the switch on, ColorRed gives "blue".
  if (_switchBlueAndRed && (color == ColorBlue || color == ColorRed)) color = color == ColorBlue ? ColorRed : ColorBlue;
  // "ColorRed" loses its first five letters and becomes "red".
  std::string name = NameText(color).erase(0, std::string_view("Color").size());
  if (!name.empty()) name[0] = char(name[0] - 'A' + 'a');
  return name;
}

bool LevelController::HasInit = false;

LevelController& LevelController::Inst() { return GetInstance(); }

}  // namespace Assets::AOTAssembly::Game::Link
