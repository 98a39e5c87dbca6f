#pragma once

#include "App/Framework/Application/Application.h"
#include "Tests/App/Framework/PlainView.h"
#include "Tests/App/Framework/TestDesktop.h"

#include <gtest/gtest.h>

// An application with the program's resources, a frame with the menu bar, and PlainViews for documents.
class PlainApplication : public Application {
public:
    PlainApplication();
    ~PlainApplication() override;

    ViewWindow* NewDocument() override { return new PlainView(this); }
    bool ShowHelp(int32_t value, HelpCommand command) override;

    std::vector<int32_t> helpTopics; // that were asked for
};

class FrameworkFixture : public testing::Test, public TestDesktop {
public:
    // Handles what happens in that time; what is added to the script afterwards happens from then on.
    void Run(uint32_t milliseconds = 100);
    PlainView& NewView(); // shown, and owned by the application

    // Lets the next alerts end with these buttons, and notes their texts.
    void AnswerAlerts(std::initializer_list<int> buttons);
    std::vector<std::string> alerts;

    PlainApplication app;

private:
    std::deque<int> alertAnswers;
};

// All that the window's static items say, one line each.
std::string StaticTextsOf(WindowHandle dialog);
