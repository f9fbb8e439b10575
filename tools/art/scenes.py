#!/usr/bin/python3
"""Paints the layers of places, from which maps are made, into res/map/: scenes.py [PLACE ...]

NAME_sky.png    1500 x 640   lamp, clouds, distant mountains
NAME_far.png    1840 x 500   mountains, and objects at their foot     } drawn 140 above the lower edge
NAME_mid.png    2320 x 500   objects behind the ground                }
NAME_near.png   2880 x 640   the ground, and objects on it            } tiles of 480 x 160
NAME_front.png  1440 x 160   dark silhouettes in front of fighters    }
Sky and far are stored with one pixel per unit, the others with two. All layers except the sky repeat. Fighters can walk
from 20 to 150 above the lower edge.

scenes.py --show [PLACE ...]        draws three screens of a place with fighters: out/PLACE.png
scenes.py --map PLACE [SCREENS]     prints a tile map with these layers, without areas and monsters

A place is an entry in PLACES: its time of day (HOURS in scenery.py), mountains, ground, and the positions of objects
(props.py).
"""
import sys
from dataclasses import dataclass
from film import Film
from fx import *
from deep import *
from snow import *
from sheet import ROOT, save_picture

LAYERS = dict(sky=(1500, 0, 640), far=(1840, 0, 500), mid=(2320, 0, 500), near=(2880, 0, 640), front=(1440, 480, 160))


@dataclass
class Place:
    """A place and its layers. `far`, `mid` and `near` list the objects of these layers: (x, object[, size[, lower
    by]]). `above` lists objects that hang from the upper edge. `back` is painted behind the ground, `over` over
    everything that stands on it; both are functions f(c, t, w)."""
    name: str
    hour: object                # a name in scenery.HOURS, or the tones themselves
    range: object
    ground: object
    lamp: tuple = (760, 200, 62)    # the bright disc in the sky: x, y, radius; always visible between x 540 and 960
    far: tuple = ()
    mid: tuple = ()
    near: tuple = ()
    above: tuple = ()
    front: object = None
    back: object = None
    over: object = None
    haze: float = .30           # strength of the mist over the feet of near objects
    clouds: int = 4
    seed: int = 3               # changes the shape of the mountains and clouds
    drifts: float = 0           # for a sky that scrolls endlessly: how strongly both ends are tinted in the edge's tone
    weather: str = ''
    smoke: tuple = ()           # chimneys of the middle layer, (x, y) from the upper edge
    cast: tuple = (1, 42000001, 42000101)   # hero, enemy and boss for --show
    dyes: object = ()           # colours that differ in this place, as in snow.py

    @property
    def tones(self):
        return HOURS[self.hour] if isinstance(self.hour, str) else self.hour

    def paint_sky(self, c, t, w):
        if self.drifts:
            t = t._replace(edge=mix(t.middle, t.edge, self.drifts), rim=mix(t.middle, t.edge, self.drifts))
        sky_of(c, t, w, self.lamp, self.range, self.clouds, self.seed)

    def paint_far(self, c, t, w):
        self.range(c, t, w, 470, .62, self.seed + 5)
        place(c, t._replace(near=mix(t.far, t.mist, .10), cut=mix(t.cut, t.far, .2)), self.far, 482, w)
        veil(c, t.mist, 330, 490, .72, w); band(c, 484, 46, t.mist, .95, w)

    def paint_mid(self, c, t, w):
        place(c, t._replace(near=mix(t.mid, t.mist, .16), cut=mix(t.cut, t.mid, .2)), self.mid, 484, w)
        veil(c, t.mist, 300, 490, .62, w); band(c, 486, 34, t.mist, .9, w)

    def paint_near(self, c, t, w):
        if self.back:
            self.back(c, t, w)
        self.ground(c, t, w)
        layer(c, lambda g: (place(g, t, self.near, 484, w), veil(g, t.mist, 250, 480, self.haze, w),
            place(g, t, self.above, 0, w)))
        if self.over:
            self.over(c, t, w)

    def paint_front(self, c, t, w):
        (self.front or grass())(c, t._replace(near=t.front), w)


def layer_of(name, which):
    """A layer of a place as a canvas."""
    w, top, h = LAYERS[which]
    k = Canvas(w, h, 2)
    k.c.translate(0, -top)
    with dyes(PLACES[name].dyes):
        getattr(PLACES[name], 'paint_' + which)(k.c, PLACES[name].tones, w)
    return k


painted = {}


def view(name, x=0, w=960, over=2, front=True):
    """A place as seen by a camera at x, without fighters."""
    k = Canvas(w, 640, over); c = k.c
    for which, (wide, top, h) in LAYERS.items():
        if (name, which) not in painted:
            painted[name, which] = layer_of(name, which)
        if which == 'front' and not front:
            continue
        move = x if which in ('near', 'front') else x * (wide - w) / (2880 - w)
        if which == 'sky':                      # the only layer that doesn't repeat
            move = max(0, min(wide - w, move))
        for i in range(int(move // wide), int((move + w) // wide) + 1):
            c.save(); c.translate(i * wide - move, top); c.scale(.5, .5)
            c.set_source_surface(painted[name, which].s); c.paint(); c.restore()
    return k


TILE_WIDTH, TILE_HEIGHT = 480, 160


def tag(kind, inside='', **values):
    head = ' '.join([kind] + ['%s="%s"' % pair for pair in values.items()])
    return '<%s>%s</%s>\n' % (head, inside, kind) if inside else '<%s/>\n' % head


def properties(**values):
    return tag('properties', ''.join(tag('property', name=name, value=value).strip()
        for name, value in values.items())).strip()


def map_of(name, screens=3):
    """A tile map of a place: the sky, far and middle layers as bg1 to bg3, which scroll at a speed that depends on
    their width; the ground and the front as tiles."""
    length = screens * 960
    columns, rows = length // TILE_WIDTH, 640 // TILE_HEIGHT
    backgrounds = ''.join(background(name, which, number, length)
        for number, which in enumerate(('sky', 'far', 'mid'), 1))

    tilesets = layers = ''
    first_id = 1
    for which, title in (('near', 'Ground'), ('front', 'Foreground1')):
        tileset, layer, count = tiles(name, which, title, first_id, columns, rows)
        tilesets += tileset
        layers += layer
        first_id += count

    return tag('map', '\n' + tilesets + backgrounds + particles(PLACES[name], length) + layers, version='1.10',
        orientation='orthogonal', width=columns, height=rows, tilewidth=TILE_WIDTH, tileheight=TILE_HEIGHT)


def background(name, which, number, length):
    """Repeats a layer until its end, which the camera sees at the end of the map."""
    width, top, height = LAYERS[which]
    end = width if which == 'sky' else max(1500, 960 + (width - 960) * (length - 960) // 1920)
    pictures = ''.join(tag('object', name='%s_%s' % (name, which), x=end - width * i, y=top, width=width, height=height)
        for i in range(math.ceil(end / width), 0, -1))
    return tag('objectgroup', '\n' + pictures, name='bg%d' % number)


def tiles(name, which, title, first_id, columns, rows):
    """A layer that is cut into tiles: the tileset, the layer of the map, and the number of tiles."""
    width, top, height = LAYERS[which]
    tileset_columns, empty_rows = width // TILE_WIDTH, top // TILE_HEIGHT
    count = tileset_columns * height // TILE_HEIGHT
    tileset = tag('tileset', tag('image', source='%s_%s.png' % (name, which), width=width, height=height).strip(),
        firstgid=first_id, name=which, tilewidth=TILE_WIDTH, tileheight=TILE_HEIGHT, columns=tileset_columns,
        tilecount=count)

    ids = []
    for row in range(rows):
        for column in range(columns):
            tile = (row - empty_rows) * tileset_columns + column % tileset_columns
            ids.append(str(first_id + tile if row >= empty_rows else 0))
    data = tag('data', ','.join(ids), encoding='csv').strip()
    return tileset, tag('layer', data, name=title, width=columns, height=rows), count


def particles(place, length):
    """The weather in front of the fighters, and the smoke of chimneys behind them."""
    objects = ''
    if place.weather:
        y = 640 - WEATHER[place.weather][1]
        objects += ''.join(tag('object', properties(layer='fg'), name=place.weather, x=x, y=y)
            for x in range(1440, length + 1440, 2880))
    objects += ''.join(tag('object', properties(layer='bg', id=3), name='smoke', x=x, y=y) for x, y in place.smoke)
    return tag('objectgroup', '\n' + objects, name='particles') if objects else ''


def show(name):
    """Draws the three screens of a place with fighters."""
    p = PLACES[name]
    k = Canvas(2904, 640, 1)
    hero, foe, boss = (Film(str(id)) for id in p.cast)
    for i, row in enumerate((((hero, 'run', .2, 360, 560, 1), (foe, 'fightIdle', 0, 640, 530, -1)),
            ((foe, 'run', .1, 300, 520, 1), (hero, 'hit1', .16, 520, 570, -1)),
        ((hero, 'fightIdle', 0, 330, 580, 1), (boss, 'fightIdle', 0, 640, 545, -1)))):
        v = view(name, i * 960, front=False)
        for f, move, time, x, y, way in sorted(row, key=lambda r: r[4]):
            ground_shadow(v.c, x, y, 46)
            v.c.save(); v.c.translate(x, y); v.c.scale(way, 1); f.draw(v.c, move if move in f.moves else 'run', time)
            v.c.restore()
        c = v.c
        if p.weather:
            fall(c, p.weather, i * 960)
        for n in range(3):
            c.save(); c.translate(n * 1440 - i * 960, 480); c.scale(.5, .5)
            c.set_source_surface(painted[name, 'front'].s); c.paint(); c.restore()
        k.c.set_source_surface(v.small(), i * 972, 0); k.c.paint()
    out = ROOT / 'tools/art/out'
    out.mkdir(exist_ok=True)
    k.s.write_to_png(str(out / (name + '.png')))


# ---------------------------------------------------------------- weather

def flake(c):
    fill(c, rosette(0, 0, 10, 6, .34, .1), '#FFFDF4'); fill(c, disc(0, 0, 3), '#FFFDF4')


def leaf(dye, edge):
    def f(c):
        g = spline([(-10, 5, 1), (-3, -5), (10, -6, 1), (4, 4)])
        stroke(c, g, edge, 1.6); fill(c, g, dye); stroke(c, spline([(-9, 4), (0, -1), (8, -5)], False), edge, 1)
    return f


def coin_of_paper(c):
    c.rotate(.5); c.scale(1, .72); c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD)
    stroke(c, disc(0, 0, 9), '#4B3564', 1.6); fill(c, both(disc(0, 0, 9), rect(-2.8, -2.8, 5.6, 5.6)), 'white')


def spark(c):
    halo(c, 0, 0, 11, 'lamp', .9); fill(c, disc(0, 0, 3.4), '#FFF6DC')


def drop(c):
    fill(c, taper([(2, -11), (-2, 11)], [.4, 1.9, .4]), '#FFF8E4')


def flurry(c):
    """A snowflake."""
    fill(c, taper([(12, -4), (-2, 1), (-12, 4)], [.3, 2.2, 1.2]), '#FFFDF4'); fill(c, disc(4, 7, 1.5), '#FFFDF4')


def scrap(c):
    """A piece of paper in the wind."""
    c.rotate(.4); g = rect(-7, -10, 14, 20)
    stroke(c, g, '#2E4C8C', 1.6); fill(c, g, '#FBFDFF'); fill(c, moved(shade(), 0, 8, 0, .24), '#2E4C8C')


def grain(c):
    fill(c, taper([(-11, 1), (0, -1), (11, 1)], [.2, 2.4, .2]), '#FFF6DC')


def puff(c):
    halo(c, 0, 0, 12, '#FFF8E8', .8, .3)


# By kind: picture, the height above the lower edge where particles start, and for three screens the other values as in
# src/engine/Particles.h.
WEATHER = dict(
    snow=(flake, 670, dict(rate=34, life=9, speed=78, speedSpread=22, angle=98, angleSpread=14, areaX=1700, size=11,
    endSize=8, endOpacity=200)),
    petals=(leaf('#F0907A', '#B5402C'), 670, dict(rate=5, life=11, speed=66, speedSpread=16, angle=118, angleSpread=16,
    areaX=1900, size=13, endSize=12, endOpacity=180)),
    leaves=(leaf('#9DB062', '#3E4A2C'), 670, dict(rate=6, life=10, speed=74, speedSpread=18, angle=116, angleSpread=18,
    areaX=1900, size=16, endSize=14, endOpacity=180)),
    money=(coin_of_paper, 670, dict(rate=6, life=14, speed=50, speedSpread=16, angle=112, angleSpread=26, areaX=1900,
    size=16, endSize=15, endOpacity=160)),
    embers=(spark, 120, dict(rate=26, life=6, lifeSpread=2, speed=60, speedSpread=30, angle=-78, angleSpread=24,
    areaX=1600, areaY=60, gravityX=8, gravityY=10, size=13, endSize=4, light=1, color='#FFC070', endColor='#E04A1E')),
    fireflies=(spark, 260, dict(rate=9, life=6, lifeSpread=2, speed=14, speedSpread=12, angle=0, angleSpread=180,
    areaX=1500, areaY=120, size=5, endSize=15, opacity=255, light=1, color='#FFF0A8', endColor='#A8E0A0')),
    spray=(spark, 190, dict(rate=16, life=5, lifeSpread=1, speed=26, speedSpread=12, angle=-90, angleSpread=40,
    areaX=1500, areaY=30, size=8, endSize=26, opacity=110, color='#FFFFFF')),
    rain=(drop, 680, dict(rate=300, life=.9, speed=760, speedSpread=60, angle=100, angleSpread=1, areaX=1700, size=26,
    opacity=150, endOpacity=110)),
    smoke=(puff, 0, dict(rate=2.2, life=7, lifeSpread=1, speed=24, speedSpread=5, angle=-82, angleSpread=7, areaX=3,
    gravityX=3, size=12, endSize=74, opacity=130, color='#A58A66', endColor='#E0CBA4')),
    gale=(flurry, 480, dict(rate=150, life=2.6, speed=620, speedSpread=120, angle=163, angleSpread=4, areaX=2300,
    areaY=260, size=30, endSize=22, opacity=230, endOpacity=170)),
    contracts=(scrap, 300, dict(rate=7, life=7, speed=250, speedSpread=70, angle=172, angleSpread=7, areaX=2400,
    areaY=190, gravityY=6, size=30, endSize=26)),
    breath=(flake, 520, dict(rate=14, life=12, speed=26, speedSpread=9, angle=95, angleSpread=24, areaX=1700, areaY=120,
    size=9, endSize=6, endOpacity=120)),
    dust=(grain, 300, dict(rate=22, life=5, lifeSpread=1, speed=230, speedSpread=60, angle=184, angleSpread=4,
    areaX=2000, areaY=190, size=22, endSize=30, opacity=150)),
)


def save_weather(name):
    draw, _, numbers = WEATHER[name]
    k = Canvas(24, 24, 4)
    k.c.translate(12, 12); draw(k.c)
    save_picture(k, 'res/particles/%s.png' % name)
    rows = dict(picture='particles/%s.png' % name, **numbers)
    (ROOT / ('res/particles/%s.plist' % name)).write_text('<plist version="1.0"><dict>\n%s</dict></plist>\n'
        % ''.join('\t<key>%s</key><string>%s</string>\n' % row for row in rows.items()))


def fall(c, name, x, seed=1):
    """Draws a moment of the weather, as seen by a camera at x."""
    draw, high, n = WEATHER[name]
    rnd = random.Random(seed)
    spread = lambda key: n.get(key, 0) + n.get(key + 'Spread', 0) * rnd.uniform(-1, 1)
    for _ in range(int(n['rate'] * n['life'])):
        life, speed, turn = spread('life'), spread('speed'), math.radians(spread('angle'))
        age = rnd.random() * life
        px = 1440 + n['areaX'] * rnd.uniform(-1, 1) + math.cos(turn) * speed * age + n.get('gravityX',
            0) * age * age / 2
        py = 640 - high + n.get('areaY', 0) * rnd.uniform(-1, 1) + math.sin(turn) * speed * age - n.get('gravityY',
            0) * age * age / 2
        q = age / life
        size = n['size'] + (n.get('endSize', n['size']) - n['size']) * q
        a = (n.get('opacity', 255) + (n.get('endOpacity', 0) - n.get('opacity', 255)) * q) / 255
        if -30 < px - x < 990:
            c.save(); c.translate(px - x, py); c.scale(size / 24, size / 24)
            c.push_group(); draw(c); c.pop_group_to_source(); c.paint_with_alpha(a); c.restore()


# ---------------------------------------------------------------- silhouettes in front of the fighters

def grass(n=150, high=34, things=()):
    """Dark grass, and objects in it: (x, object[, size])."""
    def f(c, t, w):
        def blades(c):
            rnd = random.Random(9)
            for i in range(n):
                x, l = rnd.uniform(0, w), rnd.uniform(.3, 1) * high * (1 if i % 9 else 1.7)
                d = rnd.uniform(-12, 12)
                fill(c, taper([(x, 646), (x + d * .3, 646 - l * .6), (x + d, 646 - l)], [4.4, 3, .3]), t.near)
        around(blades, w)(c); place(c, t, things, 642, w)
    return f


def only(*things):
    return lambda c, t, w: place(c, t, things, 642, w)


def chain(c, t, w):
    """Low posts with a chain, for the edge of a street."""
    for i in range(9):
        x = 80 + i * 160
        hide(c, notch(x - 6, 598, 12, 50, 3), 'ink', rim=.9)
        hide(c, disc(x, 596, 7), 'ink', rim=.9, cuts=lambda c, x=x: fill(c, disc(x, 596, 2), 'lamp'))
        for dx in (0, -w):
            g = spline([(x + 6 + dx, 608), (x + 80 + dx, 630), (x + 154 + dx, 608)], False)
            stroke(c, g, 'lamp', 3.4, .6); stroke(c, g, 'ink', 2.4)


def hand_rope(c, t, w):
    """The near rope of a bridge."""
    for i in range(6):
        x = i * 240
        g = spline([(x, 588), (x + 120, 612), (x + 240, 588)], False)
        stroke(c, g, t.cut, 5.4, .5); stroke(c, g, t.near, 4)
        fill(c, rect(x - 5, 576, 10, 70), t.near); fill(c, rect(x - 5 + (w if not i else 0), 576, 10, 70), t.near)
        for q in (60, 120, 180):
            stroke(c, poly([(x + q, 600 + (6 if q == 120 else 0)), (x + q, 642)], False), t.near, 1.8)


# ---------------------------------------------------------------- behind the ground and above it

def river(top=430, dye='jade_d'):
    """Water behind a deck."""
    def f(c, t, w):
        around(lambda c: (c.save(), c.translate(0, top), water(w, TOP - top + 4, dye, 4)(c, t), c.restore()), w)(c)
        band(c, top, 10, t.mist, .8, w)
    return f


def beams(bay=160, lamps=True):
    """The roof beams of a hall, with lanterns."""
    def f(c, t, w):
        fill(c, rect(0, 0, w, 26), t.near)
        stroke(c, meander(0, 7, round(w / 13.8), w / round(w / 13.8) / 1.15), t.cut, 1.3, .6)
        stroke(c, poly([(0, 26), (w, 26)], False), t.cut, 1.8, .8)
        n = w // bay
        for i in range(n):
            x = (i + .5) * w / n
            g = lambda c, x=x: (c.move_to(x - 70, 26), c.curve_to(x - 44, 62, x + 44, 62, x + 70, 26), c.close_path())
            stroke(c, g, t.cut, 1.6, .7); fill(c, g, mix(t.near, 'verm_d', .4))
            fill(c, cloud(x, 38, 16, 1, .2), t.cut, .8)
            if lamps:
                hung_lantern(c, x, 78 + i % 3 * 22, 15, 26 + i % 3 * 22)
    return f


# ---------------------------------------------------------------- the places

PLACES = {
    'town': Place('灯影城', 'day', peaks('steep', 3, 250, 130), paved(curls=11), (700, 210, 66), seed=4, haze=.10,
        weather='petals', smoke=((190, 268), (470, 352), (1210, 352), (1930, 352)), cast=(1, 44000001, 44000004), front=chain,
        far=[(200, rooftops(8, 460, 1), 1.2), (700, tower_far(7, 120)), (1120, rooftops(8, 460, 5), 1.2),
            (1560, city_wall(420, 66))],
        mid=[(120, shop('', 210, 100, 2, lamps=False)), (420, shop('', 230, 96, lamps=False)),
            (700, shop('', 190, 104, 2, lamps=False)), (1180, shop('', 230, 100, lamps=False)),
            (1420, shop('', 200, 108, 2, lamps=False)), (1880, shop('', 220, 100, lamps=False)),
            (2140, shop('', 200, 104, 2, lamps=False))],
        near=[(170, shop('清风茶楼', 270, 124, 2)), (346, banner('茶', 'verm', 172, 36)), (430, plum(1, 4), 1.2),
            (585, shop('铁匠铺', 190, 98, 1, 'umber', '#4A2E20')), (752, stall('fruit', 'jade')),
            (872, stall('noodles', 'verm'), 1.05), (1010, lamp_post(142, 2)), (1190, theatre, 1.12), (1392, well),
            (1480, lamp_post(142, 2)), (1640, gate('万家灯火', 260, 196, 'verm')), (1840, willow_tree(250, 3)),
            (2060, canal(430)), (2060, arched_bridge(400, 96)), (2290, willow_tree(220, 5), -1),
            (2330, stall('masks', 'indigo')), (2520, shop('留灯客栈', 270, 122, 2, 'verm_d', '#46424C')),
            (2700, stall('cloth', 'gold'), 1.05), (2800, plum(-1, 7), 1.1)]),
    # a ship's deck
    'ferry': Place('江心夜渡', 'river', peaks('steep', 2, 260, 150), planks, (790, 190, 92), seed=8, haze=.14, drifts=.55,
        weather='fireflies', cast=(4, 42001001, 42001204), back=river(), front=hand_rope,
        far=[(330, junk, 1.1), (800, tower_far(5, 74)), (1210, junk, -.8), (1330, junk, -.6),
            (1640, rooftops(5, 300, 3))],
        mid=[(230, reeds(26, 90, 210, 2)), (620, junk, 1.7), (1130, reeds(24, 100, 200, 5)),
            (1290, reeds(16, 70, 120, 6)), (1580, junk, -1.3), (2080, boat(), 1), (2240, reeds(20, 100, 170, 7))],
        near=[*((i * 320 + 160, gunwale(), 1, -4) for i in range(9)), (120, deckhouse()), (420, mast(280, 170)), (640, jars),
            (860, lamp_post(138)), (1010, coil), (1330, mast(320, 200)), (1530, jars), (1590, jars, -.8), (1800, lamp_post(138)),
            (1960, coil), (2230, mast(290, 176)), (2480, deckhouse(190, 80)), (2680, lamp_post(138), -1)]),
    'ridge': Place('黑风岭下', 'grove', peaks('steep', 2, 270, 140), earth, (700, 210, 72), seed=12, haze=.34,
        drifts=.9, weather='leaves', cast=(3, 42000001, 42001002), front=grass(170, 38),
        far=[(500, tower_far(4, 64)), (1300, bamboo(12, 220, 240, 3))],
        mid=[(150, bamboo(14, 330, 280, 2)), (640, bamboo(7, 280, 150, 3)), (1240, bamboo(16, 350, 330, 4)),
            (1720, bamboo(7, 300, 160, 5)), (2120, bamboo(11, 340, 240, 6))],
        near=[(60, bamboo(11, 470, 170, 1)), (130, ribbons(350, 44, 15, 10), 1, -256), (480, bamboo(5, 440, 60, 7)),
            (700, rock(30, 1)), (738, rock(18, 4)), (860, stone_lantern), (1050, bamboo(9, 480, 140, 8)),
            (1110, ribbons(340, 50, 17, -20, 4, lamps=4), 1, -236), (1450, bamboo(6, 450, 80, 9)), (1660, cart, 1.15),
            (1880, old_pine, 1.5), (2060, rock(38, 2)), (2230, bamboo(10, 480, 160, 10)),
            (2290, ribbons(370, 46, 16, 16, 6), 1, -246), (2660, bamboo(5, 440, 70, 11))],
        above=[(620, bough('bamboo', 230, 2)), (1900, bough('bamboo', 260, 4), -1)]),
    'camp': Place('山寨木栅', 'ember', peaks('jagged', 2, 270, 190), earth, (720, 240, 84), clouds=2, seed=5, haze=.24,
        weather='embers', cast=(1, 42001001, 42001102),
        front=grass(90, 28, [(300, spears(5, 74, 2)), (1000, spears(3, 60, 5))]),
        far=[(250, watchtower(200), .8), (760, smoke(300, 40, 150, 2)), (1250, watchtower(200, '', True), .8),
            (1560, smoke(280, 36, 120, 5))],
        mid=[*((i * 290 + 145, palisade(290, 96, i, 2 if i in (3, 6) else 0)) for i in range(8)), (560, tent(150, 130)),
            (1330, tent(160, 134, None, True)), (2040, watchtower(250, '', True))],
        near=[(110, watchtower(330, '匪')), (250, palisade(150, 92, 1)), (480, banner('黑', 'verm', 250, 50, True)),
            (700, brazier), (900, tent(240, 164)), (1050, weapon_rack), (1300, banner('风', 'verm', 260, 50, True)),
            (1340, spears(4, 100, 4)), (1560, tent(220, 150, None, True)), (1730, big_drum, 1.1),
            (1960, palisade(270, 92, 5, 3)), (2140, banner('寨', 'verm', 250, 50, True)),
            (2390, watchtower(320, '', True)), (2620, cart), (2760, palisade(130, 92, 6))]),
    'hall': Place('聚灯厅', 'hall', no_peaks, floor_of_hall, (760, 250, 20), clouds=0, haze=.10,
        cast=(5, 42000005, 42001102), over=beams(), front=only((200, jars, .9)),
        far=[(i * 230 + 115, screen_wall(230, 384)) for i in range(8)],
        mid=[(i * 290 + 30, pillar(388)) for i in range(8)],
        near=[(40, pillar()), (280, table(240), 1.1), (520, pillar()), (760, banner('义', 'verm', 270, 56)),
            (1000, pillar()), (1130, big_drum, 1.25), (1240, medallion(70), 1, -250), (1330, jars), (1480, pillar()),
            (1720, table(260), 1.1), (1960, pillar()), (2200, throne, 1.25), (2050, brazier, 1.1), (2350, brazier, 1.1),
            (2440, pillar()), (2670, weapon_rack, 1.1), (2780, jars)]),
    'graves': Place('荒村夜雾', 'ghost', peaks('steep', 2, 240, 150), earth, (800, 180, 92), seed=9, haze=.30,
        weather='money', cast=(6, 42000002, 42001103), front=grass(150, 36),
        far=[(300, hut(120, 1), 1.2), (740, tower_far(7, 104, None)), (1300, bare_tree(160, 3, False, False)),
            (1560, hut(130, 2), 1.2)],
        mid=[(180, bare_tree(230, 4, True)), (520, hut(190, 1, 'lamp')), (1060, grave(0, 1)), (1150, grave(2, 1), .8),
            (1290, bare_tree(250, 7)), (1720, hut(200, 2)), (2120, bare_tree(240, 9, True))],
        near=[(100, bare_tree(340, 2, True)), (250, grave(0, 2), 1.15), (360, grave(2, 3), .85),
            (440, spirit_flag(210)), (480, money(14, 340, 200, 2)), (700, ghost_fire(10, 2), 1, -90),
            (900, hut(230, 1, '#B8E0C0')), (1090, grave(1, 4), .9), (1180, spirit_flag(180)),
            (1480, bare_tree(370, 5, True)), (1600, grave(0, 5)), (1540, money(18, 400, 230, 4)),
            (1720, grave(2, 6), 1.2), (1860, ghost_fire(12, 3), 1, -120), (2090, broken_wall(230, 170, 2)),
            (2290, spirit_flag(220)), (2380, grave(1, 8), 1.35), (2440, money(14, 300, 220, 7)),
            (2500, grave(0, 1), .85), (2700, ghost_fire(9, 1), 1, -100)],
        above=[(860, bough('bare', 280, 2)), (2120, bough('bare', 260, 5), -1)]),
    'temple': Place('长明寺', 'snow', peaks('steep', 2, 290, 150, '#FFFBF0'), snowfield, (720, 200, 70), seed=6, haze=.18,
        drifts=.9, weather='snow', cast=(2, 42000002, 42001012), front=grass(30, 16, [(300, rock(30, 4))]),
        far=[(380, tower_far(7, 110)), (1000, rooftops(7, 400, 2), 1.2), (1500, old_pine, 1)],
        mid=[(180, old_pine, 1.6), (560, rooftops(6, 400, 4), 1.4), (1080, old_pine, -1.5),
            (1500, wall_with_moon_gate(420, 110, 'verm_d')), (2040, old_pine, 1.7)],
        near=[(60, old_pine, 1.9), (290, stone_lantern, 1.1), (500, gate('长明寺', 290, 220, 'verm')),
            (710, stone_lantern, 1.1), (960, wall_with_moon_gate(330, 128, 'verm')), (1200, bell, 1.25),
            (1400, stone_lantern, 1.1), (1530, lion, 1.1), (1790, temple('大雄宝殿', 400)), (2050, lion, -1.1),
            (2180, stone_lantern, 1.1), (2330, censer, 1.15), (2560, old_pine, -1.8), (2690, railing(220, 52, 3))],
        above=[(760, bough('pine', 260, 3))]),
    'pass': Place('关前古道', 'dusk', peaks('steep', 2, 300, 160), earth, (780, 220, 84), seed=7, haze=.26,
        weather='embers', cast=(1, 42001006, 42001012), front=grass(),
        far=[(460, long_wall(920, 1), 1.2), (1400, long_wall(900, 3), 1.2)],
        mid=[(240, old_pine, 1.5), (800, long_wall(700, 5), 1.3), (1480, old_pine, -1.6),
            (1950, long_wall(640, 2), 1.3)],
        near=[(80, old_pine, 2), (250, rock(44, 1)), (310, rock(24, 3)), (600, watchtower(330, '关')), (860, cart, 1.15),
            (1080, old_pine, -1.4), (1210, rock(30, 2)), (1400, banner('铁', 'indigo', 250, 50)),
            (1450, spears(4, 110, 3)), (1690, brazier, 1.2), (2100, fortress('黑风关')),
            (1770, banner('旗', 'indigo', 250, 50)), (2450, brazier, 1.2), (2620, old_pine, -1.7), (2740, rock(40, 5))],
        above=[(560, bough('pine', 250, 3), -1)]),
    'march': Place('出塞大道', HOURS['dusk']._replace(middle='#FFF0C4'), peaks('dune', 2, 230, 210), earth,
        (740, 210, 92), clouds=3, seed=31, haze=.26, weather='dust', cast=(5, 42000076, 42000085),
        front=grass(60, 26, [(340, spears(4, 74, 3)), (1060, rock(30, 2))]),
        far=[(430, long_wall(860, 2), 1.1), (1340, long_wall(880, 6), 1.1), (900, watchtower(190, '', True), .8)],
        mid=[(180, tent(170, 140)), (340, tent(130, 110)), (700, watchtower(240, '雁')), (900, banner('征', 'indigo', 210, 44)),
            (1240, tent(160, 130)), (1420, tent(190, 150)), (1590, banner('远', 'indigo', 210, 44)), (2000, old_pine, 1.4),
            (2190, tent(150, 124))],
        near=[(70, old_pine, 1.7), (230, banner('征', 'verm', 260, 52)), (430, tent(230, 160, 'indigo_d')), (600, brazier, 1.1),
            (830, cart, 1.15), (1040, weapon_rack), (1210, banner('远', 'verm', 260, 52)), (1440, gate('雁门', 260, 200)),
            (1680, brazier, 1.1), (1860, tent(240, 166, 'indigo_d')), (2060, big_drum, 1.1),
            (2210, banner('征', 'verm', 260, 52)), (2440, rock(42, 3)), (2490, rock(24, 5)), (2660, watchtower(320, '远', True))],
        above=[(520, bough('pine', 240, 4), -1)]),
    'bridge': Place('断魂桥', 'gorge', peaks('steep', 3, 300, 100), boards, (640, 170, 64), seed=10, haze=.10,
        weather='spray', cast=(3, 42001006, 42000004), front=hand_rope,
        far=[(300, waterfall(50, 280, 1)), (1060, waterfall(64, 330, 2)), (1580, waterfall(40, 260, 3))],
        mid=[(700, waterfall(150, 372, 4)), (1260, old_pine, 1.5, 20), (1800, waterfall(100, 350, 6)),
            (2200, old_pine, -1.4, 20)],
        near=[*((i * 240, bridge_post) for i in range(12)),
            *((i * 240, ribbons(240, 30, 5, 0, i, ('verm', 'white', 'gold'), 3 if i % 3 == 1 else 0), 1, -58)
            for i in range(12))],
        above=[(30, bough('pine', 300, 3)), (1560, bough('pine', 280, 5)), (2500, bough('pine', 280, 2), -1)]),
    'roofs': Place('关楼之巅', 'moon', peaks('steep', 2, 180, 170), tiled, (800, 220, 150), clouds=5, seed=11, haze=.26,
        weather='rain', cast=(4, 42001012, 42000101), front=only((360, ridge_beast, .9)),
        far=[(250, rooftops(8, 460, 1), 1.3), (760, tower_far(8, 130)), (1230, rooftops(9, 520, 4), 1.3),
            (1650, tower_far(5, 90))],
        mid=[(330, rooftops(7, 500, 7), 1.5), (950, city_wall(420, 60), 1.2), (1500, rooftops(8, 560, 2), 1.5),
            (2080, city_wall(360, 60), 1.2)],
        near=[(250, great_roof(400, 110)), (600, banner('关', 'indigo', 230, 46)), (960, great_roof(330, 90)),
            (1240, lamp_post(142, 2)), (1620, great_roof(460, 126)), (1990, banner('黑', 'verm', 240, 48, True)),
            (2330, great_roof(380, 104)), (2660, lamp_post(142, 2))]),
    'desert': Place('远征·大漠', 'sand', peaks('dune', 2, 170, 300), sand, (700, 200, 96), clouds=1, seed=14, haze=.36,
        weather='dust', cast=(5, 42001001, 42002002), front=grass(24, 22, [(360, rock(34, 6))]),
        far=[(420, caravan(5), 1, -60), (1000, stupa(150)), (1420, broken_wall(200, 130, 3)), (1560, stupa(110, True))],
        mid=[(260, stupa(230)), (400, stupa(130, True)), (980, broken_wall(270, 170, 5)), (1600, gate_tower(230)),
            (1810, column(140, True)), (2140, ribs, 1.2)],
        near=[(110, gate_tower(270)), (250, column(120, True, 2)), (540, broken_wall(260, 190, 3)), (880, ribs, 1.25),
            (1130, rock(34, 3)), (1440, buried_head, 1.4), (1760, gate_tower(270)), (1900, column(130, True, 5)),
            (2090, banner('沙', 'gold', 220, 44, True)), (2350, stupa(260)), (2500, stupa(150, True)),
            (2700, rock(44, 4)), (2755, rock(24, 1))]),
    'cloister': Place('古寺回廊', 'ghost', peaks('steep', 2, 220, 150), floor_of_hall, (780, 190, 92), seed=18, haze=.14,
        weather='fireflies', cast=(2, 42000002, 42001012), over=beams(240, False), front=only((260, dead_lantern, .7)),
        far=[(420, tower_far(7, 110, None)), (1100, rooftops(7, 420, 3, False), 1.3),
            (1560, bare_tree(190, 3, False, False), 1.2)],
        mid=[(290, wall_with_moon_gate(520, 130)), (870, bare_tree(270, 4)), (1300, wall_with_moon_gate(520, 130)),
            (1860, bare_tree(250, 8)), (2160, wall_with_moon_gate(320, 130))],
        near=[*((i * 480 + 240, railing(480, 44, 7)) for i in range(6)),
            *((i * 480, pillar(478, 'verm_d')) for i in range(6)), (240, bell, 1.2), (720, ghost_fire(12, 2), 1, -120),
            (1200, dead_lantern, 1.1), (1680, censer, 1.2), (2160, dead_lantern, 1.1),
            (2480, ghost_fire(12, 3), 1, -110), (2640, bell, 1.2)]),
    'pagoda': Place('无灯佛塔', HOURS['moon']._replace(floor='#D6C2AE'), peaks('steep', 2, 200, 150), paved(curls=9),
        (700, 210, 120), seed=19, haze=.20, weather='money', cast=(4, 42000003, 42001103), front=grass(50, 20),
        far=[(300, rooftops(7, 420, 3, False), 1.2), (900, bare_tree(200, 6, False, False)),
            (1450, rooftops(7, 420, 6, False), 1.2)],
        mid=[(200, bare_tree(260, 2, True)), (800, stupa(230)), (960, stupa(170)), (1420, bare_tree(280, 5, True)),
            (1760, stupa(240)), (2160, bare_tree(240, 9, True))],
        near=[(100, stupa(290)), (270, stupa(180)), (420, dead_lantern, 1.1), (640, bare_tree(320, 3, True)),
            (880, lion, 1.2), (1010, ghost_fire(12, 2), 1, -120), (1300, stupa(300)), (1560, spirit_flag(210)),
            (1820, lion, 1.2), (2080, great_pagoda), (2340, lion, -1.2), (2500, dead_lantern, 1.1),
            (2680, spirit_flag(200))],
        above=[(560, bough('bare', 270, 3)), (1640, bough('bare', 260, 6), -1)]),
    'gate': Place('黑风关', HOURS['ember']._replace(edge='#D9743A', rim='#2A0E14'), peaks('jagged', 2, 240, 190),
        paved(soft=True), (740, 230, 120), clouds=3, seed=20, haze=.26, weather='embers', cast=(5, 42001006, 42000101),
        front=grass(30, 20, [(320, spears(5, 74, 2)), (1020, spears(3, 60, 5))]),
        far=[(460, long_wall(920, 2), 1.2), (1400, long_wall(900, 5), 1.2)],
        mid=[(i * 580 + 290, city_wall(580, 110, 1)) for i in range(4)],
        near=[(300, banner('黑', 'indigo', 270, 54)), (420, weapon_rack, 1.1), (610, brazier, 1.25),
            (900, banner('风', 'indigo', 270, 54)), (1000, spears(5, 120, 3)), (1440, fortress('黑风关', 600, 200), 1.1),
            (1070, brazier, 1.25), (1820, brazier, 1.25), (1930, spears(5, 120, 6)),
            (2020, banner('关', 'indigo', 270, 54)), (2300, big_drum, 1.5), (2480, banner('铁', 'indigo', 270, 54)),
            (2660, weapon_rack, 1.1), (90, big_drum, 1.5)]),
    'arena': Place('论剑台', 'day', peaks('steep', 2, 260, 150), paved(curls=5), (720, 200, 92), seed=15, haze=.10,
        weather='petals', cast=(2, 5, 3), front=chain,
        far=[(340, tower_far(6, 100)), (1100, tower_far(8, 120)), (1560, rooftops(6, 340, 2), 1.3)],
        mid=[*((i * 464 + 232, crowd(13, i), 1.3, -34) for i in range(5)), (440, banner('剑', 'verm', 300, 56)),
            (1400, banner('刀', 'indigo', 300, 56)), (2060, banner('枪', 'jade', 300, 56))],
        near=[*((i * 360 + 180, railing(360, 42, 6)) for i in range(8)), (200, big_drum, 1.6), (480, lion, 1.2),
            (1060, banner('武', 'verm', 290, 58)), (1440, gate('论剑台', 340, 244, 'verm')),
            (1820, banner('武', 'verm', 290, 58)), (2400, lion, -1.2), (2660, big_drum, -1.6)]),
    # long enough for a joust: a gate at each end, and one in the middle
    'lists': Place('擂台大道', 'dusk', peaks('steep', 2, 200, 150), paved(curls=7), (720, 210, 130), clouds=3, seed=31,
        haze=.12, weather='petals', cast=(1, 4, 3), front=only((330, crowd(8, 3), 1.1, 66), (1060, crowd(6, 7), 1.1, 66)),
        far=[(300, city_wall(600, 110, 1), 1.1), (900, tower_far(7, 130)), (1480, city_wall(640, 110, 1), 1.1)],
        mid=[*((i * 464 + 232, crowd(13, i + 5), 1.3, -70) for i in range(5)),
            *((i * 464 + 232, crowd(14, i), 1.25, -18) for i in range(5)),
            *((i * 580 + 100, lamp_post(250, 2), 1.1) for i in range(4))],
        near=[*((i * 480 + 96, ribbons(480, 52, 15, 0, i, lamps=3), 1, -300) for i in range(6)),
            *((i * 480 + 336, banner('攻守进退胜败'[i], ('verm', 'indigo')[i % 2], 330, 62)) for i in range(6)),
            (96, gate('西辕', 250, 230, 'verm')), (576, big_drum, 1.5), (700, weapon_rack, 1.1),
            (1056, gate('东辕', 250, 230, 'verm')), (1460, weapon_rack, 1.1), (1600, big_drum, 1.5),
            (2016, gate('一决高下', 340, 250, 'verm')), (2496, brazier, 1.3)]),
    'lake': Place('湖心擂台', 'moon', peaks('steep', 2, 210, 170), planks, (720, 190, 104), seed=31, haze=.12,
        weather='fireflies', cast=(1, 4, 3), back=river(424, 'indigo'), front=grass(50, 22, [(300, reeds(12, 90, 90, 6))]),
        far=[(260, rooftops(7, 420, 2), 1.1), (900, tower_far(7, 110)), (1420, rooftops(8, 460, 5), 1.1)],
        mid=[(230, junk, 1.5), (640, willow_tree(250, 3), 1), (1010, junk, -1.9), (1450, junk, 1.4), (1800, willow_tree(230, 6), -1),
            (2100, junk, -1.6)],
        near=[*((i * 360 + 180, railing(360, 40, 6)) for i in range(8)), (60, willow_tree(300, 4), 1, 4), (330, lamp_post(230, 2)),
            (330, ribbons(420, 60, 13, 0, 1, lamps=3), 1, -226), (760, lamp_post(230, 2)), (1010, banner('争', 'verm', 290, 58)),
            (1440, gate('湖心擂台', 320, 230, 'indigo')), (1870, banner('霸', 'verm', 290, 58)), (2110, lamp_post(230, 2)),
            (2110, ribbons(420, 60, 13, 0, 2, lamps=3), 1, -226), (2540, lamp_post(230, 2)), (2760, willow_tree(280, 7), -1, 4)]),
    'summit': Place('战神台', 'dusk', peaks('jagged', 2, 240, 180), paved(curls=9), (720, 220, 120), clouds=5, seed=33, haze=.12,
        weather='embers', cast=(3, 5, 2), front=chain,
        far=[(360, long_wall(820, 2), 1), (1260, long_wall(820, 5), 1), (920, tower_far(9, 150))],
        mid=[*((i * 464 + 232, crowd(13, i + 5), 1.3, -34) for i in range(5)), (440, banner('战', 'verm', 320, 60)),
            (1180, banner('神', 'gold', 320, 60)), (1900, banner('战', 'verm', 320, 60))],
        near=[*((i * 360 + 180, railing(360, 46, 6)) for i in range(8)), (150, big_drum, 1.7), (430, brazier, 1.3), (640, lion, 1.3),
            (940, spears(7, 150, 2)), (1440, great_pagoda, 1.1), (1190, brazier, 1.3), (1690, brazier, 1.3), (1940, spears(7, 150, 5)),
            (2240, lion, -1.3), (2450, brazier, 1.3), (2730, big_drum, -1.7)]),
    'cave': Place('金蟾洞', 'cave', no_peaks, earth, (730, 210, 84), clouds=0, haze=.22, weather='fireflies',
        cast=(6, 42010706, 42010706), front=only((260, rock(44, 2)), (1050, rock(34, 5))),
        far=[*((i * 307 + 60, rock_pillar(70, 484, i + 1)) for i in range(6)), (920, vault(1840, 150, 5), 1, -482),
            (300, hoard(240, 60, 5)), (1300, hoard(260, 70, 6))],
        mid=[*((i * 580 + 100, rock_pillar(90, 486, i + 8)) for i in range(4)), (1160, vault(2320, 110, 4), 1, -484),
            (420, hoard(260, 70, 2)), (1500, hoard(300, 80, 3)), (860, rock(70, 3), 1.2)],
        near=[(60, rock_pillar(130, 486, 2)), (250, brazier, 1.1), (520, hoard(220, 72, 1)), (830, stone_lantern, 1.1),
            (1060, rock(60, 3)), (1250, brazier, 1.1), (1440, hoard(380, 120, 4)), (1640, brazier, 1.1),
            (1960, rock_pillar(120, 486, 5)), (2200, hoard(200, 60, 6)), (2440, stone_lantern, 1.1),
            (2640, rock(60, 7))],
        above=[(1440, vault(2880, 84, 9))]),
    'abyss': Place('深渊·倒悬城', 'void', peaks('steep', 2, 200, 160), paved(curls=7), (740, 300, 110), clouds=3, seed=16,
        haze=.16, weather='embers', cast=(1, 42021000, 42000101), front=only((500, column(90, True, 2), .8)),
        far=[(300, hung(tower_far(8, 120)), 1, -482), (760, hung(rooftops(9, 520, 2)), 1.4, -482),
            (1240, hung(tower_far(7, 100)), 1, -482), (1560, hung(rooftops(8, 460, 4)), 1.4, -482),
            (900, tower_far(5, 80)), (500, rooftops(7, 420, 3)), (1400, rooftops(7, 420, 5))],
        mid=[(260, hung(tower_far(5, 150)), 1, -484), (1000, hung(tower_far(7, 130)), 1, -484),
            (1500, hung(tower_far(4, 170)), 1, -484), (2100, hung(tower_far(6, 110)), 1, -484),
            (700, rooftops(6, 400, 7)), (1800, rooftops(6, 400, 8))],
        near=[(120, broken_wall(240, 170, 2)), (420, stone_lantern, 1.1), (660, ghost_fire(12, 2), 1, -110),
            (920, gate_tower(280)), (1060, column(150, True, 3)), (1400, stupa(240, True)),
            (1700, ghost_fire(12, 3), 1, -130), (1900, gate_tower(280)), (2060, column(150, True, 2)),
            (2380, broken_wall(260, 180, 6)), (2640, stone_lantern, 1.1)],
        above=[(160, hung(shop('', 240, 96, lamps=False))), (700, hung(great_roof(330, 84))),
            (1260, hung(shop('', 250, 100, lamps=False))), (1800, hung(great_roof(370, 90))),
            (2420, hung(shop('', 240, 96, lamps=False)))]),
    'market': Place('百鬼夜市', HOURS['ghost']._replace(floor='#E6C8A2', dark='#4E2E38'), peaks('steep', 2, 180, 150),
        paved(), (740, 180, 100), seed=13, haze=.14, weather='fireflies', cast=(2, 42001013, 42001103), front=chain,
        far=[(300, rooftops(8, 460, 2), 1.3), (860, tower_far(8, 120)), (1400, rooftops(8, 480, 6), 1.3)],
        mid=[(120, shop('', 210, 100, 2)), (420, hut(190, 1, 'lamp')), (700, shop('', 220, 100)),
            (1180, shop('', 230, 100, 2)), (1480, hut(180, 2, 'lamp')), (1880, shop('', 220, 100)),
            (2140, shop('', 200, 104, 2))],
        near=[(70, stall('masks', 'plum'), 1.1), (205, stall('lamps', 'verm'), 1.1), (330, lamp_post(240, 2)),
            (330, ribbons(400, 60, 13, 0, 1, lamps=2), 1, -236), (560, ghost_fire(10, 2), 1, -130),
            (730, bare_tree(340, 6, True)), (900, stall('noodles', 'indigo'), 1.1), (1035, stall('cloth', 'plum'), 1.1),
            (1180, lamp_post(240, 2)), (1180, ribbons(420, 64, 13, 0, 2, lamps=2), 1, -236),
            (1480, gate('百鬼夜市', 300, 224, 'plum')), (1760, ghost_fire(12, 3), 1, -120),
            (1900, stall('masks', 'verm'), 1.1), (2020, jars), (2170, hut(220, 2, 'lamp')), (2340, lamp_post(240, 2)),
            (2340, ribbons(400, 60, 13, 0, 3, lamps=2), 1, -236), (2540, stall('lamps', 'jade'), 1.1),
            (2660, big_drum, 1.2), (2740, lamp_post(240, 2))]),
    # a sunken ship
    'wreck': Place('龙骨沉船', HOURS['river']._replace(middle='#E6F2CE', edge='#7FA898', rim='#0C2A32', near='#10282C', mist='#8FC4B0'),
        no_peaks, sand, (720, 90, 70), clouds=0, seed=41, haze=.20, weather='fireflies', cast=(1, 42001204, 42002002), over=shafts,
        front=only((260, kelp(6, 120, 90, 3)), (900, rock(30, 4)), (1180, kelp(5, 100, 70, 6))),
        far=[(360, junk, 1.5), (900, ribs, 1.7), (1480, rock(70, 3), 1.6), (700, shoal(9, 3), 1, -260), (1240, shoal(7, 5), 1, -190)],
        mid=[(200, ribs, 2.1), (640, kelp(8, 260, 110, 2)), (1120, ribs, -2.2), (1560, kelp(7, 240, 90, 5)), (1960, junk, 1.6),
            (880, shoal(8, 8), 1.2, -250), (1760, shoal(9, 4), 1.2, -300)],
        near=[(90, kelp(7, 300, 90, 4)), (330, anchor, 1.15), (560, hoard(190, 52, 3)), (700, jars, 1.1), (900, ribs, 1.5),
            (1130, kelp(6, 260, 80, 7)), (1440, dragon_prow), (1860, hoard(260, 74, 5)), (2060, kelp(8, 320, 100, 9)), (2300, ribs, -1.5),
            (2520, anchor, -1), (2700, jars, 1.2), (1160, shoal(7, 6), 1, -330), (2200, shoal(8, 2), 1, -300)],
        above=[(i * 960 + 480, waves(960, 58, i + 2)) for i in range(3)]),
    # a tomb with clay soldiers
    'crypt': Place('无光地宫', HOURS['cave']._replace(middle='#D8E2C4', edge='#5E7A72', rim='#0A1214', far='#40605E', mid='#2E4A4A', near='#14201F',
        mist='#7FB0A0', cut='#C8E0C4',
        floor='#B4C0A4', dark='#1E2A26'), no_peaks, floor_of_hall, (740, 250, 40), clouds=0, seed=43, haze=.16, weather='fireflies',
        cast=(2, 42001103, 42002003), over=beams(240, False), front=only((260, dead_lantern, .7), (1010, column(70, True, 2), .8)),
        far=[*((i * 92 + 46, clay_guard(i + 1), .72, -26) for i in range(20)), *((i * 460 + 230, rock_pillar(80, 484, i + 1)) for i in range(4)),
            (920, vault(1840, 150, 5), 1, -482)],
        mid=[*((i * 116 + 58, clay_guard(i), .95) for i in range(20)), *((i * 580 + 290, pillar(388, 'jade_d')) for i in range(4))],
        near=[*((i * 480, pillar(478, 'jade_d')) for i in range(6)), (170, clay_guard(1), 1.35), (320, clay_guard(0), 1.35),
            (720, coffin(), 1.15), (1130, ghost_fire(12, 2), 1, -120), (1200, clay_guard(1), 1.35), (1680, sealed_gate()),
            (2060, clay_guard(0), 1.35), (2200, coffin(True), 1.15), (2330, ghost_fire(12, 3), 1, -110), (2620, dead_lantern, 1.2),
            (2760, clay_guard(1), 1.35)]),
    # the north, where the snow is the source of light
    'sweep': Place('扫雪道', 'firstlight', peaks('steep', 2, 230, 150, '#FFFFFC'), swept(), (760, 400, 130), clouds=3,
        seed=21, haze=.06, dyes=COLD, back=snow_wall(), cast=(1, 42000072, 42000081),
        front=only((300, stone(34, 3)), (352, stone(20, 5)), (1010, stone(40, 6))),
        far=[(420, old_pine, .9), (1180, tower_far(5, 74, None)), (1560, old_pine, -.8)],
        mid=[(260, old_pine, 2.1), (900, hut(190, 1), 1.5), (1420, old_pine, -2.2), (2000, watchtower(330))],
        near=[(170, sled(4), 1.05), (400, board(['用完','放回'], 84, 27, 96)), (458, broom(176, 15)), (760, lamp_pole),
            (1090, heap_with_shovel), (1350, lamp_pole), (1560, sled(5), -1.05), (1800, broom(168, -12)),
            (1960, lamp_pole), (2250, heap_with_shovel, -1), (2520, milestone('四十里')), (2700, sled(3, -4), 1)]),
    'bazaar': Place('卖影集', 'noon', peaks('steep', 2, 190, 170, '#FFFFFC'), swept(False, False), (740, 420, 150),
        clouds=5, seed=22, haze=.10, dyes=COLD, weather='', cast=(3, 42000074, 42000082),
        front=only((260, jars), (960, stone(30, 2))),
        far=[(300, rooftops(7, 420, 2, False), 1.3), (1000, rooftops(8, 480, 5, False), 1.3),
            (1600, tower_far(6, 90, None))],
        mid=[(60, quilt_line(380, 4, 22, 0, 2, 110), 1, -190), (60, lamp_pole, 1.3), (450, lamp_pole, 1.3),
            (620, counter('soup'), 1.1), (900, quilt_line(420, 4, 22, 10, 5, 110), 1, -200), (900, lamp_pole, 1.3),
            (1330, lamp_pole, 1.3), (1520, counter('quilts'), 1.1), (1760, quilt_line(400, 4, 20, 0, 9, 110), 1, -200),
            (1760, lamp_pole, 1.3), (2170, lamp_pole, 1.3)],
        near=[(130, counter('quilts'), 1.15), (330, counter('shadows'), 1.15), (330, steam(300, 22, 60, 3), 1, -30),
            (590, price_board, 1.2), (800, counter('soup'), 1.15), (1010, high_pole),
            (1010, quilt_line(470, 4, 30, 0, 3, 150), 1, -286), (1480, high_pole), (1640, counter('shadows'), 1.15),
            (1840, counter('soup'), -1.15), (2060, gate('卖影集', 270, 210)), (2320, high_pole),
            (2320, quilt_line(420, 4, 26, 0, 6, 150), 1, -286), (2740, high_pole)]),
    'slope': Place('雪橇坡', 'latesun', slopes, downhill, (860, 330, 90), clouds=2, seed=23, haze=.16, dyes=COLD, drifts=.9,
        weather='contracts', cast=(5, 42000075, 42000106),
        front=only((200, stone(44, 4)), (262, stone(24, 6)), (1000, stone(36, 7))),
        far=[(500, leaning(old_pine, 12), .7, -60), (1300, leaning(old_pine, 12), .8, -30)],
        mid=[(300, leaning(old_pine, 13), 1.3), (860, leaning(hut(150, 2), 10), 1.1, 10),
            (1500, leaning(old_pine, 13), 1.5), (1980, leaning(old_pine, 11), 1.2)],
        near=[(110, leaning(old_pine, 14), 1.9), (440, slips(30, 170), 1.1), (720, sled(4, 9), 1.1),
            (1120, leaning(old_pine, 12), 1.6), (1420, leaning(rock(46, 2), 10)), (1640, slips(34, 190, 5), 1.1),
            (1960, leaning(old_pine, 14), 2), (2300, sled(5, 10), 1.1), (2560, leaning(rock(38, 4), 12)),
            (2700, slips(24, 150, 7), 1.1)]),
    'vigil': Place('灯台脚下', 'nightfall', peaks('steep', 2, 180, 160, '#F4F2FC'), written, (900, 410, 90), clouds=4,
        seed=24, haze=.10, dyes=COLD, weather='snow', cast=(2, 42000071, 42000083),
        front=grass(70, 30, [(300, stone(32, 3))]),
        far=[(920, beacon(430, 130))],
        mid=[(420, queue(14, 2, False, 46), 1), (1160, queue(13, 5, False, 46), 1),
            (1860, queue(12, 8, False, 46), 1)],
        near=[(60, old_pine, 1.9), (300, board(['排队'], 96, 30, 104)), (560, queue(6, 3, True, 50), 1.25),
            (980, bare_tree(330, 4, True)), (1250, drift(260, 56, 2)), (1440, stand_legs),
            (1700, queue(5, 6, False, 50), 1.25), (2030, stone_lantern_dead, 1.1), (2280, bare_tree(300, 7, True)),
            (2560, drift(230, 50, 7)), (2740, queue(3, 9, False, 50), 1.25)]),
    'bunks': Place('暖棚', 'midnight', no_peaks, floor_of_mats, (760, 380, 20), clouds=0, seed=25, haze=.06, dyes=COLD,
        weather='', cast=(6, 42000079, 42000084), over=low_roof(),
        front=only((250, shoes(7, 2), 1.7), (960, shoes(8, 5), 1.7)),
        far=[(i * 230 + 115, wall_of_boards(230, 384, i % 2 == 0)) for i in range(8)],
        mid=[(140, coats(300, 6, 3), 1, -300), (620, bunks(440, 3, 2)), (980, coats(300, 6, 5), 1, -300),
            (1500, bunks(440, 5, 2)), (1860, coats(300, 6, 7), 1, -300)],
        near=[(190, door, 1.15), (200, shoes(13, 1), 1.3, 8), (560, bunks(310, 7, 2), 1.15), (900, stove(), 1.15),
            (1010, coats(330, 6, 2), 1.1, -330), (1190, board(['轻声'], 92, 28, 96), 1.1),
            (1500, bunks(460, 8, 2), 1.15), (1980, stove(), 1.15), (2180, shoes(11, 4), 1.3, 8), (2180, door, 1.15),
            (2580, bunks(460, 9, 2), 1.15)]),
    'beacon': Place('风雪灯台', 'blizzard', peaks('steep', 3, 130, 120, '#F4F8FE'), trodden((1440,)), (740, 430, 100),
        clouds=6, seed=26, haze=.20, dyes=COLD, weather='gale', cast=(1, 42000072, 42000107),
        front=only((340, stone(38, 3)), (1060, stone(30, 6))),
        far=[(380, rooftops(7, 420, 3, False), 1.1), (1300, rooftops(7, 420, 6, False), 1.1)],
        mid=[(300, drift(420, 70, 3)), (1100, drift(520, 80, 5)), (1900, drift(420, 70, 7))],
        near=[*((i * 360 + 180, railing(360, 52, 5)) for i in range(8)), (420, banner('守', 'indigo', 290, 58, True)),
            (1000, banner('灯', 'indigo', 290, 58, True)), (1440, great_bowl),
            (1880, banner('守', 'indigo', 290, 58, True)), (2460, banner('灯', 'indigo', 290, 58, True)),
            (720, brazier_dead, 1.3), (2160, brazier_dead, 1.3)]),
    'geese': Place('雁门外', 'whiteout', peaks('steep', 2, 150, 170), snowfield, (720, 380, 170), clouds=2, seed=27,
        haze=.08, dyes=COLD, weather='snow', cast=(3, 42000076, 42000085), front=grass(40, 24, [(360, stone(30, 2))]),
        far=[(500, flying_geese(9, .9), 1, -260), (1300, flying_geese(7, .7), 1, -220),
            (460, long_wall(920, 1, False), 1.2), (1400, long_wall(900, 3, False), 1.2)],
        mid=[(400, geese(8, 56, 2), .9), (1200, geese(10, 56, 4), .9), (2000, geese(7, 56, 6), .9)],
        near=[(200, geese(5, 64, 1), 1.1), (560, toll, 1.25), (900, banner('雁', 'indigo', 270, 54)),
            (1440, fortress('雁门', 620, 210), 1.1), (1040, geese(4, 64, 8), 1.1),
            (1980, banner('门', 'indigo', 270, 54)), (2260, geese(6, 64, 3), 1.1), (2620, milestone('雁门'))]),
    'street': Place('雁门长街', 'blue', peaks('steep', 2, 160, 160, '#EEF4FD'), swept(False, True), (740, 420, 90),
        clouds=3, seed=28, haze=.06, dyes=COLD, weather='snow', cast=(5, 42000077, 42000086), front=chain,
        far=[(300, rooftops(8, 460, 2, False), 1.4), (900, tower_far(7, 110, None)),
            (1450, rooftops(8, 460, 5, False), 1.4)],
        mid=[(i * 387 + 190, open_house('', 250, 100, 1 + i % 2, i), 1.2) for i in range(6)],
        near=[(210, open_house('豆腐', 250, 112, 2, 1), 1.42), (400, high_pole), (400, ribbons_cold, 1, -286),
            (650, open_house('里正', 250, 108, 1, 2), 1.42), (1060, open_house('鞋垫', 250, 112, 2, 3), 1.42),
            (1460, open_house('汤', 230, 108, 1, 4), 1.42), (1660, high_pole), (1660, ribbons_cold, 1, -286),
            (1880, open_house('包子', 260, 114, 2, 5), 1.42), (2290, open_house('茶', 230, 108, 1, 6), 1.42),
            (2670, open_house('棉布', 240, 112, 2, 7), 1.42)]),
    'quilts': Place('被坊', HOURS['midnight']._replace(edge='#A4B2D8', rim='#2A3468'), no_peaks, floor_of_mats,
        (760, 300, 20), clouds=0, seed=29, haze=.05, dyes=COLD, weather='breath', cast=(4, 42000078, 42000104),
        over=beams(240, False), front=only((240, fluff(260, 2)), (960, fluff(300, 4))),
        far=[(i * 230 + 115, wall_of_boards(230, 384, i % 3 == 1)) for i in range(8)],
        mid=[(i * 232 + 110, quilt_pile(180, (300, 384, 250, 340)[i % 4], i + 20, 18)) for i in range(10)],
        near=[(90, quilt_pile(200, 470, 1)), (300, quilt_pile(180, 300, 2)), (560, cotton_bow(230), 1, -440),
            (560, fluff(240, 3)), (800, stove('shirts'), 1.25), (1020, quilt_pile(190, 390, 4)),
            (1230, quilt_pile(210, 476, 5)), (1560, loom), (1560, fluff(260, 6)), (1860, quilt_pile(180, 240, 7)),
            (2060, quilt_pile(210, 470, 8)), (2300, cotton_bow(230), 1, -440), (2300, fluff(220, 9)),
            (2560, quilt_pile(190, 340, 10)), (2770, quilt_pile(200, 476, 11))]),
}


if __name__ == '__main__':
    names = [a for a in sys.argv[1:] if a in PLACES] or PLACES
    if '--map' in sys.argv:
        print(map_of(*names, *[int(a) for a in sys.argv if a.isdigit()]), end='')
    elif '--show' in sys.argv:
        for name in names:
            show(name)
    else:
        for name in names:
            for which in LAYERS:
                save_picture(layer_of(name, which), 'res/map/%s_%s.png' % (name, which),
                    1 if which in ('sky', 'far') else 2)
        for name in {PLACES[n].weather for n in names} - {''} | {'smoke' for n in names if PLACES[n].smoke}:
            save_weather(name)
