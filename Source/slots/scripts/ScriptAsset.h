#pragma once
// The base class of the textures, sprites and materials that scripts use. It has a name, and members that have no
// effect and only store what scripts assign.
//
//     texture.name = "Sky" texture.hideFlags = 4
//     local same = a:GetInstanceID() == b:GetInstanceID()
#include "slots/game/KeptMemory.h"

namespace ZodaDerira2 {

class ScriptAsset : public Object {
public:
    static void Describe(DescriptionOf<ScriptAsset>& type);
    int32_t InstanceId() const; // identifies the asset when scripts compare assets

    void StoreMember(const std::string& member, const Value& value);
    Value StoredMember(const std::string& member, const Value& byDefault = {}) const;

protected:
    virtual std::string OwnName() const = 0; // the name until a script sets another one
    virtual const Object& IdentityObject() const { return *this; }

private:
    std::string Name() const { return StoredMember("name", OwnName()).As<std::string>(); }
    void SetName(const std::string& name) { StoreMember("name", name); }

    struct Stored {
        Value value;
        KeptMemory memory;
    };
    std::map<std::string, Stored> _storedMembers;
};

} // namespace ZodaDerira2
