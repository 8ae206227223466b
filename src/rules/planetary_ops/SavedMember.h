// A member of a plain struct that is saved under its own name, enumerations by their words. What is missing, unknown or of
// another kind stays as it is when it is read back, and numbers keep to their bounds, so that a damaged record never brings
// anything to a standstill.
#pragma once
#include "base/geometry.h"
#include "base/numbers.h"
#include "base/terms.h"

#include <algorithm>
#include <variant>

template <class Struct, class... Terms> struct SavedMember {
    const char* name;
    std::variant<int Struct::*, float Struct::*, double Struct::*, bool Struct::*, Text Struct::*, Vec2 Struct::*, Record Struct::*,
                 List Struct::*, Terms Struct::*...> at;
    float least = 0, most = 1e6f;

    void save(const Struct& from, Record to) const {
        std::visit([&](auto member) { to.set(name, written(from.*member)); }, at);
    }
    void load(Struct& to, const Record& from) const {
        std::visit([&](auto member) { read(to.*member, from.get(name)); }, at);
    }

private:
    template <class Plain> static Value written(const Plain& v) {
        if constexpr (std::is_enum_v<Plain>) return word_of(v);
        else return Value(v).copy();
    }
    static Value written(float v) { return double(v); }
    static Value written(Vec2 v) { return List::of(double(v.x), double(v.y)); }

    void read(double& to, const Value& value) const {
        if (value.is_number()) to = clamp(value.real(to), double(least), double(most));
    }
    template <class Number> requires std::is_arithmetic_v<Number> void read(Number& to, const Value& value) const {
        double number = double(to);
        read(number, value);
        to = Number(number);
    }
    template <class Term> requires std::is_enum_v<Term> void read(Term& to, const Value& value) const {
        to = named(value.text(word_of(to)), to);
    }
    void read(bool& to, const Value& value) const { to = value.flag(to); }
    void read(Text& to, const Value& value) const { to = value.text(to); }
    void read(Record& to, const Value& value) const { to = value.record().copy(); }
    void read(List& to, const Value& value) const { to = value.list().copy(); }
    void read(Vec2& to, const Value& value) const {
        const List pair = value.list();
        if (pair.size() != 2 || !pair.at(0).is_number() || !pair.at(1).is_number()) return;
        const double edge = std::min(most, 1.0f);      // places are parts of the map
        to = {float(clamp(pair.at(0).real(), double(least), edge)), float(clamp(pair.at(1).real(), double(least), edge))};
    }
};
