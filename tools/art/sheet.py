"""Packs drawn pieces into a sprite sheet: s = Sheet('res/ui/common'); s.add('common_close.png', canvas); s.save()

The formats are in res/README.md. All sizes are design units; pictures are stored with SCALE pixels for each, so that
they stay sharp in large windows.
"""
import pathlib, struct, subprocess, zlib
import cairo
import numpy as np
from xml.sax.saxutils import escape

ROOT = pathlib.Path(__file__).resolve().parents[2]
SCALE = 2
GAP = 2
LONGEST = 1024          # larger sheets get a texture of their own


def surface_of(piece, scale=SCALE):
    """The pixels of a drawn piece as they are stored. Takes an ink.Canvas."""
    return piece.small((int(piece.w) * scale, int(piece.h) * scale))


def stored(path):
    """A finished picture, in design units."""
    s = cairo.ImageSurface.create_from_png(str(path))
    s.set_device_scale(SCALE, SCALE)
    return s


def pixels(surface):
    """The pixels of a surface as an array of rows: blue, green, red, alpha, premultiplied."""
    surface.flush()
    h, w, stride = surface.get_height(), surface.get_width(), surface.get_stride()
    px = np.frombuffer(surface.get_data(), np.uint8).reshape(h, stride)[:, :w * 4].reshape(h, w, 4)
    return np.minimum(px, px[:, :,
        3:])       # scaling down sharpens edges; colour values above alpha would overflow in the file


def save_picture(piece, path, scale=SCALE):
    """Writes a single picture with a palette. `path` is relative to the repository."""
    px = np.ascontiguousarray(pixels(surface_of(piece, scale)))
    out = ROOT / path
    out.parent.mkdir(parents=True, exist_ok=True)
    cairo.ImageSurface.create_for_data(px, cairo.FORMAT_ARGB32, px.shape[1], px.shape[0]).write_to_png(str(out))
    quantised(out)
    set_scale(out, scale)


def set_scale(path, scale):
    """Stores the number of pixels per design unit as the PNG's resolution: 72 dpi for one pixel."""
    png = path.read_bytes()
    chunk = b'pHYs' + struct.pack('>IIB', *[round(scale * 72 / .0254)] * 2, 1)
    path.write_bytes(png[:33] + struct.pack('>I', 9) + chunk + struct.pack('>I', zlib.crc32(chunk)) + png[33:])


def quantised(path, colours=256):
    """Converts a PNG to one with a palette, with dithering for soft light."""
    subprocess.run(['pngquant', '--force', '--ext', '.png', '--speed', '1', '--strip', str(colours), str(path)],
        check=True)


class Sheet:
    def __init__(self, stem, colours=256):
        """`stem` is the path in the repository without the extension. colours=None keeps all colours."""
        self.path, self.colours, self.frames = ROOT / stem, colours, {}

    def add(self, name, piece, insets=None, beyond=0):
        """`insets` (left, top, right, bottom) allow the piece to be stretched; such pieces aren't trimmed. `beyond` is
        the margin outside the frame that a shadow may use."""
        assert name not in self.frames, f'{name} occurs twice in {self.path.name}'
        px = pixels(surface_of(piece))
        h, w = (n // SCALE for n in px.shape[:2])
        x0, y0, x1, y1 = 0, 0, w, h
        if not insets:
            ys, xs = (n // SCALE for n in np.nonzero(px[:, :, 3] > 2))
            x0, y0, x1, y1 = (xs.min(), ys.min(), xs.max() + 1, ys.max() + 1) if len(xs) else (0, 0, 1, 1)
        else:
            assert insets[0] + insets[2] < w and insets[1] + insets[3] < h, f'{name}: the borders leave nothing to stretch'
        self.frames[name] = (px[y0 * SCALE:y1 * SCALE, x0 * SCALE:x1 * SCALE].copy(), (x0 - beyond, y0 - beyond, w - 2 * beyond, h - 2 * beyond),
            insets or ())

    def save(self):
        sizes = {n: (f[0].shape[1] // SCALE + GAP, f[0].shape[0] // SCALE + GAP) for n, f in self.frames.items()}
        widest = max(w for w, _ in sizes.values()) + GAP
        assert widest <= LONGEST, f'{self.path.name}: a piece is wider than {LONGEST}'
        packs = [pack(sizes, w) for w in sorted({max(widest, w) for w in range(128, LONGEST + 1, 64)})]
        w, h, places = min(packs, key=lambda p: (p[1] > LONGEST,
            p[0] * p[1] * (1 + max(0, p[1] - 2 * p[0]) / 4000), p[1]))
        sheet = np.zeros((h * SCALE, w * SCALE, 4), np.uint8)
        lines = []
        for name in sorted(self.frames):
            px, (tx, ty, fw, fh), insets = self.frames[name]
            x, y = places[name]
            sheet[y * SCALE:y * SCALE + px.shape[0], x * SCALE:x * SCALE + px.shape[1]] = px
            numbers = (x, y, px.shape[1] // SCALE, px.shape[0] // SCALE, 0, tx, ty, fw, fh, *insets)
            lines.append('\t\t<key>%s</key><string>%s</string>\n' % (escape(name),
                ' '.join(str(int(n)) for n in numbers)))
        self.path.parent.mkdir(parents=True, exist_ok=True)
        png = self.path.parent / (self.path.name + '.png')
        cairo.ImageSurface.create_for_data(sheet, cairo.FORMAT_ARGB32, w * SCALE, h * SCALE).write_to_png(str(png))
        if self.colours:
            quantised(png, self.colours)
        (self.path.parent / (self.path.name + '.plist')).write_text(
            '<plist version="1.0"><dict>\n\t<key>texture</key><string>%s</string>\n\t<key>scale</key><string>%d</string>\n'
            '\t<key>frames</key><dict>\n%s\t</dict>\n</dict></plist>\n'
            % (escape(png.name), SCALE, ''.join(lines)), encoding='utf-8')
        print('%s: %d frames, %dx%d, %d kB' % (self.path.relative_to(ROOT), len(lines), w, h,
            png.stat().st_size // 1024))


def pack(sizes, width):
    """Skyline packing: starts with the tallest piece, and puts each piece as high as possible. Returns width, height
    and positions."""
    line = [(GAP, width, GAP)]          # (left, right, lowest free y)
    places, bottom = {}, GAP
    for name in sorted(sizes, key=lambda n: (-sizes[n][1], -sizes[n][0], n)):
        w, h = sizes[name]
        best = None
        for left, _, _ in line:
            if left + w <= width:
                top = max(t for a, b, t in line if a < left + w and b > left)
                best = min(best or (top, left), (top, left))
        top, left = best
        places[name] = (left, top)
        bottom = max(bottom, top + h)
        cut = []
        for a, b, t in line:
            if a < left:
                cut.append((a, min(b, left), t))
            if b > left + w:
                cut.append((max(a, left + w), b, t))
        line = sorted(cut + [(left, left + w, top + h)])
    return width, bottom, places
