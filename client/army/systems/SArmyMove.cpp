#include "army/components/ArmyMoves.h"
#include "army/components/CArmy.h"
#include "army/queries/BattleHelper.h"
#include "ecs/animation/Requests.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/motion/PathSegment.h"
#include "ecs/world/Systems.h"
#include "host/base/Clock.h"

namespace ECS::Zarn {

// Goes by the real time, to keep step with the server: a replay may hurry an army, but nothing slows it.
class SArmyMove : public System {
  static constexpr auto kOnItsOwnHeight = int32_t(EIgnoreHeightMask::Move);

  void OnCreate() override { query_ = WakeFor(QueryDesc().All<PathPoint, CArmy, CArmyMove, Translation, Rotation>()); }

  void OnUpdate() override {
    const SWorldTime& time = *SWorldTime::Inst();
    query_.ParallelForEach([&, &commands = NextFrameCommands(), frame = host::Clock::FrameCount()](
                               Entity entity, SortKey key, Buffer<const PathPoint> path, Buffer<const Bezier3ControlPoint> curves,
                               const CPlaySpeed* speed, CArmy& army, CArmyMove& move, Translation& at, Rotation& turn) {
      if (move.Pause) return;
      // The phone may have slept before the army set out, but not since.
      const float delta = move.SetUpFrame == frame ? time.DeltaTime() : time.RealDeltaTime();
      move.ElapsedTime += delta * (speed && speed->Value >= 1 ? speed->Value : 1);
      army.MoveState = EArmyInOutBuildingState::Normal;
      if (path.Length() >= 2 && Step(path, curves, army, move, at.Value, turn.Value)) return;
      army.State = EArmyState::Normal;
      commands.Writer(key).Call(entity, OnComplete);
    });
  }

  // False at the end of the path.
  static bool Step(std::span<const PathPoint> path, std::span<const Bezier3ControlPoint> curves, CArmy& army, CArmyMove& move,
                   Vec3& position, Quat& rotation) {
    const int last = int(path.size()) - 1;
    int passed = std::clamp(move.CurrentPointIndex, 0, last);
    while (passed < last && path[passed + 1].Time < move.ElapsedTime) ++passed;
    move.CurrentPointIndex = passed;

    if (passed == last) {
      position = Placed(path[last].Pos, army, 0);
      rotation = path[last].Rot;
      army.IgnoreHeightFlags &= ~kOnItsOwnHeight;
      army.SmoothRotate = false;
      return false;
    }

    const PathSegment segment(path, curves, passed);
    if (move.VehicleOffset != 0 || segment.from.IgnoreHeight) army.IgnoreHeightFlags |= kOnItsOwnHeight;
    else army.IgnoreHeightFlags &= ~kOnItsOwnHeight;
    // On the first and the last leg it is on foot.
    const bool carried = !segment.curve && passed != 0 && passed != last - 1;
    const Vec3 point = segment.PositionAt(move.ElapsedTime);
    rotation = segment.curve ? Math::CalcRotationXZ(point - position, rotation) : segment.from.Rot;
    position = Placed(point, army, carried ? move.VehicleOffset : 0);
    army.SmoothRotate = !segment.curve;
    return true;
  }

  static Vec3 Placed(const Vec3& point, const CArmy& army, float lift) {
    return army.IsIgnoreHeight() && lift == 0 ? point : EntityHelper::PullOnGround(point) + Vec3(0, lift, 0);
  }

  // A path that was given since the last step stays.
  static void OnComplete(EntityManager& entities, Entity army) {
    const CArmyMove* move = entities.Find<CArmyMove>(army);
    if (move && move->CurrentPointIndex >= entities.FindBuffer<PathPoint>(army).Length() - 1) BattleHelper::ClearArmyPath(army);
  }

  Query query_;
};
// New units must see that their army is still leaving its city.
REGISTER_SYSTEM(SArmyMove, .group = "SimulateSystemGroup", .after = {"SCreateArmyUnits"});

}  // namespace ECS::Zarn
