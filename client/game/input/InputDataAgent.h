#pragma once
#include <array>
#include <vector>

#include "host/base/Action.h"
#include "host/window/Input.h"

namespace SlgGame {

// The fingers on the screen. Where there is no touch screen, the left and the right mouse button are two of them.
class InputDataAgent {
 public:
  InputDataAgent();

  int touchCount() const;
  const host::Touch& GetTouch(int index) const;
  bool IsDrag() const;

  void Update();
  void ClearAllInputs();

  Func<void, int, int, float> mouseScrollEvent;  // x, y, turn of the wheel; never on a phone
  float PixelDragThreshold = 10;

 private:
  struct Button {
    host::Touch touch;
    bool down = false, drag = false;
  };
  void UpdateButton(int button);

  const bool mobile_;
  std::array<Button, 2> buttons_;
  std::vector<int> down_;  // in the order they were pressed
};

}  // namespace SlgGame
