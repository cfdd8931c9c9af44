/*
 * Tests how posted commands are budgeted, delayed, dropped, run and pooled. The fixture posts
 * commands that append a letter to a shared string, and each Frame runs one update and returns the
 * letters, so the expected strings show both which commands ran and in what order. Army commands
 * go through the budgeted queue, and plain ones through the queue that empties itself. The later
 * tests cover reuse of pooled commands, their debug texts, and armies that change ids.
 */
#include "army/testing/CommandTest.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/PlainKind.h"

namespace ECS::Zarn {
namespace {

struct CmdCall : ArmyCommand<CmdCall> {
  std::string ToDebug() const override { return "a call"; }
  void OnExecute(Entity, Units) override { call(); }
  std::function<void()> call;
};

struct CmdPlainCall : PlainCommand<CmdPlainCall> {
  std::string ToDebug() const override { return "a plain call"; }
  void Execute() override { call(); }
  std::function<void()> call;
};

// Armies 1 and 2 exist from the start; a command for another id finds no army unless a test
// creates one.
struct QueueTest : CommandTest {
  QueueTest() {
    Army(1);
    Army(2);
  }
  // The letter is added before then runs, so a call that throws or clears the queue still leaves
  // its mark.
  void Say(int64_t id, char letter, std::function<void()> then = [] {}) {
    Post<CmdCall>(id, [&](auto& cmd) {
      cmd.call = [=, this] {
        said += letter;
        then();
      };
    });
  }
  void SayPlainly(char letter, std::function<void()> then = [] {}) {
    auto* cmd = CommandCenter::GetCommand<CmdPlainCall>();
    cmd->call = [=, this] {
      said += letter;
      then();
    };
    center.Post(cmd);
  }
  // Empties said as it returns it, so each frame is judged alone.
  std::string Frame() {
    center.Update();
    return std::exchange(said, "");
  }
  std::string said;
};

// With 39 pending over 4 frames the share is 9, so the rate of 10 wins; with 100 it is 25. A block
// count of 0 is taken as 1, which runs all 50. A negative rate or absent data still lets one
// command through.
TEST_F(QueueTest, TheBudgetGrowsWithTheBacklog) {
  struct {
    bool hasData;
    int perFrame, blockFrames, pending, run;
  } cases[] = {{true, 10, 4, 0, 0},  {true, 10, 4, 5, 5},  {true, 10, 4, 39, 10}, {true, 10, 4, 100, 25},
               {true, 1, 0, 50, 50}, {true, -3, 99, 5, 1}, {false, 10, 1, 5, 1}};
  for (auto one : cases) {
    // The commands beyond the last case's budget are still queued and would distort the next
    // count.
    center.Clear();
    data->MaxArmyCommandPreFrame = one.perFrame;
    data->MaxArmyCommandBlockFrameCount = one.blockFrames;
    BattleData::SetData(one.hasData ? data : nullptr);
    for (int i = 0; i < one.pending; ++i) Say(1, 'x');
    EXPECT_EQ(std::ssize(Frame()), one.run) << one.pending;
    EXPECT_EQ(center.ExecutedCommandCount(), one.run);
    EXPECT_EQ(center.BlockedCommandCount(), one.pending - one.run);
  }
}

// Waiting commands use up the budget of 3 too. The first frame looks at a, B and c, and only B can
// run. The second looks at a, c and the one for army 3, which is dropped; the third at a, c and d.
// E could run all along but lies beyond the budget until the units are built and a, c and d have
// gone.
TEST_F(QueueTest, CommandsWaitInOrderForTheirArmysUnitsAndUseUpTheBudget) {
  data->MaxArmyCommandPreFrame = 3;
  data->MaxArmyCommandBlockFrameCount = 99;
  RequestUnits(Registered(1), {});
  Say(1, 'a');
  Say(2, 'B');
  Say(1, 'c');
  Say(3, '?');
  Say(1, 'd');
  Say(2, 'E');
  Say(1, 'f');
  EXPECT_EQ(Frame(), "B");
  EXPECT_EQ(Frame() + Frame(), "");
  Built(Registered(1));
  EXPECT_EQ(Frame(), "acd");
  EXPECT_EQ(Frame(), "Ef");
}

// The destroy of army 1 waits for its units, so the create of 1 waits too. The create of 2 has no
// such destroy ahead of it and runs at once on the existing army. Once the units of 1 are built,
// destroy, create and a run in that order, so a lands on the new army, while b goes on waiting.
TEST_F(QueueTest, ACreateWaitsOnlyBehindADestroyOfItsId) {
  Entity first = Registered(1), second = Registered(2);
  RequestUnits(first, {});
  RequestUnits(second, {});
  Post<CmdArmyDestroy>(1);
  Post<CmdArmyCreate>(1);
  Say(1, 'a');
  Say(2, 'b');
  Post<CmdArmyCreate>(2, [](auto& cmd) { cmd.CityId = 7; });
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(ArmyOf(second).CityId, 7);

  Built(first);
  EXPECT_EQ(Frame(), "a");
  EXPECT_FALSE(entities.IsAlive(first));
  EXPECT_TRUE(entities.IsAlive(Registered(1)));
}

TEST_F(QueueTest, TheHotUpdateHalfHearsOfDestroysEvenWithoutAnArmy) {
  static std::vector<int64_t> heard;
  // The plus turns the lambda into a plain function pointer, which can't capture; that is why
  // heard is static.
  SlgGame::Facade::ECS::DestroyEntity = +[](int64_t id) { heard.push_back(id); };
  // Odd ids set IsDestroy and are reported, including 3, which has no army. Armies 1 and 2 go
  // either way.
  for (int64_t id : {1, 2, 3, 4}) Do<CmdArmyDestroy>(id, [&](auto& cmd) { cmd.IsDestroy = id % 2; });
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre(1, 3));
  EXPECT_FALSE(armies.ContainsArmy(1) || armies.ContainsArmy(2));
}

// The p command posts q, which still runs in the same update. The b that a posts waits for the
// next frame, because the army queue fixes its end before it starts.
TEST_F(QueueTest, PlainCommandsRunLastAndOnlyTheyRunWhatIsPostedMeanwhile) {
  SayPlainly('p', [&] { SayPlainly('q'); });
  Say(1, 'a', [&] { Say(1, 'b'); });
  // Posting null must do no harm.
  center.Post(nullptr);
  EXPECT_EQ(Frame(), "apq");
  EXPECT_EQ(Frame(), "b");
}

TEST_F(QueueTest, ACommandMayFailOrClearTheQueue) {
  auto fail = [] { throw std::runtime_error("broken"); };
  Say(1, 'a', fail);
  Say(1, 'b');
  SayPlainly('p', fail);
  SayPlainly('q');
  EXPECT_EQ(Frame(), "abpq");
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("broken"), HasSubstr("a call"), HasSubstr("a plain call")));

  // Clearing from inside a command drops b, but c is posted after the clearing and so survives
  // into the next frame.
  Say(1, 'a', [&] {
    center.Clear();
    Say(1, 'c');
  });
  Say(1, 'b');
  EXPECT_EQ(Frame(), "a");
  EXPECT_EQ(Frame(), "c");
}

TEST_F(QueueTest, APooledCommandComesBackCleanWithItsMemory) {
  auto* used = CommandCenter::GetCommand<CmdArmyMove>(5);
  used->routePosList.resize(40);
  used->PlayMoveEffect = false;
  // The form without a target throws by design, since only the army queue can supply the army and
  // its units.
  EXPECT_THROW(used->Execute(), std::logic_error);
  CommandCenter::ReleaseCommand(used);

  auto* again = CommandCenter::GetCommand<CmdArmyMove>();
  // The same address shows that the pool was used; the capacity below shows that the reset kept
  // the list's memory.
  EXPECT_EQ(again, used);
  EXPECT_TRUE(again->ObjectID == 0 && again->PlayMoveEffect && again->routePosList.empty());
  EXPECT_GE(again->routePosList.capacity(), 40u);
  CommandCenter::ReleaseCommand(again);
}

// A wrong placeholder throws, and would do so just when a failure is logged.
TEST_F(QueueTest, EveryCommandCanDescribeItself) {
  []<class... Cmd>(Cmd... cmds) {
    for (const std::string& text : {cmds.ToDebug()...}) EXPECT_NE(text, "");
  }(CmdArmyShow(), CmdArmyChange(), CmdArmyUnitChange(), CmdArmyAddUnit(), CmdArmyUnitNumChange(), CmdArmyRelive(), CmdArmyDeath(),
    CmdArmyJoin(), CmdArmyEnterCity(), CmdArmyPathMove(), CmdArmyNormal(), CmdArmyRotate(), CmdArmyGluing(), CmdArmySkill(),
    CmdArmyPassiveSkill(), CmdArmyBuff(), CmdAttachArmyBone(), CmdArmyColor(), CmdArmyCampColor(), CmdBuildCreate(),
    CmdBuildUpdate(), CmdCityBuildingColor(), CmdCityChangeGarrison(), CmdGameEntityCreate(), CmdGameEntityDestroy(),
    CmdGameEntitySetCount());

  CmdArmyCreate create;
  create.unitInfos = {{Kind(7), 3, 1, Far1}};
  create.unitInfos[0].unitInfo->Skills = {"a", "b"};
  EXPECT_THAT(create.ToDebug(),
              testing::AllOf(HasSubstr("mArmyType: End, "), HasSubstr("\t[0]unitId: 7, count: 3, FormationPosition: Far1"),
                             HasSubstr("\tskills: a, b\n")));
  // A reachTime of 5000 is printed as 5.
  CmdArmyMove move;
  move.routePosList = {{.pos = {1, 2, 3}, .reachTime = 5000, .bezier = std::make_shared<Utils::BezierPath>()}};
  EXPECT_THAT(move.ToDebug(), HasSubstr("0: pos: (1.00, 2.00, 3.00), isBezier: True,speed: 0,reachTime: 5,duration: 0\n\tId: "));
}

// Each step: 'o' and 't' create our army and theirs, 'd' destroys theirs, '.' runs what was posted.
TEST_F(QueueTest, AnArmyWhoseObjectTakesOverAnIdComesAlong) {
  SlgGame::PlainObj ours;
  ours.id = 77;
  // In "to.d" the destroy for 77 is still queued when our army takes over that id. It must follow
  // their army and spare ours, which is told apart by its x of 5.
  for (std::string_view steps : {"o.", "o", "to.d", "t.od", "o.td", "tod"}) {
    for (char step : steps) {
      if (step == '.') center.Update();
      else if (step == 'd') Post<CmdArmyDestroy>(77);
      else Post<CmdArmyCreate>(step == 'o' ? -5 : 77, [&](auto& cmd) { cmd.position.x = step == 'o' ? 5 : 7; });
    }
    SlgGame::MapObjMgrMod::RekeyShown(ours, -5, nullptr);
    center.Update();
    ASSERT_TRUE(armies.ContainsArmy(77) && !armies.ContainsArmy(-5)) << steps;
    EXPECT_EQ(Position(Registered(77)).x, 5) << steps;
    // Frees the id, so that the next round starts without an army at 77.
    armies.DestroyArmy(77);
  }
}

}  // namespace
}  // namespace ECS::Zarn
