"""Effects made of entities: particle systems, and the trees that hold them."""
from kit import rgb


def goes(*frames):
    return {"Min": {"Frames": frames}, "mode": "Curve"}


def amount(value):
    """A number, (least, most), or a curve."""
    if isinstance(value, tuple):
        return {"Min": {"Frames": value[:1]}, "Max": {"Frames": value[1:]}, "mode": "TwoConstants"}
    return value if isinstance(value, dict) else {"Min": {"Frames": [value]}}


def colors(*texts, second=None):
    frames = lambda texts: {"Frames": [[byte / 255 for byte in (*rgb(text), 255)[:4]] for text in texts]}
    return {"Min": frames(texts)} | ({"Max": frames([second])} if second else {})


def on(**fields):
    return {"Enabled": True, **fields}


def shape(kind, radius=0.0, **more):
    return on(ShapeType=kind, Radius=radius, **{"Arc": 360, "RadiusThickness": 1} | more)


def drift(**curves):
    return on(SpeedModifier=amount(1), **{name: amount(value) for name, value in curves.items()})


def system(look, life, speed, size, rate=0, burst=0, every=5, color=colors("ffffff"), fade=("ffffffff", "ffffffff", "ffffff00"), grow=None,
           loop=True, main={}, renderer={}, **modules):
    """Shapes emit along z."""
    absent = "Shape VelocityOverLifeTime LimitVelocityOverLifeTime SizeOverLifeTime RotationOverLifeTime TextureSheetAnimation Trail Custom"
    return {name: {} for name in absent.split()} | modules | ({"SizeOverLifeTime": on(SizeX=goes(*grow))} if grow else {}) | {
        "StopDelay": 3, "ColorOverLifeTime": on(Color=colors(*fade)), "Renderer": {"Material": look + ".mat", "ApplyActiveColorSpace": True} | renderer,
        "Main": {"Duration": every, "Loop": loop, "StartLifeTime": amount(life), "StartSpeed": amount(speed), "StartSizeX": amount(size),
                 "StartColor": color, "MaxParticles": 128} | main,
        "Emission": {"RateOverTime": amount(rate), "Bursts": [{"Count": amount(burst)}]}}


def tree(*systems, lods=(), duration=0):
    children = [{"ParticleSystem": one, "Lod": lod} for one, lod in zip(systems, lods or [0] * len(systems))]
    return {"EffectEntityData": {"Duration": duration, "LodLevelCount": 3, "ChildrenData": children, "Children": list(range(len(children)))}}


def trail(*fade, width=0.14, life=0.35):
    return on(Ratio=1, LifeTime=amount(life), WidthOverTrail=goes(width, 0), ColorOverTrail=colors(*fade), ColorOverLifetime=colors("ffffff"),
              InheritParticleColor=True, MinVertexDistance=0.05)


WORLD, SPUN = {"SimulationSpace": "World"}, {"StartRotationZ": amount((0, 6.28))}
TUMBLED = {"StartRotationSeparateAxes": True} | {"StartRotation" + axis: amount((0, 6.28)) for axis in "XYZ"}
TUMBLING = on(SeparateAxes=True, **{"AngularVelocity" + axis: amount((-6, 6)) for axis in "XYZ"})
STRETCHED = {"RenderMode": "Stretch", "LengthScale": 1.5, "VelocityScale": 1.6}
FIERY = "fff4b0ff", "ffc030f0", "f86818d0", "a0281000"
