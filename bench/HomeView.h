/*
 * Puts up the home island from its map for timing its picture. The constructor sets the shared
 * screen and view, lays the ground with its fog, has Put make a Picture for each entity outside
 * the fog, and ends with one frame of the scene.
 */
#pragma once
#include "board/Ground.h"
#include "board/MapData.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "engine/Time.h"

// The home island as it is drawn, without the game behind it: its land, its fog, and a picture for each thing.
struct HomeView {
    GameRun run;
    MapData map = MapData::OfLevel("Level_Home");
    std::string cleared; // first letters of the lands that are free of fog
    Ground* ground = nullptr;
    std::vector<Object*> things;

    HomeView(int width, int height, float size, WorldPoint centre, std::string cleared = "AB")
        : cleared(std::move(cleared)) {
        Screen::Instance().width = width;
        Screen::Instance().height = height;
        View::Instance().size = size;
        View::Instance().centre = centre;
        const auto fogged = [this](int x, int y) {
            const TiledTile* tile = map.Tile(MapTileLayerID::Fog, x, y);
            // A cell without a fog tile is free. Otherwise the first letter of its value decides:
            // "AB" frees A and B and leaves C fogged. The parameter of the same name has been
            // moved from, hence this.
            return tile && this->cleared.find(tile->TileValue[0]) == std::string::npos;
        };
        const auto land = [this](int x, int y) { return map.Tile(MapTileLayerID::Ground, x, y) != nullptr; };
        ground = &Ground::Lay(Scene::Instance().Create("Level"), {map.Width(), map.Height(), land, fogged});
        // The ground must be laid by now, as Put asks it for places. Half a cell is added to reach
        // the middle: tile 3, 7 stands at 3.5, 7.5.
        for (int y = 0; y < map.Height(); ++y)
            for (int x = 0; x < map.Width(); ++x)
                if (const TiledTile* tile = map.Tile(MapTileLayerID::Entities, x, y); tile && !fogged(x, y))
                    Put(std::string(tile->PrefabName()), {float(x) + 0.5f, float(y) + 0.5f});
        Scene::Instance().Frame();
    }
    Picture& Put(const std::string& name, GridPoint cell) {
        Object& object = Scene::Instance().Create(name);
        const WorldPoint at = ground->ToWorld(cell);
        object.SetPosition({at.x, at.y, at.y});
        Picture& picture = object.Add<Picture>();
        picture.name = name;
        picture.size = 2.4f;
        picture.offset = {0, 0.215f * picture.size};
        picture.shadow = true;
        things.push_back(&object);
        return picture;
    }
};
