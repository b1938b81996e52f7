"""The player of home for a month of passes and treasure hunts: three visits of a quarter of an hour a day."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from home.player import CHESTS, Player
from rules import *

MADE = {name.removesuffix('Fake') for name in MERGES.values()}  # by a merge, maybe with a scaffold between
# Seconds of building, and the points that a wooden and any other house brings.
POINTS_OF_HOUSES = (3000, 395, 250), (800, 250, 65), (150, 65, 25), (50, 25, 5), (0, 3, 3)
FROM_LEVEL = 5  # the pass begins


def points_of(site, is_wood):
    return next(wood if is_wood else other for least, wood, other in POINTS_OF_HOUSES if site['Delay'] >= least)


class Villager(Player):
    def __init__(self, seed):
        self.track = rows('BattlePass')
        self.task, self.progress = 0, 0
        self.passed = {}  # level of the pass -> day
        self.score = Counter()  # points of the treasure hunts, by what they count
        super().__init__(seed)

    def gain(self, name, count=1.0):
        """counts what a piece will bring on its way up, when a fifth of all pieces stays behind"""
        super().gain(name, count)
        if 'chest' in CATEGORIES.get(name, []):
            return
        row = OBJECTS.get(name, {})
        for step, piece in CHAINS.get(row.get('Key - Chain'), {}).items():
            if step <= row['Chain Order'] or piece not in MADE:
                continue
            made = 0.8 * count / 3 ** (step - row['Chain Order'])
            self.score['Match'] += made * OBJECTS[piece].get('Score', 0)
            if piece + 'Fake' in OBJECTS:
                self.score['Create'] += made * points_of(OBJECTS[piece + 'Fake'], 'wood' in CATEGORIES[piece])

    def count(self, kind, what=None, count=1):
        super().count(kind, what, count)
        if kind == 'OpenChest':
            self.score[kind] += CHESTS[OBJECTS[what]['Template']][OBJECTS[what]['iLvl']].get('Score', 0)
        if self.level < FROM_LEVEL or self.task == len(self.track):
            return
        task = self.track[self.task]
        if task['Objective Type'] == kind:
            self.progress += count * (0.4 if task.get('Object Target Category') in ('wood', 'stone') else 1)
        if task['Objective Type'] == 'Match5Plus' and kind == 'Match':
            self.progress += count / 12
        if self.progress >= task['Count']:
            self.task, self.progress = self.task + 1, 0
            self.passed[self.task] = self.t / 86400

    def shop(self):
        """two free boxes from the market, and what the pass wants bought: home's player buys only for quests"""
        self.gain('CH_Free', 2)
        task = self.track[min(self.task, 29)]
        price_ = {'PurchaseInMarket': 12, 'CoinSpend': 1}.get(task['Objective Type'])
        if price_:
            count = min(task['Count'], int(self.coins / price_))
            self.coins -= count * price_
            self.count(task['Objective Type'], None, count)

    def live(self, days):
        """the score after each week, by its day"""
        weeks = {}
        self.play(60)
        for day in range(days):
            if day and day % 7 == 0:
                weeks[day] = Counter(self.score)
            for _ in range(3):
                self.shop()
                self.play(self.t / 60 + 15)
                self.t += 27900
        return weeks
