/*
 * Finds what lies under each finger and the mouse, and turns their changes into hover, press,
 * click, drag, scroll and selection events. Once a frame the first enabled EventSystem runs
 * Process, which passes each pointer to Step or Cancel. Step casts a ray, updates the hover and
 * then presses, drags or releases, in that order. Each pointer keeps its state in a
 * PointerEventData from frame to frame. Handlers may hide objects, move the selection or switch
 * the system off in the middle of this, so state is often changed before they are called and
 * checked again afterwards.
 */
#include "host/canvas/EventSystem.h"

#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/RaycastFilter.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"
#include "host/objects/Loop.h"
#include "host/window/Input.h"

namespace host {

REGISTER(EventSystem);
REGISTER(GraphicRaycaster);

namespace {

constexpr float kDoubleClickSeconds = 0.3f;

// In the order they were enabled. The front one is current, and the next takes over when it is
// switched off.
std::vector<EventSystem*> running;

// One query at one screen point. Hits are appended front to back, across nested canvases too.
struct Caster {
  Vec2 screen;
  std::vector<RaycastResult>& hits;

  void Cast(Canvas& canvas, Camera* camera, bool reachable) {
    // A raycaster on the canvas itself overrules what was inherited, in both directions: a
    // disabled one shuts its canvas off even below an enabled one.
    if (auto* own = canvas.GetComponent<GraphicRaycaster>()) reachable = own->ActiveAndEnabled();
    Vec2 point;
    if (!canvas.rectTransform()->ScreenToLocal(screen, camera, point)) return;
    const auto& nodes = canvas.Tree().Nodes();
    const auto& reaches = canvas.Tree().Reaches();
    // Later nodes lie in front, so the walk goes backwards to put the foremost hit first.
    for (size_t i = nodes.size(); i-- > 0;) {
      // This also skips the canvas nested at the node, so a reach has to cover everything below it
      // and not just its own rectangle.
      if (!reaches[i].Contains(point)) continue;
      const CanvasTree::Node& node = nodes[i];
      // Cast before the node's own graphic, because the nested content lies over it. A canvas with
      // its own sorting is left out: its depth doesn't follow from its place in this tree.
      if (node.canvas && !node.canvas->OverrideSorting()) Cast(*node.canvas, camera, reachable);
      if (!reachable || !node.graphic || !node.graphic->RaycastTarget() || !node.hittable) continue;
      if (!node.rect->Rect().Contains(Inside(node.place, point)) || !canvas.Tree().InsideClips(node, point)) continue;
      // The filters come last, since they mean a walk over all parents and their components for
      // each candidate.
      if (node.graphic->IsRaycastLocationValid(screen, camera) && PassesFilters(node.rect, camera))
        hits.push_back({node.graphic->gameObject(), camera});
    }
  }

  // One enabled filter anywhere from the node up to the root is enough to refuse the hit.
  bool PassesFilters(const Transform* at, const Camera* camera) const {
    for (; at; at = at->Parent())
      for (Component* component : at->gameObject()->Components()) {
        auto* filter = component->ActiveAndEnabled() ? dynamic_cast<IRaycastFilter*>(component) : nullptr;
        if (filter && !filter->IsRaycastLocationValid(screen, camera)) return false;
      }
    return true;
  }

  static Vec2 Inside(const Mat4& place, const Vec2& point) {
    // Without rotation or skew the inverse is a subtraction and a division: for a node at (100,
    // 50) with scale 2 the point (120, 70) becomes (10, 10). Anything else needs the full matrix.
    if (place[0].y == 0 && place[1].x == 0) return (point - Vec2(place[3])) / Vec2(place[0].x, place[1].y);
    return Vec2(glm::inverse(place) * Vec4(point, 0, 1));
  }
};

bool IsReachable(const Canvas* canvas) {
  // The nearest raycaster at or above the canvas decides, even if it is disabled and one further
  // up is not. With none at all the canvas can't be hit.
  for (RectTransform* at = canvas->rectTransform(); at; at = at->Parent() ? at->Parent()->rectTransform() : nullptr)
    if (auto* caster = at->GetComponent<GraphicRaycaster>()) return caster->ActiveAndEnabled();
  return false;
}

}  // namespace

EventSystem* EventSystem::Current() { return running.empty() ? nullptr : running.front(); }

void EventSystem::OnEnable() {
  // Hooked once for the whole program. The hook asks for the current system each frame, so it
  // belongs to no single one and does nothing while none is enabled.
  static const bool hooked = [] {
    Input::TouchCount();  // the input comes first
    Loop::Early() += [] {
      if (EventSystem* current = Current()) current->Process();
    };
    return true;
  }();
  (void)hooked;
  running.push_back(this);
}
void EventSystem::OnDisable() {
  SetSelected(nullptr);
  // Not freed here: a handler of one of them may be what switches it off.
  for (auto& pointer : pointers_) {
    // Marked first; the next Process that runs removes it. Cancel still sends the up, end of drag
    // and exit events that the handlers are waiting for.
    pointer->ended = true;
    Cancel(*pointer);
  }
  std::erase(running, this);
}

void EventSystem::LetGoOf(const GameObject& object) {
  auto isIn = [&](const Ref<GameObject>& one) { return one && one->transform()->IsChildOf(object.transform()); };
  if (isIn(selected_)) SetSelected(nullptr);
  for (auto& pointer : pointers_) {
    // Pointers that merely hover are left alone, since there is nothing to take from them.
    if (!pointer->down || !(isIn(pointer->pressRaycast.gameObject) || isIn(pointer->pointerDrag))) continue;
    Cancel(*pointer);
    pointer->currentRaycast = pointer->pressRaycast;  // who asks in this frame hears whose touch it was
  }
}

void EventSystem::SetSelected(GameObject* object) {
  // A handler that changes the selection while it is being changed is ignored. Otherwise two
  // changes would interleave, and an object could be told of its selection after it had lost it.
  if (selecting_ || object == selected_.get()) return;
  selecting_ = true;
  // During OnDeselect both selected_ and the event still name the old object; before OnSelect both
  // are switched to the new one.
  BaseEventData data{selected_};
  Execute(selected_.get(), data, &IDeselectHandler::OnDeselect);
  selected_ = object;
  data.selectedObject = object;
  Execute(object, data, &ISelectHandler::OnSelect);
  selecting_ = false;
}

PointerEventData* EventSystem::Pointer(int pointerId) const {
  for (const auto& pointer : pointers_)
    if (pointer->pointerId == pointerId) return pointer.get();
  return nullptr;
}
bool EventSystem::IsPointerOverGameObject(int pointerId) const {
  PointerEventData* pointer = Pointer(pointerId);
  // Assigned also holds for an object that was destroyed after the raycast, so a press that has
  // just removed a panel still counts as being over it.
  return pointer && pointer->currentRaycast.gameObject.Assigned();
}

void EventSystem::RaycastAll(const Vec2& screenPoint, std::vector<RaycastResult>& hits) {
  hits.clear();
  // The casts read the canvas trees, which must match the layout of this moment.
  Canvas::UpdateTrees();
  const auto& canvases = Canvas::Sorted();
  Caster caster{screenPoint, hits};
  for (size_t i = canvases.size(); i-- > 0;) {
    Camera* camera = canvases[i]->EventCamera();
    // Behind what the camera sees there are only hidden screens.
    if (camera && canvases[i]->Distance() > camera->FarClip()) continue;
    // A canvas in the world needs a camera that draws its layer: for layer 5 a mask of 32 gives 32
    // >> 5 & 1 = 1, and the canvas can be hit.
    if (canvases[i]->IsInWorld() && !(camera && camera->CullingMask() >> canvases[i]->gameObject()->Layer() & 1)) continue;
    caster.Cast(*canvases[i], camera, IsReachable(canvases[i]));
  }
}

PointerEventData& EventSystem::Open(int pointerId) {
  if (PointerEventData* known = Pointer(pointerId)) return *known;
  // Each one is allocated separately, so references to it stay valid when the vector grows.
  PointerEventData& data = *pointers_.emplace_back(std::make_unique<PointerEventData>());
  data.pointerId = pointerId;
  return data;
}

void EventSystem::Process() {
  // Ended pointers are dropped a frame late, so the game can still ask for a finger's last event
  // in the frame in which it was lifted.
  std::erase_if(pointers_, [](const auto& pointer) { return pointer->ended; });
  if (Input::TouchCount()) {
    // The first finger moves the mouse too. That one is then over nothing until it moves by itself.
    fingerMouse_ = Input::MousePosition();
    if (PointerEventData* mouse = Pointer(kMouseLeft)) Cancel(*mouse);
  } else {
    ProcessMouse();
  }
  // Asked again for each touch, because a handler of the previous one may have switched this
  // system off.
  for (int i = 0; i < Input::TouchCount() && ActiveAndEnabled(); ++i) {
    Touch touch = Input::GetTouch(i);
    PointerEventData& data = Open(touch.fingerId);
    if (touch.phase == TouchPhase::Canceled) Cancel(data);
    else Step(data, touch.position, touch.phase == TouchPhase::Began, touch.phase == TouchPhase::Ended);
    if (touch.phase >= TouchPhase::Ended) data.ended = true;
  }
  if (selected_) {
    BaseEventData data{selected_};
    Execute(selected_.get(), data, &IUpdateSelectedHandler::OnUpdateSelected);
  }
}

void EventSystem::ProcessMouse() {
  // True while the mouse stands where a finger left it. Before the first touch fingerMouse_ is
  // empty and equals no position, so the mouse counts at once.
  const bool rests = fingerMouse_ == Input::MousePosition() && Input::ScrollDelta() == Vec2(0);
  for (int button = 0; button < 3; ++button) {
    int id = kMouseLeft - button;
    bool down = Input::MouseButtonDown(button), up = Input::MouseButtonUp(button);
    // The left button's pointer is stepped even when it isn't pressed, since it carries the hover.
    // The others take part while they are held or change.
    if ((button > 0 || rests) && !down && !up && !Input::MouseButton(button)) continue;
    PointerEventData& data = Open(id);
    data.button = InputButton(button);
    // The button came up because the input was reset and not because it was let go, so it must not
    // click.
    if (up && Input::WasReset()) {
      Cancel(data);
      continue;
    }
    Step(data, Input::MousePosition(), down, up);
    // Sent with the left pointer alone, or one turn of the wheel would arrive up to three times.
    if (button == 0 && Input::ScrollDelta() != Vec2(0)) {
      data.scrollDelta = Input::ScrollDelta();
      ExecuteHierarchy(data.currentRaycast.gameObject.get(), data, &IScrollHandler::OnScroll);
      data.scrollDelta = Vec2(0);
    }
  }
}

void EventSystem::Step(PointerEventData& data, const Vec2& position, bool pressed, bool released) {
  // What was hidden meanwhile may show something else by now.
  for (auto* held : {&data.pointerPress, &data.pointerDrag})
    if (*held && !(*held)->ActiveInHierarchy()) *held = nullptr;
  // A press starts a new movement. The way from the last known position would otherwise count as a
  // drag.
  data.delta = pressed ? Vec2(0) : position - data.position;
  data.position = position;
  data.selectedObject = selected_;
  RaycastAll(position, hits_);
  data.currentRaycast = hits_.empty() ? RaycastResult{} : hits_[0];
  data.enterCamera = data.currentRaycast.camera;
  Hover(data, data.currentRaycast.gameObject.get());
  // Press and release may both fall into one frame. Both then run, in this order, so a very quick
  // tap still clicks.
  if (pressed) Press(data);
  else if (data.down) Drag(data);
  if (released) Release(data);
  // A lifted finger is over nothing.
  if (released && data.pointerId >= 0) Hover(data, nullptr);
}

// Taken away, not lifted: it neither clicks nor drops anything.
void EventSystem::Cancel(PointerEventData& data) {
  // Release looks for the drop target under the pointer, and with an empty raycast it finds none.
  // The pressed object still gets its OnPointerUp and a dragged one its OnEndDrag.
  data.currentRaycast = {};
  data.delta = Vec2(0);
  data.eligibleForClick = false;
  Release(data);
  Hover(data, nullptr);
}

void EventSystem::Hover(PointerEventData& data, GameObject* target) {
  // Equal targets usually mean nothing to do. But when the entered object was destroyed both sides
  // are null while its parents are still in hovered, and those have yet to hear the exit.
  if (target == data.pointerEnter.get() && (target || data.hovered.empty())) return;
  auto above = [&](GameObject* object) { return target && object && target->transform()->IsChildOf(object->transform()); };
  // The list runs from the innermost object outwards. It is emptied from the front up to the first
  // object that also contains the new target.
  while (!data.hovered.empty() && !above(data.hovered.front().get())) {
    Ref<GameObject> left = data.hovered.front();
    // Removed before its handler runs, so a nested Hover can't send the same exit twice.
    data.hovered.erase(data.hovered.begin());
    Execute(left.get(), data, &IPointerExitHandler::OnPointerExit);
  }
  data.pointerEnter = target;
  size_t fresh = 0;
  GameObject* known = data.hovered.empty() ? nullptr : data.hovered.front().get();
  // Adds what is new in front of what stays. Moving from button A to button B in the same panel
  // sends an exit to A and an enter to B, and the panel hears neither.
  for (Transform* at = target ? target->transform() : nullptr; at && at->gameObject() != known; at = at->Parent())
    data.hovered.insert(data.hovered.begin() + long(fresh++), at->gameObject());
  // The size is checked each time, since a handler may cancel the pointer and so empty the list.
  for (size_t i = 0; i < fresh && i < data.hovered.size(); ++i)
    Execute(Ref<GameObject>(data.hovered[i]).get(), data, &IPointerEnterHandler::OnPointerEnter);
}

void EventSystem::Press(PointerEventData& data) {
  GameObject* over = data.currentRaycast.gameObject.get();
  // Set before any handler is called: a Cancel from inside OnPointerDown clears down again, which
  // is how the check below notices it.
  data.down = data.eligibleForClick = data.useDragThreshold = true;
  data.dragging = false;
  data.pressPosition = data.position;
  data.pressRaycast = data.currentRaycast;
  data.pressCamera = data.currentRaycast.camera;
  // A press beside the selected object ends its selection.
  if (HandlerOf<ISelectHandler>(over) != selected_.get()) SetSelected(nullptr);

  Ref<GameObject> pressed = ExecuteHierarchy(over, data, &IPointerDownHandler::OnPointerDown);
  if (!data.down) {  // the press has closed the screen, or switched this off
    // pointerPress wasn't set yet when the pointer was cancelled, so Release couldn't reach this
    // object. Its OnPointerDown gets its counterpart here.
    Execute(pressed.get(), data, &IPointerUpHandler::OnPointerUp);
    return;
  }
  // Something that handles clicks but not presses can be clicked too.
  if (!pressed) pressed = HandlerOf<IPointerClickHandler>(over);
  double now = Clock::RealTime();
  // Presses on one object at 10.0, 10.2 and 10.6 seconds count 1, 2 and 1, because the last gap is
  // over the limit.
  bool again = pressed && pressed.Same(lastPress_) && now - lastPressTime_ < kDoubleClickSeconds;
  data.clickCount = clickCount_ = again ? clickCount_ + 1 : 1;
  lastPressTime_ = now;
  data.clickTime = Clock::Coarse(now);
  data.pointerPress = lastPress_ = pressed;
  data.pointerDrag = HandlerOf<IDragHandler>(over);
  // A list that coasts halts also where the finger came down on an item that takes drags.
  for (Ref<Transform> at = data.pointerDrag ? data.pointerDrag->transform() : nullptr; at; at = at->Parent())
    Execute(at->gameObject(), data, &IInitializePotentialDragHandler::OnInitializePotentialDrag);
}

void EventSystem::Drag(PointerEventData& data) {
  if (!data.pointerDrag || data.delta == Vec2(0)) return;
  if (!data.dragging) {
    // With a threshold of 10 a move by (6, 6) is about 8.5 and does nothing; one by (8, 6) is
    // exactly 10 and starts the drag. A handler of OnInitializePotentialDrag can clear
    // useDragThreshold to start at the first movement.
    if (data.useDragThreshold && glm::distance(data.position, data.pressPosition) < float(dragThreshold_)) return;
    data.dragging = true;
    Execute(data.pointerDrag.get(), data, &IBeginDragHandler::OnBeginDrag);
  }
  // What is dragged along with something else was not clicked.
  if (!data.pointerPress.Same(data.pointerDrag)) {
    Execute(data.pointerPress.get(), data, &IPointerUpHandler::OnPointerUp);
    data.eligibleForClick = false;
    data.pointerPress = nullptr;
  }
  Execute(data.pointerDrag.get(), data, &IDragHandler::OnDrag);
}

void EventSystem::Release(PointerEventData& data) {
  // Cleared first, so a handler that cancels this pointer again doesn't release it twice. A
  // pointer that isn't down ends here.
  if (!std::exchange(data.down, false)) return;
  GameObject* over = data.currentRaycast.gameObject.get();
  Execute(data.pointerPress.get(), data, &IPointerUpHandler::OnPointerUp);
  // A click needs the release to be over the pressed object or something inside it that leaves
  // clicks to it. A click excludes a drop, even after a drag.
  if (data.pointerPress && data.eligibleForClick && data.pointerPress.get() == HandlerOf<IPointerClickHandler>(over))
    Execute(data.pointerPress.get(), data, &IPointerClickHandler::OnPointerClick);
  else if (data.pointerDrag && data.dragging) ExecuteHierarchy(over, data, &IDropHandler::OnDrop);
  data.eligibleForClick = false;
  data.pointerPress = nullptr;
  // Comes after OnDrop, so the receiver has answered before the dragged object cleans up.
  if (data.pointerDrag && data.dragging) Execute(data.pointerDrag.get(), data, &IEndDragHandler::OnEndDrag);
  data.dragging = false;
  data.pointerDrag = nullptr;
}

}  // namespace host
