#pragma once
#include "engine/Pch.h"
#include "engine/Random.h"

// Names with whole-number weights, drawn by weight: what falls out of a chest, what an order asks for. A name stands
// in a list once. Some tables use it as a plain list of counts.
class WeightDefinitionList {
public:
    struct Pair {
        std::string Element;
        int Weight = 0;
    };

    // A name that is there already gets the weight in place of its own, or on top of it. True when it was new.
    bool Add(const std::string& element, int weight, bool addUp = false);
    void AddRange(const WeightDefinitionList& other);
    void Clear() { *this = {}; }

    const std::vector<Pair>& Elements() const { return elements; }
    int Count() const { return int(elements.size()); }
    bool IsNullOrEmpty() const { return elements.empty(); }
    float GetSumOfWeights() const { return float(sum); }
    const Pair* GetPairByName(std::string_view element) const;
    // Empty when nothing has a weight.
    std::string GetRandomElementWeighted() const;
    // So many names, or none.
    std::vector<std::string> Draw(int count) const;

    // ---- Nothing uses it yet

    // The names that can be drawn.
    std::vector<std::string> GetTotalItem() const;
    // The lightest first.
    void SortWeight() { std::ranges::stable_sort(elements, {}, &Pair::Weight); }

private:
    std::vector<Pair> elements;
    std::int64_t sum = 0;
};

// ---- Nothing uses this yet

// Anything, with weights that may be fractions.
template <class T> class WeightedList {
public:
    struct Pair {
        T Element;
        float Weight = 0;
    };
    void Add(T element, float weight) {
        elements.push_back({std::move(element), weight});
        sum += weight;
    }
    const std::vector<Pair>& Elements() const { return elements; }
    int Count() const { return int(elements.size()); }
    bool IsNullOrEmpty() const { return elements.empty(); }
    float SumOfWeights() const { return sum; }
    std::vector<T> GetTotalItem() const {
        std::vector<T> all;
        for (const Pair& pair : elements) all.push_back(pair.Element);
        return all;
    }
    // An empty list gives the empty value.
    T GetRandomElementWeighted() const {
        const float drawn = Random::Play().Range(0.f, sum);
        float reached = 0;
        for (const Pair& pair : elements)
            if (pair.Weight > 0 && drawn <= (reached += pair.Weight)) return pair.Element;
        return elements.empty() ? T() : elements.back().Element;
    }

private:
    std::vector<Pair> elements;
    float sum = 0;
};
