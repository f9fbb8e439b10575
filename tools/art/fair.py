#!/usr/bin/python3
"""Writes ui/fair and images/background/fair.png: the board of the events screen and the frames of its posters. Each
frame is drawn around its middle by a function f(c, w, h)."""
from fx import *
import icons as K
import pieces as Q
import scenery as S
from backdrops import HIGH, painted

ROOM = 80               # how far the board continues below the screen, for higher windows


def big_lantern(c, x, y, k):
    """A lantern whose cord begins behind the beam. Its glow ends before the edge of the picture."""
    stroke(c, poly([(x, 44), (x, y - 40 * k)], False), 'lamp', 3); halo(c, x, y, 70 * k, '#FFB648', .9)
    c.save(); c.translate(x, y); c.scale(1.9 * k, 1.9 * k); K.i_lantern(c); c.restore()


def board(c):
    """The board of the events screen: planks between two posts, a red cloth over the beam, and the poster."""
    x, y, w, h = -8, 62, 976, 700
    big_lantern(c, -52, 150, .8); big_lantern(c, 1012, 210, .8)
    f = rect(x, y, w, h)
    shadow(c, f, 18, .7, 6); hide(c, f, '#5A3824', edge=3, rim=1.6, glow=.25, depth=.6)
    for i in range(1, 8):
        stroke(c, poly([(x + 3, y + i * 88), (x + w - 3, y + i * 88 + (i % 3 - 1) * 2)], False), 'ink', 2, .7)
        for px in (x + 16, x + w - 16):
            fill(c, disc(px, y + i * 88 - 40, 3), 'ink')
    for px in (x - 4, x + w + 4):
        hide(c, rect(px - 11, 30, 22, 730), 'umber', edge=2.4, rim=1.4, glow=.45)
    hide(c, notch(x - 64, 32, w + 128, 24, 6), 'umber', edge=2.4, rim=1.5, glow=.5)
    n = 6
    at = lambda i: x - 4 + i * (w + 8) / n
    for i in range(n):
        a, b = at(i), at(i + 1)
        q = spline([(a, 50, 1), (b, 50, 1), (b - 14, 66), ((a + b) / 2, 82), (a + 14, 66)])
        hide(c, q, 'verm', edge=2, rim=1.2, glow=.5,
            cuts=lambda c: stroke(c, spline([(a + 24, 54), ((a + b) / 2, 72), (b - 24, 54)], False), 'ink', 1.4, .6))
    for i in range(n + 1):
        hide(c, disc(at(i), 54, 8), 'gold', edge=1.6, rim=1.2, glow=.6)
        fill(c, taper([(at(i), 62), (at(i) - 1, 92)], [3, 7]), 'gold')
    q = rect(264, 84, 672, 520)
    shadow(c, q, 16, .7, 6); stroke(c, q, 'lamp', 2.6); paper(c, q, 'glow', 'paper', 'clay'); stroke(c, q, 'ink', 2.2)


def slip(on=False):
    """The plate behind the title of an event in the list. That of the selected event touches the poster."""
    def f(c, w, h):
        if on:
            x, y, w, h = 12 - w / 2, 12 - h / 2, w - 12, h - 24
            q = rect(x, y, w, h)
            layer(c, lambda g: fill(g, q, 'lamp'), blur=10, alpha=.8)
            stroke(c, q, 'lamp', 3); paper(c, q, 'glow', 'lamp', 'gold')
            stroke(c, poly([(x + w, y), (x, y), (x, y + h), (x + w, y + h)], False), 'ink', 2)
            stroke(c, poly([(x + w, y + 7), (x + 7, y + 7), (x + 7, y + h - 7), (x + w, y + h - 7)], False), 'verm', 2)
        else:
            x, y, w, h = 4 - w / 2, 4 - h / 2, w - 8, h - 8
            q = rect(x, y, w, h)
            shadow(c, q, 4, .5, 2); stroke(c, q, 'lamp', 1.8, .7); wash(c, q, '#4A241A', '#24120C')
            stroke(c, rect(x + 6, y + 6, w - 12, h - 12), 'dusk', 1, .5)
        fill(c, disc(0, y + 9, 4), 'ink')
    return f


def oil_lamp(burns=False, paid=False):
    """A dish with a wick, one for each level that the growth fund rewards."""
    def f(c, w, h):
        if burns:
            halo(c, 0, -14, 44, '#FFB648', 1)
            fill(c, spline([(-9, -6), (-5, -20), (2, -38, 1), (9, -18), (8, -5)]), 'verm')
            fill(c, spline([(-5, -6), (-2, -16), (1, -26, 1), (5, -14), (4, -5)]), 'glow')
        hide(c, spline([(-28, -4, 1), (28, -4, 1), (18, 12), (-18, 12)]), 'gold' if burns or paid else 'soot', edge=2, rim=1.2, glow=.5)
        hide(c, poly([(-6, 12), (6, 12), (14, 24), (-14, 24)]), 'umber', edge=2, rim=1)
    return f


def lantern_string(c, w, h):
    """Seven lanterns in front of hills, for a page that only has text."""
    c.save(); c.new_path(); rect(-w / 2, -h / 2, w, h)(c); c.clip(); c.translate(-w / 2, -h / 2)
    c.push_group()
    S.mountains(c, [(w * .16, 150, 110), (w * .4, 200, 130), (w * .66, 140, 110), (w * .9, 190, 120)], w, h, '#8A5A3A', .5, 6, depth=60)
    hills = c.pop_group()
    for ends, stops in (((0, 0, w, 0), (0, 1, 1, 1, 1, 0)), ((0, h, 0, 0), (0, .7, 1, 1, 1, 1))):       # the edges fade into the paper
        g = cairo.LinearGradient(*ends)
        for n, a in enumerate(stops):
            g.add_color_stop_rgba(n / 5, 0, 0, 0, a)
        c.push_group(); c.set_source(hills); c.mask(g); hills = c.pop_group()
    c.set_source(hills); c.paint(); c.restore()
    stroke(c, spline([(4 - w / 2, 24 - h / 2), (0, 70 - h / 2), (w / 2 - 4, 24 - h / 2)], False), 'ink', 2.4)
    for i in range(7):
        x, y = (i - 3) * (w - 116) / 6, 44 + 34 * (1 - ((i - 3) / 3) ** 2) - h / 2
        halo(c, x, y + 48, 64, '#FFB648', 1)
        stroke(c, poly([(x, y - 4), (x, y + 18)], False), 'ink', 2)
        c.save(); c.translate(x, y + 48); c.scale(1.35, 1.35); K.i_lantern(c); c.restore()


ROWS = [
    ('fair_lanterns', 616, 262, lantern_string),
    ('fair_slip', 232, 116, slip(), (30, 30, 30, 30)), ('fair_slip_on', 266, 132, slip(True), (40, 40, 40, 40)),
    ('fair_lamp', 92, 92, oil_lamp()), ('fair_lamp_paid', 92, 92, oil_lamp(paid=True)), ('fair_lamp_on', 92, 92, oil_lamp(True)),
]

if __name__ == '__main__':
    Q.write('res/ui/fair', ROWS, 256)
    painted(board, 'res/images/background/fair.png', 1.5, h=HIGH + ROOM)
