#include "persistence/ObjectRecord.h"

void SaveData_DrawnObject::SetKind(int number) {
    switch (number) {
    case 1:
        kind.emplace<1>();
        break;
    case 2:
        kind.emplace<2>();
        break;
    case 3:
        kind.emplace<3>();
        break;
    case 4:
        kind.emplace<4>();
        break;
    case 5:
        kind.emplace<5>();
        break;
    default:
        kind.emplace<0>();
    }
}
