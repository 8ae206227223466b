// Explains one resource: how much there is, how long the rest takes, where it comes from and what it is for.
// There is one card at a time; asking for another resource turns it to that.
#pragma once
#include "platform/tree/Node.h"

class ResourceCard : public Fluent<ResourceCard> {
public:
    static ResourceCard* open(Node& host, const Text& resource, double need = 0);   // null for one that the game does not have
    static bool is_open_any();
    static double rate_per_min(const Text& resource);

    void show_res(const Text& resource, double need = 0);
    void close_card();
    Signal<> closed;

    ResourceCard();
    ~ResourceCard() override;

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    void translated() override;
    bool input(const Event& event) override;
    bool input_first(const Event& event) override;

private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};
