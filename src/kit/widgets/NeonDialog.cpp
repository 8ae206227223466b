#include "kit/widgets/NeonDialog.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubParts.h"
#include "kit/pictures/AlienGlyphs.h"
#include "kit/resources/ReqLink.h"
#include "kit/resources/ResourceCard.h"
#include "kit/widgets/HoldButton.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/RichText.h"
#include "rules/core/Sim.h"

namespace {

constexpr int DIALOG_LAYER = 90, ORDER = 100;
constexpr size_t BESIDE = 3;                           // as many answers stand side by side
constexpr float CUT = 22, HEAD = 64, SIDE = 18, EDGE = 16, NARROWEST = 240, WIDEST = 480;

struct Code {
    const char* resource;
    const char* code;
};
constexpr Code CODES[] = {
    {"metal", "MT"},      {"water", "H₂O"},           {"energy", "EN"},      {"science", "SCI"},  {"volatiles", "VOL"},
    {"he3", "D"},         {"exotic", "EXO"},          {"plasma", "PLS"},     {"dark_matter", "DM"}, {"titanium", "TI"},
    {"tungsten", "W"},    {"neodymium", "ND"},        {"iridium", "IR"},     {"carbon", "C"},     {"diamond", "DIA"},
    {"xenon", "XE"},      {"composite", "CMP"},       {"magnetic_alloy", "MAG"}, {"superalloy", "SUP"}, {"graphene", "GRA"},
    {"tritium", "TRI"},   {"biomodule", "BIO"},       {"ancient_knowledge", "Q"}, {"tech_core", "CORE"},
};

Text code_of(const Text& resource) {
    for (const Code& known : CODES)
        if (resource == known.resource) return known.code;
    return text::upper(resource);
}


}

// The glass sheet in the middle.
class NeonDialog::Window : public Fluent<Window, Margin> {
public:
    explicit Window(const Colour& accent) : Fluent(SIDE, 16, SIDE, 18), accent_(accent) { pointer(Pointer::Stop); }

protected:
    void build() override {
        RovidezeGlass::attach(*this, 1.15f, CUT).behind().round_corners(CUT * UiKit::ROUNDING);
        GlyphMark::attach_corners(*this);
    }

    void draw(Canvas& canvas) override {
        Rect frame = area().grown(-1);
        for (int i = 4; i > 0; --i) {
            float spread = 5 * float(i);
            canvas.polygon(UiKit::chamfer(frame.moved({0, 4 + 2 * float(i)}).grown(spread), CUT + spread), Colour{0, 0, 0, 0.13f});
        }
        auto outline = UiKit::chamfer(frame, CUT);
        canvas.polygon(outline, palette::GRAPHITE_2.with_alpha(0.19f));
        light_head(canvas, outline, frame.y);
        canvas.polyline(outline, palette::NEON_BLUE.mix(accent_, 0.5f).with_alpha(0.55f), 1.2f, true);
        canvas.line({frame.x + 24, frame.y + 1.5f}, {frame.right() - 24, frame.y + 1.5f}, palette::WHITE.with_alpha(0.16f));
    }

private:
    // It fades out below the title.
    static void light_head(Canvas& canvas, const std::vector<Vec2>& outline, float top) {
        std::vector<Vec2> head;
        std::vector<Colour> light;
        for (Vec2 point : outline) {
            const float down = std::min(point.y - top, HEAD);
            head.push_back({point.x, top + down});
            light.push_back(palette::NEON_BLUE.with_alpha(0.14f * (1 - down / HEAD)));
        }
        canvas.polygon(head, light);
    }

    Colour accent_;
};


NeonDialog& NeonDialog::confirm(Node& host, Options options) {
    auto& layer = host.add<Layer>(DIALOG_LAYER);
    auto& dialog = layer.add<NeonDialog>(std::move(options));
    dialog.layer_ = &layer;
    return dialog;
}

void NeonDialog::ask(Node& host, Options options, std::function<void(bool)> answer) {
    auto& dialog = confirm(host, std::move(options));
    auto open = std::make_shared<Answer<bool>>([answer = std::move(answer)](const bool& yes) { answer(yes); }, false);
    dialog.closed.connect(&dialog, [open](const Text& id) { open->give(id != "cancel" && !id.empty()); });
}

List NeonDialog::explain_items(const Value& raw) {
    List entries = raw.kind() == Kind::List ? raw.list() : List();
    if (raw.kind() == Kind::Record || raw.is_text()) entries.append(raw);

    List items;
    for (const Value& entry : entries) {
        bool parts = entry.kind() == Kind::Record;
        Text title = parts ? text::trim(entry.record().text("title")) : Text();
        Text body = text::trim(parts ? entry.record().text("text") : fmt("%s", entry));
        if (!title.empty() || !body.empty()) items.append(Record{{"title", title}, {"text", body}});
    }
    return items;
}

NeonDialog::NeonDialog(Options options) : options_(std::move(options)) {
    accent_ = options_.accent.value_or(options_.danger ? palette::RED : palette::NEON_BLUE);
    cover().order(ORDER).focus(Focus::All).pointer(Pointer::Stop);
    keep_focus(true);
}

void NeonDialog::build() {
    scrim_ = &UiKit::scrim(*this, 0.74f, {0, 0, 0});
    auto& window = add<Window>(accent_).opacity(0);
    window_ = &window;
    fill(window.add<Column>(10));
    said_->when(Notice::MinimumChanged).connect(this, [this] { later_once("fit", [this] { fit(); }); });
    later([this] {
        if (!result_.empty()) return;
        grab_focus();
        fit();
        UiKit::pop_in(*window_);
    });
}

void NeonDialog::resized() { fit(); }

void NeonDialog::fit() {
    if (!window_) return;

    const float wide = clamp(width() - 2 * EDGE, NARROWEST, UiKit::on_phone(460, WIDEST));
    scroll_->min_height(0);
    const float room = height() - 2 * EDGE - window_->least_height(wide);
    scroll_->min_height(std::max(0.0f, std::min(room, said_->least_height(wide - 2 * SIDE))));
    const float high = window_->least_height(wide);
    window_->rect({std::round((width() - wide) / 2), std::round((height() - high) / 2), wide, high});
}

// What is said scrolls in low windows. Answers stay in sight below it, unless there are so many that they scroll, too.
void NeonDialog::fill(Node& window) {
    scroll_ = &window.add<Scroll>();
    said_ = &scroll_->add<Column>(10);
    Node& column = *said_;
    add_head(column);
    if (options_.art || options_.art_sprite) {
        auto& band = column.add<Margin>().min_height(UiKit::on_phone(104, 142)).clip(true, 8).pointer(Pointer::Ignore);
        if (options_.art) band.add<TextureRect>(options_.art, PictureFit::Cover).clip();
        if (options_.art_sprite) band.add<TextureRect>(options_.art_sprite);
    }
    if (!options_.text.empty()) {
        TextStyle style = UiKit::text_style(UiKit::Role::Body, palette::WHITE.with_alpha(0.88f));
        column.add<RichText>(options_.text).style(style).pointer(Pointer::Ignore);
    }
    add_explanation(column);
    if (!options_.chips.empty()) {
        auto& chips = column.add<Flow>(6);
        for (const Chip::Content& chip : options_.chips) chips.add<Chip>(chip);
    }
    add_cost(column);
    for (const Need& need : options_.needs) column.adopt(ReqLink::make_req(need.kind, need.id, need.level, [this] { close("cancel"); }));
    add_buttons(options_.buttons.size() > BESIDE ? column : window);
}

void NeonDialog::add_head(Node& column) {
    auto& head = column.add<Row>(10);
    if (NeonEmoji::has(options_.icon)) head.add<NeonIcon>(options_.icon, 26.0f).center_y();
    else if (HubKit::painted(options_.icon)) head.add<NeonIcon>(options_.icon, HubKit::u(48)).ring();
    UiKit::style_header(head.add<Label>(options_.title).wrap().expand());

    column.add<Drawing>([accent = accent_](Canvas& canvas, Vec2 size) {
        float end = std::min(0.4f * size.x, 160.0f);
        canvas.line({0, 2}, {size.x, 2}, palette::LINE);
        canvas.line({0, 2}, {end, 2}, accent);
        canvas.rect({end, 0, 20, 4}, palette::EGGPLANT_LIGHT.with_alpha(0.95f));
    }).min_height(4);
}

void NeonDialog::add_explanation(Node& column) {
    List items = explain_items(options_.explain);
    if (items.empty()) return;

    Text caption = options_.explain_title.empty() ? tr_or("ui.dlg.explain", "What will happen") : options_.explain_title;
    UiKit::style_label(column.add<Label>(capitals(caption)), UiKit::Role::Caption, accent_.with_alpha(0.9f));
    for (Record item : items) {
        auto line = [&](const char* part, UiKit::Role role, float alpha) {
            Text text = item.text(part);
            if (!text.empty()) UiKit::style_label(column.add<Label>(text).wrap(), role, palette::WHITE.with_alpha(alpha));
        };
        line("title", UiKit::Role::Body, 1);
        line("text", UiKit::Role::Caption, 0.78f);
    }
}

void NeonDialog::add_cost(Node& column) {
    if (options_.cost.empty()) return;

    auto& row = column.add<Flow>(6);
    for (auto [id, amount] : options_.cost) {
        bool enough = Sim::get_resource(id) >= amount.real();
        Text emoji = NeonEmoji::has(id) ? id : Text();
        auto& chip = row.add<Chip>(fmt("%s %s", fmt_num(amount.real()), code_of(id)), enough ? palette::of_resource(id) : palette::RED,
                                   emoji);
        ReqLink::bind_resource(chip, id, amount.real());
    }
}

void NeonDialog::add_buttons(Node& column) {
    std::vector<Choice> choices = options_.buttons;
    if (choices.empty()) {
        if (!options_.no_cancel) choices.push_back({"cancel", options_.cancel.empty() ? tr("ui.cancel") : options_.cancel, "ghost"});
        choices.push_back({"ok", options_.ok.empty() ? tr("ui.ok") : options_.ok, options_.danger ? "danger" : "primary"});
    }
    auto& row = column.add<Row>(10);
    row.upright(choices.size() > BESIDE).upright_below();
    for (const Choice& choice : choices) {
        auto answer = [this, id = choice.id] { close(id); };
        bool danger = choice.style == "danger";
        if (options_.hold && choice.id == "ok") {
            auto& button = row.add<HoldButton>(choice.text, danger ? palette::RED : accent_, options_.hold_seconds).expand_x();
            button.held.connect(this, answer);
            continue;
        }
        Colour accent = danger ? palette::RED : choice.style == "primary" ? accent_ : palette::MUTED;
        auto variant = choice.style == "ghost" ? NeonButton::Ghost : NeonButton::Primary;
        auto& button = row.add<NeonButton>(choice.text, variant, accent).least_height(UiKit::on_phone(44, 44)).expand_x();
        button.enabled(choice.enabled);
        button.pressed.connect(this, answer);
    }
    if (!options_.hold) return;
    Text hint = tr_or("ui.hold_to_confirm", "HOLD TO CONFIRM");
    UiKit::style_label(column.add<Label>(hint).text_align(Align::Center), UiKit::Role::Caption, palette::MUTED.with_alpha(0.85f));
}

void NeonDialog::close(const Text& id) {
    if (!result_.empty()) return;

    result_ = id.empty() ? Text("cancel") : id;
    Handle<NeonDialog> alive(this);
    if (result_ == "ok") confirmed();
    else AudioHub::sfx("ui_close");
    if (alive) closed(result_);
    if (!alive) return;

    pointer(Pointer::Ignore);
    Handle<Node> gone = layer_ ? static_cast<Node*>(layer_.get()) : this;
    auto free = [gone] { if (gone) gone->free(); };
    UiKit::scrim_out(scrim_.get());
    if (window_ && in_tree()) UiKit::pop_out(*window_, free);
    else free();
}

// A host that goes away cancels what it asked.
void NeonDialog::leaving() {
    if (!result_.empty()) return;

    result_ = "cancel";
    closed(result_);
}

bool NeonDialog::input(const Event& event) {
    bool outside = event.pointer() && window_ && !window_->window_rect().has(event.window);
    if (outside && event.kind == Event::Press && !ReqLink::try_header_click(*this, event.window)) close("cancel");
    if (event.cancel()) close("cancel");
    return event.kind != Event::KeyPress || event.key != Keys::Tab;
}

bool NeonDialog::input_last(const Event& event) {
    if (!event.cancel() || !result_.empty()) return false;

    close("cancel");
    return true;
}

void NeonDialog::notified(Notice notice) {
    if (notice == Notice::BackRequest && !ResourceCard::is_open_any()) close("cancel");
}
