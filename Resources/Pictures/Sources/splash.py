"""The picture of the splash window tells what the program does: a path is revolved, by way of its wires, into a solid.
And the credits."""

import math

from canvas import Canvas, bezier, box, mixed, oval, rgb
from lettering import Font

WIDTH, HEIGHT = 480, 240
TILT = math.radians(17)  # the eye looks down by this
LIGHT, GLINT = (-.48, .56, .675), (-.26, .31, .915)  # towards the lamp, and half way between it and the eye
BLUES = [rgb(c) for c in (0x0E2A5C, 0x2563B8, 0x5EA2F0, 0xC4E2FF)]
ORANGES = [rgb(c) for c in (0x6B2408, 0xD2600E, 0xFF9F38, 0xFFE0AE)]
WIRE, PATH = rgb(0x8FC0FF, .75), rgb(0xFFB25C)

# Radius and height.
VASE = [((21, 0), (30, 14), (52, 42), (50, 78)), ((50, 78), (48, 110), (17, 116), (17, 143)),
        ((17, 143), (17, 156), (23, 166), (31, 172))]


def seen(x, y, z):
    """Right, up and towards the eye."""
    return (x, y * math.cos(TILT) - z * math.sin(TILT), y * math.sin(TILT) + z * math.cos(TILT))


def on_screen(origin, point):
    return (origin[0] + point[0], origin[1] - point[1])


def shade(normal, ramp):
    diffuse, specular = (max(0, sum(n * v for n, v in zip(normal, toward))) for toward in (LIGHT, GLINT))
    level = min(.999, .17 + .66 * diffuse ** 1.4 + .3 * (1 - abs(normal[2])) ** 3) * (len(ramp) - 1)
    return mixed(mixed(ramp[int(level)], ramp[int(level) + 1], level % 1), rgb(0xFFFFFF), .8 * specular ** 48)


def swept(radius, height, degrees):
    return seen(radius * math.cos(math.radians(degrees)), height, radius * math.sin(math.radians(degrees)))


def revolve(canvas, origin, profile, ramp, start=0, end=360, step=3):
    """From the back to the front, facet by facet."""
    facets = []
    for (r0, h0), (r1, h1) in zip(profile, profile[1:]):
        length = math.hypot(r1 - r0, h1 - h0)
        for a in range(start, end, step):
            corners = [swept(r0, h0, a), swept(r0, h0, a + step), swept(r1, h1, a + step), swept(r1, h1, a)]
            normal = swept((h1 - h0) / length, (r0 - r1) / length, a + step / 2)
            is_inside = normal[2] < 0
            color = mixed(shade([-n for n in normal], ramp), ramp[0], .55) if is_inside else shade(normal, ramp)
            facets.append((sum(c[2] for c in corners), [on_screen(origin, c) for c in corners], color))
    for _, corners, color in sorted(facets):
        canvas.fill([corners], color)
        canvas.stroke([corners + corners[:1]], color, .7)  # closes the seams


def shadow(canvas, x, y, radius):
    canvas.fill(oval(x, y, radius, radius / 3),
                lambda u, v: rgb(0x040A18, .7 * max(0, 1 - math.hypot(u - x, 3 * (v - y)) / radius)))


def backdrop():
    canvas = Canvas(WIDTH, HEIGHT)
    canvas.fill(box(0, 0, WIDTH, HEIGHT), lambda x, y: mixed(rgb(0x24508F), rgb(0x0B1730),
                                                             math.hypot(x - 370, 1.3 * (y - 130)) / 360))
    horizon = 150

    def fading(x, y):
        return rgb(0x8FC0FF, max(0, y - horizon - 12) / 420)

    canvas.stroke([[(340 + 9 * i, horizon + 10), (340 + 81 * i, HEIGHT)] for i in range(-38, 17)], fading, .7)
    canvas.stroke([[(0, horizon + 90 / d), (WIDTH, horizon + 90 / d)] for d in (1.1, 1.45, 1.9, 2.5, 3.3, 4.3)], fading, .7)
    return canvas


def vase(canvas, origin):
    """Its left is still wires, and ends in the path that it is made of."""
    profile = [VASE[0][0]] + [p for curve in VASE for p in bezier(*curve, 48)]
    shadow(canvas, origin[0] + 12, origin[1] + 2, 66)

    def wires(start, end, color):
        rings = [[on_screen(origin, swept(r, h, a)) for a in range(start, end + 1, 5)] for r, h in profile[::12]]
        ribs = [[on_screen(origin, swept(r, h, a)) for r, h in profile] for a in range(start, end + 1, 15)]
        canvas.stroke(rings + ribs, color, .6)

    wires(180, 255, WIRE[:3] + (.3,))
    revolve(canvas, origin, profile, BLUES, -104, 115)
    wires(105, 180, WIRE)

    curves = [[on_screen(origin, swept(r, h, 180)) for r, h in curve] for curve in VASE]
    canvas.stroke([[curve[0]] + bezier(*curve, 24) for curve in curves], PATH, 1.8)
    for before, after in zip(curves, curves[1:]):
        canvas.stroke([[before[2], after[1]]], rgb(0xFFFFFF, .85), .8)
        canvas.fill(oval(*before[2], 2.2) + oval(*after[1], 2.2), rgb(0xFFFFFF))
    for x, y in [curve[0] for curve in curves] + [curves[-1][-1]]:
        canvas.fill(box(x - 3, y - 3, x + 3, y + 3), PATH)
        canvas.fill(box(x - 1.6, y - 1.6, x + 1.6, y + 1.6), rgb(0xFFFFFF))


def round_profile(distance, radius, start, end):
    angles = (math.radians(a) for a in range(start, end + 1, 6))
    return [(distance + radius * math.cos(a), radius + radius * math.sin(a)) for a in angles]


def title(canvas):
    bold, plain, depth = Font("DejaVuSans-Bold.ttf"), Font("DejaVuSans.ttf"), 12
    for step in range(depth, 0, -1):
        canvas.fill(bold.text("Vertiscape", 21 + step * .38, 88 + step * .34, 43, -1.2),
                    mixed(ORANGES[2], ORANGES[0], step / depth * .8))
    canvas.fill(bold.text("Vertiscape", 21, 88, 43, -1.2), rgb(0xFFFFFF))
    canvas.fill(plain.text("3D for people who draw", 22, 117, 14, .4), rgb(0xBBD6FA))


def splash():
    canvas = backdrop()
    vase(canvas, (378, 202))
    shadow(canvas, 440, 220, 36)
    revolve(canvas, (433, 219), round_profile(0, 22, -90, 90), ORANGES, step=5)
    shadow(canvas, 282, 217, 52)
    revolve(canvas, (276, 215), round_profile(27, 9, -180, 180), ORANGES, step=4)
    title(canvas)
    return canvas


CREDITS = [
    ("Vertiscape", "Designed and built by Zentu"),
    ("From path to solid", "Extruding, revolving and mapping"),
    ("And back to artwork", "Vector rendering with exact edges"),
    ("With thanks to", "The makers of DejaVu, FreeType and SDL"),
    ("And to you", "For drawing with it"),
]


def credits():
    pitch, bold, plain = 44, Font("DejaVuSans-Bold.ttf"), Font("DejaVuSans.ttf")
    canvas = Canvas(275, pitch * len(CREDITS), rgb(0xFFFFFF))
    for i, (heading, text) in enumerate(CREDITS):
        canvas.fill(bold.text(heading, 0, i * pitch + 12, 11), rgb(0x336EB8))
        canvas.fill(plain.text(text, 0, i * pitch + 27, 11), rgb(0x2B323D))
    return canvas
