// Functions under names, in the order in which the names first came.
#pragma once
#include "base/values.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

template <class Function> class Registry {
public:
    void put(const Text& id, Function function) {
        auto known = find(id);
        if (known == entries_.end()) entries_.emplace_back(id, std::move(function));
        else known->second = std::move(function);
    }

    void remove(const Text& id) {
        if (auto known = find(id); known != entries_.end()) entries_.erase(known);
    }

    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

private:
    auto find(const Text& id) {
        return std::find_if(entries_.begin(), entries_.end(), [&](auto& entry) { return entry.first == id; });
    }

    std::vector<std::pair<Text, Function>> entries_;
};
