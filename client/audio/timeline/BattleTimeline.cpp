/*
 * Runs a timeline with two units of a battle in the roles that its groups are named for. Init
 * sorts tracks and outputs by role, SetBattleInfo records where the units stand, moves them and
 * binds the roles, Play starts the director, and OnStopped reports the end and puts the units
 * back. Skills may share a unit, so they sit in one list, and each battle gets a rising order
 * number by which an ending skill hands the recorded place to the next. plays_ numbers beginnings
 * and ends, which exposes outdated callbacks.
 */
#include "audio/timeline/BattleTimeline.h"

#include <strings.h>

#include "audio/timeline/tracks/BattleTracks.h"
#include "audio/timeline/tracks/TransformBindingTrack.h"
#include "engine/core/D.h"
#include "host/animation/Animator.h"
#include "host/base/MainThread.h"
#include "scene/entities/VlkEntityGameObject.h"

using host::GameObject;
using host::PlayableBinding;
using host::TrackAsset;
using Velkin::Entities::EquipAttachComponent;
using Velkin::Entities::VlkEntityGameObject;

namespace SlgGame {
namespace {

// An empty span for a missing timeline spares the callers' loops a check.
std::span<const std::unique_ptr<TrackAsset>> RootsOf(const host::TimelineAsset* timeline) {
  return timeline ? timeline->RootTracks() : std::span<const std::unique_ptr<TrackAsset>>();
}

// Calls `leaf` for a track without children and `child` for the children of any other, each with the name to begin with.
template <class Leaf, class Child>
void Walk(TrackAsset& track, const std::string& head, const Leaf& leaf, const Child& child) {
  // Head "Hero" and track "Arm" give "Hero_Arm"; a root has an empty head and keeps its plain
  // name.
  std::string name = head.empty() ? track.Name() : head + "_" + track.Name();
  if (track.children.empty()) leaf(name, track);
  for (const auto& below : track.children) {
    if (strcasecmp(track.Name().c_str(), "effect") == 0 && below->Name() == "Animation Track") continue;
    child(name, *below);
    // Only the track's own name is passed down, so a name reaches back three levels at most: below
    // "A", "B" and "C", a track "D" becomes "B_C_D".
    if (below->IsGroup()) Walk(*below, track.Name(), leaf, child);
  }
}

// Allocated and never freed, so that a skill destroyed during the program's exit can still take
// itself off the list.
std::vector<BattleTimeline*>& skills = *new std::vector<BattleTimeline*>;

}  // namespace

BattleTimeline::BattleTimeline() { skills.push_back(this); }

bool BattleTimeline::Init(GameObject* go) {
  if (go) go->SetActive(true);
  if (!TakeDirectorOf(go)) return false;
  // May be null; SetBattleInfo refuses to work then.
  Config = go->GetComponent<GameTimelineConfig>();
  GetTrackAndBindings();
  return true;
}

// Takes the direct children of each root whose name gives a role. It appends without clearing,
// which is why Init runs once.
void BattleTimeline::GetTrackAndBindings() {
  for (const auto& group : RootsOf(TimelineAsset())) {
    EReplaceType role = TimelineUtil::FromeTrackNameType(group->Name());
    if (role == EReplaceType::None) continue;
    for (const auto& track : group->children) {
      _dicTracks[role].emplace_back(track.get());
      for (const PlayableBinding& output : track->Outputs()) _dicBindings[role].push_back(output);
    }
  }
}

BattleTimeline::~BattleTimeline() {
  TimePlayEndAct = nullptr;
  if (away_) Stop();
  // Asked again because Stop may have led through OnStopped, which puts the units back and clears
  // away_.
  if (away_) cacheStateInfo.PutBack();  // nothing played, or the director was let go
  std::erase(skills, this);
}

// Leaves away_ and the recorded places alone, so the destructor can still put the units back
// without a director.
void BattleTimeline::Dispose() {
  director_ = nullptr;
  _dicBindings.clear();
}

// Finds the skill that took this unit soonest after this one: with orders 1, 3 and 5 on the same
// unit, 1 gets 3. Skills whose units are back don't count.
BattleTimeline::States* BattleTimeline::States::Next(const GameObject* unit, Change change) const {
  States* next = nullptr;
  for (BattleTimeline* skill : skills) {
    States& other = skill->cacheStateInfo;
    const bool has = skill->away_ && (other.tarGo.get() == unit || (change == Change::Turned && other.go.get() == unit));
    if (has && other.order > order && (!next || other.order < next->order)) next = &other;
  }
  return next;
}

// The object of a unit that has left may be another's by now.
void BattleTimeline::States::PutBack() const {
  auto turn = [&](GameObject& unit, const host::Quat& rotation) {
    States* next = Next(&unit, Change::Turned);
    // With no later skill the unit really turns back. Otherwise the later one had recorded a
    // rotation that this skill caused, and gets the true one instead.
    if (!next) return unit.transform()->Rotation(rotation);
    if (next->tarGo.get() == &unit) next->tarOriginalRotation = rotation;
    if (next->go.get() == &unit) next->originalRotation = rotation;
  };
  if (tarGo && tarGo.get() == VlkEntityGameObject::Of(target)) {
    // Say this skill moved the foe from 0 to 5 and a later one from 5 to 9. Ending first, this one
    // writes 0 into the other's record, so the foe returns to 0 and not to 5. Position is looked
    // up apart from rotation, since the next skill to turn the unit may not be the next to move
    // it.
    if (States* next = Next(tarGo, Change::Moved)) next->tarOriginalPostition = tarOriginalPostition;
    else tarGo->transform()->Position(tarOriginalPostition);
    turn(*tarGo, tarOriginalRotation);
  }
  if (go && go.get() == VlkEntityGameObject::Of(caster)) turn(*go, originalRotation);
}

void BattleTimeline::SetBattleInfo(IEntity* caster, IEntity* target) {
  if (!director_) return;
  GameObject *casterObject = VlkEntityGameObject::Of(caster), *targetObject = VlkEntityGameObject::Of(target);
  if (!casterObject || !targetObject || !Config)
    return VlkGame::D::Error("[BattleTimeline.SetBattleInfo] {0}: {1}", director_->Name(),
                             !Config        ? "it has no GameTimelineConfig"
                             : casterObject ? "the target has no scene object"
                                            : "the caster has no scene object");
  host::Transform &from = *casterObject->transform(), &to = *targetObject->transform();
  // Has to precede the reading of the transforms below, or the places of the last battle would be
  // recorded as the original ones.
  if (std::exchange(away_, true)) cacheStateInfo.PutBack();
  // One counter for all instances, as Next compares orders between skills.
  static int orders = 0;
  cacheStateInfo = {casterObject, targetObject, caster, target, from.Rotation(), to.Position(), to.Rotation(), ++orders};
  // The caster stays and the target takes the authored distance from it: caster at x = 10,
  // authored at 1 and 4, puts the target at 13.
  to.Position(from.Position() + (Config->TargetPosition - Config->CasterPosition));
  to.Rotation(host::FromEuler(Config->TargetRotation));
  from.Rotation(host::FromEuler(Config->CasterRotation));
  // Where a piece of equipment is missing, the director stays where it was.
  if (BindRoles(*caster)) director_->transform()->Position(from.Position());
}

bool BattleTimeline::BindRoles(IEntity& caster) {
  // What this caster doesn't wear, the last one may have worn.
  for (EReplaceType role : Config->EReplaceTypes) {
    if (role == EReplaceType::Bind) owners_[role] = nullptr;
    // Cleared for all roles before the first is bound, because the early return below would leave
    // the later ones with the last caster's objects.
    for (const PlayableBinding& output : _dicBindings[role]) director_->ClearGenericBinding(output.sourceObject);
  }
  for (EReplaceType role : Config->EReplaceTypes) {
    if (role == EReplaceType::Caster) SetTrackBinding(role, cacheStateInfo.go.get());
    if (role == EReplaceType::Target) SetTrackBinding(role, cacheStateInfo.tarGo.get());
    if (role == EReplaceType::Bind) SetTrackBinding(role, &caster);
    if (role < EReplaceType::Equip_RHand || role > EReplaceType::Equip_Shoulder) continue;
    auto* equipment = caster.GetComponent<EquipAttachComponent>();
    // The slot is the role's distance from Target, so a role two above it asks for slot 2.
    auto* worn =
        equipment ? equipment->GetEquip(EquipAttachComponent::EquipSolt(int32_t(role) - int32_t(EReplaceType::Target))) : nullptr;
    // Roles earlier in the list stay bound.
    if (!worn || !worn->Attach) return false;
    SetTrackBinding(role, VlkEntityGameObject::Of(worn->Attach.get()));
  }
  return true;
}

void BattleTimeline::SetTrackBinding(EReplaceType trackType, GameObject* obj) {
  auto outputs = _dicBindings.find(trackType);
  if (!director_ || !obj || outputs == _dicBindings.end()) return;
  // One object serves outputs of several kinds; TargetIn picks by the type that each output wants.
  for (const PlayableBinding& output : outputs->second)
    director_->SetGenericBinding(output.sourceObject, host::PlayableDirector::TargetIn(obj, output.outputTargetType));
}

void BattleTimeline::SetTrackBinding(EReplaceType trackType, IEntity* obj) {
  if (!director_ || !obj) return;
  // Entities aren't bound through the director: the clips of the role's tracks carry them as
  // Owner.
  owners_[trackType] = obj;
  WriteOwners();
}

void BattleTimeline::WriteOwners() {
  for (const auto& [role, owner] : owners_) {
    const Tracks* tracks = GetTracks(role);
    for (TrackAsset* track : tracks ? *tracks : Tracks()) {
      if (!track) continue;
      for (host::TimelineClip& clip : track->clips) {
        // A null owner is written too, which takes the last caster out of the clips.
        if (auto* binding = dynamic_cast<TimelineExt::TransformBindingClip*>(clip.asset.get())) binding->Template.Owner = owner;
        else if (auto* equip = dynamic_cast<TimelineExt::EquipEventClip*>(clip.asset.get())) equip->Template.Owner = owner;
      }
    }
  }
}

void BattleTimeline::Play(std::string param, Action<const std::string&> playEndAct) {
  if (!director_) return;
  // Callback and listener go before Reset, so that the end of a running play isn't reported as the
  // end of this one.
  TimePlayEndAct = nullptr;
  director_->stopped -= {this, &BattleTimeline::OnStopped};
  Reset();
  if (!director_) return;  // somebody else who listened has destroyed it
  director_->stopped += {this, &BattleTimeline::OnStopped};
  CallBackParam = std::move(param);
  TimePlayEndAct = std::move(playEndAct);
  away_ = true;
  // The battle waits for its end also where there is nothing to play, or where that is hidden. Not at once: the callback may play
  // it again.
  host::MainThread::Post([self = Ref<BattleTimeline>(this), play = ++plays_] {
    // Both a new play and an end raise plays_, so a post from play 1 does nothing once the count
    // is 2.
    if (!self || self->plays_ != play) return;
    host::PlayableDirector* director = self->director_;
    if (director && director->GetState() == host::PlayableDirector::State::Stopped) self->OnStopped(director);
  });
  // Written again right before the start, since another skill on the same timeline may have put
  // its own owners into the clips.
  WriteOwners();
  director_->Play();
}

void BattleTimeline::OnStopped(host::PlayableDirector* director) {
  // Comes off first, so one play ends once, whether the director or the posted check got here.
  director->stopped -= {this, &BattleTimeline::OnStopped};
  // Equipment has no animation of its own that would take over.
  for (const auto& [role, outputs] : _dicBindings)
    for (const PlayableBinding& output : outputs)
      if (auto* animator = dynamic_cast<host::Animator*>(director->GetGenericBinding(output.sourceObject))) animator->Rest();
  // The callback may play again, for other units too, or destroy this: then they are back already.
  Ref<BattleTimeline> self = this;
  // Raising the count also disarms the check that Play posted.
  const int battle = cacheStateInfo.order, play = ++plays_;
  // Passes a copy, because the callback may start another play that overwrites CallBackParam, or
  // destroy this object.
  TimePlayEndAct(std::string(CallBackParam));
  // A changed order means that the callback called SetBattleInfo, which has already put the old
  // units back.
  if (!self || cacheStateInfo.order != battle) return;
  cacheStateInfo.PutBack();
  // If the play was 1, this end is 2; a callback that plays again makes it 3, and away_ has to
  // stay true for that play.
  if (plays_ == play) away_ = false;
}

const BattleTimeline::Tracks* BattleTimeline::GetTracks(EReplaceType type) const {
  auto found = _dicTracks.find(type);
  return found == _dicTracks.end() ? nullptr : &found->second;
}

// Null for a role without tracks and for an index below 0 or past the end.
TrackAsset* BattleTimeline::GetTrack(EReplaceType type, int index) const {
  const Tracks* tracks = GetTracks(type);
  return tracks && index >= 0 && size_t(index) < tracks->size() ? (*tracks)[size_t(index)].get() : nullptr;
}

host::Marker* BattleTimeline::GetMarker(EReplaceType trackType, int index) const {
  const Tracks* tracks = GetTracks(trackType);
  return tracks ? NthMarker(*tracks, index) : nullptr;
}

host::TimelineClip* BattleTimeline::GetClip(EReplaceType trackType, int trackIndex, int index) const {
  TrackAsset* track = GetTrack(trackType, trackIndex);
  return track ? NthClip(*track, index) : nullptr;
}

std::map<std::string, TrackAsset*> BattleTimeline::InEditorGetAllTrack() const {
  std::map<std::string, TrackAsset*> all;
  for (const auto& root : RootsOf(TimelineAsset()))
    Walk(
        *root, "", [&](const std::string& name, TrackAsset& track) { all[name] = &track; },
        [&](const std::string& parent, TrackAsset& track) { all[parent + "_" + track.Name()] = &track; });
  return all;
}

std::map<std::string, PlayableBinding> BattleTimeline::InEditorGetAllPlayableBinding() const {
  std::map<std::string, PlayableBinding> all;
  auto enter = [&](const std::string& name, TrackAsset& track) {
    // An output adds its stream name: "Group_Track" with stream "Main" is listed as
    // "Group_Track_Main".
    for (const PlayableBinding& output : track.Outputs()) all[name + "_" + output.streamName] = output;
  };
  for (const auto& root : RootsOf(TimelineAsset())) Walk(*root, "", enter, enter);
  return all;
}

std::map<std::string, host::Object*> BattleTimeline::InEditorGetAllPlayableBindingObj() const {
  std::map<std::string, host::Object*> all;
  // Without a director there is no timeline either, so the list is empty and director_ isn't
  // touched.
  for (const auto& [name, output] : InEditorGetAllPlayableBinding()) all[name] = director_->GetGenericBinding(output.sourceObject);
  return all;
}

std::vector<std::string> BattleTimeline::InEditorGetAllTargetName() const {
  // Compared without regard to case and with the underscore: "Target_Boss" counts, "Target" alone
  // doesn't. Names are returned as they are written.
  constexpr std::string_view kBeginning = "target_";
  std::vector<std::string> names;
  for (const auto& root : RootsOf(TimelineAsset()))
    if (strncasecmp(root->Name().c_str(), kBeginning.data(), kBeginning.size()) == 0) names.push_back(root->Name());
  return names;
}

}  // namespace SlgGame
