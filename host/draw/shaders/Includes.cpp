/*
 * Holds the GLSL text that goes around a shader's own code, and the pieces that a shader can
 * include by name. The heads rename the shader's main to VertexMain or FragmentMain; the tails
 * drop that name and supply the real main, which calls the shader's, so head, shader and tail work
 * in that order alone. Fog and lighting split on VERTEX: PassFog or PassLighting fills the outputs
 * in the vertex half, and the fragment half's functions read them. A shader that skips the Pass
 * call shades with undefined values.
 */
#include <string>

#include "host/draw/shaders/ShaderTexts.h"

namespace host {

// The conversions follow the sRGB curve: a straight line near black, a power above it. mix
// computes both branches for every colour, so the max inside pow is needed even where the line
// wins, as pow of a negative base is undefined. For example 0.002 takes the line to 0.0258, while
// 0.5 takes the power to about 0.735, and ToLinear brings that back to 0.5. Alpha passes
// unchanged.
const char kBothHead[] = R"(precision highp float;
precision highp int;
precision highp sampler2D;
uniform mat4 _ViewProjection;
uniform vec3 _CameraPosition;
uniform float _Time;
vec3 ToGamma(vec3 c) { return mix(12.92 * c, 1.055 * pow(max(c, 0.0), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c)); }
vec3 ToLinear(vec3 c) { return mix(c / 12.92, pow((max(c, 0.0) + 0.055) / 1.055, vec3(2.4)), step(0.04045, c)); }
vec4 ToGamma(vec4 c) { return vec4(ToGamma(c.rgb), c.a); }
vec4 ToLinear(vec4 c) { return vec4(ToLinear(c.rgb), c.a); }
)";

// _World is identity until the main in kVertexTail fills it from the instance rows, so only code
// run from VertexMain may rely on it. WorldNormal multiplies by the cross products of the matrix's
// axes, which needs no inverse but changes the length: scaled by (2, 1, 1), the normal (1, 1, 0)
// becomes (1, 2, 0), so normalize the result. For skinning, the tail rescales the weights to sum
// to 1 after _BonesUsed has masked them: 0.5, 0.3, 0.2 under (1, 1, 0, 0) become 0.625, 0.375, 0.
// A bone takes three rows, so index 63 ends at row 191, the last.
const char kVertexHead[] = R"(#define VERTEX
in vec3 position;
in vec3 normal;
in vec4 tangent;
in vec4 color;
in vec4 uv0;
in vec4 uv1;
in vec4 uv2;
in vec4 uv3;
#define joints uv2
#define weights uv3
in vec4 worldX;
in vec4 worldY;
in vec4 worldZ;
mat4 _World = mat4(1.0);
// Upright on the surface even where the object is scaled unevenly.
vec3 WorldNormal(vec3 n) {
  return mat3(cross(_World[1].xyz, _World[2].xyz), cross(_World[2].xyz, _World[0].xyz), cross(_World[0].xyz, _World[1].xyz)) * n;
}
#define main VertexMain
#line 1
)";

// Around the shader's own main, so that every shader can be skinned and can cast a shadow.
const char kVertexTail[] = R"(#undef main
#ifdef _SKINNED
uniform vec4 _BoneRows[192];
uniform vec4 _BonesUsed;
vec4 BoneRow(ivec4 at, vec4 share) {
  return _BoneRows[at.x] * share.x + _BoneRows[at.y] * share.y + _BoneRows[at.z] * share.z + _BoneRows[at.w] * share.w;
}
#endif
void main() {
  _World = transpose(mat4(worldX, worldY, worldZ, vec4(0.0, 0.0, 0.0, 1.0)));
#ifdef _SKINNED
  vec4 share = uv3 * _BonesUsed;
  share /= max(dot(share, vec4(1.0)), 1e-6);
  ivec4 at = clamp(ivec4(uv2), 0, 63) * 3;
  _World *= transpose(mat4(BoneRow(at, share), BoneRow(at + 1, share), BoneRow(at + 2, share), vec4(0.0, 0.0, 0.0, 1.0)));
#endif
  VertexMain();
#ifdef _SHADOW_CASTER
  // What is nearer to the sun than the map reaches lies flat on its lid.
  gl_Position.z = max(gl_Position.z, -gl_Position.w);
#endif
}
)";

// The shader writes its colour to pixel. The #line makes compile errors count from the shader's
// own first line. With _HIDING, the tail compares a fixed number for each screen pixel with
// _HidePercent: pixel (1, 1) gives fract(1.3247) = 0.3247, so it is dropped at 0.4 and kept at
// 0.3.
const char kFragmentHead[] = "out vec4 pixel;\n#define main FragmentMain\n#line 1\n";

// Opaque things fade by leaving out that share of their pixels, in an even pattern.
const char kFragmentTail[] = R"(#undef main
#ifdef _HIDING
uniform float _HidePercent;
#endif
void main() {
  FragmentMain();
#ifdef _HIDING
  if (fract(dot(floor(gl_FragCoord.xy), vec2(0.7548777, 0.5698403))) < _HidePercent) discard;
#endif
}
)";

namespace {

// _heightFog is the height from which the fog thins out, the height it takes to vanish, and the power of that curve.
// Mist is a fog of its own, which lies where the red of its mask says: the README names its values.
const char kFog[] = R"(#ifdef _MIST
uniform sampler2D _ExponentialFogMask1;
uniform vec4 _MistPlace;
uniform vec4 _MistLayers[2];
uniform vec4 _MistColor;
float MistLayer(vec4 layer, vec3 at) {
  return layer.x * exp(-max(at.y - layer.y, 0.0) / max(layer.z, 1e-4)) * min(distance(at, _CameraPosition), layer.w);
}
float MistAt(vec3 at) {
  float mask = textureLod(_ExponentialFogMask1, clamp((at.xz - _MistPlace.xy) / _MistPlace.zw, 0.0, 1.0), 0.0).r;
  return mask * _MistColor.a * (1.0 - exp(-MistLayer(_MistLayers[0], at) - MistLayer(_MistLayers[1], at)));
}
#endif
#ifdef VERTEX
uniform vec4 _ViewDepth;
out vec2 fogPlace;
#ifdef _MIST
out vec3 mistPlace;
#endif
void PassFog(vec3 at) {
  fogPlace = vec2(dot(_ViewDepth, vec4(at, 1.0)), at.y);
#ifdef _VERTEX_MIST
  mistPlace = vec3(MistAt(at));
#elif defined(_MIST)
  mistPlace = at;
#endif
}
#else
uniform vec3 _FogColor;
uniform vec2 _FogCurve;
uniform vec4 _heightFog;
in vec2 fogPlace;
float FarFog() {
  float amount = 0.0;
#ifdef _FOG_EXP
  amount = 1.0 - exp2(-max(fogPlace.x, 0.0) * (_FogCurve.x + _FogCurve.y * fogPlace.x));
#endif
#ifdef _FOG_LINEAR
  amount = clamp(fogPlace.x * _FogCurve.x + _FogCurve.y, 0.0, 1.0);
#endif
#ifdef _FOG_HEIGHT
  amount *= 1.0 - pow(clamp((fogPlace.y - _heightFog.x) / _heightFog.y, 1e-4, 1.0), _heightFog.z);
#endif
  return amount;
}
#ifdef _MIST
in vec3 mistPlace;
#ifdef _VERTEX_MIST
float Mist() { return mistPlace.x; }
#else
float Mist() { return MistAt(mistPlace); }
#endif
float FogAmount() { return mix(Mist(), 1.0, FarFog()); }
vec3 Fogged(vec3 c) { return mix(mix(c, _MistColor.rgb, Mist()), _FogColor, FarFog()); }
#else
float FogAmount() { return FarFog(); }
vec3 Fogged(vec3 c) { return mix(c, _FogColor, FarFog()); }
#endif
#endif
)";

// A lamp's w is one over its range squared: with w = 0.01 and a distance of 5, reach is 1 - 25 *
// 0.01 = 0.75, squared to 0.56, and beyond 10 it is zero. PassLighting calls PassFog itself, and
// SunShadow needs fogPlace.x to fade shadows with distance even where no fog is on. In Light, a
// lightmap already contains sun, so shadow is subtracted but stops at _SubtractiveShadowColor and
// never brightens: baked 0.8 less a fully shadowed sun of 0.5 gives 0.3, raised to a floor of 0.4.
// _LampCount must not exceed the 8 array places.
const char kLighting[] = R"(uniform vec3 _SunDirection;
uniform vec4 _LampPlaces[8];
uniform vec4 _LampColors[8];
uniform int _LampCount;
vec3 LampLight(vec3 at, vec3 n) {
  vec3 sum = vec3(0.0);
  for (int i = 0; i < _LampCount; ++i) {
    vec3 to = _LampPlaces[i].xyz - at;
    float far = dot(to, to), reach = max(1.0 - far * _LampPlaces[i].w, 0.0);
    sum += _LampColors[i].rgb * (reach * reach * max(dot(n, to) * inversesqrt(far + 1e-4) * 0.8 + 0.2, 0.0));
  }
  return sum;
}

#ifdef VERTEX
uniform mat4 _WorldToShadow;
uniform vec2 _ShadowBias;
uniform vec4 _LightmapPlace;
out vec3 litPosition;
out vec3 litNormal;
out vec3 litShadow;
out vec3 litLamps;
out vec2 litUv;
void PassLighting(vec3 at, vec3 n) {
  litPosition = at;
  litNormal = n;
  PassFog(at);
#ifdef _SUN_SHADOWS
  litShadow = (_WorldToShadow * vec4(at - _SunDirection * _ShadowBias.x + normalize(n) * _ShadowBias.y, 1.0)).xyz;
#endif
#ifdef _VERTEX_LAMPS
  litLamps = LampLight(at, normalize(n));
#endif
#ifdef _LIGHTMAP
  litUv = uv1.xy * _LightmapPlace.xy + _LightmapPlace.zw;
#endif
}

#else
uniform vec3 _SunColor;
uniform vec3 _AmbientColor;
uniform vec3 _AmbientSky;
uniform vec3 _AmbientGround;
uniform highp sampler2DShadow _ShadowMap;
uniform vec4 _ShadowLook;
uniform sampler2D _Lightmap;
uniform sampler2D _LightmapDirection;
uniform sampler2D _ShadowMask;
uniform vec4 _LightmapUse;
uniform vec4 _ShadowMaskChannel;
uniform vec3 _SubtractiveShadowColor;
uniform vec4 _Probe[7];
uniform samplerCube _ReflectionCube;
uniform vec3 _ReflectionUse;
uniform vec3 _ReflectedSky[3];
uniform vec4 _EnvironmentReflectionColor;
in vec3 litPosition;
in vec3 litNormal;
in vec3 litShadow;
in vec3 litLamps;
in vec2 litUv;

// 1 in the sun.
float SunShadow() {
#ifdef _SUN_SHADOWS
#ifdef _SOFT_SHADOWS
  vec3 a = vec3(_ShadowLook.y, _ShadowLook.y * 0.4, 0.0), b = vec3(-a.y, a.x, 0.0);
  float open = (texture(_ShadowMap, litShadow + a) + texture(_ShadowMap, litShadow - a) +
                texture(_ShadowMap, litShadow + b) + texture(_ShadowMap, litShadow - b)) * 0.25;
#else
  float open = texture(_ShadowMap, litShadow);
#endif
  return mix(1.0, open, _ShadowLook.x * clamp(fogPlace.x * _ShadowLook.z + _ShadowLook.w, 0.0, 1.0));
#else
  return 1.0;
#endif
}

vec3 Gradient(vec3 sky, vec3 equator, vec3 ground, float up) { return mix(equator, up > 0.0 ? sky : ground, abs(up)); }

vec3 Harmonics(vec4 ar, vec4 ag, vec4 ab, vec4 br, vec4 bg, vec4 bb, vec4 c, vec3 n) {
  vec4 a = vec4(n, 1.0), b = n.xyzz * n.yzzx;
  return ToGamma(vec3(dot(ar, a) + dot(br, b), dot(ag, a) + dot(bg, b), dot(ab, a) + dot(bb, b)) + c.rgb * (n.x * n.x - n.y * n.y));
}

vec3 AmbientLight(vec3 n) {
#ifdef _LIGHT_PROBE
  return Harmonics(_Probe[0], _Probe[1], _Probe[2], _Probe[3], _Probe[4], _Probe[5], _Probe[6], n);
#else
#ifdef _AMBIENT_GRADIENT
  return Gradient(_AmbientSky, _AmbientColor, _AmbientGround, n.y);
#else
  return _AmbientColor;
#endif
#endif
}

vec3 SunLight(vec3 n) { return _SunColor * max(dot(n, -_SunDirection), 0.0); }

vec3 Lamps(vec3 n) {
#ifdef _LAMPS
  return LampLight(litPosition, n);
#else
#ifdef _VERTEX_LAMPS
  return litLamps;
#else
  return vec3(0.0);
#endif
#endif
}

// All the light on a surface that faces along `n`, which has unit length.
vec3 Light(vec3 n) {
#ifdef _LIGHTMAP
  // The uses: brightness, has directions, the sun is added, the sun's shadows are taken away.
  vec3 baked = texture(_Lightmap, litUv).rgb * _LightmapUse.x;
  vec4 from = texture(_LightmapDirection, litUv);
  baked *= mix(1.0, (dot(n, from.xyz - 0.5) + 0.5) / max(from.w, 1e-4), _LightmapUse.y);
  float open = min(SunShadow(), 1.0 - dot(1.0 - texture(_ShadowMask, litUv), _ShadowMaskChannel));
  vec3 sun = SunLight(n), shaded = min(baked, max(baked - sun * (1.0 - open), _SubtractiveShadowColor));
  return mix(baked, shaded, _LightmapUse.w) + sun * (open * _LightmapUse.z) + Lamps(n);
#else
  return AmbientLight(n) + SunLight(n) * SunShadow() + Lamps(n);
#endif
}
vec3 Light() { return Light(normalize(litNormal)); }

// Figures have an ambient light of their own, once the game has given one; those of menus another.
uniform vec4 _RoleAmbientColor;
uniform vec4 _RoleAmbientSHAr;
uniform vec4 _RoleAmbientSHAg;
uniform vec4 _RoleAmbientSHAb;
uniform vec4 _RoleAmbientSHBr;
uniform vec4 _RoleAmbientSHBg;
uniform vec4 _RoleAmbientSHBb;
uniform vec4 _RoleAmbientSHC;
uniform vec4 _RoleAmbientSHAr_Custom;
uniform vec4 _RoleAmbientSHAg_Custom;
uniform vec4 _RoleAmbientSHAb_Custom;
uniform vec4 _RoleAmbientSHBr_Custom;
uniform vec4 _RoleAmbientSHBg_Custom;
uniform vec4 _RoleAmbientSHBb_Custom;
uniform vec4 _RoleAmbientSHC_Custom;
vec3 RoleLight(vec3 n) {
#if defined(_ROLE_GI_TRILIGHT) && defined(_ROLE_IN_UI)
  vec3 ambient = Harmonics(_RoleAmbientSHAr_Custom, _RoleAmbientSHAg_Custom, _RoleAmbientSHAb_Custom, _RoleAmbientSHBr_Custom,
                           _RoleAmbientSHBg_Custom, _RoleAmbientSHBb_Custom, _RoleAmbientSHC_Custom, n);
#elif defined(_ROLE_GI_TRILIGHT)
  vec3 ambient = Harmonics(_RoleAmbientSHAr, _RoleAmbientSHAg, _RoleAmbientSHAb, _RoleAmbientSHBr, _RoleAmbientSHBg,
                           _RoleAmbientSHBb, _RoleAmbientSHC, n);
#else
  vec3 ambient = _RoleAmbientColor.a > 0.0 ? ToGamma(_RoleAmbientColor.rgb) : AmbientLight(n);
#endif
  return ambient + SunLight(n) * SunShadow() + Lamps(n);
}
vec3 RoleLight() { return RoleLight(normalize(litNormal)); }

// What a mirror would show there. The uses: share of the cube, share of the sky's colours, the game tints it.
vec3 Reflection(vec3 n) {
  vec3 along = reflect(normalize(litPosition - _CameraPosition), n), cube = texture(_ReflectionCube, along).rgb;
  if (_ReflectionUse.z > 0.0) return cube * ToGamma(_EnvironmentReflectionColor.rgb);
  return cube * _ReflectionUse.x + Gradient(_ReflectedSky[0], _ReflectedSky[1], _ReflectedSky[2], along.y) * _ReflectionUse.y;
}
#endif
)";

// Positions are taken as clip space already, so neither the camera nor _World moves them; a
// rectangle from -1 to 1 covers the whole target. The vertex half is complete, but the shader must
// bring its own fragment main.
const char kPicture[] = R"(#ifdef VERTEX
out vec2 uv;
void main() {
  gl_Position = vec4(position, 1.0);
  uv = uv0.xy;
}
#else
uniform sampler2D _MainTex;
in vec2 uv;
#endif
)";

// _DepthToDistance has to match the projection that drew the depth picture, since EyeDepth undoes
// it as a ratio of two linear terms. WorldAt scales a point at distance 1 along the view by that
// distance: uv (0.75, 0.5) at distance 10 gives (5, 0, 10), which _PictureToWorld then carries
// into the world.
const char kDepth[] = R"(uniform sampler2D _CameraDepthTexture;
uniform vec4 _DepthToDistance;
// Along the camera's view, of the opaque thing at that place of its picture.
float EyeDepth(vec2 uv) {
  float z = texture(_CameraDepthTexture, uv).r * 2.0 - 1.0;
  return (_DepthToDistance.x * z + _DepthToDistance.y) / (_DepthToDistance.z * z + _DepthToDistance.w);
}
uniform mat4 _PictureToWorld;
// Where that thing is, for a camera with perspective.
vec3 WorldAt(vec2 uv) { return (_PictureToWorld * vec4(vec3(uv * 2.0 - 1.0, 1.0) * EyeDepth(uv), 1.0)).xyz; }
)";

}  // namespace

// Names must match exactly. The result points at statics that last as long as the program, so
// callers neither free nor copy it, but they must check for null.
const ShaderInclude* FindShaderInclude(std::string_view name) {
  // Fog comes first because the lighting text calls PassFog and reads fogPlace. Including
  // "lighting" therefore brings fog along, and adding "fog" as well would define the same
  // functions twice. The string must stay alive and unchanged, as lighting keeps a pointer into
  // it.
  static const std::string both = std::string(kFog) + kLighting;
  // Only lighting brings a keyword, the one that switches RoleLight to its harmonics. In the fog
  // text, mist is laid on first and distance fog over it, so FogAmount for 0.5 of each is 0.75,
  // not 1.
  static const ShaderInclude fog{kFog, nullptr}, lighting{both.c_str(), "_ROLE_GI_TRILIGHT"}, depth{kDepth, nullptr};
  static const ShaderInclude picture{kPicture, nullptr};
  if (name == "picture") return &picture;
  return name == "lighting" ? &lighting : name == "fog" ? &fog : name == "depth" ? &depth : nullptr;
}

}  // namespace host
