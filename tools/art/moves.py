"""The movements of fighters with two legs: those that all share, and each career's own way to stand, run and attack.

A movement is a list of (time, pose); Rig calculates the rest. The times of hits must match the skill tables."""
import math

STAND = dict(torso=5, head=2, legN=20, shinN=6, footN=0, legF=-24, shinF=22, footF=0, armN=-14, foreN=-64, armF=28,
    foreF=-70, weapon=16)
READY = dict(torso=12, head=4, legN=32, shinN=12, footN=0, legF=-40, shinF=44, footF=0)
LUNGE = dict(torso=30, head=8, legN=56, shinN=4, footN=26, legF=-72, shinF=74, footF=0)
LIE = dict(turn=-86, torso=-4, head=-80, legN=2, shinN=6, footN=-62, legF=-22, shinF=34, footF=-50, armN=-172,
    foreN=-10, armF=-24, foreF=-36, weapon=-94, hip=15)

# How fighters hold their arms and weapons, by career or kind of monster: standing, on guard, and the two poses between
# which the arms swing while running
CARRY = dict(
    spear=dict(stand=dict(), ready=dict(armN=34, foreN=-74, weapon=80, hold=1, grip=34),
        run=(dict(armN=26, foreN=-84, weapon=70), dict(armN=10, foreN=-74, weapon=66))),
    sword=dict(stand=dict(), ready=dict(armN=-20, foreN=-50, armF=-30, foreF=-60, weapon=62),
        run=(dict(armN=48, foreN=-70, weapon=104), dict(armN=-4, foreN=-80, weapon=74))),
    fan=dict(stand=dict(armN=-16, foreN=-58, weapon=64, armF=18, foreF=-48, legN=10, shinN=4, legF=-14, shinF=14,
        torso=2),
        ready=dict(armN=-40, foreN=-50, weapon=66, armF=24, foreF=-60, legN=20, shinN=8, legF=-28, shinF=30,
            torso=6),
        run=(dict(armN=40, foreN=-60, weapon=50), dict(armN=-30, foreN=-60, weapon=70))),
    blade=dict(stand=dict(torso=8, head=4, shinN=10, legF=-26, shinF=24, armN=-30, foreN=-70, armF=20, foreF=-80,
        weapon=22),
        ready=dict(armN=-24, foreN=-60, armF=-50, foreF=-60, weapon=52, legN=26, shinN=20, legF=-34, shinF=40),
        run=(dict(armN=-4, foreN=-124, weapon=-48), dict(armN=-20, foreN=-116, weapon=-40))),
    bow=dict(stand=dict(torso=8, head=4, shinN=10, legF=-26, shinF=24, armN=-40, foreN=-30, armF=20, foreF=-80,
        weapon=30),
        ready=dict(armN=-44, foreN=-30, armF=10, foreF=-90, weapon=48, legN=26, shinN=20, legF=-34, shinF=40),
        run=(dict(armN=30, foreN=-70, weapon=60), dict(armN=-20, foreN=-60, weapon=50))),
    axe=dict(stand=dict(torso=10, head=6, legN=24, shinN=8, legF=-28, shinF=24, armN=34, foreN=-94, armF=-40, foreF=-56,
        weapon=-20),
        ready=dict(armN=44, foreN=-100, armF=-50, foreF=-50, weapon=-34, legN=30, shinN=16, legF=-38, shinF=40),
        run=(dict(armN=40, foreN=-90, weapon=-30), dict(armN=20, foreN=-90, weapon=-24))),
    club=dict(stand=dict(torso=10, head=4, legN=24, shinN=8, legF=-28, shinF=24, armN=20, foreN=-110, armF=-30,
        foreF=-60,
        weapon=-34),
        ready=dict(armN=10, foreN=-110, armF=-50, foreF=-50, weapon=-40, legN=28, shinN=18, legF=-36, shinF=40),
        run=(dict(armN=20, foreN=-110, weapon=-40), dict(armN=6, foreN=-110, weapon=-34))),
    guard=dict(stand=dict(), ready=dict(armN=34, foreN=-74, weapon=80, hold=1, grip=34),
        run=(dict(armN=26, foreN=-84, weapon=70), dict(armN=10, foreN=-74, weapon=66))),
    hook=dict(bob=5, stand=dict(torso=8, head=4, armN=-40, foreN=-40, armF=-50, foreF=-40, weapon=18),
        ready=dict(torso=16, head=8, armN=-10, foreN=-70, weapon=60, hold=1, grip=30),
        run=(dict(armN=-30, foreN=-50, weapon=66), dict(armN=-20, foreN=-50, weapon=62))),
    lantern=dict(bob=7, stand=dict(torso=-6), ready=dict(torso=-2), run=(dict(), dict())),
    monkey=dict(stand=dict(torso=18, head=2, legN=44, shinN=44, legF=-44, shinF=56, armN=-50, foreN=-60, armF=10,
        foreF=-60, weapon=50),
        ready=dict(torso=28, head=0, legN=54, shinN=64, legF=-56, shinF=78, armN=34, foreN=-70, armF=-50, foreF=-30,
            weapon=84), run=(dict(), dict())),
    corpse=dict(stand=dict(torso=0, head=0, legN=0, shinN=4, legF=-4, shinF=6, armN=-86, foreN=-4, armF=-90, foreF=0),
        ready=dict(torso=2, head=-2, legN=2, shinN=10, legF=-8, shinF=14, armN=-90, foreN=0, armF=-94, foreF=0),
        run=(dict(), dict())),
    shield=dict(stand=dict(torso=8, head=4, armN=0, foreN=-100, armF=-40, foreF=-44, weapon=-36,
        shield=0),
        ready=dict(torso=18, head=6, armN=40, foreN=-110, armF=-50, foreF=-46, weapon=60, legN=34, shinN=36, legF=-40,
            shinF=54),
        run=(dict(armN=30, foreN=-110, weapon=50, armF=-46, foreF=-46), dict(armN=20, foreN=-110, weapon=46, armF=-50,
            foreF=-44))),
    ladle=dict(rock=9, stand=dict(torso=-4, head=0, armN=-24, foreN=-76, armF=34, foreF=-90, weapon=40),
        ready=dict(torso=2, head=2, armN=-50, foreN=-70, armF=-30, foreF=-60, weapon=10, legN=24, shinN=18, legF=-30,
            shinF=32),
        run=(dict(armN=-40, foreN=-80, weapon=0), dict(armN=-20, foreN=-80, weapon=16))),
    doll=dict(stand=dict(torso=0, head=0, legN=6, shinN=0, legF=-6, shinF=0, armN=-40, foreN=-10, armF=30, foreF=0,
        weapon=34),
        ready=dict(torso=4, head=0, legN=12, shinN=0, legF=-14, shinF=0, armN=-50, foreN=0, armF=50, foreF=0,
            weapon=50), run=(dict(), dict())),
    drum=dict(stand=dict(torso=0, armN=50, armF=-110, weapon=-24, weapon2=36),
        ready=dict(torso=4, armN=66, armF=-120, weapon=-34, weapon2=50), run=(dict(), dict())),
    whip=dict(stand=dict(torso=6, armN=-14, foreN=-60, armF=30, foreF=-100, weapon=40),
        ready=dict(torso=8, armN=-30, foreN=-60, armF=-50, foreF=-60, weapon=40),
        run=(dict(armN=20, foreN=-60, weapon=40), dict(armN=-10, foreN=-60, weapon=40))),
    cymbals=dict(rock=5, stand=dict(torso=4, armN=-20, foreN=-66, armF=-44, foreF=-50, weapon=0, weapon2=0),
        ready=dict(torso=10, armN=10, foreN=-100, armF=-80, foreF=-30, weapon=0, weapon2=0),
        run=(dict(armN=20, foreN=-100, armF=-70, foreF=-40), dict(armN=-20, foreN=-70, armF=-40, foreF=-60))),
    bell=dict(rock=4, stand=dict(torso=10, head=2, armN=-40, foreN=-40, armF=20, foreF=-70, weapon=6),
        ready=dict(torso=14, head=2, armN=-56, foreN=-40, armF=-30, foreF=-60, weapon=14),
        run=(dict(armN=-46, foreN=-40, weapon=12), dict(armN=-36, foreN=-40, weapon=2))),
    # bosses
    ape=dict(rock=5, stand=dict(torso=8, head=2, legN=34, shinN=24, legF=-34, shinF=44, armN=10, foreN=-14, armF=-34,
        foreF=0),
        ready=dict(torso=20, head=0, legN=44, shinN=34, legF=-40, shinF=56, armN=14, foreN=-34, armF=-54, foreF=0),
        run=(dict(armN=24, foreN=-30, armF=-64, foreF=0), dict(armN=-52, foreN=0, armF=10, foreF=-34))),
    ram=dict(rock=4, stand=dict(torso=8, shield=0, legN=24, shinN=8, legF=-28, shinF=24, armN=52, foreN=-90, armF=-46,
        foreF=-40,
        weapon=-30),
        ready=dict(torso=12, armN=60, foreN=-90, armF=-56, foreF=-40, weapon=-40, legN=30, shinN=16, legF=-38,
            shinF=40),
        run=(dict(armN=56, foreN=-90, weapon=-34, armF=-50, foreF=-40), dict(armN=46, foreN=-90, weapon=-26,
            armF=-56, foreF=-36))),
    maul=dict(rock=6, stand=dict(torso=10, head=6, legN=26, shinN=10, legF=-30, shinF=26, armN=40, foreN=-110, armF=-40,
        foreF=-56, weapon=-34),
        ready=dict(torso=14, armN=44, foreN=-110, armF=-50, foreF=-50, weapon=-44, legN=32, shinN=18, legF=-40,
            shinF=42),
        run=(dict(armN=44, foreN=-104, weapon=-40), dict(armN=30, foreN=-104, weapon=-30))),
    sun=dict(bob=6, stand=dict(torso=4, head=0, armN=-40, foreN=-40, armF=-50, foreF=-40, weapon=14),
        ready=dict(torso=10, head=2, armN=-50, foreN=-40, armF=-60, foreF=-30, weapon=24),
        run=(dict(armN=-30, foreN=-50, weapon=34), dict(armN=-20, foreN=-50, weapon=28))),
    sleeves=dict(stand=dict(torso=0, head=2, armN=-26, foreN=-66, armF=-14, foreF=-60, legN=10, shinN=4, legF=-14,
        shinF=14),
        ready=dict(torso=4, armN=-40, foreN=-60, armF=20, foreF=-70, legN=18, shinN=8, legF=-24, shinF=26),
        run=(dict(armN=20, foreN=-60), dict(armN=-40, foreN=-50))),
)


FAR_LEG = {part: [(0, 99, -1)] for part in ('legF', 'shinF', 'footF')}     # hides the leg behind the mount


def common(career, steps=0):
    """The movements that every fighter has. `steps` is the number of steps per second for figures that walk instead of
    running."""
    carry = CARRY[career] if isinstance(career, str) else career       # a name in CARRY, or an entry in the same format
    stand, ready = {**STAND, **carry['stand']}, {**STAND, **READY, **carry['ready']}
    bob, rock = carry.get('bob', 0), carry.get('rock', 0)

    # The poses in which the figure stands or is on guard, with changes
    s = lambda **more: {**stand, **more}
    r = lambda **more: {**ready, **more}

    # The legs at two moments of a running and of a walking step: both on the ground, and one passing the other
    run_reach = dict(legN=-56, shinN=26, footN=-20, legF=38, shinF=70, footF=84)
    run_pass = dict(legN=2, shinN=26, footN=4, legF=-48, shinF=98, footF=40)
    walk_reach = dict(legN=-38, shinN=8, footN=-12, legF=28, shinF=14, footF=24)
    walk_pass = dict(legN=-4, shinN=6, footN=0, legF=-34, shinF=74, footF=16)

    def other_side(legs):
        """The same pose with near and far leg exchanged."""
        return {part[:-1] + ('F' if part[-1] == 'N' else 'N'): turn for part, turn in legs.items()}

    def gait(length, reach, passing, lean, swing, air):
        """Two steps. `lean` is the turn of the torso, `swing` that of the far arm."""
        fore, back = carry['run']       # how the near arm holds the weapon
        pose = lambda legs, arm, **more: {**stand, **legs, 'hold': 0, **more, **arm}
        keys = [pose(reach, fore, torso=lean + rock, head=5, armF=-swing, foreF=-70, air=air),
            pose(passing, back, torso=lean - 4 - rock, head=6, armF=-4, foreF=-80, air=-bob),
            pose(other_side(reach), back, torso=lean + rock, head=5, armF=swing, foreF=-60, air=air),
            pose(other_side(passing), fore, torso=lean - 4 - rock, head=6, armF=0, foreF=-80, air=-bob)]
        return dict(length=length, loop=True, speed=60 * steps or 260, blend=.08,
            keys=[(length * i / 4, key) for i, key in enumerate(keys + keys[:1])])

    flinch = s(torso=-30, head=-34, legN=14, shinN=12, footN=0, legF=-30, shinF=8, footF=-22, armN=44, foreN=-60,
        armF=-72, foreF=-50, weapon=-62, hold=0, wind=-20)
    folded = s(torso=44, head=52, legN=26, shinN=30, footN=0, legF=-30, shinF=54, footF=0, armN=-30, foreN=-80,
        armF=-50, foreF=-70, weapon=70, hold=0)
    thrown = s(torso=-40, head=-58, legN=30, shinN=26, footN=24, legF=-22, shinF=12, footF=-30, armN=-120, foreN=-20,
        armF=-100, foreF=-30, weapon=-70, hold=0)
    lie, knees = dict(LIE), s(torso=30, head=30, legN=30, shinN=96, footN=80, legF=-72, shinF=80, footF=0, aimN=-110,
        foreN=-16, armF=-30, foreF=-60, weapon=12, hold=0)
    asleep = dict(lie, legN=-48, shinN=88, footN=30)        # one knee up
    airborne = dict(lie, turn=-58, torso=-22, head=-78, legN=-14, shinN=30, footN=-20, legF=-44, shinF=46, footF=-40,
        armN=-130, armF=-100, foreF=-20, hip=46)
    falling = dict(lie, turn=-92, torso=-16, head=-100, legN=-30, shinN=20, legF=-50, shinF=40, armN=-140, armF=-130,
        foreF=-10, hip=34)
    ride = lambda **more: s(**{**dict(torso=4, head=2, hip=4, legN=-62, shinN=62, footN=-4, legF=-62, shinF=58,
        footF=-4, armF=-30, foreF=-50, hold=0), **more})
    hurt = lambda pose, length=.35: dict(length=length, blend=.03,
        keys=[(0, s(hold=0)), (.07, pose), (.16, {**pose, 'torso': pose['torso'] * 1.1, 'plant': 'N'}),
            (length, {**pose, 'torso': pose['torso'] * .7, 'head': pose['head'] * .6, 'plant': 'N'})])
    rise = lambda pose: dict(length=.2, keys=[(0, {**pose, 'torso': pose['torso'] * .7, 'head': pose['head'] * .6}),
        (.2, s(plant='N'))])
    return dict(
        stand=dict(length=1.2, loop=True, calm=5, blend=.12, keys=[
            (0, s()), (.6, s(torso=stand['torso'] + 3, head=stand['head'] + 1, legF=stand['legF'] - 3,
                shinF=stand['shinF'] + 7, legN=stand['legN'] - 2, shinN=stand['shinN'] + 6, plant='N',
                armN=stand['armN'] - 4, foreN=stand['foreN'] + 6, armF=stand['armF'] - 6, air=bob)),
            (1.2, s(plant='N'))]),
        run=gait(2 / steps, walk_reach, walk_pass, 10, 24, 0) if steps else gait(.6, run_reach, run_pass, 20, 52, 5),
        fightIdle=dict(length=.9, loop=True, calm=6, blend=.1, keys=[
            (0, r()), (.45, r(torso=ready['torso'] + 5, legN=ready['legN'] + 2, shinN=ready['shinN'] + 8,
                legF=ready['legF'] - 6, shinF=ready['shinF'] + 12, armN=ready['armN'] + 8,
                weapon=ready['weapon'] + 3, plant='N', air=bob)), (.9, r(plant='N'))]),
        inactive=dict(length=2, loop=True, calm=3, blend=.2, keys=[
            (0, asleep), (1, {**asleep, 'torso': -15, 'head': -70, 'legN': -54, 'shinN': 96}), (2, asleep)]),
        hurt=hurt(flinch), hurt1=hurt(folded), hurt2=hurt(thrown, .4),
        hurtToStand=rise(flinch), hurtToStand1=rise(folded), hurtToStand2=rise(thrown),
        hurtFloat=dict(length=.3, blend=.04, keys=[(0, flinch), (.12, dict(airborne, turn=-36)), (.3, airborne)]),
        hurtFall=dict(length=.3, keys=[(0, airborne), (.3, falling)]),
        hurtLand=dict(length=.4, blend=.03, keys=[(0, dict(falling, hip=24)),
            (.06, dict(lie, torso=4, legN=-30, legF=-50, shinF=20)),
            (.18, dict(lie, hip=22, torso=-14, legN=-8, armN=-130)), (.3, lie), (.4, lie)]),
        collapse=dict(length=.55, blend=.04, keys=[(0, flinch), (.12, {**thrown, 'plant': 'N', 'air': 4}),
            (.32, dict(lie, turn=-74, hip=26, legN=-30, shinN=30, legF=-60, shinF=50)),
            (.4, dict(lie, legF=-44)), (.47, dict(lie, hip=17)),
            (.55, dict(lie))]),
        lay=dict(length=1.6, loop=True, blend=.1, keys=[(0, lie), (.8, dict(lie, torso=-7, head=-83, armF=-30)),
            (1.6, lie)]),
        recover=dict(length=.5, keys=[(0, lie), (.16, dict(lie, turn=-40, torso=20, head=-10, legN=-60, shinN=80,
            footN=0, legF=-90, shinF=90, footF=0, aimN=-140, foreN=-10, weapon=6, hip=20)),
            (.32, knees), (.5, s())]),
        collect=dict(length=.6, keys=[(0, s()), (.22, s(torso=56, head=40, legN=10, shinN=80, footN=30, legF=-76,
            shinF=92, armN=20, foreN=-50, armF=-78, foreF=-4, weapon=60, hold=0)),
            (.34, s(torso=58, head=44, legN=10, shinN=80, footN=30, legF=-76, shinF=92,
                armN=20, foreN=-50, armF=-70, foreF=-30, weapon=60, hold=0)), (.6, s())]),
        standRide=dict(length=1.2, loop=True, calm=5, blend=.12, shows=FAR_LEG, floor=False,
            keys=[(0, ride()), (.6, ride(torso=7, head=4, hip=5)), (1.2, ride())]),
        runRide=dict(length=.5, loop=True, speed=330, blend=.08, shows=FAR_LEG, floor=False,
            keys=[(0, ride(torso=20, hip=8)), (.25, ride(torso=27, head=8, hip=3, legN=-54, shinN=64)),
                (.5, ride(torso=20, hip=8))]),
        hurtRide=dict(length=.35, blend=.03, shows=FAR_LEG, floor=False,
            keys=[(0, ride()), (.08, ride(torso=-26, head=-32, armF=-80, foreF=-40, legN=-66, shinN=50, wind=-20)),
                (.35, ride(torso=-8, head=-8))]),
        jumpUp=dict(length=.35, blend=.04, keys=[(0, r(legN=30, shinN=60, footN=20, legF=-50, shinF=84, torso=24,
            hold=0)), (.1, s(torso=4, head=-6, legN=18, shinN=14, footN=40, legF=-40, shinF=50, footF=30, armF=-110,
                foreF=-30, air=4)),
            (.35, s(torso=14, head=0, legN=24, shinN=70, footN=60, legF=-76,
                shinF=92, footF=20, armF=-90, foreF=-50, air=14))]),
        jumpDown=dict(length=.3, keys=[(0, s(torso=14, head=0, legN=24, shinN=70, footN=60, legF=-76, shinF=92,
            footF=20, armF=-90, foreF=-50, air=14)),
            (.3, s(torso=2, head=10, legN=10, shinN=24, footN=20, legF=-40, shinF=36,
                footF=10, armF=-130, foreF=-20, wind=-30, air=0))]),
    )


def combo(career):
    """The attacks of a career. Heroes have a combo of four and five skills. Monsters can also have their own way to
    run. They are defined in the function with the career's name. Its parameters are two functions: r(...) is the pose
    on guard with changes, l(...) the same for a lunge."""
    ready = {**STAND, **READY, **CARRY[career]['ready']}
    r = lambda **more: {'plant': 'N', **ready, **more}
    l = lambda **more: {'plant': 'N', **ready, **LUNGE, **more}
    return globals()[career](r, l)


def hit(length, *keys, **more):
    return dict(length=length, blend=.04, keys=list(keys), **more)


def flares(start, end, **more):
    """Shows the warning light before a boss's heavy attack. Figures without the bone `flare` ignore it."""
    return dict(shows=dict(flare=[(start, end, 1)], **more))


def spear(r, l):
    back = r(torso=-6, head=0, legN=36, shinN=34, legF=-26, shinF=10, armN=70, foreN=-84, weapon=88, grip=44,
        plant=None)
    stab = l(aimN=-66, foreN=-24, weapon=90, grip=12)
    whirl = lambda face, weapon, **more: r(torso=10, armN=-70, foreN=-20, armF=70, foreF=-30, hold=0, weapon=weapon,
        face=face, **more)
    jab = lambda t, high: [(t - .05, r(torso=10, armN=52, foreN=-84, weapon=86 - high, grip=40, legF=-56, shinF=58,
        legN=44)), (t, l(torso=24, aimN=-68 - high, foreN=-20, weapon=90 - high, grip=12))]
    return dict(
        hit1=hit(.38, (0, back), (.07, back), (.14, stab), (.2, l(aimN=-72, foreN=-16, weapon=91, grip=10)),
            (.38, r())),
        hit2=hit(.38, (0, r(torso=26, armN=-20, foreN=-30, weapon=114, hold=0, armF=50, plant=None)),
            (.07, r(torso=30, armN=-10, foreN=-40, weapon=119, hold=0, armF=60, legF=-56, shinF=62)),
            (.14, l(torso=8, head=0, armN=-100, foreN=-10, weapon=66, hold=0, armF=40, foreF=-60)),
            (.22, l(torso=-4, head=-6, armN=-136, foreN=-14, weapon=24, hold=0, armF=50, foreF=-60, legF=-56,
                shinF=50)), (.38, r())),
        hit3=hit(.46, (0, whirl(1, 20, plant=None)), (.05, whirl(1, 50)), (.12, whirl(1, 96, legF=-60, shinF=60)),
            (.18, whirl(-1, 84)), (.24, whirl(-1, 100, legF=-60, shinF=60)), (.31, whirl(1, 130)), (.46, r())),
        hit4=hit(.56, (0, back), (.1, {**back, 'torso': -20, 'head': -8, 'armN': 80, 'legF': -50, 'shinF': 40,
            'footF': -20, 'dx': -14}), (.2, l(torso=40, head=14, aimN=-80, foreN=-8, weapon=91, grip=6, legN=66,
                legF=-84,
                shinF=84)),
            (.32, l(torso=42, head=14, aimN=-82, foreN=-6, weapon=92, grip=6, legN=66, legF=-84, shinF=86)),
            (.56, r())),
        hit5=hit(.66, (0, back), *jab(.15, 0), *jab(.27, 8), *jab(.39, -8),
            (.48, l(aimN=-70, foreN=-16, weapon=88, grip=12)), (.66, r())),
        hit6=hit(.8, (0, r(plant=None)), (.14, r(torso=-16, head=-4, armN=60, foreN=-30, weapon=-84, hold=0, armF=-60,
            foreF=-30, legN=40, shinN=40)),
            (.24, r(torso=24, armN=-80, foreN=-6, weapon=90, hold=0, armF=70, foreF=-20, legF=-60, shinF=60)),
            (.32, r(torso=24, armN=-80, foreN=-6, weapon=92, hold=0, armF=70, foreF=-20, face=-1, legF=-60,
                shinF=60)),
            (.4, r(torso=26, armN=-80, foreN=-6, weapon=94, hold=0, armF=70, foreF=-20, face=-1, legF=-60,
                shinF=62)), (.48, l(armN=-76, foreN=-6, weapon=98, hold=0, armF=70)),
            (.6, l(armN=-70, foreN=-8, weapon=104, hold=0, armF=70)), (.8, r())),
        hit7=hit(.5, (0, r(torso=30, armN=-4, foreN=-40, weapon=112, hold=0, armF=40, plant=None)),
            (.11, r(torso=40, head=16, armN=6, foreN=-50, weapon=116, hold=0, armF=50, legF=-66, shinF=86, legN=30,
                shinN=50, footN=30)),
            (.2, r(torso=-6, head=-16, armN=-124, foreN=-10, weapon=34, hold=0, armF=30, foreF=-50, legN=22,
                shinN=2, footN=20, legF=-30, shinF=20)),
            (.3, r(torso=-14, head=-24, armN=-150, foreN=-6, weapon=8, hold=0, armF=40, foreF=-50, legN=18,
                shinN=2, footN=30, legF=-26, shinF=14)), (.5, r())),
        hit8=hit(1.0, (0, r(plant=None)), (.16, r(torso=-8, head=-14, armN=-150, foreN=-20, weapon=4, hold=1, grip=-30,
            legN=20, shinN=40, footN=20, legF=-50, shinF=70)),
            (.3, r(torso=-4, head=-10, armN=-166, foreN=-10, weapon=0, hold=1, grip=-30, legN=20, shinN=70,
                footN=50, legF=-70, shinF=90, footF=20, air=40, plant=None)),
            (.45, r(torso=24, head=10, aimN=-84, foreN=-6, weapon=4, hold=1, grip=-18, legN=44, shinN=60, footN=40,
                legF=-80, shinF=96, plant=None)),
            (.8, r(torso=4, head=-10, aimN=-88, foreN=-6, weapon=3, hold=0, armF=80, foreF=-10, legN=40, shinN=46,
                footN=34, legF=-66, shinF=78, plant=None)), (1, r(plant=None))),
        hit9=hit(1.12, (0, back), *[k for n in range(6) for k in jab(.15 + .1 * n, (-10, 8, -4, 12, -12, 4)[n])],
            (.75, {**back, 'torso': -22, 'head': -8, 'legF': -50, 'shinF': 40, 'footF': -20}),
            (.85, l(torso=42, head=14, aimN=-82, foreN=-6, weapon=91, grip=6, legN=66, legF=-84, shinF=84)),
            (.98, l(torso=42, head=14, aimN=-82, foreN=-6, weapon=92, grip=6, legN=66, legF=-84, shinF=86)),
            (1.12, r())),
        victoryPose=hit(1.3, (0, r(plant=None)), (.2, r(torso=4, armN=-90, foreN=-30, weapon=180, hold=0, legN=20,
            shinN=6, legF=-24, shinF=22)), (.4, r(torso=-4, aimN=-126, foreN=-10, weapon=380, hold=0, legN=16, shinN=4,
                legF=-20, shinF=16, armF=30, foreF=-90)),
            (.6, r(torso=-8, head=-10, aimN=-134, foreN=-6, weapon=384, hold=0, legN=16, shinN=4, legF=-20,
                shinF=16, armF=40, foreF=-100)),
            (1.3, r(torso=-7, head=-10, aimN=-132, foreN=-6, weapon=383, hold=0, legN=16, shinN=4, legF=-20,
                shinF=16, armF=40, foreF=-100))),
    )


def sword(r, l):
    high = r(torso=-14, head=0, legN=30, shinN=24, legF=-34, shinF=26, armN=-190, foreN=-30, armF=-60, foreF=-30,
        weapon=-50, plant=None)
    cut = l(torso=20, armN=-104, foreN=-8, armF=60, foreF=-30, weapon=66)
    low = l(torso=34, armN=-56, foreN=-8, armF=84, foreF=-20, weapon=116)
    side = lambda face, **more: r(torso=10, armN=-86, foreN=-4, armF=80, foreF=-20, weapon=92, face=face, **more)
    jab = lambda t, high=0: [(t - .05, r(torso=6, armN=30, foreN=-100, armF=-70, foreF=-20, weapon=88 + high)),
        (t, l(aimN=-90 + high, foreN=-2, armF=70, foreF=-20, weapon=90 + high))]
    return dict(
        hit1=hit(.34, (0, high), (.04, high), (.1, cut), (.15, low), (.22, low), (.34, r())),
        hit2=hit(.34, (0, {**low, 'plant': None}), (.04,
            r(torso=32, armN=-20, foreN=-20, armF=70, weapon=140, legF=-56, shinF=62)),
            (.1, l(torso=10, head=0, armN=-100, foreN=-6, armF=50, weapon=60)),
            (.16, l(torso=-8, head=-8, armN=-160, foreN=-12, armF=60, foreF=-50, weapon=-4, legF=-54, shinF=46)),
            (.34, r())),
        hit3=hit(.38, (0, side(1, plant=None)), (.05, side(-1)), (.1, side(1, legF=-60, shinF=60)),
            (.17, l(torso=26, armN=-66, foreN=-4, armF=84, weapon=104)),
            (.24, l(torso=26, armN=-62, foreN=-4, armF=84, weapon=108)), (.38, r())),
        hit4=hit(.52, (0, r(torso=-4, armN=50, foreN=-110, armF=-80, foreF=-10, weapon=86, plant=None)),
            (.07, r(torso=-10, armN=56, foreN=-116, armF=-84, foreF=-6, weapon=88)),
            (.15, l(torso=36, aimN=-90, foreN=0, armF=84, foreF=-10, weapon=91, legF=-80, shinF=80, legN=64)),
            (.2, l(torso=16, armN=-10, foreN=-90, armF=60, weapon=84)),
            (.26, l(torso=38, head=14, aimN=-92, foreN=0, armF=88, foreF=-10, weapon=92, legF=-84, shinF=84,
                legN=66)), (.36, l(torso=38, head=14, aimN=-88, foreN=0, armF=88, foreF=-10, weapon=94, legF=-84,
                    shinF=86, legN=66)), (.52, r())),
        hit5=hit(.62, (0, r(torso=30, head=10, armN=40, foreN=-60, weapon=-110, armF=-40, foreF=-60, legN=30, shinN=40,
            legF=-60, shinF=84, plant=None)), (.1, r(torso=40, head=6, armN=56, foreN=-50, weapon=-104, armF=-50,
                foreF=-60,
                legN=34, shinN=50, footN=20, legF=-70, shinF=96)),
            (.16, l(torso=46, head=10, aimN=-96, foreN=0, armF=90, foreF=-10, weapon=84, legN=72, shinN=2,
                footN=50, legF=-84, shinF=80)), (.3, l(torso=44, head=10, aimN=-104, foreN=-4, armF=80, foreF=-20,
                    weapon=72, legN=72, legF=-86, shinF=88)),
            (.42, l(torso=36, head=8, aimN=-106, foreN=-4, armF=80, foreF=-20, weapon=66, legF=-80, shinF=84)),
            (.62, r())),
        hit6=hit(.74, (0, r(plant=None)), (.16, r(torso=-20, head=-10, armN=-200, foreN=-40, weapon=-80, armF=-90,
            foreF=-10, legN=36, shinN=40, legF=-30, shinF=8, footF=-16)),
            (.23, r(torso=-24, head=-12, armN=-206, foreN=-44, weapon=-90, armF=-96, foreF=-10, legN=36, shinN=42,
                legF=-34,
                shinF=8, footF=-20)),
            (.3, l(torso=40, head=10, aimN=-88, foreN=0, armF=90, foreF=-10, weapon=90, legF=-84, shinF=86)),
            (.4, l(torso=50, head=16, armN=-50, foreN=0, armF=100, foreF=-10, weapon=124, legF=-86, shinF=92)),
            (.54, l(torso=50, head=16, armN=-50, foreN=0, armF=98, foreF=-10, weapon=124, legF=-86, shinF=92)),
            (.74, r())),
        hit7=hit(1.0, (0, side(1, plant=None)), *[k for n in range(5) for k in ((.15 + .15 * n,
            side(1 if n % 2 else -1, legN=14, shinN=40, footN=30, legF=-40, shinF=50, air=6)),
            (.22 + .15 * n, side(1 if n % 2 else -1, legN=24, shinN=20, legF=-50, shinF=60)))],
            (.88, l(torso=30, armN=-60, foreN=-4, armF=84, weapon=112)), (1.0, r())),
        hit8=hit(.98, (0, r(torso=40, head=20, armN=30, foreN=-90, weapon=-60, armF=-50, foreF=-80, legN=30, shinN=80,
            footN=50, legF=-80, shinF=110, plant=None)), (.3,
                r(torso=44, head=14, armN=40, foreN=-96, weapon=-70, armF=-56, foreF=-80, legN=30, shinN=84, footN=50,
                    legF=-80,
                    shinF=112, plant=None)),
            *jab(.5), *jab(.62, 10), *jab(.74, -8), (.83, l(aimN=-84, foreN=-2, armF=70, weapon=88)), (.98, r())),
        hit9=hit(1.12, (0, r(plant=None)), (.18, r(torso=-6, head=-18, armN=-176, foreN=-4, weapon=2, armF=-70,
            foreF=-100, legN=12, shinN=4, legF=-16, shinF=14)),
            (.3, r(torso=-10, head=-24, armN=-180, foreN=0, weapon=0, armF=-74, foreF=-104, legN=12, shinN=2, footN=14,
                legF=-16, shinF=12, footF=10, wind=20)),
            (.78, r(torso=-10, head=-24, armN=-180, foreN=0, weapon=0, armF=-74, foreF=-106, legN=12, shinN=2,
                footN=14, legF=-16, shinF=12, footF=10, wind=26)),
            (.88, l(torso=36, armN=-70, foreN=0, armF=80, weapon=104)),
            (.97, l(torso=38, armN=-62, foreN=0, armF=84, weapon=112)), (1.12, r())),
        victoryPose=hit(1.2, (0, r(plant=None)), (.18, r(torso=16, aimN=-40, foreN=-10, weapon=120, armF=40)),
            (.4, r(torso=-6, head=-10, aimN=-140, foreN=-10, weapon=30, armF=50, foreF=-100, legN=16, shinN=4, legF=-22,
                shinF=18)),
            (.6, r(torso=-8, head=-12, aimN=-136, foreN=-6, weapon=26, armF=54, foreF=-104, legN=16,
                shinN=4, legF=-22, shinF=18)), (1.2,
                    r(torso=-7, head=-12, aimN=-134, foreN=-6, weapon=28, armF=54, foreF=-104, legN=16, shinN=4,
                        legF=-22, shinF=18))),
    )


def fan(r, l):
    l = lambda **more: r(**{**dict(torso=20, head=6, legN=38, shinN=6, footN=14, legF=-52, shinF=54), **more})
    cross = r(torso=-6, armN=-50, foreN=-110, weapon=-30, armF=-40, foreF=-40, legN=26, shinN=20, legF=-20, shinF=10,
        plant=None)
    open_ = l(armN=-96, foreN=-4, weapon=92, armF=64, foreF=-20)
    wide = lambda face, **more: r(torso=4, armN=-94, foreN=-4, armF=94, foreF=4, weapon=80, face=face, **more)
    push = l(torso=30, aimN=-92, foreN=-4, aimF=-84, foreF=-10, weapon=84, legF=-62, shinF=62)
    return dict(
        hit1=hit(.36, (0, cross), (.05, cross), (.13, open_),
            (.2, l(armN=-84, foreN=-2, weapon=112, armF=74, foreF=-16)), (.36, r())),
        hit2=hit(.36, (0, {**open_, 'weapon': 124, 'armN': -40, 'plant': None}),
            (.05, r(torso=24, armN=-20, foreN=-20, weapon=140, armF=40)),
            (.13, l(torso=6, head=-2, armN=-116, foreN=-10, weapon=60, armF=50, foreF=-40)),
            (.21, l(torso=-8, head=-10, armN=-164, foreN=-10, weapon=0, armF=56, foreF=-40, legF=-40, shinF=36)),
            (.36, r())),
        hit3=hit(.42, (0, wide(1, plant=None)), (.06, wide(-1, legN=10, legF=-16, shinF=20)),
            (.13, wide(1, legF=-44, shinF=46)), (.22, l(armN=-80, foreN=-4, weapon=100, armF=86, foreF=0)), (.42, r())),
        hit4=hit(.54, (0, r(torso=-10, armN=10, foreN=-120, weapon=10, armF=-20, foreF=-120, legN=30, shinN=26,
            legF=-20, shinF=6, plant=None)), (.12, r(torso=-14, head=-6, armN=24, foreN=-130, weapon=0, armF=-6,
                foreF=-126,
                legN=30, shinN=30, legF=-24, shinF=6, footF=-10)),
            (.2, push), (.34, {**push, 'torso': 32}), (.54, r())),
        hit5=hit(.84, (0, cross), (.15, r(torso=-16, head=-4, armN=40, foreN=-60, weapon=-60, armF=-80, foreF=-10,
            legN=34, shinN=30, legF=-24, shinF=6)), (.25, l(torso=28, armN=-94, foreN=0, weapon=90, armF=70, foreF=-10,
                legF=-60, shinF=60)),
            (.4, l(torso=22, armN=-90, foreN=-10, weapon=90, armF=60, foreF=-20)),
            (.64, l(torso=10, armN=-100, foreN=-14, weapon=80, armF=50, foreF=-20)),
            (.72, r(torso=-4, armN=-70, foreN=-60, weapon=40, armF=40)), (.84, r()),
            shows=dict(weapon=[(.25, .66, -1)])),
        hit6=hit(.8, (0, r(plant=None)), (.2, r(torso=-20, head=-10, armN=60, foreN=-50, weapon=-70, armF=40, foreF=-50,
            legN=38, shinN=40, legF=-26, shinF=6, footF=-14)), (.3, push),
            (.4, {**push, 'torso': 36, 'aimN': -98, 'aimF': -92}),
            (.58, {**push, 'torso': 34, 'aimN': -96, 'aimF': -90}), (.8, r())),
        hit7=hit(.95, (0, r(plant=None)), (.2, r(torso=-4, head=-14, armN=-150, foreN=-20, weapon=20, armF=-60,
            foreF=-80, legN=10, shinN=4, legF=-14, shinF=12)),
            (.35, r(torso=-8, head=-22, armN=-176, foreN=-10, weapon=-30, armF=-70, foreF=-90, legN=10, shinN=2,
                footN=12,
                legF=-14, shinF=10, footF=8)),
            (.52, r(torso=-6, head=-20, armN=-168, foreN=-10, weapon=34, armF=-70, foreF=-90, legN=10, shinN=2,
                footN=12, legF=-14, shinF=10, footF=8)),
            (.7, r(torso=-8, head=-20, armN=-176, foreN=-10, weapon=-24, armF=-70, foreF=-90, legN=10, shinN=4,
                legF=-14, shinF=12)), (.95, r())),
        hit8=hit(.92, (0, r(plant=None)), (.16, r(torso=-8, head=-6, armN=-170, foreN=-20, weapon=-10, armF=-120,
            foreF=-20, legN=14, shinN=4, legF=-18, shinF=14)),
            (.28, r(torso=-8, head=-6, armN=-180, foreN=-20, weapon=-20, armF=-130, foreF=-20, legN=14, shinN=4,
                footN=14,
                legF=-18, shinF=14)),
            (.4, l(torso=44, head=24, armN=-66, foreN=-4, weapon=146, armF=110, foreF=0, legN=30, shinN=40,
                footN=28, legF=-58, shinF=70)), (.66, l(torso=42, head=22, armN=-64, foreN=-4, weapon=144, armF=108,
                    foreF=0, legN=30, shinN=38, footN=28, legF=-58, shinF=68)), (.92, r())),
        hit9=hit(1.1, (0, r(plant=None)), (.2, r(torso=30, head=12, armN=50, foreN=-20, weapon=-130, armF=-50,
            foreF=-40, legN=34, shinN=40, legF=-50, shinF=70)),
            (.3, l(torso=14, armN=-90, foreN=0, weapon=84, armF=50)),
            (.42, l(torso=-10, head=-12, armN=-160, foreN=-6, weapon=20, armF=80, foreF=-10, legF=-40, shinF=30)),
            (.56, wide(-1)), (.7, l(torso=24, armN=-94, foreN=0, weapon=92, armF=84, foreF=0)),
            (.86, l(torso=24, armN=-90, foreN=0, weapon=96, armF=84, foreF=0)), (1.1, r())),
        victoryPose=hit(1.2, (0, r(plant=None)), (.2, r(torso=10, armN=-110, foreN=-6, weapon=90, armF=60)),
            (.45, r(torso=-2, head=-4, armN=-24, foreN=-78, weapon=74, armF=50, foreF=-100, legN=8, shinN=2, legF=-12,
                shinF=10)), (.8, r(torso=0, head=0, armN=-28, foreN=-74, weapon=84, armF=50, foreF=-100, legN=8,
                    shinN=2,
                    legF=-12, shinF=10)),
            (1.2, r(torso=-2, head=-3, armN=-24, foreN=-78, weapon=75, armF=50, foreF=-100, legN=8,
                shinN=2, legF=-12, shinF=10))),
    )


# ---- monsters: there is a pause before each attack, so that the player can dodge

def blade(r, l):
    high = r(torso=-18, head=-4, aimN=-190, foreN=-50, weapon=-70, armF=-70, foreF=-30, legN=34, shinN=40, legF=-24,
        shinF=6, footF=-14)
    far = r(torso=-14, head=0, aimN=70, foreN=-30, weapon=-100, armF=-60, foreF=-40, legN=36, shinN=44, legF=-30,
        shinF=14)
    return dict(
        hit1=hit(.66, (0, r(plant=None)), (.14, high), (.24, {**high, 'torso': -22, 'weapon': -84}),
            (.3, l(torso=30, aimN=-76, foreN=-4, weapon=92, armF=60)),
            (.37, l(torso=40, aimN=-40, foreN=-4, weapon=114, armF=70)),
            (.48, l(torso=40, aimN=-40, foreN=-4, weapon=116, armF=70)), (.66, r())),
        hit2=hit(.86, (0, r(plant=None)), (.2, far), (.38, {**far, 'torso': -20, 'weapon': -110}),
            (.45, l(torso=24, aimN=-88, foreN=0, weapon=90, armF=70)),
            (.54, l(torso=30, aimN=-120, foreN=-20, weapon=40, armF=80)),
            (.66, l(torso=26, aimN=-124, foreN=-24, weapon=34, armF=76)), (.86, r())),
    )


def club(r, l):
    """A club, which is swung like a blade but carried over the shoulder."""
    return blade(r, l)


def bow(r, l):
    aim = r(torso=-4, head=0, aimN=-92, foreN=0, weapon=0, aimF=96, foreF=-164, legN=28, shinN=14, legF=-30, shinF=26)
    nock = r(torso=8, aimN=-60, foreN=-10, weapon=30, aimF=-30, foreF=-70)
    free = {**aim, 'torso': -12, 'aimF': 120, 'foreF': -60, 'weapon': 8}
    return dict(
        hit1=hit(.74, (0, r(plant=None)), (.12, nock), (.24, aim), (.39, {**aim, 'torso': -7}), (.44, free),
            (.56, free), (.74, r()), shows=dict(weapon=[(.2, .4, 1)])),
        hit2=hit(.9, (0, r(plant=None)), (.1, nock), (.2, aim), (.34, aim), (.38, free),
            (.44, {**aim, 'aimF': -20, 'foreF': -60}), (.5, aim), (.54, aim), (.59, free), (.72, free), (.9, r()),
            shows=dict(weapon=[(.18, .35, 1), (.48, .55, 1)])),
    )


def axe(r, l):
    high = r(torso=-20, head=-10, aimN=-186, foreN=-30, weapon=-50, armF=-90, foreF=-30, legN=34, shinN=30, legF=-26,
        shinF=6, footF=-14, flare=0)
    slam = l(torso=44, head=20, aimN=-56, foreN=-6, weapon=114, armF=70, foreF=-20, legN=50, legF=-76, shinF=88)
    return dict(
        hit1=hit(.8, (0, r(plant=None)), (.2, r(torso=-14, aimN=80, foreN=-20, weapon=-80, armF=-70, foreF=-30, legN=34,
            shinN=34, legF=-28, shinF=10)), (.32, r(torso=-18, aimN=84, foreN=-20, weapon=-90, armF=-74, foreF=-30,
                legN=34,
                shinN=36, legF=-28, shinF=8)),
            (.4, l(torso=26, aimN=-86, foreN=0, weapon=92, armF=70)),
            (.48, l(torso=30, aimN=-110, foreN=-10, weapon=56, armF=80)),
            (.6, l(torso=28, aimN=-112, foreN=-12, weapon=52, armF=78)), (.8, r())),
        hit2=hit(1.15, (0, r(plant=None)), (.24, high),
            (.46, {**high, 'torso': -26, 'head': -16, 'weapon': -66, 'legN': 24, 'shinN': 30, 'footN': 24,
                'flare': 90}),
            (.52, {**high, 'air': 12, 'torso': -10}), (.6, slam), (.68, {**slam, 'torso': 47}), (.9, slam),
            (1.15, r()), **flares(.12, .5)),
    )


def guard(r, l):
    back = r(torso=-10, head=0, legN=36, shinN=34, legF=-26, shinF=10, armN=74, foreN=-84, weapon=88, grip=44)
    stab = l(aimN=-72, foreN=-16, weapon=91, grip=10)
    return dict(
        hit1=hit(.66, (0, r(plant=None)), (.15, back), (.24, {**back, 'torso': -15}), (.3, stab),
            (.42, {**stab, 'torso': 33}), (.66, r())),
        hit2=hit(.9, (0, r(plant=None)), (.2, r(torso=-18, head=-6, aimN=-190, foreN=-30, weapon=-60, hold=0, armF=-70,
            foreF=-30, legN=34, shinN=40, legF=-24, shinF=6, footF=-14)),
            (.38, r(torso=-22, head=-8, aimN=-196, foreN=-34, weapon=-70, hold=0, armF=-76, foreF=-30, legN=34,
                shinN=40,
                legF=-24, shinF=6, footF=-16)),
            (.45, l(torso=30, aimN=-80, foreN=-4, weapon=94, hold=0, armF=60)),
            (.53, l(torso=38, aimN=-50, foreN=-4, weapon=106, hold=0, armF=70)),
            (.68, l(torso=38, aimN=-50, foreN=-4, weapon=106, hold=0, armF=70)), (.9, r())),
    )


def hook(r, l):
    back = r(torso=-10, head=0, armN=60, foreN=-80, weapon=86, grip=44, air=8)
    return dict(
        hit1=hit(.7, (0, r(plant=None)), (.16, back), (.28, {**back, 'torso': -16, 'dx': -10}),
            (.35, r(torso=34, head=12, aimN=-74, foreN=-10, weapon=94, grip=8, dx=26, air=-8)),
            (.46, r(torso=36, head=12, aimN=-74, foreN=-10, weapon=96, grip=8, dx=28, air=-8)), (.7, r())),
        hit2=hit(.95, (0, r(plant=None)), (.24, r(torso=-18, head=-16, aimN=-170, foreN=-20, weapon=-10, aimF=-150,
            foreF=-20, hold=0, air=16)), (.42, r(torso=-22, head=-20, aimN=-176, foreN=-24, weapon=-24, aimF=-160,
                foreF=-20, hold=0, air=20)),
            (.5, r(torso=30, head=16, aimN=-80, foreN=0, weapon=110, aimF=-84, foreF=0, hold=0, dx=20, air=-6)),
            (.68, r(torso=32, head=18, aimN=-70, foreN=0, weapon=118, aimF=-74, foreF=0, hold=0, dx=20, air=-8)),
            (.95, r()), **flares(.14, .44)),
    )


def lantern(r, l):
    return dict(
        hit1=hit(.72, (0, r(plant=None)), (.2, r(torso=-24, dx=-12, squash=.1, air=8, tongue=-20)),
            (.34, r(torso=-30, dx=-16, squash=.16, air=10, tongue=-30)),
            (.4, r(torso=28, dx=34, squash=-.14, air=-10, tongue=-10)), (.5, r(torso=22, dx=28, squash=-.04, tongue=20)),
            (.72, r())),
        hit2=hit(.8, (0, r(plant=None)), (.14, r(torso=-26, dx=-14, squash=.1, air=18)),
            (.22, r(torso=-16, dx=-10, squash=.06, air=20)), (.32, r(torso=46, dx=34, squash=-.12, air=-36)),
            (.42, r(torso=30, dx=36, squash=.1, air=-40)), (.6, r(torso=4, dx=14, air=-6)), (.8, r())),
    )


def leaps(length, speed, *keys, **more):
    return dict(length=length, loop=True, speed=speed, blend=.08, keys=list(keys), **more)


def monkey(r, l):
    """The monkey jumps instead of walking."""
    crouch = r(torso=44, head=10, legN=60, shinN=92, legF=-40, shinF=96, footF=20, armN=20, foreN=-50, armF=-40,
        foreF=-20, weapon=90, plant=None)
    off = r(torso=30, head=-14, legN=-20, shinN=30, footN=50, legF=30, shinF=20, footF=70, armN=60, foreN=-40,
        armF=-110, foreF=-20, weapon=70, air=14, plant=None)
    tuck = r(torso=40, head=0, legN=-76, shinN=110, footN=10, legF=-50, shinF=110, footF=30, armN=50, foreN=-60,
        armF=-90, foreF=-40, weapon=84, air=52, plant=None)
    high = r(torso=-24, head=-10, aimN=-200, foreN=-30, weapon=-70, aimF=-190, foreF=-20, legN=-40, shinN=90, footN=20,
        legF=-10, shinF=100, footF=50, air=56, plant=None)
    slam = r(torso=56, head=24, aimN=-56, foreN=-6, weapon=100, aimF=-50, foreF=-10, legN=50, shinN=70, legF=-60,
        shinF=90, dx=30, plant=None)
    return dict(run=leaps(.62, 240, (0, crouch), (.13, off), (.3, tuck),
        (.46, r(torso=14, head=4, legN=-50, shinN=30, footN=-10, legF=-30, shinF=40, armF=-70, weapon=76, air=26,
        plant=None)), (.62, crouch)),
        hit1=hit(.68, (0, r(plant=None)), (.12, crouch), (.22, {**high, 'dx': 12}), (.3, slam), (.42, slam),
            (.56, {**tuck, 'air': 20, 'dx': 12}), (.68, r(plant=None))),
        hit2=hit(.9, (0, r(plant=None)), (.2, {**crouch, 'torso': 56}), (.28, {**high, 'turn': 40, 'dx': 8}),
            (.37, {**tuck, 'turn': 250, 'air': 66, 'dx': 26, 'weapon': 330, 'head': 260}),
            (.45, {**slam, 'turn': 360, 'weapon': 460, 'head': 384, 'footN': 360, 'footF': 360}),
                (.6, {**slam, 'turn': 360, 'weapon': 462, 'head': 384, 'footN': 360, 'footF': 360}),
            (.9, r(plant=None, turn=360, weapon=444, head=360, footN=360, footF=360))))


def corpse(r, l):
    """The walking corpse moves with stiff knees."""
    sink = r(torso=8, head=6, legN=-22, shinN=50, legF=-26, shinF=54, plant=None)
    hop = r(torso=-4, head=-4, legN=-4, shinN=6, footN=24, legF=-8, shinF=8, footF=24, air=30, plant=None)
    claw = r(torso=34, head=14, aimN=-62, foreN=0, aimF=-70, foreF=0, legN=-10, shinN=24, legF=-14, shinF=28, dx=34,
        plant=None)
    up = r(torso=-20, head=-14, aimN=-160, foreN=0, aimF=-168, foreF=0, legN=-16, shinN=40, legF=-20, shinF=44,
        plant=None)
    return dict(run=leaps(.56, 160, (0, sink), (.14, {**hop, 'air': 18}), (.28, hop),
        (.44, {**hop, 'footN': 0, 'footF': 0, 'air': 10}), (.56, sink)),
        hit1=hit(.7, (0, r(plant=None)), (.18, up), (.24, {**up, 'air': 14, 'dx': 14}), (.3, claw), (.44, claw),
            (.7, r(plant=None))),
        hit2=hit(.95, (0, r(plant=None)), (.2, {**up, 'torso': -28}), (.34, {**up, 'torso': -32, 'air': 3}),
            (.39, {**hop, 'aimN': -150, 'aimF': -150, 'air': 34, 'dx': 30}), (.45, {**claw, 'torso': 54, 'dx': 60}),
            (.64, {**claw, 'torso': 56, 'dx': 60}), (.95, r(plant=None))))


def shield(r, l):
    """The soldier with a tall shield hits with the shield first, then with the blade."""
    low = r(torso=-8, head=0, armF=-10, foreF=-90, armN=70, foreN=-100, weapon=80, legN=34, shinN=40, legF=-30,
        shinF=20)
    return dict(hit1=hit(.66, (0, r(plant=None)), (.16, low), (.24, {**low, 'torso': -12}),
        (.3, l(torso=26, aimF=-88, foreF=-4, armN=70, foreN=-90, weapon=70)),
            (.42, l(torso=28, aimF=-86, foreF=-4, armN=70, foreN=-90, weapon=70)), (.66, r())),
        hit2=hit(.9, (0, r(plant=None)), (.18, r(torso=-14, aimN=-190, foreN=-40, weapon=-50, armF=-50, foreF=-50)),
            (.38, r(torso=-20, aimN=-196, foreN=-44, weapon=-60, armF=-46, foreF=-56)),
            (.45, l(torso=30, aimN=-82, foreN=0, weapon=90, armF=10, foreF=-60)),
                (.54, l(torso=36, aimN=-56, foreN=0, weapon=110, armF=16, foreF=-60)),
            (.66, l(torso=36, aimN=-56, foreN=0, weapon=110, armF=16, foreF=-60)), (.9, r())))


def ladle(r, l):
    """The cook hits with the ladle first, then with the belly."""
    up = r(torso=-18, head=-6, aimN=-190, foreN=-40, weapon=-60, armF=-60, foreF=-50)
    back = r(torso=28, head=20, armN=50, foreN=-60, weapon=-70, armF=60, foreF=-50, legN=34, shinN=50, legF=-44,
        shinF=66)
    bump = r(torso=-30, head=-26, armN=80, foreN=-20, weapon=-100, armF=90, foreF=-20, legN=-20, shinN=10, footN=-14,
        legF=36, shinF=0, footF=34, dx=40, air=6, plant=None)
    return dict(hit1=hit(.66, (0, r(plant=None)), (.14, up), (.24, {**up, 'torso': -22, 'weapon': -74}),
        (.3, l(torso=26, aimN=-80, foreN=0, weapon=90, armF=60)),
            (.38, l(torso=34, aimN=-50, foreN=0, weapon=112, armF=70)),
                (.48, l(torso=34, aimN=-50, foreN=0, weapon=112, armF=70)), (.66, r())),
        hit2=hit(.9, (0, r(plant=None)), (.2, back), (.36, {**back, 'torso': 34, 'squash': .05, 'dx': -10,
            'plant': None}), (.45, bump), (.56, {**bump, 'air': 0, 'dx': 44}), (.9, r(plant=None))))


def doll(r, l):
    """The paper doll turns on its edge when it walks, and folds when it falls."""
    flat = lambda face, lean, legs, air=0: r(torso=lean, head=lean, legN=legs, shinN=0, legF=-legs, shinF=0, footN=0,
        footF=0, face=face, air=air, armN=-40, armF=40, weapon=20, plant=None)
    fold = r(torso=-74, head=-80, aimN=-150, foreN=0, weapon=-120, armF=-60, foreF=0, legN=14, shinN=0, legF=-10,
        shinF=0)
    snap = r(torso=74, head=50, aimN=-64, foreN=0, weapon=104, armF=60, foreF=0, legN=22, shinN=0, legF=-26, shinF=0)
    return dict(run=leaps(.9, 120, (0, flat(1, 7, 20)), (.18, flat(1, -4, 0, 4)), (.3, flat(-1, 4, -8, 8)),
        (.45, flat(-1, -7, -20)), (.63, flat(-1, 4, 0, 4)), (.75, flat(1, -4, 8, 8)), (.9, flat(1, 7, 20))),
        hit1=hit(.66, (0, r(plant=None)), (.14, fold), (.23, {**fold, 'torso': -82}), (.3, snap),
            (.42, {**snap, 'torso': 78}), (.66, r())),
        hit2=hit(.95, (0, r(plant=None)), (.16, r(torso=-16, head=-10, armN=20, foreN=0, weapon=60, armF=-40)),
            (.36, r(torso=-22, head=-14, armN=30, foreN=0, weapon=66, armF=-50)),
            (.45, r(torso=30, head=10, aimN=-88, foreN=0, weapon=90, armF=60, legN=24, shinN=0, legF=-28, shinF=0)),
                (.62, r(torso=30, head=10, aimN=-90, foreN=0, weapon=90, armF=60, legN=24, shinN=0, legF=-28, shinF=0)),
            (.95, r()), shows=dict(weapon=[(.22, .8, 1)])))


ROLLED_UP = {part: [(0, 99, -1)] for part in ('paw1', 'paw2', 'armN', 'armF', 'weapon', 'weapon2')}


def drum(r, l):
    """The living drum pulls in its arms and legs and rolls."""
    ball = lambda turn, **more: r(torso=turn, air=-8, plant=None, **more)
    high = r(torso=-8, armN=190, armF=-190, weapon=-30, weapon2=30, air=2)
    beat = r(torso=8, armN=290, armF=-240, weapon=62, weapon2=-62, squash=.08)
    hidden = {part: [(.17, .5, -1)] for part in ROLLED_UP}
    return dict(run=leaps(.8, 200, *[(.2 * i, ball(90 * i, squash=.03 * (i % 2))) for i in range(5)], shows=ROLLED_UP),
        hit1=hit(.74, (0, r(plant=None)), (.15, r(torso=-34, dx=-16, squash=.05, armN=150, armF=-170, plant=None)),
            (.3, ball(180, dx=40, squash=-.04)), (.38, ball(250, dx=50, squash=.1)), (.5, ball(330, dx=30)),
            (.58, r(torso=364, dx=16, plant=None)), (.74, r(torso=364, plant=None)), shows=hidden),
        hit2=hit(.9, (0, r(plant=None)), (.16, high), (.36, {**high, 'torso': -12, 'air': 5, 'squash': -.04}),
            (.45, beat), (.53, {**high, 'air': 0}), (.6, beat), (.7, beat), (.78, {**high, 'air': 0}), (.9, r())))


def whip(r, l):
    """The whip goes back in a curve, shoots forward and curls up again."""
    lash = lambda *a: {'lash%d' % (i + 1): v for i, v in enumerate(a)}
    back = r(torso=-16, head=-4, aimN=-200, foreN=-40, weapon=-60, armF=-70, foreF=-30, legN=30, shinN=26, legF=-24,
        shinF=10, **lash(-120, -10, 10, 10))
    crack = l(torso=24, aimN=-88, foreN=0, weapon=88, armF=70, **lash(-110, 20, 35, 25))
    wide = r(torso=-18, aimN=-250, foreN=-20, weapon=-90, armF=-80, legN=34, shinN=34, legF=-26, shinF=8,
        **lash(-130, 40, 60, 50))
    return dict(hit1=hit(.66, (0, r(plant=None)), (.14, back), (.24, {**back, 'torso': -20}), (.3, crack),
        (.4, {**crack, **lash(-104, 14, 45, 50)}), (.66, r())),
        hit2=hit(.9, (0, r(plant=None)), (.2, wide), (.37, {**wide, 'torso': -24}), (.45, {**crack, 'torso': 30}),
            (.53, {**crack, 'torso': 20, 'aimN': -120, 'weapon': 50, **lash(-118, -6, 10, 10)}),
            (.62, {**crack, 'torso': 32}), (.7, {**crack, 'torso': 32, **lash(-100, 14, 50, 50)}), (.9, r())))


def cymbals(r, l):
    open_ = lambda **more: r(torso=-12, head=-8, aimN=30, foreN=-30, aimF=-130, foreF=-20, weapon=30, weapon2=-30,
        **more)
    clash = l(torso=18, aimN=-84, foreN=-6, aimF=-92, foreF=-4, weapon=90, weapon2=86)
    over = r(torso=-14, head=-16, aimN=-220, foreN=-10, aimF=-130, foreF=-10, weapon=-40, weapon2=40)
    return dict(hit1=hit(.66, (0, r(plant=None)), (.16, open_()), (.24, open_(dx=-6, plant=None)), (.3, clash),
        (.36, {**clash, 'aimN': -74, 'aimF': -102}), (.42, clash), (.66, r())),
        hit2=hit(.95, (0, r(plant=None)), (.18, over), (.37, {**over, 'torso': -18, 'air': 3}),
            (.45, r(torso=-4, head=-10, aimN=-172, foreN=-4, aimF=-180, foreF=0, weapon=-4, weapon2=4)),
            (.52, {**over, 'aimN': -196, 'aimF': -150}), (.6, r(torso=-4, head=-10, aimN=-172, foreN=-4, aimF=-180,
                foreF=0, weapon=-4, weapon2=4)), (.74, r(torso=0, aimN=-172, foreN=-4, aimF=-180, foreF=0)),
                (.95, r())))


def bell(r, l):
    """Attacks with a bell on a staff."""
    ring = lambda t, a: (t, r(torso=-6 + a * .2, head=-12, aimN=-150, foreN=-14, weapon=a, armF=-80, foreF=-60))
    return dict(hit1=hit(.66, (0, r(plant=None)), (.2, r(torso=-10, aimN=-180, foreN=-30, weapon=-44, armF=-50)),
        (.3, l(torso=26, aimN=-76, foreN=-4, weapon=86, armF=50)),
        (.44, l(torso=30, aimN=-66, foreN=-4, weapon=98, armF=60)), (.66, r())),
        hit2=hit(1, (0, r(plant=None)), ring(.12, -26), ring(.22, 22), ring(.32, -28),
            (.45, l(torso=34, head=16, aimN=-96, foreN=0, weapon=40, armF=-60, foreF=-30)),
            (.6, l(torso=34, head=16, aimN=-94, foreN=0, weapon=46, armF=-60, foreF=-30)), (1, r())))


# ---- bosses: they stand still before the heavy attack, and a light flares

def ape(r, l):
    up = r(torso=-26, head=-16, aimN=-176, foreN=-10, aimF=-184, foreF=-6, legN=26, shinN=10, legF=-30, shinF=20,
        flare=0)
    slam = r(torso=62, head=20, aimN=-38, foreN=-4, aimF=-44, foreF=-4, legN=50, shinN=50, legF=-50, shinF=70)
    return dict(hit1=hit(.8, (0, r(plant=None)), (.16, r(torso=-6, aimN=70, foreN=-40, armF=-70, foreF=-10)),
        (.27, r(torso=-10, aimN=84, foreN=-44, armF=-74, foreF=-10)),
            (.35, l(torso=36, aimN=-84, foreN=0, armF=40, dx=20)),
                (.46, l(torso=40, aimN=-130, foreN=-20, armF=50, dx=20)),
                (.58, l(torso=36, aimN=-130, foreN=-24, armF=50)), (.7, r(armN=-20, armF=-10, foreF=-80)), (.8, r())),
        hit2=hit(1.05, (0, r(plant=None)), (.13, up), (.4, {**up, 'torso': -32, 'flare': 90}),
            (.44, {**up, 'torso': -10, 'air': 8}), (.5, slam), (.56, {**slam, 'squash': .05}), (.8, slam), (1.05, r()),
            **flares(.06, .42)))


def ram(r, l):
    """The boss crouches behind the shield, then charges with it."""
    low = r(torso=30, head=10, armN=84, foreN=-80, weapon=-70, aimF=-58, foreF=-50, legN=50, shinN=70, legF=-60,
        shinF=92, flare=0)
    rush = dict(torso=38, armN=90, foreN=-60, weapon=-80, aimF=-84, foreF=-10, plant=None)
    reach = dict(legN=-46, shinN=26, footN=-10, legF=38, shinF=50, footF=60)
    under = dict(legN=2, shinN=26, footN=4, legF=-48, shinF=98, footF=40)
    other = lambda legs: {k[:-1] + 'NF'[k[-1] == 'N']: v for k, v in legs.items()}
    return dict(hit1=axe(r, l)['hit1'], hit2=hit(1.2, (0, r(plant=None)), (.14, low),
        (.36, {**low, 'torso': 34, 'dx': -10, 'plant': None, 'flare': 90}),
        *[(.42 + .06 * i, r(**rush, **legs)) for i, legs in enumerate((reach, under, other(reach), other(under),
        reach))],
        (.69, r(torso=-10, aimN=-190, foreN=-30, weapon=-30, armF=-40, foreF=-40, plant=None)),
            (.76, l(torso=40, head=16, aimN=-56, foreN=-4, weapon=112, armF=40)),
            (.95, l(torso=40, head=16, aimN=-56, foreN=-4, weapon=112, armF=40)), (1.2, r()),
        **flares(.06, .38)))


def maul(r, l):
    """Attacks with a long, heavy hammer. The heavy attack needs both hands."""
    up = r(torso=-24, head=-14, aimN=-190, foreN=-24, weapon=-34, hold=1, grip=24, legN=32, shinN=28, legF=-28,
        shinF=10, footF=-10, flare=0)
    slam = l(torso=50, head=22, aimN=-50, foreN=-6, weapon=104, hold=1, grip=22, legN=54, legF=-78, shinF=90)
    return dict(hit1=hit(.85, (0, r(plant=None)), (.2, r(torso=-14, aimN=80, foreN=-50, weapon=-66, armF=-70, foreF=-20,
        legN=34, shinN=34, legF=-28, shinF=10)), (.32, r(torso=-18, aimN=94, foreN=-50, weapon=-72, armF=-74, foreF=-20,
        legN=34, shinN=36, legF=-28, shinF=8)),
            (.4, l(torso=26, aimN=-84, foreN=0, weapon=90, armF=70)),
                (.48, l(torso=28, aimN=-116, foreN=-10, weapon=50, armF=80)),
                (.6, l(torso=26, aimN=-118, foreN=-12, weapon=46, armF=78)), (.85, r())),
        hit2=hit(1.2, (0, r(plant=None)), (.16, up), (.46, {**up, 'torso': -30, 'weapon': -48, 'flare': 120}),
            (.52, {**up, 'air': 16, 'torso': -10}), (.6, slam), (.68, {**slam, 'torso': 53, 'squash': .03}),
            (.92, slam), (1.2, r()), **flares(.08, .5)))


def sun(r, l):
    high = r(torso=-14, head=-14, aimN=-168, foreN=-8, weapon=-4, aimF=-176, foreF=-4, air=20, flare=0)
    return dict(hit1=hit(.8, (0, r(plant=None)), (.16, r(torso=-14, aimN=50, foreN=-60, weapon=-60, armF=-90, air=8)),
        (.27, r(torso=-18, aimN=56, foreN=-60, weapon=-70, armF=-94, air=10, dx=-10)),
            (.35, r(torso=24, head=8, aimN=-84, foreN=-4, weapon=86, armF=50, dx=18, air=-6)),
                (.5, r(torso=26, head=8, aimN=-74, foreN=-4, weapon=100, armF=54, dx=20, air=-6)), (.8, r())),
        hit2=hit(1.2, (0, r(plant=None)), (.16, high), (.48, {**high, 'air': 30, 'torso': -18, 'flare': 180}),
            (.6, r(torso=40, head=20, aimN=-66, foreN=0, weapon=112, aimF=-60, foreF=0, dx=24, air=-14)),
            (.85, r(torso=42, head=20, aimN=-64, foreN=0, weapon=114, aimF=-58, foreF=0, dx=24, air=-14)), (1.2, r()),
                **flares(.08, .56)))


def sleeves(r, l):
    """Attacks with long sleeves, used like whips. The lady who wears them takes her face off before the heavy
    attack."""
    l = lambda **more: r(**{**dict(torso=18, head=6, legN=36, shinN=6, footN=12, legF=-48, shinF=50), **more})
    bare = r(torso=-16, head=-8, aimN=-244, foreN=-20, aimF=-128, foreF=-30, wind=50, flare=0, legN=24, shinN=18,
        legF=-22, shinF=14)
    return dict(hit1=hit(.74, (0, r(plant=None)), (.14, r(torso=-10, aimN=60, foreN=-40, armF=-40, wind=40)),
        (.26, r(torso=-14, aimN=70, foreN=-40, armF=-44, wind=50)), (.35, l(aimN=-96, foreN=0, armF=60, wind=-90)),
        (.48, l(aimN=-90, foreN=0, armF=64, wind=-90)), (.74, r(wind=0))),
        hit2=hit(1.05, (0, r(plant=None)), (.13, bare), (.4, {**bare, 'torso': -22, 'flare': 90, 'air': 3}),
            (.5, l(torso=30, aimN=-92, foreN=0, aimF=-84, foreF=0, wind=-100)),
            (.7, l(torso=32, aimN=-86, foreN=0, aimF=-78, foreF=0, wind=-100)), (1.05, r(wind=0)),
            **flares(.04, .42, head=[(.08, .9, 1)])))


# ---- bodies without two legs of their own

def beast(s, idle, flinch, tossed, lie, leap, **own):
    """Creates all movements of a body without two legs from a few poses: standing, breathing, hit, thrown, lying, in
    the air."""
    mid = lambda p: {k: (v + s.get(k, 0)) / 2 for k, v in p.items()}
    low = {**flinch, 'torso': 12 - flinch.get('torso', 0) * .3, 'head': 30, 'squash': .08}
    hurt = lambda p, length=.35: dict(length=length, blend=.03, keys=[(0, s), (.08, p), (length, mid(p))])
    rise = lambda p: dict(length=.2, keys=[(0, mid(p)), (.2, s)])
    breath = lambda length, calm, **more: dict(length=length, loop=True, calm=calm, blend=.12,
        keys=[(0, {**s, **more}), (length / 2, {**idle, **more}), (length, {**s, **more})])
    down = {**lie, 'squash': .12}
    return {**dict(stand=breath(1.2, 6), fightIdle=breath(.8, 8), inactive=breath(2.2, 4, head=24), run=breath(.7, 10),
        hurt=hurt(flinch), hurt1=hurt(low), hurt2=hurt({**flinch, 'air': flinch.get('air', 0) + 8}, .4),
        hurtToStand=rise(flinch), hurtToStand1=rise(low), hurtToStand2=rise(flinch),
            hurtFloat=dict(length=.3, blend=.04, keys=[(0, flinch), (.3, tossed)]),
            hurtFall=dict(length=.3, keys=[(0, tossed), (.3, {**lie, 'hip': lie['hip'] + 14})]),
        hurtLand=dict(length=.4, blend=.03, keys=[(0, {**lie, 'hip': lie['hip'] + 8}), (.08, down),
            (.2, {**lie, 'hip': lie['hip'] + 6}), (.3, lie), (.4, lie)]),
        collapse=dict(length=.6, blend=.04, keys=[(0, flinch), (.2, tossed), (.42, {**lie, 'hip': lie['hip'] + 8}),
            (.5, down), (.6, lie)]), lay=dict(length=1.6, loop=True,
            keys=[(0, lie), (.8, {**lie, 'squash': .02}), (1.6, lie)]),
        recover=dict(length=.5, keys=[(0, lie), (.3, mid(tossed)), (.5, s)]),
            jumpUp=dict(length=.35, blend=.04, keys=[(0, {**s, 'squash': .1}), (.35, leap)]),
            jumpDown=dict(length=.3, keys=[(0, leap), (.3, {**s, 'squash': .08})]),
        victoryPose=hit(1.2, (0, s), (.3, leap), (.5, idle), (.7, leap), (.9, idle), (1.2, idle))), **own}


def crane():
    neck = lambda a, b, c, head: dict(neck1=a, neck2=b, neck3=c, head=head)
    s = dict(torso=-8, wingN=-10, wingF=0, hip=92, **neck(-6, -30, 0, 12))
    pose = lambda **more: {**s, **more}
    beat = lambda length, n, lean=0, dip=5, **more: [(length * i / (2 * n),
        pose(torso=lean - 8 + 3 * (i % 2), wingN=-92 if i % 2 else 16, wingF=-80 if i % 2 else 26,
        hip=92 + (dip if i % 2 else -dip), **more)) for i in range(2 * n + 1)]
    fold = pose(torso=-26, wingN=26, wingF=36, hip=112, dx=-12, **neck(-50, 10, 60, 30))
    stab = pose(torso=38, wingN=-26, wingF=-14, hip=74, dx=34, **neck(46, 0, 0, 30))
    wide = pose(torso=-34, wingN=34, wingF=60, hip=112, **neck(-40, -10, 20, -6))
    gust = pose(torso=-14, wingN=-150, wingF=-136, hip=98, dx=8, **neck(10, -10, 10, 20))
    lie = dict(torso=0, turn=-168, wingN=120, wingF=-60, hip=20, **neck(34, 4, 2, -176))
    return beast(s, pose(wingN=-92, wingF=-80, hip=98), pose(torso=-44, wingN=-60, wingF=40, dx=-8,
        **neck(-60, -30, -20, -40)), dict(pose(torso=-40, wingN=20, wingF=60, **neck(-50, -40, -30, -60)), turn=-60,
        hip=80), lie,
        pose(wingN=24, wingF=34, hip=116), stand=dict(length=.9, loop=True, calm=10, blend=.12, keys=beat(.9, 1)),
            run=dict(length=.6, loop=True, speed=260, blend=.08, keys=beat(.6, 1, 16, 7, neck1=36, neck2=-4, neck3=0)),
        fightIdle=dict(length=.7, loop=True, calm=12, blend=.1, keys=beat(.7, 1, -4)),
        hit1=hit(.72, (0, s), (.14, fold), (.22, {**fold, 'torso': -30}), (.3, stab), (.4, stab),
            (.54, pose(wingN=-80, wingF=-70, dx=14)), (.72, s)),
        hit2=hit(.95, (0, s), (.18, wide), (.37, {**wide, 'torso': -40, 'hip': 118}), (.45, gust),
            (.53, {**wide, 'hip': 104}), (.62, gust), (.78, pose(wingN=10)), (.95, s)))


def snake():
    """The snake moves in a wave that runs through its body from head to tail."""
    def wave(q, size=27):
        slope = [size * math.sin(math.tau * q + i * 1.15) for i in range(6)]
        return {'tail%d' % (i + 1): a - (slope[i - 1] if i else 0) for i, a in enumerate(slope)}
    neck = lambda *a: {'neck%d' % (i + 1): v for i, v in enumerate(a)}
    pose = lambda q=0, **more: {**dict(hip=17, head=8), **neck(-22, 4, 34, 16, -8), **wave(q), **more}
    sway = lambda length, n, lean, **more: dict(length=length, loop=True, blend=.1, floor=False,
        keys=[(length * i / n, pose(-i / n, **{**neck(-22 + lean + 5 * math.sin(math.tau * i / n), 4,
            34 - 6 * math.sin(math.tau * i / n), 16, -8), **more})) for i in range(n + 1)])
    coil = pose(.2, head=10, dx=-14, **neck(-64, -12, 76, 52, -14))
    bite = pose(.6, head=14, dx=22, **neck(58, 8, 6, 4, 4))
    tall = pose(.2, head=-6, **neck(-14, -10, 4, 8, 18))
    drop = pose(.7, head=40, dx=16, **neck(30, 22, 26, 22, 8))
    lie = dict(pose(0, head=8), **neck(84, 6, -4, 3, 2), hip=14)
    return {n: {**m, 'floor': False} for n, m in beast(pose(), pose(.5),
        pose(.3, head=-40, dx=-8, **neck(-50, -20, 10, -20, -20)),
        pose(.4, hip=60, head=-70, turn=-30, **neck(-40, -20, -10, -20, -20)), lie, pose(.3, **neck(-6, 0, 10, 10, 4)),
        stand=sway(1.6, 8, 0), run=sway(.7, 8, 16), fightIdle=sway(1, 8, -8),
        hit1=hit(.7, (0, pose()), (.15, coil), (.24, {**coil, 'dx': -18}), (.3, bite), (.4, bite), (.7, pose())),
        hit2=hit(.95, (0, pose()), (.2, tall), (.37, {**tall, 'head': -14}), (.45, drop), (.6, drop),
            (.95, pose()))).items()}


def stone_lion():
    """A stone lion without joints, which hops and falls heavily."""
    s = dict(torso=0, head=0, hip=1)
    pose = lambda **more: {**s, **more}
    up, land = pose(torso=-10, head=-14, hip=26, squash=-.04), pose(torso=5, head=8, squash=.09)
    tilt = pose(torso=-30, head=-38, dx=-10)
    slam = pose(torso=12, head=18, dx=26, squash=.1)
    lie = dict(torso=0, turn=-84, head=-88, hip=46, dx=-20, tail=90)
    return beast(s, pose(squash=.012, head=2), pose(torso=-12, head=-18), dict(torso=-10, turn=-40, head=-54, hip=66),
        lie, up, run=leaps(.6, 90, (0, land), (.1, pose(torso=-6, head=-6, hip=4)), (.28, up),
        (.48, pose(torso=4, hip=8)), (.54, land), (.6, land)),
        hit1=hit(.74, (0, s), (.14, {**land, 'dx': -8}), (.23, pose(torso=-14, head=-20, hip=46, dx=16)), (.3, slam),
            (.46, {**slam, 'squash': .02}), (.6, pose(hip=14, dx=10)), (.74, s)),
        hit2=hit(1, (0, s), (.2, tilt), (.37, {**tilt, 'torso': -36, 'head': -48}), (.45, slam),
            (.52, pose(torso=2, dx=26, hip=6)), (.6, slam), (.8, pose(dx=20, squash=.01)), (1, s)))


def tortoise():
    """The tortoise walks slowly on four legs, while the snake on its back attacks."""
    snake = lambda *a: {'snake%d' % (i + 1): v for i, v in enumerate(a)}
    stand = dict(torso=0, head=4, legN=4, shinN=-4, legF=-8, shinF=8, leg2N=6, shin2N=-6, leg2F=-6, shin2F=6, fang=0,
        **snake(0, 14, 18, 24, 30))
    s = lambda **more: {**stand, **more}
    walk = lambda q, **more: s(legN=24 * q, shinN=-24 * q + 6, legF=-24 * q, shinF=24 * q, leg2N=-22 * q, shin2N=22 * q,
        leg2F=22 * q, shin2F=-22 * q, torso=1.5 * q, head=4 - 5 * q, **more)
    coil = s(**snake(-26, -20, 40, 60, 50), head=10)
    bite = s(**snake(40, 34, 12, 6, 6), head=0, fang=16, torso=3)
    rear = s(turn=-25, torso=-3, head=-34, legN=-14, shinN=44, legF=-26, shinF=50, leg2N=24, shin2N=2, leg2F=14,
        shin2F=10, flare=0, **snake(16, 0, -10, -10, 40))
    stomp = s(torso=5, head=16, legN=10, shinN=-4, legF=-12, shinF=14, squash=.07, **snake(20, 30, 30, 20, 10))
    fallen = {n: {**m, 'keys': [(t, {**(snake(-66, -4, 4, -6, 10) if p.get('turn', 0) < -100 else snake(-14, 20, 30, 40,
        40)), **p})
        for t, p in m['keys']]} for n, m in four().items()}
    all = {**fallen, **dict(stand=dict(length=1.8, loop=True, calm=6, blend=.12,
        keys=[(0, s()), (.9, s(torso=1, head=9, **snake(8, 6, 24, 14, 36))), (1.8, s())]),
        run=dict(length=1.5, loop=True, speed=60, blend=.1, keys=[(0, walk(1)),
            (.38, s(legF=-10, shinF=30, leg2N=6, shin2N=24, **snake(6, 8, 20, 20, 30))), (.75, walk(-1)),
            (1.13, s(legN=-10, shinN=34, leg2F=0, shin2F=30, **snake(-4, 18, 16, 24, 30))), (1.5, walk(1))]),
        fightIdle=dict(length=1.2, loop=True, calm=8, blend=.1, keys=[(0, s(head=10)),
            (.6, s(head=16, **snake(-10, 4, 34, 34, 30))), (1.2, s(head=10))]),
        hit1=hit(.95, (0, s()), (.2, coil), (.32, {**coil, **snake(-32, -24, 44, 66, 54)}), (.4, bite), (.54, bite),
            (.95, s())),
        hit2=hit(1.25, (0, s()), (.2, rear), (.48, {**rear, 'turn': -31, 'flare': 90}), (.6, stomp),
            (.66, s(torso=2, squash=-.02)), (.74, {**stomp, 'squash': .03}), (.9, s(torso=3, head=12)), (1.25, s()),
            **flares(.08, .52)))}
    return {**all, 'collect': hit(.6, (0, s()), (.3, s(head=30)), (.6, s())), 'standRide': all['stand'],
        'runRide': all['run'],
        'hurtRide': all['hurt']}


# ---- weapons that heroes pick up in battle

# How a hero on guard holds each of them, by id in res/ini/change_weapon.ini
FOUND = {
    47000001: dict(armN=-6, foreN=-96, weapon=-58, hold=1, grip=12),
    47000002: dict(armN=-8, foreN=-72, weapon=4, hold=1, grip=-4),
    47000003: dict(armN=34, foreN=-74, weapon=74, hold=1, grip=34),
}


def found(career):
    """The movements with these weapons: fightIdle and the weapon's id, and an attack. hit11 swings the club, hit12
    throws the jar, hit13 thrusts with the flag. There is no hit10, because effect10 belongs to no movement. The attacks
    take as long as those of the career."""
    own = combo(career)
    lunge = LUNGE if career != 'fan' else dict(torso=22, head=6, legN=38, shinN=6, footN=14, legF=-52, shinF=54)
    attacks = (smash, own['hit4']), (hurl, own['hit1']), (thrust, own['hit4'])
    moves = {}
    for n, ((id, arms), (attack, usual)) in enumerate(zip(FOUND.items(), attacks), 1):
        carry = dict(stand={}, ready={**CARRY[career]['ready'], **arms}, run=({}, {}))
        ready = {'plant': 'N', **STAND, **READY, **carry['ready']}
        r = lambda **more: {**ready, **more}
        l = lambda **more: {**ready, **lunge, **more}
        look = dict(shows=dict(weapon=[(0, 99, n)]),
            hides=('wuqi_effect', 'wuqi2_effect'))                   # the glow of the hero's own weapon
        moves['fightIdle%d' % id] = {**look, **common(carry)['fightIdle']}
        moves['hit%d' % (10 + n)] = {**look, **attack(r, l, usual['length'])}
    return moves


def smash(r, l, length):
    high = r(torso=-16, head=-6, aimN=-168, foreN=-50, weapon=-62, legN=34, shinN=30, legF=-28, shinF=10, footF=-10)
    return hit(length, (0, r(plant=None)), (.1, high), (.15, {**high, 'torso': -20, 'weapon': -72}),
        (.22, l(torso=36, head=12, aimN=-72, foreN=-10, weapon=92)),
        (.28, l(torso=42, head=16, aimN=-54, foreN=-8, weapon=110)),
        (.38, l(torso=42, head=16, aimN=-54, foreN=-8, weapon=109)), (length, r()))


def hurl(r, l, length):
    return hit(length, (0, r(plant=None)), (.08, r(torso=-14, head=-4, aimN=14, foreN=-60, weapon=-30, legN=34, shinN=30,
        legF=-26, shinF=8, footF=-8)),
        (.15, l(torso=26, aimN=-82, foreN=-6, weapon=40)), (.22, l(torso=32, aimN=-104, foreN=-4, weapon=60, hold=0,
            armF=-110, foreF=-10)), (length, r()), shows=dict(weapon=[(0, .15, 2), (.15, 99, -1)]))


def thrust(r, l, length):
    back = r(torso=-14, head=-2, armN=78, foreN=-84, weapon=88, grip=44, legN=36, shinN=34, legF=-26, shinF=10)
    return hit(length, (0, r(plant=None)), (.1, back), (.2, l(torso=36, head=12, aimN=-78, foreN=-8, weapon=91, grip=8)),
        (.32, l(torso=38, head=12, aimN=-80, foreN=-6, weapon=92, grip=8)), (length, r()))


# ---- four legs: N and F are the fore legs, 2N and 2F the hind legs

def four():
    stand = dict(torso=0, head=4, legN=6, shinN=-6, legF=-24, shinF=24, leg2N=8, shin2N=-8, leg2F=24, shin2F=-24,
        tail=0)
    s = lambda **more: {**stand, **more}
    crouch = s(torso=5, head=8, legN=-46, shinN=46, legF=-56, shinF=56, leg2N=46, shin2N=-46, leg2F=56, shin2F=-56)
    gather = s(torso=1, head=10, legN=34, shinN=52, legF=20, shinF=64, leg2N=-44, shin2N=6, leg2F=-30, shin2F=0)
    reach = s(torso=-5, head=-2, legN=-66, shinN=10, legF=-52, shinF=16, leg2N=62, shin2N=-8, leg2F=50, shin2F=0,
        air=10)
    pounce = s(torso=-22, head=-16, legN=-86, shinN=30, legF=-96, shinF=40, leg2N=50, shin2N=0, leg2F=64, shin2F=-10,
        air=16, dx=16)
    flinch = s(torso=-12, head=-34, legN=-26, shinN=20, legF=-50, shinF=30, leg2N=-10, shin2N=10, leg2F=24, shin2F=-24,
        dx=-10)
    low = s(torso=10, head=34, legN=-50, shinN=50, legF=-60, shinF=60, leg2N=14, shin2N=-14, leg2F=36, shin2F=-36,
        dx=-10)
    tossed = s(turn=-50, torso=-6, head=-80, legN=-60, shinN=30, legF=-80, shinF=40, leg2N=30, shin2N=-30, leg2F=10,
        shin2F=-40, hip=70)
    lie = s(turn=-180, torso=0, head=-196, legN=-24, shinN=50, legF=14, shinF=40, leg2N=24, shin2N=-50, leg2F=-10,
        shin2F=-40, hip=42)
    hurt = lambda pose, length=.35: dict(length=length, blend=.03,
        keys=[(0, s()), (.08, pose), (length, {**pose, 'head': pose['head'] / 2, 'torso': pose['torso'] / 2})])
    rise = lambda pose: dict(length=.2, keys=[(0, {**pose, 'head': pose['head'] / 2, 'torso': pose['torso'] / 2}),
        (.2, s())])
    return dict(
        stand=dict(length=1.2, loop=True, calm=10, blend=.12,
            keys=[(0, s()), (.6, s(torso=2, head=8, legN=2, shinN=4, leg2N=14, shin2N=-18)), (1.2, s())]),
        run=dict(length=.5, loop=True, speed=260, blend=.08,
            keys=[(0, reach), (.14, s(torso=6, head=6, legN=-16, shinN=4, legF=8, shinF=10, leg2N=30, shin2N=-70,
                leg2F=10,
                shin2F=-60)), (.26, gather), (.38, s(torso=-8, head=0, legN=-54, shinN=92, legF=-38, shinF=100, leg2N=14,
                    shin2N=0, leg2F=30, shin2F=-6)), (.5, reach)]),
        fightIdle=dict(length=.9, loop=True, calm=14, blend=.1,
            keys=[(0, crouch), (.45, {**crouch, 'torso': 9, 'head': 14}), (.9, crouch)]),
        inactive=dict(length=2, loop=True, calm=6, blend=.2,
            keys=[(0, {**crouch, 'head': 34}), (1, {**crouch, 'head': 38, 'torso': 9}), (2, {**crouch, 'head': 34})]),
        hit1=hit(.75, (0, s()), (.18, {**crouch, 'dx': -12, 'torso': 10}), (.27, pounce),
            (.35, s(torso=14, head=26, legN=-60, shinN=14, legF=-74, shinF=20, leg2N=50, shin2N=-14, leg2F=60,
                shin2F=-20,
                dx=26)), (.5, s(torso=12, head=30, legN=-50, shinN=30, legF=-64, shinF=34, leg2N=44, shin2N=-20,
                    leg2F=54,
                    shin2F=-24, dx=24)), (.75, s())),
        hit2=hit(1, (0, s()), (.3, {**crouch, 'head': 30, 'torso': 8}), (.42, {**crouch, 'head': 34, 'torso': 10}),
            (.5, s(torso=-22, head=-40, legN=-70, shinN=50, legF=-100, shinF=60, leg2N=34, shin2N=-20, leg2F=50,
                shin2F=-30)), (.62, s(torso=-20, head=-30, legN=-60, shinN=40, legF=-90, shinF=50, leg2N=32, shin2N=-20,
                    leg2F=48, shin2F=-30)), (.74, s(torso=-21, head=-38, legN=-66, shinN=44, legF=-96, shinF=56,
                        leg2N=32,
                        shin2N=-20, leg2F=48, shin2F=-30)), (1, s())),
        hurt=hurt(flinch), hurt1=hurt(low), hurt2=hurt({**flinch, 'torso': -22, 'head': -50}, .4),
        hurtToStand=rise(flinch), hurtToStand1=rise(low), hurtToStand2=rise({**flinch, 'torso': -22, 'head': -50}),
        hurtFloat=dict(length=.3, blend=.04, keys=[(0, flinch), (.3, tossed)]),
        hurtFall=dict(length=.3, keys=[(0, tossed), (.3, {**lie, 'turn': -150, 'head': -170, 'hip': 50})]),
        hurtLand=dict(length=.4, blend=.03, keys=[(0, {**lie, 'turn': -165}),
            (.08, {**lie, 'legN': 0, 'leg2N': 50, 'squash': .06}), (.2, {**lie, 'hip': 50, 'legN': -50}), (.32, lie),
            (.4, lie)]),
        collapse=dict(length=.6, blend=.04, keys=[(0, flinch), (.2, {**tossed, 'hip': 62}), (.4, {**lie, 'hip': 48}),
            (.5, {**lie, 'legN': 0, 'leg2N': 44}), (.6, lie)]),
        lay=dict(length=1.6, loop=True, calm=4, keys=[(0, lie), (.8, {**lie, 'head': -200, 'legN': -28}), (1.6, lie)]),
        recover=dict(length=.5, keys=[(0, lie), (.22, {**tossed, 'turn': -90, 'hip': 44}),
            (.38, {**crouch, 'torso': 12}), (.5, s())]),
        jumpUp=dict(length=.35, keys=[(0, crouch), (.12, pounce), (.35, {**reach, 'air': 8})]),
        jumpDown=dict(length=.3, keys=[(0, {**reach, 'air': 8}), (.3, {**pounce, 'torso': 8, 'air': 0, 'dx': 0})]),
        victoryPose=hit(1.2, (0, s()), (.4, s(torso=-20, head=-44, legN=-20, shinN=20, leg2N=30, shin2N=-60, leg2F=40,
            shin2F=-60)), (1.2, s(torso=-20, head=-40, legN=-20, shinN=20, leg2N=30, shin2N=-60, leg2F=40,
                shin2F=-60))),
    )


def steed():
    """A mount, which moves like other four-legged animals, but upright and with the sound of hooves."""
    stand = dict(torso=0, head=0, legN=2, shinN=-2, legF=-12, shinF=12, leg2N=6, shin2N=-6, leg2F=16, shin2F=-16)
    s = lambda **more: {**stand, **more}
    reach = s(torso=-4, head=12, legN=-58, shinN=20, legF=-44, shinF=26, leg2N=48, shin2N=6, leg2F=38, shin2F=12, air=8)
    land = s(torso=3, head=18, legN=-14, shinN=4, legF=6, shinF=14, leg2N=24, shin2N=40, leg2F=6, shin2F=52)
    gather = s(torso=5, head=14, legN=34, shinN=34, legF=22, shinF=48, leg2N=-34, shin2N=20, leg2F=-22, shin2F=14)
    push = s(torso=-5, head=6, legN=-34, shinN=76, legF=-18, shinF=84, leg2N=8, shin2N=4, leg2F=22, shin2F=4)
    up = s(torso=-24, head=-30, legN=-64, shinN=80, legF=-84, shinF=70, leg2N=12, shin2N=-12, leg2F=24, shin2F=-24)
    return dict(
        stand=dict(length=1.6, loop=True, calm=14, blend=.12,
            keys=[(0, s()), (.5, s(head=6, torso=.8)), (.8, s(head=8, legF=-30, shinF=52)),
                (1.0, s(head=6, legF=-16, shinF=18)), (1.6, s())]),
        run=dict(length=.46, loop=True, speed=330, blend=.08,
            keys=[(0, reach), (.12, land), (.24, gather), (.35, push), (.46, reach)],
            events=[('onfloor', .12), ('onfloor', .34)]),
        hurt=dict(length=.45, blend=.04, keys=[(0, s()), (.14, up), (.26, {**up, 'legN': -50, 'legF': -96}),
            (.45, s(head=10))]),
    )


def thing(low=0, fallen=None, tips=84):
    """An object that can't move: it shakes when it is hit, and falls over by `tips` degrees when it is destroyed. Its
    pivot is `low` units above the ground while it stands, and `fallen` units when it lies."""
    s = lambda turn=0, **more: dict(torso=turn, hip=low, **more)
    shake = lambda n, length=.3: dict(length=length, blend=.02,
        keys=[(0, s()), (.05, s(-n, squash=-.04)), (.12, s(n * .7, squash=.05)), (.2, s(-n * .3)), (length, s())])
    down = dict(torso=tips, hip=low if fallen is None else fallen, dx=14)
    return dict(stand=dict(length=1.6, loop=True, calm=12, blend=.1,
        keys=[(0, s()), (.8, s(.8, squash=.012)), (1.6, s())]), hurt=shake(9), hurt1=shake(6), hurt2=shake(12),
        hurtLand=shake(4),
        collapse=dict(length=.5, blend=.03, keys=[(0, s()), (.1, s(-8)), (.36, down),
            (.42, {**down, 'torso': tips - 6}), (.5, down)]), lay=dict(length=1, loop=True, keys=[(0, down), (1, down)]))


def cart():
    """The cart rolls on its wheels, which turn once during the movement."""
    s = lambda turn=0, **more: dict(torso=turn, hip=36, **more)
    roll = lambda a: dict(wheel1=a, wheel2=a)
    return {**thing(36, tips=30), 'run': dict(length=.8, loop=True, speed=90, blend=.08,
        keys=[(0, s(-1, **roll(0))), (.2, s(1.5, air=2, **roll(90))), (.4, s(-1, **roll(180))),
            (.6, s(2, air=1, **roll(270))), (.8, s(-1, **roll(360)))])}


def toad():
    """The toad sits lower and breathes faster at 90, 45 and 10 percent of its life."""
    s = lambda turn=0, **more: dict(torso=turn, hip=26, **more)
    sit = lambda length, q, head: dict(length=length, loop=True, blend=.1,
        keys=[(0, s(head=head)), (length / 2, s(-2, head=head - 4, squash=q)), (length, s(head=head))])
    flinch = lambda head, n: dict(length=.35, blend=.02,
        keys=[(0, s(head=head)), (.07, s(-n, head=head - 20, squash=.12, dx=-6)),
            (.18, s(n * .4, head=head, squash=-.05)), (.35, s(head=head))])
    hop = s(-16, head=-20, air=26, squash=-.08)
    return dict(stand=sit(1.4, .04, 0), stand90Hp=sit(1.2, .05, 6), stand45Hp=sit(.8, .07, 14),
        stand10Hp=sit(.5, .10, 24), hurt=flinch(0, 8), hurt90Hp=flinch(6, 8), hurt45Hp=flinch(14, 10),
        hurt10Hp=flinch(24, 12),
        run=dict(length=.6, loop=True, blend=.06,
            keys=[(0, s(4, squash=.12)), (.12, hop), (.4, s(8, air=14)), (.5, s(6, squash=.14)),
                (.6, s(4, squash=.12))]),
        hit1=hit(.8, (0, s()), (.25, s(8, head=10, squash=.16, dx=-8)),
            (.36, s(-22, head=-30, squash=-.1, dx=34, air=44)), (.48, s(8, head=16, squash=.18, dx=44)),
                (.6, s(2, head=8, squash=.04, dx=40)), (.8, s())),
        collapse=dict(length=.6, blend=.03, keys=[(0, s()), (.15, s(-20, head=-40, air=20)),
            (.35, dict(torso=0, turn=-172, head=-190, hip=44)), (.45, dict(torso=0, turn=-172, head=-190, hip=52)),
            (.6, dict(torso=0, turn=-176, head=-190, hip=44))]),
        lay=dict(length=1.2, loop=True, keys=[(0, dict(torso=0, turn=-176, head=-190, hip=44)),
            (.6, dict(torso=2, turn=-176, head=-194, hip=44)), (1.2, dict(torso=0, turn=-176, head=-190, hip=44))]))


# ---- people of the towns: they have work to do

def townsfolk(stance, work=None, carries=False):
    """`stance` is how the figure stands. `work` replaces the standing movement: (length, [(time, changes to the
    stance)])."""
    way = dict(stand=stance, ready={}, run=(dict(armN=-40, foreN=-50, weapon=8), dict(armN=-50, foreN=-46, weapon=14))
        if carries else (dict(armN=30, foreN=-50), dict(armN=-20, foreN=-50)))
    all = common(way, 1.6)
    base = {**STAND, **stance}
    if work:
        length, keys = work
        all['stand'] = dict(length=length, loop=True, calm=5, blend=.12,
            keys=[(t, {**base, **more, 'plant': 'N'}) for t, more in keys])
    return {n: all[n] for n in ('stand', 'run', 'inactive', 'hurt', 'hurtToStand', 'collapse', 'lay', 'recover',
        'collect')}


HAMMER = (1.4, [(0, dict(torso=14, armN=-60, foreN=-60, weapon=40)),
    (.5, dict(torso=-6, head=-6, armN=-150, foreN=-50, weapon=-40)),
    (.62, dict(torso=-8, head=-6, armN=-156, foreN=-54, weapon=-50)),
    (.74, dict(torso=24, head=18, armN=-56, foreN=-30, weapon=104)),
    (.82, dict(torso=20, head=16, armN=-62, foreN=-36, weapon=88)),
    (1.05, dict(torso=22, head=18, armN=-58, foreN=-32, weapon=100)),
    (1.4, dict(torso=14, armN=-60, foreN=-60, weapon=40))])
WELCOME = (2.4, [(0, {}), (.5, dict(torso=10, head=10, armN=-34, foreN=-70, armF=-30, foreF=-70)),
    (1.0, dict(torso=16, head=18, armN=-40, foreN=-66, armF=-38, foreF=-66)),
    (1.4, dict(torso=3, armN=-30, foreN=-76, armF=-20, foreF=-80)), (2.4, {})])
PRAYER = (2.8, [(0, dict(armN=-46, foreN=-86, armF=-40, foreF=-92, head=8)),
    (1.4, dict(armN=-48, foreN=-88, armF=-42, foreF=-94, head=16, torso=6)),
    (2.8, dict(armN=-46, foreN=-86, armF=-40, foreF=-92, head=8))])
COUNT = (1.8, [(0, dict(armN=-30, foreN=-80, armF=-40, foreF=-60)),
    (.3, dict(armN=-34, foreN=-92, armF=-40, foreF=-62, head=12)),
    (.6, dict(armN=-30, foreN=-80, armF=-42, foreF=-60, head=12)),
    (.9, dict(armN=-34, foreN=-94, armF=-40, foreF=-62, head=10)),
    (1.3, dict(armN=-26, foreN=-76, armF=-40, foreF=-60, head=-4, torso=0)),
    (1.8, dict(armN=-30, foreN=-80, armF=-40, foreF=-60))])
TILL = (1.5, [(0, dict(torso=6, armN=-90, foreN=-40, armF=-70, foreF=-40, weapon=40)),
    (.5, dict(torso=-6, head=0, armN=-140, foreN=-40, armF=-110, foreF=-50, weapon=-30)),
    (.6, dict(torso=-7, head=0, armN=-144, foreN=-42, armF=-114, foreF=-52, weapon=-34)),
    (.78, dict(torso=27, head=20, armN=-70, foreN=-30, armF=-50, foreF=-30, weapon=72)),
    (1.0, dict(torso=25, head=19, armN=-72, foreN=-32, armF=-52, foreF=-32, weapon=68)),
    (1.5, dict(torso=6, armN=-90, foreN=-40, armF=-70, foreF=-40, weapon=40))])
WATCH = (2.6, [(0, dict(armN=-50, foreN=-50, weapon=0, armF=10, foreF=-40)),
    (1.3, dict(armN=-56, foreN=-52, weapon=4, armF=8, foreF=-44, head=-6, torso=0)),
    (2.6, dict(armN=-50, foreN=-50, weapon=0, armF=10, foreF=-40))])


def eater():
    """A contestant of the bun contest moves the hand to the mouth, faster in each movement from eat1 to eat3."""
    sit = {**STAND, **CARRY['fan']['stand'], 'armN': -30, 'foreN': -90, 'armF': -30, 'foreF': -80}
    s = lambda **more: {**sit, **more}
    bite = lambda length, lean: dict(length=length, loop=True, calm=6, blend=.06, keys=[
        (0, s(torso=10 + lean, head=10, aimN=-60, foreN=-20, armF=-70, foreF=-20)),
        (length * .35, s(torso=2 + lean, head=-4, aimN=-70, foreN=-130, aimF=-50, foreF=-30)),
        (length * .5, s(torso=6 + lean, head=14 + lean, aimN=-74, foreN=-134, aimF=-46, foreF=-34)),
        (length * .62, s(torso=4 + lean, head=4, aimN=-70, foreN=-130, aimF=-56, foreF=-120)),
        (length * .8, s(torso=7 + lean, head=15 + lean, aimN=-64, foreN=-60, aimF=-60, foreF=-130)),
        (length, s(torso=10 + lean, head=10, aimN=-60, foreN=-20, armF=-70, foreF=-20))])
    return dict(stand=common('fan')['stand'], eat1=bite(.8, 0), eat2=bite(.6, 6), eat3=bite(.42, 12),
        victoryPose=hit(1.2, (0, s()), (.25, s(torso=12, head=10)),
            (.45, s(torso=-10, head=-18, aimN=-160, foreN=-10, aimF=-150, foreF=-10, air=8)),
            (.65, s(torso=-8, head=-14, aimN=-156, foreN=-14, aimF=-146, foreF=-14)),
            (1.2, s(torso=-8, head=-14, aimN=-156, foreN=-14, aimF=-146, foreF=-14))))


def statue():
    """A stone statue: it stands, cracks, falls over and is raised again."""
    s = lambda turn=0, **more: {**STAND, 'turn': turn, 'head': turn + 2, 'weapon': turn + 16, 'footN': turn,
        'footF': turn, 'hip': 64, **more}
    down = s(-84, hip=32, dx=-20)
    return dict(stand=dict(length=1, loop=True, keys=[(0, s()), (1, s())]),
        lay=dict(length=1, loop=True, floor=False, keys=[(0, down), (1, down)]),
        hurt=dict(length=.35, blend=.02, keys=[(0, s()), (.06, s(-7)), (.14, s(5)), (.22, s(-3)), (.35, s())]),
        collapse=dict(length=.7, blend=.03, floor=False, keys=[(0, s()), (.12, s(5)), (.5, down),
            (.57, s(-80, hip=36, dx=-20)), (.7, down)]),
        run1=dict(length=.9, floor=False, keys=[(0, down), (.6, s(6, hip=66)), (.75, s(-2)), (.9, s())]))
