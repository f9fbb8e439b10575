#!/usr/bin/python3
"""Writes the sprite sheet ui/worldboss: the wanted posters of the bosses, and the lamp for defeated heroes. Each image
is drawn by a function f(c, w, h)."""
from fx import *
import scenery as S
from kit import paper
from pieces import write

WIDE, HIGH = 292, 504  # size of a poster
WINDOW = (26, 70, 240, 284)  # the window for the boss's face: x and y from the upper left corner, width, height


def torn(w, h):
    """A poster with torn edges."""
    return poly([(-w / 2, -h / 2 + 4), (-w / 2 + 70, -h / 2), (w / 2 - 40, -h / 2 + 3), (w / 2, -h / 2 - 2), (w / 2 - 3, -60),
        (w / 2 + 1, 90), (w / 2 - 4, h / 2 - 22), (w / 2 - 26, h / 2), (30, h / 2 - 4), (-90, h / 2 + 2), (-w / 2 + 2, h / 2 - 3),
        (-w / 2 - 2, 40)])


def wanted(lit):
    """A wanted poster on a nail. Its window is only lit if the boss can be fought now."""
    def f(c, *_):
        q = torn(WIDE, HIGH)
        shadow(c, q, 12, .6, 6); stroke(c, q, 'lamp', 2.4)
        paper(c, q, *(('glow', 'paper') if lit else ('#C9A878', '#A67A4C')), 'clay'); stroke(c, q, 'ink', 2)
        stroke(c, rect(14 - WIDE / 2, 16 - HIGH / 2, WIDE - 28, HIGH - 34), 'verm', 2.4, .9)
        x, y, w, h = WINDOW
        x, y = x - WIDE / 2, y - HIGH / 2
        stroke(c, rect(x, y, w, h), 'ink', 5)
        c.save(); c.new_path(); rect(x, y, w, h)(c); c.clip(); c.translate(x, y)
        S.screen(c, w, h, (.5, .5), .7, *(('#FFF0CC', '#E0904A', '#5A1A14') if lit else ('#A87A50', '#6E4A31', '#2A1612')))
        c.restore(); hide(c, disc(0, 8 - HIGH / 2, 8), 'gold', edge=1.8, rim=1.2, glow=.6)
    return f


def chosen(c, *_):
    """The light around the selected poster, drawn below it."""
    q = torn(WIDE, HIGH)
    layer(c, lambda g: fill(g, q, 'lamp'), blur=9, alpha=.95); stroke(c, q, 'verm', 10); stroke(c, q, 'glow', 6)


def ember(c, *_):
    """The smoking wick of the lamp for defeated heroes."""
    c.translate(0, 46)
    for d, a in ((0, .6), (14, .35)):
        stroke(c, spline([(d, -34), (22 + d, -62), (d - 10, -92), (16 + d, -124)], False), 'umber', 5, a)
    halo(c, 0, -24, 62, '#FFA63C', .9); fill(c, spline([(-8, -16), (0, -40, 1), (8, -16), (0, -8)]), 'verm')
    c.scale(2.5, 2.5)
    hide(c, spline([(-28, -4, 1), (28, -4, 1), (18, 12), (-18, 12)]), 'gold', glow=.3)
    hide(c, poly([(-6, 12), (6, 12), (14, 24), (-14, 24)]), 'umber')


ROWS = [
    ('boss_wanted', 320, 552, wanted(True)), ('boss_wanted_off', 320, 552, wanted(False)),
    ('boss_wanted_on', 356, 572, chosen), ('boss_ember', 190, 230, ember),
]

if __name__ == '__main__':
    write('res/ui/worldboss', ROWS, 256)
