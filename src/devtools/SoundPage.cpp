/*
 * Builds the page for trying out sound: two switches and a line with the state of the music, a row
 * of actions on it, and a scrolled grid with a button for every track and every effect. Taps go
 * straight to the MusicManager and the AudioManager, and the page keeps no state of its own but
 * the level each effect has reached. MusicState asks the player in its Update, so it follows
 * changes from wherever they come.
 */
#include "devtools/Pages.h"
#include "engine/Sounds.h"
#include "foundation/EnumNames.h"
#include "ui/AudioManager.h"
#include "ui/MusicManager.h"
#include "ui/Parts.h"

namespace {
using Align = TextStyle::Align;

// What the music does now.
class MusicState : public Label {
public:
    void Update() override {
        const Component_PlayingAudio& player = MusicManager::AudioPlayer();
        // No clip may be playing, so the pointer is tested before its name is read.
        const std::string track = player.PlayedClip() ? player.PlayedClip()->name : "no music";
        // The volume is a share and is rounded to a whole percentage: 0.2 reads as 20 %.
        SetText(track + ", " + std::string(EnumNames<MusicManager::AudioStateID>::Of(player.AudioState())) + ", " +
                Text::Of(int(std::lround(player.CurrentVolume() * 100))) + " %");
    }
};

void AddSwitch(Panel& container, Rect room, const char* name, const char* text, bool on, void (*toggle)(bool)) {
    Switch& made = container.Add<Switch>(name, room.CutLeft(Switch::Width, Skin::Tabs));
    // Set comes before onChange is given, so showing the first state can't call toggle.
    made.Set(on);
    made.onChange = toggle;
    container.Add<Label>("label", room).caption = {text, Skin::Dark(Skin::Value, Align::Left)};
}

Grid& AddGrid(Panel& container, const Rect& room) {
    container.Add<Box>("inset", room, Skin::Style(Look::Inset));
    ScrollView& view = container.Add<ScrollView>("_ScrollView", room.Inside(Skin::Pair));
    view.margin = Skin::Tabs;
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    grid.gap = {Skin::Tabs, Skin::Tabs};
    grid.cell.y = 72;
    // The buttons are added with grid.cell as their size, so the columns must be fitted before the
    // grid is handed out.
    grid.FitColumns(view.size.x, 250);
    return grid;
}
} // namespace

void BuildSoundPage(Panel& container, Rect room) {
    Rect top = room.CutTop(60, Skin::Cards);
    // The managers are asked whether they are off and the switch shows whether it is on, hence the
    // negation.
    AddSwitch(container, top.CutLeft(290), "sound", "Sounds", !AudioManager::IsSoundOff(), AudioManager::SoundToggled);
    AddSwitch(container, top.CutLeft(290), "music", "Music", !MusicManager::IsMusicOff(), MusicManager::MusicToggled);
    container.Add<MusicState>("label_Music", top).caption.style = Skin::Dark(Skin::Value, Align::Left, Skin::Quiet);

    struct Row {
        const char* text;
        void (*act)();
    };
    constexpr Row rows[] = {
        {"Fade out", [] { MusicManager::AudioPlayer().FadeOut(3); }},
        {"Fade in", [] { MusicManager::AudioPlayer().FadeIn(3); }},
        {"Softer", [] { MusicManager::AudioPlayer().FadeToSoft(1); }},
        {"Pause", [] { MusicManager::AudioPlayer().Pause(); }},
        {"Go on", [] { MusicManager::AudioPlayer().UnPause(); }},
        {"Area's own", [] { MusicManager::StartTrack(); }},
    };
    // The row is cut from the room before AddGrid gets it, so the grid fills what is left.
    const std::vector<Rect> places = room.CutTop(72, Skin::Cards).Columns(int(std::size(rows)), Skin::Tabs);
    for (std::size_t i = 0; i < places.size(); ++i)
        container.Add<PushButton>(rows[i].text, places[i], Look::Sun, rows[i].text).onClick = rows[i].act;

    Grid& grid = AddGrid(container, room);
    for (const TrackRecipe& track : Sounds::Tracks())
        grid.Add<PushButton>(track.name, grid.cell, Look::Grape, track.name).onClick = [name = track.name] {
            // The clip is looked up by its name at the tap, and the name is copied into the
            // button.
            MusicManager::RequestTrack({.clip = Sounds::Track(name), .volume = 0.2f}, 1);
        };
    // With every tap a level higher, where there are levels.
    for (const EffectRecipe& effect : Sounds::Effects())
        grid.Add<PushButton>(effect.name, grid.cell, Look::Sky, effect.name).onClick =
            [name = effect.name, levels = effect.levels, level = 0]() mutable {
                // The level lives in the button's own lambda, so each effect counts for itself.
                // With 3 levels the taps play 1, 2, 3 and then 1 again.
                AudioManager::PlaySound(name, 1, level++ % levels + 1);
            };
    // After the last button, so that the tracks and the effects are arranged together.
    grid.Reposition();
}
