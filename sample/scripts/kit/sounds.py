"""Sounds made of numbers, and the cue sheets that hold them (see host/sound/README.md)."""
import subprocess

import numpy

import kit

RATE = 24000


def times(seconds):
    return numpy.arange(round(seconds * RATE)) / RATE


def pluck(hertz, seconds, decay=4, overtones=(1, 0.4, 0.2, 0.08)):
    t = times(seconds)
    tone = sum(share * numpy.sin(2 * numpy.pi * hertz * (i + 1) * t) * numpy.exp(-decay * (i + 1) * t) for i, share in enumerate(overtones))
    return tone * (t / 0.004).clip(0, 1) * ((seconds - t) / 0.02).clip(0, 1)


def rush(seconds, dullness, decay=0, seed=1):
    """Noise; the duller, the lower."""
    t = times(seconds)
    noise = numpy.convolve(numpy.random.RandomState(seed).normal(size=len(t)), numpy.hanning(dullness + 2), "same")
    return noise / abs(noise).max() * numpy.exp(-decay * t) * (t / 0.003).clip(0, 1)


def sequence(seconds, *parts):
    """Of (moment, samples). What reaches beyond the end comes round to the start, so that it loops."""
    whole = numpy.zeros(len(times(seconds)))
    for moment, samples in parts:
        numpy.add.at(whole, (round(moment * RATE) + numpy.arange(len(samples))) % len(whole), samples)
    return whole


def sheet(name, **cues):
    """Each cue is (samples, what its entry says), and is made as loud as can be: give it a "volume"."""
    entries, sounds = [], b""
    for cue, (samples, entry) in cues.items():
        ogg = subprocess.run(["ffmpeg", "-v", "error", "-f", "f32le", "-ar", str(RATE), "-i", "-", "-bitexact", "-c:a", "libvorbis", "-f", "ogg", "-"],
                             input=(samples / abs(samples).max() * 0.9).astype("<f4").tobytes(), stdout=subprocess.PIPE, check=True).stdout
        entries.append({"name": cue, "id": len(entries), "waves": [{"offset": len(sounds), "size": len(ogg)}]} | entry)
        sounds += ogg
    kit.write(f"raw/{name}.acb", {"cues": entries})
    kit.write(f"raw/{name}.awb", sounds)
