"""Writes a skeletal animation: pieces on bones, movements as keys. The formats are in res/README.md.

a = Armature(54)
a.bone('ring', x=0, y=2, pictures=[lambda c: fill(c, disc(0, 0, 30), 'lamp')])
a.move('run', 1, dict(ring=[dict(t=0), dict(t=1, turn=360)]), loop=True)
a.save()
"""
import json
import numpy as np
from ink import *
from sheet import Sheet, ROOT

EASES = {'linear': lambda t: t, 'inout': lambda t: (1 - np.cos(np.pi * t)) / 2, 'in': lambda t: t * t}
REST = dict(x=0, y=0, turn=0, sx=1, sy=1, a=255, show=0)
DIGITS = dict(x=1, y=1, sx=2, sy=2)


def extents(draw):
    """The box that a drawing covers: left, top, width and height, relative to the drawing's origin."""
    s = cairo.RecordingSurface(cairo.CONTENT_COLOR_ALPHA, None)
    draw(cairo.Context(s))
    return s.ink_extents()


def rendered(draw, box=None, over=3):
    """Draws a picture on a canvas that is just large enough. Returns the canvas, and the position of the drawing's
    origin, measured from the lower left corner."""
    x, y, w, h = box or extents(draw)
    x0, y0 = math.floor(x) - 1, math.floor(y) - 1
    w, h = math.ceil(x + w) + 1 - x0, math.ceil(y + h) + 1 - y0
    k = Canvas(w, h, over)
    k.c.translate(-x0, -y0)
    draw(k.c)
    return k, -x0, h + y0


def short(v, digits=1):
    v = round(float(v), digits)
    return int(v) if v == int(v) else v


class Armature:
    def __init__(self, id):
        self.id, self.bones, self.moves = id, [], []
        self.rest_hidden = False             # if true, a bone is only visible in movements that move it
        self.sheet = Sheet('res/armature/%s0' % id)

    def frame(self, name, draw, box=None, over=3):
        """Adds a picture to the sheet. Returns the entry that shows it, for the `pictures` of a bone."""
        piece, px, py = rendered(draw, box, over)
        name = '%s/%s.png' % (self.id, name)
        self.sheet.add(name, piece)
        return dict(frame=name, px=px, py=py)

    def bone(self, name, parent=None, x=0, y=0, turn=0, pictures=(), box=None):
        """Adds a bone. `pictures` are drawings around the bone's pivot, results of frame(), or ids of other
        animations."""
        b = dict(name=name)
        if parent:
            b['parent'] = parent
        for key, v in (('x', x), ('y', y), ('turn', turn)):
            if round(v, 2):
                b[key] = short(v, 2)
        shown = []
        for i, p in enumerate(pictures):
            if callable(p):
                p = self.frame(name + (str(i) if i else ''), p, box)
            shown.append(p if isinstance(p, dict) else dict(armature=str(p)))
        if shown:
            b['displays'] = shown
        self.bones.append(b)
        return b

    def move(self, name, length, tracks, loop=False, blend=0, events=()):
        """Adds a movement. `tracks` contains the keyframes of each bone, in the format of the file."""
        m = dict(name=name, length=short(length, 3))
        if loop:
            m['loop'] = True
        if blend:
            m['blend'] = blend
        m['bones'] = {}
        for bone, keys in tracks.items():
            assert any(b['name'] == bone for b in self.bones), f'{self.id}: no bone {bone}'
            keys = [k for k, after in zip(keys, [*keys[1:], None]) if not after or after.get('t', 0) > k.get('t',
                0)]       # if two keys have the same time, the later one counts
            assert keys[-1].get('t', 0) <= length + .001, f'{self.id} {name} {bone}: a key is later than the end of the movement'
            lean = []
            for k in keys:
                out = dict(t=short(k.get('t', 0), 3))
                for c, rest in REST.items():
                    if c in k and short(k[c], DIGITS.get(c, 0)) != rest:
                        out[c] = short(k[c], DIGITS.get(c, 0))
                for c in ('z', 'ease'):
                    if c in k and k[c] != 'linear':
                        out[c] = k[c]
                lean.append(out)
            if all({**k, 't': 0, 'ease': 0} == {**lean[0], 't': 0, 'ease': 0} for k in lean):
                lean = [{k: v for k, v in lean[0].items() if k != 'ease'}]
            if len(lean) > 1 or len(lean[0]) > 1:
                m['bones'][bone] = lean
        if events:
            m['events'] = [dict(name=n, t=t) for n, t in events]
        self.moves.append(m)

    def save(self):
        for m in self.moves if self.rest_hidden else ():
            for b in self.bones:
                if 'displays' in b:
                    m['bones'].setdefault(b['name'], [dict(t=0, show=-1)])
        self.sheet.save()
        path = ROOT / ('res/armature/%s.ExportJson' % self.id)
        line = lambda v: json.dumps(v, ensure_ascii=False, separators=(',', ':'))
        path.write_text('{"bones":[\n%s],\n"movements":[\n%s]}\n' % (',\n'.join(map(line, self.bones)),
            ',\n'.join(map(line, self.moves))),
            encoding='utf-8')


def fitted(times, values, allowed):
    """Approximates the sampled `values` (one row for each time, one column for each channel) with few keys: [(row,
    ease)]. `allowed` is the tolerance for large movements. Small movements are kept more exactly, and fast ones may be
    off by half a frame."""
    out, i, n = [], 0, len(times)
    spread = values.max(axis=0) - values.min(axis=0)
    if (spread < .02).all():
        return [(0, 'linear')]
    allowed = np.clip(spread * .15, np.asarray(allowed) * .25,
        allowed) + np.minimum(np.abs(np.gradient(values, times, axis=0)) * .01, allowed * 3)
    while i < n - 1:
        best, j, missed = (i + 1, 'linear'), i + 2, 0
        while j < n and missed < 8:
            share = (times[i:j + 1] - times[i]) / (times[j] - times[i])
            for ease, f in EASES.items():
                guess = values[i] + (values[j] - values[i]) * f(share)[:, None]
                if (np.abs(guess - values[i:j + 1]) <= allowed[i:j + 1]).all():
                    best, missed = (j, ease), -1
                    break
            missed += 1
            j += 1
        out.append((i, best[1]))
        i = best[0]
    return out + [(n - 1, 'linear')]
