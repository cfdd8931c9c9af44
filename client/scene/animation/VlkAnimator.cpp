/*
 * Builds one playable graph on first need and plays the clips in it by name. Initialize gives the
 * playable the Animator's controller, the listed states and the single clip; after that Play and
 * CrossFade look a name up through Choose and turn to the controller when the playable has no such
 * state. Before m_Graph exists, added states only go into m_States; afterwards they go into the
 * playable and m_States is read back from it.
 */
#include "scene/animation/VlkAnimator.h"

#include "host/base/Format.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "scene/base/Services.h"

namespace Velkin::Entities::Animation::Mechanim {

REGISTER(VlkAnimator);

namespace {

void RefuseLegacy(const host::AnimationClip* clip) {
  if (!clip || !clip->legacy) return;
  throw std::invalid_argument(Format(
      "Legacy clip {0} cannot be used in this component. Set .legacy property to false before using this clip", clip->Name()));
}

}  // namespace

void VlkAnimator::EditorState::Fields(host::FieldList& f) {
  f("clip", clip);
  f("name", name);
  f("defaultState", defaultState);
}

void VlkAnimator::Fields(host::FieldList& f) {
  f("playAutomatically", playAutomatically);
  f("animatePhysics", m_AnimatePhysics);
  f("cullingMode", m_CullingMode);
  f("wrapMode", wrapMode);
  f("clip", m_Clip);
  f("states", m_States);
}

void VlkAnimator::StateImpl::wrapMode(host::WrapMode) { host::Console::Write(host::LogType::Error, "Not Implemented"); }

host::Animator* VlkAnimator::animator() {
  if (!m_Animator) m_Animator = gameObject()->GetOrAddComponent<host::Animator>();
  return m_Animator;
}

void VlkAnimator::Initialize() {
  // Play and ApplySpeed at the end come back here through Running and Playable; they return at
  // this check because m_Graph is set before them.
  if (m_Graph) return;
  animatePhysics(m_AnimatePhysics);
  cullingMode(m_CullingMode);
  m_Graph = new host::PlayableGraph;
  m_Playable = m_Graph->Create<SimpleAnimationPlayable>();
  // A graph that is done gets stopped, so whatever starts or changes something later has to go
  // through Kick.
  m_Playable->onDone += {m_Graph, &host::PlayableGraph::Stop};
  EnsureDefaultState();
  m_Playable->AddRunTimeController(animator()->Controller(), BASE_STATE);
  for (const EditorState& state : m_States)
    if (state.clip) m_Playable->AddClip(state.clip, state.name);
  if (m_Clip && !m_Playable->HasClip(m_Clip->Name())) m_Playable->AddClip(m_Clip, m_Clip->Name());
  m_Graph->AddOutput(m_Playable, animator());
  Play();
  ApplySpeed();
}

void VlkAnimator::EnsureDefaultState() {
  if (m_States.empty()) m_States.push_back({.name = "Default", .defaultState = true});
}

void VlkAnimator::OnEnable() {
  Kick();
  if (playAutomatically) {
    Stop();
    Play();
  }
}

void VlkAnimator::Update() {
  if (!m_CurPlayStateName.empty() && animator()->IsInitialized()) Play(std::exchange(m_CurPlayStateName, {}));
  if (std::exchange(IsAnimationDirty, false)) CrossFade(CurCrossfadeAnimation.state, CurCrossfadeAnimation.time);
}

void VlkAnimator::OnDisable() {
  // Stop goes through Playable, which would build a graph just to stop it.
  if (m_Graph) {
    Stop();
    m_Graph->Stop();
  }
}

void VlkAnimator::OnDestroyed() {
  Component::OnDestroyed();
  host::DestroyNow(m_Graph);
}

// False leaves clip() and CurStateName as they were, so a name meant for the controller does not
// change what Play() repeats.
bool VlkAnimator::Choose(const std::string& name) {
  auto state = Playable().GetState(name);
  if (!state) return false;
  Kick();
  clip(state->clip());
  CurStateName = name;
  return true;
}

bool VlkAnimator::Play() {
  Running();
  return CurStateName.empty() || Play(CurStateName);
}

// For a name that is no state's, true means passed on or stored, not found. Until the Animator is
// initialized, a later name replaces the waiting one.
bool VlkAnimator::Play(const std::string& name) {
  if (Choose(name)) return Running().Play(name);
  if (animator()->IsInitialized()) animator()->Play(name, 0);
  else m_CurPlayStateName = name;
  return true;
}

void VlkAnimator::CrossFade(const std::string& name, float fadeLength) {
  CurCrossfadeAnimation.state = name;
  CurCrossfadeAnimation.time = fadeLength;
  if (Choose(name)) m_Playable->Crossfade(name, fadeLength);
  else if (!animator()->CrossFade(name, fadeLength)) Scenes::Base::LogError(Name() + " 没有动作：" + name);
}

bool VlkAnimator::IsPlaying(const std::string& name) {
  // A pending repeat counts as playing: with Run waiting, Run is true and other names are false,
  // whatever the playable does.
  if (IsAnimationDirty && !CurCrossfadeAnimation.state.empty()) return name == CurCrossfadeAnimation.state;
  return Playable().IsPlaying(name);
}

std::optional<VlkAnimator::State> VlkAnimator::GetState(const std::string& name) {
  auto handle = Playable().GetState(name);
  return handle ? std::optional(State(*handle, this)) : std::nullopt;
}

void VlkAnimator::clip(host::AnimationClip* clip) {
  RefuseLegacy(clip);
  m_Clip = clip;
}

void VlkAnimator::AddState(host::AnimationClip* clip, const std::string& name) {
  RefuseLegacy(clip);
  if (m_Graph) {
    Kick();
    if (m_Playable->AddClip(clip, name)) {
      // ApplySpeed reached only the states of its time, so a new one takes the speed here: 0 while
      // paused, else the current one, such as 1.5.
      m_Playable->GetState(name)->speed(paused ? 0 : speed);
      RebuildStates();
    }
  } else {
    EnsureDefaultState();
    m_States.push_back({clip, name});
  }
}

void VlkAnimator::RemoveState(const std::string& name) {
  if (Playable().RemoveClip(name)) RebuildStates();
}

void VlkAnimator::RemoveClip(const host::AnimationClip* clip) {
  if (!clip) throw std::invalid_argument("clip");
  if (Playable().RemoveClip(clip)) RebuildStates();
}

// Needs m_Playable. Every entry comes back with defaultState false, and the clipless one is gone,
// since Initialize never gave it to the playable.
void VlkAnimator::RebuildStates() {
  m_States.clear();
  for (auto states = m_Playable->GetStates(); states.MoveNext();)
    m_States.push_back({states.Current().clip(), states.Current().name()});
}

void VlkAnimator::GetAnimationClips(std::vector<host::AnimationClip*>& list) const {
  for (const EditorState& state : m_States)
    if (state.clip) list.push_back(state.clip);
}

void VlkAnimator::GetAnimationNamesAndClips(std::map<std::string, host::AnimationClip*>& map) const {
  // emplace keeps what the map has, so of two clips with one name the first stays.
  for (const EditorState& state : m_States)
    if (state.clip) map.emplace(state.name, state.clip);
}

void VlkAnimator::Speed(float value) {
  if (std::fabs(value - speed) <= 0.0001f) return;
  speed = value;
  ApplySpeed();
}

void VlkAnimator::ApplySpeed() {
  float now = paused ? 0 : speed;
  animator()->Speed(now);
  // Overwrites speeds that were set on single states through State.
  for (auto states = Playable().GetStates(); states.MoveNext();) states.Current().speed(now);
}

}  // namespace Velkin::Entities::Animation::Mechanim
