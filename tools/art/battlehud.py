#!/usr/bin/python3
"""Writes the sheet of the battle HUD, ui/zhandojiemian, and the shadow below figures, hs.png."""
from pieces import *
from sheet import save_picture
import goods as G
import mainui as T

LAYERS = ('verm', 'plum', 'indigo', 'jade', 'gold', 'verm_d')       # colours of a boss's health bars, 1 to 6; bar 6 is the last one to be emptied


def button_ring(r, glow=False):
    """Background of an attack button. The button's icon is 0.88 times as large. With `glow`, for the pressed button,
    there is light behind it."""
    def f(c, w, h):
        if glow:
            halo(c, 0, 0, w / 2, 'lamp', 1, .55); stroke(c, disc(0, 0, r), 'glow', 5)
            return
        stroke(c, disc(0, 0, r), 'lamp', 3); fill(c, disc(0, 0, r), 'ink')
        lit(c, disc(0, 0, r * .9), 'soot', .5, .2); stroke(c, disc(0, 0, r * .9), 'lamp', 1.1, .6)
    return f


def shade(r):
    """The dark disc over an icon during its cooldown, which shrinks clockwise."""
    return lambda c, w, h: fill(c, disc(0, 0, r), 'ink', .72)


CHAINS = both(*[moved(lambda c: (c.new_sub_path(), c.arc(0, 0, 7, 0, TAU), c.new_sub_path(),
    c.arc_negative(0, 0, 3.4, TAU, 0)), x, x * .7) for x in (-17, -6, 5, 16)])
CONDITIONS = [      # conditions for winning: name, drawing
    ('diyu', T.gate), ('yingjiu', lambda c: H(c, CHAINS, 'gold', edge=1.2)), ('tuxi', G.horn),
        ('podi', T.face('indigo', True)), ('jiandi', T.crossed(i_sword, G.sabre)),
    ('jipo', G.halberd), ('shouhu', T.paths(SKILLS['shield']())), ('chunhuo', i_lantern),
]
ROWS = [
    ('zhandojiemian_hongtiao', 196, 15, burning('verm')), ('zhandojiemian_lantiao', 150, 9, burning('indigo')),
        ('zhandojiemian_xiaoguaixuetiao', 330, 15, burning('verm')),
    *[('zhandojiemian_bossxuetiao%d' % (i + 1), 330, 15, burning(d)) for i, d in enumerate(LAYERS)],
    ('zhandojiemian_hongtiaodi', 220, 25, trough(12)), ('zhandojiemian_lantiaodi', 168, 19, trough(9)),
        ('zhandojiemian_bossxuetiaodi', 354, 25, trough(12)),
    ('zhandojiemian_xuetiaodi', 116, 18, trough()), ('zhandojiemian_xuetiao', 100, 8, burning('jade')),
        ('zhandojiemian_hongxuetiao', 100, 8, burning('verm')),
    ('zhandojiemian_jindutiaodi', 216, 18, trough()), ('zhandojiemian_jindutiao', 200, 8, burning('gold')),
    ('zhandojiemian_heidi', 200, 34, fading()),
    *[('zhandojiemian_' + n, 48, 48, lamp_mark(d, .9)) for n, d in CONDITIONS],
    ('zhandojiemian_husong', 64, 34, word('护送', 25)), ('zhandojiemian_cunhuo', 96, 48, word('存活', 40)),
        ('zhandojiemian_miao', 56, 48, word('秒', 40)),
    ('zhandojiemian_putonggongji_Normal', 108, 108, button_ring(48)),
        ('zhandojiemian_putonggongji_Selected', 120, 120, button_ring(48, True)),
    ('zhandojiemian_jineng1_Normal', 78, 78, button_ring(35)),
        ('zhandojiemian_jineng1_Selected', 92, 92, button_ring(35, True)),
    ('zhandojiemian_lengque', 72, 72, shade(33)),
    *[('zhandojiemian_' + name + suffix, 78, 42, btn_with_word(word, 17, dye, state, 6, 1.6))
        for name, word, dye in (('zidong', '自动', 'jade'), ('quxiao', '取消', 'umber'), ('tuichu', '退出', 'ink'))
        for suffix, state in STATES[:2]],
]


def shadow_of_feet():
    k = Canvas(96, 26, 3)
    k.c.translate(48, 13); k.c.scale(1, .26); halo(k.c, 0, 0, 47, 'ink', .62, .35)
    return k


if __name__ == '__main__':
    write('res/ui/zhandojiemian', ROWS)
    save_picture(shadow_of_feet(), 'res/hs.png')
