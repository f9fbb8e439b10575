"""Packs drawn pieces into a sprite sheet: s = Sheet('res/ui/common'); s.add('common_close.png', canvas); s.save()

The formats are in res/README.md. All sizes are design units; pictures are stored with SCALE pixels for each, so that
they stay sharp in large windows.
"""
import pathlib, struct, subprocess, zlib
from typing import NamedTuple
import cairo
import numpy as np
from xml.sax.saxutils import escape

ROOT = pathlib.Path(__file__).resolve().parents[2]
SCALE = 2               # pixels per design unit
GAP = 2                 # between two pieces of a sheet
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
    height, width, stride = surface.get_height(), surface.get_width(), surface.get_stride()
    rows = np.frombuffer(surface.get_data(), np.uint8).reshape(height, stride)
    px = rows[:, :width * 4].reshape(height, width, 4)
    # Scaling down sharpens edges. Colour values above alpha would overflow in the file.
    alpha = px[:, :, 3:]
    return np.minimum(px, alpha)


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
    per_metre, metres = round(scale * 72 / .0254), 1
    data = struct.pack('>IIB', per_metre, per_metre, metres)
    chunk = struct.pack('>I', len(data)) + b'pHYs' + data + struct.pack('>I', zlib.crc32(b'pHYs' + data))
    header = 33             # the length of the signature and the first chunk
    path.write_bytes(png[:header] + chunk + png[header:])


def quantised(path, colours=256):
    """Converts a PNG to one with a palette, with dithering for soft light."""
    subprocess.run(['pngquant', '--force', '--ext', '.png', '--speed', '1', '--strip', str(colours), str(path)],
        check=True)


class Frame(NamedTuple):
    pixels: np.ndarray      # without the transparent margins, unless the piece can be stretched
    place: tuple            # where the pixels begin in the whole piece (x, y), and the size of the piece
    insets: tuple           # the borders of a piece that can be stretched: left, top, right, bottom

    def size(self):
        """Width and height of the pixels, in design units."""
        height, width = self.pixels.shape[:2]
        return width // SCALE, height // SCALE


class Sheet:
    def __init__(self, stem, colours=256):
        """`stem` is the path in the repository without the extension. colours=None keeps all colours."""
        self.path, self.colours, self.frames = ROOT / stem, colours, {}

    def add(self, name, piece, insets=None, beyond=0):
        """`insets` (left, top, right, bottom) allow the piece to be stretched; such pieces aren't trimmed. `beyond` is
        the margin outside the frame that a shadow may use."""
        assert name not in self.frames, f'{name} occurs twice in {self.path.name}'
        px = pixels(surface_of(piece))
        height, width = (length // SCALE for length in px.shape[:2])
        if insets:
            left, top, right, bottom = insets
            is_stretchable = left + right < width and top + bottom < height
            assert is_stretchable, f'{name}: the borders leave nothing to stretch'
            x0, y0, x1, y1 = 0, 0, width, height
        else:
            x0, y0, x1, y1 = visible_box(px)
        self.frames[name] = Frame(px[y0 * SCALE:y1 * SCALE, x0 * SCALE:x1 * SCALE].copy(),
            (x0 - beyond, y0 - beyond, width - 2 * beyond, height - 2 * beyond), insets or ())

    def save(self):
        width, height, places = self.arranged()
        self.path.parent.mkdir(parents=True, exist_ok=True)
        png = self.path.parent / (self.path.name + '.png')
        self.write_picture(png, width, height, places)
        self.write_list(self.path.parent / (self.path.name + '.plist'), png.name, places)
        print('%s: %d frames, %dx%d, %d kB' % (self.path.relative_to(ROOT), len(self.frames), width, height,
            png.stat().st_size // 1024))

    def arranged(self):
        """Packs the pieces into sheets of several widths, and returns the best: width, height and positions."""
        sizes = {}
        for name, frame in self.frames.items():
            width, height = frame.size()
            sizes[name] = (width + GAP, height + GAP)
        widest = max(width for width, _ in sizes.values()) + GAP
        assert widest <= LONGEST, f'{self.path.name}: a piece is wider than {LONGEST}'

        def cost(packed):
            width, height, _ = packed
            too_high = max(0, height - 2 * width)       # long narrow sheets count as larger than they are
            return height > LONGEST, width * height * (1 + too_high / 4000), height
        widths = sorted({max(widest, width) for width in range(128, LONGEST + 1, 64)})
        return min((pack(sizes, width) for width in widths), key=cost)

    def write_picture(self, png, width, height, places):
        sheet = np.zeros((height * SCALE, width * SCALE, 4), np.uint8)
        for name, frame in self.frames.items():
            left, top = (position * SCALE for position in places[name])
            rows, columns = frame.pixels.shape[:2]
            sheet[top:top + rows, left:left + columns] = frame.pixels
        surface = cairo.ImageSurface.create_for_data(sheet, cairo.FORMAT_ARGB32, width * SCALE, height * SCALE)
        surface.write_to_png(str(png))
        if self.colours:
            quantised(png, self.colours)

    def write_list(self, path, texture, places):
        lines = []
        for name, frame in sorted(self.frames.items()):
            is_rotated = 0
            numbers = (*places[name], *frame.size(), is_rotated, *frame.place, *frame.insets)
            lines.append('\t\t<key>%s</key><string>%s</string>\n' % (escape(name),
                ' '.join(str(int(number)) for number in numbers)))
        path.write_text(
            '<plist version="1.0"><dict>\n\t<key>texture</key><string>%s</string>\n\t<key>scale</key><string>%d</string>\n'
            '\t<key>frames</key><dict>\n%s\t</dict>\n</dict></plist>\n'
            % (escape(texture), SCALE, ''.join(lines)), encoding='utf-8')


def visible_box(px):
    """The box around all pixels that aren't transparent, in design units: left, top, right, bottom."""
    ys, xs = (positions // SCALE for positions in np.nonzero(px[:, :, 3] > 2))
    if not len(xs):
        return 0, 0, 1, 1
    return xs.min(), ys.min(), xs.max() + 1, ys.max() + 1


def pack(sizes, width):
    """Skyline packing: starts with the tallest piece, and puts each piece as high as possible. Returns width, height
    and positions."""
    skyline = [(GAP, width, GAP)]          # parts of the width: (left, right, lowest free y)
    places, bottom = {}, GAP
    for name in sorted(sizes, key=lambda name: (-sizes[name][1], -sizes[name][0], name)):
        piece_width, piece_height = sizes[name]

        # Try the left end of each part, and prefer the highest place, then the one farthest to the left.
        candidates = []
        for left, _, _ in skyline:
            right = left + piece_width
            if right <= width:
                candidates.append((max(y for start, end, y in skyline if start < right and end > left), left))
        top, left = min(candidates)
        right = left + piece_width
        places[name] = (left, top)
        bottom = max(bottom, top + piece_height)

        # The piece replaces the parts below it, and those that it only touches become shorter.
        remaining = []
        for start, end, y in skyline:
            if start < left:
                remaining.append((start, min(end, left), y))
            if end > right:
                remaining.append((max(start, right), end, y))
        skyline = sorted(remaining + [(left, right, top + piece_height)])
    return width, bottom, places
