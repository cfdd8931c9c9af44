"""What stands and walks on the map, the red of blocked land, and the map's screen."""
import numpy

import kit
from kit import pictures, rgb
from kit.buildings import *
from kit.models import Model
from kit.screens import *
from kit.templates import fades, particles, shown, thing

WHITE = "ffffff"


def parts(name, model, scale, *more, dyed=BLUE):
    """What had that colour is a part of its own, which takes its owner's."""
    hue = lambda tint: numpy.divide(tint, sum(tint))
    plain, owned = Model(), Model()
    for face, normal, tints in model.faces:
        if numpy.allclose(hue(tints[0]), hue(rgb(dyed)), atol=0.01):
            owned.faces.append((face, normal, [[min(255, sum(tint) * 255 // sum(rgb(dyed)))] * 3 for tint in tints]))
        else:
            plain.faces.append((face, normal, tints))
    plain.save(f"map/{name}.gltf")
    below = list(more)
    if owned.faces:
        owned.save(f"map/{name}_owned.gltf")
        below.append(thing("Owned", tag="ChangeColor", **shown(name + "_owned.gltf", "Stone.mat")))
    return thing("Body", children=below or None, Transform={"scale": [scale] * 3}, **shown(name + ".gltf", "Stone.mat"))


def clip(name, path, kind, *keys):
    kit.write(f"map/{name}.asset", {"AnimationClip": {"wrap": "Loop", "tracks": [
        {"path": path, "kind": kind, "keys": [{"time": time, "value": value} for time, value in keys]}]}})
    return {"clips": [{"name": name, "clip": name + ".asset"}]}


x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 32)] * 2)
pictures.save("map/map_puff.png", numpy.dstack([x * 0 + 235] * 3 + [(1 - numpy.hypot(x, y)).clip(0) * 330]))
pictures.save("map/map_dash.png", numpy.dstack([x * 0 + 255] * 3 + [(0.55 - abs(x + abs(y) * 0.5 - 0.2)).clip(0) * 2000 * (abs(y) < 0.9)]),
              wrap="repeat", mips=True)
kit.write("map/MapSmoke.mat", {"shader": "effect", "values": {"_BaseMap": "map_puff.png"}})
kit.write("map/MapLine.mat", {"shader": "effect", "values": {"_BaseMap": "map_dash.png", "_BaseMap_ST": [1.8, 1, 0, 0], "_USpeed": -1}})
kit.write("map/MapPanes.mat", {"shader": "unlit", "values": {"_Color": [1, 0.8, 0.4, 1]}})
kit.write("map/MapMarker.mat", {"shader": "unlit"})
kit.write("map/MoveCityObstacle.mat", {"shader": "unlit", "queue": 3100, "values": {
    "_Color": [1, 0.1, 0.06, 0.42], "_SrcBlend": 5, "_DstBlend": 10, "_ZWrite": 0, "_ZTest": 8, "_Cull": 0}})
kit.write("map/MoveCityObstacle.prefab", thing(Transform={}))
kit.write("map/MapOrbit.prefab", thing(VirtualCamera={"followOffset": [0, 11, -19], "orbitSpeed": 45}))

keep = castle()
panes(keep).save("map/MapCastle_panes.gltf")
Model(1).box(0.8, 0, 0, 1.6, 0.95, 0.06, WHITE).save("map/MapFlag.gltf")
smoke = particles("Smoke", [0.45, 2.3, 0], "MapSmoke.mat",
                  {"startLifetime": [2, 3], "startSpeed": [0.3, 0.45], "startSize": [0.35, 0.55], "force": [0.12, 0, 0.02], "worldSpace": True},
                  emission={"rateOverTime": 3}, shape={"kind": "Cone", "radius": 0.04, "angle": 10}, colorOverLife=fades((0, 0), (0.1, 0.6), (1, 0)))
kit.write("map/MapCastle.prefab", thing(children=[
    parts("MapCastle", keep, 0.42,
          thing("Flag", tag="ChangeColor", Transform={"position": [0, 8.7, 1.3]}, **shown("MapFlag.gltf", "Stone.mat")),
          thing("Windows", active=False, **shown("MapCastle_panes.gltf", "MapPanes.mat"))),
    thing("Lamp", Transform={"position": [0, 1.1, -1.9]}, Light={"kind": "Point", "color": "#ff9450", "intensity": 0.95, "range": 5}), smoke],
    Animation=clip("MapCastle@wave", "Body/Flag", "Rotation", (0, [0, -22, 0]), (0.7, [0, 22, 0]), (1.4, [0, -22, 0])),
    CSTimeOfDayPrefab={"TimeFrames": [{}, {"Objects": ["Body/Windows"], "Lights": ["Lamp"]}]}))


def farm():
    model = Model(0.85).box(0, 0, 0, 4.6, 0.06, 3.6, "7a5c3e")
    for row in range(5):
        model.box(-0.9, 0.06, row * 0.66 - 1.32, 2.5, 0.3, 0.42, "e6c452")
    return model.box(1.4, 0, 0.5, 1.4, 1.1, 1.7, CREAM).roof(1.4, 1.05, 0.5, 1.8, 0.9, 2.1, "c0543a").tower(6, 1.5, -1.1, 0, 0.8, 0.5, 0.1, GOLD)


def sawmill():
    model = Model(0.85).box(0.8, 0, 0.4, 2.2, 1.1, 1.7, "a8754a").roof(0.8, 1.05, 0.4, 2.7, 0.9, 2.2, "6d5140")
    for x, y in ((-1.7, 0), (-1.3, 0), (-0.9, 0), (-1.5, 0.36), (-1.1, 0.36), (-1.3, 0.72)):
        model.box(x, y, -0.3, 0.36, 0.36, 2, "c99a5e")
    return model.tower(6, 0.6, -1.3, 0, 0.35, 0.35, 0.32, "d8b070")


def quarry():
    model = Model(0.85).tower(6, -0.4, 0.5, 0, 1.2, 1.8, 1.2, "9a968c").tower(5, -0.6, 0.6, 1.2, 0.8, 1.1, 0.4, "b0aca2")
    for x, z in ((1.3, -1), (0.5, -1.4), (1.8, -0.3)):
        model.box(x, 0, z, 0.6, 0.5, 0.6, "d8d2c2")
    return model.box(1.4, 0, 0.7, 0.14, 2.3, 0.14, WOOD).box(1.3, 2.2, 0.1, 0.14, 0.14, 1.6, WOOD).box(-0.4, 0, -1.05, 0.8, 0.85, 0.2, "33291f")


for row, model in ((101, farm()), (201, sawmill()), (301, quarry())):
    kit.write(f"map/MapMine{row}.prefab", thing(children=[parts(f"MapMine{row}", model, 0.45)]))

column = Model()
for x, z in ((0, 0.9), (-0.4, 0), (0.4, 0), (-0.4, -0.8), (0.4, -0.8)):
    column.faces += [([(a + x, b, c + z) for a, b, c in face], normal, tints) for face, normal, tints in soldier(z > 0).faces]
kit.write("map/MapMarch.prefab", thing(
    children=[parts("MapMarch", column, 0.7)],
    Animation=clip("MapMarch@walk", "Body", "Position", (0, [0, 0, 0]), (0.2, [0, 0.05, 0]), (0.4, [0, 0, 0]))))
kit.write("map/MapLine.prefab", thing(LineRenderer={
    "materials": ["MapLine.mat"], "useWorldSpace": True, "textureMode": "Tile", "startWidth": 0.3, "endWidth": 0.3,
    "startColor": "#fff2c0c0", "endColor": "#fff2c0c0"}))

badge = Model(1).tower(6, 0, 0, 0, 0.5, 1.25, 1.2, "182030").tower(6, 0, 0, 0.5, 0.1, 0.95, 0.9, BLUE)
marker = parts("MapMarker", badge, 1)
for part in (marker, *marker["children"]):
    part["components"]["MeshRenderer"] = {"materials": ["MapMarker.mat"], "castShadows": "Off"}
kit.write("map/MapMarker.prefab", thing(children=[marker]))

ORDERS = ("Home", "Coast", "Mountains", "Move castle", "Fly-over", "Tower view", "Orbit")
kit.write("screens/UI-World.prefab", screen(
    node("Loading", fill(),
         label("Text", at((0.5, 0.5), 0, 50, 900, 70), "The land is being laid out", 40, GOLD, CENTRE),
         panel("Bar", at((0.5, 0.5), 0, -30, 900, 30), panel("Done", fill(high=(0, 1)), color="#d9a441"), color="#0c1424"),
         Image={"color": "#141f33"}),
    node("Play", fill(),
         panel("Caption", at((0.5, 0), 0, 108, 1300, 60), label("Text", fill(), align=CENTRE), color="#18243ab0"),
         *[button(order, at((0.5, 0), (i - 3) * 236, 28, 224, 66), order, 28) for i, order in enumerate(ORDERS)]),
    panel("Top", fill(24, -96, 24, 20, low=(0, 1)),
          image("Icon", at((0, 0.5), 20, 0, 48, 48), "icon_castle.png", "#f0c060"),
          label("Title", at((0, 0.5), 84, 0, 560, 64), size=38, color=GOLD),
          label("Count", at((1, 0.5), -700, 0, 420, 64), size=26, color=PALE, align=RIGHT),
          image("Clock", at((1, 0.5), -630, 0, 32, 32), "icon_clock.png", PALE),
          label("Time", at((1, 0.5), -450, 0, 170, 64), size=32),
          button("Town", at((1, 0.5), -226, 0, 204, 58), "Town", color=GREEN),
          button("Back", at((1, 0.5), -10, 0, 204, 58), key="world_back"), color="#18243ac8")))
