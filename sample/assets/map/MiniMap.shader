// A city's land from far away: filled, outlined, and with the pattern of its state.
queue 2960
keywords _MASKENABLE_ON
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_InColor 1 1 1 1
_OutColor 1 1 1 1
_MaskEnable 0
_MaskFlag white
#vertex
out vec3 place;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * (at + vec4(0.0, distance(at.xyz, _CameraPosition) * 0.0004, 0.0, 0.0));
  place = vec3(at.xz, uv0.x);
}
#fragment
uniform vec4 _InColor;
uniform vec4 _OutColor;
uniform float _MaskEnable;
uniform sampler2D _MaskFlag;
in vec3 place;  // x, z, and the way to the border
void main() {
  float held = step(_InColor.r + _InColor.g + _InColor.b, 2.9);
  pixel = vec4(_InColor.rgb, 0.42 * held);
#ifdef _MASKENABLE_ON
  pixel = mix(pixel, vec4(_OutColor.rgb, 0.5), texture(_MaskFlag, place.xy / 9.0).r * _MaskEnable);
#endif
  pixel = mix(pixel, vec4(_OutColor.rgb, 0.45 + 0.5 * held), clamp((0.7 - place.z) * 5.0, 0.0, 1.0));
}
