#include "engine/Window.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Raster.h"
#include "engine/Input.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/Speaker.h"
#include <deque>
#include <dlfcn.h>
#include <SDL2/SDL.h>

namespace {
constexpr double Step = 1 / 60.;
constexpr int StepsInQuiet = 4; // to a picture, while the player only looks on
constexpr int StepsLater = 5;   // and when he has done so for longer
constexpr int StepsAtRest = 30; // and when nothing has moved for a while
constexpr int MostSteps = 5;    // a game that is slower than that runs slower, in place of falling behind for ever

Input::Key KeyOf(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return Input::Key::Back;
    case SDLK_SPACE:
        return Input::Key::Space;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Input::Key::Enter;
    case SDLK_BACKSPACE:
        return Input::Key::Backspace;
    case SDLK_DELETE:
        return Input::Key::Delete;
    case SDLK_LEFT:
        return Input::Key::Left;
    case SDLK_RIGHT:
        return Input::Key::Right;
    case SDLK_UP:
    case SDLK_HOME:
        return Input::Key::Up;
    case SDLK_DOWN:
    case SDLK_END:
        return Input::Key::Down;
    case SDLK_BACKQUOTE:
        return Input::Key::Console;
    default:
        return Input::Key::Count;
    }
}
// Looking for a screen, one of the ways complains where it leads nowhere. The game says itself when it found none.
void QuietSearch() {
    using Take = void (*)(const char* text, va_list);
    if (void* setter = dlsym(RTLD_DEFAULT, "wl_log_set_handler_client"))
        reinterpret_cast<void (*)(Take)>(setter)([](const char*, va_list) {});
}
// Held down, these go on through a text.
bool Repeats(Input::Key key) {
    using enum Input::Key;
    return key == Backspace || key == Delete || key == Left || key == Right;
}
bool Pastes(const SDL_Keysym& key) {
    return key.sym == SDLK_v && (key.mod & (KMOD_CTRL | KMOD_GUI));
}
// For whoever names no size, four fifths of the screen in the shape of a phone that is held across.
void FitToScreen(int& width, int& height) {
    SDL_Rect room{0, 0, 1600, 900};
    SDL_GetDisplayUsableBounds(0, &room);
    if (width <= 0 || height <= 0) {
        height = std::min(room.h, room.w * 9 / 16) * 4 / 5;
        width = height * 16 / 9;
    }
    width = std::min(width, room.w);
    height = std::min(height, room.h);
}
} // namespace

struct Window::Parts {
    SDL_Window* window = nullptr;
    std::deque<SDL_Event> input; // what no step has seen yet
    double due = 0;              // when the next step is, in seconds
    int width = 0, height = 0;   // of the picture, in pixels
    int above = 0;               // of the window, where the picture doesn't fill it
    float density = 1;           // pixels to a unit of the window's own measure
    float dpi = 96;
    bool paused = false, closed = false, lost = true;
    bool moves = true; // the last picture was another one than that before

    ~Parts() {
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    static double Now() { return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency()); }

    void Take(const SDL_Event& event);

private:
    void TakeFinger(const SDL_TouchFingerEvent& event) const;
    static void TakeKey(const SDL_KeyboardEvent& event);
    PixelPoint ToPixel(int x, int y) const {
        return {float(x) * density, float(height + above) - 1 - float(y) * density};
    }
    bool Shows(PixelPoint at) const { return at.y >= 0 && at.y <= float(height); }
};

void Window::Parts::Take(const SDL_Event& event) {
    Input& input = Input::Instance();
    switch (event.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return TakeFinger(event.tfinger);
    case SDL_WINDOWEVENT:
    case SDL_APP_WILLENTERBACKGROUND:
        return input.LetGo();
    case SDL_MOUSEMOTION:
        input.mouse = ToPixel(event.motion.x, event.motion.y);
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        input.mouse = ToPixel(event.button.x, event.button.y);
        if (event.type == SDL_MOUSEBUTTONDOWN && !Shows(input.mouse)) return;
        if (event.button.button == SDL_BUTTON_LEFT) input.MouseButton(event.type == SDL_MOUSEBUTTONDOWN);
        return;
    case SDL_MOUSEWHEEL:
        input.wheel += event.wheel.preciseY;
        return;
    case SDL_TEXTINPUT:
        input.typed += event.text.text;
        return;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return TakeKey(event.key);
    }
}
void Window::Parts::TakeFinger(const SDL_TouchFingerEvent& event) const {
    Input& input = Input::Instance();
    const int finger = int(event.fingerId);
    // It was let go when the player looked away.
    const bool isKnown = Contains(input.touches, finger, &Touch::finger);
    if (event.type != SDL_FINGERDOWN && !isKnown) return;
    const float whole = float(height + 2 * above);
    const PixelPoint at{event.x * float(width), (1 - event.y) * whole - float(above)};
    if (!isKnown && !Shows(at)) return;
    input.TouchTo(finger, at);
    if (event.type == SDL_FINGERUP) input.TouchEnd(finger);
}
void Window::Parts::TakeKey(const SDL_KeyboardEvent& event) {
    Input& input = Input::Instance();
    if (event.type == SDL_KEYDOWN && Pastes(event.keysym)) {
        char* copied = SDL_GetClipboardText();
        input.typed += copied ? copied : "";
        SDL_free(copied);
    }
    if (event.type == SDL_KEYDOWN && event.keysym.sym == SDLK_TAB) input.typed += '\t';
    const Input::Key key = KeyOf(event.keysym.sym);
    if (event.repeat ? Repeats(key) : key != Input::Key::Count) input.SetKey(key, event.type == SDL_KEYDOWN);
}

Window::Window(const std::string& title, int width, int height) : parts(new Parts) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    QuietSearch();
    const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    // Without a display a driver may start that shows nothing. Only who names it wants it.
    const std::string driver = started ? SDL_GetCurrentVideoDriver() : "none";
    const bool shows = started && (SDL_getenv("SDL_VIDEODRIVER") || (driver != "offscreen" && driver != "dummy"));
    // The picture is painted in memory. There it is shown fastest without a way through the graphics card, which may be
    // an imitated one.
    if (driver == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    FitToScreen(width, height);
    if (shows)
        parts->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                         SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!parts->window || !SDL_GetWindowSurface(parts->window))
        throw NoScreen(title + " needs a screen to open its window on, and found none." +
                       (shows ? std::string(" (") + SDL_GetError() + ")" : ""));
    SDL_SetWindowMinimumSize(parts->window, 640, 360);
    parts->due = Parts::Now();
}
Window::~Window() = default;

bool Window::Frame(const Calls& calls) {
    Parts& p = *parts;
    Speaker::SetListener(p.paused                            ? Speaker::Listener::None
                         : Quiet::Seconds() > Quiet::Resting ? Speaker::Listener::Bystander
                                                             : Speaker::Listener::Player);
    const bool rests = Quiet::Seconds() > Quiet::Resting && !p.moves;
    const int together = rests                                ? StepsAtRest
                         : Quiet::Seconds() > 2 * Quiet::Soft ? StepsLater
                         : Quiet::Seconds() > Quiet::Soft     ? StepsInQuiet
                                                              : 1;
    const double patience = (together - 1) * Step;
    const auto wait = [&] { return p.due + (p.input.empty() && !p.lost ? patience : 0) - Parts::Now(); };
    // Events may come while waiting; they are taken when the step is due.
    do {
        Collect(calls, int(std::ceil(std::clamp(p.paused ? 0.5 : wait(), 0.0, 0.5) * 1000)));
        if (p.closed) return false;
        if (p.paused) return true;
    } while (wait() > 0);

    Measure();
    const int steps = 1 + int((Parts::Now() - p.due) / Step), most = MostSteps + int(patience / Step + 0.5);
    // What came while nobody looked has just come: after a rest the steps that are made up for are over by then, or a
    // quick tap would last for half a second.
    for (int i = std::min(steps, most); i > 0; --i) {
        if (i <= MostSteps) TakeInput();
        calls.step();
    }
    p.due = steps > most ? Parts::Now() : p.due + steps * Step;
    p.moves = calls.draw(p.lost);
    p.lost = false;
    return true;
}

// Waits for the first event as many milliseconds, then takes all that are there.
void Window::Collect(const Calls& calls, int patience) {
    Parts& p = *parts;
    const auto pause = [&](bool away) {
        if (std::exchange(p.paused, away) == away) return;
        p.due = Parts::Now();
        calls.pause(away);
    };
    SDL_Event event;
    for (bool some = SDL_WaitEventTimeout(&event, patience); some; some = SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT:
            p.closed = true;
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            p.input.push_back(event);
            pause(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            pause(false);
            break;
        case SDL_APP_LOWMEMORY:
            if (calls.letGo) calls.letGo();
            break;
        case SDL_RENDER_TARGETS_RESET:
        case SDL_RENDER_DEVICE_RESET:
            p.lost = true;
            break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
            case SDL_WINDOWEVENT_FOCUS_LOST:
                p.input.push_back(event);
                break;
            case SDL_WINDOWEVENT_MINIMIZED:
                p.input.push_back(event);
                pause(true);
                break;
            case SDL_WINDOWEVENT_RESTORED:
            case SDL_WINDOWEVENT_SHOWN:
                pause(false);
                [[fallthrough]];
            case SDL_WINDOWEVENT_EXPOSED:
            case SDL_WINDOWEVENT_SIZE_CHANGED:
                p.lost = true;
                break;
            }
            break;
        default:
            p.input.push_back(event);
        }
    }
}

// What the next step sees. Whatever came together is told apart: a press before it moves, a move before the release,
// or a quick tap would be missed and a thing dropped where it no longer is.
void Window::TakeInput() {
    auto& waiting = parts->input;
    bool moved = false, pressedOrReleased = false;
    for (; !waiting.empty(); waiting.pop_front()) {
        const SDL_Event& event = waiting.front();
        const bool moves = event.type == SDL_FINGERMOTION || event.type == SDL_MOUSEMOTION;
        const bool presses = event.type == SDL_FINGERDOWN || event.type == SDL_MOUSEBUTTONDOWN;
        const bool lost = event.type == SDL_WINDOWEVENT || event.type == SDL_APP_WILLENTERBACKGROUND;
        const bool releases = event.type == SDL_FINGERUP || event.type == SDL_MOUSEBUTTONUP || lost;
        if ((pressedOrReleased && (moves || presses || releases)) || (moved && releases)) return;
        moved = moved || moves;
        pressedOrReleased = presses || releases || pressedOrReleased;
        parts->Take(event);
    }
}

void Window::Measure() {
    Parts& p = *parts;
    // The surface it is put on, which may have fewer pixels than the window.
    const SDL_Surface* shown = SDL_GetWindowSurface(p.window);
    if (shown) p.width = shown->w;
    const int whole = shown ? shown->h : p.height + 2 * p.above;
    p.height = std::min(whole, p.width * 3 / 4);
    p.above = (whole - p.height) / 2;
    if (p.lost) {
        int width = 0;
        SDL_GetWindowSize(p.window, &width, nullptr);
        p.density = width > 0 ? float(p.width) / float(width) : 1;
        // Some screens don't know their size, others claim a wild one.
        float dpi = 0;
        SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(p.window)), &dpi, nullptr, nullptr);
        p.dpi = dpi > 48 && dpi < 1000 ? dpi : 96;
    }
    Screen& screen = Screen::Instance();
    screen.width = std::max(1, p.width);
    screen.height = std::max(1, p.height);
    screen.dpi = p.dpi;
}

void Window::Put(const Bitmap& picture, const std::vector<PixelArea>& changes) {
    SDL_Surface* shown = SDL_GetWindowSurface(parts->window);
    if (!shown) return;
    if (parts->lost) SDL_FillRect(shown, nullptr, SDL_MapRGB(shown->format, 0x14, 0x3C, 0x4E)); // the bars too
    std::vector<SDL_Rect> places;
    for (const PixelArea& area : changes) {
        const SDL_Rect wanted{area.left, area.top + parts->above, area.Width(), area.Height()};
        SDL_Rect place;
        if (!SDL_IntersectRect(&wanted, &shown->clip_rect, &place)) continue;
        SDL_ConvertPixels(place.w, place.h, SDL_PIXELFORMAT_XRGB8888, picture.Row(area.top) + area.left,
                          picture.width * 4, shown->format->format,
                          static_cast<char*>(shown->pixels) + place.y * shown->pitch +
                              place.x * shown->format->BytesPerPixel,
                          shown->pitch);
        places.push_back(place);
    }
    if (parts->lost)
        SDL_UpdateWindowSurface(parts->window);
    else
        SDL_UpdateWindowSurfaceRects(parts->window, places.data(), int(places.size()));
}
void Window::SetIcon(const Raster& picture) {
    const int width = picture.Width(), height = picture.Height();
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    if (!icon) return;
    for (int y = 0; y < height; ++y) {
        auto* row = reinterpret_cast<std::uint32_t*>(static_cast<char*>(icon->pixels) + y * icon->pitch);
        for (int x = 0; x < width; ++x) {
            const Ink& ink = picture.Row(y)[x];
            const auto byte = [](float share) { return std::uint32_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
            const auto colour = [&](int part) { return ink[3] > 0 ? byte(ink[part] / ink[3]) : 0; };
            row[x] = byte(ink[3]) << 24 | colour(0) << 16 | colour(1) << 8 | colour(2);
        }
    }
    SDL_SetWindowIcon(parts->window, icon);
    SDL_FreeSurface(icon);
}

std::string Window::UsersLanguage() {
    SDL_Locale* wishes = SDL_GetPreferredLocales(); // the dearest first, until one without a language
    std::string first;
    if (wishes && wishes[0].language) {
        first = wishes[0].language;
        if (wishes[0].country) first += std::string("_") + wishes[0].country;
    }
    SDL_free(wishes);
    return first;
}
