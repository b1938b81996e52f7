#pragma once
#include "events/passes/Pass.h"

// The pass for levels: a prize for each that the player reaches, and a second one with the ticket, which is bought once
// and for ever.
class ScorePassManager : public Singleton<ScorePassManager>, public Pass {
public:
    static void Install();

    bool IsOpen() const override;
    int Points() const override; // his level

    template <class Archive> void Fields(Archive& archive) {
        if (archive.Version(std::uint8_t(1)) > 0) archive(track.hasPass, track);
    }
    static constexpr const char* ReadError = "ReadStream error in ScorePassManager";

private:
    friend Singleton;
    ScorePassManager() : Pass({"UIPanel_ScorePass", "UIPanel_ScorePass_Worker"}) { track.isOfLevels = true; }
    void ReadConfig();
    TrackPanel::Data Tell() const override;
    bool TakeTicket(const PremiumCurrencyPackDefinition&) override;
    bool IsWhole() const; // nothing is left to take or to buy
    void RefreshAutoOpen();

    std::string Text_1, Text_2; // what the ticket is worth: "3x", and how many gems it brings
    std::optional<bool> isAllowAutoOpen;
};
