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
IN_THE_AIR = ('hurtFloat', 'hurtFall', 'jumpUp', 'jumpDown')        # movements in which the game lifts the whole figure

HEEL_AND_TOE = (-4, 11)        # their distances from the ankle
PAW_ENDS = (-5, 12)            # the same for the paws of animals
FOREARM = 20                   # from the elbow to the hand
POSE_HIP = 66                  # the height of the hip for which the value `hip` of poses is written
SINKS = 3                      # how far a part may reach below the ground before it is corrected


def turned(x, y, degrees):
    angle = math.radians(degrees)
    return x * math.cos(angle) - y * math.sin(angle), x * math.sin(angle) + y * math.cos(angle)


def smooth(key_times, key_values, times, loop=False):
    """Values at `times` on a smooth curve through the keys, which never overshoots them."""
    key_times, key_values = np.array(key_times, float), np.array(key_values, float)
    if len(key_times) == 1:
        return np.full(len(times), key_values[0])

    # Between key i and the next one, the curve takes spans[i] seconds, with the average slope slopes[i]. The longer
    # lists begin with the values before the first key, and end with those after the last one.
    spans = np.diff(key_times)
    slopes = np.diff(key_values) / spans
    if loop:
        all_spans = np.concatenate([[spans[-1]], spans, [spans[0]]])
        all_slopes = np.concatenate([[slopes[-1]], slopes, [slopes[0]]])
    else:
        all_spans = np.concatenate([[1], spans, [1]])
        all_slopes = np.concatenate([[0], slopes, [0]])

    tangents = np.zeros(len(key_times))
    for i in range(len(key_times)):
        slope_before, slope_after = all_slopes[i], all_slopes[i + 1]
        if slope_before * slope_after > 0:      # otherwise the curve is flat at this key
            weight_before = 2 * all_spans[i + 1] + all_spans[i]
            weight_after = all_spans[i + 1] + 2 * all_spans[i]
            tangents[i] = (weight_before + weight_after) / (weight_before / slope_before + weight_after / slope_after)

    # The usual cubic curve through two keys with given tangents; `t` runs from 0 at the first key to 1 at the second.
    i = np.clip(np.searchsorted(key_times, times, 'right') - 1, 0, len(spans) - 1)
    t = np.clip((times - key_times[i]) / spans[i], 0, 1)
    return (key_values[i] * (2 * t**3 - 3 * t**2 + 1) + tangents[i] * spans[i] * (t**3 - 2 * t**2 + t)
        + key_values[i + 1] * (3 * t**2 - 2 * t**3) + tangents[i + 1] * spans[i] * (t**3 - t**2))


def bent(dx, dy, upper, lower, way):
    """The turns of two joined limbs with the lengths `upper` and `lower`, hanging at 0, whose end reaches (dx, dy).
    `way` -1 bends like a knee, 1 like an elbow."""
    distance = min(max(math.hypot(dx, dy), abs(upper - lower) + .5), upper + lower - .01)
    direction = math.degrees(math.atan2(-dx, dy))
    # The angles at both ends of the triangle between the two limbs and the line to the target
    at_start = math.degrees(math.acos((upper * upper + distance * distance - lower * lower) / (2 * upper * distance)))
    at_end = math.degrees(math.acos((lower * lower + distance * distance - upper * upper) / (2 * lower * distance)))
    return direction + way * at_start, -way * (at_start + at_end)


def limp(puppet, name, x, y, dx, dy, lap=3.5):
    """Cuts a piece of cloth in two at (x, y), across the direction (dx, dy), so that its end can swing separately. The
    two halves overlap by `lap` at each side of the cut."""
    part = puppet.parts[name]
    draw_whole = part.draw
    length = math.hypot(dx, dy)
    dx, dy = dx / length, dy / length
    wide = 400        # more than any piece of cloth

    def draw_half(c, way):
        """`way` is 1 for the half in the direction (dx, dy), -1 for the other."""
        c.save()
        cut_x, cut_y, far = x - dx * lap * way, y - dy * lap * way, wide * way
        poly([(cut_x - dy * wide, cut_y + dx * wide), (cut_x + dy * wide, cut_y - dx * wide),
            (cut_x + dy * wide + dx * far, cut_y - dx * wide + dy * far),
            (cut_x - dy * wide + dx * far, cut_y + dx * wide + dy * far)])(c)
        c.clip()
        draw_whole(c)
        c.restore()

    def draw_end(c):
        c.translate(-x, -y)
        draw_half(c, 1)

    end = type(part)(name + 'End', name, x, y, part.z - .1, draw_end, 0, part.sway)
    part.draw = lambda c: draw_half(c, -1)
    puppet.parts[end.name] = end


def ground_shade(r):
    """A soft, flat shadow below the feet."""
    def f(c):
        c.scale(1, .2)
        halo(c, 0, 0, r, 'ink', .78, .4)
    return f


def raised(stage, height):
    """The positions of all parts after the figure has been lifted."""
    return {name: (x, y - height, turn) for name, (x, y, turn) in stage.items()}


class Cloth:
    """A piece of cloth that swings like a pendulum. `softness` is 0 to 1."""

    def __init__(self, softness, angle):
        self.frequency, self.damping = 21 - 8 * softness, .3 + .1 * softness
        self.angle, self.speed = angle, 0.0

    def swing(self, goal, seconds):
        """Moves towards the angle `goal`, in two steps because one would be too inexact."""
        for _ in range(2):
            self.speed += (self.frequency * self.frequency * (goal - self.angle)
                - 2 * self.damping * self.frequency * self.speed) * seconds / 2
            self.angle += self.speed * seconds / 2


class Rig:
    def __init__(self, puppet, size=1.0):
        self.puppet, self.parts, self.size = puppet, puppet.parts, size
        self.order = self.parents_first()
        self.legs = [side for side in 'NF' if 'foot' + side in self.parts]
        self.paws = [name for name in ('shinN', 'shinF', 'shin2N', 'shin2F') if name in self.parts and not self.legs]
        leg_parts = [part + side for part in ('leg', 'shin', 'foot') for side in self.legs]
        self.free = [name for name in self.parts if name not in leg_parts]
        self.corners = {}
        self.reach = {name: self.measure(part) for name, part in self.parts.items()}
        self.height = 68
        self.floats = 0        # height above the ground if it has no legs
        self.thick = 0         # half its thickness when it lies
        self.more = {}         # alternative pictures of a part, by its name
        self.shade = 0         # half the width of its own shadow, 0 for people, whose shadows the game draws

    def parents_first(self):
        """The names of all parts, each after the part to which it belongs."""
        order = []
        while len(order) < len(self.parts):
            order += [name for name, part in self.parts.items()
                if name not in order and (part.parent is None or part.parent in order)]
        return order

    def measure(self, part):
        """Direction and length from a part's pivot to its farthest corner, which determine how cloth hangs. Also
        remembers the part's corners."""
        nothing = 0, 1, 10
        if not part.draw:
            return nothing
        canvas, origin_x, origin_y = rendered(part.draw, over=1)
        surface = canvas.s
        width, height, stride = surface.get_width(), surface.get_height(), surface.get_stride()
        alpha = np.frombuffer(surface.get_data(), np.uint8).reshape(height, stride)[:, 3::4][:, :width]
        ys, xs = np.nonzero(alpha > 128)
        if not len(xs):
            return nothing
        xs, ys = xs - origin_x, ys - (height - origin_y)

        # The corners are the outermost pixels in 16 directions.
        outermost = {int(np.argmax(xs * math.cos(a) + ys * math.sin(a))) for a in np.arange(0, TAU, TAU / 16)}
        self.corners[part.name] = [(xs[i], ys[i]) for i in outermost]

        distances = np.hypot(xs, ys)
        is_far = distances >= distances.max() * .85
        x, y = xs[is_far].mean(), ys[is_far].mean()
        length = math.hypot(x, y) or 1
        return x / length, y / length, length

    # ---- key poses

    def leg(self, pose, side):
        """The position of a leg's ankle relative to the hip, from the turns of a pose, the turn of its foot, and the
        height of its sole."""
        thigh, shin, foot = self.parts['leg' + side], self.parts['shin' + side], self.parts['foot' + side]
        body_turn = pose.get('turn', 0)
        thigh_turn = body_turn + pose.get('leg' + side, 0)
        shin_turn = thigh_turn + pose.get('shin' + side, 0)
        foot_turn = pose.get('foot' + side, shin_turn)

        hip_x, hip_y = turned(thigh.x, thigh.y, body_turn)
        knee_dx, knee_dy = turned(shin.x, shin.y, thigh_turn)
        ankle_dx, ankle_dy = turned(foot.x, foot.y, shin_turn)
        x, y = hip_x + knee_dx + ankle_dx, hip_y + knee_dy + ankle_dy
        sole = max(turned(end, self.puppet.sole, foot_turn)[1] for end in HEEL_AND_TOE)
        return x, y, foot_turn, y + sole

    def hip_above_ground(self, pose, legs):
        """The height of the hip in a pose that stands on the ground. `legs` are the results of `leg`."""
        if 'hip' in pose:
            return max(pose['hip'] * (self.standing_hip / POSE_HIP if self.legs else 1), self.thick)
        if not self.legs:
            return self.floats
        return max(sole for _, _, _, sole in legs.values())

    def to_channels(self, poses):
        """Converts key poses to channels of numbers: a dictionary for each pose, all with the same keys."""
        rows, previous = [], None
        for pose in poses:
            row = {name: pose.get(name, 0) for name in (*self.free, 'turn', 'wind', 'hold', 'squash', 'air')}
            for name in HELD:
                row[name] = pose.get(name, row['turn'])
            for side in 'NF':
                if 'aim' + side in pose:
                    row['arm' + side] = pose['aim' + side] - pose.get('torso', 0) - pose.get('turn', 0)
            row['grip'], row['face'] = pose.get('grip', 26), pose.get('face', 1)
            row['lifted'] = 0 if self.paws and 'hip' not in pose else 1       # 0 if the figure stands on its paws

            legs = {side: self.leg(pose, side) for side in self.legs}
            planted = pose.get('plant')
            if planted and previous and self.legs:
                row['hip_x'] = previous['ankle_x' + planted] - legs[planted][0]
            else:
                row['hip_x'] = pose.get('dx', 0)
            row['hip_y'] = self.hip_above_ground(pose, legs) + pose.get('air', 0)
            for side, (x, y, foot_turn, _) in legs.items():
                row['ankle_x' + side], row['ankle_y' + side] = row['hip_x'] + x, row['hip_y'] - y
                row['foot' + side] = foot_turn
            rows.append(row)
            previous = row
        return rows

    @property
    def standing_hip(self):
        """The height of the hip above straight legs."""
        return self.parts['shinN'].y + self.parts['footN'].y + self.puppet.sole + 1 if self.legs else POSE_HIP

    # ---- a movement

    def movement(self, keys, length, loop=False, speed=0, calm=0, floor=True):
        """`keys` are [(time, pose)]. `speed` is the airstream on cloth while the figure runs, `calm` a light breeze.
        Returns the times, and for each part its positions and turns: {name: [(x, y, turn)]}, with the hip under
        None."""
        count = max(3, round(length * RATE) + 1)
        times = np.linspace(0, length, count)
        rows = self.to_channels([pose for _, pose in keys])
        key_times = [time for time, _ in keys]
        channels = {name: smooth(key_times, [row[name] for row in rows], times, loop) for name in rows[0]}
        if not speed:
            self.lift_feet(rows, key_times, times, channels)

        tracks = {None: []}
        stages = []
        for i in range(count):
            moment = {name: values[i] for name, values in channels.items()}
            stages.append(self.skeleton(moment, tracks, floor))
        self.move_cloth(tracks, stages, times, channels['wind'], loop, speed, calm, floor)
        return times, tracks

    def lift_feet(self, rows, key_times, times, channels):
        """Lifts a foot while it moves to another place."""
        for side in self.legs:
            for row, next_row, start, end in zip(rows, rows[1:], key_times, key_times[1:]):
                distance = abs(next_row['ankle_x' + side] - row['ankle_x' + side])
                if distance > 8:
                    share = np.clip((times - start) / (end - start), 0, 1)
                    channels['ankle_y' + side] += min(9, distance * .2) * np.sin(np.pi * share)

    def skeleton(self, moment, tracks, floor):
        """Calculates all parts that don't move by themselves, and adds them to `tracks`. `moment` contains the value of
        each channel. Returns the position and turn of every part on the stage."""
        hip_y = self.reachable_hip(moment)
        turns = {**self.leg_turns(moment, hip_y), **{name: moment[name] for name in self.free}}
        stage = self.placed(moment, hip_y, turns, floor)

        if self.paws:                # the figure stands on its lowest paw
            lowest = max(stage[paw][1] + turned(end, self.puppet.sole, stage[paw][2])[1]
                for paw in self.paws for end in PAW_ENDS) + moment['air']
            lowest *= 1 - moment['lifted']
            stage = raised(stage, lowest)
            hip_y += lowest
        if floor:
            body = [name for name in self.order
                if name not in LIMBS and name != 'weapon' and not self.parts[name].sway]
            sunk = max([self.depth(name, *stage[name][1:]) for name in body] or [0]) - SINKS
            if sunk > 0:
                stage = raised(stage, sunk)
                hip_y += sunk
        if moment['hold'] > .01 and 'weapon' in stage and 'armF' in stage:
            self.hold_shaft(moment, stage, turns)

        for name in self.order:
            tracks.setdefault(name, []).append((0, 0, turns.get(name, 0)))
        width = self.paper(moment['face']) * (1 + moment['squash'])
        tracks[None].append((moment['hip_x'], hip_y, moment['turn'], width, 1 - moment['squash']))
        return stage

    def reachable_hip(self, moment):
        """The height of the hip. It gives way if a leg is too short to keep its foot on the ground."""
        hip_y = moment['hip_y']
        for side in self.legs:
            thigh = self.parts['leg' + side]
            longest = self.parts['shin' + side].y + self.parts['foot' + side].y - .3
            x, y = turned(thigh.x, thigh.y, moment['turn'])
            dx, ankle_y = moment['ankle_x' + side] - moment['hip_x'] - x, moment['ankle_y' + side]
            is_on_ground = ankle_y < self.puppet.sole + 4
            if is_on_ground and abs(dx) < longest and hip_y - y - ankle_y > math.sqrt(longest**2 - dx**2):
                hip_y = y + ankle_y + math.sqrt(longest**2 - dx**2)
        return hip_y

    def leg_turns(self, moment, hip_y):
        """The turns of thighs and shins with which the feet reach their places."""
        turns = {}
        for side in self.legs:
            thigh = self.parts['leg' + side]
            x, y = turned(thigh.x, thigh.y, moment['turn'])
            thigh_turn, shin_turn = bent(moment['ankle_x' + side] - moment['hip_x'] - x,
                hip_y - moment['ankle_y' + side] - y, self.parts['shin' + side].y, self.parts['foot' + side].y, -1)
            turns['leg' + side], turns['shin' + side] = thigh_turn - moment['turn'], shin_turn
        return turns

    def placed(self, moment, hip_y, turns, floor):
        """The position and turn of every part on the stage. Corrects `turns`, which are relative to the parents."""
        stage = {None: (moment['hip_x'], -hip_y, moment['turn'])}
        for name in self.order:
            part = self.parts[name]
            x, y, parent_turn = self.pivot(stage, part)
            turn = turns.get(name, 0)
            if name in AGAINST_STAGE:
                turn = moment.get(name, 0) - parent_turn - part.turn
            if part.follow:
                legs = [turns.get('legN', 0), turns.get('legF', 0)]
                turn += (max(legs) if part.follow > 0 else min(legs)) * abs(part.follow)
            is_lying = abs(moment['turn']) > 45
            if floor and (name in LIMBS or name == 'weapon' and is_lying):
                turn = self.above_ground(name, parent_turn + turn + part.turn, y) - parent_turn - part.turn
            stage[name] = (x, y, parent_turn + turn + part.turn)
            turns[name] = turn
        return stage

    @staticmethod
    def paper(face):
        """The width of a figure that turns round like paper. It passes its edge quickly, so that it never looks like a
        bare line."""
        return math.copysign(max(.3, abs(face)**.6), face)

    def hold_shaft(self, moment, stage, turns):
        """Moves the far hand to the weapon's shaft, as close as the arm can reach."""
        arm, fore = self.parts['armF'], self.parts['foreF']
        shoulder_x, shoulder_y, _ = stage['armF']
        weapon_x, weapon_y, weapon_turn = stage['weapon']
        shaft_x, shaft_y = turned(0, -1, weapon_turn)       # its direction

        # `nearest` is the point of the shaft closest to the shoulder, `slack` how far from it the hand can hold the
        # shaft. Both are measured along the shaft.
        dx, dy = shoulder_x - weapon_x, shoulder_y - weapon_y
        nearest = dx * shaft_x + dy * shaft_y
        off = abs(dx * shaft_y - dy * shaft_x)
        slack = math.sqrt(max(0, (fore.y + FOREARM)**2 - off**2)) * .97
        grip = min(max(moment['grip'], nearest - slack), nearest + slack)

        arm_turn, fore_turn = bent(weapon_x + shaft_x * grip - shoulder_x, weapon_y + shaft_y * grip - shoulder_y,
            fore.y, FOREARM, 1)
        arm_turn -= stage[arm.parent][2]
        for name, holding_turn in (('armF', arm_turn), ('foreF', fore_turn)):
            turns[name] = moment[name] + math.remainder(holding_turn - moment[name], 360) * moment['hold']
            part = self.parts[name]
            x, y, parent_turn = self.pivot(stage, part)
            stage[name] = (x, y, parent_turn + turns[name] + part.turn)

    def move_cloth(self, tracks, stages, times, wind, loop, speed, calm, floor):
        """Ribbons, feathers and capes. They swing like pendulums behind the part to which they belong, and lie down on
        the ground."""
        length = times[-1]
        for number, name in enumerate([name for name in self.order if self.parts[name].sway]):
            part = self.parts[name]
            softness = min(1, abs(part.sway))
            is_end = part.parent in self.parts and bool(self.parts[part.parent].sway)       # hangs from other cloth
            pivots = np.array([self.pivot(stage, part) for stage in stages])

            # The angle at which the cloth would hang still in the wind
            inertia = 1 - .7 * softness
            flutter = (calm * 1.2 + min(14, speed / 22)) * softness * (1.5 if is_end else 1)
            waves = max(1, round(length / (.3 if speed else 1.2)))
            hanging = []
            for i, (_, _, turn) in enumerate(tracks[name]):
                wave = math.sin(TAU * waves * times[i] / length - number * .9 - (1.6 if is_end else 0))
                hanging.append(part.turn + turn + pivots[i][2] * inertia + (part.sway * wind[i] + flutter * wave))

            resting = [pivots[i][2] + part.turn + turn for i, (_, _, turn) in enumerate(tracks[name])]
            turns = self.swinging(name, pivots, hanging, resting, times[1] - times[0], softness, 26 if is_end else 75,
                loop, speed, floor)
            tracks[name] = [(0, 0, turn) for turn in turns]
            for stage, turn, (x, y, parent_turn) in zip(stages, turns, pivots):
                stage[name] = (x, y, parent_turn + part.turn + turn)

    def swinging(self, name, pivots, hanging, resting, seconds, softness, widest, loop, speed, floor):
        """The turns of a piece of cloth relative to its parent. For each sample, `hanging` is the angle to which the
        cloth is drawn, and `resting` the one from which it never turns away by more than `widest`."""
        part, (end_x, end_y, _) = self.parts[name], self.reach[name]
        velocities = self.velocities(pivots, seconds, loop)
        cloth, placed = Cloth(softness, hanging[0]), None
        turns = np.zeros(len(pivots))
        for _ in range(4 if loop else 1):       # the swing of a loop repeats itself after a few rounds
            for i, (_, y, parent_turn) in enumerate(pivots):
                dx, dy = turned(end_x, end_y, cloth.angle)
                air_x, air_y = -(velocities[i][0] + speed), -velocities[i][1]
                push = 95 * softness * math.tanh((dx * air_y - dy * air_x) / 400)
                cloth.swing(hanging[i] + push, seconds)
                cloth.angle = resting[i] + widest * math.tanh((cloth.angle - resting[i]) / widest)
                if floor:
                    lying = self.above_ground(name, cloth.angle, y, resting[i])
                    if lying != cloth.angle:        # cloth on the ground stops swinging
                        cloth.speed = 0.0
                    previous = lying if placed is None else placed
                    most = 1200 * seconds
                    cloth.angle = placed = previous + max(-most, min(most, lying - previous))
                turns[i] = cloth.angle - parent_turn - part.turn
        if loop:        # spread the remaining difference between end and beginning over the whole movement
            turns += (turns[0] - turns[-1]) * np.linspace(0, 1, len(turns))
        return turns

    @staticmethod
    def velocities(pivots, seconds, loop):
        positions = pivots[:, :2]
        if not loop:
            return np.gradient(positions, seconds, axis=0)
        # The last sample of a loop is the same as the first, so the neighbours are the last but one and the second.
        return np.gradient(np.vstack([positions[-2:-1], positions, positions[1:2]]), seconds, axis=0)[1:-1]

    def pivot(self, stage, part):
        """The position of a part's pivot on the stage, and the turn of its parent."""
        x, y, parent_turn = stage[part.parent]
        dx, dy = turned(part.x, part.y, parent_turn)
        return x + dx, y + dy, parent_turn

    def depth(self, name, y, angle):
        """How far a piece reaches below the ground."""
        sine, cosine = math.sin(math.radians(angle)), math.cos(math.radians(angle))
        return max((y + corner_x * sine + corner_y * cosine for corner_x, corner_y in self.corners.get(name, ())),
            default=0)

    def above_ground(self, name, angle, y, rest=None):
        """Turns a piece so that only a little of it is below the ground, but avoids large turns for small corrections.
        Cloth falls to the side on which it would come to rest."""
        if self.depth(name, y, angle) < SINKS:
            return angle

        def cost(candidate):
            sunk_and_turned = 6 * max(SINKS, self.depth(name, y, candidate)) + abs(candidate - angle)
            return sunk_and_turned + (0 if rest is None else .3 * abs(candidate - rest))
        return min((angle + way * degrees for way in (1, -1) for degrees in range(0, 100, 2)), key=cost)

    # ---- writing the armature file

    def write(self, id, moves, places=()):
        """Writes the armature file of the figure. `moves` is {name: dict(keys=[(time, pose)], length=, loop=, ...)}.
        `places` are bones for attaching things: (name, parent, x, y, before). A movement can have `hides`, the names of
        places whose things are invisible meanwhile."""
        armature = Armature(id)
        self.add_bones(armature, places)
        has_wings = any(bone['name'] == 'chibang_duiwei' for bone in armature.bones)
        for name, move in moves.items():
            move = dict(move)
            blend, events = move.pop('blend', .06), move.pop('events', ())
            shows, hides = move.pop('shows', {}), move.pop('hides', ())
            times, tracks = self.movement(**move)

            keys = {part or 'hip': self.keys(part, times, track, shows.get(part)) for part, track in tracks.items()}
            if has_wings:
                keys['chibang_duiwei'] = self.wings(times, tracks)
            keys |= {place: [dict(t=0, a=0)] for place in hides}
            if self.shade and name in IN_THE_AIR:
                keys['shade'] = [dict(t=0, a=0)]
            armature.move(name, move['length'], keys, move.get('loop', False), blend, events)
        armature.save()
        return armature

    def add_bones(self, armature, places):
        """Adds a bone for each part, from back to front, and for each of the `places`."""
        size = self.size

        def add_places(following):
            for name, parent, x, y, before in places:
                if before == following and parent in self.parts:
                    armature.bone(name, parent, x * size, y * size)

        def scaled(draw):
            return lambda c: (c.scale(size, size), draw(c))

        if self.shade:
            armature.bone('shade', None, pictures=[ground_shade(self.shade * size)])
        armature.bone('hip', None, 0, self.height * size)
        for part in sorted(self.parts.values(), key=lambda part: part.z):
            add_places(part.name)
            drawings = [scaled(draw) for draw in (part.draw, *self.more.get(part.name, ())) if draw]
            armature.bone(part.name, part.parent or 'hip', part.x * size, -part.y * size, part.turn, drawings)
        add_places(None)

    def wings(self, times, tracks):
        """Wings move with the torso. When it lies, they spread over the ground instead of sinking into it."""
        lean = np.array([hip[2] + torso[2] for hip, torso in zip(tracks[None], tracks['torso'])])
        turns = -lean * np.clip((abs(lean) - 30) / 50, 0, 1)
        return [dict(t=times[i], ease=ease, turn=turns[i])
            for i, ease in fitted(times, turns[:, None], np.array([3.]))]

    def keys(self, name, times, track, shows=None):
        """Converts the track of a part to few keys. `shows` are the times at which the part has another picture: (from,
        to, picture), where -1 hides it."""
        is_hip = name is None
        values = np.array(track, float)
        channels = ('x', 'y', 'turn', 'sx', 'sy')
        if is_hip:
            values = values * (self.size, self.size, 1, 1, 1) - (0, self.height * self.size, 0, 0, 0)
            tolerance = np.array((.5, .5, .8, .02, .01))
        else:
            # The longer a part is, the more its end moves with each degree. Errors of cloth are less visible.
            degrees = max(.7, min(3, 85 / max(20, self.reach[name][2])))
            tolerance = np.array((1, 1, degrees * (1.7 if self.parts[name].sway else 1)))

        # Turns without jumps between 360 and 0, which begin as close to 0 as possible
        values[:, 2] = np.degrees(np.unwrap(np.radians(values[:, 2])))
        values[:, 2] -= 360 * round(values[0, 2] / 360)

        if shows:
            pictures = np.zeros(len(times))
            for start, end, picture in shows:
                pictures[(times >= start - .001) & (times < end)] = picture
            values = np.hstack([values, pictures[:, None]])
            tolerance, channels = np.append(tolerance, .01), ('x', 'y', 'turn', 'show')

        # A figure that turns round skips the moment in which it would be a bare line.
        turning_points = np.nonzero(np.diff(np.sign(values[:, 3])))[0] + 1 if is_hip else ()
        edges = [0, *turning_points, len(times)]
        keys = []
        for start, end in zip(edges, edges[1:]):
            if keys:
                keys[-1]['ease'] = 'hold'
            for i, ease in fitted(times[start:end], values[start:end], tolerance):
                keys.append(dict(t=times[start + i], ease=ease, **dict(zip(channels, values[start + i]))))
        return keys
