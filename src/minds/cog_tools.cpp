/*
 * Fetches one part of a character's record and fills in, from a table of shapes, the fields that
 * are absent or of the wrong kind, so callers can use them without checking.
 */
#include "minds/cog_tools.h"

Record cog::part(Record agent, const char* name) {
    static const Record shapes = read_json(R"({
        "emo": {"cur": {}, "mood": {"val": 0.0, "aro": 0.0, "dom": 0.0}}, "mem": {"wm": [], "stm": [], "ltm": [], "sem": {}},
        "learn": {"q": {}, "n": {}, "habit": {}, "pe": {}}, "sub": {"prime": {}, "intuit": {}}, "cur": {"seen": {}, "q": []},
        "ws": {"focus": [], "last": {}, "meta": {"conf": 0.5, "n_fast": 0, "n_slow": 0}, "hist": []},
        "guard": {"threat": 0.0, "strikes": {}, "boundaries": {}, "boost": {"persist": 0.0, "integrity": 0.0}, "log": {}},
        "help": {"hist": [], "tips": {}, "p": {}, "last_t": -1e9}, "env": {"n": 0, "t": 0.0}})");
    Record part = agent.ensure_record(name);
    for (auto [field, fresh] : shapes.record(name)) {
        const Value held = part.get(field);
        // Two numbers of different kinds are accepted, so a stored value isn't reset for that. The
        // default is copied because the table serves all characters.
        if (held.kind() != fresh.kind() && !(held.is_number() && fresh.is_number())) part.set(field, fresh.copy());
    }
    return part;
}
