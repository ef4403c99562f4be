#pragma once
// A collection of named tags. A tag exists as long as it has at least one owner. For example, two traps may both
// prevent a character from acting.
//
//     tags->Add("cant_act", trap);
//     tags->Add("cant_act", net, removalToken);                 // removed by removalToken->Invoke()
//     tags->Remove("cant_act", trap);                           // the tag remains, because the net still owns it
//     if (tags->Contains("cant_act")) …
//
// Use SerializableRemovalToken.h for tags that last longer than a session. The collection doesn't keep owners alive. An
// owner that is destroyed without removing its tag still counts.
#include "content/Names.h"
#include "core/weak/WeakToken.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Sim {

class Tag final : public Object {
public:
    explicit Tag(std::string name = {}) : _name(std::move(name)) {}
    static void Describe(DescriptionOf<Tag>& type);

    const std::string& Name() const noexcept { return _name; }
    int32_t OwnerCount() const noexcept { return static_cast<int32_t>(_owners.size()); }
    void AddOwner(const Ref<Object>& owner) { _owners.push_back(owner); } // an owner can be added several times
    bool RemoveOwner(const Ref<Object>& owner);                           // removes a single entry of the owner

private:
    std::string _name;
    std::vector<WeakRef<Object>> _owners;
};

class TagCollection final : public Object {
public:
    static void Describe(DescriptionOf<TagCollection>& type);

    Ref<Tag> Add(const std::string& name, const Ref<Object>& owner, const Ref<WeakToken>& removalToken = {});
    void Remove(const std::string& name, const Ref<Object>& owner); // the tag is removed with its last owner
    void RemoveAll(const std::string& name) { _tags.Remove(name); } // removes the tag regardless of its owners
    void Clear() { _tags.Clear(); }

    bool Contains(const std::string& name) const { return !name.empty() && _tags.Contains(name); }
    Ref<Tag> Get(const std::string& name) const; // returns null if there is no such tag
    auto begin() const { return _tags.begin(); } // pairs of name and tag
    auto end() const { return _tags.end(); }

private:
    Dictionary<std::string, Ref<Tag>> _tags;
};

} // namespace Brackwen::Sim
