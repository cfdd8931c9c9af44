/*
 * Applies size, playback and level of detail to the parts listed in an effect's template. The
 * lists come from the serialized fields and aren't changed here; empty references in them are
 * skipped.
 */
#include "render/effects/EffectInfo.h"

#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/TrailRenderer.h"

REGISTER(EffectInfo);

void EffectInfo::SetScale(float s) {
  // Returns before scale_ is set, so GetScale goes on telling the last size that was really
  // applied.
  if (!ScaleTransform) return;
  scale_ = s;
  ScaleTransform->LocalScale(Scale * s);
  // A strip has one width for three axes, so the smallest counts: Scale (2, 3, 4) and s 1.5 make
  // 3, and a width of 0.5 becomes 1.5. It starts from the stored widths, so repeated calls don't
  // add up.
  auto widen = [factor = std::min({Scale.x, Scale.y, Scale.z}) * s](const auto& strip) {
    if (!strip.Renderer) return;
    strip.Renderer->StartWidth(strip.StartWidth * factor);
    strip.Renderer->EndWidth(strip.EndWidth * factor);
  };
  std::ranges::for_each(Trails, widen);
  std::ranges::for_each(Lines, widen);
}

void EffectInfo::Play() {
  for (const Particle& particle : Particles)
    if (particle.ParticleSystem) particle.ParticleSystem->Play(false);
}

void EffectInfo::Stop() {
  for (const Trail& trail : Trails)
    if (trail.Renderer) trail.Renderer->Clear();
}

void EffectInfo::SetLod(int n) {
  if (std::exchange(mLod, n) != n) ApplyLod();
}

void EffectInfo::ApplyLod() {
  // With 3 levels and mLod 1, children of Lod 0 and 1 show and those of 2 don't. The 64 bits keep
  // an extreme mLod from overflowing the subtraction.
  for (const ChildConfig& child : ChildrenConfig)
    if (child.Renderer) child.Renderer->Enabled(child.Lod < int64_t(LodLevelCount) - mLod);
}

void EffectInfo::Particle::Fields(host::FieldList& f) { f("ParticleSystem", ParticleSystem); }
void EffectInfo::Trail::Fields(host::FieldList& f) {
  f("Renderer", Renderer);
  f("StartWidth", StartWidth);
  f("EndWidth", EndWidth);
}
void EffectInfo::Line::Fields(host::FieldList& f) {
  f("Renderer", Renderer);
  f("StartWidth", StartWidth);
  f("EndWidth", EndWidth);
}

void EffectInfo::ChildConfig::Fields(host::FieldList& f) {
  f("GameObect", GameObect);
  f("Renderer", Renderer);
  f("Lod", Lod);
  f("StopDelay", StopDelay);
}

void EffectInfo::Fields(host::FieldList& f) {
  f("Duration", Duration);
  f("Loop", Loop);
  f("ScaleTransform", ScaleTransform);
  f("Particles", Particles);
  f("Trails", Trails);
  f("Lines", Lines);
  f("ChildrenConfig", ChildrenConfig);
  f("LodLevelCount", LodLevelCount);
  f("Scale", Scale);
}
