"""Monsters with unusual bodies. moves.py contains a set of movements for each."""
from monsters import *


def with_part(puppet, name, *a, **k):
    """Adds a piece to the puppet and returns it."""
    puppet.parts[name] = Part(name, *a, **k)
    return puppet


def chain(add, name, parent, x, y, z, n, l, widths, dye, belly='lamp', turn=0):
    """Adds a flexible body of `n` parts, upwards from (x, y). The parts are called name1, name2 ..."""
    for i in range(n):
        a, b = (widths[0] + (widths[1] - widths[0]) * q / n for q in (i, i + 1))

        def piece(c, a=a, b=b):
            hide(c, spline([(-a, 0), (-a * .7, a * .7), (0, a), (a * .7, a * .7), (a, 0), (b, -l),
                (b * .7, -l - b * .7), (0, -l - b), (-b * .7, -l - b * .7), (-b, -l)]),
                dye, edge=1.4, rim=1, cuts=lambda c: (fill(c, spline([(a * .3, 9, 1), (b * .3, -l - 9, 1),
                    (20, -l - 9, 1), (20, 9, 1)]), belly),
                    [stroke(c, poly([(a * .2, -y), (20, -y - 2)], False), 'ink', 1) for y in range(0, int(l) + 6, 5)],
                    [stroke(c, spline([(-a, -y), (-a * .35, -y - 3), (-a, -y - 6)], False), 'lamp', 1) for y in range(1,
                        int(l), 9)]))
        add(name + str(i + 1), name + str(i) if i else parent, 0 if i else x, -l if i else y, z - i * .1, piece,
            turn=0 if i else turn)


# ---------------------------------------------------------------- on two legs

def monkey():
    """A small monkey with long arms."""
    figure = bandit('gold_d', lambda c: staff(c, 96), monkey_head, 'umber', 'imp', belly)
    return with_part(figure, 'tail', 'torso', -9, -4, 3, lambda c: hide(c,
        taper([(0, 0), (-14, 7), (-30, 0), (-34, -18), (-24, -28), (-17, -20)], [5, 5.4, 5, 5, 4, 1.4]), 'umber',
        edge=1, rim=1), sway=.5)


def whip(puppet, dye='soot'):
    """Adds a whip of four pieces, which begins at the weapon's grip."""
    for i, (l, a, b) in enumerate(((30, 4.6, 4), (28, 4, 3.4), (26, 3.4, 2.6), (24, 2.6, .7))):
        with_part(puppet, 'lash%d' % (i + 1), 'lash%d' % i if i else 'weapon', 0, -(30, 28, 26)[i - 1] if i else -11,
            49.4 - i * .1,
            lambda c, l=l, a=a, b=b: hide(c, taper([(0, 1), (0, -l)], [a, b], smooth=False), dye, edge=.4, rim=.9),
                turn=(110, -20, -35, -25)[i])
    return puppet


def two_cymbals(puppet):
    return with_part(puppet, 'weapon2', 'foreF', .6, 20, 6.5, cymbal)


def corpse_head(c):
    face(c, 'm', skin='#9DB3A0', paint=[lambda c: halo(c, 8, -20, 8, 'indigo_d', .9, .4), lids], mouth='plum_d')
    locks(c, [(-2, -30), (-12, -28), (-15, -14), (-14, 2), (-18, 16, 1), (-8, 6), (-4, -8, 1), (-3, -20)])
    hide(c, spline([(20, -27, 1), (8, -30), (-6, -29), (-21, -23, 1), (-18, -31, 1), (-11, -36), (-3, -44, 1), (7, -38),
        (16, -33, 1)]), 'indigo_d', edge=1.3, rim=1,
        cuts=lambda c: stroke(c, spline([(-20, -27), (-5, -33), (18, -31)], False), 'ash', 2))
    hide(c, disc(-3, -45, 3.4), 'verm', edge=.9, rim=.7)
    wear_talisman(c)


def corpse():
    """A dead official with stiff arms, who hops."""
    return bandit('indigo_d', None, corpse_head, '#9DB3A0', 'lean', robe)


def tower_shield(c, dye='verm_d', boss='ash'):
    """A shield as high as its bearer's chin, with a tiger's face."""
    f = spline([(-21, -44, 1), (0, -51), (21, -44, 1), (25, 0), (19, 36, 1), (0, 46, 1), (-19, 36, 1), (-25, 0)])
    hide(c, f, dye, edge=2, rim=1.1, glow=.4, cuts=lambda c: (stroke(c, f, boss, 9), stroke(c, f, 'ink', 3.4),
        fill(c, dots([(-16, -39), (16, -39), (-21, 0), (21, 0), (-15, 33), (15, 33)], 1.5), 'ink'),
        [stroke(c, spline([(s * 15, -27), (s * 9, -22), (s * 3, -24)], False), 'lamp', 2.6) for s in (1, -1)],
            stroke(c, poly([(-5, -36), (5, -36)], False), 'lamp', 2.2),
        stroke(c, poly([(-4, -31), (4, -31)], False), 'lamp', 2.2),
            stroke(c, poly([(0, -38), (0, -28)], False), 'lamp', 2.2)))
    for s in (1, -1):
        eye(c, s * 9, -12, 4.2, 'lamp')
        hide(c, poly([(s * 9 - 2, 10), (s * 9 + 2, 10), (s * 9, 19)]), 'white', edge=.7, rim=0)
    hide(c, spline([(-5, -3, 1), (5, -3, 1), (7, 3), (0, 6), (-7, 3)]), 'ink', edge=.5, rim=.8)
    stroke(c, spline([(-13, 6), (-7, 10), (0, 7), (7, 10), (13, 6)], False), 'ink', 2.4)


def helmet(c):
    demon_face(c, 'clay', 'soot')
    hide(c, spline([(20, -27, 1), (12, -38), (2, -43), (0, -50, 1), (-4, -43), (-14, -37), (-19, -22), (-19, -4, 1),
        (-7, -5, 1), (-6, -22, 1), (6, -30)]), 'ash', edge=1.4, rim=1,
        cuts=lambda c: stroke(c, scales(-22, -20, 16, 18, 6), 'lamp', 1, .7))


def tiger_hood(c):
    """A hood made of a tiger's skin, for soldiers with large shields."""
    demon_face(c, 'clay', 'soot')
    for x in (-9, 8):
        hide(c, disc(x, -43, 6.4), 'gold_d', edge=1.3, rim=1, glow=.5, cuts=lambda c,
            x=x: fill(c, disc(x, -42, 3), 'ink'))
    hide(c, spline([(22, -27, 1), (18, -38), (4, -45), (-10, -43), (-19, -32), (-20, -10), (-24, 5, 1), (-8, 4),
        (-4, -8),
        (-3, -22, 1), (8, -30)]), 'gold_d', edge=1.5, rim=1, glow=.5,
            cuts=lambda c: [fill(c, taper(p, [3.4, 2.8, .4]), 'ink')
            for p in ([(0, -47), (1, -40), (4, -35)], [(-6, -46), (-6, -38), (-3, -32)],
                [(-22, -30), (-14, -28), (-8, -30)],
                [(-23, -19), (-14, -18), (-8, -21)], [(-24, -8), (-15, -8), (-9, -12)])])
    eye(c, 13, -35, 2.6, 'lamp')


def shield_bearer(dye='umber', shield='verm_d'):
    figure = bandit(dye, broadsword, tiger_hood, coat=mail)
    return with_part(figure, 'shield', 'foreF', 4, 15, 45, lambda c: tower_shield(c, shield))


def cook():
    """A fat cook with a wok on the back and a ladle in the hand."""
    def head(c):
        demon_face(c, '#D09A62', 'clay', fang=False)
        c.translate(3, 1); wear_moustache(c); c.translate(-2, -4); wear_turban(c, 'white')

    def apron(c, dye, skin):
        paunch(c, dye, skin)
        hide(c, spline([(6, -30, 1), (15, -31, 1), (23, -18), (21, -4), (16, 12, 1), (-2, 12, 1), (1, -8)]), 'white',
            edge=1.3, rim=.8, cuts=lambda c: (
            fill(c, dots([(12, -6), (16, -14), (7, 2)], 2.4), 'verm_d'),
                stroke(c, spline([(0, 6), (9, 8), (20, 5)], False), 'ink', 1)))
    figure = bandit('jade_d', ladle, head, 'clay', 'fat', apron)
    return with_part(figure, 'wok', 'torso', -21, -25, 2, lambda c: (hide(c, disc(0, 0, 23), 'ink', edge=1.5, rim=1.2,
        cuts=lambda c: (stroke(c, disc(0, 0, 17), 'ash', 1.4), stroke(c, disc(0, 0, 10), 'ash_d', 1.2))),
        hide(c, rect(-4, -33, 8, 11), 'umber', edge=1, rim=.9)))


def doll(dye='jade', cut='lamp'):
    """A paper doll without elbows and knees, with red cheeks."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))
    pale = '#FFF6E4'

    def body(c):
        hide(c, spline([(-10, -44, 1), (10, -44, 1), (12, -20, 1), (20, 8, 1), (0, 12, 1), (-20, 8, 1), (-12, -20, 1)],
            k=0), dye, edge=1.4, rim=1, glow=.6, cuts=lambda c: (
            fill(c, rosette(0, -4, 8, 6, .5), cut), fill(c, rect(-14, -21, 28, 4.4), 'verm'),
                stroke(c, spline([(-5, -46), (0, -34), (5, -46)], False), pale, 3.4),
            [fill(c, poly([(x, 8), (x + 5, 8), (x + 2.5, 3)]), cut) for x in (-14, -6, 2, 10)],
                stroke(c, poly([(0, -34), (0, -22)], False), 'ink', 1)))

    def head(c):
        hide(c, disc(1, -17, 17), pale, edge=1.4, rim=1, glow=.1, depth=.12)
        fill(c, disc(6, -11, 4), 'verm'); fill(c, disc(-8, -11, 3.4), 'verm')
        for x in (-4, 9):
            fill(c, disc(x, -20, 2.1), 'ink'); stroke(c, spline([(x - 4, -26), (x, -27.6), (x + 4, -26)], False), 'ink',
                1.5)
        fill(c, petal(3, -4.6, 4, 4, 90), 'verm'); fill(c, petal(3, -4.6, 4, 4, -90), 'verm')
        hide(c, spline([(19, -24, 1), (0, -29), (-17, -24, 1), (-14, -34), (-9, -42, 1), (0, -36, 1), (9, -44, 1),
            (15, -34)], k=.6), 'ink', edge=1, rim=1, cuts=lambda c: fill(c, disc(1, -32, 2.4), 'verm'))
    add('torso', None, 0, 0, 20, body)
    add('head', 'torso', 0, -42, 40, head)
    strip = lambda w, l, far, col: lambda c: hide(c, poly([(-w, -3), (w, -3), (w * .8, l), (-w * .8, l)]),
        dim(col, far), edge=1.2, rim=.9, glow=.4, cuts=lambda c: stroke(c, poly([(0, 2), (0, l - 3)], False), cut, 1,
        .8))
    for s, px, ax, far in (('N', -6, -10, False), ('F', 6, 10, True)):
        z, y = (4, 6) if far else (12, 50)
        add('leg' + s, None, px, 2, z, strip(5, 30, far, 'verm'))
        add('shin' + s, 'leg' + s, 0, 26, z + .2, strip(4.6, 26, far, 'verm'))
        add('foot' + s, 'shin' + s, 0, 22, z + .4, lambda c, far=far: slipper(c, far, 'ink'))
        add('arm' + s, 'torso', ax, -39, y, strip(5, 24, far, dye))
        add('fore' + s, 'arm' + s, 0, 20, y - .2, strip(4.6, 22, far, dim(pale, False)))
    add('weapon', 'foreN', 0, 18, 49.5, umbrella)
    figure = Puppet(P)
    figure.more['weapon'] = [lambda c: umbrella(c, True)]
    return figure


# ---------------------------------------------------------------- without legs

def drum(dye='verm'):
    """A living war drum, which rolls."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def face_(c):
        hide(c, disc(0, 0, 37), dye, edge=1.8, rim=1.1, glow=.5, cuts=lambda c: fill(c,
            dots([(33 * math.cos(a * TAU / 16), 33 * math.sin(a * TAU / 16)) for a in range(16)], 2), 'lamp'))
        hide(c, disc(0, 0, 28), 'paper', edge=1.5, rim=0, glow=.1, depth=.3, cuts=lambda c: (
            fill(c, spline([(-18, 5, 1), (0, 9), (21, 4, 1), (15, 19), (0, 23), (-13, 18)]), 'ink'),
                [fill(c, poly([(x, 6.6), (x + 6, 6.8), (x + 3, 13)]), 'glow') for x in (-12, -4, 4, 11)],
            fill(c, spline([(-4, 23), (2, 14), (11, 20)]), 'verm'),
                [fill(c, taper([(s * 4 + 2, -17), (s * 11 + 2, -20), (s * 19 + 2, -15)], [4.6, 4, .6]),
                'ink') for s in (1, -1)]))
        for x in (-8, 12):
            eye(c, x, -7, 5, 'lamp', 'verm_d')
    stick = lambda far: lambda c: (hide(c, poly([(-1.7, -38), (1.7, -38), (1.7, 4), (-1.7, 4)]), 'umber', edge=.6,
        rim=.8), hide(c, disc(0, -40, 6.4), 'verm', edge=1.1, rim=.9))
    arm = lambda far: lambda c: (hide(c, spline([(-5, -3), (0, -6), (5, -3), (4.4, 22, 1), (-4.4, 22, 1)]),
        dim('umber', far), edge=1.2, rim=.9), hand(c, 0, 22))
    add('torso', None, 0, 0, 20, face_)
    for i, (x, far) in enumerate(((-13, False), (14, True))):
        add('paw%d' % (i + 1), None, x, 30, 10 - i, lambda c, far=far: (hide(c, rect(-4, -4, 8, 12), dim('umber', far),
            edge=1, rim=.9), c.translate(0, 9), slipper(c, far, 'soot')))
    for s, x, far in (('N', -27, False), ('F', 28, True)):
        add('arm' + s, None, x, -8, 8 if far else 50, arm(far))
        add('weapon' if not far else 'weapon2', 'arm' + s, 0, 25, 7 if far else 49, stick(far))
    return Puppet(P, feet=())


def crane():
    """A white crane with a long beak."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def wing(far):
        def f(c):
            tone = 'ash' if far else 'white'
            for i in range(6):
                hide(c, moved(petal(0, 0, 70 - i * 6, 17, 0), 4 - i * 7, 0, -18 - i * 13), 'ink' if i < 3 else tone,
                    edge=1.1, rim=1, glow=.1, depth=.25)
            hide(c, spline([(12, 4), (8, -22), (-4, -34), (-20, -26), (-31, -8), (-16, 6)]), tone, edge=1.4, rim=1,
                glow=.1, depth=.25, cuts=lambda c: stroke(c, scales(-36, -34, 50, 40, 10), 'ash', 1.1))
        return f

    def head(c):
        hide(c, spline([(13, -7, 1), (44, -1, 1), (13, 1, 1)]), 'gold_d', edge=1, rim=.9, glow=.6)
        hide(c, spline([(-8, 4), (-7, -8), (2, -13), (12, -10), (15, -2), (8, 4)]), 'white', edge=1.3, rim=1, glow=.1,
            cuts=lambda c: fill(c, spline([(-6, -8, 1), (2, -15), (14, -10, 1), (6, -7)]), 'verm'))
        eye(c, 7, -4, 2.2, 'lamp')
    add('torso', None, 0, 0, 20, lambda c: (
        [hide(c, moved(petal(0, 0, 36, 14, t), -22, 2), 'ink', edge=1, rim=1) for t in (-118, -102, -86)],
        hide(c, spline([(-34, 2), (-20, -15), (6, -17), (26, -10), (30, 2), (14, 14), (-12, 14)]), 'white', edge=1.6,
            rim=1.1, glow=.1, depth=.3, cuts=lambda c: stroke(c, scales(-34, -10, 60, 30, 11), 'ash', 1.1))))
    chain(add, 'neck', 'torso', 23, -7, 19, 3, 15, (7, 4.6), 'white', 'white', turn=42)
    add('head', 'neck3', 0, -16, 22, head)
    add('wingF', 'torso', 4, -12, 5, wing(True)); add('wingN', 'torso', 0, -10, 30, wing(False))
    for i, far in enumerate((False, True)):
        add('shank%d' % i, 'torso', -10 + 5 * i, 9, 12 - i, lambda c,
            far=far: (stroke(c, spline([(0, 0), (-2, 22), (-6, 46)], False), 'lamp', 4.6),
            stroke(c, spline([(0, 0), (-2, 22), (-6, 46)], False), 'soot' if far else 'ink', 2.8),
            [stroke(c, poly([(-6, 46), (x, 53)], False), 'ink', 2.4) for x in (-12, -5, 2)]), turn=44, sway=.5)
    return Puppet(P, feet=())


def snake(dye='jade', belly='lamp'):
    """A snake, half of which lies on the ground while the other half is raised."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def head(c):
        hide(c, spline([(-5, 7), (-17, -4), (-15, -19), (-3, -22), (-2, -6)]), 'verm', edge=1.2, rim=1, glow=.5,
            cuts=strands([(-2, -2), (-13, -12)], [(-2, -8), (-9, -19)]))
        hide(c, spline([(-9, 6), (-8, -10), (3, -17), (18, -13), (30, -5, 1), (26, 0, 1), (11, 0, 1), (16, 5, 1),
            (25, 6, 1), (17, 12), (2, 12)]), dye, edge=1.5, rim=1.1, cuts=lambda c: (
            fill(c, spline([(10, 0, 1), (27, 0, 1), (24, 7, 1), (14, 7, 1)]), 'verm_d'),
                fill(c, poly([(21, -1), (24.6, -1), (23, 6)]), 'glow'), fill(c, disc(25, -6, 1.3), 'ink'),
                stroke(c, scales(-12, -14, 16, 24, 7), 'lamp', 1, .8)))
        eye(c, 11, -8, 3.2, 'lamp', 'verm')
    add('torso', None, 0, 0, 20, lambda c: hide(c, disc(0, 0, 13.5), dye, edge=1.4, rim=1))
    chain(add, 'neck', 'torso', 0, 0, 21, 5, 19, (13, 8), dye, belly, turn=-10)
    add('head', 'neck5', 0, -19, 30, head)
    add('tongue', 'head', 22, 3, 29, lambda c: (hide(c, taper([(0, 0), (10, 2), (17, -2)], [2.6, 2.2, .6]), 'verm',
        edge=.3, rim=.6), hide(c, taper([(9, 2), (17, 5)], [2, .5]), 'verm', edge=.3, rim=.6)), sway=.4)
    chain(add, 'tail', 'torso', 0, 0, 18, 6, 18, (13, 2.6), dye, belly, turn=-90)
    return Puppet(P, feet=())


def carved(puppet, dye='clay'):
    """Draws a figure as if it were carved from stone, in shades of a single dye."""
    def stone(draw):
        def f(c):
            if isinstance(c.get_target(), cairo.RecordingSurface):
                return draw(c)
            c.push_group(); draw(c); drawn = c.pop_group()
            c.push_group(); use(c, 'ink'); c.paint(); c.set_source(drawn); c.paint()
            c.set_operator(cairo.OPERATOR_HSL_COLOR); use(c, dye); c.paint(); toned = c.pop_group()
            c.set_source(toned); c.mask(drawn)
        return f
    for p in puppet.parts.values():
        p.sway, p.draw = 0, p.draw and stone(p.draw)
    return puppet


def stone_lion():
    """A stone lion without joints, which jumps in its sitting pose."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))
    ring = lambda c, x, y, r: hide(c, disc(x, y, r), 'white', edge=1.4, rim=.9, glow=.2,
        cuts=lambda c: stroke(c, poly(spiral(x, y, 1, r * .66, 1.4), False), 'soot', 1.5))

    def body(c):
        hide(c, spline([(-42, 0, 1), (-47, -20), (-38, -48), (-16, -66), (10, -68), (26, -52), (26, -24), (30, 0, 1)]),
            'white', edge=2, rim=1.2, glow=.2, depth=.5, cuts=lambda c: (
            stroke(c, spline([(-12, 0), (-8, -22), (-24, -34), (-40, -26)], False), 'ink', 2),
                stroke(c, scales(2, -56, 24, 40, 9), 'soot', 1.2)))
        hide(c, spline([(-46, 0, 1), (-44, -9), (-26, -11), (-10, -7), (-8, 0, 1)]), 'white', edge=1.5, rim=1,
            cuts=lambda c: [stroke(c, poly([(x, 0), (x - 1, -6)], False), 'ink', 1.5) for x in (-20, -14)])
        for x in (10, 24):
            hide(c, spline([(x - 8, 0, 1), (x - 6, -34), (x + 5, -36), (x + 6, -10), (x + 13, -6), (x + 13, 0, 1)]),
                'white', edge=1.5, rim=1, cuts=lambda c, x=x: [stroke(c, poly([(x + d, 0), (x + d - 1, -6)], False),
                'ink', 1.5) for d in (3, 8)])

    def head(c):
        hide(c, spline([(10, 18), (-8, 24), (-28, 12), (-33, -10), (-22, -32), (0, -38), (18, -28)]), 'white', edge=1.5,
            rim=1.1)
        for x, y, r in ((4, 22, 8), (-12, 20, 8.4), (-24, 8, 8.4), (-29, -7, 8), (-23, -22, 8), (-10, -32, 8),
            (5, -34, 7.6), (-13, 4, 8), (-14, -12, 8)):
            ring(c, x, y, r)
        hide(c, spline([(-4, 14), (-6, -10), (4, -24), (18, -24), (26, -14, 1), (36, -13), (39, -5), (35, 0, 1),
            (20, 2, 1), (24, 9, 1), (34, 9, 1), (30, 19), (12, 23)]), 'white', edge=1.7, rim=1.1, glow=.2,
            cuts=lambda c: (
            fill(c, spline([(17, 2), (35, 0), (33, 11), (23, 11)]), 'soot'),
                [fill(c, poly([(x, 0), (x + 5, 0), (x + 2.5, 6)]), 'glow') for x in (22, 29)],
                fill(c, disc(34, -8, 2), 'ink')))
        fill(c, disc(15, -11, 6.4), 'ink'); fill(c, disc(15, -11, 5), 'glow'); fill(c, disc(17, -10.4, 2.4), 'ink')
        fill(c, taper([(5, -19), (14, -21.6), (25, -16)], [1, 5.4, 1]), 'soot')
    add('torso', None, 0, 0, 20, body)
    add('tail', 'torso', -40, -32, 4, lambda c: hide(c, spline([(6, 8, 1), (-8, 8), (-13, -6, 1), (-18, 4, 1),
        (-22, -18), (-12, -34, 1), (-10, -20), (4, -18), (8, -4)]), 'white', edge=1.4, rim=1))
    add('head', 'torso', 8, -66, 40, head)
    add('ball', 'torso', 42, -11, 41, lambda c: (ring(c, 0, 0, 12)))
    return carved(dyed(Puppet(P, feet=()), white='ash'), 'ash')
