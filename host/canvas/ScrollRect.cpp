/*
 * Moves a content rectangle behind a view by drag, wheel, scrollbar or code, and lets it coast or
 * spring back. The pointer handlers move the content at once, while LateUpdate settles it each
 * frame, gathers the speed of a drag, and reports a change to the bars and listeners. Boxes are
 * measured in the view's space, and Overshoot, the shift that would close a gap at an edge, is
 * what clamping and springing both rest on. `velocity_` is shared: a drag feeds it, Settle uses it
 * up, and a press or a jump clears it.
 */
#include "host/canvas/ScrollRect.h"

#include "host/base/Clock.h"
#include "host/base/SmoothDamp.h"
#include "host/canvas/Layout.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Slider.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(ScrollRect);

namespace {

// The further out, the harder it pulls.
float Stretched(float over, float view) {
  // Approaches the size of the view but never gets there: a pull of 100 in a view of 100 shows as
  // about 35.5.
  return view > 0 ? (1 - 1 / (std::abs(over) * 0.55f / view + 1)) * view * (over < 0 ? -1.0f : 1.0f) : 0;
}
// The other way round: how far it was pulled that has gone so far out.
float Pulled(float out, float view) {
  // The cap keeps the division below from reaching zero when the content is a whole view out or
  // more.
  const float part = view > 0 ? std::min(std::abs(out) / view, 0.99f) : 0;
  return part / (1 - part) * view / 0.55f * (out < 0 ? -1.0f : 1.0f);
}

}  // namespace

RectTransform* ScrollRect::View() const { return viewport_ ? viewport_.get() : rectTransform(); }

ScrollRect::Box ScrollRect::ViewBox() const {
  const Rect& rect = View()->Rect();
  return {{rect.x, rect.y}, {rect.xMax(), rect.yMax()}};
}

ScrollRect::Box ScrollRect::ContentBox() const {
  Box view = ViewBox();
  if (!content_) return view;
  Rect rect = content_->RectIn(*View());
  Box box{{rect.x, rect.y}, {rect.xMax(), rect.yMax()}};
  // Content smaller than the view counts as filling it, with the spare room shared out by the
  // pivot. With a height of 100 in a view of 300 and pivot y at 1, all 200 go below, so the
  // content rests at the top.
  Vec2 missing = glm::max(view.Size() - box.Size(), Vec2(0)), pivot = content_->Pivot();
  return {box.min - missing * pivot, box.max + missing * (Vec2(1) - pivot)};
}

Vec2 ScrollRect::Overshoot(const Vec2& shift) const {
  Vec2 back(0);
  if (movement_ == MovementKind::Unrestricted) return back;
  Box view = ViewBox(), content = ContentBox();
  for (int axis : {0, 1}) {
    if (!scrolls_[axis]) continue;
    float min = content.min[axis] + shift[axis], max = content.max[axis] + shift[axis];
    // The result points back towards the view: if the content ends at 80 and the view at 100, it
    // is +20. The small tolerance keeps rounding from counting as a gap.
    if (view.max[axis] - max > 0.001f) back[axis] = view.max[axis] - max;
    else if (view.min[axis] - min < -0.001f) back[axis] = view.min[axis] - min;
  }
  return back;
}

void ScrollRect::KeepStart() {
  // Only the first call stores anything, so it must come before the content is first moved.
  // OnCopied relies on this position.
  if (!start_ && content_) start_ = content_->AnchoredPosition();
}

void ScrollRect::SetContentAnchoredPosition(const Vec2& position) {
  if (!content_) return;
  Vec2 next = content_->AnchoredPosition();
  for (int axis : {0, 1})
    if (scrolls_[axis]) next[axis] = position[axis];
  content_->AnchoredPosition(next);
}

float ScrollRect::Normalized(int axis) const {
  if (!rectTransform()) return 0;
  Box view = ViewBox(), content = ContentBox();
  float hidden = content.Size()[axis] - view.Size()[axis];
  // With nothing hidden there is no range to divide by, so the answer is one end or the other.
  // Otherwise content of 1000 in a view of 200, with 200 hidden before the view, gives 200 / 800 =
  // 0.25. Past an edge the result leaves 0 to 1.
  if (hidden <= 0.001f) return view.min[axis] > content.min[axis] ? 1 : 0;
  return (view.min[axis] - content.min[axis]) / hidden;
}

void ScrollRect::SetNormalized(int axis, float position) {
  if (!content_) return;
  // The content may have its size only now.
  if (!Layout::IsRebuilding()) gameObject()->ActiveInHierarchy() ? Layout::Update() : Layout::RebuildNow(content_);
  Box view = ViewBox(), content = ContentBox();
  // With 800 hidden, the view starting at 0 and the content at -200, a position of 0.5 gives 0 -
  // 400 + 200 = -200.
  float hidden = content.Size()[axis] - view.Size()[axis], shift = view.min[axis] - position * hidden - content.min[axis];
  if (std::abs(shift) < 0.01f) return;
  KeepStart();
  Vec3 at = content_->LocalPosition();
  at[axis] += shift;
  content_->LocalPosition(at);
  // Otherwise coasting would carry the content on from where it was just put.
  velocity_[axis] = 0;
}

void ScrollRect::NormalizedPosition(const Vec2& position) {
  SetNormalized(0, position.x);
  SetNormalized(1, position.y);
}

void ScrollRect::OnInitializePotentialDrag(PointerEventData& data) {
  // A press alone stops coasting content, even if no drag follows.
  if (data.button == InputButton::Left) velocity_ = Vec2(0);
}
void ScrollRect::OnBeginDrag(PointerEventData& data) {
  if (data.button != InputButton::Left || !ActiveAndEnabled() || !content_) return;
  cursor_ = data.position;
  dragWay_ = heldBack_ = Vec2(0);
  dragging_ = true;
  // Moves and releases of other pointers are ignored from here on, though another one that begins
  // a drag takes over.
  pointer_ = data.pointerId;
  KeepStart();
  DragBegan();
}
void ScrollRect::OnDrag(PointerEventData& data) {
  if (data.button != InputButton::Left || !dragging_ || data.pointerId != pointer_ || !ActiveAndEnabled() || !content_) return;
  const Vec2 from = cursor_;
  cursor_ = data.position;
  // Both as the area lies now: it may have grown or turned since the last move.
  Vec2 last, cursor;
  if (!View()->ScreenToLocal(from, data.pressCamera, last)) return;
  if (!View()->ScreenToLocal(data.position, data.pressCamera, cursor)) return;
  // It goes on from where the content is: that may have been caught on its way back, and others move it too.
  const Vec2 before = content_->AnchoredPosition(), out = -Overshoot(Vec2(0));
  // `heldBack_` is the part of the pull that doesn't show. For an elastic area it is worked out
  // anew from how far the content is out: 35.5 in a view of 100 stands for a pull of 100, so 64.5
  // are held back. For the others it is carried from move to move, so a finger beyond the edge has
  // to come back before the content follows, unless something else has moved the content
  // meanwhile.
  if (movement_ == MovementKind::Elastic)
    for (int axis : {0, 1}) heldBack_[axis] = Pulled(out[axis], ViewBox().Size()[axis]) - out[axis];
  else if (before != dragged_) heldBack_ = Vec2(0);
  const Vec2 wanted = before + heldBack_ + cursor - last;
  SetContentAnchoredPosition(Held(wanted));
  // Read back rather than assumed, because locked axes haven't moved.
  dragged_ = content_->AnchoredPosition();
  dragWay_ += dragged_ - before;
  heldBack_ = wanted - dragged_;
  Dragged();
}
Vec2 ScrollRect::Held(Vec2 position) const {
  // Tests the wanted position, not the present one. The content is first put at the edge, then an
  // elastic one goes out again by the damped pull. Unrestricted movement has no overshoot and
  // passes unchanged.
  const Vec2 back = Overshoot(position - content_->AnchoredPosition());
  position += back;
  if (movement_ == MovementKind::Elastic)
    for (int axis : {0, 1}) position[axis] -= Stretched(back[axis], ViewBox().Size()[axis]);
  return position;
}
void ScrollRect::OnEndDrag(PointerEventData& data) {
  if (data.button != InputButton::Left || data.pointerId != pointer_ || !dragging_) return;
  // `velocity_` stays as LateUpdate left it, which is what lets the content coast after the
  // release.
  dragging_ = false;
  DragEnded();
}

void ScrollRect::OnScroll(PointerEventData& data) {
  if (!ActiveAndEnabled() || !content_) return;
  constexpr float kNotch = 240;  // canvas units: a few rows of a list
  // Down on the wheel moves the content up. An area that only goes sideways takes the wheel for that.
  Vec2 delta{data.scrollDelta.x, -data.scrollDelta.y};
  if (scrolls_[1] && !scrolls_[0] && std::abs(delta.x) > std::abs(delta.y)) delta.y = delta.x;
  if (scrolls_[0] && !scrolls_[1] && std::abs(delta.y) > std::abs(delta.x)) delta.x = delta.y;
  KeepStart();
  // Elastic content can be wheeled past its edge too, and Settle brings it back.
  SetContentAnchoredPosition(Held(content_->AnchoredPosition() + delta * sensitivity_ * kNotch));
}

void ScrollRect::Settle(float seconds) {
  Vec2 back = Overshoot(Vec2(0)), position = content_->AnchoredPosition();
  for (int axis : {0, 1}) {
    if (back[axis] == 0 || std::abs(back[axis]) < ViewBox().Size()[axis]) continue;
    // Nothing of it is in view: there is less now. It comes at once, also under a finger.
    position[axis] += back[axis];
    // With the gap closed, the spring below has nothing left to do on this axis.
    back[axis] = 0;
    velocity_[axis] = 0;
    SetContentAnchoredPosition(position);
  }
  // During a drag the finger alone leads, so neither spring nor coasting may move the content.
  if (dragging_ || (back == Vec2(0) && velocity_ == Vec2(0))) return;
  for (int axis : {0, 1}) {
    float& speed = velocity_[axis];
    if (movement_ == MovementKind::Elastic && back[axis] != 0) {
      // Noted for the next frame, which has to know whether the speed it finds came from the
      // spring.
      springs_[axis] = back[axis];
      position[axis] = SmoothDamp(position[axis], position[axis] + back[axis], speed, elasticity_, seconds);
      if (std::abs(speed) < 1) speed = 0;
      OnSpringBack();
    } else if (inertia_) {
      if (sprungBack_[axis] * speed > 0) speed = 0;  // no flick: the content has grown under the spring
      // Raising the rate to the elapsed time makes the slowdown the same at any frame rate: two
      // half seconds slow it as much as one whole.
      speed *= std::pow(deceleration_, seconds);
      speed = CoastingSpeed(speed);
      position[axis] += speed * seconds;
    } else {
      speed = 0;
    }
  }
  // Measured at the position about to be set. Clamped content stops at the edge, while elastic
  // content may pass it by less than a view.
  const Vec2 over = Overshoot(position - content_->AnchoredPosition());
  for (int axis : {0, 1})  // a slow frame would take it out of view
    if (movement_ == MovementKind::Clamped || std::abs(over[axis]) >= ViewBox().Size()[axis]) position[axis] += over[axis];
  SetContentAnchoredPosition(position);
}

void ScrollRect::LateUpdate() {
  if (!content_ || !rectTransform()) return;
  Layout::Update();  // sizes are those that this frame will show
  float seconds = Clock::RealDeltaTime();
  // No time has passed while this is zero, and the drag speed below would divide by it.
  if (seconds > 0) {
    sprungBack_ = springs_;
    springs_ = Vec2(0);
    Settle(seconds);
  }
  if (dragging_ && inertia_ && seconds > 0) {
    // Blends in the speed of this frame: 0.02 seconds count for a fifth, 0.1 or more replace the
    // old speed. One jerky frame thus doesn't decide the flick.
    velocity_ = glm::mix(velocity_, dragWay_ / seconds, std::min(1.0f, seconds * 10));
    dragWay_ = Vec2(0);
  }
  if (!content_) return;  // those who heard of the movement may have taken it away
  if (std::exchange(barsStale_, false)) Rebuild();
  Box view = ViewBox(), content = ContentBox();
  // Listeners hear only of a change. The NAN stored at the end equals nothing, so it forces the
  // next frame past this test.
  if (view == lastView_ && content == lastContent_ && content_->AnchoredPosition() == lastPosition_) return;
  lastView_ = view;
  lastContent_ = content;
  lastPosition_ = content_->AnchoredPosition();
  ShowBars();
  OnValueChanged(NormalizedPosition());
  // Who has moved it back, as a list whose rows go round, hears also when it comes to the same place again.
  if (content_ && content_->AnchoredPosition() != lastPosition_) lastPosition_ = Vec2(NAN);
}

void ScrollRect::Rebuild() {
  if (!content_ || !rectTransform()) return;
  // A rebuild that is already running must not be started again from within.
  if (!Layout::IsRebuilding()) Layout::Update();
  ShowBars();
}

// The bars stand at the right and at the bottom. One may bring on the other, by the room that it takes.
void ScrollRect::FitViewport() {
  auto takesRoom = [&](int axis) { return bars_[axis] && visibility_[axis] == ScrollbarVisibility::AutoHideAndExpandViewport; };
  // The offsets set below count from this object's rectangle, so the viewport has to be its direct
  // child.
  if (!viewport_ || viewport_->Parent() != transform() || !(takesRoom(0) || takesRoom(1))) return;
  Vec2 taken(0), wanted = content_->Size();
  // The vertical bar is tried again after the horizontal one. In an area of 100 by 100, content of
  // 120 by 90 needs no vertical bar at first, but a horizontal bar 20 high leaves only 80, and
  // then it does.
  for (int axis : {1, 0, 1})
    if (takesRoom(axis) && scrolls_[axis] && wanted[axis] > rectTransform()->Size()[axis] - taken[axis] + 0.01f)
      taken[1 - axis] = bars_[axis]->rectTransform()->Size()[1 - axis] + spacing_[axis];
  viewport_->Anchors({0, 0}, {1, 1});
  viewport_->OffsetMin({0, taken.y});
  viewport_->OffsetMax({-taken.x, 0});
  // With both bars present each is shortened by the other's room, so they don't cross in the
  // corner. A bar that isn't needed takes 0, and the other runs the full length.
  if (!takesRoom(0) || !takesRoom(1)) return;
  RectTransform *across = bars_[0]->rectTransform(), *along = bars_[1]->rectTransform();
  across->OffsetMax({-taken.x, across->OffsetMax().y});
  along->OffsetMin({along->OffsetMin().x, taken.y});
}

void ScrollRect::ShowBars() {
  // Comes first, as it may resize the view that the bars are measured by. The content must be set.
  FitViewport();
  Box view = ViewBox(), content = ContentBox();
  // Setting a bar's value can call BarMoved, which would scroll the content again from the bar's
  // own figure.
  movingBars_ = true;
  for (int axis : {0, 1}) {
    Scrollbar* bar = bars_[axis];
    if (!bar) continue;
    float length = content.Size()[axis], part = length > 0 ? view.Size()[axis] / length : 1;
    bar->Size(part);
    bar->Value(Normalized(axis));
    if (visibility_[axis] != ScrollbarVisibility::Permanent) bar->gameObject()->SetActive(part < 0.9999f);
  }
  movingBars_ = false;
}
void ScrollRect::BarMoved(float) {
  if (movingBars_) return;
  // The handler serves both bars and isn't told which one moved, so it reads both. SetNormalized
  // ignores an axis that is already in place.
  for (int axis : {0, 1})
    if (bars_[axis] && scrolls_[axis]) SetNormalized(axis, bars_[axis]->Value());
}
void ScrollRect::SetBar(int axis, Scrollbar* bar) {
  if (bars_[axis]) bars_[axis]->OnValueChanged -= {this, &ScrollRect::BarMoved};
  bars_[axis] = bar;
  // While this is switched off OnEnable does the subscribing later; doing it here as well would
  // have the bar heard twice.
  if (bar && ActiveAndEnabled()) bar->OnValueChanged += {this, &ScrollRect::BarMoved};
}

void ScrollRect::OnEnable() {
  UIBehaviour::OnEnable();
  for (auto& bar : bars_)
    if (bar) bar->OnValueChanged += {this, &ScrollRect::BarMoved};
}
void ScrollRect::OnDisable() {
  for (auto& bar : bars_)
    if (bar) bar->OnValueChanged -= {this, &ScrollRect::BarMoved};
  // Later moves of the same pointer are then ignored until a new drag begins.
  dragging_ = false;
  velocity_ = Vec2(0);
  UIBehaviour::OnDisable();
}

// In the copy nothing is scrolled yet.
void ScrollRect::OnCopied(const Copies& copies) {
  // `start_` is set only if the content has been moved; otherwise the copy's position is already
  // right.
  if (RectTransform* content = start_ ? copies.Of(content_.get()) : nullptr) content->AnchoredPosition(*start_);
}

// Index 0 is the horizontal axis and 1 the vertical. Speed, drag and start position are passing
// state and aren't listed.
void ScrollRect::Fields(FieldList& f) {
  f("content", content_);
  f("viewport", viewport_);
  f("horizontal", scrolls_[0]);
  f("vertical", scrolls_[1]);
  f("movementType", movement_);
  f("elasticity", elasticity_);
  f("inertia", inertia_);
  f("decelerationRate", deceleration_);
  f("scrollSensitivity", sensitivity_);
  f("horizontalScrollbar", bars_[0]);
  f("verticalScrollbar", bars_[1]);
  f("horizontalScrollbarVisibility", visibility_[0]);
  f("verticalScrollbarVisibility", visibility_[1]);
  f("horizontalScrollbarSpacing", spacing_[0]);
  f("verticalScrollbarSpacing", spacing_[1]);
}

}  // namespace host
