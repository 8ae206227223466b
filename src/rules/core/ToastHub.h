// Notices to the player, gathered for a moment and shown as few cards: urgent ones first, the rest as a digest.
// It also says when a tip may come up without getting in the way.
#pragma once
#include "base/palette.h"
#include "base/signal.h"

#include <functional>
#include <optional>

// A notice, and the card made from one or more of them.
struct Toast {
    Text icon, title, text;
    Colour accent = palette::NEON_BLUE;
    double seconds = 0;                    // 0: as long as its kind is usually shown
    bool important = false;
    int64_t count = 1;                     // how often the same thing happened
    std::optional<Text> group;             // notices of one group share a card; the title when not given
    std::optional<int64_t> priority;       // a tier
};


class ToastHub {
public:
    enum Tier : int64_t { TIER_INFO, TIER_FEEDBACK, TIER_ALERT };

    std::function<void(const Toast&)> sink;            // shows a card

    void submit(const Toast& toast);
    void forget(const Text& groups = {});              // what hasn't been shown yet; all, or groups whose names begin so
    std::vector<Toast> tick();                         // every half second; the cards shown this time
    int64_t pending_count() const;

    static ToastHub* shared;                           // the main screen's, while there is one
    static double clock_override;                      // tests: seconds, off below 0
    static std::function<bool()> toast_visible;        // told by whoever draws the cards
    static double now();

    // Tips keep their distance from each other and from toasts.
    bool tip_allowed() const { return tip_allowed_static(this); }
    static bool tip_allowed_static(const ToastHub* hub = nullptr);
    static void mark_tip();
    static void reset_tip_clock();

private:
    struct Line {
        Text text;
        int64_t count = 0;
    };
    struct Group {
        Text key;
        int64_t tier = TIER_INFO;
        Toast data;                                    // what the card looks like
        std::vector<Line> lines;
        int64_t count = 0;
        double since = 0;
    };

    Group& group_of(const Text& key, int64_t tier, const Toast& toast);
    int64_t highest_tier() const;
    bool may_show(double now, int64_t tier) const;
    std::vector<Toast> compose() const;
    static Toast card(const Group& group);
    static Toast digest(const std::vector<const Group*>& groups);

    std::vector<Group> groups_;
    std::vector<double> shows_;                        // of the last minute
    double last_show_ = -1e9;
};
