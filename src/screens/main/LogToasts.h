// Turns what the log tells into notices, and gathers them so that they do not rain.
#pragma once
#include "platform/tree/Node.h"
#include "rules/core/Sim.h"
#include "rules/core/ToastHub.h"

#include <optional>

class LogToasts : public Owner {
public:
    explicit LogToasts(Node& host);                    // notices appear on it
    ~LogToasts() override;

    static std::optional<Toast> toast_for(const Sim::LogEntry& entry);        // none for what only the log shows
    void announce_finds();                             // new entries of the journal

private:
    void hear_log(const Text& section);
    void tell_anew();

    Node& host_;
    ToastHub hub_;
    List waiting_;                                     // entries of the log that it has not shown yet
    bool asked_ = false;                               // the player was, a moment ago
};
