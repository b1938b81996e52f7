#pragma once
#include "ui/FaceCard.h"
#include "ui/PopupUIBase.h"

class ProfileDefinition;

// The player's picture: the one that he has, and all that there are.
class UIPanel_ChooseProfile : public PopupUIBase {
public:
    static void Install();
    void InitPanel() override;
    void OnRefresh() override;

private:
    void Choose(const ProfileDefinition& picture);
    std::vector<const ProfileDefinition*> all;
    Ref<Sprite> sprite_Profile;
    Ref<FaceGrid> grid;
};
