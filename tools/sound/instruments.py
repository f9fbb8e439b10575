"""Instruments and voices: functions that return a sound as an array of samples.

Sounds are mono and as loud as possible. `hz` is the pitch, `t` the length in seconds.
"""
import io, pathlib, subprocess, wave
import numpy as np

RATE = 44100
ROOT = pathlib.Path(__file__).resolve().parents[2]
TAU = 2 * np.pi


def times(t):
    return np.arange(int(t * RATE)) / RATE


def noise(t, seed=1):
    return np.random.default_rng(seed).uniform(-1, 1, int(t * RATE))


def band(x, low, high):
    """Band-pass filter: keeps the frequencies from `low` to `high`."""
    f = np.fft.rfftfreq(len(x), 1 / RATE)
    s = np.fft.rfft(x) / np.sqrt(1 + (low / np.maximum(f, 1)) ** 4) / np.sqrt(1 + (f / high) ** 4)
    return np.fft.irfft(s, len(x))


def swell(x, rise=.004, fall=.02):
    """Fades in and out, to avoid clicks at both ends."""
    a, b = min(len(x), int(rise * RATE) + 1), min(len(x), int(fall * RATE) + 1)
    x = x.copy()
    x[:a] *= np.linspace(0, 1, a)
    x[-b:] *= np.linspace(1, 0, b)
    return x


def full(x, level=1.0):
    """Scales a sound so that its peak is `level`."""
    return x * (level / max(1e-9, np.abs(x).max()))


def phase(hz):
    """The phase of a tone; `hz` can be an array if the pitch changes over time."""
    return TAU * np.cumsum(hz) / RATE


# ---------------------------------------------------------------- instruments

def pluck(hz, t=2.2, bright=1.0, slide=0.0, seed=1):
    """Zither string. The pitch begins `slide` semitones too low and rises quickly."""
    x = times(t)
    pitch = hz * 2 ** (-slide / 12 * np.exp(-x * 9)) * (1 + .0022 * np.sin(TAU * 5.2 * x) * np.clip(x * 2 - .5, 0, 1))
    a, out = phase(pitch), 0
    for n in range(1, 19):
        if n * hz > 14000:
            break
        k = abs(np.sin(np.pi * n * .13)) / n ** (1.5 - .45 * bright)
        out = out + k * np.sin(a * n * (1 + .00012 * n * n)) * np.exp(-x * (1.1 + .5 * n) * (hz / 300) ** .4)
    out = out + .22 * np.pad(band(noise(.012, seed), 900, 6000), (0, len(x) - int(.012 * RATE)))
    return full(swell(out, .001, .08))


def flute(hz, t=1.0, breath=.05, seed=2):
    """Bamboo flute with a late vibrato."""
    x = times(t)
    a = phase(hz * (1 + .006 * np.sin(TAU * 5 * x) * np.clip(x * 2.4 - .5, 0, 1) - .02 * np.exp(-x * 40)))
    tone = np.sin(a) + .34 * np.sin(2 * a) + .16 * np.sin(3 * a) + .05 * np.sin(4 * a)
    air = band(noise(t, seed), hz * .9, hz * 4) * breath * 9
    return full(swell((tone + air) * (.85 + .15 * np.sin(TAU * 5 * x)), .05, min(.16, t * .4)))


def bell(hz, t=3.0, soft=0.0):
    """Bronze bell. `soft` from 0 to 1 makes the start of the sound softer."""
    x = times(t)
    out = sum(k * np.sin(TAU * hz * r * x) * np.exp(-x * d) for r, k,
        d in ((.5, .5, .9), (1, 1, 1.3), (1.19, .5, 1.9), (1.56, .4, 2.4), (2, .5, 2.6), (2.66, .34, 4),
        (3.76, .2, 6), (5.2, .12, 9)))
    return full(swell(out, .002 + soft * .05, .2))


def gong(hz=180, t=2.6, glide=-.16, seed=3):
    """Opera gong. Its pitch changes by `glide` after the start: down for large gongs, up for small ones."""
    x = times(t)
    bend = 1 + glide * (1 - np.exp(-x * 5))
    out = 0
    rng = np.random.default_rng(seed)
    for r in (1, 1.48, 2.02, 2.55, 3.1, 3.92, 4.7, 5.6, 6.9):
        r *= 1 + rng.uniform(-.012, .012)
        out = out + np.sin(phase(hz * r * bend) + rng.uniform(0,
            6)) / r ** .6 * np.exp(-x * (1.1 + r * .55)) * (1 - .6 * np.exp(-x * 60))
    return full(swell(out + .5 * band(noise(t, seed), 1500, 7000) * np.exp(-x * 9), .002, .2))


def drum(hz=95, t=.7, skin=.25, seed=4):
    """Barrel drum."""
    x = times(t)
    out = np.sin(phase(hz * (1 + .9 * np.exp(-x * 38)))) * np.exp(-x * 7)
    out = out + .3 * np.sin(TAU * hz * 1.6 * x) * np.exp(-x * 13)
    return full(swell(out + skin * band(noise(t, seed), 300, 4000) * np.exp(-x * 70) * 3, .001, .03))


def wood(hz=900, t=.16, seed=5):
    """Wood block."""
    x = times(t)
    out = np.sin(TAU * hz * x) * np.exp(-x * 42) + .5 * np.sin(TAU * hz * 2.42 * x) * np.exp(-x * 70)
    return full(swell(out + .3 * band(noise(t, seed), 1500, 6000) * np.exp(-x * 260), .0008, .02))


def air(t=.3, low=500, high=3000, up=True, seed=6):
    """The whoosh of something that flies past. The pitch rises if `up`, otherwise it falls."""
    x = times(t)
    n, out, steps = noise(t, seed), np.zeros(len(x)), 8
    for i in range(steps):
        f = low * (high / low) ** ((i if up else steps - 1 - i) / (steps - 1))
        out += band(n, f * .7, f * 1.4) * np.exp(-((x / t - (i + .5) / steps) * steps * .8) ** 2)
    return full(swell(out * np.sin(np.pi * np.clip(x / t, 0, 1)) ** .7, .004, .03))


def metal(hz=1800, t=.5, seed=7):
    """A blade that hits another."""
    x = times(t)
    rng = np.random.default_rng(seed)
    out = sum(np.sin(TAU * hz * r * (1 + rng.uniform(-.01, .01)) * x) * np.exp(-x * (9 + 5 * i)) / (1 + .3 * i) for i,
        r in enumerate((1, 1.51, 1.93, 2.74, 3.37, 4.1)))
    return full(swell(out + band(noise(t, seed), 3000, 9000) * np.exp(-x * 60), .0008, .05))


def thump(t=.25, hz=70, seed=8):
    """A dull hit on a body. The added slap can also be heard with small speakers."""
    x = times(t)
    slap = full(band(noise(t, seed), 260, 2400) * np.exp(-x * 34))
    return full(swell(np.sin(phase(hz + 130 * np.exp(-x * 50))) * np.exp(-x * 16) + slap, .001, .03))


VOWELS = dict(a=(800, 1200, 2700), o=(480, 830, 2500), e=(480, 1850, 2600), i=(300, 2200, 3000), u=(330, 700, 2400))


def voice(hz, vowel, t=.3, size=1.0, fall=.25, rough=0.0, seed=9):
    """One syllable. `size` is 1 for a man, 1.17 for a woman, .75 for a demon. The `vowel` 'ao' changes from a to o."""
    x = times(t)
    pitch = hz * (1 + .12 * np.sin(np.pi * x / t) - fall * x / t) * (1 + rough * band(noise(t, seed), 20, 90) * 3)
    a = phase(pitch)
    pulse = sum(np.sin(a * n) / n ** .8 for n in range(1, 30) if n * hz < 6000) + .35 * noise(t, seed) * np.exp(-x * 30)
    outs = []
    for v in (vowel[0], vowel[-1]):
        spectrum, f = np.fft.rfft(pulse), np.fft.rfftfreq(len(x), 1 / RATE)
        shape = sum(k / (1 + ((f - c * size) / (w * size)) ** 2) for c, w,
            k in zip(VOWELS[v], (90, 120, 200), (1, .6, .3)))
        outs.append(np.fft.irfft(spectrum * shape, len(x)))
    mix = np.clip(x / t * 1.4 - .2, 0, 1)
    return full(swell((outs[0] * (1 - mix) + outs[1] * mix) * np.sin(np.pi * np.clip(x / t, 0, 1) ** .6) ** .6, .01,
        .06))


# ---------------------------------------------------------------- mixing and saving

def together(*parts):
    """Mixes sounds. Each part is (start in seconds, sound, volume)."""
    n = max(int(at * RATE) + len(x) for at, x, _ in parts)
    out = np.zeros(n)
    for at, x, k in parts:
        i = int(at * RATE)
        out[i:i + len(x)] += x * k
    return out


def hall(x, t=1.6, wet=.25, seed=11):
    """Adds the echo of a room, which makes the sound `t` seconds longer."""
    n = int(t * RATE)
    tail = np.random.default_rng(seed).normal(0, 1, n) * np.exp(-np.arange(n) / n * 6.5)
    tail = band(tail, 180, 4500)
    size = len(x) + n
    echo = np.fft.irfft(np.fft.rfft(x, size) * np.fft.rfft(tail, size), size)
    return np.pad(x, (0, n)) + full(echo, np.abs(x).max() * wet)


def even(x, loud=.2, ends=True):
    """Sets the volume so that the loudest part has the level `loud`, and cuts the silence at the end. With ends=False
    the length stays the same, for music that is played in a loop."""
    data = np.atleast_2d(x)
    n = int(.05 * RATE)
    power = np.convolve((data ** 2).mean(0), np.ones(n) / n, 'same')
    data = data * min(loud / max(1e-9, power.max()) ** .5, .92 / np.abs(data).max())
    if not ends:
        return data
    heard = np.nonzero(np.abs(data).max(0) > .002)[0]
    data = data[:, :heard[-1] + 1]
    end = min(data.shape[1], int(.03 * RATE))
    data[:, -end:] *= np.linspace(1, 0, end)
    return data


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
