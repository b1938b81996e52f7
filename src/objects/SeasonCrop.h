#pragma once
#include "board/ObjectPart.h"

class LootMark;

// A young crop of another season: grey, below a bubble with what grows in its place now. A tap exchanges it.
class SeasonCrop : public ObjectPart {
public:
    static bool IsOf(const MatchObjectDefinition& kind);
    bool IsGrey() const { return !inSeason.empty(); }
    // The season may be another one since.
    void SeasonCropChange();

    void Start() override { SeasonCropChange(); }
    bool Tapped() override;
    void UpdateObject() override;
    bool MayMerge() const override { return !IsGrey(); } // it would become a bed that nobody wants
    void Tinge(Tint& tint) const override;
    void Removed() override { inSeason.clear(); } // it shrinks for a moment, and others may still want to wake it

private:
    std::string Crop() const; // what it becomes; empty when it is that
    std::string inSeason;     // of its kind; empty when that is itself
    Ref<LootMark> mark;
};
