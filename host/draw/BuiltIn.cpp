#include "host/draw/BuiltIn.h"

#include <map>
#include <string>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace host {
namespace {

// Lit by one sun and by what comes from everywhere.
const char kLit[] = R"(queue 2000
keywords _ALPHATEST_ON _ALPHAPREMULTIPLY_ON _EMISSION
_Color 1 1 1 1
_MainTex white
_EmissionColor 0 0 0 1
_Cutoff 0.5
#vertex
in vec4 _Color;
uniform vec4 _MainTex_ST;
out vec3 direction;
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  // Upright on the surface even where the object is scaled unevenly.
  mat3 turn = mat3(cross(_World[1].xyz, _World[2].xyz), cross(_World[2].xyz, _World[0].xyz), cross(_World[0].xyz, _World[1].xyz));
  direction = turn * normal;
  uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = _Color * color;
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 _EmissionColor;
uniform float _Cutoff;
uniform vec3 _SunDirection;
uniform vec3 _SunColor;
uniform vec3 _AmbientColor;
in vec3 direction;
in vec2 uv;
in vec4 tint;
void main() {
  vec4 surface = texture(_MainTex, uv) * tint;
#ifdef _ALPHATEST_ON
  if (surface.a < _Cutoff) discard;
#endif
  float lit = max(dot(normalize(direction), -_SunDirection), 0.0);
  pixel = vec4(surface.rgb * (_AmbientColor + _SunColor * lit), surface.a);
#ifdef _EMISSION
  pixel.rgb += _EmissionColor.rgb;
#endif
#ifdef _ALPHAPREMULTIPLY_ON
  pixel.rgb *= pixel.a;
#endif
}
)";

const char kUnlit[] = R"(queue 2000
keywords _ALPHATEST_ON
_Color 1 1 1 1
_MainTex white
_Cutoff 0.5
#vertex
in vec4 _Color;
uniform vec4 _MainTex_ST;
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = _Color * color;
}
#fragment
uniform sampler2D _MainTex;
uniform float _Cutoff;
in vec2 uv;
in vec4 tint;
void main() {
  pixel = texture(_MainTex, uv) * tint;
#ifdef _ALPHATEST_ON
  if (pixel.a < _Cutoff) discard;
#endif
}
)";

// Its vertices stand in the world already, so that many sprites are one draw.
const char kSprite[] = R"(queue 3000
_Color 1 1 1 1
_MainTex white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Cull 0
#vertex
uniform vec4 _Color;
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * vec4(position, 1.0);
  uv = uv0.xy;
  tint = _Color * color;
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
void main() { pixel = texture(_MainTex, uv) * tint; }
)";

// Fills a target with a texture.
const char kBlit[] = R"(_MainTex white
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
out vec2 uv;
void main() {
  gl_Position = vec4(position, 1.0);
  uv = uv0.xy;
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { pixel = texture(_MainTex, uv); }
)";

// For canvases. _ClipRect is left, bottom, right, top in the mesh's own space.
const char kUi[] = R"(queue 3000
keywords _CLIP_RECT _ALPHATEST_ON
_Color 1 1 1 1
_MainTex white
_ClipRect 0 0 0 0
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_ZTest 8
_Cull 0
#vertex
uniform vec4 _Color;
out vec2 uv;
out vec2 place;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = uv0.xy;
  place = position.xy;
  tint = _Color * color;
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 _ClipRect;
in vec2 uv;
in vec2 place;
in vec4 tint;
void main() {
  pixel = texture(_MainTex, uv) * tint;
#ifdef _CLIP_RECT
  if (any(lessThan(place, _ClipRect.xy)) || any(greaterThan(place, _ClipRect.zw))) discard;
#endif
#ifdef _ALPHATEST_ON
  if (pixel.a < 0.004) discard;
#endif
}
)";

// The same with glyphs, whose texture holds one byte a pixel: how much of it is covered.
std::string TextShader() {
  std::string text = kUi;
  std::string_view from = "pixel = texture(_MainTex, uv) * tint;";
  return text.replace(text.find(from), from.size(), "pixel = vec4(tint.rgb, tint.a * texture(_MainTex, uv).r);");
}

}  // namespace

const char* BuiltInShader(std::string_view name) {
  static const std::string text = TextShader();
  static const std::map<std::string_view, const char*> all{{"lit", kLit},   {"unlit", kUnlit}, {"sprite", kSprite},
                                                           {"blit", kBlit}, {"ui", kUi},       {"text", text.c_str()}};
  auto found = all.find(name);
  return found == all.end() ? nullptr : found->second;
}

namespace {
// Reachable to the very end: programs that never open a window leak nothing.
std::vector<Ref<Object>>& things = *new std::vector<Ref<Object>>;
}  // namespace

void EndWithWindow(Object* thing) {
  if (things.size() == things.capacity()) std::erase_if(things, [](const auto& old) { return !old; });
  things.emplace_back(thing);
}
void EndBuiltIns() {
  for (const auto& thing : things) DestroyNow(thing);
  things.clear();
}

Texture* WhiteTexture(bool cube) {
  static Ref<Texture> textures[2];
  Ref<Texture>& texture = textures[cube];
  if (!texture) {
    texture = new Texture(1, 1, TextureFormat::Rgba8, false, cube);
    texture->Name("white");
    EndWithWindow(texture);
    for (int face = 0; face < (cube ? 6 : 1); ++face) texture->SetPixels(0, 0, 1, 1, std::array{Color32()}, face);
  }
  return texture;
}

Material* BuiltInMaterial(const char* shader) {
  static std::map<std::string_view, Ref<Material>> all;
  Ref<Material>& material = all[shader];
  if (!material) {
    material = new Material(Shader::Find(shader));
    material->Name(shader);
    EndWithWindow(material);
  }
  return material;
}

}  // namespace host
