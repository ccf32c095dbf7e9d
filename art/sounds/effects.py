"""Everything on the track that is no engine and no music: ground, metal, riders, weather."""

from tools import *


def thump(seconds, top, bottom, seed, punch=0.5):
    """Weight that meets the ground: a fall in pitch under a knock."""
    t = times(seconds)
    body = np.sin(phase(bottom + (top - bottom) * np.exp(-t / 0.03))) * decay(seconds, seconds / 7, 0.002)
    knock = low(noise(seconds, seed), 900) * decay(seconds, 0.012)
    return drive(body + punch * knock / np.abs(knock).max(), 3.5)


def grains(seconds, density, seed, bottom=600, top=3800, size=0.005):
    """Many small stones: density gives their number in a second, for every sample."""
    random = np.random.default_rng(seed)
    count = samples(seconds)
    result = np.zeros(count)
    for pitch in np.geomspace(bottom, top, 14):  # as many different stones
        hits = random.random(count) < np.broadcast_to(density, count) / 14 / RATE
        stones = hits * random.uniform(0.3, 1.3, count)
        stone = band(random.standard_normal(samples(0.04)), pitch * 0.7, pitch * 1.4) * decay(
            0.04, size, 0.0005
        )
        result += convolve(stones, stone / np.abs(stone).max())
    return result


def wander(seconds, speed, seed, depth=1.0):
    """A slow, smooth, random change around 1 that closes to a ring."""
    slow = low(noise(seconds, seed), speed, 3)
    return np.exp(depth * 0.6 * slow / slow.std())


# --- Landings


def debris(seconds, strength, seed):
    """Earth that is thrown up and comes down again."""
    t = times(seconds)
    burst = band(noise(seconds, seed), 180, 1500) * decay(seconds, 0.035 + 0.03 * strength, 0.004)
    rain = 1500 * strength * np.exp(-(((t - 0.16) / 0.16) ** 2)) + 2500 * strength * np.exp(-t / 0.06)
    return fade(burst + 0.35 * grains(seconds, rain, seed + 1) * np.exp(-t / (0.3 * seconds)))


def suspension(seconds, pitch, seed):
    """Springs go down, oil is pressed through, springs come up."""
    t = times(seconds)
    oil = band(noise(seconds, seed), 400, 2600) * (
        np.exp(-(((t - 0.05) / 0.035) ** 2)) + 0.45 * np.exp(-(((t - 0.2) / 0.06) ** 2))
    )
    return fade(thump(seconds, 2.4 * pitch, pitch, seed) + 0.16 * oil / oil.std() * 0.5)


def metal(seconds, seed, pitch=1.0, half=0.05):
    """A struck part of a bike: frame, pegs, levers."""
    random = np.random.default_rng(seed)
    modes = [
        (pitch * f * random.uniform(0.97, 1.03), random.uniform(0.4, 1) / (1 + i / 3), half / (1 + i / 2))
        for i, f in enumerate((410, 690, 1130, 1720, 2480, 3550, 4900))
    ]
    return ringing(seconds, *modes) * np.minimum(times(seconds) / 0.0008, 1)


def hard_landing(seed):
    chain = sum(
        np.roll(metal(0.7, seed + i, 2.1, 0.012), samples(0.03 + 0.028 * i)) * 0.6**i for i in range(6)
    )
    return fade(
        mix(
            0.7,
            (0, 1.1, thump(0.55, 190, 48, seed, 0.5)),
            (0.004, 0.16, metal(0.5, seed, 0.8, 0.035)),
            (0.02, 0.05, chain),
            (0, 0.35, debris(0.6, 0.5, seed)),
        )
    )


def gate():
    """The start gate falls: the latch, the rush of air, steel on the ground."""
    latch = metal(0.12, 3, 2.4, 0.012)
    air = band(noise(0.5, 4), 900, 5500) * points(0.5, (0, 0), (0.02, 1), (0.16, 0.4), (0.5, 0))
    steel = metal(0.9, 5, 0.62, 0.12) + 0.5 * metal(0.9, 6, 0.91, 0.08)
    return fade(
        mix(
            1.1,
            (0, 0.35, latch),
            (0.02, 0.14, air),
            (0.13, 0.9, thump(0.4, 160, 62, 7, 0.6)),
            (0.13, 0.3, steel),
            (0.24, 0.1, steel),
        ),
        end=0.15,
    )


def geyser(seed):
    """Water boils under the ground, breaks out, and hisses until it is spent."""
    seconds = 3.4
    rise = points(seconds, (0, 0), (0.1, 0.25), (0.35, 1), (1.5, 0.7), (seconds, 0))
    rumble = band(noise(seconds, seed), 45, 190) * points(seconds, (0, 0.4), (0.3, 1), (1.6, 0.3), (seconds, 0))
    steam = band(noise(seconds, seed + 1), 700, 5200, 1) * rise * wander(seconds, 9, seed + 2, 0.35)
    drops = grains(seconds, 900 * points(seconds, (0, 0), (0.9, 0.2), (2, 1), (seconds, 0)), seed + 3, 900, 4200)
    return fade(0.7 * rumble / rumble.std() + steam / steam.std() + 0.25 * drops / drops.std(), 0.05, 0.4)


# --- Voices

VOWELS = {
    "a": (760, 1200, 2550),
    "o": (480, 830, 2500),
    "u": (340, 800, 2300),
    "e": (560, 1750, 2550),
    "i": (310, 2150, 2950),
    "h": (620, 1150, 2450),
}


def voice(seconds, pitch, vowels, strength, seed, breath=0.12):
    """Sings vowels: pitch, vowels and strength are (time, value) pairs."""
    pitch = (
        points(seconds, *pitch)
        * wander(seconds, 25, seed, 0.03)
        * (1 + 0.012 * low(noise(seconds, seed), 90) * 8)
    )
    formants = [points(seconds, *((when, VOWELS[vowel][i]) for when, vowel in vowels)) for i in range(3)]

    def open_at(f):
        return sum(
            level / (1 + ((f - centre) / width) ** 2)
            for centre, level, width in zip(formants, (1, 0.7, 0.35), (90, 110, 170))
        )

    run = phase(pitch)
    sound = sum(open_at(number * pitch) * np.sin(number * run) / number**0.55 for number in range(1, 28))
    air = band(noise(seconds, seed + 1), formants[0].mean() * 0.7, 3500, 1)
    sound = sound / sound.std() + breath * 1.4 * air / air.std()
    loud = low(np.pad(points(seconds, *strength), RATE // 10), 60)[RATE // 10 : -(RATE // 10)]
    return fade(band(drive(sound * loud, 0.5), 180, 4200), 0.005, 0.02)


def grunt(seed):
    up = 1 + 0.08 * (seed % 3)
    return voice(
        0.3,
        ((0, 150 * up), (0.06, 185 * up), (0.3, 105 * up)),
        ((0, "h"), (0.1, "a"), (0.3, "u")),
        ((0, 0), (0.025, 1), (0.12, 0.7), (0.3, 0)),
        seed,
        0.3,
    )


def cry(seed):
    up = 1 + 0.1 * (seed % 3)
    return voice(
        0.85,
        ((0, 230 * up), (0.15, 390 * up), (0.5, 340 * up), (0.85, 170)),
        ((0, "h"), (0.1, "a"), (0.6, "a"), (0.85, "o")),
        ((0, 0), (0.04, 0.8), (0.3, 1), (0.6, 0.7), (0.85, 0)),
        seed,
        0.2,
    )


def cheer(seed):
    up = 1 + 0.07 * (seed % 3)
    return voice(
        1.15,
        (
            (0, 220 * up),
            (0.2, 330 * up),
            (0.42, 300 * up),
            (0.5, 400 * up),
            (0.7, 450 * up),
            (1.15, 260 * up),
        ),
        ((0, "u"), (0.2, "u"), (0.45, "u"), (0.55, "o"), (0.8, "u"), (1.15, "u")),
        ((0, 0), (0.05, 0.9), (0.36, 0.8), (0.43, 0.12), (0.5, 1), (0.8, 0.9), (1.15, 0)),
        seed,
        0.1,
    )


# --- Loops: all of it closes to a ring


def skid(seconds=2.4):
    """A spinning wheel digs in."""
    return (
        band(noise(seconds, 20), 260, 1500) * wander(seconds, 14, 21, 0.5)
        + 1.1 * grains(seconds, 900 * wander(seconds, 9, 22), 23)
        + 0.7 * band(noise(seconds, 24), 70, 220)
    )


def rolling(seconds=2.4):
    """Knobs of a tyre on the ground."""
    knobs = round(74 * seconds)
    run = np.linspace(0, 2 * np.pi * knobs, samples(seconds), endpoint=False)
    beat = np.clip(np.sin(run + 0.5 * np.log(wander(seconds, 12, 30))), 0, None) ** 2
    tyre = band(noise(seconds, 31), 80, 480) * (0.35 + beat)
    return tyre + 0.9 * grains(seconds, 260 * wander(seconds, 6, 32), 33, 500, 3000)


def wind(seconds, seed, pitch=1.0, gusts=0.5, whistle=0.3):
    """Air that never stands still: each band of it swells on its own."""
    bands = ((120, 350, 1.2), (300, 800, 1.0), (700, 1700, 0.55), (1500, 3600, 0.28))
    air = sum(
        level
        * band(noise(seconds, seed + i), low_end * pitch, top * pitch)
        * wander(seconds, gusts, seed + 10 + i, 0.8)
        for i, (low_end, top, level) in enumerate(bands)
    )
    tube = band(noise(seconds, seed + 20), 560 * pitch, 600 * pitch, 6) * wander(
        seconds, gusts, seed + 21, 1.6
    )
    return air / air.std() + whistle * tube / tube.std() * 0.5


def wide(make, seconds, seed, *more):
    """Two different recordings of the same, left and right."""
    left, right = (make(seconds, seed + side, *more) for side in (0, 500))
    return np.stack([left + 0.4 * right, right + 0.4 * left], axis=1)


def quarry(seconds=18):
    """Warm wind, stones that trickle down a slope, an excavator far away, a bird of prey."""
    sound = 0.5 * wide(wind, seconds, 40, 1.0, 0.25, 0.15)
    random = np.random.default_rng(41)
    for start in (2.1, 7.4, 13.6):
        trickle = grains(
            1.6, 70 * points(1.6, (0, 0.2), (0.3, 1), (1.6, 0)), int(start * 10), 700, 3800, 0.006
        )
        ring_add(sound, 0.35 * room(pan(trickle, random.uniform(-0.8, 0.8)), 1.6, 0.6), start)
    t = times(seconds)
    motor = (
        band(noise(seconds, 42), 60, 240)
        * (1 + 0.7 * np.sin(2 * np.pi * 22 * t))
        * wander(seconds, 0.15, 43, 0.8)
    )
    sound += 0.35 * pan(motor / motor.std(), 0.5)
    for start, size in ((4.8, 1), (5.9, 0.7), (15.2, 0.5)):
        cry_pitch = points(1.1, (0, 2100), (0.12, 2650), (1.1, 1750))
        bird = tone(cry_pitch, (1, 0.35, 0.12)) * points(1.1, (0, 0), (0.08, 1), (0.5, 0.6), (1.1, 0))
        ring_add(sound, 0.1 * size * room(pan(np.pad(bird, (0, RATE)), -0.4), 2.0, 1.2), start)
    return sound


def iceland(seconds=18):
    """Cold wind over open land, surf on black stones."""
    sound = 0.6 * wide(wind, seconds, 60, 1.25, 0.3, 0.5)
    surf = wide(lambda length, seed: band(noise(length, seed), 150, 2600, 1), seconds, 80)
    t = times(seconds)
    waves = sum(
        np.exp(-((((t - start + seconds / 2) % seconds - seconds / 2) / width) ** 2))
        for start, width in ((3, 1.6), (8.6, 1.3), (14.1, 1.8))
    )
    return sound + 0.75 * surf / surf.std() * (0.12 + waves)[:, None] * 0.7


def write_all():
    for index in (1, 2, 3):
        write(f"effects/impact_debris_weak/{index}", debris(0.55, 0.35, 10 * index), -25, 3)
        write(f"effects/impact_debris_strong/{index}", debris(0.95, 1, 10 * index + 5), -20, 3)
        write(f"effects/impact_bike_soft_front/{index}", suspension(0.4, 82 + 4 * index, 50 + index), -21, 3)
        write(f"effects/impact_bike_soft_rear/{index}", suspension(0.45, 66 + 3 * index, 60 + index), -20, 3)
        write(f"effects/impact_bike_hard/{index}", hard_landing(70 + index), -17, 3)
        write(f"effects/impact_rider_voice/{index}", grunt(80 + index), -23, 3)
        write(f"effects/rider_voice_crash/{index}", cry(90 + index), -20, 3)
        write(f"effects/rider_voice_victory/{index}", cheer(100 + index), -19, 3)
    write("effects/gate_drop", gate(), -17)
    for index in (1, 2):
        write(f"effects/geyser/{index}", geyser(110 + 10 * index), -20, 3)

    write("loops/skid_loop", skid(), -21, 3, loop=True)
    write("loops/dirt_contact_v2", rolling(), -23, 3, loop=True)
    write("loops/wind_01", wind(6, 50, 1.1, 1.5), -22, 3, loop=True)
    write("loops/ambience_quarry_02", quarry(), -29, 3, loop=True)
    write("loops/ambience_iceland_stereo", iceland(), -28, 3, loop=True)
