/*
 * Opens, stacks, shows and closes panels by means of routines that run on one root in front of the
 * world. A panel that opens waits in coming, moves to open once the others have made room, and is
 * brought up by ShowFirst. The closing calls go through Leave, which takes panels off both lists
 * before Hide plays them out and destroys them. These routines overlap and wait for frames, so
 * turn, isHiding and leaving tell each whether its work still holds. Actions queued behind panels
 * are run when the last Leave is done. UIKeys does the work of each frame: keys, rebuilding, scale
 * and veil.
 */
#include "ui/UIManager.h"
#include "definitions/Remote.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "engine/widgets/Veil.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "ui/AdManager.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/OpenThings.h"
#include "ui/Parts.h"

namespace {
// Indexed by UILayer in the constructor, so the order must follow the enum, and both must grow
// together with the array of layers.
constexpr const char* LayerNames[] = {"PanelRoot_Background", "PanelRoot_Normal", "PanelRoot_Popup",
                                      "PanelRoot_PopupNear",  "PanelRoot_Tip",    "PanelRoot_PopupFront",
                                      "PanelRoot_MostTop",    "PanelRoot_UITutor"};
constexpr int ScreenLayer = 100; // in front of everything that stands over the world
constexpr float TipDelay = 0.7f, DimTime = 0.18f;

// What is still seen of a panel that has gone at once: its last picture, behind all others. Nothing else of it is left.
class FadingPicture : public Widget {
public:
    // The picture becomes a sibling of the given object, not its child, so it doesn't take on the
    // alpha of the veil.
    static void Leave(Object& behind, const std::string& picture) {
        const Rect screen(Screen::UIWidth(), Screen::UIHeight);
        Object& object = Widget::Make<FadingPicture>(*behind.Parent(), "FadingPicture", screen, picture).GetObject();
        Tweens::New(object).Unscaled().Append(object, 0.13f, FadeTo(0)).OnEnd([&object] {
            Scene::Instance().Destroy(object);
        });
    }
    explicit FadingPicture(std::string picture) : picture(std::move(picture)) {}
    void Draw(const Brush& brush) override {
        // Shrinks as it fades: full size at alpha 1, 0.96 at one half, 0.92 at the end.
        const float shrunk = 0.92f + 0.08f * brush.Alpha();
        brush.canvas.DrawTogether(picture, [] {}, brush.ToPixels(Vec2()), shrunk, {}, brush.Alpha());
    }

private:
    std::string picture;
};

// True when in the last frame a panel was going whose CustomEndAlpha is above zero. Dim reads it
// one frame later to see that this panel is gone.
PerRun<bool> staysDense; // the veil, for a panel that goes

// Tips that are dropped with the area.
PerLevel<std::deque<std::function<void()>>> sceneTips;
} // namespace

// What the whole screen listens to, whichever panel is open.
class UIKeys : public Component {
public:
    void Update() override {
        UIManager& manager = UIManager::Instance();
        // A panel was laid out for the width that it opened in. Once the window rests in another shape, it is anew.
        constexpr int rest = 20; // frames
        const float width = Screen::UIWidth();
        // Every change of width starts the count again. It is compared with == below, so a window
        // at rest raises the signal once and not in each later frame.
        if (std::exchange(lastWidth, width) != width) resting = 0;
        if (++resting == rest && std::ranges::any_of(manager.open, [&](auto& panel) { return panel->size.x != width; }))
            UIManager::OnWorldChanged->Raise();
        // The flag is cleared before the rebuilding, so a change that is raised by a panel while
        // it is built is kept for the next frame.
        if (std::exchange(manager.isOutdated, false)) manager.BuildAgain();
        // Until it is built anew, a panel that is too wide is scaled down: laid out for 1600 in a
        // window of 1200, it gets 0.75. In a wider window it stays at 1.
        for (const Ref<PopupUIBase>& panel : manager.open)
            if (const float scale = std::min(1.f, Screen::UIWidth() / panel->size.x);
                panel->GetObject().Local().scale.x != scale)
                panel->GetObject().SetScale(scale);
        manager.Dim();
    }
    // The back key is for the panel in front, unless something on it had a use for it. Without a panel it is the
    // game's.
    void LateUpdate() override {
        if (Input::Instance().Pressed(Input::Key::Enter)) Agree();
        if (!Input::Instance().Released(Input::Key::Back)) return;
        if (AdManager::AdIsPlaying()) { // nobody goes away while a film is on its way
            Input::Instance().TakeReleased(Input::Key::Back);
            return;
        }
        // One press does one thing: if something closes here, the panel in front stays until the
        // next press.
        if (Component_CloseWithExternalTap::CloseAll()) {
            Input::Instance().TakeReleased(Input::Key::Back);
            return;
        }
        if (const Ref<PopupUIBase> front = UIManager::Instance().Front()) {
            // Taken even if a veil keeps the panel from closing; otherwise the game would act on
            // the key behind an open panel.
            Input::Instance().TakeReleased(Input::Key::Back);
            if (!IsVeiled(*front)) front->CloseBtnClickedEvent();
        }
    }

private:
    float lastWidth = 0;
    int resting = 0;
    // Enter does what the one button of the panel in front says, unless that costs something.
    static void Agree() {
        const Ref<PopupUIBase> front = UIManager::Instance().Front();
        if (!front || IsVeiled(*front)) return;
        std::vector<Ref<PushButton>> buttons;
        front->GetObject().AllInChildren(buttons);
        // With two buttons or more it isn't clear which one is meant, so nothing is pressed.
        if (buttons.size() == 1 && buttons[0]->Enabled() && !buttons[0]->GetObject().Get<PriceButton>())
            buttons[0]->Click();
    }
    // A lesson keeps fingers from it.
    static bool IsVeiled(const PopupUIBase& panel) {
        const Ref<Veil> veil = Veil::Current();
        return veil && panel.GetObject().Parent() != veil->GetObject().Parent() && !veil->Spares(panel) &&
               veil->Feels({});
    }
};

UIManager::UIManager() {
    root = WidgetRoot::OnScreen("CommonUIRoot", ScreenLayer);
    Object& object = root->GetObject();
    object.Keep();
    object.Add<UIKeys>();
    // Wide enough for any window that the screen may become.
    const Rect all(Screen::UIWidth() * 3, Screen::UIHeight * 3);
    // The later children lie in front. "Behind" is added right after the Background layer, so the
    // veil covers the main screen and stays under the panels of all other layers.
    for (std::size_t i = 0; i < layers.size(); ++i) {
        layers[i] = object.AddChild(LayerNames[i]);
        if (i == std::size_t(UILayer::Background))
            scene = Widget::Make<Backdrop>(object.AddChild("Behind"), "Backdrop", all, Skin::Veil);
    }
    scene->GetObject().SetAlpha(0);
    scene->Show(false);
    // Lies in MostTop, so it covers the layers before that one, while UITutor stays in front of
    // it. ShowFirst switches it on while a tip is awaited.
    inputMask = Widget::Make<TouchArea>(*layers[std::size_t(UILayer::MostTop)], "InputMask", all);
    inputMask->Show(false);
    // Not at once: the button that was pressed may be one of theirs.
    const auto outdate = [this] { isOutdated = true; };
    ScriptLocalization::OnLanguageChanged->Connect(outdate);
    OnWorldChanged->Connect(outdate);
}

// ---- Opening

Ref<PopupUIBase> UIManager::OpenUIPanel(UIPanelDataBase data, UILayer layer, ShowUIType type, bool hideOpenUI) {
    // From here on the name must be read from request, since data has been moved into it.
    Request request{std::move(data), layer, type, hideOpenUI};
    if (GuideGate::IsTutoring()) {
        // These two are not asked about at the gate. They go to the layer of the lesson, whatever
        // layer was asked for.
        if (layer == UILayer::UITutor || request.data.prefabName == "UIPanel_CloudSelect")
            request.layer = UILayer::UITutor;
        else if (!GuideGate::MayOpen(request.data.prefabName)) {
            // The caller gets no panel now and none later. TutorProgressCallBack opens it from
            // this list.
            Instance().afterGuide.push_back(std::move(request));
            return {};
        }
    }
    return Instance().OpenUIPanel_Really(std::move(request));
}
Ref<PopupUIBase> UIManager::OpenUIPanel_Really(Request request) {
    const std::string name = request.data.prefabName;
    // Comes before anything is disturbed: a panel without content neither breaks the quiet nor
    // sends tips away.
    if (name.empty() || !HasContent(name)) return {};
    Quiet::Break();
    OnOpening->Raise();
    Object& parent = GetUIParent(request.layer);
    const Ref<Object> made = Templates::Make(name, &parent);
    const Ref<PopupUIBase> panel = made ? made->Get<PopupUIBase>() : nullptr;
    if (!panel) {
        Log::Error("there is no panel " + name);
        if (made) Scene::Instance().Destroy(*made);
        return {};
    }
    // Must be set before the panel is opened, since its name and its fill are taken from there.
    panel->request = std::move(request.data);
    OpenUIPanel(*panel, request.type, request.hideOpenUI);
    return panel;
}
void UIManager::OpenUIPanel(PopupUIBase& panel, ShowUIType type, bool hideOpenUI) {
    // A panel that wasn't made from a request takes the name of its object, so that it can be
    // found by name like the others.
    if (panel.PrefabName().empty()) panel.request.prefabName = panel.GetObject().Name();
    if (!std::exchange(panel.built, true)) {
        // Data given by the caller wins: look is emptied, so a later refresh doesn't replace it
        // with what the template would ask for. The fill is taken out and so runs once.
        if (const auto fill = std::exchange(panel.request.fill, {})) {
            panel.look = {};
            fill(panel);
        }
        panel.Build();
    }
    // Leave lifts this pause again, with the same panel as the key.
    Game::Pause(PauseCause::Panel, panel);
    UIManager& manager = Instance();
    manager.Forget(panel); // it may be open already
    // From now on HasUI is true, so queued actions hold back even while the panel still waits for
    // others to go.
    manager.coming.push_back(panel);
    manager.Start(manager.Enter(panel, type, hideOpenUI));
}

// Moves a panel from coming to open in the way that type asks for. It may wait for many frames,
// and the panel may be closed or destroyed meanwhile, so it is checked again before it is listed.
Routine UIManager::Enter(Ref<PopupUIBase> panel, ShowUIType type, bool hideOthers) {
    panel->Refresh();
    // ShowFirst plays the opening motion only for a hidden panel, so one that is opened a second
    // time comes up anew.
    panel->Show(false);
    if (!open.empty()) {
        // ShowFirst isn't called here: the panel in front is left alone, and this one's turn comes
        // when a Leave brings up the next.
        if (type == ShowUIType::AddLast) {
            std::erase(coming, panel);
            open.push_back(panel);
            co_return;
        }
        if (type == ShowUIType::ReplaceFirst) {
            const Ref<PopupUIBase> first = open.front();
            // Off the list before HideShown runs, which would otherwise start to hide it too. The
            // Hide awaited below would then return at once instead of waiting for the motion.
            open.erase(open.begin());
            if (hideOthers) HideShown();
            co_await Hide(first, true);
        } else if (type == ShowUIType::RemoveAll || hideOthers) {
            // Others may come while it waits for these to go.
            const auto stands = [](const Ref<PopupUIBase>& other) { return other->IsShow() && !other->isHiding; };
            do {
                // A copy, because Leave erases from open while the condition below still has to
                // look at the same panels.
                const Panels going = open;
                if (type == ShowUIType::RemoveAll)
                    Start(Leave(going, Then::Nothing, {}));
                else
                    HideShown();
                co_await Until{[going] { return std::ranges::none_of(going, TakesTimeToGo); }};
            } while (panel && !panel->leaving && std::ranges::any_of(open, stands));
        }
    }
    // It may have been closed before anybody saw it.
    if (!panel || panel->leaving) co_return;
    // No wait lies between these two lines, so HasUI doesn't turn false while the panel changes
    // lists.
    std::erase(coming, panel);
    open.insert(open.begin(), panel);
    co_await ShowFirst();
}
// Immediate ones count as gone at once.
bool UIManager::TakesTimeToGo(const Ref<PopupUIBase>& panel) {
    // A panel that is destroyed, or that hides without a tween, isn't waited for either.
    return panel && panel->isHiding && panel->speed != UITweenSpeed::Immediate && panel->request.isHideUseTween;
}

Routine UIManager::ShowFirst() {
    // What was hidden for another one a moment ago first goes.
    while (!open.empty() && open.front()->isHiding) co_await NextFrame{};
    if (open.empty()) co_return;
    const Ref<PopupUIBase> panel = open.front();
    // Another call is bringing it up already; a second would play the motion and the callbacks
    // twice.
    if (panel->isShowing) co_return;
    panel->isShowing = true;
    // Each showing and each hiding takes a new number. If this one is 5 and Hide makes it 6 during
    // a wait, stillShown is false and this routine stops without touching the panel.
    const auto turn = ++panel->turn;
    const auto stillShown = [=] { return panel && panel->turn == turn; };

    const bool wasHidden = !panel->IsShow();
    if (wasHidden && panel->speed == UITweenSpeed::Tip) {
        // Counts the tips that wait, so with two of them the mask stays until the second has come.
        // It is taken back before stillShown is asked, or a tip closed during the delay would
        // leave the screen blocked.
        const auto wait = [this](int more) { inputMask->Show((tipsToCome += more) > 0); };
        wait(1);
        co_await RealSeconds{TipDelay};
        wait(-1);
        if (!stillShown()) co_return;
    }
    panel->Show(true);
    panel->Refresh();
    panel->Call("OnShowBegin", &PopupUIBase::OnShowBegin);
    // Once in the life of a panel. When it comes back after being hidden for another, there is
    // only OnShowBegin, without the sound.
    if (!std::exchange(panel->opened, true)) {
        AudioManager::PlaySound(panel->deepVeil ? "RewardOpen" : "UI_Open1");
        panel->Call("OnOpened", &PopupUIBase::OnOpened);
    }
    // Asked again because the callbacks above may have closed the panel.
    if (wasHidden && stillShown()) {
        const Ref<RunningRoutine> motion = panel->StartRoutine(panel->ShowPopupTween());
        co_await Until{[motion] { return !motion; }};
    }
    if (!stillShown()) co_return;
    panel->isShowing = false;
    panel->Call("OnShowEnd", &PopupUIBase::OnShowEnd);
}

void UIManager::BuildAgain() {
    // All gives a copy, so a panel may open or close others while it is built.
    for (const Ref<PopupUIBase>& panel : All())
        if (panel && !panel->leaving) panel->BuildAgain();
}

// ---- Closing

Routine UIManager::Hide(Ref<PopupUIBase> panel, bool remove) {
    if (!panel) co_return;
    // Stays true once set. A panel that is only being hidden can thus still be told to go, and the
    // routine already at work reads this at its end.
    panel->leaving = panel->leaving || remove;
    if (panel->isHiding) co_return; // the one that hides it also removes it
    panel->isHiding = panel->deaf = true;
    panel->isShowing = false;
    // Ends a ShowFirst that still waits on this panel.
    ++panel->turn;
    panel->Call("OnHideBegin", &PopupUIBase::OnHideBegin);
    // One that was never seen skips sound and motion, but still gets its callbacks.
    if (panel->IsShow()) {
        if (panel->leaving) AudioManager::Play(AudioPlayID::UI_Close1);
        const Ref<RunningRoutine> motion = panel->StartRoutine(panel->HidePopupTween());
        co_await Until{[motion] { return !motion; }};
        const bool fades = panel->speed == UITweenSpeed::Immediate && panel->request.isHideUseTween;
        if (fades) panel->container->motion.alpha = 0.999f; // makes it one picture
        // The picture exists only after a frame was drawn with that alpha, so it can't be handed
        // on earlier.
        co_await NextFrame{};
        if (panel && fades) FadingPicture::Leave(scene->GetObject(), panel->container->picture);
    }
    if (!panel) co_return;
    panel->Show(false);
    panel->Call("OnHideEnd", &PopupUIBase::OnHideEnd);
    // Matters for a panel that stays in the list: ShowFirst waits for isHiding to end before it
    // shows it again.
    panel->isHiding = panel->deaf = false;
    if (!panel->leaving) co_return;
    panel->Call("OnRemove", &PopupUIBase::OnRemove);
    Scene::Instance().Destroy(panel->GetObject());
}
// They stay in the list.
void UIManager::HideShown() {
    // Runs over a copy, since the callbacks of a panel may change the list.
    for (const Ref<PopupUIBase>& panel : Panels(open))
        if (panel && panel->IsShow()) Start(Hide(panel, false));
}

// Takes panels off the lists at once, waits until they are destroyed, and then does what then asks
// for. finishCB is called in each case, after the next panel has come up if there is one.
Routine UIManager::Leave(Panels going, Then then, std::function<void()> finishCB) {
    ++leaving;
    for (const Ref<PopupUIBase>& panel : going) {
        std::erase(open, panel);
        std::erase(coming, panel);
        Game::Resume(PauseCause::Panel, *panel);
    }
    // The first one is awaited in here, so that the next panel comes in the frame in which a single one goes.
    for (std::size_t i = 1; i < going.size(); ++i) Start(Hide(going[i], true));
    if (!going.empty()) co_await Hide(going[0], true);
    // Some may have been hiding already, under another routine, so that the Hide started here
    // returned at once. This waits for those too.
    co_await Until{[going] { return std::ranges::all_of(going, [](auto& p) { return !p || p->Destroyed(); }); }};
    --leaving;
    if (then == Then::ShowNext) co_await ShowFirst();
    // What waited comes when the last of several has gone.
    if (then != Then::Nothing && leaving == 0) ProgressCallBack();
    if (finishCB) finishCB();
}
UIManager::Panels UIManager::All() const {
    Panels all = open;
    all.insert(all.end(), coming.begin(), coming.end());
    return all;
}

void UIManager::CloseUIPanel(PopupUIBase& panel, bool showFirst, std::function<void()> finishCB) {
    // A panel that is on its way out already has a routine that sees to what follows, so a second
    // call doesn't bring up the next one again.
    const Then then = showFirst && !panel.leaving ? Then::ShowNext : Then::Progress;
    Instance().Start(Instance().Leave({panel}, then, std::move(finishCB)));
}
void UIManager::CloseUIPanel(std::string_view name, bool showFirst) {
    if (const Ref<PopupUIBase> panel = GetUIByPrefabName(name)) CloseUIPanel(*panel, showFirst);
}
void UIManager::CloseUIPanel_StackFirst(int count) {
    const Panels& open = OpenPanels();
    // With three open, a count of 5 closes three, and 0 or less closes none.
    const auto end = open.begin() + std::clamp(count, 0, int(open.size()));
    if (end != open.begin()) Instance().Start(Instance().Leave({open.begin(), end}, Then::ShowNext, {}));
}
void UIManager::CloseAllUI(bool progressCB, std::function<void()> closeAllCB) {
    UIManager& manager = Instance();
    // Emptied before the panels go, so that ProgressCallBack finds only tips and what was added
    // since.
    manager.afterGuide.clear();
    manager.afterUI.clear();
    manager.afterUIandTutor.clear();
    manager.Start(manager.Leave(manager.All(), progressCB ? Then::Progress : Then::Nothing, std::move(closeAllCB)));
}
void UIManager::Dispear() {
    CloseAllUI(true);
    OnDispear->Raise();
}
void UIManager::LeaveScene() {
    // Nothing that waits is run here, but the queues keep it for later.
    Instance().Start(Instance().Leave(Instance().All(), Then::Nothing, {}));
}
void UIManager::RemoveUIByPrefabName(std::string_view name) {
    Panels going = GetUIsByPrefabName(name);
    // Found in the order of the open list, so only the first can be the panel in front, and that
    // one is spared.
    if (!going.empty() && going[0] == OpenPanels()[0]) going.erase(going.begin());
    // Hide then finds it hidden already and leaves out sound and motion.
    for (const Ref<PopupUIBase>& panel : going) panel->Show(false); // at once
    if (!going.empty()) Instance().Start(Instance().Leave(std::move(going), Then::Nothing, {}));
}
void UIManager::RefreshUIPanel(std::string_view name) {
    const Panels& open = OpenPanels();
    const auto found = std::ranges::find(open, name, [](auto& panel) { return panel->PrefabName(); });
    if (found == open.end()) return;
    // With A, B and C open from front to back, refreshing C closes A and B. If it is in front
    // already, none close and ShowFirst is still called.
    Panels above(open.begin(), found);
    (*found)->Refresh(); // also while it is on its way
    Instance().Start(Instance().Leave(std::move(above), Then::ShowNext, {}));
}
void UIManager::Forget(PopupUIBase& panel) {
    for (auto* list : {&open, &coming})
        std::erase_if(*list, [&](const Ref<PopupUIBase>& one) { return one == &panel; });
}

// ---- What waits

void UIManager::Run(Actions& actions, bool afterTutor) {
    // Asked before each action: one that opens a panel makes HasUI true, and the rest stay queued.
    while (!actions.empty() && !HasUI() && !(afterTutor && GuideGate::IsTutoring())) {
        // Taken off the queue before it runs, because an action may add to the same queue or run
        // it, and would otherwise be run twice.
        const auto action = std::move(actions.front());
        actions.pop_front();
        if (action) Guarded("An action after panels", action);
    }
}
void UIManager::AddActionAfterUI(std::function<void()> action) {
    Actions& actions = Instance().afterUI;
    // Queued even when nothing is in the way, so that it can't overtake those that were added
    // before.
    actions.push_back(std::move(action));
    Run(actions, false);
}
void UIManager::AddActionAfterUIandTutor(std::function<void()> action) {
    Actions& actions = Instance().afterUIandTutor;
    actions.push_back(std::move(action));
    Run(actions, true);
}
void UIManager::TryShowTipActionWithoutUI(bool canChangeScene, std::function<void()> action) {
    if (!action) return;
    // Only a tip that is added at home with canChangeScene goes to homeTips; all others go with
    // the area. Lessons aren't considered here, only panels.
    Actions& actions = canChangeScene && Game::InAHomeArea() ? Instance().homeTips : *sceneTips;
    if (!HasUI())
        action();
    else
        actions.push_back(std::move(action));
}
void UIManager::ProgressCallBack() {
    UIManager& manager = Instance();
    // Tips come first, then actions after panels, then those that wait for lessons too. As soon as
    // one opens a panel, the later queues stop at HasUI.
    if (Game::InAHomeArea()) Run(manager.homeTips, false);
    Run(*sceneTips, false);
    Run(manager.afterUI, false);
    Run(manager.afterUIandTutor, true);
}
void UIManager::TutorProgressCallBack() {
    if (GuideGate::IsTutoring()) return;
    UIManager& manager = Instance();
    // Opened past the gate, from a list that was taken out first, so that newly held requests
    // don't disturb the loop.
    for (Request& request : std::exchange(manager.afterGuide, {})) manager.OpenUIPanel_Really(std::move(request));
    Run(manager.afterUIandTutor, true);
}

// ---- What is open

Ref<PopupUIBase> UIManager::GetUIByPrefabName(std::string_view name) {
    // The one furthest in front if several share the name. A panel that is still in coming isn't
    // found.
    const Panels found = GetUIsByPrefabName(name);
    return found.empty() ? nullptr : found[0];
}
UIManager::Panels UIManager::GetUIsByPrefabName(std::string_view name) {
    Panels found = OpenPanels();
    std::erase_if(found, [&](const Ref<PopupUIBase>& panel) { return panel->PrefabName() != name; });
    return found;
}
// The one that the player sees before all others; while they change, the one that comes.
Ref<PopupUIBase> UIManager::Front() const {
    // From the last layer to the first, and in each from the last child, which is drawn in front.
    // Panels that are leaving are still children but no longer in open, so they are passed over.
    for (std::size_t i = layers.size(); i-- > 0;) {
        const auto& inside = layers[i]->Children();
        for (std::size_t child = inside.size(); child-- > 0;)
            if (const Ref<PopupUIBase> panel = inside[child]->Get<PopupUIBase>())
                if (panel->IsShow() && Contains(open, panel)) return panel;
    }
    return open.empty() ? nullptr : open.front();
}
void UIManager::SetUIActive(bool on) {
    for (UILayer layer :
         {UILayer::Background, UILayer::Normal, UILayer::Popup, UILayer::PopupNear, UILayer::PopupFront})
        GetUIParent(layer).SetActive(on);
    // The veil and the fading pictures lie under "Behind", which is no layer, so it has to be
    // switched by itself.
    Instance().scene->GetObject().Parent()->SetActive(on);
}

// One picture of the scene lies behind all panels, and comes and goes with the first and the last of them. Over other
// panels the one in front only darkens them.
void UIManager::Dim() {
    Panels shown;
    // Starts above Background, so the main screen never brings up the veil. Collected from back to
    // front, the last one is the panel in front.
    for (std::size_t layer = std::size_t(UILayer::Normal); layer < layers.size(); ++layer)
        for (Object* child : layers[layer]->Children())
            if (const Ref<PopupUIBase> panel = child->Get<PopupUIBase>(); panel && panel->IsShow())
                shown.push_back(panel);
    bool any = false, dims = false;
    float begin = 0, end = 0; // as dense as that at least
    for (const Ref<PopupUIBase>& panel : shown) {
        panel->Shade(shown.size() > 1 && panel == shown.back());
        const bool dimsBehind = panel->useBlur && GameNetConfig::ConfigSetting().GetBool("open_camerablur", true);
        const Ref<VeilEnds> ends = dimsBehind ? panel->GetObject().Get<VeilEnds>() : nullptr;
        // A panel that is going no longer holds the veil; it only sets how dense it must stay
        // until the panel is gone.
        if (panel->isHiding) {
            if (ends) end = std::max(end, ends->CustomEndAlpha);
            continue;
        }
        any = true;
        dims = dims || dimsBehind;
        if (ends) begin = std::max(begin, ends->CustomBeginAlpha);
    }
    Object& object = scene->GetObject();
    // A full change takes 0.18 seconds: with steps of 1/60 second, alpha moves by about 0.093 a
    // frame and arrives after 11.
    const float before = object.Local().alpha, step = Time::Step / DimTime;
    const bool goesAtOnce = std::exchange(*staysDense, end > 0) && end == 0 && !any;
    // Between two panels it stays as it is.
    float alpha = before;
    // The denser of begin and end is the lower bound: from 0.2 with a begin of 0.6 it jumps to 0.6
    // and grows from there. When the last dense panel has gone and none follows, it drops to 0
    // without fading.
    if (any || !HasUI())
        alpha = goesAtOnce ? 0 : std::clamp(before + (dims ? step : -step), std::min(1.f, std::max(begin, end)), 1.f);
    if (alpha != before) object.SetAlpha(alpha);
    scene->Show(alpha > 0);
}
