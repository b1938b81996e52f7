"""The sheets of the weekly events and the seasons, read into what their check and their simulated players ask for."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from maps.events import ISLANDS, PLANS
from rules import *

OWN = objects('events')
PREFIXES = {sign: island[0] for sign, island in ISLANDS.items()}  # tiger -> ET
SEASONS = {'A': 'spring', 'B': 'summer', 'C': 'fall', 'D': 'winter'}


def sizes(sheet):
    return {(row['Uid'], row['Index']): row for row in rows(sheet, 'events')}


OBSTACLES, CHESTS, SPAWNS, MINES = (sizes(sheet) for sheet in ('Obstacles', 'Chests', 'PiecesSpawn', 'PiecesMine'))


# ================================================================ names that follow the family of the thing that drops them
KIND_OF = {
    'Main_A': 'building',
    'Event_A': 'creature',
    'Spawn_A': 'spawnA',
    'Spawn_B': 'spawnB',
    'Chest_A': 'chest',
    'EChest_A': 'chest',
}


def resolve(name, source):
    """what "Event_A2" means when `source` drops it: step 2 of the creatures of its family"""
    if name in OBJECTS:
        return name
    pattern, step = re.fullmatch(r'(.*?)(\d*)', name).groups()
    family = CATEGORIES[source][1:]
    if pattern not in KIND_OF or len(family) != 1:
        return None
    wanted = {family[0], KIND_OF[pattern]}
    template = OBJECTS[source].get('Template', '').replace('_OB_', '_CH_') if pattern == 'EChest_A' else None
    for thing, row in OWN.items():
        is_right = wanted <= set(CATEGORIES[thing]) and row.get('Chain Order') == int(step)
        if is_right and template in (None, row.get('Template')):
            return thing
    return None


def loot(row, column, count, source):
    """names and weights, resolved for the source"""
    found = []
    for cell in (row[c] for c in numbered((column, count)) if c in row):
        name, weight = cell.split(',')
        thing = resolve(name, source)
        ok(thing, source, f'drops "{name}", which means nothing to it: its family has no such step')
        found.append((thing, int(weight)))
    return found


def drops(name, step=1):
    """the pieces of a chest, an obstacle's step, a mine or a bursting piece"""
    row, kinds = OBJECTS[name], CATEGORIES[name]
    template, size = row.get('Template'), row.get('iLvl')
    if 'chest' in kinds:
        return loot(CHESTS[template, size], 'PieceWeights', 10, name)
    if 'obstacle' in kinds:
        return loot(OBSTACLES[template, step], 'Piece', 6, name)
    if 'mine' in kinds:
        return loot(MINES[template, size], 'StepPiecesRewards', 5, name)
    return loot(SPAWNS.get((template, row.get('Chain Order')), {}), 'SpawnPieces', 3, name)
