// Values from and to JSON, in one pass through RapidJSON without a tree of its own.
#include "base/log.h"
#include "base/storage.h"
#include "base/text.h"

#include <cmath>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>
#include <rapidjson/writer.h>

using detail::Block;

namespace {

constexpr int DEEPEST = 100;

// Keeps finished values on a stack until their parent closes, which then gets a block of its exact size.
class Builder {
public:
    using Ch = char;

    bool Null() { return put({}); }
    bool Bool(bool flag) { return put(flag); }
    bool Int(int whole) { return put(whole); }
    bool Uint(unsigned whole) { return put(whole); }
    bool Int64(int64_t whole) { return put(whole); }
    bool Uint64(uint64_t whole) { return whole <= INT64_MAX ? put(whole) : put(double(whole)); }
    bool Double(double real) { return put(real); }
    bool RawNumber(const char*, unsigned, bool) { return false; }
    bool String(const char* text, unsigned size, bool) { return put(std::string_view(text, size)); }
    bool Key(const char* text, unsigned size, bool) { return put(std::string_view(text, size)); }
    bool StartObject() { return ++depth_ <= DEEPEST; }
    bool StartArray() { return ++depth_ <= DEEPEST; }

    bool EndObject(unsigned fields) {
        Record record;
        if (fields) detail::replace_block(record.node(), entries(last(2 * fields), fields));
        return close(2 * fields, record);
    }

    bool EndArray(unsigned size) {
        List list;
        if (size) detail::replace_block(list.node(), items(last(size), size));
        return close(size, list);
    }

    Value result() { return std::move(stack_[0]); }

private:
    bool put(Value value) {
        stack_.push_back(std::move(value));
        return true;
    }

    Value* last(size_t count) { return stack_.data() + stack_.size() - count; }

    bool close(size_t inside, Value whole) {
        stack_.resize(stack_.size() - inside);
        --depth_;
        return put(std::move(whole));
    }

    static Block* entries(Value* names_and_values, unsigned count) {
        Block* block = detail::new_entries(count);
        for (Value *at = names_and_values, *end = at + 2 * count; at != end; at += 2) {
            if (auto* known = detail::find(block, at[0].view())) known->value = std::move(at[1]);
            else detail::put(block, at[0].text(), std::move(at[1]));
        }
        return block;
    }

    static Block* items(Value* values, unsigned count) {
        Block* block = detail::new_items(count);
        for (unsigned i = 0; i < count; ++i) detail::put(block, std::move(values[i]));
        return block;
    }

    std::vector<Value> stack_;
    int depth_ = 0;
};

// Only counts how deep it goes.
struct Checker : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Checker> {
    bool StartObject() { return ++depth <= DEEPEST; }
    bool StartArray() { return ++depth <= DEEPEST; }
    bool EndObject(unsigned) { return depth-- > 0; }
    bool EndArray(unsigned) { return depth-- > 0; }
    int depth = 0;
};


using Buffer = rapidjson::StringBuffer;

// Numbers as JSON has them: what is not finite becomes 0.
struct Plain : rapidjson::Writer<Buffer> {
    using Writer::Writer;
    bool Double(double real) {
        odd |= !std::isfinite(real);
        return Writer::Double(std::isfinite(real) ? real : 0);
    }
    bool odd = false;
};

// Whole reals like whole numbers, so that 3 and 3.0 have one text.
struct Canonical : rapidjson::Writer<Buffer> {
    using Writer::Writer;
    bool Double(double real) {
        if (!std::isfinite(real)) return Int(0);
        bool whole = real == std::trunc(real) && std::fabs(real) < 1e15;
        return whole ? Int64(int64_t(real)) : Writer::Double(real);
    }
};

template <class Writer> void write(Writer& out, const Value& value);

template <class Writer> void write_items(Writer& out, Block* block) {
    out.StartArray();
    for (uint32_t i = 0; i < block->size; ++i) write(out, block->items()[i]);
    out.EndArray();
}

template <class Writer> void write_fields(Writer& out, Block* block) {
    out.StartObject();
    for (uint32_t i = 0; i < block->size; ++i) {
        const auto& [name, value] = block->entries()[i];
        out.Key(name.view().data(), unsigned(name.view().size()));
        write(out, value);
    }
    out.EndObject();
}

template <class Writer> void write(Writer& out, const Value& value) {
    switch (value.kind()) {
    case Kind::Nil: out.Null(); break;
    case Kind::Flag: out.Bool(value.flag()); break;
    case Kind::Whole: out.Int64(value.whole()); break;
    case Kind::Real: out.Double(value.real(NAN)); break;
    case Kind::Text: out.String(value.view().data(), unsigned(value.view().size())); break;
    case Kind::List: write_items(out, value.node()->block); break;
    case Kind::Record: write_fields(out, value.node()->block); break;
    }
}

void log_odd_numbers(const Value& value, const Text& path) {
    if (value.kind() == Kind::Real && std::isnan(value.real(NAN))) log_error("not a number, written as 0: " + path);
    int64_t index = 0;
    for (const Value& item : value.list()) log_odd_numbers(item, fmt("%s[%d]", path, index++));
    for (auto [name, inner] : value.record()) log_odd_numbers(inner, path.empty() ? name : fmt("%s.%s", path, name));
}

const Buffer& canonical_buffer(const Value& value) {
    static Buffer buffer;
    buffer.Clear();
    Canonical out(buffer);
    write(out, value);
    return buffer;
}

}


Value read_json(std::string_view text) {
    constexpr std::string_view MARK = "\xEF\xBB\xBF";     // some text editors begin a file with it
    if (text.starts_with(MARK)) text.remove_prefix(MARK.size());
    Builder builder;
    rapidjson::MemoryStream in(text.data(), text.size());
    rapidjson::Reader reader;
    if (!reader.Parse<rapidjson::kParseFullPrecisionFlag>(in, builder)) return {};
    return builder.result();
}

bool can_read_json(std::string_view text) {
    Checker checker;
    rapidjson::MemoryStream in(text.data(), text.size());
    return !rapidjson::Reader().Parse<rapidjson::kParseNumbersAsStringsFlag>(in, checker).IsError();
}


std::string write_json(const Value& value) {
    static Buffer buffer;   // a fresh one for each save would cost more than the writing
    buffer.Clear();
    Plain out(buffer);
    write(out, value);
    if (out.odd) log_odd_numbers(value, {});
    return {buffer.GetString(), buffer.GetSize()};
}


Text canonical(const Value& value) {
    auto& buffer = canonical_buffer(value);
    return std::string_view(buffer.GetString(), buffer.GetSize());
}


[[gnu::used, gnu::noinline]] const char* show(const Value& value) {
    return canonical_buffer(value).GetString();
}

[[gnu::used, gnu::noinline]] const char* show(const Record& record) {
    return show(Value(record));
}

[[gnu::used, gnu::noinline]] const char* show(const List& list) {
    return show(Value(list));
}
