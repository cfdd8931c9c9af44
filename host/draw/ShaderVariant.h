#pragma once
// A shader compiled with one set of keywords. Used by the host's drawing alone.
#include <vector>

#include "host/draw/Gpu.h"
#include "host/draw/PropertyBlock.h"

namespace host {

class Material;

// Where shaders find what comes with each instance: the world matrix, then properties of its own.
constexpr int kWorldLocation = 8, kInstanceLocation = 12, kMostInstanceValues = 4;

struct ShaderVariant {
  struct Uniform {
    int id;
    GpuUniform gpu;
    uint32_t count;
    std::vector<float> sent;
  };
  struct Sampler {
    int id, unit;
    bool cube;
  };

  uint32_t mask = 0;
  int age = 0;
  GpuId program = 0;  // 0: doesn't compile
  std::vector<Uniform> uniforms;
  std::vector<Sampler> samplers;
  std::vector<int> instanced;  // properties at kInstanceLocation and on

  // True when the block changes more than what each instance brings along.
  bool NeedsOwnDraw(const PropertyBlock& block) const;
  // Makes program, state, values and textures current. `mainTexture` goes before every other _MainTex.
  void Use(Gpu& gpu, const Material& material, const PropertyBlock* block, Texture* mainTexture);
};

RenderState StateOf(const Material& material);

}  // namespace host
