#!/usr/bin/python3
"""Writes ui/demon with the seals, censers, niches and blades of the demon screens, ui/demoncall with the large censers,
and their background. Each frame is drawn around its middle by a function f(c, w, h)."""
import sys
from fx import *
import goods as G
import portraits
import scenes
from backdrops import HIGH, LEFT, W, dark_edge, painted
from pieces import write

CALLED = {3: (42002003, 'plum', False, ((24, 200),)), 4: (42002004, 'gold', True, ((-46, 262), (-10, 262)))}


def night(c):
    k = scenes.view('pagoda', 740, W, front=False)
    c.save(); c.translate(-LEFT, 0); c.scale(.5, .5); c.set_source_surface(k.s); c.paint(); c.restore()
    fill(c, rect(-LEFT, 0, W, HIGH), '#0E0C26', .44); dark_edge(c, .6, '#0A0818', (.5, .5))


# ---------------------------------------------------------------- the ring of seals

def talisman(s, k=1.0):
    """Yellow paper with a red spell."""
    def f(c, *_):
        c.save(); c.scale(k, k); c.translate(0, -33)
        q = poly([(-15, 0), (15, 0), (15, 66), (8, 62), (0, 68), (-8, 62), (-15, 66)])
        layer(c, lambda g: fill(g, q, 'lamp'), blur=6, alpha=.8)
        stroke(c, q, 'lamp', 2); fill(c, q, '#F6D36A'); stroke(c, q, 'ink', 1.4)
        stroke(c, rect(-11, 5, 22, 52), 'verm', 1.3); text(c, s, 0, 20, 20, 'verm', .5)
        fill(c, taper([(0, 34), (-6, 42), (6, 48), (0, 58)], [2, 2.6, 2.6, .6]), 'verm'); c.restore()
    return f


def post(c, w, h):
    """One of the four posts around the ring."""
    hide(c, rect(-4, 46 - 84, 8, 84), 'umber', edge=1.6, rim=1.1, glow=.5)
    c.translate(0, -12); talisman('敕', .8)(c)


def ring(c, w, h):
    """The ring of seals in the middle of the screen. The chains behind it are fixed to the posts."""
    y, rx = 110, 196
    oval = lambda q: moved(disc(0, 0, 1), 0, y, 0, rx * q, rx * q * .24)
    halo(c, 0, y - 90, 200, '#FF9A4A', .7, .2)
    layer(c, lambda g: fill(g, oval(1.04), '#FFB648'), blur=14, alpha=.8)
    stroke(c, oval(1), 'lamp', 7); fill(c, oval(1), '#3A1210'); stroke(c, oval(1), 'ink', 2.4)
    stroke(c, oval(.84), 'verm', 4); stroke(c, oval(.6), 'lamp', 1.8, .8)
    for i, s in enumerate('乾兑离震巽坎艮坤'):
        a = TAU * i / 8 + .2
        text(c, s, math.cos(a) * rx * .92, y + math.sin(a) * rx * .22, 15, 'lamp', .5)
    for s in (-1, 1):
        p = spline([(s * rx * .96, y - 6), (s * rx * .7, y - 120), (s * 40, y - 176)], False)
        stroke(c, p, 'ink', 9); stroke(c, p, 'dusk', 4)


def sheet(c, w, h):
    """The frame and shade over a demon's picture. The lower part is dark, because the demon's life is shown there."""
    edge, hole = notch(-w / 2, -h / 2, w, h, 8), notch(5 - w / 2, 5 - h / 2, w - 10, h - 58, 6)
    c.new_path(); edge(c); hole(c); c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); use(c, 'ink'); c.fill()
    c.set_fill_rule(cairo.FILL_RULE_WINDING)
    wash(c, rect(5 - w / 2, h / 2 - 124, w - 10, 72), fade('ink', 0), fade('ink', .92))


def rim(c, w, h):
    """The frame of a card in white; the screen tints it in the demon's colour."""
    stroke(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 8), '#FFFFFF', 2.6)


def chosen(c, w, h):
    f = notch(16 - w / 2, 16 - h / 2, w - 32, h - 32, 8)
    layer(c, lambda g: stroke(g, f, 'lamp', 12), blur=8, alpha=.95); stroke(c, f, 'verm', 9); stroke(c, f, 'lamp', 5)


def empty_sheet(c, w, h):
    f = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 8)
    stroke(c, f, 'dusk', 2, .8); wash(c, f, '#3A2440', 'ink')
    stroke(c, notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 7), 'lamp', 1, .4)


# ---------------------------------------------------------------- summoning a demon

def censer(c, dye, strength=1.0, seed=1):
    """A bronze censer whose smoke has the shape of the demon."""
    for i in range(7):
        rnd = random.Random(seed * 10 + i)
        d = (i - 3) * 9
        p = [(d * .5, -40), (d + rnd.uniform(-26, 26), -84), (d + rnd.uniform(-34, 34), -134),
            (d * 1.6 + rnd.uniform(-40, 40), -190)]
        fill(c, taper(p, [3, 12, 15, .6]), bright(dye), .34 * strength)
        stroke(c, spline(p, False), 'glow', 1.4, .5 * strength)
    hide(c, spline([(-50, -34, 1), (50, -34, 1), (44, 4), (26, 22), (-26, 22), (-44, 4)]), 'gold', edge=2.6, rim=1.8,
        glow=.5, cuts=lambda c: (fill(c, cloud(0, -4, 24, w=.22), 'ink'),
        stroke(c, poly([(-50, -24), (50, -24)], False), 'ink', 1.6)))
    for s in (-1, 1):
        ear = spline([(s * 48, -30), (s * 66, -40), (s * 64, -56), (s * 50, -50)], False)
        stroke(c, ear, 'lamp', 7); stroke(c, ear, 'gold_d', 4.4)
        hide(c, spline([(s * 18, 18, 1), (s * 32, 14, 1), (s * 36, 40), (s * 26, 44, 1)]), 'gold', edge=2, rim=1.3,
            glow=.4)
    hide(c, rect(-54, -42, 108, 10), 'gold', edge=2, rim=1.3, glow=.6)


def small_censer(c, *_):
    c.translate(0, 70); c.scale(.72, .72); censer(c, 'plum')


def appearing(q):
    """The shadow and the eyes of a demon that can be summoned."""
    id, dye, left, eyes = CALLED[q]

    def f(c, w, h):
        c.translate(0, -h / 2 - 56)
        pane = QUALITY[q][1]
        for dx, y, r in ((0, 250, 132), (-74, 300, 76), (80, 290, 82), (-58, 176, 78), (66, 170, 84), (0, 150, 74),
            (0, 350, 60)):
            layer(c, lambda g: fill(g, disc(dx, y, r), pane), blur=16, alpha=.46)
        for dx, y, s, flip in ((-120, 250, 40, 1), (124, 214, 44, -1), (-92, 150, 32, -1), (96, 330, 30, 1)):
            fill(c, puff(dx, y, s, flip), QUALITY[q][2], .5)
            fill(c, curl(dx, y - s * .1, s * .26, w=.26), mix(pane, 'ink', .5), .8)
        who, stance = portraits.PEOPLE[id]

        def shadow_of(g):
            g.push_group(); who.draw(g, 0, 404, stance, 1.34, left); m = g.pop_group()
            use(g, mix(pane, 'ink', .74)); g.mask(m)
        layer(c, shadow_of, alpha=.94)
        for ex, ey in eyes:
            halo(c, ex, ey, 26, '#FFD070', 1); fill(c, moved(disc(0, 0, 1), ex, ey, 0, 6.5, 4.4), '#FFF6DC')
        c.translate(0, 476); c.scale(1.36, 1.36); censer(c, dye, .8, q)
    return f


# ---------------------------------------------------------------- contribution and rankings

def placard(on):
    """A board on cords: a tab of the screen."""
    def f(c, w, h):
        q = notch(12 - w / 2, 12 - h / 2, w - 24, h - 24, 8)
        line = notch(18 - w / 2, 18 - h / 2, w - 36, h - 36, 6)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=9, alpha=.8)
            stroke(c, q, 'lamp', 4.4); paper(c, q, 'glow', 'lamp', 'gold'); stroke(c, q, 'ink', 2); stroke(c, line, 'verm', 1.6)
        else:
            stroke(c, q, 'lamp', 2, .8); wash(c, q, 'soot', 'ink'); stroke(c, line, 'dusk', 1, .5)
    return f


def wall(c, w, h):
    """The wall behind the rewards for contribution."""
    f = rect(-w / 2, -h / 2, w, h)
    stroke(c, f, 'lamp', 3); wash(c, f, '#5A4A66', '#2E2440')
    c.save(); c.new_path(); f(c); c.clip()
    for j in range(9):
        for i in range(11):
            stroke(c, rect(i * 92 - (j % 2) * 46 - w / 2, j * 50 - h / 2, 92, 50), '#1A1426', 2, .45)
    c.restore(); stroke(c, f, 'ink', 3)


def niche(state):
    """A niche for a reward. `state`: 0 closed, 1 dark, 2 with a burning lamp, if the reward can be claimed."""
    def f(c, *_):
        w, h = 138, 150
        q = spline([(-w / 2, h / 2, 1), (-w / 2, -h * .16, 1), (-w * .34, -h * .40), (0, -h / 2), (w * .34, -h * .40),
            (w / 2, -h * .16, 1), (w / 2, h / 2, 1)])
        if state == 2:
            layer(c, lambda g: fill(g, q, '#FFC65A'), blur=16, alpha=1)
        stroke(c, q, 'lamp' if state == 2 else 'dusk', 4.6 if state == 2 else 2.2, 1 if state else .4)
        if state == 2:
            paper(c, q, '#FFF8E2', '#F6B858', '#8A3A1A')
        else:
            wash(c, q, '#4A3A50' if state else '#4A3628', '#1A1426' if state else '#2A1C16')
        if not state:
            c.save(); c.new_path(); q(c); c.clip()
            for s in (-1, 1):
                stroke(c, notch(s * w / 4 - w / 4 + 7, 26 - h / 2, w / 2 - 14, h - 36, 5), 'dusk', 1.4, .45)
                fill(c, moved(rosette(0, 0, 15, 8, .5), s * w / 4, 14), 'dusk', .35)
            stroke(c, poly([(0, -h / 2), (0, h / 2)], False), 'ink', 3); c.restore()
        stroke(c, q, 'ink', 2.4)
    return f


def blade(on):
    """A row of the ranking in the shape of a sword. The hilt is a separate piece."""
    def f(c, w, h):
        q = poly([(4 - w / 2, 8 - h / 2), (w / 2 - 64, 8 - h / 2), (w / 2 - 4, 0), (w / 2 - 64, h / 2 - 8),
            (4 - w / 2, h / 2 - 8)])
        if on:
            layer(c, lambda g: stroke(g, q, 'lamp', 6), blur=5, alpha=.8)
        stroke(c, q, 'lamp', 4 if on else 2.4); wash(c, q, *(('#8A2A1E', '#4A120E') if on else ('#3E3450', '#1A1426')))
        stroke(c, q, 'ink', 1.6)
        stroke(c, poly([(10 - w / 2, 14 - h / 2), (w / 2 - 66, 14 - h / 2), (w / 2 - 18, 0)], False), '#C8C8E0', 1.6, .55)
    return f


def hilt(dye):
    def f(c, *_):
        c.translate(-36, 0)
        hide(c, spline([(60, -36, 1), (80, -29), (74, 0), (80, 29), (60, 36, 1), (66, 0)]), 'gold', edge=2, rim=1.3,
            glow=.6)
        hide(c, notch(2, -13, 62, 26, 5), dye, edge=2, rim=1.2, glow=.5)
        hide(c, disc(0, 0, 11), 'gold', edge=2, rim=1.3, glow=.7)
    return f


def shelf(c, w, h):
    """A table for offerings in front of a wall."""
    x, y, t = 36 - w / 2, -h / 2 + 2, h - 30
    f = rect(x, y, w - 72, t)
    wash(c, f, '#3E3450', '#1A1426'); stroke(c, f, 'dusk', 1.6, .6)
    a, b, low = -w / 2 + 4, w / 2 - 4, y + t
    hide(c, spline([(a + 10, low, 1), (b - 10, low, 1), (b, low - 10, 1), (b - 6, low + 14, 1), (a + 6, low + 14, 1),
        (a, low - 10, 1)]), 'verm', edge=2.2, rim=1.4, glow=.5)


def candles(c, *_):
    for x in (-35, 35):
        halo(c, x, -6, 46, '#FFB648', 1)
        hide(c, rect(x - 8, 4, 16, 40), 'verm', edge=1.8, rim=1.2, glow=.6)
        fill(c, spline([(x - 7, 2), (x, -22, 1), (x + 7, 2), (x, 6)]), 'glow')


def banner(c, *_):
    """A talisman as long as a man, on which the result of a fight is written."""
    w, h = 148, 356
    f = poly([(-w / 2, -h / 2), (w / 2, -h / 2), (w / 2, h / 2), (w / 4, h / 2 - 14), (0, h / 2 + 4), (-w / 4, h / 2 - 14),
        (-w / 2, h / 2)])
    layer(c, lambda g: fill(g, f, '#FFC65A'), blur=14, alpha=.8)
    stroke(c, f, 'lamp', 3.4); paper(c, f, '#FFF0B0', '#F6D36A', '#C98A2A'); stroke(c, f, 'ink', 2.4)
    stroke(c, rect(10 - w / 2, 12 - h / 2, w - 20, h - 40), 'verm', 2.6)
    fill(c, taper([(-46, 44), (0, 40), (46, 44)], [.6, 3.4, .6]), 'verm')


ROWS = [
    ('demon_ring', 440, 380, ring), ('demon_post', 60, 120, post), ('demon_card', 44, 84, talisman('帖')),
    ('demon_sheet', 214, 252, sheet), ('demon_rim', 214, 252, rim), ('demon_sheet_on', 246, 284, chosen),
    ('demon_sheet_empty', 214, 252, empty_sheet), ('demon_censer', 170, 230, small_censer),
    ('demon_merit', 46, 46, lambda c, *_: (c.scale(.9, .9), G.wreath(c, '勋', 'verm'))),
    ('demon_tab', 146, 84, placard(False)), ('demon_tab_on', 146, 84, placard(True)),
    *[('demon_niche%d' % i, 190, 200, niche(i)) for i in range(3)],
    ('demon_blade', 200, 66, blade(False), (30, 20, 80, 20)), ('demon_blade_on', 200, 66, blade(True), (30, 20, 80, 20), 8),
    *[('demon_hilt%d' % (i + 1), 110, 80, hilt(dye)) for i, dye in enumerate(('gold', 'ash', 'clay', 'soot'))],
    ('demon_shelf', 200, 128, shelf, (70, 30, 70, 40)), ('demon_candles', 170, 110, candles),
    ('demon_banner', 196, 410, banner),
]
LARGE = [('demon_wall', 912, 436, wall), *[('demon_call%d' % q, 360, 520, appearing(q)) for q in CALLED]]

if __name__ == '__main__':
    what = sys.argv[1:] or ['night', 'rows', 'large']
    if 'night' in what:
        painted(night, 'res/images/background/stupas.jpg', 1.2)
    if 'rows' in what:
        write('res/ui/demon', ROWS, 256)
    if 'large' in what:
        write('res/ui/demoncall', LARGE, 256)
