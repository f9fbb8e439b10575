#!/usr/bin/python3
"""Draws the hunt: the pictures of its two hunting grounds, the stretched hides that frame them on the entrance screen,
and ui/hunt with the bow, the net and the frost. Each frame is drawn around its middle by a function f(c, w, h)."""
from backdrops import painted
from fx import *
import beasts as B
import moves
import props as R
import scenery as S
from pieces import write
from sheet import ROOT

W, HIGH = 1136, 640
GAME = dict(rabbit=(B.rabbit, .95), deer=(B.deer, 1.05), boar=(B.boar, 1.3), bear=(B.bear, 1.5))
RUN = [p for _, p in moves.steed()['run']['keys']]
LANES = ((512, .7), (416, .55), (371, .4), (320, .3))                     # the nearest first: y of the animals' feet, and their scale


def slope(c, snow=False):
    """A hunting ground: four strips of meadow behind one another, the last one at the edge of the wood."""
    t, seed = S.HOURS['snow' if snow else 'grove'], 5 if snow else 3
    S.sky_of(c, t, W, (640, 130, 60), S.peaks('steep', 3, 190, 150), 3, seed)
    c.save(); c.translate(0, -196)
    things = [(x, R.old_pine, k) for x, k in ((60, 1.0), (240, .8), (330, 1.1), (560, .7), (760, 1.05), (930, .8),
        (1080, 1.15))] if snow else \
        [(40, R.bamboo(9, 230, 190, 1)), (330, R.bamboo(7, 190, 160, 3)), (820, R.bamboo(8, 220, 180, 5)),
            (1090, R.bamboo(9, 250, 170, 7))]
    R.place(c, t._replace(near=mix(t.mid, t.mist, .2), cut=mix(t.cut, t.mid, .3)), things, 480, W); c.restore()
    S.band(c, 288, 34, t.mist, .9, W)
    rnd = random.Random(seed)
    far, near = ((t.mist, t.floor) if not snow else ('#FFFBF0', '#E8DCD8'))
    for i, (top, k) in enumerate(((286, .3), (338, .42), (386, .58), (446, 1), (560, 1.3))):
        f = spline([(-20, top + 8, 1)] + [(x, top + rnd.uniform(-9, 9) * k) for x in range(90, W, 190)] +
            [(W + 20, top + 4, 1), (W + 20, HIGH + 20, 1), (-20, HIGH + 20, 1)])
        low = mix(mix(far, near, i / 4), t.dark, (.08, .14, .20, .30, .56)[i])
        stroke(c, f, 'glow', 1.6, .6)
        wash(c, f, mix(mix(far, near, i / 4), t.dark, (.0, .04, .07, .10, .34)[i]), low, top, top + 120)
        for _ in range(60 if i < 4 else 40):                # tufts along the edge
            x = rnd.uniform(0, W); l = rnd.uniform(10, 24) * k
            for d in (-.5, 0, .5):
                fill(c, taper([(x, top + 6), (x + d * l * .4, top + 4 - l * .6), (x + d * l, top + 2 - l)],
                    [2.4 * k, 1.8 * k, .2]), mix(t.mid, t.dark, .2 + .1 * i), .55)
        for _ in range(0 if snow else 5):
            x, s = rnd.uniform(0, W), rnd.uniform(16, 34) * k
            c.save(); c.translate(x, top + 26 * k); R.rock(s, i)(c, t._replace(near='#5E7A84', cut='#D8E8E0'))
            c.restore()


def quarry(c, kind, x, lane, left=False, moment=0):
    make, size = GAME[kind]
    y, k = LANES[lane]
    k *= size * 1.25
    layer(c, lambda g: fill(g, moved(disc(0, 0, 1), x, y, 0, 62 * k, 8 * k), 'ink'), blur=4, alpha=.42)
    make().draw(c, x, y, RUN[moment], k, left)


def ground(snow):
    def f(c):
        slope(c, snow); S.vignette(c, W, HIGH, .42, '#1A1C10', (.5, .5))
    return f


VIEW = (392, 280)


def view(snow, game):
    """The picture of a hunting ground for the entrance screen."""
    def f(c):
        k = VIEW[1] / 470
        c.translate((VIEW[0] - W * k) / 2, -64 * k); c.scale(k, k)
        slope(c, snow)
        for it in game:
            quarry(c, *it)
    return f


# ---------------------------------------------------------------- the entrance

def stretched(on):
    """A hide that is tied into a frame of poles. The picture of the hunting ground is visible through its hole."""
    def f(c, w, h):
        w, h = 380, 268
        hide_ = spline([(-w / 2, -h / 2, 1), (-w * .2, -h / 2 + 12), (0, -h / 2 - 3), (w * .2, -h / 2 + 12),
            (w / 2, -h / 2, 1), (w / 2 - 12, -h * .15), (w / 2 - 2, h * .1), (w / 2 - 14, h * .3), (w / 2, h / 2, 1),
            (w * .2, h / 2 - 12), (0, h / 2 + 2), (-w * .2, h / 2 - 12), (-w / 2, h / 2, 1), (-w / 2 + 14, h * .3),
            (-w / 2 + 2, h * .1), (-w / 2 + 12, -h * .15)])
        c.save(); c.new_path(); rect(-w / 2 - 12, -h / 2 - 12, w + 24, h + 24)(c); hide_(c)
        c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); c.clip(); c.set_fill_rule(cairo.FILL_RULE_WINDING)
        fill(c, rect(-w, -h, 2 * w, 2 * h), '#7A3A1C' if on else '#241812'); c.restore()
        for s in (-1, 1):
            hide(c, moved(rect(-9, -h / 2 - 40, 18, h + 80), s * (w / 2 + 16), 0, s * 1.5), 'umber', edge=2.4, rim=1.6,
                glow=.5)
            hide(c, rect(-w / 2 - 44, s * (h / 2 + 16) - 9, w + 88, 18), 'umber', edge=2.4, rim=1.6, glow=.5)
        for i in range(9):                                  # the cord
            t = i / 8 - .5
            for s in (-1, 1):
                for a, b in (((t * w * .92, s * (h / 2 - 8)), (t * w * .92 + 9, s * (h / 2 + 20))),
                        ((s * (w / 2 - 8), t * h * .92), (s * (w / 2 + 20), t * h * .92 + 9))):
                    stroke(c, poly([a, b], False), 'lamp' if on else 'dusk', 2.6)
        if on:
            stroke(c, hide_, 'verm', 9); stroke(c, hide_, 'lamp', 4)
        stroke(c, hide_, 'ink', 2.4)
    return f


# ---------------------------------------------------------------- bow, net and frost

def bow(c, w, h):
    """A bow seen from behind. The grip is in the middle of the frame."""
    hide(c, taper([(-318, 96), (-250, 40), (-120, -12), (0, -26), (120, -12), (250, 40), (318, 96)],
        [8, 20, 27, 30, 27, 20, 8]), 'verm_d', edge=3.4, rim=2.4, glow=.6)
    for s in (-1, 1):
        for px, py, t in ((196, 16, 24), (104, -14, 10)):
            hide(c, moved(rect(-9, -18, 18, 36), s * px, py, s * t), 'gold', edge=2, rim=1.2, glow=.7)
        hide(c, moved(spline([(0, 12, 1), (16, -4), (10, -24, 1), (-4, -14)]), s * 318, 96, 0, s, 1), 'gold', edge=2,
            rim=1.2, glow=.6)
    hide(c, notch(-34, -48, 68, 46, 7), 'ink', rim=1.8, edge=2)
    for i in range(5):
        stroke(c, poly([(-30, -42 + i * 9), (30, -38 + i * 9)], False), 'lamp', 1.4, .6)


def arrow(c, w, h):
    """An arrow. The middle of its frame is the point that lies on the bow's grip."""
    hide(c, poly([(-5, -118), (5, -118), (6, 180), (-6, 180)]), 'clay', edge=1.8, rim=1.4, glow=.5)
    hide(c, spline([(0, -176, 1), (17, -124), (6, -112, 1), (-6, -112, 1), (-17, -124)]), 'white', edge=2.6, rim=1.6,
        glow=.4)
    stroke(c, poly([(0, -162), (0, -116)], False), 'ink', 1.6)


def sight(c, w, h):
    r = 40
    halo(c, 0, 0, r * 1.3, 'lamp', .55)
    for col, wide in (('ink', 8), ('verm', 4.6), ('glow', 1.6)):
        stroke(c, disc(0, 0, r), col, wide)
        for a in (0, PI / 2, PI, PI * 1.5):
            stroke(c, poly([(math.cos(a) * k, math.sin(a) * k) for k in (r - 14, r + 13)], False), col, wide)
    fill(c, disc(0, 0, 4), 'verm')


def net(on):
    def f(c, w, h):
        halo(c, 0, 0, w * .5, '#9FD8F0', .8 if on else .5)
        c.scale(1.45, 1.45)
        for i in range(8):
            hide(c, disc(math.cos(i * PI / 4 + .39) * 31, math.sin(i * PI / 4 + .39) * 31, 4.6), 'ink', edge=1.6)
        hide(c, disc(0, 0, 31), 'ink', rim=1.6); hide(c, disc(0, 0, 26), 'lamp' if on else 'indigo', glow=.8)
        for a in range(0, 180, 30):
            stroke(c, moved(poly([(-24, 0), (24, 0)], False), 0, 0, a), 'glow', 1.8)
        for r in (8, 16, 24):
            stroke(c, disc(0, 0, r), 'glow', 1.8)
        for i in range(8):
            hide(c, disc(math.cos(i * PI / 4) * 24, math.sin(i * PI / 4) * 24, 3), 'white', edge=1)
    return f


def ice(c, w, h):
    """A block of ice that fills its frame, drawn over a frozen animal."""
    a, b = w / 2 - 3, h / 2 - 3
    f = poly([(-a, b * .7), (-a * .86, -b * .6), (-a * .3, -b), (a * .4, -b * .92), (a * .96, -b * .5), (a, b * .7),
        (a * .3, b), (-a * .5, b)])
    stroke(c, f, '#FFFFFF', 5, .9); fill(c, f, '#9FD8F0', .46); stroke(c, f, '#3E7EA6', 2, .8)
    stroke(c, poly([(-a * .86, -b * .6), (-a * .2, -b * .3), (a * .96, -b * .5)], False), '#FFFFFF', 2.4, .8)
    stroke(c, poly([(-a * .2, -b * .3), (-a * .3, b)], False), '#FFFFFF', 2.4, .6)


def frost(c, w, h):
    """Ice crystals that grow from the upper edge of the screen."""
    rnd = random.Random(4)
    for _ in range(34):
        f = moved(poly([(-6, 4), (0, rnd.uniform(30, h - 8)), (6, 4)]), rnd.uniform(-w / 2, w / 2), -h / 2,
            rnd.uniform(-26, 26))
        fill(c, f, '#E8F8FF', .62); stroke(c, f, '#7FB8D8', 1, .6)


def trophy(c, w, h):
    """A plaque below a stag's antlers; the layout writes on it."""
    c.translate(0, -h / 2 - 2)
    c.save(); c.translate(0, 128); c.scale(.78, .78)
    for s in (1, -1):
        f = both(taper([(8, 0), (46, -44), (120, -64), (186, -128)], [17, 15, 12, 3]),
            taper([(60, -50), (64, -96), (48, -128)], [12, 9, 2]),
            taper([(112, -62), (126, -106), (116, -146)], [11, 8, 2]),
            taper([(150, -92), (186, -92), (214, -76)], [9, 7, 2]))
        hide(c, moved(f, 0, 0, 0, s, 1), 'white', edge=2.2, rim=2, glow=.5)
    c.restore()
    q = lambda m: spline([(m - 190, 122 + m, 1), (190 - m, 122 + m, 1), (206 - m, 190), (166 - m, 262 - m * .7),
        (0, 288 - m, 1), (m - 166, 262 - m * .7), (m - 206, 190)])
    hide(c, q(0), 'umber', edge=3.4, rim=2.2, glow=.5, cuts=lambda c: stroke(c, q(13), 'lamp', 1.6, .8))


ROWS = [
    ('hunt_frame', 476, 356, stretched(False)), ('hunt_frame_on', 476, 356, stretched(True)),
    ('hunt_bow', 690, 250, bow), ('hunt_arrow', 44, 364, arrow),
    ('hunt_sight', 110, 110, sight), ('hunt_net', 110, 110, net(False)),
    ('hunt_net_on', 110, 110, net(True)), ('hunt_ice', 200, 170, ice), ('hunt_frost', 700, 110, frost),
    ('hunt_trophy', 424, 296, trophy),
    *[('hunt_num_%d' % n, 150, 200, lambda c, w, h, n=n: digits(c, str(n), 0, 0, 190, 'glow', 'gold')) for n in range(6)],
]
MAP = """<map version="1.10" orientation="orthogonal" width="1" height="1" tilewidth="%d" tileheight="%d">
%s</map>
"""
GROUND = """<tileset firstgid="%d" name="hunt_%d" tilewidth="%d" tileheight="%d" tilecount="1" columns="1"><image source="hunt_%d.jpg"/></tileset>
<layer name="%d" width="1" height="1"><data encoding="csv">%d</data></layer>
"""

PIXELS = 1818, 1024                                         # size of a ground's picture

if __name__ == '__main__':
    write('res/ui/hunt', ROWS, 256)
    for i, game in ((1, [('deer', 660, 1, False, 0), ('rabbit', 420, 0, False, 2), ('boar', 400, 2, False, 1)]),
            (2, [('bear', 600, 1, False, 0), ('rabbit', 380, 0, False, 2), ('boar', 760, 2, True, 1)])):
        painted(ground(i == 2), 'res/map/hunt_%d.jpg' % i, 1.6, W, 0, 82)
        painted(view(i == 2, game), 'res/images/hunt/%d.jpg' % i, 1.5, VIEW[0], 0, 84, VIEW[1])
    (ROOT / 'res/map/41990002.tmx').write_text(MAP % (*PIXELS, ''.join(GROUND % (i, i, *PIXELS, i, i, i) for i in (1, 2))))
