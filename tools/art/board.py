#!/usr/bin/python3
"""Writes the board game's background map/daily_task, a landscape with a road of 28 cells, and ui/board with the frames
of its screens. Each frame is drawn around its middle by a function f(c, w, h)."""
import sys
import backdrops as B
from fx import *
import features as F
import portraits
import props as P
import scenery as S
import screenpieces as N
from pieces import write
from journeys import WIDE as SCREEN, before
from regalia import letter_sheet
from sheet import ROOT, save_picture

HOUR = S.HOURS
MID = SCREEN / 2


def put(c, puppet, x, y, stance, left=False, k=1.0, w=40):
    ground_shadow(c, x, y, w * k); puppet.draw(c, x, y, stance, k, left)


def shade(c, puppet, x, y, stance, left, k, colour, a=1.0):
    """Draws a figure as a shadow on the ground or a screen."""
    c.push_group(); puppet.draw(c, x, y, stance, k, left); shape = c.pop_group()
    use(c, colour, a); c.mask(shape)


def thing(c, draw, x, y, s=64):
    """Scales a drawing that was made for a box of 64 units to the size `s`, and draws it at (x, y)."""
    c.save(); c.translate(x, y); c.scale(s / 64, s / 64); draw(c); c.restore()


# ---------------------------------------------------------------- the road
WIDE, DEEP = 1500, 968                  # size of the whole board, which is higher than any window
FAR = 60                                # height of the distant land; other positions are measured from below it
TURNS = [(300, 650), (176, 560), (250, 430), (170, 320), (290, 222), (470, 268), (610, 190), (780, 240), (930, 176),
    (1110, 226), (1290, 214), (1345, 340), (1220, 430), (1330, 540), (1220, 660), (1050, 610), (900, 690), (730, 622),
    (560, 694), (430, 612)]
CELLS = {**{n: ('dice', 0) for n in (1, 4, 9, 12, 16, 19, 23)}, 2: ('box', 1), 8: ('box', 2), 15: ('box', 3),
    22: ('box', 4),
    3: ('city', 6), 5: ('city', 5), 10: ('city', 4), 14: ('city', 3), 20: ('city', 2), 25: ('city', 1), 26: ('city', 1),
    6: ('gamble', 0), 17: ('gamble', 0), 11: ('basin', 0), 24: ('basin', 0), 18: ('mirror', 0), 28: ('finish', 0),
    **{n: ('lot', 0) for n in (7, 13, 21, 27)}}
DYE = dict(dice='white', box='gold', city='verm', gamble='plum', basin='jade', lot='indigo', mirror='ash',
    finish='verm')


def closed(pts, n=16):
    """Points along a smooth closed line through `pts`."""
    out, m = [], len(pts)
    for i in range(m):
        a, b, d, e = (pts[(i + k) % m] for k in (-1, 0, 1, 2))
        for j in range(n):
            t = j / n
            out.append(tuple(.5 * (2 * b[q] + (d[q] - a[q]) * t + (2 * a[q] - 5 * b[q] + 4 * d[q] - e[q]) * t * t
                + (3 * b[q] - a[q] - 3 * d[q] + e[q]) * t ** 3) for q in (0, 1)))
    return out


ROAD = closed(TURNS)


def evenly(pts, n):
    """`n` points on a closed line, at equal distances."""
    gaps = [math.dist(p, pts[(i + 1) % len(pts)]) for i, p in enumerate(pts)]
    total, out, run, i = sum(gaps), [], 0, 0
    for k in range(n):
        want = total * k / n
        while run + gaps[i] < want:
            run += gaps[i]; i += 1
        t = (want - run) / gaps[i]
        a, b = pts[i], pts[(i + 1) % len(pts)]
        out.append((a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t))
    return out


AT = dict(enumerate(evenly(ROAD, 28), 1))


# ---------------------------------------------------------------- dice

FACES = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, -1), (-1, 1), (1, 1)],
    5: [(-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1)], 6: [(-1, -1), (1, -1), (-1, 0), (1, 0), (-1, 1), (1, 1)]}


def dice(c, x, y, s, top, left=2, right=3, turn=0, gold=False):
    """A bone die seen from above; `s` is the length of an edge. One and four are red."""
    c.save(); c.translate(x, y); c.rotate(math.radians(turn)); c.scale(s / 60, s / 60)
    bone = ('#FFF3CE', '#F0B84A', '#C07A1C') if gold else ('#FFFBEE', '#EBD9B0', '#C8A878')
    sides = (((1, -.5, -1, -.5, 0, -58), top, bone[0]), ((1, .5, 0, 1.04, -52, -28), left, bone[1]),
        ((1, -.5, 0, 1.04, 0, 2), right, bone[2]))
    body = poly([(0, -60), (54, -30), (54, 30), (0, 62), (-54, 30), (-54, -30)])
    stroke(c, body, 'lamp', 7); stroke(c, body, 'ink', 4.4); fill(c, body, 'ink')
    for i, (m, n, colour) in enumerate(sides):
        c.save()
        if i == 0:
            c.transform(cairo.Matrix(52 / 2, 28 / 2, -52 / 2, 28 / 2, 0, -29))
        elif i == 1:
            c.transform(cairo.Matrix(52 / 2, 29 / 2, 0, 59 / 2, -26.6, 16))
        else:
            c.transform(cairo.Matrix(52 / 2, -29 / 2, 0, 59 / 2, 26.6, 16))
        f = notch(-.975, -.975, 1.95, 1.95, .10)
        fill(c, f, colour)
        for px, py in FACES[n]:
            r = .27 if n == 1 else .17
            fill(c, disc(px * .5, py * .5, r), 'verm' if n in (1, 4) else 'ink')
            fill(c, disc(px * .5 - r * .2, py * .5 - r * .25, r * .3), 'lamp' if n in (1, 4) else 'umber', .7)
        c.restore()
    c.restore()


def dice_cup(c, w=92, h=104):
    """The lacquered cup from which the dice are thrown, with its foot at the origin."""
    f = spline([(-w * .42, -h, 1), (w * .42, -h, 1), (w * .5, -h * .5), (w * .40, 0, 1), (-w * .40, 0, 1),
        (-w * .5, -h * .5)])
    hide(c, f, 'verm_d', edge=2.6, rim=1.6, glow=.6, cuts=lambda c: (fill(c, cloud(0, -h * .46, w * .28, 1, .2),
        'lamp', .9),
        [stroke(c, poly([(-w, y), (w, y)], False), 'gold', 3) for y in (-h * .84, -h * .14)]))


# ---------------------------------------------------------------- objects on the board

def peak(x, y, h, w, dye='#4E7E80', cap=None, seed=1):
    """A cut-out mountain with two lower peaks. Its foot fades into the paper."""
    def f(c):
        pts = S.ridge([(x, h, w), (x - w * .62, h * .58, w * .62), (x + w * .66, h * .46, w * .6)], x + w * 2, y, seed,
            1.6)
        pts = [p for p in pts if abs(p[0] - x) < w * 1.24]
        body = poly(pts + [(pts[-1][0], y + 12), (pts[0][0], y + 12)])
        g = cairo.LinearGradient(0, y - h, 0, y + 8)
        for t, a in ((0, .95), (.5, .7), (1, 0)):
            g.add_color_stop_rgba(t, *fade(dye, a))
        c.new_path(); body(c); c.set_source(g); c.fill()
        g = cairo.LinearGradient(0, y - h, 0, y - h * .2)
        g.add_color_stop_rgba(0, *fade('glow', .95)); g.add_color_stop_rgba(1, *fade('glow', 0))
        c.new_path(); poly(pts, False)(c); c.set_source(g); c.set_line_width(2.4); c.stroke()
        c.save(); c.new_path(); body(c); c.clip()
        if cap:
            rnd = random.Random(seed)
            low = [(a, b + max(0, h * .34 - (b - y + h) * .5) * rnd.uniform(.6, 1.2)) for a, b in pts[::3]]
            fill(c, poly(pts + low[::-1]), cap, .95)
        for k in (9, 18, 27):
            c.new_path(); poly([(a + k * .5, b + k) for a, b in pts[6:-6]], False)(c); c.set_source(g)
            c.set_line_width(1.2); c.stroke()
        c.restore()
    return y, f


def prop(x, y, draw, k=.5, hour='day', **tone):
    """Draws an object from props.py on the board."""
    def f(c):
        c.save(); c.translate(x, y); c.scale(k, abs(k)); draw(c, HOUR[hour]._replace(**tone)); c.restore()
    return y, f


def tile(n):
    """A cell of the road: a stone with a band, whose colour shows the kind of cell."""
    x, y = AT[n]; kind, _ = CELLS[n]
    def f(c):
        rx, ry, d = 44, 23, 9
        fill(c, moved(disc(0, 0, 1), x, y + d + 6, 0, rx + 7, ry + 5), 'ink', .30)
        side = both(moved(disc(0, 0, 1), x, y + d, 0, rx, ry), rect(x - rx, y, 2 * rx, d))
        stroke(c, side, 'ink', 3); fill(c, side, mix(DYE[kind], 'ink', .55))
        top = moved(disc(0, 0, 1), x, y, 0, rx, ry)
        stroke(c, top, 'ink', 4.6); stroke(c, top, 'lamp', 2); lit(c, top, DYE[kind], .25, .6)
        paper(c, moved(disc(0, 0, 1), x, y, 0, rx * .78, ry * .76), 'glow', '#FFF0C8', 'dusk')
        stroke(c, moved(disc(0, 0, 1), x, y, 0, rx * .78, ry * .76), 'ink', 1.4)
        if kind in ('dice', 'box'):
            fill(c, moved(rosette(0, 0, 1, 8, .5), x, y, 0, rx * .5, ry * .5), DYE[kind] if kind == 'box' else 'clay',
                .4)
    return y - 30, f


def ground(c):
    """The paper of the board, lighter in the middle. Each corner has the colours of another time of day."""
    c.save(); c.translate(0, -FAR); S.screen(c, WIDE, DEEP, (.5, .5), .74, '#FFF6DA', '#F3D59A', '#B9763C'); c.restore()
    for x, y, r, colour, a in ((170, 180, 460, '#8FB07A', .75), (1330, 120, 480, '#8E97C0', .80), (1400, 720, 470,
        '#E08A44', .62),
            (110, 780, 440, '#B27A9A', .60), (760, 60, 360, '#E8F0E4', .5), (700, 830, 330, '#E8B060', .5)):
        c.save(); c.translate(x, y); c.scale(1, .72); halo(c, 0, 0, r, colour, a, .15); c.restore()
    # The river flows from the snow around the island with the lamp to the ferry.
    for w, colour, a in ((1.28, '#4E7E7C', .45), (1.12, 'glow', .9), (1, '#78B0A6', 1), (.66, '#96C8BA', .8)):
        for pts, ws in (([(1240, -90), (1176, -10), (1090, 110), (960, 300), (800, 400)], [26, 34, 44, 60, 90]),
                ([(640, 440), (480, 480), (330, 520), (150, 690), (46, 860), (-30, 960)], [90, 58, 52, 62, 86, 100])):
            fill(c, taper(pts, [v * w for v in ws]), colour, a)
        fill(c, moved(disc(0, 0, 1), 720, 424, 0, 176 * (1 + (w - 1) * .4), 82 * (1 + (w - 1) * .8)), colour, a)
    for k in (.86, .7, .55):
        stroke(c, moved(disc(0, 0, 1), 720, 426, 0, 176 * k, 82 * k), 'glow', 1.6, .7)


def road(c):
    for w, colour, a in ((47, 'ink', .28), (38, 'ink', 1), (34, 'lamp', 1), (31, '#C08A52', 1), (22, '#E9C488', 1)):
        c.save(); c.translate(0, 8 if w == 47 else 3); stroke(c, poly(ROAD), colour, w * .72, a); c.restore()
    rnd = random.Random(3)
    for i in range(0, len(ROAD), 2):
        x, y = ROAD[i]
        fill(c, moved(disc(0, 0, 1), x + rnd.uniform(-8, 8), y + 3 + rnd.uniform(-4, 4), 0, 3, 1.6), 'umber', .4)


def lamp_island(c):
    """The great lamp on an island in the middle of the board."""
    x, y = 720, 436
    c.translate(x, y); c.scale(.84, .84); c.translate(-x, -y)
    fill(c, moved(disc(0, 0, 1), x, y + 12, 0, 104, 34), 'ink', .4)
    hide(c, moved(disc(0, 0, 1), x, y, 0, 100, 36), 'clay', edge=2.4, rim=1.6, glow=.7)
    halo(c, x, y - 110, 300, '#FFC860', .95, .2)
    for i, (w, h) in enumerate(((124, 20), (92, 16))):
        hide(c, notch(x - w / 2, y - 8 - 16 * i - h, w, h, 4), 'umber', edge=2, rim=1.3, glow=.5)
    f = spline([(x - 34, y - 40, 1), (x - 54, y - 104), (x - 38, y - 156, 1), (x + 38, y - 156, 1), (x + 54, y - 104),
        (x + 34, y - 40, 1)])
    stroke(c, f, 'lamp', 5); paper(c, f, '#FFFDF0', '#FFE29A', '#E8863A'); stroke(c, f, 'ink', 3)
    for k in (-.5, 0, .5):
        stroke(c, spline([(x + k * 60, y - 156), (x + k * 92, y - 104), (x + k * 56, y - 40)], False), 'verm', 1.8, .6)
    fill(c, spline([(x - 11, y - 78), (x - 9, y - 98), (x, y - 128, 1), (x + 9, y - 98), (x + 11, y - 78), (x,
        y - 68)]), '#F0702A')
    fill(c, spline([(x - 5, y - 76), (x, y - 104, 1), (x + 5, y - 76)]), 'glow')
    S.roof(c, x, y - 150, 96, 42, '#7A2A1E', 'lamp', .9, True, 28)
    c.save(); c.translate(x, y - 200); fill(c, lotus(0, 10, 20), 'gold'); c.restore()


def landscape(seed=1):
    """Everything on the board except the cells and moving things."""
    D, N, G_, E, V = 'day', 'snow', 'grove', 'sand', 'ghost'
    yield from (peak(300, 26, 70, 110, '#8CB29C', seed=21), peak(820, 20, 64, 120, '#A8BEB4', seed=22), peak(1290, 30, 90, 110, '#9CA4C8', '#FFFBF0', 23),
        peak(90, 190, 150, 92, '#4E8068', seed=2), peak(420, 130, 120, 96, '#5C8E7C', seed=3), peak(210, 96,
        90, 90, '#7AA48C', seed=9),
        peak(1400, 170, 170, 90, '#6A70A4', '#FFFBF0', 4), peak(1180, 130, 130, 90, '#7E86B4', '#FFFBF0', 5),
        peak(1040, 86, 80, 90, '#99A2C6', '#FFFBF0', 8), peak(700, 120, 96, 110, '#7FA4A0', seed=6), peak(560, 100, 74,
        80, '#9CBCB0', seed=11),
        peak(1470, 450, 130, 60, '#B06A3A', seed=7), peak(30, 470, 130, 64, '#5A8064', seed=12), peak(1010, 420, 96,
        84, '#7A8EA0', seed=13),
        peak(420, 410, 92, 76, '#5E9080', seed=14), peak(1120, 520, 70, 74, '#A88468', seed=15))
    yield from (prop(60, 300, P.bamboo(9, 330, 190, 2), .42, G_), prop(330, 340, P.bamboo(6, 300, 120, 3), .36, G_),
        prop(366, 480, P.old_pine, .5, D), prop(560, 350, P.old_pine, .46, D), prop(905, 330, P.old_pine, -.5, N),
        prop(1130, 330, P.temple('', 300), .40, N), prop(1040, 300, P.old_pine, .46, N), prop(1440, 300, P.old_pine,
        -.62, N),
        prop(1440, 600, P.stupa(200), .5, E), prop(1120, 720, P.stupa(150), .46,
        E),
        prop(1390, 760, P.gate_tower(230), .5, E), prop(1265, 560, P.rock(30, 2),
        .9, E),
        prop(70, 720, P.hut(190, 1, 'lamp'), .5, V), prop(250, 770, P.bare_tree(230, 4, True), .55, V), prop(330, 760,
        P.grave(0, 2), .6, V),
        prop(40, 820, P.bare_tree(240, 7), .5, V), prop(820, 540, P.shop('', 200, 98, 2), .44, D), prop(930, 560,
        P.shop('', 190, 96, 1), .44, D),
        prop(540, 560, P.stall('noodles'), .56, D), prop(660, 556, P.theatre, .50, D), prop(985, 828,
        P.watchtower(230, ''), .44, 'dusk'),
        prop(760, 832, P.tent(170, 110), .6, 'ember'), prop(860, 838, P.tent(150, 100), .5, 'ember'), prop(600, 836,
        P.palisade(240, 84), .6, 'ember'),
        prop(480, 836, P.old_pine, .5, D), prop(360, 892, P.bamboo(7, 300, 150, 5), .36, G_), prop(720, 898, P.old_pine, .42, D),
        prop(1010, 902, P.hut(190, 1, 'lamp'), .46, E), prop(1190, 896, P.rock(30, 4), 1, E), prop(1440, 896, P.stupa(150), .5, E),
        prop(170, 900, P.grave(0, 3), .6, V), prop(880, 900, P.rock(26, 5), .8, D))
    yield 424, lambda c: (c.save(), lamp_island(c), c.restore())


def board(c):
    c.translate(0, FAR)
    ground(c); road(c)
    for n in AT:
        tile(n)[1](c)
    for _, f in sorted(landscape(), key=lambda t: t[0]):
        f(c)


# ---------------------------------------------------------------- screens that open on special cells

def barrier(c, x, y, l, turn):
    """A striped barrier across the road, with a stone on its short end."""
    c.save(); c.translate(x, y); c.rotate(math.radians(turn))
    q = notch(-54, -9, l + 54, 18, 4)
    hide(c, q, 'white', edge=2.6, rim=1.6, glow=.4, cuts=lambda c: [fill(c,
        poly([(k, 12), (k + 12, -12), (k + 40, -12), (k + 28, 12)]), 'verm')
        for k in range(-60, int(l), 56)])
    hide(c, spline([(-76, -8), (-56, -22), (-36, -6), (-38, 16), (-70, 18)]), 'ash', edge=2.2, rim=1.3)
    c.restore()


def toll_gate(c, x=0, y=0, w=740, h=258):
    """The gate of a city with its governor."""
    t = S.HOURS['dusk']
    c.save(); c.new_path(); rect(x, y, w, h)(c); c.clip(); c.translate(x, y)
    S.screen(c, w, h, (.42, .36), .8, '#FFEFC8', '#F0B160', '#8E3A1E')
    halo(c, w * .42, h * .4, 230, 'glow', .9, .3)
    S.mountains(c, [(90, 130, 90), (250, 90, 80), (560, 140, 100), (690, 100, 90)], w, h - 70, t.far, .6, 3, depth=60)
    for px, draw, k in ((w * .42, P.fortress('', 520, 150), .94), (40, P.old_pine, 1.0), (w - 40, P.old_pine, -1.1)):
        c.save(); c.translate(px, h - 52); c.scale(k, abs(k)); draw(c, t); c.restore()
    g = cairo.LinearGradient(0, h - 64, 0, h); g.add_color_stop_rgba(0, *fade(t.floor, .0))
    g.add_color_stop_rgba(.3, *fade(t.floor, 1)); g.add_color_stop_rgba(1, *fade(t.dark, 1))
    c.set_source(g); c.rectangle(0, h - 64, w, 64); c.fill()
    who, stance = portraits.PEOPLE[4]
    put(c, who, w * .70, h - 12, stance, True, 1.22, 44)
    hide(c, rect(252, h - 78, 16, 72), 'umber', edge=2.4, rim=1.5, glow=.5)
    c.restore()


def den(c):
    """The gambling den. The dealer is a monkey."""
    before('market', 1500, ('#1E0A12', .5))(c)
    c.translate(MID - 568, 0)
    halo(c, 568, 210, 470, '#FFB648', .85, .2)
    for x, y in ((318, 40), (820, 40), (986, 74)):
        S.hung_lantern(c, x, y, 26, 90)
    who, stance = portraits.PEOPLE[42000051]
    for id, x, k, left in ((42000061, 170, 1.7, False), (42000063, 300, 1.6, False), (42000055, 850, 1.6, True),
        (42000066, 980, 1.7, True)):
        p, st = portraits.PEOPLE[id]
        shade(c, p, x, 450, st, left, k, '#2E1410', .92)
    put(c, who, 588, 430, {**stance, 'without': ('weapon',)}, True, 2.1, 10)
    # the table
    top = poly([(196, 386), (940, 386), (1110, 620), (26, 620)])
    shadow(c, top, 18, .7, 8); stroke(c, top, 'lamp', 5); fill(c, top, 'ink')
    cloth_ = poly([(208, 394), (928, 394), (1090, 612), (46, 612)])
    wash(c, cloth_, '#2F7A5C', '#12402F'); stroke(c, cloth_, 'lamp', 1.6, .8)
    c.save(); c.new_path(); cloth_(c); c.clip(); halo(c, 568, 470, 330, '#BFF0C0', .45, .2); c.restore()
    stroke(c, poly([(222, 404), (914, 404), (1064, 602), (72, 602)]), 'gold', 2.4, .7)
    hide(c, rect(-60, 620, SCREEN + 60, 24), 'verm_d', edge=2, rim=1.4)


def side(word, dye, k, on=False):
    """One half of the gambling table, on which the player bets, with its word. `k` is -1 for the left half."""
    def f(c, w, h):
        q = poly([(-k * 112, -81), (k * 116, -81), (k * 186, 81), (-k * 116, 81)])
        c.translate(-k * 35, 0)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=16, alpha=.9)
        stroke(c, q, 'lamp', 6 if on else 3); lit(c, q, dye, .45, .6 if on else .4); stroke(c, q, 'ink', 2.6)
        stroke(c, moved(q, 0, 0, 0, .94), 'lamp', 1.6, .9)
        digits(c, word, k * 12, 0, 116, 'glow', 'gold')
    return f


def dice_bowl(c, w, h):
    x, y = 0, -10
    fill(c, moved(disc(0, 0, 1), x, y + 42, 0, 118, 22), 'ink', .5)
    rim = moved(disc(0, 0, 1), x, y, 0, 108, 38)
    body = spline([(x - 108, y, 1), (x - 86, y + 36), (x - 44, y + 54), (x + 44, y + 54), (x + 86, y + 36), (x + 108,
        y, 1)])
    hide(c, body, 'white', edge=3, rim=1.8, glow=.5, cuts=lambda c: [fill(c, cloud(x + d, y + 34, 20,
        1 if d < 0 else -1, .2), 'indigo') for d in (-48, 0, 48)])
    stroke(c, rim, 'lamp', 5); stroke(c, rim, 'ink', 3); paper(c, rim, '#FFFDF2', 'paper', 'clay')


def great_mirror(c, w, h):
    """A bronze mirror on its stand, with the hero's mirror image."""
    x, y, r = 0, -36, 176
    stand_ = spline([(x - r * .9, y + r * 1.32, 1), (x - r * .5, y + r * 1.14), (x - r * .26, y + r * .9),
        (x + r * .26, y + r * .9), (x + r * .5, y + r * 1.14), (x + r * .9, y + r * 1.32, 1)])
    fill(c, moved(disc(0, 0, 1), x, y + r * 1.32, 0, r * 1.2, r * .12), 'ink', .5)
    hide(c, stand_, 'verm_d', edge=3, rim=1.8, glow=.5, cuts=lambda c: fill(c, cloud(x, y + r * 1.18, r * .3, 1, .2),
        'lamp', .9))
    for s in (1, -1):
        hide(c, moved(taper([(r * .96, -r * .7), (r * 1.26, -r * .2), (r * 1.2, r * .5), (r * .5, r * 1.1)], [8, 18,
            20, 12]), x, y, 0, s, 1), 'verm_d', edge=2.6, rim=1.5)
    layer(c, lambda g: fill(g, disc(x, y, r + 10), '#FFC860'), blur=30, alpha=.8)
    hide(c, both(disc(x, y, r + 18)), 'gold_d', edge=3, rim=2.2, glow=.7)
    for i in range(24):
        a = TAU * i / 24
        fill(c, moved(curl(0, 0, 8, w=.3), x + math.cos(a) * (r + 8), y + math.sin(a) * (r + 8), math.degrees(a)),
            'lamp', .95)
    f = disc(x, y, r - 4)
    stroke(c, f, 'ink', 5); stroke(c, f, 'lamp', 2)
    g = cairo.RadialGradient(x - r * .2, y - r * .25, 4, x, y, r)
    for t, col in ((0, '#FFFFF4'), (.5, '#CFE2DC'), (1, '#54707C')):
        g.add_color_stop_rgba(t, *rgb(col))
    c.new_path(); f(c); c.set_source(g); c.fill()
    c.save(); c.new_path(); f(c); c.clip()
    for d in (-.5, -.34):
        stroke(c, poly([(x + r * d, y - r), (x + r * (d - .7), y + r)], False), 'glow', 12 if d == -.5 else 5, .22)
    c.restore()


def cracks(c, w, h):
    """The cracks and splinters of the defeated mirror."""
    r, rnd = 176, random.Random(5)
    c.save(); c.new_path(); disc(0, 0, r - 6)(c); c.clip()
    for i in range(9):
        a = TAU * i / 9 + rnd.uniform(-.2, .2)
        pts = [(20, -10)]
        for q in (.35, .7, 1.1):
            pts.append((20 + math.cos(a + rnd.uniform(-.16, .16)) * r * q, math.sin(a + rnd.uniform(-.16, .16)) * r * q - 10))
        stroke(c, poly(pts, False), 'glow', 4.6, .9); stroke(c, poly(pts, False), 'ink', 1.8)
    c.restore()
    for i in range(15):
        a, q, s = rnd.uniform(-.7, PI + .3), rnd.uniform(190, 226), rnd.uniform(8, 18)
        f = moved(poly([(0, -s), (s * .7, s * .3), (-s * .5, s * .7)]), math.cos(a) * q, math.sin(a) * q, rnd.uniform(0, 360))
        stroke(c, f, 'ink', 3); fill(c, f, '#E8F6F0')


# ---------------------------------------------------------------- frames of ui/board

def cup(c, w, h):
    """The dice cup that leans on the throw button."""
    c.rotate(-.12); c.translate(0, 42); dice_cup(c, 70, 84)


def lucky_die(top, left, right):
    def f(c, w, h):
        halo(c, 0, 0, 74, 'lamp', .95); fill(c, moved(disc(0, 0, 1), 0, 48, 0, 50, 12), 'ink', .5)
        dice(c, 0, -2, 50, top, left, right, 0, True)
    return f


def tray(c, w, h):
    """A lacquer tray lined with silk."""
    q = notch(-w / 2 + 10, -h / 2 + 10, w - 20, h - 20, 22)
    shadow(c, q, 8, .7, 4); hide(c, q, 'verm_d', edge=3.4, rim=2, glow=.5,
        cuts=lambda c: stroke(c, meander(-w / 2 + 30, -h / 2 + 20, 54, 12), 'lamp', 1.3, .7))
    q = notch(-w / 2 + 30, -h / 2 + 40, w - 60, h - 68, 14)
    stroke(c, q, 'ink', 4); lit(c, q, 'gold_d', .55, .42); stroke(c, q, 'lamp', 1.4)


def lots(c, w, h):
    """The cup with the sticks of fortune."""
    fill(c, moved(disc(0, 0, 1), 0, 122, 0, 150, 22), 'lamp', .55); c.translate(0, 30); F.lot_cup(c, 3.1)


def lot(c, w, h):
    """A single stick of fortune, which tells the result."""
    q = notch(-36, -160, 72, 320, 9)
    layer(c, lambda g: fill(g, q, 'lamp'), blur=10, alpha=.9)
    hide(c, q, 'clay', edge=3, rim=2.2, glow=1, depth=.15)
    hide(c, notch(-36, -160, 72, 52, 9), 'verm', edge=2.4, rim=0, glow=.5, cuts=lambda c: fill(c, rosette(0, -134, 17, 8, .5), 'lamp'))


def moving(draw, y, k, hour):
    """Makes a frame of an object from props.py that moves on the board."""
    def f(c, w, h):
        c.translate(0, y); c.scale(k, k); draw(c, HOUR[hour])
    return f


def drifting(c, w, h):
    S.clouds(c, [(0, 8, 40, 1)], 'glow', .95, 'dusk')


PIECES = [
    ('board_cup', 112, 124, cup), ('board_die', 64, 64, lambda c, w, h: dice(c, 0, 0, 26, 5, 3, 6)),
    ('board_lucky', 64, 64, lambda c, w, h: dice(c, 0, 0, 26, 1, 3, 6, 0, True)),
    *[('board_lucky%d' % top, 124, 130, lucky_die(top, *sides)) for top, sides in
        enumerate(((2, 3), (3, 1), (1, 5), (5, 6), (1, 4), (3, 2)), 1)],
    ('board_tray', 804, 226, tray), ('board_lots', 310, 300, lots), ('board_lot', 104, 352, lot),
    ('board_letter', 460, 290, lambda c, w, h: letter_sheet(c, w - 30, h - 40)),
    ('board_pole', 330, 56, lambda c, w, h: barrier(c, -80, 0, 216, 0)),
    ('board_boat', 84, 60, moving(P.boat(), 20, .34, 'river')), ('board_caravan', 250, 70, moving(P.caravan(5), 24, .72, 'sand')),
    ('board_cloud', 150, 80, drifting), ('board_rays', 500, 500, N.sunburst),
    ('board_big', 340, 200, side('大', 'verm', -1)), ('board_big_on', 340, 200, side('大', 'verm', -1, True)),
    ('board_small', 340, 200, side('小', 'indigo', 1)), ('board_small_on', 340, 200, side('小', 'indigo', 1, True)),
    ('board_bowl', 260, 130, dice_bowl),
    ('board_upturned', 140, 130, lambda c, w, h: (c.translate(0, 56), dice_cup(c, 118, 112))),
]


# Things that move on the board: picture, start position, distance to move, seconds it takes, and scale.
LIFE = [('boat', 590, 446, -96, 26, 17, 1), ('boat', 846, 404, 54, -30, 14, -.88), ('boat', 246, 610, -60, 62, 21, 1),
    ('caravan', 1080, 470, -70, 8, 30, .86), ('caravan', 1250, 780, -130, 0, 34, 1.1),
    ('cloud', 880, 126, 150, 0, 46, 1), ('cloud', 70, 60, 190, 0, 60, -1.15), ('cloud', 1300, 56, -170, 0, 52, 1.1),
    ('cloud', 1440, 640, -130, 0, 55, -.9), ('cloud', 410, 720, 120, 0, 40, .75)]


def write_places():
    """Writes the positions of the cells and the moving things to res/map/daily_task.tmx."""
    out = ['<map version="1.10" orientation="orthogonal" width="1" height="1" tilewidth="%d" tileheight="%d">' % (WIDE, DEEP),
        '<objectgroup name="cells">']
    out += ['<object name="%d" x="%d" y="%d"/>' % (n, round(AT[n][0]), round(AT[n][1] + FAR)) for n in AT]
    out += ['</objectgroup>', '<objectgroup name="life">']
    for name, x, y, dx, dy, seconds, k in LIFE:
        values = ''.join('<property name="%s" value="%s"/>' % pair for pair in (('dx', dx), ('dy', -dy), ('seconds', seconds), ('scale', k)))
        out.append('<object name="board_%s.png" x="%d" y="%d"><properties>%s</properties></object>' % (name, x, y + FAR, values))
    (ROOT / 'res/map/daily_task.tmx').write_text('\n'.join(out + ['</objectgroup>', '</map>']) + '\n')


def alone(draw, w, h, path):
    k = Canvas(w, h, 3)
    k.c.translate(w / 2, h / 2); draw(k.c, w, h)
    save_picture(k, path)


if __name__ == '__main__':
    parts = dict(sheet=lambda: write('res/ui/board', PIECES, 256), places=write_places,
        map=lambda: B.painted(board, 'res/map/daily_task.jpg', 1.5, WIDE, 0, 84, DEEP),
        gate=lambda: B.painted(toll_gate, 'res/images/background/toll_gate.jpg', 1.5, 740, 0, 84, 258),
        den=lambda: B.painted(den, 'res/images/background/den.jpg', 1.5, SCREEN, B.LEFT, 82),
        court=lambda: B.painted(before('pagoda', 700, ('#0E1226', .5), (524, 250, 420, '#FFD890', .5, .2)),
            'res/images/background/mirror.jpg', 1.5, SCREEN, B.LEFT, 82),
        mirror=lambda: alone(great_mirror, 500, 560, 'res/images/dailyTask/mirror.png'),
        cracks=lambda: alone(cracks, 470, 470, 'res/images/dailyTask/cracks.png'))
    for name in sys.argv[1:] or parts:
        parts[name]()
