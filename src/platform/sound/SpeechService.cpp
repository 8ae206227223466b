#ifndef __EMSCRIPTEN__
#include "platform/sound/SpeechService.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

extern char** environ;

namespace {

constexpr std::chrono::milliseconds BETWEEN_TRIES{50};
constexpr int TRIES = 400;
constexpr const char* ALONE_SECONDS = "5";             // it then ends by itself, should the game have crashed

// Nobody else may enter it. Empty if there can be none.
std::string private_folder() {
    const char* own = std::getenv("XDG_RUNTIME_DIR");
    std::string folder = std::string(own && *own ? own : "/tmp") + "/vantor-vessa-XXXXXX";
    return ::mkdtemp(folder.data()) ? folder : std::string();
}

std::string socket_in(const std::string& folder) { return folder + "/speech"; }

}


SpeechService::SpeechService(std::string program) : program_(std::move(program)) { worker_.start([this] { work(); }); }

SpeechService::~SpeechService() {
    {
        std::lock_guard lock(meeting_);
        ending_ = true;
        if (process_) ::kill(-process_, SIGKILL);      // with its modules. The connection ends, and so does each wait for it.
    }
    news_.notify_all();
    worker_.join();
    if (process_) ::waitpid(process_, nullptr, 0);
}

std::vector<std::string> SpeechService::voices(std::string_view language) {
    std::lock_guard lock(meeting_);
    return SpeechTalk::fitting(voices_, language);
}

void SpeechService::speak(SpokenText spoken) { give(std::move(spoken)); }

void SpeechService::stop() { give({}); }

void SpeechService::give(std::optional<SpokenText> spoken) {
    {
        std::lock_guard lock(meeting_);
        spoken_ = std::move(spoken);
        changed_ = true;
    }
    news_.notify_all();
}

// --- in the thread

void SpeechService::work() {
    const std::string folder = private_folder();
    if (folder.empty()) return;
    start(folder);
    const int connection = connect(folder);
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);      // a connection needs it no longer
    if (connection < 0) return;

    SpeechTalk talk(connection);
    std::vector<SystemVoice> found = talk.voices();
    std::unique_lock lock(meeting_);
    voices_ = std::move(found);
    while (true) {
        news_.wait(lock, [this] { return changed_ || ending_; });
        if (ending_) return;
        changed_ = false;
        const std::optional<SpokenText> spoken = std::exchange(spoken_, {});
        lock.unlock();
        talk.stop();
        if (spoken) talk.speak(*spoken);
        lock.lock();
    }
}

// In a group of its own, to be ended whole, and with none of the game's files.
void SpeechService::start(const std::string& folder) {
    const std::string socket = socket_in(folder), note = folder + "/process";
    const char* arguments[] = {
        program_.c_str(), "--run-single", "--communication-method", "unix_socket", "--socket-path", socket.c_str(),
        "--pid-file", note.c_str(), "--log-dir", folder.c_str(), "--log-level", "1", "--timeout", ALONE_SECONDS, nullptr};
    posix_spawn_file_actions_t files;
    ::posix_spawn_file_actions_init(&files);
    for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        ::posix_spawn_file_actions_addopen(&files, stream, "/dev/null", O_RDWR, 0);
    ::posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t manner;
    ::posix_spawnattr_init(&manner);
    ::posix_spawnattr_setflags(&manner, POSIX_SPAWN_SETPGROUP);
    {
        std::lock_guard lock(meeting_);
        pid_t process = 0;
        if (!ending_ && ::posix_spawnp(&process, program_.c_str(), &files, &manner, const_cast<char**>(arguments), environ) == 0)
            process_ = process;
    }
    ::posix_spawnattr_destroy(&manner);
    ::posix_spawn_file_actions_destroy(&files);
}

// It listens once its modules stand. Less than 0 if it never does.
int SpeechService::connect(const std::string& folder) {
    sockaddr_un address{AF_UNIX, {}};
    const std::string path = socket_in(folder);
    if (path.size() >= sizeof address.sun_path) return -1;
    std::memcpy(address.sun_path, path.c_str(), path.size());

    const int connection = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::unique_lock lock(meeting_);
    for (int tries = 0; process_ && !ending_ && tries < TRIES; ++tries) {
        if (::connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) return connection;
        siginfo_t ended{};
        ::waitid(P_PID, id_t(process_), &ended, WEXITED | WNOHANG | WNOWAIT);
        if (ended.si_pid) break;
        news_.wait_for(lock, BETWEEN_TRIES, [this] { return ending_; });
    }
    ::close(connection);
    return -1;
}
#endif
