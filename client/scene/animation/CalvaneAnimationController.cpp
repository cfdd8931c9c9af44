/*
 * Turns the states that game rules raise into clips. SetState and ClearState mostly keep books and
 * tell the listener; the playing is done by Update, which smooths the move speed, lets ServeState
 * handle the highest raised state and falls back to ServeDefault when there is none. lastPlayed
 * and wasDefaultState link the frames: they tell a clip that has ended from one not yet started,
 * and a default clip that runs on from one to be started again. OnLoadRes has to come before
 * weapon and mount changes count. The second class hands the speed on to attached entities.
 */
#include "scene/animation/CalvaneAnimationController.h"

#include "host/base/Clock.h"
#include "host/base/SmoothDamp.h"

namespace Velkin::Entities {

using enum AnimationStates;

namespace {
const std::map<AnimationStates, std::string> defaultAnimNames{{Death, "die"}, {Hit, "hit"}, {Float, "hitfly"}};
}

void CalvaneAnimationController::Start() {
  AnimationController::Start();
  attachAC = Entity()->GetComponent<CalvaneAttachAnimationController>();
}

void CalvaneAnimationController::OnLoadRes() {
  if (!anim) return;
  Enable(true);
  // The raised states are kept. With nothing played last, a dead unit is sent into its death clip
  // again on the new object.
  lastPlayed.clear();
  wasDefaultState = false;  // the new object plays nothing yet
  FlushMoveSpeed(true);
  if (OnLoadFlushWeaponType) FlushWeaponType();
  else weaponType = AnimationWeaponType::NoWeapon;
  NeedRefresh = true;
}

void CalvaneAnimationController::SetState(AnimationStates state, float speed, const std::string& animName,
                                          std::span<const std::string> animNamePerWeapon, bool keepSameAnim) {
  if (state == Hit && HasState(Channel)) return;
  const bool byDefault = animName.empty() && animNamePerWeapon.empty();
  const std::string* named = &animName;
  if (byDefault) {
    auto found = defaultAnimNames.find(state);
    named = found == defaultAnimNames.end() ? nullptr : &found->second;
  } else if (animName.empty()) {
    // The weapon's value is the index: Single is 1, so of hit and attack it takes attack. A list
    // too short for the weapon ends in the throw below.
    named = size_t(weaponType) < animNamePerWeapon.size() ? &animNamePerWeapon[size_t(weaponType)] : nullptr;
  }
  // Thrown before anything is changed, so a failed call leaves the states as they were.
  if (!named) throw std::invalid_argument("No animation is named for this state");
  const std::string& name = *named;

  bool& raised = states.at(size_t(state));
  bool was = std::exchange(raised, true);
  // A state that is already up and is raised again without a name keeps the clip it has.
  if (!was || !byDefault) {
    stateNames[size_t(state)] = name;
    // Forgetting the clip is what makes ServeState start an attack again that is still midway.
    if (name == lastPlayed && !keepSameAnim) lastPlayed.clear();
  }
  attackSpeed = speed;
  if (was && keepSameAnim) return;
  if (was) {  // listeners see it start anew
    raised = false;
    OnAnimationStateChanged(states);
    raised = true;
  }
  OnAnimationStateChanged(states);
}

void CalvaneAnimationController::ClearState(AnimationStates state, bool clearLastPlay, bool syncAnim) {
  if (std::exchange(states.at(size_t(state)), false)) {
    stateNames[size_t(state)].clear();
    // Serves the next state at once instead of in the next frame. The calls that Update makes back
    // to ClearState don't ask for this, so it goes no deeper.
    if (syncAnim && anim) Update();
  }
  if (clearLastPlay) lastPlayed.clear();
  OnAnimationStateChanged(states);
}

void CalvaneAnimationController::ClearAllStates() {
  states = {};
  OnAnimationStateChanged(states);
}

bool CalvaneAnimationController::IsPlaying(AnimationStates state, const std::string& animName) const {
  return anim && anim->IsPlayingAnimation(animName.empty() ? GetStateAnim(state) : animName);
}

void CalvaneAnimationController::Update() {
  SmoothMoveSpeed();
  if (!ServeState()) ServeDefault();
}

void CalvaneAnimationController::SmoothMoveSpeed() {
  if (std::fabs(animMoveSpeed - curAnimMoveSpeed) <= 0.01f) curAnimMoveSpeed = animMoveSpeed;
  else curAnimMoveSpeed = host::SmoothDamp(curAnimMoveSpeed, animMoveSpeed, moveSpeedVelocity, 0.1f, host::Clock::DeltaTime());
  // Also unchanged: a new animator doesn't know it, and one that was hidden has forgotten it.
  SetAnimationFloat(MoveSpeedParamName, curAnimMoveSpeed);
}

const std::string* CalvaneAnimationController::Raised(AnimationStates state) {
  // A state that is up ends the run of default frames, so UpdateDefaultState is told false next
  // time and can start its clip again.
  if (!HasState(state)) return nullptr;
  wasDefaultState = false;
  return &GetStateAnim(state);
}

void CalvaneAnimationController::StartAction(const std::string& name, float speed, float fadeTime) {
  HasStatePlaying = true;
  CrossFade(name, speed, fadeTime);
}

void CalvaneAnimationController::Lower(std::initializer_list<AnimationStates> lower) {
  for (AnimationStates state : lower)
    if (HasState(state)) ClearState(state);
}

bool CalvaneAnimationController::ServeState() {
  // The second test keeps a clip that has ended from starting over: a dead unit stays down
  // although its clip no longer plays.
  auto isNew = [&](const std::string& name) { return !anim->IsPlayingAnimation(name) && name != lastPlayed; };
  auto isMidway = [&](const std::string& name) {
    return anim->IsPlayingAnimation(name) && anim->GetAnimationNormalizedTime(name) < 1;
  };

  if (auto* name = Raised(Death)) {
    if (isNew(*name)) StartAction(*name, 1);
    Lower({Attack, Float, Hit});
  } else if ((name = Raised(Channel))) {
    // Lower states are lowered only as the channel starts. An attack raised later stays up and
    // gets its turn when the channel is cleared.
    if (isNew(*name)) {
      StartAction(*name, attackSpeed);
      Lower({Attack, Float, Hit});
    }
  } else if ((name = Raised(Attack))) {
    // Asks only for the last clip, not whether it plays, so that SetState can restart a running
    // attack by emptying lastPlayed.
    if (*name != lastPlayed) StartAction(*name, attackSpeed);
    else if (!isMidway(*name)) ClearState(Attack, true);
    Lower({Float, Hit});
  } else if ((name = Raised(Float))) {
    if (isNew(*name)) {
      StartAction(*name, 1, 0);
      // Set after StartAction, because CrossFade takes the flag back. The clip that follows the
      // knock-up then starts without a fade.
      wasFloatState = true;
    }
    Lower({Hit});
  } else if ((name = Raised(Hit))) {
    // Who runs doesn't flinch.
    if (animMoveSpeed > std::numeric_limits<float>::denorm_min()) {
      // Returning false lets the default clip be served in the same frame.
      ClearState(Hit);
      return false;
    }
    if (!isMidway(*name)) *name == lastPlayed ? ClearState(Hit, true) : StartAction(*name, 1);
  } else {
    return false;
  }
  return true;
}

void CalvaneAnimationController::ServeDefault() {
  if (delaySetWeapon) {
    // Has to be reset first, or WeaponType would hold the waiting weapon back once more. The delay
    // itself stays on for the next action unless its end was asked for.
    HasStatePlaying = false;
    WeaponType(WaitSetWeaponType);
    if (ClearDelaySetWeapon) delaySetWeapon = ClearDelaySetWeapon = false;
  }
  UpdateDefaultState(wasDefaultState);
  wasDefaultState = true;
}

void CalvaneAnimationController::CrossFade(const std::string& name, float speed, float fadeTime) {
  lastPlayed = name;
  if (!anim) return;
  anim->PlaySpeed(speed);
  // Nothing blends well with a figure in the air.
  const bool floated = std::exchange(wasFloatState, false);
  const bool fades = fadeTime < 0 ? FadeTime > 0 : fadeTime > 0;
  if (fades && !floated) anim->CrossFade(name, FadeTime);
  else anim->PlayAnimation(name);
}

void CalvaneAnimationController::MoveSpeed(float speed) {
  if (std::fabs(speed - moveSpeed) <= 0.001f) return;
  moveSpeed = speed;
  if (anim) FlushMoveSpeed(true);
}

void CalvaneAnimationController::FlushMoveSpeed(bool fade) {
  // 2.5 gives 0.5 at a run speed of 5, but about 0.83 on a mount at a walk speed of 3. Neither
  // divisor may be 0.
  animMoveSpeed = moveSpeed / (weaponType == AnimationWeaponType::Idle || onMount ? DefaultWalkSpeed : DefaultRunSpeed);
  if (fade) {
    moveSpeedVelocity = 0;
  } else {
    curAnimMoveSpeed = animMoveSpeed;
    SetAnimationFloat(MoveSpeedParamName, curAnimMoveSpeed);
  }
  if (attachAC) attachAC->SetMoveSpped(moveSpeed);
}

void CalvaneAnimationController::SetAnimationFloat(const std::string&, float) {
  if (anim) anim->SetFloat(MoveSpeedParamName, curAnimMoveSpeed);
}

void CalvaneAnimationController::WeaponType(AnimationWeaponType type) {
  if (!NeedRefresh) return;
  // Kept even when nothing changes now, so the last wish counts: Both and then Single during an
  // attack with Single leaves Single.
  WaitSetWeaponType = type;
  if (type == weaponType || (HasStatePlaying && delaySetWeapon)) return;
  weaponType = type;
  FlushWeaponType();
}

void CalvaneAnimationController::OnMount(bool mounted) {
  if (!NeedRefresh || mounted == onMount) return;
  onMount = mounted;
  FlushMountState();
}

void CalvaneAnimationController::ForceFlushWeaponType() {
  if (NeedRefresh) FlushWeaponType();
  wasDefaultState = false;
}

void CalvaneAnimationController::DelaySetWeapon(bool delay) {
  // Counts as an action already, so a weapon set before the first frame of the attack waits as
  // well.
  if (delay) HasStatePlaying = delaySetWeapon = true;
  if (delaySetWeapon) ClearDelaySetWeapon = !delay;
}

void CalvaneAttachAnimationController::AddAttach(IEntity* entity, EAttachAniType type) {
  auto* controller = Animation::VlkAnimationExtensions::GetAnimationController(entity);
  if (!controller) return;
  // The pointer leads to the controller but shares ownership of the entity, which therefore lives
  // as long as it is listed.
  typeAniDic[type].push_back(attachAniList.emplace_back(entity->shared_from_this(), controller));
  if (speed_ > 0) controller->MoveSpeed(speed_);  // it comes while its owner is on his way
}

// By the entity: one that is destroyed no longer names its controller.
void CalvaneAttachAnimationController::RemoveEntity(IEntity* entity) {
  if (!entity) return;
  // Compares owners, not addresses. held also keeps the entity alive until both lists are through
  // with it.
  auto its = [held = entity->shared_from_this()](const auto& one) { return !one.owner_before(held) && !held.owner_before(one); };
  std::erase_if(attachAniList, its);
  for (auto& [type, list] : typeAniDic) std::erase_if(list, its);
}

void CalvaneAttachAnimationController::SetMoveSpped(float value) {
  // Remembered even with nothing attached, for those that come later.
  speed_ = value;
  for (const auto& controller : attachAniList) controller->MoveSpeed(value);
}

const CalvaneAttachAnimationController::Controllers* CalvaneAttachAnimationController::GetAttachAniList(EAttachAniType type) const {
  auto found = typeAniDic.find(type);
  return found == typeAniDic.end() ? nullptr : &found->second;
}

}  // namespace Velkin::Entities
