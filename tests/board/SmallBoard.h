#pragma once
#include "board/Board.h"
#include "FreshFolder.h"
#include <fstream>

// A board of a few cells, drawn as text with the top row first: '.' water, 'o' land, 's' land where the area begins,
// 'A' to 'Z' land under the fog of that group.
class SmallBoard {
public:
    explicit SmallBoard(const std::vector<std::string>& rows) {
        const auto tile = [](int id, const std::string& name, const std::string& value) {
            return "<tile id='" + std::to_string(id) + "'><properties><property name='" + name + "' value='" + value +
                   "'/></properties></tile>";
        };
        std::string set = "<tileset tilewidth='1' tileheight='1'><image width='40' height='1'/>" +
                          tile(0, "prefab", "Cell") + tile(1, "cameraStart", "x");
        for (int i = 0; i < 26; ++i) set += tile(2 + i, "Fog", std::string(1, char('A' + i)));

        const auto layer = [&](const std::string& name, auto numberOf) {
            std::string numbers;
            for (const std::string& row : rows)
                for (const char c : row) numbers += (numbers.empty() ? "" : ",") + std::to_string(numberOf(c));
            return "<layer name='" + name + "' width='" + std::to_string(rows[0].size()) + "' height='" +
                   std::to_string(rows.size()) + "'><data tiles='" + numbers + "'/></layer>";
        };
        const std::string map = "<map><tileset firstgid='1' source='set.xml'/>" +
                                layer("Ground", [](char c) { return c == '.' ? 0 : 1; }) +
                                layer("Death", [](char c) { return c == 's' ? 2 : 0; }) +
                                layer("Fog", [](char c) { return c >= 'A' && c <= 'Z' ? 3 + c - 'A' : 0; }) + "</map>";

        const FreshFolder folder;
        std::ofstream(folder.path / "set.xml") << set << "</tileset>";
        std::ofstream(folder.path / "map.xml") << map;
        board = Scene::Instance().Create("Board").Add<Board>();
        board->LoadNewBoard(MapData(folder.path / "map.xml"));
    }
    Board* operator->() const { return &*board; }
    Board& operator*() const { return *board; }

private:
    Ref<Board> board;
};
