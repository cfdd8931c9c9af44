"""The sound project, and the music, clicks and voices of the town."""
import numpy
from PIL import Image, ImageDraw

import kit
from kit import pictures
from kit.screens import *
from kit.sounds import pluck, rush, sequence, sheet, times

kit.write("raw/Zarn.acf", {
    "categories": ["Music", "Effects", "Voices"],
    "controls": [{"name": "Distance", "volume": [1, 0.4], "highs": [1, 0.2]}],
    "settings": {"DspBusSetting_0": {"buses": {"World": {}, "Screen": {}},
                                     "snapshots": {"Dialog": {"World": {"volume": 0.4, "highs": 0.03}}, "Normal": {}}}}})
kit.write("profiles/ZarnGameAudioConfig.asset", {"ZarnGameAudioConfig": {"categoryGroups": [
    {"groupName": "Music", "categories": ["Music"]}, {"groupName": "Sound", "categories": ["Effects", "Voices"]}]}})


def note(halftones):
    """From the D above the middle."""
    return 293.66 * 2 ** (halftones / 12)


# A lute over a drone.
TUNE = [0, 7, 5, 3, 2, 3, 0, None, -2, 0, 2, 3, 5, 3, 2, None, 0, 7, 9, 10, 9, 7, 5, None, 3, 5, 7, 3, 2, -2, 0, None]
BASS = [-12, -9, -14, -17, -12, -7, -9, -12]
lute = [(i * 0.5, pluck(note(n), 1.6, 2.5)) for i, n in enumerate(TUNE) if n is not None]
lute += [(i * 2 + k, 0.5 * pluck(note(n + 7 * k), 2, 1.5)) for i, n in enumerate(BASS) for k in (0, 1)]
music = sequence(16, *lute) + 0.16 * numpy.sin(2 * numpy.pi * 147 * times(16))
sheet("Music", Town=(music, {"category": "Music", "bus": "World", "loop": True, "release": 800, "volume": 0.4}))

t = times(2.4)
syllables = numpy.sin(numpy.pi * t / 0.3) ** 2
herald = sum(share * numpy.sin(2 * numpy.pi * 200 * (i + 1) * t) for i, share in enumerate((1, 0.5, 0.7, 0.4, 0.1, 0.25))) * syllables
sheet("Screens",
      Click=(pluck(1250, 0.09, 40, (1, 0.3)), {"category": "Effects", "bus": "Screen", "limit": 3, "volume": 0.3}),
      Herald=(herald, {"category": "Voices", "bus": "Screen", "limit": 1, "volume": 0.4}))

wheel = [(i * 0.5, rush(0.3, 30, 18, i) + 0.5 * pluck(92, 0.3, 12)) for i in range(4)]
mill = sequence(2, *wheel) + 0.25 * rush(2, 14) + 0.14 * numpy.sin(2 * numpy.pi * 620 * times(2))
sheet("Town", Mill=(mill, {"category": "Effects", "bus": "World", "loop": True, "release": 200, "near": 8, "far": 42, "volume": 0.6}))

# The table of sounds as the designers keep it, for the authors' tools. They look for it outside the checkout at first: set a
# CRIAudioDefineLoader's SoundPath to this file among the packaged ones. Group and category both name the sheet.
SOUNDS = [(1, "Click", "Screens", "按钮"), (2, "Town", "Music", "主城音乐"), (3, "Herald", "Screens", "传令官"),
          (4, "March", "Crowd", '"行军,鼓声"'), (5, "Clash", "Crowd", "交战")]
HEADINGS = ["音效表", "编号,音效名,分组,类别,备注", "id,soundName,groupName,categoryName,note", "int,string,string,string,string"]
rows = [f"{number},{cue},{group},{group},{remark}" for number, cue, group, remark in SOUNDS]
kit.write("raw/Sound_Main.csv", "".join(line + "\r\n" for line in HEADINGS + rows).encode("gbk"))


def bell(moment):
    """A picture of the film: it swings under the evening sky."""
    sky = numpy.linspace(kit.rgb("2c4a86"), kit.rgb("f0b070"), 540)[:, None].repeat(960, 1)
    picture, metal = Image.fromarray(sky.astype("uint8")), Image.new("RGBA", (960, 540))
    draw = ImageDraw.Draw(metal)
    draw.ellipse((455, 360, 505, 410), "#4a3a30")
    draw.pieslice((400, 120, 560, 280), 180, 360, "#e0b040")
    draw.polygon([(400, 199), (560, 199), (575, 320), (615, 375), (345, 375), (385, 320)], "#e0b040")
    draw.rectangle((345, 360, 615, 378), "#b08428"), draw.rectangle((468, 80, 492, 125), "#4a3a30")
    swung = metal.rotate(24 * numpy.cos(moment * 2 * numpy.pi), Image.BICUBIC, center=(480, 80))
    picture.paste(swung, mask=swung)
    for beam in ((200, 56, 760, 96), (200, 56, 250, 540), (710, 56, 760, 540)):
        ImageDraw.Draw(picture).rectangle(beam, "#5c3e26")
    return picture.resize((480, 270), Image.LANCZOS)


pictures.film("screens/bell.mp4", [bell(i / 15) for i in range(45)], 15, "aevalsrc=0.3*sin(2*PI*1040*t)*exp(-4*mod(t\\,0.5)):d=3")
kit.write("screens/UI-Film.prefab", screen(panel("Box", at((0.5, 0.5), 0, 40, 1000, 580), node("Picture", fill(20, 20, 20, 20))), order=50))
