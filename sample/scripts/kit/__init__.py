"""What the scripts that make the sample's assets share. A script runs in a folder of its own and names its files
"BUNDLE/FILE": they join the content of sample/assets, or with update=True that of the update."""
import json
import pathlib


def path(name, update=False):
    file = pathlib.Path("update" if update else "content", name)
    file.parent.mkdir(parents=True, exist_ok=True)
    return file


def write(name, content, update=False):
    """Bytes, a text, or anything else as JSON."""
    if not isinstance(content, (bytes, str)):
        content = json.dumps(content, ensure_ascii=False)
    path(name, update).write_bytes(content if isinstance(content, bytes) else content.encode())


def rgb(text):
    """Of "rrggbb" or "#rrggbb"."""
    return tuple(bytes.fromhex(text.lstrip("#")))
