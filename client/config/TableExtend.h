#pragma once
#include <regex>
#include <string>
#include <string_view>

namespace SlgGame {

namespace TableMain {
struct TableBattle_Skill;
struct TableItem_Main;
}  // namespace TableMain

// Texts of table rows in the player's language, with the row's own values in their places ({0}, {1}...).
struct TableExtend {
  static const std::regex& langSkillDescRe_Cut();  // a place or a tag
  static const std::regex& langSkillDescRe_Num();  // a percent sign or a number
  // Place i: "{0}", also with white space in and before the braces.
  static const std::regex& GetLangSkillDescRe_Param(int i);

  // The values are shown in this colour (hex digits), where one is given.
  static std::string LangSkillDescFormat(const TableMain::TableBattle_Skill& field, std::string_view strFmtColor);
  static std::string ItemLangName(const TableMain::TableItem_Main& itemCfg);
  static std::string ItemLangDesc(const TableMain::TableItem_Main& itemCfg);
};

}  // namespace SlgGame
