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

Part = namedtuple("Part", "id type tier rarity stats holeshot text")
Decal = namedtuple("Decal", "id type tier brand grade")
Colour = namedtuple("Colour", "id grade rgb")
Gear = namedtuple("Gear", "id slot brand grade isPartOfSet")
Boss = namedtuple("Boss", "name gearSet tier")
Channel = namedtuple("Channel", "chance labels")            # each label is (chance, [(items, amount, chance)])
Bag = namedtuple("Bag", "key tier rarity reward minutes dismantle cost")
Label = namedtuple("Label", "kind chance types rarities grades tiers factors")
Goal = namedtuple("Goal", "id first last kind amount reward")
Offer = namedtuple("Offer", "week1 week2 day start name type metrics hard soft reward minutes limit section priority "
                            "space behaviour repeatable off test")


place = ""      # the line read last, for whoever reports an error


class Fault(Exception):
    pass


class Row(dict):
    """The cells of a line by their headings."""

    def __missing__(self, heading):
        raise Fault(f"{place}: there is no column {heading!r}")


def table(file, titles=0):
    """The lines below the headings. Above these there may be titles."""
    lines = rows(file, None, titles)
    headings = next(lines)
    names = [name for name in headings if name]
    if len(names) > len(set(names)):
        raise Fault(f"{place}: two columns have the same name")
    for posts in lines:
        if len(posts) != len(headings):
            raise Fault(f"{place}: {len(posts)} cells, not {len(headings)}")
        yield Row(zip(headings, posts))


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
        for r in table(f"Bike Upgrades - {name}.csv", 1):
            tier = int(r["Tier"] or tier)
            stats = {stat: int(r[stat.capitalize()] or 0) for stat in STATS}
            result.append(Part(r["Id"], type, tier, RARITIES.index(r["Rarity"].lower()), stats, flag(r["Holeshot"]),
                               r["Text"]))
    return unique(result, "bike parts")


def decals():
    return unique([Decal(r["Id"], TYPE_WORDS[r["Part"].lower()], int(r["Tier"]), r["Brand"], int(r["Grade"]))
                   for r in table("Bike - Decals.csv", 1)], "decals")


def colours():
    return unique([Colour(r["Id"], int(r["Grade"]), r["Colour"]) for r in table("Bike - Colors.csv", 1)], "colours")


def gear():
    return unique([Gear(r["Id"], SLOTS.index(r["Slot"].capitalize()), r["Brand"], int(r["Grade"]),
                        flag(r["Part of a set"])) for r in table("RiderGear - Decals.csv", 1)], "gear")


def bosses():
    return {int(r["Zone"]): Boss(r["Name"], r["Gear set"], int(r["Bike tier"])) for r in table("Boss Equipment.csv")}


def item_groups():
    groups = {}
    for file in GROUP_FILES:
        lines = list(rows(file, None, 0))
        if len({len(r) for r in lines}) > 1 or len(lines[0]) > 500:
            raise Fault(f"{file}: its lines want the same number of cells, 500 at most")
        for r in lines[1:]:
            if r[0] != r[0].lower() or r[0] in groups or not r[0]:
                raise Fault(f"{file}: group {r[0]!r} is there twice or not in lower case")
            groups[r[0]] = [cell for cell in r[1:] if cell]
    return groups


def rewards(groups):
    """Reward key to channels. The file is remembered for check.py."""
    result, files = {}, {}
    for file in REWARD_FILES:
        for r in table(file):
            key, group, channel, label = r["Reward"], r["Item group"], r["Channel chance"], r["Label chance"]
            if group not in groups:
                raise Fault(f"{place}: no item group {group!r}")
            entry = (groups[group], int(r["Amount"] or 0), percent(r["Chance"]))
            if label and channel and key:
                if key in result or key != key.lower():
                    raise Fault(f"{place}: reward {key!r} is there twice or not in lower case")
                result[key], files[key] = [], file
                channels = result[key]
            if not label:
                channels[-1].labels[-1][1].append(entry)
            elif not channel:
                channels[-1].labels.append((percent(label), [entry]))
            else:
                channels.append(Channel(percent(channel), [(percent(label), [entry])]))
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
    return unique([Bag(r["Key"], int(r["Tier"]), r["Rarity"].lower(), r["Contents"], minutes(r["Opens in"]),
                       minutes(r["Saves another"]), int(r["Hard cost"])) for r in table("Box Configuration.csv")], "bags")


def first_bags():
    return [r["Bag"] for r in table("Box Onboarding Boxes.csv")]


def ladder():
    result = {}
    for r in table("Box Ladder Drops.csv"):
        if r["Tier"]:
            drops = result[int(r["Tier"])] = []
        drops.append((r["Bag"], percent(r["Chance"])))
    return result


def goals():
    result = []
    for r in table("Daily Goals Import Sheet - Goals.csv"):
        levels, kind, amount = r["Levels"], r["Type"], int(r["Amount"])
        ends = re.fullmatch(r"(\d+)-(\d+)", levels)
        first, last = (int(ends[1]), int(ends[2])) if ends else (int(levels), int(levels))
        result.append(Goal(f"goal_{first}-{last}_{kind.replace(' ', '')}_{amount}", first, last, kind, amount, r["Reward"]))
    return result


def offers():
    result = []
    for r in table("Store Layout.csv"):
        price, limit = int(float(r["Price"] or 0)), r["Limit"]
        metrics = [(r[name].lower(), int(r[f"{name} amount"] or 0)) for name in ("If", "And if") if r[name]]
        result.append(Offer(
            r["Week 1"].lower(), r["Week 2"].lower(), r["Day"].lower(), minutes(r["Time"]), r["Text"], r["Type"].lower(),
            metrics, price if r["Paid in"] == "hard" else 0, price if r["Paid in"] == "soft" else 0, r["Reward"],
            minutes(r["Duration"]), 0 if limit in ("", "-", "0") else int(limit), r["Section"], int(r["Priority"] or 0),
            int(r["Space"] or 0), r["Shown"].lower(), flag(r["Repeats"]), int(r["% off"] or 0),
            (r["Test"], int(r["Value"] or 0))))
    return result


class Experience:
    """The points that each level needs, and its target, from which bags take theirs."""

    def __init__(self):
        lines = list(rows("Player Experience Progression.csv", 3, 0))
        self.targets, factors, self.needed = {}, {}, [0, int(lines[0][0])]
        for r in lines[1:]:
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
    return [(int(r["Tier"]), r["Text"], r["Badge"], int(r["First trophy"]), int(r["Last trophy"] or 2**31 - 1))
            for r in table("Versus Ranking.csv")]
