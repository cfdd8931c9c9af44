tag UniversalForward
_Glow 0
#vertex
#include "lighting"
out vec3 tint;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, WorldNormal(normal));
  tint = color.rgb;
}
#fragment
#include "lighting"
uniform float _Glow;
in vec3 tint;
void main() { pixel = vec4(mix(Fogged(tint * Light()), vec3(1.0, 0.92, 0.6), _Glow), 1.0); }
