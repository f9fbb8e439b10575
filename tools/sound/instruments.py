"""Instruments and voices: functions that return a sound as an array of samples.

Sounds are mono and as loud as possible. `hz` is the pitch. In the formulas, `time` contains the second of each sample.
"""
import io, pathlib, subprocess, wave
import numpy as np

RATE = 44100
ROOT = pathlib.Path(__file__).resolve().parents[2]
TAU = 2 * np.pi


def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def noise(seconds, seed=1):
    return np.random.default_rng(seed).uniform(-1, 1, int(seconds * RATE))


def band(sound, low, high):
    """Band-pass filter: keeps the frequencies from `low` to `high`."""
    frequencies = np.fft.rfftfreq(len(sound), 1 / RATE)
    below = np.sqrt(1 + (low / np.maximum(frequencies, 1)) ** 4)
    above = np.sqrt(1 + (frequencies / high) ** 4)
    return np.fft.irfft(np.fft.rfft(sound) / below / above, len(sound))


def swell(sound, rise=.004, fall=.02):
    """Fades in and out, to avoid clicks at both ends. `rise` and `fall` are in seconds."""
    first, last = min(len(sound), int(rise * RATE) + 1), min(len(sound), int(fall * RATE) + 1)
    sound = sound.copy()
    sound[:first] *= np.linspace(0, 1, first)
    sound[-last:] *= np.linspace(1, 0, last)
    return sound


def full(sound, level=1.0):
    """Scales a sound so that its peak is `level`."""
    return sound * (level / max(1e-9, np.abs(sound).max()))


def phase(hz):
    """The phase of a tone; `hz` can be an array if the pitch changes over time."""
    return TAU * np.cumsum(hz) / RATE


# ---------------------------------------------------------------- instruments

def pluck(hz, seconds=2.2, bright=1.0, slide=0.0, seed=1):
    """Zither string. The pitch begins `slide` semitones too low and rises quickly."""
    time = times(seconds)
    vibrato = 1 + .0022 * np.sin(TAU * 5.2 * time) * np.clip(time * 2 - .5, 0, 1)
    tone = phase(hz * 2 ** (-slide / 12 * np.exp(-time * 9)) * vibrato)

    sound = 0
    for n in range(1, 19):      # overtones
        if n * hz > 14000:
            break
        volume = abs(np.sin(np.pi * n * .13)) / n ** (1.5 - .45 * bright)
        fading = np.exp(-time * (1.1 + .5 * n) * (hz / 300) ** .4)
        sound = sound + volume * np.sin(tone * n * (1 + .00012 * n * n)) * fading

    fingernail = band(noise(.012, seed), 900, 6000)
    sound = sound + .22 * np.pad(fingernail, (0, len(time) - len(fingernail)))
    return full(swell(sound, .001, .08))


def flute(hz, seconds=1.0, breath=.05, seed=2):
    """Bamboo flute with a late vibrato."""
    time = times(seconds)
    vibrato = .006 * np.sin(TAU * 5 * time) * np.clip(time * 2.4 - .5, 0, 1)
    angle = phase(hz * (1 + vibrato - .02 * np.exp(-time * 40)))
    tone = np.sin(angle) + .34 * np.sin(2 * angle) + .16 * np.sin(3 * angle) + .05 * np.sin(4 * angle)
    air = band(noise(seconds, seed), hz * .9, hz * 4) * breath * 9
    return full(swell((tone + air) * (.85 + .15 * np.sin(TAU * 5 * time)), .05, min(.16, seconds * .4)))


BELL_TONES = (  # pitch relative to the bell's, volume, how quickly it fades
    (.5, .5, .9), (1, 1, 1.3), (1.19, .5, 1.9), (1.56, .4, 2.4), (2, .5, 2.6), (2.66, .34, 4), (3.76, .2, 6),
    (5.2, .12, 9))


def bell(hz, seconds=3.0, soft=0.0):
    """Bronze bell. `soft` from 0 to 1 makes the start of the sound softer."""
    time = times(seconds)
    sound = sum(volume * np.sin(TAU * hz * ratio * time) * np.exp(-time * fading)
        for ratio, volume, fading in BELL_TONES)
    return full(swell(sound, .002 + soft * .05, .2))


def gong(hz=180, seconds=2.6, glide=-.16, seed=3):
    """Opera gong. Its pitch changes by `glide` after the start: down for large gongs, up for small ones."""
    time = times(seconds)
    bend = 1 + glide * (1 - np.exp(-time * 5))
    random = np.random.default_rng(seed)
    sound = 0
    for ratio in (1, 1.48, 2.02, 2.55, 3.1, 3.92, 4.7, 5.6, 6.9):
        ratio *= 1 + random.uniform(-.012, .012)
        tone = np.sin(phase(hz * ratio * bend) + random.uniform(0, 6))
        fading = np.exp(-time * (1.1 + ratio * .55))
        soft_start = 1 - .6 * np.exp(-time * 60)
        sound = sound + tone / ratio ** .6 * fading * soft_start
    crash = band(noise(seconds, seed), 1500, 7000) * np.exp(-time * 9)
    return full(swell(sound + .5 * crash, .002, .2))


def drum(hz=95, seconds=.7, skin=.25, seed=4):
    """Barrel drum."""
    time = times(seconds)
    body = np.sin(phase(hz * (1 + .9 * np.exp(-time * 38)))) * np.exp(-time * 7)
    body = body + .3 * np.sin(TAU * hz * 1.6 * time) * np.exp(-time * 13)
    return full(swell(body + skin * band(noise(seconds, seed), 300, 4000) * np.exp(-time * 70) * 3, .001, .03))


def wood(hz=900, seconds=.16, seed=5):
    """Wood block."""
    time = times(seconds)
    tone = np.sin(TAU * hz * time) * np.exp(-time * 42) + .5 * np.sin(TAU * hz * 2.42 * time) * np.exp(-time * 70)
    return full(swell(tone + .3 * band(noise(seconds, seed), 1500, 6000) * np.exp(-time * 260), .0008, .02))


def air(seconds=.3, low=500, high=3000, up=True, seed=6):
    """The whoosh of something that flies past. The pitch rises if `up`, otherwise it falls."""
    time = times(seconds)
    rustle, sound, steps = noise(seconds, seed), np.zeros(len(time)), 8
    for i in range(steps):
        pitch = low * (high / low) ** ((i if up else steps - 1 - i) / (steps - 1))
        distance = (time / seconds - (i + .5) / steps) * steps      # from the middle of this step
        sound += band(rustle, pitch * .7, pitch * 1.4) * np.exp(-(distance * .8) ** 2)
    return full(swell(sound * np.sin(np.pi * np.clip(time / seconds, 0, 1)) ** .7, .004, .03))


def metal(hz=1800, seconds=.5, seed=7):
    """A blade that hits another."""
    time = times(seconds)
    random = np.random.default_rng(seed)
    sound = 0
    for i, ratio in enumerate((1, 1.51, 1.93, 2.74, 3.37, 4.1)):
        tone = np.sin(TAU * hz * ratio * (1 + random.uniform(-.01, .01)) * time)
        sound = sound + tone * np.exp(-time * (9 + 5 * i)) / (1 + .3 * i)
    return full(swell(sound + band(noise(seconds, seed), 3000, 9000) * np.exp(-time * 60), .0008, .05))


def thump(seconds=.25, hz=70, seed=8):
    """A dull hit on a body. The added slap can also be heard with small speakers."""
    time = times(seconds)
    slap = full(band(noise(seconds, seed), 260, 2400) * np.exp(-time * 34))
    return full(swell(np.sin(phase(hz + 130 * np.exp(-time * 50))) * np.exp(-time * 16) + slap, .001, .03))


# The three frequencies that are loudest in each vowel of a man
VOWELS = dict(a=(800, 1200, 2700), o=(480, 830, 2500), e=(480, 1850, 2600), i=(300, 2200, 3000), u=(330, 700, 2400))


def spoken(pulse, vowel, size):
    """Shapes the sound of the vocal cords into a vowel."""
    frequencies = np.fft.rfftfreq(len(pulse), 1 / RATE)
    shape = sum(volume / (1 + ((frequencies - peak * size) / (width * size)) ** 2)
        for peak, width, volume in zip(VOWELS[vowel], (90, 120, 200), (1, .6, .3)))
    return np.fft.irfft(np.fft.rfft(pulse) * shape, len(pulse))


def voice(hz, vowel, seconds=.3, size=1.0, fall=.25, rough=0.0, seed=9):
    """One syllable. `size` is 1 for a man, 1.17 for a woman, .75 for a demon. The `vowel` 'ao' changes from a to o."""
    time = times(seconds)
    melody = 1 + .12 * np.sin(np.pi * time / seconds) - fall * time / seconds
    tone = phase(hz * melody * (1 + rough * band(noise(seconds, seed), 20, 90) * 3))
    pulse = sum(np.sin(tone * n) / n ** .8 for n in range(1, 30) if n * hz < 6000)
    pulse = pulse + .35 * noise(seconds, seed) * np.exp(-time * 30)

    first, last = spoken(pulse, vowel[0], size), spoken(pulse, vowel[-1], size)
    change = np.clip(time / seconds * 1.4 - .2, 0, 1)
    volume = np.sin(np.pi * np.clip(time / seconds, 0, 1) ** .6) ** .6
    return full(swell((first * (1 - change) + last * change) * volume, .01, .06))


# ---------------------------------------------------------------- mixing and saving

def together(*parts):
    """Mixes sounds. Each part is (start in seconds, sound, volume)."""
    mixed = np.zeros(max(int(start * RATE) + len(sound) for start, sound, _ in parts))
    for start, sound, volume in parts:
        first = int(start * RATE)
        mixed[first:first + len(sound)] += sound * volume
    return mixed


def hall(sound, seconds=1.6, wet=.25, seed=11):
    """Adds the echo of a room, which makes the sound longer by `seconds`. `wet` is the volume of the echo."""
    added = int(seconds * RATE)
    room = np.random.default_rng(seed).normal(0, 1, added) * np.exp(-np.arange(added) / added * 6.5)
    room = band(room, 180, 4500)
    length = len(sound) + added
    echo = np.fft.irfft(np.fft.rfft(sound, length) * np.fft.rfft(room, length), length)
    return np.pad(sound, (0, added)) + full(echo, np.abs(sound).max() * wet)


def even(sound, loud=.2, ends=True):
    """Sets the volume so that the loudest part has the level `loud`, and cuts the silence at the end. With ends=False
    the length stays the same, for music that is played in a loop."""
    sound = np.atleast_2d(sound)
    window = int(.05 * RATE)
    power = np.convolve((sound ** 2).mean(0), np.ones(window) / window, 'same')
    highest_peak = .92
    sound = sound * min(loud / max(1e-9, power.max()) ** .5, highest_peak / np.abs(sound).max())
    if not ends:
        return sound

    audible = np.nonzero(np.abs(sound).max(0) > .002)[0]
    sound = sound[:, :audible[-1] + 1]
    fading = min(sound.shape[1], int(.03 * RATE))
    sound[:, -fading:] *= np.linspace(1, 0, fading)
    return sound


def save(path, sound, kbps=64):
    """Writes res/sound/PATH, as an MP3 or as a wave file with half the sample rate. A stereo sound has two rows."""
    out = ROOT / 'res/sound' / path
    out.parent.mkdir(parents=True, exist_ok=True)
    data = np.atleast_2d(sound)
    wav = io.BytesIO()
    with wave.open(wav, 'wb') as file:
        file.setparams((len(data), 2, RATE, 0, 'NONE', ''))
        file.writeframes((data.T * 32767).astype('<i2').tobytes())
    if out.suffix == '.mp3':  # lame stores how much silence the format adds, so that music can loop without a gap
        command = ['lame', '--quiet', '--resample', '32', '-b', str(kbps), '-', str(out)]
    else:
        command = ['sox', '-D', '-t', 'wav', '-', '-r', '22050', str(out)]
    subprocess.run(command, input=wav.getvalue(), check=True)
    print('%s: %.1f s, %d kB' % (out.relative_to(ROOT), data.shape[1] / RATE, out.stat().st_size // 1024 + 1))
