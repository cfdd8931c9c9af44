"""The screens for voices and photos, and what stands in for a microphone, a second camera and the phone's pictures."""
import wave

import numpy
from PIL import Image, ImageDraw

import kit
from kit import pictures, sounds
from kit.screens import *


def framed(name, rect, title):
    return panel(name, rect, node("Picture", fill(8, 8, 8, 8), RawImage={}) | {"active": False},
                 label("Title", at((0, 0), 0, -52, 500, 48), title, 26, PALE), color="#0c1424")


kit.write("screens/UI-Media.prefab", screen(panel(
    "Box", at((0.5, 0.5), 0, 50, 1400, 680), label("Title", at((0, 1), 48, -32, 900, 72), "Voices and photos", 46, GOLD),
    framed("Thumbnail", at((0, 1), 48, -130, 336, 196), "Thumbnail"), framed("Photo", at((1, 1), -48, -130, 816, 466), "From the bucket"),
    label("Voice", at((0, 1), 48, -420, 460, 60), "Voice: none"), label("Sent", at((0, 1), 48, -490, 460, 60), "Nothing sent"))))

pair = lambda name, left, right: node(name, fill(), button(left, at((0.5, 0), -165, 36, 300, 78), left, 36),
                                      button(right, at((0.5, 0), 165, 36, 300, 78), right, 36, GREEN))
camera = screen(node("Black", fill(), Image={"color": "#000000"}), node("Live", fill(), RawImage={}),
                node("Taken", fill(120, 144, 120, 36), RawImage={}), pair("Take", "Switch", "Take"), pair("Use", "Retake", "Keep"), order=50,
                **{"ZarnThird.CameraControl": {"webCamImg": "Live", "showImg": "Taken", "posSign": "Taken", "takeGroup": "Take", "useGroup": "Use"}})
kit.write("screens/UI-Camera.prefab", camera)

with wave.open(str(kit.path("files/microphone.wav")), "wb") as file:
    t = sounds.times(4)
    voice = sum(numpy.sin(2 * numpy.pi * 330 * n * t) / n ** 2 for n in (1, 2, 3)) * (0.3 + 0.1 * numpy.sin(2 * numpy.pi * 3 * t))
    file.setparams((1, 2, sounds.RATE, 0, "NONE", ""))
    file.writeframes((voice * 32767).astype("<i2").tobytes())


def knight(nod):
    picture = Image.new("RGB", (960, 540), "#c9a66b")
    draw = ImageDraw.Draw(picture)
    draw.ellipse([260, 400, 700, 760], "#2f5fae")
    draw.rounded_rectangle([370, 130 + nod, 590, 430 + nod], 100, "#b9c2cc")
    draw.rectangle([395, 240 + nod, 565, 268 + nod], "#1d2430")
    draw.rectangle([470, 240 + nod, 490, 380 + nod], "#1d2430")
    draw.ellipse([470, 40 + nod, 640, 150 + nod], "#c03a34")
    return picture.reduce(2)


pictures.film("raw/front_camera.mp4", [knight(abs(i - 6) * 2) for i in range(12)])
pictures.save("files/picked.png", knight(0))
