"""Text as outlines, from the TrueType font that the program's windows use. Only plain letters, without kerning."""

import struct

from canvas import bezier, placed

FOLDER = "/usr/share/fonts/truetype/dejavu/"
ON_CURVE, REPEATS = 1, 8


class Font:
    def __init__(self, name):
        with open(FOLDER + name, "rb") as file:
            self.data = file.read()
        entries = [self._read(">4sII", 12 + 16 * i) for i in range(self._read(">H", 4)[0])]
        self.tables = {tag.decode(): offset for tag, _, offset in entries}
        self.em, = self._read(">H", self.tables["head"] + 18)

    def text(self, words, x, baseline, size, tracking=0):
        outlines = []
        for character in words:
            glyph = ord(character) - 29  # these fonts begin with the characters of ASCII
            outlines += placed(self._outline(glyph), x, baseline, size / self.em)
            x += self._read(">H", self.tables["hmtx"] + 4 * glyph)[0] * size / self.em + tracking
        return outlines

    def _read(self, layout, at):
        return struct.unpack_from(layout, self.data, at)

    def _outline(self, glyph):
        start, end = self._read(">II", self.tables["loca"] + 4 * glyph)
        if start == end:
            return []
        at = self.tables["glyf"] + start
        count, = self._read(">h", at)
        *ends, instructions = self._read(f">{count + 1}H", at + 10)
        at += 12 + 2 * count + instructions
        flags = []
        while len(flags) <= ends[-1]:
            flag = self.data[at]
            flags += [flag] * (1 + self.data[at + 1] if flag & REPEATS else 1)
            at += 2 if flag & REPEATS else 1
        xs, at = self._coordinates(flags, at, short=2, same=16)
        ys, at = self._coordinates(flags, at, short=4, same=32)
        points = [((x, -y), flag & ON_CURVE) for x, y, flag in zip(xs, ys, flags)]
        return [_flattened(points[first + 1:last + 1]) for first, last in zip([-1] + ends, ends)]

    def _coordinates(self, flags, at, short, same):
        values = [0]
        for flag in flags:
            step = 0
            if flag & short:
                step, at = self.data[at] * (1 if flag & same else -1), at + 1
            elif not flag & same:
                step, at = self._read(">h", at)[0], at + 2
            values.append(values[-1] + step)
        return values[1:], at


def _between(a, b, share):
    return (a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share)


def _flattened(points):
    polygon = []
    for i, (point, is_on) in enumerate(points):
        if is_on:
            polygon.append(point)
            continue
        start, end = (other if on else _between(other, point, .5)
                      for other, on in (points[i - 1], points[(i + 1) % len(points)]))
        polygon += [start] + bezier(start, _between(start, point, 2 / 3), _between(end, point, 2 / 3), end, 5)
    return polygon
