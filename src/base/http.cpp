#include "base/http.h"

#include <algorithm>
#include <map>
#include <utility>

namespace http {

bool trusts_this_machine = false;

namespace {

using Answer = std::function<void(const Reply&)>;

constexpr size_t LONGEST_REPLY = 2 << 20;              // real ones have well under half of that

struct Arrived {
    int number;
    Reply reply;
};

// Who waits for an answer, by the number of the call.
std::map<int, Answer>& waiting() {
    static std::map<int, Answer> all;
    return all;
}

void send(int number, const Call& call);
std::vector<Arrived> take_arrived();

}


bool is_safe(std::string_view url) {
    if (url.starts_with("https://")) return true;

    constexpr std::string_view HERE = "http://127.0.0.1:";
    if (!trusts_this_machine || !url.starts_with(HERE)) return false;
    url.remove_prefix(HERE.size());
    return url.substr(0, url.find('/')).find_first_not_of("0123456789") == url.npos;
}

void post(Call call, Answer answered) {
    static int last = 0;
    waiting().emplace(++last, std::move(answered));
    if (!is_safe(call.url)) call.url.clear();
    send(last, call);
}

size_t deliver() {
    if (!waiting().empty())
        for (Arrived& arrived : take_arrived())
            if (auto answered = waiting().extract(arrived.number)) answered.mapped()(arrived.reply);
    return waiting().size();
}

}


#ifdef __EMSCRIPTEN__

#include <cstdlib>
#include <emscripten.h>

namespace http {

namespace {

std::vector<Arrived> arrived;

EM_JS(void, fetch_reply, (int number, const char* url, const char* headers, const char* body, double milliseconds, int longest), {
    const patience = new AbortController();
    const timer = setTimeout(() => patience.abort(), milliseconds);
    const lines = UTF8ToString(headers).split("\n").filter(Boolean);
    fetch(UTF8ToString(url), {
        method: "POST", body: UTF8ToString(body), signal: patience.signal,
        headers: lines.map((line) => [line.slice(0, line.indexOf(":")), line.slice(line.indexOf(":") + 1).trim()]),
        cache: "no-store", credentials: "omit", redirect: "error",
    }).then(async (reply) => {
          const parts = [];
          const body = reply.body.getReader();
          for (let left = longest, part = await body.read(); !part.done; part = await body.read()) {
              left -= part.value.length;
              if (left < 0) patience.abort();
              parts.push(part.value);
          }
          return [reply.status, parseInt(reply.headers.get("Retry-After")) || 0, await new Blob(parts).text()];
      })
      .catch(() => [0, 0, ""])
      .then(([status, wait, text]) => {
          clearTimeout(timer);
          const size = lengthBytesUTF8(text) + 1;
          const place = _malloc(size);
          stringToUTF8(text, place, size);
          _http_answered(number, status, wait, place);
      });
});

void send(int number, const Call& call) {
    if (call.url.empty()) return arrived.push_back({number, {}});

    std::string headers = "Content-Type: application/json";
    for (const std::string& header : call.headers) headers += "\n" + header;
    fetch_reply(number, call.url.c_str(), headers.c_str(), call.body.c_str(), call.seconds * 1000, LONGEST_REPLY);
}

std::vector<Arrived> take_arrived() { return std::exchange(arrived, {}); }

}

}

extern "C" EMSCRIPTEN_KEEPALIVE void http_answered(int number, int status, int retry_after, char* body) {
    http::arrived.push_back({number, {status, body, retry_after}});
    std::free(body);
}

#else

#include "base/worker.h"

#include <curl/curl.h>

#include <atomic>
#include <mutex>

namespace http {

namespace {

constexpr long CONNECT_SECONDS = 10;
constexpr int IDLE_MILLISECONDS = 60000;

struct Transfer {
    int number;
    Call call;
    Reply reply;
    curl_slist* headers = nullptr;
};

// Lives from the first call on, in a thread of its own. Both threads meet only at the two lists.
class Courier {
public:
    Courier() : calls_(curl_multi_init()), works_(worker_.start([this] { work(); })) {}

    ~Courier() {
        ending_ = true;
        curl_multi_wakeup(calls_);
        worker_.join();
        curl_multi_cleanup(calls_);
    }

    void send(int number, const Call& call) {
        {
            std::lock_guard lock(meeting_);
            if (!works_) return arrived_.push_back({number, {}});      // as without a connection
            given_.push_back({number, call});
        }
        curl_multi_wakeup(calls_);
    }

    std::vector<Arrived> take_arrived() {
        std::lock_guard lock(meeting_);
        return std::exchange(arrived_, {});
    }

private:
    void work() {
        while (!ending_) {
            begin_given();
            int running = 0, left = 0;
            curl_multi_perform(calls_, &running);
            while (CURLMsg* message = curl_multi_info_read(calls_, &left))
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            curl_multi_poll(calls_, nullptr, 0, IDLE_MILLISECONDS, nullptr);
        }
        for (CURL* handle : std::exchange(under_way_, {})) close(handle);
    }

    void begin_given() {
        std::vector<Transfer> given;
        {
            std::lock_guard lock(meeting_);
            given.swap(given_);
        }
        for (Transfer& transfer : given) begin(new Transfer(std::move(transfer)));
    }

    void begin(Transfer* transfer) {
        const Call& call = transfer->call;
        CURL* handle = curl_easy_init();
        transfer->headers = curl_slist_append(nullptr, "Content-Type: application/json");
        for (const std::string& header : call.headers) transfer->headers = curl_slist_append(transfer->headers, header.c_str());

        curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer);
        curl_easy_setopt(handle, CURLOPT_URL, call.url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, call.url.starts_with("http:") ? "http" : "https");
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->headers);
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(call.body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, call.body.c_str());
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);              // the program doesn't wait for a silent name server
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, CONNECT_SECONDS);
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(call.seconds * 1000));
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* to) {
            std::string& body = static_cast<Transfer*>(to)->reply.body;
            if (body.size() + size > LONGEST_REPLY) return size_t(0);
            body.append(data, size);
            return size;
        });
        under_way_.push_back(handle);
        curl_multi_add_handle(calls_, handle);
    }

    void finish(CURL* handle, CURLcode result) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
        long status = 0;
        curl_off_t retry_after = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(handle, CURLINFO_RETRY_AFTER, &retry_after);
        transfer->reply.status = int(status);
        transfer->reply.retry_after = int(retry_after);
        if (result != CURLE_OK) transfer->reply = {};
        {
            std::lock_guard lock(meeting_);
            arrived_.push_back({transfer->number, std::move(transfer->reply)});
        }
        std::erase(under_way_, handle);
        close(handle);
    }

    void close(CURL* handle) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
        curl_multi_remove_handle(calls_, handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(transfer->headers);
        delete transfer;
    }

    CURLM* calls_;
    std::vector<CURL*> under_way_;         // of the courier's own thread
    std::mutex meeting_;
    std::vector<Transfer> given_;
    std::vector<Arrived> arrived_;
    std::atomic<bool> ending_ = false;
    Worker worker_;                        // needs all before it
    const bool works_;
};

Courier& courier() {
    static Courier one;
    return one;
}

void send(int number, const Call& call) { courier().send(number, call); }

std::vector<Arrived> take_arrived() { return courier().take_arrived(); }

}

}

#endif
