// The rows of a catalogue's list as structs, read once. Follows when the catalogue gets other content.
#pragma once
#include "base/digest.h"

#include <vector>

template <class Row> class Table {
public:
    Table(Catalogue& catalogue, const char* list, Row (*read)(const Record&))
        : rows_(catalogue, [list, read](const Record& content) {
              std::vector<Row> rows;
              for (Record row : content.list(list)) rows.push_back(read(row));
              return rows;
          }) {}

    const std::vector<Row>& all() { return rows_(); }  // in the order of the file
    const Row& find(const Text& id) {                  // an empty one when there is none
        static const Row none;
        for (const Row& row : all())
            if (row.id == id) return row;
        return none;
    }

private:
    Digest<std::vector<Row>> rows_;
};
