/*
 * Writes numbers and texture offsets into materials, each frame or when an owner calls. The
 * components fetch their material once, in Awake or Start, and keep it; without one they run on
 * but write nothing. Mostly they work on a copy, so that other users of the material don't change
 * with them.
 */
#include "render/effects/MaterialAnimators.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/canvas/Graphic.h"
#include "host/draw/Renderer.h"
#include "host/objects/Copies.h"

using host::Clock;
using host::Material;
using VlkGame::D;

REGISTER(MaterialPropAnimator);
REGISTER(AnimatedUVs);
REGISTER(CSPlayDissolveBlend);
REGISTER(InteractEffect);

static Material* OwnMaterial(host::GameObject& object) {
  auto* renderer = object.GetComponent<host::Renderer>();
  // The shared material is checked first, because Material() hands out a copy for this renderer
  // alone.
  if (renderer && renderer->SharedMaterial()) return renderer->Material();
  D::Error("{0} has no material to animate", object.Name());
  return nullptr;
}

void MaterialPropAnimator::Awake() {
  auto* graphic = GetComponent<host::Graphic>();
  if (resMat || !graphic || !graphic->Material()) return;
  given_ = graphic->Material();
  instMat = given_->Clone();
  graphic->Material(instMat);
}

// The clone of its object outlives this one's material.
void MaterialPropAnimator::OnCopied(const host::Copies& copies) {
  // Only a graphic that still shows this one's copy gets the given material back. The copy is
  // destroyed in OnDestroy, and the cloned object would be left with it.
  host::Graphic* graphic = instMat ? copies.Of(GetComponent<host::Graphic>()) : nullptr;
  if (graphic && graphic->Material() == instMat) graphic->Material(given_);
}

void MaterialPropAnimator::Update() { Show(pastedTime + Clock::DeltaTime()); }

void MaterialPropAnimator::Show(float time) {
  // OnDisable comes here with 0, so the next use begins at the start of the curve.
  pastedTime = time;
  if (Material* material = resMat ? resMat : instMat) material->SetFloat(animProp, curve.Evaluate(time));
}

void AnimatedUVs::Start() { material_ = OwnMaterial(*gameObject()); }

void AnimatedUVs::Update() {
  static const host::PropertyId picture = "_MainTex";
  // With the default speeds the offset grows by 0.5 a second in y, which makes 1 after two
  // seconds.
  offset_ += host::Vec2(speedx, speedY) * Clock::DeltaTime();
  if (material_) material_->SetTextureOffset(picture, offset_);
}

void CSPlayDissolveBlend::Start() { effectMat = OwnMaterial(*gameObject()); }

// Also the material starts anew, or a pooled effect would be gone all through its delay.
void CSPlayDissolveBlend::OnEnable() {
  waitTime = 0;
  Show(0);
}

void CSPlayDissolveBlend::Update() {
  waitTime += Clock::DeltaTime();
  // At 1 the writing ends until OnEnable sets the amount to 0 again. With a speed of 0.5 that is
  // two seconds after the delay.
  if (amount < 1 && waitTime > delay) Show(std::clamp(amount + Clock::DeltaTime() * speed, 0.0f, 1.0f));
}

void CSPlayDissolveBlend::Show(float value) {
  static const host::PropertyId dissolved = "_DissolveAmount";
  amount = value;
  if (effectMat) effectMat->SetFloat(dissolved, amount);
}

void InteractEffect::Awake() {
  for (host::GameObject* object : needSetScaleObj)
    if (object && object->GetComponent<host::Renderer>()) m_material.emplace_back(OwnMaterial(*object));
}

void InteractEffect::SetScale(float s) {
  // Refused before the division below. A scale of 2 is written as 0.5.
  if (s == 0) return D::Error("[InteractEffect.SetScale] {0} can't have the scale 0", Name());
  for (Material* material : m_material)
    if (material) material->SetFloat("_Scale", 1 / s);
}
