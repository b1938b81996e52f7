#pragma once
#include "objects/BuildSite.h"

// A building site: what stands there in the end is named in its row. That of a castle first collects four things of the
// step below the castle.
class BuildObject : public BuildSite {
public:
    static constexpr int SourceSlots = 4;
    BuildObject();

    // ---- A castle's
    // What it collects; none for any other site.
    const MatchObjectDefinition* SourceDefinition() const { return source; }
    int GetCurrentSourceCout() const { return sources; }
    bool IsCollectComplete() const { return !source || sources >= SourceSlots; }
    bool IsCanSourceCollect() const;
    // It leaves the board for one of the four places.
    void CollectSource(DrawnObject& food);

    // ---- For whoever cares

    // It turned into what it was to be.
    struct Built {
        const MatchObjectDefinition& site;
        DrawnObject& made;
    };
    inline static PerRun<Signal<const Built&>> OnBuilt;
    // Whether a second one of what was made is offered, drawn anew each time: of a house its site tells.
    static bool ShouldDupe(const MatchObjectDefinition& kind);

    static bool IsOf(const MatchObjectDefinition& kind);
    static void Install();

    void Awake() override;
    void Start() override;
    bool IsCanBuild() const override { return BuildSite::IsCanBuild() && IsCollectComplete() && flying == 0; }
    bool Tapped() override;
    void Tinge(Tint& tint) const override;
    bool CanBeFedWith(const DrawnObject& food) const override;
    void BeFedWith(DrawnObject& food) override;
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

private:
    void OnBuildFinish() override;
    void ShowSources();
    const MatchObjectDefinition* source = nullptr;
    int sources = 0, flying = 0;
    std::vector<Ref<Object>> slots;
};
