"""Paints the layers of the scrolling scenes into res/map/: scenes.py [SCENE ...].

NAME_sky.png    1400 x 640   stands still or drifts; covers every screen
NAME_far.png    1600 x 320   its foot lies 130 above the lower edge; repeats
NAME_near.png   1920 x 420   houses or trees and the ground, from the lower edge up; repeats
NAME_front.png  1280 x 80    dark cut-outs before the fighters, tiles of 128 x 80; repeats
The ground that can be walked on reaches from 20 to 150 above the lower edge.
"""
import sys
from fx import *
from scenery import *
from sheet import save_picture

BASE = 640


def layer_of(w, top, h, draw, repeats=True):
    """The band of `h` from `top` down; what crosses the side edges goes on at the other side."""
    k = Canvas(w, h, 2)
    for dx in ((-w, 0, w) if repeats else (0,)):
        k.c.save(); k.c.translate(dx, -top); draw(k.c); k.c.restore()
    return k


def band(c, y, h, colour, a=.9, w=1920):
    """Fog without ends."""
    g = cairo.LinearGradient(0, y - h, 0, y + h)
    for t, q in ((0, 0), (.5, 1), (1, 0)):
        g.add_color_stop_rgba(t, *fade(colour, a * q))
    c.rectangle(0, y - h, w, 2 * h); c.set_source(g); c.fill()


def sky(mood):
    """Screen, lamp disc and the farthest peaks in the colours of a mood."""
    middle, edge, rim, peak, cloud_line = mood

    def f(c):
        w = 1400
        screen(c, w, BASE, (.56, .40), .62, middle, edge, rim)
        halo(c, 800, 214, 190, 'glow', 1, .5); fill(c, disc(800, 214, 64), '#FFF9E6', .95)
        mountains(c, [(40, 230, 140), (190, 290, 120), (330, 180, 90), (520, 230, 110), (960, 170, 110),
            (1120, 300, 130), (1290, 220, 120)], w, 430, peak, .5, 3)
        fog(c, [(300, 350, 460, 30), (1000, 350, 460, 30)], 16, .8, middle)
        clouds(c, [(180, 170, 46, 1), (470, 210, 52, -1), (1010, 190, 54, 1), (1250, 150, 44, -1)], middle, .85,
            cloud_line)
        band(c, 452, 60, middle, .95, w)
    return f


def range_of(peak, towers=(), mist='glow'):
    """Middle distance: a range, a few towers or gates, mist at their feet. Drawn once for each repetition."""
    def f(c):
        mountains(c, [(170, 170, 130), (420, 130, 110), (700, 210, 130), (960, 120, 110), (1240, 190, 140),
            (1450, 120, 100)], 1600, 470, peak, .62, 5, rough=4, depth=60)
        for x, draw in towers:
            c.save(); c.translate(x, 0); draw(c); c.restore()
        band(c, 482, 44, mist, .95, 1600)
    return f


def paving(c, dye='umber'):
    for j, y in enumerate((506, 530, 562, 604)):
        stroke(c, poly([(-2, y), (1922, y)], False), dye, 1 + j * .2, .22)
        n = (30, 24, 20, 16)[j]
        for i in range(n):
            x = (i + j % 2 * .5) * 1920 / n
            stroke(c, poly([(x, y), (x, (530, 562, 604, 660)[j])], False), dye, .9 + j * .2, .18)


def ground(c, near, far, top=478):
    g = cairo.LinearGradient(0, top, 0, BASE)
    for t, col in ((0, rgb(far)), (.5, mix(far, near, .35)), (1, rgb(near))):
        g.add_color_stop_rgba(t, *col)
    c.set_source(g); c.rectangle(0, top, 1920, BASE - top); c.fill()


def street(c):
    G = 480
    ground(c, '#8A5730', '#F3D49A')
    houses = ((150, 250, 112, 62, '清风茶楼', 2, '#8A3A24', '#3F4A46', '#B98450'),
        (470, 190, 92, 50, '铁匠铺', 1, '#6B4127', '#4A2E20', '#A87648'),
        (800, 250, 114, 64, '悦来客栈', 2, '#8A3A24', '#46424C', '#B98450'),
              (1130, 200, 96, 52, '回春堂', 1, '#5A4A30', '#3F4A46', '#B08A58'),
                  (1440, 210, 96, 54, '锦绣庄', 1, '#8A3A24', '#4A2E20', '#B98450'),
                  (1740, 200, 100, 56, '聚宝斋', 2, '#6B4127', '#46424C', '#B08050'))
    for x, w, h, rh, name, floors, wood, tile, wall in houses:
        house(c, x, G, w, h, rh, wall=wall, wood=wood, tile=tile, name=name, floors=floors, windows=3)
        for i in range(2):
            fill(c, rect(x - w / 2 - 12 - i * 6, G - 3 + i * 5, w + 24 + i * 12, 5),
                mix('#C99B62', 'umber', .25 * i))
            fill(c, rect(x - w / 2 - 12 - i * 6, G - 3 + i * 5, w + 24 + i * 12, 1), 'lamp', .7)
    for x, s, fl, seed in ((640, 108, 1, 4), (1290, 96, -1, 7)):
        blossom(c, x, G + 8, s, fl, seed); hide(c, notch(x - 22, G + 2, 44, 12, 4), 'clay', edge=1.3, rim=.8)
    wine_flag(c, 318, G - 4, '酒', 'verm'); wine_flag(c, 1590, G - 4, '布', 'indigo')
    for x0, y0, x1, y1 in ((972, 392, 1022, 392), (578, 398, 668, 390)):
        ps = curve([(x0, y0), ((x0 + x1) / 2, y0 + 20), (x1, y1)])
        stroke(c, poly(ps, False), 'soot', 1.4); hung_lantern(c, ps[len(ps) // 2][0], ps[len(ps) // 2][1] + 4, 7, 4)
    paving(c)


def wilds(near, far, tree, rim='#F0B869', ruins=True, seed=4):
    """Road through open country: pines, stones, scratches in the ground."""
    def f(c):
        rnd = random.Random(seed)
        ground(c, near, far, 470)
        g = cairo.LinearGradient(0, 440, 0, 478)
        g.add_color_stop_rgba(0, *fade(far, 0)); g.add_color_stop_rgba(1, *rgb(far))
        c.set_source(g); c.rectangle(0, 440, 1920, 38); c.fill()
        for i, y in enumerate((490, 520, 556, 600)):
            for j in range(16):
                x, l = rnd.uniform(0, 1780), rnd.uniform(40, 130) * (1 + i * .3)
                fill(c, taper([(x, y), (x + l / 2, y + rnd.uniform(-2, 3)), (x + l, y + 1)], [.3, 1.6 + i * .4, .3]),
                    'umber', .30)
        for x, s, fl in ((150, 150, 1), (560, 118, -1), (1010, 170, 1), (1330, 120, -1), (1700, 156, -1)):
            pine(c, x, 474, s, tree, fl, rim, .5)
        for x, s in ((330, 30), (760, 22), (1190, 34), (1520, 24), (1840, 28)):
            q = moved(spline([(-1.2, .2, 1), (-.9, -.5), (-.2, -.9), (.5, -.6), (1, -.1), (1.2, .2, 1)]), x, 482, 0, s)
            stroke(c, q, 'lamp', 2, .6); fill(c, q, tree)
            fill(c, moved(curl(0, -.3, .26, w=.2), x, 482, 0, s), rim, .5)
        if ruins:
            for x in (842, 906):
                fill(c, rect(x - 5, 372, 10, 108), tree)
            roof(c, 874, 378, 96, 26, tree, ra=.5, tiles=False, over=16); sign(c, 874, 392, '黑风关', 13)
    return f


def grass(colour, seed=9):
    """Dark blades before the lamp."""
    def f(c):
        rnd = random.Random(seed)
        for i in range(210):
            x, l = rnd.uniform(0, 1280), rnd.uniform(12, 46) * (1 if i % 7 else 1.5)
            d = rnd.uniform(-12, 12)
            fill(c, taper([(x, 646), (x + d * .3, 646 - l * .6), (x + d, 646 - l)], [4.4, 3, .3]), colour)
    return f


def posts(c):
    """Edge of the street: low posts with a chain, a few pots."""
    for i in range(10):
        x = 64 + i * 128
        hide(c, notch(x - 6, 596, 12, 50, 3), 'ink', rim=.9)
        hide(c, disc(x, 594, 7), 'ink', rim=.9, cuts=lambda c, x=x: fill(c, disc(x, 594, 2), 'lamp'))
        stroke(c, spline([(x + 6, 606), (x + 64, 626), (x + 122, 606)], False), 'lamp', 3.4, .6)
        stroke(c, spline([(x + 6, 606), (x + 64, 626), (x + 122, 606)], False), 'ink', 2.4)


def tower(colour):
    return lambda c: pagoda(c, 0, 484, 92, 6, colour, .9)


def roofs(c):
    for x in range(-150, 160, 44):
        roof(c, x, 470 + (x % 3) * 4, 46, 18, '#9A6E48', ra=0, tiles=False, over=8)


def beacon(colour):
    def f(c):
        fill(c, poly([(-16, 480), (-11, 400), (11, 400), (16, 480)]), colour); fill(c, rect(-15, 392, 30, 8), colour)
        fill(c, spline([(-5, 392, 1), (-7, 382), (0, 368, 1), (7, 382), (5, 392, 1)]), 'lamp')
        halo(c, 0, 382, 40, 'lamp', .7)
    return f


DAY = ('glow', '#F0D092', '#BE7A3C', '#4F6B74', 'dusk')
DUSK = ('#FFE9BE', '#F0B869', '#8E2F1B', '#8E4A3A', '#B5603A')
NIGHT = ('#E8DCC0', '#A98F9A', '#33223E', '#4A3C5E', '#7A6480')
FOREST = ('#F6EFCB', '#BFC08A', '#3E4A34', '#4E6A54', '#8A9060')
SCENES = {
    'town': (sky(DAY), range_of('#5B5A4A', ((300, roofs), (640, tower('#7C563C')), (1000, roofs), (1380, roofs))),
        street, posts),
    'pass': (sky(DUSK), range_of('#5A2C26', ((330, beacon('#5A2C26')), (1120, beacon('#5A2C26'))), '#FFE2AE'),
        wilds('#4E2418', '#F5CD8E', '#3B1B16'), grass('#2A100C')),
    'ridge': (sky(FOREST), range_of('#46583F', ((820, beacon('#46583F')),), '#EFE8C0'),
        wilds('#4A4426', '#E6D898', '#22261A', '#C8CC80', False, 7), grass('#1A1C10', 5)),
    'graves': (sky(NIGHT), range_of('#2E2440', ((520, tower('#43345A')),), '#D8CCC0'),
        wilds('#2E2030', '#C8B4A4', '#1C1424', '#B8A0C0', False, 12), grass('#140C1A', 3)),
}

if __name__ == '__main__':
    for name in sys.argv[1:] or SCENES:
        back, far, near, front = SCENES[name]
        save_picture(layer_of(1400, 0, 640, back, False), 'res/map/%s_sky.png' % name)
        save_picture(layer_of(1600, 190, 320, far), 'res/map/%s_far.png' % name)
        save_picture(layer_of(1920, 220, 420, near), 'res/map/%s_near.png' % name)
        save_picture(layer_of(1280, 560, 80, front), 'res/map/%s_front.png' % name)
