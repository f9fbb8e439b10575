#!/usr/bin/python3
"""Writes ui/journeys with the frames of the expedition and the guarded lamp, and their backgrounds. Each frame is drawn
around its middle by a function f(c, w, h)."""
import random
from backdrops import HIGH, LEFT, painted
from fx import *
import mainui as T
import pieces as Q
import props as P
import scenery as S
import scenes
import screenpieces as N
from pieces import write
from sheet import save_picture

WIDE = 960 + 2 * LEFT
SAND = S.HOURS['sand']


# ---------------------------------------------------------------- the commander's tent

def tent(c):
    """The inside of a tent with a lamp in the middle."""
    c.translate(-LEFT, 0)
    S.screen(c, WIDE, HIGH, (.40, .44), .72, '#D89A5A', '#7A3E22', '#241008')
    for i in range(20):
        a = TAU * i / 20
        c.new_path(); c.move_to(450, -160); c.arc(450, -160, 1500, a, a + TAU / 40); c.close_path()
        use(c, '#FFD684', .10); c.fill()
    g = cairo.LinearGradient(900, 0, 990, 0)
    g.add_color_stop_rgba(0, *fade('#1E0C06', 0)); g.add_color_stop_rgba(1, *fade('#1E0C06', .45))
    c.set_source(g); c.paint()


def table(c, w, h):
    """The commander's table: a heavy wooden tray with golden corners. The map of sand in it is a separate picture."""
    x, y, m = -w / 2 + 32, -h / 2 + 32, 24
    w, h = w - 64, h - 64
    c.save(); c.new_path(); rect(-w, -h, 2 * w, 2 * h)(c); rect(x, y, w, h)(c)
    c.set_fill_rule(cairo.FILL_RULE_EVEN_ODD); c.clip(); c.set_fill_rule(cairo.FILL_RULE_WINDING)
    hide(c, notch(x - m, y - m, w + 2 * m, h + 2 * m, 12), 'umber', edge=3.4, rim=2.2, glow=.5, depth=.55)
    for yy in (y - m + 5, y + h + 7):
        stroke(c, meander(x + 40, yy, int((w - 80) / 13.8), 12), 'lamp', 1.3, .6)
    for sx in (0, 1):
        for sy in (0, 1):
            px, py = x - m + sx * (w + 2 * m), y - m + sy * (h + 2 * m)
            a, b = 1 - 2 * sx, 1 - 2 * sy
            hide(c, poly([(px + a * i, py + b * j) for i, j in ((4, 14), (14, 4), (74, 4), (56, 22), (22, 22), (22, 56),
                (4, 74))]), 'gold', edge=2, rim=1.2, glow=.6)
            fill(c, dots([(px + a * 44, py + b * 13), (px + a * 13, py + b * 44)], 2.4), 'ink')
    c.restore()
    for grow, colour, wide, a in ((0, 'ink', 4, 1), (3, 'lamp', 1.4, .8)):
        stroke(c, rect(x - grow, y - grow, w + 2 * grow, h + 2 * grow), colour, wide, a)


def sand(c, w=772, h=512):
    """The map of the expedition, built of sand: dunes, an oasis and ruins."""
    S.screen(c, w, h, (.5, .46), .72, '#FFF2CC', '#F2C880', '#B8743C')
    rnd = random.Random(8)
    for i in range(46):
        x, y, l = rnd.uniform(-40, w), rnd.uniform(20, h), rnd.uniform(80, 190)
        fill(c, taper([(x, y), (x + l * .3, y - 7), (x + l * .7, y + 5), (x + l, y)], [.3, 2.4, 2.4, .3]), '#A8683A', .30)
    for x, y, high, wide, dye, seed in ((80, 86, 70, 80, '#B8743C', 2), (330, 74, 62, 90, '#A8683A', 4), (640, 96, 82, 86,
            '#A8603A', 5), (742, 340, 74, 60, '#B0703C', 6), (20, 330, 80, 64, '#B0703C', 7), (380, 470, 56, 84, '#B0703C', 9)):
        dune(c, x, y, high, wide, dye, seed)
    for pts, dye in (([30, 24, 34, 22, 30], '#5E9A92'), ([18, 13, 22, 12, 18], '#9ED0BE')):
        fill(c, taper([(300, 540), (360, 440), (470, 452), (560, 420), (800, 470)], pts), dye)
    for x, y, draw, k in ((180, 120, P.caravan(4), .7), (470, 120, P.stupa(150), .52), (610, 480, P.ribs, .42),
            (210, 470, P.buried_head, .52), (700, 452, P.old_pine, .34), (520, 486, P.old_pine, .3),
            (60, 480, P.gate_tower(230), .4)):
        c.save(); c.translate(x, y); c.scale(k, k); draw(c, SAND._replace(near='#8E5630')); c.restore()
    for x, wide, across in ((0, 50, True), (w, -50, True), (0, 44, False)):
        g = cairo.LinearGradient(x, 0, x + wide, 0) if across else cairo.LinearGradient(0, 0, 0, wide)
        g.add_color_stop_rgba(0, *fade('#3A1808', .58)); g.add_color_stop_rgba(1, *fade('#3A1808', 0))
        c.set_source(g); c.paint()


def dune(c, x, y, high, wide, dye, seed):
    """A heap of sand, whose foot fades into the ground."""
    pts = S.ridge([(x, high, wide), (x - wide * .62, high * .58, wide * .62), (x + wide * .66, high * .46, wide * .6)],
        x + wide * 2, y, seed, 1.6)
    pts = [p for p in pts if abs(p[0] - x) < wide * 1.24]
    g = cairo.LinearGradient(0, y - high, 0, y + 8)
    for t, a in ((0, .95), (.5, .7), (1, 0)):
        g.add_color_stop_rgba(t, *fade(dye, a))
    c.new_path(); poly(pts + [(pts[-1][0], y + 12), (pts[0][0], y + 12)])(c); c.set_source(g); c.fill()
    for i in range(1, 4):
        k = 1 - i * .22
        stroke(c, poly([(x + (a - x) * k, y + (b - y) * k) for a, b in pts], False), 'paper', 1.1, .5)


# ---------------------------------------------------------------- a level of the expedition

def before(place, at, dark, glow=None):
    """A map of the game in the evening light, as a background."""
    def f(c):
        c.translate(-LEFT, 0)
        c.save(); c.scale(.5, .5); c.set_source_surface(scenes.view(place, at, WIDE, front=False).s); c.paint(); c.restore()
        fill(c, rect(0, 0, WIDE, HIGH), *dark)
        if glow:
            halo(c, *glow)
        g = cairo.LinearGradient(0, 440, 0, HIGH)
        for share, a in ((0, 0), (.5, .62), (1, .86)):
            g.add_color_stop_rgba(share, *fade('#1E0C06', a))
        c.set_source(g); c.rectangle(0, 440, WIDE, HIGH); c.fill()
    return f


def wall(c, w, h):
    """A wall across the whole road, with defenders behind its battlements."""
    c.translate(-w / 2, -h / 2)
    f = poly([(0, h + 9), (40, 30), (w + 20, 30), (w + 20, h + 9)])
    stroke(c, f, 'lamp', 4); wash(c, f, '#A8683C', '#1E0C06', 30, h * .72)
    stroke(c, f, 'ink', 2.6)
    rnd = random.Random(2)
    for j in range(13):
        y = 56 + j * 30
        stroke(c, poly([(26, y), (w, y)], False), 'ink', 1.6, .28)
        for i in range(16):
            x = 30 + i * 66 + j % 2 * 33 + rnd.uniform(-4, 4)
            stroke(c, poly([(x, y), (x, y + 30)], False), 'ink', 1.4, .22)
    for i in range(17):
        hide(c, rect(34 + i * 58, 4, 36, 30), '#A8683C', edge=2.2, rim=1.5, glow=.3)


def flag(word):
    def f(c, w, h):
        c.translate(-32, h / 2 - 2); P.banner(word, 'verm', 250, 62)(c, SAND)
    return f


def fallen(c, w, h):
    """The stamp over a defeated defender."""
    c.rotate(math.radians(-14))
    q = notch(-35, -16, 70, 32, 5)
    fill(c, q, 'ink', .55); stroke(c, q, LIGHT['verm'], 2.6); stroke(c, notch(-30, -11, 60, 22, 3), LIGHT['verm'], 1, .7)
    text(c, '阵亡', 0, 0, 20, LIGHT['verm'], .5, outline='ink', ow=1.2)


def chest(c, w, h):
    """A chest with twenty compartments for possible rewards."""
    c.translate(0, -h / 2)
    lid = poly([(-w / 2 + 50, 6), (w / 2 - 50, 6), (w / 2 - 12, 74), (12 - w / 2, 74)])
    hide(c, lid, 'verm_d', edge=3.4, rim=2.2, glow=.6,
        cuts=lambda c: [fill(c, cloud(d, 42, 24, 1, .2), 'lamp', .7) for d in (-150, 150)])
    hide(c, notch(12 - w / 2, 70, w - 24, h - 78, 12), 'umber', edge=3.6, rim=2.2, glow=.5)
    wash(c, rect(28 - w / 2, 84, w - 56, h - 106), '#4A2A1A', '#20100A')
    for y in (112, h - 110):
        for q in (-1, 1):
            hide(c, notch(q * (w / 2 - 16) - 15, y, 30, 46, 5), 'gold', edge=2, rim=1.2, glow=.6)


# ---------------------------------------------------------------- generals of the expedition

def spot(c, w, h):
    """The spotlight for a general who can still be added to the team."""
    stroke(c, moved(disc(0, 0, 1), 0, 0, 0, w / 2 - 3, h / 2 - 3), 'dusk', 2, .8)


def plus(c, w, h):
    c.scale(w / 34, h / 34); fill(c, Q.PLUS, 'lamp', .9)


def versus(c, w, h):
    c.scale(w / 64, h / 64); T.crossed(i_sword, i_spear)(c)


def order(dye):
    """A button with an arrow of command."""
    def f(c, w, h):
        stroke(c, poly([(-34, 30), (-34, -34)], False), 'lamp', 6)
        stroke(c, poly([(-34, 30), (-34, -34)], False), 'umber', 3.6)
        fill(c, poly([(-41, -28), (-34, -44), (-27, -28)]), 'lamp')
        hide(c, spline([(-32, -24, 1), (43, -20, 1), (31, -1, 1), (43, 19, 1), (-32, 17, 1)]), dye, edge=2, rim=1.3, glow=.5)
    return f


def skill(c, w, h):
    """The frame around a general's portrait while his special skill is ready to be used."""
    halo(c, 0, 0, w / 2, '#FFC860', 1, .1)
    hide(c, both(disc(0, 0, 59), rosette(0, 0, 67, 12, .5, .5)), 'verm', edge=2.4, rim=1.8, glow=.5)


def campfire(c, w, h):
    c.translate(0, 40)
    c.save(); c.scale(1.7, 1.7); P.flames(34, 2)(c, S.HOURS['ember']); c.restore()
    for a in (-12, 12):
        hide(c, moved(notch(-60, -9, 120, 18, 6), 0, 4, a), 'umber', edge=2, rim=1.3)


# ---------------------------------------------------------------- the lamp in the snow

def house(on):
    """A stone lantern as large as a door. The game draws the shadow of the next monsters in its light."""
    tone = ('#8E8298', '#4A3E58') if on else ('#4E465A', '#2A2434')
    rim = 1 if on else .4

    def stone(c, f, wide=3, at=None):
        stroke(c, f, 'lamp', wide, rim); wash(c, f, *tone); stroke(c, f, 'ink', 2.5)

    def f(c, w, h):
        a, b = w / 2 - 3, h / 2 - 2
        for y, ww, hh in ((b - 15, a * 1.30, 24), (b - 44, a * .72, 40), (b - 74, a * 1.62, 26)):
            stone(c, notch(-ww / 2, y - hh / 2, ww, hh, 5))
        cap(c, [(-a * .78, b - 88), (-a * .3, b - 91), (a * .3, b - 89), (a * .78, b - 88)])
        top, low = 102 - b, b - 90
        stone(c, rect(-a * .68, top, a * 1.36, low - top), 3.4)
        hole = spline([(-a * .54, low - 14, 1), (-a * .54, top + 46), (-a * .30, top + 18), (0, top + 10),
            (a * .30, top + 18), (a * .54, top + 46), (a * .54, low - 14, 1)])
        stroke(c, hole, 'ink', 6); stroke(c, hole, 'lamp', 2.4, 1 if on else .3)
        c.save(); c.new_path(); hole(c); c.clip()
        if on:
            paper(c, rect(-a, top, w, low - top), '#FFFDF0', '#FFD890', '#D8662A')
            halo(c, 0, (top + low) / 2, a * .7, 'glow', 1, .3)
        else:
            wash(c, rect(-a, top, w, low - top), '#2A2230', '#16101C')
        c.restore()
        stone(c, spline([(2 - a, top - 8, 1), (-a * .80, top + 10), (-a * .3, top + 16), (a * .3, top + 16),
            (a * .80, top + 10), (a - 2, top - 8, 1), (a * .70, top - 22), (a * .34, 44 - b), (a * .20, 34 - b, 1),
            (-a * .20, 34 - b, 1), (-a * .34, 44 - b), (-a * .70, top - 22)]), 3.4)
        snow = spline([(8 - a, top - 9, 1), (-a * .70, top - 26), (-a * .34, 38 - b), (-a * .18, 26 - b, 1),
            (a * .18, 26 - b, 1), (a * .34, 38 - b), (a * .70, top - 26), (a - 8, top - 9, 1), (a * .62, top - 6),
            (a * .40, top - 18), (a * .16, top - 6), (-a * .10, top - 20), (-a * .36, top - 8), (-a * .62, top - 16)])
        fill(c, snow, '#FFFBF0' if on else '#8A84A0'); stroke(c, snow, '#C0B0C8', 1.2, .7)
        hide(c, spline([(-11, 30 - b, 1), (-15, 14 - b), (0, 2 - b, 1), (15, 14 - b), (11, 30 - b, 1)]), tone[0], edge=2,
            rim=1.3)
    return f


def cap(c, pts, w=8):
    fill(c, taper(pts, [1, w, w * .7, w, 1]), '#FFFBF0')


def great_lamp(c, w, h):
    """The lamp that the hero guards. Its flame is a separate piece."""
    c.translate(0, h / 2 - 4)
    for y, ww, hh in ((-12, 176, 26), (-38, 118, 28)):
        hide(c, notch(-ww / 2, y - hh / 2, ww, hh, 6), 'umber', edge=2.6, rim=1.6, glow=.5)
    hide(c, rect(-15, -230, 30, 180), 'verm_d', edge=2.6, rim=1.6, glow=.6)
    for y in (-210, -70):
        hide(c, rect(-20, y, 40, 12), 'gold', edge=2, rim=1.2)
    hide(c, spline([(-76, -264, 1), (76, -264, 1), (48, -226), (-48, -226)]), 'gold', edge=2.8, rim=1.8, glow=.6)


def flame(c, w, h):
    c.translate(0, 42); c.scale(1.5, 1.5); P.flames(40, 4)(c, S.HOURS['ember'])


def snowfall(c, seed, n, top=0):
    rnd = random.Random(seed)
    for i in range(n):
        fill(c, disc(rnd.uniform(0, WIDE), rnd.uniform(top, HIGH), rnd.uniform(1, 3.2)), '#FFFBF0', rnd.uniform(.3, .9))


def night(c):
    """The yard of a temple in the snow at night."""
    before('temple', 560, ('#171230', .60), (374 + LEFT - 88, 250, 380, '#FFB648', .6, .2))(c)
    snowfall(c, 9, 110)


ROWS = [
    ('journey_flag1', 108, 276, flag('灯')), ('journey_flag2', 108, 276, flag('影')),
    ('journey_fallen', 84, 54, fallen), ('journey_spot_off', 172, 38, spot),
    ('journey_plus', 52, 52, plus), ('journey_versus', 48, 48, versus), ('journey_skill', 170, 170, skill), ('journey_fire', 304, 304, campfire),
    *[('journey_order%d' % n, 92, 92, order(dye)) for n, dye in enumerate(('verm', 'jade', 'gold', 'indigo', 'plum'), 1)],
    ('journey_band', 500, 98, N.band('')),
    ('guard_house', 232, 396, house(True)), ('guard_house_off', 232, 396, house(False)),
    ('guard_lamp', 184, 274, great_lamp), ('guard_flame', 316, 316, flame),
]
BACKDROPS = dict(tent=tent, rampart=before('desert', 1560, ('#3A1808', .34), (700, 220, 420, '#FFF0C0', .8, .3)),
    muster=before('gate', 300, ('#2A1006', .46), (330, 300, 470, '#FFC870', .6, .2)), watch=night)

if __name__ == '__main__':
    write('res/ui/journeys', ROWS, 256)
    for name, draw in BACKDROPS.items():
        painted(draw, 'res/images/background/%s.jpg' % name, 1.5, WIDE, LEFT, 84)
    painted(sand, 'res/ui/yuanzhengditu.jpg', 1.5, 772, 0, 86, 512)
    for name, w, h, draw in (('sandtable', 836, 576, table), ('wall', 912, 420, wall), ('spoils', 470, 580, chest)):
        k = Canvas(w, h, 3); k.c.translate(w / 2, h / 2); draw(k.c, w, h)
        save_picture(k, 'res/images/background/%s.png' % name)
