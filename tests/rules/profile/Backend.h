// A player with a backend on this machine.
#pragma once
#include "base/catalogue.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/http.h"
#include "rules/core/Perf.h"
#include "rules/profile/Net.h"
#include "tests/rules/profile/LocalServer.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

struct Backend : testing::Test {
    using Reply = LocalServer::Reply;
    using Asked = LocalServer::Asked;

    static constexpr const char* SESSION = R"({"access_token":"secret-1","refresh_token":"secret-2","expires_in":3600})";
    static constexpr const char* PROFILE = R"({"ok":true,"unread":3,"requests":1})";

    std::function<Reply(const Asked&)> play = [](const Asked&) { return Reply(); };
    std::unique_ptr<LocalServer> server;

    void SetUp() override {
        http::trusts_this_machine = true;
        server = std::make_unique<LocalServer>([this](const Asked& asked) {
            if (asked.path == "/session" && !own_session) return Reply{200, SESSION};
            return play(asked);
        });
        package(server->address());
        wall::pretend(1'800'000'000);
        Perf::background();                            // the service rests, and the calls are the test's own
        Net::client::set_opt_in(true);
    }

    void TearDown() override {
        server.reset();                                // it may still be answering, with what the test is about to destroy
        Net::client::set_opt_in(false);
        Perf::foreground();
        http::trusts_this_machine = false;
    }

    static void package(const std::string& address) {
        user::write("pack/data/backend.json", write_json(Record{{"address", address}, {"key", "public"}}));
        packaged::mount(user::root() + "/pack", "data");
        reset_catalogues();
    }

    // Time stands still while a call is out, however slow this machine is.
    static void pass(double seconds, const std::function<bool()>& enough = [] { return false; }) {
        for (double passed = 0; passed < seconds && !enough(); passed += 0.25) {
            wall::advance(0.25);
            Net::step();
            while (http::deliver() > 0) std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }

    static Record call(const Text& name, const Record& parameters = {}) {
        Record result = Value().record();
        Net::client::rpc_call(name, parameters, [&](const Record& came) { result = came; });
        pass(1000, [&] { return !result.missing(); });
        return result;
    }

    bool own_session = false;                          // the test plays it, too
};
