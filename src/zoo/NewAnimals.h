#pragma once
#include "ui/PopupUIBase.h"

class MatchObjectDefinition;

// The badge of an animal's rarity.
const char* RarityBadge(const MatchObjectDefinition& animal);

// Animals that are new, side by side: each with its rarity and its name.
class NewAnimalsPanel : public PopupUIBase {
protected:
    using Animals = std::vector<const MatchObjectDefinition*>;
    struct Card {
        const MatchObjectDefinition* animal;
        std::string name;
    };
    // Gives the room below them.
    Rect Present(std::vector<Card> cards, float more = 0, const char* title = "window.zoo.partners.title");
};

// Whose family was found for the first time. No other fog of the zoo opens before the player has seen it.
class UIPanel_TipNewAnimal : public NewAnimalsPanel {
public:
    struct Data {
        Animals matchDefs;
    } data;
    // None while a lesson runs: it comes afterwards. Without animals it doesn't come at all.
    static Ref<UIPanel_TipNewAnimal> Open(Animals animals);
    // From now on the zoo tells of them by itself, together, at a quiet moment.
    static void Install();
    void InitPanel() override;
    void OnOpened() override;
    void OnRemove() override;
};

// Whom the game has brought since the player was last told, and a button that leads to the zoo, where they sleep.
class UIPanel_ShowNewAnimal : public NewAnimalsPanel {
public:
    struct Data {
        std::vector<std::string> showAnimal;
        std::function<void()> cb; // the player sees them now
    } data;
    static void Open(std::function<void()> cb, std::vector<std::string> names);
    void InitPanel() override;
    void OnOpened() override;
};
