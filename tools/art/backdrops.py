#!/usr/bin/python3
"""Paints the wide backgrounds of screens into res/images/background. Many of them show the lamp of a shadow theatre: a
bright disc behind the figures.

The middle 960 by 640 units are always visible; how much of the rest is visible depends on the shape of the window.

A painting is a function of the cairo context, in design units. x runs from -LEFT to 960 + LEFT."""
import sys
from PIL import Image
import numpy as np
from fx import *
from scenery import *
from sheet import ROOT, pixels, quantised
import monsters as M
import scenes

LEFT = 110
W, HIGH = 960 + 2 * LEFT, 640


def wide(draw_screen):
    """Calls a function that draws from x = 0, such as a screen or vignette, so that it starts at the left edge of the
    picture."""
    def f(c, *args, **kw):
        c.save(); c.translate(-LEFT, 0); draw_screen(c, W, HIGH, *args, **kw); c.restore()
    return f


lit_screen, dark_edge = wide(screen), wide(vignette)


def painted(draw, path, scale=1.8, w=W, left=LEFT, quality=88, h=HIGH):
    k = Canvas(w, h, 2)
    k.c.translate(left, 0)
    draw(k.c)
    s = k.small((round(w * scale), round(h * scale)))
    im = Image.frombuffer('RGBA', (s.get_width(), s.get_height()), bytes(s.get_data()), 'raw', 'BGRA', s.get_stride(),
        1)
    out = ROOT / path
    out.parent.mkdir(parents=True, exist_ok=True)
    if out.suffix == '.jpg':
        im.convert('RGB').save(out, quality=quality, optimize=True, subsampling=0)
    else:
        px = np.ascontiguousarray(pixels(s))
        cairo.ImageSurface.create_for_data(px, cairo.FORMAT_ARGB32, *im.size).write_to_png(str(out)); quantised(out)
    print('%s: %dx%d, %d kB' % (path, *im.size, out.stat().st_size // 1024))


# ---------------------------------------------------------------- parts of the title screen

def ridge_stage(c, cuts=True):
    """The dark ridge in the foreground."""
    pts = [(-LEFT - 10, 556), (-40, 548), (90, 530), (210, 540), (330, 520), (420, 528), (480, 540), (560, 528),
        (680, 518), (800, 536), (890, 528), (1000, 548), (970 + LEFT, 540)]
    f = poly(curve(pts) + [(970 + LEFT, 660), (-LEFT - 10, 660)])
    stroke(c, f, 'lamp', 2.4); wash(c, f, '#2C1510', 'ink')
    if cuts:
        for x, y, s, fl in ((90, 586, 26, 1), (250, 592, 20, -1), (714, 590, 20, 1), (868, 586, 26, -1),
            (-50, 600, 20, 1), (1010, 600, 20, -1)):
            fill(c, cloud(x, y, s, fl, .2), 'lamp', .55)


def valance(c):
    """Upper edge of the stage: cut-out clouds and tassels."""
    n, x0, x1 = 10, -132.5, 1092.5
    step = (x1 - x0) / n

    def f(c):
        c.move_to(x0, -10); c.line_to(x1, -10); c.line_to(x1, 40)
        for i in range(n):
            a, b = x1 - i * step, x1 - (i + 1) * step
            c.curve_to(a - 20, 70, b + 20, 70, b, 40)
        c.close_path()
    stroke(c, f, 'lamp', 3); fill(c, f, 'ink')
    for i in range(n):
        fill(c, cloud(x1 - (i + .5) * step, 36, 24, 1 if i % 2 else -1, .22), 'lamp')
        tassel(c, x1 - i * step, 42, 22, 'verm')
    stroke(c, meander(x0, 5, 90, 12), 'lamp', 1.4, .85)


def far_peaks(c, lamp_y=262, r=206):
    halo(c, 480, lamp_y, 420, 'glow', .9, .4)
    fill(c, disc(480, lamp_y, r), '#FFFAEA', .96)
    c.save(); c.translate(-LEFT, 0)
    mountains(c, [(40, 300, 150), (150, 250, 140), (300, 330, 120), (420, 150, 80), (760, 140, 90), (900, 320, 130),
        (1040, 260, 120), (1160, 310, 130)], W, 470, '#8E4A3A', .60, 4, depth=200)
    c.restore()
    fog(c, [(250, 400, 380, 30), (720, 396, 380, 30), (-60, 404, 200, 26), (1020, 404, 200, 26)], 18, .7, '#FFE2AE')
    c.save(); c.translate(-LEFT, 0)
    mountains(c, [(20, 190, 150), (120, 230, 130), (230, 170, 110), (970, 180, 120), (1090, 240, 130),
        (1180, 190, 120)], W, 500, '#4E211C', .8, 8, rough=4, depth=180)
    c.restore()
    clouds(c, [(214, 236, 58, 1), (760, 214, 64, -1), (118, 330, 44, -1), (866, 338, 48, 1), (-40, 230, 46, 1),
        (1004, 236, 46, -1)], '#FFE6B6', .9, '#B5603A')
    fog(c, [(480, 500, 560, 30)], 14, .9, '#FFDDA2')


def title(c):
    """The background of the title screen: hero and demon in front of the lamp. The game's name is a separate frame over
    the lamp."""
    lit_screen(c, (.5, .44), .60, '#FFF6DA', '#F2B766', '#7A2415')
    far_peaks(c)
    ridge_stage(c)
    pine(c, 40, 540, 196, 'ink', 1, '#F0A050', .6)
    pine(c, 930, 540, 214, 'ink', -1, '#F0A050', .6)
    hero('spear', 'f').draw(c, 300, 526, {**pose('slash3', 'spear'), 'weapon': 78, 'armN': -70, 'torso': 20}, 1.28)
    M.boss().draw(c, 716, 526, {**M.MONSTER_POSES['boss'], 'torso': 16, 'weapon': -34}, 1.42, True)
    valance(c)
    dark_edge(c, .55, '#1E0A08', (.5, .45))


def loading(c):
    """The background of the loading screen: a ridge below the lamp with a walking figure. The dark area below is for
    the loading bar."""
    lit_screen(c, (.5, .40), .60, '#FFF3D2', '#E9B46A', '#4A2320')
    halo(c, 480, 226, 330, 'glow', .9, .4); fill(c, disc(480, 226, 128), '#FFFAEA', .96)
    c.save(); c.translate(-LEFT, 0)
    mountains(c, [(60, 260, 140), (210, 330, 120), (360, 200, 100), (800, 180, 100), (930, 330, 130),
        (1100, 280, 130)], W, 470, '#6E5060', .55, 9, depth=200)
    c.restore()
    fog(c, [(200, 410, 420, 28), (760, 404, 420, 28)], 18, .75, '#FFE2AE')
    pagoda(c, 716, 494, 74, 6, '#5A3030', .9)
    c.save(); c.translate(-LEFT, 0)
    mountains(c, [(20, 170, 150), (150, 200, 130), (1030, 190, 130), (1160, 220, 120)], W, 500, '#3A1C20', .8, 3,
        rough=4, depth=180)
    c.restore()
    clouds(c, [(250, 190, 50, 1), (690, 160, 58, -1), (880, 280, 44, 1), (40, 290, 44, -1)], '#FFE6B6', .85, '#A0603E')
    fog(c, [(480, 500, 560, 28)], 14, .9, '#FFDDA2')
    ridge_stage(c, False)
    pine(c, 60, 542, 210, 'ink', 1, '#F0A050', .6)
    willow(c, 900, -6, 14, 250, 280, 'ink', 5)
    dark_edge(c, .6, '#160A0C', (.5, .42))


def heroes(c):
    """The background for choosing a hero: an empty stage in front of the lamp."""
    lit_screen(c, (.5, .42), .62, '#FFF6DA', '#F2B766', '#6A2015')
    halo(c, 480, 270, 430, 'glow', .9, .4); fill(c, disc(480, 270, 214), '#FFFAEA', .97)
    c.save(); c.translate(-LEFT, 0)
    mountains(c, [(60, 260, 140), (210, 330, 130), (340, 200, 90), (850, 200, 100), (990, 330, 130),
        (1130, 270, 120)], W, 470, '#8E4A3A', .55, 4, depth=200)
    c.restore()
    fog(c, [(160, 420, 420, 30), (810, 420, 420, 30)], 18, .75, '#FFE2AE')
    fog(c, [(480, 524, 640, 16)], 10, .8, '#FFDDA2')
    f = spline([(-LEFT - 20, 540, 1), (170, 528), (480, 520), (790, 528), (980 + LEFT, 542, 1), (980 + LEFT, 660, 1),
        (-LEFT - 20, 660, 1)])
    stroke(c, f, 'lamp', 2.4); wash(c, f, '#2C1510', 'ink')
    valance(c)
    dark_edge(c, .5, '#1E0A08', (.5, .46))


def login(c):
    """The background of the login: the town gate at night, with lit lanterns and half-open doors."""
    lit_screen(c, (.5, .52), .62, '#FFEFC4', '#D98F48', '#2E1620')
    halo(c, 480, 330, 300, 'glow', .8, .3)
    fill(c, disc(700, 150, 46), '#FFF6DC', .95); halo(c, 700, 150, 130, 'glow', .6)
    c.save(); c.translate(-LEFT, 0)
    mountains(c, [(40, 260, 150), (190, 310, 130), (330, 230, 110), (860, 230, 120), (1000, 320, 130),
        (1150, 260, 130)], W, 460, '#6A3A40', .6, 6, depth=200)
    c.restore()
    fog(c, [(200, 420, 400, 26), (780, 420, 400, 26)], 16, .7, '#FFD9A0')
    wall = '#4A2A26'
    for s in (-1, 1):                           # town wall with battlements
        x = 480 + s * 395
        wash(c, rect(x - 235, 380, 470, 170), mix(wall, 'soot', .1), mix(wall, 'lamp', .16))
        for i in range(9):
            fill(c, rect(x - 232 + i * 54, 362, 32, 20), wall)
        stroke(c, poly([(x - 235, 380), (x + 235, 380)], False), 'lamp', 1.4, .7)
        for j in range(1, 8):
            for i in range(10):
                stroke(c, poly([(x - 230 + i * 48 + j % 2 * 24, 382 + j * 20),
                    (x - 206 + i * 48 + j % 2 * 24, 382 + j * 20)], False), 'lamp', .8, .22)
    wash(c, rect(300, 330, 360, 220), '#5A2E28', '#8A4A34')
    for x in (300, 654):
        fill(c, rect(x, 330, 6, 220), 'soot')
    arch = both(rect(410, 420, 140, 130), disc(480, 420, 70))
    g = cairo.RadialGradient(480, 480, 10, 480, 470, 120)
    g.add_color_stop_rgba(0, *rgb('#FFFAE8')); g.add_color_stop_rgba(1, *rgb('#FFC96E'))
    stroke(c, arch, 'soot', 12); c.new_path(); arch(c); c.set_source(g); c.fill()
    pagoda(c, 480, 548, 60, 4, '#C98A4A', .55)
    for s in (-1, 1):                           # open doors
        f = poly([(480 + s * 70, 380), (480 + s * 38, 396), (480 + s * 38, 550), (480 + s * 70, 550)])
        hide(c, f, 'verm', edge=2, rim=1, glow=.3,
            cuts=lambda c, s=s: fill(c,
            dots([(480 + s * x, y) for x in (46, 54, 62) for y in range(412, 550, 18)], 2), 'gold'))
    for y, w, rh in ((330, 400, 52), (236, 300, 48)):
        if y == 236:
            wash(c, rect(350, 240, 260, 46), '#8A4A34', '#C07A4A')
            for i in range(5):
                pane(c, 360 + i * 49, 246, 42, 34, '#5A2E28', 4, 4)
        roof(c, 480, y, w, rh, '#33202A', over=30)
    sign(c, 480, 352, '灯影城', 25, 'verm')
    for x in (330, 392, 568, 630):
        hung_lantern(c, x, 356, 13, 14)
    ridge_stage(c, False)
    for x, s in ((100, 1), (860, -1)):          # stone lions in front
        fill(c, both(notch(x - 34, 506, 68, 40, 5), rect(x - 40, 534, 80, 14)), 'ink')
        stroke(c, notch(x - 34, 506, 68, 40, 5), 'lamp', 1.4, .8)
        lion = moved(spline([(-24, 0, 1), (-27, -24), (-14, -40), (-14, -62), (2, -74), (20, -66), (26, -52),
            (20, -44, 1), (18, -26), (24, 0, 1), (12, 0, 1), (8, -20), (2, 0, 1)]), x, 508, 0, s, 1)
        hide(c, lion, 'ink', rim=1.2,
            cuts=lambda c, x=x, s=s: (fill(c,
            both(*[moved(curl(0, 0, 5, w=.3), x + s * a, 508 + b, 0, s, 1) for a,
            b in ((-8, -52), (-4, -40), (3, -61))]), 'lamp'), fill(c, disc(x + s * 14, 508 - 58, 1.8), 'lamp')))
    pine(c, -20, 546, 220, 'ink', 1, '#F0A050', .5); pine(c, 990, 546, 230, 'ink', -1, '#F0A050', .5)
    dark_edge(c, .6, '#140A10', (.5, .52))


def name_logo(c, w, h):
    """The game's name as dark characters with a light outline, and a seal."""
    c.translate(-482, -320)  # the coordinates below are those of the whole screen
    for ch, x, y, s in (('影', 392, 196, 172), ('战', 552, 214, 172)):
        g = moved(glyph(ch, s, tol=2.2), x, y)
        layer(c, lambda q: fill(q, g, '#C24A1C'), blur=12, alpha=.55)
        stroke(c, g, 'lamp', 9); stroke(c, g, 'ink', 5.5); wash(c, g, '#3A1A12', 'ink')
        c.save(); c.new_path(); g(c); c.clip(); stroke(c, g, 'lamp', 6.6); stroke(c, g, '#2E1610', 4.2); c.restore()
    hide(c, notch(636, 104, 36, 74, 5), 'verm', edge=2, rim=1.4, glow=.4,
        cuts=lambda c: stroke(c, notch(640, 108, 28, 66, 4), 'lamp', 1, .8))
    for i, ch in enumerate('皮影'):
        text(c, ch, 654, 125 + i * 31, 24, 'glow', .5)
    text(c, '一 灯 照 古 今　双 影 定 乾 坤', 478, 322, 18, 'ink', .5)


# ---------------------------------------------------------------- backgrounds for generals, formations, jade and sacred weapons

def tent(c, x, y, k, colour, a):
    """The silhouette of a tent with a pennant on top."""
    def draw(g):
        g.translate(x, y); g.scale(k, k)
        fill(g, spline([(-60, 0, 1), (-34, -30), (0, -62, 1), (34, -30), (60, 0, 1)]), colour)
        fill(g, rect(-1.2, -86, 2.4, 30), colour); fill(g, poly([(1, -86), (26, -79), (1, -72)]), colour)
        fill(g, spline([(-9, 0, 1), (0, -36, 1), (9, 0, 1)]), 'lamp', .8)
    layer(c, draw, alpha=a)


def camp(c):
    """Evening in the camp, as a background for the selected general."""
    c.translate(-LEFT, 0)
    x = LEFT + 372
    screen(c, W, HIGH, (x / W, .42), .66, '#FFF6DA', '#EFB468', '#5E1D14')
    halo(c, x, 262, 420, 'glow', .9, .4); fill(c, disc(x, 262, 202), '#FFFAEA', .97)
    mountains(c, [(62, 280, 150), (212, 200, 110), (352, 130, 90), (632, 120, 90), (762, 230, 120), (922, 300, 140),
        (1102, 260, 140)], W, 470, '#8E4A3A', .6, 4, depth=200)
    for px, k, a in ((82, .8, .5), (218, 1.2, .62), (340, .7, .45), (628, .8, .5), (722, 1.15, .6)):
        tent(c, px, 500, k, '#5A241C', a)
    fog(c, [(W / 2, 506, 660, 18)], 10, .85, '#FFDDA2')
    f = spline([(-20, 528, 1), (280, 520), (x, 514), (920, 520), (W + 20, 530, 1), (W + 20, 660, 1), (-20, 660, 1)])
    stroke(c, f, 'lamp', 2.4); wash(c, f, '#2C1510', 'ink')
    halo(c, x, 548, 240, 'lamp', .55)
    fill(c, moved(disc(0, 0, 1), x, 553, 0, 142, 16), 'lamp', .85)
    stroke(c, moved(disc(0, 0, 1), x, 553, 0, 142, 16), 'glow', 2)
    vignette(c, W, HIGH, .5, '#1E0A08', (x / W, .46))


def formation(c):
    """The background of the formation screen: a lit floor at night."""
    c.translate(-LEFT, 0)
    mid = W / 2
    screen(c, W, HIGH, (.5, .30), .60, '#FFF0CC', '#D98E48', '#32121A')
    halo(c, mid, 190, 400, 'glow', .75, .3); fill(c, disc(mid, 176, 150), '#FFFAEA', .95)
    mountains(c, [(52, 300, 150), (212, 230, 120), (342, 150, 100), (822, 150, 100), (952, 240, 130), (1112, 310,
        150)], W, 420, '#5A241C', .75, 4, depth=160)
    fog(c, [(mid, 330, 520, 24)], 16, .7, '#FFDDA2')
    g = cairo.LinearGradient(0, 330, 0, HIGH)
    for t, colour, a in ((0, '#2C1510', 0), (.3, '#2C1510', .9), (1, 'ink', 1)):
        g.add_color_stop_rgba(t, *fade(colour, a))
    c.set_source(g); c.rectangle(0, 330, W, HIGH - 330); c.fill()
    vignette(c, W, HIGH, .5, '#1E0A08', (.5, .5))


def jade_valley(c):
    """The background for the ring of jade: misty hills, with the lamp left of the middle."""
    c.save(); c.translate(-LEFT, 0)
    screen(c, W, HIGH, (.32, .48), .70, '#FFF8DE', '#C9C98E', '#123A30')
    halo(c, 366, 316, 420, 'glow', .8, .3)
    mountains(c, [(52, 200, 130), (182, 120, 90), (582, 130, 100), (722, 220, 140), (922, 180, 120), (1102, 240, 150)], W,
        540, '#2F6A5A', .6, 4, depth=140)
    clouds(c, [(84, 180, 40, 1), (642, 150, 44, -1)], 'glow', .85, 'jade')
    fog(c, [(590, 500, 620, 26), (590, 566, 620, 22)], 14, .85, '#EFE9C0')
    vignette(c, W, HIGH, .5, '#0A2018', (.4, .48))
    c.restore()



def hall(c):
    """The hall of the sacred weapons. The lamp shines behind the weapon that the screen shows."""
    x, y, right, w = 332, 226, 960 + HALL, 960 + 2 * HALL
    c.save(); c.translate(-HALL, 0)
    screen(c, w, HIGH, ((x + HALL) / w, .36), .54, '#FFE9B8', '#C8783A', '#2A100C')
    c.restore()
    halo(c, x, y, 360, '#FFD684', .8, .3); fill(c, disc(x, y, 164), '#FFF6DA', .96)
    stroke(c, disc(x, y, 178), 'ink', 3, .6); stroke(c, disc(x, y, 188), 'verm', 5, .8)
    for i in range(24):
        fill(c, moved(taper([(0, -194), (0, -214 if i % 2 else -206)], [5, .6]), x, y, i * 15), 'gold')
    for x in (-50, 62, 602, 1010):
        hide(c, rect(x - 19, -10, 38, 520), 'verm_d', edge=2.4, rim=1.2, glow=.45, cuts=lambda c, x=x: (
            stroke(c, meander(x - 16, 70, 2, 14), 'lamp', 1.4, .6), fill(c, rect(x - 20, 60, 40, 4), 'gold'),
            fill(c, rect(x - 20, 92, 40, 4), 'gold')))
        hide(c, notch(x - 28, 486, 56, 30, 5), 'umber', edge=2, rim=1)
    for edge, k in ((-HALL, 1), (right, -1)):  # curtains at both sides, wide enough for windows of every shape
        fall = spline([(-20, -10, 1), (HALL + 160, -10, 1), (HALL + 80, 60), (HALL - 10, 130), (90, 250), (-20, 330, 1)])
        hide(c, moved(fall, edge, 0, 0, k, 1), 'verm', edge=2.4, rim=1.4, glow=.35,
            cuts=lambda c, edge=edge, k=k: [stroke(c, moved(spline([(a, -10), (a * .7, 70), (a * .25, 190), (a * .1, 290)],
                False), edge, 0, 0, k, 1), 'ink', 1.5, .6) for a in (90, 160, 230, 300)])
    wash(c, rect(-HALL, 506, w, 140), '#3A1C14', 'ink'); fill(c, rect(-HALL, 505, w, 2), 'lamp', .6)


def layers(c, name, places, left=LEFT):
    """Draws the background layers of a map as in a fight. `places` contains the x position of each layer. Set `left` for
    a painting that is wider than usual: its sky continues with the colours of its edge, and the other layers repeat."""
    c.translate(-LEFT, 0)
    for which, at in places.items():
        wide, top, high = scenes.LAYERS[which]
        px = np.asarray(Image.open(ROOT / ('res/map/%s_%s.png' % (name, which))).convert('RGBA')).astype(np.uint16)
        px = np.dstack([px[:, :, i] * px[:, :, 3] // 255 for i in (2, 1, 0)] + [px[:, :, 3]]).astype(np.uint8)
        s = cairo.ImageSurface.create_for_data(np.ascontiguousarray(px), cairo.FORMAT_ARGB32, px.shape[1], px.shape[0])
        beyond = left - LEFT
        begins_inside = at > -beyond
        if begins_inside and which != 'sky':
            at -= wide
        for x in range(at, W + beyond, wide):
            c.save(); c.translate(x, top); c.scale(wide / px.shape[1], high / px.shape[0])
            c.set_source_surface(s, 0, 0)
            if begins_inside and which == 'sky':
                c.get_source().set_extend(cairo.EXTEND_PAD)
            c.paint(); c.restore()


def ring(c):
    """The fighting ring at dusk."""
    layers(c, 'arena', dict(sky=0, far=-300, mid=-900, near=-1300))
    fill(c, rect(0, 0, W, HIGH), '#2A1206', .40)
    vignette(c, W, HIGH, .55, '#2A1206', (.42, .45))


def flags(c):
    """The ring by day, for the battle for two flags. The floor is dark, because texts are written on it."""
    layers(c, 'arena', dict(sky=0, far=-300, mid=-900, near=-900))
    g = cairo.LinearGradient(0, 420, 0, HIGH)
    for t, a in ((0, 0), (.7, .74), (1, .8)):
        g.add_color_stop_rgba(t, *fade('#1C0C06', a))
    c.set_source(g); c.rectangle(-LEFT, 420, 3 * W, HIGH); c.fill()


def lists(c):
    """The field for jousts in the evening."""
    layers(c, 'lists', dict(sky=-300, far=-500, mid=-900, near=-1180))
    fill(c, rect(0, 0, W, HIGH), '#2A1206', .42); vignette(c, W, HIGH, .6, '#2A1206', (.32, .45))


def lake(c):
    """The lake with lanterns, for matched duels."""
    layers(c, 'lake', dict(sky=-60, far=-420, mid=-760, near=-1040))
    fill(c, rect(0, 0, W, HIGH), '#140C22', .62)


def summit(c):
    """The square in front of the champions' pagoda."""
    layers(c, 'summit', dict(sky=-40, far=-180, mid=-330, near=-300))
    fill(c, rect(0, 0, W, HIGH), '#2A1206', .62)


def clouds_below(c):
    """The view from the top of the tower: the moon at the left, distant peaks below, and dark areas for texts."""
    c.save(); c.translate(-LEFT, 0)
    screen(c, W, HIGH, (.30, .46), .72, '#F4D8A8', '#8088AC', '#141A38')
    halo(c, 284, 300, 470, '#FFD890', .7, .2); fill(c, disc(132, 120, 60), '#FFF9E6', .85)
    halo(c, 132, 120, 170, 'glow', .7, .2)
    mountains(c, [(62, 120, 110), (582, 140, 120), (782, 90, 120), (1002, 130, 140), (1122, 80, 100)], W, HIGH + 10,
        '#33457A', .8, 4, depth=60)
    clouds(c, [(46, 24, 48, 1), (494, 70, 42, -1)], '#F8E8D4', .95, '#8C94B4')
    g = cairo.LinearGradient(502, 0, 622, 0)
    for t, a in ((0, 0), (1, .62)):
        g.add_color_stop_rgba(t, *fade('#0E1024', a))
    c.set_source(g); c.paint(); c.restore()


def abyss(c):
    """The background of the abyss: a town that hangs from the sky."""
    layers(c, 'abyss', dict(sky=-90, far=-260, mid=-500, near=-1300))
    fill(c, rect(0, 0, W, HIGH), '#14060E', .30); vignette(c, W, HIGH, .6, '#14060E', (.42, .45))


def market(c):
    """The night market, where a team prepares for its dungeon."""
    layers(c, 'market', dict(sky=-246, far=-476, mid=-801, near=-1180, front=-1180))
    halo(c, 400, 330, 380, 'glow', .5, .2)


def wall(c):
    """The long wall with the four gates of the trials. It is darker where figures stand."""
    lit_screen(c, (.5, .4), .72, '#E8A860', '#8E4A2A', '#1E0C10')
    for i in range(20):
        for j in range(9):
            stroke(c, rect(i * 66 + j % 2 * 33 - LEFT - 30, 40 + j * 46, 66, 46), 'ink', 1.6, .16)
    g = cairo.LinearGradient(0, 400, 0, HIGH)
    for t, a in ((0, 0), (.4, .7), (1, .9)):
        g.add_color_stop_rgba(t, *fade('#1E0C10', a))
    c.set_source(g); c.rectangle(-LEFT, 400, W, 240); c.fill()


def red_door(c):
    """A close view of a gate with its studs."""
    wash(c, rect(-LEFT, 0, W, HIGH), '#A8301E', '#4A120C'); halo(c, 480, 270, 620, '#F07A3A', .6, .2)
    stroke(c, poly([(480, 0), (480, HIGH)], False), 'ink', 7)
    for i in range(18):
        for j in range(7):
            x, y = 480 + (i - 8.5) * 66, 106 + j * 71
            fill(c, disc(x, y + 1.4, 10.4), 'ink', .6); fill(c, disc(x, y, 9), 'gold')
            fill(c, disc(x - 2.2, y - 2.7, 3.6), 'glow', .9)
    dark_edge(c, .7, '#2A0806', (.5, .45))


def training_ground(c):
    """The training ground behind the tents, with practice posts."""
    layers(c, 'camp', dict(sky=-246, far=-476, mid=-801, near=-960, front=-960))
    fill(c, rect(0, 0, W, HIGH), '#3A1408', .44); halo(c, 700, 280, 360, '#FFD890', .6, .2)


def start_of_a_run(c):
    """The background of the parkour screens: a mountain pass at dusk, with the moon behind the waiting hero."""
    layers(c, 'pass', dict(sky=-100, far=-200, mid=-300, near=-380, front=-380))
    fill(c, rect(0, 0, W, HIGH), '#2A1206', .46); halo(c, 236, 330, 330, '#FFDFA0', .95, .2)
    fill(c, disc(242, 268, 168), '#FFFAEA', .94)
    g = cairo.LinearGradient(0, 470, 0, HIGH)
    for t, a in ((0, 0), (.6, .8), (1, .8)):
        g.add_color_stop_rgba(t, *fade('#1C0C06', a))
    c.set_source(g); c.rectangle(0, 470, W, 170); c.fill()


def bamboo_grove(c):
    """The bamboo grove before dawn, for the hunt."""
    layers(c, 'ridge', dict(sky=-100, far=-160, mid=-240, near=-410))
    fill(c, rect(0, 0, W, HIGH), '#1A1408', .62); halo(c, 760, 250, 380, '#FFB648', .35, .2)


HALL = 235
PICTURES = dict(title=title, loading=loading, login=login, heroes=heroes, camp=camp, formation=formation,
    gongming=jade_valley, hall=hall, ring=ring, arena=lists, tower=clouds_below, market=market, trials=wall, trial_door=red_door,
    drill=training_ground, runner=start_of_a_run, lake=lake, summit=summit, abyss=abyss, flags=flags,
    grove=bamboo_grove)
WIDER = dict(hall=HALL)

if __name__ == '__main__':
    for name in sys.argv[1:] or PICTURES:
        left = WIDER.get(name, LEFT)
        painted(PICTURES[name], 'res/images/background/%s.jpg' % name, w=960 + 2 * left, left=left)
