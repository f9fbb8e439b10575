"""Objects for maps under water and underground, drawn like those of props.py."""
from props import *


# ---------------------------------------------------------------- the wreck

def kelp(n=7, h=220, spread=70, seed=1):
    """Seaweed that sways in the current."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, l, d = (i / max(1, n - 1) - .5) * spread, h * rnd.uniform(.55, 1.1), rnd.uniform(12, 34) * (1 if i % 2 else -1)
            ps = [(x, 6), (x + d, -l * .3), (x - d * .8, -l * .62), (x + d * .7, -l)]
            stroke(c, taper(ps, [7, 11, 8, 1]), t.cut, 1.2, .4); fill(c, taper(ps, [7, 11, 8, 1]), mix(t.near, 'jade_d', .35 * (i % 3)))
    return f


def shoal(n=9, seed=1, w=170):
    """A shoal of fish."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, y, s = rnd.uniform(-.5, .5) * w, rnd.uniform(-40, 40), rnd.uniform(.7, 1.2)
            q = moved(spline([(-18, 0, 1), (-6, -7), (10, -3), (20, -9, 1), (16, 0), (20, 9, 1), (10, 3), (-6, 7)]), x, y, 0, s)
            stroke(c, q, t.cut, 1.6, .7); fill(c, q, mix(t.near, ('verm', 'gold', 'jade')[i % 3], .45)); fill(c, disc(x - 10 * s, y - 2, 1.6), t.cut)
    return f


def anchor(c, t):
    """An anchor taller than a man."""
    contact(c, 70)
    c.save(); c.rotate(math.radians(17))
    stem = taper([(0, 8), (0, -150)], [9, 7])
    arms = taper([(-74, -62), (-60, -14), (0, 10), (60, -14), (74, -62)], [3, 10, 13, 10, 3])
    for f in (stem, arms, rect(-38, -136, 76, 9)):
        piece(c, t, f, rim=2.2, a=.8)
    for s in (-1, 1):
        piece(c, t, poly([(s * 74, -84), (s * 92, -50), (s * 58, -52)]), rim=2, a=.8)
    stroke(c, disc(0, -164, 14), t.cut, 9, .7); stroke(c, disc(0, -164, 14), t.near, 6)
    c.restore()


def dragon_prow(c, t):
    """The ship's bow with a dragon's head, in front of the broken hull."""
    contact(c, 190, .4)
    hull = spline([(-250, 6, 1), (-262, -60), (-232, -118, 1), (-120, -96), (10, -104), (110, -150, 1), (140, -120), (118, -50),
        (70, 6, 1)])
    piece(c, t, hull, rim=2.6, a=.85, cuts=lambda c: (
        [stroke(c, spline([(-260, -96 + k * 20), (-110, -74 + k * 20), (20, -80 + k * 20), (130, -124 + k * 22)], False), t.cut, 1.2, .5)
            for k in range(1, 6)],
        fill(c, spline([(-150, -58, 1), (-104, -70), (-70, -44, 1), (-86, -14), (-136, -10, 1)]), mix(t.near, 'ink', .6)),
        fill(c, cloud(60, -70, 22, 1, .22), t.cut, .6)))
    neck = taper([(96, -120), (146, -190), (126, -262), (176, -306)], [34, 30, 24, 22])
    piece(c, t, neck, rim=2.4, a=.9, cuts=lambda c: [fill(c, moved(disc(0, 0, 1), 118 + 14 * math.sin(k * .7), -140 - k * 18, 0, 12, 5), t.cut, .35)
        for k in range(9)])
    head = spline([(150, -326, 1), (190, -344), (238, -330), (286, -318, 1), (268, -304), (236, -300, 1), (262, -288, 1), (220, -278),
        (176, -284), (150, -300, 1)])
    piece(c, t, head, rim=2.4, a=.95)
    halo(c, 204, -322, 30, 'lamp', .8); fill(c, disc(204, -322, 5.5), 'lamp')
    for s, (x, y) in enumerate(((166, -334), (184, -340))):
        piece(c, t, taper([(x, y), (x - 26, y - 34), (x - 60, y - 40 - 12 * s)], [8, 6, 1]), rim=1.8, a=.8)
    stroke(c, spline([(276, -312), (300, -286), (286, -256), (304, -234)], False), t.near, 3)
    for x, h in ((-176, 190), (-40, 120)):
        piece(c, t, taper([(x, -84), (x + 8, -84 - h)], [9, 6]), rim=1.8, a=.6)
    stroke(c, spline([(-168, -262), (-110, -170), (-34, -196)], False), t.near, 2.4)


def waves(w=960, h=60, seed=1):
    """The water's surface seen from below, with the light of the lamp. Its upper edge is at the origin."""
    def f(c, t):
        rnd = random.Random(seed)
        n = w // 96
        ps = [(-w / 2 + i * w / n, h * (.5 if i % 2 else 1) + (rnd.uniform(-8, 8) if 0 < i < n else 0)) for i in range(n + 1)]
        q = spline([(-w / 2, -20, 1), *ps, (w / 2, -20, 1)])
        stroke(c, q, t.cut, 2.4, .8); fill(c, q, t.near)
        for x, y in ps[1:-1:2]:
            fill(c, cloud(x, y - 26, 16, 1, .22), t.cut, .6)
    return f


def shafts(c, t, w):
    """Rays of light in the water."""
    for i in range(9):
        x = (i + .5) * w / 9
        g = cairo.LinearGradient(0, 20, 0, 470)
        g.add_color_stop_rgba(0, *fade('glow', .20)); g.add_color_stop_rgba(1, *fade('glow', 0))
        c.set_source(g); c.new_path(); poly([(x - 26, 0), (x + 26, 0), (x - 40, 480), (x - 130, 480)])(c); c.fill()


# ---------------------------------------------------------------- the palace under the earth

def clay_guard(kind=0):
    """A soldier of burnt clay."""
    def f(c, t):
        contact(c, 40)
        block(c, t, -40, -14, 80, 18, line=.8)
        clay = mix(t.near, 'clay', .34)
        piece(c, t, spline([(-30, -14, 1), (-34, -70), (-26, -126), (26, -126), (34, -70), (30, -14, 1)]), clay, 2, .7,
            lambda c: fill(c, scales(-30, -124, 60, 70, 12), t.cut, .4))
        for s in (-1, 1):
            piece(c, t, taper([(s * 24, -120), (s * 36, -92), (s * 20, -66)], [13, 12, 8]), clay, 1.6, .6)
        piece(c, t, spline([(-15, -126, 1), (-17, -148), (0, -164), (17, -148), (15, -126, 1)]), clay, 2, .8)
        piece(c, t, spline([(-8, -160, 1), (-10, -176), (8, -180), (10, -160, 1)]), clay, 1.6, .7)
        for s in (-1, 1):
            fill(c, taper([(s * 4, -146), (s * 10, -148)], [1, 2.4]), t.cut)
        if kind % 2:
            fill(c, rect(34, -214, 6, 206), t.near); piece(c, t, poly([(37, -250), (46, -214), (28, -214)]), rim=1.6, a=.8)
        else:
            piece(c, t, notch(-34, -88, 30, 58, 6), rim=1.6, a=.7, cuts=lambda c: fill(c, cloud(-19, -58, 9, 1, .24), t.cut, .7))
    return f


def coffin(open_=False):
    """A stone coffin, closed or open and empty."""
    def f(c, t):
        contact(c, 120)
        block(c, t, -112, -18, 224, 22, line=.8)
        box = notch(-100, -74, 200, 58, 8)
        piece(c, t, box, rim=2.2, a=.8, cuts=lambda c: stroke(c, meander(-90, -52, 13, 12), t.cut, 1.4, .6))
        c.save()
        if open_:
            c.translate(44, -34); c.rotate(math.radians(24))
            halo(c, -60, -34, 70, '#8FE0C8', .55)
        piece(c, t, spline([(-112, -74, 1), (-100, -96), (100, -96), (112, -74, 1)]), rim=2.4, a=.9,
            cuts=lambda c: fill(c, both(*[cloud(x, -84, 10, 1, .24) for x in (-60, 0, 60)]), t.cut, .6))
        c.restore()
    return f


def sealed_gate(words='无光', h=300):
    """A stone door with chains and unlit lamps."""
    def f(c, t):
        contact(c, 170)
        piece(c, t, spline([(-170, 4, 1), (-170, -h + 50), (-120, -h), (120, -h), (170, -h + 50), (170, 4, 1)]), rim=2.6, a=.8)
        for s in (-1, 1):
            leaf = rect(min(0, s * 116), -h + 60, 116, h - 58)
            piece(c, t, leaf, mix(t.near, 'jade_d', .22), 2, .8, lambda c, s=s: [fill(c, disc(s * (20 + i % 4 * 26), -40 - i // 4 * 34, 5), t.cut, .8)
                for i in range(24)])
            piece(c, t, spline([(s * 24, -110, 1), (s * 40, -126), (s * 58, -108), (s * 42, -88)]), mix(t.near, 'gold', .4), 1.8, .9)
            stroke(c, disc(s * 41, -86, 13), t.cut, 3, .9)
        stroke(c, spline([(-41, -76), (0, -52), (41, -76)], False), t.near, 7); stroke(c, spline([(-41, -76), (0, -52), (41, -76)], False), t.cut, 2, .8)
        sign(c, 0, -h + 32, words, 30, 'ink')
    return f
