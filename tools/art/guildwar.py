#!/usr/bin/python3
"""Writes ui/bangpaipvp and ui/guildwar, with the cities and other frames of the guild battle, and their backgrounds.
Each frame is drawn around its middle by a function f(c, w, h)."""
import sys
from regalia import *
import goods as G
import pieces as Q
import portraits
import props as R
import scenery as S
from backdrops import HIGH, LEFT, W, layers, painted
from features import city
from pieces import write
from screenpieces import roller
from sheet import save_picture


def flames(c, x, y, size, k=1.0):
    c.save(); c.translate(x, y); c.scale(k, k); R.flames(size, 3)(c, S.HOURS['day']); c.restore()


def stand(c, id, x, y, k, left=False, shade=None):
    """Draws a figure, or with `shade` only its silhouette in this colour."""
    who, stance = portraits.PEOPLE[id]
    ground_shadow(c, x, y, 40 * k)
    if not shade:
        return who.draw(c, x, y, stance, k, left)
    c.push_group(); who.draw(c, x, y, stance, k, left); m = c.pop_group()
    use(c, shade); c.mask(m)


# ---------------------------------------------------------------- frames for the battles

def locked_gate(c, w, h):
    """A gate with studs and a lock. The layout writes the opening time on the lock."""
    c.scale(.86, .86)
    x, y, w, h = -300, -270, 600, 540
    f = spline([(x, y + h, 1), (x, y + 190), (x + 90, y + 46), (0, y, 1), (x + w - 90, y + 46), (x + w, y + 190), (x + w, y + h, 1)])
    stroke(c, f, 'umber', 46); stroke(c, f, 'lamp', 2)
    hide(c, f, 'verm_d', edge=4, rim=2, glow=.5)
    c.save(); c.new_path(); f(c); c.clip()
    for i in range(10):
        for j in range(9):
            px, py = x + 34 + i * 59, y + 62 + j * 58
            hide(c, disc(px, py, 11), 'gold', edge=2, rim=0, glow=.6); fill(c, disc(px - 2, py - 3, 3), 'glow')
    fill(c, rect(-3, y, 6, h), 'ink')
    for s in (1, -1):
        stroke(c, poly([(s * 7, y), (s * 7, y + h)], False), 'lamp', 1.2, .6)
    c.restore()
    bow = spline([(-66, -78), (-62, -150), (0, -180), (62, -150), (66, -78)], False)
    stroke(c, bow, 'ink', 34); stroke(c, bow, 'gold', 22)
    q = notch(-176, -90, 352, 170, 16)
    layer(c, lambda g: fill(g, q, '#FFB648'), blur=16, alpha=.6)
    hide(c, q, 'gold', edge=4, rim=2, glow=.5)
    fill(c, notch(-156, -70, 312, 130, 10), 'ink'); stroke(c, notch(-150, -64, 300, 118, 8), 'lamp', 1.2, .8)


def beacon(c, w, h):
    """A beacon that burns while the player waits for the next fight. The layout writes a number on its cloth."""
    c.translate(0, -300)
    f = poly([(-116, 560), (-88, 214), (88, 214), (116, 560)])
    hide(c, f, 'umber', edge=4, rim=2, glow=.5)
    c.save(); c.new_path(); f(c); c.clip()
    for row, y in enumerate(range(244, 560, 26)):
        stroke(c, poly([(-130, y), (130, y)], False), 'ink', 1.6, .6)
        for k in range(6):
            x = -116 + row % 2 * 26 + k * 52
            stroke(c, poly([(x, y), (x, y + 26)], False), 'ink', 1.4, .5)
    c.restore()
    hide(c, both(rect(-116, 190, 232, 26), *[rect(-116 + i * 48, 168, 40, 24) for i in range(5)]), 'umber', edge=3, rim=1.8, glow=.5)
    c.push_group(); flames(c, 0, 176, 74); fire = c.pop_group()
    g = cairo.RadialGradient(0, 112, 74, 0, 112, 100)
    g.add_color_stop_rgba(0, 0, 0, 0, 1); g.add_color_stop_rgba(1, 0, 0, 0, 0)
    c.set_source(fire); c.mask(g)
    hide(c, spline([(-82, 262, 1), (82, 262, 1), (82, 404, 1), (0, 432, 1), (-82, 404, 1)], k=0), 'verm', edge=3, rim=1.8, glow=.5)
    hide(c, notch(-94, 250, 188, 17, 5), 'gold', edge=2.2, rim=1.3)


def unknown(c, w, h):
    """The shadows of two unknown opponents."""
    stand(c, 4, -44, 130, 1.04, True, '#120806'); stand(c, 2, 46, 130, 1.16, True, '#120806')


def camp_flag(dye, lit):
    """The flag of a guild, with its name and score written downwards."""
    def f(c, w, h):
        w, h = 230, 400
        x, y = -w / 2, 12 - h / 2
        q = poly([(x, y), (x + w, y), (x + w, y + h), (0, y + h - 44), (x, y + h)])
        if lit:
            layer(c, lambda g: fill(g, q, '#FFB648'), blur=16, alpha=.9)
        hide(c, q, dye, edge=3.4, rim=2, glow=.5 if lit else .2)
        stroke(c, rect(x + 14, y + 22, w - 28, h - 92), 'lamp', 1.5, .9)
        hide(c, notch(x - 16, y - 12, w + 32, 22, 6), 'umber', edge=2.4, rim=1.4, glow=.5)
    return f


def ribbon(dye):
    """A ribbon over the edge of a step, with the rank."""
    def f(c, w, h):
        hide(c, poly([(-39, -64), (39, -64), (39, 64), (0, 44), (-39, 64)]), dye, edge=2.8, rim=1.5, glow=.4)
    return f


def rope(c, w, h):
    """A rope with a light on it, whose position shows which guild is ahead. The light is a separate frame."""
    q = poly([(4 - w / 2, 0), (24 - w / 2, 3 - h / 2), (w / 2 - 24, 3 - h / 2), (w / 2 - 4, 0), (w / 2 - 24, h / 2 - 3), (24 - w / 2, h / 2 - 3)])
    stroke(c, q, 'lamp', 4); fill(c, q, 'ink')


def pulled(dye):
    def f(c, w, h):
        g = cairo.LinearGradient(0, -h / 2, 0, h / 2)
        g.add_color_stop_rgba(0, *mix(dye, 'ink', .1)); g.add_color_stop_rgba(.42, *bright(dye)); g.add_color_stop_rgba(1, *mix(dye, 'ink', .3))
        c.rectangle(-w / 2, -h / 2, w, h); c.set_source(g); c.fill()
    return f


def spark(c, w, h):
    halo(c, 0, 0, 34, 'glow', 1); fill(c, rect(-2.4, -25, 4.8, 50), 'glow')


def rules(c, w, h):
    """A scroll with the rules of three evenings; the layout writes the text."""
    x, y, w, h = -460, -260, 920, 520
    shadow(c, rect(x, y + 20, w, h - 40), 14, .7, 8)
    stroke(c, rect(x, y + 16, w, h - 32), 'lamp', 2.4); fill(c, rect(x, y + 16, w, h - 32), 'indigo_d')
    paper(c, rect(x + 40, y + 36, w - 80, h - 72), 'glow', 'paper', 'clay'); stroke(c, rect(x + 40, y + 36, w - 80, h - 72), 'ink', 2)
    for rx in (x, x + w):
        c.save(); c.translate(rx, 0); roller(c, 44, h + 24); c.restore()
    for i in range(3):
        cx, cy = (i - 1) * 272, y + 196
        if i:
            c.save(); c.translate(cx - 136, cy); Q.arrow('gold', 0)(c, 46, 40); c.restore()
        stroke(c, disc(cx, cy, 92), 'ink', 6); paper(c, disc(cx, cy, 90), '#FFFBEE', '#F8D89A', '#C8743A')
        c.save(); c.new_path(); disc(cx, cy, 89)(c); c.clip()
        fill(c, rect(cx - 92, cy + 56, 184, 40), '#8A5A3A')
        if i == 0:
            c.save(); c.translate(cx, cy + 4); c.scale(124 / 64, 124 / 64); G.scroll(c, 'verm'); c.restore()
        elif i == 1:
            stand(c, 42000101, cx + 8, cy + 74, .82, True)
        else:
            stand(c, 1, cx - 40, cy + 74, .84); stand(c, 4, cx + 40, cy + 74, .84, True)
        c.restore(); stroke(c, disc(cx, cy, 90), 'verm', 2)
        hide(c, disc(cx - 74, cy - 70, 22), 'verm', edge=2.2, rim=1.3, glow=.5); text(c, '一二三'[i], cx - 74, cy - 70, 22, 'glow', .5)


# ---------------------------------------------------------------- backgrounds

# How far the picture of the road reaches beyond the usual screen. It fills a window of 2560x1080, so that the game
# enlarges the road and its cities by the same factor.
ROAD = 280


def dusk(c, a, colour='#24100A'):
    fill(c, rect(-ROAD, 0, 960 + 2 * ROAD, HIGH), colour, a)


def from_below(c, y, a, colour='#1C0C06'):
    g = cairo.LinearGradient(0, y, 0, HIGH)
    for t, k in ((0, 0), (.6, a), (1, a)):
        g.add_color_stop_rgba(t, *fade(colour, k))
    c.set_source(g); c.rectangle(-LEFT, y, W, HIGH - y); c.fill()


def place(c, name, at, left=LEFT, **more):
    c.save(); layers(c, name, {**dict(sky=-at // 8, far=-at // 4, mid=-at // 2, near=-at), **more}, left); c.restore()


def road(c):
    """The road to the west with its cities."""
    place(c, 'desert', 500, ROAD); dusk(c, .5)
    way = spline([(40, 700), (12, 560), (48, 420), (8, 270), (50, 130), (20, -10)], False)
    stroke(c, way, 'ink', 26, .8); stroke(c, way, '#D9A860', 20, .9)


def hill(c):
    """The hill on which the city stands."""
    place(c, 'desert', 900)
    g = cairo.LinearGradient(420 - LEFT, 0, W - LEFT, 0)
    g.add_color_stop_rgba(0, *fade('#1C0C06', 0)); g.add_color_stop_rgba(1, *fade('#1C0C06', .74))
    c.set_source(g); c.rectangle(-LEFT, 0, W, HIGH); c.fill()
    x = 232
    halo(c, x, 250, 380, 'glow', .95, .3); fill(c, disc(x, 216, 150), '#FFFBEE', .8)
    f = spline([(x - 420, 700, 1), (x - 250, 402), (x - 120, 352), (x, 346), (x + 130, 354), (x + 262, 406), (x + 440, 700, 1)])
    stroke(c, f, 'lamp', 2, .7); wash(c, f, '#B47A48', '#4A2A18'); from_below(c, 400, .9)


def before_the_gate(c):
    place(c, 'gate', 872); dusk(c, .54); halo(c, 170, 320, 440, '#FFB648', .7, .25); from_below(c, 430, .95)


def cave(c):
    """The cave of the guild boss."""
    place(c, 'cave', 600); dusk(c, .36); halo(c, 240, 290, 400, '#FFB648', .9, .25)
    fill(c, disc(240, 270, 176), '#FFF0CC', .5); from_below(c, 440, .8)


PLACES = dict(guild_road=road, guild_city=hill, guild_war=before_the_gate, guild_cave=cave)
CITIES = [('bangpaipvp_city_%d' % i, 450, 340, lambda c, w, h, i=i: city(i)(c, 400, 0)) for i in range(1, 7)]
WAR = [
    ('war_gate', 660, 600, locked_gate), ('war_beacon', 260, 592, beacon), ('war_unknown', 320, 300, unknown),
    ('war_flag_attack', 310, 460, camp_flag('verm', True)), ('war_flag_defend', 310, 460, camp_flag('indigo', False)),
    *[('war_ribbon_' + dye, 90, 140, ribbon(dye)) for dye in ('verm', 'indigo', 'gold')],
    ('war_rope', 160, 40, rope, (50, 10, 50, 10)), ('war_pull_attack', 752, 26, pulled('verm')), ('war_pull_defend', 752, 26, pulled('indigo')),
    ('war_spark', 76, 76, spark), ('war_today', 96, 96, Q.stamp('今日', 'verm')),
]

if __name__ == '__main__':
    chosen = sys.argv[1:] or ['cities', 'war', 'rules', *PLACES]
    if 'cities' in chosen:
        write('res/ui/bangpaipvp', CITIES, 256)
    if 'war' in chosen:
        write('res/ui/guildwar', WAR, 256)
    if 'rules' in chosen:
        p = Canvas(1000, 580, 2); p.c.translate(500, 290); rules(p.c, 0, 0)
        save_picture(p, 'res/images/guild_war_rules.png', 1.5)
    for name in PLACES:
        if name in chosen:
            left = ROAD if name == 'guild_road' else LEFT
            painted(PLACES[name], 'res/images/background/%s.jpg' % name, 1.5, 960 + 2 * left, left, 84)
