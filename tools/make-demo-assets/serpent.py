"""A sea serpent: one skin over a row of bones, and the clip in which it swims."""
import math

from models import Glb, smooth_normals
from pictures import mix, write_png

BONES, RINGS, SIDES, LENGTH = 14, 168, 36, 9.0
SECONDS, STEPS = 3.2, 16


def smooth(low, high, x):
    x = min(max((x - low) / (high - low), 0), 1)
    return x * x * (3 - 2 * x)


def bump(x, middle, width):
    return math.exp(-((x - middle) / width) ** 2)


def radius(s):
    """From the tail at 0 to the nose at 1."""
    body = 0.05 + 0.37 * smooth(0, 0.45, s) - 0.17 * smooth(0.5, 0.86, s)
    return (body + 0.13 * bump(s, 0.915, 0.03)) * math.sqrt(max(1 - smooth(0.93, 1.0, s) ** 2 * 0.98, 0))


def skin(s, turn):
    """A point of the surface around the spine; the turn goes from the belly over the left side."""
    up, side = -math.cos(turn), math.sin(turn)
    r = radius(s)
    wide, high = r, r * (1 - 0.35 * smooth(0.9, 1, s))
    # A comb of spikes runs along the back, and a tail fin ends it.
    ridge = max(up, 0) ** 24
    spikes = abs((s * 26) % 1 - 0.5) * 2
    comb = ridge * (0.07 + 0.2 * spikes) * smooth(0.04, 0.2, s) * (1 - smooth(0.86, 0.93, s))
    fin = 0.42 * bump(s, 0.03, 0.035) * abs(up) ** 6
    # Eyes and brows.
    eye = 0.06 * bump(s, 0.925, 0.011) * bump(abs(side), 0.86, 0.25) * (up > 0)
    x, y = side * (wide + eye), up * (high + eye)
    return x, y + comb + math.copysign(fin, up)


def wave(z, share):
    """How high the spine goes there, and how steep it is; the head rests."""
    calm = 1 - smooth(0.35, 1, z / LENGTH)
    phase = 2 * math.pi * (z / 4.6 + share)
    return 0.1 + 0.55 * (0.25 + 0.75 * calm) * math.sin(phase)


def make_serpent(path):
    positions, uvs, joints, weights, indices = [], [], [], [], []
    for ring in range(RINGS + 1):
        s = ring / RINGS
        along = s * (BONES - 1)
        bone = min(int(along), BONES - 2)
        share = smooth(0, 1, along - bone)
        for side in range(SIDES):
            x, y = skin(s, 2 * math.pi * side / SIDES)
            positions.append([x, y, s * LENGTH])
            # Both sides show the same half of the picture: without a seam nothing tears.
            uvs.append([1 - abs(2 * side / SIDES - 1), 1 - s])
            joints.append([bone, bone + 1, 0, 0])
            weights.append([1 - share, share, 0, 0])
    for ring in range(RINGS):
        for side in range(SIDES):
            a, b = ring * SIDES + side, ring * SIDES + (side + 1) % SIDES
            c, d = b + SIDES, a + SIDES
            indices += [a, c, b, a, d, c]
    glb = Glb()
    attributes = {
        "POSITION": glb.add(positions, "VEC3", limits=True), "NORMAL": glb.add(smooth_normals(positions, indices), "VEC3"),
        "TEXCOORD_0": glb.add(uvs, "VEC2"), "JOINTS_0": glb.add(joints, "VEC4", Glb.UBYTE), "WEIGHTS_0": glb.add(weights, "VEC4"),
    }
    places = [i / (BONES - 1) * LENGTH for i in range(BONES)]
    binds = glb.add([[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, -z, 1] for z in places], "MAT4")
    times = glb.add([SECONDS * i / STEPS for i in range(STEPS + 1)], "SCALAR", limits=True)
    samplers, channels = [], []

    def track(bone, what, values):
        samplers.append({"input": times, "output": glb.add(values, "VEC4" if what == "rotation" else "VEC3")})
        channels.append({"sampler": len(samplers) - 1, "target": {"node": bone + 1, "path": what}})

    for i, z in enumerate(places):
        shares = [step / STEPS for step in range(STEPS + 1)]
        track(i, "translation", [[0, wave(z, share), z] for share in shares])
        halves = [-math.atan((wave(z + 0.1, share) - wave(z - 0.1, share)) / 0.2) / 2 for share in shares]
        track(i, "rotation", [[math.sin(half), 0, 0, math.cos(half)] for half in halves])
    glb.json.update(
        meshes=[{"name": "Serpent_Body", "primitives": [{"attributes": attributes, "indices": glb.add(indices, "SCALAR", Glb.USHORT)}]}],
        skins=[{"joints": list(range(1, BONES + 1)), "inverseBindMatrices": binds}],
        nodes=[{"name": "Spine", "children": list(range(1, BONES + 1))}]
        + [{"name": f"Bone{i + 1}", "translation": [0, 0, z]} for i, z in enumerate(places)] + [{"name": "Serpent_Body", "mesh": 0, "skin": 0}],
        scenes=[{"nodes": [0, BONES + 1]}], scene=0, animations=[{"name": "Swim", "samplers": samplers, "channels": channels}])
    glb.write(path)


def scales(x, y, width=256, height=1024):
    """From the belly on the left to the back on the right, the nose at the top."""
    u, s = (x + 0.5) / width, 1 - (y + 0.5) / height
    up = -math.cos(math.pi * u)
    row = s * 110
    place = (u * 22 + (int(row) % 2) / 2) % 1 - 0.5, row % 1
    edge = smooth(0.34, 0.5, math.hypot(place[0], place[1] * 0.55))
    back = mix((34, 118, 112), (24, 74, 96), 0.5 + 0.5 * math.sin(s * 60 + 3 * math.sin(u * 6)))
    color = mix(mix((232, 214, 150), (206, 176, 110), (s * 90) % 1), mix(back, (14, 40, 58), edge * 0.7), smooth(-0.55, -0.3, up))
    color = mix(color, mix((236, 116, 62), (250, 196, 90), abs((s * 26) % 1 - 0.5) * 2), smooth(0.93, 0.97, up) * (1 - smooth(0.88, 0.93, s)))
    # The corner of the mouth, and the eyes.
    color = mix(color, (90, 26, 32), bump(up, -0.32, 0.05) * smooth(0.93, 0.94, s))
    if up > 0:
        eye = math.hypot((s - 0.925) / 0.011, (up - 0.52) / 0.2)
        for reach, shade in ((1.15, (20, 34, 40)), (0.95, (250, 232, 120)), (0.5, (16, 16, 24))):
            color = mix(color, shade, 1 - smooth(reach - 0.08, reach, eye))
    return [int(c) for c in color]


FILES = {
    "Model/Serpent.glb": make_serpent,
    "Texture/Serpent.png": lambda path: write_png(path, 256, scales, 1024),
}
