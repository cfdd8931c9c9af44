/*
 * Turns elapsed time into poses of one game object and keeps used animations for later. After Init
 * has bound the object, Start lets the kind note its starting values through ResetToBeginning.
 * Each Update then computes a progress from 0 to 1 and hands it to the kind's Sample, which writes
 * to the object; at 1 the animation stops and reports its completion. Floating replaces this
 * Update with an endless one.
 */
#include "worldmap/objects/home/animation/CollapsibleAnimation.h"

#include "engine/core/D.h"
#include "host/base/Vectors.h"

namespace SlgGame::Collapsiable {

using host::Vec3;
using VlkGame::D;

void CollapsibleAnimation::Init(host::GameObject* go) {
  if (!go) return D::Error("[CollapsibleAnimation.Init] go is null!");
  _target = go;
  _transform = go->transform();
  _progress = _time = 0;
}

// Needs Init first. The kind notes its starting values before the animation counts as playing,
// since the Sample calls that follow build on them.
void CollapsibleAnimation::Start(float startProgress) {
  if (!_target) return D::Error("[CollapsibleAnimation.Start] this._target is null!");
  _time = 0;
  _progress = startProgress;
  ResetToBeginning(startProgress);
  _playing = true;
}

void CollapsibleAnimation::Update(float deltaTime) {
  if (!_playing || !_target) return;
  // The frame that uses up the delay is spent whole: with 0.1 left and a frame of 0.25, movement
  // begins in the next frame, from time 0. A Duration of 0 jumps to the end in the first frame
  // that counts.
  if (DelayStart > 0) {
    DelayStart -= deltaTime;
    return;
  }
  _time += deltaTime;
  _progress = Duration > 0 ? host::Clamp01(_time / Duration) : 1;
  Sample(_progress);
  if (_progress < 1) return;
  // First, since the completion may start this same animation again.
  Stop();
  // Called through a copy, so a completion that sets another one does not destroy the function
  // that is running.
  if (Func<void> complete = _completeAct) complete();
}

void CollapsibleAnimation::SetLocalY(float y) const {
  Vec3 position = _transform->LocalPosition();
  _transform->LocalPosition({position.x, y, position.z});
}

// Equal ends switch a part off: with FromPos the same as ToPos, the position is left alone
// altogether, wherever the object stands.
void CollapsibleAnimation_Transform::ResetToBeginning(float progress) {
  moves_ = !host::Same(FromPos, ToPos);
  scales_ = !host::Same(FromScale, ToScale);
  Sample(progress);
}

void CollapsibleAnimation_Transform::Sample(float progress) {
  float t = host::Clamp01(progress);
  if (moves_) {
    Vec3 position = UseWorldSpace ? _transform->Position() : _transform->LocalPosition(), wanted = FromPos + t * (ToPos - FromPos);
    // Each set bit keeps the object's present value on that axis. With flag 2, 2 >> 1 & 1 is 1, so
    // y stays while x and z move.
    for (int axis = 0; axis < 3; ++axis)
      if (!(MovingAxisFlag >> axis & 1)) position[axis] = wanted[axis];
    UseWorldSpace ? _transform->Position(position) : _transform->LocalPosition(position);
  }
  if (scales_) _transform->LocalScale(FromScale + t * (ToScale - FromScale));
  _progress = progress;
}

void CollapsibleAnimation_Floating::ResetToBeginning(float) {
  // Played again, the part may still hang where it was left: it would climb a little each time.
  float y = _transform->LocalPosition().y;
  // Started at 0 and left at 0.5, the part gives 0.5 - 0 - 0.5 = 0, so 0 remains its base. Another
  // part, or one that was moved since, gets its present height as the new base.
  const bool hangs = lifted_.get() == _transform.get() && std::abs(y - startY_ - hangsAt_) <= 0.001f;
  if (!hangs) {
    startY_ = y;
    hangsAt_ = 0;
  }
  lifted_ = _transform;
  offset_ = OffsetMin;
  rises_ = true;
  speed_ = Duration > 0 ? (OffsetMax - OffsetMin) / Duration : 0;
}

// Has no end: at either limit the offset is clamped and the direction turns, so completion is not
// reported here.
void CollapsibleAnimation_Floating::Update(float deltaTime) {
  if (!_playing || !_target) return;
  offset_ += (rises_ ? speed_ : -speed_) * deltaTime;
  if (rises_ && offset_ >= OffsetMax) {
    offset_ = OffsetMax;
    rises_ = false;
  } else if (!rises_ && offset_ <= OffsetMin) {
    offset_ = OffsetMin;
    rises_ = true;
  }
  Sample(_progress);
}

void CollapsibleAnimation_Visible::Sample(float progress) {
  if (progress >= 0.99f) _target->SetActive(To);
}

void CollapsibleAnimation_Jump::ResetToBeginning(float) {
  startY_ = _transform->LocalPosition().y;
  // This speed makes the height zero again at s = Duration. The peak comes halfway, at G *
  // Duration * Duration / 8, which is 1 for G = 8 and one second.
  startSpeed_ = G * Duration * 0.5f;
}

void CollapsibleAnimation_Jump::Stop() {
  // Only a running jump is put down; stopping one that has ended must not pull the object back to
  // an old height.
  if (_playing && _transform) SetLocalY(startY_);
  CollapsibleAnimation::Stop();
}

void CollapsibleAnimation_Jump::Sample(float progress) {
  float s = Duration * progress;
  SetLocalY(startY_ + startSpeed_ * s - 0.5f * G * s * s);
}

namespace {

template <class T, int reserve>
struct FreeList {
  // Filled at first use and never destroyed, so animations that are released during program exit
  // still find their list.
  static std::vector<std::unique_ptr<T>>& Items() {
    static auto* items = [] {
      auto* made = new std::vector<std::unique_ptr<T>>(reserve);
      for (auto& item : *made) item = std::make_unique<T>();
      return made;
    }();
    return *items;
  }
  static std::unique_ptr<T> Take() {
    if (Items().empty()) return std::make_unique<T>();
    std::unique_ptr<T> last = std::move(Items().back());
    Items().pop_back();
    return last;
  }
  // Ownership is taken just when the type fits. Otherwise the caller's pointer keeps the animation
  // and destroys it.
  static void Give(std::unique_ptr<CollapsibleAnimation>& animation) {
    if (dynamic_cast<T*>(animation.get())) Items().emplace_back(static_cast<T*>(animation.release()));
  }
};

using Transforms = FreeList<CollapsibleAnimation_Transform, 128>;
using Floatings = FreeList<CollapsibleAnimation_Floating, 1>;
using Visibles = FreeList<CollapsibleAnimation_Visible, 128>;
using Jumps = FreeList<CollapsibleAnimation_Jump, 1>;

}  // namespace

std::unique_ptr<CollapsibleAnimation_Transform> CollapsibleAnimationPool::GetTransform() { return Transforms::Take(); }
std::unique_ptr<CollapsibleAnimation_Floating> CollapsibleAnimationPool::GetFloating() { return Floatings::Take(); }
std::unique_ptr<CollapsibleAnimation_Visible> CollapsibleAnimationPool::GetVisible() { return Visibles::Take(); }
std::unique_ptr<CollapsibleAnimation_Jump> CollapsibleAnimationPool::GetJump() { return Jumps::Take(); }

void CollapsibleAnimationPool::Release(std::unique_ptr<CollapsibleAnimation> animation) {
  if (!animation) return;
  switch (animation->AnimType()) {
    case eCollapsibleAnimType::Transform: return Transforms::Give(animation);
    case eCollapsibleAnimType::Floating: return Floatings::Give(animation);
    case eCollapsibleAnimType::Visible: return Visibles::Give(animation);
    case eCollapsibleAnimType::Jump: return Jumps::Give(animation);
  }
  D::Error("[CollapsibleAnimationPool.Release] UnkonwnType={0}", animation->AnimType());
}

}  // namespace SlgGame::Collapsiable
