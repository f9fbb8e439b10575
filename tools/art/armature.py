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
REST = dict(x=0, y=0, turn=0, sx=1, sy=1, a=255, show=0)       # the values that keyframes leave out
DIGITS = dict(x=1, y=1, sx=2, sy=2)                            # decimal places in the file, 0 for others


def extents(draw):
    """The box that a drawing covers: left, top, width and height, relative to the drawing's origin."""
    s = cairo.RecordingSurface(cairo.CONTENT_COLOR_ALPHA, None)
    draw(cairo.Context(s))
    return s.ink_extents()


def rendered(draw, box=None, over=3):
    """Draws a picture on a canvas that is just large enough. Returns the canvas, and the position of the drawing's
    origin, measured from the lower left corner."""
    x, y, width, height = box or extents(draw)
    left, top = math.floor(x) - 1, math.floor(y) - 1
    right, bottom = math.ceil(x + width) + 1, math.ceil(y + height) + 1
    canvas = Canvas(right - left, bottom - top, over)
    canvas.c.translate(-left, -top)
    draw(canvas.c)
    return canvas, -left, bottom


def short(number, digits=1):
    """Rounds a number, and makes it an integer if possible, because the file is shorter without ".0"."""
    number = round(float(number), digits)
    return int(number) if number == int(number) else number


def short_key(key):
    """A keyframe as it is written: rounded, and without values that are the same as at rest."""
    result = dict(t=short(key.get('t', 0), 3))
    for channel, rest in REST.items():
        if channel in key:
            value = short(key[channel], DIGITS.get(channel, 0))
            if value != rest:
                result[channel] = value
    for channel in ('z', 'ease'):
        if channel in key and key[channel] != 'linear':
            result[channel] = key[channel]
    return result


def short_keys(keys):
    """The keyframes of a bone as they are written. A bone that doesn't move has only one."""
    keys = [short_key(key) for key in keys]

    def values(key):
        return {channel: value for channel, value in key.items() if channel not in ('t', 'ease')}
    if all(values(key) == values(keys[0]) for key in keys):
        keys = [{channel: value for channel, value in keys[0].items() if channel != 'ease'}]
    return keys


def without_replaced(keys):
    """If several keys have the same time, only the last one counts."""
    return [key for key, next_key in zip(keys, [*keys[1:], None])
        if not next_key or next_key.get('t', 0) > key.get('t', 0)]


class Armature:
    def __init__(self, id):
        self.id, self.bones, self.moves = id, [], []
        self.rest_hidden = False             # if true, a bone is only visible in movements that move it
        self.sheet = Sheet('res/armature/%s0' % id)

    def frame(self, name, draw, box=None, over=3):
        """Adds a picture to the sheet. Returns the entry that shows it, for the `pictures` of a bone."""
        canvas, origin_x, origin_y = rendered(draw, box, over)
        name = '%s/%s.png' % (self.id, name)
        self.sheet.add(name, canvas)
        return dict(frame=name, px=origin_x, py=origin_y)

    def bone(self, name, parent=None, x=0, y=0, turn=0, pictures=(), box=None):
        """Adds a bone. `pictures` are drawings around the bone's pivot, results of frame(), or ids of other
        animations."""
        bone = dict(name=name)
        if parent:
            bone['parent'] = parent
        for key, value in (('x', x), ('y', y), ('turn', turn)):
            if round(value, 2):
                bone[key] = short(value, 2)

        displays = []
        for i, picture in enumerate(pictures):
            if callable(picture):
                picture = self.frame(name + (str(i) if i else ''), picture, box)
            displays.append(picture if isinstance(picture, dict) else dict(armature=str(picture)))
        if displays:
            bone['displays'] = displays
        self.bones.append(bone)
        return bone

    def move(self, name, length, tracks, loop=False, blend=0, events=()):
        """Adds a movement. `tracks` contains the keyframes of each bone, in the format of the file."""
        move = dict(name=name, length=short(length, 3))
        if loop:
            move['loop'] = True
        if blend:
            move['blend'] = blend

        move['bones'] = {}
        for bone, keys in tracks.items():
            assert any(b['name'] == bone for b in self.bones), f'{self.id}: no bone {bone}'
            keys = without_replaced(keys)
            is_in_time = keys[-1].get('t', 0) <= length + .001
            assert is_in_time, f'{self.id} {name} {bone}: a key is later than the end of the movement'
            keys = short_keys(keys)
            is_at_rest = len(keys) == 1 and list(keys[0]) == ['t']
            if not is_at_rest:
                move['bones'][bone] = keys

        if events:
            move['events'] = [dict(name=event, t=time) for event, time in events]
        self.moves.append(move)

    def save(self):
        if self.rest_hidden:
            for move in self.moves:
                for bone in self.bones:
                    if 'displays' in bone:
                        move['bones'].setdefault(bone['name'], [dict(t=0, show=-1)])
        self.sheet.save()

        def lines(rows):
            return ',\n'.join(json.dumps(row, ensure_ascii=False, separators=(',', ':')) for row in rows)
        path = ROOT / ('res/armature/%s.ExportJson' % self.id)
        path.write_text('{"bones":[\n%s],\n"movements":[\n%s]}\n' % (lines(self.bones), lines(self.moves)),
            encoding='utf-8')


def fitted(times, values, allowed):
    """Approximates the sampled `values` (one row for each time, one column for each channel) with few keys: [(row,
    ease)]. `allowed` is the tolerance for large movements. Small movements are kept more exactly, and fast ones may be
    off by half a frame."""
    spread = values.max(axis=0) - values.min(axis=0)
    if (spread < .02).all():
        return [(0, 'linear')]
    for_size = np.clip(spread * .15, np.asarray(allowed) * .25, allowed)
    for_speed = np.minimum(np.abs(np.gradient(values, times, axis=0)) * .01, allowed * 3)
    tolerances = for_size + for_speed

    def find_ease(start, end):
        """The ease that leads from the sample `start` to `end` close to all samples between them, if there is one."""
        shares = (times[start:end + 1] - times[start]) / (times[end] - times[start])
        for ease, curve in EASES.items():
            guesses = values[start] + (values[end] - values[start]) * curve(shares)[:, None]
            if (np.abs(guesses - values[start:end + 1]) <= tolerances[start:end + 1]).all():
                return ease
        return None

    # From each key, look for the farthest sample that can be the next one. Give up after eight failures in a row.
    keys, start, last = [], 0, len(times) - 1
    while start < last:
        next_start, next_ease, failures = start + 1, 'linear', 0
        for end in range(start + 2, last + 1):
            ease = find_ease(start, end)
            if ease:
                next_start, next_ease, failures = end, ease, 0
            else:
                failures += 1
            if failures == 8:
                break
        keys.append((start, next_ease))
        start = next_start
    return keys + [(last, 'linear')]
