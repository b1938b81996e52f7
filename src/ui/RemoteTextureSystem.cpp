/*
 * Turns a picture's address into a name that sprites can show, from disk when a copy lies there,
 * otherwise from the web. Both ways end in Take, which checks the bytes and enters the picture
 * among the art. FileOf decides where a copy lies and whether an address is fetched at all. The
 * files' write times serve as times of last use: a hit renews them, and MakeRoom removes the
 * oldest. Without a profile folder nothing is read from disk or kept there.
 */
#include "ui/RemoteTextureSystem.h"
#include "definitions/Remote.h"
#include "engine/drawing/ImageFile.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Studio.h"
#include "engine/Text.h"
#include "engine/Web.h"
#include "engine/widgets/Views.h"
#include "foundation/Md5.h"
#include <filesystem>

namespace {
constexpr std::size_t Largest = 8 << 20; // bytes
constexpr int Placeholder = 8;           // pixels of what some servers answer in place of a picture

// Its name for sprites; empty for what is no picture. A server may also name one of the game's own.
std::string Take(const std::string& uri, const std::string& bytes) {
    Art& art = Studio::Current()->Pictures();
    // An answer that starts with a brace isn't decoded as an image: {"use": "x"} gives x, provided
    // that the art already holds x.
    if (bytes.starts_with('{')) {
        std::string name;
        Guarded("RemoteTextureSystem", [&] { name = Json::Parse(bytes).GetString("use"); });
        return art.All().contains(name) ? name : "";
    }
    std::optional<Raster> picture = ReadImage(bytes);
    // Both sides must be 8 for a refusal; a picture of 8 by 20 passes.
    if (!picture || (picture->Width() == Placeholder && picture->Height() == Placeholder)) return "";
    art.AddImage(uri, *std::move(picture));
    return uri;
}

std::filesystem::path Folder() {
    return RunSettings::Instance().profile / "RemoteAsset";
}
// Offers come and go for years. Those that were shown last stay.
void MakeRoom() {
    constexpr std::uintmax_t most = 32 << 20; // bytes
    std::vector<std::filesystem::directory_entry> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Folder()))
        if (entry.is_regular_file()) files.push_back(entry);
    // Newest first, so that the sum below uses up its limit on what was shown last.
    std::ranges::sort(files, std::greater(), [](const auto& file) { return file.last_write_time(); });
    std::uintmax_t bytes = 0;
    // The sum also counts what is removed, so everything after the first file over the limit goes
    // too. With 20, 10, 5 and 1 MiB the sums are 20, 30, 35 and 36: the last two are deleted.
    for (const auto& file : files)
        if ((bytes += file.file_size()) > most) std::filesystem::remove(file);
}
} // namespace

// One without a server of its own lies with the others.
std::string RemoteTextureSystem::AddressOf(const std::string& uri) {
    // A colon anywhere marks a full address. Without one, "a/b.png" is put behind the base and a
    // slash.
    if (uri.empty() || uri.find(':') != std::string::npos) return uri;
    return RemoteConfig::TextOr("asset_base_url", "local:pictures") + "/" + uri;
}
// Host and path become folders below one that holds nothing else; what is longer, or signed, lies there under a short
// name. With and without encryption it is the same picture.
std::filesystem::path RemoteTextureSystem::FileOf(const std::string& uri) {
    // 80 letters at three each make 240, which still fits the 255 that common file systems allow
    // for one name.
    constexpr std::size_t longest = 80; // each letter may take three
    std::string_view rest;
    const std::string address = AddressOf(uri);
    // The view points into address, so that string must live as long as rest is used. Another
    // scheme leaves rest empty, and the address counts as unusable.
    for (const std::string_view scheme : {"https://", "http://", "local:"})
        if (address.starts_with(scheme)) rest = std::string_view(address).substr(scheme.size());
    if (rest.empty()) return {};
    std::filesystem::path file = Folder();
    if (rest.size() > longest || rest.find('?') != std::string_view::npos) return file / CalculateMD5Hash(rest);
    for (const std::string_view part : Text::Split(rest, '/')) {
        const std::string name = Web::Escape(part);
        // One such part spoils the whole address: ".." would climb out of the folder, and an empty
        // part would let two addresses share a file.
        if (name.empty() || name == "." || name == "..") return {};
        file /= name;
    }
    return file;
}

void RemoteTextureSystem::LoadTextureAsync(Living& owner, const std::string& uri,
                                           std::function<void(const std::string&)> loaded,
                                           std::function<void()> failed) {
    const std::filesystem::path file = FileOf(uri);
    const bool mayKeep = !RunSettings::Instance().profile.empty();
    // Here, and on a hit on disk, the callback runs before this method returns. Callers must be
    // ready for it by then.
    if (file.empty()) {
        if (failed) failed();
        return;
    }
    std::error_code none;
    // The form with an error code doesn't throw: what can't be looked at counts as absent, and is
    // fetched.
    if (mayKeep && std::filesystem::is_regular_file(file, none)) {
        std::string picture;
        Guarded("RemoteTextureSystem", [&] { picture = Take(uri, Files::Read(file)); });
        if (!picture.empty()) {
            std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now(), none);
            return loaded(picture);
        }
        // The bytes gave no usable name. The file goes first, so that a failing fetch doesn't
        // leave it for the next time.
        std::filesystem::remove(file, none);
    }
    Fetch(owner, uri, std::move(loaded), std::move(failed));
}
void RemoteTextureSystem::DownloadTextureAsync(Living& owner, const std::string& uri, std::function<void()> done,
                                               std::function<void()> failed) {
    if (!FileOf(uri).empty())
        Fetch(owner, uri, [done = std::move(done)](auto&) { done(); }, std::move(failed));
    else if (failed)
        failed();
}
void RemoteTextureSystem::Fetch(Living& owner, const std::string& uri, std::function<void(const std::string&)> loaded,
                                std::function<void()> failed) {
    const std::filesystem::path file = FileOf(uri);
    const bool mayKeep = !RunSettings::Instance().profile.empty();
    Web::Send(owner, {.url = AddressOf(uri), .limit = Largest},
              [uri, file, mayKeep, loaded = std::move(loaded), failed = std::move(failed)](const WebAnswer& answer) {
                  // Only what Take accepts gets as far as the disk. A failed or unusable answer
                  // therefore leaves an older copy untouched.
                  const std::string picture = answer.Good() ? Take(uri, answer.body) : "";
                  if (picture.empty()) {
                      if (failed) failed();
                      return;
                  }
                  if (mayKeep)
                      Guarded("RemoteTextureSystem", [&] {
                          // The answer is written as it came, so a "use" answer is kept too, and
                          // its name is looked up anew at each load.
                          Files::Write(file, answer.body);
                          MakeRoom();
                      });
                  loaded(picture);
              });
}
void RemoteTextureSystem::Show(Sprite& sprite, const std::string& uri) {
    // The sprite is also the owner of the request. That is what allows the bare reference: once it
    // has ended, the callback isn't run.
    LoadTextureAsync(sprite, uri, [&sprite](const std::string& picture) { sprite.name = picture; });
}
