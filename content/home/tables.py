"""The sheets of home, read into what its check and its simulated player ask for."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from landmap import Map, point
from rules import *

OWN = objects('home')
QUESTS = {row['Goal ID']: row for row in rows('Goals_Main')}
DIALOGS = {row['Id']: row for row in rows('Dialogs', 'home')}
ORDERS = {row['Prefab']: row for row in rows('Orders')}
LEVELS = {row['Index']: row for row in rows('Lv')}

FOGS = table(rows('Main_Fogs'), 'Goal ID', 'Main_Fogs')
LANDS = table(rows('Main_Fogs'), 'Fog Group', 'Main_Fogs')
BY_LIGHT = [row for row in FOGS.values() if row['Objective Type'] == 'MagicWand']  # all others are for sale
MAP = Map('Level_Home')
MISTS = {point(row['Position']): row for row in rows('Main_Mists')}

OBSTACLES = steps('Obstacles', 'home')
CHESTS = steps('Chests', 'home')
MINES = steps('PiecesMine', 'home')
CASTLES = steps('PiecesMaking', 'home')


def read_loot(sheet, column, count):
    """puts the things that a row gives beside it, with their weights"""
    for template, sizes in sheet.items():
        for size, row in sizes.items():
            row['loot'] = weights(row, numbered((column, count)), f'{template} {size}')


read_loot(OBSTACLES, 'Piece', 6)
read_loot(CHESTS, 'PieceWeights', 10)
read_loot(MINES, 'StepPiecesRewards', 5)
read_loot(CASTLES, 'Piece', 11)


def first_levels(column, count):
    """name -> the level from which on it comes, and its weight"""
    found = {}
    for level in sorted(LEVELS):
        for name, weight in weights(LEVELS[level], numbered((column, count)), f'level {level}'):
            found.setdefault(name, (level, weight))
    return found


OPENS = first_levels('Orders', 5)
SEEDS = first_levels('Piece', 2)
GOODS = first_levels('Resources', 2)
NEVER = (99,)


def chain_of(name):
    """step -> thing, of the chain that a thing belongs to"""
    return CHAINS[OBJECTS[name]['Key - Chain']]


def find_bed(seed):
    """what a seed grows into: it gives goods, again and again"""
    for name in chain_of(seed).values():
        if OBJECTS[name].get('On Tap: Recharge Every N Seconds') and 'On Tap: Create' in OBJECTS[name]:
            return name
    bad(
        'Lv',
        f'{seed} grows into no bed: a thing of its chain needs "On Tap: Create" and "On Tap: Recharge Every N Seconds"',
    )
    return None


BEDS = {seed: bed for seed in SEEDS if (bed := find_bed(seed))}
GOODS_OF = {bed: OBJECTS[bed]['On Tap: Create'] for bed in BEDS.values()}

for name, row in ORDERS.items():
    row['need'], row['give'] = (items(row, numbered((column, 3)), 'order ' + name) for column in ('Prices', 'Rewards'))
for name, row in QUESTS.items():
    row['after'] = [quest for quest in row.get('FrontGoal', '').split(',') if quest]
    row['give'] = items(row, numbered(('Reward', 3)), 'quest ' + name)
for name, row in FOGS.items():
    row['give'] = [item(cell, 'fog ' + name) for cell in row.get('Reward', '').split(';') if cell]
