#!/usr/bin/python3
"""Writes ui/barracks and the map of the barracks: a hillside with fields, a stable, a yard, and the things that
visitors bring. Each frame is drawn around its middle by a function f(c, w, h)."""
import random
from backdrops import painted
from fx import *
import features as F
import icons as I
import pieces as Q
import props as R
import scenery as S
import scenes

MAP, HIGH = 1600, 640
HILL = [(-20, 190), (60, 132), (250, 106), (470, 112), (600, 176), (690, 320)]
scenes.PLACES['barracks'] = scenes.Place('兵营', 'day', S.peaks('steep', 3, 230, 150), S.earth, (690, 150, 66), seed=23,
    haze=.16, weather='leaves', far=[(300, R.tower_far(5, 70)), (1200, R.rooftops(7, 420, 3))],
    mid=[(160, R.tent(150, 110)), (330, R.banner('营', 'verm', 220, 44)), (1010, R.tent(170, 120)), (1250, R.watchtower(240)),
        (1560, R.tent(160, 116)), (2050, R.palisade(300, 80, 4))], near=[])


def prop(c, draw, x, y, k=1.0):
    c.save(); c.translate(x, y); c.scale(k, k); draw(c, S.HOURS['day']); c.restore()


# ---------------------------------------------------------------- the map

def ground(c, top, near='#9A6A42', far='#F3D6A0'):
    """Trodden earth, lighter at the far end."""
    g = cairo.LinearGradient(0, top, 0, HIGH)
    for t, colour in ((0, mix(far, near, .18)), (.12, far), (.6, mix(far, near, .22)), (1, near)):
        g.add_color_stop_rgba(t, *rgb(colour))
    c.set_source(g); c.rectangle(0, top, MAP, HIGH - top); c.fill()
    rnd = random.Random(4)
    for i in range(66):
        y = rnd.uniform(top + 12, HIGH - 10)
        x, l = rnd.uniform(-60, MAP), rnd.uniform(50, 170) * (.5 + (y - top) / 300)
        fill(c, taper([(x, y), (x + l / 2, y + rnd.uniform(-2, 3)), (x + l, y + 1)], [.3, 1.4 + (y - top) / 140, .3]), near, .34)


def stable(c, x, y, w):
    """The long building of the stable, without its stalls."""
    layer(c, lambda g: fill(g, rect(x - w / 2, y, w, 12), 'ink'), blur=8, alpha=.6)
    hide(c, rect(x - w / 2, y - 128, w, 130), '#8A5C3A', edge=2.2, rim=1.4, glow=.4)
    S.roof(c, x, y - 122, w, 52, '#4A3A34', 'lamp', .9, True, 22, .72)
    hide(c, notch(x - 52, y - 176, 104, 34, 5), 'verm', edge=2.2, rim=1.4, glow=.6)
    text(c, '马厩', x, y - 159, 20, 'glow', .5, outline='ink', ow=1.6, space=6)


def barracks(c):
    sky = 1500                                  # the width of the sky picture
    c.save(); c.scale(MAP / sky / 2, .5); c.set_source_surface(scenes.view('barracks', 260, sky, front=False).s); c.paint(); c.restore()
    S.fog(c, [(500, 330, 900, 40), (1300, 330, 500, 40)], 20, .9, '#FFF0CC')
    hill = spline([(-20, 420, 1), (*HILL[0], 1), *HILL[1:], (720, 420, 1)])
    for x, y, k in ((34, 150, .68), (560, 150, .56), (628, 190, .68)):
        prop(c, R.old_pine, x, y, k)
    stroke(c, hill, 'lamp', 2.4, .7); wash(c, hill, '#A8A060', '#7A5C3A')
    c.save(); c.new_path(); hill(c); c.clip()
    for d in range(1, 9):
        stroke(c, moved(spline(HILL, False), -d * 3, d * 27), 'lamp', 1.3, .34)
    c.restore()
    for x, draw, k in ((1180, R.palisade(300, 90, 4), 1), (1500, R.palisade(300, 90, 6), 1), (1560, R.watchtower(250), 1),
        (1236, R.tent(170, 118), 1), (1420, R.tent(200, 140), 1.05), (1330, R.banner('营', 'verm', 220, 44), 1)):
        prop(c, draw, x, 344, k)
    ground(c, 334)
    mist = cairo.LinearGradient(0, 312, 0, 360)
    for t, a in ((0, 0), (.5, .8), (1, 0)):
        mist.add_color_stop_rgba(t, *fade('#FFF0CC', a))
    c.set_source(mist); c.rectangle(0, 312, MAP, 48); c.fill()
    stable(c, 882, 320, 452)
    S.vignette(c, MAP, HIGH, .3, '#2A1206', (.5, .5))


# ---------------------------------------------------------------- fields and stalls

LIT = dict(work='#C79A3C', free='#B07A44', sweep='#8E6A4A')


def field(state):
    """A terraced field, 184 by 58 units, with a wall of 24 units below. It is bright in the states of LIT, and dark if
    the player can't use it."""
    def f(c, w, h):
        on, a, high = state in LIT, 92, 58
        c.translate(0, h / 2 - 34)
        top = poly([(16 - a, -high), (a - 16, -high), (a, 0), (-a, 0)])
        wall = poly([(-a, 0), (a, 0), (a - 3, 24), (3 - a, 24)])
        if state == 'work':
            layer(c, lambda g: fill(g, top, '#FFC65A'), blur=14, alpha=.85)
        stroke(c, top, 'lamp', 4 if on else 2, 1 if on else .45)
        if on:
            lit(c, top, LIT[state], .25, .5)
        else:
            wash(c, top, *(('#5A4436', '#3A2A22') if state == 'shut' else ('#756A48', '#54482F')))
        c.save(); c.new_path(); top(c); c.clip()
        rnd = random.Random(3)
        for i in range(9):                      # furrows in perspective
            t = (i - 4) / 4.6
            stroke(c, poly([(t * (a - 16), -high), (t * a, 0)], False), 'ink', 2.4, .38 if on else .24)
        if state == 'work':
            for j in range(4):
                for i in range(8):
                    x, y = (i - 3.5) / 4.4 * (a - 10 + j * 3), (j + .75) * high / 4 - high
                    for t in (-30, 0, 30):
                        fill(c, petal(x, y + 3, 9 + j * 1.6, 4, t), '#2F7A4A'); fill(c, petal(x, y + 2, 6 + j, 1.6, t), '#A8DA7A')
        elif state == 'sweep':
            for _ in range(26):
                fill(c, moved(petal(0, 0, 11, 6, 0), rnd.uniform(-a, a), -rnd.uniform(2, high), rnd.uniform(0, 360)),
                    rnd.choice(('#D98A3A', '#B8522A', '#E8B45A')))
        elif not on:
            for _ in range(9):
                fill(c, moved(spline([(-9, 3, 1), (-5, -5), (5, -6), (9, 3, 1)]), rnd.uniform(20 - a, a - 20), -rnd.uniform(4, high - 8)),
                    '#2A1E1A', 1 if state == 'shut' else .5)
        c.restore(); stroke(c, top, 'ink', 2)
        stroke(c, wall, 'lamp', 1.6, .7 if on else .35); wash(c, wall, '#8A6446' if on else '#5E4A36', '#3A261D')
        for i in range(7):
            for x, y in ((14 - a + i * 24, 1), (24 - a + i * 24, 12)):
                stroke(c, poly([(x, y), (x - 3, y + 11)], False), 'ink', 1.4, .5)
        stroke(c, poly([(-a, 12), (a, 12)], False), 'ink', 1.4, .5)
    return f


def stall(state):
    """An arch of the stable, 92 by 104 units."""
    def f(c, w, h):
        on, a, high = state in LIT, 46, 104
        c.translate(0, h / 2 - 8)
        arch = spline([(-a, 0, 1), (-a, -high * .62, 1), (-27.6, -high * .92), (0, -high), (27.6, -high * .92), (a, -high * .62, 1), (a, 0, 1)])
        if state == 'work':
            layer(c, lambda g: fill(g, arch, '#FFC65A'), blur=9, alpha=.9)
        stroke(c, arch, 'lamp', 3.6 if on else 1.8, 1 if on else .5)
        if on:
            lit(c, arch, dict(work='lamp', free='#D9A45A', sweep='#A87848')[state], .3, .7)
        else:
            wash(c, arch, '#3A2A22', '#1E1310')
        c.save(); c.new_path(); arch(c); c.clip()
        if on:
            rnd = random.Random(5)
            for _ in range(30):
                fill(c, moved(taper([(-12, 0), (12, -2)], [1, 3, .6]), rnd.uniform(-a, a), -rnd.uniform(0, 13), rnd.uniform(-40, 40)),
                    rnd.choice(('#E8B44A', '#C98A2E')))
            if state == 'sweep':
                for _ in range(12):
                    fill(c, disc(rnd.uniform(-a, a), -rnd.uniform(2, 22), rnd.uniform(3, 6)), '#5A3A24')
            if state != 'work':
                hide(c, rect(-a, -high * .22, 2 * a, 8), 'umber', edge=1.4, rim=.8, glow=.5)
        else:
            for t in (18, -18):
                hide(c, moved(rect(-2 * a, -6, 4 * a, 12), 0, -high * .42, t), '#5A4030', edge=1.6, rim=.6, glow=.2)
        c.restore(); stroke(c, arch, 'ink', 2.4)
    return f


def board(c, w, h):
    """A small sign on two legs that shows the state of a field or stable; its middle can be stretched."""
    for s in (-1, 1):
        stroke(c, poly([(s * (w / 2 - 18), 0), (s * (w / 2 - 18), h / 2 - 2)], False), 'soot', 4)
    q = notch(2 - w / 2, 2 - h / 2, w - 4, 28, 4)
    stroke(c, q, 'lamp', 2.4); wash(c, q, 'soot', 'ink')


# ---------------------------------------------------------------- the upgrade of the barracks

def camp(c, w, h):
    """Three tents in front of the lamp."""
    halo(c, 0, 0, w / 2, '#FFB648', .9, .2); fill(c, disc(0, 0, 136), '#FFFAEA', .95); stroke(c, disc(0, 0, 136), 'lamp', 3)
    for x, y, k in ((-66, 52, .62), (68, 52, .62), (0, 64, 1.1)):
        prop(c, R.tent(170, 118), x, y, k)
    prop(c, R.banner('营', 'verm', 170, 40), 2, 70)


def model(on):
    """A small model of the barracks for the sand table."""
    def f(c, w, h):
        c.translate(10, 34)
        if on:
            halo(c, 0, -40, 130, '#FFC65A', .9)
        for i in range(4):
            x, y = -112 + i % 2 * 66, -52 + i // 2 * 34
            hide(c, poly([(x - 22, y - 20), (x + 24, y - 20), (x + 30, y), (x - 30, y)]), 'jade' if on else 'umber', edge=1.6, rim=1.2,
                glow=.6, cuts=lambda c, x=x, y=y: [stroke(c, poly([(x + d, y - 20), (x + d * 1.3, y)], False), 'ink', 1.2) for d in (-12, 0, 12)])
        for i in range(3):
            x = 20 + i * 32
            hide(c, rect(x - 15, -40, 30, 30), '#8A5C3A', edge=1.6, rim=1.1, glow=.5, cuts=lambda c, x=x: fill(c, spline([(x - 8, -10, 1),
                (x - 8, -24), (x, -31), (x + 8, -24), (x + 8, -10, 1)]), 'lamp' if on else 'ink'))
        S.roof(c, 52, -38, 96, 18, '#4A3A34', 'lamp', .9, False, 10, .6)
        for x, y, k in ((-34, 20, .37), (46, 20, .37), (6, 30, .5)):
            prop(c, R.tent(150, 110), x, y, k)
    return f


def sand(c, w, h):
    """A tray with sand; its middle can be stretched."""
    f = notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 8)
    stroke(c, f, 'lamp', 3); wash(c, f, 'umber', 'soot'); stroke(c, f, 'ink', 2.6)
    g = notch(18 - w / 2, 18 - h / 2, w - 36, h - 36, 6)
    paper(c, g, '#FFEFC4', '#E8C07A', '#C08A4A'); stroke(c, g, 'ink', 2)


# ---------------------------------------------------------------- the merchant's journey

ROAD = [(30, 232), (169, 206), (310, 232), (465, 204), (591, 222), (670, 196)]


def journey(c, w, h):
    """The merchant's road over the hills, from the barracks at the left to the distant market."""
    c.translate(-w / 2, -h / 2)
    f = notch(2, 2, w - 4, h - 4, 10)
    stroke(c, f, 'lamp', 4); fill(c, f, 'ink')
    g = notch(7, 7, w - 14, h - 14, 8)
    c.save(); c.new_path(); g(c); c.clip()
    S.screen(c, w, h, (.72, .3), .8, '#FFF6DC', '#F2C27A', '#B0562E')
    fill(c, disc(w * .76, 62, 34), '#FFFAEA', .95)
    S.mountains(c, [(70, 120, 90), (230, 150, 110), (430, 120, 100), (620, 150, 110)], w, 190, '#9A5A3A', .55, 5, depth=80)
    S.fog(c, [(w / 2, 176, w * .6, 16)], 10, .9, '#FFEBC0')
    fill(c, spline([(-10, h + 10, 1), (-10, 196, 1), (w * .2, 178), (w * .5, 198), (w * .8, 172), (w + 10, 190, 1), (w + 10, h + 10, 1)]), '#B97F48')
    stroke(c, spline(ROAD, False), '#6E4228', 13, .7); stroke(c, spline(ROAD, False), '#F4DDAE', 8)
    c.restore(); stroke(c, g, 'ink', 2)


def inn(on):
    """An inn on the merchant's road. There is one for each payment; it is lit once the player can collect the
    payment."""
    def f(c, w, h):
        c.translate(0, h / 2 - 6)
        if on:
            halo(c, 0, -24, 44, 'lamp', 1)
        hide(c, rect(-17, -26, 34, 26), 'lamp' if on else 'umber', edge=1.6, rim=1.2, glow=.8 if on else .3,
            cuts=lambda c: fill(c, rect(-5, -14, 10, 16), 'ink'))
        S.roof(c, 0, -24, 38, 18, '#4A2E20', 'lamp', .9, False, 9, .4)
        if on:
            c.translate(0, -58); c.scale(26 / 64, 26 / 64); I.coin(c)
    return f


# ---------------------------------------------------------------- the pedlar's rack, the folding screen

def tally(dye):
    """A wooden tag on a peg, one for each visitor who was served. Its right part can be stretched."""
    def f(c, w, h):
        hide(c, disc(10 - w / 2, 0, 5), 'gold', edge=1.4, rim=.9, glow=.6)
        q = notch(20 - w / 2, -14, w - 22, 28, 4)
        stroke(c, q, 'lamp', 1.4, .6); wash(c, q, mix('soot', dye, .34), 'ink')
    return f


def rack_roof(c, w, h):
    a = w / 2 - 36
    c.translate(0, h / 2 - 8)
    hide(c, spline([(-a - 34, 0, 1), (20 - a, -48), (0, -66), (a - 20, -48), (a + 34, 0, 1), (0, -18)]), 'verm', edge=2.6, rim=1.6, glow=.5,
        cuts=lambda c: [stroke(c, spline([(d * .3, -68), (d, 4)], False), 'lamp', 1.6, .8) for d in range(-int(a), int(a) + 1, 46)])


def bamboo(c, w, h):
    """An upright pole of the pedlar's rack, with a joint every 62 units."""
    hide(c, rect(-8, 2 - h / 2, 16, h - 4), '#B98A44', edge=2.2, rim=1.4, glow=.5,
        cuts=lambda c: [stroke(c, poly([(-9, y), (9, y)], False), 'ink', 2) for y in range(int(30 - h / 2), int(h / 2), 62)])


def rung(c, w, h):
    hide(c, notch(2 - w / 2, -7, w - 4, 14, 3), '#B98A44', edge=1.8, rim=1.2, glow=.5)


def tray(c, w, h):
    wash(c, rect(1 - w / 2, 1 - h / 2, w - 2, h - 2), '#4E3222', '#24150F'); stroke(c, rect(1 - w / 2, 1 - h / 2, w - 2, h - 2), 'dusk', 1.2, .6)


def leaf(rises):
    """A leaf of a folding screen. `rises` selects the direction in which its edges slope."""
    def f(c, w, h):
        wide, high, d, k = 166, 430, 16 * (1 if rises else -1), 10
        c.translate(-wide / 2, -high / 2)
        q = poly([(0, -d), (wide, d), (wide, high + d * .6), (0, high - d * .6)])
        stroke(c, q, 'lamp', 3.4); fill(c, q, 'ink')
        g = poly([(k, k - d * .86), (wide - k, k + d * .86), (wide - k, high + d * .5 - k), (k, high - d * .5 - k)])
        paper(c, g, 'glow' if rises else '#FFFAEA', 'paper' if rises else '#FBEBC6', 'clay' if rises else 'dusk')
        c.save(); c.new_path(); g(c); c.clip()
        if not rises:
            fill(c, disc(wide / 2, 150, 62), '#FFFDF4')
        S.mountains(c, [(30, 70, 60), (120, 90, 70)], 200, 262, '#B98A5A', .5, int(rises), depth=40)
        c.restore(); stroke(c, g, 'verm', 1.8)
    return f


GUESTS = dict(white='ash', green='jade', blue='indigo', purple='plum', orange='gold')
ROWS = [
    *(('barracks_field_' + s, 210, 116, field(s)) for s in ('work', 'free', 'sweep', 'shut', 'lock')),
    *(('barracks_stall_' + s, 110, 124, stall(s)) for s in ('work', 'free', 'sweep', 'lock')),
    ('barracks_board', 80, 52, board, (34, 8, 34, 40)), ('barracks_bullet', 20, 20, lambda c, w, h: fill(c, rosette(0, 0, 8, 6, .6), 'lamp')),
    ('barracks_icon', 64, 64, Q.icon(F.camp)), ('barracks_camp', 300, 300, camp), ('barracks_model', 290, 150, model(False)), ('barracks_model_on', 290, 150, model(True)),
    ('barracks_sand', 80, 80, sand, (30, 30, 30, 30)),
    ('barracks_journey', 704, 262, journey), ('barracks_inn', 70, 90, inn(False)), ('barracks_inn_on', 70, 90, inn(True)),
    *(('barracks_tally_%d' % i, 90, 32, tally(dye), (40, 12, 20, 12)) for i, dye in enumerate(GUESTS.values())),
    ('barracks_roof', 716, 78, rack_roof), ('barracks_bamboo', 22, 520, bamboo), ('barracks_rung', 60, 18, rung, (12, 8, 12, 8)),
    ('barracks_tray', 60, 138, tray, (8, 8, 8, 8)),
    ('barracks_leaf', 172, 468, leaf(False)), ('barracks_leaf_on', 172, 468, leaf(True)),
]

if __name__ == '__main__':
    Q.write('res/ui/barracks', ROWS, 256)
    painted(barracks, 'res/map/41990001.jpg', 1.5, MAP, 0, 86)
