#include "screens/main/SavedGames.h"

#include "base/clock.h"
#include "base/translate.h"
#include "kit/widgets/NeonButton.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "rules/core/SaveFile.h"
#include "rules/core/Sim.h"

namespace {

constexpr size_t MOST_OFFERED = 3;

}

SavedGames::SavedGames() : Fluent(UiKit::bevel_style(palette::GRAPHITE_2.with_alpha(0.82f), palette::ORANGE_DIM, 10)) {
    name("SavedGames");
}

void SavedGames::build() {
    column_ = &add<Margin>(12).add<Column>(10);
    tell_trouble();
    const std::vector<SaveFile::Aside> games = SaveFile::set_aside(Sim::save_path);
    for (size_t i = 0; i < std::min(games.size(), MOST_OFFERED); ++i)
        offer(fmt(tr("keep.aside"), date_and_time(games[i].saved_at)), [file = games[i].file] { return Sim::take_up(file); });
    visible(!column_->children().empty());
}

void SavedGames::tell_trouble() {
    const SaveFile::Found found = SaveFile::found(Sim::save_path);
    if (found != SaveFile::Found::Older && found != SaveFile::Found::Unreadable) return;

    auto& text =
        column_->add<Label>(tr(found == SaveFile::Found::Older ? "keep.older" : "keep.unreadable")).wrap().text_align(Align::Center);
    UiKit::style_label(text, UiKit::Role::Body, palette::ORANGE);
    offer(tr("keep.retry"), [] { return Sim::load(); });
}

void SavedGames::offer(const Text& text, std::function<bool()> load) {
    auto& button = column_->add<NeonButton>(text, NeonButton::Ghost, palette::ORANGE).least_height(UiKit::touchable(44));
    button.pressed.connect(this, [load] { load(); });   // whoever shows this hears of another game and makes it anew
}
