#pragma once
// A list that scripts create for functions of the game that expect a list instead of a table.
//
//     local list = LuaList()
//     list:Add("cherry")
//     list[0], list.Count                        -- "cherry", 1
#include "slots/game/KeptMemory.h"

namespace ZodaDerira2 {

class LuaList final : public Object {
public:
    static void Describe(DescriptionOf<LuaList>& type);
    const std::vector<Value>& Items() const noexcept { return _items; }

private:
    int32_t Count() const { return static_cast<int32_t>(_items.size()); }
    Value Get(int32_t index) const { return _items.at(static_cast<size_t>(index)); }
    void Add(const Value& item);
    void Set(int32_t index, const Value& item);
    void RemoveAt(int32_t index);
    void Clear();
    void RequireNoCycle(const Value& item) const;

    std::vector<Value> _items;
    size_t _size = 0; // bytes
    KeptMemory _memory;
};

} // namespace ZodaDerira2
