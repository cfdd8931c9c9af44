// A city's land: a line along its border that thickens with Global_ColorOP, and the holder's colour. White is nobody's.
queue 2960
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Color 1 1 1 1
_Rim 3
_Fill 0
#vertex
out float depth;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * (at + vec4(0.0, distance(at.xyz, _CameraPosition) * 0.0004, 0.0, 0.0));
  depth = uv0.x;
}
#fragment
uniform vec4 _Color;
uniform float _Rim;
uniform float _Fill;
uniform float Global_ColorOP;
in float depth;
void main() {
  float held = step(_Color.r + _Color.g + _Color.b, 2.9), line = clamp((Global_ColorOP - depth) * 8.0 + 0.5, 0.0, 1.0);
  float glow = 0.5 * max(1.0 - depth / _Rim, 0.0);
  pixel = vec4(_Color.rgb, mix(0.35 * line, max(0.9 * line, glow + _Fill), held));
}
