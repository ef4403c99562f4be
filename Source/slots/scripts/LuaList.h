#pragma once
// A list that scripts make and fill, where the game wants one rather than a table.
//
//     local list = LuaList()
//     list:Add("cherry")
//     list[0], list.Count                        -- "cherry", 1
#include "slots/Names.h"

namespace ZodaDerira2 {

struct LuaList final : Object {
    static void Describe(DescriptionOf<LuaList>& type);
    std::vector<Value> Items;
};

} // namespace ZodaDerira2
