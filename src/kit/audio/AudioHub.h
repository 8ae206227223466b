// All sound of the game: effects, voices and the background. The main screen starts the hub. Without one, as in tests
// and on a machine that can't play sound, every request is silent, so that nobody has to ask first.
#pragma once
#include "kit/audio/AudioSettings.h"

class Node;

namespace AudioHub {

using namespace AudioSettings;

void start(Node& parent);                              // under a node in the tree; nothing when it runs already
bool can_play();                                       // it runs, sound is on, a browser has seen its first input; not for old news
bool can_speak();                                      // and voices can be heard


void sfx(const Text& id, double gain_db = 0);          // a widget marked `audio_skip` makes no click of its own
void ambience(bool on);                                // the hum of the bridge, wanted from the start
void bed(const Text& file, bool on);                   // another one under it, for a view that has its own
Text sfx_path(const Text& id);


// One line is spoken at a time; see VoiceQueue for who waits and who is cut off.
void voice(const Text& id, int64_t priority = -1, const Text& group = {}, bool force = false);   // force: even if just heard
int64_t voice_priority(const Text& id);
Text voice_path(const Text& id);                       // empty when nobody has recorded it

extern Signal<Text> file_finished;                     // a narration has come to its end by itself
bool play_file(const Text& file);                      // a narration; false when refused
void stop_file();
Text file_playing();                                   // also while a threat interrupts it


void event(const Text& kind);                          // see GameSounds for the kinds
void power_state(bool critical);


// The last 64 that were started.
List played_sfx();
List played_voice();

}
