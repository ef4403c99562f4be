#pragma once
// Calls described methods by name: for events in data, timeline signals and messages between components.
//
//     CallMethod(card, "OnIntroEnd", {Value(5)});            // all components of the object that have it
//     BroadcastMethod(view, "EnableBindings");               // the same for all objects below, too
//
//     "_onClick": [{"target": "Card:Animator", "method": "SetBool", "arguments": ["IsOpen", true]}]
//
// Numbers, strings and enumerators are converted to what the method takes. Inactive components are called, too.
#include "engine/scene/SceneObject.h"
#include "runtime/types/Array.h"

namespace Qz::Engine {

// Returns whether there was such a method. An object's own method takes precedence over those of its components.
bool CallMethod(EngineObject& target, std::string_view method, const std::vector<Value>& arguments = {});
bool BroadcastMethod(SceneObject& target, std::string_view method, const std::vector<Value>& arguments = {});

// A call that is written in data. A field with a list of MethodCalls is an event, such as `_onClick` above.
struct MethodCall {
    static void Describe(DescriptionOf<MethodCall>& type);
    Handle<EngineObject> target;
    std::string method;
    // Not a std::vector, because its type would have the same name as the lists of objects in stored data.
    Array<Value> arguments;

    void Check() const;  // throws if the target has no such method, or if it takes other arguments
    void Invoke() const; // does nothing if the target is destroyed
};
void Invoke(const std::vector<MethodCall>& event);

} // namespace Qz::Engine
