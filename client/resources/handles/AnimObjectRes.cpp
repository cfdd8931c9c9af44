/*
 * Plays clips by name on the animations of a model's instance. PlayAnimation, CrossFade and
 * PlayAutoAnimation note the clip first and then go through _animations, which holds nothing
 * before the first load. OnLoadRes fills that list from the new instance and plays what was noted;
 * CrossFadeQueued keeps its clips in a list of its own until then. DestroyImpl gives a borrowed
 * instance its own automatic clips back before the base class lets go of it.
 */
#include "resources/handles/AnimObjectRes.h"

#include "host/animation/Animation.h"
#include "host/base/Strings.h"
#include "resources/handles/AnimationClipEx.h"
#include "util/CommonUtil.h"

namespace SlgGame {

using host::Animation, host::AnimationClip;

namespace {

// The animation's state whose clip bears the short name, under whatever model; none where there is none.
const Animation::State* FindShort(const Animation& animation, const std::string& clip) {
  auto states = animation.States();
  // The "@" pins the start of the short name: "idle" finds "Knight@idle" but not
  // "Knight@walkidle". The first match wins.
  auto found = std::ranges::find_if(states, [&](auto& state) { return state.name.find("@" + clip) != std::string::npos; });
  return found == states.end() ? nullptr : &*found;
}

// False where the model has no AnimationClipEx; the callers then try the next animation.
bool AddMoreClips(Animation& animation) {
  auto* more = animation.GetComponent<AnimationClipEx>();
  if (!more) return false;
  animation.AddClip(more->ani1, more->ani1Name);
  animation.AddClip(more->ani2, more->ani2Name);
  animation.AddClip(more->ani3, more->ani3Name);
  return true;
}

}  // namespace

// Without an instance the short name comes back unchanged, so a result from before the load must
// not be kept for later.
std::string AnimObjectRes::GetAnimName(const std::string& name) const { return IsLoaded() ? _animPrefix + "@" + name : name; }

// Takes the exact name alone, without GetAnimClip's second search under other prefixes.
float AnimObjectRes::GetAnimLength(const std::string& clip, bool useClipAsAnimName) const {
  std::string name = useClipAsAnimName ? clip : GetAnimName(clip);
  for (auto& animation : _animations)
    if (AnimationClip* found = animation ? animation->GetClip(name) : nullptr) return found->Length();
  return -1;
}

AnimationClip* AnimObjectRes::GetAnimClip(const std::string& clip, bool useClipAsAnimName) const {
  std::string name = useClipAsAnimName ? clip : GetAnimName(clip);
  for (auto& animation : _animations) {
    if (!animation) continue;
    if (AnimationClip* found = animation->GetClip(name)) return found;
    if (auto* state = FindShort(*animation, clip)) return state->clip;
  }
  return nullptr;
}

void AnimObjectRes::PlayAnimation(const std::string& clip, bool checkClipExist, bool useClipAsAnimName) {
  _curAnimClipName = clip;
  curIsFullName_ = useClipAsAnimName;
  std::string name = useClipAsAnimName ? clip : GetAnimName(clip);
  bool added = false;
  for (auto& animation : _animations) {
    if (!animation) continue;
    AnimationClip* found = animation->GetClip(name);
    if (auto* state = found ? nullptr : FindShort(*animation, clip)) {
      name = state->name;
      found = state->clip;
    }
    if (checkClipExist && !found) continue;
    // Nothing found gets this far only if checkClipExist is false. Once one animation has brought
    // its extra clips, the others are not asked.
    if (!found && !added) added = AddMoreClips(*animation);
    // A clip that is running goes on instead of starting over.
    if (!animation->IsPlaying(name)) animation->Play(name);
  }
}

// The clip is noted as in PlayAnimation, so a later instance starts it at once, without the fade.
void AnimObjectRes::CrossFade(const std::string& clip, float fade, bool checkClipExist, bool useClipAsAnimName) {
  _curAnimClipName = clip;
  curIsFullName_ = useClipAsAnimName;
  std::string name = useClipAsAnimName ? clip : GetAnimName(clip);
  bool added = false;
  for (auto& animation : _animations) {
    if (!animation || (checkClipExist && !animation->GetClip(name))) continue;
    if (!animation->GetClip(name) && !added) added = AddMoreClips(*animation);
    animation->CrossFade(name, fade);
  }
}

void AnimObjectRes::PlayAutoAnimation(const std::string& clip, bool checkClipExist) {
  _curAutoAnimClipName = clip;
  std::string name = GetAnimName(clip);
  for (auto& animation : _animations) {
    if (!animation || (checkClipExist && !animation->GetClip(name))) continue;
    // Noted once for each animation: at a second call Clip() already gives the clip set here, and
    // DestroyImpl would hand that to the next user.
    if (std::ranges::none_of(ownClips_, [&](const OwnClip& own) { return own.animation.Same(animation); }))
      ownClips_.push_back({animation, animation->Clip(), animation->PlayAutomatically()});
    animation->PlayAutomatically(true);
    animation->Clip(animation->GetClip(name));
    animation->Play();
  }
}

void AnimObjectRes::CrossFadeQueued(const std::string& clip, float fade, bool checkClipExist) {
  // The list keeps the name alone; OnLoadRes queues it with a fade of 0.3.
  if (!IsLoaded()) return _crossFadeQueuedList.push_back(clip);
  std::string name = GetAnimName(clip);
  for (auto& animation : _animations)
    if (animation && (!checkClipExist || animation->GetClip(name))) animation->CrossFadeQueued(name, fade);
}

// _curAutoAnimClipName stays, so the next instance still gets its automatic clip.
void AnimObjectRes::StopAnim() {
  for (auto& animation : _animations)
    if (animation) animation->Stop();
  _crossFadeQueuedList.clear();
  _curAnimClipName.clear();
}

void AnimObjectRes::SetLayer(int layer) {
  if (IsLoaded()) CommonUtil::SetLayer(GameObject(), layer, true);
  _targetLayer = layer;
}

void AnimObjectRes::SetLoadedCallBack(Func<void> callBack) {
  loadedCallBack = std::move(callBack);
  if (Func<void> call = loadedCallBack; call && IsLoaded()) call();
}

void AnimObjectRes::OnLoadRes(const std::string& name) {
  Ref<AnimObjectRes> self = this;
  GameObjectRes::OnLoadRes(name);
  // The base class sets the parent and may show the instance; whoever hears of that can delete
  // this object, and then no member may be touched.
  if (!self) return;
  _animations.clear();
  // Without a game object the load has failed: nothing is played and loadedCallBack isn't called.
  if (!GameObject()) return;
  constexpr std::string_view kTemplate = ".prefab";
  // "Tower.prefab" becomes "Tower", so GetAnimName("fire") gives "Tower@fire". The prefix must be
  // there before the clips are played below.
  _animPrefix = Name();
  _animPrefix = host::ReplaceAll(_animPrefix, kTemplate, "");
  auto found =
      GameObject()->GetComponentsInChildren<Animation>(!GameObject()->ActiveInHierarchy());  // also of one that shows later
  _animations.assign(found.begin(), found.end());
  if (!_curAnimClipName.empty()) PlayAnimation(std::string(_curAnimClipName), true, curIsFullName_);
  if (!_curAutoAnimClipName.empty()) PlayAutoAnimation(std::string(_curAutoAnimClipName));
  // The list is emptied before the loop, because CrossFadeQueued appends to the member while
  // nothing is loaded.
  for (const std::string& clip : std::exchange(_crossFadeQueuedList, {})) CrossFadeQueued(clip, 0.3f);
  if (_targetLayer) CommonUtil::SetLayer(GameObject(), _targetLayer, true);
  if (Func<void> call = loadedCallBack) call();  // a copy: it may set another
}

void AnimObjectRes::DestroyImpl() {
  for (const auto& animation : _animations)
    if (borrowed_ && animation) animation->Stop();  // one that is hidden would go on for the next user
  for (const OwnClip& own : std::exchange(ownClips_, {}))
    if (borrowed_ && own.animation) {
      own.animation->Clip(own.clip);
      own.animation->PlayAutomatically(own.automatic);
    }
  _animations.clear();
  _curAnimClipName.clear();
  _crossFadeQueuedList.clear();
  GameObjectRes::DestroyImpl();
}

}  // namespace SlgGame
