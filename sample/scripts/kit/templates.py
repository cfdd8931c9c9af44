"""Objects of templates and scenes (see sample/assets/README.md)."""


def thing(name=None, template=None, children=None, *, tag=None, layer=None, active=None, **components):
    """thing("Sun", Transform={...}, Light={...}); a class with dots in its name goes in as **{"A.B": {...}}."""
    parts = {"name": name, "template": template, "tag": tag, "layer": layer, "active": active,
             "components": components or None, "children": children}
    return {key: value for key, value in parts.items() if value is not None}


def shown(mesh, *materials):
    """The components that draw a mesh."""
    return {"MeshFilter": {"mesh": mesh}, "MeshRenderer": {"materials": list(materials)}}


def particles(name, place, material, main, **more):
    return thing(name, Transform={"position": place}, ParticleSystem={"main": main, **more}, ParticleSystemRenderer={"materials": [material]})


def fades(*alphas):
    return [{"time": time, "color": [1, 1, 1, alpha]} for time, alpha in alphas]
