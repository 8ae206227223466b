// The rows of a catalogue's list as structs, read once. Follows when the catalogue gets other content.
#pragma once
#include "base/catalogue.h"

#include <vector>

template <class Row> class Table {
public:
    Table(Catalogue& catalogue, const char* list, Row (*read)(const Record&)) : catalogue_(catalogue), list_(list), read_(read) {}

    const std::vector<Row>& all() {                    // in the order of the file
        const Record& content = catalogue_.get();
        if (version_ == catalogue_.version()) return rows_;

        version_ = catalogue_.version();
        rows_.clear();
        for (Record row : content.list(list_)) rows_.push_back(read_(row));
        return rows_;
    }
    const Row& find(const Text& id) {                  // an empty one when there is none
        static const Row none;
        for (const Row& row : all())
            if (row.id == id) return row;
        return none;
    }

private:
    Catalogue& catalogue_;
    const char* list_;
    Row (*read_)(const Record&);
    std::vector<Row> rows_;
    int64_t version_ = -1;
};
