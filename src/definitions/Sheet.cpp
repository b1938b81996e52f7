/*
 * Reads the cells of one row into typed fields, and finds the files that hold the rows. The call
 * operators look a cell up by its column; where there is none, the field keeps its value, and text
 * that doesn't fit goes to Report, which puts file and row before it. Sheets gathers the files of
 * a sheet over the areas, asks the content service for a newer one, and loads config texts. Table
 * tries the newer sheet first and reads the shipped files when that one adds no row.
 */
#include "definitions/Sheet.h"
#include "definitions/ConfigService.h"
#include "definitions/Price.h"
#include "definitions/Weighted.h"
#include "engine/ContentFiles.h"
#include "engine/RunSettings.h"

const Json* SheetRow::Find(std::string_view column) const {
    // A null cell counts as absent, so the field keeps its default just as if the column weren't
    // there.
    for (const auto& [name, value] : cells)
        if (name == column) return value.IsNull() ? nullptr : &value;
    return nullptr;
}

std::string SheetRow::GetString(std::string_view column) const {
    const Json* cell = Find(column);
    return cell ? cell->ToText() : "";
}

void SheetRow::operator()(std::string_view column, bool& to) const {
    const Json* cell = Find(column);
    if (!cell) return;
    const std::string text = cell->ToText();
    // An empty cell that is present means no, while an absent one has already left the value
    // alone. Text that is neither yes nor no is told and changes nothing.
    const bool isNo = text.empty() || text == "0" || Text::SameLetters(text, "false") || Text::SameLetters(text, "f");
    if (isNo || Text::IsTrue(text))
        to = !isNo;
    else
        Report("\"" + std::string(column) + "\" is no mark: " + text);
}

void SheetRow::operator()(std::string_view column, int& to) const {
    const Json* cell = Find(column);
    if (!cell) return;
    const auto number = Text::ToWhole<int>(cell->ToText());
    if (!number) Report("\"" + std::string(column) + "\" is no whole number: " + cell->ToText());
    to = number.value_or(0);
}

int SheetRow::Bounded(std::string_view column, int value, int least, int most) const {
    const int bounded = std::clamp(value, least, most);
    if (bounded != value) Report("\"" + std::string(column) + "\" can't be " + std::to_string(value));
    return bounded;
}
void SheetRow::operator()(std::string_view column, int& to, int least, int most) const {
    (*this)(column, to);
    // The limits hold for the value that was there before, too: with an absent cell, a default
    // outside of them is told and moved.
    to = Bounded(column, to, least, most);
}
void SheetRow::operator()(std::string_view column, RangeI& to, int least, int most) const {
    (*this)(column, to);
    // Each end is bounded by itself: 5 to 200 within 0 and 100 becomes 5 to 100.
    to = {Bounded(column, to.Min, least, most), Bounded(column, to.Max, least, most)};
}

void SheetRow::Names(std::string_view column, std::vector<std::string>& to) const {
    const std::string text = GetString(column);
    // Names are added to what the list holds already; it isn't cleared first.
    for (const std::string_view name : Text::Split(text, ','))
        if (!name.empty()) to.emplace_back(name);
}
void SheetRow::Pair(std::string_view column, int& first, int& second) const {
    const std::string text = GetString(column);
    if (text.empty()) return;
    const auto parts = Text::Split(text, ',');
    // Both tests come before the first assignment, so a cell such as "20" or "1,2,3" leaves both
    // numbers as they were.
    if (parts.size() != 2 || !RangeI::CanRead(text))
        return Report("\"" + std::string(column) + "\" can't be read: " + text);
    first = *Text::ToWhole<int>(parts[0]);
    second = *Text::ToWhole<int>(parts[1]);
}

void SheetRow::operator()(std::string_view column, float& to) const {
    const Json* cell = Find(column);
    if (!cell) return;
    const auto number = Text::ToDecimal<float>(cell->ToText());
    if (!number) Report("\"" + std::string(column) + "\" is no number: " + cell->ToText());
    to = number.value_or(0);
}

void SheetRow::operator()(std::string_view column, std::string& to) const {
    if (const Json* cell = Find(column)) to = cell->ToText();
}

void SheetRow::operator()(std::string_view column, std::vector<std::string>& to) const {
    const Json* cell = Find(column);
    if (!cell || cell->IsNullOrEmpty()) return;
    // Cleared only once the cell is known to hold something: an empty cell keeps the former
    // entries, an unreadable one loses them.
    to.clear();
    try {
        for (const Json& item : (cell->IsText() ? Json::Parse(cell->ToText()) : *cell).Items())
            if (!item.IsNullOrEmpty()) to.push_back(item.ToText());
    } catch (const JsonError&) {
        Report("\"" + std::string(column) + "\" is no list: " + cell->ToText());
    }
}

void SheetRow::Numbered(std::string_view column, int count, WeightDefinitionList& to, ListEnd end) const {
    to.Clear();
    for (int i = 1; i <= count; ++i) {
        const std::string name = std::string(column) + std::to_string(i), text = GetString(name);
        // With Piece1 and Piece3 present and a count of 3, Missing stops after Piece1, while Last
        // passes over the gap and reads both. Empty stops at an absent column as well, since that
        // gives empty text.
        if ((end == ListEnd::Missing && !Has(name)) || (end == ListEnd::Empty && text.empty())) return;
        // A cell of the wrong form is told by the inner call, then passed over here. A name that
        // comes twice keeps the later weight.
        if (PrefabItem weighted; (*this)(name, weighted), weighted && weighted.IsReadable())
            to.Add(weighted.name, weighted.num);
    }
}

std::string SheetRow::Place() const {
    return std::string(file) + " row " + std::to_string(number);
}

void SheetRow::Report(std::string_view what) const {
    Log::Error(Place() + ": " + std::string(what));
}

std::vector<Sheets::File> Sheets::Read(std::string_view sheet, bool required) {
    const Files::Path& content = RunSettings::Instance().content;
    std::vector<File> files;
    try {
        for (const Json& area : ContentFiles::Read("areas.json").Items()) {
            const std::string name = area.ToText() + "/" + std::string(sheet) + ".json";
            // With an error code given, a failing check doesn't throw; the area is passed over
            // like one that lacks the sheet.
            std::error_code error;
            if (!std::filesystem::exists(content / name, error)) continue;
            try {
                files.push_back({name, ContentFiles::Read(name)});
            } catch (const std::runtime_error& broken) {
                // Thrown on to the outer handler, which makes it a SheetError. A broken areas.json
                // ends there too, even for a sheet that isn't required.
                if (required) throw;
                Log::Error(broken.what());
            }
        }
    } catch (const std::runtime_error& error) {
        throw SheetError(error.what());
    }
    return files;
}

std::optional<Sheets::File> Sheets::ReadNewer(std::string_view sheet) {
    Json rows = ConfigService::TryGetValue(sheet);
    if (rows.IsNull()) return {};
    // The version stands in place of a file name, so that messages about a row show which source
    // it came from.
    return File{"version " + std::to_string(ConfigService::Version()) + "/" + std::string(sheet), std::move(rows)};
}

std::string Sheets::Config(std::string_view name) {
    const Files::Path& content = RunSettings::Instance().content;
    std::string text;
    // Checked before the name becomes part of a path; any other name gives the empty text.
    if (!Files::IsPlainName(name)) return text;
    Guarded("Config", [&] {
        for (const Json& area : ContentFiles::Read("areas.json").Items()) {
            const Files::Path file = content / area.ToText() / "config" / (std::string(name) + ".json");
            // No break here: when several areas have the file, the last in areas.json wins.
            if (std::filesystem::exists(file)) text = Files::Read(file);
        }
    });
    return text;
}
