"""Writes the portraits, images/headandhalf: head_ID.png in a round window and half_ID.png down to the hip.

Heroes look right, everybody else left, as the dialogs expect. Objects that speak for themselves are shown whole.
"""
import sys
from pieces import *
from sheet import save_picture
import goods as G
import monsters as M
import people

HALF, HEAD = (330, 360), 96


def calm(c='sword'):
    return {**pose('stand', c), 'torso': 2, 'head': 0}


def recoloured(puppet, **heads):
    """The puppet with other pieces in the places named."""
    for name, draw in heads.items():
        puppet.parts[name].draw = draw
    return puppet


def patched_head(c):
    """One-eyed bandit: a patch, a red cloth, a scar."""
    M.scarf_head(c)
    stroke(c, poly([(20, -32), (-12, -18)], False), 'ink', 2.4)
    hide(c, spline([(7, -30, 1), (17, -30, 1), (16, -21), (9, -20)]), 'ink', edge=1, rim=.7)
    stroke(c, poly([(6, -14), (12, -17)], False), 'verm', 1.8)


def faceless_head(c):
    """Shadow general: helmet over a blank of paper, crossed by one cut."""
    head_spear_m(c)
    f = spline([(2, -24, 1), (15, -26, 1), (19, -14), (14, -2), (4, 1, 1), (0, -10)])
    hide(c, f, 'ink', edge=1.2, rim=.9,
        cuts=lambda c: (fill(c, taper([(6, -24), (11, -12), (8, 0)], [.5, 2.6, .5]), 'verm'),
        fill(c, curl(8, -12, 4, w=.26), 'lamp', .6)))


def monk_head(c):
    """Young monk: shaven, three burns, a round cheek."""
    face(c, 'm', brow=-.6)
    hide(c, spline([(13, -26, 1), (11, -35), (0, -39.5), (-11, -36), (-15, -24), (-11, -12, 1), (-4, -14),
        (0, -26, 1)]), SKIN, edge=1.2, rim=.9, glow=.2)
    fill(c, spline([(-3, -13, 1), (2, -25), (12.6, -26, 1), (6, -16)]), SKIN)
    fill(c, dots([(-2, -34), (3, -35.4), (8, -34)], 1.2), 'ink')


def old_head(c):
    """Keeper of the lamp: white beard and brows under a cloth cap."""
    head_fan_m(c)
    hide(c, spline([(9, -8, 1), (15, -6, 1), (15, 6), (10, 20, 1), (5, 8), (-2, 2, 1)]), 'glow', edge=1.1, rim=.8,
        glow=.1, depth=.2, cuts=strands([(10, -4), (11, 12)], [(6, -2), (8, 10)]))
    fill(c, taper([(7, -24), (13, -25), (18, -20)], [1.4, 3, .6]), 'glow')


def toad(c):
    c.scale(1.5, 1.5)
    H(c, spline([(-26, 16, 1), (-27, 0), (-14, -14), (2, -18), (12, -26), (21, -22), (28, -10), (20, 0), (27, 16, 1),
        (0, 20)]), 'gold', glow=.8,
        cuts=lambda c: (fill(c, dots([(-14, -4), (-5, -9), (-18, 5), (-8, 3), (4, -6)], 2.2), 'ink'),
        stroke(c, spline([(28, -8), (16, -4), (8, -8)], False), 'ink', 2)))
    H(c, disc(15, -19, 6.4), 'glow', edge=1.5); fill(c, disc(17, -19, 2.8), 'ink')
    for x in (-16, 14):
        H(c, spline([(x - 12, 20, 1), (x - 6, 8), (x + 4, 8), (x + 13, 20, 1)]), 'gold', edge=1.5)
    c.save(); c.translate(26, 3); c.scale(.36, .36); coin(c); c.restore()


def barricade(c):
    c.scale(1.5, 1.5)
    for x in (-18, 0, 18):
        for s in (1, -1):
            H(c, moved(poly([(-2.6, 24), (-2.6, -20), (0, -30), (2.6, -20), (2.6, 24)]), x, 2, 30 * s), 'umber',
                edge=1.3)
    H(c, rect(-30, -2, 60, 7), 'soot', edge=1.3)


def cart(c):
    c.scale(1.5, 1.5)
    G.chest(c)
    for x in (-15, 15):
        H(c, disc(x, 23, 8), 'umber', edge=1.6,
            cuts=lambda c, x=x: [stroke(c, moved(poly([(0, -8), (0, 8)], False), x, 23, a), 'lamp', 1)
            for a in (0, 60, 120)])
    c.save(); c.translate(20, -18); c.scale(.56, .56); banner(c, 'verm', '镖'); c.restore()


def shown(draw, k=1.5):
    """A thing instead of a person."""
    return lambda c: (c.scale(k, k), draw(c))


P = M.MONSTER_POSES
PEOPLE = {       # id: figure, pose; or a drawing
    **{i + 1: (hero(c, g), pose('stand', c)) for i,
        (c, g) in enumerate((c, g) for c in ('spear', 'sword', 'fan') for g in 'mf')},
    42000001: (M.bandit(), P['bandit']), 42000002: (M.ghost(), P['ghost']), 42000003: (M.lantern(), P['lantern']),
        42000004: (M.tiger(), P['tiger']), 42000005: (people.archer(), P['bandit']),
        42000006: (hero('spear', 'm', 'soot'), pose('stand', 'spear')),
    42000101: (M.boss(), P['boss']), 42000102: (recoloured(M.bandit('verm_d'), head=patched_head), P['bandit']),
        42000103: (M.ghost('plum'), P['ghost']),
    42002001: (hero('fan', 'f', 'plum'), pose('stand', 'fan')),
        42002002: (recoloured(M.bandit('soot', skin='indigo'),
        head=lambda c: (M.demon_face(c, 'indigo', 'verm', 'lamp'))), P['bandit']),
    42002003: (recoloured(M.boss('verm_d'), head=lambda c: M.bull_head(c, 'clay')), P['boss']),
        42003001: (recoloured(M.boss('jade_d'), head=lambda c: M.bull_head(c, 'jade')), P['boss']),
    42005001: (hero('spear', 'm', 'indigo'), pose('stand', 'spear')),
        42005002: (hero('sword', 'm', 'verm_d'), pose('stand', 'sword')),
        42005003: (hero('fan', 'f', 'indigo'), pose('stand', 'fan')),
    42021000: (M.ghost('ash'), P['ghost']),
        42990204: (recoloured(hero('spear', 'm', 'soot'), head=faceless_head), pose('stand', 'spear')),
    44000001: (hero('fan', 'f', weapon=False), calm('fan')),
        44000002: (M.bandit('umber', lambda c: (c.scale(.62, .62), c.translate(0, -24), hammer(c))),
        {**P['bandit'], 'armN': -34, 'foreN': -58, 'weapon': 26}),
    44000003: (recoloured(hero('fan', 'm', 'umber', weapon=False), head=old_head), calm('fan')),
        44000004: (hero('sword', 'f', 'verm'), calm()),
    44000005: (hero('fan', 'm', 'gold', weapon=False), calm('fan')),
        44000006: (recoloured(hero('sword', 'm', 'gold', weapon=False), head=monk_head),
        {**calm(), 'without': ('tail1', 'tail2', 'scarf'), 'armN': -60, 'foreN': -76}),
    42000041: barricade, 42000718: shown(i_lantern), 42000764: cart, 42000913: shown(banner),
        42000916: shown(lambda c: banner(c, 'jade', '令')), 42010706: toad,
}


def half(id):
    w, h = HALF
    k = Canvas(w, h, 2); c = k.c
    who = PEOPLE[id]
    if callable(who):
        c.translate(w / 2, h - 110); c.scale(2.2, 2.2); who(c)
        return k
    puppet, stance = who
    if id == 42000004:
        puppet.draw(c, w / 2 + 20, h - 20, stance, 1.9, True)
    elif id == 42000003:
        puppet.draw(c, w / 2, h / 2 + 130, {**stance, 'hip': 44}, 3.0, True)
    else:
        big = id in (42000101, 42002003, 42003001)
        size = 2.3 if big else 2.9
        puppet.draw(c, w / 2 - (12 if id < 7 else 28 if big else -12), h, {**stance, 'hip': 14 if id > 6 else 12},
            size, id > 6)
    return k


def head(id):
    k = Canvas(HEAD, HEAD, 3); c = k.c
    r = HEAD / 2 - 2.5
    c.translate(HEAD / 2, HEAD / 2)
    foe = 42000000 < id < 42005000 or id in (42021000, 42990204)
    stroke(c, disc(0, 0, r), 'lamp', 3.4); fill(c, disc(0, 0, r), 'ink')
    paper(c, disc(0, 0, r - 4), 'glow', '#F0A050' if foe else 'lamp', 'verm_d' if foe else 'clay')
    c.save(); c.new_path(); disc(0, 0, r - 4)(c); c.clip()
    who = PEOPLE[id]
    if callable(who):
        c.scale(.74, .74); who(c)
    else:
        puppet, stance = who
        stance = {**stance, 'hip': 0, 'torso': 0, 'head': 0}
        m = puppet.matrices(stance)['head' if 'head' in puppet.parts else 'torso']
        big = id in (42000101, 42002003, 42003001)
        size = 1.62 if not big else 1.28
        x, y = m.transform_point(0, -18 if not big else -24)
        if id == 42000003:
            x, y, size = 0, 0, 1.05
        if id == 42000004:
            x, y, size = m.transform_point(10, -6) + (1.15,)
        s = -1 if id > 6 else 1
        puppet.draw(c, -x * size * s, -y * size, {**stance, 'without': (*stance.get('without', ()), 'weapon')}, size,
            id > 6)
    c.restore()
    stroke(c, disc(0, 0, r - 4), 'ink', 1.4)
    return k


if __name__ == '__main__':
    for id in map(int, sys.argv[1:] or PEOPLE):
        save_picture(half(id), 'res/images/headandhalf/half_%d.png' % id)
        save_picture(head(id), 'res/images/headandhalf/head_%d.png' % id)
