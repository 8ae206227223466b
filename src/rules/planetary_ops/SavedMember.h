// A member of a plain struct that is saved under its own name. What is missing or of another kind stays as it is when it
// is read back, and numbers keep to their bounds, so that a damaged record never brings anything to a standstill.
#pragma once
#include "base/geometry.h"
#include "base/numbers.h"
#include "base/values.h"

#include <algorithm>
#include <variant>

template <class Struct> struct SavedMember {
    const char* name;
    std::variant<int Struct::*, float Struct::*, bool Struct::*, Text Struct::*, Vec2 Struct::*> at;
    float least = 0, most = 1e6f;

    void save(const Struct& from, Record to) const {
        std::visit([&](auto member) { to.set(name, written(from.*member)); }, at);
    }
    void load(Struct& to, const Record& from) const {
        std::visit([&](auto member) { read(to.*member, from.get(name)); }, at);
    }

private:
    static Value written(int v) { return v; }
    static Value written(float v) { return double(v); }
    static Value written(bool v) { return v; }
    static Value written(const Text& v) { return v; }
    static Value written(Vec2 v) { return List::of(double(v.x), double(v.y)); }

    void read(float& to, const Value& value) const {
        if (value.is_number()) to = float(clamp(value.real(double(to)), double(least), double(most)));
    }
    void read(int& to, const Value& value) const {
        float number = float(to);
        read(number, value);
        to = int(number);
    }
    void read(bool& to, const Value& value) const { to = value.flag(to); }
    void read(Text& to, const Value& value) const { to = value.text(to); }
    void read(Vec2& to, const Value& value) const {
        const List pair = value.list();
        if (pair.size() != 2 || !pair.at(0).is_number() || !pair.at(1).is_number()) return;
        const double edge = std::min(most, 1.0f);      // places are parts of the map
        to = {float(clamp(pair.at(0).real(), double(least), edge)), float(clamp(pair.at(1).real(), double(least), edge))};
    }
};
