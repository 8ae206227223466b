// Pages that show widgets as players see them. `pages NAME… --size=390x844 --language=ja` paints them into PNG files,
// `pages NAME… --busy` names what never comes to rest on them, `--read` what is cut or lies on other texts.
#pragma once
#include "platform/tree/Stage.h"

struct Page {
    const char* name;
    void (*fill)(Node& root);
    double seconds;                                    // how long it lives before its picture is taken

    Page(const char* name, void (*fill)(Node& root), double seconds = 1);
    static std::vector<Page*>& all();
};
