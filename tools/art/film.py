#!/usr/bin/python3
"""Shows skeletal animations as the game does: film.py ID [MOVEMENT ...] writes tools/art/out/ID.png, with a row of
snapshots for each movement. It only reads the files in res/armature/."""
import functools, json, re, sys
from ink import *
from sheet import ROOT, stored

EASE = {'linear': lambda t: t, 'in': lambda t: t * t, 'out': lambda t: t**.5,
    'inout': lambda t: (1 - math.cos(PI * t)) / 2, 'hold': lambda t: 0}
REST = dict(x=0, y=0, turn=0, sx=1, sy=1, a=255)


class Film:
    def __init__(self, id):
        folder = ROOT / 'res/armature'
        data = json.loads((folder / ('%s.ExportJson' % id)).read_text())
        self.bones, self.moves = data['bones'], {m['name']: m for m in data['movements']}
        self.place = {b['name']: i for i, b in enumerate(self.bones)}
        self.picture = stored(folder / ('%s0.png' % id))
        text = (folder / ('%s0.plist' % id)).read_text()
        self.frames = {k: [int(n) for n in v.split()] for k,
            v in re.findall(r'<key>([^<]*)</key><string>([-\d ]+)</string>', text)}

    def pose(self, move, bone, time):
        keys = move['bones'].get(bone)
        if not keys:
            return dict(REST, show=0, z=self.place[bone])
        after = next((i for i, k in enumerate(keys) if k['t'] > time), len(keys))
        a = keys[max(0, after - 1)]
        b = keys[min(len(keys) - 1, max(after, 0))]
        share = 0 if a is b else EASE[a.get('ease', 'linear')]((time - a['t']) / (b['t'] - a['t']))
        out = {k: a.get(k, r) + (b.get(k, r) - a.get(k, r)) * share for k, r in REST.items()}
        return dict(out, show=a.get('show', 0), z=a.get('z', self.place[bone]))

    def draw(self, c, move, time, alpha=1.0):
        m = self.moves[move]
        poses = {b['name']: self.pose(m, b['name'], time) for b in self.bones}
        places = {}

        def place(name):
            if name not in places:
                b, p = self.bones[self.place[name]], poses[name]
                t = cairo.Matrix(*place(b['parent'])) if b.get('parent') else cairo.Matrix()
                t.translate(b.get('x', 0) + p['x'], -b.get('y', 0) - p['y'])
                t.rotate(math.radians(b.get('turn', 0) + p['turn']))
                t.scale(p['sx'], p['sy'])
                places[name] = t
            return places[name]
        for b in sorted(self.bones, key=lambda b: poses[b['name']]['z']):
            shown, p = b.get('displays', ()), poses[b['name']]
            if not 0 <= p['show'] < len(shown) or p['a'] <= 0:
                continue
            d = shown[p['show']]
            c.save()
            c.transform(place(b['name']))
            if 'armature' in d:
                other = film_of(d['armature'])
                first = next(iter(other.moves))
                other.draw(c, first, time % max(.01, other.moves[first]['length']), alpha * p['a'] / 255)
            else:
                x, y, w, h, _, tx, ty, fw, fh = self.frames[d['frame']][:9]
                c.translate(tx - d.get('px', 0), ty - (fh - d.get('py', 0)))
                c.rectangle(0, 0, w, h)
                c.clip()
                c.set_operator(cairo.OPERATOR_ADD if b['name'].startswith('Light') else cairo.OPERATOR_OVER)
                c.set_source_surface(self.picture, -x, -y)
                c.paint_with_alpha(alpha * p['a'] / 255)
            c.restore()


@functools.cache
def film_of(id):
    return Film(id)


def film(id, names=(), moments=5, w=190, h=190, foot=34, shadow=False, scale=1.0, out=None):
    f = Film(id)
    names = [n for n in f.moves if not names or n in names]
    k = Canvas(w * moments + 60, h * len(names), 1 if scale == 1 else scale)
    c = k.c
    use(c, '#F0CD94')
    c.paint()
    for row, name in enumerate(names):
        length, loop = f.moves[name]['length'], f.moves[name].get('loop')
        y = (row + 1) * h - foot
        stroke(c, poly([(0, y), (w * moments + 60, y)], False), 'umber', .8, .5)
        text(c, '%s %.2f' % (name, length), 6, row * h + 12, 12, 'ink')
        for i in range(moments):
            t = length * i / (moments if loop else moments - 1)
            c.save()
            c.translate(60 + w * (i + .4), y)
            if shadow:
                use(c, 'ink'); c.push_group()
            f.draw(c, name, min(t, length))
            if shadow:
                c.mask(c.pop_group())
            c.restore()
            text(c, '%.2f' % t, 60 + w * (i + .4) - 10, y + 12, 10, 'umber')
    (k.s if scale != 1 else k.small()).write_to_png(look_at(out or id))


if __name__ == '__main__':
    film(sys.argv[1], sys.argv[2:])
