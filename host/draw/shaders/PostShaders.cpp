/*
 * Builds the shader texts for passes that redraw a whole picture. Each joins a shared head, which
 * draws in clip space and opens the fragment part, to a fragment main of its own, and PostShader
 * looks the result up by its full name.
 */
#include <map>
#include <string>

#include "host/draw/shaders/ShaderTexts.h"

namespace host {
namespace {

// Stops inside the fragment part with _MainTex and uv declared, so what follows adds only its own
// uniforms and main.
const char kWholePicture[] = R"(_ZTest 0
_ZWrite 0
_Cull 0
#vertex
out vec2 uv;
void main() {
  gl_Position = vec4(position, 1.0);
  uv = uv0.xy;
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
)";

// Averages four diagonal looks, then takes the threshold off the brightest channel and scales all
// three alike, which keeps the hue: (1.0, 0.5, 0.25) with a threshold of 0.6 becomes (0.4, 0.2,
// 0.1). The 1e-4 avoids dividing by zero on black.
const char kShrink[] = R"(uniform vec2 _Step;
uniform float _Threshold;
void main() {
  vec2 across = vec2(_Step.x, -_Step.y);
  pixel = (texture(_MainTex, uv + _Step) + texture(_MainTex, uv - _Step) + texture(_MainTex, uv + across) +
           texture(_MainTex, uv - across)) * 0.25;
  float bright = max(pixel.r, max(pixel.g, pixel.b));
  pixel.rgb *= max(bright - _Threshold, 0.0) / max(bright, 1e-4);
}
)";

// Nine pixels in five looks.
const char kBlur[] = R"(uniform vec2 _Step;
void main() {
  vec2 near = _Step * 1.3846, far = _Step * 3.2308;
  pixel = texture(_MainTex, uv) * 0.227 + (texture(_MainTex, uv + near) + texture(_MainTex, uv - near)) * 0.3162 +
          (texture(_MainTex, uv + far) + texture(_MainTex, uv - far)) * 0.0703;
}
)";

const char kEffectsHead[] = "keywords _GLOW _FAR_BLUR _BACKDROP _GRADE_FIRST _GRADE_LAST _NEUTRAL _FILMIC\n";
// The order matters: blur and backdrop replace colour, glow adds to it, _Grade.x scales the sum,
// and only then do the tone curves compress it. _NEUTRAL leaves values up to 0.75 alone and bends
// the rest towards 1, so 1.25 becomes 0.917. _FILMIC squares the colour before its curve and takes
// the root after. _GRADE_LAST cuts to 1 first, so that contrast, which pivots on 0.5, works on
// displayable values.
const char kEffects[] = R"(#include "depth"
uniform sampler2D _Glow;
uniform sampler2D _Blurred;
uniform sampler2D _Backdrop;
uniform sampler2D _BackdropMask;
uniform vec3 _BackdropShare;
uniform vec3 _GlowColor;
uniform vec2 _BlurRange;
uniform vec3 _Filter;
uniform vec3 _Grade;
vec3 Graded(vec3 c) {
  c = (c * _Filter - 0.5) * _Grade.y + 0.5;
  return max(mix(vec3(dot(c, vec3(0.299, 0.587, 0.114))), c, _Grade.z), 0.0);
}
void main() {
  pixel = texture(_MainTex, uv);
  vec3 c = pixel.rgb;
#ifdef _FAR_BLUR
  c = mix(c, texture(_Blurred, uv).rgb, clamp((EyeDepth(uv) - _BlurRange.x) * _BlurRange.y, 0.0, 1.0));
#endif
#ifdef _BACKDROP
  c = mix(c, texture(_Backdrop, uv).rgb, _BackdropShare.z * texture(_BackdropMask, (uv - 0.5) * _BackdropShare.xy + 0.5).a);
#endif
#ifdef _GLOW
  c += texture(_Glow, uv).rgb * _GlowColor;
#endif
  c *= _Grade.x;
#ifdef _GRADE_FIRST
  c = Graded(c);
#endif
#ifdef _NEUTRAL
  vec3 above = max(c - 0.75, 0.0);
  c = min(c, 0.75) + 0.25 * above / (above + 0.25);
#endif
#ifdef _FILMIC
  c *= c * 0.7;
  c = sqrt(c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14));
#endif
#ifdef _GRADE_LAST
  c = Graded(min(c, 1.0));
#endif
  pixel.rgb = c;
}
)";

// Blurs along edges, not across them.
const char kSmooth[] = R"(float Bright(vec2 at) { return dot(min(texture(_MainTex, at).rgb, 1.0), vec3(0.299, 0.587, 0.114)); }
void main() {
  vec2 one = 1.0 / vec2(textureSize(_MainTex, 0)), rise = one * 0.5, fall = vec2(rise.x, -rise.y);
  float a = Bright(uv + rise) - Bright(uv - rise), b = Bright(uv + fall) - Bright(uv - fall);
  vec2 along = vec2(b - a, a + b);
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.05), -2.0, 2.0) * one * 0.5;
  pixel = (texture(_MainTex, uv + along) + texture(_MainTex, uv - along)) * 0.5;
}
)";

}  // namespace

// The text belongs to a static map and stays valid for the whole program.
const char* PostShader(std::string_view name) {
  static const std::string whole = kWholePicture;
  // The keywords line of the effects has to precede the shared head. In post/smooth the step runs
  // at right angles to the change in brightness and is at most one pixel each way; on a flat area
  // it is zero and the pixel stays as it was.
  static const std::map<std::string_view, std::string> all{{"post/shrink", whole + kShrink},
                                                           {"post/blur", whole + kBlur},
                                                           {"post/effects", kEffectsHead + whole + kEffects},
                                                           {"post/smooth", whole + kSmooth}};
  auto found = all.find(name);
  return found == all.end() ? nullptr : found->second.c_str();
}

}  // namespace host
