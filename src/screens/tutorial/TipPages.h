// The pages of the strip under the top bar, and where the reader is. What was read stays until the screen changes, and
// nobody is turned away from a page that he is reading.
#pragma once
#include "rules/tutorial/TipLogic.h"

class TipPages {
public:
    using Page = TipLogic::Page;

    void merge(const std::vector<Page>& wanted);
    void clear();
    bool turn(int by);                                 // false at the ends; leaving a tip forward reads it
    void drop_current();

    bool empty() const { return pages_.empty(); }
    int index() const { return index_; }
    int count() const { return int(pages_.size()); }
    const Page* current() const { return empty() ? nullptr : &pages_[size_t(index_)]; }
    bool has_mission() const { return !empty() && pages_.front().kind == Page::Mission; }
    int unread() const;

private:
    bool has(const Page& page) const;
    void keep_in_range();

    std::vector<Page> pages_;
    int index_ = 0;
};
