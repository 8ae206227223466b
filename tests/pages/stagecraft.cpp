#include "tests/pages/stagecraft.h"

#include "rules/planetary_ops/FieldSim.h"

void play_on(Node& host, std::shared_ptr<Field> field, FieldMap& map, float seconds) {
    constexpr double FRAME = 1.0 / 30;
    host.attached<std::vector<std::shared_ptr<Field>>>().push_back(field);     // maps read it as long as the page is shown
    host.after_frames(2, [field = field.get(), &map, seconds] {
        field->fog.restore(*field, {});
        const float end = field->elapsed + seconds;
        auto waits = [&] {
            return field->last_shot > 0 && (field->streaks.empty() || std::fabs(field->streaks.back().life - 0.10f) > 0.02f);
        };
        while (!field->ended && (field->elapsed < end || (field->elapsed < end + 1 && waits()))) {
            FieldSim::advance(*field, FRAME);
            map.motion.sample(*field, map.size());
        }
        map.redraw_all();
    });
}
