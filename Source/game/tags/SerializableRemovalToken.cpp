#include "game/tags/SerializableRemovalToken.h"

#include "serialization/Markup.h"

namespace Brackwen::Sim {

void SerializableRemovalToken::TagOwnership::Describe(DescriptionOf<TagOwnership>& type) {
    using Self = TagOwnership;
    type.Inside<SerializableRemovalToken>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, tags, tag, owner)
}

void SerializableRemovalToken::Describe(DescriptionOf<SerializableRemovalToken>& type) {
    using Self = SerializableRemovalToken;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _quantities, _tags)
}

void SerializableRemovalToken::Invoke() {
    for (const WeakRef<AccumulatedQuantity>& each : _quantities)
        if (const Ref<AccumulatedQuantity> quantity = each.Lock()) quantity->Remove();
    for (const TagOwnership& each : _tags) {
        const Ref<TagCollection> tags = each.tags.Lock();
        const Ref<Tag> tag = each.tag.Lock();
        const Ref<Object> owner = each.owner.Lock();
        if (tags && tag && owner) tags->Remove(tag->Name(), owner);
    }
}

} // namespace Brackwen::Sim
