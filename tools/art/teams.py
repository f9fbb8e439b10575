#!/usr/bin/python3
"""Writes the sprite sheets ui/teams, with the rack of lanterns for open rooms and the arrows for invitations, and
ui/teamwaits, with images for matchmaking and for sweeps (barriers that the server plays automatically). Each image is
drawn by a function f(c, w, h)."""
import sys
from fx import *
from duels import within
from pieces import write


def room_lantern(on=True):
    """A room, as a wide lantern with a flame for each member."""
    def f(c, w, h):
        for dx in (-w * .32, w * .32):
            stroke(c, poly([(dx, -h / 2 - 14), (dx, -h / 2 + 8)], False), 'ink', 4)
            stroke(c, poly([(dx, -h / 2 - 14), (dx, -h / 2 + 8)], False), 'dusk', 1.4)
        q = spline([(-w / 2 + 12, -h / 2 + 12, 1), (w / 2 - 12, -h / 2 + 12, 1), (w / 2 - 2, 0), (w / 2 - 12, h / 2 - 12, 1),
            (-w / 2 + 12, h / 2 - 12, 1), (-w / 2 + 2, 0)])
        if on:
            layer(c, lambda g: fill(g, q, '#FFB648'), blur=16, alpha=.75)
            stroke(c, q, 'lamp', 3); paper(c, q, 'glow', '#F6C878', '#B4562A')
            c.save(); c.new_path(); q(c); c.clip()
            for k in (-.36, -.18, .18, .36):
                stroke(c, spline([(w * k, -h / 2), (w * k * 1.14, 0), (w * k, h / 2)], False), '#B4562A', 1, .28)
            c.restore(); stroke(c, q, 'ink', 2.4)
        else:
            stroke(c, q, 'dusk', 1.6, .5); wash(c, q, '#3A2A22', 'ink')
            stroke(c, q, 'ink', 2)
        for y in (-h / 2 + 8, h / 2 - 8):
            hide(c, notch(-w / 2 + 14, y - 7, w - 28, 14, 5), 'verm' if on else 'soot', edge=2, rim=1.1 if on else .5,
                glow=.5 if on else .1, cuts=lambda c, y=y: stroke(c, poly([(-w / 2 + 22, y), (w / 2 - 22, y)], False),
                'lamp', 1.2, .8 if on else .2))
    return f


def candle(on):
    """A candle for each place in a team, lit if it is taken."""
    def f(c, w, h):
        c.translate(0, 6)
        hide(c, rect(-4, 2, 8, 13), 'white' if on else '#B89468', edge=1.3, rim=0, glow=.2)
        if on:
            halo(c, 0, -6, 16, '#FFB040', .8)
            hide(c, spline([(0, -17, 1), (6, -5), (0, 2), (-6, -5)]), 'verm', edge=1.2, rim=0, glow=.9)
            fill(c, spline([(0, -9, 1), (2.6, -3), (0, 1), (-2.6, -3)]), 'glow')
    return f


def bar(c, w, h):
    """A horizontal bar of the rack."""
    hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 5), 'umber', edge=2.4, rim=1.4, glow=.4,
        cuts=lambda c: stroke(c, meander(-int((w - 40) / 9.2) * 4.6, -4, int((w - 40) / 9.2), 8), 'lamp', 1, .35))


def post(c, w, h):
    hide(c, rect(2 - w / 2, 2 - h / 2, w - 4, h - 4), 'verm_d', edge=2.4, rim=1.2, glow=.3)


def command_arrow(on=False):
    """The arrow for an invitation. It is red after the player has been invited."""
    def f(c, w, h):
        q = poly([(-w / 2 + 4, -h / 2 + 4), (w / 2 - 34, -h / 2 + 4), (w / 2 - 4, 0), (w / 2 - 34, h / 2 - 4),
            (-w / 2 + 4, h / 2 - 4)])
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=8, alpha=.8)
        hide(c, q, 'verm' if on else '#5A3C2A', edge=2.6, rim=1.5 if on else .9, glow=.5 if on else .16, depth=.5,
            cuts=lambda c: stroke(c, poly([(-w / 2 + 12, -h / 2 + 11), (w / 2 - 37, -h / 2 + 11), (w / 2 - 14, 0),
            (w / 2 - 37, h / 2 - 11), (-w / 2 + 12, h / 2 - 11)]), 'lamp', 1, .9 if on else .35))
    return f


def quiver(c, w, h):
    hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 9), 'verm_d', edge=3, rim=1.6, glow=.4,
        cuts=lambda c: stroke(c, notch(8 - w / 2, 8 - h / 2, w - 16, h - 16, 8), 'lamp', 1.1, .7))


def chosen(c, w, h):
    """The ring on the ground around the selected team member."""
    for wide, dye in ((7, 'ink'), (4, 'verm')):
        stroke(c, moved(disc(0, 0, 1), 0, 0, 0, w / 2 - 5, h / 2 - 5), dye, wide)


def turning_lantern(c, w, h):
    """A lantern with paper figures that run around in it, shown during matchmaking."""
    y0 = h / 2 - 34
    q = rect(26 - w / 2, -y0, w - 52, 2 * y0)
    layer(c, lambda g: fill(g, q, '#FFB648'), blur=20, alpha=.8)
    stroke(c, q, 'lamp', 4); paper(c, q, '#FFF8E2', '#FFD98E', '#C25A26'); halo(c, 0, 0, 170, 'glow', 1, .4); stroke(c, q, 'ink', 3)
    for s in (1, -1):
        brim, top = s * (h / 2 - 40), s * (h / 2 - 2)
        f = poly([(2 - w / 2, brim), (62 - w / 2, top), (w / 2 - 62, top), (w / 2 - 2, brim)])
        hide(c, f, 'verm', edge=3, rim=1.6, glow=.5, cuts=lambda c, s=s: stroke(c,
            meander(54 - w / 2, (brim + top) / 2 - 6, int((w - 108) / 13.8), 12), 'lamp', 1.3, .8))
        hide(c, rect(s * (w / 2 - 28) - 7, -y0 + 4, 14, 2 * y0 - 8), 'verm_d', edge=2.2, rim=1.2)


def lacquer_box(c, w, h):
    """A chest with eight compartments and an open lid."""
    lid, x, y = 54, 12 - w / 2, 58 - h / 2
    w, h = w - 24, h - 76
    hide(c, poly([(x + 18, y - lid), (x + w - 18, y - lid), (x + w, y), (x, y)]), 'verm_d', edge=3, rim=1.6, glow=.4,
        cuts=lambda c: (stroke(c, poly([(x + 30, y - lid + 9), (x + w - 30, y - lid + 9), (x + w - 20, y - 8), (x + 20, y - 8)]),
        'lamp', 1.2, .8), fill(c, cloud(x + w / 2, y - lid / 2 + 4, 30, 1, .22), 'lamp', .8)))
    hide(c, notch(x - 10, y - 4, w + 20, h + 20, 8), 'verm', edge=3.4, rim=1.6, glow=.5)
    fill(c, rect(x + 4, y + 8, w - 8, h - 6), 'ink')
    cw, ch = (w - 8) / 4, (h - 6) / 2
    for i in range(8):
        wash(c, rect(x + 7 + i % 4 * cw, y + 11 + i // 4 * ch, cw - 6, ch - 6), '#2A1A14', '#4A3024')
    for i in range(4):
        hide(c, disc(x - 2 + i % 2 * (w + 4), y + 4 + i // 2 * (h + 4), 7), 'gold', edge=1.5, rim=1)


ROWS = [
    ('team_room', 262, 146, within(room_lantern(), 222, 98)), ('team_room_off', 262, 146, within(room_lantern(False), 222, 98)),
    ('team_flame', 32, 44, candle(True)), ('team_flame_off', 32, 44, candle(False)),
    ('team_bar', 776, 20, bar), ('team_post', 16, 420, post),
    ('team_arrow', 472, 78, within(command_arrow(), 452, 58)), ('team_arrow_on', 472, 78, within(command_arrow(True), 452, 58)),
    ('team_quiver', 78, 406, quiver), ('team_chosen', 142, 36, chosen),
]
WAITS = [('team_turner', 630, 340, within(turning_lantern, 576, 286)), ('team_chest', 456, 292, lacquer_box)]

if __name__ == '__main__':
    for stem, rows in (('teams', ROWS), ('teamwaits', WAITS)):
        if stem in (sys.argv[1:] or ['teams', 'teamwaits']):
            write('res/ui/' + stem, rows, 256)
