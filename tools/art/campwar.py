#!/usr/bin/python3
"""Writes ui/campwar and its two backgrounds: the commander's tent with its curtains, mountains with mines, and their
yields. Each frame is drawn around its middle by a function f(c, w, h)."""
import random
import backdrops as B
from fx import *
import icons as I
import props as R
import scenery as S
from board import thing
from pieces import write

VEINS = {1: ('jade', '#6CC8A0'), 2: ('indigo', '#7FC4F5'), 3: ('plum', '#D79BF0')}


def drape(dye):
    """The left curtain, drawn from the upper left corner of its frame."""
    def f(c, w, h):
        c.translate(-w / 2, -h / 2)
        hide(c, spline([(-10, -10, 1), (196, -10, 1), (172, 110), (118, 250), (74, 348, 1), (92, 420), (100, 560), (104, 680, 1),
            (-10, 680, 1)]), dye, edge=3.4, rim=2.2, glow=.35, cuts=lambda c: ([stroke(c, spline([(a, -10), (a * .86, 120),
                (a * .5, 260), (a * .36, 348), (a * .46, 470), (a * .5, 680)], False), 'ink', 4, .35) for a in (46, 92, 140, 180)],
                stroke(c, spline([(184, -10), (160, 112), (106, 252), (62, 348)], False), 'gold', 6)))
        hide(c, notch(-2, 336, 90, 24, 5), 'gold', edge=2.4, rim=1.5, glow=.6)
    return f


def swag(dye):
    """One fold of the cloth along the upper edge, which can be repeated side by side."""
    return lambda c, w, h: hide(c, spline([(-57, -h / 2 - 6, 1), (57, -h / 2 - 6, 1), (44, 20 - h / 2), (0, 32 - h / 2),
        (-44, 20 - h / 2)]), dye, edge=2, rim=1.3, glow=.4)


def mountain(c, w, h, seed=2, light='#FFD98A'):
    """A mountain with a mine. It stands on the middle of the frame's lower edge."""
    x, y, w, h = 0, h / 2 - 4, w - 12, h - 14
    slope = [(x - w * .40, y - h * .34), (x - w * .26, y - h * .52), (x - w * .14, y - h * .86), (x, y - h),
        (x + w * .12, y - h * .80), (x + w * .24, y - h * .60), (x + w * .38, y - h * .30)]
    f = spline([(x - w / 2, y, 1), *slope, (x + w / 2, y, 1)])
    stroke(c, f, 'lamp', 3.4); wash(c, f, '#9A7454', '#4E3426')
    c.save(); c.new_path(); f(c); c.clip()
    for d in range(1, 9):
        stroke(c, moved(spline(slope, False), 0, d * h * .12), 'lamp', 1.2, .30)
    c.restore(); stroke(c, f, 'ink', 2.6)
    a, b = w * .13, h * .30
    m = spline([(x - a, y + 1, 1), (x - a, y - b * .6, 1), (x - a * .6, y - b * .94), (x, y - b * 1.04), (x + a * .6, y - b * .94),
        (x + a, y - b * .6, 1), (x + a, y + 1, 1)])
    c.save(); c.new_path(); f(c); c.clip(); halo(c, x, y - b * .4, a * 3.2, light, .9); c.restore()
    stroke(c, m, 'lamp', 4); wash(c, m, light, '#B4562A'); stroke(c, m, 'ink', 2.4)
    for s in (-1, 1):
        hide(c, rect(x + s * (a + 5) - 6, y - b * .74, 12, b * .74 + 2), 'umber', edge=1.8, rim=1.2, glow=.4)
    hide(c, rect(x - a - 18, y - b * .84, 2 * a + 36, 13), 'umber', edge=1.8, rim=1.2, glow=.4)


def vein(of):
    """A vein of ore that runs from the top of a mountain to its foot."""
    dye, shine = VEINS[of]
    def f(c, w, h):
        v = [(-10, 16 - h / 2), (20, -h * .14), (-18, h * .12), (6, h / 2 - 16)]
        layer(c, lambda g: fill(g, taper(v, [6, 26, 20, 10]), shine), blur=12, alpha=.9)
        hide(c, taper(v, [4, 18, 15, 7]), dye, edge=1.8, rim=1.3, glow=.9)
    return f


def cart(load, extra=None):
    def f(c, w, h):
        c.translate(0, h / 2 - 8); ground_shadow(c, 0, 2, 60)
        rnd = random.Random(3)
        for j, m in enumerate((6, 5, 3, 1)):
            for i in range(m):
                thing(c, extra if extra and (i + j) % 3 == 0 else load, (i - (m - 1) / 2) * 22 + rnd.uniform(-2, 2), -58 - j * 15, 32)
        hide(c, poly([(-74, -58), (74, -58), (58, -14), (-58, -14)]), 'umber', edge=2.4, rim=1.6, glow=.5,
            cuts=lambda c: [stroke(c, poly([(d, -60), (d * .8, -12)], False), 'ink', 1.8) for d in range(-60, 61, 24)])
        hide(c, notch(-80, -64, 160, 12, 3), 'gold', edge=2, rim=1.2, glow=.5)
        for s in (-1, 1):
            hide(c, disc(s * 36, -10, 17), 'soot', edge=2.4, rim=1.4, glow=.4, cuts=lambda c, s=s: [
                stroke(c, moved(poly([(-16, 0), (16, 0)], False), s * 36, -10, a), 'lamp', 1.8) for a in (0, 60, 120)])
            hide(c, disc(s * 36, -10, 4.6), 'gold', edge=1.3, rim=.8)
    return f


def order(on):
    """An arrow of command: the item that players spend on searches and attacks."""
    def f(c, w, h):
        y = h / 2 - 3
        g = poly([(-6, y), (-6, y - 32), (-10, y - 32), (0, y - 46), (10, y - 32), (6, y - 32), (6, y)])
        if on:
            layer(c, lambda g_: fill(g_, g, 'lamp'), blur=5, alpha=.9)
        hide(c, g, 'verm' if on else '#4A3A30', edge=1.8, rim=1.3 if on else .7, glow=.7 if on else .1)
    return f


def quiver(c, w, h):
    hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 5), 'umber', edge=2, rim=1.3, glow=.5,
        cuts=lambda c: stroke(c, meander(12 - w / 2, 4, 9, 11), 'lamp', 1.2, .8))


def tower(c, w, h):
    c.translate(0, h / 2 - 6); R.watchtower(300, '哨')(c, S.HOURS['dusk'])


def slip(won):
    """The paper behind a row in the list of attacks, with the arrow that pins it."""
    def f(c, w, h):
        left = 104 - w / 2
        g = spline([(left, -40, 1), (w / 2 - 6, -43, 1), (w / 2 - 4, 36, 1), (40, 41), (left - 4, 37, 1)], k=.4)
        layer(c, lambda q: fill(q, moved(g, 2, 5), 'ink'), blur=4, alpha=.5)
        stroke(c, g, 'lamp', 2.4); wash(c, g, 'glow' if won else '#F2DDB0', 'paper' if won else '#D9B880'); stroke(c, g, 'ink', 2)
        c.translate(left + 14, -22); c.rotate(math.radians(-6 if won else 6))
        hide(c, rect(-96, -4, 96, 8), 'clay', edge=1.8, rim=1.3, glow=.5)
        for s in (-1, 1):
            hide(c, poly([(-90, s * 3), (-100, s * 13), (-66, s * 13), (-58, s * 3)]), 'jade' if won else 'verm', edge=1.8, rim=1.2,
                glow=.6)
    return f


ROWS = [
    ('campwar_drape_red', 200, 670, drape('verm_d')), ('campwar_drape_blue', 200, 670, drape('indigo_d')),
    ('campwar_swag_red', 118, 40, swag('verm_d')), ('campwar_swag_blue', 118, 40, swag('indigo_d')),
    ('campwar_mountain', 440, 330, mountain), *[('campwar_vein_%d' % i, 90, 200, vein(i)) for i in VEINS],
    ('campwar_cart', 190, 150, cart(I.coin)), ('campwar_cart_gold', 190, 150, cart(I.coin, I.ingot)),
    ('campwar_order_on', 32, 56, order(1)), ('campwar_order_off', 32, 56, order(0)), ('campwar_quiver', 160, 30, quiver),
    ('campwar_dot_on', 22, 22, lambda c, w, h: hide(c, disc(0, 0, 7.4), 'verm', edge=1.6, rim=1.1, glow=.8)),
    ('campwar_dot_off', 22, 22, lambda c, w, h: hide(c, disc(0, 0, 5.6), 'umber', edge=1.6, rim=1.1, glow=.8)),
    ('campwar_tower', 210, 390, tower), ('campwar_won', 740, 100, slip(1)), ('campwar_lost', 740, 100, slip(0)),
]


def palisade(c):
    """The background of the list of attacks: a palisade."""
    x, y, w, h, n = 12, 20, 776, 556, 20
    for i in range(n):
        px, top = x + i * w / n, y + 10 + (i * 37 % 23)
        f = poly([(px, y + h), (px, top + 26), (px + w / n / 2, top), (px + w / n - 1, top + 26), (px + w / n - 1, y + h)])
        stroke(c, f, 'lamp', 2.4); wash(c, f, '#8A5E3C' if i % 3 else '#7A5234', '#3E2818'); stroke(c, f, 'ink', 2.2)
    for yy in (y + 56, y + h - 40):
        hide(c, rect(x - 8, yy, w + 16, 16), 'umber', edge=2.2, rim=1.4, glow=.4)


def bamboo(c):
    """The background of the rules: bamboo slips."""
    x, y, w, h, n = 24, 14, 800, 470, 20
    for i in range(n):
        px, d = x + i * w / n, 5 * math.sin(i * 1.1)
        f = notch(px + 1.4, y + d, w / n - 2.8, h, 4)
        stroke(c, f, 'lamp', 1.8); wash(c, f, '#EBCB86' if i % 2 else '#E2BE76', '#B98A44'); stroke(c, f, 'ink', 1.8)
    for yy in (y + 54, y + h - 54):
        for dy in (-5, 5):
            stroke(c, poly([(x - 20, yy + dy), (x + w + 20, yy + dy)], False), 'ink', 6.4)
            stroke(c, poly([(x - 20, yy + dy), (x + w + 20, yy + dy)], False), 'verm', 4)
        for i in range(n + 1):
            hide(c, disc(x + i * w / n, yy, 4.4), 'verm', edge=1.2, rim=.8)


def front(c):
    """The pass at dusk, seen from the tent."""
    B.layers(c, 'pass', dict(sky=-100, far=-200, mid=-300, near=-380))
    fill(c, rect(0, 0, B.W, B.HIGH), '#2A1206', .10)


def by_night(c):
    """A hostile gate at night."""
    B.layers(c, 'gate', dict(sky=-100, far=-200, mid=-300, near=-380))
    fill(c, rect(0, 0, B.W, B.HIGH), '#101838', .42)


if __name__ == '__main__':
    write('res/ui/campwar', ROWS, 256)
    B.painted(palisade, 'res/images/background/palisade.png', 1.4, 800, 0, h=600)
    B.painted(bamboo, 'res/images/background/bamboo.png', 1.4, 848, 0, h=500)
    B.painted(front, 'res/images/background/campwar.jpg', 1.4)
    B.painted(by_night, 'res/images/background/campwar_night.jpg', 1.4)
