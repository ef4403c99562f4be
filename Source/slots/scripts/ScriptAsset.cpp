#include "slots/scripts/ScriptAsset.h"

#include "slots/scripts/SceneObjectFace.h"

namespace ZodaDerira2 {

void ScriptAsset::Describe(DescriptionOf<ScriptAsset>& type) {
    using Self = Ref<ScriptAsset>;
    type.Property("name", &ScriptAsset::Name, &ScriptAsset::SetName);
    type.Property(
        "hideFlags", [](const Self& self) { return self->StoredMember("hideFlags", 0); },
        [](const Self& self, const Value& flags) { self->StoreMember("hideFlags", flags); });
    type.Property("instanceID", &ScriptAsset::InstanceId);
    type.Method("GetInstanceID", &ScriptAsset::InstanceId);
    type.Method("ToString", &ScriptAsset::Name);
}

int32_t ScriptAsset::InstanceId() const { return InstanceIdOf(IdentityObject()); }

void ScriptAsset::StoreMember(const std::string& member, const Value& value) {
    // Rejects all objects, because an asset that stores itself would never be freed.
    if (!value.IsEmpty() && value.GetType().IsHeldByRef()) throw ArgumentException(member + " takes no objects.");
    Stored& stored = _storedMembers[member];
    stored.value = value;
    stored.memory.Set(SizeOf(value));
}

Value ScriptAsset::StoredMember(const std::string& member, const Value& byDefault) const {
    const auto stored = _storedMembers.find(member);
    return stored == _storedMembers.end() ? byDefault : stored->second.value;
}

} // namespace ZodaDerira2
