#!/usr/bin/python3
"""Writes the pictures of events: their icons, the pictures of their pages, ui/festival, the slot machine and the river
lamps. Frames are drawn by functions f(c, w, h) around their middle, icons by f(c) in a box of 64 units.

festivals.py [icons pages sheet slot lamps ...]"""
import sys
from fx import *
import backdrops as B
import features as F
import goods as G
import icons as I
import mainui as T
import pictures as P
import scenery as S
import screenpieces as N
import skills as K
from icons import H
from pieces import icon, write
from puppet import hero, pose
from sheet import save_picture


# ---------------------------------------------------------------- lamps for the river and the bridge

def light(c, y=-4, r=28):
    halo(c, 0, y, r, '#FFB648', 1)


def flame(c, x=0, y=0, k=1.0):
    fill(c, moved(spline([(-5, 0), (0, -18, 1), (5, 0), (0, 5)]), x, y, 0, k), 'verm')
    fill(c, moved(spline([(-2.6, 1), (0, -9, 1), (2.6, 1), (0, 4)]), x, y, 0, k), 'glow')


def lotus(c):
    light(c)
    for a in (-74, 74, -44, 44, 0):
        H(c, moved(spline([(0, 4, 1), (-12, -13), (0, -35, 1), (12, -13)]), 0, 14, a), '#F6E9D4', edge=1.5, glow=.7,
            cuts=lambda c, a=a: fill(c, moved(spline([(0, -18), (-4, -26), (0, -35, 1), (4, -26)]), 0, 14, a), 'verm', .5))
    H(c, rect(-4, -16, 8, 16), 'glow', edge=1.2); flame(c, 0, -18, .9)
    H(c, spline([(-28, 11, 1), (28, 11, 1), (17, 22), (-17, 22)]), 'jade', edge=1.7, glow=.5)


def carp(c):
    light(c)
    H(c, spline([(12, -2), (28, -20, 1), (24, -2), (30, 12, 1), (12, 6)]), 'gold', edge=1.5, glow=.6,
        cuts=lambda c: [stroke(c, poly([(14, 2), (26, y)], False), 'ink', 1) for y in (-10, -2, 7)])
    H(c, spline([(-30, 2), (-16, -14), (4, -13), (16, 2), (4, 14), (-16, 14)]), 'verm', edge=1.7, glow=.7, cuts=lambda c: (
        [fill(c, moved(spline([(-5, -5), (4, 0), (-5, 5), (-2, 0)]), x, y), 'lamp') for x, y in ((-8, -5), (-8, 5), (0, 0), (6, -5), (6, 5), (10, 0))],
        fill(c, disc(-20, -2, 3.4), 'glow'), fill(c, disc(-20, -2, 1.7), 'ink')))
    H(c, spline([(-6, -12), (4, -26, 1), (10, -10)]), 'gold', edge=1.4, glow=.6)
    H(c, rect(-3, -19, 6, 8), 'glow', edge=1.1); flame(c, 0, -19, .7)
    H(c, spline([(-26, 16, 1), (24, 16, 1), (14, 24), (-16, 24)]), 'jade', edge=1.6, glow=.5)


def awning_boat(c):
    light(c)
    H(c, spline([(-31, 4, 1), (-20, 9), (18, 9), (31, 0, 1), (20, 22), (-20, 22)]), 'umber', edge=1.8, glow=.5,
        cuts=lambda c: stroke(c, spline([(-24, 13), (0, 16), (24, 12)], False), 'lamp', 1.2))
    H(c, spline([(-18, 8, 1), (-16, -8), (0, -14), (14, -8), (16, 8, 1)]), 'plum', edge=1.7, glow=.6,
        cuts=lambda c: [stroke(c, spline([(x, 8), (x * .9, -4), (x * .6, -12)], False), 'lamp', 1) for x in (-11, -4, 4, 11)])
    stroke(c, poly([(22, 4), (22, -16)], False), 'ink', 2)
    H(c, disc(22, -12, 6.5), 'verm', edge=1.3, glow=.9); flame(c, 22, -22, .7)


def magpie(c, dye='indigo', lit=False):
    """A magpie that flies to the right."""
    if lit:
        light(c)
    H(c, spline([(-12, 4), (-32, 14, 1), (-29, 5, 1), (-33, -1, 1), (-10, -4)]), 'ink' if dye == 'indigo' else dye, edge=1.5, glow=.7,
        cuts=lambda c: stroke(c, poly([(-12, 2), (-27, 7)], False), 'lamp', 1))
    H(c, spline([(-14, -2), (2, -9), (17, -8), (27, -3, 1), (17, 2), (2, 9), (-10, 6)]), 'ink', edge=1.6, glow=.5,
        cuts=lambda c: (fill(c, spline([(-6, 2), (8, 2), (2, 9), (-6, 7)]), 'glow'), fill(c, disc(17, -4, 1.7), 'lamp')))
    H(c, spline([(8, -4, 1), (0, -20), (-20, -29, 1), (-14, -10), (-8, -1)]), dye, edge=1.6, glow=.7, cuts=lambda c: (
        fill(c, spline([(-14, -22), (-4, -14), (2, -8), (-8, -10)]), 'glow', .9),
        stroke(c, poly([(-8, -6), (-14, -19)], False), 'lamp', 1)))


LAMPS = [('6801', lotus), ('6802', carp), ('6803', awning_boat), ('6804', lambda c: magpie(c, 'indigo', True))]


# ---------------------------------------------------------------- icons

def marked(draw, mark, dye='verm'):
    """An icon with a seal in the corner, for events of a single day or of merged servers."""
    def f(c):
        c.save(); c.translate(-3, -3); c.scale(.92, .92); draw(c); c.restore()
        H(c, disc(20, 20, 11), dye, edge=1.5, rim=1, glow=.4); text(c, mark, 20, 20, 14, 'glow', .5, outline='ink', ow=1)
    return f


def with_(draw, small, k=.56):
    """An icon with a second, small drawing at its lower right corner."""
    def f(c):
        c.save(); c.translate(-7, -6); c.scale(.84, .84); draw(c); c.restore()
        c.save(); c.translate(15, 14); c.scale(k, k); small(c); c.restore()
    return f


def of(draw, *words):
    return lambda c: draw(c, *words)


def heap(c):
    for x, y in ((-13, 12), (13, 12), (0, -8)):
        c.save(); c.translate(x, y); c.scale(.62, .62); I.ingot(c); c.restore()


def worded_packet(mark):
    def f(c):
        H(c, notch(-19, -27, 38, 54, 4), 'verm', edge=1.8, glow=.5, cuts=lambda c: stroke(c, spline([(-18, -12), (0, -2), (18, -12)], False), 'lamp', 1.6))
        H(c, disc(0, 5, 13), 'gold', edge=1.4, glow=.7); text(c, mark, 0, 5, 18, 'ink', .5)
    return f


def joss(c):
    """A burning joss stick, for events with a time limit."""
    for x, top, lit in ((-9, -4, 0), (0, -20, 1), (9, -12, 0)):
        stroke(c, poly([(x * .6, 10), (x, top)], False), 'ink', 4.4); stroke(c, poly([(x * .6, 10), (x, top)], False), 'verm', 2.4)
        halo(c, x, top, 9, '#FFB648', 1); fill(c, disc(x, top, 2.2), 'glow')
    stroke(c, spline([(0, -23), (5, -27), (-3, -30)], False), 'lamp', 1.4, .7)
    H(c, spline([(-21, 8, 1), (21, 8, 1), (15, 22), (-15, 22)]), 'gold', edge=1.8, glow=.6, cuts=lambda c: stroke(c, meander(-13, 12, 3, 7), 'ink', 1))
    for x in (-11, 11):
        H(c, rect(x - 2.4, 21, 4.8, 7), 'gold', edge=1.3)


def sky_lantern(c):
    """A sky lantern with a wish."""
    light(c, 0, 31)
    H(c, spline([(-14, 18, 1), (-22, -8), (-12, -26), (12, -26), (22, -8), (14, 18, 1)]), '#F0A24A', edge=1.8, glow=.9, cuts=lambda c: (
        stroke(c, spline([(-6, 18), (-9, -6), (-4, -25)], False), 'umber', 1), stroke(c, spline([(6, 18), (9, -6), (4, -25)], False), 'umber', 1)))
    text(c, '愿', 0, -5, 18, 'verm', .5)
    H(c, rect(-13, 17, 26, 4), 'umber', edge=1.2); flame(c, 0, 25, .5)


def stairs(c):
    for i in range(4):
        H(c, rect(-26 + i * 13, 22 - (i + 1) * 10, 13, (i + 1) * 10 + 2), ('umber', 'gold_d', 'gold', 'lamp')[i], edge=1.4, glow=.6)
    stroke(c, poly([(20, -18), (20, -31)], False), 'ink', 2.2); H(c, poly([(20, -31), (6, -26), (20, -21)]), 'verm', edge=1.2)


def renewed(c):
    """The icon for exchanging an old item for a new one: a jar between two arrows."""
    for a in (0, 180):
        H(c, moved(taper([(math.cos(math.radians(t)) * 25, math.sin(math.radians(t)) * 25) for t in range(-150, -20, 10)], [3, 7, 7, 7], smooth=False), 0, 0, a), 'jade', edge=1.4, glow=.6)
        H(c, moved(poly([(17, -22), (32, -12), (20, 3)]), 0, 0, a), 'jade', edge=1.4, glow=.6)
    c.save(); c.scale(.5, .5); K.jar(c); c.restore()


def lantern_bridge(c):
    H(c, spline([(-30, 20, 1), (-17, 0), (0, -6), (17, 0), (30, 20, 1), (20, 20, 1), (0, 7), (-20, 20, 1)]), 'umber', edge=1.7, glow=.5,
        cuts=lambda c: stroke(c, spline([(-22, 9), (0, -1), (22, 9)], False), 'lamp', 1.2))
    c.save(); c.translate(0, -16); c.scale(.5, .5); I.i_lantern(c); c.restore()


def clothes(dye):
    return of(G.gown, dye)


def oil_lamp(c):
    light(c, -8, 24); flame(c, 0, -8, 1.3)
    H(c, spline([(-26, -2, 1), (26, -2, 1), (17, 12), (-17, 12)]), 'gold', edge=1.8, glow=.6)
    H(c, poly([(-6, 12), (6, 12), (13, 23), (-13, 23)]), 'umber', edge=1.6)


# Icons by the template id of the event, minus 1000. Events of a single day and of merged servers have a seal.
ICONS = {
    1: clothes('verm'), 2: heap, 4: T.crossed(I.i_sword, G.sabre), 5: of(G.shoes), 7: oil_lamp, 8: stairs,
    9: with_(G.ticket, I.i_lantern), 10: with_(G.ticket, G.crown), 12: with_(I.ingot, G.crown), 14: with_(I.ingot, G.gift),
    15: of(I.banner, 'indigo', '盟'), 16: G.gift, 17: with_(I.coin, G.gift), 18: lotus, 20: joss, 22: I.scroll, 23: sky_lantern,
    24: worded_packet('一'), 25: worded_packet('十'), 26: I.chest, 27: of(G.card, 'verm', '月'), 28: G.halberd,
    29: of(G.token, 'gold', '贵'), 30: with_(I.horse, G.ticket), 31: I.horse, 32: T.wheel, 33: P.balance, 34: lantern_bridge,
    35: magpie, 36: of(G.card, 'indigo', '七'), 37: T.podium, 38: with_(I.pouch, I.coin, .5), 39: with_(T.well, I.ingot, .5),
    40: renewed, 41: of(G.cap, 'plum'), 42: F.hand(2), 43: marked(I.ingot, '今'), 44: marked(I.pouch, '今'),
    45: with_(T.gate, G.crown), 47: marked(T.wheel, '倍', 'gold'), 48: marked(G.ticket, '今'), 49: marked(of(G.cap, 'plum'), '今'),
    50: with_(G.ticket, I.coin), 51: of(G.token, 'jade', '积'), 52: marked(I.hammer, '今'), 53: of(G.jade_stone, 'jade', '玉'),
    101: marked(clothes('indigo'), '合'), 102: marked(heap, '合'), 104: marked(of(G.token, 'gold', '返'), '合'),
    106: marked(G.ticket, '合'), 107: marked(of(G.shoes), '合'), 109: marked(P.balance, '合'), 110: marked(G.gift, '合'),
}


def icons():
    for template, draw in ICONS.items():
        k = Canvas(80, 80, 3)
        icon(draw, .96)(moved_to_middle(k), 80, 80)
        save_picture(k, 'res/images/activity/%d.png' % (1000 + template))


def moved_to_middle(k):
    k.c.translate(k.w / 2, k.h / 2)
    return k.c


# ---------------------------------------------------------------- pictures for the pages of events

def river():
    """Hills, the moon on the water, and three places for river lamps."""
    w, h = 616, 408
    k = Canvas(w, h, 2); c = k.c
    S.screen(c, w, h, (.5, .2), .9, '#FFE6AE', '#C98048', '#3A1C1C')
    fill(c, disc(w * .5, 62, 46), '#FFFAEA', .95)
    S.mountains(c, [(70, 90, 90), (190, 130, 110), (w - 180, 120, 110), (w - 50, 90, 90)], w, 128, '#5A2A26', .7, 5, depth=40)
    wash(c, rect(0, 126, w, h), '#8A4E34', '#2A1414')
    for i in range(26):
        y, x = 134 + i * i * .5, (i * 173) % w
        fill(c, taper([(x - 50 - i * 3, y), (x, y + 1), (x + 50 + i * 3, y)], [.4, 2.4, .4]), 'lamp', .4)
    for i in (-1, 0, 1):
        x = w / 2 + i * 200
        halo(c, x, 222, 120, '#FFB648', .8)
        for j in range(5):
            fill(c, moved(disc(0, 0, 1), x, 272 + j * 10, 0, 50 - j * 7, 2.2), 'glow', .7 - j * .12)
    bordered(c, w, h)
    return k


def bordered(c, w, h):
    stroke(c, rect(0, 0, w, h), 'ink', 6); stroke(c, rect(5, 5, w - 10, h - 10), 'lamp', 1, .7)


def falling(k, turn):
    """A falling box."""
    def f(c):
        for d in (-14, 0, 14):
            fill(c, taper([(d, -36), (d, -66)], [2.4, .4]), 'glow', .8)
        c.rotate(turn); c.scale(k, k); G.gift(c)
    return f


def boxes():
    """The street of the children's fair, with a running child."""
    w, h = 616, 330
    k = P.vista(w, h, 'town', 1420, 430, [(5, -70, 1.1, False, 'run', .1), (G.gift, -215, .9, False), (G.gift, 60, 1.3, False), (G.gift, 230, .9, False)])
    c = k.c
    for x, y, s, t in ((90, 74, .9, -.2), (180, 46, .8, .25), (310, 100, 1.4, .1), (400, 56, .8, -.3), (474, 134, 1.0, .2), (560, 76, 1.3, -.1)):
        c.save(); c.translate(x, y); falling(s, t)(c); c.restore()
    bordered(c, w, h)
    return k


def pages():
    P.save_jpg(river(), 'res/images/activity/river.jpg')
    P.save_jpg(boxes(), 'res/images/activity/boxes.jpg')


# ---------------------------------------------------------------- the slot machine

DIGIT = 88


def strip():
    """The digits of the slot machine in a column, on white silk."""
    k = Canvas(DIGIT, DIGIT * 10, 3); c = k.c
    wash(c, rect(0, 0, DIGIT, DIGIT * 10), 'glow', 'glow')
    for i in range(10):
        fill(c, rect(10, i * DIGIT - 1, DIGIT - 20, 2), 'dusk', .6)
        digits(c, str(i), DIGIT / 2, i * DIGIT + DIGIT / 2, 62, 'verm', 'gold')
    return k


def machine(c, w, h):
    """The slot machine: a small theatre, on whose stage the digits are shown."""
    light(c, -20, 230)
    hide(c, notch(-214, -70, 428, 170, 14), 'verm', edge=3, rim=2, glow=.5, cuts=lambda c: (
        stroke(c, notch(-204, -60, 408, 150, 10), 'lamp', 1.4, .7),
        [stroke(c, moved(meander(-24, 0, 3, 12), x, 70), 'lamp', 1.4, .8) for x in ()]))
    for x in (-190, 190):
        hide(c, rect(x - 11, -70, 22, 174), 'gold', edge=2, rim=1.2, glow=.5)
        S.hung_lantern(c, x * 1.16, -50, 12, 18)
    S.roof(c, 0, -70, 420, 54, '#4E2A1E', 'lamp', .9, True, 40, .86)
    hide(c, rect(-230, 98, 460, 14), 'umber', edge=2.4, rim=1.4, glow=.5)
    for x, width in ((-82, 176), (100, 136)):
        q = notch(x - width / 2, 58, width, 34, 6)
        fill(c, q, 'ink', .9); stroke(c, q, 'gold', 1.6)
    fill(c, notch(-142, -58, 284, 112, 8), 'ink')


def rim(c, w, h):
    """The frame over the digits of the slot machine: bars between them, and shade at the top and bottom."""
    for y, a, b in ((-h / 2 + 8, .7, 0), (h / 2 - 36, 0, .7)):
        g = cairo.LinearGradient(0, y, 0, y + 28)
        g.add_color_stop_rgba(0, *fade('ink', a)); g.add_color_stop_rgba(1, *fade('ink', b))
        c.set_source(g); c.rectangle(8 - w / 2, y, w - 16, 28); c.fill()
    for x in (-44, 44):
        fill(c, rect(x - 2.5, 8 - h / 2, 5, h - 16), 'ink'); fill(c, rect(x - .8, 8 - h / 2, 1.6, h - 16), 'gold')
    stroke(c, notch(5 - w / 2, 5 - h / 2, w - 10, h - 10, 8), 'ink', 9); stroke(c, notch(5 - w / 2, 5 - h / 2, w - 10, h - 10, 8), 'gold', 4)


def slot():
    write('res/ui/jingcaihuodong', [
        ('jingcaihuodong_diban', 520, 260, machine), ('jingcaihuodong_kuang', 284, 112, rim),
        ('jingcaihuodong_dingban', 264, 96, lambda c, w, h: fill(c, rect(-w / 2, -h / 2, w, h), 'ink'))], 256)
    save_picture(strip(), 'res/ui/jingcaihuodong_shuzi.png')


# ---------------------------------------------------------------- frames of ui/festival

def tile(on=False, first=False):
    """A cell of the prize board."""
    def f(c, w, h):
        q = notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 10)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=9, alpha=.9)
        shadow(c, q, 4, .35, 2); stroke(c, q, 'lamp', 2.4)
        if first:
            wash(c, q, '#8E2A1C', '#4A140E')
        else:
            paper(c, q, 'glow', 'paper', 'clay')
        stroke(c, q, 'ink', 1.8); stroke(c, notch(10 - w / 2, 10 - h / 2, w - 20, h - 20, 8), 'lamp' if first else 'gold', 1.2, .8)
    return f


def month_card(c, w, h):
    N.rays(c, w, h)
    c.save(); c.rotate(-.08); c.scale(3.9, 3.9); G.card(c, 'verm', '月'); c.restore()


def calendar(c, w, h):
    """A calendar of thirty days with a pot of gold each."""
    x, y, s = 10 - w / 2, 10 - h / 2, 50
    q = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 8)
    fill(c, q, 'glow', .5); stroke(c, q, 'umber', 1.4, .6)
    for i in range(30):
        px, py = x + i % 6 * s + s / 2, y + i // 6 * s + s / 2
        fill(c, disc(px, py, 21.5), 'ink'); lit(c, disc(px, py, 19), 'lamp', .3, .5)
        c.save(); c.translate(px, py); c.scale(.53, .53); I.ingot(c); c.restore()


def stage(c, w, h):
    N.stage_window(c, w, h)
    c.save(); c.new_path(); notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 10)(c); c.clip(); c.translate(0, 190 - h / 2)
    N.sunburst(c, 420, 420); c.restore()


def big(draw, k=1.0):
    def f(c, w, h):
        c.scale(min(w, h) / 64 * k, min(w, h) / 64 * k); draw(c)
    return f


def burner(c, w, h):
    """A censer whose joss sticks show the remaining time of the sale."""
    halo(c, 0, -40, 74, '#FFB648', .9)
    c.translate(0, 14); c.scale(3.6, 3.6); joss(c)


def packet_of(mark):
    def f(c, w, h):
        halo(c, 0, 0, w / 2, '#FFB648', .9)
        c.scale(3.1, 3.1); worded_packet(mark)(c)
    return f


PIECES = [
    ('festival_joss', 200, 230, burner), ('festival_magpie', 72, 64, icon(lambda c: magpie(c, 'indigo'))),
    *[('festival_packet%s' % n, 200, 200, packet_of(s)) for n, s in (('', ''), ('1', '一'), ('10', '十'))],
    ('festival_stage', 304, 406, stage), ('festival_card', 300, 300, month_card), ('festival_calendar', 320, 270, calendar),
    ('festival_tile', 112, 112, tile()), ('festival_tile_first', 112, 112, tile(first=True)), ('festival_tile_great', 128, 128, tile(True)),
]


# ---------------------------------------------------------------- the festival of the magpies

BESIDE, ABOVE = 220, 70  # how far the picture reaches beyond the usual screen
WIDE, TALL = 960 + 2 * BESIDE, 640 + 2 * ABOVE


def river_of_stars(c):
    """The night sky with two lovers on the banks of the river of stars. The bridge between them is drawn separately."""
    c.save(); c.translate(-BESIDE, 0)
    S.screen(c, WIDE, TALL, (.5, .28), .7, '#5A78A8', '#2B3F70', '#141232'); c.restore()
    c.save(); c.translate(0, ABOVE)
    fill(c, disc(480, 150, 66), '#FFF6DC'); halo(c, 480, 150, 210, 'glow', .55, .3)
    rnd = random.Random(7)
    for i in range(190):
        x = rnd.uniform(-BESIDE, 960 + BESIDE)
        fill(c, disc(x, 250 + (x - 480) * .12 + rnd.gauss(0, 80), rnd.uniform(.7, 2.2)), 'glow', rnd.uniform(.4, 1))
    c.save(); c.translate(-BESIDE, 0)
    S.mountains(c, [(60, 240, 150), (210, 190, 130), (340, 120, 100), (1060, 130, 110), (1200, 200, 130), (1340, 250, 150)], WIDE, 470, '#2E3C66', .8, 4, depth=160)
    c.restore()
    wash(c, rect(-BESIDE, 452, WIDE, 330), '#2C4374', '#0E1028')
    for i in range(44):
        y, x = 460 + i * i * .15, -BESIDE + (i * 211) % WIDE
        fill(c, taper([(x - 40 - i * 2, y), (x, y + 1), (x + 40 + i * 2, y)], [.4, 2, .4]), '#BFD4F0', .4)
    for s, who, career in ((-1, hero('spear', 'm', weapon=False), 'spear'), (1, hero('fan', 'f', weapon=False), 'fan')):
        x = 480 + s * 390
        bank = [(-96, 470, 1), (-60, 452), (60, 446), (340, 436, 1), (340, 760, 1), (-20, 760, 1), (-60, 560)]
        f = spline([(x + s * dx, y, *cut) for dx, y, *cut in bank])
        stroke(c, f, 'lamp', 2.2); wash(c, f, '#2A2436', '#120E1C')
        halo(c, x, 380, 110, 'lamp', .8)
        who.draw(c, x, 452, pose('stand', career), 1.0, s > 0)
    S.clouds(c, [(150, 110, 60, 1), (800, 90, 66, -1)], '#8FA6CC', .55, '#C9D8F0')
    c.restore()


if __name__ == '__main__':
    parts = dict(icons=icons, pages=pages, slot=slot, sheet=lambda: write('res/ui/festival', PIECES, 256),
        river=lambda: B.painted(river_of_stars, 'res/images/background/magpies.jpg', 1.5, WIDE, BESIDE, 84, TALL),
        lamps=lambda: write('res/images/goodsIcon/goodIcons_4', [(n, 110, 110, icon(d, .9)) for n, d in LAMPS], 256))
    for name in sys.argv[1:] or parts:
        parts[name]()
