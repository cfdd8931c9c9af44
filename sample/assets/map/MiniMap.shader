// A city's land from far away: filled, outlined, and with the pattern of its state. It begins as Region.shader leaves it.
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
out float far;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * (at + vec4(0.0, distance(at.xyz, _CameraPosition) * 0.0004, 0.0, 0.0));
  place = vec3(at.xz, uv0.x);
  far = smoothstep(115.0, 160.0, _CameraPosition.y - at.y);
}
#fragment
uniform vec4 _InColor;
uniform vec4 _OutColor;
uniform float _MaskEnable;
uniform sampler2D _MaskFlag;
in vec3 place;  // x, z, and the way to the border
in float far;
void main() {
  float held = step(_InColor.r + _InColor.g + _InColor.b, 2.9);
  pixel = vec4(_InColor.rgb, 0.24 * held);
#ifdef _MASKENABLE_ON
  pixel = mix(pixel, vec4(_OutColor.rgb, 0.26), texture(_MaskFlag, place.xy / 9.0).r * _MaskEnable);
#endif
  pixel = mix(pixel, vec4(_OutColor.rgb, 0.45 + 0.5 * held), clamp((0.7 - place.z) * 5.0, 0.0, 1.0));
  float line = clamp((0.5 - place.z) * 8.0 + 0.5, 0.0, 1.0), glow = 0.5 * max(1.0 - place.z / 6.0, 0.0) + 0.16;
  pixel = mix(vec4(_InColor.rgb, mix(0.35 * line, max(0.9 * line, glow), held)), pixel, far);
}
