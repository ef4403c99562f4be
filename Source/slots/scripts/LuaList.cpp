#include "slots/scripts/LuaList.h"

namespace ZodaDerira2 {

void LuaList::Describe(DescriptionOf<LuaList>& type) {
    using Self = Ref<LuaList>;
    type.Constructor<>();
    type.Property("Count", [](const Self& self) { return static_cast<int32_t>(self->Items.size()); });
    type.Property(
        "Item", [](const Self& self, int32_t index) { return self->Items.at(static_cast<size_t>(index)); },
        [](const Self& self, int32_t index, const Value& item) { self->Items.at(static_cast<size_t>(index)) = item; });
    type.Method("Add", [](const Self& self, const Value& item) { self->Items.push_back(item); }, {"self", "item"});
    type.Method("Clear", [](const Self& self) { self->Items.clear(); }, {"self"});
    type.Method("RemoveAt",
                [](const Self& self, int32_t index) {
                    self->Items.erase(self->Items.begin() +
                                      (&self->Items.at(static_cast<size_t>(index)) - self->Items.data()));
                },
                {"self", "index"});
}

} // namespace ZodaDerira2
