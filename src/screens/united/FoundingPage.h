// Founding a clan: its name and sign, who decides in it, what it costs; and joining one by its code.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Containers.h"
#include "rules/united/UnitedLogic.h"
#include "screens/united/ClanWidgets.h"

class TextField;

struct FoundingForm : UnitedLogic::Charter { Text code; };

class FoundingPage : public Fluent<FoundingPage, Column> {
public:
    FoundingPage(FoundingForm& form, bool wide);       // writes what is chosen into the form

protected:
    void build() override;

private:
    void add_form(Node& in);
    void add_names(Node& in);
    void add_preview(Node& in);
    void add_governments(Node& page);
    void add_footer(Node& page);
    void add_join(Node& page);
    TextField& field(Node& in, const char* hint, Text& kept);

    void refresh();
    void fill_cost();
    void found();
    void join();

    FoundingForm& form_;
    bool wide_, waiting_ = false;                      // for a backend
    Handle<Node> emblems_, swatches_, governments_, cost_;
    Handle<EmblemFrame> frame_;
    Handle<TagPlate> plate_;
    Handle<NeonPanel> preview_;
    Handle<Label> name_line_, name_error_, tag_error_, status_;
    Handle<NeonButton> found_;
};
