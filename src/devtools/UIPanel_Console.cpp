/*
 * Lets a tester type commands and runs them through the list that DevTools keeps for all features.
 * InitCommand enters the console's own commands, which change money and experience. While a line
 * is typed, OnChange lists the commands that fit it; the button and the Enter key both lead to
 * OnBtnFuncClicked, which runs the line. Listings and the message for a bad command share one
 * label, filled through Write, so each replaces the other.
 */
#include "devtools/UIPanel_Console.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "engine/Text.h"
#include "foundation/DevTools.h"
#include "ui/UIManager.h"

using Align = TextStyle::Align;

namespace {
// Enters two commands for one currency: "coin" gives addcoin and subcoin.
void AddMoney(const char* name, CurrencyID id, const char* more, const char* less) {
    DevTools::AddCommand(std::string("add") + name, more, [id](int amount) {
        // Zero or less is passed over without a message.
        if (amount > 0) Currencies::Credit(id, amount, false, EnumEconEarnType::DEBUG);
    });
    DevTools::AddCommand(std::string("sub") + name, less, [id](int amount) {
        // A negative amount becomes 0, so subtracting can never add. Asked for 80 when the player
        // has 50, the command warns and takes nothing, not the 50.
        amount = std::max(0, amount);
        if (Currencies::GetCurrencyAmount(id) < amount)
            return Log::Warning("The player has less than " + std::to_string(amount) + ".");
        Currencies::Charge(id, amount, EnumEconSpendType::DEBUG);
    });
}
// As it has to be typed: one blank, and then what the command wants. More is passed over, but for a text's own blanks.
void Run(const std::string& line) {
    const auto words = Text::Split(line, ' ');
    // A doubled blank leaves an empty word between two others, so "addcoin  100" is refused here
    // before any command is looked up.
    const bool isWhole = std::ranges::none_of(words, [](std::string_view word) { return word.empty(); });
    if (!isWhole) throw std::invalid_argument("a blank too many");
    const auto known = std::ranges::find_if(
        DevTools::commands, [&](const auto& command) { return Text::SameLetters(command.first, words.front()); });
    // Only a command that takes a number is cut to two words: "addcoin 100 now" runs as "addcoin
    // 100". Other lines go on unchanged, and so do unknown names, which are left to DevTools::Run.
    const bool takesNumber = known != DevTools::commands.end() && known->second.call.index() == 1;
    DevTools::Run(takesNumber && words.size() > 2 ? std::string(words[0]) + " " + std::string(words[1]) : line);
}
} // namespace

void UIPanel_Console::InitCommand() {
    DevTools::AddCommand("help", "显示所有命令", [] {
        // The console is looked up when the command runs, since it may have been closed by then;
        // without one, nothing happens.
        if (const auto console = UIManager::TryGetUI<UIPanel_Console>()) console->Help();
    });
    AddMoney("coin", CurrencyID::Emblems, "增加金币", "减少金币");
    AddMoney("magic", CurrencyID::MagicWand, "增加魔棒", "减少魔棒");
    AddMoney("premium", CurrencyID::Premium, "增加钻石", "减少钻石");
    AddMoney("energy", CurrencyID::Energy, "增加体力", "减少体力");
    DevTools::AddCommand("addexp", "增加经验", [](int amount) {
        if (amount > 0) Rewards::Grant({{"Experience", amount}}, EnumEconEarnType::DEBUG);
    });
}

// Lessons don't matter to whoever tests the game.
Ref<UIPanel_Console> UIPanel_Console::Open() {
    return UIManager::OpenUIPanel<UIPanel_Console>({}, UILayer::UITutor, ShowUIType::ReplaceFirst);
}

// The foot is cut from the right: the button, then the switch with its label, and the field takes
// what is left. Help() has to come last, because it writes to label_DescUp.
void UIPanel_Console::InitPanel() {
    Rect room = AddWindow({1500, 900}, Look::Grape, "Console");
    Rect foot = room.CutBottom(Field::Height, Skin::Cards);
    Container().Add<PushButton>("btn_Func", foot.CutRight(200, Skin::Cards), Look::Leaf, "Run").onClick = [this] {
        OnBtnFuncClicked();
    };
    Rect close = foot.CutRight(330, Skin::Cards);
    toggle = Container().Add<Switch>("toggle", close.CutRight(Switch::Width, 16).Middle(Switch::Width, Switch::Height));
    Container().Add<Label>("label", close, "Close first", Skin::Dark(Skin::Body, Align::Right, Skin::Quiet));
    input_Command = Container().Add<Field>("input_Command", foot, "addcoin 100");
    input_Command->longest = 500;
    input_Command->onChange = [this](const std::string& typed) { OnChange(typed); };
    input_Command->onEnter = [this](const std::string&) { OnBtnFuncClicked(); };
    Container().Add<Box>("inset", room, Skin::Style(Look::Inset));
    scorll_DescUp = Container().Add<ScrollView>("scorll_DescUp", room.Inside(24, 12));
    label_DescUp = scorll_DescUp->Add<Label>("label_DescUp", scorll_DescUp->Area(), "", Skin::Dark(28, Align::Left));
    Help();
}
void UIPanel_Console::Write(std::string text) {
    // The text goes in first because the label's height is taken from its extent, with 60 as the
    // least. The scroll view is settled after that, and goes back to its start so that a new list
    // is read from the top.
    label_DescUp->SetText(std::move(text));
    label_DescUp->Put({label_DescUp->size.x, std::max(60.f, label_DescUp->Extent().y)});
    scorll_DescUp->Settle();
    scorll_DescUp->ResetPosition();
}
void UIPanel_Console::OnChange(const std::string& typed) {
    // Only the first word counts, so "AddCoin 100" looks for "addcoin". Without a blank, find
    // gives npos and the whole text is taken. An empty text fits every name, which is how Help()
    // lists them all.
    const std::string begins = Text::Lower(typed.substr(0, typed.find(' ')));
    std::string all;
    for (const auto& [name, command] : DevTools::commands)
        if (Text::Lower(name).starts_with(begins)) all += name + ":" + command.help + "\n";
    Write(std::move(all));
}
void UIPanel_Console::OnBtnFuncClicked() {
    // The line is copied before the panel may close, as it is run afterwards.
    const std::string line = input_Command->Text();
    if (toggle->On()) CloseBtnClickedEvent();
    // Other kinds of exception are not caught here and pass on to the caller.
    try {
        Run(line);
    } catch (const std::invalid_argument&) {
        Write("无效命令");
    }
}
