"""A bale of hay: a bundle that only the update has."""
import math

import numpy

import kit
from kit import pictures, rgb
from kit.models import Model
from kit.templates import shown, thing

RADIUS, SIDES = 0.55, 12

ends = [[(x, RADIUS * (1 + math.sin(i * math.tau / SIDES)), RADIUS * math.cos(i * math.tau / SIDES)) for i in range(SIDES)] for x in (-0.5, 0.5)]
around = [[ends[0][i - 1], ends[0][i], ends[1][i], ends[1][i - 1]] for i in range(SIDES)]
Model(0.85).piece(around + ends, "ffffff").save("harvest/hay.gltf", True, uvs=lambda p: (p[0] + p[2], p[1]))

stalks = numpy.random.RandomState(3).uniform(-1, 1, (128, 1)) * 0.3 + pictures.noise(4, 24, 128) * 0.2
pictures.save("harvest/straw.png", pictures.mix(rgb("c89a38"), rgb("f4d470"), stalks + 0.5), True, mips=True)
kit.write("harvest/straw.mat", {"shader": "Lit", "values": {"_MainTex": "straw.png"}}, True)
kit.write("harvest/Hay.prefab", thing(**shown("hay.gltf", "straw.mat")), True)
