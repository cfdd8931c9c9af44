// Clouds over land that is still locked.
queue 3100
_FogControlTex white
_Noise white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Cull 0
#vertex
out vec2 uv;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = position.xz + 0.5;
}
#fragment
uniform sampler2D _FogControlTex;
uniform sampler2D _Noise;
in vec2 uv;
void main() {
  float billow = texture(_Noise, uv * 3.0 + _Time * 0.01).r;
  float fog = textureLod(_FogControlTex, uv, 1.5).r * min(min(min(uv.x, uv.y), 1.0 - max(uv.x, uv.y)) * 10.0, 1.0);
  pixel = vec4(mix(vec3(0.72, 0.77, 0.86), vec3(1.0), billow), smoothstep(0.15, 0.8, fog * (0.7 + 0.6 * billow)) * 0.96);
}
