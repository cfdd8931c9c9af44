/*
 * Presents fingers and mouse buttons alike as touches. Where there are fingers, reads go straight
 * to the host's input; otherwise Update leads each mouse button from Began through Stationary or
 * Moved to Ended, and down_ gives the order in which touchCount and GetTouch see them.
 */
#include "game/input/InputDataAgent.h"

#include <cmath>

#include "facade/Touch.h"
#include "host/device/Device.h"

using host::Input;
using host::TouchPhase;

namespace SlgGame {

InputDataAgent::InputDataAgent() : mobile_(host::Device::Current().IsMobile()) {
  for (int i = 0; i < 2; ++i) buttons_[size_t(i)].touch.fingerId = i;
}

// Desktops may have a touch screen, too.
bool InputDataAgent::ReadsFingers() const { return mobile_ || Input::TouchCount() > 0; }
int InputDataAgent::touchCount() const { return ReadsFingers() ? Input::TouchCount() : int(down_.size()); }
const host::Touch& InputDataAgent::GetTouch(int index) const {
  // For the mouse, an index outside down_ throws std::out_of_range.
  return ReadsFingers() ? Input::GetTouch(index) : buttons_[size_t(down_.at(size_t(index)))].touch;
}

bool InputDataAgent::IsDrag() const {
  return std::ranges::any_of(down_, [&](int button) { return buttons_[size_t(button)].drag; });
}

void InputDataAgent::Update() {
  if (mobile_) return;
  if (ReadsFingers()) return ClearAllInputs();  // the first also moves the mouse
  // An ended touch shows for one update.
  for (int button : {LEFT_MOUSE, RIGHT_MOUSE}) {
    // Checked before UpdateButton: afterwards it would also remove a touch that ended in this very
    // update, before anyone saw it.
    if (buttons_[size_t(button)].touch.phase == TouchPhase::Ended) Cancel(button);
    UpdateButton(button);
  }
  float scroll = Input::ScrollDelta().y;
  if (mouseScrollEvent && !Facade::Touch::DisableMouseScrollEvent && std::abs(scroll) > 1e-6f)
    mouseScrollEvent(int(Input::MousePosition().x), int(Input::MousePosition().y), scroll);
}

void InputDataAgent::UpdateButton(int index) {
  Button& button = buttons_[size_t(index)];
  host::Touch& touch = button.touch;
  host::Vec2 mouse = Input::MousePosition();
  if (button.down) {
    // Uses the drag flag of the previous update: with a threshold of 10, a jump of 12 pixels is
    // still Stationary and the next update says Moved. Once set, the flag stays, even if the mouse
    // returns to where it was pressed.
    touch.phase = button.drag ? TouchPhase::Moved : TouchPhase::Stationary;
    touch.deltaPosition = mouse - touch.position;
    touch.position = mouse;
    if (glm::distance(mouse, touch.rawPosition) > PixelDragThreshold) button.drag = true;
  }
  if (Input::MouseButtonDown(index) && !button.down) {
    button.down = true;
    button.drag = false;
    touch.phase = TouchPhase::Began;
    touch.rawPosition = touch.position = mouse;
    touch.deltaPosition = {0, 0};
    std::erase(down_, index);
    down_.push_back(index);
  } else if (!Input::MouseButton(index) && button.down) {
    // The button stays in down_ and keeps its drag flag, so the ended touch is still counted and
    // IsDrag still answers for it until the next update.
    button.down = false;
    touch.phase = TouchPhase::Ended;
  }
}

void InputDataAgent::Cancel(int index) {
  Button& button = buttons_[size_t(index)];
  button.touch.phase = TouchPhase::Canceled;
  button.down = button.drag = false;
  std::erase(down_, index);
}

void InputDataAgent::ClearAllInputs() {
  while (!down_.empty()) Cancel(down_.back());
}

void InputDataAgent::Clear() {
  Cancel(LEFT_MOUSE);
  Cancel(RIGHT_MOUSE);
}

}  // namespace SlgGame
