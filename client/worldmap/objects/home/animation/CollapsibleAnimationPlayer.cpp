/*
 * Plays the animations of one part, one at a time, with a queue behind the current one.
 * Animationable makes its player at the first registration and passes its calls on to it. The
 * player starts an animation once it has both a current one and a bound object, then registers
 * with CollapsibleAnimationMod, whose passes drive Update. Completion comes back through
 * OnAnimationComplete, which takes the next state from the queue. A state has to be added before
 * it is played, or the call does nothing.
 */
#include "worldmap/objects/home/animation/CollapsibleAnimationPlayer.h"

#include "engine/core/D.h"
#include "util/EnumValues.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"

namespace SlgGame::Collapsiable {

// Takes ownership either way: the first animation of a state stays, and a second goes back to the
// pool.
void CollapsibleAnimationPlayer::AddAnim(State state, std::unique_ptr<CollapsibleAnimation> animation) {
  if (!_animMaps.contains(state)) return void(_animMaps.emplace(state, std::move(animation)));
  VlkGame::D::Error("CollapsibleAnimationPlayer::AddAnim 添加失败 已存在该类型动画：{0}", Utils::EnumName(state));
  CollapsibleAnimationPool::Release(std::move(animation));
}

// The map keeps ownership, so the pointer is good only until Release.
CollapsibleAnimation* CollapsibleAnimationPlayer::GetAnim(State state) const {
  auto found = _animMaps.find(state);
  return found == _animMaps.end() ? nullptr : found->second.get();
}

void CollapsibleAnimationPlayer::BindGameObject(host::GameObject* go) {
  _bindObj = go;
  // A current animation starts from 0 on the new object. With null it stays current but stands
  // still, since Update needs an object too.
  if (_currentAnimation) StartCurrent();
}

void CollapsibleAnimationPlayer::StartCurrent() {
  if (!_bindObj) return;
  _currentAnimation->Init(_bindObj);
  _currentAnimation->Start(0);
  // Comes last because Register takes only a player that has a current animation.
  CollapsibleAnimationMod::Inst().Register(shared_from_this());
}

void CollapsibleAnimationPlayer::PlayAnimation(State state) {
  CollapsibleAnimation* animation = GetAnim(state);
  if (!animation || (_currentAnimation && !_currentAnimation->CanOverride())) return;
  // The same animation played again isn't stopped, just started over.
  if (_currentAnimation && _currentAnimation != animation) _currentAnimation->Stop();
  _currentAnimation = animation;
  animation->SetComplete({this, &CollapsibleAnimationPlayer::OnAnimationComplete});
  StartCurrent();
}

void CollapsibleAnimationPlayer::PlayAnimationQueued(State state) {
  if (_currentAnimation) _queuedAnimations.push_back(state);
  else PlayAnimation(state);
}

void CollapsibleAnimationPlayer::StopAnimation() {
  _queuedAnimations.clear();
  // Queue and current are emptied before Stop, so a completion reported from there would find
  // nothing to play next.
  if (CollapsibleAnimation* current = std::exchange(_currentAnimation, nullptr)) current->Stop();
}

void CollapsibleAnimationPlayer::OnAnimationComplete() {
  // Cleared first, so that PlayAnimation neither asks the ended animation whether it can be
  // overridden nor stops it.
  _currentAnimation = nullptr;
  if (_queuedAnimations.empty()) return;
  State next = _queuedAnimations.front();
  _queuedAnimations.erase(_queuedAnimations.begin());
  PlayAnimation(next);
}

void CollapsibleAnimationPlayer::Update(float deltaTime) {
  if (_currentAnimation && _bindObj) _currentAnimation->Update(deltaTime);
}

void CollapsibleAnimationPlayer::Release() {
  _bindObj = nullptr;
  // The mod may still share this player. Without a current animation it is dropped in the next
  // pass.
  for (auto& [state, animation] : _animMaps) CollapsibleAnimationPool::Release(std::move(animation));
  _animMaps.clear();
  _currentAnimation = nullptr;
  _queuedAnimations.clear();
}

CollapsibleAnimationPlayer& Animationable::Player() {
  if (!_animPlayer) {
    _animPlayer = std::make_shared<CollapsibleAnimationPlayer>();
    // Binds an object that is there already; a later one arrives through OnGameObjectLoaded.
    OnGameObjectLoaded(GetGameObject());
  }
  return *_animPlayer;
}

void Animationable::RegisterAnimation(eCollapsibleAnimationState state, std::unique_ptr<CollapsibleAnimation> animation) {
  Player().AddAnim(state, std::move(animation));
}

void Animationable::RegisterOrUpdateAnimation(eCollapsibleAnimationState state, const AnimationInfoBase& info) {
  // Changed in place, as AddAnim would refuse a second one for the state.
  if (CollapsibleAnimation* animation = Player().GetAnim(state)) info.UpdateTarget(animation);
  else RegisterAnimation(state, info);
}

void Animationable::PlayAnimation(eCollapsibleAnimationState state) {
  if (_animPlayer) _animPlayer->PlayAnimation(state);
}

void Animationable::StopAnimation() {
  if (_animPlayer) _animPlayer->StopAnimation();
}

void Animationable::OnGameObjectLoaded(host::GameObject* go) {
  if (go && _animPlayer) _animPlayer->BindGameObject(go);
}

void Animationable::OnGameObjectUnload() {
  if (_animPlayer) _animPlayer->BindGameObject(nullptr);
}

void Animationable::ReleaseAnimations() {
  if (auto player = std::exchange(_animPlayer, nullptr)) player->Release();
}

}  // namespace SlgGame::Collapsiable
