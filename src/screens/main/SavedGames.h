// In the lobby, and only when there is something to tell: which save could not be read, and which games were set
// aside and can be taken up again.
#pragma once
#include "platform/layout/Containers.h"

class SavedGames : public Fluent<SavedGames, Panel> {
public:
    SavedGames();

protected:
    void build() override;

private:
    void tell_trouble();
    void offer(const Text& text, std::function<bool()> load);

    Handle<Column> column_;
};
