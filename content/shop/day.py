"""What comes for nothing on a day, against an hour of play."""
import math

from home.player import Player
from shop.packs import *

AWAKE = 16 * 3600


class Day(Player):
    """an hour a day in three sittings; counts what play brings in"""

    def __init__(self, seed):
        self.income, self.inside = 0, 0
        super().__init__(seed)

    def gain(self, name, count=1.0):
        self.inside += 1  # what a thing brings with it is part of its worth
        if self.inside == 1:
            self.income += worth(name) * count
        super().gain(name, count)
        self.inside -= 1


def live(days=40):
    """day on which each level is reached; gems and energy of a usual day, the second to the eleventh"""
    player, reached, after = Day(7), {}, {}
    player.play(60)
    for day in range(1, days + 1):
        for _ in range(3):
            player.t += 7 * 3600
            player.play(player.t / 60 + 20)
        for level in range(1, player.level + 1):
            reached.setdefault(level, day)
        after[day] = player.income, player.used
    return reached, *((after[11][i] - after[1][i]) / 10 for i in (0, 1))


def gifts_of_a_day():
    """what it is -> films to watch, goods"""
    found = {}

    def add(what, times, goods, films=None):
        seen, had = found.get(what, (0, []))
        found[what] = seen + (times if films is None else films), had + [(name, count * times) for name, count in goods]

    add('energy shop', math.ceil(AWAKE / REMOTE['ad_energy_time']), [('energy', 30)])
    gems = REMOTE['ad_gems_limit']
    add('gems on the main screen', gems['limit'], [goods_of(gems['reward'], 'ad_gems_limit')])
    shop = REMOTE['ad_shop_limit']
    add(
        'gem shop',
        min(shop['num'], math.ceil(AWAKE / shop['time'])),
        all_goods(shop['items'].split(';'), 'ad_shop_limit'),
    )
    for row in REMOTE['ad_shop'].values():
        goods = all_goods([text for key, text in row.items() if key.startswith('bonus')], 'ad_shop', pattern=True)
        add('film club', row['limit'], goods, films=row['time'] * row['limit'])
    bottle = REMOTE['ad_reward']['bottle']
    goods = all_goods([text for key, text in bottle.items() if key.startswith('reward')], 'ad_reward', pattern=True)
    add('bottle', math.ceil(AWAKE / bottle['timespan']), goods)
    balloon = REMOTE['ad_float_garden']
    best = [
        max(all_goods(row, 'ad_float_garden', pattern=True), key=lambda one: total([one])) for row in balloon['items']
    ]
    add('film balloon', balloon['limit'] / len(best), best, films=balloon['limit'])
    for row in rows('Market', 'home'):
        if row.get('Price', '').startswith('ad'):
            add('market', row['Capacity'], [(row['Prefab'], row['Amount'])])
    cards = REMOTE['activity_cyclegift3']['packages']
    free = cards[: [card['type'] for card in cards].index('pay')]
    goods = [(row['name'], row['num']) for card in free for row in card['rewards']]
    add('garland', 1 / 7, goods, films=sum(card['type'] == 'ad' for card in free) / 7)
    add('scratch cards', 1, [('energy', sum(map(average_prize, numbered(('Weights_', 4)))))], films=0)
    add('daily surprise, purse', 1, [('CH_Free', 1), ('coins', 10)], films=0)
    return found


def average_prize(weights_):
    draws = rows('Lottery')
    return sum(int(row['Reward'].split(',')[1]) * row[weights_] for row in draws) / sum(row[weights_] for row in draws)
