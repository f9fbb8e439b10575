"""Weapons of monsters and other people. Those of heroes are in puppet.py. The pivot is the grip, and the blade points
up."""
from puppet import *


def broadsword(c, l=70):
    hide(c, spline([(-3, -6, 1), (3, -6, 1), (5, -l * .5), (12, -l * .9), (11, -l - 6, 1), (2, -l + 2), (-5, -l * .6)]), 'white', edge=1.4, rim=1, glow=.1, depth=.3,
         cuts=lambda c: (stroke(c, spline([(-.6, -8), (-1, -l * .55), (5, -l + 1)], False), 'ink', 1), fill(c, dots([(6.4, -l * .80), (4.6, -l * .66)], 1.7), 'ink')))
    hide(c, rect(-6, -7, 12, 4), 'soot', edge=1, rim=.7)
    hide(c, rect(-2, -4, 4, 16), 'soot', edge=.6, rim=.7)
    ribbon(c, [(0, 12), (-6, 18), (-4, 27), (-12, 33)], [2, 4, 4.4, 1], 'verm')


def bow(c, drawn=False):
    """A bow held upright, which shoots to the right. If `drawn`, there is an arrow on the string."""
    c.scale(1.16, 1.2)
    tip = -11 if drawn else -8
    back = -34 if drawn else tip
    stroke(c, poly([(tip, -36), (back, 0), (tip, 36)], False), 'ink', 2)
    stroke(c, poly([(tip, -36), (back, 0), (tip, 36)], False), 'glow', .9)
    if drawn:
        stroke(c, poly([(back, 0), (18, 0)], False), 'lamp', 3); stroke(c, poly([(back, 0), (18, 0)], False), 'ink', 1.7)
        hide(c, poly([(27, 0), (17, -3.4), (17, 3.4)]), 'white', edge=.8, rim=.8)
        hide(c, poly([(back, 0), (back - 5, -3.6), (back + 4, -3), (back + 8, 0), (back + 4, 3), (back - 5, 3.6)]), 'verm', edge=.7, rim=.6)
    hide(c, taper([(tip - 3, -39), (tip + 3, -30), (3, -14), (0, 0), (3, 14), (tip + 3, 30), (tip - 3, 39)], [2.4, 4.6, 5.4, 5, 5.4, 4.6, 2.4]), 'umber', edge=1.1, rim=.9,
         cuts=lambda c: fill(c, rect(-6, -4, 14, 8), 'lamp'))


def quiver(c):
    for x, y in ((-3, -20), (0, -23), (3, -20)):
        stroke(c, poly([(x * .6, 0), (x, y)], False), 'ink', 1.6)
        hide(c, poly([(x - 2.4, y - 4), (x + 2.4, y - 4), (x + 1.6, y + 5), (x - 1.6, y + 5)]), 'white', edge=.6, rim=.5)
    hide(c, spline([(-5.4, -10, 1), (5.4, -10, 1), (4.4, 24, 1), (0, 26), (-4.4, 24, 1)]), 'umber', edge=1.2, rim=.9, cuts=lambda c: fill(c, rect(-8, -5, 16, 3), 'lamp'))


def hook(c, l=150):
    top, end = -l * .58, l * .42
    hide(c, poly([(-1.6, top), (1.6, top), (1.6, end), (-1.6, end)]), 'soot', edge=.4, rim=.9)
    hide(c, spline([(-2, top + 4, 1), (0, top - 22, 1), (3, top - 6), (12, top - 4), (17, top + 8, 1), (10, top + 5), (3, top + 6, 1)]), 'white', edge=1.3, rim=1, glow=.1, depth=.3)
    tassel(c, 0, top + 8, 13, 'ash')


def axe(c, l=150):
    top, end = -l * .60, l * .40
    hide(c, poly([(-2.2, top - 6), (2.2, top - 6), (2.2, end), (-2.2, end)]), 'soot', edge=.5, rim=1)
    for y in (-30, -24, 18, 24):
        stroke(c, poly([(-2, y), (2, y)], False), 'lamp', 1.6)
    for s in (1, -1):
        hide(c, moved(spline([(1, 4, 1), (9, 2), (20, -12, 1), (30, 6), (27, 26), (16, 38, 1), (10, 22), (1, 20, 1)]), 0, top, 0, s, 1), 'white', edge=1.5, rim=1, glow=.1, depth=.35, cuts=lambda c, s=s: (
            stroke(c, moved(spline([(20, -8), (26, 8), (24, 24), (16, 34)], False), 0, top, 0, s, 1), 'ink', 1.2),
            fill(c, moved(cloud(12.6, 12, 7, w=.28), 0, top, 0, s, 1), 'ink')))
    hide(c, spline([(0, top - 26, 1), (4.6, top - 10), (2, top - 3, 1), (-2, top - 3, 1), (-4.6, top - 10)]), 'white', edge=1.2, rim=.9, glow=.1)
    tassel(c, 0, top + 24, 16, 'verm')



def shaft(c, top, end, w=1.8, dye='soot', rings=()):
    hide(c, poly([(-w, top), (w, top), (w, end), (-w, end)]), dye, edge=.5, rim=.9)
    for y in rings:
        stroke(c, poly([(-w, y), (w, y)], False), 'lamp', 1.5)


def hammer(c, l=104, dye='ash'):
    """A round iron hammer on a pole."""
    top = -l * .62
    shaft(c, top, l * .38, 2.2, rings=(-22, -16, 18))
    hide(c, spline([(-24, top - 15, 1), (0, top - 18), (24, top - 15, 1), (27, top), (24, top + 15, 1), (0, top + 18),
        (-24, top + 15, 1), (-27, top)]),
        dye, edge=1.6, rim=1, cuts=lambda c: (stroke(c, poly([(-16, top - 20), (-16, top + 20)], False), 'ink', 1.6),
            stroke(c, poly([(16, top - 20), (16, top + 20)], False), 'ink', 1.6),
                fill(c, cloud(0, top, 10, w=.28), 'ink')))


def mace(c, l=92, dye='umber'):
    """A club with spikes."""
    spikes = [(x * s, -l * q) for s in (1, -1) for q, x in ((.42, 13), (.58, 17), (.74, 18), (.9, 16))]
    for x, y in spikes:
        hide(c, poly([(x * .2, y - 5), (x, y - 2), (x * .2, y + 5)]), 'white', edge=.9, rim=.9)
    hide(c, spline([(-2.6, 14, 1), (2.6, 14, 1), (3.4, -l * .3), (8.6, -l * .6), (7.6, -l * .92), (0, -l),
        (-7.6, -l * .92), (-8.6, -l * .6), (-3.4, -l * .3)]),
        dye, edge=1.4, rim=1, cuts=lambda c: fill(c, dots([(0, -l * .5), (0, -l * .66), (0, -l * .82)], 1.7), 'lamp'))


def staff(c, l=120, dye='verm_d'):
    shaft(c, -l * .56, l * .44, 2.4, dye)
    for y in (-l * .56, l * .44 - 14):
        hide(c, rect(-3.4, y, 6.8, 14), 'ash', edge=1, rim=.8)


def ladle(c, l=88, dye='ash'):
    """A very long ladle."""
    shaft(c, -l * .74, l * .22, 1.9, 'umber', (-8, 8))
    top = -l * .74
    hide(c, spline([(-4, top + 2, 1), (22, top - 2, 1), (20, top + 13), (9, top + 18), (-2, top + 13)]), dye, edge=1.4,
        rim=1)
    hide(c, spline([(-4, top + 2), (9, top - 3), (22, top - 2), (10, top + 4)]), 'verm', edge=1, rim=.7, glow=.7)


def umbrella(c, open=False, dye='verm', l=92):
    """An umbrella of oiled paper, closed or open."""
    shaft(c, -l, 22, 1.6, 'umber')
    if open:
        rib = [(x * 46, -l + 12 + abs(x)**2.2 * 26) for x in (-1, -.6, -.2, .2, .6, 1)]
        scallop = [p for a, b in zip(rib, rib[1:]) for p in ((*a, 1),
            ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2 - 5))] + [(*rib[-1], 1)]
        hide(c, spline([*scallop, (28, -l - 6), (0, -l - 15, 1), (-28, -l - 6)]), dye, edge=1.6, rim=1.1, glow=.6,
            cuts=lambda c: (
            [stroke(c, spline([(0, -l - 15), (x * .6, -l - 4), (x, y)], False), 'ink', 1.1) for x, y in rib],
            stroke(c, spline([(-50, -l + 20), (-24, -l + 4), (0, -l - 1), (24, -l + 4), (50, -l + 20)], False), 'lamp',
                1.6)))
    else:
        hide(c, spline([(0, -l - 8, 1), (6, -l * .8), (9, -l * .34, 1), (3, -l * .28), (0, -l * .34, 1), (-4, -l * .28),
            (-9, -l * .34, 1), (-6, -l * .8)]),
            dye, edge=1.3, rim=1, glow=.5, cuts=lambda c: [stroke(c, poly([(0, -l - 4), (x, -l * .3)], False), 'ink',
                1) for x in (-4, 1, 5)])
    hide(c, disc(0, -l - (15 if open else 8), 2.6), 'lamp', edge=.8, rim=.7)


def whip_grip(c, dye='verm'):
    hide(c, rect(-2.2, -11, 4.4, 22), 'soot', edge=.6, rim=.8)
    hide(c, disc(0, 12, 3), dye, edge=.8, rim=.7)


def lash(c, dye='soot', l=96):
    """The long end of a whip, attached to the grip like cloth."""
    hide(c, taper([(0, 0), (l * .3, -7), (l * .62, 3), (l, -3)], [4.4, 4, 3.2, .8]), dye, edge=.5, rim=.9)
    for q in (.2, .42, .64):
        stroke(c, poly([(l * q, -9), (l * q + 1, 5)], False), 'lamp', .8, .5)


def cymbal(c, dye='gold_d', r=17):
    hide(c, disc(0, -4, r), dye, edge=1.5, rim=1.1, glow=.6, cuts=lambda c: (stroke(c, disc(0, -4, r * .72), 'lamp', 1),
        stroke(c, disc(0, -4, r * .4), 'ink', 1.2)))
    hide(c, disc(0, -4, r * .28), dye, edge=.9, rim=.7)
    tassel(c, 0, 2, 15, 'verm', 12)


def bell(c, dye='gold_d', l=100):
    """A temple bell on a staff."""
    shaft(c, -l * .6, l * .3, 1.9, 'umber')
    stroke(c, spline([(0, -l * .6), (4, -l * .74), (15, -l * .72), (17, -l * .62)], False), 'lamp', 5)
    stroke(c, spline([(0, -l * .6), (4, -l * .74), (15, -l * .72), (17, -l * .62)], False), 'soot', 3.2)
    x, y = 17, -l * .6
    hide(c, spline([(x - 4, y, 1), (x + 4, y, 1), (x + 10, y + 12), (x + 11, y + 24), (x + 15, y + 30, 1), (x, y + 27),
        (x - 15, y + 30, 1), (x - 11, y + 24),
        (x - 10, y + 12)]), dye, edge=1.4, rim=1, glow=.6, cuts=lambda c: (stroke(c,
            spline([(x - 14, y + 21), (x, y + 19), (x + 14, y + 21)], False), 'lamp', 1.3),
            fill(c, cloud(x, y + 13, 6, w=.28), 'ink')))
    hide(c, disc(x, y + 31, 3), 'soot', edge=.6, rim=.8)


def paper_lamp(c, x=0, y=0, dye='verm', k=1):
    """A small round lantern that hangs at (x, y)."""
    c.save(); c.translate(x, y); c.scale(k, k)
    halo(c, 0, 14, 34, 'lamp', .6)
    hide(c, spline([(-7, 3, 1), (7, 3, 1), (14, 9), (14, 20), (7, 26, 1), (-7, 26, 1), (-14, 20), (-14, 9)]), dye,
        edge=1.3, rim=1, glow=.95, depth=.25,
        cuts=lambda c: [stroke(c, spline([(q * .5, 2), (q, 14), (q * .5, 27)], False), 'ink', .9, .7) for q in (-8, 0,
            8)])
    for t in (0, 25):
        hide(c, rect(-7.5, t, 15, 4), 'ink', edge=.6, rim=.7)
    tassel(c, 0, 29, 13, dye)
    c.restore()


def lantern_pole(c, l=104, dye='verm'):
    shaft(c, -l * .62, l * .38, 1.8, 'umber')
    for w, col in ((4.6, 'lamp'), (2.8, 'soot')):
        stroke(c, spline([(0, -l * .6), (6, -l * .74), (20, -l * .7)], False), col, w)
    paper_lamp(c, 20, -l * .69, dye)


def glaive(c, l=150, dye='white'):
    """A broad blade on a pole."""
    top = -l * .56
    shaft(c, top, l * .44, 2, rings=(-24, -18, 20))
    hide(c, spline([(-3, top + 2, 1), (3, top + 2, 1), (9, top - 8, 1), (15, top - 26), (10, top - 50, 1),
        (2, top - 36), (-4, top - 30, 1), (-8, top - 22, 1), (-3, top - 14)]),
        dye, edge=1.4, rim=1, glow=.1, depth=.3, cuts=lambda c: stroke(c,
            spline([(4, top - 4), (10, top - 24), (7, top - 42)], False), 'ink', 1))
    tassel(c, 0, top + 4, 15, 'verm', 8)


def ghost_sabre(c, l=92, dye='white'):
    """The executioner's broad blade: rings in its back, a face at its root."""
    hide(c, spline([(-5, -10, 1), (7, -10, 1), (10, -l * .5), (20, -l * .86, 1), (14, -l - 8, 1), (5, -l + 4),
        (-8, -l * .9), (-9, -l * .5)]), dye, edge=1.6, rim=1.1,
        glow=.1, depth=.35, cuts=lambda c: (stroke(c, spline([(2, -12), (4, -l * .5), (13, -l * .9)], False), 'ink',
            1.1), fill(c, cloud(0, -l * .34, 6, w=.3), 'ink')))
    for q in (.42, .6, .78):
        stroke(c, disc(-9, -l * q, 4), 'ink', 3.2); stroke(c, disc(-9, -l * q, 4), 'gold', 1.6)
    hide(c, spline([(-11, -11, 1), (0, -16), (12, -11, 1), (7, -3, 1), (-6, -3, 1)]), 'gold', edge=1.1, rim=.9,
        cuts=lambda c: fill(c, dots([(-3, -9), (4, -9)], 1.5), 'verm'))
    hide(c, rect(-2.2, -4, 4.4, 20), 'soot', edge=.7, rim=.8)
    ribbon(c, [(0, 16), (-8, 22), (-5, 34), (-16, 42)], [2, 5, 5, 1], 'verm')


def wine_jar(c, x=0, y=0):
    """A sealed jar with its middle at (x, y)."""
    c.translate(x, y)
    hide(c, spline([(-7, -15, 1), (7, -15, 1), (18, -3), (15, 13), (8, 20, 1), (-8, 20, 1), (-15, 13), (-18, -3)]),
        'clay', edge=1.5, rim=1, glow=.5)
    hide(c, disc(1, 1, 8.6), 'glow', edge=1.1, rim=0)
    text(c, '酒', 1, 1, 11.5, 'ink', .5)
    hide(c, spline([(-10, -20, 1), (0, -24), (10, -20, 1), (8, -12, 1), (-8, -12, 1)]), 'verm', edge=1.3, rim=.9)


def broken_flag(c, l=150):
    """The pole of a flag with an iron point. Only shreds are left of the cloth."""
    top = -l * .6
    hide(c, spline([(0, top + 8, 1), (14, top + 6), (31, top + 12, 1), (20, top + 15), (25, top + 21, 1), (13, top + 19),
        (18, top + 30, 1), (9, top + 27), (11, top + 42, 1), (0, top + 38, 1)]), 'indigo', edge=1.2, rim=.9,
        cuts=lambda c: stroke(c, poly([(4, top + 4), (4, top + 42)], False), 'lamp', 1.2))
    shaft(c, top, l * .4, 1.8, rings=(top + 8, top + 38, -14, 20))
    hide(c, spline([(0, top - 20, 1), (5, top - 8), (2.2, top + 2, 1), (-2.2, top + 2, 1), (-5, top - 8)]), 'white',
        edge=1.2, rim=1, glow=.1)
