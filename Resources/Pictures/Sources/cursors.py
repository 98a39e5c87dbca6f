"""Cursors: glyphs with a white rim, so that they show on any artwork. Each has its hot spot at the origin."""

from canvas import Canvas, arc, box, oval, rgb
from glyphs import (BLACK_ARROW, DEPTH, FIST, HAND, LENS, NIB, PLAIN, SCISSORS, SHUT_SCISSORS, TOOLS,
                    WHITE_ARROW, anchor, line, minus, moved, paint, plus, shape, solid)

SIZE = 32
HOT_SPOT = 9  # from the top and from the left
BUSY_FRAMES = 22

CROSS = line("M-6 .5 -2 .5M3 .5 7 .5M.5 -6 .5 -2M.5 3 .5 7") + solid(box(0, 0, 1, 1))
DART = "M.5 .5 .5 13 4.2 9.6 9.4 9.4Z"  # an arrow that is dragging
BEAM = line("M-2.5 -6.5 -.5 -6.5 .5 -5.5 1.5 -6.5 3.5 -6.5M.5 -5.5 .5 6.5M-2.5 7.5 -.5 7.5 .5 6.5 1.5 7.5 3.5 7.5")
CARET = line("M.5 12 .5 .5 9 9", width=1.3)
SMALL_NIB = moved(NIB, 0, 0, .85)
QUESTION = line("M13 4 C13 0 20 0 20 4 C20 7 16.5 6.5 16.5 10", "accent", 2) + solid(oval(16.5, 13.6, 1.3), "accent")


def badge(tool):
    return moved(TOOLS[tool][1], 6, 6, .75)


def pen(sign):
    return SMALL_NIB + moved(sign, 18, 18)


def centred(glyph, x, y):
    return moved(glyph, -x, -y)


def tool_cursors():
    """By the tool's number."""
    cursors = {tool: (name, CROSS + badge(tool)) for tool, (name, _) in TOOLS.items()}
    for tool, before in {16: 14, 19: 17, 22: 20, 36: 35, 38: 37, 40: 39}.items():  # with an origin
        cursors[tool] = (TOOLS[before][0] + "Drag", shape(DART, "ink") + moved(badge(before), 1, 1))
    own = {
        1: BLACK_ARROW, 2: WHITE_ARROW, 3: WHITE_ARROW + plus(15, 16), 4: BLACK_ARROW + moved(DEPTH, 1, 2),
        5: centred(HAND, 9, 8), 6: centred(TOOLS[6][1], 8, 8), 7: centred(TOOLS[7][1], 8, 8),
        23: BEAM + moved(TOOLS[23][1], 6, 6, .55), 24: SMALL_NIB, 25: pen(plus(0, 0, "act")),
        26: pen(minus(0, 0, "act")), 27: centred(SCISSORS, 10, 4), 28: CARET + anchor(12.5, 13.5, "act"),
    }
    return {tool: (name, own.get(tool, glyph)) for tool, (name, glyph) in sorted(cursors.items())}


OTHER_CURSORS = {  # kCursor... in the header
    "Move": shape(DART, "ink"),
    "OpenHand": centred(HAND, 9, 8),
    "ZoomLimit": centred(LENS, 8, 8),
    "Copy": moved(shape(DART, "paper"), 4, 4) + shape(DART, "ink") + plus(17, 17, "act"),
    "ClosedHand": centred(FIST, 9, 8),
    "Unusable": line(oval(.5, .5, 6.5) + [[(-4, -4), (5, 5)]], width=2),
    "Snapped": shape(DART, "paper"),
    "TextHorizontal": BEAM,
    "TextVertical": moved(BEAM, 1, 0, turn=90),
    "PenStart": pen(line("M-2 -2 2 2M2 -2 -2 2", width=1.3)),
    "PenClose": pen(line(oval(0, 0, 2.4), "act", 1.4)),
    "PenContinue": pen(line("M-2.5 2.5 2.5 -2.5", "act", 1.5)),
    "PenAdjust": pen(line("M-2.5 2 0 -2.5 2.5 2", "act", 1.4)),
    "PenJoin": pen(line("M-4.5 .5 3.5 .5", "act") + shape(box(-2.5, -1.5, 1.5, 2.5), "paper", "act")),
    "AddPointIdle": pen(plus(0, 0)),
    "DeletePointIdle": pen(minus(0, 0)),
    "ScissorsReady": centred(SCISSORS + solid(oval(10, 3.5, 1.8), "act"), 10, 4),
    "ScissorsCutting": centred(SHUT_SCISSORS, 10, 4),
    "ConvertPointIdle": CARET,
    "Help": BLACK_ARROW + QUESTION,
}


def busy(frame):
    start = 360 * frame / BUSY_FRAMES - 90
    return line(oval(.5, .5, 6.5), "mid", 3) + line(arc(.5, .5, 6.5, 6.5, start, start + 110), "accent", 3)


def draw_cursor(glyph):
    canvas, glyph = Canvas(SIZE, SIZE), moved(glyph, HOT_SPOT, HOT_SPOT)
    for layer in glyph:
        canvas.stroke(layer.lines, rgb(PLAIN["paper"]), 2 + (layer.width if layer.stroke else 0))
    return paint(canvas, glyph)
