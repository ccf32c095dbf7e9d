"""Signals as numpy arrays: making, filtering, measuring and writing them.

A mono sound is an array of samples, a stereo one has two columns. Filters work on the whole sound at once and
treat it as a ring, so that a loop stays a loop; one-shots end in silence and do not notice.
"""

import subprocess
from pathlib import Path

import numpy as np

RATE = 44100
ASSETS = Path(__file__).resolve().parents[2] / "assets" / "sounds"


def samples(seconds):
    return int(round(seconds * RATE))


def times(seconds):
    return np.arange(samples(seconds)) / RATE


def noise(seconds, seed):
    return np.random.default_rng(seed).standard_normal(samples(seconds))


def points(seconds, *pairs):
    """A line through (time, value) pairs."""
    return np.interp(times(seconds), *zip(*pairs))


def decay(seconds, half, attack=0.001):
    """Rises within the attack, then halves again and again."""
    t = times(seconds)
    return np.minimum(t / attack, 1) * 0.5 ** (np.maximum(t - attack, 0) / half)


def fade(sound, start=0.002, end=0.01):
    """Begins and ends without a click."""
    shape = np.ones(len(sound))
    a, b = samples(start), samples(end)
    shape[:a] = np.linspace(0, 1, a)
    shape[len(shape) - b :] *= np.linspace(1, 0, b)
    return sound * (shape if sound.ndim == 1 else shape[:, None])


def phase(frequency):
    """The running phase, in radians, of a tone whose frequency is given for every sample."""
    return 2 * np.pi * np.cumsum(frequency) / RATE


def tone(frequency, partials):
    """Harmonics of a changing frequency with their strengths."""
    run = phase(frequency)
    return sum(strength * np.sin(number * run) for number, strength in enumerate(partials, 1) if strength)


# --- Filters


def shape(sound, gain):
    """Multiplies the spectrum by gain(frequencies)."""
    spectrum = np.fft.rfft(sound, axis=0)
    factor = gain(np.fft.rfftfreq(len(sound), 1 / RATE))
    return np.fft.irfft(spectrum * (factor if sound.ndim == 1 else factor[:, None]), len(sound), axis=0)


def low(sound, frequency, order=2):
    return shape(sound, lambda f: 1 / np.sqrt(1 + (f / frequency) ** (2 * order)))


def high(sound, frequency, order=2):
    return shape(sound, lambda f: 1 / np.sqrt(1 + (frequency / np.maximum(f, 1e-3)) ** (2 * order)))


def band(sound, bottom, top, order=2):
    return low(high(sound, bottom, order), top, order)


def bells(sound, *peaks):
    """Raises or lowers regions: (frequency, decibels, width in octaves)."""

    def gain(f):
        octaves = np.log2(np.maximum(f, 1))
        decibels = sum(
            db * np.exp(-(((octaves - np.log2(centre)) / width) ** 2)) for centre, db, width in peaks
        )
        return 10 ** (decibels / 20)

    return shape(sound, gain)


def convolve(sound, response):
    """The sound as heard through a response, which is no longer than the sound."""
    if response.ndim < sound.ndim:
        response = response[:, None]
    spectrum = np.fft.rfft(sound, axis=0) * np.fft.rfft(response, len(sound), axis=0)
    return np.fft.irfft(spectrum, len(sound), axis=0)


def ringing(seconds, *modes):
    """What a struck thing does: (frequency, strength, seconds to half) for each way in which it swings."""
    t = times(seconds)
    return sum(strength * np.sin(2 * np.pi * f * t) * 0.5 ** (t / half) for f, strength, half in modes)


def room(sound, seconds=1.2, amount=0.2, seed=5, brightness=4000):
    """A stereo room around a sound."""
    tail = np.stack([noise(seconds, seed + side) for side in (0, 1)], axis=1)
    tail *= (10 ** (-3 * times(seconds) / seconds))[:, None]
    tail[: samples(0.012)] = 0
    tail = band(tail, 250, brightness, 1)
    tail /= np.sqrt((tail**2).sum(axis=0))
    dry = sound if sound.ndim == 2 else np.stack([sound, sound], axis=1)
    return dry + amount * convolve(dry, tail)


def drive(sound, amount):
    """Bends peaks as an overdriven amplifier does; quiet sounds keep their level."""
    return np.tanh(sound * amount) / amount


def pan(sound, place):
    """Mono to stereo: place from -1 for left to 1 for right."""
    angle = (place + 1) * np.pi / 4
    return np.stack([sound * np.cos(angle), sound * np.sin(angle)], axis=1) * np.sqrt(2)


def add(target, sound, start, level=1.0):
    """Mixes a sound into a longer one from a time on; what hangs over the end is cut."""
    first = samples(start)
    length = min(len(sound), len(target) - first)
    if length > 0:
        target[first : first + length] += level * sound[:length]


def ring_add(target, sound, start):
    """Mixes a sound into a loop: what hangs over the end is heard at the beginning."""
    where = (samples(start) + np.arange(len(sound))) % len(target)
    target[where] += sound


def mix(seconds, *parts):
    """(start, level, sound) for each part."""
    result = np.zeros(samples(seconds))
    for start, level, sound in parts:
        add(result, sound, start, level)
    return result


# --- Measuring and writing


def loudness(sound):
    """How loud it is to the ear, in LUFS, over its louder half."""

    def weight(f):  # less bass, more treble, as the ear has it
        return 1 / np.sqrt(1 + (60 / np.maximum(f, 1e-3)) ** 4) * (1 + 0.585 * f**2 / (f**2 + 1700**2))

    heard = shape(sound, weight)
    power = heard**2 if heard.ndim == 1 else (heard**2).sum(axis=1)
    block = min(len(power), samples(0.1))
    blocks = power[: len(power) // block * block].reshape(-1, block).mean(axis=1)
    return -0.7 + 10 * np.log10(blocks[blocks >= np.median(blocks)].mean() + 1e-12)


def limit(sound, ceiling=0.89):
    """Turns peaks down smoothly, some milliseconds ahead of them."""
    peak = np.abs(sound) if sound.ndim == 1 else np.abs(sound).max(axis=1)
    window = samples(0.004)
    padded = np.pad(peak, window, mode="wrap")
    highest = np.lib.stride_tricks.sliding_window_view(padded, 2 * window + 1).max(axis=1)
    gain = np.minimum(1, ceiling / np.maximum(highest, 1e-9))
    kernel = np.hanning(window)
    gain = np.convolve(np.pad(gain, window, mode="wrap"), kernel / kernel.sum(), "same")[window:-window]
    return np.clip(sound * (gain if sound.ndim == 1 else gain[:, None]), -ceiling, ceiling)


def write(name, sound, level, quality=4, loop=False):
    """Brings a sound to a loudness and writes it to the assets. Tells how it came out."""
    sound = sound * 10 ** ((level - loudness(sound)) / 20)
    sound = limit(sound)
    file = ASSETS / (name + ".ogg")
    file.parent.mkdir(parents=True, exist_ok=True)
    channels = 1 if sound.ndim == 1 else 2
    data = (sound * 32767).round().astype("<i2").tobytes()
    command = [
        "oggenc",
        "-Q",
        "-r",
        "-R",
        str(RATE),
        "-C",
        str(channels),
        "-s",
        "1",
        "-q",
        str(quality),
        "-o",
        file,
        "-",
    ]
    subprocess.run(command, input=data, check=True)

    decoded = read(file)
    seam = ""
    if loop:
        steps = (
            np.abs(np.diff(decoded, axis=0)).max(axis=-1) if decoded.ndim == 2 else np.abs(np.diff(decoded))
        )
        seam = f"  seam {np.abs(decoded[0] - decoded[-1]).max() / steps.max():.2f} of the largest step"
    peak = 20 * np.log10(np.abs(decoded).max())
    print(
        f"{name:32} {len(sound) / RATE:6.2f} s {file.stat().st_size / 1000:6.0f} kB "
        f"{loudness(decoded):6.1f} LUFS  peak {peak:5.1f} dB{seam}",
        flush=True,
    )


def read(file):
    """The samples of a sound file as they are heard."""
    data = subprocess.run(["oggdec", "-Q", "-R", "-o", "-", file], stdout=subprocess.PIPE, check=True).stdout
    decoded = np.frombuffer(data, "<i2") / 32768
    channels = Path(file).read_bytes()[39]  # in the Vorbis identification header
    return decoded if channels == 1 else decoded.reshape(-1, 2)
