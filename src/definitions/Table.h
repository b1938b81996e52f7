#pragma once
#include "definitions/Sheet.h"
#include <deque>
#include <unordered_map>

// The rows of one sheet, read once when the game starts. A row type says which sheet it comes from, what its key is,
// and reads its columns; it may do more when all of them stand:
//     struct OrderDefinition {
//         static constexpr SheetInfo Sheet{.name = "Orders"};
//         const std::string& Key() const { return PrefabName; }
//         void Read(const SheetRow& cell);
//         static void AfterLoad(); // if needed
//     };
// Rows never move and live until the run ends, also when the sheet is loaded again.
template <class Row> class Table : public Singleton<Table<Row>> {
public:
    using Key = std::remove_cvref_t<decltype(std::declval<Row>().Key())>;

    // Throws SheetError when a sheet that the game needs is missing, broken or empty.
    static void LoadData() {
        Table& table = Table::Instance();
        table.all.clear();
        table.byKey.clear();
        for (const std::string_view sheet : {Row::Sheet.name, Row::Sheet.addition})
            if (!sheet.empty()) table.Read(sheet);
        if (table.all.empty()) {
            const std::string problem = "The sheet \"" + std::string(Row::Sheet.name) + "\" is missing or has no rows.";
            if (Row::Sheet.required) throw SheetError(problem);
            Log::Error(problem);
        }
        if constexpr (requires { Row::AfterLoad(); }) Row::AfterLoad();
    }

    // The row of a key, or none.
    static const Row* Find(const Key& key) {
        const auto& byKey = Table::Instance().byKey;
        const auto found = byKey.find(key);
        return found == byKey.end() ? nullptr : found->second.front();
    }
    // All rows of a key, where several may stand.
    static const std::vector<const Row*>& FindAll(const Key& key) {
        static const std::vector<const Row*> none;
        const auto& byKey = Table::Instance().byKey;
        const auto found = byKey.find(key);
        return found == byKey.end() ? none : found->second;
    }
    // In the order of the sheet.
    static const std::vector<const Row*>& All() { return Table::Instance().all; }
    // A row that came by another way takes the place of the one with its key. False when there is none.
    static bool Replace(Row row) {
        Table& table = Table::Instance();
        const auto known = table.byKey.find(row.Key());
        if (known == table.byKey.end()) return false;
        table.TakePlace(known->second.front(), &table.rows.emplace_back(std::move(row)));
        return true;
    }

private:
    // A newer sheet without one row that can be used doesn't count.
    void Read(std::string_view sheet) {
        const std::size_t before = all.size();
        if (const auto newer = Sheets::ReadNewer(sheet)) Add(*newer, 0);
        if (all.size() != before) return;
        std::size_t position = 0;
        for (const Sheets::File& file : Sheets::Read(sheet, Row::Sheet.required)) {
            Add(file, position);
            position += file.rows.Items().size();
        }
    }
    void Add(const Sheets::File& file, std::size_t position) {
        if (!file.rows.IsList()) return Log::Error(file.name + ": is no list of rows");
        std::size_t number = 0;
        for (const Json& cells : file.rows.Items()) {
            const SheetRow cell(cells, file.name, ++number, position++);
            try {
                if (cells.Members().empty()) throw BadRow("has no cells");
                Row row;
                row.Read(cell);
                if constexpr (std::is_same_v<Key, std::string>)
                    if (row.Key().empty()) throw BadRow("has no key");
                Add(std::move(row), cell);
            } catch (const std::exception& error) {
                cell.Report(error.what());
            }
        }
    }
    void Add(Row&& row, const SheetRow& cell) {
        using enum SheetInfo::Repeated;
        auto& known = byKey[row.Key()];
        if (!known.empty() && Row::Sheet.repeated != Stands)
            cell.Report(std::string(Row::Sheet.repeatedText) + Text::Of(row.Key()) + "]");
        if (!known.empty() && Row::Sheet.repeated == IsLeftOut) return;
        const Row* added = &rows.emplace_back(std::move(row));
        if (!known.empty() && Row::Sheet.repeated == Replaces) {
            TakePlace(known.front(), added);
        } else {
            known.push_back(added);
            all.push_back(added);
        }
    }
    void TakePlace(const Row*& known, const Row* by) {
        std::ranges::replace(all, known, by);
        known = by;
    }
    std::deque<Row> rows;
    std::vector<const Row*> all;
    std::unordered_map<Key, std::vector<const Row*>> byKey;
};
