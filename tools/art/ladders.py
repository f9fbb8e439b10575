#!/usr/bin/python3
"""Writes ui/ladders: frames for the screens of the arena and the ring. Each frame is drawn around its middle by a
function f(c, w, h)."""
from fx import *
import goods as G
import mainui as T
from duels import within
from pieces import lamp_mark, write

BAMBOO = '#A07C34'


# ---------------------------------------------------------------- the ladder of the arena

def pole(c, w, h):
    """An upright bamboo pole of the ladder."""
    q = notch(-w / 2, -h / 2, w, h, 4)
    stroke(c, q, 'lamp', 2.4)
    g = cairo.LinearGradient(-w / 2, 0, w / 2, 0)
    for t, col in ((0, '#4E3A18'), (.4, '#D9B25A'), (1, '#5A4018')):
        g.add_color_stop_rgba(t, *rgb(col))
    c.new_path(); q(c); c.set_source(g); c.fill(); stroke(c, q, 'ink', 2)
    y = -h / 2 + 40
    while y < h / 2 - 10:
        hide(c, notch(-w / 2 - 2, y, w + 4, 7, 2), BAMBOO, edge=1.3, rim=.8, glow=.4); y += 80


def lashing(c, w, h):
    """A red cord that ties a rung to its pole."""
    for s in (1, -1):
        for d in (-5, 0, 5):
            f = poly([(-w / 2, s * (h / 2 - 6) + d), (w / 2, -s * (h / 2 - 6) + d)], False)
            stroke(c, f, 'ink', 4.6); stroke(c, f, 'verm', 2.8)


def rung(on=False):
    """A rung of the ladder. The selected one is lit."""
    def f(c, w, h):
        q = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 7)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=10, alpha=.95)
        stroke(c, q, 'lamp', 5 if on else 2); wash(c, q, '#8A3A22' if on else '#4A3020', '#4A1C14' if on else 'ink')
        stroke(c, q, 'ink', 2); stroke(c, notch(8 - w / 2, 8 - h / 2, w - 16, h - 16, 6), 'lamp', .9, .7 if on else .35)
    return f


def drum_stage(c, w, h):
    """A large drum on its side, on which a fighter stands."""
    d = h * .30
    shadow(c, moved(disc(0, 0, 1), 0, h / 2 - d / 2, 0, w / 2, d / 2), 10, .6, 5)
    body = spline([(4 - w / 2, d / 2 - h / 2 + 3, 1), (-w * .47, 0), (-w * .43, h / 2 - d / 2, 1), (0, h / 2 - 3),
        (w * .43, h / 2 - d / 2, 1), (w * .47, 0), (w / 2 - 4, d / 2 - h / 2 + 3, 1)])
    hide(c, body, 'verm', edge=3, rim=1.6, glow=.4, depth=.6)
    for i in range(15):
        a = PI * (i + .5) / 15
        x = -math.cos(a) * w * .475
        hide(c, disc(x, d / 2 - h / 2 + 12 + math.sin(a) * d * .50, 4.2), 'gold', edge=1.2, rim=.7, glow=.8)
    top = moved(disc(0, 0, 1), 0, d / 2 - h / 2 + 3, 0, w / 2 - 4, d / 2)
    stroke(c, top, 'lamp', 6); stroke(c, top, 'ink', 3); fill(c, top, 'paper')
    g = cairo.RadialGradient(0, 0, 0, 0, 0, 1)
    g.add_color_stop_rgba(0, *rgb('#FFFAEA')); g.add_color_stop_rgba(.6, *rgb('glow')); g.add_color_stop_rgba(1, *rgb('lamp'))
    c.save(); c.new_path(); top(c); c.clip(); c.translate(0, d / 2 - h / 2 + 3); c.scale(w / 2, d / 2); c.set_source(g)
    c.paint(); c.restore()
    stroke(c, moved(disc(0, 0, 1), 0, d / 2 - h / 2 + 3, 0, w * .40, d * .38), 'verm', 1.6, .6)


# ---------------------------------------------------------------- reports of fights, as a book of bamboo slips

def bamboo_slip(c, w, h):
    """One bamboo slip, dark enough for coloured text."""
    q = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 4)
    stroke(c, q, 'lamp', 1.8, .8)
    g = cairo.LinearGradient(0, -h / 2, 0, h / 2)
    for t, col in ((0, '#6A4A28'), (.3, '#4E3420'), (1, '#261710')):
        g.add_color_stop_rgba(t, *rgb(col))
    c.new_path(); q(c); c.set_source(g); c.fill(); stroke(c, q, 'ink', 1.8)
    for x in (-w * .485, w * .485):
        fill(c, rect(x - 2, 4 - h / 2, 4, h - 8), BAMBOO, .8)
    fill(c, rect(16 - w / 2, 7 - h / 2, w - 32, 1), 'lamp', .35)


def cords(c, x, y, h, n, dye='verm'):
    """The double thread that holds the slips together, with knots between them."""
    for dx in (-3.4, 3.4):
        stroke(c, poly([(x + dx, y), (x + dx, y + h)], False), 'ink', 5)
        stroke(c, poly([(x + dx, y), (x + dx, y + h)], False), dye, 3)
    for i in range(n + 1):
        hide(c, moved(disc(0, 0, 1), x, y + h * i / n, 0, 9, 4.6), dye, edge=1.5, rim=.8, glow=.6)


def slip_end(c, w, h):
    """The rolled-up end of the book of bamboo slips."""
    for i, d in enumerate((0, 1)):
        hide(c, notch(6 * i - w / 2, -h / 2 + i * h * .36, w - 12 * i, h * .62, 7), BAMBOO, edge=2.4, rim=1.4, glow=.3,
            depth=.7)
    for s in (1, -1):
        hide(c, disc(s * (w / 2 - 4), -h * .18, h * .28), BAMBOO, edge=2.2, rim=1.3, glow=.6)
        stroke(c, poly(spiral(s * (w / 2 - 4), -h * .18, 2, h * .22, 2.2), False), 'ink', 1.8)


# ---------------------------------------------------------------- rewards by rank

def gong(lit_up=True):
    """A gong in its frame, for the rewards that are given every evening."""
    def f(c, w, h):
        r = min(w, h) / 2 - 26
        for s in (1, -1):
            hide(c, notch(s * (w / 2 - 15) - 9, -h / 2 + 22, 18, h - 26, 4), 'verm_d', edge=2.4, rim=1.4, glow=.4)
            hide(c, notch(s * (w / 2 - 15) - 20, h / 2 - 20, 40, 18, 4), 'umber', edge=2, rim=1.2, glow=.4)
        hide(c, notch(4 - w / 2, -h / 2 + 4, w - 8, 24, 7), 'verm', edge=2.6, rim=1.5, glow=.5,
            cuts=lambda c: stroke(c, meander(-int((w - 50) / 13.8) * 6.9, -h / 2 + 10, int((w - 50) / 13.8), 12), 'lamp', 1.3, .9))
        for s in (1, -1):
            stroke(c, poly([(s * r * .62, -h / 2 + 28), (s * r * .5, 10 - r * .80)], False), 'ink', 5)
            stroke(c, poly([(s * r * .62, -h / 2 + 28), (s * r * .5, 10 - r * .80)], False), 'verm', 2.8)
        if lit_up:
            halo(c, 0, 12, r * 1.45, 'lamp', 1, .5)
        hide(c, disc(0, 12, r), 'gold' if lit_up else 'umber', edge=3, rim=1.8, glow=.5, depth=.5)
        for k in (.86, .80):
            stroke(c, disc(0, 12, r * k), '#7A4A12', 1.4, .8)
        lit(c, disc(0, 12, r * .62), 'gold' if lit_up else 'clay', .35, .8); stroke(c, disc(0, 12, r * .62), '#7A4A12', 1.6)
    return f


# ---------------------------------------------------------------- worship of the best players

def incense(c, w, h):
    """A censer with three burning sticks and smoke."""
    y = h / 2
    for i, (dx, up, k) in enumerate(((3, 74, 10), (-7, 98, 13), (8, 128, 16))):
        fill(c, curl(dx, y - up, k, w=.2, flip=1 if i % 2 else -1), 'glow', .75 - .17 * i)
    for dx in (-9, 0, 9):
        stroke(c, poly([(dx, y - 36), (dx * 1.3, y - 60)], False), 'verm_d', 2.4)
        halo(c, dx * 1.3, y - 61, 9, 'verm', .9); fill(c, disc(dx * 1.3, y - 61, 2.2), 'glow')
    for s in (1, -1):
        stroke(c, spline([(s * 25, y - 30), (s * 37, y - 44), (s * 27, y - 50)], False), 'ink', 7)
        stroke(c, spline([(s * 25, y - 30), (s * 37, y - 44), (s * 27, y - 50)], False), 'gold', 3.6)
        hide(c, poly([(s * 20, y - 12), (s * 10, y - 12), (s * 14, y), (s * 22, y)]), 'gold', edge=1.6, rim=1)
    hide(c, spline([(-32, y - 36, 1), (32, y - 36, 1), (29, y - 18), (15, y - 6), (-15, y - 6), (-29, y - 18)]), 'gold',
        edge=2.2, rim=1.2, glow=.6, cuts=lambda c: stroke(c, meander(-24, y - 29, 6, 8), 'ink', 1.4, .8))
    hide(c, notch(-35, y - 41, 70, 8, 2), 'gold', edge=1.8, rim=1.1, glow=.7)


def shrine(on=True):
    """A niche for one of the best players, with a halo and a lotus to stand on."""
    def f(c, w, h):
        q = spline([(6 - w / 2, h / 2 - 4, 1), (6 - w / 2, 66 - h / 2, 1), (-w * .24, 40 - h / 2), (0, 5 - h / 2, 1),
            (w * .24, 40 - h / 2), (w / 2 - 6, 66 - h / 2, 1), (w / 2 - 6, h / 2 - 4, 1)])
        shadow(c, q, 14, .7, 6)
        stroke(c, q, 'lamp', 3 if on else 1.6); fill(c, q, 'verm_d' if on else 'soot')
        g = moved(q, 0, 5, 0, (w - 34) / w, (h - 30) / h)
        c.save(); c.new_path(); g(c); c.clip()
        if on:
            paper(c, g, 'glow', 'lamp', 'verm_d')
            for i in range(24):
                fill(c, moved(taper([(0, -96), (0, -w * .9)], [1, 9], smooth=False), 0, -h * .06, i * 15), 'gold', .34)
            halo(c, 0, -h * .06, w * .62, 'glow', 1, .5); fill(c, disc(0, -h * .06, w * .34), '#FFFAEA')
            stroke(c, disc(0, -h * .06, w * .34), 'gold', 3); stroke(c, disc(0, -h * .06, w * .36), 'verm', 1.2)
        else:
            wash(c, g, 'ink', 'soot'); stroke(c, disc(0, -h * .06, w * .34), 'umber', 2, .8)
        c.restore(); stroke(c, g, 'ink', 2.4); stroke(c, g, 'lamp', 1, .8 if on else .3)
        y = h / 2 - 30
        for k, z in ((1, 0), (.72, -10)):
            for i in range(7):
                a = (i - 3) * 26
                hide(c, moved(spline([(0, 12, 1), (-11, -2), (0, -22, 1), (11, -2)]), math.sin(math.radians(a)) * w * .30 * k,
                    y + z * .4 + math.cos(math.radians(a)) * 10, a * .5, 1.1, .9), 'verm' if on else 'soot', edge=1.6, rim=1, glow=.6)
        hide(c, moved(disc(0, 0, 1), 0, y - 6, 0, w * .33, 11), 'gold' if on else 'umber', edge=2, rim=1.2, glow=.8)
    return f


def cord(dye):
    """A cord for the book of bamboo slips, as long as one slip is high, with a knot at each end."""
    return lambda c, w, h: cords(c, 0, 10 - h / 2, h - 20, 1, dye)


ROWS = [
    ('jjc_pole', 24, 110, pole, (4, 44, 4, 24)), ('jjc_lashing', 28, 30, lashing),
    ('jjc_rung', 120, 72, rung(), (20, 20, 20, 20)), ('jjc_rung_on', 120, 72, rung(True), (20, 20, 20, 20), 14),
    ('jjc_drum', 320, 150, within(drum_stage, 290, 118)),
    *[('jjc_worship_' + state, 76, 80, T.feature('膜拜', G.crown, state != 'Normal')) for state in ('Normal', 'Selected')],
    ('jjc_slip', 120, 57, bamboo_slip, (30, 12, 30, 12)), ('jjc_slip_end', 120, 46, slip_end, (50, 4, 50, 4), 12),
    ('jjc_cord', 22, 82, cord('verm')), ('yanwuchang_cord', 22, 82, cord('indigo')),
    ('jjc_zhando_Normal', 50, 50, lamp_mark(T.crossed(T.i_sword, T.i_spear), .86)),
    ('yanwuchang_zhando_Normal', 50, 50, lamp_mark(T.crossed(G.sabre, T.i_sword), .86)),
    ('jjc_gong', 290, 270, within(gong(), 264, 244)), ('jjc_gong_off', 290, 270, within(gong(False), 264, 244)),
    ('mobai_shrine', 300, 390, within(shrine(), 272, 360)), ('mobai_shrine_off', 300, 390, within(shrine(False), 272, 360)),
    ('mobai_incense', 80, 140, incense),
]

if __name__ == '__main__':
    write('res/ui/ladders', ROWS, 256)
