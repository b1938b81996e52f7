#pragma once
#include "engine/Drawable.h"

// A thing of the board as the eye sees it. It is three objects inside each other: the root is where it stands, the
// target below carries hops and leanings, and the innermost bears the picture and whatever the thing does. Motions may
// play with the two inner ones as they like; at rest they return to where they began.
class ObjectBody : public Component {
public:
    // The nest of a new thing; the innermost object is returned, for components to be added to.
    static Object& MakeNest(const std::string& name, Object* parent);

    void Awake() override;

    Object& Root() const { return *root; }
    Object& LocalPositionAnimTarget() const { return *animTarget; }

    WorldPoint Position2D() const { return WorldPoint(root->World().position.XY()); }
    // With the hop that it makes just now.
    WorldPoint DrawnObjectPosition2D() const { return Position2D() + animTarget->Local().position.XY(); }

    Vec2 RestingScale() const { return restingScale; }
    void ScaleRestingScale(float factor) { restingScale = restingScale * factor; }
    // At once, and whatever moved it ends.
    void RestoreLocalPositionScaleRotation();
    void RestoreLocalRotation();
    void RestoreLocalScale();

    // What it looks like, if it has a look.
    Ref<Picture> GetPicture() const { return picture; }
    void SetPicture(Picture& to) { picture = to; }
    // A golden light around it.
    void SetShining(bool on);
    // Tinted by the share of a colour, or faded: for as long as something is wrong with it, or it isn't there yet. It
    // stands still meanwhile.
    void FillColor(Colour colour, float share = 0.45f) { Fill(colour, share, 1); }
    void FillAlpha(float alpha) { Fill({}, 0, alpha); }
    void FillClear() { Fill({}, 0, 1); }

    Vec3 RestingPosition() const { return restingPosition; }
    float RestingAngle() const { return restingAngle; }

    // ---- Nothing uses these yet
    bool AtOriginalLocalTransform() const;
    std::function<void()> Event_OnRevived; // it was tinted or faded, and has its own colours back

private:
    void Fill(Colour colour, float share, float alpha);
    Ref<Object> root, animTarget;
    Ref<Picture> picture;
    Vec3 restingPosition;
    Vec2 restingScale{1, 1};
    float restingAngle = 0;
    bool isFilled = false;
};
