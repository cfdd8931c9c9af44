/*
 * Checks how Common_Params texts become values and how long these are cached, then the weights of
 * resources and the soldiers of monsters, which draw on other tables. Each test writes its rows as
 * JSON into ConfigTest's database in memory and compares what the lookups return. The caches
 * behind the lookups can outlive a test, so the fixture empties them at its end.
 */
#include "config/CommonParam.h"

#include <gmock/gmock.h>

#include "config/ConfigTest.h"
#include "config/TableResMineEx.h"
#include "config/ZarnGameConfigExtend.h"
#include "config/tables/TableMonster_Deploy.h"
#include "messages/game/basics.h"
#include "worldmap/objects/kinds/monster/TableMonsterEx.h"

using namespace SlgGame;
using namespace SlgGame::TableMain;
using testing::ElementsAre;

namespace {

struct Params : ConfigTest {
  // Runs before ~ConfigTest, which closes the database. Without the Clear, a value cached by one
  // test, such as 7 for "Missing", would answer in the next.
  ~Params() override {
    CommonParamUtil::Clear();
    TableMonsterEx::Clear();
    ECS::Zarn::UnitInfoTable::Clear();
  }
};

}  // namespace

TEST_F(Params, ConvertToWhatIsAskedFor) {
  Rows(R"({"Common_Params": [
    {"id": 1, "ParameterName": "SignMax", "ParameterValue": " 20 "},
    {"id": 2, "ParameterName": "Speed", "ParameterValue": "2.5"},
    {"id": 3, "ParameterName": "Size", "ParameterValue": "3#4#5"},
    {"id": 4, "ParameterName": "Scales", "ParameterValue": "0.5#1e1#"},
    {"id": 5, "ParameterName": "Names", "ParameterValue": ""},
    {"id": 6, "ParameterName": "Bad", "ParameterValue": "3##5"}]})");
  EXPECT_EQ(CommonParam<int32_t>::GetValue("SignMax"), 20);
  EXPECT_EQ(CommonParam<std::string>::GetValue("SignMax"), " 20 ");
  EXPECT_EQ(CommonParam<float>::GetValue("Speed"), 2.5f);
  EXPECT_THAT(CommonParam<std::vector<int32_t>>::GetValue("Size"), ElementsAre(3, 4, 5));
  // The trailing '#' leaves an empty third part, which is 0 for a float. For an int32_t the empty
  // part in "3##5" throws.
  EXPECT_THAT(CommonParam<std::vector<float>>::GetValue("Scales"), ElementsAre(0.5f, 10, 0));
  EXPECT_THAT(CommonParam<std::vector<std::string>>::GetValue("Names"), ElementsAre(""));
  EXPECT_THROW(CommonParam<std::vector<int32_t>>::GetValue("Bad"), std::invalid_argument);
  // A row that is there but doesn't fit gives 0, not the default 5: "2.5" is no int32_t.
  EXPECT_EQ(CommonParam<int32_t>::GetValue("Speed", 5), 0);
  EXPECT_EQ(CommonParam<float>::GetValue("Bad", 5), 0);

  // The first call caches its default 7, so neither the new row nor the later default 1 shows
  // until Clear.
  EXPECT_EQ(CommonParam<int32_t>::GetValue("Missing", 7), 7);
  Rows(R"({"Common_Params": [{"id": 7, "ParameterName": "Missing", "ParameterValue": "8"}]})");
  EXPECT_EQ(CommonParam<int32_t>::GetValue("Missing", 1), 7);
  CommonParamUtil::Clear();
  EXPECT_EQ(CommonParam<int32_t>::GetValue("Missing", 1), 8);

  float value = 0;
  EXPECT_FALSE(CommonParamUtil::ChangeStrToFloat("", value, 7));
  EXPECT_EQ(value, 7);
  EXPECT_FALSE(CommonParamUtil::ChangeStrToFloat("1.2.3", value, 7));
  EXPECT_EQ(value, 0);
}

TEST_F(Params, WeighResources) {
  Rows(R"({
    "Common_Params": [{"id": 1, "ParameterName": "ResOreWeight", "ParameterValue": "3"},
                      {"id": 2, "ParameterName": "ResWoodWeight", "ParameterValue": "2"}],
    "Resource_Icon": [{"id": "ResOre", "ClientSearch": 3}],
    "Map_Resource": [{"id": 5, "ResourceType": "ResOre", "ResourceModelId": 9}, {"id": 6, "ResourceType": "5"}],
    "Model_Map": [{"id": 9}],
    "Alliance_Build": [{"id": 5, "Para4": "3"}]})");
  const int64_t mine = 300'001, building = 1'900'001, castle = 100'001;
  // Row 5 weighs 3 without a target or for the mine, 2 for the building and 1 for the castle. Row
  // 6, whose type is a plain number, and the absent 99 both weigh 1.
  struct {
    int32_t id;
    int64_t target;
    float weight;
  } cases[] = {{0, mine, 1}, {5, 0, 3}, {5, mine, 3}, {5, building, 2}, {5, castle, 1}, {6, mine, 1}, {99, mine, 1}};
  for (auto& one : cases)
    EXPECT_EQ(ZarnGameConfigExtend::GetResWeightConst(one.id, one.target), one.weight) << one.id << " " << one.target;

  EXPECT_EQ(TableResMineEx::Get(5).ResId(), 5);
  EXPECT_TRUE(TableResMineEx::Get(5).ModelMapCfg);
  // An id without a row still gives an object that can be asked; its resource is 0.
  EXPECT_EQ(TableResMineEx::Get(99).ResId(), 0);
}

TEST_F(Params, MonstersBringTheirSoldiers) {
  Rows(R"({"Monster_Deploy": [{"id": 7, "MainHero": "Ada", "monsterSolider": {"30": 5, "10": 7},
                               "monsterSoliderDisplay": {"30": 1, "10": 2, "20": 3}}],
           "Unit_General": [{"id": 10, "BattleModel": 1}, {"id": 20, "BattleModel": 1, "UnitType": 6}, {"id": 30, "BattleModel": 1}],
           "Model_Base": [{"id": 1}]})");
  auto monster = TableMonsterEx::Get(TableMonster_Deploy::Get(7));
  EXPECT_EQ(monster, TableMonsterEx::Get(TableMonster_Deploy::Get(7)));
  EXPECT_FALSE(TableMonsterEx::Get(nullptr));
  // 5 + 7 from monsterSolider; the numbers in monsterSoliderDisplay don't count.
  EXPECT_EQ(monster->ArmyCnt(), 12);
  ASSERT_EQ(monster->GetArmyInfos().size(), 2u);
  // The soldiers keep the order of the text, 30 before 10, while the units below come by rising
  // id.
  EXPECT_EQ(monster->GetArmyInfos()[0]->SoldierId(), 30);
  std::vector<int64_t> units;
  for (auto& unit : monster->GetUnitInfoExs()) units.push_back(unit.unitInfo->unitId);
  EXPECT_THAT(units, ElementsAre(10, 20, 30));
  // Unit 20, the one with UnitType 6.
  EXPECT_EQ(monster->GetUnitInfoExs()[1].formationPosition, ECS::Zarn::EFormationPosition::Cannon);
}
