#include "ui/UIManager.h"
#include "engine/Screen.h"
#include "engine/widgets/Controls.h"
#include "foundation/Terms.h"
#include "game/Game.h"
#include "ui/AudioManager.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"

namespace {
constexpr const char* LayerNames[] = {"PanelRoot_Background", "PanelRoot_Normal", "PanelRoot_Popup",
                                      "PanelRoot_PopupNear",  "PanelRoot_Tip",    "PanelRoot_PopupFront",
                                      "PanelRoot_MostTop",    "PanelRoot_UITutor"};
constexpr int ScreenLayer = 100; // in front of everything that stands over the world
constexpr float TipDelay = 0.7f;

// Stands for a panel that nobody has built.
class MissingPanel : public PopupUIBase {
    void InitPanel() override {
        const Rect room = AddWindow({760, 360}, Look::Coral, "?");
        Container().Add<Label>("label_Name", room).caption = {PrefabName(), Skin::Dark(Skin::Value)};
    }
};
} // namespace

// What the whole screen listens to, whichever panel is open.
class UIKeys : public Component {
public:
    void Update() override {
        const UIManager& manager = UIManager::Instance();
        if (Input::Instance().Pressed(Input::Key::Console)) DevPages::Toggle();
        // A line that is typed into has the keys; without a panel the back key is the game's.
        if (!manager.open.empty() && !TextInput::Focused() && Input::Instance().TakeReleased(Input::Key::Back))
            manager.open.front()->CloseBtnClickedEvent();
        // A panel was laid out for the width that it opened in.
        for (const Ref<PopupUIBase>& panel : manager.open)
            if (const float scale = std::min(1.f, Screen::UIWidth() / panel->size.x);
                panel->GetObject().Local().scale.x != scale)
                panel->GetObject().SetScale(scale);
    }
};

UIManager::UIManager() {
    root = WidgetRoot::OnScreen("CommonUIRoot", ScreenLayer);
    Object& object = root->GetObject();
    object.Keep();
    object.Add<UIKeys>();
    for (std::size_t i = 0; i < layers.size(); ++i) layers[i] = object.AddChild(LayerNames[i]);
    inputMask = Widget::Make<TouchArea>(*layers[std::size_t(UILayer::MostTop)], "InputMask",
                                        {Screen::UIWidth() * 3, Screen::UIHeight * 3});
    inputMask->Show(false);
    ScriptLocalization::OnLanguageChanged->Connect([this] {
        for (const auto& list : {open, coming})
            for (const Ref<PopupUIBase>& panel : list)
                if (panel) panel->BuildAgain();
    });
}
void UIManager::Start(Routine routine) {
    root->StartRoutine(std::move(routine));
}

Ref<PopupUIBase> UIManager::Open(std::unique_ptr<UIPanelDataBase> data, UILayer layer, ShowUIType type,
                                 bool hideOpenUI) {
    if (!data || data->prefabName.empty()) return {};
    const std::string name = data->prefabName;
    Object& parent = GetUIParent(layer);
    const Ref<Object> made = Templates::Make(name, &parent);
    Ref<PopupUIBase> panel = made ? made->Get<PopupUIBase>() : nullptr;
    if (!panel) {
        Log::Error("there is no panel " + name);
        if (made) Scene::Instance().Destroy(*made);
        panel = Widget::Make<MissingPanel>(parent, name, Rect());
    }
    panel->data = std::move(data);
    panel->Call("InitPanel", &PopupUIBase::InitPanel);
    AudioManager::Play(AudioPlayID::UI_Open1);
    UIManager& manager = Instance();
    manager.coming.push_back(panel);
    Game::Pause(PauseCause::Panel, *panel);
    manager.Start(manager.Enter(panel, type, hideOpenUI));
    return panel;
}

Routine UIManager::Enter(Ref<PopupUIBase> panel, ShowUIType type, bool hideOthers) {
    panel->Call("OnRefresh", &PopupUIBase::OnRefresh);
    panel->Show(false);
    if (!open.empty()) {
        if (type == ShowUIType::AddLast) {
            std::erase(coming, panel);
            open.push_back(panel);
            co_return;
        }
        if (type == ShowUIType::ReplaceFirst) {
            const Ref<PopupUIBase> first = open.front();
            open.erase(open.begin());
            if (hideOthers) HideAll(false);
            co_await Hide(first, true);
        } else if (type == ShowUIType::RemoveAll || hideOthers) {
            const float time = HideAll(type == ShowUIType::RemoveAll);
            if (time > 0) co_await RealSeconds{time};
        }
    }
    // It may have been closed before anybody saw it.
    if (!panel || panel->leaving) co_return;
    std::erase(coming, panel);
    open.insert(open.begin(), panel);
    co_await ShowFirst();
}

bool UIManager::AnyShown() const {
    return std::ranges::any_of(layers,
                               [](const Ref<Object>& layer) { return bool(layer->GetInChildren<PopupUIBase>()); });
}
Routine UIManager::ShowFirst() {
    // What was hidden for another one a moment ago first goes.
    while (!open.empty() && open.front()->isHiding) co_await NextFrame{};
    if (open.empty()) co_return;
    const Ref<PopupUIBase> panel = open.front();
    if (panel->isShowing) co_return;
    panel->isShowing = true;
    const auto turn = ++panel->turn;
    const auto stillShown = [=] { return panel && panel->turn == turn; };

    const bool wasHidden = !panel->IsShow();
    if (wasHidden && panel->speed == UITweenSpeed::Tip) {
        inputMask->Show(true);
        co_await RealSeconds{TipDelay};
        inputMask->Show(false);
        if (!stillShown()) co_return;
    }
    if (!AnyShown()) panel->Dim();
    panel->Show(true);
    panel->Call("OnRefresh", &PopupUIBase::OnRefresh);
    panel->Call("OnShowBegin", &PopupUIBase::OnShowBegin);
    if (!std::exchange(panel->opened, true)) panel->Call("OnOpened", &PopupUIBase::OnOpened);
    if (wasHidden && stillShown()) co_await panel->MoveIn();
    if (!stillShown()) co_return;
    panel->isShowing = false;
    panel->Call("OnShowEnd", &PopupUIBase::OnShowEnd);
}

Routine UIManager::Hide(Ref<PopupUIBase> panel, bool remove) {
    if (!panel) co_return;
    panel->leaving = panel->leaving || remove;
    if (panel->isHiding) co_return; // the one that hides it also removes it
    panel->isHiding = panel->deaf = true;
    panel->isShowing = false;
    ++panel->turn;
    panel->Call("OnHideBegin", &PopupUIBase::OnHideBegin);
    if (panel->IsShow()) co_await panel->MoveOut();
    if (!panel) co_return;
    panel->Show(false);
    panel->Call("OnHideEnd", &PopupUIBase::OnHideEnd);
    panel->isHiding = panel->deaf = false;
    if (!panel->leaving) co_return;
    panel->Call("OnRemove", &PopupUIBase::OnRemove);
    Scene::Instance().Destroy(panel->GetObject());
}
float UIManager::HideAll(bool remove) {
    float longest = 0;
    const std::vector<Ref<PopupUIBase>> all = open;
    if (remove) open.clear();
    for (const Ref<PopupUIBase>& panel : all) {
        if (!panel->IsShow() && !remove) continue;
        if (panel->IsShow()) longest = std::max(longest, panel->hideTweenTime);
        Start(Hide(panel, remove));
    }
    return longest;
}

void UIManager::Close(PopupUIBase& panel, bool showFirst, std::function<void()> finishCB) {
    if (panel.leaving) return;
    Instance().Start(Instance().Leave(panel, showFirst, std::move(finishCB)));
}
void UIManager::Close(const std::string& prefabName) {
    if (const Ref<PopupUIBase> panel = GetUIByPrefabName(prefabName)) Close(*panel);
}
void UIManager::CloseAllUI() {
    UIManager& manager = Instance();
    for (const Ref<PopupUIBase>& panel : std::exchange(manager.coming, {})) manager.Start(manager.Hide(panel, true));
    manager.HideAll(true);
}
Routine UIManager::Leave(Ref<PopupUIBase> panel, bool showFirst, std::function<void()> finishCB) {
    std::erase(open, panel);
    if (panel) Game::Resume(PauseCause::Panel, *panel);
    std::erase(coming, panel);
    co_await Hide(panel, true);
    if (showFirst) co_await ShowFirst();
    if (finishCB) finishCB();
}
void UIManager::Forget(PopupUIBase& panel) {
    for (auto* list : {&Instance().open, &Instance().coming})
        std::erase_if(*list, [&](const Ref<PopupUIBase>& one) { return one == &panel; });
}

Ref<PopupUIBase> UIManager::GetUIByPrefabName(std::string_view name) {
    for (const Ref<PopupUIBase>& panel : OpenPanels())
        if (panel->PrefabName() == name) return panel;
    return {};
}
