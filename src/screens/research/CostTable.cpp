#include "screens/research/CostTable.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/ReqLink.h"
#include "kit/ResourceChip.h"
#include "kit/Type.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

using namespace palette;

namespace {

constexpr Colour HEAD = Colour::hex(0x142c37, 0.42f), ROW = Colour::hex(0x101e28, 0.27f);
constexpr Colour FRAME = Colour::hex(0x477879), RULE = Colour::hex(0x2a404a);
constexpr Colour ENOUGH = Colour::hex(0x79c9bc), SHORT = Colour::hex(0xffd29a);

// Where the two columns of numbers end, as a share of the width.
constexpr float NEEDED_END = 0.68f, STORED_END = 0.93f;

void draw_head(Canvas& canvas, Vec2 size, const TextScale& scale) {
    float letters = scale.font(12), u = scale.unit(), baseline = size.y / 2 + 0.36f * letters;
    canvas.rect({0, 0, size.x, size.y}, HEAD);
    canvas.line({0, size.y}, {size.x, size.y}, FRAME, 1);
    auto title = [&](const char* key, float end, float room, Align align) {
        canvas.text(UiKit::FONT_REGULAR, {end - room, baseline}, tr(key), letters, MUTED, align, room);
    };
    title("dossier.ledger.resource", size.x * 0.42f, size.x * 0.42f - 8 * u, Align::Begin);
    title("dossier.ledger.required", size.x * NEEDED_END, size.x * 0.25f, Align::End);
    title("dossier.ledger.available", size.x * STORED_END, size.x * 0.24f, Align::End);
}

// One resource. Its picture, how much is needed and how much there is; a bar shows how far that goes.
class CostRow : public Fluent<CostRow> {
public:
    CostRow(const Text& resource, double needed, const TextScale& scale);
    void refresh();

protected:
    void draw(Canvas& canvas) override;

private:
    Text resource_;
    double needed_, stored_ = 0;
    TextScale scale_;
};

CostRow::CostRow(const Text& resource, double needed, const TextScale& scale) : resource_(resource), needed_(needed), scale_(scale) {
    min_height(std::max(2.9f * scale.font(13), scale.height(38)));
    name(resource).accessible(StorageLogic::name_of(resource), fmt_num(needed));
    ReqLink::bind_resource(*this, resource, needed);
}

void CostRow::refresh() {
    double stored = Sim::get_resource(resource_);
    if (stored == stored_) return;
    stored_ = stored;
    redraw();
}

void CostRow::draw(Canvas& canvas) {
    float letters = scale_.font(13), u = scale_.unit(), side = std::min(height() - 8 * u, 30 * u), middle = height() / 2;
    float baseline = middle + 0.36f * letters;
    bool enough = stored_ >= needed_;
    canvas.rect(area(), ROW);
    canvas.line({0, height()}, {width(), height()}, RULE, 1);
    ResourceChip::draw_sample(canvas, resource_, {4 * u, middle - side / 2, side, side});

    float left = side + 10 * u, room = width() * 0.5f - left;
    canvas.text(UiKit::FONT_REGULAR, {left, baseline}, StorageLogic::name_of(resource_), letters, WHITE, Align::Begin, room);
    auto number = [&](double amount, float end, const Colour& colour) {
        canvas.text(UiKit::FONT_MONO, {width() * (end - 0.25f), baseline}, fmt_num(amount), letters, colour, Align::End, width() * 0.25f);
    };
    number(needed_, NEEDED_END, WHITE);
    number(stored_, STORED_END, enough ? ENOUGH : SHORT);

    Vec2 tip = {width() - 5 * u, middle};
    Vec2 arrow[] = {tip - Vec2{4, 4} * u, tip, tip - Vec2{4, -4} * u};
    canvas.polyline(arrow, ENOUGH, 1.4f * u);
    float share = needed_ > 0 ? float(std::min(stored_ / needed_, 1.0)) : 1;
    canvas.rect({0, height() - 2 * u, width() * share, 2 * u}, (enough ? ENOUGH : SHORT).with_alpha(0.85f));
}

}

void CostTable::show_cost(const Record& cost, const TextScale& scale) {
    bool known = cost == cost_ && scale == scale_ && translations::locale() == locale_ && child_count() > 0;
    if (!known) {
        cost_ = cost.copy();
        scale_ = scale;
        locale_ = translations::locale();
        free_children();
        add<Drawing>([scale](Canvas& canvas, Vec2 size) { draw_head(canvas, size, scale); }).min_height(2 * scale.font(12));
        for (auto [resource, amount] : cost) add<CostRow>(resource, amount.real(), scale);
    }
    for (CostRow* row : children<CostRow>()) row->refresh();
}
