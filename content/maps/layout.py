"""How the maps are made from their plans: things are laid out on their lands, and all of it is written as tiles.

A land is drawn with one letter a cell, top row first. What lies on it stands in a text for each letter, parted by "/":
  "Name x,y x,y" stands exactly there; a thing of several cells names its lower left one
  "Name*3" is scattered   "Name*3+" lies side by side   "Name*3^" keeps to the shore and to the far side, and closes off corners
Every land draws its own lots: a change in one leaves the others as they were."""
import json
import os
import random

HERE = os.path.dirname(os.path.abspath(__file__))


def read_land(text, top=None):
    """cell -> letter; y is counted from below, the first row is at the top"""
    rows = text.split()
    assert len({len(row) for row in rows}) == 1, f'rows of {sorted({len(row) for row in rows})} cells'
    top = len(rows) - 1 if top is None else top
    return {(x, top - i): letter for i, row in enumerate(rows) for x, letter in enumerate(row) if letter != '.'}


def read_things(*areas):
    """name -> row, of the things that these areas have"""
    found = {}
    for area in areas:
        with open(f'{HERE}/../{area}/Object_Definitions_Pellimar.json') as file:
            found.update({row['Prefab']: row for row in json.load(file)})
    return found


def size_of(row):
    return row.get('W', 1), row.get('H', 1)


def near(cell, steps=1):
    """all cells that are so many steps away at most"""
    x, y = cell
    around = range(-steps, steps + 1)
    return [(x + a, y + b) for a in around for b in around if (a or b) and abs(a) + abs(b) <= steps]


class Plan:
    """land: cell -> letter. put: letter -> what lies there. things: name -> row. keep: cells that stay empty.
    room: how far scattered things keep apart; together: how much those side by side want to be"""

    def __init__(self, land, put, things, keep=(), room=0.25, together=4):
        self.land, self.put, self.keep, self.room, self.together = land, put, keep, room, together
        self.sizes = {name: size_of(row) for name, row in things.items()}

    def below(self, name, cell):
        """the cells that a thing takes"""
        width, height = self.sizes[name]
        return [(cell[0] + x, cell[1] + y) for x in range(width) for y in range(height)]

    def is_free(self, cell, letter):
        return self.land.get(cell) == letter and cell not in self.used and cell not in self.keep

    def lay(self, name, cell, letter):
        cells = self.below(name, cell)
        taken = [self.used.get(c, self.land.get(c)) for c in cells]
        assert all(self.is_free(c, letter) for c in cells), f'{name} at {cell} on {letter}: there is {taken}'
        self.things[cell] = name
        self.used.update(dict.fromkeys(cells, name))

    def place(self):
        """things (lower left cell -> name), and all cells that they take (cell -> name)"""
        self.things, self.used = {}, {}
        for letter, text in self.put.items():
            jobs = [job.split() for job in text.split('/')]
            for name, *places in (job for job in jobs if len(job) > 1):
                for place in places:
                    self.lay(name, tuple(map(int, place.split(','))), letter)
            scattered = [job[0] for job in jobs if len(job) == 1]
            for job in sorted(scattered, key=self.turn):
                self.scatter(job, letter)
        return self.things, self.used

    def turn(self, job):
        """large things come first, then those at the shore"""
        return self.sizes[job.split('*')[0]] == (1, 1), '^' not in job

    def scatter(self, job, letter):
        name, count = job.rstrip('+^').split('*')
        lots, last = random.Random(letter + name), None
        cells = sorted(cell for cell in self.land if self.land[cell] == letter)
        middle = sum(x for x, _ in cells) / len(cells) + sum(y for _, y in cells) / len(cells)

        def worth(cell):
            crowd = sum(c in self.used for c in near(cell, 1)) + sum(c in self.used for c in near(cell, 2)) * self.room
            points = -crowd + lots.random() * 1.6
            if job[-1] == '^':
                points += sum(c not in self.land for c in near(cell, 1)) + 0.12 * (sum(cell) - middle)
            if job[-1] == '+' and last and abs(cell[0] - last[0]) + abs(cell[1] - last[1]) == 1:
                points += self.together
            return points

        for _ in range(int(count)):
            spots = [cell for cell in cells if all(self.is_free(c, letter) for c in self.below(name, cell))]
            assert spots, f'no room for {name} on {letter}'
            last = max(spots, key=worth)
            self.lay(name, last, letter)

    def tell(self, letter):
        cells = [cell for cell in self.land if self.land[cell] == letter]
        return f'{len(cells)} cells, {sum(cell in self.used for cell in cells)} taken'


# ================================================================ files
def write_tileset(name, tiles, columns=100, rows=100):
    """tiles: id, property, value"""
    with open(f'{HERE}/Tileset/{name}.xml', 'w') as file:
        file.write('<?xml version="1.0" encoding="UTF-8"?>\n<tileset tilewidth="64" tileheight="64">')
        file.write(f'<image width="{64 * columns}" height="{64 * rows}"/>')
        for number, key, value in tiles:
            file.write(
                f'\n <tile id="{number}"><properties><property name="{key}" value="{value}"/></properties></tile>'
            )
        file.write('\n</tileset>\n')


def write_map(name, size, tilesets, layers):
    """tilesets: name -> number of its first tile. layers: name -> the tile's number for a cell, 0 where there is none"""
    width, height = size
    with open(f'{HERE}/{name}.xml', 'w') as file:
        file.write('<?xml version="1.0" encoding="UTF-8"?>\n<map>\n')
        for tileset, first in tilesets.items():
            file.write(f' <tileset firstgid="{first}" source="Tileset/{tileset}.xml"/>\n')
        for layer, tile in layers.items():
            rows = [','.join(str(tile((x, y))) for x in range(width)) for y in range(height - 1, -1, -1)]
            tiles = ',\n'.join(rows)
            file.write(f' <layer name="{layer}" width="{width}" height="{height}"><data tiles="{tiles}"/></layer>\n')
        file.write('</map>\n')


def no_tile(_):
    return 0
