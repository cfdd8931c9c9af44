// A city's buildings: they can pulse, and a battle makes them see-through.
keywords _SURFACE_TYPE_TRANSPARENT
_BaseColorIndensity 1
#vertex
#include "lighting"
in float _BaseColorIndensity;
out vec3 tint;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, WorldNormal(normal));
  tint = color.rgb * _BaseColorIndensity;
}
#fragment
#include "lighting"
in vec3 tint;
void main() {
  pixel = vec4(Fogged(tint * Light()), 1.0);
#ifdef _SURFACE_TYPE_TRANSPARENT
  pixel.a = 0.35;
#endif
}
