/*
 * Keeps the testers' pages by name and shows them in one kind of panel. Add enters a page's build
 * function; Open brings up the panel with a name, and InitPanel either has that page built or,
 * when the name isn't found, lists them all as buttons that call Open again. Pages can use AddList
 * for rows of their own.
 */
#include "ui/DevPages.h"
#include "engine/Registry.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
const Registry<DevPages::Build> pages{"testers' pages"};
}

void UIPanel_DevPages::InitPanel() {
    if (const DevPages::Build* build = pages.Find(data.page)) {
        const Rect room = AddWindow({2400, 960}, Look::Coral, data.page);
        return (*build)(Container(), room);
    }
    const Rect room = AddWindow({1100, 800}, Look::Grape, "Pages");
    ScrollView& view = Container().Add<ScrollView>("_ScrollView", room);
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    // The buttons take grid.cell as their size when they are added, so it has to be settled before
    // the loop.
    grid.cell.y = 84;
    grid.FitColumns(room.Width(), 300);
    for (const auto& [name, build] : pages)
        grid.Add<PushButton>("btn_" + name, grid.cell, Look::Sky, name).onClick = [name] { DevPages::Open(name); };
    grid.Reposition();
}

void DevPages::Add(std::string name, Build build) {
    pages.Enter(std::move(name), std::move(build));
}
Grid& DevPages::AddList(Panel& container, Rect room, float rowHeight) {
    container.Add<Box>("inset", room, Skin::Style(Look::Inset));
    ScrollView& view = container.Add<ScrollView>("_ScrollView", room.Inside(8, 6));
    view.margin = 12;
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    grid.gap.y = 12;
    grid.cell = {view.size.x - 32, rowHeight};
    return grid;
}
void DevPages::Open(const std::string& name) {
    // Lessons don't matter to whoever tests the game.
    UIManager::OpenUIPanel<UIPanel_DevPages>({name}, UILayer::UITutor, ShowUIType::ReplaceFirst);
}
void DevPages::Toggle() {
    if (const auto panel = UIManager::TryGetUI<UIPanel_DevPages>())
        UIManager::CloseUIPanel(*panel);
    else
        Open();
}
