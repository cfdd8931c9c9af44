/*
 * Splits an animation into a record with its settings and a pooled object that plays them. Both
 * inherit the same plain struct of values, so a record's Create takes an object from the pool and
 * copies that struct, the duration and the delay into it. The user then binds a game object with
 * Init, calls Start and goes on with Update each frame, and gives the object back through
 * CollapsibleAnimationPool::Release.
 */
#pragma once
// The small movements of a home's parts, and the records that they are made from. A CollapsibleAnimationPlayer runs them.
#include <memory>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"

namespace SlgGame::Collapsiable {

// The occasion on which a player plays an animation, independent of its class: a Transform
// animation may be filed under Expanding.
enum class eCollapsibleAnimationState : int32_t { None, Expanding, Collapsing, Floating, Jump, Transform };
// Picks the free list in CollapsibleAnimationPool::Release, so a new kind needs a case there.
enum class eCollapsibleAnimType : int32_t { Transform, Floating, Visible, Jump };

class CollapsibleAnimation {
 public:
  virtual ~CollapsibleAnimation() = default;

  float Duration = 0;
  float DelayStart = 0;  // is used up: a replay starts at once
  float Progress() const { return _progress; }
  float Time() const { return _time; }
  bool IsPlaying() const { return _playing; }

  void Init(host::GameObject* go);
  // Runs when Update reaches the end, not on Stop. It is kept afterwards, so a replay reports
  // again.
  void SetComplete(Func<void> action) { _completeAct = std::move(action); }

  virtual eCollapsibleAnimType AnimType() const = 0;
  virtual void Start(float startProgress);
  virtual void Update(float deltaTime);
  virtual void Stop() { _playing = false; }
  virtual bool CanOverride() const { return true; }
  // Called by Start on a bound object. Here a kind takes what its Sample relies on, such as the
  // height that a jump starts from.
  virtual void ResetToBeginning(float progress) = 0;
  virtual void Sample(float progress) = 0;

 protected:
  void SetLocalY(float y) const;

  Ref<host::GameObject> _target;
  Ref<host::Transform> _transform;
  float _progress = 0, _time = 0;
  bool _playing = false;

 private:
  Func<void> _completeAct;
};

// What an animation of a kind and its record have in common.
struct TransformValues {
  // Bits that can be combined: X and Z together are 5, which leaves y alone to move.
  static constexpr int32_t AxisIgnore_None = 0, AxisIgnore_X = 1, AxisIgnore_Y = 2, AxisIgnore_Z = 4;
  bool UseWorldSpace = false;
  int32_t MovingAxisFlag = AxisIgnore_None;
  host::Vec3 FromPos{0}, ToPos{0}, FromScale{1}, ToScale{1};
};
struct FloatingValues {
  // Both are relative to the height at which the part was found, not positions.
  float OffsetMin = 0, OffsetMax = 0;
};
struct VisibleValues {
  bool From = false, To = false;
};
struct JumpValues {
  // Together with Duration this sets the height of the jump: 1.8 over one second peaks at 1.8 / 8
  // = 0.225.
  float G = 1.8f;
};

class CollapsibleAnimation_Transform : public CollapsibleAnimation, public TransformValues {
 public:
  // Holds for an animation that is set up by hand. One made from a record gets the record's value
  // copied over this, and that is local space by default.
  CollapsibleAnimation_Transform() { UseWorldSpace = true; }
  eCollapsibleAnimType AnimType() const override { return eCollapsibleAnimType::Transform; }
  void ResetToBeginning(float progress) override;
  void Sample(float progress) override;

 private:
  // Settled anew at each start, so changes to the ends during play do not switch a part on or off.
  bool moves_ = false, scales_ = false;
};

// Bobs up and down until it is stopped; Duration is the time of one way.
class CollapsibleAnimation_Floating : public CollapsibleAnimation, public FloatingValues {
 public:
  eCollapsibleAnimType AnimType() const override { return eCollapsibleAnimType::Floating; }
  void Update(float deltaTime) override;
  void ResetToBeginning(float progress) override;
  void Sample(float) override {
    hangsAt_ = offset_;
    SetLocalY(startY_ + offset_);
  }

 private:
  // The part that startY_ belongs to. After Init with another one, the old height must not be
  // used.
  Ref<host::Transform> lifted_;
  float startY_ = 0, offset_ = 0, speed_ = 0;
  float hangsAt_ = 0;  // the offset that it was last seen at
  bool rises_ = true;
};

class CollapsibleAnimation_Visible : public CollapsibleAnimation, public VisibleValues {
 public:
  eCollapsibleAnimType AnimType() const override { return eCollapsibleAnimType::Visible; }
  void ResetToBeginning(float) override { _target->SetActive(From); }
  void Sample(float progress) override;
};

class CollapsibleAnimation_Jump : public CollapsibleAnimation, public JumpValues {
 public:
  eCollapsibleAnimType AnimType() const override { return eCollapsibleAnimType::Jump; }
  bool CanOverride() const override { return false; }  // or the next one would start in the air
  void Stop() override;                                // it lands
  void ResetToBeginning(float progress) override;
  void Sample(float progress) override;

 private:
  // startY_ is also the height to which Stop returns the object.
  float startY_ = 0, startSpeed_ = 0;
};

// Animations come out as their last user left them.
struct CollapsibleAnimationPool {
  static std::unique_ptr<CollapsibleAnimation_Transform> GetTransform();
  static std::unique_ptr<CollapsibleAnimation_Floating> GetFloating();
  static std::unique_ptr<CollapsibleAnimation_Visible> GetVisible();
  static std::unique_ptr<CollapsibleAnimation_Jump> GetJump();
  static void Release(std::unique_ptr<CollapsibleAnimation> animation);
};

// Making an animation leaves the record unchanged, so one record can serve many parts and be used
// again.
struct AnimationInfoBase {
  virtual ~AnimationInfoBase() = default;
  virtual std::unique_ptr<CollapsibleAnimation> Create() const = 0;
  virtual void UpdateTarget(CollapsibleAnimation* animation) const = 0;  // only one of its own kind

  float Duration = 0, DelayStart = 0;
};

template <class Values, auto Take>
struct AnimationInfo : AnimationInfoBase, Values {
  std::unique_ptr<CollapsibleAnimation> Create() const override {
    auto animation = Take();
    UpdateTarget(animation.get());
    return animation;
  }
  void UpdateTarget(CollapsibleAnimation* animation) const override {
    // A cast sideways, from the animation to the values it also inherits. It gives null for
    // another kind or a null pointer, and nothing is changed then. The assignment below copies the
    // Values part alone; target, progress and completion stay as they are.
    auto* values = dynamic_cast<Values*>(animation);
    if (!values) return;
    *values = *this;
    animation->Duration = Duration;
    animation->DelayStart = DelayStart;
  }
};

using TransformAnimationInfo = AnimationInfo<TransformValues, &CollapsibleAnimationPool::GetTransform>;
using FloatingAnimationInfo = AnimationInfo<FloatingValues, &CollapsibleAnimationPool::GetFloating>;
using VisibleAnimationInfo = AnimationInfo<VisibleValues, &CollapsibleAnimationPool::GetVisible>;
using JumpAnimationInfo = AnimationInfo<JumpValues, &CollapsibleAnimationPool::GetJump>;

}  // namespace SlgGame::Collapsiable
