tag UniversalForward
#vertex
// For what units hold and stand on. Their entities have no colour of their own to be tinted by.
#include "lighting"
out vec3 albedo;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, WorldNormal(normal));
  albedo = color.rgb;
}
#fragment
#include "lighting"
in vec3 albedo;
void main() { pixel = vec4(Fogged(albedo * RoleLight()), 1.0); }
