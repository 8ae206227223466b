// A heading over chips that wrap like text. Chips of techs lead to their card. Nothing to show: it takes no room.
#pragma once
#include "kit/widgets/Chip.h"
#include "platform/layout/Containers.h"
#include "screens/research/ScaledLabel.h"

class ChipGroup : public Fluent<ChipGroup, Column> {
public:
    struct Entry {
        Chip::Content content;
        Text tech;                                     // where a press leads
        friend bool operator==(const Entry&, const Entry&) = default;
    };

    ChipGroup();
    void fill(const Text& heading, const std::vector<Entry>& entries);

protected:
    void resized() override;

private:
    std::vector<Entry> entries_;
    Handle<ScaledLabel> heading_;
    Handle<Flow> chips_;
};
