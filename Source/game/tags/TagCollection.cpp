#include "game/tags/TagCollection.h"

#include "serialization/Markup.h"

namespace Brackwen::Sim {

void Tag::Describe(DescriptionOf<Tag>& type) {
    using Self = Tag;
    type.Mark(Serialization::SerializedType()).Property("Name", &Tag::Name);
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _name, _owners)
    type.Property("OwnerCount", &Tag::OwnerCount);
}

void TagCollection::Describe(DescriptionOf<TagCollection>& type) {
    using Self = TagCollection;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _tags)
    type.Property("Item", &TagCollection::Contains);
    type.Method("Contains", &TagCollection::Contains, {"name"});
}

bool Tag::RemoveOwner(const Ref<Object>& owner) {
    const auto at = std::ranges::find_if(_owners, [&](const WeakRef<Object>& each) { return each.Lock() == owner; });
    if (at == _owners.end()) return false;
    _owners.erase(at);
    return true;
}

Ref<Tag> TagCollection::Add(const std::string& name, const Ref<Object>& owner, const Ref<WeakToken>& removalToken) {
    Ref<Tag>& known = _tags[name];
    if (!known) known = New<Tag>(name);
    const Ref<Tag> tag = known;
    tag->AddOwner(owner);
    if (removalToken)
        removalToken->Add({this, tag, owner, [](TagCollection& self, Tag& tag, Object& owner) {
                               self.Remove(tag.Name(), RefTo(&owner));
                           }});
    return tag;
}

void TagCollection::Remove(const std::string& name, const Ref<Object>& owner) {
    const Ref<Tag> tag = Get(name);
    if (!tag) return;
    tag->RemoveOwner(owner);
    if (tag->OwnerCount() == 0) _tags.Remove(name);
}

Ref<Tag> TagCollection::Get(const std::string& name) const {
    const Ref<Tag>* tag = _tags.Find(name);
    return tag ? *tag : nullptr;
}

} // namespace Brackwen::Sim
