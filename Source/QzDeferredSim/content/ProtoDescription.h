#pragma once
// How a content class says what it is made of, in its .cpp file: one description from which it is read, stored,
// checked, and known to expressions.
//
//     void ProtoCheatResource::Describe(DescriptionOf<ProtoCheatResource>& type) {
//         ProtoDescription b(type);
//         b.Category("cheat_resources");
//         KEY(Resource, "resource").Required();
//         KEY(Quantity, "quantity");
//     }
//
// A key that is missing, or can't be read, leaves the field as the constructor made it. JsonReaders.h lists the types
// that fields can have. What is stored but not read from JSON is a Field(…) marked as SerializedField. Expressions see
// fields that don't begin with an underscore, and properties: b.Property("Rewards", &ProtoQuest::Rewards).
//
// A class whose base isn't ProtoObject or ProtoComponent itself names it: b.Base<ProtoQuest>().
#include "QzDeferredSim/content/ProtoCollection.h"
#include "QzDeferredSim/content/ProtoMarkers.h"
#include "QzDeferredSim/content/ProtoObject.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

// Marks a field that is read from JSON.
struct ProtoKey {
    std::string name;
    bool isRequired = false, isResolved = false, isValidated = false;
    std::string whenMissing;

    // Without a value the content has an error: "Value for 'resource' must be defined.", or this one. References must
    // lead to content, too.
    ProtoKey& Required(std::string error = {}) {
        isRequired = true;
        whenMissing = std::move(error);
        return *this;
    }
    // A reference, or each of several, leads to content if it is there.
    ProtoKey& Resolved() {
        isResolved = true;
        return *this;
    }
    // The component, or each of several, is checked before the object.
    ProtoKey& Validated() {
        isValidated = true;
        return *this;
    }
};

// For every class the same, but for what it makes: a constructor of each class's own takes long to compile.
template<class T> Ref<Object> MakeProto() { return New<T>(); }

ProtoKey& AddKey(Field& field, std::string key);
ProtoMarkers& EditMarkers(std::vector<Value>& markup);

template<class T> class ProtoDescription : public DescriptionOf<T> {
public:
    using Self = T;

    explicit ProtoDescription(DescriptionOf<T>& type) : DescriptionOf<T>(type) {
        this->template Base<std::conditional_t<std::derived_from<T, ProtoObject>, ProtoObject, ProtoComponent>>();
        this->Mark(Serialization::SerializedType());
        if constexpr (std::is_default_constructible_v<T>) this->Factory(&MakeProto<T>);
    }

    template<class C, class F> ProtoKey& Key(std::string fieldName, F C::*field, std::string key) {
        return AddKey(this->Field(std::move(fieldName), field), std::move(key));
    }

    // Where content of this class is written: ProtoMarkers.h.
    ProtoDescription& Category(std::string name) { return AddCategory(&ProtoMarkers::categories, std::move(name)); }
    ProtoDescription& Alias(std::string name) { return AddCategory(&ProtoMarkers::aliases, std::move(name)); }
    ProtoDescription& CustomCollection(std::string name) {
        return Add(&ProtoMarkers::customCollections, std::move(name));
    }
    ProtoDescription& Instance(std::string name) { return Instance({}, std::move(name)); }
    ProtoDescription& Instance(std::string category, std::string name) {
        return Add(&ProtoMarkers::instances, InstanceIdentifier{std::move(category), std::move(name)});
    }
    ProtoDescription& GeneratedFrom(std::string path) { return Add(&ProtoMarkers::dependencies, std::move(path)); }
    ProtoDescription& Ignored() {
        EditMarkers(this->_info.markup).isIgnored = true;
        return *this;
    }

private:
    ProtoDescription& AddCategory(std::vector<std::string> ProtoMarkers::*list, std::string name) {
        EditMarkers(this->_info.markup).collection = &TypeOf<ProtoCollection<T>>();
        return Add(list, std::move(name));
    }
    template<class V> ProtoDescription& Add(std::vector<V> ProtoMarkers::*list, V value) {
        (EditMarkers(this->_info.markup).*list).push_back(std::move(value));
        return *this;
    }
};

} // namespace Qz::DeferredSim

#define KEY(FIELD, NAME) b.Key(#FIELD, &decltype(b)::Self::FIELD, NAME)
