"""Mounts, and objects on battle fields. In the names of legs, N and F stand for the near and the far fore leg, 2N and
2F for the hind legs."""
from monsters import *
import icons as I

APPLE = mix('indigo', 'white', .34)          # colour of a dapple grey horse, mixed from the palette's dyes


def steed(dye, head, tail, hoof='ink', cuts=None, cloth='verm', socks=None, stout=1.0, tall=1.0):
    """A mount with a saddle, or without `cloth` a wild animal. `head` and `tail` are drawn around the point where they
    join the body."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def body(c):
        hide(c, spline([(-56, -6), (-54, -24), (-38, -33), (-12, -28), (16, -30), (38, -35), (54, -24), (55, -4),
            (42, 12), (16, 15), (-12, 13), (-34, 16), (-50, 9)]), dye, edge=1.6, rim=1.1, cuts=cuts)
        if not cloth:
            return
        hide(c, spline([(-26, -31, 1), (-6, -29), (16, -32, 1), (22, -4, 1), (10, 2, 1), (-2, -3, 1), (-14, 3, 1),
            (-27, -2, 1)]), cloth, edge=1.4, rim=1, cuts=lambda c: (
                stroke(c, spline([(-27, -7), (-14, -3), (-2, -9), (10, -4), (22, -10)], False), 'lamp', 2.2),
                fill(c, cloud(-3, -18, 11, w=.25), 'lamp')))
        hide(c, spline([(-20, -31, 1), (-24, -38), (-16, -36), (-4, -32), (8, -36), (15, -41), (13, -31, 1),
            (-4, -27)]), 'soot', edge=1.1, rim=.9)
        stroke(c, spline([(21, -22), (40, -14), (54, -12)], False), 'ink', 3.4); stroke(c,
            spline([(21, -22), (40, -14), (54, -12)], False), 'gold', 1.7)
    add('torso', None, 0, 0, 20, body)
    add('head', 'torso', 44, -20, 19, head)
    add('tail', 'torso', -52, -20, 4, tail, sway=.7)
    for n, x, z, far in (('legF', 44, 6, True), ('leg2F', -32, 5, True), ('legN', 35, 24, False),
        ('leg2N', -40, 23, False)):
        hind = '2' in n
        tone = dim(dye, far) if isinstance(dye, str) else mix(dye, 'ink', .42 if far else 0)

        def up(c, hind=hind, tone=tone):
            hide(c, spline([(-15, -14), (0, -20), (14, -12), (13, 6), (7, 20), (6, 31), (-5, 31), (-7, 18),
                (-14, 4)] if hind else [(-11, -14), (0, -18), (11, -12), (10, 6), (6, 20), (5.6, 31), (-5, 31),
                    (-7, 18), (-10, 2)]), tone, edge=1.3, rim=1)

        def low(c, tone=tone, far=far):
            hide(c, spline([(-5, -4), (5, -4), (4, 10), (4.4, 25), (9, 30, 1), (-6, 30, 1), (-4.4, 12)]), tone,
                edge=1.2, rim=1, cuts=lambda c: fill(c, rect(-9, 13, 20, 10), dim(socks, far)) if socks else None)
            hide(c, spline([(-6, 28, 1), (8, 28, 1), (12, 36, 1), (-7, 36, 1)]), hoof, edge=1, rim=.9)
        add(n, None, x, 4, z, lambda c, up=up: (c.scale(stout, tall), up(c)))
        add(n.replace('leg', 'shin'), n, 0, 30 * tall, z - .5, lambda c, low=low: (c.scale(stout, tall), low(c)))
    return Puppet(P, feet=('shinN', 'shin2N'), sole=36 * tall)


def horse_head(c):
    c.translate(4, -16); c.scale(1.2, 1.2)
    hide(c, spline([(-22, 30, 1), (-16, 6), (-11, -8), (-6, -18), (-6, -29, 1), (0, -21), (5, -28, 1), (7, -17),
        (16, -6), (24, 4), (21, 11), (13, 10, 1), (6, 6), (5, 14), (10, 30, 1)]), APPLE, edge=1.4, rim=1,
        cuts=lambda c: (
            fill(c, taper([(4, -12), (8, -10), (11, -8)], [1, 4, 1]), 'ink'), fill(c, disc(20, 4, 1.4), 'ink'),
            stroke(c, spline([(13, -10), (8, -2), (4, 4)], False), 'verm', 2.4),
            stroke(c, spline([(17, 10), (14, 3), (19, -4)], False), 'verm', 2.2)))
    hide(c, spline([(-4, -25, 1), (-15, -20, 1), (-14, -14, 1), (-24, -9, 1), (-20, -3, 1), (-29, 5, 1), (-23, 10, 1),
        (-30, 22, 1), (-16, 20), (-11, -4)]), 'ink', edge=1, rim=.9, cuts=strands([(-8, -16), (-14, 0), (-18, 14)]))
    tassel(c, 4, 4, 12, 'verm')


def dyed(draw, before, dye):
    """Draws a head with one dye replaced by another."""
    def f(c):
        scope = draw.__globals__
        paint = scope['hide']
        scope['hide'] = lambda c, shape, colour, **k: paint(c, shape, dye if colour == before else colour, **k)
        try:
            draw(c)
        finally:
            scope['hide'] = paint
    return f


def horse_tail(c):
    locks(c, [(4, -2, 1), (-10, -6), (-22, 6), (-22, 26), (-32, 46, 1), (-16, 40), (-8, 20), (-2, 8)],
        strands([(0, 0), (-13, 4), (-17, 30)], [(2, 3), (-8, 10), (-12, 28)]))


def curls(c, places, dye):
    for x, y, r in places:
        hide(c, disc(x, y, r), dye, edge=1.3, rim=.9, cuts=lambda c, x=x, y=y,
            r=r: stroke(c, poly(spiral(x, y, 1, r * .66, 1.4), False), 'lamp', 1.4))


def lion_head(c):
    """The lion of the new year's dance: a collar of curls, a broad laughing mouth."""
    c.translate(6, -14); c.scale(1.3, 1.3)
    hide(c, spline([(18, 30), (2, 40), (-18, 36), (-32, 18), (-33, -6), (-22, -26), (-2, -33), (12, -26), (4, 0)]),
        'jade', edge=1.5, rim=1.1)
    curls(c, [(10, 27, 7), (-3, 32, 7.4), (-17, 28, 7.6), (-26, 16, 7.6), (-28, 1, 7.6), (-23, -13, 7.4), (-12, -23, 7),
        (2, -26, 6.6), (-8, 18, 7), (-15, 4, 7)], 'jade')
    hide(c, spline([(-6, 12), (-8, -6), (-2, -17), (10, -20), (20, -14, 1), (29, -12), (33, -5), (30, 0, 1), (15, 1, 1),
        (19, 9, 1), (28, 9, 1), (25, 18), (10, 22), (-2, 20)]), 'white', edge=1.5, rim=1.1, glow=.1, depth=.3,
        cuts=lambda c: (
            fill(c, spline([(11, 2), (29, 0), (28, 10), (19, 10)]), 'verm'),
            [fill(c, poly([(x, -1), (x + 4, -1), (x + 2, 4.6)]), 'glow') for x in (17, 23)],
            stroke(c, poly(spiral(2, 8, 1, 5, 1.2), False), 'verm', 1.6)))
    fill(c, disc(11, -8, 5), 'ink'); fill(c, disc(11, -8, 3.7), 'glow'); fill(c, disc(12.6, -7.6, 2), 'ink')
    fill(c, taper([(3, -15), (10, -17), (18, -13)], [1, 4.6, 1]), 'verm'); hide(c, disc(30, -7, 3.6), 'verm', edge=.8,
        rim=.7)


def lion_tail(c):
    hide(c, spline([(6, 4, 1), (-8, 8), (-20, 2), (-34, 8, 1), (-30, -6), (-42, -16, 1), (-29, -20), (-32, -38, 1),
        (-16, -28), (-8, -14), (6, -6, 1)]), 'jade', edge=1.4, rim=1.1,
        cuts=lambda c: [stroke(c, poly(spiral(x, y, 1, 5.6, 1.3), False), 'lamp', 1.5) for x,
            y in ((-19, -12), (-22, -2), (-10, -2))])


def qilin_head(c):
    """A dragon's face with antlers, beard and a mane of flames."""
    c.translate(6, -20); c.scale(1.12, 1.12)
    hide(c, spline([(4, 26, 1), (-8, 24, 1), (-16, 30, 1), (-18, 18, 1), (-29, 18, 1), (-24, 6, 1), (-34, -2, 1),
        (-22, -8, 1), (-28, -20, 1), (-12, -18), (0, -8)]), 'gold', edge=1.5, rim=1, glow=.7,
        cuts=strands([(-12, 20), (-8, 6), (0, -4)], [(-22, 4), (-12, -2), (-4, -8)]))
    for x, k in ((0, 1), (9, .8)):
        f = moved(taper([(0, 0), (-8, -14), (-20, -24), (-22, -34)], [5, 4, 3, .6]), x, -18, 0, k)
        g = moved(taper([(-9, -16), (-6, -26), (-9, -33)], [3, 2.6, .5]), x, -18, 0, k)
        hide(c, both(f, g), 'white', edge=1, rim=1)
    hide(c, spline([(-8, 22), (-10, 0), (-6, -16), (6, -20), (15, -13), (24, -12), (29, -17), (36, -12), (35, -3),
        (28, 0, 1), (15, 1, 1), (18, 7, 1), (27, 8, 1), (22, 14), (8, 14), (2, 24)]), 'jade', edge=1.5, rim=1.1,
        cuts=lambda c: (
            stroke(c, scales(-14, 0, 22, 26, 7), 'lamp', 1, .8),
            [fill(c, poly([(x, 0), (x + 3.6, 0), (x + 1.8, 5)]), 'glow') for x in (17, 23)],
            fill(c, disc(32, -10, 1.5), 'ink')))
    fill(c, disc(10, -9, 4.6), 'ink'); fill(c, disc(10, -9, 3.4), 'glow'); fill(c, disc(11.4, -8.6, 1.8), 'verm')
    ribbon(c, [(30, -2), (40, 6), (36, 18), (44, 26)], [2.6, 3, 2, .4], 'gold', .8)


def qilin_tail(c):
    hide(c, spline([(4, 0, 1), (-10, 4), (-20, -6), (-18, -24, 1), (-26, -16), (-30, -38, 1), (-38, -18), (-46, -26, 1),
        (-40, 0), (-24, 12), (-6, 10)]), 'gold', edge=1.4, rim=1, glow=.7,
        cuts=strands([(0, 4), (-18, 4), (-30, -12)], [(-6, 7), (-24, 8), (-38, -8)]))


def dapple():
    return steed(APPLE, horse_head, horse_tail, cuts=lambda c: fill(c,
        dots([(-44, -18), (-36, -24), (-47, -8), (-36, -10), (34, -24), (46, -20), (44, -8), (34, 4), (-38, 4)], 2),
        'white', .55), socks='white')


def snow_lion():
    return steed('white', lion_head, lion_tail, 'jade',
        lambda c: [stroke(c, poly(spiral(x, y, 1, 6, 1.3), False), 'jade', 1.6) for x,
            y in ((-42, -16), (-40, 3), (42, -20), (40, 2))], 'verm', 'jade', 1.45)


def qilin():
    return steed('jade', qilin_head, qilin_tail, 'gold',
        lambda c: stroke(c, scales(-60, -36, 122, 54, 9), 'lamp', 1.1, .75), 'verm', 'gold')


def ember():
    """A red horse with golden hoofs."""
    return steed('verm', dyed(horse_head, APPLE, 'verm'), horse_tail, 'gold',
        lambda c: fill(c, both(cloud(-40, -8, 13, w=.26), cloud(42, -6, 11, -1, w=.26)), 'lamp'), 'indigo', 'gold')


def stag():
    """A golden deer with a jade saddle cloth."""
    return steed('gold', dyed(deer_head, 'clay', 'gold'), stub('white', 11), 'ink',
        lambda c: fill(c, dots([(-46, -14), (-38, -24), (-36, -8), (34, -25), (46, -20), (42, -6), (34, 4), (-40, 4)], 2.8),
            'white'), 'jade', 'white', .95, 1.06)


# ---------------------------------------------------------------- animals for the hunt

def rabbit_head(c):
    c.translate(8, -8); c.scale(1.5, 1.5)
    for x, t in ((-6, -34), (1, -16)):
        hide(c, moved(spline([(0, 2), (-7, -16), (-3, -38), (4, -38), (7, -16)]), x, -12, t), 'white', edge=1.5,
            rim=1.1, glow=.1, cuts=lambda c, x=x, t=t: fill(c, moved(taper([(0, -6), (0, -32)], [5, 2]), x, -12, t),
                'verm', .5))
    hide(c, spline([(-16, 12), (-14, -10), (2, -18), (17, -9), (22, 1), (16, 9), (2, 14)]), 'white', edge=1.5, rim=1.1,
        glow=.1, depth=.3, cuts=lambda c: stroke(c, poly([(21, 3), (13, 5)], False), 'ink', 1.4))
    eye(c, 7, -5, 2.8); fill(c, disc(21, -1, 1.8), 'verm')


def deer_head(c):
    c.translate(4, -14); c.scale(1.1, 1.1)
    hide(c, spline([(-20, 30, 1), (-14, 4), (-8, -18), (4, -26), (16, -18), (30, -8), (29, -2), (14, -1), (6, 4),
        (5, 16), (10, 30, 1)]), 'clay', edge=1.5, rim=1.1)
    hide(c, moved(petal(0, 0, 20, 9, -70), -4, -20), 'clay', edge=1.2, rim=1)
    for x in (0, 7):
        g = both(moved(taper([(0, 0), (-3, -16), (-12, -30), (-8, -42)], [4, 3.6, 3, .6]), x, -22),
            moved(taper([(-4, -18), (6, -28), (7, -37)], [3, 2.6, .5]), x, -22))
        hide(c, g, 'umber', edge=.9, rim=1)
    eye(c, 9, -14, 2.3); fill(c, disc(29, -6, 2.2), 'ink')


def boar_head(c):
    c.translate(10, 6); c.scale(1.25, 1.25)
    hide(c, spline([(-24, 18), (-22, -12), (-8, -24), (8, -18), (24, -6), (38, -4, 1), (39, 7, 1), (24, 9), (8, 18),
        (-8, 22)]), 'soot', edge=1.6, rim=1.2, cuts=lambda c: fill(c, dots([(35, -1), (35, 4)], 1.4), 'lamp'))
    hide(c, spline([(18, 6, 1), (27, 6, 1), (33, -10, 1), (24, -2)]), 'white', edge=1.1, rim=1, glow=.1)
    hide(c, moved(petal(0, 0, 18, 11, -30), -8, -17), 'soot', edge=1.3, rim=1)
    hide(c, spline([(-8, -24, 1), (-16, -34, 1), (-17, -24, 1), (-28, -30, 1), (-26, -18, 1), (-34, -18, 1),
        (-26, -8, 1)]), 'verm_d', edge=1.1, rim=.9)
    eye(c, 6, -7, 2.4)


def bear_head(c):
    c.translate(12, -2); c.scale(1.4, 1.4)
    hide(c, disc(-8, -20, 7), 'soot', edge=1.5, rim=1.1)
    hide(c, spline([(-22, 16), (-20, -12), (-4, -23), (12, -16), (24, -6), (30, 0), (27, 9), (12, 12), (-4, 20)]),
        'soot', edge=1.6, rim=1.2, cuts=lambda c: (fill(c, spline([(14, -4), (32, -4), (32, 12), (14, 10)]), 'clay'),
            stroke(c, spline([(28, 5), (20, 7), (13, 4)], False), 'ink', 1.6)))
    fill(c, disc(28, -1, 3), 'ink'); eye(c, 8, -8, 2.3)


def stub(dye, r=8):
    return lambda c: hide(c, spline([(5, 4), (-r, r * .6), (-r * 1.5, -r * .4), (-r * .6, -r), (5, -5)]), dye, edge=1.3,
        rim=1)


def wild(dye, head, tail, stout, tall, cuts=None):
    return lambda: steed(dye, head, tail, 'ink', cuts, None, None, stout, tall)


rabbit = wild('white', rabbit_head, stub('white', 11), 1.5, .55)
deer = wild('clay', deer_head, stub('white', 8), .85, 1.05,
    lambda c: fill(c, dots([(-40, -20), (-28, -25), (-14, -20), (0, -24), (14, -21), (28, -26), (-32, -12), (-8, -10),
        (20, -12), (42, -22)], 2.6), 'white'))
boar = wild('soot', boar_head, stub('soot', 9), 1.4, .55,
    lambda c: [stroke(c, poly([(x, -26), (x - 6, -18)], False), 'lamp', 1.4, .6) for x in range(-44, 50, 11)])
bear = wild('soot', bear_head, stub('soot', 8), 1.8, .72,
    lambda c: fill(c, spline([(36, -8), (52, -12), (50, 4), (38, 8)]), 'clay', .8))


# ---------------------------------------------------------------- objects

def thing(draw, x=0, y=0, *more):
    """A figure that consists of one piece on the ground. `more` are further Parts on it."""
    return Puppet([Part('torso', None, x, y, 20, draw), *more], feet=())


def scaled(draw, k, dx=0, dy=0):
    return lambda c: (c.translate(dx, dy), c.scale(k, k), draw(c))


def lamp_stand():
    """The lamp that players guard: a lantern on a carved foot."""
    def foot(c):
        halo(c, 0, -110, 70, 'lamp', .5)
        hide(c, spline([(-30, 0, 1), (-26, -9, 1), (-9, -14), (-6, -70, 1), (-14, -78, 1), (14, -78, 1), (6, -70, 1),
            (9, -14), (26, -9, 1), (30, 0, 1)]), 'ink', edge=1.4, rim=1.2,
            cuts=lambda c: (fill(c, cloud(0, -6, 12, w=.25), 'lamp'),
                stroke(c, poly([(-5, -30), (5, -30)], False), 'lamp', 1.6),
                stroke(c, poly([(-5, -52), (5, -52)], False), 'lamp', 1.6)))
    lotus_ = Part('lotus', 'torso', 0, -78, 21, lambda c: [hide(c, petal(0, 4, 30, 15, t), 'verm', edge=1.3, rim=1,
        glow=.7) for t in (-78, 78, -44, 44, 0)])
    flame = Part('flame', 'torso', 0, -102, 22, lambda c: hide(c,
        spline([(0, 12), (-11, 6), (-9, -8), (-2, -14), (-3, -36, 1), (7, -18), (12, -4), (10, 8)]), 'lamp', edge=1.4,
        rim=2, glow=1, cuts=lambda c: fill(c, spline([(0, 10), (-5, 3), (0, -12, 1), (6, 2)]), 'glow')), sway=.4)
    return thing(foot, 0, 0, lotus_, flame)


def cart():
    """The cart that players escort: a chest and a flag on two wheels."""
    def wheel(far):
        def f(c):
            hide(c, disc(0, 0, 24), 'soot' if far else 'umber', edge=3, rim=1.1,
                cuts=lambda c: [stroke(c, moved(poly([(0, -24), (0, 24)], False), 0, 0, a), 'ink' if far else 'lamp',
                    2.4) for a in (0, 45, 90, 135)])
            hide(c, disc(0, 0, 5.5), 'gold', edge=1.2, rim=.8)
        return f

    def load(c):
        hide(c, poly([(-62, -6), (70, -12), (70, -6), (-62, 2)]), 'umber', edge=1.3, rim=1)
        c.save(); c.translate(-8, -34); c.scale(1.5, 1.24); I.chest(c); c.restore()
    return Puppet([Part('torso', None, 0, 0, 20, load),
        Part('flag', 'torso', -46, -8, 18, scaled(lambda c: I.banner(c, 'verm', '镖'), 1.35, 16, -34), sway=.3),
        Part('wheel1', None, 4, 12, 24, wheel(False)), Part('wheel2', None, 16, 10, 8, wheel(True))],
        feet=())


def toad():
    """A golden toad on a heap of coins."""
    def body(c):
        c.scale(2.1, 2.1)
        hide(c, spline([(-28, 12, 1), (-27, -4), (-14, -18), (2, -21), (14, -16), (26, 2), (24, 12, 1), (0, 16)]),
            'gold', edge=1.3, rim=.9, glow=.8, cuts=lambda c: fill(c,
                dots([(-14, -8), (-5, -13), (-18, 1), (-8, -1), (4, -10), (-2, 5)], 2.2), 'ink'))

    def head(c):
        c.scale(2.1, 2.1)
        hide(c, spline([(-10, 8), (-10, -8), (0, -16), (10, -12), (18, -2), (12, 8), (0, 12)]), 'gold', edge=1.3,
            rim=.9, glow=.8, cuts=lambda c: stroke(c, spline([(18, 0), (8, 2), (-2, -1)], False), 'ink', 2))
        hide(c, disc(4, -13, 5.6), 'glow', edge=1.3, rim=.8); fill(c, disc(5.8, -13, 2.6), 'ink')
    leg = lambda far: lambda c: (c.scale(2.1, 2.1), hide(c,
        spline([(-11, 12, 1), (-7, 0), (3, -2), (8, 6), (13, 12, 1)]), 'gold_d' if far else 'gold', edge=1.2, rim=.9,
        glow=.6))
    return Puppet([Part('torso', None, 0, 0, 20, body), Part('head', 'torso', 28, -20, 22, head),
        Part('coin', 'head', 34, 6, 23, scaled(I.coin, .7)), Part('paw1', None, -26, 2, 24, leg(False)),
        Part('paw2', None, 30, 4, 25, leg(False)), Part('paw3', None, 42, 0, 10, leg(True))], feet=())


def barricade():
    def f(c):
        for x in (-30, 0, 30):
            for s in (1, -1):
                hide(c, moved(poly([(-4, 34), (-4, -28), (0, -44), (4, -28), (4, 34)]), x, 0, 30 * s), 'umber',
                    edge=1.5, rim=1)
        hide(c, rect(-48, -5, 96, 10), 'soot', edge=1.5, rim=1,
            cuts=lambda c: [fill(c, rect(x, -7, 5, 14), 'verm') for x in (-32, -2, 28)])
    return thing(f)


def stone_lamp(dye='verm'):
    """The stone lamp that protects a team's flag. Its fire has the team's colour."""
    def f(c):
        halo(c, 0, -106, 52, dye, .55)
        for y, w, h, r in ((0, 74, 16, 4), (-16, 52, 12, 3), (-70, 56, 12, 4)):
            hide(c, notch(-w / 2, y - h, w, h, r), 'ash', edge=1.5, rim=1, glow=.25)
        hide(c, spline([(-15, -28, 1), (-10, -50), (-15, -70, 1), (15, -70, 1), (10, -50), (15, -28, 1)]), 'ash', edge=1.5, rim=1, glow=.2,
            cuts=lambda c: fill(c, cloud(0, -48, 12, 1, .3), 'lamp', .5))
        hide(c, rect(-24, -126, 48, 44), 'ash', edge=1.5, rim=1, glow=.2)
        fill(c, notch(-16, -121, 32, 34, 8), 'ink'); fill(c, notch(-14, -119, 28, 30, 7), dye); halo(c, 0, -102, 22, 'glow', .8)
        fill(c, spline([(0, -118, 1), (8, -102), (0, -91), (-8, -102)]), 'glow')
        hide(c, spline([(-50, -122, 1), (-26, -136), (-8, -156, 1), (8, -156, 1), (26, -136), (50, -122, 1), (0, -129)]), 'soot', edge=1.6, rim=1.1,
            glow=.2)
        hide(c, spline([(0, -182, 1), (9, -166), (5, -154, 1), (-5, -154, 1), (-9, -166)]), dye, edge=1.3, rim=.9, glow=.7)
    return thing(f)


def standard(dye='verm', ch='帅'):
    """A tall, fluttering war flag."""
    pole = lambda c: (stroke(c, poly([(0, 0), (0, -168)], False), 'lamp', 6.4),
        stroke(c, poly([(0, 0), (0, -168)], False), 'ink', 4.4),
        hide(c, spline([(0, -186, 1), (5, -174), (0, -164, 1), (-5, -174)]), 'gold', edge=1, rim=.9),
        hide(c, spline([(-16, 0, 1), (0, -12), (16, 0, 1)]), 'soot', edge=1.2, rim=1))
    cloth = lambda c: (hide(c, spline([(0, 0, 1), (30, -4), (58, 4), (76, 0, 1), (66, 26, 1), (78, 54, 1), (54, 56),
        (28, 48), (0, 54, 1)]), dye, edge=1.8, rim=1.1, glow=.5,
        cuts=lambda c: stroke(c, spline([(5, 5), (30, 1), (58, 9), (69, 7)], False), 'lamp', 1.3)),
        text(c, ch, 32, 26, 30, 'glow', .5, outline='ink', ow=1.6))
    return thing(pole, 0, 0, Part('cloth', 'torso', 1, -160, 21, cloth, sway=-.5))
