// For screens: blurs the picture that it is given, or with _LIVE shows the scene as VkUIBlurFeature blurred it.
queue 3000
keywords _LIVE
_MainTex white
_TintColor 1 1 1 1
_SrcBlend 5
_DstBlend 10
_ZTest 8
_ZWrite 0
_Cull 0
#vertex
out vec2 uv;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = uv0.xy;
}
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _UICameraOpaqueTexture;
uniform vec4 _TintColor;
uniform vec4 _PictureSize;
in vec2 uv;
void main() {
#ifdef _LIVE
  vec3 behind = texture(_UICameraOpaqueTexture, gl_FragCoord.xy * _PictureSize.zw).rgb;
#else
  vec3 behind = vec3(0.0);
  for (float i = 0.5; i < 12.0; ++i)
    behind += texture(_MainTex, clamp(uv + vec2(cos(i * 2.4), sin(i * 2.4)) * sqrt(i) * 2.5 * _PictureSize.zw, 0.001, 0.999)).rgb / 12.0;
#endif
  pixel = vec4(behind, 1.0) * _TintColor;
}
