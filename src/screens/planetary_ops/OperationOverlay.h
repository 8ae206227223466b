// A ground operation from its dossier to its report, over all screens. There is never more than one.
#pragma once
#include "rules/planetary_ops/Deployment.h"
#include "screens/planetary_ops/Expedition.h"

class OperationOverlay : public Fluent<OperationOverlay> {
public:
    static constexpr const char* GROUP = "planetary_operation_overlay";

    static OperationOverlay* open(Node& host, Place at);             // null where nobody can land now

    explicit OperationOverlay(const Landing::Dossier& dossier) : dossier_(dossier) { cover().pointer(Pointer::Stop); }
    void back();                                       // a running sortie is never closed by it
    void close();

protected:
    void build() override;
    void leaving() override;
    bool input_last(const Event& event) override;

private:
    template <class Page, class... Args> Page& turn_to(Args&&... args);
    void show_dossier();
    void deploy(const Deployment::Choices& choices, int patience);
    void show_report(const Landing::Report& report);

    Landing::Dossier dossier_;
    Deployment::Choices choices_;
    Handle<Node> page_;
    Handle<FieldSounds> sounds_;
};
