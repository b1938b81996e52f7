#pragma once
#include "engine/widgets/Touches.h"

class Cell;
class DrawnObject;

// The mayor and her bubble, in lessons and tours alike: it stands beside what she speaks of.
class GuideSpeech {
public:
    static constexpr float Widest = 680, Edge = 34; // of the bubble; around its words
    // With her face at the left. A new player who hasn't woken her only hears her.
    static Vec2 SizeOf(Vec2 bubble);
    // Around this point. Gives the place of the bubble.
    static Rect Add(Panel& panel, Vec2 middle, Vec2 bubble);

    // In units around the middle of the screen, with the hand that points there.
    static Rect WithHand(const Bounds& pixels);
    static Rect Around(const Rect& one, const Rect& other);
    // Where something so large has room beside it. It stays on its side as long as it can.
    Vec2 Beside(const Rect& about, Vec2 size);
    bool Covers() const { return covers; } // a part of it all the same

private:
    static constexpr float Lower = 20; // her face than the bubble
    static float FaceWidth();
    std::size_t side = 0;
    bool covers = false;
};

// The guide speaks: one bubble in each place, over everything else, until it is closed. The one at the top comes down
// to what the lesson has lit.
class UI_GuideTextControl {
public:
    // Where several are near each other, the later ones of a corner make room for the others.
    enum class PosType : std::int32_t { Top, Down, RightDown, MiddleWithPicBtn, RightDownBtn, MostTop };
    // What the bubble in the middle shows, in two pictures.
    enum class SpriteType : std::int32_t { Guide0, Guide1 };

    // The term is said in the player's language, also when he changes it meanwhile.
    static void Execute(PosType at, const std::string& term, SpriteType picture = SpriteType::Guide0);
    static void Close(PosType at);
    static void CloseAll();
    // Some have a button to go on, which this is told of. False for the others.
    static bool OnButton(PosType at, std::function<void()> call);
};

// The hand that shows what to do: it points at something wherever that moves, or draws a way from one cell to another.
class UI_HandControl {
public:
    enum class HandType : std::int32_t { FollowSenceObject, SlideByTwoCell, FollowUIObject, Close };

    // Turned by so many degrees, to the left; perhaps at something over the thing.
    static void Follow(const Ref<DrawnObject>& thing, float angle = 0, Vec2 above = {});
    static void Follow(const std::string& widget, float angle = 0);
    // Perhaps with a picture of what is dragged.
    static void Slide(const Ref<Cell>& from, const Ref<Cell>& to, const std::string& picture = {}, float angle = 0);
    // It leans to and fro between two angles, as on a ring that is to be turned.
    static void Sway(float from, float to);
    static void Close();
    // A second one taps over a widget while the first stays where it is; without a name it goes.
    static void TapAlso(const std::string& widget);
    static HandType IndicateType();
    // Where it wants the finger: one place to tap, or two to drag between. Empty without a hand.
    static std::vector<PixelPoint> Way();
};
