"""Movements of the people of the north that differ from those in moves.py. Normal attacks hit after 0.30 s (hit1) and
0.45 s (hit2), the heavy ones of leaders and bosses after 0.6 s."""
from moves import *


def way(carry, blows):
    """Returns a function that creates a set of movements. `carry` has the format of an entry in CARRY. `blows` is a
    function that returns the attacks and other special movements."""
    ready = {**STAND, **READY, **carry['ready']}
    r = lambda **more: {'plant': 'N', **ready, **more}
    l = lambda **more: {'plant': 'N', **ready, **LUNGE, **more}
    return lambda steps=0: {**common(carry, steps), **blows(r, l)}


# ---- common people

def sweep(r, l):
    """Attacks with a broom: first along the ground, with a cloud of snow, then from above."""
    back = r(torso=-4, head=0, armN=70, foreN=-50, weapon=236, hold=0, armF=-60, foreF=-30, legN=34, shinN=40, legF=-28,
        shinF=12)
    high = r(torso=-18, head=-6, aimN=-186, foreN=-30, weapon=-30, hold=1, grip=-26, legN=34, shinN=40, legF=-24,
        shinF=6)
    return dict(hit1=hit(.68, (0, r(plant=None)), (.15, back), (.24, {**back, 'torso': -10, 'weapon': 246}),
        (.3, l(torso=34, aimN=-44, foreN=-4, weapon=112, hold=0, armF=50)), (.38, l(torso=12, head=0, aimN=-96,
        foreN=-4, weapon=62, hold=0, armF=60)), (.48, l(torso=10, aimN=-100, foreN=-4, weapon=58, hold=0)), (.68, r())),
        hit2=hit(.9, (0, r(plant=None)), (.18, high), (.38, {**high, 'torso': -24, 'weapon': -44}),
        (.45, l(torso=40, aimN=-52, foreN=-4, weapon=112, hold=0, armF=70)), (.62, l(torso=41, aimN=-50, foreN=-4,
        weapon=114, hold=0, armF=70)), (.9, r())))


BROOM = way(dict(stand=dict(torso=10, armN=-34, foreN=-40, weapon=112, hold=1, grip=-34), ready=dict(torso=16, armN=-30,
    foreN=-40, weapon=120, hold=1, grip=-34), run=(dict(armN=20, foreN=-110, weapon=-40), dict(armN=6, foreN=-110,
    weapon=-34))), sweep)


def nod_off(r, l):
    """Attacks while asleep: a swing all around, then a fall with the whole weight."""
    wide = r(torso=-14, head=-4, aimN=76, foreN=-40, weapon=-96, armF=-60, legN=34, shinN=34, legF=-28, shinF=10)
    high = r(torso=-24, head=-20, aimN=-196, foreN=-20, weapon=-24, aimF=-190, foreF=-20, legN=26, shinN=20, legF=-28,
        shinF=12)
    flat = l(torso=66, head=60, aimN=-50, foreN=0, weapon=100, aimF=-50, foreF=0, legN=44, shinN=60, legF=-66, shinF=80)
    return dict(hit1=hit(.7, (0, r(plant=None)), (.16, wide), (.24, {**wide, 'torso': -18}),
        (.3, l(torso=24, head=26, aimN=-84, foreN=0, weapon=96, armF=60)), (.42, l(torso=30, head=34, aimN=-130,
        foreN=-10, weapon=40, armF=70)), (.7, r())), hit2=hit(1, (0, r(plant=None)), (.2, high),
        (.37, {**high, 'torso': -30, 'air': 3}), (.45, flat), (.74, {**flat, 'head': 66}), (1, r())))


PILLOW = way(dict(rock=7, stand=dict(torso=12, head=22, armN=-24, foreN=-50, weapon=128, armF=10, foreF=-20),
    ready=dict(torso=14, head=20, armN=-20, foreN=-50, weapon=60, armF=-30, foreF=-40),
    run=(dict(armN=-70, foreN=-10, weapon=120, head=24), dict(armN=-64, foreN=-10, weapon=130, head=26))), nod_off)


def twang(r, l):
    """Attacks with the bow for beating cotton: first the string throws cotton, then the bow itself strikes."""
    draw = r(torso=-8, aimF=-92, foreF=0, shield=0, armN=40, foreN=-120, weapon=-50, legN=30, shinN=24, legF=-28,
        shinF=14)
    ring = l(torso=14, aimF=-92, foreF=0, shield=9, aimN=-66, foreN=-20, weapon=88)
    high = r(torso=-20, head=-10, aimF=-170, foreF=-10, shield=-50, armN=30, foreN=-90, weapon=-20, legN=34, shinN=34,
        legF=-26, shinF=8)
    return dict(hit1=hit(.72, (0, r(plant=None)), (.16, draw), (.31, {**draw, 'torso': -13, 'weapon': -64}),
        (.37, ring), (.42, {**ring, 'shield': -8}), (.48, {**ring, 'shield': 5}), (.56, {**ring, 'shield': 0}),
        (.72, r())), hit2=hit(.92, (0, r(plant=None)), (.18, high), (.38, {**high, 'torso': -26, 'shield': -62}),
        (.45, l(torso=36, aimF=-60, foreF=0, shield=84, armN=50, foreN=-60)), (.62, l(torso=37, aimF=-58, foreF=0,
        shield=86, armN=50, foreN=-60)), (.92, r())))


COTTON = dict(stand=dict(torso=6, armF=-60, foreF=-26, shield=0, armN=10, foreN=-100, weapon=-20), ready=dict(torso=10,
    armF=-72, foreF=-16, shield=0, armN=16, foreN=-110, weapon=-30), run=(dict(armN=30, foreN=-110, weapon=-30,
    armF=-54, foreF=-30), dict(armN=20, foreN=-110, weapon=-20, armF=-58, foreF=-26)))
BEATER = way(COTTON, twang)


def serve(r, l):
    """The woman who serves buns throws a bun, then the whole tower of baskets."""
    back = r(torso=-16, head=-4, aimN=60, foreN=-120, weapon=0, armF=-66, foreF=-30, legN=34, shinN=34, legF=-28,
        shinF=8)
    out = l(torso=26, aimN=-92, foreN=0, weapon=60, armF=-20, foreF=-70)
    lift = r(torso=-20, head=-16, aimF=-150, foreF=-30, aimN=-160, foreN=-30, shield=-16, legN=26, shinN=20, legF=-28,
        shinF=12)
    tip = l(torso=30, head=10, aimF=-84, foreF=0, shield=62, aimN=-90, foreN=0)
    return dict(hit1=hit(.76, (0, r(plant=None)), (.18, back), (.33, {**back, 'torso': -21}), (.4, out),
        (.52, {**out, 'torso': 30}), (.76, r()), shows=dict(weapon=[(.4, .66, -1)])), hit2=hit(1, (0, r(plant=None)),
        (.16, lift), (.34, {**lift, 'torso': -25}), (.4, tip), (.56, {**tip, 'shield': 68}), (.66, tip), (1, r()),
        shows=dict(weapon=[(.36, .84, -1)])))


HOSTESS = way(dict(rock=7, stand=dict(torso=0, head=2, armF=-56, foreF=-46, shield=0, armN=-16, foreN=-84, weapon=0),
    ready=dict(torso=4, armF=-60, foreF=-46, shield=0, armN=10, foreN=-110, weapon=0),
    run=(dict(armN=20, foreN=-100, weapon=0, armF=-58, foreF=-44), dict(armN=-10, foreN=-90, weapon=0, armF=-54,
    foreF=-48))), serve)


def wrap_up(r, l):
    """The living quilt opens and closes around the enemy."""
    wide = r(torso=-14, legN=24, shinN=16, legF=-24, shinF=14)
    shut = l(torso=34, dx=26, plant=None)
    leap = r(torso=-8, air=44, legN=-20, shinN=60, footN=20, legF=-40, shinF=70, footF=30, plant=None)
    drop = r(torso=66, dx=34, legN=40, shinN=70, legF=-50, shinF=80, squash=.08, plant=None)
    return dict(hit1=hit(.72, (0, r(plant=None)), (.12, wide), (.24, {**wide, 'torso': -22, 'squash': .05}), (.3, shut),
        (.42, {**shut, 'torso': 38}), (.72, r(plant=None)), shows=dict(torso=[(.08, .29, 1)])),
        hit2=hit(1, (0, r(plant=None)), (.12, r(torso=12, squash=.1, legN=40, shinN=60, legF=-40, shinF=70)),
        (.24, leap), (.38, {**leap, 'air': 52, 'torso': -16, 'dx': 20}), (.45, drop), (.66, drop), (1, r(plant=None)),
        shows=dict(torso=[(.16, .43, 1)])))


QUILT = way(dict(rock=10, stand=dict(torso=0, legN=8, shinN=4, legF=-10, shinF=10), ready=dict(torso=4, legN=16,
    shinN=10, legF=-20, shinF=22), run=({}, {})), wrap_up)


def on_horseback(r, l):
    """hit1 and hit2 are attacks on foot, hit3 and hit4 from the saddle, forwards and backwards."""
    ride = lambda **more: {**STAND, **dict(torso=4, head=2, hip=14, legN=-50, shinN=46, footN=-4, legF=-50, shinF=46,
        footF=-4, armF=-40, foreF=-50), **more}
    saddle = dict(floor=False)
    def far_leg(m):
        return {**m, 'shows': FAR_LEG, **saddle}
    return {**blade(r, l), 'hit3': far_leg(hit(.8, (0, ride()), (.2, ride(torso=-22, head=-8, hip=18, aimN=-200,
        foreN=-30, weapon=-60)), (.36, ride(torso=-26, head=-10, hip=20, aimN=-206, foreN=-34, weapon=-72)),
        (.42, ride(torso=34, head=10, aimN=-70, foreN=0, weapon=100)), (.5, ride(torso=44, head=16, hip=10, aimN=-30,
        foreN=0, weapon=134)), (.6, ride(torso=42, head=16, hip=10, aimN=-26, foreN=0, weapon=138)), (.8, ride()))),
        'hit4': far_leg(hit(.8, (0, ride()), (.2, ride(torso=26, head=-20, aimN=-110, foreN=-30, weapon=40)),
        (.36, ride(torso=30, head=-30, aimN=-116, foreN=-34, weapon=36)), (.42, ride(torso=-30, head=-70, aimN=60,
        foreN=0, weapon=-96)), (.52, ride(torso=-34, head=-76, aimN=80, foreN=0, weapon=-110)), (.8, ride())))}


RIDER = way(CARRY['blade'], on_horseback)


def sled():
    """The sled pig runs, jumps over obstacles and falls over, but never stops."""
    s = dict(torso=0, hip=3, pig=0, head=0, paw1=0, paw2=0, load=0)
    pose = lambda **more: {**s, **more}
    wave = lambda t, up: pose(torso=t, hip=3 + up, pig=-t * 1.4, head=-6 - up, paw1=-30 - 5 * up, paw2=-10 + 4 * up,
        load=-t)
    lie = dict(pose(torso=0, pig=-10, head=-150, paw1=-60, paw2=-20), turn=-146, hip=76)
    back = pose(torso=-13, dx=-22, pig=-10, head=-20, paw1=-70, paw2=-50, hip=8)
    ram = pose(torso=7, dx=52, pig=18, head=22, paw1=30, paw2=40, hip=4, squash=.04)
    top = pose(torso=-24, dx=16, hip=58, pig=-16, head=-34, paw1=-130, paw2=-110, load=10)
    all = beast(s, pose(pig=3, head=5, load=1), pose(torso=-10, dx=-10, pig=-24, head=-44, paw1=-90, paw2=-70, load=6),
        dict(pose(torso=-30, pig=-20, head=-90, paw1=-120, paw2=-100), turn=-50, hip=66), lie, pose(torso=-16, hip=34,
        pig=-10, head=-20, paw1=-90), run=dict(length=.56, loop=True, speed=380, blend=.08, keys=[(0, wave(2, 0)),
        (.12, wave(-7, 7)), (.26, wave(3, 1)), (.4, wave(-4, 5)), (.56, wave(2, 0))]), hit1=hit(.7, (0, s), (.16, back),
        (.24, {**back, 'dx': -27}), (.3, ram), (.42, ram), (.7, s)), hit2=hit(1, (0, s), (.2, back), (.34, top),
        (.4, {**top, 'torso': -6}), (.45, pose(torso=12, dx=36, head=30, squash=.12, load=-8)),
        (.6, pose(torso=3, dx=36, squash=.02)), (1, s)))
    return {n: {**m, 'floor': False} for n, m in all.items()}


# ---- leaders: their heavy attacks start late, after a visible warning

def shovel(r, l):
    """The foreman throws snow, then pushes the enemy away with the shovel."""
    high = r(torso=-20, head=-8, aimN=-190, foreN=-30, weapon=-40, hold=1, grip=-26, legN=32, shinN=30, legF=-26,
        shinF=8)
    low = r(torso=40, head=14, aimN=-40, foreN=-20, weapon=112, hold=1, grip=-26, legN=56, shinN=60, legF=-66, shinF=80)
    reach, under = dict(legN=-46, shinN=26, footN=-10, legF=38, shinF=50, footF=60), dict(legN=2, shinN=26, footN=4,
        legF=-48, shinF=98, footF=40)
    other = lambda legs: {k[:-1] + 'NF'[k[-1] == 'N']: v for k, v in legs.items()}
    push = dict(torso=40, head=12, aimN=-48, foreN=-12, weapon=108, hold=1, grip=-26, plant=None)
    return dict(hit1=hit(.8, (0, r(plant=None)), (.2, high), (.32, {**high, 'torso': -25, 'weapon': -54}),
        (.4, l(torso=42, aimN=-54, foreN=-4, weapon=110, hold=0, armF=70)), (.58, l(torso=43, aimN=-52, foreN=-4,
        weapon=112, hold=0, armF=70)), (.8, r())), hit2=hit(1.2, (0, r(plant=None)), (.18, low),
        (.44, {**low, 'torso': 46, 'dx': -14, 'plant': None}), *[(.5 + .06 * i, r(**push, **legs)) for i,
        legs in enumerate((reach, under, other(reach), other(under)))], (.78, l(torso=-6, head=-10, aimN=-130,
        foreN=-10, weapon=34, hold=0, armF=60)), (.94, l(torso=-8, head=-10, aimN=-136, foreN=-10, weapon=28, hold=0,
        armF=60)), (1.2, r())))


SHOVEL = way(dict(rock=5, stand=dict(torso=10, armN=30, foreN=-108, weapon=-32, armF=-40, foreF=-50, legN=24, shinN=8,
    legF=-28, shinF=24), ready=dict(torso=16, armN=-26, foreN=-44, weapon=116, hold=1, grip=-26),
    run=(dict(armN=40, foreN=-104, weapon=-38), dict(armN=26, foreN=-104, weapon=-30))), shovel)


def snore(r, l):
    """The snorer breathes in, then blows the enemy away."""
    sway = r(torso=-20, head=-10, armN=20, foreN=-30, armF=10, foreF=-30, legN=26, shinN=20, legF=-24, shinF=10)
    bump = r(torso=-24, head=10, armN=70, foreN=-20, armF=80, foreF=-20, legN=-20, shinN=10, footN=-14, legF=36,
        shinF=0, footF=34, dx=40, air=4, plant=None)
    full = r(torso=-26, head=-30, armN=50, foreN=-20, armF=40, foreF=-20, squash=-.02, legN=20, shinN=10, legF=-24,
        shinF=14)
    gust = l(torso=34, head=24, armN=80, foreN=-20, armF=90, foreF=-20, squash=.06)
    return dict(hit1=hit(.76, (0, r(plant=None)), (.16, sway), (.26, {**sway, 'torso': -25}), (.32, bump),
        (.46, {**bump, 'air': 0, 'dx': 44}), (.76, r(plant=None))), hit2=hit(1.3, (0, r(plant=None)), (.2, full),
        (.5, {**full, 'torso': -33, 'head': -42, 'squash': -.08}), (.6, gust), (.9, {**gust, 'torso': 36}), (1.3, r()),
        shows=dict(bubble=[(.12, .56, 1), (.56, .68, 2), (.68, 1.2, -1)])))


SNORER = way(dict(rock=8, stand=dict(torso=2, head=20, armN=-6, foreN=-24, armF=6, foreF=-24, legN=16, shinN=4,
    legF=-18, shinF=14), ready=dict(torso=4, head=18, armN=-10, foreN=-40, armF=-10, foreF=-40, legN=20, shinN=8,
    legF=-24, shinF=20), run=(dict(armN=-70, foreN=0, armF=-76, foreF=0, head=20), dict(armN=-66, foreN=0, armF=-72,
    foreF=0, head=22))), snore)


def peck(r, l):
    neck = lambda a, b, c, d, head=0: dict(neck1=a, neck2=b, neck3=c, neck4=d, head=head)
    coil = r(torso=-6, armN=70, foreN=-60, weapon=-84, legN=30, shinN=24, legF=-28, shinF=14, **neck(-66, -24, 62, 44,
        -6))
    jab = l(torso=22, armN=50, foreN=-70, weapon=-50, **neck(50, 14, 4, -4, 14))
    high = r(torso=-20, aimN=-196, foreN=-30, weapon=-50, armF=-70, foreF=-30, legN=34, shinN=34, legF=-26, shinF=8,
        **neck(-50, -10, 40, 30, -14))
    slam = l(torso=40, aimN=-54, foreN=-4, weapon=112, armF=70, **neck(-10, -10, 20, 20, 10))
    return dict(hit1=hit(.7, (0, r(plant=None)), (.16, coil), (.25, {**coil, **neck(-74, -30, 70, 50, -10)}), (.3, jab),
        (.38, jab), (.44, {**coil, 'torso': 8}), (.5, jab), (.56, jab), (.74, r())), hit2=hit(1.15, (0, r(plant=None)),
        (.2, high), (.5, {**high, 'torso': -27, 'weapon': -66}), (.6, slam), (.86, {**slam, 'torso': 41}), (1.15, r())))


S_NECK = dict(neck1=-34, neck2=-8, neck3=34, neck4=22)
GOOSE = way(dict(rock=9, stand=dict(torso=2, head=0, armN=14, foreN=-84, weapon=34, armF=30, foreF=-40, **S_NECK),
    ready=dict(torso=8, head=2, armN=14, foreN=-80, weapon=30, armF=-30, foreF=-50, neck1=-44, neck2=-10, neck3=46,
    neck4=24), run=(dict(armN=20, foreN=-70, weapon=20, neck1=-10, neck3=20), dict(armN=6, foreN=-70, weapon=26,
    neck1=-30, neck3=36))), peck)


# ---- bosses

def two_faces(r, l):
    """The merchant with two masks turns round to show the other mask."""
    side = r(torso=-16, head=-6, aimN=80, foreN=-20, weapon=-80, armF=-70, foreF=-30, legN=34, shinN=34, legF=-28,
        shinF=10)
    high = r(torso=-20, head=-8, aimN=-190, foreN=-20, weapon=-30, armF=-110, foreF=-30, legN=30, shinN=26, legF=-26,
        shinF=8, flare=0)
    slam = l(torso=44, head=18, aimN=-54, foreN=-4, weapon=110, armF=80, foreF=-10, legN=50, legF=-76, shinF=86)
    spin = lambda face, **more: r(torso=6, armN=-90, foreN=-4, armF=86, foreF=-10, weapon=92, face=face, **more)
    return dict(hit1=hit(.8, (0, r(plant=None)), (.18, side), (.33, {**side, 'torso': -21}),
        (.4, l(torso=24, aimN=-86, foreN=0, weapon=92, armF=70)), (.5, l(torso=26, aimN=-120, foreN=-10, weapon=50,
        armF=80)), (.62, l(torso=25, aimN=-122, foreN=-10, weapon=46, armF=80)), (.8, r())),
        hit2=hit(1.2, (0, r(plant=None)), (.1, {**high, 'face': -1}), (.24, {**high, 'face': -1, 'torso': -14}),
        (.34, high), (.5, {**high, 'torso': -28, 'weapon': -46, 'flare': 90}), (.6, slam), (.9, {**slam, 'torso': 46}),
        (1.2, r()), **flares(.12, .55, head=[(.17, 1.1, 1)])), hit3=hit(1.05, (0, spin(1, plant=None)),
        *[k for n in range(4) for k in ((.2 + .16 * n, spin(-1 if n % 2 else 1, legN=14, shinN=30, legF=-40, shinF=46,
        air=4)), (.28 + .16 * n, spin(1 if n % 2 else -1, legN=24, shinN=20, legF=-46, shinF=56)))],
        (.9, l(torso=26, aimN=-70, foreN=0, weapon=104, armF=80)), (1.05, r()),
        shows=dict(head=[(.2, .36, 1), (.52, .68, 1)])))


BROKER = way(dict(stand=dict(torso=6, armN=36, foreN=-116, weapon=-36, armF=-50, foreF=-60), ready=dict(torso=10,
    armN=40, foreN=-110, weapon=-44, armF=-70, foreF=-40), run=(dict(armN=40, foreN=-104, weapon=-40, armF=-60),
    dict(armN=26, foreN=-104, weapon=-30, armF=-50))), two_faces)


def in_a_hurry(r, l):
    """Quick attacks with a spear."""
    back = r(torso=-12, head=0, legN=36, shinN=34, legF=-26, shinF=10, armN=72, foreN=-84, weapon=88, grip=44)
    stab = l(aimN=-72, foreN=-14, weapon=91, grip=10)
    jab = lambda t, up: [(t - .05, r(torso=8, armN=52, foreN=-84, weapon=86 - up, grip=40, legF=-56, shinF=58,
        legN=44)), (t, l(torso=26, aimN=-70 - up, foreN=-16, weapon=90 - up, grip=12))]
    high = r(torso=-16, head=-12, aimN=-186, foreN=-16, weapon=-16, hold=1, grip=-30, legN=24, shinN=50, footN=20,
        legF=-40, shinF=70, flare=0)
    air = {**high, 'air': 64, 'torso': -26, 'weapon': -40, 'legN': -30, 'shinN': 90, 'footN': 30, 'legF': -60,
        'shinF': 100, 'plant': None, 'dx': 10, 'flare': 120}
    slam = r(torso=48, head=20, aimN=-52, foreN=-4, weapon=108, hold=1, grip=-20, legN=54, shinN=50, legF=-70, shinF=84,
        dx=40, plant=None)
    whirl = lambda face, w, **more: r(torso=12, armN=-76, foreN=-14, armF=70, foreF=-30, hold=0, weapon=w, face=face,
        **more)
    return dict(hit1=hit(.74, (0, r(plant=None)), (.16, back), (.28, {**back, 'torso': -17}), (.35, stab),
        (.48, {**stab, 'torso': 34}), (.74, r())), hit2=hit(1.2, (0, r(plant=None)), (.16, {**high, 'squash': .05}),
        (.3, {**high, 'torso': -8}), (.46, air), (.53, {**air, 'air': 60}), (.6, slam), (.88, slam),
        (1.2, r(plant=None)), **flares(.1, .52)), hit3=hit(1.15, (0, r(plant=None)), (.2, back),
        (.34, {**back, 'torso': -18}), *[k for n in range(5) for k in jab(.42 + .11 * n, (0, 12, -8, 8, -4)[n])],
        (1.15, r())), hit4=hit(.8, (0, whirl(1, 20, plant=None)), (.2, whirl(1, 40)),
        (.3, whirl(1, 96, legF=-60, shinF=60)), (.38, whirl(-1, 84)), (.46, whirl(1, 110, legF=-60, shinF=60)),
        (.8, r())))


HURRY = way(CARRY['guard'], in_a_hurry)


def heap():
    """A heap of quilts on four feet. When it rises, the small boss below it becomes visible."""
    folds = lambda *a: {'fold%d' % (i + 1): v for i, v in enumerate(a)}
    s = dict(torso=0, hip=16, head=0, arm=-44, weapon=34, paw1=0, paw2=0, paw3=0, paw4=0, **folds(0, 0, 0, 0, 0))
    pose = lambda **more: {**s, **more}
    step = lambda q, **more: pose(torso=3 * q, hip=18 + 2 * abs(q), paw1=20 * q, paw2=20 * q, paw3=-20 * q,
        paw4=-20 * q, head=4 * q, **folds(-2 * q, -3 * q, -3 * q, -3 * q, -4 * q), **more)
    lean = pose(torso=-9, dx=-12, head=-10, arm=-50, weapon=10, **folds(-5, -6, -7, -8, -8))
    whack = pose(torso=8, dx=22, head=14, arm=-20, weapon=118, **folds(5, 7, 9, 11, 12))
    up = pose(torso=-18, hip=54, dx=-14, head=-24, arm=-110, weapon=-10, paw1=14, paw2=10, paw3=20, paw4=6, flare=0,
        **folds(-3, -4, -4, -5, -6))
    flop = pose(torso=12, hip=10, dx=40, head=26, arm=-50, weapon=100, squash=.14, **folds(6, 8, 10, 12, 14))
    lie = pose(torso=0, hip=9, head=30, arm=-20, weapon=100, squash=.2, **folds(1, -2, 2, -2, 3))
    spread = pose(torso=-6, hip=24, head=-14, arm=-120, weapon=-30, **folds(-10, 12, -14, 15, -18))
    all = beast(s, pose(squash=.025, head=5, arm=-40, **folds(1, -1, 1, -1, 1)), pose(torso=-10, dx=-10, head=-30,
        arm=-70, weapon=40, **folds(-6, -6, -7, -7, -8)), pose(torso=-20, hip=50, head=-40, arm=-100, weapon=0,
        **folds(-8, -9, -10, -11, -12)), lie, pose(torso=-8, hip=44, head=-10, arm=-90), run=dict(length=1.1, loop=True,
        speed=60, blend=.1, keys=[(0, step(1)), (.28, step(0, squash=.03)), (.55, step(-1)), (.83, step(0, squash=.03)),
        (1.1, step(1))]), hit1=hit(.85, (0, s), (.18, lean), (.32, {**lean, 'torso': -12, 'weapon': -6}), (.4, whack),
        (.56, whack), (.85, s)), hit2=hit(1.35, (0, s), (.18, up), (.48, {**up, 'torso': -24, 'hip': 62, 'flare': 90}),
        (.54, {**up, 'torso': -4, 'hip': 66, 'dx': 14}), (.6, flop), (.68, {**flop, 'squash': .08}),
        (1.0, {**flop, 'squash': .1}), (1.35, s), **flares(.08, .52)), hit3=hit(1.1, (0, s),
        (.2, pose(squash=.1, head=12, **folds(4, -5, 6, -7, 8))), (.4, spread),
        (.52, {**spread, **folds(10, -12, 14, -15, 18)}), (.64, spread), (.76, pose(squash=.06)), (1.1, s)))
    return {n: {**m, 'floor': False} for n, m in all.items()}


# ---- enemies who join the hero: they fight as before and have an additional special skill

def champion(name, fourth, ninth, carry=None, blows=None):
    """Movements of a general. `fourth` is his normal attack, which hits after 0.3 s, `ninth` his special skill. Both
    are functions f(r, l)."""
    carry = carry or CARRY[name]
    def own(r, l):
        up = r(torso=-8, head=-12, aimN=-176, foreN=-10, weapon=-6, legN=16, shinN=4, legF=-22, shinF=18, armF=40,
            foreF=-100)
        return {**(blows or globals()[name])(r, l), 'hit4': fourth(r, l), 'hit9': ninth(r, l), 'victoryPose': hit(1.2,
            (0, r(plant=None)), (.18, r(torso=18, head=8)), (.4, up), (.6, {**up, 'torso': -5}), (.8, up),
            (1.2, {**up, 'torso': -6}))}
    return way(carry, own)


def cut_across(r, l):
    back = r(torso=-18, head=-4, aimN=-200, foreN=-40, weapon=-70, armF=-70, foreF=-30, legN=34, shinN=34, legF=-26,
        shinF=8)
    return hit(.6, (0, r(plant=None)), (.12, back), (.23, {**back, 'torso': -22}), (.3, l(torso=32, aimN=-72, foreN=-4,
        weapon=96, armF=60)), (.38, l(torso=40, aimN=-40, foreN=-4, weapon=118, armF=70)),
        (.46, l(torso=40, aimN=-40, foreN=-4, weapon=118, armF=70)), (.6, r()))


def lights_on(r, l):
    """The bandit king calls his lanterns with both arms, then ducks."""
    call = r(torso=-16, head=-22, aimN=-170, foreN=-10, weapon=-10, aimF=-178, foreF=-6, legN=18, shinN=6, legF=-22,
        shinF=16)
    duck = r(torso=50, head=40, armN=30, foreN=-110, weapon=-70, aimF=-150, foreF=-110, legN=50, shinN=84, legF=-56,
        shinF=96)
    return hit(1.3, (0, r(plant=None)), (.18, call), (.34, {**call, 'torso': -20, 'air': 3}), (.5, duck),
        (.9, {**duck, 'torso': 53}), (1.06, {**duck, 'torso': 46}), (1.3, r()))


def relieved(r, l):
    """The bull general stands to attention, then charges with horns and axe."""
    proud = r(torso=-6, head=-10, armN=-10, foreN=-20, weapon=0, armF=-10, foreF=-10, legN=6, shinN=0, legF=-6, shinF=4)
    low = r(torso=44, head=40, armN=70, foreN=-80, weapon=-60, armF=60, foreF=-60, legN=56, shinN=70, legF=-66,
        shinF=92)
    rush = dict(torso=46, head=44, armN=80, foreN=-70, weapon=-70, armF=70, foreF=-60, plant=None)
    reach, under = dict(legN=-46, shinN=26, footN=-10, legF=38, shinF=50, footF=60), dict(legN=2, shinN=26, footN=4,
        legF=-48, shinF=98, footF=40)
    other = lambda legs: {k[:-1] + 'NF'[k[-1] == 'N']: v for k, v in legs.items()}
    return hit(1.3, (0, r(plant=None)), (.14, proud), (.24, proud), (.36, low),
        *[(.42 + .07 * i, r(**rush, **legs)) for i, legs in enumerate((reach, under, other(reach), other(under),
        reach))], (.78, r(torso=-20, head=-20, aimN=-190, foreN=-20, weapon=-40, armF=-60, plant=None)),
        (.86, l(torso=46, head=20, aimN=-52, foreN=-4, weapon=114, armF=70)), (1.06, l(torso=47, head=20, aimN=-50,
        foreN=-4, weapon=115, armF=70)), (1.3, r()))


def lie_down(r, l):
    """The quilt maker beats the bow above his head until quilts fall down, and yawns."""
    ring = lambda t, a: [(t - .06, r(torso=-8, head=-14, aimF=-150, foreF=-10, shield=60 + a, armN=-60, foreN=-110,
        weapon=-30)), (t, r(torso=-4, head=-14, aimF=-150, foreF=-10, shield=60 - a, aimN=-146, foreN=-20, weapon=20))]
    yawn = r(torso=-18, head=-34, aimN=-196, foreN=-40, weapon=-60, aimF=-200, foreF=-20, shield=30, legN=14, shinN=4,
        legF=-18, shinF=12)
    return hit(1.3, (0, r(plant=None)), *ring(.22, 6), *ring(.38, -6), *ring(.54, 6), (.74, yawn),
        (1.04, {**yawn, 'torso': -22}), (1.3, r()))


BANDIT_KING = champion('axe', cut_across, lights_on)
BULL = champion('axe', cut_across, relieved)
TAILOR = champion('twang', lambda r, l: {**twang(r, l)['hit1'], 'length': .66,
    'keys': [(t * .3 / .37 if t < .4 else t - .06, p) for t, p in twang(r, l)['hit1']['keys']]}, lie_down, COTTON,
    twang)
