"""People of the north. They have snow on their hats, and those who sold their shadows wear the quilts that they got in
return.

Texts on figures must be symmetrical, because figures are mirrored when they turn round."""
from bosses import *

SNOW, PALE, COTTON = '#F6FAFF', '#C6D5EA', '#FFF9EC'


def heap(c, x, y, w, h):
    """A heap of snow on a hat or a shoulder."""
    hide(c, spline([(x - w / 2, y + 2, 1), (x - w * .4, y - h * .62), (x - w * .06, y - h), (x + w * .34, y - h * .74),
        (x + w / 2, y + 2, 1), (x + w * .22, y + 5), (x - w * .2, y + 4)]), SNOW, edge=1.1, rim=.9, glow=.1, depth=.14)


def icicle(c, x, y, l=12, w=4):
    hide(c, poly([(x - w / 2, y), (x + w / 2, y), (x, y + l)]), SNOW, edge=.7, rim=.7, glow=.1, depth=.2)


def patched(c, f, dye, line='lamp', u=15, edge=1.6, marks=True):
    """A quilt: square seams with a cloud or a flower in each square."""
    x0, y0, x1, y1 = outline(c, f)

    def cuts(c):
        for i in range(int((x1 - x0) / u) + 2):
            stroke(c, poly([(x0 + i * u, y0), (x0 + i * u - 3, y1)], False), line, 1, .55)
        for j in range(int((y1 - y0) / u) + 2):
            stroke(c, poly([(x0, y0 + j * u), (x1, y0 + j * u + 2)], False), line, 1, .55)
            for i in range(int((x1 - x0) / u) + 2) if marks else ():
                x, y = x0 + (i + .5) * u, y0 + (j + .5) * u
                if (i + j) % 3 == 0:
                    fill(c, rosette(x, y, u * .32, 5, .6), line, .9)
                elif (i + j) % 3 == 1:
                    fill(c, disc(x, y, u * .1), line, .9)
    hide(c, f, dye, edge=edge, rim=1.1, glow=.45, cuts=cuts)


def outline(c, f):
    c.new_path(); f(c); box = c.path_extents(); c.new_path()
    return box


# ---------------------------------------------------------------- clothes

def straw(c, dye, skin='clay'):
    """A straw cape in two layers."""
    for y0, y1, w0, w1, n in ((-26, 7, 15, 27, 13), (-45, -15, 7, 24, 11)):
        hem = [(w1 - 2 * w1 * i / n + 1, y1 + (4 if i % 2 else -4)) for i in range(n + 1)]
        hide(c, poly([(-w0, y0), (w0, y0), *hem]), dye, edge=1.5, rim=1, glow=.4, cuts=lambda c, y0=y0, y1=y1, w0=w0,
            w1=w1: [stroke(c, poly([(x * w0, y0), (x * w1, y1 + 6)], False), 'ink', 1, .6) for x in (-.8, -.55, -.3, 0,
            .3, .55, .8)])
    heap(c, -13, -34, 15, 7); heap(c, 12, -34, 14, 6)


def padded(c, dye, skin='clay'):
    """A jacket padded with cotton."""
    f = spline([(-14, 2, 1), (15, 2, 1), (19, -12), (18, -28), (12, -40), (3, -44), (-7, -44), (-16, -38), (-19, -24),
        (-18, -10)])
    hide(c, f, dye, edge=1.6, rim=.9, glow=.45, cuts=lambda c: ([stroke(c, spline([(-22, y), (0, y + 5), (22, y)],
        False), 'ink', 1.3, .8) for y in (-33, -22, -11)], stroke(c, spline([(5, -46), (9, -22), (7, 4)], False), 'ink',
        1.6), [fill(c, disc(11, y, 1.7), 'lamp') for y in (-30, -19, -8)]))


def gown(c, dye, skin='clay'):
    """A nightshirt over a belly."""
    hide(c, spline([(-14, 14, 1), (16, 14, 1), (25, -2), (26, -18), (17, -33), (8, -42), (-5, -43), (-15, -36),
        (-19, -22), (-18, -4)]), dye, edge=1.6, rim=1, glow=.3, depth=.3,
        cuts=lambda c: ([stroke(c, spline([(x, -44), (x * 1.5 + 2, -14), (x * 1.3, 14)], False), 'indigo', 1.3,
        .55) for x in (-12, -5, 3, 11, 17)], stroke(c, spline([(3, -45), (8, -34), (14, -38)], False), 'ink', 1.4),
        fill(c, disc(20, -10, 1.6), 'ink')))


def scale_coat(c, dye, skin='clay'):
    """A coat of goose feathers."""
    hide(c, spline([(-13, -2, 1), (13, -2, 1), (16, -14), (17, -30), (11, -42), (3, -46), (-6, -46), (-14, -42),
        (-18, -30), (-15, -12)]), dye, edge=1.6, rim=.9)
    for j, y in enumerate((-12, -22, -32)):
        for x in range(-15 + j % 2 * 4, 16, 8):
            hide(c, petal(x, y - 9, -17, 10, 0), 'white', edge=.8, rim=.6, glow=.1, depth=.3)
    hide(c, spline([(-15, -8, 1), (0, -5, 1), (15, -8, 1), (15, 2, 1), (0, 5), (-14, 2, 1)]), 'verm', edge=1.3, rim=.8)


# ---------------------------------------------------------------- heads

def frozen_head(c):
    """The head of a freezing villager."""
    face(c, 'm', skin=PALE, paint=[lambda c: halo(c, 6, -12, 8, 'indigo', .6), lids], mouth='indigo_d')
    wear_fur(c, 'soot'); icicle(c, 14, -16, 12, 4.4); icicle(c, -14, -7, 13, 4); icicle(c, -8, -5, 9, 3.4)
    heap(c, -1, -40, 33, 11)


def sweeper_head(c):
    """The sweeper's head, with a very wide hat."""
    demon_face(c, PALE, 'indigo_d', fang=False)
    hide(c, spline([(-8, 5, 1), (-10, -12, 1), (6, -12), (21, -14, 1), (18, -2), (11, 6, 1)]), 'indigo', edge=1.3,
        rim=.9, cuts=strands([(-8, -5), (6, -6), (18, -9)]))
    c.translate(1, -5); c.scale(1.16, 1); wear_straw(c, 'clay'); heap(c, 0, -36, 30, 12)


def foreman_head(c):
    demon_face(c, 'clay', 'indigo_d'); wear_whiskers(c, 'white')
    c.translate(0, -1); c.scale(1.16, 1.12); wear_fur(c, 'white'); heap(c, -1, -40, 24, 9)


def dealer_head(c):
    """A fox's head with a fur hat."""
    fox_head(c, '#8FA3CC')
    hide(c, spline([(15, -30, 1), (14, -46), (8, -62), (-6, -63), (-13, -48), (-15, -28, 1), (0, -33)]), 'soot',
        edge=1.4, rim=1, cuts=strands([(-8, -34), (-7, -56)], [(1, -35), (1, -58)], [(9, -34), (7, -56)]))
    hide(c, spline([(19, -28, 1), (0, -32), (-19, -25, 1), (-18, -35, 1), (0, -42), (18, -38, 1)]), 'white', edge=1.2,
        rim=.9, glow=.1)


def rider_head(c):
    """A helmet with the wings of a goose."""
    demon_face(c, 'clay', 'indigo_d')
    for x, t, k in ((-8, -34, 1), (4, 16, .9)):
        for i in range(4):
            hide(c, moved(petal(0, 0, 44 - i * 7, 12, 0), x, -34, t + (-15 if x < 0 else 13) * i, k), 'white', edge=1,
                rim=.9, glow=.1, depth=.3)
    hide(c, spline([(20, -27, 1), (12, -38), (2, -44), (-13, -38), (-19, -22), (-19, -3, 1), (-7, -5, 1), (-6, -22, 1),
        (6, -30)]), 'indigo', edge=1.4, rim=1, cuts=lambda c: stroke(c, scales(-22, -20, 16, 18, 6), 'lamp', 1, .7))
    hide(c, spline([(21, -26, 1), (6, -31), (-8, -24, 1), (-8, -29, 1), (6, -36), (19, -32, 1)]), 'ash', edge=1, rim=.8)


def auntie_head(c, dye='verm'):
    """A woman with round cheeks and a headscarf."""
    face(c, 'f', skin='#F1C79A', paint=[lambda c: fill(c, disc(5, -12, 4.4), 'verm')], brow=-1)
    hide(c, spline([(13, -27, 1), (8, -36), (-4, -39), (-15, -32), (-18, -18), (-12, -4), (2, 4, 1), (4, 0, 1),
        (-3, -8), (-3, -22), (4, -29)]), dye, edge=1.4, rim=.9, glow=.5, cuts=lambda c: fill(c,
        dots([(-9, -30), (0, -34), (-13, -20), (-7, -14), (-9, -5), (4, -32)], 2), 'glow'))
    hide(c, spline([(0, 3, 1), (-10, 8, 1), (-3, 12, 1), (4, 5, 1), (11, 11, 1), (12, 4, 1)]), dye, edge=1, rim=.8)


def chief_auntie_head(c):
    """The head of the headwoman, with a headscarf, a bun of hair and two hairpins."""
    hide(c, disc(-5, -49, 15), 'ink', edge=1.4, rim=1.1, cuts=lambda c: stroke(c, poly(spiral(-5, -49, 2, 11, 1.6),
        False), 'lamp', 1.3))
    for s in (1, -1):
        hide(c, moved(taper([(0, 2), (0, -42)], [3.6, 2.4], smooth=False), -5, -44, s * 46), 'gold', edge=.8, rim=.9)
    auntie_head(c, 'indigo')


def apprentice_head(c):
    """The apprentice's head, covered with cotton."""
    face(c, 'f', skin='#FBE3B6', paint=[lambda c: fill(c, disc(4, -12, 3.6), 'verm')])
    for x, y, r in ((-12, -14, 9), (-15, -27, 10), (-6, -38, 11), (8, -37, 9), (-17, -2, 6)):
        hide(c, disc(x, y, r), COTTON, edge=1.3, rim=1, glow=.1, depth=.12, cuts=lambda c, x=x, y=y,
            r=r: stroke(c, poly(spiral(x, y, 1, r * .62, 1.2), False), 'ash', 1.3))


def night_head(c, dye='indigo', skin='clay'):
    """A sleeping face with an open mouth. The nightcap is a separate part."""
    demon_face(c, skin, mix(skin, 'ink', .2), fang=False)
    fill(c, disc(12, -26, 5), skin)
    stroke(c, spline([(6, -26), (11, -23.4), (17, -26)], False), 'ink', 2)
    fill(c, moved(disc(0, 0, 1), 14, -9, 0, 3.6, 4.6), 'ink')
    hide(c, spline([(20, -30, 1), (8, -33), (-17, -25, 1), (-17, -34, 1), (0, -42), (18, -39, 1)]), 'white', edge=1.2,
        rim=.9, glow=.1)


def nightcap(c, dye='indigo'):
    hide(c, spline([(-14, 2, 1), (15, -3, 1), (10, -16), (-4, -26), (-24, -22), (-40, -8), (-43, 6, 1), (-34, -2),
        (-22, -8)]), dye, edge=1.3, rim=1, glow=.5, cuts=lambda c: [stroke(c, poly([(x, -30), (x - 8, 6)], False),
        'glow', 3, .8) for x in (-28, -14, 0, 12)])
    hide(c, disc(-42, 8, 6.4), 'white', edge=1.1, rim=.9, glow=.1)


def official_goose_head(c):
    """The head of the goose who collects taxes."""
    hide(c, spline([(10, -8, 1), (36, -3, 1), (33, 3, 1), (9, 4, 1)]), 'gold', edge=1.2, rim=.9, glow=.6,
        cuts=lambda c: stroke(c, poly([(12, -1), (35, 0)], False), 'ink', 1.2))
    hide(c, spline([(-11, 6), (-12, -8), (-4, -16), (8, -15), (15, -7), (13, 3), (2, 8)]), 'white', edge=1.5, rim=1,
        glow=.1, depth=.25)
    eye(c, 6, -6, 2.8, 'lamp')
    for s, x in ((1, 6), (-1, -9)):
        hide(c, moved(spline([(0, -2, 1), (12, -4), (26, -6), (28, 0), (14, 2), (0, 2, 1)]), x, -23, 0, s, 1), 'ink',
            edge=1, rim=.9)
    hide(c, spline([(12, -13, 1), (12, -24, 1), (5, -24, 1), (3, -36), (-6, -37), (-11, -33), (-13, -11, 1), (0, -15)]),
        'ink', edge=1.2, rim=1, cuts=lambda c: fill(c, cloud(-4, -26, 6, w=.28), 'lamp'))
    hide(c, disc(7, -18, 2.6), 'verm', edge=.8, rim=.6)


# ---------------------------------------------------------------- tools

def bamboo_broom(c, l=128):
    """A bamboo broom."""
    shaft(c, -l * .34, l * .42, 1.9, 'clay', (-8, 12, 30))
    twigs = [poly([(-3, -l * .34), (3, -l * .34), (math.sin(math.radians(a)) * l * .46 + 2.4,
        -l * .34 - math.cos(math.radians(a)) * l * .46), (math.sin(math.radians(a)) * l * .46 - 2.4,
        -l * .34 - math.cos(math.radians(a)) * l * .46)]) for a in range(-32, 33, 8)]
    for q in twigs:
        hide(c, q, 'umber', edge=.5, rim=1)
    hide(c, spline([(-6, -l * .30, 1), (6, -l * .30, 1), (13, -l * .5, 1), (-13, -l * .5, 1)]), 'umber', edge=1.2,
        rim=.9, cuts=lambda c: [stroke(c, poly([(-16, y), (16, y)], False), 'lamp', 2) for y in (-l * .36, -l * .44)])


def snow_pusher(c, l=132):
    """A board on a pole for pushing snow."""
    shaft(c, -l * .5, l * .4, 2.4, 'umber', (-10, 14))
    hide(c, spline([(-32, -l * .46, 1), (32, -l * .46, 1), (35, -l * .74), (30, -l * .86, 1), (-30, -l * .86, 1),
        (-35, -l * .74)]), 'indigo', edge=1.8, rim=1.1, glow=.4,
        cuts=lambda c: ([stroke(c, poly([(x, -l), (x, -l * .4)], False), 'ink', 1.2) for x in (-16, 0, 16)],
        fill(c, rect(-40, -l * .86, 80, 8), 'ash')))
    heap(c, 0, -l * .84, 58, 17)


def great_seal(c, l=118, sign='品'):
    """A large seal on a handle, used as a hammer."""
    top = -l * .58
    shaft(c, top, l * .42, 2.6, 'umber', (-24, -18, 18))
    hide(c, notch(-29, top - 42, 58, 50, 5), 'indigo', edge=1.9, rim=1.1, glow=.4, cuts=lambda c: stroke(c,
        notch(-24, top - 37, 48, 40, 4), 'lamp', 1.3))
    text(c, sign, 0, top - 17, 31, 'glow', .5, outline='ink', ow=1.6)
    hide(c, rect(-33, top - 51, 66, 10), 'verm', edge=1.4, rim=1)


def placard(c, l=140, sign='甲'):
    """A sign with the number one, on a pole."""
    top = -l * .54
    shaft(c, top, l * .46, 2, 'umber', (10,))
    hide(c, rect(-25, top - 58, 50, 66), 'paper', edge=2, rim=1.2, glow=.2, depth=.15, cuts=lambda c: stroke(c,
        rect(-20, top - 53, 40, 56), 'indigo', 1.4))
    text(c, sign, 0, top - 25, 38, 'ink', .5)
    heap(c, 0, top - 57, 54, 13)


def pillow(c, dye='white'):
    """A pillow that is used as a weapon."""
    c.translate(2, -30); c.rotate(.12)
    patched(c, spline([(-20, 24, 1), (-15, 0), (-20, -25, 1), (0, -22), (21, -25, 1), (16, 0), (21, 24, 1), (0, 21)]),
        dye, 'indigo', 13, 1.5)


def cotton_mallet(c):
    hide(c, spline([(-3, 12, 1), (3, 12, 1), (4, -16), (10, -26), (9, -44), (0, -49), (-9, -44), (-10, -26),
        (-4, -16)]), 'clay', edge=1.3, rim=1, cuts=lambda c: stroke(c, spline([(-9, -34), (0, -31), (9, -34)], False),
        'ink', 1.3))


def beating_bow(c, l=116):
    """The bow for beating cotton, with one string."""
    stroke(c, poly([(-6, -l / 2), (-6, l / 2)], False), 'ink', 2.6); stroke(c, poly([(-6, -l / 2), (-6, l / 2)], False),
        'glow', 1.3)
    hide(c, taper([(-7, -l * .52), (12, -l * .36), (19, 0), (12, l * .36), (-7, l * .52)], [5, 7, 8, 7, 5]), 'umber',
        edge=1.3, rim=1.1, cuts=lambda c: [stroke(c, poly([(0, y), (26, y)], False), 'lamp', 2) for y in (-20, -14, 14,
        20)])
    for y in (-l / 2, l / 2):
        hide(c, disc(-6, y, 5), 'verm', edge=1, rim=.8)


def steamers(c, n=4):
    """A tower of steamer baskets."""
    hand(c, -2, 4)
    for i in range(n):
        y = -i * 15
        hide(c, spline([(-24, y, 1), (24, y, 1), (25, y - 8), (24, y - 15, 1), (-24, y - 15, 1), (-25, y - 8)]), 'clay',
            edge=1.4, rim=1, glow=.45, cuts=lambda c, y=y: (stroke(c, poly([(-26, y - 4), (26, y - 4)], False), 'ink',
            1.2), [stroke(c, poly([(x, y), (x + 6, y - 15)], False), 'ink', .9, .5) for x in range(-24, 24, 8)]))
    y = -n * 15
    hide(c, spline([(-25, y, 1), (25, y, 1), (15, y - 10), (0, y - 13), (-15, y - 10)]), 'clay', edge=1.4, rim=1,
        glow=.6)
    hide(c, disc(0, y - 14, 3), 'verm', edge=.9, rim=.8)


def bun(c, k=1.0):
    """A steaming bun."""
    c.scale(k, k)
    hide(c, spline([(-15, 8, 1), (-17, -2), (-8, -12), (0, -17, 1), (8, -12), (17, -2), (15, 8, 1), (0, 11)]), COTTON,
        edge=1.3, rim=1, glow=.1, depth=.15, cuts=lambda c: [stroke(c, spline([(0, -17), (x * .6, -8), (x, 0)], False),
        'clay', 1.2) for x in (-8, 0, 8)])
    fill(c, disc(0, -12, 2), 'verm')


def abacus(c, l=92):
    """An abacus that is used as a weapon."""
    g = rect(-20, -l, 40, l - 8)
    hide(c, g, 'umber', edge=1.6, rim=1.1, glow=.2)
    fill(c, rect(-15, -l + 5, 30, l - 18), 'paper')
    for j in range(7):
        y = -l + 11 + j * (l - 24) / 6.6
        stroke(c, poly([(-15, y), (15, y)], False), 'umber', 1.2)
        for i, x in enumerate((-11, 1, 7, 13)[:3 + j % 2]):
            hide(c, moved(disc(0, 0, 1), x, y, 0, 3, 4.4), 'verm' if i else 'indigo', edge=.7, rim=0)
    stroke(c, poly([(-5, -l + 5), (-5, -12)], False), 'ink', 2); hide(c, rect(-3, -9, 6, 18), 'soot', edge=.8, rim=.8)


def horse_sabre(c, l=112):
    hide(c, spline([(-3, -12, 1), (4, -12, 1), (8, -l * .5), (16, -l * .86), (22, -l - 8, 1), (8, -l * .84),
        (-1, -l * .5)]), 'white', edge=1.5, rim=1, glow=.1, depth=.3, cuts=lambda c: stroke(c,
        spline([(1, -14), (4, -l * .5), (15, -l * .92)], False), 'ink', 1))
    hide(c, spline([(-10, -13, 1), (0, -9), (10, -13, 1), (7, -5), (-7, -5)]), 'ash', edge=1, rim=.8)
    hide(c, rect(-2, -6, 4, 26), 'soot', edge=.7, rim=.8); tassel(c, 0, 20, 17, 'verm')


def tape(puppet):
    """Adds a tape measure to the figure."""
    for i, (l, a, b) in enumerate(((30, 5.4, 5), (28, 5, 4.6), (26, 4.6, 4.2), (24, 4.2, 3))):
        with_part(puppet, 'lash%d' % (i + 1), 'lash%d' % i if i else 'weapon', 0, -(30, 28, 26)[i - 1] if i else -11,
            49.4 - i * .1, lambda c, l=l, a=a, b=b: hide(c, taper([(0, 1), (0, -l)], [a * 1.5, b * 1.5], smooth=False),
            'paper', edge=.8, rim=.9, glow=.2, depth=.1, cuts=lambda c: [stroke(c,
            poly([(-5, -y), (5 if y % 10 == 0 else 0, -y)], False), 'ink', 1.1) for y in range(0, 32, 5)]),
            turn=(110, -20, -35, -25)[i])
    return puppet


# ---------------------------------------------------------------- common people

def villager():
    """A villager wrapped in a quilt."""
    figure = bandit('umber', None, frozen_head, PALE, 'stout', lambda c, dye, skin: straw(c, 'clay'))
    for s, z in (('N', 51), ('F', 7)):
        with_part(figure, 'ice' + s, 'fore' + s, 0, 8, z, lambda c: (c.rotate(PI / 2), [icicle(c, x, 3, l, 4.4) for x,
            l in ((-7, 9), (0, 16), (7, 11))]))
    return figure


def sweeper():
    return bandit('indigo', bamboo_broom, sweeper_head, PALE, 'lean', lambda c, dye, skin: (padded(c, dye),
        heap(c, -12, -38, 16, 6)))


def dealer():
    """The pedlar: a fox with a tape measure and a rack of goods."""
    figure = tape(bandit('indigo_d', whip_grip, dealer_head, '#8FA3CC', 'tall', robe))

    def rack(c):
        shaft(c, -96, 8, 2, 'umber')
        hide(c, rect(-42, -98, 60, 4.4), 'umber', edge=.7, rim=.9)
        for x, k in ((-37, .74), (-14, .56), (10, .84)):
            c.save(); c.translate(x, -94); c.scale(k, k)
            g = both(disc(0, 11, 8), spline([(-16, 68, 1), (-13, 32), (-8, 20), (8, 20), (13, 32), (16, 68, 1),
                (0, 63)]))
            stroke(c, g, 'lamp', 2.4); fill(c, g, 'ink'); c.restore()
    return with_part(figure, 'rack', 'torso', -12, -30, 1.5, rack, turn=-8, sway=-.2)


def goose_rider():
    """A rider of 雁门 with a coat of goose feathers."""
    figure = bandit('indigo', horse_sabre, rider_head, 'clay', 'tall', scale_coat)
    with_part(figure, 'cape', 'torso', -8, -48, 2, lambda c: [hide(c, moved(petal(0, -4, -(76 - 9 * (i % 3)), 17, 0),
        -2 - i * 3.4, 0, 8 + i * 9), 'white', edge=1.1, rim=.9, glow=.1, depth=.35) for i in range(6)], turn=6, sway=.7)
    return figure


def hostess():
    """A townswoman who serves buns."""
    figure = bandit('verm', lambda c: (c.translate(0, -8), bun(c)), auntie_head, '#F1C79A', 'fat', padded, 1.3)
    return with_part(figure, 'shield', 'foreF', 4, 18, 45, steamers)


def apprentice():
    figure = bandit('indigo', cotton_mallet, apprentice_head, '#FBE3B6', 'child', padded)
    return with_part(figure, 'shield', 'foreF', 8, 13, 46, beating_bow)


def sleeper():
    """A sleepwalker in a quilt."""
    figure = bandit('white', pillow, night_head, 'clay', 'stout', gown)
    with_part(figure, 'cap', 'head', -1, -34, 41, nightcap, sway=.5)
    return with_part(figure, 'cape', 'torso', -6, -40, 2, lambda c: patched(c, spline([(-10, -4, 1), (14, -2, 1),
        (14, 30), (9, 62, 1), (-8, 66), (-30, 62, 1), (-24, 26)]), 'indigo'), turn=9, sway=.5)


def quilt():
    """A living quilt, with somebody inside."""
    figure = without(bandit('indigo', None, lambda c: None, PALE, 'stout', padded), 'head', 'armN', 'foreN', 'armF',
        'foreF', 'skirtB', 'skirtF')

    def closed(c):
        patched(c, spline([(-27, 22, 1), (-31, -14), (-28, -52), (-12, -86), (8, -92), (26, -76), (32, -44), (34, -8),
            (29, 20, 1), (14, 15), (0, 23), (-14, 16)]), 'indigo', 'glow', 17, 1.9)
        hide(c, spline([(12, -78, 1), (28, -68), (31, -46), (22, -34, 1), (9, -46), (6, -64)]), 'ink', edge=1.4,
            rim=1.1)
        for x, y in ((17, -60), (26, -58)):
            fill(c, disc(x, y, 3.4), 'lamp'); fill(c, disc(x + 1, y, 1.5), 'ink')
        hide(c, spline([(9, -82, 1), (30, -72), (35, -46), (27, -33, 1), (28, -52), (20, -70)]), 'glow', edge=1.1,
            rim=.9)

    def open_(c):                           # the inner side of the quilt is dark
        g = spline([(-16, 20, 1), (-46, -8), (-64, -54, 1), (-48, -78), (-30, -106, 1), (0, -92), (34, -104, 1),
            (52, -76), (70, -48, 1), (50, -6), (24, 20, 1), (4, 14)])
        patched(c, g, 'indigo', 'glow', 17, 2)
        hide(c, moved(g, 2, -5, 0, .82, .8), 'ink', edge=1.4, rim=1.3)
        for s in (-1, 1):
            fill(c, moved(disc(0, 0, 1), 4 + s * 12, -58, -s * 14, 7.4, 5), 'lamp'); fill(c, disc(6 + s * 12, -57, 2.6),
                'ink')
        fill(c, spline([(-16, -38, 1), (4, -30), (25, -38, 1), (18, -16), (4, -11), (-9, -16)]), 'verm')
        for x in (-10, 0, 10):
            fill(c, poly([(x, -36 + abs(x - 3) * -.1), (x + 8, -35), (x + 4, -27)]), 'glow')
    figure.parts['torso'].draw = closed
    figure.more['torso'] = [open_]
    for s in 'NF':
        figure.parts['foot' + s].draw = lambda c, far=s == 'F': hide(c, spline([(-5, -4, 1), (3, -4, 1), (7, 0),
            (13, 0), (14, 5.4, 1), (-5, 5.4, 1)]), dim(PALE, far), edge=1.1, rim=.8,
            cuts=lambda c: [stroke(c, poly([(x, 0), (x, 6)], False), 'ink', .9) for x in (8, 11)])
    return figure


def sled_pig():
    """A pig that pulls a sled and can't stop."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))

    def sled(c):
        for d, dye in ((9, 'soot'), (0, 'umber')):
            hide(c, taper([(-72 + d, 0), (20 + d, 0), (56 + d, -5), (74 + d, -22), (64 + d, -36), (54 + d, -28)],
                [5, 6, 6, 6, 5, 3]), dye, edge=1, rim=1)
        for x in (-54, -14, 26):
            hide(c, rect(x, -17, 6, 16), 'umber', edge=.9, rim=.8)
        hide(c, rect(-72, -23, 118, 8), 'umber', edge=1.3, rim=1)

    def load(c):
        for i, (w, dye) in enumerate(((78, 'indigo'), (70, 'white'), (64, 'indigo_d'), (46, 'indigo'))):
            y = -i * 17
            patched(c, spline([(-w / 2 + 6, y), (-w / 2, y - 8), (-w / 2 + 6, y - 17), (w / 2 - 6, y - 17),
                (w / 2, y - 8), (w / 2 - 6, y)]), dye, 'lamp' if dye != 'white' else 'indigo', 13, 1.4)
        stroke(c, spline([(-30, 2), (-16, -66), (14, -67), (32, 2)], False), 'verm', 3)

    def pig(c):
        hide(c, spline([(-19, 4, 1), (-22, -16), (-10, -33), (8, -34), (20, -20), (20, 4, 1)]), 'soot', edge=1.6,
            rim=1.1, cuts=strands([(-14, -6), (-8, -24)], [(-4, -2), (0, -22)]))
        hide(c, spline([(-13, -32, 1), (0, -27), (12, -33, 1), (17, -23), (0, -18), (-16, -23)]), 'verm', edge=1.2,
            rim=.9)
    paw = lambda far: lambda c: (hide(c, spline([(-6, -6), (5, -6), (6, 12), (5, 21, 1), (-5, 21, 1)]),
        dim('soot', far), edge=1.3, rim=1), hide(c, rect(-6, 19, 12, 6), 'clay', edge=1, rim=.8))
    add('torso', None, 0, 0, 20, sled)
    add('load', 'torso', -32, -23, 18, load, sway=.12)
    add('pig', 'torso', 26, -22, 21, pig)
    add('head', 'pig', 8, -29, 40, boar_head)
    add('paw1', 'pig', 14, -17, 30, paw(False), turn=-62); add('paw2', 'pig', 18, -17, 15, paw(True), turn=-80)
    add('scarf', 'pig', -8, -28, 19, lambda c: ribbon(c, [(0, 0), (-16, -5), (-32, 3), (-50, -3)], [5, 8, 8, 1.4],
        'verm', 1.2), sway=.9)
    return Puppet(P, feet=())


# ---------------------------------------------------------------- leaders

def foreman():
    figure = bandit('umber', snow_pusher, foreman_head, 'clay', 'giant', lambda c, dye, skin: (padded(c, 'indigo_d'),
        heap(c, -13, -38, 18, 7)))
    with_part(figure, 'collar', 'torso', 2, -52, 39, lambda c: [hide(c, disc(x, y, 8), 'white', edge=1.2, rim=.9,
        glow=.1) for x, y in ((-17, 3), (-8, 0), (2, 1), (11, 2), (18, 6))])
    return elite(figure, 'indigo', '工', -18, -44)


def bailiff():
    """The bailiff of the market, with a large seal."""
    def head(c):
        ox_head(c, '#6F82B0'); c.translate(1, -2); wear_wings(c, 'ink')
    return elite(bandit('indigo_d', great_seal, head, '#6F82B0', 'giant', robe, 1.3), 'verm', '市', -18, -44)


def first_in_line():
    """The first man in the queue."""
    def head(c):
        face(c, 'm', skin=PALE, paint=[lids, lambda c: paint_old(c, 'indigo')], mouth='indigo_d'); wear_beard(c,
            'white'); wear_hood(c, 'indigo')
        heap(c, -3, -40, 26, 11); icicle(c, 13, -16, 10)
    figure = bandit('indigo', placard, head, PALE, 'tall', lambda c, dye, skin: (robe(c, dye), heap(c, -10, -40, 16,
        6)), 1.3)
    with_part(figure, 'muffler', 'torso', 0, -46, 39, lambda c: hide(c, spline([(-13, -2, 1), (0, 4), (14, -2, 1),
        (15, 8, 1), (0, 13), (-13, 8, 1)]), 'verm', edge=1.3, rim=.9))
    with_part(figure, 'end', 'torso', -9, -40, 3, lambda c: ribbon(c, [(0, 0), (-14, 8), (-20, 26), (-34, 36)],
        [7, 10, 10, 8], 'verm', 1.2), sway=.9)
    return elite(figure, 'white', '立', -12, -42, k=.9)


def snorer():
    """The snorer in the shed."""
    def bubble(r):
        return lambda c: (stroke(c, disc(r, -r * .7, r), 'ink', 2.2), fill(c, disc(r, -r * .7, r), '#DCEBFF', .62),
            stroke(c, arc_line(r, -r * .7, r * .68), 'glow', 2.4), stroke(c, disc(r, -r * .7, r), 'glow', .9))
    figure = bandit('white', None, lambda c: (night_head(c), wear_whiskers(c, 'soot')), 'clay', 'fat', lambda c, dye,
        skin: (c.scale(1.18, 1.1), c.translate(2, 2), gown(c, dye)))
    with_part(figure, 'cap', 'head', -1, -34, 41, lambda c: (c.scale(1.2, 1.2), nightcap(c, 'verm')), sway=.5)
    with_part(figure, 'bubble', 'head', 18, -20, 42, bubble(8))
    figure.more['bubble'] = [bubble(21), lambda c: [stroke(c, moved(poly([(0, -10), (0, -19)], False), 16, -12, a),
        'glow', 2.4) for a in range(0, 360, 45)]]
    return elite(figure, 'indigo', '困', -20, -34)


def arc_line(x, y, r):
    return lambda c: (c.new_sub_path(), c.arc(x, y, r, PI * 1.05, PI * 1.5))


def tax_goose():
    """The goose who collects taxes at the gate of 雁门."""
    figure = without(bandit('indigo_d', abacus, lambda c: None, 'white', 'fat', lambda c, dye, skin: (c.scale(.92, 1),
        belly(c, dye, 'white'))), 'head')
    add = lambda name, *a, **k: with_part(figure, name, *a, **k)
    chain(add, 'neck', 'torso', 6, -40, 38, 4, 17, (10, 6.4), 'white', '#E4ECF8', turn=4)
    add('head', 'neck4', 0, -17, 40, official_goose_head)
    add('tail', 'torso', -22, -8, 3, lambda c: [hide(c, moved(petal(0, 0, 34, 13, t), 0, 0), 'white', edge=1.2, rim=1,
        glow=.1) for t in (-96, -76, -58)], sway=.3)
    return elite(figure, 'verm', '金', -18, -36)


def headwoman():
    """The headwoman, with two pails of soup on a pole."""
    figure = bandit('verm', lambda c: ladle(c, 96), chief_auntie_head, '#F1C79A', 'fat', padded, 1.4)

    def pail(c):
        stroke(c, poly([(-14, 44), (0, 0), (14, 44)], False), 'lamp', 3.4); stroke(c,
            poly([(-14, 44), (0, 0), (14, 44)], False), 'umber', 2)
        hide(c, spline([(-19, 42, 1), (19, 42, 1), (15, 74, 1), (-15, 74, 1)]), 'clay', edge=1.5, rim=1, glow=.4,
            cuts=lambda c: [stroke(c, poly([(-20, y), (20, y)], False), 'ink', 2) for y in (51, 66)])
        hide(c, spline([(-18, 42), (0, 37), (18, 42), (0, 47)]), 'verm', edge=1, rim=.7, glow=.8)
        for i, (x, y, k) in enumerate(((-5, 30, 5), (5, 18, 7), (-2, 4, 8))):
            q = curl(x, y, k, w=.3, flip=1 if i % 2 else -1); stroke(c, q, 'ink', 1.6, .5); fill(c, q, 'glow')
    with_part(figure, 'pole', 'torso', -6, -46, 39, lambda c: hide(c, taper([(-66, 7), (0, -5), (70, 7)], [4, 6.6, 4]),
        'umber', edge=1, rim=1), sway=.12)
    with_part(figure, 'pail1', 'pole', -62, 5, 3, pail, sway=.4); with_part(figure, 'pail2', 'pole', 66, 5, 41, pail,
        sway=.4)
    return dyed(figure, ash='gold')


# ---------------------------------------------------------------- bosses

def broker():
    """白五, a merchant with two masks: one for buyers, one for sellers."""
    def mask(dye, line, smile):
        def f(c):
            hide(c, spline([(-13, -3, 1), (-17, -20), (-10, -37), (3, -42), (14, -35), (18, -22), (21, -15, 1),
                (17, -12), (15, -3), (4, 4)]), dye, edge=1.7, rim=1.1, glow=.2, depth=.2,
                cuts=lambda c: (fill(c, disc(4, -12, 4.4), 'verm' if smile else 'plum'),
                stroke(c, spline([(4, -7), (10, -3 if smile else -9), (17, -9 if smile else -4)], False), line, 2.6),
                fill(c, taper([(2, -31), (8, -34 if smile else -28), (15, -30 if smile else -24)], [1, 3.4, 1]), line)))
            stroke(c, spline([(4, -22), (9, -26 if smile else -20), (15, -22)], False), line, 2.8)
            hide(c, spline([(17, -34, 1), (0, -40), (-17, -30, 1), (-18, -40, 1), (-9, -52), (5, -54), (16, -46, 1)]),
                'ink', edge=1.2, rim=1, cuts=lambda c: stroke(c, spline([(-18, -36), (0, -45), (17, -40)], False),
                'gold', 3))
            hide(c, disc(0, -55, 4), 'verm', edge=1, rim=.8)
        return f

    def coat(c, dye, skin):                     # white on the left half, indigo on the right
        torso_robe(c, 'm', 'white', 'indigo', 'gold')
        c.save(); c.rectangle(1, -60, 60, 80); c.clip(); torso_robe(c, 'm', 'indigo_d', 'gold', 'gold'); c.restore()
    buyer, seller = mask('white', 'ink', True), mask('indigo', 'glow', False)
    figure = bandit('indigo_d', None, buyer, PALE, 'tall', coat, 1.7)
    figure.parts['skirtB'].draw = lambda c: panel(c, 'white', 47, 9, 17, -9, trim='indigo')
    figure.more['head'] = [seller]
    with_part(figure, 'other', 'head', -13, -2, 39, lambda c: (c.scale(-.62, .8), seller(c)))    # the mask at the back of the head

    def beam(c):                                # the beam of his scales, used as a weapon
        shaft(c, -104, 40, 2.6, 'umber'); [hide(c, rect(-3.6, y, 7.2, 6), 'gold', edge=.9, rim=.8) for y in (-106, -20,
            34)]
        for i in range(13):
            fill(c, disc(0, -96 + i * 6, 1.3 if i % 5 else 2), 'lamp')
    with_part(figure, 'weapon', 'foreN', .6, 20, 49.5, beam)
    with_part(figure, 'weight', 'weapon', 0, -102, 49.4, lambda c: (stroke(c, poly([(0, 0), (0, 40)], False), 'lamp',
        3.6), stroke(c, poly([(0, 0), (0, 40)], False), 'ink', 2), hide(c, spline([(-9, 38, 1), (9, 38, 1), (17, 52),
        (15, 72), (8, 80, 1), (-8, 80, 1), (-15, 72), (-17, 52)]), 'soot', edge=1.7, rim=1.2, cuts=lambda c: stroke(c,
        spline([(-18, 62), (0, 66), (18, 62)], False), 'gold', 3)), text(c, '半', 0, 55, 15, 'lamp', .5)), sway=.95)
    with_part(figure, 'sleeveF', 'foreF', -1, 15, 6.2, lambda c: hide(c, taper([(0, -2), (2, 18), (-4, 40), (0, 58)],
        [11, 14, 16, 8]), dim('indigo', True), edge=1.3, rim=1), sway=.8)
    return warned(golden(figure, 'indigo', '中', -14, -42), 'head', 2, -74)


def snow_general():
    """关山雪 on guard: snow on the shoulders, and five flags on spears."""
    def head(c):
        looking(head_spear_m, 'loyal verm', 'beard white')(c); heap(c, -3, -39, 24, 10)
    figure = without(hero('spear', 'm', 'indigo', head=head, weapon=lambda c: glaive(c, 166)), 'flag1', 'flag2')
    for i, t in enumerate((-74, -46, -18, 10, 38)):
        with_part(figure, 'flag%d' % (i + 1), 'torso', -7 + i * 1.6, -34, 2 - i * .1, lambda c: (c.scale(1.3, 1.3),
            flag(c, 'indigo')), turn=t, sway=-.25)
    with_part(figure, 'cape', 'torso', -6, -42, 2.5, lambda c: hide(c, spline([(-12, -6, 1), (16, -4, 1), (13, 24),
        (8, 62, 1), (-6, 68), (-24, 74), (-44, 66, 1), (-34, 34), (-24, 10)]), 'white', edge=1.6, rim=1.1, glow=.15,
        depth=.3, cuts=lambda c: ([stroke(c, spline([(-4 - i * 7, 0), (-8 - i * 9, 36), (-10 - i * 10, 72)], False),
        'indigo', 1.3, .6) for i in range(4)], stroke(c, spline([(10, 58), (-6, 63), (-24, 69), (-46, 60)], False),
        'indigo', 4))), turn=14, sway=.8)
    with_part(figure, 'collar', 'torso', 0, -44, 39, lambda c: [hide(c, disc(x, y, 8), 'white', edge=1.2, rim=.9,
        glow=.1) for x, y in ((-15, 4), (-7, 1), (2, 1), (10, 3))])
    return warned(figure, 'weapon', 4, -112)


LAYERS = ('indigo', 'white', 'indigo_d', 'plum_d', 'indigo', 'white')


def quilt_maker():
    """老温 under a heap of quilts. Only his nose is visible."""
    P = []
    add = lambda *a, **k: P.append(Part(*a, **k))
    fold = lambda w, h: spline([(-w / 2, 2, 1), (-w * .56, -h * .4), (-w * .44, -h * .9), (-w * .1, -h * 1.06),
        (w * .2, -h), (w * .46, -h * .82), (w * .58, -h * .3), (w / 2, 3, 1), (w * .2, 8), (-w * .2, 6)])

    def layer_(i, w, h):
        dye = LAYERS[i % 6]
        return lambda c: patched(c, fold(w, h), dye, 'indigo' if dye == 'white' else 'lamp', 19, 1.9)
    foot = lambda far: lambda c: hide(c, spline([(-7, -6, 1), (5, -6, 1), (9, 0), (17, 1), (18, 7, 1), (-7, 7, 1)]),
        dim('#E9BE92', far), edge=1.3, rim=1, cuts=lambda c: [stroke(c, poly([(x, 1), (x, 7)], False), 'ink',
        1) for x in (11, 14)])
    add('torso', None, 0, -2, 20, layer_(0, 156, 40))
    for i, (w, h, x) in enumerate(((146, 34, -3), (132, 32, -7), (116, 30, -12), (94, 28, -15), (66, 26, -18))):
        add('fold%d' % (i + 1), 'fold%d' % i if i else 'torso', x / 3, -24 if i else -30, 19 - i * .5, layer_(i + 1, w,
            h), sway=.10)

    def head(c):
        c.scale(1.1, 1.1); face(c, 'm', skin='#E9BE92', paint=[lambda c: paint_old(c, 'clay'), lambda c: halo(c, 12,
            -14, 8, 'verm', .9)])
        wear_goatee(c, 'white'); wear_hood(c, 'indigo')
        for x, y in ((-12, -36), (0, -42), (10, -38)):
            hide(c, disc(x, y, 7), COTTON, edge=1.2, rim=.9, glow=.1, depth=.12)
    add('head', 'torso', 66, -6, 24, head)
    add('arm', 'torso', 58, -8, 25, lambda c: (hide(c, spline([(-7, -6), (6, -7), (7, 12), (5, 24, 1), (-5, 24, 1),
        (-8, 10)]), 'indigo', edge=1.4, rim=1), hand(c, 0, 24)), turn=-40)
    add('weapon', 'arm', 0, 27, 26, lambda c: (c.scale(1.3, 1.3), cotton_mallet(c)))
    for i, (x, far) in enumerate(((-34, False), (32, False), (-18, True), (46, True))):
        add('paw%d' % (i + 1), None, x, 8, 5 if far else 18.8, foot(far))
    figure = Puppet(P, feet=())
    return warned(figure, 'head', 6, -60)


# ---------------------------------------------------------------- enemies who join the hero

def companion_bandit():
    """独眼彪 with his lantern."""
    figure = one_eye()
    figure.parts['banner'] = Part('banner', 'torso', -17, -34, 1.5, lambda c: (shaft(c, -70, 8, 2, 'umber'),
        [stroke(c, spline([(0, -68), (-10, -80), (-26, -74)], False), col, w) for w, col in ((5, 'lamp'), (3, 'soot'))],
        paper_lamp(c, -26, -72, 'verm', 1.15)), turn=-34, sway=-.2)
    figure.more.clear()
    return without(figure, 'flare')


def companion_bull():
    """牛首将军, with a spark of fire between the horns."""
    def head(c):
        bull_head(c)
        halo(c, 1, -60, 32, 'lamp', .9)
        hide(c, spline([(-2, -42), (-12, -50), (-9, -62), (-3, -68), (-3, -86, 1), (6, -72), (12, -80, 1), (13, -58),
            (9, -46)]), 'verm', edge=1.4, rim=1.3, glow=1, cuts=lambda c: fill(c,
            spline([(0, -44), (-5, -52), (1, -68, 1), (7, -54)]), 'glow'))
    figure = dyed(boss(), ash='gold')
    figure.parts['head'].draw = head
    figure.parts['cape'].draw = lambda c: panel(c, 'indigo', 74, 10, 25, -18, trim='gold')
    return figure


def companion_tailor():
    """老温 with a single quilt."""
    def head(c):
        face(c, 'm', skin='#E9BE92', paint=[lambda c: paint_old(c, 'clay'), lambda c: halo(c, 10, -14, 7, 'verm',
            .8)]); wear_goatee(c, 'white')
        wear_hood(c, 'indigo')
        for x, y, r in ((-12, -37, 7), (0, -43, 8), (11, -37, 6.4)):
            hide(c, disc(x, y, r), COTTON, edge=1.2, rim=.9, glow=.1, depth=.12)
    figure = bandit('indigo', lambda c: (c.scale(1.2, 1.2), cotton_mallet(c)), head, '#E9BE92', 'tall', padded, 1.3)
    with_part(figure, 'shield', 'foreF', 8, 15, 46, lambda c: beating_bow(c, 148))
    with_part(figure, 'cape', 'torso', -5, -50, 2, lambda c: patched(c, spline([(-15, -8, 1), (18, -6, 1), (20, 30),
        (15, 80, 1), (-8, 86), (-38, 80, 1), (-30, 30)]), COTTON, 'verm', 19, 1.8), turn=10, sway=.6)
    return with_part(figure, 'roll', 'torso', 0, -50, 39, lambda c: patched(c, spline([(-20, -4), (-12, -12), (4, -11),
        (17, -6), (19, 4), (8, 8), (-10, 8), (-20, 5)]), COTTON, 'verm', 12, 1.5, False))
