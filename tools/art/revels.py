#!/usr/bin/python3
"""Writes the sprite sheet ui/revels with images for the games of the fair (the wheel, the finger game, the halberd, the
wishing pool), and their backgrounds. Each image is drawn by a function f(c, w, h).

revels.py [sheet wheel pool tent gate water]"""
import sys
from fx import *
import backdrops as B
import features as F
import icons as I
import scenery as S
import scenes
import screenpieces as N
from pieces import write
from puppet import hero, pose
from sheet import save_picture

RIM = 262               # radius of the wheel; its lamps are 15 units inside
LAMPS = 16


# ---------------------------------------------------------------- the wheel

def wheel(c, w, h):
    """The wheel of fortune with eight fields, the first one at the top, and unlit lamps on its rim."""
    r = RIM
    stroke(c, disc(0, 0, r), 'lamp', 6); lit(c, disc(0, 0, r), 'verm_d', .5, .2); stroke(c, disc(0, 0, r), 'ink', 3)
    q = r - 32
    field = lambda i: -PI / 2 + (i - .5) * TAU / 8
    for i in range(8):
        c.new_path(); c.move_to(0, 0); c.arc(0, 0, q, field(i), field(i + 1)); c.close_path()
        g = cairo.RadialGradient(0, 0, q * .2, 0, 0, q)
        for at, dye in enumerate(('#FFF8E2', '#F0C070') if i % 2 else ('#E8603C', '#8A2014')):
            g.add_color_stop_rgba(at, *rgb(dye))
        c.set_source(g); c.fill()
    for i in range(8):
        p = poly([(0, 0), (math.cos(field(i)) * q, math.sin(field(i)) * q)], False)
        stroke(c, p, 'ink', 4); stroke(c, p, 'lamp', 1.4)
    stroke(c, disc(0, 0, q), 'ink', 4); stroke(c, disc(0, 0, q + 3), 'lamp', 1.6)
    for i in range(LAMPS):
        a = TAU * (i + .5) / LAMPS
        x, y = math.cos(a) * (r - 15), math.sin(a) * (r - 15)
        fill(c, disc(x, y, 7), 'ink'); fill(c, disc(x, y, 4.6), 'gold_d')


def lamp_on(c, w, h):
    halo(c, 0, 0, 21, 'lamp', 1); fill(c, disc(0, 0, 7), 'ink'); fill(c, disc(0, 0, 5), 'glow')


def pointer(c, w, h):
    """The pointer of the wheel. It points up and turns around the hub."""
    l = 118
    hide(c, poly([(-15, 0), (-8, 34 - l), (-24, 38 - l), (0, -l), (24, 38 - l), (8, 34 - l), (15, 0)]), 'gold', edge=2.4, rim=2, glow=.7)


def hub(c, w, h):
    fill(c, rosette(0, 0, 50, 12, .6, .4), 'ink'); stroke(c, disc(0, 0, 40), 'lamp', 3)
    hide(c, disc(0, 0, 38), 'verm', edge=2.4, rim=1.4, glow=.7); fill(c, rosette(0, 0, 26, 8, .5), 'lamp')


def tent(c):
    """The inside of a tent, with stripes that lead to the wheel."""
    B.lit_screen(c, (.346, .5), .8, '#C9683A', '#5A1E14', '#1E0A08')
    for i in range(18):
        a = TAU * i / 18
        c.new_path(); c.move_to(298, 326); c.arc(298, 326, 1100, a, a + TAU / 36); c.close_path(); use(c, '#FFD684', .09); c.fill()
    halo(c, 298, 326, RIM * 1.5, '#FFB648', .7, .3)


# ---------------------------------------------------------------- the finger game

def mooncake(c):
    edge = lambda a: 22 + 3 * abs(math.cos(6 * a))
    H = I.H
    H(c, poly([(edge(a) * math.cos(a), edge(a) * math.sin(a)) for a in (TAU * i / 96 for i in range(96))]), '#C9762A', glow=.6, edge=2.2)
    stroke(c, disc(0, 0, 17), '#6E3A14', 1.8); fill(c, rosette(0, 0, 15, 6, .62), '#8A4A18'); fill(c, disc(0, 0, 3), '#F0B050')


def hand_lamp(on=True):
    """The lit disc behind a player's hand in the finger game."""
    def f(c, w, h):
        r = 58
        halo(c, 0, 0, r * 1.45, 'lamp', .9 if on else .5)
        stroke(c, disc(0, 0, r), 'lamp', 3.4); fill(c, disc(0, 0, r), 'ink'); lit(c, disc(0, 0, r - 5), 'lamp', .3, .7)
    return f


def hand_button(fingers, pressed=False):
    def f(c, w, h):
        r = 60
        if pressed:
            halo(c, 0, 0, r * 1.3, 'lamp', 1)
        stroke(c, disc(0, 0, r), 'lamp', 3.4); fill(c, disc(0, 0, r), 'verm' if pressed else 'ink')
        lit(c, disc(0, 0, r - 6), 'glow' if pressed else 'lamp', .3, .7)
        c.scale(r / 31 * .76, r / 31 * .76); F.hand(fingers)(c)
    return f


def table(c, w, h):
    hide(c, notch(-108, -34, 216, 20, 5), 'umber', edge=2.4, rim=1.5, glow=.5)
    hide(c, rect(-98, -14, 196, 46), 'verm', edge=2.2, rim=1.3, glow=.4, cuts=lambda c: fill(c, cloud(0, 10, 22, 1, .2), 'lamp', .8))


def stranger(c, w, h):
    """The shadow of an opponent who hasn't arrived yet."""
    def draw(g):
        g.push_group(); hero('sword', 'f').draw(g, 0, h / 2 - 12, pose('stand', 'sword'), 1.5, True)
        shape = g.pop_group(); use(g, 'ink'); g.mask(shape)
    layer(c, draw, 2, .6)


def dusk(c, w, h):
    """Darkens the side of the missing opponent."""
    g = cairo.LinearGradient(-w / 2, 0, w / 2, 0)
    for at, a in ((0, 0), (.9, .72), (1, .72)):
        g.add_color_stop_rgba(at, *fade('#2A1206', a))
    c.set_source(g); c.rectangle(-w / 2, -h / 2, w, h); c.fill()


def moon(c, w, h):
    halo(c, 0, 0, 170, '#FFB648', .9, .2); fill(c, disc(0, 0, 132), '#FFFAEA', .96); stroke(c, disc(0, 0, 132), 'lamp', 3)


# ---------------------------------------------------------------- the halberd game

def great_halberd(c, w, h):
    """An upright halberd with two crescents: three targets to shoot at."""
    c.translate(0, -18); c.scale(1.04, 1.04)
    hide(c, rect(-9, -20, 18, 300), 'verm_d', edge=2.4, rim=1.5, glow=.5)
    for y in (40, 110, 226):
        hide(c, rect(-13, y, 26, 12), 'gold', edge=1.8, rim=1.1, glow=.6)
    for s in (1, -1):
        for y in (-44, 0):
            hide(c, rect(min(0, s * 104), y, 104, 11), 'umber', edge=2, rim=1.2, glow=.5)
        hide(c, moved(spline([(74, -118, 1), (132, -70), (142, -16), (126, 40), (70, 86, 1), (96, 30), (100, -18), (94, -66)]), 0, 0, 0, s, 1),
            'white', edge=2.8, rim=1.8, glow=.5)
    hide(c, spline([(0, -196, 1), (26, -120), (17, -50, 1), (-17, -50, 1), (-26, -120)]), 'white', edge=2.8, rim=1.8, glow=.5,
        cuts=lambda c: stroke(c, poly([(0, -180), (0, -56)], False), 'dusk', 2))
    hide(c, notch(-24, -52, 48, 70, 8), 'gold', edge=2.4, rim=1.6, glow=.6, cuts=lambda c: fill(c, rosette(0, -17, 16, 8, .5), 'ink'))
    for i in (-2, -1, 0, 1, 2):
        fill(c, taper([(i * 3, 20), (i * 7, 70 + abs(i) * -6)], [4, 6]), 'verm')


def target(c, w, h):
    halo(c, 0, 0, 62, '#FFB648', 1)
    for k, dye in ((1, 'ink'), (.92, 'glow'), (.66, 'verm'), (.40, 'glow'), (.18, 'verm')):
        stroke(c, disc(0, 0, 40 * k), 'ink', 1.6); fill(c, disc(0, 0, 40 * k), dye, .93)


def bow(c, w, h):
    c.scale(.62, .62); c.translate(-14, 0)
    f = spline([(-16, -38), (16, -20), (20, 0), (16, 20), (-16, 38)], False)
    stroke(c, f, 'lamp', 8); stroke(c, f, 'umber', 5)
    stroke(c, poly([(-16, -38), (-26, 0), (-16, 38)], False), 'glow', 1.8)
    stroke(c, poly([(-26, 0), (40, 0)], False), 'lamp', 4); fill(c, poly([(38, -8), (54, 0), (38, 8)]), 'glow')


def gate(c):
    """The pass in the evening. The right half is dark, for the score."""
    c.save(); c.translate(-B.LEFT, 0); c.save(); c.scale(.5, .5)
    c.set_source_surface(scenes.view('gate', 1240, B.W, front=False).s); c.paint(); c.restore(); c.restore()
    fill(c, rect(-B.LEFT, 0, B.W, 640), '#2A1206', .22); halo(c, 298, 240, 380, '#FFE2A0', .9, .3)
    g = cairo.LinearGradient(560, 0, 960 + B.LEFT, 0); g.add_color_stop_rgba(0, *fade('#2A1206', 0)); g.add_color_stop_rgba(1, *fade('#2A1206', .8))
    c.set_source(g); c.paint()
    wash(c, rect(-B.LEFT, 440, B.W, 200), fade('#1E0E0A', 0), fade('#1E0E0A', .96))


# ---------------------------------------------------------------- the wishing pool

def pool(c, w, h):
    rx, ry = 306, 160
    ring = moved(disc(0, 0, 1), 0, 0, 0, rx, ry)
    shadow(c, ring, 14, .7, 8); stroke(c, ring, 'lamp', 5); wash(c, ring, '#B88A5A', '#5A3420'); stroke(c, ring, 'ink', 2.6)
    for i in range(28):
        a = TAU * i / 28
        stroke(c, poly([(math.cos(a) * (rx - 24), math.sin(a) * (ry - 18)), (math.cos(a) * rx, math.sin(a) * ry)], False), 'ink', 1.8, .7)
    water = moved(disc(0, 0, 1), 0, 0, 0, rx - 26, ry - 20)
    stroke(c, water, 'lamp', 2.4); lit(c, water, 'jade_d', .5, .5); stroke(c, water, 'ink', 2.4)
    for k in (.86, .64, .42, .22):
        stroke(c, moved(disc(0, 0, 1), 0, 6, 0, (rx - 26) * k, (ry - 20) * k), LIGHT['jade'], 1.3, .55)


def ripple(c, w, h):
    f = moved(disc(0, 0, 1), 0, 0, 0, w / 2 - 6, h / 2 - 6)
    stroke(c, f, 'lamp', 5, .35); stroke(c, f, 'glow', 2)


def wish_lantern(c, w, h):
    halo(c, 0, -6, 84, '#FFB648', 1); c.scale(1.9, 1.9); I.i_lantern(c)


def sky_lamp(c, w, h):
    halo(c, 0, 0, 54, '#FFB648', 1)
    f = spline([(-22, 34, 1), (-34, 2), (-24, -32), (24, -32), (34, 2), (22, 34, 1)])
    stroke(c, f, 'lamp', 3); lit(c, f, 'verm', .2, 1)


def water(c):
    """A garden in the evening, with the pavement around the wishing pool."""
    B.lit_screen(c, (.36, .2), .8, '#FFE0A0', '#B8703A', '#1E0E12')
    fill(c, disc(298, 92, 58), '#FFF6DC', .9)
    c.save(); c.translate(-B.LEFT, 0)
    S.mountains(c, [(62, 200, 130), (222, 150, 120), (642, 150, 120), (802, 210, 140), (1022, 170, 140)], B.W, 250, '#5A2A26', .7, 4, depth=90)
    S.fog(c, [(300, 226, 420, 20), (900, 226, 420, 20)], 14, .8, '#FFE2AE'); c.restore()
    S.pagoda(c, 604, 222, 46, 5, '#6A342A', .9)
    wash(c, rect(-B.LEFT, 206, B.W, 40), '#5A3024', '#3E1E18')                     # the wall, with tiles on top
    for x in range(-B.LEFT - 10, 960 + B.LEFT, 26):
        fill(c, moved(disc(0, 0, 1), x, 207, 0, 13, 7), '#2E1712')
    stroke(c, poly([(-B.LEFT, 200), (960 + B.LEFT, 200)], False), 'lamp', 1.2, .6)
    for x in range(-60, 1070, 188):
        hide(c, disc(x, 227, 11), 'umber', edge=1.6, rim=1, glow=.4, cuts=lambda c, x=x: fill(c, rosette(x, 227, 8, 4, .5), 'lamp', .7))
    wash(c, rect(-B.LEFT, 246, B.W, 400), '#6A3A28', '#1E0E0E')
    for i, y in enumerate((262, 288, 324, 372, 434, 512, 604)):                     # paving stones in perspective
        stroke(c, poly([(-B.LEFT, y), (960 + B.LEFT, y)], False), 'ink', 1 + i * .2, .35)
        for k in range(-14, 15):
            x = 298 + (k + i % 2 * .5) * (60 + i * 24)
            stroke(c, poly([(x, y), (x + k * 4, (288, 324, 372, 434, 512, 604, 660)[i])], False), 'ink', 1 + i * .2, .3)
    halo(c, 298, 330, 420, '#FFB648', .32, .2)
    S.willow(c, 1010, -6, 14, 250, 250, 'ink', 5)
    B.dark_edge(c, .45, '#140A0A', (.4, .42))


PIECES = [
    ('revels_light', 46, 46, lamp_on), ('revels_pointer', 60, 250, pointer), ('revels_hub', 108, 108, hub),
    ('revels_cake', 52, 52, lambda c, w, h: mooncake(c)), ('revels_table', 230, 80, table),
    ('revels_hand', 170, 170, hand_lamp()),
    *[('revels_%s%s' % (name, end), 160, 160, hand_button(n, bool(end))) for name, n in (('paper', 5), ('scissors', 2), ('rock', 0)) for end in ('', '_on')],
    ('revels_stranger', 250, 300, stranger), ('revels_dusk', 200, 12, dusk, (2, 2, 2, 2)), ('revels_moon', 350, 350, moon), ('revels_rays', 400, 400, N.sunburst),
    ('revels_halberd', 320, 470, great_halberd), ('revels_target', 126, 126, target), ('revels_bow', 64, 56, bow),
    ('revels_ripple', 200, 106, ripple), ('revels_lantern', 170, 170, wish_lantern), ('revels_skylamp', 110, 110, sky_lamp),
]


def alone(draw, w, h, path):
    k = Canvas(w, h, 3)
    k.c.translate(w / 2, h / 2)
    draw(k.c, w, h)
    save_picture(k, path)


if __name__ == '__main__':
    parts = dict(sheet=lambda: write('res/ui/revels', PIECES, 256),
        wheel=lambda: alone(wheel, 540, 540, 'res/images/activity/wheel.png'),
        pool=lambda: alone(pool, 640, 350, 'res/images/activity/pool.png'),
        tent=lambda: B.painted(tent, 'res/images/background/tent_show.jpg', 1.5, quality=82),
        gate=lambda: B.painted(gate, 'res/ui/yuanmensheji.jpg', 1.5, quality=84),
        water=lambda: B.painted(water, 'res/images/background/wishes.jpg', 1.5, quality=82))
    for name in sys.argv[1:] or parts:
        parts[name]()
