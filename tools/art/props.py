"""Objects in the scenery. A call such as bamboo(9) creates an object, a function f(c, t) that draws itself with its
foot at the origin. t contains the tones of the place: t.near for silhouettes, t.cut for lines in them, t.mist for
things that fade out, t.pale for paper and bone, and t.snow if there is snow."""
from scenery import *

DYES = ('verm', 'gold', 'jade', 'indigo', 'white')


def place(c, t, things, y, w):
    """Draws objects along a layer that is w wide: (x, object[, size[, lower by]]). A negative size mirrors an object.
    Objects that cross an edge continue at the other side."""
    for x, thing, *more in things:
        size, dy = (more + [1, 0][len(more):])[:2]
        for dx in (-w, 0, w):
            if -500 < x + dx < w + 500:
                c.save(); c.translate(x + dx, y + dy); c.scale(size, abs(size)); thing(c, t); c.restore()


def contact(c, w, a=.34, y=3):
    """The soft shadow below an object on the ground."""
    c.save(); c.translate(0, y); c.scale(w, w * .13)
    g = cairo.RadialGradient(0, 0, 0, 0, 0, 1)
    g.add_color_stop_rgba(0, *fade('ink', a)); g.add_color_stop_rgba(.6, *fade('ink', a * .6))
    g.add_color_stop_rgba(1, *fade('ink', 0))
    c.set_source(g); c.new_path(); c.arc(0, 0, 1, 0, TAU); c.fill(); c.restore()


def piece(c, t, f, colour=None, rim=1.8, a=.55, cuts=None):
    """A silhouette with a lit edge and cuts inside."""
    stroke(c, f, t.cut, rim, a); fill(c, f, colour or t.near)
    if cuts:
        c.save(); c.new_path(); f(c); c.clip(); cuts(c); c.restore()


def pierced(c, outline, holes, colour):
    """A silhouette with holes, through which the layers behind are visible."""
    c.save(); c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); fill(c, both(outline, *holes), colour); c.restore()


def block(c, t, x, y, w, h, colour=None, line=.5):
    """A wooden beam or a stone with a lit upper edge."""
    fill(c, rect(x, y, w, h), colour or t.near)
    stroke(c, poly([(x, y), (x + w, y)], False), t.cut, 1.2, line, cairo.LINE_CAP_BUTT)


# ---------------------------------------------------------------- plants

def old_pine(c, t):
    contact(c, 52); pine(c, 0, 0, 150, t.near, 1, t.cut, .55)
    if t.snow:
        for x, y, k in ((-.48, -.54, .27), (.50, -.74, .31), (-.34, -.98, .25), (.16, -1.12, .34)):
            fill(c, moved(spline([(-.62, -.20, 1), (-.32, -.50), (.04, -.62), (.34, -.46), (.74, -.14, 1), (.3, -.32),
                (0, -.46), (-.3, -.34)]), x * 150, y * 150, 0, k * 150, k * 120), t.snow)


def bamboo(n=7, h=380, spread=120, seed=1):
    def f(c, t):
        rnd = random.Random(seed)
        stalks = sorted((rnd.choice((.42, .24, 0)), (i / max(1, n - 1) - .5) * spread + rnd.uniform(-7, 7))
            for i in range(n))[::-1]
        for air, x in stalks:
            l, lean, w = h * rnd.uniform(.78, 1.1), rnd.uniform(-34, 34), rnd.uniform(6, 10) * (1 - air * .6)
            col = mix(t.near, t.mist, air)
            ps = curve([(x, 4), (x + lean * .2, -l * .5), (x + lean, -l)], 16)
            fill(c, taper(ps, [w, w * .9, w * .35], smooth=False), col)
            for i in range(3, len(ps) - 1, 3):
                px, py = ps[i]; ww = w * (.5 - .2 * i / len(ps))
                stroke(c, poly([(px - ww - 1, py), (px + ww + 1, py)], False), col, 2.6)
                stroke(c, poly([(px - ww, py - 1.8), (px + ww, py - 1.8)], False), t.cut, 1.1, .7 - air)
                if i < 12:
                    continue
                side = 1 if i % 2 else -1
                tx, ty = px + side * rnd.uniform(16, 34), py - rnd.uniform(4, 18)
                fill(c, taper([(px, py), (tx, ty)], [1.6, .6]), col)
                for q in range(rnd.choice((3, 4, 5))):
                    a = side * (40 + q * 34) + rnd.uniform(-12, 12)
                    k = rnd.uniform(.8, 1.25)
                    fill(c, moved(spline([(0, 0, 1), (3.2, -9), (.4, -27, 1), (-3, -9)]), tx, ty, a + 60 * side, k),
                        col)
        for q in range(n):
            x = (q / max(1, n - 1) - .5) * spread * 1.2
            fill(c, moved(spline([(-9, 2, 1), (-5, -10), (0, -22, 1), (5, -9), (9, 2, 1)]), x, 2, rnd.uniform(-16, 16),
                rnd.uniform(.5, 1)), t.near)
    return f


def bare_tree(h=210, seed=1, paper=False, crow=True):
    """A dead tree with strips of paper in its twigs."""
    def f(c, t):
        rnd = random.Random(seed)
        ends = []
        def grow(x, y, a, l, w, deep):
            bend = rnd.uniform(-.35, .35)
            mx, my = x + math.sin(a + bend) * l * .5, y - math.cos(a + bend) * l * .5
            ex, ey = x + math.sin(a) * l, y - math.cos(a) * l
            fill(c, taper([(x, y), (mx, my), (ex, ey)], [w, w * .8, w * .58]), t.near)
            fill(c, disc(ex, ey, w * .29), t.near)
            if deep == 0 or w < 1.2:
                ends.append((ex, ey)); return
            for s in (-1, 1):
                grow(ex, ey, a + s * rnd.uniform(.28, .72), l * rnd.uniform(.62, .8), w * .58, deep - 1)
            if deep > 2:
                grow(mx, my, a + rnd.choice((-1, 1)) * rnd.uniform(.8, 1.2), l * .5, w * .34, deep - 2)
        contact(c, h * .26)
        fill(c, moved(ROOTS, 0, 0, 0, h * .9, h * .9), t.near)
        grow(-h * .07, -h * .02, rnd.uniform(-.12, .16), h * .34, h * .105, 4)
        if paper:
            for x, y in ends[::4]:
                l = rnd.uniform(18, 34)
                fill(c, spline([(x, y, 1), (x + 3, y + l * .5), (x + 1, y + l, 1), (x - 3, y + l, 1),
                    (x - 1, y + l * .5)]), t.pale, .85)
        if crow:
            x, y = max(ends, key=lambda e: e[0])
            fill(c, spline([(x - 12, y + 3, 1), (x - 4, y - 6), (x + 2, y - 13), (x + 8, y - 12), (x + 14, y - 9, 1),
                (x + 7, y - 7), (x + 3, y + 1), (x - 2, y + 2)]), t.near)
            fill(c, disc(x + 5, y - 10, 1.1), t.cut)
    return f


def plum(flip=1, seed=4):
    return lambda c, t: (contact(c, 30), fill(c, moved(ROOTS, 0, 0, 0, 74), 'soot'), blossom(c, 0, 0, 112, flip, seed))


def willow_tree(h=230, seed=2, flip=1):
    """An old willow that leans over the water."""
    def f(c, t):
        contact(c, 44); fill(c, moved(ROOTS, 0, 0, 0, h * .62, h * .5), t.near)
        top = [(-h * .05, -2), (h * .03, -h * .30), (-h * .04, -h * .58), (h * .08, -h * .86)]
        fill(c, taper(top, [h * .085, h * .065, h * .05, h * .03]), t.near)
        rnd = random.Random(seed)
        for x, y, bx, by in ((-.03, -.5, -.30, -.82), (0, -.62, .34, -.80), (.05, -.74, -.12, -1.0),
                (.07, -.8, .20, -1.0)):
            fill(c, taper([(x * h, y * h), ((x + bx) / 2 * h, (y + by) / 2 * h - 8), (bx * h, by * h)],
                [h * .04, h * .025, h * .008]), t.near)
        for i in range(5):
            x, y = (-.34, -.15, .08, .27, .42)[i] * h, (-.80, -.98, -1.02, -.97, -.78)[i] * h
            fill(c, moved(puff(0, 0, h * .17), x, y + 4, 0, 1, .62), t.near)
            willow(c, x, y, 7, h * rnd.uniform(.42, .66), h * .26, t.near, seed + i)
            fill(c, curl(x, y, h * .026, w=.26), t.cut, .6)
    return f


def bough(kind='pine', l=260, seed=1):
    """A branch that hangs into the picture from above. It begins at the origin, on the upper edge."""
    def f(c, t):
        rnd = random.Random(seed)
        ps = curve([(-30, -16), (l * .2, 16), (l * .55, 22), (l, 48)], 12)
        fill(c, taper(ps, [22, 14, 8, 2], smooth=False), t.near)
        m = len(ps) - 1
        if kind == 'pine':
            for q, dy, k in ((.24, 30, 46), (.48, -2, 54), (.62, 38, 50), (.86, 12, 46)):
                x, y = ps[int(q * m)]
                fill(c, moved(puff(0, 0, k), x + 6, y + dy, 0, 1, .74), t.near)
                for d in (-.46, -.06, .34):
                    fill(c, curl(x + 6 + d * k, y + dy + 1, k * .15, w=.26, flip=1 if d < .2 else -1), t.cut, .5)
                if t.snow:
                    fill(c, moved(spline([(-.62, -.20, 1), (-.32, -.50), (.04, -.62), (.34, -.46), (.74, -.14, 1),
                        (.3, -.32), (0, -.46), (-.3, -.34)]), x + 6, y + dy, 0, k, k * .74), t.snow)
        elif kind == 'bamboo':
            for i in range(9, m, 4):            # thin hanging twigs with groups of three leaves
                x, y = ps[i]
                d, ll = rnd.uniform(12, 50), rnd.uniform(50, 120)
                q = curve([(x, y), (x + d * .5, y + ll * .5), (x + d, y + ll)], 8)
                fill(c, taper(q, [2.6, 1.8, .8], smooth=False), t.near)
                for j in range(3, len(q), 3):
                    for turn in (-38, 4, 40):
                        fill(c, moved(spline([(0, 0, 1), (4, 11), (.6, 34, 1), (-3.6, 11)]), *q[j],
                            turn + rnd.uniform(-12, 12), rnd.uniform(.7, 1.1)), t.near)
        elif kind == 'willow':
            for i in range(4, m + 1, 2):
                twig(c, *ps[i], l * (.35 + .5 * math.sin(i / m * PI) ** 2) * rnd.uniform(.7, 1.15), rnd.uniform(-8, 10),
                    t.near)
        elif kind == 'bare':
            for i in range(7, m, 5):
                x, y = ps[i]; s = 1 if i % 2 else -1
                d = rnd.uniform(40, 80)
                q = [(x, y), (x + d * .5, y + s * 14 + 10), (x + d, y + s * 12 + 34)]
                fill(c, taper(q, [5, 3, .6]), t.near); fill(c, taper([q[1], (q[1][0] + 8, q[1][1] + 30)], [2.4, .5]),
                    t.near)
                fill(c, spline([(q[2][0], q[2][1], 1), (q[2][0] + 4, q[2][1] + 14), (q[2][0] + 2, q[2][1] + 30, 1),
                    (q[2][0] - 3, q[2][1] + 29, 1), (q[2][0] - 1, q[2][1] + 14)]), t.pale, .85)
    return f


def hung(thing, drop=0):
    """An object upside down on the upper edge."""
    return lambda c, t: (c.translate(0, drop), c.scale(1, -1), thing(c, t))


def reeds(n=16, h=90, spread=90, seed=3):
    """Reeds with cat-tails."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, l, d = rnd.uniform(-.5, .5) * spread, h * rnd.uniform(.5, 1.1), rnd.uniform(-22, 22)
            ps = [(x, 4), (x + d * .3, -l * .6), (x + d, -l)]
            fill(c, taper(ps, [4, 2.6, .5]), t.near)
            if i % 4 == 0:
                fill(c, taper([(x + d * .9, -l * .9), (x + d * 1.1, -l * 1.16)], [2, 5.6, 5.6, 1.6]), t.near)
                stroke(c, poly([(x + d * .95, -l * .97), (x + d * 1.05, -l * 1.1)], False), t.cut, .9, .5)
    return f


def rock(s=30, seed=0):
    def f(c, t):
        rnd = random.Random(seed)
        q = moved(spline([(-1.2, .14, 1), (-.95 + rnd.uniform(0, .1), -.5), (-.3, -.95 + rnd.uniform(0, .2)),
            (.4, -.62, 1), (.95, -.2), (1.25, .14, 1)]), 0, 0, 0, s)
        contact(c, s * 1.4); piece(c, t, q)
        c.save(); c.new_path(); q(c); c.clip()
        stroke(c, moved(spline([(-.3, -.95), (-.1, -.5), (-.36, .2)], False), 0, 0, 0, s), t.cut, 1.1, .5)
        fill(c, moved(curl(0, 0, .2, w=.2), .42 * s, -.12 * s, 0, s), t.cut, .5); c.restore()
    return f


# ---------------------------------------------------------------- cloth, lanterns, fire

def ribbons(w=200, sag=26, n=13, high=0, seed=2, dyes=DYES, lamps=0):
    """A line with prayer ribbons and some lanterns; its left end is at the origin."""
    def f(c, t):
        rnd = random.Random(seed)
        ps = curve([(0, 0), (w * .5, sag + high * .5), (w, high)], 40)
        stroke(c, poly(ps, False), t.near, 1.5)
        for i in range(1, n):
            x, y = ps[int(len(ps) * i / n)]
            if lamps and i % lamps == 0:
                hung_lantern(c, x, y + 5, 8, 5); continue
            l, d = rnd.uniform(20, 40), rnd.uniform(-5, 9)
            dye = dyes[i % len(dyes)]
            g = spline([(x - 3.6, y, 1), (x + 3.6, y, 1), (x + 4 + d * .4, y + l * .5), (x + 4 + d, y + l, 1),
                (x + d, y + l - 5, 1), (x - 4 + d, y + l, 1), (x - 3 + d * .3, y + l * .5)])
            stroke(c, g, t.near, 1.6, .8); lit(c, g, dye, .25, .4)
    return f


def banner(ch, dye='verm', h=190, w=42, torn=False):
    """A war banner on its pole."""
    def f(c, t):
        contact(c, 12); fill(c, taper([(0, 3), (0, -h)], [5.4, 4]), t.near)
        fill(c, moved(spline([(0, -22, 1), (5, -8), (2, 0, 1), (-2, 0, 1), (-5, -8)]), 0, -h), t.near)
        stroke(c, poly([(-5, -h + 7), (w + 8, -h + 7)], False), t.near, 3)
        low = -h + 110
        edge = [(w + 8, low - 12, 1), (w * .86, low + 6, 1), (w * .7, low - 12, 1), (w * .45, low + 14, 1),
            (w * .3, low - 6, 1), (5, low + 4, 1)] if torn else \
            [(w + 9, low - 4, 1), (w * .55 + 3, low + 16, 1), (5, low - 4, 1)]
        g = spline([(5, -h + 9, 1), (w + 7, -h + 9, 1), (w + 11, -h + 52), *edge, (8, -h + 52)])
        hide(c, g, dye, edge=1.4, rim=.9, glow=.34, rim_colour=t.cut, cuts=lambda c: stroke(c,
            moved(g, 1.4, -h * .022 - 1, 0, .93, .965), 'lamp', 1, .6))
        text(c, ch, w * .5 + 8, -h + 50, 26, 'glow', .5, outline='ink', ow=1.4)
    return f


def spirit_flag(h=170):
    """A pole with paper streamers for the dead."""
    def f(c, t):
        contact(c, 10); fill(c, taper([(0, 3), (2, -h * .6), (12, -h)], [4.4, 3.4, 1.6]), t.near)
        x, y = 12, -h
        fill(c, rosette(x + 6, y + 8, 12, 8, .5), t.pale, .95); fill(c, disc(x + 6, y + 8, 3), t.near)
        for i, d in enumerate((-9, -2, 6, 14)):
            l = 62 + i % 2 * 18
            g = spline([(x + d, y + 16, 1), (x + d + 5, y + 16, 1), (x + d + 12, y + 16 + l * .5),
                (x + d + 8, y + 16 + l, 1), (x + d + 2, y + 14 + l, 1), (x + d + 6, y + 16 + l * .5)])
            stroke(c, g, t.near, 1.2, .6); fill(c, g, t.pale, .92)
            for q in (.3, .5, .7):
                stroke(c, poly([(x + d + 5, y + 16 + l * q), (x + d + 10, y + 16 + l * q)], False), t.near, 1, .6)
    return f


def flames(s=40, seed=1, a=1):
    """Tongues of fire, cut from paper."""
    def f(c, t):
        halo(c, 0, -s * .7, s * 2.6, '#FFC060', .8 * a)
        for k, dye in ((1, 'verm'), (.72, '#F08A2E'), (.46, 'lamp'), (.24, 'glow')):
            n = 5
            pts = [(-s * .62 * k, 0, 1), (-s * .78 * k, -s * .34 * k)]
            for i in range(n):
                x = (i / (n - 1) - .5) * 1.2 * s * k
                hh = s * k * (1.75 - 2.2 * abs(i / (n - 1) - .46)) * (1 + .16 * math.sin(seed * 3 + i * 2))
                pts += [(x + s * .10 * k, -max(hh, s * k * .5), 1), (x + s * .17 * k, -max(hh, s * k * .5) * .5)]
            pts += [(s * .80 * k, -s * .30 * k), (s * .6 * k, 0, 1)]
            g = spline(pts)
            if dye == 'verm':
                stroke(c, g, 'lamp', 2, .7)
            fill(c, g, dye, a)
    return f


def ghost_fire(s=12, seed=1):
    """A small floating flame, as of ghosts."""
    def f(c, t):
        halo(c, 0, -s, s * 4, '#9FE0C0', .7)
        for k, col in ((1, 'jade'), (.7, '#8FDCB4'), (.38, 'glow')):
            fill(c, moved(spline([(-.2, .5), (-.8, 0), (-.5, -.9), (.1, -1.3), (.3, -2.4, 1), (.75, -1.2), (.8, -.2),
                (.3, .5)]), 0, -s * .5, 6 * seed % 20 - 10, s * k), col)
    return f


def brazier(c, t):
    contact(c, 24)
    c.save(); c.translate(0, -44); flames(19, 2)(c, t); c.restore()
    for x0, x1 in ((-12, -19), (12, 19), (0, 0)):
        fill(c, taper([(x0, -32), (x1, 3)], [5, 3.6]), t.near)
    piece(c, t, spline([(-23, -48, 1), (23, -48, 1), (15, -30), (-15, -30)]), cuts=lambda c: stroke(c,
        meander(-17, -44, 5, 6), t.cut, 1, .7))


def smoke(h=260, s=30, drift=90, seed=1, a=.5):
    """A curling column of smoke."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(9):
            q = i / 8
            x, y, k = drift * q ** 1.5 + rnd.uniform(-6, 6), -h * q, s * (.5 + q * 1.2)
            fill(c, puff(x, y, k, 1 if i % 2 else -1), t.near, a * (1 - q * .86))
            fill(c, curl(x, y - k * .12, k * .2, w=.2, flip=1 if i % 2 else -1), t.cut, a * (1 - q) * .8)
    return f


def lamp_post(h=120, n=1):
    def f(c, t):
        contact(c, 14); fill(c, taper([(0, 3), (0, -h)], [6, 4.4]), t.near); block(c, t, -9, -5, 18, 8)
        for s in (1, -1)[:n]:
            fill(c, taper([(0, -h + 6), (s * 14, -h - 3), (s * 27, -h + 3)], [3.4, 3, 1.6]), t.near)
            hung_lantern(c, s * 24, -h + 12, 9, 10)
    return f


# ---------------------------------------------------------------- stone

def stone_lantern(c, t, burns=True):
    contact(c, 26)
    for x, y, w, h in ((-20, -8, 40, 11), (-13, -16, 26, 8), (-6, -50, 12, 34), (-17, -58, 34, 8)):
        block(c, t, x, y, w, h)
    if burns:
        halo(c, 0, -70, 54, 'lamp', .8)
    fill(c, rect(-13, -82, 26, 24), t.near); fill(c, disc(0, -70, 8), 'glow' if burns else mix(t.near, t.mist, .5))
    stroke(c, poly([(0, -78), (0, -62)], False), t.near, 2); stroke(c, poly([(-8, -70), (8, -70)], False), t.near, 2)
    cap = spline([(-29, -86, 1), (-14, -84), (14, -84), (29, -86, 1), (12, -100), (3, -106), (0, -116, 1), (-3, -106),
        (-12, -100)])
    piece(c, t, cap)
    if t.snow:
        fill(c, spline([(-29, -87, 1), (-12, -101), (-3, -108), (3, -108), (12, -101), (29, -87, 1), (13, -93),
            (2, -97), (-12, -92)]), t.snow)
        fill(c, spline([(-20, -8, 1), (-12, -14), (-5, -10), (8, -13), (20, -8, 1)]), t.snow)


def dead_lantern(c, t):
    stone_lantern(c, t, False)


def lion(c, t):
    """A stone lion on its base."""
    contact(c, 46)
    block(c, t, -34, -34, 68, 28); block(c, t, -40, -8, 80, 11)
    stroke(c, meander(-26, -25, 6, 8), t.cut, 1, .7)
    g = moved(spline([(-24, 0, 1), (-27, -24), (-14, -40), (-14, -62), (2, -74), (20, -66), (26, -52), (20, -44, 1),
        (18, -26),
        (24, 0, 1), (12, 0, 1), (8, -20), (2, 0, 1)]), 0, -34)
    piece(c, t, g, rim=2.2, a=.8,
        cuts=lambda c: (fill(c, both(*[curl(x, y - 34, 5.4, w=.3) for x, y in ((-8, -52), (-4, -39), (3, -61),
        (-14, -28), (-16, -12))]), t.cut, .8),
        fill(c, disc(14, -92, 1.9), t.cut)))
    if t.snow:
        fill(c, spline([(-15, -94, 1), (-6, -105), (4, -110), (20, -102, 1), (6, -103), (-8, -96)]), t.snow)


def grave(kind=0, seed=0):
    """A burial mound with a stone. Some have a burning candle."""
    def f(c, t):
        contact(c, 60)
        piece(c, t, spline([(-52, 4, 1), (-40, -24), (-8, -42), (26, -36), (50, -12), (60, 4, 1)]),
            mix(t.near, t.mist, .16),
            cuts=lambda c: [stroke(c, spline([(-50 + d, 6), (-30 + d, -18 + d * .3), (10 + d, -34 + d), (60, -4 + d)],
            False), t.cut, 1, .35) for d in (8, 18, 30)])
        c.save(); c.rotate(math.radians((0, -7, 6)[kind % 3]))
        g = [notch(-17, -66, 34, 70, 8), spline([(-17, 4, 1), (-17, -56), (0, -72), (17, -56), (17, 4, 1)]),
            poly([(-16, 4), (-16, -58), (-5, -64), (3, -50), (16, -44), (16, 4)])][kind % 3]
        piece(c, t, g, rim=2.2, a=.75)
        if kind % 3 < 2:
            text(c, '奠' if kind % 2 else '冢', 0, -40, 16, t.cut, .5, a=.85)
        for y in (-22, -14, -6):
            stroke(c, poly([(-8, y), (8, y)], False), t.cut, 1, .45)
        c.restore()
        if t.snow:
            fill(c, spline([(-17, -57, 1), (-9, -70), (8, -70), (17, -57, 1), (4, -62), (-8, -60)]), t.snow)
        if seed % 2 == 0:
            for x in (-26, 27):
                fill(c, rect(x - 2.4, -10, 4.8, 14), t.pale); halo(c, x, -16, 26, 'lamp', .8)
                fill(c, spline([(x - 2.4, -12, 1), (x, -22, 1), (x + 2.4, -12, 1)]), 'glow')
    return f


def money(n=16, w=300, h=200, seed=1):
    """Paper money for the dead, drifting."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, y, s = rnd.uniform(0, w), -rnd.uniform(0, h), rnd.uniform(4, 7.5)
            c.save(); c.translate(x, y); c.rotate(rnd.uniform(0, 3)); c.scale(1, rnd.uniform(.4, 1))
            c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD)
            stroke(c, disc(0, 0, s), t.near, 1.2, .6)
            fill(c, both(disc(0, 0, s), rect(-s * .3, -s * .3, s * .6, s * .6)), t.pale, .92); c.restore()
    return f


def broken_wall(w=190, h=120, seed=1):
    """A ruined house with a broken gable and empty windows."""
    def f(c, t):
        rnd = random.Random(seed)
        contact(c, w * .56)
        pts, x, y = [(-w / 2, 4)], -w / 2, -h * rnd.uniform(.5, .7)
        peak = rnd.uniform(-.26, -.06) * w
        while x < w / 2:                        # a stepped edge, because bricks are missing
            pts += [(x, y), (x + rnd.uniform(9, 20), y + rnd.uniform(-2, 2))]
            x = pts[-1][0]
            y = -h * max(.10, 1 - abs(x - peak) / w * (1.0 if x < peak else 1.55)) + rnd.uniform(-9, 9)
        g = poly(pts + [(w / 2 + 14, 4)])
        round_one, square = disc(peak, -h * .56, h * .14), rect(peak + w * .20, -h * .34, h * .17, h * .24)
        stroke(c, g, t.cut, 2.2, .6); pierced(c, g, [round_one, square], t.near)
        stroke(c, round_one, t.near, 4)
        stroke(c, both(poly([(peak, -h * .70), (peak, -h * .42)], False),
            poly([(peak - h * .14, -h * .56), (peak + h * .14, -h * .56)], False)), t.near, 2.4)
        stroke(c, disc(peak, -h * .56, h * .14 + 4), t.cut, 1.1, .6); stroke(c, square, t.cut, 1.2, .6)
        c.save(); c.new_path(); g(c); c.clip()
        for j in range(int(h / 13) + 1):
            for i in range(int(w / 26) + 1):
                x, y = -w / 2 + i * 26 + j % 2 * 13, -j * 13
                if rnd.random() < .34 and abs(x + 9 - peak) > h * .22:
                    stroke(c, both(poly([(x, y), (x + 20, y)], False), poly([(x, y), (x, y - 11)], False)), t.cut, 1,
                        .34)
        c.restore()
        for i in range(5):
            x = rnd.uniform(-w * .5, w * .62)
            fill(c, moved(notch(-7, -7, 14, 9, 1), x, 4, rnd.uniform(-14, 14), rnd.uniform(.6, 1.2)), t.near)
    return f


def column(h=150, broken=True, seed=1):
    """A pillar of a ruined temple."""
    def f(c, t):
        contact(c, 34); block(c, t, -26, -12, 52, 16); block(c, t, -21, -20, 42, 9)
        top = [(-15, -h), (-8, -h + 12), (0, -h - 8), (6, -h + 10), (15, -h + 2)] if broken else [(-15, -h), (15, -h)]
        g = poly([(-17, -20), *top, (17, -20)])
        piece(c, t, g, rim=2, cuts=lambda c: ([stroke(c, poly([(x, -18), (x * .9, -h - 9)], False), t.cut, 1, .32)
            for x in (-9, -2, 6)],
            fill(c, cloud(0, -h * .48, 13, 1, .22), t.cut, .65)))
        if not broken:
            block(c, t, -22, -h - 9, 44, 10); block(c, t, -27, -h - 17, 54, 9)
    return f


def gate_tower(h=210):
    """One of the two stone towers of an old border gate."""
    def f(c, t):
        contact(c, h * .26); block(c, t, -h * .19, -8, h * .38, 12)
        body = poly([(-h * .14, -6), (-h * .11, -h * .62), (h * .11, -h * .62), (h * .14, -6)])
        piece(c, t, body, rim=2, a=.6, cuts=lambda c: (stroke(c, notch(-h * .08, -h * .52, h * .16, h * .38, 5), t.cut,
            1.2, .5), fill(c, cloud(0, -h * .33, h * .055, 1, .2), t.cut, .7),
            stroke(c, meander(-h * .10, -h * .60, 5, h * .034), t.cut, 1, .5)))
        for y, w in ((-h * .62, .32), (-h * .68, .40)):
            block(c, t, -h * w / 2, y - h * .05, h * w, h * .05)
        roof(c, 0, -h * .72, h * .34, h * .12, t.near, t.cut, .6, True, h * .06, .5, t.snow)
        fill(c, rect(-h * .07, -h * .92, h * .14, h * .09), t.near); roof(c, 0, -h * .90, h * .16, h * .09, t.near,
            t.cut, .6, False, h * .05, .5, t.snow)
    return f


def buried_head(c, t):
    """A giant's stone face, half buried in the sand."""
    contact(c, 110)
    c.save(); c.rectangle(-200, -260, 400, 262); c.clip(); c.rotate(math.radians(-11))
    for s in (-1, 1):                           # ears
        piece(c, t, spline([(s * 66, -86, 1), (s * 82, -96), (s * 86, -60), (s * 80, -14), (s * 70, 10),
            (s * 64, -30)]))
    head = spline([(-70, 24, 1), (-74, -50), (-66, -112), (-34, -140), (-26, -160), (0, -170), (26, -160), (34, -140),
        (66, -112), (74, -50), (70, 24, 1)])
    piece(c, t, head, rim=2.4, a=.8)
    c.save(); c.new_path(); head(c); c.clip()
    hair = spline([(-80, -84, 1), (-50, -100), (0, -92), (50, -100), (80, -84, 1), (90, -190, 1), (-90, -190, 1)])
    c.save(); c.new_path(); hair(c); c.clip()
    for j in range(8):
        for i in range(-7, 8):
            fill(c, curl(i * 12 + j % 2 * 6, -92 - j * 11, 4.2, w=.3), t.cut, .55)
    c.restore()
    stroke(c, spline([(-76, -84), (-50, -100), (0, -92), (50, -100), (76, -84)], False), t.cut, 1.6, .8)
    for s in (-1, 1):
        stroke(c, spline([(s * 12, -66), (s * 30, -78), (s * 54, -68)], False), t.cut, 2, .8)
        fill(c, taper([(s * 14, -48), (s * 32, -41), (s * 52, -50)], [.6, 4, .6]), t.cut, .95)
        stroke(c, spline([(s * 9, -62), (s * 6, -40), (s * 12, -22), (s * 4, -16)], False), t.cut, 1.6, .7)
    fill(c, disc(0, -76, 4), t.cut)
    fill(c, taper([(-18, 0), (0, 4), (18, 0)], [.6, 4, .6]), t.cut, .9)
    stroke(c, poly([(40, -128), (30, -104), (44, -86), (34, -66)], False), t.cut, 1.4, .6); c.restore()
    c.restore()
    fill(c, spline([(-124, 10, 1), (-80, -12), (-20, -4), (40, -18), (90, -6), (130, 10, 1)]), t.floor)
    stroke(c, spline([(-118, 6), (-80, -11), (-20, -3), (40, -17), (90, -5), (124, 6)], False), t.cut, 1.2, .7)


def ribs(c, t):
    """The ribs of a giant skeleton."""
    contact(c, 110)
    for i in range(6):
        x, h = -90 + i * 34, 60 + 44 * math.sin((i + 1) / 7 * PI)
        for dx, a in ((13, .5), (0, 1)):
            g = taper([(x + dx, 4), (x - 16 + dx, -h * .6), (x + 12 + dx, -h), (x + 34 + dx, -h * .98)], [8, 7, 5, 1])
            if a == 1:
                stroke(c, g, t.near, 2.2)
            fill(c, g, mix(t.pale, t.near, .16 if a == 1 else .5))
    fill(c, taper([(-110, 3), (-20, -2), (100, 4)], [2, 9, 2]), mix(t.pale, t.near, .2))


# ---------------------------------------------------------------- wood and walls

def timber(t):
    return mix(t.near, t.mist, .10)


def watchtower(h=230, flag='', fire=False):
    def f(c, t):
        contact(c, 62)
        col = timber(t)
        for s in (-1, 1):
            fill(c, taper([(s * 46, 4), (s * 33, -h * .66)], [10, 8]), col)
            fill(c, taper([(s * 20, 2), (s * 15, -h * .66)], [6, 5]), mix(col, t.mist, .22))
        for a, b in ((0, .22), (.22, .44), (.44, .64)):
            xa, xb = 46 - 19 * a, 46 - 19 * b
            stroke(c, both(poly([(-xa, -h * a), (xb, -h * b)], False), poly([(xa, -h * a), (-xb, -h * b)], False)), col,
                3.6)
            stroke(c, poly([(-xb - 3, -h * b), (xb + 3, -h * b)], False), col, 5)
        y = -h * .66
        block(c, t, -58, y - 5, 116, 10, col)
        pierced(c, rect(-54, y - 34, 108, 30), [rect(-48 + i * 16.4, y - 28, 11, 20) for i in range(6)], col)
        stroke(c, poly([(-56, y - 34), (56, y - 34)], False), t.cut, 1.4, .7)
        for x in (-44, 0, 44):
            fill(c, rect(x - 3, y - 82, 6, 50), col)
        halo(c, 0, y - 54, 60, 'lamp', .55); hung_lantern(c, 22, y - 70, 8, 8)
        roof(c, 0, y - 78, 104, 40, t.near, t.cut, .6, True, 18, .3, t.snow)
        if flag:
            c.save(); c.translate(-56, y); banner(flag, 'verm', 150, 34, True)(c, t); c.restore()
        if fire:
            for x, s, q in ((-34, 26, 2), (20, 34, 5)):
                c.save(); c.translate(x, y - 76); flames(s, q)(c, t); c.restore()
    return f


def palisade(w=240, h=84, seed=1, gap=0):
    """A fence of pointed stakes."""
    def f(c, t):
        rnd = random.Random(seed)
        n = int(w / 13)
        contact(c, w * .55, .3)
        for i in range(n):
            x, l = -w / 2 + i * 13, h * rnd.uniform(.84, 1.08)
            if gap and abs(i - n * .55) < gap:
                l *= rnd.uniform(.25, .5)
            q = poly([(x, 4), (x, -l + 12), (x + 6, -l), (x + 12, -l + 12), (x + 12, 4)])
            stroke(c, q, t.cut, 1.4, .4); fill(c, q, mix(t.near, t.mist, .08 + .1 * (i % 3 == 0)))
        for y in (-h * .3, -h * .66):
            stroke(c, poly([(-w / 2 - 4, y), (w / 2 + 2, y + 2)], False), t.near, 5)
            for i in range(0, n, 3):
                x = -w / 2 + i * 13 + 6
                stroke(c, both(poly([(x - 4, y - 4), (x + 4, y + 5)], False), poly([(x + 4, y - 4), (x - 4, y + 5)],
                    False)), t.cut, 1.1, .6)
    return f


def tent(w=170, h=110, dye=None, burning=False):
    def f(c, t):
        contact(c, w * .6)
        g = spline([(-w / 2 - 8, 4, 1), (-w * .30, -h * .42), (-8, -h, 1), (8, -h, 1), (w * .30, -h * .42),
            (w / 2 + 8, 4, 1)])
        col = mix(t.near, dye or 'verm_d', .42)
        fill(c, taper([(0, -h + 8), (0, -h - 24)], [4, 3]), t.near)
        stroke(c, g, t.cut, 2.4, .7); wash(c, g, col, t.near)
        c.save(); c.new_path(); g(c); c.clip()
        for x in (-.34, -.17, .17, .34):
            stroke(c, spline([(0, -h), (x * w * .7, -h * .42), (x * w * 1.3, 4)], False), t.cut, 1.1, .4)
        for i in range(-6, 7):
            fill(c, moved(spline([(-7, 0, 1), (7, 0, 1), (0, 11, 1)]), i * 14, -h * .52 + abs(i) * 3), t.cut, .5)
        door = spline([(-19, 4, 1), (-13, -h * .38), (0, -h * .54, 1), (13, -h * .38), (19, 4, 1)])
        lit(c, door, 'glow', 0, .2); halo(c, 0, -18, 44, 'lamp', .5); stroke(c, door, t.near, 2.4)
        fill(c, cloud(-w * .30, -15, 14, 1, .2), t.cut, .6); fill(c, cloud(w * .30, -15, 14, -1, .2), t.cut, .6)
        c.restore()
        if burning:
            for x, y, s, q in ((-w * .2, -h * .5, 26, 3), (12, -h * .86, 34, 7)):
                c.save(); c.translate(x, y); flames(s, q)(c, t); c.restore()
    return f


def weapon_rack(c, t):
    contact(c, 46)
    for x in (-38, 38):
        fill(c, taper([(x, 4), (x * .94, -62)], [6, 5]), t.near)
    for y in (-22, -52):
        block(c, t, -46, y, 92, 6)
    for i, x in enumerate((-26, -9, 9, 26)):
        fill(c, taper([(x, 2), (x, -96)], [3.4, 3]), t.near)
        g = [spline([(-5, 0, 1), (0, -26, 1), (5, 0, 1)]), spline([(-2, 0, 1), (-3, -20), (10, -26, 1), (7, -8),
            (3, 0, 1)])][i % 2]
        hide(c, moved(g, x, -94), 'white', edge=1, rim=.7)
        fill(c, spline([(x - 4, -94, 1), (x + 4, -94, 1), (x + 5, -80), (x, -74, 1), (x - 5, -80)]), 'verm')


def big_drum(c, t):
    contact(c, 36)
    for s in (-1, 1):
        fill(c, taper([(s * 10, -30), (s * 28, 4)], [6, 5]), t.near)
    hide(c, disc(0, -48, 31), 'verm', edge=2, rim=1, glow=.2, rim_colour=t.cut)
    lit(c, disc(0, -48, 23), 'paper', .2, .3); stroke(c, disc(0, -48, 23), 'ink', 1.6)
    fill(c, dots([(math.cos(a * TAU / 14) * 27, -48 + math.sin(a * TAU / 14) * 27) for a in range(14)], 1.5), 'lamp')
    fill(c, cloud(0, -46, 13, 1, .22), 'verm', .9)


def cart(c, t):
    """A plundered cart with a missing wheel."""
    contact(c, 74)
    c.save(); c.rotate(math.radians(7))
    block(c, t, -62, -42, 112, 12); fill(c, taper([(48, -36), (104, -28)], [7, 4]), t.near)
    for i in range(6):
        fill(c, rect(-58 + i * 20, -62, 5, 22), t.near)
    block(c, t, -62, -64, 108, 5); c.restore()
    for x, y, r in ((-22, -20, 24), (66, -9, 22)):
        c.save(); c.translate(x, y)
        if x > 0:
            c.scale(1.2, .42)
        stroke(c, disc(0, 0, r), t.cut, 8, .5); stroke(c, disc(0, 0, r), t.near, 6)
        for i in range(8):
            stroke(c, poly([(0, 0), (math.cos(i * PI / 4) * r, math.sin(i * PI / 4) * r)], False), t.near, 3)
        fill(c, disc(0, 0, 5), t.near); fill(c, disc(0, 0, 1.8), t.cut); c.restore()


def jars(c, t):
    contact(c, 44)
    for x, s in ((-24, .9), (20, 1.05), (-2, 1.2)):
        g = moved(spline([(-9, -44, 1), (9, -44, 1), (8, -38), (19, -24), (14, 2, 1), (-14, 2, 1), (-19, -24),
            (-8, -38)]), x, 2, 0, s)
        piece(c, t, g, mix(t.near, 'verm_d', .3), 2, .7)
        hide(c, moved(poly([(-9, -9), (0, -18), (9, -9), (0, 0)]), x, -17 * s, 0, s), 'verm', edge=1, rim=.6)
        text(c, '酒', x, -26 * s, 9 * s, 'glow', .5)


def gate(name, w=240, h=170, dye=None, wall=None):
    """A memorial gate with three openings, the middle one higher."""
    def f(c, t):
        col = mix(t.near, dye, .45) if dye else t.near
        for x in (-w / 2, -w / 5, w / 5, w / 2):
            c.save(); c.translate(x, 0); contact(c, 22); c.restore()
            hh = h if abs(x) < w / 3 else h * .76
            fill(c, rect(x - 6, -hh, 12, hh + 2), col); block(c, t, x - 11, -14, 22, 17)
            stroke(c, poly([(x - 3, -16), (x - 3, -hh)], False), t.cut, 1, .4)
        for s in (-1, 1):
            x = s * w * .35
            block(c, t, x - w * .16, -h * .72, w * .32, 8, col); block(c, t, x - w * .16, -h * .58, w * .32, 6, col)
            stroke(c, lattice(x - w * .14, -h * .68, w * .28, h * .10, 6, 1), col, 2)
            roof(c, x, -h * .74, w * .32, 26, t.near, t.cut, .6, True, 10, .5, t.snow)
        block(c, t, -w * .22, -h * .96, w * .44, 9, col); block(c, t, -w * .22, -h * .72, w * .44, 7, col)
        for x in (-.15, -.05, .05, .15):
            fill(c, rect(x * w - 2, -h * .94, 4, h * .2), col)
        roof(c, 0, -h * .98, w * .46, 40, t.near, t.cut, .7, True, 16, .5, t.snow)
        sign(c, 0, -h * .83, name, 18, 'verm')
        for s in (-1, 1):
            hung_lantern(c, s * w * .11, -h * .70 + 4, 9, 6)
    return f


def wall_with_moon_gate(w=300, h=120, dye=None):
    """A garden wall with a round gate and fan-shaped windows, through which the layers behind are visible."""
    def f(c, t):
        contact(c, w * .54, .3)
        col = mix(mix(dye, t.near, .22), t.mist, .16) if dye else mix(t.near, t.mist, .34)
        fans = [moved(spline([(-20, 10, 1), (-26, -12), (0, -20), (26, -12), (20, 10, 1), (0, 4)]), s * w * .33,
            -h * .52) for s in (-1, 1)]
        round_gate = both(disc(0, -h * .46, h * .40))
        pierced(c, rect(-w / 2, -h, w, h + 3), [round_gate, *fans], col)
        stroke(c, round_gate, t.near, 7); stroke(c, disc(0, -h * .46, h * .40 + 5), t.cut, 1.2, .8)
        for fan, x in zip(fans, (-.33, .33)):
            c.save(); c.new_path(); fan(c); c.clip(); stroke(c, moved(lattice(-26, -20, 52, 30, 7, 4), x * w, -h * .52),
                t.near, 1.2); c.restore()
            stroke(c, fan, t.near, 3)
        fill(c, rect(-h * .2, 0, h * .4, 3), col)
        n = int(w / 11)
        for i in range(n):
            x = -w / 2 + (i + .5) * w / n
            fill(c, disc(x, -h + 1, 5), t.near); fill(c, disc(x, -h + 1, 1.8), t.cut, .8)
        fill(c, spline([(-w / 2 - 12, -h - 1, 1), (-w / 2 + 8, -h - 14), (w / 2 - 8, -h - 14),
            (w / 2 + 12, -h - 1, 1)]), t.near)
        stroke(c, poly([(-w / 2 + 6, -h - 14), (w / 2 - 6, -h - 14)], False), t.snow or t.cut, 3 if t.snow else 1.2, .9)
    return f


def railing(w=300, h=46, n=6):
    """A stone railing with carvings."""
    def f(c, t):
        col = mix(t.near, t.mist, .24)
        for i in range(n):
            x, ww = -w / 2 + i * w / n, w / n
            pierced(c, rect(x, -h * .72, ww, h * .72 + 3), [notch(x + 12, -h * .52, ww - 18, h * .30, 4)], col)
            fill(c, cloud(x + ww / 2 + 3, -h * .10, 8, 1, .22), t.cut, .5)
        stroke(c, poly([(-w / 2, -h * .72), (w / 2, -h * .72)], False), t.cut, 1.4, .7)
        for i in range(n + 1):
            x = -w / 2 + i * w / n
            fill(c, rect(x - 5, -h, 10, h + 3), t.near); fill(c, lotus(x, -h + 3, 13, 5, 130, .5), t.near)
            stroke(c, poly([(x - 5, -h + 4), (x + 5, -h + 4)], False), t.snow or t.cut, 1.6, .8)
    return f


# ---------------------------------------------------------------- houses and shops

def shop(name, w=200, h=98, floors=1, dye='verm_d', tile='#3F4A46', **more):
    """A street house with lit windows."""
    def f(c, t):
        contact(c, w * .62, .3)
        house(c, 0, 0, w, h, 56, wall=mix('#B98450', t.near, .18), wood=mix(dye, t.near, .35), tile=mix(tile, t.near,
            .3), name=name, floors=floors, snow=t.snow, **more)
        for i in range(2):
            block(c, t, -w / 2 - 12 - i * 6, -3 + i * 5, w + 24 + i * 12, 5, mix(mix('#C99B62', 'umber', .25 * i),
                t.near, .15), .9)
    return f


def hut(w=150, seed=1, light=None):
    """An abandoned hut with a thatched roof."""
    def f(c, t):
        rnd = random.Random(seed)
        contact(c, w * .6)
        c.save(); c.rotate(math.radians((-2.5, 2)[seed % 2]))
        door, win = rect(-w * .08, -46, w * .2, 50), rect(w * .22, -44, w * .16, 18)
        pierced(c, poly([(-w / 2 + 8, 5), (-w / 2 + 3, -62), (w / 2 - 3, -62), (w / 2 - 8, 5)]), [door, win],
            mix(t.near, t.mist, .14))
        if light:
            halo(c, w * .30, -35, 46, light, .7); fill(c, win, light, .85)
        stroke(c, lattice(w * .22, -44, w * .16, 18, 3, 2), t.near, 1.6)
        stroke(c, poly([(-w * .08, -46), (w * .05, 4)], False), t.near, 3)
        thatch = [(-w * .66, -54, 1), (-w * .4, -92), (-w * .2, -116, 1), (0, -110), (w * .22, -118, 1), (w * .42, -90),
            (w * .66, -52, 1)]
        low = [(w * .66 - i * w * 1.32 / 16, -52 + (9 if i % 2 else -2) + rnd.uniform(-3, 3), 1) for i in range(1, 16)]
        g = spline(thatch + low)
        piece(c, t, g, rim=2, a=.6, cuts=lambda c: [stroke(c, spline([(x * .45, -116), (x * .8, -86), (x * 1.1, -46)],
            False), t.cut, 1, .34) for x in range(int(-w * .6), int(w * .62), 12)])
        c.restore()
    return f


def stall(kind='fruit', dye='verm', w=120):
    """A market stall with a striped roof, goods and a lantern."""
    def f(c, t):
        contact(c, w * .58)
        for s in (-1, 1):
            fill(c, rect(s * w * .46 - 2.5, -104, 5, 106), t.near)
        lit(c, rect(-w * .44, -98, w * .88, 62), 'lamp', .35, .3)
        counter = rect(-w / 2, -34, w, 37)
        hide(c, counter, 'umber', edge=1.5, rim=.9, glow=.15,
            cuts=lambda c: ([stroke(c, poly([(-w / 2 + i * w / 6, -34), (-w / 2 + i * w / 6, 4)], False), 'ink', 1, .6)
            for i in range(1, 6)],
            fill(c, cloud(0, -14, 17, 1, .2), 'lamp', .7)))
        y = -36
        if kind == 'fruit':
            for i in range(6):
                for j in range(2 if i % 2 else 3):
                    hide(c, disc(-w * .38 + i * w * .15 + j * 2, y - 5 - j * 8, 6), ('verm', 'gold', 'jade')[i // 2],
                        edge=1, rim=.5, glow=.5)
        elif kind == 'masks':
            for i, d in enumerate(('verm', 'white', 'indigo', 'gold', 'jade')):
                x, yy = -w * .34 + i * w * .17, -70 + i % 2 * 17
                hide(c, spline([(x - 9, yy - 9, 1), (x, yy - 13), (x + 9, yy - 9, 1), (x + 8, yy + 3), (x, yy + 12),
                    (x - 8, yy + 3)]), d, edge=1, rim=.6, glow=.4)
                for s in (-1, 1):
                    fill(c, moved(disc(0, 0, 1), x + s * 3.6, yy - 3, 0, 2.2, 1.4), 'ink')
                stroke(c, spline([(x - 3.4, yy + 5), (x, yy + 7), (x + 3.4, yy + 5)], False), 'ink', 1.1)
        elif kind == 'noodles':
            hide(c, spline([(-30, y - 20, 1), (14, y - 20, 1), (8, y, 1), (-24, y, 1)]), 'soot', edge=1.2, rim=.8)
            for i, x in enumerate((-20, -6, 6)):
                stroke(c, spline([(x, y - 24), (x + 6, y - 34), (x - 3, y - 44), (x + 5, y - 56)], False), 'glow', 2.6,
                    .8)
            for j in range(3):
                hide(c, spline([(22, y - 7 - j * 6, 1), (44, y - 7 - j * 6, 1), (39, y - j * 6, 1),
                    (27, y - j * 6, 1)]), 'white', edge=.9, rim=.4)
        elif kind == 'cloth':
            for i, d in enumerate(('verm', 'jade', 'gold', 'indigo', 'plum')):
                x = -w * .40 + i * w * .17
                hide(c, spline([(x, -92, 1), (x + 15, -92, 1), (x + 16, -64), (x + 14, -42 - i % 2 * 9, 1),
                    (x, -42 - i % 2 * 9, 1), (x - 1, -64)]), d, edge=1, rim=.5, glow=.4)
        elif kind == 'lamps':
            for i in range(4):
                hung_lantern(c, -w * .33 + i * w * .22, -88 + i % 2 * 14, 8, 8 + i % 2 * 14)
        n, x0 = 6, -w / 2 - 10
        step = (w + 20) / n
        for i in range(n):
            a, b = x0 + i * step, x0 + (i + 1) * step
            g = lambda c, a=a, b=b: (c.move_to(a * .86, -126), c.line_to(b * .86, -126), c.line_to(b, -100),
                c.curve_to(b - 2, -88, a + 2, -88, a, -100), c.close_path())
            hide(c, g, dye if i % 2 else 'white', edge=1.1, rim=.7, glow=.4)
        block(c, t, -w * .45, -129, w * .9, 5)
        hung_lantern(c, w / 2 + 2, -92, 8, 8)
    return f


def theatre(c, t):
    """The town's shadow theatre: a lit screen with two fighting puppets."""
    w = 250
    contact(c, w * .6)
    block(c, t, -w / 2 - 14, -30, w + 28, 34, mix('umber', t.near, .3)); stroke(c, meander(-w / 2, -22, 17, 13), t.cut,
        1.4, .7)
    halo(c, 0, -96, 190, 'lamp', .6)
    g = cairo.RadialGradient(0, -92, 8, 0, -92, 112)
    g.add_color_stop_rgba(0, *rgb('#FFFDF2')); g.add_color_stop_rgba(.6, *rgb('glow'))
    g.add_color_stop_rgba(1, *rgb('#F0B860'))
    c.new_path(); c.rectangle(-w / 2 + 18, -148, w - 36, 118); c.set_source(g); c.fill()
    for s, dye in ((-1, 'verm_d'), (1, 'indigo_d')):   # the puppets on their sticks
        c.save(); c.translate(s * 38, -34); c.scale(-s * .62, .62)
        stroke(c, poly([(0, -40), (-26, 4)], False), 'umber', 1.6, .8)
        for q in (spline([(-3, -44, 1), (-20, -20), (-30, 0, 1), (-20, 1, 1), (-8, -18), (6, -40, 1)]),
                spline([(0, -44, 1), (16, -24), (24, 0, 1), (34, 0, 1), (22, -26), (10, -44, 1)]),
            spline([(-12, -88, 1), (10, -90, 1), (14, -60), (18, -36, 1), (-16, -36, 1), (-12, -60)]),
            spline([(-8, -94, 1), (-12, -112), (0, -124), (12, -116), (16, -106, 1), (10, -92, 1)]),
            taper([(6, -82), (30, -74), (52, -84)], [9, 7, 4]), taper([(30, -64), (104, -98)], [3, 3, 1]),
            taper([(-2, -120), (-22, -146), (-48, -140)], [3, 2, .5]), taper([(2, -120), (-10, -152), (-36, -156)],
            [3, 2, .5])):
            fill(c, q, dye)
        fill(c, both(disc(8, -108, 1.6), *[disc(x, -68, 2) for x in (-6, 2, 10)]), 'glow'); c.restore()
    for s in (-1, 1):
        f = spline([(s * (w / 2 - 18), -150, 1), (s * (w / 2 - 66), -150, 1), (s * (w / 2 - 44), -100),
            (s * (w / 2 - 30), -30, 1), (s * (w / 2 - 16), -30, 1)])
        hide(c, f, 'verm', edge=1.6, rim=.8, glow=.3, cuts=lambda c,
            s=s: [stroke(c, spline([(s * (w / 2 - d), -150), (s * (w / 2 - d * .62 - 12), -30)], False), 'ink', 1, .7)
            for d in (28, 40, 52)])
        fill(c, rect(s * (w / 2 - 10) - 6, -156, 12, 128), mix('verm_d', t.near, .3))
        hung_lantern(c, s * (w / 2 + 14), -138, 11, 12)
    block(c, t, -w / 2 - 8, -166, w + 16, 18, mix('verm_d', t.near, .3))
    roof(c, 0, -164, w, 62, mix('#3F4A46', t.near, .3), 'lamp', .8, True, 26, .5, t.snow)
    sign(c, 0, -158, '灯影戏台', 18, 'verm')


def well(c, t):
    contact(c, 40)
    for s in (-1, 1):
        fill(c, rect(s * 28 - 3, -74, 6, 76), t.near)
    stroke(c, poly([(-28, -56), (28, -56)], False), t.near, 5); stroke(c, poly([(0, -54), (0, -26)], False), t.near,
        1.4)
    roof(c, 0, -72, 60, 24, t.near, t.cut, .7, True, 12, .4, t.snow)
    hide(c, notch(-30, -26, 60, 30, 4), 'clay', edge=1.6, rim=.9, glow=.2, cuts=lambda c: stroke(c,
        both(poly([(-30, -12), (30, -12)], False), poly([(-10, -26), (-10, -12)], False), poly([(12, -12), (12, 4)],
        False)), 'ink', 1, .6))


def arched_bridge(w=420, h=96):
    """A stone bridge over the canal."""
    def f(c, t):
        col = mix('#B08A5E', t.near, .22)
        up = lambda x: -16 - h * math.cos(x / w * PI) ** 1.25 if abs(x) < w / 2 else -16
        top = [(x, up(x)) for x in range(int(-w / 2), int(w / 2) + 1, 10)]
        arch = spline([(-w * .20, 4, 1), (-w * .19, -h * .34), (0, -h * .78), (w * .19, -h * .34), (w * .20, 4, 1)])
        g = poly([(-w / 2 - 30, 4), (-w / 2 - 30, -14)] + top + [(w / 2 + 30, -14), (w / 2 + 30, 4)])
        stroke(c, g, 'lamp', 2, .7); pierced(c, g, [arch], col)
        stroke(c, arch, t.near, 5); stroke(c, moved(arch, 0, 0, 0, 1.09, 1.08), t.cut, 1.2, .7)
        c.save(); c.new_path(); g(c); c.clip()
        for j in range(7):
            for i in range(-12, 13):
                x, y = i * 30 + j % 2 * 15, -j * 16
                if abs(x) > w * .23 or y < -h * .86:
                    stroke(c, poly([(x, y), (x + 22, y)], False), t.near, 1, .35)
        c.restore()
        for i in range(-7, 8):
            x = i * w / 15
            y = up(x)
            fill(c, rect(x - 3, y - 26, 6, 26), t.near); fill(c, disc(x, y - 28, 4.6), t.near)
            fill(c, disc(x, y - 28, 1.5), t.cut)
        for d in (-20, -9):
            stroke(c, poly([(x, y + d) for x, y in top], False), t.near, 3)
            stroke(c, poly([(x, y + d - 1.4) for x, y in top], False), t.cut, 1, .7)
    return f


def water(w, h=30, dye='indigo', seed=1):
    """Still water with reflected light. Its upper edge begins at the origin and runs to the right."""
    def f(c, t):
        rnd = random.Random(seed)
        wash(c, rect(0, 0, w, h), mix(t.mist, dye, .24), mix(t.near, dye, .5))
        c.save(); c.rectangle(0, 0, w, h); c.clip()
        for i in range(int(w * h / 620)):
            x, q = rnd.uniform(-20, w), rnd.random()
            l = 16 + 46 * q
            fill(c, taper([(x, h * q), (x + l / 2, h * q - 1.6), (x + l, h * q)], [.2, 1 + 1.6 * q, .2]),
                'lamp' if i % 3 else t.mist, .55)
        c.restore()
    return f


def canal(w=420):
    """The water below a bridge."""
    def f(c, t):
        c.save(); c.translate(-w / 2, -24); water(w, 28, 'jade_d', 6)(c, t); c.restore()
        c.save(); c.translate(26, -12); c.scale(.62, .62); boat()(c, t); c.restore()
        block(c, t, -w / 2 - 16, -26, 20, 30); block(c, t, w / 2 - 4, -26, 20, 30)
    return f


def boat(awning=True, lamp=True):
    """A river boat; its waterline is at the origin."""
    def f(c, t):
        hull = spline([(-112, -22, 1), (-84, -8), (-30, -2), (40, -2), (88, -10), (122, -34, 1), (104, 6), (70, 14),
            (-70, 14), (-98, 4)])
        if awning:
            g = spline([(-46, -4, 1), (-44, -42), (0, -56), (44, -42), (46, -4, 1)])
            stroke(c, g, t.cut, 2, .8); lit(c, g, 'clay', .5, .2)
            c.save(); c.new_path(); g(c); c.clip()
            for i in range(-7, 8):
                stroke(c, poly([(i * 9 - 30, 0), (i * 9 + 20, -60)], False), t.near, 1.1, .7)
                stroke(c, poly([(i * 9 + 30, 0), (i * 9 - 20, -60)], False), t.near, 1.1, .7)
            c.restore(); stroke(c, g, t.near, 3.4)
        piece(c, t, hull, rim=2.4, a=.85, cuts=lambda c: (stroke(c, spline([(-104, -12), (-30, 4), (50, 4), (116, -22)],
            False), t.cut, 1.2, .7), fill(c, cloud(78, 1, 9, 1, .24), t.cut, .7)))
        if lamp:
            fill(c, taper([(96, -16), (104, -66), (118, -70)], [4, 3, 1.4]), t.near); hung_lantern(c, 116, -62, 8, 8)
        for i in range(5):
            fill(c, taper([(-100 + i * 40, 17 + i % 2 * 4), (-70 + i * 40, 15), (-44 + i * 40, 17 + i % 2 * 4)],
                [.2, 2, .2]), t.mist, .7)
    return f


def junk(c, t):
    """A large boat with ribbed sails, for the background."""
    for x, h, s in ((-26, 120, 1), (34, 92, .8)):
        fill(c, taper([(x, 0), (x, -h - 14)], [4, 2]), t.near)
        g = moved(spline([(-3, -8, 1), (-34, -20, 1), (-40, -64), (-14, -116, 1), (8, -104, 1), (16, -56),
            (14, -8, 1)]), x, -h * .08, 0, s)
        piece(c, t, g, mix(t.near, 'verm_d', .3), 1.6, .6, lambda c, x=x,
            s=s: [stroke(c, poly([(x - 44 * s, -y * s - 12), (x + 20 * s, -(y + 7) * s - 12)], False), t.cut, 1.2, .6)
            for y in range(12, 112, 17)])
    piece(c, t, spline([(-92, -20, 1), (-60, -6), (50, -6), (92, -28, 1), (76, 10), (-70, 10)]), rim=1.6)


def gunwale(w=320, h=44):
    """The railing of a ship's deck."""
    def f(c, t):
        wood, n = mix(t.near, 'clay', .22), 4
        pierced(c, rect(-w / 2, -h * .66, w, h * .66 + 4),
            [notch(-w / 2 + i * w / n + 12, -h * .52, w / n - 24, h * .30, 4) for i in range(n)], wood)
        for i in range(n + 1):
            x = -w / 2 + i * w / n
            fill(c, rect(x - 4.5, -h, 9, h + 4), t.near)
        block(c, t, -w / 2, -h - 4, w, 8, wood, .9)
    return f


def mast(h=330, w=200):
    """A ribbed sail over the deck, with its ropes."""
    def f(c, t):
        contact(c, 30); hung = -h * .24     # the foot of the sail, high enough for people to pass below
        for x in (-w * .72, w * .78):
            stroke(c, poly([(0, -h - 6), (x, -38)], False), t.near, 1.6)
        fill(c, taper([(0, 4), (0, -h - 16)], [9, 5]), t.near); block(c, t, -13, -8, 26, 12)
        g = spline([(-w * .42, hung, 1), (-w * .50, -h * .60), (-w * .24, -h, 1), (w * .34, -h + 18, 1), (w * .52, -h * .58),
            (w * .50, hung, 1)])
        stroke(c, g, t.cut, 3, .9); lit(c, g, mix(mix('verm_d', t.near, .2), t.mist, .30), .34, .30)
        c.save(); c.new_path(); g(c); c.clip()
        for i in range(1, 6):
            y = hung - i * h * .125
            stroke(c, poly([(-w, y + 7), (w, y - 7)], False), t.near, 4)
            stroke(c, poly([(-w, y + 5), (w, y - 9)], False), t.cut, 1.2, .7)
        c.restore()
        hung_lantern(c, w * .50, hung + 14, 10, 16)
    return f


def deckhouse(w=230, h=92):
    """The cabin of a boat: a woven roof with a lit window."""
    def f(c, t):
        contact(c, w * .6, .3); wood = mix(t.near, 'clay', .30)
        fill(c, rect(-w / 2, -h * .5, w, h * .5 + 4), wood)
        for i in range(3):
            pane(c, -w * .42 + i * w * .30, -h * .42, w * .24, h * .36, t.near, 4, 5)
        g = spline([(-w * .56, -h * .46, 1), (-w * .50, -h), (0, -h * 1.34), (w * .50, -h), (w * .56, -h * .46, 1)])
        stroke(c, g, t.cut, 2, .8); lit(c, g, 'clay', .5, .2)
        c.save(); c.new_path(); g(c); c.clip()
        for i in range(-14, 15):
            for s in (1, -1):
                stroke(c, poly([(i * 14 - 40 * s, 0), (i * 14 + 40 * s, -h * 1.4)], False), t.near, 1.3, .7)
        c.restore(); stroke(c, g, t.near, 4)
    return f


def coil(c, t):
    """A coil of rope."""
    contact(c, 30)
    for i in range(4):
        g = moved(disc(0, 0, 1), 0, -4 - i * 6, 0, 27 - i * 2, 8)
        fill(c, g, mix(t.near, 'clay', .42)); stroke(c, g, t.near, 2)
    stroke(c, moved(disc(0, 0, 1), 0, -23, 0, 9, 3), t.near, 3)


# ---------------------------------------------------------------- temples, palaces, halls

def temple(name, w=300, red=True):
    """A great hall with two roofs above broad stairs."""
    def f(c, t):
        wall, wood = mix(t.near, 'verm' if red else t.mist, .44), mix(t.near, 'verm_d', .3)
        for i in range(7):                      # stairs
            ww = w * (.52 - .022 * i)
            y = 2 - i * 7
            fill(c, rect(-ww, y - 7, 2 * ww, 8), mix(t.near, t.floor, .46 + i % 2 * .12))
            stroke(c, poly([(-ww, y - 7), (ww, y - 7)], False), t.snow or t.cut, 2.4 if t.snow else 1.2, .85)
        y = -48
        wash(c, rect(-w * .40, y - 84, w * .8, 84), mix(wall, 'soot', .2), wall)
        n = 5
        for i in range(n):
            x = -w * .40 + (i + .5) * w * .8 / n
            pane(c, x - w * .062, y - 62, w * .124, 62, wood, 4, 7)
        for i in range(n + 1):
            fill(c, rect(-w * .40 + i * w * .8 / n - 4, y - 84, 8, 84), wood)
        stroke(c, lattice(-w * .40, y - 82, w * .8, 12, 24, 1), wood, 3)
        roof(c, 0, y - 82, w * .84, 60, t.near, t.cut, .8, True, 34, .62, t.snow)
        wash(c, rect(-w * .27, y - 174, w * .54, 34), mix(wall, 'soot', .2), wall)
        for i in range(4):
            pane(c, -w * .25 + i * w * .127, y - 170, w * .11, 26, wood, 4, 3)
        roof(c, 0, y - 170, w * .58, 58, t.near, t.cut, .8, True, 32, .5, t.snow)
        sign(c, 0, y - 78, name, 18, 'verm')
        for s in (-1, 1):
            hung_lantern(c, s * w * .44, y - 70, 11, 14)
    return f


def great_pagoda(c, t):
    """The pagoda of the ghosts: five floors, dark windows, and paper strips over the doors."""
    contact(c, 190)
    y = 0
    for i, w in enumerate((300, 250, 206, 166, 128)):
        h = 62 - i * 5
        if i == 0:
            for q in range(4):
                block(c, t, -w * .62 + q * 9, 2 - q * 7 - 7, w * 1.24 - q * 18, 9, mix(t.near, t.mist, .12 + q * .03))
            y = -26
        wash(c, rect(-w * .36, y - h, w * .72, h), t.near, mix(t.near, 'verm_d', .34))
        n = 5 - i // 2
        for q in range(n):
            x = -w * .36 + (q + .5) * w * .72 / n
            g = notch(x - 11, y - h + 14, 22, h - 20, 4)
            fill(c, g, mix(t.near, 'ink', .55)); stroke(c, g, t.cut, 1.1, .5)
            stroke(c, lattice(x - 11, y - h + 14, 22, h - 20, 3, 4), t.near, 1.4)
            if (q + i) % 2 == 0 and i < 3:
                fill(c, poly([(x - 4, y - h + 10), (x + 4, y - h + 10), (x + 5, y - h + 38), (x - 3, y - h + 39)]),
                    t.pale, .9); stroke(c, poly([(x, y - h + 14), (x + 1, y - h + 33)], False), 'verm', 1.8)
        y -= h
        roof(c, 0, y + 2, w * .74, 34, t.near, t.cut, .85, True, 32, .8, t.snow)
        for s in (-1, 1):
            fill(c, spline([(s * (w * .37 + 30) - 4, y + 2, 1), (s * (w * .37 + 30), y - 6), (s * (w * .37 + 30) + 4,
                y + 2, 1)]), t.cut, .8)
        y -= 20
    for i in range(5):
        block(c, t, -9 + i * 1.4, y - 16 - i * 9, 18 - i * 2.8, 5)
    fill(c, taper([(0, y - 8), (0, y - 84)], [5, 1]), t.near)


def censer(c, t):
    """A bronze censer with smoke."""
    contact(c, 40)
    for i, (x, y, k) in enumerate(((4, -112, 12), (-8, -138, 16), (10, -170, 20))):
        fill(c, curl(x, y, k, w=.2, flip=1 if i % 2 else -1), t.pale, .6 - .12 * i)
    for x in (-24, 0, 24):
        fill(c, taper([(x * .8, -30), (x, 4)], [10, 6]), t.near)
    for s in (-1, 1):
        stroke(c, spline([(s * 30, -62), (s * 42, -80), (s * 32, -88)], False), t.near, 6)
    piece(c, t, spline([(-38, -68, 1), (38, -68, 1), (36, -44), (20, -24), (-20, -24), (-36, -44)]), rim=2.2, a=.85,
        cuts=lambda c: (stroke(c, meander(-30, -62, 7, 8), t.cut, 1.2, .9), fill(c, cloud(0, -38, 14, 1, .2), t.cut,
        .8)))
    block(c, t, -42, -74, 84, 8)
    for x in (-12, 0, 12):
        stroke(c, poly([(x, -74), (x, -94)], False), t.near, 2); fill(c, disc(x, -95, 2), 'lamp')
        halo(c, x, -95, 9, 'verm', .7)


def bell(c, t):
    """A bronze bell in its frame."""
    contact(c, 58)
    for s in (-1, 1):
        fill(c, taper([(s * 52, 4), (s * 44, -120)], [10, 8]), mix(t.near, 'verm_d', .4))
        block(c, t, s * 52 - 11, -8, 22, 11)
    block(c, t, -58, -118, 116, 10, mix(t.near, 'verm_d', .4))
    roof(c, 0, -118, 110, 34, t.near, t.cut, .7, True, 18, .5, t.snow)
    stroke(c, poly([(0, -108), (0, -94)], False), t.near, 5)
    g = spline([(-12, -96, 1), (0, -100), (12, -96, 1), (22, -78), (24, -46), (31, -28, 1), (-31, -28, 1), (-24, -46),
        (-22, -78)])
    hide(c, g, 'gold_d', edge=1.8, rim=1, glow=.3, cuts=lambda c: (stroke(c, both(poly([(-30, -40), (30, -40)], False),
        poly([(-26, -72), (26, -72)], False)), 'lamp', 1.2, .7),
        fill(c, dots([(x, y) for x in (-14, -5, 5, 14) for y in (-64, -56, -48)], 1.7), 'lamp', .8)))


def ridge_beast(c, t):
    """The fish-dragon at the end of a roof ridge."""
    g = spline([(-30, 4, 1), (-34, -22), (-24, -42), (-30, -64), (-16, -86), (8, -92, 1), (-2, -80), (2, -66),
        (14, -60), (26, -44, 1), (16, -42), (30, -26), (34, -14, 1), (18, -16), (14, -6), (26, 4, 1)])
    piece(c, t, g, rim=2.6, a=.9, cuts=lambda c: (stroke(c, scales(-30, -44, 44, 40, 11), t.cut, 1.1, .7),
        fill(c, disc(12, -36, 3), 'lamp'), fill(c, curl(-12, -66, 8, w=.22), t.cut, .9)))


def great_roof(w=380, h=104):
    """The roof of a neighbouring hall, with figures on its ridge and corners."""
    def f(c, t):
        r, e = w * .34, w / 2 + 34
        fill(c, rect(-w * .44, -10, w * .88, 14), mix(t.near, 'verm_d', .4))
        roof(c, 0, -6, w, h, t.near, t.cut, .9, True, 34, .68, t.snow)
        stroke(c, meander(-r + 14, -h - 13, int((2 * r - 28) / 8), 6.6), t.cut, 1, .8)
        for q in (-1, 1):
            c.save(); c.translate(q * (r - 2), -h - 3); c.scale(q * -.62, .62); ridge_beast(c, t); c.restore()
            for i in range(4):                  # riding figures along the corner of the roof
                u = .34 + i * .16
                x, y = r * 1.1 + (e - r * 1.1) * u, -6 - h * (.66 - .42 * u ** .6)
                piece(c, t, moved(spline([(-8, 0, 1), (-9, -10), (-3, -15), (-4, -23), (3, -27), (9, -22, 1), (5, -15),
                    (8, 0, 1)]), q * x, y, q * 18, q * .6, .6), rim=1.8, a=.8)
        for x in range(int(-w * .38), int(w * .4), 44):
            hung_lantern(c, x, 0, 5, 3)
    return f


def table(w=230):
    """A long table with jars, bowls and a roast."""
    def f(c, t):
        contact(c, w * .56)
        wood = mix(t.near, 'verm_d', .35)
        for x in (-.42, .42):
            fill(c, taper([(x * w, -48), (x * w * 1.06, 4)], [13, 8]), wood)
        hide(c, notch(-w / 2, -56, w, 12, 3), 'umber', edge=1.5, rim=.9, rim_colour=t.cut)
        stroke(c, meander(-w * .40, -40, int(w * .8 / 11.5), 10), wood, 2.4)
        for x in (-.40, -.18, .30, .42):
            hide(c, spline([(x * w - 11, -68, 1), (x * w + 11, -68, 1), (x * w + 6, -56, 1), (x * w - 6, -56, 1)]),
                'white', edge=1.1, rim=.6, glow=.3)
        hide(c, spline([(-20, -58, 1), (-17, -72), (2, -80), (22, -72), (34, -78, 1), (38, -70, 1), (28, -64),
            (22, -57, 1)]), 'gold_d', edge=1.3, rim=.7, glow=.4)
        c.save(); c.translate(-w * .29, -56); c.scale(.6, .6); jars(c, t); c.restore()
    return f


def medallion(r=74, ch='义'):
    """A large carved disc for a wall."""
    def f(c, t):
        halo(c, 0, 0, r * 1.7, 'lamp', .7)
        hide(c, disc(0, 0, r), 'verm_d', edge=3, rim=1.6, glow=.35, rim_colour=t.cut)
        for i in range(12):
            fill(c, moved(cloud(0, 0, 11, 1 if i % 2 else -1, .22), math.cos(i * TAU / 12) * r * .80,
                math.sin(i * TAU / 12) * r * .80, i * 30 + 90), 'lamp', .9)
        lit(c, disc(0, 0, r * .62), 'paper', .3, .4); stroke(c, disc(0, 0, r * .62), 'ink', 2.4)
        stroke(c, disc(0, 0, r * .56), 'verm', 1.3)
        text(c, ch, 0, 0, r * .78, 'ink', .5)
    return f


def crowd(n=16, seed=1):
    """The heads of spectators, some with hats, some on shoulders."""
    def f(c, t):
        rnd = random.Random(seed)
        for row, air in ((1, .34), (0, 0)):
            for i in range(n):
                x, y, s = (i - n / 2 + row * .5) * 33 + rnd.uniform(-6, 6), -row * 24 - rnd.uniform(0,
                    9), rnd.uniform(.9, 1.12)
                col = mix(t.near, t.mist, air)
                hat = rnd.choice(('straw', 'bun', 'cap', 'bun', 'band'))
                f1 = [spline([(-20, 6, 1), (-17, -22), (-7, -31), (7, -31), (17, -22), (20, 6, 1)]), disc(0, -41, 10.5)]
                if hat == 'straw':
                    f1.append(spline([(-23, -44, 1), (0, -62, 1), (23, -44, 1), (0, -47)]))
                elif hat == 'bun':
                    f1.append(disc(-2, -54, 5.5))
                elif hat == 'cap':
                    f1.append(spline([(-11, -46, 1), (-10, -60), (6, -62), (11, -46, 1)]))
                if rnd.random() < .16:
                    f1.append(taper([(12, -22), (24, -44), (20, -66)], [9, 7, 5]))
                for g in f1:
                    stroke(c, moved(g, x, y, 0, s), t.cut, 1.3, .45 - air * .5)
                for g in f1:
                    fill(c, moved(g, x, y, 0, s), col)
                if hat == 'band':
                    stroke(c, moved(poly([(-10, -45), (10, -45)], False), x, y, 0, s), 'verm', 2.6, .8 - air)
    return f


def vault(w=960, l=130, seed=1):
    """The rocky ceiling of a cave, with some long stalactites."""
    def f(c, t):
        rnd = random.Random(seed)
        pts, x = [(-w / 2, -20, 1), (-w / 2, 34, 1)], -w / 2
        while x < w / 2 - 130:
            d, h = rnd.uniform(90, 190), rnd.uniform(.35, 1) * l
            pts += [(x + d * .30, h * .62), (x + d * .5, h), (x + d * .66, h * .7)]
            if rnd.random() < .45:
                pts += [(x + d * .74, h * .9), (x + d * .78, h + rnd.uniform(40, 90), 1), (x + d * .83, h * .8)]
            pts += [(x + d, 30 + rnd.uniform(-8, 12))]
            x += d
        pts += [(w / 2, 34, 1)]
        g = spline(pts + [(w / 2, -20, 1)])
        stroke(c, spline(pts[1:], False), t.cut, 2.4, .6); fill(c, g, t.near)
        c.save(); c.new_path(); g(c); c.clip()
        for k in (12, 26):
            stroke(c, spline([(x, y - k) for x, y, *_ in pts[2:]], False), t.cut, 1.2, .34 - k * .007)
        c.restore()
    return f


def rock_pillar(w=90, h=484, seed=1):
    """A rock pillar from the floor of a cave to its ceiling."""
    def f(c, t):
        rnd = random.Random(seed)
        m = rnd.uniform(.4, .6)
        side = lambda q: [(q * w * 1.15, 8, 1), (q * w * .72, -h * .12), (q * w * .42, -h * m * .72),
            (q * w * rnd.uniform(.2, .3), -h * m), (q * w * .40, -h * (m + .2)), (q * w * .86, -h * .93),
            (q * w * 1.5, -h - 20, 1)]
        l, r = side(-1), side(1)
        g = spline(l + r[::-1])
        contact(c, w * 1.3); stroke(c, g, t.cut, 2.2, .55); fill(c, g, t.near)
        c.save(); c.new_path(); g(c); c.clip()
        for k in (10, 24, 40):
            stroke(c, spline([(x - k, y) for x, y, *_ in r], False), t.cut, 1.2, .4 - k * .006)
        fill(c, curl(-w * .1, -h * .10, w * .16, w=.2), t.cut, .5); c.restore()
    return f


def hoard(w=180, h=60, seed=1):
    """A heap of coins."""
    def f(c, t):
        rnd = random.Random(seed)
        contact(c, w * .6); halo(c, 0, -h * .5, w * .7, 'lamp', .5)
        rows = int(h / 8)
        for j in range(rows):
            ww = w * (1 - (j / rows) ** 1.5) * .5
            for i in range(int(ww / 7)):
                x = -ww + i * 14 + rnd.uniform(-3, 3)
                g = moved(disc(0, 0, 1), x, 1 - j * 8 + rnd.uniform(-2, 2), rnd.uniform(-24, 24), 11, 5.4)
                stroke(c, g, 'ink', 1.8); fill(c, g, mix(rnd.choice(('gold', '#F0B84A', 'gold_d')), t.near, .08))
                stroke(c, moved(disc(0, 0, .62), x, 1 - j * 8, 0, 11, 5.4), 'lamp', .8, .7)
    return f


def pillar(h=478, dye='verm'):
    """A lacquered column from the floor of a hall to its beams."""
    def f(c, t):
        contact(c, 40, .4)
        col = mix(dye, t.near, .45)
        g = cairo.LinearGradient(-17, 0, 17, 0)
        for s, k in ((0, .62), (.4, .05), (1, .7)):
            g.add_color_stop_rgba(s, *mix(col, t.near, k))
        stroke(c, rect(-17, -h, 34, h), t.cut, 1.8, .5); c.new_path(); c.rectangle(-17, -h, 34, h); c.set_source(g)
        c.fill()
        for i, y in enumerate(range(-h + 70, -60, 74)):
            fill(c, cloud(0, y, 12, 1 if i % 2 else -1, .22), 'lamp', .62)
        piece(c, t, spline([(-28, 4, 1), (-30, -12), (-20, -22, 1), (20, -22, 1), (30, -12), (28, 4, 1)]), rim=2,
            cuts=lambda c: fill(c, both(*[petal(x, 4, 20, 11, 0) for x in (-20, -7, 7, 20)]), t.cut, .35))
        for i, ww in enumerate((66, 50, 34)):
            block(c, t, -ww, -h + i * 11, 2 * ww, 8, mix(t.near, 'jade_d', .3), .7)
    return f


def screen_wall(w=250, h=250):
    """A lattice wall with light behind it."""
    def f(c, t):
        g = cairo.RadialGradient(0, -h * .6, 0, 0, -h * .6, w * .8)
        g.add_color_stop_rgba(0, *rgb('#FFF8E2')); g.add_color_stop_rgba(1, *rgb('lamp'))
        c.new_path(); c.rectangle(-w / 2, -h, w, h); c.set_source(g); c.fill()
        for i in range(4):
            x, ww = -w / 2 + i * w / 4, w / 4
            col = mix(t.near, 'verm_d', .25)
            stroke(c, lattice(x + 6, -h + 8, ww - 12, h * .62, 4, 9), col, 1.5)
            stroke(c, notch(x + ww / 2 - 15, -h * .76, 30, 52, 7), col, 2)
            fill(c, rect(x + 3, -h * .34, ww - 6, h * .34), col); stroke(c, notch(x + 9, -h * .30, ww - 18, h * .24, 5),
                t.cut, 1.1, .6)
            fill(c, cloud(x + ww / 2, -h * .17, 13, 1, .2), t.cut, .6); fill(c, rect(x - 3, -h, 6, h), col)
        fill(c, rect(w / 2 - 3, -h, 6, h), mix(t.near, 'verm_d', .25)); block(c, t, -w / 2 - 6, -h - 6, w + 12, 9)
    return f


def throne(c, t):
    """The bandit chief's seat: carved wood with an animal's skin."""
    contact(c, 90)
    for i in range(3):
        block(c, t, -96 + i * 12, -10 - i * 10, 192 - i * 24, 12, mix(t.near, 'verm_d', .35), .8)
    y = -30
    back = spline([(-50, y, 1), (-56, y - 70), (-66, y - 112, 1), (-36, y - 106), (0, y - 138, 1), (36, y - 106),
        (66, y - 112, 1), (56, y - 70), (50, y, 1)])
    hide(c, back, 'verm_d', edge=2.4, rim=1.2, glow=.3, cuts=lambda c: (fill(c, cloud(0, y - 88, 26, 1, .2), 'lamp',
        .9), stroke(c, scales(-50, y - 66, 100, 60, 14), 'lamp', 1, .4)))
    skin = spline([(-34, y - 52, 1), (0, y - 60), (34, y - 52, 1), (44, y - 24), (62, y + 10, 1), (36, y + 4),
        (20, y + 26, 1), (0, y + 8), (-20, y + 26, 1), (-36, y + 4), (-62, y + 10, 1), (-44, y - 24)])
    hide(c, skin, 'gold', edge=1.8, rim=.9, glow=.25,
        cuts=lambda c: [fill(c, taper([(x, yy), (x * .6, yy + 3)], [4, .4]), 'ink') for yy in range(int(y - 48),
        int(y + 8), 11) for x in (-36, 36)])
    for s in (-1, 1):
        fill(c, rect(s * 56 - 6, y - 34, 12, 36), t.near); hide(c, disc(s * 56, y - 38, 9), 'gold', edge=1.4, rim=.8)


# ---------------------------------------------------------------- distant objects

def fortress(name, w=560, h=190):
    """The gate of a pass: a stone wall, an arch with iron doors, and a tower on top."""
    def f(c, t):
        wall = mix(t.near, t.mist, .12)
        contact(c, w * .56, .3)
        g = poly([(-w / 2 - 12, 4), (-w / 2 + 6, -h), (w / 2 - 6, -h), (w / 2 + 12, 4)])
        stroke(c, g, t.cut, 2.4, .6); wash(c, g, mix(t.near, 'ink', .1), mix(wall, t.mist, .16))
        for i in range(int(w / 32)):
            x = -w / 2 + 10 + i * 32
            fill(c, rect(x, -h - 17, 20, 18), t.near); stroke(c, poly([(x, -h - 17), (x + 20, -h - 17)], False), t.cut,
                1.3, .7)
        c.save(); c.new_path(); g(c); c.clip()
        rnd = random.Random(3)
        for j in range(int(h / 17)):
            for i in range(int(w / 40) + 1):
                if rnd.random() < .5:
                    x, y = -w / 2 + i * 40 + j % 2 * 20, -j * 17 - 6
                    stroke(c, poly([(x, y), (x + 30, y)], False), t.cut, 1, .24)
        stroke(c, poly([(-w / 2, -h + 11), (w / 2, -h + 11)], False), t.cut, 1.5, .6); c.restore()
        arch = spline([(-52, 4, 1), (-52, -72), (-34, -112), (0, -126), (34, -112), (52, -72), (52, 4, 1)])
        stroke(c, arch, t.near, 15); stroke(c, moved(arch, 0, 0, 0, 1.16, 1.08), t.cut, 1.3, .8)
        gr = cairo.RadialGradient(0, -40, 4, 0, -44, 96)
        gr.add_color_stop_rgba(0, *rgb('#FFFAE8')); gr.add_color_stop_rgba(1, *rgb('#FFC870'))
        c.new_path(); arch(c); c.set_source(gr); c.fill()
        c.save(); c.new_path(); arch(c); c.clip()
        for s in (-1, 1):
            hide(c, poly([(s * 60, -130), (s * 26, -104), (s * 26, 4), (s * 60, 10)]), 'verm_d', edge=1.8, rim=.9,
                cuts=lambda c, s=s: fill(c, dots([(s * x, y) for x in (33, 41, 49) for y in range(-96, 0, 14)], 1.9),
                'lamp', .9))
        c.restore()
        wood = mix(t.near, 'verm_d', .4)
        for y, ww, hh, rh in ((-h - 12, w * .52, 46, 52), (-h - 112, w * .34, 30, 46)):
            wash(c, rect(-ww / 2, y - hh, ww, hh), wood, mix(wood, 'lamp', .2))
            n = int(ww / 40)
            for i in range(n):
                pane(c, -ww / 2 + 5 + i * ww / n, y - hh + 8, ww / n - 10, hh - 14, wood, 4, 4)
            roof(c, 0, y - hh + 2, ww, rh, t.near, t.cut, .85, True, 34, .6, t.snow)
        sign(c, 0, -h + 36, name, 26, 'verm')
        for s in (-1, 1):
            hung_lantern(c, s * 82, -98, 12, 16); hung_lantern(c, s * (w * .26 + 22), -h - 50, 9, 10)
    return f


def caravan(n=5):
    """Camels on the ridge of a dune."""
    def f(c, t):
        for i in range(n):
            x, y = (i - n / 2) * 56, 5 * math.sin(i * 1.3)
            g = moved(spline([(-20, -16), (-17, -26), (-11, -34), (-5, -25), (2, -26), (8, -35), (13, -25), (18, -20),
                (22, -24), (27, -38), (35, -41), (38, -37, 1), (31, -34), (27, -20), (20, -11), (8, -12), (-12, -12)]),
                x, y)
            fill(c, g, t.near)
            for lx, k in ((-15, -2), (-10, 3), (12, -3), (17, 2)):
                fill(c, taper([(x + lx, y - 14), (x + lx + k, y - 6), (x + lx + k * .4, y + 2)], [4, 2.4, 1.8]), t.near)
            if i % 2 == 0:
                fill(c, moved(both(disc(0, -44, 3.6), spline([(-5, -26, 1), (-4, -38), (3, -40), (6, -27, 1)])), x - 1,
                    y), t.near)
    return f


def stupa(h=170, broken=False):
    """A round tower for relics."""
    def f(c, t):
        contact(c, h * .42)
        for i, ww in enumerate((.44, .38, .32)):
            block(c, t, -h * ww, -h * .07 * (i + 1), h * ww * 2, h * .075)
        dome = spline([(-h * .27, -h * .20, 1), (-h * .33, -h * .38), (-h * .20, -h * .58), (0, -h * .62),
            (h * .20, -h * .58), (h * .33, -h * .38), (h * .27, -h * .20, 1)])
        niche = spline([(-h * .07, -h * .24, 1), (-h * .07, -h * .38), (0, -h * .47, 1), (h * .07, -h * .38),
            (h * .07, -h * .24, 1)])
        stroke(c, dome, t.cut, 2.2, .6); pierced(c, dome, [niche], t.near); stroke(c, niche, t.cut, 1.3, .8)
        for s in (-1, 1):
            fill(c, cloud(s * h * .18, -h * .37, h * .07, s, .2), t.cut, .6)
        if not broken:
            block(c, t, -h * .09, -h * .68, h * .18, h * .07)
            for i in range(6):
                ww = h * (.085 - i * .011)
                block(c, t, -ww, -h * (.73 + i * .045), ww * 2, h * .032)
            fill(c, taper([(0, -h * .94), (0, -h * 1.08)], [5, 1]), t.near)
        else:
            fill(c, poly([(-h * .09, -h * .60), (-h * .08, -h * .74), (h * .01, -h * .68), (h * .06, -h * .78),
                (h * .10, -h * .60)]), t.near)
    return f


def spears(n=7, h=120, seed=1):
    """Spears and a torn flag in the ground."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, a, l = (i / max(1, n - 1) - .5) * n * 15, rnd.uniform(-16, 16), h * rnd.uniform(.7, 1.1)
            c.save(); c.translate(x, 4); c.rotate(math.radians(a))
            fill(c, taper([(0, 0), (0, -l)], [4, 3]), t.near)
            fill(c, spline([(-5, -l + 2, 1), (0, -l - 24, 1), (5, -l + 2, 1)]), t.near)
            if i % 3 == 1:
                fill(c, spline([(1, -l + 8, 1), (30, -l + 16), (24, -l + 26, 1), (34, -l + 38, 1), (1, -l + 34, 1)]),
                    t.near)
            c.restore()
    return f


def city_wall(w=500, h=70, towers=1):
    """A town wall with battlements and towers."""
    def f(c, t):
        fill(c, rect(-w / 2, -h, w, h + 8), t.near)
        for i in range(int(w / 16)):
            fill(c, rect(-w / 2 + i * 16, -h - 9, 10, 10), t.near)
        stroke(c, poly([(-w / 2, -h + 6), (w / 2, -h + 6)], False), t.cut, 1, .5)
        for i in range(towers):
            x = (i - (towers - 1) / 2) * w / max(1, towers)
            fill(c, poly([(x - 54, 8), (x - 46, -h - 8), (x + 46, -h - 8), (x + 54, 8)]), t.near)
            fill(c, both(disc(x, -24, 14), rect(x - 14, -24, 28, 32)), 'lamp', .8)
            fill(c, rect(x - 38, -h - 46, 76, 40), t.near)
            for q in range(5):
                fill(c, rect(x - 32 + q * 14, -h - 34, 8, 16), 'lamp', .85)
            roof(c, x, -h - 42, 78, 26, t.near, t.cut, .5, False, 16)
            fill(c, rect(x - 24, -h - 84, 48, 20), t.near); roof(c, x, -h - 80, 50, 24, t.near, t.cut, .5, False, 14)
    return f


def long_wall(w=600, seed=1, fires=True):
    """The great wall along the hills, with beacons."""
    def f(c, t):
        line = lambda x: -46 - 44 * math.sin(x / w * TAU * 1.5 + seed) - 16 * math.sin(x / w * TAU * 4 + 2)
        xs = range(int(-w / 2), int(w / 2) + 1, 6)
        pts = [(x, line(x)) for x in xs]
        g = poly([(-w / 2 - 40, 20)] + pts + [(w / 2 + 40, 20)])
        wash(c, g, t.near, fade(t.near, 0), -100, 6)
        for x, y in pts[::2]:
            fill(c, rect(x, y - 6, 7, 8), t.near)
        stroke(c, poly([(x, y + 7) for x, y in pts], False), t.cut, 1, .6)
        tops = [(x, y) for (x0, y0), (x, y), (x1, y1) in zip(pts, pts[1:], pts[2:]) if y < y0 and y <= y1]
        for x, y in tops:
            fill(c, poly([(x - 19, y + 16), (x - 15, y - 30), (x + 15, y - 30), (x + 19, y + 16)]), t.near)
            for q in (-15, -5, 5):
                fill(c, rect(x + q, y - 37, 8, 8), t.near)
            fill(c, rect(x - 4, y - 20, 8, 10), 'lamp')
            if fires:
                c.save(); c.translate(x, y - 36); flames(10, 3)(c, t); c.restore()
    return f


def rooftops(n=7, w=420, seed=1, lights=True):
    """Rows of roofs, one behind the other."""
    def f(c, t):
        rnd = random.Random(seed)
        for i in range(n):
            x, ww, y = (i + .5) / n * w - w / 2 + rnd.uniform(-10, 10), rnd.uniform(60, 96), -rnd.uniform(14, 62)
            fill(c, rect(x - ww * .42, y, ww * .84, -y + 10), t.near)
            if lights:
                for q in range(3):
                    if rnd.random() < .7:
                        fill(c, rect(x - ww * .3 + q * ww * .22, y + 10, ww * .13, 13), 'lamp', .8)
            roof(c, x, y + 2, ww * .84, ww * .34, t.near, t.cut, .5, False, 12)
    return f


def tower_far(n=6, w=92, light='lamp'):
    return lambda c, t: pagoda(c, 0, 0, w, n, t.near, 1, light or t.near)


def waterfall(w=70, h=250, seed=1):
    """A waterfall between two cliffs, with mist at its foot."""
    def f(c, t):
        rnd = random.Random(seed)
        for s in (-1, 1):
            g = [(s * (w * .5 + 120), 20, 1), (s * (w * .5 + 112), -h * .5), (s * (w * .5 + 80), -h * .86),
                (s * (w * .5 + 40), -h - 26), (s * (w * .5 + 6), -h - 6, 1),
                (s * (w * .5 - 8), -h * .66), (s * (w * .5 + 6), -h * .34), (s * (w * .5 - 4), 20, 1)]
            c.save(); wash(c, spline(g), t.near, fade(t.near, .15), -h - 20, 20)
            c.new_path(); spline(g)(c); c.clip()
            for k in range(1, 4):
                stroke(c, spline([(x + s * k * 14, y + k * 9) for x, y, *_ in g[2:]], False), t.cut, 1.2, .45 - .1 * k)
            c.restore()
        fall = spline([(-w * .5, -h, 1), (w * .5, -h, 1), (w * .44, -h * .6), (w * .54, -h * .3), (w * .52, 14, 1),
            (-w * .52, 14, 1), (-w * .46, -h * .3), (-w * .56, -h * .6)])
        wash(c, fall, 'glow', fade(t.pale, .9))
        c.save(); c.new_path(); fall(c); c.clip()
        for i in range(16):
            x = rnd.uniform(-.5, .5) * w; y = -h * rnd.uniform(.2, 1); l = h * rnd.uniform(.2, .5)
            fill(c, taper([(x, y), (x + rnd.uniform(-3, 3), y + l * .5), (x, y + l)], [.3, 3, .3]),
                mix(t.near, 'indigo', .3), .38)
        c.restore()
        fill(c, spline([(-w * .56, -h + 10, 1), (-w * .5, -h - 7), (0, -h - 11), (w * .5, -h - 7),
            (w * .56, -h + 10, 1), (w * .2, -h + 2), (-w * .2, -h + 3)]), '#FFFDF2')
        for i in range(4):
            stroke(c, spline([(-w * .5 + i * w * .26, -h + 4), (-w * .4 + i * w * .26, -h + 16),
                (-w * .42 + i * w * .26, -h + 44)], False), mix(t.near, t.mist, .3), 1.4, .6)
        for x, y, s, fl in ((-w * .5, 4, w * .42, 1), (w * .45, 8, w * .46, -1), (0, -4, w * .36, 1)):
            clouds(c, [(x, y, s, fl)], t.mist, .95, t.cut)
    return f


def bridge_post(c, t):
    fill(c, rect(-6, -66, 12, 72), t.near); fill(c, disc(0, -68, 8), t.near); fill(c, disc(0, -68, 2.4), t.cut)
    for y in (-56, -51, -46):
        stroke(c, poly([(-7, y), (7, y + 2)], False), t.cut, 1.5, .7)
