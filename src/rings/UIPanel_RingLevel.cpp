/*
 * Lists the ring puzzles as cards, each with a small still picture of its puzzle, its number and a
 * button that starts it. The list hands a slot a row, and the slot's Info fills in everything that
 * depends on the level, so the same slot can show another one later. Rows count from 0 and levels
 * from 1, so 1 is added on the way in and taken off again for Reveal.
 */
#include "rings/UIPanel_RingLevel.h"
#include "foundation/Terms.h"
#include "rings/RingSenceManager.h"
#include "rings/RingView.h"
#include "rings/UIPanel_RingGame.h"

using namespace RingButtonGame;

// A puzzle as it begins. Nothing in it plays.
class UIPanel_RingLevelSlot::Preview : public Widget {
public:
    explicit Preview(const Rect& room) : room(room) {}
    void Info(int level, bool isPlayed, bool isUnlock) {
        const Map* map = Map::Find(level);
        // Without a map the game is emptied, so that Draw shows nothing instead of the level
        // before.
        if (!map) return game.reset();
        game.emplace(*map);
        view = {UIPanel_RingGame::Icons({.level = level, .isPlayed = isPlayed}, map->rewards.size()), !isUnlock};
        Fit(*map);
    }
    void Draw(const Brush& brush) override {
        if (game) view.Draw(brush, *game);
    }

private:
    // As large as the room allows, but no puzzle of few rings looks like another game.
    void Fit(const Map& map) {
        constexpr float ring = 1.5f, reward = 0.5f, largest = 26;
        // The box begins inside out, so that the first piece covered sets both corners.
        Vec2 low{100, 100}, high{-100, -100};
        const auto cover = [&](Vec2 at, float reach) {
            low = {std::min(low.x, at.x - reach), std::min(low.y, at.y - reach)};
            high = {std::max(high.x, at.x + reach), std::max(high.y, at.y + reach)};
        };
        // A double button adds just its centre, with a reach of 0.
        for (const RingButtons& piece : map.ringbuttons) cover(piece.position, piece.isDoubleButton ? 0 : ring);
        for (const Reward& hung : map.rewards) cover(hung.position, reward);
        size = high - low;
        // The tightest of the three wins. A lone ring is 3 by 3, so a room of 300 by 240 would
        // allow 80, and 26 is taken.
        const float scale = std::min({room.Width() / size.x, room.Height() / size.y, largest});
        GetObject().SetScale(scale);
        // Puts the middle of the box on the room's centre, wherever the map has its origin. A box
        // from x 2 to 6 at scale 10 is moved left by 40.
        GetObject().SetPosition(Vec3(room.centre - (low + high) * (scale / 2)));
    }
    Rect room;
    std::optional<RingGame> game;
    RingView view;
};

void UIPanel_RingLevelSlot::Awake() {
    Rect room = Area().Inside(14);
    btn = Add<PushButton>("btn", room.CutBottom(64, 8).Inside(24, 0), Look::Leaf, "");
    preview = Add<Preview>("preview", Rect(), room);
    label_Level = Add<Label>("label_Level", room.AtTop(40).AtLeft(80).Moved(8, -4), "",
                             Skin::Dark(Skin::Value, TextStyle::Align::Left));
}
void UIPanel_RingLevelSlot::Info(int level) {
    const bool isPlayed = RingSenceManager::IsPlayedLevel(level), isUnlock = RingSenceManager::IsUnlock(level);
    label_Level->SetText(std::to_string(level) + ".");
    style = &Skin::Style(isUnlock ? Look::Card : Look::CardOff);
    preview->Info(level, isPlayed, isUnlock);
    btn->SetLook(isPlayed ? Look::Sky : Look::Leaf);
    btn->SetText(Say(isPlayed ? "Obj/MiniGames/Btnplay" : "common.button.play"));
    if (!isUnlock) {
        btn->SetLook(Look::Off);
        btn->SetText(Say("Obj/MiniGames/Unlock", RingSenceManager::LevelOfUnlock(level)));
    }
    // The handler keeps the values of this call, so Info must run again when a level has been
    // played or unlocked.
    btn->onClick = [level, isPlayed, isUnlock] {
        if (isUnlock) RingSenceManager::StartRingLevel(level, isPlayed);
    };
}

void UIPanel_RingLevel::InitPanel() {
    const Rect room = AddWindow({1500, 940}, Look::Sky, Say("Obj/MiniGames/Title"));
    list = Container().Add<LongList<UIPanel_RingLevelSlot>>(
        "_ScrollView", room, Vec2{310, 320}, [](UIPanel_RingLevelSlot& slot, int index) { slot.Info(index + 1); });
}
void UIPanel_RingLevel::OnRefresh() {
    list->SetCount(Map::Levels);
}
// At the next one that he hasn't played.
void UIPanel_RingLevel::OnOpened() {
    // Stops at the first level not played, the last one open or the last of all. With 1 to 6
    // played and 7 locked it stays at 6.
    int next = 1;
    while (next < Map::Levels && RingSenceManager::IsPlayedLevel(next) && RingSenceManager::IsUnlock(next + 1)) ++next;
    list->Reveal(next - 1);
}
