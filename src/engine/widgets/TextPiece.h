#pragma once
#include "engine/Tint.h"
#include <optional>

// What a line of text doesn't break: a word with its blanks, a Chinese letter, a picture. Widths are those of letters 1
// high.
struct TextPiece {
    // How well a line may begin there. Chinese and Japanese may break nearly anywhere, but read best in whole phrases.
    enum class Start : std::uint8_t { Never, Letter, Word, Phrase };

    std::string text, picture;
    std::optional<Colour> colour;
    bool isStruck = false; // it doesn't hold any more
    int blanks = 0;
    float width = 0; // without the blanks
    Start start = Start::Never;
    bool newLine = false;

    static std::vector<TextPiece> Read(std::string_view text);
    static float WidthOf(std::string_view text);
    bool IsJapanese() const; // Chinese doesn't show where words end

    // For a word that is longer than a line: takes off what fits, with a hyphen. Nothing: it can't be divided there.
    std::optional<TextPiece> TakeOff(float room);
    std::vector<TextPiece> Letters() const;
};
