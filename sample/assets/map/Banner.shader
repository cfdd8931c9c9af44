// An alliance's banner: its shape in its colour, under a golden frame and a white sign.
_Cull 0
_BannerColor 1 1 1 1
_FrameTex white
_ShapeTex white
_PatternTex white
#vertex
#include "lighting"
out vec3 cloth;
void main() {
  float wave = sin(_Time * 3.0 + position.y * 3.0 + position.x * 2.0);
  vec4 at = _World * vec4(position + vec3(0.0, 0.0, wave * 0.04 * (position.y - 3.1)), 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, vec3(0.0, 1.0, 0.0));  // cloth lets the sun through, so both sides are lit alike
  cloth = vec3(uv0.xy, 0.92 + 0.08 * wave);
}
#fragment
#include "lighting"
uniform vec4 _BannerColor;
uniform sampler2D _FrameTex;
uniform sampler2D _ShapeTex;
uniform sampler2D _PatternTex;
in vec3 cloth;  // the place on it, and its light
void main() {
  if (texture(_ShapeTex, cloth.xy).a < 0.5) discard;
  vec3 dyed = mix(_BannerColor.rgb, vec3(1.0), texture(_PatternTex, cloth.xy).a);
  dyed = mix(dyed, vec3(0.95, 0.78, 0.32), texture(_FrameTex, cloth.xy).a);
  pixel = vec4(Fogged(dyed * cloth.z * min(Light(), 1.0)), 1.0);
}
