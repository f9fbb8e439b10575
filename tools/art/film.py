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
        self.bones = {bone['name']: bone for bone in data['bones']}
        self.depths = {name: i for i, name in enumerate(self.bones)}
        self.moves = {move['name']: move for move in data['movements']}
        self.picture = stored(folder / ('%s0.png' % id))
        listing = (folder / ('%s0.plist' % id)).read_text()
        self.frames = {name: [int(number) for number in numbers.split()] for name, numbers in
            re.findall(r'<key>([^<]*)</key><string>([-\d ]+)</string>', listing)}

    def pose(self, move, bone, time):
        """The place of a bone at this time, between two keys."""
        keys = move['bones'].get(bone)
        if not keys:
            return dict(REST, show=0, z=self.depths[bone])
        next_index = next((i for i, key in enumerate(keys) if key['t'] > time), len(keys))
        key, next_key = keys[max(0, next_index - 1)], keys[min(len(keys) - 1, next_index)]
        share = 0
        if key is not next_key:
            share = EASE[key.get('ease', 'linear')]((time - key['t']) / (next_key['t'] - key['t']))
        pose = {channel: key.get(channel, rest) + (next_key.get(channel, rest) - key.get(channel, rest)) * share
            for channel, rest in REST.items()}
        return dict(pose, show=key.get('show', 0), z=key.get('z', self.depths[bone]))

    def draw(self, c, move, time, alpha=1.0):
        poses = {name: self.pose(self.moves[move], name, time) for name in self.bones}
        for name in sorted(self.bones, key=lambda name: poses[name]['z']):
            displays, pose = self.bones[name].get('displays', ()), poses[name]
            if not 0 <= pose['show'] < len(displays) or pose['a'] <= 0:
                continue
            display = displays[pose['show']]
            opacity = alpha * pose['a'] / 255
            c.save()
            c.transform(self.place(name, poses))
            if 'armature' in display:
                attached = film_of(display['armature'])
                first_move = next(iter(attached.moves))
                length = max(.01, attached.moves[first_move]['length'])
                attached.draw(c, first_move, time % length, opacity)
            else:
                self.draw_frame(c, display, opacity, is_light=name.startswith('Light'))
            c.restore()

    def place(self, name, poses):
        """The position, turn and size of a bone on the stage."""
        bone, pose = self.bones[name], poses[name]
        matrix = cairo.Matrix(*self.place(bone['parent'], poses)) if bone.get('parent') else cairo.Matrix()
        matrix.translate(bone.get('x', 0) + pose['x'], -bone.get('y', 0) - pose['y'])
        matrix.rotate(math.radians(bone.get('turn', 0) + pose['turn']))
        matrix.scale(pose['sx'], pose['sy'])
        return matrix

    def draw_frame(self, c, display, opacity, is_light):
        x, y, width, height, _, trimmed_left, trimmed_top, _, whole_height = self.frames[display['frame']][:9]
        c.translate(trimmed_left - display.get('px', 0), trimmed_top - (whole_height - display.get('py', 0)))
        c.rectangle(0, 0, width, height)
        c.clip()
        c.set_operator(cairo.OPERATOR_ADD if is_light else cairo.OPERATOR_OVER)
        c.set_source_surface(self.picture, -x, -y)
        c.paint_with_alpha(opacity)


@functools.cache
def film_of(id):
    return Film(id)


def film(id, names=(), moments=5, w=190, h=190, foot=34, shadow=False, scale=1.0, out=None):
    """Draws a row with `moments` snapshots for each movement. A snapshot has the size w, h, and the ground is `foot`
    above its lower edge. With `shadow`, the figure is dark."""
    figure = Film(id)
    names = [name for name in figure.moves if not names or name in names]
    margin = 60
    canvas = Canvas(w * moments + margin, h * len(names), 1 if scale == 1 else scale)
    c = canvas.c
    use(c, '#F0CD94')
    c.paint()
    for row, name in enumerate(names):
        length, loop = figure.moves[name]['length'], figure.moves[name].get('loop')
        ground = (row + 1) * h - foot
        stroke(c, poly([(0, ground), (w * moments + margin, ground)], False), 'umber', .8, .5)
        text(c, '%s %.2f' % (name, length), 6, row * h + 12, 12, 'ink')
        for i in range(moments):
            time = length * i / (moments if loop else moments - 1)
            x = margin + w * (i + .4)
            c.save()
            c.translate(x, ground)
            if shadow:
                use(c, 'ink')
                c.push_group()
            figure.draw(c, name, min(time, length))
            if shadow:
                c.mask(c.pop_group())
            c.restore()
            text(c, '%.2f' % time, x - 10, ground + 12, 10, 'umber')
    (canvas.s if scale != 1 else canvas.small()).write_to_png(look_at(out or id))


if __name__ == '__main__':
    film(sys.argv[1], sys.argv[2:])
