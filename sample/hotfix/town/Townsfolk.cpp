/*
 * Keeps eight people walking to and fro on fixed ways. Come gives each an agent and a first
 * errand; SetOff fills in the errand and, on its completion, calls itself with the way reversed.
 * So the walk renews itself until Leave removes the agents.
 */
#include "sample/hotfix/town/Townsfolk.h"

using host::Vec3;

namespace SlgGame::Hotfix {
namespace {

constexpr int32_t kGroup = 1;
constexpr char kFarmer[] = "UnitFarmer.asset", kMaid[] = "UnitMaid.asset";

struct Person {
  const char* model;
  host::Color color;
  std::vector<Vec3> way;  // in the town's metres
};

const std::vector<Person>& All() {
  static const std::vector<Person> all{
      // Before the gate, clear of the guard.
      {kFarmer, {0.35f, 0.6f, 0.3f}, {{-0.4f, 0, -12}, {-0.4f, 0, -14.2f}, {-2.6f, 0, -15.6f}}},
      {kMaid, {0.8f, 0.3f, 0.3f}, {{-2.4f, 0, -16.8f}, {-1, 0, -15.8f}, {-0.1f, 0, -15.4f}}},
      {kFarmer, {0.6f, 0.42f, 0.25f}, {{2.3f, 0, -15.6f}, {0.7f, 0, -17.4f}}},
      {kMaid, {0.3f, 0.45f, 0.8f}, {{0.5f, 0, -8.6f}, {0.3f, 0, -14.6f}, {-1, 0, -17.2f}}},
      // Between the houses.
      {kMaid, {0.85f, 0.65f, 0.25f}, {{-2.6f, 0, -0.4f}, {-0.9f, 0, -3}, {-0.7f, 0, -9.6f}, {-4.6f, 0, -10.2f}}},
      {kFarmer, {0.7f, 0.3f, 0.25f}, {{0.4f, 0, -1.2f}, {0.5f, 0, -8}, {2.4f, 0, -10}, {5.2f, 0, -10.2f}}},
      {kMaid, {0.5f, 0.35f, 0.7f}, {{1, 0, 1.4f}, {0.9f, 0, -4}, {-0.4f, 0, -11}}},
      {kFarmer, {0.3f, 0.5f, 0.6f}, {{-1.4f, 0, 1.2f}, {-0.2f, 0, -0.4f}, {-0.3f, 0, -6.4f}, {-1.8f, 0, -7.4f}}}};
  return all;
}

}  // namespace

void Townsfolk::Come(const Vec3& middle, float metre) {
  // A second call changes nothing, not even middle or metre; Leave must come first.
  if (AreThere()) return;
  for (const Person& person : All()) {
    std::vector<Vec3> way;
    // With middle {10, 0, 0} and a metre of 2, the place {-0.4, 0, -12} becomes {9.2, 0, -24}.
    for (const Vec3& place : person.way) way.push_back(middle + place * metre);
    SetOff(*folk_.emplace_back(HomeAIMod::Inst().AddAgent(kGroup, person.model, way[0], ECS::kNoRotation, metre, person.color, 0)),
           std::move(way));
  }
}

void Townsfolk::Leave() {
  // folk_ is emptied before the first removal, so AreThere is already false while the agents go.
  for (const auto& agent : std::exchange(folk_, {})) HomeAIMod::Inst().RemoveAgent(agent);
}

void Townsfolk::SetOff(HomeAIAgent& agent, std::vector<Vec3> way) {
  constexpr float kPace = 1.3f;  // metres a second
  auto play = [&](const char* clip, ECS::ELoopType loop) {
    return Func<void>(this, [&agent, clip, loop] { agent.PlayAnim(clip, false, loop); });
  };
  // Time actions and OnComplete are added to the errand, not set, so those of the last one must go
  // first.
  agent.ClearMoveComp();
  MoveComponent& errand = agent.MoveComp;
  errand.Paths = way;
  // An agent of scale 2 covers 2.6 units a second, which is still 1.3 of its own metres.
  errand.Speed = kPace * agent.Scale;
  errand.Duration = 3;
  errand.OnMove = play("run", ECS::ELoopType::Loop);
  errand.OnInRange = play("idle", ECS::ELoopType::Loop);
  // Two strokes of work, both within the Duration of 3.
  for (float time : {0.5f, 1.7f}) errand.AddOnTimeAction(time, play("attack", ECS::ELoopType::Clamp));
  // Paths has been filled already, so this turns the next errand alone: A, B, C is followed by C,
  // B, A.
  std::ranges::reverse(way);
  errand.OnComplete += {this, [this, &agent, way] { SetOff(agent, way); }};
}

void Townsfolk::Swap() {
  for (const auto& agent : folk_) {
    HomeAIMod::Inst().SwitchEntity(agent, agent->ResName == kMaid ? kFarmer : kMaid);
    // OnMove plays the run clip. With the flag cleared it is called again, now for the new entity.
    agent->MoveComp.IsOnMoveCalled = false;  // the other walks on
  }
}

}  // namespace SlgGame::Hotfix
