#pragma once
#include "definitions/RewardItem.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// A letter, with presents perhaps.
struct Mail_Reward {
    std::string id, title, content, date;
    std::vector<RewardItem> gift = {};
    std::string link = {};
    bool received = false, is_read = false;
    bool isAsked = false;                                         // a present is on its way
    std::string writer = {};                                      // his picture, if he is known
    bool IsReceive() const { return !gift.empty() && !received; } // there is something to take out
};

// The letter box: all letters on the left, the open one on the right.
class UIPanel_Inbox : public PopupUIBase {
public:
    struct Data {
        std::optional<std::vector<Mail_Reward>> letters; // the newest first; none: they are on their way
        using Call = std::function<void(const std::string& id)>;
        Call read = [](auto&) {}, take = [](auto&) {}, remove = [](auto&) {};
        std::function<void()> load = [] {}; // what has come since
    } data;
    void InitPanel() override;
    void OnOpened() override { data.load(); }
    void OnRefresh() override;

private:
    void Open(const std::string& id);
    void Do(const Data::Call& call); // with the open letter
    void ShowPicture(const char* picture, const char* term);
    void ShowLetter(const Mail_Reward& mail);
    void ShowGifts(Rect room, const Mail_Reward& mail);
    std::string current;
    std::size_t place = 0; // of the open letter: the next one takes it
    Rect room;
    Ref<LongList<ListRow>> grid_Email;
    Ref<Panel> page;
};
