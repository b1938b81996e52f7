#pragma once
#include "definitions/DialogDefinition.h"
#include "ui/Icons.h"

// The people of the story, as sheets call them: "Mayor Annika".
struct StoryPerson {
    std::string name;   // a term
    std::string figure; // a picture, in the clothes that they wear now
    Colour colour;      // of the tag with their name
    // Whom nobody knows is a stranger, and the guest is whoever invites the player now.
    static StoryPerson Of(const std::string& characterId);
    static Colour ColourOf(std::string_view npc); // of "NPC_A" on the board
};

// They stand beside each other as large figures. Who speaks is in front, in full colours; the others step back.
class UI_Character : public Widget {
public:
    // How one of them stands.
    struct Pose {
        float x = 0, scale = 1;
        float dim = 0; // from 0, in full colours, to 1
        float alpha = 1;
        float up = 0; // from where they stand behind their words
    };
    // Those of a talk take their places; others go.
    void Arrange(const DialogDefinition& dialog, const std::string& speaker, float seconds);
    // One alone, at the left, on one line with the card beside him.
    void ShowAlone(const std::string& figure, float seconds);
    void HideAll(float seconds);
    // Who stands there, from back to front.
    std::vector<std::string> Shown() const;

    // ---- Nothing uses these yet
    // One of them fades, and slides to a place if one is given.
    void Hide(const std::string& figure, float seconds, std::optional<float> pos = {});

private:
    class CharaInfo;
    void Show(const std::string& figure, Pose pose, float seconds, float joining);
    static void Hide(const Ref<CharaInfo>& one, float seconds, std::optional<float> pos);
    void HideOthers(const std::vector<std::string>& staying, float seconds);
    std::vector<Ref<CharaInfo>> charaInfos;
    std::string leftAbove, rightAbove; // the figure in front on each side
};
