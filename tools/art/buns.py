#!/usr/bin/python3
"""Draws the bun contest: its background, a stage with spectators, and ui/buns with the things on the table. Each frame
is drawn around its middle by a function f(c, w, h)."""
from backdrops import LEFT, layers, painted
from fx import *
import goods as G
import icons as I
import props as R
import scenery as S
from pieces import word, write
from regalia import rosette_of

W, HIGH, EDGE = 1136, 640, 22                               # size of the stage, and the additional width at each side for wide windows


def street(c):
    """A street with lanterns, in front of which the table stands."""
    c.save(); c.translate(LEFT - EDGE, 0); layers(c, 'town', dict(sky=-160, far=-300, mid=-520, near=-740)); c.restore()
    fill(c, rect(-EDGE, 0, W + 2 * EDGE, HIGH), '#2A1206', .10)
    for x, y, n, seed in ((560, 476, 26, 4), (60, 482, 12, 9), (1090, 482, 12, 7)):
        c.save(); c.translate(x, y); c.scale(1.12, 1.12); R.crowd(n, seed)(c, S.HOURS['day']); c.restore()
    S.roof(c, W / 2, 116, W - 150, 60, '#3F4A46', 'lamp', .9, True, 34, .62)
    for x in (66, W - 66):
        hide(c, rect(x - 12, 112, 24, 400), 'verm', edge=2.6, rim=1.8, glow=.5)
    hide(c, rect(54, 110, W - 108, 20), 'umber', edge=2.2, rim=1.4, glow=.5)
    for i in range(9):
        x = 128 + i * 110
        hide(c, spline([(x - 55, 130, 1), (x + 55, 130, 1), (x + 42, 150), (x, 160), (x - 42, 150)]),
            'verm' if i % 2 else 'gold', edge=1.8, rim=1.2, glow=.5)
    for x in (128, 348, 788, 1008):
        S.hung_lantern(c, x, 196, 20, 44)
    c.translate(-EDGE, 0); S.vignette(c, W + 2 * EDGE, HIGH, .4, '#2A1206', (.5, .5))


def table(c, w, h):
    """The left half of a long table with a red cloth."""
    c.translate(-w / 2, -h / 2 + 4); r = 2 * w - 4
    f = poly([(34, 0), (r - 30, 0), (r, 32), (4, 32)])
    stroke(c, f, 'lamp', 5); wash(c, f, '#C9824A', '#8A4E2A'); stroke(c, f, 'ink', 2.6)
    hide(c, spline([(4, 32, 1), (r, 32, 1), (r - 6, 126, 1), (10, 126, 1)]), 'verm', edge=2.8, rim=1.6, glow=.35,
        cuts=lambda c: ([fill(c, cloud(74 + i * 153, 82, 36, 1 if i % 2 else -1, .2), 'lamp', .55) for i in range(3)],
            fill(c, rect(0, 110, 2 * w, 8), 'gold')))


def plate_(c, w, h):
    a = w / 2 - 4
    hide(c, spline([(-a, -9, 1), (a, -9, 1), (a * .74, 10), (-a * .74, 10)]), 'indigo', edge=2.4, rim=1.6, glow=.6,
        cuts=lambda c: stroke(c, spline([(-a * .88, -3), (0, 3), (a * .88, -3)], False), 'lamp', 1.6))


def bun(c, w, h):
    c.scale(w / 64, w / 64); G.bun(c)


def bitten(c, w, h):
    """A bun in flight, with a bite missing at its left, and crumbs."""
    rnd = random.Random(3)
    for _ in range(14):
        a, r = rnd.uniform(0, TAU), rnd.uniform(30, 56)
        fill(c, disc(math.cos(a) * r, math.sin(a) * r * .8, rnd.uniform(2, 4.4)), rnd.choice(('glow', 'white', '#F0C890')))
    c.rotate(-.2)
    hide(c, spline([(-25, 14, 1), (-27, 0), (-16, -15), (0, -22), (16, -15), (27, 0), (25, 14, 1), (0, 20)]), 'white',
        glow=.4, edge=2, cuts=lambda c: [stroke(c, spline([(0, -20), (x * .6, -9), (x, 2)], False), 'dusk', 1.8)
            for x in (-12, -4, 5, 14)])
    fill(c, both(disc(-25, -8, 8), disc(-23, 6, 8), disc(-17, -1, 8)), '#8A4A22')
    for x, y in ((-20, -6), (-14, 2), (-20, 9)):
        fill(c, disc(x, y, 2.4), 'jade')


def steam(c, x, y, s, seed=1, a=.6):
    rnd = random.Random(seed)
    for i in range(3):
        d, h = (i - 1) * s * .42, s * rnd.uniform(.9, 1.3)
        fill(c, taper([(x + d, y), (x + d + s * .16, y - h * .34), (x + d - s * .12, y - h * .68), (x + d + s * .1, y - h)],
            [1, s * .10, s * .07, .4]), 'glow', a)


def steamer(c, w, h):
    """A steamer as large as a drum, with the peach that stands for stamina."""
    c.translate(0, h / 2 - 134)
    for i, y in enumerate((62, 6)):
        hide(c, notch(i * 6 - 168, y, 336 - i * 12, 62, 8), '#C98F4A', edge=3, rim=2, glow=.5, cuts=lambda c,
            y=y: ([stroke(c, poly([(j * 24 - 170, y), (j * 24 - 170, y + 62)], False), 'ink', 1.2, .5) for j in range(15)],
            fill(c, rect(-170, y + 10, 340, 7), '#7A4E24'), fill(c, rect(-170, y + 44, 340, 7), '#7A4E24')))
    top = moved(disc(0, 0, 1), 0, 8, 0, 158, 28)
    stroke(c, top, 'lamp', 4); lit(c, top, 'lamp', .2, .9); stroke(c, top, 'ink', 2.6)
    steam(c, 0, -60, 100, 4, .8)
    c.translate(0, -44); c.scale(136 / 64, 136 / 64); I.peach(c)


def pennant(place):
    """A row of the ranking, in the shape of a pennant."""
    def f(c, w, h):
        c.translate(-w / 2, 0)
        hide(c, poly([(-4, -22), (214, -22), (232, 0), (214, 22), (-4, 22)]), ('gold', 'ash', 'clay')[place - 1], edge=2.2,
            rim=1.4, glow=.4, depth=.5)
        fill(c, poly([(0, -16), (210, -16), (224, 0), (210, 16), (0, 16)]), 'ink', .62)
        c.translate(26, 0); rosette_of(place)(c, 32, 32)
    return f


def phone(c, w, h):
    """A phone that is being shaken, for the instructions."""
    for s in (1, -1):
        for i, r in enumerate((46, 60, 74)):
            c.new_path(); c.arc(0, 0, r, -.5 if s > 0 else PI - .5, .5 if s > 0 else PI + .5)
            use(c, 'ink', .8); c.set_line_width(9 - i); c.set_line_cap(cairo.LINE_CAP_ROUND); c.stroke_preserve()
            use(c, 'lamp', 1 - i * .25); c.set_line_width(4.6 - i); c.stroke()
    c.rotate(.24)
    hide(c, notch(-25, -44, 50, 88, 7), 'ink', rim=2, edge=2)
    paper(c, notch(-19, -34, 38, 66, 3), 'glow', 'lamp', 'gold')
    c.save(); c.translate(0, -2); c.scale(.6, .6); G.bun(c); c.restore(); fill(c, disc(0, 38, 3), 'lamp')


def dot(dye):
    return lambda c, w, h: hide(c, disc(0, 0, 7), dye, edge=1.6, rim=1, glow=.7)


ROWS = [
    ('buns_table', 532, 142, table), ('buns_plate', 206, 30, plate_), ('buns_bun', 54, 54, bun),
    ('buns_bitten', 120, 100, bitten), ('buns_peach', 46, 46, lambda c, w, h: (c.scale(w / 64, w / 64), I.peach(c))),
    ('buns_steamer', 350, 330, steamer), ('buns_phone', 166, 112, phone),
    *[('buns_rank_%d' % i, 240, 52, pennant(i)) for i in (1, 2, 3)],
    ('buns_dot', 18, 18, dot('umber')), ('buns_dot_on', 18, 18, dot('verm')),
    ('buns_burp', 90, 54, word('嗝！', 34, '#FFF3D2', '#F08A3A', -12)),
    ('buns_more', 120, 54, word('再来！', 34, '#FFF3D2', '#F08A3A', 10)),
]

if __name__ == '__main__':
    write('res/ui/buns', ROWS, 256)
    painted(street, 'res/images/background/buns.jpg', 1.6, W + 2 * EDGE, EDGE, 82)
