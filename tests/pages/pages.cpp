#include "tests/pages/pages.h"

Page::Page(const char* name, void (*fill)(Node& root), double seconds) : name(name), fill(fill), seconds(seconds) { all().push_back(this); }

std::vector<Page*>& Page::all() {
    static std::vector<Page*> pages;
    return pages;
}
