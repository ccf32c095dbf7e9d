"""A band of the seventies. Every player takes a pitch (MIDI number), a length in seconds and a strength (0 to
1) and gives a mono sound that may ring on after its length; drums take a strength alone."""

from functools import lru_cache

from tools import *


def hertz(pitch):
    return 440 * 2 ** ((pitch - 69) / 12)


def release(sound, seconds, tail=0.06):
    """Lets go of a note after its length."""
    t = np.arange(len(sound)) / RATE
    return sound * np.where(t < seconds, 1, 0.5 ** (np.maximum(t - seconds, 0) / (tail / 3)))


def string(pitch, seconds, pluck, half, bright, tail=0.06, colour=None):
    """A plucked string: where it is plucked, how long it rings and up to which frequency it is bright. The
    colour may follow the tone like a pedal: a gain for a frequency at each time."""
    base = hertz(pitch)
    length = seconds + 2.5 * tail
    t = times(length)
    sound = np.zeros(len(t))
    for number in range(1, int(min(48, 14000 / base)) + 1):
        f = base * number * np.sqrt(1 + 0.00008 * number**2)
        strength = np.sin(np.pi * number * pluck) / number * np.exp(-f / bright)
        if abs(strength) < 1e-4:
            continue
        partial = (
            strength * np.sin(2 * np.pi * f * t) * 0.5 ** (t / (half / (1 + 0.12 * (number - 1) + f / 4000)))
        )
        sound += partial if colour is None else partial * colour(f, t)
    return release(sound, seconds, tail) * np.minimum(t / 0.0012, 1)


def bowed_saw(pitch, seconds, cutoff, attack, tail, bend=None, partials=40):
    """Harmonics under a cutoff frequency that moves, as a filter of an analogue synthesizer moves."""
    length = seconds + 2.5 * tail
    t = times(length)
    f = hertz(pitch) * (np.ones(len(t)) if bend is None else 2 ** (bend(t) / 12))
    run, top = phase(f), cutoff(t)
    sound = np.zeros(len(t))
    for number in range(1, int(min(partials, 12000 / hertz(pitch))) + 1):
        sound += np.sin(number * run) / number / np.sqrt(1 + (number * f / top) ** 6)
    return release(sound * np.minimum(t / attack, 1), seconds, tail)


def late_vibrato(depth, speed=5.6, start=0.18):
    return lambda t: depth * np.sin(2 * np.pi * speed * t) * np.clip((t - start) / 0.25, 0, 1)


# --- Strings and keys


@lru_cache(None)
def guitar(pitch, seconds, strength=1.0):
    """Clean and round, with a little metal."""
    pick = band(noise(0.012, pitch), 1500, 5000) * decay(0.012, 0.002)
    sound = string(pitch, seconds, 0.17, 0.9, 1600 + 2600 * strength, 0.1)
    add(sound, pick / np.abs(pick).max(), 0, 0.05 * strength)
    return 1.5 * strength * sound


@lru_cache(None)
def twang(pitch, seconds, strength=1.0):
    """Plucked at the bridge, through a warm amplifier."""
    sound = string(pitch, seconds, 0.11, 0.8, 1500 + 1500 * strength, 0.08)
    return 1.3 * strength * drive(3.5 * sound, 0.6) / 2


@lru_cache(None)
def bass(pitch, seconds, strength=1.0):
    sound = string(pitch, seconds, 0.27, 0.7, 800 + 1100 * strength, 0.05)
    return strength * drive(2.6 * sound, 0.9)


@lru_cache(None)
def clavinet(pitch, seconds, strength=1.0):
    return 2.2 * strength * string(pitch, seconds, 0.05, 0.35, 4200, 0.03)


@lru_cache(None)
def wah(pitch, seconds, strength=1.0, opens=True):
    """A guitar through a pedal that opens or closes."""

    def colour(f, t):
        place = np.clip(t / 0.16, 0, 1)
        centre = 500 * 4.2 ** (place if opens else 1 - place)
        return 0.12 + 1 / (1 + ((f - centre) / (0.28 * centre)) ** 2)

    return 2.2 * strength * string(pitch, seconds, 0.12, 0.4, 5000, 0.03, colour)


def closing_wah(pitch, seconds, strength=1.0):
    return wah(pitch, seconds, strength, opens=False)


@lru_cache(None)
def electric_piano(pitch, seconds, strength=1.0):
    f, t = hertz(pitch), times(seconds + 0.3)
    half = 1.1 * 0.5 ** ((pitch - 60) / 24)
    bark = (0.5 + 1.3 * strength) * np.exp(-t / 0.35)
    sound = np.sin(2 * np.pi * f * t + bark * np.sin(2 * np.pi * f * t)) * 0.5 ** (t / half)
    tine = 0.16 * strength * np.sin(2 * np.pi * f * 7.02 * t) * np.exp(-t / 0.06) if f * 7 < 12000 else 0
    return 0.8 * strength * release((sound + tine) * np.minimum(t / 0.002, 1), seconds, 0.12)


@lru_cache(None)
def organ(pitch, seconds, strength=1.0):
    t = times(seconds + 0.1)
    shake = 0.02 * np.sin(2 * np.pi * 6.2 * t)
    sound = sum(
        level * np.sin(2 * np.pi * hertz(pitch) * ratio * t + ratio * shake * 3)
        for ratio, level in ((0.5, 0.5), (1, 1), (1.5, 0.45), (2, 0.5), (3, 0.22), (4, 0.18))
    )
    return 0.4 * strength * release(sound * np.minimum(t / 0.012, 1), seconds, 0.04)


# --- Winds and synthesizers


@lru_cache(None)
def brass(pitch, seconds, strength=1.0):
    """Three players who do not quite agree."""
    base = hertz(pitch)

    def cutoff(t):
        return base * (1.5 + (3 + 5 * strength) * np.clip(t / 0.05, 0, 1) * (0.55 + 0.45 * np.exp(-t / 0.25)))

    voices = [
        bowed_saw(
            pitch,
            seconds,
            cutoff,
            0.02 + 0.01 * i,
            0.05,
            lambda t, i=i: 0.07 * (i - 1) - 0.5 * np.exp(-t / 0.025) + late_vibrato(0.1, 5 + 0.4 * i)(t),
            24,
        )
        for i in range(3)
    ]
    return 0.5 * strength * sum(voices)


@lru_cache(None)
def lead(pitch, seconds, strength=1.0):
    base = hertz(pitch)
    return (
        0.7
        * strength
        * bowed_saw(
            pitch,
            seconds,
            lambda t: base * (2.2 + 4 * strength * np.exp(-t / 0.22)),
            0.008,
            0.08,
            late_vibrato(0.16),
            24,
        )
    )


@lru_cache(None)
def flute(pitch, seconds, strength=1.0):
    t = times(seconds + 0.2)
    f = hertz(pitch) * 2 ** ((late_vibrato(0.16, 5.2)(t) - 0.25 * np.exp(-t / 0.03)) / 12)
    air = band(noise(seconds + 0.2, pitch), 0.8 * hertz(pitch), 3 * hertz(pitch), 1)
    sound = tone(f, (1, 0.22, 0.1, 0.03)) + 0.05 * air / air.std() * (0.5 + np.exp(-t / 0.05))
    return 0.8 * strength * release(sound * np.minimum(t / 0.045, 1), seconds, 0.1)


# --- Drums


@lru_cache(None)
def kick(strength=1.0):
    t = times(0.32)
    body = np.sin(phase(49 + 120 * np.exp(-t / 0.018) + 30 * np.exp(-t / 0.1))) * decay(0.32, 0.075, 0.001)
    beater = band(noise(0.32, 1), 900, 4000) * decay(0.32, 0.0035)
    return strength * fade(drive(1.3 * body + 0.35 * beater, 1.2), end=0.05)


@lru_cache(None)
def snare(strength=1.0):
    shell = ringing(0.3, (186, 0.8, 0.035), (331, 0.5, 0.022))
    wires = band(noise(0.3, 2), 1300, 7500, 1) * (0.75 * decay(0.3, 0.02) + 0.25 * decay(0.3, 0.06))
    return 0.8 * strength * fade((0.4 + 0.6 * strength) * shell + 0.5 * wires, end=0.06)


def cymbal(seconds, half, seed, bottom):
    random = np.random.default_rng(seed)
    modes = ringing(
        seconds,
        *(
            (f, 1 / 24, half * random.uniform(0.4, 1.2) * 5000 / (f + 2000))
            for f in random.uniform(bottom, 15000, 250)
        )
    )
    return fade(
        high(modes + 0.3 * noise(seconds, seed) * decay(seconds, half * 0.6), bottom, 3), end=seconds / 4
    )


@lru_cache(None)
def hat(strength=1.0, is_open=False):
    return 0.5 * strength * (cymbal(0.45, 0.09, 3, 5500) if is_open else cymbal(0.09, 0.013, 3, 6000))


def open_hat(strength=1.0):
    return hat(strength, is_open=True)


@lru_cache(None)
def ride(strength=1.0):
    return (
        0.35
        * strength
        * (cymbal(0.9, 0.22, 5, 3200) + 0.25 * ringing(0.9, (3150, 1, 0.2), (4470, 0.6, 0.16)))
    )


@lru_cache(None)
def crash(strength=1.0):
    return 0.6 * strength * cymbal(2.2, 0.45, 4, 2200)


@lru_cache(None)
def shaker(strength=1.0):
    return 0.35 * strength * band(noise(0.09, 6), 4200, 9000) * points(0.09, (0, 0), (0.025, 1), (0.09, 0))


@lru_cache(None)
def tambourine(strength=1.0):
    bells_ = ringing(0.2, *((f, 0.2, 0.03) for f in (5400, 6350, 7480, 8620, 9900)))
    return 0.45 * strength * fade(bells_ + 0.4 * high(noise(0.2, 7), 6000) * decay(0.2, 0.02), end=0.05)


@lru_cache(None)
def clap(strength=1.0):
    hands = sum(
        np.roll(decay(0.22, 0.004 if i < 3 else 0.035), samples(0.009 * i))
        * (np.arange(samples(0.22)) >= samples(0.009 * i))
        for i in range(4)
    )
    return 0.5 * strength * fade(band(noise(0.22, 8), 800, 3200) * hands, end=0.04)


@lru_cache(None)
def drum(pitch, strength=1.0, half=0.07):
    """Toms and congas, by pitch in hertz."""
    t = times(0.4)
    skin = np.sin(phase(pitch * (1 + 0.35 * np.exp(-t / 0.02)))) * decay(0.4, half, 0.001)
    return 0.8 * strength * fade(skin + 0.25 * band(noise(0.4, 9), 700, 3500) * decay(0.4, 0.005), end=0.05)


def conga(strength=1.0):
    return drum(206, strength)


def high_conga(strength=1.0):
    return drum(296, strength)


def tom(strength=1.0):
    return drum(96, strength, 0.12)


def high_tom(strength=1.0):
    return drum(138, strength, 0.1)
