#!/usr/bin/python3
"""Writes the tile maps of all scenes to res/map/ID.tmx, and their checksums to res/tmx_checksum.

A map is a place from tools/art/scenes.py, divided into areas from left to right. An area lists its waves of monsters,
and this script finds a position for each monster. `maps.py [ID ...]` writes the given maps, or all of them.
"""
import math, pathlib, re, sys, zlib
ROOT = pathlib.Path(__file__).parents[2]
sys.path.insert(0, str(ROOT / 'tools/art'))
import scenes
from people_here import *
from scenes import tag

SCREEN, HIGH = 960, 640  # width of a screen, height of a map
FLOOR, DEPTH = 55, 100  # the strip of ground where characters can walk: its lower edge above the map's, its height
UNSEEN = ('2', '8', '9')  # values of `initState` for monsters that appear once they see the hero


class Area:
    """`waves` are texts like "3 bandit, archer leaps @.8": numbers, names from WHO, words from HOW, and a position
    (0 to 1 is the area's width). If the area has a `boss`, an effect announces him, and the area is won when he is
    defeated. `fence` is the position of a barricade, also from 0 to 1."""

    def __init__(self, *waves, width=1440, boss=None, fence=None, **properties):
        self.waves = [read_wave(wave) for wave in waves]
        self.width, self.boss, self.fence = width, boss, fence
        self.properties = dict(properties)
        if len(waves) > 1:
            self.properties['waves'] = len(waves)
        if boss:
            self.properties.update(oneForAll=WHO[boss], showBossAlert='%d,boss,boss' % CARDS[boss])


def read_wave(text):
    """The monsters of a wave, as pairs of a name and the words after it."""
    monsters = []
    for part in text.split(','):
        if not part.strip():
            continue
        count, name, words = re.fullmatch(r'(?:(\d+) )?(\w+)(?: (.*))?', part.strip()).groups()
        words = words or ''
        for word in words.split():
            assert word in HOW or word[0] == '@' or '=' in word, 'unknown word "%s" in "%s"' % (word, text)
        monsters += [(name, words)] * int(count or 1)
    return monsters


def thing(name, x, y, properties={}, width=None, height=None):
    """An object of the map. `y` is measured from the lower edge of the map, as in the game."""
    size = {} if width is None else dict(width=width, height=height)
    inside = ''.join(tag('property', name=k, value=v).strip() for k, v in properties.items())
    return tag('object', inside and '<properties>%s</properties>' % inside, name=name, x=int(x),
        y=int(HIGH - y - (height or 0)), **size)


def places(count, left, right, shoots):
    """Positions for the monsters of a wave between `left` and `right`, denser to the right. Monsters for which `shoots`
    is true stand at the right end. It is a function of the monster's index."""
    lanes = (86, 132, 66, 110)
    for i in range(count):
        share = .85 if shoots(i) else .1 + .6 * (i / count) ** .8
        yield left + (right - left) * share, lanes[i % len(lanes)]


def read_words(words):
    """The properties of a monster from the words after its name, and its position if they contain one."""
    text = ' '.join(HOW.get(word, word) for word in words.split())
    properties = {key: value.replace(';', ',') for key, value in re.findall(r'(\w+)=(\S+)', text)}
    position = re.search(r'@([\d.]+)', text)
    return properties, position and float(position[1])


def fighters(area, left, is_first, said):
    """The monsters of an area that begins at `left`. If it is the map's first area, its first wave stands farther away
    from the hero. One monster of each wave says a line, unless the map has used this line before (`said`)."""
    monsters = ''
    for number, wave in enumerate(area.waves, 1):
        start = left + (520 if is_first and number == 1 else 300)
        spots = places(len(wave), start, left + area.width - 240, lambda i: wave[i][0] in FAR)
        has_spoken = False
        for i, ((name, words), (x, y)) in enumerate(zip(wave, spots)):
            properties, position = read_words(words)
            if position is not None:
                x = left + area.width * position
            elif properties.get('initState') in UNSEEN and name != area.boss:
                x = left + area.width - 480 + 55 * i  # within sight of a hero who enters the area

            if number > 1:
                properties['inWave'] = number
            line = TAUNT.get(name)
            if line and line not in said and not has_spoken and 'dialogID' not in properties:
                properties['dialogID'] = line
                has_spoken = True
                said.add(line)
            monsters += thing(WHO[name], min(x, left + area.width - 80), y, properties)
    return monsters


def barricade(area, left):
    """Three pieces, one behind the other, which block the way."""
    return ''.join(thing(WHO['barricade'], left + area.width * area.fence, y, dict(isBlocking='true'))
        for y in (140, 105, 70))


class Map:
    """`people` are (name, x, y) or (name, x, y, properties), `portals` (name, x, y). The map is as wide as its areas
    unless `screens` is given. `reaches` is where the last area ends, by default at the end of the map. `extra` is added
    to the file as it is."""

    def __init__(self, place, *areas, people=(), portals=(), screens=None, reaches=None, extra=''):
        self.place, self.areas, self.people, self.portals, self.extra = place, areas, people, portals, extra
        self.screens = screens or math.ceil(sum(area.width for area in areas) / SCREEN)
        self.reaches = reaches or self.screens * SCREEN

    def write(self, id):
        text = scenes.map_of(self.place, self.screens)
        areas, monsters = self.areas_and_monsters()
        groups = dict(area=areas, monster=monsters,
            npc=''.join(thing(*person) for person in self.people),
            portal=''.join(thing(*portal) for portal in self.portals))
        check(id, self)
        added = ''.join(tag('objectgroup', '\n' + things, name=name) for name, things in groups.items() if things)
        (ROOT / ('res/map/%d.tmx' % id)).write_text(text.replace('</map>', added + self.extra + '</map>'))

    def areas_and_monsters(self):
        areas = monsters = ''
        left, said = 0, set()
        for number, area in enumerate(self.areas, 1):
            if number == len(self.areas):
                area.width = self.reaches - left
            areas += thing('area%d' % number, left, FLOOR, area.properties, area.width, DEPTH)
            if area.fence:
                monsters += barricade(area, left)
            monsters += fighters(area, left, number == 1, said)
            left += area.width
        return areas, monsters


class Still(Map):
    """A map behind a dialog, three screens wide, which doesn't scroll. The position `middle` of the place is in the
    middle of the screen. `floor` is the height where the figures stand."""

    def __init__(self, place, middle, floor):
        figures = tag('objectgroup', '\n' + thing('positionObj', middle, floor), name='objInUI')
        super().__init__(place, screens=3, extra=figures)
        self.middle = middle

    def write(self, id):
        super().write(id)
        path = ROOT / ('res/map/%d.tmx' % id)

        def centred(background):
            start, y, width = background.groups()
            return '%s x="%d"%s width="%s"' % (start, self.middle - int(width) // 2, y, width)
        backgrounds = r'(<object name="%s_\w+") x="-?\d+"( y="\d+") width="(\d+)"' % self.place
        path.write_text(re.sub(backgrounds, centred, path.read_text()))


def check(id, map):
    assert map.screens * SCREEN >= 1500, '%d: the map is narrower than the widest screen' % id
    for number, area in enumerate(map.areas, 1):
        assert area.width >= SCREEN, '%d: area %d is narrower than a screen' % (id, number)
        names = [name for wave in area.waves for name, _ in wave]
        assert not area.boss or area.boss in names, '%d: no wave contains the boss of the area' % id


def write_sums():
    maps = sorted((ROOT / 'res/map').glob('*.tmx'))
    lines = ['%s=%d' % (path.stem, zlib.crc32(path.read_bytes())) for path in maps]
    (ROOT / 'res/tmx_checksum').write_text('\n'.join(lines) + '\n')


if __name__ == '__main__':
    from all_maps import MAPS
    wanted = [int(a) for a in sys.argv[1:]] or MAPS
    for id in wanted:
        MAPS[id].write(id)
    write_sums()
    print('%d maps written' % len(wanted))
