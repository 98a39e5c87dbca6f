"""Icons, and the small pictures of palettes."""

from canvas import Canvas, arc, box, mixed, oval, placed, rgb
from glyphs import PLAIN, STAR, ball, faces, line, moved, paint, shape, solid

# --- Icons

V_FRONT = "M2 6 7.6 6 10.5 15 13.4 6 19 6 13.4 21 7.6 21Z"
LOGO = (solid("M7.6 6 10.6 3.6 13.5 12.6 10.5 15Z", "dark") + solid("M19 6 22 3.6 16.4 18.6 13.4 21Z", "dark") +
        solid("M2 6 5 3.6 10.6 3.6 7.6 6ZM13.4 6 16.4 3.6 22 3.6 19 6Z", "mid") + solid(V_FRONT, "paper"))  # 24 by 24


def program_icon(size=64):
    canvas, unit = Canvas(size, size), size / 32
    canvas.fill(box(unit, unit, size - unit, size - unit, 6 * unit),
                lambda x, y: mixed(rgb(0x2F6BBA), rgb(0x142B52), y / size))
    return paint(canvas, moved(LOGO, 4 * unit, 4 * unit, unit), dict(PLAIN, dark=PLAIN["act"], mid=0xFFC27A))


def document_icon():
    sheet = shape("M5.5 1.5 20.5 1.5 27.5 8.5 27.5 30.5 5.5 30.5Z", "paper") + shape("M20.5 1.5 20.5 8.5 27.5 8.5Z", "light")
    return paint(paint(Canvas(32, 32), sheet), moved(LOGO, 6.8, 8.6, .82),
                 dict(PLAIN, paper=PLAIN["accent"], dark=PLAIN["act"], mid=0xFFC27A))


DISC = solid(oval(16, 16, 15), "accent")
ALERT_ICONS = {  # 32 by 32
    "Note": DISC + solid(box(14, 14, 18, 25, 1), "paper") + solid(oval(16, 9.3, 2.4), "paper"),
    "Question": DISC + line("M11.2 12.4 C11.2 6.2 20.8 6.2 20.8 12.2 C20.8 16 16 15.4 16 19", "paper", 3) +
                solid(oval(16, 24.2, 2), "paper"),
    "Warning": shape("M16 4 29.5 27.5 2.5 27.5Z", "act", "act", 4) + line("M16 11.5 16 19", "paper", 3.2) +
               solid(oval(16, 24.2, 2), "paper"),
}


def handle(selected, corner, locked):
    """The mark of an anchor point, around the pixel (7, 7): square at a corner, filled when selected.
    It stays within two pixels of that, for no more is redrawn around an object."""
    outline = box(5.5, 5.5, 9.5, 9.5) if corner else oval(7.5, 7.5, 2)
    theme = dict(PLAIN, accent=0x8A8F98) if locked else PLAIN
    return paint(Canvas(15, 15), shape(outline, "accent" if selected else "paper", "accent"), theme)


# --- Bitmaps with masks: the size and the glyph

VASE_OUTLINE = ("M6 2.5 C6 5 8 5 7.4 6.5 C3 9 3.5 12.5 6.5 15.5 L11.5 15.5 C14.5 12.5 15 9 10.6 6.5 C10 5 12 5 12 2.5Z")
EDIT_MARKS = {  # 18 by 17, in the columns of the objects palette
    "RevolveMark": shape(VASE_OUTLINE, "mid"),
    "ExtrudeMark": faces(("M2.5 6.5 7.5 2.5 15.5 2.5 10.5 6.5Z", "light"), ("M10.5 6.5 15.5 2.5 15.5 10.5 10.5 14.5Z", "dark"),
                         (box(2.5, 6.5, 10.5, 14.5), "mid")),
    "BevelMark": shape("M3.5 2.5 9 2.5 14.5 8 14.5 14.5 3.5 14.5Z", "mid") + line("M9 2.5 14.5 8", "act", 2),
    "ArtMark": shape(box(2.5, 2.5, 15.5, 14.5), "paper") + solid(placed(STAR, 9, 9, 5.2), "act"),
}
MASKED = {
    "VisibleHeader": (15, 12, shape("M1 6 C4.5 .8 10.5 .8 14 6 C10.5 11.2 4.5 11.2 1 6Z", "paper") + solid(oval(7.5, 6, 2.3))),
    "LockHeader": (13, 12, line(arc(6.5, 4.2, 2.5, 3, 160, 380), width=1.3) + solid(box(2, 5, 11, 12, 1))),
    "RowMark": (8, 7, line("M1 3.8 3 5.8 7 1", "accent", 1.6)),
    "Collapsed": (10, 10, solid("M2 .5 8 5 2 9.5Z")),
    "Expanded": (10, 10, solid("M.5 2 9.5 2 5 8Z")),
    "SliderThumb": (11, 15, shape(box(1.5, .5, 9.5, 14.5, 2), "accent", "accent") + line("M5.5 4.5 5.5 10.5", "paper")),
    "FlatShading": (22, 22, shape(oval(11, 11, 9.5), "mid")),
    "DiffuseShading": (22, 22, ball(11, 11, 9.5, shine=False)),
    "PhongShading": (22, 22, ball(11, 11, 9.5) + solid(oval(7.6, 7.6, 2), "paper")),
    "ShadingOptions": (22, 22, ball(13, 13, 7.5) + solid(oval(3.5, 3.5, 2.2), "act") +
                       line("M7.5 2.5 10 2.5M2.5 7.5 2.5 10", "act", 1.2)),
    **{name: (18, 17, glyph) for name, glyph in EDIT_MARKS.items()},
}

# --- The choices of the extrude and revolve palettes, 32 by 28

TUBE = shape("M7.2 10.6 L17.6 3.6 C25.5 -.6 33 10.4 26.4 16.8 L16.4 24.4Z", "dark")
WEDGE_TOP = [[(16, 9.5)] + arc(16, 9.5, 13.5, 7, 125, 415)[0] + [(16, 9.5)]]
WEDGE_WALLS = [arc(16, 9.5, 13.5, 7, a, b)[0] + arc(16, 19.5, 13.5, 7, b, a)[0] + arc(16, 9.5, 13.5, 7, a, a)[0][:1]
               for a, b in ((125, 180), (0, 55))]
WEDGE_ENDS = "M16 9.5 8.3 15.2 8.3 25.2 16 19.5ZM16 9.5 23.7 15.2 23.7 25.2 16 19.5Z"
CHOICES = {
    "ExtrudeCapped": TUBE + shape(oval(11.5, 17.5, 8.4), "light"),
    "ExtrudeOpen": TUBE + solid(oval(11.5, 17.5, 8.4), "ink") +
                   solid([arc(11.5, 17.5, 8.4, 8.4, 35, 255)[0] + arc(17, 13.5, 8.4, 8.4, 215, 73)[0]], "mid") +
                   line(oval(11.5, 17.5, 8.4)),
    "BevelInward": shape("M6.5 24.5 6.5 10.5 12.5 4.5 19.5 4.5 25.5 10.5 25.5 24.5Z", "mid") +
                   line("M6.5 10.5 12.5 4.5M19.5 4.5 25.5 10.5", "act", 2),
    "BevelOutward": shape("M1.5 24.5 1.5 10.5 7.5 4.5 24.5 4.5 30.5 10.5 30.5 24.5Z", "light") +
                    shape(box(7.5, 4.5, 24.5, 24.5), "mid") + line("M1.5 10.5 7.5 4.5M24.5 4.5 30.5 10.5", "act", 2),
    "RevolveClosed": shape(WEDGE_WALLS, "dark") + shape(WEDGE_ENDS, "act") + shape(WEDGE_TOP, "light"),
    "RevolveOpen": shape(WEDGE_ENDS, "ink") + shape(WEDGE_WALLS, "dark") + shape(WEDGE_TOP, "light"),
}
