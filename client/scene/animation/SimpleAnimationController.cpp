/*
 * Turns movement and play requests into calls on an entity's back end. The queueing controller
 * keeps a current name and a list of followers, and an update moves on to the next once the
 * current one has stopped playing; the animator one picks by raised states instead. Updates use
 * anim unchecked, as OnLoadRes enables a controller only where it was found.
 */
#include "scene/animation/SimpleAnimationController.h"

namespace Velkin::Entities::Animation {

void QueueAnimationController::MoveSpeed(float speed) {
  animMoveSpeed = speed;
  const bool moves = speed > 0;
  // Only crossing 0 matters: from 2 to 5 the new speed is just stored, so a clip asked for
  // meanwhile isn't cut off.
  if (moves == wasMoving) return;
  // Has to come before Idle(), which chooses by it.
  wasMoving = moves;
  if (!Idle().empty()) CrossFade(Idle(), kFadeTime, false);
}

void QueueAnimationController::FadeTo(const std::string& name, float fadeTime) {
  curAnim = name;
  if (anim) anim->CrossFade(name, fadeTime);
}

void QueueAnimationController::ThenStand(bool wanted) {
  if (wanted && !Idle().empty()) queuedAnim.push_back({Idle(), kFadeTime});
}

void QueueAnimationController::CrossFade(const std::string& name, float fadeTime, bool backToStand) {
  queuedAnim.clear();
  FadeTo(name, fadeTime);
  ThenStand(backToStand);
}

void QueueAnimationController::PlayAnimation(const std::string& name, bool backToStand) {
  queuedAnim.clear();
  curAnim = name;
  if (anim) anim->PlayAnimation(name);
  ThenStand(backToStand);
}

void QueueAnimationController::CrossFadeQueued(const std::string& name, float fadeTime, bool backToStand) {
  if (anim && anim->IsPlaying()) queuedAnim.push_back({name, fadeTime});
  else FadeTo(name, fadeTime);
  ThenStand(backToStand);
}

void QueueAnimationController::Blend(const std::string& name, float targetWeight, float fadeTime) {
  if (anim) anim->Blend(name, targetWeight, fadeTime);
}

void QueueAnimationController::Stop(const std::string& name) {
  if (anim) anim->Stop(name);
}

void QueueAnimationController::OnLoadRes() {
  AnimationController::OnLoadRes();
  if (!anim) return;
  // A name asked for before the load is already in curAnim and wins over standing.
  if (curAnim.empty()) curAnim = StandAnimation;
  if (!curAnim.empty()) anim->CrossFade(curAnim, kFadeTime);
}

void QueueAnimationController::Update() {
  if (queuedAnim.empty() || (!curAnim.empty() && anim->IsPlayingAnimation(curAnim))) return;
  curAnim = std::move(queuedAnim.front().Name);
  queuedAnim.erase(queuedAnim.begin());
  anim->PlayAnimation(curAnim);
}

void VlkAnimatorController::Update() {
  using enum AnimState;
  if (states[Death]) return anim->CrossFade(nameMaping[Death], kFadeTime);
  // Each takes those behind it along when it ends.
  static constexpr std::array kByRank{Stunned, Hit, Attack};
  // With Hit and Attack raised, Hit plays, and its end lowers both, so the attack isn't played
  // late.
  auto first = std::ranges::find_if(kByRank, [&](AnimState state) { return states[state]; });
  if (first != kByRank.end()) {
    anim->CrossFade(nameMaping[*first], kFadeTime);
    if (!anim->IsPlayingAnimation(nameMaping[*first]))
      std::for_each(first, kByRank.end(), [&](AnimState state) { states[state] = false; });
    return;
  }
  anim->CrossFade("BaseState", kFadeTime);
  anim->SetFloat("flying", flying);
  anim->SetFloat("moveSpeed", moveSpeed);
}

}  // namespace Velkin::Entities::Animation
