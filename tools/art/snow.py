"""Objects in the snowy north, made like those of props.py. Everything is white and indigo, because the snow is the only
source of light."""
from contextlib import contextmanager
from props import *

# The cold version of each dye
COLD = dict(ink='#131A38', soot='#232E58', umber='#45568A', clay='#8C9DC6', paper='#E9EEF8', glow='#FDFEFF',
    lamp='#D3E0F8',
    dusk='#8FA0C8', verm='#3D5596', verm_d='#26366C', jade='#5B7BB4', jade_d='#2C447C', gold='#A9BCE2',
    gold_d='#5F74A8',
    ash='#98A7CC', white='#EEF3FC',
    # colours of light and walls that aren't in the palette
    **{'#FFF9E6': '#FDFEFF', '#FFFAE8': '#FDFEFF', '#FFC870': '#B4C8F0', '#B98450': '#7389BE', '#C99B62': '#8FA3D2',
        '#3F4A46': '#26356C'})
HOURS.update(firstlight=Tones('#FFFEF8', '#C2CEE6', '#5A6CA2', '#8F9FC8', '#6576AA', '#2E3A6A', '#E6EEFF', '#F3F5FB',
    '#FAFBFC', '#8A9AC6', '#151C3C', '#FDFEFF', '#FFFFFC'), noon=Tones('#FFFFFB', '#E3E9F3', '#A3B2D4', '#B2BFDC',
    '#8D9CC6', '#46568E', '#F4F8FF', '#FAFBFD', '#FFFFFB', '#A6B4D8', '#202B58', '#FFFFFF', '#FFFFFD'),
    latesun=Tones('#F3F8FF', '#86ACE0', '#1F4488', '#6F97D2', '#4470B6', '#173870', '#D4E6FF', '#DCEAFB', '#E2EEFC',
    '#4470B4', '#0B1F44', '#FBFDFF', '#F6FAFF'), nightfall=Tones('#F0EBFA', '#9A94CA', '#322E68', '#7570AE', '#55509A',
    '#26225A', '#DCD6F8', '#DCD8F0', '#E8E6F6', '#5C58A2', '#12103A', '#FAF8FF', '#F4F2FC'), midnight=Tones('#D6DFF2',
    '#7C8EBC', '#1A2248', '#5A6A9C', '#3C4A7E', '#161E42', '#B8C8EC', '#A4B2D6', '#D3DBEC', '#36426E', '#0A0F28',
    '#EEF3FC', '#E6ECF8'), blizzard=Tones('#EEF5FD', '#6883B4', '#0D1A3E', '#4F6A9E', '#33508A', '#0F1E46', '#C8DAF6',
    '#C4D4EA', '#DFE9F5', '#3E5A92', '#060E26', '#F8FBFF', '#F4F8FE'), whiteout=Tones('#FFFFFE', '#F6F8FB', '#D6DEEC',
    '#CBD5E8', '#A9B7D6', '#5A6A9C', '#FFFFFF', '#FFFFFE', '#FFFFFE', '#C0CCE2', '#39477C', '#FFFFFF', '#FFFFFF'),
    blue=Tones('#E4EEFA', '#5F80BE', '#14265A', '#4564A2', '#2F4A88', '#16265A', '#B9CEF4', '#B8CAE8', '#DCE6F6',
    '#3A5696', '#0A1434', '#F6FAFF', '#EEF4FD'))


@contextmanager
def dyes(changed):
    """While this context is active, drawings get other colours for the given names."""
    kept = dict(COLOURS), dict(LIGHT)
    changed = dict(changed)
    COLOURS.update(changed); LIGHT.update({n: mix(v, '#FFFFFF', .42) for n, v in changed.items() if n in LIGHT})
    try:
        yield
    finally:
        for table, old in zip((COLOURS, LIGHT), kept):
            table.clear(); table.update(old)


# ---------------------------------------------------------------- snow

def drift(w=160, h=50, seed=1):
    """A snowdrift."""
    def f(c, t):
        rnd = random.Random(seed)
        q = rnd.uniform(-.1, .1)
        g = spline([(-w / 2, 5, 1), (-w * .32, -h * .42), (w * (q - .08), -h), (w * (q + .14), -h * .82),
            (w * .34, -h * .3), (w / 2, 5, 1)])
        stroke(c, g, t.mid, 1.5, .45); wash(c, g, mix(t.snow, t.mid, .22), t.snow)
        for k in (.3, .55):
            stroke(c, spline([(-w * .36, -h * .2 * k), (w * q, -h * (1 - k * .6)), (w * .3, -h * .2 * k)], False),
                t.mid, 1.2, .28)
    return f


def cap(x, y, w, h=9, seed=0):
    """Snow on an edge that is w wide."""
    rnd = random.Random(seed + w)
    low = [(x + w * (.86 - i * .18), y + rnd.uniform(1, 5)) for i in range(5)]
    return spline([(x - 4, y + 2, 1), (x + w * .1, y - h * .7), (x + w * .45, y - h), (x + w * .85, y - h * .72),
        (x + w + 4, y + 2, 1), *low])


def snow_wall(h=172, step=96):
    """The wall of cleared snow behind the road, as high as a man."""
    def f(c, t, w):
        n = round(w / step)
        top = lambda x: TOP - h - 12 * math.sin(x / w * TAU * 3) - 7 * math.sin(x / w * TAU * 8 + 1)
        line = [(x, top(x)) for x in range(-20, w + 21, 10)]
        g = poly([(-20, TOP + 12), *line, (w + 20, TOP + 12)])
        wash(c, g, mix(t.snow, t.mid, .52), mix(t.snow, t.mid, .04), TOP - h, TOP)
        c.save(); c.new_path(); g(c); c.clip()
        for k in (.2, .38, .58, .8):                # a line for each snowfall
            stroke(c, poly([(x, y + h * k + 4 * math.sin(x / w * TAU * 11 + k * 9)) for x, y in line], False), t.mid,
                1.6, .34 - .2 * k)
        rnd = random.Random(5)
        for i in range(n):                          # marks of shovels
            x = (i + .5) * w / n + rnd.uniform(-9, 9)
            y = top(x) + rnd.uniform(16, 40)
            stroke(c, poly([(x, y), (x - 2, y + rnd.uniform(40, 90))], False), t.mid, 2, .3)
            fill(c, curl(x + 34, y + 48, 8, w=.24), t.mid, .26)
        c.restore()
        lip = [(x, y + 10 + 5 * math.sin(x / w * TAU * 21)) for x, y in line]
        fill(c, poly([(x, y - 5) for x, y in line] + lip[::-1]), t.snow)
        stroke(c, poly([(x, y - 5) for x, y in line], False), t.mid, 1.4, .5)
    return f


def swept(ruts=True, arcs=True):
    """Swept snow with the tracks of sleds."""
    def f(c, t, w):
        ground(c, t, w)
        def marks(c):
            rnd = random.Random(8)
            for i in range(w // 96 if arcs else 0):
                x, y, r = i * 96 + rnd.uniform(-20, 20), rnd.choice((500, 524, 556, 596)), rnd.uniform(40, 64)
                for k in range(7):
                    q = moved(spline([(-r, 8), (-r * .3, -5), (r * .5, -4), (r, 7)], False), x, y + k * 2.6, 0, 1, .8)
                    stroke(c, q, t.dark, 1.1, .30 - .03 * k)
        around(marks, w)(c)
        for y, k in ((499, .8), (541, 1), (592, 1.3)) if ruts else ():
            for d in (0, 9 * k):
                stroke(c, poly([(0, y + d), (w, y + d)], False), t.dark, 2.6 * k, .42)
                stroke(c, poly([(0, y + d + 2 * k), (w, y + d + 2 * k)], False), t.snow, 1.4 * k, .9)
    return f


def written(c, t, w):
    """Snow with patterns from the wind."""
    ground(c, t, w)
    def lines(c):
        rnd = random.Random(11)
        for i in range(w // 42):
            y = 490 + 140 * rnd.random()
            x, k = rnd.uniform(0, w), (y - 440) / 60
            for j in range(rnd.choice((2, 3, 5))):
                l = rnd.uniform(24, 60) * k
                fill(c, taper([(x, y), (x + l * .3, y - 5 * k), (x + l * .6, y + 3 * k), (x + l, y - 2 * k)],
                    [.3, 2 * k, 1.4 * k, .3]), t.dark, .34)
                x += l + 8 * k
    around(lines, w)(c)


def trodden(at=(760, 1440, 2120), r=250):
    """Snow with semicircles of footprints, where somebody has walked up and down for a long time."""
    def f(c, t, w):
        snowfield(c, t, w)
        def half(c):
            rnd = random.Random(3)
            for x in at:
                c.save(); c.translate(x, 484); c.scale(1, .46)
                for k in range(5):
                    stroke(c, lambda c, k=k: c.arc(0, 0, r * (.62 + .09 * k), .05, PI - .05), t.dark, 13, .10 + .03 * k)
                for i in range(46):                 # footprints
                    a, q = rnd.uniform(.1, PI - .1), r * rnd.uniform(.6, 1)
                    fill(c, moved(disc(0, 0, 1), math.cos(a) * q, math.sin(a) * q, math.degrees(a) + 90, 9, 5), t.dark,
                        .42)
                c.restore()
        around(half, w)(c)
    return f


def downhill(c, t, w):
    """A snowy slope with tracks that run down."""
    ground(c, t, w)
    def tracks(c):
        rnd = random.Random(6)
        for i in range(w // 120):
            x, l = i * 120 + rnd.uniform(-20, 20), rnd.uniform(240, 400)
            y = rnd.uniform(482, 560)
            for d in (0, 11):
                stroke(c, poly([(x + d, y), (x + l + d, y + l * .26)], False), t.dark, 2.4, .32)
                stroke(c, poly([(x + d + 1, y + 2.4), (x + l + d, y + l * .26 + 2.4)], False), t.snow, 1.4, .8)
    around(tracks, w)(c)


def slopes(c, t, w, base, a, seed):
    """Hills that all slope to the same side, one behind the other."""
    rnd = random.Random(seed)
    n = max(3, round(w / 420))
    def draw(c):
        for i in sorted(range(n), key=lambda i: i * 7 % n):
            x, h, l = (i + rnd.uniform(0, .3)) * w / n, rnd.uniform(170, 290), rnd.uniform(620, 820)
            g = spline([(x - 150, base + 50, 1), (x - 60, base - h * .7), (x, base - h, 1),
                (x + l * .4, base - h * .52), (x + l, base + 50, 1)])
            gr = cairo.LinearGradient(0, base - h, 0, base + 20)
            gr.add_color_stop_rgba(0, *fade(t.far, a)); gr.add_color_stop_rgba(1, *fade(mix(t.far, t.mist, .8), a))
            c.new_path(); g(c); c.set_source(gr); c.fill()
            fill(c, taper([(x - 4, base - h - 2), (x + l * .2, base - h * .74), (x + l * .4, base - h * .51),
                (x + l * .8, base - h * .06)], [2, 13, 9, 1]), t.snow, .9 * a + .1)
            for k in (.16, .3, .46):
                stroke(c, poly([(x + l * k * .4, base - h * (.86 - k * .5)), (x + l * (k * .4 + .3),
                    base - h * (.46 - k * .5))], False), t.snow, 1.6, .5 * a)
    around(draw, w)(c)


def stone(s=40, seed=1):
    """A dark stone with a cap of snow."""
    def f(c, t):
        rock(s, seed)(c, t)
        g = spline([(-s * 1.02, -s * .42, 1), (-s * .5, -s * .98), (s * .1, -s * 1.04), (s * .62, -s * .66),
            (s * .98, -s * .18, 1), (s * .5, -s * .4), (s * .1, -s * .52), (-s * .4, -s * .4)])
        fill(c, g, t.snow or t.pale)
    return f


def leaning(thing, turn):
    return lambda c, t: (c.rotate(math.radians(turn)), thing(c, t))


def icicles(w=300, l=40, seed=1):
    """Icicles on an edge that begins at the origin."""
    def f(c, t):
        rnd = random.Random(seed)
        x = 0
        while x < w:
            d, h = rnd.uniform(7, 15), l * rnd.uniform(.25, 1) ** 1.6
            g = poly([(x, -2), (x + d, -2), (x + d * .55, h)])
            stroke(c, g, t.mid, 1, .6); wash(c, g, mix(t.snow, t.mid, .25), t.snow); x += d + rnd.uniform(0, 7)
    return f


def steam(h=200, s=20, lean=50, seed=1, a=.7):
    """Steam that rises."""
    return lambda c, t: smoke(h, s, lean, seed, a)(c, t._replace(near=mix(t.pale, t.mid, .2), cut=t.mid))


# ---------------------------------------------------------------- boards and tools

def board(lines, w=120, size=21, h=112, upright=False):
    """A notice on two posts: dark text on white, with snow on top."""
    def f(c, t):
        high = size * 1.25 * (max(map(len, lines)) if upright else len(lines)) + 20
        contact(c, w * .5)
        for x in (-w * .36, w * .36):
            fill(c, taper([(x, 4), (x, -h - 4)], [8, 6]), t.near)
        g = rect(-w / 2, -h - high + 26, w, high)
        stroke(c, g, t.near, 7); lit(c, g, t.pale, .06, 0); stroke(c, rect(-w / 2 + 6, -h - high + 32, w - 12,
            high - 12), t.mid, 1.1, .7)
        for i, line in enumerate(lines):
            if upright:
                for j, ch in enumerate(line):
                    text(c, ch, (len(lines) / 2 - i - .5) * size * 1.35, -h - high + 38 + size * (.5 + 1.22 * j), size,
                        t.near, .5)
            else:
                text(c, line, 0, -h - high + 36 + size * (.5 + 1.25 * i), size, t.near, .5)
        fill(c, cap(-w / 2 - 3, -h - high + 24, w + 6, 15), t.snow); stroke(c, cap(-w / 2 - 3, -h - high + 24, w + 6,
            15), t.mid, 1, .4)
    return f


def broom(h=150, turn=14):
    """A bamboo broom that stands upside down."""
    def f(c, t):
        contact(c, 20); c.rotate(math.radians(turn))
        fill(c, taper([(0, 4), (0, -h * .62)], [5.4, 4.6]), t.near)
        rnd = random.Random(2)
        for i in range(17):
            a = (i / 16 - .5) * 58 + rnd.uniform(-3, 3)
            l = h * rnd.uniform(.44, .56)
            x, y = math.sin(math.radians(a)) * l, -h * .56 - math.cos(math.radians(a)) * l
            fill(c, taper([(0, -h * .54), (x * .5, -h * .56 - (l * .55)), (x, y)], [4, 3, .6]), t.near)
        for y in (-h * .6, -h * .66):
            stroke(c, poly([(-7, y), (7, y)], False), t.cut, 2.2)
    return f


def bundle(x, y, w, h, t, kind=0, seed=0):
    """A folded quilt with its side and pattern."""
    def f(c):
        r = min(h * .5, 11)
        g = spline([(x - w / 2 + r, y), (x - w / 2, y - h * .28), (x - w / 2, y - h * .72), (x - w / 2 + r, y - h),
            (x + w / 2 - r, y - h), (x + w / 2, y - h * .72), (x + w / 2, y - h * .28), (x + w / 2 - r, y)])
        dye = (t.near, t.mid, mix(t.snow, t.mid, .2), mix(t.near, t.mid, .5))[kind % 4]
        line = t.near if kind % 4 == 2 else t.cut
        stroke(c, g, t.cut if kind % 4 != 2 else t.mid, 2, .8); wash(c, g, dye, mix(dye, t.snow, .14))
        c.save(); c.new_path(); g(c); c.clip()
        stroke(c, spline([(x - w / 2 - 8, y - h * .5), (x, y - h * .42), (x + w / 2 + 8, y - h * .5)], False), line,
            1.3, .6)
        for i in range(int(w / 24)):
            u = x - w / 2 + 12 + i * 24
            if seed % 3 == 0:
                fill(c, rosette(u, y - h * .5, h * .3, 5, .5), line, .7)
            elif seed % 3 == 1:
                stroke(c, poly([(u - 9, y), (u, y - h), (u + 9, y)], False), line, 1.4, .6)
            else:
                fill(c, cloud(u, y - h * .42, h * .3, 1, .24), line, .7)
        c.restore()
    return f


def sled(load=4, turn=0):
    """A freight sled with folded quilts."""
    def f(c, t):
        contact(c, 96); c.rotate(math.radians(turn))
        for d, col in ((10, mix(t.near, t.mist, .3)), (0, t.near)):
            stroke(c, spline([(-86 + d, -4), (40 + d, -3), (82 + d, -8), (98 + d, -26), (88 + d, -38), (78 + d, -30)],
                False), col, 6)
        for x in (-66, -16, 36):
            fill(c, rect(x, -26, 6, 24), t.near)
        block(c, t, -82, -32, 150, 8)
        for i in range(load):
            w = 124 - i * 13 - i % 2 * 10
            bundle(-8 + i % 2 * 5, -32 - i * 21, w, 21, t, i, i)(c)
        stroke(c, spline([(-58, -30), (-30, -32 - load * 21), (24, -33 - load * 21), (50, -30)], False), t.near, 2.6)
        fill(c, cap(-54, -32 - load * 21, 92, 11), t.snow)
    return f


def shade(kind=0):
    """A standing shadow without a body: an adult, a child, or a very large person."""
    k = (1, .62, 1.34)[kind % 3]
    body = both(disc(0, -47, 7.4), spline([(-14, 0, 1), (-12, -26), (-8, -38), (8, -38), (12, -26), (14, 0, 1)]),
        taper([(-9, -34), (-17, -20), (-14, -8)], [6, 5, 3]), taper([(9, -34), (17, -20), (14, -8)], [6, 5, 3]))
    hat = (spline([(-14, -50, 1), (0, -62, 1), (14, -50, 1)]), disc(0, -57, 3.6), spline([(-9, -52, 1), (-8, -64),
        (8, -64), (9, -52, 1)]))[kind % 3]
    return moved(both(body, hat), 0, 0, 0, k, k)


def quilt_line(w=420, n=4, sag=20, high=0, seed=1, long=126):
    """Quilts on a line, with the shadows that they were made of."""
    def f(c, t):
        rnd = random.Random(seed)
        ps = curve([(0, 0), (w * .5, sag + high * .5), (w, high)], 40)
        stroke(c, poly(ps, False), t.near, 2)
        for i in range(n):
            x, y = ps[int(len(ps) * (i + .5) / n)]
            ww, l, kind = w / n * .8, long * rnd.uniform(.86, 1.08), rnd.choice((0, 0, 1, 2))
            d = rnd.uniform(-4, 6)
            g = spline([(x - ww / 2, y - 2, 1), (x, y + 1), (x + ww / 2, y - 2, 1), (x + ww / 2 + d, y + l * .5),
                (x + ww / 2 + d * 1.6, y + l, 1), (x + d, y + l + 5), (x - ww / 2 + d, y + l - 2, 1),
                (x - ww / 2 + d * .4, y + l * .5)])
            stroke(c, g, t.near, 3); lit(c, g, mix(t.pale, t.mid, .12 + .12 * (i % 2)), .12, 0)
            c.save(); c.new_path(); g(c); c.clip()
            fill(c, moved(shade(kind), x + d * .6, y + l * .82, 0, l / 96), t.near, .86)
            stroke(c, moved(g, x * .08, y * .08 + 4, 0, .92, .92), t.mid, 1.2, .7)
            c.restore()
            for q in (-.4, .4):
                fill(c, rect(x + ww * q - 2, y - 7, 4, 12), t.near)
    return f


def price_board(c, t):
    board(('大人　　一床', '小孩　　半床', '大两号　面议'), 172, 21, 96)(c, t)


def counter(kind='quilts', w=132):
    """A stall of the shadow traders, with a pile of quilts, a ruler and a striped roof."""
    def f(c, t):
        contact(c, w * .58)
        for s in (-1, 1):
            fill(c, rect(s * w * .46 - 3, -122, 6, 124), t.near)
        g = rect(-w / 2, -36, w, 39)
        stroke(c, g, t.cut, 2.2, .7); wash(c, g, mix(t.near, t.mid, .5), t.near)
        fill(c, cloud(0, -14, 18, 1, .2), t.cut, .8)
        if kind == 'quilts':
            for i in range(3):
                bundle(-w * .12, -36 - i * 17, w * .56, 17, t, i + 1, i)(c)
        elif kind == 'shadows':                     # rolled-up shadows by size
            for i in range(5):
                x, l = -w * .36 + i * w * .15, (64, 44, 70, 38, 58)[i]
                fill(c, taper([(x, -36), (x + 3, -36 - l)], [11, 11]), t.near)
                stroke(c, poly([(x - 5, -36 - l * .5), (x + 7, -36 - l * .5)], False), t.cut, 2)
        else:                                       # soup
            hide(c, spline([(-34, -62, 1), (18, -62, 1), (12, -36, 1), (-28, -36, 1)]), 'soot', edge=1.3, rim=.9)
            c.save(); c.translate(-8, -62); steam(110, 13, 20, 4, .8)(c, t); c.restore()
        fill(c, taper([(w * .36, -30), (w * .38, -104)], [4, 4]), t.near)
        for i in range(6):
            stroke(c, poly([(w * .37, -44 - i * 10), (w * .37 + (9 if i % 2 else 5), -44 - i * 10)], False), t.near,
                1.6)
        n, x0 = 6, -w / 2 - 12
        step = (w + 24) / n
        for i in range(n):
            a, b = x0 + i * step, x0 + (i + 1) * step
            roof_ = lambda c, a=a, b=b: (c.move_to(a * .84, -148), c.line_to(b * .84, -148), c.line_to(b, -118),
                c.curve_to(b - 2, -104, a + 2, -104, a, -118), c.close_path())
            stroke(c, roof_, t.near, 2.4); fill(c, roof_, t.pale if i % 2 else t.mid)
        fill(c, cap(-w * .46, -148, w * .92, 13, 2), t.snow); stroke(c, cap(-w * .46, -148, w * .92, 13, 2), t.mid, 1,
            .4)
    return f


def slips(n=26, h=150, seed=2):
    """A post with contracts nailed to it."""
    def f(c, t):
        rnd = random.Random(seed)
        contact(c, 22); fill(c, taper([(0, 4), (0, -h)], [13, 11]), t.near)
        fill(c, cap(-12, -h + 1, 24, 13), t.snow)
        for i in range(n):
            y, a = -h * (.18 + .78 * i / n), rnd.uniform(-34, 34) + (70 if i % 3 == 0 else -64 if i % 3 == 1 else 0)
            c.save(); c.translate(rnd.uniform(-4, 4), y); c.rotate(math.radians(a))
            g = rect(-8, 0, 16, 27)
            stroke(c, g, t.near, 1.8, .8); fill(c, g, t.pale); fill(c, moved(shade(i), 0, 24, 0, .28), t.near,
                .85); c.restore()
    return f


# ---------------------------------------------------------------- the lamp stand

def beacon(h=420, w=150, bowl=True):
    """The lamp stand: a wooden tower with a large, empty bowl on top."""
    def f(c, t):
        contact(c, w * .7)
        for i, (a, b) in enumerate(((1, .86), (.86, .74), (.74, .64))):
            y0, y1 = -h * .27 * i, -h * .27 * (i + 1)
            for s in (-1, 1):
                fill(c, taper([(s * w * .5 * a, y0 + 4), (s * w * .5 * b, y1)], [w * .1, w * .08]), t.near)
                fill(c, taper([(s * w * .2 * a, y0 + 2), (s * w * .18 * b, y1)], [w * .05, w * .045]),
                    mix(t.near, t.mist, .2))
            stroke(c, both(poly([(-w * .5 * a, y0), (w * .5 * b, y1)], False),
                poly([(w * .5 * a, y0), (-w * .5 * b, y1)], False)), mix(t.near, t.mist, .1), w * .03)
            block(c, t, -w * .56 * b, y1 - w * .05, w * 1.12 * b, w * .07); fill(c, cap(-w * .56 * b, y1 - w * .05,
                w * 1.12 * b, w * .07, i), t.snow)
        for i in range(int(h * .8 / 13)):           # a ladder
            stroke(c, poly([(-w * .06, -i * 13), (w * .06, -i * 13)], False), t.cut, 1.3, .7)
        y = -h * .81
        if bowl:
            c.save(); c.translate(0, y); c.scale(w / 150, w / 150); empty_bowl(c, t); c.restore()
    return f


def empty_bowl(c, t):
    """A bronze bowl on a lotus foot, without a light."""
    for k in (-1, -.5, 0, .5, 1):
        g = petal(k * 22, 4, 34, 20, k * 46)
        stroke(c, g, t.cut, 1.8, .7); fill(c, g, t.near)
    g = spline([(-78, -62, 1), (78, -62, 1), (66, -34), (30, -16), (-30, -16), (-66, -34)])
    piece(c, t, g, rim=2.4, a=.9, cuts=lambda c: (stroke(c, meander(-58, -54, 11, 9), t.cut, 1.4, .8),
        fill(c, cloud(0, -28, 16, 1, .2), t.cut, .8), stroke(c, spline([(40, -52), (58, -44), (50, -30)], False),
        t.snow, 4, .7)))
    fill(c, moved(disc(0, 0, 1), 0, -62, 0, 78, 9), mix(t.near, t.front, .5)); stroke(c, moved(disc(0, 0, 1), 0, -62, 0,
        78, 9), t.cut, 2.2, .9)


def queue(n=9, seed=1, note=False, step=42):
    """A queue of people with snow on their backs."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, s, kind = (i - n / 2 + .5) * step + rnd.uniform(-5, 5), rnd.uniform(.9,
                1.1), rnd.choice('fur hood straw fur'.split())
            c.save(); c.translate(x, 0); c.scale(s, s); contact(c, 20)
            body = spline([(-19, 4, 1), (-22, -34), (-17, -66), (-6, -78), (8, -78), (17, -64), (19, -30), (17, 4, 1)])
            piece(c, t, body, rim=1.6, a=.6, cuts=lambda c: (stroke(c, spline([(-20, -30), (0, -26), (20, -30)], False),
                t.cut, 1.2, .6), stroke(c, poly([(2, -70), (3, 0)], False), t.cut, 1, .4)))
            head = disc(2, -88, 11.6)
            piece(c, t, head, rim=1.6, a=.6)
            hat = {'fur': spline([(-15, -88, 1), (-16, -102), (0, -110), (17, -102), (17, -88, 1), (2, -93)]),
                'hood': spline([(-15, -74, 1), (-15, -98), (2, -111, 1), (16, -94), (9, -84, 1), (-4, -76)]),
                'straw': spline([(-25, -90, 1), (2, -112, 1), (29, -90, 1), (2, -95)])}[kind]
            piece(c, t, hat, rim=1.4, a=.6)
            fill(c, cap(-12, -102 if kind != 'straw' else -103, 27, 13, i), t.snow); fill(c, cap(-20, -66, 19, 9, i),
                t.snow)
            if note and i == n - 1:                 # the first one holds a note
                fill(c, taper([(10, -56), (26, -52), (34, -60)], [9, 8, 6]), t.near)
                g = poly([(30, -86), (56, -82), (53, -50), (28, -54)])
                stroke(c, g, t.near, 2); fill(c, g, t.pale)
                for y in (-78, -72, -60):
                    stroke(c, poly([(33, y), (50, y + 2)], False), t.near, 1.6, .8)
                fill(c, both(disc(41, -66.4, 2.6), disc(34, -67, 1.5), disc(49, -65, 1.4)), t.near)
            c.restore()
    return f


# ---------------------------------------------------------------- indoors

def low_roof(h=92, bay=240, frost=True):
    """Low, thick beams with frost on them."""
    def f(c, t, w):
        wash(c, rect(0, 0, w, h), t.front, t.near)
        n = w // bay
        for i in range(n):
            x = (i + .5) * w / n
            fill(c, poly([(x - 24, 0), (x + 24, 0), (x + 17, h + 22), (x - 17, h + 22)]), mix(t.near, t.front, .4))
            stroke(c, poly([(x - 17, h + 22), (x + 17, h + 22)], False), t.cut, 1.6, .6)
        stroke(c, poly([(0, h), (w, h)], False), t.cut, 2, .7)
        if frost:
            for i in range(n):
                c.save(); c.translate((i + .5) * w / n + 26, h); icicles(bay - 60, 30, i)(c, t); c.restore()
    return f


def wall_of_boards(w=240, h=384, window=True):
    """A wall of planks with a low window."""
    def f(c, t):
        wash(c, rect(-w / 2, -h, w + 1, h + 4), t.near, mix(t.near, t.mid, .7))
        for i in range(7):
            stroke(c, poly([(-w / 2 + i * w / 7, -h), (-w / 2 + i * w / 7, 4)], False), t.near, 2, .6)
        if window:
            g = notch(-w * .24, -168, w * .48, 92, 12)
            halo(c, 0, -120, w * .6, t.pale, .5); fill(c, g, t.pale)
            c.save(); c.new_path(); g(c); c.clip()
            stroke(c, lattice(-w * .24, -168, w * .48, 92, 5, 3), t.near, 3); fill(c, cap(-w * .26, -82, w * .52, 26,
                3), t.snow)
            c.restore(); stroke(c, g, t.near, 6)
    return f


def bunks(w=300, seed=1, floors=2):
    """Bunks with sleepers, one above the other."""
    def f(c, t):
        rnd = random.Random(seed)
        contact(c, w * .56)
        for k in range(floors):
            y = -18 - k * 92
            fill(c, rect(-w / 2, y - 84, w, 78), t.pale, .2)
            block(c, t, -w / 2, y - 8, w, 11)
            u = 146
            for i in range(int(w / u)):
                x = -w / 2 + 10 + i * u
                dye = rnd.choice((mix(t.mid, t.snow, .92), mix(t.mid, t.snow, .8), mix(t.mid, t.snow, .5), t.mid))
                fill(c, moved(disc(0, 0, 1), x + 15, y - 20, 0, 12, 11), t.pale)
                fill(c, spline([(x + 3, y - 22, 1), (x + 10, y - 35), (x + 22, y - 32), (x + 24, y - 20, 1)]), t.near)
                top = rnd.uniform(34, 46)
                g = spline([(x + 22, y - 8, 1), (x + 26, y - top * .8), (x + 60, y - top), (x + 100, y - top * .72),
                    (x + 120, y - 8, 1)])
                stroke(c, g, t.cut, 2, .6); wash(c, g, dye, mix(dye, t.snow, .25))
                c.save(); c.new_path(); g(c); c.clip()
                for q in range(4):
                    fill(c, cloud(x + 40 + q * 24, y - 19 + q % 2 * 6, 9, 1, .24), t.cut if dye != t.mid else t.snow,
                        .6)
                c.restore()
                for q in (0, 9):                    # feet
                    fill(c, spline([(x + 118 + q, y - 8, 1), (x + 117 + q, y - 24), (x + 123 + q, y - 28),
                        (x + 127 + q, y - 8, 1)]), t.pale)
                    stroke(c, spline([(x + 118 + q, y - 8), (x + 117 + q, y - 24), (x + 123 + q, y - 28),
                        (x + 127 + q, y - 8)], False), t.near, 1.4)
        for x in (-w / 2, w / 2):
            fill(c, rect(x - 5, -floors * 92 - 26, 10, floors * 92 + 30), t.near)
    return f


def stove(kind='pipe', h=398):
    """An iron stove with a pipe to the roof. With 'shirts', laundry hangs on it."""
    def f(c, t):
        contact(c, 56)
        if kind == 'pipe':
            fill(c, rect(-9, -h, 18, h - 100), t.near)
            for y in range(int(-h) + 40, -120, 62):
                block(c, t, -12, y, 24, 7)
        for x in (-34, 34):
            fill(c, taper([(x * .9, -16), (x, 4)], [10, 7]), t.near)
        g = spline([(-46, -16, 1), (-52, -62), (-34, -104), (0, -112), (34, -104), (52, -62), (46, -16, 1)])
        piece(c, t, g, rim=2.4, a=.9, cuts=lambda c: (stroke(c, meander(-40, -100, 9, 8), t.cut, 1.3, .6),))
        door = notch(-30, -78, 60, 52, 9)
        fill(c, door, t.front if kind == 'pipe' else t.pale)
        if kind == 'pipe':
            for i in range(4):
                stroke(c, poly([(-21 + i * 14, -74), (-21 + i * 14, -30)], False), t.mid, 3)
        else:
            for i in range(5):
                bundle(0, -26 - i * 10, 50, 10, t, i, i + 1)(c)
        stroke(c, door, t.cut, 2, .9)
    return f


def door(c, t):
    """A door of planks with a quilt against the cold."""
    g = rect(-58, -196, 116, 200)
    stroke(c, g, t.near, 12); lit(c, g, mix(t.pale, t.mid, .3), .1, 0)
    c.save(); c.new_path(); g(c); c.clip()
    for i in range(6):
        for j in range(10):
            fill(c, cloud(-50 + i * 22 + j % 2 * 11, -184 + j * 21, 8, 1, .25), t.near if (i + j) % 3 else t.snow, .7)
    c.restore(); block(c, t, -70, -210, 140, 13); fill(c, cap(-58, -6, 116, 13, 3), t.snow)


def coats(w=300, n=7, seed=1):
    """Hats and coats on a line."""
    def f(c, t):
        rnd = random.Random(seed)
        stroke(c, spline([(0, 0), (w / 2, 16), (w, 0)], False), t.near, 2)
        for i in range(n):
            x, l = (i + .5) * w / n, rnd.uniform(60, 84)
            dye = rnd.choice((t.near, mix(t.near, t.mid, .5), mix(t.mid, t.snow, .5)))
            g = spline([(x - 4, 10, 1), (x + 4, 10, 1), (x + 15, 20), (x + 19, l * .8, 1), (x + 12, l * .78),
                (x + 13, l + 14, 1), (x - 13, l + 14, 1), (x - 12, l * .78), (x - 19, l * .8, 1), (x - 15, 20)])
            stroke(c, g, t.cut, 1.6, .7); fill(c, g, dye); stroke(c, poly([(x, 14), (x, l + 12)], False), t.cut, 1, .5)
    return f


def shoes(n=14, seed=1, step=26):
    """Pairs of shoes at the door, with the tips outwards."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x = (i - n / 2) * step
            dye, k = rnd.choice((t.near, t.mid, mix(t.near, t.mid, .5))), rnd.uniform(.8, 1.15)
            for d, y in ((9, -5), (0, 0)):
                g = moved(spline([(-7, 0, 1), (-7, -13), (-1, -15, 1), (2, -8), (10, -7), (13, 0, 1)]), x + d * .6, y,
                    0, k)
                stroke(c, g, t.cut, 1.8, .8); fill(c, g, dye)
    return f


def quilt_pile(w=190, h=470, seed=1, folds=24):
    """A pile of quilts up to the ceiling."""
    def f(c, t):
        rnd = random.Random(seed)
        contact(c, w * .6)
        y = 2
        i = 0
        while y > -h:
            hh = rnd.uniform(folds * .8, folds * 1.2)
            bundle(rnd.uniform(-9, 9) * min(1, -y / 60 + .2), y, w * rnd.uniform(.88, 1.04), hh, t, rnd.randrange(4),
                i)(c)
            y -= hh; i += 1
    return f


def cotton_bow(h=190):
    """A bow for beating cotton, as long as a man, with a mallet. It hangs from a beam."""
    def f(c, t):
        stroke(c, poly([(0, -10), (0, 44)], False), t.near, 2)
        c.translate(0, 40); c.rotate(math.radians(13))
        g = taper([(-8, 0), (26, h * .12), (38, h * .5), (28, h * .86), (-4, h)], [7, 10, 11, 10, 6])
        stroke(c, g, t.cut, 2.4, .9); fill(c, g, t.near)
        stroke(c, poly([(-7, 2), (-4, h - 1)], False), t.snow, 2); fill(c, disc(-6, 0, 7), t.near); fill(c,
            disc(-4, h, 7), t.near)
        for x, y, s in ((-6, h * .5, 22), (8, h * .68, 15), (-16, h * .74, 17)):
            clouds(c, [(x, y, s, 1)], t.snow, .95, t.mid)
    return f


def fluff(w=260, seed=1):
    """Tufts of cotton on the floor."""
    def f(c, t):
        rnd = random.Random(seed)
        clouds(c, [(rnd.uniform(-.5, .5) * w, -rnd.uniform(0, 14), rnd.uniform(20, 36),
            rnd.choice((1, -1))) for _ in range(int(w / 34))], t.snow, 1, t.mid)
    return f


# ---------------------------------------------------------------- 雁门

def goose(c, t, slip=True, k=1.0):
    """A goose with a slip of paper in its beak."""
    c.scale(k, k); contact(c, 22)
    for x in (-3, 6):
        stroke(c, poly([(x, -12), (x + 1, 2), (x + 7, 3)], False), t.near, 2.4)
    g = spline([(-34, -28, 1), (-20, -38), (-2, -42), (10, -52), (9, -70), (13, -79), (22, -80), (27, -74, 1),
        (22, -70), (20, -54), (18, -34), (8, -16), (-10, -12), (-24, -18)])
    piece(c, t, g, rim=2, a=.9, cuts=lambda c: (fill(c, spline([(-30, -8, 1), (0, -12), (20, -34), (30, -8, 1)]),
        t.pale), stroke(c, spline([(-26, -28), (-10, -32), (4, -26), (-8, -18)], False), t.cut, 1.5, .8),
        fill(c, rect(4, -66, 20, 5), t.pale)))
    fill(c, poly([(25, -77), (38, -73), (25, -71)]), t.near); fill(c, disc(20, -75, 1.4), t.pale)
    if slip:
        q = poly([(33, -74), (43, -73), (42, -55), (33, -57)])
        stroke(c, q, t.near, 1.6); fill(c, q, t.pale)
        stroke(c, both(poly([(35, -68), (41, -67)], False), poly([(35, -63), (41, -62)], False)), t.near, 1.2)


def geese(n=7, step=58, seed=1):
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            c.save(); c.translate((i - n / 2 + .5) * step, rnd.uniform(-2, 3)); goose(c, t, True, rnd.uniform(.88,
                1.08)); c.restore()
    return f


def flying_geese(n=9, s=1.0):
    """Flying geese in a V formation."""
    def f(c, t):
        for i in range(n):
            k = (i + 1) // 2 * (1 if i % 2 else -1)
            x, y = -abs(k) * 34 * s, k * 15 * s
            q = moved(both(taper([(-15, -7), (-5, -3), (0, 0)], [.5, 3.4, 2]), taper([(-13, 8), (-5, 3), (0, 0)],
                [.5, 3.4, 2]), taper([(-9, 0), (0, 0), (13, -1)], [2, 4, 1])), x, y, 0, s)
            fill(c, q, t.near)
    return f


def open_house(name='', w=230, h=112, floors=1, seed=1):
    """A house with an open door and a cup of tea on the step."""
    def f(c, t):
        shop(name, w, h, floors, lamps=False)(c, t)
        x, ww, hh = 0, w * .26, h * .72
        halo(c, x, -hh * .5, 96, t.pale, .8); fill(c, rect(x - ww / 2, -hh, ww, hh), '#FFFFFC')
        for s in (-1, 1):                           # the two halves of the door
            g = poly([(x + s * ww / 2, -hh), (x + s * (ww / 2 + 21), -hh + 7), (x + s * (ww / 2 + 21), 3),
                (x + s * ww / 2, 0)])
            piece(c, t, g, rim=1.8, a=.8, cuts=lambda c, s=s: stroke(c, lattice(x + (ww / 2 if s > 0 else -ww / 2 - 21),
                -hh + 8, 21, hh * .6, 2, 5), t.cut, 1.3, .8))
        fill(c, poly([(x - ww / 2, 0), (x + ww / 2, 0), (x + ww * 1.25, 46), (x - ww * 1.25, 46)]), '#FFFFFC', .6)
        for i in range(2):
            block(c, t, x - ww * (.62 + .16 * i), i * 8, ww * (1.24 + .32 * i), 8, mix(t.mid, t.snow, .5 - .2 * i), .9)
        c.save(); c.translate(x + (18 if seed % 2 else -14), 0); teacup(c, t); c.restore()
    return f


def teacup(c, t):
    """A cup of steaming tea."""
    for i, (x, y, k) in enumerate(((1, -22, 4.4), (-3, -33, 6), (4, -47, 7.6))):
        fill(c, curl(x, y, k, w=.28, flip=1 if i % 2 else -1), t.mid, .85 - .2 * i)
    fill(c, rect(-12, -2, 24, 3), t.near)
    g = spline([(-9, -14, 1), (9, -14, 1), (6, -3, 1), (-6, -3, 1)])
    stroke(c, g, t.near, 3); fill(c, g, t.pale); stroke(c, poly([(-7, -9), (7, -9)], False), t.mid, 1.6)


# ---------------------------------------------------------------- along the road

def lamp_pole(c, t, h=168):
    """A pole that marks the road, with an empty hook for a lamp."""
    contact(c, 12); fill(c, taper([(0, 4), (0, -h)], [8, 6]), t.near)
    fill(c, taper([(0, -h + 8), (14, -h - 2), (26, -h + 6)], [3.6, 3, 1.6]), t.near); fill(c, cap(-6, -h, 12, 10),
        t.snow)
    for y in (-h * .7, -h * .6):
        fill(c, rect(-4.5, y, 9, 8), t.pale)


def high_pole(c, t):
    """A pole that holds lines across a street."""
    contact(c, 14); fill(c, taper([(0, 4), (0, -306)], [10, 7]), t.near); fill(c, cap(-7, -304, 14, 12), t.snow)


def ribbons_cold(c, t):
    ribbons(470, 40, 15, 0, 3, ('indigo', 'white', 'gold', 'white'))(c, t)


def heap_with_shovel(c, t):
    drift(210, 74, 4)(c, t)
    fill(c, taper([(18, -40), (44, -168)], [6, 5]), t.near); fill(c, taper([(34, -170), (54, -166)], [6, 6]), t.near)
    g = poly([(2, -58), (30, -52), (22, -14), (-8, -20)])
    piece(c, t, g, rim=1.8, a=.7)


def milestone(words):
    def f(c, t):
        contact(c, 30); g = spline([(-24, 4, 1), (-24, -84), (0, -100), (24, -84), (24, 4, 1)])
        piece(c, t, g, rim=2.2, a=.8)
        for i, ch in enumerate(words):
            text(c, ch, 0, -70 + i * 25, 21, t.cut, .5)
        fill(c, spline([(-26, -80, 1), (-12, -102), (12, -104), (26, -80, 1), (8, -90), (-10, -86)]), t.snow)
    return f


def toll(c, t):
    board(('雁　免税', '人　半价', '灯　不进'), 132, 22, 100)(c, t)


def stone_lantern_dead(c, t):
    stone_lantern(c, t, False)


def brazier_dead(c, t):
    """A fire bowl full of snow."""
    contact(c, 24)
    for x0, x1 in ((-12, -19), (12, 19), (0, 0)):
        fill(c, taper([(x0, -32), (x1, 3)], [5, 3.6]), t.near)
    fill(c, cap(-22, -46, 44, 22), t.snow); piece(c, t, spline([(-23, -48, 1), (23, -48, 1), (15, -30), (-15, -30)]))


def stand_legs(c, t):
    """The foot of the lamp stand: beams as thick as trees, whose upper ends aren't visible."""
    contact(c, 250, .4)
    for s in (-1, 1):
        fill(c, poly([(s * 210, 4), (s * 246, 4), (s * 176, -490), (s * 150, -490)]), t.near)
        fill(c, poly([(s * 86, 2), (s * 106, 2), (s * 80, -490), (s * 64, -490)]), mix(t.near, t.mist, .22))
        block(c, t, s * 228 - 34, -16, 68, 20); fill(c, cap(s * 228 - 34, -16, 68, 16, 3 + s), t.snow)
    for y, a, b in ((0, 226, 192), (-230, 192, 160)):
        stroke(c, both(poly([(-a, y), (b, y - 226)], False), poly([(a, y), (-b, y - 226)], False)), mix(t.near, t.mist,
            .12), 9)
    for y, w in ((-230, 410), (-456, 350)):
        block(c, t, -w / 2, y - 10, w, 20); fill(c, cap(-w / 2, y - 10, w, 15, 5), t.snow)
        c.save(); c.translate(-w / 2 + 6, y + 10); icicles(w - 12, 34, 4)(c, t); c.restore()
    for i in range(37):
        stroke(c, poly([(-17, -i * 13), (17, -i * 13)], False), t.near, 3.4)
    for x in (-17, 17):
        stroke(c, poly([(x, 3), (x, -486)], False), t.near, 5)


def great_bowl(c, t):
    """The large bowl of the lamp stand on three steps."""
    contact(c, 230, .4)
    for i in range(3):
        w = 430 - i * 70
        block(c, t, -w / 2, -24 - i * 26, w, 29, mix(t.near, t.mid, .5 - i * .12)); fill(c, cap(-w / 2, -24 - i * 26, w,
            9, i), t.snow)
    c.save(); c.translate(0, -76); c.scale(2.7, 2.7); empty_bowl(c, t); c.restore()


def floor_of_mats(c, t, w):
    """Straw mats on boards."""
    ground(c, t, w, False)
    rows = (486, 512, 546, 592, 640)
    for j, (y0, y1) in enumerate(zip(rows, rows[1:])):
        n = round(w / (150 + 30 * j))
        for i in range(n + 1):
            x = (i + j % 2 * .5) * w / n
            stroke(c, poly([(x, y0), (x, y1)], False), t.dark, 1.8 + j * .3, .4)
            for q in range(1, 7):
                stroke(c, poly([(x + 5, y0 + (y1 - y0) * q / 7), (x + w / n - 6, y0 + (y1 - y0) * q / 7)], False),
                    t.dark, 1, .16)
        stroke(c, poly([(0, y0), (w, y0)], False), t.dark, 1.8 + j * .3, .4)


def loom(c, t):
    """A table with a half-sewn quilt."""
    contact(c, 150)
    for x in (-128, 128):
        fill(c, taper([(x, -58), (x * 1.04, 4)], [15, 10]), t.near)
    block(c, t, -150, -66, 300, 13)
    g = spline([(-140, -66, 1), (-132, -92), (-70, -104), (-10, -92), (50, -98), (120, -84), (138, -66, 1),
        (126, -22, 1), (40, -30), (-60, -20), (-120, -28, 1)])
    stroke(c, g, t.near, 3); lit(c, g, mix(t.pale, t.mid, .12), .12, 0)
    c.save(); c.new_path(); g(c); c.clip()
    for i in range(9):
        stroke(c, spline([(-150 + i * 36, -110), (-140 + i * 36, -60), (-146 + i * 36, -10)], False), t.mid, 1.3, .6)
    fill(c, moved(shade(), 20, -30, 88, 1.5), t.near, .8); c.restore()
