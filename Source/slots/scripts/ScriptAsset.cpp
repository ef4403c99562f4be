#include "slots/scripts/ScriptAsset.h"

#include "slots/scripts/SceneObjectFace.h"

namespace ZodaDerira2 {

void ScriptAsset::Describe(DescriptionOf<ScriptAsset>& type) {
    using Self = Ref<ScriptAsset>;
    type.Property("name", &ScriptAsset::Name, &ScriptAsset::SetName);
    type.Property(
        "hideFlags", [](const Self& self) { return self->Remembered("hideFlags", 0); },
        [](const Self& self, const Value& flags) { self->Remember("hideFlags", flags); });
    type.Property("instanceID", &ScriptAsset::InstanceId);
    type.Method("GetInstanceID", &ScriptAsset::InstanceId);
    type.Method("ToString", &ScriptAsset::Name);
}

int32_t ScriptAsset::InstanceId() const { return InstanceIdOf(IdentityObject()); }

void ScriptAsset::Remember(const std::string& member, const Value& value) {
    // Refuses all objects: the value could be this asset, which would then keep itself alive forever.
    if (!value.IsEmpty() && value.GetType().IsHeldByRef()) throw ArgumentException(member + " takes no objects.");
    Kept& kept = _remembered[member];
    kept.value = value;
    kept.memory.Set(SizeOf(value));
}

Value ScriptAsset::Remembered(const std::string& member, const Value& byDefault) const {
    const auto kept = _remembered.find(member);
    return kept == _remembered.end() ? byDefault : kept->second.value;
}

} // namespace ZodaDerira2
