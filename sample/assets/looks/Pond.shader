// Still water that mirrors what a ReflectCamera saw. Plainer tiers show its colour alone.
queue 3000
tag UniversalForward
lod 300
fallback Lit
_BaseColor 0.3 0.55 0.7 0.35
_Color 1 1 1 1
_SrcBlend 5
_DstBlend 10
_ZWrite 0
#vertex
out vec3 at;
void main() {
  at = (_World * vec4(position, 1.0)).xyz;
  gl_Position = _ViewProjection * vec4(at, 1.0);
}
#fragment
uniform sampler2D _ReflectCamTex;
uniform vec4 _PictureSize;
uniform vec4 _BaseColor;
in vec3 at;
void main() {
  vec2 ripple = sin(at.zx * vec2(7.0, 3.0) + _Time * vec2(1.7, 1.1)) * 0.0015;
  vec3 mirrored = texture(_ReflectCamTex, gl_FragCoord.xy * _PictureSize.zw + ripple).rgb;
  pixel = vec4(mix(mirrored, _BaseColor.rgb, 0.2), 0.66);
}
