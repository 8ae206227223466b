#include "base/rows.h"

Record row_with(Key id, const List& rows) {
    for (Record row : rows)
        if (id.matches(row.text("id"))) return row;
    return Value().record();
}

void push(List rows, const Value& newest, size_t most) {
    rows.append(newest);
    while (rows.size() > most) rows.erase(0);
}

List Rows::all() {
    refresh();
    return rows_;
}

Record Rows::find(Key id) {
    refresh();
    return rows_.at(places_.whole(id, -1)).record();
}

void Rows::refresh() {
    catalogue_.get();
    if (version_ == catalogue_.version()) return;

    version_ = catalogue_.version();
    rows_ = catalogue_.get().list(list_);
    places_ = Record();
    for (int64_t i = 0; i < int64_t(rows_.size()); ++i) {
        Text id = rows_.at(i).record().text("id");
        if (!id.empty() && !places_.has(id)) places_.set(id, i);
    }
}
