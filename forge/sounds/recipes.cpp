// The sounds of the game, one function each: a workshop in a ship at night.
#include "files.h"

#include <cstdio>

using namespace synth;


// --- The key: D with its neighbours and its fifth, and no third, so it never pleads or cheers ---

constexpr double D2 = 73.42, A2 = 110.00;
constexpr double D3 = 146.83, E3 = 164.81, G3 = 196.00, A3 = 220.00, B3 = 246.94;
constexpr double D4 = 293.66, E4 = 329.63, G4 = 392.00, A4 = 440.00, B4 = 493.88;
constexpr double D5 = 587.33, E5 = 659.26;


// --- The instruments: what lies about in a workshop ---

// A wooden bar under a felt mallet, whose touch is heard for a moment.
Sound wood(double pitch, double ring = 0.22) {
    Noise noise(1);
    Filter felt;
    return make(ring, [&](double t) {
        return strike(t, 0.005, ring) * sine(pitch * t)
             + strike(t, 0.004, ring * 0.35) * sine(3.98 * pitch * t) * 0.18
             + strike(t, 0.002, 0.03) * felt.pass(noise.next(), 1500).band * 0.35;
    });
}

// An enamel cup, touched with a spoon: a note, its octave, a trace of rim.
Sound cup(double pitch, double ring = 1.1) {
    return make(ring, [=](double t) {
        return strike(t, 0.006, ring) * (sine(pitch * t) + sine((pitch + 0.9) * t) * 0.35)
             + strike(t, 0.005, ring * 0.5) * sine(2.003 * pitch * t) * 0.20
             + strike(t, 0.003, ring * 0.2) * sine(4.2 * pitch * t) * 0.09;
    });
}

// A lamp coming up: its overtones open with its light.
Sound lamp(double pitch, double length, double attack, double bright = 0.45) {
    return make(length, [=](double t) {
        const double light = swell(t, attack, length, length * 0.6);
        double sum = 0, overtone = 1;
        for (int n = 1; n <= 10; ++n, overtone *= bright * (0.4 + 0.6 * light))
            sum += overtone * (sine(n * pitch * t) + sine(n * (pitch * 1.002 + 0.2) * t) * 0.7);
        return 0.5 * light * sum;
    });
}

// Air through a valve that opens or closes.
Sound air(double from, double to, double length, double attack, uint32_t seed, double sharpness = 1.2) {
    Noise noise(seed);
    Filter first, second;
    return make(length, [&](double t) {
        const double pitch = from * std::pow(to / from, t / length);
        const double soft = first.pass(noise.next(), pitch, sharpness).band;
        return swell(t, attack, length, length - attack) * second.pass(soft, pitch * 1.6).low;
    });
}

// Something heavy set down on a deck.
Sound thump(double pitch, double ring = 0.4) {
    Turns turns;
    return make(ring, [&](double t) {
        const double body = turns.advance(pitch * (1 + 0.9 * std::exp(-t / 0.025)));
        return strike(t, 0.003, ring) * (sine(body) + 0.3 * sine(2 * body) + 0.12 * sine(3 * body));
    });
}

// A small latch: two dull pieces of metal that fit.
Sound latch(double pitch, uint32_t seed) {
    Noise noise(seed);
    Filter body;
    return make(0.12, [&](double t) {
        const double touch = strike(t, 0.001, 0.03) + 0.7 * strike(std::max(t - 0.028, 0.0), 0.001, 0.04) * (t > 0.028);
        return 1.6 * body.pass(noise.next() * touch, pitch, 5).band;
    });
}

// An electric drive changing its speed.
Sound motor(double from, double to, double length, double attack, double flutter = 0) {
    Turns turns;
    return make(length, [&](double t) {
        const double speed = from + (to - from) * ease(t / (0.75 * length));
        const double turn = turns.advance(speed * (1 + 0.004 * sine(5.3 * t)));
        double sum = 0;
        for (int n = 1; n <= 8; ++n) sum += sine(n * turn) / (n * (1 + 0.04 * n * n));
        return swell(t, attack, length, length * 0.45) * sum * (1 - flutter * (0.5 + 0.5 * sine(17 * t)));
    });
}

// A sheet of hull metal, struck through a coat of paint.
Sound plate(double pitch, double ring) {
    return make(ring, [=](double t) {
        return strike(t, 0.002, ring) * sine(pitch * t)
             + strike(t, 0.002, ring * 0.7) * sine(1.59 * pitch * t) * 0.6
             + strike(t, 0.002, ring * 0.5) * sine(2.76 * pitch * t) * 0.35
             + strike(t, 0.002, ring * 0.3) * sine(4.1 * pitch * t) * 0.15;
    });
}


// --- The hands of the captain: heard all day, so short, low and dull ---

Sound ui_confirm() { return room(together({{0, 1, wood(A4, 0.16)}, {0, 0.5, wood(D4, 0.12)}}), 0.10, 0.15); }

Sound ui_close() { return room(together({{0, 1, wood(D4, 0.20)}, {0, 0.4, wood(A3, 0.16)}}), 0.10, 0.15); }

// Two knocks on a door that stays shut.
Sound ui_decline() {
    return room(together({{0, 0.8, wood(G3, 0.16)}, {0, 0.8, wood(D4, 0.14)}, {0.10, 0.7, wood(G3, 0.20)},
                          {0.10, 0.7, wood(D4, 0.16)}}), 0.10, 0.18);
}

// A drawer.
Sound tab_switch() { return room(together({{0, 1.2, air(420, 900, 0.09, 0.03, 11)}, {0.055, 0.8, wood(E4, 0.15)}}), 0.10, 0.15); }

// A thumb over paper.
Sound scroll_soft() { return air(620, 480, 0.15, 0.04, 12, 0.9); }


// --- Work done ---

// Two taps of the mallet, then the cup on the finished wall.
Sound construction_chime() {
    return room(together({{0, 1.1, wood(D4)}, {0.15, 1.1, wood(D4)}, {0.33, 0.9, cup(A4, 1.3)},
                          {0.33, 0.5, cup(D4, 1.3)}}), 0.16, 0.6);
}

// Lamps along a shelf, one after another.
Sound research_chime() {
    return room(together({{0, 0.7, cup(E4, 1.0)}, {0.14, 0.7, cup(A4, 1.1)}, {0.28, 0.7, cup(B4, 1.4)},
                          {0.1, 0.35, lamp(E3, 1.6, 0.5)}}), 0.18, 0.7);
}

// The kettle is ready and does not insist.
Sound timer_complete() { return room(together({{0, 0.8, cup(A4, 0.8)}, {0.17, 0.8, cup(D5, 1.0)}}), 0.14, 0.5); }

Sound resource_credit() { return room(together({{0, 0.8, cup(D5, 0.4)}, {0.05, 0.6, wood(A4, 0.16)}}), 0.12, 0.3); }

// A pail emptied into a bin.
Sound harvest_credit() {
    return room(together({{0, 0.8, thump(A2, 0.3)}, {0.04, 0.5, air(700, 260, 0.4, 0.05, 21)}, {0.07, 0.5, wood(B4, 0.12)},
                          {0.13, 0.6, wood(G4, 0.12)}, {0.18, 0.5, wood(A4, 0.12)}, {0.26, 0.6, wood(D4, 0.2)},
                          {0.34, 0.5, cup(D4, 0.6)}}), 0.14, 0.35);
}

Sound choice_resolved() {
    return room(together({{0, 0.8, cup(D4, 1.2)}, {0.16, 0.7, cup(A4, 1.3)}, {0, 0.4, lamp(D3, 1.5, 0.3)}}), 0.18, 0.6);
}

// Tools picked up, and a drive that leaves with them.
Sound repair_dispatch_soft() {
    return room(together({{0, 0.7, latch(700, 31)}, {0.13, 0.6, wood(G3)}, {0.24, 0.7, latch(820, 32)},
                          {0.26, 0.6, motor(D3, A3, 1.1, 0.3)}}), 0.14, 0.5);
}

Sound vessa_departure() {
    return room(together({{0, 0.7, thump(D2, 0.7)}, {0.1, 0.7, motor(D2, A2, 3.0, 0.9)}, {0.2, 0.5, motor(D3, A3, 2.9, 1.1)},
                          {0.1, 0.9, air(220, 900, 3.0, 1.2, 41)}, {1.2, 0.4, lamp(D4, 2.1, 0.8)}}), 0.20, 0.9);
}


// --- News ---

// A door opens on a lit room.
Sound major_discovery() {
    return room(together({{0, 0.7, lamp(D3, 3.2, 0.8)}, {0.25, 0.5, lamp(A3, 3.0, 0.9)}, {0.6, 0.4, lamp(E4, 2.7, 0.9)},
                          {0.5, 0.5, cup(A4, 1.5)}, {0.8, 0.5, cup(B4, 1.5)}, {1.1, 0.5, cup(E5, 1.8)}}), 0.26, 1.2);
}

Sound surface_victory() {
    return room(together({{0, 0.7, thump(D2, 0.6)}, {0, 0.7, cup(D4, 1.2)}, {0.2, 0.7, cup(G4, 1.2)}, {0.4, 0.7, cup(A4, 1.4)},
                          {0.7, 0.8, cup(D5, 1.8)}, {0.3, 0.5, lamp(D3, 2.6, 0.5)}, {0.7, 0.4, lamp(A3, 2.2, 0.5)}}), 0.22, 0.9);
}

// Steps down a stair; the lamp is left on.
Sound evacuation_soft() {
    return room(together({{0, 0.7, cup(A4, 1.0)}, {0.28, 0.7, cup(G4, 1.0)}, {0.56, 0.7, cup(E4, 1.1)},
                          {0.84, 0.8, cup(D4, 1.5)}, {0.1, 0.5, lamp(D3, 2.6, 0.8)},
                          {0, 0.3, air(600, 200, 1.8, 0.4, 51)}}), 0.20, 0.8);
}

// A signal that keeps time, and then one beat is missing.
Sound probe_lost_soft() {
    return room(together({{0, 0.9, cup(B4, 0.45)}, {0.35, 0.6, cup(B4, 0.45)}, {0.70, 0.35, cup(B4, 0.45)},
                          {1.40, 0.5, wood(E3, 0.5)}}), 0.22, 0.7);
}

// The hull takes the weight and holds.
Sound shield_hold() {
    return room(together({{0, 0.7, thump(D2, 0.9)}, {0, 0.35, plate(A2, 1.2)}, {0.05, 0.6, lamp(D3, 1.7, 0.12, 0.7)},
                          {0.05, 0.6, lamp(A3, 1.5, 0.25, 0.6)}, {0, 0.5, air(900, 220, 0.9, 0.02, 61)}}), 0.20, 0.8);
}

// A watchman's horn: round, but with enough overtones to be heard on a telephone.
Sound horn(double pitch, double length) {
    return together({{0, 0.8, lamp(pitch, length, 0.06, 0.85)}, {0, 0.5, lamp(2 * pitch, length, 0.09, 0.6)},
                     {0, 0.2, lamp(pitch / 2, length, 0.05)}});
}

// Low, twice: someone is coming, and there is time.
Sound attack_warning() {
    return room(together({{0, 0.9, horn(G3, 0.55)}, {0.42, 1, horn(E3, 0.8)}, {1.15, 0.9, horn(G3, 0.55)},
                          {1.57, 1, horn(E3, 1.1)}, {0, 0.5, thump(D2, 0.5)}, {1.15, 0.5, thump(D2, 0.5)}}), 0.20, 0.8);
}


// --- On the ground: tools, air and weight; a shot is a valve, not a bang ---

Sound order() { return room(together({{0, 0.6, latch(900, 71)}, {0.03, 1, wood(E4, 0.18)}}), 0.10, 0.2); }

Sound nav_lock() { return room(together({{0, 0.8, wood(D4, 0.14)}, {0.09, 1, wood(A4, 0.22)}}), 0.12, 0.25); }

Sound cargo_latch() {
    return room(together({{0, 1.8, latch(620, 72)}, {0.09, 0.6, thump(A2, 0.3)}, {0.09, 0.6, plate(A3, 0.35)},
                          {0.2, 1.4, latch(800, 73)}}), 0.12, 0.3);
}

Sound drive_online() {
    return room(together({{0, 0.7, latch(700, 74)}, {0.06, 0.9, motor(D2, D3, 1.2, 0.2)}, {0.1, 0.5, motor(A2, A3, 1.1, 0.3)},
                          {0.72, 0.5, cup(A4, 0.8)}}), 0.14, 0.4);
}

Sound shot() { return room(together({{0, 1, thump(D3, 0.16)}, {0, 2.0, air(1300, 320, 0.16, 0.003, 81)}}), 0.14, 0.25); }

Sound shot_soft() {
    return room(together({{0, 1, thump(D3 * 0.94, 0.15)}, {0, 1.4, air(1000, 280, 0.15, 0.005, 82)}}), 0.16, 0.25);
}

Sound support_shot() {
    return room(together({{0, 1, thump(A2, 0.4)}, {0, 1.8, air(1000, 160, 0.4, 0.004, 83)},
                          {0.02, 0.2, plate(D3, 0.3)}}), 0.18, 0.45);
}

Sound hit() {
    return room(together({{0, 0.7, thump(A2, 0.25)}, {0, 0.7, plate(G3, 0.45)},
                          {0, 1.2, air(1100, 400, 0.12, 0.002, 84)}}), 0.16, 0.4);
}

Sound construction() {
    return room(together({{0, 0.8, wood(D4)}, {0.13, 0.8, wood(D4)}, {0.28, 0.7, thump(A2, 0.3)},
                          {0.28, 0.8, cup(A4, 0.8)}}), 0.14, 0.4);
}

// A frame gives way and its pieces settle.
Sound destruction() {
    return room(together({{0, 1, thump(D2, 0.8)}, {0, 2.2, air(900, 90, 1.1, 0.005, 85, 0.8)}, {0.12, 0.4, plate(E3, 0.5)},
                          {0.31, 0.35, plate(D3, 0.5)}, {0.46, 0.5, latch(560, 86)}, {0.63, 0.3, plate(B3, 0.3)},
                          {0.80, 0.35, latch(480, 87)}}), 0.20, 0.7);
}

// The horn again, nearer and only once.
Sound warning() {
    return room(together({{0, 0.9, horn(G3, 0.5)}, {0.36, 1, horn(E3, 0.8)}, {0, 0.5, thump(D2, 0.4)}}), 0.16, 0.5);
}

Sound drone_launch() {
    return room(together({{0, 0.5, latch(850, 91)}, {0.04, 0.8, motor(A2, E3, 0.9, 0.15, 0.5)},
                          {0.09, 0.6, motor(D3, A3, 0.9, 0.2, 0.4)}, {0.04, 0.6, air(300, 900, 0.9, 0.3, 92)}}), 0.12, 0.35);
}

Sound drone_dock() {
    return room(together({{0, 0.8, motor(E3, A2, 0.7, 0.1, 0.5)}, {0.04, 0.6, motor(A3, D3, 0.7, 0.1, 0.4)},
                          {0, 0.5, air(800, 300, 0.6, 0.1, 93)}, {0.58, 1, latch(700, 94)},
                          {0.6, 0.8, thump(A2, 0.25)}}), 0.12, 0.35);
}

// A ramp comes down, boots follow, somebody lights a lamp.
Sound deployment() {
    return room(together({{0, 0.7, air(260, 700, 1.1, 0.2, 101)}, {0, 0.6, motor(A2, D2, 1.2, 0.2)}, {1.0, 1, thump(D2, 0.7)},
                          {1.02, 0.25, plate(D3, 0.6)}, {1.5, 0.6, thump(A2, 0.2)}, {1.78, 0.5, thump(A2, 0.2)},
                          {1.3, 0.6, lamp(D3, 2.2, 0.7)}, {1.7, 0.4, lamp(A3, 1.8, 0.6)}, {2.0, 0.5, cup(A4, 1.2)}}), 0.18, 0.8);
}

Sound harvester_delivery() {
    return room(together({{0, 0.7, motor(D3, A2, 0.7, 0.1)}, {0.55, 0.9, thump(A2, 0.4)}, {0.56, 0.6, latch(620, 102)},
                          {0.7, 0.7, air(700, 240, 0.7, 0.08, 103)}, {0.95, 0.6, cup(D4, 0.9)},
                          {1.12, 0.6, cup(A4, 1.2)}}), 0.16, 0.5);
}

// The line is open: a dial tone, then every house along it.
Sound relay_secured() {
    return room(together({{0, 0.6, latch(700, 104)}, {0.08, 0.7, lamp(D3, 3.2, 0.4)}, {0.3, 0.5, lamp(A3, 3.0, 0.5)},
                          {0.5, 0.6, cup(D4, 1.2)}, {0.75, 0.6, cup(A4, 1.2)}, {1.0, 0.6, cup(B4, 1.2)},
                          {1.25, 0.5, cup(D5, 1.4)}, {1.75, 0.5, cup(E5, 1.8)}}), 0.22, 1.0);
}


// --- Loops that meet their own beginning ---

// Every hum and every slow wave makes whole turns in the length of the loop; whatever still rings at the end is laid
// over the start.
struct Loop {
    double length;

    double whole(double pitch) const { return std::round(pitch * length) / length; }
    double slow(int waves, double t, double shift) const { return 0.5 + 0.5 * sine(waves * t / length + shift); }
};

// The bridge at night.
Sound bridge_ambience() {
    constexpr double LENGTH = 40;
    const Loop loop{LENGTH};
    const auto whole = [&](double pitch) { return loop.whole(pitch); };
    const auto slow = [&](int waves, double t, double shift) { return loop.slow(waves, t, shift); };

    const Sound hull = make(LENGTH, [&](double t) {
        return sine(whole(D2) * t) * (0.35 + 0.15 * slow(3, t, 0)) + sine(whole(D2 + 0.075) * t) * 0.15
             + sine(whole(A2) * t) * (0.25 + 0.25 * slow(2, t, 0.3)) + sine(whole(D3) * t) * (0.15 + 0.20 * slow(5, t, 0.6))
             + sine(whole(A3) * t) * 0.12 * slow(3, t, 0.5) + sine(whole(E4) * t) * 0.04 * slow(2, t, 0.8);
    });

    Noise noise(7);
    Filter duct, grille, far;
    const Sound ventilation = make(LENGTH + 0.5, [&](double t) {
        const double draught = t < LENGTH ? noise.next() : 0;
        const double near = grille.pass(duct.pass(draught, 260 + 120 * slow(4, t, 0.1)).low, 90).high;
        return near * (0.8 + 0.4 * slow(3, t, 0.7)) + 0.06 * far.pass(draught, 900 + 300 * slow(5, t, 0.2), 0.8).band;
    });

    // Metal that cools, a tool put back, a cup somewhere down the passage.
    const Sound life = together({{3.1, 0.5, wood(D3, 0.3)}, {3.5, 0.3, wood(A2, 0.3)}, {9.4, 0.30, cup(D4, 1.2)},
                                 {14.2, 0.4, latch(520, 111)}, {14.6, 0.4, thump(D2, 0.5)}, {21.7, 0.4, wood(E3, 0.3)},
                                 {26.3, 0.22, cup(A3, 1.4)}, {26.9, 0.16, cup(E4, 1.2)}, {32.8, 0.4, latch(460, 112)},
                                 {37.9, 0.35, wood(G3, 0.3)}, {39.7, 0.25, thump(A2, 0.5)}});

    return fold(together({{0, 0.30, hull}, {0, 1.1, ventilation}, {0, 0.35, room(low_pass(life, 900), 0.8, 1.6)}}), LENGTH);
}

// Machines that wait with a raised hand: one voice after another comes in out of the dark and is kept. Nothing answers.
Sound cyber_legend_bed() {
    constexpr double LENGTH = 24;
    const Loop loop{LENGTH};
    const Sound core = make(LENGTH, [&](double t) {
        return sine(loop.whole(D2) * t) * (0.5 + 0.3 * loop.slow(2, t, 0)) + sine(loop.whole(D2 + 0.5) * t) * 0.35
             + sine(loop.whole(E3) * t) * 0.10 * loop.slow(3, t, 0.4) + sine(loop.whole(A2) * t) * 0.25 * loop.slow(1, t, 0.2);
    });
    const Sound voices = together({{1.0, 0.30, lamp(D3, 5, 2.4)}, {5.2, 0.24, lamp(E3, 5, 2.4)}, {9.6, 0.22, lamp(B3, 5, 2.4)},
                                   {13.8, 0.26, lamp(A2, 6, 2.8)}, {18.4, 0.20, lamp(E4, 5, 2.4)}});
    const Sound knocks = together({{3.4, 0.35, wood(D3, 0.3)}, {3.9, 0.25, wood(D3, 0.3)}, {11.7, 0.3, thump(D2, 0.6)},
                                   {16.5, 0.3, wood(E3, 0.3)}, {17.0, 0.2, wood(E3, 0.3)}, {22.6, 0.25, thump(D2, 0.6)}});
    return fold(together({{0, 0.16, core}, {0, 1.1, room(low_pass(voices, 1200), 0.6, 1.6)},
                          {0, 0.45, room(low_pass(knocks, 900), 0.9, 1.8)}}), LENGTH);
}


// --- The list ---

struct Recipe {
    const char* file;
    Sound (*sound)();
};

constexpr Recipe EFFECTS[] = {
    {"audio/sfx/ui_confirm", ui_confirm},
    {"audio/sfx/ui_close", ui_close},
    {"audio/sfx/ui_decline", ui_decline},
    {"audio/sfx/tab_switch", tab_switch},
    {"audio/sfx/scroll_soft", scroll_soft},
    {"audio/sfx/construction_chime", construction_chime},
    {"audio/sfx/research_chime", research_chime},
    {"audio/sfx/timer_complete", timer_complete},
    {"audio/sfx/resource_credit", resource_credit},
    {"audio/sfx/harvest_credit", harvest_credit},
    {"audio/sfx/choice_resolved", choice_resolved},
    {"audio/sfx/repair_dispatch_soft", repair_dispatch_soft},
    {"audio/sfx/vessa_departure", vessa_departure},
    {"audio/sfx/major_discovery", major_discovery},
    {"audio/sfx/surface_victory", surface_victory},
    {"audio/sfx/evacuation_soft", evacuation_soft},
    {"audio/sfx/probe_lost_soft", probe_lost_soft},
    {"audio/sfx/shield_hold", shield_hold},
    {"audio/sfx/attack_warning", attack_warning},

    {"planetary_ops/art/audio/order", order},
    {"planetary_ops/art/audio/nav-lock", nav_lock},
    {"planetary_ops/art/audio/cargo-latch", cargo_latch},
    {"planetary_ops/art/audio/drive-online", drive_online},
    {"planetary_ops/art/audio/shot", shot},
    {"planetary_ops/art/audio/shot-soft", shot_soft},
    {"planetary_ops/art/audio/support-shot", support_shot},
    {"planetary_ops/art/audio/hit", hit},
    {"planetary_ops/art/audio/construction", construction},
    {"planetary_ops/art/audio/destruction", destruction},
    {"planetary_ops/art/audio/warning", warning},
    {"planetary_ops/art/audio/drone-launch", drone_launch},
    {"planetary_ops/art/audio/drone-dock", drone_dock},
    {"planetary_ops/art/01-deployment", deployment},
    {"planetary_ops/art/02-harvester-delivery", harvester_delivery},
    {"planetary_ops/art/03-relay-secured", relay_secured},
};

constexpr Recipe LOOPS[] = {
    {"audio/sfx/bridge_ambience", bridge_ambience},
    {"audio/sfx/cyber_legend_bed", cyber_legend_bed},
};

// Short sounds are weighed over a fifth of a second, about as long as an ear collects them.
constexpr double EFFECT_LOUDNESS = -21, EFFECT_STRETCH = 0.2, LOOP_LOUDNESS = -27;
constexpr int LOOP_STEP = 4;                           // hums have nothing to lose above 5 kHz

int main(int count, char** arguments) {
    if (count != 2) return std::puts("recipes ASSETS: writes every effect below the folder ASSETS"), 1;
    const auto file = [&](const Recipe& recipe) { return std::string(arguments[1]) + "/" + recipe.file + ".wav"; };
    bool written = true;
    for (const Recipe& recipe : EFFECTS)
        written &= write_file(file(recipe), level(trim(recipe.sound()), EFFECT_LOUDNESS, EFFECT_STRETCH));
    for (const Recipe& recipe : LOOPS) {
        const Sound loop = recipe.sound();
        written &= write_file(file(recipe), level(loop, LOOP_LOUDNESS, seconds(loop)), LOOP_STEP);
    }
    return written ? 0 : 1;
}
