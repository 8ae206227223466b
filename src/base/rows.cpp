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

Rows::Rows(Catalogue& catalogue, const char* list)
    : read_(catalogue, [list](const Record& content) {
          Read read{content.list(list), {}};
          for (int64_t i = 0; i < int64_t(read.rows.size()); ++i) {
              const Text id = read.rows.at(i).record().text("id");
              if (!id.empty() && !read.places.has(id)) read.places.set(id, i);
          }
          return read;
      }) {}

Record Rows::find(Key id) {
    const Read& read = read_();
    return read.rows.at(read.places.whole(id, -1)).record();
}
