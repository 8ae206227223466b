// A tab of the journal: the picture of a category, its name, how much of it is found, and a light while something is new.
#pragma once
#include "kit/widgets/NeonButton.h"
#include "rules/journal/JournalLogic.h"

class CategoryTab : public Fluent<CategoryTab, NeonButton> {
public:
    explicit CategoryTab(const JournalLogic::Category& category);
    void show_counts(const JournalLogic::Category& category);
    void choose(bool chosen);

protected:
    void build() override;

private:
    JournalLogic::Category category_;
    Handle<Node> picture_, light_;
    Handle<Label> name_, count_;
};
