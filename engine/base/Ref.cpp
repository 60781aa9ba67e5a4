/*
 * Lets handles notice that their object is gone, through a table of slots with a generation each.
 * An object takes a slot and raises its generation; Find gives the target only while the handle's
 * generation is still the slot's.
 */
#include "engine/base/Ref.h"

#include <vector>

namespace engine {
namespace {

struct Slot {
    Tracked* target = nullptr;
    uint32_t generation = 0;
};

struct Table {
    // Slot 0 is never handed out, so a default handle finds no target there.
    std::vector<Slot> slots{1};
    std::vector<uint32_t> free;
};

// Never destroyed: static objects may hold tracked ones until the very end of the process.
Table& Slots() {
    static Table* table = new Table;
    return *table;
}

}  // namespace

Tracked::Tracked() {
    Table& table = Slots();
    if (table.free.empty()) {
        slot_ = static_cast<uint32_t>(table.slots.size());
        table.slots.emplace_back();
    } else {
        slot_ = table.free.back();
        table.free.pop_back();
    }
    Slot& slot = table.slots[slot_];
    slot.target = this;
    // A slot freed at generation 1 comes back as 2, so handles to its former owner no longer
    // match.
    generation_ = ++slot.generation;
}

Tracked::~Tracked() {
    Table& table = Slots();
    table.slots[slot_].target = nullptr;
    table.free.push_back(slot_);
}

void Tracked::ExpireHandles() {
    if (IsRetired()) return;
    generation_ = ++Slots().slots[slot_].generation;
}

void Tracked::Retire() {
    Slots().slots[slot_].target = nullptr;
    generation_ = 0;
}

Tracked* Tracked::Find(uint32_t slot, uint32_t generation) {
    const Slot& entry = Slots().slots[slot];
    return entry.generation == generation ? entry.target : nullptr;
}

}  // namespace engine
