"""A visitor of the zoo in numbers: what he finds in his first half hour, and in five months."""
import random

from zoo.tables import *

HAND = {  # seconds of attention; a merge costs as many pieces as it takes
    'lesson': 75,
    'piece': 2.2,
    'open': 7,
    'land': 12,
    'home': 12,
    'pick': 3,
    'feed': 1.8,
    'market': 15,
}
DAY = 1440  # minutes


class Visitor:
    """Comes at player level 9, stays for a while, then looks in every day. Never pays real money. Merges fives, and threes
    when nothing else is left to do. With film: watches one a day, and spends 120 coins of home."""

    def __init__(self, seed, fives=True):
        self.dice, self.fives = random.Random(seed), fives
        self.t = HAND['lesson'] / 60  # minutes
        self.xp, self.levels = 0, {1: 0}  # level -> when he reached it
        self.open, self.homes = set(), set()  # lands
        self.found = {'CR_E1'}
        self.have, self.boxes = Counter(), []
        self.trees = []  # ripe at, harvests left
        self.food = self.points = 0  # nuts, and what feeding them has brought so far
        self.has_fed = False
        self.diary = []
        self.take_all(None)

    @property
    def level(self):
        return max(self.levels)

    def note(self, what):
        self.diary.append((self.t, what))

    def gain(self, name, count=1):
        if name.startswith('BOX_'):
            self.boxes += [name] * count
        elif name == 'Z_PR_A4':
            self.trees += [[0, 45] for _ in range(count)]
        elif name in OBJECTS and name[:2] in ('CR', 'Z_'):
            self.have[name] += count
            if name.startswith('CR_') and name not in self.found:
                self.found.add(name)
                self.note(f'{OBJECTS[name]["Rarity"]} {TEXTS["piece.name." + name]}')
        elif name == 'zooexperience':
            self.learn(count)

    def learn(self, experience):
        self.xp += experience
        while self.level < 30 and self.xp >= self.wanted():
            self.levels[self.level + 1] = self.t
            self.note(f'LEVEL {self.level}')

    def wanted(self):
        """all the experience that the next level takes"""
        last = self.level + (self.level == 29)
        return sum(LEVELS[i]['ZooExperience'] for i in range(1, last + 1))

    def take_all(self, group):
        for name in things_on(group).elements():
            self.gain(name)

    def take_rewards(self, row):
        for cell in row['Reward'].split(';'):
            self.gain(*item(cell))

    # ---- one thing after another; each answers how many seconds it took, or nothing

    def step(self):
        return (
            self.go_on()
            or self.open_box()
            or self.merge(5)
            or self.pick()
            or self.feed()
            or self.trade()
            or self.merge(3)
        )

    def go_on(self):
        """to a new land, or a home that has been waiting for its animal"""
        for level, land, home in LANDS:
            if level <= self.level and land not in self.open:
                self.open.add(land)
                self.note(f'land {land}')
                self.take_all(land)
                self.take_rewards(FOGS[home['Goal ID'][:-2]])
                return HAND['land']
            if land in self.open and land not in self.homes and home['Unlock'] in self.found:
                self.homes.add(land)
                self.note(f'home of the {TEXTS["window.codex.branch." + home["Unlock"][:4]]}')
                self.take_rewards(home)
                self.gain(*item(home['Reward'].split(';')[0]))  # its window pays the first reward again
                self.take_all(land[0])
                return HAND['home']

    def open_box(self):
        if not self.boxes:
            return None
        box = self.boxes.pop()
        if 'box' in CATEGORIES[box]:
            self.gain(f'CR_{box[-1]}1', self.dice.randint(7, 10))
        else:
            for rarity in RARITIES:
                if self.draw(rarity):
                    self.gain(self.draw(rarity), self.dice.randint(*span(BOXES[box].get(rarity + 'Amount', 0))))
        return HAND['open']

    def draw(self, rarity):
        """a young animal that a box of this rarity may hold: of a kind that was met before"""
        chains = [chain for letter, chain in ANIMALS.items() if RARITY[letter] == rarity]
        return self.dice.choice([chain[0] for chain in chains if self.found & set(chain)] or [None])

    def merge(self, size):
        for name, count in self.have.items():
            if count >= size and name in MERGES and (size == 3 or self.fives):
                made, many = MERGES[name], 2 if size == 5 else 1
                self.have[name] -= size
                self.gain(made, many)
                if 'CreateRewards1' in OBJECTS[made]:
                    self.gain('zooexperience', item(OBJECTS[made]['CreateRewards1'])[1] * many)
                return size * HAND['piece']

    def pick(self):
        row = OBJECTS['Z_PR_A4']
        for tree in self.trees:
            if tree[0] <= self.t and self.level >= 5:
                self.food += self.dice.randint(*span(row['On Tap: Creation Count']))
                tree[:] = self.t + row['On Tap: Recharge Every N Seconds'] / 60, tree[1] - 1
                if not tree[1]:
                    self.trees.remove(tree)
                    self.gain('Z_PR_A1')
                return HAND['pick']

    def feed(self):
        if not self.food or not any(count and 'ZooFeed' in OBJECTS[name] for name, count in self.have.items()):
            return None
        self.food -= 1
        self.points += 2
        wanted = 30 if self.has_fed else 4
        if self.points >= wanted:
            self.points -= wanted
            self.has_fed = True
            self.boxes.append('BOX_Feed')
        return HAND['feed']

    def trade(self):
        """a grown animal travels, the crate of a rarer one comes back"""
        for rarity, better in zip(RARITIES, RARITIES[1:]):
            grown = [chain[-1] for letter, chain in ANIMALS.items() if RARITY[letter] == rarity]
            spare = [name for name in grown if self.have[name] > 1]
            rarer = {letter: chain for letter, chain in ANIMALS.items() if RARITY[letter] == better}
            wanted = [a for a, chain in rarer.items() if chain[-1] not in self.found and self.found & set(chain)]
            if spare and wanted:
                self.have[spare[0]] -= 1
                self.boxes.append('BOX_CR_' + self.dice.choice(wanted))
                return HAND['market']

    # ---- how he plays

    def visit(self, minutes, film=False):
        end = self.t + minutes
        if self.level >= 5:  # the free sack, and what the wind brings
            self.gain('Z_PR_A1', 3 + self.dice.randint(1, 3))
            self.t += HAND['market'] / 60
        if film and self.level >= 5:
            self.boxes += ['BOX_A1', 'BOX_A1']
        while self.t < end and (took := self.step()):
            self.t += took / 60
        return self

    def play(self, days, visits=1, minutes=5, film=False):
        self.visit(10 if visits == 1 else 30)
        for i in range(1, visits * days):
            self.t = max(self.t, i * DAY / visits)
            self.visit(minutes, film and i % visits == 0)
        return self

    def day_of(self, level):
        return self.levels.get(level, 1e9) / DAY

    def longest_wait(self, begin, end):
        """the most minutes without anything new, from one time to another"""
        times = [t for t, _ in self.diary if begin <= t <= end]
        return max(b - a for a, b in zip(times, times[1:]))
