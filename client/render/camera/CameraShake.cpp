/*
 * Shakes an object by moving it off its place of rest in a sawtooth and putting it back when the
 * time is up. Begin notes the place of rest, Step works out a fresh offset from it, and End
 * returns the object to it. Calls through Facade::Game::ShakeCamera reach one CameraShake; the
 * shared list of those awake gives the successor when that one is destroyed.
 */
#include "render/camera/CameraShake.h"

#include "engine/core/TimerMod.h"
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

REGISTER(CameraShake);
REGISTER(TransformShake);
REGISTER(EffectShakeCamera);

void ShakeSettings::Fields(host::FieldList& f) {
  f("durationTime", durationTime);
  f("frameRate", frameRate);
  f("amplitude", amplitude);
  f("distanceX", distanceX);
  f("distanceY", distanceY);
  f("distanceZ", distanceZ);
}

void Shake::EffectShowShake(float duration, float x, float y, float z, float swing, float strength) {
  durationTime = duration;
  frameRate = swing;
  amplitude = strength;
  distanceX = x;
  distanceY = y;
  distanceZ = z;
  ShowShake();
}

void Shake::Begin() {
  tempTime = durationTime;
  // A shake asked for during another only renews the time. The object is off its rest then, and
  // noting its place now would leave it shifted at the end.
  if (!std::exchange(isPlaying, true)) sourcePos = changePos = transform()->LocalPosition();
}

void Shake::Place(const host::Vec3& offset) {
  transform()->LocalPosition(sourcePos);
  // The offset is added along the world's axes, then the result is read back as a local position,
  // so that FollowOthers compares like with like.
  if (offset != host::Vec3(0)) transform()->Position(transform()->Position() + offset);
  changePos = transform()->LocalPosition();
}

void Shake::FollowOthers() {
  if (transform()->LocalPosition() != changePos) sourcePos = transform()->LocalPosition();
}

bool Shake::Step(float seconds, bool keepsRest, float factor) {
  if (!isPlaying) return false;
  FollowOthers();
  if ((tempTime -= seconds) <= 0) {
    End();
    return false;
  }
  if ((frameTime += seconds) > frameRate) {
    num = -num;
    frameTime = keepsRest && frameRate > 0 ? frameTime - frameRate : 0;
  }
  float phase = frameRate > 0 ? frameTime / frameRate : 0;
  // Distance 2, amplitude 20, num -1, half a swing and factor 1 give 2 * 0.02 * -1 * 0.5 = -0.02.
  Place(host::Vec3(distanceX, distanceY, distanceZ) * (amplitude * 0.001f * num * phase * factor));
  return true;
}

void Shake::End() {
  if (std::exchange(isPlaying, false)) {
    FollowOthers();
    Place(host::Vec3(0));
  }
}

void Shake::OnCopied(const host::Copies& copies) {
  // A copy made in mid-swing would otherwise take the shifted place for its rest.
  if (isPlaying && transform()->LocalPosition() == changePos) copies.Of(transform())->LocalPosition(sourcePos);
}

static std::vector<CameraShake*> cameras;  // in the order in which they woke

void CameraShake::Awake() {
  cameras.push_back(this);
  Facade::Game::ShakeCamera = {this, &CameraShake::EffectShowShake};
}

void CameraShake::OnDestroy() {
  std::erase(cameras, this);
  Facade::Game::ShakeCamera -= {this, &CameraShake::EffectShowShake};
  // Only the loss of the one that answered leaves the call empty; then the latest of the rest
  // takes over.
  if (!Facade::Game::ShakeCamera && !cameras.empty()) Facade::Game::ShakeCamera = {cameras.back(), &CameraShake::EffectShowShake};
}

void CameraShake::ShowShake() {
  using Map = Velkin::BigSceneFx::Facade::Common;
  auto* camera = GetComponent<host::Camera>();
  if (!camera || !camera->ActiveAndEnabled()) return;
  if (gameObject()->Tag() == "MainCamera" && Map::GetViewDist) camDis = Map::GetViewDist();
  Begin();
}

void CameraShake::Update() { Step(host::Clock::DeltaTime(), false, camDis); }

// One that is hidden may yet be moved: it takes its place of rest when it shows.
void TransformShake::ShowShake() {
  if (ActiveAndEnabled()) Begin();
  else Enabled(true);
}

void TransformShake::FixedUpdate() {
  if (!Step(host::Clock::FixedDeltaTime(), true, 1)) Enabled(false);
}

void EffectShakeCamera::OnEnable() { VlkGame::TimerMod::SetTimeout({this, &EffectShakeCamera::ShakeCamera}, DelayTime); }

void EffectShakeCamera::ShakeCamera() {
  Facade::Game::ShakeCamera(durationTime, distanceX, distanceY, distanceZ, frameRate, amplitude);
}

}  // namespace SlgGame
