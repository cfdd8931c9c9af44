// Hard black and white.
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
void main() { pixel = vec4(vec3(smoothstep(0.25, 0.7, dot(texture(_MainTex, uv).rgb, vec3(0.3, 0.59, 0.11)))), 1.0); }
