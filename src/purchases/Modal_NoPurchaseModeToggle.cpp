/*
 * Turns the lock on purchases on or off after a small test. GenerateNewCode draws four digits,
 * shows them as words and keeps them as text in code; TryEnterValidCode compares the input with
 * it. A wrong answer brings a new code, a right one switches Game::NoPurchaseModeOn, saves, and
 * tells the rest of the game.
 */
#include "purchases/Modal_NoPurchaseModeToggle.h"
#include "engine/Sequence.h"
#include "fog/Component_FogArea.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "ui/Messages.h"

void Modal_NoPurchaseModeToggle::Install() {
    Templates::Add<Modal_NoPurchaseModeToggle>();
    // The flag itself lives in Game; here it is only copied to the player's preferences and back.
    SavedModules::Add({.key = "f_pay",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_pay", *Game::NoPurchaseModeOn); },
                       .loadValues = [] { *Game::NoPurchaseModeOn = PlayerDataPrefs::Instance().GetBool("f_pay"); }});
}

void Modal_NoPurchaseModeToggle::InitPanel() {
    // Names what a right answer will do: "Enable" stands for the lock, and shows while purchases
    // are possible.
    const std::string way = Game::CanMakePurchase() ? "Enable" : "Disable";
    Rect room = AddMessage({.title = Say("Script/NoPurchaseMode_" + way),
                            .text = Say("Script/Dialog_NoPurchaseMode_Directions_" + way),
                            .look = Look::Grape,
                            .more = 170});
    label_Code = Container().Add<Label>("label_Code", room.CutTop(70), "", Skin::Dark(Skin::Speech));
    input = Container().Add<Field>("input", room.AtBottom(Field::Height).Middle(360, Field::Height), "1234");
    // Longer than the four digits, so that they can be typed with spaces: "4 0 7 1" takes seven
    // characters.
    input->longest = 8;
    AddAnswer("btn_OK", Look::Leaf, Say("common.button.ok")).onClick = [this] { TryEnterValidCode(); };
    // Has to follow the label and the field, since it writes to both.
    GenerateNewCode();
    Tweens::After(*input, 0.1f, [this] { input->Focus(); }).Unscaled(); // once it is seen
}
void Modal_NoPurchaseModeToggle::GenerateNewCode() {
    std::string words;
    code.clear();
    for (int i = 0; i < 4; ++i) {
        const std::string digit = std::to_string(RandomUtil::RandomInt(0, 9));
        // Kept as text, so a zero in front counts: 0, 4, 7, 1 must be entered as 0471.
        code += digit;
        words += (i > 0 ? " " : "") + Say("Script/Number_" + digit);
    }
    label_Code->SetText(words);
    input->SetText("");
    input->Focus();
}
void Modal_NoPurchaseModeToggle::TryEnterValidCode() {
    if (Text::Replace(input->Text(), " ", "") != code) {
        GenerateNewCode();
        label_DescUp->SetText(Say("Script/NoPurchaseMode_IncorrectCode"));
        return;
    }
    // CanMakePurchase is asked before the flag is written, so this is a switch: purchases possible
    // means the lock goes on, otherwise it goes off. isLocked gets the same value.
    const bool isLocked = *Game::NoPurchaseModeOn = Game::CanMakePurchase();
    const std::string done = isLocked ? "Script/Dialog_EnableNoPurchaseMode_" : "Script/Dialog_DisableNoPurchaseMode_";
    Commit();
    UIManager::OnWorldChanged->Raise();
    Component_FogArea::UpdateAll(); // over land for sale stands its price
    ModalDialogDefinition told = ModalDialogDefinition::Simple1Button(Say(done + "Title"), Say(done + "Body"));
    told.ObscureScreen = true;
    UIPanel_GenericPopup::Show(std::move(told), ShowUIType::ReplaceFirst);
}
