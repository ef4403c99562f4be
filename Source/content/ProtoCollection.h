#pragma once
// A ProtoCollection holds all content of one category, in the order of the source files. The collection is itself a
// content object, and its path is the name of the category.
//
//     const auto quests = resolver->GetByID<ProtoCollection<ProtoQuest>>(ProtoIDGen::Of("quests"));
//     for (const Ref<ProtoQuest>& quest : *quests) …
//     if (Ref<ProtoQuest> quest = quests->Find(questID)) …
//     (*quests)[questID]->Name();                                  // throws KeyNotFoundException if not found
//
// Patches can add and remove content.
#include "content/ProtoObject.h"
#include "runtime/collections/Dictionary.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

// The part of ProtoCollection<T> that doesn't depend on T.
class AnyProtoCollection : public ProtoObject {
public:
    static void Describe(DescriptionOf<AnyProtoCollection>& type);

    const Type& MemberType() const; // the T of this ProtoCollection<T>

    int32_t Count() const noexcept { return _protoRefsByID.Count(); }
    std::vector<int32_t> Keys() const;
    std::vector<Ref<ProtoIdentifiable>> AllValues() const;
    bool ContainsKey(int32_t protoID) const { return _protoRefsByID.Contains(protoID); }
    bool Contains(const ProtoIdentifiable* proto) const { return proto && ContainsKey(proto->ProtoID()); }

    // Adds a content object unless its id is already present. Throws InvalidCastException if the object isn't a
    // MemberType().
    void Add(const Ref<ProtoIdentifiable>& proto);
    void AddRange(const AnyProtoCollection& other);
    bool Remove(int32_t protoID) { return _protoRefsByID.Remove(protoID); }

    // Compare the collection with other content as sets of ids.
    using Protos = std::vector<Ref<ProtoIdentifiable>>;
    bool IsSubsetOf(const Protos& other) const { return Compare(other).isSubset; }
    bool IsSupersetOf(const Protos& other) const { return Compare(other).isSuperset; }
    bool IsProperSubsetOf(const Protos& other) const { return IsSubsetOf(other) && !IsSupersetOf(other); }
    bool IsProperSupersetOf(const Protos& other) const { return IsSupersetOf(other) && !IsSubsetOf(other); }
    bool SetEquals(const Protos& other) const { return IsSubsetOf(other) && IsSupersetOf(other); }
    bool Overlaps(const Protos& other) const { return Compare(other).overlaps; }

protected:
    static void Describe(TypeDescription& type, Ref<Object> (*make)());

    using Members = Dictionary<int32_t, ProtoRef<ProtoIdentifiable>>;
    Members _protoRefsByID;

private:
    struct Comparison {
        bool isSubset, isSuperset, overlaps;
    };
    Comparison Compare(const Protos& other) const;
};

template<class T> class ProtoCollection : public AnyProtoCollection {
public:
    static void Describe(DescriptionOf<ProtoCollection>& type) {
        AnyProtoCollection::Describe(type, &NewObject<ProtoCollection>);
    }

    class Iterator {
    public:
        explicit Iterator(Members::const_iterator at) : _at(at) {}
        Ref<T> operator*() const { return _at->second.template Cast<T>().Proto(); }
        Iterator& operator++() {
            ++_at;
            return *this;
        }
        bool operator==(const Iterator& other) const { return _at == other._at; }

    private:
        Members::const_iterator _at;
    };
    Iterator begin() const { return Iterator(_protoRefsByID.begin()); }
    Iterator end() const { return Iterator(_protoRefsByID.end()); }
    std::vector<Ref<T>> Values() const {
        std::vector<Ref<T>> values;
        for (Ref<T> proto : *this) values.push_back(std::move(proto));
        return values;
    }

    Ref<T> Find(int32_t protoID) const {
        const ProtoRef<ProtoIdentifiable>* ref = _protoRefsByID.Find(protoID);
        return ref ? ref->Cast<T>().Proto() : nullptr;
    }
    Ref<T> operator[](int32_t protoID) const { return _protoRefsByID.At(protoID).template Cast<T>().Proto(); }
};

} // namespace Qz::DeferredSim
