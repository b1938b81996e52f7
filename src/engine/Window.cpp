#include "engine/Window.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include <deque>
#include <dlfcn.h>
#include <SDL2/SDL.h>

namespace {
constexpr int MostSteps = 5; // a game that is slower than that runs slower, in place of falling behind for ever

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
    case SDLK_LEFT:
        return Input::Key::Left;
    case SDLK_RIGHT:
        return Input::Key::Right;
    case SDLK_UP:
        return Input::Key::Up;
    case SDLK_DOWN:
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
    return key == Input::Key::Backspace || key == Input::Key::Left || key == Input::Key::Right;
}
} // namespace

struct Window::Parts {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    std::deque<SDL_Event> input; // what no step has seen yet
    double due = 0;              // when the next step is, in seconds
    int width = 0, height = 0;   // in pixels
    float density = 1;           // pixels to a unit of the window's own measure
    float dpi = 96;
    bool paused = false, closed = false, lost = true;

    ~Parts() {
        if (renderer) SDL_DestroyRenderer(renderer);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    static double Now() { return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency()); }
};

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
    if (shows)
        parts->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                         SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (parts->window) parts->renderer = SDL_CreateRenderer(parts->window, -1, SDL_RENDERER_SOFTWARE);
    if (!parts->renderer)
        throw NoScreen(title + " needs a screen to open its window on, and found none." +
                       (shows ? std::string(" (") + SDL_GetError() + ")" : ""));
    SDL_SetWindowMinimumSize(parts->window, 640, 360);
    parts->due = Parts::Now();
}
Window::~Window() = default;

SDL_Renderer& Window::Renderer() const {
    return *parts->renderer;
}

bool Window::Frame(const Calls& calls) {
    Parts& p = *parts;
    // Events may come while waiting; they are taken when the step is due.
    do {
        const double wait = p.paused ? 0.5 : p.due - Parts::Now();
        Collect(calls, int(std::ceil(std::clamp(wait, 0.0, 0.5) * 1000)));
        if (p.closed) return false;
        if (p.paused) return true;
    } while (Parts::Now() < p.due);

    Measure();
    constexpr double step = 1 / 60.;
    const int steps = 1 + int((Parts::Now() - p.due) / step);
    for (int i = 0; i < std::min(steps, MostSteps); ++i) {
        TakeInput();
        calls.step();
    }
    p.due = steps > MostSteps ? Parts::Now() : p.due + steps * step;
    if (calls.draw(std::exchange(p.lost, false))) SDL_RenderPresent(p.renderer);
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
    Input& input = Input::Instance();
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
        switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const int finger = int(event.tfinger.fingerId);
            // It was let go when the player looked away.
            const bool isKnown = std::ranges::find(input.touches, finger, &Touch::finger) != input.touches.end();
            if (event.type != SDL_FINGERDOWN && !isKnown) break;
            input.TouchTo(finger,
                          {event.tfinger.x * float(parts->width), (1 - event.tfinger.y) * float(parts->height)});
            if (event.type == SDL_FINGERUP) input.TouchEnd(finger);
            break;
        }
        case SDL_WINDOWEVENT:
        case SDL_APP_WILLENTERBACKGROUND:
            input.LetGo();
            break;
        case SDL_MOUSEMOTION:
            input.mouse = ToPixel(float(event.motion.x), float(event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            input.mouse = ToPixel(float(event.button.x), float(event.button.y));
            if (event.button.button == SDL_BUTTON_LEFT) input.MouseButton(event.type == SDL_MOUSEBUTTONDOWN);
            break;
        case SDL_MOUSEWHEEL:
            input.wheel += event.wheel.preciseY;
            break;
        case SDL_TEXTINPUT:
            input.typed += event.text.text;
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            const Input::Key key = KeyOf(event.key.keysym.sym);
            if (event.key.repeat ? Repeats(key) : key != Input::Key::Count)
                input.SetKey(key, event.type == SDL_KEYDOWN);
            break;
        }
        }
    }
}

// Anew for each frame: the window may have changed its size or its screen, or a new run begun.
void Window::Measure() {
    Parts& p = *parts;
    SDL_GetRendererOutputSize(p.renderer, &p.width, &p.height);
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

PixelPoint Window::ToPixel(float x, float y) const {
    return {x * parts->density, float(parts->height) - 1 - y * parts->density};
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
