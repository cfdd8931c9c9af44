"""Flat figures on bones (host/skeleton/SkeletonData.h), and the sheet that their pictures share."""
from PIL import Image

import kit
from kit import pictures


class Sheet:
    def __init__(self, name, size=1024):
        self.name, self.picture, self.rects = name, Image.new("RGBA", (size, size), (255, 255, 255, 0)), {}
        self.x = self.y = self.row = 0

    def add(self, name, picture):
        if self.x + picture.width > self.picture.width:
            self.x, self.y, self.row = 0, self.y + self.row, 0
        self.picture.paste(picture, (self.x, self.y))
        # Half a pixel inside, so that no neighbour shows at the edge.
        self.rects[name] = [self.x + 0.5, self.picture.height - self.y - picture.height + 0.5, picture.width - 1, picture.height - 1]
        self.x, self.row = self.x + picture.width, max(self.row, picture.height)

    def save(self, bundle):
        pictures.save(f"{bundle}/{self.name}", self.picture)


def track(target, kind, *keys, way="Curve"):
    """Keys are (time, value); one number scales both ways, and for a colour it is the alpha of white."""
    def spread(value):
        if isinstance(value, (tuple, list, str)):
            return value
        return {"Scale": [value, value], "Color": [1, 1, 1, value]}.get(kind, [value])
    field = "picture" if kind == "Picture" else "value"
    return {"target": target, "kind": kind, "keys": [{"time": time, field: spread(value), "way": way} for time, value in keys]}


def skeleton(name, sheet, parts, skins, animations):
    """A part is (name, parent, picture, settings): a bone with one slot. A skin maps pictures to (name on the sheet, size)."""
    bones, slots = [{"name": "root"}], []
    for part, parent, picture, settings in parts:
        bones.append({"name": part, "parent": parent, **{k: v for k, v in settings.items() if k != "alpha"}})
        slots.append({"name": part, "bone": part, "picture": picture, "color": [1, 1, 1, settings.get("alpha", 1)]})
    kit.write(name, {"SkeletonData": {
        "texture": sheet.name, "mix": 0.08, "bones": bones, "slots": slots,
        "skins": [{"name": skin, "pictures": [{"name": picture, "rect": sheet.rects[source], "size": [size, size]}
                                              for picture, (source, size) in shown.items()]} for skin, shown in skins.items()],
        "animations": [{"name": animation, "tracks": tracks} for animation, tracks in animations.items()]}})
