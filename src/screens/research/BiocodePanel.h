// The biocode, page by page: chapters with their stages, the next one with what it takes, and all that was gained.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonProgress.h"
#include "platform/layout/Containers.h"
#include "rules/research/BiocodeLogic.h"
#include "screens/research/ChipGroup.h"

class BiocodePanel : public Fluent<BiocodePanel, Column> {
public:
    BiocodePanel() : Fluent(8) {}
    void refresh();

protected:
    void build() override;
    void step(double dt) override;
    void translated() override;
    void notified(Notice notice) override;

private:
    void add_next(Node& column);
    void rebuild();
    void show_chapters();
    void add_stage(const BiocodeLogic::Stage& stage, const Text& current);
    void show_next();
    void add_conditions(const BiocodeLogic::Stage& stage);
    void show_button(const Text& refusal);
    void show_running();

    Shown shown_;
    TextScale scale_;
    Handle<ScaledLabel> title_, count_, left_, gained_, missing_;
    Handle<Box> body_;                                 // the chapters, and beside or below them what comes next
    Handle<Column> chain_, card_;
    Handle<NeonProgress> progress_;
    Handle<NeonButton> start_;
};

// A chapter's heading over its picture, with a mark for each stage.
class ChapterBanner : public Fluent<ChapterBanner> {
public:
    struct Chapter {
        Text id;
        int64_t done = 0, total = 0;
        bool active = false;                           // holds what is studied now or next
    };
    explicit ChapterBanner(const Chapter& chapter);

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    void resized() override;

private:
    void draw_picture(Canvas& canvas, float light);
    void draw_scan(Canvas& canvas);
    void draw_title(Canvas& canvas, bool bright);

    Chapter chapter_;
    Texture picture_;
    double time_ = 0;
};
