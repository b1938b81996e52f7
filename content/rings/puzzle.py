"""The rules of the ring puzzle: how a level is laid out, which rings can be turned how far, and what falls."""
import math
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from rules import load

DATA = load('rings/levels.json')
LEVELS, RULE = DATA['levels'], DATA['tuning']
GAP, ARM = DATA['Spacing'], DATA['Spacing2']  # from ring to ring, from the middle of a bar to its ends
COLOURS = ['red', 'green', 'blue', 'yellow', 'pink']


def listed(value):
    """one may be written without brackets"""
    return value if isinstance(value, list) else [] if value is None else [value]


def turn(angle):
    return round(angle % 360, 1)


def away(place, angle, length):
    return place[0] + length * math.cos(math.radians(angle)), place[1] + length * math.sin(math.radians(angle))


# ================================================================ the level as the game needs it
def unfold(level):
    """the lists that the game's pieces carry, from the short form of the file"""
    pieces = {piece['name']: empty_piece(piece) for piece in level['pieces']}
    for piece in level['pieces']:
        for parent, direction in zip(listed(piece.get('on')), listed(piece.get('at'))):
            hang(pieces[piece['name']], pieces[parent], direction)
        for end in piece.get('joins', []):
            hang(pieces[end], pieces[piece['name']])
    for piece in level['pieces']:
        pieces[piece['name']]['buttons'] += piece.get('knobs', [])
    pieces[level['pieces'][0]['name']]['at'] = tuple(level['at'])
    for _ in pieces:  # each piece is placed from one that already has its place
        for piece in pieces.values():
            piece['at'] = piece['at'] or find_place(piece, pieces)
    return pieces


def empty_piece(piece):
    is_bar = 'joins' in piece
    return {
        'Name': piece['name'],
        'RingColor': COLOURS.index(piece['color']),
        'isDoubleButton': is_bar,
        'Theta': piece['along'] if is_bar else piece['turn'],
        'Start': [],  # on what it hangs, at which of its hooks, and where it lets go
        'NOS': [],
        'Angles': [],
        'End': [],  # what hangs on it, and at which hook
        'NOE': [],
        'buttons': [],
        'at': None,
    }


def hang(child, parent, direction=None):
    """a bar has a hook at each end, a ring one for each direction in which something hangs"""
    if parent['isDoubleButton']:
        hook, free = 0, parent['Theta'] + (-90 if not parent['End'] else 90)
    else:
        hook, free = len(parent['buttons']), direction + 90
        parent['buttons'].append(turn(direction - parent['Theta']))
    child['Start'].append(parent['Name'])
    child['NOS'].append(hook)
    child['Angles'].append(turn(free))
    parent['End'].append(child['Name'])
    parent['NOE'].append(hook)


def find_place(piece, pieces):
    """from what it hangs on, or from what hangs on it; none when neither has a place yet"""
    above = [(pieces[name], hook) for name, hook in zip(piece['Start'], piece['NOS']) if pieces[name]['at']]
    below = [(pieces[name], hook) for name, hook in zip(piece['End'], piece['NOE']) if pieces[name]['at']]
    if piece['isDoubleButton'] and below:
        return away(below[0][0]['at'], piece['Theta'], ARM)
    if above:
        parent, hook = above[0]
        if parent['isDoubleButton']:
            return away(parent['at'], parent['Theta'], ARM)
        return away(parent['at'], parent['Theta'] + parent['buttons'][hook], GAP)
    if below:
        child, hook = below[0]
        return away(child['at'], piece['Theta'] + piece['buttons'][hook], -GAP)
    return None


# ================================================================ how rings turn
def arc(piece, angles):
    """how far a ring can turn to the right and to the left of rotation 0 before a knob meets a hook"""
    hooks, high, low = sorted(angles), math.inf, -math.inf
    for knob in piece['buttons']:
        at = (knob - 90 + 360) % 360
        high = min(high, next((hook - at for hook in hooks if hook >= at), hooks[0] - at + 360))
        low = max(low, next((hook - at for hook in reversed(hooks) if hook < at), hooks[-1] - at - 360))
    return low + 20, high - 20


def way(piece, angles, now, to):
    """degrees to turn until the ring lets go; none when a knob is in the way"""
    low, high = arc(piece, angles)
    if low == -math.inf:
        return min((to - now) % 360, (now - to) % 360)

    def within(angle):
        return [a for a in (angle, angle - 360) if low < a < high]

    if not within(now) or not all(within(to + slack) for slack in (-RULE['RotateScale'], RULE['RotateScale'])):
        return None
    return min(abs(a - b) for a in within(now) for b in within(to))


class Play:
    """one state of a level: which pieces hang, on what, and how they are turned"""

    def __init__(self, pieces):
        self.pieces = pieces
        self.hangs = {name: dict(zip(piece['Start'], piece['Angles'])) for name, piece in pieces.items()}
        self.turned = {name: piece['Theta'] for name, piece in pieces.items()}
        self.settle()

    def key(self):
        return tuple(sorted((name, self.loose_from(name)) for name in self.hangs))

    def loose_from(self, name):
        """from what a ring would slip, as it is turned now"""
        if self.pieces[name]['isDoubleButton']:
            return None
        slack = RULE['RotateScale']
        hooks = self.hangs[name].items()
        return next((parent for parent, angle in hooks if angle - slack <= self.turned[name] <= angle + slack), None)

    def held_by(self, name):
        return [child for child in self.hangs if name in self.hangs[child]]

    def can_fall(self, name):
        hangs = self.hangs[name]
        is_free = not hangs or len(hangs) == 1 and self.loose_from(name)
        return is_free and all(self.loose_from(child) == name for child in self.held_by(name))

    def settle(self):
        while falling := next((name for name in self.hangs if self.can_fall(name)), None):
            for child in self.held_by(falling):
                del self.hangs[child][falling]
            del self.hangs[falling]

    def moves(self):
        """ring, angle, and how far it is: what can be turned until it lets go"""
        for name, hangs in self.hangs.items():
            if self.pieces[name]['isDoubleButton'] or self.held_by(name):
                continue
            for parent, angle in hangs.items():
                far = way(self.pieces[name], hangs.values(), self.turned[name], angle)
                if far is not None and self.loose_from(name) != parent:
                    yield name, angle, far

    def after(self, name, angle):
        state = Play.__new__(Play)
        state.pieces = self.pieces
        state.hangs = {n: dict(hangs) for n, hangs in self.hangs.items()}
        state.turned = {**self.turned, name: angle}
        state.settle()
        return state


def explore(pieces):
    """every state that play can reach -> the seconds that a player needs from there who tries rings one after the
    other"""
    seen = {}

    def walk(state):
        key = state.key()
        if key not in seen:
            seen[key] = math.inf
            moves = list(state.moves())
            rings = sum(not pieces[name]['isDoubleButton'] for name in state.hangs)
            look = 1.2 * (rings + 1) / (len({name for name, _, _ in moves}) + 1)
            costs = [look + far / 120 + walk(state.after(name, angle)) for name, angle, far in moves]
            costs = [cost for cost in costs if cost < math.inf]
            seen[key] = 0 if not state.hangs else sum(costs) / len(costs) if costs else math.inf
        return seen[key]

    return walk(Play(pieces)), seen
