#pragma once

// How art goes into a port. Containers change the mode while they draw their children.
enum DrawMode {
    kDrawStrokes = -2,     // strokes only
    kDrawPaint = 0,        // fills and strokes
    kDrawAddColored = 1,   // sets the fill colour and adds the outline to the port's path
    kDrawClip = 2,         // the same; a mask only adds its outline
    kDrawAddOutline = 3,   // adds the outline to the port's path
    kDrawStartColored = 4, // sets the fill colour and starts a new path with the outline
};

// What the drawing of art answers when something was painted. 0 is nothing; anything else has ended the
// drawing early.
constexpr int kPainted = 200;
