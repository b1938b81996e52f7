#pragma once

class QZBinaryReader;
class QZBinaryWriter;

// What is saved of the player's discoveries: the codes of the things that he knows, and of those that wait to be looked
// at in the book. While the game runs, each definition has its own state.
class ObjectDefState {
public:
    static void WriteStream(QZBinaryWriter& writer);
    // What no sheet describes now stays known by its code. New things of no chain are passed over: the book never shows
    // them, and the player finds them again.
    static void ReadStream(QZBinaryReader& reader);
};
