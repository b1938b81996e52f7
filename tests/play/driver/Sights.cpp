/*
 * Saves a picture of each different sight that comes up during a game. PictureSights sets a
 * watcher on the game; at the end of each frame it names what is in front, a panel before a
 * question, and counts how long that name has stayed. Once the count reaches Settled and the name
 * is new, the picture is taken.
 */
#include "bubbles/Component_WorldPopup.h"
#include "engine/Time.h"
#include "play/driver/GamePlay.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
class Sightseer : public GamePlay::Watcher {
public:
    Sightseer(GamePlay& play, std::filesystem::path folder) : play(play), folder(std::move(folder)) {
        std::filesystem::create_directories(this->folder);
    }
    void FrameEnds() override {
        const std::string name = InFront();
        frames = name == front ? frames + 1 : 0;
        front = name;
        // Equality lets this come true once in each stay, and insert is asked last, so that a name
        // counts as seen only when it is pictured.
        if (!name.empty() && frames == Settled && seen.insert(name).second) play.Shot(folder / (name + ".png"));
    }

private:
    // The panel, else the question over a thing, with its title: one and the same may show quite different things.
    static std::string InFront() {
        if (UIManager::HasUIInStack()) {
            const Ref<PopupUIBase> panel = UIManager::OpenPanels().front();
            std::vector<Ref<Ribbon>> ribbons;
            panel->GetObject().AllInChildren(ribbons);
            return Named(panel->PrefabName(), ribbons.empty() ? "" : ribbons.front()->caption.text);
        }
        if (!Board::Current()) return "";
        for (const auto& question : WorldBubble::All<Component_WorldPopup>(Board::InWorldNearUI()))
            if (!question->IsGoing())
                return Named(question->GetObject().Name(), question->Thing() ? question->Thing()->GetPrefabName() : "");
        return "";
    }
    static std::string Named(std::string name, const std::string& title) {
        if (!title.empty()) name += " " + title;
        // The name becomes a file name, where a slash in a title would point into another folder.
        std::ranges::replace(name, '/', ' ');
        return name;
    }
    static constexpr int Settled = int(0.7f / Time::Step);
    GamePlay& play;
    std::filesystem::path folder;
    std::set<std::string> seen;
    std::string front;
    int frames = 0; // that it has been there
};
} // namespace

void GamePlay::PictureSights(const std::filesystem::path& folder) {
    Watch(std::make_shared<Sightseer>(*this, folder));
}
