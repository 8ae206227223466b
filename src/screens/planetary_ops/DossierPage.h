// The dossier of a settled world: what happened there, who asks, who holds it, who helps, and what the expedition takes
// along.
#pragma once
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/Sortie.h"
#include "screens/planetary_ops/OperationPage.h"

class DossierPage : public Fluent<DossierPage, OperationPage> {
public:
    DossierPage(const Landing::Dossier& dossier, const Deployment::Choices& choices);

    const Deployment::Choices& choices() const { return choices_; }
    Signal<> deploy_asked, report_asked, leave_asked;

protected:
    void fill_head(Node& column) override;
    void fill(Node& panes) override;
    void fill_footer(Node& row) override;

private:
    bool underway() const { return sortie_.underway; }
    template <class T> Button& choice(Node& in, T& chosen, const T& value, const Text& text, const Texture& icon = {});
    void research(Landing::Branch branch);
    void add_chapter(Node& in);
    void add_supply(Node& in);
    void add_prize(Node& in);
    void add_dispatch(Node& in);
    void add_loadout(Node& in);
    void add_authority(Node& in);
    void add_people(Node& in);
    void add_archive(Node& in);
    void add_research(Node& in);

    bool closed_;                                      // the world has lost its dossier since it was opened
    Sortie::Standing sortie_;                                  // that goes on down there, or none
    Deployment::Choices choices_;
    bool archive_open_ = false;
};
