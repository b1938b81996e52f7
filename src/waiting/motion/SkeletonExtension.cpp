/*
 * Makes one figure look and move like another: first the picture, then an animator of the same
 * kind, then the motion. If the other has no animator, only the picture is taken.
 */
#include "waiting/motion/SkeletonExtension.h"
#include "engine/widgets/Widget.h"
#include "motion/SkeletonAnimator.h"

void SkeletonExtension::CopyDataFrom(Object& figure, const Object& other) {
    const Ref<Picture> shown = figure.Get<Picture>(), its = other.Get<Picture>();
    if (shown && its) shown->name = its->name;
    const Ref<Component_SkeletonAnimator> from = other.Get<Component_SkeletonAnimator>();
    if (!from) return;
    Ref<Component_SkeletonAnimator> mine = figure.Get<Component_SkeletonAnimator>();
    // Kinds are compared by address, so an equal copy would count as another kind.
    if (!mine || &mine->Kind() != &from->Kind()) {
        if (mine) Scene::Instance().Destroy(*mine);
        mine = figure.Add<Component_SkeletonAnimator>(from->Kind());
    }
    if (figure.GetInParents<WidgetRoot>()) mine->PlayIdleUI();
    mine->Play(from->CurentPlayAnimationName(), true);
}
