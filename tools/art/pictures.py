"""Paints the single pictures that screens and tables name: pictures.py [PART OF PATH ...]

A picture is a row: path, width, height, mood of the scene, where to look (x, seen height) and who stands there.
"""
import sys
from PIL import Image
from fx import *
from pieces import *
from scenery import *
from sheet import ROOT, save_picture
import features as F
import goods as G
import mainui as T
import portraits
import scenes

moods = {}


def mood(name):
    """A scene without its fighters, painted once."""
    if name not in moods:
        back, far, near, _ = scenes.SCENES[name]
        k = Canvas(1400, 640, 2); c = k.c
        for p in (scenes.layer_of(1400, 0, 640, back, False), scenes.layer_of(1600, 190, 320, far),
            scenes.layer_of(1920, 220, 420, near)):
            c.save(); c.translate(0, 640 - p.h - (130 if p.h == 320 else 0)); c.scale(.5, .5)
            c.set_source_surface(p.s); c.paint(); c.restore()
        moods[name] = k
    return moods[name]


def vista(w, h, name, x, view, cast):
    """Part of a scene `view` high, x in its middle.

    Its figures: (id or drawing, distance from the middle, size, looks left).
    """
    k = Canvas(w, h, 2); c = k.c
    s = h / view
    c.translate(w / 2 - x * s, h - 606 * s); c.scale(s, s)
    c.save(); c.scale(.5, .5); c.set_source_surface(mood(name).s); c.paint(); c.restore()
    for who, dx, size, left in cast:
        y = 556
        ground_shadow(c, x + dx, y, 40 * size)
        if callable(who):
            c.save(); c.translate(x + dx, y - 30 * size); c.scale(size * 1.2, size * 1.2); who(c); c.restore()
            continue
        puppet, stance = portraits.PEOPLE[who]
        puppet.draw(c, x + dx, y, stance, size, left)
    c.identity_matrix(); c.scale(2, 2)
    g = cairo.RadialGradient(w / 2, h * .45, min(w, h) * .4, w / 2, h * .5, max(w, h) * .72)
    g.add_color_stop_rgba(0, *fade('ink', 0)); g.add_color_stop_rgba(1, *fade('ink', .34))
    c.set_source(g); c.paint()
    return k


def save_jpg(piece, path, quality=86, part=None):
    s = piece.small()
    im = Image.frombuffer('RGBA', (s.get_width(), s.get_height()), bytes(s.get_data()), 'raw', 'BGRA', s.get_stride(),
        1).convert('RGB')
    out = ROOT / path
    out.parent.mkdir(parents=True, exist_ok=True)
    (im.crop(part) if part else im).save(out, quality=quality, optimize=True)


def quarters(piece, names):
    """Upper left, upper right, lower left, lower right."""
    w, h = piece.w // 2, piece.h // 2
    for i, path in enumerate(names):
        x, y = i % 2 * w, i // 2 * h
        save_jpg(piece, path, part=(x, y, x + w, y + h))


def paper_map(seed, rim='verm'):
    """Map of a chapter on old paper: ranges, a river, trees, a meander round it."""
    k = Canvas(1100, 640, 2); c = k.c
    rnd = random.Random(seed)
    paper(c, rect(0, 0, 1100, 640), 'glow', 'paper', 'clay')
    c.save(); c.rectangle(15, 15, 1070, 610); c.clip()
    river = [(-10, 430), (170, 380), (330, 440), (520, 360), (700, 420), (880, 330), (1110, 380)]
    for w, col, a in ((34, '#7FA7A0', .5), (24, '#A9C7BC', .6)):
        stroke(c, spline(river, False), col, w, a)
    for d in (-7, 0, 7):
        stroke(c, spline([(x, y + d) for x, y in river], False), 'indigo', .9, .35)
    line, inner = [(-1.2, .1), (-.5, -.7), (0, -1.25), (.45, -.75), (1.2, .1)], [(-.5, -.2), (-.1, -.8), (.3, -.3)]
    marks = sorted(((rnd.uniform(40, 1060), rnd.uniform(80, 615), rnd.uniform(.6, 1)) for _ in range(46)),
        key=lambda m: m[1])
    for i, (x, y, s) in enumerate(marks):
        if 300 < y < 480:
            continue
        if i % 3 == 0:
            pine(c, x, y, 34 * s, 'umber', rnd.choice((1, -1)), 'paper', .5)
            continue
        for dx, q in ((-.8, .7), (.7, .62), (0, 1)):
            k1 = 52 * s * q
            g = cairo.LinearGradient(0, y - k1 * 1.2, 0, y)
            g.add_color_stop_rgba(0, *rgb('#9FAE98')); g.add_color_stop_rgba(.55, *fade('paper', .96))
            g.add_color_stop_rgba(1, *fade('paper', 0))
            c.new_path(); moved(spline([(*p, 1) if i in (0, 4) else p for i, p in enumerate(line)]), x + dx * 52 * s,
                y, 0, k1)(c); c.set_source(g); c.fill()
            stroke(c, moved(spline(line, False), x + dx * 52 * s, y, 0, k1), 'umber', 1.5, .75)
            stroke(c, moved(spline(inner, False), x + dx * 52 * s, y, 0, k1), 'umber', .9, .5)
    c.restore()
    for x, y, s, fl in ((120, 90, 34, 1), (980, 110, 38, -1), (560, 80, 28, 1), (930, 560, 30, -1)):
        clouds(c, [(x, y, s, fl)], 'glow', .9, 'clay')
    stroke(c, rect(14, 14, 1072, 612), 'ink', 3); stroke(c, rect(20, 20, 1060, 600), rim, 1.6)
    for y in (3, 627):
        stroke(c, meander(4, y, 95, 10), 'umber', 1.2, .6)
    return k


def rays(w, h):
    """Light that breaks through after a great blow."""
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
    """Behind the first of a ranking: lamp disc, curtains, a step."""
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


def statue(career, g):
    """The owner of the greatest city in stone."""
    k = Canvas(190, 270, 2); c = k.c
    puppet, stance = portraits.PEOPLE[(('spear', 'sword', 'fan').index(career)) * 2 + ('m', 'f').index(g) + 1]
    ground_shadow(c, 95, 262, 64)
    hide(c, both(notch(34, 222, 122, 26, 5), rect(26, 246, 138, 14)), 'ash_d', edge=2, rim=1.2, glow=.4,
        cuts=lambda c: stroke(c, meander(42, 229, 10, 9), 'lamp', 1.1, .8))
    def stone(d):
        puppet.draw(d, 92, 224, stance, 1.06)
    layer(c, stone)
    layer(c, lambda d: (stone(d), d.set_operator(cairo.OPERATOR_IN), use(d, 'ash', .78), d.paint()))
    return k


def balance(c):
    """Scales of a fair trade."""
    H(c, both(rect(-2.4, -22, 4.8, 42), notch(-14, 18, 28, 7, 2)), 'gold', edge=1.4, glow=.6)
    H(c, spline([(-24, -14, 1), (0, -20), (24, -14, 1), (24, -11, 1), (0, -15), (-24, -11, 1)]), 'gold', edge=1.2,
        glow=.7)
    for s in (1, -1):
        stroke(c, poly([(s * 23 - 8, 4), (s * 23, -12), (s * 23 + 8, 4)], False), 'ink', 1.6)
        H(c, spline([(s * 23 - 10, 3, 1), (s * 23 + 10, 3, 1), (s * 23 + 5, 10), (s * 23 - 5, 10)]), 'verm', edge=1.4)


ICONS = {       # single icons of 80: what they show
    'images/taskIcons/43010101': T.crossed(i_sword, G.sabre), 'images/taskIcons/43010102': scroll,
        'images/taskIcons/43010103': lambda c: (c.scale(.7, .7), bubble(c, 84, 68)),
        'images/taskIcons/43010104': hammer,
    'images/taskIcons/43010105': coin, 'images/taskIcons/43010106': horse,
        'images/taskIcons/43010107': T.crossed(G.halberd, i_spear),
    'images/activity/1': i_lantern, 'images/activity/2': packet, 'images/activity/3': G.gift,
        'images/activity/4': G.crown, 'images/activity/5': G.ticket, 'images/activity/6': balance,
        'images/activity/slot': T.wheel, 'images/activity/iPhone6': lambda c: G.pill(c, 'gold'),
}
MODES = {       # play methods by function: mood, cast
    2005: ('town', 3, 1), 2011: ('ridge', 4, 42000004), 2015: ('town', 5, G.bun), 2023: ('pass', 1, 42000101),
        2030: ('town', 6, F.die), 2053: ('pass', 1, 3), 2014: ('graves', 3, 42000002), 2019: ('pass', 2, 4),
        2020: ('pass', 1, T.gate), 2036: ('ridge', 4, horse), 2047: ('graves', 5, T.tower),
}
BARRIERS = [('ridge', 300, 42000001), ('ridge', 620, 42000001), ('ridge', 1000, 42000102), ('graves', 300, 42000002),
    ('graves', 700, 42000003), ('graves', 520, 42000103), ('pass', 500, 42000004), ('pass', 1150, 42000002),
    ('pass', 874, 42000101)]


def views():
    """Every row: path, width, height, mood, x, seen height, cast."""
    for i, (m, x, who) in enumerate(BARRIERS):
        yield 'images/barrierThumb/%d' % (41000201 + i), 220, 132, m, x, 220 if i < 8 else 270, [(who, 0,
            1 if i < 8 else 1.1, True)]
    for i, who in ((1, 42002001), (2, 42002003)):
        yield 'images/barrierThumb/abyss_%d' % i, 220, 132, 'graves', 700, 260, [(who, 0, 1.1, True)]
    for id, (m, hero_id, foe) in MODES.items():
        for kind, w, h in (('small/xiaotu', 236, 118), ('big/datu', 520, 300)):
            yield 'images/playingmethod/%s_%d' % (kind, id), w, h, m, 640, 280, [(hero_id, -80, 1, False),
                (foe, 90, 1.1 if callable(foe) or foe != 42000101 else 1.3, True)]
    for i, (m, who) in enumerate((('ridge', 42003001), ('pass', 42002003), ('graves', 42002002), ('pass', 42000101))):
        yield 'images/trialBarrier/trial_barrier_%d' % (i + 1), 210, 270, m, 820, 330, [(who, 0, 1.2, True)]
    for i in range(1, 12):
        yield 'images/trialBarrier/trial_dungeon_%d' % i, 200, 130, ('ridge', 'pass',
            'graves')[i % 3], 200 + i * 90, 260, [((42000001, 42000002, 42000003, 42000102, 42000103)[i % 5], 0, 1,
            True)]
    for i, m in enumerate(('ridge', 'town', 'graves', 'pass')):
        yield 'images/demonColors/demon_color_%d' % (i + 1), 200, 260, m, 560 + 60 * i, 360, []
    for i, (m, who) in enumerate((('ridge', 42000004), ('graves', 42000004))):
        yield 'images/hunt/%d' % (i + 1), 260, 180, m, 700, 300, [(who, 0, 1, True)]
        yield 'ui/pk_25_%d' % (i + 1), 230, 230, ('ridge', 'pass')[i], 520, 330, [((3, 1)[i], 0, 1.1, False)]
    for name, m, cast in (('gongfeng', 'town', [(G.i_lantern, 0, 1.6, False), (6, -110, 1, False)]),
        ('boss', 'pass', [(42000101, 60, 1.4, True), (1, -110, 1, False)]),
        ('mengzhan', 'pass', [(1, -90, 1, False), (3, 90, 1, True)]),
        ('manhuang', 'ridge', [(42000004, 70, 1.1, True), (4, -110, 1, False)])):
        yield 'ui/lianmeng_' + name, 230, 330, m, 640, 430, cast
    for i in range(1, 11):
        yield 'vip/%d' % i, 380, 220, 'town', 200 + i * 60, 300, [((1, 3, 5, 2, 4, 6)[i % 6], -90, 1, False),
            (F.box(('jade', 'indigo', 'plum', 'gold', 'verm')[(i - 1) // 2], True), 60, .9 + i * .05, False)]
    for i, thing in ((1, G.gift), (2, ingot), (3, i_spear), (7, G.crown)):
        yield 'ui/denglusongdali_%d' % i, 420, 230, 'town', 620, 300, [(thing, 70, 1.5, False), (2, -90, 1, False)]
    yield 'ui/yuanmensheji', 900, 520, 'pass', 700, 420, [(G.halberd, 260, 1.8, False), (1, -260, 1.2, False)]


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
    for i, (m, x, cast) in enumerate((('town', 560, [(1, -150, 1.2, False), (6, 120, 1.15, True)]),
        ('pass', 700, [(2, -190, 1.2, False), (42000101, 170, 1.6, True)]),
        ('graves', 640, [(4, -150, 1.2, False), (42000002, 90, 1.1, True), (42000003, 220, 1.1, True)]))):
        if wanted('images/preLoad'):
            quarters(vista(1100, 640, m, x, 560, cast),
                ['res/images/preLoad/datu_%03d_%02d.jpg' % (i + 1, q) for q in range(1, 5)])
    if wanted('dituzhujian'):
        quarters(paper_map(4), ['res/ui/dituzhujian%d.jpg' % q for q in range(1, 5)])
    if wanted('ui/yuanzhengditu'):
        save_jpg(paper_map(11, 'indigo'), 'res/ui/yuanzhengditu.jpg')
    if wanted('paihangbanbeijing'):
        save_jpg(champion_ground(330, 440), 'res/ui/paihangbanbeijing.jpg')
    if wanted('powerSlash'):
        save_jpg(rays(900, 900), 'res/images/powerSlash/bg.jpg', 80)
    if wanted('guildbattle_statue'):
        for i, career in enumerate(('spear', 'sword', 'fan')):
            for g in 'mf':
                save_picture(statue(career, g), 'res/images/guildbattle_statue/%d%d.png' % (i + 1, 1 + 'mf'.index(g)))
