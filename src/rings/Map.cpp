/*
 * Reads the ring levels and their tuning from the content file, once, when the Levels singleton is
 * made. Layout builds one Map in passes that rely on each other: the pieces, what hangs on what,
 * the free knobs, the positions, and then the rewards. Links between pieces are indexes into the
 * map's list, so its order must not change afterwards. Map::Find and Tuning::Now hand out what the
 * singleton owns.
 */
#include "rings/Map.h"
#include "engine/ContentFiles.h"
#include "foundation/EnumNames.h"
#include <numbers>

namespace RingButtonGame {
// std::fmod keeps the sign, so -30 stays -30 and becomes 330 here; 730 becomes 10.
float Around(float degrees) {
    const float rest = std::fmod(degrees, 360.f);
    return rest < 0 ? rest + 360 : rest;
}
Vec2 Towards(float degrees, float length) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {std::cos(angle) * length, std::sin(angle) * length};
}

namespace {
// One value, or a list of them.
std::vector<Json> Listed(const Json* value) {
    if (!value) return {};
    return value->IsList() ? value->Items() : std::vector{*value};
}

// Makes the pieces of a level from the short form of the file.
class Layout {
public:
    Layout(const Json& level, float spacing, float spacing2) : spacing(spacing), spacing2(spacing2) {
        for (const Json& row : level["pieces"].Items()) {
            RingButtons& piece = map.ringbuttons.emplace_back();
            piece.Name = row.GetString("name");
            const auto color = EnumNames<RingColor>::Find(row.GetString("color"));
            if (!color) throw std::runtime_error("ring " + piece.Name + " has no colour");
            piece.color = *color;
            piece.isDoubleButton = row.Find("joins") != nullptr;
            // A piece with "joins" is a bar and has its direction under "along"; a ring has its
            // own under "turn".
            piece.Theta = Around(row.GetFloat(piece.isDoubleButton ? "along" : "turn"));
        }
        const std::vector<Json> rows = level["pieces"].Items();
        // A second pass, because a piece may name one that comes later in the file. The lists "on"
        // and "at" belong together entry by entry, and what one has beyond the other is ignored.
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const std::vector<Json> on = Listed(rows[i].Find("on")), at = Listed(rows[i].Find("at"));
            for (std::size_t k = 0; k < std::min(on.size(), at.size()); ++k)
                Hang(i, Index(on[k].ToText()), Text::ToDecimal(at[k].ToText()).value_or(0));
            for (const Json& end : rows[i]["joins"].Items()) Hang(Index(end.ToText()), i, 0);
        }
        // These knobs hold nothing. They are added after those that Hang makes, so the knobs in
        // use come first.
        for (std::size_t i = 0; i < rows.size(); ++i)
            for (const Json& knob : rows[i]["knobs"].Items())
                map.ringbuttons[i].buttons.push_back(Around(float(Text::ToDecimal(knob.ToText()).value_or(0))));
        Place({float(Text::ToDecimal(level["at"][0].ToText()).value_or(0)),
               float(Text::ToDecimal(level["at"][1].ToText()).value_or(0))});
        for (const Json& row : level["rewards"].Items()) {
            Reward& reward = map.rewards.emplace_back();
            reward.Top = Index(row.GetString("on"));
            // Needs the final place of the piece, so rewards come after Place.
            reward.position = map.ringbuttons[reward.Top].position + Towards(row.GetFloat("at"), spacing2);
            reward.Dir = row.GetBool("up") ? -1 : 1;
        }
    }
    Map map;

private:
    std::size_t Index(const std::string& name) const {
        const auto found = std::ranges::find(map.ringbuttons, name, &RingButtons::Name);
        if (found == map.ringbuttons.end()) throw std::runtime_error("no ring is called " + name);
        return std::size_t(found - map.ringbuttons.begin());
    }
    // Links two pieces; direction points from the holder's centre to the knob. The gap of a ring
    // is at 90 in its own frame and must face back to the knob, hence direction + 90. With a
    // holder turned by 30 and a direction of 270, the knob is at 240 in the holder's frame and the
    // ring lets go at 0.
    void Hang(std::size_t child, std::size_t parent, double direction) {
        RingButtons &hung = map.ringbuttons[child], &holder = map.ringbuttons[parent];
        float letsGo = float(direction) + 90;
        std::size_t knob = 0;
        // A bar ignores the direction: its first ring hangs at the end opposite to Theta, its
        // second where Theta points. For a bar at 0 they let go at 270 and 90.
        if (holder.isDoubleButton)
            letsGo = holder.Theta + (holder.End.empty() ? -90 : 90);
        else {
            knob = holder.buttons.size();
            holder.buttons.push_back(Around(float(direction) - holder.Theta));
        }
        // Start and Angles of the ring go in pairs, as do End and held of the holder, so they have
        // to grow together.
        hung.Start.push_back(parent);
        hung.Angles.push_back(Around(letsGo));
        holder.End.push_back(child);
        holder.held.push_back(knob);
    }
    // Where the rings are that a piece holds, seen from it.
    Vec2 ToHeld(const RingButtons& holder, std::size_t which) const {
        if (holder.isDoubleButton) return Towards(holder.Theta + (which == 0 ? 180 : 0), spacing2);
        return Towards(holder.Theta + holder.buttons[holder.held[which]], spacing);
    }
    // Each piece from one that has its place already.
    void Place(Vec2 first) {
        std::vector<bool> placed(map.ringbuttons.size());
        std::vector<std::size_t> open{0};
        // at() throws for a level without pieces, before placed[0] is touched.
        map.ringbuttons.at(0).position = first;
        placed[0] = true;
        const auto put = [&](std::size_t piece, Vec2 at) {
            if (placed[piece]) return;
            map.ringbuttons[piece].position = at;
            placed[piece] = true;
            open.push_back(piece);
        };
        // Walks the links both ways, since the first piece may hang below others. A piece that can
        // be reached by two ways keeps the place found first.
        while (!open.empty()) {
            const std::size_t at = open.back();
            open.pop_back();
            const RingButtons& piece = map.ringbuttons[at];
            for (std::size_t i = 0; i < piece.End.size(); ++i) put(piece.End[i], piece.position + ToHeld(piece, i));
            for (const std::size_t above : piece.Start) {
                const RingButtons& holder = map.ringbuttons[above];
                const auto which = std::size_t(std::ranges::find(holder.End, at) - holder.End.begin());
                // The same step backwards: the holder is where the ring is, less the way from
                // holder to ring.
                put(above, piece.position - ToHeld(holder, which));
            }
        }
        // Pieces with no link to the first one, even through others, were not reached and have no
        // place.
        if (std::ranges::count(placed, true) != std::ptrdiff_t(placed.size()))
            throw std::runtime_error("a ring hangs on nothing");
    }
    float spacing, spacing2;
};

struct Levels : Singleton<Levels> {
    std::vector<Map> maps;
    Tuning tuning;
    Levels() {
        Guarded("The ring puzzles", [this] {
            const Json file = ContentFiles::Read("rings/levels.json");
            tuning.Radius = file.GetFloat("Radius", tuning.Radius);
            const Json& rules = file["tuning"];
            // A value of 0 or below leaves the default of Tuning as it is.
            for (const auto& [name, value] : {std::pair("FallingSpeed", &tuning.FallingSpeed),
                                              {"EscapeSpeed", &tuning.EscapeSpeed},
                                              {"RotateSpeed", &tuning.RotateSpeed},
                                              {"ShakingTime", &tuning.ShakingTime},
                                              {"ShakingScale", &tuning.ShakingScale},
                                              {"TurnTime", &tuning.TurnTime},
                                              {"RotateScale", &tuning.RotateScale}})
                if (const float given = rules.GetFloat(name); given > 0) *value = given;
            // A level that throws ends the loop, and those after it aren't read.
            for (const Json& level : file["levels"].Items())
                maps.push_back(Layout(level, file.GetFloat("Spacing"), file.GetFloat("Spacing2")).map);
        });
    }
};
} // namespace

const Map* Map::Find(int level) {
    // Within Map the bare name Levels means its constant, so the singleton needs the longer name.
    // Levels count from 1: level 1 is at index 0, and 0 or a number past the end gives null.
    const std::vector<Map>& maps = RingButtonGame::Levels::Instance().maps;
    return level >= 1 && std::size_t(level) <= maps.size() ? &maps[std::size_t(level - 1)] : nullptr;
}
const Tuning& Tuning::Now() {
    return RingButtonGame::Levels::Instance().tuning;
}
} // namespace RingButtonGame
