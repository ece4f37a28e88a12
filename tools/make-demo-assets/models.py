"""Models, as binary glTF."""
import json
import math
import struct


def normalized(v):
    length = math.sqrt(sum(x * x for x in v)) or 1
    return [x / length for x in v]


class Glb:
    """Collects the parts of a binary glTF file."""

    FLOAT, USHORT, UBYTE = 5126, 5123, 5121

    def __init__(self):
        self.blob = b""
        self.json = {"asset": {"version": "2.0"}, "buffers": [{}], "bufferViews": [], "accessors": []}

    def add(self, rows, kind, component=FLOAT, normalized=False, limits=False):
        code = {self.FLOAT: "f", self.USHORT: "H", self.UBYTE: "B"}[component]
        flat = [x for row in rows for x in (row if isinstance(row, (list, tuple)) else [row])]
        data = struct.pack("<%d%s" % (len(flat), code), *flat)
        self.json["bufferViews"].append({"buffer": 0, "byteOffset": len(self.blob), "byteLength": len(data)})
        self.blob += data + b"\0" * (-len(data) % 4)
        accessor = {"bufferView": len(self.json["bufferViews"]) - 1, "componentType": component, "count": len(rows), "type": kind}
        if normalized:
            accessor["normalized"] = True
        if limits:
            columns = list(zip(*[row if isinstance(row, (list, tuple)) else [row] for row in rows]))
            accessor["min"], accessor["max"] = [min(c) for c in columns], [max(c) for c in columns]
        self.json["accessors"].append(accessor)
        return len(self.json["accessors"]) - 1

    def write(self, path):
        self.json["buffers"][0]["byteLength"] = len(self.blob)
        text = json.dumps(self.json, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        chunks = struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(self.blob), b"BIN\0") + self.blob
        path.write_bytes(struct.pack("<4sII", b"glTF", 2, 12 + len(chunks)) + chunks)


def make_box(path):
    positions, normals, uvs, indices = [], [], [], []
    for axis in range(3):
        for sign in (-1, 1):
            normal = [0, 0, 0]
            normal[axis] = sign
            up = [0, 1, 0] if axis != 1 else [0, 0, -sign]
            right = [up[1] * normal[2] - up[2] * normal[1], up[2] * normal[0] - up[0] * normal[2], up[0] * normal[1] - up[1] * normal[0]]
            first = len(positions)
            for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
                positions.append([(normal[i] + right[i] * x + up[i] * y) / 2 for i in range(3)])
                normals.append(normal)
                uvs.append([(x + 1) / 2, (1 - y) / 2])
            indices += [first, first + 1, first + 2, first, first + 2, first + 3]
    glb = Glb()
    attributes = {"POSITION": glb.add(positions, "VEC3", limits=True), "NORMAL": glb.add(normals, "VEC3"), "TEXCOORD_0": glb.add(uvs, "VEC2")}
    glb.json.update(
        meshes=[{"name": "Box", "primitives": [{"attributes": attributes, "indices": glb.add(indices, "SCALAR", Glb.USHORT)}]}],
        nodes=[{"name": "Box", "mesh": 0}],
        scenes=[{"nodes": [0]}],
        scene=0,
    )
    glb.write(path)


# name, parent, place in the world
BONES = [
    ("Hips", None, (0, 0.95, 0)),
    ("Chest", "Hips", (0, 1.15, 0)),
    ("Head", "Chest", (0, 1.5, 0)),
    ("ArmL", "Chest", (0.215, 1.4, 0)),
    ("HandL", "ArmL", (0.215, 1.12, 0)),
    ("ArmR", "Chest", (-0.215, 1.4, 0)),
    ("HandR", "ArmR", (-0.215, 1.12, 0)),
    ("LegL", "Hips", (0.1, 0.92, 0)),
    ("FootL", "LegL", (0.1, 0.5, 0)),
    ("LegR", "Hips", (-0.1, 0.92, 0)),
    ("FootR", "LegR", (-0.1, 0.5, 0)),
]
NUMBER = {name: i for i, (name, _, _) in enumerate(BONES)}
SKIN, SHIRT, TROUSERS, SHOES, HAIR = (235, 190, 155), (60, 110, 190), (70, 70, 90), (60, 40, 30), (90, 55, 30)


def make_figure(path):
    positions, normals, colors, joints, weights, indices = [], [], [], [], [], []
    sides = 12

    def tube(rings):
        """Each ring: middle, half widths in x and z, colour, {bone: weight}."""
        first = len(positions)
        rings = [(rings[0][0], 0.001, 0.001) + rings[0][3:]] + rings + [(rings[-1][0], 0.001, 0.001) + rings[-1][3:]]
        for number, (middle, wide, deep, color, follows) in enumerate(rings):
            before, after = rings[max(number - 1, 0)], rings[min(number + 1, len(rings) - 1)]
            rise = after[0][1] - before[0][1]
            slope = (after[1] - before[1]) / (abs(rise) + 0.02) * (1 if rise >= 0 else -1)
            for side in range(sides):
                turn = 2 * math.pi * side / sides
                x, z = math.cos(turn), math.sin(turn)
                positions.append([middle[0] + x * wide, middle[1], middle[2] + z * deep])
                normals.append(normalized([x, -slope, z]))
                colors.append(list(color) + [255])
                pairs = (list(follows.items()) + [("Hips", 0)] * 4)[:4]
                joints.append([NUMBER[bone] for bone, _ in pairs])
                weights.append([weight for _, weight in pairs])
        for ring in range(len(rings) - 1):
            upwards = rings[ring + 1][0][1] >= rings[ring][0][1]
            for side in range(sides):
                a, b = first + ring * sides + side, first + ring * sides + (side + 1) % sides
                corners = [a, a + sides, b, b, a + sides, b + sides]
                indices.extend(corners if upwards else corners[::-1])

    def limb(x, top, middle, bottom, thick, color, upper, lower, end):
        rings = []
        for step in range(9):
            y = top + (bottom - top) * step / 8
            share = min(max((middle + 0.06 - y) / 0.12, 0), 1)
            rings.append(((x, y, 0), thick * (1 - 0.035 * step), thick * (1 - 0.035 * step), color if step < 7 else end, {upper: 1 - share, lower: share}))
        tube(rings[::-1])

    tube([((0, 0.86, 0), 0.15, 0.1, TROUSERS, {"Hips": 1}), ((0, 0.98, 0), 0.16, 0.11, TROUSERS, {"Hips": 1}),
          ((0, 1.0, 0), 0.155, 0.105, SHIRT, {"Hips": 0.8, "Chest": 0.2}), ((0, 1.12, 0), 0.15, 0.1, SHIRT, {"Hips": 0.4, "Chest": 0.6}),
          ((0, 1.3, 0), 0.19, 0.12, SHIRT, {"Chest": 1}), ((0, 1.42, 0), 0.19, 0.11, SHIRT, {"Chest": 1}), ((0, 1.47, 0), 0.08, 0.07, SHIRT, {"Chest": 1})])
    tube([((0, 1.45, 0), 0.05, 0.05, SKIN, {"Chest": 0.5, "Head": 0.5}), ((0, 1.52, 0), 0.055, 0.06, SKIN, {"Head": 1})]
         + [((0, 1.64 - 0.13 * math.cos(a), 0), 0.11 * math.sin(a), 0.12 * math.sin(a), SKIN if a < 1.9 else HAIR, {"Head": 1})
            for a in (0.5, 0.9, 1.3, 1.7, 1.95, 2.4, 2.8)])
    for x, y, z, wide, high, color in ((0.042, 1.645, 0.106, 0.016, 0.024, HAIR), (-0.042, 1.645, 0.106, 0.016, 0.024, HAIR),
                                       (0, 1.61, 0.112, 0.014, 0.02, SKIN), (0, 1.575, 0.094, 0.03, 0.006, (190, 100, 90))):
        tube([((x, y - high * math.cos(a), z), wide * math.sin(a), 0.016 * math.sin(a), color, {"Head": 1}) for a in (0.6, 1.57, 2.54)])
    for side, x in (("L", 1), ("R", -1)):
        limb(0.215 * x, 1.44, 1.12, 0.82, 0.055, SHIRT, "Arm" + side, "Hand" + side, SKIN)
        limb(0.1 * x, 0.94, 0.5, 0.05, 0.085, TROUSERS, "Leg" + side, "Foot" + side, SHOES)
        tube([((0.1 * x, 0, 0.05), 0.055, 0.12, SHOES, {"Foot" + side: 1}), ((0.1 * x, 0.06, 0.04), 0.05, 0.1, SHOES, {"Foot" + side: 1})])

    glb = Glb()
    attributes = {
        "POSITION": glb.add(positions, "VEC3", limits=True),
        "NORMAL": glb.add(normals, "VEC3"),
        "COLOR_0": glb.add(colors, "VEC4", Glb.UBYTE, True),
        "JOINTS_0": glb.add(joints, "VEC4", Glb.UBYTE),
        "WEIGHTS_0": glb.add(weights, "VEC4"),
    }
    binds = [[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -place[0], -place[1], -place[2], 1] for _, _, place in BONES]
    nodes = []
    for name, parent, place in BONES:
        base = BONES[NUMBER[parent]][2] if parent else (0, 0, 0)
        node = {"name": name, "translation": [a - b for a, b in zip(place, base)]}
        children = [i for i, bone in enumerate(BONES) if bone[1] == name]
        if children:
            node["children"] = children
        nodes.append(node)
    nodes.append({"name": "Body", "mesh": 0, "skin": 0})

    def clip(name, seconds, turns, bob):
        """Turns are degrees about x at equal steps of the time."""
        samplers, channels = [], []

        def channel(bone, path, values, kind):
            times = glb.add([seconds * i / (len(values) - 1) for i in range(len(values))], "SCALAR", limits=True)
            samplers.append({"input": times, "output": glb.add(values, kind)})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": NUMBER[bone], "path": path}})

        for bone, angles in turns.items():
            halves = [math.radians(angle) / 2 for angle in angles]
            channel(bone, "rotation", [[math.sin(h), 0, 0, math.cos(h)] for h in halves], "VEC4")
        channel("Hips", "translation", [[0, 0.95 + y, 0] for y in bob], "VEC3")
        return {"name": name, "samplers": samplers, "channels": channels}

    walk = {
        "LegL": [-28, 0, 26, 0, -28], "LegR": [26, 0, -28, 0, 26],
        "FootL": [5, 5, 15, 50, 5], "FootR": [15, 50, 5, 5, 15],
        "ArmL": [28, 0, -28, 0, 28], "ArmR": [-28, 0, 28, 0, -28],
        "HandL": [-15, -20, -35, -20, -15], "HandR": [-35, -20, -15, -20, -35],
        "Chest": [4, 2, 4, 2, 4],
    }
    idle = {"Chest": [0, 2, 0], "Head": [0, -2, 0], "ArmL": [0, 3, 0], "ArmR": [0, 3, 0], "HandL": [-10, -14, -10], "HandR": [-10, -14, -10]}
    animations = [clip("Walk", 1.0, walk, [-0.03, 0, -0.03, 0, -0.03]), clip("Idle", 3.0, idle, [0, -0.005, 0])]
    glb.json.update(
        meshes=[{"name": "Figure", "primitives": [{"attributes": attributes, "indices": glb.add(indices, "SCALAR", Glb.USHORT)}]}],
        skins=[{"joints": list(range(len(BONES))), "inverseBindMatrices": glb.add(binds, "MAT4")}],
        nodes=nodes,
        scenes=[{"nodes": [0, len(nodes) - 1]}],
        scene=0,
        animations=animations,
    )
    glb.write(path)


FILES = {
    "Model/Box.glb": make_box,
    "Model/Figure.glb": make_figure,
}
