#include <map>
#include <string>

#include "host/draw/shaders/ShaderTexts.h"

namespace host {
namespace {

// The game knows a surface's colour by three names and its picture by two: all colours tint, both placements apply.
// With _BLEND_TERRAIN the picture lies on the ground's rectangle _PosAndSize (x, z, width, depth), as the terrain's does.
const char kLit[] = R"(queue 2000
tag UniversalForward
keywords _ALPHATEST_ON _ALPHAPREMULTIPLY_ON _EMISSION _CHANGECOLOR _REFLECTION _ROLE _ROLE_IN_UI _BLEND_TERRAIN
_BaseColor 1 1 1 1
_Color 1 1 1 1
_Diffuse_Color 1 1 1 1
_ChangeColor 1 1 1 1
_BaseMap white
_MainTex white
_EmissionColor 0 0 0 1
_Cutoff 0.5
_Reflectivity 0.5
_BaseColorIndensity 1
_PosAndSize 0 0 1 1
#vertex
#include "lighting"
in vec4 _BaseColor;
in vec4 _Color;
uniform vec4 _Diffuse_Color;
uniform vec4 _ChangeColor;
uniform vec4 _BaseMap_ST;
uniform vec4 _MainTex_ST;
uniform vec4 _PosAndSize;
uniform float _BaseColorIndensity;
out vec2 uv;
out vec4 tint;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, WorldNormal(normal));
  uv = uv0.xy;
#ifdef _BLEND_TERRAIN
  uv = (at.xz - _PosAndSize.xy) / _PosAndSize.zw;
#endif
  uv = (uv * _BaseMap_ST.xy + _BaseMap_ST.zw) * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = _BaseColor * _Color * _Diffuse_Color * color;
  tint.rgb *= _BaseColorIndensity;
#ifdef _CHANGECOLOR
  tint.rgb *= _ChangeColor.rgb;
#endif
}
#fragment
#include "lighting"
uniform sampler2D _BaseMap;
uniform vec4 _EmissionColor;
uniform float _Cutoff;
uniform float _Reflectivity;
in vec2 uv;
in vec4 tint;
void main() {
  pixel = texture(_BaseMap, uv) * tint;
#ifdef _ALPHATEST_ON
  if (pixel.a < _Cutoff) discard;
#endif
#if defined(_ROLE) || defined(_ROLE_IN_UI)
  pixel.rgb *= RoleLight();
#else
  pixel.rgb *= Light();
#endif
#ifdef _REFLECTION
  pixel.rgb = mix(pixel.rgb, Reflection(normalize(litNormal)), _Reflectivity);
#endif
#ifdef _EMISSION
  pixel.rgb += _EmissionColor.rgb;
#endif
  pixel.rgb = Fogged(pixel.rgb);
#ifdef _ALPHAPREMULTIPLY_ON
  pixel.rgb *= pixel.a;
#endif
}
)";

// Neither light nor fog reach it.
const char kUnlit[] = R"(queue 2000
keywords _ALPHATEST_ON _CHANGECOLOR
_BaseColor 1 1 1 1
_Color 1 1 1 1
_Diffuse_Color 1 1 1 1
_ChangeColor 1 1 1 1
_BaseMap white
_MainTex white
_Cutoff 0.5
#vertex
in vec4 _BaseColor;
in vec4 _Color;
uniform vec4 _Diffuse_Color;
uniform vec4 _ChangeColor;
uniform vec4 _BaseMap_ST;
uniform vec4 _MainTex_ST;
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = (uv0.xy * _BaseMap_ST.xy + _BaseMap_ST.zw) * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = _BaseColor * _Color * _Diffuse_Color * color;
#ifdef _CHANGECOLOR
  tint.rgb *= _ChangeColor.rgb;
#endif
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

// For particles, lines and trails: blended, in the fog, and with a picture that runs along u. Fog fades it out, which
// suits added light too. With _FADE_WITH_HEIGHT it goes as the camera rises. With _CLEAR_IN_STEPS it is a cover whose
// vertices are gone once _ClickStep has reached their uv1.x.
const char kEffect[] = R"(queue 3000
tag UniversalForward
keywords _FADE_WITH_HEIGHT _CLEAR_IN_STEPS
_BaseColor 1 1 1 1
_Color 1 1 1 1
_Diffuse_Color 1 1 1 1
_BaseMap white
_MainTex white
_USpeed 0
_ClickStep 0
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Cull 0
#vertex
#include "fog"
uniform vec4 _BaseColor;
uniform vec4 _Color;
uniform vec4 _Diffuse_Color;
uniform vec4 _BaseMap_ST;
uniform vec4 _MainTex_ST;
uniform float _USpeed;
uniform float _FadeFactor;
uniform float _ClickStep;
out vec2 uv;
out vec4 tint;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassFog(at.xyz);
  uv = (uv0.xy * _BaseMap_ST.xy + _BaseMap_ST.zw) * _MainTex_ST.xy + _MainTex_ST.zw;
  uv.x += fract(_USpeed * _Time);
  tint = _BaseColor * _Color * _Diffuse_Color * color;
#ifdef _FADE_WITH_HEIGHT
  tint.a *= _FadeFactor;
#endif
#ifdef _CLEAR_IN_STEPS
  tint.a *= clamp(uv1.x - _ClickStep, 0.0, 1.0);
#endif
}
#fragment
#include "fog"
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
void main() {
  pixel = texture(_MainTex, uv) * tint;
  pixel.a *= 1.0 - FogAmount();
}
)";

// Drawn on a rectangle that fills the picture, behind everything. With the keyword, a cube is laid over the colours.
const char kSkybox[] = R"(keywords _CUBE
_SkyColor 0.35 0.55 0.9 1
_HorizonColor 0.75 0.85 0.95 1
_GroundColor 0.4 0.4 0.4 1
_Exposure 1
_Tex white
_ZWrite 0
_Cull 0
#vertex
uniform mat4 _PictureToWorld;
out vec3 along;
void main() {
  gl_Position = vec4(position.xy, 0.999999, 1.0);
  along = mat3(_PictureToWorld) * vec3(position.xy, 1.0);
}
#fragment
uniform vec3 _SkyColor;
uniform vec3 _HorizonColor;
uniform vec3 _GroundColor;
uniform float _Exposure;
uniform samplerCube _Tex;
in vec3 along;
void main() {
  float up = normalize(along).y, flatness = 1.0 - abs(up);
  flatness *= flatness;
  pixel = vec4(mix(up > 0.0 ? _SkyColor : _GroundColor, _HorizonColor, flatness * flatness) * _Exposure, 1.0);
#ifdef _CUBE
  pixel.rgb *= texture(_Tex, along).rgb;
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

// The same, painted over by _FillPhase and cut to _Mask: left, bottom, right, top in the world.
const char kSkeleton[] = R"(queue 3000
_MainTex white
_FillColor 1 1 1 1
_FillPhase 0
_Mask 0 0 0 0
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Cull 0
#vertex
out vec2 uv;
out vec2 place;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * vec4(position, 1.0);
  uv = uv0.xy, place = position.xy, tint = color;
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 _FillColor;
uniform float _FillPhase;
uniform vec4 _Mask;
in vec2 uv;
in vec2 place;
in vec4 tint;
void main() {
  if (_Mask != vec4(0.0) && place != clamp(place, _Mask.xy, _Mask.zw)) discard;
  pixel = texture(_MainTex, uv) * tint;
  pixel.rgb = mix(pixel.rgb, _FillColor.rgb, _FillPhase * _FillColor.a);
}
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
std::string UiShaderWith(std::string_view pixel) {
  std::string text = kUi;
  std::string_view from = "pixel = texture(_MainTex, uv) * tint;";
  return text.replace(text.find(from), from.size(), pixel);
}

// The same, covered from below by a colour as far as a progress says. Where a base height is given, the image is one piece
// of a taller whole. The values come from the material, or with the vertices as ColorMaskMeshModify writes them.
std::string ColorMaskShader(bool byVertex) {
  std::string text = UiShaderWith(R"(pixel = texture(_MainTex, uv) * tint;
  pixel.rgb = mix(pixel.rgb, cover.rgb, covered > 0.0 ? cover.a : 0.0);)");
  auto before = [&](std::string_view mark, std::string_view added) { text.insert(text.find(mark), added); };
  if (!byVertex) {
    before("#vertex", "_MaskColor 1 1 1 1\n_Progress 0\n_BaseSizeY 0\n_SelfY 0\n_SelfSizeY 0\n");
    for (const char* name : {"vec4 _MaskColor", "float _Progress", "float _BaseSizeY", "float _SelfY", "float _SelfSizeY"})
      before("out vec2 uv;", std::string("uniform ") + name + ";\n");
  }
  before("out vec2 uv;", "out vec4 cover;\nout float covered;\n");
  before("in vec2 uv;", "in vec4 cover;\nin float covered;\n");
  before("  uv = uv0.xy;", byVertex ? "  cover = tangent;\n  vec4 mask = vec4(uv1.x, uv2.y, uv3.x, uv2.x);\n"
                                    : "  cover = _MaskColor;\n  vec4 mask = vec4(_Progress, _BaseSizeY, _SelfY, _SelfSizeY);\n");
  before("  uv = uv0.xy;", "  covered = mask.x - (mask.y > 0.0 ? (mask.z + uv1.y * mask.w) / mask.y : uv1.y);\n");
  return text;
}

}  // namespace

const char* BuiltInShader(std::string_view name) {
  static const std::string text = UiShaderWith("pixel = vec4(tint.rgb, tint.a * texture(_MainTex, uv).r);");
  static const std::string gray =
      UiShaderWith("pixel = texture(_MainTex, uv) * tint; pixel.rgb = vec3(dot(pixel.rgb, vec3(0.299, 0.587, 0.114)));");
  static const std::string mask = ColorMaskShader(false), maskByVertex = ColorMaskShader(true);
  static const std::map<std::string_view, const char*> all{{"Lit", kLit},
                                                           {"unlit", kUnlit},
                                                           {"effect", kEffect},
                                                           {"skybox", kSkybox},
                                                           {"sprite", kSprite},
                                                           {"blit", kBlit},
                                                           {"skeleton", kSkeleton},
                                                           {"ui", kUi},
                                                           {"text", text.c_str()},
                                                           {"UI/Gray", gray.c_str()},
                                                           {"UI/ColorMask", mask.c_str()},
                                                           {"UI/ColorMaskV", maskByVertex.c_str()}};
  auto found = all.find(name);
  return found == all.end() ? PostShader(name) : found->second;
}

}  // namespace host
