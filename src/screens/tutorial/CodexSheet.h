// The codex: search, categories, and a list in which one article is open at a time.
#pragma once
#include "kit/widgets/Sheet.h"
#include "platform/layout/Scroll.h"
#include "rules/tutorial/Codex.h"

class CodexSheet : public Fluent<CodexSheet, Sheet> {
public:
    explicit CodexSheet(bool in_lobby = false);

protected:
    void fill() override;

private:
    void add_head();
    void add_tabs();
    void show_entries();
    void add_entry(const Codex::Entry& entry);
    void add_article(const Codex::Entry& entry);

    bool in_lobby_;
    Text query_, category_, open_;                     // at first everything is listed and nothing open
    Handle<Label> count_;
    Handle<Flow> tabs_;
    Handle<Scroll> scroll_;
    Handle<Column> list_;
    Handle<Node> article_;
};
