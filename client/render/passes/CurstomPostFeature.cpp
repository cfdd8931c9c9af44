/*
 * Runs up to three full-screen filters in one pass, which is queued while at least one is active.
 * Outside code reaches them in two ways: a controller sets flags on the feature it refers to, and
 * ChangeEffectValue goes through the feature created last. The second controller uses that way to
 * play a curve for one second.
 */
#include "render/passes/CurstomPostFeature.h"

#include "host/base/Clock.h"

namespace RadialBurPost {

REGISTER(CurstomPostFeature);

// Null until a feature has run Create, in which case ChangeEffectValue does nothing.
static Ref<CurstomPostFeature> createdLast;

void CustomPostPass::Run(host::PassContext& context) {
  static const host::PropertyId radius = "_Center_X";
  const HeipingguoduDef& black = feature_.Heipingguodu;
  // The radius has to be in the material before the loop below draws with it.
  if (black.IsActive && black.material) black.material->SetFloat(radius, black.RadiusRange);
  // The order is fixed, with the black one last.
  for (auto* effect : std::initializer_list<const HeibaiDef*>{&feature_.heibai, &feature_.radiaBur, &black})
    if (effect->IsActive) Filter(context, effect->material);
}

HeipingguoduDef* CurstomPostFeature::QHeipingguodu() { return createdLast ? &createdLast->Heipingguodu : nullptr; }

void CurstomPostFeature::ChangeEffectValue(bool isActive, float raiusRange) {
  if (HeipingguoduDef* black = QHeipingguodu()) {
    black->IsActive = isActive;
    black->RadiusRange = raiusRange;
  }
}

void CurstomPostFeature::Create() {
  if (radiaBur.material) radiaBur.material->SetInt("_RadiusIteration", radiaBur.RadiusIteration);
  createdLast = this;
}

void CurstomPostFeature::AddRenderPasses(host::PassQueue& queue, host::Camera&) {
  if (heibai.IsActive || radiaBur.IsActive || Heipingguodu.IsActive) queue.Enqueue(customPass);
}

void CurstomPostFeature::Fields(host::FieldList& f) {
  RenderFeature::Fields(f);
  f("heibai", heibai);
  f("radiaBur", radiaBur);
  f("Heipingguodu", Heipingguodu);
}

}  // namespace RadialBurPost

REGISTER(CurstomPostFeatureController);
REGISTER(CurstomPostFeatureControlleguodu);

Ref<CurstomPostFeatureController> CurstomPostFeatureController::controller;

void CurstomPostFeatureController::ActiveHeiBai(bool active) {
  if (curstomPostFeature) curstomPostFeature->heibai.IsActive = active;
}

void CurstomPostFeatureController::ActiveRadiaBur(bool active) {
  if (curstomPostFeature) curstomPostFeature->radiaBur.IsActive = active;
}

void CurstomPostFeatureController::SetRadiaBur(int radiusIteration) {
  if (curstomPostFeature) curstomPostFeature->radiaBur.RadiusIteration = radiusIteration;
}

void CurstomPostFeatureControlleguodu::Update() {
  time += host::Clock::DeltaTime();
  if (isActive && time <= 1) {
    raiusRang = animationCurve.Evaluate(time);
  } else {
    // Held at 0 while idle, so that the next run starts from the beginning.
    time = 0;
    isActive = false;
  }
  // Sent while idle too, so this overwrites what others set through ChangeEffectValue. After a run
  // the radius keeps its last value.
  RadialBurPost::CurstomPostFeature::ChangeEffectValue(isActive, raiusRang);
}

void CurstomPostFeatureControlleguodu::Fields(host::FieldList& f) {
  f("animationCurve", animationCurve);
  f("raiusRang", raiusRang);
  f("isActive", isActive);
}
