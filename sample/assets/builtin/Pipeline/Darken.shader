// Night falls on all but a skill.
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
void main() { pixel = vec4(texture(_MainTex, uv).rgb * vec3(0.26, 0.28, 0.4), 1.0); }
