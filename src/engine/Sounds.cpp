/*
 * Turns the recipe lists into clips for Speaker and keeps those in use. The constructor reads both
 * lists; Effect and Track then find a recipe by name, settle the chance part (a variation or a
 * seed) and hand out a shared Clip. Samples aren't made here: a Voice that begins runs the clip's
 * function on another thread, which is why these functions carry their own copies of recipe and
 * file name. An exception there is posted to Arrivals, and the samples are empty.
 */
#include "engine/Sounds.h"
#include "engine/Arrivals.h"
#include "engine/ContentFiles.h"
#include "engine/Random.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include <SDL2/SDL_mixer.h>

namespace {
// What a row leaves out stays as it is.
template <class T> void Take(const Json& row, const char* name, T& into) {
    // A number that is there but can't be read becomes 0; it doesn't fall back to the default.
    const Json* value = row.Find(name);
    if (!value) return;
    if constexpr (std::is_same_v<T, std::string>)
        into = value->ToText();
    else if constexpr (std::is_same_v<T, std::vector<std::string>>) {
        // A list in the row replaces the one that was there, and isn't added to it.
        into.clear();
        for (const Json& item : value->Items()) into.push_back(item.ToText());
    } else if constexpr (std::is_same_v<T, std::vector<int>>) {
        into.clear();
        for (const Json& item : value->Items()) into.push_back(Text::ToWhole<int>(item.ToText()).value_or(0));
    } else
        into = T(Text::ToDecimal(value->ToText()).value_or(0));
}

void Read(const Json& row, EffectRecipe& effect) {
    Take(row, "name", effect.name);
    Take(row, "room", effect.room);
    Take(row, "loud", effect.loud);
    Take(row, "levels", effect.levels);
    Take(row, "vary", effect.vary);
    for (const Json& played : row["play"].Items()) {
        EffectRecipe::Layer& layer = effect.play.emplace_back();
        Take(played, "voice", layer.voice);
        Take(played, "notes", layer.notes);
        // The first pair sets the type of the whole list, so only members of one type can share
        // such a loop.
        for (const auto& [name, into] : {std::pair("at", &layer.at),
                                         {"every", &layer.every},
                                         {"gain", &layer.gain},
                                         {"ring", &layer.ring},
                                         {"length", &layer.length}})
            Take(played, name, *into);
        Take(played, "slide", layer.slide);
        Take(played, "since", layer.since);
    }
}
void Read(const Json& row, TrackRecipe& track) {
    Take(row, "name", track.name);
    Take(row, "tempo", track.tempo);
    Take(row, "swing", track.swing);
    Take(row, "beats", track.beats);
    Take(row, "steps", track.steps);
    Take(row, "form", track.form);
    for (const auto& [name, section] : row["sections"].Members())
        track.sections[name] = {section.GetString("chords"), section.GetString("tune")};
    for (const Json& player : row["parts"].Items()) {
        TrackRecipe::Part& part = track.parts.emplace_back();
        Take(player, "voice", part.voice);
        Take(player, "plays", part.plays);
        Take(player, "bars", part.bars);
        Take(player, "when", part.when);
        for (const auto& [name, into] : {std::pair("from", &part.from), {"up", &part.up}, {"late", &part.late}})
            Take(player, name, *into);
        for (const auto& [name, into] :
             {std::pair("gain", &part.gain), {"pan", &part.pan}, {"room", &part.room}, {"ring", &part.ring}})
            Take(player, name, *into);
    }
}
template <class Recipe> std::vector<Recipe> ReadAll(const char* file) {
    std::vector<Recipe> all;
    Guarded("Sounds", [&] {
        for (const Json& row : ContentFiles::Read(Files::Path("sound") / file).Items()) Read(row, all.emplace_back());
    });
    return all;
}

// One side becomes two, interleaved as Mixer::Lay reads them: a, b turns into a, a, b, b.
Clip::Samples OnBothSides(const Synth::Samples& samples) {
    Clip::Samples both;
    both.reserve(samples.size() * 2);
    for (const float sample : samples) both.insert(both.end(), 2, Synth::Packed(sample));
    return both;
}
// The file that somebody laid beside the recipes, or nothing.
std::filesystem::path FileOf(const std::string& name) {
    // The order decides where several files share a name: an .ogg hides a .wav.
    for (const char* kind : {".ogg", ".flac", ".mp3", ".wav"}) {
        const std::filesystem::path file = RunSettings::Instance().content / "sound" / (name + kind);
        std::error_code error;
        if (std::filesystem::exists(file, error)) return file;
    }
    // The empty path is what tells Effect and Track to use the recipe.
    return {};
}
// The library that reads them wants a sound card of its own meanwhile.
Clip::Samples ReadFile(const std::string& file) {
    // Speaker holds the same lock while it exchanges its device, so the two never open cards at
    // once. It is taken before the card is opened, and so released only after the card is closed.
    const std::lock_guard lock(Speaker::cards);
    if (Mix_OpenAudioDevice(Synth::Rate, AUDIO_S16SYS, 2, 4096, nullptr, 0) != 0)
        throw std::runtime_error(file + ": " + Mix_GetError());
    // A shared_ptr calls its deleter even for a null pointer, so the card is closed on every way
    // out, exceptions included.
    const std::shared_ptr<void> card(nullptr, [](void*) { Mix_CloseAudio(); });
    Mix_Chunk* chunk = Mix_LoadWAV(file.c_str());
    if (!chunk) throw std::runtime_error(file + ": " + Mix_GetError());
    const auto* samples = reinterpret_cast<const std::int16_t*>(chunk->abuf);
    // alen counts bytes, and a frame of two 16-bit sides has 4. Dividing first drops a broken
    // frame: 10 bytes give 2 frames, 4 samples.
    Clip::Samples read(samples, samples + chunk->alen / 4 * 2);
    Mix_FreeChunk(chunk);
    return read;
}
// Sounds are made on a thread of their own: what goes wrong there is told later.
Clip::Make Telling(Arrivals& arrivals, const std::string& name, Clip::Make make) {
    return [&arrivals, name, make = std::move(make)]() -> Clip::Samples {
        try {
            return make();
        } catch (const std::exception& error) {
            // The text is put together here, as the error is gone once the handler ends.
            arrivals.Post([text = "The sound " + name + " can't be made: " + error.what()] { Log::Error(text); });
            return {};
        }
    };
}
} // namespace

Sounds::Sounds()
    : effects(ReadAll<EffectRecipe>("effects.json")),
      tracks(ReadAll<TrackRecipe>("music.json")),
      arrivals(Arrivals::Instance()) {}

std::shared_ptr<Clip> Sounds::Effect(const std::string& name, int level, int climb) {
    Sounds& self = Instance();
    const auto recipe = std::ranges::find(self.effects, name, &EffectRecipe::name);
    // Without a variation the range below would run from 0 to -1.
    if (recipe == self.effects.end() || recipe->vary.empty()) return {};
    // The inner max keeps the bounds in order when a recipe has 0 levels. With 3 levels, 5 becomes
    // 3.
    level = std::clamp(level, 1, std::max(1, recipe->levels));
    // Steps of a climb all use the first variation, so that only the pitch differs between them.
    const int way = climb > 0 ? 0 : Random::Looks().Range(0, int(recipe->vary.size()) - 1);
    constexpr std::size_t Most = 60;
    // This comes before the reference into the map is taken, since it may erase that very entry.
    // It is no hard limit: clips held elsewhere stay.
    if (self.made.size() > Most) LetGo();
    std::shared_ptr<Clip>& clip = self.made[{name, level, way, climb}];
    if (clip) return clip;
    // The file is looked for once for each clip. If there is one, level, way and climb don't
    // change the samples.
    const auto make = [recipe = *recipe, file = FileOf(name).string(), level, way, climb] {
        return file.empty() ? OnBothSides(recipe.Make(level, std::size_t(way), climb)) : ReadFile(file);
    };
    return clip = std::make_shared<Clip>(name, Telling(self.arrivals, name, make));
}

void Sounds::LetGo() {
    // A count of 1 means that only the map holds the clip.
    std::erase_if(Instance().made, [](const auto& clip) { return clip.second.use_count() == 1; });
}

std::shared_ptr<Clip> Sounds::Track(const std::string& name) {
    Sounds& self = Instance();
    if (self.track && self.track->name == name) return self.track;
    const auto recipe = std::ranges::find(self.tracks, name, &TrackRecipe::name);
    if (recipe == self.tracks.end()) return {};
    constexpr float Rest = 20; // seconds
    const auto seed = unsigned(Random::Looks().Range(1, 1000));
    // Runs once for each Voice that begins, so two voices of one track don't share their progress.
    // The seed belongs to the clip and is the same for each of them.
    const auto begin = [&arrivals = self.arrivals, recipe = *recipe, file = FileOf(name).string(), seed] {
        if (file.empty()) {
            // Shared, because the function is copied for every piece and all copies must go on in
            // the same performance. A Voice asks for a piece only when the one before is ready, so
            // Next isn't run twice at once for it.
            const auto playing = std::make_shared<Performance>(recipe, seed);
            return Telling(arrivals, recipe.name, [playing] { return playing->Next(); });
        }
        // The flag flips with each call: the first gives the file, the second nothing, the third
        // the file again. Voice::GoOn takes the empty piece as the end and pauses before it goes
        // on.
        const auto read = [file, isOver = std::make_shared<bool>(true)] { // all of it at once, then its end
            return std::exchange(*isOver, !*isOver) ? ReadFile(file) : Clip::Samples();
        };
        return Telling(arrivals, recipe.name, read);
    };
    // The track before is dropped here, but voices that still play it keep it alive.
    return self.track = std::make_shared<Clip>(name, begin, Rest);
}
