#include "kit/resources/ResourceCostLedger.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Surfaces.h"
#include "kit/hub/HubKit.h"
#include "kit/pictures/DossierArt.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/widgets/Range.h"
#include "rules/core/Sim.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"

namespace {

constexpr double WHOLE = 10;                           // from here on a stock is told without its fraction
constexpr double LONG = 1e7;                           // from here on a number is wider than its column
constexpr Colour PALE = Colour::hex(0xdbe9ef), MUTED = Colour::hex(0xa9c3cd);
constexpr Colour SIGNAL = Colour::hex(0x79c9bc), SHORT = Colour::hex(0xffd29a), TRACK = Colour::hex(0x263941);
constexpr Colour HEAD = Colour::hex(0x142c37, 0.42f), HEAD_EDGE = Colour::hex(0x477879);
constexpr Colour ROW = Colour::hex(0x101e28, 0.27f), ROW_EDGE = Colour::hex(0x2a404a);
constexpr float USUAL_LETTERS = 13;

StyleBox band_style(const Colour& fill, const Colour& edge, float k) {
    StyleBox box;
    box.fill = fill;
    box.border = edge;
    box.border_width[3] = 1;
    box.margin[0] = box.margin[2] = 8 * k;
    box.margin[1] = box.margin[3] = 5 * k;
    return box;
}

StyleBox plain(const Colour& fill) {
    StyleBox box;
    box.fill = fill;
    return box;
}

Label& write(Node& to, const Text& text, float letters, const Colour& colour, bool numeric = false) {
    return to.add<Label>(text).font(ResourceCostLedger::readout_font(numeric)).font_size(letters).colour(colour);
}

Label& write_number(Node& to, const Text& text, float letters, const Colour& colour, bool numeric = true) {
    return write(to, text, letters, colour, numeric).text_align(Align::End).shorten();
}

}


// One resource.
class ResourceCostLedger::Band : public Fluent<Band, Panel> {
public:
    Band(const Item& item, float letters);
    void show_stock(double have);
    void columns(float width);

protected:
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    void add_identity(Node& row, float k);

    Item item_;
    float letters_;
    bool linked_;
    Handle<Label> need_, stock_, shortage_;
    Handle<ProgressBar> meter_;
};

ResourceCostLedger::Band::Band(const Item& item, float letters)
    : Fluent(band_style(ROW, ROW_EDGE, letters / USUAL_LETTERS)), item_(item), letters_(letters) {
    const float k = letters / USUAL_LETTERS;
    name(item.id);
    linked_ = !ResSources::disabled(item.id);
    if (linked_) {
        ReqLink::tap(*this, [this] { ReqLink::open_resource(*this, item_.id, item_.need); });
        focus(Focus::All);
    } else {
        pointer(Pointer::Ignore);
    }

    auto& column = add<Column>(4 * k);
    auto& row = column.add<Row>(6 * k);
    add_identity(row, k);
    need_ = &write_number(row, quantity(item.need), letters + 1, PALE);
    stock_ = &write_number(row, {}, letters + 1, PALE);
    write(row, linked_ ? "›" : "", letters + 2, SIGNAL).min_width(10 * k);
    shortage_ = &write(column, {}, letters, SHORT).wrap();
    meter_ = &column.add<ProgressBar>().min_height(2 * k).pointer(Pointer::Ignore);
}

void ResourceCostLedger::Band::add_identity(Node& row, float k) {
    if (const Texture art = DossierArt::resource(item_.id))
        row.add<TextureRect>(art, PictureFit::Cover).min_size(36 * k, 36 * k).center_y();
    else
        row.add<Margin>(5.5f * k, 0).center_y().add<NeonIcon>(item_.icon, 25 * k);   // as wide as the pictures
    write(row, item_.name, letters_, PALE).wrap().expand_x();
}

void ResourceCostLedger::Band::show_stock(double have) {
    const bool known = have >= 0, enough = !known || have >= item_.need;
    const Text stock = known ? quantity(have < WHOLE ? have : std::floor(have)) : Text("—");
    const double lack = item_.need - have;
    const Text missing = enough ? Text() : "− " + fmt(tr("npc.ui.need.res"), quantity(lack < WHOLE ? lack : std::ceil(lack)));
    stock_->text(stock).colour(enough ? PALE : SHORT);
    shortage_->text(missing).visible(!enough);
    meter_->visible(known && item_.need > 0);
    meter_->look(plain(TRACK), plain(enough ? SIGNAL : SHORT));
    meter_->value(float(clamp(have / std::max(item_.need, 0.001), 0.0, 1.0)));
    accessible(fmt("%s. %s %s. %s %s. %s", item_.name, tr("dossier.ledger.required"), fmt_num(item_.need),
                   tr("dossier.ledger.available"), stock, missing));
}

void ResourceCostLedger::Band::columns(float width) {
    need_->min_width(width);
    stock_->min_width(width);
}

void ResourceCostLedger::Band::draw(Canvas& canvas) {
    Panel::draw(canvas);
    if (has_focus() || hovered()) canvas.rect(area(), SIGNAL.with_alpha(has_focus() ? 0.14f : 0.07f));
}

bool ResourceCostLedger::Band::input(const Event& event) {
    if (!linked_ || !event.accept()) return false;

    ReqLink::open_resource(*this, item_.id, item_.need);
    return true;
}

void ResourceCostLedger::Band::notified(Notice notice) {
    if (notice == Notice::PointerIn || notice == Notice::PointerOut || notice == Notice::FocusIn || notice == Notice::FocusOut) redraw();
}


ResourceCostLedger::ResourceCostLedger() : Fluent(1.0f) {
    expand_x();
    RovidezeGlass::attach(*this, 0.9f, 5);
}

void ResourceCostLedger::show_cost(const std::vector<Item>& items, float letters) {
    Text now = fmt("%s", letters);
    for (const Item& item : items) now = now + fmt("|%s %s %s %s", item.id, item.name, item.need, item.icon);
    if (shown_.anew(now)) {
        letters_ = letters;
        build_rows(items);
    }
    visible(!items.empty());
    const std::vector<Band*> bands = children<Band>();
    for (size_t i = 0; i < bands.size(); ++i) bands[i]->show_stock(items[i].have);
}

void ResourceCostLedger::show_resources(const Record& cost, float letters, bool paid) {
    std::vector<Item> items;
    for (auto [id, amount] : cost) {
        if (amount.real() <= 0) continue;
        const double have = Sim::started() && !paid ? Sim::get_resource(id) : -1;
        items.push_back({id, StorageLogic::name_of(id), StorageLogic::icon(id), amount.real(), have});
    }
    show_cost(items, letters);
}

void ResourceCostLedger::build_rows(const std::vector<Item>& items) {
    free_children();
    if (items.empty()) return;

    const float k = letters_ / USUAL_LETTERS;
    auto& head = add<Panel>(band_style(HEAD, HEAD_EDGE, k)).pointer(Pointer::Ignore).add<Row>(6 * k);
    write(head, tr("dossier.ledger.resource"), letters_, MUTED).shorten().expand_x();
    required_ = &write_number(head, tr("dossier.ledger.required"), letters_, MUTED, false);
    available_ = &write_number(head, tr("dossier.ledger.available"), letters_, MUTED, false);
    head.add<Node>().min_width(10 * k);
    for (const Item& item : items) add<Band>(item, letters_);
    align_columns();
}

void ResourceCostLedger::align_columns() {
    if (!required_) return;

    // A little wider than their share where their titles are long.
    const float k = letters_ / USUAL_LETTERS, room = width() - 20 * k;
    float titles = 0;
    for (const Label* title : {required_.get(), available_.get()})
        titles = std::max(titles, std::ceil(readout_font().width(title->text(), letters_)));
    const float share = std::max(0.22f * room, std::min(titles, 0.3f * room)), column = clamp(std::floor(share), 48 * k, 115 * k);
    required_->min_width(column);
    available_->min_width(column);
    for (Band* band : children<Band>()) band->columns(column);
}

Font ResourceCostLedger::readout_font(bool numeric) { return numeric ? UiKit::FONT_MONO : UiKit::FONT_REGULAR; }

Text ResourceCostLedger::quantity(double amount) {
    if (amount >= LONG) return fmt_num(amount);
    if (amount > 0 && amount < 0.01) return "<0.01";
    return nearly(amount, std::round(amount)) ? text::number(std::round(amount)) : text::trimmed(amount, 2);
}
