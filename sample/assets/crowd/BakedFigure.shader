tag UniversalForward
keywords _FLASH _RIM _LEAN
_Bones white
_Afar 0
#vertex
// Skinned from the picture of tools/bake.py. What has no green in its vertex colour takes the entity's colour.
// _LEAN: for SSkinnedMeshRender. With _Afar it has one size on the screen, from wherever it is seen.
#include "lighting"
uniform highp sampler2D _Bones;
uniform float _Afar;
#ifdef _LEAN
in float frameIndex;
in float preFrameIndex;
in float transitionProgress;
in vec4 changeColors;
#else
in float _FrameIndex;
in float _PreFrameIndex;
in float _TransitionProgress;
in vec4 _Color;
in vec4 _MatEffectColor;
in float _MatEffectParam;
#endif
out vec3 albedo;
out vec4 glow;

mat3x4 Bone(float joint, int row) {
  ivec2 at = ivec2(int(joint + 0.5) * 3, min(row, textureSize(_Bones, 0).y - 1));
  return mat3x4(texelFetch(_Bones, at, 0), texelFetch(_Bones, at + ivec2(1, 0), 0), texelFetch(_Bones, at + ivec2(2, 0), 0));
}

mat3x4 Pose(float frame) {
  mat3x4 pose = mat3x4(0.0);
  float next = fract(frame);
  for (int i = 0; i < 4 && weights[i] > 0.0; ++i)
    pose += (Bone(joints[i], int(frame)) * (1.0 - next) + Bone(joints[i], int(frame) + 1) * next) * weights[i];
  return pose;
}

void main() {
#ifdef _LEAN
  vec3 frames = vec3(frameIndex, preFrameIndex, transitionProgress), tint = changeColors.rgb;
  glow = vec4(0.0);
#else
  vec3 frames = vec3(_FrameIndex, _PreFrameIndex, _TransitionProgress), tint = ToGamma(_Color).rgb;
  glow = vec4(ToGamma(_MatEffectColor).rgb, _MatEffectParam);
#endif
  mat3x4 pose = Pose(frames.x);
  if (frames.y >= 0.0) pose = pose * frames.z + Pose(frames.y) * (1.0 - frames.z);
  float size = _Afar > 0.0 ? _Afar * distance(_CameraPosition.xyz, _World[3].xyz) : 1.0;
  vec4 at = _World * vec4(vec4(position, 1.0) * pose * size, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, WorldNormal(vec4(normal, 0.0) * pose));
  albedo = color.g < 0.01 ? color.r * tint : color.rgb;
}
#fragment
#include "lighting"
in vec3 albedo;
in vec4 glow;
void main() {
  vec3 seen = albedo * RoleLight();
#ifdef _FLASH
  seen = mix(seen, glow.rgb, glow.a);
#endif
#ifdef _RIM
  float edge = 1.0 - abs(dot(normalize(litNormal), normalize(_CameraPosition.xyz - litPosition)));
  seen = mix(seen, glow.rgb, clamp(edge * 1.6 - 0.2, 0.0, 1.0) * glow.a);
#endif
  pixel = vec4(Fogged(seen), 1.0);
}
