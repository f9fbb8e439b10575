#!/usr/bin/python3
"""Writes the sprite sheet ui/regalia: images for the screens of mounts, sacred weapons, rankings and friends."""
from screenpieces import *
import beasts as B
import features as F


# ---------------------------------------------------------------- figures with their mounts, clothes and weapons

class Still:
    """A moment of one of the game's effects, as a picture. `make` is a function as in signs.py."""

    def __init__(self, make, *more):
        self.bones, self.moves = {}, {}
        make(self, *more)

    def frame(self, name, draw, *_):
        return draw

    def bone(self, name, parent=None, x=0, y=0, turn=0, pictures=(), box=None):
        self.bones[name] = (x, y, turn, pictures)

    def move(self, name, length, tracks, **_):
        self.moves[name] = tracks

    def draw(self, c, move, t=0, only=None):
        for name, (x, y, turn, pictures) in self.bones.items():
            keys = self.moves[move].get(name, [{}])
            key = [k for k in keys if k.get('t', 0) <= t][-1]
            if not pictures or key.get('a', 255) == 0 or (only and name not in only):
                continue
            c.save(); c.translate(x + key.get('x', 0), -y - key.get('y', 0))
            c.rotate(math.radians(turn + key.get('turn', 0)))
            c.scale(key.get('sx', 1), key.get('sy', 1)); pictures[0](c); c.restore()


def beast_face(draw, k=.62, dx=-2, dy=6):
    """The icon of a mount: its head."""
    def f(c):
        c.translate(dx, dy); c.scale(k, k); draw(c)
    return f


MOUNTS = {'青骢马': (B.dapple, beast_face(B.horse_head, .72, -1, 9)), '雪狮': (B.snow_lion,
    beast_face(B.lion_head, .56, -3, 6)),
    '麒麟': (B.qilin, beast_face(B.qilin_head, .62, -5, 20)),
    '赤焰驹': (B.ember, beast_face(B.dyed(B.horse_head, B.APPLE, 'verm'), .72, -1, 9)),
    '金角鹿': (B.stag, beast_face(B.dyed(B.deer_head, 'clay', 'gold'), .57, -4, 19))}


# ---------------------------------------------------------------- marks

BUBBLE = both(spline([(-18, -14, 1), (18, -14, 1), (18, 10, 1), (-4, 10, 1), (-14, 19, 1), (-12, 10, 1), (-18, 10, 1)],
    k=0))


def chat_mark(c, w, h):
    """A speech bubble with three dots, as a mark for unread messages."""
    c.scale(w / 44, w / 44); hide(c, BUBBLE, 'indigo', edge=2, rim=1.2, glow=.6)
    fill(c, dots([(-9, -2), (0, -2), (9, -2)], 2.2), 'glow')


METAL = {1: ('#8A5A12', '#5A2E10', 'gold'), 2: ('#6E6656', '#3E352C', 'white'), 3: ('#7A4A2A', '#45251A', 'clay')}


def step(place):
    """The background of a row in a ranking: gold, silver and copper for the first three ranks, then wood."""
    def f(c, w, h):
        q = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, 8)
        if place == 1:
            layer(c, lambda g: fill(g, q, 'gold'), blur=9, alpha=.8)
        top, low, metal = METAL.get(place, ('soot', 'ink', 'dusk'))
        stroke(c, q, metal if place < 4 else 'lamp', 5 if place < 4 else 2); wash(c, q, top, low)
        stroke(c, q, 'ink', 2)
        stroke(c, notch(8 - w / 2, 8 - h / 2, w - 16, h - 16, 7), metal, 1, .8)
    return f


def rosette_of(place):
    """A metal flower on two ribbons, for the first three ranks."""
    def f(c, w, h):
        r, metal = h * .40, METAL[place][2]
        for s in (1, -1):
            hide(c, moved(poly([(2, r * .5), (r * .62, r * .2), (r * .9, r * 1.16), (r * .5, r * .98),
                (r * .26, r * 1.22)]),
                0, -r * .12, 0, s, 1), 'verm', edge=1.5, rim=.9)
        hide(c, rosette(0, -r * .14, r, 12, .62, .6), metal, edge=1.6, rim=1.2, glow=.8)
        hide(c, disc(0, -r * .14, r * .7), metal, edge=1.4, rim=0, glow=.9)
        text(c, '一二三'[place - 1], 0, -r * .14, r * .92, 'ink', .5)
    return f


def banner_cloth(kind):
    """A banner on a rail: lit if it has content, dark if it is empty, rolled up if it isn't open yet."""
    def f(c, w, h):
        x, y, w, h = 12 - w / 2, 30 - h / 2, w - 24, h - 34
        rolled = kind == 'rolled'
        for dx in (x + 22, x + w - 22):
            stroke(c, poly([(dx, y - 26), (dx, y + 4)], False), 'lamp', 5)
            stroke(c, poly([(dx, y - 26), (dx, y + 4)], False), 'ink', 2.6)
        q = rect(x, y, w, h - 12) if rolled else poly([(x, y), (x + w, y), (x + w, y + h), (x + w / 2, y + h - 30),
            (x, y + h)])
        if kind == 'lit':
            layer(c, lambda g: fill(g, q, 'lamp'), blur=15, alpha=.7)
        hide(c, q, dict(lit='verm', dark='verm_d', rolled='soot')[kind], edge=3, rim=1.6, glow=.4 if kind == 'lit'
            else .12, depth=.6)
        n = int((w - 28) / 13.8)
        stroke(c, meander(-n * 6.9, y + 12, n, 12), 'lamp', 1.3, .8 if kind == 'lit' else .4)
        hide(c, notch(x - 10, y - 8, w + 20, 16, 5), 'umber' if rolled else 'gold', edge=2, rim=1.2, glow=.5)
        if rolled:
            hide(c, notch(x - 8, y + h - 26, w + 16, 26, 9), 'umber', edge=2.2, rim=1.2, glow=.2)
    return f


def rail(c, w, h):
    """The beam from which banners hang."""
    hide(c, notch(20 - w / 2, -11, w - 40, 22, 7), 'umber', edge=2.4, rim=1.5, glow=.4)
    for s in (1, -1):
        hide(c, disc(s * (w / 2 - 21), 0, 19), 'gold', edge=2.2, rim=1.4, glow=.6)
        fill(c, rosette(s * (w / 2 - 21), 0, 12, 8, .5), 'ink')


def board(c, w, h):
    """An upright board for a name that is written downwards."""
    hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 9), 'ink', rim=1.5)
    stroke(c, notch(8 - w / 2, 8 - h / 2, w - 16, h - 16, 7), 'lamp', 1, .7)


def altar_table(c, w, h):
    """An altar with a table cloth, for offerings."""
    t = 82 - h / 2
    hide(c, poly([(24 - w / 2, 2 - h / 2), (w / 2 - 24, 2 - h / 2), (w / 2 - 2, t + 2), (2 - w / 2, t + 2)]), 'umber',
        edge=2.6, rim=1.6, glow=.5)
    n = int((w - 20) / 14)
    hide(c, rect(2 - w / 2, t, w - 4, h / 2 - 2 - t), 'verm', edge=2.6, rim=1.5, glow=.4,
        cuts=lambda c: (stroke(c, meander(-n * 7, t + 8, n, 12.2), 'lamp', 1.4, .9),
            [fill(c, cloud(s * (w / 2 - 72), t + 62, 30, s, .22), 'lamp', .7) for s in (1, -1)]))


def hung_scroll(c, w, h):
    """A hanging scroll: silk and paper between two rollers."""
    q, r = rect(40 - w / 2, 20 - h / 2, w - 80, h - 40), rect(56 - w / 2, 50 - h / 2, w - 112, h - 100)
    shadow(c, q, 18, .8, 8); stroke(c, q, 'lamp', 2.4); fill(c, q, 'verm_d')
    paper(c, r, 'glow', 'paper', 'clay'); stroke(c, r, 'ink', 2)
    for y in (20 - h / 2, h / 2 - 20):
        c.save(); c.translate(0, y); c.rotate(PI / 2); roller(c, 40, w - 6); c.restore()


def torn_scroll(c, w, h):
    """The right half of a torn scroll."""
    k = h / 560
    c.scale(k, k); c.translate(-96, 0)
    f = poly([(0, -262), (176, -262), (176, 262), (-6, 262), (16, 206), (-14, 150), (12, 84), (-18, 24), (10, -40),
        (-12, -96),
        (18, -160), (-8, -214)])
    stroke(c, f, 'lamp', 2.4); fill(c, f, 'verm_d')
    c.save(); c.new_path(); f(c); c.clip(); paper(c, rect(-30, -236, 190, 472), 'paper', 'dusk', 'umber'); c.restore()
    stroke(c, f, 'ink', 2)
    for y in (-262, 262):
        hide(c, notch(-4, y - 17, 188, 34, 6), 'verm_d', edge=2.4, rim=1.3, glow=.4)
        hide(c, disc(194, y, 13), 'gold', edge=2, rim=1.3, glow=.6)


def letter_sheet(c, w, h):
    """Letter paper with a double red line."""
    x, y, w, h = 2 - w / 2, 2 - h / 2, w - 4, h - 4
    shadow(c, rect(x, y, w, h), 20, .8, 8)
    stroke(c, rect(x, y, w, h), 'lamp', 2.4); paper(c, rect(x, y, w, h), 'glow', 'paper', 'clay')
    stroke(c, rect(x, y, w, h), 'ink', 2.6)
    stroke(c, rect(x + 14, y + 14, w - 28, h - 28), 'verm', 2)
    stroke(c, rect(x + 19, y + 19, w - 38, h - 38), 'verm', .9)


def visiting_card(c, w, h):
    """Red card with a name on its paper."""
    x, y, w, h = 2 - w / 2, 2 - h / 2, w - 4, h - 4
    shadow(c, rect(x, y, w, h), 6, .35, 3)
    stroke(c, rect(x, y, w, h), 'lamp', 2.4); lit(c, rect(x, y, w, h), 'verm_d', .4, .2)
    stroke(c, rect(x, y, w, h), 'ink', 2)
    paper(c, rect(x + 58, y + 9, w - 70, h - 18), 'glow', 'paper', 'dusk')
    fill(c, rosette(x + 29, 0, 15, 8, .5), 'lamp')


def lit_window(c, w, h):
    """The lit window for a portrait."""
    g = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 6)
    fill(c, g, 'dusk'); c.save(); c.new_path(); g(c); c.clip(); halo(c, 0, 0, h * 1.1, 'glow', .75); c.restore()
    stroke(c, g, 'lamp', 1.6)


def shelf(c, w, h):
    """A shelf for gifts."""
    hide(c, notch(2 - w / 2, -h / 2 + 3, w - 4, h - 10, 3), 'umber', edge=1.8, rim=1.1, glow=.5)
    for s in (1, -1):
        hide(c, poly([(s * (w / 2 - 60), h / 2 - 8), (s * (w / 2 - 24), h / 2 - 8), (s * (w / 2 - 32), h / 2 + 4),
            (s * (w / 2 - 52), h / 2 + 4)]), 'soot', edge=1.4, rim=.9)


def gate(c, x, y, w, h, s, dye, who, stance):
    """A memorial gate with a title on its board, and the player who has this title below it."""
    f, g = notch(x, y, w, h, 12), notch(x + 7, y + 7, w - 14, h - 14, 9)
    stroke(c, f, 'lamp', 2.4); fill(c, f, 'ink')
    c.save(); c.new_path(); g(c); c.clip(); c.translate(x, y)
    m = w / 2
    S.screen(c, w, h, (.5, .6), .8, 'glow', '#F0B869', '#7A2A18')
    halo(c, m, h * .62, 200, 'glow', 1, .4); fill(c, disc(m, h * .62, 104), '#FFF8E2', .95)
    S.mountains(c, [(30, 120, 70), (110, 80, 60), (w - 110, 90, 60), (w - 30, 130, 70)], w, h - 60, '#8E4A3A', .6, 3)
    S.fog(c, [(m, h - 56, w * .7, 14)], 8, .9, '#FFE6B4')
    fill(c, rect(0, h - 40, w, 40), '#3A1C14'); fill(c, moved(disc(0, 0, 1), m, h - 24, 0, 110, 9), 'lamp', .5)
    for px, top, k in ((56, 112, .8), (w - 56, 112, .8), (m - 112, 70, 1), (m + 112, 70, 1)):
        hide(c, rect(px - 8 * k, top, 16 * k, h - top - 34), 'verm_d', edge=1.8, rim=1.1, glow=.6)
        hide(c, notch(px - 14 * k, h - 46, 28 * k, 18, 3), 'umber', edge=1.6, rim=1)
    for a, b in ((44, m - 104), (m + 104, w - 44)):
        hide(c, rect(a, 122, b - a, 11), 'verm', edge=1.5, rim=1)
        S.roof(c, (a + b) / 2, 116, b - a - 24, 26, '#3A2A26', over=14)
    hide(c, rect(m - 122, 112, 244, 12), 'verm', edge=1.6, rim=1,
        cuts=lambda c: stroke(c, meander(m - 116, 114.4, 25, 7), 'lamp', 1, .8))
    S.roof(c, m, 56, 216, 34, '#3A2A26')
    c.restore(); stroke(c, g, 'lamp', 1.1, .8)
    who.draw(c, x + m, y + h - 22, stance, 1.0)
    c.save(); c.translate(x + m, y + 86); c.scale(1.36, 1.36); F.title_plate(s, dye)(c, 190, 44); c.restore()


def landscape(c, x, y, w, h, flip=1):
    """A pale painting for an empty part of the paper."""
    c.save(); c.new_path(); rect(x, y, w, h)(c); c.clip(); c.translate(x, y)
    S.mountains(c, [(w * .2, h * .62, w * .2), (w * .52, h * .84, w * .24), (w * .84, h * .5, w * .18)], w, h - 6,
        '#3F7A78', .5, 6,
        depth=20, rough=2, lines=3)
    S.clouds(c, [(w * .74, h * .34, 24, -flip)], 'glow', .95, 'umber')
    S.pine(c, w * (.22 if flip > 0 else .8), h - 8, 38, '#4A3426', flip, 'paper', .5)
    c.restore(); fill(c, rect(x, y + h - 2, w, 1.4), 'umber', .5)


def cloth(c, w, h):
    """A band of red cloth for a whole sentence, which the layout writes."""
    band('', 'verm')(c, w, h)


ROWS = [
    ('common_locked', 30, 30, Q.lock_seal),
    ('common_cloth', 620, 84, cloth, (150, 40, 150, 40)), ('common_board', 56, 190, board, (20, 20, 20, 20)),
    *[('paihangbang_row%d' % i, 120, 88, step(i), (20, 20, 20, 20), 14) for i in (1, 2, 3, 4)],
    *[('paihangbang_%s' % n, 86, 86, rosette_of(i + 1)) for i, n in enumerate(('1st', '2nd', '3rd'))],
    ('shenbing_rail', 876, 44, rail, (50, 20, 50, 20)),
    *[('shenbing_banner_' + n, 236, h, banner_cloth(n), None, 24) for n,
        h in (('lit', 382), ('dark', 382), ('rolled', 184))],
    ('shenbing_altar', 608, 180, altar_table), ('shenbing_scroll', 480, 570, hung_scroll), ('shenbing_torn', 230, 560,
        torn_scroll),
    ('kefu_letter', 240, 240, letter_sheet, (40, 40, 40, 40), 32), ('haoyou_card', 260, 96, visiting_card,
        (70, 30, 30, 30)),
    ('haoyou_near', 214, 78, lit_window),
    ('haoyou_shelf', 240, 22, shelf, (70, 8, 70, 8)),
    ('haoyou_talk', 52, 52, Q.round_button('ink', BUBBLE)), ('haoyou_talk_new', 52, 52,
        Q.round_button('indigo', BUBBLE)),
    ('haoyou_letters', 40, 34, chat_mark),
]

SMALL = [('paihangbang_%s' % n, 54, 54, rosette_of(i + 1)) for i, n in enumerate(('1st', '2nd', '3rd'))]

if __name__ == '__main__':
    write('res/ui/regalia', ROWS)
    write('res/ui/paihangbang', SMALL, 256)     # a sheet of its own, for screens that need no other pieces
