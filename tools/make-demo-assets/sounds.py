"""Short sounds, as WAV, and music, as OGG. The package sndfile-programs writes the latter."""
import math
import random
import subprocess
import sys
import tempfile
import wave

RATE = 22050


def write_samples(path, values, rate):
    with wave.open(str(path), "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(rate)
        file.writeframes(b"".join(int(max(-1, min(value, 1)) * 32767).to_bytes(2, "little", signed=True)
                                  for value in values))


def write_wav(path, seconds, sample):
    """Asks for each moment in seconds; the answer is between -1 and 1."""
    write_samples(path, (sample(i / RATE) for i in range(int(seconds * RATE))), RATE)


def write_ogg(path, values, rate=RATE):
    with tempfile.NamedTemporaryFile(suffix=".wav") as plain:
        write_samples(plain.name, values, rate)
        try:
            subprocess.run(["sndfile-convert", "-vorbis", plain.name, str(path)], check=True)
        except FileNotFoundError:
            sys.exit("Music and spoken lines need the package sndfile-programs.")


def tone(frequency, time):
    return math.sin(2 * math.pi * frequency * time)


def fade(time, length):
    """Falls to a third after each length."""
    return math.exp(-time / length)


def noise(softness):
    """A new hiss, the same in every run. A softness near 1 leaves only its low part."""
    source, last = random.Random(1), 0

    def sample():
        nonlocal last
        last += (source.uniform(-1, 1) - last) * (1 - softness)
        return last
    return sample


def make_click(path):
    write_wav(path, 0.09, lambda t: 0.5 * tone(1250 - 4000 * t, t) * fade(t, 0.016) + 0.2 * tone(2900, t) * fade(t, 0.006))


def make_slash(path):
    hiss = noise(0.35)
    write_wav(path, 0.32, lambda t: 1.3 * hiss() * math.sin(math.pi * t / 0.32) ** 3 + 0.12 * tone(3100, t) * fade(abs(t - 0.16), 0.03))


def make_hit(path):
    hiss = noise(0.6)
    write_wav(path, 0.35, lambda t: 0.8 * tone(130 - 160 * t, t) * fade(t, 0.07) + 1.2 * hiss() * fade(t, 0.025))


def make_star(path):
    """Small bells, one after another."""
    bells = [(0, 1760), (0.12, 2217), (0.24, 2637), (0.4, 3520)]
    write_wav(path, 1.8, lambda t: sum(0.2 * (tone(pitch, t) + 0.4 * tone(2.76 * pitch, t)) * fade(t - start, 0.3)
                                       for start, pitch in bells if t >= start))


def string(frequency, seconds):
    """A plucked string: a burst of noise that goes round and gets softer."""
    source = random.Random(round(frequency))
    ring = [source.uniform(-1, 1) for _ in range(round(RATE / frequency))]
    for i in range(int(seconds * RATE)):
        place, after = i % len(ring), (i + 1) % len(ring)
        yield ring[place]
        ring[place] = 0.4985 * (ring[place] + ring[after])


def play(notes, beat, length):
    """Notes are (beat, half tones above the middle A, loudness); the last ones ring on into the beginning."""
    samples = [0] * int(length * beat * RATE)
    for start, tone_number, loudness in notes:
        first = int(start * beat * RATE)
        for i, value in enumerate(string(440 * 2 ** (tone_number / 12), 2.5)):
            samples[(first + i) % len(samples)] += loudness * value
    return samples


def make_meeting(path):
    """Quiet chords that go up and down, and a melody over them from the second round on."""
    chords = [(-24, -12, -9, -5, 0), (-28, -16, -12, -9, -4), (-21, -14, -9, -5, -2), (-26, -14, -10, -7, -2)]
    melody = [(0, 3), (2, 7), (3, 5), (4, 3), (6, 0), (8, 2), (10, 3), (11, 7), (12, 5), (14, 2)]
    notes = []
    for bar in range(16):
        low, *others = chords[bar % 4]
        notes += [(bar * 4, low, 0.22)]
        notes += [(bar * 4 + 0.5 * i, others[step], 0.11) for i, step in enumerate((0, 1, 2, 3, 2, 1, 2, 1))]
    for round_start in (16, 48):
        notes += [(round_start + start, tone_number, 0.16) for start, tone_number in melody]
    write_ogg(path, play(notes, 0.62, 64))


def make_sea(path):
    """Waves of broken chords in three, and a slow melody that floats over every other bar."""
    chords = [(-21, -14, -9, -5), (-24, -12, -9, -5), (-28, -16, -12, -7), (-26, -14, -10, -7)]
    melody = [(0, 7), (2, 5), (3, 3), (6, 0), (9, 2), (12, 3), (14, 5), (15, 7), (18, 10), (21, 5)]
    notes = []
    for bar in range(16):
        for i, step in enumerate((0, 1, 2, 3, 2, 1)):
            notes += [(bar * 3 + 0.5 * i, chords[bar // 2 % 4][step], 0.2 if i == 0 else 0.1)]
    notes += [(start + tune_start, tone_number, 0.14) for tune_start in (0, 24) for start, tone_number in melody]
    write_ogg(path, play(notes, 0.5, 48))


def make_courtyard(path):
    """A dance of two bars that comes back a little higher."""
    steps = [(0, 0), (1, 3), (1.5, 5), (2, 7), (3, 3), (4, 5), (5, 2), (5.5, 3), (6, 0), (7, -5)]
    notes = []
    for bar, higher in enumerate((0, 0, 3, 0, 5, 5, -2, 0)):
        notes += [(bar * 8 + start, tone_number + higher, 0.15) for start, tone_number in steps]
        notes += [(bar * 8 + beat, higher - (24 if beat % 4 == 0 else 17), 0.2) for beat in range(0, 8, 2)]
    write_ogg(path, play(notes, 0.3, 64))


FILES = {
    "Sound/UI/Click.wav": make_click,
    "Sound/Fight/Slash.wav": make_slash,
    "Sound/Fight/Hit.wav": make_hit,
    "Sound/Scene/Star.wav": make_star,
    "Sound/Music/Meeting.ogg": make_meeting,
    "Sound/Music/Sea.ogg": make_sea,
    "Sound/Music/Courtyard.ogg": make_courtyard,
}
