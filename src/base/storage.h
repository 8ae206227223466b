// Blocks of memory behind records and lists, for the functions of values and the JSON reader.
#pragma once
#include "base/values.h"

namespace detail {

// Room for that many entries or items, which the caller fills.
Block* new_entries(uint32_t capacity);
Block* new_items(uint32_t capacity);
void put(Block* block, Text&& name, Value&& value);   // behind the last entry
void put(Block* block, Value&& item);
void take_out(Block* block, Entry* entry);

// The node's block, held by nobody else and with room for so many more.
Block* own_entries(Node* node, uint32_t more = 0);
Block* own_items(Node* node, uint32_t more = 0);
void replace_block(Node* node, Block* block);
void clear(Node* node);

}
