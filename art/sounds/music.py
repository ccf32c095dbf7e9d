"""The songs. A bar has sixteen steps. Tunes are written bar by bar on lines of their own, as notes and their
lengths in steps ("A4 3 C5 1 - 12", "-" for a rest), drums as a row of steps (X loud, x normal, o soft). A song
is a ring: what rings on at its end is heard at its beginning, so it can go round all evening."""

from instruments import *

NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
STRENGTHS = {"X": 1.0, "x": 0.7, "o": 0.35}


def pitch_of(name):
    sharp = name.count("#") - name.count("b")
    return 12 * (int(name[-1]) + 1) + NOTES[name[0]] + sharp


class Song:
    def __init__(self, beats_per_minute, bars, swing=0.0, seed=1):
        self.step = 15 / beats_per_minute
        self.seconds = bars * 16 * self.step
        self.swing = swing  # how far every second step comes late, in steps
        self.random = np.random.default_rng(seed)
        self.parts = {}

    def play(self, part, sound, position, level=1.0, place=0.0):
        """Adds a sound at a position in steps, played by a human."""
        late = self.swing if int(position) % 2 else 0
        start = (position + late) * self.step + self.random.normal(0, 0.003)
        track = self.parts.setdefault(part, np.zeros((samples(self.seconds), 2)))
        ring_add(track, pan(sound * level * self.random.uniform(0.9, 1.05), place), max(start, 0))

    def tune(self, part, player, bar, text, level=1.0, place=0.0, strength=0.8, hold=0.95, up=0):
        for line in text.split("\n"):
            words = line.split()
            position = bar * 16
            for name, steps in zip(words[::2], map(float, words[1::2])):
                if name != "-":
                    accent = strength + (0.1 if position % 4 == 0 else 0)
                    note = player(pitch_of(name) + up, round(steps * hold * self.step, 4), round(accent, 2))
                    self.play(part, note, position, level, place)
                position += steps
            bar += 1
            assert position == bar * 16, f"not a full bar: {line}"

    def drum(self, part, player, bars, pattern, level=1.0, place=0.0):
        for bar in bars:
            for index, sign in enumerate(pattern):
                if sign in STRENGTHS:
                    self.play(part, player(STRENGTHS[sign]), bar * 16 + index, level, place)

    def notes(self, part, player, bar, hits, level=1.0, place=0.0, strength=0.75):
        """Hits are (step, pitch, length in steps)."""
        for start, pitch, steps in hits:
            accent = strength + (0.15 if start == 0 else 0)
            self.play(
                part,
                player(pitch, round(steps * self.step, 4), round(accent, 2)),
                bar * 16 + start,
                level,
                place,
            )

    def chord(self, part, player, bar, pitches, hits, level=1.0, place=0.0, strength=0.6):
        """Hits are (step, length) pairs; a strummed chord is not quite together."""
        for start, steps in hits:
            for index, pitch in enumerate(pitches):
                note = player(pitch, round(steps * self.step, 4), strength)
                self.play(part, note, bar * 16 + start + 0.04 * index, level / len(pitches) ** 0.5, place)

    def mix(self, **loudnesses):
        """The parts in a room, each as loud as told, in decibels below the loudest."""
        parts = {
            name: self.parts[name] * 10 ** ((level - 20 - loudness(self.parts[name])) / 20)
            for name, level in loudnesses.items()
        }
        deep = parts["bass"] + parts["kick"]  # stays dry
        sound = room(sum(parts.values()) - deep, 1.3, 0.16) + deep
        sound = bells(high(sound, 35), (450, -2, 1.2), (14000, -4, 0.7))
        return drive(sound / np.abs(sound).max() * 1.4, 1.0)


def spring(track):
    """The tank of springs in an old guitar amplifier."""
    chirp = tone(points(0.05, (0, 3800), (0.05, 500)), (1,)) * decay(0.05, 0.015)
    chirp = np.pad(chirp, (0, samples(1.4)))
    echoes = ((0.033, 1), (0.071, -0.75), (0.108, 0.6), (0.151, -0.45), (0.21, 0.32), (0.29, -0.2))
    tail = sum(np.roll(chirp, samples(delay)) * level for delay, level in echoes)
    wet = band(convolve(track, tail), 250, 3500)
    return track + 0.3 * wet * track.std() / wet.std()


def tremolo(track, speed, depth):
    """Closes to a ring when the song holds whole swings."""
    run = np.linspace(0, 2 * np.pi * round(speed * len(track) / RATE), len(track), endpoint=False)
    return track * (1 - depth * (0.5 + 0.5 * np.sin(run)))[:, None]


# --- Golden hour: the menu


def golden_hour():
    song = Song(96, 32, swing=0.16, seed=3)
    shapes = {  # bass and keys
        "Am9": (33, (55, 59, 60, 64)), "D9": (38, (54, 57, 60, 64)), "Fmaj9": (29, (52, 55, 57, 60)),
        "G13": (31, (53, 57, 59, 64)), "Em7": (28, (55, 59, 62, 64)), "Dm9": (38, (53, 57, 60, 64)),
        "G7": (31, (53, 57, 59, 62)), "Cmaj9": (36, (52, 55, 59, 62)), "E7": (28, (56, 59, 62, 65)),
    }  # fmt: skip
    vamp = ["Am9", "D9"] * 2
    verse = vamp + ["Fmaj9", "G13", "Am9", "Em7"]
    chorus = ["Fmaj9", "G13", "Em7", "Am9", "Dm9", "G7", "Cmaj9", "E7"]
    chords = vamp + verse * 2 + chorus + vamp
    hook = """- 2 E4 2 A4 3 G4 1 A4 2 C5 2 D5 4
        C5 3 A4 7 - 6
        - 2 E4 2 A4 3 G4 1 A4 2 C5 2 E5 4
        D5 3 C5 1 D5 6 - 6
        - 2 C5 2 E5 3 D5 1 E5 2 G5 2 E5 4
        D5 3 B4 5 - 2 G4 2 A4 2 B4 2
        C5 3 B4 1 A4 8 - 4
        G4 3 A4 1 G4 2 E4 6 - 4"""
    answer = """- 16
        - 8 E5 2 G5 2 A5 4
        - 16
        - 10 A5 2 G5 2 E5 2
        - 16
        - 16
        - 8 E5 3 D5 1 C5 4
        - 16"""
    refrain = """A5 6 G5 2 E5 8
        - 2 D5 2 E5 2 G5 2 D5 8
        B4 3 D5 3 E5 2 G5 8
        - 2 E5 2 G5 2 A5 2 E5 8
        F5 6 E5 2 C5 8
        - 2 B4 2 D5 2 F5 2 E5 4 D5 4
        E5 12 - 4
        D5 3 B4 3 G#4 6 - 4"""
    farewell = """- 4 A4 2 C5 2 D5 3 C5 5
        - 16
        - 4 E5 2 D5 2 C5 3 A4 5
        - 16"""
    for bar in (4, 12):
        song.tune("guitar", guitar, bar, hook, place=0.12)
    song.tune("flute", flute, 12, answer, place=-0.2, strength=0.6)
    song.tune("flute", flute, 20, refrain, place=-0.1, strength=0.75)
    song.tune("guitar", guitar, 20, refrain, level=0.45, place=0.25, up=-12)
    song.tune("guitar", guitar, 28, farewell, place=0.12)

    for bar, name in enumerate(chords):
        root, keys = shapes[name]
        next_root = shapes[chords[(bar + 1) % len(chords)]][0]
        leading = next_root + (2 if next_root < root else -1)
        line = (
            (0, root, 3),
            (3, root, 0.8),
            (6, root + 12, 1),
            (7, root + 7, 1),
            (10, root, 2.5),
            (14, leading, 1.6),
        )
        song.notes("bass", bass, bar, line, strength=0.8)
        song.chord(
            "piano", electric_piano, bar, keys, ((0, 6), (7, 1.5), (10, 4)), place=-0.25, strength=0.45
        )
        if bar >= 4:
            song.chord(
                "wah", wah, bar, [key + 12 for key in keys[1:]], ((4, 0.7), (11, 0.5), (12, 0.7)), place=0.5
            )

    song.drum("kick", kick, range(32), "X......x..x.....")
    song.drum("drums", snare, range(2, 32), "....x..o.o..x..o", 0.8)
    song.drum("drums", hat, range(32), "x.o.x.oox.o.x.oo", 0.7, 0.3)
    song.drum("drums", shaker, range(4, 32), "oxoxoxoxoxoxoxox", 0.55, -0.5)
    song.drum("drums", conga, range(4, 32), "...o..x....o..x.", 0.4, -0.6)
    song.drum("drums", high_conga, range(4, 32), ".......o..x....o", 0.4, -0.4)
    song.drum("drums", crash, (4, 12, 20), "o...............", 0.5, 0.2)
    song.parts["piano"] = tremolo(song.parts["piano"], 4.2, 0.3)
    return song.mix(guitar=0, flute=-2, bass=-2.5, kick=-2.5, drums=-4, piano=-6, wah=-11)


# --- Porch light: the menu, later in the evening


def porch_light():
    song = Song(84, 36, swing=0.14, seed=11)
    shapes = {  # bass and keys
        "Gmaj9": (31, (54, 57, 59, 62)), "Em9": (28, (55, 59, 62, 66)), "Am9": (33, (55, 59, 60, 64)),
        "D13": (38, (54, 59, 60, 64)), "Cmaj9": (36, (55, 59, 62, 64)), "D9sus": (38, (55, 57, 60, 64)),
        "Bm7": (35, (54, 57, 62, 66)),
    }  # fmt: skip
    verse = ["Gmaj9", "Em9", "Am9", "D13", "Gmaj9", "Em9", "Cmaj9", "D9sus"]
    chorus = ["Cmaj9", "D13", "Bm7", "Em9", "Am9", "D13", "Gmaj9", "D9sus"]
    chords = ["Gmaj9", "Cmaj9"] * 2 + verse * 2 + chorus + verse
    story = """- 2 B4 2 D5 3 B4 1 A4 2 G4 2 A4 4
        B4 3 G4 5 - 2 E4 2 G4 2 A4 2
        C5 3 B4 1 A4 2 E5 4 D5 2 C5 4
        B4 3 A4 1 F#4 6 - 6
        - 2 B4 2 D5 3 B4 1 D5 2 G5 2 F#5 4
        E5 3 D5 5 - 2 B4 2 D5 2 B4 2
        C5 3 D5 1 E5 4 G5 2 E5 2 D5 4
        A4 3 B4 1 A4 6 - 6"""
    answer = """- 16
        - 8 B4 2 D5 2 G5 4
        - 16
        - 10 F#5 2 E5 2 D5 2
        - 16
        - 8 G5 3 F#5 1 E5 4
        - 16
        - 10 D5 2 E5 2 F#5 2"""
    refrain = """E5 6 G5 2 E5 8
        - 2 F#5 2 E5 2 D5 2 F#5 8
        D5 3 F#5 3 A5 2 F#5 8
        - 2 E5 2 F#5 2 G5 2 B5 4 G5 4
        C5 6 E5 2 G5 8
        F#5 6 E5 2 D5 4 B4 4
        D5 12 - 4
        C5 3 D5 3 E5 4 - 6"""
    for bar in (4, 12, 28):
        song.tune("guitar", guitar, bar, story, place=-0.12, strength=0.7)
    for bar in (12, 28):
        song.tune("flute", flute, bar, answer, place=0.2, strength=0.55)
    song.tune("flute", flute, 20, refrain, place=0.1, strength=0.7)
    song.tune("guitar", guitar, 20, refrain, level=0.45, place=-0.25, up=-12)

    for bar, name in enumerate(chords):
        root, keys = shapes[name]
        line = ((0, root, 4), (6, root + 7, 1.5), (8, root + 12, 3), (12, root + 7, 1.5), (14, root, 1.5))
        song.notes("bass", bass, bar, line, strength=0.7)
        song.chord("piano", electric_piano, bar, keys, ((0, 5), (6, 2), (10, 5)), place=0.25, strength=0.45)
        if 20 <= bar < 28:
            song.chord("organ", organ, bar, keys, ((0, 15),), place=0.4, strength=0.4)

    song.drum("kick", kick, range(2, 36), "X.....x...x.....")
    song.drum("drums", snare, range(4, 36), "....x..o....x.o.", 0.7)
    song.drum("drums", hat, range(2, 36), "x.o.x.o.x.o.x.oo", 0.6, -0.3)
    song.drum("drums", shaker, range(36), "o.xoo.xoo.xoo.xo", 0.5, 0.5)
    song.drum("drums", tambourine, range(20, 28), "....x.......x...", 0.5, 0.4)
    song.drum("drums", crash, (4, 20, 28), "o...............", 0.5, 0.2)
    song.parts["piano"] = tremolo(song.parts["piano"], 3.5, 0.3)
    return song.mix(guitar=0, flute=-2, bass=-2.5, kick=-3, drums=-5, piano=-5, organ=-11)


# --- Dust devil: surf on dry land


def dust_devil():
    song = Song(158, 48, seed=5)
    shapes = {
        "Em": (40, (55, 59, 64)), "Am": (33, (57, 60, 64)), "B7": (35, (57, 59, 63)),
        "C": (36, (55, 60, 64)), "D": (38, (57, 62, 66)),
    }  # fmt: skip
    verse = ["Em"] * 4 + ["Am", "Em", "B7", "Em"]
    bridge = ["Am", "Am", "Em", "Em", "C", "D", "B7", "B7"]
    chords = ["Em"] * 4 + verse * 2 + bridge + ["Em"] * 4 + verse + bridge
    riff = """E4 4 E4 2 G4 2 F#4 2 E4 2 D4 2 E4 2
        B3 8 - 4 B3 2 D4 2
        E4 4 E4 2 G4 2 A4 2 G4 2 F#4 2 G4 2
        B4 8 - 4 A4 2 B4 2
        C5 4 C5 2 B4 2 A4 4 A4 2 G4 2
        B4 4 B4 2 A4 2 G4 4 G4 2 F#4 2
        F#4 4 F#4 2 G4 2 A4 2 G4 2 F#4 2 D#4 2
        E4 8 - 8"""
    wide_road = """E5 8 D5 4 C5 4
        C5 4 B4 4 A4 8
        D5 8 C5 4 B4 4
        B4 4 A4 4 G4 8
        G4 4 C5 4 E5 8
        F#5 4 E5 4 D5 8
        D#5 6 F#5 2 B5 8
        B4 2 C5 2 B4 2 A4 2 G4 2 F#4 2 D#4 4"""
    for bar in (4, 12, 32):
        song.tune("twang", twang, bar, riff, place=-0.1)
    for bar in (12, 32):
        song.tune("organ", organ, bar, riff, level=0.4, place=0.35, up=12, strength=0.5)
    for bar in (20, 40):
        song.tune("twang", twang, bar, wide_road, place=-0.1)
        song.tune("brass", brass, bar, wide_road, level=0.5, place=0.3, strength=0.5, up=-12)

    for bar, name in enumerate(chords):
        root, strings = shapes[name]
        is_break = 28 <= bar < 32
        line = [(2 * index, root + move, 1.7) for index, move in enumerate((0, 0, 0, 7, 0, 0, 12, 7))]
        song.notes("bass", bass, bar, line)
        if bar >= 4 and not is_break:
            song.chord("chops", guitar, bar, strings, ((4, 1), (10, 0.8), (12, 1)), place=0.55, strength=0.7)
        if bar >= 20:
            song.chord("organ", organ, bar, strings, ((0, 15),), level=0.35, place=0.35, strength=0.4)
        if bar % 8 == 3 or bar == 47:
            for step, pitch in zip(range(8, 16), (190, 190, 150, 150, 120, 120, 92, 92)):
                song.play("drums", drum(pitch, 0.9, 0.1), bar * 16 + step, 0.75, (pitch - 140) / 150)

    rides = [bar for bar in range(48) if not 28 <= bar < 32]
    song.drum("kick", kick, range(0, 48, 2), "X.......X.......")
    song.drum("kick", kick, range(1, 48, 2), "X.......x.x.....")
    song.drum("drums", snare, rides, "....X.x.....X...", 0.85)
    song.drum("drums", ride, rides, "x.o.x.o.x.o.x.o.", 0.7, 0.4)
    song.drum("drums", tom, range(28, 32), "X..x..x.X..x..x.", 0.8, -0.3)
    song.drum("drums", high_tom, range(28, 32), "..x..x....x..x.x", 0.6, 0.3)
    song.drum("drums", tambourine, (*range(20, 28), *range(40, 48)), "..x...x...x...x.", 0.6, -0.5)
    song.drum("drums", crash, (0, 4, 12, 20, 32, 40), "x...............", 0.6, 0.2)
    song.parts["twang"] = spring(tremolo(song.parts["twang"], 8.4, 0.25))
    return song.mix(twang=0, bass=-3, kick=-3, drums=-4, brass=-6, chops=-8, organ=-9)


# --- Full tilt: a chase


def full_tilt():
    song = Song(124, 36, swing=0.08, seed=7)
    shapes = {
        "Dm7": (38, (57, 60, 65)), "G7": (31, (59, 62, 65)), "Bb": (34, (58, 62, 65)), "C": (36, (60, 64, 67)),
        "Am7": (33, (57, 60, 64)), "Gm7": (31, (58, 62, 65)), "F": (41, (57, 60, 65)), "A7": (33, (57, 61, 67)),
    }  # fmt: skip
    verse = ["Dm7", "G7"] * 4
    chorus = ["Bb", "C", "Am7", "Dm7", "Gm7", "C", "F", "A7"]
    chords = ["Dm7"] * 4 + verse + chorus + ["Dm7"] * 4 + verse + ["Gm7", "A7"] * 2
    melody = """A4 3 C5 1 D5 4 - 2 C5 2 A4 2 G4 2
        A4 6 - 2 F4 2 G4 2 A4 2 C5 2
        D5 3 F5 1 G5 4 - 2 F5 2 D5 2 C5 2
        D5 8 - 8
        F5 3 D5 1 C5 4 - 2 D5 2 C5 2 A4 2
        G4 6 - 2 A4 2 C5 2 D5 2 F5 2
        A5 4 G5 2 F5 2 D5 2 C5 2 A4 2 C5 2
        D5 8 - 8"""
    lift = """D5 6 F5 2 A5 8
        G5 6 E5 2 C5 8
        E5 6 G5 2 A5 4 G5 4
        F5 8 D5 8
        Bb4 6 D5 2 G5 8
        E5 6 G5 2 Bb5 4 A5 4
        A5 8 F5 4 C5 4
        E5 4 C#5 4 A4 8"""
    clavinet_riff = "D4 1 - 1 D4 1 F4 1 - 1 D4 1 C4 1 - 1 A3 1 C4 1 - 1 D4 1 - 2 F4 1 G4 1"
    for bar in (4, 24):
        song.tune("lead", lead, bar, melody, place=0.05)
    song.tune("brass", brass, 12, lift, place=-0.15, strength=0.7, up=-12)
    song.tune("lead", lead, 12, lift, level=0.6, place=0.1, strength=0.6)

    for bar, name in enumerate(chords):
        root, keys = shapes[name]
        if name in ("Dm7", "G7"):
            song.tune("clavinet", clavinet, bar, clavinet_riff, place=-0.45, hold=0.7)
            third = root + (3 if name == "Dm7" else 4)
            line = ((0, root, 1.6), (3, root, 0.8), (6, root + 10, 0.8), (7, root + 12, 0.8), (10, root, 1.5),
                    (12, third, 1), (14, root + 5, 1.5))  # fmt: skip
        else:
            hits = ((0, 0.8), (3, 0.6), (6, 0.8), (10, 0.6), (13, 0.6))
            song.chord("clavinet", clavinet, bar, keys, hits, place=-0.45)
            line = ((0, root, 3), (4, root + 12, 1), (6, root, 1.5), (8, root + 7, 3), (12, root + 12, 1),
                    (14, root + 7, 1.5))  # fmt: skip
        song.notes("bass", bass, bar, line)
        if bar >= 2:
            song.chord(
                "wah", wah, bar, [key + 12 for key in keys[1:]], ((2, 0.8), (8, 0.8), (14, 0.8)), place=0.5
            )
            song.chord(
                "wah", closing_wah, bar, [key + 12 for key in keys[1:]], ((5, 0.8), (11, 0.8)), place=0.5
            )
        if bar >= 32:
            song.chord(
                "brass", brass, bar, [key + 12 for key in keys], ((0, 1.2), (3, 1.2), (6, 6)), strength=0.8
            )
    for bar in (7, 11, 23, 27, 31):
        song.chord("brass", brass, bar, (62, 65, 69, 72), ((8, 1), (11, 1), (14, 1.5)), strength=0.8)

    song.drum("kick", kick, range(0, 36, 2), "X..x......x.....")
    song.drum("kick", kick, range(1, 36, 2), "X..x..x...x..x..")
    song.drum("drums", snare, (*range(20), *range(24, 36)), "....X..o.o..X..o", 0.85)
    song.drum("drums", hat, range(36), "xoxoxoxoxoxoxo.o", 0.7, 0.3)
    song.drum("drums", open_hat, range(36), "..............x.", 0.6, 0.3)
    song.drum("drums", conga, range(36), "..x.o..x..x.o..x", 0.45, -0.6)
    song.drum("drums", high_conga, range(36), "o..x..o.x..o.xo.", 0.4, 0.6)
    song.drum("drums", clap, range(12, 20), "....x.......x...", 0.5)
    song.drum("drums", crash, (4, 12, 24, 32), "x...............", 0.6, 0.2)
    return song.mix(lead=0, brass=-2, bass=-2.5, kick=-2.5, drums=-3.5, clavinet=-7, wah=-11)


# --- Home straight: over the line


def home_straight():
    song = Song(104, 18, swing=0.12, seed=9)
    shapes = {
        "C": (36, (55, 60, 64)),
        "F": (29, (57, 60, 65)),
        "G": (31, (55, 59, 62)),
        "Am": (33, (57, 60, 64)),
    }
    melody = """G4 3 C5 1 E5 4 D5 2 C5 2 D5 4
        C5 3 A4 7 - 2 A4 2 C5 2
        G4 3 C5 1 E5 4 G5 2 E5 2 D5 4
        D5 3 B4 7 - 2 G4 2 B4 2
        C5 3 E5 1 A5 4 G5 2 E5 2 D5 4
        C5 3 A4 7 - 2 A4 2 C5 2
        B4 3 D5 3 G5 2 F5 2 D5 2 B4 4
        C5 12 - 4"""
    for bar, up in ((0, -12), (8, 0)):
        song.tune("guitar", guitar, bar, melody, place=0.15)
        song.tune("brass", brass, bar, melody, level=0.7, place=-0.2, strength=0.6, up=up)

    for bar, name in enumerate(["C", "F", "C", "G", "Am", "F", "G", "C"] * 2):
        root, keys = shapes[name]
        line = (
            (0, root, 3),
            (6, root, 1.5),
            (8, root + 7, 2),
            (11, root + 7, 1),
            (12, root + 12, 2),
            (14, root + 7, 1.5),
        )
        song.notes("bass", bass, bar, line)
        song.chord("organ", organ, bar, keys, ((0, 15),), place=0.35, strength=0.5)
        song.chord(
            "piano", electric_piano, bar, [key + 12 for key in keys], ((0, 3), (6, 2), (10, 5)), place=-0.35
        )
    song.drum("kick", kick, range(16), "X.....x.x.....x.")
    song.drum("drums", snare, range(16), "....X..o.o..X...", 0.85)
    song.drum("drums", tambourine, range(16), "..x.x.x...x.x.x.", 0.6, 0.4)
    song.drum("drums", hat, range(16), "x.x.x.x.x.x.x.x.", 0.6, -0.3)
    song.drum("drums", crash, (0, 8, 16), "X...............", 0.7)

    song.drum("kick", kick, (16,), "X...............")
    song.notes("bass", bass, 16, ((0, 36, 14),))
    song.chord("brass", brass, 16, (60, 64, 67, 72), ((0, 12),), place=-0.2, strength=0.8, level=0.9)
    song.chord("organ", organ, 16, (48, 60, 64, 67), ((0, 14),), place=0.35, strength=0.5)
    song.chord("guitar", guitar, 16, (48, 55, 60, 64, 67, 72), ((0, 16),), place=0.15, level=1.2)
    return fade(song.mix(guitar=0, brass=-3, bass=-3, kick=-2.5, drums=-4, piano=-7, organ=-9), end=1.5)


MENU = -14  # players hear it at half its volume until they change that; then it is nearly as loud as a race


def write_all():
    write("music/golden_hour", golden_hour(), MENU, loop=True)
    write("music/porch_light", porch_light(), MENU, loop=True)
    write("music/dust_devil", dust_devil(), -22, loop=True)
    write("music/full_tilt", full_tilt(), -22, loop=True)
    write("music/home_straight", home_straight(), -18)
