#!/usr/bin/python3
"""Writes the sprite sheet ui/toys with images for two small games, falling leaves and stars to connect, and their
background. Each image is drawn by a function f(c, w, h)."""
from fx import *
import scenery as S
from backdrops import HIGH, LEFT, W, painted
from pieces import write


def sky(c):
    c.translate(-LEFT, 0); S.screen(c, W, HIGH, (.5, 1.0), .9, '#F2B878', '#4A3A78', '#0E0E2A')
    S.mountains(c, [(80, 170, 150), (300, 120, 130), (760, 150, 150), (1040, 190, 160)], W, HIGH - 10, '#1E1C44', .95, 4, depth=120)
    rnd = random.Random(2)
    for _ in range(160):
        fill(c, disc(rnd.uniform(0, W), rnd.uniform(0, 520), rnd.uniform(.7, 2.2)), '#FFF3D2', rnd.uniform(.4, 1))


def leaf(c, *_):
    """A golden leaf with a flower on it."""
    s = 20
    f = rect(-s, -s, 2 * s, 2 * s)
    halo(c, 0, 0, s * 2.6, '#FFD25A', .55); stroke(c, f, 'verm', 3.4); fill(c, f, '#FFDE7A', .92)
    fill(c, poly([(-s, -s), (s, -s), (-s, s)]), '#FFF3BE', .8); fill(c, rosette(0, 0, s * .6, 6, .5), 'verm', .75)


def star(on):
    def f(c, *_):
        halo(c, 0, 0, 100, '#9CF0C8' if on else '#FFE08A', .8)
        g = moved(rosette(0, 0, 70, 8, .62, .35), 0, 0, 12)
        stroke(c, g, 'ink', 6); fill(c, g, LIGHT['jade'] if on else 'dusk')
        hide(c, disc(0, 0, 50), 'jade' if on else 'umber', edge=3, rim=2.4, glow=.8 if on else .5)
    return f


if __name__ == '__main__':
    write('res/ui/toys', [('toy_leaf', 110, 110, leaf), ('toy_star', 210, 210, star(False)), ('toy_star_on', 210, 210, star(True))], 256)
    painted(sky, 'res/images/background/stars.jpg', .9, quality=84)
