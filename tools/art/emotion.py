#!/usr/bin/python3
"""Writes the 48 emoticons of the chat, images/emotion/emotion.

The first ones are faces, composed of eyes, mouth and additions. The others are objects."""
from pieces import *
import goods as G

E, S = 9.5, -4          # half the distance between the eyes, and their y position


def both_eyes(f):
    return lambda c: [f(c, x) for x in (-E, E)]


EYES = dict(
    dot=both_eyes(lambda c, x: fill(c, moved(disc(0, 0, 3), x, S, 0, 1, 1.3), 'ink')),
    happy=both_eyes(lambda c, x: stroke(c, spline([(x - 4.6, S + 2), (x, S - 3.6), (x + 4.6, S + 2)], False), 'ink',
        3)),
    shut=both_eyes(lambda c, x: stroke(c, spline([(x - 4.6, S - 1), (x, S + 2), (x + 4.6, S - 1)], False), 'ink', 3)),
    wide=both_eyes(lambda c, x: (fill(c, disc(x, S, 6.4), 'ink'), fill(c, disc(x, S, 4.8), 'glow'),
        fill(c, disc(x, S, 2.2), 'ink'))),
    side=both_eyes(lambda c, x: (fill(c, disc(x, S, 6), 'ink'), fill(c, disc(x, S, 4.4), 'glow'),
        fill(c, disc(x + 2.4, S + 1, 2.4), 'ink'))),
    cross=both_eyes(lambda c, x: stroke(c,
        both(poly([(x - 4, S - 4), (x + 4, S + 4)], False), poly([(x + 4, S - 4), (x - 4, S + 4)], False)), 'ink',
        2.8)),
    angry=lambda c: [(stroke(c, poly([(s * 16, S - 9), (s * 4, S - 4)], False), 'ink', 3.4),
        fill(c, disc(s * E, S + 1, 3), 'ink')) for s in (1, -1)],
    sad=lambda c: [(stroke(c, poly([(s * 15, S - 5), (s * 6, S - 9)], False), 'ink', 2.6),
        fill(c, disc(s * E, S + 1, 3), 'ink')) for s in (1, -1)],
    wink=lambda c: (stroke(c, spline([(-14, S + 2), (-E, S - 3), (-5, S + 2)], False), 'ink', 3),
        fill(c, moved(disc(0, 0, 3), E, S, 0, 1, 1.3), 'ink')),
    heart=both_eyes(lambda c, x: fill(c, heart(x, S, 6.4), 'verm')),
    money=both_eyes(lambda c, x: (fill(c, disc(x, S, 6.4), 'ink'), fill(c, disc(x, S, 5), 'gold'),
        fill(c, rect(x - 1.8, S - 1.8, 3.6, 3.6), 'ink'))),
    dizzy=both_eyes(lambda c, x: stroke(c, spiral_line(x, S, .6, 6, 1.8), 'ink', 1.9)),
)
MOUTHS = dict(
    smile=lambda c: stroke(c, spline([(-9, 8), (0, 14), (9, 8)], False), 'ink', 3),
    grin=lambda c: (fill(c, spline([(-12, 6, 1), (12, 6, 1), (8, 16), (0, 19), (-8, 16)]), 'ink'),
        fill(c, rect(-8.6, 7.4, 17.2, 3.6), 'glow'), fill(c, spline([(-5, 16), (0, 13), (5, 16), (0, 18)]), 'verm')),
    flat=lambda c: stroke(c, poly([(-7, 11), (7, 11)], False), 'ink', 3),
    frown=lambda c: stroke(c, spline([(-8, 14), (0, 8.6), (8, 14)], False), 'ink', 3),
    wave=lambda c: stroke(c, spline([(-11, 11), (-6, 8), (-1, 12), (4, 8), (10, 12)], False), 'ink', 2.8),
    o=lambda c: (fill(c, moved(disc(0, 0, 5), 0, 12, 0, 1, 1.3), 'ink'), fill(c, disc(0, 14, 2.6), 'verm')),
    cry=lambda c: (fill(c, spline([(-10, 17, 1), (-7, 8), (0, 5.6), (7, 8), (10, 17, 1), (0, 15)]), 'ink'),
        fill(c, spline([(-5, 15), (0, 11), (5, 15)]), 'verm')),
    tongue=lambda c: (stroke(c, spline([(-10, 8), (0, 12), (10, 8)], False), 'ink', 3),
        hide(c, spline([(-1, 10, 1), (8, 9, 1), (8, 18), (3, 20), (-1, 17)]), 'verm', edge=1.2, rim=0)),
    kiss=lambda c: (stroke(c, spline([(-2, 6), (4, 8), (0, 11), (4, 13), (-2, 16)], False), 'verm', 3),),
    teeth=lambda c: (hide(c, notch(-11, 6, 22, 10, 3), 'glow', edge=1.6, rim=0),
        stroke(c, both(poly([(-11, 11), (11, 11)], False), *[poly([(x, 6), (x, 16)], False) for x in (-5, 0, 5)]),
        'ink', 1.2)),
    fang=lambda c: (stroke(c, spline([(-9, 9), (0, 11), (11, 7)], False), 'ink', 3),
        fill(c, poly([(3, 10), (8, 9), (6, 15)]), 'glow')),
)


def heart(x, y, s):
    return moved(spline([(0, -.45, 1), (.55, -.95), (1.1, -.45), (.7, .35), (0, 1, 1), (-.7, .35), (-1.1, -.45),
        (-.55, -.95)]), x, y, 0, s)


def drop(x, y, s, dye='indigo'):
    return lambda c: hide(c, moved(spline([(0, -1.5, 1), (.8, .1), (0, 1), (-.8, .1)]), x, y, 0, s), dye, edge=1,
        rim=.6, glow=.8)


EXTRAS = {
    '': lambda c: None,
    'blush': lambda c: fill(c, both(*[moved(disc(0, 0, 5), s * 18, 6, 0, 1, .7) for s in (1, -1)]), 'verm', .7),
    'sweat': drop(22, -14, 6), 'tear': drop(-13, 9, 5),
        'tears': lambda c: [(fill(c, rect(s * E - 2.6, 2, 5.2, 22), 'indigo'),
        fill(c, rect(s * E - 1, 2, 1.8, 22), 'glow', .7)) for s in (1, -1)],
    'anger': lambda c: stroke(c,
        both(*[moved(spline([(3, 9), (3, 3), (9, 3)], False), 19, -20, a) for a in (0, 90, 180, 270)]), 'verm', 2.8),
    'sleep': lambda c: [text(c, 'Z', x, y, s, 'indigo', .5, outline='glow', ow=1.2) for x, y,
        s in ((17, -17, 12), (25, -26, 16))],
    'hearts': lambda c: [hide(c, heart(x, y, s), 'verm', edge=1, rim=.8, glow=.7) for x, y,
        s in ((21, -18, 7), (-22, -20, 5))],
    'question': lambda c: text(c, '？', 22, -18, 24, 'verm', .5, outline='glow', ow=1.6),
        'steam': lambda c: [fill(c, puff(s * 24, -20, 9, s), 'glow') for s in (1, -1)],
    'note': lambda c: text(c, '♪', 22, -18, 24, 'jade', .5, outline='glow', ow=1.6),
        'hand': lambda c: hide(c, spline([(8, 22, 1), (6, 13), (12, 8), (22, 10), (26, 18), (22, 27)]), SKIN,
        edge=1.5, rim=.9),
}


def head(eyes, mouth, extra='', skin=SKIN):
    """A round face with a knot of hair."""
    def f(c):
        c.translate(0, 3)
        hide(c, disc(0, -27, 6.4), 'ink', edge=.6); fill(c, rect(-8, -24, 16, 3), 'verm')
        hide(c, moved(disc(0, 0, 25), 0, 0, 0, 1.06, .96), skin, edge=2, rim=1.2, glow=.3, depth=.2,
            cuts=lambda c: fill(c,
            spline([(-28, -12, 1), (-16, -17), (0, -13), (16, -17), (28, -12, 1), (24, -28), (0, -30), (-24, -28)]),
            'ink'))
        EYES[eyes](c); MOUTHS[mouth](c); EXTRAS[extra](c)
    return f


FACES = [('happy', 'smile'), ('happy', 'grin'), ('dot', 'smile', 'blush'), ('heart', 'grin'), ('wink', 'smile'),
    ('wink', 'tongue'), ('shut', 'kiss', 'hearts'), ('happy', 'grin', 'tears'),
         ('dot', 'flat'), ('side', 'flat'), ('side', 'fang'), ('dot', 'o'), ('wide', 'o'), ('wide', 'o', 'sweat'),
             ('happy', 'smile', 'sweat'), ('dot', 'wave', 'sweat'),
         ('sad', 'frown'), ('sad', 'frown', 'tear'), ('shut', 'cry', 'tears'), ('sad', 'wave', 'tear'),
             ('angry', 'frown'), ('angry', 'teeth', 'anger'), ('angry', 'cry', 'steam', '#F08060'), ('angry', 'fang'),
         ('cross', 'wave'), ('dizzy', 'o'), ('dizzy', 'tongue'), ('money', 'grin'), ('shut', 'smile', 'sleep'),
             ('shut', 'o', 'sleep'), ('dot', 'wave', 'question'), ('happy', 'o', 'note'),
         ('side', 'smile', 'hand'), ('shut', 'flat'), ('dot', 'teeth'), ('wide', 'teeth', 'blush', '#B8D8A0')]


def broken_heart(c):
    H(c, heart(0, 0, 23), 'verm', glow=.5, edge=2,
        cuts=lambda c: (stroke(c, poly([(0, -20), (-6, -8), (5, 0), (-3, 10), (1, 26)], False), 'ink', 5),
        stroke(c, poly([(0, -20), (-6, -8), (5, 0), (-3, 10), (1, 26)], False), 'lamp', 2)))


def thumb(c):
    H(c, spline([(-4, -6, 1), (1, -25), (8, -26), (9, -8, 1), (22, -7), (23, 4), (21, 18), (12, 22, 1), (-8, 22, 1),
        (-10, -3, 1)]), SKIN, glow=.3, edge=2,
        cuts=lambda c: [stroke(c, poly([(11, y), (24, y)], False), 'ink', 1.6) for y in (1, 8, 15)])
    H(c, rect(-23, -5, 13, 28), 'verm', edge=1.8)


def flower(c):
    fill(c, taper([(0, 0), (4, 28)], [3.4, 3]), 'jade'); H(c, moved(petal(0, 0, 16, 11, 60), 2, 18), 'jade', edge=1.4)
    H(c, rosette(0, -9, 19, 7, .8, .05), 'verm', glow=.7); H(c, disc(0, -9, 5), 'gold', edge=1.4)


THINGS = [lambda c: H(c, heart(0, 0, 23), 'verm', glow=.8, edge=2), broken_heart, thumb, flower, G.gourd, G.bun,
    G.gift, packet, G.crackers, lambda c: (c.scale(.86, .86), G.feathers(c)), i_sword, G.ingot]

if __name__ == '__main__':
    rows = [head(*f) for f in FACES] + THINGS
    write('res/images/emotion/emotion',
        [('emotion_%02d' % (i + 1), 40, 40, icon(d, 1.0)) for i, d in enumerate(rows)], 256)
