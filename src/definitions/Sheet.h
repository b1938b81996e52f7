#pragma once
#include "engine/Json.h"
#include "foundation/Convert.h"
#include "foundation/Range.h"

class WeightDefinitionList;

// Told to the player: without what is missing the game can't be played.
struct SheetError : std::runtime_error {
    using runtime_error::runtime_error;
};
// Thrown while a row is read: it is told with its place, and left out.
struct BadRow : std::runtime_error {
    using runtime_error::runtime_error;
};

// One row of a sheet while it is read. Its cells are asked for by the headers of their columns:
//     void OrderDefinition::Read(const SheetRow& cell) { cell("Prefab", PrefabName); cell("Delay", Delay); ... }
// An absent cell leaves the value as it is. One that can't be read gives the empty value, and is told with its place.
class SheetRow {
public:
    SheetRow(const Json& cells, std::string_view file, std::size_t number, std::size_t position)
        : cells(cells.Members()), file(file), number(number), position(position) {}

    // From 0, through all files of the sheet; rows that are left out count too.
    std::size_t Position() const { return position; }

    bool Has(std::string_view column) const { return Find(column) != nullptr; }
    std::string GetString(std::string_view column) const;

    void operator()(std::string_view column, bool& to) const; // a mark: "x", "true", or "false"
    void operator()(std::string_view column, int& to) const;
    // For sizes, counts and the like: what lies outside of the limits is told, and becomes the nearest of them.
    void operator()(std::string_view column, int& to, int least, int most) const;
    void operator()(std::string_view column, RangeI& to, int least, int most) const;
    void operator()(std::string_view column, float& to) const;
    void operator()(std::string_view column, std::string& to) const;
    void operator()(std::string_view column, std::vector<std::string>& to) const; // a JSON list inside of the cell
    // Names with "," between them; empty ones are passed over.
    void Names(std::string_view column, std::vector<std::string>& to) const;
    // Two whole numbers: "20,28".
    void Pair(std::string_view column, int& first, int& second) const;
    // Values that know the text of their cell, and whether it can be read: ranges, prices, rewards.
    template <class T>
        requires std::constructible_from<T, std::string_view>
    void operator()(std::string_view column, T& to) const {
        const std::string text = GetString(column);
        if (Has(column)) to = T(std::string_view(text));
        if (!text.empty() && !T::CanRead(text)) Report("\"" + std::string(column) + "\" can't be read: " + text);
    }
    // By name or number; an unknown name spoils the row.
    template <class T>
        requires std::is_enum_v<T>
    void operator()(std::string_view column, T& to) const {
        if (!Named(column, to)) throw BadRow(Unnamed(column));
    }
    // The same where the row is good all the same: an unknown name is told, and gives the value 0.
    template <class T> void OrNone(std::string_view column, T& to) const {
        if (!Named(column, to)) Report(Unnamed(column));
    }

    // Columns "Piece1", "Piece2" ... up to the first that is missing.
    template <class T> void Numbered(std::string_view column, int count, std::vector<T>& to) const {
        for (int i = 1; i <= count; ++i) {
            const std::string name = std::string(column) + std::to_string(i);
            if (!Has(name)) return;
            (*this)(name, to.emplace_back());
        }
    }
    // The same with cells "name,weight"; those of another form are told and passed over. Some lists end with an empty
    // cell too, and some may have gaps.
    enum class ListEnd : std::uint8_t { Missing, Empty, Last };
    void Numbered(std::string_view column, int count, WeightDefinitionList& to, ListEnd end = ListEnd::Missing) const;

    std::string Place() const; // "home/Orders.json row 12"
    void Report(std::string_view what) const;

private:
    const Json* Find(std::string_view column) const;
    int Bounded(std::string_view column, int value, int least, int most) const;
    std::string Unnamed(std::string_view column) const {
        return "\"" + std::string(column) + "\" is no " + GetString(column);
    }
    // False for an unknown name.
    template <class T> bool Named(std::string_view column, T& to) const {
        const Json* cell = Find(column);
        if (!cell) return true;
        const std::string text = cell->ToText();
        const auto number = Text::ToWhole<int>(text);
        const auto named = number ? T(*number) : EnumNames<T>::Find(text);
        to = named.value_or(T(0));
        return named || text.empty();
    }
    const Json::Object& cells;
    std::string_view file;
    std::size_t number, position;
};

// What a table tells of its sheet, beside its columns.
struct SheetInfo {
    std::string_view name;
    std::string_view addition = {}; // a second sheet that may bring further rows
    bool required = true;           // without a single row the game doesn't start; otherwise it is only told
    // What happens with a second row of the same key.
    enum class Repeated : std::uint8_t { IsLeftOut, Replaces, Stands } repeated = Repeated::IsLeftOut;
    // Told before the key of a row that is left out, or takes the place of another.
    std::string_view repeatedText = "ERROR: Found two rows with the same key! --> [";
};

// The rows of a sheet stand in one file for each area. They are read in the order of areas.json.
namespace Sheets {
struct File {
    std::string name; // "home/Orders.json"
    Json rows;
};
// A broken file is told and passed over, or thrown as SheetError when the sheet is required.
std::vector<File> Read(std::string_view sheet, bool required);
// The whole sheet in the version of the content server; none when that one doesn't hold it.
std::optional<File> ReadNewer(std::string_view sheet);
// A text that ships with the game, by its name without an ending: what features know as "Config/...". Empty for none.
std::string Config(std::string_view name);
} // namespace Sheets
