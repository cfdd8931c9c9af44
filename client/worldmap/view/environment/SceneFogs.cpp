/*
 * Feeds game state into scene objects: two fogs write a step into their material, and an adapter
 * shows the child of the player's race. The home fog reads its step at Start and then follows
 * change events, blending in Update, while the story fog copies its Value whenever that changes.
 */
#include "worldmap/view/environment/SceneFogs.h"

#include "facade/BigScene.h"
#include "host/base/Clock.h"
#include "host/draw/MeshRenderer.h"

namespace Velkin::BigSceneFx {
namespace {

host::Material* OwnMaterial(const host::Component& fog) {
  auto* renderer = fog.GetComponent<host::MeshRenderer>();
  return renderer && renderer->SharedMaterial() ? renderer->Material() : nullptr;
}

void SetClickStep(host::Material& material, float step) {
  static const host::PropertyId ClickStepId("_ClickStep");
  material.SetFloat(ClickStepId, step);
}

}  // namespace

REGISTER(CSHomeFog);
REGISTER(CSStoryFog);
REGISTER(CSRaceAdapter);

void CSHomeFog::Start() {
  _fogMaterial = OwnMaterial(*this);
  int32_t step = Facade::Common::GetHomeFogStep ? Facade::Common::GetHomeFogStep() : 0;
  // Without a material or with a negative step the whole object goes, before anything is
  // subscribed.
  if (!_fogMaterial || step < 0) return host::Destroy(gameObject());
  _stepFrom = _stepTo = float(step);
  SetClickStep(*_fogMaterial, _stepTo);
  Facade::Common::OnHomeFogStepChanged += {this, &CSHomeFog::OnHomeFogStepChanged};
}

void CSHomeFog::OnHomeFogStepChanged(int32_t step) {
  // The former target becomes the start: 2 then 4 blends from 2 to 4.
  _stepFrom = std::exchange(_stepTo, float(step));
  _lerpTimer = 0;
}

void CSHomeFog::Update() {
  if (_lerpTimer >= 1 || !_fogMaterial) return;
  _lerpTimer += host::Clock::DeltaTime();
  // The timer serves as the fraction too, so a blend lasts one second; the cap lands it exactly on
  // the target.
  SetClickStep(*_fogMaterial, std::lerp(_stepFrom, _stepTo, std::min(_lerpTimer, 1.0f)));
}

void CSHomeFog::OnDestroy() { Facade::Common::OnHomeFogStepChanged -= {this, &CSHomeFog::OnHomeFogStepChanged}; }

void CSStoryFog::Start() { _fogMaterial = OwnMaterial(*this); }

void CSStoryFog::Update() {
  if (_fogMaterial && Value != std::exchange(_cacheValue, Value)) SetClickStep(*_fogMaterial, Value);
}

void CSRaceAdapter::Awake() {
  for (host::Transform* child : transform()->Children()) _children.push_back(child->gameObject());
}

void CSRaceAdapter::OnEnable() {
  if (!Facade::Common::GetPlayerRace || _children.empty()) return;
  int32_t race = Facade::Common::GetPlayerRace();
  // Races count from 1, so race 2 shows child 1 and race 0 hides them all.
  for (int i = 0; i < std::ssize(_children); ++i)
    if (host::GameObject* child = _children[size_t(i)]) child->SetActive(race == i + 1);
}

}  // namespace Velkin::BigSceneFx
