// The orbital report on one world, over everything else: what is known, what a closer look would tell, and the button
// that takes it.
#pragma once
#include "platform/tree/Node.h"

class NeonPanel;
class Scroll;

class SurveyReport : public Fluent<SurveyReport> {
public:
    static SurveyReport& open(Node& host, int64_t system, int64_t body);

    SurveyReport(int64_t system, int64_t body) : system_(system), body_(body) {}
    void close();

protected:
    void build() override;
    void resized() override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    class Sheet;
    void fit();

    int64_t system_, body_;
    Handle<NeonPanel> window_;
    Handle<Scroll> scroll_;
    Handle<Sheet> sheet_;
};
