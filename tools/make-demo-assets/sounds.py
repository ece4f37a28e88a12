"""Short sounds, as WAV."""
import math
import random
import wave

RATE = 22050


def write_wav(path, seconds, sample):
    """Asks for each moment in seconds; the answer is between -1 and 1."""
    values = (max(-1, min(sample(i / RATE), 1)) for i in range(int(seconds * RATE)))
    with wave.open(str(path), "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(b"".join(int(value * 32767).to_bytes(2, "little", signed=True) for value in values))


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


FILES = {
    "Sound/UI/Click.wav": make_click,
    "Sound/Fight/Slash.wav": make_slash,
    "Sound/Fight/Hit.wav": make_hit,
}
