#include "base/seal.h"

namespace {

// Every list and record, the outer ones first, until one is refused.
template <class Visit> bool all_inside(const Value& value, const Visit& visit) {
    const bool is_list = value.kind() == Kind::List;
    if (!is_list && value.kind() != Kind::Record) return true;
    if (!visit(value)) return false;
    if (is_list) {
        for (const Value& item : value.list())
            if (!all_inside(item, visit)) return false;
    } else {
        for (auto [name, inner] : value.record())
            if (!all_inside(inner, visit)) return false;
    }
    return true;
}

}


Seal::Seal(const Value& value) {
    all_inside(value, [this](const Value& one) {
        blocks_.push_back(one.kind() == Kind::List ? Value(one.list().shallow_copy()) : Value(one.record().shallow_copy()));
        return true;
    });
}

bool Seal::holds(const Value& value) const {
    size_t next = 0;
    return all_inside(value, [&](const Value& one) {
        return next < blocks_.size() && blocks_[next++].node()->block == one.node()->block;
    }) && next == blocks_.size();
}
