// The windows and fires of a city: dark until _Glow rises.
queue 3000
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Glow 0
#vertex
void main() { gl_Position = _ViewProjection * _World * vec4(position, 1.0); }
#fragment
uniform float _Glow;
void main() { pixel = vec4(1.0, 0.78, 0.25, _Glow); }
