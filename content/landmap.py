"""Maps as the game reads them, and whether everything on them can be reached."""
import xml.etree.ElementTree as xml

from rules import OBJECTS, ROOT, ok

SIDES = (-1, 0), (1, 0), (0, -1), (0, 1)  # the order in which the game looks for fog


def beside(cell):
    return [(cell[0] + x, cell[1] + y) for x, y in SIDES]


def point(text):
    """ "12,5", as the sheets and documents write a cell"""
    return tuple(map(int, text.split(',')))


def read_tileset(file):
    """id of a tile -> what it stands for, and how many tiles the picture has room for"""
    root = xml.parse(ROOT + 'maps/Tileset/' + file).getroot()
    image = root.find('image')
    rows = int(image.get('height')) // int(root.get('tileheight'))
    columns = int(image.get('width')) // int(root.get('tilewidth'))
    tiles = {int(t.get('id')): {p.get('name'): p.get('value') for p in t.iter('property')} for t in root.iter('tile')}
    ok(tiles and max(tiles) < rows * columns, file, 'a tile lies outside the picture: run the script of its map')
    return tiles, rows * columns


class Map:
    """land: its cells. fog: cell -> group. things: lower left cell -> thing. taken: cell -> thing. start: the first
    view"""

    def __init__(self, level):
        self.name = level
        root = xml.parse(f'{ROOT}maps/{level}.xml').getroot()
        self.sets = [
            (int(t.get('firstgid')), *read_tileset(t.get('source').split('/')[-1])) for t in root.iter('tileset')
        ]
        self.layers = {layer.get('name'): self.read_layer(layer) for layer in root.iter('layer')}
        self.land = set(self.layers['Ground'])
        self.fog = {p: tile.get('Fog') for p, tile in self.layers['Fog'].items()}
        self.things = {p: tile['prefab'] for p, tile in self.layers['Entities'].items() if 'prefab' in tile}
        self.start = [p for p, tile in self.layers['Death'].items() if 'cameraStart' in tile]
        self.taken = {}
        for cell, name in self.things.items():
            self.take(cell, name)
        ok(set(self.fog) <= self.land, level, 'fog without ground: it could never lift')
        ok(len(self.start) == 1, level, f'{len(self.start)} starts for the camera: it needs one')

    def read_layer(self, layer):
        """cell -> the tile that lies there; the rows of a file begin at the top, cells are counted from below"""
        name, self.W, self.H = layer.get('name'), int(layer.get('width')), int(layer.get('height'))
        numbers = [int(x) for x in layer.find('data').get('tiles').split(',')]
        ok(len(numbers) == self.W * self.H, self.name, f'layer {name} has {len(numbers)} cells')
        cells = {}
        for i, number in enumerate(numbers):
            if not number:
                continue
            found = [
                tiles[number - first]
                for first, tiles, room in self.sets
                if number - first < room and number - first in tiles
            ]
            if ok(len(found) == 1, self.name, f'unknown tile {number} in {name}: run the script of the map'):
                cells[i % self.W, self.H - 1 - i // self.W] = found[0]
        return cells

    def take(self, cell, name):
        """A thing lies on one land alone, beside the others."""
        row = OBJECTS.get(name, {})
        ok(
            row.get('Saves') and 'Off-Grid' not in row,
            self.name,
            f'{name} at {cell} cannot lie on a map: it needs Saves, and no Off-Grid',
        )
        for c in ((cell[0] + x, cell[1] + y) for x in range(row.get('W', 1)) for y in range(row.get('H', 1))):
            ok(c in self.land and self.fog.get(c) == self.fog.get(cell), self.name, f'{name} at {cell} leaves its land')
            ok(c not in self.taken, self.name, f'{name} at {cell} overlaps {self.taken.get(c)}')
            self.taken[c] = name

    def walk(self, land, seeds, nails=()):
        """the cells that can be reached; a nail is reached, but nothing behind it"""
        seen, waiting = set(), [p for p in seeds if p in land]
        while waiting:
            cell = waiting.pop()
            if cell in seen:
                continue
            seen.add(cell)
            if cell not in nails:
                waiting += [p for p in beside(cell) if p in land and p not in seen]
        return seen

    def of_fog(self, group):
        return {p for p, g in self.fog.items() if g == group}

    def lands(self):
        """group of fog, or none for what is open from the start -> cells"""
        return {group: {p for p in self.land if self.fog.get(p) == group} for group in {None, *self.fog.values()}}


def check_plan(plan, land, script):
    """A map is made from its plan, which may have been changed since."""
    try:
        is_same = plan.place()[0] == land.things and set(plan.land) == land.land
        ok(is_same, land.name, f'is older than its plan: run {script}')
    except AssertionError as error:
        ok(False, land.name, f'the plan does not work: {error}')
