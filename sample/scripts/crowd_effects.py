"""What the crowd plays: effects made of entities, effects that are scene objects, ground marks and curves."""
import numpy

import kit
from kit import pictures
from kit.effects import *
from kit.models import Model
from kit.templates import thing

x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 128)] * 2)
r, angle = numpy.hypot(x, y), numpy.arctan2(y, x)
edge = lambda distance: (distance * 40).clip(0, 1)


def material(name, alpha, shader="EntityParticle", linear=True):
    pictures.save(f"crowd/{name}.png", numpy.dstack([numpy.full(alpha.shape, 255)] * 3 + [alpha * 255]), mips=True)
    kit.write(f"crowd/{name}.mat", {"shader": shader, "keywords": ["_LINEAR"] * (linear and shader == "EntityParticle"),
                                    "values": {"_MainTex": f"{name}.png"}})


flames = [(1.7 * (1 - r * (1.15 + 0.2 * numpy.sin(3 * angle + 2 * i) + 0.12 * numpy.sin(5 * angle - i)))).clip(0, 1) for i in range(4)]
material("flame", numpy.block([flames[:2], flames[2:]]))
material("puff", (1.3 * (1 - r)).clip(0, 1) ** 1.5)
material("spark", (1.8 * (1 - r)).clip(0, 1) ** 2)
material("ripple", (1 - abs(r - 0.75) * 4.5).clip(0, 1))
material("paper", numpy.ones((4, 4)))
material("streak", (1.4 - 1.4 * abs(y)).clip(0, 1), linear=False)
material("mote", (1.8 * (1 - r)).clip(0, 1) ** 2, "effect")
material("disc", edge(1 - r) * (0.3 + 0.35 * r ** 4 + 0.5 * edge(r - 0.92)), "GroundMark")
material("plain", numpy.full((4, 4), 0.85), "GroundMark")
material("plot", 0.3 + 0.6 * edge(numpy.maximum(abs(x), abs(y)) - 0.9) + 0.25 * edge(numpy.sin((x + y) * 14)), "GroundMark")
material("arrow", 0.85 * numpy.where(y < -0.4, edge((y + 1) / 0.6 - abs(x)), edge(0.4 - abs(x))), "GroundMark")
material("scorch", ((1 - x) * 0.8).clip(0, 0.9) * (0.8 + 0.2 * numpy.sin(y * 12 * numpy.pi)), "GroundMark")
material("beam", (1.5 - 1.5 * abs(x)).clip(0, 1) ** 2, "GroundMark")
material("water", edge(1 - r) * (1 - 0.35 * r ** 6), "GroundMark")
Model(1).box(0, -0.35, 0, 1, 0.7, 0.6, "ffffff").save("crowd/Rubble.gltf", uvs=lambda p: p[:2])
kit.write("crowd/rubble.mat", {"shader": "lit"})


def effect(name, *systems, **more):
    """These are made with z as up."""
    kit.write(f"crowd/{name}.asset", tree(*systems, **more))


fire = lambda main={}: system("flame", (0.5, 0.9), (1.2, 2.2), (0.6, 0.9), burst=5, every=0.1, fade=FIERY, grow=(0.7, 1, 0.7, 0.25), main=SPUN | main,
                              Shape=shape("Cone", 0.35, Angle=4), RotationOverLifeTime=on(AngularVelocityZ=amount((-2, 2))),
                              TextureSheetAnimation=on(NumTilesX=2, NumTilesY=2, FrameOverTime=goes(0, 1), StartFrame=[0, 4], CycleCount=2))
smoke = system("puff", (2, 2.8), 0.25, 0.8, rate=9, color=colors("58545080"), fade=("ffffff00", "ffffffff", "ffffff80", "ffffff00"), grow=(0.7, 2),
               Shape=shape("Hemisphere", 0.3, Position=[0, 0, 1.1]), VelocityOverLifeTime=drift(SpeedZ=0.9, SpeedX=goes(0, 0.4)))
embers = system("spark", (0.6, 1.2), (1.5, 3), 0.07, rate=25, color=colors("ffd060"), renderer=STRETCHED, Shape=shape("ConeVolume", 0.3, Angle=22, Length=0.8))
effect("Bonfire", fire(), smoke, embers, lods=(0, 1, 2))
effect("TorchFlame", fire(WORLD))
effect("Fountain", system("spark", (1.2, 1.5), (7, 8.5), 0.24, rate=30, color=colors("ffb040", second="fff0a0"), Shape=shape("Cone", 0.1, Angle=13),
                          VelocityOverLifeTime=drift(SpeedZ=goes(0, -14)), Trail=trail("ffffffff", "ff804000", life=0.3), renderer={"TrailMaterial": "streak.mat"}))
effect("Debris", system("rubble", 1.1, (1, 1.5), (0.14, 0.3), burst=7, every=0.25, color=colors("a08c74"), fade=("ffffff",), grow=(1, 1, 1, 0.3), main=TUMBLED,
                        Shape=shape("Hemisphere", 0.3), VelocityOverLifeTime=drift(SpeedZ=goes(5, -6.5)), RotationOverLifeTime=TUMBLING,
                        renderer={"RenderMode": "Mesh", "Mesh": "Rubble.gltf", "Alignment": "Local"}))
effect("Vortex", system("spark", 2, 0, 0.26, burst=6, every=0.1, color=colors("8040ff", second="c050ff"), Shape=shape("Circle", 0.25, RadiusThickness=0),
                        VelocityOverLifeTime=drift(OrbitalZ=0.12, Radial=0.9, SpeedZ=1.3), Custom=on(Data1={"Mode": "Vector", "Value": [goes(1, 0.2, 0, 0)]})))
rain = system("spark", 0.6, -4.5, 0.06, burst=8, every=0.1, color=colors("d0e8ff"), fade=("ffffff",), renderer={"RenderMode": "VerticalBillboard"},
              main={"StartSizeSeparateAxes": True, "StartSizeY": amount(0.5)}, Shape=shape("Box", Position=[0, 0, 2.9], Scale=[1.4, 1.4, 0.3]))
effect("Shower", rain, system("ripple", 0.7, 0, 0.9, rate=14, color=colors("3888f0"), grow=(0.1, 1), renderer={"RenderMode": "HorizontalBillboard"},
                              Shape=shape("Box", Position=[0, 0, 0.04], Scale=[1.1, 1.1, 0])),
       system("puff", 3, 0, 1.3, rate=10, color=colors("e8ecf4"), fade=("ffffff00", "ffffffff", "ffffffff", "ffffff00"), Shape=shape("Box", Position=[0, 0, 3.1], Scale=[1.4, 1, 0.3])))
effect("Confetti", system("paper", 1.8, (2, 4), 0.12, burst=40, every=0.6, color=colors("ff2020", second="20ffff"), main=TUMBLED, renderer={"RenderMode": "None"},
                          Shape=shape("Sphere", 0.1, Position=[0, 0, 1.9]), RotationOverLifeTime=TUMBLING, LimitVelocityOverLifeTime=on(LimitX=amount(0.3), Dampen=0.15)))
for name, tint in (("Bolt", "ffe070"), ("Fireball", "ff6020"), ("Wisp", "40c8ff")):
    effect(name, system("spark", 0.45, 0.2, 0.34, rate=60, color=colors(tint), grow=(1, 0.2), main=WORLD, Shape=shape("Sphere", 0.03)),
           system("spark", 9, 0, 0.6, burst=1, every=9, color=colors(tint), Custom=on(Data1={"Mode": "Color", "Color": colors("800000")})))
effect("Impact", system("spark", 0.4, (2, 4), 0.1, burst=20, every=0.1, loop=False, color=colors("fff0a0"), renderer=STRETCHED, Shape=shape("Sphere", 0.1)), duration=0.6)


def motes(name, main, **more):
    return thing(name, ParticleSystem={"main": main, "colorOverLife": [{"time": 0.5, "color": "#ffffffff"}, {"time": 1, "color": "#ffffff00"}], **more},
                 ParticleSystemRenderer={"materials": ["mote.mat"]})


kit.write("crowd/Aura.prefab", motes(None, {"startLifetime": 1.3, "startSpeed": 0, "startSize": [0.2, 0.4], "force": [0, 3, 0]},
                                     emission={"rateOverTime": 110}, shape={"kind": "Circle", "radius": 0.7, "thickness": 0}))
kit.write("crowd/Beacon.prefab", thing(children=[thing("Scaled", children=[
    motes("Core", {"startLifetime": 1, "startSpeed": 2, "startSize": 0.5, "startColor": "#70e0ff"}, emission={"rateOverTime": 40}),
    motes("Spray", {"startLifetime": 1.4, "startSpeed": [2.5, 3.5], "startSize": 0.14, "force": [0, -4.5, 0]}, emission={"rateOverTime": 120},
          shape={"kind": "Cone", "angle": 20, "radius": 0.1})])],
    EffectInfo={"Duration": 5, "Loop": True, "ScaleTransform": "Scaled", "LodLevelCount": 2,
                "Particles": [{"ParticleSystem": "Scaled/Core"}, {"ParticleSystem": "Scaled/Spray"}],
                "ChildrenConfig": [{"Renderer": "Scaled/Core", "Lod": 0}, {"Renderer": "Scaled/Spray", "Lod": 1}]}))

samples = numpy.linspace(0, 1, 33)
pulse = lambda *values: {"Frames": [[value, 0, 0, 0] for value in values]}
kit.write("crowd/CrowdCurves.asset", {"CrowdCurves": {
    "sideways": {"Frames": (1.8 * numpy.sin(samples * 2 * numpy.pi)).tolist()}, "upwards": {"Frames": (1.5 * numpy.sin(samples * numpy.pi)).tolist()},
    "dash": {"Frames": (samples * samples * (3 - 2 * samples)).tolist()}, "swell": {"Frames": [1, 1.25, 1.15, 1.05, 1]},
    "flash": {"EffectId": 1, "Color": "#ffffff", "Duration": 0.5, "ParamCurve": pulse(0.9, 0.8, 0)},
    "rim": {"EffectId": 2, "Color": "#ffe030", "Duration": 0.6, "ParamCurve": pulse(0.35, 1)}}})
