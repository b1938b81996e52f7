#include "engine/Ref.h"
#include <deque>
#include <vector>

constinit Life Life::none{0};

namespace {
struct Lives {
    std::deque<Life> all;
    std::vector<Life*> free;
};
Lives& Pool() {
    static Lives& pool = *new Lives; // references may be asked for after everything else has ended
    return pool;
}
} // namespace

Life* Life::Take() {
    auto& pool = Pool();
    if (pool.free.empty()) {
        pool.all.push_back({1});
        return &pool.all.back();
    }
    Life* life = pool.free.back();
    pool.free.pop_back();
    return life;
}
void Life::GiveBack(Life* life) {
    Pool().free.push_back(life);
}
