#!/usr/bin/python3
"""Draws the fighters into res/armature/: people.py [ID ...]. A new figure is a line in FIGURES."""
import copy, multiprocessing, sys
from rig import *
from puppet import *
import beasts as B
import icons as I
import monsters as M
import moves


def points(middle=40, tip=40):
    """Bones to hang things on: wings, two glows on the weapon, and where a figure is struck."""
    return [('chibang_duiwei', 'torso', -6, 38, 'legF'), ('wuqi_effect', 'weapon', 0, middle, None),
        ('wuqi2_effect', 'weapon', 0, tip, None), ('chest', 'torso', 0, 28, None)]


POINTS = points()

# Where long cloth bends: piece, place, run
LIMP = {
    'spear m': [('plume1', -17.4, -41.8, -20, -24), ('plume2', -16.2, -38.9, -19, -22)],
    'spear f': [('plume1', -19.8, -47.5, -23, -27), ('plume2', -18.6, -44.6, -22, -25), ('cape', -4, 30, -6, 30)],
    'sword m': [('scarf', -30, 13, -34, 10), ('tail1', -24, 10, -20, 8)],
    'sword f': [('scarf', -30, 13, -34, 10), ('tail1', -24, 10, -3, 20)],
    'fan m': [],
    'fan f': [('shawl', -41, -12, -20, 12)],
}


def steps(figure, pace):
    """How many steps a second keep up with the ground, so that no foot slides."""
    return pace / (figure.parts['shinN'].y + figure.parts['footN'].y) / 1.3 if pace else 0


def fighter(career, g, dye=None, pace=0):
    def make(id):
        puppet = hero(career, g, dye)
        for joint in LIMP[career + ' ' + g]:
            limp(puppet, *joint)
        Rig(puppet).exported(id, {**moves.common(career, steps(puppet, pace)), **moves.combo(career)},
            points(*dict(spear=(60, 60), sword=(30, 56), fan=(20, 20))[career]))
    return make


def creature(puppet, way, size=1.0, sole=None, floats=0, thick=0, joints=(), more=None, points=POINTS, pace=0):
    """`puppet` makes the figure from its parts and dyes, `way` is how it moves: a name known to
    moves.py, or the movements themselves. `pace` is how fast it walks in the tables; without one it runs."""
    def make(id):
        figure = puppet()
        figure.sole = sole or figure.sole
        for joint in joints:
            limp(figure, *joint)
        rig = Rig(figure, size)
        rig.floats, rig.thick, rig.more = floats, thick, more or {}
        rig.exported(id, way if isinstance(way, dict) else {**moves.common(way, steps(figure, pace / size)),
            **moves.combo(way)}, points)
    return make


def steed(puppet):
    return creature(puppet, moves.steed(), points=[('seat', 'torso', -2, 30, 'legN')])


def neighbour(id, work=None, weapon=None):
    """Someone whose portrait exists, at work."""
    def make(armature):
        import portraits
        figure, stance = copy.deepcopy(portraits.PEOPLE[id])
        for gone in stance.pop('without', ()):
            del figure.parts[gone]
        if weapon:
            figure.parts['weapon'] = Part('weapon', 'foreN', .6, 20.6, 49.5, weapon)
        creature(lambda: figure, moves.townsfolk(stance, work), points=[('chest', 'torso', 0, 28, None)])(armature)
    return make


def lamp_pole(c):
    """The keeper's lantern on its stick."""
    for dye, more in (('lamp', 1.6), ('ink', 0)):
        stroke(c, poly([(0, 34), (0, -52), (16, -58)], False), dye, 2.8 + more)
        stroke(c, poly([(16, -58), (17, -48)], False), dye, 1.4 + more)
    c.translate(17, -36); c.scale(.5, .5); halo(c, 0, 0, 60, 'lamp', .6); I.i_lantern(c)


def eater(career, g):
    return creature(lambda: hero(career, g, weapon=False), moves.eater(), points=[('chest', 'torso', 0, 28, None)])


def archer(dye='umber', cloth='verm_d'):
    figure = M.bandit(dye, M.bow, lambda c: M.scarf_head(c, cloth))
    figure.parts['quiver'] = Part('quiver', 'torso', -13, -34, 3, M.quiver, turn=-24)
    return figure


def tiger():
    figure = M.tiger()
    figure.parts['tail'].sway = .5
    return figure


def portrayed(id, way, size=1.0, weapon=None, **more):
    """A fighter as the portrait of that number shows it."""
    def make(armature):
        import portraits
        figure = copy.deepcopy(portraits.PEOPLE[id][0])
        if weapon:
            figure.parts['weapon'].draw = weapon
        creature(lambda: figure, way, size, **more)(armature)
    return make


def drawn_bow(dye, cloth):
    return creature(lambda: archer(dye, cloth), 'bow', **BANDIT, more=dict(weapon=[lambda c: M.bow(c, True)]))


BANDIT, GHOST, BOSS = dict(sole=5.4, thick=21, pace=130), dict(floats=64, thick=22), dict(thick=23, pace=130,
    joints=[('cape', -6, 36, -6, 30)])
FIGURES = {
    # heroes and generals
    1: fighter('spear', 'm'), 2: fighter('spear', 'f'), 3: fighter('sword', 'm'), 4: fighter('sword', 'f'),
    5: fighter('fan', 'm'), 6: fighter('fan', 'f'),
    42005001: fighter('spear', 'm', 'indigo', 220), 42005002: fighter('sword', 'm', 'verm_d', 220),
    42005003: fighter('fan', 'f', 'indigo', 220),
    # bandits and the garrison
    42000001: creature(M.bandit, 'blade', **BANDIT), 42001001: creature(lambda: M.bandit('plum_d',
        head=lambda c: M.scarf_head(c, 'plum_d')), 'blade', **BANDIT),
    42001002: creature(lambda: M.bandit('verm_d', head=lambda c: M.scarf_head(c, 'gold_d')), 'blade', **BANDIT),
    42001102: portrayed(42000102, 'axe', 1.5, **BANDIT),
    42000005: drawn_bow('umber', 'verm_d'), 42001005: drawn_bow('soot', 'indigo_d'),
    42001006: portrayed(42000006, 'guard', .86, pace=130),
    42002002: portrayed(42002002, 'blade', 1.2, **{**BANDIT, 'pace': 220}),
    # ghosts, lanterns, beasts
    42000002: creature(M.ghost, 'hook', **GHOST), 42001012: creature(lambda: M.ghost('verm_d'), 'hook', **GHOST),
    42021000: portrayed(42021000, 'hook', **GHOST),
    42001103: portrayed(42000103, 'hook', 1.5, lambda c: (c.scale(1.3, 1.3), lamp_pole(c)), **GHOST),
    42000003: creature(M.lantern, 'lantern', floats=92, thick=34),
    42001013: creature(lambda: M.lantern('plum'), 'lantern', floats=92, thick=34),
    42000004: creature(tiger, moves.four()),
    # great ones
    42000101: creature(M.boss, 'axe', 1.5, **BOSS), 42003001: portrayed(42003001, 'axe', 1.5, **{**BOSS, 'pace': 90}),
    42001204: portrayed(42990204, 'axe', 1.25, pace=130),
    # mounts, and what stands on a field
    42000803: steed(B.dapple), 42000804: steed(B.snow_lion), 42000805: steed(B.qilin),
    42000041: creature(B.barricade, moves.thing(30, 46), thick=30),
    42000718: creature(B.lamp_stand, moves.thing(0, 26)),
    42000913: creature(B.standard, moves.thing(0, 14)),
    42000916: creature(lambda: B.standard('jade', '青'), moves.thing(0, 14)),
    42000764: creature(B.cart, moves.cart(), thick=36), 42010706: creature(B.toad, moves.toad()),
    95: creature(lambda: B.stone(hero('sword', 'm')), moves.statue(), points=()),
    45000001: creature(B.rabbit, moves.steed(), .38), 45000002: creature(B.deer, moves.steed(), .52),
    45000003: creature(B.boar, moves.steed(), .8), 45000004: creature(B.bear, moves.steed(), .95),
    # people of the towns, the bun contest
    44000001: neighbour(44000001, moves.WELCOME), 44000002: neighbour(44000002, moves.HAMMER),
    44000003: neighbour(44000003, moves.WATCH, lamp_pole),
    44000004: neighbour(44000004), 44000005: neighbour(44000005, moves.COUNT),
    44000006: neighbour(44000006, moves.PRAYER),
    10001: eater('spear', 'm'), 10003: eater('sword', 'm'), 10005: eater('fan', 'f'),
}


def draw(id):
    FIGURES[id](id)


if __name__ == '__main__':
    with multiprocessing.Pool(2) as pool:
        pool.map(draw, map(int, sys.argv[1:] or FIGURES), 1)
