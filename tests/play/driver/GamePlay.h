#pragma once
#include "engine/Input.h"
#include "engine/Json.h"
#include "engine/widgets/Widget.h"
#include "foundation/Clock.h"
#include "foundation/DevTools.h"
#include "foundation/IntVector2.h"
#include "FreshFolder.h"

// Plays the whole game like a player would: the real content, a profile of its own, without a screen, and as fast as
// the machine allows. The same seed always gives the same game.
//     GamePlay play;
//     play.Boot();
//     play.Set("PR_C1", "24,6");
//     play.DragCell(24, 6, 25, 6);
//     EXPECT_EQ(play.At(25, 6), "PR_C2");
// What can't be done is thrown, with what was found instead.
class GamePlay {
public:
    // A place says where the game begins: "first" is a new player, "home" the early home board, lessons behind.
    // Features enter others, see DevTools. Without a folder the profile lies in a fresh one, which goes with this.
    explicit GamePlay(std::string place = "home", std::uint64_t seed = 1, std::filesystem::path profile = {});
    ~GamePlay();

    // What is played from the next boot on, in place of the game's own content.
    std::filesystem::path content;
    // Whether stories are told from the next boot on. They come when quests begin and end, and cover the board.
    bool stories = false;

    // What a player does who is asked something before the game: in China when he is new, and whether the device's
    // clock is right. If nothing else is said, he has read the terms, is grown up, and knows what day it is.
    std::function<void(GamePlay&, const std::string& panel)> whenAsked = Answer;
    static void Answer(GamePlay& play, const std::string& panel);

    // Sees all of it, over all runs.
    struct Watcher {
        virtual ~Watcher() = default;
        virtual void RunBegins() {} // nothing is loaded yet
        virtual void FrameBegins() {}
        virtual void FrameEnds() {}
    };
    void Watch(std::shared_ptr<Watcher> watcher);
    void Unwatch(const Watcher& watcher);
    // Thrown by a watcher, it takes whoever plays out of the middle of what he does. He calls it, and plays on.
    struct Interruption {
        std::function<void()> goOn;
    };
    bool canBeInterrupted = false;
    std::string doing; // what he did last

    // The day of the first boot.
    void BeginOn(DateTime day);
    // Until the first level can be played.
    void Boot();
    // Ends the run as a closed window does, everything saved, and boots the next one from the profile.
    void Restart();
    // The same without saving anything: the process just ended.
    void Kill();
    // The game is closed for so long.
    void StayAway(float hours);
    // A copy of all that is saved, for another game.
    void Keep(const std::filesystem::path& folder) const;
    // He gets a second device, signs in on both with one account, and goes on with the first.
    void AddDevice(const std::filesystem::path& folder);
    // He saves online, and goes on with the other one: the game begins there where he was.
    void ChangeDevice();
    bool HasTwoDevices() const { return !otherProfile.empty(); }
    bool isChangingDevice = false; // what is played meanwhile may be another garden

    // Game time; the clocks go with it.
    void Wait(float seconds);
    void Frames(int count);
    // The same in a tenth of the frames, while nobody touches anything: for what comes by the hour.
    void Hurry(float seconds);
    // So much time passes while the device sleeps: no frame does.
    void Sleep(double seconds) { time.Pass(seconds); }
    // Somebody moves the device's clock. Only a start of the device, or of the game on one that can't tell, believes
    // it.
    void MoveClock(double seconds);
    // The device starts before the game does so next. Since then the game knows how long it was closed; before, it
    // believes the device's clock.
    void StartDevice() { startsDevice = true; }
    // There is a server that knows the time: it is what the device's clock shows just now.
    void ServeTime() { time.Serve(); }

    // Fingers. A cell that lies outside of the view is brought into it first.
    void TapCell(int x, int y);
    void DragCell(int x, int y, int toX, int toY) { DragCells({{x, y}, {toX, toY}}); }
    void DragCells(const std::vector<IntVector2>& way);
    // As a player's finger does it: where the cells are seen just now, whatever lies over them. The view stays.
    void TouchCells(const std::vector<IntVector2>& way);
    // The finger stays there until it is lifted.
    void HoldCell(int x, int y);
    void Lift();
    void Drag(const std::vector<PixelPoint>& way);
    // One finger of several, in so many seconds; it is down from then on.
    void MoveFinger(int finger, PixelPoint to, float seconds);
    // A widget by the names of its objects, "UIPanel_Market/btn_Refresh"; those between may be left out.
    void Tap(const std::string& path);
    void Type(const std::string& path, const std::string& text);
    void Press(Input::Key key);
    // Turns the rings of the puzzle that is open until all have fallen, and takes the prize.
    void SolveRings();
    // A new level may be told at any time, and then nobody reaches the board.
    void ClosePanels();
    // A window of another size, until the next boot.
    void SetScreen(int width, int height);
    std::string Says(const std::string& path) const; // a text on the screen

    // Testers' commands: ("Coins", "500"), ("level", "7"), ("area", "Level_Zoo"). ("PR_C1", "24,6") is a thing on a
    // cell.
    void Set(const std::string& what, const std::string& value) { Do(what + " " + value); }

    // How the device's services behave: ("payments", "hold"). Also before the boot.
    void Service(const std::string& key, const std::string& value);

    // The name of what stands there, or "".
    std::string At(int x, int y) const;
    // What the game tells of itself; a part of it, "objects"; one value, "objects[0].name". The whole takes long.
    Json State() const { return DevTools::State(); }
    Json State(std::string_view part) const { return DevTools::State(part); }
    std::string Value(const std::string& path) const;
    // The screen as a player sees it, as a PNG.
    void Shot(const std::filesystem::path& file);
    // From now on a picture is taken every so many seconds, and laid into the folder under the time since then, with
    // a list of what was heard when. 0 ends it.
    void Film(const std::filesystem::path& folder, float every);
    // From now on a picture is taken of each panel, and each question over a thing, when it is met first.
    void PictureSights(const std::filesystem::path& folder);

private:
    static bool IsInLevel(); // and nothing covers it
    void AwaitLevel();
    void Do(const std::string& command);
    WidgetRoot::Seen Find(const std::string& path) const;
    std::vector<PixelPoint> ToScreen(const std::vector<GridPoint>& cells);
    std::string place;
    std::uint64_t seed;
    std::filesystem::path profile, otherProfile;
    void GoOnWith(std::filesystem::path device);
    void SignIn();
    std::optional<FreshFolder> ownProfile;
    std::vector<std::shared_ptr<Watcher>> watchers;
    std::shared_ptr<Watcher> camera; // one of them
    bool begun = false, startsDevice = false;
    std::string startsIn; // when the game itself asked for the next run
    GivenTime time;
    double clockMoved = 0; // since the day that it is was set
    std::unique_ptr<GameRun> run;
};
