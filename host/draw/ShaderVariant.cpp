/*
 * Feeds a compiled shader with the values for a draw, and reads from a material how it blends and
 * tests. Values are looked up in a row of property blocks, of which the first with an entry wins.
 * Use sends uniforms and textures and remembers in `sent` what the program holds, so unchanged
 * uniforms are skipped. WriteValues and UseInstance fill in what comes with each instance, and
 * NeedsOwnDraw tells whether a block touches anything outside that.
 */
#include "host/draw/ShaderVariant.h"

#include <algorithm>
#include <cstring>

#include "host/draw/BuiltIn.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace host {
namespace {

// Keeps the owner beside the entry, because numbers and textures are fetched from the block that
// the entry belongs to. Both stay null when no block has the id.
struct Found {
  const PropertyBlock* owner = nullptr;
  const PropertyBlock::Entry* entry = nullptr;

  Found(std::span<const PropertyBlock* const> places, int id) {
    for (const PropertyBlock* place : places) {
      if (place) entry = place->Find(id);
      if (!entry) continue;
      owner = place;
      return;
    }
  }
  host::Texture* Texture() const { return entry && !entry->floats ? owner->TextureOf(*entry) : nullptr; }
};

// The game calls a surface's main picture by either name.
int OtherName(int id) {
  static const PropertyId main = "_MainTex", base = "_BaseMap";
  return id == main.value ? base.value : id == base.value ? main.value : 0;
}

// Brings `sent` up to date and returns whether it must go to the program. A uniform that had no
// value last time and has none now holds its zeros already.
bool Update(ShaderVariant::Uniform& uniform, const Found& found) {
  size_t floats = uniform.gpu.floats, bytes = uniform.sent.size() * sizeof(float);
  const PropertyBlock::Entry* entry = found.entry;
  const bool wasBlank = uniform.blank;
  uniform.blank = !entry;
  if (wasBlank && !entry) return false;
  // The values can be copied in one piece if both sides have the same step, or if there is one
  // element: a vec3 uniform then takes the first three of four floats.
  if (entry && entry->floats >= floats && entry->count >= uniform.count && (entry->floats == floats || uniform.count == 1)) {
    const float* values = found.owner->Floats(*entry);
    if (!std::memcmp(uniform.sent.data(), values, bytes)) return false;
    std::memcpy(uniform.sent.data(), values, bytes);
    return true;
  }
  // Otherwise gaps become zeros: a single 0.5 for a vec4 uniform is sent as 0.5, 0, 0, 0.
  bool changed = false;
  for (size_t i = 0; i < uniform.count; ++i) {
    for (size_t k = 0; k < floats; ++k) {
      float value = entry && i < entry->count && k < entry->floats ? found.owner->Floats(*entry)[i * entry->floats + k] : 0;
      float& sent = uniform.sent[i * floats + k];
      if (std::memcmp(&sent, &value, sizeof value)) {
        sent = value;
        changed = true;
      }
    }
  }
  return changed;
}

}  // namespace

// Instance properties are attributes and stand in neither list, so a block that holds nothing else
// returns false.
bool ShaderVariant::NeedsOwnDraw(const PropertyBlock& block) const {
  for (const PropertyBlock::Entry& entry : block.Entries()) {
    for (const Uniform& uniform : uniforms)
      if (uniform.id == entry.id) return true;
    for (const Sampler& sampler : samplers)
      if (sampler.id == entry.id || (!entry.floats && sampler.id == OtherName(entry.id))) return true;
  }
  return false;
}

void ShaderVariant::Use(Gpu& gpu, const Material& material, const PropertyBlock* block, Texture* mainTexture,
                        const PropertyBlock* own) {
  const PropertyBlock* const places[] = {own, block, &material, &Shader::Globals(), defaults};
  gpu.UseProgram(program);
  for (Uniform& uniform : uniforms)
    if (Update(uniform, Found(places, uniform.id))) gpu.SetUniform(uniform.gpu, uniform.sent.data(), int(uniform.count));
  for (const Sampler& sampler : samplers) {
    Texture* texture = nullptr;
    if (int other = OtherName(sampler.id)) {
      texture = mainTexture;
      // Both names are tried in one block before the next, so a _BaseMap in `block` goes before
      // the material's _MainTex. Unlike Found, this goes on past an entry whose texture is null.
      for (const PropertyBlock* place : places) {
        if (texture || !place) continue;
        texture = place->GetTexture(sampler.id);
        if (!texture) texture = place->GetTexture(other);
      }
    } else {
      texture = Found(places, sampler.id).Texture();
    }
    if (!texture || texture->IsCube() != sampler.cube) texture = WhiteTexture(sampler.cube);
    // Bound on each call, unlike the uniforms: texture units are shared between programs, so
    // another draw may have changed them.
    gpu.UseTexture(sampler.unit, texture->Ready());
  }
}

void ShaderVariant::WriteValues(Vec4* to, size_t count, const PropertyBlock* block, const Material& material) const {
  const PropertyBlock* const places[] = {block, &material, &Shader::Globals(), defaults};
  for (const InstanceValue& value : instanced) {
    Found found(places, value.id);
    // Leaves the place as it was, so the caller decides what a missing value is; UseInstance
    // starts from zeros.
    if (!found.entry || !found.entry->floats || !found.entry->count) continue;
    const float* from = found.owner->Floats(*found.entry);
    size_t step = found.entry->floats, last = found.entry->count - 1, floats = std::min<size_t>(step, value.floats);
    // `at` counts from behind the world rows: a value at 3 lies at float 12 + 3 = 15 of its
    // instance.
    float* at = &to[kWorldRows].x + value.at;
    // A single value holds for every instance.
    auto copy = [=, stride = instanceSize * 4](size_t bytes) {
      for (size_t i = 0; i < count; ++i) std::memcpy(at + i * stride, from + std::min(i, last) * step, bytes);
    };
    // A size that the compiler knows is one move.
    if (floats == 4) copy(sizeof(Vec4));
    else if (floats == 1) copy(sizeof(float));
    else copy(floats * sizeof(float));
  }
}

void ShaderVariant::UseInstance(Gpu& gpu, const Mat4& world, const PropertyBlock* block, const Material& material) const {
  Vec4 instance[kWorldRows + kMostInstanceVectors] = {};
  WriteWorld(instance, world);
  WriteValues(instance, 1, block, material);
  gpu.UseInstance(kWorldLocation, {instance, instanceSize});
}

RenderState StateOf(const Material& material) {
  RenderState state;
  // A missing entry keeps the field's default. The clamp comes before the cast because a float
  // outside the range of uint8_t has no defined result; nan becomes 0.
  auto read = [&](PropertyId id, uint8_t& field) {
    if (const auto* entry = material.Find(id); entry && entry->floats && entry->count)
      field = uint8_t(std::fmin(std::fmax(*material.Floats(*entry), 0.0f), 255.0f));
  };
  static const struct {
    PropertyId id;
    uint8_t RenderState::* field;
  } bytes[] = {
      {"_SrcBlend", &RenderState::srcBlend},
      {"_DstBlend", &RenderState::dstBlend},
      {"_Cull", &RenderState::cull},
      {"_ZTest", &RenderState::zTest},
      {"_ZWrite", &RenderState::zWrite},
      {"_ColorMask", &RenderState::colorMask},
      {"_Stencil", &RenderState::stencil},
      {"_StencilComp", &RenderState::stencilCompare},
      {"_StencilOp", &RenderState::stencilPass},
      {"_StencilReadMask", &RenderState::stencilReadMask},
      {"_StencilWriteMask", &RenderState::stencilWriteMask},
  };
  for (const auto& byte : bytes) read(byte.id, state.*byte.field);
  static const PropertyId srcAlpha = "_SrcBlendAlpha", dstAlpha = "_DstBlendAlpha";
  // Alpha follows the colour factors unless the material has its own, so this must come after the
  // loop and before the two reads.
  state.srcBlendAlpha = state.srcBlend;
  state.dstBlendAlpha = state.dstBlend;
  read(srcAlpha, state.srcBlendAlpha);
  read(dstAlpha, state.dstBlendAlpha);
  static const PropertyId factor = "_OffsetFactor", units = "_OffsetUnits";
  state.offsetFactor = material.GetFloat(factor);
  state.offsetUnits = material.GetFloat(units);
  return state;
}

}  // namespace host
