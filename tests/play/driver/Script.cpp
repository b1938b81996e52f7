/*
 * Turns a line of text into one action on a game and gives back what it finds. Do cuts the name
 * off the line, handles "profile" and "new" itself and looks the other names up in the Steps
 * table, whose row tells how many words belong to it and which function runs. The GamePlay is
 * shared by the lines that follow one another; it is made when first needed and replaced by
 * PlayIn. Whatever goes wrong leaves as an exception. Help prints the same table, and after it the
 * commands and places that DevTools holds once Boot has run.
 */
#include "play/driver/Script.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "foundation/Nearest.h"
#include "game/Boot.h"
#include "play/driver/CutTexts.h"
#include "play/driver/GameWindow.h"
#include "play/driver/Gardener.h"
#include "play/driver/Ledger.h"
#include "play/driver/Mishaps.h"
#include "ui/DevPages.h"
#include "ui/UIManager.h"
#include <fstream>

namespace {
using Words = std::vector<std::string>;

// A word that can't be read is thrown with its text, so a typing mistake ends the step and isn't
// played as 0.
int Whole(const std::string& word) {
    if (const auto number = Text::ToWhole<int>(word)) return *number;
    throw std::invalid_argument("\"" + word + "\" is no whole number");
}
float Decimal(const std::string& word) {
    if (const auto number = Text::ToDecimal(word)) return float(*number);
    throw std::invalid_argument("\"" + word + "\" is no number");
}

// A row of the table. The text in words is printed by Help and again when the count of words is
// wrong; does is for Help alone. As run is a plain function pointer, the lambdas below can capture
// nothing and get all they need as arguments.
struct Step {
    std::string name, words, does;
    std::size_t least, most; // words after the name; the last one goes on to the end of the line
    std::string (*run)(GamePlay&, const Words&);
};
// Run is a template argument, so each action becomes a function of its own with the signature that
// Step::run asks for. The empty result tells Do that there is nothing to report.
template <auto Run> std::string Quiet(GamePlay& play, const Words& words) {
    Run(play, words);
    return "";
}
std::string WriteState(GamePlay& play, const Words& words) {
    const std::string state = play.State().Write();
    if (words.empty()) return state;
    std::ofstream file(words[0]);
    // Writing to a stream that couldn't be opened fails as well, so this one test also covers a
    // folder that doesn't exist.
    if (!(file << state << "\n")) throw std::runtime_error(words[0] + " can't be written");
    return "";
}
// With the path alone the value has to be empty. Texts are compared, so 5 and 5.0 are different.
// The message names only what was found, since what was expected stands in the step itself.
std::string Expect(GamePlay& play, const Words& words) {
    const std::string found = play.Value(words[0]);
    const std::string expected = words.size() > 1 ? words[1] : "";
    if (found != expected) throw std::runtime_error(words[0] + " is \"" + found + "\"");
    return "";
}

// Takes the words in pairs: "24 6 25 6" becomes the cells 24,6 and 25,6. The loop ends before a
// word that has no partner, so words[i + 1] is there whenever it is read.
std::vector<IntVector2> Cells(const Words& words) {
    std::vector<IntVector2> way;
    for (std::size_t i = 0; i + 1 < words.size(); i += 2) way.push_back({Whole(words[i]), Whole(words[i + 1])});
    return way;
}
void BeginOn(GamePlay& play, const Words& words) {
    const std::optional<DateTime> day = DateTime::Parse(words[0]);
    if (!day) throw std::invalid_argument("\"" + words[0] + "\" is no day");
    // A day is given without an hour; twelve hours in seconds, 43200, let the game begin at noon.
    play.BeginOn(*day + 12 * 3600);
}
// Who buys nothing needs no word for it.
void SetPurse(Gardener& player, const std::string& word) {
    const std::pair<const char*, Gardener::Buys> purses[] = {
        {"basket", Gardener::Buys::Basket}, {"pass", Gardener::Buys::Pass}, {"everything", Gardener::Buys::Everything}};
    for (const auto& [name, buys] : purses)
        if (word == name) return void(player.buys = buys);
    // The callers hand over their last word, which is the minutes or the count if no purse is
    // named. "player 5" comes here with "5", passes as a number and leaves buys as it was; "player
    // 5 pass" has ended in the loop above.
    if (!Text::ToDecimal(word)) throw std::invalid_argument("nobody buys \"" + word + "\"");
}
void Open(GamePlay& play, const Words& words) {
    const bool isPanel = Templates::Has(words[0]);
    // Other names go on to the testers' pages, but one with this prefix can only be meant as a
    // panel, so it is refused here with a suggestion.
    if (!isPanel && words[0].starts_with("UIPanel_")) {
        std::vector<std::string> names = Templates::Names();
        // Only names with the prefix stay, so that the suggestion is a panel too and not some
        // other template with a similar name.
        std::erase_if(names, [](const std::string& name) { return !name.starts_with("UIPanel_"); });
        throw std::runtime_error("there is no panel " + words[0] + "; the nearest is " + Nearest(words[0], names));
    }
    if (isPanel)
        UIManager::OpenUIPanel(words[0]);
    else
        DevPages::Open(words[0]);
    // Half a second of game time passes before the next step looks at what was opened.
    play.Wait(0.5f);
}

// Do finds a row by its name, and Help prints the rows in this order. The second number is more
// than a limit: Cut uses it to know which word takes the rest of the line. As "type" has 2, its
// text may hold blanks. A run function may read as many words as the first number says without
// asking, and has to look at the size for those beyond it.
const Step Steps[] = {
    {"boot", "", "until the first level can be played", 0, 0, Quiet<[](GamePlay& p, const Words&) { p.Boot(); }>},
    {"day", "YYYY-MM-DD", "on which the game is begun or taken up again, before the first boot", 1, 1, Quiet<BeginOn>},
    {"content", "FOLDER", "what is played from the next boot on", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.content = w[0]; }>},
    {"stories", "", "quests and areas tell their stories from the next boot on", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.stories = true; }>},
    {"keep", "DIR", "a copy of the game as it is now, with which profile DIR goes on", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.Keep(w[0]); }>},
    {"wait", "SECONDS", "of game time", 1, 1, Quiet<[](GamePlay& p, const Words& w) { p.Wait(Decimal(w[0])); }>},
    {"restart", "", "ends as a closed window does, and boots again; the end of the steps saves nothing", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.Restart(); }>},
    {"kill", "", "ends without saving anything, and boots again", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.Kill(); }>},
    {"away", "HOURS", "ends as a closed window does, and boots again so much later", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.StayAway(Decimal(w[0])); }>},
    {"sleep", "SECONDS", "pass while the device sleeps, and the game with it", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.Sleep(Decimal(w[0])); }>},
    {"tap-cell", "X Y", "a finger on a cell of the board", 2, 2,
     Quiet<[](GamePlay& p, const Words& w) { p.TapCell(Whole(w[0]), Whole(w[1])); }>},
    {"drag-cell", "X Y X2 Y2 ...", "from one cell to another, and on", 4, 40,
     Quiet<[](GamePlay& p, const Words& w) { p.DragCells(Cells(w)); }>},
    {"touch-cell", "X Y [X2 Y2 ...]", "both as a finger does them: where the cells are seen now, and the view stays", 2,
     40, Quiet<[](GamePlay& p, const Words& w) { p.TouchCells(Cells(w)); }>},
    {"hold-cell", "X Y", "a finger stays on it", 2, 2,
     Quiet<[](GamePlay& p, const Words& w) { p.HoldCell(Whole(w[0]), Whole(w[1])); }>},
    {"lift", "", "the finger that was held", 0, 0, Quiet<[](GamePlay& p, const Words&) { p.Lift(); }>},
    {"finger", "NUMBER X Y [SECONDS]", "one of several goes to a pixel of the picture, from the upper left", 3, 4,
     Quiet<[](GamePlay& p, const Words& w) {
         // The step counts Y from the upper edge and MoveFinger from the lower one: on a screen
         // 1920 high, 100 becomes 1820. The height is read as the step runs, not when the table is
         // built.
         p.MoveFinger(Whole(w[0]), {Decimal(w[1]), float(Screen::Instance().height) - Decimal(w[2])},
                      w.size() > 3 ? Decimal(w[3]) : 0);
     }>},
    {"finger-up", "NUMBER", "and is lifted", 1, 1, Quiet<[](GamePlay& p, const Words& w) {
         // The lift goes straight to Input, and the frame after it lets the game take notice
         // before the next step.
         Input::Instance().TouchEnd(Whole(w[0]));
         p.Frames(1);
     }>},
    {"open", "PANEL", "a panel by its name, or one of the testers' pages", 1, 1, Quiet<Open>},
    {"tap", "PANEL/PATH", "a finger on a widget, by the names of its objects", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.Tap(w[0]); }>},
    {"type", "PANEL/PATH TEXT", "into a field", 2, 2, Quiet<[](GamePlay& p, const Words& w) { p.Type(w[0], w[1]); }>},
    {"back", "", "the back key", 0, 0, Quiet<[](GamePlay& p, const Words&) { p.Press(Input::Key::Back); }>},
    {"close", "", "all panels that are open, and what waits to come by itself", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.ClosePanels(); }>},
    {"solve-rings", "", "a finger turns the rings of the open puzzle free, and takes the prize", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.SolveRings(); }>},
    {"screen", "WIDTH HEIGHT", "a window of another size, until the next boot", 2, 2,
     Quiet<[](GamePlay& p, const Words& w) { p.SetScreen(Whole(w[0]), Whole(w[1])); }>},
    {"says", "PANEL/PATH", "a text on the screen", 1, 1, [](GamePlay& p, const Words& w) { return p.Says(w[0]); }},
    {"texts", "", "names those on the screen that are cut, or too small to be read", 0, 0,
     [](GamePlay&, const Words&) {
         std::string all;
         for (const std::string& text : CutTexts()) all += (all.empty() ? "" : "\n") + text;
         return all;
     }},
    {"clock", "SECONDS", "somebody moves the device's clock", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.MoveClock(Decimal(w[0])); }>},
    {"start-device", "", "the device is started before the game is next, with what its clock shows then", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.StartDevice(); }>},
    {"serve-time", "", "from now on a server knows the time: what the device's clock shows just now", 0, 0,
     Quiet<[](GamePlay& p, const Words&) { p.ServeTime(); }>},
    {"set", "WHAT [VALUE]", "one of the commands below, or a thing on a cell: set PR_C1 24,6", 1, 2,
     Quiet<[](GamePlay& p, const Words& w) { p.Set(w[0], w.size() > 1 ? w[1] : ""); }>},
    {"service", "KEY VALUE", "how the device's services behave: service payments hold", 1, 2,
     Quiet<[](GamePlay& p, const Words& w) { p.Service(w[0], w.size() > 1 ? w[1] : ""); }>},
    {"message", "NAME [TEXT]", "what the services have to say: message onGameMessage hello", 1, 2,
     Quiet<[](GamePlay& p, const Words& w) {
         // Asked first, so that a misspelt name ends the step before anything is received.
         if (!TarvoSdkListener::Knows(w[0])) throw std::invalid_argument("no message is called " + w[0]);
         TarvoSdkListener::Receive(w[0], w.size() > 1 ? w[1] : "");
         p.Frames(1);
     }>},
    {"device", "[DIR]", "he gets a second one, with the same account; without a folder he goes on with the other", 0, 1,
     Quiet<[](GamePlay& p, const Words& w) {
         if (w.empty())
             p.ChangeDevice();
         else
             p.AddDevice(w[0]);
     }>},
    {"mishaps", "[SEED]", "strewn into his games from now on: kills, clocks, full boards; and books are kept", 0, 1,
     Quiet<[](GamePlay& p, const Words& w) {
         p.Watch(std::make_shared<Ledger>(p));
         // Without a seed it is 1, so the bare step does the same as "mishaps 1".
         p.Watch(std::make_shared<Mishaps>(p, w.empty() ? 1 : std::uint64_t(Whole(w[0]))));
     }>},
    {"player", "MINUTES [basket|pass|everything]", "somebody plays by a few rules, buys that, and tells of it", 1, 2,
     [](GamePlay& p, const Words& w) {
         Gardener player(p);
         // Comes before the playing, so a misspelt purse is refused before a minute has passed.
         SetPurse(player, w.back());
         player.Play(Decimal(w[0]));
         return player.Sum();
     }},
    {"visits", "COUNT [MINUTES] [basket|pass|everything]",
     "he comes back every eight hours, for 5 minutes if nothing else is said", 1, 3,
     [](GamePlay& p, const Words& w) {
         Gardener player(p);
         SetPurse(player, w.back());
         // The second word may be the minutes or the purse. "visits 3 pass" has no number there
         // and stays with 5 minutes a visit, while "visits 3 10 pass" plays 10.
         const bool isTimed = w.size() > 1 && Text::ToDecimal(w[1]);
         for (int i = Whole(w[0]); i > 0; --i) player.Visit(8, isTimed ? Decimal(w[1]) : 5);
         return player.Sum();
     }},
    {"island", "LEVEL COUNT [MINUTES]", "the same on an island: island Level_Event_Panda 21", 2, 3,
     [](GamePlay& p, const Words& w) {
         Gardener player(p);
         // No purse is read here, so buys stays as the Gardener came with it. A count of 0 visits
         // nothing, and the sum is told all the same.
         for (int i = Whole(w[1]); i > 0; --i) player.VisitIsland(w[0], 8, w.size() > 2 ? Decimal(w[2]) : 5);
         return player.Sum();
     }},
    {"state", "[FILE]", "the game as JSON", 0, 1, WriteState},
    {"expect", "PATH VALUE", "a value of the state: expect objects[0].name PR_C1", 1, 2, Expect},
    {"shot", "FILE.png", "the screen as a player sees it", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.Shot(w[0]); }>},
    {"film", "FOLDER SECONDS",
     "from now on a picture every so often, the sound, and a list of what was heard; 0 ends it", 2, 2,
     Quiet<[](GamePlay& p, const Words& w) { p.Film(w[0], Decimal(w[1])); }>},
    {"sights", "FOLDER", "from now on a picture of each panel and question that he meets, once for each title", 1, 1,
     Quiet<[](GamePlay& p, const Words& w) { p.PictureSights(w[0]); }>},
};

// The name, then at most as many words; the last one takes the rest of the line.
Words Cut(std::string_view line, std::size_t most) {
    Words words;
    // Trimmed at the start and again after each word, so several blanks in a row make no empty
    // words, and a blank line gives none at all.
    for (line = Text::Trim(line); !line.empty(); line = Text::Trim(line)) {
        // The name is counted in words.size(), so at this point the word that is due is the last
        // one allowed. Cut("type A/B two words", 2) gives "type", "A/B" and "two words".
        const std::size_t end = words.size() == most ? line.npos : line.find(' ');
        words.emplace_back(line.substr(0, end));
        // For the last word end is npos, and remove_prefix may not be given more than there is.
        line.remove_prefix(std::min(end, line.size()));
    }
    return words;
}

// progress.db alone makes a folder a profile. BeginIn lets PlayIn empty a folder with other things
// in it only if this holds.
bool IsProfile(const std::filesystem::path& folder) {
    return std::filesystem::exists(folder / "progress.db");
}
} // namespace
// Throws before PlayIn is called, so after a wrong folder the game that was being played is still
// there.
void Script::GoOnWith(const std::string& folder) {
    if (folder.empty() || !IsProfile(folder)) throw std::invalid_argument("profile needs the folder of one");
    PlayIn(folder, 1, "first", false);
}
// PlayIn removes the folder with everything in it, so this has to be asked before. A folder that
// is missing, empty or a profile passes.
void Script::BeginIn(const std::string& folder, std::uint64_t seed, const std::string& place) {
    // Only what is a profile goes.
    if (std::filesystem::exists(folder) && !std::filesystem::is_empty(folder) && !IsProfile(folder))
        throw std::invalid_argument(folder + " is no profile, and not empty");
    PlayIn(folder, seed, place, true);
}
// What was to hold from the next boot on does so in this game.
void Script::PlayIn(const std::string& folder, std::uint64_t seed, const std::string& place, bool isFresh) {
    // Both have to be copied before the reset below, as they live in the game that goes. Without
    // an earlier game they are empty and false.
    const std::filesystem::path content = play ? play->content : "";
    const bool stories = play && play->stories;
    // The old game has to be gone before the folder is removed, since "new" may name the very
    // folder that it plays in.
    play.reset();
    if (isFresh) {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
    }
    play = std::make_unique<GamePlay>(place, seed, folder);
    play->content = content;
    play->stories = stories;
}
std::string Script::Do(const std::string& line) {
    // With one word allowed the second one is the whole rest of the line. So the folder of
    // "profile" may hold blanks, and "drawn" finds a complete step behind it.
    const Words first = Cut(line, 1);
    if (first.empty() || first[0].starts_with("#")) return "";
    if (first[0] == "profile") {
        GoOnWith(first.size() > 1 ? first[1] : "");
        return "";
    }
    if (first[0] == "new") {
        // Cut again, as there are up to three words here: "new a/b 7 home" has the folder a/b, the
        // seed 7 and the place home. Without the last two the seed is 1 and the place "home".
        const Words words = Cut(line, 3);
        if (words.size() < 2) throw std::invalid_argument("new needs DIR [SEED] [PLACE]");
        BeginIn(words[1], words.size() > 2 ? std::uint64_t(Whole(words[2])) : 1, words.size() > 3 ? words[3] : "home");
        return "";
    }
    // "profile" and "new" were looked for at the head of the line only, so behind "drawn" they are
    // no known steps.
    const bool isDrawn = first[0] == "drawn" && first.size() > 1;
    const std::string& rest = isDrawn ? first[1] : line;
    // There is a first word in any case: the line isn't empty here, and Cut never gives an empty
    // word for what follows "drawn".
    const std::string name = Cut(rest, 1)[0];
    const auto step = std::ranges::find(Steps, name, &Step::name);
    if (step == std::end(Steps)) {
        // These three are handled in this method and have no row in the table, so the suggestion
        // has to be told of them by hand.
        std::vector<std::string> names{"profile", "new", "drawn"};
        for (const Step& known : Steps) names.push_back(known.name);
        throw std::invalid_argument("there is no step \"" + name + "\"; the nearest is \"" + Nearest(name, names) +
                                    "\"");
    }
    // Only now is it known how many words the step takes, and with that where its last word
    // begins.
    Words words = Cut(rest, step->most);
    // Without the name the run functions count from the first word that belongs to them.
    words.erase(words.begin());
    if (words.size() < step->least || words.size() > step->most)
        throw std::invalid_argument(step->name + " needs " + step->words);
    // Made after name and words are checked, so a mistyped line starts no game.
    if (!play) play = std::make_unique<GamePlay>();
    if (!isDrawn) return step->run(*play, words);
    const auto window = std::make_shared<GameWindow>();
    play->Watch(window);
    const std::string found = step->run(*play, words);
    play->Unwatch(*window);
    // The window is held by the pointer here too, so it can still be asked after it no longer
    // watches. What the step found comes first, on lines of its own.
    return found + (found.empty() ? "" : "\n") + window->Slow();
}

std::string Script::Help() {
    std::string text;
    const auto add = [&](const std::string& left, const std::string& does) {
        // Brings the second column to 24 characters: "boot " has 5 and gets 19 blanks. What is as
        // long or longer gets a single one.
        text += "  " + left + std::string(left.size() < 24 ? 24 - left.size() : 1, ' ') + does + "\n";
    };
    add("profile DIR",
        "goes on with the game that is kept there; say day 2027-01-24 before boot, if that is when he comes back");
    add("new DIR [SEED] [PLACE]", "a fresh profile there, \"home\" if no place is named");
    add("drawn STEP", "another step, each frame drawn as in a window; tells which came too late: drawn player 5");
    for (const Step& step : Steps) add(step.name + " " + step.words, step.does);
    // Stands until the function ends, so that Boot and the reading of both lists below fall into
    // its lifetime.
    const GameRun run;
    Boot(); // what features bring
    text += "\nWhat can be set:\n\n";
    // Picked by the index of what a command's call holds, so the order here has to follow the
    // alternatives of that type: index 1 adds " NUMBER".
    constexpr const char* values[] = {"", " NUMBER", " TEXT", " TEXT NUMBER"};
    for (const auto& [name, command] : DevTools::commands) add(name + values[command.call.index()], command.help);
    text += "\nPlaces:\n\n";
    for (const auto& [name, place] : DevTools::places) add(name, place.help);
    return text;
}
