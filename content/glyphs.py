"""Which texts the colour font shows as one picture, as its file tells: by its character map and its ligatures."""
import os
import struct
import subprocess


def open_font():
    """the colour font, or none when this machine has none"""
    try:
        path = (
            os.environ.get('EMOJI_FONT')
            or subprocess.run(['fc-match', '-f', '%{file}', 'Noto Color Emoji'], capture_output=True, text=True).stdout
        )
        return Font(path) if 'Emoji' in path else None
    except OSError:
        return None


class Font:
    def __init__(self, path):
        with open(path, 'rb') as file:
            self.data = file.read()
        # The file begins with a list of its tables: name, sum, place, length.
        tables = {self.data[p : p + 4].decode('latin1'): self.u32(p + 8) for p in range(12, 12 + 16 * self.u16(4), 16)}
        self.characters = {}  # character -> glyph
        self.ligatures = {}  # glyphs in a row -> the one that stands for them
        self.read_characters(tables['cmap'])
        self.read_ligatures(tables['GSUB'])

    def u16(self, place):
        return struct.unpack_from('>H', self.data, place)[0]

    def u32(self, place):
        return struct.unpack_from('>I', self.data, place)[0]

    def read_characters(self, cmap):
        for i in range(self.u16(cmap + 2)):
            part = cmap + self.u32(cmap + 8 + 8 * i)
            if self.u16(part) != 12:  # the form that holds all characters
                continue
            for k in range(self.u32(part + 12)):
                first, last, glyph = struct.unpack_from('>III', self.data, part + 16 + 12 * k)
                self.characters.update({c: glyph + c - first for c in range(first, last + 1)})

    def read_ligatures(self, gsub):
        lookups = gsub + self.u16(gsub + 8)
        for i in range(self.u16(lookups)):
            lookup = lookups + self.u16(lookups + 2 + 2 * i)
            for k in range(self.u16(lookup + 4)):
                kind, part = self.u16(lookup), lookup + self.u16(lookup + 6 + 2 * k)
                if kind == 7:  # only says where the part really lies
                    kind, part = self.u16(part + 2), part + self.u32(part + 4)
                if kind == 4:
                    self.read_ligature_sets(part)

    def read_ligature_sets(self, part):
        for i, first in enumerate(self.covered(part + self.u16(part + 2))):
            group = part + self.u16(part + 6 + 2 * i)
            for k in range(self.u16(group)):
                one = group + self.u16(group + 2 + 2 * k)
                rest = struct.unpack_from(f'>{self.u16(one + 2) - 1}H', self.data, one + 4)
                self.ligatures[(first, *rest)] = self.u16(one)

    def covered(self, place):
        """the first glyphs of a part, as a list or as ranges"""
        count = self.u16(place + 2)
        if self.u16(place) == 1:
            return struct.unpack_from(f'>{count}H', self.data, place + 4)
        ranges = [struct.unpack_from('>HH', self.data, place + 4 + 6 * i) for i in range(count)]
        return [glyph for first, last in ranges for glyph in range(first, last + 1)]

    def is_one_picture(self, text):
        glyphs = tuple(self.characters.get(ord(c), -1) for c in text if c != '\ufe0f')
        while len(glyphs) > 1:
            longest = next((n for n in range(len(glyphs), 1, -1) if glyphs[:n] in self.ligatures), 0)
            if not longest:
                return False
            glyphs = (self.ligatures[glyphs[:longest]], *glyphs[longest:])
        return glyphs[0] >= 0
