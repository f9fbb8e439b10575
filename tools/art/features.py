#!/usr/bin/python3
"""Writes the small sheets of single features: features.py [SHEET ...]. Each frame is a row in the table of its
sheet."""
import sys
from pieces import *
import goods as G
import icons as I
import mainui as T
import portraits
import skills as K
from screenpieces import seal

NORMAL = (('_Normal', 'normal'), ('_Selected', 'pressed'))


def t(name, s, size=24, colour='glow', low='lamp', pad=14):
    """The table row of a frame that shows a word. The frame is as wide as the word."""
    w = text_width(Canvas(8, 8).c, s, size) + pad
    return name, math.ceil(w), math.ceil(size * 1.42), word(s, size, colour, low)


def tag(name, s, dye='verm', size=16):
    w = text_width(Canvas(8, 8).c, s, size) + 20
    return name, math.ceil(w), size + 12, label(s, size, dye)


def picture(name, draw, size=80):
    return name, size, size, icon(draw, 1.0)


def worded(name, s, dye, w=110, h=46, size=19):
    """The table rows of a button with a word on it, normal and pressed."""
    return [(name + suffix, w, h, btn_with_word(s, size, dye, state)) for suffix, state in NORMAL]


def shade_of(draw):
    """The silhouette of a drawing, for an empty slot."""
    def f(c, w, h):
        layer(c, lambda g: (g.scale(w / 64, w / 64), draw(g)), alpha=1)
        c.set_operator(cairo.OPERATOR_IN); use(c, 'umber', .75); c.paint(); c.set_operator(cairo.OPERATOR_OVER)
    return f


def faint(draw):
    """A pale drawing on paper, for an empty slot."""
    return lambda c, w, h: layer(c, lambda g: (g.scale(w / 64, w / 64), draw(g)), alpha=.5)


# ---------------------------------------------------------------- objects

def box(dye, opened=False):
    """A treasure chest, whose colour shows its value."""
    def f(c):
        H(c, notch(-24, -2, 48, 25, 3), dye, glow=.5,
            cuts=lambda c: [fill(c, rect(x, -6, 5, 30), 'gold') for x in (-19, 14)])
        if opened:
            halo(c, 0, -6, 30, 'glow', 1)
            H(c, spline([(-23, -6, 1), (-27, -25, 1), (27, -25, 1), (23, -6, 1)]), mix(dye, 'ink', .45), edge=1.7)
            H(c, rect(-25, -6, 50, 6), 'ink', edge=1)
            for x, y in ((-11, -8), (0, -11), (11, -8)):
                H(c, disc(x, y, 5.4), 'gold', edge=1.2, glow=.8)
            return
        H(c, spline([(-25, -3, 1), (-23, -17), (-15, -22), (15, -22), (23, -17), (25, -3, 1)]), dye, glow=.5,
            cuts=lambda c: [fill(c, rect(x, -24, 5, 22), 'gold') for x in (-19, 14)])
        H(c, rect(-26, -5, 52, 5), 'ink', edge=1); H(c, disc(0, -1, 7.4), 'gold'); fill(c, disc(0, -2, 2.4), 'ink')
    return f


def open_letter(c):
    H(c, poly([(-25, -8), (0, -27), (25, -8)]), 'paper', glow=.1, depth=.4)
    H(c, rect(-19, -19, 38, 26), 'glow', glow=.2, depth=.1,
        cuts=lambda c: [stroke(c, poly([(-13, y), (13, y)], False), 'umber', 1.6) for y in (-12, -6, 0)])
    H(c, poly([(-25, -8), (0, 9), (25, -8), (25, 18), (-25, 18)]), 'white', glow=.1, depth=.3,
        cuts=lambda c: [stroke(c, poly([(s * 25, 18), (s * 6, 5)], False), 'ink', 1.2) for s in (-1, 1)])


def die(c):
    H(c, poly([(0, -26), (23, -14), (0, -2), (-23, -14)]), 'glow', glow=.2, depth=.1,
        cuts=lambda c: fill(c, moved(disc(0, 0, 5), 0, -14, 0, 1, .55), 'verm'))
    H(c, poly([(-23, -14), (0, -2), (0, 25), (-23, 13)]), 'white', glow=.1, depth=.2,
        cuts=lambda c: fill(c, dots([(-17, -2), (-6, 14)], 2.8), 'ink'))
    H(c, poly([(23, -14), (0, -2), (0, 25), (23, 13)]), 'white', glow=.1, depth=.45,
        cuts=lambda c: fill(c, dots([(18, -4), (11.5, 6), (5, 15)], 2.6), 'ink'))


def lot_cup(c, k=1.0, out=None):
    """A bamboo cup with the sticks of fortune."""
    c.save(); c.scale(k, k)
    for i, (x, a, l) in enumerate(((-11, -16, 40), (-5, -7, 46), (1, 0, 43), (7, 8, 47), (12, 17, 39))):
        H(c, moved(notch(-3.4, -l, 6.8, l, 2), x, 0, a), 'clay', edge=1.3, rim=.8, glow=.9,
            cuts=lambda c, x=x, a=a, l=l: fill(c, moved(rect(-4, -l, 8, 9), x, 0, a), 'verm'))
    H(c, spline([(-20, -8, 1), (20, -8, 1), (17, 30, 1), (-17, 30, 1)]), 'indigo', edge=2, glow=.5,
        cuts=lambda c: (stroke(c, poly([(-22, 0), (22, 0)], False), 'lamp', 2), text(c, '签', 0, 14, 17, 'glow', .5)))
    c.restore()


def two_dice(on):
    def f(c, w, h):
        c.scale(w / 64, w / 64)
        if on:
            halo(c, 0, 0, 32, 'lamp', .9)
        for x, y in ((-13, -7), (12, 8)):
            c.save(); c.translate(x, y); c.scale(.58, .58); die(c); c.restore()
    return f


def basin(c):
    for x, y in ((-9, -9), (9, -9), (0, -14), (-15, -3), (15, -3), (0, -4)):
        H(c, disc(x, y, 6.4), 'gold', edge=1.3, glow=.8)
    H(c, spline([(-26, -3, 1), (26, -3, 1), (18, 18), (8, 22, 1), (-8, 22, 1), (-18, 18)]), 'jade', glow=.5,
        cuts=lambda c: fill(c, cloud(0, 11, 14, w=.26), 'lamp'))


def hand(fingers):
    """A hand that shows paper, scissors or rock, depending on the number of stretched fingers."""
    def f(c):
        if fingers == 5:
            return H(c, SKILLS['palm'](), SKIN, glow=.3, edge=2)
        if fingers == 2:
            c.translate(0, 9); c.scale(.86, .86)
            for a in (-15, 15):
                H(c, moved(notch(-5, -40, 10, 42, 4.6), a * .3, 2, a), SKIN, glow=.3, edge=1.8)
        H(c, spline([(-16, 0), (-11, -9), (12, -9), (18, 0), (16, 17), (8, 25, 1), (-9, 25, 1), (-16, 15)]), SKIN,
            glow=.3, edge=2, cuts=lambda c: [stroke(c, spline([(x, -8), (x + 1, 2)], False), 'ink', 1.8)
            for x in ((-6, 2, 10) if fingers == 0 else (6,))])
        H(c, notch(-17, 4, 22, 8, 3.6), SKIN, glow=.3, edge=1.7)
    return f


def jar(dye, s):
    def f(c):
        H(c, spline([(-8, -16, 1), (8, -16, 1), (20, -2), (16, 18), (8, 24, 1), (-8, 24, 1), (-16, 18), (-20, -2)]),
            dye, glow=.6)
        H(c, poly([(0, -10), (13, 4), (0, 18), (-13, 4)]), 'verm', edge=1.3, cuts=lambda c: None)
        text(c, s, 0, 4, 14, 'glow', .5, outline='ink', ow=1)
        H(c, spline([(-11, -22, 1), (0, -26), (11, -22, 1), (9, -14, 1), (-9, -14, 1)]), 'verm', edge=1.4)
    return f


def camp(c):
    H(c, spline([(0, -22, 1), (24, 18, 1), (-24, 18, 1)]), 'verm', glow=.5,
        cuts=lambda c: (fill(c, poly([(0, -6), (8, 20), (-8, 20)]), 'ink'),
        [stroke(c, poly([(0, -22), (x, 20)], False), 'lamp', 1.1) for x in (-16, 16)]))
    for x in (-26, -19, 19, 26):
        H(c, poly([(x - 3, 24), (x - 3, 8), (x, 3), (x + 3, 8), (x + 3, 24)]), 'umber', edge=1.2)
    c.save(); c.translate(8, -24); c.scale(.34, .34); banner(c, 'verm', '匪'); c.restore()


def temple(c):
    H(c, rect(-17, -2, 34, 24), 'clay', glow=.4,
        cuts=lambda c: (fill(c, rect(-6, 5, 12, 20), 'ink'), [fill(c, rect(x, 4, 7, 8), 'lamp') for x in (-15, 8)]))
    H(c, spline([(-30, -4, 1), (-16, -6), (-10, -18, 1), (10, -18, 1), (16, -6), (30, -4, 1), (24, 3), (-24, 3)]),
        'indigo', edge=1.6, cuts=lambda c: [stroke(c, poly([(x * .5, -18), (x, 4)], False), 'lamp', 1)
        for x in range(-20, 21, 8)])
    H(c, rect(-22, 20, 44, 5), 'umber', edge=1)


def fortress(c):
    T.gate(c)


def city(n):
    """A city of the guild battle; 1 is the smallest, 6 the largest."""
    def f(c, w, h):
        c.scale(w / 130, w / 130)
        hide(c, spline([(-58, 34), (-30, 22), (30, 22), (58, 34), (32, 46), (-32, 46)]), 'clay', edge=1.8, rim=1.2,
            glow=.6)
        for i in range((1, 2, 3, 3, 4, 5)[n - 1]):
            x = (0, -30, 30, -48, 48)[i]
            c.save(); c.translate(x, 8 + abs(x) * .18); c.scale(1.1 - abs(x) * .008, 1.1 - abs(x) * .008)
            (T.tower if i == 0 and n > 3 else T.gate if i < 3 else temple)(c); c.restore()
    return f


def heap(n):
    """A heap of gold, larger for more expensive offers."""
    def f(c, w, h):
        c.scale(w / 92, w / 92)
        if n > 6:
            c.scale(1.3, 1.3)
            return G.card(c, 'verm' if n == 7 else 'gold', '月')
        if n == 6:
            c.save(); c.translate(0, 12); c.scale(1.25, 1.25); box('verm', True)(c); c.restore()
        if n > 3:
            halo(c, 0, 0, 44, 'lamp', .8)
        for x, y in ((0, 14), (-24, 14), (24, 14), (-12, -3), (13, -3), (0, -20))[:(1, 2, 3, 5, 6, 3)[n - 1]]:
            c.save(); c.translate(x * (.6 if n == 6 else 1), y - (14 if n == 6 else 0)); c.scale(.72, .72); ingot(c)
            c.restore()
    return f


def badge_3v3(n):
    def f(c, w, h):
        c.scale(w / 110, w / 110)
        dye = ('umber', 'jade', 'indigo', 'plum', 'gold')[n - 1]
        for s in (1, -1):
            for i in range(n):
                H(c, moved(spline([(0, 0, 1), (7, -13), (0, -30, 1), (-7, -13)]), s * 20, 18, s * (28 + 24 * i)),
                    'gold', edge=1.3)
        H(c, SKILLS['shield'](), dye, edge=2.4, glow=.5) if n < 3 else (c.save(), c.scale(1.3, 1.3),
            H(c, SKILLS['shield'](), dye, edge=2.4, glow=.5), c.restore())
        c.save(); c.translate(0, -2); c.scale(.5 + .05 * n, .5 + .05 * n); i_lantern(c); c.restore()
    return f


def wings(dye, tip):
    """A pair of wings as an icon."""
    def f(c):
        c.scale(.93, .93)
        for s in (1, -1):
            for i, (a, l) in enumerate(((136, 17), (115, 23), (95, 28), (76, 31), (58, 31))):
                H(c, moved(spline([(-3, 0, 1), (-5, -l * .55), (0, -l, 1), (5, -l * .55), (3, 0, 1)]), s * 3, 9,
                    s * a), dye if i % 2 else tip, edge=1.2, glow=.4)
        H(c, disc(0, 8, 5), 'gold', edge=1.3)
    return f


def title_plate(s, dye):
    """The plate of a title, which is shown above a player's name."""
    def f(c, w, h):
        for k in (1, -1):
            g = moved(spline([(w * .30, -9, 1), (w * .40, -11), (w * .48, -2, 1), (w * .40, 6), (w * .30, 9, 1)]), 0,
                0, 0, k, 1)
            hide(c, g, 'ink', rim=1,
                cuts=lambda c, k=k: fill(c, moved(curl(w * .38, -1, 5, w=.32), 0, 0, 0, k, 1), 'lamp'))
        hide(c, notch(-w * .33, 3 - h / 2, w * .66, h - 6, 6), dye, edge=2, rim=1.2, glow=.5,
            cuts=lambda c: stroke(c, notch(5 - w * .33, 8 - h / 2, w * .66 - 10, h - 16, 4), 'lamp', 1, .8))
        text(c, s, 0, 0, 18, 'glow', .5, outline='ink', ow=1.6, space=2)
    return f


def figure(id, glow=False):
    """A button with the round portrait of a hero."""
    def f(c, w, h):
        if glow:
            halo(c, 0, 0, w / 2, 'lamp', 1, .8); fill(c, disc(0, 0, w / 2 - 3), 'verm')
        p = portraits.head(id).s
        k = (w - (16 if glow else 8)) / p.get_width()
        c.scale(k, k); c.set_source_surface(p, -p.get_width() / 2, -p.get_height() / 2); c.paint()
    return f


def pip(on):
    """One lantern in a row that shows a general's ability."""
    def f(c, w, h):
        q = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 5)
        if on:
            hide(c, q, 'verm', edge=1.8, rim=1, glow=.8, depth=.2)
            fill(c, moved(disc(0, 0, 1), 0, 0, 0, 6, 4), 'lamp', .8)
        else:
            stroke(c, q, 'umber', 1.6); fill(c, q, 'soot')
    return f


# Two dice, for the button that chooses a random name
DICE = both(lambda c: (notch(-20, -8, 24, 24, 4)(c), *[(c.new_sub_path(), c.arc_negative(x, y, 2.6, TAU, 0)) for x,
    y in ((-14, -2), (-8, 4), (-2, 10))]),
    lambda c: (notch(0, -20, 20, 20, 4)(c), c.new_sub_path(), c.arc_negative(10, -10, 3.2, TAU, 0)))


def statue(dye):
    """The icon on the small map for the stone that holds the flag."""
    return lambda c: (H(c, notch(-14, 12, 28, 12, 3), 'ash', edge=1.4),
        H(c, spline([(-10, 12, 1), (-12, -8), (0, -24), (12, -8), (10, 12, 1)]), dye, glow=.5, edge=1.8))


def bead(dye):
    return lambda c, w, h: (hide(c, disc(0, 0, w / 2 - 3), 'ink', rim=1.2),
        lit(c, disc(0, 0, w / 2 - 8), mix(dye, 'ash_d', .62), .5, .2), stroke(c, disc(0, 0, w / 2 - 8), 'dusk', 1, .6))


def link(dye):
    return lambda c, w, h: (fill(c, rect(-w / 2, -h / 2, w, h), 'ink'),
        fill(c, rect(-w / 2, 2.4 - h / 2, w, h - 4.8), bright(dye)))


def round_a_plate(c, w, h):
    """An ellipse. The instructions of the bun contest darken the screen except for this shape, to highlight the
    plate."""
    fill(c, moved(disc(0, 0, 1), 0, 0, 0, w / 2 - 2, h / 2 - 2), 'ink')


SLOTS = [('maozitb', G.helmet), ('yifutb', G.trousers), ('xiezitb', G.boots), ('erhuantb', G.earring),
    ('xianliantb', G.ring), ('jiezhitb', G.pendant), ('yaodaitb', G.i_belt),
         ('wuqitb1', G.armour), ('wuqitb2', G.robe), ('wuqitb3', G.robe)]
ONE = {G.trousers: 'umber', G.earring: 'jade', G.i_belt: 'indigo', G.robe: 'jade'}
STONES = [('xue', '血', 'verm'), ('fang', '防', 'indigo'), ('bao', '暴', 'gold'), ('ren', '韧', 'umber'),
    ('po', '破', 'plum'), ('qiao', '巧', 'jade'), ('gong', '攻', 'verm_d'), ('zhun', '准', 'indigo_d'),
    ('li', '力', 'indigo')]
GRADES = '一二三四五六七八九十'

def subject(on=False):
    """A seal for the subject of a letter; the layout writes the word on it."""
    def f(c, w, h):
        hide(c, disc(0, 0, 40), 'verm' if on else 'ink', edge=2.4, rim=1.4, glow=.6)
        stroke(c, disc(0, 0, 34), 'lamp', 1.2, .9 if on else .4)
    return f


def brush(c, w, h):
    c.translate(0, 42); c.scale(1.3, 1.3)
    hide(c, notch(-6, -150, 12, 190, 4), 'clay', edge=2, rim=1.2, glow=.6,
        cuts=lambda c: [fill(c, rect(-7, y, 14, 5), 'verm') for y in (-140, 28)])
    hide(c, spline([(-7, 40, 1), (7, 40, 1), (9, 62), (0, 92, 1), (-9, 62)]), 'ink', edge=1, rim=1.2)


def inkstone(c, w, h):
    hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 12), 'ink', rim=1.5)
    fill(c, moved(disc(0, 0, 1), 0, -4, 0, 42, 27), 'soot')
    stroke(c, moved(disc(0, 0, 1), 0, -4, 0, 42, 27), 'lamp', 1, .5)


SHEETS = {
    'beibaohecheng': [*[('beibaohecheng_' + n, 72, 72, shade_of(lambda c, d=d: d(c, ONE[d]) if d in ONE else d(c)))
        for n, d in SLOTS], *[('beibaohecheng_' + n, 40, 40, seal_mark(s, d)) for n, s, d in STONES]],
    'by': [tag('by_' + n, s, d, 17) for n, s,
        d in (('tongqian', '铜钱', 'gold'), ('xinbing', '新兵', 'jade'), ('qibing', '骑兵', 'indigo'),
        ('dudaxiao', '赌大小', 'plum'), ('touzi', '投资', 'gold'), ('kelingjiang', '可领奖', 'verm'),
                                                   ('ketuoguan', '可托管', 'indigo'), ('tuoguanzhong', '托管中', 'umber'),
                                                       ('mianfeitongqian', '免费铜钱', 'verm'),
                                                       ('qianzhuang', '钱庄', 'gold'))],
    'caiquan': [picture('caiquan_bu', hand(5), 110), picture('caiquan_jiandao', hand(2), 110),
        picture('caiquan_shitou', hand(0), 110), t('caiquan_nishule', '你输了', 44, 'dusk', 'umber'),
        t('caiquan_dapingle', '打平了', 44), t('caiquan_niyingle', '你赢了', 44, '#FFD978', 'verm'),
                t('caiquan_pipeizhong', '匹配中', 26),
                    ('caiquan_dian', 12, 12, lambda c, w, h: hide(c, disc(0, 0, 4), 'lamp', edge=1, rim=0))],
    'chenghao': [('%d' % (7201 + i), 190, 44, title_plate(s, d)) for i,
        (s, d) in enumerate((('初来乍到', 'jade'), ('黑风关主', 'indigo'), ('擂主', 'verm'),
        ('持灯人', 'gold')))] + [picture('7101', wings('soot', 'umber')), picture('7102', wings('verm', 'gold'))],
    'chenghao_1': [('%d' % (7205 + i), 190, 44, title_plate(s, d)) for i,
        (s, d) in enumerate((('七日之约', 'jade'), ('百战余生', 'indigo'), ('神兵在手', 'gold'), ('关山同袍', 'indigo_d'),
        ('风云魁首', 'verm'), ('万家灯火', 'plum')))] + [picture('%d' % (7103 + i), wings(*d)) for i,
        d in enumerate((('jade', 'gold'), ('indigo', 'white'), ('plum', 'lamp'), ('white', 'indigo')))],
    'chuangjue': [*[('chuangjue_%s%s' % (n, s), 112, 112, figure(i, q == 'pressed')) for i,
        n in ((1, 'bazhuntoxiang'), (4, 'jiyingn'), (5, 'yushengtoxiang')) for s, q in NORMAL],
                  ('chuangjue_mingpai', 150, 34, plaque('ink', 15)), ('chuangjue_mingpai_on', 150, 34, plaque('verm', 15)),
                  ('chuangjue_dian', 30, 22, pip(True)), ('chuangjue_diandi', 30, 22, pip(False)),
                  *[('chuangjue_touzi' + s, 50, 50, round_button('indigo', DICE, q)) for s, q in (('', 'normal'),
                      ('_on', 'pressed'))],
                  ('chuangjue_weizhi', 112, 112,
                      lambda c, w, h: (hide(c, disc(0, 0, 51), 'ink', rim=1.4),
                      lit(c, disc(0, 0, 46), 'soot', .5, .3), fill(c, moved(PLUS, 0, 0, 0, 1.5), 'dusk')))],
    'cz': [('cz_%d' % i, 110, 100, heap(i)) for i in range(1, 9)],
    'dqz': [*[('dqz_' + n, 36, 36, lamp_mark(d)) for n,
        d in (('bazhun', G.i_spear), ('jiying', G.i_sword), ('yushen', lambda c: G.war_fan(c, 'jade')))],
            ('dqz_duiyouxuetiao', 84, 8, burning('verm')), ('dqz_duiyouxuetiaodi', 100, 18, trough()),
                ('dqz_diban', 60, 60, dark_plate(.8, 7), (18, 18, 18, 18)), ('dqz_jianto', 44, 36, arrow('gold', 180)),
            *[('dqz_%sdian' % n, 16, 16, lambda c, w, h, d=d: hide(c, disc(0, 0, 5.4), d, edge=1.2, glow=.7)) for n,
                d in (('hong', 'verm'), ('lan', 'indigo'))],
            *[picture('dqz_%sqi' % n, lambda c, d=d: banner(c, d, '旗'), 30) for n,
                d in (('hong', 'verm'), ('lan', 'indigo'))],
                *[picture('dqz_%sdiaoxiang' % n, statue(d), 30) for n, d in (('hong', 'verm'), ('lan', 'indigo'))],
            *worded('dqz_yaoqinghaoyou', '邀请好友', 'jade', 130, 46),
                *[('duoqizhan_huizhang_%d' % i, 110, 110, badge_3v3(i)) for i in range(1, 6)]],
    'drfuben': [('drfuben_%s%s' % (n, s), 112, 46, lambda c, w, h, q=q, st=st, d=d: (btn(d)(c, w, h),
        text(c, q, 0, 0, 20, 'lamp' if st == 'pressed' else 'glow', .5, outline='ink', ow=1.6, space=3)))
                for n, q, d in (('putong', '普通', 'jade'), ('jingying', '精英', 'plum'), ('yingxio', '英雄', 'verm'))
                    for s, st in NORMAL],
    'fubenjiesuan': [t('jiesuan_zaochengshanghai', '造成伤害', 26)],
    'gclc': [('gclc_bai', 60, 60, stamp('败', 'umber')), ('gclc_sheng', 60, 60, stamp('胜')),
        *[('gclc_%skuang' % n, 84, 84, lambda c, w, h, q=q: cell(c, 0, 0, 82, q)) for n,
        q in (('lv', 1), ('lan', 2), ('zi', 3))]],
    'jianghulu': [('jianghu_2jibiaoqian_Selected', 60, 60, row(True), (16, 16, 16, 16))],
    'jinrufuben_1': [*[t('jinrufuben_%dzhang' % (i + 1), '第%s章%s' % (GRADES[i], s), 30, '#FFD978', 'gold') for i,
        s in enumerate((' 灯灭影生', ' 雪里卖影', '', '', '', '', '', '', '', ''))],
                     ('jinrufuben_baidian', 12, 12, lambda c, w, h: hide(c, disc(0, 0, 4.4), 'verm', edge=1.2, rim=.8, glow=.6)),
                         ('jinrufuben_gantanhao', 34, 34, lambda c, w, h: badge(c, 0, 0, '', 14)),
                         ('jinrufuben_jianto', 46, 46, arrow('verm', 90)),
                     *[('jinrufuben_' + n, 124, 124, seal(d)) for n,
                         d in (('zhongcheng', fortress), ('shanzhai', camp), ('gusi', temple), ('guancheng', T.tower))],
                     *[picture('jinrufuben_' + n, d) for n,
                         d in (('renwu', scroll), ('lilian', G.horn), ('jingying', T.face('verm')),
                         ('chuangta', T.tower))]],
    'jyfuben': [picture('jyfuben_exp', G.CURRENCIES['exp'], 48)],
    'lianmeng_1': [t('lianmeng_1_caicuole', '猜错了', 46, 'dusk', 'umber'),
        t('lianmeng_1_caiduile', '猜对了', 46, '#FFD978', 'verm'),
        t('lianmeng_1_shuaidaile', '帅呆了', 46, '#C8F0AE', 'jade')],
    'kefu': [('kefu_seal', 84, 84, subject()), ('kefu_seal_on', 84, 84, subject(True)), ('kefu_brush', 40, 320, brush),
        ('kefu_inkstone', 126, 94, inkstone)],
    'liaotian': [*[tag('liaotian_vip' + n, 'VIP', d, 13) for n,
        d in (('lv', 'jade'), ('lan', 'indigo'), ('zi', 'plum'), ('cheng', 'gold'))],
        *[('liaotian_yuyin' + n, 56, 56, round_button('jade', MIKE, state)) for n, state in NORMAL]],
    'longzhanbahuang': [t('longzhanbahuang_2bei', '两倍', 30, '#FFD978', 'verm'),
        t('longzhanbahuang_3bei', '三倍', 30, '#FFD978', 'verm')],
    'NPCjjrenwu': [('NPCjjrenwu_NPCduihuatongmingdi', 160, 30, fading(), (40, 10, 40, 10)),
        ('NPCjjrenwu_dengguang', 170, 170, lambda c, w, h: halo(c, 0, 0, w / 2, '#FFB648', .75, .2))],
    'paoku': [('paoku_tilitiao', 196, 12, burning('jade')), ('paoku_tilitiaodi', 216, 22, trough(10))],
    'renwu': [('renwu_hua', 16, 16, lambda c, w, h: fill(c, rosette(0, 0, 7, 6, .6), 'verm')), tag('renwu_zhuxian', '主线'), tag('renwu_zhixian', '支线', 'indigo'), tag('renwu_richang', '日常', 'jade')],
    'richang': [*[picture('richang_%sbaoxiang%s' % (n, s), box(d, bool(s)), 76) for n,
        d in (('lv', 'jade'), ('lan', 'indigo'), ('jin', 'gold'), ('zi', 'plum')) for s in ('', 'kai')],
                *[picture('richang_' + n, d, 76) for n,
                    d in (('saizi', die), ('bugua', lambda c: lot_cup(c, .62)),
                    ('dudang', lambda c: G.token(c, 'verm', '赌')), ('jing', K.mirror), ('jubaopen', basin),
                    ('zhongdian', lambda c: banner(c, 'verm', '终')))],
                ('richang_2saizi_Normal', 64, 64, two_dice(False)),
                    ('richang_2saizi_Selected', 64, 64, two_dice(True)),
                    ('richang_lutiao', 284, 12, burning('jade')), ('richang_lutiaodi', 300, 22, trough())],
    'shenbing': [*[t('shenbing_%d' % i, s, 32, '#FFD978', 'gold') for i,
        s in ((89010001, '龙吟钟'), (89010002, '伏魔杵'), (89010003, '照影镜'))],
                 *[picture('shenbing_' + n, d) for n,
                     d in (('choujiang', lambda c: G.pill(c, 'gold')), ('shangcheng', ingot),
                     ('duorenfuben', T.people), ('jingyingfuben', T.face('verm')), ('putongfuben', T.gate))],
                 ('shenbing_dagou', 40, 40,
                     lambda c, w, h: (c.scale(w / 64, w / 64),
                     H(c, taper([(-26, 0), (-8, 20), (28, -24)], [5, 17, 4], smooth=False), 'jade', glow=.7))),
                     ('shenbing_diwen1', 100, 100,
                     lambda c, w, h: (row()(c, w, h), fill(c, cloud(0, 0, 30, w=.2), 'umber', .5))),
                 ('shenbing_fengexianxin', 200, 18, divider),
                     ('shenbing_fengexianxinzuo', 200, 18, lambda c, w, h: (c.scale(-1, 1), divider(c, w, h))),
                     *[tag('shenbing_zhan%d' % (i + 1), '战' + GRADES[i], 'verm', 15) for i in range(3)]],
    'mail/mail': [picture('mail_closed', I.letter, 56), picture('mail_open', open_letter, 56),
        picture('mail_gift', I.pouch, 34), ('mail_none', 110, 110, faint(open_letter))],
    'sxj': [('sxj_panzi', 304, 168, round_a_plate)],
    'syzh': [tag('syzh_putong', '普通', 'jade', 19), tag('syzh_kunnan', '困难', 'plum', 19),
        tag('syzh_emeng', '噩梦', 'verm_d', 19)],
    'wqqh': [('wqqh_zhuangbeihunshi' + s, 111, 111, T.feature('魂石', G.star_stone, q == 'pressed')) for s, q in NORMAL],
    'xpozheng': [t('xpozheng_' + n, s, 32, '#FFD978', 'gold') for n,
        s in (('tian', '天覆阵'), ('di', '地载阵'), ('feng', '风扬阵'), ('yun', '云垂阵'), ('long', '龙飞阵'), ('hu', '虎翼阵'),
        ('niao', '鸟翔阵'), ('she', '蛇蟠阵'))],
    'xtianfu': [('xtianfu_jinseqiuhui', 84, 84, bead('gold')), ('xtianfu_ziseqiuhui', 64, 64, bead('plum')),
        ('xtianfu_lanselianjiexian', 20, 10, link('indigo'), (1, 1, 1, 1)),
        ('xtianfu_hselianjiexian', 20, 8, link('ash'), (1, 1, 1, 1))],
    'zhanshensai': [t('zhanshensai_' + n, s, 30, '#FFD978', 'gold') for n,
        s in (('haixuansai', '海选赛'), ('taotaisai', '淘汰赛'), ('huangzhehaixuansai', '皇者海选赛'),
        ('huangzhetaotaisai', '皇者淘汰赛'))],
    'zuoqi': [*[tag('zuoqi_%djie' % (i + 1), GRADES[i] + '阶', d, 17) for i,
        d in enumerate(('jade', 'jade', 'indigo', 'indigo', 'plum', 'plum', 'gold', 'gold', 'verm', 'verm'))],
        ('zuoqi_xianfeng', 66, 66, ring_pane)],
}

if __name__ == '__main__':
    for sheet in sys.argv[1:] or SHEETS:
        write('res/ui/' + sheet, SHEETS[sheet], None if any(len(r) > 4 for r in SHEETS[sheet]) else 256)
    if not sys.argv[1:]:
        write('res/images/sacredWeaponIcons/sacred_weapon',
            [picture(str(89010001 + i), d) for i, d in enumerate((K.bell, K.pestle, K.mirror))], 256)
