#include "rules/mind/MindPersona.h"

#include "rules/bots/Speech.h"
#include "rules/mind/BotMind.h"
#include "rules/npc/NpcLogic.h"
#include "rules/rating/RatingLogic.h"
#include "rules/social/SocialLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <array>
#include <span>
#include <unordered_map>

namespace MindPersona {

namespace {

constexpr double JITTER = 0.04;                        // so that two of a kind differ

// temper, warmth, openness, risk, order, volatility
using Row = std::array<double, 6>;
constexpr std::array TRAITS{"temper", "warmth", "openness", "risk", "order", "volatility"};
constexpr Row MIDDLE{0.5, 0.5, 0.5, 0.5, 0.5, 0.5};

struct Kind { const char* id; Row row; };

constexpr Kind BY_TEMPERAMENT[] = {
    {"bold",     { 0.8,  0.5,  0.6, 0.85, 0.35,  0.6}},
    {"stoic",    {0.25, 0.35,  0.3,  0.4, 0.75, 0.15}},
    {"dreamy",   {0.45,  0.6,  0.9,  0.5,  0.2,  0.5}},
    {"kind",     { 0.4,  0.9,  0.6,  0.3,  0.5,  0.2}},
    {"wry",      {0.55, 0.45,  0.6,  0.5,  0.4,  0.5}},
    {"cautious", { 0.3,  0.4,  0.3,  0.1,  0.8, 0.25}},
    {"curious",  { 0.6,  0.5, 0.95,  0.6,  0.3, 0.45}},
    {"loyal",    {0.45,  0.8, 0.35, 0.35,  0.7,  0.2}},
    {"cunning",  { 0.4,  0.2,  0.5,  0.6, 0.65, 0.35}},
    {"grim",     {0.65, 0.15,  0.2, 0.55,  0.6,  0.7}},
    {"greedy",   { 0.6, 0.25,  0.4,  0.7, 0.45, 0.55}},
    {"proud",    { 0.7,  0.3,  0.3,  0.6,  0.6, 0.55}},
};

constexpr Kind BY_RIVAL[] = {
    {"balanced",  { 0.5,  0.5,  0.5,  0.5,  0.5,  0.5}},
    {"economist", {0.45,  0.3,  0.4,  0.3,  0.7,  0.3}},
    {"raider",    { 0.7,  0.2, 0.45,  0.8,  0.3,  0.6}},
    {"scholar",   { 0.3,  0.5, 0.85,  0.3,  0.6,  0.2}},
    {"warlord",   { 0.8, 0.15,  0.2,  0.7,  0.6, 0.75}},
};

constexpr Kind BY_CAPTAIN[] = {
    {"silent",     { 0.3, 0.35,  0.4, 0.35,  0.7, 0.15}},
    {"chatty",     {0.55,  0.8,  0.7,  0.5,  0.3, 0.55}},
    {"trader",     { 0.5,  0.4, 0.45, 0.55, 0.65,  0.3}},
    {"mentor",     { 0.4,  0.8,  0.6, 0.35,  0.7,  0.2}},
    {"whiner",     {0.45, 0.45, 0.35, 0.25,  0.4, 0.75}},
    {"boaster",    {0.75,  0.4, 0.45,  0.7,  0.4,  0.6}},
    {"troll",      { 0.7, 0.35,  0.6, 0.65,  0.2, 0.65}},
    {"strategist", { 0.4,  0.4, 0.55,  0.4, 0.85,  0.2}},
    {"newbie",     {0.45, 0.65, 0.85,  0.4, 0.35,  0.5}},
    {"donor",      { 0.4,  0.9,  0.5,  0.3, 0.55, 0.25}},
    {"romantic",   { 0.4, 0.75,  0.8,  0.4, 0.35, 0.55}},
    {"paranoid",   {0.35, 0.25,  0.3,  0.1, 0.75,  0.6}},
    {"explorer",   {0.55,  0.5, 0.95, 0.65, 0.35,  0.4}},
    {"raider",     { 0.8, 0.25,  0.4, 0.85,  0.3, 0.65}},
};

// The others shift these.
constexpr Kind BY_PEOPLE[] = {
    {"human",    {    0,     0,     0,     0,     0,     0}},
    {"synth",    {    0, -0.05,  0.05,     0,   0.1,     0}},
    {"symbiont", {    0,  0.05,     0, -0.05,     0,     0}},
    {"pirate",   {    0, -0.05,     0,   0.1,  -0.1,  0.05}},
    {"biomorph", {    0,     0,     0,     0, -0.05,  0.05}},
    {"cyborg",   {    0, -0.05,     0,     0,  0.05,     0}},
    {"ancient",  { -0.1,     0,  -0.1, -0.05,  0.05, -0.05}},
};

// In this order, since a calling may hold several of these words.
constexpr Kind BY_CALLING[] = {
    {"captain",   {    0,     0,     0,     0,   0.1,     0}},
    {"arbiter",   {    0,     0,     0,     0,   0.1,     0}},
    {"engineer",  {    0,     0,     0,     0,   0.1,     0}},
    {"elder",     {    0,  0.05,     0,     0,   0.1,     0}},
    {"boarder",   {  0.1,     0,     0,   0.1,     0,     0}},
    {"courier",   {    0,     0,  0.05,   0.1,     0,     0}},
    {"archive",   {    0,     0,   0.1,     0,     0,     0}},
    {"archivist", {    0,     0,   0.1,     0,     0,     0}},
    {"curator",   {    0,     0,   0.1,     0,     0,     0}},
    {"botanist",  {    0,  0.05,   0.1,     0,     0,     0}},
    {"composer",  {    0,  0.05,   0.1,     0,     0,  0.05}},
    {"analyst",   {-0.05,     0,  0.05,     0,   0.1,     0}},
    {"echo",      {    0,  0.05,   0.1,     0,     0,     0}},
    {"broker",    {    0, -0.05,     0,   0.1,     0,     0}},
    {"fence",     {    0, -0.05,     0,   0.1,     0,  0.05}},
    {"diplomat",  {    0,   0.1,  0.05,     0,     0, -0.05}},
};


struct Source { Text temperament, role, people, rival, captain; };

Source source_of(const Text& id) {
    if (const NpcLogic::Person& npc = NpcLogic::get_npc(id); !npc.empty()) return {npc.temperament, npc.role, npc.race, {}, {}};
    for (const RatingLogic::Rival& rival : RatingLogic::rivals())
        if (rival.id == id) return {{}, {}, rival.race, rival.archetype, {}};
    if (!text::starts(id, CAPTAIN_PREFIX)) return {};

    return {{}, {}, {}, {}, word_of(SocialLogic::bot(text::cut(id, int64_t(text::length(CAPTAIN_PREFIX)))).arch)};
}

const Row* find(std::span<const Kind> table, const Text& id) {
    for (const Kind& kind : table)
        if (id == kind.id) return &kind.row;
    return nullptr;
}

const Row* find_within(std::span<const Kind> table, const Text& words) {
    for (const Kind& kind : table)
        if (text::has(words, kind.id)) return &kind.row;
    return nullptr;
}

Row base_of(const Source& source) {
    List chosen = BotMind::catalogue()().record("arch_traits").list(source.captain);
    if (chosen.size() == MIDDLE.size()) {
        Row row;
        for (size_t i = 0; i < row.size(); ++i) row[i] = chosen.at(int64_t(i)).real();
        return row;
    }
    if (const Row* row = find(BY_CAPTAIN, source.captain)) return *row;
    if (const Row* row = find(BY_TEMPERAMENT, source.temperament)) return *row;
    if (const Row* row = find(BY_RIVAL, source.rival)) return *row;
    return MIDDLE;
}

Traits make(const Text& id) {
    const Source source = source_of(id);
    const Row* people = find(BY_PEOPLE, source.people);
    const Row* calling = find(BY_CALLING, source.role);
    if (!calling) calling = find_within(BY_CALLING, source.role);

    Row row = base_of(source);
    for (size_t i = 0; i < row.size(); ++i) {
        for (const Row* shift : {people, calling})
            if (shift) row[i] += (*shift)[i];
        row[i] += (2 * Random(fmt("persona|%s|%s", id, TRAITS[i])).real() - 1) * JITTER;
        row[i] = clamp(row[i], 0.0, 1.0);
    }
    return {row[0], row[1], row[2], row[3], row[4], row[5]};
}

std::unordered_map<Text, Traits, NameHash> known;
const OnReset hook(clear_cache);

}


void clear_cache() { known.clear(); }

Traits of(const Text& id) {
    auto found = known.find(id);
    return found != known.end() ? found->second : known.emplace(id, make(id)).first->second;
}

}
