#include "ui/DevPages.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

void UIPanel_DevPages::InitPanel() {
    const auto& pages = DevPages::Instance().pages;
    const auto page = std::ranges::find(pages, data.page, &std::pair<std::string, DevPages::Build>::first);
    if (page != pages.end()) {
        const Rect room = AddWindow({2400, 960}, Look::Coral, page->first);
        page->second(Container(), room);
        return;
    }
    const Rect room = AddWindow({1100, 800}, Look::Grape, "Pages");
    ScrollView& view = Container().Add<ScrollView>("_ScrollView", room);
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    grid.cell.y = 84;
    grid.FitColumns(room.Width(), 300);
    for (const auto& [name, build] : pages)
        grid.Add<PushButton>("btn_" + name, grid.cell, Look::Sky, name).onClick = [name] { DevPages::Open(name); };
    grid.Reposition();
}

void DevPages::Add(std::string name, Build build) {
    Instance().pages.emplace_back(std::move(name), std::move(build));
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
