#pragma once
// A piece of the map without a server, and short words for the commands that put armies on it. Places are x and z from its middle.
#include <initializer_list>

#include "army/commands/CommandCenter.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "host/base/Action.h"

namespace SlgGame::Hotfix {

class DrillGround : public host::Tracked {
 public:
  struct Troop {
    int32_t unit, count;
    ECS::Zarn::EFormationPosition position;
  };
  using Troops = std::initializer_list<Troop>;
  static constexpr host::Vec3 kMiddle{672, 105, 421};
  static constexpr host::Color kRed{0.85f, 0.22f, 0.18f}, kBlue{0.2f, 0.45f, 0.9f}, kYellow{0.95f, 0.75f, 0.15f};

  DrillGround();
  ~DrillGround();

  static host::Vec3 At(host::Vec2 place, float height = 0) { return kMiddle + host::Vec3(place.x, height, place.y); }
  static host::Quat Facing(float degrees) { return host::FromEuler({0, degrees, 0}); }
  static std::shared_ptr<ECS::Zarn::UnitInfo> Unit(int32_t id);
  static std::vector<ECS::Zarn::UnitInfoEx> Listed(Troops troops);
  static host::Vec3 CenterOf(int64_t army);

  template <class Cmd>
  static void Post(int64_t id, const std::function<void(Cmd&)>& fill = {}) {
    Cmd* cmd = ECS::Zarn::CommandCenter::GetCommand<Cmd>(id);
    if (fill) fill(*cmd);
    ECS::Zarn::CommandCenter::Inst().Post(cmd);
  }
  // In row formation.
  void Raise(int64_t id, const host::Color& color, host::Vec2 place, float degrees, Troops troops,
             const std::function<void(ECS::Zarn::CmdArmyCreate&)>& more = {});
  // Through these places, as if it had left the first so many seconds ago.
  static std::vector<ECS::Zarn::BPVector3> Route(std::initializer_list<host::Vec2> places, float secondsAgo = 0);
  void March(int64_t id, std::vector<ECS::Zarn::BPVector3> route, bool catchUp = false);
  static void Fight(int64_t id, int64_t target);
  // A castle that can be attacked.
  void Build(int64_t id, host::Vec2 place);
  // Made from a template, and gone with the next Clear.
  host::GameObject* Put(const std::string& name, host::Transform* parent = nullptr);

  void After(float seconds, Func<void> step) { steps_.push_back({time_ + seconds, std::move(step)}); }
  void OnClear(std::function<void()> undo) { undos_.push_back(std::move(undo)); }
  void Update();
  void Clear();

  static constexpr float kSpeed = 1.6f;

 private:
  struct Step {
    float time;
    Func<void> run;
  };

  std::vector<Step> steps_;
  std::vector<std::function<void()>> undos_;
  float time_ = 0;
  int32_t version_ = 0;
};

}  // namespace SlgGame::Hotfix
