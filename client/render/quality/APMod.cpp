/*
 * Turns camera gestures into start and stop calls on APProvider. A gesture just sets a flag;
 * LateUpdate takes it, starts or prolongs the move, and ends the move once no gesture has renewed
 * it in time.
 */
#include "render/quality/APMod.h"

#include "engine/core/D.h"
#include "facade/Touch.h"
#include "facade/Wiring.h"
#include "game/APProvider.h"
#include "game/OpStateMain.h"
#include "host/base/Clock.h"

namespace SlgGame {

void APMod::Start() {
  Listen(true);
  if (APProvider* provider = APProvider::Instance()) provider->EnableSmartFps(true);
  else VlkGame::D::Error("[APMod.Start] the start-up object has no APProvider");
}

void APMod::Dispose() {
  Listen(false);
  // The provider outlives a restart, unlike what moved, what covered the scene and who wanted another scale.
  if (_moving) StopMove();
  if (APProvider* provider = APProvider::Instance()) {
    provider->UIMode(false);
    provider->CustomModeScale(1);
  }
}

void APMod::Listen(bool on) {
  // One hook serves both directions, so Start and Dispose handle the same set of gestures.
  auto hook = [&]<class... Args>(Action<Args...>& gesture) { Wiring{on}(gesture, {this, &APMod::OnGesture<Args...>}); };
  using Facade::Touch;
  hook(Touch::OnSingleTouchMoved);
  hook(Touch::OnTouchZoomed);
  hook(Touch::OnScrollWheelZoomed);
  hook(Touch::OnTwoTouchRotate);
  hook(Touch::OnTwoTouchMovingParallelVertical);
}

void APMod::LateUpdate() {
  // However many gestures a frame brings, they make one start.
  if (std::exchange(_startMoveFlag, false)) StartMove();
  if (_moving && host::Clock::RealTime() > _stopMovingTime) StopMove();
}

void APMod::StartMove() {
  constexpr double kLasts = 0.2;
  APProvider* provider = APProvider::Instance();
  eOpState state = OpStateMain::CurrentState;
  // The flag is already taken here, so a refused gesture is dropped, and a move under way simply
  // runs out.
  if (!provider || provider->UIMode() || (state != eOpState::Normal && state != eOpState::InHome)) return;
  if (!std::exchange(_moving, true)) provider->StartMoveCamera();
  // Each gesture pushes the end on: one at 10.0 s lets the move last until 10.2 s, another at 10.1
  // s until 10.3 s. The provider is told of the start only once.
  _stopMovingTime = host::Clock::RealTime() + kLasts;
}

void APMod::StopMove() {
  if (APProvider* provider = APProvider::Instance()) provider->StopMoveCamera();
  _moving = false;
}

}  // namespace SlgGame
