#!/usr/bin/python3
"""Writes the sprite sheet ui/runner with images for the running game: gates, a rope, a milestone, the wind, and a woman
who helps a fallen rider. Each image is drawn by a function f(c, w, h)."""
from fx import *
import beasts as B
import goods as G
import icons as I
import moves
import portraits
import scenery as S
from pieces import write
from screenpieces import moon_gate
from sheet import save_picture

GALLOP = [p for _, p in moves.steed()['run']['keys']]


def gate(on):
    """A gate over a road, which shows a course."""
    def f(c, w, h):
        half, top, low = 126, 54 - h / 2, h / 2 - 30
        hole = (-half, top, 2 * half, low - top)
        c.save(); c.new_path(); c.rectangle(-w, -h, 2 * w, 2 * h); c.rectangle(*hole)
        c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); c.clip()
        if on:
            layer(c, lambda g: fill(g, rect(-half - 12, top - 10, 2 * half + 24, low - top + 20), '#FFB648'), blur=14, alpha=.9)
        stroke(c, rect(*hole), 'verm' if on else 'dusk', 10 if on else 3); stroke(c, rect(*hole), 'lamp', 4 if on else 1)
        c.restore(); stroke(c, rect(*hole), 'ink', 2.4)
        for side in (-1, 1):
            x = side * (half + 11)
            hide(c, rect(x - 11, top - 12, 22, low - top + 30), 'verm' if on else 'umber', edge=2.4, rim=1.6, glow=.5)
            hide(c, notch(x - 17, low + 10, 34, 18, 4), 'soot', edge=2, rim=1.2, glow=.3)
        S.roof(c, 0, top - 8, 2 * half + 24, 40, '#4A3A34', 'lamp', .9, True, 14, .66)
    return f


def rope(c, w, h):
    """The rope in front of the waiting hero."""
    for side in (-1, 1):
        x = side * 179
        hide(c, rect(x - 7, -34, 14, 80), 'verm', edge=2.2, rim=1.4, glow=.5)
        hide(c, disc(x, -36, 10), 'gold', edge=2, rim=1.2, glow=.7)
    cord = spline([(-179, -12), (0, 22), (179, -12)], False)
    stroke(c, cord, 'lamp', 10); stroke(c, cord, 'verm', 6.4)


def wind(c, w, h):
    fill(c, taper([(-w / 2 + 2, 0), (0, 0), (w / 2 - 2, 0)], [.3, 2.6, .3], smooth=False), '#FFF6DC', .9)


def wick(lit):
    def f(c, w, h):
        if lit:
            halo(c, 0, -16, 44, '#FFB648', 1)
            fill(c, spline([(-11, -2), (-8, -20), (0, -46, 1), (9, -20), (11, -2), (0, 6)]), 'verm')
            fill(c, spline([(-6, -2), (0, -24, 1), (6, -2), (0, 4)]), 'glow')
        c.translate(0, 24); c.scale(1.2, 1.2)
        hide(c, spline([(-28, -6, 1), (28, -6, 1), (18, 12), (-18, 12)]), 'gold' if lit else 'umber', edge=2, rim=1.3, glow=.4)
    return f


def milestone(c, w, h):
    """A milestone for the distance and the score, which the layout writes."""
    wide, tall = 400, 286
    y = -h / 2 + 6
    ground_shadow(c, 0, y + tall, wide * .46)
    outline = lambda m, top: spline([(-wide / 2 + m, y + tall - m, 1), (-wide / 2 + m, y + top + 60, 1),
        (-wide * .36 + m * .25, y + top + 16), (0, y + top), (wide * .36 - m * .25, y + top + 16), (wide / 2 - m, y + top + 60, 1),
        (wide / 2 - m, y + tall - m, 1)])
    stroke(c, outline(0, 0), 'lamp', 4); wash(c, outline(0, 0), '#A89880', '#6A5A4A'); stroke(c, outline(0, 0), 'ink', 3)
    stroke(c, outline(16, 18), 'ink', 2, .6); fill(c, cloud(0, y + 50, 30, 1, .2), 'ink', .6)
    for side in (-1, 1):
        for i in range(4):
            fill(c, moved(taper([(0, 0), (side * 4, -22), (side * 14, -40)], [5, 4, .4]), side * (wide / 2 + 4 - i * 16),
                y + tall + 4, side * i * 8), '#4A5A30')


def beast(draw, moment):
    return lambda c, w, h: draw().draw(c, 0, h / 2 - 16, GALLOP[moment], .34)


def finish_line(c, w, h):
    for i in range(20):
        for j in range(2):
            fill(c, rect(j * 13 - 13, i * h / 20 - h / 2, 13, h / 20), ('ink', 'glow')[(i + j) % 2])


def horseshoe(c, w, h):
    bow = taper([(15 * math.cos(a), 15 * math.sin(a)) for a in (2.2 + i * 5.0 / 14 for i in range(15))], [6, 8.4, 6],
        smooth=False)
    hide(c, bow, 'white', edge=1.8, rim=1.2, glow=.4)


def small(draw, box=64):
    def f(c, w, h):
        c.scale(w / box, h / box); draw(c)
    return f


def helper():
    """A woman who holds out her hand."""
    k = Canvas(470, 470, 2); c = k.c
    c.translate(235, 235); moon_gate(c, 470, 470)
    c.save(); c.new_path(); disc(0, 0, 204)(c); c.clip()
    who, stance = portraits.PEOPLE[44000001]
    who.draw(c, 10, 330, stance, 2.6, False)
    c.restore(); stroke(c, disc(0, 0, 205), 'lamp', 2.4)
    return k


ROWS = [
    ('runner_gate', 340, 330, gate(False)), ('runner_gate_on', 340, 330, gate(True)), ('runner_rope', 384, 100, rope),
    ('runner_line', 160, 8, wind), ('runner_wick', 96, 120, wick(True)), ('runner_bowl', 96, 120, wick(False)),
    ('runner_stone', 460, 320, milestone), ('runner_horse', 70, 70, small(I.horse)),
    ('runner_token', 52, 52, small(lambda c: G.token(c, 'indigo', '疾'))),
    ('runner_points', 46, 46, small(lambda c: G.wreath(c, '疾', 'indigo'))),
    *[('runner_mount%d' % (i + 1), 76, 76, beast(draw, i % 4)) for i, draw in
        enumerate((B.snow_lion, B.qilin, B.dapple, B.ember, B.stag))],
    *[('runner_num_%d' % n, 130, 176, lambda c, w, h, n=n: digits(c, str(n), 0, 0, 160, 'glow', 'verm')) for n in range(10)],
    ('runner_finish', 30, 470, finish_line), ('runner_shoe', 40, 40, horseshoe),
]

if __name__ == '__main__':
    write('res/ui/runner', ROWS, 256)
    save_picture(helper(), 'res/images/headandhalf/half_round_girl.png')
