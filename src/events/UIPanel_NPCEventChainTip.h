#pragma once
#include "levels/AreaView.h"
#include "ui/PopupUIBase.h"

// What has to lie on the island before something lets itself be moved, and where each of it comes from.
struct Wish {
    std::string thing;
    int count = 0, needed = 1; // on land where he can play
    bool IsMet() const { return count >= needed; }
    std::string Text() const; // "2/3", red as long as something is missing
    bool operator==(const Wish&) const = default;
};
class UIPanel_NPCEventChainTip : public PopupUIBase {
public:
    struct Need {
        Wish wish;
        std::vector<std::string> from; // what it is made of, step by step
    };
    struct Data {
        AreaLook obstacle; // it alone, on its land
        std::vector<Need> needs;
        std::function<bool(const std::string& thing)> search; // false: there is none
    } data;
    void InitPanel() override;
};
