/*
 * Takes a picture of the running game in each listed size and writes them as numbered PNG files.
 * Update watches the keys and GetScreenShots starts TakeAll, which stops the time, takes one size
 * per frame and puts the screen back after each. TakeShot either lays the widgets out anew for the
 * size or scales the picture of the window, as useRenderTexture says. The size of the Screen and
 * the scale of Time are shared with the whole game, so they must be restored on every way out.
 */
#include "devtools/ScreenshotHelper.h"
#include "engine/Drawable.h"
#include "engine/drawing/Painter.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "engine/widgets/Controls.h"
#include "ui/UIManager.h"
#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

ScreenshotHelper& ScreenshotHelper::Instance() {
    static PerRun<Ref<ScreenshotHelper>> instance;
    if (!*instance) *instance = Scene::Instance().Create("ScreenshotHelper").Add<ScreenshotHelper>();
    return **instance;
}
void ScreenshotHelper::Awake() {
    GetObject().Keep();
    // Set before SetDefaults, so that a DefaultsSet handler can replace it. It is a function so
    // that keys can come from elsewhere than the keyboard.
    isHeld = [](const std::string& key) {
        return SDL_GetKeyboardState(nullptr)[SDL_GetScancodeFromName(key.c_str())] != 0;
    };
    SetDefaults();
}
void ScreenshotHelper::SetDefaults() {
    const auto folder = [](const char* name) { return std::filesystem::path(getenv(name) ? getenv(name) : ""); };
    const auto pictures = folder("XDG_PICTURES_DIR");
    savePath.clear();
    // An unset or relative XDG_PICTURES_DIR is passed over for Pictures below HOME.
    buildSavePathRoot = pictures.is_absolute() ? pictures : folder("HOME") / "Pictures";
    buildSavePathExtra = "screenshots";
    keyToHold = "Left Shift";
    keyToPress = "S";
    shotInfo = {{640, 960},   {640, 1136},  {750, 1134},  {1080, 1920},
                {1600, 2560}, {1200, 1920}, {1242, 2208}, {1536, 2048}};
    // The sizes above are written upright and turned here: 640x960 becomes 960x640.
    UpdateDimensions(SSHOrientation::landscape);
    // Last, so that a handler can override any of the defaults.
    if (DefaultsSet) DefaultsSet();
}
void ScreenshotHelper::UpdateDimensions(SSHOrientation orientation) {
    for (ShotSize& size : shotInfo)
        if ((size.width > size.height) != (orientation == SSHOrientation::landscape))
            std::swap(size.width, size.height);
}
std::filesystem::path ScreenshotHelper::BuildSaveLocation() const {
    return savePath.empty() ? buildSavePathRoot / buildSavePathExtra : savePath;
}

void ScreenshotHelper::Update() {
    const bool isPressed = !keyToPress.empty() && isHeld(keyToPress), isNew = isPressed && !wasPressed;
    // Noted even when no picture follows. S held down fires once, and pressing Shift after S does
    // nothing until S is pressed again.
    wasPressed = isPressed;
    // While a text is being typed, an S belongs to the text.
    if (isNew && (keyToHold.empty() || isHeld(keyToHold)) && !TextInput::Focused()) GetScreenShots();
}
void ScreenshotHelper::GetScreenShots() {
    // A call during a run is dropped. The flag is set and cleared by Still in TakeAll.
    if (!isTakingShots) StartRoutine(TakeAll());
}

std::string ScreenshotHelper::GetScreenShotName(const ShotSize& size) const {
    return (size.label.empty() ? "" : size.label + "_") + size.Base() + "_" + std::to_string(GetFileNum(size.Base())) +
           ".png";
}
int ScreenshotHelper::GetFileNum(const std::string& base) const {
    int next = 0;
    // With the error code, a folder that can't be opened gives an empty listing instead of an
    // exception, and the number is 0.
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(BuildSaveLocation(), error)) {
        const std::string name = entry.path().stem();
        if (name.find(base) == name.npos) continue;
        // The number is what follows the last underscore: with 960x640_0 and tab_960x640_4 the
        // next is 5. Gaps are not filled, and names without a number at the end don't count.
        if (const auto number = Text::ToWhole<int>(name.substr(name.rfind('_') + 1)))
            next = std::max(next, *number + 1);
    }
    return next;
}

Routine ScreenshotHelper::TakeAll() {
    struct Still { // however it ends, the game goes on as before
        ScreenshotHelper& helper;
        // These members are filled before the constructor's body runs, so scale holds the old
        // value and not the 0 set there.
        const int width = Screen::Instance().width, height = Screen::Instance().height;
        const float scale = Time::Scale();
        explicit Still(ScreenshotHelper& helper) : helper(helper) {
            helper.isTakingShots = true;
            Time::SetScale(0);
        }
        ~Still() {
            Screen::Instance().width = width;
            Screen::Instance().height = height;
            Time::SetScale(scale);
            helper.isTakingShots = false;
        }
        // A copy would restore the screen a second time when it ends.
        Still(const Still&) = delete;
    } still(*this);
    std::filesystem::create_directories(BuildSaveLocation());
    for (const ShotSize& size : shotInfo) {
        // Each size waits for the end of a frame. The window's size is put back after each shot,
        // so the frames between are laid out as usual.
        co_await EndOfFrame{};
        TakeShot(size);
        Screen::Instance().width = still.width;
        Screen::Instance().height = still.height;
    }
    if (!RunSettings::Instance().headless) SDL_OpenURL(("file://" + BuildSaveLocation().string()).c_str());
}
namespace {
bool SaveScaled(const Bitmap& shown, int width, int height, const std::string& file) {
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const auto format = SDL_PIXELFORMAT_XRGB8888;
    // The surface borrows the pixels without copying them, so the bitmap must outlive it. A line
    // is width × 4 bytes. The cast is there because SDL takes no const pointer; the pixels are
    // only read.
    const Surface from(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(shown.pixels.data()), shown.width,
                                                          shown.height, 32, shown.width * 4, format),
                       SDL_FreeSurface),
        to(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, format), SDL_FreeSurface);
    // SDL_SoftStretchLinear wants both surfaces in the same 32-bit format, hence the one format
    // for both. A surface that could not be made ends the chain with false.
    return from && to && SDL_SoftStretchLinear(from.get(), nullptr, to.get(), nullptr) == 0 &&
           IMG_SavePNG(to.get(), file.c_str()) == 0;
}
} // namespace

// The window keeps its size. So the widgets are laid out here, as their own frames would do it.
void ScreenshotHelper::TakeShot(const ShotSize& size) const {
    if (useRenderTexture) {
        Screen::Instance().width = size.width;
        Screen::Instance().height = size.height;
    }
    std::vector<Ref<Component>> parts;
    // The second pass lets parts that depend on another's size see what the first pass has set.
    // The list is gathered again each time because an Update may add or remove parts, and a part
    // may vanish while the list is walked.
    for (int pass = 0; pass < 2; ++pass) {
        parts.clear();
        UIManager::CommonUIRoot().GetObject().AllInChildren(parts);
        for (const Ref<Component>& part : parts)
            if (part && !dynamic_cast<WidgetRoot*>(part.Get())) Guarded("ScreenshotHelper", [&] { part->Update(); });
    }
    SdlCanvas canvas(Screen::Instance().width, Screen::Instance().height);
    Drawable::DrawAll(canvas);
    WidgetRoot::DrawAll(canvas);
    canvas.Show();
    const std::string file = BuildSaveLocation() / GetScreenShotName(size);
    // A failed write throws, which ends TakeAll without the remaining sizes; Still puts the screen
    // and the time back.
    if (!(useRenderTexture ? canvas.Save(file) : SaveScaled(canvas.Shown(), size.width, size.height, file)))
        throw std::runtime_error(file + " can't be written");
}
