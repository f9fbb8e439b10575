#!/usr/bin/python3
"""Writes the music to res/sound/: music.py [scene/login ...], or all.

Melodies are written in numbers. 1 2 3 5 6 are the notes of the pentatonic scale, and 0 is a rest. A comma after the
number lowers the note by an octave, an apostrophe raises it. A colon is followed by the length in beats (1 if left
out). Notes that ring on at the end continue at the beginning, so that the music loops without a gap.
"""
import re, sys
from instruments import *
from effects import note


def read(line):
    """The notes as (start in beats, pitch, length in beats), and the length of the whole line."""
    start, notes = 0, []
    for step, marks, beats in re.findall(r"([012356])([,']*)(?::([\d.]+))?", line):
        beats = float(beats or 1)
        is_rest = step == '0'
        if not is_rest:
            octave = marks.count("'") - marks.count(',')
            notes.append((start, note(int(step), octave), beats))
        start += beats
    return notes, start


class Tune:
    def __init__(self, tempo, beats):
        self.beat, self.length = 60 / tempo, int(beats * 60 / tempo * RATE)
        self.sides = np.zeros((2, self.length))

    def add(self, start, sound, volume=1.0, pan=0.0):
        """Adds a sound at the beat `start`. `pan` is -1 for left to 1 for right. If the sound rings on at the end, it
        continues at the beginning."""
        samples = (int(start * self.beat * RATE) + np.arange(len(sound))) % self.length
        left, right = self.sides
        np.add.at(left, samples, sound * volume * (1 - max(0, pan)))
        np.add.at(right, samples, sound * volume * (1 + min(0, pan)))

    def play(self, line, instrument, volume=1.0, pan=0.0):
        """Adds a melody. `instrument` is a function of pitch and seconds."""
        notes, beats = read(line)
        is_whole_tune = abs(beats * self.beat * RATE - self.length) < RATE * self.beat / 2
        assert is_whole_tune, f'a line has {beats} beats, which differs from the length of the tune'
        for start, hz, length in notes:
            self.add(start, instrument(hz, length * self.beat), volume, pan)

    def beats(self, pattern, sound, volume=1.0, pan=0.0, every=.5):
        """Repeats a rhythm with one character for each step: x loud, o soft, . silent. A step takes `every` beats."""
        steps = int(self.length / RATE / self.beat / every + .5)
        for i in range(steps):
            character = pattern[i % len(pattern)]
            if character != '.':
                self.add(i * every, sound, volume * (1 if character == 'x' else .5), pan)

    def done(self, wet=.3):
        """The finished music with the echo of a room, which also continues at the beginning."""
        finished = []
        for side, seed in zip(self.sides, (21, 22)):
            with_echo = hall(side, 2.2, wet, seed)
            loop, rest = with_echo[:self.length].copy(), with_echo[self.length:]
            loop[:len(rest)] += rest
            finished.append(loop)
        return np.array(finished)


def zither(hz, t):
    return pluck(hz, max(1.6, t * 1.8), .7, .6 if t > .8 else 0)


def lute(hz, t):
    return pluck(hz, .8, 1.25)


def bass(hz, t):
    return pluck(hz, 2.4, .2)


def flowing(bars):
    """Broken chords in half beats. Each number in `bars` is the root of a bar of four beats."""
    shape = {1: "1,, 5,, 1, 3, 5, 3, 1, 5,,", 2: "2,, 6,, 2, 3, 6, 3, 2, 6,,", 3: "3,, 6,, 3, 5, 6, 5, 3, 6,,",
        5: "5,, 2, 5, 6, 2 6, 5, 2,", 6: "6,, 3, 6, 1 3 1 6, 3,"}
    return ' '.join(n + ':.5' for root in bars for n in shape[root].split())


def login():
    """Quiet music for the login: zither and one flute."""
    t = Tune(66, 64)
    first = "6,:2 1 2  3:2 5 3  6:1.5 5:.5 3 2  3:4"
    second = "5:1.5 6:.5 1' 6  5:2 3 5  2:1.5 3:.5 5 3  2:4"
    third = "6:1.5 1':.5 2' 1'  6:2 5 6  3:1.5 5:.5 6 5  3:4"
    last = "2:1.5 3:.5 5 3  2 1 6,:2  1:1.5 2:.5 3 1  6,:4"
    t.play(' '.join((first, second, third, last)), zither, .62, -.2)
    t.play(flowing((6, 6, 2, 3, 1, 1, 5, 5, 6, 2, 3, 3, 2, 6, 1, 6)), lambda hz, n: pluck(hz, 2.4, .35), .30, .3)
    t.play("0:32 " + third + " " + last, lambda hz, n: flute(hz, n * .98, .04), .2, .1)
    for at in (0, 16, 32, 48):
        t.add(at, bell(note(6, -1), 4, 1), .12, .5)
    return t.done(.42)


def town():
    """Cheerful music for the towns: lute and flute with a light rhythm."""
    t = Tune(100, 64)
    a = "5:.5 6:.5 1' 6:.5 5:.5 3  5:.5 3:.5 2 1:.5 2:.5 3  5 6:.5 5:.5 3:.5 2:.5 1  2:2 0:2"
    b = "5:.5 6:.5 1' 6:.5 5:.5 3  5:.5 3:.5 2 3:.5 5:.5 6  1':.5 6:.5 5 3:.5 2:.5 3:.5 2:.5  1:2 0:2"
    c = "1':.5 2':.5 1':.5 6:.5 5 6  1':.5 6:.5 5:.5 3:.5 5:2  6:.5 5:.5 3 2:.5 3:.5 5  2:2 0:2"
    t.play(' '.join((a, b, c, b)), lute, .6, -.25)
    t.play("0:32 " + c + " " + b, lambda hz, n: flute(hz, n * .9, .05), .26, .3)
    t.play(flowing((1, 1, 6, 2, 1, 2, 5, 1, 1, 5, 6, 2, 1, 2, 5, 1)), lambda hz, n: pluck(hz, 1.2, .3), .26, .2)
    t.play("1,, 5,, 1,, 5,, " * 16, lambda hz, n: bass(hz, n), .34)
    t.beats('x.o.x.oo', wood(950, .1), .16, .5); t.beats('x.......', drum(88, .5), .34)
    t.beats('..............x.', wood(1400, .08), .1, -.5)
    return t.done(.26)


def dungeon():
    """Music for battles: drums, fast low strings and gongs."""
    t = Tune(126, 64)
    drive = "6,, 6,, 6, 6,, 5,, 6,, 3, 6,, ".split()
    turn = "2,, 2,, 2, 2,, 3,, 3,, 5, 3,, ".split()
    riff = ' '.join(n + ':.5' for part in (drive, drive, turn, drive) * 4 for n in part)
    t.play(riff, lambda hz, n: pluck(hz, .5, .9), .5, -.1)
    call = "6:1.5 5:.5 6 3  5:.5 6:.5 5:.5 3:.5 2:2  3:1.5 5:.5 6 1'  6:4"
    reply = "1':1.5 6:.5 5 3  2:.5 3:.5 5:.5 3:.5 2:2  1:.5 2:.5 3 5:.5 3:.5 2  6,:4"
    t.play("0:16 " + call + " 0:16 " + reply, lute, .5, .3)
    t.play("0:16 " + call + " 0:16 " + reply, lambda hz, n: flute(hz, n * .85, .12), .16, .2)
    t.beats('x.oxo.x.x.oxooxo', drum(78, .6, .3), .7); t.beats('....x.......x...', drum(150, .3, .5, 6), .4, .3)
    t.beats('x.o.o.x.', wood(1150, .08), .12, -.5)
    for at, hz, glide, k in ((0, 150, -.2, .42), (16, 420, .13, .2), (32, 150, -.2, .42), (46, 420, .13, .2),
        (47, 420, .13, .2), (63, 420, .13, .2)):
        t.add(at, gong(hz, 2.6, glide), k, .2)
    return t.done(.22)


def boss():
    """Music for bosses: big drums, a high lute, and gongs at each new part."""
    t = Tune(144, 64)
    walk = "6,, 6,, 6,, 1, 6,, 6,, 5,, 3,, ".split()
    climb = "2,, 2,, 2,, 3, 3,, 3,, 5,, 5, ".split()
    riff = ' '.join(n + ':.5' for part in (walk, walk, climb, walk) * 4 for n in part)
    t.play(riff, lambda hz, n: pluck(hz, .45, 1), .55, -.1)
    t.play(riff, lambda hz, n: bass(hz, n), .3)
    cry = "6:.5 6:.5 1':.5 6:.5 5 3  6:.5 6:.5 1':.5 2':.5 3':2  3':.5 2':.5 1':.5 6:.5 5 6  3:.5 5:.5 6:3"
    fall = "3':1.5 2':.5 1' 6  2':1.5 1':.5 6 5  6:.5 5:.5 3:.5 2:.5 3 5  6,:.5 6:.5 6:3"
    t.play("0:8 " + cry + " 0:8 " + fall + " " + cry, lute, .55, .3)
    t.play("0:8 " + cry + " 0:8 " + fall + " " + cry, lambda hz, n: flute(hz, n * .8, .16), .15, .15)
    t.beats('x..xx.x.x..xx.xx', drum(62, .8, .3), .85)
    t.beats('..x...x...x..xxx', drum(118, .35, .5, 6), .45, .3)
    t.beats('x.x.x.x.', wood(980, .07), .1, -.5)
    for at, hz, glide, k in ((0, 120, -.25, .5), (4, 460, .14, .2), (24, 120, -.25, .45), (32, 120, -.25, .5),
        (48, 120, -.25, .45), (62, 460, .14, .2), (63, 460, .14, .24)):
        t.add(at, gong(hz, 2.8, glide), k, .2)
    return t.done(.22)


def draw():
    """Lively music for the lottery: small drums and a fast lute."""
    t = Tune(138, 32)
    a = "5:.5 6:.5 1':.5 2':.5 3' 2':.5 1':.5  6:.5 1':.5 6:.5 5:.5 6:2"
    b = "5:.5 6:.5 1':.5 2':.5 3':.5 5':.5 3':.5 2':.5  1':.5 2':.5 1':.5 6:.5 1':2"
    t.play(' '.join((a, b, a, b)), lute, .5, -.2)
    t.play("0:16 " + a + " " + b, lambda hz, n: flute(hz, n * .85, .06), .2, .25)
    t.play(flowing((1, 6, 5, 1, 1, 6, 5, 1)), lambda hz, n: pluck(hz, .9, .5), .3, .2)
    t.beats('x.ox.ox.', drum(120, .3, .4), .4, -.1); t.beats('..x...xx', wood(1300, .07), .16, .5)
    for at in (0, 8, 16, 24):
        t.add(at, gong(520, 1.2, .14), .14, .3)
    return t.done(.24)


# Music that the game plays with the volume of sound effects. By default this is twice the volume of music, so these
# files are made quieter.
EFFECTS = ('ui/draw_bgm',)
TUNES = {'scene/login': login, 'scene/mainScene': town, 'scene/dungeon': dungeon, 'scene/boss': boss, 'ui/draw_bgm': draw}

if __name__ == '__main__':
    for name in sys.argv[1:] or TUNES:
        save(name + '.mp3', even(TUNES[name](), .11 if name in EFFECTS else .22, False), 64)
