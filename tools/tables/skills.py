#!/usr/bin/python3
"""Writes the skill tables res/ini/skill*.ini from the short list below, in which each skill is defined once for all its
levels. Run this script after every change here. Don't edit the tables by hand. Add new skills at the end of the list,
because the rows of skillEffect.ini are numbered in its order.

Distances are in design units, measured from the performer, who faces right. Times are in seconds from the start of the
move. `power` is the damage as a multiple of the attack attribute, and `flat` the damage that each level adds. Other
values that depend on the level are given as functions of it.
"""
import itertools
import os

INI = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../res/ini')
SPEAR, SWORD, FAN = 1, 2, 3
HERO_LEVELS = 10
GENERAL_LEVELS = 16  # one more than a general's highest star
TAUGHT = {5: 3, 8: 5}  # skills with `learn` 5 or 8 can be learnt earlier, because the tutorial needs them at 3 and 5
ALWAYS = 10001  # value of `chance` (in 1/10000) for effects that never fail to happen

# Sounds (sound/skill/N.wav): of swings, and of the hits that follow
SWING = {SPEAR: 101, SWORD: 102, FAN: 103}
LAND = {SPEAR: 111, SWORD: 112, FAN: 113}
CLUB, ARROW, FIRE, QUAKE, ROAR, BELL = 104, 105, 106, 107, 108, 109
CLUBBED, CLAWED, PIERCED, BURNT, HAUNTED = 114, 115, 116, 117, 118
# Voices: four for each career (short cries of man and woman, then long ones), one for each kind of monster
SHOUTS = {SPEAR: 121, SWORD: 125, FAN: 129}
BANDIT, GHOST, LANTERN, BEAST, CAPTAIN, MOTHER = 141, 142, 143, 144, 145, 146
# Light effects that every monster can show (drawn by tools/art/effects.py)
CHOP, WIDE, THRUST, TREMOR, BREATH, DRAIN, CLAW, CHARGE = range(1, 9)


def effect(act, v1=0, v2=0, time=0, area=None, to='', times=1, every=0):
    return dict(actType=act, actValue1=v1, actValue2=v2, time=time, repeatTimes=times - 1, interval=every, area=area,
                targetFilters=to)


def area(back, ahead, depth=50):
    """The area that an effect reaches. `depth` is the distance on the ground towards and away from the camera."""
    return -back, ahead, depth, 75 - depth


# Target filters: A for enemies, F also for floating ones within the performer's height range, E for those on the ground
FOES, FLYING, LYING = 'A', 'A,F', 'A,F,E'


HIT = 2  # type of effect


def hit(time, power, ahead, back=10, depth=50, flat=4, to=FLYING, times=1, every=0):
    return effect(HIT, flat, power, time, area(back, ahead, depth), to, times, every)


def on(act, v1, v2, time, ahead, back=10, depth=50, to=FLYING):
    return effect(act, v1, v2, time, area(back, ahead, depth), to)


def juggle(): return effect(22, 260, 0)
def lift(time, height, drift, ahead, **more): return on(3, f'{height},{drift}', .25, time, ahead, to=FOES, **more)
def relift(time, height, drift, ahead, **more): return on(23, f'{height},{drift}', .2, time, ahead, **more)
def fell(time, push, ahead, **more): return on(5, 1.2, push, time, ahead, to=FOES, **more)
def shove(time, push, ahead, **more): return on(11, f'{push},0', .15, time, ahead, to=FOES, **more)
def step(time, length, during): return effect(10, f'{length},0', during, time)
def unbroken(seconds): return effect(24, seconds)
def strike(time, power, ahead, times=1, every=0, flat=4, **where):
    return [hit(time, power, ahead, times=times, every=every, flat=flat, **where), spark(time, ahead, **where)]


def shake(time): return effect(60, time=time)
def sound(number, time=0): return effect(62, number, time=time)
def lands(number): return effect(68, number)
def jolt(pixels, time=0): return effect(69, pixels, time=time)  # shakes the screen at each hit after `time`
def shout(career, time=0, long=False):
    first = SHOUTS[career] + 2 * long
    return [effect(63, first, time=time), effect(64, first + 1, time=time)]


def show(number, time=0, follow=False): return effect(66, number, 0 if follow else 2, time)
def spark(time, ahead, **more): return on(65, 10, 0, time, ahead, **more)
def buff(number, time, ahead=0, back=0, depth=90, chance=ALWAYS, to='A,E,F,G'):
    return effect(80, number, chance, time, area(back, ahead, depth), to)
def says(line, time=0): return effect(92, line, time=time)
def summon(monster, dx, time): return effect(41, monster, f'{dx},0', time)


FLY, PIERCE, DROP = 0, 1, 2


def rows_of(effects):
    """The effects as a plain list. Functions such as `strike` return several in a list of their own."""
    rows = []
    for effect in effects:
        rows += rows_of(effect) if isinstance(effect, list) else [effect]
    return rows


def bullet(time, kind, length, size, *hits, speed=0, accel=0, offset=(40, 50), throw=1, explode=1, level=None):
    """A projectile. With a `level`, it is only launched once the player has reached this level by tapping."""
    width, height = size
    end = effect(27, level, f'{throw},{explode}', to=FOES) if level else effect(17, throw, explode, time, to=FOES)
    return [effect(16, length, kind), effect(13, width, f'{height},0'), effect(20, *offset), effect(14, speed, accel),
            effect(25, 260, 0), *rows_of(hits), end]


def move(anim, *effects, mp=0, locked=.05, broken=0, flinch=.3, steer=False):
    """`locked` is the time after the move in which the performer can't walk or attack. Hits interrupt the move during
    its first `broken` seconds. `flinch` is how long the target flinches."""
    return dict(anim=anim, effects=rows_of(effects), mp=mp, locked=locked, broken=broken, flinch=flinch, steer=steer)


skills = []


def skill(id, name, desc, *moves, career=0, cd=0, prio=1, learn=1, levels=1, chain=False, refloat=0, gain=None, icon=0):
    """`gain` returns a text about the benefit of a level; without it, the text names the additional damage. `icon` is
    the id of another skill with the same picture."""
    skills.append(dict(id=id, name=name, desc=desc, moves=moves, career=career, cd=cd, prio=prio, learn=learn,
                       levels=levels, chain=chain, refloat=refloat, gain=gain, icon=icon or id))


def hero(id, career, name, desc, cd, learn, *moves, prio=1, **more):
    moves[0]['effects'][:0] = shout(career, long=learn >= 8)
    skill(id, name, desc, *moves, career=career, cd=cd, learn=learn, prio=prio, levels=HERO_LEVELS, **more)


def swing(career, anim, *effects, **more):
    last = shout(career) if anim == 4 else []
    return move(anim, juggle(), sound(SWING[career]), lands(LAND[career]), show(anim), *last, *effects, broken=.15,
        **more)


# ---- Spear: long reach in straight lines, pushes and throws enemies. Thrusts do the most damage, for duels.
skill(30100, '点钢枪', '四式连枪，末式崩退来敌。', swing(SPEAR, 1, strike(.14, 1, 175), shove(.14, 16, 175)),
    swing(SPEAR, 2, strike(.14, 1, 170), shove(.14, 16, 170)),
    swing(SPEAR, 3, strike(.12, .6, 165, back=60, times=2, every=.12)),
    swing(SPEAR, 4, jolt(9), strike(.2, 1.5, 195), lift(.2, 55, 170, 195), locked=.15, flinch=.45), career=SPEAR, chain=True)
hero(30101, SPEAR, '破阵突刺', '挺枪直进，连刺三记，把挡路的都推到一处。', 6, 1,
    move(5, juggle(), sound(101), lands(111), show(5, follow=True), step(.1, 230, .3),
        strike(.15, .8, 190, times=3, every=.12), jolt(8, .38), on(12, 150, .2, .4, 200, to=FOES), mp=15, flinch=.5),
    prio=5)
hero(30102, SPEAR, '横扫千军', '枪杆抡满一圈，身周敌人尽皆倒地。', 9, 3,
    move(6, juggle(), sound(101), lands(111), show(6), strike(.3, 2.4, 190, back=190, depth=80, flat=8),
        fell(.3, 120, 190, back=190, depth=80), shake(.3), mp=25),
    prio=4)
hero(30103, SPEAR, '挑云见日', '先将敌人挑上半空，再追一枪，不让他落地。', 11, 5,
    move(7, juggle(), sound(101), lands(111), show(7), strike(.2, 1.2, 170, flat=5), lift(.2, 190, 40, 170), mp=25),
    move(4, juggle(), sound(101), lands(111), jolt(10), show(4), strike(.18, 1.6, 210, back=30, flat=6),
        relift(.18, 120, 90, 210), mp=0),
    chain=True, refloat=3, prio=3)
hero(30104, SPEAR, '插旗为营', '军旗插地，震退四周。自身攻击提升15%，持续10秒。', 22, 8,
    move(8, sound(107), lands(111), show(8), unbroken(4), hit(.45, 1.5, 160, back=160, depth=80, flat=6),
        shove(.45, 110, 160, back=160, depth=80), buff(1, .45), shake(.45), mp=35),
    prio=2)
hero(30105, SPEAR, '七影连枪', '枪影七现，一枪快过一枪，最后一枪见分晓。', 16, 12,
    move(9, juggle(), unbroken(1.1), sound(101), sound(101, .4), lands(111), show(9),
        strike(.15, .65, 200, times=6, every=.1, flat=2), spark(.55, 200), hit(.85, 2.2, 230, flat=8),
        fell(.85, 180, 230), shake(.85), mp=45, flinch=.5),
    prio=3)

# ---- Sword: quick, dashes through enemies and strikes from behind
skill(30200, '青霜剑', '四式快剑，剑剑相连。', swing(SWORD, 1, strike(.1, .75, 140)), swing(SWORD, 2, strike(.1, .75, 140)),
    swing(SWORD, 3, strike(.1, .8, 145, back=50)),
    swing(SWORD, 4, step(.05, 60, .1), strike(.15, .6, 165, times=2, every=.1), jolt(6, .24), lift(.25, 130, 30, 165),
        locked=.12, flinch=.4),
    career=SWORD, chain=True)
hero(30201, SWORD, '流光斩', '身随剑走，一道流光穿过敌阵。', 5, 1,
    move(5, juggle(), sound(102), lands(112), show(5), unbroken(.5), step(.12, 320, .2),
        strike(.14, 1, 120, back=60, times=2, every=.12, flat=5), jolt(7, .25), mp=15, flinch=.4),
    prio=5)
hero(30202, SWORD, '剑气纵横', '剑气离刃而出，贯穿一线之敌。', 8, 3,
    move(6, sound(102), lands(112), show(6),
        bullet(.3, PIERCE, 620, (110, 60), jolt(8), strike(0, 2.3, 60, back=60, flat=8), shove(0, 60, 60, back=60), speed=900),
        mp=22),
    prio=4)
hero(30203, SWORD, '回风拂柳', '剑作回风，边走边斩，可随意进退。', 12, 5,
    move(7, juggle(), sound(102), sound(102, .4), lands(112), show(7, follow=True), unbroken(1),
        strike(.15, .6, 150, back=150, depth=70, times=5, every=.15, flat=3), jolt(7, .74), mp=28, steer=True),
    prio=3)
hero(30204, SWORD, '影分光错', '影子先到一步，人贴身出剑。中者防御降低25%，持续6秒。', 15, 8,
    move(8, juggle(), effect(18, 90, 1), sound(102), lands(112), show(8, .45), unbroken(1),
        strike(.5, 1.1, 160, back=30, times=3, every=.12, flat=4), jolt(9, .73), buff(5, .5, 160, 30), mp=32),
    prio=2)
hero(30205, SWORD, '剑影如雨', '影子先到，剑后落，身前百步都在雨里。', 18, 12,
    move(9, sound(102), lands(112), show(9),
        *[bullet(.3 + .12 * n, DROP, 60, (120, 60), strike(0, .9, 110, back=110, depth=80, flat=4),
              offset=(120 + 70 * n, 0), throw=2, explode=2) for n in range(5)],
        shake(.8), mp=45),
    prio=3)

# ---- Fan: attacks from afar, heals, stuns
def healed(level): return 7 + level  # in percent; with much more, a duel between two fans would never end


skill(30300, '流云扇', '扇风四起，可及远处。', swing(FAN, 1, strike(.13, .7, 190)), swing(FAN, 2, strike(.13, .7, 190)),
    swing(FAN, 3, strike(.13, .8, 170, back=120, depth=65)),
    swing(FAN, 4, bullet(.2, FLY, 380, (80, 60), jolt(5), strike(0, 1.2, 50, back=50), lift(0, 80, 110, 50, back=50), speed=800),
        locked=.15, flinch=.4),
    career=FAN, chain=True)
hero(30301, FAN, '飞羽回旋', '羽扇脱手飞出，去而复返，前后皆伤人。', 6, 1,
    move(5, sound(103), lands(113), show(5),
        bullet(.25, PIERCE, 340, (100, 60), jolt(6), strike(0, 1.9, 60, back=60, flat=6), speed=760, accel=-900), mp=15),
    prio=5)
hero(30302, FAN, '惊涛', '一扇风来，水影如墙，将敌人推出数丈。', 9, 3,
    move(6, sound(103), lands(113), show(6),
        bullet(.3, PIERCE, 460, (120, 90), jolt(10), strike(0, 1.8, 70, back=70, depth=80, flat=6),
            shove(0, 170, 70, back=70, depth=80), speed=620),
        mp=24),
    prio=4)
hero(30303, FAN, '甘霖', '细雨润身，气血渐复。', 24, 5,
    move(7, sound(103), show(7, follow=True), buff(lambda level: 100 + level, .3), mp=35),
    prio=2, gain=lambda level: f'5秒内最多回复{healed(level)}%气血。')
hero(30304, FAN, '八面来风', '扇点八方，阵中之人2秒动弹不得。', 16, 8,
    move(8, sound(103), lands(113), jolt(9), show(8), strike(.4, 1.6, 240, back=240, depth=90, flat=6), buff(3, .4, 240, 240),
        mp=34),
    prio=3)
hero(30305, FAN, '借风点火', '火借风势，烧成一线，沾身者再烧4秒。', 18, 12,
    move(9, sound(106), lands(113), show(9),
        *[bullet(.3 + .1 * n, DROP, 0, (120, 60), hit(0, .7, 100, back=100, depth=80, times=3, every=.4, flat=3),
              buff(4, 0, 100, 100), offset=(110 + 110 * n, 0), throw=2, explode=2) for n in range(4)],
        mp=45),
    prio=3)

# ---- Sacred weapons, for every career
def sacred(id, name, desc, cd, *effects, **more):
    skill(id, name, desc, move(9, unbroken(2), *effects), cd=cd, prio=2, levels=HERO_LEVELS, **more)


def full_screen(id): return effect(67, f'1,{id}', '0,0,1')


sacred(30901, '龙吟钟', '钟声三响，满场皆惊，敌人有2秒忘了动手。', 45, sound(BELL), full_screen(30901),
    hit(.5, 1.5, 700, back=700, depth=200, times=3, every=.5, to=LYING, flat=10), buff(3, .5, 700, 700, 200),
    shake(.5))
sacred(30902, '伏魔杵', '连点屏幕，杵落愈急，一杵重过一杵。', 50, sound(BELL), lands(CLUBBED), full_screen(30902),
    effect(90, '3,1,1', '3,7,12'),
    *[bullet(0, DROP, 200, (260, 80), hit(0, 2 + n, 240, back=240, depth=150, to=LYING, flat=10),
          fell(0, 60, 240, back=240, depth=150), offset=(120, 0), level=n) for n in (1, 2, 3)],
    shake(.3))
sacred(30903, '照影镜', '镜中走出一位故人，与你并肩而战。', 60, sound(BELL), full_screen(30903),
    effect(40, lambda level: f'42005001,{14 + level},0', '0,90,0,21', .5), gain=lambda level: f'停留{14 + level}秒。')

# ---- Generals: normal attacks and special skills
for id, career, name in ((21201, SPEAR, '枪法'), (21202, SWORD, '剑法'), (21203, FAN, '扇法')):
    skill(id, name, '', move(4, sound(SWING[career]), lands(LAND[career]), show(4), strike(.18, 1, 170, to=FOES),
                             broken=.2), cd=1)


def general(id, name, desc, *effects):
    skill(id, name, desc, move(9, unbroken(1.2), *effects), cd=25, prio=1, levels=GENERAL_LEVELS)


general(31001, '长枪如林', '关山雪一枪引动千军，身前敌人尽数倒地。', sound(101), sound(123), lands(111), show(9),
    strike(.3, 1.2, 260, times=4, every=.15, flat=5), fell(.8, 150, 260))
general(31002, '一剑无归', '燕无归出剑只有一式，中者防御降低25%，持续6秒。', sound(102), sound(127), lands(112), show(9),
    step(.1, 260, .2), strike(.35, 4, 180, back=60, flat=10), buff(5, .35, 180, 60))
general(31003, '七夜风雨', '柳七娘挥扇召雨，自身最多回复两成气血，敌人半数定身2秒。', sound(103), sound(132), lands(113), show(9),
    strike(.3, 1, 300, back=300, depth=120, times=3, every=.25), buff(2, .3), buff(3, .3, 300, 300, chance=5000))

# ---- Monsters
def monster(id, name, *moves, cd=2): skill(id, name, '', *moves, cd=cd)


def blow(anim, *effects, **more): return move(anim, *effects, **{'locked': .5, 'broken': .1, **more})


def seen(picture, time, power, ahead, times=1, every=0, **where):
    """A hit with a light effect at the same time."""
    return [show(picture, time - .05), *strike(time, power, ahead, times=times, every=every, **where)]


def shot(*hits, landing, **more):
    """A projectile of a monster. It hits enemies who stand. `landing` is the sound of each hit."""
    return bullet(more.pop('time'), FLY, more.pop('length'), more.pop('size'), lands(landing), *hits, **more)


monster(21001, '劈砍', blow(1, sound(CLUB), lands(CLUBBED), seen(CHOP, .3, 1, 100, depth=40)))
monster(21002, '横抡',
    blow(2, sound(BANDIT), sound(CLUB, .2), lands(CLUBBED), jolt(5), seen(WIDE, .45, 1.5, 110, depth=45), shove(.45, 60, 110)),
    cd=4)
monster(21011, '放箭',
    blow(1, sound(ARROW, .3),
        shot(strike(0, 1, 30, back=30, to=FOES), landing=PIERCED, time=.4, length=560, size=(50, 30), speed=620)))
monster(21012, '连珠箭',
    blow(1, *[[sound(ARROW, .25 + .2 * n),
               shot(strike(0, .7, 30, back=30, to=FOES), landing=PIERCED, time=.35 + .2 * n, length=600, size=(50, 30),
                   speed=700)] for n in range(2)]))
monster(21021, '阴枪', blow(1, sound(CLUB), lands(HAUNTED), seen(THRUST, .35, 1, 140, depth=40)))
monster(21022, '摄魂',
    blow(2, sound(GHOST), lands(HAUNTED), jolt(4), show(DRAIN, .2), strike(.5, 1.3, 120, depth=60), buff(7, .5)), cd=6)
monster(21031, '吐火',
    blow(1, sound(FIRE, .2),
        shot(strike(0, 1, 35, back=35, to=FOES), landing=BURNT, time=.4, length=480, size=(60, 50), speed=420)))
monster(21032, '俯冲',
    blow(2, sound(LANTERN), sound(FIRE, .2), lands(BURNT), jolt(4), show(CHARGE, .15, follow=True), step(.2, 160, .2),
        strike(.3, 1.2, 90, back=40)))
monster(21041, '扑咬',
    blow(1, sound(BEAST), lands(CLAWED), jolt(4), step(.2, 150, .2), show(CLAW, .3, follow=True), strike(.35, 1, 110)))
monster(21042, '虎啸',
    blow(2, sound(ROAR, .2), jolt(8), show(BREATH, .4), strike(.5, 1.2, 190, back=60, depth=80),
        shove(.5, 110, 190, back=60, depth=80)),
    cd=6)

# Bosses give a warning: their heavy attacks start late and can't be interrupted.
monster(21101, '鬼头刀',
    move(1, sound(CLUB), lands(LAND[SPEAR]), jolt(7), seen(CHOP, .35, 1, 150, depth=60), locked=.6, broken=.3))
monster(21102, '裂地刀',
    move(2, sound(CAPTAIN), sound(QUAKE, .5), lands(LAND[SPEAR]), show(TREMOR, .55),
        seen(WIDE, .55, 1.6, 230, back=40, depth=80), fell(.55, 140, 230, back=40, depth=80), shake(.55), locked=1),
    cd=6)
monster(21103, '弟兄们上',
    move(2, says(1), sound(CAPTAIN), show(BREATH, .3), summon(42000001, 160, .5), summon(42000001, -160, .5), locked=1),
    cd=15)
monster(21104, '借影',
    move(2, says(4), sound(GHOST), show(DRAIN, .3), summon(42000032, 150, .5), summon(42000032, -150, .5), locked=1),
    cd=15)
monster(21111, '青灯鬼火',
    move(1, *[[sound(FIRE, .25 + .15 * n),
               shot(strike(0, .7, 35, back=35, to=FOES), landing=BURNT, time=.35 + .15 * n, length=640, size=(60, 50),
                   speed=460)] for n in range(3)],
        locked=.7, broken=.3))
monster(21112, '百鬼提灯',
    move(2, says(2), sound(MOTHER), sound(FIRE, .5),
        *[bullet(.6 + .2 * n, DROP, 40, (120, 60), lands(BURNT), jolt(7), strike(0, 1.1, 90, back=90, depth=70, to=FOES),
              offset=(80 + 110 * n, 0), throw=2, explode=2) for n in range(4)],
        locked=1.2),
    cd=7)
monster(21113, '噬影',
    move(2, sound(MOTHER), lands(HAUNTED), jolt(7), show(DRAIN, .2), strike(.5, 1, 170, back=170, depth=80), buff(7, .5),
        locked=.8),
    cd=12)
monster(21121, '开山斧',
    move(1, sound(CLUB), lands(CLUBBED), jolt(9), seen(CHOP, .4, 1, 190, depth=65), shove(.4, 50, 190), locked=.5, broken=.3))
monster(21122, '震地',
    move(2, sound(ROAR), sound(QUAKE, .55), lands(CLUBBED), show(TREMOR, .55), strike(.6, 1.4, 280, back=280,
    depth=100),
        lift(.6, 150, 60, 280, back=280, depth=100), shake(.6), locked=1.2),
    cd=7)
monster(21123, '蛮牛冲撞',
    move(2, unbroken(1), sound(ROAR), lands(CLUBBED), jolt(8), show(CHARGE, .4, follow=True), step(.4, 420, .35),
        strike(.45, .8, 130, back=60, depth=70, times=3, every=.12), fell(.75, 160, 130, back=60, depth=70), locked=1),
    cd=8)
monster(21124, '怒吼', move(2, says(3), sound(ROAR), show(BREATH, .3), buff(6, .4), shake(.4), locked=.6), cd=18)

# Normal attacks with weapons picked up in battle. The figures hold the weapon in their movements 11 to 13.
skill(21301, '狼牙棒', '沉重的一击，直接打翻。',
    move(11, sound(CLUB), lands(111), jolt(14), strike(.22, 2, 170, back=20, depth=65), fell(.22, 190, 170)))
skill(21302, '酒坛', '扔出去，碎一地。',
    move(12, sound(ARROW), lands(113),
        bullet(.15, FLY, 420, (60, 60), jolt(12), strike(0, 2.4, 110, back=110, depth=80, to=LYING), speed=640, throw=3,
            explode=3)))

# ---- Enemies who have joined the hero as generals, and people of the north
for id, name, swings, falls, ahead in ((21204, '鬼头刀法', CLUB, LAND[SPEAR], 160), (21205, '换防斧法', CLUB, LAND[SPEAR], 180),
    (21206, '弹棉花', SWING[FAN], LAND[FAN], 190)):
    skill(id, name, '', move(4, sound(swings, .2), lands(falls), show(4), strike(.3, 1.15, ahead, to=FOES), broken=.2),
        cd=1)
general(31004, '百灯夜宴', '独眼彪一声哨响，收来的灯又从天上还回去，落地就着。', sound(CAPTAIN), sound(FIRE, .5), lands(BURNT), show(9),
    *[bullet(.45 + .11 * n, DROP, 0, (120, 60), strike(0, .9, 110, back=110, depth=80, flat=4), buff(4, 0, 110, 110),
    offset=(60 + 75 * n, 0), throw=1, explode=1) for n in range(5)])
general(31005, '二十年岗', '牛首将军先立正，再低头，一路撞到底，斧子最后说话。', sound(ROAR, .2), sound(QUAKE, .8), lands(CLUBBED),
    show(9, follow=True), step(.42, 360, .34), strike(.44, .8, 140, back=70, depth=75, times=4, every=.1, flat=4), hit(.86, 2.6, 260, back=60,
    depth=90, flat=9), fell(.86, 170, 260, back=60, depth=90), shake(.86))
general(31006, '再躺一盏茶', '老温弹响棉花弓，被子落在谁身上，谁就不想起来。', sound(BELL), sound(SWING[FAN], .5), lands(LAND[FAN]), show(9),
    *[bullet(.6 + .14 * n, DROP, 0, (150, 70), strike(0, .9, 130, back=130, depth=90, flat=5), buff(3, 0, 130, 130,
    chance=7000), offset=(70 + 120 * n, 0), throw=2, explode=2) for n in range(4)])

monster(21501, '刹不住', blow(1, sound(BEAST), lands(CLUBBED), show(CHARGE, .25, follow=True), strike(.3, 1.3, 120,
    back=60), shove(.3, 120, 120, back=60)))
monster(21502, '裹住', blow(1, sound(GHOST), lands(HAUNTED), seen(CHOP, .3, 1, 100, depth=45), buff(3, .3, 100, 10, 45,
    chance=1500)))
monster(21503, '兜头盖下', blow(2, sound(GHOST), lands(HAUNTED), step(.24, 90, .2), seen(WIDE, .45, 1.4, 110, back=40,
    depth=50)), cd=4)
monster(21504, '马上挥刀', blow(3, sound(CLUB, .3), lands(CLUBBED), seen(CHOP, .42, 1.3, 170, depth=55)))
monster(21505, '回马刀', blow(4, sound(CLUB, .3), lands(CLUBBED), show(THRUST, .37), strike(.42, 1.3, 10, back=170,
    depth=55)))
monster(21506, '趁热吃', blow(1, sound(ARROW, .35), shot(strike(0, 1, 35, back=35, to=FOES), landing=BURNT, time=.4,
    length=460, size=(50, 44), speed=460)))
monster(21507, '都别客气', blow(2, sound(BANDIT), *[[sound(ARROW, .38 + .12 * n), shot(strike(0, .8, 35, back=35, to=FOES),
    landing=BURNT, time=.4 + .12 * n, length=300 + 110 * n, size=(50, 44), speed=420,
    throw=1 + n % 2)] for n in range(3)]), cd=6)
monster(21508, '弹棉花', blow(1, sound(BELL, .34), shot(strike(0, 1, 40, back=40, to=FOES), landing=HAUNTED, time=.38,
    length=520, size=(70, 44), speed=380)))

# Leaders of the north. Normal attacks hit after 0.4 s, heavy ones with a warning after 0.6 s.
monster(21521, '高举轻放', move(1, sound(CLUB, .3), lands(CLUBBED), seen(CHOP, .4, 1.1, 140, depth=50), locked=.5,
    broken=.3))
monster(21522, '清路', move(2, sound(CAPTAIN), lands(CLUBBED), show(CHARGE, .5, follow=True), step(.5, 260, .26),
    strike(.52, .6, 130, back=20, depth=60, times=3, every=.09), lift(.78, 130, 60, 140, depth=60), locked=.8), cd=6)
monster(21523, '盖章', move(2, sound(CAPTAIN), sound(QUAKE, .55), lands(CLUBBED), show(TREMOR, .55), strike(.6, 1.6, 150,
    depth=60), buff(3, .6, 150, 10, 60, chance=3000), shake(.6), locked=.9), cd=6)
monster(21524, '一口长气', move(2, sound(ROAR, .3), lands(HAUNTED), show(BREATH, .55), strike(.6, 1.2, 230, back=20,
    depth=80), shove(.6, 190, 230, back=20, depth=80), locked=1), cd=6)
monster(21525, '点数', move(1, sound(CLUB, .25), lands(PIERCED), seen(THRUST, .3, .7, 150, depth=45), strike(.5, .7, 150,
    depth=45), locked=.5, broken=.2))
monster(21526, '算总账', move(2, sound(CAPTAIN), sound(QUAKE, .55), lands(CLUBBED), seen(WIDE, .6, 1.7, 150, depth=60),
    shake(.6), locked=.9), cd=6)

# Bosses of the north
monster(21541, '斤两', move(1, sound(CLUB, .25), lands(CLUBBED), seen(CHOP, .4, 1, 190, depth=60), locked=.5, broken=.3))
monster(21542, '翻脸', move(2, sound(CAPTAIN), sound(QUAKE, .55), lands(CLUBBED), show(TREMOR, .55), strike(.6, 1.6, 230,
    back=40, depth=80), fell(.6, 140, 230, back=40, depth=80), shake(.6), locked=1), cd=6)
monster(21543, '两头抽成', move(3, says(5), sound(CLUB, .2), sound(CLUB, .5), lands(CLUBBED), show(WIDE, .25), show(WIDE, .55),
    strike(.28, .6, 170, back=170, depth=70, times=4, every=.16), shove(.9, 110, 190, depth=70), locked=.9), cd=9)
monster(21551, '一招', move(1, sound(101, .25), lands(PIERCED), seen(THRUST, .35, 1, 210, depth=45), locked=.25,
    broken=.2), cd=1)
monster(21552, '从灯台上来', move(2, says(6), unbroken(1), sound(CAPTAIN), sound(QUAKE, .55), lands(CLUBBED), step(.3, 180, .28),
    show(TREMOR, .55), strike(.6, 1.7, 200, back=120, depth=90), lift(.6, 130, 60, 200, back=120, depth=90), shake(.6),
    locked=.8), cd=7)
monster(21553, '赶时间', move(3, sound(101, .35), sound(101, .6), lands(PIERCED), show(THRUST, .37), show(THRUST, .6),
    show(THRUST, .82), strike(.42, .45, 210, depth=50, times=5, every=.11), locked=.4), cd=6)
monster(21554, '回枪', move(4, sound(101, .2), lands(CLUBBED), seen(WIDE, .3, .9, 170, back=170, depth=70), locked=.3),
    cd=5)
monster(21561, '轻轻一槌', move(1, sound(CLUB, .3), lands(CLUBBED), seen(CHOP, .4, 1, 230, depth=70), locked=.6, broken=.3))
monster(21562, '压一压', move(2, sound(MOTHER), sound(QUAKE, .55), lands(CLUBBED), show(TREMOR, .55), strike(.6, 1.6, 270,
    back=150, depth=110), fell(.6, 130, 270, back=150, depth=110), shake(.6), locked=1.3), cd=7)
monster(21563, '加床被子', move(3, says(7), sound(MOTHER), lands(HAUNTED), show(DRAIN, .2),
    *[bullet(.6 + .22 * n, DROP, 0, (150, 70), lands(HAUNTED), strike(0, .9, 110, back=110, depth=80, to=FOES),
    buff(3, 0, 110, 110, chance=2500), offset=(60 + 130 * n, 0), throw=2, explode=2) for n in range(4)], locked=1.2),
    cd=10)
skill(21303, '断旗', '旗面没了，杆子还在。',
    move(13, sound(CLUB), lands(111), jolt(9), strike(.2, 2.6, 230, back=30, depth=60), shove(.2, 40, 230)))

# Buffs by id. attrOut: the attribute that changes. attrRate: by how many percent, of attrIn if given. duration: seconds.
# affectType 1: spread over this time. effectResId: the effect shown on the affected fighter.
BUFFS = {
    1: dict(desc='攻击提升', attrOut='sAttack', attrRate=15, duration=10, icon='buff_attack.png', effectResId=2014),
    2: dict(desc='气血渐复', attrOut='sHp', attrIn='sHpLim', attrRate=20, duration=5, affectType=1, icon='buff_heal.png',
            effectResId=2013),
    3: dict(desc='动弹不得', attrOut='tStun', duration=2, icon='buff_stun.png', effectResId=2011),
    4: dict(desc='灼烧', attrOut='tHp', attrIn='sAttack', attrRate=-60, duration=4, affectType=1, icon='buff_burn.png',
            effectResId=2012),
    5: dict(desc='破甲', attrOut='tDefence', attrRate=-25, duration=6, icon='buff_break.png', effectResId=2015),
    6: dict(desc='狂怒', attrOut='sAttack', attrRate=25, duration=8, icon='buff_attack.png', effectResId=2014),
    7: dict(desc='噬魂', attrOut='sHp', attrIn='sHpLim', attrRate=4, duration=4, affectType=1, icon='buff_heal.png',
            effectResId=2013),
    **{100 + level: dict(desc='甘霖', attrOut='sHp', attrIn='sHpLim', attrRate=healed(level), duration=5, affectType=1,
                         icon='buff_heal.png', effectResId=2013) for level in range(1, HERO_LEVELS + 1)},
}


def number(value):
    return f'{value:.3f}'.rstrip('0').rstrip('.') if isinstance(value, float) else str(value)


class File:
    """A table. Values that are empty or 0 are left out, because these are the defaults of the loader."""

    def __init__(self, name):
        self.name, self.text = name, '; Written by tools/tables/skills.py\n'

    def row(self, id, **fields):
        lines = [f'{key}={number(value)}' for key, value in fields.items() if value not in (0, '', None, False)]
        self.text += f'\n[{id}]\n' + ''.join(line + '\n' for line in lines)

    def write(self):
        with open(f'{INI}/{self.name}.ini', 'w', encoding='utf-8') as file:
            file.write(self.text)


def gain(skill, level):
    """The sentence about what this level adds."""
    if skill['levels'] == 1:
        return ''
    if skill['gain']:
        return skill['gain'](level)
    added_damages = {effect['actValue1'] for move in skill['moves'] for effect in move['effects']
        if effect['actType'] == HIT}
    which = '每一击' if len(added_damages) == 1 else '最重的一击'
    return f'{which}另加{max(added_damages) * level}点伤害。'


def cost(skill, level):
    """What it costs to learn this level. Skills with a single level can't be learnt."""
    if skill['levels'] == 1:
        return {}
    required_level = skill['learn'] + 3 * (level - 1)
    if level == 1:
        required_level = TAUGHT.get(required_level, required_level)
    return dict(learnLevel=required_level, learnCoin=int(100 * level ** 1.8) * skill['learn'],
                learnEnergy=int(20 * level ** 1.5))


def write_levels(add, skill):
    for level in range(1, skill['levels'] + 1):
        add['skillLevel'](skill['id'] * 100 + level, skillId=skill['id'], level=level, **cost(skill, level),
                          cd=skill['cd'], desc=skill['desc'] + gain(skill, level))


def write_move(add, skill, step, move, effect_ids):
    """Writes one of a skill's moves, with a row for each level."""
    move_id = skill['id'] * 10 + step
    name = skill['name']
    if len(skill['moves']) > 1:
        name += '·' + '一二三四五'[step - 1]
    add['skillMoves'](move_id, name=name, skillId=skill['id'], step=step)
    for level in range(1, skill['levels'] + 1):
        row_id = move_id * 100 + level
        add['skillMovesLevel'](row_id, moveId=move_id, level=level, actionIndex=move['anim'], oaTime=move['locked'],
                               omTime=move['locked'], prepareTime=move['broken'], givenOCTime=move['flinch'],
                               moveLaunch=int(move['steer']), consumeMP=move['mp'])
        for order, effect in enumerate(move['effects'], 1):
            left, right, top, bottom = effect['area'] or (0, 0, 0, 0)
            fields = {key: value(level) if callable(value) else value for key, value in effect.items()
                      if key != 'area'}
            add['skillEffect'](next(effect_ids), moveLevelId=row_id, order=order, **fields, rangeLeft=left,
                               rangeTop=top, rangeRight=right, rangeBottom=bottom)


def write():
    names = ('skill', 'skillLevel', 'skillMoves', 'skillMovesLevel', 'skillEffect', 'skillInit', 'skillBuff')
    files = {name: File(name) for name in names}
    add = {name: file.row for name, file in files.items()}
    effect_ids = itertools.count(1)
    for skill in skills:
        add['skill'](skill['id'], name=skill['name'], icon=skill['icon'], career=skill['career'],
                     oneKeyLaunch=int(skill['chain']), desc=skill['desc'], AIPrio=skill['prio'],
                     refloatLimit=skill['refloat'])
        write_levels(add, skill)
        for step, move in enumerate(skill['moves'], 1):
            write_move(add, skill, step, move, effect_ids)
    for career in (SPEAR, SWORD, FAN):
        add['skillInit'](career, normalSkill=30000 + 100 * career)
    for id, fields in BUFFS.items():
        add['skillBuff'](id, **fields)
    for file in files.values():
        file.write()


if __name__ == '__main__':
    write()
