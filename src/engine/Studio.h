#pragma once
#include "engine/drawing/Art.h"
#include "engine/drawing/Fonts.h"
#include "engine/drawing/Looks.h"
#include "engine/Run.h"
#include <memory>

// Where pictures are made: the fonts, and the recipes of content/art. A picture that is still being painted when the
// run ends keeps it.
struct Studio {
    // The run's own.
    static const std::shared_ptr<Studio>& Current();

    Fonts fonts;
    std::string language = "en";
    Colour groundShadow = GrassShadow; // on the land that is shown
    // Read when they are first asked for: most tests paint nothing.
    Art& Pictures();
    // From now on they are those of another one: who plays many games in a row reads and paints them once.
    void Borrow(std::shared_ptr<Studio> from) { lender = std::move(from); }
    // A file of recipes. What is wrong in it is logged with the file and the row, the other rows count.
    void ReadArt(const std::string& path);
    // What no row can know by itself: pictures that others use and that don't exist, emoji that the font lacks.
    std::vector<std::string> CheckArt();
    // Logs which fonts and emoji were found missing.
    void ReportMissing();

private:
    Art art{fonts};
    bool read = false;
    std::shared_ptr<Studio> lender;
};
