#pragma once
#include <array>
#include <vector>

#include "host/base/Action.h"
#include "host/window/Input.h"

namespace SlgGame {

// The fingers on the screen. On a desktop where there are none, the left and the right mouse button are two.
class InputDataAgent {
 public:
  using MouseScrollWheelEvent = Func<void, int, int, float>;  // x, y, turn of the wheel
  static constexpr int LEFT_MOUSE = 0, RIGHT_MOUSE = 1;

  InputDataAgent();

  int touchCount() const;
  const host::Touch& GetTouch(int index) const;
  // Only the mouse is followed so: all are false on a phone.
  bool IsDrag() const;
  bool IsLeftMouseDrag() const { return buttons_[LEFT_MOUSE].drag; }
  bool IsRightMouseDrag() const { return buttons_[RIGHT_MOUSE].drag; }
  bool IsHoverUI() const { return false; }  // nobody notes where fingers came down: InputMod::TouchFromUI does

  void Update();
  void ClearAllInputs();
  void Clear();

  MouseScrollWheelEvent mouseScrollEvent;  // never on a phone
  float PixelDragThreshold = 10;

 private:
  struct Button {
    host::Touch touch;
    bool down = false, drag = false;
  };
  bool ReadsFingers() const;
  void UpdateButton(int button);
  void Cancel(int button);

  const bool mobile_;
  std::array<Button, 2> buttons_;
  std::vector<int> down_;  // in the order they were pressed
};

}  // namespace SlgGame
