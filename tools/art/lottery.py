#!/usr/bin/python3
"""Writes ui/draw with the frames of the lottery, and its two backgrounds. Each frame is drawn around its middle by a
function f(c, w, h)."""
from fx import *
import features as F
import goods as G
import pieces as Q
import scenery as S
from backdrops import HIGH, painted

ROOM = 80               # how far the picture continues above and below the screen, for higher windows


# ---------------------------------------------------------------- the pools of prizes

def booth(dye):
    """The frame of a pool of prizes, with a lit window behind its chest."""
    def f(c, w, h):
        c.translate(-w / 2, -h / 2); w, h = w - 12, h - 12; c.translate(6, 6)
        q = notch(0, 0, w, h, 12)
        shadow(c, q, 8, .6, 4); stroke(c, q, 'lamp', 3); fill(c, q, 'ink')
        g = notch(8, 8, w - 16, h - 16, 9)
        c.save(); c.new_path(); g(c); c.clip()
        S.screen(c, w, h, (.5, .42), .62, '#FFF8E2', '#F2BE72', mix(dye, 'ink', .3))
        c.restore(); stroke(c, g, 'lamp', 1.2, .8)
    return f


def secret(c, w, h):
    """A niche with its own light, for the secret chamber."""
    c.translate(-w / 2, -h / 2); w, h = w - 12, h - 12; c.translate(6, 6)
    q = notch(0, 0, w, h, 12)
    shadow(c, q, 8, .6, 4); stroke(c, q, 'lamp', 3); wash(c, q, '#5A1A14', 'ink')
    c.save(); c.new_path(); q(c); c.clip(); halo(c, w / 2, 136, 170, '#FFB648', .6)
    c.translate(w / 2, 136)
    for i in range(18):
        fill(c, moved(poly([(0, 0), (10, -120), (-10, -120)]), 0, 0, i * 20), 'lamp', .13)
    c.restore()
    stroke(c, notch(8, 8, w - 16, h - 16, 9), 'lamp', 1.2, .8)


def chest(dye):
    def f(c, w, h):
        c.scale(2.5, 2.5); F.box(dye)(c)
    return f


def floor(c, w, h):
    """The light on the floor below a chest."""
    q = moved(disc(0, 0, 1), 0, 0, 0, w / 2 - 2, h / 2 - 2)
    fill(c, q, 'lamp', .85); stroke(c, q, 'glow', 1.4, .85)


def blind(c, w, h):
    """A blind, behind which the possible prizes are listed."""
    hide(c, notch(12 - w / 2, -12, w - 24, 24, 9), 'verm_d', edge=2, rim=1.3, glow=.4)
    for s in (1, -1):
        hide(c, disc(s * (w / 2 - 11), 0, 9), 'gold', edge=1.6, rim=1, glow=.6)


def flower(c, w, h):
    """A flower of red paper, on which the layout writes the number of draws left until a guaranteed prize."""
    r = w / 2 - 5
    fill(c, rosette(0, 0, r + 3, 12, .72, .3), 'ink'); hide(c, disc(0, 0, r - 4), 'verm', edge=1.6, rim=1.4, glow=.6)


# ---------------------------------------------------------------- prizes

def sky_lamp(q):
    """A sky lantern in the colour of the prize's quality."""
    def f(c, w, h):
        col = QUALITY[q][1]
        c.translate(0, -6)
        halo(c, 0, 0, w / 2, mix(col, 'lamp', .5), .8)
        f = spline([(-35, 44, 1), (-44, 8), (-43, -30), (-26, -50), (0, -54), (26, -50), (43, -30), (44, 8), (35, 44, 1)])
        stroke(c, f, 'lamp', 3.6)
        g = cairo.RadialGradient(0, 18, 4, 0, 0, 62)
        for at, colour in ((0, mix(col, 'glow', .94)), (.5, mix(col, 'lamp', .42)), (1, mix(col, 'ink', .2))):
            g.add_color_stop_rgba(at, *colour)
        c.new_path(); f(c); c.set_source(g); c.fill(); stroke(c, f, 'ink', 2)
        for t in (-.5, .5):
            stroke(c, spline([(t * 20, -52), (t * 60, -26), (t * 58, 6), (t * 46, 44)], False), 'ink', 1, .35)
        hide(c, notch(-38, 41, 76, 9, 3), 'umber', edge=1.4, rim=1, glow=.5)
        fill(c, spline([(-6, 62), (0, 48, 1), (6, 62), (0, 68)]), 'verm')
        fill(c, spline([(-3, 62), (0, 54, 1), (3, 62), (0, 65)]), 'glow')
    return f


def rays(c, w, h):
    """White rays, which the code tints in the colour of a rare prize."""
    r = w / 2
    g = cairo.RadialGradient(0, 0, 0, 0, 0, r)
    for at, a in ((0, .8), (.4, .42), (1, 0)):
        g.add_color_stop_rgba(at, 1, 1, 1, a)
    for i in range(12):
        c.new_path(); moved(poly([(0, 0), (r * .15, -r), (-r * .15, -r)]), 0, 0, i * 30)(c); c.set_source(g); c.fill()
    halo(c, 0, 0, r * .8, '#FFFFFF', .5)


POOLS = (('jade', 'jade'), ('gold', 'gold'), ('plum', 'plum'))
ROWS = [
    *(('draw_booth_' + n, 220, 446, booth(dye)) for n, dye in POOLS), ('draw_secret', 266, 446, secret),
    *(('draw_chest_' + n, 144, 124, chest(dye)) for n, dye in POOLS),
    *(('draw_plaque_' + n, 200, 50, Q.plaque(dye, 23)) for n, dye in POOLS),
    ('draw_floor', 176, 26, floor), ('draw_blind', 208, 30, blind), ('draw_flower', 56, 56, flower), ('draw_ticket', 48, 48, Q.icon(G.ticket)),
    *(('draw_lamp_%d' % q, 116, 148, sky_lamp(q)) for q in range(7)), ('draw_rays', 200, 200, rays),
]


# ---------------------------------------------------------------- backgrounds

def stage(c):
    """The stage for drawing: open curtains with hills behind them."""
    w, h = 1180, HIGH + 2 * ROOM
    c.translate(-110, 0)
    S.screen(c, w, h, (.5, .4), .8, '#7A3A1E', '#4A1C12', '#1E0A08')
    S.mountains(c, [(60, 260 + ROOM, 150), (1120, 260 + ROOM, 150)], w, 640 + ROOM, '#3A1416', .5, 4, depth=160)
    halo(c, w / 2, 330 + ROOM, 620, '#FFB648', .35, .2)
    for k in (1, -1):
        at = 0 if k > 0 else w
        edge = [(-20, -10, 1), (330, -10, 1), (216, 40), (92, 130), (44, 300), (56, h + 20, 1), (-20, h + 20, 1)]
        folds = lambda c, k=k, at=at: [stroke(c, moved(spline([(a * 1.4, -10), (a * .9, 50), (a * .3, 160), (a * .16, 340),
            (a * .22, h + 20)], False), at, 0, 0, k, 1), 'ink', 1.6, .6) for a in (60, 110, 160, 200)]
        hide(c, moved(spline(edge), at, 0, 0, k, 1), 'verm', edge=2.6, rim=1.5, glow=.3, depth=.6, cuts=folds)


def night(c):
    """The night sky in which the lanterns rise."""
    w, h = 1180, HIGH + 2 * ROOM
    c.translate(-110, 0)
    S.screen(c, w, h, (.5, .8), .74, '#E89A48', '#5A2016', '#1A0A10')
    S.mountains(c, [(60, 190 + ROOM, 140), (230, 130 + ROOM, 110), (950, 140 + ROOM, 120), (1120, 200 + ROOM, 140)], w,
        600 + ROOM, '#3A1416', .8, 4, depth=120)
    S.fog(c, [(w / 2, 566 + ROOM, 600, 22)], 16, .6, '#FFB648')
    y = ROOM
    f = spline([(-20, 570 + y, 1), (320, 552 + y), (w / 2, 546 + y), (860, 552 + y), (w + 20, 570 + y, 1), (w + 20, h + 20, 1),
        (-20, h + 20, 1)])
    stroke(c, f, 'lamp', 2.2); wash(c, f, '#3A1C10', 'ink')


if __name__ == '__main__':
    Q.write('res/ui/draw', ROWS, 256)
    painted(stage, 'res/images/background/draw.jpg', 1.5, h=HIGH + 2 * ROOM)
    painted(night, 'res/images/background/draw_night.jpg', 1.5, h=HIGH + 2 * ROOM)
