"""What stands in the scenes: plain coloured shapes, put together to houses, trees and fountains."""
import math
import random

from models import Glb, cross, minus, normalized, write_mesh


def dot(a, b):
    return sum(x * y for x, y in zip(a, b))


def tint(color, factor):
    return [min(255, int(c * factor)) for c in color[:3]] + [255]


class Shape:
    """Triangles with a colour at each corner. Heights are metres above the ground, near which everything is darker."""

    def __init__(self):
        self.positions, self.normals, self.colors, self.indices = [], [], [], []
        self.chance = random.Random(7)

    def corner(self, place, normal, color):
        self.positions.append(list(place))
        self.normals.append(normalized(normal))
        self.colors.append(tint(color, 0.72 + 0.28 * min(max(place[1], 0) / 0.9, 1)))
        return len(self.positions) - 1

    def triangle(self, a, b, c):
        """Faces where its normals point."""
        turn = cross(minus(self.positions[b], self.positions[a]), minus(self.positions[c], self.positions[a]))
        self.indices += [a, b, c] if dot(turn, self.normals[a]) > 0 else [a, c, b]

    def face(self, places, outwards, color):
        corners = [self.corner(place, outwards, color) for place in places]
        for i in range(1, len(corners) - 1):
            self.triangle(corners[0], corners[i], corners[i + 1])

    def box(self, middle, size, color, turn=0):
        """The middle of its bottom, and degrees about the vertical."""
        sine, cosine = math.sin(math.radians(turn)), math.cos(math.radians(turn))

        def place(x, y, z):
            x, z = x * size[0] / 2, z * size[2] / 2
            return middle[0] + x * cosine + z * sine, middle[1] + y * size[1], middle[2] - x * sine + z * cosine

        for x, z in ((1, 0), (-1, 0), (0, 1), (0, -1)):
            ends = [(x or side, z or side) for side in (-1, 1)]
            (a, b), (c, d) = ends
            outwards = (x * cosine + z * sine, 0, -x * sine + z * cosine)
            self.face([place(a, 0, b), place(c, 0, d), place(c, 1, d), place(a, 1, b)], outwards, color)
        self.face([place(x, 1, z) for x, z in ((-1, -1), (1, -1), (1, 1), (-1, 1))], (0, 1, 0), tint(color, 1.08))
        self.face([place(x, 0, z) for x, z in ((-1, -1), (1, -1), (1, 1), (-1, 1))], (0, -1, 0), color)

    def lathe(self, middle, profile, sides=20):
        """Turned about the vertical. The profile goes from one end to the other: (radius, height, colour)."""
        for (low, bottom, color), (high, top, _) in zip(profile, profile[1:]):
            rings = []
            for radius, height in ((low, bottom), (high, top)):
                ring = []
                for side in range(sides + 1):
                    turn = 2 * math.pi * side / sides
                    x, z = math.cos(turn), math.sin(turn)
                    slope = (top - bottom, low - high)
                    ring.append(self.corner((middle[0] + x * radius, middle[1] + height, middle[2] + z * radius),
                                            (x * slope[0], slope[1], z * slope[0]), color))
                rings.append(ring)
            for side in range(sides):
                a, b, c, d = rings[0][side], rings[0][side + 1], rings[1][side + 1], rings[1][side]
                self.triangle(a, b, c)
                self.triangle(a, c, d)

    def leaves(self, middle, radius, color):
        """A round bush that is light at its top."""
        rows, sides = 7, 12
        bumps = [[1 + self.chance.uniform(-0.12, 0.12) for _ in range(sides)] for _ in range(rows + 1)]
        ring = []
        for row in range(rows + 1):
            up = math.pi * row / rows
            for side in range(sides):
                around = 2 * math.pi * (side + row % 2 / 2) / sides
                way = (math.sin(up) * math.cos(around), -math.cos(up), math.sin(up) * math.sin(around))
                far = radius * bumps[row][side]
                place = [m + w * far for m, w in zip(middle, way)]
                ring.append(self.corner(place, way, tint(color, 0.8 + 0.35 * (way[1] + 1) / 2 + self.chance.uniform(-0.05, 0.05))))
        for row in range(rows):
            for side in range(sides):
                a, b = ring[row * sides + side], ring[row * sides + (side + 1) % sides]
                c, d = ring[(row + 1) * sides + side], ring[(row + 1) * sides + (side + 1) % sides]
                for corners in ((a, b, c), (b, d, c)):
                    self.triangle(*corners)

    def write(self, path):
        glb = Glb()
        attributes = {
            "POSITION": glb.add(self.positions, "VEC3", limits=True),
            "NORMAL": glb.add(self.normals, "VEC3"),
            "COLOR_0": glb.add(self.colors, "VEC4", Glb.UBYTE, True),
        }
        write_mesh(glb, path, attributes, self.indices)


STONE, PLASTER, WOOD, TILE = (176, 166, 150), (236, 222, 196), (122, 82, 52), (190, 98, 66)
GREEN, GLOW, WATER, IRON = (98, 146, 72), (255, 222, 150), (120, 190, 214), (70, 72, 84)


def make_tree(path):
    tree = Shape()
    tree.lathe((0, 0, 0), [(0.22, 0, WOOD), (0.14, 0.5, WOOD), (0.1, 2.2, WOOD)], 9)
    for x, y, z, radius in ((0, 2.9, 0, 0.95), (0.7, 2.5, 0.2, 0.65), (-0.65, 2.45, -0.2, 0.7), (0.1, 2.4, 0.7, 0.6), (0, 2.45, -0.7, 0.6)):
        tree.leaves((x, y, z), radius, GREEN)
    tree.write(path)


def make_fountain(path):
    fountain = Shape()
    fountain.lathe((0, 0, 0), [(1.25, 0, STONE), (1.25, 0.12, STONE), (1.1, 0.12, STONE), (1.1, 0.5, STONE), (1.22, 0.56, STONE),
                               (1.22, 0.64, STONE), (1, 0.64, STONE), (0.98, 0.5, WATER), (0, 0.5, WATER)], 28)
    fountain.lathe((0, 0, 0), [(0.26, 0.4, STONE), (0.13, 0.7, STONE), (0.12, 1.05, STONE), (0.5, 1.25, STONE), (0.52, 1.32, STONE),
                               (0.44, 1.3, WATER), (0, 1.28, WATER)], 20)
    fountain.write(path)


def make_lantern(path):
    lantern = Shape()
    lantern.lathe((0, 0, 0), [(0.16, 0, IRON), (0.14, 0.12, IRON), (0.045, 0.2, IRON), (0.04, 2.05, IRON), (0.14, 2.12, IRON), (0.14, 2.16, IRON)], 10)
    lantern.lathe((0, 2.16, 0), [(0.09, 0, GLOW), (0.13, 0.26, GLOW)], 6)
    lantern.lathe((0, 2.42, 0), [(0.19, 0, IRON), (0.02, 0.16, IRON), (0, 0.24, IRON)], 6)
    lantern.write(path)


def window(house, x, y, z, lit):
    house.box((x, y - 0.08, z), (1.0, 0.08, 0.2), STONE)
    house.box((x, y, z), (0.8, 1.1, 0.08), WOOD)
    for side in (-1, 1):
        house.box((x + side * 0.18, y + 0.08, z - 0.03), (0.28, 0.94, 0.06), GLOW if lit else (116, 150, 176))
        house.box((x + side * 0.6, y, z - 0.02), (0.36, 1.1, 0.06), (78, 124, 130))


def make_inn(path):
    """Its front faces the camera, its door stands over the middle."""
    inn = Shape()
    inn.box((0, 0, 1.5), (9.4, 5, 3), PLASTER)
    inn.box((0, 0, 1.47), (9.5, 0.6, 3.05), STONE)
    inn.box((0, 2.62, -0.03), (9.5, 0.14, 0.1), WOOD)
    for x in (-4.65, -1.6, 1.6, 4.65):
        inn.box((x, 0.6, -0.02), (0.16, 4.4, 0.1), WOOD)
    inn.box((0, 0, -0.06), (1.5, 2.4, 0.16), STONE)
    inn.box((0, 0, -0.1), (1.15, 2.15, 0.14), (96, 60, 40))
    inn.box((0, 0, -0.45), (1.9, 0.14, 0.8), STONE)
    for x, y, lit in ((-3.1, 1.1, True), (3.1, 1.1, False), (-3.1, 3.3, False), (0, 3.3, True), (3.1, 3.3, True)):
        window(inn, x, y, -0.03, lit)
    # The roof, in rows of tiles.
    rows = 9
    for row in range(rows):
        low, high = row / rows, (row + 1) / rows
        for side in (-1, 1):
            def edge(part, lift):
                return [(x, 4.85 + 2.1 * part + lift, 1.5 + side * 2.1 * (1 - part)) for x in (-5.1, 5.1)]

            inn.face(edge(low, 0.08) + edge(high, 0)[::-1], (0, 1, side), tint(TILE, 0.94 + 0.1 * (row % 2)))
            inn.face(edge(low, -0.04) + edge(low, 0.08)[::-1], (0, 0, side), tint(TILE, 0.8))
    for x in (-4.7, 4.7):
        inn.face([(x, 5, 0), (x, 5, 3), (x, 6.5, 1.5)], (x, 0, 0), PLASTER)
    inn.box((2.6, 5.6, 1.9), (0.7, 1.9, 0.7), STONE)
    inn.write(path)


def make_wall(path):
    """Four metres of it, along x, with a plant at its foot."""
    wall = Shape()
    wall.box((0, 0, 0), (4, 2.04, 0.34), tint(STONE, 0.7))
    first = len(wall.normals)
    for row in range(6):
        x = -2
        while x < 2:
            wide = min(wall.chance.uniform(0.45, 0.9), 2 - x)
            wall.box((x + wide / 2, row * 0.34, 0), (wide - 0.015, 0.33, 0.4 + wall.chance.uniform(0, 0.05)), tint(STONE, wall.chance.uniform(0.86, 1.05)))
            x += wide
    # The joints are as light as the side that they are in: on a wall in the shade, they would catch the sun.
    for corner in range(first, len(wall.normals)):
        wall.normals[corner] = [0, 0, math.copysign(1, wall.positions[corner][2])]
    wall.box((0, 2.04, 0), (4.02, 0.12, 0.56), tint(TILE, 0.95))
    for _ in range(9):
        wall.leaves((wall.chance.uniform(-1.8, 1.8), wall.chance.uniform(0.1, 0.4), -0.38), wall.chance.uniform(0.2, 0.34), tint(GREEN, wall.chance.uniform(0.8, 1.1)))
    wall.write(path)


def make_grass(path):
    """A square metre of it."""
    grass = Shape()
    for _ in range(160):
        x, z, turn = grass.chance.uniform(-0.5, 0.5), grass.chance.uniform(-0.5, 0.5), grass.chance.uniform(0, math.pi)
        height, lean = grass.chance.uniform(0.22, 0.5), grass.chance.uniform(-0.1, 0.1)
        color = tint(GREEN, grass.chance.uniform(0.9, 1.5))
        # The shader gives it its width, to the sides that the normals tell.
        corners = [grass.corner(place, (side, 0, 0), color) for place in ((x, 0, z), (x + lean, height, z + lean)) for side in (-1, 1)]
        grass.indices += [corners[i] for i in (0, 1, 2, 2, 1, 3)]
    grass.write(path)


FILES = {
    "Model/Grass.glb": make_grass,
    "Model/Tree.glb": make_tree,
    "Model/Fountain.glb": make_fountain,
    "Model/Lantern.glb": make_lantern,
    "Model/Inn.glb": make_inn,
    "Model/Wall.glb": make_wall,
}
