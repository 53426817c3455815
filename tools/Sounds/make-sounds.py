#!/usr/bin/env python3
"""Makes every sound effect and both music loops of the game, from nothing but arithmetic.

    python3 make-sounds.py              everything
    python3 make-sounds.py Coin Menu    only these
    python3 make-sounds.py --wav DIR    also keep the uncompressed versions in DIR

Needs Python 3.9+, numpy, scipy and `oggenc` (Debian: python3-numpy python3-scipy vorbis-tools).
Everything random comes from seeded generators, so a rebuild gives the same sounds.

Strings, tines, bells and drums are sums of decaying modes. Each mode's pitch, strength and decay
follow from the physics of the thing that vibrates (stiffness, where it is struck, how it loses
energy), which is what makes them sound like wood, wire and skin and not like a beeper.

Licence: CC0 1.0 (public domain dedication), for this script and for all it makes.
"""
import json
import os
import subprocess
import sys
import tempfile
from pathlib import Path

os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
import numpy as np
from scipy import fft as sfft
from scipy.io import wavfile
from scipy.ndimage import minimum_filter1d
from scipy.signal import bilinear, butter, fftconvolve, lfilter, sosfilt

SR = 44100
HERE = Path(__file__).resolve().parent
AUDIO = HERE.parents[1] / "content" / "audio"

# ---------------------------------------------------------------------------------------------
# Pitch. Everything lives in one note set, D F G A C with E and Bb as passing notes, so an effect
# never clashes with the music under it.

STEP = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
KORON = -0.4  # "k" lowers a note by nearly a quarter tone: the soft second degree of Shur


def midi(name):
    """'Bb4' -> 70, 'Ek4' -> 63.5"""
    acc = {"b": -1, "#": 1, "k": KORON}.get(name[1], 0)
    return STEP[name[0]] + acc + 12 * (int(name[-1]) + 1)


def hz(note):
    return 440.0 * 2 ** (((midi(note) if isinstance(note, str) else note) - 69) / 12)


# ---------------------------------------------------------------------------------------------
# Vibrating things

def ring(freq, t60, amp, dur):
    """Sum of decaying sines. One column of `amp` per channel."""
    freq, t60 = np.broadcast_arrays(np.atleast_1d(freq) * 1.0, t60)
    amp = np.asarray(amp, float).reshape(len(freq), -1)
    n, block = int(dur * SR), 512
    s = -6.9078 / t60 + 2j * np.pi * freq
    inner = np.exp(s[:, None] * (np.arange(block) / SR))
    outer = np.exp(s * (np.arange(-(-n // block))[:, None] * block / SR))
    return np.stack([((outer * a) @ inner).imag.reshape(-1)[:n] for a in amp.T], axis=1)


def knock(out, level, rng, low, high, t=0.004):
    """The touch of stick or finger: a few milliseconds of coloured noise at the start of `out`."""
    n = min(len(out), int(6 * t * SR))
    noise = sosfilt(butter(2, [low, high], "band", fs=SR, output="sos"), rng.standard_normal(n))
    noise *= np.exp(-np.arange(n) / (t * SR)) / max(np.abs(noise[:n // 3]).max(), 1e-9)
    out[:n] += level * noise[:, None]


class String:
    """A course of metal or gut strings over a wooden body.

    Stiffness makes partial k sharp: f_k = k f0 sqrt(1 + B k^2), B = pi^3 E d^4 / (64 T L^2).
    Losses grow with frequency: air (sqrt f) and inner friction (f^2).
    The striking point removes partials that have a node there; a softer stroke is a darker one.
    Light bridges pass the region around 4 kHz on especially well: that is the shimmer of wire strings.
    """

    def __init__(self, young, density, diameter, length440, strings, detune, strike, soft, slope, loss,
                 tilt=0.6, shimmer=0.0):
        self.__dict__.update(locals())

    def stiffness(self, f0):
        length = self.length440 * (440 / f0) ** 0.7
        tension = self.density * np.pi * self.diameter ** 2 / 4 * (2 * length * f0) ** 2
        return np.pi ** 3 * self.young * self.diameter ** 4 / (64 * tension * length ** 2)

    def t60(self, f, f0):
        base, air, friction = self.loss
        return 6.9078 / (base * (f0 / 440) ** 0.5 + air * np.sqrt(f / 1000) + friction * (f / 1000) ** 2)

    def play(self, note, vel, rng, dur=4.0, damp=None):
        f0 = hz(note)
        k = np.arange(1, max(2, min(48, int(11000 / f0))) + 1)
        b = self.stiffness(f0)
        f = k * f0 * np.sqrt((1 + b * k ** 2) / (1 + b))
        cut = self.soft * (0.55 + 0.9 * vel) * (f0 / 440) ** 0.35
        strike = self.strike * (1 + 0.08 * rng.standard_normal())
        a = np.abs(np.sin(np.pi * k * strike)) / k ** self.tilt * (1 + (f / cut) ** 2) ** (-self.slope / 2)
        a *= 1 + self.shimmer * np.exp(-0.5 * (np.log(f / 4000) / 0.38) ** 2)
        a /= np.sqrt(np.sum(a ** 2))
        freqs, times, amps = [], [], []
        for i in range(self.strings):
            side = (i + 0.5) / self.strings - 0.5
            tune = 2 ** (self.detune * rng.standard_normal() / 1200)
            # a string swings up-down (loud, soon gone) and sideways (quiet, lasting)
            for part, life, shift in ((0.8, 0.55, 0.0), (0.45, 1.25, 0.12)):
                freqs.append(f * tune + shift)
                times.append(self.t60(f, f0) * life)
                amps.append(np.outer(a * part / self.strings ** 0.6, [1 - 0.5 * side, 1 + 0.5 * side]))
        t = np.concatenate(times)
        dur = min(dur, 1.1 * t.max() + 0.05)
        out = ring(np.concatenate(freqs), t, np.concatenate(amps), dur)
        knock(out, 0.22 * vel, rng, 400, 5000)
        return vel * finish(out, damp)


def finish(x, damp=None):
    """Soft start, optional hand damping after `damp` seconds, silent end."""
    n = len(x)
    x[:24] *= np.linspace(0, 1, 24)[:, None]
    if damp is not None and int(damp * SR) < n:
        i, fall = int(damp * SR), max(0.05, 0.25 * damp)
        x[i:] *= np.exp(-np.arange(n - i) / (fall * SR))[:, None]
        x = x[:i + int(7 * fall * SR)]
    m = min(len(x), 1500)
    x[-m:] *= np.linspace(1, 0, m)[:, None] ** 2
    return x


# steel course struck with light felted sticks, long ring
santur = String(2.0e11, 7850, 0.36e-3, 0.37, 4, 1.3, 0.126, 1400, 2.0, (0.7, 0.7, 0.12), tilt=0.4, shimmer=1.8)
# long-necked lute, double course, plucked: nasal and short
tar = String(1.1e11, 8500, 0.25e-3, 0.42, 2, 1.0, 0.14, 1900, 2.2, (2.6, 1.3, 0.6))
# gut-like low strings, warm
oud = String(4.0e9, 1300, 0.75e-3, 0.33, 2, 0.8, 0.19, 950, 2.3, (2.6, 1.6, 1.8))


def tine(note, vel, rng, dur=3.0, bright=1.0, t=2.4, damp=None):
    """Kalimba: one clean clamped bar, its second mode near 6 f0 that goes five times sooner, a wooden thumb."""
    f0 = hz(note)
    life = t * (440 / f0) ** 0.8
    f = f0 * np.array([1, 1.0012, 2.0, 3.01, 5.42, 6.27])
    a = np.array([0.75, 0.35, 0.13, 0.05, 0.19 * bright, 0.08 * bright]) * np.array([1, 1, 1, vel, vel, vel]) ** 0.7
    times = life * np.array([1, 0.7, 0.5, 0.3, 0.2, 0.13])
    pan = 0.12 * rng.standard_normal(6)
    keep = f < 15000
    out = ring(f[keep], times[keep], (a[:, None] * np.stack([1 - pan, 1 + pan], 1))[keep], min(dur, life * 1.1))
    knock(out, 0.10 * bright * vel, rng, 900, 5000)
    return vel * finish(out, damp)


def bell(note, vel, rng, dur=2.0, t=1.4, bright=1.0):
    """Small brass bell, tuned so that its partials agree with the scale."""
    f0 = hz(note)
    f = f0 * np.array([1, 1.002, 2.0, 2.76, 4.07, 5.4])
    a = np.array([0.6, 0.4, 0.35, 0.16 * bright, 0.12 * bright, 0.06 * bright])
    life = t * (880 / f0) ** 0.3 * np.array([1, 0.9, 0.6, 0.35, 0.22, 0.12])
    keep = f < 15000
    pan = 0.2 * rng.standard_normal(6)
    return vel * finish(ring(f[keep], life[keep], (a[:, None] * np.stack([1 - pan, 1 + pan], 1))[keep], dur))


def drum(vel, rng, f0=88.0, t=0.42, edge=0.25, dur=0.7, rings=0.0):
    """Frame drum: the modes of a round skin, tight at first and then relaxing, plus fingertips and small rings."""
    n = int(dur * SR)
    time = np.arange(n) / SR
    glide = time + 0.05 * 0.03 * (1 - np.exp(-time / 0.03))
    ratios = np.array([1, 1.593, 2.136, 2.296, 2.653, 2.918, 3.156, 3.5])
    amps = np.array([1, 0.55, 0.3, 0.22, 0.16, 0.12, 0.1, 0.08]) * np.array([1] + [0.5 + 1.5 * edge] * 7)
    out = sum(a * np.exp(-6.9 * time / (t / r ** 0.8)) * np.sin(2 * np.pi * f0 * r * glide)
              for r, a in zip(ratios, amps))
    noise = sosfilt(butter(2, [500, 3800], "band", fs=SR, output="sos"), rng.standard_normal(n))
    out += edge * 1.1 * noise * np.exp(-time / 0.012)
    out = np.stack([out, out], 1)
    if rings:
        for _ in range(9):
            knock(out[int(rng.uniform(0.002, 0.06) * SR):], rings * rng.uniform(0.3, 1), rng, 5200, 9800, 0.010)
    return vel * finish(out)


def wood(f0, vel, rng, t=0.05, dur=0.2):
    """A small block of walnut: short, dry, more knock than note."""
    f = f0 * np.array([1, 1.83, 2.76, 4.2, 5.9])
    out = ring(f, t * np.array([1, 0.8, 0.6, 0.4, 0.3]), np.array([1, 0.62, 0.45, 0.3, 0.16]), dur)
    knock(out, 0.5, rng, 1500, 7000, 0.0015)
    return vel * finish(np.repeat(out, 2, 1))


def breath(dur, rng, low, high, shape):
    """Moving air: noise whose band glides from `low` to `high` Hz under the envelope `shape(0..1)`."""
    n = int(dur * SR)
    x = np.stack([rng.standard_normal(n), rng.standard_normal(n)], 1)
    out, hop, size = np.zeros((n + 2048, 2)), 512, 1024
    win = np.hanning(size + 1)[:size]
    for i in range(0, n - 1, hop):
        p = i / n
        c = low * (high / low) ** p
        f = np.fft.rfftfreq(size, 1 / SR)
        band = np.exp(-0.5 * (np.log(np.maximum(f, 1) / c) / 0.45) ** 2)
        part = np.zeros((size, 2))
        chunk = x[i:i + size]
        part[:len(chunk)] = chunk
        part = np.fft.irfft(np.fft.rfft(part, axis=0) * band[:, None], axis=0)
        out[i:i + size] += part * win[:, None] * shape(p)
    return finish(out[:n])


def pad(note, vel, dur, rng, attack=1.2, release=1.8):
    """Bowed warmth, far away: five soft partials, two slightly different players."""
    n = int((dur + release) * SR)
    t = np.arange(n) / SR
    f0 = hz(note)
    env = np.minimum(1, t / attack) ** 1.5 * np.clip((dur + release - t) / release, 0, 1) ** 1.5
    out = np.zeros((n, 2))
    for cents, side in ((-3.0, 0.35), (3.0, -0.35)):
        f = f0 * 2 ** (cents / 1200)
        wave = 2 * np.pi * f * t + 0.04 * np.sin(2 * np.pi * rng.uniform(4.2, 5) * t + rng.uniform(0, 6))
        one = sum(np.sin(k * wave + rng.uniform(0, 6.28)) / k ** 2.1 / (1 + (k * f / 900) ** 2) for k in range(1, 6))
        out += np.outer(one, [1 - side, 1 + side])
    return vel * 0.5 * out * env[:, None]


def ney(note, vel, dur, rng):
    """Reed flute from the next room: it leans into the note from below, breathes, and trembles late."""
    n = int((dur + 0.35) * SR)
    t = np.arange(n) / SR
    env = np.minimum(1, t / 0.16) ** 1.3 * np.clip((dur + 0.35 - t) / 0.45, 0, 1) ** 1.2
    env *= 0.85 + 0.15 * np.sin(np.pi * np.minimum(1, t / dur))
    late = np.clip((t - 0.45) / 0.6, 0, 1)
    shake = np.sin(2 * np.pi * (4.9 * t + 0.15 * np.sin(2 * np.pi * 0.7 * t)) + rng.uniform(0, 6))
    cents = -45 * np.exp(-t / 0.06) + 9 * late * shake
    phase = 2 * np.pi * np.cumsum(hz(note) * 2 ** (cents / 1200)) / SR
    air = sosfilt(butter(1, 9.0, fs=SR, output="sos"), rng.standard_normal((n, 6)), axis=0)
    air /= air.std(axis=0)
    out = np.zeros(n)
    for k, a in enumerate((1, 0.30, 0.22, 0.09, 0.05, 0.03)):  # breath makes every partial waver on its own
        out += a * np.sin((k + 1) * phase + rng.uniform(0, 6)) * (1 + (0.05 + 0.04 * k) * air[:, k]) * env ** (1 + 0.5 * k)
    wind = sosfilt(butter(2, [hz(note) * 1.5, 5200], "band", fs=SR, output="sos"), rng.standard_normal(n))
    out += 0.05 * wind * env * (1 + 2.0 * np.exp(-t / 0.08))
    return vel * (1 + 0.06 * late * shake)[:, None] * finish(np.stack([out, out], 1))


# ---------------------------------------------------------------------------------------------
# Rooms and bodies

def body(seed, low, high, count, t, colour=0.65):
    """Impulse response of a wooden box: the direct sound and a crowd of short resonances."""
    rng = np.random.default_rng(seed)
    f = np.exp(np.sort(rng.uniform(np.log(low), np.log(high), count)))
    x = ring(f, t * (low / f) ** 0.35, rng.uniform(0.5, 1, count) * np.sign(rng.standard_normal(count)), 0.12)[:, 0]
    x *= colour / np.abs(np.fft.rfft(x, 1 << 15)).max()  # colours by 4 dB up, 9 dB down: no boomy note
    x[0] += 1
    return np.stack([x, x], 1)


def room(seed, rt, size, early=0.5):
    """Impulse response of a tiled courtyard room: a few early echoes, then decaying coloured noise."""
    rng = np.random.default_rng(seed)
    n = int(rt * 1.15 * SR)
    t = np.arange(n) / SR
    out = np.zeros((n, 2))
    for lo, hi, part in ((90, 350, 0.85), (350, 1400, 1.0), (1400, 4200, 0.72), (4200, 9000, 0.38)):
        band = sosfilt(butter(2, [lo, hi], "band", fs=SR, output="sos"), rng.standard_normal((n, 2)), axis=0)
        band /= np.sqrt(np.mean(band ** 2))
        out += band * np.exp(-6.9 * t / (rt * part))[:, None] * (0.7 if hi > 4200 else 1)
    out *= np.clip((t - 0.3 * size) / (size * 1.5), 0, 1)[:, None] ** 0.7
    out /= np.sqrt(np.sum(out ** 2, axis=0))
    for _ in range(9):
        at = rng.uniform(0.25, 1.7) * size
        tap = np.hanning(int(rng.uniform(8, 22)))
        side = rng.uniform(-0.8, 0.8)
        i = int(at * SR)
        g = early * 0.3 / (0.6 + at / size) / np.sqrt(np.sum(tap ** 2))
        out[i:i + len(tap)] += g * np.outer(tap, [1 - side, 1 + side])
    return out


BODIES = {"santur": body(11, 140, 2400, 26, 0.10), "tar": body(12, 260, 1900, 18, 0.07),
          "oud": body(13, 95, 1100, 16, 0.12), "tine": body(14, 180, 1500, 12, 0.08, 0.3)}


class Mix:
    """Named tracks of a fixed length. In a loop, what rings past the end comes in at the start."""

    def __init__(self, seconds=None, samples=None, loop=False):
        self.n, self.loop, self.tracks = samples or int(seconds * SR), loop, {}

    def add(self, track, at, sound, gain=1.0, pan=0.0):
        x = sound * (gain * np.array([np.cos((pan + 1) * np.pi / 4), np.sin((pan + 1) * np.pi / 4)]) * 2 ** 0.5)
        dest = self.tracks.setdefault(track, np.zeros((self.n, 2)))
        i = int(round(at * SR))
        if self.loop:
            i %= self.n
            while len(x):
                m = min(len(x), self.n - i)
                dest[i:i + m] += x[:m]
                x, i = x[m:], 0
        elif i < self.n:
            i = max(i, 0)
            x = x[:self.n - i]
            dest[i:i + len(x)] += x

    def convolve(self, x, ir):
        if self.loop:  # circular: the room already rings with the end when the start plays
            ir = ir[:self.n]
            return sfft.irfft(sfft.rfft(x, axis=0) * sfft.rfft(ir, self.n, axis=0), self.n, axis=0)
        return fftconvolve(x, ir, axes=0)[:self.n]

    def down(self, levels, space):
        """levels: track -> (gain, reverb send)"""
        dry, wet = np.zeros((self.n, 2)), np.zeros((self.n, 2))
        for name, x in self.tracks.items():
            gain, send = levels.get(name, (1.0, 0.2))
            if name in BODIES:
                x = self.convolve(x, BODIES[name])
            dry += gain * x
            wet += gain * send * x
        return dry + self.convolve(wet, space)


def tone(x, low=32.0, high=9000.0, loop=False, tilt=0.0):
    """Zero-phase cut below `low` and soft roll-off above `high`; no DC. Seamless on loops."""
    n = len(x)
    m = n if loop else sfft.next_fast_len(n + SR // 4)
    f = np.fft.rfftfreq(m, 1 / SR)
    g = (f / low) ** 4 / (1 + (f / low) ** 4) / np.sqrt(1 + (f / high) ** 6)
    return sfft.irfft(sfft.rfft(x, m, axis=0) * g[:, None], m, axis=0)[:n]


# ---------------------------------------------------------------------------------------------
# Loudness

def k_weight(x):
    """The ear filter of ITU-R BS.1770 at this sample rate."""
    w = 2 * np.pi
    k, q = np.tan(np.pi * 1681.974450955533 / SR), 0.7071752369554196
    vh = 10 ** (3.999843853973347 / 20)
    vb = vh ** 0.4996667741545416
    a0 = 1 + k / q + k * k
    x = lfilter([(vh + vb * k / q + k * k) / a0, 2 * (k * k - vh) / a0, (vh - vb * k / q + k * k) / a0],
                [1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0], x, axis=0)
    k, q = np.tan(np.pi * 38.13547087602444 / SR), 0.5003270373238773
    a0 = 1 + k / q + k * k
    return lfilter([1, -2, 1], [1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0], x, axis=0)


def loudest(x, window=0.2):
    """Loudness (LUFS) of the loudest 0.2 s: how loud a short sound seems."""
    m = int(window * SR)
    p = np.sum(np.pad(k_weight(x), ((m, m), (0, 0))) ** 2, axis=1)
    c = np.cumsum(p)
    return -0.691 + 10 * np.log10(max((c[m:] - c[:-m]).max() / m, 1e-12))


def integrated(x):
    """Gated programme loudness (LUFS)."""
    p, m, h = np.sum(k_weight(x) ** 2, axis=1), int(0.4 * SR), int(0.1 * SR)
    c = np.concatenate([[0], np.cumsum(p)])
    z = np.array([(c[i + m] - c[i]) / m for i in range(0, len(x) - m, h)])
    level = lambda v: -0.691 + 10 * np.log10(np.mean(v) + 1e-15)
    z = z[z > 10 ** ((-70 + 0.691) / 10)]
    return level(z[z > 10 ** ((level(z) - 10 + 0.691) / 10)])


def limit(x, ceiling):
    """Look-ahead limiter, 3 ms: bends the gain smoothly, never the wave."""
    m = int(0.003 * SR)
    g = np.minimum(1, ceiling / np.maximum(np.abs(x).max(axis=1), 1e-9))
    g = minimum_filter1d(g, 2 * m + 1)
    w = np.hanning(2 * m + 3)[1:-1]
    return x * np.convolve(np.pad(g, m, mode="edge"), w / w.sum(), "valid")[:, None]


PEAK = 10 ** (-3.0 / 20)
EFFECT_LOUDNESS = -12.0


def master_effect(x, floor):
    """Trim, fade, then bring to the common loudness under the common peak."""
    x = tone(x, 60, 12000)
    level = np.abs(x).max(axis=1)
    loud = np.flatnonzero(level > 10 ** (floor / 20) * level.max())
    x = x[max(0, np.flatnonzero(level > 0.003 * level.max())[0] - 16):loud[-1] + 1].copy()
    x[:16] *= np.linspace(0, 1, 16)[:, None]
    # 1.5 ms of silence, so that the file itself starts at zero; and a whole number of blocks of 1024 samples,
    # because some decoders lose the rest of a broken block when a file is played again
    x = np.pad(x, ((64, -(len(x) + 64) % 1024), (0, 0)))
    m = min(int(0.08 * SR), len(x) // 3)
    x[-m:] *= (0.5 + 0.5 * np.cos(np.linspace(0, np.pi, m)))[:, None]
    gain = 1.0
    for _ in range(12):
        y = limit(x * gain, PEAK)
        gain *= 10 ** ((EFFECT_LOUDNESS - loudest(y)) / 20 * 0.8)
        gain = min(gain, 2.0 * PEAK / np.abs(x).max())  # never squash by more than 6 dB
    return limit(x * gain, PEAK)


def master_loop(x, loudness):
    x, edge = tone(x, 38, 12000, loop=True), SR // 10
    for _ in range(4):
        x = x * 10 ** ((loudness - integrated(x)) / 20)
        x = limit(np.concatenate([x[-edge:], x, x[:edge]]), PEAK)[edge:-edge]  # sees over the seam
    return x


# ---------------------------------------------------------------------------------------------
# Music

CHORDS = {  # bass, then the middle voices; no thirds where E would fall, so the melody may bend it
    "Dm": ("D3", "A3", "D4", "F4"), "D5": ("D3", "A3", "D4", "A4"), "F": ("F3", "C4", "F4", "A4"),
    "Bb": ("Bb2", "F3", "Bb3", "D4"), "C": ("C3", "G3", "C4", "D4"), "Gm": ("G2", "D4", "G3", "Bb3"),
    "A4": ("A2", "A3", "D4", "A4"), "Dn": ("D3", "A3", "G3", "A3"), "Bb6": ("Bb2", "F3", "D4", "G4"),
}


def line(text):
    """'A4:2 C5:1 -:3 | ...' -> [(start, length, note, ornament)]; ~ tremolo, ^ grace note, , soft"""
    at, out = 0, []
    for word in text.replace("|", " ").split():
        note, length = word.split(":")
        mark = note[-1] if note[-1] in "~^," else ""
        if note != "-":
            out.append((at, float(length), note.rstrip("~^,"), mark))
        at += float(length)
    return at, out


def upper(note):
    """The scale note above, for grace notes."""
    scale = [2, 5, 7, 9, 0]
    m = int(np.ceil(midi(note))) + 1
    while m % 12 not in scale:
        m += 1
    return m


def sing(mix, track, voice, text, start, unit, rng, vel=0.6, pan=0.0, arc=0.12, shift=0, swing=0.0):
    """Plays a written line with the small unevenness of a hand and one breath of dynamics."""
    total, notes = line(text)
    assert total in (48, 64), total  # eight bars
    for at, length, note, mark in notes:
        m = midi(note) + shift
        beat = at % 3
        t = start + (at + (swing if beat == 2 else 0)) * unit + 0.007 * rng.standard_normal()
        v = vel * (1 + 0.10 * (beat == 0) - 0.08 * (beat == 2) + 0.06 * rng.standard_normal())
        v *= 1 + arc * np.sin(np.pi * at / total)
        if mark == ",":
            v *= 0.7
        if mark == "^":
            mix.add(track, t - 0.075, voice(upper(note) + shift, 0.5 * v, rng, damp=0.07), 1, pan)
        if mark == "~":  # riz: light alternating strokes that swell and fade
            strokes = int(length * unit / 0.088)
            for i in range(strokes):
                p = i / strokes
                swell = 0.26 + 0.26 * np.sin(np.pi * min(1, p * 1.15)) + (0.5 if i == 0 else 0)
                mix.add(track, t + i * 0.088 + 0.004 * rng.standard_normal(),
                        voice(m, v * swell * (1 if i % 2 else 0.9), rng, damp=0.35), 1, pan + 0.05 * (-1) ** i)
        else:
            mix.add(track, t, voice(m, v, rng, damp=max(length * unit * 1.6, 0.55)), 1, pan)


def menu():
    """A slow six-eight dance. A: motif over a drone. B: lifts to the relative major. C: quiet talk."""
    rng = np.random.default_rng(1001)
    bar = 82688                      # samples; 40 bars = 75.0 s = 3230 blocks of 1024
    unit, bars = bar / SR / 6, 40
    lead = 0.12                      # the seam sits just before the first grace note
    mix = Mix(samples=bar * bars, loop=True)
    a1 = ("A4^:2 C5:1 D5:2 C5:1 | A4:3 G4:1 F4:1 G4:1 | A4^:2 G4:1 F4:2 D4:1 | F4~:5 -:1 |"
          "G4:2 A4:1 C5^:2 A4:1 | G4:3 F4:1 G4:1 A4:1 | G4^:2 F4:1 Ek4:2 F4:1 | D4~:5 -:1")
    a2 = ("A4^:2 C5:1 D5:2 F5:1 | D5:2 C5:1 A4:1 G4:1 A4:1 | C5^:2 A4:1 G4:2 F4:1 | A4~:5 -:1 |"
          "G4:1 A4:1 C5:1 D5^:2 C5:1 | A4:2 G4:1 F4:1 G4:1 A4:1 | G4^:2 F4:1 Ek4:1 F4:1 Ek4:1 | D4~:5 -:1")
    b1 = ("F5^:3 D5:1 C5:1 D5:1 | C5:3 -:1 A4:1 C5:1 | D5^:2 C5:1 Bb4:2 A4:1 | C5~:5 -:1 |"
          "Bb4^:2 A4:1 G4:2 Bb4:1 | A4:3 F4:1 G4:1 A4:1 | Bb4:2 A4:1 G4:1 F4:1 G4:1 | A4~:5 -:1")
    c1 = ("A4:3 -:3 | -:6 | C5:2 A4,:1 G4:3 | -:6 | D5:3 -:3 | -:3 C5,:1 A4,:1 G4,:1 | F4:3 G4,:3 | -:6")
    c2 = ("-:6 | D5:2 C5,:1 A4:3 | -:6 | F5:2 D5,:1 C5:3 | -:6 | D5:3 -:3 | -:6 | A4,:1 G4,:1 F4,:1 D4:3")
    c3 = "-:6 | D5:3 F5:3 | C5:6 | G4:3 C5:3 | D5:3 F5:3 | D5:6 | C5:3 G4:3 | A4:5 -:1"
    bells = ("-:6 | -:3 D5,:1 F5,:1 A5,:1 | -:6 | -:1 C5:1 D5:1 F5:1 A5:2 |"
             "-:6 | -:3 C5,:1 D5,:1 F5,:1 | -:6 | -:1 A4:1 D5:1 F5:1 A5:1 D6:1")
    ca = "D5 Dm Bb F C Gm Dn D5".split()
    cb = "F C Bb F Gm Dm Bb A4".split()
    cc = "Dm Bb F C Bb Gm C D5".split()
    form = [(a1, ca, 0), (a2, ca, 1), (b1, cb, 2), (a2, ca, 3), (None, cc, 4)]
    for part, (tune, chords, kind) in enumerate(form):
        start = part * 8 * bar / SR + lead
        if tune:
            if kind == 2:
                sing(mix, "tar", tar.play, tune, start, unit, rng, 0.95, 0.1, swing=0.06)
            else:
                sing(mix, "santur", santur.play, tune, start, unit, rng, 0.57 if kind == 3 else 0.62, -0.12, swing=0.06)
            if kind == 3:  # the lute shadows the tune an octave lower, bells answer where it holds its breath
                plain = tune.replace("^", "").replace("~", "").replace("Ek4", "-")
                sing(mix, "tar", tar.play, plain, start + 0.012, unit, rng, 0.34, 0.15, shift=-12, swing=0.06)
                sing(mix, "tine", tine, bells, start, unit, rng, 0.42, 0.35, swing=0.06)
        else:
            sing(mix, "tine", tine, c1, start, unit, rng, 0.62, 0.3)
            sing(mix, "santur", santur.play, c2, start, unit, rng, 0.56, -0.2)
            for at, length, note, _ in line(c3)[1]:
                mix.add("ney", start + at * unit + 0.02 * rng.standard_normal() - 0.05,
                        ney(note, 0.5, length * unit, rng), 1, -0.05)
        for i, chord in enumerate(chords):
            t0 = start + i * bar / SR
            bass, *mid = CHORDS[chord]
            hit = lambda t, v: (t0 + (t + (0.06 if t % 3 == 2 else 0)) * unit + 0.006 * rng.standard_normal(),
                                v * (1 + 0.08 * rng.standard_normal()))
            t, v = hit(0, 0.62)
            mix.add("oud", t, oud.play(midi(bass), v, rng, damp=unit * 5), 1, 0.0)
            if kind in (1, 2, 3):
                t, v = hit(3, 0.40)
                mix.add("oud", t, oud.play(midi(mid[0]), v, rng, damp=unit * 2.5), 1, 0.0)
            order = [(1, 0), (2, 1), (4, 2), (5, 1)] if kind != 4 else [(2, 0), (4, 1)]
            if i % 4 == 3:
                order = [(1, 0), (2, 1), (3, 2), (4, 1), (5, 0)] if kind != 4 else [(2, 1), (3, 2)]
            for step, voice in order:
                t, v = hit(step, 0.30 if step != 4 else 0.36)
                if kind == 2:
                    mix.add("santur", t, santur.play(midi(mid[voice]), 0.65 * v, rng, damp=unit * 2), 1, -0.3)
                else:
                    mix.add("tar", t, tar.play(midi(mid[voice]), v, rng, damp=unit * 1.8), 1, 0.28)
            if kind != 4:
                beats = [(0, 0.55, 78, 0.12), (3, 0.30, 78, 0.15), (5, 0.16, 190, 0.9)]
                if kind:
                    beats += [(2, 0.20, 190, 0.9), (4, 0.12, 190, 0.8)]
                if kind and i == 7:
                    beats += [(4.5, 0.14, 190, 0.9), (5.5, 0.16, 190, 0.9)]
                for step, vel, f0, edge in beats:
                    t, v = hit(step, vel)
                    long, rings = (0.4, 0.10) if f0 < 100 else (0.16, 0.22)  # middle of the skin, or its rim
                    mix.add("drum", t, drum(v, rng, f0, long, edge, rings=rings), 1, 0.08)
            for voice in (bass, mid[0], mid[1]):
                mix.add("pad", t0 - 0.25, pad(midi(voice) + 12 * (voice == bass and chord != "Dn"), 0.5,
                                                 bar / SR, rng, 0.7, 1.1))
    return master_loop(mix.down({"santur": (0.55, 0.34), "tar": (0.75, 0.28), "oud": (0.85, 0.14), "tine": (0.70, 0.45),
                                 "drum": (1.00, 0.16), "pad": (0.13, 0.5), "ney": (0.36, 0.6)}, room(21, 1.9, 0.030)), -18.0)


def gameplay():
    """Room to think: a slow pulse, few notes, the menu's motif remembered at half speed."""
    rng = np.random.default_rng(2002)
    bar = 151200                     # samples; 4/4 at 70 to the minute, 32 bars = 109.7 s = 4725 blocks of 1024
    unit, bars, lead = bar / SR / 8, 32, 0.12
    mix = Mix(samples=bar * bars, loop=True)
    chords = ("Dm Dm Bb F Gm Dm C D5 " "F C Dm Bb F Gm Bb6 C "
              "Bb F Gm Dm Bb F C A4 " "Dm F Bb Gm Dm Bb C D5").split()
    steps = [[0, 3, 5], [1, 3, 6], [0, 2, 5], [3, 6], [0, 3, 4, 6], [1, 4], [0, 3, 5, 7], [2, 5]]
    for i, chord in enumerate(chords):
        t0, part = i * bar / SR + lead, i // 8
        bass, *mid = CHORDS[chord]
        at = lambda s: t0 + s * unit + 0.010 * rng.standard_normal()
        mix.add("oud", at(0), oud.play(midi(bass), 0.45 + 0.03 * rng.standard_normal(), rng, damp=unit * 7), 1, -0.05)
        if part in (1, 2) and i % 2:
            mix.add("oud", at(5), oud.play(midi(mid[0]), 0.28, rng, damp=unit * 3), 1, -0.05)
        for j, s in enumerate(steps[(i * 3 + part) % 8]):
            note = midi(mid[(j + i) % 3]) + (12 if part != 2 else 0)
            v = 0.34 * (1 + 0.12 * rng.standard_normal()) * (1.1 if j == 0 else 0.9)
            if part == 2:
                mix.add("tar", at(s), tar.play(note, v * 0.9, rng, damp=unit * 3), 1, 0.25)
            else:
                mix.add("tine", at(s), tine(note, v, rng, bright=0.6), 1, 0.25 * (-1) ** j)
        for voice in (bass, mid[0], mid[1]):
            mix.add("pad", t0 - 0.5, pad(midi(voice) + (12 if voice == bass else 0), 0.5, bar / SR, rng, 1.4, 2.0))
    slow = ("A4:4 C5:2 D5:2 | C5:4 G4:4 | -:8 | F4:3 G4:1 F4:2 D4:2 |"
            "-:8 | D5:3 C5:1 Bb4:2 G4:2 | G4:4 F4:4 | G4:6 -:2")
    reply = ("-:8 | A4:3 C5:1 A4:4 | G4:4 Bb4:4 | A4:6 -:2 |"
             "-:8 | C5:3 A4:1 F4:4 | G4:4 D4:4 | -:8")
    end = ("A4:4 C5:4 | C5:2 A4:2 F4:4 | -:8 | D5:3 C5:1 Bb4:4 |"
           "A4:6 -:2 | -:8 | G4:3 F4:1 G4:4 | D4:8")
    for part, text, v in ((1, slow, 0.36), (2, reply, 0.34), (3, end, 0.30)):
        sing(mix, "santur", santur.play, text, part * 8 * bar / SR + lead, unit, rng, v, -0.25, 0.1)
    return master_loop(mix.down({"santur": (0.42, 0.50), "tar": (0.62, 0.40), "oud": (0.50, 0.2), "tine": (0.90, 0.50),
                                 "pad": (0.12, 0.6)}, room(22, 2.4, 0.036)), -23.0)


# ---------------------------------------------------------------------------------------------
# Effects

SMALL = dict(seed=31, rt=0.55, size=0.012)
WIDE = dict(seed=32, rt=1.1, size=0.020)


def effect(seconds, seed, build, send=0.18, space=SMALL, floor=-50):
    rng, mix = np.random.default_rng(seed), Mix(seconds)
    build(mix, rng)
    return master_effect(mix.down({k: (1.0, send) for k in mix.tracks}, room(**space)), floor)


def click(m, r):
    m.add("wood", 0, wood(hz("F5"), 0.8, r, 0.045))
    m.add("tine", 0, tine("F5", 0.28, r, t=0.14, bright=0.6))


def correct(m, r):
    for i, note in enumerate(("C5", "F5", "A5")):
        m.add("santur", 0.075 * i, santur.play(note, 0.7 + 0.1 * i, r, damp=0.45 - 0.05 * i), 1, -0.1 + 0.1 * i)
        m.add("tine", 0.075 * i, tine(note, 0.45, r, t=1.2), 1, 0.2)
    m.add("drum", 0.15, drum(0.22, r, 120, 0.2, 0.2))


def wrong(m, r):
    for i, note in enumerate(("Bb3", "A3")):
        m.add("tar", 0.125 * i, tar.play(note, 0.55, r, damp=0.07))
        m.add("oud", 0.125 * i, oud.play(note, 0.9, r, damp=0.09))
        m.add("drum", 0.125 * i, drum(0.35, r, 110, 0.2, 0.12))


def letter(m, r):
    m.add("tine", 0, tine("A4", 0.7, r, t=0.8, bright=0.9))
    m.add("santur", 0, santur.play("A4", 0.35, r, damp=0.16))


def win(m, r):
    for t, note, v in ((0, "F4", .6), (.10, "A4", .6), (.20, "C5", .65), (.30, "F5", .75),
                       (.50, "G5", .7), (.60, "A5", .8)):
        m.add("santur", t, santur.play(note, v, r, damp=0.4), 1, -0.1)
        m.add("tine", t, tine(note, 0.4 * v, r, t=1.5), 1, 0.2)
    for i in range(7):
        m.add("santur", 0.80 + 0.072 * i, santur.play("C6", 0.75 - 0.07 * i, r, damp=1.0), 1, 0.1 * (-1) ** i)
    for i, note in enumerate(("F4", "A4", "C5", "F5")):
        m.add("tar", 0.80 + 0.012 * i, tar.play(note, 0.5, r), 1, -0.2 + 0.13 * i)
    m.add("oud", 0, oud.play("F3", 0.6, r, damp=0.4))
    m.add("oud", 0.80, oud.play("F3", 0.8, r))
    m.add("bell", 0.80, bell("F6", 0.2, r))
    for t, v in ((0, .5), (.30, .3), (.50, .35), (.80, .7)):
        m.add("drum", t, drum(v, r, 84, 0.4, 0.3))


def extra(m, r):
    m.add("tine", 0, tine("D5", 0.6, r, t=1.2))
    m.add("bell", 0.09, bell("A5", 0.55, r, t=0.9, bright=1.4), 1, 0.2)


def help_(m, r):
    for i, note in enumerate(("A4", "C5", "D5", "F5", "G5", "A5", "C6", "D6")):
        m.add("santur", 0.048 * i, santur.play(note, 0.32 + 0.04 * i, r, damp=0.3), 1, -0.4 + 0.1 * i)
    m.add("bell", 0.40, bell("F6", 0.5, r, t=1.0), 1, 0.2)


def coin(m, r):
    m.add("bell", 0, bell("F6", 0.45, r, t=0.22, bright=1.5))
    m.add("bell", 0.022, bell("C7", 0.50, r, t=0.42, bright=1.2), 1, 0.1)


def spin(m, r):
    turn, slots = 7.1, 58
    for i in range(slots):  # equal angles of a wheel that friction brings to rest
        t = turn * (1 - (1 - i / (slots - 0.6)) ** 0.5)
        v = 0.55 + 0.25 * i / slots + 0.05 * r.standard_normal()
        f = hz("F5") * 2 ** (-0.25 * i / slots) * (1 + 0.012 * r.standard_normal())
        m.add("wood", t, wood(f, v, r, 0.045, 0.15), 1, 0.15 * (-1) ** i)
        m.add("tine", t, tine(("D5", "A4")[i % 2], 0.16 * v, r, t=0.12), 1, 0.15 * (-1) ** i)
    m.add("air", 0, 0.3 * breath(3.5, r, 900, 250, lambda p: (1 - p) ** 2 * min(1, p * 20)))


def combo(m, r):
    for i, note in enumerate(("D5", "F5", "G5", "A5", "D6")):
        t = 0.065 * i
        m.add("santur", t, santur.play(note, 0.6 + 0.06 * i, r, damp=0.5), 1, -0.2 + 0.1 * i)
    for i in range(1, 5):
        m.add("santur", 0.26 + 0.07 * i, santur.play("D6", 0.65 - 0.08 * i, r, damp=0.4), 1, 0.15 * (-1) ** i)
    m.add("tar", 0.26, tar.play("D4", 0.6, r, damp=0.5))
    m.add("tar", 0.27, tar.play("A4", 0.6, r, damp=0.5))
    m.add("drum", 0, drum(0.4, r, 90, 0.3, 0.35))
    m.add("drum", 0.26, drum(0.8, r, 84, 0.4, 0.4))


def firework(m, r):
    m.add("air", 0, 0.45 * breath(0.5, r, 500, 2400, lambda p: p ** 1.5 * min(1, 8 * (1 - p))))
    m.add("drum", 0.5, drum(0.9, r, 72, 0.6, 0.35, 1.0))
    m.add("air", 0.49, 1.3 * breath(1.0, r, 900, 300, lambda p: np.exp(-7 * p)))
    for _ in range(30):
        t = 0.53 + 1.15 * r.random() ** 1.5
        note = ("F6", "A6", "C7", "D6", "G6", "C6")[r.integers(6)]
        m.add("bell", t, bell(note, 0.30 * (2.0 - t) * r.uniform(0.5, 1), r, t=0.5, bright=1.5), 1, r.uniform(-0.8, 0.8))


def star(m, r):
    for i, (note, v) in enumerate((("A5", 0.55), ("D6", 0.5), ("F6", 0.45))):
        m.add("bell", 0.05 * i, bell(note, v, r, t=1.2, bright=1.5), 1, -0.2 + 0.2 * i)


def tick(m, r):
    m.add("wood", 0, wood(hz("A5"), 0.8, r, 0.04))


def gift(m, r):
    m.add("wood", 0, wood(hz("D4"), 0.8, r, 0.07, 0.25))
    m.add("drum", 0.0, drum(0.5, r, 120, 0.2, 0.5))
    m.add("air", 0.08, 0.3 * breath(0.5, r, 600, 3000, lambda p: np.sin(np.pi * p)))
    for i, note in enumerate(("F4", "C5", "F5", "A5", "C6")):
        m.add("tine", 0.16 + 0.055 * i, tine(note, 0.5, r, t=1.6, bright=1.2), 1, -0.3 + 0.15 * i)
    m.add("bell", 0.46, bell("F6", 0.45, r, t=1.1, bright=1.4))


def popup(m, r):
    m.add("air", 0, 0.45 * breath(0.26, r, 350, 1300, lambda p: np.sin(np.pi * p) ** 1.5))
    m.add("tine", 0.05, tine("F4", 0.5, r, t=0.45, bright=0.6))
    m.add("tine", 0.12, tine("C5", 0.5, r, t=0.45, bright=0.6))


def shuffle(m, r):
    m.add("air", 0, 0.35 * breath(0.4, r, 700, 1800, lambda p: np.sin(np.pi * p)))
    for i, note in enumerate(("C5", "F5", "D5", "A5", "G5", "C6")):
        t = max(0.055 * i + 0.006 * r.standard_normal(), 0)
        m.add("wood", t, wood(hz(note), 0.5, r, 0.04, 0.15), 1, -0.5 + 0.2 * i)
        m.add("tine", t, tine(note, 0.22, r, t=0.2), 1, -0.5 + 0.2 * i)


# name: (how to make it, gain in the game, when it plays)
EFFECTS = {
    "Click": (lambda: effect(0.5, 1, click, 0.04, floor=-40), 0.80, "a button is pressed"),
    "Correct": (lambda: effect(2.0, 2, correct), 0.80, "a word of the puzzle is found"),
    "Wrong": (lambda: effect(1.0, 3, wrong, 0.06, floor=-42), 0.55, "the word is not in the puzzle"),
    "Letter": (lambda: effect(1.5, 4, letter, 0.08), 0.50, "a letter joins or leaves the swipe"),
    "Win": (lambda: effect(3.6, 5, win, 0.16, WIDE, -42), 1.00, "the level is solved"),
    "Extra": (lambda: effect(2.0, 6, extra), 0.70, "an extra word is found"),
    "Help": (lambda: effect(2.2, 7, help_), 0.70, "a hint shows a letter"),
    "Coin": (lambda: effect(1.0, 8, coin, 0.07, floor=-42), 0.45, "one coin arrives; made to repeat fast"),
    "LuckySpine": (lambda: effect(7.6, 9, spin, 0.1), 0.80, "never"),
    "Combo": (lambda: effect(2.2, 10, combo), 0.90, "several words in a row"),
    "Firework": (lambda: effect(3.2, 11, firework, 0.25, WIDE), 0.90, "the finished level is celebrated"),
    "Star": (lambda: effect(2.2, 12, star), 0.65, "a star lights up"),
    "Tick": (lambda: effect(0.5, 13, tick, 0.04, floor=-40), 0.90, "the pointer of the wheel of fortune snaps back"),
    "Gift": (lambda: effect(2.4, 14, gift), 0.80, "a gift box opens"),
    "Popup": (lambda: effect(1.4, 15, popup, 0.12, floor=-42), 0.40, "a panel opens"),
    "Shuffle": (lambda: effect(1.2, 16, shuffle, 0.08, floor=-42), 0.55, "the letters change places"),
}
MUSIC = {
    "Menu": (menu, 0.70, "home, map and shop"),
    "Gameplay": (gameplay, 0.80, "while a puzzle is open"),
}


def encode(x, wav, ogg, quality):
    wavfile.write(wav, SR, x.astype(np.float32))
    subprocess.run(["oggenc", "-Q", "-q", str(quality), "-s", "1", "-o", str(ogg), str(wav)],
                   check=True, stderr=subprocess.DEVNULL)


def encode_loop(x, wav, ogg, quality):
    """The loop is continuous, but the codec's own noise is not: its last and first samples miss each other by a
    hair, which is a faint click. Measure that step in the decoded file and bend the last 12 ms to close it."""
    n, best, bend = int(0.012 * SR), None, np.zeros((int(0.012 * SR), 2))
    u = np.linspace(0, 1, n)[:, None]
    value, slope = u * u * (3 - 2 * u), u * u * (u - 1) * n  # both leave the start of the bend smooth
    back = wav.with_suffix(".decoded.wav")
    for _ in range(24):
        y = x.copy()
        y[-n:] += bend
        encode(y, wav, ogg, quality)
        subprocess.run(["oggdec", "-Q", "-o", str(back), str(ogg)], check=True)
        error = wavfile.read(back)[1] / 32768.0 - x
        t = np.arange(6)
        after, before = np.polyfit(t + 0.5, error[:6], 1), np.polyfit(t - 5.5, error[-6:], 1)
        step, turn = after[1] - before[1], after[0] - before[0]
        size = np.abs(step).max() + 4 * np.abs(turn).max()
        if best is None or size < best[0]:
            best = (size, ogg.read_bytes())
            if size < 2e-4:  # below -74 dBFS
                break
        bend = bend + 0.8 * (value * step + slope * turn)
    back.unlink()
    ogg.write_bytes(best[1])


def describe(x, name, gain, when, music):
    entry = {"file": f"{name}.ogg", "gain": gain, "samples": len(x), "seconds": round(len(x) / SR, 3),
             "loudness": round(float(integrated(x) if music else loudest(x)), 1),
             "peak": round(float(20 * np.log10(np.abs(x).max())), 1), "when": when}
    if music:
        entry.update(loop=True, fadeIn=0.05)
    return entry


def write_catalogue(entries):
    """audio.json for the code, and the same facts as tables in README.md."""
    path = AUDIO / "audio.json"
    old = json.loads(path.read_text()) if path.exists() else {}
    data = {"licence": "CC0-1.0", "sampleRate": SR}
    for group, names in (("effects", EFFECTS), ("music", MUSIC)):
        data[group] = {n: entries.get(n) or old[group][n] for n in names if n in entries or n in old.get(group, {})}
    path.write_text(json.dumps(data, indent=2, ensure_ascii=False) + "\n")
    readme = HERE / "README.md"
    text = readme.read_text()
    for group in ("effects", "music"):
        rows = ["| Name | Plays when | Length | Loudness | Peak | Gain |", "|---|---|---|---|---|---|"]
        rows += [f"| `{n}` | {e['when']} | {e['seconds']:.2f} s | {e['loudness']:.1f} LUFS | {e['peak']:.1f} dBFS "
                 f"| {e['gain']:.2f} |" for n, e in data[group].items()]
        head, rest = text.split(f"<!-- {group} -->\n", 1)
        text = head + f"<!-- {group} -->\n" + "\n".join(rows) + "\n" + rest[rest.index("<!-- end -->"):]
    readme.write_text(text)


def main(args):
    keep = None
    if args[:1] == ["--wav"]:
        keep, args = Path(args[1]), args[2:]
        keep.mkdir(exist_ok=True)
    entries = {}
    with tempfile.TemporaryDirectory() as tmp:
        for group, quality in ((EFFECTS, 6), (MUSIC, 4.5)):
            for name, (make, gain, when) in group.items():
                if args and name not in args:
                    continue
                x = make()
                write = encode_loop if group is MUSIC else encode
                write(x, (keep or Path(tmp)) / f"{name}.wav", AUDIO / f"{name}.ogg", quality)
                e = entries[name] = describe(x, name, gain, when, group is MUSIC)
                print(f"{name:11s} {e['samples']:8d} {e['seconds']:8.3f} s  {e['peak']:5.1f} dBFS  {e['loudness']:5.1f} LUFS"
                      f"  {(AUDIO / e['file']).stat().st_size / 1024:7.1f} KB", flush=True)
    write_catalogue(entries)


if __name__ == "__main__":
    main(sys.argv[1:])
