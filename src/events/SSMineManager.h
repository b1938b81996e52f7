#pragma once
#include "foundation/TimeStamp.h"

// Who has plenty of energy finds something golden in his garden now and then: of the family of the castle that he is
// building, or has. It is gone again after half an hour, and the next one comes a day later at the earliest.
class SSMineManager : public Singleton<SSMineManager> {
public:
    static void Install();
    TimeStamp LifeTime(); // until then it stays
    // The number of the thing that it is now. 0: there is none.
    std::uint64_t mine = 0;

    template <class Archive> void Fields(Archive& archive) {
        bool isExist = mine != 0;
        archive(isExist);
        for (TimeStamp* time : {&liftTime, &deathTime}) {
            std::uint64_t seconds = time->GetTime();
            archive(seconds);
            time->SetToTime(seconds);
        }
    }

private:
    void Look();
    bool CheckoutSuperRareMine();
    bool TryCreateSuperRareMine();

    TimeStamp liftTime = TimeStamp::TimeZero(), deathTime = liftTime; // it goes; another one may come
};
