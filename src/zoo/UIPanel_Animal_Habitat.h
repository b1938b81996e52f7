#pragma once
#include "ui/PopupUIBase.h"

class MatchObjectDefinition;

// A family of the zoo: how it grows up, where it lives, and how it says thank you.
class UIPanel_Animal_Habitat : public PopupUIBase {
public:
    struct Data {
        const MatchObjectDefinition* HabitatMatchDef = nullptr; // any of the family
    } data;
    static Ref<UIPanel_Animal_Habitat> Open(const MatchObjectDefinition& animal);
    // Of the home "HB_F"; none for what is no home.
    static const MatchObjectDefinition* WhoLivesIn(const std::string& home);
    void InitPanel() override;

private:
    void AddFamily(const Rect& room, const std::vector<const MatchObjectDefinition*>& members);
};
