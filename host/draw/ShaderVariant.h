#pragma once
// A shader compiled with one set of keywords. Used by the host's drawing alone.
#include <span>
#include <vector>

#include "host/draw/Gpu.h"
#include "host/draw/Shader.h"

namespace host {

class Material;

// Where shaders find what comes with each instance: three rows of the world matrix, then properties of its own.
constexpr int kWorldLocation = 8, kWorldRows = 3, kMostInstanceVectors = 5;

// Keywords that the host switches for each draw; the lighting text reads most of them.
enum ShaderFeature : uint32_t {
  kSkinned = 1 << 0,
  kShadowCaster = 1 << 1,
  kSunShadows = 1 << 2,
  kSoftShadows = 1 << 3,
  kLinearFog = 1 << 4,
  kExponentialFog = 1 << 5,
  kAmbientGradient = 1 << 6,
  kLamps = 1 << 7,
  kVertexLamps = 1 << 8,
  kLightmap = 1 << 9,
  kLightProbe = 1 << 10,
  kHeightFog = 1 << 11,
  kHiding = 1 << 12,  // _HidePercent is above 0
  kMist = 1 << 13,
  kVertexMist = 1 << 14,  // with kMist
};
constexpr const char* kShaderFeatureNames[] = {
    "_SKINNED",      "_SHADOW_CASTER", "_SUN_SHADOWS", "_SOFT_SHADOWS", "_FOG_LINEAR", "_FOG_EXP", "_AMBIENT_GRADIENT", "_LAMPS",
    "_VERTEX_LAMPS", "_LIGHTMAP",      "_LIGHT_PROBE", "_FOG_HEIGHT",   "_HIDING",     "_MIST",    "_VERTEX_MIST"};

struct ShaderVariant {
  struct Uniform {
    int id;
    GpuUniform gpu;
    uint32_t count;
    std::vector<float> sent;
    bool blank = false;  // nobody had a value for it, so zeros were sent
  };
  struct Sampler {
    int id, unit;
    bool cube;
  };

  uint32_t mask = 0, features = 0;
  int age = 0;
  GpuId program = 0;  // 0: doesn't compile
  // Its shader's, which is not the material's where that has given way to its fallback.
  const PropertyBlock* defaults = nullptr;
  bool lit = false;  // it includes the lighting text
  std::vector<Uniform> uniforms;
  std::vector<Sampler> samplers;
  std::vector<InstanceValue> instanced;
  size_t instanceSize = kWorldRows;  // in vectors

  // True when the block changes more than what each instance brings along.
  bool NeedsOwnDraw(const PropertyBlock& block) const;
  // Makes program, values and textures current. The first of `own`, `block`, the material, the globals and the
  // defaults that has a value gives it; `mainTexture` goes before every other _MainTex.
  void Use(Gpu& gpu, const Material& material, const PropertyBlock* block, Texture* mainTexture,
           const PropertyBlock* own = nullptr);
  // Fills in the properties of `count` instances that lie in a row; arrays in the block hold one for each.
  void WriteValues(Vec4* to, size_t count, const PropertyBlock* block, const Material& material) const;
  // For vertices that have no instances of their own.
  void UseInstance(Gpu& gpu, const Mat4& world, const PropertyBlock* block, const Material& material) const;
};

inline void WriteWorld(Vec4* to, const Mat4& world) {
  for (int row = 0; row < kWorldRows; ++row) to[row] = {world[0][row], world[1][row], world[2][row], world[3][row]};
}

RenderState StateOf(const Material& material);

}  // namespace host
