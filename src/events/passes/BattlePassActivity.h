#pragma once
#include "events/passes/BattlePassData.h"
#include "events/passes/Pass.h"

struct BattlePassTask;
struct GameAction;

// The garden pass: thirty tasks, one after the other, each with its prizes. It begins anew with each month.
class BattlePassActivity : public Singleton<BattlePassActivity>, public Pass {
public:
    static void Install();

    bool IsOpen() const override;
    int Points() const override; // what was counted for all tasks, each up to its end
    // The task of now; none when all are done.
    const BattlePassData* NextLevelData() const;
    void SetLevel(int level);

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(std::uint8_t(3));
        if (version == 0) return;
        auto level = std::uint8_t(m_curentLevel);
        archive(level);
        if constexpr (Archive::Reads) m_curentLevel = std::min(int(level), BattlePassData::LEVEL_MAX);
        track.Marks<std::uint8_t>(archive);
        Seconds(archive, m_monthTime);
        archive(nextLevelTimesDoneSoFar, track.hasPass);
        Seconds(archive, m_payGoldTime);
        Seconds(archive, m_seasonEndTime);
        if (version < 2) return;
        auto rows = std::int32_t(m_payRecord.size());
        archive(rows);
        if constexpr (Archive::Reads) m_payRecord.clear();
        for (std::int32_t i = 0; i < rows; ++i) {
            if constexpr (Archive::Reads) m_payRecord.emplace_back();
            m_payRecord[std::size_t(i)].Fields(archive, version);
        }
    }
    static constexpr const char* ReadError = "BattlePassActivity ReadStream error!";

    // ---- Nothing uses it yet
    int GetCurrentLevel() const { return m_curentLevel; }

private:
    friend Singleton;
    BattlePassActivity()
        : Pass({.panel = "UIPanel_BattlePass",
                .ticketPanel = "UIPanel_BattlePass_Worker",
                .then = AfterTaking::Closes,
                .earned = EnumEconEarnType::BATTLEPASS}) {}
    TrackPanel::Data Tell() const override;
    void Report(int step, Row row) override;
    bool TakeTicket(const PremiumCurrencyPackDefinition& pack) override;

    bool IsOver() const; // the season
    bool TakesLateTicket() const;
    void BeginSeason();
    void ReadLevels();
    void Count(const GameAction& action);
    void SetSatisfactionCount(int count);
    void LookAtTask(); // a newer sheet may ask for less than he has done
    std::optional<BattlePassTask> Task() const;

    std::vector<BattlePassData> levels; // of this season, from the first to the last
    int m_curentLevel = 0;              // so many tasks are done
    int nextLevelTimesDoneSoFar = 0;
    TimeStamp m_monthTime = TimeStamp::TimeZero(), m_seasonEndTime = m_monthTime, m_payGoldTime = m_monthTime;
    std::vector<BattlePassData> m_payRecord; // the levels for which he bought the ticket: they stay until the end
};
