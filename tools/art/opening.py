#!/usr/bin/python3
"""Writes map/opening: two ships with lamps at night, and burning things that fall from the sky."""
from fx import *
import beasts
import scenery as S
from sheet import ROOT, Sheet, save_picture

HIGH, TILE, WIDE = 512, 64, 2560  # height of the ships, width of a tile, and width of the map (two screens)
SKY = 1280


# ---------------------------------------------------------------- ships

def sail(c, x, y, w, h, dye='verm'):
    """The ribbed sail of a junk; (x, y) is the foot of its mast."""
    hide(c, rect(x - 6, y - h - 12, 12, h + 12), 'soot', edge=2.4, rim=1.6)
    f = spline([(x - w * .40, y - 20, 1), (x - w * .46, y - h * .5), (x - w * .26, y - h, 1), (x + w * .40, y - h + 16, 1),
        (x + w * .56, y - h * .5), (x + w * .50, y - 20, 1)])
    hide(c, f, dye, edge=3, rim=2, glow=.55, depth=.5)
    c.save(); c.new_path(); f(c); c.clip()
    for i in range(1, 6):
        yy = y - 20 - (h - 20) * i / 6
        stroke(c, poly([(x - w, yy + 12), (x + w, yy - 6)], False), 'ink', 4.4)
        stroke(c, poly([(x - w, yy + 11), (x + w, yy - 7)], False), 'lamp', 1.2, .8)
    fill(c, disc(x + w * .06, y - h * .54, w * .15), 'lamp', .9)
    text(c, '灯', x + w * .06, y - h * .54, w * .22, 'verm_d', .5)
    c.restore()


def ship(c):
    """A ship with an open deck, 1536 by 512 units."""
    for x, w, h, dye in ((470, 190, 150, 'verm_d'), (760, 250, 192, 'verm'), (1060, 180, 140, 'verm_d')):
        sail(c, x, 206, w, h, dye)
    hide(c, rect(96, 112, 196, 120), 'umber', edge=3, rim=2, glow=.4)
    for i in range(3):
        S.pane(c, 112 + i * 58, 140, 44, 62, '#FFC860', 3, 3)
    S.roof(c, 194, 116, 210, 52, '#5A2A1E', 'lamp', .9, True, 26)
    for i in range(19):
        hide(c, rect(300 + i * 52, 176, 8, 40), 'umber', edge=1.6, rim=1)
    hide(c, rect(292, 168, 960, 10), 'umber', edge=2.2, rim=1.5, glow=.5)
    deck = poly([(110, 206), (1256, 206), (1330, 430), (44, 430)])
    wash(c, deck, '#9A5E3A', '#5A3020')
    c.save(); c.new_path(); deck(c); c.clip()
    for i in range(8):
        y = 206 + 224 * (i / 8) ** 1.3
        stroke(c, poly([(0, y), (1400, y)], False), 'ink', 2, .35)
    halo(c, 720, 300, 420, '#FFC870', .4, .2); c.restore(); stroke(c, deck, 'ink', 3)
    hull = spline([(20, 424, 1), (1320, 424, 1), (1376, 380), (1440, 300, 1), (1432, 400), (1350, 500), (1300, 540, 1), (70, 540, 1),
        (30, 490)])
    hide(c, hull, '#6E3A24', edge=4, rim=2.6, glow=.35, depth=.6)
    c.save(); c.new_path(); hull(c); c.clip()
    stroke(c, spline([(0, 440), (700, 444), (1310, 436), (1450, 320)], False), 'gold', 7)
    for y in (470, 496):
        stroke(c, spline([(0, y), (700, y + 4), (1310, y - 6), (1450, y - 110)], False), 'ink', 2.4, .5)
    c.restore()
    hide(c, disc(1318, 470, 25), 'glow', edge=3, rim=2); fill(c, disc(1325, 470, 11), 'ink')
    c.save(); c.translate(1404, 306); c.rotate(.12); c.scale(2, 2); beasts.qilin_head(c); c.restore()
    for i in range(7):
        S.hung_lantern(c, 130 + i * 178, 444, 11, 8)


def picture(draw, path, w, h, scale=1):
    p = Canvas(w, h, 2)
    draw(p.c)
    save_picture(p, path, scale)


def second(c):
    """The smaller ship in the background, without people."""
    c.translate(0, 40); c.scale(896 / 1472, 896 / 1472); ship(c)


# ---------------------------------------------------------------- background

def sky(c):
    S.screen(c, SKY, 640, (.32, .30), .72, '#FFE9BE', '#63668F', '#63668F')  # both ends match, because the sky repeats
    halo(c, 410, 180, 300, '#FFF0CC', .85, .2); fill(c, disc(410, 180, 104), '#FFFAEA', .97)
    S.mountains(c, [(60, 120, 130), (260, 90, 100), (980, 110, 140), (1180, 150, 110)], SKY, 470, '#33457A', .75, 4, depth=60)
    S.clouds(c, [(240, 240, 50, 1), (560, 150, 46, -1), (980, 110, 52, 1)], '#C8C2D2', .85, '#5A5F90')


def sea(c):
    """Rows of waves, one behind the other."""
    for row, (y, tone) in enumerate(((34, '#54688C'), (84, '#3A5578'), (140, '#24385C'))):
        step, high, shift = 1280 / (16 - 4 * row), 9 + 3 * row, 30 * row
        pts, x = [(-200, 260, 1)], -160 - shift
        while x < SKY + 200:
            pts += [(x, y + high, 1), (x + step * .30, y - high * .1), (x + step * .56, y - high), (x + step * .70, y - high * .7, 1),
                (x + step * .66, y + high * .1), (x + step * .80, y + high * .8)]
            x += step
        f = spline([*pts, (SKY + 260, 260, 1)])
        stroke(c, f, 'lamp', 2, .5); wash(c, f, tone, mix(tone, 'ink', .45), y - high, 240)


# ---------------------------------------------------------------- burning things

def ball(k):
    """A burning lump with a tail, which falls to the right. The game rotates it."""
    def f(c):
        x, y, s, l = 122, 122, 17, 128 + 14 * k
        d = math.sqrt(.5)
        halo(c, x, y, s * 2.4, '#FF8A2E', .9, .1)
        for w, ll, col in ((1.5, 1, 'verm'), (1.1, .84, '#F0702A'), (.7, .66, 'lamp'), (.36, .44, 'glow')):
            pts = [(x - d * l * ll, y - d * l * ll), (x - d * l * ll * .5 + d * (6 - 10 * k), y - d * l * ll * .5 - d * (6 - 10 * k)), (x, y)]
            g = both(taper(pts, [1, s * w * .8, s * w * 1.5]), disc(x, y, s * w * .75))
            c.set_fill_rule(cairo.FILL_RULE_WINDING)
            if w == 1.5:
                stroke(c, g, 'ink', 3)
            fill(c, g, col)
    return f


def blast(t):
    def f(c):
        r = (20, 44, 58, 52, 40)[t]
        c.translate(120, 124)
        if t < 3:
            hit(c, 0, 0, r, 'verm', 3)
        for i in range(10):
            a = TAU * i / 10
            q = r * (.9 + t * .12)
            fill(c, moved(poly([(0, -8), (4, 0), (0, 6), (-4, 0)]), math.cos(a) * q, math.sin(a) * q, math.degrees(a) + 90),
                '#F0702A' if i % 2 else 'lamp', 1 - t * .15)
        if t > 1:
            S.clouds(c, [(-r * .5, r * .4, r * .5, 1), (r * .5, r * .4, r * .5, -1)], '#E8C8A8', .95 - t * .12, '#7A3A20')
    return f


def frames(stem, first, size, draws):
    s = Sheet('res/armature/' + stem, 256)
    for i, draw in enumerate(draws):
        p = Canvas(size, size, 3)
        draw(p.c)
        s.add('42000717/hy_0000%d.png' % (first + i), p)
    s.save()


def layer(name, at, tiles, gid, columns):
    row = [gid + i - at if at <= i < at + tiles else 0 for i in range(columns)]
    return '<layer name="%s" width="%d" height="1"><data encoding="csv">%s</data></layer>' % (name, columns, ','.join(map(str, row)))


def write_map():
    columns, one, two = WIDE // TILE, 1536 // TILE, 896 // TILE
    sets = ''.join('<tileset firstgid="%d" name="%s" tilewidth="%d" tileheight="%d" columns="%d" tilecount="%d">'
        '<image source="opening_%s.png" width="%d" height="%d"/></tileset>\n' % (gid, name, TILE, HIGH, n, n, name, n * TILE, HIGH)
        for gid, name, n in ((1, 'ship1', one), (1 + one, 'ship2', two)))
    group = lambda name, picture, y: '<objectgroup name="%s">\n%s</objectgroup>\n' % (name, ''.join(
        '<object name="opening_%s" x="%d" y="%d">%s</object>\n' % (picture, x, y,
            '<properties><property name="flipX" value="true"/></properties>' if x else '') for x in (0, SKY)))
    (ROOT / 'res/map/opening.tmx').write_text(
        '<map version="1.10" orientation="orthogonal" width="%d" height="1" tilewidth="%d" tileheight="%d">\n' % (columns, TILE, HIGH)
        + sets + group('bg1', 'sky', HIGH) + group('bg2', 'sea', HIGH)
        + layer('ship2', columns - two, two, 1 + one, columns) + '\n' + layer('ship1', 0, one, 1, columns) + '\n</map>\n')


if __name__ == '__main__':
    picture(ship, 'res/map/opening_ship1.png', 1536, HIGH, 1)
    picture(second, 'res/map/opening_ship2.png', 896, HIGH, 1)
    picture(sky, 'res/map/opening_sky.png', SKY, 640, 1)
    picture(sea, 'res/map/opening_sea.png', SKY, 230, 1)
    frames('420007170', 0, 170, [ball(0), ball(1)])
    frames('420007171', 2, 240, [blast(t) for t in range(5)])
    write_map()
