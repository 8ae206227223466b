#include "rules/story/StoryLogic.h"

#include "base/table.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/missions/MissionLogic.h"

namespace StoryLogic {

namespace {

constexpr int64_t MOST_AT_ONCE = 40;

Chapter read_chapter(const Record& row) {
    Chapter chapter = {row.text("id"), row.text("act"), row.text("speaker"), row.text("title_key"), row.text("body_key"),
                       row.record("unlock"), Reward::of(row.record("reward")), {}, row.flag("reveals_fortress")};
    for (Record option : row.record("choice").list("options")) chapter.options.push_back({option.text("id"), option.text("label_key")});
    return chapter;
}

Act read_act(const Record& row) { return {row.text("id"), row.text("name_key")}; }

Ending read_ending(const Record& row) { return {row.text("id"), row.text("name_key"), row.text("text_key")}; }

Table<Act> act_table(catalogue(), "acts", read_act);
Table<Chapter> chapter_table(catalogue(), "chapters", read_chapter);
Table<Ending> ending_table(catalogue(), "endings", read_ending);

List unlocked() { return state().list("unlocked"); }

bool all_open() { return !chapters().empty() && next_chapter().empty(); }

// Also in older games, in which that chapter opened before it revealed anything.
void reveal_places() {
    for (const Chapter& chapter : chapters())
        if (chapter.reveals_fortress && is_unlocked(chapter.id)) NexusLogic::reveal_fortress();
}

Text compute_ending() {
    Record all = scores();
    Text best = "symbiosis";
    for (const char* rival : {"ascension", "empire"})
        if (all.real(rival) > all.real(best)) best = rival;
    return best;
}

}


Catalogue& catalogue() {
    static Catalogue file("data/story.json");
    return file;
}

const std::vector<Act>& acts() { return act_table.all(); }

const Act& act_def(const Text& id) { return act_table.find(id); }

const std::vector<Chapter>& chapters() { return chapter_table.all(); }

std::vector<const Chapter*> chapters_of(const Text& act) {
    std::vector<const Chapter*> found;
    for (const Chapter& chapter : chapters())
        if (chapter.act == act) found.push_back(&chapter);
    return found;
}

const Chapter& chapter_def(const Text& id) { return chapter_table.find(id); }

int64_t total() { return int64_t(chapters().size()); }

const Ending& ending_def(const Text& id) { return ending_table.find(id); }

Text portrait(const Text& speaker) { return catalogue()().record("portraits").text(speaker, "user"); }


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

int64_t chapter() { return int64_t(unlocked().size()); }

bool is_unlocked(const Text& id) { return unlocked().has(id); }

const Chapter& current() { return chapter_def(unlocked().last().text()); }

const Chapter& next_chapter() {
    static const Chapter none;
    const size_t open = unlocked().size();
    return open < chapters().size() ? chapters()[open] : none;
}

bool check_advance() { return Sim::started() && check(next_chapter().unlock); }

Text advance() {
    reveal_places();
    if (!check_advance()) return {};

    const Chapter opened = next_chapter();
    unlocked().append(opened.id);
    Sim::log_event("log.story_chapter", {{"title_tr", opened.title_key}});
    if (all_open() && state().text("ending").empty()) Sim::log_event("log.story_ending", {{"name_tr", ending_def(ending()).name_key}});
    Sim::state_changed("story");
    return opened.id;
}

int64_t reconcile() {
    int64_t opened = 0;
    while (opened < MOST_AT_ONCE && !advance().empty()) ++opened;
    return opened;
}

Text objective_hint() { return hint(next_chapter().unlock); }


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


Text choice_of(const Text& chapter) { return state().record("choices").text(chapter); }

bool choice_pending(const Text& chapter) {
    return is_unlocked(chapter) && !chapter_def(chapter).options.empty() && choice_of(chapter).empty();
}

bool choose(const Text& chapter, const Text& option) {
    if (!choice_pending(chapter)) return false;

    for (const Option& offered : chapter_def(chapter).options) {
        if (offered.id != option) continue;
        state().record("choices").set(chapter, option);
        Sim::log_event("log.story_choice", {{"title_tr", offered.label_key}});
        Sim::state_changed("story");
        return true;
    }
    return false;
}


const Reward& reward_of(const Text& chapter) { return chapter_def(chapter).reward; }

bool is_claimed(const Text& chapter) { return state().list("claimed").has(chapter); }

bool can_claim(const Text& chapter) { return is_unlocked(chapter) && !is_claimed(chapter) && !reward_of(chapter).empty(); }

// Marked before it is paid: whoever hears of the new stocks may ask again.
bool claim(const Text& chapter) {
    if (!can_claim(chapter)) return false;

    state().list("claimed").append(chapter);
    reward_of(chapter).claim();
    Sim::state_changed("story");
    return true;
}

int64_t unclaimed_count() {
    int64_t waiting = 0;
    for (Text chapter : unlocked()) waiting += can_claim(chapter);
    return waiting;
}


// Settled when the last chapter opens, also for a save in which it opened before there were endings.
Text ending() {
    if (all_open() && state().text("ending").empty()) state().set("ending", compute_ending());
    return state().text("ending");
}

}
