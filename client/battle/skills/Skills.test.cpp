#include "battle/BattleTest.h"
#include "battle/combat/CDead.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "game/GameState.h"
#include "resources/testing/ResourcesTest.h"

namespace ECS::Zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Skills : public BattleTest {
 protected:
  const CSkill& Clock() const { return entities.Read<CSkill>(unit); }
  Entity Spawned(int64_t tag) {
    Entity entity = entities.CreateEntity();
    entities.AppendToBuffer(unit, SkillEntity::Create(entity, tag));
    return entity;
  }

  Entity unit = Unit(ours, 0, 0);
};

TEST_F(Skills, AnAssetIsBakedByItsRules) {
  // Many rules in one asset: times that are very short, an end before its start, a name too long
  // and one missing, a bullet without SrcPos, and parameters of a motion not in use.
  Play(unit, R"("TotalTime": 0.005, "Continuous": true,
    "SubSkills": [{"StartTime": 0.004, "EndTime": 1.2345, "SubSkillName": ")" +
                 std::string(70, 'x') + R"("}, {"StartTime": 2, "EndTime": 1}],
    "Bullets": [{"StartTime": 1, "FireCount": 3},
                {"SrcPos": {}, "FireCount": 3, "Parabola": {"Gravity": 9}, "AnimationCurve": {"CurveX": {"Frames": [1]}},
                 "HitEffect": {"Motion": {"MotionType": "HitFly", "HitBack": {"Dist": 1}, "HitFly": {"Dist": 2}}}}])");
  EXPECT_THAT(log.Take(), HasSubstr("sub skill name is null"));
  EXPECT_EQ(Clock().TotalTime, 10u);
  EXPECT_TRUE(Clock().Continuous);
  auto events = entities.FindBuffer<SESubSkill>(unit);
  // The 4 milliseconds come out as 10, as the total of 5 did above, while 1234.5 just loses its
  // fraction.
  EXPECT_EQ(std::pair(events[0].Event.StartTime, events[0].Event.EndTime), std::pair(10u, 1234u));
  EXPECT_EQ(events[1].Event.EventIndex, 1);
  EXPECT_EQ(events[1].Event.Duration(), 0);
  const BlobSkill& blob = *Clock().Data;
  EXPECT_EQ(blob.SubSkills[0].Params.SubSkillName.Length(), 61);
  EXPECT_EQ(blob.Bullets[0].StartTime, 1);
  EXPECT_EQ(blob.Bullets[0].Params.FireCount, 0) << "it has no source";
  const BlobSEBullet& bullet = blob.Bullets[1].Params;
  EXPECT_EQ(bullet.Parabola.Gravity, 9);
  // TrackType was left out, which does not mean AnimationCurve, so the curve in the file is
  // dropped before baking.
  EXPECT_FALSE(bullet.AnimationCurve.CurveX);
  EXPECT_EQ(std::pair(bullet.HitEffect.Motion.HitBack.Dist, bullet.HitEffect.Motion.HitFly.Dist), std::pair(0.f, 2.f));

  // Another owner's skill leaves the buffers, until its own asset comes.
  Play(unit, R"("TotalTime": 0)", {.customId = 5, .interruptCurSkill = true});
  // Stop was called with id 5 and found a skill of id 0, so it left the old buffers alone; the
  // Convert below is what replaces them.
  EXPECT_EQ(Clock().State, CSkill::EState::Loading);
  EXPECT_TRUE(Has<SEBullet>(unit));
  Skill(R"("Sounds": [{}])")->Convert(entities, unit, {});
  EXPECT_TRUE(!Has<SEBullet>(unit) && Has<SESound>(unit));
}

TEST_F(Skills, SettingsThinOutTheirEvents) {
  Entity hero = Unit(ours, 0, 0), own = Unit(ours, 0, 0), building = Caster(0, 0, {});
  entities.Write<CArmyUnit>(hero).FormationPosition = EFormationPosition::MainHero;
  // `unit` is in the same army but lacks the flag on its own CArmyUnit, so simple mode cuts it
  // down to "A" while `own` keeps everything.
  entities.Write<CArmyUnit>(own).IsSelfArmyUnit = entities.Write<CArmy>(ours).IsSelfArmy = true;
  const struct {
    Entity caster;
    bool heroes, soldiers, simple;
    const char* left;
  } cases[] = {
      {hero, true, false, false, "AWS"},     {unit, true, false, false, "AEBWS"}, {hero, false, true, false, "AEBWS"},
      {building, false, true, false, "AWS"}, {unit, false, false, true, "A"},     {own, false, false, true, "AEBWS"},
      {theirs, false, false, true, "A"},     {ours, false, false, true, "AEBWS"}, {building, false, false, true, "AEBWS"},
  };
  for (const auto& one : cases) {
    // The settings are static, so each round sets all three; otherwise a case would inherit those
    // of the one before.
    BattleSettings::DisableHeroSkillEffect = one.heroes;
    BattleSettings::DisableSoldierSkillEffect = one.soldiers;
    BattleSettings::SimpleMode(one.simple);
    Play(one.caster, R"("Animations": [{}], "Effects": [{}], "Bullets": [{}], "EarlyWarnings": [{}], "Sounds": [{}])");
    auto letter = [](bool has, char c) { return std::string(has, c); };
    EXPECT_EQ(letter(Has<SEAnimation>(one.caster), 'A') + letter(Has<SEEffect>(one.caster), 'E') +
                  letter(Has<SEBullet>(one.caster), 'B') + letter(Has<SEEarlyWarning>(one.caster), 'W') +
                  letter(Has<SESound>(one.caster), 'S'),
              one.left)
        << &one - cases;
  }
}

TEST_F(Skills, StopOnlyForTheirOwner) {
  Play(unit, R"("Scales": [{}])", {.customId = -3});
  entities.AddComponent<CMoveTo>(unit);
  Entity a = Spawned(0), b = Spawned(4), c = Spawned(-1);
  // Its entry stays in the buffer though the entity is gone; stopping has to drop such an entry
  // too.
  entities.DestroyEntity(Spawned(0));
  EXPECT_FALSE(SkillHelper::PlaySkill(unit, {"other.asset", false}, {}));
  SkillHelper::StopSkill(unit, 2);
  EXPECT_TRUE(Has<CSkill>(unit) && entities.Exists(a));

  // 0 matches the skill's -3 and the tags 0 and -1, which leaves only the entry tagged 4. CMoveTo
  // goes as well, because StopSkill also ends a sprint.
  SkillHelper::StopSkill(unit, 0);
  EXPECT_FALSE(Has<CSkill>(unit) || Has<SEScale>(unit) || Has<CMoveTo>(unit) || entities.Exists(a) || entities.Exists(c));
  ASSERT_EQ(entities.FindBuffer<SkillEntity>(unit).Length(), 1);
  EXPECT_TRUE(entities.Exists(b));
}

TEST_F(Skills, AnAssetThatComesLateLeavesTheNewerSkillAlone) {
  Velkin::Resources::ResourcesTest resources({{"a/slow.asset", R"({"SkillData": {"SkillName": "slow", "TotalTime": 9}})"},
                                              {"b/quick.asset", R"({"SkillData": {"SkillName": "quick", "TotalTime": 9}})"}});
  Named("SAssetManage").Enabled(true);
  auto load = [&](Entity caster) {
    return resources.Run([&] {
      Run(1, 0);
      return entities.Read<CSkill>(caster).Data != nullptr;
    });
  };
  // `patient` does nothing but wait for the slow asset: once it has its data, the load that the
  // other two had asked for is through as well.
  Entity patient = Unit(ours, 0, 0), stopped = Animated(Unit(ours, 0, 0));
  SkillHelper::PlaySkill(unit, "quick.asset", 1);
  ASSERT_TRUE(load(unit));
  for (Entity caster : {unit, patient, stopped}) SkillHelper::PlaySkill(caster, "slow.asset", 1);
  Run(1, 0);
  ASSERT_TRUE(Has<LoadingAsset>(unit));
  SkillHelper::PlaySkill(unit, {"quick.asset"}, {.customId = 7, .interruptCurSkill = true});
  SkillHelper::StopSkill(stopped, 0);
  SkillHelper::PlaySkill(stopped, {"attack", true}, {});
  ASSERT_TRUE(load(patient));
  EXPECT_EQ(Clock().Data->SkillName, "quick");
  EXPECT_FALSE(entities.Read<CSkill>(stopped).Data);
  // `resources` is a local and would go before the fixture's world, so the world is taken down
  // first, while what it loaded still exists.
  world.reset();
}

TEST_F(Skills, TheClockWaitsLoopsAndEnds) {
  // In the second case the first 125 counts against the delay of 200, then the clock starts from
  // 0, and the speed of 0.5 does not slow it. In the third a frame adds 312, and 624 runs past
  // 500, so the next loop begins with the 124 left over. A continuous skill runs on past its
  // total.
  const struct {
    const char* skill;
    int64_t loops;
    float delay, speed;
    std::vector<int> elapsed;  // -1: it is gone
  } cases[] = {
      {R"("TotalTime": 0.3)", 1, 0, 1, {0, 125, 250, -1}},
      {R"("TotalTime": 0.25)", 2, 0.2f, 0.5f, {125, 0, 125, 250, 125, 250, -1}},
      {R"("TotalTime": 0.5)", 0, 0, 2.5f, {0, 312, 124, 436, 248}},
      {R"("TotalTime": 0.2, "Continuous": true)", 1, 0, 1, {0, 125, 250, 375}},
  };
  for (const auto& one : cases) {
    entities.AddComponentData(unit, CPlaySpeed{one.speed});
    Play(unit, one.skill, {.interruptCurSkill = true, .loopTimes = one.loops, .delayTime = one.delay});
    std::vector<int> elapsed;
    while (elapsed.size() < one.elapsed.size()) {
      Settle();
      elapsed.push_back(Has<CSkill>(unit) ? int(Clock().ElapsedTime) : -1);
    }
    EXPECT_EQ(elapsed, one.elapsed) << one.skill;
  }
  entities.AddComponent<CDead>(unit);
  Run();
  EXPECT_EQ(Clock().ElapsedTime, 375u);
}

TEST_F(Skills, TheEndCleansUpButSparesASkillThatHasJustBeenStarted) {
  entities.Write<CArmy>(ours).State = EArmyState::Move;
  entities.Write<CArmy>(ours).InFighting = true;
  Play(unit, R"("TotalTime": 0.1, "Scales": [{}])", {.changeAnim = true});
  Entity untagged = Spawned(0), tagged = Spawned(1);
  Settle(2);
  EXPECT_FALSE(Has<SEScale>(unit) || entities.Exists(untagged));
  EXPECT_TRUE(entities.Exists(tagged));
  EXPECT_EQ(entities.Read<CPlayAnimation>(unit).ClipName.View(), "moveattack");

  Play(unit, R"("TotalTime": 0.1)");
  Run(2);
  // Comes just as the skill before has run out, so a clean-up meant for that one must not strip
  // this one's buffer.
  Play(unit, R"("Scales": [{"StartTime": 5, "EndTime": 6}])");
  Run();
  EXPECT_TRUE(Has<CSkill>(unit) && Has<SEScale>(unit));
}

TEST(SkillEvents, FireOnceALoopAndNeverBothAtOnce) {
  // Data has to be set: without it neither trigger turns true, though the loop is still marked as
  // fired.
  CSkill skill{.Data = std::make_shared<BlobSkill>(), .State = CSkill::EState::Running};
  SkillEvent event{0, 100, 200};
  // The comparison is strict, so 100 does nothing and 101 fires the start. In loop 1 the first
  // look comes at 300, past both times: the start fires, and the end has to wait for the next
  // check.
  const struct {
    int loop;
    uint32_t elapsed;
    bool start, end;
  } steps[] = {{0, 100, false, false}, {0, 101, true, false}, {0, 200, false, false}, {0, 201, false, true},
               {0, 300, false, false}, {1, 300, true, false}, {1, 300, false, true},  {2, 50, false, false}};
  for (const auto& step : steps) {
    skill.CurrentLoopTimes = step.loop;
    skill.ElapsedTime = step.elapsed;
    bool start, end;
    SkillHelper::CheckSkillEvent(skill, event, start, end);
    EXPECT_EQ(std::pair(start, end), std::pair(step.start, step.end)) << &step - steps;
  }
}

TEST_F(Skills, AClipLendsItsLength) {
  Animated(unit);
  // A clip that is found gives the skill its own length, 1000. The thirty-byte name finds none, so
  // the earlier clip plays on and the skill lasts only 10.
  for (auto [name, clip, time] :
       {std::tuple{"attack", "attack", 1000u}, {"a name that is thirty bytes ..", "attack", 10u}, {"odd", "idle", 1000u}}) {
    SkillHelper::PlaySkill(unit, {name, true}, {.interruptCurSkill = true});
    Run();
    EXPECT_EQ(ClipOf(unit), clip);
    EXPECT_EQ(Clock().TotalTime, time);
  }
}

TEST_F(Skills, ASubstituteGoesWithItsSkillOrAfterSixSeconds) {
  Run();  // the first frame tells all play speeds anew
  // At speed 2 a frame counts 250, so the skill of 0.9 seconds is over by the fifth frame; at
  // speed 1 its clock would show only 500.
  entities.AddComponentData(ours, CPlaySpeed{2});
  Entity played = SkillHelper::SubstitutePlaySkill(ours, {1, 2, 3}, kNoRotation, unit, theirs, "a.asset");
  Entity waiting = SkillHelper::SubstitutePlaySkill(ours, {}, kNoRotation, theirs, "b.asset");
  EXPECT_THAT(AskingFor("a.asset"), ElementsAre(played));
  const CBattleUnit& standIn = entities.Read<CBattleUnit>(played);
  EXPECT_TRUE(standIn.IsPassiveUnit && standIn.SourceEntity == unit && standIn.TargetUnit == theirs && standIn.Army == ours);
  Skill(R"("TotalTime": 0.9)")->Convert(entities, played, {});
  Settle(5);
  EXPECT_FALSE(entities.IsAlive(played));
  EXPECT_TRUE(entities.IsAlive(waiting));
  Settle(45);
  EXPECT_FALSE(entities.IsAlive(waiting));
}

TEST_F(Skills, AStandInGoesIfItsAssetIsMissing) {
  Named("SAssetManage").Enabled(true);
  Fire(unit, R"("SubSkills": [{"SubSkillName": "missing.asset"}])");
  ASSERT_THAT(With<CSkillCaster>(), testing::SizeIs(1));
  // Under half a second, far short of the six-second limit, so it is the failed load that removes
  // the caster.
  Settle(3);
  EXPECT_THAT(With<CSkillCaster>(), testing::IsEmpty());
  EXPECT_THAT(log.Take(), HasSubstr("missing.asset"));
}

class TimedSkills : public Skills {
 protected:
  TimedSkills() { entities.Write<CArmy>(ours).InFighting = true; }
  // HomeState is static and outlives the world; left at InHome, it would reach the tests that
  // follow.
  ~TimedSkills() override { SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome); }

  void Time(BlobTimingSkill::Timer timer, bool garrison) {
    auto config = std::make_shared<BlobUnitConfig>();
    config->Skills = {{"own.asset"}};
    config->TimingSkills[int(EArmyState::Fight)].Timers = {timer};
    entities.Write<CArmyUnit>(unit).Config = config;
    entities.AddComponentData(unit, CTimingPlaySkill::Create(true, garrison));
  }
  // Up to 99.
  int FramesToCast() {
    // A skill still running would end the loop at once and give 0 frames.
    SkillHelper::StopSkill(unit, 0);
    int frames = 0;
    while (frames < 99 && !Has<CSkill>(unit)) {
      Settle();
      ++frames;
    }
    return frames;
  }

  Entity target = Unit(theirs, 5, 0);
};

TEST_F(TimedSkills, CastByTheirIntervalsAndTurnToTheTarget) {
  Aiming(unit, target);
  const struct {
    BlobTimingSkill::Timer timer;
    bool garrison;
    // In frames of 125 milliseconds: 2000 makes 16, and 2100 rounds up to 17. An interval of 0 to
    // 300 still takes 4 frames, half a second, and the reversed range from 2000 to 1000 counts as
    // 2000.
    int least, most;
  } cases[] = {{{0, true, {2000, 2100}}, false, 16, 17},
               {{0, true, {0, 300}}, false, 4, 4},
               {{0, true, {2000, 2100}}, true, 4, 4},
               {{0, false, {2000, 2100}}, false, 1, 4},
               {{0, true, {2000, 1000}}, false, 16, 16}};
  for (const auto& one : cases) {
    Time(one.timer, one.garrison);
    EXPECT_LE(FramesToCast(), 4);
    Run(30);  // the timer stands while a skill is on
    EXPECT_THAT(AskingFor("own.asset"), ElementsAre(unit));
    EXPECT_THAT(FramesToCast(), testing::AllOf(testing::Ge(one.least), testing::Le(one.most))) << &one - cases;
  }
  EXPECT_THAT(Facing(unit), At(1, 0, 0));
}

TEST_F(TimedSkills, RestAtHomeAndEndWithoutTargetOrTimer) {
  Time({}, true);
  SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome);
  // 99 is where FramesToCast gives up, so it means no cast at all. At home the timer only rests
  // and its component stays; in the RTS mode below it is removed.
  EXPECT_EQ(FramesToCast(), 99);
  EXPECT_TRUE(Has<CTimingPlaySkill>(unit));
  BattleSettings::IsPlayingRTS(true);
  EXPECT_EQ(FramesToCast(), 99);
  EXPECT_FALSE(Has<CTimingPlaySkill>(unit));

  Time({}, false);
  entities.Write<CArmy>(ours).InFighting = false;
  Settle();
  EXPECT_FALSE(Has<CTimingPlaySkill>(unit));
}

}  // namespace
}  // namespace ECS::Zarn
