#!/usr/bin/python3
"""Shows the frames of a finished sheet with their names: preview.py SHEET PICTURE.

With `put`, frames can be arranged like on a screen."""
import re, sys
from kit import *
from sheet import ROOT, stored


def frames(stem):
    """The frames of a finished sheet by name: (picture of the sheet, numbers from its plist)."""
    listing = (ROOT / (stem + '.plist')).read_text(encoding='utf-8')
    picture = stored(ROOT / (stem + '.png'))
    return {name: (picture, [int(number) for number in numbers.split()]) for name, numbers in
        re.findall('<key>([^<]*)</key><string>([^<]* [^<]*)</string>', listing)}


def stretched(first, start, end, length, new_length):
    """The three parts of a frame in one direction: the borders keep their size, the middle is stretched. Each part is
    (from, to, new from, new to). The frame begins at `first`, which is negative if it has a shadow."""
    return ((first, start, first, start), (start, length - end, start, new_length - end),
        (length - end, length - first, new_length - end, new_length - first))


def put(c, frame, x, y, w=0, h=0):
    """Draws a frame with its middle at (x, y). With `w` and `h` it is scaled, or stretched if it has borders."""
    picture, (sheet_x, sheet_y, visible_w, visible_h, _, trimmed_x, trimmed_y, frame_w, frame_h, *borders) = frame
    w, h = w or frame_w, h or frame_h
    first_x, first_y = min(0, trimmed_x), min(0, trimmed_y)       # negative for a shadow that reaches beyond the frame
    if borders:
        left, top, right, bottom = borders
        columns = stretched(first_x, left, right, frame_w, w)
        rows = stretched(first_y, top, bottom, frame_h, h)
    else:
        columns, rows = ((0, frame_w, 0, w),), ((0, frame_h, 0, h),)

    for x0, x1, new_x0, new_x1 in columns:
        for y0, y1, new_y0, new_y1 in rows:
            if x1 <= x0 or y1 <= y0 or new_x1 <= new_x0 or new_y1 <= new_y0:
                continue
            c.save()
            c.translate(x - w / 2 + new_x0, y - h / 2 + new_y0)
            c.rectangle(0, 0, new_x1 - new_x0, new_y1 - new_y0)
            c.clip()
            c.scale((new_x1 - new_x0) / (x1 - x0), (new_y1 - new_y0) / (y1 - y0))
            c.set_source_surface(picture, trimmed_x - x0 - sheet_x, trimmed_y - y0 - sheet_y)
            c.rectangle(max(0, trimmed_x - x0), max(0, trimmed_y - y0),
                min(visible_w, x1 - max(x0, trimmed_x)), min(visible_h, y1 - max(y0, trimmed_y)))
            c.fill()
            c.restore()


def contact(stem, out, cols=12, cellsize=84, ground='#C99A5C'):
    """Draws every frame of a sheet with its name."""
    sheet = frames(stem)
    rows = math.ceil(len(sheet) / cols)
    label_height = 12
    k = Canvas(cols * cellsize, rows * (cellsize + label_height), 1)
    fill(k.c, rect(0, 0, k.w, k.h), ground)
    for i, name in enumerate(sorted(sheet, key=lambda name: (len(name), name))):
        picture, numbers = sheet[name]
        without_borders = numbers[:9]
        scale = min(1, (cellsize - 4) / max(without_borders[7:9]))
        x, y = (i % cols + .5) * cellsize, (i // cols) * (cellsize + label_height) + cellsize / 2
        k.c.save()
        k.c.translate(x, y)
        k.c.scale(scale, scale)
        put(k.c, (picture, without_borders), 0, 0)
        k.c.restore()
        label = name.replace('.png', '').replace('common_', '').replace('commonnew_', '')
        text(k.c, label, x, y + cellsize / 2 + 3, 9, 'ink', .5)
    k.save(out)


if __name__ == '__main__':
    contact(sys.argv[1], sys.argv[2], *map(int, sys.argv[3:]))
