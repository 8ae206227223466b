// What the player prefers: motion, sound, language, and the keys there are. It keeps nothing itself; every row reads from
// and writes to whoever owns the value.
#pragma once
#include "kit/widgets/Sheet.h"

class SettingsPanel : public Fluent<SettingsPanel, Sheet> {
public:
    explicit SettingsPanel(bool in_lobby = false);

protected:
    void fill() override;

private:
    Row& add_row(const Text& name, const Text& title, const Text& line);
    void add_switch(const Text& name, const Text& title, const Text& line, bool on, std::function<void(bool)> setter);
    void add_volume(const Text& channel);
    void add_credits();
    void add_buildings();
    void add_language();
    void add_avatar();
    void add_keys();
    void add_tour();
    void add_guides();
    void add_reset();
    void reset_tips();
    void add_rule();

    bool in_lobby_, reset_armed_ = false, was_reset_ = false;
};
