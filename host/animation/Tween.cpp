/*
 * Changes values over time through motions that handles share. StepAll advances the motions in one
 * list; a plain one applies its eased part, and a sequence steps its parts in turn and hands on
 * the time left over. Parts stay in the list too, but their sequence steps them. Ending a motion
 * just marks it inactive, and StepAll removes it after its pass, so callbacks may start or kill
 * tweens meanwhile.
 */
#include "host/animation/Tween.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "host/base/Log.h"
#include "host/base/Splines.h"
#include "host/objects/Transform.h"

namespace host {

struct Tween::Motion {
  Ref<Object> target;
  std::function<void(float)> apply;  // none for a sequence
  std::vector<std::shared_ptr<Motion>> parts;
  Func<void> complete;
  std::string id;
  EaseType ease = EaseType::easeOutQuad;
  float seconds = 0, gone = 0;
  bool active = true, inSequence = false;

  // Tells a target that was destroyed from one that was never set, as with a sequence.
  bool Orphaned() const { return target.Assigned() && !target; }

  // Gives the time that is left over at its end.
  float Step(float step) {
    if (Orphaned()) active = false;
    if (!active) return step;
    if (apply) {
      gone += step;
      // Written this way round, it also ends a motion of zero seconds, before 0 / 0 could reach
      // the easing.
      bool over = !(gone < seconds);
      apply(over ? 1 : host::Ease(ease, gone / seconds));
      if (!over) return 0;
      // A tween of 0.125 seconds stepped by 0.25 hands on 0.125, so a sequence loses no time
      // between its parts.
      step = gone - seconds;
    }
    // Asks for `active` each round because a part's callback may kill the whole sequence.
    for (size_t i = 0; i < parts.size() && active; ++i) {
      if (!parts[i]->active) continue;
      // One destroyed target ends the whole sequence, later parts included, and nothing more
      // completes.
      if (parts[i]->Orphaned()) Drop();
      else if (step = parts[i]->Step(step); parts[i]->active) return 0;
    }
    // Already false if `apply` or a part's callback killed the motion, which then doesn't
    // complete. Set before `done` runs, so a kill from inside it does nothing.
    if (!std::exchange(active, false)) return step;
    if (Func<void> done = std::exchange(complete, nullptr)) done();
    return step;
  }

  void Drop() {
    active = false;
    complete = nullptr;
    // Parts have entries of their own in the running list, and would stay there for good if they
    // were left active.
    for (auto& part : parts) part->Drop();
  }
};

std::vector<std::shared_ptr<Tween::Motion>>& Tween::Running() {
  // Never freed, so it can still be used while other static objects are destroyed.
  static auto* running = new std::vector<std::shared_ptr<Motion>>;
  return *running;
}

Tween Tween::Sequence() { return Tween(Running().emplace_back(std::make_shared<Motion>())); }

Tween Tween::Start(Object* target, float seconds, std::function<void(float)> apply) {
  Tween tween = Sequence();
  tween.motion_->target = target;
  tween.motion_->seconds = seconds;
  tween.motion_->apply = std::move(apply);
  return tween;
}

template <class Get, class Set>
Tween Tween::From(Transform* target, float seconds, Get get, Set set) {
  if (!target) return {};
  // The start is kept in the closure and read at the first step. A part of a sequence therefore
  // sets out from where the part before it left the transform.
  return Start(target, seconds, [=, from = std::optional<decltype(get())>()](float part) mutable {
    if (!from) from = get();
    set(*from, part);
  });
}

Tween Tween::Move(Transform* target, const Vec3& to, float seconds) {
  return From(
      target, seconds, [=] { return target->Position(); },
      [=](Vec3 from, float part) { target->Position(glm::mix(from, to, part)); });
}

Tween Tween::LocalMove(Transform* target, const Vec3& to, float seconds) {
  return From(
      target, seconds, [=] { return target->LocalPosition(); },
      [=](Vec3 from, float part) { target->LocalPosition(glm::mix(from, to, part)); });
}

Tween Tween::Rotate(Transform* target, const Vec3& degrees, float seconds) {
  return From(
      target, seconds, [=] { return target->Rotation(); },
      [target, to = FromEuler(degrees)](Quat from, float part) { target->Rotation(glm::normalize(glm::slerp(from, to, part))); });
}

Tween Tween::LocalRotate(Transform* target, const Vec3& degrees, float seconds) {
  return From(
      target, seconds, [=] { return target->LocalRotation(); },
      [target, to = FromEuler(degrees)](Quat from, float part) {
        target->LocalRotation(glm::normalize(glm::slerp(from, to, part)));
      });
}

Tween Tween::Scale(Transform* target, const Vec3& to, float seconds) {
  return From(
      target, seconds, [=] { return target->LocalScale(); },
      [=](Vec3 from, float part) { target->LocalScale(glm::mix(from, to, part)); });
}

Tween Tween::Jump(Transform* target, const Vec3& to, float height, int hops, float seconds) {
  auto place = [=](Vec3 from, float part) {
    // With 3 hops, half the way gives fract(1.5) = 0.5, the top of the second hop, where 4 * 0.5 *
    // 0.5 is the full height. The end gives fract(3) = 0 and lands exactly on `to`. A count below
    // 1 makes one hop.
    float hop = glm::fract(part * float(std::max(hops, 1)));
    target->Position(glm::mix(from, to, part) + Vec3(0, height * 4 * hop * (1 - hop), 0));
  };
  return From(target, seconds, [=] { return target->Position(); }, place).Ease(EaseType::linear);
}

static Vec3 OnCurve(const Vec3& from, const Vec2& first, const Vec2& second, const Vec3& to, float t) {
  return {Bezier(t, Vec2(from), first, second, Vec2(to)), glm::mix(from.z, to.z, t)};
}

Tween Tween::Bezier(Transform* target, const Vec2& first, const Vec2& second, const Vec3& to, float seconds) {
  return From(
      target, seconds, [=] { return target->Position(); },
      [=](Vec3 from, float part) { target->Position(OnCurve(from, first, second, to, part)); });
}

Tween Tween::LocalBezier(Transform* target, const Vec2& first, const Vec2& second, const Vec3& to, float seconds) {
  return From(
      target, seconds, [=] { return target->LocalPosition(); },
      [=](Vec3 from, float part) { target->LocalPosition(OnCurve(from, first, second, to, part)); });
}

Tween Tween::Value(Object* target, float seconds, Func<void, float> apply) { return Start(target, seconds, std::move(apply)); }

Tween Tween::Append(const Tween& next) const {
  if (!IsActive() || !next.IsActive()) return *this;
  // A part in two sequences would be stepped twice, and a sequence within itself would never
  // finish stepping. Since a sequence that is already a part can't grow, fill an inner one before
  // appending it.
  if (motion_->apply || motion_->inSequence || next.motion_->inSequence || next.motion_ == motion_)
    throw std::logic_error("A tween can be appended once, and only to a sequence that stands by itself");
  next.motion_->inSequence = true;
  motion_->parts.push_back(next.motion_);
  return *this;
}

Tween Tween::Ease(EaseType ease) const {
  if (IsActive()) motion_->ease = ease;
  return *this;
}

Tween Tween::Id(std::string_view id) const {
  if (IsActive()) motion_->id = id;
  return *this;
}

Tween Tween::OnComplete(Func<void> complete) const {
  if (IsActive()) motion_->complete = std::move(complete);
  return *this;
}

bool Tween::IsActive() const { return motion_ && motion_->active && !motion_->Orphaned(); }

void Tween::Kill(bool complete) const {
  if (!IsActive()) return;
  // An endless step takes the usual way to the end: it applies 1, then finishes the parts in order
  // with their callbacks.
  if (complete) motion_->Step(std::numeric_limits<float>::infinity());
  else motion_->Drop();
}

void Tween::LetGoOfTarget() const {
  if (!IsActive()) return;
  motion_->target = nullptr;
  // Replaced, not cleared: Step counts time only where there is an `apply`, and without one the
  // motion would complete at the next step.
  if (motion_->apply) motion_->apply = [](float) {};
  for (const auto& part : motion_->parts) Tween(part).LetGoOfTarget();
}

void Tween::KillAll(const Object* target, bool complete) {
  // Goes by index up to the count at the start, because a completion may start tweens and make the
  // list grow; those aren't looked at. A part can be killed by itself, and its sequence then
  // passes over it.
  for (size_t i = 0, count = Running().size(); i < count && target; ++i)
    if (Running()[i]->target.get() == target) Tween(Running()[i]).Kill(complete);
}

void Tween::KillAll(std::string_view id, bool complete) {
  // An empty id matches nothing, or it would end all tweens that were given none.
  for (size_t i = 0, count = Running().size(); i < count && !id.empty(); ++i)
    if (Running()[i]->id == id) Tween(Running()[i]).Kill(complete);
}

void Tween::StepAll(float seconds) {
  auto& running = Running();
  // What a callback starts begins with the next frame.
  for (size_t i = 0, count = running.size(); i < count; ++i) {
    // Stays valid when a callback makes the list grow, since the list holds pointers to the
    // motions.
    Motion& motion = *running[i];
    try {
      if (!motion.inSequence) motion.Step(seconds);
    } catch (...) {
      // Dropped, so that it doesn't throw again each frame; the other motions still get their
      // step.
      motion.Drop();
      Console::WriteException(std::current_exception());
    }
  }
  std::erase_if(running, [](const auto& motion) { return !motion->active; });
}

}  // namespace host
