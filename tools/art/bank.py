#!/usr/bin/python3
"""Writes ui/bank: large scales, the money on their pans, and the floor. Each frame is drawn around its middle by a
function f(c, w, h)."""
import random
from fx import *
import icons as I
from pieces import write

PAN = 152               # distance from the end of the beam down to a pan


def light(c, w, h):
    """The light of the lamp behind the scales."""
    halo(c, 0, 0, w / 2, '#FFC65A', .75, .2); fill(c, disc(0, 0, w / 4), '#FFFAEA', .92)


def stand(c, w, h):
    c.translate(0, -h / 2 + 34)
    hide(c, spline([(-110, 250, 1), (-92, 226), (-30, 214), (-12, 190, 1), (12, 190, 1), (30, 214), (92, 226),
        (110, 250, 1)]), 'verm', edge=2.8, rim=1.8, glow=.5, cuts=lambda c: fill(c, cloud(0, 232, 24, w=.24), 'lamp'))
    hide(c, notch(-9, -20, 18, 216, 4), 'gold', edge=2.4, rim=1.6, glow=.6,
        cuts=lambda c: [fill(c, rect(-10, y, 20, 7), 'verm') for y in (20, 96, 160)])


def beam(c, w, h):
    """The beam of the scales. It turns around the middle of its frame."""
    hide(c, spline([(-226, -4, 1), (-110, -13), (0, -20), (110, -13), (226, -4, 1), (226, 7, 1), (110, 6), (0, 12), (-110, 6),
        (-226, 7, 1)]), 'gold', edge=2.6, rim=1.6, glow=.7,
        cuts=lambda c: [fill(c, rect(i * 30 - 1, -40, 2, 60), 'ink') for i in range(-7, 8)])


def knob(c, w, h):
    hide(c, disc(0, 0, 24), 'verm', edge=2.6, rim=1.6, glow=.7); fill(c, rosette(0, 0, 16, 8, .5), 'lamp')


def cords(c, w, h):
    """The cords of a pan. They start at the middle of the frame's upper edge."""
    for dx in (-84, 0, 84):
        for wide, colour in ((3.4, 'lamp'), (1.8, 'soot')):
            stroke(c, poly([(0, 4 - h / 2), (dx, 4 - h / 2 + PAN)], False), colour, wide)


def pan(c, w, h):
    hide(c, spline([(-96, -18, 1), (96, -18, 1), (62, 10), (0, 18), (-62, 10)]), 'gold', edge=2.4, rim=1.6, glow=.6,
        cuts=lambda c: stroke(c, spline([(-80, -8), (0, 4), (80, -8)], False), 'ink', 1.8))


def heap(draw, n, s, seed):
    """`n` coins or ingots in a heap, on the lower edge of the frame."""
    def f(c, w, h):
        rnd, left, row, k = random.Random(seed), n, 0, int((n * 2) ** .5)
        while left > 0 and k > 0:
            for i in range(min(k, left)):
                c.save()
                c.translate((i - (min(k, left) - 1) / 2) * s * .62 + rnd.uniform(-3, 3), h / 2 - 2 - s * .36 - row * s * .4)
                c.scale(s / 64, s / 64); draw(c); c.restore()
            left -= k; k -= 1; row += 1
    return f


def floor(c, w, h):
    """Floorboards with a golden edge; the middle can be stretched."""
    wash(c, rect(-w / 2, 2 - h / 2, w, h), '#5A3826', '#1E1310')
    stroke(c, poly([(-w / 2, 2 - h / 2), (w / 2, 2 - h / 2)], False), 'lamp', 2.4)


def border(c, w, h):
    """An ornament on the floorboards, which can be repeated side by side."""
    stroke(c, meander(-w / 2, -6, 42, 12), 'lamp', 1.2, .5)


ROWS = [
    ('bank_light', 430, 430, light),
    ('bank_stand', 240, 310, stand), ('bank_beam', 470, 50, beam), ('bank_knob', 60, 60, knob),
    ('bank_cords', 190, 164, cords), ('bank_pan', 210, 48, pan),
    ('bank_ingots', 130, 74, heap(I.ingot, 2, 76, 2)), ('bank_coins', 220, 150, heap(I.coin, 13, 60, 4)),
    ('bank_floor', 64, 200, floor, (8, 40, 8, 40)), ('bank_border', 580, 16, border),
]

if __name__ == '__main__':
    write('res/ui/bank', ROWS, 256)
