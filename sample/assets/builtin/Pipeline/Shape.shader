// One colour, for masks and for counting how often a pixel is drawn.
_Color 1 1 1 1
_ZTest 0
_ZWrite 0
#vertex
void main() { gl_Position = _ViewProjection * (_World * vec4(position, 1.0)); }
#fragment
uniform vec4 _Color;
void main() { pixel = _Color; }
