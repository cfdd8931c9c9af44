#include "army/home/HomeAIMod.h"
#include "game/GameState.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/town/TownLife.h"

using host::Vec3;

namespace SlgGame::Hotfix {
namespace {

// People walk to and fro before the gate, and work a while at either end.
class TownsfolkShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    found_ = GameState::HomeState();
    GameState::HomeState(EHomeState::InHome);
    Near(true);
    Say("Townsfolk walk, stop and work");
    Add("UnitFarmer.asset", {0.35f, 0.6f, 0.3f}, {{-0.4f, 0, -12}, {-0.4f, 0, -14.2f}, {-2.6f, 0, -15.6f}});
    Add("UnitMaid.asset", {0.8f, 0.3f, 0.3f}, {{-2.4f, 0, -16.8f}, {-1, 0, -15.8f}, {-0.1f, 0, -15.4f}});
    Add("UnitFarmer.asset", {0.6f, 0.42f, 0.25f}, {{2.6f, 0, -14.6f}, {0.6f, 0, -16.4f}});
    Add("UnitMaid.asset", {0.3f, 0.45f, 0.8f}, {{0.4f, 0, -10}, {0.4f, 0, -14.2f}, {1.4f, 0, -14.2f}});
    Button("Swap", {this, &TownsfolkShow::Swap});
  }

  void Close() override {
    for (const auto& agent : folk_) HomeAIMod::Inst().RemoveAgent(agent);
    Near(false);
    GameState::HomeState(found_);
  }

 private:
  static constexpr int32_t kGroup = 1;

  static void Near(bool near) {
    host::GameObject* camera = host::GameObject::Find("/Camera");
    if (auto* life = camera ? camera->GetComponent<TownLife>() : nullptr) life->atGate = near;
  }

  void Add(const std::string& model, const host::Color& color, std::vector<Vec3> way) {
    SetOff(*folk_.emplace_back(HomeAIMod::Inst().AddAgent(kGroup, model, way[0], ECS::kNoRotation, 1, color, 0)), std::move(way));
  }

  void SetOff(HomeAIAgent& agent, std::vector<Vec3> way) {
    auto play = [&](const char* clip, ECS::ELoopType loop) {
      return Func<void>(this, [&agent, clip, loop] { agent.PlayAnim(clip, false, loop); });
    };
    agent.ClearMoveComp();
    MoveComponent& errand = agent.MoveComp;
    errand.Paths = way;
    errand.Speed = 1.3f;
    errand.Duration = 3;
    errand.OnMove = play("run", ECS::ELoopType::Loop);
    errand.OnInRange = play("idle", ECS::ELoopType::Loop);
    for (float time : {0.5f, 1.7f}) errand.AddOnTimeAction(time, play("attack", ECS::ELoopType::Clamp));
    std::ranges::reverse(way);
    errand.OnComplete += {this, [this, &agent, way] { SetOff(agent, way); }};
  }

  void Swap() {
    for (const auto& agent : folk_) {
      HomeAIMod::Inst().SwitchEntity(agent, agent->ResName == "UnitMaid.asset" ? "UnitFarmer.asset" : "UnitMaid.asset");
      agent->MoveComp.IsOnMoveCalled = false;  // the other walks on
    }
  }

  std::vector<HomeAIMod::Agent> folk_;
  EHomeState found_{};
};
SHOWCASE("Townsfolk", TownsfolkShow);

}  // namespace
}  // namespace SlgGame::Hotfix
