#!/usr/bin/python3
"""Writes the sprite sheet ui/shops and images/background/merchant.jpg: the front of the shop with its signs and
shelves, an abacus, and the travelling merchant. Each image is drawn by a function f(c, w, h)."""
from fx import *
import features as F
import icons as I
import pieces as Q
import portraits
import scenery as S
from backdrops import HIGH, LEFT, W, layers, painted


# ---------------------------------------------------------------- the front of the shop

def eaves(c, w, h):
    """The tiles above the front. Their lower edge is 12 units above that of the frame."""
    c.translate(0, h / 2 - 12)
    w, h = w - 76, h - 42
    e, r = w / 2, w * .36
    f = spline([(-e - 34, -h * .30, 1), (-e * .9, 0), (-w * .3, 5), (w * .3, 5), (e * .9, 0), (e + 34, -h * .30, 1),
        (e * .92, -h * .36), (r * 1.1, -h * .72), (r, -h, 1), (-r, -h, 1), (-r * 1.1, -h * .72), (-e * .92, -h * .36)])
    shadow(c, f, 12, .6, 8); stroke(c, f, 'lamp', 3.4); wash(c, f, '#5A3A2A', '#2A1812')
    c.save(); c.new_path(); f(c); c.clip()
    n = int(w / 46)
    for i in range(-n, n + 1):
        q = spline([(i / n * r, -h), (i / n * r * 1.2, -h * .6), (i / n * e, 4)], False)
        stroke(c, q, 'ink', 7, .6); stroke(c, q, '#7A4E34', 3.4); stroke(c, q, 'lamp', .8, .5)
    c.restore()
    stroke(c, spline([(-e * .9, 0), (-w * .3, 5), (w * .3, 5), (e * .9, 0)], False), 'ink', 2)
    hide(c, notch(-r - 10, -h - 7, 2 * r + 20, 13, 4), 'umber', edge=2, rim=1.4, glow=.5)
    for i in range(-n, n + 1):
        hide(c, disc(i / n * e * .97, 3 - abs(i / n) ** 3 * 4, 6), 'umber', edge=1.4, rim=1, glow=.6)


def post(c, w, h):
    hide(c, rect(-14, -h / 2 - 4, 28, h + 8), 'verm_d', edge=2.4, rim=1.5, glow=.6)


def inside(c, w, h):
    """The wooden wall inside the shop, in the light of a lamp."""
    wash(c, rect(-w / 2, -h / 2, w, h), '#4A2C1C', 'ink')
    halo(c, 0, -h * .06, w * .52, '#FFB648', .42, .2)


def cord(c, w, h):
    for wide, colour in ((4, 'lamp'), (2.2, 'ink')):
        stroke(c, poly([(0, -h / 2 - 4), (0, h / 2 + 4)], False), colour, wide)


def rail(c, w, h):
    hide(c, notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 4), 'umber', edge=2, rim=1.3, glow=.4)


def sign(on=False):
    """The sign of a shop on cords. The selected one glows, so the frame has room around it."""
    def f(c, w, h):
        x, y, w, h = 8 - w / 2, 8 - h / 2, w - 16, h - 16
        q = notch(x, y, w, h, 8)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=7, alpha=.9)
            stroke(c, q, 'lamp', 4.4); paper(c, q, 'glow', 'lamp', 'gold'); stroke(c, q, 'ink', 2)
            stroke(c, notch(x + 6, y + 6, w - 12, h - 12, 6), 'verm', 1.6)
        else:
            stroke(c, q, 'lamp', 2, .8); wash(c, q, 'soot', 'ink')
            stroke(c, notch(x + 6, y + 6, w - 12, h - 12, 6), 'dusk', 1, .5)
    return f


# ---------------------------------------------------------------- goods

def shelf(c, w, h):
    """A compartment with its own light, and the board below it."""
    x, y, w, h = 6 - w / 2, 2 - h / 2, w - 12, h - 6
    q = rect(x, y, w, h)
    stroke(c, q, 'lamp', 1.6, .7); wash(c, q, '#2A1812', '#5A3620')
    c.save(); c.new_path(); q(c); c.clip(); halo(c, x + 74, y + h - 60, 130, '#FFC860', .85, .2); c.restore()
    hide(c, rect(x - 5, y + h - 13, w + 10, 15), 'umber', edge=1.8, rim=1.2, glow=.5)


def price(c, w, h):
    """The price tag below the goods."""
    q = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 6)
    stroke(c, q, 'lamp', 1.6); paper(c, q, 'glow', 'paper', 'dusk')


def cut(c, w, h):
    """A red paper flower, for the number of items left."""
    fill(c, rosette(0, 0, w / 2 - 1, 12, .72, .3), 'ink')
    hide(c, disc(0, 0, w / 2 - 8), 'verm', edge=1.6, rim=1.4, glow=.6)


def gone(s):
    """The seal over goods that are sold out."""
    def f(c, w, h):
        c.rotate(math.radians(-12))
        q = notch(-50, -20, 100, 40, 5)
        fill(c, q, 'ink', .55); stroke(c, q, LIGHT['verm'], 2.6); stroke(c, notch(-45, -15, 90, 30, 3), LIGHT['verm'], 1, .7)
        text(c, s, 0, 0, 24, LIGHT['verm'], .5, outline='ink', ow=1.2)
    return f


# ---------------------------------------------------------------- the abacus

BEAM, RODS, PITCH = 21, 9, 35.5     # BEAM: the beam's height above the middle


def abacus(c, w, h):
    q = notch(4 - w / 2, 4 - h / 2, w - 8, h - 8, 8)
    stroke(c, q, 'lamp', 1.4, .8); hide(c, q, 'umber', edge=2.6, rim=1.6, glow=.4, depth=.5)
    field = rect(18 - w / 2, 18 - h / 2, w - 36, h - 36)
    wash(c, field, '#FFE9B4', '#F0C070'); stroke(c, field, 'ink', 1.6)
    for i in range(RODS):
        x = (i - (RODS - 1) / 2) * PITCH
        stroke(c, poly([(x, 18 - h / 2), (x, h / 2 - 18)], False), 'ink', 2.2)
    hide(c, rect(14 - w / 2, -BEAM - 4, w - 28, 8), 'umber', edge=1.6, rim=1, glow=.5)


def bead(on=False):
    def f(c, w, h):
        b, r = w / 2 - 1, h / 2 - 1
        hide(c, poly([(-b, 0), (-b * .5, -r), (b * .5, -r), (b, 0), (b * .5, r), (-b * .5, r)]), 'verm' if on else '#8A5A34',
            edge=1.3, rim=.6, glow=.6 if on else .3)
    return f


# ---------------------------------------------------------------- the travelling merchant

def rug(c, w, h):
    x, y, w, h = 18 - w / 2, 8 - h / 2, w - 36, h - 26
    for side, d in ((x - 2, -1), (x + w + 2, 1)):
        for i in range(int(h / 12)):
            fill(c, taper([(side, y + 8 + i * 12), (side + d * 13, y + 10 + i * 12)], [2.4, 4]), 'lamp', .9)
    q = rect(x, y, w, h)
    shadow(c, q, 10, .7, 5); hide(c, q, 'verm_d', edge=3, rim=1.6, glow=.35, depth=.5)
    stroke(c, rect(x + 8, y + 8, w - 16, h - 16), 'lamp', 1.6)
    n = int((w - 40) / 12.65)
    for yy in (y + 13, y + h - 24):
        stroke(c, meander(x + w / 2 - n * 6.325, yy, n, 11), 'lamp', 1.3, .85)
    stroke(c, rect(x + 29, y + 29, w - 58, h - 58), 'lamp', 1.1, .7)


def lane(c):
    """A dark lane with a single lamp, and the merchant beside it."""
    c.save(); layers(c, 'market', dict(sky=-246, far=-476, mid=-801, near=-1180, front=-1180)); c.restore()
    fill(c, rect(-LEFT, 0, W, HIGH), '#1E0E14', .72)
    halo(c, 126, 250, 360, '#FFB648', .85, .2); fill(c, disc(126, 236, 118), '#FFF4D6', .92)
    S.clouds(c, [(4, 330, 30, 1), (242, 150, 26, -1)], 'glow', .8, 'plum')
    f = spline([(-LEFT - 20, 548, 1), (52, 532), (332, 540), (W, 560, 1), (W, 680, 1), (-LEFT - 20, 680, 1)])
    stroke(c, f, 'lamp', 2); wash(c, f, '#2C1510', 'ink')
    fill(c, moved(disc(0, 0, 1), 126, 566, 0, 150, 16), 'lamp', .5)
    who, stance = portraits.townsman(portraits.looking(portraits.plain('m', None), 'hood plum_d', 'veil plum'), 'stout', 'plum_d',
        armN=-58, foreN=-66, armF=-30, foreF=-70)
    who.draw(c, 118, 566, stance, 2.3, False)
    c.save(); c.translate(0, 402); c.scale(1.5, 1.5)
    for pts, wide in (([(0, -46), (0, 108)], 4), ([(0, -44), (26, -44), (26, -30)], 2.6)):
        stroke(c, poly(pts, False), 'lamp', wide + 1.6); stroke(c, poly(pts, False), 'umber', wide)
    halo(c, 26, -8, 60, 'lamp', 1); c.translate(26, -8); I.i_lantern(c); c.restore()


# ---------------------------------------------------------------- the gift box for recharges

def box(c, w, h):
    halo(c, 0, 0, w / 2, '#FFB648', .9, .3); ground_shadow(c, 0, 62, 96)
    c.scale(2.7, 2.7); F.box('verm', True)(c)


ROWS = [
    ('shop_eaves', 922, 90, eaves), ('shop_post', 36, 64, post, (8, 16, 8, 16)), ('shop_inside', 402, 287, inside),
    ('shop_cord', 8, 32, cord, (2, 8, 2, 8)), ('shop_rail', 64, 20, rail, (12, 8, 12, 8)),
    ('shop_sign', 146, 92, sign()), ('shop_sign_on', 146, 92, sign(True)), ('shop_lantern', 44, 44, Q.icon(I.i_lantern)),
    ('shop_shelf', 368, 152, shelf), ('shop_price', 118, 36, price, (16, 12, 16, 12)), ('shop_cut', 58, 58, cut),
    ('shop_gone', 112, 70, gone('已售完')),
    *[('shop_%s%s' % (name, on), 66, 66, Q.round_button('indigo', mark, state)) for name, mark in (('plus', Q.PLUS), ('minus', Q.MINUS))
        for on, state in (('', 'normal'), ('_on', 'pressed'))],
    ('abacus_frame', 364, 156, abacus), ('abacus_bead', 34, 14, bead()), ('abacus_bead_on', 34, 14, bead(True)),
    ('merchant_rug', 680, 492, rug), ('gift_box', 240, 190, box),
]

if __name__ == '__main__':
    Q.write('res/ui/shops', ROWS, 256)
    painted(lane, 'res/images/background/merchant.jpg')
