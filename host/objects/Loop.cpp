/*
 * Carries a frame through its fixed sequence of hooks, component passes and deferred destroys. The
 * hooks, the fixed-step remainder and the application's flags share one Steps, reached through the
 * static accessors. Run drives the clock by hand and then calls Frame, which reads neither the
 * target rate nor the quit flag.
 */
#include "host/objects/Loop.h"

#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/base/Profiler.h"
#include "host/objects/Behaviours.h"
#include "host/objects/Object.h"

namespace host {
namespace {

struct Steps {
  Action<> early, afterUpdate, animate, simulate, draw, beforeDraw;
  Action<bool> focus, pause;
  Action<> lowMemory, quitting;
  double fixedTime = 0;
  int target = 0;
  bool quit = false;
};

Steps& TheSteps() {
  // Never deleted, so the hooks can still be reached while other statics are torn down at exit.
  static Steps* state = new Steps;
  return *state;
}

void RunStep(const char* step, const Action<>& action) {
  Profiled stretch(step);
  Guarded(action);
}

}  // namespace

void Loop::Frame() {
  Profiled stretch("scene objects");
  Steps& state = TheSteps();
  Clock::NextFrame();
  RunStep("input", state.early);
  MainThread::Run();
  Behaviours::RunStarts();
  // A stall is not made up for with a burst of steps.
  state.fixedTime = std::min(state.fixedTime + Clock::DeltaTime(), 10.0 * Clock::FixedDeltaTime());
  // What is left over carries into the next frame: with a fixed step of 0.02 and 0.05 gathered,
  // two steps run and about 0.01 stays.
  while (state.fixedTime >= Clock::FixedDeltaTime()) {
    state.fixedTime -= Clock::FixedDeltaTime();
    Behaviours::Run(kFixedUpdate);
  }
  // Gives what the fixed steps made its Start before its first Update.
  Behaviours::RunStarts();
  Behaviours::Run(kUpdate);
  Behaviours::RunRoutines(false);
  RunStep("entity worlds", state.afterUpdate);
  RunStep("animation", state.animate);
  Behaviours::RunStarts();  // what was made since is drawn in this frame, too
  Behaviours::Run(kLateUpdate);
  // After LateUpdate, so what is due still gets its last calls, and before the canvases and
  // drawing, which no longer meet it.
  RunDestroys();
  RunStep("particles", state.simulate);
  RunStep("canvases", state.beforeDraw);
  RunStep("drawing", state.draw);
  Behaviours::RunRoutines(true);
}

void Loop::Run(int frames, float seconds) {
  for (int i = 0; i < frames; ++i) {
    Clock::Advance(seconds);
    Frame();
  }
}

Action<>& Loop::Early() { return TheSteps().early; }
Action<>& Loop::Animate() { return TheSteps().animate; }
Action<>& Loop::Simulate() { return TheSteps().simulate; }
Action<>& Loop::AfterUpdate() { return TheSteps().afterUpdate; }
Action<>& Loop::Draw() { return TheSteps().draw; }
Action<>& Loop::BeforeDraw() { return TheSteps().beforeDraw; }
int Loop::TargetFrameRate() { return TheSteps().target; }
void Loop::TargetFrameRate(int rate) { TheSteps().target = rate; }

Action<bool>& Application::FocusChanged() { return TheSteps().focus; }
Action<bool>& Application::PauseChanged() { return TheSteps().pause; }
Action<>& Application::LowMemory() { return TheSteps().lowMemory; }
Action<>& Application::Quitting() { return TheSteps().quitting; }
void Application::Quit() { TheSteps().quit = true; }
bool Application::QuitAsked() { return TheSteps().quit; }

}  // namespace host
