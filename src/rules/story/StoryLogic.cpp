#include "rules/story/StoryLogic.h"

#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Rewards.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/missions/MissionLogic.h"

namespace StoryLogic {

namespace {

Rows act_rows(catalogue(), "acts");
Rows chapter_rows(catalogue(), "chapters");
Rows ending_rows(catalogue(), "endings");

bool all_open() { return total() > 0 && chapter() >= total(); }

Text compute_ending() {
    Record all = scores();
    Text best = "symbiosis";
    for (const char* rival : {"ascension", "empire"})
        if (all.real(rival) > all.real(best)) best = rival;
    return best;
}

void settle_ending() {
    Text ending = compute_ending();
    state().set("ending", ending);
    Sim::log_event("log.story_ending", {{"name", tr(ending_def(ending).text("name_key"))}});
}

}


Catalogue& catalogue() {
    static Catalogue file("data/story.json");
    return file;
}

List acts() { return act_rows.all(); }

Record act_def(const Text& id) { return act_rows.find(id); }

List chapters() { return chapter_rows.all(); }

List chapters_of(const Text& act) {
    List found;
    for (Chapter chapter : chapters())
        if (chapter.act() == act) found.append(chapter);
    return found;
}

Chapter chapter_def(const Text& id) { return chapter_rows.find(id); }

int64_t total() { return int64_t(chapters().size()); }

Record ending_def(const Text& id) { return ending_rows.find(id); }

Text portrait(const Text& speaker) { return catalogue().get().record("portraits").text(speaker, "user"); }


Record state() {
    if (!Sim::started()) return {};

    Record section = Sim::state().ensure_record("story");
    section.ensure_list("unlocked");
    section.ensure_record("choices");
    section.ensure_list("claimed");
    section.ensure_record("counters");
    if (!section.has("ending")) section.set("ending", "");
    return section;
}

int64_t chapter() { return int64_t(state().list("unlocked").size()); }

bool is_unlocked(const Text& id) { return state().list("unlocked").has(id); }

Chapter current() { return chapter_def(state().list("unlocked").last().text()); }

Chapter next_chapter() { return chapters().at(chapter()).record(); }

bool check_advance() { return Sim::started() && check(next_chapter().unlock()); }

Text advance() {
    if (!check_advance()) return {};

    const Chapter opened = next_chapter();
    state().list("unlocked").append(opened.id());
    Sim::log_event("log.story_chapter", {{"title", tr(opened.title_key())}});
    if (all_open() && state().text("ending").empty()) settle_ending();
    Sim::state_changed("story");
    return opened.id();
}

int64_t reconcile() {
    int64_t opened = 0;
    while (opened < MOST_AT_ONCE && !advance().empty()) ++opened;
    return opened;
}

Text objective_hint() { return hint(next_chapter().unlock()); }


bool has_flag(const Text& name) {
    if (name.empty() || !Sim::started()) return false;
    if (EventLogic::has_flag(name) || MissionLogic::has_flag(name)) return true;

    for (auto [chapter, option] : state().record("choices"))
        if (option == name) return true;
    return false;
}

void note(const Text& counter, double amount) {
    if (Sim::started()) state().record("counters").add(counter, amount);
}

double counter(const Text& name) { return state().record("counters").real(name); }


List options_of(const Text& chapter) { return chapter_def(chapter).options(); }

Text choice_of(const Text& chapter) { return state().record("choices").text(chapter); }

bool choice_pending(const Text& chapter) {
    return is_unlocked(chapter) && !options_of(chapter).empty() && choice_of(chapter).empty();
}

bool choose(const Text& chapter, const Text& option) {
    if (!choice_pending(chapter)) return false;

    for (Record offered : options_of(chapter)) {
        if (offered.text("id") != option) continue;
        state().record("choices").set(chapter, option);
        Sim::log_event("log.story_choice", {{"title", tr(offered.text("label_key"))}});
        Sim::state_changed("story");
        return true;
    }
    return false;
}


Record reward_of(const Text& chapter) { return chapter_def(chapter).reward(); }

bool is_claimed(const Text& chapter) { return state().list("claimed").has(chapter); }

bool can_claim(const Text& chapter) { return is_unlocked(chapter) && !is_claimed(chapter) && !reward_of(chapter).empty(); }

// Marked before it is paid: whoever hears of the new stocks may ask again.
bool claim(const Text& chapter) {
    if (!can_claim(chapter)) return false;

    state().list("claimed").append(chapter);
    Rewards::pay(reward_of(chapter));
    Sim::state_changed("story");
    return true;
}

int64_t unclaimed_count() {
    int64_t waiting = 0;
    for (Text chapter : state().list("unlocked")) waiting += can_claim(chapter);
    return waiting;
}

Text reward_text(const Record& reward) {
    List parts;
    auto add = [&](const char* names, const Text& id, const Value& amount) {
        parts.append(fmt("+%d %s", amount.whole(), tr(names + id)));
    };
    for (auto [id, amount] : reward.record("resources")) add("res.", id, amount);
    if (reward.has("science")) add("res.", "science", reward.get("science"));
    for (auto [id, amount] : reward.record("materials")) add("mat.", id, amount);
    for (auto [id, count] : reward.record("items")) add("shop.item.", id, count);
    return text::join(parts, ", ");
}


// A save whose last chapter opened before it had an ending gets one here.
Text ending() {
    if (all_open() && state().text("ending").empty()) state().set("ending", compute_ending());
    return state().text("ending");
}

}
