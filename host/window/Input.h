#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "host/base/Math.h"

namespace host {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int fingerId = 0;
  TouchPhase phase = TouchPhase::Began;
  Vec2 position{0}, rawPosition{0}, deltaPosition{0};  // raw: where it began
};

enum class Key : uint8_t {
  None,
  Escape,
  Return,
  Backspace,
  Delete,
  Tab,
  Space,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  PageUp,
  PageDown,
  Shift,
  Control,
  Alt,
  Command,
  A,
  B,
  C,
  D,
  E,
  F,
  G,
  H,
  I,
  J,
  K,
  L,
  M,
  N,
  O,
  P,
  Q,
  R,
  S,
  T,
  U,
  V,
  W,
  X,
  Y,
  Z,
  Digit0,
  Digit1,
  Digit2,
  Digit3,
  Digit4,
  Digit5,
  Digit6,
  Digit7,
  Digit8,
  Digit9,
  F1,
  F2,
  F3,
  F4,
  F5,
  F6,
  F7,
  F8,
  F9,
  F10,
  F11,
  F12,
  Count,
  Back = Escape,  // of a phone
};

// What the player does, the same all through a frame. Positions in pixels from the lower left. A press and its release
// always show in two frames, however fast they came. The first finger also moves the mouse and its left button.
class Input {
 public:
  static int TouchCount();
  static const Touch& GetTouch(int index);  // in the order they began

  static Vec2 MousePosition();
  static bool MouseButton(int button);  // 0 left, 1 right, 2 middle
  static bool MouseButtonDown(int button);
  static bool MouseButtonUp(int button);
  static Vec2 ScrollDelta();  // up and right are positive; one is a notch of the wheel

  // "Mouse X", "Mouse Y": how far the mouse has moved in this frame, in tens of pixels. "Mouse ScrollWheel": tens of notches.
  static float GetAxis(std::string_view name);

  static bool GetKey(Key key);
  static bool KeyDown(Key key);
  static bool KeyUp(Key key);
  static bool KeyTyped(Key key);  // pressed, or repeats while it is held
  static void Use(Key key);       // for the one whom its press was meant for: others don't hear of the release
  // Typed in this frame, in order, with "\b" for backspace and "\n" for return; held keys repeat.
  static const std::string& Text();
  // What an input method is composing: to be shown where it will stand, but no text yet.
  static const std::string& Composing();

  // Counts from the next frame on. The window calls these; tests and scripts too.
  static void SendTouch(int fingerId, TouchPhase phase, Vec2 position);
  static void SendMouseMove(Vec2 position);
  static void SendMouseButton(int button, bool down);
  static void SendScroll(Vec2 delta);
  static void SendKey(Key key, bool down);
  static void SendText(std::string_view text);
  static void SendComposing(std::string_view text);  // in place of the last
  static void EndComposing();                        // at once
  // Ends everything that is held, as when the window loses the focus.
  static void Reset();
  static bool WasReset();  // in this frame: buttons that went up were not let go
};

}  // namespace host
