#!/usr/bin/env python3
"""Writes the design tables of assets/data and their texts from the numbers below and the names of names.py.

To change the game: change a number, run this, then `./tool tables` and play.py.
"""
import csv
import json
from collections import namedtuple
from pathlib import Path

import names

# ==================================================================================================== numbers

# -- Experience: the points of level 1; then to which level each level asks for how much more than the one before.
FIRST_LEVEL_XP = 100
XP_GROWTH = {4: 1.12, 9: 1.10, 14: 1.08, 19: 1.07, 25: 1.06, 31: 1.05, 39: 1.04, 54: 1.03, 74: 1.02, 99: 1.01}
BAG_XP = 0.06             # of a level: what the factor 1.0 of a gear bag gives
CAREER_XP_TIMES = 2       # the experience of a career race counts twice

# -- Career. The level and fee of a zone; what first places, each of the 39 challenges and the boss pay in all.
Zone = namedtuple("Zone", "level fee soft xp task_soft task_hard task_xp boss_soft boss_hard boss_xp boss_tier")
ZONES = [
    Zone(1, 0, 100, 40, 20, 1, 4, 300, 20, 100, 1),
    Zone(4, 300, 140, 200, 30, 1, 16, 500, 25, 500, 3),
    Zone(12, 1500, 190, 160, 40, 1, 14, 750, 30, 400, 4),
    Zone(18, 2500, 240, 220, 50, 1, 20, 1000, 35, 600, 5),
    Zone(24, 3500, 300, 280, 60, 1, 25, 1300, 40, 800, 6),
    Zone(30, 4500, 360, 300, 70, 1, 30, 2000, 60, 1200, 7),
]
LATER_ZONES = [(38, 7000), (46, 10000)]
# First places also pay these parts, of the tier above the zone.
TRACK_PARTS = {2: ("engine", "rare"), 4: ("tires", "common"), 6: ("exhaust", "common"), 8: ("suspension", "common"),
               10: ("bar", "common"), 12: ("ecu", "common")}
BOSS_PARTS = [("wheels", "rare"), ("plastic", "rare")]

# -- Bike parts. Each has a power from 0 (common, tier 1) to 22 (epic, tier 7) and a share of the five stats, which add
#    up to 1000 each for the best bike.
POWER = {"common": 0, "rare": 2, "epic": 4}
TIER_POWER = 3
WEAKEST = 0.06            # of the best part
LEANING = 0.12            # by how much a part favours one of its stats
SHARES = {  #         speed, acceleration, traction, weight, handling
    "bar": (0, 0, 150, 150, 300),
    "engine": (400, 300, 100, 0, 0),
    "ecu": (200, 250, 150, 0, 0),
    "suspension": (0, 100, 200, 0, 250),
    "exhaust": (200, 150, 0, 250, 0),
    "plastic": (0, 0, 0, 350, 100),
    "tires": (0, 200, 400, 0, 150),
    "wheels": (200, 0, 0, 250, 200),
}
HOLESHOT_TIER = 3         # epic suspensions hold the fork down at the start from this tier on
FOUR_STROKE_TIER = 4      # exhausts sound so from this tier on

# -- Gear bags: minutes to open; minutes that dismantling it saves another one; hard currency to open it at once.
BAGS = {"scrappy": (60, 30, 8), "common": (240, 60, 24), "rare": (480, 120, 40), "epic": (720, 240, 60),
        "ultra": (1440, 480, 100)}
FIRST_BAGS = {"first": "rare", "second": "common", "third": "epic"}     # of the first wins; open like a common one
LADDER = {"scrappy": 30, "common": 40, "rare": 20, "epic": 8, "ultra": 2}
FREE_BAGS = [("Current", "Scrappy", 20), ("Current", "Common", 40), ("Current", "Rare", 15), ("Next", "Common", 10),
             ("Next", "Rare", 5), ("Next", "Epic", 2), ("Up to", "Rare", 5), ("Up to", "Epic", 3)]

# -- Daily goals: what each pays, as a share of the level and of a track of the zone that goes with it.
GOALS = {"wins": (0.04, 0.6), "trick": (0.04, 0.7), "social": (0.05, 0.8), "all": (0.07, 1.0)}
GOAL_HARD = 5             # for the last one
WINS = (2, 5)             # asked for at the lowest and at the highest levels
TRICKS = {"Backflips Done": (3, 8), "Wheelie": (8, 25), "Airtime": (20, 60), "Frontflips Done": (2, 6),
          "Stoppies": (4, 12)}
SOCIAL = {"Versus Wins": (1, 3), "Boxes Opened": (1, 1), "Jams Played": (1, 2)}
SOCIAL_TURNS = ["Boxes Opened", "Versus Wins", "Boxes Opened", "Versus Wins", "Jams Played"]

# -- Store. Prices of parts by tier, from 2 to 7.
RARE_PART = [600, 900, 1300, 1750, 2250, 2800]          # soft
MYSTERY_PART = [400, 600, 850, 1150, 1500, 1900]        # soft
EPIC_PART = [70, 100, 130, 160, 195, 230]               # hard
FINE_MYSTERY_PART = [40, 55, 70, 85, 102, 120]          # hard
WHOLE_BIKE = [220, 260, 300, 350, 400, 450]             # hard: eight rare parts
MIDWEEK_OFF = 30                                        # per cent, for mystery parts
MYSTERY_DECAL = {1: 100, 2: 150, 3: 200, 4: 200, 5: 200, 7: 200}    # soft; by the tier that players ride in each zone
MYSTERY_LOOKS = {"mystery_gear": ("gear", 500), "mystery_colour": ("colours", 350)}     # soft
WEEKEND_SETS = [("gear", "Disco Marmot", 180), ("decal", "Krokodyn", 90), ("gear", "Moonbucket", 200),
                ("decal", "Nonna Turbo", 70), ("gear", "Royal Pickle", 240)]
WELCOME_PRICES = (45, 35)                               # hard: the usual one and one to test against it
FREE_OCTANE = {"monday": 4, "tuesday": 4, "wednesday": 4, "thursday": 4, "friday": 6, "saturday": 8, "sunday": 10}
EXCHANGE = {"soft_small": (1000, 20), "soft_large": (5000, 90), "hard_small": (10, 1000), "hard_large": (40, 3600)}

# -- Versus: trophies at which each league begins.
LEAGUES = [0, 60, 150, 270, 420, 600, 850, 1200]

# ==================================================================================================== writing

HERE = Path(__file__).parent
ASSETS = HERE.parents[1] / "assets"
TIERS, RARITIES = range(1, 8), ("common", "rare", "epic")
Type = namedtuple("Type", "file name meshes textures groups singles")
TYPES = {
    "bar": Type("Bar", "HandleBar", 2, 2, "Bike Parts Bars", "Individual Bars"),
    "engine": Type("Engine", "Engine", 1, 1, "Bike parts Engines", "Individual Engines"),
    "ecu": Type("ECU", "Ecu", 1, 1, "Bike parts Ecus", "Individual Ecus"),
    "suspension": Type("Suspension", "Suspension", 3, 1, "Bike parts Suspensions", "Individual Suspensions"),
    "exhaust": Type("Exhaust", "Exhaust", 2, 1, "Bike parts Exhausts", "Individual Exhausts"),
    "plastic": Type("Plastic", "Plastic", 2, 2, "Bike parts Plastics", "Individual Plastics"),
    "tires": Type("Tires", "Tires", 2, 2, "Bike parts Tires", "Individual Tires"),
    "wheels": Type("Wheel", "Wheels", 2, 2, "Bike parts Wheels", "Individual Wheels"),
}
WITH_DECALS = ("bar", "engine", "suspension", "exhaust", "plastic")     # of their own tier; tires and wheels: of any

texts, art, groups, rewards = {}, {}, {}, {}


def write(file, lines, cells=None):
    """A table whose lines all have the same number of cells."""
    cells = cells or max(map(len, lines))
    lines = [[str(cell) for cell in line] + [""] * (cells - len(line)) for line in lines]
    assert all(len(line) == cells and not set(',"\n') & set("".join(line)) for line in lines), file
    (ASSETS / "data" / file).write_text("".join(",".join(line) + "\n" for line in lines), "utf-8")


def text(key, pair):
    """Remembers a text in both languages and gives its key."""
    pair = names.pairs(pair)[0] if isinstance(pair, str) else tuple(pair)
    assert texts.setdefault("CSV/" + key, pair) == pair, key
    return key


def picture(folder, name, what):
    """Remembers what somebody has to make, a mesh in two levels of detail, and gives its name."""
    for file in [f"{name}_lod0", f"{name}_lod1"] if "_mesh" in name else [name]:
        art.setdefault(f"{folder}/{file}", what)
    return name


def group(file, name, items):
    groups.setdefault(file, {}).setdefault(name, []).extend(items)


def reward(file, key, *contents):
    """What is always given: (item group, amount), or a list of (group, amount, chance) of which one is."""
    lines = rewards.setdefault(file, {})[key] = []
    for number, content in enumerate(contents, 1):
        entries = content if isinstance(content, list) else [(*content, 100)]
        for i, (name, amount, chance) in enumerate(entries):
            head = ["" if lines else key, number, "100%", "one of" if len(entries) > 1 else name, "100%"]
            lines.append((head if not i else [""] * 5) + [name, amount, f"{chance:g}%"])
    return key


def money(soft=0, hard=0, xp=0):
    return [(name, amount) for name, amount in (("soft", soft), ("hard", hard), ("xp", xp)) if amount]


def nice(amount, step):
    return max(step, round(amount / step) * step)


def word(name):
    return name.lower().replace(" ", "_")


def time(minutes):
    return f"{minutes // 60}h {minutes % 60}m" if minutes % 60 else f"{minutes // 60}h"


def bands():
    """First and last level of each range of the experience curve."""
    first = 1
    for last in XP_GROWTH:
        yield first, last
        first = last + 1


def needed(level):
    """The points that the game asks for in a level."""
    points = FIRST_LEVEL_XP
    for i in range(2, level + 1):
        points = 5 * int(points * next(growth for last, growth in XP_GROWTH.items() if i <= last) / 5 + 0.5)
    return points


# ==================================================================================================== bikes

FINISH = {"common": (0.6, 0.8, 0.35), "rare": (0.3, 0.45, 0), "epic": (0.1, 0.2, 0)}    # mud, roughness, faded colours
PLASTICS = ["0E9FA6", "E3B11C", "7A3FC0", "4F9F3A", "E0144C", "2B2450", "F2B632"]       # by tier
ACCENTS = ["FF4F1F", "2B2430", "FFB02E", "FFF3DC", "FFF3DC", "2BE0A6", "A63A2B"]
METALS = {"engine": "7C757A", "exhaust": "D9B98C", "suspension": "C6CBD6", "ecu": "4B474E", "bar": "47406A"}
CREAM, RUBBER, DUST = "FFF3DC", "3B3335", "A08A78"


def part_id(type, tier, rarity):
    return f"{type}_t{tier}_{rarity}"


def shape(type, tier):
    """Three shapes are made of each part: for tiers 1 and 2, 3 and 4, 5 to 7."""
    return f"{type}_t{1 if tier < 3 else 3 if tier < 5 else 5}"


def stats(type, tier, rarity):
    power, best = POWER[rarity] + TIER_POWER * (tier - 1), POWER["epic"] + TIER_POWER * 6
    values = [share * (WEAKEST + (1 - WEAKEST) * power / best) for share in SHARES[type]]
    own = [i for i, share in enumerate(SHARES[type]) if share]
    if power < best:
        favourite = own[(tier + RARITIES.index(rarity)) % len(own)]
        extra = values[favourite] * LEANING
        for i in own:
            values[i] += extra if i == favourite else -extra / (len(own) - 1)
    return [round(value) for value in values]


def mix(a, b, share):
    return "".join(f"{round(int(a[i:i + 2], 16) * (1 - share) + int(b[i:i + 2], 16) * share):02X}" for i in (0, 2, 4))


def surfaces(type, tier, rarity):
    if type == "tires":
        return [RUBBER, RUBBER]
    plastic, accent = PLASTICS[tier - 1], ACCENTS[tier - 1]
    if type in METALS:
        colours = [mix(METALS[type], plastic, 0.5 if rarity == "epic" else 0), CREAM]
    else:
        colours = [plastic, CREAM] if type == "plastic" else [accent, accent]
    return [mix(colour, DUST, FINISH[rarity][2]) for colour in colours]


def decals():
    """Tier, brand, type and id; tier 0 fits all."""
    for type in (*WITH_DECALS, "tires", "wheels"):
        for tier in TIERS if type in WITH_DECALS else [0]:
            for brand in names.BRANDS:
                yield tier, brand, type, f"decal_{word(brand)}_{type}" + (f"_t{tier}" if tier else "")


def decal_pictures(brand, type):
    what = f"decal of {brand} for the {type}: {names.BRANDS[brand][1]}"
    return [picture("BikeParts", f"decal_{word(brand)}_{type}_{i}", what) if i < TYPES[type].textures else ""
            for i in range(2)]


def write_parts():
    header = ["Tier", "Name", "Rarity", "Speed", "Acceleration", "Traction", "Weight", "Handling", "Id", "Mesh 0",
              "Mesh 1", "Mesh 2", "Base 0", "Base 1", "Colour 0", "Colour 1", "Decal 0", "Decal 1", "Decal alpha",
              "Decal colour", "Mud", "Roughness 0", "Roughness 1", "Roughness factor 0", "Roughness factor 1",
              "Normal 0", "Normal 1", "Sound", "Holeshot", "Text"]
    stickers = lambda tier, type: decal_pictures(list(names.BRANDS)[tier % len(names.BRANDS)], type)
    for type, (file, _, meshes, textures, group_file, single_file) in TYPES.items():
        lines, named = [[f"{file} parts"], header], iter(names.named(names.PARTS[type]))
        for tier in TIERS:
            def pictures(kind, count, cells):
                return [picture("BikeParts", f"{shape(type, tier)}_{kind}{i}", f"{type}, this shape for tier {tier} on")
                        if i < count else "" for i in range(cells)]

            for rarity in RARITIES:
                id, name, (mud, rough, _) = part_id(type, tier, rarity), next(named), FINISH[rarity]
                is_epic = rarity == "epic"
                lines.append([
                    tier, name[0], rarity.capitalize(), *stats(type, tier, rarity), id, *pictures("mesh", meshes, 3),
                    *pictures("basediffuse", textures, 2), *surfaces(type, tier, rarity),
                    *(stickers(tier, type) if is_epic and type in WITH_DECALS else ["", ""]), 1,
                    ACCENTS[tier - 1] if type == "plastic" else CREAM, mud, "", "", rough, rough,
                    *pictures("normal", textures, 2),
                    ("4stroke" if tier >= FOUR_STROKE_TIER else "2stroke") if type == "exhaust" else "",
                    str(type == "suspension" and is_epic and tier >= HOLESHOT_TIER).lower(), text(f"Part_{id}", name)])
                group(single_file, id, [id])
            # An id that is there more often is drawn more often.
            common, rare, epic = ([part_id(type, tier, rarity)] for rarity in RARITIES)
            group(group_file, f"{type}_t{tier}", common * 11 + rare * 7 + epic * 2)
            group(group_file, f"{type}_t{tier}_fine", rare * 3 + epic)
        write(f"Bike Upgrades - {file}.csv", lines)


def write_decals():
    lines = [["Decals"], ["Tier", "Brand", "Part", "Name", "Id", "Texture 0", "Texture 1", "Text", "Grade"]]
    for tier, brand, type, id in decals():
        grade, _, pattern = names.BRANDS[brand]
        (en, sv), (en_type, sv_type) = names.pairs(pattern)[0], names.DECAL_TYPES[type]
        key = text(f"Decal_{word(brand)}_{type}", (f"{brand} {en} for {en_type}", f"{brand}-{sv} till {sv_type}"))
        lines.append([tier, brand, TYPES[type].name, f"{brand} {en}", id, *decal_pictures(brand, type), key, grade])
        group("Decals Branded", id, [id])
        for ridden in MYSTERY_DECAL:
            if tier in (0, ridden):
                group("Decal General Groups", f"decals_t{ridden}", [id])
    write("Bike - Decals.csv", lines)


def write_colours():
    lines = [["Colours"], ["Grade", "Name", "Id", "Colour", "Text"]]
    for grade, id, rgb, en, sv in names.COLOURS:
        lines.append([grade, en, id, rgb, text(f"Colour_{id}", (en, sv))])
        group("Colors", id, [id])
        if grade:
            group("Colors", "colours", [id] * (5 - grade))
    write("Bike - Colors.csv", lines)


# ==================================================================================================== riders

def gear_id(brand, slot):
    return f"gear_{word(brand)}_{slot.lower()}"


def write_gear():
    lines = [["Rider gear"], ["Brand", "Slot", "Name", "Id", "Part of a set", "Base", "Mask", "Text", "Grade"]]
    for brand, pieces in names.GEAR.items():
        grade, pattern, *_ = {**names.BRANDS, **names.EXCLUSIVE_BRANDS}.get(brand, (0, "nothing but two colours"))
        is_exclusive = brand in names.EXCLUSIVE_BRANDS
        for slot, name in zip(names.GARMENTS, names.named(pieces)):
            id, file = gear_id(brand, slot), f"{brand.replace(' ', '')}_{slot}"
            pictures = [picture("RiderGear", f"{file}_{layer}", f"{slot.lower()} of {brand}, {what}")
                        for layer, what in (("Base", pattern), ("Mask", "where its two colours go"))]
            lines.append([brand, slot, name[0], id, str(is_exclusive).lower(), *pictures, text(f"Gear_{id}", name),
                          grade])
            group("Rider Gear", id, [id])
            if grade and not is_exclusive:
                group("Rider Gear", "gear", [id] * (5 - grade))
    write("RiderGear - Decals.csv", lines)

    lines = [["Gear sets"], ["Name", "Id", "Fallback", "Boss", "Start", "Can be worn"]
             + [f"{slot} {what}" for slot in names.GARMENTS for what in ("brand", "colour 0", "colour 1")]]
    for name, id, flags, *looks in names.GEAR_SETS:
        name, *swedish = name.split(" / ")
        if "wear" in flags:
            text(f"Set_{id}", (name, *(swedish or [name])))
        looks = [look for look in looks for _ in range(6 // len(looks))]
        flags = [str(flag in flags).lower() for flag in ("fallback", "boss", "start", "wear")]
        lines.append([name, id, *flags, *sum(looks, ())])
    write("RiderGear - Sets.csv", lines)

    lines = [["Zone", "Name", "Gear set", "Bike tier", "Bike set"]]
    for number, (zone, name) in enumerate(zip(ZONES, names.BOSSES), 1):
        lines.append([number, name, f"boss_zone{number}", zone.boss_tier, f"Epic tier {zone.boss_tier}"])
    write("Boss Equipment.csv", [*lines, [-1, names.STRANGER, "boss_stranger", 1, "Epic tier 1"]])


# ==================================================================================================== progress

def write_career():
    for number, zone in enumerate(ZONES, 1):
        file = "Career " + ("one", "two", "three", "four", "five", "six")[number - 1]

        def part(name, type, rarity):
            group("Zone Rewards", f"zone{number}_{name}", [part_id(type, number + 1, rarity)])
            return f"zone{number}_{name}", 1

        for track in range(1, 13):
            parts = [part(f"track{track}", *TRACK_PARTS[track])] if track in TRACK_PARTS else []
            reward(file, f"rwd_zone{number}_track{track}", *money(zone.soft, 0, zone.xp // CAREER_XP_TIMES), *parts)
        reward(file, f"rwd_zone{number}_boss", *money(zone.boss_soft, zone.boss_hard, zone.boss_xp // CAREER_XP_TIMES),
               *[part(f"boss_{i}", *won) for i, won in enumerate(BOSS_PARTS, 1)])
        reward("Career challenges", f"rwd_zone{number}_challenges",
               *money(zone.task_soft, zone.task_hard, zone.task_xp))
        texts[f"Zone_{number}"] = names.ZONES[number - 1]
    write("Zone Unlock Requirement.csv", [zone[:2] for zone in ZONES[1:] + LATER_ZONES])
    packs = {f"zone{number}": [f"zone{number}-{track:02}" for track in range(1, 14)] for number in range(1, 7)}
    (ASSETS / "data" / "zones.json").write_text(json.dumps(packs, indent="\t") + "\n", "utf-8")


def write_experience():
    lines = [[f"{first}-{last}", f"{XP_GROWTH[last]:.2f}", nice(needed((first + last) // 2) * BAG_XP, 1)]
             for first, last in bands()]
    write("Player Experience Progression.csv", [[FIRST_LEVEL_XP], *lines])


def write_goals():
    def goal(levels, kind, amount, key):
        name, description, leads_to = names.GOALS[kind]
        return [levels, kind, amount, key, text(f"Goal_{word(kind)}_name", name),
                text(f"Goal_{word(kind)}", description), leads_to]

    def pay(key, what, level):
        (xp, soft), zone = GOALS[what], max(zone for zone in ZONES if level >= zone.level)
        return reward("Daily goals", key, *money(nice(zone.soft * soft, 10), GOAL_HARD if what == "all" else 0,
                                                 nice(needed(level) * xp, 5)))

    lines = [["Levels", "Type", "Amount", "Reward", "Name", "Description", "Leads to"],
             goal(-1, "Career Wins", 2, pay("goal_first_wins", "all", 1)),
             goal(-1, "Backflips Done", 5, pay("goal_first_flips", "all", 1))]
    for band, (first, last) in enumerate(bands()):
        keys = {what: pay(f"goal_{what}_{first}", what, (first + last) // 2) for what in GOALS}
        amount = lambda least, most: round(least + (most - least) * band / (len(XP_GROWTH) - 1))
        for level in range(first, last + 1):        # another set for each level
            trick, social = list(TRICKS)[level % len(TRICKS)], SOCIAL_TURNS[level % len(SOCIAL_TURNS)]
            lines += [goal(level, "Career Wins", amount(*WINS), keys["wins"]),
                      goal(level, trick, amount(*TRICKS[trick]), keys["trick"]),
                      goal(level, social, amount(*SOCIAL[social]), keys["social"]),
                      goal(level, "Complete All Goals", 3, keys["all"])]
    write("Daily Goals Import Sheet - Goals.csv", lines)


def write_leagues():
    lines = [["Tier", "Name", "Text", "Badge", "First trophy", "Last trophy", ""]]
    for tier, (name, floor, end) in enumerate(zip(names.LEAGUES, LEAGUES, [*LEAGUES[1:], 0]), 1):
        lines.append([tier, name[0], text(f"League_{tier}", name), picture("Badges", f"league-{tier}", name[0]), floor,
                      end - 1 if end else "", ""])
    write("Versus Ranking.csv", lines)


# ==================================================================================================== gear bags

def split(count):
    """Equal chances that add up to 100."""
    return [f"{100 // count + (i < 100 % count)}%" for i in range(count)]


def chances(values):
    return ["", *(f"{value}%" for value in values)]


def xp(chance, least, most):
    return [["Experience", "xp min"], [f"{chance}%", f"{least:.1f}", f"{most:.1f}"]]


def part(chance, rarities, tiers, types=tuple(TYPES)):
    """Chances of common, rare and epic; and of the bag's tier, the next one, and one up to it."""
    return [["Part", "bike part"], [f"{chance}%", *(TYPES[type].name for type in types)], ["", *split(len(types))],
            ["", "Common", "Rare", "Epic"], chances(rarities), ["", "current", "next", "up to"], chances(tiers)]


def decal(chance, grades, tiers):
    return [["Decal", "bike decal"], [f"{chance}%", *(TYPES[type].name for type in WITH_DECALS)],
            ["", *split(len(WITH_DECALS))], ["", 1, 2, 3, 4], chances(grades), ["", "current", "next", "up to"],
            chances(tiers)]


def gear(chance, grades):
    return [["Gear", "rider gear"], [f"{chance}%", *names.GARMENTS], ["", *split(6)], ["", 1, 2, 3, 4], chances(grades)]


def colour(chance, grades):
    return [["Colour", "color"], [f"{chance}%"], chances(grades)]


def rims(chance):
    return [["Rims and tires", "wheels and tires decals"], [f"{chance}%", "Tires", "Wheels"], ["", *split(2)]]


LOW, MIDDLE, HIGH, TOP = (60, 30, 8, 2), (35, 35, 20, 10), (15, 30, 35, 20), (5, 20, 40, 35)     # grades 1 to 4
CONTENTS = {  # the cards of a bag: the chance that there is one, and what it may be
    "scrappy": [
        (100, xp(100, 0.4, 0.8)),
        (100, part(45, (75, 23, 2), (40, 10, 50)), decal(25, LOW, (60, 10, 30)), gear(20, LOW), colour(10, LOW))],
    "common": [
        (100, xp(100, 0.6, 1.2)),
        (100, part(100, (60, 35, 5), (45, 30, 25))),
        (100, decal(35, LOW, (60, 20, 20)), gear(35, LOW), colour(20, LOW), rims(10))],
    "rare": [
        (100, xp(100, 1.0, 1.8)),
        (100, part(100, (40, 50, 10), (45, 40, 15))),
        (60, part(100, (55, 40, 5), (50, 30, 20))),
        (100, decal(35, MIDDLE, (60, 25, 15)), gear(35, MIDDLE), colour(20, MIDDLE), rims(10))],
    "epic": [
        (100, xp(100, 1.6, 2.6)),
        (100, part(100, (0, 60, 40), (45, 50, 5))),
        (100, part(100, (40, 50, 10), (50, 40, 10))),
        (100, gear(60, HIGH), colour(40, HIGH)),
        (50, decal(80, HIGH, (60, 30, 10)), rims(20))],
    "ultra": [
        (100, xp(100, 3.0, 5.0)),
        (100, part(100, (0, 0, 100), (30, 70, 0))),
        (100, part(100, (0, 70, 30), (40, 60, 0))),
        (100, part(100, (0, 80, 20), (50, 50, 0))),
        (100, gear(100, TOP)),
        (100, colour(50, TOP), decal(50, TOP, (50, 50, 0)))],
    "first": [
        (100, xp(100, 1.0, 1.5)),
        (100, part(100, (0, 100, 0), (0, 100, 0), ("suspension", "tires", "exhaust"))),
        (100, gear(100, LOW))],
    "second": [
        (100, xp(100, 0.6, 1.0)),
        (100, part(100, (50, 50, 0), (0, 100, 0), ("bar", "wheels", "plastic"))),
        (100, decal(100, LOW, (50, 50, 0)))],
    "third": [
        (100, xp(100, 1.0, 1.8)),
        (100, part(100, (0, 0, 100), (0, 100, 0), ("ecu", "exhaust", "tires"))),
        (100, colour(100, MIDDLE)),
        (100, gear(100, MIDDLE))],
}
# What store and rewarded video give. These bags always stand at tier 1, so their contents must not depend on it.
GIFTS = {
    "rewarded_box": [(100, xp(100, 0.8, 1.4)), (100, gear(45, MIDDLE), colour(30, MIDDLE), rims(25))],
    "pit_snack": [(100, xp(100, 0.3, 0.6)), (25, gear(40, LOW), colour(35, LOW), rims(25))],
    "sponsor_gift": [(100, xp(100, 0.5, 0.9)), (50, gear(40, LOW), colour(35, LOW), rims(25))],
    "free_bag": CONTENTS["common"],     # only names the offer: the store gives a bag of FREE_BAGS
}


def blocks(contents):
    """Each definition ends with one empty line."""
    lines = []
    for key, cards in contents.items():
        lines += [[], [key]] if lines else [[key]]
        for number, (chance, *labels) in enumerate(cards, 1):
            lines += [[f"Channel {number} ({chance}%)"], *sum(labels, [])]
    return [line + [""] * (16 - len(line)) for line in lines]


def write_bags():
    header = ["Key", *range(2, 17)]
    write("Lootbox Distribution.csv", [header, *blocks(CONTENTS)])
    free = [header[:10] + ["Tier", "Rarity", "Chance"] + header[13:], *blocks(GIFTS)]
    for line, (rule, rarity, chance) in zip(free[3:], FREE_BAGS):
        line[10:13] = rule, rarity, f"{chance}%"
    write("Free Lootbox Distribution.csv", free)

    lines = [["Tier", "Rarity", "From", "Key", "Text", "Model", "Icon", "Contents", "Opens in", "Saves another",
              "Hard cost"]]

    def bag(tier, rarity, source, key, name, contents, like):
        minutes, saves, cost = BAGS[like]
        pictures = [picture(folder, file + rarity, f"gear bag, {rarity}")
                    for folder, file in (("Bags", "GearBag_"), ("Icons", "bag-"))]
        lines.append([tier, rarity.capitalize(), source, key, text(f"Bag_{name}", names.BAGS[name]), *pictures,
                      contents, time(minutes), time(saves), cost])

    for tier in range(1, 7):
        for rarity in BAGS:
            bag(tier, rarity, "versus", f"bag_{rarity}_t{tier}", rarity, rarity, rarity)
    for name, rarity in FIRST_BAGS.items():
        bag(1, rarity, "first wins", f"bag_{name}", name, name, "common")
    for key in GIFTS:
        bag(1, "common", "gift", key, key, key, "common")
    write("Box Configuration.csv", lines)
    write("Box Onboarding Boxes.csv", [["Win", "Bag"], *([i, f"bag_{name}"] for i, name in enumerate(FIRST_BAGS, 1))])
    write("Box Ladder Drops.csv", [["Tier", "Bag", "Chance", ""]] + [
        [tier if rarity == "scrappy" else "", f"bag_{rarity}_t{tier}", f"{chance}%", ""]
        for tier in range(1, 7) for rarity, chance in LADDER.items()])


# ==================================================================================================== store

STORE = ("Week 1,Week 2,Day,Time,,,,,,,Text,Type,If,If amount,And if,And if amount,Paid in,Price,Reward,Duration,Limit,Section,"
         "Priority,Space,Shown,Repeats,% off,,Background,Overlay,Top corner,Bottom corner,Icon,Extra text,"
         "Menu background,Menu overlay,Test,Value").split(",")


def store_pictures(label):
    """Background and overlay of an offer, of assets/textures/Store. Single parts are shown as they are."""
    name = label.partition("_")[2]
    if name in ("daily_part", "weekly_part"):
        return "background_bike_part", ""
    for ending in ("krokodyn", "nonna_turbo", "disco_marmot", "moonbucket", "royal_pickle"):
        if name.endswith(ending):
            return f"background_{ending}", name
    kinds = {"bike_part": "mystery_part fine_mystery_part whole_bike", "rider_gear": "mystery_gear mystery_colour mystery_decal",
             "coins": "soft_small soft_large", "gems": "hard_small hard_large free_octane",
             "free": "free_bag pit_snack sponsor_gift", "combo": "welcome season_opener"}
    return next(f"background_{kind}" for kind, offers in kinds.items() if name in offers.split()), name


def write_store():
    lines = [STORE]

    def offer(name, key, type, section, priority, soft=0, hard=0, weeks=("all", ""), day="all", start="", hours=0,
              limit=0, zone=0, until_level=0, space=1, shown="", repeats=True, off=0, extra="", test=("", ""),
              brand=""):
        conditions = [(metric, value) for metric, value in (
            ("min zone unlocked", zone), ("max zone unlocked", zone if zone < 6 else 0),
            ("max player level", until_level)) if value]
        if name in names.BAGS:
            label = text(f"Bag_{name}", names.BAGS[name])
        else:
            label = text("_".join(filter(None, ("Offer", name, word(brand)))),
                         names.OFFERS[name].replace("{BRAND}", brand))
        lines.append([
            *weeks, day, start, *[""] * 6, label, type, *sum((conditions + [("", "")] * 2)[:2], ()),
            "soft" if soft else "hard" if hard else "", soft or hard or "", key, time(hours * 60) if hours else "",
            limit or "-", section, priority, space, shown, "yes" if repeats else "no", off or "", "",
            *(name and picture("Store", name, "offer") for name in store_pictures(label)), "", "", "", extra, "", "", *test])

    # Always there, for nothing; the hours are those until the next one.
    offer("free_bag", "free_bag", "free box", "freebies", 1, hours=20, space=2, shown="store front")
    offer("pit_snack", "pit_snack", "freebie", "freebies", 2, hours=4)
    offer("sponsor_gift", "sponsor_gift", "freebie", "ads", 1, hours=10, space=2)
    # One for each weekday: only an offer that leaves the list comes back fresh.
    for day, amount in FREE_OCTANE.items():
        drop = reward("Resource Packs", f"free_octane_{day}", ("hard", amount))
        offer("free_octane", drop, "daily", "dailies", 1, day=day)

    weekend = dict(day="friday", start="16h", hours=56, limit=1, space=4, shown="both")     # until Sunday night
    days, types = list(FREE_OCTANE), list(TYPES)
    for zone in range(1, 7):
        tier, at = zone + 1, dict(zone=zone)
        price = lambda prices: prices[zone - 1]
        extra = lambda name: text(f"Extra_{name}_t{tier}", names.EXTRA_TEXTS[name].replace("{TIER}", str(tier)))
        one_of = lambda kind: [[(f"{type}_t{tier}{kind}", 1, 100 / len(types)) for type in types]]
        for i, type in enumerate(types):
            rare, epic = (reward("Rotating", f"part_{id}", (id, 1))
                          for id in (part_id(type, tier, "rare"), part_id(type, tier, "epic")))
            offer("daily_part", rare, "daily", "dailies", 2, soft=price(RARE_PART), day=days[min(i, 6)], limit=1,
                  shown="store front", **at)
            offer("weekly_part", epic, "regular", "regulars", 1, hard=price(EPIC_PART), limit=1, space=2,
                  weeks=(i + 1, i + 9 if i < 4 else ""), day="monday", start="6h", hours=7 * 24, shown="store front",
                  **at)
        # The game keeps an offer's own title for keys with this ending.
        mystery = reward("Gacha", f"t{tier}_bikepart_gacha", *one_of(""))
        fine = reward("Gacha", f"t{tier}_fine_bikepart_gacha", *one_of("_fine"))
        whole = reward("Full Bike Part Sets", f"whole_bike_t{tier}",
                       *((part_id(type, tier, "rare"), 1) for type in types))
        offer("mystery_part", mystery, "regular", "regulars", 2, soft=price(MYSTERY_PART),
              extra=extra("mystery_part"), **at)
        offer("mystery_part", mystery, "flash", "flash", 2, day="wednesday", start="12h", hours=12, off=MIDWEEK_OFF,
              soft=nice(price(MYSTERY_PART) * (1 - MIDWEEK_OFF / 100), 10), extra=extra("mystery_part"), **at)
        offer("fine_mystery_part", fine, "regular", "regulars", 3, hard=price(FINE_MYSTERY_PART),
              extra=extra("fine_mystery_part"), **at)
        ridden = list(MYSTERY_DECAL)[zone - 1]
        stickers = reward("Gacha", f"t{ridden}_decals_bikepart_gacha", (f"decals_t{ridden}", 1))
        offer("mystery_decal", stickers, "regular", "regulars", 4, soft=MYSTERY_DECAL[ridden], extra=text(
            f"Extra_mystery_decal_t{ridden}", names.EXTRA_TEXTS["mystery_decal"].replace("{TIER}", str(ridden))), **at)
        offer("whole_bike", whole, "flash", "flash", 1, hard=price(WHOLE_BIKE), weeks=(6, 12),
              extra=extra("whole_bike"), **weekend, **at)
    for priority, (name, (items, price)) in enumerate(MYSTERY_LOOKS.items(), 5):
        offer(name, reward("Gacha", f"{items}_bikepart_gacha", (items, 1)), "regular", "regulars", priority, soft=price)
    for priority, (name, (amount, price)) in enumerate(EXCHANGE.items(), 1):
        gives, takes = ("soft", "hard") if name.startswith("soft") else ("hard", "soft")
        pack = reward("Resource Packs", f"pack_{name}", (gives, amount))
        offer(name, pack, "regular", "resources", priority, **{takes: price})

    for week, (kind, brand, price) in enumerate(WEEKEND_SETS, 1):
        if kind == "gear":
            file, items = "Full Rider Gear Sets", [gear_id(brand, slot) for slot in names.GARMENTS]
        else:
            file = "Full Bike Decal Sets"
            items = [id for _, maker, type, id in decals() if maker == brand and type in ("plastic", "tires", "wheels")]
        whole = reward(file, f"{kind}_set_{word(brand)}", *((id, 1) for id in items))
        offer(f"{kind}_set", whole, "flash", "flash", 1, hard=price, weeks=(week, week + 6), brand=brand, **weekend)

    # For beginners, until they own it all.
    kit = reward("Welcome", "welcome_kit", (part_id("exhaust", 2, "rare"), 1), (part_id("plastic", 2, "rare"), 1),
                 (gear_id("Third Elbow", "Gloves"), 1))
    for value, price in enumerate(WELCOME_PRICES):
        offer("welcome", kit, "regular", "regulars", 0, hard=price, until_level=12, limit=1, space=2, shown="both",
              off=50, test=("store_welcome_offer_1", value))
    # Once in a player's life: a single day of the twelve weeks.
    opener = reward("Welcome", "season_opener", ("dragon_lipstick", 1), (gear_id("Moonbucket", "Goggles"), 1))
    offer("season_opener", opener, "flash", "flash", 3, soft=900, weeks=(1, ""), day="saturday", start="8h", hours=24,
          limit=1, shown="pop-up", repeats=False, off=40)
    write("Store Layout.csv", lines)


def write_rewards():
    # What the places of an event may pay: the server names the same amounts and items.
    reward("Event", "event_place_1", ("hard", 40), (gear_id("Moonbucket", "Helmet"), 1))
    reward("Event", "event_place_10", ("hard", 20), ("soft", 1000))
    reward("Event", "event_place_100", ("hard", 5), ("soft", 400), ("xp", 100))
    for name, item in (("soft", "soft_currency"), ("hard", "hard_currency"), ("xp", "xp_item")):
        group("Resources", name, [item])
    for file, content in groups.items():
        write(f"{file} Item Groups.csv", [["Group", "Items"], *([name, *items] for name, items in content.items())])
    header = ["Reward", "Channel", "Channel chance", "Label", "Label chance", "Item group", "Amount", "Chance"]
    for file in [*rewards, "Career seven", "Career eight"]:
        write(f"{file} Rewards.csv", [header, *sum(rewards.get(file, {}).values(), [])])


def write_texts():
    """A file for each language, in the form of those in assets/texts. challenges.csv has those of the track challenges."""
    texts.update((key, pair) for key, *pair in names.TERMS)
    with open(HERE / "challenges.csv", encoding="utf-8", newline="") as file:
        texts.update((key, pair) for key, *pair in list(csv.reader(file))[1:])
    for language, name in enumerate(("English", "Swedish")):
        # No line ends between a number and its unit.
        lines = [f"{key} = {pair[language]}\n".replace("{[0]} s", "{[0]}\N{NO-BREAK SPACE}s") for key, pair in texts.items()]
        (ASSETS / "texts" / "tables" / f"{name}.txt").write_text(
            "# The texts of the design tables. art/economy/generate.py writes this file.\n\n" + "".join(lines), "utf-8")


def write_art():
    with open(HERE / "art.csv", "w", encoding="utf-8", newline="") as out:
        csv.writer(out, lineterminator="\n").writerows([["Path", "What it shows"], *sorted(art.items())])


def main():
    for step in (write_parts, write_decals, write_colours, write_gear, write_career, write_experience, write_goals,
                 write_leagues, write_bags, write_store, write_rewards, write_texts, write_art):
        step()


if __name__ == "__main__":
    main()
