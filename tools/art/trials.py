#!/usr/bin/python3
"""Writes the sprite sheets ui/shilianfuben with the names of the trials, ui/trials with their four gates, ui/trialrooms
with images for their screens and for the training ground, and ui/peepbox for the list of game modes. Each image is
drawn by a function f(c, w, h)."""
from fx import *
import scenery as S
from pieces import label, write

GATE, TALL, LINTEL = 204, 318, 42
DYES = dict(tianlu='verm', qiling='jade', bixie='indigo', wushen='plum')


def studs(c, x, y, w, h, nx, ny, r=4.4, on=True):
    for i in range(nx):
        for j in range(ny):
            px, py = x + w * (i + .5) / nx, y + h * (j + .5) / ny
            fill(c, disc(px, py + 1.4, r + 1.4), 'ink', .6); fill(c, disc(px, py, r), 'gold' if on else 'ash_d')
            fill(c, disc(px - r * .25, py - r * .3, r * .4), 'glow', .9 if on else .3)


def lion(c, x, y, s, on=True):
    """A lion's head that holds the ring of a door in its mouth."""
    dye = 'gold' if on else 'ash_d'
    c.save(); c.translate(x, y); c.scale(s / 50, s / 50)
    turns = [PI * (.92 + 1.16 * i / 10) for i in range(11)]
    mane = both(*[disc(math.cos(a) * 38, math.sin(a) * 34, 14) for a in turns], disc(0, 0, 38))
    c.set_fill_rule(cairo.FILL_RULE_WINDING)
    stroke(c, mane, 'lamp', 5); stroke(c, mane, 'ink', 3); fill(c, mane, mix(dye, 'ink', .25))
    for a in turns:
        fill(c, curl(math.cos(a) * 38, math.sin(a) * 34, 8, w=.3), 'lamp' if on else 'ash', .9)
    hide(c, spline([(-30, -12), (-20, -30), (0, -26), (20, -30), (30, -12), (26, 12), (12, 28, 1), (-12, 28, 1), (-26,
        12)]), dye, edge=2.2, rim=0, glow=.7)
    for side in (1, -1):
        fill(c, moved(taper([(4, -14), (14, -22), (28, -20)], [3, 8, 2]), 0, 0, 0, side, 1), 'ink')
        stroke(c, disc(side * 14, -8, 6.6), 'ink', 2); fill(c, disc(side * 14, -8, 6), 'glow' if on else 'ash')
        fill(c, disc(side * 13, -7, 2.8), 'ink')
        fill(c, moved(poly([(5, 16), (12, 16), (8, 28)]), 0, 0, 0, side, 1), 'glow')
    hide(c, spline([(-9, 2), (0, -5), (9, 2), (5, 10), (-5, 10)]), 'verm' if on else 'ash_d', edge=1.6, rim=0)
    c.restore()


def gate(dye, is_open):
    """The gate of a trial. If open, it is a frame for the picture behind it."""
    def f(c, w, h):
        half, y = GATE / 2, h / 2 - 10
        inside = (18 - half, y - TALL + LINTEL, GATE - 36, TALL - LINTEL)
        if is_open:
            c.save(); c.new_path(); c.rectangle(-w, -h, 2 * w, 2 * h); c.rectangle(*inside)
            c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); c.clip()
            layer(c, lambda g: fill(g, rect(-half, y - TALL, GATE, TALL), '#FFC860'), blur=16, alpha=.6)
            stroke(c, rect(-half, y - TALL, GATE, TALL), 'lamp', 4); fill(c, rect(-half, y - TALL, GATE, TALL), 'ink')
            c.restore()
            c.save(); c.new_path(); rect(*inside)(c); c.clip()
            for side in (1, -1):
                edge = side * inside[2] / 2
                leaf = poly([(edge, inside[1]), (edge - side * 24, inside[1] + 16), (edge - side * 24, y - 14), (edge, y)])
                stroke(c, leaf, 'lamp', 2.6); fill(c, leaf, dye); wash(c, leaf, fade('ink', .1), fade('ink', .5))
                stroke(c, leaf, 'ink', 2)
                for j in range(8):
                    fill(c, disc(edge - side * 12, inside[1] + 34 + j * (inside[3] - 60) / 7, 3), 'gold')
            c.restore()
        else:
            stroke(c, rect(-half, y - TALL, GATE, TALL), 'lamp', 2, .5); fill(c, rect(-half, y - TALL, GATE, TALL), 'ink')
            for x in (inside[0], 0):
                leaf = rect(x, inside[1], inside[2] / 2, inside[3])
                wash(c, leaf, mix(dye, 'ink', .55), mix(dye, 'ink', .78)); stroke(c, leaf, 'ink', 3)
                studs(c, x + 5, inside[1] + 8, inside[2] / 2 - 10, inside[3] - 16, 4, 9, 3.4, False)
            fill(c, rect(*inside), '#140A10', .30)
            lion(c, -32, y - 130, 23, False); lion(c, 32, y - 130, 23, False)
        for side in (1, -1):
            hide(c, rect(side * (half - 9) - 10, y - TALL + 10, 20, TALL - 10), dye if is_open else 'soot', edge=2.4,
                rim=1.5, glow=.5)
        hide(c, rect(-half - 8, y - TALL + 4, GATE + 16, LINTEL - 6), 'umber' if is_open else 'soot', edge=2.6, rim=1.6,
            glow=.4)
        hide(c, rect(-half - 8, y - 8, GATE + 16, 14), 'ash' if is_open else 'ash_d', edge=2.2, rim=1.3, glow=.3)
        S.roof(c, 0, y - TALL + 4, GATE - 20, 44, '#3E4A46' if is_open else '#2A2A30', 'lamp', .9 if is_open else .4, True,
            24, .8)
    return f


def plaque(dye):
    def f(c, w, h):
        hide(c, notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 8), dye, edge=2.6, rim=1.8, glow=.5,
            cuts=lambda c: stroke(c, notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 6), 'lamp', 1.1, .8))
    return f


# ---------------------------------------------------------------- inside the gate

RING = 112


def ring(on):
    """The ring in the lion's mouth. The picture of the trial's monster is visible through it."""
    def f(c, w, h):
        y, dye = 24, 'gold' if on else 'ash_d'
        if on:
            c.save(); c.new_path(); c.rectangle(-w, -h, 2 * w, 2 * h); c.arc_negative(0, y, RING - 3, TAU, 0)
            c.clip(); halo(c, 0, y, RING + 28, '#FFC860', .7, .8); c.restore()
        stroke(c, disc(0, y, RING + 7), 'lamp', 24); stroke(c, disc(0, y, RING + 7), 'ink', 20.5)
        stroke(c, disc(0, y, RING + 7), dye, 14.5); stroke(c, disc(0, y, RING + 10), bright(dye, .5), 4, .7)
        for i in range(28):
            a = TAU * i / 28
            fill(c, disc(math.cos(a) * (RING + 7), y + math.sin(a) * (RING + 7), 2.5), 'ink', .8)
        stroke(c, disc(0, y, RING - 3), 'ink', 4); stroke(c, disc(0, y, RING - 5), 'lamp', 1.4)
        lion(c, 0, y - RING - 10, 52, on)
    return f


def padlock(c, w, h):
    """A long brass lock with its key."""
    x, y = -116, 24
    for wide, colour in ((26, 'ink'), (21, 'gold_d'), (9, 'gold')):
        stroke(c, spline([(x - 150, y - 14, 1), (x - 150, y - 78), (x - 110, y - 96), (x + 70, y - 96), (x + 112, y - 78),
            (x + 112, y - 14, 1)], False), colour, wide)
    hide(c, notch(x - 180, y - 44, 322, 96, 12), 'gold', edge=3.4, rim=2.2, glow=.7, cuts=lambda c: (
        [fill(c, cloud(x + d, y + 6, 30, 1 if d < 0 else -1, .2), 'ink', .8) for d in (-110, 72)],
        stroke(c, notch(x - 168, y - 32, 298, 72, 9), 'ink', 1.8, .7)))
    text(c, '试', x - 20, y + 4, 46, 'ink', .5)
    for px in (x - 184, x + 126):
        hide(c, notch(px, y - 54, 26, 116, 6), 'gold_d', edge=2.8, rim=1.6, glow=.7)
    hide(c, notch(x + 150, y - 7, 190, 18, 4), 'verm', edge=2.6, rim=1.8, glow=.6)
    hide(c, disc(x + 368, y + 2, 38), 'verm', edge=2.8, rim=1.8, glow=.6)
    stroke(c, disc(x + 368, y + 2, 17), 'lamp', 4); fill(c, disc(x + 368, y + 2, 15), 'ink', .8)


def leaf(c, w, h):
    """A page of a folded booklet. Mirrored, it is the next page."""
    page = poly([(-w / 2, 3 - h / 2), (w / 2, 17 - h / 2), (w / 2, h / 2 - 3), (-w / 2, h / 2 - 17)])
    stroke(c, page, 'lamp', 3); paper(c, page, 'glow', 'paper', 'clay'); stroke(c, page, 'ink', 2)
    shade = cairo.LinearGradient(-w / 2, 0, w / 2, 0)
    shade.add_color_stop_rgba(0, *fade('#5A2E10', 0)); shade.add_color_stop_rgba(1, *fade('#5A2E10', .26))
    c.new_path(); page(c); c.set_source(shade); c.fill()


def frame_of(dye):
    """The frame around a picture in the booklet."""
    def f(c, w, h):
        stroke(c, notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 8), 'ink', 6)
        stroke(c, notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 8), dye, 3)
    return f


# ---------------------------------------------------------------- the training ground

def post(state):
    """A practice post with wooden arms and a target. `state`: 2 selected, 1 open, 0 locked."""
    def f(c, w, h):
        h -= 20
        wood = 'clay' if state else 'soot'
        fill(c, moved(disc(0, 0, 1), 0, h / 2 - 6, 0, 74, 13), 'ink', .45)
        if state == 2:
            layer(c, lambda g: fill(g, rect(-86, -h * .34, 172, h * .62), '#FFC860'), blur=18, alpha=1)
        for y, long, turn in ((-h * .30, 216, -7), (-h * .02, 226, 5), (h * .22, 204, -4)):
            hide(c, moved(notch(-long / 2, -11, long, 22, 8), 0, y, turn), wood, edge=2.6, rim=1.6, glow=.5)
            for side in (1, -1):
                hide(c, moved(notch(side * (long / 2 - 18) - 6, -14, 12, 28, 3), 0, y, turn), 'verm' if state else 'umber',
                    edge=1.8, rim=1, glow=.5)
        hide(c, notch(-25, -h / 2 + 16, 50, h - 24, 12), wood, edge=3, rim=1.8, glow=.5)
        hide(c, disc(0, -h / 2 + 26, 27), wood, edge=2.8, rim=1.8, glow=.6)
        for side in (1, -1):
            fill(c, moved(taper([(5, -5), (16, -9)], [5, 2]), 0, -h / 2 + 26, 0, side, 1), 'ink')
        fill(c, taper([(-8, -h / 2 + 38), (8, -h / 2 + 38)], [3, 3]), 'ink')
        hide(c, rect(-28, -h / 2 + 4, 56, 9), 'verm' if state else 'umber', edge=1.8, rim=1.1)
        board = notch(-84, -h * .24, 168, h * .46, 12)
        stroke(c, board, 'verm' if state == 2 else 'lamp', 11 if state == 2 else 3, 1 if state else .5)
        if state == 2:
            stroke(c, board, 'lamp', 5.4)
        fill(c, board, 'ink')
        inner = notch(-77, -h * .24 + 7, 154, h * .46 - 14, 9)
        c.save(); c.new_path(); inner(c); c.clip()
        if state:
            paper(c, rect(-90, -h * .26, 180, h * .5), '#FFF8E2', '#F4C880', '#B85A2A')
            for r in (70, 48, 26):
                stroke(c, disc(0, -h * .01, r), 'verm', 5, .30)
        else:
            wash(c, rect(-90, -h * .26, 180, h * .5), '#3A2A24', '#1E1410')
        c.restore()
    return f


# ---------------------------------------------------------------- the list of game modes

def peep_box(c, w, h):
    """A box for viewing pictures, with an open curtain."""
    x, y, w, h = 10 - w / 2, 10 - h / 2, w - 20, h - 20
    wx, wy, ww, wh = x + 30, y + 24, w - 60, h - 48
    c.save(); c.new_path(); c.rectangle(2 * x, 2 * y, -4 * x, -4 * y); notch(wx, wy, ww, wh, 18)(c)
    c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); c.clip()
    hide(c, notch(x, y, w, h, 16), 'verm_d', edge=4, rim=2.4, glow=.6)
    c.restore()
    for px in (x + 16, x + w - 16):
        for py in (y + 16, y + h - 16):
            hide(c, disc(px, py, 12), 'gold', edge=2, rim=1.3, glow=.7); fill(c, moved(rosette(0, 0, 8, 6, .6), px, py), 'ink')
    c.save(); c.new_path(); notch(wx, wy, ww, wh, 18)(c); c.clip()
    for side in (1, -1):
        edge = wx if side > 0 else wx + ww
        at = lambda fold, dx: edge + side * fold + dx
        for i in range(5):
            hide(c, spline([(at(i * 12, -10), wy - 5, 1), (at(i * 12 + 15, -10), wy - 5, 1), (at(i * 8 + 13, -6), wy + wh * .4),
                (at(i * 5 + 7, -4), wy + wh * .72), (at(i * 8 + 13, -6), wy + wh + 5, 1), (at(i * 7, -8), wy + wh + 5, 1),
                (at(i * 8, -4), wy + wh * .72)]), 'verm', edge=1.6, rim=.9, glow=.5)
    for i in range(9):
        px = wx + ww * i / 8
        hide(c, spline([(px - ww / 16 - 2, wy - 6, 1), (px + ww / 16 + 2, wy - 6, 1), (px + ww / 16, wy + 15), (px, wy + 31),
            (px - ww / 16, wy + 15)]), 'verm', edge=1.8, rim=1, glow=.5,
            cuts=lambda c, px=px: fill(c, cloud(px, wy + 11, 10, 1, .24), 'lamp', .8))
    c.restore()
    glass = notch(wx, wy, ww, wh, 18)
    stroke(c, glass, 'gold', 12); stroke(c, glass, 'ink', 6); stroke(c, glass, 'lamp', 2)


def words(s, size, space=0):
    return lambda c, w, h: text(c, s, 0, 0, size, 'glow', .5, outline='ink', ow=2, space=space)


WORDS = [
    *[('shilianfuben_%sguan' % name, 100, 40, words(s, 25, 4))
        for name, s in (('tianlu', '天禄关'), ('qiling', '麒麟关'), ('bixie', '辟邪关'), ('wushen', '武神关'))],
    *[('shilianfuben_VIP%d' % i, 58 if i < 10 else 66, 28, label('VIP%d' % i, 15, 'gold')) for i in range(1, 11)],
    ('shilianfuben_jiacheng5', 82, 26, words('加成50%', 17)), ('shilianfuben_ewaijiacheng', 82, 26, words('额外加成', 17)),
]
GATES = [
    *[('trials_%s_%s' % (name, 'open' if on else 'shut'), 250, 400, gate(dye, on)) for name, dye in DYES.items()
        for on in (True, False)],
    *[('trials_%s_plaque' % name, 152, 48, plaque(dye)) for name, dye in DYES.items()],
    ('trials_plaque', 152, 48, plaque('ink')),
]
ROOMS = [
    ('trials_ring', 284, 340, ring(True)), ('trials_ring_off', 284, 340, ring(False)),
    ('trials_pane', 220, 220, lambda c, w, h: fill(c, disc(0, 0, RING - 3), 'glow')),  # the area inside the ring
    ('trials_lock', 600, 240, padlock), ('trials_leaf', 234, 494, leaf),
    *[('trials_%s_frame' % name, 196, 158, frame_of(dye)) for name, dye in DYES.items()],
    *[('trials_post%s' % name, 240, 372, post(state)) for state, name in ((0, '_off'), (1, ''), (2, '_on'))],
]

if __name__ == '__main__':
    write('res/ui/shilianfuben', WORDS, 256)
    write('res/ui/trials', GATES, 256)
    write('res/ui/trialrooms', ROOMS, 256)
    write('res/ui/peepbox', [('peepbox', 560, 350, peep_box)], 256)
