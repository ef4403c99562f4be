#pragma once
// The base class of the textures, sprites and materials of scripts. It has a name, and members that have no effect and
// only store what scripts assign.
//
//     texture.name = "Sky" texture.hideFlags = 4
//     local same = a:GetInstanceID() == b:GetInstanceID()
#include "slots/game/KeptMemory.h"

namespace ZodaDerira2 {

class ScriptAsset : public Object {
public:
    static void Describe(DescriptionOf<ScriptAsset>& type);
    int32_t InstanceId() const; // scripts compare assets by it

    void Remember(const std::string& member, const Value& value);
    Value Remembered(const std::string& member, const Value& byDefault = {}) const;

protected:
    virtual std::string OwnName() const = 0; // the name until a script sets another one
    virtual const Object& IdentityObject() const { return *this; }

private:
    std::string Name() const { return Remembered("name", OwnName()).As<std::string>(); }
    void SetName(const std::string& name) { Remember("name", name); }

    struct Kept {
        Value value;
        KeptMemory memory;
    };
    std::map<std::string, Kept> _remembered;
};

} // namespace ZodaDerira2
