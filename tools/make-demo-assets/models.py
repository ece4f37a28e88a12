"""Models, as binary glTF."""
import json
import math
import struct


def normalized(v):
    length = math.sqrt(sum(x * x for x in v)) or 1
    return [x / length for x in v]


def minus(a, b):
    return [x - y for x, y in zip(a, b)]


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def smooth_normals(positions, indices):
    """One for each position; corners that lie in one place share theirs."""
    places, sums = [tuple(round(x, 5) for x in position) for position in positions], {}
    for i in range(0, len(indices), 3):
        corners = indices[i:i + 3]
        a, b, c = (positions[corner] for corner in corners)
        normal = cross(minus(b, a), minus(c, a))
        for corner in corners:
            total = sums.setdefault(places[corner], [0, 0, 0])
            for k in range(3):
                total[k] += normal[k]
    return [normalized(sums.get(place, [0, 1, 0])) for place in places]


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


def write_mesh(glb, path, attributes, indices, **more):
    glb.json.update(
        meshes=[{"name": path.stem, "primitives": [{"attributes": attributes, "indices": glb.add(indices, "SCALAR", Glb.USHORT)}]}],
        nodes=[{"name": path.stem, "mesh": 0}],
        scenes=[{"nodes": [0]}],
        scene=0,
        **more,
    )
    glb.write(path)


def make_box(path):
    """Light maps lie on it as seen from above."""
    positions, normals, uvs, indices = [], [], [], []
    for axis in range(3):
        for sign in (-1, 1):
            normal = [0, 0, 0]
            normal[axis] = sign
            up = [0, 1, 0] if axis != 1 else [0, 0, -sign]
            right = cross(up, normal)
            first = len(positions)
            for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
                positions.append([(normal[i] + right[i] * x + up[i] * y) / 2 for i in range(3)])
                normals.append(normal)
                uvs.append([(x + 1) / 2, (1 - y) / 2])
            indices += [first, first + 1, first + 2, first, first + 2, first + 3]
    glb = Glb()
    attributes = {"POSITION": glb.add(positions, "VEC3", limits=True), "NORMAL": glb.add(normals, "VEC3"), "TEXCOORD_0": glb.add(uvs, "VEC2"),
                  "TEXCOORD_1": glb.add([[0.5 - x, 0.5 - z] for x, _, z in positions], "VEC2")}
    write_mesh(glb, path, attributes, indices)


def make_squares(path, turns):
    """Upright ones through each other, with their pictures as seen by whoever looks along z."""
    positions, uvs, indices = [], [], []
    for turn in turns:
        first = len(positions)
        for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
            positions.append([x / 2 * (1 - turn), y / 2, x / 2 * turn])
            uvs.append([(1 - x) / 2, (1 - y) / 2])
        indices += [first, first + 2, first + 1, first, first + 3, first + 2]
    glb = Glb()
    write_mesh(glb, path, {"POSITION": glb.add(positions, "VEC3", limits=True), "TEXCOORD_0": glb.add(uvs, "VEC2")}, indices)


def make_rocket(path):
    """A small one whose clip "Rise" takes its "Head" up on a crooked way."""
    glb = Glb()
    size = 0.03
    positions = [[0, size, 0], [size, -size, 0], [-size, -size, size], [-size, -size, -size]]
    attributes = {"POSITION": glb.add(positions, "VEC3", limits=True), "NORMAL": glb.add([normalized(p) for p in positions], "VEC3")}
    times = [i / 20 for i in range(21)]
    way = [[0.25 * math.sin(t * 9) * t, 7 * t * (2 - t), 0.2 * math.cos(t * 7) * t] for t in times]
    rise = {"name": "Rise", "samplers": [{"input": glb.add(times, "SCALAR", limits=True), "output": glb.add(way, "VEC3")}],
            "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}}]}
    glb.json.update(
        meshes=[{"name": "Head", "primitives": [{"attributes": attributes, "indices": glb.add([0, 1, 2, 0, 2, 3, 0, 3, 1, 1, 3, 2], "SCALAR", Glb.USHORT)}]}],
        nodes=[{"name": "Rocket", "children": [1]}, {"name": "Head", "mesh": 0}],
        scenes=[{"nodes": [0]}],
        scene=0,
        animations=[rise],
    )
    glb.write(path)


def make_cards(path):
    """Holders for a large card and ten small ones. The clip "Turn" turns them round once, the small ones one after another."""
    glb = Glb()
    nodes, samplers, channels = [{"name": "Cards", "children": []}], [], []
    steps = [i / 10 for i in range(11)]
    turns = [[0, math.sin(t * math.pi), 0, math.cos(t * math.pi)] for t in (s * s * (3 - 2 * s) for s in steps)]
    values = glb.add(turns, "VEC4")
    for card in range(11):
        start = 0 if card == 0 else 1.6 + 0.12 * card
        # It waits until then.
        times = glb.add([start + 0.6 * s for s in steps], "SCALAR", limits=True)
        first = len(nodes)
        nodes[0]["children"].append(first)
        nodes += [{"name": f"Place{card}", "children": [first + 1]}, {"name": f"Pos{card}", "children": [first + 2]},
                  {"name": f"Scale{card}", "children": [first + 3, first + 4]}, {"name": f"Turn{card}"}, {"name": f"Flip{card}"}]
        samplers.append({"input": times, "output": values})
        channels += [{"sampler": card, "target": {"node": first + n, "path": "rotation"}} for n in (3, 4)]
    glb.json.update(nodes=nodes, scenes=[{"nodes": [0]}], scene=0, animations=[{"name": "Turn", "samplers": samplers, "channels": channels}])
    glb.write(path)


FILES = {
    "Model/Cards.glb": make_cards,
    "Model/Box.glb": make_box,
    "Model/Cross.glb": lambda path: make_squares(path, (0, 1)),
    "Model/Square.glb": lambda path: make_squares(path, (0,)),
    "Model/Rocket.glb": make_rocket,
}
