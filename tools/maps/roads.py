"""Endless roads. Each consists of two maps: a long one, at whose end the hero runs on the spot, and a short one that
passes below the hero, lap after lap."""
from maps import *

LAP = 2880  # width of the ground, after which it repeats
START = 1500  # width of the area where the hero runs, as wide as the widest screen
BORN = 320  # the hero's position in this area; base_scene.ini contains it, too
FLOOR, DEPTH = 20, 130  # a wider strip than in other maps, because it has three lanes
LANES = dict(far=118, mid=74, near=30)
COIN, CHEST, OIL, CHARM, FENCE, CART, BOAR = range(42000921, 42000928)
BOX, LOAD, SLED = 42000928, 42000929, 42000087     # boxes and loads that fall off a sled; a sled that overtakes
THROWN_BACK = dict(bounceDist=60)

# Obstacles and finds for a third of a lap: (object, x, lane). At least one lane is always free.
PIECES = dict(
    free=[],  # for the start, because all objects of the first half lap would appear at once
    row=[(COIN, 80 + 75 * i, 'mid') for i in range(6)],
    rise=[(COIN, 80 + 75 * i, ('near', 'mid', 'far')[i // 2]) for i in range(6)],
    fall=[(COIN, 80 + 75 * i, ('far', 'mid', 'near')[i // 2]) for i in range(6)],
    fence=[(FENCE, 420, 'near')] + [(COIN, 240 + 75 * i, 'far') for i in range(5)],
    cart=[(CART, 480, 'far')] + [(COIN, 260 + 75 * i, 'near') for i in range(5)],
    gate=[(FENCE, 300, 'near'), (FENCE, 700, 'far'), (CHEST, 520, 'mid')],
    oil=[(OIL, 460, 'far'), (COIN, 240, 'mid'), (COIN, 320, 'mid')],
    oil_behind=[(FENCE, 380, 'near'), (OIL, 520, 'near')],
    charm=[(CHARM, 200, 'mid'), (FENCE, 560, 'near'), (FENCE, 620, 'mid'), (FENCE, 680, 'far'), (CHEST, 820, 'mid')],
    chest=[(CHEST, 420, 'near'), (CART, 700, 'near')],
    boxes=[(BOX, 200, 'far'), (BOX, 480, 'mid'), (BOX, 760, 'near')],
    load=[(LOAD, 260, 'near'), (BOX, 620, 'far'), (BOX, 700, 'mid')],
    spill=[(BOX, 160, 'mid'), (BOX, 240, 'near'), (LOAD, 660, 'far')],
)


class Road:
    """Each lap names three PIECES. Another word "boar" or "sled" lets one charge from behind."""

    def __init__(self, place, speed, *laps):
        self.place, self.speed, self.laps = place, speed, [lap.split() for lap in laps]

    def write(self, id):
        lap_map = id * 10 + 1
        screens = 7 * LAP // SCREEN
        road = endless(scenes.map_of(self.place, screens))
        save(id, road, self.groups(lap_map, screens * SCREEN - START))

        lap = scenes.map_of(self.place, LAP // SCREEN)
        without_backgrounds = re.sub(r'<objectgroup.*?</objectgroup>\n', '', lap, flags=re.S)
        save(lap_map, without_backgrounds,
            [group for number, lap in enumerate(self.laps, 1) for group in self.lap(number, lap)])

    def groups(self, lap_map, left):
        """The object groups of the long map, whose last area begins at `left`: pairs of a name and the objects."""
        def box(name, x, width):
            return thing(name, left + x, FLOOR, {}, width, DEPTH)
        laps = dict(loopType=1, loopCount=len(self.laps), loopSpeed=self.speed)
        return [('area', thing(lap_map, left, FLOOR, laps, START, DEPTH)),
            ('loopArea%d' % lap_map, box('mon', 0, START) + box('role', 220, 620)),
            ('loopStartPoint', thing(lap_map, left + BORN, 80))]

    def lap(self, number, words):
        """The object groups of a lap."""
        objects = ''
        for i, piece in enumerate(word for word in words if word in PIECES):
            for object, x, lane in PIECES[piece]:
                properties = THROWN_BACK if object in (FENCE, CART) else {}
                objects += thing(object, LAP // 3 * i + x, LANES[lane], properties)
        yield 'loopObjs%d' % number, objects

        for word, monster in (('boar', BOAR), ('sled', SLED)):
            if word in words:
                yield 'loopMons%d' % number, thing(monster, LAP / 2, LANES['mid'])


class Slope(Road):
    """A normal area (`before`) with a fight, then the given laps of a road, and then a fight against the monsters of
    `aboard`."""

    def __init__(self, place, speed, before, aboard, *laps):
        super().__init__(place, speed, *laps)
        self.before, self.aboard = before, aboard

    def groups(self, lap_map, left):
        (_, road), *others = super().groups(lap_map, left)
        road = road.replace('name="loopType" value="1"', 'name="loopType" value="0"')
        self.aboard.width = START
        start = left - self.before.width
        yield 'area', thing('area1', start, FLOOR, self.before.properties, self.before.width, DEPTH) + road
        said = set()
        first_fight = fighters(self.before, start, True, said)
        last_fight = fighters(self.aboard, left, False, said)
        yield 'monster', first_fight + last_fight
        yield from others


def save(id, text, groups):
    body = ''.join(tag('objectgroup', '\n' + inside, name=name) for name, inside in groups)
    (ROOT / ('res/map/%d.tmx' % id)).write_text(text.replace('</map>', body + '</map>'))


def endless(text):
    """Repeats the backgrounds, so that they can scroll endlessly. The sky alternates with its mirror image."""
    for number, (layer, times) in enumerate((('sky', 2), ('far', 3), ('mid', 4)), 1):
        width, top, height = scenes.LAYERS[layer]
        name = re.search(r'name="(\w+_%s)"' % layer, text)[1]
        pictures = ''
        for i in range(times):
            is_mirrored = layer == 'sky' and i % 2 == 1
            pictures += thing(name, width * i, HIGH - top - height, dict(flipX=1) if is_mirrored else {}, width, height)
        text = re.sub(r'(<objectgroup name="bg%d">\n).*?(</objectgroup>)' % number,
            lambda group: group[1] + pictures + group[2], text, flags=re.S)
    return text
