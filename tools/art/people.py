#!/usr/bin/python3
"""Draws the fighters into res/armature/: people.py [ID ...]. To add a figure, add it to FIGURES."""
import copy, multiprocessing, sys
from rig import *
from puppet import *
import beasts as B
import bosses as O
import game as G
import monsters as M
import moves
import north as N
import northmoves as W
import spirits as S


def points(middle=40, tip=40):
    """Bones for attaching things: wings, two glows on the weapon, and the effect of hits."""
    return [('chibang_duiwei', 'torso', -6, 38, 'legF'), ('wuqi_effect', 'weapon', 0, middle, None),
        ('wuqi2_effect', 'weapon', 0, tip, None), ('chest', 'torso', 0, 28, None)]


POINTS = points()

# Where long pieces of cloth bend: piece, position, direction
LIMP = {
    'spear m': [('plume1', -17.4, -41.8, -20, -24), ('plume2', -16.2, -38.9, -19, -22)],
    'spear f': [('plume1', -19.8, -47.5, -23, -27), ('plume2', -18.6, -44.6, -22, -25), ('cape', -4, 30, -6, 30)],
    'sword m': [('scarf', -30, 13, -34, 10), ('tail1', -24, 10, -20, 8)],
    'sword f': [('scarf', -30, 13, -34, 10), ('tail1', -24, 10, -3, 20)],
    'fan m': [],
    'fan f': [('shawl', -41, -12, -20, 12)],
}


def steps(figure, pace):
    """The number of steps per second that matches the walking speed, so that the feet don't slide."""
    return pace / (figure.parts['shinN'].y + figure.parts['footN'].y) / 1.3 if pace else 0


def fighter(career, g, dye=None, pace=0, picks_up=False, **own):
    """`picks_up` adds the weapons that are picked up in battle."""
    def make(id):
        puppet = make.figure()
        for joint in LIMP[career + ' ' + g]:
            limp(puppet, *joint)
        rig = Rig(puppet)
        movements = {**moves.common(career, steps(puppet, pace)), **moves.combo(career)}
        if picks_up:
            rig.more = dict(weapon=[M.mace, lambda c: M.wine_jar(c, 6, -7), M.broken_flag])
            movements |= moves.found(career)
        middle, tip = dict(spear=(60, 60), sword=(30, 56), fan=(20, 20))[career]      # of the weapon
        rig.write(id, movements, points(middle, tip))
    make.figure, make.way = lambda: hero(career, g, dye, **own), career
    return make


def creature(puppet, way, size=1.0, sole=None, floats=0, thick=0, joints=(), more=None, points=POINTS, pace=0,
        shade=56):
    """`puppet` creates the figure from its parts and dyes. `way` is how it moves: a name in moves.py, a function of
    northmoves.py, or the movements themselves. `pace` is the walking speed in the tables; without it, the figure
    runs."""
    def make(id):
        figure = puppet()
        figure.sole = sole or figure.sole
        for joint in joints:
            limp(figure, *joint)
        rig = Rig(figure, size)
        rig.floats, rig.thick, rig.shade = floats, thick, shade
        rig.more = {**figure.more, **(more or {})}
        rig.write(id, movements(steps(figure, pace / size)), points)

    def movements(steps_per_second):
        if isinstance(way, dict):
            return way
        if callable(way):
            return way(steps_per_second)
        return {**moves.common(way, steps_per_second), **moves.combo(way)}
    make.figure, make.way, make.floats = puppet, way, floats
    return make


def standing(make):
    """A figure of FIGURES in its standing pose: the puppet and the pose."""
    way = make.way() if callable(make.way) else make.way
    if isinstance(way, dict):
        _, stance = way['stand']['keys'][0]
    else:
        stance = {**moves.STAND, **moves.CARRY[way]['stand']}
    floats = getattr(make, 'floats', 0)
    if floats:
        stance = {'hip': floats, **stance}
    return make.figure(), stance


def steed(puppet):
    return creature(puppet, moves.steed(), points=[('seat', 'torso', -2, 30, 'legN')], shade=0)


def neighbour(id, work=None, weapon=None, size=1.0):
    """A person of the town at work, made from the figure of the portrait."""
    def make(armature):
        import portraits
        figure, stance = copy.deepcopy(portraits.PEOPLE[id])
        for gone in stance.pop('without', ()):
            del figure.parts[gone]
        if weapon:
            figure.parts['weapon'] = Part('weapon', 'foreN', .6, 20.6, 49.5, weapon)
        creature(lambda: figure, moves.townsfolk(stance, work, weapon), size,
            points=[('chest', 'torso', 0, 28, None)], shade=0)(armature)
    return make


def hoe(c):
    for wide, colour in ((4.6, 'lamp'), (3, 'umber')):
        stroke(c, poly([(0, -44), (0, 34)], False), colour, wide)
    hide(c, spline([(-3, -48, 1), (24, -42), (22, -34, 1), (-3, -38, 1)]), 'white', edge=1.2, rim=.8)


def tablet(c):
    """The tablet that an official holds in front of his face when he reports."""
    hide(c, spline([(-5, 4, 1), (5, 4, 1), (7, -34), (2, -44, 1), (-7, -34)]), 'white', edge=1.4, rim=.9, glow=.4)


def tiller(armature):
    import portraits
    creature(lambda: M.bandit('jade_d', hoe, M.hat_head, build='lean'), moves.townsfolk(portraits.calm(), moves.TILL, True),
        points=[('chest', 'torso', 0, 28, None)])(armature)


def official(armature):
    import portraits
    figure, stance = portraits.townsman(looking(plain('m'), 'goatee', 'cap ink'), 'tall', 'verm_d', tablet, armN=-50, foreN=-70)
    creature(lambda: figure, moves.townsfolk({**stance, 'weapon': 6}, None, True), points=[('chest', 'torso', 0, 28, None)])(armature)


def eater(career, g):
    return creature(lambda: hero(career, g, weapon=False), moves.eater(), points=[('chest', 'torso', 0, 28, None)])


def archer(dye='umber', head=lambda c: M.hood_head(c, 'verm_d'), build='lean', coat=M.belly):
    figure = M.bandit(dye, M.bow, head, build=build, coat=coat)
    figure.parts['quiver'] = Part('quiver', 'torso', -13, -34, 3, M.quiver, turn=-24)
    return figure


def tiger():
    figure = M.tiger()
    figure.parts['tail'].sway = .5
    return figure


def drawn_bow(figure, size):
    return creature(figure, 'bow', size, **BANDIT, more=dict(weapon=[lambda c: M.bow(c, True)]))


BANDIT, GHOST, BOSS = dict(sole=5.4, thick=21, pace=130), dict(floats=64, thick=22), dict(thick=23, pace=130,
    joints=[('cape', -6, 36, -6, 30)])
HEAVY, GIANT = dict(sole=5.4, thick=27, pace=130), dict(sole=5.4, thick=29, pace=130)
FIGURES = {
    # heroes and generals
    1: fighter('spear', 'm', picks_up=True), 2: fighter('spear', 'f', picks_up=True),
    3: fighter('sword', 'm', picks_up=True), 4: fighter('sword', 'f', picks_up=True),
    5: fighter('fan', 'm', picks_up=True), 6: fighter('fan', 'f', picks_up=True),
    42005001: fighter('spear', 'm', 'indigo', 220, head=looking(head_spear_m, 'loyal verm', 'beard'), weapon=M.glaive),
    42005002: fighter('sword', 'm', 'verm_d', 220, head=looking(head_sword_m, 'half ink', 'stubble', 'straw')),
    42005003: fighter('fan', 'f', 'indigo', 220, head=looking(plain('f'), 'braid gold', 'crest', 'veil plum')),
    # bandits and the garrison
    42000001: creature(M.bandit, 'blade', **BANDIT),
    42001001: creature(lambda: M.bandit('plum_d', M.mace, lambda c: M.hood_head(c, 'plum_d'), build='fat',
        coat=M.paunch), 'club', **HEAVY),
    42001002: creature(lambda: M.elite(M.bandit('verm_d', M.ghost_sabre, M.crested_head, build='tall')), 'blade',
        .8, **BANDIT),
    42001102: creature(O.one_eye, 'axe', 1.4, **HEAVY),
    42000005: drawn_bow(archer, .92),
    42001005: drawn_bow(lambda: archer('soot', S.helmet, 'tall', M.mail), .84),
    42001006: creature(lambda: M.without(M.dyed(hero('spear', 'm', 'soot', head=looking(head_spear_m, 'tiger')),
        gold='ash', verm='ash_d'), 'flag1', 'flag2', 'plume2'), 'guard', .86, pace=130),
    42001017: creature(lambda: M.elite(hero('spear', 'm', 'soot', head=looking(head_spear_m, 'tiles', 'beard')),
        'verm_d', '金'), 'guard', 1.08, pace=130),
    # ghosts, lanterns, beasts
    42000002: creature(M.ghost, 'hook', **GHOST),
    42001012: creature(lambda: M.elite(M.ghost('verm_d', M.captain_head, M.glaive), 'indigo_d', '幽', -7, -34),
        'hook', .92, **GHOST),
    42021000: creature(lambda: M.ghost('ash', M.tongue_head, None), 'hook', **GHOST),
    42001103: creature(O.ghost_mother, 'hook', 1.5, **GHOST),
    42000003: creature(M.lantern, 'lantern', floats=92, thick=34),
    42001013: creature(lambda: M.elite(M.horned_lantern(), 'ink', '火', -16, -30, k=.8), 'lantern', floats=92, thick=34),
    42000004: creature(tiger, moves.four(), shade=92),
    # spirits, each with its own movements
    42000051: creature(S.monkey, 'monkey', **BANDIT), 42000052: creature(S.drum, 'drum', floats=45, thick=38),
    42000053: creature(S.doll, 'doll', sole=5.4, thick=12), 42000054: creature(S.shield_bearer, 'shield', **BANDIT),
    42000055: creature(S.cook, 'ladle', **HEAVY), 42000056: creature(S.crane, moves.crane(), floats=92, thick=12),
    42000057: creature(S.stone_lion, moves.stone_lion(), shade=80), 42000058: creature(S.snake, moves.snake(),
    floats=17, shade=60),
    42000059: creature(S.corpse, 'corpse', **BANDIT),
    # soldiers with animal heads, each with a build, a head and a weapon
    42000061: creature(lambda: M.bandit('umber', M.hammer, M.boar_head, 'soot', 'fat', M.paunch), 'club', **HEAVY),
    42000062: creature(lambda: M.bandit('indigo_d', M.hook, M.ox_head, 'umber', 'giant', M.mail), 'guard', **GIANT),
    42000063: creature(lambda: S.whip(M.bandit('verm_d', M.whip_grip, M.fox_head, '#B8642C', 'lean', M.robe)), 'whip',
        **BANDIT),
    42000064: creature(lambda: M.bandit('jade_d', M.glaive, M.carp_head, 'indigo', 'tall', M.mail), 'guard', **BANDIT),
    42000065: creature(lambda: M.bandit('plum_d', M.bell, M.mask_head, 'umber', 'hunched', M.hump), 'bell', **HEAVY),
    42000066: creature(lambda: M.bandit('soot', M.umbrella, M.hat_head, 'clay', 'tall', M.robe), 'guard', **BANDIT),
    42000067: creature(lambda: S.two_cymbals(M.bandit('verm_d', M.cymbal, lambda c: M.skull_head(c, cloth='verm_d'),
        'white', 'lean')), 'cymbals', **BANDIT),
    # bosses
    42000101: creature(lambda: O.warned(O.golden(M.boss(), 'verm', '关', -20, -40), 'weapon', 0, -90), 'axe', 1.5,
        **BOSS),
    42001204: creature(O.faceless, 'axe', 1.25, pace=130),
    42002001: creature(O.painted, 'sleeves', 1.35, sole=5.4, pace=130),
    42002002: creature(O.ape, 'ape', 1.35, sole=7, thick=34, pace=220),
    42002003: creature(O.drought, 'sun', 1.45, **GHOST), 42002004: creature(O.headless, 'ram', 1.45, **GIANT),
    42003001: creature(O.tortoise, moves.tortoise(), 1.3, thick=60, shade=90),
    42000901: creature(O.savage, 'maul', 1.45, **GIANT),
    # the north: people, leaders, bosses
    42000071: creature(N.villager, 'corpse', **BANDIT), 42000072: creature(N.sweeper, W.BROOM, **BANDIT),
    42000073: creature(N.sled_pig, W.sled(), shade=92), 42000074: creature(N.quilt, W.QUILT, **HEAVY),
    42000075: creature(N.dealer, 'whip', .92, **BANDIT), 42000076: creature(N.goose_rider, W.RIDER, **BANDIT),
    42000077: creature(N.hostess, W.HOSTESS, **HEAVY), 42000078: creature(N.apprentice, W.BEATER, 1.1, **BANDIT),
    42000079: creature(N.sleeper, W.PILLOW, **HEAVY),
    42000081: creature(N.foreman, W.SHOVEL, 1.08, **GIANT), 42000082: creature(N.bailiff, 'maul', 1.08, **GIANT),
    42000083: creature(N.first_in_line, 'guard', 1.08, **BANDIT), 42000084: creature(N.snorer, W.SNORER, 1.14, **HEAVY),
    42000085: creature(N.tax_goose, W.GOOSE, 1.14, **HEAVY), 42000086: creature(N.headwoman, 'ladle', 1.14, **HEAVY),
    42000104: creature(N.quilt_maker, W.heap(), 1.5, thick=4, shade=84),
    42000106: creature(N.broker, W.BROKER, 1.42, sole=5.4, thick=23, pace=130),
    42000107: creature(N.snow_general, W.HURRY, 1.3, thick=23, pace=130),
    # enemies who join the hero
    42005004: creature(N.companion_bandit, W.BANDIT_KING, 1.12, sole=5.4, thick=27, pace=220),
    42005005: creature(N.companion_bull, W.BULL, 1.08, thick=23, pace=220, joints=[('cape', -6, 36, -6, 30)]),
    42005006: creature(N.companion_tailor, W.TAILOR, 1.04, sole=5.4, thick=21, pace=220),
    # mounts, and objects on battle fields
    42000803: steed(B.dapple), 42000804: steed(B.snow_lion), 42000805: steed(B.qilin),
    42000806: steed(B.ember), 42000807: steed(B.stag),
    42000041: creature(B.barricade, moves.thing(30, 46), thick=30),
    42000718: creature(B.lamp_stand, moves.thing(0, 26)),
    42000916: creature(lambda: B.standard('jade', '青'), moves.thing(0, 14)),
    # targets in the battle for two flags
    42000913: creature(lambda: B.standard('verm', '赤'), moves.thing(0, 14), 1.8),
    42000912: creature(lambda: B.standard('indigo', '青'), moves.thing(0, 14), 1.8),
    42000914: creature(B.stone_lamp, moves.thing(0, 30), 1.5), 42000915: creature(lambda: B.stone_lamp('indigo'), moves.thing(0, 30), 1.5),
    42000764: creature(B.cart, moves.cart(), thick=36, shade=100), 42010706: creature(B.toad, moves.toad()),
    95: creature(lambda: S.carved(hero('sword', 'm')), moves.statue(), points=(), shade=0),
    # animals for the hunt, of the meadow and of the snowy slope
    45000001: creature(G.hare, G.HOP, .84), 45000002: creature(G.musk_deer, G.BOUND, 1.16),
    45000003: creature(G.boar, G.TROT, 1.56), 45000004: creature(G.sleepy_bear, G.STAGGER, 1.86),
    45000005: creature(G.snow_hare, G.HOP, .9), 45000006: creature(G.old_deer, G.BOUND, 1.24),
    45000007: creature(G.tusker, G.TROT, 1.7), 45000008: creature(G.black_bear, G.LUMBER, 1.96),
    # people of the towns, contestants of the bun contest
    44000001: neighbour(44000001, moves.WELCOME), 44000002: neighbour(44000002, moves.HAMMER, size=1.2),
    44000003: neighbour(44000003, moves.WATCH, M.lantern_pole, 1.2),
    44000004: neighbour(44000004), 44000005: neighbour(44000005, moves.COUNT, size=1.2),
    44000006: neighbour(44000006, moves.PRAYER), 44000007: neighbour(44000007, moves.WELCOME, size=1.1),
    44000008: neighbour(44000008, moves.PRAYER),
    42990203: tiller, 42990204: official,
    10001: eater('spear', 'm'), 10003: eater('sword', 'f'), 10005: eater('fan', 'm'),
}


def draw(id):
    FIGURES[id](id)


if __name__ == '__main__':
    with multiprocessing.Pool(2) as pool:
        pool.map(draw, map(int, sys.argv[1:] or FIGURES), 1)
