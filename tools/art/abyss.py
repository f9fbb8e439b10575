#!/usr/bin/python3
"""Writes ui/abyss: the gates, the stairs, the raft and the lantern of the abyss. Each frame is drawn around its middle
by a function f(c, w, h)."""
from fx import *
from duels import within
from pieces import write


def throat(w, h):
    a, b = w / 2, h / 2
    return spline([(-a * .66, b, 1), (-a * .72, b * .2), (-a * .58, -b * .30), (0, -b * .42), (a * .58, -b * .30),
        (a * .72, b * .2), (a * .66, b, 1)])


def light(on=True):
    """The light inside a gate."""
    def f(c, w, h):
        a, b = w / 2, h / 2
        c.save(); c.new_path(); throat(w, h)(c); c.clip()
        if on:
            paper(c, rect(-a, -b, w, h), '#FFF8E2', '#F6B868', '#7A2A3A'); halo(c, 0, b * .2, a * .6, 'glow', 1, .4)
            fill(c, rect(-a, b - 26, w, 30), '#3A1C24'); fill(c, moved(disc(0, 0, 1), 0, b - 20, 0, a * .5, 8), 'lamp', .6)
        else:
            wash(c, rect(-a, -b, w, h), '#241820', '#0F080C')
        c.restore()
    return f


def mouth(on=True):
    """A gate in the shape of a mouth. If `on`, it is open and lit, and the figure of its boss is visible in it."""
    def f(c, w, h):
        a, b = w / 2, h / 2
        rock = spline([(-a + 10, b, 1), (-a + 2, b * .3), (-a + 14, -b * .34), (-a + 2, -b * .62, 1), (-a + 30, -b * .72),
            (-a * .5, -b + 16, 1), (-a * .28, -b * .84), (0, -b + 2, 1), (a * .28, -b * .84), (a * .5, -b + 16, 1),
            (a - 30, -b * .72), (a - 2, -b * .62, 1), (a - 14, -b * .34), (a - 2, b * .3), (a - 10, b, 1)])
        c.push_group()
        if on:
            layer(c, lambda g: fill(g, rock, '#FFB648'), blur=14, alpha=.5)
        stroke(c, rock, 'lamp', 3.2 if on else 1.6, 1 if on else .35)
        wash(c, rock, '#5E3A4C' if on else '#30222C', '#20121A'); stroke(c, rock, 'ink', 2.6)
        c.save(); c.new_path(); rock(c); c.clip()
        for s in (1, -1):
            face(c, a, b, s, on)
        c.restore()
        m = throat(w, h)
        c.set_operator(cairo.OPERATOR_CLEAR); c.new_path(); m(c); c.fill(); c.set_operator(cairo.OPERATOR_OVER)
        c.pop_group_to_source(); c.paint()
        stroke(c, m, 'lamp' if on else 'umber', 5); stroke(c, m, 'ink', 2)
        c.save(); c.new_path(); m(c); c.clip()
        for s in (1, -1):
            for x, long in ((.50, 44), (.32, 26), (.15, 20)):
                y = -b * .42 + b * .14 * (x / .58) ** 2.4
                tooth = spline([(a * x - 10, y - 8, 1), (a * x + 10, y - 8, 1), (a * x - 1 + 4 * (x > .4), y + long, 1)])
                hide(c, moved(tooth, 0, 0, 0, s, 1), 'white' if on else 'umber', edge=1.8, rim=0, glow=.3)
        c.restore()
    return f


def face(c, a, b, s, on):
    """Brow, eye and cheek of one side of a gate's face."""
    brow = taper([(a * .12, -b * .52), (a * .34, -b * .64), (a * .62, -b * .76), (a * .90, -b * .70)], [4, 14, 10, 2])
    fill(c, moved(brow, 0, 0, 0, s, 1), 'verm' if on else 'umber', 1)
    eye = moved(spline([(a * .20, -b * .46, 1), (a * .40, -b * .58), (a * .70, -b * .62, 1), (a * .52, -b * .47)]), 0, 0, 0, s, 1)
    if on:
        halo(c, s * a * .47, -b * .54, 34, '#FF9A4A', .9)
    fill(c, eye, 'glow' if on else 'soot'); stroke(c, eye, 'ink', 2)
    fill(c, moved(disc(0, 0, 1), s * a * .46, -b * .54, 0, 3.6, 7), 'ink')
    fill(c, moved(both(curl(a * .84, -b * .06, 13, w=.24), curl(a * .86, b * .26, 10, w=.24), curl(a * .88, b * .52, 8, w=.24)),
        0, 0, 0, s, 1), 'lamp' if on else 'umber', .5)


def step(c, w, h):
    """A landing of the stairs. Its lower edge fades into the dark."""
    g = cairo.LinearGradient(0, -h / 2, 0, h / 2)
    for t, dye in ((0, '#6A4658'), (.5, '#3A2230'), (1, '#1A0C14')):
        g.add_color_stop_rgba(t, *rgb(dye))
    c.set_source(g); c.rectangle(-w / 2, -h / 2, w, h); c.fill()
    fill(c, rect(-w / 2, -h / 2, w, 2.4), 'lamp', .8)


def raft(c, w, h):
    """The raft of the team: planks, seen slightly from above."""
    a = w / 2
    fill(c, moved(disc(0, 0, 1), 0, 0, 0, a - 6, h / 2 - 2), '#FFB648', .10)
    hide(c, poly([(26 - a, 4 - h / 2), (a - 26, 4 - h / 2), (a - 3, 46 - h / 2), (3 - a, 46 - h / 2)]), 'clay', edge=2.8, rim=1.8,
        glow=.8, cuts=lambda c: [stroke(c, poly([(k * (w - 52) / 16, 4 - h / 2), (k * (w - 6) / 16, 46 - h / 2)], False), 'ink', 1.4, .6)
        for k in range(-7, 8)])
    hide(c, rect(3 - a, 46 - h / 2, w - 6, 22), 'umber', edge=2.6, rim=1.4, glow=.3,
        cuts=lambda c: stroke(c, meander(15 - a, 51 - h / 2, int((w - 30) / 13.8), 12), 'lamp', 1.3, .7))


def chain(c, w, h):
    """A chain that holds the raft."""
    for dx in (-7, 7):
        stroke(c, poly([(dx, -h / 2), (dx, h / 2)], False), 'ink', 5)
    for k in range(int(h / 15) + 1):
        stroke(c, moved(disc(0, 0, 1), 0, k * 15 + 4 - h / 2, 0, 4, 8), 'dusk', .34)


def ledge(c, w, h):
    """The ledge beyond the gap. Players who can be invited stand on it."""
    a, b = w / 2, h / 2
    f = spline([(-a + 4, b + 9, 1), (-a + 46, b * .30), (-a + 20, -b * .3), (-a + 38, -b + 12, 1), (a + 9, -b + 4, 1), (a + 9, b + 9, 1)])
    stroke(c, f, 'lamp', 2, .6); wash(c, f, '#4E3040', '#12080E')


def waiting_lamp(c, w, h):
    """A wide lantern, on which the layout shows the name of a disconnected player and a countdown."""
    top, low = -h / 2 + 14, h / 2 - 14
    q = spline([(-w / 2 + 36, top, 1), (w / 2 - 36, top, 1), (w / 2 - 2, 0), (w / 2 - 36, low, 1), (-w / 2 + 36, low, 1),
        (-w / 2 + 2, 0)])
    layer(c, lambda g: fill(g, q, '#FFB648'), blur=18, alpha=.7)
    stroke(c, q, 'lamp', 4); paper(c, q, '#FFF8E2', '#F6C878', '#A2482A')
    c.save(); c.new_path(); q(c); c.clip()
    for k in (-150, -78, 78, 150):
        stroke(c, spline([(k, top), (k * 1.2, 0), (k, low)], False), '#B4562A', 1.2, .25)
    c.restore(); stroke(c, q, 'ink', 3)
    for y in (top, low):
        hide(c, notch(-w / 2 + 24, y - 14, w - 48, 28, 8), 'verm', edge=2.8, rim=1.6, glow=.5,
            cuts=lambda c, y=y: stroke(c, meander(-w / 2 + 38, y - 6, int((w - 76) / 13.8), 12), 'lamp', 1.3, .8))


ROWS = [
    ('abyss_gate', 312, 386, within(mouth(), 268, 342)), ('abyss_gate_off', 312, 386, within(mouth(False), 268, 342)),
    ('abyss_light', 268, 342, light()), ('abyss_light_off', 268, 342, light(False)),
    ('abyss_step', 40, 360, step), ('abyss_raft', 540, 72, raft), ('abyss_chain', 24, 300, chain),
    ('abyss_ledge', 460, 200, ledge), ('abyss_lamp', 512, 360, within(waiting_lamp, 456, 304)),
]

if __name__ == '__main__':
    write('res/ui/abyss', ROWS, 256)
