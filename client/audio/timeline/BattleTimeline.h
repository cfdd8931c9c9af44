#pragma once
// Plays a skill's timeline with the units of the battle at hand.
//
//   skill.Init(object);                 once
//   skill.SetBattleInfo(hero, foe);     places them as it was authored, and gives them their roles' tracks
//   skill.Play("cleave", done);         when it stops: done("cleave"), then both are put back
#include <map>

#include "audio/timeline/GameTimelineConfig.h"
#include "scene/entities/IEntity.h"
#include "ui/framework/media/TimelineWrapper.h"

namespace SlgGame {

class BattleTimeline : public VlkGame::TimelineWrapper, public host::Tracked {
 public:
  using IEntity = Velkin::Scenes::IEntity;
  using Tracks = std::vector<Ref<host::TrackAsset>>;
  using Bindings = std::map<EReplaceType, std::vector<host::PlayableBinding>>;
  struct States {
    Ref<host::GameObject> go, tarGo;  // caster, target
    Ref<IEntity> caster, target;      // whose they are
    host::Quat originalRotation{1, 0, 0, 0};
    host::Vec3 tarOriginalPostition{0};
    host::Quat tarOriginalRotation{1, 0, 0, 0};
    int order = 0;  // among all skills that have moved units

    // One that another skill has taken from here since is left to that, which learns where it belongs.
    void PutBack() const;

   private:
    enum class Change { Turned, Moved };  // a caster is only turned
    States* Next(const host::GameObject* unit, Change change) const;
  };

  Velkin::Scenes::EntityPtr Caster, Target;  // for whoever holds it
  Ref<GameTimelineConfig> Config;
  std::string CallBackParam;
  Action<const std::string&> TimePlayEndAct;

  BattleTimeline();
  ~BattleTimeline();  // ends the play, without its callback

  bool Init(host::GameObject* go);
  void Dispose();
  // Puts those of a battle that hasn't ended back first. Units without a scene object are refused. A role whose equipment isn't
  // worn ends the binding there.
  void SetBattleInfo(IEntity* caster, IEntity* target);
  // A play that is still running ends without its callback.
  void Play(std::string param, Action<const std::string&> playEndAct);

  const Bindings& BindingsDic() const { return _dicBindings; }
  host::TimelineAsset* TimelineAsset() const { return director_ ? director_->Asset() : nullptr; }

  // Tracks are counted from 0; clips, and the markers of all of a role's tracks, from 1 in the order of time.
  const Tracks* GetTracks(EReplaceType type) const;
  host::TrackAsset* GetTrack(EReplaceType type, int index) const;
  host::Marker* GetMarker(EReplaceType trackType, int index) const;
  host::TimelineClip* GetClip(EReplaceType trackType, int trackIndex, int index) const;
  double GetTimeByMarker(EReplaceType trackType, int index) const { return TimeOf(GetMarker(trackType, index)); }
  double GetTimeByClip(EReplaceType trackType, int trackIndex, int index) const {
    return TimeOf(GetClip(trackType, trackIndex, index));
  }
  void SetTimeToMarker(EReplaceType trackType, int index) { SetTime(GetTimeByMarker(trackType, index)); }
  void SetTimeToClip(EReplaceType trackType, int trackIndex, int index) { SetTime(GetTimeByClip(trackType, trackIndex, index)); }

  void SetTrackBinding(EReplaceType trackType, host::GameObject* obj);
  void SetTrackBinding(EReplaceType trackType, IEntity* obj);  // counts from the next play on
  // The sources of outputs are tracks, never scene objects. Director() knows what is bound.
  host::GameObject* GetTrackBinding(EReplaceType /*trackType*/) const { return nullptr; }

  // For the authors' tools, by names such as "Group_Track".
  std::map<std::string, host::TrackAsset*> InEditorGetAllTrack() const;
  std::map<std::string, host::PlayableBinding> InEditorGetAllPlayableBinding() const;
  std::map<std::string, host::Object*> InEditorGetAllPlayableBindingObj() const;
  std::vector<std::string> InEditorGetAllTargetName() const;

 private:
  void GetTrackAndBindings();
  bool BindRoles(IEntity& caster);
  void WriteOwners();
  void OnStopped(host::PlayableDirector* director);

  Bindings _dicBindings;
  std::map<EReplaceType, Tracks> _dicTracks;
  std::map<EReplaceType, Ref<IEntity>> owners_;  // the clips that act on them are shared by all who play the same timeline
  States cacheStateInfo;
  bool away_ = false;  // its units aren't back yet, or it plays again
  int plays_ = 0;      // begun and ended
};

}  // namespace SlgGame
