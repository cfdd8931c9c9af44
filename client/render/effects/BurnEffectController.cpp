/*
 * Runs a ground fire through burning, staying and hiding, and a blast that widens two emitters.
 * Each update of the fire's controller goes to its current state, which turns the time passed into
 * a part from 0 to 1 and applies it. At 1 the state calls back, and the controller starts the next
 * one or rests. The states share one material and one emitter, given to them in Awake, so what an
 * earlier run changed has to be restored before a new one begins.
 */
#include "render/effects/BurnEffectController.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/objects/Copies.h"
#include "host/objects/Transform.h"

using host::Clock;

REGISTER(BurnEffectController);
REGISTER(BlowEffectController);

// Height doesn't count: only the larger of the two ground axes does.
static float SizeOf(const host::Transform& place) { return std::max(place.LocalScale().x, place.LocalScale().z); }

void BurnState::Init(host::Material* material, host::ParticleSystem* emitter, Func<void, BurnState*> ended) {
  burnMat = material;
  particle = emitter;
  act = std::move(ended);
  // Must follow the assignments and precede the first OnUpdate, because the states read their
  // original radius and opacity here.
  OnInited();
}

void BurnState::Start(float seconds) {
  startTime = Clock::RealTime();
  totalTime = seconds;
  OnUpdate(0);
}

float BurnState::GetPastedTime() const { return float(Clock::RealTime() - startTime); }
// Goes by the square root: after a quarter of the time it is 0.5. A total of zero counts as
// finished at once and is never divided by.
float BurnState::GetCurrPercent() const { return GetPastedTime() >= totalTime ? 1 : std::sqrt(GetPastedTime() / totalTime); }

void BurnState::Update() {
  float percent = GetCurrPercent();
  OnUpdate(percent);
  if (percent < 1) return;
  OnEnd();
  // Comes last, since the callback may start another state.
  if (act) act(this);
}

void BurningState::OnInited() { shapeRaidus = particle ? particle->Shape().radius : 0; }

void BurningState::OnUpdate(float percent) {
  static const host::PropertyId burnt = "Vector1_203A856F";
  percent = std::clamp(percent, 0.0f, 1.0f);
  if (particle) particle->Shape().radius = percent * shapeRaidus;
  // The value falls from 0.7 to 0.4, and a second root makes it run ahead of the radius. At 1/16
  // of the time percent is 0.25, so the radius is a quarter of its full size, but the ground is
  // already halfway, at 0.55.
  if (burnMat) burnMat->SetFloat(burnt, std::lerp(MIN_BURNED_GROUND_PERCENT, MAX_BUNRED_GROUND_PERCENT, std::sqrt(percent)));
}

// The material needs nothing back, as Start writes its first value anew.
void BurningState::Restore(host::Material*, host::ParticleSystem* emitter) const {
  if (particle && emitter) emitter->Shape().radius = shapeRaidus;
}

void HideState::OnInited() { originOpacity = burnMat ? burnMat->GetFloat("Opacity") : 0; }

void HideState::Restore(host::Material* material, host::ParticleSystem*) const {
  if (burnMat && material) material->SetFloat("Opacity", originOpacity);
}

void HideState::OnUpdate(float percent) {
  static const host::PropertyId opacity = "Opacity";
  if (burnMat) burnMat->SetFloat(opacity, (1 - percent) * originOpacity);
}

void BurnEffectController::Awake() {
  host::Material* material = burnedGroundRender && burnedGroundRender->SharedMaterial() ? burnedGroundRender->Material() : nullptr;
  if (!material || !fireParticle) VlkGame::D::Error("[BurnEffectController] {0} lacks its ground or its fire", Name());
  for (BurnState* state : std::initializer_list<BurnState*>{&_burningState, &_stayState, &_hideState})
    state->Init(material, fireParticle, {this, &BurnEffectController::OnStateEnd});
}

void BurnEffectController::OnEnable() {
  // Must come before the start: a finished run has left the opacity at 0, and the new burn would
  // not show.
  _burningState.Recovery();
  _stayState.Recovery();
  _hideState.Recovery();
  // Four seconds for each unit of size, so a scale of 2 burns for 8.
  SwitchState(&_burningState, 4 * SizeOf(*transform()));
}

void BurnEffectController::Update() {
  if (currState) currState->Update();
}

// The copy burns from the start.
void BurnEffectController::OnCopied(const host::Copies& copies) {
  const host::Renderer* ground = copies.Of(burnedGroundRender.get());
  for (const BurnState* state : std::initializer_list<const BurnState*>{&_burningState, &_hideState})
    state->Restore(ground ? ground->SharedMaterial() : nullptr, copies.Of(fireParticle.get()));
}

void BurnEffectController::SwitchState(BurnState* state, float seconds) {
  currState = state;
  if (state) state->Start(seconds);
}

void BurnEffectController::OnStateEnd(BurnState* state) {
  if (state == &_burningState) SwitchState(&_stayState, STAY_TIME);
  else SwitchState(state == &_stayState ? &_hideState : nullptr, HIDE_TIME);
}

void BlowEffectController::OnEnable() {
  // Read before the scale is set to 1, or the end radius would be 8 for every size. A scale of 3
  // gives 24.
  maxScale = 8 * SizeOf(*transform());
  transform()->LocalScale(host::Vec3(1));
  startTime = Clock::RealTime();
  // Sets the small radius at once, so that the last blast's full one isn't shown first.
  Update();
}

void BlowEffectController::Update() {
  // Two thirds of a second to full width; after one third the radius is half of it.
  constexpr float kSeconds = 1 / 1.5f;
  float radius = maxScale * std::min(float(Clock::RealTime() - startTime) / kSeconds, 1.0f);
  for (host::ParticleSystem* emitter : {smokeParticle, grassParticle})
    if (emitter) emitter->Shape().radius = radius;
}
