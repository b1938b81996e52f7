#pragma once
#include "ui/Parts.h"
#include "zoo/ZooSystem.h"

class UI_ZooPack;
class UI_ZooPackItem;

// The drawer with the animals that rest: on the left their families, at the foot all of one family. They are dragged
// out of it onto the land, and off the land into it. It takes the place of the main screen, and is there only while it
// is open; the board goes on behind it.
class UISubPanel_ZooPackContainer : public Panel {
public:
    static constexpr const char* ButtonName = "btn_Zoo_Package";
    static bool IsUIZooPackShow();
    static void ShowPackUI();
    static void HidePackUI();
    // An animal has left the land for the pack: its picture flies there.
    static void ShowStored(const std::string& name, WorldPoint from);
    // Whatever is held over it is seen there.
    static bool IsSeenOverPack(const DrawnObject& thing);
    // Whether an animal that is let go there goes to rest.
    static bool IsOverPack(const DrawnObject& animal);
    static void Install();

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    using Kind = MatchObjectDefinition;
    struct Family { // what rests of one chain
        std::string chain;
        std::vector<const Kind*> animals; // each one, the youngest first
    };
    static std::vector<Family> Families();
    static void ChooseFamilyOf(const std::string& name); // the player sees who has come in
    static void TakeIn(DrawnObject& animal);
    void Await(const std::string& chain);
    void LookAtHand();
    bool ShowsRoom() const; // free beds alone, for what is in the hand
    void Lay();
    void AddAnimals(const Rect& strip);
    void AddFamilies(const Rect& column);
    std::vector<Ref<Widget>> AddHead(Rect head);
    void SlideIn(Widget& widget, Vec2 from) const;
    void Refresh();
    void Fill(UI_ZooPack& card, const Family& family);
    void Choose(const std::string& chain);
    void OnBtnAddPackCountClicked();
    void DimOthers(bool on);
    void Dim(DrawnObject& thing);

    std::vector<Family> shown;
    std::vector<const Kind*> chosen;
    std::string chain; // the family that lies at the foot
    int rarility = 0;  // of those on the left; 0 for all
    float width = 0;
    Ref<Pane> packsBg, dragPackItemWidget;
    std::vector<Ref<PushButton>> btn_packs;
    Ref<LongList<UI_ZooPack>> scrollView_Pack;
    Ref<LongList<UI_ZooPackItem>> scrollView_PackItem;
    Ref<Label> dragPackItem_Title, dragPackItem_Bottom;
    Ref<Label> dragPackItem_FinishTip; // seen while somebody comes in, who is seen only then
    bool isInviting = false;           // something from the land is in the hand
    Ref<Counter> lbl_PackCount;
    std::vector<Ref<DrawnObject>> dimmed;
};
