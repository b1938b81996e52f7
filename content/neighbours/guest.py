"""A guest on a neighbour's island in numbers: how much of its story and its track he sees in a week."""
from landmap import beside
from neighbours.tables import *

ENERGY_MOST, ENERGY_AN_HOUR = 75, 15
BOXES = 14  # that lie ready at each sitting, or come meanwhile
BELONGINGS = 21, 12, 3  # how often the first three steps of the neighbour fall out of obstacles


class Guest:
    """Plays an island: merges by threes, spends all energy of each sitting, never pays. Drops are counted by their
    averages."""

    def __init__(self, event, sittings):
        self.event, self.doc, self.map = sign(event), EVENTS[event], map_of(event)
        self.sittings = sittings
        self.t = 0  # hours
        self.energy, self.used, self.points, self.steps = 75.0, 0, 0.0, 0
        self.pile, self.made = defaultdict(float), Counter()
        self.open, self.jobs, self.boxes = {None}, [], 0
        self.active, self.done = {}, {}  # goal -> how far, goal -> day
        self.diary = []
        self.take_land(None)
        for name, goal in GOALS.items():
            if goal['PieceUnlocked'] == self.map.name and not goal['after']:
                self.begin(name)

    def note(self, what):
        self.diary.append((self.t / 24, what))

    def begin(self, name):
        goal = GOALS[name]
        is_open = goal['Objective Type'] == 'ClearFog' and goal['Object Target Prefab Name'] in self.open
        self.active[name] = goal['Count'] if is_open else 0

    def gain(self, name, count=1.0):
        money = name.lower()
        if money == 'npceventenergy':
            self.energy += count
        elif money == 'eventtokennpc':
            self.points += count
        elif name == 'EN_PE':
            self.energy += count * OBJECTS[name]['Strength']
        elif name in OWN and 'obstacle' not in CATEGORIES[name]:
            self.pile[name] += count

    def draw(self, row):
        total = sum(weight for _, weight in row['loot'])
        for name, weight in row['loot']:
            self.gain(name, row['PieceAmount'] * weight / total)

    def take_land(self, group):
        for cell, name in self.map.things.items():
            if self.map.fog.get(cell) != group:
                continue
            if OBJECTS[name].get('Template') in OBSTACLES:
                self.jobs.append(name)
            else:
                self.gain(name)
        self.jobs.sort(key=lambda name: price(OBSTACLES[name]))

    def count(self, kind, what, count=1):
        for name in self.active:
            goal = GOALS[name]
            if goal['Objective Type'] == kind and goal.get('Object Target Prefab Name', what) == what:
                self.active[name] += count

    def lift_fog(self, group, why):
        self.open.add(group)
        self.note(f'{group} opens: {why}')
        self.take_land(group)
        self.count('ClearFog', group)

    def create(self, name, is_merged=True):
        self.pile[name] += 1
        self.made[name] += 1
        self.count('Create', name)
        if is_merged and 'CreateRewards1' in OBJECTS[name]:
            self.gain(*item(OBJECTS[name]['CreateRewards1']))
        for fog in self.doc['key_fogs']:
            if fog['prefab'] == name and fog['fogid'] not in self.open:
                self.lift_fog(fog['fogid'], name)

    def gates(self):
        """those that can be reached and are still closed, with the fog behind them"""
        for cell, name in self.map.things.items():
            fog = self.map.fog
            behind = next((fog[p] for p in beside(cell) if p in fog and fog[p] != fog.get(cell)), None)
            if (
                OBJECTS[name].get('Template') == 'Condition_OB'
                and fog.get(cell) in self.open
                and behind not in self.open
            ):
                yield behind, next(gate for gate in self.doc['task_ob'] if gate['obid'] == name)

    def to_keep(self):
        """what gates and goals want isn't merged on"""
        keep = Counter()
        for _, gate in self.gates():
            keep.update(wishes_of(gate))
        goals = [GOALS[name] for name in self.active]
        keep.update({goal.get('Object Target Prefab Name'): 1 for goal in goals if goal['Objective Type'] == 'Create'})
        return keep

    # ---- one thing after another; each answers whether something was done

    def work(self):
        if self.finish_goal():
            return True
        self.climb_track()
        return self.open_gate() or self.build() or self.use_things() or self.clear() or self.open_box()

    def finish_goal(self):
        for name in list(self.active):
            goal = GOALS[name]
            if self.active[name] >= goal['Count']:
                del self.active[name]
                self.done[name] = self.t / 24
                self.note('goal ' + name)
                for reward_ in goal['give']:
                    self.gain(*reward_)
                for next_ in goal['leads_to']:
                    if all(before in self.done for before in GOALS[next_]['after']):
                        self.begin(next_)
                return True

    def climb_track(self):
        track = self.doc['rewards']
        while self.steps < 10 and self.points >= track[self.steps]['point']:
            name, count = track[self.steps]['step_rewards'].split(',')[:2]
            self.gain(name, int(count))
            self.steps += 1
            self.note(f'step {self.steps} of the track')

    def open_gate(self):
        for behind, gate in self.gates():
            wishes = wishes_of(gate)
            if all(self.pile[name] >= count for name, count in wishes.items()):
                for name, count in wishes.items():
                    self.pile[name] -= count
                self.lift_fog(behind, gate['obid'])
                return True

    def build(self):
        for site in [name for name in self.pile if name.endswith('Fake') and self.pile[name] >= 1]:
            cost = item(self.doc['build_price'][site])[1]
            if self.energy >= cost:
                self.energy -= cost
                self.used += cost
                self.pile[site] -= 1
                self.create(OBJECTS[site]['Delay_FinishTo'], False)
                return True

    def use_things(self):
        """merges, opens chests, and taps what drops something"""
        keep = self.to_keep()
        for name in list(self.pile):
            if self.pile[name] < 1:
                continue
            if (
                self.pile[name] >= 3 + keep[name]
                and 'chest' not in CATEGORIES[name]
                and self.may_make(MERGES.get(name))
            ):
                self.pile[name] -= 3
                self.count('Match', name)
                self.create(MERGES[name])
                return True
            if 'chest' in CATEGORIES[name]:
                self.pile[name] -= 1
                self.count('OpenChest', name)
                self.draw(CHESTS[OBJECTS[name]['Template'], OBJECTS[name]['iLvl']])
                return True
            if OBJECTS[name].get('On Tap: Create') in LOOT and self.pile[name] >= 1 + keep[name]:
                self.tap(name)
                return True

    def may_make(self, name):
        """a neighbour comes once, and so does the last house"""
        is_only_one = name and (OBJECTS[name].get('Is Unique?') or name.endswith('6Fake'))
        return name and not (is_only_one and self.made[name])

    def tap(self, name):
        kind = OBJECTS[name]
        table_ = LOOT[kind['On Tap: Create']]
        many = sum(span(kind['On Tap: Creation Count'])) / 2 * int(kind['On Tap: Num Taps'])
        self.pile[name] -= 1
        rest = 1.0
        for i in range(1, 6):
            if f'Item {i}' in table_:
                self.gain(table_[f'Item {i}'], many * table_[f'Chance {i}'])
                rest -= table_[f'Chance {i}']
        self.gain(table_['Default Item'], many * rest)

    def clear(self):
        if not self.jobs or self.energy < price(OBSTACLES[self.jobs[0]]):
            return False
        row = OBSTACLES[self.jobs.pop(0)]
        self.energy -= price(row)
        self.used += price(row)
        self.gain(*item(row['StepRewards']))
        self.count('HitTree', row['Uid'])
        self.draw(row)
        belongings = [name for name in OWN if {self.event, 'eventnpc'} <= set(CATEGORIES[name])]
        many = sum(span(row['EventnpcAmount'])) / 2
        for name, weight in zip(belongings, BELONGINGS):
            self.gain(name, many * weight / sum(BELONGINGS))
        return True

    def open_box(self):
        if self.jobs or self.boxes <= 0:
            return False
        self.boxes -= 1
        self.gain(self.doc['pack'][:4] + 'CH1Fake')
        return True

    # ---- a week

    def play(self, days=7):
        last = 0
        for day in range(days):
            for sitting in range(self.sittings):
                self.t = day * 24 + (8 + 14 * sitting / (self.sittings - 1) if self.sittings > 1 else 19)
                self.energy = max(self.energy, min(ENERGY_MOST, self.energy + (self.t - last) * ENERGY_AN_HOUR))
                last = self.t
                self.boxes = BOXES
                for _ in range(5000):
                    if not self.work():
                        break
        return self
