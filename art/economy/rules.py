"""What the game does with the tables: rewards, purse, career, gear bags, daily goals and store."""
import random
from collections import Counter

import tables as t
from generate import CAREER_XP_TIMES

DAY, CYCLE = 24 * 60, 84
DAYS = ("monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday")
SHARES = (0.6, 0.3, 0.1)                # of a track's reward, for first, second and third place
DISMANTLES = 5                          # a day
GIFTS = {"zone": (300, 0), "bag": (0, 100)}
DUPLICATES = {"part": (50, 150, 400), "decal": (50, 50, 60, 70, 80), "colour": (10, 100, 110, 120, 130),
              "gear": (10, 105, 115, 125, 135)}
NEEDS_VERSUS = {"Versus Wins", "Boxes Opened", "Jams Played"}


class Game:
    """The tables, read once, and what can be worked out from them beforehand."""

    def __init__(self):
        self.parts, self.decals, self.colours, self.gear = t.parts(), t.decals(), t.colours(), t.gear()
        self.rewards = t.rewards(t.item_groups())[0]
        self.contents, self.free_rates, self.bags = t.distributions(), t.free_rates(), t.bags()
        self.first_bags, self.ladder, self.goals, self.xp = t.first_bags(), t.ladder(), t.goals(), t.Experience()
        self.zones, self.bosses, self.offers = t.zones()[0], t.bosses(), t.offers()
        self.floors = [league[3] for league in t.leagues()]
        lines = (t.ASSETS / "texts" / "tables" / "English.txt").read_text("utf-8").splitlines()
        self.texts = dict(line.split(" = ", 1) for line in lines if " = " in line)

        self.alike = {}                 # parts by type, tier and rarity
        for part in self.parts.values():
            self.alike.setdefault((part.type, part.tier, part.rarity), []).append(part)
        if len(self.alike) != 8 * 7 * 3:
            raise t.Fault("bike parts: a type wants a common, a rare and an epic part of each tier")
        self.worth = {id: sum(part.stats.values()) for id, part in self.parts.items()}
        self.weakest, self.best = self.bike(1, 0), self.bike(7, 2)
        self.duplicates = {id: DUPLICATES["part"][part.rarity] for id, part in self.parts.items()}
        for kind, catalogue in (("decal", self.decals), ("colour", self.colours), ("gear", self.gear)):
            self.duplicates.update({id: DUPLICATES[kind][item.grade] for id, item in catalogue.items()})
        self.chances = [self.chances_of(offer.reward) for offer in self.offers]
        self.schedule = [[] for _ in range(CYCLE)]      # what shows on each day of the cycle: offer, from, to
        for i, offer in enumerate(self.offers):
            for start, end in self.spans(offer):
                for day in range(start // DAY, (end - 1) // DAY + 1):
                    self.schedule[day % CYCLE].append((i, offer, start - day * DAY, end - day * DAY))

    def bike(self, tier, rarity):
        return sum(self.worth[self.alike[type, tier, rarity][0].id] for type in range(8))

    def power(self, worth):
        """Of a whole bike: 0 for the weakest, 22 for the best; every part found is a step of about one eighth."""
        return 22 * (worth - self.weakest) / (self.best - self.weakest)

    @staticmethod
    def spans(offer):
        weeks = range(12) if offer.week1 == "all" else [int(w) - 1 for w in (offer.week1, offer.week2) if w]
        length = DAY if offer.type.startswith("free") else offer.minutes or DAY
        for week in weeks:
            for day in range(7) if offer.day == "all" else [DAYS.index(offer.day)]:
                start = (week * 7 + day) * DAY + offer.start
                yield start, start + length

    def chances_of(self, key):
        """How many of each item a reward gives on average."""
        result = Counter()
        for channel in self.rewards.get(key, []):
            for chance, entries in channel.labels:
                for group, amount, share in entries:
                    for id in group:
                        result[id] += amount * channel.chance * chance * share / 1e6 / len(group)
        return result

    def name(self, i):
        items = list(self.chances[i])
        is_part = len(items) == 1 and items[0] in self.parts
        return self.texts["CSV/" + (self.parts[items[0]].text if is_part else self.offers[i].name)]


def pick(entries, rng, fallback=0):
    """The weighted draw that all tables share; the chance stands last."""
    rest = rng.uniform(0, 100)
    for entry in entries:
        rest -= entry[-1]
        if rest <= 0:
            return entry
    return entries[fallback]


class Profile:
    """A player's records."""

    def __init__(self, game, seed, bag_xp_stays=False):
        self.game, self.rng, self.bag_xp_stays = game, random.Random(seed), bag_xp_stays
        self.now = 0                                    # minutes since Monday of the first week
        self.soft, self.hard, self.level, self.points, self.trophies, self.zone = 200, 50, 1, 0, 0, 1
        self.bike = [game.alike[type, 1, 1][0] for type in range(8)]
        self.items = {"rough_sand", "autumn_green", *(part.id for part in self.bike)}
        self.places, self.challenges, self.gifts = {}, set(), set()
        self.bag, self.received, self.opened, self.dismantled = None, 0, 0, (0, 0)
        self.goals, self.goal_day, self.bought, self.ready = [], -1, {}, {}
        self.books, self.news = Counter(), []           # (source, currency): amount

    # ---------------------------------------------------------------- purse and experience
    def book(self, source, soft=0, hard=0, xp=0):
        self.soft += soft
        self.hard += hard
        for currency, amount in (("soft", soft), ("hard", hard), ("xp", xp)):
            self.books[source, currency] += amount
        while xp > 0 and self.level < 99:
            self.points += xp
            xp = self.points - self.game.xp.needed[self.level]
            if xp >= 0:
                self.points, self.level = 0, self.level + 1
                self.news.append("level")

    def gain(self, source, reward, pays_duplicates=True):
        soft, hard, xp, items = reward
        for id in items:
            if id not in self.items:
                self.items.add(id)
                self.news.append(id)
                self.equip(id)
            elif pays_duplicates:
                soft += self.game.duplicates[id]
        self.book(source, soft, hard, xp)

    def equip(self, id):
        part = self.game.parts.get(id)
        if part and self.game.worth[id] > self.game.worth[self.bike[part.type].id]:
            self.bike[part.type] = part

    def gift(self, name):
        if name not in self.gifts:
            self.gifts.add(name)
            self.book("gifts", *GIFTS[name])

    def roll(self, key):
        """Soft currency, hard currency, experience and items of a reward."""
        found = Counter()
        for channel in self.game.rewards[key]:
            if self.rng.uniform(0, 100) <= channel.chance:
                entries = pick([(entries, chance) for chance, entries in channel.labels], self.rng)[0]
                group, amount, _ = pick(entries, self.rng)
                found[self.rng.choice(group)] += amount
        return (*(found.pop(id, 0) for id in t.CURRENCIES), found)

    # ---------------------------------------------------------------- career
    def won(self, zone, track):
        return self.places.get((zone, track), 9) <= (0 if track == 13 else 2)

    def finish(self, zone, track, place):
        """Books a career race and tells whether it counts as won. Until the third track places count as first."""
        is_won, before = place <= (0 if track == 13 else 2), self.places.get((zone, track))
        if is_won and not self.won(1, 2):
            place = 0
        soft, hard, xp, items = self.roll(f"rwd_zone{zone}_" + ("boss" if track == 13 else f"track{track}"))
        if track == 13:
            share = 1 if is_won and before != 0 else 0
        else:
            share = sum(SHARES[place:3 if before is None else min(3, before)])
        if share:
            self.gain("career", (round(soft * share), round(hard * share), round(CAREER_XP_TIMES * xp * share),
                                 {} if place else items), False)
        if before is None or place < before:
            self.places[zone, track] = place
            if place < 3:
                self.news.append("medal")
        return is_won

    def finish_challenge(self, zone, track, number):
        self.challenges.add((zone, track, number))
        self.news.append("challenge")
        self.gain("challenges", self.roll(f"rwd_zone{zone}_challenges"), False)

    def open_zone(self):
        """Buys the next zone; else tells what is missing."""
        if self.zone == 6 or not self.won(self.zone, 13):
            return "tracks"
        level, fee = self.game.zones[self.zone]
        if self.level < level:
            return "level"
        self.gift("zone")
        if self.soft < fee:
            return "fee"
        self.book("zones", -fee)
        self.zone += 1
        self.news.append("zone")

    # ---------------------------------------------------------------- gear bags
    def league(self):
        return sum(self.trophies >= floor for floor in self.game.floors)

    def tier_near(self, rule, tier, least, most):
        return min(max((tier, tier + 1, self.rng.randint(1, max(tier, 1)))[rule], least), most)

    def roll_bag(self, key, tier):
        game, rng, xp, items = self.game, self.rng, 0, []
        for chance, labels in game.contents[key]:
            if rng.uniform(0, 100) > chance:
                continue
            label = pick([(label, label.chance) for label in labels], rng)[0]
            if label.kind == "xp min":
                target = game.xp.targets[1 if self.bag_xp_stays else self.level]
                least, most = (int(factor * target) for factor in label.factors)
                xp += rng.randrange(least, max(most, least + 1))
                continue
            type = pick(label.types, rng)[0] if label.types else None
            rarity = pick(label.rarities, rng)[0] if label.rarities else None
            grade = pick(list(enumerate(label.grades, 1)), rng, -1)[0] if label.grades else None
            if label.tiers:
                near = self.tier_near(pick(list(enumerate(label.tiers)), rng, 2)[0], tier, 1, 7)
            if label.kind == "bike part":
                found = game.alike[type, near, rarity]
            elif label.kind == "rider gear":
                found = [g for g in game.gear.values() if (g.slot, g.grade, g.isPartOfSet) == (type, grade, False)]
            elif label.kind == "color":
                found = [c for c in game.colours.values() if c.grade == grade]
            elif label.kind == "bike decal":
                fitting = [d for d in game.decals.values() if (d.type, d.tier) == (type, near)]
                found = [d for d in fitting if d.grade == grade] or fitting
            else:
                found = [d for d in game.decals.values() if d.type == type]
            items.append(rng.choice(found).id)
        return 0, 0, xp, items

    def open_bag(self, bag, price=0):
        self.book("bags at once", 0, -price)
        self.gain("bags", self.roll_bag(bag.reward, bag.tier))
        self.opened += 1
        self.advance("Boxes Opened")

    def open_ready_bag(self):
        if self.bag and self.now >= self.bag[1]:
            bag, self.bag = self.bag[0], None
            self.open_bag(bag)

    def versus_bag(self):
        self.received += 1
        if self.received <= len(self.game.first_bags):
            return self.game.bags[self.game.first_bags[self.received - 1]]
        return self.game.bags[pick(self.game.ladder[min(max(self.league(), self.zone), 6)], self.rng)[0]]

    def free_bag(self):
        self.received += 1
        rule, rarity, _ = pick(self.game.free_rates, self.rng)
        tier = self.tier_near(rule, max(self.league(), self.zone), 2, 6)
        return self.rng.choice([bag for bag in self.game.bags.values() if (bag.tier, bag.rarity) == (tier, rarity)])

    def dismantle(self, bag):
        day = self.now // DAY
        used = self.dismantled[1] if self.dismantled[0] == day else 0
        if used < DISMANTLES:
            self.dismantled = (day, used + 1)
            self.bag = (self.bag[0], self.bag[1] - bag.dismantle)

    # ---------------------------------------------------------------- daily goals
    def new_goals(self, has_versus=True):
        day = self.now // DAY
        if day != self.goal_day:
            is_new, self.goal_day = not self.won(1, 2), day
            self.goals = [[goal, 0] for goal in self.game.goals
                          if (goal.first < 0 if is_new else goal.first <= self.level <= goal.last)
                          and (has_versus and self.won(1, 3) or goal.kind not in NEEDS_VERSUS)]

    def advance(self, kind, amount=1):
        for goal in self.goals:
            if goal[0].kind == kind:
                goal[1] += amount

    def open_goals(self):
        return {goal.kind for goal, done in self.goals if done < goal.amount}

    def claim_goals(self):
        rest = [goal for goal in self.goals if goal[1] < goal[0].amount]
        if [goal[0].kind for goal in rest] == ["Complete All Goals"]:
            rest = []
        for goal in self.goals:
            if goal not in rest:
                self.gain("goals", self.roll(goal[0].reward), False)
        self.goals = rest

    # ---------------------------------------------------------------- store
    def showing(self):
        """The numbers of the offers that this player can take now."""
        day, minute = self.now // DAY % CYCLE, self.now % DAY
        mine = {"player": self.level, "zone": self.zone, "trophies": self.trophies}
        for i, offer, start, end in self.game.schedule[day]:
            if not start <= minute < end or offer.test[1]:
                continue
            limits = [(metric.split(), amount) for metric, amount in offer.metrics]
            if any(mine[of] < amount if limit == "min" else mine[of] > amount for (limit, of, _), amount in limits):
                continue
            if offer.type.startswith("free"):
                if self.now >= self.ready.get(i, 0):
                    yield i
            elif offer.type == "daily" and self.bought.get(i, -1) >= self.now - minute + start:
                continue
            elif offer.limit != 1 or any(id not in self.items for id in self.game.chances[i]):
                yield i

    def buy(self, i):
        offer = self.game.offers[i]
        self.book("store" if offer.soft + offer.hard else "free", -offer.soft, -offer.hard)
        self.bought[i] = self.now
        self.gain("store" if offer.soft + offer.hard else "free", self.roll(offer.reward))
