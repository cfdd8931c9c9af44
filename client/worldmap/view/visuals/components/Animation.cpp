/*
 * Collects the animation players of a loaded visual and drives them together by short clip names.
 * Calls made before the load find no players and leave just _curName and _speed behind, which
 * OnLoadRes then applies. OnDestroy resets speed and playback first and forgets the players last,
 * since both resets go through the list.
 */
#include "worldmap/view/visuals/components/Animation.h"

#include "engine/core/D.h"
#include "host/animation/Animation.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

void Animation::OnLoadRes() {
  GameObjectRender* render = RequireRender();
  if (!render || !render->IsLoaded()) return;
  render->CollectActive(_animations);
  if (_prefix.empty()) {
    std::string_view file = render->ResName();
    // Without a separator find_last_of gives npos, and npos + 1 is 0, so nothing is cut:
    // "UI/Castle.prefab" and "Castle.prefab" both end as "Castle".
    file.remove_prefix(file.find_last_of("/\\") + 1);
    _prefix = file.substr(0, file.rfind('.'));
  }
  if (_speed != 1) ApplySpeed(_speed);
  if (!_curName.empty()) PlayAnimation(_curName);
}

void Animation::OnDestroy(bool isReload) {
  // Goes past PlaySpeed so that _speed keeps the wanted value, which a reload applies to the next
  // instance.
  if (_speed != 1) ApplySpeed(1);  // the instance serves others next
  Stop();                          // also what was played while it was hidden
  if (!isReload) _speed = 1;
  _animations.clear();
  _prefix.clear();
  _nameMapping.clear();
}

host::Animation* Animation::First() const { return _animations.empty() ? nullptr : _animations.front().get(); }

const std::string& Animation::ClipName(const std::string& name) {
  // Callers get here only once there is a player, and OnLoadRes works out the prefix before it
  // plays, so no name is stored too early.
  auto [entry, isNew] = _nameMapping.try_emplace(name);
  if (isNew) entry->second = _prefix.empty() || name.find('@') != std::string::npos ? name : _prefix + "@" + name;
  return entry->second;
}

void Animation::PlayAnimation(const std::string& name) {
  float length;
  PlayAnimation(name, length);
}

void Animation::PlayAnimation(const std::string& name, float& length) {
  _curName = name;
  length = 0;
  for (host::Animation* player : _animations) {
    const host::Animation::State* state = player ? player->FindState(ClipName(name)) : nullptr;
    if (!state) continue;
    // Players may hold the clip in different lengths; the longest is answered, and 0 if none has
    // it.
    length = std::max(length, state->Length());
    player->Play(state->name);
  }
}

void Animation::CrossFade(const std::string& name, float fadeTime) {
  // Unlike PlayAnimation, this doesn't keep the name for a later load when there are no players.
  if (_animations.empty()) return VlkGame::D::Error(Owner()->Name + " doesn't have Animation component");
  _curName = name;
  for (host::Animation* player : _animations)
    if (player && player->FindState(ClipName(name))) player->CrossFade(ClipName(name), fadeTime);
}

bool Animation::IsPlaying() const { return First() && First()->IsPlaying(); }
bool Animation::IsPlayingAnimation(const std::string& name) { return First() && First()->IsPlaying(ClipName(name)); }

float Animation::GetAnimationNormalizedTime(const std::string& name) {
  const host::Animation::State* state = First() ? First()->FindState(ClipName(name)) : nullptr;
  return state ? state->NormalizedTime() : 0;
}

void Animation::PlaySpeed(float speed) {
  // Differences up to 0.001 are ignored, which spares the walk over all clip states.
  if (std::abs(speed - _speed) > 0.001f) ApplySpeed(_speed = speed);
}

void Animation::ApplySpeed(float speed) const {
  for (host::Animation* player : _animations) {
    if (!player) continue;
    for (host::Animation::State& state : player->States()) state.speed = speed;
  }
}

void Animation::Stop() {
  _curName.clear();
  for (host::Animation* player : _animations)
    if (player) player->Stop();
}

int Animation::GetAllAnimations(std::vector<std::string>& names) const {
  if (host::Animation* player = First())
    for (const host::Animation::State& state : player->States()) names.push_back(state.name);
  return int(names.size());
}

}  // namespace Velkin::BigSceneFx::View
