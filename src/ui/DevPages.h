#pragma once
#include "engine/widgets/Lists.h"
#include "engine/widgets/Views.h"
#include "ui/PopupUIBase.h"

// Pages for whoever makes or tests the game. The key of the console lists them; each is also opened by its name.
class DevPages {
public:
    // The page fills the container, in which it lies around the middle of the screen.
    using Build = std::function<void(Panel& container, Rect room)>;
    static void Add(std::string name, Build build);
    // An empty name opens the list; so does one that no page has.
    static void Open(const std::string& name = {});
    // A list that scrolls in the room of a page, its rows as wide as it is. Reposition() when all of them are added.
    static Grid& AddList(Panel& container, Rect room, float rowHeight);
    // The list of pages comes, or what is open of all this goes.
    static void Toggle();
};

class UIPanel_DevPages : public PopupUIBase {
public:
    struct Data {
        std::string page;
    } data;
    void InitPanel() override;
};

// A text that is asked for anew in each frame.
class Reading : public Label {
public:
    explicit Reading(std::function<std::string()> read) : read(std::move(read)) {}
    void Update() override { SetText(read()); }

private:
    std::function<std::string()> read;
};
