#!/usr/bin/python3
"""Writes the sprite sheet ui/welfare and images/background/folding.jpg: images for the daily, weekly and level gifts.
Each image is drawn by a function f(c, w, h)."""
from fx import *
import scenery as S
from backdrops import W, painted, lit_screen
from kit import paper
from pieces import write
import pieces as Q


def within(draw, w, h):
    """Draws an image smaller than its frame, to leave room for its light or shadow."""
    return lambda c, *_: draw(c, w, h)


# ---------------------------------------------------------------- joss sticks that show the time

def incense(c, w, h):
    """A joss stick, which can be stretched."""
    hide(c, rect(-6, 2 - h / 2, 12, h - 4), 'verm', edge=1.8, rim=1, glow=.5)


def ember(c, w, h):
    """The burning end of a joss stick, in the lower third of the frame."""
    y = h / 3 - 10
    halo(c, 0, y, 56, '#FFB648', 1); fill(c, disc(0, y, 8), 'verm'); fill(c, disc(0, y, 4.6), 'glow')
    for d, a in ((2, .55), (12, .35)):
        stroke(c, spline([(d, y - 10), (11 + d, y - 28), (d - 6, y - 46), (10 + d, y - 66), (1 + d, y - 84)], False), 'umber', 3, a)


def stand(c, w, h):
    hide(c, notch(-40, -11, 80, 22, 6), 'umber', edge=2, rim=1.2, glow=.4)


# ---------------------------------------------------------------- gifts by day and by level

def leaf(on):
    def f(c, *_):
        q = rect(-34, -34, 68, 68)
        shadow(c, q, 4, .5, 2); stroke(c, q, 'lamp', 2)
        paper(c, q, *(('glow', 'paper') if on else ('dusk', 'ash')), 'clay'); stroke(c, q, 'ink', 1.8)
        fill(c, rect(-34, -34, 68, 15), 'verm' if on else 'umber')
        for dx in (-16, 16):
            fill(c, disc(dx, -27, 3.4), 'ink')
    return f


def storey(on):
    """A floor of a tower with a window for the level."""
    def f(c, *_):
        w, h = 150, 124
        hide(c, rect(10 - w / 2, 20 - h / 2, w - 20, h - 18), 'verm_d' if on else 'soot', edge=2, rim=1.2, glow=.4)
        for s in (-1, 1):
            fill(c, rect(s * (w / 2 - 20) - 3, 22 - h / 2, 6, h - 22), 'gold' if on else 'umber')
        q = notch(-32, 32 - h / 2, 64, h - 42, 6)
        if on:
            halo(c, 0, 8, 62, '#FFB648', 1)
        stroke(c, q, 'lamp', 2); lit(c, q, 'lamp' if on else 'ink', .3, .5 if on else .1); stroke(c, q, 'ink', 1.8)
        S.roof(c, 0, 21 - h / 2, w - 34, 20, '#4A2E20' if on else '#33261E', over=18, tiles=False)
    return f


def done(c, *_):
    """A large tick for a gift already received."""
    f = poly([(-24, 0), (-14, -10), (-5, 0), (16, -22), (26, -12), (-5, 20)])
    stroke(c, f, 'ink', 6); stroke(c, f, 'lamp', 3); fill(c, f, 'jade')


# ---------------------------------------------------------------- a lamp for each day of the week

def lamp(dye, burns=False, brass='umber'):
    """A lamp on a cord. Its middle is that of the frame."""
    def f(c, *_):
        bw, bh = 47, 80
        stroke(c, poly([(0, -112), (0, -bh)], False), 'ink', 2.4)
        if burns:
            halo(c, 0, 0, 118, '#FFA63C', 1, .3)
        q = spline([(-bw * .52, -bh, 1), (bw * .52, -bh, 1), (bw, -bh * .4), (bw, bh * .4), (bw * .52, bh, 1), (-bw * .52, bh, 1),
            (-bw, bh * .4), (-bw, -bh * .4)])
        stroke(c, q, 'lamp', 3); lit(c, q, dye, .5, .7 if burns else .2); stroke(c, q, 'ink', 2)
        for t in (-.62, .62):
            stroke(c, spline([(t * bw * .5, -bh), (t * bw, 0), (t * bw * .5, bh)], False), 'ink', 1.4, .5)
        for s in (-1, 1):
            hide(c, notch(-bw * .56, s * bh - 7, bw * 1.12, 14, 4), brass, edge=1.8, rim=1.1, glow=.5)
        fill(c, taper([(0, bh + 7), (0, bh + 32)], [3, 9]), brass)
    return f


def cord(c, w, h):
    stroke(c, spline([(4 - w / 2, 4 - h / 2), (0, h / 2 - 4), (w / 2 - 4, 4 - h / 2)], False), 'ink', 3)


# ---------------------------------------------------------------- the letter for gift codes

def letter(c, w, h):
    q = rect(-w / 2, -h / 2, w, h)
    shadow(c, q, 10, .5, 5); stroke(c, q, 'lamp', 3); lit(c, q, 'verm', .4, .3); stroke(c, q, 'ink', 2.6)
    for s in (-1, 1):
        stroke(c, poly([(s * w / 2, h / 2), (s * 40, 6)], False), 'ink', 1.8)
    f = poly([(-w / 2, -h / 2), (w / 2, -h / 2), (18, 26), (-18, 26)])
    stroke(c, f, 'lamp', 2); lit(c, f, mix('verm', 'ink', .16), .4, .3); stroke(c, f, 'ink', 2.2)
    fill(c, cloud(-118, 84, 30, 1, .22), 'lamp', .8); fill(c, cloud(118, 84, 30, -1, .22), 'lamp', .8)
    fill(c, moved(rosette(0, 0, 50, 14, .7, .4), 0, 20), 'ink'); hide(c, disc(0, 20, 39), 'gold', edge=2.2, rim=1.6, glow=.7)
    stroke(c, disc(0, 20, 32), 'ink', 1.2, .7); text(c, '礼', 0, 20, 40, 'ink', .5)


# ---------------------------------------------------------------- four leaves of a folding screen

def panel(lit_, on=False):
    """A leaf of a folding screen: paper lit from behind in a lacquered frame."""
    def f(c, w, h):
        q = rect(-w / 2, -h / 2, w, h)
        shadow(c, q, 10, .6, 6)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=12, alpha=.9)
        stroke(c, q, 'lamp', 3); wash(c, q, '#6A2018', '#2A100C'); stroke(c, q, 'ink', 2)
        g = rect(14 - w / 2, 14 - h / 2, w - 28, h - 112)
        c.save(); c.new_path(); g(c); c.clip(); c.translate(-w / 2, -h / 2)
        S.screen(c, w, h - 90, (.5, .46), .66, *(('#FFF8E2', '#F2BE72', '#8A3A1E') if lit_ else ('#C99A64', '#8A5A3A', '#3A1C14')))
        S.mountains(c, [(40, 130, 80), (130, 190, 90), (w - 30, 120, 80)], w, h - 110, '#8E4A3A', .5, 4, depth=60)
        S.fog(c, [(w / 2, h - 108, w * .7, 14)], 8, .8, '#FFE2AE'); c.restore()
        stroke(c, g, 'lamp', 1.4, .8)
        for y in (60 - h / 2, h / 2 - 130):
            hide(c, notch(-w / 2 - 7, y, 14, 30, 4), 'gold', edge=1.6, rim=1.1, glow=.6)
    return f


def opened(c, w, h):
    """The paper behind an open leaf, which can be stretched."""
    q = rect(-w / 2, -h / 2, w, h)
    stroke(c, q, 'lamp', 3); wash(c, q, '#6A2018', '#2A100C'); stroke(c, q, 'ink', 2)
    g = rect(14 - w / 2, 14 - h / 2, w - 28, h - 28)
    fill(c, g, 'paper'); stroke(c, g, 'ink', 1.6)


def name_slip(on):
    """A slip for a name that is written downwards."""
    def f(c, w, h):
        hide(c, notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 6), 'verm' if on else 'ink', edge=2, rim=1.2, glow=.4)
        stroke(c, notch(8 - w / 2, 8 - h / 2, w - 16, h - 16, 5), 'lamp', 1, .8)
    return f


def room(c):
    lit_screen(c, (.5, .4), .8, '#F0B868', '#8A3E22', '#1E0A08')
    wash(c, rect(-110, 560, W, 90), '#3A1C10', 'ink'); fill(c, rect(-110, 559, W, 2), 'lamp', .6)
    halo(c, 480, 320, 560, '#FFB648', .5, .2)
    for x in (-118, 978):
        stroke(c, lattice(x, 130, 100, 300, 4, 12), 'ink', 3, .4); stroke(c, rect(x, 130, 100, 300), 'ink', 6, .5)


ROWS = [
    ('welfare_incense', 16, 40, incense, (6, 8, 6, 8)), ('welfare_ember', 120, 200, ember), ('welfare_stand', 88, 30, stand),
    ('welfare_leaf', 84, 84, leaf(True)), ('welfare_leaf_off', 84, 84, leaf(False)),
    ('welfare_floor', 190, 150, storey(True)), ('welfare_floor_off', 190, 150, storey(False)), ('welfare_tick', 64, 56, done),
    ('welfare_lamp', 250, 250, lamp('verm_d')), ('welfare_lamp_off', 250, 250, lamp('soot')),
    ('welfare_lamp_on', 250, 250, lamp('verm', True, 'gold')), ('welfare_cord', 800, 26, cord),
    ('welfare_letter', 450, 284, within(letter, 410, 244)),
    ('welfare_dot', 18, 18, lambda c, *_: [fill(c, disc(0, 0, 7), 'ink'), fill(c, disc(0, 0, 4), 'lamp')]),
    *[('fuli_xingqi_%d' % day, 40, 40, Q.word(name, 26)) for day, name in enumerate('一二三四五六日', 1)],
    ('folding_leaf', 260, 522, within(panel(True), 224, 486)), ('folding_leaf_on', 280, 542, within(panel(True, True), 224, 486)),
    ('folding_leaf_off', 260, 522, within(panel(False), 224, 486)), ('folding_open', 120, 120, opened, (40, 40, 40, 40)),
    ('folding_name', 44, 124, name_slip(False)), ('folding_name_on', 44, 124, name_slip(True)),
]

if __name__ == '__main__':
    write('res/ui/welfare', ROWS, 256)
    painted(room, 'res/images/background/folding.jpg', 1.2, quality=84)
