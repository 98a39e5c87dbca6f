"""Paths, and a picture to paint them into with smooth edges. Pixels have their corners at whole numbers, y is down."""

import math
import re
import struct
import zlib

SUBROWS = 8  # samples down a pixel; across it the coverage is exact


def bezier(p0, p1, p2, p3, steps=12):
    """The points behind p0."""
    weights = [((1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3)
               for t in (i / steps for i in range(1, steps + 1))]
    return [tuple(a * p0[k] + b * p1[k] + c * p2[k] + d * p3[k] for k in (0, 1)) for a, b, c, d in weights]


def path(text):
    """Lists of points from "M x y L x y ... C x y x y x y ... Z". A closed one ends where it begins."""
    lines = []
    for verb, numbers in re.findall(r"([MLCZ])([^MLCZ]*)", text):
        values = [float(word) for word in numbers.split()]
        points = list(zip(values[::2], values[1::2]))
        if verb == "M":
            lines.append(points)
        elif verb == "L":
            lines[-1] += points
        elif verb == "Z":
            lines[-1].append(lines[-1][0])
        else:
            for i in range(0, len(points), 3):
                lines[-1] += bezier(lines[-1][-1], *points[i:i + 3])
    return lines


def arc(x, y, rx, ry, start, end, steps=32):
    """Degrees run clockwise from the right."""
    angles = (math.radians(start + (end - start) * i / steps) for i in range(steps + 1))
    return [[(x + rx * math.cos(a), y + ry * math.sin(a)) for a in angles]]


def oval(x, y, rx, ry=None):
    return arc(x, y, rx, ry or rx, 0, 360)


def box(left, top, right, bottom, radius=0):
    corners = [(right - radius, top + radius, -90), (right - radius, bottom - radius, 0),
               (left + radius, bottom - radius, 90), (left + radius, top + radius, 180)]
    points = [p for x, y, a in corners for p in arc(x, y, radius, radius, a, a + 90, 6)[0]]
    return [points + points[:1]]


def placed(lines, x=0, y=0, scale=1, turn=0):
    c, s = scale * math.cos(math.radians(turn)), scale * math.sin(math.radians(turn))
    return [[(x + c * u - s * v, y + s * u + c * v) for u, v in line] for line in lines]


def widened(lines, width):
    """What a round pen covers, as polygons that all turn the same way."""
    r, polygons = width / 2, []
    for line in lines:
        polygons += [arc(x, y, r, r, 0, 360, 12)[0] for x, y in line]
        for (x0, y0), (x1, y1) in zip(line, line[1:]):
            if length := math.hypot(x1 - x0, y1 - y0):
                nx, ny = r * (y1 - y0) / length, r * (x0 - x1) / length
                polygons.append([(x0 + nx, y0 + ny), (x1 + nx, y1 + ny), (x1 - nx, y1 - ny), (x0 - nx, y0 - ny)])
    return polygons


def rgb(number, alpha=1):
    return (number >> 16, number >> 8 & 255, number & 255, alpha)


def mixed(a, b, share):
    return tuple(u + (v - u) * min(1, max(0, share)) for u, v in zip(a, b))


class Canvas:
    def __init__(self, width, height, background=(0, 0, 0, 0)):
        self.width, self.height = width, height
        self.rows = [[background] * width for _ in range(height)]

    def fill(self, polygons, color):
        """By the nonzero rule. The color may be a function of x and y."""
        for (x, y), cover in self._coverage(polygons).items():
            self._blend(x, y, color(x, y) if callable(color) else color, min(1, cover))

    def stroke(self, lines, color, width=1):
        self.fill(widened(lines, width), color)

    def _coverage(self, polygons):
        crossings = {}
        for polygon in polygons:
            for (x0, y0), (x1, y1) in zip(polygon, polygon[1:] + polygon[:1]):
                first, last = (math.ceil(y * SUBROWS - 0.5) for y in sorted((y0, y1)))
                for row in range(max(0, first), min(last, self.height * SUBROWS)):
                    x = x0 + (x1 - x0) * ((row + 0.5) / SUBROWS - y0) / (y1 - y0)
                    crossings.setdefault(row, []).append((min(self.width, max(0, x)), 1 if y1 > y0 else -1))
        coverage = {}
        for row, edges in crossings.items():
            edges.sort()
            winding = 0
            for (left, turn), (right, _) in zip(edges, edges[1:]):
                winding += turn
                for x in range(int(left), math.ceil(right)) if winding else ():
                    key = (x, row // SUBROWS)
                    coverage[key] = coverage.get(key, 0) + (min(right, x + 1) - max(left, x)) / SUBROWS
        return coverage

    def _blend(self, x, y, color, cover):
        below, above = self.rows[y][x], color[3] * cover
        if alpha := above + below[3] * (1 - above):
            self.rows[y][x] = mixed(below[:3], color[:3], above / alpha) + (alpha,)

    def mask(self):
        """Black where the picture is, white around it."""
        result = Canvas(self.width, self.height)
        result.rows = [[rgb(0 if pixel[3] > 0.5 else 0xFFFFFF) for pixel in row] for row in self.rows]
        return result

    def save(self, name):
        def chunk(kind, data):
            return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

        pixels = b"".join(b"\0" + bytes(round(v) for r, g, b, a in row for v in (r, g, b, a * 255))
                          for row in self.rows)
        header = struct.pack(">IIBBBBB", self.width, self.height, 8, 6, 0, 0, 0)
        with open(name, "wb") as file:
            file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(pixels, 9)) +
                       chunk(b"IEND", b""))
