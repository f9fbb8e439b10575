#!/usr/bin/python3
"""Writes the sprite sheet ui/recharge: a money chest, and banknotes for the offers of the store. Each image is drawn by
a function f(c, w, h)."""
from fx import *
import pieces as Q

BRASS = 66


def strongbox(c, w, h):
    """An open money chest seen from above: wood, brass corners, dark cloth inside. It can be stretched."""
    x, y, w, h = 5 - w / 2, 5 - h / 2, w - 10, h - 10
    hide(c, notch(x, y, w, h, 10), 'umber', edge=3, rim=1.8, glow=.3, depth=.6)
    fill(c, rect(x + 18, y + 18, w - 36, h - 36), '#38140F'); stroke(c, rect(x + 18, y + 18, w - 36, h - 36), 'ink', 2)
    stroke(c, rect(x + 23, y + 23, w - 46, h - 46), 'lamp', 1, .6)
    corner = poly([(-3, -3), (BRASS, -3), (52, 12), (12, 12), (12, 52), (-3, BRASS)])
    for px, py, turn in ((x, y, 0), (x + w, y, 90), (x + w, y + h, 180), (x, y + h, 270)):
        hide(c, moved(both(corner), px, py, turn), 'gold', edge=1.8, rim=1.2, glow=.6)
        fill(c, disc(px - math.copysign(10, px), py - math.copysign(10, py), 4), 'ink')


def banknote(dye):
    """An old banknote with a printed frame."""
    def f(c, w, h):
        x, y, w, h = 5 - w / 2, 4 - h / 2, w - 10, h - 10
        q = rect(x, y, w, h)
        shadow(c, q, 5, .6, 3); stroke(c, q, 'lamp', 2.2); paper(c, q, 'glow', 'paper', 'clay')
        stroke(c, rect(x + 7, y + 7, w - 14, h - 14), dye, 3, .9); stroke(c, rect(x + 12, y + 12, w - 24, h - 24), dye, 1, .8)
        for px in (x + 7, x + w - 7):
            for py in (y + 7, y + h - 7):
                fill(c, rosette(px, py, 9, 8, .5), dye)
    return f


def sheet_of_paper(c, w, h):
    q = rect(4 - w / 2, 4 - h / 2, w - 8, h - 8)
    stroke(c, q, 'lamp', 2.4); paper(c, q, 'glow', 'paper', 'clay'); stroke(c, q, 'ink', 2)


def bullet(c, w, h):
    fill(c, rosette(0, 0, w / 2 - 1, 6, .6), 'verm')


if __name__ == '__main__':
    Q.write('res/ui/recharge', [
        ('recharge_note_card', 400, 140, banknote('verm')), ('recharge_note_gold', 400, 140, banknote('indigo')),
        ('recharge_page', 736, 394, sheet_of_paper), ('recharge_bullet', 16, 16, bullet),
        ('recharge_box', 180, 180, strongbox, (78, 78, 78, 78))], 256)
