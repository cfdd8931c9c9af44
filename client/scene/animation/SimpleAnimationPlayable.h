#pragma once
#include <optional>

#include "host/animation/AnimationClip.h"
#include "host/animation/AnimatorController.h"
#include "host/animation/Playable.h"
#include "host/base/Action.h"

namespace Velkin::Entities::Animation::Mechanim {

enum class QueueMode : int32_t { CompleteOthers = 0, PlayNow = 2 };

struct CustomPlayableExtensions {
  // A jump: nothing that lies between the two times is played.
  static void ResetTime(host::Playable& playable, float time) { playable.Time(time); }
};

// Named states, each a clip or a controller, mixed by weights that add up to 1. Names that it lacks are logged.
class SimpleAnimationPlayable : public host::Playable {
  struct StateInfo;

 public:
  // One state, for as long as it is there. After that everything but IsValid throws std::logic_error.
  class StateHandle {
   public:
    StateHandle(SimpleAnimationPlayable* parent, int index);
    bool IsValid() const;
    int index() const { return m_Index; }

    bool enabled() const { return Info().enabled; }
    void enabled(bool enable) { Info().enabled = enable; }
    float time() const { return float(Info().playable->Time()); }
    void time(float seconds) { Info().Time(seconds); }
    float normalizedTime() const { return time() / Lap(); }
    void normalizedTime(float lengths) { time(lengths * Lap()); }
    float speed() const { return float(Info().playable->Speed()); }
    void speed(float factor) { Info().playable->Speed(factor); }
    const std::string& name() const { return Info().name; }
    void name(const std::string& name) { Info().name = name; }
    void name(const char* name);
    float weight() const { return Info().weight; }
    void weight(float weight);  // not below 0
    float length() const;       // seconds at its speed
    host::AnimationClip* clip() const { return Info().clip; }
    host::WrapMode wrapMode() const { return Info().wrapMode; }

   private:
    friend class SimpleAnimationPlayable;
    StateInfo& Info() const;
    float Lap() const;

    Ref<SimpleAnimationPlayable> m_Parent;
    int m_Index;
    Ref<host::Playable> m_Target;
  };
  using IState = StateHandle;

  // Throws std::logic_error once a clip has been added or removed.
  class StateEnumerator {
   public:
    explicit StateEnumerator(SimpleAnimationPlayable* owner) : owner_(owner), version_(owner->m_StatesVersion) {}
    bool MoveNext();
    StateHandle Current() const;
    void Reset() {
      Check();
      index_ = -1;
    }

   private:
    void Check() const;

    Ref<SimpleAnimationPlayable> owner_;
    int version_, index_ = -1;
  };

  bool AddClip(host::AnimationClip* clip, const std::string& name);
  bool AddRunTimeController(host::AnimatorController* controller, const std::string& name);
  bool RemoveClip(const std::string& name);
  bool RemoveClip(const host::AnimationClip* clip);

  // These two start it anew, also where it plays.
  bool Play(const std::string& name);
  bool Crossfade(const std::string& name, float time);
  bool Blend(const std::string& name, float targetWeight, float time);
  // These play a copy of it, as the others come to their ends; behind a loop or a controller that is never.
  bool CrossfadeQueued(const std::string& name, float time, QueueMode queueMode);
  bool PlayQueued(const std::string& name, QueueMode queueMode);
  bool Stop(const std::string& name);
  bool StopAll();
  void Rewind(const std::string& name);
  void Rewind();

  bool HasClip(const std::string& name) const { return Find(name) >= 0; }
  std::optional<StateHandle> GetState(const std::string& name);
  StateEnumerator GetStates() { return StateEnumerator(this); }
  bool IsPlaying(const std::string& name) const;  // not behind its end
  bool IsPlaying() const;
  int GetClipCount() const;
  bool keepStoppedPlayablesConnected() const { return true; }

  // The first time that no state is enabled.
  Action<> onDone;

 protected:
  void OnPlayableCreate() override;
  void PrepareFrame(const host::FrameData& frame) override;
  void OnGraphStop() override;

 private:
  // Its slot is its input of the mixer; an empty slot has no playable.
  struct StateInfo {
    Ref<host::Playable> playable;
    bool enabled = false, fading = false;
    float weight = 0, targetWeight = 0, fadeSpeed = 0;
    host::WrapMode wrapMode = host::WrapMode::Default;
    Ref<host::AnimationClip> clip;
    Ref<host::AnimatorController> controller;
    Ref<host::Playable> parent;  // of a queued copy: that of its original
    std::string name;

    bool IsClone() const { return parent.Assigned(); }
    void Time(float seconds);
    void ForceWeight(float value) {
      weight = targetWeight = value;
      fading = false;
      fadeSpeed = 0;
    }
    void FadeTo(float target, float seconds);
    bool HasEnded() const;
    float TimeLeft() const;
  };
  struct QueuedState {
    StateHandle state;
    float fadeTime;
  };

  int Find(const std::string& name) const;
  int Need(const std::string& name, const char* complaint) const;
  bool IsFree(const std::string& name) const;
  int Add(const std::string& name, host::AnimationClip* clip, host::AnimatorController* controller);
  void Remove(int index);
  void Queue(int index, float time, QueueMode queueMode);
  void DropQueuedClones(int index);
  void Start(int index, float time);
  void FadeIn(int index, float time);
  void StopSlot(int index);
  void StartQueued();
  void UpdateStates(float seconds);
  void UpdateDoneStatus();

  std::vector<QueuedState> m_StateQueue;
  std::vector<StateInfo> m_States;
  host::Playable* m_Mixer = nullptr;
  int m_StatesVersion = 0;
};

}  // namespace Velkin::Entities::Animation::Mechanim
