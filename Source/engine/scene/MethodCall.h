#pragma once
// Calls described methods by name: what events in data, timeline signals and messages between components do.
//
//     CallMethod(card, "OnIntroEnd", {Value(5)});            // all components of the object that have it
//     BroadcastMethod(view, "EnableBindings");               // the same for all objects below, too
//
//     "_onClick": [{"target": "Card:Animator", "method": "SetBool", "arguments": ["IsOpen", true]}]
//
// Numbers, texts and enumerators become what the method takes. A component gets its call also while it is inactive.
#include "engine/scene/SceneObject.h"
#include "runtime/types/Array.h"

namespace Qz::Engine {

// Whether there was such a method. Of an object, its own one goes before those of its components.
bool CallMethod(EngineObject& target, std::string_view method, const std::vector<Value>& arguments = {});
bool BroadcastMethod(SceneObject& target, std::string_view method, const std::vector<Value>& arguments = {});

// One call as data; a field of several is an event to which templates subscribe.
struct MethodCall {
    static void Describe(DescriptionOf<MethodCall>& type);
    Handle<EngineObject> target;
    std::string method;
    Array<Value> arguments; // of another name than the lists of objects in stored data

    void Check() const;  // raises if the target has no such method, or that takes other arguments
    void Invoke() const; // nothing if the target is gone
};
void Invoke(const std::vector<MethodCall>& event);

} // namespace Qz::Engine
