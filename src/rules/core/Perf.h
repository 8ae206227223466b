// How hard the program works: 60 frames a second in front, 5 and only on change behind other windows.
#pragma once

namespace Perf {

constexpr int FOREGROUND_FPS = 60;
constexpr int BACKGROUND_FPS = 5;

void foreground();
void background();
bool is_background();                      // animated views rest

void set_lite(bool lite);
bool is_lite();                            // fewer drawn layers

}
