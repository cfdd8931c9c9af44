#pragma once
#include "host/particles/EffectRenderer.h"

namespace host {

class ParticleSystem;

// Draws the particles of the ParticleSystem on its object. Those of one material and sorting order are one draw, after the
// other transparent things of that order.
class ParticleSystemRenderer : public EffectRenderer {
  DESCRIBE(ParticleSystemRenderer, EffectRenderer)

 public:
  enum class Mode { Billboard, Horizontal /* lying flat */, None };
  Mode RenderMode() const { return mode_; }
  void RenderMode(Mode mode) { mode_ = mode; }
  // Shown only inside the sprite masks that count for its sorting order.
  bool VisibleInsideMask() const { return insideMask_; }
  void VisibleInsideMask(bool inside) { insideMask_ = inside; }

  host::Bounds Bounds() const override;
  void Collect(DrawList& list) override;
  void Fields(FieldList& f) override;

 private:
  ParticleSystem* System() const;
  mutable Ref<ParticleSystem> system_;
  Mode mode_ = Mode::Billboard;
  bool insideMask_ = false;
};

}  // namespace host
