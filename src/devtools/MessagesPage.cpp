/*
 * Opens each kind of message with sample texts. The table Samples pairs a name with a function,
 * and BuildMessagesPage makes a button from each row, so a new sample needs only a new row. What
 * the player answers comes back as a tip through Tell. ShowThree opens several on top of each
 * other.
 */
#include "devtools/Pages.h"
#include "engine/Screen.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"
#include "ui/Parts.h"
#include "ui/Toast.h"

namespace {
// Handed to the panels and tips that should appear over the page.
constexpr UILayer Front = UILayer::UITutor; // where the page itself lies
void Tell(const std::string& text) {
    Toast::ShowScreenTipFlyTip(text, InfoTextColorID::Red, Front);
}

// A prize with rewards in it, put together from the parts that other messages use: the message
// first, then a row of goods in the rect that AddMessage gives back, and the button to claim them.
class UIPanel_SamplePrize : public MessagePanel {
    void InitPanel() override {
        const Rect room = AddMessage({.title = Say("common.message.level", 15),
                                      .text = Say("window.market.description.chest"),
                                      .look = Look::Sun,
                                      .picture = "CH3_A",
                                      .isPrize = true,
                                      .more = 165,
                                      .hasCross = false});
        Container().Add<GoodsRow>("rewards", room,
                                  std::vector<Goods>{{.name = "+500", .picture = "icon_Coins"},
                                                     {.name = "+10", .picture = "icon_Crystals"},
                                                     {.name = "+25", .picture = "icon_Energy"},
                                                     {.name = "+2", .picture = "icon_gift"}});
        AddAnswer("btn", Look::Leaf, Say("common.button.claim"));
    }
};

// A plain function pointer, so the functions in the table can't capture anything; what they need
// they have to look up when called.
struct Sample {
    const char* name;
    void (*show)();
};
// The order counts: the buttons follow it, and ShowThree takes the first three, which should
// therefore stay panels that can lie over each other.
const Sample Samples[] = {
    {"Message",
     [] {
         UIPanel_EasyPopup::Open({.title = Say("quest.hit.tree.title"), .content = Say("quest.hit.tree.message")},
                                 Front);
     }},
    {"Question",
     [] {
         // Each answer has its own tip, so one can see which of the two was called.
         UIPanel_EasyPopup_TwoButton::Open({.title = Say("window.remove.title"),
                                            .content = Say("window.remove.message"),
                                            .funcAction = [] { Tell("yes"); },
                                            .cancelAction = [] { Tell("no"); },
                                            .btnText = Say("screen.remove.yes"),
                                            .cancelText = Say("screen.remove.no")},
                                           Front);
     }},
    {"Picture",
     [] {
         UIPanel_EasyWhithPicPopup::Open({.title = Say("window.remove.hint.title"),
                                          .texture = "Chanzi",
                                          .content = Say("window.remove.hint.message")},
                                         Front);
     }},
    {"Prize",
     [] {
         // This panel has no Open of its own, so it is made here under the parent of the layer and
         // then handed to the manager.
         Object& parent = UIManager::GetUIParent(Front);
         UIManager::OpenUIPanel(Widget::Make<UIPanel_SamplePrize>(parent, "UIPanel_SamplePrize", Rect()));
     }},
    {"Code",
     [] {
         // Tell fits as the action as it is: the text that the panel hands over is shown as a tip.
         UIPanel_InputCDKey::Open(
             {.title = Say("window.cdkey.title"), .content = Say("window.cdkey.message"), .funcAction = Tell}, Front);
     }},
    {"Setting",
     [] {
         // The picture is written as a tag in the text and put into the term as its argument,
         // which shows that pictures work inside translated sentences too.
         const std::string coins = "<sprite name=icon_Coins>";
         UIPanel_AloneSetting::Open({.title = Say("screen.settings.secondTap.title"),
                                     .content = Say("window.settings.CollectionConfirmation.description", coins),
                                     .changeCallBack = [](bool on) { Tell(on ? "on" : "off"); },
                                     .currState = true,
                                     .text1 = Say("ScreenUI/Setting/ON"),
                                     .text2 = Say("ScreenUI/Setting/OFF")},
                                    Front);
     }},
    {"New version",
     [] {
         // This one is given no layer. Its button closes all panels instead of leading to an
         // update.
         UIPanel_EasyPopup::OpenForceUpdateVersion(
             Say("window.forced.update.force.title"), Say("window.forced.update.force.message"),
             Say("window.forced.update.btn.update"), [] { UIManager::CloseAllUI(); });
     }},
    {"Tips",
     [] {
         // Three at once, to see how tips behave when they come faster than they go.
         for (const char* term : {"message.error.freeSpace", "message.error.workerBusy", "Script/Copy_Success"})
             Tell(Say(term));
     }},
    {"Next tip",
     [] {
         // Closed first, because this tip is given no layer and is meant to be seen without
         // panels.
         UIManager::CloseAllUI();
         Toast::ShowTip(Say("UI/MergeAssist/Tips2"), InfoTextColorID::Green);
     }},
    {"Texts",
     [] {
         // The same trial with floating texts: three in one go on one layer.
         for (const char* term : {"Misc/Combo_3B", "Misc/Combo_3C", "Misc/Combo_4B"})
             Toast::ShowUIFloatingText(Say(term), Front);
     }},
    {"Gain",
     [] {
         // The icons fly over the map, so the panels have to go first.
         UIManager::CloseAllUI();
         // The centre is read at the press, so they start from wherever the view is then.
         Toast::ShowFlyIconTip(View::Instance().centre, 5, "icon_Coins");
     }},
};

// Over each other, and a tip that waits until the last panel has closed.
void ShowThree() {
    for (int i = 0; i < 3; ++i) Samples[i].show();
    // Asked for after the loop, when the three panels are there to be waited for.
    UIManager::TryShowTipActionWithoutUI(false, [] { Tell("All closed"); });
}
} // namespace

void BuildMessagesPage(Panel& container, Rect room) {
    // Only the corner is given, without a size; the columns are worked out from the width of the
    // room below.
    Grid& grid = container.Add<Grid>("_Grid", Rect({room.Left(), room.Top()}, {}));
    // The cell has to be settled before the loop, because each button takes its size from it when
    // it is added.
    grid.cell.y = 92;
    grid.FitColumns(room.Width(), 360);
    // The buttons get a copy of the function pointer, so they don't depend on the loop variable.
    for (const Sample& sample : Samples)
        grid.Add<PushButton>("btn_" + std::string(sample.name), grid.cell, Look::Sky, sample.name).onClick =
            sample.show;
    grid.Add<PushButton>("btn_Three", grid.cell, Look::Grape, "Three at once").onClick = ShowThree;
    // After the last button, so that all of them are put in their places at once.
    grid.Reposition();
}
