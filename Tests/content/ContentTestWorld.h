#pragma once
// Content for tests that create objects and references without the compiler.
#include "content/IProtoResolver.h"
#include "content/JsonReading.h"
#include "content/ProtoParsingServices.h"
#include "core/hashing/FNVHasher.h"

namespace Qz::DeferredSim {

struct RecordedErrors : IParseErrorHandler {
    std::vector<std::string> errors;
    void RecordWarning(std::string_view) override {}
    void RecordError(std::string_view text) override { errors.push_back(ProtoPath + ": " + std::string(text)); }
};

class TestContent : public Object, public IProtoResolver, public IProtoLocatingServices {
public:
    ~TestContent() override {
        for (const auto& [id, entry] : _entries) entry->SetProto(nullptr);
    }
    Ref<ProtoEntry> EntryOf(int32_t protoID) override {
        Ref<ProtoEntry>& entry = _entries[protoID];
        if (!entry) entry = New<ProtoEntry>(protoID);
        return entry;
    }
    Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) override {
        const Ref<Object> object = protoType.New().As<Ref<Object>>();
        if (const auto proto = object.As<ProtoIdentifiable>()) {
            proto->SetIdentity(MakeReference(protoPath).ProtoID(), protoPath);
            EntryOf(proto->ProtoID())->SetProto(proto);
        }
        return object;
    }
    bool Exists(int32_t protoID, const Type& protoType) const override {
        const Ref<ProtoEntry>* entry = _entries.Find(protoID);
        return entry && (*entry)->ProtoType() && (*entry)->ProtoType()->IsA(protoType);
    }
    AnyProtoRef MakeReference(const std::string& protoPath) override {
        const int32_t id = Core::Hashing::HashingExt::FNVHash(protoPath);
        _paths[id] = protoPath;
        return {id, EntryOf(id)};
    }
    const std::string* FindProtoPath(int32_t protoID) const override { return _paths.Find(protoID); }

private:
    Dictionary<int32_t, Ref<ProtoEntry>> _entries;
    Dictionary<int32_t, std::string> _paths;
};

} // namespace Qz::DeferredSim
