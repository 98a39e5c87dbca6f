#!/usr/bin/env python3
"""Draws every picture of the program into the folder above, and writes Pictures.rc, which lists them. Run it after
changing a drawing; building the program needs only what it has made."""

import sys
from pathlib import Path

sys.dont_write_bytecode = True

import cursors
import marks
import splash
from canvas import Canvas, rgb
from glyphs import PLAIN, SELECTED, TOOLS, moved, paint

PICTURES = Path(__file__).resolve().parent.parent
TOOL_SIZE, TOOL_MARGIN = 28, 4

statements = ["// Written by Sources/draw.py."]


def add(name, kind, file, canvas, more=""):
    (PICTURES / file).parent.mkdir(parents=True, exist_ok=True)
    canvas.save(PICTURES / f"{file}.png")
    statements.append(f'{name} {kind} "{file}.png"{more}')


def add_cursor(name, file, glyph):
    add(name, "CURSOR", file, cursors.draw_cursor(glyph), f", {cursors.HOT_SPOT}, {cursors.HOT_SPOT}")


def on_ground(width, height, glyph, theme):
    return paint(Canvas(width, height, rgb(theme["ground"])), glyph, theme)


def add_tools():
    for base, folder, theme in ("kToolBitmapBase", "Tools", PLAIN), ("kSelectedToolBitmapBase", "SelectedTools", SELECTED):
        for tool, (name, glyph) in TOOLS.items():
            picture = on_ground(TOOL_SIZE, TOOL_SIZE, moved(glyph, TOOL_MARGIN, TOOL_MARGIN), theme)
            add(f"{base} + {tool}", "BITMAP", f"{folder}/{name}", picture)


def add_cursors():
    for tool, (name, glyph) in cursors.tool_cursors().items():
        add_cursor(f"kToolCursorBase + {tool}", f"ToolCursors/{name}", glyph)
    for name, glyph in cursors.OTHER_CURSORS.items():
        add_cursor(f"kCursor{name}", f"Cursors/{name}", glyph)
    for frame in range(cursors.BUSY_FRAMES):
        add_cursor(f"kCursorFirstBusy + {frame}", f"BusyCursors/Busy{frame:02}", cursors.busy(frame))


def add_icons():
    add("kIconProgram", "ICON", "Icons/Program", marks.program_icon())
    add("kIconDocument", "ICON", "Icons/Document", marks.document_icon())
    for name, glyph in marks.ALERT_ICONS.items():
        add(f"kIconAlert{name}", "ICON", f"Icons/{name}", paint(Canvas(32, 32), glyph))
    for i in range(8):
        add(f"kIconFirstHandle + {i}", "ICON", f"Icons/Handle{i}", marks.handle(i & 1, i & 2, i & 4))


def add_marks():
    for name, (width, height, glyph) in marks.MASKED.items():
        picture = paint(Canvas(width, height), glyph)
        add(f"kBitmap{name}", "BITMAP", f"Marks/{name}", picture)
        add(f"kBitmap{name}Mask", "BITMAP", f"Marks/{name}Mask", picture.mask())
    for name in marks.EDIT_MARKS:
        add(f"kBitmap{name}Pressed", "BITMAP", f"Marks/{name}Pressed", on_ground(*marks.MASKED[name], SELECTED))
    for name, glyph in marks.CHOICES.items():
        add(f"kBitmap{name}", "BITMAP", f"Marks/{name}", on_ground(32, 28, glyph, PLAIN))


def add_splash():
    add("kBitmapSplash", "BITMAP", "Splash", splash.splash())
    add("kBitmapCredits", "BITMAP", "Credits", splash.credits())


for add_family in add_tools, add_cursors, add_icons, add_marks, add_splash:
    statements.append("")
    add_family()
(PICTURES / "Pictures.rc").write_text("\n".join(statements) + "\n")
