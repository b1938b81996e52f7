"""A visitor of an event's island in numbers: which lands he opens, and how far the track of rewards takes him."""
import random

from events.tables import *

ENERGY_MOST, ENERGY_AN_HOUR = 75, 15


class Visitor:
    """Merges what lies there by threes, spends all energy at every visit, takes step rewards; never buys anything."""

    def __init__(self, sign, document, hours, days, seed=1):
        self.dice = random.Random(seed)
        self.prefix, self.plan = PREFIXES[sign], PLANS[sign]
        self.things, _ = self.plan.place()
        self.keys = {fog['prefab']: fog['fogid'][0] for fog in document['key_fogs']}
        self.prices = document['build_price']
        self.track = [(step['point'], step['step_rewards']) for step in document['rewards']]
        self.hour, self.energy, self.points, self.spent = 0, ENERGY_MOST, 0, 0
        self.pile = Counter()
        self.jobs = []  # obstacle, steps done
        self.mine, self.dug = None, 0
        self.opened, self.steps, self.first = {}, {}, {}  # land, step of the track, thing -> at which hour
        self.open('s')
        for hour in [24 * day + hour for day in range(days) for hour in hours]:
            self.visit(hour)

    def visit(self, hour):
        filled = min(ENERGY_MOST, self.energy + (hour - self.hour) * ENERGY_AN_HOUR)
        self.energy, self.hour = max(self.energy, filled), hour
        for _ in range(8):  # caught in the wind
            self.get(resolve('Spawn_' + self.dice.choice('AB') + '2', self.prefix + 'C1'))
        while self.merge() or self.work():
            pass

    def open(self, land):
        self.opened[land] = self.hour
        for name in [name for cell, name in self.things.items() if self.plan.land[cell] == land]:
            if 'obstacle' in CATEGORIES[name]:
                self.jobs.append([name, 0])
            elif 'mine' in CATEGORIES[name]:
                self.mine = name
            elif name in OWN and 'Key - Chain' in OWN[name]:
                self.get(name, False)
        self.jobs.sort(key=lambda job: price(OBSTACLES[OBJECTS[job[0]]['Template'], 1]))

    def gain(self, cell):
        name, count = cell.split(',')
        if name == 'EventEnergy':
            self.energy += int(count)
        if name == 'EventToken':
            self.points += int(count)
            while self.track and self.points >= self.track[0][0] + (len(self.track) == 1):
                self.steps[11 - len(self.track)] = self.hour
                self.gain(self.track.pop(0)[1])

    def get(self, name, is_new=True):
        if name not in OWN:
            return
        self.pile[name] += 1
        if not is_new:
            return
        self.first.setdefault(name, self.hour)
        if name in self.keys:
            self.open(self.keys.pop(name))
        if 'Template' in OBJECTS[name] and 'chest' not in CATEGORIES[name]:
            for piece, count in drops(name):
                for _ in range(count):
                    self.get(piece)

    def take(self, choice, count):
        for name in self.dice.choices([name for name, _ in choice], [weight for _, weight in choice], k=count):
            self.get(name)

    def merge(self):
        for name in list(self.pile):
            if self.pile[name] >= 3 and name in MERGES:
                self.pile[name] -= 3
                made = OBJECTS[MERGES[name]]
                self.gain(made.get('CreateRewards1', 'none,0'))
                if 'Delay_FinishTo' in made:
                    step = OBJECTS[made['Delay_FinishTo']]['Chain Order']
                    self.energy -= int(self.prices[str(step)].split(',')[1])
                self.get(made.get('Delay_FinishTo', MERGES[name]))
                return True
            if self.pile[name] and 'chest' in CATEGORIES[name]:
                self.pile[name] -= 1
                self.take(drops(name), CHESTS[OBJECTS[name]['Template'], OBJECTS[name]['iLvl']]['PieceAmount'])
                return True

    def pay(self, row):
        cost = price(row)
        if self.energy < cost:
            return False
        self.energy -= cost
        self.spent += cost
        self.gain(row.get('StepRewards') or row['StepCurrencyRewards'])
        return True

    def work(self):
        if self.jobs:
            return self.clear(self.jobs[0])
        row = MINES['E_MN', 1]
        if self.mine and self.pay(row):
            self.dug += 1
            self.take(drops(self.mine), self.dice.randint(*span(row['StepPiecesRange'])))
            return True

    def clear(self, job):
        kind = OBJECTS[job[0]]
        row = OBSTACLES[kind['Template'], job[1] + 1]
        if not self.pay(row):
            return False
        job[1] += 1
        is_last = job[1] == kind['iLvl']
        if is_last:
            self.jobs.pop(0)
        if is_last and 'ChestId' in row:
            self.get(resolve(row['ChestId'], job[0]))
        else:
            self.take(drops(job[0], job[1]), row['PieceAmount'])
        return True
