"""The sheets and documents of the neighbours' islands, read into what their check and their simulated guest ask for."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from landmap import Map
from rules import *

OWN = objects('neighbours')
OBSTACLES = {row['Uid']: row for row in rows('Obstacles', 'neighbours')}
CHESTS = {(row['Uid'], row['Index']): row for row in rows('Chests', 'neighbours')}
LEVELS = {row['Level ID']: row for row in rows('Levels', 'neighbours')}
DIALOGS = {row['Id']: row for row in rows('Dialogs', 'neighbours')}
GOALS = {row['Goal ID']: row for row in rows('Goals_Eventnpc')}
EVENTS = {
    file[:-5]: load('cloud/configs_npc/' + file) for file in files('cloud/configs_npc') if file.startswith('event_npc_')
}
MAPS = {level: Map(level) for level in LEVELS}

for row in [*OBSTACLES.values(), *CHESTS.values()]:
    column = ('Piece', 6) if 'Price' in row else ('PieceWeights', 10)
    row['loot'] = weights(row, numbered(column), f'{row["Uid"]} {row["Index"]}')
for name, row in GOALS.items():
    row['after'] = [goal for goal in row.get('FrontGoal', '').split(',') if goal]
    row['leads_to'] = [goal for goal in row.get('Unlock', '').split(',') if goal]
    row['give'] = items(row, numbered(('Reward', 3)), 'goal ' + name)


def sign(event):
    """event_npc_lily -> lily, the category of its things"""
    return event.split('_')[-1]


def map_of(event):
    return MAPS[EVENTS[event]['custom_data']['level_name']]


def wishes_of(gate):
    """what the guard of a gate wants: thing -> count"""
    return {name: int(count) for name, count in (wish.split(',') for wish in gate['prefab'])}
