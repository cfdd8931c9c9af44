/*
 * Shadows go off once, at construction, while the material is chosen anew on each call, so a
 * missing one falls back at once.
 */
#include "host/particles/EffectRenderer.h"

#include "host/draw/BuiltIn.h"

namespace host {

EffectRenderer::EffectRenderer() { CastShadows(ShadowCastingMode::Off); }

Material& EffectRenderer::MaterialToDraw() const {
  host::Material* material = SharedMaterial();
  return material ? *material : *BuiltInMaterial("effect");
}

}  // namespace host
