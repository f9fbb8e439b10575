"""Faces and heads in profile, with face paint, beards and hats.

A head is drawn around the neck and looks right. `looking` composes one from words, some of which take a dye:
looking(plain('m'), 'loyal verm', 'beard', 'cap jade')."""
from ink import *

SKIN = '#FBE3B6'
PROFILE = dict(
    m=[(-4, 1), (4.6, 1, 1), (5.4, -3.4), (9, -4.0), (12.4, -5.2), (12.6, -8.6), (11.5, -10, 1), (13.2, -11.4),
        (12.0, -12.5, 1), (13.2, -13.8), (12.2, -15.2, 1), (16.2, -16.6, 1), (13.0, -22.5), (12.6, -28), (8, -34),
        (-6, -34), (-12, -22), (-8, -8)],
    f=[(-3, 1), (3.4, 1, 1), (4.2, -4.0), (7.6, -4.8), (11.2, -7.0), (11.5, -9.4), (10.8, -10.6, 1), (12.4, -11.8),
        (11.4, -12.8, 1), (12.4, -14.0), (11.6, -15.6, 1), (14.8, -17.2, 1), (12.4, -22.4), (12.4, -27), (8, -33),
        (-6, -33), (-12, -22), (-7, -9)])


def face(c, g='m', brow=0, mouth='verm', skin=SKIN, ear=True, paint=()):
    """A profile with a straight nose, a long eye and small lips. `paint` is drawn below the eye and the brow."""
    f = spline(PROFILE[g])
    stroke(c, f, 'lamp', 1.8)
    g2 = cairo.RadialGradient(9, -16, 1, 6, -17, 22)
    g2.add_color_stop_rgba(0, *rgb('glow' if skin == SKIN else mix(skin, 'glow', .35)))
    g2.add_color_stop_rgba(1, *rgb(mix(skin, 'clay', .25)))
    c.new_path(); f(c); c.set_source(g2); c.fill()
    c.save(); c.new_path(); f(c); c.clip()
    if not paint:
        halo(c, 6, -13.2, 5.4, 'verm', .55)
    for draw in paint:
        draw(c)
    stroke(c, f, 'ink', 2.0)
    c.restore()
    if ear:
        hide(c, spline([(-3.6, -19), (-.6, -19.6), (.2, -16), (-1.4, -12.6), (-3.6, -13.6)]), skin, edge=.8, rim=0,
            glow=.2, depth=.1)
    if g == 'm':
        fill(c, taper([(2.2, -23.0), (6, -20.8), (11.6, -20.0)], [.4, 2.2, .8]), 'ink')
        fill(c, disc(8.6, -19.8, 1.6), 'ink')
        fill(c, taper([(1.4, -27.8 + brow), (6.4, -27.6 + brow * .5), (12, -24.8)], [.5, 2.4, 1.3]), 'ink')
        fill(c, taper([(8.8, -12.3), (12.8, -12.4)], [.6, 1.8]), mouth)
    else:
        fill(c, taper([(1.6, -23.6), (5.4, -21.0), (11, -20.2)], [.4, 2.3, .8]), 'ink')
        fill(c, disc(8.4, -19.8, 1.7), 'ink')
        fill(c, taper([(2.4, -27.4 + brow), (7, -27.8 + brow * .5), (11.2, -25.8)], [.3, 1.3, .5]), 'ink')
        fill(c, taper([(9.0, -12.6), (12.4, -12.5)], [1.0, 2.8]), mouth)


def strands(*lines):
    return lambda c: [stroke(c, spline(l, False), 'lamp', 1.0, .8) for l in lines]


def locks(c, pts, cuts=None, dye='ink'):
    hide(c, spline(pts), dye, edge=1, rim=.9, cuts=cuts)


def eye(c, x, y, r=2.6, dye='glow', iris='ink'):
    """The round eye of beasts and monsters."""
    fill(c, disc(x, y, r + 1.4), 'ink'); fill(c, disc(x, y, r), dye); fill(c, disc(x + r * .3, y, r * .5), iris)


# ---------------------------------------------------------------- face paint, inside the profile

def whole(c, dye, a=.9):
    lit(c, rect(-16, -38, 34, 42), dye, .25, .55)


def lids(c, dye='glow'):
    """Eyelids that make the eye visible on a dark face."""
    fill(c, taper([(.4, -22.2), (6, -19.6), (13, -20)], [.8, 5.4, 2.4]), dye)


def paint_loyal(c, dye='verm'):
    """The whole face in one dye: red for loyal, black for honest, white for cunning characters."""
    whole(c, dye); lids(c)
    stroke(c, spline([(3, -35), (7, -30), (13, -28)], False), 'ink', 1.2)
    stroke(c, spline([(2, -16), (6, -13), (7, -8)], False), 'ink', 1.1)


def paint_tiger(c, dye='ink'):
    for pts, w in (([(10, -36), (9, -30), (13, -24)], 3.2), ([(3, -36), (4, -30), (9, -27)], 3),
        ([(-1, -8), (6, -8.6), (11, -15)], 3.2), ([(-1, -14), (5, -14.4), (9, -17.4)], 2.6),
            ([(2, -3), (7, -4), (11, -8)], 2.4)):
        fill(c, taper(pts, [w, w * .8, .4]), dye)


def paint_half(c, dye='indigo'):
    """A painted mask across the eyes."""
    fill(c, spline([(-14, -27, 1), (5, -27), (15, -26, 1), (16, -17.4, 1), (8, -15.4), (-14, -18, 1)]), dye)
    lids(c)
    stroke(c, spline([(-14, -27), (5, -27), (16, -26)], False), 'lamp', 1.2)
    stroke(c, spline([(-14, -18), (8, -15.4), (16, -17.4)], False), 'lamp', 1.2)


def paint_clown(c, dye='verm'):
    """White nose and eyes, and a round spot on the cheek."""
    fill(c, spline([(3, -27, 1), (10, -29), (18, -25, 1), (18, -14, 1), (9, -13.6), (4, -19)]), '#FFFFFF')
    fill(c, disc(4, -11, 3), dye)
    stroke(c, poly([(8.6, -25), (8.6, -15)], False), 'ink', 1.2)


def paint_ghost(c, dye='plum'):
    """A white face with a dark area around the eye."""
    lit(c, rect(-16, -38, 34, 42), 'white', .2, .2)
    halo(c, 7, -20, 9, dye, .95, .5)
    lids(c, 'lamp')
    stroke(c, poly([(9, -8), (9, -2)], False), dye, 1.2)


def paint_tiles(c, dye='jade'):
    """Brow and cheeks in one dye with ink between them, for hot-tempered generals."""
    whole(c, dye)
    fill(c, spline([(-4, -25, 1), (6, -27), (17, -23, 1), (16, -15, 1), (8, -14.4), (2, -17)]), 'ink')
    lids(c)
    fill(c, taper([(9, -37), (10, -31), (13, -25)], [4.6, 3.2, .6]), 'glow')
    fill(c, taper([(0, -10), (6, -9.6), (12, -6)], [.6, 2.4, .6]), 'ink')


def paint_old(c, dye='clay'):
    """The wrinkles of an old face."""
    for l in ([(9, -29), (13, -28)], [(4, -31), (12, -31)], [(7, -17), (9, -14), (8, -10)], [(-1, -19), (1, -21)],
        [(-1, -23), (1, -23)]):
        stroke(c, spline(l, False), dye, 1.1)


def paint_freckles(c, dye='verm'):
    halo(c, 6, -13.2, 6.4, dye, .8)
    fill(c, dots([(4, -15.6), (6.6, -14.6), (5, -12.8), (8, -16.4)], .6), 'clay')



# ---------------------------------------------------------------- worn over the face

def wear_beard(c, dye='ink'):
    hide(c, spline([(0, -9, 1), (5, -6), (9, -9.6, 1), (13, -8.6, 1), (13, 3), (10, 16), (5, 25, 1), (0, 11),
        (-4, -2)]),
        dye, edge=1, rim=.9, glow=.15, depth=.2, cuts=lambda c: [stroke(c, spline(l, False),
            'lamp' if dye == 'ink' else 'ash', .9, .8)
            for l in ([(4, -3), (6, 15)], [(9, -4), (8, 12)], [(0, -3), (3, 9)])])


def wear_goatee(c, dye='ink'):
    fill(c, taper([(10, -5.6), (12.6, 2), (9, 11)], [4.2, 3.4, .3]), dye)
    wear_moustache(c, dye)


def wear_moustache(c, dye='ink'):
    """A thin moustache with two hanging ends."""
    fill(c, taper([(9.6, -14.6), (13.8, -11.8), (16, -3)], [.8, 2, .2]), dye)


def wear_stubble(c, dye='soot'):
    fill(c, dots([(2, -6), (5, -5), (8, -6.4), (11, -6.4), (0, -9), (4, -8.4), (7, -8.6), (10, -8.6)], .65), dye)


def wear_whiskers(c, dye='ink'):
    """A full short beard from ear to chin, for blacksmiths and bandits."""
    locks(c, [(-3, -17, 1), (0, -12), (5, -8.6), (8, -13.6, 1), (13.4, -14, 1), (14.4, -8, 1), (15, 0, 1), (11, -1, 1),
        (10, 5, 1), (6, 1, 1), (3, 6, 1), (0, 0, 1), (-5, 2, 1), (-6, -8)],
        None if dye != 'ink' else strands([(1, -7), (2, 1)], [(6, -6), (6, 0)], [(11, -6), (10, 1)]), dye)


def wear_scar(c, dye='verm'):
    stroke(c, poly([(3, -28), (9, -12)], False), dye, 1.7)
    for i in range(4):
        stroke(c, poly([(2.6 + i * 1.5, -24 + i * 3.6), (6 + i * 1.5, -25.4 + i * 3.6)], False), dye, 1.1)


def wear_patch(c, dye='ink'):
    stroke(c, poly([(14.6, -28), (-13, -17)], False), dye, 2)
    hide(c, spline([(3.4, -24, 1), (13, -25, 1), (12.6, -17.4), (7, -15.6)]), dye, edge=.9, rim=.7)


def wear_veil(c, dye='plum'):
    hide(c, spline([(-5, -17.4, 1), (6, -15.6), (15.6, -17, 1), (15, -4), (10, 8, 1), (3, 3, 1), (-3, 6, 1), (-6, -6)]),
        dye, edge=1.1,
        rim=.9, glow=.6, cuts=lambda c: (stroke(c, spline([(-6, -14), (6, -12.4), (16, -14)], False), 'lamp', 1.1),
            fill(c, cloud(5, -4, 5, w=.28), 'lamp')))


def wear_talisman(c, dye='lamp'):
    """A slip of paper with a spell on the forehead of a corpse."""
    hide(c, poly([(7, -31), (15, -30), (17, -5), (9, -4)]), dye, edge=1, rim=.8, glow=.2, depth=.1)
    for y in (-26, -21, -16, -11):
        stroke(c, spline([(9.6, y), (12, y - 1.6), (14.6, y + 1)], False), 'verm', 1.3)


def wear_earring(c, dye='jade'):
    hide(c, disc(-2.4, -10.6, 1.9), dye, edge=.7, rim=.5)


# ---------------------------------------------------------------- hats and hair

def wear_straw(c, dye='clay'):
    """A wide bamboo hat that leaves mouth and chin visible."""
    hide(c, spline([(30, -21, 1), (16, -31), (1, -47, 1), (-14, -31), (-30, -19, 1), (-8, -22.6), (12, -24)]), dye,
        edge=1.5, rim=.9,
        cuts=lambda c: ([stroke(c, poly([(1, -47), (x, -16)], False), 'lamp', 1, .7) for x in (-24, -14, -4, 6, 16)],
            stroke(c, spline([(-22, -24), (0, -29), (24, -26)], False), 'ink', 1.2)))


def wear_cap(c, dye='indigo_d'):
    """A round cap with a knob, for merchants."""
    hide(c, spline([(13.4, -27, 1), (11, -38), (0, -43), (-11, -39), (-15, -24, 1), (0, -27.4)]), dye, edge=1.3, rim=.9,
        cuts=lambda c: [stroke(c, spline([(0, -43), (x, -34), (x * 1.1, -22)], False), 'lamp', 1, .7) for x in (-8, 1,
            8)])
    hide(c, spline([(14.6, -25.6, 1), (0, -28), (-15.6, -21.4, 1), (-15.6, -26, 1), (0, -32.6), (14, -30.4, 1)]), 'ink',
        edge=.8, rim=.8)
    hide(c, disc(-1, -44.6, 3), 'verm', edge=.9, rim=.7)


def wear_turban(c, dye='verm_d'):
    """A cloth tied at the back of the head."""
    hide(c, spline([(-14, -31, 1), (-23, -36), (-29, -31, 1), (-23, -28, 1), (-28, -21, 1), (-19, -24)]), dye, edge=1.2,
        rim=.9)
    hide(c, spline([(15, -26.6, 1), (13, -35), (4, -41), (-7, -41), (-15, -35), (-16, -24, 1), (-6, -26), (6, -29)]),
        dye, edge=1.4, rim=.9,
        cuts=lambda c: [stroke(c, spline(l, False), 'lamp', 1.1, .8) for l in ([(-17, -29), (-4, -31), (16, -31)],
            [(-15, -35), (-2, -37), (12, -35)])])


def wear_wings(c, dye='ink'):
    """An official's hat with two stiff wings."""
    for s, x in ((1, 3), (-1, -9)):
        hide(c, moved(spline([(0, -2, 1), (12, -4), (25, -5), (27, 0), (14, 2), (0, 2, 1)]), x, -37, 0, s, 1), dye,
            edge=1, rim=.9)
    hide(c, spline([(13, -27, 1), (12, -36, 1), (5, -37, 1), (4, -48), (-6, -50), (-13, -46), (-15, -24, 1), (0, -27)]),
        dye, edge=1.2, rim=1,
        cuts=lambda c: (stroke(c, spline([(-16, -31), (0, -33), (14, -32)], False), 'lamp', 1.3),
            fill(c, cloud(-4, -41, 6, w=.28), 'lamp')))
    hide(c, disc(9, -32, 2.6), 'verm', edge=.8, rim=.6)


def wear_hood(c, dye='indigo_d'):
    """A hood that covers head and shoulders."""
    hide(c, spline([(13, -29, 1), (9, -38), (-3, -42), (-14, -37), (-19, -24), (-19, -6), (-22, 8, 1), (-8, 6),
        (0, 3, 1), (-3, -8), (-2, -18),
        (4, -27)]), dye, edge=1.4, rim=.9, cuts=lambda c: [stroke(c, spline(l, False), 'lamp', 1, .7) for l in
            ([(-6, -34), (-11, -22), (-11, -4)], [(2, -35), (-5, -24), (-6, -8)])])


def wear_fur(c, dye='umber'):
    """A fur cap with flaps, for people of the north and the hills."""
    hide(c, spline([(13, -29, 1), (9, -40), (-3, -43), (-13, -38), (-15, -26, 1), (0, -29)]), 'verm_d', edge=1.3,
        rim=.9)
    hide(c, spline([(16.6, -25, 1), (14, -28, 1), (16, -32, 1), (11, -31, 1), (9, -36, 1), (4, -33, 1), (0, -37, 1),
        (-4, -32, 1), (-10, -35, 1),
        (-11, -30, 1), (-18, -30, 1), (-16, -23, 1), (-20, -17, 1), (-15, -14, 1), (-16, -6, 1), (-10, -8, 1),
            (-5, -4, 1), (-5, -13, 1), (-2, -22, 1),
        (3, -24, 1), (9, -25, 1)]), dye, edge=1.1, rim=.9)


def wear_buns(c, dye='verm'):
    """Two buns of hair with ribbons, for girls."""
    for x, y in ((-10, -38), (5, -40.6)):
        hide(c, disc(x, y, 6.6), 'ink', edge=.9, rim=.9, cuts=lambda c, x=x,
            y=y: stroke(c, poly(spiral(x, y, 1, 4.4, 1.3), False), 'lamp', 1))
        hide(c, spline([(x - 5, y + 4, 1), (x + 5, y + 3, 1), (x + 4.4, y + 6.6, 1), (x - 4.4, y + 7.4, 1)]), dye,
            edge=.7, rim=.6)


def wear_braid(c, dye='verm'):
    """A long braid down the back."""
    for i, (x, y, r) in enumerate(((-15, -19, 5.4), (-18, -11, 5), (-20, -3, 4.6), (-21, 5, 4.2), (-21, 12, 3.6))):
        hide(c, disc(x, y, r), 'ink', edge=.7, rim=.9)
    hide(c, rect(-24, 14, 6, 3.4), dye, edge=.6, rim=.6)
    locks(c, [(-23, 17, 1), (-19, 17, 1), (-19, 26, 1), (-22, 22, 1), (-25, 27, 1)])


def wear_band(c, dye='verm'):
    """A ribbon around the forehead with long ends."""
    for pts in ([(-13, -27), (-24, -24), (-30, -14), (-40, -12)], [(-13, -27), (-22, -30), (-30, -24), (-38, -28)]):
        hide(c, taper(pts, [3, 5, 4.4, .6]), dye, edge=.8, rim=.7)
    hide(c, spline([(14, -26.4, 1), (0, -28.6), (-15, -24, 1), (-15.4, -28.6, 1), (0, -33.4), (13.6, -31, 1)]), dye,
        edge=1, rim=.7)


def wear_crest(c, dye='gold'):
    """A plate with a jewel on the forehead, for elite monsters."""
    hide(c, spline([(16.4, -27, 1), (2, -30), (-15, -24, 1), (-16, -29, 1), (0, -36), (9, -36, 1), (13, -46, 1),
        (17, -34, 1)]), dye, edge=1, rim=.8)
    fill(c, disc(12.6, -34, 2), 'verm')



def plain(g='m', hair='ink', skin=SKIN, brow=0):
    """A head with short hair, ready for a hat. With hair=None it is shaved."""
    def f(c, paint=()):
        face(c, g, brow=brow, skin=skin, paint=paint)
        if hair:
            locks(c, [(12.6, -28.4, 1), (11, -33), (4, -37.4), (-6, -37.6), (-13, -32), (-15.6, -21), (-12, -8, 1),
                (-6, -9), (-4.4, -19.6, 1),
                (-1, -20.6), (.8, -11.4, 1), (3, -18), (3, -24, 1), (6.6, -28.6)],
                    strands([(-10, -13), (-10, -26), (0, -33)]) if hair == 'ink' else
                lambda c: [stroke(c, spline(l, False), 'ash', 1) for l in ([(-10, -13), (-10, -26), (0, -33)],
                    [(-6, -13), (-6, -24), (4, -31)])], hair)
        else:
            fill(c, dots([(1, -31), (5, -32), (9, -31.6)], 1.2), 'verm_d')
    return f


def looking(head, *words):
    """A head with face paint, beard and hat. Each word names one of them, optionally followed by a dye. They are drawn
    by the functions paint_NAME and wear_NAME."""
    def dyed(draw, dye):
        return lambda c: draw(c, *dye)

    paint, worn = [], []
    for name, *dye in map(str.split, words):
        if 'paint_' + name in globals():
            paint.append(dyed(globals()['paint_' + name], dye))
        else:
            worn.append(dyed(globals()['wear_' + name], dye))

    def f(c):
        head(c, paint=paint)
        for draw in worn:
            draw(c)
    return f
