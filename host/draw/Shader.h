#pragma once
#include <memory>
#include <string>

#include "host/draw/PropertyBlock.h"
#include "host/objects/Object.h"

namespace host {

class Gpu;
struct ShaderVariant;

// A program for the graphics processor, in as many variants as there are combinations of its keywords. Its text:
//
//   queue 3000                     place in the order of drawing: 2000 opaque, 3000 transparent
//   keywords _ALPHATEST_ON         each is defined as 1 in the variants that have it
//   _Color 1 1 1 1                 what a new material holds; how it is blended and tested too: _SrcBlend, _DstBlend,
//   _MainTex white                 _ZWrite, _ZTest, _Cull, _ColorMask, _Stencil... (see RenderState)
//   #vertex
//   in vec4 _Color;                a property that may differ between objects drawn in one go; at most 4
//   ...
//   #fragment
//   ...
//
// GLSL ES 3.0; the vertex part can read position, normal, tangent, color, uv0 to uv3 and _World (mat4), both parts
// _ViewProjection, _CameraPosition, _Time (seconds), and write the picture to `pixel`.
// Built in: lit, unlit, sprite, ui, text.
class Shader : public Object {
  DESCRIBE(Shader, Object)

 public:
  // None where there is no such shader.
  static Shader* Find(std::string_view name);
  // The text of a shader that is there already is replaced. Throws where the text has no such form.
  static Shader* Add(std::string_view name, std::string_view text);

  int RenderQueue() const { return queue_; }
  const PropertyBlock& Defaults() const { return defaults_; }

  // Values and keywords for everything drawn; a material's own values come first. They stay until replaced.
  static PropertyBlock& Globals();
  static Keywords& GlobalKeywords();

  // For drawing.
  ShaderVariant* Variant(Gpu& gpu, const Keywords& keywords);

  Shader();
  ~Shader() override;

 private:
  void Parse(std::string_view text);

  int queue_ = 2000;
  PropertyBlock defaults_;
  std::vector<int> keywords_;
  std::string vertex_, fragment_;
  std::vector<std::unique_ptr<ShaderVariant>> variants_;
};

}  // namespace host
