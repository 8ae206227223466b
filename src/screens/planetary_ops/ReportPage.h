// How a sortie ended: the outcome in large letters, the trophy of a first victory, figures, goods, and who governs now.
#pragma once
#include "screens/planetary_ops/OperationPage.h"

class ReportPage : public Fluent<ReportPage, OperationPage> {
public:
    ReportPage(const Landing::Dossier& dossier, const Landing::Report& report) : Fluent(dossier), report_(report) {}

    Signal<> dossier_asked, leave_asked;

protected:
    void fill_head(Node& column) override;
    void fill(Node& panes) override;
    void fill_footer(Node& row) override;

private:
    class Trophy;
    void add_spoils(Node& in);
    void add_figures(Node& in);
    void add_deuterium(Node& in);
    void add_order(Node& in);

    Landing::Report report_;
};
