// The rows of a catalogue's list, found by their id. Follows when the catalogue gets other content.
#pragma once
#include "base/catalogue.h"

Record row_with(Key id, const List& rows);             // of any list; missing when there is none
void push(List rows, const Value& newest, size_t most);            // the oldest go

class Rows {
public:
    Rows(Catalogue& catalogue, const char* list) : catalogue_(catalogue), list_(list) {}

    List all();                                        // in the order of the file
    Record find(Key id);                               // missing when there is none
    bool has(Key id) { return !find(id).missing(); }

private:
    void refresh();

    Catalogue& catalogue_;
    const char* list_;
    List rows_;
    Record places_;                                    // id -> position; the first of two rows counts
    int64_t version_ = -1;
};
