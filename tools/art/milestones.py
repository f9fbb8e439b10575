#!/usr/bin/python3
"""Writes the sprite sheet ui/milestones and its backgrounds, for the growth targets (goals that bring rewards) and the
guide to resources. Each image is drawn by a function f(c, w, h)."""
from backdrops import HIGH, LEFT, layers, painted
from fx import *
import features as F
import goods as G
import mainui as T
import portraits
import scenery as S
from pieces import icon, write
from sheet import save_picture

WIDE = 960 + 2 * LEFT
WORDS = {name: draw for name, _, draw in T.MODULES}


# ---------------------------------------------------------------- targets

def road(c):
    """The pass in the evening, as the background of the growth targets."""
    c.save(); layers(c, 'pass', dict(sky=-100, far=-200, mid=-300, near=-380)); c.restore()
    fill(c, rect(-LEFT, 0, WIDE, HIGH), '#2A1206', .40); halo(c, 650, 250, 470, '#FFD890', .8, .25)
    c.save(); c.translate(-LEFT, 0); S.vignette(c, WIDE, HIGH, .5, '#2A1206', (.6, .45)); c.restore()


def milestone(c, w, h):
    """A milestone with a small roof."""
    foot, (w, h) = h / 2 - 6, (420, 430)
    for i, (ww, hh) in enumerate(((w + 80, 22), (w + 42, 20))):
        hide(c, notch(-ww / 2, foot - 20 * i - hh, ww, hh, 5), 'umber', edge=2.8, rim=1.8, glow=.5)
    q = rect(-w / 2, foot - h, w, h - 40)
    layer(c, lambda g: fill(g, q, '#FFC860'), blur=26, alpha=.95)
    for s in (1, -1):
        hide(c, rect(s * (w / 2 + 10) - 11, foot - h, 22, h - 38), 'verm_d', edge=2.8, rim=1.8, glow=.6)
    stroke(c, q, 'lamp', 5); paper(c, q, '#FFF3D6', '#E8CFA0', '#8E6A48'); stroke(c, q, 'ink', 3)
    stroke(c, notch(-w / 2 + 12, foot - h + 24, w - 24, h - 78, 12), 'umber', 1.8, .8)
    for s in (1, -1):
        for t in (0, 1):
            fill(c, moved(cloud(0, 0, 17, s, .2), s * (w / 2 - 38), foot - h + 46 + t * (h - 122)), 'umber', .7)
    S.roof(c, 0, foot - h + 12, w + 10, 62, '#4E3A30', 'lamp', .95, True, 38, .7)


def signpost(on):
    """A page tab in the shape of a signpost. The selected one is lit."""
    def f(c, w, h):
        x, y, d = 8 - w / 2, h / 2 - 8, 24
        q = poly([(x, -y), (-x - d, -y), (-x, 0), (-x - d, y), (x, y), (x - 4, y - 10), (x - 4, 10 - y)])
        if on:
            layer(c, lambda g: fill(g, q, '#FFC860'), blur=7, alpha=.9)
        stroke(c, q, 'lamp', 6 if on else 2.4)
        wash(c, q, *(('#B8402C', '#5A1A12') if on else ('#5A463A', '#2A1E18'))); stroke(c, q, 'ink', 2.4)
    return f


# ---------------------------------------------------------------- the guide to resources

# The boards of the guide hang from the painted beam. The picture fills a window of 2560x1080, so that the game enlarges
# both by the same factor.
BESIDE = 280
TEAHOUSE = 960 + 2 * BESIDE


def teahouse(c):
    """The wall of 小荷's tea-house, as the background of the guide."""
    layers(c, 'town', dict(sky=-60, far=-60, mid=-60), BESIDE)
    c.translate(LEFT, 0)
    fill(c, rect(-BESIDE, 0, TEAHOUSE, HIGH), '#3A1A0C', .62)
    x, w = 116, 750
    wash(c, rect(x, 84, w, 430), '#9A5E34', '#4A2414')
    for i in range(1, 13):
        stroke(c, poly([(x + i * 58, 84), (x + i * 58, 514)], False), 'ink', 2.4, .35)
    halo(c, x + w / 2, 290, 430, '#FFC870', .55, .2)
    stroke(c, rect(x, 84, w, 430), 'lamp', 4); stroke(c, rect(x, 84, w, 430), 'ink', 2)
    hide(c, rect(x - 12, 78, w + 24, 20), 'verm_d', edge=2.6, rim=1.6, glow=.5)
    who, stance = portraits.PEOPLE[44000001]
    ground_shadow(c, 952, 556, 19); who.draw(c, 952, 556, {**stance, 'armN': -70, 'foreN': -30}, 1.9, True)
    hide(c, rect(-BESIDE - 10, 514, TEAHOUSE + 20, 30), 'umber', edge=3, rim=2, glow=.6)
    wash(c, rect(-BESIDE, 544, TEAHOUSE, 100), '#6A2418', '#240C08')
    stroke(c, meander(-BESIDE - 13, 552, 112, 12), 'lamp', 1.3, .5)
    teapot(c, 886, 514)
    c.translate(-BESIDE, 0); S.vignette(c, TEAHOUSE, HIGH, .74, '#2A1206', (.5, .42))


def teapot(c, x, y):
    """A teapot with a cup."""
    c.save(); c.translate(x, y)
    hide(c, spline([(-30, 0, 1), (-36, -26), (-16, -44), (16, -44), (36, -26), (30, 0, 1)]), 'jade', edge=2.4, rim=1.5, glow=.6)
    hide(c, taper([(-34, -22), (-50, -34), (-56, -46)], [12, 8, 6]), 'jade', edge=1.8, rim=1.2)
    hide(c, disc(0, -48, 6), 'gold', edge=1.6, rim=1)
    c.translate(-66, 0); c.scale(.8, .8)
    hide(c, spline([(-16, 0, 1), (-24, -26, 1), (24, -26, 1), (16, 0, 1)]), 'white', edge=2.4, rim=1.5, glow=.6)
    for i in range(3):
        stroke(c, spline([(i * 14 - 14, -36), (i * 14 - 20, -56), (i * 14 - 6, -76), (i * 14 - 16, -98)], False), 'glow', 2.6, .45)
    c.restore()


def board(c, w, h):
    """A board that hangs from two cords."""
    top = 34 - h / 2
    for d in (-58, 58):
        for dye, thick in (('lamp', 4.4), ('verm', 2.6)):
            stroke(c, poly([(d, -h / 2), (d, top + 6)], False), dye, thick)
    q = notch(8 - w / 2, top, w - 16, h - 46, 12)
    hide(c, q, 'clay', edge=3, rim=2, glow=.9, depth=.35,
        cuts=lambda c: stroke(c, notch(17 - w / 2, top + 9, w - 34, h - 64, 9), 'ink', 1.4, .6))


def medal(draw):
    def f(c, w, h):
        T.ITEMS['_'] = draw
        T.medal(c, 0, 0, '_', '', 42, dye='clay')
    return f


MEDALS = dict({name: WORDS[name] for name in ('qianghua', 'zuoqi', 'shenbing', 'xiangqian', 'jineng', 'renwu',
    'guoguanzhanjiang', 'qunyingpodi', 'bingying', 'shilianzhita', 'xutianweilie', 'xiaoxiong', 'choujiang',
    'jingjichang', 'jingyanfuben', 'zuoqipeiyang', 'zuoqijinjie', 'yushi', 'pozheng')},
    tongqian=T.coin, fuben=lambda c: T.banner(c, 'verm', '关'), yifudangguan=lambda c: T.banner(c, 'indigo', '守'), jixing=G.stirrup)

if __name__ == '__main__':
    write('res/ui/milestones', [('milestones_row', 236, 72, signpost(False)), ('milestones_row_on', 236, 72, signpost(True)),
        ('milestones_board', 216, 206, board), ('milestones_box', 46, 46, icon(F.box('gold'))), *[('milestones_' + name, 100, 100, medal(draw)) for name, draw in MEDALS.items()]], 256)
    stone = Canvas(580, 500, 3)
    stone.c.translate(290, 250); milestone(stone.c, 580, 500)
    save_picture(stone, 'res/images/background/milestone.png')
    painted(road, 'res/images/background/road.jpg', w=WIDE)
    painted(teahouse, 'res/images/background/teahouse.jpg', w=TEAHOUSE, left=BESIDE)
