#include "definitions/Price.h"
#include "definitions/Rewards.h"

PrefabItem::PrefabItem(std::string_view cell) {
    RewardItem read(cell);
    name = std::move(read.PrefabName);
    num = read.Num;
}
