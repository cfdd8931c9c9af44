/*
 * Tests FightShared on small tables written as JSON into a test database. Load fills in the battle
 * parameters and reads them into FightConst, while Units supplies the rows from which records are
 * made. Errors are checked through the lines that log collects, so several tests take those lines
 * after each step. Constants, records and the skin hook are static: the fixture clears the
 * records, the parameters and the hook after each test, but the constants keep their values.
 */
#include "battle/FightShared.h"

#include <gmock/gmock.h>

#include "army/data/UnitInfo.h"
#include "battle/FightConst.h"
#include "config/CommonParam.h"
#include "config/ConfigTest.h"
#include "engine/core/D.h"
#include "host/base/LogLines.h"
#include "worldmap/objects/hooks/MapMainFix.h"

using namespace SlgGame;
using namespace ECS::Zarn;
using testing::ElementsAre, testing::HasSubstr;
using enum FightShared::EUnitType;

namespace {

struct FightTables : ConfigTest {
  FightTables() { VlkGame::D::InitLogCallback(false, false, false, true); }
  ~FightTables() override {
    FightShared::Clear();
    CommonParamUtil::Clear();
    MapMainFix::GetBigSceneSkinData = {};
  }

  // Each required one is "1", unless it is given; an empty value leaves its row out.
  void Load(std::map<std::string, std::string> values) {
    // Emplace doesn't touch a key that is already there, so what the test gives wins. This one
    // stands apart from the list below because a bare "1" is not a pair of numbers.
    values.emplace("fight_site_space", "1_1");
    std::istringstream required(
        "team_move_angle_determine team_turn_rotate_speed team_turn_rotate_delay_time team_radius_vary team_radius_key "
        "change_embattle_distance Min_Battle_Damage_Random_Offset Max_Battle_Damage_Random_Offset PowerMax RoundTime "
        "BloodStripColour TroopsWorldShowColorRZ TroopsWorldShowColorJL TroopsWorldShowColorSZ TroopsWorldShowColorXL "
        "TroopsShadowTranslucent TroopsShadowHeight TroopsWorldShowRandom RetreatSuccessDistance MyArmyFarViewResName "
        "OtherArmyFarViewResName MonsterFarViewResName GatherMonsterFarViewResName NPCFarViewResName MarchModel_Attack "
        "MarchModel_Collect MarchModel_Spy MarchModel_Discovery MarchModel_AttackPerform BattleFieldMappingScale "
        "BattleModelMappingScale AttackColor DefenceColor AllyColor MoveSpeedInBattleField");
    for (std::string key; required >> key;) values.emplace(key, "1");
    std::string rows;
    for (int id = 0; const auto& [key, value] : values)
      if (!value.empty())
        rows += Format(R"({0}{{"id": {1}, "key": "{2}", "value": "{3}"}})", rows.empty() ? "" : ",", ++id, key, value);
    // A test may load more than once. Both the stored table and the rows already read from it have
    // to go, or the values of the load before would still be found.
    Database().ExecuteNonQuery("DROP TABLE IF EXISTS Battle_GameParams");
    TableMain::TableUtil::TableManager::Clear();
    Rows(R"({"Battle_GameParams": [)" + rows + "]}");
    FightShared::LoadFightConstConfig();
  }

  void Units() {
    // The gaps in these rows are what the tests feed on: behaviour 2 has two numbers instead of
    // three, behaviour 3 has no row, and neither has model 6, which unit 2 asks for.
    Rows(
        R"({"Unit_General": [{"id": 1, "BattleModel": 5, "SkillBorn": 9, "PerformAI": [1, 2, 3], "WaveEffect": 2}, {"id": 2, "BattleModel": 6}],
             "Model_Base": [{"id": 5, "ECSUnitModel": "Man.asset"}],
             "Battle_Skill": [{"id": 9, "SkillAction": "a", "SkillAction2": "b"}],
             "Uint_PerformAI": [{"id": 1, "TagType": 3, "Value": [1, 1, 4]}, {"id": 2, "Value": [1, 1]}],
             "KPMecha_Main": [{"id": "m", "unitId": 1, "modelId": 5}],
             "KPMecha_Equip": [{"id": "gun", "type": 5, "bigmap_skin": "Gun", "bigmap_root": "shoulder", "EquipAssetOffset": {"7": "1|2|3"}},
                               {"id": "body", "type": 2, "bigmap_id": 7, "bigmap_skin": "Body"}]})");
  }

  host::LogLines log;
};

}  // namespace

TEST_F(FightTables, ConstantsAreReadByTheirRules) {
  // A value that no table gives, to show that the load puts the default of 10 back.
  FightConst::BattleFieldWidth = 3;
  Load({{"RoundTime", "2500"},
        {"MoveSpeedInBattleField", "30"},
        {"fight_site_space", "1_2#3.5_-4"},
        {"BloodStripColour", "0.3_1#0.6"},
        {"TroopsWorldShowColorRZ", "ff0000"},
        {"MarchAttack", "a#b#c"},
        {"SoldierModelTop", "7#4"},
        {"team_radius_key", "1,5"}});
  // The speed of 30 arrives as 3. The radius becomes 0, since "1,5" with a comma is not a number.
  EXPECT_EQ(
      std::tuple(FightConst::ROUNDTIME, FightConst::BattleArmyMoveSpeed, FightConst::TEAM_RADIUS_KEY, FightConst::BattleFieldWidth),
      std::tuple(2.5f, 3.0f, 0.0f, 10.0f));
  EXPECT_THAT(FightConst::FIGHT_SITE_SPACES, ElementsAre(host::Vec2(1, 2), host::Vec2(3.5f, -4)));
  // The second entry, "0.6", has no second number, and 0 takes its place.
  EXPECT_THAT(FightConst::BLOODSTRIPCOLOURS, ElementsAre(std::array{0.3f, 1.0f}, std::array{0.6f, 0.0f}));

  // This load gives neither MarchAttack nor SoldierModelTop, so the values checked below are left
  // from the first one, as is the red that the bad colour fails to replace.
  Load({{"TroopsWorldShowColorRZ", "no colour"}});
  EXPECT_EQ(FightConst::TroopsWorldShowColorRZ, (host::Color{1, 0, 0, 1}));
  EXPECT_EQ(FightConst::SoldierMarchModelBottomSkillId, "c");
  EXPECT_THAT(FightConst::SoldierMarchModelTopInfo, ElementsAre(7, 4));
}

TEST_F(FightTables, ABadParameterStopsTheLoadAndIsNamed) {
  // Each pair breaks a different rule: a required row that is missing, a place with one
  // coordinate, a unit without its count, two attacks where three rows need one each, and a
  // rotation that is no number.
  for (auto [key, value] : {std::pair("PowerMax", ""),
                            {"fight_site_space", "1_2#3"},
                            {"SoldierModelTop", "7"},
                            {"MarchAttack", "a#b"},
                            {"BigGunRotation1", "x"}}) {
    // A load that got as far as this parameter would make it 2, so the 0 checked afterwards proves
    // that the load stopped before it.
    FightConst::SecondTitanDownDelay = 0;
    EXPECT_THAT([&] { Load({{key, value}, {"SecondTitanDownDelay", "2"}}); },
                testing::ThrowsMessage<std::runtime_error>(HasSubstr(key)));
    EXPECT_EQ(FightConst::SecondTitanDownDelay, 0);
  }
}

TEST_F(FightTables, AUnitIsMadeOnceAndSkipsBadBehaviours) {
  Units();
  auto man = FightShared::AddOrGetUnitInfo(1, Soldier, 3);
  ASSERT_TRUE(man);
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("Uint_PerformAI 2"), HasSubstr("Uint_PerformAI 3")));
  EXPECT_THAT(man->Skills, ElementsAre("a", "b"));
  // Of the three behaviours the unit lists, the first alone survives. Its TagType of 3 makes it
  // Move, and its third number, 4, is also its longest time.
  ASSERT_EQ(man->aIDriveDatas.size(), 1u);
  EXPECT_EQ(std::pair(man->aIDriveDatas[0]->state, man->aIDriveDatas[0]->maxSpaceTime), std::pair(EArmyState::Move, 4.0f));
  EXPECT_EQ(FightShared::AddOrGetUnitInfo(1, Soldier, 8), man);
  EXPECT_EQ(man->layer, 8);

  auto car = FightShared::AddOrGetUnitInfo(5, Car, 0);
  // A car has no row in Unit_General, so its marchScale is the default of 1 and its trailResIndex
  // is the one a new record starts with.
  EXPECT_EQ(std::tuple(car->unitId, car->marchScale, car->trailResIndex), std::tuple(5000, 1.0f, -1));
  EXPECT_EQ(FightShared::AddOrGetUnitInfo(5, Car, 0), car);

  // Each case leaves by a different exit. Unit 2 comes twice: had its failed request as a soldier
  // been filed, the request as a hero would find that record instead of failing.
  for (auto [id, type, words] : {std::tuple(0, Soldier, "unitId=0 is Null."),
                                 {2, Soldier, "TableModel_Base id=6"},
                                 {3, Soldier, "unitId=3 "},
                                 {2, Hero, "unitId=2 "},
                                 {4, Mecha, "TableKPMecha_Main="}}) {
    EXPECT_FALSE(FightShared::AddOrGetUnitInfo(id, type, 0));
    EXPECT_THAT(log.Take(), HasSubstr(words));
  }
}

TEST_F(FightTables, AMechaWearsItsSkinWhereThatHasThePart) {
  Units();
  // A skin with nothing but an upper body, type 2: the model is "gold0" and the bone "gold1". For
  // other parts it returns empty text.
  MapMainFix::GetBigSceneSkinData = [](const std::string& skin, int32_t type, int32_t what) {
    return type == 2 ? skin + ToText(what) : "";
  };
  // The gun comes before the body it sits on, with an unknown id between them. It must still get
  // the offset listed for body 7, and its own model "Gun", as the skin has none for it.
  auto mecha = FightShared::AddOrGetUnitInfo(77, Mecha, 0, "m", std::vector<std::string>{"gun", "lost", "body"}, "gold");
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("KPMecha_Equip lost"), HasSubstr("skinID=gold equipConfig.type=5")));
  EXPECT_EQ(std::tuple(mecha->prefabName, mecha->oriPrefabName, mecha->prefabName_JianPao), std::tuple("gold0", "gold1", "Gun"));
  EXPECT_EQ(mecha->jianPaoOffset, host::Vec3(1, 2, 3));
  EXPECT_TRUE(mecha->IsBigModel && mecha->trailResIndex == -1 && mecha->formationPosition == EFormationPosition::Mecha_First);
}

TEST_F(FightTables, ATablesNameCannotChangeTheQuery) {
  Database().ExecuteScript("CREATE TABLE Cells (id INTEGER, json_str TEXT); INSERT INTO Cells VALUES (1, '[1]')");
  EXPECT_EQ(FightShared::Get("Cells", 1), "[1]");
  EXPECT_EQ(FightShared::Get("Cells", 2), "");
  // Put into the query unquoted, the dashes would turn the condition on the id into a comment, and
  // the row with id 1 would come back. Quoted, the whole text is the name of a table that doesn't
  // exist.
  EXPECT_EQ(FightShared::Get("Cells --", 2), "");
}
