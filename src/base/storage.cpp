#include "base/storage.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

namespace {

uint64_t blend(uint64_t a, uint64_t b) {
    uint64_t mixed = (a ^ 0x9E3779B97F4A7C15) * 0xD6E8FEB86659FD93;
    mixed = ((mixed >> 32) ^ mixed ^ b) * 0xD6E8FEB86659FD93;
    return mixed ^ (mixed >> 32);
}

}


uint32_t Key::hash() const {
    if (is_short()) return uint32_t(blend(low_, high_));

    uint64_t hash = 0, word = 0;
    std::string_view rest = view();
    for (; rest.size() >= 8; rest.remove_prefix(8)) {
        std::memcpy(&word, rest.data(), 8);
        hash = blend(hash, word);
    }
    word = rest.size();
    for (char c : rest) word = word << 8 | (unsigned char)c;
    return uint32_t(blend(hash, word));
}


namespace detail {

namespace {

constexpr uint32_t INDEX_FROM = 16;   // fields; fewer are scanned faster
constexpr uint32_t FREE = ~0u;

constinit Block nothing{1, 0, 0, 0};

size_t bytes_of_index(const Block* block) {
    return block->mask ? (block->mask + 1) * sizeof(uint32_t) : 0;
}

uint32_t home_of(Block* block, uint32_t position) {
    return Key(block->entries()[position].name).hash() & block->mask;
}

void index_entry(Block* block, uint32_t position) {
    uint32_t place = home_of(block, position);
    while (block->index()[place] != FREE) place = (place + 1) & block->mask;
    block->index()[place] = position;
}

void index_all(Block* block) {
    if (!block->mask) return;
    for (uint32_t i = 0; i < block->size; ++i) index_entry(block, i);
}

// Later places of its chain move up, so that no search ends early; later positions count down.
void unindex(Block* block, uint32_t position) {
    uint32_t *index = block->index(), mask = block->mask;
    uint32_t hole = home_of(block, position);
    while (index[hole] != position) hole = (hole + 1) & mask;

    for (uint32_t i = (hole + 1) & mask; index[i] != FREE; i = (i + 1) & mask) {
        uint32_t home = home_of(block, index[i]);
        bool reaches_hole = ((i - home) & mask) >= ((i - hole) & mask);
        if (!reaches_hole) continue;
        index[hole] = index[i];
        hole = i;
    }
    index[hole] = FREE;
    for (uint32_t i = 0; i <= mask; ++i) index[i] -= index[i] != FREE && index[i] > position;
}

uint32_t grown(const Block* block, uint32_t needed) {
    if (needed <= block->capacity) return block->capacity;
    return std::max({needed, 4u, block->size * 2});
}

// The node's block, unless others hold it or it has no more room: then a fresh one with what is in it.
template <class Item> Block* own(Node* node, uint32_t more, Block* (*make)(uint32_t capacity)) {
    Block* old = node->block;
    uint32_t needed = old->size + more;
    bool alone = old->holders == 1;
    if (alone && needed <= old->capacity) return old;

    Block* fresh = make(grown(old, needed));
    fresh->size = old->size;
    if (alone) {
        std::memcpy((void*)fresh->contents<Item>(), (void*)old->contents<Item>(), old->size * sizeof(Item));
        std::free(old);
    } else {
        std::uninitialized_copy_n(old->contents<Item>(), old->size, fresh->contents<Item>());
        --old->holders;
    }
    index_all(fresh);
    return node->block = fresh;
}

}


constinit Node no_record{1, false, true, &nothing}, no_list{1, true, true, &nothing};


Node* new_node(bool is_list) {
    ++nothing.holders;
    return new Node{0, is_list, false, &nothing};
}


void destroy(Node* node) {
    let_go(node->block, node->is_list);
    delete node;
}


void let_go(Block* block, bool is_list) {
    if (--block->holders > 0) return;
    if (is_list) std::destroy_n(block->items(), block->size);
    else std::destroy_n(block->entries(), block->size);
    std::free(block);
}


void clear(Node* node) {
    ++nothing.holders;
    replace_block(node, &nothing);
}


void replace_block(Node* node, Block* block) {
    let_go(std::exchange(node->block, block), node->is_list);
}


Block* new_entries(uint32_t capacity) {
    Block head{1, 0, capacity, capacity > INDEX_FROM ? std::bit_ceil(capacity + capacity / 2) - 1 : 0};
    auto* block = static_cast<Block*>(std::malloc(sizeof(Block) + capacity * sizeof(Entry) + bytes_of_index(&head)));
    *block = head;
    std::memset(block->index(), 0xFF, bytes_of_index(block));
    return block;
}


Block* new_items(uint32_t capacity) {
    auto* block = static_cast<Block*>(std::malloc(sizeof(Block) + capacity * sizeof(Value)));
    *block = {1, 0, capacity, 0};
    return block;
}


void put(Block* block, Text&& name, Value&& value) {
    new (block->entries() + block->size) Entry{std::move(name), std::move(value)};
    if (block->mask) index_entry(block, block->size);
    ++block->size;
}


void put(Block* block, Value&& item) {
    new (block->items() + block->size++) Value(std::move(item));
}


void take_out(Block* block, Entry* entry) {
    auto position = uint32_t(entry - block->entries());
    if (block->mask) unindex(block, position);

    Entry gone = std::move(*entry);   // dies after the block is whole again
    entry->~Entry();
    std::memmove((void*)entry, (void*)(entry + 1), (block->size - position - 1) * sizeof(Entry));
    --block->size;
}


Block* own_entries(Node* node, uint32_t more) {
    return own<Entry>(node, more, new_entries);
}


Block* own_items(Node* node, uint32_t more) {
    return own<Value>(node, more, new_items);
}


Entry* find(Block* block, Key name) {
    Entry* entries = block->entries();
    if (block->mask) {
        const uint32_t* index = block->index();
        for (uint32_t i = name.hash() & block->mask; index[i] != FREE; i = (i + 1) & block->mask)
            if (name.matches(entries[index[i]].name)) return entries + index[i];
        return nullptr;
    }

    Entry* end = entries + block->size;
    Entry* found = std::find_if(entries, end, [=](const Entry& entry) { return name.matches(entry.name); });
    return found == end ? nullptr : found;
}

}
