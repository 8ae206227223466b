#include "rules/core/ToastHub.h"

#include "rules/core/Absence.h"
#include "rules/core/Clock.h"
#include "rules/tutorial/TipLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace {

struct Limits {
    double window;          // seconds in which notices gather
    double gap;             // between two shows
    int64_t per_minute;
};

constexpr Limits LIMITS[] = {{6, 10, 4}, {1.5, 4, 8}, {1, 3, 12}};   // by tier

constexpr size_t MAX_TEXTS = 2;          // on one card
constexpr size_t MAX_ALERT_CARDS = 2;
constexpr size_t MAX_DIGEST = 4;         // groups named in a digest
constexpr double DIGEST_SECONDS = 5;

constexpr double TIP_GAP = 240;
constexpr double TIP_QUIET = 12;         // after a toast
constexpr double TIP_EARLY = 1800;       // a young game gets
constexpr int64_t TIP_EARLY_MAX = 1;     // so many tips

double last_tip = -1e9;
int64_t tips_shown = 0;

Text counted(const Text& text, int64_t count) {
    return count > 1 ? fmt("%s ×%d", text, count) : text;
}

}


ToastHub* ToastHub::shared = nullptr;
double ToastHub::clock_override = -1;
std::function<bool()> ToastHub::toast_visible = [] { return false; };


void ToastHub::submit(const Toast& toast) {
    if (Absence::is_old_news()) return;
    int64_t tier = clamp<int64_t>(toast.priority.value_or(toast.important ? TIER_ALERT : TIER_INFO), TIER_INFO, TIER_ALERT);
    int64_t count = std::max<int64_t>(1, toast.count);
    Group& group = group_of(toast.group.value_or(toast.title), tier, toast);

    auto known = std::find_if(group.lines.begin(), group.lines.end(), [&](const Line& line) { return line.text == toast.text; });
    if (known == group.lines.end()) known = group.lines.insert(known, Line{toast.text});
    known->count += count;
    group.count += count;
}


// The most urgent notice decides what the card of its group looks like.
ToastHub::Group& ToastHub::group_of(const Text& key, int64_t tier, const Toast& toast) {
    auto known = std::find_if(groups_.begin(), groups_.end(), [&](const Group& group) { return group.key == key; });
    if (known == groups_.end()) {
        groups_.push_back(Group{key, tier, toast, {}, 0, now()});
        return groups_.back();
    }
    if (tier > known->tier) {
        known->tier = tier;
        known->data = toast;
    }
    return *known;
}


void ToastHub::forget(const Text& groups) {
    std::erase_if(groups_, [&](const Group& group) { return text::starts(group.key, groups); });
}


std::vector<Toast> ToastHub::tick() {
    if (groups_.empty()) return {};

    double t = now();
    std::erase_if(shows_, [t](double show) { return t - show >= 60; });
    if (!may_show(t, highest_tier())) return {};

    std::vector<Toast> cards = compose();
    groups_.clear();
    last_show_ = t;
    shows_.push_back(t);
    if (sink)
        for (const Toast& card : cards) sink(card);
    return cards;
}


int64_t ToastHub::highest_tier() const {
    int64_t highest = TIER_INFO;
    for (const Group& group : groups_) highest = std::max(highest, group.tier);
    return highest;
}


// The most urgent notice decides for all that wait with it.
bool ToastHub::may_show(double now, int64_t tier) const {
    if (TipLogic::tour_active && tier < TIER_ALERT) return false;

    double since = now;
    for (const Group& group : groups_) since = std::min(since, group.since);
    const Limits& limits = LIMITS[tier];
    return now - since >= limits.window && now - last_show_ >= limits.gap && int64_t(shows_.size()) < limits.per_minute;
}


std::vector<Toast> ToastHub::compose() const {
    std::vector<Toast> cards;
    std::vector<const Group*> rest;
    for (const Group& group : groups_) {
        if (group.tier == TIER_ALERT && cards.size() < MAX_ALERT_CARDS) cards.push_back(card(group));
        else rest.push_back(&group);
    }
    if (rest.size() == 1) cards.push_back(card(*rest[0]));
    if (rest.size() > 1) cards.push_back(digest(rest));
    return cards;
}


Toast ToastHub::card(const Group& group) {
    Toast card = group.data;
    card.priority = group.tier;
    if (group.lines.size() == 1) {
        card.text = group.lines[0].text;
        card.count = group.lines[0].count;
        return card;
    }

    List lines;
    int64_t more = 0;
    for (const Line& line : group.lines) {
        if (lines.size() < MAX_TEXTS) lines.append(counted(line.text, line.count));
        else more += line.count;
    }
    if (more > 0) lines.append(fmt(tr("ui.notify.more"), more));
    card.text = text::join(lines, "\n");
    card.count = 1;
    return card;
}


Toast ToastHub::digest(const std::vector<const Group*>& groups) {
    Toast card{.icon = "info", .accent = palette::NEON_BLUE, .seconds = DIGEST_SECONDS, .priority = TIER_INFO};
    List labels;
    int64_t total = 0;
    bool names_all = groups.size() <= MAX_DIGEST;
    for (const Group* group : groups) {
        total += group->count;
        names_all &= group->data.title.empty() && group->lines.size() == 1;
        card.priority = std::max(*card.priority, group->tier);
        Text name = group->data.title.empty() ? group->lines[0].text : group->data.title;
        if (labels.size() < MAX_DIGEST) labels.append(counted(name, group->count));
    }
    int64_t left_out = int64_t(groups.size() - labels.size());
    if (left_out > 0) labels.append(fmt(tr("ui.notify.more"), left_out));
    card.title = fmt(tr("ui.notify.digest"), total);
    card.text = text::join(labels, " · ");
    if (!names_all) card.text = card.text + "\n" + tr("ui.notify.see_log");
    return card;
}


int64_t ToastHub::pending_count() const {
    int64_t count = 0;
    for (const Group& group : groups_) count += group.count;
    return count;
}


double ToastHub::now() {
    return clock_override >= 0 ? clock_override : wall::seconds();
}


bool ToastHub::tip_allowed_static(const ToastHub* hub) {
    if (!hub) hub = shared;
    if (now() - last_tip < TIP_GAP) return false;
    if (tips_shown >= TIP_EARLY_MAX && Clock::base_seconds() < TIP_EARLY) return false;
    if (hub && (hub->pending_count() > 0 || now() - hub->last_show_ < TIP_QUIET)) return false;
    return !toast_visible();
}


void ToastHub::mark_tip() {
    last_tip = now();
    ++tips_shown;
}


void ToastHub::reset_tip_clock() {
    last_tip = -1e9;
    tips_shown = 0;
}
