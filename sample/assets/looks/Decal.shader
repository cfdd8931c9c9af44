// A ring that lies on whatever the depth shows around its object; on the lowest tier, flat on its own mesh.
queue 2950
keywords _SSDECAL_NO_SS
_Color 1 0.3 0.2 0.8
_SrcBlend 5
_DstBlend 10
_ZTest 8
_ZWrite 0
#vertex
out vec3 at;
flat out vec3 ring;
void main() {
  at = (_World * vec4(position, 1.0)).xyz;
  gl_Position = _ViewProjection * vec4(at, 1.0);
  ring = vec3(_World[3].xz, length(_World[0].xyz) * 0.4);
}
#fragment
#include "depth"
uniform vec4 _Color;
uniform vec4 _PictureSize;
in vec3 at;
flat in vec3 ring;
void main() {
#ifdef _SSDECAL_NO_SS
  vec2 place = at.xz;
#else
  vec2 place = WorldAt(gl_FragCoord.xy * _PictureSize.zw).xz;
#endif
  pixel = vec4(_Color.rgb, _Color.a * (1.0 - smoothstep(0.05, 0.1, abs(distance(place, ring.xy) / ring.z - 1.0))));
}
