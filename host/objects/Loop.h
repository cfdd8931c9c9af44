#pragma once
// One frame, in this order: main-thread work, fixed steps, Start and Update, routines, entities, animation,
// LateUpdate, deferred destroys, particles, drawing, routines that wait for the end of the frame.
#include "host/base/Action.h"

namespace host {

class Loop {
 public:
  // Moves the clock on and runs one frame.
  static void Frame();
  // For tests: as `frames` frames of `seconds` each, with the clock driven by hand.
  static void Run(int frames, float seconds = 1.0f / 30);

  // Host parts that work each frame: before everything else (input), and drawing.
  static Action<>& Early();
  static Action<>& Draw();
  // The entity worlds' simulation: after Update and the routines.
  static Action<>& AfterUpdate();
  // Tweens and poses: after Update and the routines, before LateUpdate.
  static Action<>& Animate();
  // Particles and trails: once everything stands where it is drawn.
  static Action<>& Simulate();
  // Canvas layout and the like: after LateUpdate and the destroys, before drawing.
  static Action<>& BeforeDraw();

  // Aims for so many frames a second; 0 runs free.
  static int TargetFrameRate();
  static void TargetFrameRate(int rate);
};

// What the phone tells the game. The window raises them; tests do it by hand.
class Application {
 public:
  static Action<bool>& FocusChanged();
  static Action<bool>& PauseChanged();
  static Action<>& LowMemory();
  // Once, when the program is about to end, while everything still stands.
  static Action<>& Quitting();

  // Asks the program to end after this frame.
  static void Quit();
  static bool QuitAsked();
};

}  // namespace host
