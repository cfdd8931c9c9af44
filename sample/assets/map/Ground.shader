queue 2010
_Land white
_Detail white
#vertex
#include "lighting"
out vec4 share;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, vec3(0.0, 1.0, 0.0));
  share = color;
}
#fragment
#include "lighting"
uniform sampler2D _Land;    // depth, shade, and x and z of the normal, over the whole map
uniform sampler2D _Detail;  // the grain of grass, dry land, sand and rock
in vec4 share;              // of dry land, sand, rock and snow over the grass

// A layer begins where its grain is highest, so that edges fray.
float Covers(float part, float grain, float soft) { return clamp((part + grain - 1.0) / soft + 0.5, 0.0, 1.0) * min(part * 8.0, 1.0); }

void main() {
  vec2 place = litPosition.xz;
  vec4 land = texture(_Land, place / 1400.0);
  vec4 fine = texture(_Detail, vec2(place.x, place.y + litPosition.y) * 0.16);
  vec4 broad = texture(_Detail, mat2(0.8, 0.6, -0.6, 0.8) * place * 0.021);
  vec4 grain = 0.36 + fine * 0.8 + broad * 0.48;

  vec3 albedo = mix(vec3(0.19, 0.35, 0.17), vec3(0.56, 0.74, 0.29), land.g + (broad.g - 0.5) * 0.35) * grain.r;
  vec3 dry = mix(vec3(0.40, 0.44, 0.21), vec3(0.78, 0.76, 0.43), land.g) * grain.g;
  albedo = mix(albedo, dry, Covers(share.r, (fine.g + broad.r) * 0.5, 0.7));
  albedo = mix(albedo, vec3(0.90, 0.81, 0.60) * grain.b, Covers(share.g, fine.r, 0.3));
  albedo = mix(albedo, mix(vec3(0.55, 0.50, 0.42), vec3(0.56, 0.56, 0.58), broad.b) * grain.a, Covers(share.b, (fine.a + broad.a) * 0.5, 0.25));
  albedo = mix(albedo, vec3(0.93, 0.95, 0.99) * (0.92 + 0.12 * fine.b), Covers(share.a, broad.a, 0.12));
  albedo *= 1.0 - min(land.r * 3.0, 0.25);  // wet

  // Steeper than they are, and rock is rough: the sun stands high.
  vec2 slope = (land.ba * 2.0 - 1.0) * 1.2 + (broad.ar - 0.5) * min(share.b, 1.0) * 0.9;
  pixel = vec4(Fogged(albedo * Light(normalize(vec3(slope.x, sqrt(max(1.0 - dot(slope, slope), 0.02)), slope.y)))), 1.0);
}
