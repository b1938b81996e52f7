"""The sheets of the zoo, read into what its check and its simulated visitor ask for."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from landmap import Map, point
from rules import *

OWN = objects('zoo')
BOXES = table(rows('Zoo_Box'), 'Uid', 'Zoo_Box')
LEVELS = table(rows('Zoo_Level'), 'Index', 'Zoo_Level')
FOGS = table(rows('Zoo_Fogs'), 'Goal ID', 'Zoo_Fogs')
GROUPS = table(rows('Zoo_Fogs'), 'Fog Group', 'Zoo_Fogs')
MAP = Map('Level_Zoo')
RARITIES = 'Common', 'Rare', 'Legendary'


def is_animal(chain):
    return {'zoopack', 'creature'} <= set(CATEGORIES[chain[1]])


# Letter of an animal -> the steps of its chain, and how rare it is.
ANIMALS = {
    chain[1][3]: [chain[i] for i in sorted(chain)] for chain in CHAINS.values() if 1 in chain and is_animal(chain)
}
RARITY = {letter: OBJECTS[chain[0]]['Rarity'] for letter, chain in ANIMALS.items()}

# Level at which a land opens, its fog, and the row of the home beside it.
LANDS = sorted(
    (fog['Level'], fog['Fog Group'], FOGS.get(name + '_1', {}))
    for name, fog in FOGS.items()
    if re.fullmatch(r'Fog_Zoo_\d+', name)
)


def things_on(group):
    """what lies on a land, or on that which is open from the start"""
    return Counter(name for cell, name in MAP.things.items() if MAP.fog.get(cell) == group)
