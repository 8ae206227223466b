// What can be done about the machines that gathered around a world.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/fleet/FleetLogic.h"
#include "screens/cyber/CyberLegend.h"
#include "screens/fleet/BattleQuestion.h"
#include "screens/system/wheel/ObjectActions.h"
#include "screens/system/wheel/SpecTexts.h"

namespace ObjectActions {

// "Weak to: agile ships"
static Text relation(const char* title, const List& lines) {
    List names;
    for (Text line : lines) names.append(tr("battle5.line." + line));
    return labelled(tr(title), names.empty() ? tr("cyber.nobody") : listed(names));
}

static Text type_name(const CyberLogic::Contact& contact) {
    const Text type = tr("cyber.type." + contact.type + ".name");
    if (!contact.elite || contact.name.empty()) return type;
    return fill(tr("cyber.elite_name"), {{"type", type}, {"name", contact.name}});
}

Battle::Forecast machines_odds(const Text& id) {
    return CyberLogic::check_attack(id).empty() ? CyberLogic::forecast(id) : Battle::Forecast();
}

Text machines_lore(const CyberLogic::Contact& contact) {
    List parts = List::of(tr("cyberlore.type." + contact.type + ".lore"));
    if (contact.elite) parts.append(tr("cyberlore.elite_note"));
    if (contact.type == "glitch_drone") parts.append(tr("cyber.glitch_note"));
    return sentences(parts);
}

// The flight and the battle each take their time.
Text sortie_times(const CyberLogic::Contact& contact) {
    auto part = [](const char* key, double seconds) { return fill(tr(key), {{"t", Clock::format_duration(seconds)}}); };
    return part("cyber.flight_eta", CyberLogic::travel_seconds(FleetLogic::strike_group(), contact)) + " · " +
           part("cyber.battle_eta", CyberLogic::intercept_seconds(contact));
}

void ask_to_attack(Node& host, const Text& id, std::function<void(const Text&)> ordered) {
    BattleQuestion::ask(host, {FleetLogic::strike_group(), CyberLogic::forecast(id), sortie_times(CyberLogic::contact_info(id))},
                        [id, ordered = std::move(ordered)] {
                            const Text refusal = CyberLogic::attack(id);
                            if (ordered) ordered(refusal);
                        });
}

static RadialSpec attack(const CyberLogic::Contact& contact, const Battle::Forecast& odds, Node& host) {
    const Text id = contact.id, refusal = CyberLogic::check_attack(id);
    RadialSpec spec = {.id = "attack", .emoji = "sword", .title = tr("cyber.attack"), .harms = true};
    const CyberLogic::Sortie sortie = CyberLogic::sortie();
    const double seconds = CyberLogic::travel_seconds(FleetLogic::strike_group(), contact) + CyberLogic::intercept_seconds(contact);
    const Text told = odds.empty() ? Clock::format_duration(seconds) : chances(odds.win, odds.power_me, seconds);
    allow(spec, refusal, told, refusal_text(refusal, {"cyber.err"}));
    if (sortie.contact() == id) show_work(spec, Clock::task(sortie.task()));
    spec.action = [id, &host] { ask_to_attack(host, id); };
    return spec;
}

Specs machines(const Text& id, const Battle::Forecast& odds, Node& host) {
    const CyberLogic::Contact contact = CyberLogic::contact_info(id);
    if (contact.empty()) return {};

    const Text reward = Price::text(contact.reward);
    Specs specs = {attack(contact, odds, host),
                   {"lines", "shield", relation("cyberlore.weak", contact.weak_to), relation("cyberlore.strong", contact.strong_vs)},
                   {"about", "robot", tr("cyberlore.faction"), machines_lore(contact)}};
    if (!reward.empty()) specs.push_back({"reward", "cargo", tr("cyberlore.reward"), reward});
    specs.push_back({"dossier", "info", tr("cyberlore.btn.dossier"), tr("cyberlore.dossier.title"), [&host] { CyberLegend::open(host); }});
    return specs;
}

Info machines_info(const Text& id) {
    const CyberLogic::Contact contact = CyberLogic::contact_info(id);
    if (contact.empty()) return {tr("cyber.title")};
    const Text line = tr("battle5.line." + contact.line);
    return {type_name(contact), fill(tr("cyber.card.sub"), {{"level", contact.level}, {"n", contact.count}, {"line", line}}),
            tr("cyberlore.type." + contact.type + ".stage")};
}

}
