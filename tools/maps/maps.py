#!/usr/bin/python3
"""Writes the tile maps of all scenes to res/map/ID.tmx, and their checksums to res/tmx_checksum.

A map is a place from tools/art/scenes.py, divided into areas from left to right. An area lists its waves of monsters,
and this script finds a position for each monster. `maps.py [ID ...]` writes the given maps, or all of them.
"""
import pathlib, re, sys, zlib
ROOT = pathlib.Path(__file__).parents[2]
sys.path.insert(0, str(ROOT / 'tools/art'))
import scenes
from people_here import *

SCREEN, HIGH = 960, 640
FLOOR, DEPTH = 55, 100  # the strip of ground where characters can walk: its lower edge above the map's, its height
UNSEEN = '289'  # values of `initState` for monsters that appear once they see the hero, so they are placed within sight


class Area:
    """`waves` are texts like "3 bandit, archer leaps @.8": numbers, names from WHO, words from HOW, and a position
    (0 to 1 is the area's width). If the area has a `boss`, an effect announces him, and the area is won when he is
    defeated. `fence` is the position of a barricade, also from 0 to 1."""

    def __init__(self, *waves, width=1440, boss=None, fence=None, **properties):
        self.waves, self.width, self.boss, self.fence = [read_wave(w) for w in waves], width, boss, fence
        self.properties = dict(properties)
        if len(waves) > 1:
            self.properties['waves'] = len(waves)
        if boss:
            self.properties.update(oneForAll=WHO[boss], showBossAlert='%d,boss,boss' % CARDS[boss])


def read_wave(text):
    """The monsters of a wave, as pairs of a name and the words after it."""
    people = []
    for part in filter(None, (p.strip() for p in text.split(','))):
        m = re.fullmatch(r'(?:(\d+) )?(\w+)(?: (.*))?', part)
        for word in (m[3] or '').split():
            assert word in HOW or word[0] == '@' or '=' in word, 'unknown word "%s" in "%s"' % (word, text)
        people += [(m[2], m[3] or '')] * int(m[1] or 1)
    return people


def tag(kind, inside='', **values):
    head = ' '.join([kind] + ['%s="%s"' % pair for pair in values.items()])
    return '<%s>%s</%s>\n' % (head, inside, kind) if inside else '<%s/>\n' % head


def thing(name, x, y, properties={}, width=None, height=None):
    """An object of the map. `y` is measured from the lower edge of the map, as in the game."""
    size = {} if width is None else dict(width=width, height=height)
    inside = ''.join(tag('property', name=k, value=v).strip() for k, v in properties.items())
    return tag('object', inside and '<properties>%s</properties>' % inside, name=name, x=int(x),
        y=int(HIGH - y - (height or 0)), **size)


def places(count, left, right, far):
    """Positions for the monsters of a wave between `left` and `right`, denser to the right. Monsters for which `far` is
    true shoot, so they stand at the right end."""
    lanes = (86, 132, 66, 110)
    for i in range(count):
        share = .85 if far(i) else .1 + .6 * (i / count) ** .8
        yield left + (right - left) * share, lanes[i % 4]


def fighters(area, left, first, said):
    """The monsters of an area that begins at `left`. If it is the `first` area, its first wave stands farther away from
    the hero. One monster of each wave says a line, unless the map has used this line before (`said`)."""
    out = ''
    for number, wave in enumerate(area.waves, 1):
        start = left + (520 if first and number == 1 else 300)
        spots = places(len(wave), start, left + area.width - 240, lambda i: wave[i][0] in FAR)
        talks = True
        for i, ((who, how), (x, y)) in enumerate(zip(wave, spots)):
            how = ' '.join(HOW.get(word, word) for word in how.split())
            p = {k: v.replace(';', ',') for k, v in re.findall(r'(\w+)=(\S+)', how)}
            if place := re.search(r'@([\d.]+)', how):
                x = left + area.width * float(place[1])
            elif p.get('initState', '-') in UNSEEN and who != area.boss:
                x = left + area.width - 480 + 55 * i
            if number > 1:
                p['inWave'] = number
            if talks and who in TAUNT and TAUNT[who] not in said and 'dialogID' not in p:
                p['dialogID'], talks = TAUNT[who], False
                said.add(TAUNT[who])
            out += thing(WHO[who], min(x, left + area.width - 80), y, p)
    return out


class Map:
    def __init__(self, place, *areas, people=(), portals=(), screens=None, reaches=None, extra=''):
        self.place, self.areas, self.people, self.portals, self.extra = place, areas, people, portals, extra
        length = sum(a.width for a in areas)
        self.screens = screens or -(-length // SCREEN)
        self.reaches = reaches or self.screens * SCREEN     # where the last area ends

    def write(self, id):
        text = scenes.map_of(self.place, self.screens)
        areas = monsters = ''
        left, said = 0, set()
        for i, area in enumerate(self.areas):
            width = area.width if i + 1 < len(self.areas) else self.reaches - left
            area.width = width
            areas += thing('area%d' % (i + 1), left, FLOOR, area.properties, width, DEPTH)
            if area.fence:
                monsters += ''.join(thing(WHO['barricade'], left + area.width * area.fence, y, dict(isBlocking='true'))
                    for y in (140, 105, 70))
            monsters += fighters(area, left, i == 0, said)
            left += width
        people = ''.join(thing(name, x, y, *p) for name, x, y, *p in self.people)
        portals = ''.join(thing(name, x, y) for name, x, y in self.portals)
        groups = ''.join(tag('objectgroup', '\n' + body, name=name) for name, body in
            (('area', areas), ('monster', monsters), ('npc', people), ('portal', portals)) if body)
        check(id, self)
        (ROOT / ('res/map/%d.tmx' % id)).write_text(text.replace('</map>', groups + self.extra + '</map>'))


class Still(Map):
    """A map behind a dialog, three screens wide, which doesn't scroll. The position `middle` of the place is in the
    middle of the screen. `floor` is the height where the figures stand."""

    def __init__(self, place, middle, floor):
        super().__init__(place, screens=3, extra=tag('objectgroup', '\n' + thing('positionObj', middle, floor), name='objInUI'))
        self.middle = middle

    def write(self, id):
        super().write(id)
        path = ROOT / ('res/map/%d.tmx' % id)
        centred = lambda m: '%s x="%d"%s width="%s"' % (m[1], self.middle - int(m[3]) // 2, m[2], m[3])
        path.write_text(re.sub(r'(<object name="%s_\w+") x="-?\d+"( y="\d+") width="(\d+)"' % self.place, centred, path.read_text()))


def check(id, m):
    assert m.screens * SCREEN >= 1500, '%d: the map is narrower than the widest screen' % id
    for i, area in enumerate(m.areas):
        assert area.width >= SCREEN, '%d: area %d is narrower than a screen' % (id, i + 1)
        assert not area.boss or any(area.boss == w for wave in area.waves for w, _ in wave), '%d: no wave contains the boss of the area' % id


def write_sums():
    lines = ['%s=%d' % (f.stem, zlib.crc32(f.read_bytes())) for f in sorted((ROOT / 'res/map').glob('*.tmx'))]
    (ROOT / 'res/tmx_checksum').write_text('\n'.join(lines) + '\n')


if __name__ == '__main__':
    from all_maps import MAPS
    wanted = [int(a) for a in sys.argv[1:]] or MAPS
    for id in wanted:
        MAPS[id].write(id)
    write_sums()
    print('%d maps written' % len(wanted))
