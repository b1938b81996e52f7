/*
 * Shows the questions of the device's services as dialogs, and dots while an answer is awaited,
 * all under one root in front of the game. Install must run before the first question. Awake then
 * builds the window, and the buttons come at once or, when the question asks for patience, from
 * Update after that many seconds. A button or the back key leads to Choose, which removes the
 * dialog and passes on the index of the choice.
 */
#include "ui/ServiceDialog.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Game.h"

namespace {
using Kind = ServiceQuestion::Kind;
constexpr int Layer = 1000; // in front of the game's own panels

PerRun<Ref<WidgetRoot>> root;
PerRun<Ref<Widget>> waiting;

constexpr Look Ribbons[] = {Look::Sun, Look::Coral, Look::Leaf, Look::Grape}; // by kind

// Dots that run round while an answer is on its way. They keep fingers away, but not for ever.
class WaitingDots : public TouchArea {
public:
    void Update() override {
        // Unscaled time, so that the dots still turn and still end after ten seconds when game
        // time is slowed or stopped.
        shown += Time::UnscaledDelta();
        if (shown > 10) Scene::Instance().Destroy(GetObject());
    }
    void Draw(const Brush& brush) override {
        constexpr int count = 8;
        for (int i = 0; i < count; ++i) {
            const float angle = float(i) / count * 6.2832f;
            // How far the turn is from this dot, from 0 to 1; the added 1 keeps the value from
            // going negative. At 0.5 seconds dot 3 has 0.875 and is 28 wide, while dot 4 has 0 and
            // is 14. Each dot jumps to its largest as the turn passes it, then shrinks for a
            // second.
            const float age = std::fmod(float(i) / count + 1 - std::fmod(shown, 1.f), 1.f);
            const float side = 14 + 16 * age;
            brush.Box(Skin::Style(Look::Dot), {{70 * std::sin(angle), 70 * std::cos(angle)}, {side, side}});
        }
    }

private:
    float shown = 0;
};
Rect WholeScreen() {
    return Rect(Screen::UIWidth() * 3, Screen::UIHeight * 3);
}
} // namespace

void ServiceDialog::Install() {
    *root = WidgetRoot::OnScreen("Services", Layer);
    (*root)->GetObject().Keep();
    AskPlayer.Answer([](const ServiceQuestion& question) {
        Make<ServiceDialog>((*root)->GetObject(), "Service", {Screen::UIWidth(), Screen::UIHeight}, question);
    });
    ShowWaiting.Answer([](bool on) {
        // Asking twice for the dots keeps the ones that are there, with the time they have already
        // run.
        if (on && !*waiting) {
            *waiting = Make<WaitingDots>((*root)->GetObject(), "Waiting", WholeScreen());
            (*waiting)->GetObject().SetOrder(0); // what asks the player stands before them
        }
        if (!on && *waiting) Scene::Instance().Destroy((*waiting)->GetObject());
    });
}

// From left to right a picture and the words; below them the choices, the last one set apart.
void ServiceDialog::Awake() {
    Game::Pause(PauseCause::Ad, *this);
    const bool isFilm = question.kind == Kind::Film;
    Add<Backdrop>("Backdrop", WholeScreen(), Skin::DeepVeil);
    Add<TouchArea>("Mask", WholeScreen());
    container = Add<Panel>("Container", Area());

    const Rect window = Rect(std::min(1060.f, size.x - 100), isFilm ? 720 : 560).Moved(0, -20);
    container->Add<Pane>("Window", window, Skin::Style(Look::Window));
    // A window of 1060 allows a ribbon of 440 to 820. The clamp needs its upper bound to be no
    // less than 440, so the window must be at least 680 wide.
    const float width = std::clamp(Canvas::TextWidth(question.title, Skin::Heading) + 140, 440.f, window.Width() - 240);
    const Rect ribbon({0, window.Top() - 4}, {width, Ribbon::Height});
    container->Add<Ribbon>("label_Title", ribbon, Ribbons[std::size_t(question.kind)], question.title);

    // Each cut takes its strip from what is left, so the order of the cuts is the layout. The
    // label gets the rest at the end.
    Rect room = window.Inside(Skin::Padding);
    room.CutTop(52);
    // Kept in a member, because the buttons may be placed there only seconds later.
    foot = room.CutBottom(96, 24).Moved(0, 8);
    container->Add<Box>("inset", room, Skin::Style(Look::Inset));
    room = room.Inside(30, 24);
    if (isFilm) bar = container->Add<ProgressBar>("bar", room.CutBottom(34, 10), Look::Sky);
    if (!question.picture.empty()) {
        // A film has its picture above, with 110 left for the words; other questions have it in a
        // column of 260 at the left.
        const Rect place = isFilm ? room.CutTop(room.Height() - 110) : room.CutLeft(260, 30);
        const float side = std::min(place.Width(), place.Height() + (isFilm ? 0 : 40)); // things end above their canvas
        picture = container->Add<Sprite>("picture", place.Middle(side, side), question.picture);
    }
    container->Add<Label>("label_Text", room).caption = {question.text,
                                                         Skin::Dark(isFilm ? Skin::Value : Skin::Heading)};
    // Update can't do this for a patience of zero, since it waits for the time to pass from below
    // that value to above it.
    if (question.patience <= 0) ShowChoices();
}

void ServiceDialog::ShowChoices() {
    const int count = int(question.choices.size());
    // 340 for each choice, so two take 680, until the foot is full and they share its width.
    const std::vector<Rect> places =
        foot.Middle(std::min(foot.Width(), float(count) * 340), foot.Height()).Columns(count, Skin::Cards);
    for (int i = 0; i < count; ++i) {
        // A single choice isn't set apart: it is the main one and keeps the main colour.
        const bool isLast = i + 1 == count && count > 1;
        const Look look = isLast ? Look::Sky : question.kind == Kind::Store ? Look::Sun : Look::Leaf;
        container
            ->Add<PushButton>("btn_" + std::to_string(i), places[std::size_t(i)], look,
                              question.choices[std::size_t(i)], 34)
            .onClick = [this, i] { Choose(i); };
    }
}
void ServiceDialog::Choose(int choice) {
    // The question is a member and is still read on the next line, so this must be the delayed
    // Destroy. DestroyNow would take the answer away before it is given.
    Scene::Instance().Destroy(GetObject());
    question.answer(choice);
}

void ServiceDialog::Update() {
    const float before = std::exchange(shown, shown + Time::UnscaledDelta());
    // True in one frame only, so the buttons are made once: with a patience of 5, when the time
    // goes from 4.99 to 5.01.
    if (before < question.patience && shown >= question.patience) ShowChoices();
    if (bar) bar->Set(shown / std::max(question.patience, 0.01f));
    if (bar && picture) {
        // While a film is awaited the picture sways by 12 degrees to each side, and swells by up
        // to 6 percent four times in each sway.
        picture->GetObject().SetAngle(12 * std::sin(shown * 3));
        picture->GetObject().SetScale(1 + 0.06f * std::abs(std::sin(shown * 6)));
    }
    // The back key closes the one in front, and nothing behind it.
    const bool isFront = GetObject().Parent()->Children().back() == &GetObject();
    // Back counts as the last choice, and does nothing before the choices are there. A dialog
    // further behind doesn't even ask for the key, because the test for the front comes first.
    if (isFront && Input::Instance().TakeReleased(Input::Key::Back) && shown >= question.patience)
        Choose(int(question.choices.size()) - 1);
}
