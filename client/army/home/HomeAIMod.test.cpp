/*
 * Checks walking, timed actions, model changes and removal on a town of its own instead of the
 * shared instance. Callbacks add letters to `heard` and Live adds a dot after each frame, so the
 * expected strings read as a timeline: letters before a dot fired in that frame. A frame is 1/8 s,
 * as speed 8 covers one unit in it.
 */
#include "army/home/HomeAIMod.h"

#include "army/testing/UnitsTest.h"

using namespace ECS;
using namespace ECS::Zarn;

namespace {

struct Townsfolk : UnitsTest, host::Tracked {
  Townsfolk() { SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome); }

  HomeAIMod::Agent Add() { return town.AddAgent(1, "Farmer", Vec3(0), kNoRotation, 1, {}, 0); }
  Func<void> Note(char letter) {
    return {this, [this, letter] { heard += letter; }};
  }
  void Live(int frames) {
    while (frames-- > 0) {
      Run();
      town.Update();
      heard += '.';
    }
  }

  HomeAIMod town;
  std::string heard;
};

}  // namespace

TEST_F(Townsfolk, WalkTheirPathStopAndAct) {
  auto agent = Add();
  MoveComponent& errand = agent->MoveComp;
  errand.Paths = {{1, 0, 0}, {1, 0, 1}};
  errand.Speed = 4;
  errand.Duration = 4 * kFrame;
  errand.OnMove = Note('m');
  errand.OnInRange = Note('r');
  errand.OnPerform = Note('p');
  errand.OnComplete = Note('c');
  errand.AddOnTimeAction(kFrame, Note('1'));
  errand.AddOnTimeAction(kFrame, Note('2'));
  Live(10);
  // Two units at speed 4 take four frames, so it arrives in the fifth. Both timed actions are due
  // in the sixth, but only one runs per frame, so the second waits for the seventh. The stop of
  // four frames completes in the ninth.
  EXPECT_EQ(heard, "m....rp.1.2..c..");
  EXPECT_EQ(agent->Position(), Vec3(1, 0, 1));
}

TEST_F(Townsfolk, ATimedActionMaySendThemElsewhere) {
  auto agent = Add();
  MoveComponent& errand = agent->MoveComp;
  errand.Paths = {Vec3(0)};
  errand.Duration = 9;
  errand.OnPerform = Note('p');
  errand.AddOnTimeAction(2 * kFrame, {this, [&] {
                                        // Clear drops the whole list of timed actions while one is
                                        // running, which works because PerformOnTimeAction has
                                        // moved that one out first.
                                        errand.Clear();
                                        errand.Paths = {{1, 0, 0}};
                                        errand.Speed = 4;
                                        errand.Duration = kFrame;
                                        errand.OnPerform = Note('P');
                                        errand.OnComplete = Note('C');
                                      }});
  Live(7);
  // It stands at its goal already and performs at once. Frame 3 sets the new errand, frames 4 and
  // 5 walk one unit, and the sixth performs.
  EXPECT_EQ(heard, "p.....P.C.");
}

TEST_F(Townsfolk, StandStillWhileInactiveOrThePlayerIsOut) {
  auto resting = Add(), walking = Add();
  for (const auto& agent : {resting, walking}) {
    agent->MoveComp.Paths = {{9, 0, 0}};
    agent->MoveComp.Speed = 8;
  }
  resting->SetActive(false);
  Live(1);
  SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
  Live(1);
  EXPECT_EQ(std::pair(resting->Position().x, walking->Position().x), std::pair(0.0f, 1.0f));

  town.Dispose();
  town.Start();
  SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome);
  Live(1);
  EXPECT_EQ(walking->Position().x, 1) << "nobody walks on after a restart";
}

TEST_F(Townsfolk, ChangeTheirModelsAndLeaveNoneBehind) {
  auto agent = Add();
  const Entity farmer = agent->AIEntity;
  town.SwitchEntity(agent, "Maid");
  EXPECT_FALSE(IsVisible(farmer));
  agent->Position({3, 0, 0});
  town.SwitchEntity(agent, "Farmer");
  EXPECT_EQ(agent->AIEntity, farmer);
  EXPECT_TRUE(IsVisible(farmer) && Position(farmer).x == 3);

  town.ChangeEntity(agent, "Smith", Vec3(0), kNoRotation, 1, {}, 0);
  EXPECT_EQ(CountOf<CEntityGroupUnit>(), 1);
  agent->SetActive(false);
  // ChangeEntity has emptied the pool, so this makes a new Farmer, hidden like the agent.
  town.SwitchEntity(agent, "Farmer");
  EXPECT_TRUE(entities.IsAlive(agent->AIEntity) && !IsVisible(agent->AIEntity));
  town.ChangeEntity(agent, "Miller", Vec3(0), kNoRotation, 1, {}, 0);
  EXPECT_FALSE(IsVisible(agent->AIEntity)) << "who is hidden stays so in any model";
  EXPECT_TRUE(town.RemoveAgent(agent));
  EXPECT_FALSE(town.RemoveAgent(agent));
  EXPECT_EQ(CountOf<CEntityGroupUnit>(), 0);
}

TEST_F(Townsfolk, ACallbackMayAddAndRemoveAnybody) {
  auto first = Add(), second = Add(), third = Add();
  second->MoveComp.OnPerform = Note('2');
  third->MoveComp.OnPerform = Note('3');
  first->MoveComp.OnPerform += {this, [&] {
                                  first->ClearMoveComp();
                                  town.RemoveAgent(std::move(first));
                                  town.RemoveAgent(second);
                                  Add()->MoveComp.OnPerform = Note('4');
                                }};
  Live(2);
  // `second` is removed before its turn and stays silent. The newcomer isn't in the copy being
  // walked, so it first acts in frame 2.
  EXPECT_EQ(heard, "3.4.");
}
