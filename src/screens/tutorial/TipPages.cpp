#include "screens/tutorial/TipPages.h"

#include <algorithm>

namespace {

bool is_read(const TipLogic::Page& page) { return page.kind == TipLogic::Page::Tip && TipLogic::is_seen(page.id); }

bool among(const std::vector<TipLogic::Page>& pages, const TipLogic::Page& page) {
    return std::find(pages.begin(), pages.end(), page) != pages.end();
}

}


bool TipPages::has(const Page& page) const { return among(pages_, page); }

void TipPages::keep_in_range() { index_ = std::clamp(index_, 0, std::max(0, count() - 1)); }

void TipPages::clear() {
    pages_.clear();
    index_ = 0;
}

void TipPages::merge(const std::vector<Page>& wanted) {
    Page here = empty() ? Page() : *current(), fresh;
    bool free_to_go = !empty() && is_read(here);
    std::erase_if(pages_, [&](const Page& page) { return !among(wanted, page) && !is_read(page); });

    for (const Page& page : wanted) {
        if (has(page)) continue;
        if (page.kind == Page::Tip && fresh.id.empty()) fresh = page;
        pages_.insert(page.kind == Page::Mission ? pages_.begin() : pages_.end(), page);
    }
    const Page& shown = free_to_go && !fresh.id.empty() ? fresh : here;
    if (has(shown)) index_ = int(std::find(pages_.begin(), pages_.end(), shown) - pages_.begin());
    keep_in_range();
}

bool TipPages::turn(int by) {
    if (empty() || index_ + by < 0 || index_ + by >= count()) return false;

    if (by > 0 && current()->kind == Page::Tip) TipLogic::mark_seen(current()->id);
    index_ += by;
    return true;
}

void TipPages::drop_current() {
    if (!empty()) pages_.erase(pages_.begin() + index_);
    keep_in_range();
}

int TipPages::unread() const { return int(std::count_if(pages_.begin(), pages_.end(), [](const Page& page) { return !is_read(page); })); }
