"""The gallery's page of pictures that come from elsewhere."""
import math
import pathlib

import numpy
from PIL import Image, ImageDraw

import kit
from kit import pictures, treasures
from kit.gallery import *


def valley(hour, sky, horizon):
    """A castle among hills, with the sun on its way from 0 to 1."""
    picture = Image.fromarray(pictures.mix(kit.rgb(sky), kit.rgb(horizon), numpy.linspace(0, 1.4, 540)[:, None].repeat(960, 1)).astype("uint8"))
    draw = ImageDraw.Draw(picture)
    x, y = 140 + 680 * hour, 250 - 150 * math.sin(math.pi * hour)
    draw.ellipse([x - 50, y - 50, x + 50, y + 50], "#fff2c0")
    for depth, color in enumerate(["#6f8f9a", "#4c7a5e", "#2f5a40"]):
        draw.polygon([(0, 540), *((x, 330 + 65 * depth + 30 * math.sin(x / (90 + 45 * depth) + 2 * depth)) for x in range(0, 961, 8)), (960, 540)], color)
        if depth == 1:
            draw.rectangle([390, 320, 570, 440], "#3a4258")
            for left, top in [(360, 280), (455, 230), (550, 280)]:
                draw.rectangle([left, top, left + 50, 440], "#465069")
                draw.polygon([(left - 8, top), (left + 25, top - 56), (left + 58, top)], "#b5483e")
    return picture.reduce(2)


def film(name, sky, horizon):
    pictures.film(name, [valley(i / 36, sky, horizon) for i in range(36)])


film("widgets/valley.mp4", "#3f7fd0", "#dcecf4")
film("files/camera.mp4", "#141c44", "#5a6aa8")
pathlib.Path("web").mkdir(exist_ok=True)  # the content server gives it out
valley(0.92, "#4a3a7a", "#ffb070").save("web/sunset.png")

FRAMES = [f"spinning_coin_{i}.png" for i in range(12)]
for i, name in enumerate(FRAMES):
    width = max(16, round(192 * abs(math.cos(math.pi * i / len(FRAMES)))))
    frame = Image.new("RGBA", (192, 192))
    frame.paste(treasures.treasure("coin", 192).resize((width, 192), Image.LANCZOS), ((192 - width) // 2, 0))
    pictures.save("widgets/" + name, frame)

# Three pictures without alpha, and one texture that holds the alpha of each in a channel.
split = {name: treasures.treasure(name, 192) for name in ["shield", "potion", "gem"]}
for name, picture in split.items():
    pictures.save(f"widgets/split_{name}.png", picture.convert("RGB"))
pictures.save("widgets/split_alpha.png", Image.merge("RGB", [picture.split()[3] for picture in split.values()]))
kit.write("widgets/AlphaSplit.txt", """queue 3000
keywords _CLIP_RECT
_MainTex white
_AlphaTex white
_ClipRect 0 0 0 0
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_ZTest 8
_Cull 0
#vertex
out vec2 uv;
out vec2 place;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = uv0.xy;
  place = position.xy;
  tint = color;
}
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
uniform vec4 _ClipRect;
in vec2 uv;
in vec2 place;
in vec4 tint;
void main() {
  vec3 rgb = texture(_MainTex, uv).rgb;
  pixel = vec4(mix(rgb, vec3(dot(rgb, vec3(0.299, 0.587, 0.114))), GREY), texture(_AlphaTex, uv).CHANNEL) * tint;
#ifdef _CLIP_RECT
  if (any(lessThan(place, _ClipRect.xy)) || any(greaterThan(place, _ClipRect.zw))) discard;
#endif
}
""")


def canvas(**components):
    return panel("Frame", at((0.5, 1), 0, -84, 560, 322), node("Picture", fill(8, 8, 8, 8), RawImage={}, **components), color="#0c1424")


def corner(name, text):
    return button(name, at((1, 1), -24, -14, 150, 52), text, 24, GREEN)


SPLIT = [("Plain", "colour alone", {"spriteName": "split_shield.png"}), ("Red", "alpha in red", {"spriteName": "split_shield.png"}),
         ("Grey", "the same, grey", {"spriteName": "split_shield.png"}), ("Green", "alpha in green", {"spriteName": "split_potion.png"}),
         ("Blue", "alpha in blue", {"spriteNameArray": ["split_potion.png", "split_gem.png"]})]

page("Images",
     card("Web", "From a web address", (0, 0.5), (1 / 3, 1), canvas()),
     card("Video", "A video and its still", (1 / 3, 0.5), (2 / 3, 1), canvas(), corner("Play", "Play")),
     card("Camera", "The device's camera", (2 / 3, 0.5), (1, 1), canvas(CameraTexture={}), corner("Open", "Open")),
     card("Animated", "Frame by frame", (0, 0), (1 / 3, 0.5),
          node("Coin", at((0.5, 0.5), 0, -30, 240, 240), AnimatedImage={"fps": 18, "animationNames": FRAMES},
               LazyImageLoader={"animatedImageNames": FRAMES})),
     card("Split", "Colour and alpha kept apart", (1 / 3, 0), (1, 0.5),
          node("Row", fill(), *(node(name, at((0.5, 0.5), 236 * (i - 2), -10, 192, 192),
                                     label("Text", at((0.5, 0), 0, -64, 230, 48), text, 24, PALE, CENTRE), LazyLoadImage=sprite)
                                for i, (name, text, sprite) in enumerate(SPLIT)), UIAdapter={})))
