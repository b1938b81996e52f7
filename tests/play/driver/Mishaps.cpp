#include "play/driver/Mishaps.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "game/GameLoop.h"

struct Mishaps::Kind {
    const char* name;
    int share;     // of a hundred
    bool endsGame; // and so takes him out of what he does
    void (Mishaps::*happen)();
};
const Mishaps::Kind Mishaps::Kinds[] = {
    {"killed", 40, true, &Mishaps::Kill},
    {"another device", 5, true, &Mishaps::ChangeDevice},
    {"closed", 10, true, &Mishaps::StayAway},
    {"slept", 6, false, &Mishaps::Sleep},
    {"went home", 4, false, &Mishaps::GoHome},
    {"clock moved", 10, false, &Mishaps::MoveClock},
    {"board filled", 3, false, &Mishaps::FillBoard},
    {"another language", 7, false, &Mishaps::SpeakAnother},
    {"another screen", 7, false, &Mishaps::TurnScreen},
    {"services changed", 8, false, &Mishaps::FailServices},
};

void Mishaps::FrameEnds() {
    if (!play.canBeInterrupted) return;
    const bool isPlaying = Game::State() == GameStateID::InLevel;
    // A start, or a journey, takes some frames only, and is as good a moment as any.
    if (Range(0, 1) > (isPlaying ? Time::Step / every : 0.002f)) return;
    int which = isPlaying ? int(Range(0, 99.9f)) : 0;
    for (const Kind& kind : Kinds) {
        if ((which -= kind.share) >= 0) continue;
        ++happened[kind.name];
        if (!kind.endsGame) return (this->*kind.happen)();
        throw GamePlay::Interruption{[this, happen = kind.happen] { (this->*happen)(); }};
    }
}

void Mishaps::Kill() {
    if (Range(0, 1) < 0.1f) play.StartDevice();
    play.Kill();
}
// Most are back soon, some after weeks.
void Mishaps::StayAway() {
    play.StayAway(std::pow(10.f, Range(-2, 2.5f)));
}
void Mishaps::ChangeDevice() {
    if (play.HasTwoDevices()) play.ChangeDevice();
}
// Seconds or days, and whatever was open and on its way still is.
void Mishaps::Sleep() {
    GameLoop::OnApplicationPause(true);
    play.Sleep(std::pow(10.f, Range(0, 5.5f)));
    GameLoop::OnApplicationPause(false);
}
// The back key needs no panel, so he leaves in the middle of things.
void Mishaps::GoHome() {
    if (!Game::InAwayLevel()) return;
    Game::Request_LoadHome();
    throw GamePlay::Interruption{[this] {
        play.Lift();
        play.Wait(6);
    }};
}
// Half an hour or some days, and before long he sets it right.
void Mishaps::MoveClock() {
    const double to = clockMoved != 0 ? 0 : Pick<double>({-3 * 86400, -86400, -1800, 1800, 86400, 3 * 86400});
    play.MoveClock(to - clockMoved);
    clockMoved = to;
}
void Mishaps::FillBoard() {
    std::vector<std::string> small; // the beginnings of what he has
    for (const auto& thing : DrawnObject::GetCellObjectList())
        if (thing->CanDrag() && thing->Definition()->Matchable() && thing->Definition()->ChainPosition == 1)
            small.push_back(thing->GetPrefabName());
    if (small.empty()) return;
    for (std::size_t room = Board::Current()->EmptyLivingCells().size(); room > 0; --room)
        Rewards::Grant({{Pick(small), 1}}, EnumEconEarnType{});
}
void Mishaps::SpeakAnother() {
    ScriptLocalization::SetLanguage(Pick<std::string>({"en", "de", "ja", "ru", "zh-CN"}));
}
void Mishaps::TurnScreen() {
    const auto [width, height] = Pick<std::pair<int, int>>({{1024, 768}, {1280, 720}, {1560, 720}});
    Screen::Instance().width = width;
    Screen::Instance().height = height;
}
void Mishaps::FailServices() {
    const auto [key, value] = Pick<std::pair<const char*, const char*>>({{"offline", "true"},
                                                                         {"offline", "false"},
                                                                         {"cloud", "fail"},
                                                                         {"cloud", "hold"},
                                                                         {"cloud", ""},
                                                                         {"payments", "hold"},
                                                                         {"payments", "succeed"}});
    play.Service(key, value);
}
