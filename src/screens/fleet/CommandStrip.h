// How many ships the player can lead and does, and what deserves attention: veterans, the docks, wrecks nearby. A press
// on any of it explains it.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubParts.h"

class CommandStrip : public Fluent<CommandStrip, Column> {
public:
    CommandStrip() : Fluent(5) {}
    void refresh();                                    // with the clock

protected:
    void build() override;

private:
    struct Note {
        Text icon, text, about;
    };
    static std::vector<Note> notes();
    void show_notes();
    void toggle(const Text& note);

    Text open_;                                        // the icon of the note that is explained
    Shown shown_;
    Handle<Label> title_, value_, over_, about_;
    Handle<NeonProgress> bar_;
    Handle<Flow> chips_;
};
