#!/usr/bin/env python3
"""check_picture.py FILE: fails when the PNG is missing, broken or all of one colour."""
import struct
import sys
import zlib


def pixels_of(path):
    """The compressed rows of the picture, unpacked: each starts with the kind of its filter."""
    with open(path, "rb") as file:
        data = file.read()
    if data[:8] != b"\x89PNG\r\n\x1a\n":
        raise ValueError("no PNG")
    at, packed = 8, b""
    width = height = size = 0
    while at + 12 <= len(data):
        length, kind = struct.unpack(">I4s", data[at:at + 8])
        body = data[at + 8:at + 8 + length]
        if kind == b"IHDR":
            width, height, depth, color = struct.unpack(">IIBB", body[:10])
            size = depth * {0: 1, 2: 3, 3: 1, 4: 2, 6: 4}[color] // 8
        elif kind == b"IDAT":
            packed += body
        at += length + 12
    rows = zlib.decompress(packed)
    stride = width * size + 1
    if not size or not width or not height or len(rows) != stride * height:
        raise ValueError("not as many pixels as it says")
    return rows, stride, size


def one_colour(rows, stride, size):
    """Undoes the row filters as far as the first pixel that differs."""
    last = bytearray(stride - 1)
    first = None
    for start in range(0, len(rows), stride):
        kind, row = rows[start], bytearray(rows[start + 1:start + stride])
        for i in range(len(row)):
            left = row[i - size] if i >= size else 0
            up, corner = last[i], last[i - size] if i >= size else 0
            if kind == 1:
                row[i] = row[i] + left & 255
            elif kind == 2:
                row[i] = row[i] + up & 255
            elif kind == 3:
                row[i] = row[i] + (left + up) // 2 & 255
            elif kind == 4:
                guess = left + up - corner
                row[i] = row[i] + min((left, up, corner), key=lambda one: abs(guess - one)) & 255
        first = first or bytes(row[:size])
        if row != first * (len(row) // size):
            return False
        last = row
    return True


try:
    rows, stride, size = pixels_of(sys.argv[1])
    if one_colour(rows, stride, size):
        sys.exit(f"{sys.argv[1]}: all of one colour")
except (OSError, ValueError, KeyError, zlib.error, struct.error) as error:
    sys.exit(f"{sys.argv[1]}: {error}")
