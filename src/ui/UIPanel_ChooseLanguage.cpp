#include "ui/UIPanel_ChooseLanguage.h"
#include "ui/LanguageManager.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

void UIPanel_ChooseLanguage::InitPanel() {
    const Rect room = AddWindow({1180, 700}, Look::Sun, Say("screen.settings.language"));
    ScrollView& view = Container().Add<ScrollView>("_ScrollView", room);
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    view.margin = Skin::Tabs;
    grid.cell.y = 92;
    grid.columns = 3;
    grid.FitColumns(room.Width() - 2 * Skin::Tabs, 320);
    for (const auto& [name, code] : LanguageManager::LocalizedLanguageNameToCode()) {
        const bool spoken = code == LanguageManager::CurrentLanguageCode();
        Button& item = grid.Add<Button>("btn_" + code, grid.cell);
        item.style = &Skin::Style(spoken ? Look::CardGold : Look::Card);
        item.caption = {name, Skin::Dark(Skin::Value)};
        if (spoken) item.Add<Sprite>("sprite_Chose", item.Face().AtRight(48).Middle(48, 48), "icon_Tick");
        item.onClick = [this, name, spoken] {
            if (spoken) return;
            UIManager::CloseUIPanel(*this);
            LanguageManager::PlayerSelectedNewLanguage(name);
        };
    }
    grid.Reposition();
}
