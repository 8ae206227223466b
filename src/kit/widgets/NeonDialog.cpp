#include "kit/widgets/NeonDialog.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubParts.h"
#include "kit/pictures/AlienGlyphs.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/HoldButton.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/RichText.h"
#include "rules/core/Sim.h"

namespace {

constexpr int LAYER = 90;
constexpr size_t BESIDE = 3;                           // as many answers stand side by side
constexpr float CUT = 22, HEAD = 64, EDGE = 16, WIDEST = 480;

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
    explicit Window(const Colour& accent) : Fluent(18, 16, 18, 18), accent_(accent) { pointer(Pointer::Stop); }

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
    return host.add<NeonDialog>(std::move(options));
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
    number(LAYER);
    veil = {0, 0, 0, 0.74f};
}

Node& NeonDialog::add_panel() { return add<Window>(accent_).tight(); }

Sheet::Room NeonDialog::room(Vec2) const { return {UiKit::on_phone(460, WIDEST), {EDGE, EDGE}}; }

void NeonDialog::fill_head() {
    if (NeonEmoji::has(options_.icon)) head->add<NeonIcon>(options_.icon, 26.0f).center_y();
    else if (HubKit::painted(options_.icon)) head->add<NeonIcon>(options_.icon, HubKit::u(48)).ring();
    UiKit::style_header(head->add<Label>(options_.title).wrap().expand());
}

// Answers stay in sight below what is said, unless there are so many that they scroll, too.
void NeonDialog::fill() {
    Node& column = *content;
    column.add<Drawing>([accent = accent_](Canvas& canvas, Vec2 size) {
        float end = std::min(0.4f * size.x, 160.0f);
        canvas.line({0, 2}, {size.x, 2}, palette::LINE);
        canvas.line({0, 2}, {end, 2}, accent);
        canvas.rect({end, 0, 20, 4}, palette::EGGPLANT_LIGHT.with_alpha(0.95f));
    }).min_height(4);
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
        for (Chip::Content chip : options_.chips) {
            chip.size = 0;                             // as what is said, also once a phone has been folded
            chips.add<Chip>(chip);
        }
    }
    add_cost(column);
    for (const Need& need : options_.needs) column.adopt(ReqLink::make_req(need.kind, need.id, need.level, [this] { close("cancel"); }));
    add_buttons(options_.buttons.size() > BESIDE ? column : *foot);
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
    if (alive) Sheet::close();
}

// A host that goes away cancels what it asked.
void NeonDialog::leaving() {
    if (!result_.empty()) return;

    result_ = "cancel";
    closed(result_);
}

void NeonDialog::pressed_beside(const Event& event) {
    if (!ReqLink::try_header_click(*this, event.window)) leave();
}
