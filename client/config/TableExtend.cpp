#include "config/TableExtend.h"

#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableItem_Main.h"
#include "host/base/Text.h"
#include "localization/Lang.h"
#include "worldmap/objects/MapUtils.h"

namespace SlgGame {

namespace {

// Texts write a place as "{0}", or with white space in and around the braces, which goes too.
void FillPlace(std::string& text, size_t place, const std::string& value) {
  for (size_t open = 0; (open = text.find('{', open)) != std::string::npos;) {
    size_t close = text.find('}', open);
    if (close == std::string::npos) return;
    if (host::Trim(std::string_view(text).substr(open + 1, close - open - 1)) != ToText(place)) {
      ++open;
      continue;
    }
    while (open > 0 && std::isspace(uint8_t(text[open - 1]))) --open;
    text.replace(open, close + 1 - open, value);
    open += value.size();
  }
}

std::string ItemText(std::string_view key, const std::vector<std::string_view>& parameters) {
  std::string text = Lang::Get(key);
  for (size_t i = 0; i < parameters.size(); ++i) {
    std::string place = "{" + ToText(i) + "}";
    for (size_t at = 0; (at = text.find(place, at)) != std::string::npos; at += parameters[i].size())
      text.replace(at, place.size(), parameters[i]);
  }
  return text;
}

}  // namespace

std::string TableExtend::LangSkillDescFormat(const TableMain::TableBattle_Skill& field, std::string_view strFmtColor) {
  std::string text = Lang::Get(field.LangSkillDescribe);
  for (size_t i = 0; i < field.SkillDescribeSupply.size(); ++i)
    FillPlace(text, i, MapUtils::ParseColorText(field.SkillDescribeSupply[i], strFmtColor));
  return text;
}

std::string TableExtend::ItemLangName(const TableMain::TableItem_Main& itemCfg) {
  return ItemText(itemCfg.LangName, itemCfg.NameParam);
}
std::string TableExtend::ItemLangDesc(const TableMain::TableItem_Main& itemCfg) {
  return ItemText(itemCfg.LangDesc, itemCfg.DescParam);
}

}  // namespace SlgGame
