/*
 * Declares the controller that chooses a battle unit's clip from its raised states, and the
 * component that passes the unit's speed on to what is attached to it. Callers raise and clear
 * states, set speed, weapon and mount; a subclass supplies the clip for the time without a state
 * and reacts to the flush hooks. The controller looks for the attach component on its own entity
 * in Start and from then on sends it each new speed. The two Extensions structs offer the same
 * calls by entity and cope with one that has no such component.
 */
#pragma once
#include <map>
#include <span>

#include "scene/animation/SimpleAnimationController.h"

namespace Velkin::Entities {

// The values index the arrays of flags and names, and Max is their size. They aren't the order of
// rank: Hit is 2 and Channel 4, yet a channel goes before a hit.
enum class AnimationStates : int32_t { BaseState, Death, Hit, Attack, Channel, Float, Max };

// The value also picks the entry in a list of names per weapon, so a new kind in the middle would
// shift those lists. With Idle the speed is measured against the walk speed.
enum class AnimationWeaponType : int32_t {
  NoWeapon,
  Single,
  Single2,
  Double,
  Double2,
  Both,
  Both2,
  SubWeaponOnly,
  SubWeaponOnly2,
  TwoWeapons,
  TwoWeapons2,
  Idle,
};

class CalvaneAttachAnimationController;

// A battle unit's animations. The rules raise states, and each frame the highest plays: death, channel, attack, knock-up, hit.
// Attack and hit end with their clips, the others when they are cleared. What plays without any is for a subclass to say.
class CalvaneAnimationController : public Animation::AnimationController {
  DESCRIBE(CalvaneAnimationController, AnimationController)

 public:
  using States = std::array<bool, size_t(AnimationStates::Max)>;
  static constexpr const char* MoveSpeedParamName = "MoveSpeed";

  // Its clip is the one named, else that of the weapon, else "die", "hit" or "hitfly". Where there is none it throws.
  void SetState(AnimationStates state, float speed = 1, const std::string& animName = {},
                std::span<const std::string> animNamePerWeapon = {}, bool keepSameAnim = false);
  // clearLastPlay lets the same clip start again next time, and syncAnim serves what is left at
  // once. The listener is called even if the state wasn't up.
  void ClearState(AnimationStates state, bool clearLastPlay = false, bool syncAnim = false);
  void ClearAllStates();
  virtual void Stop() { ClearAllStates(); }
  bool HasState(AnimationStates state) const { return states.at(size_t(state)); }
  // Empty after ClearState, but ClearAllStates leaves the names in place, so HasState is what
  // tells whether a state is up.
  const std::string& GetStateAnim(AnimationStates state) const { return stateNames.at(size_t(state)); }
  bool IsPlaying(AnimationStates state, const std::string& animName = {}) const;
  void RefreshDefaultState() { wasDefaultState = false; }

  virtual float MoveSpeed() const { return moveSpeed; }
  void MoveSpeed(float speed) override;
  // With true the shown speed glides to its target over the next updates, with false it jumps
  // there now.
  void SetFlushMoveSpeed(bool fade) { FlushMoveSpeed(fade); }
  // These two are ignored before the load.
  AnimationWeaponType WeaponType() const { return weaponType; }
  void WeaponType(AnimationWeaponType type);
  bool OnMount() const { return onMount; }
  void OnMount(bool mounted);
  void ForceFlushWeaponType();
  // Another weapon then waits for the end of the action.
  bool DelaySetWeapon() const { return delaySetWeapon; }
  // Turning it off only marks the delay to end with the first frame that has no state; turning it
  // on again before that cancels the mark.
  void DelaySetWeapon(bool delay);

  // Gets all flags after the change. A state that starts anew is reported twice, first lowered and
  // then raised. ServeState calls it too, in the middle of an update.
  Action<const States&> OnAnimationStateChanged;
  float FadeTime = 0.1f, DefaultRunSpeed = 5, DefaultWalkSpeed = 3;
  bool OnLoadFlushWeaponType = true, ClearDelaySetWeapon = false, HasStatePlaying = false;
  AnimationWeaponType WaitSetWeaponType = AnimationWeaponType::NoWeapon;

  void Start() override;
  void OnLoadRes() override;
  void Update() override;

 protected:
  virtual void FlushMoveSpeed(bool fade);
  // Called on load if OnLoadFlushWeaponType is set, after each change of weapon that takes effect,
  // and when it is forced.
  virtual void FlushWeaponType() {}
  virtual void FlushMountState() {}
  // Whatever it is given, it writes the smoothed move speed.
  virtual void SetAnimationFloat(const std::string& name, float value);
  // Each frame without a state; told whether the frame before was one too.
  virtual void UpdateDefaultState(bool /*wasDefaultState*/) {}
  // Any time but 0 fades over FadeTime.
  virtual void CrossFade(const std::string& name, float speed, float fadeTime = -1);

  float animMoveSpeed = 0;  // 1 at its usual speed
  // The clip that was started last, whether it still plays or not. Emptying it lets the same one
  // start again.
  std::string lastPlayed;
  bool NeedRefresh = false;

 private:
  void SmoothMoveSpeed();
  bool ServeState();
  void ServeDefault();
  // Null if the state isn't up. Otherwise it points into stateNames, so clearing that state
  // empties the name it leads to.
  const std::string* Raised(AnimationStates state);
  void StartAction(const std::string& name, float speed, float fadeTime = -1);
  void Lower(std::initializer_list<AnimationStates> lower);

  // attackSpeed serves attack and channel alike and is read as their clip starts. moveSpeed is as
  // given, while curAnimMoveSpeed is the smoothed fraction.
  float moveSpeed = 0, curAnimMoveSpeed = 0, moveSpeedVelocity = 0, attackSpeed = 1;
  AnimationWeaponType weaponType = AnimationWeaponType::NoWeapon;
  // Not owned, and null until Start or where the entity has none.
  CalvaneAttachAnimationController* attachAC = nullptr;
  States states{};
  std::array<std::string, size_t(AnimationStates::Max)> stateNames;
  bool onMount = false, wasDefaultState = false, wasFloatState = false, delaySetWeapon = false;
};

// Without a controller the setters do nothing, and the getters answer false, NoWeapon or an empty
// name.
struct CalvaneAnimationControllerExtensions {
  using Controller = CalvaneAnimationController;

  static void SetAnimationWeaponType(IEntity* entity, AnimationWeaponType type) {
    if (auto* own = Of(entity)) own->WeaponType(type);
  }
  static AnimationWeaponType GetAnimationWeaponType(const IEntity* entity) {
    return Of(entity) ? Of(entity)->WeaponType() : AnimationWeaponType::NoWeapon;
  }
  static void SetAnimationMountState(IEntity* entity, bool mounted) {
    if (auto* own = Of(entity)) own->OnMount(mounted);
  }
  static bool GetAnimationMountState(const IEntity* entity) { return Of(entity) && Of(entity)->OnMount(); }
  // Changes nothing by itself: the fraction is worked out at the next flush, and MoveSpeed with an
  // unchanged speed doesn't cause one.
  static void SetDefaultMoveSpeed(IEntity* entity, float speed) {
    if (auto* own = Of(entity)) own->DefaultRunSpeed = speed;
  }
  static void SetDefaultWalkSpeed(IEntity* entity, float speed) {
    if (auto* own = Of(entity)) own->DefaultWalkSpeed = speed;
  }
  static void SetAnimationState(IEntity* entity, AnimationStates state, float speed = 1, const std::string& animName = {},
                                std::span<const std::string> animNamePerWeapon = {}, bool keepSameAnim = false) {
    if (auto* own = Of(entity)) own->SetState(state, speed, animName, animNamePerWeapon, keepSameAnim);
  }
  static void ClearAnimationState(IEntity* entity, AnimationStates state, bool clearLastPlay = false, bool syncAnim = false) {
    if (auto* own = Of(entity)) own->ClearState(state, clearLastPlay, syncAnim);
  }
  static bool HasAnimationState(const IEntity* entity, AnimationStates state) { return Of(entity) && Of(entity)->HasState(state); }
  static bool IsPlayingAnimationState(const IEntity* entity, AnimationStates state, const std::string& animName = {}) {
    return Of(entity) && Of(entity)->IsPlaying(state, animName);
  }
  static std::string GetAnimationStateName(const IEntity* entity, AnimationStates state) {
    return Of(entity) ? Of(entity)->GetStateAnim(state) : "";
  }
  // Replaces the listener that was set before.
  static void SetOnAnimationStateChanged(IEntity* entity, Action<const Controller::States&> changed) {
    if (auto* own = Of(entity)) own->OnAnimationStateChanged = std::move(changed);
  }
  static void SetAnimationFadeTime(IEntity* entity, float seconds) {
    if (auto* own = Of(entity)) own->FadeTime = seconds;
  }
  static void SetAnimationDelaySetWeapon(IEntity* entity, bool delay) {
    if (auto* own = Of(entity)) own->DelaySetWeapon(delay);
  }
  static void RefreshDefaultState(IEntity* entity) {
    if (auto* own = Of(entity)) own->RefreshDefaultState();
  }
  static void SetOnLoadFlushWeaponType(IEntity* entity, bool flush) {
    if (auto* own = Of(entity)) own->OnLoadFlushWeaponType = flush;
  }
  static void ForceFlushWeaponType(IEntity* entity) {
    if (auto* own = Of(entity)) own->ForceFlushWeaponType();
  }

 private:
  static Controller* Of(const IEntity* entity) { return ComponentOf<Controller>(entity); }
};

enum class EAttachAniType : int32_t { None, Mount, Wing, Soul };

// Passes a unit's speed on to its mount, wings and soul.
class CalvaneAttachAnimationController : public VlkEntityComponent {
  DESCRIBE(CalvaneAttachAnimationController, VlkEntityComponent)

 public:
  // Each keeps its entity, until it is removed or this one's is destroyed.
  using Controllers = std::vector<std::shared_ptr<Animation::IAnimationController>>;

  void AddAttach(IEntity* entity, EAttachAniType type);
  // Takes the entity out of both lists, however often it was added. Null is ignored.
  void RemoveEntity(IEntity* entity);
  void SetMoveSpped(float value);
  const Controllers& AttachAniList() const { return attachAniList; }
  const std::map<EAttachAniType, Controllers>& TypeAniDic() const { return typeAniDic; }
  // Null for a type that was never added. A type whose last entity was removed still has its list,
  // now empty.
  const Controllers* GetAttachAniList(EAttachAniType type) const;

  // Two units attached to each other keep each other alive, and clearing the lists here breaks
  // that ring.
  void OnDestroy() override {
    attachAniList.clear();
    typeAniDic.clear();
  }

 private:
  Controllers attachAniList;
  // Holds the same pointers as attachAniList, sorted by type, so both have to change together.
  std::map<EAttachAniType, Controllers> typeAniDic;
  // The speed last passed on, given to a newcomer if it is above 0.
  float speed_ = 0;
};

struct CalvaneAttachAnimationControllerExtensions {
  using Controller = CalvaneAttachAnimationController;

  static void AddAttachAnimation(IEntity* entity, IEntity* attach, EAttachAniType type) {
    if (auto* own = ComponentOf<Controller>(entity)) own->AddAttach(attach, type);
  }
  static void RemoveAttachAnimation(IEntity* entity, IEntity* attach) {
    if (auto* own = ComponentOf<Controller>(entity)) own->RemoveEntity(attach);
  }
  static void SetAttachMoveSpeed(IEntity* entity, float speed) {
    if (auto* own = ComponentOf<Controller>(entity)) own->SetMoveSpped(speed);
  }
  static const Controller::Controllers* GetAttachAniList(const IEntity* entity, EAttachAniType type) {
    auto* own = ComponentOf<Controller>(entity);
    return own ? own->GetAttachAniList(type) : nullptr;
  }
};

}  // namespace Velkin::Entities
