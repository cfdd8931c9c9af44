"""Objects of templates and scenes (see sample/assets/README.md)."""


def thing(name=None, template=None, children=None, *, tag=None, layer=None, active=None, **components):
    """thing("Sun", Transform={...}, Light={...}); a class with dots in its name goes in as **{"A.B": {...}}."""
    parts = {"name": name, "template": template, "tag": tag, "layer": layer, "active": active,
             "components": components or None, "children": children}
    return {key: value for key, value in parts.items() if value is not None}


def shown(mesh, *materials):
    """The components that draw a mesh."""
    return {"MeshFilter": {"mesh": mesh}, "MeshRenderer": {"materials": list(materials)}}
