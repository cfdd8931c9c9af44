// Blades that are greener on the castle's ground, and sink in with _GrassShrink.
tag UniversalForward
_PosAndSize 0 0 0 0
_Cull 0
#vertex
#include "lighting"
uniform vec4 _PosAndSize;
uniform float _GrassShrink;
out vec3 tint;
void main() {
  vec4 at = _World * vec4(position * vec3(1.0, 1.0 - _GrassShrink, 1.0), 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, vec3(0.0, 1.0, 0.0));
  bool tended = all(lessThan(abs(at.xz - _PosAndSize.xy), _PosAndSize.zw * 0.5));
  tint = color.rgb * (tended ? vec3(0.5, 0.85, 0.3) : vec3(0.8, 0.75, 0.35));
}
#fragment
#include "lighting"
in vec3 tint;
void main() { pixel = vec4(Fogged(tint * Light()), 1.0); }
