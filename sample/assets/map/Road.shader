queue 2950
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Detail white
#vertex
#include "lighting"
out vec3 way;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  // Lifted with the distance, so that it never sinks into the ground.
  gl_Position = _ViewProjection * (at + vec4(0.0, distance(at.xyz, _CameraPosition) * 0.0002, 0.0, 0.0));
  PassLighting(at.xyz, vec3(0.0, 1.0, 0.0));
  way = vec3(uv0.xy, color.r);
}
#fragment
#include "lighting"
uniform sampler2D _Detail;
in vec3 way;  // across, along, and whether it is a bridge
void main() {
  vec4 grain = texture(_Detail, litPosition.xz * 0.16);
  float side = abs(way.x), ruts = smoothstep(0.2, 0.0, abs(side - 0.3));
  vec4 earth = vec4(vec3(0.76, 0.64, 0.44) * (0.72 + 0.56 * grain.b - 0.08 * ruts), smoothstep(1.0, 0.72, side + (grain.r - 0.3) * 0.5));
  vec4 planks = vec4(vec3(0.56, 0.40, 0.25) * (side > 0.66 ? 0.62 : 0.8 + 0.3 * step(0.14, fract(way.y * 9.0))), step(side, 0.8));
  pixel = mix(earth, planks, way.z);
  pixel.rgb = Fogged(pixel.rgb * Light(vec3(0.0, 1.0, 0.0)));
}
