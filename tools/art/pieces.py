"""Images for the user interface that can be stretched or have several states, and functions to write tables of images
as sprite sheets.

A row of a table contains the frame's name, its width, height and drawing. Rows of images that can be stretched also
have their borders (left, top, right, bottom), and how far the image may reach beyond the frame, for example with a
shadow. A drawing f(c, w, h) has its origin in the middle of the frame. All sizes are in design units."""
from kit import *
from sheet import Sheet

# The suffixes of the frames' names, and the states of the button
STATES = (('_Normal', 'normal'), ('_Selected', 'pressed'), ('_Disabled', 'disabled'))
GLOW = dict(normal=.5, pressed=1, disabled=.1)


def write(stem, rows, colours=None):
    """Writes a sprite sheet from a table. If it contains images that can be stretched, keep all colours: stretching
    would make the noise of a reduced palette visible."""
    s = Sheet(stem, colours)
    for row in rows:
        add_row(s, *row)
    s.save()


def add_row(sheet, name, w, h, draw, borders=None, beyond=0):
    piece = Canvas(w + 2 * beyond, h + 2 * beyond, 3)
    piece.c.translate(w / 2 + beyond, h / 2 + beyond)
    draw(piece.c, w, h)
    sheet.add(name + '.png', piece, borders, beyond)


def icon(draw, k=1.0):
    """Scales a drawing made for a box of 64 to fill its frame."""
    def f(c, w, h):
        c.scale(min(w, h) / 64 * k, min(w, h) / 64 * k)
        draw(c)
    return f


def word(s, size, colour='glow', low='lamp', tilt=0):
    """A word with angular edges, as if cut with a knife."""
    return lambda c, w, h: digits(c, s, 0, 0, size, colour, low, tilt=tilt)


def label(s, size, dye='verm', colour='glow', r=4):
    """A small plate with a word."""
    def f(c, w, h):
        hide(c, notch(2 - w / 2, 2 - h / 2, w - 4, h - 4, r), dye, edge=1.6, rim=1, glow=.5, depth=.3)
        text(c, s, 0, 0, size, colour, .5, outline='ink', ow=1.1)
    return f


# ---------------------------------------------------------------- buttons

def btn(dye, state='normal', r=8):
    """A button without text: the layout writes it, so that the text can be translated and the button stretched."""
    def f(c, w, h):
        shape = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, r)
        line = notch(8.5 - w / 2, 8.5 - h / 2, w - 17, h - 17, r - 1.5)
        if state == 'disabled':
            fill(c, shape, 'soot'); fill(c, notch(5 - w / 2, 5 - h / 2, w - 10, h - 10, r), 'ash_d')
            stroke(c, line, 'ash', 1, .5)
        elif state == 'pressed':
            stroke(c, shape, 'lamp', 5.6); paper(c, shape, 'glow', 'lamp', dye if dye != 'ink' else 'umber')
            stroke(c, shape, 'ink', 2.8); stroke(c, line, dye, 1.4)
        else:
            hide(c, shape, dye, edge=2.8, rim=1.2, glow=.30, depth=.5, cuts=lambda c: stroke(c, line, 'lamp', 1.1, .9))
    return f


def btn_with_word(s, size, dye, state='normal', r=8, outline=1.7, space=2):
    """A button with a word on it, which turns dark while the button is pressed."""
    def f(c, w, h):
        btn(dye, state, r)(c, w, h)
        if state == 'pressed':
            text(c, s, 0, 0, size, 'ink', .5, space=space)
        else:
            text(c, s, 0, 0, size, 'glow', .5, outline='ink', ow=outline, space=space)
    return f


def buttons(name, w, h, dye, r=8, states=STATES, borders=(24, 18, 24, 18)):
    return [(name + suffix, w, h, btn(dye, state, r), borders) for suffix, state in states]


def close_flower(state):
    return lambda c, w, h: (c.scale(w / 60, w / 60), close(c, 0, 0, state, 30))


def round_button(dye, mark, state='normal', r=None):
    """A round button with a bright symbol; `mark` is a path function in a box of 64 units."""
    def f(c, w, h):
        q = r or min(w, h) / 2 - 2.5
        hide(c, disc(0, 0, q), 'ink', rim=1.4)
        lit(c, disc(0, 0, q * .82), dye if state != 'disabled' else 'ash_d', .5, GLOW[state])
        stroke(c, disc(0, 0, q * .82), 'ink', 1.2)
        c.scale(q / 32, q / 32)
        fill(c, mark, 'ash' if state == 'disabled' else 'glow')
    return f


def lock_seal(c, w, h):
    """A small dark disc with a lock, for something that isn't open yet."""
    r = w / 2 - 2
    hide(c, disc(0, 0, r), 'ink', rim=1.1)
    k = r / 15
    fill(c, moved(rect(-6.5, -1.5, 13, 10), 0, 0, 0, k), 'dusk')
    stroke(c, moved(spline([(-4, -1), (-4, -6), (0, -8.6), (4, -6), (4, -1)], False), 0, 0, 0, k), 'dusk', 2.4 * k)


MIKE = both(notch(-7, -22, 14, 26, 5), taper([(-14, -4), (-12, 8), (0, 13), (12, 8), (14, -4)], [3.6, 3.6, 3.6]),
    rect(-2, 12, 4, 9), rect(-9, 20, 18, 4))
PLUS = both(rect(-13, -3.4, 26, 6.8), rect(-3.4, -13, 6.8, 26))
MINUS = rect(-13, -3.4, 26, 6.8)
QUESTION = glyph('?', 40)
TRAFFIC = both(rect(-11, -4, 5, 18), poly([(-17, -4), (-8.5, -16), (0, -4)]), rect(6, -14, 5, 18),
    poly([(0, 4), (8.5, 16), (17, 4)]))
LEAVE = both(taper([(10, -12), (-9, -12), (-9, 12), (10, 12)], [3.4, 3.4, 3.4, 3.4], smooth=False),
    taper([(-2, 0), (17, 0)], [4.6, 4.6]), poly([(14, -8), (23, 0), (14, 8)]))


def arrow(dye='verm', turn=0):
    """An arrow to the right, turned clockwise by `turn` degrees."""
    def f(c, w, h):
        c.rotate(math.radians(turn)); c.scale(min(w, h) / 64, min(w, h) / 64)
        hide(c, spline([(-26, -8, 1), (2, -8, 1), (-3, -25, 1), (27, 0, 1), (-3, 25, 1), (2, 8, 1), (-26, 8, 1),
            (-18, 0, 1)], k=0), dye, edge=3, rim=2, glow=.6)
    return f


def page_arrow(turn, state='normal'):
    """An arrow for turning pages."""
    def f(c, w, h):
        c.rotate(math.radians(turn)); c.scale(w / 64, w / 64)
        hide(c, spline([(-20, -26, 1), (2, -22), (25, 0, 1), (2, 22), (-20, 26, 1), (-10, 0, 1)]), 'ink', rim=1.6)
        lit(c, spline([(-13, -18, 1), (2, -15), (18, 0, 1), (2, 15), (-13, 18, 1), (-5, 0, 1)]),
            'verm' if state != 'disabled' else 'ash_d', .4, GLOW[state])
    return f


# ---------------------------------------------------------------- frames and rows

def window_frame(band=14, corner=36, r=18):
    """A dialog: dark frame with a line of light, paper inside, lattice corners."""
    def f(c, w, h):
        x, y, w, h = 3 - w / 2, 3 - h / 2, w - 6, h - 6
        out = notch(x, y, w, h, r)
        shadow(c, out, 18, .75, 5)
        stroke(c, out, 'lamp', 2.4); fill(c, out, 'ink')
        stroke(c, notch(x + 4, y + 4, w - 8, h - 8, r - 1), 'lamp', 1, .75)
        inner = notch(x + band, y + band, w - 2 * band, h - 2 * band, r - 6)
        paper(c, inner)
        c.save(); c.new_path(); inner(c); c.clip()
        for fx in (1, -1):
            for fy in (1, -1):
                stroke(c, fret(x + w / 2 - fx * (w / 2 - band), y + h / 2 - fy * (h / 2 - band), corner, fx, fy),
                    'ink', 3.4 if corner > 30 else 2.8, join=cairo.LINE_JOIN_MITER, cap=cairo.LINE_CAP_BUTT)
        c.restore()
        stroke(c, inner, 'verm', 1.6)
    return f


def plaque(dye='verm', size=27):
    """A title plaque with clouds at both sides, without text."""
    def f(c, w, h):
        k = size / 27
        c.scale(k, k); w = w / k - 144
        for s in (1, -1):
            g = moved(spline([(w * .5 - 14, -17, 1), (w * .5 + 16, -14), (w * .5 + 34, -20), (w * .5 + 44, -8),
                (w * .5 + 66, -2, 1), (w * .5 + 42, 8), (w * .5 + 26, 16), (w * .5 - 14, 17, 1)]), 0, 0, 0, s, 1)
            hide(c, g, 'ink', rim=1.1,
                cuts=lambda c, s=s: fill(c,
                moved(both(curl(w * .5 + 27, -2, 8, w=.30, flip=-1), curl(w * .5 + 12, 5, 5, w=.34)), 0, 0, 0, s, 1),
                'lamp'))
        hide(c, notch(-w / 2, -25, w, 50, 9), dye, edge=3, rim=1.3, glow=.5,
            cuts=lambda c: stroke(c, notch(6 - w / 2, -19, w - 12, 38, 8), 'lamp', 1.2, .9))
    return f


def dark_plate(a=.8, r=6, line=.55, m=2):
    return lambda c, w, h: plate(c, m - w / 2, m - h / 2, w - 2 * m, h - 2 * m, a, r, line)


def light_field(r=7):
    return lambda c, w, h: field(c, 2 - w / 2, 2 - h / 2, w - 4, h - 4, r)


def dark_field(r=7):
    return lambda c, w, h: field(c, 2 - w / 2, 2 - h / 2, w - 4, h - 4, r, True)


def row(on=False, r=7):
    """A row of a list. The selected one glows."""
    def f(c, w, h):
        q = notch(3 - w / 2, 3 - h / 2, w - 6, h - 6, r)
        if on:
            stroke(c, q, 'lamp', 5.4); wash(c, q, mix('umber', 'verm_d', .55), mix('soot', 'verm_d', .4))
            stroke(c, q, 'ink', 2)
            stroke(c, notch(7 - w / 2, 7 - h / 2, w - 14, h - 14, r - 1), 'lamp', 1, .9)
        else:
            wash(c, q, 'soot', mix('ink', 'soot', .35)); stroke(c, q, 'ink', 2)
            stroke(c, notch(6.4 - w / 2, 6.4 - h / 2, w - 12.8, h - 12.8, r - 1), 'dusk', .8, .45)
    return f


def flowered(c, w, h):
    """The background of a special list entry: a flower at the left end and a thin bright frame."""
    fill(c, rosette(26 - w / 2, 0, 10, 8, .5), 'lamp')
    stroke(c, notch(7 - w / 2, 7 - h / 2, w - 14, h - 14, 6), 'lamp', 1, .5)


def chosen(r=7, thick=4.6):
    """The frame of light around a selected item, empty in the middle."""
    def f(c, w, h):
        q = notch(5 - w / 2, 5 - h / 2, w - 10, h - 10, r)
        stroke(c, q, 'verm', thick + 3.6, join=cairo.LINE_JOIN_MITER)
        stroke(c, q, 'glow', thick, join=cairo.LINE_JOIN_MITER)
        stroke(c, q, 'lamp', thick * .4, join=cairo.LINE_JOIN_MITER)
    return f


JOIN = 20           # how far the selected tab reaches into the dialog, so that it covers the frame up to the paper


def side_tab(on=False):
    """A tab at the left edge of a dialog. The selected one looks like the dialog's paper."""
    def f(c, w, h):
        x, y, w, h = 2 - w / 2, 2 - h / 2, w - 2, h - 4
        if on:
            x, w = x - 4, w + 4 + JOIN
            g = poly([(x + 8, y), (x + w, y), (x + w, y + h), (x + 8, y + h), (x, y + h - 8), (x, y + 8)])
            stroke(c, g, 'lamp', 2.6); fill(c, g, 'ink')
            paper(c, poly([(x + 10, y + 3), (x + w, y + 3), (x + w, y + h - 3), (x + 10, y + h - 3),
                (x + 3, y + h - 10), (x + 3, y + 10)]), 'glow', 'lamp', 'gold')
            fill(c, rect(x + 8, y + 12, 4, h - 24), 'verm')
        else:
            g = poly([(x + 14, y + 1), (x + w, y + 1), (x + w, y + h - 1), (x + 14, y + h - 1), (x + 7, y + h - 8),
                (x + 7, y + 8)])
            stroke(c, g, 'lamp', 1.8, .8); wash(c, g, 'soot', 'ink')
    return f


def top_tab(on=False):
    """A tab on the upper edge of a panel."""
    def f(c, w, h):
        x, y, w, h = 2 - w / 2, 2 - h / 2, w - 4, h - 2
        if on:
            g = poly([(x, y + h), (x, y + 8), (x + 8, y), (x + w - 8, y), (x + w, y + 8), (x + w, y + h)])
            stroke(c, g, 'lamp', 2.6); fill(c, g, 'ink')
            paper(c, poly([(x + 3, y + h), (x + 3, y + 10), (x + 10, y + 3), (x + w - 10, y + 3), (x + w - 3, y + 10),
                (x + w - 3, y + h)]), 'glow', 'lamp', 'gold')
            fill(c, rect(x + 14, y + 6, w - 28, 3), 'verm')
        else:
            g = poly([(x + 1, y + h), (x + 1, y + 12), (x + 9, y + 4), (x + w - 9, y + 4), (x + w - 1, y + 12),
                (x + w - 1, y + h)])
            stroke(c, g, 'lamp', 1.8, .8); wash(c, g, 'soot', 'ink')
    return f


def trough(inset=8):
    """The dark background of a progress bar, pointed at both ends. The bar fills it except for `inset` units at each
    end, and 5 units above and below."""
    def f(c, w, h):
        x, y, w, h = inset - w / 2, 5 - h / 2, w - 2 * inset, h - 10
        e = inset - 1.4
        g = poly([(x - e, 0), (x - 1.4, y - 2.8), (x + w + 1.4, y - 2.8), (x + w + e, 0), (x + w + 1.4, y + h + 2.8),
            (x - 1.4, y + h + 2.8)])
        stroke(c, g, 'lamp', 1.8, .85); fill(c, g, 'ink')
    return f


def burning(dye):
    """The filled part of a progress bar, brightest slightly above its middle."""
    def f(c, w, h):
        g = cairo.LinearGradient(0, -h / 2, 0, h / 2)
        for t, col in ((0, mix(dye, 'ink', .18)), (.42, bright(dye)), (1, mix(dye, 'ink', .38))):
            g.add_color_stop_rgba(t, *rgb(col))
        c.rectangle(-w / 2, -h / 2, w, h); c.set_source(g); c.fill()
    return f


def lamp_pane():
    """An empty item frame."""
    return lambda c, w, h: cell(c, 0, 0, min(w, h) - 2, empty=True)


def ring_pane(c, w, h):
    """A round item frame."""
    r = min(w, h) / 2 - 3
    f = both(disc(0, 0, r - 1),
        *[disc(math.cos(TAU * i / 12) * (r - 2.4), math.sin(TAU * i / 12) * (r - 2.4), 4.2) for i in range(12)])
    stroke(c, f, 'lamp', 2.4); fill(c, f, 'ink'); paper(c, disc(0, 0, r - 4), 'glow', 'lamp', 'clay')


def solid(colour, a=1.0):
    return lambda c, w, h: fill(c, rect(-w / 2, -h / 2, w, h), colour, a)


def fading(colour='ink', a=.9, line=True):
    """A strip that fades out at both ends."""
    def f(c, w, h):
        for y, t, col, q in ((-h / 2, h, colour, a),
            ) + (((-h / 2, 1.3, 'lamp', 1), (h / 2 - 1.3, 1.3, 'lamp', 1)) if line else ()):
            g = cairo.LinearGradient(-w / 2, 0, w / 2, 0)
            for s, k in ((0, 0), (.2, 1), (.8, 1), (1, 0)):
                g.add_color_stop_rgba(s, *fade(col, q * k))
            c.set_source(g); c.rectangle(-w / 2, y, w, t); c.fill()
    return f


def divider(c, w, h):
    """A dividing line with a lotus at its left end."""
    fill(c, taper([(-w / 2 + 16, 0), (w / 2, 0)], [2.6, .4]), 'umber')
    fill(c, moved(rosette(0, 0, 8, 6, .6), -w / 2 + 9, 0), 'verm')


def star(dye):
    def f(c, w, h):
        r = min(w, h) / 2 - 2.4
        g = rosette(0, 0, r, 5, .72, .05)
        stroke(c, g, 'lamp', 4.6, .8 if dye else .3); stroke(c, g, 'ink', 3)
        if dye:
            lit(c, g, dye, .2, .8); fill(c, disc(0, 0, r * .3), 'glow')
        else:
            fill(c, g, 'soot')
    return f


def stamp(s, dye='verm'):
    """A rotated seal that marks an entry as done."""
    def f(c, w, h):
        c.rotate(-.2)
        q = notch(8 - w / 2, 12 - h / 2, w - 16, h - 24, 6)
        stroke(c, q, 'glow', 6.4); fill(c, q, 'glow', .82); stroke(c, q, dye, 3.4)
        stroke(c, notch(13 - w / 2, 17 - h / 2, w - 26, h - 34, 5), dye, 1.1)
        text(c, s, 0, 0, (h - 24) * .50, dye, .5, space=2)
    return f


def seal_mark(s, dye):
    """A character on a small disc."""
    def f(c, w, h):
        r = min(w, h) / 2 - 2
        hide(c, disc(0, 0, r), dye, edge=1.7, rim=1, glow=.5, depth=.35)
        text(c, s, 0, 0, r * 1.12, 'glow', .5, outline='ink', ow=1)
    return f


def lamp_mark(draw, k=.8):
    """A drawing on a small lit disc."""
    def f(c, w, h):
        r = min(w, h) / 2 - 2
        stroke(c, disc(0, 0, r), 'lamp', 2.4); fill(c, disc(0, 0, r), 'ink')
        paper(c, disc(0, 0, r - 2), 'glow', 'lamp', 'clay')
        c.scale(r / 32 * k, r / 32 * k); draw(c)
    return f


def ribbon_tag(dye):
    """A tag with a notched end, for a word."""
    def f(c, w, h):
        hide(c, poly([(3 - w / 2, 3 - h / 2), (w / 2 - 3, 3 - h / 2), (w / 2 - 3 - h * .28, 0),
            (w / 2 - 3, h / 2 - 3), (3 - w / 2, h / 2 - 3)]), dye, edge=1.8, rim=1, glow=.5, depth=.35,
             cuts=lambda c: [stroke(c, poly([(6 - w / 2, s * (h / 2 - 7)), (w / 2, s * (h / 2 - 7))], False), 'lamp',
                 1, .9) for s in (1, -1)])
    return f


def corner_tag(dye):
    """A band across the upper right corner of an icon."""
    def f(c, w, h):
        hide(c, poly([(2 - w / 2, 2 - h / 2), (-w * .02, 2 - h / 2), (w / 2 - 2, h * .02), (w / 2 - 2, h / 2 - 2)]),
            dye, edge=1.6, rim=.9, glow=.5, depth=.3)
    return f


def bubble(c, w, h):
    """A speech bubble of paper with its tail at the lower left."""
    x, y, w, h = 3 - w / 2, 3 - h / 2, w - 6, h - 6
    b = y + h - 12
    f = spline([(x + 7, y, 1), (x + w - 7, y, 1), (x + w, y + 7, 1), (x + w, b - 7, 1), (x + w - 7, b, 1),
        (x + 32, b, 1), (x + 10, y + h, 1), (x + 17, b, 1), (x + 7, b, 1), (x, b - 7, 1), (x, y + 7, 1)], k=0)
    stroke(c, f, 'lamp', 5); fill(c, f, 'paper'); stroke(c, f, 'ink', 2.2)
