#!/usr/bin/python3
"""Writes sound effects to res/sound/: effects.py [PATH ...], or all. Each sound is an entry in SOUNDS."""
import sys
import instruments
from instruments import *

# Semitones of the pentatonic scale: note(1) is middle C, note(6) the A above, note(1, 1) the C an octave higher.
STEPS = {1: 0, 2: 2, 3: 4, 5: 7, 6: 9}


def note(n, octave=0, base=261.6):
    return base * 2 ** (octave + STEPS[n] / 12)


def drum(hz=95, t=.7, skin=.25, seed=4):
    """A drum with a louder skin than in the music, because small speakers can't play the low sound of its body."""
    snap = band(noise(t, seed + 1), 3 * hz, 1600) * np.exp(-times(t) * 26)
    return full(instruments.drum(hz, t, skin, seed) + .9 * full(snap))


def run(notes, gap, seconds=1.2):
    """Notes one after another, each of which rings on. A note is a step, or a pair of step and octave."""
    pitches = [note(*step) if isinstance(step, tuple) else note(step) for step in notes]
    return together(*[(i * gap, pluck(hz, seconds), 1) for i, hz in enumerate(pitches)])


def roll(make, gaps):
    """A roll that gets louder: make(0), make(1), ... with these gaps in seconds."""
    start, parts = 0, []
    for i, gap in enumerate(gaps):
        volume = .55 + .45 * i / len(gaps)
        parts.append((start, make(i), volume))
        start += gap
    return together(*parts)


def cry(hz, vowel, t, size=1.0, **more):
    return hall(voice(hz, vowel, t, size, **more), .5, .12)


def sentence(hz, size, seed):
    """Three syllables, a pause, and five more with falling pitch."""
    rng = np.random.default_rng(seed)
    start, parts = 0, []
    for i in range(8):
        is_first, is_last, ends_phrase = i == 0, i == 7, i == 2
        seconds = .34 if is_last else rng.uniform(.13, .18)
        pitch = hz * rng.choice((.9, 1, 1.12, 1.26)) * (1.08 - .025 * i)
        vowel = rng.choice(('a', 'o', 'e', 'i', 'ao', 'ei', 'ia'))
        parts.append((start, voice(pitch, vowel, seconds, size), 1 if is_first else .9))
        start += seconds * .95 + (.16 if ends_phrase else 0)
    return hall(together(*parts), .5, .12)


def blow(edge, k=.7):
    return together((0, thump(), 1), (0, edge, k))


SOUNDS = {
    # interface
    'ui/click.wav': lambda: together((0, wood(1050, .09), 1), (0, drum(190, .1, .1), .3)),
    'ui/tab.wav': lambda: together((0, wood(1300, .08), .8), (.045, wood(1750, .08), .6)),
    'ui/back.wav': lambda: together((0, wood(820, .1), 1), (.06, wood(610, .1), .7)),
    'ui/flip.mp3': lambda: together((0, air(.24, 900, 4200, True), .8), (.15, wood(2300, .05), .25)),
    'ui/alert.mp3': lambda: hall(together((0, bell(1046, .9), .8), (.08, bell(1568, .8), .5)), .7, .2),
    'ui/expanse_menu.mp3': lambda: together((0, air(.25, 700, 3000), .5),
        (0, run([(1, 1), (3, 1), (6, 1)], .05, .5), .6)),
    'ui/lvup.mp3': lambda: hall(together((0, run([1, 3, 5, (1, 1), (3, 1), (5, 1), (1, 2)], .085, 1.6), .8),
        (.55, gong(420, 1.6, .12), .35), (.6, bell(1046, 1.8), .5), (0, drum(90, .6), .5), (.55, drum(80, .8), .7)),
        1.2, .3),
    'ui/exp_up.mp3': lambda: hall(run([(5, 1), (6, 1), (1, 2)], .06, .7), .6, .2),
    'ui/equip_stren_suc.mp3': lambda: hall(together((0, metal(1500, .5), .8), (.16, metal(1500, .5, 8), .7),
        (.36, metal(1900, .8, 9), 1), (.4, run([(3, 1), (6, 1), (3, 2)], .07, 1.2), .6)), .9, .25),
    'ui/stone_inlay.mp3': lambda: hall(together((0, wood(1500, .1), .7), (.05, bell(2093, 1), .7),
        (.12, bell(3136, .8), .35)), .7, .25),
    'ui/lottery_suc.mp3': lambda: hall(together((0,
        run([(1, 1), (2, 1), (3, 1), (5, 1), (6, 1), (1, 2), (3, 2)], .06, 1.2), .8),
        (.44, gong(520, 1.2, .14), .4)), 1, .3),
    'ui/draw_iphone.mp3': lambda: together((0, wood(1180, .07), .8), (.01, bell(1568, .3), .35)),
    # two hoofbeats; the game plays this sound every .23 s, twice per stride
    'ui/clip_clop.mp3': lambda: together((0, wood(620, .1), .9), (.08, wood(540, .1, 1), .6)),
    'ui/arena.wav': lambda: hall(together((0, gong(150, 2), .9), (0, drum(70, .8), 1)), .8, .2),
    'ui/rank_show.wav': lambda: hall(together((0, run([(6, 0), (1, 1), (3, 1)], .07, .9), .7),
        (.2, drum(100, .5), .7)), .6, .2),
    'ui/select_attack.wav': lambda: together((0, metal(2100, .3), .6), (0, wood(900, .1), .6)),
    'ui/start_attack.wav': lambda: hall(together((0, roll(lambda i: drum(92, .35, .25, i), (.14, .14, .1, .1)), .8),
        (.48, gong(200, 1.4), .7), (.48, drum(70, .7), 1)), .7, .2),
    'ui/battle_start.wav': lambda: hall(together((0, roll(lambda i: drum(95, .3, .3, i), np.linspace(.17, .05, 13)),
        .9), (1.32, gong(170, 1.8), .9), (1.32, drum(66, .8), 1)), .8, .2),
    'ui/battle_win.wav': lambda: hall(together((0, gong(190, 1.6), .6),
        (0, run([5, (1, 1), (2, 1), (3, 1), (5, 1)], .13, 1.6), .8), (.65, flute(note(5, 1), .9), .35),
        (.65, drum(80, .7), .8), (.52, drum(95, .4), .5)), 1, .3),
    'ui/battle_win2.wav': lambda: hall(together((0, bell(1046, 1.6), .6), (.1, bell(1568, 1.5), .4),
        (.2, bell(2093, 1.4), .3)), .9, .3),
    'ui/battle_fail.wav': lambda: hall(together((0, gong(120, 2.4, -.25), .8), (.1, pluck(note(3), 1.2), .5),
        (.42, pluck(note(2), 1.2), .5), (.8, pluck(note(6, -1), 2), .7), (.8, drum(58, .9), .8)), 1, .3),
    **{'ui/star%d.wav' % i: lambda i=i: hall(together((0, bell(note((1, 3, 5)[i - 1], 2), 1), .7),
        (0, wood(1200 + 250 * i, .1), .6)), .6, .2) for i in (1, 2, 3)},
    'ui/throw_dice.wav': lambda: together(*[(at, wood(1500 + 500 * (i % 3), .06, i), 1 - i * .09) for i,
        at in enumerate((0, .07, .16, .22, .33, .39, .48, .53))]),
    'ui/eat_baozi.wav': lambda: together(*[(at, band(thump(.1, 140, i), 200, 2600), 1) for i,
        at in enumerate((0, .11))]),
    'ui/eat_all.wav': lambda: together(*[(i * .09, band(thump(.1, 140 + 12 * i, i), 200, 2600), .8)
        for i in range(5)], (.5, gong(560, .8, .14), .6)),
    'ui/dungeon_draw.wav': lambda: together((0, air(.2, 800, 4000), .6), (.13, wood(1300, .08), .6),
        (.16, bell(1568, .8), .4)),
    'ui/draw_start.mp3': lambda: hall(together((0,
        roll(lambda i: wood(900 + 40 * i, .08, i), np.linspace(.12, .04, 12)), .7), (.95, gong(480, 1, .14), .5)),
        .8, .25),
    'ui/draw_spec.mp3': lambda: hall(together((0, run([(1, 1), (3, 1), (5, 1), (1, 2), (3, 2), (5, 2)], .05, 1.6),
        .8), (.3, gong(200, 2), .6), (.3, bell(2093, 2), .4)), 1.2, .35),
    'ui/draw_lamp.mp3': lambda: hall(together((0, wood(1200, .07), .5), (.02, bell(note(5, 1), .6), .6)), .5, .2),
    'ui/draw_rare.mp3': lambda: hall(together((0, run([(5, 1), (1, 2), (3, 2)], .05, 1.2), .8), (.1, bell(2093, 1.2), .4)),
        .9, .3),
    'qte/entry.wav': lambda: together((0, air(.35, 400, 3500), .7), (.28, gong(560, .8, .14), .6)),
        'qte/exit.wav': lambda: air(.35, 400, 3500, False),
        'qte/slash.wav': lambda: together((0, air(.16, 1200, 6000), 1), (.05, metal(2400, .4), .5)),
    'hunt/hit.wav': lambda: blow(wood(500, .12)),
    # skills: swings and hits
    'skill/101.wav': lambda: air(.2, 500, 2600, False),
        'skill/102.wav': lambda: together((0, air(.16, 1300, 6000, False), 1), (.02, metal(3200, .25), .12)),
        'skill/103.wav': lambda: together((0, air(.28, 400, 1800), 1), (.1, air(.2, 900, 3200, False, 7), .4)),
    'skill/104.wav': lambda: air(.26, 250, 1200, False),
        'skill/105.wav': lambda: together((0, pluck(170, .25, .3), .7), (.02, air(.22, 1500, 5000, False), .6)),
    'skill/106.wav': lambda: together((0, air(.6, 250, 1400), 1),
        (.05, band(noise(.5, 3), 80, 500) * np.exp(-times(.5) * 4), .6)),
    'skill/107.wav': lambda: hall(together((0, thump(.5, 42), 1),
        (0, band(noise(.7, 4), 40, 500) * np.exp(-times(.7) * 6), .9), (.04, drum(50, .9), .9)), .5, .2),
    'skill/108.wav': lambda: cry(92, 'ao', .7, .74, rough=.5), 'skill/109.wav': lambda: hall(bell(196, 2.2), .8, .25),
    'skill/111.wav': lambda: blow(metal(1300, .25), .35),
        'skill/112.wav': lambda: blow(together((0, metal(2600, .2), .5), (0, air(.1, 2500, 6000, False), .8)), .6),
        'skill/113.wav': lambda: blow(wood(760, .12), .5),
    'skill/114.wav': lambda: blow(wood(300, .16), .9),
        'skill/115.wav': lambda: blow(together((0, air(.12, 900, 4000, False), .8), (.05, air(.1, 700, 3400, False, 7),
            .8)), .9),
        'skill/116.wav': lambda: together((0, wood(640, .07), 1), (.01, thump(.12, 120), .8)),
        'skill/117.wav': lambda: blow(band(noise(.35, 6), 120, 1800) * np.exp(-times(.35) * 9), .9),
        'skill/118.wav': lambda: together((0, thump(.2, 90), .8), (.02, cry(330, 'ui', .4, 1.05, fall=.6), .5)),
    # battle cries of heroes, four for each career: short cries (man, woman), then long cries (man, woman)
    **{'skill/%d.wav' % (121 + 4 * i + 2 * long + woman): lambda i=i, long=long, woman=woman: cry(
        (172, 300)[woman] * (1, 1.12, .94)[i] * (1.1 if long else 1),
        ('a', 'e', 'i', 'ao', 'ia', 'ei')[i + 3 * long], (.17, .4)[long], (1, 1.17)[woman], fall=(.1, -.12)[long],
        rough=.12 * long)
        for i in range(3) for long in (0, 1) for woman in (0, 1)},
    # battle cries of monsters: bandit, ghost, lantern, beast, and two bosses
    'skill/141.wav': lambda: cry(150, 'ai', .3, .95, rough=.3),
        'skill/142.wav': lambda: hall(cry(210, 'ou', .8, 1.05, fall=.5), 1, .4),
        'skill/143.wav': lambda: together(*[(.09 * i, cry(520 - 60 * i, 'i', .08, 1.3), .8) for i in range(3)]),
        'skill/144.wav': lambda: cry(110, 'ae', .35, .8, rough=.6),
        'skill/145.wav': lambda: together(*[(.17 * i, cry(128 - 6 * i, 'a', .15, .85, rough=.35), 1 - .1 * i)
            for i in range(3)]),
        'skill/146.wav': lambda: hall(cry(260, 'ia', .9, 1.1, fall=-.35, rough=.15), 1.2, .45),
    'skill/211.wav': lambda: together((0, wood(420, .14), 1), (.02, wood(560, .12, 6), .8),
        (.05, band(noise(.25, 5), 400, 3500) * np.exp(-times(.25) * 16), .6)),
    # voices of heroes who are hurt, die and win; monster/110 is a character hit in a story scene
    'monster/110.wav': lambda: together((0, thump(), 1), (.04, cry(190, 'a', .28), .5)),
    'monster/201.wav': lambda: cry(170, 'ao', .75, fall=.5),
        'monster/202.wav': lambda: cry(300, 'ae', .7, 1.17, fall=.45), 'monster/211.wav': lambda: cry(180, 'a', .2),
        'monster/212.wav': lambda: cry(310, 'a', .18, 1.17),
    **{'monster/%d.wav' % (221 + i): lambda i=i: together((0,
        cry((165, 290)[i % 2] * (1 + .05 * (i // 2)), 'a', .16, (1, 1.17)[i % 2], fall=0), .8),
        (.2, cry((185, 325)[i % 2] * (1 + .05 * (i // 2)), 'ao'[:1 + i // 4], .42, (1, 1.17)[i % 2], fall=.1), 1))
        for i in range(6)},
    **{'role/%d.mp3' % (1 + i): lambda i=i: hall(together((0,
        run([((6, 0), (1, 1), (3, 1))[i // 2], ((1, 1), (3, 1), (5, 1))[i // 2]], .12, 1.2), .5),
        (.16, cry((160, 285)[i % 2], ('ao', 'ei', 'ou')[i // 2], .45, (1, 1.17)[i % 2]), .8)), .8, .2)
        for i in range(6)},
    # greetings of the townspeople, by id
    **{'npc/%d.mp3' % (44000001 + i): lambda i=i, v=v: together((0, cry(*v[:2], .2, v[2], fall=-.1), .7),
        (.26, cry(v[0] * 1.12, v[3], .4, v[2]), 1))
       for i, v in enumerate(((300, 'e', 1.17, 'ei'), (125, 'a', .92, 'ao'), (140, 'o', 1, 'oa'),
           (270, 'a', 1.12, 'ai'), (175, 'e', 1, 'ia'), (330, 'a', 1.22, 'ao'), (165, 'o', 1, 'ia'),
           (360, 'e', 1.25, 'a')))},
    # the lamp keeper's explanations in tutorials and tasks, named after the keys of their texts
    **{'guide/guide.introduction_%s.mp3' % key: lambda i=i: sentence(140, 1, i) for i, key in enumerate(('load_equip_1_1',
        'skill_1_1', 'equipstrengthen_1_1', 'draw_1_1', 'sacred_weapon_1_1', 'trial_1_1', 'guide_exp_dungeon',
        'trial_qilin_1_1', 'trial_wushen_1_1', 'draw_stone_1_1', 'do_task43000101_1_1', 'do_task43000101_1_3',
        'submit_task43000101_1_1', *('do_task%d_1_4' % task for task in (43000101, 43000103, 43000105, 43000107, 43000109,
            43000110, 43000112, 43000114, 43000115))))},
    # monsters hurt and dying: bandits, ghosts, lanterns, beasts, empty armour, three bosses; then wood that breaks
    'monster/231.wav': lambda: cry(150, 'a', .14, .95, fall=.15, rough=.3),
        'monster/232.wav': lambda: cry(160, 'ao', .5, .95, fall=.5, rough=.25),
    'monster/233.wav': lambda: hall(cry(230, 'u', .16, 1.05, fall=.2), .5, .3),
        'monster/234.wav': lambda: hall(together((0, cry(250, 'ou', .7, 1.05, fall=-.5), .8), (.1, air(.6, 400, 2400), .5)),
            1, .4),
    'monster/235.wav': lambda: together((0, wood(1500, .07), .6), (.01, cry(560, 'i', .08, 1.3), .6)),
        'monster/236.wav': lambda: together((0, cry(600, 'iu', .3, 1.3, fall=.6), .6), (.1, air(.45, 300, 1900, False), 1)),
    'monster/237.wav': lambda: cry(130, 'e', .16, .78, fall=.2, rough=.7),
        'monster/238.wav': lambda: cry(120, 'aou', .7, .76, fall=.55, rough=.5),
    'monster/239.wav': lambda: together((0, metal(620, .2), .8), (0, thump(.12, 110), .5)),
        'monster/240.wav': lambda: hall(together(*[(at, metal(hz, .4, i), 1 - .12 * i) for i,
            (at, hz) in enumerate(((0, 540), (.12, 760), (.2, 430), (.36, 900), (.43, 610)))]), .6, .2),
    'monster/241.wav': lambda: cry(122, 'a', .16, .86, fall=.1, rough=.4),
        'monster/242.wav': lambda: hall(cry(128, 'aou', 1, .86, fall=.6, rough=.3), .7, .2),
    'monster/243.wav': lambda: hall(cry(290, 'i', .18, 1.1, fall=.15), .6, .3),
        'monster/244.wav': lambda: hall(cry(300, 'iau', 1.3, 1.1, fall=.6), 1.4, .5),
    'monster/245.wav': lambda: cry(84, 'o', .2, .68, fall=.1, rough=.6),
        'monster/246.wav': lambda: hall(together((0, cry(80, 'ou', 1.3, .68, fall=.5, rough=.5), 1), (.9, thump(.5, 40), 1)),
            .9, .3),
    'monster/247.wav': lambda: together((0, wood(340, .12), 1), (.02, wood(520, .08, 4), .5)),
        'monster/248.wav': lambda: together((0, wood(260, .2), 1), (.04, wood(420, .14, 6), .9), (.1, wood(560, .12, 8), .8),
            (.02, band(noise(.4, 5), 300, 3000) * np.exp(-times(.4) * 11), .7), (.22, wood(380, .1, 9), .5)),
    # played when the light dims before a boss appears
    'scene/boss.wav': lambda: hall(together((0, gong(110, 2.6, -.2), 1), (0, drum(52, 1, .3), 1), (.42, drum(62, .6, .3), .8),
        (.95, drum(56, .9, .3), 1), (.95, gong(460, 1.4, .14), .5)), 1, .25),
    'boss/42000021.mp3': lambda: together((0, cry(150, 'e', .18, .95, rough=.3), .8),
        (.24, cry(166, 'ao', .55, .95, fall=.2, rough=.3), 1)),
    'boss/42000101.mp3': lambda: hall(cry(74, 'ou', 1.1, .68, rough=.6), .9, .3),
        'boss/42000102.mp3': lambda: cry(120, 'ao', .7, .86, rough=.35),
        'boss/42000103.mp3': lambda: hall(cry(240, 'ui', 1.2, 1.1, fall=.5), 1.2, .5),
        'boss/42000104.mp3': lambda: hall(cry(112, 'oa', 1, .94, fall=.45, rough=.2), .8, .2), # a yawn
        'boss/42000106.mp3': lambda: together(*[(.15 * i, cry(178 + 14 * i, 'ei', .14, 1), .8) for i in range(3)],
            (.5, cry(205, 'ia', .45, 1, fall=.1), 1)),
        'boss/42000107.mp3': lambda: hall(together((0, cry(150, 'a', .2, .96, rough=.2), .8),
            (.22, cry(172, 'ai', .7, .96, fall=-.1, rough=.25), 1)), 1, .3),
        'boss/0.mp3': lambda: hall(air(.9, 200, 900), .9, .4),
}

# Sounds that play often, and many at the same time, so they are quieter.
QUIET = (*('monster/%d.wav' % i for i in range(231, 248, 2)), 'ui/click.wav', 'ui/tab.wav', 'ui/back.wav',
    'ui/flip.mp3', 'ui/alert.mp3', 'ui/expanse_menu.mp3', 'ui/clip_clop.mp3')

if __name__ == '__main__':
    for path in sys.argv[1:] or SOUNDS:
        save(path, even(SOUNDS[path](), .1 if path in QUIET else .2), 48)
