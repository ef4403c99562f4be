#include "slots/scripts/LuaList.h"

namespace ZodaDerira2 {

void LuaList::Describe(DescriptionOf<LuaList>& type) {
    type.Constructor<>();
    type.Property("Count", &LuaList::Count);
    type.Property("Item", &LuaList::Get, &LuaList::Set);
    type.Method("Add", &LuaList::Add, {"item"});
    type.Method("Clear", &LuaList::Clear);
    type.Method("RemoveAt", &LuaList::RemoveAt, {"index"});
}

void LuaList::Add(const Value& item) {
    RequireNoCycle(item);
    _items.push_back(item);
    _memory.Set(_size += SizeOf(item));
}

void LuaList::Set(int32_t index, const Value& item) {
    RequireNoCycle(item);
    Value& old = _items.at(static_cast<size_t>(index));
    _memory.Set(_size += SizeOf(item) - SizeOf(old));
    old = item;
}

void LuaList::RemoveAt(int32_t index) {
    _memory.Set(_size -= SizeOf(Get(index)));
    _items.erase(_items.begin() + index);
}

void LuaList::Clear() {
    _items.clear();
    _memory.Set(_size = 0);
}

// Throws if the item contains this list, because such a cycle would never be freed. The search is limited, because it
// visits a list once for each list that contains it.
void LuaList::RequireNoCycle(const Value& item) const {
    std::vector<Ref<LuaList>> contained;
    const auto add = [&](const Value& value) {
        if (value.Is<LuaList>()) contained.push_back(value.As<Ref<LuaList>>());
    };
    add(item);
    for (size_t i = 0; i < contained.size(); ++i) {
        static constexpr size_t cMax = 10'000;
        if (contained[i].Get() == this || contained.size() > cMax)
            throw ArgumentException("A list can't contain itself, or more than 10,000 lists.");
        for (const Value& each : contained[i]->_items) add(each);
    }
}

} // namespace ZodaDerira2
