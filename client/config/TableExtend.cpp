/*
 * Fetches the text that a row names from Lang and puts the row's own values in its numbered
 * places. Items use plain replacement, so only an exact "{0}" counts; skill descriptions go
 * through cached regexes that also allow white space, and their values are coloured first.
 */
#include "config/TableExtend.h"

#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableItem_Main.h"
#include "host/base/Strings.h"
#include "localization/Lang.h"
#include "util/text/ColorText.h"

namespace SlgGame {

namespace {

std::string ItemText(std::string_view key, const std::vector<std::string_view>& parameters) {
  std::string text = Lang::Get(key);
  for (size_t i = 0; i < parameters.size(); ++i) text = host::ReplaceAll(text, "{" + ToText(i) + "}", parameters[i]);
  return text;
}

}  // namespace

const std::regex& TableExtend::langSkillDescRe_Cut() {
  // The lazy quantifier ends a tag at its first closing bracket, so the text between two tags
  // isn't matched with them.
  static const std::regex cut(R"(\{\d+\}|<.*?>)");
  return cut;
}

const std::regex& TableExtend::langSkillDescRe_Num() {
  static const std::regex number(R"(%|\d+)");
  return number;
}

const std::regex& TableExtend::GetLangSkillDescRe_Param(int i) {
  static std::unordered_map<int, std::regex> places;
  // A regex is compiled at the first use of its number. References handed out stay valid while the
  // map grows, since unordered_map doesn't move its elements.
  return places.try_emplace(i, R"(\s*\{\s*)" + ToText(i) + R"(\s*\})").first->second;
}

std::string TableExtend::LangSkillDescFormat(const TableMain::TableBattle_Skill& field, std::string_view strFmtColor) {
  std::string text = Lang::Get(field.LangSkillDescribe);
  for (int i = 0; std::string_view entry : field.SkillDescribeSupply) {
    std::string value;  // in a replacement "$" would name a part of the match
    // "$5" goes in as "$$5" and comes out as "$5".
    for (char c : ColorText(entry, strFmtColor)) value.append(c == '$' ? 2 : 1, c);
    text = std::regex_replace(text, GetLangSkillDescRe_Param(i++), value);
  }
  return text;
}

std::string TableExtend::ItemLangName(const TableMain::TableItem_Main& itemCfg) {
  return ItemText(itemCfg.LangName, itemCfg.NameParam);
}
std::string TableExtend::ItemLangDesc(const TableMain::TableItem_Main& itemCfg) {
  return ItemText(itemCfg.LangDesc, itemCfg.DescParam);
}

}  // namespace SlgGame
