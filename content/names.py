#!/usr/bin/env python3
"""What the code of the game knows by name, as its sources tell: what it can do for a row, and what it asks the content for.

  ./names.py    writes names.json anew: do so when ./test says that it is old

With names.json the content can be checked where there are no sources. It also remembers which things, quests, pictures ...
the code names, so that one is missed that was renamed or taken out here."""
import json
import os
import re

HERE = os.path.dirname(os.path.abspath(__file__))
FILE = HERE + '/names.json'

# What a row may ask the code for, and how the code enters it.
ENTERED = {
    'taps': r'"(CustomCall_\w+)"|TapCalls::Add\("(\w+)"',
    'arrivals': r'CustomCalls::Add(?:Destroyed)?\("(\w+)"',
    'steps': r'LessonStep::Add\("([^"]+)"',
    'categories': r'\b(?:\w*Category|OfNeighbour|ChainOf)\("(\w+)"',
    'conditions': r'Conditions::Add\("([^"]+)"|\b[aA]dd\("([^"]+)", \[\]\(const (?:Offer|std::string)',
}
# The same for values of an enumeration.
VALUES = {
    'actions': 'GameActionTypeID',
    'draws': 'RandomType',
    'tabs': 'TabType',
    'plays': 'AudioPlayID',
    'deeds': 'GuideAction',
}


def read_sources():
    """the text of each source file without its comments, by its path; nothing where there are no sources"""
    sources = {}
    for folder, _, files in os.walk(HERE + '/../src'):
        for file in files:
            if file.endswith(('.cpp', '.h')):
                with open(f'{folder}/{file}') as source:
                    sources[os.path.relpath(f'{folder}/{file}', HERE + '/..')] = re.sub(
                        r'(^|\s)//.*', '', source.read()
                    )
    return sources


def find_values(enumeration, sources):
    """the values of an enumeration that some other file than its own does something with"""
    declared = r'enum class %s\b[^{;]*\{([^}]*)\}' % enumeration
    values, words = set(), set()
    for text in sources.values():
        if found := re.search(declared, text):
            values = set(re.findall(r'\w+', found[1]))
        elif enumeration in text:
            words.update(re.findall(r'\w+', text))
    return values & words


def find_entered(sources):
    text = '\n'.join(sources.values())
    entered = {kind: {''.join(found) for found in re.findall(pattern, text)} for kind, pattern in ENTERED.items()}
    entered.update({kind: find_values(enumeration, sources) for kind, enumeration in VALUES.items()})
    # Quests and tasks hear of those alone that somebody tells; the list of tasks counts its own.
    told = re.findall(r'(?:Tell\(|\.type = )(?:GameActionTypeID::)?(\w+)', text)
    entered['actions'] &= {*told, 'CompleteDaily'}
    return entered


class Names:
    def __init__(self):
        self.kept = {}
        if os.path.exists(FILE):
            with open(FILE) as file:
                self.kept = json.load(file)
        sources = read_sources()
        self.has_sources = bool(sources)
        self.entered = find_entered(sources) if sources else {k: set(self.kept[k]) for k in (*ENTERED, *VALUES)}
        self.strings = {}  # all that stands in quotes -> the file where it does
        for path, text in sources.items():
            for string in re.findall(r'"([^"\n]+)"', text):
                for name in (string, *re.split(r'[ ,;|]', string)):
                    self.strings.setdefault(name, path)

    def can(self, kind, name):
        """whether the code can do what a row names"""
        return name in self.entered[kind]

    def file_of(self, name):
        """where the code names it, whole or as "CH_Energy_" that gets its number there"""
        return self.strings.get(name) or self.strings.get(re.sub(r'(?<=_)\d+$', '', name))

    def asked_for(self, kind, present):
        """the names of a kind that the code asks for: of those that are there, and of those that were"""
        if not self.has_sources:
            return self.kept[kind]
        return sorted(name for name in {*present, *self.kept.get(kind, [])} if self.file_of(name))

    def gather(self, present):
        """all of it, as names.json has it; present is what the content has of each kind"""
        asked = {kind: self.asked_for(kind, names) for kind, names in present.items()}
        return {kind: sorted(names) for kind, names in {**self.entered, **asked}.items()}

    def is_old(self, present):
        return self.has_sources and self.gather(present) != self.kept

    def write(self, present):
        with open(FILE, 'w') as file:
            json.dump(self.gather(present), file, indent=1, ensure_ascii=False)
            file.write('\n')


if __name__ == '__main__':
    from rules import CODE, named_by_code

    CODE.write(named_by_code())
