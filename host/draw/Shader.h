#pragma once
#include <memory>
#include <string>

#include "host/draw/PropertyBlock.h"
#include "host/objects/Object.h"

namespace host {

class Gpu;
struct ShaderVariant;

// Where a property lies among what each instance brings, in floats after the world matrix.
struct InstanceValue {
  int id;
  uint8_t at, floats;
};

// A program for the graphics processor, in as many variants as there are combinations of its keywords. Its text:
//
//   queue 3000                     place in the order of drawing: 2000 opaque, 3000 transparent
//   keywords _ALPHATEST_ON         each is defined as 1 in the variants that have it
//   tag UniversalForward           passes choose by it. Cameras draw this, LightweightForward and SRPDefaultUnlit (the default)
//   lod 300                        above RenderQuality::maximumShaderLod the fallback draws instead, or nothing
//   fallback Lit
//   _Color 1 1 1 1                 what a new material holds; how it is blended and tested too: _SrcBlend, _DstBlend,
//   _MainTex white                 _SrcBlendAlpha, _DstBlendAlpha, _ZWrite, _ZTest, _Cull, _Stencil... (see RenderState)
//   #vertex
//   #include "lighting"            see the README
//   in vec4 _Color;                a property that may differ between objects drawn in one go: float to vec4, and
//   ...                            20 floats in all
//   #fragment
//   ...
//
// GLSL ES 3.0; the vertex part can read position, normal, tangent, color, uv0 to uv3 (joints, weights) and _World (mat4),
// both parts _ViewProjection, _CameraPosition, _Time (seconds), ToGamma and ToLinear, and write the picture to `pixel`.
// Built in: Lit (also as "lit"), unlit, effect, sprite, skybox, skeleton, ui, text.
class Shader : public Object {
  DESCRIBE(Shader, Object)

 public:
  // None where there is no such shader.
  static Shader* Find(std::string_view name);
  // The text of a shader that is there already is replaced. Throws where it has no such form, or doesn't compile without keywords.
  static Shader* Add(std::string_view name, std::string_view text);

  int RenderQueue() const { return queue_; }
  const PropertyBlock& Defaults() const { return defaults_; }

  // Values and keywords for everything drawn; a material's own values come first. They stay until replaced.
  static PropertyBlock& Globals();
  static Keywords& GlobalKeywords();

  PropertyId Tag() const { return tag_; }

  // For drawing. `features` are the host's own keywords (ShaderFeature). Its program is 0 where nothing is to be drawn.
  ShaderVariant* Variant(Gpu& gpu, const Keywords& keywords, uint32_t features = 0);
  uint32_t Features() const { return features_; }  // those that make a difference to it

  Shader();
  ~Shader() override;

 private:
  void Parse(std::string_view text);
  void Compile(Gpu& gpu, ShaderVariant& variant) const;

  int queue_ = 2000, lod_ = 0;
  PropertyId tag_ = 0;
  std::string fallback_;
  uint32_t features_ = 0;
  PropertyBlock defaults_;
  std::vector<int> keywords_;
  std::vector<InstanceValue> instanceValues_;
  std::string vertex_, fragment_;
  std::vector<std::unique_ptr<ShaderVariant>> variants_;
};

}  // namespace host
