// Burnt ground. It spreads as Vector1_203A856F sinks from 0.7 to 0.4.
queue 2900
Vector1_203A856F 0.7
Opacity 0.9
_Noise white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
#vertex
out vec2 uv;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = position.xz;
}
#fragment
uniform sampler2D _Noise;
uniform float Vector1_203A856F;
uniform float Opacity;
in vec2 uv;
void main() {
  float burnt = 0.66 - length(uv) * 0.65 + (texture(_Noise, uv * 1.5).r - 0.5) * 0.12 - Vector1_203A856F;
  pixel = vec4(mix(vec3(1.0, 0.42, 0.08), vec3(0.09, 0.07, 0.06), smoothstep(0.005, 0.035, burnt)), smoothstep(0.0, 0.012, burnt) * Opacity);
}
