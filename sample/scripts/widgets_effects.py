"""The gallery's page of effects."""
import numpy

from kit import pictures
from kit.gallery import *
from kit.templates import thing

MIDDLE = (0.5, 0.5)

kit.write("widgets/SuperHexagon.shader", """queue 3000
_MainTex white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_ZTest 8
_Cull 0
#vertex
out vec2 uv;
out vec2 place;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = uv0.xy;
  place = position.xy;
}
#fragment
uniform float _Value;
uniform float _Progress;
uniform float _Radius;
uniform float _PositionX;
uniform float _PositionY;
uniform float _BorderSize;
uniform float _AlphaHexa;
uniform float _SpotSize;
uniform float _TimeX;
uniform vec4 _ScreenResolution;
uniform vec4 _BorderColor;
uniform vec4 _HexaColor;
in vec2 uv;
in vec2 place;
void main() {
  vec2 period = vec2(1.0, 1.732), p = place / (_Value * 24.0);
  vec2 a = mod(p, period) - period * 0.5, b = mod(p - period * 0.5, period) - period * 0.5;
  vec2 cell = abs(dot(a, a) < dot(b, b) ? a : b);
  // The hexagons shrink away: from left to right with the progress, and from the spot outwards with the radius.
  float swept = clamp(uv.x + 1.0 + _Progress, 0.0, 1.0);
  float aspect = _ScreenResolution.y > 0.0 ? _ScreenResolution.x / _ScreenResolution.y : 1.0;
  float away = length((uv - vec2(_PositionX, _PositionY)) * vec2(1.0, 1.0 / aspect));
  float kept = _Radius > 0.0 ? clamp((away - _Radius) * 10.0 / max(_SpotSize, 0.01) + 1.0, 0.0, 1.0) : 1.0;
  float inside = min(swept, kept) * 0.52 - max(cell.x, dot(cell, vec2(0.5, 0.866)));
  pixel = mix(_BorderColor, _HexaColor, smoothstep(0.04, 0.07, inside / _BorderSize));
  pixel.rgb *= 0.96 + 0.04 * sin(_TimeX * 3.0 + p.x - p.y);
  pixel.a *= _AlphaHexa * smoothstep(0.0, 0.02, inside);
}
""")

x, y = (numpy.mgrid[:64, :64] - 31.5) / 32
spark = numpy.full((64, 64, 4), 255.0)
spark[..., 3] = 255 * ((1 - numpy.hypot(x, y)).clip(0) ** 2 + (1 - 2 * abs(x * y) ** 0.4 - numpy.hypot(x, y) * 0.6).clip(0) * (numpy.hypot(x, y) < 1))
pictures.save("widgets/ui_spark.png", spark)
pictures.save("widgets/ui_disc.png", pictures.icon([[[(12 + 12 * numpy.cos(a), 12 + 12 * numpy.sin(a)) for a in numpy.arange(0, 6.28, 0.05)]]], 256))
kit.write("widgets/ui_spark.mat", {"shader": "effect", "values": {"_MainTex": "ui_spark.png", "_SrcBlend": 5, "_DstBlend": 1, "_ZTest": 8}})
for name, color in [("UISparks", "#ffd070"), ("UIFrost", "#90d0ff")]:
    kit.write(f"widgets/{name}.prefab", thing(layer=5, ParticleSystemRenderer={"materials": ["ui_spark.mat"], "sortingOrder": 1}, EffectOrder={"CustomOrder": 1},
              ParticleSystem={"main": {"startLifetime": [0.9, 1.4], "startSpeed": [100, 160], "startSize": [22, 50], "startColor": color},
                              "emission": {"rateOverTime": 60}, "shape": {"kind": "Sphere", "radius": 10}}))
kit.write("widgets/UIGlitter.prefab", thing(layer=5, ParticleSystemRenderer={"materials": ["ui_spark.mat"], "sortingOrder": 1}, EffectOrder={"CustomOrder": 1},
          ParticleSystem={"main": {"startLifetime": [0.5, 1], "startSpeed": [4, 12], "startSize": [14, 36], "startColor": "#fff0b0"},
                          "emission": {"rateOverTime": 14}, "shape": {"kind": "Sphere", "radius": 34}}))


def band(a, b, bend):
    """From one town to the next."""
    t = numpy.linspace(0, 1, 25)[:, None]
    a, b = numpy.array(a), numpy.array(b)
    middle = (1 - t) ** 2 * a + 2 * t * (1 - t) * ((a + b) / 2 + bend) + t ** 2 * b
    along = numpy.gradient(middle, axis=0)
    across = along[:, ::-1] * [-7, 7] / numpy.hypot(*along.T)[:, None]
    return {"vertList": numpy.stack([middle - across, middle + across], 1).reshape(-1, 2).round(2).tolist(),
            "triangleList": [2 * i + n for i in range(24) for n in (0, 1, 2, 2, 1, 3)]}


TOWNS = [(-160, -70), (-20, 70), (160, -40)]
kit.write("widgets/MapTranscript.asset", {"MapTranscriptData": {"properties": [band(*TOWNS[:2], (-60, 50)), band(*TOWNS[1:], (0, -110))]}})
kit.write("widgets/route_open.mat", {"shader": "ui", "values": {"_Color": "#ffc860"}})
kit.write("widgets/route_shut.mat", {"shader": "ui", "values": {"_Color": "#55688a"}})


def keys(*pairs):
    return [{"time": time, "value": value} for time, value in pairs]


kit.write("widgets/BannerRest.asset", {"AnimationClip": {"wrap": "Loop", "tracks": [
    {"kind": "Rotation", "keys": keys((0, [0, 0, -4]), (1, [0, 0, 4]), (2, [0, 0, -4]))}]}})
kit.write("widgets/BannerCheer.asset", {"AnimationClip": {"events": [{"time": 0.05, "function": "Play", "int": 810006}], "tracks": [
    {"kind": "Scale", "keys": keys((0, [1, 1, 1]), (0.25, [1.5, 1.5, 1]), (0.6, [1, 1, 1]))}]}})
kit.write("widgets/Banner.asset", {"AnimatorController": {"parameters": [{"name": "cheer", "kind": "Trigger"}], "states": [
    {"name": "Rest", "clip": "BannerRest.asset", "transitions": [{"to": "Cheer", "duration": 0.1, "conditions": [{"parameter": "cheer"}]}]},
    {"name": "Cheer", "clip": "BannerCheer.asset", "transitions": [{"to": "Rest", "exitTime": 1, "duration": 0.1}]}]}})


def box(place, name, title, action, *children):
    x, y = place % 4 / 4, 0.5 - place // 4 / 2
    go = [button("Go", at((0.5, 0), 0, 16, 240, 56), action, 28, GREEN)] if action else []
    return card(name, title, (x, y), (x + 0.25, y + 0.5), node("Stage", fill(20, 84 if action else 20, 20, 76), *children), *go)


def fade(style, start, end):
    return {"style": style, "from": start, "to": end, "duration": 0.2}


tip = node("Template", at((0.5, 1), 0, 0, 380, 52), panel("Tip", fill(0, 3, 0, 3), image("Icon", at((0, 0.5), 14, 0, 32, 32), "icon_star.png", GOLD),
           label("Label", fill(60), size=26), color=BUTTON), CanvasGroup={}, TweenAlpha=fade("OnHide", 1, 0), UIEffectCrossFadeAlpha={})
bar = panel("Bar", at(MIDDLE, 0, -40, 380, 40), node("Area", fill(), panel("Foreground", fill(),
            color="#ffc860")), color="#0e1626", Slider={"fillRect": "Page/Cards/Bar/Stage/Bar/Area/Foreground", "interactable": False, "transition": "None"})
cards = [
    box(0, "Blur", "A blurred backdrop", "Open", image("Icon", at(MIDDLE, 0, 0, 170, 170), "icon_castle.png", "#ffffff",
        Gradient={"topColor": "#fff0c0", "bottomColor": "#c07820"}, FastOutline={"effectDistance": [5, -5]})),
    box(1, "Wipe", "A wipe of hexagons", "Wipe", panel("Picture", fill(), image("Icon", at(MIDDLE, 0, 0, 150, 150), "icon_march.png", INK), color="#b5533c"),
        node("Hexagons", fill(), UIEffectSuperHexagon={"SCShader": "SuperHexagon.shader"}) | {"active": False}),
    box(2, "Tips", "Stacked tips", "Reward", node("Tips", fill(), tip, UIAwardTipsMgr={})),
    box(3, "Sparks", "Particles in masks", None,
        panel("Square", at(MIDDLE, -106, 0, 190, 190), node("Effect", at(MIDDLE, 0, 0, 10, 10), UIEffect={"PrefabName": "UISparks.prefab"}),
              color="#0e1626", UIEffectMask={}),
        node("Round", at(MIDDLE, 106, 0, 190, 190), node("Effect", at(MIDDLE, 0, 0, 10, 10)), Image={"sprite": "ui_disc.png", "color": "#0e1626"}, Mask3D={})),
    box(4, "Flight", "A curved flight", "Collect", image("Mine", at((0, 0), 10, 10, 84, 84), "icon_mine.png", PALE),
        image("Castle", at((1, 1), -10, -10, 84, 84), "icon_castle.png", PALE),
        image("Star", at((0, 0), 52, 52, 60, 60) | {"pivot": MIDDLE}, "icon_star.png", GOLD, TweenComponent={"id": "fly", "kind": "Bezier", "ease": "easeInOutSine"},
              BezierFly={"JumpCurve": [[0, 0.5, 0, 0]], "FirstCtrAngle": 55, "SecondCtrAngle": -35})),
    box(5, "Route", "A route draws itself", "March",
        node("Lines", fill(), node("TemplateViewport", at(MIDDLE, 0, 0, 10, 10), PolygonUI={"material": "route_shut.mat", "raycastTarget": False}),
             image("TemplateEffect", at(MIDDLE, 0, 0, 90, 90), "ui_spark.png", "#fff0c0") | {"active": False},
             MapTranscript={"Zarn_UI_Map_Line1": "route_open.mat", "Zarn_UI_Map_Line2": "route_shut.mat"}),
        *(panel(f"Town{i}", at(MIDDLE, *town, 60, 60), image("Icon", fill(8, 8, 8, 8), "icon_castle.png", INK), color=BUTTON) for i, town in enumerate(TOWNS))),
    box(6, "Bar", "A bar by the clock", "Train", image("Icon", at(MIDDLE, 0, 50, 96, 96), "icon_clock.png", PALE), bar),
    box(7, "Banner", "An animator calls back", "Cheer",
        image("Banner", at(MIDDLE, 0, 0, 140, 140), "icon_march.png", "#e06a4c", Animator={"controller": "Banner.asset"}, AnimationAudioPlayer={})),
]
dialog = panel("Dialog", at(MIDDLE, 0, 0, 720, 380), label("Title", at((0.5, 1), 0, -40, 640, 70), "The keep has grown", 48, GOLD, CENTRE),
               label("Text", at(MIDDLE, 0, 10, 640, 60), "Nothing behind this panel distracts from it.", 28, align=CENTRE),
               button("Close", at((0.5, 0), 0, 40, 260, 72), "Good", color=GREEN), UIBlur={}, UIEffectCrossFadeScale={}) | {"active": False}
page("Effects", node("Cards", fill(), *cards), dialog)
