keywords TREE_FALL TREE_RECOVER _BURN_EFFECT _BLOW_EFFECT
_HidePercent 0
_FallPercent 0
_RecoverPercent 0
_BurnParams 0 0 1 0
_BlowParams 0 0 1 0
_RongjieBian 0.02
#vertex
#include "lighting"
uniform float _HidePercent;
uniform float _GrassShrink;  // down to the size of the home base, while that is open
uniform float _FallPercent;
uniform float _RecoverPercent;
uniform vec4 _BurnParams;
uniform vec4 _BlowParams;
out vec3 tint;
out float unburnt;

vec3 Tipped(vec3 from, vec2 way, float angle) {
  float along = dot(from.xz, way), moved = along * cos(angle) + from.y * sin(angle) - along;
  return vec3(from.x + way.x * moved, from.y * cos(angle) - along * sin(angle), from.z + way.y * moved);
}

// How far an effect that spreads from its centre has got with this plant.
float Reached(vec4 effect, vec2 foot) { return clamp(effect.w * 1.6 - 0.6 * distance(foot, effect.xy) / effect.z, 0.0, 1.0); }

void main() {
  // It fades by growing out of the ground, which costs nothing a pixel.
  vec3 foot = _World[3].xyz, from = mat3(_World) * position * (1.0 - _HidePercent) * (1.0 - _GrassShrink);
  float own = fract(sin(dot(foot.xz, vec2(12.9898, 78.233))) * 437.585);
  from.x += 0.025 * from.y * sin(_Time * 1.7 + foot.x * 0.4 + own * 3.0);
#ifdef TREE_FALL
  float down = min(_FallPercent * 4.0, 1.0);
  from = Tipped(from, normalize(_World[2].xz), 1.45 * down * down);
  from.y -= 1.2 * smoothstep(0.6, 1.0, _FallPercent);
#endif
#ifdef TREE_RECOVER
  from *= min(_RecoverPercent, 1.0);
#endif
#ifdef _BLOW_EFFECT
  float blown = Reached(_BlowParams, foot.xz);
  vec2 away = normalize(foot.xz - _BlowParams.xy + 0.001);
  from = Tipped(from, away, 5.0 * blown) * (1.0 - blown * blown) + vec3(away.x, 0.6 * (1.4 - blown), away.y) * blown * 5.0;
#endif
#ifdef _BURN_EFFECT
  unburnt = 1.1 - 1.15 * Reached(_BurnParams, foot.xz) - position.y / 1.7;
#endif
  gl_Position = _ViewProjection * vec4(foot + from, 1.0);
  PassLighting(foot + from, WorldNormal(normal));
  tint = color.rgb * mix(vec3(0.86, 0.92, 0.98), vec3(1.14, 1.08, 0.94), own);
}
#fragment
#include "lighting"
uniform float _RongjieBian;
in vec3 tint;
in float unburnt;
void main() {
  vec3 lit = tint * Light();
#ifdef _BURN_EFFECT
  float left = unburnt + 0.04 * sin(litPosition.x * 23.0) * sin(litPosition.z * 19.0);
  if (left < 0.0) discard;
  lit = mix(vec3(1.6, 0.7, 0.15), lit * smoothstep(0.1, 0.6, left), smoothstep(0.0, _RongjieBian * 9.0, left));
#endif
  pixel = vec4(Fogged(lit), 1.0);
}
