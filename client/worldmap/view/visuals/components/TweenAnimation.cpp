/*
 * Runs tweens on the transform of a visual's render. The public methods wrap what they want in a
 * Request and hand it to Ask, which starts it, or keeps it in _pending until OnLoadRes has found
 * the transform. OnDestroy drops both what runs and what waits.
 */
#include "worldmap/view/visuals/components/TweenAnimation.h"

#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

using host::Transform;
using host::Tween;

void TweenAnimation::DoMove(const Vec3& endValue, float duration, Func<void> complete) {
  Ask(kMove, {[=](Transform* target) { return Tween::Move(target, endValue, duration); }, std::move(complete)});
}

void TweenAnimation::DoLocalMove(const Vec3& endValue, float duration, Func<void> complete) {
  Ask(kMove, {[=](Transform* target) { return Tween::LocalMove(target, endValue, duration); }, std::move(complete)});
}

void TweenAnimation::DoScale(const Vec3& endValue, float duration, Func<void> complete) {
  Ask(kScale, {[=](Transform* target) { return Tween::Scale(target, endValue, duration); }, std::move(complete)});
}

void TweenAnimation::DoRotation(const Vec3& endValue, float duration, Func<void> complete) {
  Ask(kRotation, {[=](Transform* target) { return Tween::Rotate(target, endValue, duration); }, std::move(complete)});
}

void TweenAnimation::DoLocalRotation(const Vec3& endValue, float duration, Func<void> complete) {
  Ask(kRotation, {[=](Transform* target) { return Tween::LocalRotate(target, endValue, duration); }, std::move(complete)});
}

void TweenAnimation::DoJump(const Vec3& endValue, float jumpPower, int numJumps, float duration, Func<void> complete) {
  Ask(kJump,
      {[=](Transform* target) { return Tween::Jump(target, endValue, jumpPower, numJumps, duration); }, std::move(complete)});
}

void TweenAnimation::Ask(Kind kind, Request request) {
  if (!_tranform) {
    _pending[kind] = std::move(request);
    return;
  }
  // A jump moves the object too, so it shares the slot of a move, and two tweens never pull at one
  // position.
  Tween& running = _running[kind == kJump ? kMove : kind];
  // Without this the old tween would go on moving the transform beside the new one.
  running.LetGoOfTarget();
  running = request.start(_tranform).OnComplete(std::move(request.complete));
}

void TweenAnimation::OnLoadRes() {
  GameObjectRender* render = RequireRender();
  if (!render || !render->IsLoaded()) return;
  _tranform = render->Transform();
  // The transform is set by now, so Ask starts them. A jump comes last, and so replaces a move
  // that waited with it.
  for (Kind kind : {kMove, kScale, kRotation, kJump})
    if (Request request = std::exchange(_pending[kind], {}); request.start) Ask(kind, std::move(request));
}

void TweenAnimation::OnDestroy(bool) {
  for (const Tween& tween : _running) tween.LetGoOfTarget();
  _running = {};
  _pending = {};
  _tranform = nullptr;
}

}  // namespace Velkin::BigSceneFx::View
