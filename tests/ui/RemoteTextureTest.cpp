/*
 * Runs the remote picture loader against a local server and a fresh profile folder. A test chooses
 * what the server sends through picture, asks for an address with Show, and reads the result from
 * the sprite's name: the address if the picture was taken, icon_gift if it was not. The request
 * counter and the files found through FileOf then tell whether the picture came from the network
 * or the disk, and what was kept, replaced or removed.
 */
#include "engine/Files.h"
#include "engine/LoopbackServer.h"
#include "engine/RunSettings.h"
#include "engine/SdlCanvas.h"
#include "engine/widgets/Views.h"
#include "Frames.h"
#include "FreshFolder.h"
#include "ui/RemoteTextureSystem.h"
#include <fstream>
#include <SDL2/SDL_image.h>

namespace {
struct RemoteTextures : testing::Test {
    FreshFolder folder;
    std::string picture; // a PNG
    std::atomic<int> asked = 0;
    // Declared after picture and asked, the server is destroyed before them, so its handler can't
    // outlive what it uses. Every request is counted, even one answered with 404.
    LoopbackServer server{[this](const LoopbackServer::Request& request) -> LoopbackServer::Reply {
        ++asked;
        if (request.path.starts_with("/good")) return {.body = picture};
        if (request.path == "/page.png") return {.body = "<html>no picture</html>"};
        return {.status = 404};
    }};
    GameRun run;
    RemoteTextures() {
        RunSettings::Instance().profile = folder.path;
        picture = Files::Read(RunSettings::Instance().content / ".." / "docs" / "home.png");
    }
    // What the widget shows in the end.
    std::string Show(const std::string& uri) {
        Sprite& sprite = Scene::Instance().Create("picture").Add<Sprite>("icon_gift");
        RemoteTextureSystem::Show(sprite, uri);
        Frames(4);
        return sprite.name;
    }
};

TEST_F(RemoteTextures, AreFetchedOnceAndNeverInvisible) {
    const std::string good = server.Url("/good/one.png");
    EXPECT_EQ(Show(good), good);
    EXPECT_EQ(Show(good), good);
    EXPECT_EQ(asked, 1) << "the second time it comes from the disk";
    // Cutting the kept file to 100 bytes leaves it in place but unreadable, so finding a file is
    // not enough to skip the request.
    Files::Write(RemoteTextureSystem::FileOf(good), picture.substr(0, 100));
    EXPECT_EQ(Show(good), good);
    EXPECT_EQ(asked, 2) << "a damaged one is fetched again";
    for (const char* bad : {"/page.png", "/missing.png"}) {
        EXPECT_EQ(Show(server.Url(bad)), "icon_gift") << bad;
        EXPECT_FALSE(std::filesystem::exists(RemoteTextureSystem::FileOf(server.Url(bad)))) << bad;
    }
    EXPECT_EQ(Show(""), "icon_gift");
}

TEST_F(RemoteTextures, TakeTheOldOnesPlaceWhenTheyAreDownloaded) {
    const std::string good = server.Url("/good/one.png");
    Show(good);
    const auto kept = [&] { return Files::Read(RemoteTextureSystem::FileOf(good)); };
    const std::string before = picture;
    // Bytes after the end of a PNG don't stop it from being read, so this is still a good picture
    // but differs from the kept one.
    picture += "more";
    std::string heard;
    Object& owner = Scene::Instance().Create("owner");
    const auto download = [&] {
        RemoteTextureSystem::DownloadTextureAsync(owner, good, [&] { heard += "done "; }, [&] { heard += "failed "; });
        Frames(4);
    };
    EXPECT_EQ(kept(), before);
    download();
    EXPECT_EQ(kept(), picture);
    picture = "<html>";
    download();
    // The failed download must leave the last good file untouched.
    EXPECT_EQ(kept(), before + "more");
    EXPECT_EQ(heard, "done failed ");
}

// Offers come and go for years.
TEST_F(RemoteTextures, GoWhenTheyWereNotShownForLongest) {
    const auto shown = [&](const char* name) { return RemoteTextureSystem::FileOf(server.Url(name)); };
    for (const char* name : {"/good/first", "/good/second"}) Show(server.Url(name));
    const auto now = std::filesystem::file_time_type::clock::now();
    for (const auto& [name, hours] : {std::pair("/good/first", 3), {"/good/second", 2}, {"/good/large", 1}}) {
        // Opening for append creates the large file and leaves the other two unchanged. It makes
        // no folders, so the Show calls must come first.
        std::ofstream(shown(name), std::ios::app);
        if (hours == 1) std::filesystem::resize_file(shown(name), 31 << 20);
        // Set last, because resizing would renew the time. Showing the first once more then leaves
        // the second as the one unused for longest.
        std::filesystem::last_write_time(shown(name), now - std::chrono::hours(hours));
    }
    Show(server.Url("/good/first")); // once more
    Show(server.Url("/good/latest"));
    for (const auto& [name, stays] : {std::pair("/good/first", true), {"/good/second", false}, {"/good/latest", true}})
        EXPECT_EQ(std::filesystem::exists(shown(name)), stays) << name;
}

// A few bytes can hold a picture that fills the memory.
TEST_F(RemoteTextures, AreMeasuredBeforeTheyAreUnpacked) {
    // At 2 pixels high even the refused picture has just 6000 pixels, so its width decides, not
    // its area or file size.
    for (const auto& [width, isShown] : {std::pair(2000, true), {3000, false}}) {
        const std::filesystem::path file = folder.path / "wide.png";
        const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> wide(
            SDL_CreateRGBSurfaceWithFormat(0, width, 2, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
        ASSERT_EQ(IMG_SavePNG(wide.get(), file.c_str()), 0);
        picture = Files::Read(file);
        // The long signature is part of the address, and the picture must still be kept and shown
        // under it.
        const std::string address =
            server.Url("/good/" + std::to_string(width) + "?signature=" + std::string(400, 'x'));
        EXPECT_EQ(Show(address), isShown ? address : "icon_gift") << width;
    }
    // A drawing that calls itself a photo of its size: another reader would take it, and paint as much as it likes.
    picture = "RIFF____WEBPVP8 __________\1\1\1\1<svg width='257' height='257'></svg>";
    EXPECT_EQ(Show(server.Url("/good/drawing")), "icon_gift");
}

TEST_F(RemoteTextures, StayInTheirFolder) {
    const auto file = RemoteTextureSystem::FileOf;
    EXPECT_EQ(file("http://a.example/b.png"), folder.path / "RemoteAsset" / "a.example" / "b.png");
    EXPECT_EQ(file("http://a.example/b.png"), file("https://a.example/b.png"));
    const std::string signature = "?signature=a//b/../" + std::string(400, 'x');
    // With a signature the file lies directly in RemoteAsset, not in a folder named after the
    // host, and slashes or dots in the query create no folders.
    EXPECT_EQ(file("https://a.example/b.png" + signature).parent_path(), folder.path / "RemoteAsset");
    // An empty path is the refusal: for a host or path that climbs upwards, a missing host,
    // another scheme, or no scheme at all.
    for (const char* address : {"https://../../game.db", "https://a/../../../x", "https:///etc/passwd",
                                "file:///etc/passwd", "/etc/passwd", ""})
        EXPECT_EQ(file(address), "") << address;
}
} // namespace
