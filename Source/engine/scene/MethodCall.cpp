#include "engine/scene/MethodCall.h"

#include "core/helpers/ValueConversion.h"

namespace Qz::Engine {

QZ_RECORD(MethodCall, target, method, arguments)

static Value ConvertTo(const Value& value, const Storage& wanted) {
    const Type& type = *wanted.type;
    if (value.IsEmpty() || value.GetType().IsA(type) || wanted.hold == Hold::Anything) return value;
    if (const std::string* name = value.Is<std::string>() ? &value.As<std::string>() : nullptr)
        for (const Enumerator& enumerator : type.Enumerators())
            if (enumerator.name == *name) return Value(ValueView(type, &enumerator.value));
    return Core::ConvertScalar(value, type.UnderlyingType() ? *type.UnderlyingType() : type);
}

static std::vector<Value> ConvertAll(const Method& method, const std::vector<Value>& arguments) {
    const size_t wanted = method.parameters.size();
    const bool isEnough = arguments.size() >= wanted || method.parameters[arguments.size()].defaultValue;
    if (arguments.size() > wanted || !isEnough)
        throw ArgumentException(method.declaringType->FullName() + "." + method.name + " takes " +
                                std::to_string(wanted) + " arguments, not " + std::to_string(arguments.size()) + ".");
    std::vector<Value> converted;
    for (size_t i = 0; i < arguments.size(); ++i)
        converted.push_back(ConvertTo(arguments[i], *method.parameters[i].storage));
    return converted;
}

// Visits the target if it has the method. Otherwise, visits those of the target's components that have it. Components
// that are added in the meantime aren't visited.
static bool VisitMethods(EngineObject& target, std::string_view name, const auto& visit) {
    if (const Method* method = target.GetType().FindMethod(name)) {
        visit(target, *method);
        return true;
    }
    const auto* object = dynamic_cast<SceneObject*>(&target);
    bool isFound = false;
    for (const auto& component : object ? object->Components() : std::vector<Ref<Component>>()) {
        const Method* method = component->IsDestroyed() ? nullptr : component->GetType().FindMethod(name);
        if (!method) continue;
        visit(*component, *method);
        isFound = true;
    }
    return isFound;
}

bool CallMethod(EngineObject& target, std::string_view name, const std::vector<Value>& arguments) {
    std::vector<std::pair<Ref<EngineObject>, const Method*>> calls; // collected first: a call may change the object
    VisitMethods(target, name,
                 [&](EngineObject& on, const Method& method) { calls.emplace_back(RefTo(&on), &method); });
    for (const auto& [on, method] : calls) {
        std::vector<Value> converted = ConvertAll(*method, arguments);
        if (!on->IsDestroyed()) method->Invoke(*on, converted);
    }
    return !calls.empty();
}

bool BroadcastMethod(SceneObject& target, std::string_view method, const std::vector<Value>& arguments) {
    const Ref<SceneObject> keptAlive = RefTo(&target);
    bool isFound = CallMethod(target, method, arguments);
    for (const auto& child : std::vector(target.Children())) isFound |= BroadcastMethod(*child, method, arguments);
    return isFound;
}

void MethodCall::Check() const {
    const auto check = [&](EngineObject&, const Method& found) { ConvertAll(found, arguments); };
    if (!target) throw ArgumentNullException("target", "The call of " + method + " has no target.");
    if (!VisitMethods(*target, method, check))
        throw KeyNotFoundException(target->GetType().FullName() + " has no method " + method + ".");
}

void MethodCall::Invoke() const {
    if (const Ref<EngineObject> keptAlive = RefTo(target.Get())) CallMethod(*keptAlive, method, arguments);
}

void Invoke(const std::vector<MethodCall>& event) {
    for (const MethodCall& call : std::vector(event)) call.Invoke();
}

} // namespace Qz::Engine
