#!/usr/bin/python3
"""Writes the icons of skills and buffs: images/skillIcons/skillIcons and images/skillIcons/buff.

An icon is a shape of light on a coloured disc: a path, or a drawing of goods that is converted to light (`cut`)."""
import numpy as np
from pieces import *
import goods as G
from weapons import broken_flag


def light(f):
    def draw(c):
        stroke(c, f, 'ink', 3.4); lit(c, f, 'lamp', 0, 0); fill(c, f, 'glow', .55)
    return draw


def cut(thing, k=.86, turn=0):
    """Converts a drawing to a shape of light: its dyes glow, its dark parts stay dark."""
    size, over = 72, 6

    def draw(c):
        canvas = Canvas(size, size, over)
        canvas.c.translate(size / 2, size / 2)
        canvas.c.rotate(math.radians(turn))
        canvas.c.scale(k, k)
        thing(canvas.c)

        # Colours are blue, green, red, each multiplied by alpha.
        pixels = np.frombuffer(canvas.s.get_data(), np.uint8).reshape(size * over, -1, 4).astype(float) / 255
        alpha = pixels[:, :, 3]
        brightness = pixels[:, :, :3].max(2) / np.maximum(alpha, .01)
        light = np.clip((brightness - .22) / .45, 0, 1) * alpha
        glow, ink = np.array(rgb('glow')[2::-1]), np.array(rgb('ink')[2::-1])
        result = np.zeros(pixels.shape)
        result[:, :, :3] = glow * light[:, :, None] + ink * (alpha - light)[:, :, None]
        result[:, :, 3] = alpha

        surface = cairo.ImageSurface.create_for_data(np.ascontiguousarray((result * 255).astype(np.uint8)),
            cairo.FORMAT_ARGB32, size * over, size * over)
        c.save()
        c.scale(1 / over, 1 / over)
        c.set_source_surface(surface, -size / 2 * over, -size / 2 * over)
        c.paint()
        c.restore()
    return draw


def disc_icon(dye, draw):
    def f(c, w, h):
        r = w / 2 - 2.2
        stroke(c, disc(0, 0, r), 'lamp', 3); fill(c, disc(0, 0, r), 'ink')
        lit(c, disc(0, 0, r * .9), mix(dye, 'ink', .30), .6, .25)
        c.save(); c.new_path(); disc(0, 0, r * .89)(c); c.clip(); c.scale(r / 33 * .94, r / 33 * .94); draw(c)
        c.restore()
        stroke(c, disc(0, 0, r * .9), 'lamp', 1.1, .8)
    return f


# ---------------------------------------------------------------- paths in a box of 52

def blade(x, y, l, turn, w=3.4):
    return moved(both(poly([(-w, 0), (-w, -l + w * 2), (0, -l), (w, -l + w * 2), (w, 0)]),
        rect(-w * 2.2, 0, w * 4.4, 2.4), rect(-w * .5, 2.4, w, 7)), x, y, turn)


def rise():
    return both(disc(9, -13, 7.5), *[moved(taper([(0, -10), (0, -15)], [3, .6]), 9, -13, i * 45) for i in range(8)],
        taper([(-22, 20), (-4, 16), (5, 0)], [.5, 7, 1]), taper([(-12, 24), (6, 19), (16, 2)], [.5, 4, .5]))


def seven():
    return both(*[moved(poly([(0, -40), (3, -29), (1, -12), (-1, -12), (-3, -29)]), 0, 18, a)
        for a in range(-72, 73, 24)], disc(0, 18, 5))


def flash():
    return both(taper([(-26, 3), (0, 0), (26, -5)], [.4, 8, .4]),
        taper([(-22, -9), (2, -11), (18, -14)], [.4, 3.6, .4]), taper([(-16, 14), (4, 12), (24, 6)], [.4, 4.4, .4]),
        taper([(-4, 21), (8, 20), (18, 17)], [.4, 2.6, .4]))


def waves():
    return both(*[taper([(x - 6, -22 * k), (x + 7, 0), (x - 6, 22 * k)], [.5, 8 * k, .5]) for x,
        k in ((-13, .62), (1, .84), (15, 1.05))])


def doubles():
    return both(blade(-15, 16, 44, 40, 2.6), blade(15, 16, 44, -40, 2.6),
        taper([(-10, 24), (0, 20), (10, 24)], [.4, 3, .4]))


def falling():
    return both(*[blade(x, y, l, 180, 2.8) for x, y, l in ((-17, -12, 25), (0, -19, 34), (17, -10, 23))],
        taper([(-24, 20), (0, 24), (24, 20)], [.4, 4, .4]))


def feathers():
    return both(*[moved(both(spline([(0, -25, 1), (7, -15), (2, -4, 1), (-4, -12)]),
        taper([(8, -22), (17, -14), (20, -3)], [.5, 2.6, .5])), 0, 0, a) for a in (0, 120, 240)])


def wave():
    crest = taper(spiral(3, -4, 3, 15, 1.15, -.4)[::4] + [(-8, 20), (-25, 20)], [1, 5, 8, 7, .5], n=4)
    return both(moved(crest, -9, -4, 0, .8), moved(crest, 14, 5, 0, .55),  # a single crest looks like the digit nine
        taper([(-26, 17), (-8, 24), (8, 18), (26, 21)], [.5, 4, 4, .5]), disc(9, -18, 2), disc(15, -12, 1.6))


def rain():
    return both(*[moved(spline([(0, -9, 1), (4.6, 1), (0, 6), (-4.6, 1)]), x, y) for x,
        y in ((-16, -10), (0, -15), (16, -10), (-8, 3), (8, 3))], taper([(-22, 16), (0, 23), (22, 16)], [.5, 5, .5]))


def eight():
    bars = [moved(rect(-7, -25, 14, 3), 0, 0, i * 45)
        for i in range(8)] + [moved(rect(-6, -19.6, 5, 2.6) if i % 2 else rect(-6, -19.6, 12, 2.6), 0, 0, i * 45)
        for i in range(8)]
    return both(*bars, taper(spiral(0, 0, 1, 9, .62, 0)[::3], [7, 5, .5], n=3),
        taper(spiral(0, 0, 1, 9, .62, PI)[::3], [3, 4, .5], n=3))


def fires():
    f = [(0, 14), (-9, 9), (-9, -1), (-4, -6, 1), (-3, -2), (0, -15, 1), (6, -6), (9, 3), (7, 11)]
    return both(moved(spline(f), 0, 4, 0, 1.15), moved(spline(f), -16, 10, 0, .78),
        moved(spline(f), 16, 10, 0, -.78, .78))


def arrows(n=1):
    one = both(taper([(-22, 0), (16, 0)], [2.6, 2.6]), poly([(13, -6), (26, 0), (13, 6)]),
        poly([(-24, -5), (-15, 0), (-24, 5), (-18, 0)]))
    return both(*[moved(one, 0, y, -32, 1 if n == 1 else .82) for y in ((0,) if n == 1 else (-13, 0, 13))])


def claws():
    return both(*[taper([(x + 8, -22), (x, 0), (x - 10, 22)], [.6, 7, .5]) for x in (-13, 0, 13)])


def roar():
    return both(*[taper([(-14 + r * .74, -r), (-10 + r * 1.16, 0), (-14 + r * .74, r)], [1, 5, 1])
        for r in (8, 16, 24)], disc(-18, 0, 6))


def quake():
    return both(taper([(-4, -26), (3, -10), (-5, -2), (5, 8), (-2, 25)], [7, 5, 6, 4, .5], smooth=False),
        taper([(-5, -2), (-16, 5), (-24, 3)], [4, 3, .5], smooth=False),
        taper([(4, 8), (15, 11), (24, 19)], [4, 3, .5], smooth=False),
        taper([(3, -10), (15, -13), (24, -9)], [3.4, 2.6, .5], smooth=False))


def dive():
    return both(spline([(18, 22, 1), (8, 14), (-2, -2, 1), (-20, -4), (-8, -14, 1), (-14, -24), (4, -16, 1), (14, -6),
        (20, 8)]), taper([(-24, 8), (-8, 12), (4, 22)], [.4, 3, .4]))


def maw():
    return both(poly([(-24, -8), (-14, -20), (14, -20), (24, -8), (16, 4), (12, -7), (6, 4), (0, -7), (-6, 4),
        (-12, -7), (-16, 4)]),
        poly([(-20, 12), (-13, 5), (-7, 13), (0, 5), (7, 13), (13, 5), (20, 12), (10, 23), (-10, 23)]))


def horns():
    return both(taper([(-6, 8), (-22, 2), (-22, -18)], [12, 9, .5]), taper([(6, 8), (22, 2), (22, -18)], [12, 9, .5]),
        spline([(-9, 0, 1), (9, 0, 1), (7, 16), (0, 24), (-7, 16)]))


def forest():
    return both(*[moved(both(spline([(0, -17, 1), (3.6, -8), (1, 0, 1), (-1, 0, 1), (-3.6, -8)]), rect(-1, 0, 2, 26)),
        x, y) for x, y in ((-18, -2), (-9, -8), (0, -11), (9, -8), (18, -2))])


def bell(c):
    H(c, spline([(-9, -18, 1), (0, -24), (9, -18, 1), (15, 4), (22, 16, 1), (-22, 16, 1), (-15, 4)]), 'gold', glow=.7,
        cuts=lambda c: (stroke(c, meander(-16, 2, 7, 5), 'ink', 1.6),
        [stroke(c, poly([(x, -18), (x * 1.5, 0)], False), 'ink', 1.4) for x in (-5, 5)]))
    H(c, disc(0, -25, 4), 'gold', edge=1.4); H(c, disc(0, 20, 5), 'gold', edge=1.4)


def pestle(c):
    c.rotate(.7)
    for s in (1, -1):
        H(c, moved(spline([(0, -8, 1), (10, -14), (9, -24), (0, -32, 1), (-9, -24), (-10, -14)]), 0, 0, 0, 1, s),
            'gold', glow=.7, cuts=lambda c, s=s: fill(c,
            moved(spline([(0, -13), (4, -20), (0, -26), (-4, -20)]), 0, 0, 0, 1, s), 'ink'))
    H(c, notch(-5, -9, 10, 18, 2), 'gold', edge=1.4, cuts=lambda c: fill(c, rect(-6, -1.4, 12, 2.8), 'ink'))


def mirror(c):
    H(c, disc(0, -6, 19), 'gold', glow=.8)
    H(c, disc(0, -6, 12), 'glow', edge=1.4,
        cuts=lambda c: (fill(c, disc(0, -9, 3.6), 'ink'),
        fill(c, spline([(-7, 8, 1), (-5, -3), (0, -5), (5, -3), (7, 8, 1)]), 'ink')))
    H(c, rect(-3, 12, 6, 16), 'gold', edge=1.4)


def axe_head(c):
    c.rotate(.6)
    H(c, rect(-2.4, -24, 4.8, 52), 'clay', edge=1)
    for s in (1, -1):
        H(c, moved(spline([(2, -18, 1), (14, -24, 1), (22, -10), (15, 5, 1), (2, -4, 1)]), 0, 0, 0, s, 1), 'white',
            glow=.3)


def club(c):
    c.rotate(.7)
    H(c, spline([(-5, 4, 1), (-10, -22), (0, -30), (10, -22), (5, 4, 1)]), 'clay', glow=.7,
        cuts=lambda c: fill(c, dots([(x, y) for y in (-22, -13, -4) for x in (-5, 2)], 1.9), 'ink'))
    for x, y in ((-11, -20), (11, -20), (-9, -8), (9, -8)):
        H(c, poly([(x, y - 3), (x * 1.45, y), (x, y + 3)]), 'white', edge=.7, rim=0)
    H(c, rect(-2.6, 4, 5.2, 22), 'clay', edge=1)


def jar(c):
    H(c, spline([(-8, -16, 1), (8, -16, 1), (20, -2), (16, 18), (8, 24, 1), (-8, 24, 1), (-16, 18), (-20, -2)]),
        'clay', glow=.7); H(c, disc(0, 4, 10), 'glow', edge=1.4)
    text(c, '酒', 0, 4, 13, 'ink', .5)
    H(c, spline([(-11, -22, 1), (0, -26), (11, -22, 1), (9, -14, 1), (-9, -14, 1)]), 'verm', edge=1.4)


def flag(c):
    c.rotate(.5); c.scale(.84, .84); c.translate(-9, 16); broken_flag(c, 52)


def bow_of_cotton():
    return both(taper([(-6, -26), (14, -16), (19, 0), (14, 16), (-6, 26)], [3, 5, 6, 5, 3]), rect(-8, -26, 2.4, 52),
        disc(-17, -8, 6), disc(-22, 3, 5), disc(-15, 9, 6.4))


def quilt(c):
    H(c, spline([(-24, -16, 1), (-8, -21), (8, -14), (25, -19, 1), (22, 2), (26, 20, 1), (8, 15), (-8, 22),
        (-25, 17, 1), (-21, 0)]), 'white', glow=.4, cuts=lambda c: stroke(c, both(*[poly(line, False) for x in (-9, 7)
        for line in ([(x, -26), (x, 26)], [(-28, x), (28, x)])]), 'ink', 1.8))


def bun(c):
    H(c, spline([(-22, 14, 1), (-25, 0), (-12, -14), (0, -21, 1), (12, -14), (25, 0), (22, 14, 1), (0, 18)]), 'white',
        glow=.4,
        cuts=lambda c: [stroke(c, spline([(0, -21), (x * .6, -8), (x, 3)], False), 'ink', 2) for x in (-12, 0, 12)])


def seal(c):
    H(c, notch(-19, -19, 38, 38, 4), 'white', glow=.4); text(c, '品', 0, 0, 27, 'ink', .5)


def weight(c):
    H(c, disc(0, -18, 6), 'gold', edge=2.4)
    H(c, spline([(-9, -14, 1), (9, -14, 1), (21, 4), (17, 20), (8, 26, 1), (-8, 26, 1), (-17, 20), (-21, 4)]), 'gold',
        glow=.7); text(c, '半', 0, 6, 19, 'ink', .5)


P, S = light, SKILLS
ICONS = [
    # spear
    (30100, 'verm', cut(G.i_spear)), (30101, 'verm', P(S['thrust']())), (30102, 'verm', P(S['sweep']())),
        (30103, 'verm', P(rise())), (30104, 'verm', cut(G.banner)), (30105, 'verm', P(seven())),
    # sword
    (30200, 'indigo', cut(G.i_sword)), (30201, 'indigo', P(flash())), (30202, 'indigo', P(waves())),
        (30203, 'indigo', P(S['whirl']())), (30204, 'indigo', P(doubles())), (30205, 'indigo', P(falling())),
    # fan
    (30300, 'jade', cut(lambda c: G.war_fan(c, 'jade'))), (30301, 'jade', P(feathers())), (30302, 'jade', P(wave())),
        (30303, 'jade', P(rain())), (30304, 'jade', P(eight())), (30305, 'jade', P(fires())),
    # sacred weapons, generals
    (30901, 'gold', cut(bell)), (30902, 'gold', cut(pestle)), (30903, 'gold', cut(mirror)),
    (31001, 'verm_d', P(forest())), (31002, 'verm_d', P(blade(0, 16, 42, 0, 4.4))), (31003, 'verm_d', P(rain())),
    # monsters
    (21001, 'umber', cut(G.sabre)), (21002, 'umber', P(S['sweep']())), (21011, 'umber', P(arrows())),
        (21012, 'umber', P(arrows(3))),
    (21021, 'plum', P(S['thrust']())), (21022, 'plum', cut(G.soul)), (21031, 'plum', P(S['flame']())),
        (21032, 'plum', P(dive())), (21041, 'plum', P(claws())), (21042, 'plum', P(roar())),
    (21101, 'verm_d', cut(G.sabre)), (21102, 'verm_d', P(quake())), (21103, 'verm_d', cut(G.horn)),
        (21104, 'plum', cut(G.soul)),
        (21111, 'jade_d', P(S['flame']())), (21112, 'jade_d', cut(G.i_lantern)), (21113, 'jade_d', P(maw())),
    (21121, 'indigo_d', cut(axe_head)), (21122, 'indigo_d', P(quake())), (21123, 'indigo_d', P(horns())),
        (21124, 'indigo_d', P(roar())),
    # skills of weapons, and things that can be picked up
    (21201, 'verm', P(seven())), (21202, 'indigo', P(doubles())), (21203, 'jade', P(feathers())),
        (21301, 'umber', cut(club)), (21302, 'umber', cut(jar)),
        (21303, 'umber', cut(flag)),
    # enemies who join the hero
    (21204, 'verm_d', cut(G.sabre)), (21205, 'indigo_d', cut(axe_head)), (21206, 'jade', P(bow_of_cotton())),
    (31004, 'verm', cut(G.i_lantern)), (31005, 'indigo', P(horns())), (31006, 'jade_d', cut(quilt)),
    # the north
    (21501, 'umber', P(dive())), (21502, 'indigo_d', cut(quilt)), (21503, 'indigo_d', P(maw())),
        (21504, 'indigo', cut(G.sabre)), (21505, 'indigo', P(S['sweep']())), (21506, 'umber', cut(bun)),
        (21507, 'umber', cut(bun)), (21508, 'indigo', P(bow_of_cotton())),
    (21521, 'umber', P(quake())), (21522, 'umber', P(flash())), (21523, 'verm_d', cut(seal)),
        (21524, 'plum', P(roar())), (21525, 'indigo', P(S['thrust']())), (21526, 'indigo', P(eight())),
    (21541, 'umber', cut(weight)), (21542, 'plum', P(maw())), (21543, 'plum', P(S['whirl']())),
    (21551, 'indigo_d', P(S['thrust']())), (21552, 'indigo_d', P(falling())), (21553, 'indigo_d', P(seven())),
        (21554, 'indigo_d', P(S['sweep']())),
    (21561, 'jade_d', cut(club)), (21562, 'jade_d', P(quake())), (21563, 'jade_d', cut(quilt)),
    ('default_icon', 'verm', P(S['fist']())), ('drop_weapon_icon', 'umber', P(both(LEAVE))),
]
BUFFS = [('attack', 'verm', S['fist']()), ('heal', 'jade', rain()), ('stun', 'gold', S['whirl']()),
    ('burn', 'verm', S['flame']()), ('break', 'plum', quake())]


def buff_icon(dye, f):
    def draw(c, w, h):
        q = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 5)
        stroke(c, q, 'lamp', 2, .9); fill(c, q, 'ink')
        lit(c, notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 4.4), dye, .5, .2)
        c.scale(w / 72, w / 72); fill(c, f, 'glow')
    return draw


if __name__ == '__main__':
    write('res/images/skillIcons/skillIcons',
        [('skillIcon/%s%s' % (n, s), size, size, disc_icon(dye, draw)) for n, dye, draw in ICONS for s,
        size in (('', 80), ('s', 48))], 256)
    write('res/images/skillIcons/buff', [('buff_' + n, 40, 40, buff_icon(d, f)) for n, d, f in BUFFS], 256)
