#!/usr/bin/python3
"""Writes ui/duels: frames that the screens of all kinds of duels share. Each frame is drawn around its middle by a
function f(c, w, h)."""
from fx import *
import mainui as T
import props as P
import scenery as S
from goods import chest
from pieces import burning, trough, write


# ---------------------------------------------------------------- frames of the HUD

def lantern_clock(c, w, h):
    """The lamp between two fighters. Its candle shows the remaining time."""
    halo(c, 0, 0, w * .72, '#FFB648', .95, .3)
    stroke(c, poly([(0, -h / 2 - 30), (0, -h / 2 + 12)], False), 'ink', 5)
    stroke(c, poly([(0, -h / 2 - 30), (0, -h / 2 + 12)], False), 'gold', 2.4)
    q = spline([(-w * .30, -h * .34, 1), (-w * .47, -h * .14), (-w * .47, h * .14), (-w * .30, h * .34, 1), (w * .30, h * .34, 1),
        (w * .47, h * .14), (w * .47, -h * .14), (w * .30, -h * .34, 1)])
    stroke(c, q, 'lamp', 4); fill(c, q, 'ink'); paper(c, q, '#FFFAEA', 'lamp', 'verm')
    for k in (-.38, .38):
        stroke(c, spline([(w * k * .62, -h * .34), (w * k, 0), (w * k * .62, h * .34)], False), 'verm', 1.6, .7)
    stroke(c, q, 'ink', 2.6)
    for s in (1, -1):
        hide(c, notch(-w * .33, s * h * .37 - 7, w * .66, 14, 4), 'verm', edge=2.2, rim=1.3, glow=.5)
    for dx in (-12, 0, 12):
        hide(c, taper([(dx, h * .42), (dx * 1.2, h * .42 + 20)], [4, 2]), 'verm', edge=1.4, rim=.8, glow=.6)


def lamp_behind(c, w, h):
    """The light behind a hero on a result screen."""
    halo(c, 0, 0, w / 2, 'glow', .95, .4); fill(c, disc(0, 0, w / 4), '#FFFAEA', .92)


# ---------------------------------------------------------------- frames of result screens

def verdict(won):
    """The badge for a victory or defeat: crossed halberds behind a shield with one character."""
    def f(c, w, h):
        k = w / 220
        c.scale(k, k)
        if won:
            halo(c, 0, 0, 150, '#FFB648', 1, .4)
        for s in (1, -1):
            c.save(); c.scale(s, 1); c.rotate(math.radians(46)); pike(c, won); c.restore()
        f0 = both(disc(0, 0, 62), *[disc(math.cos(TAU * i / 12) * 60, math.sin(TAU * i / 12) * 60, 11) for i in range(12)])
        stroke(c, f0, 'lamp', 5); fill(c, f0, 'ink'); fill(c, f0, 'gold_d' if won else 'soot')
        stroke(c, disc(0, 0, 64), 'ink', 2)
        hide(c, disc(0, 0, 58), 'verm' if won else 'ash_d', edge=3, rim=1.6, glow=.7 if won else .2, depth=.45)
        stroke(c, disc(0, 0, 51), 'lamp', 1.4, .9 if won else .4)
        if not won:
            crack = taper([(-30, -50), (-14, -24), (-24, -4), (2, 18), (-6, 34), (12, 54)], [1, 4, 3, 4, 3, 1], smooth=False)
            fill(c, crack, 'ink')
        digits(c, '胜' if won else '败', 0, -1, 82, 'glow' if won else 'dusk', 'lamp' if won else 'ash', rim=won)
    return f


def pike(c, on=True):
    """An upright halberd, 230 units long."""
    hide(c, rect(-4, -100, 8, 214), 'umber' if on else 'soot', edge=2, rim=1.1)
    for s in (1, -1):
        hide(c, moved(spline([(5, -84, 1), (16, -90), (28, -108, 1), (34, -84), (28, -60, 1), (16, -72), (5, -72, 1)]), 0, 0, 0, s,
            1), 'white' if on else 'ash', edge=2, rim=1.1, glow=.4)
    hide(c, spline([(0, -132, 1), (10, -106), (5, -78, 1), (-5, -78, 1), (-10, -106)]), 'white' if on else 'ash', edge=2, rim=1.1, glow=.4)
    hide(c, rect(-8, -78, 16, 8), 'gold' if on else 'umber', edge=1.6, rim=.8)
    if on:
        for d in (-1, 1):
            hide(c, spline([(d * 4, -70, 1), (d * 14, -52), (d * 10, -36, 1), (d * 2, -50)]), 'verm', edge=1.4, rim=.8, glow=.6)


def wine(c, w, h):
    """A jug of wine, for the result of friendly duels."""
    c.save(); c.translate(0, h / 2 - 6); c.scale(1.3, 1.3); P.table(150)(c, S.HOURS['hall']); c.restore()


# ---------------------------------------------------------------- the posts of the ring

def plum_post(on=False):
    """A training post: a trunk to stand on, with red cloth around it."""
    def f(c, w, h):
        d, x = w * .26, w / 2 - 5
        low = [(math.cos(a) * x, h / 2 - d / 2 - 2 + math.sin(a) * d / 2) for a in [PI * i / 24 for i in range(25)]]
        top = moved(disc(0, 0, 1), 0, d / 2 - h / 2, 0, x, d / 2)
        q = poly([(-x, d / 2 - h / 2), (x, d / 2 - h / 2)] + low)
        fill(c, moved(disc(0, 0, 1), 0, h / 2 - d / 2 + 4, 0, w * .64, d * .62), 'ink', .4)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=13, alpha=.95)
        stroke(c, q, 'lamp', 4.6); fill(c, q, 'ink')
        g = cairo.LinearGradient(-x, 0, x, 0)
        for t, col in ((0, '#2A1912'), (.38, '#8A5C36' if on else '#5C3E28'), (1, '#24150F')):
            g.add_color_stop_rgba(t, *rgb(col))
        c.new_path(); q(c); c.set_source(g); c.fill()
        c.save(); c.new_path(); q(c); c.clip()
        for a in (-.40, -.28, -.12, .08, .22, .36):
            stroke(c, poly([(a * w, -h / 2), (a * w, h / 2)], False), 'ink', 1.4, .45)
        for y, n in ((h / 2 - d - 34, 26), (d - h / 2 + 4, 10)):
            band = poly([(math.cos(a) * x * 1.02, y + math.sin(a) * d / 2) for a in [PI * i / 24 for i in range(25)]]
                + [(math.cos(a) * x * 1.02, y + n + math.sin(a) * d / 2) for a in [PI * (24 - i) / 24 for i in range(25)]])
            fill(c, band, 'verm' if on else 'verm_d'); stroke(c, band, 'ink', 2); stroke(c, band, 'lamp', .9, .7)
        c.restore(); stroke(c, q, 'ink', 2)
        stroke(c, top, 'lamp', 5); stroke(c, top, 'ink', 2.6); fill(c, top, 'lamp' if on else 'clay')
        for k in (.76, .5, .26):
            stroke(c, moved(disc(0, 0, 1), 0, d / 2 - h / 2, 0, x * k, d / 2 * k), 'umber', 1.3, .7)
    return f


def within(draw, w, h):
    """Draws a picture with the size `w` by `h` in a larger frame, to leave room for its light or shadow."""
    return lambda c, *_: draw(c, w, h)


ROWS = [
    ('duel_life', 356, 15, burning('verm')), ('duel_lifedi', 380, 25, trough(12)),
    ('duel_force', 236, 9, burning('indigo')), ('duel_forcedi', 254, 19, trough(9)),
    ('duel_lamp', 280, 280, lamp_behind), ('duel_table', 200, 130, wine),
    *[('duel_%s%s' % (n, state), 76, 80, T.feature(word, draw, state != '_Normal'))
        for n, word, draw in (('reports', '战报', T.scroll), ('rewards', '奖励', chest)) for state in ('_Normal', '_Selected')],
    ('duel_lantern', 216, 216, within(lantern_clock, 138, 100)),
    ('jjc_shengli', 350, 350, within(verdict(True), 250, 250)), ('jjc_shibai', 350, 350, within(verdict(False), 250, 250)),
    ('yanwuchang_post', 230, 310, within(plum_post(), 172, 270)),
    ('yanwuchang_post_on', 230, 310, within(plum_post(True), 172, 270)),
]

if __name__ == '__main__':
    write('res/ui/duels', ROWS, 256)
