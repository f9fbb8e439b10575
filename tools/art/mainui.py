#!/usr/bin/python3
"""Writes the sheets of the town's interface, ui/MainUI and ui/MainUI_1: an icon for every feature, and the joystick."""
from pieces import *
import goods as G
import skills as K


def paths(f, dye='verm'):
    """Returns a drawing that fills the path `f` with a colour and adds a contour."""
    return lambda c: H(c, f, dye, glow=.6)


def tower(c):
    for y, w in ((18, 22), (4, 18), (-9, 14)):
        H(c, rect(-w * .6, y - 8, w * 1.2, 12), 'paper', edge=1.3, glow=.2,
            cuts=lambda c, y=y: fill(c, rect(-3, y - 5, 6, 12), 'ink'))
        H(c, spline([(-w - 6, y - 10, 1), (-w * .5, y - 8), (-w * .4, y - 15, 1), (w * .4, y - 15, 1),
            (w * .5, y - 8), (w + 6, y - 10, 1), (w * .8, y - 4), (-w * .8, y - 4)]), 'verm', edge=1.5)
    H(c, taper([(0, -22), (0, -31)], [4, 1]), 'gold', edge=1)


def gate(c):
    H(c, rect(-24, -4, 48, 28), 'clay', glow=.4,
        cuts=lambda c: (fill(c, both(rect(-9, 6, 18, 20), disc(0, 6, 9)), 'ink'),
        [stroke(c, poly([(-26, y), (26, y)], False), 'ink', 1) for y in (4, 12, 19)]))
    H(c, poly([(-26, -4), (-26, -12), (-17, -12), (-17, -8), (-5, -8), (-5, -12), (5, -12), (5, -8), (17, -8),
        (17, -12), (26, -12), (26, -4)]), 'clay', edge=1.5)
    H(c, spline([(-17, -16, 1), (-9, -15), (-6, -24, 1), (6, -24, 1), (9, -15), (17, -16, 1), (12, -10), (-12, -10)]),
        'verm', edge=1.4)


def people(c):
    for x, y, k, d in ((-12, 2, .8, 'indigo'), (12, 2, .8, 'jade'), (0, 5, 1, 'verm')):
        H(c, moved(spline([(-15, 20, 1), (-12, 4), (0, -2), (12, 4), (15, 20, 1)]), x, y, 0, k), d, edge=1.5)
        H(c, disc(x, y - 10 * k, 8.4 * k), '#FBE3B6', edge=1.5, glow=.2)
        fill(c, moved(spline([(-8, 0, 1), (-6, -7), (0, -9.4), (6, -7), (8, 0, 1), (0, -3)]), x, y - 10 * k, 0, k),
            'ink'); fill(c, disc(x, y - 20 * k, 2.6 * k), 'ink')


def face(dye, horned=False):
    """An opera mask."""
    def f(c):
        if horned:
            for s in (1, -1):
                H(c, moved(spline([(6, -14, 1), (20, -16), (22, -30, 1), (29, -12), (14, -4, 1)]), 0, 0, 0, s, 1),
                    'white', edge=1.5)
        H(c, spline([(0, -23), (15, -18), (18, -2), (12, 16), (0, 26, 1), (-12, 16), (-18, -2), (-15, -18)]), dye,
            glow=.5, cuts=lambda c: (
            [fill(c, moved(spline([(3, -3, 1), (9, -8), (15, -7, 1), (10, -1)]), 0, 0, 0, s, 1), 'glow')
                for s in (1, -1)], [fill(c, disc(s * 9, -4.4, 2), 'ink') for s in (1, -1)],
            [fill(c, moved(taper([(2, -10), (9, -15), (17, -16)], [1, 4, 1]), 0, 0, 0, s, 1), 'ink')
                for s in (1, -1)], fill(c, spline([(-8, 12, 1), (0, 9), (8, 12, 1), (0, 17)]), 'ink'),
                fill(c, both(poly([(-5, 11), (-3, 15), (-1, 11)]), poly([(5, 11), (3, 15), (1, 11)])), 'glow'),
            fill(c, spline([(0, -22, 1), (3, -14), (0, -8, 1), (-3, -14)]), 'lamp')))
    return f


def crossed(a, b):
    def f(c):
        c.save(); c.scale(.9, .9); a(c); c.restore()
        c.save(); c.scale(-.9, .9); b(c); c.restore()
    return f


def gear(c):
    H(c, disc(0, 0, 22), 'ink', edge=.1, rim=0)
    for i in range(8):
        H(c, moved(notch(-5, -27, 10, 11, 1.5), 0, 0, i * 45), 'gold', edge=1.3)
    H(c, disc(0, 0, 18), 'gold', glow=.6); H(c, disc(0, 0, 7), 'ink', edge=.5)


def podium(c):
    for x, y, s in ((-16, 4, '贰'), (16, 8, '叁'), (0, -6, '壹')):
        H(c, rect(x - 8, y, 16, 24 - y), 'verm' if s == '壹' else 'clay', edge=1.5, glow=.5)
        text(c, s, x, y + 8, 10, 'glow', .5, outline='ink', ow=1)
    H(c, rosette(0, -17, 10, 5, .72, .05), 'gold', edge=1.5, glow=.8)


def wheel(c):
    H(c, disc(0, 0, 24), 'gold', glow=.5,
        cuts=lambda c: [(c.new_path(), c.move_to(0, 0), c.arc(0, 0, 20, i * PI / 4, (i + 1) * PI / 4),
        c.close_path(), use(c, ('verm', 'glow', 'indigo', 'glow')[i % 4]), c.fill()) for i in range(8)])
    stroke(c, disc(0, 0, 20), 'ink', 1.4); H(c, disc(0, 0, 6), 'gold', edge=1.4)
    H(c, poly([(-4, -28), (4, -28), (0, -17)]), 'ink', edge=.5)


def well(c):
    H(c, spline([(-22, 4, 1), (22, 4, 1), (18, 24, 1), (-18, 24, 1)]), 'clay', glow=.5,
        cuts=lambda c: [stroke(c, poly([(-24, y), (24, y)], False), 'ink', 1.2) for y in (11, 18)])
    H(c, moved(disc(0, 0, 23), 0, 3, 0, 1, .36), 'indigo', glow=.8)
    c.save(); c.translate(0, -12); c.scale(.5, .5); coin(c); c.restore()


def moon(c):
    H(c, disc(2, -2, 22), 'gold', glow=1, depth=.1, cuts=lambda c: fill(c, cloud(2, 10, 15, w=.26), 'ink'))
    H(c, spline([(-13, 6, 1), (-9, -6), (0, -10), (-4, -18, 1), (4, -12), (10, -13, 1), (8, -4), (13, 6, 1)]), 'ink',
        edge=.6)


MODULES = [     # frame name, text on the icon, drawing. Frames whose names begin with 1_ are in the second sheet
    ('juese', '角色', G.helmet), ('baoguo', '包裹', pouch), ('shenbing', '神兵', K.pestle), ('duanzao', '锻造', hammer),
        ('qianghua', '强化', hammer), ('jineng', '武学', paths(SKILLS['flame']())),
    ('zuoqi', '坐骑', horse), ('zuoqipeiyang', '培养', G.hay), ('zuoqijinjie', '进阶', G.saddle),
        ('zuoqiqianghua', '驯养', G.barding), ('chibang', '羽翼', wing), ('mingjiang', '名将', banner),
    ('bingying', '兵营', gate), ('pozheng', '破阵', paths(K.eight(), 'jade')), ('renwu', '任务', scroll),
        ('richangrenwu', '日常', scroll), ('lianmeng', '联盟', people), ('xiangqian', '镶嵌', gem),
    ('yushi', '玉石', lambda c: G.jade_stone(c, 'jade', '玉')), ('xilian', '洗练', lambda c: G.rock(c, 'jade')),
        ('shengjie', '升阶', lambda c: G.rock(c, 'ink')), ('chenghao', '称号', G.crown),
    ('jiangli', '福利', chest), ('huodong', '活动', i_lantern), ('youhuizengsong', '特惠', G.gift),
        ('xianshiqianggou', '抢购', coin), ('xinfeng', '邮件', letter), ('haoyou', '好友', people),
    ('paihangbang', '排行', podium), ('shizhi', '设置', gear), ('gongneng', '功能', drum), ('youshangjiao', '任务', scroll),
        ('shouchong', '首充', packet),
    ('gonggao', '公告', lambda c: scroll(c, 'verm')), ('yiyuan', '一元', G.gift), ('shiyuan', '十元', G.gift),
    ('guoguanzhanjiang', '精英', face('verm')), ('shilianzhita', '高塔', tower), ('qunyingpodi', '组队', people),
        ('yifudangguan', '守关', gate), ('jingji', '竞技', crossed(i_sword, i_spear)),
    ('jingjichang', '竞技场', crossed(i_sword, i_spear)), ('shilianfuben', '试炼', face('indigo')),
        ('jingyanfuben', '经验', book), ('baowangzhengba', '包王', G.bun), ('shijieboss', '首领', face('indigo', True)),
    ('choujiang', '抽奖', lambda c: G.pill(c, 'gold')), ('xiaoxiong', '伏魔', face('plum', True)),
        ('duochengzhan', '夺城', gate), ('gongchengluedi', '攻城', gate),
        ('duoqizhan', '夺旗', lambda c: banner(c, 'indigo', '旗')),
    ('longzhanbahuang', '争霸', crossed(G.halberd, G.sabre)), ('xutianweilie', '围猎', paths(K.arrows(), 'umber')),
        ('yanwuchang', '演武', crossed(G.sabre, i_sword)),
    ('1_wuqizhuling', '铸灵', lambda c: G.crystal(c, 'indigo')), ('1_gonglue', '攻略', book),
        ('1_shangcheng', '商城', ingot), ('1_zuoqizhuangbei', '马具', G.stirrup),
    ('1_qunxiongzhulu', '群雄', lambda c: banner(c, 'verm', '雄')),
        ('1_fujiatianxia', '富甲', lambda c: G.CURRENCIES['fujiadian'](c)),
        ('1_shenyuanzhaohuan', '深渊', paths(K.maw(), 'plum')), ('1_zhanshensai', '战神', G.crown),
    ('1_xuyuanchi', '许愿', well), ('1_yuanmensheji', '射戟', G.halberd), ('1_xingyunzhuanpan', '转盘', wheel),
        ('1_changebenyue', '鹊桥', moon),
]
GATES = [('1_bixieguan', '辟邪关', face('jade', True)), ('1_wushenguan', '武神关', face('verm', True)),
    ('1_qilinguan', '麒麟关', face('gold', True))]


def feature(name, draw, pressed=False):
    """The icon of a feature: a lit disc in a scalloped ring, with its name below. The icon is brighter while it is
    pressed."""
    def f(c, w, h):
        if pressed:
            halo(c, 0, -7, 41, 'lamp', 1)
        ITEMS['_'] = draw
        c.save(); c.translate(0, -7); c.scale(1.04, 1.04) if pressed else None
        medal(c, 0, 0, '_', '', 29, dye='gold' if pressed else 'clay'); c.restore()
        text(c, name, 0, 29, 15, 'glow', .5, outline='ink', ow=2.2)
    return f


def ring(c, w, h):
    """The background of the joystick. The game shows it half transparent, so its colours are strong."""
    c.scale(w / 190, h / 190)
    r = 91
    fill(c, disc(0, 0, r), 'ink', .8); stroke(c, disc(0, 0, r), 'lamp', 4); stroke(c, disc(0, 0, r - 8), 'ink', 4)
    stroke(c, disc(0, 0, r * .52), 'lamp', 2, .9)
    for i in range(4):
        fill(c, moved(spline([(0, -r + 12, 1), (12, -r + 29, 1), (0, -r + 25), (-12, -r + 29, 1)]), 0, 0, 90 * i),
            'glow')
        fill(c, moved(cloud(0, -r + 21, 12, w=.3), 0, 0, 45 + 90 * i), 'lamp')


def knob(c, w, h):
    r = w / 2 - 3
    hide(c, disc(0, 0, r), 'ink', rim=1.6); lit(c, disc(0, 0, r * .82), 'verm', .5, .5)
    fill(c, rosette(0, 0, r * .55, 8, .5), 'lamp')


def expand(c, w, h):
    r = w / 2 - 8
    hide(c, disc(0, 0, r), 'ink', rim=1.4); lit(c, disc(0, 0, r * .82), 'verm', .5, .5)
    stroke(c, disc(0, 0, r * .82), 'ink', 1.5)


REST = [
    ('mainUI_jiaobiaodi', 30, 30,
        lambda c, w, h: hide(c, disc(0, 0, 12), 'verm', edge=1.6, rim=1.1, glow=.6, depth=.2)),
    ('mainUI_jingyantiao', 186, 8, burning('gold')), ('mainUI_jingyantiaodi', 202, 18, trough()),
    ('mainUI_qukonganniu', 66, 66, knob), ('mainUI_qukongyuanquan', 270, 270, ring),
    ('mainUI_shuoqianniu', 94, 94, expand),
        ('mainUI_shuoqijianto', 94, 94, lambda c, w, h: (fill(c, rect(-16, -3.5, 32, 7), 'glow'), fill(c, rect(-3.5, -16, 7, 32), 'glow'))),
    ('mainUI_lantern', 40, 56, lambda c, w, h: (c.scale(.9, .9), i_lantern(c))),
    ('mainUI_letter', 34, 26, lambda c, w, h: (c.scale(.56, .56), letter(c))),
    ('mainUI_head', 92, 92,
        lambda c, w, h: (stroke(c, disc(0, 0, 42), 'lamp', 3.4), fill(c, disc(0, 0, 42), 'ink'),
        paper(c, disc(0, 0, 38), 'glow', 'lamp', 'clay'))),
    ('mainUI_status', 252, 88, dark_plate(.8, 8), (20, 20, 20, 20)),
        ('mainUI_purse', 138, 36, dark_plate(.8, 6, 0), (16, 14, 16, 14)),
]


def features(rows):
    return [('mainUI_%s_%s' % (n, s), 83, 98, feature(label, draw, s == 'Selected')) for n, label,
        draw in rows for s in ('Normal', 'Selected')]


if __name__ == '__main__':
    write('res/ui/MainUI', features(m for m in MODULES if m[0][:2] != '1_') + REST, 256)
    write('res/ui/MainUI_1',
        features(m for m in MODULES if m[0][:2] == '1_') + [('mainUI_' + n, 83, 98, feature(s, d)) for n, s,
        d in GATES], 256)
