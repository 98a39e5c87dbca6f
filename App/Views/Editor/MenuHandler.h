#pragma once

#include "App/Framework/Application/Application.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <algorithm>
#include <span>

constexpr int32_t kOwnTopic = 0, kActsInHelpMode = -1;

// What a kind of window, or the program, does for a menu item, or else in help mode.
template<class Editor>
struct MenuHandler {
    int16_t id;
    void (*run)(Editor& editor); // null: there is nothing to do
    int32_t topic = kOwnTopic;
};

// A handler that runs the command which that operation of the window makes.
template<auto make, class Editor>
void Make(Editor& window)
{
    window.DoCommand((window.*make)());
}

// False when the item is not among them.
template<class Editor>
bool RunMenuHandler(Editor& editor, std::type_identity_t<std::span<const MenuHandler<Editor>>> handlers, int16_t id)
{
    const auto handler = std::ranges::find(handlers, id, &MenuHandler<Editor>::id);
    if (handler == handlers.end())
        return false;
    const int32_t topic = handler->topic == kOwnTopic ? kCommandTopicBase + id : handler->topic;
    const bool isExplained = topic != kActsInHelpMode && application->ExplainInHelpMode(topic);
    if (!isExplained && handler->run)
        handler->run(editor);
    return true;
}

constexpr bool IsWithin(int id, int first, int last)
{
    return id >= first && id <= last;
}
