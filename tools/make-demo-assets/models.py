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


FILES = {
    "Model/Box.glb": make_box,
}
