#!/usr/bin/python3
"""Writes the sprite sheets ui/common_num and ui/common_num1, with digits for numbers that are composed of images.

Digits overlap by 5 units when they form a number, so each frame has this much room at its sides. Only the rims are
drawn there, below the next digit."""
from pieces import *

OVERLAP = 5


def set_of(prefix, size, colour='glow', low='lamp', signs=None, rim=True, air=OVERLAP):
    """The frames for one style of digits, all with the same height. `signs` adds further characters and their names.
    `air` is added to the width of each character."""
    c = Canvas(8, 8).c
    widest_digit = max(text_width(c, str(digit), size) for digit in range(10))
    characters = {str(digit): str(digit) for digit in range(10)} | (signs or {})
    height = math.ceil(size * 1.06) + 4
    rows = []
    for name, character in characters.items():
        width = widest_digit if character.isdigit() else text_width(c, character, size)
        rows.append((prefix + name, math.ceil(width + air), height, sign(character, size, colour, low, rim), None,
            math.ceil(size * .1)))
    return rows


def sign(character, size, colour, low, rim):
    """A character on the common baseline."""
    def f(c, w, h):
        font(c, size)
        lower_by = 0
        if not character.isdigit():
            extents, digit = c.text_extents(character), c.text_extents('0')
            lower_by = (extents.y_bearing + extents.height / 2) - (digit.y_bearing + digit.height / 2)
        shape = moved(glyph(character, size, tol=.9), 0, lower_by)
        if rim:
            stroke(c, shape, 'lamp', size * .19 + 1.4, .8)
        stroke(c, shape, 'ink', size * .19)
        wash(c, shape, colour, low, -size * .38, size * .38)
    return f


GOLD = ('#FFE9A8', '#DE9F30')
NUM = [
    *set_of('common_zhandouli', 38, 'glow', '#FFD978', {'+': '+'}),
        ('common_zhandouli', 88, 46, lambda c, w, h: digits(c, '战力', 0, 0, 34, 'lamp', 'gold')),
    *set_of('common_num_yellow_', 28, *GOLD, signs={'00': ':'}, air=3), *set_of('common_num_golden_', 40, *GOLD),
        *set_of('common_num_b_', 44, 'glow', 'lamp'),
    *set_of('common_phb_', 32, 'glow', 'dusk'), *set_of('common_VIP_', 26, '#FFD978', 'verm'),
        ('common_VIP', 58, 34, word('VIP', 25, '#FFD978', 'verm')),
    *set_of('common_yushi', 18, 'glow', 'lamp', rim=False), *set_of('common_scsz', 30, 'glow', '#FFB37A'),
        *set_of('common_sxj', 34, 'glow', 'lamp'),
]
NUM1 = [
    *set_of('common_lmkj', 24, '#C8F0AE', 'jade', {'00': '%'}),
    ('shilianfuben_lmkj', 116, 32, word('联盟科技', 23, '#C8F0AE', 'jade')),
        ('shilianfuben_jiacheng', 64, 32, word('加成', 23, '#C8F0AE', 'jade')),
]

if __name__ == '__main__':
    write('res/ui/common_num', NUM, 256)
    write('res/ui/common_num1', NUM1, 256)
