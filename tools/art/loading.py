#!/usr/bin/python3
"""Writes the sheets of the first screens: ui/jiazai (title, loading) and ui/jingruyemian (login)."""
from pieces import *
from backdrops import name_logo

BAR = 460


def bar_bed(c, w, h):
    """The background of the loading bar, with a cloud at each end."""
    trough(26)(c, w - 44, h)
    for s in (1, -1):
        fill(c, moved(cloud(0, 0, 15, s, .24), s * (w / 2 - 17), -1), 'lamp')


def bar_fill(c, w, h):
    """The filled part of the loading bar. It ends in thin points, so that the moving light stays within it."""
    e = w * .05
    c.new_path(); poly([(-w / 2, 0), (e - w / 2, -h / 2), (w / 2 - e, -h / 2), (w / 2, 0), (w / 2 - e, h / 2),
        (e - w / 2, h / 2)])(c); c.clip()
    burning('verm')(c, w, h)


def spot(c, w, h):
    """The light at the end of the filled part. It has soft edges, because its position isn't exact."""
    g = cairo.LinearGradient(-w / 2, 0, w / 2, 0)
    for t, a in ((0, 0), (.35, .35), (.62, 1), (.72, 1), (1, 0)):
        g.add_color_stop_rgba(t, *fade('glow', a))
    c.set_source(g); c.rectangle(-w / 2, -h / 2, w, h); c.fill()


JIAZAI = [
    ('jiazai_logo', 420, 480, name_logo),
    ('jiazai_zongjindu', 92, 30, lambda c, w, h: text(c, '总进度', 0, 0, 18, 'dusk', .5)),
    ('jiazai_jindutiaodikuang', BAR + 60, 26, bar_bed), ('jiazai_jindutiao', BAR, 14, bar_fill),
        ('jiazai_guangdian', 60, 14, spot),
]
JINGRU = [
    *[('jingruyemian_kaishi' + suffix, 236, 74, btn_with_word('进入游戏', 31, 'verm', state, 11, 2.2, 4))
        for suffix, state in STATES[:2]],
    ('jingruyemian_fuwuqi', 320, 48, dark_plate(.84, 8), (20, 18, 20, 18)),
    ('jingruyemian_tishi', 560, 40, fading()),
    *[('jingruyemian_%s%s' % (n, s), 76, 84,
        lambda c, w, h, t=t, d=d, q=q: (c.translate(0, -8), round_button(d, glyph(q[0], 30), t, 29)(c, w, h),
        c.identity_matrix(), c.scale(3, 3), text(c, q, w / 2, h - 12, 15, 'glow', .5, outline='ink', ow=2.2)))
      for n, q, d in (('gonggao', '公告', 'indigo'), ('zhanghao', '账号', 'jade'), ('xiufu', '修复', 'umber')) for s,
          t in STATES[:2]],
]

if __name__ == '__main__':
    write('res/ui/jiazai', JIAZAI, 256)
    write('res/ui/jingruyemian', JINGRU)
