/*
 * Turns the words of the command line into settings and plays run after run with them, in a window
 * or without one. Understand fills a Start from the table of options, and Main hands it to
 * PlayInWindow or PlayHeadless. Both make a new GameRun for each pass and let PlayAndSave boot,
 * play and save. When a run leaves an area in Game::StartsAgainIn, the next one begins there.
 * Signals of the system only set a flag that is looked at between frames, so the usual way of
 * saving is taken then too.
 */
#include "game/Shell.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "engine/Sounds.h"
#include "engine/Studio.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "engine/Window.h"
#include "foundation/Game.h"
#include "game/Boot.h"
#include "game/GameLoop.h"
#include "persistence/Commit.h"
#include <csignal>
#include <iostream>
#include <malloc.h>
#include <random>

namespace {
struct Start {
    RunSettings settings;
    int width = 0, height = 0; // of the window; 0: as it fits the screen
    // What is left of the time: PlayHeadless takes off what each run has used.
    int headlessSeconds = 0;
    bool help = false;
};

// The type follows from least, so 640 reads an int, while the seed names its own. The bound itself
// is allowed: 640 passes and 639 is refused.
template <class T> T Number(std::string_view text, T least) {
    const auto value = Text::ToWhole<T>(text);
    if (!value || *value < least)
        throw std::invalid_argument("\"" + std::string(text) + "\" is too small or no number");
    return *value;
}

struct Option {
    std::string name, value, meaning; // some take no value
    // A plain function pointer, so an entry can hold no state of its own and writes only to the
    // Start it is given.
    void (*take)(Start&, const std::string& value);
};
const Option Options[] = {
    {"--profile", "FOLDER", "where your game is kept", [](Start& s, const std::string& v) { s.settings.profile = v; }},
    {"--content", "FOLDER", "what is played", [](Start& s, const std::string& v) { s.settings.content = v; }},
    {"--size", "1280x720", "of the window",
     [](Start& s, const std::string& v) {
         const auto sides = Text::Split(v, 'x');
         s.settings.width = s.width = Number(sides.front(), 640);
         // Anything but two sides hands over an empty text, so "1280" alone is refused instead of
         // getting a guessed height.
         s.settings.height = s.height = Number(sides.size() == 2 ? sides.back() : "", 360);
     }},
    {"--seed", "NUMBER", "the same number and the same moves give the same game",
     [](Start& s, const std::string& v) { s.settings.seed = Number<std::uint64_t>(v, 0); }},
    {"--developer", "", "with the tools of those who make and test the game, behind the key left of 1",
     [](Start&, const std::string&) { throw std::invalid_argument("that is another program, and ./play starts it"); }},
    {"--headless", "SECONDS", "plays that long without a window, as fast as it goes, saves and ends",
     [](Start& s, const std::string& v) {
         s.settings.headless = true;
         // With 0 the game boots, but no frame is played.
         s.headlessSeconds = Number(v, 0);
     }},
};

std::filesystem::path UsersProfile() {
    const auto folder = [](const char* name) { return std::filesystem::path(getenv(name) ? getenv(name) : ""); };
    // Only an absolute XDG_DATA_HOME counts: "/data" leads to /data/Hollowby. When it is unset,
    // empty or relative, the folder is .local/share/Hollowby under HOME.
    const auto data = folder("XDG_DATA_HOME");
    return (data.is_absolute() ? data : folder("HOME") / ".local" / "share") / "Hollowby";
}

// Throws what is wrong with the words.
Start Understand(const std::vector<std::string>& words) {
    Start start;
    // These hold unless an option below replaces them. The seed is drawn anew at each start, so
    // only --seed makes a game repeatable.
    start.settings.headless = false;
    start.settings.profile = UsersProfile();
    start.settings.seed = std::random_device()();
    for (std::size_t i = 0; i < words.size(); ++i) {
        // Words behind --help are not looked at, but a wrong one before it has already thrown.
        if (words[i] == "--help") {
            start.help = true;
            break;
        }
        const auto option = std::ranges::find(Options, words[i], &Option::name);
        if (option == std::end(Options)) throw std::invalid_argument("\"" + words[i] + "\" is unknown");
        const bool takesValue = !option->value.empty();
        // Steps on to the value, and the bound is tested before the word is read. An option that
        // comes last, or is followed by an empty word, is refused here.
        if (takesValue && (++i == words.size() || words[i].empty()))
            throw std::invalid_argument(option->name + " needs " + option->value);
        try {
            option->take(start, takesValue ? words[i] : "");
        } catch (const std::invalid_argument& error) {
            // Puts the option in front, as in: --size: "12" is too small or no number.
            throw std::invalid_argument(option->name + ": " + error.what());
        }
    }
    return start;
}

void PrintHelp() {
    std::cout << "Hollowby, a merge game.\n\n";
    for (const Option& option : Options) {
        const std::string left = option.name + " " + option.value;
        // Fills up to column 22: "--headless SECONDS" has 18 characters and gets 4 blanks. A new
        // option must not be longer than 22 with its value, because the difference is unsigned and
        // would wrap round.
        std::cout << "  " << left << std::string(22 - left.size(), ' ') << option.meaning << "\n";
    }
}

// Asked to end by the system, or by the terminal that is closed. Then the game saves first. Whoever only stops reading
// what it prints doesn't end it.
class EndSignals {
public:
    EndSignals() {
        // A handler may do very little, so it only sets a flag of the type that is meant for this.
        // The loops ask Came() before the next frame.
        for (const int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, [](int) { came = 1; });
        // By default SIGPIPE ends the process. With a handler that does nothing, the write just
        // fails.
        std::signal(SIGPIPE, [](int) {});
    }
    bool Came() const { return came != 0; }

private:
    // Never set back, so a run that begins after the signal ends before its first frame.
    inline static volatile std::sig_atomic_t came = 0;
};

void BootFrom(const Start& start) {
    RunSettings::Instance() = start.settings;
    Boot();
}

// Boots, plays until that returns, and saves. False: there was no memory to go on, and the player is told so.
bool PlayAndSave(const Start& start, const std::function<void()>& play) {
    constexpr std::size_t ToSave = std::size_t(4) << 20; // bytes that are left for it then
    std::unique_ptr<char[]> reserve;
    bool hasMemory = true, isSaved = false;
    // Catches lack of memory alone; other exceptions pass through to Main. The reserve is let go
    // after the work whether it failed or not, so the saving that follows finds those 4 MiB free.
    const auto tries = [&](const std::function<void()>& work) {
        try {
            work();
        } catch (const std::bad_alloc&) {
            hasMemory = false;
        }
        reserve.reset();
    };
    tries([&] {
        // Taken before the boot, while there is still room for it.
        reserve = std::make_unique_for_overwrite<char[]>(ToSave);
        BootFrom(start);
        play();
    });
    // Runs after a failed play as well. If memory runs out only here, hasMemory turns false all
    // the same and the player is told.
    tries(GameLoop::RunShutdownTasks);
    if (hasMemory) return true;
    // Tries once more and learns which of the two messages is true. If this fails too, or the game
    // was never loaded, isSaved stays false.
    tries([&] { isSaved = Game::IsLoaded() && Commit(); });
    std::cerr << "There is no memory left to go on. "
              << (isSaved ? "Your garden is saved.\n" : "Your garden is as it was saved last.\n");
    return false;
}

int PlayHeadless(Start start) {
    const EndSignals signals;
    for (;;) {
        GameRun run;
        bool ends = false;
        const bool hasMemory = PlayAndSave(start, [&] {
            TarvoSdk::OnEnd->Connect([&ends] { ends = true; });
            while (Game::State() != GameStateID::Error && Time::Now() < start.headlessSeconds && !ends &&
                   !signals.Came() && Game::StartsAgainIn().empty())
                Scene::Instance().Frame();
        });
        if (!hasMemory) return 1;
        // No further run is wanted, so this is the exit code: 1 if the game stands in Error,
        // otherwise 0.
        if (Game::StartsAgainIn().empty()) return Game::State() == GameStateID::Error;
        start.settings.level = Game::StartsAgainIn();
        // The next run gets the rest: of 60 seconds, a first run of 20.7 leaves 40, as the
        // fraction is dropped.
        start.headlessSeconds -= int(Time::Now());
    }
}

// Plays until the window is closed, through as many runs as it takes.
int PlayInWindow(Start start) {
    // Pictures are made on many threads and go at any time: in one heap their room is used again.
    mallopt(M_ARENA_MAX, 1);
    const EndSignals signals;
    // Made once, outside the loop, so it stays open while one run gives way to the next.
    Window window("Hollowby", start.width, start.height);
    start.settings.language = Window::UsersLanguage();
    for (bool open = true; open;) {
        GameRun run;
        window.Measure();
        bool ends = false;
        const bool hasMemory = PlayAndSave(start, [&] {
            window.SetIcon(*Studio::Current()->Pictures().Paint("Logo_en", 128));
            // Lives inside the play function, so it is gone before PlayAndSave saves and before
            // the run ends.
            SdlCanvas canvas(Screen::Instance().width, Screen::Instance().height,
                             std::bind_front(&Window::Put, &window));
            const Window::Calls calls{
                .step = [] { Scene::Instance().Frame(); },
                .draw =
                    [&](bool lost) {
                        canvas.Resize(Screen::Instance().width, Screen::Instance().height);
                        GameLoop::Draw(canvas);
                        return canvas.Show(lost);
                    },
                .pause =
                    [](bool away) {
                        GameLoop::OnApplicationPause(away);
                        // Hands freed heap back to the system while the game is in the background.
                        if (away) malloc_trim(0);
                    },
                .letGo =
                    [&canvas] {
                        canvas.LetGo();
                        Sounds::LetGo();
                        malloc_trim(0);
                    },
            };
            TarvoSdk::OnEnd->Connect([&ends] { ends = true; });
            while (open && Game::StartsAgainIn().empty()) open = window.Frame(calls) && !ends && !signals.Came();
        });
        if (!hasMemory) return 1;
        // Carries the area into the settings of the next pass. If the window was closed, the loop
        // ends and this is not used.
        start.settings.level = Game::StartsAgainIn();
    }
    return 0;
}
} // namespace

// The exit code is 0 after a normal end or the help, 1 when there is no screen, no memory or a
// headless run ended in Error, and 2 for words that make no sense.
int Shell::Main(const std::vector<std::string>& words, void (*tools)()) {
    try {
        Start start = Understand(words);
        start.settings.tools = tools;
        start.settings.developer = tools != nullptr;
        if (start.help) {
            PrintHelp();
            return 0;
        }
        return start.settings.headless ? PlayHeadless(start) : PlayInWindow(start);
    } catch (const std::invalid_argument& error) {
        std::cerr << error.what() << "; --help lists what there is\n";
        return 2;
    } catch (const Window::NoScreen& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
