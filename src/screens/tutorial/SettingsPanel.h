// What the player prefers: motion, sound, language, and the keys there are. It keeps nothing itself; every row reads from
// and writes to whoever owns the value.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Picture.h"

class SettingsPanel : public Fluent<SettingsPanel> {
public:
    explicit SettingsPanel(bool in_lobby = false);

    void close();

    Signal<> closed;                                   // once, when it begins to close

protected:
    void build() override;
    void resized() override;
    void translated() override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    void fill();
    void fill_head();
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
    void follow_keyboard();
    void fit();

    bool in_lobby_, closing_ = false, reset_armed_ = false, was_reset_ = false;
    float keyboard_ = 0;                               // so much of the window it covers
    Handle<ColourRect> scrim_;
    Handle<NeonPanel> panel_;
    Handle<Scroll> scroll_;
    Handle<Row> head_;
    Handle<Column> rows_;
};
