/*
 * Checks names, icons and the polygon test against a few table rows written as JSON. The fixture
 * answers each text lookup itself, so no language file is needed.
 */
#include "platform/GameUtils.h"

#include "config/ConfigTest.h"
#include "config/tables/TableMonster_Template.h"
#include "facade/Localize.h"

using namespace SlgGame;

namespace {

struct GameUtilsTest : ConfigTest {
  GameUtilsTest() {
    SlgGame::Facade::Localize::GetHotfixStringPatch = {
        [](std::string_view key) { return key == "wolf" ? "Snow Wolf" : "{0} the Robot"; }};
  }
  // The hook is static and would otherwise answer in later tests too.
  ~GameUtilsTest() override { SlgGame::Facade::Localize::GetHotfixStringPatch = nullptr; }
};

TEST_F(GameUtilsTest, NamesAndIconsComeFromTheTables) {
  Rows(
      R"({"Lang_Patch": [{"id": "Mercenary_Dig2_pvp_robotname"}, {"id": "wolf"}],
           "Monster_Template": [{"id": 1}, {"id": 2}],
           "Monster_TemplateReplace": [{"id": "a", "TemplateId": 1, "LangMonsterName": "wolf"}],
           "DressUp": [{"id": "7", "icon": "crown"}, {"id": "8"}, {"id": "none", "icon": ""},
                       {"id": "avatars1", "icon": "never"}]})");
  // Must stand before Init: the robot text is still empty, so formatting gives nothing.
  EXPECT_EQ(GameUtils::ReplacePlayerName("Ann&"), "");
  GameUtils::Init();
  // A mark inside the name changes nothing, and braces in a name are shown as they are, not read
  // as a placeholder.
  for (auto [name, shown] : {std::pair("Ann&", "Ann the Robot"), {"A&n", "A&n"}, {"", ""}, {"{1}&", "{1} the Robot"}})
    EXPECT_EQ(GameUtils::ReplacePlayerName(name), shown);
  EXPECT_EQ(GameUtils::GetPlayerName("Ann", "") + GameUtils::GetPlayerName("Bo", "X"), "Ann[X]Bo");

  EXPECT_EQ(GameUtils::ReplaceMonsterName(*TableMain::TableMonster_Template::Get(1)), "Snow Wolf");
  EXPECT_EQ(GameUtils::ReplaceMonsterName(*TableMain::TableMonster_Template::Get(2)), std::nullopt);
  // "8" has a row without an icon and "9" has no row, so both keep their id; "avatars1" keeps its
  // own despite its row.
  for (auto [head, icon] : {std::pair("7", "crown"), {"8", "8"}, {"9", "9"}, {"none", ""}, {"avatars1", "avatars1"}, {"", ""}})
    EXPECT_EQ(GameUtils::GetPlayerIcon(head), icon);
}

TEST(GameUtils, APolygonLiesOnTheGround) {
  // Four corners and a ninth number that belongs to none.
  const float square[] = {0, 0, 1, 0, 1, 1, 0, 1, 9};
  EXPECT_TRUE(GameUtils::CheckPointInPolygon({0.5f, 7, 0.5f}, square));
  EXPECT_FALSE(GameUtils::CheckPointInPolygon({0.5f, 0.5f, 1.5f}, square));
  // A single number makes no corner, so nothing is inside.
  EXPECT_FALSE(GameUtils::CheckPointInPolygon({0, 0, 0}, std::span(square, 1)));
}

}  // namespace
