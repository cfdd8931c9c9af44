/*
 * Plays named states through one mixer, where slot i of m_States feeds input i. Requests only
 * change a state's flags, time, weight and fade; PrepareFrame then starts what is due from the
 * queue, advances the fades, hands the mixer weights scaled to a sum of 1, and reports when
 * nothing is enabled. Queued requests work on copies, which are destroyed when they stop, while
 * ordinary states are rewound and kept. Emptied slots are used again, so a handle remembers the
 * playable it was made for as well as the index.
 */
#include "scene/animation/SimpleAnimationPlayable.h"

#include "host/animation/PlayableGraph.h"
#include "host/base/Format.h"
#include "host/base/Log.h"

using host::WrapMode;

namespace Velkin::Entities::Animation::Mechanim {

namespace {

constexpr float kEndless = std::numeric_limits<float>::infinity();

// The tolerance is relative, so next to 0 only an exact 0 counts as equal.
bool Approximately(float a, float b) { return std::fabs(a - b) <= 1e-6f * std::max(std::fabs(a), std::fabs(b)); }

void Complain(const char* complaint, const std::string& name) {
  host::Console::Write(host::LogType::Error, Format(complaint, name));
}

}  // namespace

SimpleAnimationPlayable::StateHandle::StateHandle(SimpleAnimationPlayable* parent, int index)
    : m_Parent(parent), m_Index(index), m_Target(parent->m_States.at(size_t(index)).playable) {}

// A state's playable ends with it.
bool SimpleAnimationPlayable::StateHandle::IsValid() const { return m_Parent && m_Target; }

SimpleAnimationPlayable::StateInfo& SimpleAnimationPlayable::StateHandle::Info() const {
  if (!IsValid()) throw std::logic_error("This StateHandle is not valid");
  // This points into m_States, which may move when a state is added, so don't keep it across such
  // a call.
  return m_Parent->m_States[size_t(m_Index)];
}

// The 1 keeps normalizedTime from dividing by 0; for a controller it then equals the seconds.
// Three seconds into a clip of 2 give 1.5.
float SimpleAnimationPlayable::StateHandle::Lap() const { return clip() && clip()->Length() != 0 ? clip()->Length() : 1; }

void SimpleAnimationPlayable::StateHandle::name(const char* name) {
  StateInfo& info = Info();
  // Takes null out before it reaches std::string, which can't be made from it.
  if (!name) throw std::invalid_argument("A null string is not a valid name");
  info.name = name;
}

void SimpleAnimationPlayable::StateHandle::weight(float weight) {
  StateInfo& info = Info();
  if (weight < 0) throw std::invalid_argument("Weights cannot be negative");
  // A fade that is under way goes on from this weight to its old target.
  info.weight = weight;
}

float SimpleAnimationPlayable::StateHandle::length() const {
  if (!clip()) return 0;
  // A clip of 4 seconds at speed 2 lasts 2.
  return speed() == 0 ? kEndless : clip()->Length() / speed();
}

void SimpleAnimationPlayable::StateEnumerator::Check() const {
  if (!owner_ || owner_->m_StatesVersion != version_)
    throw std::logic_error("The collection has been modified, this Enumerator is invalid");
}

bool SimpleAnimationPlayable::StateEnumerator::MoveNext() {
  Check();
  const auto& states = owner_->m_States;
  // Starts from -1, so the first call lands on slot 0 or the first filled one after it.
  while (++index_ < std::ssize(states))
    if (states[size_t(index_)].playable) return true;
  return false;
}

SimpleAnimationPlayable::StateHandle SimpleAnimationPlayable::StateEnumerator::Current() const {
  Check();
  if (index_ < 0 || index_ >= std::ssize(owner_->m_States)) throw std::logic_error("Enumerator is invalid");
  return {owner_, index_};
}

void SimpleAnimationPlayable::StateInfo::Time(float seconds) {
  CustomPlayableExtensions::ResetTime(*playable, seconds);
  // Brings the flag in line with the jump: a one-shot clip that had finished can play again after
  // going back to 0.
  playable->Done(seconds >= playable->Duration());
}

void SimpleAnimationPlayable::StateInfo::FadeTo(float target, float seconds) {
  // Weight per second: from 0.25 to 1 in half a second is 1.5. Without a duration the target is
  // reached in the next UpdateStates.
  float speed = seconds > 0 ? std::fabs(weight - target) / seconds : kEndless;
  // Asking again never slows a fade down.
  if (fading && Approximately(targetWeight, target) && speed < fadeSpeed) return;
  targetWeight = target;
  fadeSpeed = speed;
  fading = true;
}

bool SimpleAnimationPlayable::StateInfo::HasEnded() const {
  return playable->IsDone() || (playable->Speed() >= 0 ? playable->Time() >= playable->Duration() : playable->Time() < 0);
}

// Counts real seconds: 1 second into a clip of 3, speed 2 leaves 1 second. Backwards, the way to 0
// counts. Loops, controllers and halted states have no end to wait for.
float SimpleAnimationPlayable::StateInfo::TimeLeft() const {
  auto speed = float(playable->Speed()), time = float(playable->Time());
  if (!clip || wrapMode == WrapMode::Loop || speed == 0) return kEndless;
  return speed > 0 ? (clip->Length() - time) / speed : time / -speed;
}

void SimpleAnimationPlayable::OnPlayableCreate() {
  m_Mixer = Graph()->Create<host::Playable>();
  AddInput(m_Mixer, 1);
}

int SimpleAnimationPlayable::Find(const std::string& name) const {
  // Emptied slots have an empty name, so the playable is tested too. If names are shared, the
  // lowest slot wins.
  auto found = std::ranges::find_if(m_States, [&](const StateInfo& state) { return state.name == name && state.playable; });
  return found == m_States.end() ? -1 : int(found - m_States.begin());
}

int SimpleAnimationPlayable::Need(const std::string& name, const char* complaint) const {
  int index = Find(name);
  if (index < 0) Complain(complaint, name);
  return index;
}

bool SimpleAnimationPlayable::IsFree(const std::string& name) const {
  if (HasClip(name)) Complain("Cannot add state with name {0}, because a state with that name already exists", name);
  return !HasClip(name);
}

int SimpleAnimationPlayable::Add(const std::string& name, host::AnimationClip* clip, host::AnimatorController* controller) {
  // Takes the first empty slot before growing, and grows the mixer with the list so that slot and
  // input stay paired.
  int index = int(std::ranges::find_if(m_States, [](const StateInfo& state) { return !state.playable; }) - m_States.begin());
  if (index == std::ssize(m_States)) {
    m_States.emplace_back();
    m_Mixer->InputCount(index + 1);
  }
  host::Playable* playable = nullptr;
  if (clip) playable = Graph()->Create<host::AnimationClipPlayable>(clip);
  else playable = Graph()->Create<host::AnimatorControllerPlayable>(controller);
  // Gives a one-shot clip an end that Time and HasEnded can compare with.
  if (clip && !clip->IsLooping()) playable->Duration(clip->Length());
  // Stays paused at weight 0 until it is enabled and UpdateStates sets it going.
  playable->Pause();
  m_Mixer->Connect(index, playable);
  m_Mixer->InputWeight(index, 0);
  m_States[size_t(index)] = {.playable = playable,
                             .wrapMode = clip ? clip->wrap : WrapMode::Default,
                             .clip = clip,
                             .controller = controller,
                             .name = name};
  return index;
}

// The slot is emptied, not erased, so the indices of the other states still hold.
void SimpleAnimationPlayable::Remove(int index) { Graph()->DestroyPlayable(std::exchange(m_States[size_t(index)], {}).playable); }

bool SimpleAnimationPlayable::AddClip(host::AnimationClip* clip, const std::string& name) {
  if (!clip) throw std::invalid_argument("clip");
  if (!IsFree(name)) return false;
  Add(name, clip, nullptr);
  UpdateDoneStatus();
  ++m_StatesVersion;
  return true;
}

bool SimpleAnimationPlayable::AddRunTimeController(host::AnimatorController* controller, const std::string& name) {
  return IsFree(name) && Add(name, nullptr, controller) >= 0;
}

bool SimpleAnimationPlayable::RemoveClip(const std::string& name) {
  int index = Need(name, "Cannot remove state with name {0}, because a state with that name doesn't exist");
  if (index < 0) return false;
  // Has to come before Remove, as the copies are recognised by the playable that this slot still
  // holds.
  DropQueuedClones(index);
  ++m_StatesVersion;
  Remove(index);
  return true;
}

bool SimpleAnimationPlayable::RemoveClip(const host::AnimationClip* clip) {
  ++m_StatesVersion;
  int before = GetClipCount();
  for (int i = 0; i < std::ssize(m_States); ++i)
    if (clip && m_States[size_t(i)].clip.get() == clip) Remove(i);
  return GetClipCount() < before;
}

void SimpleAnimationPlayable::Start(int index, float time) {
  if (time != 0) return FadeIn(index, time);
  // The others stop first, which also destroys running copies and drops waiting ones.
  for (int i = 0; i < std::ssize(m_States); ++i)
    if (i != index) StopSlot(i);
  StateInfo& state = m_States[size_t(index)];
  if (!state.playable) return;  // a queued copy, which went with its original
  state.enabled = true;
  state.Time(0);
  state.ForceWeight(1);
}

void SimpleAnimationPlayable::FadeIn(int index, float time) {
  StateInfo& wanted = m_States[size_t(index)];
  // Enabled before the loop, so that the loop raises it while the other enabled states sink. Its
  // time restarts but its weight doesn't, which avoids a jump in the mix.
  wanted.enabled = true;
  wanted.Time(0);
  for (StateInfo& state : m_States)
    if (state.enabled) state.FadeTo(&state == &wanted ? 1 : 0, time);
}

bool SimpleAnimationPlayable::Play(const std::string& name) {
  int index = Need(name, "Cannot play state with name {0} because there is no state with that name");
  if (index >= 0) Start(index, 0);
  return index >= 0;
}

bool SimpleAnimationPlayable::Crossfade(const std::string& name, float time) {
  int index = Need(name, "Cannot crossfade to state with name {0} because there is no state with that name");
  if (index >= 0) Start(index, time);
  return index >= 0;
}

bool SimpleAnimationPlayable::Blend(const std::string& name, float targetWeight, float time) {
  int index = Need(name, "Cannot blend state with name {0} because there is no state with that name");
  if (index < 0) return false;
  StateInfo& state = m_States[size_t(index)];
  state.enabled = true;
  // The other states keep their weights, and the mixer gets the proportions: 0.5 beside a state at
  // 1 comes out as a third.
  time == 0 ? state.ForceWeight(targetWeight) : state.FadeTo(targetWeight, time);
  return true;
}

void SimpleAnimationPlayable::Queue(int index, float time, QueueMode queueMode) {
  // Copied by value, since Add may move the list and leave a reference dangling.
  StateInfo source = m_States[size_t(index)];
  int clone = Add(source.name + "Queued Clone", source.clip, source.controller);
  // Set after Add, which overwrites the whole slot. It marks the state as a copy, so that StopSlot
  // destroys it.
  m_States[size_t(clone)].parent = source.playable;
  m_States[size_t(clone)].playable->Speed(source.playable->Speed());
  if (queueMode == QueueMode::PlayNow) Start(clone, time);
  else m_StateQueue.push_back({{this, clone}, time});
}

bool SimpleAnimationPlayable::CrossfadeQueued(const std::string& name, float time, QueueMode queueMode) {
  int index = Need(name, "Cannot queue crossfade to state with name {0} because there is no state with that name");
  if (index >= 0) Queue(index, time, queueMode);
  return index >= 0;
}

bool SimpleAnimationPlayable::PlayQueued(const std::string& name, QueueMode queueMode) {
  int index = Need(name, "Cannot queue Play to state with name {0} because there is no state with that name");
  if (index >= 0) Queue(index, 0, queueMode);
  return index >= 0;
}

// Entries whose state has gone are passed over.
void SimpleAnimationPlayable::DropQueuedClones(int index) {
  // The entries stay in the queue, so nothing is erased under this loop; a copy that already runs
  // has left the queue and isn't touched.
  for (const QueuedState& queued : m_StateQueue)
    if (queued.state.IsValid() && queued.state.Info().parent.Same(m_States[size_t(index)].playable)) Remove(queued.state.index());
}

void SimpleAnimationPlayable::StopSlot(int index) {
  StateInfo& state = m_States[size_t(index)];
  if (!state.playable) return;
  if (state.IsClone()) return Remove(index);
  state.ForceWeight(0);
  state.enabled = false;
  state.Time(0);
  // Time(0) marks a clip of length 0 as done, so the flag is cleared after it.
  state.playable->Done(false);
  DropQueuedClones(index);
}

bool SimpleAnimationPlayable::Stop(const std::string& name) {
  int index = Need(name, "Cannot stop state with name {0} because there is no state with that name");
  if (index < 0) return false;
  StopSlot(index);
  UpdateDoneStatus();
  return true;
}

bool SimpleAnimationPlayable::StopAll() {
  for (int i = 0; i < std::ssize(m_States); ++i) StopSlot(i);
  // Sets the flag directly, so UpdateDoneStatus finds it set and doesn't raise onDone.
  Done(true);
  return true;
}

void SimpleAnimationPlayable::Rewind(const std::string& name) {
  int index = Need(name, "Cannot Rewind state with name {0} because there is no state with that name");
  if (index >= 0) m_States[size_t(index)].Time(0);
}

void SimpleAnimationPlayable::Rewind() {
  for (StateInfo& state : m_States)
    if (state.playable) state.Time(0);
}

std::optional<SimpleAnimationPlayable::StateHandle> SimpleAnimationPlayable::GetState(const std::string& name) {
  int index = Find(name);
  return index < 0 ? std::nullopt : std::optional(StateHandle(this, index));
}

bool SimpleAnimationPlayable::IsPlaying(const std::string& name) const {
  int index = Find(name);
  if (index < 0) return false;
  const StateInfo& state = m_States[size_t(index)];
  // A running copy counts for its original; one that still waits isn't enabled and doesn't.
  return (state.enabled && !state.playable->IsDone()) ||
         std::ranges::any_of(m_States, [&](const StateInfo& other) { return other.enabled && other.parent.Same(state.playable); });
}

// Goes by the flag alone, so a clip that rests at its end without WrapMode::Once still counts
// here, though not by name.
bool SimpleAnimationPlayable::IsPlaying() const { return std::ranges::any_of(m_States, &StateInfo::enabled); }

int SimpleAnimationPlayable::GetClipCount() const {
  return int(std::ranges::count_if(m_States, [](const StateInfo& state) { return bool(state.playable); }));
}

void SimpleAnimationPlayable::PrepareFrame(const host::FrameData& frame) {
  // Comes first because UpdateStates stops a Once state at its end, and that drops its waiting
  // copies; one that is due must have left the queue by then.
  StartQueued();
  UpdateStates(frame.deltaTime);
  UpdateDoneStatus();
}

void SimpleAnimationPlayable::StartQueued() {
  while (!m_StateQueue.empty()) {
    QueuedState head = m_StateQueue.front();
    // With nothing enabled this stays below any fade time from 0 up, so the head starts at once.
    float longest = -1;
    for (const StateInfo& state : m_States)
      if (state.enabled) longest = std::max(longest, state.TimeLeft());
    // Waits until the fade covers what is left of the longest state: a fade of 0.3 starts with 0.3
    // seconds to go. A head just started counts in the next round, so its follower waits for it.
    if (head.state.IsValid() && head.fadeTime < longest) return;
    m_StateQueue.erase(m_StateQueue.begin());
    if (head.state.IsValid()) FadeIn(head.state.index(), head.fadeTime);
  }
}

void SimpleAnimationPlayable::UpdateStates(float seconds) {
  float sum = 0;
  for (int i = 0; i < std::ssize(m_States); ++i) {
    StateInfo& state = m_States[size_t(i)];
    if (state.fading) {
      // Infinity is kept out of the product, as a frame of 0 seconds would turn it into NaN.
      float left = state.targetWeight - state.weight, step = state.fadeSpeed == kEndless ? kEndless : state.fadeSpeed * seconds;
      // The clamp stops at the target: with 0.1 left and a step of 0.25 the weight moves by 0.1.
      state.weight += std::clamp(left, -step, step);
      if (std::fabs(left) <= step || Approximately(state.weight, state.targetWeight)) {
        state.ForceWeight(state.targetWeight);
        // Faded out means stopped, so a copy is destroyed here and its slot emptied.
        if (state.weight == 0) StopSlot(i);
      }
    }
    if (state.enabled && state.wrapMode == WrapMode::Once && state.HasEnded()) StopSlot(i);
    // Read again, because StopSlot may have just removed the playable.
    if (host::Playable* playable = state.playable) state.enabled ? playable->Play() : playable->Pause();
    sum += state.weight;
  }
  // Needs a second pass, since the sum is known only now. Weights of 1 and 0.5 become two thirds
  // and one third; a sum of 0 silences all inputs.
  for (int i = 0; i < std::ssize(m_States); ++i) m_Mixer->InputWeight(i, sum > 0 ? m_States[size_t(i)].weight / sum : 0);
}

void SimpleAnimationPlayable::UpdateDoneStatus() {
  if (IsDone() || IsPlaying()) return;
  // Set before the handlers run, so a Stop called from one of them doesn't raise onDone again.
  Done(true);
  onDone();
}

void SimpleAnimationPlayable::OnGraphStop() {
  for (StateInfo& state : m_States)
    if (state.playable && state.fadeSpeed == 0 && state.targetWeight == 0) CustomPlayableExtensions::ResetTime(*state.playable, 0);
}

}  // namespace Velkin::Entities::Animation::Mechanim
