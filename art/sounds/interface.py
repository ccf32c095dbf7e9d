"""Clicks and rewards. Their notes are those of the pentatonic scale on which the menu's song stands,
so that they fit at any moment."""

from instruments import *


def wood(pitch, seconds=0.12, half=0.012):
    """A small wooden bar, tapped."""
    f = hertz(pitch)
    sound = ringing(seconds, (f, 1, half), (2.76 * f, 0.35, half / 3), (5.4 * f, 0.12, half / 6))
    tap = band(noise(seconds, pitch), 1500, 5000) * decay(seconds, 0.0015)
    return fade(sound * np.minimum(times(seconds) / 0.0006, 1) + 0.12 * tap / np.abs(tap).max())


def bell(pitch, seconds, half=0.25):
    f = hertz(pitch)
    return fade(
        ringing(
            seconds,
            (f, 1, half),
            (2 * f, 0.3, half / 2),
            (3.01 * f, 0.16, half / 4),
            (4.2 * f, 0.08, half / 6),
        ),
        0.001,
        0.05,
    )


def sparkle(seconds, seed):
    random = np.random.default_rng(seed)
    scale = (93, 96, 98, 100, 103, 105)
    return mix(
        seconds,
        *(
            (start, random.uniform(0.1, 0.3), bell(random.choice(scale), 0.5, 0.06))
            for start in np.sort(random.uniform(0, seconds - 0.5, 14))
        ),
    )


def reward():
    climb = [(0.085 * i, 0.8, bell(pitch, 1.2, 0.2)) for i, pitch in enumerate((69, 72, 76, 79, 84))]
    chord = [(0.42, 0.5, electric_piano(pitch, 0.9, 0.7)) for pitch in (60, 64, 67, 72)]
    return room(fade(mix(2.0, *climb, *chord, (0.4, 0.7, sparkle(1.3, 1))), end=0.3), 1.0, 0.25)


def write_all():
    write("effects/click", wood(76), -27)
    write("effects/confirm", mix(0.4, (0, 0.8, wood(72, 0.2, 0.03)), (0.075, 1, wood(79, 0.3, 0.05))), -24)
    write("effects/back", mix(0.35, (0, 0.9, wood(76, 0.2, 0.025)), (0.07, 0.8, wood(69, 0.25, 0.035))), -26)
    write("effects/popup", mix(0.3, (0, 0.7, wood(69, 0.2, 0.02)), (0.045, 1, wood(76, 0.2, 0.02))), -31)
    write(
        "effects/error",
        mix(0.45, (0, 1, fade(clavinet(45, 0.1, 0.9))), (0.14, 1, fade(clavinet(43, 0.18, 0.9)))),
        -23,
    )
    write("effects/reward", reward(), -20)
