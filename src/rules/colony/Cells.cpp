#include "rules/colony/Cells.h"

#include "base/text.h"


Cell Cell::of(const Text& key) {
    const std::string_view all = key;
    auto digit = [&](size_t i) { return all[i] >= '0' && all[i] <= '9'; };
    if (all.size() == 3 && all[1] == ',' && digit(0) && digit(2)) return {all[0] - '0', all[2] - '0'};   // as nearly all are

    const size_t comma = all.find(',');
    Cell at;
    if (comma == all.npos || all.find(',', comma + 1) != all.npos) return {};
    if (!text::read_whole(all.substr(0, comma), at.x) || !text::read_whole(all.substr(comma + 1), at.y)) return {};
    return at;
}

Text Cell::key() const {
    if (x < 0 || y < 0 || x > 9 || y > 9) return fmt("%d,%d", x, y);

    const char digits[] = {char('0' + x), ',', char('0' + y)};        // searches for a free place ask for thousands
    return std::string_view(digits, sizeof digits);
}

CellSize CellSize::of(const Record& row) {
    const List size = row.list("size");
    return {size.at(0).whole(1), size.at(1).whole(1)};
}

BuildWork::BuildWork(const Record& order)
    : Built{order.text("module"), Cell::of(order.text("cell")), order.whole("level", 1), order.flag("rot")},
      task(order.whole("task")), raises(order.flag("upgrade")), one_cell(order.flag("legacy")) {}

std::vector<BuildWork> BuildWork::all(const Record& pending) {
    std::vector<BuildWork> found;
    for (auto [task, order] : pending) found.emplace_back(order.record());
    return found;
}
