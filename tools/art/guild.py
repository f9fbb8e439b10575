#!/usr/bin/python3
"""Writes ui/guild, ui/guildgifts, ui/guildpackets and ui/lianmeng with the frames of the guild's screens, and their
backgrounds. Each frame is drawn around its middle by a function f(c, w, h)."""
import sys
from regalia import *
import icons as I
import skills as K
import scenery as S
from backdrops import HIGH, LEFT, W, layers, painted
from duels import within
from pieces import icon, plaque, round_button, write
from sheet import save_picture

POSTS = ('gold', 'verm', 'plum', 'indigo', 'jade', 'umber')  # the colour of each post in the guild, from the chief down
PENCIL = moved(both(taper([(-9, 9), (8, -8)], [3.4, 7]), taper([(-12, 12), (-8, 8)], [.6, 3])), 0, 0, 0, 1.5, 1.5)


# ---------------------------------------------------------------- the hall

def standard(c, w, h):
    """A standard, on which the guild's name is written downwards."""
    x, y, fw, fh = 26 - w / 2, 26 - h / 2, w - 52, h - 74
    q = poly([(x, y), (x + fw, y), (x + fw, y + fh), (x + fw * .75, y + fh - 26), (0, y + fh + 26),
        (x + fw * .25, y + fh - 26), (x, y + fh)])
    layer(c, lambda g: fill(g, q, '#FFB648'), blur=20, alpha=.7)
    hide(c, q, 'verm', edge=3.2, rim=1.8, glow=.5)
    stroke(c, rect(x + 13, y + 13, fw - 26, fh - 60), 'lamp', 1.5, .9)
    n = int((fw - 44) / 13.8)
    stroke(c, meander(-n * 6.9, y + 22, n, 12), 'lamp', 1.4, .85)
    pole(c, y - 2, w - 8)


def pole(c, y, w):
    hide(c, notch(-w / 2, y - 10, w, 20, 6), 'umber', edge=2.4, rim=1.4, glow=.5)
    for s in (1, -1):
        hide(c, disc(s * (w / 2 - 4), y, 13), 'gold', edge=1.8, rim=1.1)


def pennant(c, w, h):
    """The pennant of the guild selected in the list, with paper for its description."""
    top = 14 - h / 2
    q, r = [poly([(-a, top + b), (a, top + b), (a, top + d), (0, top + e), (-a, top + d)]) for a, b, d, e in
        ((150, 0, 336, 380), (130, 66, 324, 360))]
    layer(c, lambda g: fill(g, q, '#FFB648'), blur=16, alpha=.6)
    hide(c, q, 'verm', edge=3.2, rim=1.8, glow=.5)
    paper(c, r, 'glow', 'paper', 'clay'); stroke(c, r, 'ink', 1.6)
    pole(c, top, w)


def tally(dye, on=True):
    """The wooden tag of a post in the guild; the layout writes the post's name."""
    def f(c, w, h):
        q = notch(3 - w / 2, 10 - h / 2, w - 6, h - 14, 7)
        if on:
            layer(c, lambda g: fill(g, q, 'lamp'), blur=10, alpha=.8)
        hide(c, disc(0, 10 - h / 2, 8), dye if on else 'umber', edge=1.8, rim=1.1)
        fill(c, disc(0, 9 - h / 2, 3), 'ink')
        hide(c, q, dye if on else '#4A342A', edge=2.4, rim=1.4 if on else .8, glow=.5 if on else .12,
            cuts=lambda c: stroke(c, notch(9 - w / 2, 17 - h / 2, w - 18, h - 28, 6), 'lamp', 1.2, .7))
    return f


def post(dye):
    return lambda c, w, h: hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 4), dye, edge=1.6, rim=1, glow=.5, depth=.3)


def pledge(on):
    """A folded letter: the application of a player who wants to join the guild."""
    def f(c, w, h):
        q = rect(3 - w / 2, 4 - h / 2, w - 6, h - 8)
        shadow(c, q, 5, .35, 3)
        stroke(c, q, 'lamp', 2.4)
        paper(c, q, 'glow' if on else '#F1DFB8', 'paper' if on else '#D9BF90', 'clay' if on else '#9A7A54')
        stroke(c, q, 'ink', 2.2)
        for i in range(1, 6):
            fill(c, rect(3 - w / 2 + i * (w - 6) / 6, 5 - h / 2, 1.2, h - 10), 'umber', .22)
            fill(c, rect(4.2 - w / 2 + i * (w - 6) / 6, 5 - h / 2, 3, h - 10), 'glow', .5)
        fill(c, rect(3 - w / 2, 4 - h / 2, 10, h - 8), 'verm')
    return f


def door(leaves, on):
    """A door for the three ways to join a guild: half open, open or closed. `leaves` is how far its wings reach."""
    def f(c, w, h):
        dw, dh = 172, 206
        top, wide = -dh / 2, (dw - 28) / 2
        if on:
            halo(c, 0, 0, 130, '#FFB648', .9, .2)
        hide(c, notch(-dw / 2, top, dw, dh, 8), 'verm_d' if on else 'soot', edge=3, rim=1.6 if on else .8,
            glow=.4 if on else .1)
        g = rect(14 - dw / 2, top + 16, dw - 28, dh - 16)
        paper(c, g, '#FFF8E2', '#FBD08A', '#C2622E')
        if not on:
            fill(c, g, 'umber', .35)
        for s in (1, -1):
            a = s * (dw / 2 - 14)
            b = a - s * wide * leaves
            leaf = poly([(a, top + 16), (b, top + 16 + (1 - leaves) * 20), (b, top + dh - (1 - leaves) * 16), (a, top + dh)])
            hide(c, leaf, 'verm' if on else '#6A3A2A', edge=2.2, rim=1, glow=.4 if on else .12,
                cuts=lambda c, a=a, s=s: fill(c, dots([(a - s * wide * leaves * u, top + 44 + v * 40)
                for u in (.28, .68) for v in range(4)], 3.4), 'gold' if on else 'dusk'))
        if leaves == 1:
            hide(c, notch(-40, -9, 80, 18, 4), 'umber', edge=2, rim=1)
        hide(c, notch(-dw / 2 - 8, top + dh - 2, dw + 16, 14, 4), 'umber', edge=2, rim=1.1)
    return f


def gate(c, w, h):
    """A gate whose board is empty, for a new guild."""
    c.translate(0, -h / 2)
    for s in (1, -1):
        for dx, top, k in ((330, 178, .9), (196, 114, 1.1)):
            px = s * dx
            hide(c, rect(px - 15 * k, top, 30 * k, 470 - top), 'verm', edge=3, rim=1.6, glow=.5)
            hide(c, notch(px - 26 * k, 434, 52 * k, 44, 5), 'umber', edge=2.6, rim=1.3, glow=.3)
        hide(c, rect(min(s * 200, s * 340), 200, 140, 20), 'verm_d', edge=2.4, rim=1.3, glow=.4)
        S.roof(c, s * 272, 190, 150, 46, '#3A2A26', over=26)
        S.hung_lantern(c, s * 264, 226, 20, 22)
    hide(c, rect(-226, 238, 452, 20), 'verm_d', edge=2.8, rim=1.5, glow=.4,
        cuts=lambda c: stroke(c, meander(-208, 242, 33, 11), 'lamp', 1.3, .8))
    hide(c, rect(-226, 104, 452, 20), 'verm_d', edge=2.8, rim=1.5, glow=.4)
    S.roof(c, 0, 96, 430, 66, '#3A2A26', over=44)
    hide(c, notch(-186, 122, 372, 120, 9), 'indigo_d', edge=4, rim=2.2, glow=.5)
    stroke(c, notch(-174, 134, 348, 96, 8), 'gold', 3)


# ---------------------------------------------------------------- donations and rewards

def merit_chest(c, w, h):
    """An iron chest with a slot for donations."""
    c.translate(0, -6)
    ground_shadow(c, 0, 112, 170)
    hide(c, notch(-170, -60, 340, 172, 8), 'verm_d', edge=4, rim=2, glow=.6,
        cuts=lambda c: (stroke(c, notch(-156, -46, 312, 144, 7), 'lamp', 1.4, .7),
        [fill(c, rect(dx, -66, 22, 190), 'gold') for dx in (-128, 106)],
        [stroke(c, rect(dx, -66, 22, 190), 'ink', 2) for dx in (-128, 106)],
        fill(c, dots([(dx + 11, dy) for dx in (-128, 106) for dy in (-34, 10, 54, 94)], 4), 'ink')))
    hide(c, poly([(-150, -110), (150, -110), (184, -58), (-184, -58)]), 'verm', edge=3.6, rim=2, glow=.6)
    hide(c, poly([(-64, -90), (64, -90), (72, -76), (-72, -76)]), 'ink', rim=1.4)
    halo(c, 0, -84, 90, '#FFB648', .7)


def falling(draw):
    """Money that falls into the chest."""
    def f(c, w, h):
        for dx, dy, s in ((-54, -20, 44), (-12, -56, 52), (44, -16, 46), (18, 18, 40)):
            halo(c, dx, dy, s * .9, 'lamp', .8)
            c.save(); c.translate(dx, dy); c.scale(s / 64, s / 64); draw(c); c.restore()
    return f


def manual(on=True):
    """A hanging book about a skill of the guild."""
    def f(c, w, h):
        q, r = rect(12 - w / 2, 16 - h / 2, w - 24, h - 32), rect(24 - w / 2, 40 - h / 2, w - 48, h - 80)
        shadow(c, q, 14, .7, 6)
        stroke(c, q, 'lamp', 2.6 if on else 1.4, 1 if on else .5); fill(c, q, 'indigo_d' if on else 'soot')
        if on:
            paper(c, r, 'glow', 'paper', 'clay')
        else:
            wash(c, r, '#5A4636', '#3A2A20')
        stroke(c, r, 'ink', 2)
        for y in (16 - h / 2, h / 2 - 16):
            hide(c, notch(2 - w / 2, y - 11, w - 4, 22, 6), 'verm' if on else 'umber', edge=2.4, rim=1.3,
                glow=.4 if on else .1)
            for s in (1, -1):
                hide(c, disc(s * (w / 2 - 4), y, 12), 'gold' if on else 'umber', edge=1.8, rim=1)
    return f


def censer(c, w, h):
    y = h / 2 - 42
    for k in range(3):
        stroke(c, spline([(k * 9 - 9, y - 8), (16 + k * 9, y - 58), (-14 + k * 6, y - 108), (12 + k * 12, y - 164 - k * 14)],
            False), 'glow', 5 - k, .35)
        hide(c, rect(k * 10 - 11, y - 24, 3.6, 26), 'verm', edge=1, rim=.5)
    hide(c, spline([(-40, y, 1), (40, y, 1), (30, y + 38), (-30, y + 38)]), 'gold', edge=2.6, rim=1.5, glow=.5,
        cuts=lambda c: fill(c, cloud(0, y + 18, 16, 1, .24), 'ink'))


def storeroom(c, w, h):
    """An open storeroom with two boards, for the guild's welfare."""
    x, y, w, h = -320, -235, 640, 470
    for s in (1, -1):
        cx = s * (w / 2 + 46)
        hide(c, poly([(cx - s * 44, y + 4), (cx + s * 42, y - 20), (cx + s * 42, y + h + 20), (cx - s * 44, y + h - 4)]),
            'verm_d', edge=3, rim=1.6, glow=.4, cuts=lambda c, cx=cx, s=s: fill(c,
            dots([(cx + s * u, y + 50 + v * 74) for u in (-22, 18) for v in range(6)], 5), 'gold'))
    hide(c, notch(x - 8, y - 14, w + 16, h + 28, 10), 'verm', edge=3.4, rim=1.8, glow=.3)
    wash(c, rect(x + 10, y + 4, w - 20, h - 8), '#5E3E2A', '#2A1710')
    for yy in (y + 198, y + 420):
        hide(c, notch(x + 12, yy, w - 24, 20, 4), 'clay', edge=2.4, rim=1.4, glow=.6)


# ---------------------------------------------------------------- red packets

def envelope(w, h, opened=False):
    """A red packet with its flap and seal. If `opened`, the flap stands up."""
    def f(c, *_):
        y = 12 if opened else 0
        q, top = notch(-w / 2, y - h / 2, w, h, 10), y - h / 2
        layer(c, lambda g: fill(g, q, '#FFB648'), blur=14, alpha=.7)
        if opened:
            hide(c, spline([(6 - w / 2, top + 4, 1), (-w * .3, top - h * .16), (0, top - h * .24), (w * .3, top - h * .16),
                (w / 2 - 6, top + 4, 1)]), 'verm_d', edge=3, rim=1.6, glow=.3)
            fill(c, rect(10 - w / 2, top - 2, w - 20, 14), 'ink')
        hide(c, q, 'verm', edge=3.4, rim=2, glow=.5)
        stroke(c, notch(9 - w / 2, top + 9, w - 18, h - 18, 8), 'gold', 2)
        for s in (1, -1):
            fill(c, moved(cloud(w * .28, h * .36, w * .13, 1, .22), 0, y, 0, s, 1), 'gold', .7)
        if not opened:
            hide(c, spline([(3 - w / 2, top + 3, 1), (w / 2 - 3, top + 3, 1), (w * .3, top + h * .22), (0, top + h * .32),
                (-w * .3, top + h * .22)]), 'verm', edge=2.8, rim=1.4, glow=.3)
            seal(c, top + h * .32, w * .17)
    return f


def seal(c, y, r):
    hide(c, both(rosette(0, y, r * 1.2, 12, .62, .6), disc(0, y, r)), 'gold', edge=1.6 if r > 12 else 1, rim=1.1, glow=.9,
        depth=.2)
    if r > 12:
        text(c, '福', 0, y, r * 1.06, 'ink', .5)


def pocket(c, w, h):
    """The front of a red packet, with a slip of paper that sticks out."""
    f = poly([(-276, 8 - h / 2), (0, 74 - h / 2), (276, 8 - h / 2), (276, 194 - h / 2), (-276, 194 - h / 2)])
    layer(c, lambda g: fill(g, f, '#FFB648'), blur=12, alpha=.5)
    hide(c, f, 'verm', edge=3.4, rim=2, glow=.5)
    stroke(c, poly([(-262, 26 - h / 2), (0, 90 - h / 2), (262, 26 - h / 2), (262, 180 - h / 2), (-262, 180 - h / 2)]), 'gold', 2)
    for s in (1, -1):
        fill(c, moved(cloud(190, 140 - h / 2, 36, 1, .22), 0, 0, 0, s, 1), 'gold', .7)
    seal(c, 122 - h / 2, 37)


def lying(on, sealed):
    """A red packet in a row of the list, with its flap at the left."""
    def f(c, w, h):
        x, y = -w / 2, -h / 2
        q = notch(x, y, w, h, 8)
        if on:
            layer(c, lambda g: fill(g, q, '#FFB648'), blur=6, alpha=.9)
        stroke(c, q, 'lamp', 9 if on else 2)
        hide(c, q, ('verm' if on else 'verm_d') if sealed else '#8A4A34' if on else '#5A3226', edge=3, rim=0,
            glow=.45 if on else .15)
        stroke(c, notch(x + 7, y + 7, w - 14, h - 14, 7), 'gold', 1.4, .9 if sealed else .4)
        hide(c, spline([(x + 3, y + 3, 1), (x + 70, y + 16), (x + 96, 0), (x + 70, -y - 16), (x + 3, -y - 3, 1)]),
            'verm_d' if sealed else '#4A2A20', edge=2.2, rim=1.1, glow=.3)
    return f


def gold_bar(c, w, h):
    hide(c, poly([(2 - w / 2, h / 2 - 2), (9 - w / 2, 2 - h / 2), (w / 2 - 9, 2 - h / 2), (w / 2 - 2, h / 2 - 2)]), 'gold',
        edge=2, rim=1.1, glow=.8)


# ---------------------------------------------------------------- backgrounds

def place(c, name, x, shade='#24100A', dark=.5, front=False):
    """Draws a map of the game as a darkened background; `x` is the position of the camera."""
    wide = dict(sky=1500, far=1840, mid=2320)
    at = {which: -int(x * (w - W) / (2880 - W)) for which, w in wide.items()}
    c.save(); layers(c, name, {**at, 'near': -x, **({'front': -x} if front else {})}); c.restore()
    fill(c, rect(-LEFT, 0, W, HIGH), shade, dark)


def floor_shade(c, y, a, colour='#1C0C06'):
    g = cairo.LinearGradient(0, y, 0, HIGH)
    for t, k in ((0, 0), (.6, a), (1, a)):
        g.add_color_stop_rgba(t, *fade(colour, k))
    c.set_source(g); c.rectangle(-LEFT, y, W, HIGH - y); c.fill()


def guild_hall(c):
    place(c, 'hall', 878, dark=.4); floor_shade(c, 460, .72)


def pass_at_dusk(c):
    place(c, 'pass', 1478, dark=.62)


def site(c):
    """The background for founding a guild."""
    place(c, 'pass', 278, dark=.46); halo(c, 480, 300, 460, '#FFD98E', .75, .25)


def temple(c):
    c.save(); c.translate(0, -40); place(c, 'temple', 1200); c.restore()
    wash(c, rect(-LEFT, HIGH - 41, W, 42), 'soot', 'ink'); floor_shade(c, 440, 1)
    halo(c, 480, 230, 430, '#FFD98E', .85, .25)


def packet_tree(c):
    """A tree with red packets in front of the guild's hall."""
    place(c, 'town', 1478, dark=.55)
    c.save(); c.translate(-88, 0)
    halo(c, 520, 240, 460, '#FFB648', .75, .25); ground_shadow(c, 520, 560, 130)
    boughs = [([(486, 370), (380, 300), (270, 284), (170, 236)], [26, 18, 12, 3]),
        ([(514, 300), (620, 232), (740, 226), (850, 176)], [24, 18, 11, 3]),
        ([(512, 230), (430, 150), (330, 128), (256, 84)], [18, 12, 8, 2]),
        ([(516, 220), (600, 130), (690, 110), (770, 66)], [16, 12, 8, 2]), ([(380, 300), (320, 240), (290, 196)], [10, 7, 2]),
        ([(640, 228), (700, 170), (724, 150)], [10, 7, 2])]
    trunk = both(taper([(504, 556), (516, 460), (476, 350), (520, 230), (498, 150), (520, 84)], [58, 44, 36, 26, 12, 2]),
        *[taper([(504, 520), (504 + dx * .5, 548), (504 + dx, 562)], [34, 18, 2]) for dx in (-76, -40, 24, 50)])
    g = both(trunk, *[taper(p, w) for p, w in boughs])
    stroke(c, g, 'lamp', 3, .9); fill(c, g, '#2A140C')
    rnd = random.Random(4)
    for p, w in boughs:
        for x, y in curve(p, 8)[3:]:
            for k in range(2):
                px, py, r = x + rnd.uniform(-20, 20), y + rnd.uniform(-16, 12), rnd.uniform(6, 11)
                hide(c, rosette(px, py, r, 5, .7, .2), 'verm' if k else '#F0907A', edge=1.1, rim=.5, glow=.6)
                fill(c, disc(px, py, r * .22), 'lamp')
    for x, y0, y, s in ((206, 246, 338, 66), (316, 290, 430, 74), (676, 226, 350, 76), (806, 196, 300, 64),
        (286, 100, 176, 50), (720, 92, 166, 50), (500, 200, 350, 152)):
        stroke(c, poly([(x, y0), (x, y - s * .66)], False), 'ink', 3.4)
        stroke(c, poly([(x, y0), (x, y - s * .66)], False), 'verm', 1.8)
        c.save(); c.translate(x, y); envelope(s, s * 1.32)(c); c.restore()
        hide(c, taper([(x, y + s * .66), (x, y + s * 1.02)], [3, s * .12]), 'gold', edge=1.2, rim=.8)
    c.restore()


PLACES = dict(guild=guild_hall, guild_list=pass_at_dusk, guild_site=site, guild_temple=temple, guild_tree=packet_tree)
GUILD = [
    ('guild_standard', 310, 476, within(standard, 270, 436)), ('guild_pennant', 384, 450, within(pennant, 344, 410)),
    *[('guild_post%d' % (i + 1), 84, 34, post(dye)) for i, dye in enumerate(POSTS)],
    *[('guild_tally%d' % (i + 1), 108, 212, within(tally(dye), 88, 192)) for i, dye in enumerate(POSTS)],
    ('guild_tally', 96, 192, within(tally('umber', False), 76, 172)),
    ('guild_pledge', 200, 56, pledge(False), (40, 10, 20, 10), 6), ('guild_pledge_on', 200, 56, pledge(True), (40, 10, 20, 10), 6),
    *[('guild_door%d%s' % (i + 1, s), 260, 280, door(k, bool(s)))
        for i, k in enumerate((.62, .22, 1)) for s in ('', '_on')],
]
GIFTS = [
    ('guild_chest', 400, 260, merit_chest), ('guild_coins', 200, 214, falling(I.coin)), ('guild_ingots', 200, 214, falling(I.ingot)),
    ('guild_manual', 284, 468, within(manual(), 244, 428)),
    ('guild_manual_off', 284, 468, within(manual(False), 244, 428)),
    ('guild_censer', 100, 230, censer),
    ('guild_store', 830, 520, storeroom), ('guild_bell', 130, 130, icon(K.bell)), ('guild_drum', 130, 130, icon(I.drum)),
    ('guild_disc', 108, 108, Q.ring_pane), ('guild_rail', 190, 44, rail), ('guild_book', 630, 336, lambda c, w, h: open_book(c, 550, 256, .5)),
    ('guild_light', 300, 300, lambda c, w, h: halo(c, 0, 0, 150, '#FFB648', .9, .2)),
    ('guild_flag', 46, 46, icon(lambda c: I.banner(c, 'verm', '盟'))),
]
HOME = [
    ('guild_table', 900, 170, altar_table),
    *[('guild_to_' + n, 86, 86, icon(d)) for n, d in (('welfare', I.chest), ('skills', I.book), ('shop', I.ingot), ('packets', I.packet))],
    ('guild_write', 44, 44, round_button('indigo', PENCIL)),
    ('guild_sign', 250, 54, plaque('ink', 23)), ('guild_sign_on', 250, 54, plaque('verm', 23)),
]
PACKETS = [
    *[('packet_row%s%s' % (a, b), 200, 112, lying(bool(b), not a), (104, 20, 30, 20), 8) for a in ('', '_open') for b in ('', '_on')],
    ('packet_sealed', 140, 170, envelope(106, 132)), ('packet_open', 140, 200, envelope(106, 132, True)),
    ('packet_won', 340, 440, envelope(300, 300, True)), ('packet_pocket', 580, 220, pocket), ('packet_taken', 74, 74, Q.stamp('已抢', 'verm')),
    ('packet_bar', 60, 28, gold_bar, (12, 4, 12, 4)),
]
WINE = [*[('lianmeng_' + n, 150, 150, icon(F.jar(d, s))) for n, s, d in (('nierhong', '红', 'jade'), ('bailixiang', '香', 'indigo'),
    ('qianrizui', '醉', 'gold'))], *[('lianmeng_di%dming' % i, 46, 44, rosette_of(i)) for i in (1, 2, 3)]]

if __name__ == '__main__':
    chosen = sys.argv[1:] or ['guild', 'guildgifts', 'guildpackets', 'lianmeng', 'gate', 'altar', *PLACES]
    for stem, rows in (('guild', GUILD + HOME), ('guildgifts', GIFTS), ('guildpackets', PACKETS), ('lianmeng', WINE)):
        if stem in chosen:
            write('res/ui/' + stem, rows, 256)
    for name, w, h, draw in (('gate', 780, 490, gate), ('altar', 1060, 300, altar_table)):
        if name in chosen:
            p = Canvas(w, h, 2); p.c.translate(w / 2, h / 2); draw(p.c, w, h)
            save_picture(p, 'res/images/guild_%s.png' % name)
    for name in PLACES:
        if name in chosen:
            painted(PLACES[name], 'res/images/background/%s.jpg' % name, 1.5 if name == 'guild_list' else 1.8, quality=84)
