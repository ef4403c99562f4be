#pragma once
// Calls described methods by name, for events in data, timeline signals and messages between components.
//
//     CallMethod(card, "OnIntroEnd", {Value(5)});            // on each component that has the method
//     BroadcastMethod(view, "EnableBindings");               // also on all objects below
//
//     "_onClick": [{"target": "Card:Animator", "method": "SetBool", "arguments": ["IsOpen", true]}]
//
// Numbers, strings and enumerators are converted to the types of the method's parameters. Inactive components are
// called, too.
#include "engine/scene/SceneObject.h"
#include "runtime/types/Array.h"

namespace Qz::Engine {

// Returns whether the method was found. A method of the object itself takes precedence over those of its components.
bool CallMethod(EngineObject& target, std::string_view method, const std::vector<Value>& arguments = {});
bool BroadcastMethod(SceneObject& target, std::string_view method, const std::vector<Value>& arguments = {});

// A method call that is defined in data. A field with a list of MethodCalls is an event, such as `_onClick` above.
struct MethodCall {
    static void Describe(DescriptionOf<MethodCall>& type);
    Handle<EngineObject> target;
    std::string method;
    // Not a std::vector, because its type name would be the same as that of object lists in stored data.
    Array<Value> arguments;

    void Check() const;  // throws if the target has no such method, or if the arguments don't match the method
    void Invoke() const; // does nothing if the target is destroyed
};
void Invoke(const std::vector<MethodCall>& event);

} // namespace Qz::Engine
