#pragma once
#include <algorithm>
#include <functional>

// Whether a list holds it: Contains(names, "PR_A1"); or a row that has it: Contains(rows, "PR_A1", &Row::name).
template <class List, class T, class Part = std::identity>
bool Contains(const List& list, const T& what, Part part = {}) {
    return std::ranges::find(list, what, part) != std::ranges::end(list);
}
