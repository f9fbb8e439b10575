#!/usr/bin/python3
"""Writes the sprite sheets ui/tower, with the floors of the tower, the basket for rewards and the bells of the ranking,
and ui/towersweep, for sweeps (floors that are played automatically). Each image is drawn by a function f(c, w, h)."""
from fx import *
import features as F
import goods as G
import icons as I
import portraits
import scenery as S
import signs
from pieces import write

ROOM, ROOF = 132, 34  # height of a floor and of its roof


def storey(w, state, inside):
    """A floor with its roof. `state`: 2 for the current floor, 1 for one already won, 0 for a dark one."""
    on = state > 0

    def f(c, *_):
        y = 88  # y of the figures' feet
        room = rect(-w / 2, y - ROOM, w, ROOM)
        if state == 2:
            layer(c, lambda g: fill(g, room, '#FFC860'), blur=20, alpha=.95)
        stroke(c, room, 'lamp', 5 if state == 2 else 2.4, 1 if on else .4)
        if on:
            paper(c, room, *(('#FFFDF0', '#FFE0A0', '#D8783A') if state == 2 else ('#F8D898', '#D09A58', '#7A4420')))
        else:
            wash(c, room, '#2A2444', '#171228')
        c.save(); c.new_path(); room(c); c.clip()
        wood = '#8A4A26' if on else '#3E3660'
        pane = (w - 28) / 5
        for i in range(5):
            x = 14 - w / 2 + i * pane + 5
            stroke(c, rect(x, y - ROOM + 16, pane - 10, ROOM * .52), wood, 2, .65)
            stroke(c, lattice(x, y - ROOM + 16, pane - 10, ROOM * .52, 3, 3), wood, 1.3, .55)
        if state == 2:
            halo(c, 0, y - ROOM * .4, w * .5, 'glow', .95, .3)
        inside(c, y - 8)
        wash(c, rect(-w / 2, y - 9, w, 10), '#7A4426' if on else '#2E2844', '#2A120A')
        c.restore(); stroke(c, room, 'ink', 2.6)
        for side in (1, -1):
            hide(c, rect(side * (w / 2 - 7) - 8, y - ROOM, 16, ROOM), 'verm' if on else 'indigo_d', edge=2.2, rim=1.3,
                glow=.4)
        eaves(c, y - ROOM + 2, w, on)
    return f


def eaves(c, y, w, on):
    """A roof with a bell at each corner."""
    S.roof(c, 0, y, w, ROOF, '#4E2A1E' if on else '#2A2440', 'lamp', .9 if on else .45, True, 40, .86)
    for side in (1, -1):
        x = side * (w / 2 + 42)
        stroke(c, poly([(x, y - 12), (x, y + 6)], False), 'lamp', 1.4, .8)
        hide(c, spline([(x - 4, y + 6, 1), (x + 4, y + 6, 1), (x + 8, y + 20, 1), (x - 8, y + 20, 1)]),
            'gold' if on else 'umber', edge=1.4, rim=.9)


def guard(id, x, k, colour=None):
    """A guard of the floor; with a colour only the shadow is drawn."""
    def f(c, y):
        who, stance = portraits.PEOPLE[id]
        if not colour:
            ground_shadow(c, x, y, 40 * k)
            return who.draw(c, x, y, stance, k, True)
        c.push_group(); who.draw(c, x, y, stance, k, True); shape = c.pop_group()
        use(c, colour, .85); c.mask(shape)
    return f


def emptied(c, y):
    """A floor already won: a light and an open box."""
    S.hung_lantern(c, 0, y - ROOM + 22, 11, 16)
    c.save(); c.translate(110, y - 20); c.scale(.75, .75); F.box('jade', True)(c); c.restore()


def sea_of_clouds(c, w, h):
    """The clouds below the tower."""
    for x, y, s, flip in ((-230, 10, 58, 1), (240, 4, 54, -1), (20, 34, 66, 1)):
        S.clouds(c, [(x, y, s, flip)], '#F8E8D4', .95, '#8C94B4')


# ---------------------------------------------------------------- rewards and ranking

def basket(c, w, h):
    """The basket with rewards, on a rope from above."""
    c.translate(0, -h / 2)
    hide(c, disc(0, 18, 34), 'umber', edge=3, rim=2, glow=.5,
        cuts=lambda c: [stroke(c, moved(poly([(-34, 0), (34, 0)], False), 0, 18, a), 'lamp', 2) for a in (0, 60, 120)])
    for side in (1, -1):
        for wide, colour in ((9, 'ink'), (6, 'clay')):
            stroke(c, poly([(side * 8, 50), (side * 30, 130), (side * 226, 206)], False), colour, wide)
        stroke(c, poly([(side * 12, 40), (side * 12, 0)], False), 'clay', 6)
    body = spline([(-242, 200, 1), (242, 200, 1), (226, 330), (204, 462, 1), (-204, 462, 1), (-226, 330)])
    hide(c, body, 'clay', edge=3.4, rim=2.2, glow=.5, depth=.55)
    c.save(); c.new_path(); body(c); c.clip()
    for row in range(14):
        for i in range(34):
            twig = rect(-250 + i * 15 + row % 2 * 7.5, 206 + row * 20, 12, 9)
            stroke(c, twig, 'ink', 1, .5); fill(c, twig, '#C8965A' if (row + i) % 2 else '#8A5A30', .7)
    c.restore()
    lining = notch(-206, 222, 412, 212, 8)
    stroke(c, lining, 'lamp', 2); wash(c, lining, '#4A2A1A', '#20100A'); stroke(c, lining, 'ink', 2)
    hide(c, notch(-252, 190, 504, 24, 9), 'umber', edge=2.8, rim=1.8, glow=.5)


def bell(dye, shines=True):
    """A bell for the ranking, with better metal for higher ranks."""
    def f(c, w, h):
        if shines:
            halo(c, 0, 4, 44, 'lamp', .8)
        stroke(c, poly([(0, -46), (0, -26)], False), 'lamp', 3)
        hide(c, spline([(-13, -28, 1), (13, -28, 1), (19, 0), (31, 24, 1), (14, 18), (0, 25, 1), (-14, 18), (-31, 24, 1),
            (-19, 0)]), dye, edge=2.4, rim=1.6, glow=.7,
            cuts=lambda c: [stroke(c, poly([(-34, y), (34, y)], False), 'ink', 1.5) for y in (-16, 8)])
        stroke(c, poly([(0, 22), (0, 32)], False), 'umber', 2.4)
        hide(c, spline([(0, 30, 1), (8, 42), (0, 48, 1), (-8, 42)]), dye, edge=1.6, rim=1, glow=.6)
    return f


def sweeper(c, y):
    """A man with a broom, as the picture for a sweep of the tower."""
    who, stance = portraits.PEOPLE[44000006]
    for x in (-100, 20):
        S.hung_lantern(c, x, y - ROOM + 24, 10, 16)
    ground_shadow(c, 6, y, 30)
    who.draw(c, 6, y, {**stance, 'armN': -50, 'foreN': -30, 'armF': -38, 'foreF': -50, 'torso': 16}, .66, True)
    c.save(); c.translate(-40, y - 24); c.rotate(.34); c.scale(.74, .64); signs.broom(c); c.restore()
    for i, (draw, size) in enumerate(((I.coin, 17), (I.coin, 14), (G.hay, 19), (I.coin, 13), (lambda c: G.crystal(c, 'indigo'),
        19))):
        c.save(); c.translate(-64 - i * 8 + i % 2 * 9, y - 8 - i * 5 % 16); c.scale(size / 64, size / 64); draw(c); c.restore()
    for i in range(3):
        dust(c, -50 - i * 12, y - 3 - i * 2, 9 - i, 1)


def swept_floor(c, w, h):
    """A close view of a floor with the man who sweeps it."""
    c.scale(1.45, 1.45); storey(360, 2, sweeper)(c, w, h)


ROWS = [
    ('tower_taken', 554, 240, storey(430, 1, emptied)),
    ('tower_now', 520, 240, storey(396, 2, guard(42001012, 100, .66))),
    ('tower_next', 486, 240, storey(362, 0, guard(42000103, 40, .66, '#5A5090'))),
    ('tower_above', 454, 240, storey(330, 0, guard(42000101, 30, .52, '#4E4684'))),
    ('tower_clouds', 660, 130, sea_of_clouds),
    ('tower_basket', 520, 476, basket),
    *[('tower_bell%s' % place, 96, 104, bell(dye, place != '')) for place, dye in
        ((1, 'gold'), (2, 'white'), (3, 'clay'), ('', 'ash_d'))],
]

if __name__ == '__main__':
    write('res/ui/tower', ROWS, 256)
    write('res/ui/towersweep', [('tower_sweep', 700, 340, swept_floor)], 256)
