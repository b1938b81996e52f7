/*
 * Films what is played into a folder: pictures at intervals, the sound as one file, and a list of
 * the sounds with their times. The Camera is a watcher, so all of this happens at the end of each
 * frame, and GamePlay::Film puts it in place or takes it away.
 */
#include "engine/Speaker.h"
#include "engine/Time.h"
#include "play/driver/GamePlay.h"
#include <fstream>

namespace {
// What the player hears, as a .wav file.
class Recording {
public:
    explicit Recording(const std::filesystem::path& file) : out(file, std::ios::binary) { WriteHead(); }
    // The length is known only now, so the head is written again over the first one, which held a
    // size of 0. Both are 44 bytes long, so no samples are touched.
    ~Recording() {
        out.seekp(0);
        WriteHead();
    }
    void AddFrame() {
        // A sixtieth of a second: at a rate of 48000 these are 800 samples for each side, 3200
        // bytes.
        std::array<std::int16_t, Mixer::Rate / 60 * 2> piece; // both sides
        Speaker::Listen(piece);
        out.write(reinterpret_cast<const char*>(piece.data()), sizeof piece);
        size += sizeof piece;
    }

private:
    void WriteHead() {
        const auto text = [&](const char* letters) { out.write(letters, 4); };
        const auto number = [&](std::uint32_t value) { out.write(reinterpret_cast<const char*>(&value), 4); };
        text("RIFF");
        // What follows these first 8 bytes: the other 36 of the head, and the samples.
        number(size + 36);
        text("WAVE");
        text("fmt ");
        number(16);
        // Two fields of 16 bits go out as one number, the lower half first, which relies on a
        // little-endian machine.
        number(1 | 2 << 16); // plain samples, two sides
        number(Mixer::Rate);
        number(Mixer::Rate * 4);
        number(4 | 16 << 16); // bytes of both sides, bits of one
        text("data");
        number(size);
    }
    std::ofstream out;
    std::uint32_t size = 0;
};

class Camera : public GamePlay::Watcher {
public:
    // The folder must exist before the recording opens its file in it, so recording has to stay
    // declared after folder. An interval shorter than a frame becomes one frame.
    Camera(GamePlay& play, std::filesystem::path folder, float every)
        : play(play),
          folder(std::move(folder)),
          every(std::max(1, int(std::lround(every / Time::Step)))),
          recording((std::filesystem::create_directories(this->folder), this->folder / "sound.wav")) {}
    void FrameEnds() override {
        char at[16];
        std::snprintf(at, sizeof at, "%06.3f", double(frame) * Time::Step);
        if (frame++ % every == 0) play.Shot(folder / (std::string(at) + ".png"));
        recording.AddFrame();
        std::ofstream sounds(folder / "sounds", std::ios::app);
        // Speaker counts from the start, so only the difference is written: 5 and then 7 gives
        // "x2". What was heard before the camera came is already in heard.
        for (const auto& [name, count] : Speaker::Counts())
            if (const int now = count - std::exchange(heard[name], count); now > 0)
                sounds << at << " " << name << (now > 1 ? " x" + std::to_string(now) : "") << "\n";
    }

private:
    GamePlay& play;
    std::filesystem::path folder;
    int every, frame = 0; // in frames
    Recording recording;
    std::map<std::string, int> heard = Speaker::Counts();
};
} // namespace

// An interval of 0 or less ends the filming.
void GamePlay::Film(const std::filesystem::path& folder, float every) {
    if (camera) Unwatch(*camera);
    camera = every > 0 ? std::make_shared<Camera>(*this, folder, every) : nullptr;
    if (camera) Watch(camera);
}
