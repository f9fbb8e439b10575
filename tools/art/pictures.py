#!/usr/bin/python3
"""Paints single pictures that screens and tables refer to: pictures.py [PART OF PATH ...]

Each picture is a row: path, width, height, place, position and height of the view, and the figures in it."""
import copy, sys
from PIL import Image
from film import film_of
from fx import *
from pieces import *
from scenery import *
from sheet import ROOT, SCALE, save_picture, surface_of
from snow import COLD, dyes
import features as F
import goods as G
import mainui as T
import portraits
import scenes
import spirits


def stand(c, who, x, y, size, left, move='stand', time=0):
    """Draws a fighter as the game shows him. If `who` has two ids, the first one rides the second."""
    rider, body = who if isinstance(who, tuple) else (None, who)
    c.save()
    c.translate(x, y)
    c.scale(-size if left else size, size)
    film_of(body).draw(c, move, time)
    if rider:
        c.translate(-2, -98)
        film_of(rider).draw(c, move + 'Ride', time)
    c.restore()


def vista(w, h, name, x, view, cast, floor=556):
    """A part of a place, `view` units high, with x in its middle.

    `cast` lists its figures: (id, (rider, mount) or drawing, distance from the middle, size, looks left[, movement,
    moment])."""
    k = Canvas(w, h, 2)
    c = k.c
    scale = h / view
    c.translate(w / 2, h - (floor + 50) * scale)
    c.scale(scale, scale)

    place_width = math.ceil(w / scale / 2) * 2 + 4
    place = scenes.view(name, x - place_width / 2, place_width, front=False)
    c.save()
    c.translate(-place_width / 2, 0)
    c.scale(.5, .5)
    c.set_source_surface(place.s)
    c.paint()
    c.restore()

    for who, distance, size, left, *move in cast:
        ground_shadow(c, distance, floor, 40 * size)
        if callable(who):
            c.save()
            c.translate(distance, floor - 30 * size)
            c.scale(size * 1.2, size * 1.2)
            who(c)
            c.restore()
        else:
            stand(c, who, distance, floor, size, left, *move)

    c.identity_matrix()
    c.scale(2, 2)
    dark_edge = cairo.RadialGradient(w / 2, h * .45, min(w, h) * .4, w / 2, h * .5, max(w, h) * .72)
    dark_edge.add_color_stop_rgba(0, *fade('ink', 0))
    dark_edge.add_color_stop_rgba(1, *fade('ink', .34))
    c.set_source(dark_edge)
    c.paint()
    return k


def save_jpg(piece, path, quality=86, part=None):
    """Writes a picture, or the `part` of it with this left, top, right and lower edge."""
    surface = surface_of(piece)
    size = surface.get_width(), surface.get_height()
    image = Image.frombuffer('RGBA', size, bytes(surface.get_data()), 'raw', 'BGRA', surface.get_stride(), 1)
    image = image.convert('RGB')
    if part:
        image = image.crop([edge * SCALE for edge in part])
    out = ROOT / path
    out.parent.mkdir(parents=True, exist_ok=True)
    image.save(out, quality=quality, optimize=True, dpi=(72 * SCALE, 72 * SCALE))


def quarters(piece, names):
    """Cuts a picture into quarters, with a name for each: upper left, upper right, lower left, lower right."""
    w, h = piece.w // 2, piece.h // 2
    for i, path in enumerate(names):
        x, y = i % 2 * w, i // 2 * h
        save_jpg(piece, path, part=(x, y, x + w, y + h))


def paper_peak(c, x, base, high, half, dye):
    """A mountain in the style of an old map."""
    line = [(-1, 0), (-.62, -.34), (-.3, -.78), (0, -1), (.26, -.8), (.6, -.36), (1, 0)]
    at = lambda k1, down=0, part=line: [(x + dx * half * k1, base + dy * high * k1 + down) for dx, dy in part]
    c.new_path(); spline([(*q, 1) if i in (0, 6) else q for i, q in enumerate(at(1))])(c)
    for colour, stops in (('paper', ((.5, 1), (.9, 0))), (dye, ((0, .62), (.45, .3), (.9, 0)))):
        g = cairo.LinearGradient(0, base - high, 0, base)
        for t, a in stops:
            g.add_color_stop_rgba(t, *fade(colour, a))
        c.set_source(g); c.fill_preserve()
    c.new_path()
    stroke(c, spline(at(1), False), 'umber', 1.8, .8)
    for i in (1, 2):
        stroke(c, spline(at(1 - .07 * i, 4 * i, line[1:5]), False), dye, 1.2, .6 - .15 * i)


def paper_map(dye, rim='verm', way=1):
    """The map of a chapter on old paper: a few large mountains, a river and trees, with a meander as a frame. `way` -1
    mirrors it."""
    k = Canvas(1100, 640, 2); c = k.c
    turned = lambda x: x if way > 0 else 1100 - x
    paper(c, rect(0, 0, 1100, 640), 'glow', 'paper', 'clay')
    c.save(); c.rectangle(15, 15, 1070, 610); c.clip()
    for x, base, high, half in ((430, 268, 102, 92), (135, 282, 142, 108), (284, 288, 204, 142), (655, 286, 222, 152),
            (985, 286, 204, 146), (808, 292, 150, 108)):
        paper_peak(c, turned(x), base, high, half, dye)
    river = [(turned(x), y) for x, y in ((-10, 446), (170, 396), (330, 440), (520, 492), (700, 470), (880, 400), (1110, 396))]
    for w, col, a in ((36, '#7FA7A0', .5), (26, '#A9C7BC', .6)):
        stroke(c, spline(river, False), col, w, a)
    for d in (-7, 0, 7):
        stroke(c, spline([(x, y + d) for x, y in river], False), 'indigo', .9, .35)
    for x, high, half in ((70, 64, 76), (500, 74, 92), (1040, 70, 84)):
        paper_peak(c, turned(x), 640, high, half, dye)
    for x, y, s, fl in ((250, 372, 40, 1), (880, 366, 42, -1), (380, 622, 38, 1), (930, 600, 40, -1), (700, 618, 34, 1)):
        pine(c, turned(x), y, s, 'umber', fl * way, 'paper', .5)
    c.restore()
    for x, y, s, fl in ((208, 150, 40, 1), (545, 120, 42, -1), (880, 150, 40, 1), (800, 560, 32, -1)):
        clouds(c, [(turned(x), y, s, fl * way)], 'glow', .9, 'clay')
    stroke(c, rect(14, 14, 1072, 612), 'ink', 3); stroke(c, rect(20, 20, 1060, 600), rim, 1.6)
    for y in (3, 627):
        stroke(c, meander(4, y, 95, 10), 'umber', 1.2, .6)
    return k


def rays(w, h):
    """Rays of light after a strong attack."""
    k = Canvas(w, h, 1); c = k.c
    screen_light = cairo.RadialGradient(w / 2, h / 2, 0, w / 2, h / 2, w * .7)
    for s, col in ((0, '#FFFDF4'), (.4, '#FFE3A0'), (1, '#B0421E')):
        screen_light.add_color_stop_rgba(s, *rgb(col))
    c.set_source(screen_light); c.paint()
    for i in range(36):
        fill(c, moved(poly([(0, 0), (-w * .03, -w * .8), (w * .03, -w * .8)]), w / 2, h / 2, i * 10), 'glow',
            .28 if i % 2 else .08)
    return k


def champion_ground(w, h):
    """The background for the first player of a ranking: light, curtains and a step."""
    k = Canvas(w, h, 2); c = k.c
    paper(c, rect(0, 0, w, h), 'glow', 'lamp', 'verm_d'); halo(c, w / 2, h * .42, w * .5, 'glow', 1, .5)
    fill(c, disc(w / 2, h * .42, w * .33), '#FFFAEA', .95)
    for s in (0, 1):
        f = spline([(0, 0, 1), (w * .2, 0, 1), (w * .13, h * .4), (w * .07, h * .72), (0, h * .8, 1)])
        g = moved(f, w * s, 0, 0, 1 - 2 * s, 1)
        hide(c, g, 'verm', edge=1.8, rim=1.2, glow=.4,
            cuts=lambda c, s=s: [stroke(c,
            moved(spline([(x, 0), (x * .62, h * .4), (x * .3, h * .76)], False), w * s, 0, 0, 1 - 2 * s, 1), 'ink',
            1.2) for x in (w * .06, w * .11, w * .16)])
    wash(c, rect(0, h * .86, w, h * .14), 'verm_d', 'ink')
    stroke(c, poly([(0, h * .86), (w, h * .86)], False), 'lamp', 2)
    stroke(c, meander(4, h * .90, int(w / 14), 12), 'lamp', 1.2, .7)
    return k


def desk(w, h):
    """A wooden writing desk seen from above, in the light of a lamp."""
    k = Canvas(w, h, 2); c = k.c
    screen(c, w, h, (.5, .42), .72, '#B98450', '#7A4E30', '#24120C')
    for i in range(math.ceil(h / 100)):
        y = 40 + i * 100
        fill(c, rect(0, y, w, 2), 'ink', .35)
        for d in (24, 52, 76):
            stroke(c, spline([(-10, y + d), (w * .3, y + d + 5 * math.sin(i + d)),
                (w * .7, y + d - 6 * math.cos(i * 2 + d)), (w + 10, y + d)], False), 'ink', 1.2, .16)
    halo(c, w / 2, h * .44, 520, 'lamp', .5, .2)
    return k


def statue(career, g):
    """The statue of the player who owns the largest city."""
    k = Canvas(190, 425, 2); c = k.c                 # The pivot is the middle. The guild's name is written on the base.
    puppet, stance = portraits.PEOPLE[(('spear', 'sword', 'fan').index(career)) * 2 + ('m', 'f').index(g) + 1]
    ground_shadow(c, 95, 414, 78)
    hide(c, both(rect(26, 322, 138, 14), notch(36, 334, 118, 68, 5), rect(18, 400, 154, 14)), 'ash_d', edge=2, rim=1.2,
        glow=.4, cuts=lambda c: stroke(c, meander(44, 342, 10, 9), 'lamp', 1.1, .8))
    spirits.carved(copy.deepcopy(puppet)).draw(c, 92, 324, stance, 1.2)
    return k


def balance(c):
    """Scales for exchanging goods."""
    H(c, both(rect(-2.4, -22, 4.8, 42), notch(-14, 18, 28, 7, 2)), 'gold', edge=1.4, glow=.6)
    H(c, spline([(-24, -14, 1), (0, -20), (24, -14, 1), (24, -11, 1), (0, -15), (-24, -11, 1)]), 'gold', edge=1.2,
        glow=.7)
    for s in (1, -1):
        stroke(c, poly([(s * 23 - 8, 4), (s * 23, -12), (s * 23 + 8, 4)], False), 'ink', 1.6)
        H(c, spline([(s * 23 - 10, 3, 1), (s * 23 + 10, 3, 1), (s * 23 + 5, 10), (s * 23 - 5, 10)]), 'verm', edge=1.4)


def reach(c):
    """The range of a skill in the preview; it can be stretched to any size."""
    for dye, half in (('ink', 36), ('verm', 32)):
        c.set_source_rgba(*rgb(dye)); c.rectangle(-half, -half, 2 * half, 2 * half); c.fill()


ICONS = {       # single icons of 80 units
    'images/taskIcons/43010101': T.crossed(i_sword, G.sabre), 'images/taskIcons/43010102': scroll,
        'images/taskIcons/43010103': lambda c: (c.scale(.7, .7), bubble(c, 84, 68)),
        'images/taskIcons/43010104': hammer,
    'images/taskIcons/43010105': coin, 'images/taskIcons/43010106': horse,
        'images/taskIcons/43010107': T.crossed(G.halberd, i_spear),
    'images/activity/slot': T.wheel, 'images/activity/iPhone6': lambda c: G.pill(c, 'gold'),
    'rect': reach,
}
MODES = {       # pictures of game modes by id: place, x, height of the view, figures
    2005: ('arena', 1440, 330, [(1, -90, 1, False, 'hit2', .2), (4, 90, 1, True, 'fightIdle')]),
    2011: ('ridge', 880, 330, [((3, 42000804), -110, .9, False, 'run', .1), (42000004, 120, 1.1, False, 'run', .2)]),
    2015: ('town', 850, 330, [(5, -120, 1, False, 'victoryPose', .3), (G.bun, 20, 1.5, False), (2, 130, 1, True)]),
    2023: ('ferry', 800, 360, [(1, -130, .9, False, 'hit2', .2), (42003001, 110, 1.25, True, 'fightIdle')]),
    2030: ('cave', 1440, 330, [(6, -120, 1, False, 'victoryPose', .4), (42010706, 130, 1.1, True)]),
    2053: ('desert', 1440, 360, [(1, -120, 1, False, 'run', .1), (42002002, 120, 1.1, True, 'fightIdle')]),
    2014: ('bridge', 760, 330, [(3, -80, 1, False, 'hit1', .2), (42001006, 90, 1, True, 'fightIdle')]),
    2019: ('market', 1480, 340, [(2, -150, .95, False, 'run', .1), (5, -60, .95, False, 'fightIdle'),
    (42001103, 120, 1.1, True, 'fightIdle')]),
    2020: ('gate', 1440, 400, [(1, 0, 1.1, False, 'fightIdle'), (42001006, -170, .95, False, 'run', .1),
    (42001006, 170, .95, True, 'run', .3)]),
    2036: ('pass', 1350, 330, [((1, 42000803), 0, 1.05, False, 'run', .1)]),
    2047: ('pagoda', 2080, 500, [(4, -140, 1, False, 'run', .1), (42000002, 170, 1, True, 'fightIdle')]),
}
BARRIERS = [    # pictures of the barriers of chapter 1, in the same format
    ('ridge', 760, 270, [(42000001, -70, 1, False, 'run', .1), (42000001, 70, 1, False, 'fightIdle')]),
    ('camp', 900, 270, [(44000005, -20, .95, False), (42001001, 100, 1, True, 'hit1', .1)]),
    ('hall', 2200, 290, [(42001102, 0, 1.05, True, 'fightIdle')]),
    ('graves', 1480, 290, [(42000002, -80, 1, False, 'fightIdle'), (42000002, 80, 1, True, 'run', .1)]),
    ('cloister', 300, 280, [(42000003, -90, 1, False), (42001012, 60, 1, True, 'fightIdle')]),
    ('pagoda', 2080, 430, [(42001103, 0, 1.3, True, 'fightIdle')]),
    ('pass', 620, 270, [(42000004, -40, 1.15, True, 'run', .1)]),
    ('bridge', 760, 290, [(42001006, -90, 1, False, 'run', .1), (42001006, 60, 1, False, 'fightIdle')]),
    ('gate', 1440, 350, [(42000101, 0, 1.2, True, 'fightIdle')]),
]
NORTH = [       # pictures of the barriers of chapter 2
    ('sweep', 900, 280, [(42000073, -60, 1, False, 'run', .1), (42000072, 90, 1, True, 'fightIdle')]),
    ('bazaar', 900, 290, [(42000074, -70, 1, False, 'fightIdle'), (42000082, 80, 1, True, 'fightIdle')]),
    ('slope', 900, 300, [(42000106, 0, 1.1, True, 'fightIdle')]),
    ('vigil', 900, 290, [(42000071, -90, 1, False), (42000083, 50, 1, True, 'fightIdle')]),
    ('bunks', 900, 290, [(42000079, -80, 1, False, 'inactive'), (42000084, 60, 1, True, 'fightIdle')]),
    ('beacon', 900, 330, [(42000107, 0, 1.15, True, 'fightIdle')]),
    ('geese', 900, 290, [((42000076, 42000803), 0, 1, True, 'run', .1)]),
    ('street', 900, 290, [(42001204, -80, .9, False, 'fightIdle'), (42000077, 80, 1, True, 'hit1', .2)]),
    ('quilts', 900, 330, [(42000104, 0, 1, True, 'fightIdle')]),
]
TRIALS = [('cave', 1440, 430, [(42010706, 0, 1.4, True)]), ('pass', 860, 430, [(42000764, 0, 1.2, False)]),
    ('ridge', 860, 430, [((4, 42000805), 0, 1.2, False, 'run', .1)]),
    ('arena', 1440, 430, [(3, 0, 1.3, False, 'hit2', .2)])]


def views():
    """All rows: path, width, height, place, x, height of the view, figures."""
    for first, rows in (41000201, BARRIERS), (41000301, NORTH):
        for i, row in enumerate(rows):
            yield 'images/barrierThumb/%d' % (first + i), 220, 132, *row
    yield 'images/barrierThumb/abyss_1', 220, 132, 'crypt', 1000, 340, [(42001103, 0, 1.1, True, 'fightIdle')]
    yield 'images/barrierThumb/abyss_2', 220, 132, 'abyss', 1340, 460, [(42001204, 0, 1.2, True, 'fightIdle')]
    for id, (m, x, view, cast) in MODES.items():
        for kind, w, h in (('small/xiaotu', 236, 118), ('big/datu', 520, 300)):
            yield 'images/playingmethod/%s_%d' % (kind, id), w, h, m, x, view, cast
    for i, row in enumerate(TRIALS):
        yield 'images/trialBarrier/trial_barrier_%d' % (i + 1), 210, 270, *row
    for i, kind in enumerate((0, 0, 0, 1, 1, 1, 2, 2, 3, 3, 3)):
        m, x, _, cast = TRIALS[kind]
        yield 'images/trialBarrier/trial_dungeon_%d' % (i + 1), 200, 130, m, x + (i % 3 - 1) * 260, 300, cast
    for i, (m, x) in enumerate((('ridge', 1050), ('town', 1190), ('graves', 1480), ('pass', 2100))):
        yield 'images/demonColors/demon_color_%d' % (i + 1), 200, 260, m, x, 420, []
    for i, (m, x, mount) in enumerate((('pass', 900, 42000803), ('temple', 700, 42000804))):  # the courses of the running game
        yield 'ui/pk_25_%d' % (i + 1), 252, 246, m, x, 360, [(mount, 0, 1.2, False, 'run', .1)]
    for name, *row in (('gongfeng', 'temple', 1790, [(6, -90, 1.1, False), (G.i_lantern, 70, 1.8, False)]),
        ('boss', 'gate', 1440, [(1, -110, 1, False, 'hit2', .2), (42000101, 70, 1.2, True, 'fightIdle')]),
        ('mengzhan', 'pass', 2100, [(1, -90, 1.1, False, 'run', .1), (3, 90, 1.1, True, 'fightIdle')]),
        ('manhuang', 'desert', 1440, [(4, -110, 1.1, False, 'run', .1), (42000004, 80, 1.2, True, 'run', .3)])):
        yield 'ui/lianmeng_' + name, 230, 330, *row[:2], 470, row[2]
    for i in range(1, 11):
        yield 'vip/%d' % i, 380, 220, 'town', (170, 585, 850, 1190, 1190, 1640, 2060, 2060, 2520,
            2700)[i - 1], 330, [((1,
            3, 5, 2, 4, 6)[i % 6], -100, 1.05, False, 'victoryPose', .4),
            (F.box(('jade', 'indigo', 'plum', 'gold', 'verm')[(i - 1) // 2], True), 60, .9 + i * .05, False)]
    for i, thing in ((1, G.gift), (2, G.soul), (3, ingot), (7, G.crown)):
        yield 'ui/denglusongdali_%d' % i, 420, 230, 'town', 1190, 330, [(thing, 100, 1.7, False), (2, -100, 1.1, False)]


def wanted(path):
    return not sys.argv[1:] or any(a in path for a in sys.argv[1:])


if __name__ == '__main__':
    for path, w, h, *rest in views():
        if wanted(path):
            save_jpg(vista(w, h, *rest), 'res/%s.jpg' % path)
    for path, draw in ICONS.items():
        if wanted(path):
            k = Canvas(80, 80, 3); k.c.translate(40, 40); k.c.scale(1.14, 1.14); draw(k.c)
            save_picture(k, 'res/%s.png' % path)
    for i, (m, x, cast) in enumerate((('town', 1190, [(1, -170, 1.2, False), (6, 150, 1.2, True)]),
        ('gate', 1440, [(2, -210, 1.2, False, 'hit2', .2), (42000101, 170, 1.4, True, 'fightIdle')]),
        ('graves', 1480, [(4, -170, 1.2, False, 'run', .1), (42000002, 90, 1.2, True, 'fightIdle'),
        (42000003, 240, 1.2, True)]))):
        if wanted('images/preLoad'):
            quarters(vista(1100, 640, m, x, 560, cast),
                ['res/images/preLoad/datu_%03d_%02d.jpg' % (i + 1, q) for q in range(1, 5)])
    if wanted('dituzhujian'):
        quarters(paper_map('jade'), ['res/ui/dituzhujian%d.jpg' % q for q in range(1, 5)])
        with dyes({**COLD, '#7FA7A0': '#9DB4E0', '#A9C7BC': '#C9D7F3'}):     # the north, with a frozen river
            quarters(paper_map('indigo'), ['res/ui/dituzhujian%d.jpg' % q for q in range(5, 9)])
    if wanted('paihangbanbeijing'):
        save_jpg(champion_ground(330, 440), 'res/ui/paihangbanbeijing.jpg')
    if wanted('kefu_desk'):
        save_jpg(desk(1366, 768), 'res/ui/kefu_desk.jpg', 80)
    if wanted('powerSlash'):
        save_jpg(rays(900, 900), 'res/images/powerSlash/bg.jpg', 80)
    if wanted('guildbattle_statue'):
        for i, career in enumerate(('spear', 'sword', 'fan')):
            for g in 'mf':
                save_picture(statue(career, g), 'res/images/guildbattle_statue/%d%d.png' % (i + 1, 1 + 'mf'.index(g)))
