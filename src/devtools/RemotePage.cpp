/*
 * Lists the keys of the shipped shop/remote.json, each with a field that shows the value now in
 * force and takes another. The file supplies the keys, while the values come from GetRemoteValue.
 * What is entered is stored in the ServiceSettings under "remote." and the key.
 */
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"
#include "devtools/Pages.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "ui/Parts.h"

void BuildRemotePage(Panel& container, Rect room) {
    container.Add<Box>("inset", room, Skin::Style(Look::Inset));
    ScrollView& view = container.Add<ScrollView>("_ScrollView", room.Inside(Skin::Pair));
    view.margin = Skin::Tabs;
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    // The margin is taken off both sides of the width, so a line fits between them.
    grid.cell = {view.size.x - 2 * Skin::Tabs, Field::Height};
    grid.gap.y = Skin::Pair;
    const Json shipped = Files::ReadJson(RunSettings::Instance().content / "shop" / "remote.json");
    for (const auto& [key, value] : shipped.Members()) {
        Widget& line = grid.Add(key, grid.cell);
        Rect place = line.Area();
        line.Add<Label>("label", place.CutLeft(460, Skin::Cards)).caption = {
            key, Skin::Dark(Skin::Body, TextStyle::Align::Right)};
        Field& field = line.Add<Field>("input", place, "-");
        field.longest = 4000;
        field.SetText(GetRemoteValue(key));
        // The key is copied because the shipped list ends with this function. The field may be
        // held by reference, as it owns this callback.
        field.onEnter = [&field, key](const std::string& text) {
            ServiceSettings::Set("remote." + key, text);
            // Read back rather than left as typed, so the field shows what GetRemoteValue now
            // answers.
            field.SetText(GetRemoteValue(key));
        };
    }
    grid.Reposition();
}
