"""The world of the voyages: the globe with its seas, and what stands on the maps."""
import math

from models import Glb, write_mesh
from pictures import chart_color, chart_height, layers, mix, noise, ship, write_png

# The chart of the main window lies on the near side of the globe: so many of its units are one degree.
PER_DEGREE, MIDDLE = 16, (-150, -45)
# The part of the globe that has a finer picture, in degrees to each side.
NEAR = 42


def make_ball(path, rows=64, columns=128):
    """Of radius 1; the middle of its picture looks to -z."""
    positions, uvs, indices = [], [], []
    for row in range(rows + 1):
        up = math.pi * (row / rows - 0.5)
        for column in range(columns + 1):
            east = 2 * math.pi * (column / columns - 0.5)
            # Models are mirrored: x points to the west.
            positions.append([-math.sin(east) * math.cos(up), math.sin(up), -math.cos(east) * math.cos(up)])
            uvs.append([column / columns, 1 - row / rows])
    for row in range(rows):
        for column in range(columns):
            a = row * (columns + 1) + column
            b, c, d = a + 1, a + columns + 2, a + columns + 1
            indices += [a, b, c, a, c, d]
    glb = Glb()
    write_mesh(glb, path, {"POSITION": glb.add(positions, "VEC3", limits=True), "NORMAL": glb.add(positions, "VEC3"),
                           "TEXCOORD_0": glb.add(uvs, "VEC2")}, indices)


def make_sheet(path, side=64):
    """A flat square of side 1 that can be bent."""
    steps = [i / side for i in range(side + 1)]
    positions = [[0.5 - x, 0, y - 0.5] for y in steps for x in steps]
    indices = []
    for row in range(side):
        for column in range(side):
            a = row * (side + 1) + column
            b, c, d = a + 1, a + side + 2, a + side + 1
            indices += [a, b, c, a, c, d]
    glb = Glb()
    write_mesh(glb, path, {"POSITION": glb.add(positions, "VEC3", limits=True), "NORMAL": glb.add([[0, 1, 0]] * len(positions), "VEC3"),
                           "TEXCOORD_0": glb.add([[x, 1 - y] for y in steps for x in steps], "VEC2")}, indices)


def height(east, north):
    """That of the chart, and around it lands that nobody has charted."""
    x, y, z = (math.cos(math.radians(north)) * math.sin(math.radians(east)), math.sin(math.radians(north)),
               math.cos(math.radians(north)) * math.cos(math.radians(east)))
    at = lambda scale: (noise(x * scale + 9, y * scale + 5) + noise(y * scale + 21, z * scale + 33) + noise(z * scale + 40, x * scale + 50)) / 3
    unknown = 0.6 + ((at(2) * 4 + at(4) * 2 + at(9) + at(19) * 0.5) / 7.5 - 0.55) * 6
    share = min(max((math.hypot(east, north * 1.2) - 17) / 9, 0), 1)
    return mix([chart_height(east * PER_DEGREE + MIDDLE[0], north * PER_DEGREE + MIDDLE[1])], [unknown], share)[0] if share < 1 else unknown


def line_share(angle, width, pixel):
    """How much of a pixel that is so wide lies on one of the lines, which are 6 degrees apart."""
    distance = abs((angle + 3) % 6 - 3)
    return min(max((width + pixel) / 2 - distance, 0), width, pixel) / pixel


def seas(east, north, pixel):
    """A pixel of a picture, `pixel` degrees wide."""
    line = 0.1
    meridian = line_share(east, line / max(math.cos(math.radians(north)), 0.1), pixel)
    color = chart_color(height(east, north), max(meridian, line_share(north, line, pixel)))
    ice = abs(north) - 70 + 5 * math.sin(math.radians(east * 5)) + 3 * math.sin(math.radians(east * 13))
    return [int(c) for c in mix(color, (226, 234, 240), min(max(ice, 0), 1))]


def all_seas(x, y, width=1024, height=512):
    return seas((x + 0.5) / width * 360 - 180, 90 - (y + 0.5) / height * 180, 360 / width)


def near_seas(x, y, size=1280):
    return seas(((x + 0.5) / size * 2 - 1) * NEAR, (1 - (y + 0.5) / size * 2) * NEAR, 2 * NEAR / size)


def port(x, y):
    distance = math.hypot(x - 31.5, y - 31.5)
    return layers(max(distance - 28, 12 - distance), [(0, (14, 26, 44, 255)), (4, (255, 216, 120, 255))])


def dot(x, y):
    return 255, 244, 214, int(255 * min(max(15.5 - math.hypot(x - 15.5, y - 15.5), 0) / 2, 1))


FILES = {
    "Model/Ball.glb": make_ball,
    "Model/Sheet.glb": make_sheet,
    "Texture/Voyage/Seas.png": lambda path: write_png(path, 1024, all_seas, 512),
    "Texture/Voyage/NearSeas.png": lambda path: write_png(path, 1280, near_seas),
    "Texture/Voyage/Port.png": lambda path: write_png(path, 64, port),
    "Texture/Voyage/Dot.png": lambda path: write_png(path, 32, dot),
    "Texture/Voyage/Ship.png": lambda path: write_png(path, 56, ship, 50),
}
