"""The people of the demo: one skeleton, five parts with renderers of their own, and the clips that move them."""
import math

from models import Glb, smooth_normals

# name, parent, place in the world. The chest and the head carry what faces and mounts need.
BONES = [
    ("root", None, (0, 0, 0)),
    ("Bip001 Pelvis", "root", (0, 0.95, 0)),
    ("Bip001 Spine", "Bip001 Pelvis", (0, 1.08, 0)),
    ("Bip001 Spine1", "Bip001 Spine", (0, 1.25, 0)),
    ("Center", "Bip001 Spine1", (0, 1.3, 0)),
    ("Bip001 Neck", "Bip001 Spine1", (0, 1.44, 0)),
    ("Head", "Bip001 Neck", (0, 1.51, 0)),
    ("Top", "Head", (0, 1.86, 0)),
    ("Jaw", "Head", (0, 1.604, 0.023)),
    ("EyeL", "Head", (0.051, 1.667, 0.09)),
    ("EyeR", "Head", (-0.051, 1.667, 0.09)),
    ("BrowL", "Head", (0.053, 1.722, 0.108)),
    ("BrowR", "Head", (-0.053, 1.722, 0.108)),
    ("LipL", "Head", (0.03, 1.578, 0.105)),
    ("LipR", "Head", (-0.03, 1.578, 0.105)),
    # A scarf blows in the wind and is kept off the back.
    ("Ribbon1", "Bip001 Neck", (0.03, 1.43, -0.085)),
    ("Ribbon2", "Ribbon1", (0.035, 1.31, -0.125)),
    ("Ribbon3", "Ribbon2", (0.04, 1.19, -0.15)),
    ("Ribbon4", "Ribbon3", (0.045, 1.07, -0.165)),
    ("Back", "Bip001 Spine1", (0, 1.38, -0.02)),
    ("BackEnd", "Back", (0, 1.0, -0.02)),
    ("HpBar", "root", (0, 1.98, 0)),
]
for side, x in (("L", 1), ("R", -1)):
    BONES += [
        (f"Bip001 {side} UpperArm", "Bip001 Spine1", (0.168 * x, 1.395, 0)),
        (f"Bip001 {side} Forearm", f"Bip001 {side} UpperArm", (0.205 * x, 1.14, 0)),
        (f"Bip001 {side} Hand", f"Bip001 {side} Forearm", (0.225 * x, 0.9, 0.01)),
        (f"Bip001 {side} Thigh", "Bip001 Pelvis", (0.09 * x, 0.91, 0)),
        (f"Bip001 {side} Calf", f"Bip001 {side} Thigh", (0.095 * x, 0.5, 0)),
        (f"Bip001 {side} Foot", f"Bip001 {side} Calf", (0.1 * x, 0.09, 0)),
    ]
BONES.append(("Weapon", "Bip001 R Hand", (-0.23, 0.84, 0.03)))
NUMBER = {name: i for i, (name, _, _) in enumerate(BONES)}
PLACE = {name: place for name, _, place in BONES}

# Parts are coloured by their materials, so most of them are light here, with darker details.
LIGHT, MIDDLE, DARK = (255, 255, 255), (150, 150, 155), (80, 80, 88)
SKIN, LIPS, EYEWHITE, IRIS, PUPIL, BROW = (250, 205, 172), (168, 72, 66), (250, 250, 250), (70, 120, 160), (20, 28, 40), (92, 62, 44)


def smooth(x):
    x = min(max(x, 0), 1)
    return x * x * (3 - 2 * x)


class Part:
    """The surface of one part, whose corners follow bones."""

    SIDES = 16

    def __init__(self):
        self.positions, self.colors, self.joints, self.weights, self.indices = [], [], [], [], []

    def corner(self, position, color, follows):
        total = sum(follows.values())
        pairs = (sorted(follows.items(), key=lambda pair: -pair[1]) + [("root", 0)] * 4)[:4]
        self.positions.append(list(position))
        self.colors.append([*color, 255])
        self.joints.append([NUMBER[bone] for bone, _ in pairs])
        self.weights.append([weight / total for _, weight in pairs])
        return len(self.positions) - 1

    def sheet(self, rows, closed=True):
        """Rows of corners with as many in each; seen from outside they go round to the left, from below to above."""
        for low, high in zip(rows, rows[1:]):
            count = len(low)
            for i in range(count if closed else count - 1):
                a, b, c, d = low[i], low[(i + 1) % count], high[(i + 1) % count], high[i]
                self.indices += [a, b, c, a, c, d]

    def tube(self, rings, place=lambda point: point):
        """From below to above. Each ring: middle, half widths in x and z, colour, {bone: weight}."""
        first, last = rings[0], rings[-1]
        rings = [(first[0], 1e-4, 1e-4, *first[3:]), *rings, (last[0], 1e-4, 1e-4, *last[3:])]
        rows = []
        for middle, wide, deep, color, follows in rings:
            turns = [-2 * math.pi * side / self.SIDES for side in range(self.SIDES)]
            rows.append([self.corner(place((middle[0] + math.cos(t) * wide, middle[1], middle[2] + math.sin(t) * deep)), color, follows)
                         for t in turns])
        self.sheet(rows)

    def ball(self, middle, radii, color, follows, shape=lambda x, y, z: (x, y, z), rows=12):
        """Colour and bones may be functions of the place on the unit ball."""
        made = []
        for row in range(rows + 1):
            height = -math.cos(math.pi * row / rows)
            wide = max(math.sin(math.pi * row / rows), 1e-4)
            corners = []
            for side in range(self.SIDES):
                turn = -2 * math.pi * side / self.SIDES
                unit = (math.cos(turn) * wide, height, math.sin(turn) * wide)
                x, y, z = shape(*unit)
                place = (middle[0] + x * radii[0], middle[1] + y * radii[1], middle[2] + z * radii[2])
                corners.append(self.corner(place, color(*unit) if callable(color) else color, follows(*unit) if callable(follows) else follows))
            made.append(corners)
        self.sheet(made)


HEAD, HEAD_SIZE = (0, 1.661, 0), (0.12, 0.152, 0.132)


def head_shape(x, y, z):
    """Narrower at the chin."""
    narrow = 1 - 0.24 * smooth(-y * 1.1)
    return x * narrow, y, z * (1 - 0.12 * smooth(-y * 1.1)) + 0.05 * smooth(-y)


def face():
    part = Part()
    jaw = lambda x, y, z: {"Head": 1, "Jaw": 1.6 * smooth((-y - 0.4) * 2.5) * smooth(z * 1.5 + 0.3)}
    part.ball(HEAD, HEAD_SIZE, SKIN, jaw, head_shape, 18)
    part.tube([((0, 1.4, 0), 0.05, 0.05, SKIN, {"Bip001 Spine1": 1}), ((0, 1.48, 0), 0.045, 0.047, SKIN, {"Bip001 Neck": 1}),
               ((0, 1.57, 0), 0.048, 0.052, SKIN, {"Head": 1})])
    part.ball((0, 1.629, 0.124), (0.0135, 0.021, 0.0165), SKIN, {"Head": 1}, rows=8)
    for side, x in (("L", 1), ("R", -1)):
        part.ball((0.118 * x, 1.65, -0.006), (0.014, 0.034, 0.023), SKIN, {"Head": 1}, rows=6)
        eye = PLACE["Eye" + side]
        # Its pole looks ahead, so that the rings of corners are those of the eye.
        ring = lambda x, y, z: PUPIL if y > 0.93 else IRIS if y > 0.78 else EYEWHITE
        part.ball(eye, (0.0276, 0.0345, 0.0334), ring, {"Eye" + side: 1}, lambda x, y, z: (x, -z, y), 20)
        # Brows fall towards the temples.
        brow = PLACE["Brow" + side]
        part.ball(brow, (0.03, 0.007, 0.009), BROW, {"Brow" + side: 1}, lambda u, v, w, x=x: (u, v - u * x * 0.1, w - abs(u) * 0.6), 6)
        hand = f"Bip001 {side} Hand"
        part.ball((0.228 * x, 0.845, 0.015), (0.026, 0.062, 0.036), SKIN, {hand: 1}, rows=8)
        part.ball((0.212 * x, 0.86, 0.048), (0.014, 0.036, 0.014), SKIN, {hand: 1}, rows=6)
    # Two rows of a mouth: the upper one stays, the lower one follows the jaw, the corners the cheeks.
    rows = []
    for bone, y in (("Jaw", 1.5745), ("Head", 1.581)):
        row = []
        for step in range(7):
            x = (1 - step / 3) * 0.032
            corner = (abs(x) / 0.032) ** 3
            row.append(part.corner((x, (y if abs(x) < 0.031 else 1.578) + 3 * x * x, 0.1095 - 7 * x * x), LIPS, {bone: 1.001 - corner, "LipL" if x > 0 else "LipR": corner}))
        rows.append(row[::-1])
    part.sheet(rows, closed=False)
    return part


def hair(long):
    part = Part()

    def cap(x, y, z):
        """Lies over the head, and under the skin where the face is."""
        x, y, z = head_shape(x, y, z)
        fringe = 0.56 - 0.22 * abs(x) + 0.08 * math.sin(x * 9 + 1)
        is_face = smooth((fringe - y) * 7) * smooth((z - (0.05 if long else 0.12)) * 6)
        below = smooth((-0.1 - y) * (1.2 if long else 5))
        size = 1.13 - 0.28 * is_face - (0 if long else 0.3 * below)
        return x * size, y * (1.07 if y > 0 else size), z * size - 0.05

    part.ball(HEAD, HEAD_SIZE, lambda x, y, z: LIGHT if math.sin(math.atan2(x, z) * 12) > -0.3 else (225, 225, 225), {"Head": 1}, cap, 20)
    if long:
        head_share = lambda y: {"Head": smooth((y - 1.4) * 8) + 0.01, "Bip001 Spine1": 1 - smooth((y - 1.4) * 8)}
        widths = ((1.33, 0.05), (1.39, 0.088), (1.5, 0.112), (1.61, 0.12), (1.68, 0.1))
        part.tube([((0, y, -0.085), wide, 0.04 if y < 1.4 else 0.056, LIGHT, head_share(y)) for y, wide in widths])
    return part


def clothes(shoulders, waist, hem):
    part = Part()
    pelvis, spine, chest = "Bip001 Pelvis", "Bip001 Spine", "Bip001 Spine1"
    part.tube([((0, 0.84, 0), 0.13, 0.09, DARK, {pelvis: 1}), ((0, 0.93, 0), 0.15, 0.1, DARK, {pelvis: 1}), ((0, 1.0, 0), 0.14, 0.095, DARK, {pelvis: 1})])
    legs = {"Bip001 L Thigh": 0.3, "Bip001 R Thigh": 0.3, pelvis: 0.4}
    part.tube([((0, hem, 0), 0.185, 0.135, LIGHT, legs), ((0, hem + 0.012, 0), 0.185, 0.135, MIDDLE, legs), ((0, 0.92, 0), 0.176, 0.122, LIGHT, {pelvis: 1}),
               ((0, 1.0, 0), waist + 0.012, 0.107, LIGHT, {pelvis: 0.8, spine: 0.2}), ((0, 1.01, 0), waist + 0.018, 0.112, DARK, {pelvis: 0.7, spine: 0.3}),
               ((0, 1.05, 0), waist + 0.016, 0.11, DARK, {pelvis: 0.4, spine: 0.6}), ((0, 1.06, 0), waist + 0.005, 0.1, LIGHT, {pelvis: 0.3, spine: 0.7}),
               ((0, 1.16, 0), waist + 0.012, 0.105, LIGHT, {spine: 0.7, chest: 0.3}), ((0, 1.28, 0.005), shoulders - 0.015, 0.118, LIGHT, {chest: 1}),
               ((0, 1.37, 0), shoulders + 0.004, 0.1, LIGHT, {chest: 1}), ((0, 1.41, 0), shoulders * 0.85, 0.088, LIGHT, {chest: 1}), ((0, 1.437, 0), shoulders * 0.55, 0.074, LIGHT, {chest: 1}),
               ((0, 1.455, 0), 0.065, 0.062, MIDDLE, {chest: 1})])
    for side, x in (("L", 1), ("R", -1)):
        upper, lower, hand = (f"Bip001 {side} {bone}" for bone in ("UpperArm", "Forearm", "Hand"))
        top, elbow, wrist = PLACE[upper], PLACE[lower], PLACE[hand]
        rings = []
        for step in range(19):
            y = 0.885 + (1.428 - 0.885) * step / 18
            share = (y - wrist[1]) / (elbow[1] - wrist[1]) if y < elbow[1] else (y - elbow[1]) / (top[1] - elbow[1])
            low, high = (wrist, elbow) if y < elbow[1] else (elbow, top)
            middle = tuple(a + (b - a) * share for a, b in zip(low, high))
            bend = smooth((y - elbow[1]) / 0.1 + 0.5)
            follows = {upper: bend + 0.001, lower: 1 - bend, chest: 0.8 * smooth((y - 1.36) / 0.06)}
            thick = 0.037 + 0.016 * (y - 0.885) / 0.5 + (0.008 if y < 0.96 else 0)
            if y > 1.35:  # the shoulder is round
                thick *= math.sqrt(max(1 - ((y - 1.35) / 0.078) ** 2, 0.02))
            rings.append(((middle[0], y, middle[2]), thick, thick * 1.05, DARK if y < 0.96 else LIGHT, follows))
        part.tube(rings)
        thigh, calf, foot = (f"Bip001 {side} {bone}" for bone in ("Thigh", "Calf", "Foot"))
        rings = []
        for step in range(15):
            y = 0.07 + (0.94 - 0.07) * step / 14
            bend = smooth((y - 0.5) / 0.12 + 0.5)
            boot = y < 0.4
            thick = 0.047 + 0.035 * smooth(y / 0.95) + (0.009 if boot else 0) + (0.008 if 0.34 < y < 0.4 else 0)
            thick *= 1 - 0.3 * smooth((y - 0.82) / 0.12)  # the coat lies over it
            rings.append(((PLACE[calf][0] - 0.005 * x * (y > 0.5), y, 0.004), thick, thick * 1.05, MIDDLE if boot else DARK, {thigh: bend + 0.001, calf: 1 - bend}))
        part.tube(rings)
        part.ball((0.1 * x, 0.045, 0.045), (0.048, 0.05, 0.125), MIDDLE, {foot: 1}, lambda u, v, w: (u * (1 - 0.2 * abs(w)), max(v, -0.9), w), 8)
    return part


def scarf():
    part = Part()
    neck = {"Bip001 Neck": 0.4, "Bip001 Spine1": 0.6}
    part.tube([((0, 1.425, -0.004), 0.072, 0.072, LIGHT, neck), ((0, 1.44, -0.004), 0.088, 0.088, LIGHT, neck), ((0, 1.47, -0.004), 0.084, 0.086, LIGHT, neck),
               ((0, 1.485, -0.004), 0.062, 0.064, LIGHT, neck)])
    bones = ["Ribbon1", "Ribbon2", "Ribbon3", "Ribbon4"]
    rings = []
    for step in range(17):
        along = step / 4
        index = min(int(along), 3)
        start = PLACE[bones[index]]
        end = PLACE[bones[index + 1]] if index < 3 else (0.05, 0.95, -0.175)
        share = along - index
        middle = tuple(a + (b - a) * share for a, b in zip(start, end))
        follows = {bones[index]: 1 - 0.5 * smooth((share - 0.6) / 0.4)}
        if index < 3:
            follows[bones[index + 1]] = 0.5 * smooth((share - 0.6) / 0.4)
        rings.append((middle, 0.03 + 0.006 * along, 0.006, MIDDLE if step in (14, 15) else LIGHT, follows))
    part.tube(rings[::-1])
    return part


def sabre():
    part = Part()
    grip = PLACE["Weapon"]
    follows = {"Weapon": 1}

    def place(point):
        """The blade is made upright, from the grip up, and points ahead with its edge down."""
        x, y, z = point
        return grip[0] - x, grip[1] + z - 0.25 * y + 0.35 * y * y, grip[2] + y

    part.tube([((0, -0.07, 0), 0.012, 0.012, DARK, follows), ((0, 0.05, 0), 0.012, 0.014, DARK, follows)], place)
    part.tube([((0, 0.05, 0), 0.03, 0.045, MIDDLE, follows), ((0, 0.062, 0), 0.03, 0.045, MIDDLE, follows)], place)
    part.tube([((0, 0.06 + 0.07 * step, 0), 0.004, 0.021 - 0.0018 * step, LIGHT, follows) for step in range(10)], place)
    return part


# The clips. Turns are degrees about x, y and z, from key to key in equal steps; what is one number turns about x.
ARMS = ("UpperArm", "Forearm")


def both(bone, values, shift=0):
    """The same on both sides; with a shift the right side comes later."""
    mirrored = lambda turn: (turn[0], -turn[1], -turn[2]) if isinstance(turn, tuple) else turn
    right = values[shift:] + values[:shift]
    return {f"Bip001 L {bone}": values, f"Bip001 R {bone}": [mirrored(v) for v in right]}


HANGING = {**both("UpperArm", [(-3, 0, -6)]), **both("Forearm", [-12])}
GRIP = {"Bip001 R Forearm": [-28]}

BODY_CLIPS = {
    "Rest": (3.2, True, {**HANGING, **GRIP, "Bip001 Spine1": [0, 1.5, 2.2, 1.2], "Head": [0, -1.5, -2, -1], "Bip001 L UpperArm": [(-3, 0, -6), (-3, 0, -8)]},
             [(0, 0, 0), (0, -0.004, 0), (0, -0.006, 0), (0, -0.003, 0)]),
    "Guard": (1.6, True, {"Bip001 Pelvis": [(4, 28, 0)], "Bip001 Spine1": [(7, -6, 0), (9, -6, 0)], "Head": [(-8, -20, 0)], "Bip001 L UpperArm": [(-26, 0, -22)], "Bip001 L Forearm": [-74],
                          "Bip001 R UpperArm": [(-38, 0, 14), (-42, 0, 14)], "Bip001 R Forearm": [-62], "Bip001 L Thigh": [(-34, 0, 4)], "Bip001 L Calf": [38],
                          "Bip001 R Thigh": [(6, 0, -8)], "Bip001 R Calf": [30], "Bip001 R Foot": [-22]}, [(0, -0.085, 0), (0, -0.1, 0)]),
    "Walk": (1.0, True, {**both("Thigh", [-28, -10, 14, 26, 20, -4, -26, -32], 4), **both("Calf", [4, 12, 8, 10, 30, 58, 44, 14], 4), **both("Foot", [-4, 4, -4, -12, -16, -8, 0, -6], 4),
                         **both("UpperArm", [(20, 0, -5), (14, 0, -5), (0, 0, -5), (-14, 0, -5), (-22, 0, -5), (-16, 0, -5), (0, 0, -5), (14, 0, -5)], 4),
                         **both("Forearm", [-12, -14, -20, -28, -34, -30, -22, -14], 4), "Bip001 Pelvis": [(2, -5, 0), (2, 0, 0), (2, 5, 0), (2, 0, 0)],
                         "Bip001 Spine1": [(3, 9, 0), (3, 0, 0), (3, -9, 0), (3, 0, 0)], "Head": [(-3, -4, 0), (-3, 0, 0), (-3, 4, 0), (-3, 0, 0)]},
             [(0, -0.03, 0), (0, -0.004, 0), (0, -0.03, 0), (0, -0.004, 0)]),
    "Run": (0.64, True, {**both("Thigh", [-48, -24, 8, 32, 26, -8, -44, -58], 4), **both("Calf", [24, 30, 18, 34, 80, 104, 84, 42], 4), **both("Foot", [0, 6, -6, -24, -20, -6, 4, 0], 4),
                         **both("UpperArm", [(40, 0, -8), (26, 0, -8), (-4, 0, -8), (-34, 0, -8), (-48, 0, -8), (-30, 0, -8), (4, 0, -8), (30, 0, -8)], 4),
                         **both("Forearm", [-70, -74, -82, -92, -98, -90, -80, -72], 4), "Bip001 Pelvis": [(8, -8, 0), (8, 0, 0), (8, 8, 0), (8, 0, 0)],
                         "Bip001 Spine1": [(8, 15, 0), (8, 0, 0), (8, -15, 0), (8, 0, 0)], "Head": [(-14, -6, 0), (-14, 0, 0), (-14, 6, 0), (-14, 0, 0)]},
            [(0, -0.05, 0), (0, 0.03, 0), (0, -0.05, 0), (0, 0.03, 0)]),
    "Hurt": (0.5, False, {"Bip001 Pelvis": [0, (-8, 12, 0), (-5, 8, 0), 0], "Bip001 Spine1": [0, (-22, 14, 0), (-12, 8, 0), 0], "Head": [0, (26, -8, 6), (10, 0, 4), 0],
                          "Bip001 L UpperArm": [(-3, 0, -6), (-40, 0, -48), (-24, 0, -26), (-3, 0, -6)], "Bip001 R UpperArm": [(-3, 0, 6), (-30, 0, 52), (-18, 0, 28), (-3, 0, 6)],
                          **both("Forearm", [-12, -58, -34, -12]), **both("Thigh", [0, -22, -14, 0]), **both("Calf", [0, 40, 26, 0]), **both("Foot", [0, -12, -8, 0])},
             [(0, 0, 0), (0, -0.05, -0.09), (0, -0.03, -0.05), (0, 0, 0)]),
    "Dodge": (0.6, False, {"Bip001 Pelvis": [0, (6, 0, -16), (4, 0, -12), 0], "Bip001 Spine1": [0, (4, -22, -20), (2, -14, -14), 0], "Head": [0, (0, 14, 18), (0, 8, 12), 0],
                           **both("UpperArm", [(-3, 0, -6), (-34, 0, -34), (-24, 0, -22), (-3, 0, -6)]), **both("Forearm", [-12, -66, -46, -12]),
                           "Bip001 L Thigh": [0, (-44, 0, 14), (-30, 0, 10), 0], "Bip001 L Calf": [0, 74, 50, 0], "Bip001 R Thigh": [0, (-6, 0, 26), (-4, 0, 18), 0], "Bip001 R Calf": [0, 14, 10, 0]},
              [(0, 0, 0), (-0.24, -0.12, 0), (-0.16, -0.08, 0), (0, 0, 0)]),
    "Jump": (0.9, False, {"Bip001 Spine1": [0, 24, -6, 2, 18, 0], "Head": [0, -16, -6, 4, -12, 0], **both("UpperArm", [(-3, 0, -6), (44, 0, -12), (-120, 0, -22), (-60, 0, -40), (-10, 0, -24), (-3, 0, -6)]),
                          **both("Forearm", [-12, -20, -30, -40, -40, -12]), **both("Thigh", [0, -62, 6, -40, -50, 0]), **both("Calf", [0, 98, 10, 66, 84, 0]), **both("Foot", [0, -34, 30, 16, -32, 0])},
             [(0, 0, 0), (0, -0.24, 0), (0, 0.3, 0), (0, 0.36, 0), (0, -0.16, 0), (0, 0, 0)]),
    "Fall": (1.1, False, {"Bip001 Pelvis": [0, (-34, 8, 0), (-96, 14, 0), (-82, 12, 0), (-90, 12, 0)], "Bip001 Spine1": [0, (-24, 0, 0), (14, 0, 0), (-4, 0, 0), 0],
                          "Head": [0, (30, 0, 0), (24, 8, 0), (-8, 14, 0), (-4, 16, 0)], "Bip001 L UpperArm": [(-3, 0, -6), (-70, 0, -60), (-30, 0, -80), (-4, 0, -62), (0, 0, -64)],
                          "Bip001 R UpperArm": [(-3, 0, 6), (-80, 0, 50), (-40, 0, 70), (-8, 0, 46), (-4, 0, 48)], **both("Forearm", [-12, -40, -30, -14, -16]),
                          "Bip001 L Thigh": [0, (-40, 0, 4), (-50, 0, 10), (-6, 0, 10), (-4, 0, 10)], "Bip001 L Calf": [0, 30, 50, 10, 8],
                          "Bip001 R Thigh": [0, (-26, 0, -4), (-30, 0, -8), (-34, 0, -8), (-32, 0, -8)], "Bip001 R Calf": [0, 24, 40, 62, 60]},
             [(0, 0, 0), (0, 0.02, -0.2), (0, -0.62, -0.55), (0, -0.78, -0.62), (0, -0.82, -0.62)]),
    "Slash": (0.7, False, {"Bip001 Pelvis": [(4, 10, 0), (2, -28, 0), (8, 34, 0), (6, 26, 0), (4, 10, 0)], "Bip001 Spine1": [(6, 0, 0), (-8, -30, 0), (18, 34, 0), (12, 22, 0), (6, 0, 0)],
                           "Head": [(-8, -8, 0), (4, 44, 0), (-14, -40, 0), (-12, -26, 0), (-8, -8, 0)], "Bip001 R UpperArm": [(-30, 0, 14), (-150, 0, 40), (-62, 0, -26), (-30, 0, -20), (-30, 0, 14)],
                           "Bip001 R Forearm": [-60, -70, -10, -16, -60], "Bip001 L UpperArm": [(-20, 0, -16), (-50, 0, -30), (24, 0, -30), (14, 0, -24), (-20, 0, -16)], "Bip001 L Forearm": [-50, -60, -40, -40, -50],
                           "Bip001 L Thigh": [-18, -40, -42, -36, -18], "Bip001 L Calf": [24, 50, 44, 40, 24], "Bip001 R Thigh": [4, -4, 24, 20, 4], "Bip001 R Calf": [20, 30, 14, 16, 20]},
              [(0, -0.05, 0), (0, -0.08, -0.04), (0, -0.12, 0.12), (0, -0.1, 0.1), (0, -0.05, 0)]),
    # Draws far back, strikes across and strikes back.
    "Sweep": (1.2, False, {"Bip001 Pelvis": [(4, 10, 0), (0, -44, 0), (-2, -52, 0), (12, 48, 0), (12, 52, 0), (8, -36, 0), (4, 10, 0)],
                           "Bip001 Spine1": [(6, 0, 0), (-12, -38, 0), (-14, -42, 0), (22, 40, 0), (22, 42, 0), (16, -34, 0), (6, 0, 0)],
                           "Head": [(-8, -8, 0), (4, 60, 0), (4, 64, 0), (-20, -50, 0), (-20, -52, 0), (-12, 40, 0), (-8, -8, 0)],
                           "Bip001 R UpperArm": [(-30, 0, 14), (-160, 0, 50), (-166, 0, 54), (-70, 0, -40), (-72, 0, -44), (-80, 0, 66), (-30, 0, 14)],
                           "Bip001 R Forearm": [-60, -80, -84, -6, -6, -14, -60], "Bip001 L UpperArm": [(-20, 0, -16), (-70, 0, -40), (-74, 0, -42), (40, 0, -34), (40, 0, -34), (-10, 0, -50), (-20, 0, -16)],
                           "Bip001 L Forearm": [-50, -70, -70, -40, -40, -50, -50], "Bip001 L Thigh": [-18, -56, -58, -54, -54, -40, -18], "Bip001 L Calf": [24, 70, 72, 56, 56, 44, 24],
                           "Bip001 R Thigh": [4, -8, -8, 34, 34, 16, 4], "Bip001 R Calf": [20, 40, 42, 20, 20, 20, 20]},
              [(0, -0.05, 0), (0, -0.14, -0.08), (0, -0.15, -0.1), (0, -0.18, 0.2), (0, -0.18, 0.2), (0, -0.12, 0.1), (0, -0.05, 0)]),
    # The left hand throws three times.
    "Throw": (1.2, False, {"Bip001 Pelvis": [(4, 0, 0), (2, 26, 0), (4, -20, 0), (2, 26, 0), (4, -20, 0), (2, 26, 0), (4, -20, 0), (4, 0, 0)],
                           "Bip001 Spine1": [(6, 0, 0), (-6, 22, 0), (12, -24, 0), (-6, 22, 0), (12, -24, 0), (-6, 22, 0), (12, -24, 0), (6, 0, 0)],
                           "Head": [(-8, 0, 0), (0, -40, 0), (-8, 36, 0), (0, -40, 0), (-8, 36, 0), (0, -40, 0), (-8, 36, 0), (-8, 0, 0)],
                           "Bip001 L UpperArm": [(-20, 0, -16), (-130, 0, -40), (-84, 0, 16), (-130, 0, -40), (-84, 0, 16), (-130, 0, -40), (-84, 0, 16), (-20, 0, -16)],
                           "Bip001 L Forearm": [-50, -90, -6, -90, -6, -90, -6, -50], "Bip001 R UpperArm": [(-30, 0, 14)], "Bip001 R Forearm": [-60],
                           "Bip001 L Thigh": [(-34, 0, 4)], "Bip001 L Calf": [38], "Bip001 R Thigh": [(6, 0, -8)], "Bip001 R Calf": [30], "Bip001 R Foot": [-22]}, [(0, -0.085, 0)]),
}

# Faces: how the brows rise and turn, the eyes open, and the corners of the mouth go (out, up).
FACES = {"Calm": (0, 0, 1, 0, 0), "Smile": (0.006, 4, 0.82, 0.007, 0.011), "Angry": (-0.011, -20, 0.8, -0.003, -0.006), "Sad": (0.004, 20, 0.85, -0.002, -0.009),
         "Surprised": (0.018, 0, 1.22, -0.008, 0), "Blink": (-0.003, 0, 0.08, 0, 0)}
GRIMACES = ["Calm", "Smile", "Smile", "Blink", "Surprised", "Surprised", "Angry", "Angry", "Blink", "Sad", "Sad", "Calm"]
# Vowels: how far the jaw opens in degrees, and where the corners go.
MOUTHS = {"A": (17, -0.002), "I": (4, 0.009), "U": (6, -0.013), "E": (9, 0.005), "O": (13, -0.011)}
TALK = [(0, 0), (14, -0.002), (6, 0.007), (0, 0), (12, -0.01), (3, 0.004), (16, 0), (5, -0.01), (0, 0), (0, 0), (8, 0.005), (13, -0.004), (0, 0)]


def quaternion(turn):
    """About z first, then x, then y, as angles are written elsewhere."""
    x, y, z = turn if isinstance(turn, tuple) else (turn, 0, 0)
    halves = [math.radians(angle) / 2 for angle in (x, y, z)]
    (sx, sy, sz), (cx, cy, cz) = [math.sin(h) for h in halves], [math.cos(h) for h in halves]
    return [sx * cy * cz + cx * sy * sz, cx * sy * cz - sx * cy * sz, cx * cy * sz - sx * sy * cz, cx * cy * cz + sx * sy * sz]


def rounded(keys, loops, steps):
    """A soft curve through the keys, which are numbers or triples, at so many equal steps."""
    keys = [key if isinstance(key, tuple) else (key, 0, 0) for key in keys]
    count = len(keys) if loops else len(keys) - 1
    if count < 1 or len(keys) == 1:
        return [keys[0]] * 2
    pick = lambda i: keys[i % len(keys)] if loops else keys[min(max(i, 0), len(keys) - 1)]
    values = []
    for step in range(steps + 1):
        place = step / steps * count
        index = min(int(place), count - 1)
        t = place - index
        a, b, c, d = (pick(index + i) for i in (-1, 0, 1, 2))
        values.append(tuple(b[k] + t / 2 * (c[k] - a[k] + t * (2 * a[k] - 5 * b[k] + 4 * c[k] - d[k] + t * (3 * (b[k] - c[k]) + d[k] - a[k]))) for k in range(3)))
    return values


class Clips:
    def __init__(self, glb):
        self.glb, self.made, self.times = glb, [], {}

    def add(self, name, seconds, tracks):
        """Each track: bone, what of it changes, its values at equal steps of the time."""
        samplers, channels = [], []
        for bone, path, values in tracks:
            key = seconds, len(values)
            if key not in self.times:
                self.times[key] = self.glb.add([seconds * i / (len(values) - 1) for i in range(len(values))], "SCALAR", limits=True)
            samplers.append({"input": self.times[key], "output": self.glb.add(values, "VEC4" if path == "rotation" else "VEC3")})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": NUMBER[bone], "path": path}})
        self.made.append({"name": name, "samplers": samplers, "channels": channels})

    def add_all(self):
        for name, (seconds, loops, turns, moves) in BODY_CLIPS.items():
            tracks = [(bone, "rotation", [quaternion(turn) for turn in rounded(keys, loops, 16)]) for bone, keys in turns.items()]
            tracks.append(("Bip001 Pelvis", "translation", [at("Bip001 Pelvis", *move) for move in rounded(moves, loops, 16)]))
            # The wind moves the scarf, from the same pose in each frame.
            tracks += [(f"Ribbon{i}", "rotation", [[0, 0, 0, 1]] * 2) for i in (1, 2, 3, 4)]
            self.add(name, seconds, tracks)
        for name, shape in FACES.items():
            self.add(name, 0.5, self.face([shape] * 2))
        self.add("Grimaces", 6, self.face([FACES[name] for name in GRIMACES]))
        for name, shape in MOUTHS.items():
            self.add(name, 0.5, self.mouth([shape] * 2))
        self.add("Talk", 1.8, self.mouth(TALK))

    @staticmethod
    def face(shapes):
        tracks = []
        for side, x in (("L", 1), ("R", -1)):
            tracks += [("Brow" + side, "translation", [at("Brow" + side, 0, rise) for rise, *_ in shapes]),
                       ("Brow" + side, "rotation", [quaternion((0, 0, -x * turn)) for _, turn, *_ in shapes]),
                       ("Eye" + side, "scale", [[1, eyes, 1] for _, _, eyes, _, _ in shapes]),
                       ("Lip" + side, "translation", [at("Lip" + side, x * out, up) for _, _, _, out, up in shapes])]
        return tracks

    @staticmethod
    def mouth(shapes):
        """The corners go down with the jaw, a little."""
        lips = [("Lip" + side, "translation", [at("Lip" + side, x * out, -0.0006 * opening) for opening, out in shapes]) for side, x in (("L", 1), ("R", -1))]
        return [("Jaw", "rotation", [quaternion(opening) for opening, _ in shapes]), *lips]


def local(bone):
    parent = next(parent for name, parent, _ in BONES if name == bone)
    return [a - b for a, b in zip(PLACE[bone], PLACE[parent] if parent else (0, 0, 0))]


def at(bone, x, y, z=0):
    """Where a bone stands in its parent when it is moved so far from its place."""
    return [a + b for a, b in zip(local(bone), (x, y, z))]


def make_person(path, parts):
    """The parts by name, each with its colour."""
    glb = Glb()
    binds = glb.add([[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1] for _, _, (x, y, z) in BONES], "MAT4")
    nodes = []
    for name, _, _ in BONES:
        children = [i for i, (_, parent, _) in enumerate(BONES) if parent == name]
        nodes.append({"name": name, "translation": local(name)} | ({"children": children} if children else {}))
    meshes, materials = [], []
    for name, (part, color) in parts.items():
        attributes = {
            "POSITION": glb.add(part.positions, "VEC3", limits=True),
            "NORMAL": glb.add(smooth_normals(part.positions, part.indices), "VEC3"),
            "COLOR_0": glb.add(part.colors, "VEC4", Glb.UBYTE, True),
            "JOINTS_0": glb.add(part.joints, "VEC4", Glb.UBYTE),
            "WEIGHTS_0": glb.add(part.weights, "VEC4"),
        }
        nodes.append({"name": name, "mesh": len(meshes), "skin": 0})
        meshes.append({"name": name, "primitives": [{"attributes": attributes, "indices": glb.add(part.indices, "SCALAR", Glb.USHORT), "material": len(materials)}]})
        materials.append({"name": name, "pbrMetallicRoughness": {"baseColorFactor": [*color, 1]}})
    clips = Clips(glb)
    clips.add_all()
    glb.json.update(meshes=meshes, materials=materials, skins=[{"joints": list(range(len(BONES))), "inverseBindMatrices": binds}], nodes=nodes,
                    scenes=[{"nodes": [0, *range(len(BONES), len(nodes))]}], scene=0, animations=clips.made)
    glb.write(path)


def make_anna(path):
    make_person(path, {"Hair": (hair(True), (0.93, 0.73, 0.4)), "Face": (face(), (1, 1, 1)), "Body": (clothes(0.165, 0.122, 0.74), (0.27, 0.45, 0.75)),
                       "Scarf": (scarf(), (0.86, 0.26, 0.24)), "Sabre": (sabre(), (0.8, 0.84, 0.9))})


def make_ben(path):
    make_person(path, {"Hair": (hair(False), (0.42, 0.26, 0.16)), "Face": (face(), (0.84, 0.71, 0.62)), "Body": (clothes(0.19, 0.142, 0.82), (0.3, 0.55, 0.4)),
                       "Scarf": (scarf(), (0.95, 0.76, 0.3)), "Sabre": (sabre(), (0.8, 0.84, 0.9))})


FILES = {
    "Model/Anna.glb": make_anna,
    "Model/Ben.glb": make_ben,
}
