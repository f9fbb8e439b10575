#!/usr/bin/python3
"""Draws the icons of goods by number, from the list in icons.txt, and the quality backgrounds and currencies.

Run it to write res/images/goodsIcon/goodIcons. Each drawing is a function of the cairo context and the words in its
line of the list."""
import pathlib
from kit import *
from sheet import Sheet

SIZE = 80
IN_FIRST_SHEET = 88            # pictures from this number on are in the second sheet


# ---------------------------------------------------------------- equipment

def halberd(c):
    c.rotate(.7); c.translate(0, 14); c.scale(.86, .86)
    H(c, rect(-2.2, -20, 4.4, 44), 'soot', edge=.8)
    for s in (1, -1):
        H(c, moved(spline([(3, -26, 1), (9, -30), (17, -40, 1), (20, -26), (17, -10, 1), (10, -17), (3, -20, 1)]), 0,
            0, 0, s, 1), STEEL, glow=.2)
    H(c, spline([(0, -50, 1), (7, -34), (3.4, -18, 1), (-3.4, -18, 1), (-7, -34)]), STEEL, glow=.2)
    H(c, rect(-5, -20, 10, 5), GOLD, edge=1)
    tassel(c, 0, -14, 18, 'verm')


def sabre(c):
    c.rotate(.75); c.translate(0, 14)
    H(c, spline([(-4, -4, 1), (-6, -26), (2, -47, 1), (8, -24), (5, -4, 1)]), STEEL, glow=.2,
        cuts=lambda c: stroke(c, spline([(-2, -6), (-3, -26), (2, -42)], False), 'ink', 1.3))
    H(c, moved(disc(0, 0, 9), 0, -3, 0, 1, .42), GOLD)
    H(c, rect(-2.8, 0, 5.6, 14), 'verm', edge=1,
        cuts=lambda c: [stroke(c, poly([(-4, y), (4, y + 3)], False), 'lamp', 1) for y in (2, 6, 10)])
    f = lambda c: (disc(0, 19, 6)(c), c.new_sub_path(), c.arc_negative(0, 19, 2.6, TAU, 0), c.close_path())
    H(c, f, GOLD, edge=1.1)


def war_fan(c, dye):
    if dye == 'jade':                   # a fan of feathers
        for t in (-64, -43, -22, 0, 22, 43, 64):
            H(c, moved(spline([(-2, 0, 1), (-7, -22), (-5, -38), (0, -44, 1), (5, -38), (7, -22), (2, 0, 1)]), 0, 16,
                t), 'glow', edge=1.3, glow=.2, depth=.25,
              cuts=lambda c, t=t: (stroke(c, moved(poly([(0, -3), (0, -40)], False), 0, 16, t), 'ink', 1),
                  fill(c, moved(disc(0, -36, 4), 0, 16, t), dye)))
        H(c, spline([(-10, 8, 1), (0, 2), (10, 8, 1), (5, 18), (0, 20), (-5, 18)]), dye,
            cuts=lambda c: fill(c, disc(0, 11, 2.4), 'lamp'))
        H(c, rect(-2, 18, 4, 9), GOLD, edge=1)
        return
    c.translate(0, 19)
    fan(c, 42, dye, 120)


def feathers(c):
    """The fan of feathers, scaled to fit into its frame."""
    c.scale(.8, .8); war_fan(c, 'jade')


def cap(c, dye):
    for s in (1, -1):
        H(c, moved(spline([(10, 6, 1), (22, 0), (30, 4), (22, 11), (10, 13, 1)]), 0, 0, 0, s, 1), dye, edge=1.4,
            cuts=lambda c, s=s: fill(c, moved(curl(21, 5, 3.4, w=.34), 0, 0, 0, s, 1), 'lamp'))
    H(c, spline([(-15, 10, 1), (-16, -8), (-9, -15, 1), (-10, -25, 1), (0, -29), (10, -25, 1), (9, -15, 1), (16, -8),
        (15, 10, 1)]), dye, glow=.5,
      cuts=lambda c: (stroke(c, spline([(-10, -14), (0, -18), (10, -14)], False), 'ink', 1.5),
          fill(c, cloud(0, -4, 9, w=.28), 'lamp')))
    H(c, spline([(-17, 7, 1), (0, 3), (17, 7, 1), (16, 16, 1), (0, 13), (-16, 16, 1)]), 'ink', edge=1,
        cuts=lambda c: stroke(c, meander(-15, 7, 6, 5), 'lamp', 1))
    H(c, notch(-4.4, 4, 8.8, 10, 2), 'white', edge=1.2)


def crown(c):
    H(c, spline([(-20, 14, 1), (-24, -12, 1), (-11, -2, 1), (0, -22, 1), (11, -2, 1), (24, -12, 1), (20, 14, 1),
        (0, 18)]), GOLD, glow=.7,
        cuts=lambda c: (fill(c, cloud(-10, 8, 6, w=.3), 'ink'), fill(c, cloud(10, 8, 6, -1, w=.3), 'ink')))
    for x, y in ((-24, -14), (0, -24), (24, -14)):
        H(c, disc(x, y, 3.6), 'verm', edge=1.1)
    H(c, spline([(0, -9, 1), (6, 0), (0, 9, 1), (-6, 0)]), 'verm', edge=1.3, glow=.7)
    H(c, spline([(-22, 14, 1), (0, 18), (22, 14, 1), (21, 21, 1), (0, 25), (-21, 21, 1)]), 'ink', edge=1,
        cuts=lambda c: fill(c, dots([(-14, 18.4), (-7, 20), (0, 21), (7, 20), (14, 18.4)], 1.4), 'lamp'))


def robe(c, dye):
    for s in (1, -1):
        H(c, moved(spline([(6, -22, 1), (16, -17), (29, 4, 1), (21, 13, 1), (11, -1, 1)]), 0, 0, 0, s, 1), dye,
            cuts=lambda c, s=s: stroke(c, moved(poly([(29, 0), (19, 12)], False), 0, 0, 0, s, 1), 'glow', 4))
    H(c, spline([(-9, -24, 1), (0, -20), (9, -24, 1), (15, -14), (13, 4, 1), (21, 27, 1), (0, 30), (-21, 27, 1),
        (-13, 4, 1), (-15, -14)]), dye, glow=.4,
      cuts=lambda c: (fill(c, cloud(0, 20, 11, w=.26), 'lamp'),
          stroke(c, spline([(-24, 26), (0, 29), (24, 26)], False), 'glow', 4)))
    H(c, poly([(-9, -25), (-3, -25), (5, -1), (-1, 5)]), 'glow', edge=1.1, rim=0, glow=.1, depth=.1)
    H(c, poly([(9, -25), (3, -25), (-6, 1), (1, 5)]), 'glow', edge=1.1, rim=0, glow=.1, depth=.1)
    H(c, spline([(-14, 1, 1), (0, 4), (14, 1, 1), (14, 8, 1), (0, 11), (-14, 8, 1)]), 'verm', edge=1.2)


def trousers(c, dye):
    if dye == 'verm':                   # a skirt with armour
        for s in (1, -1):
            H(c, moved(spline([(1, -14, 1), (16, -16, 1), (26, 20, 1), (15, 27), (3, 21, 1)]), 0, 0, 0, s, 1), dye,
              cuts=lambda c, s=s: (stroke(c, scales(-30, -10, 60, 30, 8), 'lamp', 1.1, .9),
                  stroke(c, moved(spline([(28, 18), (15, 25), (1, 19)], False), 0, 0, 0, s, 1), GOLD, 4)))
        H(c, spline([(-3, -10, 1), (3, -10, 1), (6, 18, 1), (0, 26, 1), (-6, 18, 1)]), 'ink', edge=1,
            cuts=lambda c: fill(c, cloud(0, 6, 5, w=.34), 'lamp'))
    else:
        H(c, spline([(-16, -16, 1), (16, -16, 1), (21, 8), (18, 26, 1), (5, 26, 1), (0, 0, 1), (-5, 26, 1),
            (-18, 26, 1), (-21, 8)]), dye, glow=.4,
          cuts=lambda c: ([stroke(c, spline([(x, -10), (x * 1.7, 8), (x * 1.5, 20)], False), 'ink', 1.1)
              for x in (-9, 9)], [fill(c, rect(x, 20, 18, 8), 'soot') for x in (-20, 3)],
              [stroke(c, poly([(x, 20), (x + 18, 20)], False), 'lamp', 1.2) for x in (-20, 3)]))
    H(c, spline([(-18, -22, 1), (0, -19), (18, -22, 1), (18, -13, 1), (0, -10), (-18, -13, 1)]), 'ink', edge=1,
        cuts=lambda c: stroke(c, meander(-15, -19, 6, 4.6), 'lamp', .9))
    H(c, disc(0, -15.6, 5), GOLD, edge=1.2)


def shoes(c):
    for dx, dy, dye in ((6, -9, 'jade_d'), (-5, 8, 'jade')):
        c.save(); c.translate(dx, dy)
        H(c, spline([(-20, -9, 1), (-8, -5), (2, -6, 1), (12, 0), (22, -9), (27, -5, 1), (22, 8, 1), (-19, 8, 1),
            (-22, 0)]), dye, glow=.4, cuts=lambda c: fill(c, cloud(8, 4, 7, w=.3), 'lamp'))
        H(c, spline([(-18, -8, 1), (-8, -4.5), (1, -5, 1), (-2, 1), (-14, 1)]), 'ink', edge=.8, rim=0)
        H(c, spline([(-21, 7, 1), (23, 7, 1), (20, 12, 1), (-18, 12, 1)]), 'glow', edge=1.1, glow=.1, depth=.1)
        c.restore()


def earring(c, dye):
    for x, y, k in ((-10, 3, 1), (13, -4, .8)):
        c.save(); c.translate(x, y); c.scale(k, k)
        stroke(c, spline([(0, -10), (6, -18), (0, -26), (-6, -18)], False), 'ink', 4.4)
        stroke(c, spline([(0, -10), (6, -18), (0, -26), (-6, -18)], False), 'gold', 2.2)
        if dye == 'gold':
            f = lambda c: (disc(0, 4, 13)(c), c.new_sub_path(), c.arc_negative(0, 5, 7.6, TAU, 0), c.close_path())
            H(c, f, 'gold', glow=.6)
            H(c, disc(0, 5, 4.4), 'verm', edge=1.1)
        else:
            H(c, rosette(0, -8, 6, 6, .7, .1), 'gold', edge=1)
            H(c, spline([(0, -4, 1), (9, 9), (6, 19), (0, 22), (-6, 19), (-9, 9)]), dye, glow=.7,
                cuts=lambda c: fill(c, spline([(-5, 9), (-2, 3), (-1, 8), (-4, 14)]), 'glow', .85))
        c.restore()


def thumb_ring(c):
    H(c, spline([(-17, -12, 1), (-15, 20, 1), (0, 26), (15, 20, 1), (17, -12, 1), (0, -5)]), 'jade', glow=.6,
        cuts=lambda c: (fill(c, cloud(0, 9, 13, w=.24), 'ink'),
        stroke(c, spline([(-18, 16), (0, 22), (18, 16)], False), 'ink', 1.2)))
    f = lambda c: moved(disc(0, 0, 17), 0, -12, 0, 1, .5)(c)
    H(c, f, 'jade', glow=.7)
    fill(c, moved(disc(0, 0, 11.5), 0, -12, 0, 1, .46), 'ink')
    stroke(c, moved(disc(0, 0, 11.5), 0, -12, 0, 1, .46), 'lamp', .9)


def beads(c):
    n = 15
    for i in range(n):
        a = TAU * i / n + PI / 2 + TAU / n / 2
        x, y = math.cos(a) * 19, math.sin(a) * 20 - 5
        H(c, disc(x, y, 4.7), 'umber' if i % 5 else 'jade', edge=1.2, glow=.6)
        fill(c, disc(x - 1.2, y - 1.4, 1), 'glow')
    H(c, disc(0, 16, 6), GOLD, edge=1.3)
    tassel(c, 0, 21, 12, 'verm')


def i_belt(c, dye):
    H(c, spline([(-27, -7, 1), (0, -2), (27, -7, 1), (27, 7, 1), (0, 12), (-27, 7, 1)]), dye,
        cuts=lambda c: stroke(c, meander(-26, -3, 9, 6), 'lamp', 1.1, .9))
    if dye == 'verm':                   # a belt buckle with a tiger's face
        H(c, spline([(-14, -12, 1), (-7, -11), (7, -11), (14, -12, 1), (14, 4), (6, 16), (-6, 16), (-14, 4)]), GOLD,
            glow=.6, cuts=lambda c: (
            fill(c, dots([(-6, 0), (6, 0)], 2.6), 'ink'), stroke(c, poly([(-4, -8), (4, -8)], False), 'ink', 1.6),
                stroke(c, poly([(-3, -5), (3, -5)], False), 'ink', 1.4),
            fill(c, spline([(-4, 5, 1), (4, 5, 1), (0, 9)]), 'verm'),
                stroke(c, spline([(-7, 10), (0, 13), (7, 10)], False), 'ink', 1.5)))
        return
    H(c, notch(-11, -9, 22, 22, 4), GOLD, cuts=lambda c: fill(c, disc(0, 2, 6), 'ink'))
    fill(c, disc(0, 2, 4), 'verm')


# ---------------------------------------------------------------- stones and materials

def jade_stone(c, dye, mark):
    f = spline([(-11, -25, 1), (11, -25, 1), (25, -11, 1), (25, 11, 1), (11, 25, 1), (-11, 25, 1), (-25, 11, 1),
        (-25, -11, 1)], k=0)
    inner = [(-7, -16), (7, -16), (16, -7), (16, 7), (7, 16), (-7, 16), (-16, 7), (-16, -7)]
    outer = [(-11, -25), (11, -25), (25, -11), (25, 11), (11, 25), (-11, 25), (-25, 11), (-25, -11)]
    f = poly(outer)
    H(c, f, dye, glow=.5, cuts=lambda c: ([stroke(c, poly([a, b], False), 'ink', 1.2) for a, b in zip(inner, outer)],
                                         fill(c, poly([outer[0], outer[1], inner[1], inner[0]]), 'glow', .55),
                                             fill(c, poly([outer[7], outer[0], inner[0], inner[7]]), 'glow', .3)))
    fill(c, poly(inner), mix(dye, 'ink', .35)); stroke(c, poly(inner), 'lamp', 1.1)
    text(c, mark, 0, 0, 21, 'glow', .5, outline='ink', ow=1.3)


def rock(c, dye):
    f = poly([(-24, 10), (-18, -11), (-4, -22), (11, -18), (23, -3), (20, 16), (4, 23), (-14, 21)])
    H(c, f, dye if dye != 'ink' else 'soot', glow=.45, depth=.55, cuts=lambda c: (
        [stroke(c, poly(p, False), 'lamp' if dye == 'ink' else 'ink', 1.2)
            for p in ([(-18, -11), (-5, -4), (11, -18)], [(-5, -4), (-7, 12), (-14, 21)],
            [(-7, 12), (8, 8), (23, -3)], [(8, 8), (4, 23)])],
        fill(c, poly([(-16, -10), (-4, -20), (8, -17), (-5, -6)]), 'glow', .35)))
    if dye == 'jade':                   # a stone for washing equipment, with running water
        fill(c, cloud(2, 14, 11, w=.26), 'glow')
    if dye == 'clay':
        fill(c, dots([(-10, 2), (2, -10), (12, 0), (0, 14), (-12, 14)], 2.4), 'gold')


def crystal(c, dye):
    for x, y, t, l, w in ((-9, 20, -30, 32, 8), (11, 20, 28, 36, 9), (1, 24, 0, 50, 12)):
        f = moved(poly([(-w, 0), (-w, -l * .62), (0, -l), (w, -l * .62), (w, 0), (0, 4)]), x, y, t)
        H(c, f, dye, glow=.75, cuts=lambda c, a=(x, y, t, l, w): (
            fill(c, moved(poly([(-a[4], 0), (-a[4], -a[3] * .62), (0, -a[3]), (-a[4] * .25, -a[3] * .56),
                (-a[4] * .25, 2)]), *a[:3]), 'glow', .6),
            stroke(c, moved(poly([(a[4] * .35, 2), (a[4] * .35, -a[3] * .56), (0, -a[3])], False), *a[:3]), 'ink',
                1.1)))


def star_stone(c):
    H(c, rosette(0, 0, 27, 5, .72, .05), 'plum', glow=.6,
        cuts=lambda c: [stroke(c, moved(poly([(0, 0), (0, -26)], False), 0, 0, i * 72), 'lamp', 1) for i in range(5)])
    H(c, disc(0, 0, 8), GOLD, glow=.8)
    fill(c, disc(0, 0, 3.4), 'glow')


def silk(c, dye):
    H(c, spline([(-22, 0, 1), (18, 0, 1), (23, 22, 1), (10, 19), (-4, 24), (-22, 20, 1)]), dye, glow=.5,
        cuts=lambda c: (fill(c, cloud(-2, 12, 12, w=.26), 'lamp'),
        stroke(c, spline([(-24, 18), (-4, 21), (10, 16), (24, 19)], False), GOLD, 2)))
    H(c, notch(-23, -19, 44, 21, 7), dye, glow=.5,
        cuts=lambda c: [stroke(c, poly([(-24, y), (22, y)], False), 'ink', 1.1) for y in (-12, -6)])
    H(c, moved(disc(0, 0, 10), 20, -9, 0, .6, 1), 'glow', edge=1.3, glow=.2,
        cuts=lambda c: stroke(c, spiral_line(20, -9, 1, 6, 1.6), 'ink', 1.2))


def hide_skin(c):
    """A spread hide with stripes."""
    f = spline([(-8, -20, 1), (-9, -28, 1), (0, -25), (9, -28, 1), (8, -20, 1), (14, -15), (27, -20, 1), (25, -9, 1),
        (16, -4), (15, 6), (27, 15, 1), (22, 24, 1), (9, 17), (3, 20), (2, 30, 1), (-2, 30, 1), (-3, 20), (-9, 17),
        (-22, 24, 1), (-27, 15, 1), (-15, 6), (-16, -4), (-25, -9, 1), (-27, -20, 1), (-14, -15)])
    H(c, f, 'gold', glow=.5,
        cuts=lambda c: ([fill(c, moved(taper([(17, y - 2), (10, y + 1), (4, y)], [5, 3.6, .4]), 0, 0, 0, s, 1),
        'ink') for s in (1, -1) for y in (-13, -5, 3, 11)], fill(c, dots([(-4, -21), (4, -21)], 1.6), 'ink')))


def scale_piece(c):
    for x, y, k in ((-9, -8, .74), (10, -6, .8), (0, 9, 1)):
        H(c, moved(spline([(-17, -15, 1), (0, -11), (17, -15, 1), (15, 5), (0, 18, 1), (-15, 5)]), x, y, 0, k),
            'jade', glow=.55,
          cuts=lambda c, a=(x, y,
              k): [stroke(c, moved(spline([(-13 + i, -9), (-11 + i, 3 - i * .4), (0, 12 - i), (11 - i, 3 - i * .4),
              (13 - i, -9)], False), a[0], a[1], 0, a[2]), 'lamp', 1.1) for i in (0, 6)])


def plume(c):
    c.rotate(.5)
    H(c, spline([(0, 28, 1), (-13, 8), (-12, -14), (0, -29, 1), (12, -14), (13, 8)]), 'verm', glow=.6, cuts=lambda c: (
        [stroke(c, poly([(0, y + 8), (s * 14, y)], False), 'ink', 1) for y in (-14, -6, 2, 10) for s in (1, -1)]))
    H(c, spline([(0, -2, 1), (7, -11), (0, -22, 1), (-7, -11)]), GOLD, edge=1.2, glow=.7)
    H(c, disc(0, -12, 3.6), 'indigo', edge=1)
    stroke(c, poly([(0, -2), (0, 30)], False), 'ink', 3.4); stroke(c, poly([(0, -2), (0, 30)], False), 'lamp', 1.2)


def soul(c):
    H(c, spline([(0, 25), (-17, 16), (-18, 0), (-8, -9, 1), (-8, -2), (-4, 0), (-4, -15), (7, -28, 1), (6, -15),
        (15, -8), (17, 2, 1), (19, -3, 1), (18, 15)]), 'indigo', glow=.8, depth=.35)
    H(c, spline([(0, 21), (-10, 14), (-9, 4), (0, -7, 1), (9, 4), (10, 14)]), 'glow', edge=1.2, glow=.3, depth=.1)
    fill(c, dots([(-4, 8), (4, 8)], 2.2), 'ink'); fill(c, moved(disc(0, 0, 2.4), 0, 15, 0, 1, .7), 'ink')


def shard(c):
    c.rotate(.5)
    H(c, poly([(-9, -28), (5, -24), (10, -5), (4, 0), (9, 7), (-2, 3), (-8, 8), (-11, -4)]), STEEL, glow=.3,
        cuts=lambda c: stroke(c, poly([(-3, -27), (-2, 8)], False), 'ink', 1.3))
    H(c, poly([(-7, 14), (-1, 9), (9, 13), (5, 25), (-8, 27)]), STEEL, glow=.3,
        cuts=lambda c: stroke(c, poly([(0, 8), (-1, 28)], False), 'ink', 1.3))
    fill(c, dots([(17, 3), (-16, 9), (15, 17)], 1.8), 'ink')


# ---------------------------------------------------------------- food, books, tokens

def bun(c):
    H(c, spline([(-25, 14, 1), (-22, -4), (-9, -15), (0, -19), (9, -15), (22, -4), (25, 14, 1), (0, 19)]), 'glow',
        glow=.2, depth=.25,
      cuts=lambda c: [stroke(c, spline([(0, -17), (x * .5, -9), (x, -1)], False), 'ink', 1.3)
          for x in (-16, -9, -2.5, 4, 11, 17)])
    H(c, disc(0, -17, 3.4), 'verm', edge=1)
    H(c, spline([(-29, 14, 1), (0, 18), (29, 14, 1), (25, 23, 1), (0, 26), (-25, 23, 1)]), 'clay', edge=1.4,
        cuts=lambda c: [stroke(c, poly([(x, 12), (x + 6, 28)], False), 'ink', 1) for x in range(-28, 28, 8)])


def pill(c, dye):
    H(c, disc(0, -3, 19), dye, glow=.9,
        cuts=lambda c: (fill(c, cloud(0, 0, 14, w=.24), 'ink'),
        fill(c, spline([(-13, -10), (-5, -18), (-6, -14), (-11, -6)]), 'glow', .9)))
    H(c, spline([(-24, 12, 1), (0, 18), (24, 12, 1), (17, 25, 1), (0, 28), (-17, 25, 1)]), 'ink', edge=1,
        cuts=lambda c: fill(c, lotus(0, 27, 9, 5), 'lamp'))


def treasure_map(c):
    H(c, spline([(-25, -18, 1), (-8, -22), (9, -17), (25, -21, 1), (23, 0), (26, 19, 1), (9, 22), (-8, 17),
        (-24, 21, 1), (-26, 0)]), 'paper', glow=.2, depth=.35, cuts=lambda c: (
        fill(c, poly([(-20, 4), (-13, -8), (-7, 1), (-3, -4), (3, 5)]), 'umber'),
            stroke(c, curve_path([(-16, 13), (-4, 8), (6, 13), (13, 2)]), 'ink', 1.8, cap=cairo.LINE_CAP_BUTT)))
    for s in (1, -1):
        fill(c, moved(taper([(-6, -6), (6, 6)], [2, 3.6]), 14, -5, 0, s, 1), 'verm')


def curve_path(pts):
    """A dashed line along a smooth curve."""
    ps = curve(pts, 10)
    return both(*[poly(ps[i:i + 3], False) for i in range(0, len(ps) - 2, 4)])


def token(c, dye, mark):
    H(c, spline([(-13, -18, 1), (-7, -22, 1), (0, -28, 1), (7, -22, 1), (13, -18, 1), (16, 14), (8, 21, 1),
        (-8, 21, 1), (-16, 14)]), dye, glow=.5,
      cuts=lambda c: stroke(c, spline([(-9, -15, 1), (9, -15, 1), (11, 12), (5, 17, 1), (-5, 17, 1), (-11, 12)]),
          'lamp' if dye != 'gold' else 'ink', 1.1))
    text(c, mark, 0, 1, 19, 'glow', .5, outline='ink', ow=1.6)
    H(c, disc(0, -21, 2.4), 'ink', edge=.5); tassel(c, 0, 20, 10, 'verm' if dye != 'verm' else GOLD)


def seal(c):
    H(c, spline([(-9, -4, 1), (-13, -14), (-5, -24), (4, -22), (13, -25), (12, -14), (9, -4, 1)]), 'jade', glow=.5,
        cuts=lambda c: (fill(c, disc(4, -16, 2), 'ink'), fill(c, curl(-3, -12, 5, w=.3), 'ink')))
    H(c, notch(-17, -5, 34, 20, 3), 'jade', glow=.5, cuts=lambda c: stroke(c, meander(-16, 1, 7, 5), 'lamp', 1))
    H(c, rect(-17, 14, 34, 10), 'verm',
        cuts=lambda c: [stroke(c, poly([(x, 16), (x, 24)], False), 'lamp', 1.4) for x in range(-13, 16, 5)])


# ---------------------------------------------------------------- gifts and cards

def gift(c):
    H(c, rect(-21, -5, 42, 28), 'verm', glow=.4,
        cuts=lambda c: (fill(c, rect(-4.5, -6, 9, 32), GOLD),
        [fill(c, cloud(x, 11, 6, f, w=.3), 'lamp') for x, f in ((-13, 1), (13, -1))]))
    H(c, notch(-25, -14, 50, 12, 2), 'verm', glow=.5, cuts=lambda c: fill(c, rect(-4.5, -16, 9, 16), GOLD))
    for s in (1, -1):
        H(c, moved(spline([(0, -14, 1), (7, -27), (19, -26), (17, -15)]), 0, 0, 0, s, 1), GOLD, edge=1.4,
            cuts=lambda c, s=s: fill(c, moved(spline([(4, -16, 1), (9, -22), (14, -21), (12, -17)]), 0, 0, 0, s, 1),
            'ink'))


def crackers(c):
    stroke(c, spline([(0, -29), (2, -16), (0, 20)], False), 'ink', 3)
    for i, y in enumerate((-15, -4, 7, 18)):
        for s in (1, -1):
            H(c, moved(notch(1, -4, 17, 8, 1.5), 0, y, 24 * s if s > 0 else -24, s, 1), 'verm', edge=1.3, glow=.6,
                cuts=lambda c, s=s, y=y: fill(c, moved(rect(13, -5, 3, 10), 0, y, 24 * s, s, 1), GOLD))
    fill(c, moved(rosette(0, 0, 6, 6, .5), 0, -28), GOLD); stroke(c, moved(rosette(0, 0, 6, 6, .5), 0, -28), 'ink', .8)


def card(c, dye, mark):
    c.rotate(.12)
    H(c, notch(-18, -26, 36, 52, 4), 'ink', edge=.5)
    H(c, notch(-15, -23, 30, 46, 3), dye, glow=.5, rim=.5, edge=.6,
        cuts=lambda c: (fill(c, cloud(0, 15, 10, w=.28), 'lamp'),
        stroke(c, poly([(-12, 4), (12, 4)], False), 'lamp', 1)))
    H(c, disc(0, -8, 10), 'glow', edge=1.2, glow=.2, depth=.1)
    text(c, mark, 0, -8, 14, 'ink', .5)


def ticket(c):
    c.rotate(-.3)
    f = spline([(-27, -14, 1), (27, -14, 1), (27, -4, 1), (22, 0), (27, 4, 1), (27, 14, 1), (-27, 14, 1), (-27, 4, 1),
        (-22, 0), (-27, -4, 1)])
    H(c, f, GOLD, glow=.7,
        cuts=lambda c: (stroke(c, poly([(10, -12), (10, 12)], False), 'ink', 1.4),
        fill(c, cloud(18, 1, 6, w=.3), 'ink')))
    text(c, '奖', -8, 0, 19, 'verm_d', .5)


# ---------------------------------------------------------------- mount gear

def bridle(c):
    for w, col in ((7, 'ink'), (4, 'verm')):
        stroke(c, spline([(-18, -20), (-2, -12), (13, -17), (20, -4), (8, 6), (-10, 4), (-20, 14), (-6, 24),
            (14, 20)], False), col, w)
    H(c, lambda c: (disc(19, -5, 8)(c), c.new_sub_path(), c.arc_negative(19, -5, 4.4, TAU, 0), c.close_path()), GOLD,
        edge=1.3)
    for x, y in ((-18, -20), (-10, 4), (14, 20)):
        H(c, disc(x, y, 4.2), GOLD, edge=1.2)
    tassel(c, 14, 23, 8, GOLD)


def saddle(c):
    H(c, spline([(-22, -2, 1), (22, -2, 1), (20, 20, 1), (0, 25), (-20, 20, 1)]), 'verm', glow=.4,
        cuts=lambda c: (fill(c, cloud(0, 14, 12, w=.26), 'lamp'),
        stroke(c, spline([(-22, 17), (0, 22), (22, 17)], False), GOLD, 3)))
    H(c, spline([(-26, -6), (-23, -22, 1), (-15, -19), (-8, -8), (6, -8), (13, -18), (22, -25, 1), (25, -8), (17, 4),
        (0, 8), (-18, 4)]), 'umber', glow=.4,
        cuts=lambda c: stroke(c, spline([(-23, -8), (-8, -2), (8, -2), (22, -10)], False), 'lamp', 1.3))
    H(c, disc(22, -23, 4), GOLD, edge=1.2)


def stirrup(c):
    H(c, rect(-4, -29, 8, 17), 'umber', edge=1.2)
    f = lambda c: (spline([(0, -16, 1), (12, -8), (20, 14, 1), (20, 22, 1), (-20, 22, 1), (-20, 14, 1),
        (-12, -8)])(c), spline([(0, -7), (-7, -2), (-12, 13, 1), (12, 13, 1), (7, -2)])(c))
    c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD)
    H(c, f, GOLD, glow=.6, cuts=lambda c: stroke(c, meander(-17, 15.5, 6, 5), 'ink', 1))
    c.set_fill_rule(cairo.FILL_RULE_WINDING)


def barding(c):
    H(c, spline([(-13, -24, 1), (3, -27), (14, -14), (25, 8, 1), (20, 17, 1), (10, 15, 1), (2, 6), (-6, 24, 1),
        (-23, 20, 1), (-20, -6)]), 'verm', glow=.4,
        cuts=lambda c: stroke(c, scales(-28, -14, 40, 44, 8), 'lamp', 1.1, .9))
    H(c, spline([(-3, -25, 1), (6, -26), (15, -14), (25, 7, 1), (20, 15, 1), (11, 10), (2, -6)]), GOLD, glow=.6,
        cuts=lambda c: (fill(c, disc(8, -9, 3), 'ink'),
        stroke(c, spline([(3, -18), (12, -4), (20, 12)], False), 'ink', 1.2)))
    H(c, spline([(-2, -24, 1), (2, -32, 1), (6, -24, 1)]), 'verm', edge=1.1)


def hay(c):
    for t, l in ((-46, 32), (-32, 40), (-18, 44), (-5, 48), (9, 46), (22, 42), (36, 38), (48, 30)):
        H(c, moved(spline([(-2.4, 4, 1), (-3.6, -l * .6), (0, -l, 1), (3.6, -l * .6), (2.4, 4, 1)]), 0, 18, t),
            'gold' if abs(t) % 4 else 'jade', edge=1, rim=.7, glow=.5)
    H(c, spline([(-8, 12, 1), (8, 12, 1), (15, 27, 1), (0, 24), (-15, 27, 1)]), 'gold', glow=.4,
        cuts=lambda c: [stroke(c, poly([(x * .5, 12), (x, 28)], False), 'ink', 1) for x in (-8, 0, 8)])
    H(c, notch(-11, 7, 22, 8, 2), 'verm', edge=1.2)


def horn(c):
    H(c, spline([(-26, 10, 1), (-14, 17), (4, 10), (14, -6), (13, -22, 1), (27, -17), (25, 4), (10, 22), (-14, 25),
        (-27, 15, 1)]), 'white', glow=.2, depth=.4,
      cuts=lambda c: [stroke(c, poly(p, False), 'ink', 1.2)
          for p in ([(-12, 14), (-13, 27)], [(2, 8), (8, 24)], [(10, 0), (24, 10)])])
    H(c, moved(disc(0, 0, 9.5), 20, -20, -16, 1, .5), 'verm', edge=1.4)
    stroke(c, spline([(-14, 24), (-8, 30), (8, 28), (12, 20)], False), 'verm', 2)
    H(c, spline([(-28, 9, 1), (-23, 8, 1), (-24, 17, 1), (-29, 16, 1)]), GOLD, edge=1)


# ---------------------------------------------------------------- variations of other drawings

def dyed(c, dyes, draw, *words):
    """Draws another icon with some dyes replaced, for example verm=indigo,gold=white."""
    swaps = [pair.split('=') for pair in dyes.split(',')]
    tables = COLOURS, LIGHT
    before = [dict(t) for t in tables]
    for t, old in zip(tables, before):
        t.update({a: old[b] for a, b in swaps if b in old})
    globals()[draw](c, *words)
    for t, old in zip(tables, before):
        t.clear(); t.update(old)


def torn(c, dyes, draw, *words):
    """The icon for a fragment of an item: a torn part of its picture, and a smaller one beside it."""
    for part in (poly([(-40, -40), (14, -40), (6, -22), (16, -12), (2, -2), (10, 10), (-4, 16), (-8, 40), (-40, 40)]),
                 poly([(22, -4), (40, -12), (40, 40), (2, 40), (6, 22), (18, 14)])):
        c.push_group()
        dyed(c, dyes, draw, *words)
        c.set_operator(cairo.OPERATOR_ATOP); stroke(c, part, 'lamp', 6); stroke(c, part, 'ink', 3)
        c.set_operator(cairo.OPERATOR_DEST_IN); fill(c, part, 'ink')
        c.pop_group_to_source(); c.paint()


# ---------------------------------------------------------------- rare goods

def gown(c, dye):
    """A gown with wide sleeves and a collar of feathers."""
    robe(c, dye)
    for t in (-80, -54, -28, 28, 54, 80):
        H(c, moved(spline([(-2, 0, 1), (-5, 10), (0, 19, 1), (5, 10), (2, 0, 1)]), 0, -22, -t), 'glow', edge=1.1,
            glow=.2, depth=.25, cuts=lambda c, t=t: fill(c, moved(disc(0, 14, 2), 0, -22, -t), dye))
    H(c, disc(0, -19, 4), GOLD, edge=1.1)


def weapon_stone(c, dye, mark):
    """A weapon stone: a round stone in metal claws."""
    for i in range(4):
        H(c, moved(spline([(-8, -18, 1), (-5, -27), (0, -31, 1), (5, -27), (8, -18, 1)]), 0, 0, 45 + 90 * i), GOLD,
            edge=1.3)
    H(c, disc(0, 0, 23), dye, glow=.8, cuts=lambda c: fill(c, spline([(-17, -6), (-9, -18), (-10, -12), (-14, -4)]), 'glow',
        .7))
    text(c, mark, 0, 1, 25, 'glow', .5, outline='ink', ow=1.8)


def sand(c, dye):
    H(c, spline([(-25, 15, 1), (-13, 3), (-4, -13), (2, -18), (8, -9), (14, 3), (25, 15, 1)]), dye, glow=.8,
        cuts=lambda c: fill(c, dots([(-12, 9), (-4, 0), (2, -9), (6, 5), (14, 11), (-2, 11)], 1.6), 'glow'))
    H(c, spline([(-28, 13, 1), (0, 17), (28, 13, 1), (20, 26, 1), (0, 28), (-20, 26, 1)]), 'ink', edge=1,
        cuts=lambda c: stroke(c, meander(-21, 18, 8, 5), 'lamp', 1))
    for x, y, r in ((-15, -12, 4), (14, -17, 5), (18, -3, 3)):
        fill(c, rosette(x, y, r, 4, .35), 'glow'); stroke(c, rosette(x, y, r, 4, .35), 'ink', .8)


def spirit(c, dye, mark):
    """The spirit of a general or a sacred weapon, with the owner's sign."""
    H(c, spline([(0, 27), (-20, 17), (-21, -2), (-10, -12, 1), (-9, -4), (-4, -2), (-4, -17), (8, -30, 1), (7, -17),
        (17, -10), (20, 1, 1), (22, -4, 1), (21, 16)]), dye, glow=.8, depth=.35)
    H(c, disc(0, 8, 13), 'glow', edge=1.2, glow=.3, depth=.1)
    text(c, mark, 0, 8, 18, 'ink', .5)


def charm(c, dye, mark):
    """A strip of paper with a written spell."""
    c.rotate(.1)
    H(c, poly([(-12, -29), (12, -29), (12, 26), (6, 22), (0, 28), (-6, 22), (-12, 26)]), dye, glow=.6, cuts=lambda c: (
        stroke(c, poly([(-9, -30), (-9, 26)], False), 'ink', 1), stroke(c, poly([(9, -30), (9, 26)], False), 'ink', 1),
        stroke(c, spline([(0, 5), (-6, 9), (5, 12), (-4, 16), (3, 20)], False), 'ink', 2)))
    H(c, disc(0, -10, 10), 'glow', edge=1.2, glow=.2, depth=.1)
    text(c, mark, 0, -10, 14, 'verm_d', .5)


def wick(c, lit):
    """A twisted wick. With `lit`, the better version, it burns."""
    for s, col in ((0, 'clay'), (7, 'glow')):
        H(c, moved(spline([(-3, 26, 1), (-8, 12), (-1, 0), (-6, -10), (0, -20, 1), (5, -10), (6, 0), (3, 12), (4, 26, 1)]),
            s - 3, 3), col, edge=1.4, glow=.3, cuts=lambda c, s=s: [stroke(c, poly([(s - 14, y), (s + 8, y + 6)], False), 'ink',
                1.1) for y in range(-14, 28, 7)])
    H(c, notch(-12, 17, 26, 9, 2), GOLD, edge=1.2)
    if lit == '1':
        H(c, spline([(1, -8), (-9, -14), (-7, -24), (2, -35, 1), (10, -23), (10, -14)]), 'verm', glow=1, depth=.2)
        fill(c, spline([(1, -10), (-4, -15), (1, -25, 1), (6, -15)]), 'glow')


def sweets(c, number):
    """Candied fruit on sticks, in a cup."""
    sticks = ((0, 0),) if number == '1' else ((-26, -9), (0, 0), (26, 9))
    for t, x in sticks:
        c.save(); c.translate(x, 14); c.rotate(math.radians(t))
        stroke(c, poly([(0, 8), (0, -42)], False), 'ink', 3.6); stroke(c, poly([(0, 8), (0, -42)], False), 'clay', 1.8)
        for y in (-8, -20, -32):
            H(c, disc(0, y, 7), 'verm', edge=1.2, glow=.9); fill(c, disc(-2.4, y - 2.6, 1.5), 'glow')
        c.restore()
    H(c, spline([(-17, 4, 1), (0, 7), (17, 4, 1), (13, 27, 1), (0, 29), (-13, 27, 1)]), 'jade', glow=.5,
        cuts=lambda c: fill(c, cloud(0, 18, 9, w=.28), 'lamp'))


# ---------------------------------------------------------------- currencies

def wreath(c, mark, dye):
    """A disc with a sign, for currencies without a picture of their own: fame, experience, points."""
    f = both(disc(0, 0, 21), *[disc(math.cos(TAU * i / 10) * 20, math.sin(TAU * i / 10) * 20, 5) for i in range(10)])
    H(c, f, GOLD, glow=.5)
    H(c, disc(0, 0, 17), dye, edge=1.2, rim=.6, glow=.6)
    text(c, mark, 0, 0, 21, 'glow', .5, outline='ink', ow=1.4)




CURRENCIES = dict(gold=ingot, coin=coin, vitality=lambda c: wreath(c, '略', 'jade_d'), zhanhun=soul, prestige=lambda c: wreath(c, '望', 'verm'),
    experience=lambda c: wreath(c, '心', 'indigo'),
                  exp=lambda c: wreath(c, '经', 'jade'), ps=peach,
                      guestexp=lambda c: wreath(c, '客', 'plum'),
                  guild_donate=lambda c: wreath(c, '贡', 'indigo'), fujiadian=lambda c: wreath(c, '富', 'gold'))
PANES = ('white', 'green', 'blue', 'purple', 'orange', 'red', 'dark_red')


def listed():
    """Reads icons.txt: (number, name, drawing) of every line."""
    for line in pathlib.Path(__file__).with_name('icons.txt').read_text(encoding='utf-8').splitlines():
        if line and line[0] != '#':
            number, name, draw, *words = line.split()
            yield number, name, lambda c, draw=draw, words=words: globals()[draw](c, *words)


def piece(draw, size=SIZE, k=1.06):
    p = Canvas(size, size, 3)
    p.c.translate(size / 2, size / 2)
    p.c.scale(size / SIZE * k, size / SIZE * k)
    draw(p.c)
    return p


def rank_marks(q):
    """The corner marks that show the quality. They are drawn again over pictures that hide them."""
    def f(c):
        a = 36
        for fx in (1, -1):
            for fy in (1, -1):
                fill(c, poly([(fx * a, fy * a), (fx * (a - 15), fy * a), (fx * a, fy * (a - 15))]), 'ink')
                fill(c, disc(fx * (a - 4.6), fy * (a - 4.6), 2.2), mix(QUALITY[q][1], 'glow', .5))
    return f


def main():
    first_sheet, second_sheet = Sheet('res/images/goodsIcon/goodIcons'), Sheet('res/images/goodsIcon/goodIcons_1')
    icons = {}
    for number, _, draw in listed():
        sheet = first_sheet if int(number) < IN_FIRST_SHEET else second_sheet
        sheet.add(number + '.png', piece(draw))
        icons[number] = draw
    second_sheet.save()

    first_sheet.add('82010101.png', piece(icons['25']))         # for goods without an icon
    first_sheet.add('91170001.png', piece(icons['33']))         # for costs
    for name, draw in CURRENCIES.items():
        first_sheet.add(name + '.png', piece(draw))
    for quality, name in enumerate(PANES):
        first_sheet.add(name + '.png', piece(lambda c: cell(c, 0, 0, 78, quality), k=1))
        if quality < 5:
            first_sheet.add('quality_%d.png' % quality, piece(rank_marks(quality), k=1))
    first_sheet.save()


if __name__ == '__main__':
    main()
