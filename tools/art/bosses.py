"""Bosses: 1.5 times as large as other monsters, each with its own outline, gold trim and a banner. Before their heavy
attacks, a warning light flares on the bone `flare`."""
from spirits import *


def warning(c):
    """The warning light before a heavy attack."""
    halo(c, 0, 0, 34, 'lamp', .9, .2)
    for r, dye in ((27, 'verm'), (20, 'lamp'), (11, 'glow')):
        fill(c, both(*[petal(0, 0, r * (1 if i % 2 else .62), r * .3, 45 * i) for i in range(8)]), dye)


def warned(puppet, parent, x, y, k=1.0):
    """Adds the bone `flare` to a figure, at the position of its warning light."""
    with_part(puppet, 'flare', parent, x, y, 60, lambda c: None)
    puppet.more['flare'] = [lambda c: (c.scale(k, k), warning(c))]
    return puppet


def golden(puppet, dye, sign, x=-14, y=-34, k=1.15, turn=-16):
    return elite(puppet, dye, sign, x, y, k=k, turn=turn)


# ---------------------------------------------------------------- 山魈: the ape of the ravines

def ape_head(c):
    """A mandrill with blue cheeks, a red nose and a mane."""
    hide(c, spline([(2, 8, 1), (-8, 14, 1), (-11, 5, 1), (-22, 9, 1), (-20, -2, 1), (-32, -6, 1), (-23, -14, 1),
        (-31, -26, 1), (-18, -27, 1), (-20, -40, 1), (-7, -36, 1), (0, -48, 1), (7, -36)]), 'gold_d', edge=1.4, rim=1.1,
        glow=.5,
        cuts=strands([(-8, 10), (-8, -6), (0, -20)], [(-20, 4), (-14, -10), (-4, -22)], [(-26, -22), (-14, -20)],
            [(-4, -40), (-1, -28)]))
    hide(c, spline([(-4, 4), (10, 7), (25, 3), (31, -4), (29, -13), (22, -18), (19, -27), (12, -34), (2, -33),
        (-5, -22)]), 'indigo', edge=1.6, rim=1, glow=.5, cuts=lambda c: (
        fill(c, spline([(10, -27, 1), (17, -24), (24, -16), (34, -13, 1), (33, -6), (22, -8), (14, -14)]), 'verm'),
        [stroke(c, spline([(4 + d, -14 + d * .5), (12 + d, -9 + d * .3), (20 + d, -5)], False), 'glow',
            1.5) for d in (0, 4)],
        fill(c, spline([(10, 1), (30, -3), (25, 6), (14, 7)]), 'ink')))
    for x in (14, 23):
        hide(c, poly([(x - 2.4, 3), (x + 2.4, 2.4), (x + .6, -6.4)]), 'glow', edge=.7, rim=0)
    eye(c, 11, -22, 3.6, 'lamp', 'verm'); fill(c, taper([(3, -29), (11, -28.6), (18, -24)], [1, 5, 1]), 'ink')


def ape():
    """An ape with arms as long as its body, which walks on its knuckles."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def back(c):
        hide(c, spline([(-16, 4, 1), (12, 5, 1), (20, -8), (32, -24), (33, -42), (18, -53), (-4, -56), (-24, -44),
            (-28, -24), (-22, -6)]), 'umber', edge=1.7, rim=1.1, cuts=lambda c: (
            [stroke(c, spline([(x, y), (x - 3, y + 7), (x - 1, y + 12)], False), 'lamp', 1.1, .6) for x,
                y in ((-18, -34), (-10, -46), (-20, -18), (-8, -26), (2, -50), (-12, -10))],
            fill(c, spline([(10, 6), (16, -18), (32, -28), (40, 0)]), 'clay')))
        hide(c, spline([(-22, -8, 1), (0, -3), (19, -8, 1), (17, 6, 1), (0, 10), (-19, 6, 1)]), 'gold', edge=1.4,
            rim=.9, cuts=lambda c: stroke(c, meander(-20, -3, 8, 6), 'ink', 1.2))
    add('torso', None, 0, 0, 20, back)
    add('head', 'torso', 24, -44, 40, ape_head)
    for s, px, far in (('N', -9, False), ('F', 8, True)):
        z = 4 if far else 12
        add('leg' + s, None, px, 0, z, lambda c, far=far: (c.scale(1.5, .66), thigh(c, far, 'umber')))
        add('shin' + s, 'leg' + s, 0, 20, z + 1, lambda c, far=far: hide(c,
            spline([(-8, -6), (7, -6), (6, 16), (-7, 16)]), dim('umber', far), edge=1.4, rim=1))
        add('foot' + s, 'shin' + s, 0, 15, z + .5, lambda c, far=far: hide(c,
            spline([(-8, -6), (4, -6), (18, 1), (19, 7, 1), (-9, 7, 1)]), dim('clay', far), edge=1.3, rim=1,
            cuts=lambda c: [stroke(c, poly([(x, 7), (x - 1, 2)], False), 'ink', 1.2) for x in (8, 13)]))
    add('skirtB', None, -8, 2, 14, lambda c: panel(c, 'verm_d', 24, 12, 17, -4, trim='gold', mark=False), follow=.5)
    add('skirtF', None, 8, 2, 15, lambda c: panel(c, 'verm_d', 22, 11, 14, 2, trim='gold', mark=False), follow=-.5)
    for s, x, far in (('N', -12, False), ('F', 20, True)):
        z = 6 if far else 50
        add('arm' + s, 'torso', x, -40, z + 1, lambda c, far=far: hide(c,
            spline([(-13, -6), (0, -14), (13, -7), (13, 10), (9, 36), (-9, 36), (-12, 12)]), dim('umber', far),
            edge=1.6, rim=1.1,
            cuts=lambda c: [stroke(c, spline([(q, y), (q - 2, y + 7)], False), 'lamp', 1.1, .6) for q,
                y in ((-5, 0), (2, 8), (-4, 16))]))
        add('fore' + s, 'arm' + s, 0, 33, z, lambda c, far=far: (hide(c,
            spline([(-9, 34), (8, 33), (13, 42), (9, 52), (-6, 53), (-13, 44)]), dim('clay', far), edge=1.5, rim=1,
            cuts=lambda c: [stroke(c, poly([(q, 54), (q, 45)], False), 'ink', 1.4) for q in (-4, 2, 8)]),
            hide(c, spline([(-9, -7), (0, -9), (9, -7), (12, 14), (11, 36, 1), (-11, 36, 1), (-12, 14)]),
                dim('umber', far), edge=1.6, rim=1.1, cuts=lambda c: (fill(c, rect(-16, 20, 32, 10), dim('gold', far)),
                stroke(c, poly([(-16, 20), (16, 20)], False), 'ink', 1.4),
                stroke(c, poly([(-16, 30), (16, 30)], False), 'ink', 1.4)))))
    return warned(golden(Puppet(P), 'jade_d', '山', -18, -44), 'foreN', 0, 44, 1.1)


# ---------------------------------------------------------------- 刑天: the headless warrior

def headless():
    """A warrior without a head, with eyes and a mouth on his body, an axe and a shield."""
    def chest(c, dye, skin):
        hide(c, spline([(-14, 0, 1), (14, 0, 1), (20, -14), (20, -30), (13, -42), (4, -44, 1), (0, -41), (-6, -44, 1),
            (-16, -41), (-21, -28), (-18, -12)]), skin, edge=1.7, rim=1, glow=.5, cuts=lambda c: (
            fill(c, spline([(-4, -12, 1), (7, -15), (19, -13, 1), (16, -3), (7, -1), (-1, -4)]), 'ink'),
                [fill(c, poly([(x, -14.6), (x + 4, -14.6), (x + 2, -9)]), 'glow') for x in (-1, 4, 9, 14)],
                [fill(c, poly([(x, -2), (x + 4, -2), (x + 2, -7)]), 'glow') for x in (3, 9)],
            [fill(c, taper(p, [1, 4, 1]), 'ink') for p in ([(-7, -34), (0, -34), (4, -30)],
                [(8, -30), (13, -35), (19, -34)])], stroke(c, spline([(5, -26), (7, -20), (10, -19)], False), 'ink',
                1.4)))
        for x in (0, 14):
            eye(c, x, -26, 4, 'lamp', 'verm')
    figure = bandit('verm_d', lambda c: axe(c, 122), lambda c: None, '#C98A55', 'giant', chest)
    without(figure, 'head')
    flame = lambda c: hide(c, spline([(-13, 4, 1), (-15, -9), (-10, -21, 1), (-5, -12), (-3, -36, 1), (5, -17),
        (12, -26, 1), (13, -6), (14, 4, 1), (0, 8)]), 'verm', edge=1.4, rim=1.3, glow=.9,
        cuts=lambda c: fill(c, spline([(-7, 6), (-5, -8), (0, -17, 1), (6, -6), (7, 6)]), 'lamp'))
    with_part(figure, 'stump', 'torso', 3, -51, 19, flame, sway=.35)
    with_part(figure, 'shield', 'foreF', 4, 20, 45, lambda c: (hide(c, disc(0, 0, 29), 'soot', edge=2, rim=1.2,
        cuts=lambda c: (stroke(c, disc(0, 0, 24), 'gold', 5), fill(c, rosette(0, 0, 18, 8, .5), 'gold'),
        fill(c, disc(0, 0, 5), 'verm'))),))
    return warned(golden(figure, 'soot', '干', -20, -44), 'weapon', 0, -74)


# ---------------------------------------------------------------- 玄武: tortoise and snake

def tortoise():
    """A tortoise as large as a hill, with a snake on its back."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def shell(c):
        hide(c, spline([(-62, 8, 1), (-40, 14), (0, 17), (40, 14), (60, 6, 1), (52, 0, 1), (-54, 0, 1)]), 'gold',
            edge=1.6, rim=1.1, cuts=lambda c: [stroke(c, poly([(x, -2), (x - 2, 20)], False), 'ink',
            1.3) for x in range(-48, 56, 12)])
        f = spline([(-62, 5, 1), (-60, -16), (-40, -45), (-8, -59), (24, -52), (50, -26), (60, 4, 1), (0, 9)])
        hide(c, f, 'jade_d', edge=2, rim=1.3, glow=.45, cuts=lambda c: (
            [(fill(c, hexagon(x, y, r), 'jade'), stroke(c, hexagon(x, y, r), 'gold', 2.6),
                stroke(c, hexagon(x, y, r * .55), 'lamp', 1.1)) for x, y,
                r in ((-36, -14, 15), (-8, -18, 16), (21, -17, 15.4), (-22, -41, 14), (8, -43, 14), (45, -8, 12),
                (-57, 0, 10))],
            stroke(c, f, 'gold', 8), stroke(c, f, 'ink', 3.8)))
        for x, y in ((-38, -46), (-10, -60), (22, -53), (46, -31)):
            hide(c, moved(spline([(-7, 4, 1), (0, -11, 1), (7, 4, 1)]), x, y, x * .9), 'white', edge=1.2, rim=1,
                glow=.1)
    hexagon = lambda x, y, r: poly([(x + r * math.cos(TAU * i / 6),
        y + r * math.sin(TAU * i / 6) * .86) for i in range(6)])

    def head(c):
        hide(c, spline([(-26, 14), (-28, -6), (-12, -15), (2, -24), (18, -22), (30, -11), (37, -3, 1), (32, 2, 1),
            (14, 3, 1), (18, 9, 1), (30, 9, 1), (22, 17), (2, 18)]), 'jade', edge=1.6, rim=1.1, glow=.5,
            cuts=lambda c: (
            stroke(c, scales(-32, -14, 28, 36, 9), 'lamp', 1, .8), fill(c, disc(31, -7, 1.5), 'ink')))
        hide(c, spline([(-2, -18, 1), (-12, -30, 1), (6, -26), (14, -20, 1)]), 'gold', edge=1.1, rim=.9)
        eye(c, 13, -10, 4, 'lamp', 'verm')
        ribbon(c, [(18, 14), (22, 24), (16, 33), (22, 41)], [4, 4, 3, .6], 'white')
    add('torso', None, 0, 0, 20, shell)
    add('head', 'torso', 66, -2, 18, head)
    for n, x, z, far in (('legF', 40, 6, True), ('leg2F', -28, 5, True), ('legN', 30, 24, False),
        ('leg2N', -38, 23, False)):
        add(n, None, x, 6, z, lambda c, far=far: hide(c, spline([(-14, -10), (0, -14), (14, -10), (12, 12), (-11, 12)]),
            dim('jade', far), edge=1.5, rim=1.1))
        add(n.replace('leg', 'shin'), n, 0, 12, z - .5, lambda c, far=far: hide(c,
            spline([(-11, -8), (11, -8), (11, 6), (18, 14, 1), (-13, 14, 1)]), dim('jade', far), edge=1.5, rim=1.1,
            cuts=lambda c: (stroke(c, scales(-14, -8, 30, 14, 7), 'lamp', 1, .6),
            [fill(c, poly([(q - 3, 14), (q + 3, 14), (q, 8)]), 'glow') for q in (2, 8, 14)])))
    chain(add, 'snake', 'torso', -30, -40, 19, 5, 19, (9, 6.4), 'plum', 'lamp', turn=-24)
    add('fang', 'snake5', 0, -19, 18.4, lambda c: (c.rotate(.2), c.scale(.82, .82),
        hide(c, spline([(-9, 7), (-9, -9), (2, -16), (17, -12), (29, -5, 1), (25, 0, 1), (10, 0, 1), (15, 5, 1),
        (24, 6, 1), (16, 12), (2, 12)]), 'plum', edge=1.5, rim=1.2,
        cuts=lambda c: (fill(c, spline([(9, 0), (27, 0), (23, 7), (13, 7)]), 'verm_d'),
        fill(c, poly([(20, -1), (24, -1), (22, 6)]), 'glow'))), eye(c, 10, -7, 3.4, 'lamp', 'verm')))
    figure = golden(Puppet(P, feet=('shinN', 'shin2N'), sole=14), 'indigo', '冥', 6, -54, 1.0, 8)
    return warned(figure, 'shinN', 4, 8)


# ---------------------------------------------------------------- 旱魃: the demon of drought

def drought():
    """A demon with a crown of fire, a glowing body and a staff with a sun."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))
    fire = lambda pts, inner: lambda c: hide(c, spline(pts), 'verm', edge=1.6, rim=1.3, glow=.85,
        cuts=lambda c: fill(c, spline(inner), 'lamp', .85))

    def head(c):
        face(c, 'f', skin='#8A3A22', paint=[lids, lambda c: [stroke(c, spline(l, False), 'lamp',
            1.1) for l in ([(3, -34), (6, -29), (4, -25)], [(1, -14), (5, -11), (4, -5)], [(9, -9), (7, -6)])]],
            mouth='lamp')
        hide(c, spline([(14, -27, 1), (0, -30), (-14, -22, 1), (-17, -30, 1), (0, -38), (14, -34, 1)]), 'gold',
            edge=1.1, rim=.9, cuts=lambda c: fill(c, dots([(-8, -29), (0, -33), (8, -31.4)], 1.5), 'verm'))
    add('torso', None, 0, 0, 20, lambda c: torso_robe(c, 'f', 'verm_d', 'gold', 'gold'))
    add('head', 'torso', 1.6, -42, 40, head)
    add('mane', 'head', -2, -26, 39, fire([(10, -8, 1), (14, -25), (10, -43, 1), (3, -28), (0, -58, 1), (-8, -32),
        (-17, -50, 1), (-18, -24), (-34, -32, 1), (-26, -10), (-42, -8, 1), (-26, 4), (-34, 16, 1), (-14, 14),
        (-8, 2, 1)],
        [(4, -10), (6, -24), (0, -34, 1), (-6, -20), (-16, -28, 1), (-16, -12), (-26, -8, 1), (-14, 2), (-4, 0)]),
            sway=.3)
    add('skirtB', None, 0, -3, 14, fire([(-9, -4, 1), (9, -4, 1), (17, 14), (26, 34), (18, 52, 1), (13, 36), (6, 62, 1),
        (0, 42), (-10, 66, 1), (-13, 42), (-28, 58, 1), (-25, 36), (-40, 40, 1), (-24, 18), (-14, 6)],
        [(-5, 4), (5, 4), (11, 22), (9, 34, 1), (2, 28), (-2, 46, 1), (-9, 30), (-18, 40, 1), (-14, 18)]), sway=.5)
    for s, x, far in (('N', -7, False), ('F', 7.6, True)):
        z = 6 if far else 50
        add('arm' + s, 'torso', x, -37, z + 1, lambda c, far=far: arm_upper(c, 'verm_d', far, 'f', None, True))
        add('fore' + s, 'arm' + s, 0, 22, z + 1.5, lambda c, far=far: forearm_wide(c, 'verm_d', far, 15, 24, 'gold'))

    def sun(c):
        shaft(c, -70, 46, 2, 'soot', (-20, -14, 20))
        halo(c, 0, -92, 52, 'lamp', .8)
        hide(c, both(*[moved(spline([(-7, 0, 1), (-2, -10), (3, -16, 1), (7, 0, 1)]), 24 * math.sin(TAU * i / 10),
            -92 - 24 * math.cos(TAU * i / 10), 36 * i) for i in range(10)]), 'gold', edge=1, rim=1)
        hide(c, disc(0, -92, 25), 'verm', edge=1.7, rim=1.1, glow=.9,
            cuts=lambda c: (fill(c, disc(0, -92, 15), 'lamp'), fill(c,
            moved(spline([(-8, 3, 1), (-4, -2), (-7, -9, 1), (0, -5), (7, -9, 1), (5, -1), (9, 3, 1), (1, 1), (0, 9, 1),
            (-2, 1)]), 0, -91), 'ink')))
    add('weapon', 'foreN', .6, 20, 49.5, sun)
    return warned(golden(Puppet(P, feet=()), 'gold_d', '旱', -7, -34, .9), 'weapon', 0, -92, 1.2)


# ---------------------------------------------------------------- 借面: the demon with a painted skin

def true_face(c, paint=()):
    """The face below the painted skin."""
    demon_face(c, 'jade', 'ink', 'lamp')
    for x in (8, 12.4):
        hide(c, poly([(x - 1.6, -9), (x + 1.6, -9.4), (x + .4, -1)]), 'glow', edge=.6, rim=0)


def painted():
    """A lady with sleeves that reach the ground. She takes her face off before she attacks."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def hair(c):
        for s in (1, -1):
            hide(c, moved(spline([(-2, 4, 1), (4, -14), (20, -24), (34, -12), (30, 2), (22, -8), (12, -4), (4, 8, 1)]),
                -4, -32, 0, s, 1), 'ink', edge=1, rim=1, cuts=lambda c,
                s=s: stroke(c, moved(spline([(4, -2), (14, -16), (27, -12)], False), -4, -32, 0, s, 1), 'lamp', 1, .8))
        hide(c, spline([(13, -27, 1), (0, -31), (-14, -24, 1), (-15, -30, 1), (0, -38), (13, -33, 1)]), 'gold', edge=1,
            rim=.8)
        for x, y in ((-33, -31), (24, -31)):
            tassel(c, x, y, 16, 'verm')
        fill(c, disc(-2, -42, 8), 'ink'); fill(c, rosette(-2, -42, 8, 6, .62), 'verm'); fill(c, disc(-2, -42, 2),
            'lamp')
    lady = looking(plain('f'), 'earring gold')
    add('torso', None, 0, 0, 20, lambda c: torso_robe(c, 'f', 'white', 'plum', 'gold'))
    add('head', 'torso', 1.6, -43.6, 40, lambda c: (lady(c), hair(c)))
    legs(add, 'plum_d', 'gold', 3.2, slipper)
    add('skirtB', None, -4, -3, 14, lambda c: panel(c, 'plum', 60, 8, 26, -22, trim='gold'), turn=1, follow=.4, sway=.3)
    add('skirtF', None, 4, -3, 15, lambda c: panel(c, 'plum', 56, 8, 14, 4, trim='gold'), turn=-1, follow=-.4)
    add('shawl', 'torso', 0, -30, 2, lambda c: ribbon(c, [(18, 8), (14, -34), (-14, -54), (-46, -34), (-46, 8),
        (-66, 30)], [2, 8, 10, 10, 9, 1], 'verm', 1.2), sway=.3)
    for s, x, far in (('N', -7, False), ('F', 7.6, True)):
        z = 6 if far else 50
        add('arm' + s, 'torso', x, -38, z + 1, lambda c, far=far: arm_upper(c, 'white', far, 'f', None, True))
        add('fore' + s, 'arm' + s, 0, 22, z + 1.5, lambda c, far=far: forearm_wide(c, 'white', far, 17, 26, 'plum'))
        add('sleeve' + s, 'fore' + s, -1, 17, z + 1.2, lambda c, far=far: hide(c,
            taper([(0, -2), (3, 18), (-4, 40), (2, 62), (-6, 84)], [11, 13, 14, 13, 4]), dim('white', far), edge=1.3,
            rim=1, cuts=lambda c: (
            fill(c, rect(-20, 68, 40, 5), dim('verm', far)), stroke(c,
                spline([(1, 2), (3, 18), (-3, 40), (2, 62)], False), 'ash', 1))), sway=.9)
    figure = warned(golden(Puppet(P), 'plum_d', '画', -8, -36, .95), 'head', -2, -62, .8)
    figure.more['head'] = [lambda c: (true_face(c), hair(c))]
    return figure


# ---------------------------------------------------------------- 蛮王: king of the barbarians

def savage():
    """A giant with a boar's skull on his head and half a tree as a hammer."""
    def head(c):
        demon_face(c, 'clay', 'verm', 'lamp')
        wear_whiskers(c, 'verm_d')
        hide(c, spline([(-19, -10, 1), (-21, -30), (-10, -44), (8, -46), (22, -38), (38, -34), (42, -27, 1),
            (30, -25, 1), (14, -28), (0, -24), (-6, -10, 1)]), 'white', edge=1.7, rim=1.1, glow=.1, depth=.35,
            cuts=lambda c: (
            fill(c, spline([(9, -41), (18, -38), (15, -32), (8, -34)]), 'ink'), fill(c, disc(36, -30.6, 1.7), 'ink'),
                stroke(c, spline([(-16, -18), (-6, -30), (4, -32)], False), 'ink', 1.3)))
        hide(c, spline([(22, -27, 1), (33, -26, 1), (46, -48, 1), (31, -37)]), 'white', edge=1.3, rim=1, glow=.1)
        for pts in ([(-12, -38), (-26, -48), (-26, -64)], [(-6, -44), (-14, -58), (-8, -72)]):
            hide(c, taper(pts, [8, 6, 1]), 'white', edge=1.2, rim=1, glow=.1)

    def club(c):
        c.scale(1.18, 1.18); hammer(c, 112, 'umber')
        for x in (-13, 13):
            hide(c, rect(x - 3.4, -88, 6.8, 37), 'gold', edge=1, rim=.8)

    def hide_coat(c, dye, skin):
        belly(c, dye, skin)
        for x, y in ((7, -31), (13, -29), (2, -29)):
            hide(c, poly([(x - 2.4, y), (x + 2.4, y), (x, y + 9)]), 'white', edge=.7, rim=.7)
    figure = bandit('umber', club, head, '#B9743F', 'giant', hide_coat)
    with_part(figure, 'cape', 'torso', -10, -46, 2, lambda c: hide(c,
        spline([(-10, -4, 1), (16, -2, 1), (14, 30), (12, 66, 1), (4, 56, 1), (-2, 76, 1), (-10, 62, 1), (-18, 80, 1),
        (-25, 62, 1), (-38, 72, 1), (-34, 46), (-24, 16)]), 'soot', edge=1.6, rim=1.1,
        cuts=lambda c: [stroke(c, spline([(x, y), (x - 4, y + 9)], False), 'gold', 1.6, .8) for x,
            y in ((0, 10), (-12, 18), (4, 28), (-8, 36), (-22, 40), (2, 46), (-14, 54))]), turn=12, sway=.7)
    for s, far in (('N', False), ('F', True)):
        with_part(figure, 'guard' + s, 'arm' + s, 0, -3, 8 if far else 52, lambda c,
            far=far: (hide(c, spline([(-15, 2), (-9, -13), (8, -14), (16, 0), (12, 13, 1), (6, 8, 1), (1, 16, 1),
            (-5, 9, 1), (-12, 14, 1)]), dim('soot', far), edge=1.5, rim=1.1),
            hide(c, poly([(-4, -12), (4, -12), (-3, -29)]), dim('white', far), edge=1, rim=.9)))
    return warned(golden(figure, 'verm', '王', -22, -46, 1.1), 'weapon', 0, -82, 1.2)


# ---------------------------------------------------------------- bosses of the first chapter

def one_eye():
    """A fat, one-eyed man with an executioner's sabre."""
    def head(c):
        demon_face(c, 'clay', 'verm_d')
        wear_whiskers(c)
        stroke(c, poly([(20, -32), (-14, -18)], False), 'ink', 2.6)
        hide(c, spline([(6, -32, 1), (18, -32, 1), (17, -21), (9, -19)]), 'ink', edge=1, rim=.8)
        c.translate(1, -3); wear_turban(c, 'verm')
    return warned(golden(bandit('verm_d', ghost_sabre, head, build='fat', coat=paunch), 'soot', '山', -20, -36),
        'weapon', 8, -76)


def ghost_mother():
    """A ghost with lanterns around her like a peacock's tail."""
    def head(c):
        hide(c, spline([(6, -36), (-4, -52), (-20, -54), (-32, -38), (-30, -12), (-34, 18, 1), (-22, 8, 1),
            (-20, 28, 1), (-10, 6), (-2, -4)]), 'ink', edge=1.2, rim=1,
            cuts=strands([(-2, -42), (-20, -42), (-24, -16), (-24, 8)], [(0, -36), (-14, -32), (-16, -6), (-16, 14)]))
        face(c, 'f', brow=-1, paint=[lambda c: paint_ghost(c, 'verm_d')])
        hide(c, spline([(14, -26, 1), (0, -30), (-14, -23, 1), (-16, -31, 1), (0, -40), (14, -35, 1)]), 'gold',
            edge=1.1, rim=.9, cuts=lambda c: fill(c, dots([(-8, -30), (0, -34), (8, -32.4)], 1.5), 'verm'))

    def wheel(c):
        for i, t in enumerate((-98, -62, -26, 10)):
            x, y = 66 * math.sin(math.radians(t)), -66 * math.cos(math.radians(t))
            stroke(c, spline([(0, 0), (x * .6, y * .7), (x, y)], False), 'lamp', 4.4); stroke(c,
                spline([(0, 0), (x * .6, y * .7), (x, y)], False), 'soot', 2.6)
            paper_lamp(c, x, y, 'verm' if i % 2 else 'plum', .82)
    figure = ghost('plum', head, lantern_pole)
    with_part(figure, 'wheel', 'torso', -4, -34, 1, wheel)
    return warned(dyed(figure, ash='gold'), 'weapon', 20, -58)


def faceless():
    """An empty suit of armour with a blank paper face."""
    def head(c):
        head_spear_m(c)
        hide(c, spline([(1, -25, 1), (14, -27, 1), (18, -20), (16, -8), (9, 3, 1), (0, 0, 1), (-2, -12)]), 'white',
            edge=1.5, rim=1.1, glow=.1, depth=.25, cuts=lambda c: (
            fill(c, taper([(12, -26), (8, -14), (10, -1)], [.5, 3, .5]), 'verm'),
                stroke(c, spline([(1, -22), (3, -12), (3, -2)], False), 'ash', 1.1)))
        hide(c, spline([(-2, -38, 1), (-22, -46), (-27, -68, 1), (-13, -54), (2, -50), (17, -56), (27, -74, 1),
            (26, -50), (8, -38, 1)]), 'gold', edge=1.3, rim=1, cuts=lambda c: fill(c, disc(3, -45, 2.4), 'verm'))
    figure = without(hero('spear', 'm', 'soot', head=head, weapon=glaive), 'plume1', 'plume2', 'flag1', 'flag2')
    with_part(figure, 'cape', 'torso', -6, -42, 2, lambda c: hide(c,
        spline([(-9, -4, 1), (14, -2, 1), (10, 30), (4, 70, 1), (-4, 58, 1), (-8, 88, 1), (-18, 66, 1), (-26, 92, 1),
        (-32, 62, 1), (-46, 72, 1), (-38, 40), (-24, 14)]), 'plum_d', edge=1.5, rim=1.1,
        cuts=strands([(-4, 4), (-10, 36), (-10, 70)], [(-8, 8), (-22, 40), (-26, 74)])), turn=14, sway=.8)
    return warned(golden(figure, 'plum_d', '空', -10, -40), 'weapon', 4, -100)
