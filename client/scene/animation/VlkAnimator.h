/*
 * Lets callers start, stop and query clips by name, and builds the graph behind them when the
 * first call needs it. Calls that play go through Running, which switches the Animator on and
 * starts the graph; questions and Stop go through Playable, which only makes sure that the graph
 * was built. A State pairs the playable's handle with its VlkAnimator, so that a change made
 * through it can wake a graph that has stopped. EditorState is the form in which states are listed
 * before the graph exists and reported afterwards.
 */
#pragma once
#include <map>

#include "host/animation/Animator.h"
#include "host/animation/PlayableGraph.h"
#include "scene/animation/SimpleAnimationPlayable.h"

namespace Velkin::Entities::Animation::Mechanim {

// Plays clips by name on the Animator beside it, whose own controller is one more state, "BaseState". In a template:
//
//   "Animator": { "controller": "Hero.asset" },
//   "VlkAnimator": { "states": [ { "name": "Run", "clip": "HeroRun.asset" } ] }
//
// A legacy clip is refused with std::invalid_argument.
class VlkAnimator : public host::Component {
  DESCRIBE(VlkAnimator, Component)

 public:
  static constexpr const char* BASE_STATE = "BaseState";

  // An entry may have no clip: Initialize and the GetAnimation calls pass over it.
  struct EditorState {
    Ref<host::AnimationClip> clip;
    std::string name;
    bool defaultState = false;
    void Fields(host::FieldList& f);
  };

  struct CrossfadeAnimation {
    std::string state;
    float time = 0;
  };

  // Changing one also sets the graph going.
  class StateImpl {
   public:
    StateImpl(SimpleAnimationPlayable::IState handle, VlkAnimator* owner) : handle_(handle), owner_(owner) {}
    bool isValid() const { return handle_.IsValid(); }
    bool enabled() const { return handle_.enabled(); }
    void enabled(bool enable) {
      handle_.enabled(enable);
      // Switching off needs no running graph, so only switching on wakes it.
      enable ? owner_->Kick() : void();
    }
    float time() const { return handle_.time(); }
    void time(float seconds) {
      handle_.time(seconds);
      owner_->Kick();
    }
    float normalizedTime() const { return handle_.normalizedTime(); }
    void normalizedTime(float lengths) {
      handle_.normalizedTime(lengths);
      owner_->Kick();
    }
    float speed() const { return handle_.speed(); }
    void speed(float factor) {
      handle_.speed(factor);
      owner_->Kick();
    }
    float weight() const { return handle_.weight(); }
    void weight(float weight) {
      handle_.weight(weight);
      owner_->Kick();
    }
    const std::string& name() const { return handle_.name(); }
    void name(const std::string& name) { handle_.name(name); }
    float length() const { return handle_.length(); }
    host::AnimationClip* clip() const { return handle_.clip(); }
    host::WrapMode wrapMode() const { return handle_.wrapMode(); }
    void wrapMode(host::WrapMode);  // is the clip's: this only complains

   private:
    SimpleAnimationPlayable::IState handle_;
    VlkAnimator* owner_;  // outlives the states
  };
  using State = StateImpl;

  // Inherits privately so that callers get Current as a State with its owner, not the bare handle.
  // As in the loops over the playable's states, MoveNext comes before Current.
  class StateEnumerable : SimpleAnimationPlayable::StateEnumerator {
   public:
    explicit StateEnumerable(VlkAnimator* owner) : StateEnumerator(&owner->Playable()), owner_(owner) {}
    using StateEnumerator::MoveNext;
    using StateEnumerator::Reset;
    State Current() const { return {StateEnumerator::Current(), owner_}; }

   private:
    VlkAnimator* owner_;
  };

  // The one that was played last.
  bool Play();
  // These two pass a name that is no state's on to the controller.
  bool Play(const std::string& name);
  void CrossFade(const std::string& name, float fadeLength);
  // The queued calls and Blend skip Choose: CurStateName and clip() stay as they are, and Play()
  // repeats the state from before.
  void CrossFadeQueued(const std::string& name, float fadeLength, QueueMode queueMode) {
    Running().CrossfadeQueued(name, fadeLength, queueMode);
  }
  void PlayQueued(const std::string& name, QueueMode queueMode) { Running().PlayQueued(name, queueMode); }
  void Blend(const std::string& name, float targetWeight, float fadeLength) { Running().Blend(name, targetWeight, fadeLength); }
  void Stop() { Playable().StopAll(); }
  void Stop(const std::string& name) { Playable().Stop(name); }
  void Rewind() {
    Kick();
    Playable().Rewind();
  }
  void Rewind(const std::string& name) {
    Kick();
    Playable().Rewind(name);
  }
  // Writes the pose now.
  void Sample() {
    // Initialize rather than Kick: the pose is evaluated without setting a stopped graph going.
    Initialize();
    m_Graph->Evaluate();
  }
  // A graph stopped by OnDisable or by the playable's onDone stays so until this is called.
  void Kick() {
    Initialize();
    m_Graph->Play();
  }
  void Rebind() { animator()->Rebind(); }

  bool IsPlaying(const std::string& name);
  bool isPlaying() { return Playable().IsPlaying(); }
  int GetClipCount() { return Playable().GetClipCount(); }
  std::optional<State> GetState(const std::string& name);
  std::optional<State> operator[](const std::string& name) { return GetState(name); }
  StateEnumerable GetStates() { return StateEnumerable(this); }

  void AddClip(host::AnimationClip* clip, const std::string& newName) { AddState(clip, newName); }
  void AddState(host::AnimationClip* clip, const std::string& name);
  void RemoveState(const std::string& name);
  void RemoveClip(const host::AnimationClip* clip);
  const std::vector<EditorState>& EditorStates() const { return m_States; }
  // These add to what is there.
  void GetAnimationClips(std::vector<host::AnimationClip*>& list) const;
  void GetAnimationNamesAndClips(std::map<std::string, host::AnimationClip*>& map) const;

  void Pause() {
    paused = true;
    ApplySpeed();
  }
  void Resume() {
    paused = false;
    ApplySpeed();
  }
  float Speed() const { return speed; }
  void Speed(float value);

  host::Animator* animator();
  host::AnimationClip* clip() const { return m_Clip; }
  void clip(host::AnimationClip* clip);
  bool animatePhysics() const { return m_AnimatePhysics; }
  // Kept in the field as well as passed on, because Initialize sends the field to the Animator
  // again.
  void animatePhysics(bool fixed) { animator()->AnimatePhysics(m_AnimatePhysics = fixed); }
  host::AnimatorCullingMode cullingMode() const { return m_CullingMode; }
  void cullingMode(host::AnimatorCullingMode mode) { animator()->CullingMode(m_CullingMode = mode); }

  bool playAutomatically = true;  // each time it is shown
  host::WrapMode wrapMode = host::WrapMode::Default;
  // Set by Choose, so it is empty until a state of the playable was played; until then Play() only
  // starts the graph.
  std::string CurStateName;
  CrossfadeAnimation CurCrossfadeAnimation;  // the last that was asked for
  bool IsAnimationDirty = false;             // the next frame asks for it again

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override { Initialize(); }
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  void OnDestroyed() override;

 private:
  void Initialize();
  SimpleAnimationPlayable& Playable() {
    Initialize();
    return *m_Playable;
  }
  // For whatever starts motion: the Animator may be off and the graph stopped, and Playable alone
  // would change neither once the graph is built.
  SimpleAnimationPlayable& Running() {
    animator()->Enabled(true);
    Kick();
    return *m_Playable;
  }
  bool Choose(const std::string& name);
  void ApplySpeed();
  void EnsureDefaultState();
  void RebuildStates();

  // Null until Initialize; AddState and OnDisable test it to avoid building the graph.
  Ref<host::PlayableGraph> m_Graph;
  Ref<host::Animator> m_Animator;
  // Created through m_Graph; methods that use it directly must have gone through Initialize first.
  SimpleAnimationPlayable* m_Playable = nullptr;
  bool paused = false;
  // What was asked for, untouched by a pause: with 1.5, Pause sends 0 to the Animator and the
  // states, and Resume sends 1.5 again. A speed set meanwhile is stored and takes effect on
  // Resume.
  float speed = 1;
  std::string m_CurPlayStateName;  // waits for the animator
  bool m_AnimatePhysics = false;
  host::AnimatorCullingMode m_CullingMode = host::AnimatorCullingMode::CullCompletely;
  Ref<host::AnimationClip> m_Clip;
  // Up to Initialize this is the list to build from; later RebuildStates renews it from the
  // playable after each successful add or removal, in the playable's order.
  std::vector<EditorState> m_States;
};

}  // namespace Velkin::Entities::Animation::Mechanim
