#pragma once
#include "host/animation/PlayableGraph.h"
#include "host/base/Action.h"
#include "host/objects/Component.h"
#include "host/timeline/TimelineAsset.h"

namespace host {

// What a director does at the end of its timeline. None stops it.
enum class DirectorWrapMode { Hold, Loop, None };

// Plays a timeline on the objects that are bound to its tracks. Play builds a graph from the asset; Stop, the end and
// switching it off or closing its screen destroy that. The speed of the graph's root is the timeline's: it may be 0 or negative.
class PlayableDirector : public Component {
  DESCRIBE(PlayableDirector, Component)

 public:
  enum class State { Stopped, Playing, Paused };

  bool playOnAwake = true;
  bool preview = false;  // it plays for an author, outside the running game
  DirectorWrapMode wrap = DirectorWrapMode::None;
  Action<PlayableDirector*> played;
  Action<PlayableDirector*> stopped;  // once for each play; a handler may play again or destroy the director
  Action<> beforeNextRun;             // for mixers: once, to take back what they left when they were stopped

  TimelineAsset* Asset() const { return asset_; }
  void Asset(TimelineAsset* asset);  // stops what plays
  double Duration() const { return asset_ ? asset_->Duration() : 0; }
  // It stays where it was when the director stopped; at the start where it was switched off. What is set counts from the next
  // evaluation on.
  double Time() const;
  void Time(double seconds);
  // For mixers: the time of this evaluation, whatever one of them has set since.
  double EvaluatedTime() const { return evaluated_; }

  State GetState() const { return state_; }
  // From its time on, or from the start once it is at the end. Nothing without an asset, or while it is switched off.
  void Play();
  void Stop();
  // The time stands still and everything stays as the timeline shows it there.
  void Pause();
  void Resume();
  // Shows its time now, playing or not.
  void Evaluate();

  // None while there is no graph.
  PlayableGraph* Graph() const { return graph_; }
  Playable* Root() const { return graph_ ? graph_->RootPlayable() : nullptr; }

  Object* GetGenericBinding(const TrackAsset* track) const;
  void SetGenericBinding(TrackAsset* track, Object* target);  // also while it plays
  void ClearGenericBinding(TrackAsset* track);                // the authored one counts again
  // It will be somebody else's: no director outside moves anything in it any more, and what one has moved goes back.
  static void LetGoOf(const GameObject& object);
  // The object itself where the track drives one, otherwise its component of that class; may be none.
  static Object* TargetIn(GameObject* object, const Type* bindingType);

  // Objects of the scene that clips know by name.
  GameObject* GetReferenceValue(std::string_view name) const;
  void SetReferenceValue(std::string_view name, GameObject* object);

  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kOnlyOnShow; }
  void OnEnable() override;
  void OnDisable() override { Stop(); }
  void OnCopied(const Copies& copies) override;
  void OnDestroyed() override;

 private:
  class TimelinePlayable;
  class Ending;
  struct Named {
    std::string name;
    Ref<GameObject> object;
    void Fields(FieldList& f);
  };
  struct Bound {
    Ref<TrackAsset> track;
    Ref<Object> target;
  };
  void Build();
  void Unbind(const TrackAsset* track);
  void UpdateOutput(const TrackAsset& track);

  Ref<TimelineAsset> asset_;
  std::vector<Named> bindings_, references_;
  std::vector<Bound> rebound_;
  Ref<PlayableGraph> graph_;
  std::vector<Ref<TrackAsset>> outputs_;  // of the graph
  State state_ = State::Stopped;
  double time_ = 0, evaluated_ = 0, duration_ = 0;
  bool stopping_ = false, playAgain_ = false;
};

}  // namespace host
