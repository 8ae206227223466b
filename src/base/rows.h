// The rows of a catalogue's list, found by their id. Follows when the catalogue gets other content.
#pragma once
#include "base/digest.h"

Record row_with(Key id, const List& rows);             // of any list; missing when there is none
void push(List rows, const Value& newest, size_t most);            // the oldest go

class Rows {
public:
    Rows(Catalogue& catalogue, const char* list);

    List all() { return read_().rows; }                // in the order of the file
    Record find(Key id);                               // missing when there is none
    bool has(Key id) { return !find(id).missing(); }

private:
    struct Read {
        List rows;
        Record places;                                 // id -> position; the first of two rows counts
    };
    Digest<Read> read_;
};
