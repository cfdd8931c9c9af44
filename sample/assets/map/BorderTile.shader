// One tile of an alliance's border. The atlas tells how far inside each point is; the line runs at one half.
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_BaseColor 1 1 1 1
_EdgeWidth 0.2
_DotLine 0
_BaseMap white
#vertex
in vec4 _UV_Offset_Array;
out vec4 place;
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * (at + vec4(0.0, distance(at.xyz, _CameraPosition) * 0.0004, 0.0, 0.0));
  place = vec4((_UV_Offset_Array.xy + 0.016 + uv0.xy * 0.968) / 4.0, at.xz);
}
#fragment
uniform vec4 _BaseColor;
uniform float _EdgeWidth;
uniform float _DotLine;
uniform sampler2D _BaseMap;
in vec4 place;  // in the atlas, and on the map
void main() {
  float inside = texture(_BaseMap, place.xy).r - 0.5;
  float line = clamp((_EdgeWidth * 0.5 - abs(inside)) * 30.0, 0.0, 1.0) * (1.0 - _DotLine * step(0.6, fract((place.z + place.w) * 0.5)));
  pixel = vec4(mix(_BaseColor.rgb, vec3(1.0), 0.3 * line), _BaseColor.a * max(line, step(0.0, inside) * (0.5 - inside) * 1.2));
}
