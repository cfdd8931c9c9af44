#pragma once
#include <map>
#include <vector>

#include "worldmap/objects/home/animation/CollapsibleAnimation.h"

namespace SlgGame::Collapsiable {

// The animations of one part, one a state. What is played before an object is bound starts then. Held by a shared_ptr.
class CollapsibleAnimationPlayer : public host::Tracked, public std::enable_shared_from_this<CollapsibleAnimationPlayer> {
 public:
  using State = eCollapsibleAnimationState;

  void AddAnim(State state, std::unique_ptr<CollapsibleAnimation> animation);
  CollapsibleAnimation* GetAnim(State state) const;
  bool IsAnimationPlaying() const { return _currentAnimation; }
  void BindGameObject(host::GameObject* go);

  void PlayAnimation(State state);  // dropped while a jump goes on
  void PlayAnimationQueued(State state);
  void StopAnimation();
  void OnAnimationComplete();
  void Update(float deltaTime);
  void Release();

 private:
  void StartCurrent();

  Ref<host::GameObject> _bindObj;
  std::map<State, std::unique_ptr<CollapsibleAnimation>> _animMaps;
  CollapsibleAnimation* _currentAnimation = nullptr;
  std::vector<State> _queuedAnimations;
};

// A node or a model: something that can be animated once it has a scene object.
class Animationable : public host::Tracked {
 public:
  virtual ~Animationable() { ReleaseAnimations(); }
  virtual host::GameObject* GetGameObject() const = 0;
  virtual void PlayAnimation(eCollapsibleAnimationState state);
  virtual void StopAnimation();

  void RegisterAnimation(eCollapsibleAnimationState state, std::unique_ptr<CollapsibleAnimation> animation);
  void RegisterAnimation(eCollapsibleAnimationState state, const AnimationInfoBase& info) {
    RegisterAnimation(state, info.Create());
  }
  void RegisterOrUpdateAnimation(eCollapsibleAnimationState state, const AnimationInfoBase& info);
  template <class T>
  T* GetAnimation(eCollapsibleAnimationState state) const {
    return _animPlayer ? dynamic_cast<T*>(_animPlayer->GetAnim(state)) : nullptr;
  }
  void OnGameObjectLoaded(host::GameObject* go);
  void OnGameObjectUnload();

 protected:
  void ReleaseAnimations();

 private:
  CollapsibleAnimationPlayer& Player();

  std::shared_ptr<CollapsibleAnimationPlayer> _animPlayer;
};

}  // namespace SlgGame::Collapsiable
