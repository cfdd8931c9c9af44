"""Animation clips that move the parts of a template."""
import kit


def track(path, kind, *keys):
    """A key is a time and a value."""
    return {"path": path, "kind": kind, "keys": [{"time": time, "value": value} for time, value in keys]}


def save_clip(bundle, name, *tracks, wrap="Loop"):
    """Gives the asset's name."""
    kit.write(f"{bundle}/{name}.asset", {"AnimationClip": {"wrap": wrap, "tracks": tracks}})
    return name + ".asset"
