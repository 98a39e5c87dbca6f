#pragma once

#include "Tests/App/Framework/PlainView.h"
#include "Tests/App/Shell/ProgramFixture.h"

// The program with PlainViews for documents, for tests of the shell itself.
class PlainMainApplication : public MainApplication {
public:
    ViewWindow* NewDocument() override { return new PlainView(this); }
};

class PlainProgram : public ProgramFixture {
public:
    PlainProgram() { makeApplication = std::make_unique<PlainMainApplication>; }

    PlainView& View() { return static_cast<PlainView&>(*app->currentWindow); }

    std::string Titles() const // of the Window menu
    {
        std::string titles;
        for (const Window* window : app->windowMenuWindows)
            titles += window->GetTitle() + ';';
        return titles;
    }
};
