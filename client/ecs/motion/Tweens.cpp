/*
 * Tweens that change an entity in place: its rotation, its scale or its colour. The first two
 * share TimedStep, which moves the clock on, gives the progress and queues the removal of the
 * component. The fade keeps its own clock, which restarts in each state, and ends by destroying
 * the entity.
 */
#include "ecs/motion/Timed.h"

namespace ECS {

class SRotateTo : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CRotateTo, Rotation>()); }

  void OnUpdate() override {
    query_.ParallelForEach([step = TimedStep{Entities()}](Entity entity, SortKey key, CRotateTo& rotate, Rotation& turn) {
      // Must come before Advance moves the clock, as a clock still at zero is what marks the first
      // step.
      if (rotate.ElapsedTime < Math::Epsilon) rotate.SrcRot = turn.Value;
      turn.Value = Math::Slerp(rotate.SrcRot, rotate.DstRot, Remap(rotate.SpeedCurve, step.Advance(rotate, entity, key)));
    });
  }

  Query query_;
};
// SPathMove writes the rotation too, so this runs later for the turn to prevail.
REGISTER_SYSTEM(SRotateTo, .group = "SimulateSystemGroup",
                .after = {"SMoveTo", "SParabolaMoveTo", "SPathMove", "SBezierMove", "SAnimationCurveMoveTo"});

class SScaleByCurve : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CScaleByCurve, Scale>()); }

  void OnUpdate() override {
    query_.ParallelForEach([step = TimedStep{Entities()}](Entity entity, SortKey key, CScaleByCurve& tween, Scale& scale) {
      float t = step.Advance(tween, entity, key);
      // Advance has already moved the clock, so IsOver is true in the last step itself. With a
      // base of 2, a curve value of 1.5 gives 3, and the last step gives 2.
      scale.Value = tween.BaseScale * (IsOver(tween) || !tween.ScaleCurve ? 1 : tween.ScaleCurve->Evaluate(t));
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SScaleByCurve, .group = "SimulateSystemGroup");

class SFadeInOut : public System {
  using EState = CFadeInOut::EState;

  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CFadeInOut, CColor>()); }

  void OnUpdate() override {
    CommandBuffer& commands = NextFrameCommands();
    query_.ParallelForEach([&commands, delta = WorldDeltaTime()](Entity entity, SortKey key, CFadeInOut& fade, CColor& tint) {
      Vec4 color = tint.Value.Vector();
      fade.ElapsedTime += delta;
      if (Step(fade, color)) commands.Writer(key).DestroyEntity(entity);
      tint.Value = {color.r, color.g, color.b, color.a};
    });
  }

  // Whether it has faded out.
  static bool Step(CFadeInOut& fade, Vec4& color) {
    auto enter = [&](EState state) {
      fade.State = state;
      // What the clock ran over is dropped: a fade-in of 0.5 that ends at 0.52 starts its stay at
      // 0, not 0.02.
      fade.ElapsedTime = 0;
    };
    auto blend = [&](ELerpFunction ease, float t) {
      return fade.FadeSrcColor + (fade.FadeDstColor - fade.FadeSrcColor) * Math::ApplyLerpFunction(ease, Math::Saturate(t));
    };
    switch (fade.State) {
      case EState::None:
        // The colour found in the first step is the goal. From (1, 0.5, 0.2, 0.8) the fade starts
        // at (0, 0, 0, 0.8) with FadeColor, else at (1, 0.5, 0.2, 0).
        fade.InitColor = fade.FadeDstColor = color;
        color = fade.FadeSrcColor = fade.FadeColor ? Vec4(0, 0, 0, color.a) : Vec4(Vec3(color), 0);
        enter(EState::FadeIn);
        break;
      case EState::FadeIn:
        color = blend(ELerpFunction::Sin, fade.InvFadeInTime == 0 ? 1 : fade.ElapsedTime * fade.InvFadeInTime);
        if (fade.ElapsedTime > fade.FadeInTime) {
          enter(EState::Stay);
          // Swaps the ends for the way out: the source becomes the colour just reached, and the
          // goal becomes the old source, black or clear.
          fade.FadeDstColor = std::exchange(fade.FadeSrcColor, color);
        }
        break;
      case EState::Stay:
        // The colour is left alone here, but the fade-out starts from the stored source, not from
        // what the entity shows by then.
        if (fade.ElapsedTime > fade.StayTime) enter(EState::FadeOut);
        break;
      case EState::FadeOut:
        color = blend(ELerpFunction::Cos, fade.ElapsedTime * fade.InvFadeOutTime);
        return fade.ElapsedTime > fade.FadeOutTime;
    }
    return false;
  }

  Query query_;
};
REGISTER_SYSTEM(SFadeInOut, .group = "LateSimulationSystemGroup");

}  // namespace ECS
