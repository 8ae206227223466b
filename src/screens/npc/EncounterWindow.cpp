#include "screens/npc/EncounterWindow.h"

#include "base/random.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"

namespace {

constexpr float ASPECT = 1.12f, SMALL_PORTRAIT = 96;

}

EncounterWindow::EncounterWindow(const Scene& scene, Room room, float portrait)
    : Fluent(palette::NEON_BLUE, room), scene_(scene), portrait_(portrait) {}

void EncounterWindow::add_backdrop(Node& frame) {
    frame.add<NpcBackdrop>(scene_.background, palette::NEON_BLUE, hash_text(scene_.occasion)).dim(scene_.dim);
}

void EncounterWindow::resized() {
    if (wide_ != is_wide() && child_count() > 0) new_stage();
    TaleWindow::resized();
}

void EncounterWindow::add_portrait(Node& in, float wide) {
    show_face(in.add<NpcPortrait>().min_size(wide, ASPECT * wide).align(Align::Center, Align::Begin));
}

void EncounterWindow::add_kicker(Node& in, const Text& text) {
    UiKit::style_label(in.add<Label>(capitals(text)), UiKit::Role::Caption, palette::CYAN);
}

void EncounterWindow::add_standing(Node& in, int64_t relation, const Text& caption, int64_t even) {
    Text tone = relation > even ? "lit" : relation <= -std::max<int64_t>(even, 1) ? "gold" : "dim";
    HubWidgets::tag(in, "faction", relation == 0 ? Text("0") : signed_text(relation), caption, tone);
}

void EncounterWindow::fill(Node& body) {
    wide_ = is_wide();
    auto& row = body.add<Row>(18);
    if (wide_) {
        auto& who = row.add<Column>(8);
        add_portrait(who, std::min(portrait_, 0.36f * height()));
        add_identity(who);
    } else {
        add_portrait(row, SMALL_PORTRAIT);
    }
    auto& words = row.add<Column>(12).expand_x();
    add_title(words);
    if (!wide_) add_identity(words);
    auto& content = wide_ ? words.add<Column>(12) : body.add<Column>(12);
    add_content(content);
    come_in(content);
}
