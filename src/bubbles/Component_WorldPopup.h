#pragma once
#include "board/InputManager.h"
#include "bubbles/WorldBubble.h"

// A bubble that waits for the player. There is one at a time: the next one, a panel and a touch beside it close it. It
// grows out of the thing's head, and shrinks away again; meanwhile it answers to nothing any more. Some stay until they
// have their answer, see RemoveAutoClose.
class Component_WorldPopup : public WorldBubble {
public:
    // None, and nothing changes, while the last one of the same thing is still seen.
    template <class Popup, class... About>
    static Ref<Popup> Open(Component& owner, const std::string& name, About&&... about) {
        if (const Ref<Component_WorldPopup> last = *current) {
            if (last->IsOwnedBy(owner) && !(last->isGoing && InputManager::IsDown())) return {};
            last->OnHide();
        }
        Popup& popup = Over<Popup>(Board::InWorldNearUI(), owner, name, std::forward<About>(about)...);
        *current = popup;
        return popup;
    }
    // Closes the one that is open, if any.
    static void RemovePopWorldUI();
    static void Install();
    // One that stays stands over it: whatever else hangs there makes room.
    static bool IsOver(const Component& owner);

    void OnHide();
    // Nothing closes it but its answer from now on; a thing in the player's hand only hides it.
    void RemoveAutoClose();
    // It stays, and he went on with something else.
    bool IsLeftOpen() const;
    using WorldBubble::ComeIntoView;
    bool IsGoing() const { return isGoing; }
    void Awake() override;
    void Update() override;

protected:
    explicit Component_WorldPopup(float seconds = 0.15f) : seconds(seconds) {
        grown = 0;
        mayHide = false;
    }

private:
    void HideArrow(bool on) const;
    inline static PerRun<Ref<Component_WorldPopup>> current;
    inline static PerRun<std::vector<Ref<Component_WorldPopup>>> staying;
    float seconds, age = 0;
    bool isGoing = false;
    bool isHeld = false; // the tap that closes it doesn't ask anew, however long the finger stays
};
