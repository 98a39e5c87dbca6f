#pragma once

#include "App/Framework/Application/Preferences.h"

#include <span>

class Application;

// A palette that a command of the menus opens and closes. The application finds its window by its PaletteIndex.
struct PaletteEntry {
    enum Availability { kAlways, kNotForObjects, kForText };

    PaletteNumber index;
    int16_t command;
    int showText; // of the menu item; the text that hides it is the next one
    Availability availability;
    void (*show)(Application* owner); // opens it, or hides it when it is visible
};

std::span<const PaletteEntry> PaletteTable(); // in the order of their indexes
