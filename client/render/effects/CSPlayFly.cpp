/*
 * Flies an object's first child, the icon, to a target, after an optional hop and a stay in the
 * air. The Play methods share SetUp, which cancels the earlier flight and takes over the new one;
 * they then either move at once or leave the next step to Later, which holds one step at a time.
 * StartMoving lets Update take over, which finds the target once for each flight, moves the icon
 * and calls finish on arrival. Until the target is found, LateUpdate can keep the whole object on
 * something it follows.
 */
#include "render/effects/CSPlayFly.h"

#include "ecs/world/Math.h"
#include "engine/core/D.h"
#include "host/base/Random.h"
#include "host/canvas/Canvas.h"
#include "host/objects/Copies.h"
#include "render/effects/CanvasPlace.h"
#include "ui/widgets/tween/TweenPlace.h"

using host::Random;
using host::Vec3;
using VlkGame::D;

REGISTER(CSPlayFly);

Func<bool, int64_t, const std::string&, Vec3&> CSPlayFly::GetMainHeroBonePos;

void CSPlayFly::PlayAnimation(Flight flight) {
  if (!SetUp(std::move(flight))) return;
  if (flight_.direct) StartMoving();
  else Later(ShowTweening({}), &CSPlayFly::StartMoving);
}

void CSPlayFly::PlayAnimationWithGuide(Flight flight) {
  if (SetUp(std::move(flight))) Later(flight_.tweenStay, &CSPlayFly::StartMoving);
}

void CSPlayFly::PlayAnimationWithStay(Flight flight, Stay stay) {
  if (!SetUp(std::move(flight))) return;
  stay_ = std::move(stay);
  if (flight_.direct) StartMoving();
  else Later(ShowTweening(stay_.tweenEndPos), &CSPlayFly::StartAirStay);
}

bool CSPlayFly::SetUp(Flight flight) {
  // Fails before anything is changed, so an earlier flight goes on undisturbed.
  if (transform()->ChildCount() == 0) return D::Error("Please Give the Fly GameObject a Child!"), false;
  StopAllRoutines();  // an earlier flight that hasn't begun yet
  next_ = nullptr;
  if (growth_) {
    // Here stay_ still belongs to the earlier flight, because PlayAnimationWithStay replaces it
    // only after SetUp. Its callback has to go, or it could fire during the new flight.
    growth_->RemoveOnFinished(stay_.airStayAct);
    growth_->Enabled(false);
  }
  if (hop_) hop_->Enabled(false);
  flight_ = std::move(flight);
  // An unknown style is reported but still flies, in a straight line, by the default case of
  // NextPlace.
  if (flight_.flyStyle < FlyStyle::LinnerAcceler || flight_.flyStyle > FlyStyle::ParabolaForward)
    D::Error("[CSPlayFly] Can't support flyStyle {0}", flight_.flyStyle);
  _animObj = transform()->Child(0);
  // The icon's own look is noted only once, before the first flight alters it. Later flights begin
  // with the icon as it is, unless it was hidden in between; then it is put back first.
  if (!own_) {
    auto* group = _animObj->GetComponent<host::CanvasGroup>();
    own_ = {_animObj->LocalPosition(), _animObj->LocalScale(), group ? group->Alpha() : 1};
  } else if (hidden_) {
    own_->PutBack(*_animObj);
  }
  hidden_ = false;
  if (flight_.scaleBegin != 1) _animObj->LocalScale(Vec3(flight_.scaleBegin));
  // Makes Update look for the target again.
  targetPosInMySpace.reset();
  speed = flight_.speedBase;
  _isPlay = false;
  return true;
}

void CSPlayFly::Own::PutBack(host::Transform& icon) const {
  icon.LocalPosition(position);
  icon.LocalScale(scale);
  if (auto* group = icon.GetComponent<host::CanvasGroup>()) group->Alpha(alpha);
}

// The copy's icon doesn't fly.
void CSPlayFly::OnCopied(const host::Copies& copies) {
  host::Transform* icon = own_ ? copies.Of(_animObj.get()) : nullptr;
  if (!icon) return;
  own_->PutBack(*icon);
  for (const auto& tween : {hop_, growth_})
    if (VkGUI::UITweener* copy = copies.Of(tween.get())) copy->Enabled(false);
}

// Returns the length of the hop, which the callers use as the wait before the next step.
float CSPlayFly::ShowTweening(std::optional<Vec3> end) {
  constexpr float kLeastHop = 50;
  auto anywhere = [&](float z) { return Vec3{Random::Range(-radius, radius), Random::Range(-radius, radius), z}; };
  float seconds = Random::Range(flight_.tweenStay, flight_.tweenStay + 0.1f);
  Vec3 start = flight_.bAutoRoundStart ? anywhere(_animObj->LocalPosition().z) : _animObj->LocalPosition();
  if (!end) {
    end = anywhere(0);
    // Draws again until the hop is longer than 50, nine times at most. With a small radius that
    // may never succeed, and then the last draw is used.
    for (int tries = 1; tries < 9 && glm::distance(start, *end) <= kLeastHop; ++tries) end = anywhere(0);
  }
  _animObj->LocalPosition(start);
  hop_ = VkGUI::TweenPosition::Begin(_animObj->gameObject(), seconds, *end);
  // Stays null when no fading is wanted, and Update then leaves the alpha alone.
  _alphaCanvas = flight_.alphaTo < 1 ? _animObj->gameObject()->GetOrAddComponent<host::CanvasGroup>() : nullptr;
  return seconds;
}

void CSPlayFly::StartAirStay() {
  // The icon may have been destroyed during the wait.
  if (!_animObj) return;
  growth_ = VkGUI::TweenScale::Begin(_animObj->gameObject(), stay_.airScaleDuration, Vec3(stay_.airStayScaleTo));
  // Queued before the callback runs, so that a new flight started there can cancel it.
  Later(stay_.airStay, &CSPlayFly::StartMoving);
  // Last: the callback may play it again.
  if (Func<void> stayed = stay_.airStayAct) {
    if (stay_.airScaleDuration > 0) growth_->AddOnFinished(stayed, true);
    else stayed();
  }
}

void CSPlayFly::Later(float seconds, void (CSPlayFly::*step)()) {
  next_ = step;
  StartRoutine(Wait(seconds));
}
host::Routine CSPlayFly::Wait(float seconds) {
  co_await host::Seconds(seconds);
  TakeStep();
}
void CSPlayFly::TakeStep() {
  // Emptied before the call, since a step may queue another, as StartAirStay does; clearing it
  // afterwards would lose that one.
  if (auto step = std::exchange(next_, nullptr)) (this->*step)();
}

// Hidden with its screen it waits for that. Hidden by itself, or put elsewhere meanwhile, it is given back, and its next user plays
// it anew.
void CSPlayFly::OnDisable() {
  hidden_ = true;
  if (!gameObject()->ActiveSelf()) EndFlight();
}
void CSPlayFly::OnParentChanged() {
  if (hidden_ && !ActiveAndEnabled()) EndFlight();
}

void CSPlayFly::StartMoving() {
  _isPlay = true;  // first: the callback may play it again
  // Calls a copy, because playing again from inside replaces flight_ and with it the function that
  // is running.
  if (Func<void> change = flight_.changeEffect) change();
}

// Prefers the target object, then a hero's bone, then the fixed position. False means that no
// place can be had yet; Update then moves nothing and asks again next time.
bool CSPlayFly::FindTarget() {
  Vec3 target = flight_.targetWorldPosition;
  host::Transform* node = flight_.target ? flight_.target->transform() : nullptr;
  if (node) {
    target = node->Position();
  } else if (_targetId >= 1 && !_targetBoneName.empty()) {
    if (!GetMainHeroBonePos || !GetMainHeroBonePos(_targetId, _targetBoneName, target)) return false;
  }
  // A node with a rectTransform is used where it stands. Other places go through CanvasPlace
  // first.
  if (!(node && node->rectTransform()) && !CanvasPlace::Of(target, *gameObject(), target)) return false;
  targetPosInMySpace = target;
  _curveFlytartPos = _animObj->Position();
  unit_ = CanvasPlace::Unit(*gameObject());
  Vec3 way = target - _curveFlytartPos;
  float length = glm::length(way);
  // The sideways bow stands at a right angle to the way. For a way of (3, 4), height 10 and unit 1
  // it is (-4, 3) * 10 / 5 = (-8, 6), which is 10 long. A way of almost no length gets no bow,
  // which avoids dividing by zero.
  _parabolaForward = length > 1e-5f ? Vec3(-way.y, way.x, 0) * (flight_.parabolaHeight * unit_ / length) : Vec3(0);
  return true;
}

Vec3 CSPlayFly::NextPlace(const Vec3& place, float t) const {
  const Vec3& target = *targetPosInMySpace;
  switch (flight_.flyStyle) {
    case FlyStyle::ParabolaForward:
      // The sine is 0 at both ends and 1 at t = 0.5, so the bow is widest midway and gone at the
      // target.
      return glm::mix(_curveFlytartPos, target, t) + _parabolaForward * std::sin(t * glm::pi<float>());
    case FlyStyle::Bezier2Curve: return ECS::Math::BezierLerp(_curveFlytartPos, flight_.bezierControl1, target, t);
    // Mixes from the present place, not from the start, so t is a part of what is left: from 100
    // away, steps of 0.1 and 0.2 leave 90, then 72.
    default: return glm::mix(place, target, t);
  }
}

void CSPlayFly::Update() {
  constexpr float kArrived = 10;
  if (!_isPlay || !_animObj || (!targetPosInMySpace && !FindTarget())) return;
  // Grows by update, not by second: from 0 with an acceler of 0.25, t reaches 1 at the fourth.
  speed += flight_.acceler;
  float t = std::clamp(speed, 0.0f, 1.0f);
  // Takes the icon's depth, so that the icon keeps its own and depth adds nothing to the distance
  // checked below.
  targetPosInMySpace->z = _animObj->Position().z;
  Vec3 place = NextPlace(_animObj->Position(), t);
  _animObj->Position(place);
  if (flight_.scaleTo < 1) _animObj->LocalScale(glm::mix(_animObj->LocalScale(), Vec3(flight_.scaleTo), t));
  if (_alphaCanvas) _alphaCanvas->Alpha(std::lerp(_alphaCanvas->Alpha(), flight_.alphaTo, t));
  // Arrival means closer than 10 canvas units; the icon isn't moved onto the exact spot.
  if (glm::distance(place, *targetPosInMySpace) >= kArrived * unit_) return;
  _isPlay = false;  // first: the callback may play it again
  if (Func<void> finish = flight_.finish) finish();
}

void CSPlayFly::LateUpdate() {
  if (!_isPlay && !targetPosInMySpace && flight_.followTarget.Assigned() && !flight_.followTarget) {
    D::Error("[CSPlayFly] what {0} follows is gone", Name());
    // Cleared so that the loss is reported once and not in each frame.
    flight_.followTarget = nullptr;
  }
  Vec3 place;
  if (!_isPlay && flight_.followTarget && CanvasPlace::Of(flight_.followTarget->transform()->Position(), *gameObject(), place))
    transform()->Position(place);
}
