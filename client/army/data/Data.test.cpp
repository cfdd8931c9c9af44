/*
 * Checks the army data: how effects thin out, how assets and caches behave on missing or repeated
 * input, and where outlines and formation positions end. The caches and asset statics outlive a
 * single test, so the tests that fill them also clear them, by Clear, Destroy or a restart.
 */
#include "army/components/ArmyUnitInfo.h"
#include "army/data/ArmyMatrixData.h"
#include "army/data/ArmyMatrixParams.h"
#include "army/data/BattleData.h"
#include "army/data/CityConfig.h"
#include "army/data/UnitConfig.h"
#include "army/data/UnitInfo.h"
#include "ecs/EcsTest.h"
#include "engine/core/AtRestart.h"

using namespace ECS;
using namespace ECS::Zarn;
using testing::HasSubstr;

using ArmyData = EcsTest;

TEST_F(ArmyData, OptionalEffectsThinOutWithTheCount) {
  BattleData::EffectCountCutData cut;
  cut.EffectProb = {30, 100};
  // From 20 to 120 armies the chance falls from 100 to 30. At 70, halfway, it is 100 - 0.5 * 70 =
  // 65, and outside the range it stays at the nearer end. The last case has a range of no width,
  // from 20 to 20, and must still give 100.
  for (auto [most, count, percent] : {std::tuple(120, 10, 100), {120, 70, 65}, {120, 200, 30}, {20, 200, 100}}) {
    cut.ArmyCount = {20, most};
    cut.Init();
    EXPECT_EQ(cut.CalcEffectProb(count), percent);
  }
}

TEST_F(ArmyData, AMissingAssetIsLoggedOnceAndAShortMatrixStaysEmpty) {
  ArmyMatrixData::Init("none.asset");
  EXPECT_THAT(log.Take(), HasSubstr("none.asset"));
  // Init returns at once here, because the failed one before it counts until Destroy.
  ArmyMatrixData::Init("other.asset");
  EXPECT_FALSE(ArmyMatrixData::Ref);

  auto* data = Make<ArmyMatrixData>();
  // With 16 positions there is not yet one army for each point, and the seventeenth makes it one.
  for (auto [positions, perPoint] : {std::pair(16, 0), {17, 1}}) {
    data->SubMatrixs.resize(size_t(positions));
    ArmyMatrixData::SetData(data);
    EXPECT_EQ(ArmyMatrixData::Value().RealArmyCountPerPoint, perPoint);
  }
  ArmyMatrixData::Destroy();
  EXPECT_FALSE(ArmyMatrixData::Ref || ArmyMatrixData::Data);
}

TEST_F(ArmyData, TheFirstUseOfAUnitFixesItsSkillsButForTheMarch) {
  UnitInfo info{.unitId = 7, .scale = 2, .marchScale = 3, .Skills = {"attack", "fire.asset"}};
  // The first behaviour has the default state, Fight. The second has End, which is no state of its
  // own, so Create must drop it.
  info.aIDriveDatas = {std::make_shared<AIDriveData>(1, 0.5f, true, 1, 2),
                       std::make_shared<AIDriveData>(AIDriveData{.state = EArmyState::End})};
  const auto kind = ArmyUnitInfo::Create(info, EFormationPosition::Near1, 1, false, false, false, 0, false, 5);
  info.HMarchSkill = "late.asset";
  // The skills are cleared after the first use, yet the config read below must still have both.
  info.Skills.clear();
  const auto slot = ArmyUnitInfo::Create(info, 0, 1, 1, false, false, 0, false, 5);
  // The configs must outlive the cache for those who hold them.
  UnitConfigCache::Clear();
  // The numbers are 2 * 3 * 5 with the march scale and 2 * 5 without it.
  EXPECT_EQ(std::pair(kind.Scale, slot.Scale), std::pair(30.0f, 10.0f));

  const BlobUnitConfig& config = *slot.UnitConfig;
  // The march skill came later and went into a copy, so the earlier holder must not see it.
  EXPECT_FALSE(kind.UnitConfig->MarchSkill);
  EXPECT_TRUE(config.MarchSkill && config.MarchSkill->Name == "late.asset");
  EXPECT_TRUE(config.Skills[0].IsAnimation && !config.Skills[1].IsAnimation);
  EXPECT_FALSE(config.HasTimingSkill(EArmyState::Normal, false) || config.HasTimingSkill(EArmyState::End, false));
  Xorshift rand(1);
  // In a fight the state Normal gives way to Fight, whose one timer repeats after 1 to 2 seconds.
  EXPECT_EQ(config.RandomTimingSkill(rand, EArmyState::Normal, true).IntervalRange, glm::uvec2(1000, 2000));
}

TEST_F(ArmyData, AMatrixRefusesPositionsThatThereAreNot) {
  ArmyMatrixUnitCreateInfo info;
  info.Count = 5;
  // Positions run from 1 to 16. One outside them gives a count of 0 and a line in the log.
  for (auto [position, count] : {std::pair(0, 0), {1, 5}, {16, 5}, {17, 0}}) {
    info.FormationPositionId = position;
    EXPECT_EQ(ArmyMatrixUnitInfo::Create(info).Count, count);
    EXPECT_EQ(log.Take().empty(), count > 0);
  }
}

TEST_F(ArmyData, ACityMayLieAtTheEdgeOfItsOutline) {
  // The outline spans x from 0 to 4, so the city's own position lies on its left side and not in
  // its center.
  auto city = BlobCityConfig::Create(1, std::array<Vec3, 4>{{{0, 0, -1}, {0, 0, 1}, {4, 0, 1}, {4, 0, -1}}});
  for (auto [x, inside] : {std::pair(-0.1f, false), {0.1f, true}, {3.9f, true}, {4.1f, false}})
    EXPECT_EQ(city->InCity({10 + x, 0, 5}, {10, 0, 5}), inside) << x;
}

TEST_F(ArmyData, ARestartMayBringOtherCityOutlines) {
  for (float size : {1.0f, 2.0f}) {
    // Two points at equal distances from the origin put the center there, so the radius is the
    // size. The second round would throw on id 3 if the restart had not emptied the cache.
    CityConfigCache::CreateConfig({.Id = 3, .Points = {{size, 0, 0}, {-size, 0, 0}}});
    EXPECT_EQ(CityConfigCache::GetCityConfig(3)->Radius, size);
    VlkGame::AtRestart::RenewAll();
  }
}
