#!/usr/bin/python3
"""Writes the portraits in images/headandhalf: head_ID.png for round windows, and half_ID.png, a half figure.

Heroes look right, everybody else looks left, as the dialogs expect. Speaking objects are shown as a whole."""
import sys
from pieces import *
from armature import extents
from sheet import save_picture
import goods as G
import monsters as M
import people

HALF, HEAD = (330, 360), 96


def calm(c='sword'):
    return {**pose('stand', c), 'torso': 2, 'head': 0}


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
    """The portrait of an object instead of a person, enlarged by `k`."""
    return lambda c: (c.scale(k, k), draw(c))


def townsman(head, build='stout', dye='umber', weapon=None, coat=M.robe, skin=SKIN, **stance):
    figure = M.bandit(dye, weapon, head, skin, build, coat, 1 if weapon else 1.7)
    return figure, {**calm(), 'armN': -30, 'foreN': -70, 'armF': 20, 'foreF': -80, **stance}


def lady(dye, *look, career='fan', head=plain('f')):
    """A woman of the town."""
    return hero(career, 'f', dye, weapon=False, head=looking(head, *look)), calm(career)


def forge_hammer(c):
    c.scale(.62, .62); c.translate(0, -24); hammer(c)


OLD = plain('m', 'white')
# Monsters with the portrait of another figure
ALSO = {42000006: 42001006, 42000102: 42001102, 42000103: 42001103, 42990204: 42001204}
SILENT = (42000912, 42000914, 42000915)         # figures without a portrait, because no screen shows one
THINGS = {42000041: barricade, 42000718: shown(i_lantern), 42000764: cart, 42000913: shown(banner),
    42000916: shown(lambda c: banner(c, 'jade', '令')), 42010706: toad}


def stands_for_portrait(id):
    """Whether the portrait of this figure shows it as people.py defines it."""
    is_fighter = id <= 6 or 42000000 < id < 42006000
    is_mount = 42000800 < id < 42000900
    return is_fighter and not is_mount and id not in (*THINGS, *ALSO.values(), *SILENT)


PEOPLE = {       # id: figure and pose, or a drawing. Fighters stand as defined in FIGURES of people.py
    **{id: people.standing(make) for id, make in people.FIGURES.items()
        if hasattr(make, 'figure') and stands_for_portrait(id)},
    **{id: people.standing(people.FIGURES[figure]) for id, figure in ALSO.items()}, **THINGS,
    42000085: (people.N.tax_goose(), {**calm(), 'neck1': -82, 'neck2': -34, 'neck3': 62, 'neck4': 70, 'weapon': 96,
        'armN': 40, 'foreN': -70}),
    44000001: lady('jade', 'freckles', 'buns jade'),
    44000002: townsman(looking(plain('m', skin='#E2AE74'), 'whiskers', 'turban ash'), weapon=forge_hammer,
        coat=M.belly, skin='#E2AE74', armN=-34, foreN=-58),
    44000003: townsman(looking(OLD, 'old', 'beard white', 'hood umber'), 'hunched', 'umber'),
    44000004: lady('verm', 'scar', 'patch', 'band verm', career='sword', head=head_sword_f),
    44000005: townsman(looking(plain('m'), 'clown', 'moustache', 'cap verm_d'), 'fat', 'gold_d'),
    44000006: townsman(looking(plain('m', None)), 'tall', 'gold', armN=-60, foreN=-76),
    44000007: townsman(looking(plain('m', 'ash'), 'old', 'goatee ash', 'fur'), 'lean', 'jade_d'),
    44000008: townsman(looking(plain('f', None, brow=-1.4), 'freckles'), 'child', 'gold', armN=-60, foreN=-76),
}


def box_of(draw):
    """Left, top, right and bottom of the area that a drawing covers."""
    x, y, w, h = extents(draw)
    return x, y, x + w, y + h


def melt(k, edge=28):
    """Fades out what reaches beyond the picture, instead of cutting it off."""
    c = k.c
    c.identity_matrix(); c.scale(k.over, k.over); c.set_operator(cairo.OPERATOR_DEST_IN)
    for line in ((0, 0, 0, edge), (0, 0, edge, 0), (k.w, 0, k.w - edge, 0)):
        shade = cairo.LinearGradient(*line)
        shade.add_color_stop_rgba(0, 0, 0, 0, 0); shade.add_color_stop_rgba(1, 0, 0, 0, 1)
        c.set_source(shade); c.paint()


def looks_left(id):
    """Heroes look to the right, everybody else to the left."""
    return id > 6


def half(id):
    w, h = HALF
    k = Canvas(w, h, 2)
    figure = PEOPLE[id]
    if callable(figure):
        k.c.translate(w / 2, h - 110)
        k.c.scale(2.2, 2.2)
        figure(k.c)
        return k
    puppet, stance = figure
    is_person = 'foreN' in puppet.parts
    if is_person:
        draw_upper_half(k, puppet, stance, looks_left(id))
        melt(k)
    else:
        draw_whole(k, puppet, stance, looks_left(id))
    return k


def draw_upper_half(k, puppet, stance, left):
    top_part = puppet.parts['head' if 'head' in puppet.parts else 'torso']
    x0, y0, x1, _ = box_of(lambda c: top_part.draw(c))
    size = min(2.9, 150 / (x1 - x0) + 1, (k.h - 20) / (94 - y0 - 18))
    if left:
        puppet.draw(k.c, k.w / 2 + 12, k.h, {**stance, 'hip': 14}, size, left)
    else:
        puppet.draw(k.c, k.w / 2 - 12, k.h, {**stance, 'hip': 12}, size, left)


def draw_whole(k, puppet, stance, left):
    """Beasts and spirits, as large as fits into the picture."""
    x0, y0, x1, y1 = box_of(lambda c: puppet.draw(c, 0, 0, stance))
    size = min(2.9, (k.w - 16) / (x1 - x0), (k.h - 16) / (y1 - y0))
    middle = k.w / 2 + (x0 + x1) / 2 * size * (1 if left else -1)
    puppet.draw(k.c, middle, k.h - 8 - y1 * size, stance, size, left)


def head(id):
    k = Canvas(HEAD, HEAD, 3)
    c = k.c
    r = HEAD / 2 - 2.5
    c.translate(HEAD / 2, HEAD / 2)
    stroke(c, disc(0, 0, r), 'lamp', 3.4)
    fill(c, disc(0, 0, r), 'ink')
    is_enemy = 42000000 < id < 42005000 or id in (42021000, 42990204)
    if is_enemy:
        paper(c, disc(0, 0, r - 4), 'glow', '#F0A050', 'verm_d')
    else:
        paper(c, disc(0, 0, r - 4), 'glow', 'lamp', 'clay')

    c.save()
    c.new_path()
    disc(0, 0, r - 4)(c)
    c.clip()
    figure = PEOPLE[id]
    if callable(figure):
        c.scale(.74, .74)
        figure(c)
    else:
        draw_head(c, *figure, looks_left(id))
    c.restore()
    stroke(c, disc(0, 0, r - 4), 'ink', 1.4)
    return k


def draw_head(c, puppet, stance, left):
    """Draws the head of a figure around the origin."""
    stance = {**stance, 'hip': 0, 'torso': 0, 'head': 0}
    part = 'head' if 'head' in puppet.parts else 'torso'
    x0, y0, x1, y1 = box_of(puppet.parts[part].draw)
    size = max(1, min(1.62, 90 / max(x1 - x0, y1 - y0)))       # horns and hats must fit into the picture
    is_person = 'foreN' in puppet.parts
    middle = (x0 + x1) * .3 + 2 if is_person else (x0 + x1) / 2         # a person's hair may be cut off
    x, y = puppet.matrices(stance)[part].transform_point(middle, max(y0 + 24, (y0 + y1) / 2))
    left_out = ('weapon', 'weapon2', 'shield', 'banner', *stance.get('without', ()))
    puppet.draw(c, x * size if left else -x * size, -y * size, {**stance, 'without': left_out}, size, left)


if __name__ == '__main__':
    for id in map(int, sys.argv[1:] or PEOPLE):
        save_picture(half(id), 'res/images/headandhalf/half_%d.png' % id)
        save_picture(head(id), 'res/images/headandhalf/head_%d.png' % id)
