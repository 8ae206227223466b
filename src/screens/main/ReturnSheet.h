// Told to whoever comes back: what was lost, what ended, what came in and what is full. Each line leads to its place.
#pragma once
#include "kit/widgets/Sheet.h"
#include "rules/core/Absence.h"

class ReturnSheet : public Fluent<ReturnSheet, Sheet> {
public:
    static ReturnSheet* greet(Node& in);               // null when nothing has happened

    ReturnSheet(const Text& title, std::vector<Absence::Line> lines);

    Signal<> followed;                                 // to the place of a line

protected:
    void fill() override;

private:
    void add_line(const Absence::Line& line);

    std::vector<Absence::Line> lines_;
};
