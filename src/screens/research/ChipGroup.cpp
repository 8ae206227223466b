#include "screens/research/ChipGroup.h"

#include "base/text.h"
#include "kit/resources/ReqLink.h"

ChipGroup::ChipGroup() : Fluent(4) {
    heading_ = &add<ScaledLabel>(12, palette::MUTED);
    chips_ = &add<Flow>(6);
    hide();
}

// The same chips again cost nothing, so that a press is never lost to a refresh.
void ChipGroup::fill(const Text& heading, const std::vector<Entry>& entries) {
    heading_->visible(!heading.empty());
    heading_->text(heading);
    visible(!entries.empty());
    if (entries == entries_) return;

    entries_ = entries;
    chips_->free_children();
    for (const Entry& entry : entries) {
        auto& chip = chips_->add<Chip>(entry.content);
        if (chip.least_width() > width() && width() > 0) {             // then without the branch, which its colour tells as well
            Chip::Content content = entry.content;
            content.value = text::split(content.value, "  (").front();
            chip.content(content);
        }
        chip.widest(width());
        chip.accessible(entry.content.value);
        if (!entry.tech.empty()) ReqLink::bind_link(chip, "tech", entry.tech);
    }
}

void ChipGroup::resized() {
    for (Chip* chip : chips_->children<Chip>()) chip->widest(width());
}
