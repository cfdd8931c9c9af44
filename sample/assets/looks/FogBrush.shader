// Darkens the inner city's fog picture around one block, as far as the dissolve has come.
_SrcBlend 2
_DstBlend 0
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
out vec2 at;
out vec2 fromMiddle;
void main() {
  gl_Position = _World * vec4(position.xy, 0.0, 1.0);
  at = gl_Position.xy;
  // The one brush that opens everything has no rim.
  fromMiddle = length(_World[0].xy) > 1.9 ? vec2(0.0) : position.xy * 2.0;
}
#fragment
uniform vec4 _InnerCityDissolveParams;
in vec2 at;
in vec2 fromMiddle;
void main() {
  vec4 dissolve = _InnerCityDissolveParams;
  float ahead = smoothstep(dissolve.w, dissolve.z + 1e-4, distance(at, dissolve.xy));
  pixel = vec4(max(ahead, smoothstep(0.7, 1.0, length(fromMiddle))));
}
