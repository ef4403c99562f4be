#include "simulation/persistency/RefTable.h"

#include "serialization/Markup.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"

#include <algorithm>
#include <bit>

namespace Qz::DeferredSim {

using Serialization::Writer;

// Writes an entry. If the document no longer contains the target, the target isn't stored, and the entry is marked as
// lost.
static void WriteEntry(Writer& writer, const RefEntry& entry) {
    Ref<Object> target = entry.Target.Lock();
    if (target && !writer.IsReferenceTracked(target)) target = nullptr;
    const bool isLost = !target && !entry.IsFree();
    writer.Write<int32_t>(isLost ? RefEntry::cLost : RefEntry::cNone);
    writer.SerializeReference(target);
}

void RefEntry::Describe(DescriptionOf<RefEntry>& type) {
    type.Mark(Serialization::SerializedType().Write(&WriteEntry));
    type.Field("NextIndex", &RefEntry::NextIndex).Mark(Serialization::SerializedField());
    type.Field("Target", &RefEntry::Target).Mark(Serialization::SerializedField());
}

int32_t RefTable::IndexOf(const WeakRef<Object>& target) const {
    const auto found =
        std::find_if(_entries.begin(), _entries.end(), [&](const RefEntry& entry) { return entry.Target == target; });
    return found == _entries.end() ? -1 : static_cast<int32_t>(found - _entries.begin());
}

int32_t RefTable::Add(const WeakRef<Object>& target) {
    auto place = std::find_if(_entries.begin(), _entries.end(), [](const RefEntry& entry) { return entry.IsFree(); });
    if (place == _entries.end()) place = _entries.emplace(place);
    *place = {.Target = target};
    return static_cast<int32_t>(place - _entries.begin());
}

Ref<Object> RefTable::TargetAt(size_t index) const {
    return index < _entries.size() ? _entries[index].Target.Lock() : nullptr;
}

void RefTable::MarkAllUnused() {
    for (RefEntry& entry : _entries) entry.IsUnused = true;
}
void RefTable::MarkUsed(size_t index) {
    if (index < _entries.size()) _entries[index].IsUnused = false;
}

int32_t RefTable::NumInUse() const {
    int32_t count = 0;
    for (const RefEntry& entry : _entries) count += entry.Target.IsAlive();
    return count;
}

void RefTable::FreeUnused() {
    _entries.resize(std::min(_entries.size(), _stored));
    for (RefEntry& entry : _entries)
        if (entry.IsUnused) entry = {};
}

bool RefTable::HasGrown() const noexcept {
    constexpr size_t cFew = 64;
    return std::bit_width(_entries.size() / cFew) > std::bit_width(_stored / cFew);
}

void RefTable::Read(Serialization::Reader& reader) {
    _entries = reader.Deserialize<Array<RefEntry>>();
    _stored = _entries.size();
}

void RefTable::Write(Writer& writer) {
    for (RefEntry& entry : _entries)
        if (entry.IsUnused) entry = {};
    while (!_entries.empty() && _entries.back().IsFree()) _entries.pop_back();
    writer.Serialize(_entries);
    _stored = _entries.size();
}

} // namespace Qz::DeferredSim
