/*
 * Puts a scaffold under a building's node, plays the clip that fits the progress and sets the
 * workers going. ShowBuildingAnimation either wakes the scaffold it already has or starts a load,
 * whose callback places the object, reads its clips and thresholds in OnScaffoldLoaded and then
 * picks the stage. _animationState keeps a second load from starting and stages from changing too
 * early. Hiding only deactivates the scaffold, so the next show under the same parent name needs
 * no load.
 */
#include "worldmap/objects/home/CastleBuildingEffectControl.h"

#include <numeric>

#include "config/CommonParam.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Assets.h"
#include "host/animation/Animation.h"
#include "host/base/Random.h"

namespace SlgGame::CastleLegacy {

using VlkGame::D;
using VlkGame::TimerMod;

// The timer's callback points to this object, so it mustn't outlive it. WorkStep makes a new Func
// at each call, and the removal counts on two of them for the same object and method being equal.
CastleBuildingEffectControl::~CastleBuildingEffectControl() { TimerMod::RemoveTimeaction(WorkStep()); }

void CastleBuildingEffectControl::ShowBuildingAnimation(host::GameObject* parent, const std::string& assetName, float scale, int,
                                                        float progress, const host::Vec3& position, Action<> complete) {
  if (!parent) return;
  wanted_ = true;
  // The name decides and not the object, so a parent with the same name keeps using the present
  // scaffold.
  if (parent->Name() != LASTPARENTNAME) _buildingAnimationGo = nullptr;
  PREFAB_BUILDING_ANIMATION = assetName;
  // A call during a load starts no second one, and its complete isn't called. But wanted_ is
  // already true here, so a hide followed by a show still ends with a visible scaffold.
  if (!_buildingAnimationGo && _animationState == eAnimationState::Loading) return;
  LASTPARENTNAME = parent->Name();

  // Hiding has left _animationState at Show, so the stage can be chosen at once. The position
  // counts only for a fresh load.
  if (_buildingAnimationGo) {
    _buildingAnimationGo->transform()->LocalScale(host::Vec3(scale));
    _buildingAnimationGo->SetActive(true);
    ChangeBuildingAnimation(progress);
    SetWorkersActive(true);
    TimerMod::SetTimeout(WorkStep(), 3, true, false);
    return complete();
  }

  _animationState = eAnimationState::Loading;
  // The control and the parent may both be gone when the load answers, so the callback reaches
  // them only through Refs that it tests first.
  auto loaded = [=, self = Ref(this), parent = Ref(parent)](const std::string& name, host::Object* object) {
    auto* scaffold = dynamic_cast<host::GameObject*>(object);
    if (!scaffold) D::Error("Building model is not find " + name);
    if (!scaffold || !self || !parent) {
      // An object that can't be used goes back to the assets, even one that isn't a GameObject.
      // Without the reset to None, later shows would stop at the check for Loading.
      if (object) Facade::Assets::ReleaseInstanceAsset(name, object);
      if (self) self->_animationState = eAnimationState::None;
      return;
    }
    host::Transform& transform = *scaffold->transform();
    transform.Parent(parent->transform(), false);
    transform.LocalEulerAngles(host::Vec3(0));
    transform.Position(position);
    transform.LocalScale(host::Vec3(scale));
    // This has to come before the stage is chosen: it sets the state to Show and fills in the
    // thresholds and clip names.
    self->OnScaffoldLoaded(*scaffold);
    self->ChangeBuildingAnimation(progress);
    // Hiding after the stage was chosen also clears its played flag, so the next show starts that
    // clip again.
    if (!self->wanted_) self->HideBuildingAnimation();  // as it was while it loaded
    complete();
  };
  // For a name that no bundle has, nothing would call back.
  if (!Facade::Assets::HasAsset(assetName)) return loaded(assetName, nullptr);
  Facade::Assets::GetInstanceAsset(assetName, loaded, Facade::Assets::Priority::HighPrior);
}

void CastleBuildingEffectControl::OnScaffoldLoaded(host::GameObject& scaffold) {
  _buildingAnimationGo = &scaffold;
  if ((_animation = scaffold.GetComponent<host::Animation>())) {
    auto states = _animation->States();
    // Clips are taken by their order in the prefab. With only two of them, the third name stays as
    // it was.
    for (size_t i = 0; i < std::min(states.size(), ANIMATIONNAME.size()); ++i) ANIMATIONNAME[i] = states[i].name;
    _animation->PlayAutomatically(false);
  }
  _animationState = eAnimationState::Show;
  // A new scaffold hasn't played anything, whatever the last one did.
  _bPlayedAnimation = {};

  const auto& thresholds = CommonParam<std::vector<float>>::GetValue("BuildingAnimation");
  // Exactly three thresholds are accepted. Otherwise the former ones stay, which are zeros at
  // first, and then only a progress of 0 or less finds a stage.
  if (thresholds.size() == _fProgeressValue.size()) std::ranges::copy(thresholds, _fProgeressValue.begin());
  else D::Error("TableCommon_GameParams line 43 is error");

  for (size_t i = 0; i < _workerParentGo.size(); ++i)
    if (host::Transform* slot = scaffold.transform()->Find(Format("Farmer{0}", i))) _workerParentGo[i] = slot->gameObject();
}

// The stage is the first whose threshold isn't below the progress. With 0.3, 0.6 and 1, a progress
// of 0.5 gives stage 1, 0.9 gives stage 2, and 1.2 gives none. NaN fails each comparison and so
// finds none either.
void CastleBuildingEffectControl::ChangeBuildingAnimation(float progress) {
  if (_animationState != eAnimationState::Show) return;
  size_t stage = 0;
  while (stage < _fProgeressValue.size() && !(progress <= _fProgeressValue[stage])) ++stage;
  // The exchange marks the stage and tells whether it was marked before, so repeated calls with
  // nearby progress don't restart the clip.
  if (stage == _fProgeressValue.size() || std::exchange(_bPlayedAnimation[stage], true)) return;
  if (_animation) _animation->Play(ANIMATIONNAME[stage]);
}

void CastleBuildingEffectControl::HideBuildingAnimation() {
  // A load under way isn't stopped; its callback reads this flag and hides the scaffold on
  // arrival.
  wanted_ = false;
  SetVisible(false);
  _bPlayedAnimation = {};
  SetWorkersActive(false);
  TimerMod::RemoveTimeaction(WorkStep());
}

void CastleBuildingEffectControl::SetVisible(bool visible) {
  if (_buildingAnimationGo) _buildingAnimationGo->SetActive(visible);
}

void CastleBuildingEffectControl::SetWorkersActive(bool active) {
  for (const auto& worker : _workerModelList)
    if (worker) worker->SetActive(active);
}

void CastleBuildingEffectControl::Destroy() {
  for (const auto& worker : _workerModelList)
    if (worker) worker->Destroy();
  for (const auto& effect : _workerEffectList)
    if (effect) effect->Destroy();
}

std::vector<int32_t> CastleBuildingEffectControl::GetRandomWorkerArray(int workerCount) const {
  std::vector<int32_t> slots(kWorkerSlots);
  std::iota(slots.begin(), slots.end(), 0);
  int count = std::clamp(workerCount, 0, kWorkerSlots);
  // This is a shuffle that stops after count steps: step i swaps in one of the slots from i on, so
  // no slot comes twice. A count of 3 leaves three distinct slots, 12 is cut to all 8, and a
  // negative one gives an empty list.
  for (int i = 0; i < count; ++i) std::swap(slots[size_t(i)], slots[size_t(host::Random::Range(i, kWorkerSlots))]);
  slots.resize(size_t(count));
  return slots;
}

void CastleBuildingEffectControl::RandomPlayWorkerAnimation(AnimObjectRes* worker, GameObjectRes* effect) {
  static constexpr const char* kClips[] = {"gongzuo01", "gongzuo02", "gongzuo03"};
  static constexpr const char* kEffects[] = {"Z_rz_js_nongmin_scene_work01.prefab", "Z_rz_js_nongmin_scene_work02.prefab",
                                             "Z_rz_js_nongmin_scene_work03.prefab"};
  if (!worker) return;
  _nAnimationIndex = host::Random::Range(0, int(std::size(kClips)));
  worker->CrossFade(kClips[_nAnimationIndex], 0.3f, true);
  if (!effect) return;
  // Clip and effect share the index, so both tables must keep the same order. Name and position
  // are set before the load starts.
  effect->Name(kEffects[_nAnimationIndex]);
  effect->position(worker->position());
  effect->Load();
}

void CastleBuildingEffectControl::PlayWorkerAnimation() {
  // Hidden workers are passed over. A worker without an effect at his index still plays his clip.
  for (size_t i = 0; i < _workerModelList.size(); ++i)
    if (AnimObjectRes* worker = _workerModelList[i].get(); worker && worker->Active())
      RandomPlayWorkerAnimation(worker, i < _workerEffectList.size() ? _workerEffectList[i].get() : nullptr);
}

}  // namespace SlgGame::CastleLegacy
