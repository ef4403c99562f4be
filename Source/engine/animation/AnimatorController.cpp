#include "engine/animation/AnimatorController.h"

#include "core/config/Json.h"
#include "runtime/text/Parse.h"

namespace Qz::Engine {

QZ_ENUMERATION(AnimatorParameterType, Float, Int, Bool, Trigger)

bool AnimatorController::Condition::Holds(float actual) const {
    switch (kind) {
    case Is: return actual != 0;
    case IsNot: return actual == 0;
    case Less: return actual < value;
    case Greater: return actual > value;
    case Equal: return actual == value;
    }
    return false;
}

const AnimatorController::State* AnimatorController::FindState(std::string_view name) const {
    const auto found = std::ranges::find(States, name, &State::name);
    return found == States.end() ? nullptr : &*found;
}

std::optional<size_t> AnimatorController::FindParameter(std::string_view name) const {
    const auto found = std::ranges::find(Parameters, name, &Parameter::name);
    if (found == Parameters.end()) return {};
    return static_cast<size_t>(found - Parameters.begin());
}

// Parses "Name", "!Name" or "Name < 3".
AnimatorController::Condition AnimatorController::ReadCondition(const std::string& text) const {
    Condition condition{};
    const size_t sign = text.find_first_of("<>=");
    std::string name = text.substr(0, sign);
    if (sign != text.npos) {
        condition.kind = text[sign] == '<'   ? Condition::Less
                         : text[sign] == '>' ? Condition::Greater
                                             : Condition::Equal;
        const std::optional<float> value = TryParse<float>(std::string_view(text).substr(sign + 1));
        if (!value) throw FormatException("\"" + text + "\" isn't a name, one of < > = and a number.");
        condition.value = *value;
        name.erase(name.find_last_not_of(' ') + 1);
    } else if (name.starts_with('!')) {
        condition.kind = Condition::IsNot;
        name.erase(0, 1);
    }
    const std::optional<size_t> parameter = FindParameter(name);
    if (!parameter) throw KeyNotFoundException("There is no parameter " + name + ".");
    condition.parameter = *parameter;
    return condition;
}

void AnimatorController::RequireState(const std::string& name) const {
    if (!name.empty() && !FindState(name)) throw KeyNotFoundException("There is no state " + name + ".");
}

Ref<AnimatorController> AnimatorController::Read(const JsonValue& node, FieldReader& reader) {
    const Ref<AnimatorController> made = New<AnimatorController>();
    if (const auto* parameters = node["parameters"].TryAs<JsonObject>())
        for (const auto& [name, type] : *parameters)
            At("parameters." + name, [&] {
                reader.Read(&made->Parameters.emplace_back(name).type, StorageOf<AnimatorParameterType>::cStorage,
                            type);
            });
    for (const auto& [name, state] : node["states"].As<JsonObject>())
        At("states." + name, [&] {
            State& read = made->States.emplace_back(name);
            if (!state["clip"].IsNull()) reader.Read(&read.clip, StorageOf<Ref<Clip>>::cStorage, state["clip"]);
            read.speed = Json::GetValue<float>(state, "speed", 1);
            read.next = Json::GetValue<std::string>(state, "next");
        });
    if (made->States.empty()) throw FormatException("An animator needs a state to start in.");
    for (const State& state : made->States) At("states." + state.name, [&] { made->RequireState(state.next); });
    if (const auto* transitions = node["transitions"].TryAs<JsonArray>())
        for (const JsonValue& transition : *transitions)
            At("transitions", [&] {
                Transition& read = made->Transitions.emplace_back(Json::GetValue<std::string>(transition, "from"),
                                                                  transition["to"].As<std::string>());
                made->RequireState(read.from);
                made->RequireState(read.to);
                for (const JsonValue& condition : transition["when"].As<JsonArray>())
                    read.when.push_back(made->ReadCondition(condition.As<std::string>()));
            });
    return made;
}

} // namespace Qz::Engine
