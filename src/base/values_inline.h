// Storage of values, and those of their functions that have to be inlined. Included by values.h only.
//
// Handle -> node -> block. The node stays while the block grows, so handles stay valid. All that is missing is one
// shared, empty, frozen node, so that no reader asks for null. Counts are not atomic: values belong to one thread.
#pragma once
#include <cstring>
#include <new>

namespace detail {

// The last byte of a value; below 16 it is a short text.
enum Tag : unsigned char { NIL = 0x10, FLAG, WHOLE, REAL, LONG_TEXT = 0x80, LIST, RECORD };

struct Letters {
    uint32_t handles, size;
    char chars[1];   // and as many more as it takes, with a zero at the end
};

struct Entry {
    Text name;
    Value value;
};

// One stretch of memory: this, the entries or items, and for large records an index of positions. A loop holds its
// block, so whoever writes meanwhile copies it first.
struct Block {
    uint32_t holders, size, capacity;
    uint32_t mask;   // places in the index less one; 0 without an index

    template <class Item> Item* contents() { return reinterpret_cast<Item*>(this + 1); }
    Entry* entries() { return contents<Entry>(); }
    Value* items() { return contents<Value>(); }
    uint32_t* index() { return reinterpret_cast<uint32_t*>(entries() + capacity); }
};

struct Node {
    uint32_t handles;
    bool is_list, frozen;
    Block* block;
};

extern Node no_record, no_list;

Node* new_node(bool is_list);   // which no handle counts yet
void destroy(Node* node);
void let_go(Block* block, bool is_list);
Entry* find(Block* block, Key name);
int64_t cut(double real);


struct Seen {
    const Text& name;
    const Value& value;
};

inline Seen seen(const Entry& entry) { return {entry.name, entry.value}; }
inline const Value& seen(const Value& item) { return item; }

// Holds the block, and so what was there when the loop began.
template <class Item> class Cursor {
public:
    explicit Cursor(Block* block) : block_(block), at_(block->contents<Item>()), end_(at_ + block->size) {
        ++block_->holders;
    }
    Cursor(const Cursor&) = delete;
    ~Cursor() { let_go(block_, std::same_as<Item, Value>); }

    decltype(auto) operator*() const { return seen(*at_); }
    void operator++() { ++at_; }
    bool operator!=(End) const { return at_ != end_; }

private:
    Block* block_;
    const Item *at_, *end_;
};


// Up to 15 bytes as two words, with 15 less their number in the last byte: equal short texts have equal words. Read by
// overlapping loads, since copying into a cleared buffer more than doubles the time of a lookup.
struct Words {
    uint64_t low, high;
};

inline uint64_t load(const char* at, size_t size) {
    if (size >= 8) {
        uint64_t word;
        std::memcpy(&word, at, 8);
        return word;
    }
    if (size >= 4) {
        uint32_t head, tail;
        std::memcpy(&head, at, 4);
        std::memcpy(&tail, at + size - 4, 4);
        return head | uint64_t(tail) << (size - 4) * 8;
    }
    if (size == 0) return 0;
    auto byte = [&](size_t i) { return uint64_t((unsigned char)at[i]) << i * 8; };
    return byte(0) | byte(size / 2) | byte(size - 1);
}

inline Words pack(std::string_view text) {
    uint64_t length = uint64_t(15 - text.size()) << 56;
    if (text.size() <= 8) return {load(text.data(), text.size()), length};

    uint64_t tail = load(text.data() + text.size() - 8, 8);
    return {load(text.data(), 8), tail >> (16 - text.size()) * 8 | length};
}

inline Words words_of(const void* text) {
    Words words;
    std::memcpy(&words, text, 16);
    return words;
}

inline bool same(Words a, Words b) {
    return ((a.low ^ b.low) | (a.high ^ b.high)) == 0;
}

}


inline Key::Key(std::string_view text) {
    if (text.size() <= 15) {
        auto words = detail::pack(text);
        low_ = words.low;
        high_ = words.high;
    } else {
        low_ = reinterpret_cast<uintptr_t>(text.data());
        high_ = text.size() | uint64_t(detail::LONG_TEXT) << 56;
    }
}

inline Key::Key(const Text& text) {
    if (text.is_long()) *this = Key(text.view());
    else std::memcpy(this, text.bytes_, 16);
}

inline bool Key::is_short() const {
    return high_ >> 56 < 16;
}

inline std::string_view Key::view() const {
    if (is_short()) return {reinterpret_cast<const char*>(this), size_t(15 - (high_ >> 56))};
    return {reinterpret_cast<const char*>(uintptr_t(low_)), size_t(high_ & 0xFFFFFFFF)};
}

inline bool Key::matches(const Text& name) const {
    if (is_short()) return detail::same(detail::words_of(&name), {low_, high_});
    return name.is_long() && name.view() == view();
}


inline Text::Text() : bytes_{} {
    bytes_[15] = 15;
}

inline Text::Text(std::string_view text) {
    if (text.size() > 15) {
        keep_long(text);
        return;
    }
    auto words = detail::pack(text);
    std::memcpy(bytes_, &words, 16);
}

inline Text::Text(const Text& other) {
    std::memcpy(bytes_, other.bytes_, 16);
    if (is_long()) ++letters()->handles;
}

inline Text::Text(Text&& other) noexcept {
    std::memcpy(bytes_, other.bytes_, 16);
    new (&other) Text;
}

inline Text& Text::operator=(Text other) noexcept {
    auto words = detail::words_of(bytes_);
    std::memcpy(bytes_, other.bytes_, 16);
    std::memcpy(other.bytes_, &words, 16);
    return *this;
}

inline Text::~Text() {
    if (is_long()) release();
}

inline bool Text::is_long() const {
    return (unsigned char)bytes_[15] == detail::LONG_TEXT;
}

inline detail::Letters* Text::letters() const {
    detail::Letters* address;
    std::memcpy(&address, bytes_, sizeof address);
    return address;
}

inline std::string_view Text::view() const {
    if (is_long()) return {letters()->chars, letters()->size};
    return {bytes_, size_t(15 - bytes_[15])};
}

inline bool Text::empty() const {
    return bytes_[15] == 15;
}

inline bool operator==(const Text& a, const Text& b) {
    if (detail::same(detail::words_of(&a), detail::words_of(&b))) return true;
    return a.is_long() && b.is_long() && a.view() == b.view();
}


inline unsigned char Value::tag() const {
    return reinterpret_cast<const unsigned char*>(this)[15];
}

inline void Value::set_tag(unsigned char tag) {
    reinterpret_cast<unsigned char*>(this)[15] = tag;
}

inline bool Value::is_counted() const {
    return tag() >= detail::LONG_TEXT;
}

inline Value::Value() : whole_(0) {
    set_tag(detail::NIL);
}

template <std::same_as<bool> Flag> Value::Value(Flag flag) : whole_(flag) {
    set_tag(detail::FLAG);
}

template <std::integral Whole> requires(!std::same_as<Whole, bool>) Value::Value(Whole whole) : whole_(int64_t(whole)) {
    set_tag(detail::WHOLE);
}

template <std::floating_point Real> Value::Value(Real real) : real_(real) {
    set_tag(detail::REAL);
}

inline Value::Value(Text text) : text_(std::move(text)) {}

inline Value::Value(const Value& other) {
    std::memcpy((void*)this, &other, 16);
    if (is_counted()) hold();
}

inline Value::Value(Value&& other) noexcept {
    std::memcpy((void*)this, &other, 16);
    other.set_tag(detail::NIL);
}

inline Value& Value::operator=(Value other) noexcept {
    auto words = detail::words_of(this);
    std::memcpy((void*)this, &other, 16);
    std::memcpy((void*)&other, &words, 16);
    return *this;
}

inline Value::~Value() {
    if (is_counted()) drop();
}

inline bool Value::is_number() const {
    return tag() == detail::WHOLE || tag() == detail::REAL;
}

inline bool Value::is_text() const {
    return tag() < 16 || tag() == detail::LONG_TEXT;
}

inline bool Value::flag(bool otherwise) const {
    return tag() == detail::FLAG ? whole_ != 0 : otherwise;
}

inline int64_t Value::whole(int64_t otherwise) const {
    if (tag() == detail::WHOLE) return whole_;
    return tag() == detail::REAL ? detail::cut(real_) : otherwise;
}

inline Text Value::text(const Text& otherwise) const {
    return is_text() ? text_ : otherwise;
}

inline std::string_view Value::view() const {
    return is_text() ? text_.view() : std::string_view();
}


inline detail::Shared::Shared(Node* node) : node_(node) {
    ++node_->handles;
}

inline detail::Shared::Shared(const Shared& other) : Shared(other.node_) {}

inline detail::Shared::Shared(Shared&& other) noexcept : Shared(other.node_->is_list ? &no_list : &no_record) {
    std::swap(node_, other.node_);
}

inline detail::Shared& detail::Shared::operator=(const Shared& other) {
    return *this = Shared(other);
}

inline detail::Shared& detail::Shared::operator=(Shared&& other) noexcept {
    Shared taken(std::move(other));
    std::swap(node_, taken.node_);
    return *this;
}

inline detail::Shared::~Shared() {
    if (--node_->handles == 0) destroy(node_);
}

inline bool detail::Shared::missing() const {
    return node_ == &no_record || node_ == &no_list;
}

inline size_t detail::Shared::size() const {
    return node_->block->size;
}


inline Record::Record() : Shared(detail::new_node(false)) {}

inline Text Record::first() const {
    return empty() ? Text() : node_->block->entries()->name;
}

inline detail::Entry* Record::find(Key name) const {
    return detail::find(node_->block, name);
}

inline Value Record::get(Key name) const {
    auto* entry = find(name);
    return entry ? entry->value : Value();
}

inline bool Record::flag(Key name, bool otherwise) const {
    auto* entry = find(name);
    return entry ? entry->value.flag(otherwise) : otherwise;
}

inline int64_t Record::whole(Key name, int64_t otherwise) const {
    auto* entry = find(name);
    return entry ? entry->value.whole(otherwise) : otherwise;
}

inline double Record::real(Key name, double otherwise) const {
    auto* entry = find(name);
    return entry ? entry->value.real(otherwise) : otherwise;
}

inline Text Record::text(Key name, const Text& otherwise) const {
    auto* entry = find(name);
    return entry ? entry->value.text(otherwise) : otherwise;
}

inline detail::Cursor<detail::Entry> Record::begin() const {
    return detail::Cursor<detail::Entry>(node_->block);
}


inline List::List() : Shared(detail::new_node(true)) {}

template <class... Items> List List::of(Items&&... items) {
    List list;
    (list.append(Value(std::forward<Items>(items))), ...);
    return list;
}

inline Value List::at(int64_t index) const {
    return index >= 0 && index < int64_t(size()) ? node_->block->items()[index] : Value();
}

inline detail::Cursor<Value> List::begin() const {
    return detail::Cursor<Value>(node_->block);
}
