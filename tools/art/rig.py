"""Moves a puppet. It calculates a smooth movement from a few key poses: feet stay in place, hands hold the weapon, and
cloth follows with a delay.

A pose contains the turns of parts by name, as in Puppet: degrees clockwise, relative to the parent, but relative to the
stage for head, weapon and feet. It can also contain:
air      height above the ground; or `hip`, the height of the hip
dx       horizontal position of the hip; plant='N' or 'F' keeps the near or far foot where it was in the previous pose
turn     turns the whole body around its hip
hold     1: the far hand holds the weapon's shaft, at the distance `grip` from the near hand; 0: it lets go
aimN, aimF  turns of the upper arms relative to the stage instead of the torso
wind     lifts the cloth
face     -1 shows the figure from its other side; it turns round like a sheet of paper
squash   makes the figure wider and lower
"""
import numpy as np
from armature import *

RATE = 50                # samples per second
HELD = ('weapon2', 'shield')                          # parts that stay upright unless the pose says otherwise
AGAINST_STAGE = ('head', 'weapon', 'footN', 'footF', *HELD)
LIMBS = ('head', 'armN', 'armF', 'foreN', 'foreF')   # these turn aside when they touch the ground; others lift the body


def turned(x, y, deg):
    a = math.radians(deg)
    return x * math.cos(a) - y * math.sin(a), x * math.sin(a) + y * math.cos(a)


def smooth(ts, vs, at, loop=False):
    """Values at the times `at` on a smooth curve through the keys, which never overshoots them."""
    ts, vs = np.array(ts, float), np.array(vs, float)
    if len(ts) == 1:
        return np.full(len(at), vs[0])
    h = np.diff(ts)
    d = np.diff(vs) / h
    if loop:
        hl, dl = np.concatenate([[h[-1]], h, [h[0]]]), np.concatenate([[d[-1]], d, [d[0]]])
    else:
        hl, dl = np.concatenate([[1], h, [1]]), np.concatenate([[0], d, [0]])
    m = np.zeros(len(ts))
    for i in range(len(ts)):
        a, b = dl[i], dl[i + 1]
        if a * b > 0:
            w1, w2 = 2 * hl[i + 1] + hl[i], hl[i + 1] + 2 * hl[i]
            m[i] = (w1 + w2) / (w1 / a + w2 / b)
    i = np.clip(np.searchsorted(ts, at, 'right') - 1, 0, len(h) - 1)
    t = np.clip((at - ts[i]) / h[i], 0, 1)
    return (vs[i] * (2 * t**3 - 3 * t**2 + 1) + m[i] * h[i] * (t**3 - 2 * t**2 + t)
        + vs[i + 1] * (3 * t**2 - 2 * t**3) + m[i + 1] * h[i] * (t**3 - t**2))


def bent(dx, dy, a, b, way):
    """The turns of two joined limbs of lengths `a` and `b`, hanging at 0, whose end reaches (dx, dy). `way` -1 bends
    like a knee, 1 like an elbow."""
    d = min(max(math.hypot(dx, dy), abs(a - b) + .5), a + b - .01)
    at = math.degrees(math.atan2(-dx, dy))
    p = math.degrees(math.acos((a * a + d * d - b * b) / (2 * a * d)))
    q = math.degrees(math.acos((b * b + d * d - a * a) / (2 * b * d)))
    return at + way * p, -way * (p + q)


def limp(puppet, name, x, y, dx, dy, lap=3.5):
    """Cuts a piece of cloth in two at (x, y), across the direction (dx, dy), so that its end can swing separately."""
    p = puppet.parts[name]
    d = math.hypot(dx, dy)
    dx, dy = dx / d, dy / d

    def half(c, way, draw=p.draw):
        c.save()
        a, b, far = x - dx * lap * way, y - dy * lap * way, 400 * way
        poly([(a - dy * 400, b + dx * 400), (a + dy * 400, b - dx * 400),
            (a + dy * 400 + dx * far, b - dx * 400 + dy * far), (a - dy * 400 + dx * far, b + dx * 400 + dy * far)])(c)
        c.clip()
        draw(c)
        c.restore()
    end = type(p)(name + 'End', name, x, y, p.z - .1, lambda c: (c.translate(-x, -y), half(c, 1)), 0, p.sway)
    p.draw = lambda c: half(c, -1)
    puppet.parts[end.name] = end


IN_THE_AIR = ('hurtFloat', 'hurtFall', 'jumpUp', 'jumpDown')        # movements in which the game lifts the whole figure


def ground_shade(r):
    """A soft, flat shadow below the feet."""
    def f(c):
        c.scale(1, .2)
        halo(c, 0, 0, r, 'ink', .78, .4)
    return f


class Rig:
    def __init__(self, puppet, size=1.0):
        self.puppet, self.parts, self.size = puppet, puppet.parts, size
        self.order = []
        while len(self.order) < len(self.parts):
            self.order += [n for n,
                p in self.parts.items() if n not in self.order and (p.parent is None or p.parent in self.order)]
        self.legs = [s for s in 'NF' if 'foot' + s in self.parts]
        self.paws = [n for n in ('shinN', 'shinF', 'shin2N', 'shin2F') if n in self.parts and not self.legs]
        self.free = [n for n in self.parts if not any(n == b + s for b in ('leg', 'shin', 'foot') for s in self.legs)]
        self.corners = {}
        self.reach = {n: self.measure(p) for n, p in self.parts.items()}
        self.height = 68
        self.floats, self.thick = 0, 0               # height above the ground if it has no legs; half its thickness when it lies
        self.more = {}                               # alternative pictures of a part, by its name
        self.shade = 0                               # half the width of its own shadow, 0 for people, whose shadows the game draws

    def measure(self, part):
        """Direction and length from a part's pivot to its farthest corner, which determine how cloth hangs."""
        if not part.draw:
            return 0, 1, 10
        k, px, py = rendered(part.draw, over=1)
        s = k.s
        a = np.frombuffer(s.get_data(), np.uint8).reshape(s.get_height(), s.get_stride())[:, 3::4][:, :s.get_width()]
        ys, xs = np.nonzero(a > 128)
        if not len(xs):
            return 0, 1, 10
        xs, ys = xs - px, ys - (s.get_height() - py)
        r = np.hypot(xs, ys)
        far = r >= r.max() * .85
        x, y = xs[far].mean(), ys[far].mean()
        d = math.hypot(x, y) or 1
        corners = [(xs[k], ys[k]) for k in {int(np.argmax(xs * math.cos(a) + ys * math.sin(a))) for a in np.arange(0,
            TAU, TAU / 16)}]
        self.corners[part.name] = corners
        return x / d, y / d, d

    # ---- key poses

    def leg(self, pose, s):
        """The position of a leg's ankle relative to the hip, from the turns of a pose, and the height of its sole."""
        t = pose.get('turn', 0)
        thigh, shin, foot = self.parts['leg' + s], self.parts['shin' + s], self.parts['foot' + s]
        x, y = turned(thigh.x, thigh.y, t)
        a = t + pose.get('leg' + s, 0)
        dx, dy = turned(shin.x, shin.y, a)
        b = a + pose.get('shin' + s, 0)
        ex, ey = turned(foot.x, foot.y, b)
        x, y = x + dx + ex, y + dy + ey
        flat = pose.get('foot' + s, b)
        low = max(turned(px, self.puppet.sole, flat)[1] for px in (-4, 11))
        return x, y, flat, y + low

    def solved(self, poses):
        """Converts key poses to channels of numbers."""
        rows, before = [], None
        for pose in poses:
            row = {k: pose.get(k, 0) for k in (*self.free, 'turn', 'wind', 'hold', 'squash', 'air')}
            for k in HELD:
                row[k] = pose.get(k, row['turn'])
            for s in 'NF':
                if 'aim' + s in pose:
                    row['arm' + s] = pose['aim' + s] - pose.get('torso', 0) - pose.get('turn', 0)
            row['grip'], row['face'] = pose.get('grip', 26), pose.get('face', 1)
            legs = {s: self.leg(pose, s) for s in self.legs}
            low = max([l[3] for l in legs.values()] or [0])
            row['lifted'] = 0 if self.paws and 'hip' not in pose else 1
            if 'hip' in pose:
                low = max(pose['hip'] * (self.stand / 66 if self.legs else 1), self.thick)
            elif not self.legs:
                low = self.floats
            hx = pose.get('dx', 0)
            if pose.get('plant') and before and self.legs:
                hx = before['ax' + pose['plant']] - legs[pose['plant']][0]
            row['hx'], row['hy'] = hx, low + pose.get('air', 0)
            for s, (x, y, flat, _) in legs.items():
                row['ax' + s], row['ay' + s], row['foot' + s] = hx + x, row['hy'] - y, flat
            rows.append(row)
            before = row
        return rows

    @property
    def stand(self):
        """The height of the hip above straight legs."""
        return self.parts['shinN'].y + self.parts['footN'].y + self.puppet.sole + 1 if self.legs else 66

    # ---- a movement

    def movement(self, keys, length, loop=False, speed=0, calm=0, floor=True):
        """`keys` are [(time, pose)]. `speed` is the airstream on cloth while the figure runs, `calm` a light breeze.
        Returns the times, and for each part its positions and turns: {name: [(x, y, turn)]}, with the hip under
        None."""
        n = max(3, round(length * RATE) + 1)
        at = np.linspace(0, length, n)
        rows = self.solved([p for _, p in keys])
        ts = [t for t, _ in keys]
        ch = {k: smooth(ts, [r[k] for r in rows], at, loop) for k in rows[0]}
        if not speed:
            self.steps(rows, ts, at, ch)
        out = {None: []}
        world = []
        for i in range(n):
            c = {k: v[i] for k, v in ch.items()}
            world.append(self.skeleton(c, out, floor))
        self.cloth(out, world, at, ch, loop, speed, calm, length, floor)
        return at, out

    def steps(self, rows, ts, at, ch):
        """Lifts a foot while it moves to another place."""
        for s in self.legs:
            for a, b, t0, t1 in zip(rows, rows[1:], ts, ts[1:]):
                way = abs(b['ax' + s] - a['ax' + s])
                if way > 8:
                    ch['ay' + s] += min(9, way * .2) * np.sin(np.pi * np.clip((at - t0) / (t1 - t0), 0, 1))

    def skeleton(self, c, out, floor):
        """Calculates all parts that don't move by themselves. Returns the position and turn of every part on the
        stage."""
        hy = c['hy']
        for s in self.legs:          # the hip gives way if a leg is too short to keep its foot on the ground
            thigh, full = self.parts['leg' + s], self.parts['shin' + s].y + self.parts['foot' + s].y - .3
            x, y = turned(thigh.x, thigh.y, c['turn'])
            ax, ay = c['ax' + s] - c['hx'] - x, c['ay' + s]
            if ay < self.puppet.sole + 4 and abs(ax) < full and hy - y - ay > math.sqrt(full**2 - ax**2):
                hy = y + ay + math.sqrt(full**2 - ax**2)
        stage = {None: (c['hx'], -hy, c['turn'])}
        turns = {}
        for s in self.legs:
            thigh = self.parts['leg' + s]
            x, y = turned(thigh.x, thigh.y, c['turn'])
            a, b = bent(c['ax' + s] - c['hx'] - x, hy - c['ay' + s] - y, self.parts['shin' + s].y,
                self.parts['foot' + s].y, -1)
            turns['leg' + s], turns['shin' + s] = a - c['turn'], b
        for k in self.free:
            turns[k] = c[k]
        for n in self.order:
            p = self.parts[n]
            x, y, t = stage[p.parent]
            dx, dy = turned(p.x, p.y, t)
            v = turns.get(n, 0)
            if n in AGAINST_STAGE:
                v = c.get(n, 0) - t - p.turn
            if p.follow:
                legs = [turns.get('legN', 0), turns.get('legF', 0)]
                v += (max(legs) if p.follow > 0 else min(legs)) * abs(p.follow)
            if floor and (n in LIMBS or n == 'weapon' and abs(c['turn']) > 45):
                v = self.above_ground(n, t + v + p.turn, y + dy) - t - p.turn
            stage[n] = (x + dx, y + dy, t + v + p.turn)
            turns[n] = v
        if self.paws:                # the figure stands on its lowest paw
            low = max(stage[n][1] + turned(px, self.puppet.sole, stage[n][2])[1] for n in self.paws for px in (-5,
                12)) + c['air']
            low *= 1 - c['lifted']
            stage = {n: (x, y - low, t) for n, (x, y, t) in stage.items()}
            hy += low
        if floor:
            sunk = max([self.depth(n, *stage[n][1:]) for n in self.order if n not in LIMBS and n != 'weapon'
                and not self.parts[n].sway] or [0]) - 3
            if sunk > 0:
                stage = {n: (x, y - sunk, t) for n, (x, y, t) in stage.items()}
                hy += sunk
        if c['hold'] > .01 and 'weapon' in stage and 'armF' in stage:
            self.hold(c, stage, turns)
        for n in self.order:
            out.setdefault(n, []).append((0, 0, turns.get(n, 0)))
        out[None].append((c['hx'], hy, c['turn'], self.paper(c['face']) * (1 + c['squash']), 1 - c['squash']))
        return stage

    @staticmethod
    def paper(face):
        """The width of a figure that turns round like paper. It passes its edge quickly, so that it never looks like a
        bare line."""
        return math.copysign(max(.3, abs(face)**.6), face)

    def hold(self, c, stage, turns):
        """Moves the far hand to the weapon's shaft, as close as the arm can reach."""
        arm, fore = self.parts['armF'], self.parts['foreF']
        sx, sy, st = stage['armF'][0], stage['armF'][1], stage[arm.parent][2]
        wx, wy, wt = stage['weapon']
        ux, uy = turned(0, -1, wt)
        full = fore.y + 20
        mid = (sx - wx) * ux + (sy - wy) * uy
        off = abs((sx - wx) * uy - (sy - wy) * ux)
        slack = math.sqrt(max(0, full**2 - off**2)) * .97
        at = min(max(c['grip'], mid - slack), mid + slack)
        a, b = bent(wx + ux * at - sx, wy + uy * at - sy, fore.y, 20, 1)
        a -= st
        k = c['hold']
        turns['armF'] = c['armF'] + (math.remainder(a - c['armF'], 360)) * k
        turns['foreF'] = c['foreF'] + (math.remainder(b - c['foreF'], 360)) * k
        for n in ('armF', 'foreF'):
            p = self.parts[n]
            x, y, t = stage[p.parent]
            dx, dy = turned(p.x, p.y, t)
            stage[n] = (x + dx, y + dy, t + turns[n] + p.turn)

    def cloth(self, out, world, at, ch, loop, speed, calm, length, floor):
        """Ribbons, feathers and capes. They swing like pendulums behind the part to which they belong, and lie down on
        the ground."""
        n, dt = len(at), at[1] - at[0]
        for place, name in enumerate([k for k in self.order if self.parts[k].sway]):
            p, (ux, uy, _) = self.parts[name], self.reach[name]
            soft = min(1, abs(p.sway))
            w, damp, keep = 21 - 8 * soft, .3 + .1 * soft, 1 - .7 * soft
            end = p.parent in self.parts and bool(self.parts[p.parent].sway)
            flap = (calm * 1.2 + min(14, speed / 22)) * soft * (1.5 if end else 1)
            beats = max(1, round(length / (.3 if speed else 1.2)))
            base = [out[name][i][2] for i in range(n)]
            piv = np.array([self.pivot(world[i], p) for i in range(n)])
            v = np.gradient(piv[:, :2], dt, axis=0) if not loop else np.gradient(np.vstack([piv[-2:-1, :2], piv[:, :2],
                piv[1:2, :2]]), dt, axis=0)[1:-1]
            angle = speed_of = placed = None
            turns = np.zeros(n)
            for lap in range(4 if loop else 1):
                for i in range(n):
                    x, y, t = piv[i]
                    still = p.turn + base[i] + t * keep                                # angle at rest
                    still += p.sway * ch['wind'][i] + flap * math.sin(TAU * beats * at[i] / length - place * .9 - (1.6 if end else 0))
                    if angle is None:
                        angle, speed_of = still, 0.0
                    dx, dy = turned(ux, uy, angle)
                    fx, fy = -(v[i][0] + speed), -v[i][1]
                    push = 95 * soft * math.tanh((dx * fy - dy * fx) / 400)
                    for _ in range(2):
                        speed_of += (w * w * (still + push - angle) - 2 * damp * w * speed_of) * dt / 2
                        angle += speed_of * dt / 2
                    rest = t + p.turn + base[i]
                    bound = 26 if end else 75
                    angle = rest + bound * math.tanh((angle - rest) / bound)
                    if floor:
                        lies = self.above_ground(name, angle, y, rest)
                        if lies != angle:        # cloth on the ground stops swinging
                            speed_of = 0.0
                        before = lies if placed is None else placed
                        angle = placed = before + max(-1200 * dt, min(1200 * dt, lies - before))
                    turns[i] = angle - t - p.turn
            if loop:
                turns += (turns[0] - turns[-1]) * np.linspace(0, 1, n)
            out[name] = [(0, 0, v) for v in turns]
            for i in range(n):
                x, y, t = piv[i]
                world[i][name] = (x, y, t + p.turn + turns[i])

    def pivot(self, stage, p):
        x, y, t = stage[p.parent]
        dx, dy = turned(p.x, p.y, t)
        return x + dx, y + dy, t

    def depth(self, name, y, angle):
        """How far a piece reaches below the ground."""
        s, c = math.sin(math.radians(angle)), math.cos(math.radians(angle))
        return max((y + px * s + py * c for px, py in self.corners.get(name, ())), default=0)

    def above_ground(self, name, angle, y, rest=None):
        """Turns a piece so that only a little of it is below the ground, but avoids large turns for small corrections.
        Cloth falls to the side on which it would come to rest."""
        if self.depth(name, y, angle) < 3:
            return angle
        return min((angle + way * k for way in (1, -1) for k in range(0, 100, 2)),
            key=lambda a: 6 * max(3, self.depth(name, y, a)) + abs(a - angle)
                + (0 if rest is None else .3 * abs(a - rest)))

    # ---- writing the armature file

    def exported(self, id, moves, places=()):
        """Writes the armature file of the figure. `moves` is {name: dict(keys=[(time, pose)], length=, loop=, ...)}.
        `places` are bones for attaching things: (name, parent, x, y, before). A movement can have `hides`, the names of
        places whose things are invisible meanwhile."""
        k = self.size
        a = Armature(id)
        if self.shade:
            a.bone('shade', None, pictures=[ground_shade(self.shade * k)])
        a.bone('hip', None, 0, self.height * k)
        for p in sorted(self.parts.values(), key=lambda p: p.z):
            for name, parent, x, y, before in places:
                if before == p.name and parent in self.parts:
                    a.bone(name, parent, x * k, y * k)
            a.bone(p.name, p.parent or 'hip', p.x * k, -p.y * k, p.turn,
                [lambda c, draw=draw: (c.scale(k, k), draw(c)) for draw in (p.draw,
                    *self.more.get(p.name, ())) if draw])
        for name, parent, x, y, before in places:
            if before is None and parent in self.parts:
                a.bone(name, parent, x * k, y * k)
        for name, m in moves.items():
            m = dict(m)
            blend, events = m.pop('blend', .06), m.pop('events', ())
            shows, hides = m.pop('shows', {}), m.pop('hides', ())
            at, tracks = self.movement(**m)
            keys = {n or 'hip': self.keys(n, at, v, k, shows.get(n)) for n, v in tracks.items()}
            if any(b['name'] == 'chibang_duiwei' for b in a.bones):
                keys['chibang_duiwei'] = self.wings(at, tracks)
            keys |= {place: [dict(t=0, a=0)] for place in hides}
            if self.shade and name in IN_THE_AIR:
                keys['shade'] = [dict(t=0, a=0)]
            a.move(name, m['length'], keys, m.get('loop', False), blend, events)
        a.save()
        return a

    def wings(self, at, tracks):
        """Wings move with the torso. When it lies, they spread over the ground instead of sinking into it."""
        lean = np.array([hip[2] + torso[2] for hip, torso in zip(tracks[None], tracks['torso'])])
        turn = -lean * np.clip((abs(lean) - 30) / 50, 0, 1)
        return [dict(t=at[i], ease=ease, turn=turn[i]) for i, ease in fitted(at, turn[:, None], np.array([3.]))]

    def keys(self, name, at, track, k, shows=None):
        v = np.array(track, float)
        if name is None:
            v = v * (k, k, 1, 1, 1) - (0, self.height * k, 0, 0, 0)
            allowed = np.array((.5, .5, .8, .02, .01))
        else:
            cloth = self.parts[name].sway
            allowed = np.array((1, 1, max(.7, min(3, 85 / max(20, self.reach[name][2]))) * (1.7 if cloth else 1)))
        v[:, 2] = np.degrees(np.unwrap(np.radians(v[:, 2])))
        v[:, 2] -= 360 * round(v[0, 2] / 360)
        channels = ('x', 'y', 'turn', 'sx', 'sy')
        if shows:                            # (from, to, display); -1 hides the part
            shown = np.zeros(len(at))
            for t0, t1, display in shows:
                shown[(at >= t0 - .001) & (at < t1)] = display
            v = np.hstack([v, shown[:, None]])
            allowed, channels = np.append(allowed, .01), ('x', 'y', 'turn', 'show')
        # A figure that turns round skips the moment in which it would be a bare line.
        edges = [0, *(np.nonzero(np.diff(np.sign(v[:, 3])))[0] + 1 if name is None else ()), len(at)]
        keys = []
        for a, b in zip(edges, edges[1:]):
            if keys:
                keys[-1]['ease'] = 'hold'
            keys += [dict(t=at[a + i], ease=ease, **dict(zip(channels, v[a + i])))
                for i, ease in fitted(at[a:b], v[a:b], allowed)]
        return keys
