queue 2600
_SrcBlend 5
_DstBlend 10
_ZWrite 1
_ZTest 2
_Cull 0
#vertex
void main() {
  // Along the sunlight onto level ground. It writes its depth, so no place is darkened twice.
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * vec4(at.x + 0.48 * at.y, 0.02, at.z + 0.69 * at.y, 1.0);
}
#fragment
void main() {
  gl_FragDepth = floor(gl_FragCoord.z * 20000.0) / 20000.0;
  pixel = vec4(0.1, 0.08, 0.12, 0.36);
}
