"""Animals for the hunt: eight species, each with its own way to run and to fall."""
from beasts import *

WILD = dict(                                    # outlines of the bodies, from the tail over the back to the belly
    hare=[(-50, 8), (-59, -12), (-48, -36), (-20, -43), (12, -31), (38, -27), (53, -12), (46, 9), (12, 14), (-24, 19)],
    deer=[(-55, -4), (-53, -25), (-34, -33), (-4, -27), (28, -33), (50, -28), (56, -8), (42, 10), (14, 7), (-14, 4),
    (-40, 11)],
    boar=[(-54, 6), (-58, -14), (-42, -31), (-10, -38), (20, -50), (46, -42), (60, -14), (48, 15), (12, 22), (-28, 19)],
    bear=[(-57, 8), (-63, -18), (-48, -45), (-16, -52), (16, -53), (44, -43), (60, -16), (52, 16), (14, 27), (-28, 26)])


def animal(shape, dye, head, tail, stout, tall, cuts, belly=None, ears=None):
    """An animal for the hunt. `ears` are separate parts that move with a delay: (x, y, draw)."""
    figure = steed(dye, head, tail, 'ink', None, None, None, stout, tall)
    form = spline(WILD[shape])

    def body(c):
        def inside(c):
            if belly:
                fill(c, moved(form, 2, 27, 0, .94, .62), belly)
            cuts(c)
        hide(c, form, dye, edge=1.5, rim=1, glow=.42, cuts=inside)
    figure.parts['torso'].draw = body
    for i, (x, y, draw) in enumerate(ears or ()):
        figure.parts['ear%d' % i] = Part('ear%d' % i, 'head', x, y, 18.9 - i * .3, draw, sway=.6)
    return figure


def fur(*places, l=8, dye='lamp'):
    """Short strokes of fur."""
    return lambda c: [fill(c, taper([(x, y), (x - l * .6, y + 2), (x - l, y + l * .5)], [2, 1.6, .3]), dye, .7) for x,
        y in places]


COAT = [(-40, -24), (-24, -32), (-6, -30), (12, -24), (30, -20), (-34, -8), (-16, -14), (4, -12), (24, -6), (40, -10),
    (-44, -14)]


# ---------------------------------------------------------------- heads, drawn around the point where they join the body

def hare_head(dye, scarf=None):
    def f(c):
        c.translate(9, -10); c.scale(1.45, 1.45)
        hide(c, spline([(-17, 13), (-16, -8), (-4, -19), (12, -14), (23, -2), (20, 8), (6, 14)]), dye, edge=1.3, rim=.9,
            glow=.45, cuts=lambda c: (fill(c, spline([(6, 4), (26, -2), (22, 14), (2, 16)]), 'white'),
            stroke(c, poly([(22, 3), (14, 6)], False), 'ink', 1.3),
            [stroke(c, poly([(15, 3 + q), (27, 1 + q * 2)], False), 'ink', .7) for q in (0, 2)]))
        eye(c, 7, -6, 3.1); fill(c, disc(22.4, -1, 2), 'verm')
        hide(c, rect(14, 9, 5, 5), 'white', edge=.7, rim=.5)
        if scarf:
            hide(c, spline([(-20, 4, 1), (-8, 12), (6, 12, 1), (7, 19, 1), (-8, 20), (-22, 12, 1)]), scarf, edge=1.2,
                rim=.9)
            ribbon(c, [(-18, 8), (-30, 8), (-40, 16), (-52, 12)], [5, 7, 7, 1.2], scarf)
    return f


def ear(dye, turn=0):
    return lambda c: (c.rotate(math.radians(turn)), hide(c, spline([(-6, 4), (-9, -22), (-4, -54), (4, -56), (10, -24),
        (6, 4)]), dye, edge=1.3, rim=1, glow=.4, cuts=lambda c: fill(c, taper([(1, -6), (1, -48)], [7, 2]), 'verm',
        .55)))


def musk_head(dye, old=False):
    """A musk deer: no antlers, but two fangs."""
    def f(c):
        c.translate(4, -14); c.scale(1.1, 1.1)
        for x, t in ((-12, -56), (-3, -20)):
            hide(c, moved(both(spline([(-5, 2), (-11, -14), (0, -30, 1), (9, -14), (5, 2)])), x, -20, t), dye, edge=1.3,
                rim=1, cuts=lambda c, x=x, t=t: fill(c, moved(taper([(0, -4), (0, -22)], [8, 1]), x, -20, t), 'white',
                .8))
        hide(c, spline([(-21, 32, 1), (-15, 4), (-10, -17), (4, -26), (17, -18), (31, -7), (30, -1), (15, 1), (7, 6),
            (6, 18), (11, 32, 1)]), dye, edge=1.4, rim=1, glow=.42,
            cuts=lambda c: (fill(c, spline([(12, 4), (34, -4), (34, -12), (22, -8)]), 'white'),
            fill(c, spline([(2, 34), (4, 8), (14, 34)]), 'white')))
        eye(c, 9, -13, 3.4); fill(c, disc(30, -6, 2.6), 'ink')
        for x in (18, 22):
            hide(c, taper([(x, -1), (x + 1, 9), (x - 3, 17 + 5 * old)], [4, 3.4, .6]), 'glow', edge=.8, rim=.8)
        if old:
            hide(c, spline([(8, 2, 1), (16, 2, 1), (14, 20), (8, 34, 1), (5, 18)]), 'white', edge=1, rim=.8, glow=.1)
            fill(c, taper([(2, -20), (9, -21), (17, -16)], [1, 4.4, 1]), 'white')
            stroke(c, disc(10, -13, 6.4), 'ink', 3); stroke(c, disc(10, -13, 6.4), 'gold', 1.5)
    return f


def tusker_head(dye, great=False):
    def f(c):
        c.translate(10, 4); c.scale(1.25, 1.25)
        hide(c, spline([(-25, 20), (-24, -14), (-10, -27), (8, -20), (25, -7), (39, -5, 1), (41, 8, 1), (25, 11),
            (8, 20), (-8, 24)]), dye, edge=1.5, rim=1.1, glow=.4,
            cuts=lambda c: (fill(c, spline([(34, -8, 1), (44, -8, 1), (44, 12, 1), (34, 12, 1)], k=0), 'clay'),
            fill(c, dots([(39, -1), (39, 4)], 1.5), 'ink'), stroke(c, spline([(34, 8), (20, 9), (10, 4)], False), 'ink',
            1.5)))
        k = 1.7 if great else 1
        hide(c, spline([(18, 8, 1), (27, 8, 1), (27 + 7 * k, 6 - 16 * k, 1), (24, 2 - 4 * k)]), 'white', edge=1.1,
            rim=1, glow=.1)
        hide(c, moved(petal(0, 0, 21, 13, -34), -8, -18), dye, edge=1.3, rim=1)
        hide(c, spline([(-4, -26, 1), (-12, -38, 1), (-16, -27, 1), (-27, -36, 1), (-27, -22, 1), (-39, -24, 1),
            (-30, -9, 1), (-36, 0, 1), (-24, 0)]), 'verm' if great else 'ink', edge=1.2, rim=1)
        eye(c, 6, -8, 2.8, 'glow' if not great else 'lamp', 'ink' if not great else 'verm')
        if great:
            stroke(c, poly([(1, -20), (13, -3)], False), 'verm', 2)
    return f


def drowsy_head(dye, asleep=True):
    def f(c):
        c.translate(12, -8); c.scale(1.42, 1.42)
        hide(c, disc(-10, -22, 8), dye, edge=1.4, rim=1, cuts=lambda c: fill(c, disc(-10, -21, 4), 'clay'))
        hide(c, spline([(-25, 18), (-23, -13), (-6, -25), (12, -18), (24, -8), (32, -1), (29, 10), (13, 14), (-4, 23)]),
            dye, edge=1.5, rim=1.1, glow=.4, cuts=lambda c: (fill(c, spline([(15, -6), (36, -6), (36, 14), (14, 12)]),
            'clay'), stroke(c, spline([(30, 6), (21, 8), (14, 5)], False), 'ink', 1.5)))
        fill(c, disc(30, -2, 3.6), 'ink')
        if asleep:
            stroke(c, spline([(4, -9), (9, -6), (14, -9)], False), 'lamp', 3); stroke(c,
                spline([(4, -9), (9, -6), (14, -9)], False), 'ink', 1.6)
            stroke(c, disc(40, -9, 8), 'ink', 1.8); fill(c, disc(40, -9, 8), '#DCEBFF', .7); stroke(c,
                lambda c: c.arc(40, -9, 5, PI, PI * 1.5), 'glow', 1.6)
            hide(c, spline([(-2, -24, 1), (8, -34), (22, -36, 1), (14, -26), (2, -21)]), 'jade', edge=1, rim=.8,
                glow=.5)        # a leaf
        else:
            eye(c, 9, -9, 3, 'lamp', 'verm'); fill(c, taper([(1, -16), (9, -16), (17, -10)], [1, 3.6, 1]), 'ink')
            for x in (20, 26):
                hide(c, poly([(x - 2, 6), (x + 2, 6), (x, 12)]), 'glow', edge=.7, rim=.5)
    return f


def ears_of(dye):
    return [(2, -36, ear(dye, -42)), (8, -37, ear(dye, -24))]


NIGHT = '#3A2E34'
hare = lambda: animal('hare', 'clay', hare_head('clay'), stub('white', 12), 1.25, .66, fur(*COAT, dye='umber'), 'white',
    ears_of('clay'))
snow_hare = lambda: animal('hare', '#F2F6FC', hare_head('#F2F6FC', 'verm'), stub('white', 14), 1.35, .66,
    fur(*COAT, dye='indigo'), None, ears_of('#F2F6FC'))
musk_deer = lambda: animal('deer', '#B9743F', musk_head('#B9743F'), stub('white', 9), .84, 1.04, lambda c: fill(c,
    dots([(-40, -22), (-26, -26), (-12, -20), (2, -22), (16, -25), (-32, -12), (-6, -12), (22, -14), (40, -20)], 2.7),
    'white'), 'white')
old_deer = lambda: animal('deer', 'ash', musk_head('ash', True), stub('white', 11), .88, 1.08, fur(*COAT, dye='white'),
    'white')
boar = lambda: animal('boar', 'umber', tusker_head('umber'), stub('umber', 7), 1.2, .66, fur(*COAT, (14, -38),
    (34, -34), (-10, -26), l=11))
tusker = lambda: animal('boar', 'soot', tusker_head('soot', True), stub('soot', 7), 1.34, .7,
    lambda c: (fur(*COAT, l=12)(c), hide(c, spline([(-36, -28, 1), (-20, -44, 1), (-12, -32, 1), (4, -54, 1),
    (10, -40, 1), (28, -62, 1), (30, -44, 1), (48, -52, 1), (44, -34), (6, -30)]), 'verm', edge=1.2, rim=1)))
sleepy_bear = lambda: animal('bear', 'umber', drowsy_head('umber'), stub('umber', 8), 1.66, .7, fur(*COAT, (-20, -42),
    (6, -44), (30, -36), l=11))
black_bear = lambda: animal('bear', NIGHT, drowsy_head(NIGHT, False), stub(NIGHT, 8), 1.72, .74,
    lambda c: (fur(*COAT, (-20, -42), (6, -44), (30, -36), l=12)(c), fill(c, taper([(22, -38), (42, -16), (62, -30)],
    [1, 12, 1]), 'white')))


# ---------------------------------------------------------------- movements: running and falling

def runs(length, speed, high, tilt, reach=1.0, nod=0, **stance):
    """The movements of an animal for the hunt. `high` is the height of its jumps, `tilt` how much the body rocks, `reach`
    how far the legs swing."""
    stand = dict(torso=0, head=0, legN=4, shinN=-4, legF=-12, shinF=12, leg2N=6, shin2N=-6, leg2F=16, shin2F=-16,
        **stance)
    s = lambda **more: {**stand, **more}
    q = lambda **legs: {k: v * reach if k.startswith('leg') else v for k, v in legs.items()}
    far = s(torso=-tilt * .4, head=nod - 4, air=high, **q(legN=-66, shinN=14, legF=-54, shinF=22, leg2N=62, shin2N=-4,
        leg2F=52, shin2F=2))
    land = s(torso=tilt, head=nod + 8, **q(legN=-16, shinN=6, legF=6, shinF=12, leg2N=30, shin2N=-64, leg2F=14,
        shin2F=-56))
    under = s(torso=tilt * .3, head=nod + 10, **q(legN=36, shinN=46, legF=24, shinF=56, leg2N=-50, shin2N=8, leg2F=-38,
        shin2F=4))
    push = s(torso=-tilt, head=nod, air=high * .3, **q(legN=-46, shinN=88, legF=-30, shinF=96, leg2N=16, shin2N=0,
        leg2F=30, shin2F=-4))
    struck = s(torso=-16, head=-30, air=10, legN=-60, shinN=70, legF=-80, shinF=60, leg2N=20, shin2N=-20, leg2F=34,
        shin2F=-34)
    over = s(turn=70, torso=6, head=90, legN=-70, shinN=60, legF=-50, shinF=70, leg2N=50, shin2N=-30, leg2F=30,
        shin2F=-20, hip=78, dx=26)
    lie = s(turn=182, torso=0, head=196, legN=-16, shinN=46, legF=18, shinF=40, leg2N=20, shin2N=-46, leg2F=-12,
        shin2F=-40, hip=46, dx=56)
    twitch = {**lie, 'legN': -34, 'leg2N': 36, 'legF': 4}
    return dict(stand=dict(length=1.4, loop=True, calm=10, blend=.12, keys=[(0, s(head=nod)),
        (.5, s(head=nod + 8, torso=1)), (.9, s(head=nod + 3)), (1.4, s(head=nod))]), run=dict(length=length, loop=True,
        speed=speed, blend=.08, keys=[(length * t, p) for t, p in ((0, far), (.28, land), (.52, under), (.78, push),
        (1, far))], events=[('onfloor', round(length * .28, 3)), ('onfloor', round(length * .6, 3))]),
        hurt=dict(length=.4, blend=.03, keys=[(0, s()), (.09, struck), (.22, {**struck, 'air': 4}), (.4, s(head=10))]),
        collapse=dict(length=.75, blend=.04, keys=[(0, struck), (.2, over), (.42, {**lie, 'hip': 58}),
        (.52, {**lie, 'squash': .08}), (.62, twitch), (.75, lie)]), lay=dict(length=1.3, loop=True,
        keys=[(0, lie), (.25, twitch), (.45, lie), (1.3, lie)]))


HOP, BOUND, TROT = runs(.4, 320, 26, 15, 1, 0), runs(.52, 340, 34, 9, 1.05, -4), runs(.34, 240, 4, 4, .72, 4)
STAGGER, LUMBER = runs(.86, 90, 3, 5, .5, 26), runs(.56, 220, 7, 7, .8, 4)
