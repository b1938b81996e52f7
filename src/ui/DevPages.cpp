#include "ui/DevPages.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
struct PageData : UIPanelDataBase {
    explicit PageData(std::string page) : UIPanelDataBase("UIPanel_DevPages"), page(std::move(page)) {}
    std::string page;
};
} // namespace

void UIPanel_DevPages::InitPanel() {
    const auto& pages = DevPages::Instance().pages;
    const std::string& wanted = Data<PageData>()->page;
    const auto page = std::ranges::find(pages, wanted, &std::pair<std::string, DevPages::Build>::first);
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
void DevPages::Open(const std::string& name) {
    UIManager::Open(std::make_unique<PageData>(name), UILayer::MostTop, ShowUIType::ReplaceFirst);
}
void DevPages::Toggle() {
    if (const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName("UIPanel_DevPages"))
        UIManager::Close(*panel);
    else
        Open();
}
