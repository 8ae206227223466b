// All that is built around a star: its arcs, its half ring and the stations of the system, each with its next level.
#pragma once
#include "kit/Shown.h"
#include "screens/system/cards/LevelCard.h"

class Flow;
class MapWindow;
class TextureRect;

class StarWorks : public Fluent<StarWorks, Column> {
public:
    static MapWindow& open(Node& host, int64_t system, const Text& first = {});   // in a window; "collector": arcs on top

    StarWorks(int64_t system, const Text& first);

protected:
    void build() override;
    void translated() override;

private:
    void refresh();
    void show_ring();
    void fill(Column& list, const std::vector<LevelCard::Offer>& offers);

    int64_t system_;
    bool arcs_first_;
    Shown shown_;
    Handle<TextureRect> picture_;
    Handle<LevelPips> pips_;
    Handle<Flow> output_;
    Handle<Column> arcs_, ring_, stations_;
};
