#!/usr/bin/python3
"""Writes the sheets that every screen uses: ui/common, ui/common_1 and ui/commonnew."""
from pieces import *
import goods as G

TWO = STATES[:2]


def tick(c, w, h, dye='verm'):
    c.scale(w / 64, w / 64)
    f = taper([(-26, 0), (-8, 20), (28, -24)], [5, 17, 4], smooth=False)
    stroke(c, f, 'lamp', 9); stroke(c, f, 'ink', 5.4); lit(c, f, dye, .1, .8)


def cross(c, w, h):
    c.scale(w / 64, w / 64)
    f = both(taper([(-22, -22), (22, 22)], [8, 14]), taper([(22, -22), (-22, 22)], [8, 14]))
    stroke(c, f, 'lamp', 9); stroke(c, f, 'ink', 5.4); fill(c, f, 'verm')


def checkbox(on):
    return lambda c, w, h: (c.scale(w / 32, w / 32), check(c, 0, 0, '', on))


def radio(on):
    def f(c, w, h):
        c.scale(w / 32, w / 32)
        hide(c, disc(0, 0, 12), 'ink', rim=1.4)
        lit(c, disc(0, 0, 8.4), 'verm' if on else 'soot', .4, .6 if on else .1)
        fill(c, disc(0, 0, 2.8), 'lamp' if on else 'ink')
    return f


def lock(k=1.0, pane=False):
    def f(c, w, h):
        if pane:
            cell(c, 0, 0, min(w, h) - 2, lock=True)
            return
        c.scale(w / 32 * k, w / 32 * k)
        shackle = spline([(-5.5, -1), (-5.5, -8), (0, -12), (5.5, -8), (5.5, -1)], False)
        stroke(c, shackle, 'lamp', 6.6); stroke(c, shackle, 'ink', 5); stroke(c, shackle, 'ash', 2.4)
        hide(c, notch(-10, -2, 20, 15, 2.4), 'gold', edge=1.5, rim=.9, glow=.5); fill(c, disc(0, 4, 2.4), 'ink')
        fill(c, rect(-1, 4, 2, 5), 'ink')
    return f


def mark(s=''):
    return lambda c, w, h: badge(c, 0, 0, s, min(w, h) / 2 - 2.4)


def guide_frame(c, w, h):
    """The frame of light around a control that the tutorial points at, with a curl in each corner."""
    q = notch(9 - w / 2, 9 - h / 2, w - 18, h - 18, 9)
    layer(c, lambda g: stroke(g, q, 'lamp', 9), blur=5, alpha=.8)
    stroke(c, q, 'verm', 5); stroke(c, q, 'glow', 2.6)
    for fx in (1, -1):
        for fy in (1, -1):
            f = moved(rosette(0, 0, 6, 6, .6), fx * (w / 2 - 13), fy * (h / 2 - 13))
            stroke(c, f, 'ink', 3); fill(c, f, 'lamp')


def guide_bubble(side):
    """The speech bubble for hints of the tutorial. Its tail points down or to the lower right."""
    def f(c, w, h):
        b = h / 2 - 24
        tail = [(14, b), (0, h / 2 - 4), (-14, b)] if side == 'top' else [(w / 2 - 26, b), (w / 2 - 10, h / 2 - 4),
            (w / 2 - 54, b)]
        x, y = 4 - w / 2, 4 - h / 2
        g = poly([(x + 12, y), (-x - 12, y), (-x, y + 12), (-x, b - 12), (-x - 12, b)] + tail + [(x + 12, b),
            (x, b - 12), (x, y + 12)])
        stroke(c, g, 'lamp', 3.4); fill(c, g, 'ink', .92)
        q = notch(x + 6, y + 6, w - 20, b - y - 12, 8)
        stroke(c, q, 'lamp', 1, .7)
        for s in (1, -1):
            fill(c, moved(cloud(0, 0, 13, s, .26), s * (w / 2 - 32), y + 20), 'lamp', .7)
    return f


def qte(state):
    def f(c, w, h):
        r = w / 2 - 8
        if state == 'pressed':
            halo(c, 0, 0, w / 2, 'lamp', 1, .5)
        skill(c, 0, 0, r, 'fist', 'verm' if state == 'normal' else 'gold')
    return f


def voice(dye):
    """The bar of a voice message, with a drum at the left. The length is written at the right."""
    def f(c, w, h):
        q = notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, 7)
        hide(c, q, dye, edge=2, rim=1, glow=.35, depth=.45)
        for i, k in enumerate((6, 11, 16)):
            a = [(math.cos(t) * k - w / 2 + 18, math.sin(t) * k) for t in (-.8, -.4, 0, .4, .8)]
            stroke(c, spline(a, False), 'glow', 2.4)
        fill(c, disc(20 - w / 2, 0, 3), 'glow')
    return f


def thing(draw):
    """A drawing from goods.py as a small icon."""
    return icon(draw, .98)


def pointer(c, w, h):
    hide(c, spline([(-6, -h / 2 + 3, 1), (6, -h / 2 + 3, 1), (3, 2), (0, h / 2 - 3, 1), (-3, 2)]), 'verm', edge=1.4,
        rim=1, glow=.6)


def ornament(c, w, h):
    """Rays and a scalloped ring behind a prize."""
    for i in range(16):
        fill(c, moved(taper([(0, -w * .25), (0, -w * .47)], [5, .6]), 0, 0, i * 22.5), 'gold' if i % 2 else 'lamp', .9)
    ring_pane(c, w * .8, h * .8)


ATTRIBUTES = (('xue', '血', 'verm'), ('fangyu', '防', 'indigo'), ('baoji', '暴', 'gold'), ('renxing', '韧', 'umber'),
              ('pojia', '破', 'plum'), ('lingqiao', '巧', 'jade'), ('gongji', '攻', 'verm_d'),
                  ('jing_zhun', '准', 'indigo_d'))
DYES = (('red', 'verm'), ('blue', 'indigo'), ('green', 'jade'), ('gold', 'gold'), ('dark', 'ink'))

SHADE = 32          # width of a dialog's shadow

COMMON = [
    # dialogs and panels
    ('common_window', 220, 200, window_frame(), (64, 64, 64, 64), SHADE),
    ('common_window_small', 160, 140, window_frame(11, 28), (48, 48, 48, 48), SHADE),
    ('common_title', 330, 58, plaque(), (104, 28, 104, 28)),
    ('common_title_small', 250, 46, plaque(size=21), (82, 22, 82, 22)),
    ('common_title_blue', 330, 58, plaque('indigo'), (104, 28, 104, 28)),
    ('common_field', 60, 60, light_field(), (14, 14, 14, 14)),
    ('common_field_dark', 60, 60, dark_field(), (14, 14, 14, 14)),
    ('common_plate', 48, 40, dark_plate(), (14, 14, 14, 14)),
    ('common_plate_full', 48, 40, dark_plate(1), (14, 14, 14, 14)),
    ('common_toast', 420, 40, fading(a=.95)),
    ('common_row', 60, 74, row(), (16, 16, 16, 16)),
    ('common_row_on', 60, 74, row(True), (16, 16, 16, 16)),
    ('common_stripe', 24, 28, solid('dusk', .22), (4, 4, 4, 4)),
    ('common_line', 120, 4, lambda c, w, h: fill(c, rect(-w / 2, -.6, w, 1.2), 'umber', .45), (4, 1, 4, 1)),
    ('common_tipskuang', 60, 60, dark_plate(.95, 8, .8), (18, 18, 18, 18)),
    ('common_heiditiao', 36, 36, dark_plate(.82, 5), (12, 12, 12, 12)),
    ('heidi', 36, 36, solid('ink'), (10, 10, 10, 10)),
    ('common_tongmingdi', 40, 40, solid('ink', .016)),                  # nearly invisible, for stencils
    ('common_tongmingheidi', 80, 80, solid('ink', .6)),
    ('common_bantoumingdi', 80, 80, solid('ink', .6)),
    ('common_ditupianpian', 80, 80, row(), (16, 16, 16, 16)),
    ('common_qshuzidi', 60, 34, lambda c, w, h: entry(c, 2 - w / 2, 2 - h / 2, w - 4, h - 4, ''), (10, 10, 10, 10)),
    ('common_input', 60, 34, lambda c, w, h: entry(c, 2 - w / 2, 2 - h / 2, w - 4, h - 4, ''), (10, 10, 10, 10)),
    ('common_duihuaqipao', 96, 68, bubble, (44, 20, 47, 18)),
    ('common_zhiyinkuang', 400, 140, guide_bubble('top')),
    # buttons
    *[b for n, d in DYES for b in buttons('common_btn_' + n, 120, 50, d, states=(('', 'normal'), ('_on', 'pressed')))],
    ('common_btn_off', 120, 50, btn('ink', 'disabled'), (24, 18, 24, 18)),
    *[b for n, d in DYES for b in buttons('common_btn_small_' + n, 84, 38, d, 6, (('', 'normal'), ('_on', 'pressed')),
        (20, 15, 20, 15))],
    ('common_btn_small_off', 84, 38, btn('ink', 'disabled', 6), (20, 15, 20, 15)),
    ('common_close', 60, 60, close_flower('normal')), ('common_close_on', 60, 60, close_flower('pressed')),
    *[('common_guanbi' + s, 60, 60, close_flower(t)) for s, t in TWO],
    *[('common_likai' + s, 70, 70, round_button('verm', LEAVE, t)) for s, t in TWO],
    *[('common_wenhao' + s, 46, 46, round_button('indigo', QUESTION, t)) for s, t in TWO],
    *[('common_' + n + s, 36, 36, round_button('verm', m, t)) for n, m in (('plus', PLUS), ('minus', MINUS)) for s,
        t in (('', 'normal'), ('_on', 'pressed'), ('_off', 'disabled'))],
    *[('common_' + n + s, 36, 36, round_button('indigo', m, t)) for n, m in (('more', PLUS), ('less', MINUS)) for s,
        t in (('', 'normal'), ('_on', 'pressed'))],
    *[('common_page_%s%s' % (n, s), 44, 44, page_arrow(a, t)) for n, a in (('right', 0), ('left', 180)) for s,
        t in (('', 'normal'), ('_on', 'pressed'), ('_off', 'disabled'))],
    *[('common_chongzhi' + s, 40, 40, round_button('indigo', TRAFFIC, t)) for s, t in TWO],
    *[('common_qteanniu' + s, 150, 150, qte(t)) for s, t in TWO],
    # tabs, check boxes, page buttons, scroll bars
    ('common_tab', 112, 60, side_tab(), (22, 20, 20, 20)), ('common_tab_on', 112, 60, side_tab(True), (22, 20, 20, 20), JOIN),
    ('common_toptab', 110, 46, top_tab(), (20, 18, 20, 14)),
        ('common_toptab_on', 110, 46, top_tab(True), (20, 18, 20, 14)),
    ('common_duoxuananniu_Normal', 34, 34, checkbox(False)), ('common_duoxuananniu_Selected', 34, 34, checkbox(True)),
    ('common_hongsefanye_Normal', 22, 22, radio(False)), ('common_hongsefanye_Selected', 22, 22, radio(True)),
    ('common_latiaodi', 10, 30, lambda c, w, h: fill(c, notch(3 - w / 2, -h / 2, w - 6, h, 2), 'umber', .5),
        (4, 10, 4, 10)),
    ('common_latiao', 8, 30, lambda c, w, h: fill(c, notch(-w / 2, -h / 2, w, h, 2), 'verm'), (3, 10, 3, 10)),
    ('common_ladongtiaodi', 10, 40, lambda c, w, h: (solid('ink')(c, w, h), fill(c, rect(-1, -h / 2, 2, h), 'lamp')),
        (4, 10, 4, 10)),
    # progress bars
    ('common_bar', 60, 22, trough(), (14, 9, 14, 9)),
    *[('common_bar_' + n, 200, 12, burning(d)) for n, d in (*DYES[:4], ('purple', 'plum'), ('white', 'glow'))],
    ('common_jindutiao', 284, 12, burning('gold')), ('common_zhizhen', 20, 34, pointer),
    # item frames
    ('common_tubiaokuang', 80, 80, lamp_pane()), ('common_yuanxingtubiaokuang', 80, 80, ring_pane),
    ('common_tubiaoxuanzhongkuang', 92, 92, chosen()), ('common_xuanzhongkuang', 60, 60, chosen(), (18, 18, 18, 18)),
    ('common_wupingkuang', 80, 80, lock(pane=True)), ('common_wupingkuangk', 80, 80, lamp_pane()),
        ('common_suotodi', 80, 80, lock(pane=True)),
    ('common_suoto', 40, 40, lock_seal), ('common_xiaosuoto', 32, 32, lock()),
    # badges and other small marks
    ('common_gantanhao', 28, 28, mark()),
        ('common_badge', 28, 28, lambda c, w, h: hide(c, disc(0, 0, 11), 'verm', edge=1.5, rim=1.1, glow=.6, depth=.2)),
    ('common_xin', 30, 30, mark('新')), ('common_tuijian', 52, 26, label('推荐', 15)),
    ('common_gou', 40, 40, tick), ('common_jianto', 34, 26, arrow()), ('common_arrow_up', 24, 24, arrow('jade', -90)),
        ('common_arrow_down', 24, 24, arrow('verm', 90)),
    ('common_dengjidi', 28, 28, lambda c, w, h: hide(c, rosette(0, 0, 13, 8, .8, .1), 'ink', rim=1)),
    ('common_hongsebiaoqian', 84, 34, ribbon_tag('verm')), ('common_lvsebiaoqian', 46, 46, corner_tag('jade')),
        ('common_dingbiaoqian', 84, 30, ribbon_tag('gold')),
    ('common_hongsepiaodai', 116, 30,
        lambda c, w, h: (hide(c,
        poly([(2 - w / 2, 5 - h / 2), (w / 2 - 2, 5 - h / 2), (w / 2 - 9, 2.5), (w / 2 - 2, h / 2 - 2),
        (2 - w / 2, h / 2 - 2), (9 - w / 2, 2.5)]), 'verm_d', edge=1.4, rim=.9),
                                                       hide(c, notch(14 - w / 2, 2 - h / 2, w - 28, h - 6, 3), 'verm',
                                                           edge=1.6, rim=1, glow=.5))),
    ('common_yilingqu', 110, 70, stamp('已领取')), ('common_yijisha', 110, 70, stamp('已击杀')),
    ('common_jingcai', 150, 74, word('精彩', 52)), ('common_wanmei', 150, 74, word('完美', 52, '#FFD978', 'verm')),
    *[('common_' + n, 46, 26, label(s, 15, d)) for n, s,
        d in (('kongxian', '空闲', 'jade'), ('fanmang', '繁忙', 'gold'), ('yongji', '拥挤', 'verm'),
        ('weihu', '维护', 'ash_d'))],
    # stars, attributes, careers, tasks in a team
    *[('common_xingxing' + n, 30, 30, star(d)) for n,
        d in (('liang', 'gold'), ('hui', None), ('di', None), ('lv', 'jade'), ('lan', 'indigo'), ('zi', 'plum'))],
    *[('common_' + n, 32, 32, seal_mark(s, d)) for n, s, d in ATTRIBUTES],
    ('common_bazhunxiaotubiao', 38, 38, lamp_mark(G.i_spear)),
        ('common_jiyingxiaotubiao', 38, 38, lamp_mark(G.i_sword)),
        ('common_yushenxiaotubiao', 38, 38, lamp_mark(lambda c: G.war_fan(c, 'jade'))),
    *[('common_' + n, 38, 38, seal_mark(s, d)) for n, s,
        d in (('roudun', '盾', 'indigo'), ('fuzhu', '援', 'jade'), ('shuchu', '攻', 'verm'))],
    ('common_dohunxiaotubiao', 34, 34, thing(G.soul)),
]

COMMON_1 = [
    ('common_1_bingjingshi', 36, 36, thing(lambda c: G.crystal(c, 'indigo'))),
        ('common_1_xuantieshi', 36, 36, thing(lambda c: G.rock(c, 'ink'))),
    ('common_1_fujiadian', 36, 36, thing(G.CURRENCIES['fujiadian'])),
    ('common_1_cha', 40, 40, cross), ('common_1_jinji', 52, 26, label('晋级', 15, 'gold')),
        ('common_1_fengexianxin', 200, 18, divider),
    ('common_1_xingxinghong', 30, 30, star('verm')),
    *[('common_1_%sbaodi' % n, 96, 30, label(s, 16, d)) for n, s,
        d in (('diji', '初级保底', 'jade'), ('zhongji', '中级保底', 'plum'), ('gaoji', '高级保底', 'gold'))],
    ('common_1_jianqukuang', 36, 36, dark_plate(.8, 5), (10, 10, 10, 10)),
    ('common_1_yindaokuang', 76, 76, guide_frame, (30, 30, 30, 30)),
    ('common_1_yindaokuang1', 270, 140, guide_bubble('top')), ('common_1_yindaokuang2', 270, 140, guide_bubble('left')),
]

COMMONNEW = [
    *buttons('commonnew_jiugonggeanniu', 188, 59, 'verm'), *buttons('commonnew_tsanniu', 144, 45, 'indigo'),
        *buttons('commonnew_lvsexiaoanniu', 124, 45, 'jade'),
    *[('commonnew_guangbianniu' + s, 60, 60, close_flower(t)) for s, t in TWO],
    ('commonnew_biaoqiananniu_Normal', 142, 59, side_tab(), (24, 20, 20, 20)),
        ('commonnew_biaoqiananniu_Selected', 142, 59, side_tab(True), (24, 20, 20, 20), JOIN),
    *[('commonnew_yuanxingjiahao' + s, 36, 36, round_button('verm', PLUS, t)) for s, t in TWO],
    ('commonnew_duoxuananniu_Normal', 36, 36, checkbox(False)),
        ('commonnew_duoxuananniu_Selected', 36, 36, checkbox(True)),
    ('commonnew_danxuananniu_Normal', 34, 34, radio(False)), ('commonnew_danxuananniu_Selected', 34, 34, radio(True)),
    ('commonnew_bghang', 60, 50, row(), (16, 16, 16, 16)),
        ('commonnew_bgxuanzhong', 60, 50, row(True), (16, 16, 16, 16)),
    ('commonnew_liebiao1', 60, 74, row(), (16, 16, 16, 16)), ('commonnew_liebiao2', 60, 74, row(True), (16, 16, 16, 16)),
    ('commonnew_c2jikuanglie', 220, 96, chosen(), (16, 16, 16, 16)),
        ('commonnew_q1jikuang', 84, 60, flowered, (50, 16, 16, 16)),
    ('commonnew_wenzibiaoqian', 260, 36, fading('verm_d', .9)),
        ('commonnew_wenzitdi', 234, 42, dark_plate(.82, 7), (16, 16, 16, 16)),
    ('commonnew_lutiaodi', 300, 22, trough(), (14, 9, 14, 9)), ('commonnew_lutiao', 284, 12, burning('jade')),
        ('commonnew_lutiaoquan', 284, 12, burning('gold')),
    ('commonnew_lantiao', 284, 12, burning('indigo')), ('commonnew_hhongtiao', 284, 12, burning('verm')),
    ('commonnew_hongtiaodi', 116, 18, trough()), ('commonnew_hongtiao', 100, 8, burning('verm')),
    ('commonnew_yuanbao', 36, 36, thing(ingot)), ('commonnew_tongqian', 36, 36, thing(coin)),
        ('commonnew_zhanhun', 36, 36, thing(G.soul)),
    ('commonnew_jingjidian', 80, 80, icon(lambda c: G.wreath(c, '竞', 'verm_d'), .86)),
    ('commonnew_lvsejiantou', 26, 26, arrow('jade', -90)), ('commonnew_yuandi', 84, 84, ring_pane),
        ('commonnew_daojukuangzhuangshi', 130, 130, ornament),
    *[('commonnew_yuyintiao_' + s, 150, 40, voice(d), (70, 1, 70, 1)) for s,
        d in (('Normal', 'jade'), ('Selected', 'gold'), ('Disabled', 'umber'))],
]

if __name__ == '__main__':
    write('res/ui/common', COMMON)
    write('res/ui/common_1', COMMON_1)
    write('res/ui/commonnew', COMMONNEW)
