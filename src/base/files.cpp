#include "base/files.h"

#include "base/log.h"
#include "base/worker.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <set>
#include <thread>
#include <unordered_map>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

bool safe_path(std::string_view path) {
    if (path.empty() || path[0] == '/' || path.find('\\') != path.npos) return false;
    if (path.size() > 1 && path[1] == ':') return false;   // a drive
    auto is_control = [](char c) { return (unsigned char)c < 0x20 || c == 0x7F; };
    if (std::any_of(path.begin(), path.end(), is_control)) return false;

    for (size_t at = 0; at <= path.size();) {
        size_t end = std::min(path.find('/', at), path.size());
        if (path.substr(at, end - at) == "..") return false;
        at = end + 1;
    }
    return true;
}


namespace {

bool refused(std::string_view path) {
    if (safe_path(path)) return false;
    log_error_once(Text("refused path: ") + path);
    return true;
}

std::string joined(const std::string& folder, std::string_view file) {
    return file.empty() ? folder : folder + "/" + std::string(file);
}

std::optional<std::string> read_whole_file(const std::string& path) {
    constexpr uintmax_t LARGEST = 1 << 28;             // beyond any file of the game: a damaged disk may name any size
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return {};
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return {};

    const auto size = fs::file_size(path, error);
    const bool sound = !error && size <= LARGEST;
    std::string content(sound ? size_t(size) : 0, '\0');
    const bool whole = sound && std::fread(content.data(), 1, content.size(), file) == content.size();
    std::fclose(file);
    if (!whole) return {};
    return content;
}

int64_t size_of(const std::string& path) {
    std::error_code error;
    auto size = fs::file_size(path, error);
    return error ? -1 : int64_t(size);
}

bool write_whole_file(const std::string& path, std::string_view content, bool to_disk) {
    std::FILE* file = std::fopen(path.c_str(), "wb");
    if (!file) return false;
    bool written = std::fwrite(content.data(), 1, content.size(), file) == content.size() && std::fflush(file) == 0;
    if (written && to_disk) written = fsync(fileno(file)) == 0;
    return std::fclose(file) == 0 && written;
}

void add_names(const std::string& folder, std::set<Text>& names) {
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
        names.insert(at->path().filename().string());
}

}


namespace packaged {

namespace {

struct Layer {
    std::string folder, only_below;

    bool covers(std::string_view file) const {
        return only_below.empty() || file == only_below || file.starts_with(only_below + "/");
    }
};

struct Package {
    std::vector<Layer> layers{{".", ""}};                 // the last one wins
    std::unordered_map<std::string, std::string, NameHash> found;   // where a file lies; empty: nowhere
};

Package& package() {
    static auto& all = *new Package;
    return all;
}

std::string search(std::string_view file) {
    auto& layers = package().layers;
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        std::string path = joined(layer->folder, file);
        std::error_code error;
        if (layer->covers(file) && fs::exists(path, error)) return path;
    }
    return {};
}

}


void set_root(const std::string& folder) {
    package().layers[0].folder = folder;
    package().found.clear();
}


void mount(const std::string& folder, std::string_view only_below) {
    if (only_below.ends_with('/')) only_below.remove_suffix(1);
    package().layers.push_back({folder, std::string(only_below)});
    package().found.clear();
}


std::string path(std::string_view file) {
    if (refused(file)) return {};
    auto [known, is_new] = package().found.try_emplace(std::string(file));
    if (is_new) known->second = search(file);
    return known->second;
}


bool exists(std::string_view file) {
    return !path(file).empty();
}


std::optional<std::string> read(std::string_view file) {
    std::string at = path(file);
    if (at.empty()) return {};
    return read_whole_file(at);
}


int64_t size(std::string_view file) {
    return size_of(path(file));
}


std::shared_ptr<const std::string_view> view(std::string_view file) {
    int64_t bytes = size(file);
    int source = bytes > 0 ? open(path(file).c_str(), O_RDONLY) : -1;
    if (source < 0) return {};

    void* start = mmap(nullptr, size_t(bytes), PROT_READ, MAP_PRIVATE, source, 0);
    close(source);
    if (start == MAP_FAILED) return {};
    return {new std::string_view(static_cast<char*>(start), size_t(bytes)), [](const std::string_view* content) {
        munmap(const_cast<char*>(content->data()), content->size());
        delete content;
    }};
}


std::vector<Text> list(std::string_view folder) {
    if (!folder.empty() && refused(folder)) return {};
    std::set<Text> names;
    for (const Layer& layer : package().layers)
        if (layer.covers(folder)) add_names(joined(layer.folder, folder), names);
    return {names.begin(), names.end()};
}

}


namespace user {

void (*after_write)() = [] {};

namespace {

constexpr const char* CLAIM = "playing.lock";
constexpr int TRIES = 3;                               // a disk that is busy or waking up often reads at the second
constexpr std::chrono::milliseconds PAUSE(10);

std::string& root_folder() {
    static auto& folder = *new std::string("user");
    return folder;
}

std::string full(std::string_view file) {
    return joined(root_folder(), file);
}

// A link stays one, and what it points to is replaced.
std::string target_of(std::string_view file) {
    std::error_code error;
    const std::string target = fs::weakly_canonical(full(file), error);
    return error ? full(file) : target;
}

bool changed(bool done) {
    if (done) after_write();
    return done;
}

bool make_parent(std::string_view file) {
    std::error_code error;
    fs::create_directories(fs::path(full(file)).parent_path(), error);
    return !error;
}

bool may_write(std::string_view file) {
    return !refused(file) && !user::taken_over();
}

// The open file that stands for our claim to the folder, and whether it is still the one that lies there.
int claim_file = -1;

bool lies_there(int file) {
    struct stat ours, there;
    if (fstat(file, &ours) != 0 || stat(full(CLAIM).c_str(), &there) != 0) return true;
    return ours.st_ino == there.st_ino && ours.st_dev == there.st_dev;
}

bool flush(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY);
    if (file < 0) return false;
    const bool done = fsync(file) == 0;
    close(file);
    return done;
}

void flush_folder(const std::string& path) { flush(fs::path(path).parent_path()); }

// Brings what was written to the disk, one file after the other, while the program goes on.
class Flusher {
public:
    void add(const std::string& path) {
        {
            std::lock_guard lock(meeting_);
            waiting_.push_back(path);
            if (waiting_.size() > 1) return;           // the thread comes to it
        }
        if (!worker_.start([this] { work(); })) work();
    }

    void finish() { worker_.join(); }                  // it ends when nothing waits

    bool has(const std::string& path) {
        std::lock_guard lock(meeting_);
        return std::find(waiting_.begin(), waiting_.end(), path) != waiting_.end();
    }

    bool failed(const std::string& path) {             // since the last question
        std::lock_guard lock(meeting_);
        return failed_.erase(path) > 0;
    }

private:
    void work() {
        std::unique_lock lock(meeting_);
        while (!waiting_.empty()) {
            const std::string path = waiting_.front();
            lock.unlock();
            const bool done = flush(path);
            flush_folder(path);
            lock.lock();
            if (!done) failed_.insert(path);
            waiting_.erase(waiting_.begin());
        }
    }

    std::mutex meeting_;                               // the threads share what follows
    std::vector<std::string> waiting_;                 // the first is being flushed
    std::set<std::string> failed_;
    Worker worker_;                                    // the last one: it needs all others
};

Flusher& flusher() {
    static Flusher one;
    return one;
}

// The old file stays in its place meanwhile, so that there is always one of them. Where a disk knows no links it moves: a copy,
// as for another disk, has to be flushed first. While the old file isn't on the disk yet, the backup stays that is.
bool keep_as(const std::string& path, const std::string& backup) {
    std::error_code error;
    if (flusher().has(path) && fs::exists(backup, error)) return true;

    std::string fresh = backup + ".tmp";
    fs::remove(fresh, error);
    fs::create_hard_link(path, fresh, error);
    if (error == std::errc::cross_device_link && fs::copy_file(path, fresh, error) && !flush(fresh)) return false;
    fs::rename(error ? path : fresh, backup, error);
    return !error || error == std::errc::no_such_file_or_directory;        // there was none yet
}

}


void set_root(const std::string& folder) {
    flusher().finish();                                // a file of the same name may still be on its way to the other one
    root_folder() = folder;
}


const std::string& root() {
    return root_folder();
}


// A folder that can't be written to needs no claim: nobody can harm anybody's game there.
bool claim(bool by_force) {
    if (claim_file >= 0 && !taken_over()) return true;
    if (!make_parent(CLAIM)) return true;
    std::error_code error;
    if (by_force) fs::remove(full(CLAIM), error);
    const int file = open(full(CLAIM).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return true;
    if (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(file);
        return false;
    }
    if (claim_file >= 0) close(claim_file);
    claim_file = file;
    return true;
}


bool taken_over() {
    return claim_file >= 0 && !lies_there(claim_file);
}


bool exists(std::string_view file) {
    std::error_code error;
    return !refused(file) && fs::symlink_status(full(file), error).type() != fs::file_type::not_found;
}


std::optional<std::string> read(std::string_view file) {
    if (refused(file)) return {};
    for (int tries = 1;; ++tries) {
        auto content = read_whole_file(full(file));
        if (content || tries == TRIES || !exists(file)) return content;
        std::this_thread::sleep_for(PAUSE);
    }
}


int64_t size(std::string_view file) {
    return refused(file) ? -1 : size_of(full(file));
}


bool write(std::string_view file, std::string_view content) {
    return may_write(file) && make_parent(file) && changed(write_whole_file(full(file), content, false));
}


bool remove(std::string_view file) {
    std::error_code error;
    return may_write(file) && changed(fs::remove(full(file), error) && !error);
}


bool rename(std::string_view from, std::string_view to) {
    if (refused(from) || !may_write(to) || !make_parent(to)) return false;
    std::error_code error;
    fs::rename(full(from), full(to), error);
    return changed(!error);
}


std::vector<Text> list(std::string_view folder) {
    if (!folder.empty() && refused(folder)) return {};
    std::set<Text> names;
    add_names(full(folder), names);
    return {names.begin(), names.end()};
}


bool make_folder(std::string_view folder) {
    if (!may_write(folder)) return false;
    std::error_code error;
    fs::create_directories(full(folder), error);
    return changed(!error);
}


bool write_safely(std::string_view file, std::string_view content, std::string_view backup, Flush flush) {
    if (!may_write(file) || (!backup.empty() && refused(backup)) || !make_parent(file)) return false;

    const std::string target = target_of(file), fresh = target + ".tmp";
    if (flusher().failed(target)) flush = Flush::Now;  // the disk is not to be trusted: this time it has to say so
    if (flush == Flush::Now) flusher().finish();

    std::error_code error;
    bool done = write_whole_file(fresh, content, flush == Flush::Now) && read_whole_file(fresh) == content &&
                (backup.empty() || keep_as(target, full(backup)));
    if (done) fs::rename(fresh, target, error);
    if (!done || error) {
        fs::remove(fresh, error);
        return false;
    }
    if (flush == Flush::Now) flush_folder(target);
    else flusher().add(target);
    return changed(true);
}


bool flushed(std::string_view file) { return !flusher().has(target_of(file)); }

}
