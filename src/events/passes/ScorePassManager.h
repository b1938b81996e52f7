#pragma once
#include "events/passes/Pass.h"

// The pass for levels: a prize for each that the player reaches, and a second one with the ticket, which is bought once
// and for ever.
class ScorePassManager : public Singleton<ScorePassManager>, public Pass {
public:
    static void Install();

    bool IsOpen() const override;
    int Points() const override; // his level
    void Take(int step, Row row) override;

    // Before prizes were saved by their levels, they were by their place. So they stay until the levels are known.
    template <class Archive> void Fields(Archive& archive) {
        if constexpr (!Archive::Reads) NoteLevels();
        const int version = archive.Version(std::uint8_t(levels ? 2 : 1));
        if (version < 1) return;
        archive(track.hasPass);
        if constexpr (Archive::Reads) levels.reset();
        if (version < 2) return archive(track);
        if (!levels) levels.emplace();
        for (std::vector<std::int32_t>& row : *levels) archive.Array(row);
        if constexpr (Archive::Reads) FindSteps();
    }
    static constexpr const char* ReadError = "ReadStream error in ScorePassManager";

private:
    friend Singleton;
    ScorePassManager() : Pass({"UIPanel_ScorePass", "UIPanel_ScorePass_Worker", AfterTaking::Stays, true}) {
        track.isOfLevels = true;
    }
    void ReadConfig();
    TrackPanel::Data Tell() const override;
    bool TakeTicket(const PremiumCurrencyPackDefinition&) override;
    bool IsWhole() const; // nothing is left to take or to buy
    void RefreshAutoOpen();
    Ref<PopupUIBase> Open();

    void NoteLevels(); // whose prizes are taken
    void FindSteps();  // that have them
    std::optional<std::array<std::vector<std::int32_t>, RewardTrack::Rows>> levels;

    std::string Text_1, Text_2; // what the ticket is worth: "3x", and how many gems it brings
    std::optional<bool> isAllowAutoOpen;
    bool isSeen = false; // in this game
};
