/*
 * Plays the game as somebody with a finger and a device would, and reads what the screen and the
 * board show. Gestures, typing and waiting let time pass through Frames, which moves the clock,
 * runs the scene and tells the watchers. Boot builds a run on the profile; Kill, StayAway and
 * GoOnWith end one and boot the next, so only what is saved carries over. Places on the board go
 * through ToScreen, which moves the view, and widgets through Find, which throws if they aren't
 * there.
 */
#include "play/driver/GamePlay.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/TarvoSdkBase.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "devtools/Install.h"
#include "engine/ContentFiles.h"
#include "engine/Input.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "engine/Studio.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "engine/widgets/Controls.h"
#include "engine/widgets/Touches.h"
#include "engine/widgets/Views.h"
#include "foundation/Game.h"
#include "game/Boot.h"
#include "game/GameLoop.h"
#include "persistence/Commit.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"
#include <set>

namespace {
constexpr int Finger = 1;
} // namespace

GamePlay::GamePlay(std::string place, std::uint64_t seed, std::filesystem::path folder)
    : place(std::move(place)), seed(seed), profile(std::move(folder)) {
    // Without a folder the profile is one of its own, held by ownProfile for as long as this
    // object lives.
    if (!profile.empty()) return;
    profile = ownProfile.emplace().path;
}
GamePlay::~GamePlay() {
    run.reset(); // before its profile goes
}

void GamePlay::Watch(std::shared_ptr<Watcher> watcher) {
    // Boot tells the watchers of each new run. One who comes during a run is told here, or he
    // would miss it.
    if (run) watcher->RunBegins();
    watchers.push_back(std::move(watcher));
}
void GamePlay::Unwatch(const Watcher& watcher) {
    std::erase_if(watchers, [&](const auto& one) { return one.get() == &watcher; });
}

// Settings, clock and watchers are in place before the game boots, so the watchers already hear
// what happens while it does.
void GamePlay::Boot() {
    run = std::make_unique<GameRun>();
    RunSettings& settings = RunSettings::Instance();
    settings.tools = InstallDevTools;
    settings.profile = profile;
    if (!content.empty()) settings.content = content;
    static const std::filesystem::path ownContent = RunSettings::FindContent();
    static const auto studio = std::make_shared<Studio>();
    static const auto files = std::make_shared<ContentFiles>();
    // Runs on the same content share the studio and the files already read. A run on changed
    // content must not find the other texts in them.
    if (settings.content == ownContent) {
        Studio::Current()->Borrow(studio);
        *ContentFiles::Known = files;
    }
    settings.seed = seed;
    settings.stories = stories;
    // Taken out as it is used, so the next boot doesn't start there again.
    settings.level = std::exchange(startsIn, "");
    if (std::exchange(startsDevice, false)) time.startOfDevice += "I";
    Clock::Use(time);
    for (const auto& watcher : watchers) watcher->RunBegins();
    ::Boot();
    const std::vector<std::string> way = DevTools::WayTo(place);
    AwaitLevel();
    // The way to the place is walked once; later boots go on from the profile. The mark is set
    // before the commands run, because a command may restart the game and come through here again,
    // and the way would then be walked twice.
    if (std::exchange(begun, true)) return;
    for (const std::string& command : way) Do(command);
}
bool GamePlay::IsInLevel() {
    const Object& covers = UIManager::GetUIParent(UILayer::MostTop);
    const bool isThere = Game::State() == GameStateID::InLevel || Game::State() == GameStateID::InFriendCamp;
    return isThere && !covers.Find("UIPanel_ReadyGo");
}
// Answers the questions that stand before the game until a level can be played. A state of Error
// ends it with the game's own words. Only the frames of this loop count towards the limit, not
// those that an answer takes.
void GamePlay::AwaitLevel() {
    for (int frame = 0; !IsInLevel(); ++frame) {
        if (Game::State() == GameStateID::Error) throw std::runtime_error(Game::LoadProblem());
        for (const char* panel : {"UIPanel_Startgame", "UIPanel_Certification", "UIPanel_WhatDay"})
            if (UIManager::GetUIByPrefabName(panel)) whenAsked(*this, panel);
        if (frame > 3600) throw std::runtime_error("no level can be played after a minute");
        Frames(1);
    }
}
void GamePlay::Answer(GamePlay& play, const std::string& panel) {
    if (panel == "UIPanel_Startgame") {
        // Ticks the box only if its mark isn't seen, since another tap would take the mark away.
        if (!WidgetRoot::Find("UIPanel_Startgame/sprite_toggle")) play.Tap("UIPanel_Startgame/btn_Toogle");
        return play.Tap("UIPanel_Startgame/btn_startgame");
    }
    // Says yes to the day while the clock has been moved by less than half an hour in all: 600
    // seconds give yes, -7200 give no.
    if (panel == "UIPanel_WhatDay")
        return play.Tap(panel + (std::abs(play.clockMoved) < 1800 ? "/btn_Yes" : "/btn_No"));
    play.Type("UIPanel_Certification/input_name", "Han Mei");
    play.Type("UIPanel_Certification/input_cert", "110105199012310021");
    play.Tap("UIPanel_Certification/btn");
    play.Wait(1);
}
// The shutdown tasks need the run, so they come before it ends. Kill alone leaves them out, like a
// device that stops all at once.
void GamePlay::Restart() {
    GameLoop::RunShutdownTasks();
    Kill();
}
void GamePlay::Kill() {
    // Read while the run is still there, for the next Boot to use.
    startsIn = Game::StartsAgainIn();
    run.reset();
    Boot();
}

void GamePlay::StayAway(float hours) {
    GameLoop::RunShutdownTasks();
    startsIn = Game::StartsAgainIn();
    run.reset();
    // The hours pass while no run exists, so the game meets them as a gap at its next start and
    // not as time played.
    time.Pass(hours * 3600);
    Boot();
}

void GamePlay::Keep(const std::filesystem::path& folder) const {
    // Writes what is still pending first, or the copy would lack it.
    Commit();
    std::filesystem::copy(profile, folder, std::filesystem::copy_options::recursive);
}

void GamePlay::SignIn() {
    RestoreUtils::SignInWith(TarvoSdk::ProviderID_Google);
    Wait(1);
    if (UIManager::GetUIByPrefabName("UIPanel_EasyPopup")) Tap("UIPanel_EasyPopup/btn");
    Wait(4); // until his garden is there
}
namespace {
// Both devices find what is saved online in the folder of one of them, and the network works.
void ShareCloud(GamePlay& play, const std::filesystem::path& one, const std::filesystem::path& other) {
    // The smaller path is the same whichever device asks: with a and b, both use a/cloud.
    play.Service("folder", std::min(one, other) / "cloud");
    play.Service("offline", "false");
    play.Service("cloud", "");
}
} // namespace
// Takes the path by value, because ChangeDevice hands over otherProfile, which is overwritten
// here. The old run ends before the profiles change places, so the settings that follow are
// written for the new device.
void GamePlay::GoOnWith(std::filesystem::path device) {
    GameLoop::RunShutdownTasks();
    isChangingDevice = true;
    startsIn.clear();
    run.reset();
    otherProfile = std::exchange(profile, std::move(device));
    ShareCloud(*this, profile, otherProfile);
    Boot();
}
// Signs in on this device and then on the new one, so that both have the same account, and comes
// back to the first at the end.
void GamePlay::AddDevice(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    ShareCloud(*this, profile, folder);
    Restart();
    SignIn();
    GoOnWith(folder);
    for (const std::string& command : DevTools::WayTo("home")) Do(command); // lessons leave no time for questions
    SignIn();
    if (ServerManager::Question()) ServerManager::Choose(true); // what he has begun here
    Wait(4);
    ChangeDevice();
}
void GamePlay::ChangeDevice() {
    if (!HasTwoDevices()) throw std::logic_error("he has no other device yet: device DIR");
    // No interruption may come in the middle of the change. What was allowed before is put back at
    // the end.
    const bool couldBe = std::exchange(canBeInterrupted, false);
    Service("offline", "false");
    Service("cloud", "");
    Restart(); // nothing waits for an answer that never comes
    Wait(2);
    // The save gets two seconds to arrive online before this device is left, as the other one goes
    // on from there.
    ServerManager::SaveNow();
    Wait(2);
    GoOnWith(otherProfile);
    Wait(3);
    // Both devices take turns on one garden, so a question which one to keep means that they have
    // gone apart. It is logged, and play goes on.
    if (ServerManager::Question()) Log::Error("two gardens on one account, though one went on from the other");
    isChangingDevice = false;
    Commit(); // whoever keeps books of what is saved goes on from here
    canBeInterrupted = couldBe;
}

void GamePlay::Wait(float seconds) {
    // Rounded to the nearest frame, so less than half a step waits for nothing.
    Frames(int(std::lround(seconds / Time::Step)));
}
void GamePlay::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        // Goes by index, since a watcher may add or remove others while he is told, which would
        // spoil an iterator.
        for (std::size_t w = 0; w < watchers.size(); ++w) watchers[w]->FrameBegins();
        time.Pass(Time::Step);
        Scene::Instance().Frame();
        // The game may ask to be started again. That happens within this frame, so FrameEnds
        // already meets the new run.
        if (!Game::StartsAgainIn().empty()) Restart();
        for (std::size_t w = 0; w < watchers.size(); ++w) watchers[w]->FrameEnds();
    }
}
// Passes the time in a tenth of the frames: 100 steps take 10 frames. In each, the clock moves 9
// steps here and one more in Frames, to match the scale of 10.
void GamePlay::Hurry(float seconds) {
    constexpr int faster = 10;
    for (int frames = int(std::lround(seconds / Time::Step / faster)); frames > 0; --frames) {
        Time::SetScale(faster);
        time.Pass((faster - 1) * Time::Step);
        Frames(1);
    }
    Time::SetScale(1);
}
void GamePlay::BeginOn(DateTime day) {
    time.SetDevice(day);
    // The new day counts as the right one, so questions about the date are answered with yes.
    clockMoved = 0;
}
void GamePlay::MoveClock(double seconds) {
    // Adds up, so a move forth and the same move back cancel out.
    clockMoved += seconds;
    time.SetDevice(time.UtcNow() + seconds);
}

// Frames pass between everything a finger does, as they would for a player.
void GamePlay::Drag(const std::vector<PixelPoint>& way) {
    // Counted in frames. The first point is where the finger already is and is skipped, so a way
    // of one point is a tap: 3 frames down and 3 after lifting. Two points take 21 frames.
    constexpr int still = 3, moving = 12;
    Input& input = Input::Instance();
    PixelPoint at = way.front();
    input.TouchTo(Finger, at);
    Frames(still);
    for (const PixelPoint to : way) {
        if (to == at) continue;
        const Vec2 step = (to - at) * (1.f / moving);
        for (int i = 1; i <= moving; ++i) {
            // The last step uses the goal itself, so that rounding doesn't leave the finger beside
            // it.
            input.TouchTo(Finger, i == moving ? to : at + step * float(i));
            Frames(1);
        }
        at = to;
        Frames(still);
    }
    input.TouchEnd(Finger);
    Frames(still);
}
// Leaves the finger down, so several can be moved in turn. One that isn't down yet appears at the
// goal, and a time of 0 still takes one frame.
void GamePlay::MoveFinger(int finger, PixelPoint to, float seconds) {
    Input& input = Input::Instance();
    const auto down = std::ranges::find(input.touches, finger, &Touch::finger);
    const PixelPoint from = down == input.touches.end() ? to : down->position;
    const int frames = std::max(1, int(std::lround(seconds / Time::Step)));
    for (int i = 1; i <= frames; ++i) {
        input.TouchTo(finger, i == frames ? to : from + (to - from) * (float(i) / float(frames)));
        Frames(1);
    }
}
// Unlike DragCells, leaves the view as it is and throws if a cell is outside. All cells are looked
// at before the finger comes down.
void GamePlay::TouchCells(const std::vector<IntVector2>& way) {
    const Bounds screen = Bounds::Between({}, {float(Screen::Instance().width), float(Screen::Instance().height)});
    std::vector<PixelPoint> points;
    for (const IntVector2 cell : way) {
        points.push_back(View::ToPixels(Board::MapGridToWorld({float(cell.x) + 0.5f, float(cell.y) + 0.5f})));
        if (!screen.Contains(points.back()))
            throw std::runtime_error("nobody sees " + std::to_string(cell.x) + "," + std::to_string(cell.y));
    }
    Drag(points);
}
// Where the middles of the cells are seen. The view moves, and shows more, until none lies outside or at its edge.
std::vector<PixelPoint> GamePlay::ToScreen(const std::vector<GridPoint>& cells) {
    std::vector<WorldPoint> middles;
    for (const GridPoint cell : cells) middles.push_back(Board::MapGridToWorld(cell + Vec2{0.5f, 0.5f}));
    const Vec2 size{float(Screen::Instance().width), float(Screen::Instance().height)};
    // Extents are half sizes, so 0.42 keeps 8 percent free at each edge: on a width of 1000 the
    // points must lie from 80 to 920.
    Bounds screen{size * 0.5f, size * 0.42f};
    std::vector<PixelPoint> points;
    const auto allSeen = [&] {
        points.clear();
        for (const WorldPoint middle : middles) points.push_back(View::ToPixels(middle));
        return std::ranges::all_of(points, [&](PixelPoint point) { return screen.Contains(point); });
    };
    // A cell under a control would give its touch to the control, so being seen is not enough.
    const auto canTouch = [&] { return allSeen() && std::ranges::none_of(points, Touches::Covers); };
    if (canTouch()) return points;
    // The game may be showing something just now.
    constexpr int longest = 300;
    CameraManager& camera = CameraManager::Instance();
    for (int i = 0; i < longest && (camera.isLocked || camera.CurrentState() == CameraStateID::GlideToPosition); ++i)
        Frames(1);
    // Otherwise a followed target could pull the view away from the cells again.
    camera.ClearFollowTarget();
    const WorldPoint middle((middles.front() + middles.back()) * 0.5f);
    // The frame lets the view follow the camera before the points are worked out from it.
    const auto look = [&](Vec2 beside) {
        CameraManager::SetPosition(WorldPoint(middle + beside));
        Frames(1);
    };
    // Buttons lie around the edge.
    constexpr Vec2 ways[] = {{}, {0, 2}, {0, -2}, {2, 0}, {-2, 0}, {2, 2}, {-2, 2}, {2, -2}, {-2, -2}, {0, 4}, {0, -4}};
    // Tries all the ways at the present zoom first and zooms out only if none of them helps.
    for (const bool isFar : {false, true}) {
        if (isFar) CameraManager::SetZoom(camera.zoomMax);
        for (const Vec2 way : ways) {
            look(way);
            if (canTouch()) return points;
        }
        look({});
        // A single cell that stays covered in every view is taken as it is, once it is seen.
        if (cells.size() == 1 && allSeen()) return points;
    }
    if (allSeen()) return points;
    screen.extents = size * 0.49f; // the view ends where the land does
    if (allSeen()) return points;
    std::string text;
    for (const GridPoint cell : cells) text += " " + std::to_string(int(cell.x)) + "," + std::to_string(int(cell.y));
    throw std::runtime_error("these cells don't fit into the view together:" + text);
}
void GamePlay::TapCell(int x, int y) {
    Drag(ToScreen({GridPoint(float(x), float(y))}));
}
void GamePlay::DragCells(const std::vector<IntVector2>& way) {
    std::vector<GridPoint> cells;
    for (const IntVector2 cell : way) cells.emplace_back(float(cell.x), float(cell.y));
    Drag(ToScreen(cells));
}
// Keeps the finger down after the second has passed; Lift takes it away.
void GamePlay::HoldCell(int x, int y) {
    const PixelPoint at = ToScreen({GridPoint(float(x), float(y))})[0];
    Input::Instance().TouchTo(Finger, at);
    Wait(1);
}
void GamePlay::Lift() {
    Input::Instance().TouchEnd(Finger);
    Frames(3);
}

namespace {
// For who misspelt something: what can be touched or read on that panel, or else the panels.
std::string Known(const std::string& panel) {
    const auto all = WidgetRoot::AllSeen();
    const auto name = [](const WidgetRoot::Seen& seen) { return seen.widget->GetObject().Name(); };
    const auto front = std::ranges::find(all, panel, name);
    std::string known = front == all.end() ? "there is" : panel + " has";
    std::set<std::string> names;
    // The end of a seen widget counts from the start of the list, so the loop runs over what lies
    // within the panel. The set sorts the names and drops repeated ones.
    if (front == all.end()) {
        for (const auto& seen : all)
            if (name(seen).starts_with("UIPanel_")) names.insert(name(seen));
    } else
        for (auto seen = front + 1; seen != all.begin() + std::ptrdiff_t(front->end); ++seen)
            if (seen->widget->GetObject().Get<TouchArea>() || seen->widget->GetObject().Get<Label>())
                names.insert(name(*seen));
    for (const std::string& one : names) known += " " + one;
    return known;
}
} // namespace
WidgetRoot::Seen GamePlay::Find(const std::string& path) const {
    if (const auto seen = WidgetRoot::Find(path)) return *seen;
    throw std::runtime_error("there is no " + path + " on the screen; " + Known(path.substr(0, path.find('/'))));
}
void GamePlay::Tap(const std::string& path) {
    Drag({Find(path).centre});
}
std::string GamePlay::Says(const std::string& path) const {
    const Object& object = Find(path).widget->GetObject();
    if (const Ref<Label> label = object.Get<Label>()) return label->Text();
    if (const Ref<Button> button = object.Get<Button>()) return button->caption.text;
    throw std::runtime_error(path + " is no text");
}
// The tap chooses the field, and the next frame takes the text as a whole.
void GamePlay::Type(const std::string& path, const std::string& text) {
    Tap(path);
    Input::Instance().typed = text;
    Frames(1);
}
void GamePlay::Press(Input::Key key) {
    // Two frames down and two up, so that the game sees both changes and the next press is a new
    // one.
    for (const bool held : {true, false}) {
        Input::Instance().SetKey(key, held);
        Frames(2);
    }
}
void GamePlay::SetScreen(int width, int height) {
    Screen::Instance().width = width;
    Screen::Instance().height = height;
    Frames(1);
}

// An empty cell gives an empty text. A place without a cell throws, and so does having no board.
std::string GamePlay::At(int x, int y) const {
    const Ref<Board> board = Board::Current();
    const Ref<Cell> cell = board ? board->GetCell(x, y) : nullptr;
    if (!cell) throw std::runtime_error("there is no cell " + std::to_string(x) + "," + std::to_string(y));
    return cell->Occupied() ? cell->Occupant()->GetPrefabName() : "";
}

void GamePlay::Do(const std::string& command) {
    // A command that begins with the name of a thing puts it: "NAME 3 4" runs as "put NAME 3 4".
    const bool isThing = MatchObjectDefinition::ContainsKey(command.substr(0, command.find(' ')));
    DevTools::Run(isThing ? "put " + command : command);
    Frames(2);
    if (command.starts_with("level ")) ClosePanels();
    AwaitLevel();
}

void GamePlay::Service(const std::string& key, const std::string& value) {
    // Settings are written with a run in place. If there is none, a brief one is made on this
    // profile, so the value lands where the next Boot finds it.
    if (run) return ServiceSettings::Set(key, value);
    const GameRun brief;
    RunSettings::Instance().profile = profile;
    ServiceSettings::Set(key, value);
}

void GamePlay::ClosePanels() {
    Popups::Forget(); // nor does anything else come up by itself
    if (!UIManager::HasUI()) return;
    // Shared with the callback, which may come after this method has given up waiting. That
    // happens after 50 frames at most.
    const auto areGone = std::make_shared<bool>();
    UIManager::CloseAllUI(false, [areGone] { *areGone = true; });
    Frames(20);
    for (int more = 0; more < 30 && !*areGone; ++more) Frames(1); // some slide out
}

// "objects[0].cell[1]"
std::string GamePlay::Value(const std::string& path) const {
    // "objects[0].cell[1]" becomes "objects.0].cell.1]" and splits into "objects", "0]", "cell"
    // and "1]". The bracket left at the end tells an index from a name.
    const std::string names = Text::Replace(path, "[", ".");
    const auto parts = Text::Split(names, '.');
    // Must outlive the loop, because at points into it from step to step.
    const Json state = State(parts[0]);
    const Json* at = &state;
    for (std::size_t i = 1; i < parts.size(); ++i)
        at = parts[i].ends_with(']')
                 ? &(*at)[Text::ToWhole<std::size_t>(parts[i].substr(0, parts[i].size() - 1)).value_or(-1)]
                 : &(*at)[parts[i]];
    return at->ToText();
}

// Draws the present state on a canvas of its own. No frame passes, so a picture doesn't change
// what is played.
void GamePlay::Shot(const std::filesystem::path& file) {
    SdlCanvas canvas(Screen::Instance().width, Screen::Instance().height);
    GameLoop::Draw(canvas);
    canvas.Show();
    if (!canvas.Save(file)) throw std::runtime_error(file.string() + " can't be written");
}
