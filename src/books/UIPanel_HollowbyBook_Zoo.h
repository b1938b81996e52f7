#pragma once
#include "books/ZooAlbum.h"
#include "ui/FaceCard.h"
#include "ui/PopupUIBase.h"

// The zoo's album: who lives here, how the chosen family grows up, and who can be brought together.
class UIPanel_HollowbyBook_Zoo : public PopupUIBase {
public:
    void InitPanel() override;
    void OnRefresh() override;
    void OnOpened() override;
    Routine HidePopupTween() override;

private:
    void AddHead(Rect room);
    void AddSetting(Rect room);
    void ShowAges(Rect room);
    std::vector<ZooAlbum::Kind> families;
    ZooAlbum::Kind currItem = nullptr; // the first of the family that is chosen
    Rect agesAt, nameAt;
    Ref<FaceGrid> tabGrid;
    Ref<Thing> icon, baby;
    Ref<Sprite> rarity;
    Ref<Label> label_Name, label_Rarity, label_hide; // who they are, and how they grow
    Ref<PriceButton> btn_buy;
    Ref<Panel> cardGrid;
    Ref<Widget> widget_setting;
};
