"""The link puzzle: its screen, its five skeletons, its effects, and a slime to throw gems at."""
import math
import pathlib

import numpy
from PIL import ImageDraw, ImageFont

import kit
from kit import pictures, rgb, sounds
from kit.jewels import *
from kit.screens import *
from kit.skeletons import Sheet, skeleton, track

FONT = pathlib.Path(__file__).parent.parent / "assets/builtin/Fonts/Main.ttf"
WHITE, HIDDEN = (255, 255, 255), {"alpha": 0}
# In the order of their equipment. Each has its own shape, for those who can't tell the colours apart.
GEMS = {
    "red": ("f0283c", [(0, 0.52), (-0.3, 0.78), (-0.62, 0.74), (-0.84, 0.42), (-0.76, 0.0), (0, -0.82), (0.76, 0.0), (0.84, 0.42), (0.62, 0.74), (0.3, 0.78)]),
    "green": ("2fc84a", [(0.4, 0.78), (-0.4, 0.78), (-0.68, 0.5), (-0.68, -0.5), (-0.4, -0.78), (0.4, -0.78), (0.68, -0.5), (0.68, 0.5)]),
    "orange": ("ffa214", ring_of(6, 0.84, 0)),
    "blue": ("2492ff", [(0.46, 0.68), (-0.46, 0.68), (-0.86, 0.2), (0, -0.82), (0.86, 0.2)]),
    "purple": ("b048f0", [(0.14, 0.82), (-0.14, 0.82), (-0.85, -0.46), (-0.7, -0.7), (0.7, -0.7), (0.85, -0.46)]),
}
sheet = Sheet("link_sheet.png")


def paint():
    for name, (color, outline) in GEMS.items():
        sheet.add(name, gem(outline, color))
        sheet.add("PS" + name, gem(outline, "7c828e", shines=False))
        sheet.add("flat" + name, flat(scaled(outline, 1.07)))
        sheet.add("halo" + name, light(lambda x, y: (1.5 * (1 - numpy.hypot(x, y))).clip(0, 0.75), color=color))
        pictures.save(f"puzzle/gem_{name}.png", gem(outline, color))
    for name, color in {"X3": "19b7c9", "X5": "f0508c", "X7": "7a4dff"}.items():
        board = Board()
        board.cut(ring_of(8, 0.9, inner=0.7), "ffc83c", table=0.78)
        board.fill(ring_of(40, 0.56), toned(color, 0.25), toned(color, -0.45))
        ImageDraw.Draw(board.picture).text((256, 252), "×" + name[1], WHITE, ImageFont.truetype(str(FONT), 170), "mm", stroke_width=7)
        sheet.add(name, board.done())

    boulder = [(0.5, 0.8), (-0.35, 0.86), (-0.8, 0.5), (-0.88, -0.35), (-0.55, -0.8), (0.45, -0.82), (0.86, -0.45), (0.84, 0.35)]
    cracks = [[(0.1, 0.82), (-0.08, 0.42), (0.14, 0.12), (-0.06, -0.2)], [(0.14, 0.12), (0.48, 0.04)],
              [(-0.06, -0.2), (0.16, -0.5), (0.02, -0.8)], [(-0.85, 0.05), (-0.45, -0.12), (-0.06, -0.2)], [(0.48, 0.04), (0.84, -0.25)],
              [(-0.08, 0.42), (-0.5, 0.5)]]
    for grade, count in enumerate((0, 2, 6)):
        board = Board()
        board.cut(boulder, ("9a9184", "94846f", "8a7358")[grade], table=0.68, contrast=0.42)
        for x, y, r in ((-0.3, 0.3, 0.09), (0.3, -0.28, 0.12), (-0.34, -0.3, 0.06), (0.34, 0.36, 0.05)):
            board.fill(scaled(ring_of(7), r, x, y), (70, 60, 55), (190, 180, 165), alpha=0.5)
        for crack in cracks[:count]:
            board.line(scaled(crack, 1, 0.025, -0.025), (225, 212, 190), 3)
            board.line(crack, (38, 26, 22), 4)
        sheet.add(f"icon{grade + 1}", board.done())
    sheet.add("pebble", gem(ring_of(5, 0.8), "9a9184", shines=False))

    board = Board()
    board.cut(ring_of(4, 1.28, 45), "4d5a74", table=0.8, contrast=0.4)
    for side in (1, -1):
        board.line([(-0.6, -0.56 * side + 0.04), (0.6, 0.56 * side + 0.04)], (44, 52, 74), 13)
    for x, y in ring_of(4, 0.8, 45) + [(0, 0)]:
        board.fill(scaled(ring_of(16), 0.12, x, y + 0.04), rgb("ffe9a8"), rgb("8a5a1c"))
    sheet.add("block", board.done())
    for name, top, bottom, rim in (("tile", "1c2748", "2a3a66", "3a4e82"), ("lit", "c89a3c", "ffe08a", "fff6d0")):
        board = Board()
        board.fill(rounded(0.97), rgb("0a0f22") if name == "tile" else rgb(rim), rgb(rim))
        board.fill(rounded(0.93, 0.17), rgb(top), rgb(bottom))
        sheet.add(name, board.done())

    sheet.add("ring", light(lambda x, y: 1 - abs(numpy.hypot(x, y) - 0.82) * 7, color="ffe9a8"))
    star = light(lambda x, y: 2.2 * (1 - abs(x) ** 0.55 - abs(y) ** 0.55) + 0.7 * (0.8 - numpy.hypot(x, y)).clip(0), color="ffd060")
    sheet.add("star", star)
    rays = light(lambda x, y: (1 - numpy.hypot(x, y)) * (1.1 + numpy.cos(10 * numpy.arctan2(y, x))), color="ffd870")
    sheet.add("rays", rays)
    sheet.add("slime", slime())
    sheet.save("puzzle")

    pictures.save("puzzle/link_star.png", star)
    pictures.save("puzzle/link_halo.png", light(lambda x, y: 1.3 * (1 - numpy.hypot(x, y))))
    pictures.save("puzzle/link_ring.png", light(lambda x, y: 1 - abs(numpy.hypot(x, y) - 0.8) * 6, color="fff0a0"))
    pictures.save("puzzle/link_beam.png", light(lambda x, y: 1.5 * (1 - numpy.hypot((abs(x) - 0.72).clip(0) / 0.28, y)) * (1 - abs(y)), 128, "ffd040", 40))
    pictures.save("puzzle/link_frame.png", frame("0d1430", "0d1430"), border=[34] * 4)


def slime():
    board, oval = Board(320), lambda x, y, w, h: [(x + px * w, y + py * h) for px, py in ring_of(40)]
    body = [(0.86 * x * (1 - 0.16 * y), -0.3 + y * (0.8 if y > 0 else 0.5)) for x, y in ring_of(80)]
    board.fill(oval(0, -0.78, 0.8, 0.12), (0, 0, 0), alpha=0.5, blur=6)
    board.fill(scaled(body, 1.035, 0, 0.008), rgb("0c3a2c"))
    board.fill(body, rgb("9cf27a"), rgb("169a62"))
    board.fill(oval(0, -0.72, 0.6, 0.16), rgb("b4ffb0"), alpha=0.5, blur=10, within=body)
    board.fill(oval(-0.42, 0.14, 0.13, 0.17), WHITE, alpha=0.7, blur=4, within=body)
    for side in (-1, 1):
        board.fill(oval(0.29 * side, -0.14, 0.16, 0.19), WHITE, rgb("d0e8e0"))
        board.fill(oval(0.27 * side - 0.04, -0.17, 0.08, 0.1), rgb("10202a"))
        board.fill(oval(0.27 * side - 0.07, -0.13, 0.028, 0.035), WHITE)
        board.line([(0.5 * side, 0.12), (0.1 * side, -0.04)], rgb("0c3a2c"), 13)
    board.fill([(0.28 * math.cos(a), -0.42 + 0.2 * math.sin(a)) for a in numpy.linspace(math.pi, 2 * math.pi, 20)], rgb("3a0c1c"), rgb("b02844"))
    for x in (-0.15, 0.15):
        board.fill([(x - 0.05, -0.42), (x + 0.05, -0.42), (x, -0.53)], WHITE)
    crown = [(-0.3, 0.4), (0.3, 0.4), (0.42, 0.84), (0.18, 0.64), (0, 0.94), (-0.18, 0.64), (-0.42, 0.84)]
    board.line(crown + crown[:2], rgb("5c3510"), 8)
    board.fill(crown, rgb("fff0a0"), rgb("e09a1c"))
    board.fill(scaled(ring_of(4), 0.09, 0, 0.55), rgb("ff7080"), rgb("c01028"))
    return board.done()


def burst(count, start, seconds, reach, fall=0):
    """Tracks for the parts bit0, bit1, ...: they fly apart and fade."""
    tracks = []
    for i in range(count):
        angle, far, end = 2 * math.pi * (i + 0.3) / count, reach * (1, 0.7, 0.85)[i % 3], start + seconds
        x, y = far * math.cos(angle), far * math.sin(angle)
        tracks += [track(f"bit{i}", "Position", (start, (0, 0)), (start + seconds * 0.4, (x * 0.7, y * 0.7)), (end, (x, y - fall)), way="Linear"),
                   track(f"bit{i}", "Turn", (start, 40 * i), (end, 40 * i + 200), way="Linear"),
                   track(f"bit{i}", "Color", (start, 1), (start + seconds * 0.6, 1), (end, 0))]
    return tracks


def shatter(start):
    return [track("body", "Scale", (0, 1), (start + 0.08, 1.25), (start + 0.2, 0)), track("flash", "Color", (0, 0), (start + 0.08, 1)),
            track("halo", "Color", (0, 0.5), (start + 0.1, 1), (start + 0.4, 0)), track("halo", "Scale", (start, 1), (start + 0.4, 1.4)),
            track("ring", "Scale", (start + 0.06, 0.4), (start + 0.4, 1.5)), track("ring", "Color", (start + 0.06, 1), (start + 0.4, 0))
            ] + burst(6, start + 0.08, 0.36, 95, 20)


def figure(name, parts, skins, animations, **components):
    skeleton(f"puzzle/{name}.asset", sheet, parts, skins, animations)
    kit.write(f"puzzle/{name}.prefab", node(name, {}, SkeletonGraphic={"data": name + ".asset", "raycastTarget": False}, **components))


def chips():
    bits = lambda picture, count=6: [(f"bit{i}", "root", picture, HIDDEN) for i in range(count)]
    parts = [("halo", "root", "halo", HIDDEN), ("body", "root", "body", {}), ("flash", "body", "flash", HIDDEN),
             ("ring", "root", "ring", HIDDEN)] + bits("bit")
    pop = [track("body", "Scale", (0, 0), (0.18, 1.3), (0.35, 1)), track("flash", "Color", (0, 1), (0.35, 0)), track("halo", "Color", (0, 1), (0.4, 0))]
    moves = {
        "glow": shatter(0),
        "blast": shatter(0.6) + [track("body", "Turn", *[(i * 0.06, (-1) ** i * i) for i in range(11)])],
        "drop": [track("body", "Scale", (0, 1), (0.12, (0.92, 1.08)))],
        "onland": [track("body", "Scale", (0, (1.14, 0.82)), (0.12, (0.96, 1.06)), (0.24, 1)),
                   track("body", "Position", (0, (0, -10)), (0.12, (0, 5)), (0.24, (0, 0)))],
        "Hold": [track("body", "Scale", (0, 1), (0.08, 1.18), (0.2, 1.02)), track("halo", "Color", (0, 0), (0.1, 1)),
                 track("flash", "Color", (0, 0.7), (0.2, 0.1))],
        "tip1": [track("body", "Position", (0, (0, 0)), (0.18, (0, 16)), (0.4, (0, 0))), track("halo", "Color", (0, 0), (0.15, 1), (0.9, 0)),
                 track("body", "Turn", (0, 0), (0.12, 12), (0.28, -10), (0.42, 0)), track("flash", "Color", (0, 0), (0.15, 0.6), (0.7, 0))],
    }
    skins = {"default": {"ring": ("ring", 124), "body": ("blue", 124)}}
    for name in GEMS:
        for skin in (name, "PS" + name):
            skins[skin] = {"body": (skin, 124), "flash": ("flat" + name, 124), "halo": ("halo" + name, 190), "bit": (skin, 34)}
    figure("Line_icon_qiu", parts, skins, {"idle": [], **moves, "boss_appear": pop, "repair": [
        track("flash", "Color", (0, 1), (0.45, 0)), track("body", "Scale", (0, (0, 1.1)), (0.2, 1.2), (0.45, 1)),
        track("ring", "Scale", (0, 0.5), (0.45, 1.4)), track("ring", "Color", (0, 1), (0.45, 0))]})

    rays = track("halo", "Turn", (0, 0), (2, -36), way="Linear")
    figure("Line_icon_x3x5x9", [("halo", "root", "halo", {})] + parts[1:],
           {"default": {"halo": ("rays", 190), "ring": ("ring", 124), "flash": ("star", 150), "bit": ("star", 50)},
            **{name: {"body": (name, 124)} for name in ("X3", "X5", "X7")}},
           {"idle": [rays, track("body", "Scale", (0, 1), (1, 1.07), (2, 1))], **moves,
            "birth": pop[:2] + [track("body", "Turn", (0, -180), (0.4, 0)), track("halo", "Scale", (0, 0), (0.2, 1.8), (0.6, 1))] + burst(6, 0, 0.6, 120)},
           Canvas={"overrideSorting": True})

    figure("Line_icon_gezi", [("body", "root", "body", {})], {"default": {"body": ("block", 128)}}, {"animation": []})
    figure("Line_icon_shikuai", [("body", "root", "body", {})], {f"icon{i}": {"body": (f"icon{i}", 128)} for i in (1, 2, 3)}, {
        "idle": [], "shake": [track("body", "Position", *[(i * 0.04, ((-1) ** i * (7 - i), 0)) for i in range(8)])],
        "appear": [track("body", "Scale", (0, 1.8), (0.15, 0.92), (0.25, 1)), track("body", "Color", (0, 0), (0.1, 1))]})
    figure("Line_icon_diban", [("tile", "root", "tile", {}), ("lit", "root", "lit", HIDDEN)],
           {"default": {"tile": ("tile", 126), "lit": ("lit", 116)}}, {"idle": [], "dakai": [track("lit", "Color", (0, 0), (0.12, 0.9))]})

    def effect(name, picture, size, tracks):
        skeleton(f"puzzle/{name}.asset", sheet, [("flash", "root", "flash", HIDDEN)] + bits("bit", 9),
                 {"default": {"flash": ("star", 190), "bit": (picture, size)}},
                 {"play": tracks + [track("flash", "Color", (0, 1), (0.3, 0)), track("flash", "Scale", (0, 0.6), (0.3, 1.3))]})
        kit.write(f"puzzle/{name}.prefab", thing(Transform={}, SkeletonRenderer={"data": name + ".asset", "animation": "play"}))

    effect("UIEffect_Line_icon_shikuai_suilie", "pebble", 46, burst(9, 0, 0.7, 130, 110))
    effect("UIEffect_Line_icon_shikuai_baodian", "star", 44, burst(9, 0, 0.4, 90))
    skeleton("puzzle/LinkSlime.asset", sheet, [("foot", "root", "", {"position": [0, -140]}), ("body", "foot", "body", {"position": [0, 140]})],
             {"default": {"body": ("slime", 360)}},
             {"idle": [track("foot", "Scale", (0, 1), (0.8, (1.05, 0.94)), (1.6, 1))],
              "hit": [track("foot", "Scale", (0, (1.18, 0.8)), (0.15, (0.94, 1.08)), (0.3, 1)),
                      track("body", "Color", (0, (1, 0.45, 0.45, 1)), (0.3, 1))],
              "fall": [track("foot", "Scale", (0, (1.18, 0.8)), (0.2, (0.85, 1.2)), (0.5, (1.12, 0.2))), track("body", "Color", (0, 1), (0.5, 0.6))],
              "grow": [track("foot", "Scale", (0, (1.12, 0.2)), (0.4, (0.9, 1.12)), (0.6, 1)), track("body", "Color", (0, 0.6), (0.4, 1))]})


def middle(x, y, width, height):
    return at((0.5, 0.5), x, y, width, height)


def objects():
    grows = {"enabled": False, "duration": 0.1}
    kit.write("puzzle/chip.prefab", node("chip", middle(0, 0, 129, 129), Image={"color": "#ffffff00"}, ChipData={}, TweenScale=grows))
    kit.write("puzzle/Cell.prefab", node("Cell", middle(0, 0, 127, 128), TweenScale=grows))
    kit.write("puzzle/chipLine.prefab", image("chipLine", middle(0, 0, 186, 38), "link_beam.png"))
    kit.write("puzzle/UIEffect_Line_icon_qiu_ceshi.prefab", node("Light", {}, image(
        "Ring", middle(0, 0, 150, 150), "link_ring.png",
        TweenScale={"style": "PingPong", "duration": 0.6, "from": [0.94, 0.94, 1], "to": [1.06, 1.06, 1]})))

    def flyer(name, picture, size, *components):
        made = node(name, {}, image("Halo", middle(0, 0, 130, 130), "link_halo.png", "#ffe080c0"), image("Body", middle(0, 0, size, size), picture))
        made["components"] = [made["components"], *components]
        kit.write(f"puzzle/{name}.prefab", made)

    tween = lambda name, kind, ease: {"TweenComponent": {"id": name, "kind": kind, "ease": ease}}
    speed = lambda slowest, fastest: {"SpeedComp": {"MinSpeed": slowest, "MaxSpeed": fastest, "Curve": [[0, 0, 1, 1], [1, 1, 1, 1]]}}
    flyer("LinkCharge", "link_star.png", 130, tween("jump", "LocalMove", "easeOutQuad"), tween("jump_scale", "Scale", "easeOutQuad"),
          tween("fly", "LocalBezier", "easeInSine"), tween("fly_scale", "Scale", "linear"), speed(1800, 3600),
          {"ChargeChipFlyEffect": {"FlySpeedComp": "", "JumpHeight": 60, "JumpDuration": 0.12, "FirstCtrAngle": 40, "JumpCurve": [[0, 0.4, 0, 0]]}})
    flyer("LinkScore", "gem_red.png", 64, tween("fly", "LocalBezier", "easeInSine"), speed(900, 1800),
          {"RandomRangeValue": {"Name": "First Ctr Angle", "MinValue": 20, "MaxValue": 80}},
          {"RandomRangeValue": {"Name": "First Ctr Length", "MinValue": 0.3, "MaxValue": 0.6}},
          {"ScoreFlyEffect": {"FlyAnimation": "", "SpeedComp": "", "delayDestroyTime": 0}})


def circle(x, y, r):
    return [(x + r * px, y + r * py) for px, py in ring_of(32)]


def spark(x, y, r, points=4, inner=0.28):
    return [[(x + r * px, y - r * py) for px, py in ring_of(points, inner=inner)]]


CARDS = [
    ("e04848", [[[(9, 2), (21, 11), (17, 16.4), (5, 7.4)]], [[(10, 11), (12.6, 13), (5.6, 22.4), (3, 20.4)]]]),
    ("38b058", [[circle(12, 12, 10), circle(8, 9, 8.5)], spark(8, 9, 5)]),
    ("f09a28", [spark(12, 12, 12, inner=0.2), [circle(12, 12, 7), circle(12, 12, 5.8)]]),
    ("3890f0", [[[(2, 21), (4, 11), (10, 4), (16, 6), (20, 12), (22, 21)], [(10, 7), (13, 12), (11, 19), (11, 12)]]]),
    ("a050e0", [[[(12, 1.5), (17.6, 11), (6.4, 11)]], [circle(12, 15, 7), circle(9.6, 16, 1.8)]]),
    ("e8509c", [spark(11, 13.5, 10, 5, 0.45), spark(20, 4, 3.6)]),
]


def link_screen():
    def framed(name, rect, *children, **components):
        return node(name, rect, *children, Image={"sprite": "link_frame.png", "type": 1}, **components)

    cards = []
    for i, (color, shapes) in enumerate(CARDS):
        pictures.save(f"puzzle/link_card{i + 1}.png", pictures.icon(shapes, 128))
        cards.append(framed(f"Card{i + 1}", middle(-108 + 216 * (i % 2), 274 - 274 * (i // 2), 206, 264),
                            panel("Face", fill(12, 12, 12, 12), color="#" + color + "70"),
                            image("Halo", middle(0, 36, 190, 190), "link_halo.png", "#" + color),
                            image("Icon", middle(0, 36, 116, 116), f"link_card{i + 1}.png", Shadow={"effectDistance": [0, -4]}),
                            label("Title", middle(0, -62, 190, 40), "", 30, GOLD, CENTRE, f"puzzle_card_{i + 1}", Shadow={}),
                            label("About", middle(0, -96, 190, 30), "", 19, INK, CENTRE, f"puzzle_card_about_{i + 1}"), Button={}))
    gauges = [node(f"Gauge{i + 1}", middle(0, -110 - 60 * i, 340, 56), image("Gem", at((0, 0.5), 0, 0, 56, 56), f"gem_{name}.png"),
                   panel("Bar", fill(68, 15, 0, 15), panel("Fill", fill(3, 3, 3, 3), color="#" + color), color="#26345c"))
              for i, (name, (color, _)) in enumerate(GEMS.items())]
    width, height = 7 * 127, 6 * 128
    layer = lambda name, **components: node(name, middle(0, 0, 0, 0), **components)
    kit.write("puzzle/UI-Link.prefab", screen(
        node("Shade", fill(), Image={"color": "#0a1028c8"}),
        node("Cards", middle(-712, 0, 432, 812), *cards),
        framed("Foe", middle(712, 0, 422, 812),
               image("Halo", middle(0, 170, 400, 400), "link_halo.png", "#3c78c070"),
               node("Slime", middle(0, 150, 300, 300), SkeletonGraphic={"data": "LinkSlime.asset", "raycastTarget": False},
                    **{"Chess.Common.SpineGraphicInstance": {}}),
               label("Name", middle(0, 356, 380, 48), "", 36, GOLD, CENTRE, key="puzzle_foe"),
               label("Won", middle(0, 200, 390, 110), "", 78, GOLD, CENTRE, key="puzzle_victory", Shadow={}),
               panel("Life", middle(0, -36, 340, 40), panel("Fill", fill(4, 4, 4, 4), color="#e0384c"),
                     label("Text", fill(), "", 24, INK, CENTRE, Shadow={}), color="#26345c"), *gauges),
        framed("Frame", middle(0, 0, width + 44, height + 44)),
        node("mask", middle(0, 0, width + 16, height + 16),
             node("root", middle(-3 * 127, -2.5 * 128, 0, 0), layer("cells"), layer("block"),
                  layer("lines", Canvas={"overrideSorting": True, "sortingOrder": 13})),
             Canvas={"overrideSorting": True, "sortingOrder": 11}, RectMask2D={}),
        layer("Flights", Canvas={"overrideSorting": True, "sortingOrder": 20}),
        InitLinkGame={}))


def cues():
    soft = {"category": "Effects", "bus": "Screen", "limit": 3, "volume": 0.3}
    chime = sounds.sequence(1, *[(i * 0.05, sounds.pluck(hertz, 0.7, 5)) for i, hertz in enumerate((784, 988, 1175, 1568))])
    sounds.sheet("Puzzle", First=(sounds.pluck(659, 0.25, 12), soft), Next=(sounds.pluck(880, 0.25, 12), soft),
                 Land=(sounds.pluck(190, 0.12, 30) + 0.3 * sounds.rush(0.12, 8, 50), soft), Open=(chime, soft))


cues()
paint()
chips()
objects()
link_screen()
