#include "tests/rules/profile/LocalServer.h"

#include <algorithm>
#include <arpa/inet.h>
#include <chrono>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

size_t length_of(const std::string& text) {
    const size_t head = text.find("\r\n\r\n"), named = text.find("Content-Length: ");
    if (head == text.npos) return text.npos;
    return head + 4 + (named < head ? size_t(std::atoi(text.c_str() + named + 16)) : 0);
}

std::string read_request(int connection) {
    std::string text;
    char part[4096];
    while (text.size() < length_of(text)) {
        const ssize_t got = read(connection, part, sizeof part);
        if (got <= 0) break;
        text.append(part, size_t(got));
    }
    return text;
}

}


std::string LocalServer::Asked::header(const std::string& name) const {
    const size_t at = head.find("\r\n" + name + ": ");
    if (at == head.npos) return {};
    const size_t from = at + name.size() + 4;
    return head.substr(from, head.find("\r\n", from) - from);
}

LocalServer::LocalServer(Play play) : play_(std::move(play)) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    socket_ = socket(AF_INET, SOCK_STREAM, 0);
    bind(socket_, reinterpret_cast<sockaddr*>(&place), size);
    listen(socket_, 16);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&place), &size);
    port_ = ntohs(place.sin_port);
    thread_ = std::thread([this] { serve(); });
}

LocalServer::~LocalServer() {
    ending_ = true;
    thread_.join();
    for (std::thread& one : answering_) one.join();
    close(socket_);
}

std::string LocalServer::address() const { return "http://127.0.0.1:" + std::to_string(port_); }

std::vector<LocalServer::Asked> LocalServer::asked() {
    std::lock_guard lock(meeting_);
    return asked_;
}

int64_t LocalServer::count(const std::string& path) {
    const std::vector<Asked> all = asked();
    return std::count_if(all.begin(), all.end(), [&](const Asked& one) { return one.path == path; });
}

void LocalServer::serve() {
    while (!ending_) {
        pollfd waits{socket_, POLLIN, 0};
        if (poll(&waits, 1, 10) <= 0) continue;
        const int connection = accept(socket_, nullptr, nullptr);
        answering_.emplace_back([this, connection] { answer(connection); });
    }
}

void LocalServer::answer(int connection) {
    const std::string text = read_request(connection);
    const size_t end = std::min(text.find("\r\n\r\n"), text.size()), from = text.find(' ') + 1;
    const Asked asked{text.substr(from, text.find(' ', from) - from), text.substr(0, end + 2), text.substr(std::min(end + 4, text.size()))};
    Reply reply;
    {
        std::lock_guard lock(meeting_);
        asked_.push_back(asked);
        reply = play_(asked);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(reply.milliseconds));
    const std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " X\r\nConnection: close\r\n" + reply.headers +
                             "Content-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n";
    const std::string all = reply.hang_up ? head : head + reply.body;
    send(connection, all.data(), all.size(), MSG_NOSIGNAL);
    close(connection);
}
