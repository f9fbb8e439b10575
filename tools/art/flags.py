#!/usr/bin/python3
"""Writes ui/flags: the frames for the battle for two flags. Each frame is drawn around its middle by a function f(c, w,
h)."""
from regalia import *
import portraits
from icons import banner
import props as P
import scenery as S
from duels import within
from pieces import seal_mark, stamp, write


def teeth(a, b, out, n):
    """The points of a row of flames along a line."""
    (x0, y0), (x1, y1) = a, b
    l = math.hypot(x1 - x0, y1 - y0); nx, ny = (y1 - y0) / l, (x0 - x1) / l
    at = lambda t, o: (x0 + (x1 - x0) * t + nx * o, y0 + (y1 - y0) * t + ny * o, 1)
    return [p for i in range(n) for p in (at(i / n, 0), at((i + .62) / n, out))] + [(x1, y1, 1)]


def seat(on=True):
    """A large flag with a flame edge, in front of which a member of the team is shown."""
    def f(c, w, h):
        x, y, fw, fh = 30 - w / 2, 34 - h / 2, w - 62, h - 66
        edge = spline([(x, y, 1)] + teeth((x + fw, y), (x + fw, y + fh), 26, 7) + teeth((x + fw, y + fh), (x, y + fh), 22, 5), k=0)
        if on:
            layer(c, lambda g: fill(g, edge, '#FFB648'), blur=18, alpha=.6)
        hide(c, edge, 'gold' if on else 'umber', edge=2.2, rim=1.4 if on else .7, glow=.5 if on else .1)
        hide(c, rect(x, y, fw, fh), 'verm' if on else 'soot', edge=2.4, rim=0, glow=.4 if on else .1)
        r = rect(x + 15, y + 15, fw - 30, fh - 30)
        if on:
            paper(c, r, '#FFF8E2', '#FBD08A', '#C2622E'); halo(c, x + fw / 2, y + fh * .42, fw * .5, 'glow', 1, .4)
            fill(c, moved(disc(0, 0, 1), x + fw / 2, h / 2 - 128, 0, 92, 12), '#B4562A', .5)
        else:
            wash(c, r, '#3A2A22', 'ink')
            silhouette(c, portraits.PEOPLE[5], x + fw / 2, h / 2 - 128, 1.36, '#6E4A31', .5)
        stroke(c, r, 'ink', 2)
        hide(c, rect(x - 14, -h / 2 + 26, 12, h - 26), 'umber', edge=2, rim=1.2, glow=.5)
        hide(c, spline([(x - 8, -h / 2 + 2, 1), (x + 2, -h / 2 + 18), (x - 8, -h / 2 + 32, 1), (x - 18, -h / 2 + 18)]), 'white', edge=1.6, rim=1)
        for dy in (26, fh - 14):
            hide(c, rect(x - 17, y + dy - 6, 22, 11), 'gold', edge=1.6, rim=.8)
    return f


def silhouette(c, person, x, y, k, colour, a):
    who, stance = person
    def draw(g):
        g.push_group(); who.draw(g, x, y, stance, k, False); m = g.pop_group()
        use(g, colour); g.mask(m)
    layer(c, draw, 0, a)


def pennant(on=False):
    """A row of the invitation list: a pennant on a pole, unfurled for players who can be invited."""
    def f(c, w, h):
        q = spline([(4 - w / 2, 4 - h / 2, 1), (0, 9 - h / 2), (w / 2 - 4, 4 - h / 2, 1), (w / 2 - 36, 0, 1), (w / 2 - 4, h / 2 - 4, 1),
            (0, h / 2 - 9), (4 - w / 2, h / 2 - 4, 1)])
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=9, alpha=.8)
        hide(c, q, 'verm' if on else '#4A342A', edge=2.6, rim=1.5 if on else .9, glow=.45 if on else .14, depth=.5,
            cuts=lambda c: stroke(c, moved(q, 0, 0, 0, .975, .80), 'lamp', 1, .85 if on else .3))
    return f


def pole(c, w, h):
    hide(c, rect(-6.5, 12 - h / 2, 13, h - 26), 'umber', edge=2.2, rim=1.3, glow=.5)
    hide(c, disc(0, 14 - h / 2, 12), 'gold', edge=1.8, rim=1.1)
    hide(c, notch(-26, h / 2 - 20, 52, 18, 5), 'soot', edge=2, rim=1.1)


def drum(c, w, h):
    """A drum that shows the waiting time during matchmaking. The layout writes on its skin, which is above the middle
    of the frame."""
    y = 166 - h / 2
    halo(c, 0, y, 186, '#FFB648', .8, .3)
    for s in (1, -1):
        hide(c, taper([(s * 60, y + 60), (s * 128, y + 230)], [22, 15]), 'umber', edge=2.6, rim=1.4, glow=.4)
    hide(c, notch(-118, y + 170, 236, 18, 5), 'umber', edge=2.4, rim=1.2, glow=.3)
    hide(c, disc(0, y, 162), 'verm', edge=3.6, rim=2, glow=.5)
    for i in range(28):
        a = i * TAU / 28
        hide(c, disc(math.cos(a) * 145, y + math.sin(a) * 145, 6), 'gold', edge=1.4, rim=.6, glow=.8)
    paper(c, disc(0, y, 128), '#FFFBEE', '#F8D89A', '#C8743A'); stroke(c, disc(0, y, 128), 'ink', 3)
    stroke(c, disc(0, y, 117), 'verm', 1.8)
    for s in (1, -1):
        fill(c, moved(cloud(0, 82, 34, 1, .2), 0, y, 0, s, 1), 'verm', .5)


def three(c, w, h):
    """The silhouettes of a team of three. The layout mirrors and darkens the same frame for the unknown opponents."""
    for id, x, y, k in ((5, -128, -34, 1.0), (4, -12, -14, 1.1), (1, 98, 12, 1.22)):
        who, stance = portraits.PEOPLE[id]
        who.draw(c, x, h / 2 - 26 + y, stance, k, False)


def standard(c, w, h):
    """The flag behind the player's badge."""
    hide(c, rect(-6, 4 - h / 2, 12, h - 8), 'umber', edge=2, rim=1.2, glow=.5)
    y = 30 - h / 2
    hide(c, rect(-146, y, 292, 13), 'umber', edge=2, rim=1.2, glow=.5)
    for s in (1, -1):
        hide(c, disc(s * 148, y + 6, 11), 'gold', edge=1.6, rim=1)
    q, r = [poly([(-a, y + b), (a, y + b), (a, y + d), (0, y + e), (-a, y + d)]) for a, b, d, e in ((128, 12, 302, 348), (114, 26, 292, 332))]
    layer(c, lambda g: fill(g, q, '#FFB648'), blur=14, alpha=.6)
    hide(c, q, 'verm', edge=3, rim=1.7, glow=.5, cuts=lambda c: (stroke(c, r, 'lamp', 1.6, .9),
        stroke(c, meander(-103, y + 34, 15, 12), 'lamp', 1.3, .8)))
    halo(c, 0, y + 150, 120, 'lamp', .8)


def taken(word, dye):
    """The captured flag, for the result screen."""
    def f(c, w, h):
        c.translate(-w * .18, h / 2 - 6); c.rotate(math.radians(-4)); P.banner(word, dye, 380, 118)(c, S.HOURS['day'])
    return f


def place(n):
    """A small metal flag at the end of a row in the ranking, in a different colour for each rank."""
    def f(c, w, h):
        q = poly([(3 - w / 2, 3 - h / 2), (w / 2 - 3, 3 - h / 2), (w / 2 - 27, 0), (w / 2 - 3, h / 2 - 3), (3 - w / 2, h / 2 - 3)])
        hide(c, q, ('gold', 'ash', 'clay', 'soot')[n - 1], edge=2.4, rim=1.4, glow=.5 if n < 4 else .15)
    return f


def cushion(c, w, h):
    """A cushion, on which the reward screen shows the badge of the player's rank."""
    hide(c, spline([(-150, 0, 1), (-118, -28), (0, -36), (118, -28), (150, 0, 1), (112, 26), (0, 32), (-112, 26)]), 'verm', edge=2.8, rim=1.5,
        glow=.5, cuts=lambda c: [fill(c, cloud(s * 78, 2, 24, s, .22), 'lamp', .8) for s in (1, -1)])
    for s in (1, -1):
        hide(c, taper([(s * 150, 0), (s * 170, 30)], [5, 12]), 'gold', edge=1.5)


def field(c, w, h):
    """A plan of the battle field."""
    m = 0
    c.save(); c.translate(-w / 2, -h / 2)
    S.mountains(c, [(90, 80, 90), (250, 54, 80), (480, 64, 86), (640, 84, 90)], w, h / 2 + 22, '#3F7A78', .30, 6, depth=20, rough=2, lines=2)
    c.restore()
    stroke(c, spline([(20 - w / 2, m + 34), (-170, m + 26), (0, m + 38), (170, m + 26), (w / 2 - 20, m + 34)], False), '#D9A860', 30, .6)
    for i, x in enumerate((-330, -220, -118, 118, 220, 330)):
        dye = 'verm' if i < 3 else 'indigo'
        s = 104 if i in (0, 5) else 76
        fill(c, moved(disc(0, 0, 1), x, m + 36, 0, 36, 8), 'ink', .3)
        c.save(); c.translate(x, m + 2); c.scale(s / 64, s / 64); banner(c, dye, '旗') if i in (0, 5) else F.statue(dye)(c); c.restore()
    for s in (1, -1):
        c.save(); c.translate(-s * 38, m + 12); F.arrow('verm' if s > 0 else 'indigo', 0 if s > 0 else 180)(c, 50, 40); c.restore()


def ring(lit):
    """A ring around the countdown until a defeated player revives."""
    return lambda c, w, h: (stroke(c, disc(0, 0, w / 2 - 10), 'lamp' if lit else 'umber', 10, 1 if lit else .9),
        [stroke(c, disc(0, 0, w / 2 - r), 'ink', 2) for r in (() if lit else (3, 17))])


ROWS = [
    ('flag_seat', 352, 470, seat()), ('flag_seat_off', 352, 470, seat(False)),
    ('flag_pennant', 588, 104, within(pennant(), 568, 84)), ('flag_pennant_on', 588, 104, within(pennant(True), 568, 84)),
    ('flag_pole', 60, 430, pole), ('flag_drum', 376, 424, drum), ('flag_three', 400, 270, three),
    ('flag_standard', 330, 416, standard), ('flag_taken_blue', 260, 420, taken('青', 'indigo')),
    ('flag_taken_red', 260, 420, taken('赤', 'verm')),
    ('flag_won', 450, 110, band('胜利')), ('flag_lost', 450, 110, band('败北', 'ash_d')),
    *[('flag_place_%d' % n, 118, 72, place(n)) for n in (1, 2, 3, 4)],
    ('flag_cushion', 360, 90, cushion), ('flag_field', 780, 190, field),
    ('flag_ring', 250, 250, ring(True)), ('flag_ring_off', 250, 250, ring(False)),
    ('flag_fallen', 60, 60, stamp('败')), ('flag_seal', 40, 40, seal_mark('', 'verm')),
]

if __name__ == '__main__':
    write('res/ui/flags', ROWS, 256)
