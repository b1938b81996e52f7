#pragma once
#include "ui/MessagePanel.h"

class DrawnObject;

// Now and then a merge of five, or a finished house, comes out so well that there is a second one: it hangs over the
// board in a glass case, to be bought for gems. A case that is paid for already breaks at a tap.
class QZProgressionDupeController {
public:
    static void Install();
    // A case comes down beside the thing, with another one of its kind. None where the board has no room for that.
    static Ref<DrawnObject> CreateCase(const DrawnObject& original);
    // What is inside.
    static std::string GetLoot(const DrawnObject& glassCase);
};

// Offers what hangs in a case. The case goes as soon as it is paid for.
class UIPanel_Bag : public MessagePanel {
public:
    struct Data {
        Ref<DrawnObject> glassCase;
        std::string prefabName;
        int gems = 0;
    } data;
    void InitPanel() override;

private:
    void Buy();
    void ShowWhetherBought();
    const char* whereItIs = nullptr; // the term for it, once it is bought
    Ref<PriceButton> btn_Buy;
    Ref<Label> label_Dis;
};
