/*
 * Copies picture and motion between a character on the board and a figure in a panel icon, in both
 * directions, and checks that the receiver goes on with the giver's motion.
 */
#include "waiting/motion/SkeletonExtension.h"
#include "board/DrawnObject.h"
#include "engine/widgets/Widget.h"
#include "motion/SkeletonAnimator.h"
#include "play/driver/GamePlay.h"
#include "ui/Icons.h"
#include "ui/UIManager.h"

namespace {
TEST(Figures, GoOnInAPanelWithWhatTheyDoOnTheBoard) {
    GamePlay play;
    play.Boot();
    play.Set("NPC_A", "26,5");
    Object& neighbour = DrawnObject::GetDefObject("NPC_A")[0]->GetObject();
    auto& icon = Widget::Make<Component_UIDrawnObjectIcon>(UIManager::GetUIParent(UILayer::Popup), "icon", {200, 200});
    // The icon starts as another character, so an equal picture name afterwards can only come from
    // the copy.
    icon.Set("NPC_B", true);
    Object& figure = icon.DrawnObj()->GetInChildren<Component_SkeletonAnimator>(true)->GetObject();
    const auto doing = [](Object& who) { return who.Get<Component_SkeletonAnimator>()->CurentPlayAnimationName(); };

    neighbour.Get<Component_SkeletonAnimator>()->PlayAnimation("rejoice");
    SkeletonExtension::CopyDataFrom(figure, neighbour);
    EXPECT_EQ(figure.Get<Picture>()->name, neighbour.Get<Picture>()->name);
    // Five looks, 1.3 seconds apart, would catch a motion that played once and then fell back to
    // another.
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(doing(figure), "rejoice") << "again and again";
        play.Wait(1.3f);
    }
    neighbour.Get<Component_SkeletonAnimator>()->PlayAnimation("nod");
    // Now the figure is the source, so its "rejoice" must replace the nod just started.
    SkeletonExtension::CopyDataFrom(neighbour, figure);
    EXPECT_EQ(doing(neighbour), "rejoice");
}
} // namespace
