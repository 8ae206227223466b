// A backend on this machine that says what a test wants it to say.
#pragma once
#include "base/values.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class LocalServer {
public:
    struct Asked {
        std::string path, head, body;
        std::string header(const std::string& name) const;
    };
    struct Reply {
        int status = 200;
        std::string body = "{}", headers = {};
        int milliseconds = 0;                          // before it answers
        bool hang_up = false;                          // in the middle of the answer
    };
    using Play = std::function<Reply(const Asked&)>;   // runs in another thread, one call at a time

    explicit LocalServer(Play play);
    ~LocalServer();

    std::string address() const;
    std::vector<Asked> asked();
    int64_t count(const std::string& path);

private:
    void serve();
    void answer(int connection);

    Play play_;
    int socket_ = -1, port_ = 0;
    std::atomic<bool> ending_ = false;
    std::mutex meeting_;
    std::vector<Asked> asked_;
    std::vector<std::thread> answering_;
    std::thread thread_;
};
