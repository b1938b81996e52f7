"""A player of home in numbers: how far somebody gets in an hour or a month, and what he lacks meanwhile."""
import random

from home.tables import *

HAND = {  # seconds of attention
    'merge': 4,
    'step': 7,
    'harvest': 2.5,
    'order': 15,
    'chest': 8,
    'fog': 12,
    'build': 7,
    'quest': 7,
    'level': 7,
    'line': 4,
}
ENERGY_EACH = 180  # seconds
PRICES = {row['Prefab']: price(row) for row in rows('Market') if row.get('Price', '').startswith('Coins,')}
FOR_TRUNKS = '515_OpenChest_CH_NPC'  # the quest about a chest that is only sold
SMALL_PIECES = 21, 12, 3  # how often the first three steps of a neighbour lie in a chest


class Player:
    """Plays home from the end of the guided opening with one pair of hands, merges by threes and never pays.
    Merging is counted, not played: the pieces of a chain are worth 3 of the step below, and what is needed gets made.
    """

    def __init__(self, seed):
        self.dice = random.Random(seed)
        self.t = self.counted = 210  # seconds since the game began; until then energy was counted
        self.level, self.xp = 1, 0
        self.energy, self.coins, self.gems, self.light = 80, 0, 0, 0
        self.pieces = defaultdict(Counter)  # chain -> step -> how many
        self.goods = Counter()
        self.beds = [['PR_C4', 0, 20], ['PR_C4', 0, 20]]  # kind, ripe at, harvests left
        self.chests, self.sites = [], []
        self.jobs = []  # obstacle, steps done
        self.mines = {}  # mine -> ready at
        self.dug = Counter()
        self.hands = []  # workers, by when they are free
        self.houses = []
        self.owned, self.open, self.placed = set(), set(), set()  # neighbours and castles, lands, scaffolds of castles
        self.castle = None  # when it gives again
        self.active, self.done = {}, {}  # quest -> how far, quest -> minute
        self.diary, self.waits = [], []
        self.to_merge = self.merged = self.used = self.orders = 0
        self.note('the guided opening ends')
        self.meet('NPC_A')
        self.start_quests()
        self.count('Create', 'PR_C4')

    def note(self, what):
        self.diary.append((self.t / 60, self.level, what))

    # ---- getting and making

    def gain(self, name, count=1.0):
        if name.lower() in ('experience', 'coins', 'gems', 'crystals', 'energy'):
            return self.gain_money(name.lower(), count)
        if name not in OBJECTS:  # a box of the season's decorations
            self.t += HAND['chest'] * count
            return self.count('OpenChest', 'CH_Free', count)
        kinds = CATEGORIES[name]
        if name == 'Worker1':
            self.hands.append(0)
        elif name.endswith('Fake'):
            self.sites.append(name)
        elif 'mine' in kinds:
            self.mines[name] = 0
        elif name == 'E_Infinity_1':
            self.energy += count * 60  # about what ten free minutes cost
        elif name.startswith('CH_EnergyPlot'):
            pass  # sold for money
        elif 'chest' in kinds:
            self.chests += [name] * (round(count) if count >= 1 else self.dice.random() < count)
        elif 'Key - Chain' in OBJECTS[name]:
            self.gain_piece(name, count)

    def gain_money(self, money, count):
        if money == 'experience':
            self.learn(count)
        elif money == 'coins':
            self.coins += count
            self.count('CoinCollect', None, count)
        elif money in ('gems', 'crystals'):
            self.gems += count
        else:
            self.energy += count

    def gain_piece(self, name, count):
        """it lies on the board to be merged; money is taken at once"""
        row, kinds = OBJECTS[name], CATEGORIES[name]
        self.pieces[row['Key - Chain']][row['Chain Order']] += count
        self.to_merge += 0.5 * count
        strength = row.get('Strength', 0)
        if 'mana' in kinds:
            self.light += count * strength
        if 'energy' in kinds:
            self.energy += count * strength
        if 'coins' in kinds:
            self.gain('coins', count * (strength or 5 / 3))
        if 'gems' in kinds:
            self.gems += count * (strength or 1 / 3)

    def learn(self, experience):
        self.xp += experience
        while self.level < len(LEVELS) and self.xp >= LEVELS[self.level]['Experience']:
            self.xp -= LEVELS[self.level]['Experience']
            self.level += 1
            self.t += HAND['level']
            self.note(f'LEVEL {self.level}')
            row = LEVELS[self.level]
            self.energy += row['Rewards_Energy']
            self.coins += row['Rewards_Coins']
            self.gems += row['Rewards_Crystals']
            self.start_quests()

    def have(self, piece):
        return self.pieces[OBJECTS[piece]['Key - Chain']][OBJECTS[piece]['Chain Order']]

    def make(self, piece):
        """merges the largest smaller pieces up to this one; False when there are too few"""
        pile, top = self.pieces[OBJECTS[piece]['Key - Chain']], OBJECTS[piece]['Chain Order']
        need = 3 ** (top - 1)
        if sum(pile[step] * 3 ** (step - 1) for step in range(1, top)) < need - 1e-6:
            return False
        for step in range(top - 1, 0, -1):
            part = min(pile[step], need / 3 ** (step - 1))
            pile[step] -= part
            need -= part * 3 ** (step - 1)
        pile[top] += 1
        self.count('Create', piece)
        return True

    def loot(self, row, pieces=None):
        """what a chest, an obstacle, a mine or a castle gives: its things, seeds of the level, and a neighbour's
        belongings"""
        total = sum(weight for _, weight in row['loot'])
        for name, weight in row['loot']:
            self.gain(name, (pieces or row['PieceAmount']) * weight / total)
        seeds = {name: weight for name, (level, weight) in SEEDS.items() if level <= self.level}
        for name, weight in seeds.items():
            self.gain(name, sum(span(row.get('ProductionAmount', 0))) / 2 * weight / sum(seeds.values()))
        who = next((letter for letter in 'ABCDEF' if f'NPC_{letter}' not in self.owned), None)
        if who and self.level > 3:
            for step, weight in enumerate(SMALL_PIECES, 1):
                self.gain(f'NPC_{who}{step}', sum(span(row.get('CharactersAmount', 0))) / 2 * weight / 42)

    def meet(self, neighbour):
        self.owned.add(neighbour)
        self.houses.append({'free': self.t, 'page': None, 'last': None, 'since': self.t})
        self.note(f'{neighbour} comes home')
        self.count('Create', neighbour)

    # ---- quests

    def may_begin(self, name, quest):
        if name in self.done or name in self.active or name == FOR_TRUNKS:
            return False
        if not all(before in self.done for before in quest['after']) or quest.get('PlayerLevel', 0) > self.level:
            return False
        if 'FogCleared' in quest and FOGS[quest['FogCleared']]['Fog Group'] not in self.open:
            return False
        return 'PieceUnlocked' not in quest or self.have(quest['PieceUnlocked']) >= 1

    def start_quests(self):
        for name, quest in QUESTS.items():
            if self.may_begin(name, quest):
                self.active[name] = 0
                talk = DIALOGS.get(quest.get('DialogId'), {})
                self.t += HAND['line'] * sum(column.startswith('Message') for column in talk)

    def count(self, kind, what=None, count=1):
        """tells the quests what was done"""
        for name in self.active:
            quest = QUESTS[name]
            target = quest.get('Object Target Prefab Name')
            if quest['Objective Type'] != kind:
                continue
            of_the_mine = kind == 'UseMine' and what.startswith(target or '')
            if target in (None, what) or kind == 'OpenChest' and is_bigger(what, target) or of_the_mine:
                self.active[name] += count

    def finish_quests(self):
        for name in list(self.active):
            self.help_on(name)
            quest = QUESTS[name]
            if self.active[name] >= quest['Count']:
                self.t += HAND['quest']
                del self.active[name]
                self.done[name] = self.t / 60
                self.note('quest ' + name)
                for reward_, count in quest['give']:
                    self.gain(reward_, count)
                self.start_quests()

    def help_on(self, name):
        """what counts from the start, and what is done only because a quest asks for it"""
        quest = QUESTS[name]
        target, kind = quest.get('Object Target Prefab Name'), quest['Objective Type']
        is_there = kind == 'Create' and target in self.owned or kind == 'ClearFog' and target in self.open
        if is_there or kind == 'UserName' or kind == 'Match5Plus' and self.merged > 12 * quest['Count']:
            self.active[name] = quest['Count']
        elif kind == 'Create' and self.active[name] < quest['Count']:
            if not target.startswith('PR_') and not OBJECTS[target].get('Is Unique?'):
                self.make(target)
        if kind == 'PurchaseInMarket' and self.coins >= 12:
            self.coins -= 12
            self.gain('PR_C1', 3)
            self.active[name] += 1
        if kind == 'CoinSpend' and self.coins >= 30:
            self.coins -= 30
            self.gain('PR_A1', 3)
            self.active[name] += 30
        if target == 'CH_Free' and self.active[name] < quest['Count']:
            self.loot(CHESTS['CH_Free'][1])
            self.active[name] += 1

    # ---- one thing after another; each answers whether something was done

    def clear_fog(self):
        for row in BY_LIGHT:
            group = row['Fog Group']
            is_met = row.get('Piece', 'NPC_A') in self.owned
            if group in self.open or row['Level'] > self.level or self.light < row['Count'] or not is_met:
                continue
            self.light -= row['Count']
            self.t += HAND['fog']
            self.open.add(group)
            self.note(f'FOG {group} clears')
            for name, count in row['give']:
                self.gain(name, count)
            for cell, name in MAP.things.items():
                if MAP.fog.get(cell) != group:
                    continue
                if OBJECTS[name].get('Template') in OBSTACLES:
                    self.jobs.append([name, 0])
                else:
                    self.gain(name)
            self.jobs.sort(key=lambda job: OBJECTS[job[0]]['iLvl'])
            self.start_quests()
            return True

    def serve(self):
        for house in self.houses:
            if not house['page'] and house['free'] <= self.t:
                self.ask_for_a_dish(house)
            if house['page'] and (self.cook(house) or self.get_goods(ORDERS[house['page']])):
                return True

    def ask_for_a_dish(self, house):
        taken = {other['page'] for other in self.houses} | {house['last']}
        fitting = [
            dish
            for dish, (level, _) in OPENS.items()
            if level <= self.level and (dish not in taken or dish == 'RC_I' and self.level < 3)
        ]
        ready = [dish for dish in fitting if all(self.goods[name] >= count for name, count in ORDERS[dish]['need'])]
        if fitting:
            house['page'], house['since'] = self.dice.choice(ready or fitting), self.t

    def cook(self, house):
        order = ORDERS[house['page']]
        if any(self.goods[name] < count for name, count in order['need']):
            return False
        self.waits.append(((self.t - house['since']) / 60, house['page']))
        self.t += HAND['order']
        self.orders += 1
        self.goods.subtract(dict(order['need']))
        for name, count in order['give']:
            self.gain(name, count)
        self.count('CompleteOrder')
        rest = 20 if self.level < 5 else 45
        house.update(free=self.t + order['Delay'] + rest, last=house['page'], page=None)
        return True

    def get_goods(self, order):
        """from a ripe bed, else by young plants from the market"""
        for name in [name for name, count in order['need'] if self.goods[name] < count]:
            if self.harvest(name):
                return True
            bed = next((bed for bed, goods in GOODS_OF.items() if goods == name), None)
            young = bed and chain_of(bed).get(OBJECTS[bed]['Chain Order'] - 1)
            if not any(mine[0] == bed for mine in self.beds) and self.coins >= PRICES.get(young, 1e9):
                self.coins -= PRICES[young]
                self.t += HAND['order']
                self.gain(young)
                return True
        return False

    def harvest(self, goods=None):
        for bed in self.beds:
            kind, ripe, _ = bed
            name = GOODS_OF[kind]
            if ripe > self.t or goods not in (None, name):
                continue
            self.t += HAND['harvest']
            self.goods[name] += 2.5
            self.count('CollectIngredient', name, 2.5)
            self.count('Create', name, 2.5)
            bed[1] = self.t + OBJECTS[kind]['On Tap: Recharge Every N Seconds']
            bed[2] -= 1
            if bed[2] < 1:
                self.beds.remove(bed)
                self.jobs.insert(0, ['OB1_G', 0])
            return True

    def grow(self):
        """beds, neighbours, castles"""
        for kind in BEDS.values():
            if sum(bed[0] == kind for bed in self.beds) < 4 and self.make(kind):
                self.beds.append([kind, self.t, 20])
                return True
        for neighbour in (f'NPC_{letter}' for letter in 'BCDEF'):
            if neighbour not in self.owned and self.make(neighbour):
                self.pieces[OBJECTS[neighbour]['Key - Chain']].clear()
                self.meet(neighbour)
                return True
        for castle, piece in (('AM', 'A7'), ('BM', 'B7')):
            if castle in self.owned or castle + 'Fake' not in self.placed:
                continue
            if self.have(piece) >= 4:
                self.pieces[OBJECTS[castle]['Key - Chain']][7] -= 4
                self.owned.add(castle)
                self.note(f'{castle} stands')
                self.castle = self.castle or self.t
                return True
            if self.make(piece):
                return True

    def unpack(self):
        """opens chests, but merges those up that a quest wants bigger"""
        quests = [QUESTS[name] for name in QUESTS if name in self.active]
        wanted = [quest.get('Object Target Prefab Name') for quest in quests if quest['Objective Type'] == 'OpenChest']
        wanted = [name for name in wanted if name]
        for small, big in MERGES.items():
            if (big in wanted or MERGES.get(big) in wanted) and self.chests.count(small) >= 3:
                for _ in range(3):
                    self.chests.remove(small)
                self.chests.append(big)
                self.t += HAND['merge']
                return True
        for chest in self.chests:
            if MERGES.get(chest) in wanted or MERGES.get(MERGES.get(chest)) in wanted:
                continue
            self.chests.remove(chest)
            self.t += HAND['chest']
            self.loot(CHESTS[OBJECTS[chest]['Template']][OBJECTS[chest]['iLvl']])
            self.count('OpenChest', chest)
            return True

    # ---- what workers do

    def send_worker(self, seconds):
        self.hands[self.hands.index(min(self.hands))] = self.t + seconds
        self.count('UseWorker')

    def pay(self, row, seconds):
        """sends a worker if there is energy for it"""
        cost = price(row)
        if self.energy < cost:
            return False
        self.energy -= cost
        self.used += cost
        self.t += HAND['step']
        self.send_worker(seconds)
        for name, count in items(row, ('StepRewards', 'StepCurrencyRewards')):
            self.gain(name, count)
        return True

    def work(self):
        if not self.hands or min(self.hands) > self.t:
            return False
        if self.sites:
            return self.build(self.sites.pop())
        # What quests ask for comes first from level 12 on, and is worth saving energy for.
        asked = {QUESTS[name]['Objective Type'] for name in self.active if self.level > 12}
        if self.castle and self.castle <= self.t:
            row = CASTLES['MK_A'][1]
            if 'UseMonument' in asked and self.energy < price(row):
                return False
            if self.pay(row, 3):
                return self.use_castle(row)
        trees_first = self.jobs and 'UseMine' not in asked and asked & {'KillTree', 'HitTree'}
        return not trees_first and self.dig() or self.clear()

    def build(self, site):
        if site.endswith('MFake'):
            self.placed.add(site)
            return True
        finished = OBJECTS[site]['Delay_FinishTo']
        self.t += HAND['build']
        self.hands[self.hands.index(min(self.hands))] = self.t + (2 if site == 'A7Fake' else OBJECTS[site]['Delay'])
        self.gain(finished)
        self.count('Create', finished)
        self.count('UseWorker')
        return True

    def use_castle(self, row):
        self.loot(row)
        self.castle = self.t + row['Delay']
        self.count('UseMonument', 'AM')
        if 'BM' in self.owned:
            self.count('UseMonument', 'BM')
        return True

    def dig(self):
        for mine, ready in sorted(self.mines.items(), key=lambda mine: self.dug[mine[0]]):
            row = MINES[OBJECTS[mine]['Template']][OBJECTS[mine]['iLvl']]
            if ready <= self.t and self.pay(row, 3):
                self.loot(row, sum(span(row['StepPiecesRange'])) / 2)
                self.count('UseMine', mine)
                self.dug[mine] += 1
                if self.dug[mine] % row['Size'] == 0:
                    self.mines[mine] = self.t + row['Delay']
                return True

    def clear(self):
        for job in self.jobs:
            kind = OBJECTS[job[0]]
            row = OBSTACLES[kind['Template']][job[1] + 1]
            is_last = job[1] + 1 == kind['iLvl']
            if not self.pay(row, row.get('Delay', 2) if is_last else 2):
                continue
            job[1] += 1
            self.count('HitTree')
            if is_last and 'ChestId' in row:
                self.gain(row['ChestId'])
            else:
                self.loot(row)
            if is_last:
                self.jobs.remove(job)
                self.count('KillTree')
            return True

    def merge(self):
        if self.to_merge < 1:
            return False
        self.to_merge -= 1
        self.merged += 1
        self.t += HAND['merge']
        self.count('Match')
        self.count('Match', 'A1', 0.4)
        return True

    # ---- the whole game

    def play(self, minutes):
        while self.t < minutes * 60:
            while self.t - self.counted >= ENERGY_EACH:
                self.counted += ENERGY_EACH
                self.energy += self.energy < LEVELS[self.level]['EnergyCap']
            self.finish_quests()
            if not self.do_something():
                self.t += 5 if self.t < 18000 else 60
        return self

    def do_something(self):
        if self.clear_fog() or self.serve() or self.grow() or self.unpack():
            return True
        return self.dice.random() < 0.5 and self.work() or self.merge() or self.harvest() or self.work()

    def longest_lull(self):
        """the longest span of the first hour without anything new: its minutes, and when it begins"""
        times = [t for t, _, _ in self.diary] + [60]
        return max((b - a, a) for a, b in zip(times, times[1:]))


def is_bigger(chest, wanted):
    """whether a chest counts for a quest that wants another: the same or a later step of its chain"""
    if not wanted or not OBJECTS[wanted].get('Key - Chain'):
        return False
    same_chain = OBJECTS[chest].get('Key - Chain') == OBJECTS[wanted]['Key - Chain']
    return same_chain and OBJECTS[chest]['Chain Order'] >= OBJECTS[wanted]['Chain Order']
