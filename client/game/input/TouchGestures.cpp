/*
 * Recognises taps, long taps, drags, swipes, pinches and twists and raises them through Events.
 * Each Update first brings fingers_ up to date, with Pick deciding once per finger what it landed
 * on, then runs a small state machine over the fingers that are not on an element of the screen.
 * One finger goes through MoveOne and EndOne, two through BeginTwo, MoveTwo and EndTwo. Every
 * event hands over the shared gesture_, which must be filled before Raise.
 */
#include "game/input/TouchGestures.h"

#include "host/base/Clock.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/EventSystem.h"
#include "host/draw/Camera.h"
#include "host/draw/Renderer.h"
#include "util/math/MathUtil.h"

using host::Vec2;
using host::Vec3;

namespace {

constexpr float kSlip = 10;  // pixels that a finger may move and still tap
constexpr float kLongTapSeconds = 1, kDoubleTapSeconds = 0.3f, kTwistDegrees = 5;

}  // namespace

REGISTER(TouchGestures);

void TouchGestures::Update() {
  input_.Update();
  for (int i = 0; i < input_.touchCount(); ++i) Follow(input_.GetTouch(i));

  // Fingers on a screen's elements, a joystick say, leave the others their gestures.
  const Finger* down[2] = {};
  const Finger* lifted = nullptr;
  int count = 0;
  for (const Finger& finger : fingers_) {
    if (finger.element.Assigned()) continue;
    if (finger.ended) lifted = &finger;
    else if (count++ < 2) down[count - 1] = &finger;
  }

  switch (state_) {
    case State::Idle:
      if (count == 1) {
        state_ = State::OneFinger;
        single_ = Single::Still;
      } else if (count == 2) {
        BeginTwo(*down[0], *down[1]);
      }
      break;
    case State::OneFinger:
      if (count == 1 && !lifted) {
        MoveOne(*down[0]);
        break;
      }
      // A second finger ends the first one's gesture as well, but without a tap: lifted is null
      // then, as it has not left the screen.
      if (const Finger* first = lifted ? lifted : down[0]) EndOne(*first, lifted && !lifted->canceled);
      state_ = State::Ignored;
      if (count == 2) BeginTwo(*down[0], *down[1]);
      break;
    case State::TwoFingers:
      if (count == 2) {
        MoveTwo(*down[0], *down[1]);
      } else {
        EndTwo();
        // The finger that remains of two must not begin a swipe, so everything is ignored until no
        // free finger is down.
        state_ = State::Ignored;
      }
      break;
    case State::Ignored: break;
  }
  if (!count) state_ = State::Idle;
  // Not earlier, because down and lifted point into fingers_.
  std::erase_if(fingers_, [](const Finger& finger) { return finger.ended; });
}

void TouchGestures::Follow(const host::Touch& touch) {
  auto at = std::ranges::find(fingers_, touch.fingerId, &Finger::id);
  if (at == fingers_.end()) {
    // A finger whose beginning was not seen here is left out until it lands again.
    if (touch.phase != host::TouchPhase::Began) return;
    at = fingers_.insert(
        at, {.id = touch.fingerId, .since = host::Clock::RealTime(), .start = touch.position, .position = touch.position});
    Pick(*at);
  }
  // Must be taken before the position is overwritten; for a new finger it is zero.
  at->delta = touch.position - at->position;
  at->position = touch.position;
  at->canceled = touch.phase == host::TouchPhase::Canceled;
  at->ended = at->canceled || touch.phase == host::TouchPhase::Ended;
  if (!at->ended || !at->element.Assigned()) return;
  gesture_ = {.touchCount = 1,
              .startPosition = at->start,
              .position = at->position,
              .pickedUIElement = at->element,
              .pickedCamera = at->camera};
  Raise(&GestureEvents::OnUITouchUp);
}

// Looks for an element of the screen first and for an object in the scene only if there is none. A
// finger that finds neither will swipe instead of drag.
void TouchGestures::Pick(Finger& finger) {
  host::EventSystem::RaycastAll(finger.start, hits_);
  // What has closed as the finger came down on it has that finger all the same.
  const host::EventSystem* events = host::EventSystem::Current();
  // Without touches the fingers stand for mouse buttons, whose pointers are numbered downwards
  // from kMouseLeft.
  const auto* pointer = events ? events->Pointer(host::Input::TouchCount() ? finger.id : host::kMouseLeft - finger.id) : nullptr;
  if (pointer && pointer->pressRaycast.gameObject) hits_.insert(hits_.begin(), pointer->pressRaycast);
  for (const host::RaycastResult& hit : hits_) {
    bool shown =
        UICameras.empty() || std::ranges::any_of(UICameras, [&](auto& camera) { return camera && camera.Same(hit.camera); });
    // The shift comes before the &: with a mask of 32, layer 5 gives 1 and passes, layer 4 gives 2
    // and does not.
    if (!shown || !(UILayers >> hit.gameObject->Layer() & 1)) continue;
    finger.element = hit.gameObject;
    finger.camera = hit.camera;
    return;
  }
  for (const auto& camera : TouchCameras) {
    if (!camera) continue;
    host::Ray ray = camera->ScreenPointToRay(finger.start);
    // Nothing beyond the far clip is picked. Among the rest the nearest box wins, as the ray is
    // tested against bounds and not against the shape itself.
    float nearest = camera->FarClip();
    for (const auto& listed : host::Renderer::All()) {
      if (!listed.renderer || !(PickableLayers & camera->CullingMask() & 1u << listed.object->Layer())) continue;
      float distance;
      if (!Utils::MathUtil::RaycastBound(ray, listed.renderer->Bounds(), distance) || distance >= nearest) continue;
      nearest = distance;
      finger.object = listed.renderer->gameObject();
      finger.camera = camera;
    }
    // The first camera that finds something decides, even if a later one sees an object nearer by.
    if (finger.object) return;
  }
}

void TouchGestures::Raise(GestureEvents::Event GestureEvents::* event) const {
  if (Events) host::InvokeEach(Events->*event, gesture_);
}

void TouchGestures::TakeUp(const Finger& finger) {
  gesture_ = {.touchCount = 1,
              .startPosition = finger.start,
              .position = finger.position,
              .deltaPosition = finger.delta,
              .actionTime = float(host::Clock::RealTime() - finger.since),
              .pickedObject = finger.object,
              .pickedCamera = finger.camera};
}

void TouchGestures::MoveOne(const Finger& finger) {
  TakeUp(finger);
  if (single_ == Single::Drag || single_ == Single::Swipe) {
    if (finger.delta != Vec2(0)) Raise(single_ == Single::Drag ? &GestureEvents::OnDrag : &GestureEvents::OnSwipe);
  } else if (glm::distance(finger.start, finger.position) > kSlip) {
    if (single_ == Single::LongTap) Raise(&GestureEvents::OnLongTapEnd);
    single_ = finger.object ? Single::Drag : Single::Swipe;
    Raise(finger.object ? &GestureEvents::OnDragStart : &GestureEvents::OnSwipeStart);
  } else if (single_ == Single::LongTap) {
    // Raised in every update from the one after OnLongTapStart, for as long as the finger holds
    // still.
    Raise(&GestureEvents::OnLongTap);
  } else if (gesture_.actionTime >= kLongTapSeconds) {
    single_ = Single::LongTap;
    Raise(&GestureEvents::OnLongTapStart);
  }
}

void TouchGestures::EndOne(const Finger& finger, bool lifted) {
  TakeUp(finger);
  switch (single_) {
    case Single::LongTap: return Raise(&GestureEvents::OnLongTapEnd);
    case Single::Drag: return Raise(&GestureEvents::OnDragEnd);
    case Single::Swipe: return Raise(&GestureEvents::OnSwipeEnd);
    case Single::Still: break;
  }
  // A finger that was canceled or joined by a second one does not tap, but the ends above are
  // raised for it all the same.
  if (!lifted) return;
  double now = host::Clock::RealTime();
  bool again =
      lastTapTime_ >= 0 && now - lastTapTime_ <= kDoubleTapSeconds && glm::distance(lastTap_, finger.position) <= 2 * kSlip;
  // Taps ending at 0, 0.2 and 0.4 seconds in one place give simple, double, simple. The first is
  // raised at once, so a double tap always follows a simple one.
  lastTapTime_ = again ? -1 : now;  // a third tap begins anew
  lastTap_ = finger.position;
  Raise(again ? &GestureEvents::OnDoubleTap : &GestureEvents::OnSimpleTap);
}

// Raises nothing yet; it only notes what the distance and the twist are measured from.
void TouchGestures::BeginTwo(const Finger& a, const Finger& b) {
  state_ = State::TwoFingers;
  between_ = b.position - a.position;
  firstDistance_ = glm::length(between_);
  twist_ = 0;
  pinching_ = twisting_ = false;
  Vec2 middle = (a.position + b.position) * 0.5f;
  gesture_ = {.touchCount = 2, .startPosition = middle, .position = middle};
}

void TouchGestures::MoveTwo(const Finger& a, const Finger& b) {
  const Vec2 middle = (a.position + b.position) * 0.5f, before = between_, now = b.position - a.position;
  between_ = now;
  gesture_.deltaPosition = middle - gesture_.position;
  gesture_.position = middle;
  gesture_.actionTime = float(host::Clock::RealTime() - std::max(a.since, b.since));
  gesture_.deltaPinch = glm::length(now) - glm::length(before);
  // The signed angle from the last line between the fingers to this one: from (100, 0) to (100,
  // 10) it is about 5.7 degrees.
  gesture_.twistAngle = glm::degrees(std::atan2(before.x * now.y - before.y * now.x, glm::dot(before, now)));

  // Stays set once the distance has changed by more than kSlip from the start: from 200 to 211
  // sets it, and after that even the smallest change is raised.
  pinching_ |= std::abs(glm::length(now) - firstDistance_) > kSlip;
  if (pinching_ && gesture_.deltaPinch != 0) {
    Raise(gesture_.deltaPinch > 0 ? &GestureEvents::OnPinchOut : &GestureEvents::OnPinchIn);
    Raise(&GestureEvents::On_Pinch);
  }
  if (!EnableTwist) return;
  // Summed with its sign, so trembling cancels out: 3 and -3 give 0, while 3 and 3 pass the 5
  // degrees.
  twist_ += gesture_.twistAngle;
  twisting_ |= std::abs(twist_) > kTwistDegrees;
  if (twisting_ && gesture_.twistAngle != 0) Raise(&GestureEvents::OnTwist);
}

// Both ends may be raised, or neither: each one only if its own threshold was passed.
void TouchGestures::EndTwo() {
  if (pinching_) Raise(&GestureEvents::OnPinchEnd);
  if (twisting_) Raise(&GestureEvents::OnTwistEnd);
}
