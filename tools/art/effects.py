#!/usr/bin/python3
"""Draws effects and signs as skeletal animations: effects.py [ID ...]. Each is a function below, registered with its
id.

In drawings y points down, in keyframes it points up. Bones whose names begin with Light are blended additively."""
import sys
from armature import *
from kit import *
from fx import arc, slash
import icons as I
import north
import portraits
import skills as K
from screenpieces import band, great_star, sunburst
from weapons import broken_flag, wine_jar

EFFECTS = {}


def effect(id):
    def enter(make):
        def draw():
            a = Armature(id)
            make(a)
            a.save()
        EFFECTS[id] = draw
        return make
    return enter


def k(t, ease='linear', **v):
    """A keyframe of an animation; `s` sets the scale in both directions."""
    if 's' in v:
        v['sx'] = v['sy'] = v.pop('s')
    return dict(t=t, ease=ease, **v)


# ---------------------------------------------------------------- drawings that several effects use

def glow(r=60, colour='lamp', a=.9):
    return lambda c: halo(c, 0, 0, r, colour, a * .55)         # weaker, because the background is bright


def pillar(w=70, h=190, colour='lamp'):
    """A pillar of light on the ground."""
    def f(c):
        for x in range(-w // 2, w // 2):
            a = .62 * math.cos(PI * x / w)**2
            g = cairo.LinearGradient(0, 0, 0, -h)
            g.add_color_stop_rgba(0, *fade(colour, a)); g.add_color_stop_rgba(.5,
                *fade(colour, a * .6)); g.add_color_stop_rgba(1, *fade(colour, 0))
            c.new_path(); c.rectangle(x, -h, 1, h); c.set_source(g); c.fill()
    return f


def splinter(l=9, dye='lamp'):
    f = poly([(0, -l), (l * .36, 0), (0, l * .6), (-l * .36, 0)])
    return lambda c: (stroke(c, f, 'ink', 2), fill(c, f, dye))


def star(r=30, dye='verm', seed=2):
    """A burst of rays without a halo."""
    def f(c):
        for q, col in ((1, dye), (.72, 'lamp'), (.44, 'glow')):
            rnd = random.Random(seed)
            pts = []
            for i in range(11):
                a, l = TAU * i / 11 + rnd.uniform(-.1, .1), r * q * rnd.uniform(.75, 1.25)
                pts += [(math.cos(a) * l, math.sin(a) * l),
                    (math.cos(a + PI / 11) * r * q * .42, math.sin(a + PI / 11) * r * q * .42)]
            if q == 1:
                stroke(c, poly(pts), 'ink', 3)
            fill(c, poly(pts), col)
    return f


def ring(r=60, dye='lamp', w=5, n=16):
    """An ornamented ring seen from above. Scale its bone with FLAT to lay it on the ground."""
    def f(c):
        stroke(c, disc(0, 0, r), 'ink', w + 3, .8); stroke(c, disc(0, 0, r), dye, w)
        stroke(c, disc(0, 0, r * .8), dye, w * .4, .8)
        for i in range(n):
            a = 360 * i / n
            fill(c, moved(petal(0, -r * .82, r * .16, r * .09, 0), 0, 0, a), dye, .9)
    return f


def wheel(r=60, dye='gold', line='ink'):
    """A ring of clouds around a compass with eight points."""
    def f(c):
        parts = [moved(cloud(0, -r * .68, r * .23, w=.3), 0, 0,
            90 * i) for i in range(4)] + [moved(petal(0, -r * .5, r * .2, r * .12, 0), 0, 0,
                45 + 90 * i) for i in range(4)] + [rosette(0, 0, r * .36, 8, .5)]
        for q, w in ((disc(0, 0, r), r * .07), (disc(0, 0, r * .46), r * .03)):
            stroke(c, q, line, w + 3); stroke(c, q, dye, w)
        for q in parts:
            stroke(c, q, line, 2.6)
        for q in parts:
            fill(c, q, dye)
    return f


def puffs(s=16, dye='glow', line='umber'):
    def f(c):
        q = puff(0, 0, s)
        stroke(c, q, line, 2.4); fill(c, q, dye)
        fill(c, curl(-s * .05, -s * .12, s * .24, w=.26), line, .8); fill(c, curl(s * .42, .0, s * .16, flip=-1, w=.26),
            line, .8)
    return f


def seal(s, size=24, dye='verm', tall=False):
    """A seal with a word."""
    def f(c):
        n = len(s)
        w, h = (size + 12, size * 1.12 * n + 12) if tall else (size * n + 16, size + 13)
        hide(c, notch(-w / 2, -h / 2, w, h, 5), dye, edge=2, rim=1.2, glow=.5, depth=.35,
            cuts=lambda c: stroke(c, notch(4.5 - w / 2, 4.5 - h / 2, w - 9, h - 9, 3.5), 'lamp', 1, .75))
        for i, ch in enumerate(s):
            x, y = (0, (i - (n - 1) / 2) * size * 1.12) if tall else ((i - (n - 1) / 2) * size, 0)
            text(c, ch, x, y, size, 'glow', .5, outline='ink', ow=1.5)
    return f


def word(s, size, colour='glow', low='lamp', tilt=0):
    return lambda c: digits(c, s, 0, 0, size, colour, low, tilt=tilt)


def strip(h=90, a=.86):
    """A narrow part of a dark band, which a bone can stretch to any length."""
    def f(c):
        fill(c, rect(-8, -h / 2, 16, h), 'ink', a)
        for y, w in ((-h / 2, 2), (h / 2 - 2, 2), (-h / 2 + 7, 1), (h / 2 - 8, 1)):
            fill(c, rect(-8, y, 16, w), 'lamp')
    return f


def sparks(a, names, place, start, end, dyes=('lamp', 'glow', 'verm'), spread=60, up=60, seed=3, size=8):
    """Adds splinters that fly apart between the times `start` and `end`, and returns their tracks."""
    rnd = random.Random(seed)
    pictures = [a.frame('splinter%s%d' % (names, i), splinter(size, dye)) for i, dye in enumerate(dyes)]
    count = len(pictures) * 3
    seconds = end - start
    tracks = {}
    for i in range(count):
        name = '%s%d' % (names, i)
        a.bone(name, None, *place, pictures=[pictures[i % len(pictures)]])

        direction = TAU * (i + rnd.uniform(-.3, .3)) / count
        x = math.cos(direction) * spread * rnd.uniform(.7, 1.2)
        y = math.sin(direction) * spread * .7 * rnd.uniform(.7, 1.2) + up
        turn = rnd.uniform(-200, 200)
        delay = rnd.uniform(0, seconds * .2)
        tracks[name] = [
            k(0, 'hold', a=0),
            k(start + delay, 'out', turn=turn * .2, s=.5),
            k(start + seconds * .6, 'in', x=x * .8, y=y * .9, turn=turn * .8, s=1.1),
            k(end, x=x, y=y * .8, turn=turn, s=.1, a=0)]
    return tracks


FLAT = dict(sx=1, sy=.32)        # scale of a ring that lies on the ground


# ---------------------------------------------------------------- objects on the ground

def drop(a, draw, size=1.0):
    a.bone('LightGround', None, 0, 4, pictures=[lambda c: (c.scale(1, .35), halo(c, 0, 0, 46, 'lamp', .5))])
    a.bone('thing', None, 0, 22, pictures=[lambda c: (c.scale(size, size), draw(c))])
    a.bone('icon', None, 0, 40)
    a.bone('LightStar', 'thing', 12, 12, pictures=[lambda c: fill(c,
        both(petal(0, 0, 11, 4, 0), petal(0, 0, 11, 4, 90), petal(0, 0, 11, 4, 180), petal(0, 0, 11, 4, 270)), 'glow')])
    a.move('stand', 1.6, dict(LightGround=[k(0, 'inout', s=.85, a=150), k(.8, 'inout', s=1.1), k(1.6, s=.85, a=150)],
        thing=[k(0, 'inout'), k(.8, 'inout', y=5, turn=3), k(1.6)],
        icon=[k(0, 'inout'), k(.8, 'inout', y=5), k(1.6)],
        LightStar=[k(0, 'hold', a=0, s=.1), k(.5, 'out', s=.1), k(.7, 'in', s=1.2, turn=45),
            k(.95, 'hold', s=.1, turn=90, a=0), k(1.6, s=.1, a=0)]), loop=True)


def coins(c):
    for x, y, t in ((-12, 8, -14), (12, 9, 10), (0, -3, 4)):
        c.save(); c.translate(x, y); c.rotate(math.radians(t)); c.scale(.62, .62); I.coin(c); c.restore()


effect(44)(lambda a: drop(a, coins))
effect(4401)(lambda a: drop(a, I.chest, .72))
effect(4402)(lambda a: drop(a, I.gourd, .72))
effect(4403)(lambda a: drop(a, lambda c: I.bottle(c, 'indigo'), .72))
effect(4404)(lambda a: drop(a, I.i_sword, .85))
effect(4405)(lambda a: drop(a, I.scroll, .72))
effect(4406)(lambda a: drop(a, K.club, 1.1))
effect(4407)(lambda a: drop(a, K.jar, .9))
effect(4408)(lambda a: drop(a, lambda c: (c.rotate(1.1), c.translate(0, 16), broken_flag(c, 84))))


@effect(50)
def loading(a):
    """A turning lamp, shown while the game waits."""
    a.bone('Light', None, pictures=[glow(86)])
    a.bone('wheel', None, pictures=[wheel(56, 'lamp')])
    a.bone('lantern', None, 0, 0, pictures=[lambda c: (c.scale(.95, .95), I.i_lantern(c))])
    a.move('run', 1.6, dict(Light=[k(0, 'inout', s=.8, a=170), k(.8, 'inout', s=1.1), k(1.6, s=.8, a=170)],
        wheel=[k(0), k(1.6, turn=360)], lantern=[k(0, 'inout', turn=-8), k(.8, 'inout', turn=8), k(1.6, turn=-8)]),
        loop=True)


@effect(54)
def underfoot(a):
    a.bone('flat', None)
    a.bone('LightRing', 'flat', pictures=[glow(96, 'lamp', .8)])
    a.bone('wheel', 'flat', pictures=[wheel(72)])
    mote = a.frame('mote', lambda c: fill(c, splinterless(6), 'lamp'))
    for i in range(4):
        a.bone('LightMote%d' % i, None, (-44, 38, -12, 58)[i], 4, pictures=[mote])
    a.move('run', 4, dict(flat=[k(0, **FLAT)], wheel=[k(0), k(4, turn=360)],
        LightRing=[k(0, 'inout', a=150), k(2, 'inout', s=1.08), k(4, a=150)],
        **{'LightMote%d' % i: [k(0, 'hold', a=0), k(.9 * i, y=0, s=.6), k(.9 * i + .7, y=26, s=1),
            k(.9 * i + 1.3, y=52, s=.2, a=0), k(4, s=.2, a=0)] for i in range(4)}), loop=True)


def splinterless(l):
    return poly([(0, -l), (l * .36, 0), (0, l), (-l * .36, 0)])


# ---------------------------------------------------------------- damage numbers and words shown in fights

def write_digits():
    """Writes sheet 101: digits in several colours, for counters and for damage numbers. It has no skeleton. The digits
    of damage numbers overlap by 6 units."""
    from numerals import sign
    s = Sheet('res/armature/101')
    for name, size, colour, low in (('White', 31, 'glow', 'paper'), ('Red', 44, 'glow', 'gold'),
        ('Hit_Red', 44, '#FF8A66', 'verm'),
        ('Gray', 58, 'glow', 'paper'), ('Green', 58, '#E4F8D0', 'jade'),
        ('Blue', 58, '#DDEBFA', 'indigo'), ('Orange', 58, 'glow', '#F08A3A')):
        c = Canvas(8, 8).c
        w = math.ceil(max(text_width(c, str(i), size) for i in range(10)) + (size * .1 + 6 if name in ('White',
            'Red') else size * .12))
        for n, ch in (*((str(i), str(i)) for i in range(10)), ('inc', '+'), ('dec', '-')):
            p = Canvas(w, math.ceil(size * 1.08) + 4, 3)
            p.c.translate(p.w / 2, p.h / 2)
            sign(ch, size, colour, low, True)(p.c, p.w, p.h)
            s.add('%s/%s_%s.png' % (name, name, n), p)
    s.save()


EFFECTS[101] = write_digits


def damage(a, crit=False):
    """The animation of damage numbers. The digits hang on the bone NumPos, jump up and fly off in different directions,
    so that several numbers don't hide each other."""
    if crit:
        a.bone('Light', 'NumPos', pictures=[glow(74, 'lamp', .85)])
        a.bone('burst', 'NumPos', pictures=[star(40, 'verm', 5)])
    chip = a.frame('chip', splinter(7))
    a.bone('chip0', None, pictures=[chip])
    a.bone('chip1', None, pictures=[chip])
    a.bone('NumPos')
    for side, way in (('L', -1), ('R', 1)):
        for i, (dx, dy) in enumerate(((8, 70), (116, 64), (6, 26), (112, 20), (60, -22))):
            big = 1.35 if crit else 1.2
            end = .95 if crit else .75
            tracks = dict(NumPos=[k(0, 'out', s=.4, a=150), k(.07, 'inout', s=big * 1.3, x=way * dx * .2, y=dy * .35),
                k(.16, s=big * .95, x=way * dx * .6, y=dy * .7), k(end - .3, 'in', s=1, x=way * dx * .8, y=dy),
                k(end - .1, 'in', s=1, x=way * dx * .95, y=dy * .92),
                k(end, x=way * dx, y=dy * .8, sx=1.1, sy=.04, a=90)])
            for c, up in ((0, 14), (1, -10)):
                tracks['chip%d' % c] = [k(0, 'out', s=.5), k(.3, x=way * dx * 1.5, y=up + dy * .3, turn=200),
                    k(.42, 'hold', x=way * dx * 1.8, y=up - 4, turn=300, s=.2, a=0), k(end, a=0)]
            if crit:
                tracks.update(burst=[k(0, 'out', s=.3), k(.08, 'in', s=1.2, turn=12),
                    k(.26, 'hold', s=.05, turn=40, a=0), k(end, a=0)],
                    Light=[k(0, 'out', s=.4), k(.1, s=1.3), k(.5, s=1, a=60), k(end, a=0)])
            a.move('%s%d' % (side, i + 1), end, tracks)


effect(114)(lambda a: damage(a))
effect(119)(lambda a: damage(a, True))


@effect(102)
def hit_words(a):
    a.bone('word', None, pictures=[seal('闪避', 22, 'jade'), seal('暴击', 24, 'verm'), seal('格挡', 22, 'indigo'),
        seal('背击', 22, 'plum')])
    # The game places `dodge` at the fighter's feet, so it is raised to the chest. `block` and `backAtk` are raised above
    # the damage number.
    for i, (n, way, up) in enumerate((('dodge', -22, 80), ('crit', 0, 0), ('block', 0, 40), ('backAtk', 22, 40))):
        a.move(n, .8, dict(word=[k(0, 'out', s=2, a=60, show=i, turn=-10, y=up),
            k(.1, 'inout', s=.9, show=i, turn=-6, y=up), k(.17, s=1, show=i, turn=-6, y=up),
            k(.55, 'in', y=up + 10, x=way * .5, s=1, show=i, turn=-6),
            k(.8, y=up + 36, x=way, sx=1, sy=.05, a=0, show=i, turn=-6)]))


@effect(121)
def combo(a):
    a.bone('Light', None, pictures=[glow(60, 'lamp', .7)])
    a.bone('seal', None, turn=4, pictures=[seal('连击', 25, 'verm', True)])
    a.move('run1', .3, dict(seal=[k(0, 'out', s=2.4, a=40, turn=-20), k(.14, 'inout', s=.88), k(.22, s=1.05), k(.3)],
        Light=[k(0, s=.4, a=0), k(.14, s=1.3), k(.3, a=110)]))
    a.move('run2', .24, dict(seal=[k(0, 'out', s=1), k(.07, 'inout', s=1.3, turn=6), k(.24)],
        Light=[k(0, 'out', a=110), k(.07, s=1.4), k(.24, a=110)]))


@effect(103)
def ready(a):
    """The announcement of a fight: a curtain opens, and a spear and a sword cross behind the word."""
    a.bone('band', None, pictures=[strip(150)])
    a.bone('Light', None, pictures=[glow(200, 'lamp', .8)])
    a.bone('spear', None, pictures=[lambda c: (c.scale(2, 2), c.translate(0, 30), I_weapon('spear')(c))])
    a.bone('sword', None, pictures=[lambda c: (c.scale(2.6, 2.6), c.translate(0, 36), I_weapon('sword')(c))])
    a.bone('left', None, -62, 0, pictures=[word('开', 104, 'glow', '#F08A3A')])
    a.bone('right', None, 62, 0, pictures=[word('战', 104, 'glow', '#F08A3A')])
    end = 1.5
    tracks = dict(
        band=[k(0, 'out', sx=.1, sy=.05), k(.16, 'inout', sx=110, sy=.12), k(.3, sx=110, sy=1),
            k(1.28, 'in', sx=110, sy=1), k(end, sx=110, sy=.01)],
        Light=[k(0, 'hold', a=0), k(.42, 'out', s=.3), k(.54, s=1.2), k(1.2, s=.9, a=150), k(end, s=.5, a=0)],
        spear=[k(0, 'hold', a=0), k(.2, 'out', x=-620, turn=64), k(.42, 'inout', x=14, turn=64), k(.5, x=0, turn=62),
            k(1.2, 'in', turn=62), k(end, x=640, turn=62, a=0)],
        sword=[k(0, 'hold', a=0), k(.2, 'out', x=620, turn=-64), k(.42, 'inout', x=-14, turn=-64), k(.5, x=0, turn=-62),
            k(1.2, 'in', turn=-62), k(end, x=-640, turn=-62, a=0)],
        left=[k(0, 'hold', a=0), k(.42, 'in', s=3, a=0, x=-60), k(.54, 'out', s=.9), k(.62, s=1), k(1.2, 'in', s=1),
            k(end, x=-200, sx=1.1, sy=.05, a=0)],
        right=[k(0, 'hold', a=0), k(.5, 'in', s=3, a=0, x=60), k(.62, 'out', s=.9), k(.7, s=1), k(1.2, 'in', s=1),
            k(end, x=200, sx=1.1, sy=.05, a=0)])
    tracks.update(sparks(a, 'spark', (0, 0), .44, 1.0, spread=240, up=10, size=13))
    a.move('run', end, tracks)


def I_weapon(kind):
    import puppet
    return getattr(puppet, kind)


@effect(104)
def go_on(a):
    """The arrow that tells the player to walk on. It ends left of the middle, because there is a button in the
    middle."""
    a.bone('Light', None, -75, 0, pictures=[glow(80, 'lamp', .7)])
    shape = poly([(-16, -26), (2, -26), (20, 0), (2, 26), (-16, 26), (2, 0)])
    arrow = a.frame('arrow', lambda c: hide(c, shape, 'verm', edge=2.2, rim=1.4, glow=.7))
    for i in range(3):
        a.bone('arrow%d' % i, None, -45 + 26 * i, 0, pictures=[arrow])
    a.bone('word', None, -109, 0, pictures=[seal('前进', 27, 'ink')])
    end = 1.4
    wave = lambda i: [k(0, 'out', x=-60, a=0), k(.12 + .05 * i, 'inout', x=6),
        *[q for n in range(3) for q in (k(.25 + .35 * n + .08 * i, 'out', s=1),
            k(.33 + .35 * n + .08 * i, 'inout', x=5, s=1.22), k(.47 + .35 * n + .08 * i, s=1))][:8], k(end, x=60, a=0)]
    a.move('run', end, dict(word=[k(0, 'out', x=-80, a=0), k(.15, 'inout', x=8), k(.24), k(end - .15, 'in'),
        k(end, x=50, a=0)], Light=[k(0, a=0), k(.2), k(.6, a=120), k(1, s=1.1), k(end, a=0)],
        **{'arrow%d' % i: wave(i) for i in range(3)}))


# ---------------------------------------------------------------- results of fights

@effect(113)
def result(a):
    """The background of a victory: the hero in front of rays, with places for stars, gains and rewards beside him."""
    whole = lambda id: (lambda g: dict(frame=g[0], px=g[1], py=g[2]))(whole_frame(a, id))
    x = 222                                     # x position of the middle of all texts
    a.bone('band', None, pictures=[lambda c: fill(c, rect(-8, -400, 16, 800), '#3A2010', .62)])
    a.bone('rays', None, -290, 20, pictures=[lambda c: sunburst(c, 560, 560)])
    a.bone('xuanzhuan', None, -290, 20)
    a.bone('Light', None, -290, 0, pictures=[glow(330, 'lamp', .9)])
    a.bone('floor', None, -290, -262, pictures=[lambda c: (c.scale(1, .13), fill(c, disc(0, 0, 214), 'glow', .62))])
    a.bone('juesetubiao', None, -290, -264, pictures=[whole(1), whole(4), whole(5)])
    a.bone('title', None, x, 112, pictures=[lambda c: band('胜利')(c, 528, 100)])
    a.bone('start_fu', None, x, 208)
    a.bone('plate', None, x, 8, pictures=[lambda c: (fill(c, notch(-238, -35, 476, 70, 9), 'ink', .72),
        stroke(c, notch(-234, -31, 468, 62, 7), 'gold', 1.2, .8))])
    line = lambda s: lambda c: text(c, s, 0, 0, 21, 'lamp', 0, outline='ink', ow=1.6)
    for n, left, words in (('JingY', 30, ('经验', '伤害')), ('B3', 262, ('铜钱', '排名'))):
        a.bone(n, None, left, 8, pictures=[line(w) for w in words])
    for n, left, y in (('JingYan', 84, 8), ('TongQian', 316, 8), ('JingYan_lianmeng', 8, -52), ('TongQian_lianmeng', 240, -52)):
        a.bone(n, None, left, y)
    a.bone('DianJiJiXu', None, 60, -272)
    end = 2.2
    slide = lambda t: [k(0, 'hold', a=0, x=60), k(t, 'out', x=60, a=0), k(t + .25)]
    tracks = dict(band=[k(0, 'out', sx=100, a=0), k(.3, sx=100)],
        Light=[k(0, 'hold', a=0), k(.3, 'out', s=.2), k(.6, s=1.15), k(1.2, s=1, a=200)],
        rays=[k(0, 'hold', a=0), k(.3, 'out', s=.2), k(.7, s=2.4), k(end, s=2.4, turn=9)],
        xuanzhuan=[k(0, 'hold', s=.01), k(.4, 'out', s=.2), k(.7, s=1)],
        floor=[k(0, 'hold', a=0), k(.3, 'out', s=.2), k(.55)],
        juesetubiao=[k(0, 'hold', a=0), k(.26, 'out', x=-420), k(.52, 'inout', x=16), k(.64)],
        title=[k(0, 'hold', a=0), k(.5, 'in', s=3.2, a=30), k(.64, 'out', s=.9), k(.74)],
        plate=[k(0, 'hold', a=0), k(.86, 'out', sx=.1, a=0), k(1.06)],
        JingY=slide(1.0), B3=slide(1.12), JingYan=slide(1.06), TongQian=slide(1.18),
        JingYan_lianmeng=slide(1.3), TongQian_lianmeng=slide(1.36))
    tracks.update(sparks(a, 'spark', (x, 112), .62, 1.3, spread=190, up=0, size=11))
    a.move('run', end, tracks)


def whole_frame(a, id):
    """Draws the hero's whole figure. Its pivot is between the feet."""
    who, stance = portraits.PEOPLE[id]
    picture = Canvas(500, 580, 2)
    who.draw(picture.c, 250, 560, {key: v for key, v in stance.items() if key != 'hip'}, 2.3)
    a.sheet.add('113/hero%d.png' % id, picture)
    half_frame(a, id)
    return '113/hero%d.png' % id, 250, 20


def half_frame(a, id):
    """Draws the upper half of the hero. Other screens use this frame, too, so its name is fixed."""
    who, stance = portraits.PEOPLE[id]
    picture = Canvas(420, 440, 2)
    who.draw(picture.c, 210, 440, {**stance, 'hip': 12}, 2.5)
    a.sheet.add('113/%s.png' % {1: 'baj', 4: 'jifengnv', 5: 'yushen'}[id], picture)


@effect(115)
def grade(a):
    """The rating of a fight: one to three stars. The last star lands 1.33 s after the start, together with its
    sound."""
    empty = a.frame('empty', lambda c: great_star(False)(c, 100, 100))
    lit_star = a.frame('star', lambda c: great_star()(c, 100, 100))
    burst = a.frame('burst', star(56, 'verm', 4))
    for i in range(3):
        x, y = (i - 1) * 118, 16 if i == 1 else -8
        a.bone('spot%d' % i, None, x, y)
        a.bone('place%d' % i, 'spot%d' % i, pictures=[empty])
        a.bone('burst%d' % i, 'spot%d' % i, pictures=[burst])
        a.bone('star%d' % i, 'spot%d' % i, pictures=[lit_star])
    for n in (1, 2, 3):
        tracks = {}
        for i in range(3):
            tracks['spot%d' % i] = [k(0, s=1.22 if i == 1 else .94)]
            tracks['place%d' % i] = [k(0, 'hold', a=0), k(.5 + .06 * i, 'out', s=.2, a=0), k(.7 + .06 * i)]
            t = 1.33 - .2 * (n - 1 - i)
            won = i < n
            tracks['star%d' % i] = [k(0, 'hold', a=0), k(t - .16, 'in', s=4, turn=-140, a=0), k(t, 'out', s=.8),
                k(t + .1, s=1.1), k(t + .18)] if won else [k(0, a=0)]
            tracks['burst%d' % i] = [k(0, 'hold', a=0), k(t, 'out', s=.3), k(t + .1, 'in', s=1.1, turn=10),
                k(t + .26, s=.1, turn=40, a=0)] if won else [k(0, a=0)]
        a.move('hit%d' % n, 1.8, tracks)


@effect(116)
def outcome(a):
    """Shows a word or number above the middle of the screen, such as a gain in power. The code attaches it to the bone
    Layer6."""
    high = 205
    a.bone('Light', None, 0, high, pictures=[glow(150, 'lamp', .9)])
    a.bone('band', None, 0, high, pictures=[strip(76, .8)])
    a.bone('Layer6', None, 0, high)
    end = 1.5
    tracks = dict(Layer6=[k(0, 'out', s=.2, a=0), k(.14, 'inout', s=1.35), k(.26, s=1), k(1.15, 'in', s=1),
        k(1.36, 'in', y=60, s=1), k(end, y=84, sx=1.1, sy=.03, a=0)],
        Light=[k(0, 'out', s=.3, a=0), k(.16, s=1.2), k(1.1, s=.9, a=120), k(end, a=0, y=60)],
        band=[k(0, 'out', sx=.1, sy=.1), k(.2, sx=22, sy=1), k(1.15, 'in', sx=22, sy=1),
            k(1.36, sx=24, sy=.02, a=0), k(end, sx=24, sy=.02, a=0)])
    tracks.update(sparks(a, 'spark', (0, high), .12, .9, spread=130, up=14, size=9))
    a.move('run', end, tracks)


@effect(118)
def death(a):
    """The death of a fighter: the figure dissolves into smoke, and a small flame rises."""
    smoke = [a.frame('smoke%d' % i, puffs(s, d, 'ink')) for i, (s, d) in enumerate(((24, 'soot'), (17, 'umber')))]
    tracks, end, rnd = {}, .9, random.Random(4)
    a.bone('Light', None, 0, 40, pictures=[glow(60, 'verm', .8)])
    for i in range(9):
        x, y = rnd.uniform(-26, 26), rnd.uniform(4, 80)
        a.bone('smoke%d' % i, None, x, y, pictures=[smoke[i % 2]])
        d = .03 * i
        tracks['smoke%d' % i] = [k(0, 'hold', a=0), k(d, 'out', s=.3),
            k(d + .22, s=1.2, x=x * .5, y=10, turn=rnd.uniform(-14, 14)),
            k(min(end, d + .6), s=.2, x=x * .9, y=44 + i * 3, a=0), k(end, s=.2, a=0)]
    a.bone('flame', None, 0, 52, pictures=[lambda c: (c.scale(.5, .5),
        hide(c, spline([(0, 22), (-15, 12), (-13, -4), (-4, -12), (-4, -30, 1), (8, -16), (15, 0), (13, 14)]), 'verm',
            edge=2.4, rim=2, glow=1, cuts=lambda c: fill(c, spline([(0, 18), (-7, 8), (0, -8, 1), (7, 8)]), 'glow')))])
    tracks.update(flame=[k(0, 'hold', a=0), k(.2, 'out', s=.3), k(.4, 'inout', s=1.2, x=5, y=14),
        k(.6, 'inout', s=1, x=-5, y=34), k(end, s=.3, x=4, y=70, a=0)],
        Light=[k(0, s=.4), k(.15, s=1.2), k(.6, y=30, s=.6, a=100), k(end, a=0, y=60)])
    tracks.update(sparks(a, 'scrap', (0, 44), .02, .7, ('ink', 'soot', 'verm'), spread=70, up=20, size=9))
    a.move('run', end, tracks)


# ---------------------------------------------------------------- tutorials

def finger(c):
    """A hand in a wide cuff; its finger points to the origin, up and to the left."""
    c.rotate(math.radians(-34))
    hide(c, spline([(-13, 66, 1), (15, 66, 1), (19, 92, 1), (-17, 92, 1)]), 'verm', edge=1.8, rim=1.2, glow=.5,
        cuts=lambda c: stroke(c, poly([(-18, 74), (20, 74)], False), 'lamp', 2.4))
    skin = '#FBE3B6'
    hide(c, spline([(-4, 6), (0, 1), (4.4, 5), (5.4, 30, 1), (9, 27), (12.6, 31, 1), (16, 30), (18.6, 35, 1), (21, 36),
        (22, 44), (18, 60), (15, 68, 1), (-10, 68, 1), (-13, 56), (-22, 42), (-20, 37), (-14, 41), (-6, 48, 1),
        (-5, 30)]), skin, edge=1.8, rim=1.3, glow=.25, depth=.2, cuts=lambda c: (
            stroke(c, poly([(5.6, 30), (6, 43)], False), 'ink', 1.5),
            stroke(c, poly([(12.6, 32), (12.8, 44)], False), 'ink', 1.5),
            stroke(c, poly([(18.4, 36), (18.2, 45)], False), 'ink', 1.4),
            stroke(c, spline([(-2.2, 7), (0, 4.4), (2.4, 7)], False), 'verm', 1.6)))


@effect(200)
def hand(a):
    a.bone('Ring1', None, pictures=[lambda c: (stroke(c, disc(0, 0, 34), 'verm', 5),
        stroke(c, disc(0, 0, 34), 'glow', 2.4))])
    a.bone('Ring2', None, pictures=[a.bones[0]['displays'][0]])
    a.bone('hand', None, pictures=[finger])
    tap = lambda n, length: dict(
        hand=[q for i in range(n) for q in (k(i * length / n, 'inout', x=14, y=-14),
            k((i + .38) * length / n, 'out', x=0, y=0, s=.94),
            k((i + .52) * length / n, 'inout', x=0, y=0, s=.94))] + [k(length, x=14, y=-14)],
        Ring1=[q for i in range(n) for q in (k(i * length / n, 'hold', a=0, s=.2),
            k((i + .4) * length / n, 'out', s=.25), k((i + .9) * length / n, 'hold', s=1.25, a=0))] + [k(length, a=0,
                s=.2)],
        Ring2=[q for i in range(n) for q in (k(i * length / n, 'hold', a=0, s=.2),
            k((i + .5) * length / n, 'out', s=.2), k((i + .98) * length / n, 'hold', s=.8, a=0))] + [k(length, a=0,
                s=.2)])
    a.move('stand', 1, tap(1, 1), loop=True)
    slide = lambda dx, dy, length: dict(hand=[k(0, 'inout', x=-dx, y=-dy, a=0), k(.15, 'inout', x=-dx, y=-dy, s=.94),
        k(length - .4, x=dx, y=dy, s=.94), k(length - .2, x=dx, y=dy, a=0), k(length, x=-dx, y=-dy, a=0)],
        Ring1=[k(0, 'hold', a=0), k(.1, 'inout', x=-dx, y=-dy, s=.5),
            k(length - .4, x=dx, y=dy, s=.5),
            k(length - .2, 'hold', x=dx, y=dy, s=1.1, a=0), k(length, a=0)],
        Ring2=[k(0, a=0)])
    a.move('stand2', 1.4, slide(70, 0, 1.4), loop=True)
    a.move('stand3', 1.1, slide(110, -80, 1.1), loop=True)
    a.move('kuai', .8, tap(2, .8), loop=True)


@effect(204)
def tap_on(a):
    a.bone('line', None, 0, -17, pictures=[lambda c: fill(c, taper([(-110, 0), (0, 0), (110, 0)], [.2, 2.2, .2]),
        'lamp')])
    a.bone('word', None, pictures=[lambda c: text(c, '点击屏幕继续', 0, 0, 21, 'glow', .5, outline='ink', ow=2, space=3)])
    a.move('stand', 1.4, dict(word=[k(0, 'inout'), k(.7, 'inout', a=110), k(1.4)],
        line=[k(0, 'inout'), k(.7, 'inout', sx=.6, a=90), k(1.4)]), loop=True)


# ---------------------------------------------------------------- portals and arrivals

@effect(302)
def arrival(a):
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[ring(46, 'verm')])
    a.bone('Light', None, pictures=[pillar(80, 170, 'lamp')])
    tracks, end = {}, .75
    smoke = a.frame('smoke', puffs(19, 'soot', 'ink'))
    for i in range(6):
        x = (i - 2.5) * 16
        a.bone('smoke%d' % i, None, x, 6, pictures=[smoke])
        tracks['smoke%d' % i] = [k(0, 'hold', a=0), k(.06 * (i % 3), 'out', s=.3),
            k(.3 + .05 * (i % 3), s=1.1, x=x * .8, y=22 + 9 * (i % 2)), k(end, s=.3, x=x * 1.3, y=50, a=0)]
    tracks.update(flat=[k(0, **FLAT)], ring=[k(0, 'out', s=.2), k(.3, s=1.2, turn=50), k(end, s=1.5, turn=80, a=0)],
        Light=[k(0, 'out', sx=.1), k(.16, sx=1.1), k(.45, sx=.8, a=180), k(end, sx=.05, a=0)])
    tracks.update(sparks(a, 'spark', (0, 30), .08, .7, spread=50, up=60, size=8))
    a.move('run', end, tracks)


@effect(304)
def portal(a):
    """A round gate of light between two lanterns, which opens and stays open."""
    a.bone('flat', None, 0, 2)
    a.bone('wheel', 'flat', pictures=[wheel(62)])
    a.bone('LightGate', None, 0, 74, pictures=[lambda c: (c.scale(.62, 1), halo(c, 0, 0, 92, 'lamp', .6, .3))])
    a.bone('gate', None, 0, 74, pictures=[lambda c: (c.scale(.66, 1), paper(c, disc(0, 0, 62), 'glow', 'lamp', 'verm'),
        stroke(c, disc(0, 0, 66), 'lamp', 11), stroke(c, disc(0, 0, 66), 'ink', 8.6),
        stroke(c, disc(0, 0, 66), 'lamp', 1.4))])
    a.bone('swirl', 'gate', pictures=[lambda c: [fill(c,
        moved(taper(spiral(0, 0, 4, 52, .8, 0), [.5, 5, 3, .3], smooth=False), 0, 0, 120 * i), 'verm',
        .8) for i in range(3)]])
    for s in (-1, 1):
        a.bone('lamp%d' % (s > 0), None, 54 * s, 112, pictures=[lambda c: (c.translate(0, 20), c.scale(.52, .52),
            I.i_lantern(c))])
    end = .9
    a.move('stand', end, dict(flat=[k(0, **FLAT)], wheel=[k(0, 'out', s=.3), k(end, turn=180)],
        LightGate=[k(0, 'out', s=.1), k(.4, s=1.15), k(end)],
        gate=[k(0, 'out', sx=.04, sy=.5), k(.35, 'inout', sx=1.1, sy=1.06), k(.5)],
        swirl=[k(0, 'out', turn=-540, sx=.66), k(end, sx=.66)],
        lamp0=[k(0, 'inout', a=0, turn=30), k(.3, 'inout', turn=-14), k(.6, 'inout', turn=6),
            k(end)], lamp1=[k(0, 'inout', a=0, turn=-30), k(.3, 'inout', turn=14),
                k(.6, 'inout', turn=-6), k(end)]))


@effect(505)
def collecting(a):
    a.bone('Light', None, pictures=[glow(40, 'lamp', 1)])
    a.bone('orb', None, pictures=[lambda c: hide(c, rosette(0, 0, 13, 6, .7), 'gold', edge=1.3, rim=1, glow=.9)])
    flight = [k(0, 'out', s=.3), k(.12, s=1.2, turn=60), k(.6, s=.9, turn=330)]
    tracks = dict(orb=flight, Light=[k(0, s=.4), k(.12, s=1.2), k(.6, s=.8)])
    tail = sparks(a, 'spark', (0, 0), .1, .45, spread=44, up=16, size=7)
    a.move('effect1', .6, {**tracks, **{n: [k(0, a=0)] for n in tail}})
    a.move('effect2', .45, dict(orb=[k(0, 'out', s=.9), k(.08, s=1.5), k(.2, s=.1, a=0)],
        Light=[k(0, 'out', s=.8), k(.12, s=1.8), k(.45, s=.6, a=0)],
        **{n: [dict(q, t=max(0, q['t'] - .06)) if q['t'] else q for q in v] for n, v in tail.items()}))


@effect(701)
def message(a):
    a.bone('txt')
    a.bone('LightLine', None, 0, -26, pictures=[lambda c: fill(c, taper([(-150, 0), (0, 0), (150, 0)], [.2, 3, .2]),
        'lamp')])
    a.move('run', 1.9, dict(LightLine=[k(0, 'hold', a=0), k(.1, 'out', sx=.1), k(.4, 'inout', sx=1.6),
        k(.9, sx=.2, a=0), k(1.9, a=0)], txt=[k(0, 'out', sx=.3, sy=.04, y=-16), k(.12, 'inout', sx=1.04, sy=1.1),
            k(.2), k(1.3, 'in'), k(1.42, 'hold', y=8, sy=.03), k(1.43, y=8, a=0), k(1.9, a=0)]))  # the message vanishes quickly, because there is other text below it


# ---------------------------------------------------------------- level-up, states and auras

@effect(28)
def level_up(a):
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[wheel(80)])
    a.bone('Light', None, pictures=[pillar(120, 230, 'lamp')])
    a.bone('LightHalo', None, 0, 222, pictures=[glow(110, 'lamp', .9)])
    a.bone('word', None, 0, 222, pictures=[word('升级', 58, 'glow', '#F08A3A')])
    end = 1.7
    tracks = dict(flat=[k(0, **FLAT)], ring=[k(0, 'out', s=.1), k(.3, s=1.1, turn=60), k(1.2, s=1, turn=140),
        k(end, s=1.5, turn=200, a=0)], Light=[k(0, 'out', sx=.05), k(.2, sx=1.2), k(1.1, sx=.9), k(end, sx=.02, a=0)],
        word=[k(0, 'hold', a=0), k(.14, 'out', y=-90, s=.3), k(.36, 'inout', y=8, s=1.25), k(.5, s=1),
            k(1.3, 'in'), k(1.55, 'in', y=40), k(end, y=60, sx=1.1, sy=.03, a=0)],
        LightHalo=[k(0, 'hold', a=0), k(.3, 'out', s=.4), k(.5, s=1.1), k(1.2, s=1, a=150), k(end, a=0)])
    tracks.update(sparks(a, 'spark', (0, 40), .1, 1.2, spread=70, up=120, size=11))
    a.move('run', end, tracks)


def aura(a, dye, low):
    """Flames around a fighter's feet and shoulders, some behind the fighter and some in front."""
    f = lambda h: spline([(0, 3), (-11, -2), (-10, -h * .4), (-2, -h * .62), (-3, -h, 1), (7, -h * .7), (11, -h * .3),
        (10, 0)])
    tongue = [a.frame('flame%d' % i, lambda c, h=h: (hide(c, f(h), dye, edge=1.1, rim=1, glow=1, depth=.2),
        fill(c, moved(f(h), 0, 0, 0, .46, .6), 'glow'))) for i, h in enumerate((44, 30))]
    a.bone('LightBody', None, 0, 66, pictures=[lambda c: (c.scale(.62, 1), halo(c, 0, 0, 100, dye, .3))])
    a.bone('flat')
    a.bone('ring', 'flat', pictures=[ring(52, low)])
    tracks = dict(flat=[k(0, **FLAT)], ring=[k(0), k(1.2, turn=45)],
        LightBody=[k(0, 'inout', a=150), k(.6, 'inout', s=1.1), k(1.2, a=150)])
    for i in range(8):
        x = (-50, -34, -18, -4, 10, 24, 38, 52)[i]
        a.bone('flame%d' % i, None, x * .94, -4 + abs(x) * .14, pictures=[tongue[i % 2]])
        d = (i * .37) % 1
        at = lambda p: k(round(1.2 * p, 3), 'inout', sy=.75 + .4 * math.sin(TAU * (p * 2 + d)),
            sx=1 - .16 * math.sin(TAU * (p * 2 + d)), turn=7 * math.cos(TAU * (p + d)))
        tracks['flame%d' % i] = [at(p / 8) for p in range(9)]
    a.move('run', 1.2, tracks, loop=True)


effect(2001)(lambda a: aura(a, 'gold', 'lamp'))
effect(2008)(lambda a: aura(a, 'verm', 'verm'))


# ---------------------------------------------------------------- effects of buffs, which hang from the top of the fighter's head

@effect(2011)
def stunned(a):
    """Stars that circle around the head."""
    star = a.frame('star', lambda c: (stroke(c, rosette(0, 0, 10, 5, .62), 'ink', 3), fill(c, rosette(0, 0, 10, 5, .62),
        'lamp'), fill(c, disc(0, 0, 3.4), 'glow')))
    tracks = {}
    for i in range(4):
        a.bone('star%d' % i, pictures=[star])
        at = lambda p: k(round(1.2 * p, 3), x=34 * math.cos(TAU * (p + i / 4)), y=6 - 9 * math.sin(TAU * (p + i / 4)),
            turn=360 * p, s=1 + .22 * math.sin(TAU * (p + i / 4)))
        tracks['star%d' % i] = [at(p / 12) for p in range(13)]
    a.move('run', 1.2, tracks, loop=True)


def rising(a, draws, length, places, way, size=1.0):
    """Small things that rise one after another and vanish above the head."""
    shapes = [a.frame('thing%d' % i, d) for i, d in enumerate(draws)]
    tracks = {}
    for i, (x, y) in enumerate(places):
        n = 'thing%d' % i
        a.bone(n, None, x, y, pictures=[shapes[i % len(shapes)]])
        t = length * i / len(places)
        up = lambda p: dict(y=way * p, s=size * (.5 + min(p, .25) * 2), a=round(255 * min(1, p * 6, (1 - p) * 3)))
        keys = [k(0, **up(1 - t / length))] if t else []
        if t:
            keys += [k(t * q, **up(1 - t / length * (1 - q))) for q in (.4, .7)] + [k(t - .001, 'hold', **up(1))]
        keys += [k(t + (length - t) * q, **up((length - t) / length * q)) for q in (0, .15, .3, .6, 1)]
        tracks[n] = keys
    a.move('run', length, tracks, loop=True)


@effect(2012)
def burning(a):
    """Small flames on the head and shoulders."""
    f = lambda h: spline([(0, 2), (-8, -2), (-7, -h * .4), (-1, -h * .6), (-2, -h, 1), (5, -h * .7), (8, -h * .3), (7, 0)])
    rising(a, [lambda c, h=h: (hide(c, f(h), 'verm', edge=1.1, rim=1, glow=1, depth=.2),
        fill(c, moved(f(h), 0, 0, 0, .46, .6), 'glow')) for h in (30, 22)], 1, [(-20, -62), (15, -76), (-4, -46), (24, -54),
            (-13, -88), (6, -64)], 34)


@effect(2013)
def healing(a):
    """Rising drops of jade-coloured light."""
    drop = lambda s: moved(spline([(0, -11, 1), (-6, 1), (0, 7), (6, 1)]), 0, 0, 0, s)
    rising(a, [lambda c, s=s: (stroke(c, drop(s), 'ink', 2.4), fill(c, drop(s), '#6CC8A0'),
        fill(c, moved(drop(s), 0, 1, 0, .45), 'glow')) for s in (1, .75)], 1.6, [(-26, -100), (20, -84), (-8, -110),
            (28, -116), (-18, -74), (9, -96)], 84)


@effect(2014)
def stronger(a):
    """Rising arrowheads, for a fighter with increased attributes."""
    head = poly([(0, -9), (11, 3), (11, 9), (0, -2), (-11, 9), (-11, 3)])
    rising(a, [lambda c: (stroke(c, head, 'ink', 3), fill(c, head, 'verm'), stroke(c, head, 'lamp', 1))], 1.6,
        [(-30, -70), (30, -86), (-26, -100), (27, -58)], 62)


@effect(2015)
def broken(a):
    """Pieces of armour that fall off, for a fighter with reduced defence."""
    plate = spline([(-9, -8, 1), (0, -5), (9, -8, 1), (8, 3), (0, 10, 1), (-8, 3)])
    half = lambda side: poly([(0, -8), (3, -2), (-3, 2), (1, 12), (side * 14, 12), (side * 14, -12), (0, -12)])

    def piece(side):
        def f(c):
            c.save(); half(side)(c); c.clip()
            hide(c, plate, 'plum', edge=1.2, rim=1, glow=.7, depth=.3)
            c.restore()
        return f
    rising(a, [piece(-1), piece(1)], 1.4, [(-20, -18), (14, -24), (-6, -34), (24, -40)], -56, 1.2)


@effect(37)
def selection(a):
    """A frame of light around a selected item. The code stretches it to the item's size."""
    q = notch(-97, -47, 194, 94, 9)
    a.bone('frame', None, pictures=[lambda c: (stroke(c, q, 'ink', 7), stroke(c, q, 'verm', 4.6),
        stroke(c, q, 'glow', 2))])
    a.bone('LightFrame', None, pictures=[a.frame('light',
        lambda c: layer(c, lambda g: stroke(g, q, 'lamp', 9), blur=5, alpha=.9), (-112, -62, 224, 124), 2)])
    a.move('run', 1.2, dict(LightFrame=[k(0, 'inout', a=90), k(.6, 'inout'), k(1.2, a=90)]), loop=True)


# ---------------------------------------------------------------- hits: effectN belongs to the movement hitN; effect10 is shown on the fighter who is hit

SWEEP = (-175, -160, 350, 320)


def sweep(dye, part, w=30, a0=-118, a1=34, r=108, squash=.8):
    """The trail of a blade at one of three moments: start, full length, end."""
    p, q, k = ((0, .5, .5), (.06, 1, 1), (.5, 1.06, .42))[part]
    d = a1 - a0
    return lambda c: slash(c, 0, 0, r, a0 + d * p, a0 + d * q, w * k, dye, squash=squash, seed=part + 3,
        shards=(0, 7, 9)[part])


def streak(dye, part, l=190, w=17):
    """The trail of a thrust at one of three moments: start, full length, end."""
    x0, x1, k = ((0, .55, .6), (.05, 1, 1), (.5, 1.02, .4))[part]
    line = lambda p, q, y, ww: taper([(l * (x0 + (x1 - x0) * p), y), (l * (x0 + (x1 - x0) * (p + q) / 2), y),
        (l * (x0 + (x1 - x0) * q), y)], [.3, ww * .6, ww, ww * .7, .3])

    def f(c):
        layer(c, lambda g: fill(g, line(0, 1, 0, w * k * 1.9), 'lamp'), blur=7, alpha=.8)
        g = line(0, 1, 0, w * k)
        stroke(c, g, 'ink', 2.6); fill(c, g, dye)
        fill(c, line(.12, .98, 0, w * k * .62), 'lamp'); fill(c, line(.3, .96, 0, w * k * .34), 'glow')
        for y, p, q in ((-w * .95, .1, .7), (w * .9, .25, .85)):
            g = line(p, q, y * k, 2.6); stroke(c, g, 'ink', 1.4); fill(c, g, dye)
    return f


def gust(dye, part):
    """Wind from a fan, as curls of cloud along a curve."""
    def f(c):
        sweep(dye, part, 20, -84, 58, 116, .86)(c)
        for a, r, s in (((-60, 122, 15), (-26, 134, 20), (12, 132, 18), (44, 118, 13)),
            ((-40, 134, 17), (0, 146, 23), (38, 134, 17)), ((-10, 146, 14), (34, 140, 16)))[part]:
            x, y = math.cos(math.radians(a)) * r, math.sin(math.radians(a)) * r * .86
            q = curl(x, y, s * .62, a + 60, 1, .34)
            stroke(c, q, 'ink', 3); fill(c, q, 'glow')
    return f


def whirl(dye, part):
    """The trail of a blade that is swung around the whole body, seen from above."""
    a0, a1, w = ((-190, -30, 16), (-200, 130, 26), (40, 190, 12))[part]
    return lambda c: slash(c, 0, 0, 158, a0, a1, w, dye, squash=.30, seed=part, shards=(0, 8, 6)[part])


class Blows:
    """Collects the trails of an effect. Each trail is a sequence of three pictures on a bone of its own."""

    def __init__(self, a, dye, trail):
        self.a, self.dye, self.trails = a, dye, dict(sweep=(trail, SWEEP), streak=(streak, (-14, -30, 230, 60)),
            whirl=(whirl, (-200, -80, 400, 160)))
        self.drawn, self.count, self.tracks = {}, {}, {}
        a.rest_hidden = True

    def picture(self, name, draw, box=None):
        if name not in self.drawn:
            self.drawn[name] = self.a.frame(name, draw, box, 2 if box else 3)
        return self.drawn[name]

    def bone(self, kind, pictures, parent=None):
        """Returns the name of a bone of this kind that the current movement doesn't use yet, and adds the bone if
        necessary."""
        n = self.count[kind] = self.count.get(kind, -1) + 1
        name = '%s%d' % (kind, n)
        if not any(b['name'] == name for b in self.a.bones):
            self.a.bone(name, parent, pictures=pictures)
        return name

    def trail(self, kind, t, x=0, y=80, turn=0, s=1.0, flip=1, up=1):
        at = lambda t, show, grow=1.0, **v: k(max(0, t), 'hold', x=x, y=y, turn=turn, sx=s * flip * grow,
            sy=s * up * grow, show=show, **v)
        start = [k(0, 'hold', a=0, show=-1)] if t > .05 else []
        draw, box = self.trails[kind]
        shots = [self.picture(kind + str(i), draw(self.dye, i), box) for i in range(3)]
        self.tracks[self.bone(kind, shots)] = start + [at(t - .045, 0), at(t, 1),
            {**at(t + .05, 1, 1.03), 'ease': 'in'}, at(t + .1, 2, 1.06), {**at(t + .12, 2, 1.07), 'ease': 'out'},
            at(t + .2, 2, 1.12, a=0)]

    def burst(self, t, x, y, s=1.0):
        self.tracks[self.bone('burst', [self.picture('burst', star(30, self.dye))])] = [k(0, 'hold', a=0),
            k(t, 'out', x=x, y=y, s=s * .3), k(t + .06, 'in', x=x, y=y, s=s * 1.25, turn=10),
            k(t + .18, 'hold', x=x, y=y, s=.05, turn=30, a=0)]

    def chips(self, t, x, y, n=6, spread=70, up=20, seed=1, kind='chip', dye=None):
        rnd = random.Random(seed)
        for i in range(n):
            q = TAU * (i + rnd.random() * .6) / n
            dx, dy = math.cos(q) * spread * rnd.uniform(.7, 1.2), math.sin(q) * spread * .8 + up
            shot = self.picture('%s%d' % (kind, i % 2), splinter(9, (dye or self.dye, 'lamp')[i % 2]))
            self.tracks[self.bone(kind + 'ab'[i % 2], [shot])] = [k(0, 'hold', a=0),
                    k(t, 'out', x=x, y=y, s=.5), k(t + .2, 'in', x=x + dx * .8, y=y + dy, s=1.1,
                        turn=rnd.uniform(-200, 200)), k(t + .38, 'hold', x=x + dx, y=y + dy * .7, s=.05, turn=300, a=0)]

    def dust(self, t, *xs):
        for i, x in enumerate(xs):
            self.tracks[self.bone('puff', [self.picture('puff', puffs(18))])] = [k(0, 'hold', a=0),
                k(t + .02 * (i % 3), 'out', x=x * .7, y=5, s=.3),
                k(t + .2, 'in', x=x, y=14, s=1, sx=1 if x > 0 else -1), k(t + .46, 'hold', x=x * 1.15, y=24, s=.1, a=0)]

    def ground(self, t, x=0, s=1.0, hold=.2):
        """A ring of signs on the ground."""
        flat = self.bone('flat', ())
        self.tracks[flat] = [k(0, x=x, **FLAT)]
        self.tracks[self.bone('ring', [self.picture('ring', wheel(90, self.dye))], flat)] = [k(0, 'hold', a=0),
            k(t, 'out', s=s * .2), k(t + .14, s=s, turn=40), k(t + .14 + hold, 'in', s=s * 1.04, turn=70),
            k(t + .34 + hold, 'hold', s=s * 1.3, turn=90, a=0)]

    def done(self, name, loop=False):
        end = max(q['t'] for keys in self.tracks.values() for q in keys)
        self.a.move(name, end, self.tracks, loop)
        self.count, self.tracks = {}, {}


@effect(30100)
def spear_blows(a):
    b = Blows(a, 'verm', sweep)
    b.trail('streak', .14, 26, 62); b.done('effect1')
    b.trail('sweep', .14, 20, 74, 4, 1.15, 1, -1); b.done('effect2')
    b.trail('whirl', .12, 0, 74); b.trail('whirl', .24, 0, 74, 0, 1, -1); b.done('effect3')
    b.trail('streak', .2, 34, 58, 0, 1.2); b.burst(.22, 236, 58, .9); b.chips(.22, 220, 58); b.dust(.2, -44,
        -62); b.done('effect4')
    for i, y in enumerate((62, 74, 52)):
        b.trail('streak', .15 + .12 * i, 30, y, (0, -6, 6)[i], 1.1)
    b.dust(.1, -50, -70, -34); b.done('effect5')
    b.trail('whirl', .26, 0, 66, 0, 1.12); b.trail('whirl', .36, 0, 60, 0, 1.18, -1); b.dust(.3, -130, 130, -80,
        84); b.chips(.32, 0, 60, 8, 160, 20); b.done('effect6')
    b.trail('sweep', .2, 22, 86, -8, 1.3, 1, -1); b.chips(.2, 100, 90, 6, 50, 70); b.dust(.18, 50,
        76); b.done('effect7')
    b.ground(.45, 0, 1.7, .35); b.dust(.45, -150, 150, -96, 100, -50, 54); b.chips(.46, 30, 20, 8, 130,
        50); b.done('effect8')
    for i in range(6):
        b.trail('streak', .15 + .1 * i, 30, 62 + (10, -8, 4, -12, 12, -4)[i], (-10, 8, -4, 12, -12, 4)[i] * .8)
    b.trail('streak', .85, 34, 58, 0, 1.3); b.burst(.87, 262, 58, 1.3); b.chips(.87, 240, 58, 8, 90); b.done('effect9')
    b.burst(0, 0, 70); b.chips(0, 0, 70, 6, 60, 10); b.done('effect10')
    thrown(b, lambda c: streak('verm', 1, 90, 20)(c), (-14, -30, 130, 60))
    thrown_jar(b)


def thrown(b, *draws):
    """Adds the projectiles of a skill. `draws` contains a drawing and its bounding box for each. The movement throwN
    shows projectile N in flight, explodeN its explosion."""
    for n in range(0, len(draws), 2):
        name = 'thrown%d' % (n // 2 + 1)
        b.a.bone(name, None, pictures=[b.a.frame(name, draws[n], draws[n + 1], 2)])
        b.tracks[name] = [k(0, 'inout', sy=.9), k(.12, 'inout', s=1.06), k(.24, sy=.9)]
        b.done('throw%d' % (n // 2 + 1), True)
        b.burst(0, 0, 0, 1.1); b.chips(0, 0, 0, 8, 70, 6); b.done('explode%d' % (n // 2 + 1))


def thrown_jar(b):
    """The wine jar that heroes pick up in battle, in flight and as it breaks: throw3 and explode3 of each career."""
    b.tracks[b.bone('jar', [b.picture('jar', wine_jar)])] = [k(0, y=24), k(.5, y=24, turn=360)]
    b.done('throw3', True)
    b.burst(0, 0, 16, 1.1); b.chips(0, 0, 16, 10, 84, 14, kind='shard', dye='clay'); b.done('explode3')


@effect(30200)
def sword_blows(a):
    b = Blows(a, 'indigo', sweep)
    b.trail('sweep', .1, 14, 84); b.done('effect1')
    b.trail('sweep', .1, 14, 78, 0, 1, 1, -1); b.done('effect2')
    b.trail('whirl', .08, 0, 84, 0, .78); b.done('effect3')
    b.trail('streak', .15, 30, 66, 0, .9); b.trail('streak', .25, 40, 64, 0, 1); b.chips(.26, 200, 64, 5,
        50); b.done('effect4')
    b.trail('streak', .16, -150, 66, 0, 1.9); b.trail('streak', .22, -120, 78, -3, 1.5); b.trail('streak', .26, -130,
        52, 3, 1.6); b.dust(.14, -60, -84, -36); b.done('effect5')
    b.trail('sweep', .3, 20, 84, 8, 1.3); b.chips(.32, 110, 50, 6, 60); b.done('effect6')
    for i in range(5):
        b.trail('whirl', .15 + .15 * i, 0, 84 - 8 * (i % 2), 0, .95, 1 if i % 2 else -1)
    b.dust(.2, -90, 90); b.done('effect7')
    for i, t in enumerate((.05, .17, .29)):
        b.trail('streak', t, 30, 66, (0, 10, -8)[i])
    b.burst(.31, 210, 64); b.done('effect8')
    b.ground(.26, 0, 1.0, .5); b.ground(.3, 240, 1.5, .5); b.chips(.3, 0, 190, 8, 60, 10); b.done('effect9')
    b.burst(0, 0, 70, .9); b.trail('sweep', .05, -40, 74, 10, .5); b.chips(0, 0, 70, 5, 56, 10); b.done('effect10')
    blade = lambda c: (c.translate(0, -6), c.rotate(PI), c.scale(1.1, 1.1), I_weapon('sword')(c))
    thrown(b, sweep('indigo', 1, 34, -72, 72, 62, 1), (-30, -90, 130, 180), blade, (-24, -50, 48, 150))
    thrown_jar(b)


@effect(30300)
def fan_blows(a):
    b = Blows(a, 'jade', gust)
    b.trail('sweep', .13, 26, 78, 8, 1.05); b.done('effect1')
    b.trail('sweep', .13, 26, 78, -14, 1.05, 1, -1); b.done('effect2')
    b.trail('whirl', .1, 0, 76, 0, .95); b.trail('whirl', .18, 0, 84, 0, .8, -1); b.done('effect3')
    b.trail('sweep', .2, 34, 70, 6, .9); b.dust(.2, 60, 90); b.done('effect4')
    b.trail('sweep', .25, 30, 80, 12, .8); b.done('effect5')
    b.trail('sweep', .3, 30, 74, 6, 1.25); b.trail('sweep', .38, 60, 74, 6, 1.1); b.dust(.3, 70, 110,
        150); b.done('effect6')
    drops = a.frame('drop', lambda c: hide(c, spline([(0, -12, 1), (6, 3), (0, 9), (-6, 3)]), 'jade', edge=1.1, rim=1,
        glow=.8))
    b.ground(.25, 0, .9, .5)
    for i in range(9):
        x, t = (-48, 20, -16, 52, -34, 36, 2, -56, 60)[i], .2 + .05 * i
        b.tracks[b.bone('drop', [drops])] = [k(0, 'hold', a=0), k(t, 'in', x=x, y=190, s=.6),
            k(t + .3, 'out', x=x * .9, y=24, s=1), k(t + .42, 'hold', x=x * .9, y=6, sx=1.6, sy=.1, a=0)]
    b.done('effect7')
    b.ground(.38, 0, 2.5, .4); b.chips(.42, 0, 20, 10, 210, 40); b.dust(.4, -190, 190, -120, 124); b.done('effect8')
    b.trail('sweep', .3, 30, 60, 10, 1.15, 1, -1); b.trail('whirl', .56, 0, 70); b.trail('sweep', .7, 34, 76, 8,
        1.2); b.done('effect9')
    b.burst(0, 0, 70, .9); b.chips(0, 0, 70, 7, 64, 16); b.done('effect10')
    fire = lambda c: (c.translate(0, -30), c.scale(1.3, 1.3),
        hide(c, spline([(0, 24), (-24, 18), (-20, -2), (-10, -10), (-8, -34, 1), (6, -18), (12, -30, 1), (22, -4),
            (24, 16)]), 'verm', edge=2, rim=1.4, glow=1, cuts=lambda c: fill(c,
                spline([(0, 20), (-12, 12), (-4, -10, 1), (4, 0), (10, -8, 1), (12, 12)]), 'glow')))
    thrown(b, lambda c: (c.rotate(.5), c.scale(.9, .9), I_weapon('fan')(c)), (-46, -46, 92, 92), fire,
        (-50, -90, 100, 100))
    thrown_jar(b)


# Light effects for the skills of monsters. All monsters have the same eight effects, in their own colours and shapes,
# and each effect appears together with the hit. tools/tables/skills.py uses the same numbers.
CHOP, WIDE, THRUST, QUAKE, ROAR, DRAIN, CLAW, CHARGE = range(1, 9)


def cry_out(dye):
    """Sound waves of a roar."""
    def f(c):
        for r, w in ((34, 7), (54, 9), (76, 7)):
            q = arc(-20, 0, r, -46, 46, w)
            stroke(c, q, 'ink', 2.6); fill(c, q, dye); fill(c, arc(-20, 0, r + 1, -34, 34, w * .4), 'glow')
    return f


def soul(dye):
    """The life that is drained from a fighter: a small flame with a tail."""
    q = spline([(13, 0), (5, 8), (-8, 6), (-30, 2, 1), (-9, -4), (4, -8)])
    return lambda c: (hide(c, q, dye, edge=1.5, rim=1.1, glow=1), fill(c, disc(5, 0, 3), 'glow'))


def monster_light(a, dye, trail=sweep, s=1.0, *throws):
    """Adds the eight effects of a monster; `s` is the monster's size."""
    b = Blows(a, dye, trail)
    done = lambda n: b.done('effect%d' % n)
    b.trail('sweep', .05, 22 * s, 66 * s, 12, .86 * s); b.chips(.07, 112 * s, 34 * s, 4, 44); done(CHOP)
    b.trail('sweep', .05, 24 * s, 66 * s, 0, 1.12 * s, 1, -1); b.trail('sweep', .1, 30 * s, 66 * s, 8, 1.2 * s)
    b.dust(.08, 60 * s, 96 * s, -40); b.chips(.08, 130 * s, 40 * s, 7, 70); done(WIDE)
    b.trail('streak', .05, 26 * s, 62 * s, 2, .82 * s); b.chips(.07, 170 * s, 58 * s, 4, 40); done(THRUST)
    b.ground(0, 0, 2.1 * s, .15); b.dust(0, *[x * s for x in (-180, 180, -126, 130, -74, 78, -34, 38)])
    b.chips(.02, 40, 10, 10, 160 * s, 90); done(QUAKE)
    wave = b.picture('wave', cry_out(dye))
    for i in range(3):
        t = .09 * i
        b.tracks[b.bone('wave', [wave])] = [k(0, 'hold', a=0), k(t, 'out', x=34 * s, y=92 * s, s=.4),
            k(t + .3, 'in', x=(110 + 18 * i) * s, y=88 * s, s=1.15 * s),
            k(t + .42, 'hold', x=150 * s, y=88 * s, s=1.3 * s, a=0)]
    b.dust(.1, -44, 52, 84); done(ROAR)
    wisp = b.picture('soul', soul(dye))
    b.ground(0, 0, 1.2 * s, .3)
    for i in range(8):
        q, t = TAU * i / 8, .04 * i
        x, y = math.cos(q) * 140 * s, 62 * s + math.sin(q) * 52 * s
        turn = math.degrees(math.atan2(y - 70 * s, -x))
        b.tracks[b.bone('soul', [wisp])] = [k(0, 'hold', a=0), k(t, 'in', x=x, y=y, s=.5, turn=turn),
            k(t + .3, 'in', x=x * .4, y=64 * s + (y - 62 * s) * .5, s=1.1, turn=turn),
            k(t + .46, 'hold', x=0, y=70 * s, s=.1, turn=turn, a=0)]
    done(DRAIN)
    for i, y in enumerate((92, 70, 48)):
        b.trail('sweep', .05 + .02 * i, (16 + 8 * i) * s, y * s, 4, .62 * s)
    b.chips(.08, 96 * s, 50 * s, 5, 50); done(CLAW)
    for i, y in enumerate((96, 62, 30)):
        b.trail('streak', .05 + .05 * i, (-190 + 20 * i) * s, y * s, 0, .95 * s)
    b.dust(.04, -40, -76, -112, 48); done(CHARGE)
    b.burst(0, 0, 70); b.chips(0, 0, 70, 6, 62, 10); done(10)
    if throws:
        thrown(b, *throws)


@effect(21010)
def steel(a):
    arrow = lambda c: (stroke(c, poly([(-30, 0), (18, 0)], False), 'lamp', 3.4),
        stroke(c, poly([(-30, 0), (18, 0)], False), 'ink', 2),
        hide(c, poly([(29, 0), (17, -4), (17, 4)]), 'white', edge=.9, rim=.9),
        hide(c, poly([(-30, 0), (-36, -4), (-26, -4), (-21, 0), (-26, 4), (-36, 4)]), 'verm', edge=.8,
            rim=.7))
    monster_light(a, 'umber', sweep, 1, arrow, (-40, -8, 74, 16))


effect(21020)(lambda a: monster_light(a, 'indigo'))
effect(21040)(lambda a: monster_light(a, 'gold', sweep, .9))


@effect(21030)
def ghost_fire(a):
    draw = lambda c: hide(c, spline([(22, 0), (12, 15), (-6, 13), (-18, 20, 1), (-20, 8), (-38, 4, 1), (-20, -5),
        (-28, -17, 1), (-6, -14), (12, -15)]), 'verm', edge=1.8, rim=1.4, glow=1,
        cuts=lambda c: (fill(c, spline([(17, 0), (8, 8), (-8, 5), (-18, 1, 1), (-6, -6), (8, -8)]), 'glow'),
            fill(c, dots([(9, -3), (9, 4)], 1.8), 'ink')))
    monster_light(a, 'verm', gust, 1, draw, (-44, -26, 72, 52), lambda c: (c.rotate(-PI / 2), draw(c)),
        (-26, -30, 52, 76))


@effect(21120)
def heavy(a):
    rock = lambda c: hide(c, poly([(-24, 6), (-18, -14), (-2, -22), (16, -16), (25, 2), (14, 18), (-10, 20)]), 'umber',
        edge=2, rim=1.3, cuts=lambda c: stroke(c, poly([(-12, -8), (-2, 2), (-6, 12)], False), 'lamp', 1.6, .8))
    monster_light(a, 'clay', sweep, 1.35, rock, (-30, -28, 60, 54))


# ---------------------------------------------------------------- monsters of the north, and generals

def cotton(r=20):
    """A loose tuft of cotton."""
    def f(c):
        q = puff(0, 4, r)
        stroke(c, q, 'ink', 3); stroke(c, q, 'lamp', 1); fill(c, q, '#FFFDF6')
        fill(c, both(curl(-r * .3, 0, r * .2, w=.3), curl(r * .34, 2, r * .16, flip=-1, w=.3)), 'dusk')
    return f


def falling_quilt(c):
    """A falling quilt, seen from below."""
    north.patched(c, spline([(-62, -6, 1), (-30, -20), (0, -13), (32, -21), (64, -8, 1), (58, 14), (66, 30, 1),
        (34, 22), (0, 32), (-32, 23), (-64, 31, 1), (-58, 12)]), 'indigo', 'glow', 17, 2)


@effect(21500)
def snow_light(a):
    monster_light(a, '#8FB0E4', gust, 1, cotton(), (-36, -24, 72, 44), lambda c: (c.scale(.8, .8), falling_quilt(c)),
        (-58, -24, 116, 54))


@effect(21510)
def kitchen(a):
    bowl = lambda c: (hide(c, spline([(-19, -8, 1), (19, -8, 1), (13, 12, 1), (-13, 12, 1)]), 'indigo', edge=1.8,
        rim=1.3, glow=.5, cuts=lambda c: stroke(c, meander(-14, -4, 5, 5), 'glow', 1.2)),
        hide(c, moved(disc(0, 0, 1), 0, -8, 0, 18, 4.4), 'gold', edge=1.1, rim=.6, glow=.8),
        [stroke(c, spline([(x, -14), (x - 7, -22), (x - 2, -30)], False), 'glow', 2.4) for x in (-6, 5)])
    monster_light(a, 'gold', gust, 1, lambda c: north.bun(c, 1.15), (-24, -26, 48, 42), bowl, (-26, -36, 52, 54))


@effect(21520)
def heavy_snow(a):
    monster_light(a, '#8FB0E4', gust, 1.35, cotton(32), (-50, -34, 100, 62), falling_quilt, (-74, -32, 148, 72))


@effect(30400)
def lanterns(a):
    """Effects of the general 独眼彪: a broad blade and many lanterns."""
    b = Blows(a, 'verm', sweep)
    for n in (1, 2):
        b.trail('sweep', .3 if n == 1 else .45, 24, 74, 8, 1.1 + .1 * n); b.chips(.33, 120, 44, 5,
            50); b.done('effect%d' % n)
    b.trail('sweep', .3, 24, 72, 8, 1.15); b.chips(.32, 126, 40, 6, 56); b.dust(.3, 50, 84); b.done('effect4')
    b.ground(.2, 0, 1.1, .5); b.ground(.42, 220, 1.7, .5); b.chips(.3, 0, 170, 8, 90, 20); b.done('effect9')
    b.burst(0, 0, 70); b.chips(0, 0, 70, 6, 60, 10); b.done('effect10')
    lamp = lambda c: (c.translate(0, -24), c.scale(1.5, 1.5), north.paper_lamp(c))
    flame = lambda c: (c.translate(0, -26), c.scale(1.2, 1.2),
        hide(c, spline([(0, 24), (-24, 18), (-20, -2), (-10, -10), (-8, -34, 1), (6, -18), (12, -30, 1), (22, -4),
        (24, 16)]), 'verm', edge=2, rim=1.4, glow=1, cuts=lambda c: fill(c, spline([(0, 20), (-12, 12), (-4, -10, 1),
        (4, 0), (10, -8, 1), (12, 12)]), 'glow')))
    thrown(b, lamp, (-56, -58, 112, 120), flame, (-48, -80, 96, 90))


@effect(30500)
def relief(a):
    """Effects of the general 牛首将军: steel, dust, and the spark under his helmet."""
    b = Blows(a, 'gold', sweep)
    for n in (1, 2):
        b.trail('sweep', .4 if n == 1 else .6, 26, 80, 8, 1.2 + .1 * n); b.dust(.42, 60, 100); b.done('effect%d' % n)
    b.trail('sweep', .3, 26, 78, 8, 1.25); b.chips(.32, 136, 44, 6, 60); b.dust(.3, 56, 96); b.done('effect4')
    for i, y in enumerate((104, 72, 40, 88, 56)):
        b.trail('streak', .44 + .07 * i, -170 + 24 * i, y, 0, 1.1)
    b.dust(.4, -50, -86, -120, 40); b.ground(.86, 70, 2.1, .25); b.burst(.87, 170, 30, 1.4); b.chips(.87, 130, 16, 10,
        160, 70); b.done('effect9')
    b.burst(0, 0, 70, 1.1); b.chips(0, 0, 70, 6, 66, 10); b.done('effect10')


@effect(30600)
def lullaby(a):
    """Effects of the general 老温: a humming string and falling quilts."""
    b = Blows(a, '#8FB0E4', gust)
    wave = b.picture('wave', cry_out('#8FB0E4'))
    def hum(t, x, y, s, turn=0):
        b.tracks[b.bone('wave', [wave])] = [k(0, 'hold', a=0), k(t, 'out', x=x, y=y, s=s * .4, turn=turn),
            k(t + .26, 'in', x=x + 70 * math.cos(math.radians(turn)), y=y - 70 * math.sin(math.radians(turn)), s=s,
            turn=turn), k(t + .4, 'hold', x=x + 100 * math.cos(math.radians(turn)),
            y=y - 100 * math.sin(math.radians(turn)), s=s * 1.1, turn=turn, a=0)]
    for n in (1, 4):
        for i in range(2):
            hum(.3 + .07 * i, 60, 74, .9)
        b.chips(.32, 120, 70, 5, 50); b.done('effect%d' % n)
    b.trail('sweep', .45, 26, 70, 8, 1.2); b.dust(.46, 60, 100); b.done('effect2')
    for i, t in enumerate((.22, .38, .54)):
        hum(t, 26, 150, .9, -90); hum(t + .04, 60, 130, .8, -40); hum(t + .04, -10, 130, .8, -140)
    b.ground(.3, 0, 1.1, .5); b.ground(.6, 220, 1.8, .5); b.done('effect9')
    b.burst(0, 0, 70, .9); b.chips(0, 0, 70, 5, 56, 10); b.done('effect10')
    thrown(b, cotton(), (-36, -24, 72, 44), falling_quilt, (-74, -32, 148, 72))


if __name__ == '__main__':
    for id in map(int, sys.argv[1:] or EFFECTS):
        EFFECTS[id]()
