"""The family of small drawings: dark outlines of one pixel, three blues for the sides of solids, orange for what a tool
does. A glyph is a list of layers; a theme gives their colors."""

import math
from typing import NamedTuple

from canvas import arc, box, oval, path, placed, rgb

PLAIN = dict(ink=0x2B323D, paper=0xFFFFFF, light=0xE3EDFA, mid=0xA5C4EE, dark=0x5E92D6, accent=0x336EB8, act=0xE2700F,
             ground=0xF0F0F0)
SELECTED = dict(ink=0xFFFFFF, paper=0x336EB8, light=0x8DB4E8, mid=0x5B8FD3, dark=0x21508E, accent=0xFFFFFF,
                act=0xFFD28A, ground=0x336EB8)


class Layer(NamedTuple):
    lines: list
    fill: str = None
    stroke: str = "ink"
    width: float = 1


def shape(lines, fill=None, stroke="ink", width=1):
    return [Layer(path(lines) if isinstance(lines, str) else lines, fill, stroke, width)]


def solid(lines, fill="ink"):
    return shape(lines, fill, None)


def line(lines, stroke="ink", width=1):
    return shape(lines, None, stroke, width)


def moved(glyph, x, y, scale=1, turn=0):
    return [layer._replace(lines=placed(layer.lines, x, y, scale, turn)) for layer in glyph]


def paint(canvas, glyph, theme=PLAIN):
    for layer in glyph:
        if layer.fill:
            canvas.fill(layer.lines, rgb(theme[layer.fill]))
        if layer.stroke:
            canvas.stroke(layer.lines, rgb(theme[layer.stroke]), layer.width)
    return canvas


def head(x, y, degrees, color="act", size=1):
    """Of an arrow, with its tip there."""
    return moved(solid("M0 0 -4.6 -2.9 -4.6 2.9Z", color), x, y, size, degrees)


def turning(x, y, rx, ry, start, end, color="act"):
    """An arrow along a clockwise arc."""
    curve = arc(x, y, rx, ry, start, end)
    (x0, y0), (x1, y1) = curve[0][-3], curve[0][-1]
    angle = math.atan2(y1 - y0, x1 - x0)
    tip = (x1 + 3.4 * math.cos(angle), y1 + 3.4 * math.sin(angle))
    return line(curve, color, 1.5) + head(*tip, math.degrees(angle), color)


def plus(x, y, color="ink"):
    return solid(box(x - 3, y - 1, x + 3, y + 1), color) + solid(box(x - 1, y - 3, x + 1, y + 3), color)


def minus(x, y, color="ink"):
    return solid(box(x - 3, y - 1, x + 3, y + 1), color)


def anchor(x, y, fill="paper"):
    return shape(box(x - 2, y - 2, x + 2, y + 2), fill)


def ball(x, y, r, shine=True):
    """Lit from the upper left, in bands."""
    bands = solid(oval(x, y, r), "dark") + solid(oval(x - r * .15, y - r * .15, r * .78), "mid")
    if shine:
        bands += solid(oval(x - r * .3, y - r * .3, r * .42), "light")
    return bands + line(oval(x, y, r))


def faces(*sides):
    """Pairs of an outline and its color."""
    return [layer for outline, fill in sides for layer in shape(outline, fill)]


# Those below fill 20 by 20 pixels, but for the arrows, whose tip is at the origin.

ARROW = "M.5 .5 .5 15 4 11.8 6.4 17.2 8.8 16.1 6.5 10.9 11 10.9Z"
BLACK_ARROW, WHITE_ARROW = shape(ARROW, "ink"), shape(ARROW, "paper")
DEPTH = line("M13.5 16 17 10", "act", 1.5) + head(19, 6.5, -60, size=.9) + head(11.5, 19.5, 120, size=.9)

HAND = shape("M7 18.5 C5.5 16 3.5 14 1.8 11.2 C1 9.6 2.6 8.6 3.8 9.8 L5.5 11.8 L5.5 4 C5.5 2.2 8.5 2.2 8.5 4"
             "L8.5 2.3 C8.5 .4 11.5 .4 11.5 2.3 L11.5 3.4 C11.5 1.6 14.5 1.6 14.5 3.4 L14.5 5.8 C14.5 4 17.5 4 17.5 5.8"
             "L17.5 12 C17.5 14.5 16 16 15.2 18.5Z", "paper") + line("M8.5 4 8.5 9M11.5 3.4 11.5 9M14.5 5.8 14.5 9.5")
FIST = shape("M7 18.5 C5.5 16 3 14.5 3 11.5 C3 9.8 4.3 9.4 5.5 9.6 L5.5 8 C5.5 6.2 8.5 6.2 8.5 7.6"
             "C8.5 5.4 11.5 5.4 11.5 7.4 C11.5 5.6 14.5 5.6 14.5 8 C14.5 6.6 17.5 6.6 17.5 8.6 L17.5 12"
             "C17.5 14.5 16 16 15.2 18.5Z", "paper") + line("M5.5 9.6 5.5 12M8.5 7.6 8.5 10M11.5 7.4 11.5 10M14.5 8 14.5 10")
LENS = line("M13 13 18 18", width=2.6) + shape(oval(8, 8, 6.4), "paper", width=1.3)

CUBE = faces(("M10.5 1.5 18.5 5 10.5 8.8 2.5 5Z", "light"), ("M2.5 5 10.5 8.8 10.5 19 2.5 14.8Z", "mid"),
             ("M18.5 5 10.5 8.8 10.5 19 18.5 14.8Z", "dark"))
CONE_OUTLINE = "M10 1 L2.3 15.3 C1.5 19.8 18.5 19.8 17.7 15.3Z"
CONE = (solid(CONE_OUTLINE, "mid") + solid("M10 1 L12.5 18.5 C15.5 18.2 18 17.2 17.7 15.3Z", "dark") +
        solid("M10 1 4.6 17.6 7.6 18.5Z", "light") + line(CONE_OUTLINE))
DRUM_OUTLINE = "M3.5 4.5 L3.5 15.5 C3.5 19.6 16.5 19.6 16.5 15.5 L16.5 4.5"
DRUM = (solid(DRUM_OUTLINE, "mid") + solid("M12 4.5 L12 18.4 C14.5 18.1 16.5 17.2 16.5 15.5 L16.5 4.5Z", "dark") +
        line(DRUM_OUTLINE) + shape(oval(10, 4.5, 6.5, 3), "light"))
STAR = [[(r * math.sin(i * math.pi / 5), -r * math.cos(i * math.pi / 5)) for i, r in enumerate([1, .46] * 5 + [1])]]
ARTWORK = shape("M2.5 4.5 17.5 1.5 17.5 15.5 2.5 18.5Z", "paper") + solid(placed(STAR, 10, 10.4, 5.8, -8), "act")
PAGE = (shape("M3.5 1.5 12.5 1.5 16.5 5.5 16.5 18.5 3.5 18.5Z", "paper") + line("M12.5 1.5 12.5 5.5 16.5 5.5") +
        solid(box(6, 8, 14, 16), "mid"))

SCALE = (shape(box(1.5, 1.5, 18.5, 18.5), "paper", "dark") + shape(box(1.5, 10.5, 9.5, 18.5), "mid") +
         line("M11 9 14 6", "act", 1.5) + head(17, 3, -45))
FIELD = shape(box(8.5, 12.5, 21.5, 20.5, 1), "paper") + [
    layer for x in (11, 14, 17) for layer in solid(box(x, 16, x + 2, 18))]  # marks the tools that ask for numbers
TRACKBALL = ball(10, 10, 6.6) + turning(10, 9.2, 9.4, 3.8, -25, 140)
ROTATE = turning(10, 10.5, 7.5, 7.5, 20, 300) + solid(oval(10, 10.5, 2))
LETTERS = dict(x="M.5 .5 5.5 6.5M5.5 .5 .5 6.5", y="M.5 .5 3 3.8 5.5 .5M3 3.8 3 6.5", z="M.5 .5 5.5 .5 .5 6.5 5.5 6.5")


def around_axis(letter):
    return turning(10, 10.5, 7.8, 7.8, 20, 300) + moved(line(LETTERS[letter], width=1.4), 7, 7)


TEXT = solid("M3 2 17 2 17 6.5 16 6.5 15 4 11.5 4 11.5 16.3 14 17 14 18 6 18 6 17 8.5 16.3 8.5 4 5 4 4 6.5 3 6.5Z")
NIB = (shape("M.5 .5 L11 3.6 C13 4.4 13.8 6.4 13.8 9 L9 13.8 C6.4 13.8 4.4 13 3.6 11Z", "paper") + line("M1 1 6.5 6.5") +
       solid(oval(7.2, 7.2, 1.5)) + shape("M14 8.8 16.8 11.6 11.6 16.8 8.8 14Z", "dark"))  # its tip is at the origin
CURVE = line("M1 18 C2 12.5 5 9.5 9.5 9.5 C14 9.5 17 12.5 18 18", width=1.2) + anchor(9.5, 9.5)
CONVERT = (line("M2 18 9.5 5.5 17 18", width=1.2) + line("M2 5.5 17 5.5", "act") + solid(oval(2, 5.5, 1.7), "act") +
           solid(oval(17, 5.5, 1.7), "act") + anchor(9.5, 5.5))
RINGS = line(oval(5.5, 15.5, 2.7) + oval(14.5, 15.5, 2.7), "accent", 1.4)
SCISSORS = line("M7 13 14.5 1.5M13 13 5.5 1.5", width=1.5) + RINGS
SHUT_SCISSORS = line("M7.5 13.3 9.6 9 10.3 1M12.5 13.3 10.4 9 9.7 1", width=1.5) + RINGS

TOOLS = {  # by their numbers
    1: ("Select", moved(BLACK_ARROW, 5, 1)),
    2: ("DirectSelect", moved(WHITE_ARROW, 5, 1)),
    3: ("GroupSelect", moved(WHITE_ARROW, 2, 1) + plus(16, 16, "act")),
    4: ("DepthMove", moved(BLACK_ARROW, 1, 0, .85) + DEPTH),
    5: ("Hand", HAND),
    6: ("ZoomIn", LENS + plus(8, 8, "act")),
    7: ("ZoomOut", LENS + minus(8, 8, "act")),
    8: ("Box", CUBE),
    9: ("Sphere", ball(10, 10, 8.5)),
    10: ("Cone", CONE),
    11: ("Cylinder", DRUM),
    12: ("Artwork", ARTWORK),
    13: ("Page", PAGE),
    14: ("Scale", SCALE),
    15: ("NumericScale", SCALE + FIELD),
    17: ("Trackball", TRACKBALL),
    18: ("NumericTrackball", TRACKBALL + FIELD),
    20: ("Rotate", ROTATE),
    21: ("NumericRotate", ROTATE + FIELD),
    23: ("Text", TEXT),
    24: ("Pen", moved(NIB, 1.5, 1.5)),
    25: ("AddPoint", moved(CURVE, 0, 1) + plus(15, 4, "act")),
    26: ("DeletePoint", moved(CURVE, 0, 1) + minus(15, 4, "act")),
    27: ("Scissors", SCISSORS),
    28: ("ConvertPoint", CONVERT),
    29: ("Ellipse", shape(oval(10, 10, 8.5, 6.5), "mid")),
    30: ("Rectangle", shape(box(1.5, 3.5, 18.5, 16.5), "mid")),
    31: ("RoundedRectangle", shape(box(1.5, 3.5, 18.5, 16.5, 4), "mid")),
    35: ("RotateX", around_axis("x")),
    37: ("RotateY", around_axis("y")),
    39: ("RotateZ", around_axis("z")),
}
