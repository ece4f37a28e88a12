"""Pictures, and the atlases of the windows."""
import colorsys
import json
import math
import random
import struct
import zlib


def write_png(path, width, pixel, height=None):
    """The pixels have four channels, or three."""
    height = height or width
    rows = b"".join(b"\0" + bytes(c for x in range(width) for c in pixel(x, y)) for y in range(height))
    chunk = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    header = struct.pack(">IIBBBBB", width, height, 8, 6 if len(pixel(0, 0)) == 4 else 2, 0, 0, 0)
    path.write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


def crate(x, y):
    edge = min(x, y, 127 - x, 127 - y)
    brace = abs(x - y) < 9 and edge > 12
    shade = 1 + 0.08 * math.sin(x * 0.35 + 3 * math.sin(y * 0.05)) if brace or edge <= 12 else 0.8 + 0.06 * math.sin(y * 0.5 + 2 * math.sin(x * 0.04))
    if edge == 13 or (abs(abs(x - y) - 9) < 1 and edge > 12) or (y % 29 == 0 and edge > 12 and not brace):
        shade *= 0.6
    return int(176 * shade), int(122 * shade), int(68 * shade), 255


def tiles(x, y):
    joint = x % 64 < 2 or y % 64 < 2
    light = (x // 64 + y // 64) % 2
    tone = 120 if joint else 196 if light else 172
    return tone, tone, int(tone * 0.95), 255


def spark(x, y):
    distance = math.hypot(x - 31.5, y - 31.5) / 32
    return 255, 255, 255, int(255 * max(0, 1 - distance) ** 2)


def burn(x, y):
    """From what is just gone to what is still whole."""
    share = x / 63
    color = mix((255, 246, 200), (255, 150, 40), min(share * 2, 1)) if share < 0.5 else mix((255, 150, 40), (70, 20, 10), share * 2 - 1)
    return [int(c) for c in color] + [int(255 * min((1 - share) * 3, 1))]


def dissolve_guide():
    """Soft spots of all heights, each height as often as any other, that go on beyond the edges."""
    size, steps = 128, (4, 8, 16)
    chance = random.Random(7)
    grids = [[[chance.random() for _ in range(step)] for _ in range(step)] for step in steps]

    def height(x, y):
        total = 0
        for weight, step, grid in zip((4, 2, 1), steps, grids):
            column, row = x * step / size, y * step / size
            i, j, u, v = int(column), int(row), column % 1, row % 1
            u, v = u * u * (3 - 2 * u), v * v * (3 - 2 * v)
            at = lambda a, b: grid[(j + b) % step][(i + a) % step]
            total += weight * ((at(0, 0) * (1 - u) + at(1, 0) * u) * (1 - v) + (at(0, 1) * (1 - u) + at(1, 1) * u) * v)
        return total

    heights = {(x, y): height(x, y) for x in range(size) for y in range(size)}
    place = {pixel: i for i, pixel in enumerate(sorted(heights, key=heights.get))}
    return size, lambda x, y: [place[x, y] * 255 // (size * size - 1)] * 3


CHANCE = random.Random(3)
HEIGHTS = [[CHANCE.random() for _ in range(64)] for _ in range(64)]


def noise(x, y):
    """Soft, from 0 to 1."""
    i, j = math.floor(x), math.floor(y)
    u, v = x - i, y - j
    u, v = u * u * (3 - 2 * u), v * v * (3 - 2 * v)
    at = lambda a, b: HEIGHTS[(i + a) % 64][(j + b) % 64]
    return (at(0, 0) * (1 - u) + at(1, 0) * u) * (1 - v) + (at(0, 1) * (1 - u) + at(1, 1) * u) * v


# The way that a pixel of each side of the sky looks, by how far right and down it lies from the middle.
SKY = {
    "Right": lambda s, t: (1, -t, -s), "Left": lambda s, t: (-1, -t, s), "Top": lambda s, t: (s, 1, t),
    "Bottom": lambda s, t: (s, -1, -t), "Front": lambda s, t: (s, -t, 1), "Back": lambda s, t: (-s, -t, -1),
}


def sky(side, size=256):
    """An evening with clouds that are lit from below."""
    def pixel(x, y):
        way = SKY[side]((x + 0.5) / size * 2 - 1, (y + 0.5) / size * 2 - 1)
        length = math.sqrt(sum(c * c for c in way))
        x, y, z = (c / length for c in way)
        if y < 0:
            return [int(c) for c in mix((236, 196, 164), (128, 116, 116), min(-y * 12, 1))]
        color = mix((248, 206, 168), (150, 150, 188), min(y * 3, 1))
        color = mix(color, (72, 98, 152), min(max(y - 0.25, 0) * 1.6, 1))
        # A flat layer of clouds.
        a, b = x / (y + 0.12) * 1.1, z / (y + 0.12) * 1.9
        thick = sum(noise(a * 2**i + 9 * i, b * 2**i) / 2**i for i in range(5)) / 1.94
        cover = min(max((thick - 0.5) * 4.5, 0), 1) * min(y * 9, 1)
        cloud = mix((255, 190, 150), (196, 160, 176), min(max((thick - 0.56) * 5, 0), 1))
        return [int(c) for c in mix(color, cloud, cover * 0.85)]
    return pixel


def quay_light(x, y):
    """The light on the quay, as seen from above: 40 by 10 metres, brighter below the lantern, dark around the crates."""
    east, north = (x + 0.5) / 256 * 40 - 20, (0.5 - (y + 0.5) / 64) * 10 - 3.4
    lamp = math.exp(-((east - 2.9) ** 2 + (north - 0.9) ** 2) / 7)
    crates = math.exp(-max((east + 2.7) ** 2 + (north - 0.7) ** 2 - 0.35, 0) * 1.6)
    wall = math.exp(-max(1.6 - north, 0) * 1.2)
    light = (0.74 + 0.26 * lamp) * (1 - 0.5 * crates) * (1 - 0.12 * wall)
    return [int(255 * c) for c in mix((light, light, light), (light, light * 0.96, light * 0.86), lamp)]


def mix(a, b, share):
    return [x + (y - x) * share for x, y in zip(a, b)]


def rounded(x, y, width, height, radius):
    """How far a pixel is outside of a rectangle with round corners; negative inside."""
    dx, dy = abs(x + 0.5 - width / 2) - width / 2 + radius, abs(y + 0.5 - height / 2) - height / 2 + radius
    return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - radius


def layers(distance, fills):
    """Paints over each other what lies deeper than so many pixels inside: (depth, colour with opacity)."""
    color, alpha = fills[0][1], 0
    for depth, fill in fills:
        cover = min(max(0.5 - distance - depth, 0), 1) * fill[3] / 255
        total = cover + alpha * (1 - cover)
        color = mix(color, fill, cover / total) if total else color
        alpha = total
    return [int(c) for c in color[:3]] + [int(alpha * 255)]


GOLD, DARK_GOLD, NIGHT, SEA, FOAM = (232, 196, 118, 255), (150, 108, 52, 255), (14, 26, 44, 255), (58, 124, 190, 255), (236, 244, 250, 255)


def box(width, height, radius, top, bottom, edge=GOLD, thick=2):
    def pixel(x, y):
        body = mix(top, bottom, y / height)
        return layers(rounded(x, y, width, height, radius), [(0, NIGHT), (1, edge), (1 + thick, body)])
    return width, height, pixel


def stroke(x, y, ax, ay, bx, by):
    """How far a pixel is from a line between two points."""
    share = min(max(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0), 1)
    return math.hypot(x - ax - (bx - ax) * share, y - ay - (by - ay) * share)


def tick(x, y):
    return layers(min(stroke(x, y, 7, 17, 13, 24), stroke(x, y, 13, 24, 25, 8)) - 3, [(0, GOLD)])


# Small pictures between words, each 48 by 48.

STEEL, WOOD = (206, 220, 234, 255), (150, 100, 56, 255)


def sword(x, y):
    blade, guard, grip = stroke(x, y, 18, 30, 40, 8) - 3, stroke(x, y, 10, 26, 22, 38) - 2, stroke(x, y, 15, 33, 8, 40) - 2.5
    nearest = min(blade, guard, grip)
    return layers(nearest - 2, [(0, NIGHT), (2, STEEL if nearest == blade else GOLD)])


def bow(x, y):
    wood = max(abs(math.hypot(x - 8, y - 40) - 29) - 2.5, 10 - x, y - 38)
    string = stroke(x, y, 10, 11, 37, 38) - 0.8
    return layers(min(wood, string) - 2, [(0, NIGHT), (2, WOOD if wood < string else FOAM)])


def mug(x, y):
    cup = rounded(x - 9, y - 14, 23, 28, 4)
    handle = max(abs(math.hypot(x - 33, y - 27) - 7) - 2, 32 - x)
    foam = min(math.hypot(x - a, y - 13) - 6 for a in (14, 21, 28))
    nearest = min(cup, handle, foam)
    return layers(nearest - 2, [(0, NIGHT), (2, FOAM if nearest == foam else GOLD if nearest == cup else DARK_GOLD)])


def coin(x, y):
    radius = math.hypot(x - 23.5, y - 23.5)
    return layers(radius - 20, [(0, NIGHT), (2, GOLD), (6, DARK_GOLD), (8, GOLD)])


def wave(number):
    """One of three waves that leave a speaker to the right; what is not drawn leaves room for the others."""
    def pixel(x, y):
        dx, dy = x - 6, y - 23.5
        distance = math.hypot(dx, dy) - 5 if number == 0 else abs(math.hypot(dx, dy) - 5 - 12 * number) - 3
        return layers(max(distance, abs(dy) - dx - 4), [(0, FOAM)])
    return pixel


# Parts of head boards.

LEAF, BLOOD = (110, 208, 96, 255), (226, 74, 60, 255)


def dot(color):
    return 16, 16, lambda x, y: layers(math.hypot(x - 7.5, y - 7.5) - 7, [(0, NIGHT), (1.5, color)])


def medal(emblem):
    """A small picture of 48 pixels on a coin of 32."""
    def pixel(x, y):
        picture = emblem(min(int(x * 1.9 - 6), 47), min(int(y * 1.9 - 6), 47)) if 4 <= x < 28 and 4 <= y < 28 else (0, 0, 0, 0)
        ground = layers(math.hypot(x - 15.5, y - 15.5) - 15, [(0, NIGHT), (1, GOLD), (3, (30, 52, 84, 255))])
        return [int(c) for c in mix(ground[:3], picture[:3], picture[3] / 255)] + [ground[3]]
    return 32, 32, pixel


def arrow(color, turned=False):
    """Upwards, or downwards."""
    def pixel(x, y):
        y = 31 - y if turned else y
        head, shaft = max(abs(x - 15.5) + 8 - y, y - 17), max(abs(x - 15.5) - 4, 15 - y, y - 27)
        return layers(min(head, shaft) - 2, [(0, NIGHT), (2, color)])
    return 32, 32, pixel


def flame(x, y):
    outer = math.hypot((x - 15.5) * (1 + max(18 - y, 0) * 0.11), (y - 19) * (0.62 if y < 19 else 1)) - 10
    return layers(outer, [(0, NIGHT), (2, BLOOD), (5, GOLD)])


def skull(x, y):
    head, jaw = math.hypot(x - 15.5, y - 13) - 11, rounded(x - 9, y - 17, 14, 11, 3)
    eyes = min(math.hypot(x - 11, y - 14), math.hypot(x - 20, y - 14)) - 3
    return layers(min(head, jaw), [(0, NIGHT), (2, FOAM)]) if eyes > 0 else list(NIGHT)


def cell(x, y):
    """One cell of the fight field: a frame with a faint middle. The material colours it."""
    edge = rounded(x, y, 128, 128, 22)
    return 255, 255, 255, int(255 * min(max(1 - abs(edge + 9) / 7, 0) + (0.28 if edge < -9 else 0), 1))


def turn(x, y):
    """Two tips that point upwards: ahead of the cell that shows it."""
    inside = [max(abs(x - 63.5) + tip - y, y - tip - 24 - abs(x - 63.5), abs(x - 63.5) - 34) for tip in (28, 58)]
    return 255, 255, 255, int(255 * min(max(0.5 - min(inside), 0), 1))


def way(x, y):
    """A tip that points to the right, for a row of them."""
    return 255, 255, 255, int(255 * min(max(16.5 - abs(x - 56 + abs(y - 31.5)), 0), 1) * min(max(31 - abs(y - 31.5), 0), 1))


def tip(x, y):
    """The end of an arrow, which narrows to the right."""
    return 255, 255, 255, int(255 * min(max((127 - x) * 0.5 - abs(y - 63.5), 0), 1))


# Cards: 128 by 180.

GRADES = [(110, 120, 134, 255), (92, 148, 206, 255), (160, 104, 214, 255), GOLD]


def card_back(emblem, color):
    """The client cuts the margins off."""
    def pixel(x, y):
        card = layers(rounded(x - 6, y - 9, 117, 157, 14), [(0, NIGHT), (3, color), (9, mix((38, 62, 98), (18, 32, 56), y / 180) + [255])])
        if 28 <= x < 100 and 51 <= y < 123:
            picture = emblem((x - 28) / 1.5, (y - 51) / 1.5)
            card[:3] = [int(c) for c in mix(card[:3], picture[:3], picture[3] / 255)]
        return card
    return pixel


def card_face(x, y):
    """Lies on its side: cards show it turned."""
    x, y = y, 179 - x
    card = layers(rounded(x, y, 128, 180, 14), [(0, NIGHT), (3, GOLD), (9, FOAM)])
    star = math.hypot(x - 63.5, y - 89.5) - 24 - 12 * math.cos(5 * math.atan2(y - 89.5, x - 63.5) + math.pi / 2)
    return layers(star, [(0, DARK_GOLD), (3, GOLD)]) if star < -1 else card


def ring(x, y):
    """A magic circle."""
    dx, dy = x - 127.5, y - 127.5
    radius, turn = math.hypot(dx, dy) / 128, math.atan2(dy, dx)
    lines = max(math.exp(-((radius - at) * 60) ** 2) for at in (0.93, 0.85, 0.62))
    marks = math.exp(-((radius - 0.74) * 14) ** 2) * (math.sin(turn * 12) > 0.55)
    return 255, 255, 255, int(255 * min(lines + 0.7 * marks, 1) * (radius < 0.99))


def wheel(x, y):
    """A ship's wheel with eight spokes."""
    dx, dy = x - 47.5, y - 47.5
    radius, turn = math.hypot(dx, dy), math.atan2(dy, dx)
    spoke = abs(math.sin(turn * 4)) / 4 * radius - 2.5
    distance = min(abs(radius - 32) - 5, radius - 10, max(spoke, radius - 46))
    return layers(distance, [(0, DARK_GOLD), (1.5, GOLD)])


def ship(x, y):
    """A small boat under two sails."""
    hull = max(abs(x - 27.5) - 22 + (y - 38) * 0.9, 38 - y, y - 47)
    main = max(x - 27, 5 - y, y - 35, (27 - x) - (y - 5) * 0.62)
    fore = max(30 - x, 10 - y, y - 35, (x - 30) - (y - 10) * 0.7)
    sails = min(main, fore)
    return layers(min(hull, sails) - 2, [(0, NIGHT), (2, GOLD if hull < sails else FOAM)])


# Goods, each 48 by 48.

def sack(x, y):
    body = max(math.hypot((x - 23.5) * 0.95, y - 30) - 15, y - 43)
    neck, band = rounded(x - 17, y - 6, 13, 12, 4), rounded(x - 15, y - 15, 17, 4, 2)
    nearest = min(body, neck, band)
    return layers(nearest - 2, [(0, NIGHT), (2, WOOD if nearest == band else (204, 180, 138, 255))])


def barrel(x, y):
    body = max(abs(x - 23.5) - 17 + (y - 23.5) ** 2 / 90, abs(y - 23.5) - 20)
    is_hoop, is_joint = abs(abs(y - 23.5) - 11) < 2.5, x % 9 == 0
    return layers(body - 2, [(0, NIGHT), (2, STEEL if is_hoop else mix(WOOD, NIGHT, 0.3) if is_joint else WOOD)])


def rope(x, y):
    rings = min(abs(math.hypot(x - 23.5, (y - a) * 1.8) - 17) - 3.5 for a in (16, 23, 30))
    twist = math.sin((x + y) * 0.9) * 0.25 + 0.25
    return layers(rings - 2, [(0, NIGHT), (2, mix((224, 198, 150, 255), (150, 116, 70, 255), twist))])


def pearl(x, y):
    shell, ball = max(math.hypot(x - 23.5, y - 38) - 20, y - 42), math.hypot(x - 23.5, y - 28) - 9
    shine = min(max(1 - math.hypot(x - 20, y - 24) / 8, 0), 1)
    color = mix((206, 214, 232, 255), FOAM, shine) if ball < 0 else (196, 134, 140, 255)
    return layers(min(shell, ball) - 2, [(0, NIGHT), (2, color)])


def lantern(x, y):
    glass = rounded(x - 14, y - 16, 19, 22, 5)
    frame = min(rounded(x - 11, y - 10, 25, 6, 2), rounded(x - 11, y - 38, 25, 6, 2), abs(math.hypot(x - 23.5, y - 9) - 6) - 1.5)
    light = min(max(1 - math.hypot(x - 23.5, y - 28) / 12, 0), 1)
    return layers(min(glass, frame) - 2, [(0, NIGHT), (2, DARK_GOLD if frame < glass else mix((255, 170, 60, 255), FOAM, light))])


def gold_star(x, y):
    dx, dy = x - 19.5, y - 20.5
    turn = abs((math.atan2(dx, -dy) + math.pi / 5) % (math.pi / 2.5) - math.pi / 5)
    return layers(math.hypot(dx, dy) * math.cos(turn - math.pi / 5 * 1.62) - 8, [(0, NIGHT), (2, GOLD)])


# The sea chart behind the main window: islands as (x, y, size, height), in units from the middle of the screen.
ISLANDS = [
    (165, -215, 90, 1.15), (55, -95, 42, 0.8), (20, -70, 30, 0.5), (-75, -20, 40, 0.62), (-30, 20, 26, 0.5),
    (-215, -140, 62, 0.95), (-270, -165, 46, 0.8), (-420, 70, 70, 1), (-500, 20, 80, 1.05), (-600, 60, 110, 1.2),
    (-120, 230, 70, 0.9), (-30, 270, 90, 1), (90, 190, 34, 0.62), (-560, -310, 120, 0.9), (330, 330, 130, 1.1),
    (560, 60, 150, 1.1), (620, -260, 130, 1), (-330, 330, 60, 0.6),
]
DEPTHS = [(0.1, (24, 44, 68)), (0.22, (28, 54, 82)), (0.36, (35, 68, 98)), (0.5, (48, 88, 116))]
SAND, LAND, HILLS, COAST = (196, 172, 120), (92, 112, 88), (78, 98, 78), (236, 208, 150)


def chart_height(x, y):
    """Of the land, from 0.6 on, and of the ground of the sea."""
    wobble = 9 * math.sin(x * 0.045 + 2 * math.sin(y * 0.03)) + 5 * math.sin(y * 0.11 + x * 0.06)
    place = x + wobble, y + 9 * math.sin(x * 0.05 + 1.5) + 4 * math.sin(x * 0.13 - y * 0.07)
    return sum(top * math.exp(-((place[0] - a) ** 2 + (place[1] - b) ** 2) / size**2) for a, b, size, top in ISLANDS)


def chart_color(height, grid):
    """`grid` is the share of a line that lies there."""
    color = (22, 38, 58)
    for level, deeper in DEPTHS:
        color = mix(color, deeper, min(max((height - level) * 60, 0), 1))
    if height < 0.6:
        color = mix(color, (120, 160, 196), 0.16 * grid)
    for level, higher in ((0.6, COAST), (0.615, SAND), (0.66, LAND), (0.85, HILLS)):
        color = mix(color, higher, min(max((height - level) * 90, 0), 1))
    return color


def chart(x, y):
    x, y = x - 667, 375 - y
    color = chart_color(chart_height(x, y), x % 100 < 1 or y % 100 < 1)
    # The sheet ends softly, for wider windows.
    return [int(c) for c in mix(color, (22, 38, 58), min(max((abs(x) - 520) / 147, 0), 1))]


# name: where it stands in the atlas, its size and pixels, its border
SPRITES = {
    "Panel": (0, 0, box(64, 64, 16, (44, 74, 112, 255), (22, 40, 68, 255), thick=3), 22),
    "Button": (66, 0, box(64, 48, 14, (96, 164, 224, 255), (42, 96, 160, 255)), 18),
    "Field": (132, 0, box(48, 40, 10, (10, 20, 36, 255), (20, 36, 60, 255), (88, 120, 160, 255), 1), 14),
    "Bar": (182, 0, box(24, 20, 10, (10, 20, 36, 255), (20, 36, 60, 255), (88, 120, 160, 255), 1), 9),
    "Fill": (208, 0, box(24, 20, 10, GOLD, DARK_GOLD, SEA, 0), 9),
    "Thumb": (182, 22, box(36, 36, 18, FOAM, (170, 190, 210, 255)), 0),
    "Check": (220, 22, box(32, 32, 8, (10, 20, 36, 255), (20, 36, 60, 255)), 0),
    "Tick": (220, 56, (32, 32, tick), 0),
    "Cell": (132, 42, box(48, 40, 8, (60, 96, 140, 255), (48, 80, 120, 255), (110, 150, 196, 255), 1), 12),
    "Wheel": (0, 66, (96, 96, wheel), 0),
    "Ship": (98, 84, (56, 50, ship), 0),
    "Sack": (0, 164, (48, 48, sack), 0),
    "Barrel": (50, 164, (48, 48, barrel), 0),
    "Rope": (100, 164, (48, 48, rope), 0),
    "Pearl": (150, 164, (48, 48, pearl), 0),
    "Lantern": (200, 164, (48, 48, lantern), 0),
    "Star": (0, 214, (40, 40, gold_star), 0),
    "Card": (42, 214, box(40, 40, 7, (250, 240, 214, 255), (222, 202, 160, 255), DARK_GOLD, 2), 12),
    "Shelf": (84, 214, box(32, 24, 4, (176, 122, 68, 255), (112, 74, 40, 255), (206, 156, 96, 255), 2), 8),
    # Plain, for shades and bars that widgets colour.
    "White": (102, 68, (8, 8, lambda x, y: (255, 255, 255, 255)), 0),
}
SMALL_SPRITES = {
    "role_sword": (0, 0, (48, 48, sword), 0),
    "role_bow": (50, 0, (48, 48, bow), 0),
    "mug": (100, 0, (48, 48, mug), 0),
    "coin": (150, 0, (48, 48, coin), 0),
    "wave1": (0, 50, (48, 48, wave(0)), 0),
    "wave2": (50, 50, (48, 48, wave(1)), 0),
    "wave3": (100, 50, (48, 48, wave(2)), 0),
    "bar_red": (0, 100, box(24, 12, 5, (255, 120, 96, 255), BLOOD, NIGHT, 0), 5),
    "bar_green": (26, 100, box(24, 12, 5, (190, 240, 150, 255), LEAF, NIGHT, 0), 5),
    "bar_blue": (52, 100, box(24, 12, 5, (150, 206, 255, 255), SEA, NIGHT, 0), 5),
    "bar_white": (78, 100, box(24, 12, 5, FOAM, FOAM, NIGHT, 0), 5),
    "bar_back": (104, 100, box(24, 14, 6, (10, 20, 36, 255), (20, 36, 60, 255), NIGHT, 0), 6),
    "pip_empty": (130, 100, dot((40, 56, 80, 255)), 0),
    "pip_full": (148, 100, dot(GOLD), 0),
    "pip_glow": (166, 100, (16, 16, lambda x, y: (255, 240, 190, int(255 * max(0, 1 - math.hypot(x - 7.5, y - 7.5) / 8)))), 0),
    "RoleType_1": (0, 120, medal(sword), 0),
    "RoleType_2": (34, 120, medal(bow), 0),
    "buff_rage": (68, 120, (32, 32, flame), 0),
    "buff_strong": (102, 120, arrow(GOLD), 0),
    "buff_weak": (136, 120, arrow(SEA, True), 0),
    "die": (170, 120, (32, 32, skull), 0),
    "bubble": (150, 50, box(48, 48, 16, (58, 92, 134, 255), (40, 70, 110, 255), (110, 150, 196, 255), 1), 20),
}


def finger(x, y):
    """Points to the upper left."""
    hand = min(stroke(x, y, 12, 12, 30, 34) - 6, math.hypot(x - 38, y - 42) - 14, stroke(x, y, 20, 40, 34, 46) - 5, stroke(x, y, 46, 52, 54, 60) - 8)
    return layers(hand, [(0, NIGHT), (2, FOAM)])


def turning_coin(x, y):
    """A sheet of sixteen pictures."""
    turn = (y // 64 * 4 + x // 64) / 16 * 2 * math.pi
    dx, dy, wide = x % 64 - 31.5, y % 64 - 31.5, max(abs(math.cos(turn)), 0.12)
    distance = math.hypot(dx / wide, dy)
    rim = layers((distance - 26) * wide, [(0, DARK_GOLD), (1.5, GOLD)])
    return rim if distance > 20 else layers((distance - 20) * wide, [(0, DARK_GOLD), (1.5, mix(GOLD, FOAM, max(math.sin(turn * 2), 0) * 0.6))])


def pool(x, y):
    """Light that falls on the ground."""
    distance = math.hypot(x - 63.5, y - 63.5) / 64
    return 255, 255, 255, int(255 * max(1 - distance, 0) ** 1.6)


def star(x, y):
    dx, dy = abs(x - 31.5), abs(y - 31.5)
    rays = max(1 - dx / 31 - dy / 4, 0) + max(1 - dy / 31 - dx / 4, 0)
    return 255, 255, 255, int(255 * min(rays + max(1 - math.hypot(dx, dy) / 12, 0), 1))


# What stands in the world, and not in windows.
GLOWS = {"pool": (0, 0, (128, 128, pool), 0), "star": (130, 0, (64, 64, star), 0)}
# Pixels around a sprite that go on with it, so that it can be stretched without soft edges.
MARGINS = {"White": 2}


def grey(color):
    tone = int(0.3 * color[0] + 0.59 * color[1] + 0.11 * color[2])
    return tone, tone, tone, color[3]


def make_atlas_picture(path, sprites, colored=lambda color: color):
    def pixel(x, y):
        for name, (left, top, (width, height, paint), _) in sprites.items():
            margin = MARGINS.get(name, 0)
            if -margin <= x - left < width + margin and -margin <= y - top < height + margin:
                return colored(paint(x - left, y - top))
        return 0, 0, 0, 0

    write_png(path, 256, pixel)


def make_atlas(path, sprites, material=None):
    rows = []
    for name, (x, y, (width, height, _), border) in sprites.items():
        row = {"name": name, "x": x, "y": y, "width": width, "height": height}
        if border:
            row |= {"border" + side: border for side in ("Left", "Right", "Top", "Bottom")}
        rows.append("      " + json.dumps(row))
    shown = '    "spriteMaterial": "' + material + '",\n' if material else ""
    path.write_text('{\n  "WidgetAtlas": {\n    "texture": "UI/AtlasNew/' + path.stem + '.png",\n' + shown + '    "sprites": [\n'
                    + ",\n".join(rows) + "\n    ]\n  }\n}\n")


def read_png(path):
    """The rows of a picture that has four channels."""
    data, place, packed = path.read_bytes(), 8, b""
    width, height = struct.unpack(">II", data[16:24])
    while place < len(data):
        size, kind = struct.unpack(">I4s", data[place:place + 8])
        packed += data[place + 8:place + 8 + size] if kind == b"IDAT" else b""
        place += size + 12
    raw, rows, above = zlib.decompress(packed), [], bytes(4 * width)
    for y in range(height):
        filter, line = raw[y * (4 * width + 1)], bytearray(raw[y * (4 * width + 1) + 1:(y + 1) * (4 * width + 1)])
        for i in range(4 * width):
            left, up, corner = (line[i - 4], above[i], above[i - 4]) if i > 3 else (0, above[i], 0)
            nearest = min((left, up, corner), key=lambda value: abs(left + up - corner - value))
            line[i] = (line[i] + (0, left, up, (left + up) // 2, nearest)[filter]) & 255
        rows.append([tuple(line[i:i + 4]) for i in range(0, 4 * width, 4)])
        above = line
    return rows


def dress(pixel, hair, coat):
    """Another hair and another coat for a portrait, with their own shades; None leaves one as it is."""
    hue, full, value = colorsys.rgb_to_hsv(*(c / 255 for c in pixel[:3]))
    is_hair = 0.02 < hue < 0.09 and full > 0.6 or value < 0.25
    is_coat = full > 0.35 and (0.55 < hue < 0.68 or 0.25 < hue < 0.45)
    if not is_hair and not (is_coat and coat):
        return pixel[:3]
    light = value / (0.2 if value < 0.25 else 0.75 if is_hair else 0.6 if hue > 0.5 else 0.45)
    return [min(c * light, 255) for c in (hair if is_hair else coat)]


def make_cut_in(path, name, color, hair, coat):
    """A portrait in a slanted band with streaks, for a moment over the whole screen. Everybody has a sabre there."""
    portrait, sabre = read_png(path.parent / name), read_png(path.parent / "Anna.png")
    chance = random.Random(3)
    streaks = [(chance.uniform(70, 470), chance.uniform(1, 4), chance.uniform(0.1, 0.4)) for _ in range(40)]

    def pixel(x, y):
        middle = 270 + (480 - x) * 0.12
        edge = 190 - abs(y - middle)
        if edge < 0:
            return 0, 0, 0, 0
        light = sum(strength for at, width, strength in streaks if abs(y + x * 0.12 - 57 - at) < width)
        shown = mix(color, (255, 255, 255), 1 if edge < 6 else min(light, 0.8))
        column, row = int((x - 300) * 1.1), int((y - 60) * 1.1)
        if 0 <= column < len(portrait[0]) and 0 <= row < len(portrait) and edge >= 6:
            is_sabre = x > (582 if 345 < y < 375 else 597)
            found = (sabre if is_sabre else portrait)[row][column]
            # The glow around the figure goes, and what else it carries.
            is_figure = is_sabre or name == "Anna.png" or (172 < y < 356 and 425 < x < (545 if y < 215 else 553) or y > 355 and x > 374)
            clear = max(0, found[3] / 255 * 3 - 2) if is_figure else 0
            shown = mix(shown, found[:3] if is_sabre else dress(found, hair, coat if y > 355 else None), clear)
        return [int(c) for c in shown] + [255]
    write_png(path, 960, pixel, 540)


# The fighters of the duel: portrait, band, hair and coat.
CUT_INS = {
    "Anna": ("Anna.png", (35, 70, 125), (236, 186, 100), (185, 60, 55)),
    "Elsa": ("Anna.png", (140, 60, 40), (236, 186, 100), (80, 145, 100)),
    "Ben": ("Ben.png", (150, 95, 35), (105, 66, 42), (60, 100, 175)),
    "Dirk": ("Ben.png", (120, 45, 50), (105, 66, 42), (80, 145, 100)),
}

FILES = {
    **{f"Texture/Card/{name}CutIn.png": lambda path, looks=looks: make_cut_in(path, *looks) for name, looks in CUT_INS.items()},
    "Texture/Crate.png": lambda path: write_png(path, 128, crate),
    "Texture/Tiles.png": lambda path: write_png(path, 128, tiles),
    "Texture/Spark.png": lambda path: write_png(path, 64, spark),
    "Texture/Fight/Cell.png": lambda path: write_png(path, 128, cell),
    "Texture/Fight/Turn.png": lambda path: write_png(path, 128, turn),
    "Texture/Fight/Way.png": lambda path: write_png(path, 64, way),
    "Texture/Fight/Tip.png": lambda path: write_png(path, 128, tip),
    **{f"Texture/Summon/Card{grade}.png": lambda path, color=color: write_png(path, 128, card_back(sword, color), 180) for grade, color in enumerate(GRADES)},
    **{f"Texture/Summon/Item{grade}.png": lambda path, color=color: write_png(path, 128, card_back(coin, color), 180) for grade, color in enumerate(GRADES)},
    "Texture/Summon/Face.png": lambda path: write_png(path, 180, card_face, 128),
    "Texture/Summon/Ring.png": lambda path: write_png(path, 256, ring),
    "Texture/BurnRamp.png": lambda path: write_png(path, 64, burn, 4),
    "Texture/DissolveGuide.png": lambda path: write_png(path, *dissolve_guide()),
    "Texture/Chart.png": lambda path: write_png(path, 1334, chart, 750),
    **{"Texture/Sky/" + side + ".png": lambda path, side=side: write_png(path, 256, sky(side)) for side in SKY},
    "Texture/QuayLight.png": lambda path: write_png(path, 256, quay_light, 64),
    "Texture/Finger.png": lambda path: write_png(path, 64, finger),
    "Texture/TurningCoin.png": lambda path: write_png(path, 256, turning_coin),
    "UI/AtlasNew/Glow.png": lambda path: make_atlas_picture(path, GLOWS),
    "UI/AtlasNew/Glow.asset": lambda path: make_atlas(path, GLOWS, "UI/AtlasNew/Glow.mat"),
    "UI/AtlasNew/Demo.png": lambda path: make_atlas_picture(path, SPRITES),
    "UI/AtlasNew/Demo.asset": lambda path: make_atlas(path, SPRITES),
    "UI/AtlasNew/Common.png": lambda path: make_atlas_picture(path, SMALL_SPRITES),
    "UI/AtlasNew/Common.asset": lambda path: make_atlas(path, SMALL_SPRITES),
    "UI/AtlasNew/CommonGrey.png": lambda path: make_atlas_picture(path, SMALL_SPRITES, grey),
    "UI/AtlasNew/CommonGrey.asset": lambda path: make_atlas(path, SMALL_SPRITES),
}
