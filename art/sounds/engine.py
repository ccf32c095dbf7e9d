"""The bike's engines: every firing is a push on the exhaust, which rings. What changes with the revolutions
is how fast the pushes follow each other, not the pipe; that makes the same engine out of all clips."""

from dataclasses import dataclass

from tools import *


@dataclass
class Engine:
    folder: str
    firings: float  # in a revolution
    idle: float  # revolutions in a minute, as all that follow
    limit: float
    pipe: tuple  # modes of the exhaust: frequency, strength (signs in turn leave no gaps), seconds to half
    rough: float  # how uneven the firings are when idle
    rasp: float
    hiss: tuple  # band of the rushing gas


FOUR_STROKE = Engine(
    "engine/4stroke",
    0.5,
    1900,
    10200,
    (
        (84, 0.7, 0.009),
        (150, -0.9, 0.007),
        (255, 0.9, 0.005),
        (420, -0.85, 0.0035),
        (690, 0.75, 0.0025),
        (1120, -0.6, 0.0016),
        (1850, 0.45, 0.001),
    ),
    0.16,
    0.8,
    (700, 5000),
)
TWO_STROKE = Engine(
    "engine/2stroke",
    1,
    2100,
    11300,
    (
        (130, 0.45, 0.006),
        (245, -0.8, 0.006),
        (430, 1.0, 0.005),
        (700, -0.95, 0.004),
        (1150, 0.8, 0.0025),
        (1900, -0.6, 0.0015),
        (3100, 0.4, 0.001),
    ),
    0.4,
    0.7,
    (1200, 7000),
)


def run(engine, speed, load, seed):
    """The engine at a speed and under a load (0 to 1), both given for every sample."""
    random = np.random.default_rng(seed)
    count = len(speed)
    turns = np.cumsum(speed / 60 * engine.firings) / RATE
    number = int(round(turns[-1]))  # a loop holds whole firings
    firing = np.interp(np.arange(number) * turns[-1] / number, turns, np.arange(count))
    power = np.interp(firing, np.arange(count), load)
    calm = (
        np.clip(np.interp(firing, np.arange(count), speed) / engine.idle - 1, 0, 2) / 2
    )  # even at high speed
    uneven = engine.rough * (1 - 0.75 * calm)
    push = (0.3 + 0.7 * power) * (1 + uneven * random.standard_normal(number))
    firing += uneven * 0.02 * RATE / 60 * random.standard_normal(number)

    pushes = np.zeros(count)
    whole = np.floor(firing).astype(int)
    part = firing - whole
    np.add.at(pushes, whole % count, push * (1 - part))
    np.add.at(pushes, (whole + 1) % count, push * part)
    gas = np.clip(convolve(pushes, 0.5 ** (times(0.05) / 0.004)), 0, None)

    crack = np.random.default_rng(7).standard_normal(samples(0.02)) * 0.5 ** (times(0.02) / 0.0012)
    crack = band(crack, 500, 4500, 1)
    hard = convolve(pushes, crack) * load  # the same at each firing: that rasps and does not hiss
    sound = convolve(pushes, ringing(0.12, *engine.pipe)) + engine.rasp * hard
    rush = band(random.standard_normal(count), *engine.hiss) * gas * (0.1 + 0.5 * load)
    whir = band(random.standard_normal(count), 2500, 6000) * (1 + np.sin(2 * np.pi * 4 * turns)) * 0.012
    sound = sound + rush + whir * (speed / engine.limit)
    sound = drive(sound / np.abs(sound).max(), 2.2)
    return band(bells(sound, (1000, 5, 1.3), (3500, -3, 0.8)), 50, 6500)


def steady(engine, speed, load, seconds, seed):
    """A loop at one speed."""
    firings = round(seconds * speed / 60 * engine.firings / 2) * 2
    count = samples(firings * 60 / speed / engine.firings)
    return run(engine, np.full(count, float(speed)), np.full(count, float(load)), seed)


def pull(engine, seconds, seed):
    """A gear under full throttle, up to where the rider shifts."""
    top, bottom = 0.93 * engine.limit, 0.6 * engine.limit
    t = times(seconds)
    speed = top - (top - bottom) * np.exp(-t / (0.45 * seconds))
    speed *= 1 - 0.18 * np.exp(-t / 0.05)
    shift = np.clip((t - seconds + 0.08) / 0.08, 0, 1)
    return fade(run(engine, speed * (1 - 0.08 * shift), 1 - 0.6 * shift, seed), 0.006, 0.02)


def roll_off(engine, seconds, seed):
    """The throttle closes: down to idle, with some unburnt fuel that goes off in the pipe."""
    t = times(seconds)
    speed = engine.idle * 1.1 + (0.74 * engine.limit - engine.idle) * np.exp(-t / (0.28 * seconds))
    load = 0.12 + 0.5 * np.exp(-t / 0.04)
    for start in np.random.default_rng(seed).uniform(0.15, 0.7 * seconds, 4):
        load = load + 0.55 * np.exp(-(((t - start) / 0.014) ** 2))
    return fade(run(engine, speed, load, seed), 0.004, 0.05)


def hit_limiter(engine, seconds, seed):
    """Held against the limiter, which leaves out firings again and again."""
    beat = (times(seconds) * 13.5) % 1
    speed = engine.limit * (1 - 0.045 * beat)
    return fade(run(engine, speed, np.where(beat < 0.62, 0.95, 0.05), seed), 0.004, 0.02)


def spin_up(engine, seconds, seed):
    """The throttle opens while the wheel hangs in the air."""
    rise = np.clip(times(seconds) / seconds, 0, 1) ** 0.6
    speed = 0.45 * engine.limit + 0.54 * engine.limit * rise
    return fade(run(engine, speed, 0.75 + 0.1 * rise, seed), 0.004, 0.01)


def blip(engine, seconds, seed):
    """An opponent who cannot wait: once up, and down into silence."""
    t = times(seconds)
    peak = 0.32 * seconds
    rise = np.where(
        t < peak, np.clip(t / peak, 0, 1) ** 1.4, np.exp(-np.maximum(t - peak, 0) / (0.2 * seconds))
    )
    speed = engine.idle + (0.68 * engine.limit - engine.idle) * rise
    load = np.where(t < peak, 0.8, 0.15)
    return fade(run(engine, speed, low(load, 30), seed), 0.04, 0.4)


def start(engine, seed):
    """A kick, two turns against the compression, and it runs."""
    seconds = 1.5
    t = times(seconds)
    speed = np.interp(
        t,
        (0, 0.3, 0.42, 0.7, 1.1, seconds),
        (300, 420, 1500, 2.1 * engine.idle, 1.15 * engine.idle, engine.idle),
    )
    load = np.interp(t, (0, 0.32, 0.36, 0.7, 1.1), (0.02, 0.05, 1, 0.6, 0.25))
    kick = ringing(0.1, (310, 1, 0.01), (870, 0.7, 0.006), (2300, 0.5, 0.004))
    kick = mix(seconds, (0.02, 0.25, kick), (0.3, 0.12, kick))
    chuff = band(noise(seconds, seed), 200, 1600) * np.interp(
        t, (0, 0.05, 0.14, 0.2, 0.3, 0.36), (0, 0.1, 0, 0.12, 0.02, 0)
    )
    return fade(
        run(engine, speed, load, seed) * np.interp(t, (0, 0.3, 0.4), (0.1, 0.15, 1)) + kick + chuff,
        0.002,
        0.03,
    )


def write_all():
    for engine in (FOUR_STROKE, TWO_STROKE):
        folder = engine.folder + "/"
        write(folder + "idle", steady(engine, engine.idle, 0.22, 3.2, 1), -24, loop=True)
        write(folder + "start", start(engine, 2), -20)
        for index, seconds in enumerate((2.3, 2.7, 3.1, 2.5), 1):
            write(f"{folder}load/{index}", pull(engine, seconds, 10 + index), -17)
        for index, seconds in enumerate((1.2, 1.4, 1.1), 1):
            write(f"{folder}decelerate/{index}", roll_off(engine, seconds, 20 + index), -20)
            write(f"{folder}limiter/{index}", hit_limiter(engine, 0.5 + seconds / 2, 30 + index), -17)
            write(f"{folder}ramp/{index}", spin_up(engine, seconds / 2, 40 + index), -17)
            write(f"{folder}gate/{index}", blip(engine, seconds + 0.4, 50 + index), -19)
    write("effects/load_high", pull(FOUR_STROKE, 2.6, 15), -17)
