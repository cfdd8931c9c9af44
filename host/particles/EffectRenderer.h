#pragma once
#include "host/draw/Renderer.h"

namespace host {

// What draws quads that it makes anew for each camera, standing in the world: its material's shader must take them so, as
// "effect" does, which is also what it has without a material. It casts no shadow.
class EffectRenderer : public Renderer {
  DESCRIBE(EffectRenderer, Renderer)

 protected:
  EffectRenderer();
  host::Material& MaterialToDraw() const;
};

}  // namespace host
