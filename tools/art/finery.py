#!/usr/bin/python3
"""Draws the backgrounds and frames for the screens of mounts, weapon glows, wings and titles."""
from regalia import *
from backdrops import painted
import sys
import kit, puppet, scenes, signs
import skills as K
from icons import SKILLS

LEFT, WIDE = 115, 1366        # the picture begins at x = -LEFT of a screen 1136 wide, and is WIDE wide
MID = 568


def view(c, name, at):
    """Draws a map of the game as a background; `at` is the x position of the camera."""
    c.save(); c.translate(-LEFT, 0); c.scale(.5, .5)
    c.set_source_surface(scenes.view(name, at - LEFT, WIDE, front=False).s); c.paint(); c.restore()


def veil(c, a, colour='#2A1206'):
    fill(c, rect(-LEFT, 0, WIDE, 640), colour, a)


def rim(c, a, colour, x):
    c.save(); c.translate(-LEFT, 0); S.vignette(c, WIDE, 640, a, colour, ((x + LEFT) / WIDE, .5)); c.restore()


def pass_(c):
    """The background of the mount screen: a mountain pass."""
    view(c, 'pass', 2650); veil(c, .16)
    x = 530
    halo(c, x, 280, 380, 'glow', .95, .4); fill(c, disc(x, 286, 186), '#FFFAEA', .9)
    S.fog(c, [(x, 500, 420, 22)], 14, .8, '#FFE2AE')
    rim(c, .55, '#2A1206', x)


def gained(c):
    """Rays of light, as the background for a new mount."""
    pass_(c); veil(c, .74)
    c.save(); c.translate(MID, 290); sunburst(c, 1460, 1460); c.restore()
    halo(c, MID, 290, 380, '#FFB648', .9, .3); halo(c, MID, 290, 230, 'glow', .9, .4)
    fill(c, moved(disc(0, 0, 1), MID, 474, 0, 300, 26), 'lamp', .85)
    stroke(c, moved(disc(0, 0, 1), MID, 474, 0, 300, 26), 'glow', 2)


def night(c):
    """A ridge at night, as the background of a glowing weapon."""
    view(c, 'graves', 500); veil(c, .62, '#1A1024')
    x, y = 356, 566
    halo(c, x + 50, 330, 430, '#F08A3A', .62, .25); halo(c, x + 52, 300, 250, 'lamp', .8, .3)
    f = spline([(-LEFT - 20, 560, 1), (160, 548), (x, 540), (640, 552), (WIDE, 572, 1), (WIDE, 660, 1),
        (-LEFT - 20, 660, 1)])
    stroke(c, f, 'lamp', 2, .8); wash(c, f, '#2C1510', 'ink')
    fill(c, moved(disc(0, 0, 1), x, y, 0, 150, 16), 'lamp', .5)


def sky(c):
    """Clouds above mountain peaks, as the background of the wing screen."""
    x, y = 390, 286
    c.save(); c.translate(-LEFT, 0)
    S.screen(c, WIDE, 640, ((x + LEFT) / WIDE, y / 640), .72, '#FFFAEA', '#F6C77C', '#8A4428'); c.restore()
    halo(c, x, y, 420, 'glow', .9, .4); fill(c, disc(x, y, 196), '#FFFDF4', .95)
    c.save(); c.translate(-LEFT, 0)
    S.mountains(c, [(40, 130, 80), (155, 150, 90), (285, 210, 100), (435, 120, 90), (735, 130, 90), (915, 210, 110),
        (1075, 130, 80), (1205, 190, 100), (1330, 140, 80)], WIDE, 610, '#8E4A3A', .6, 4, depth=120); c.restore()
    S.fog(c, [(260, 590, 560, 34), (900, 596, 560, 30)], 16, .9, '#FFE8BE')
    S.clouds(c, [(110, 470, 66, 1), (700, 500, 74, -1), (560, 120, 40, 1)], 'glow', .95, '#B5603A')
    S.clouds(c, [(250, 560, 90, 1), (480, 590, 110, -1), (60, 600, 80, -1)], 'glow', .97, '#B5603A')
    rim(c, .45, '#3A120A', x)


def lent(c):
    """The background for wings that the player can try."""
    view(c, 'town', 560); veil(c, .72)
    x, y = 450, 318
    halo(c, x, y, 460, '#FFB648', .9, .3); fill(c, disc(x, y, 224), '#FFF6DA', .98)
    stroke(c, disc(x, y, 236), 'lamp', 2, .7)
    pair = Still(signs.wings, 'soot', 'umber')
    for s in (-1, 1):
        c.save(); c.translate(x - s * 10, y + 92); c.scale(2.3 * s, 2.3); c.rotate(math.radians(12))
        pair.bones['near'][3][0](c); c.restore()
    for px, py, t, k in ((92, 180, 30, 1.3), (120, 480, -50, 1), (806, 120, 70, 1.1), (770, 500, -20, 1.5),
            (600, 590, 110, 1)):
        c.save(); c.translate(px, py); c.rotate(math.radians(t)); c.scale(k, k)
        hide(c, spline([(3, 26, 1), (9, 0), (5, -24), (-2, -36, 1), (-9, -20), (-8, 4), (-3, 26, 1)]), 'soot', edge=1.6,
            rim=1.2, cuts=lambda c: stroke(c, spline([(0, 30), (1, 0), (-2, -30)], False), 'lamp', 1)); c.restore()


PLACES = dict(mount=pass_, mount_gained=gained, weapon_glow=night, wings=sky, wings_lent=lent)


# ---------------------------------------------------------------- frames

class Nobody:
    def draw(self, *_):
        pass


def bare_gate(c, w, h):
    """A gate whose board is empty, for the screen of titles."""
    F_plate, F.title_plate = F.title_plate, lambda *_: lambda *_: None
    gate(c, -w / 2, -h / 2, w, h, '', 'gold', Nobody(), None)
    F.title_plate = F_plate


def thread(c, w, h):
    """The red thread that connects the conditions for a new mount."""
    for dye, size in (('ink', 5), ('verm', 2.6)):
        stroke(c, spline([(6 - w / 2, -2), (0, 3), (w / 2 - 6, -2)], False), dye, size)


def harness(c, w, h):
    """The stage on which the mount is shown, with room for the mount's gear in the corners."""
    c.translate(-w / 2, -h / 2)
    kit.field(c, 0, 0, w, h, 9, True)
    c.save(); c.translate(w / 2, h / 2); stage_window(c, w - 8, h - 196); c.restore()


def ties(c, w, h):
    """Lines from the gear to the places where the mount wears it, drawn over the mount."""
    c.translate(-w / 2, -h / 2)
    bx, by = w / 2 - 14, h / 2 + (h - 208) / 2 - 34
    for ix, iy, tx, ty in ((w / 2 + 62, 54, bx + 92, by - 158), (62, 54, bx - 14, by - 128),
            (62, h - 54, bx - 8, by - 78), (w / 2 + 62, h - 54, bx + 58, by - 96)):
        sy = iy + (40 if iy < h / 2 else -40)
        line = spline([(ix, sy), (ix + (tx - ix) * .15, sy + (ty - sy) * .5), (tx, ty)], False)
        stroke(c, line, 'ink', 5); stroke(c, line, 'lamp', 2)
        hide(c, disc(tx, ty, 6), 'verm', edge=1.5, rim=1.2, glow=.8)


def risen(draw, size, low):
    """The effect of a weapon that reaches a new level: ten stars that circle around it."""
    def f(c, w, h):
        for r, dye, a in ((150, '#F08A3A', .55), (80, 'lamp', .8), (34, 'glow', 1)):
            c.save(); c.scale(r / 330, 1); halo(c, 0, 0, 300, dye, a, .35); c.restore()
        ring = [(i / 9, TAU * 1.8 * i / 9 + .4) for i in range(10)]
        for front in (False, True):
            for t, a in ring:
                if (math.sin(a) > 0) == front:
                    sx, sy, s = math.cos(a) * 104, 236 - t * 400, 46 + 14 * math.sin(a)
                    halo(c, sx, sy, s, 'lamp', .9)
                    c.save(); c.translate(sx, sy); Q.star('gold')(c, s, s); c.restore()
            if not front:
                c.save(); c.translate(0, low); c.scale(size, size); draw(c); c.restore()
    return f


def art(draw, dye='jade'):
    """The icon of a mount skill: a light symbol on a coloured disc."""
    return lambda c, w, h: (lit(c, disc(0, 0, w / 2 - 2), dye, .5, .3), stroke(c, disc(0, 0, w / 2 - 2), 'ink', 1.2),
        fill(c, moved(draw, 0, 0, 0, w / 92), 'glow'))


ARTS = (K.flash(), SKILLS['shield'](), SKILLS['storm'](), SKILLS['flame']())

PIECES = [
    *[('finery_art%d' % (i + 1), 50, 50, art(draw)) for i, draw in enumerate(ARTS)],
    ('finery_tag', 62, 28, Q.label('', 14, 'jade'), (12, 10, 12, 10)),
    ('finery_gate', 472, 326, bare_gate), ('finery_thread', 604, 16, thread),
    ('finery_harness', 364, 484, harness), ('finery_ties', 364, 484, ties),
    ('finery_risen1', 300, 600, risen(puppet.spear, 2.62, 76)), ('finery_risen2', 300, 600, risen(puppet.sword, 4.2, 130)),
    ('finery_risen3', 300, 600, risen(puppet.fan, 3.4, 120)),
]
ICONS = [(str(88010001 + i), 80, 80, Q.icon(face)) for i, (_, face) in enumerate(MOUNTS.values())]

if __name__ == '__main__':
    for name, draw in PLACES.items() if len(sys.argv) < 2 else ():
        painted(draw, 'res/images/background/%s.jpg' % name, 1.6, WIDE, LEFT)
    write('res/ui/finery', PIECES, 256)
    write('res/images/goodsIcon/goodIcons_2', ICONS)
