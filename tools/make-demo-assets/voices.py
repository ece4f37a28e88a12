"""Spoken lines, as OGG, each with the shapes that a mouth makes for it. The package espeak-ng speaks them."""
import ctypes
import functools
import json
import sys

from sounds import write_ogg

ENGLISH = {"Anna": ("en-gb+f3", 152, 52), "Ben": ("en-gb+m3", 146, 38)}  # voice, words a minute, pitch
SLICES = 20  # a second

# Of the library: it answers inside the call and tells each sound of a word.
SYNCHRONOUS, WITH_PHONEMES, UTF8 = 2, 1, 1
PHONEME, RATE, PITCH = 7, 1, 3


class Event(ctypes.Structure):
    _fields_ = [("type", ctypes.c_int), ("id", ctypes.c_uint), ("text_position", ctypes.c_int),
                ("length", ctypes.c_int), ("milliseconds", ctypes.c_int), ("sample", ctypes.c_int),
                ("user", ctypes.c_void_p), ("name", ctypes.c_char * 8)]


HEARD = ctypes.CFUNCTYPE(ctypes.c_int, ctypes.POINTER(ctypes.c_short), ctypes.c_int, ctypes.POINTER(Event))


@functools.cache
def start():
    """The library can be started only once."""
    try:
        library = ctypes.CDLL("libespeak-ng.so.1")
    except OSError:
        sys.exit("Spoken lines need the package espeak-ng.")
    return library, library.espeak_Initialize(SYNCHRONOUS, 0, None, WITH_PHONEMES)


def speak(who, text):
    """The rate, the samples, and when each sound of the words begins: [(seconds, name)]."""
    library, rate = start()
    samples, phonemes = [], []

    def hear(wave, count, events):
        if wave:
            samples.extend(value / 32768 for value in wave[:count])
        for event in iter_events(events):
            if event.type == PHONEME:
                phonemes.append((event.milliseconds / 1000, event.name.decode()))
        return 0

    callback = HEARD(hear)
    library.espeak_SetSynthCallback(callback)
    voice, speed, pitch = ENGLISH[who]
    library.espeak_SetVoiceByName(voice.encode())
    library.espeak_SetParameter(RATE, speed, 0)
    library.espeak_SetParameter(PITCH, pitch, 0)
    words = text.encode() + b"\0"
    library.espeak_Synth(words, ctypes.c_size_t(len(words)), 0, 0, 0, UTF8, None, None)
    return rate, samples, phonemes


def iter_events(events):
    index = 0
    while events[index].type:
        yield events[index]
        index += 1


def visemes(phoneme):
    """How far the mouth is open for a, i, u, e and o."""
    for shape, first in enumerate(("aAV0&", "iIj", "uUw", "eE@3", "oO")):
        if phoneme[:1] and phoneme[0] in first:
            return [90 if i == shape else 0 for i in range(5)]
    return [0] * 5 if phoneme[:1] in ("", "m", "b", "p", "_") else [0, 0, 0, 25, 0]


def mouth(length, phonemes):
    entries = []
    for index in range(round(length * SLICES)):
        begun = [name for start, name in phonemes if start <= index / SLICES]
        entries.append({"Visemes": visemes(begun[-1] if begun else "")})
    return {"LipSyncSequence": {"length": round(length, 3), "entries": entries}}


def line(who, text, moves=True):
    def make(path):
        rate, samples, phonemes = speak(who, text)
        write_ogg(path, samples, rate)
        if not moves:
            return
        shapes = mouth(len(samples) / rate, phonemes)
        path.with_name(path.stem + "_lipSync.asset").write_text(json.dumps(shapes) + "\n")
    return make


FILES = {
    "../../Voice.ogg": line("Ben", "This is a message from the crow's nest. Land ahead!", moves=False),
    "Sound/Talk/Hello.ogg": line("Anna", "Welcome aboard! The wind is fair, and the tide is with us."),
    "Sound/Talk/Ahoy.ogg": line("Ben", "Ahoy, captain! All sails are set."),
    "Sound/Talk/Meeting1.ogg": line("Anna", "There you are, Ben! I thought the sea had kept you."),
    "Sound/Talk/Meeting2.ogg": line("Ben", "It tried. The wind held us off the harbour until noon."),
    "Sound/Talk/Meeting3.ogg": line("Anna", "And the chart? Tell me that you have it."),
    "Sound/Talk/Meeting4.ogg": line("Ben", "Here it is. But see what the old captain has drawn on it."),
    "Sound/Talk/Meeting5.ogg": line("Anna", "A star? No map that I know has an island there."),
    "Sound/Talk/Meeting6.ogg": line("Ben", "Then we sail tonight, before somebody else reads it."),
}
