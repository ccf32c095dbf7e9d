"""Reads the design tables as the game does, for play.py. A fault raises a Fault with file and line."""
import json
import re
from collections import namedtuple
from pathlib import Path

ASSETS = Path(__file__).parents[2] / "assets"
DATA = ASSETS / "data"
TYPE_WORDS = {"handlebar": 0, "bar": 0, "engine": 1, "ecu": 2, "suspension": 3, "exhaust": 4, "plastic": 5,
              "tire": 6, "tires": 6, "wheel": 7, "wheels": 7}
PART_FILES = ("Bar", "Engine", "ECU", "Suspension", "Exhaust", "Plastic", "Tires", "Wheel")
RARITIES = ("common", "rare", "epic")
STATS = ("speed", "acceleration", "traction", "weight", "handling")
SLOTS = ("Helmet", "Goggles", "Gloves", "Jersey", "Pants", "Boots")
CURRENCIES = ("soft_currency", "hard_currency", "xp_item")
GROUP_FILES = [f"{name} Item Groups.csv" for name in (
    "Bike Parts Bars", "Individual Bars", "Individual Engines", "Individual Wheels", "Individual Tires",
    "Individual Plastics", "Individual Exhausts", "Individual Suspensions", "Individual Ecus", "Bike parts Engines",
    "Bike parts Wheels", "Bike parts Tires", "Bike parts Plastics", "Bike parts Exhausts", "Bike parts Suspensions",
    "Bike parts Ecus", "Decal General Groups", "Decals Branded", "Colors", "Rider Gear", "Resources", "Zone Rewards")]
REWARD_FILES = [f"{name} Rewards.csv" for name in (
    "Career one", "Career two", "Career three", "Career four", "Career five", "Career six", "Career seven",
    "Career eight", "Daily goals", "Career challenges", "Full Rider Gear Sets", "Resource Packs",
    "Full Bike Decal Sets", "Full Bike Part Sets", "Gacha", "Rotating", "Welcome", "Event")]

Part = namedtuple("Part", "id type tier rarity stats holeshot row")
Decal = namedtuple("Decal", "id type tier brand grade row")
Colour = namedtuple("Colour", "id grade rgb row")
Gear = namedtuple("Gear", "id slot brand grade isPartOfSet row")
Boss = namedtuple("Boss", "name gearSet tier")
Channel = namedtuple("Channel", "chance labels")            # each label is (chance, [(items, amount, chance)])
Bag = namedtuple("Bag", "key tier rarity reward minutes dismantle cost row")
Label = namedtuple("Label", "kind chance types rarities grades tiers factors")
Goal = namedtuple("Goal", "id first last kind amount reward row")
Offer = namedtuple("Offer", "week1 week2 day start name type metrics hard soft reward minutes limit section priority "
                            "space behaviour repeatable off test row")


place = ""      # the line read last, for whoever reports an error


class Fault(Exception):
    pass


def rows(file, cells, headers):
    """The lines below the headers, each with exactly this many cells."""
    global place
    text = (DATA / file).read_bytes().decode("utf-8")
    if text.startswith("\ufeff") or "\r" in text or '"' in text or not text.endswith("\n") or text.endswith("\n\n"):
        raise Fault(f"{file}: wants plain UTF-8, \\n, no quotes, and one line end at the end")
    for number, line in enumerate(text[:-1].split("\n"), 1):
        place, posts = f"{file}:{number}", line.split(",")
        if len(posts) != (cells or len(posts)):
            raise Fault(f"{place}: {len(posts)} cells, not {cells}")
        if any(post != post.strip() for post in posts):
            raise Fault(f"{place}: blanks around a cell")
        if number > headers:
            yield posts


def flag(cell):
    return cell.lower() in ("true", "yes", "y")


def percent(cell):
    return float(cell.strip("%") or 0)


def minutes(cell):
    """"2h 30m" as the game reads it."""
    hour, minute = re.search(r"(\d+)\s*h", cell), re.search(r"(\d+)\s*m", cell)
    if cell and not hour and not minute:
        raise Fault(f"{cell} is no time like 2h 30m")
    return (int(hour[1]) * 60 if hour else 0) + (int(minute[1]) if minute else 0)


def unique(entries, file):
    found = {}
    for entry in entries:
        if entry[0] in found:
            raise Fault(f"{file}: {entry[0]} is there twice")
        found[entry[0]] = entry
    return found


def parts():
    result, tier = [], 1
    for type, name in enumerate(PART_FILES):
        for r in rows(f"Bike Upgrades - {name}.csv", 30, 2):
            tier = int(r[0] or tier)
            result.append(Part(r[8], type, tier, RARITIES.index(r[2].lower()),
                               dict(zip(STATS, (int(cell or 0) for cell in r[3:8]))), flag(r[28]), r))
    return unique(result, "bike parts")


def decals():
    return unique([Decal(r[4], TYPE_WORDS[r[2].lower()], int(r[0]), r[1], int(r[8]), r)
                   for r in rows("Bike - Decals.csv", 9, 2)], "decals")


def colours():
    return unique([Colour(r[2], int(r[0]), r[3], r) for r in rows("Bike - Colors.csv", 5, 2)], "colours")


def gear():
    return unique([Gear(r[3], SLOTS.index(r[1].capitalize()), r[0], int(r[8]), flag(r[4]), r)
                   for r in rows("RiderGear - Decals.csv", 9, 2)], "gear")


def bosses():
    return {int(r[0]): Boss(r[1], r[2], int(r[3])) for r in rows("Boss Equipment.csv", 5, 1)}


def item_groups():
    groups = {}
    for file in GROUP_FILES:
        table = list(rows(file, None, 0))
        if len({len(r) for r in table}) > 1 or len(table[0]) > 500:
            raise Fault(f"{file}: its lines want the same number of cells, 500 at most")
        for r in table[1:]:
            if r[0] != r[0].lower() or r[0] in groups or not r[0]:
                raise Fault(f"{file}: group {r[0]!r} is there twice or not in lower case")
            groups[r[0]] = [cell for cell in r[1:] if cell]
    return groups


def rewards(groups):
    """Reward key to channels. The file is remembered for check.py."""
    result, files = {}, {}
    for file in REWARD_FILES:
        for r in rows(file, 8, 1):
            if r[5] not in groups:
                raise Fault(f"{place}: no item group {r[5]!r}")
            entry = (groups[r[5]], int(r[6] or 0), percent(r[7]))
            if r[4] and r[2] and r[0]:
                if r[0] in result or r[0] != r[0].lower():
                    raise Fault(f"{place}: reward {r[0]!r} is there twice or not in lower case")
                result[r[0]], files[r[0]] = [], file
                channels = result[r[0]]
            if not r[4]:
                channels[-1].labels[-1][1].append(entry)
            elif not r[2]:
                channels[-1].labels.append((percent(r[4]), [entry]))
            else:
                channels.append(Channel(percent(r[2]), [(percent(r[4]), [entry])]))
    return result, files


def distributions():
    """Bag reward key to [(chance, [Label])]. Both tables share one map of keys."""
    global place
    result = {}
    for file in ("Lootbox Distribution.csv", "Free Lootbox Distribution.csv"):
        lines = list(rows(file, 16, 1))
        i = 0
        while i < len(lines):
            key = lines[i][0]
            if key in result or not key:
                raise Fault(f"{file}:{i + 2}: key {key!r} is there twice, or two empty lines follow each other")
            result[key] = channels = []
            i += 1
            while i < len(lines) and lines[i][0]:
                if "channel" in lines[i][0].lower():
                    channels.append((int(re.search(r"(\d+)%", lines[i][0])[1]), []))
                    i += 1
                    continue
                label, used = read_label(lines[i:i + 7])
                channels[-1][1].append(label)
                i += used
            i += 1
    return result


def read_label(lines):
    kind, names = lines[0][1].lower(), []
    for cell in lines[1][1:]:
        if not cell:
            break
        names.append(cell.lower())
    chances = lambda line, count: [int(percent(cell)) for cell in lines[line][1:1 + count]]
    of_types = lambda words: list(zip((words[name] for name in names), chances(2, len(names))))
    chance = int(percent(lines[1][0]))
    if kind == "xp min":
        return Label(kind, chance, [], [], [], [], [float(re.search(r"\d+\.\d+", c)[0]) for c in lines[1][1:3]]), 2
    if kind == "bike part":
        rarities = list(zip((RARITIES.index(cell.lower()) for cell in lines[3][1:4]), chances(4, 3)))
        return Label(kind, chance, of_types(TYPE_WORDS), rarities, [], chances(6, 3), []), 7
    if kind == "rider gear":
        slots = {slot.lower(): i for i, slot in enumerate(SLOTS)}
        return Label(kind, chance, of_types(slots), [], chances(4, 4), [], []), 5
    if kind == "bike decal":
        return Label(kind, chance, of_types(TYPE_WORDS), [], chances(4, 4), chances(6, 3), []), 7
    if kind == "color":
        return Label(kind, chance, [], [], chances(2, 4), [], []), 3
    if kind == "wheels and tires decals":
        return Label(kind, chance, of_types(TYPE_WORDS), [], [], [], []), 3
    raise Fault(f"no kind of label is called {kind!r}")


def free_rates():
    """(rule, rarity, percent); the rule is 0 for the player's bag tier, 1 for the next, 2 for one up to it."""
    result = []
    for r in rows("Free Lootbox Distribution.csv", 16, 3):
        if not r[10]:
            break
        rule = r[10].lower()
        result.append((0 if "current" in rule else 1 if "next" in rule else 2, r[11].lower(), percent(r[12])))
    return result


def bags():
    return unique([Bag(r[3], int(r[0]), r[1].lower(), r[7], minutes(r[8]), minutes(r[9]), int(r[10]), r)
                   for r in rows("Box Configuration.csv", 11, 1)], "bags")


def first_bags():
    return [r[1] for r in rows("Box Onboarding Boxes.csv", 2, 1)]


def ladder():
    result = {}
    for r in rows("Box Ladder Drops.csv", 4, 1):
        if r[0]:
            drops = result[int(r[0])] = []
        drops.append((r[1], percent(r[2])))
    return result


def goals():
    result = []
    for r in rows("Daily Goals Import Sheet - Goals.csv", 7, 1):
        ends = re.fullmatch(r"(\d+)-(\d+)", r[0])
        first, last = (int(ends[1]), int(ends[2])) if ends else (int(r[0]), int(r[0]))
        id = f"goal_{first}-{last}_{r[1].replace(' ', '')}_{r[2]}"
        result.append(Goal(id, first, last, r[1], int(r[2]), r[3], r))
    return result


def offers():
    result = []
    for r in rows("Store Layout.csv", 38, 1):
        price = int(float(r[17] or 0))
        result.append(Offer(
            r[0].lower(), r[1].lower(), r[2].lower(), minutes(r[3]), r[10], r[11].lower(),
            [(r[i].lower(), int(r[i + 1] or 0)) for i in (12, 14) if r[i]], price if r[16] == "hard" else 0,
            price if r[16] == "soft" else 0, r[18], minutes(r[19]), 0 if r[20] in ("", "-", "0") else int(r[20]),
            r[21], int(r[22] or 0), int(r[23] or 0), r[24].lower(), flag(r[25]), int(r[26] or 0),
            (r[36], int(r[37] or 0)), r))
    return result


class Experience:
    """The points that each level needs, and its target, from which bags take theirs."""

    def __init__(self):
        table = list(rows("Player Experience Progression.csv", 3, 0))
        self.targets, factors, self.needed = {}, {}, [0, int(table[0][0])]
        for r in table[1:]:
            first, last = map(int, r[0].split("-"))
            for level in range(first, last + 1):
                if level in factors:
                    raise Fault(f"level {level} lies in two ranges")
                factors[level], self.targets[level] = float(r[1]), int(r[2])
        if set(factors) != set(range(1, 100)):
            raise Fault(f"{place}: its ranges want the levels 1 to 99")
        for level in range(2, 100):
            self.needed.append(5 * int(factors[level] * self.needed[-1] / 5 + 0.5))


def zones():
    """Level and fee of each zone, from zone 1 on; and the level ids."""
    needs = [(1, 0)] + [(int(r[0]), int(r[1])) for r in rows("Zone Unlock Requirement.csv", 2, 0)]
    return needs, json.loads((DATA / "zones.json").read_text("utf-8"))


def leagues():
    return [(int(r[0]), r[2], r[3], int(r[4]), int(r[5] or 2**31 - 1)) for r in rows("Versus Ranking.csv", 7, 1)]
