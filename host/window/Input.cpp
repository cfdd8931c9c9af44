#include "host/window/Input.h"

#include <algorithm>
#include <bitset>
#include <vector>

#include "host/objects/Loop.h"

namespace host {
namespace {

struct Event {
  enum Kind { Finger, MouseMove, MouseButton, Scroll, Key, Text, Composing } kind;
  int id = 0;  // finger, button or key
  TouchPhase phase = TouchPhase::Began;
  bool down = false;
  Vec2 position{0};
  std::string text = {};
};

// Keys whose work is done by the text that comes with them. Not Return: what is written after it may belong to another field.
bool Writes(Key key) {
  return (key >= Key::A && key <= Key::Z) || (key >= Key::Digit0 && key <= Key::Digit9) || key == Key::Space ||
         key == Key::Backspace;
}

template <size_t N>
struct Buttons {
  std::bitset<N> held, down, up;
  void NextFrame() {
    down.reset();
    up.reset();
  }
  // False where it went the other way in this frame already.
  bool Set(int id, bool press) {
    size_t at = size_t(id);
    if (at >= N || held[at] == press) return true;
    if (down[at] || up[at]) return false;
    held[at] = press;
    (press ? down : up)[at] = true;
    return true;
  }
  void Release() {
    up |= held;
    held.reset();
  }
};

struct State {
  std::vector<Event> waiting;
  std::vector<Touch> touches;
  Buttons<3> mouse;
  Buttons<size_t(Key::Count)> keys;
  std::bitset<size_t(Key::Count)> repeated, used;
  Vec2 position{0}, positionBefore{0}, scroll{0};
  std::string text, composing;
  int mouseFinger = -1;
  bool reset = false, wasReset = false, clicked = false;

  State() {
    Loop::Early() += [this] { NextFrame(); };
  }

  void NextFrame() {
    mouse.NextFrame();
    keys.NextFrame();
    repeated.reset();
    scroll = {0, 0};
    positionBefore = position;
    text.clear();
    clicked = false;
    std::erase_if(touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
    for (Touch& touch : touches) {
      touch.phase = TouchPhase::Stationary;
      touch.deltaPosition = {0, 0};
    }
    wasReset = std::exchange(reset, false);
    if (wasReset) {
      for (Touch& touch : touches) touch.phase = TouchPhase::Canceled;
      mouse.Release();
      keys.Release();
      used.reset();
      mouseFinger = -1;
    }
    // What can't be told in this frame any more waits for the next, with all that came after it.
    size_t done = 0;
    while (done < waiting.size() && Apply(waiting[done])) ++done;
    waiting.erase(waiting.begin(), waiting.begin() + std::ptrdiff_t(done));
  }

  bool Apply(const Event& event) {
    // What was written before a tap belongs where it was written: the tap may lead elsewhere.
    const bool presses =
        event.kind == Event::Finger ? event.phase == TouchPhase::Began : event.kind == Event::MouseButton && event.down;
    if (presses && !text.empty()) return false;
    switch (event.kind) {
      case Event::Finger: return ApplyTouch(event);
      case Event::MouseMove:
        // A frame tells one place: where a button changed, it is that one.
        if (clicked && event.position != position) return false;
        position = event.position;
        return true;
      case Event::MouseButton: clicked = true; return mouse.Set(event.id, event.down);
      case Event::Scroll: scroll += event.position; return true;
      case Event::Key: return SetKey(event.id, event.down);
      case Event::Text: text += event.text; return true;
      case Event::Composing: composing = event.text; return true;
    }
    return true;
  }

  // Who writes fast doesn't wait for slow frames. Other keys keep their place between the letters, and hold while one is pressed.
  bool SetKey(int id, bool press) {
    if (!press && used[size_t(id)]) {
      used[size_t(id)] = keys.held[size_t(id)] = false;
      return true;
    }
    if (press && keys.held[size_t(id)]) return repeated[size_t(id)] = true;
    if (!Writes(Key(id)) || keys.held[size_t(Key::Control)] || keys.held[size_t(Key::Command)])
      return (press ? text.empty() : keys.down.none()) && keys.Set(id, press);
    if (keys.held[size_t(id)] != press) {
      keys.held[size_t(id)] = press;
      (press ? keys.down : keys.up)[size_t(id)] = true;
    }
    return true;
  }

  bool ApplyTouch(const Event& event) {
    auto touch = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.fingerId == event.id; });
    bool ends = event.phase >= TouchPhase::Ended;
    if (event.phase == TouchPhase::Began) {
      if (touch != touches.end()) return touch->phase < TouchPhase::Ended;  // lost its end, or ends in this frame
      if (touches.empty()) {
        if (!mouse.Set(0, true)) return false;
        mouseFinger = event.id;
      }
      touches.push_back({event.id, TouchPhase::Began, event.position, event.position, {0, 0}});
    } else {
      if (touch == touches.end()) return true;
      if (touch->phase == TouchPhase::Began || touch->phase >= TouchPhase::Ended) return false;
      if (event.id == mouseFinger && ends && !mouse.Set(0, false)) return false;
      touch->deltaPosition += event.position - touch->position;
      touch->position = event.position;
      if (event.phase != TouchPhase::Stationary) touch->phase = event.phase;
    }
    if (event.id == mouseFinger) position = event.position;
    if (event.id == mouseFinger && ends) mouseFinger = -1;
    return true;
  }
};

State& The() {
  static State* state = new State;
  return *state;
}

}  // namespace

int Input::TouchCount() { return int(The().touches.size()); }
const Touch& Input::GetTouch(int index) { return The().touches.at(size_t(index)); }
float Input::GetAxis(std::string_view name) {
  Vec2 moved = The().position - The().positionBefore;
  return 0.1f * (name == "Mouse X" ? moved.x : name == "Mouse Y" ? moved.y : name == "Mouse ScrollWheel" ? The().scroll.y : 0);
}

Vec2 Input::MousePosition() { return The().position; }
bool Input::MouseButton(int button) { return unsigned(button) < 3 && The().mouse.held[size_t(button)]; }
bool Input::MouseButtonDown(int button) { return unsigned(button) < 3 && The().mouse.down[size_t(button)]; }
bool Input::MouseButtonUp(int button) { return unsigned(button) < 3 && The().mouse.up[size_t(button)]; }
Vec2 Input::ScrollDelta() { return The().scroll; }
bool Input::GetKey(Key key) { return The().keys.held[size_t(key)]; }
bool Input::KeyDown(Key key) { return The().keys.down[size_t(key)]; }
bool Input::KeyUp(Key key) { return The().keys.up[size_t(key)]; }
bool Input::KeyTyped(Key key) { return KeyDown(key) || The().repeated[size_t(key)]; }
void Input::Use(Key key) { The().used[size_t(key)] = GetKey(key); }
const std::string& Input::Text() { return The().text; }
const std::string& Input::Composing() { return The().composing; }

void Input::SendTouch(int fingerId, TouchPhase phase, Vec2 position) {
  The().waiting.push_back({Event::Finger, fingerId, phase, false, position});
}
void Input::SendMouseMove(Vec2 position) { The().waiting.push_back({.kind = Event::MouseMove, .position = position}); }
void Input::SendMouseButton(int button, bool down) {
  The().waiting.push_back({.kind = Event::MouseButton, .id = button, .down = down});
}
void Input::SendScroll(Vec2 delta) { The().waiting.push_back({.kind = Event::Scroll, .position = delta}); }
void Input::SendKey(Key key, bool down) { The().waiting.push_back({.kind = Event::Key, .id = int(key), .down = down}); }
void Input::SendText(std::string_view text) { The().waiting.push_back({.kind = Event::Text, .text = std::string(text)}); }
void Input::SendComposing(std::string_view text) { The().waiting.push_back({.kind = Event::Composing, .text = std::string(text)}); }
void Input::EndComposing() {
  The().composing.clear();
  std::erase_if(The().waiting, [](const Event& event) { return event.kind == Event::Composing; });
}
bool Input::WasReset() { return The().wasReset; }
void Input::Reset() {
  The().waiting.clear();
  The().reset = true;
}

}  // namespace host
