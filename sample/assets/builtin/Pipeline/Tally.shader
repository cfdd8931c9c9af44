// Each draw adds 0.03 of red, as near as a byte comes.
_SrcBlend 1
_DstBlend 1
_ZTest 0
_ZWrite 0
#vertex
void main() { gl_Position = _ViewProjection * (_World * vec4(position, 1.0)); }
#fragment
void main() { pixel = vec4(8.0 / 255.0, 0.0, 0.0, 1.0); }
