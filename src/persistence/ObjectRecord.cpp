#include "persistence/ObjectRecord.h"

// A number that no kind has stands for none.
void SaveData_DrawnObject::SetKind(int number) {
    const auto take = [&]<std::size_t... i>(std::index_sequence<i...>) {
        kind.emplace<0>();
        ((number == int(i) ? void(kind.emplace<i>()) : void()), ...);
    };
    take(std::make_index_sequence<std::variant_size_v<decltype(kind)>>());
}
