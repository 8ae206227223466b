// The game as a late player has it, saved and taken up again.
#pragma once
#include "platform/input/Robot.h"
#include "screens/main/MainScreen.h"

#include <filesystem>

struct Running {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "vantor-vessa-running-bench";
    Stage stage;
    Robot robot{stage};
    MainScreen* main = nullptr;

    Running();
    ~Running();

    void open();
};

double processor_seconds();                            // of all threads
