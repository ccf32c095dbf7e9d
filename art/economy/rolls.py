#!/usr/bin/env python3
"""Tells whether rules.py draws rewards and gear bags as the game does: ./tool tables rolls | art/economy/rolls.py"""
import csv
import sys
from collections import Counter

from rules import Game, Profile

ROLLS, BAG_TIER = 10000, 3              # as in the tool
LIMIT = 0.01 / 100                      # hundreds of keys are compared, so each may be this unlikely


def likelihood(distance, freedom):
    """How often chance alone makes two samples differ as much, by the cube root of chi-square."""
    from math import erfc, sqrt
    width = 2 / (9 * freedom)
    return erfc(((distance / freedom) ** (1 / 3) - (1 - width)) / sqrt(width) / sqrt(2)) / 2


def roll(player, key):
    """The items that one roll gives; currencies under the names of the tables."""
    if key.startswith("bag "):
        *money, items = player.roll_bag(key[4:], BAG_TIER)
    else:
        *money, items = player.roll(key)
    return {*items, *(name for name, amount in zip(("soft_currency", "hard_currency", "xp_item"), money) if amount)}


def main():
    rolled = {}
    for key, item, count in csv.reader(sys.stdin):
        rolled.setdefault(key, Counter())[item] = int(count)
    player = Profile(Game(), 0)
    faults = 0
    for key, theirs in rolled.items():
        ours = Counter()
        for _ in range(ROLLS):
            ours.update(roll(player, key))
        pairs = [(theirs[item], ours[item]) for item in {*theirs, *ours}]
        rare = [pair for pair in pairs if sum(pair) < 20]
        pairs = [pair for pair in pairs if sum(pair) >= 20] + [tuple(map(sum, zip(*rare)))] * bool(rare)
        chance = likelihood(sum((a - b) ** 2 / (a + b) for a, b in pairs), len(pairs))
        if chance < LIMIT:
            faults += 1
            print(f"{key}: differs, which happens by chance in {chance:.1e} of all cases")
    print(f"{len(rolled)} keys, {faults} of them differ")
    sys.exit(bool(faults))


if __name__ == "__main__":
    main()
