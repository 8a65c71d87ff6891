/*
 * Gives each engine object a slot and an id, by which handles can tell whether it still lives.
 * Construction takes a free slot and writes the object and id into it; destruction clears the slot
 * and returns it for use under a new id. The table is shared without a lock, hence the asserts for
 * the main thread.
 */
#include "engine/core/engine_object.h"

#include "engine/core/classes/class_info.h"
#include "engine/core/jobs/threads.h"

#include <memory>
#include <vector>

namespace engine {

namespace {

/// The slots that no object uses now. Blocks live until the process ends.
struct SlotTable
{
    std::vector<ObjectSlot*> free;
    std::vector<std::unique_ptr<ObjectSlot[]>> blocks;
    std::uint32_t lastId = 0;
};

SlotTable& Slots()
{
    // Never destroyed: objects held by other statics still go through it while the process ends.
    static SlotTable& table = *new SlotTable;
    return table;
}

constexpr std::size_t slotBlockSize = 1024;

}   // namespace

EngineObject::EngineObject()
{
    assert(MainThread::IsCurrent());
    SlotTable& slots = Slots();
    if (slots.free.empty()) {
        slots.blocks.push_back(std::make_unique<ObjectSlot[]>(slotBlockSize));
        // Filled backwards, so that slots are taken from the front of the block first.
        for (std::size_t i = slotBlockSize; i-- > 0;)
            slots.free.push_back(&slots.blocks.back()[i]);
    }
    m_slot = slots.free.back();
    slots.free.pop_back();
    m_id = ++slots.lastId;
    *m_slot = {this, m_id};
}

EngineObject::~EngineObject()
{
    MarkDestroyed();
}

int EngineObject::Count(const ClassInfo& type)
{
    int count = 0;
    for (const auto& block : Slots().blocks) {
        for (std::size_t i = 0; i < slotBlockSize; ++i) {
            const EngineObject* object = block[i].object;
            // Free slots hold no object, and m_class is null until the creator sets it.
            count += object && object->m_class && object->m_class->IsA(type);
        }
    }
    return count;
}

void EngineObject::MarkDestroyed()
{
    // The destructor calls this again after an earlier call; a slot freed twice would go to two
    // objects.
    if (IsDestroyed())
        return;
    assert(MainThread::IsCurrent());
    *m_slot = {};
    Slots().free.push_back(m_slot);
}

std::string ToText(const EngineObject* object)
{
    return object ? object->Name() + " (" + object->Class().Name() + ")" : "null";
}

}   // namespace engine
