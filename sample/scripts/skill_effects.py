"""What skills show and sound: shots, blasts, marks and beams. All have y as up, and suit a soldier who is 1 high."""
import numpy

import kit
from kit import pictures
from kit.effects import *
from kit.models import Model
from kit.sounds import pluck, rush, sequence, sheet, times

x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 128)] * 2)
edge = lambda distance: (distance * 40).clip(0, 1)


def mark(name, alpha, white=None, keywords=()):
    shade = numpy.dstack([numpy.full(alpha.shape, 255)] * 3) if white is None else white
    pictures.save(f"skills/{name}.png", numpy.dstack([shade, alpha * 255]), mips=True)
    kit.write(f"skills/{name}.mat", {"shader": "GroundMark", "keywords": keywords, "values": {"_MainTex": f"{name}.png"}})


# Discs in the left half, one above the other, and a lane in the right: a warning picks its own by its texture's scale and offset.
r = numpy.hypot(x, y)
disc = edge(0.98 - r) * (0.28 + 0.35 * r ** 4 + 0.4 * edge(r - 0.9))
lane = edge(0.98 - abs(x)) * edge(0.98 - abs(y)) * (0.28 + 0.3 * x ** 4 + 0.4 * edge(numpy.maximum(abs(x), abs(y)) - 0.86))
mark("early_warn", numpy.block([[disc, lane], [disc, lane]]).clip(0, 1), keywords=["_DARK_IS_CLEAR"])

# A white core that wanders in a blue glow.
off = abs(x - 0.3 * numpy.sin(y * 3 * numpy.pi) * numpy.sin(y * 7.3) * (1 - y ** 2))
core = (1 - off * 6).clip(0, 1)[..., None]
mark("lightning", (1.25 - 1.9 * off).clip(0, 1) ** 1.5, numpy.array([90, 170, 255]) * (1 - core) + 255 * core)

flat = lambda p: p[:2]
Model(1).box(0, -0.02, -0.05, 0.04, 0.04, 0.7, "e8d8b0").box(0, -0.04, 0.33, 0.08, 0.08, 0.12, "505860").box(0, -0.05, -0.36, 0.1, 0.1, 0.12, "ffffff") \
    .save("skills/Arrow.gltf", uvs=flat)
Model(1).tower(6, 0, 0, -0.4, 0.4, 0.3, 0.55, "8c8478").tower(6, 0, 0, 0, 0.4, 0.55, 0.3, "a8a094").save("skills/Stone.gltf", uvs=flat)


def effect(name, *systems, **more):
    kit.write(f"skills/fx_{name}.asset", tree(*systems, **more))


def once(look, life, speed, size, count, **more):
    return system(look, life, speed, size, burst=count, every=0.1, loop=False, **more)


def solid(mesh, size, **more):
    """It is gone the moment that it lands."""
    return system("rubble", 9, 0, size, burst=1, every=9, fade=("ffffff",), renderer={"RenderMode": "Mesh", "Mesh": mesh, "Alignment": "Local"}, **more) \
        | {"StopDelay": 0}


def core(tint, size):
    return system("spark", 9, 0, size, burst=1, every=9, color=colors(tint), Custom=on(Data1={"Mode": "Color", "Color": colors("900000")})) | {"StopDelay": 0}


def wake(look, tint, size, life=0.35, rate=60, grow=(1, 0.2)):
    return system(look, life, 0.15, size, rate=rate, color=colors(tint), grow=grow, main=WORLD, Shape=shape("Sphere", 0.03))


def sparks(tint, count, speed, height=0.0, size=0.09):
    return once("spark", (0.25, 0.45), speed, size, count, color=colors(tint), renderer=STRETCHED, Shape=shape("Sphere", 0.08, Position=[0, height, 0]))


def glint(tint, size, height=0.0, life=0.18):
    return once("spark", life, 0, size, 1, color=colors(tint), grow=(0.5, 1, 0.8), Shape=shape("Sphere", Position=[0, height, 0]))


def ring(tint, size, life=0.5):
    return once("ripple", life, 0, size, 1, color=colors(tint), grow=(0.15, 0.75, 1), renderer=FLAT, Shape=shape("Sphere", Position=[0, 0.08, 0]))


def dust(count, speed, size, tint="c8b490b0", life=(0.6, 0.9)):
    return once("puff", life, speed, size, count, color=colors(tint), grow=(0.6, 1.2, 1.5), Shape=shape("Circle", 0.2, Position=[0, 0.2, 0], **UP),
                LimitVelocityOverLifeTime=on(LimitX=amount(0.3), Dampen=0.12))


def flames(count, speed, size):
    return once("flame", (0.35, 0.6), speed, size, count, fade=FIERY, grow=(0.6, 1.1, 0.8), main=SPUN, Shape=shape("Hemisphere", 0.2, Position=[0, 0.25, 0], **UP),
                TextureSheetAnimation=on(NumTilesX=2, NumTilesY=2, FrameOverTime=goes(0, 1), StartFrame=[0, 4], CycleCount=1))


def rubble(count):
    return once("rubble", 0.7, (1, 2), (0.08, 0.18), count, color=colors("a08c74"), fade=("ffffff",), grow=(1, 1, 0.4), main=TUMBLED,
                Shape=shape("Hemisphere", 0.2, **UP), VelocityOverLifeTime=drift(SpeedY=goes(3.5, -5)), RotationOverLifeTime=TUMBLING,
                renderer={"RenderMode": "Mesh", "Mesh": "Rubble.gltf", "Alignment": "Local"})


def rising(tint, radius, rate):
    return system("spark", (0.6, 0.9), 0, (0.14, 0.24), rate=rate, color=colors(tint), grow=(1, 0.3), Shape=shape("Circle", radius, RadiusThickness=0.3, **UP),
                  VelocityOverLifeTime=drift(SpeedY=1.5))


UP, FLAT = {"Rotation": [-90, 0, 0]}, {"RenderMode": "HorizontalBillboard"}
effect("arrow", solid("Arrow.gltf", 1), wake("spark", "ffffff90", 0.1, life=0.18))
effect("stone", solid("Stone.gltf", 0.4, RotationOverLifeTime=TUMBLING), wake("puff", "d0c8b870", 0.3, rate=30, grow=(0.7, 1.3)))
effect("fireball", core("ff7020", 0.9), wake("spark", "ff8828", 0.55), wake("puff", "48403860", 0.4, life=0.7, rate=20, grow=(0.6, 1.6)))
effect("bolt", core("ffe070", 0.55), wake("spark", "ffd050", 0.3))
effect("wisp", core("50f0a0", 0.7), wake("spark", "40e0a0", 0.4))
effect("spark", glint("fff4c0", 0.7), sparks("ffe080", 8, (1.5, 3)), duration=0.5)
effect("explosion", ring("ffd890c0", 3), dust(8, (1.5, 2.5), 0.8, "70686090"), rubble(7), flames(9, (0.8, 2), (0.4, 0.7)), sparks("ffd060", 14, (3, 5), 0.3),
       duration=1.1)
effect("dust", ring("e8dcc0a0", 3), dust(14, (2, 3.5), 0.7), duration=1)
effect("muzzle", glint("ffe8a0", 1.4), once("puff", (0.5, 0.8), (1, 3), 0.5, 8, color=colors("e8e4dcb0"), grow=(0.6, 1.6), Shape=shape("Cone", 0.05, Angle=16),
                                            LimitVelocityOverLifeTime=on(LimitX=amount(0.3), Dampen=0.15)), duration=0.9)
effect("death", dust(5, (0.4, 0.9), 0.45),
       once("spark", (0.7, 1), 0.15, (0.15, 0.3), 5, color=colors("e0ecffc0"), Shape=shape("Sphere", 0.2), VelocityOverLifeTime=drift(SpeedY=1.3)), duration=1.1)
for name, tint in (("clash_self", "ffd860"), ("clash_foe", "ff8050")):
    effect(name, glint("ffffff", 0.9, 0.6), sparks(tint, 14, (2, 4), 0.6), dust(3, (0.4, 0.9), 0.5), duration=0.9)
effect("appear", ring("c0e8ff", 1.6), once("spark", 0.5, 0, 0.2, 12, color=colors("c0e8ff"), Shape=shape("Circle", 0.35, **UP), VelocityOverLifeTime=drift(SpeedY=(1, 2.5))),
       duration=0.6)
# These last as long as their event, or as whoever shows them likes.
effect("buff", rising("ffe070", 0.55, 26), system("ripple", 0.9, 0, 1.7, rate=2.2, color=colors("ffd040c0"), grow=(0.5, 1), renderer=FLAT,
                                                  Shape=shape("Sphere", Position=[0, 0.08, 0])))
effect("charge", core("70c8ff", 0.6), system("spark", 0.35, -2.2, 0.14, rate=50, color=colors("a0e0ff"), Shape=shape("Sphere", 0.8, RadiusThickness=0)))
effect("gallop", system("puff", 0.7, 0.3, 0.5, rate=28, color=colors("c8b49090"), grow=(0.5, 1.4), main=WORLD, Shape=shape("Sphere", 0.1, Position=[0, 0.15, -0.2])))

t = times(1.2)
heard = {"category": "Effects", "bus": "World", "near": 12, "far": 70, "limit": 3}
boom = lambda seconds, hertz: rush(seconds, 60, 4) + 0.8 * pluck(hertz, seconds, 5, (1, 0.3))
sheet("Skills",
      Blast=(boom(1.1, 55), heard | {"volume": 0.55}),
      Zap=(rush(0.5, 2, 5) * (1 + numpy.sign(numpy.sin(2 * numpy.pi * 70 * times(0.5)))), heard | {"volume": 0.25}),
      Hooves=(sequence(1.5, *[(i * 0.3 + k * 0.07, rush(0.06, 40, 45, i + k)) for i in range(5) for k in range(3)]), heard | {"volume": 0.35}),
      Swell=(numpy.sin(2 * numpy.pi * (70 * t + 90 * t * t) + 2 * numpy.sin(2 * numpy.pi * 35 * t)) * numpy.sin(numpy.pi * t / 1.2), heard | {"volume": 0.35}),
      Cannon=(boom(0.8, 80) + 0.6 * rush(0.8, 6, 25), heard | {"volume": 0.5}),
      Thud=(boom(0.4, 62) * numpy.exp(-8 * times(0.4)), heard | {"volume": 0.45}))
