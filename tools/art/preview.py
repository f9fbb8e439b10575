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
    return {n: (picture, [int(v) for v in v.split()]) for n,
        v in re.findall('<key>([^<]*)</key><string>([^<]* [^<]*)</string>', listing)}


def put(c, frame, x, y, w=0, h=0):
    """Draws a frame with its middle at (x, y). With `w` and `h` it is scaled, or stretched if it has borders."""
    picture, (sx, sy, pw, ph, _, tx, ty, fw, fh, *edge) = frame
    w, h = w or fw, h or fh
    l, t, r, b = edge or (0, 0, 0, 0)
    x0, y0 = min(0, tx), min(0, ty)           # negative for a shadow that reaches beyond the frame
    cols = ((x0, l, x0, l), (l, fw - r, l, w - r), (fw - r, fw - x0, w - r, w - x0)) if edge else ((0, fw, 0, w),)
    rows = ((y0, t, y0, t), (t, fh - b, t, h - b), (fh - b, fh - y0, h - b, h - y0)) if edge else ((0, fh, 0, h),)
    for x0, x1, u0, u1 in cols:
        for y0, y1, v0, v1 in rows:
            if x1 <= x0 or y1 <= y0 or u1 <= u0 or v1 <= v0:
                continue
            c.save(); c.translate(x - w / 2 + u0, y - h / 2 + v0); c.rectangle(0, 0, u1 - u0, v1 - v0); c.clip()
            c.scale((u1 - u0) / (x1 - x0), (v1 - v0) / (y1 - y0))
            c.set_source_surface(picture, tx - x0 - sx, ty - y0 - sy)
            c.rectangle(max(0, tx - x0), max(0, ty - y0), min(pw, x1 - max(x0, tx)), min(ph, y1 - max(y0, ty)))
            c.fill(); c.restore()


def contact(stem, out, cols=12, cellsize=84, ground='#C99A5C'):
    """Draws every frame of a sheet with its name."""
    fs = frames(stem)
    rows = (len(fs) + cols - 1) // cols
    k = Canvas(cols * cellsize, rows * (cellsize + 12), 1)
    fill(k.c, rect(0, 0, k.w, k.h), ground)
    for i, (n, f) in enumerate(sorted(fs.items(), key=lambda p: (len(p[0]), p[0]))):
        fw, fh = f[1][7:9]
        q = min(1, (cellsize - 4) / max(fw, fh))
        x, y = (i % cols + .5) * cellsize, (i // cols) * (cellsize + 12) + cellsize / 2
        k.c.save(); k.c.translate(x, y); k.c.scale(q, q); put(k.c, (f[0], f[1][:9]), 0, 0); k.c.restore()
        text(k.c, n.replace('.png', '').replace('common_', '').replace('commonnew_', ''), x, y + cellsize / 2 + 3, 9,
            'ink', .5)
    k.save(out)


if __name__ == '__main__':
    contact(sys.argv[1], sys.argv[2], *map(int, sys.argv[3:]))
