"""What things are worth in gems: what the game's own market asks for them; else what they turn into, or are merged from.
Goods without a price count nothing."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from home.tables import CHESTS
from rules import *

GEMS = {
    'gems': 1,
    'coins': 100 / 2000,
    'energy': 350 / 20 / 90,
    'eventenergy': 350 / 20 / 85,
    'npceventenergy': 350 / 20 / 85,
    'magicwand': 0.5,
}
# Category of a thing that stands for money -> that money.
STRENGTH_OF = {'coins': 'coins', 'gems': 'gems', 'mana': 'magicwand', 'energy': 'energy'}


def in_gems(price_, amount=1):
    money, count = price_.replace('Crystals', 'gems').split(',')
    return int(count) * GEMS[money.lower()] / amount


def find_prices():
    """of what is sold, exchanged, or stands for money"""
    prices = {}
    for row in rows('Market'):
        name = row['Prefab']
        if name in OBJECTS and not row.get('Price', 'ad').startswith('ad'):
            prices[name] = min(prices.get(name, 1e9), in_gems(row['Price'], row['Amount']))
    for name, row in OBJECTS.items():
        if name not in prices and 'ExchangePrice' in row:
            prices[name] = in_gems(row['ExchangePrice'])
        if name not in prices and row.get('Strength') and 'LifeParticles' not in CATEGORIES[name]:
            money = next(money for kind, money in STRENGTH_OF.items() if kind in CATEGORIES[name])
            prices[name] = row['Strength'] * GEMS[money]
    return prices


PRICES = find_prices()


def worth(name):
    """of one; it is looked up once"""
    if name.lower() in GEMS:
        return GEMS[name.lower()]
    if name not in PRICES:
        PRICES[name] = estimate(name) if name in OBJECTS else 0
    return PRICES[name]


MARKET = frozenset(PRICES)  # what has a price of its own, before anything was estimated


def estimate(name):
    row = OBJECTS[name]
    if row.get('Template') in CHESTS:
        chest = CHESTS[row['Template']][row['iLvl']]
        held = sum(worth(piece) * weight for piece, weight in chest['loot'])
        return chest['PieceAmount'] * held / sum(weight for _, weight in chest['loot'])
    chain = CHAINS.get(row.get('Key - Chain'), {})
    sold = [step for step in chain if chain[step] in MARKET]
    if sold:
        nearest = min(sold, key=lambda step: abs(step - row['Chain Order']))
        return PRICES[chain[nearest]] * 3.0 ** (row['Chain Order'] - nearest)
    if 'character' in CATEGORIES[name]:
        return PRICES['CH_NPC'] / 7 * 3 ** (row.get('Chain Order', 1) - 1)  # a trunk holds seven
    return 0


def total(goods):
    return sum(worth(name) * count for name, count in goods)
