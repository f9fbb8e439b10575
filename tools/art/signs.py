#!/usr/bin/python3
"""Draws skeletal animations for screens, such as markers, rewards and stages: signs.py [ID ...]

They are made like those in effects.py, and use its pieces."""
from effects import *
import effects
from scenery import clouds, hung_lantern
import features as F
import people

MINE = effects.EFFECTS = {}          # a new list, so that only the animations of this file are registered in it


# ---------------------------------------------------------------- functions for common kinds of animations

def rays(r, n=12, dye='lamp', a=.55, inner=.12):
    """Rays of light from a centre."""
    def f(c):
        g = cairo.RadialGradient(0, 0, r * inner, 0, 0, r)
        g.add_color_stop_rgba(0, *fade(dye, a)); g.add_color_stop_rgba(1, *fade(dye, 0))
        for i in range(n):
            p, q = TAU * (i - .24) / n, TAU * (i + .24) / n
            c.new_path(); c.move_to(0, 0); c.line_to(math.cos(p) * r, math.sin(p) * r); c.line_to(math.cos(q) * r,
                math.sin(q) * r); c.close_path()
            c.set_source(g); c.fill()
    return f


def pulse(length=1.2, low=.9, high=1.08, dim=150):
    return [k(0, 'inout', s=low, a=dim), k(length / 2, 'inout', s=high), k(length, s=low, a=dim)]


def looped(a, length, **tracks):
    a.move('run', length, tracks, loop=True)


def shining(a, r, n=10, dye='lamp', halo_a=.9, name='run'):
    """The light behind an object: a pulsing halo and turning rays."""
    a.bone('Light', None, pictures=[glow(r, dye, halo_a)])
    a.bone('LightRays', None, pictures=[rays(r * 1.15, n, dye)])
    a.move(name, 3, dict(Light=pulse(3), LightRays=[k(0), k(3, turn=360 / n * 2)]), loop=True)


def announced(a, s, size=66, low='#F08A3A', name='run', spread=130, hold=.7, band=0, dye='lamp'):
    """A word that falls into the picture with a burst, stays for `hold` seconds and folds away. Several words of an
    animation, each with a `name` of its own, share the light and the burst. `band` is the height of a dark band."""
    end = .9 + hold
    is_first_word = not any(bone['name'] == 'Light' for bone in a.bones)
    if is_first_word:
        a.bone('Light', None, pictures=[glow(170, dye, .9)])
        a.bone('LightRays', None, pictures=[rays(190, 14, dye)])
        if band:
            a.bone('band', None, pictures=[strip(band)])
        a.bone('burst', None, pictures=[star(66, 'verm', 5)])
    word_bone = 'word' if is_first_word and name == 'run' else 'word' + name
    a.bone(word_bone, None, pictures=[word(s, size, 'glow', low)])
    if is_first_word:
        a.spark = sparks(a, 'spark', (0, 0), .18, .95, spread=spread, up=14, size=10)

    tracks = {
        word_bone: [k(0, 'hold', a=0), k(.06, 'in', s=3, a=60), k(.2, 'out', s=.88), k(.3, s=1.04), k(.36, s=1),
            k(.36 + hold, 'in', s=1), k(end - .14, 'in', y=26), k(end, y=44, sx=1.1, sy=.03, a=0)],
        'burst': [k(0, 'hold', a=0), k(.18, 'out', s=.4), k(.26, 'in', s=1.5, turn=14),
            k(.5, 'hold', s=.05, turn=50, a=0)],
        'Light': [k(0, 'hold', a=0), k(.16, 'out', s=.3), k(.3, s=1.1), k(.4 + hold, s=.9, a=130),
            k(end, s=.7, a=0)],
        'LightRays': [k(0, 'hold', a=0), k(.2, 'out', s=.3), k(.4, s=1, turn=20), k(.4 + hold, turn=60),
            k(end, s=.8, turn=80, a=0)]}
    if band:
        tracks['band'] = [k(0, 'out', sx=.1, sy=.05), k(.14, 'inout', sx=110, sy=1), k(.36 + hold, 'in', sx=110, sy=1),
            k(end, sx=110, sy=.01)]
    for bone, keys in a.spark.items():
        tracks[bone] = [dict(key, t=min(key['t'], end)) for key in keys]
    a.rest_hidden = True
    a.move(name, end, tracks)


def burst_only(a, r=60, dye='verm', ground=False, light='lamp'):
    """A short flash for something that has just changed."""
    a.bone('Light', None, pictures=[glow(r * 1.6, light, 1)])
    a.bone('LightRays', None, pictures=[rays(r * 1.7, 12, light)])
    a.bone('burst', None, pictures=[star(r * .62, dye, 7)])
    end = .7
    t = dict(Light=[k(0, 'out', s=.2), k(.14, s=1.15), k(end, s=.7, a=0)],
        LightRays=[k(0, 'out', s=.2), k(.2, s=1, turn=16), k(end, s=1.1, turn=40, a=0)],
        burst=[k(0, 'out', s=.2), k(.1, 'in', s=1.2, turn=10), k(.3, 'hold', s=.05, turn=50, a=0), k(end, a=0)])
    t.update(sparks(a, 'spark', (0, 0), .04, end, spread=r * 1.5, up=8, size=max(6, r * .13)))
    a.move('run', end, t)


def thing_of(draw, k_=1.0, x=0, y=0):
    return lambda c: (c.translate(x, y), c.scale(k_, k_), draw(c))


def bobbing(a, draw, y=4, tilt=6, length=1.2, size=1.0, light=34, name='run', above=0):
    a.bone('Light', None, 0, above, pictures=[glow(light, 'lamp', .9)])
    a.bone('thing', None, 0, above, pictures=[thing_of(draw, size)])
    a.move(name, length, dict(Light=pulse(length), thing=[k(0, 'inout', turn=-tilt),
        k(length / 4, 'inout', y=y, turn=0), k(length / 2, 'inout', turn=tilt), k(length * .75, 'inout', y=y),
        k(length, turn=-tilt)]), loop=True)


# ---------------------------------------------------------------- animated objects in the town

@effect(2401)
def garland(a):
    """Lanterns on a rope from the eaves down to the right, which swing in the wind one after another."""
    wide, low = 118, 66
    at = lambda t: (wide * t, low * t + 56 * t * (1 - t))
    a.bone('rope', None, pictures=[lambda c: stroke(c, poly([at(i / 12) for i in range(13)], False), 'soot', 1.6)])
    sway = {}
    for i, t in enumerate((.22, .5, .78)):
        x, y = at(t)
        a.bone('lamp%d' % i, None, x, -y, pictures=[lambda c: hung_lantern(c, 0, 9, 8, 9)])
        sway['lamp%d' % i] = [k(j * .6, 'inout', turn=8 * math.sin(TAU * (j / 6 - i / 7))) for j in range(7)]
    looped(a, 3.6, **sway)


@effect(2402)
def birds(a):
    """Swallows that repeatedly cross the sky."""
    wing = lambda c: (fill(c, spline([(0, -1.6, 1), (-5, -5), (-17, -8, 1), (-8, -1), (0, 2.4, 1)]), 'ink'))
    body = lambda c: (fill(c, spline([(9, -.6, 1), (2, -2.6), (-7, -1), (-15, -4, 1), (-10, 0), (-15, 3, 1), (-5, 2),
        (3, 2)]), 'ink'))
    long, beat = 40, .5
    flight = {}
    for i, (x, y, s) in enumerate(((0, 0, 1), (-46, 17, .8), (-70, -12, .9), (-128, 6, .7), (-160, 30, .75))):
        name = 'bird%d' % i
        a.bone(name, None, x, y, pictures=[body])
        a.bone(name + 'wing', name, pictures=[wing])
        flight[name] = [k(0, x=-200, s=s), k(long * .3, 'inout', x=440, y=30, s=s), k(long * .6, 'inout', x=1080, y=-16, s=s),
            k(long, x=2000, y=40, s=s)]
        flight[name + 'wing'] = [k(j * beat, 'inout', sy=(1, -.9)[(j + i) % 2]) for j in range(int(long / beat) + 1)]
    looped(a, long, **flight)


# ---------------------------------------------------------------- tasks

effect(29)(lambda a: announced(a, '接受任务', 56))
effect(30)(lambda a: announced(a, '任务完成', 60))


def task_mark(a, s, dye):
    shape = lambda c: (hide(c, spline([(-15, -20), (0, -25), (15, -20), (18, -4), (11, 9), (4, 13, 1), (0, 22, 1),
        (-4, 13, 1), (-11, 9), (-18, -4)]), dye, edge=1.9, rim=1.3, glow=.8),
        text(c, s, 0, -6, 27, 'glow', .5, outline='ink', ow=1.8))
    a.bone('Light', None, 0, 22, pictures=[glow(36, 'lamp', .9 if dye != 'ash' else .4)])
    a.bone('mark', None, 0, 22, pictures=[shape])
    a.move('stand', 1, dict(Light=pulse(1), mark=[k(0, 'out', sy=.94, sx=1.05), k(.34, 'in', y=10),
        k(.72, 'out', sy=.92, sx=1.07), k(.84, 'inout', sy=1.03), k(1, sy=.94, sx=1.05)]), loop=True)


effect(31)(lambda a: task_mark(a, '!', 'gold'))
effect(32)(lambda a: task_mark(a, '?', 'gold'))
effect(33)(lambda a: task_mark(a, '…', 'ash'))


def arrow_down(c):
    hide(c, spline([(-9, -46, 1), (9, -46, 1), (9, -22, 1), (22, -22, 1), (0, 2, 1), (-22, -22, 1), (-9, -22, 1)]),
        'verm', edge=2.2, rim=1.4, glow=.7, cuts=lambda c: fill(c, both(petal(0, -16, 22, 6, 0)), 'lamp'))


@effect(203)
def marker(a):
    """An arrow that points at something."""
    a.bone('Light', None, 0, 22, pictures=[glow(44)])
    a.bone('arrow', None, pictures=[arrow_down])
    hop = lambda h, n: dict(Light=pulse(n), arrow=[k(0, 'out'), k(n * .45, 'in', y=h, sy=1.04),
        k(n * .9, 'out', sy=.9, sx=1.08), k(n)])
    a.move('stand', .9, hop(14, .9), loop=True)
    a.move('down', .6, hop(24, .6), loop=True)


@effect(205)
def attack_guide(a):
    """An arrow above or beside a monster, with an instruction above it."""
    up = 24                                  # so that the name stays visible
    a.bone('Light', None, 0, 22 + up, pictures=[glow(44)])
    a.bone('arrow', None, 0, up, pictures=[arrow_down])
    a.bone('wenzi', None, 0, 76 + up)
    a.move('stand', .9, dict(Light=pulse(.9), arrow=[k(0, 'out'), k(.4, 'in', y=14, sy=1.04), k(.8, 'out', sy=.9, sx=1.08),
        k(.9)], wenzi=[k(0, s=.75)]), loop=True)
    way = lambda t, ease='linear', **v: k(t, ease, turn=-90, y=-up, **v)
    a.move('right', .9, dict(Light=[{**p, 'x': -22, 'y': -22 - up} for p in pulse(.9)],
        arrow=[way(0, 'out'), way(.4, 'in', x=-14, sy=1.04), way(.8, 'out', sy=.9, sx=1.08), way(.9)],
        wenzi=[k(0, x=-24, y=-36 - up, s=.75)]), loop=True)


def pennant(c):
    stroke(c, poly([(0, 0), (0, -56)], False), 'lamp', 5.4); stroke(c, poly([(0, 0), (0, -56)], False), 'ink', 3.6)
    hide(c, spline([(0, -55, 1), (18, -50), (36, -42, 1), (20, -34), (0, -27, 1)]), 'verm', edge=1.7, rim=1.2, glow=.6,
        cuts=lambda c: fill(c, disc(11, -41, 4.4), 'lamp'))


@effect(1403)
def place_marker(a):
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[ring(26, 'verm', 4, 10)])
    a.bone('flag', None, pictures=[thing_of(pennant, .9)])
    a.move('stand', 1.2, dict(flat=[k(0, **FLAT)], ring=[k(0, s=.7), k(.6, 'inout', s=1.2), k(1.2, s=.7)],
        flag=[k(0, 'inout', turn=-3), k(.6, 'inout', turn=3), k(1.2, turn=-3)]), loop=True)


# ---------------------------------------------------------------- lights around objects on screens

effect(35)(lambda a: shining(a, 42))
effect(36)(lambda a: shining(a, 58, 12))
effect(47)(lambda a: shining(a, 44, 8, 'gold'))
effect(63)(lambda a: shining(a, 190, 16, 'lamp', .6))
effect(907)(lambda a: shining(a, 150, 14, 'gold', .7, 'stand'))
effect(91)(lambda a: shining(a, 120, 12, 'lamp', .6))


@effect(40)
def panel_light(a):
    """The light around the text with the condition for winning, with a seal at the left end. The light is low, because
    there is an explanation below the text."""
    q = notch(-126, -25, 232, 50, 8)
    a.bone('LightFrame', None, pictures=[a.frame('light',
        lambda c: layer(c, lambda g: stroke(g, q, 'lamp', 10), blur=6, alpha=.95), (-146, -52, 292, 104), 2)])
    a.bone('LightSweep', None, pictures=[lambda c: fill(c, taper([(-8, 24), (0, 0), (8, -24)], [2, 16, 2]), 'glow',
        .5)])
    looped(a, 1.6, LightFrame=pulse(1.6, 1, 1, 90), LightSweep=[k(0, 'inout', x=-118, a=0), k(.2, 'inout', x=-108),
        k(.8, x=88), k(1, 'hold', x=98, a=0), k(1.6, a=0)])


@effect(45)
def branch_point(a):
    a.bone('Light', None, pictures=[glow(46, 'plum', 1)])
    a.bone('ring', None, pictures=[lambda c: (stroke(c, disc(0, 0, 24), 'ink', 6),
        stroke(c, disc(0, 0, 24), 'plum', 3.4), [fill(c, moved(petal(0, -22, 9, 6, 0), 0, 0, 90 * i),
            'lamp') for i in range(4)])])
    looped(a, 2, Light=pulse(2), ring=[k(0), k(2, turn=90)])


@effect(46)
def chosen_point(a):
    corner = lambda c: [stroke(c, moved(poly([(-30, -16), (-30, -30), (-16, -30)], False), 0, 0, 90 * i), col,
        w) for col, w in (('ink', 7), ('verm', 4.6), ('glow', 1.8)) for i in range(4)]
    a.bone('corners', None, pictures=[corner])
    looped(a, .9, corners=[k(0, 'inout', s=1.1), k(.45, 'inout', s=.98), k(.9, s=1.1)])


def ring_of_fire(a, r=36, dye='verm'):
    tongue = a.frame('tongue', lambda c: hide(c, spline([(0, 3), (-6, -1), (-5, -9), (0, -18, 1), (5, -9), (6, -1)]),
        dye, edge=1, rim=.9, glow=1))
    a.bone('wheel')
    a.bone('Light', None, pictures=[glow(r * 1.5, 'lamp', .8)])
    tracks = dict(wheel=[k(0), k(2, turn=120)], Light=pulse(1))
    for i in range(9):
        q = 40 * i
        a.bone('tongue%d' % i, 'wheel', math.sin(math.radians(q)) * r, math.cos(math.radians(q)) * r, q,
            pictures=[tongue])
        tracks['tongue%d' % i] = [k(t, 'inout', sy=(.8, 1.25)[(i + j) % 2], sx=(1.1, .9)[(i + j) % 2]) for j,
            t in enumerate((0, .25, .5, .75, 1, 1.25, 1.5, 1.75, 2))]
        tracks['tongue%d' % i][-1] = {**tracks['tongue%d' % i][0], 't': 2}
    tracks['Light'] = pulse(2)
    looped(a, 2, **tracks)


effect(123)(lambda a: ring_of_fire(a))


def quality(a):
    """A light that moves around a frame of 80 units, in the colour of the quality."""
    q = notch(-39, -39, 78, 78, 6)
    for n, dye in ((2, '#3A78C0'), (3, '#8A4BB0'), (4, '#E0962A')):
        a.bone('edge%d' % n, None, pictures=[a.frame('edge%d' % n, lambda c,
            dye=dye: (layer(c, lambda g: stroke(g, q, dye, 9), blur=4, alpha=1), stroke(c, q, mix(dye, 'glow', .6), 2)),
            (-52, -52, 104, 104), 2)])
        a.bone('mote%d' % n, None, pictures=[lambda c, dye=dye: (fill(c, petal(0, 9, 18, 6, 0), 'glow'),
            fill(c, petal(9, 0, 18, 6, -90), 'glow'))])
    a.bone('reward')
    a.rest_hidden = True
    for n in (2, 3, 4):
        a.move('effect%d' % n, 2, {'edge%d' % n: pulse(2, 1, 1.03, 120),
            'mote%d' % n: [k(0, x=-39, y=39), k(.5, x=39, y=39, turn=90), k(1, x=39, y=-39, turn=180),
                k(1.5, x=-39, y=-39, turn=270), k(2, x=-39, y=39, turn=360)]}, loop=True)


effect(2101)(quality)


def suite(a, behind):
    """The glow around a hero who wears enough jade stones of one level, from 1 to 6, with more light at higher levels.
    2201 is drawn in front of the body, 2202 behind it."""
    dyes = ('ash', 'jade', 'indigo', 'plum', 'gold', 'verm')
    if behind:
        a.bone('flat')
    for n, dye in enumerate(dyes):
        if behind:
            a.bone('ring%d' % n, 'flat', pictures=[wheel(50 + 4 * n, dye)])
        else:
            a.bone('mote%d' % n, None, pictures=[lambda c,
                dye=dye: hide(c, splinterless(12), dye, edge=.8, rim=1.4, glow=.9)])
            for i in range(2):
                a.bone('mote%d%s' % (n, 'ab'[i]), None, pictures=[a.bones[-1 - i]['displays'][0]])
    a.rest_hidden = True
    for n in range(6):
        if behind:
            tracks = {'flat': [k(0, **FLAT)], 'ring%d' % n: [k(0), k(4, turn=360)]}
        else:
            tracks = {}
            for i, b in enumerate(('', 'a', 'b')):
                q = TAU * i / 3
                tracks['mote%d%s' % (n, b)] = [k(t, x=math.cos(q + TAU * t / 2) * 44,
                    y=30 + 40 * t + math.sin(q + TAU * t / 2) * 10, s=.6 + .5 * math.sin(PI * t / 2),
                    a=0 if t in (0, 2) else 255, turn=90 * t) for t in (0, .25, .5, .75, 1, 1.25, 1.5, 1.75, 2)]
        a.move('lv%d' % (n + 1), 4 if behind else 2, tracks, loop=True)


effect(2201)(lambda a: suite(a, False))
effect(2202)(lambda a: suite(a, True))


@effect(120)
def boss_shadow(a):
    """Dark clouds around a boss's feet."""
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[ring(92, 'verm_d', 5, 18)])
    cloud_ = a.frame('cloud', puffs(30, 'soot', 'ink'))
    tracks = dict(flat=[k(0, **FLAT)], ring=[k(0), k(3, turn=60)])
    for i in range(5):
        a.bone('cloud%d' % i, None, (-80, -42, 4, 46, 84)[i], (2, -10, -14, -10, 3)[i], pictures=[cloud_])
        d = .6 * i
        tracks['cloud%d' % i] = [k(t, 'inout', x=7 * math.sin(TAU * (t + d) / 3),
            s=.9 + .12 * math.sin(TAU * (t + d) / 1.5), a=210) for t in (0, .75, 1.5, 2.25, 3)]
    looped(a, 3, **tracks)


# ---------------------------------------------------------------- bosses

HIGH = 214          # height of the band that the boss crosses


def herald(a, who, name, dye):
    """Announces a boss: the light dims, and the boss's shadow moves across it, behind his name."""
    puppet, stance = people.standing(people.FIGURES[who])

    def half(c):
        c.new_path(); rect(-300, -HIGH, 600, HIGH * 1.5 - 7)(c); c.clip()
        puppet.draw(c, 0, HIGH / 2 + 30, {**stance, 'hip': 14}, 2.1, True)

    a.bone('high', None, 0, 116)        # above the fighters
    a.bone('band', 'high', pictures=[strip(HIGH, .93)])
    a.bone('Light', 'high', 210, pictures=[glow(230, dye, 1.2)])
    a.bone('LightRays', 'high', 210, pictures=[rays(HIGH / 2 - 8, 18, 'lamp', .5)])
    a.bone('half', 'high', 220, pictures=[half])
    a.bone('seal', 'high', -330, 0, pictures=[seal('首领', 26, 'verm', tall=True)])
    letters = {}
    size = 78 if len(name) < 5 else 66
    for i, letter in enumerate(name):
        a.bone('name%d' % i, 'high', -250 + size * 1.08 * (i + .5), 0, pictures=[word(letter, size, 'glow', '#F08A3A')])
        at = .42 + .07 * i
        letters['name%d' % i] = [k(0, 'hold', a=0), k(at, 'in', s=2.6, a=0), k(at + .12, 'out', s=.9), k(at + .2, s=1),
            k(1.75, 'in', s=1), k(2, x=-500, a=0)]
    tracks = dict(band=[k(0, 'out', sx=90, sy=.02), k(.18, sx=90, sy=1), k(1.8, 'in', sx=90, sy=1), k(2, sx=90, sy=.01)],
        Light=[k(0, 'hold', a=0), k(.2, 'out', s=.3, a=0), k(.5, s=1), k(1.75, 'in', s=1.1), k(1.95, s=.5, a=0)],
        LightRays=[k(0, 'hold', a=0), k(.3, 'out', s=.5, a=0), k(.6, s=1), k(1.75, 'in', turn=18), k(1.95, turn=24, a=0)],
        half=[k(0, 'hold', a=0), k(.16, 'out', x=420, a=0), k(.42, x=0), k(1.75, 'in', x=-26), k(2, x=-420, a=0)],
        seal=[k(0, 'hold', a=0), k(.95, 'in', s=2.4, a=0), k(1.06, 'out', s=.92), k(1.12, s=1), k(1.75, 'in', s=1),
            k(2, x=-500, a=0)], **letters)
    a.rest_hidden = True
    a.move('run', 2, tracks)


for _id, _who, _name, _dye in ((161, 42001002, '匪帮头目', 'gold'), (162, 42001102, '独眼彪', 'gold'),
        (163, 42001012, '阴兵校尉', 'jade'), (164, 42001103, '提灯鬼母', 'jade'), (165, 42001017, '铁旗校尉', 'indigo'),
        (166, 42000101, '牛首将军', 'verm'), (167, 42001204, '无面影将', 'plum'),
        (168, 42000106, '牙人白五', 'gold'),
        (169, 42000107, '关山雪', 'indigo'), (170, 42000104, '被匠老温', 'umber')):
    effect(_id)(lambda a, who=_who, name=_name, dye=_dye: herald(a, who, name, dye))


@effect(206)
def landing(a):
    """A ring on the ground that closes where a monster will land."""
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[ring(64, 'verm', 6, 8)])
    a.bone('shade', 'flat', pictures=[lambda c: fill(c, disc(0, 0, 44), 'ink', .5)])
    a.move('run', .6, dict(flat=[k(0, **FLAT)], ring=[k(0, 'in', s=1.6, a=60), k(.6, s=.7)],
        shade=[k(0, 'in', s=.3, a=60), k(.6, s=1)]), loop=True)


# ---------------------------------------------------------------- success and growth

@effect(38)
def success(a):
    for n, s in (('strengthen_success', '强化成功'), ('fail', '强化失败'), ('upgrade_success', '进阶成功'),
        ('compose_success', '合成成功'), ('activate_success', '激活成功'), ('shengji_success', '升级成功'),
        ('shengxing_success', '升星成功'),
        ('crit_success2', '暴击×2'), ('crit_success3', '暴击×3'), ('crit_success5', '暴击×5')):
        announced(a, s, 56, 'ash' if n == 'fail' else '#F08A3A', n, hold=.6)


effect(1102)(lambda a: (announced(a, '小暴击', 60, 'gold', 'xiaobaoji', hold=.4),
    announced(a, '大暴击', 84, 'verm', 'dabaoji', hold=.5)))
effect(158)(lambda a: announced(a, '大捷', 120, band=170, spread=300, hold=1.1))
effect(601)(lambda a: demon(a))
for _id, _r in ((303, 60), (801, 34), (803, 70), (804, 90), (1103, 80), (405, 50), (406, 60), (408, 80), (1407, 70),
    (1504, 40), (908, 90), (1402, 44), (1211, 200), (79, 40), (52, 70)):
    effect(_id)(lambda a, r=_r: burst_only(a, r))
effect(96)(lambda a: rising(a))


def demon(a):
    """A demon that looks into the picture from the edge."""
    import monsters
    a.bone('band', None, pictures=[strip(230)])
    a.bone('Light', None, pictures=[glow(230, 'verm', 1)])
    a.bone('face', None, -40, -96, pictures=[thing_of(monsters.bull_head, 2.3)])
    a.bone('word', None, 190, 0, pictures=[word('妖王现世', 62, 'glow', 'verm')])
    end = 1.9
    a.move('run', end, dict(band=[k(0, 'out', sx=.1, sy=.02), k(.2, 'inout', sx=110, sy=.1), k(.4, sx=110, sy=1),
        k(1.6, 'in', sx=110, sy=1), k(end, sx=110, sy=.01)],
        Light=[k(0, 'hold', a=0), k(.3, 'out', s=.3), k(.6, s=1.1), k(1.2, s=.95), k(end, a=0)],
        face=[k(0, 'hold', a=0), k(.3, 'out', x=-500, turn=-20), k(.62, 'inout', x=-80, turn=4),
            k(.8, x=-90), k(1.0, 'inout', x=-84, turn=-6), k(1.2, 'inout', x=-90), k(1.6, 'in', x=-90),
            k(end, x=-560, a=0)],
        word=[k(0, 'hold', a=0), k(.62, 'in', s=3, a=0), k(.78, 'out', s=.9), k(.88), k(1.6, 'in'),
            k(end, x=400, a=0)]))


def rising(a):
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[wheel(150)])
    a.bone('Light', None, pictures=[pillar(220, 320)])
    end = 1.3
    t = dict(flat=[k(0, **FLAT)], ring=[k(0, 'out', s=.1), k(.4, s=1.1, turn=90), k(.9, turn=170),
        k(end, s=1.4, turn=220, a=0)], Light=[k(0, 'out', sx=.05), k(.3, sx=1.1), k(.9, sx=.9), k(end, sx=.02, a=0)])
    t.update(sparks(a, 'spark', (0, 30), .15, 1.1, spread=130, up=170, size=12))
    a.move('run', end, t)


@effect(802)
def weapon_grows(a):
    """Up to six materials fly into the middle."""
    a.bone('LightRays', None, pictures=[rays(170, 14)])
    tracks, end = {}, 1.4
    for i in range(6):
        q = TAU * i / 6
        x, y = math.cos(q) * 170, math.sin(q) * 130
        a.bone('LightA_%d' % (i + 1), None, x, y)
        d = .07 * i
        tracks['LightA_%d' % (i + 1)] = [k(0, 'out', s=.1), k(.12 + d, s=1.05), k(.3 + d, 'in', s=1),
            k(.72 + d, 'hold', x=-x, y=-y, s=.12, turn=200), k(end, x=-x, y=-y, s=.01, turn=200)]
    a.bone('burst', None, pictures=[star(74, 'verm', 5)])
    tracks.update(LightRays=[k(0, 'hold', a=0), k(.6, 'out', s=.2), k(1.05, s=1.1, turn=40),
        k(end, s=1.2, turn=60, a=0)], burst=[k(0, 'hold', a=0), k(1.02, 'out', s=.3), k(1.12, 'in', s=1.3, turn=12),
            k(1.34, 'hold', s=.05, turn=50, a=0), k(end, a=0)])
    tracks.update(sparks(a, 'spark', (0, 0), .98, 1.38, spread=150, up=10, size=11))
    a.move('run', end, tracks)


@effect(805)
def composing(a):
    """Three groups of up to five items fly together in the middle."""
    a.bone('wheel', None, pictures=[wheel(120)])
    tracks, end = {}, 1.5
    for g in range(1, 4):
        for i in range(g * 2 - 1 if g < 3 else 5):
            n = g * 2 - 1 if g < 3 else 5
            q = TAU * (i / n + .25)
            x, y = math.cos(q) * 150, math.sin(q) * 120
            a.bone('temp_%d_%d' % (g, i + 1), None, x, y)
            tracks['temp_%d_%d' % (g, i + 1)] = [k(0, 'inout'), k(.4, 'in', x=x * .12, y=y * .12),
                k(.95, 'hold', x=-x, y=-y, s=.1, turn=180), k(end, x=-x, y=-y, s=.01, turn=180)]
    a.bone('Light', None, pictures=[glow(170)])
    a.bone('burst', None, pictures=[star(70, 'verm', 5)])
    tracks.update(wheel=[k(0, 'out', s=.2), k(.3, s=1, turn=40), k(.95, 'in', s=.8, turn=300),
        k(1.15, s=1.4, turn=360, a=0), k(end, a=0)], Light=[k(0, s=.3, a=60), k(.95, 'out', s=.7), k(1.08, s=1.3),
            k(end, s=1, a=0)], burst=[k(0, 'hold', a=0), k(.95, 'out', s=.3), k(1.06, 'in', s=1.4),
                k(1.3, 'hold', s=.05, turn=50, a=0), k(end, a=0)])
    a.move('run', end, tracks)


@effect(1406)
def decompose(a):
    """Eight slots around the pot in which items are taken apart. The pot takes one item after another; an event tells
    when each item is taken."""
    tracks, end, rnd = {}, 1.7, random.Random(3)
    shard = a.frame('shard', splinter(9))
    for i in range(8):
        a8 = math.radians(i * 45 - 112.5)
        x, y = math.cos(a8) * 290, -math.sin(a8) * 160
        n, d = i + 1, .1 * i
        a.bone('temp_%d' % n, None, x, y)
        tracks['temp_%d' % n] = [k(0, 'inout'), k(.1 + d, 'inout', turn=-8), k(.18 + d, 'inout', turn=9),
            k(.26 + d, 'in', s=1.1), k(.48 + d, 'hold', x=-x, y=50 - y, s=.1, turn=120),
            k(end, x=-x, y=50 - y, s=.01, turn=120)]
        for j in range(3):
            b = 'shard%d_%d' % (n, j)
            a.bone(b, None, x, y, pictures=[shard])
            q = rnd.uniform(0, TAU)
            tracks[b] = [k(0, 'hold', x=-x, y=50 - y, a=0), k(.46 + d, 'out', x=-x, y=50 - y, s=.5),
                k(.7 + d, 'in', x=math.cos(q) * 46 - x, y=abs(math.sin(q)) * 50 + 60 - y, s=1.1, turn=200),
                k(min(end, .9 + d), x=math.cos(q) * 50 - x, y=50 - y, s=.2, turn=400, a=0), k(end, a=0)]
    a.move('run', end, tracks, events=[('temp_%d_begin' % (i + 1), round(.1 * i + .02, 2)) for i in range(8)])


def returned(a):
    """An item reappears out of the light."""
    a.bone('Light', None, pictures=[glow(70)])
    a.bone('wheel', None, pictures=[wheel(40)])
    end = .6
    t = dict(Light=[k(0, 'out', s=.1), k(.2, s=1.2), k(end, s=.8, a=0)],
        wheel=[k(0, 'out', s=.1), k(.25, s=1.1, turn=90), k(end, 'hold', s=.1, turn=200, a=0)])
    t.update(sparks(a, 'spark', (0, 0), .12, .58, spread=56, up=6, size=8))
    a.move('stand', end, t)


effect(1002)(returned)
effect(1003)(returned)


# ---------------------------------------------------------------- new functions, touches, pictures of objects

@effect(202)
def new_function(a):
    """A flash for a new function, whose picture is in the middle. It is short, because several can follow each
    other."""
    a.bone('band', None, pictures=[strip(190, .93)])
    a.bone('Light', None, pictures=[glow(150, 'lamp', .5)])
    a.bone('LightBlow', None, pictures=[glow(150, 'glow', 1.5)])
    a.bone('wenzi', None, 0, 122, pictures=[word(s, 44, 'glow', '#F08A3A') for s in ('新功能开启', '可学新武学', '有新装备')])
    a.bone('DianJiJiXu', None, 0, -66)
    end = .6
    a.move('run', end, dict(band=[k(0, 'out', sx=90, sy=.86), k(.07, 'inout', sx=90, sy=1.08), k(.14, sx=90, sy=1)],
        Light=[k(0, 'out', sx=1, sy=.3), k(.1, sx=3, sy=.62), k(end, sx=3, sy=.62)],
        LightBlow=[k(0, 'out', sx=.6, sy=.6), k(.06, 'out', sx=5, sy=.5), k(.26, 'hold', sx=7, sy=.04, a=0), k(end, a=0)],
        wenzi=[k(0, 'in', s=1.8, a=120), k(.08, 'out', s=.92), k(.14)],
        DianJiJiXu=[k(0, 'hold', s=.01), k(.1, 'out', s=.2), k(.2)]))


@effect(108)
def touch(a):
    a.bone('Ring1', None, pictures=[lambda c: (stroke(c, disc(0, 0, 26), 'verm', 5),
        stroke(c, disc(0, 0, 26), 'glow', 2.4))])
    a.bone('petals', None, pictures=[lambda c: (stroke(c, rosette(0, 0, 18, 6, .34, .5), 'verm', 2),
        fill(c, rosette(0, 0, 18, 6, .34, .5), 'glow'))])
    a.move('run', .36, dict(Ring1=[k(0, 'out', s=.15), k(.36, s=1.15, a=0)],
        petals=[k(0, 'out', s=.2), k(.2, s=1, turn=24), k(.36, s=1.2, turn=36, a=0)]))


def card_row(a, y, dye):
    """Four face-down cards of 124 x 168, 150 apart, which are dealt from the right."""
    tracks = {}
    back = a.frame('back', lambda c: (hide(c, notch(-62, -84, 124, 168, 10), dye, edge=3, rim=1.4, glow=.5,
        cuts=lambda c: (stroke(c, notch(-54, -76, 108, 152, 8), 'lamp', 1.6),
            stroke(c, meander(-44, -70, 8, 9), 'lamp', 1.4),
            stroke(c, moved(meander(-44, -70, 8, 9), 0, 0, 180), 'lamp', 1.4))),
        stroke(c, disc(0, 0, 33), 'ink', 3), fill(c, disc(0, 0, 32), 'lamp'),
        fill(c, cloud(0, 0, 24, w=.26), dye)))
    for i in range(4):
        x = (i - 1.5) * 150
        a.bone('ka%d' % (i + 1), None, x, y, pictures=[back])
        d = .1 * i
        tracks['ka%d' % (i + 1)] = [k(0, 'hold', a=0), k(d, 'out', x=620 - x, turn=50),
            k(.34 + d, 'inout', x=-8, turn=-4), k(.44 + d)]
    a.move('run', .85, tracks)


effect(61)(lambda a: card_row(a, 92, 'verm'))
effect(66)(lambda a: card_row(a, -92, 'indigo'))


@effect(62)
def card(a):
    """A card that turns over. Its reward hangs on the bone `item`."""
    a.bone('Light', None, pictures=[glow(130)])
    front = lambda edge: lambda c: (stroke(c, notch(-62, -84, 124, 168, 10), 'lamp', 5),
        paper(c, notch(-62, -84, 124, 168, 10), 'glow', 'paper', 'dusk'),
        stroke(c, notch(-62, -84, 124, 168, 10), 'ink', 2.6), stroke(c, notch(-55, -77, 110, 154, 8), edge, 2))
    a.bone('card', None, pictures=[front('verm'), front('gold')])
    a.bone('item', 'card', 0, 12)
    end = .7
    sp = sparks(a, 'spark', (0, 0), .24, .68, spread=110, up=10, size=10)
    for n, show, glow_ in (('run1', 1, 1), ('run2', 0, .8), ('run3', 1, 1.3)):
        a.move(n, end, {**dict(Light=[k(0, 'hold', a=0), k(.2, 'out', s=.3), k(.36, s=glow_),
            k(end, s=glow_ * .8, a=140)],
            card=[k(0, 'in', sx=.02, sy=1.05, y=10, show=show),
                k(.2, 'out', sx=.5, sy=1.1, y=16, show=show),
                k(.34, 'inout', sx=1.08, sy=1.04, y=8, show=show), k(.5, show=show), k(end, show=show)]),
            **(sp if n != 'run2' else {b: [k(0, a=0)] for b in sp})})


def die_face(n):
    """A bone die with this number of pips; 0 is a rolling one."""
    pips = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, 1), (-1, 1), (1, -1)],
        5: [(-1, -1), (1, 1), (-1, 1), (1, -1), (0, 0)], 6: [(-1, -1), (-1, 0), (-1, 1), (1, -1), (1, 0), (1, 1)]}

    def f(c):
        hide(c, spline([(-32, -26), (-26, -32), (26, -32), (32, -26), (32, 26), (26, 32), (-26, 32), (-32, 26)]),
            'white', edge=2.6, rim=1.6, glow=.1, depth=.35)
        for x, y in pips[n]:
            big = n == 1
            fill(c, disc(x * 16, y * 16, 9 if big else 6), 'verm' if n in (1, 4) else 'ink'); stroke(c,
                disc(x * 16, y * 16, 9 if big else 6), 'ink', 1.2)
    return f


@effect(55)
def dice(a):
    a.bone('shadow', None, 0, -34, pictures=[lambda c: (c.scale(1, .28), halo(c, 0, 0, 44, 'ink', .7))])
    a.bone('die', None, pictures=[die_face(n) for n in range(1, 7)])
    a.move('stand', .3, dict(die=[k(0, 'inout'), k(.1, 'inout', turn=-9), k(.2, 'inout', turn=9), k(.3)]))

    def tumble(n, length, x0=0, y0=0, x1=0, y1=0, up=120):
        keys, steps = [], 8
        for i in range(steps + 1):
            p = i / steps
            h = abs(math.sin(PI * (p**.7) * 2)) * up * (1 - p)**1.2
            keys.append(k(round(length * p * (.55 + .45 * p), 3) if p < 1 else length, 'linear', x=x0 + (x1 - x0) * p,
                y=y0 + (y1 - y0) * p + h, turn=(1 - p) * -720, show=n - 1 if p > .8 else (i * 2 + n) % 6))
        keys[-1]['turn'] = 0
        return dict(die=keys, shadow=[k(0, x=x0, y=y0, s=.5, a=120), k(length, x=x1, y=y1)])
    for n in range(1, 7):
        a.move('run%d' % n, 1.1, tumble(n, 1.1, up=70))       # from where it has been shaken
    for n, (x, y) in enumerate(((50, 10), (50, -70), (-50, -20)), 1):     # where the code expects the die
        a.move('throw%d' % n, .5, tumble(n, .5, 0, -200, x, y, 90))
    for n in range(1, 7):
        a.move('throwRun%d' % n, .8, tumble(n, .8, up=60))


def chest_parts(dye):
    trim = 'gold' if dye != 'gold' else 'verm'
    return (lambda c: (hide(c, spline([(-34, -6, 1), (34, -6, 1), (31, 26, 1), (-31, 26, 1)]), dye, edge=2.2, rim=1.3,
        glow=.5, cuts=lambda c: [fill(c, rect(x, -10, 7, 40), trim) for x in (-25, 18)])),
        lambda c: (hide(c, spline([(-36, 2, 1), (-34, -14), (-22, -24), (22, -24), (34, -14), (36, 2, 1)]), dye,
            edge=2.2, rim=1.3, glow=.6, cuts=lambda c: [fill(c, rect(x, -30, 7, 40), trim) for x in (-25, 18)]),
            hide(c, notch(-8, -7, 16, 15, 3), trim, edge=1.5, rim=1), fill(c, disc(0, 0, 2.4), 'ink')))


def box(a, dye, name='run'):
    """A chest that waits, shakes and springs open."""
    base, lid = chest_parts(dye)
    a.bone('Light', None, 0, 30, pictures=[glow(80)])
    a.bone('LightRays', None, 0, 34, pictures=[rays(90, 10)])
    a.bone('lidBack', None, -34, 34)
    a.bone('base', None, 0, 27, pictures=[base])
    a.bone('lid', 'lidBack', 34, 0, pictures=[lid])
    a.move(name, 1.6, dict(Light=pulse(1.6, .7, .9, 60), LightRays=[k(0, a=0)],
        base=[k(0, 'inout'), k(1, 'inout'), k(1.1, 'inout', turn=-3), k(1.2, 'inout', turn=3), k(1.3), k(1.6)],
        lidBack=[k(0, 'inout'), k(1, 'inout'), k(1.1, 'inout', turn=-6, y=2), k(1.2, 'inout', turn=1, y=1), k(1.3),
            k(1.6)]), loop=True)
    end = 1
    t = dict(lidBack=[k(0, 'in'), k(.14, 'out', turn=4), k(.3, 'inout', turn=-66), k(.42, 'inout', turn=-46),
        k(.54, turn=-52)], base=[k(0), k(.14, 'out', sy=.9, sx=1.05), k(.3, 'inout', sy=1.05), k(.42)],
        Light=[k(0, 'hold', s=.7, a=60), k(.16, 'out', s=.5), k(.4, s=1.3), k(end, s=1.1)],
        LightRays=[k(0, 'hold', a=0), k(.18, 'out', s=.2), k(.4, s=1.1), k(end, s=1, turn=30)])
    t.update(sparks(a, 'spark', (0, 34), .18, .9, spread=80, up=70, size=9))
    for m in a.moves:
        m['bones'].update({b: [dict(t=0, show=-1)] for b in t if b.startswith('spark')})
    a.move('open' if name == 'idle' else 'hit1', end, t)


for _id, _dye in ((401, 'umber'), (402, 'ash'), (403, 'gold'), (404, 'jade')):
    effect(_id)(lambda a, dye=_dye: box(a, dye))
effect(1604)(lambda a: box(a, 'verm', 'idle'))


@effect(905)
def draw_chest(a):
    """A chest that falls on the stage, shakes, springs open and stays open."""
    a.bone('LightRays', None, 0, 24, pictures=[rays(150, 14)])
    for n, dye in (('qiongtong', 'jade'), ('huangjin', 'gold')):
        a.bone(n, None, pictures=[lambda c, dye=dye, on=on: (c.scale(2.7, 2.7), F.box(dye, on)(c)) for on in (False, True)])
    a.rest_hidden = True
    for n in ('qiongtong', 'huangjin'):
        a.move(n, 1.5, {n: [k(0, 'in', y=420), k(.24, 'out', sy=.78, sx=1.14), k(.36, 'inout', sy=1.06, sx=.96), k(.46),
            k(.6, 'inout'), k(.68, 'inout', turn=-4, y=3), k(.76, 'inout', turn=4, y=3), k(.84, 'inout', turn=-6, y=5),
            k(.92, 'inout', turn=6, y=5), k(1, 'in'), k(1.08, 'hold', sy=.84, sx=1.1), k(1.1, 'out', show=1, sy=.9, sx=1.08),
            k(1.2, 'inout', show=1, s=1.16), k(1.34, show=1), k(1.5, show=1)],
            'LightRays': [k(0, 'hold', a=0), k(1.06, 'out', s=.2), k(1.24, s=1.7, turn=14), k(1.5, s=1.3, turn=24, a=150)]})


# ---------------------------------------------------------------- flying rewards

def rain(a, draw, name, size=.5):
    """Coins that spring up and spread out. The sum hangs on the bone `mun_txt`."""
    piece = a.frame('piece', thing_of(draw, size))
    tracks, end, rnd = {}, 1.3, random.Random(6)
    a.bone('Light', None, pictures=[glow(110)])
    for i in range(10):
        b = 'piece%d' % i
        a.bone(b, None, pictures=[piece])
        x, h, d = (i - 4.5) * 24 + rnd.uniform(-8, 8), rnd.uniform(70, 130), .03 * (i * 7 % 10)
        tracks[b] = [k(0, 'hold', a=0), k(d, 'out', s=.3), k(d + .3, 'in', x=x * .6, y=h, turn=rnd.uniform(-180, 180)),
            k(d + .66, 'hold', x=x * 1.15, y=-40, turn=rnd.uniform(-360, 360), a=0), k(end, a=0)]
    a.bone('mun_txt', None, 0, 30)
    tracks.update(mun_txt=[k(0, 'hold', s=.01), k(.14, 'out', s=.3), k(.3, 'inout', s=1.25), k(.42), k(1.05, 'in'),
        k(end, y=40, sx=1.1, sy=.03, a=0)], Light=[k(0, 'out', s=.2), k(.2, s=1.1), k(end, s=.8, a=0)])
    a.move(name, end, tracks)


effect(501)(lambda a: rain(a, I.coin, 'effect1'))
effect(506)(lambda a: rain(a, I.ingot, 'effect2', .62))


@effect(51)
def income(a):
    a.bone('coin', None, pictures=[thing_of(I.coin, .66)])
    a.bone('LightStar', None, pictures=[lambda c: fill(c,
        both(petal(0, 0, 17, 6, 0), petal(0, 0, 17, 6, 90), petal(0, 0, 17, 6, 180), petal(0, 0, 17, 6, 270)), 'glow')])
    a.move('stand', .9, dict(coin=[k(0, 'out', s=.3), k(.2, 'inout', y=46, sx=1), k(.3, 'inout', y=54, sx=.1),
        k(.4, 'inout', y=58, sx=1), k(.5, 'inout', y=60, sx=.1), k(.6, 'in', y=60, sx=1), k(.9, y=96, s=.4, a=0)],
        LightStar=[k(0, 'hold', a=0), k(.3, 'out', y=66, x=10, s=.1), k(.45, 'in', y=68, x=10, s=1.1, turn=45),
            k(.65, 'hold', a=0, s=.1), k(.9, a=0)]))


@effect(1502)
def currency(a):
    """A glint over the picture of a currency. The animation is called effect_ with the number of the currency, or
    another name used by a screen."""
    a.bone('LightStar', None, 7, 7, pictures=[lambda c: fill(c,
        both(petal(0, 0, 15, 5, 0), petal(0, 0, 15, 5, 90), petal(0, 0, 15, 5, 180), petal(0, 0, 15, 5, 270)), 'glow')])
    a.bone('Light', None, pictures=[glow(24)])
    for n in (*range(1, 21), 'star', 'attack', 'def', 'hp'):
        d = .2 * (n % 5) if isinstance(n, int) else 0
        a.move('effect_%s' % n, 2.4, dict(LightStar=[k(0, 'hold', a=0), k(d + .1, 'out', s=.1),
            k(d + .35, 'in', s=1, turn=45), k(d + .6, 'hold', s=.1, turn=90, a=0), k(2.4, a=0)],
            Light=[k(0, 'inout', s=.6, a=40), k(1.2, 'inout', s=1, a=170), k(2.4, s=.6, a=40)]), loop=True)


@effect(904)
def flight(a):
    """A prize that flies from the chest to the middle of the stage. Also used for things that are hit in a game."""
    a.bone('Light', None, pictures=[glow(80)])
    a.bone('tempbone')
    a.move('run1', .9, {'tempbone': [k(0, 'out', y=-250, s=.2), k(.42, 'inout', y=26, s=1.75), k(.62, 'inout', s=1.5),
        k(.9, s=1.55)], 'Light': [k(0, y=-250, s=.3), k(.42, s=2), k(.9, s=1.4, a=0)]})


@effect(906)
def special_prize(a):
    """The announcement of a special prize: the screen darkens, and the weapon appears in front of a white disc, with
    its name on a band."""
    a.bone('veil', None, pictures=[a.frame('veil', lambda c: fill(c, rect(-8, -8, 16, 16), '#1A0A12'), (-8, -8, 16, 16), 1)])
    a.bone('Light', None, 0, 58, pictures=[glow(200)])
    a.bone('LightRays', None, 0, 58, pictures=[rays(230, 18)])
    a.bone('disc', None, 0, 58, pictures=[lambda c: (fill(c, disc(0, 0, 156), '#FFFAEA', .97), stroke(c, disc(0, 0, 156), 'lamp', 3),
        stroke(c, disc(0, 0, 168), 'lamp', 1.2, .7))])
    puffs = [a.frame('puff%d' % i, lambda c, k_=k_: clouds(c, [(0, 0, 40, k_)], 'glow', .95, 'dusk')) for i, k_ in enumerate((1, -1))]
    for i, (x, y) in enumerate(((-190, -30), (196, 114))):
        a.bone('puff%d' % i, None, x, y, pictures=[puffs[i]])
    a.bone('shenBing_bone_ID', None, 0, 12)
    a.bone('band', None, 0, -146, pictures=[lambda c: band('', 'verm', 40)(c, 500, 96)])
    a.bone('shenbing_name', None, 0, -140)
    a.bone('TXT_ino', None, 0, -232)
    end = 3.2
    goes = lambda x: k(end, **{**dict(a=0), **x})
    lasts = lambda t, *first, **rest: [*first, k(t, **rest), k(end - .25, **rest), goes(rest)]
    t = dict(veil=lasts(.25, k(0, s=120, a=0), s=120, a=216),
        Light=lasts(.45, k(0, 'hold', a=0), k(.18, 'out', s=.2), s=1.6),
        LightRays=[k(0, 'hold', a=0), k(.2, 'out', s=.1), k(.55, s=2.5, turn=12), k(end - .25, s=2.5, turn=70), k(end, s=2.7, turn=78, a=0)],
        disc=lasts(.55, k(0, 'hold', a=0), k(.22, 'out', s=.1), k(.42, 'inout', s=1.1)),
        puff0=[k(0, 'hold', a=0), k(.5, 'out', x=90, a=0), k(.9), k(end - .25, x=-14), k(end, x=-16, a=0)],
        puff1=[k(0, 'hold', a=0), k(.5, 'out', x=-90, a=0), k(.9), k(end - .25, x=14), k(end, x=16, a=0)],
        shenBing_bone_ID=lasts(.86, k(0, 'hold', s=.01, a=0), k(.5, 'in', s=3.4, a=0), k(.7, 'out', s=.86), k(.78, 'inout', s=1.06)),
        band=lasts(1.02, k(0, 'hold', a=0), k(.8, 'out', sx=.05)),
        shenbing_name=lasts(1.22, k(0, 'hold', s=.01, a=0), k(.98, 'in', s=3.4, a=0), k(1.12, 'out', s=1.55), s=1.75),
        TXT_ino=lasts(1.5, k(0, 'hold', a=0), k(1.3, y=-14, a=0)))
    t.update(sparks(a, 'spark', (0, 58), .66, 1.6, spread=300, up=10, size=15))
    a.move('run1', end, t)


# The positions of ten prizes above the chest, in two rows, and the times when each leaves the chest, with a pause
# between the rows and before the last prize. An eleventh prize would stay at the chest.
LAMPS = [((i % 5 - 2) * (186 if i < 5 else 170), (226 if i < 5 else 54) - (i % 5 - 2)**2 * (10 if i < 5 else 8)) for i in range(10)]
BEATS = [1.3 + .2 * i + .25 * (i > 4) + .3 * (i > 8) for i in range(11)]
CHEST = -194


def floor(c):
    """Light on the ground around an object."""
    c.scale(1, .16); halo(c, 0, 0, 200, 'lamp', .9)


def omen(length):
    """The light that shines out of the closed chest."""
    return [k(0, 'hold', a=0), k(.5, 'out', s=.3, a=0), k(.95, 'in', s=.9, a=200), k(1.2, 'out', s=3.6),
        k(length, s=2.4, turn=20, a=150)]


def lamp_rises(x, y, t, low):
    """A lantern that rises from the chest to its position."""
    return [k(0, 'hold', x=-x, y=low - y, s=.01, a=0), k(t, 'out', x=-x, y=low - y, s=.15), k(t + .3, 'inout', y=12, s=1.12), k(t + .42)]


def draw_stage(a):
    """The stage of the lottery: a chest, ten positions above it, and an eleventh for a single prize."""
    a.bone('floor', None, 0, CHEST - 58, pictures=[floor])
    a.bone('LightOmen', None, 0, CHEST + 20)
    a.bone('Newbaoxiang', None, 0, CHEST)
    lamps, events = {}, [('evtBoxDisp', .05)]
    for i, (x, y) in enumerate(LAMPS):
        a.bone('temp_%d' % (i + 1), None, x, y)
        lamps['temp_%d' % (i + 1)] = lamp_rises(x, y, BEATS[i], CHEST + 30)
        events.append(('evtSpec%d' % (i + 1), round(BEATS[i] + .34, 2)))
    a.bone('temp_11', None, 0, 70)
    lamps['temp_11'] = [{**key, 'y': key.get('y', 0) - 180} for key in lamp_rises(0, 70, BEATS[10], CHEST + 210)]
    events.append(('evtSpec11', round(BEATS[10] + .34, 2)))
    end = BEATS[9] + .9
    a.move('stand', end, {**lamps, 'LightOmen': omen(end)}, events=events)
    a.move('stand2', 1.5, {'LightOmen': omen(1.5)})


effect(901)(draw_stage)
effect(902)(draw_stage)


@effect(903)
def secret_stage(a):
    """The stage of the secret chamber, without a chest. The prizes come out of the light, the first one in the
    middle."""
    a.bone('floor', None, 0, CHEST - 58, pictures=[floor])
    a.bone('LightOmen', None, 0, 60)
    a.bone('effect_bone', None, 0, 60)
    events, end = [], 2.4
    tracks = dict(LightOmen=[k(0, 'hold', a=0), k(.4, 'out', s=.2, a=0), k(1, s=3, turn=12), k(end, s=2.4, turn=40, a=150)],
        effect_bone=[k(0, 'out', s=.1, a=0), k(.7, s=1.6), k(end, s=1.5)])
    for i, x in enumerate((0, -170, 170, -340, 340)):
        t = .9 + .24 * i
        a.bone('temp_%d' % (i + 1), None, x, 60 - abs(x) * .1)
        tracks['temp_%d' % (i + 1)] = [k(0, 'hold', s=.01, a=0), k(t, 'in', s=2.6, a=0), k(t + .22, 'out', s=1.2), k(t + .34, s=1.4)]
        events.append(('evtSpec%d' % (i + 1), round(t + .26, 2)))
    a.move('stand', end, tracks, events=events)


@effect(2301)
def offering(a):
    """A gift bag that opens. Its contents hang on item_1 to item_3."""
    a.bone('Light', None, 0, 10, pictures=[glow(130)])
    for i in range(3):
        a.bone('item_%d' % (i + 1), None, 0, 20)
    a.bone('bag', None, 0, -30, pictures=[thing_of(lambda c: I.pouch(c, 'verm'), 2.4)])
    end = 1.8
    fly = [k(0, 'hold', s=.01), k(.7, 'out', y=-30, s=.2), k(1.0, 'inout', y=92, s=1.3), k(1.15, y=84),
        k(1.5, 'in', y=84), k(end, y=130, s=.1)]
    t = dict(bag=[k(0, 'out', y=160, s=.7), k(.25, 'out', sy=.82, sx=1.12), k(.36), k(.45, 'inout', turn=-7),
        k(.55, 'inout', turn=7), k(.65, 'in', sy=.85, sx=1.1), k(.74, 'out', sy=1.2, sx=.9), k(.9), k(1.5, 'in'),
        k(end, s=.1, a=0)], Light=[k(0, 'hold', a=0), k(.68, 'out', s=.2), k(.9, s=1.2), k(end, a=0)], item_1=fly,
        item_2=fly, item_3=fly)
    t.update(sparks(a, 'spark', (0, 10), .7, 1.4, spread=110, up=60, size=10))
    a.move('fudai', end, t)


# ---------------------------------------------------------------- animated icons

def waiting(a, word, draw, size):
    """The icon of a feature in town, which moves if something can be done there."""
    def ground(c):
        ITEMS['_'] = lambda c: None
        medal(c, 0, 0, '_', '', 29)
    a.bone('ground', None, 0, 27, pictures=[ground])
    a.bone('word', None, 0, -9, pictures=[lambda c: text(c, word, 0, 0, 15, 'glow', .5, outline='ink', ow=2.2)])
    a.bone('thing', None, 0, 28, pictures=[thing_of(draw, size)])
    looped(a, 1.2, thing=[k(0, 'inout', turn=-7), k(.3, 'inout', y=3), k(.6, 'inout', turn=7), k(.9, 'inout', y=3),
        k(1.2, turn=-7)])


effect(1601)(lambda a: waiting(a, '邮件', I.letter, .72))
effect(1602)(lambda a: bobbing(a, I.chest, size=.9, light=44))
effect(1606)(lambda a: waiting(a, '红包', I.packet, .72))
effect(1702)(lambda a: bobbing(a, I.hammer, y=10, tilt=26, length=.7, size=1.2))
effect(71)(lambda a: bobbing(a, I.horse, y=8, tilt=5, length=.8, size=1.7, light=60))


@effect(1703)
def search(a):
    """A magnifying glass that moves around."""
    a.bone('lens', None, pictures=[lambda c: (stroke(c, poly([(14, 14), (34, 34)], False), 'lamp', 10),
        stroke(c, poly([(14, 14), (34, 34)], False), 'ink', 7.6), stroke(c, disc(0, 0, 20), 'lamp', 8),
        stroke(c, disc(0, 0, 20), 'ink', 5.6), fill(c, disc(0, 0, 17), 'glow', .55))])
    looped(a, 2, lens=[k(2 * i / 8, 'linear', x=math.cos(TAU * i / 8) * 26,
        y=math.sin(TAU * i / 4) * 13) for i in range(9)])


@effect(1301)
def voice(a):
    for i in range(3):
        a.bone('wave%d' % i, None, -8, 0, pictures=[lambda c,
            r=5 + 7 * i: [(c.new_path(), c.arc(0, 0, r, -.8, .8), use(c, d), c.set_line_width(w),
                c.set_line_cap(cairo.LINE_CAP_ROUND), c.stroke()) for d, w in (('ink', 6), ('lamp', 3))]])
    looped(a, .9, **{'wave%d' % i: [k(0, 'hold', a=255 if i == 0 else 60), k(.3, 'hold', a=255 if i < 2 else 60),
        k(.6, 'hold'), k(.9, a=255 if i == 0 else 60)] for i in range(3)})


def hand_tool(a, draw, sweep):
    a.bone('tool', None, 0, 40, pictures=[draw])
    a.move('stand', 1, dict(tool=[k(0, 'inout', y=0), k(.5, 'inout', y=6), k(1)]), loop=True)
    tracks = dict(tool=[k(0), *sweep, k(1.4)])
    puff_ = a.frame('puff', puffs(18))
    for i in range(4):
        a.bone('puff%d' % i, None, (-36, -12, 16, 40)[i], 0, pictures=[puff_])
        tracks['puff%d' % i] = [k(0, 'hold', a=0), k(.3 + .2 * i, 'out', s=.2), k(.55 + .2 * i, 'in', s=1, y=12),
            k(min(1.4, .9 + .2 * i), s=.2, y=26, a=0)]
    for m in a.moves:
        m['bones'].update({'puff%d' % i: [dict(t=0, show=-1)] for i in range(4)})
    a.move('hit1', 1.4, tracks)


def broom(c):
    stroke(c, poly([(0, -62), (0, 6)], False), 'lamp', 6.4); stroke(c, poly([(0, -62), (0, 6)], False), 'umber', 4.4)
    hide(c, spline([(-6, 2, 1), (6, 2, 1), (18, 40, 1), (6, 37), (-6, 40), (-18, 38, 1)]), 'gold', edge=1.6, rim=1.1,
        cuts=lambda c: [stroke(c, poly([(x * .4, 8), (x, 40)], False), 'ink', 1) for x in (-12, -6, 0, 6, 12)])
    hide(c, rect(-8, 4, 16, 6), 'verm', edge=1, rim=.8)


def shovel(c):
    stroke(c, poly([(0, -56), (0, 10)], False), 'lamp', 6.4); stroke(c, poly([(0, -56), (0, 10)], False), 'umber', 4.4)
    hide(c, rect(-10, -62, 20, 6), 'umber', edge=1, rim=.9)
    hide(c, spline([(-13, 6, 1), (13, 6, 1), (13, 24), (0, 42, 1), (-13, 24)]), 'white', edge=1.8, rim=1.1, glow=.1,
        depth=.4)


effect(73)(lambda a: hand_tool(a, broom, [k(.2 + .2 * i, 'inout', x=(-34, 34)[i % 2],
    turn=(24, -24)[i % 2]) for i in range(5)]))
effect(74)(lambda a: hand_tool(a, shovel, [q for i in range(3) for q in (k(.1 + .38 * i, 'in', y=26, turn=-8),
    k(.24 + .38 * i, 'out', y=-12, turn=0), k(.38 + .38 * i, 'inout', y=20, turn=34))]))


# ---------------------------------------------------------------- hunt, halberd game, slashes

def miss(a):
    burst_only(a, 26, 'ash')


effect(80)(miss)


def halberd(c):
    import monsters
    monsters.axe(c, 130)


@effect(89)
def halberd_drawn(a):
    a.bone('Light', None, pictures=[glow(70)])
    a.bone('halberd', None, pictures=[halberd])
    a.move('run', .5, dict(halberd=[k(0, 'out', y=-60, s=.4, turn=-40), k(.2, 'inout', s=1.1), k(.34, 'in', y=-16, s=1),
        k(.5, y=100, s=.9, a=0)], Light=[k(0, s=.3), k(.2, s=1.2), k(.5, a=0)]))


@effect(90)
def halberd_flies(a):
    a.bone('trail', None, 0, -70, pictures=[a.frame('trail',
        lambda c: (c.rotate(-PI / 2), streak('verm', 1, 120, 18)(c)), (-30, -140, 60, 150), 2)])
    a.bone('halberd', None, pictures=[halberd])
    a.move('run', .3, dict(halberd=[k(0), k(.3)], trail=[k(0, sy=.4), k(.12, sy=1.2), k(.3, sy=.9)]))


@effect(151)
def slash_intro(a):
    """The start of the slashes: the screen darkens from above and below, and a cut opens it."""
    a.bone('upper', None, pictures=[lambda c: fill(c, rect(-8, -340, 16, 340), 'ink')])
    a.bone('lower', None, pictures=[lambda c: fill(c, rect(-8, 0, 16, 340), 'ink')])
    a.bone('cut', None, pictures=[a.frame('cut', streak('verm', 1, 400, 26), (-20, -50, 450, 100), 2)])
    a.bone('word', None, pictures=[word('连斩', 130, 'glow', 'verm')])
    end = 1.2
    a.move('run', end, dict(upper=[k(0, 'out', sx=100, y=340), k(.25, sx=100), k(.6, 'in', sx=100),
        k(.85, 'hold', sx=100, y=360, a=0), k(end, a=0)],
        lower=[k(0, 'out', sx=100, y=-340), k(.25, sx=100), k(.6, 'in', sx=100), k(.85, 'hold', sx=100, y=-360, a=0),
            k(end, a=0)],
        cut=[k(0, 'hold', a=0), k(.3, 'out', x=-560, sx=.2), k(.44, 'in', x=-560, sx=2.8),
            k(.7, 'hold', x=560, sx=.1, a=0), k(end, a=0)],
        word=[k(0, 'hold', a=0), k(.4, 'in', s=2.8, a=0), k(.54, 'out', s=.9), k(.62), k(.95, 'in'),
            k(end, sx=1.2, sy=.02, a=0)]))


@effect(152)
def slash_light(a):
    a.bone('cut', None, pictures=[a.frame('cut', lambda c: (c.translate(-110, 0), streak('verm', 1, 220, 16)(c)),
        (-130, -30, 260, 60), 2)])
    a.move('run', .22, dict(cut=[k(0, 'out', x=-40, sx=.3), k(.08, 'in', sx=1.2), k(.22, x=50, sx=.6, sy=.05, a=0)]))


@effect(153)
def slash_ink(a):
    def blot(c):
        fill(c, taper([(-90, 4), (-20, -3), (40, 3), (96, -4)], [.4, 13, 9, .3]), 'ink')
        rnd = random.Random(8)
        for _ in range(14):
            x = rnd.uniform(-80, 90)
            fill(c, disc(x, rnd.gauss(0, 12), rnd.uniform(1, 4)), 'ink')
    a.bone('ink', None, pictures=[blot])
    a.move('run', .2, dict(ink=[k(0, 'out', sx=.2, sy=.5), k(.1, sx=1.05), k(.2)]))


@effect(154)
def slash_word(a):
    a.bone('word', None, pictures=[word('斩', 72, 'glow', 'verm')])
    a.move('run', .5, dict(word=[k(0, 'out', s=2.2, a=60), k(.1, s=.9), k(.18, s=1), k(.34, 'in'),
        k(.5, y=30, sx=1.1, sy=.03, a=0)]))


@effect(155)
def slash_end(a):
    """The end of the slashes: the hero's half figure moves across the screen. The drops appear at the event onCut."""
    a.bone('band', None, pictures=[strip(300)])
    a.bone('Light', None, pictures=[glow(240)])
    halves = []
    for id in (1, 4, 5):
        who, stance = portraits.PEOPLE[id]
        p = Canvas(360, 300, 2)
        who.draw(p.c, 170, 330, {**stance, 'hip': 12}, 2.3)
        a.sheet.add('155/half%d.png' % id, p)
        halves.append(dict(frame='155/half%d.png' % id, px=180, py=150))
    a.bone('juese', None, pictures=halves)
    a.bone('cut', None, pictures=[a.frame('cut', lambda c: (c.translate(-200, 0), streak('verm', 1, 400, 30)(c)),
        (-220, -60, 440, 120), 2)])
    end = 1.7
    a.move('run', end, dict(band=[k(0, 'out', sx=110, sy=.02), k(.2, sx=110, sy=1), k(1.4, 'in', sx=110, sy=1),
        k(end, sx=110, sy=.01)], Light=[k(0, 'hold', a=0), k(.2, 'out', s=.4), k(.5, s=1.1), k(end, a=0)],
        juese=[k(0, 'hold', a=0), k(.1, 'out', x=-640), k(.4, x=-40), k(1.0, 'in', x=30),
            k(1.35, 'hold', x=700, a=0), k(end, a=0)],
        cut=[k(0, 'hold', a=0), k(.98, 'out', sx=.1, turn=-18), k(1.1, 'in', sx=2.8, turn=-18),
            k(1.4, 'hold', sx=3, sy=.05, turn=-18, a=0), k(end, a=0)]), events=[('onCut', 1.05)])


@effect(156)
def slash_ground(a):
    a.bone('red', None, pictures=[lambda c: fill(c, rect(-8, -8, 16, 16), 'verm_d')])
    a.bone('LightRays', None, pictures=[rays(340, 22, 'verm', .9, .05)])
    a.move('stand', 1, dict(red=[k(0, sx=110, sy=60)], LightRays=[k(0, s=1.8), k(1, s=1.8, turn=360 / 22 * 2)]),
        loop=True)


@effect(157)
def slash_frame(a):
    """Flickering edges of burnt paper around the whole screen of 960 x 640."""
    def edge(seed):
        def f(c):
            rnd = random.Random(seed)
            pts = [(-490, 0), (-490, 26)] + [(-480 + 32 * i, rnd.uniform(14, 40)) for i in range(31)] + [(490, 26),
                (490, 0)]
            fill(c, poly(pts), 'ink')
            stroke(c, poly(pts[1:-1], False), 'verm', 2.4)
        return f
    shots = [a.frame('edge%d' % i, edge(i)) for i in range(2)]
    flick = lambda: [k(0, 'hold', show=0), k(.1, 'hold', show=1), k(.2, 'hold', show=0, sy=1.2),
        k(.3, 'hold', show=1, sy=1.2), k(.4, show=0)]
    a.bone('top', None, 0, 322, pictures=shots)
    a.bone('bottom', None, 0, -322, 180, pictures=shots)
    looped(a, .4, top=flick(), bottom=flick())


@effect(201)
def slash_prompt(a):
    a.bone('cut', None, pictures=[a.frame('cut', lambda c: (c.translate(-110, 0), streak('verm', 1, 220, 14)(c)),
        (-130, -30, 260, 60), 2)])
    a.bone('word', None, 0, 50, pictures=[seal('划动屏幕', 24, 'ink')])
    looped(a, 1.1, cut=[k(0, 'out', x=-70, y=-40, turn=-32, sx=.1), k(.3, 'in', turn=-32, sx=1.1),
        k(.6, 'hold', x=90, y=50, turn=-32, sx=.3, sy=.05, a=0), k(1.1, a=0)],
        word=[k(0, 'inout'), k(.55, 'inout', s=1.06), k(1.1)])


# ---------------------------------------------------------------- formations, worship, clouds

@effect(94)
def statue_light(a):
    """A medal that shows the bonus from a defeated guard."""
    a.bone('Light', None, 0, 10, pictures=[glow(60)])
    a.bone('plate', None, 0, 20, pictures=[lambda c: (fill(c, rosette(0, 0, 33, 12, .6, .6), 'ink'),
        paper(c, disc(0, 0, 28), 'glow', 'paper'), stroke(c, disc(0, 0, 26), 'gold', 1.4))])
    a.bone('boneLabel', None, 0, 20)
    a.move('run', .6, dict(Light=[k(0, 'out', s=.1), k(.3, s=1.2), k(.6)],
        plate=[k(0, 'hold', a=0), k(.25, 'out', sx=.05), k(.5)],
        boneLabel=[k(0, 'hold', s=.01), k(.4, 'out', sx=.1), k(.6)]))


@effect(92)
def petals_fly(a):
    piece = a.frame('petal', lambda c: hide(c, petal(0, 5, 13, 8, 0), 'verm', edge=.9, rim=.8, glow=.8))
    tracks = {}
    for i in range(7):
        b, d, x = 'petal%d' % i, .43 * i, (i * 53 % 170) - 85
        a.bone(b, None, x, 0, pictures=[piece])
        at = lambda p: k(0, 'linear', x=26 * math.sin(TAU * p), y=110 - 220 * p, turn=360 * p,
            a=255 if .06 < p < .94 else 0)
        n = 12
        tracks[b] = [{**at(((j / n) + d / 3) % 1), 't': round(3 * j / n, 3)} for j in range(n + 1)]
        for p, q in zip(tracks[b], tracks[b][1:]):
            if q['y'] > p['y']:                # it returns to the top while it is invisible
                p['ease'], p['a'], q['a'] = 'hold', 0, 0
    looped(a, 3, **tracks)


@effect(42000708)
def passing_cloud(a):
    a.bone('cloud', None, pictures=[lambda c: (stroke(c, puff(0, 0, 60), 'umber', 2.6),
        fill(c, puff(0, 0, 60), 'glow', .92), fill(c, curl(-4, -8, 15, w=.24), 'umber', .7),
        fill(c, curl(26, 2, 10, flip=-1, w=.24), 'umber', .7))])
    a.move('stand', 7, dict(cloud=[k(0, x=-160), k(7, x=1300)]), loop=True)


@effect(1212)
def company(a):
    """The shadows of all six heroes behind the selected one. The bone of a shadow has the id of the hero's figure, so
    that the code can hide it."""
    tracks = {}
    for i, (n, x) in enumerate(((1, -306), (2, -222), (3, -138), (4, 148), (5, 236), (6, 324))):
        career, g = ('spear', 'sword', 'fan')[(n - 1) // 2], 'mf'[(n - 1) % 2]
        a.bone('shadow%d' % n, None, x, 46, pictures=[shadow(hero(career, g), career, x > 0)])
        tracks['shadow%d' % n] = [k(0, 'inout', turn=-1.2), k(2, 'inout', turn=1.2, sy=1.012), k(4, turn=-1.2)]
    looped(a, 4, **tracks)


def shadow(puppet, career, left):
    def f(c):
        if isinstance(c.get_target(), cairo.RecordingSurface):  # this pass only measures the size of the drawing
            return puppet.draw(c, 0, 0, pose('stand', career), 1.18, left)
        c.push_group(); puppet.draw(c, 0, 0, pose('stand', career), 1.18, left); m = c.pop_group()
        use(c, '#4A1E18', .78); c.mask(m)
    return f


def platform(a):
    """The platform for a hero in front of the lamp. The movement effect2 lights it."""
    a.bone('pool', None, 0, 14, pictures=[lambda c: (halo(c, 0, 0, 200, 'lamp', .55), c.scale(1, .106),
        fill(c, disc(0, 0, 152), 'lamp', .85), stroke(c, disc(0, 0, 152), 'glow', 4))])
    a.bone('Light', None, 0, 14, pictures=[pillar(230, 250)])
    a.move('run', 2, dict(Light=[k(0, 'inout', a=20), k(1, 'inout', a=40), k(2, a=20)]), loop=True)
    a.move('effect2', 3, dict(Light=[k(0, 'inout', a=50), k(1.5, 'inout', a=80, sx=1.06), k(3, a=50)]), loop=True)


effect(1503)(platform)


@effect(1410)
def bonus(a):
    a.bone('Light', None, pictures=[glow(46)])
    a.bone('seal', None, pictures=[seal('加成', 20, 'verm')])
    looped(a, 1.2, Light=pulse(), seal=[k(0, 'inout'), k(.6, 'inout', s=1.1), k(1.2)])


@effect(1701)
def curtain(a):
    """Two curtains that close in the middle. open_1 and close_1 are red, the others blue."""
    def cloth(dye):
        def f(c):
            hide(c, poly([(-8, -330), (500, -330), (500, 330), (-8, 330)]), dye, edge=3, rim=0, glow=.3,
                cuts=lambda c: ([stroke(c, spline([(x, -330), (x + 9, 0), (x - 6, 330)], False), 'ink', 5,
                    .35) for x in range(20, 500, 62)], fill(c, rect(-8, 286, 520, 14), 'gold'),
                    stroke(c, meander(0, 262, 22, 19), 'lamp', 2.2, .8)))
        return f
    for n, dye in (('1', 'verm_d'), ('2', 'indigo_d')):
        pic = a.frame('cloth' + n, cloth(dye), (-10, -332, 512, 664), 1)
        a.bone('right' + n, None, pictures=[pic])
        a.bone('left' + n, None, pictures=[pic])
    a.rest_hidden = True
    for n in '12':
        shut = {'right' + n: k(0), 'left' + n: k(0, sx=-1)}
        open_ = {'right' + n: k(0, x=420, sx=.14), 'left' + n: k(0, x=-420, sx=-.14)}
        for name, p, q in (('open_', shut, open_), ('close_', open_, shut)):
            a.move(name + n, .7, {b: [{**p[b], 't': 0, 'ease': 'inout'}, {**q[b], 't': .7}] for b in shut})


# ---------------------------------------------------------------- weapons, glows, wings

def held(a, kind, size=1.0, turn=28):
    """A hero's weapon, large enough for its screen."""
    a.bone('Light', None, pictures=[glow(150)])
    a.bone('weapon', None, 0, -8, turn=turn, pictures=[thing_of(I_weapon(kind), size)])
    a.move('stand', 2, dict(weapon=[k(0, 'inout'), k(1, 'inout', y=8, turn=4), k(2)], Light=pulse(2)), loop=True)


effect(11)(lambda a: held(a, 'spear', 3.5, 58))
effect(12)(lambda a: held(a, 'sword', 4.7, 50))
effect(13)(lambda a: held(a, 'fan', 4.8, 24))


def weapon_glow(a, career, dye):
    """A glow on the middle of a weapon whose blade points up."""
    l = {1: 78, 2: 40, 3: 34}[career]
    a.bone('Light', None, pictures=[lambda c: (c.scale(.34 if career < 3 else 1, 1), halo(c, 0, 0, l * 1.25, dye, .7))])
    mote = a.frame('mote', lambda c: hide(c, splinterless(10), dye, edge=.7, rim=1.3, glow=.9))
    tracks = dict(Light=pulse(1.2, .94, 1.06, 150))
    for i in range(5):
        b, p0 = 'mote%d' % i, i / 5
        a.bone(b, None, pictures=[mote])
        at = lambda p: k(0, 'linear', x=(9 if career < 3 else 22) * math.sin(TAU * (p * 2 + p0)), y=-l + 2 * l * p,
            s=.3 + .8 * math.sin(PI * p), a=255 if .04 < p < .96 else 0)
        keys = [{**at((j / 8 + p0) % 1), 't': round(1.2 * j / 8, 3)} for j in range(9)]
        for p, q in zip(keys, keys[1:]):
            if q['y'] < p['y']:
                p['ease'], p['a'] = 'hold', 0
        tracks[b] = keys
    looped(a, 1.2, **tracks)


for _c in (1, 2, 3):
    for _n, _dye in enumerate(('jade', 'verm', 'indigo', 'gold', 'plum', 'white', '#3FB8B0', '#E8622A', '#E07AA8', 'lamp')):
        effect(_c * 10000 + 7301 + _n)(lambda a, c=_c, dye=_dye: weapon_glow(a, c, dye))


def wings(a, dye, tip):
    """A pair of wings behind the shoulders, which beat slowly. The far one is darker."""
    def quill(l, bow):
        return spline([(3, 2, 1), (9, -l * .3), (7 - bow * .2, -l * .7), (-bow, -l, 1), (-9 - bow * .5, -l * .66),
            (-8, -l * .26), (-3, 2, 1)])

    def wing(far):
        def f(c):
            d, e = dim(dye, far), dim(tip, far)
            for i, (t, l) in enumerate(((-112, 66), (-98, 84), (-84, 102), (-70, 118), (-56, 128), (-42, 130),
                (-28, 122))):
                hide(c, moved(quill(l, 16), -4, 2, t), e if i % 2 else d, edge=1.4, rim=1, glow=.5, cuts=lambda c, t=t,
                    l=l: stroke(c, moved(spline([(0, 0), (0, -l * .5), (-13, -l * .94)], False), -4, 2, t), 'lamp', 1,
                        .8))
            for t, l in ((-104, 36), (-84, 46), (-64, 54), (-44, 56), (-24, 50)):
                hide(c, moved(quill(l, 7), -2, 3, t), d, edge=1.2, rim=.9, glow=.6)
            hide(c, spline([(4, 8), (-12, 8), (-18, -8), (-6, -22), (6, -12)]), e, edge=1.2, rim=.9,
                cuts=lambda c: fill(c, curl(-5, -5, 6, w=.26), 'lamp'))
        return f
    from puppet import dim
    a.bone('far', None, 8, 4, 12, pictures=[wing(True)])
    a.bone('near', None, pictures=[wing(False)])
    a.move('stand', 1.6, dict(near=[k(0, 'inout', turn=6), k(.7, 'inout', turn=-16, sx=.86), k(1.6, turn=6)],
        far=[k(0, 'inout', turn=8, sx=.94), k(.8, 'inout', turn=-14, sx=.82), k(1.6, turn=8, sx=.94)]), loop=True)


for _n, _dyes in enumerate((('soot', 'umber'), ('verm', 'gold'), ('jade', 'gold'), ('indigo', 'white'), ('plum', 'lamp'),
        ('white', 'indigo'))):
    effect(7101 + _n)(lambda a, dyes=_dyes: wings(a, *dyes))


# ---------------------------------------------------------------- skills of sacred weapons, which cover the whole screen

def sacred(a, draw, size, word_, dye):
    a.bone('band', None, 0, 40, pictures=[strip(250, .8)])
    a.bone('LightRays', None, 0, 40, pictures=[rays(260, 18, dye)])
    rings = a.frame('wave', lambda c: (stroke(c, disc(0, 0, 90), 'ink', 9), stroke(c, disc(0, 0, 90), dye, 5.4),
        stroke(c, disc(0, 0, 90), 'glow', 1.8)))
    tracks, end = {}, 1.9
    for i in range(3):
        a.bone('wave%d' % i, None, 0, 40, pictures=[rings])
        tracks['wave%d' % i] = [k(0, 'hold', a=0), k(.5 + .4 * i, 'out', s=.3),
            k(min(end, 1.05 + .4 * i), 'hold', s=5.6, a=0), k(end, a=0)]
    a.bone('thing', None, 0, 40, pictures=[thing_of(draw, size)])
    a.bone('word', None, 250, 40, pictures=[word(word_, 58, 'glow', '#F08A3A')])
    shake = [k(.5 + .4 * i + d, 'inout', turn=t) for i in range(3) for d, t in ((0, 0), (.08, 14), (.2, -10), (.32, 4))]
    tracks.update(thing=[k(0, 'out', y=420), k(.3, 'inout', y=-14), k(.42), *shake, k(1.7, 'in'), k(end, s=.05, a=0)],
        LightRays=[k(0, 'hold', a=0), k(.35, 'out', s=.2), k(.7, s=1.1, turn=20), k(end, s=1.3, turn=70, a=0)],
        band=[k(0, 'out', sx=110, sy=.02), k(.25, sx=110, sy=1), k(1.65, 'in', sx=110, sy=1),
            k(end, sx=110, sy=.01)], word=[k(0, 'hold', a=0), k(.4, 'in', s=2.6, a=0), k(.54, 'out', s=.92),
                k(.64), k(1.65, 'in'), k(end, x=300, a=0)])
    a.move('effect1', end, tracks)
    # floating at rest, as on the weapon's screen
    hidden = {b: [k(0, a=0)] for b in ('band', 'LightRays', 'wave0', 'wave1', 'wave2', 'word')}
    a.move('stand', 3.2, dict(hidden, thing=[k(0, 'inout', y=-7), k(1.6, 'inout', y=7, turn=2), k(3.2, y=-7)]), loop=True)


def bell(c):
    hide(c, spline([(-8, -30, 1), (-4, -38), (4, -38), (8, -30, 1), (20, -22), (24, 6), (32, 24, 1), (0, 30),
        (-32, 24, 1), (-24, 6), (-20, -22)]), 'gold', edge=2, rim=1.4, glow=.7,
        cuts=lambda c: (stroke(c, spline([(-30, 12), (0, 18), (30, 12)], False), 'ink', 2),
            stroke(c, spline([(-26, -8), (0, -3), (26, -8)], False), 'ink', 1.6),
            fill(c, cloud(0, 4, 13, w=.25), 'ink'),
            fill(c, dots([(-12, -16), (0, -14), (12, -16)], 2.4), 'ink')))


def pestle(c):
    hide(c, spline([(0, -46, 1), (11, -26), (5, -10, 1), (5, 10, 1), (11, 26), (0, 46, 1), (-11, 26), (-5, 10, 1),
        (-5, -10, 1), (-11, -26)]), 'gold', edge=1.8, rim=1.4, glow=.7,
        cuts=lambda c: [stroke(c, poly([(-12, y), (12, y)], False), 'ink', 1.8) for y in (-26, -10, 10, 26)])
    hide(c, disc(0, 0, 9), 'verm', edge=1.5, rim=1, glow=.8)


def mirror(c):
    hide(c, rosette(0, 0, 36, 12, .6, .6), 'gold', edge=1.6, rim=1.3, glow=.5)
    hide(c, disc(0, 0, 27), 'glow', edge=2.4, rim=0, glow=.9,
        cuts=lambda c: fill(c, taper([(-14, 10), (0, -4), (14, -14)], [1, 7, 1]), 'lamp', .8))


effect(30901)(lambda a: sacred(a, bell, 2.7, '龙吟钟', 'lamp'))
effect(30902)(lambda a: sacred(a, pestle, 2.6, '伏魔杵', 'verm'))
effect(30903)(lambda a: sacred(a, mirror, 2.7, '照影镜', 'jade'))


if __name__ == '__main__':
    for id in map(int, sys.argv[1:] or MINE):
        MINE[id]()
