#!/usr/bin/python3
"""Writes the sprite sheets ui/screens, ui/workshop and ui/growth: images that are only used by single screens. Each
image is drawn by a function f(c, w, h)."""
import sys
from fx import *
import scenery as S
import goods as G
import pieces as Q
import mainui as T
import skills as K
from pieces import write


# ---------------------------------------------------------------- backgrounds

def stage_window(c, w, h, floor=34):
    """The background for a figure: a large bright disc, and a hill with a spot of light `floor` units above the lower
    edge."""
    f = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 14)
    stroke(c, f, 'lamp', 2.4); fill(c, f, 'ink')
    g = notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 10)
    c.save(); c.new_path(); g(c); c.clip(); c.translate(-w / 2, -h / 2)
    S.screen(c, w, h, (.5, .42), 1.0, 'glow', '#F0B869', '#7A2A18')
    halo(c, w / 2, h * .40, w * .62, 'glow', 1, .4); fill(c, disc(w / 2, h * .40, w * .32), '#FFF8E2', .95)
    S.mountains(c, [(w * .1, 120, 60), (w * .34, 70, 50), (w * .86, 140, 66)], w, h - 74, '#8E4A3A', .6, 3, rough=2)
    S.fog(c, [(w / 2, h - 74, w * .7, 16)], 8, .9, '#FFE6B4')
    fill(c, spline([(-10, h - floor - 12, 1), (w * .5, h - floor - 20), (w + 10, h - floor - 12, 1), (w + 10, h + 9, 1),
        (-10, h + 9, 1)]), '#3A1C14')
    fill(c, moved(disc(0, 0, 1), w / 2, h - floor, 0, w * .40, 11), 'lamp', .5)
    c.restore()
    stroke(c, g, 'lamp', 1.1, .8)


def leaf(c, w, h):
    """A dark panel beside a dialog, with a meander above and below."""
    x, y, w, h = 2 - w / 2, 2 - h / 2, w - 4, h - 4
    f = notch(x, y, w, h, 12)
    stroke(c, f, 'lamp', 2.2); wash(c, f, 'soot', 'ink')
    stroke(c, notch(x + 5, y + 5, w - 10, h - 10, 10), 'lamp', 1, .6)
    for yy in (y + 12, y + h - 24):
        stroke(c, meander(-int((w - 40) / 13.8) * 6.9, yy, int((w - 40) / 13.8), 12), 'lamp', 1.3, .55)


def tip_frame(on=False):
    """The frame of a description in front of the dimmed screen. It glows if the description is selected."""
    def f(c, w, h):
        q = notch(8 - w / 2, 8 - h / 2, w - 16, h - 16, 12)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=7, alpha=.9)
        stroke(c, q, 'lamp', 4 if on else 2, 1 if on else .6)
        wash(c, q, 'soot' if on else mix('soot', 'ink', .4), 'ink')
        stroke(c, notch(13 - w / 2, 13 - h / 2, w - 26, h - 26, 10), 'lamp', .9, .5)
    return f


def roller(c, w, h):
    """The end of a hand scroll."""
    for s in (1, -1):
        hide(c, disc(0, s * (h / 2 - 15), 13), 'gold', edge=2, rim=1.3, glow=.6)
        fill(c, rosette(0, s * (h / 2 - 15), 8, 8, .5), 'ink')
    hide(c, notch(-17, 22 - h / 2, 34, h - 44, 6), 'verm_d', edge=2.4, rim=1.3, glow=.4, depth=.6)
    for y in (42 - h / 2, h / 2 - 52):
        fill(c, rect(-15, y, 30, 10), 'gold'); stroke(c, rect(-15, y, 30, 10), 'ink', 1.4)


def scroll(c, w, h):
    """An open hand scroll between its rollers."""
    q, r = rect(12 - w / 2, 12 - h / 2, w - 24, h - 24), rect(48 - w / 2, 32 - h / 2, w - 96, h - 64)
    shadow(c, q, 10, .6, 4)
    stroke(c, q, 'lamp', 2.4); fill(c, q, 'verm_d'); paper(c, r, 'glow', 'paper', 'clay'); stroke(c, r, 'ink', 2)


def duty(c, w, h):
    """The manager's board, which lists the day's work; its middle can be stretched."""
    f = notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 8)
    stroke(c, f, 'lamp', 3); wash(c, f, '#6E4630', '#3A2318'); stroke(c, f, 'ink', 2.6)
    stroke(c, notch(11 - w / 2, 11 - h / 2, w - 22, h - 22, 6), 'lamp', 1, .5)


def corner_shade(c, w, h):
    """The shade in the lower right corner, behind the opened menu of features."""
    g = cairo.RadialGradient(w / 2, h / 2, 0, w / 2, h / 2, min(w, h))
    for t, a in ((0, .8), (.5, .62), (1, 0)):
        g.add_color_stop_rgba(t, *fade('#2A1206', a))
    c.set_source(g); c.rectangle(-w / 2, -h / 2, w, h); c.fill()


# ---------------------------------------------------------------- seals, ribbons, stars

def seal(draw):
    """An entry on a map: a lit disc in a scalloped ring, large enough for a finger."""
    def f(c, w, h):
        Q.ring_pane(c, 112, 112)
        c.translate(0, -2); c.scale(82 / 64, 82 / 64); draw(c)
    return f


def band(s, dye='verm', size=54):
    """A band of cloth with folded ends and a large word."""
    def f(c, w, h):
        w = w - 128
        for k in (1, -1):
            q = moved(poly([(w / 2 - 46, -14), (w / 2 + 62, -14), (w / 2 + 40, 12), (w / 2 + 62, 38),
                (w / 2 - 46, 38)]), 0, 0, 0, k, 1)
            hide(c, q, mix(dye, 'ink', .45), edge=2.4, rim=1.3, glow=.2)
            fill(c, moved(poly([(w / 2 - 46, 32), (w / 2 - 8, 32), (w / 2 - 46, 46)]), 0, 0, 0, k, 1), 'ink')
        q = spline([(-w / 2, -32, 1), (0, -40), (w / 2, -32, 1), (w / 2, 32, 1), (0, 24), (-w / 2, 32, 1)])
        hide(c, q, dye, edge=3, rim=1.5, glow=.5)
        for d in (-25, 18):
            stroke(c, spline([(4 - w / 2, d + 3), (0, d - 4), (w / 2 - 4, d + 3)], False), 'lamp', 1.4, .8)
        for k in (1, -1):
            fill(c, moved(cloud(w / 2 - 44, -4, 22, 1, .22), 0, 0, 0, k, 1), 'lamp', .9)
        for i, ch in enumerate(s):
            digits(c, ch, (i - (len(s) - 1) / 2) * size * 1.5, -5, size, 'glow', 'lamp')
    return f


def great_star(on=True):
    """A star of the rating on a result screen: five petals with a lotus in the middle."""
    def f(c, w, h):
        r = w / 2 - 5
        g = rosette(0, 0, r, 5, .78, .05)
        stroke(c, g, 'lamp', 10, 1 if on else .4); stroke(c, g, 'ink', 6.4)
        if not on:
            fill(c, g, 'soot'); fill(c, rosette(0, 0, r * .80, 5, .66, .05), 'umber', .4)
            return
        lit(c, g, 'gold', .25, .9); c.save(); c.new_path(); g(c); c.clip()
        fill(c, rosette(0, 0, r * .80, 5, .66, .05), 'glow', .55)
        for i in range(5):
            fill(c, moved(taper([(0, -r * .36), (0, -r * .82)], [5, .6]), 0, 0, i * 72), '#9A5A14')
        c.restore()
        hide(c, disc(0, 0, r * .25), 'verm', edge=2.2, rim=1.2, glow=.7); fill(c, rosette(0, 0, r * .17, 8, .5), 'glow')
    return f


def sunburst(c, w, h):
    """Rays behind the winner, which fade out."""
    r = w / 2
    g = cairo.RadialGradient(0, 0, 0, 0, 0, r)
    for at, a in ((0, .1), (.2, .36), (1, 0)):
        g.add_color_stop_rgba(at, *fade('lamp', a))
    for i in range(18):
        c.new_path(); moved(poly([(0, 0), (r * .09, -r), (-r * .09, -r)]), 0, 0, i * 20)(c)
        c.set_source(g); c.fill()


def silk(c, w, h):
    """A cushion for jade stones."""
    q = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 14)
    hide(c, q, 'verm_d', edge=3, rim=1.4, glow=.6, depth=.55,
        cuts=lambda c: stroke(c, notch(11 - w / 2, 11 - h / 2, w - 22, h - 22, 12), 'lamp', 1.3, .8))


def rays(c, w, h):
    """Rays on paper, where a halo wouldn't be visible, for something that is active."""
    r = w / 2 - 18
    for i in range(20):
        fill(c, moved(taper([(0, -r + 2), (0, -r - (17 if i % 2 else 11))], [6, .8]), 0, 0, i * 18),
            'gold' if i % 2 else 'verm')


# ---------------------------------------------------------------- cards, controls, values

def switch(on):
    """A switch. The lamp is at the selected side."""
    def f(c, w, h):
        hide(c, notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 8), 'jade' if on else 'soot', edge=2.4, rim=1.2, glow=.3)
        x = 22 if on else -22
        if on:
            halo(c, x, 0, 26, 'lamp', .8)
        hide(c, disc(x, 0, 14), 'lamp' if on else 'ash', edge=2, rim=.8, glow=.6)
        text(c, '开' if on else '关', -18 if on else 18, 0, 16, 'glow' if on else 'ash', .5)
    return f


def thumb(c, w, h):
    """The thumb of a slider, as wide as a finger needs it."""
    r = w / 2 - 2
    hide(c, disc(0, 0, r), 'ink', rim=1.5); lit(c, disc(0, 0, r * .76), 'verm', .4, .6)
    fill(c, rosette(0, 0, r * .47, 8, .5), 'lamp')


def mark(more):
    """An arrow up or down, for better or worse values."""
    s = 1 if more else -1
    return lambda c, w, h: fill(c, poly([(-7, 6 * s), (7, 6 * s), (0, -6 * s)]), LIGHT['jade' if more else 'verm'])


# ---------------------------------------------------------------- screens of skills, generals, the guide and formations

def theatre(c, w, h, floor=26):
    """A small, wide stage, on which figures demonstrate skills."""
    f = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 12)
    stroke(c, f, 'lamp', 2.4); fill(c, f, 'ink')
    g = notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 9)
    c.save(); c.new_path(); g(c); c.clip(); c.translate(-w / 2, -h / 2)
    S.screen(c, w, h, (.5, .45), .62, 'glow', '#F2BE74', '#7A2A18')
    halo(c, w / 2, h * .46, h * .95, 'glow', 1, .4); fill(c, disc(w / 2, h * .46, h * .40), '#FFF8E2', .95)
    S.mountains(c, [(w * .06, 110, 70), (w * .2, 66, 56), (w * .8, 70, 56), (w * .94, 116, 70)], w, h - 40, '#8E4A3A',
        .6, 3, rough=2)
    S.fog(c, [(w / 2, h - 44, w * .6, 12)], 8, .9, '#FFE6B4')
    fill(c, rect(0, h - floor - 14, w, floor + 14), '#3A1C14')
    fill(c, moved(disc(0, 0, 1), w / 2, h - floor, 0, w * .30, 9), 'lamp', .55)
    n = round(w / 62)                       # a curtain above, gathered at both sides
    for i in range(n):
        a, b = w * i / n, w * (i + 1) / n
        q = spline([(a, -4, 1), (b, -4, 1), (b, 15, 1), ((a + b) / 2, 27), (a, 15, 1)])
        hide(c, q, 'verm_d', edge=1.4, rim=.9, glow=.4); fill(c, cloud((a + b) / 2, 15, 9, 1 if i % 2 else -1, .26),
            'lamp')
    for s, x in ((1, 0), (-1, w)):
        q = moved(spline([(0, 0, 1), (34, 0, 1), (26, 50), (14, 92), (18, h - floor - 12, 1), (0, h - floor - 12, 1)]),
            x, 0, 0, s, 1)
        hide(c, q, 'verm_d', edge=1.6, rim=1, glow=.4,
            cuts=lambda c, s=s, x=x: [stroke(c, moved(spline([(a, 0), (a * .8, 50), (a * .42, 92), (a * .5, h)], False),
            x, 0, 0, s, 1), 'ink', 1.1, .6) for a in (10, 20, 28)])
        hide(c, moved(notch(0, 88, 19, 9, 2), x, 0, 0, s, 1), 'gold', edge=1.2, rim=.8)
    c.restore()
    stroke(c, g, 'lamp', 1.1, .8)


def wall_scroll(c, w, h):
    """A hanging scroll: paper with silk above and below, and a roller at the bottom."""
    x, y = -w / 2 + 14, -h / 2 + 30
    ww, hh = w - 28, h - 50
    stroke(c, poly([(x + ww * .24, y), (0, y - 26), (x + ww * .76, y)], False), 'ink', 4)
    stroke(c, poly([(x + ww * .24, y), (0, y - 26), (x + ww * .76, y)], False), 'lamp', 1.8)
    shadow(c, rect(x, y, ww, hh), 14, .7, 6)
    stroke(c, rect(x, y, ww, hh), 'lamp', 2.4); fill(c, rect(x, y, ww, hh), 'indigo_d')
    for yy in (y + 9, y + hh - 23):
        n = int((ww - 24) / 13.8)
        stroke(c, meander(-n * 6.9, yy, n, 12), 'lamp', 1.3, .7)
    inner = rect(x + 9, y + 30, ww - 18, hh - 62)
    paper(c, inner); stroke(c, inner, 'ink', 2); stroke(c, rect(x + 14, y + 35, ww - 28, hh - 72), 'verm', 1.2)
    hide(c, notch(x - 5, y - 6, ww + 10, 12, 4), 'soot', edge=1.4, rim=1.1, glow=.5)
    hide(c, notch(x - 5, y + hh - 8, ww + 10, 17, 5), 'soot', edge=1.6, rim=1.2, glow=.5)
    for s in (1, -1):
        hide(c, notch(s * (w / 2 - 7) - 8, y + hh - 10, 16, 21, 4), 'gold', edge=1.6, rim=1.1, glow=.6)


def moon_gate(c, w, h):
    """A round gate in a garden wall, as a background for a figure."""
    r = w / 2 - 6
    stroke(c, disc(0, 0, r), 'lamp', 3); fill(c, disc(0, 0, r), 'ink')
    stroke(c, disc(0, 0, r - 6), 'lamp', 1.2, .8)
    for i in range(40):                                     # bricks on edge
        fill(c, moved(rect(-1, -r + 9, 2, 12), 0, 0, i * 9), 'dusk', .55)
    g = disc(0, 0, r - 24)
    stroke(c, g, 'lamp', 2.4)
    c.save(); c.new_path(); g(c); c.clip(); c.translate(-w / 2, -h / 2)
    S.screen(c, w, h, (.5, .4), .62, 'glow', '#F2C27C', '#8A3A20')
    halo(c, w / 2, h * .40, w * .44, 'glow', 1, .4); fill(c, disc(w / 2, h * .40, w * .25), '#FFF8E2', .95)
    S.mountains(c, [(w * .16, 130, 80), (w * .36, 80, 56), (w * .76, 96, 60), (w * .92, 140, 76)], w, h * .76,
        '#4E7A74',
        .6, 3, rough=2)
    S.fog(c, [(w / 2, h * .76, w * .5, 16)], 10, .9, '#FFE6B4')
    fill(c, spline([(-10, h * .83, 1), (w * .5, h * .80), (w + 10, h * .83, 1), (w + 10, h, 1), (-10, h, 1)]),
        '#3A1C14')
    fill(c, moved(disc(0, 0, 1), w / 2, h * .86, 0, w * .24, 12), 'lamp', .55)
    c.restore()


def shelf(c, w, h):
    """A shelf with a dark back, for items with coloured names."""
    x, y = 3 - w / 2, 3 - h / 2
    f = notch(x, y, w - 6, h - 6, 8)
    stroke(c, f, 'lamp', 2.2); wash(c, f, 'soot', 'ink')
    stroke(c, notch(x + 4, y + 4, w - 14, h - 14, 7), 'lamp', .9, .45)


def bookcase(cols, rows, cell_size=100):
    """A bookcase with compartments and a cupboard below."""
    def f(c, w, h):
        full, h = h, rows * cell_size + 30
        c.translate(0, (h - full) / 2)
        low = rect(10 - w / 2, h / 2 - 4, w - 20, full - h)
        shadow(c, low, 10, .5, 5); hide(c, low, 'umber', edge=2.4, rim=1.3, glow=.25, depth=.6)
        for s in (1, -1):
            q = rect(min(s * 8, s * (w / 2 - 22)), h / 2 + 10, w / 2 - 30, full - h - 28)
            wash(c, q, 'soot', 'ink'); stroke(c, q, 'lamp', 1.1, .7)
            stroke(c, lattice(min(s * 8, s * (w / 2 - 22)), h / 2 + 10, w / 2 - 30, full - h - 28, 6, 4), 'dusk', 1.4,
                .55)
            hide(c, disc(s * 18, h / 2 + (full - h) / 2 - 4, 7), 'gold', edge=1.4, rim=1, glow=.7)
        shadow(c, rect(-w / 2 + 6, -h / 2 + 6, w - 12, h - 12), 10, .5, 5)
        hide(c,
            spline([(8 - w / 2, 16 - h / 2, 1), (-w / 2, 2 - h / 2, 1), (w / 2, 2 - h / 2, 1), (w / 2 - 8, 16 - h / 2,
            1),
            (w / 2 - 8, h / 2 - 2, 1), (8 - w / 2, h / 2 - 2, 1)], k=0), 'umber', edge=2.4, rim=1.3, glow=.25, depth=.6)
        for r in range(rows):
            for q in range(cols):
                px, py = (q - (cols - 1) / 2) * cell_size, (r - (rows - 1) / 2) * cell_size + 5
                s = cell_size - 8
                wash(c, rect(px - s / 2, py - s / 2, s, s), 'ink', 'soot'); stroke(c, rect(px - s / 2, py - s / 2, s,
                    s), 'lamp', 1, .5)
    return f


def open_book(c, w, h, spine=.34):
    """An open book with an indigo cover and two pages with red frames."""
    x, y = -w / 2, -h / 2
    f = notch(x + 3, y + 3, w - 6, h - 6, 6)
    shadow(c, f, 18, .75, 7)
    hide(c, f, 'indigo_d', edge=3, rim=1.6, glow=.25)
    sx = x + w * spine
    for px, py, k in ((x + 4, y + 4, 0), (x + w - 4, y + 4, 90), (x + w - 4, y + h - 4, 180), (x + 4, y + h - 4, 270)):
        hide(c, moved(poly([(0, 0), (58, 0), (0, 58)]), px, py, k), 'gold', edge=1.6, rim=1, glow=.5)
    for a, b, s in ((x + 20, sx, 1), (sx, x + w - 20, -1)):
        for d in (6, 3, 0):                                 # pages below
            g = rect(a - (d if s > 0 else 0), y + 19 + d * .7, b - a + d, h - 38)
            fill(c, g, 'paper' if d else 'glow'); stroke(c, g, 'umber', 1, .6)
        paper(c, rect(a, y + 19, b - a, h - 38))
        q = cairo.LinearGradient(sx, 0, sx - s * 46, 0)     # the fold
        q.add_color_stop_rgba(0, *fade('#4A2410', .55)); q.add_color_stop_rgba(1, *fade('#4A2410', 0))
        c.set_source(q); c.rectangle(min(sx, sx - s * 46), y + 19, 46, h - 38); c.fill()
        stroke(c, rect(a + 18, y + 34, b - a - 36, h - 68), 'verm', 2.6, .9)
        stroke(c, rect(a + 23, y + 39, b - a - 46, h - 78), 'verm', 1, .8)
    stroke(c, poly([(sx, y + 12), (sx, y + h - 12)], False), 'ink', 2.4)


def slip(on=False):
    """The title of a book, written downwards. The selected one glows."""
    def f(c, w, h):
        q = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 7)
        if on:
            halo(c, 0, 0, h * .62, '#FFB648', .9, .2)
            hide(c, q, 'verm', edge=3, rim=1.6, glow=.5, cuts=lambda c: stroke(c, notch(9 - w / 2, 9 - h / 2, w - 18,
                h - 18, 6), 'lamp', 1.2, .9))
        else:
            stroke(c, q, 'dusk', 2); wash(c, q, 'soot', 'ink'); stroke(c, notch(8 - w / 2, 8 - h / 2, w - 16, h - 16,
                6), 'dusk', .9, .5)
    return f


def trigrams(c, w, h):
    """The ground on the screen of formations, with eight trigrams."""
    r = w / 2 - 6
    c.scale(1, h / w)
    stroke(c, disc(0, 0, r), 'lamp', 5); fill(c, disc(0, 0, r), '#4A241C')
    stroke(c, disc(0, 0, r - 9), 'lamp', 1.6, .7)
    stroke(c, disc(0, 0, r * .60), 'lamp', 2.4, .8); stroke(c, disc(0, 0, r * .30), 'lamp', 2.4, .9)
    signs = ((1, 1, 1), (0, 1, 1), (1, 0, 1), (0, 0, 1), (1, 1, 0), (0, 1, 0), (1, 0, 0), (0, 0, 0))
    for i, sign in enumerate(signs):
        for k, whole in enumerate(sign):
            b = r * (.68 + .075 * k)
            for s in ((0,) if whole else (-1, 1)):
                ww = r * (.30 if whole else .13)
                fill(c, moved(rect(s * r * .085 - ww / 2, -b - r * .04, ww, r * .045), 0, 0, i * 45 + 22.5), 'lamp',
                    .85)
    R = r * .28
    halo(c, 0, 0, R * 2.2, 'lamp', .8)
    fill(c, disc(0, 0, R), 'glow')
    c.new_path(); c.arc(0, 0, R, -PI / 2, PI / 2); c.arc(0, R / 2, R / 2, PI / 2, -PI / 2); c.arc_negative(0, -R / 2,
        R / 2, PI / 2, -PI / 2)
    use(c, 'ink'); c.fill()
    fill(c, disc(0, -R / 2, R * .16), 'ink'); fill(c, disc(0, R / 2, R * .16), 'glow')


def strategy(c):
    """The currency of formations. It uses the peach of stamina until it has a picture of its own."""
    G.wreath(c, '略', 'verm_d')


def page_light(on):
    """A page indicator for one of the eight formations, lit if its page is open."""
    return lambda c, w, h: (halo(c, 0, 0, w * .8, 'lamp', 1) if on else None,
        hide(c, disc(0, 0, w / 2 - 4), 'verm' if on else 'soot', edge=1.6, rim=1.1, glow=.9 if on else .2),
        fill(c, disc(0, 0, 3), 'glow' if on else 'umber'))


# ---------------------------------------------------------------- workshop

def smithy(c, w, h):
    """A forge with an anvil, on which the item lies."""
    f = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 12)
    stroke(c, f, 'lamp', 2.4); fill(c, f, 'ink')
    g = notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 9)
    c.save(); c.new_path(); g(c); c.clip()
    wash(c, rect(-w / 2, -h / 2, w, h), '#4A241A', '#1E100C')
    for r, yy in enumerate(range(int(-h / 2), int(h / 2), 22)):          # bricks
        stroke(c, poly([(-w / 2, yy), (w / 2, yy)], False), 'clay', 1, .16)
        for xx in range(int(-w / 2) - 20 * (r % 2), int(w / 2), 44):
            stroke(c, poly([(xx, yy), (xx, yy + 22)], False), 'clay', 1, .16)
    r, fy = h * .43, h * .06
    halo(c, 0, fy, r * 2.5, '#FF9A3A', .8, .2)
    arch = both(lambda c: (c.new_sub_path(), c.arc(0, fy, r, PI, 0), c.line_to(r, h / 2), c.line_to(-r, h / 2),
        c.close_path()))
    for i in range(17):                                                    # wedge-shaped stones
        a = 180 + i * 11.25
        q = moved(poly([(r + 2, -r * .09), (r + 22, -r * .11), (r + 22, r * .11), (r + 2, r * .09)]), 0, fy, a)
        hide(c, q, 'umber', edge=1.2, rim=.6, glow=.3)
    stroke(c, arch, 'lamp', 3); lit(c, arch, '#F08A2E', .3, .9, (.5, .52))
    c.save(); c.new_path(); arch(c); c.clip()
    for x, k, col in ((-r * .8, 1.5, '#E8622A'), (r * .8, 1.5, '#E8622A'), (-r * .5, 1.9, '#F2913A'), (r * .5, 1.9,
        '#F2913A'), (-r * .66, 1.1, 'lamp'),
            (r * .66, 1.1, 'lamp'), (0, 2.2, 'lamp')):
        fill(c,
            moved(spline([(0, 0, 1), (-26, -18), (-22, -52), (-8, -64, 1), (-8, -48), (2, -92, 1), (14, -54), (26,
            -40), (24, -14)]), x, h * .44, 0, k), col, .75)
    c.restore()
    for s, draw in ((-1, hammer), (1, G.sabre)):
        stroke(c, disc(s * w * .37, -h * .26, 3), 'dusk', 2)
        c.save(); c.translate(s * w * .37, -h * .08); c.scale(1.15, 1.15); draw(c); c.restore()
    fill(c, rect(-w / 2, h / 2 - 30, w, 30), '#1A0D0A'); stroke(c, poly([(-w / 2, h / 2 - 30), (w / 2, h / 2 - 30)],
        False), 'lamp', 1.2, .6)
    b = h / 2 - 16
    hide(c,
        spline([(-112, b - 66, 1), (-60, b - 70, 1), (78, b - 70, 1), (78, b - 50, 1), (40, b - 40), (30, b - 26),
        (52, b - 10, 1),
        (56, b, 1), (-56, b, 1), (-52, b - 10, 1), (-30, b - 26), (-40, b - 44), (-70, b - 50)]), 'soot', edge=2.6,
        rim=1.6, glow=.45,
        cuts=lambda c: stroke(c, poly([(-58, b - 62), (74, b - 62)], False), 'lamp', 1.4, .8))
    c.restore()
    stroke(c, g, 'lamp', 1.1, .8)


def sparks(c, w, h):
    """Sparks from the anvil."""
    rnd = random.Random(4)
    for i in range(34):
        a = rnd.uniform(-PI * .96, -PI * .04); q = rnd.uniform(.45, 1) * w / 2
        s = rnd.uniform(2, 5)
        f = moved(poly([(0, -s * 2.4), (s * .5, 0), (0, s * 2.4), (-s * .5, 0)]), math.cos(a) * q,
            math.sin(a) * q * .8, math.degrees(a) + 90)
        stroke(c, f, 'verm', 1.6, .8); fill(c, f, 'glow' if i % 3 else 'lamp')


def cauldron(c, w, h):
    """A bronze pot over a fire, in which items are taken apart."""
    k = w / 240
    c.scale(k, k)
    halo(c, 0, 40, 150, '#FF9A3A', .9, .25)
    for x, s, col in ((-40, .72, 'verm'), (40, .72, 'verm'), (-20, .86, 'gold'), (20, .86, 'gold'), (0, .95, 'lamp')):
        q = moved(spline([(0, 0, 1), (-16, -10), (-14, -32), (-4, -40, 1), (-4, -28), (3, -54, 1), (10, -30), (17,
            -22), (15, -6)]), x, 118, 0, s)
        stroke(c, q, 'ink', 2); fill(c, q, col)
    for s in (1, -1):
        hide(c, moved(spline([(52, 46, 1), (78, 40, 1), (76, 84), (88, 120, 1), (66, 120, 1), (60, 84)]), 0, 0, 0, s,
            1), 'jade_d', edge=2.4, rim=1.3, glow=.6)
        ear = lambda c, s=s: (moved(notch(56, -74, 34, 42, 6), 0, 0, 0, s, 1)(c))
        hide(c, ear, 'jade_d', edge=2.4, rim=1.3, glow=.6, cuts=lambda c, s=s: fill(c,
            moved(notch(65, -65, 16, 24, 4), 0, 0, 0, s, 1), 'ink'))
    hide(c, spline([(-100, -36, 1), (100, -36, 1), (98, 14), (70, 56), (0, 68), (-70, 56), (-98, 14)]), 'jade',
        edge=3, rim=1.6, glow=.5, depth=.6,
        cuts=lambda c: (stroke(c, meander(-92, -18, 12, 13), 'lamp', 1.8, .9), fill(c, cloud(0, 30, 34, w=.2), 'lamp'),
        fill(c, both(cloud(-58, 22, 16, w=.24), cloud(58, 22, 16, -1, w=.24)), 'lamp', .8)))
    hide(c, moved(disc(0, 0, 104), 0, -38, 0, 1, .17), 'jade_d', edge=2.6, rim=1.4, glow=.6)
    lit(c, moved(disc(0, 0, 88), 0, -38, 0, 1, .13), '#F08A2E', .2, 1)


def bowl(c, w, h):
    """A porcelain bowl with running water, in which equipment is washed."""
    k = w / 190
    c.scale(k, k)
    halo(c, 0, -20, 100, LIGHT['indigo'], .5)
    for r, a in ((88, .35), (70, .5)):
        stroke(c, moved(disc(0, 0, r), 0, 40, 0, 1, .24), 'indigo', 2, a)
    hide(c, spline([(-84, 38, 1), (84, 38, 1), (70, 74), (34, 92, 1), (-34, 92, 1), (-70, 74)]), 'glow', edge=2.6,
        rim=1.4, glow=.1, depth=.25,
        cuts=lambda c: (fill(c, both(cloud(0, 68, 24, w=.2), cloud(-50, 60, 13, w=.24), cloud(50, 60, 13, -1, w=.24)),
        'indigo'),
        stroke(c, spline([(-86, 46), (0, 50), (86, 46)], False), 'indigo', 2)))
    hide(c, moved(disc(0, 0, 85), 0, 38, 0, 1, .2), 'glow', edge=2, rim=1.2, glow=.1, depth=.2)
    lit(c, moved(disc(0, 0, 74), 0, 38, 0, 1, .16), 'indigo', .3, .7)
    for r in (56, 38):
        stroke(c, moved(disc(0, 0, r), 0, 38, 0, 1, .16), 'glow', 2.4, .7)
    for s in (1, -1):
        for x, y, q in ((70, -2, 1), (60, -44, .7), (82, -26, .6)):
            f = moved(spline([(0, -12, 1), (6, 1), (0, 7), (-6, 1)]), s * x, y, s * 14, q)
            stroke(c, f, 'ink', 2); fill(c, f, LIGHT['indigo'])


def jade_ring(c, w, h):
    """A jade ring behind the hero, on the screen of bonuses for jade stones."""
    r = w / 2 - 8
    halo(c, 0, 0, w / 2, LIGHT['jade'], .35)
    f = lambda c: (disc(0, 0, r)(c), c.new_sub_path(), c.arc_negative(0, 0, r * .70, TAU, 0), c.close_path())
    stroke(c, f, 'lamp', 4); lit(c, f, 'jade', .35, .5)
    c.save(); c.new_path(); f(c); c.clip()
    for i in range(16):
        fill(c, moved(cloud(0, 0, r * .085, 1 if i % 2 else -1, .26), math.cos(TAU * i / 16) * r * .85,
            math.sin(TAU * i / 16) * r * .85, i * 22.5 + 90), 'glow', .8)
    stroke(c, f, 'ink', 6)
    c.restore()
    for q in (.96, .74):
        stroke(c, disc(0, 0, r * q), 'glow', 1.4, .7)


def awning(c, w, h):
    """The striped roof of a stall with a scalloped edge."""
    n = int(w / 56)
    step = w / n
    for i in range(n):
        a, b = -w / 2 + i * step, -w / 2 + (i + 1) * step
        t = .93
        q = spline([(a * t, 8 - h / 2, 1), (b * t, 8 - h / 2, 1), (b, h / 2 - 26, 1), ((a + b) / 2, h / 2 - 5), (a,
            h / 2 - 26, 1)])
        hide(c, q, 'verm' if i % 2 else 'glow', edge=1.8, rim=1.1, glow=.3, depth=.35)
    hide(c, notch(-w * .47, 2 - h / 2, w * .94, 13, 4), 'umber', edge=1.8, rim=1.1, glow=.4)


def post(c, w, h):
    """The post of a signpost with a small roof."""
    fill(c, moved(disc(0, 0, 1), 0, h / 2 - 12, 0, 46, 9), 'ink', .5)
    hide(c, rect(-10, 24 - h / 2, 20, h - 36), 'umber', edge=2.2, rim=1.3, glow=.4,
        cuts=lambda c: [stroke(c, poly([(x, -h / 2), (x * 1.3, h / 2)], False), 'ink', 1, .6) for x in (-4, 3)])
    hide(c,
        spline([(-44, 40 - h / 2, 1), (-20, 26 - h / 2), (0, 4 - h / 2, 1), (20, 26 - h / 2), (44, 40 - h / 2, 1), (0,
        34 - h / 2)]), 'verm_d', edge=2.2, rim=1.3, glow=.5)


def board(on=False):
    """A board of a signpost, which points to the right."""
    def f(c, w, h):
        q = poly([(4 - w / 2, 8 - h / 2), (w / 2 - 40, 8 - h / 2), (w / 2 - 5, 0), (w / 2 - 40, h / 2 - 8),
            (4 - w / 2, h / 2 - 8), (16 - w / 2, 0)])
        g = poly([(18 - w / 2, 16 - h / 2), (w / 2 - 44, 16 - h / 2), (w / 2 - 17, 0), (w / 2 - 44, h / 2 - 16),
            (18 - w / 2, h / 2 - 16), (27 - w / 2, 0)])
        shadow(c, q, 8, .6, 4)
        hide(c, q, 'verm' if on else 'verm_d', edge=3, rim=1.6, glow=.4, depth=.5, cuts=lambda c: stroke(c, g, 'lamp',
            1.2, .85))
    return f


def jade_row(on=False):
    """A row of a list in green lacquer. The selected one is lit."""
    def f(c, w, h):
        q = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 10)
        stroke(c, q, 'lamp', 5 if on else 2, 1 if on else .5)
        wash(c, q, mix('jade_d', 'jade', .35 if on else 0), mix('jade_d', 'ink', .2 if on else .45))
        stroke(c, q, 'ink', 1.6); stroke(c, notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 8), 'lamp', .9, .6)
    return f


def moon(c, w, h):
    """The background for the picture of a sacred weapon: a full moon with clouds."""
    halo(c, 0, 0, 200, '#FFB648', .6, .2); fill(c, disc(0, 0, 140), '#FFFAEA', .95); stroke(c, disc(0, 0, 140), 'gold', 2,
        .7)
    S.clouds(c, [(-168, 70, 38, 1), (176, -4, 40, -1), (70, 118, 30, 1)], 'glow', .95, 'umber')


def picture_frame(paint):
    """A picture in a dark frame; `paint` gets the size of its inner area."""
    def f(c, w, h):
        q, g = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 12), notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 9)
        stroke(c, q, 'lamp', 2.4); fill(c, q, 'ink')
        c.save(); c.new_path(); g(c); c.clip(); c.translate(-w / 2, -h / 2); paint(c, w, h); c.restore()
        stroke(c, g, 'lamp', 1.1, .7)
    return f


def forge_fire(c, w, h):
    wash(c, rect(0, 0, w, h), '#3A1A14', '#8A3A1A')
    halo(c, w / 2, h, 420, '#FF9A3A', 1, .3)
    for i in range(13):
        x, k = 10 + i * 44, (2.0, 2.9, 2.3)[i % 3]
        fill(c, moved(spline([(0, 0, 1), (-20, -12), (-17, -36), (-6, -46, 1), (-6, -34), (2, -64, 1), (11, -38), (20,
            -28), (18, -10)]), x, h + 16, 0, k), ('#E8622A', '#F2A03E', 'lamp')[i % 3], .5)


def stone_hills(c, w, h):
    """The mountains where the player searches for weapon stones."""
    wash(c, rect(0, 0, w, h), '#E8B868', '#4A2218')
    S.mountains(c, [(60, 60, 90), (190, 84, 90), (330, 108, 100), (470, 136, 110)], w, h, '#6A2F22', .9, 3, depth=60,
        rough=2)


def paper_hills(c, w, h):
    """A landscape for the empty part of a page after a list."""
    c.translate(-w / 2, -h / 2)
    S.mountains(c, [(70, 70, 70), (190, 130, 90), (390, 122, 90), (540, 74, 70)], w, h - 46, '#7FB0A4', .75, 5, depth=44,
        rough=1)
    for x, k, flip in ((120, 44, 1), (330, 54, -1), (520, 42, 1)):
        S.pine(c, x, h - 6, k, 'umber', flip)


def tripod_light(c, w, h):
    """The light of the bronze pot, with a ray to each of the eight slots around it."""
    halo(c, 0, 0, 250, '#FFB648', .7, .2)
    for i in range(8):
        a = math.radians(i * 45 - 112.5)
        x, y = math.cos(a) * 290, math.sin(a) * 160
        fill(c, taper([(x * .82, y * .82), (x * .38, y * .38)], [7, 1]), 'gold', .7)


def hill_place(draw, on=True):
    """A place in the mountains. It is dark if the player doesn't search there."""
    def f(c, w, h):
        if on:
            halo(c, 0, 0, 56, '#FFB648', 1, .3); stroke(c, disc(0, 0, 47), 'verm', 5)
        r = 44 if on else 34
        Q.ring_pane(c, 2 * r, 2 * r)
        c.save(); c.scale(r * 1.4 / 64, r * 1.4 / 64); draw(c); c.restore()
        if not on:
            fill(c, disc(0, 0, r - 2), 'ink', .58)
    return f


def medal_of(draw):
    """A button beside a dialog that leads to another screen."""
    def f(c, w, h):
        Q.ring_pane(c, w, h); c.scale(w * .66 / 64, w * .66 / 64); draw(c)
    return f


HILL_PLACES = (T.paths(K.wave(), 'indigo'), lambda c: G.rock(c, 'ink'), lambda c: G.rock(c, 'clay'), G.scale_piece,
    G.star_stone)


ROWS = [
    ('common_stage', 192, 348, stage_window), ('common_leaf', 152, 160, leaf, (70, 44, 70, 44)),
    ('common_tip', 80, 80, tip_frame(), (26, 26, 26, 26)), ('common_tip_on', 80, 80, tip_frame(True), (26, 26, 26, 26)),
    ('jinrufuben_roller', 44, 200, roller, (20, 70, 20, 70)), ('mainUI_shade', 330, 330, corner_shade),
    ('flag_scroll', 160, 120, scroll, (60, 50, 60, 50)), ('barracks_duty', 60, 60, duty, (24, 24, 24, 24)),
    ('result_victory', 528, 100, band('胜利')), ('result_defeat', 528, 100, band('战败', 'ash_d')),
    ('result_burst', 400, 400, sunburst),
    ('common_rays', 112, 112, rays),
    ('common_switch', 92, 44, switch(False)), ('common_switch_on', 92, 44, switch(True)),
    ('common_knob', 38, 38, thumb),
    ('common_better', 18, 16, mark(True)), ('common_worse', 18, 16, mark(False)),
    ('xtianfu_stage', 468, 240, theatre), ('mingjiang_scroll', 340, 540, wall_scroll, (60, 80, 60, 80)),
    ('mingjiang_gate', 420, 420, moon_gate), ('mingjiang_hills', 620, 190, paper_hills), ('mingjiang_case', 348, 492, bookcase(3, 3, 110)),
    ('common_shelf', 140, 130, shelf, (20, 20, 20, 20)), ('gonglue_book', 836, 560, open_book),
    ('gonglue_slip', 62, 300, slip(), (16, 16, 16, 16)), ('gonglue_slip_on', 62, 300, slip(True), (16, 16, 16, 16)),
    ('duanzao_silk', 544, 170, silk), ('duanzao_smithy', 536, 270, smithy), ('duanzao_sparks', 300, 300, sparks), ('duanzao_ding', 240, 240, cauldron),
    ('duihuan_awning', 896, 104, awning), ('output_post', 60, 540, post), ('output_board', 336, 108, board()),
    ('output_board_on', 336, 108, board(True)),
    ('duanzao_bowl', 190, 200, bowl), ('gongming_ring', 460, 460, jade_ring), ('common_strategy', 40, 40, lambda c, w,
    h: (c.scale(w / 64, w / 64), strategy(c))),
    ('gongming_band', 400, 84, band('', 'jade')), ('gongming_row', 140, 100, jade_row(), (20, 20, 20, 20)),
    ('gongming_row_on', 140, 100, jade_row(True), (20, 20, 20, 20)),
    ('duanzao_glow', 560, 500, tripod_light), ('bingqi_moon', 440, 400, moon), ('bingqi_fire', 540, 290, picture_frame(forge_fire)),
    ('bingqi_hills', 540, 166, picture_frame(stone_hills)), ('bingqi_shop', 76, 76, medal_of(G.soul)),
    ('bingqi_stones', 76, 76, medal_of(G.star_stone)),
    *[('bingqi_place%d%s' % (i + 1, '' if on else '_off'), 120, 120, hill_place(draw, on)) for i,
        draw in enumerate(HILL_PLACES) for on in (True, False)],
    ('xpozheng_floor', 820, 280, trigrams), ('xpozheng_page', 26, 26, page_light(False)), ('xpozheng_page_on', 26, 26,
    page_light(True)),
]

# Sheets with the first parts of the names of their frames. All other frames are in ui/screens.
SHEETS = dict(workshop=('duanzao', 'duihuan', 'output', 'gongming', 'bingqi'), growth=('xtianfu', 'mingjiang', 'gonglue', 'xpozheng'))


def sheet_of(row):
    return next((sheet for sheet, begins in SHEETS.items() if row[0].startswith(begins)), 'screens')


if __name__ == '__main__':
    for sheet in sys.argv[1:] or ('screens', *SHEETS):
        write('res/ui/' + sheet, [row for row in ROWS if sheet_of(row) == sheet])
