#!/usr/bin/python3
"""Writes the sprite sheets ui/pvp and ui/mars: images for the screens of matched duels and of the tournament. Each
image is drawn by a function f(c, w, h)."""
from fx import *
import goods as G
import mainui as T
import scenery as S
from pieces import label, seal_mark, write
from screenpieces import band

CROSSED = T.crossed(i_sword, i_spear)


def thing(draw, s):
    """Scales a drawing made for a box of 64 units to `s` units."""
    return lambda c, w, h: (c.scale(s / 64, s / 64), draw(c))


# ---------------------------------------------------------------- images for both screens

def shadow_screen(c, w, h):
    """The screen of a shadow theatre. It can be stretched, so the light behind it is a separate piece."""
    f = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 14)
    stroke(c, f, 'lamp', 2.6); fill(c, f, 'ink')
    stroke(c, notch(7 - w / 2, 7 - h / 2, w - 14, h - 14, 13), 'lamp', 1, .7)
    g = notch(16 - w / 2, 16 - h / 2, w - 32, h - 32, 9)
    c.save(); c.new_path(); g(c); c.clip(); c.translate(-w / 2, -h / 2)
    S.screen(c, w, h, (.5, .5), .66, '#FFF6DA', '#F2BE74', '#8A3420')
    S.mountains(c, [(w * .05, 90, 80), (w * .2, 60, 70), (w * .8, 60, 70), (w * .95, 96, 90)], w, h - 20, '#8E4A3A', .5, 3, rough=2)
    S.fog(c, [(w / 2, h - 26, w * .5, 14)], 8, .9, '#FFE6B4')
    n = round(w / 66)
    for i in range(n):
        a, b = w * i / n, w * (i + 1) / n
        q = spline([(a, -4, 1), (b, -4, 1), (b, 28, 1), ((a + b) / 2, 42), (a, 28, 1)])
        hide(c, q, 'verm_d', edge=1.5, rim=1, glow=.4); fill(c, cloud((a + b) / 2, 27, 9, 1 if i % 2 else -1, .26), 'lamp')
    c.restore(); stroke(c, g, 'lamp', 1.2, .8)


# ---------------------------------------------------------------- matched duels

def notice_board(c, w, h):
    """A board by the road with a small roof and a sheet of paper."""
    for s in (1, -1):
        hide(c, rect(s * (w / 2 - 40) - 11, -h / 2 + 60, 22, h - 64), 'verm_d', edge=2.4, rim=1.4, glow=.4)
        hide(c, notch(s * (w / 2 - 40) - 24, h / 2 - 22, 48, 20, 4), 'umber', edge=2, rim=1.2, glow=.3)
    b = rect(46 - w / 2, 70 - h / 2, w - 92, h - 130)
    hide(c, b, 'umber', edge=3, rim=1.5, glow=.2, depth=.6)
    p = rect(66 - w / 2, 88 - h / 2, w - 132, h - 166)
    shadow(c, p, 8, .5, 4); paper(c, p, 'glow', 'paper', 'clay'); stroke(c, p, 'ink', 2)
    stroke(c, rect(76 - w / 2, 98 - h / 2, w - 152, h - 186), 'verm', 1.6)
    for sx in (1, -1):
        for yy in (96 - h / 2, h / 2 - 86):
            hide(c, disc(sx * (w / 2 - 74), yy, 5), 'gold', edge=1.4, rim=.8, glow=.7)
    S.roof(c, 0, 62 - h / 2, w - 90, 46, '#3F4A46', over=36)


def tray(c, w, h):
    """A lacquer tray for rewards."""
    w -= 24  # leaves room for the handles at both sides
    shadow(c, notch(10 - w / 2, 6 - h / 2, w - 20, h - 12, 12), 12, .6, 6)
    hide(c, notch(10 - w / 2, 4 - h / 2, w - 20, h - 10, 14), 'verm', edge=3, rim=1.6, glow=.4, depth=.5)
    hide(c, notch(26 - w / 2, 18 - h / 2, w - 52, h - 40, 9), 'ink', edge=2, rim=1.2)
    for s in (1, -1):
        hide(c, spline([(s * (w / 2 - 14), -22, 1), (s * (w / 2 + 8), -16), (s * (w / 2 + 8), 12), (s * (w / 2 - 14), 18, 1)]), 'gold', edge=2,
            rim=1.2, glow=.6)


def abacus(c, w, h, rows=6, beam=.66):
    """The frame of an abacus: space for texts and numbers left of its beam, empty rods right of it."""
    q = notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 10)
    shadow(c, q, 12, .6, 5)
    stroke(c, q, 'lamp', 2.6); fill(c, q, 'verm_d'); stroke(c, q, 'ink', 2.4)
    stroke(c, notch(10 - w / 2, 10 - h / 2, w - 20, h - 20, 9), 'lamp', 1, .7)
    g = rect(22 - w / 2, 22 - h / 2, w - 44, h - 44)
    wash(c, g, 'soot', 'ink'); stroke(c, g, 'lamp', 1.2, .8)
    bx, pitch = (beam - .5) * w, (h - 44) / rows
    for i in range(rows):
        y = 22 - h / 2 + pitch * (i + .5)
        if i:
            fill(c, rect(30 - w / 2, y - pitch / 2, bx + w / 2 - 40, 1), 'lamp', .25)
        stroke(c, poly([(bx, y), (w / 2 - 22, y)], False), 'ink', 6)
        stroke(c, poly([(bx, y), (w / 2 - 22, y)], False), '#A07C34', 3.4)
    hide(c, rect(bx - 7, 18 - h / 2, 14, h - 36), 'verm_d', edge=2, rim=1.2, glow=.5)
    for x in (22 - w / 2, w / 2 - 22):
        for y in (22 - h / 2, h / 2 - 22):
            hide(c, disc(x, y, 8), 'gold', edge=1.6, rim=1, glow=.7)


def bead(dye):
    return lambda c, w, h: hide(c, spline([(-w * .16, -h / 2, 1), (w * .16, -h / 2, 1), (w / 2, 0), (w * .16, h / 2, 1),
        (-w * .16, h / 2, 1), (-w / 2, 0)]), dye, edge=1.8, rim=1, glow=.7)


# ---------------------------------------------------------------- tournament

def standard(on):
    """A war flag on a halberd, with the picture of a fighter."""
    def f(c, w, h):
        x, y, ww, hh = 22 - w / 2, 34 - h / 2, w - 44, h - 38
        if on:
            layer(c, lambda g: fill(g, rect(x, y, ww, hh - 40), 'lamp'), blur=16, alpha=.8)
        q = poly([(x, y), (x + ww, y), (x + ww, y + hh - 34), (x + ww * .75, y + hh), (x + ww / 2, y + hh - 34), (x + ww * .25, y + hh),
            (x, y + hh - 34)])
        hide(c, q, 'verm' if on else 'soot', edge=3, rim=1.7, glow=.4, depth=.55)
        n = int((ww - 20) / 13.8)
        stroke(c, meander(-n * 6.9, y + 12, n, 12), 'lamp', 1.3, .8); stroke(c, meander(-n * 6.9, y + hh - 58, n, 12), 'lamp', 1.3, .8)
        hide(c, notch(4 - w / 2, y - 10, w - 8, 17, 5), 'umber', edge=2.2, rim=1.3, glow=.4)
        for s in (1, -1):
            hide(c, disc(s * (w / 2 - 8), y - 2, 11), 'gold', edge=1.8, rim=1.1, glow=.7)
        g = rect(-104, 50 - h / 2, 208, 212)
        stroke(c, g, 'lamp', 2.4); paper(c, g, '#FFFAEA', 'lamp' if on else 'dusk', 'verm_d'); stroke(c, g, 'ink', 2)
    return f


def floor_tab(state):
    """The tab of a tournament round, drawn as a floor of a pagoda; the last round is the top floor. `state`: on
    (selected), open, shut."""
    def f(c, w, h):
        c.translate(0, -h * .11)        # moves the window to the middle, where the title is
        hide(c, rect(-w * .40, -h * .34, w * .80, h * .84), 'verm_d' if state != 'shut' else 'soot', edge=2, rim=1.2,
            glow=.4 if state == 'on' else .15)
        q = notch(-w * .36, -h * .20, w * .72, h * .62, 5)
        if state == 'on':
            layer(c, lambda g: fill(g, q, 'lamp'), blur=10, alpha=1)
            stroke(c, q, 'lamp', 3); paper(c, q, '#FFFAEA', 'lamp', 'gold'); stroke(c, q, 'ink', 2)
        else:
            wash(c, q, '#7A4A22' if state == 'open' else 'ink', 'soot'); stroke(c, q, 'lamp' if state == 'open' else 'umber', 1.3, .8)
        S.roof(c, 0, -h * .28, w * .84, h * .24, '#2E2420' if state == 'shut' else '#3F4A46', over=w * .07, ra=.9 if state != 'shut' else .3)
    return f


def spire(c, w, h):
    hide(c, spline([(0, -h / 2, 1), (4, -h * .1), (9, h / 2, 1), (-9, h / 2, 1), (-4, -h * .1)]), 'gold', edge=2, rim=1.2, glow=.6)
    for i, r in enumerate((9, 7, 5)):
        hide(c, moved(disc(0, 0, 1), 0, h * (.24 - .22 * i), 0, r, r * .5), 'gold', edge=1.5, rim=.9, glow=.8)


def stele(c, w, h):
    """A stone with engraved names."""
    q = spline([(20 - w / 2, h / 2 - 34, 1), (20 - w / 2, 74 - h / 2, 1), (-w * .36, 18 - h / 2), (0, 5 - h / 2), (w * .36, 18 - h / 2),
        (w / 2 - 20, 74 - h / 2, 1), (w / 2 - 20, h / 2 - 34, 1)])
    stroke(c, q, 'lamp', 2.8); wash(c, q, '#5A4A3C', '#241A15'); stroke(c, q, 'ink', 2.6)
    stroke(c, moved(q, 0, 1, 0, (w - 66) / (w - 40), (h - 62) / (h - 38)), 'lamp', 1.1, .6)
    for s in (1, -1):
        fill(c, moved(both(cloud(0, 0, 44, 1, .2), curl(-54, 12, 13, w=.26), curl(60, 8, 11, w=.3, flip=-1)), s * w * .25, 52 - h / 2, 0, s, 1),
            'lamp', .6)
    hide(c, notch(4 - w / 2, h / 2 - 38, w - 8, 34, 8), 'umber', edge=2.6, rim=1.5, glow=.3,
        cuts=lambda c: stroke(c, meander(-int((w - 40) / 16.1) * 8, h / 2 - 29, int((w - 40) / 16.1), 14), 'lamp', 1.4, .7))


FLOORS = 7
PVP = [
    ('pvp_screen', 860, 338, shadow_screen, (60, 52, 60, 40)), ('pvp_swords', 118, 118, thing(CROSSED, 118)),
    ('pvp_lamp', 58, 58, thing(i_lantern, 58)),
    ('pvp_gift', 52, 52, thing(G.gift, 52)), ('pvp_tray', 400, 150, tray), ('pvp_notice', 820, 566, notice_board),
    ('pvp_seal', 38, 38, seal_mark('', 'verm')), ('pvp_abacus', 580, 444, abacus), ('pvp_band', 456, 92, band('')),
    ('longzhanbahuang_2bei', 60, 36, label('2倍', 20)), ('longzhanbahuang_3bei', 60, 36, label('3倍', 20)),
    ('pvp_bead', 20, 50, bead('gold')), ('pvp_bead_red', 20, 50, bead('verm')),
]
MARS = [
    *[('zhanshensai_' + n, 34 * len(s) + 220, 58, lambda c, w, h, s=s: title(c, s, 0, 0)) for n, s in (('haixuansai', '选拔赛'), ('taotaisai', '淘汰赛'),
        ('huangzhehaixuansai', '跨服选拔赛'), ('huangzhetaotaisai', '跨服淘汰赛'))],
    ('mars_standard', 276, 404, standard(True), None, 18), ('mars_standard_off', 276, 404, standard(False)),
    *[('mars_floor%d_%s' % (i + 1, n), 236 - i * 14, 66, floor_tab(n), None, 10) for i in range(FLOORS) for n in ('on', 'open', 'shut')],
    ('mars_spire', 24, 50, spire), ('mars_stele', 800, 606, stele), ('mars_ticket', 46, 46, thing(G.ticket, 46)),
    *[('mars_%s%s' % (n, state), 76, 80, T.feature(word, draw, state != '_Normal'))
        for n, word, draw in (('rules', '规则', T.book), ('schedule', '赛程', T.scroll), ('fame', '名人堂', G.crown)) for state in ('_Normal', '_Selected')],
]

if __name__ == '__main__':
    write('res/ui/pvp', PVP, 256)
    write('res/ui/mars', MARS, 256)
