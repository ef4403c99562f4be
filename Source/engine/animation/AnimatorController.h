#pragma once
// The states of an Animator, and the transitions between them.
//
//     { "parameters": {"Highlight_On": "Trigger", "IsOn": "Bool", "Power": "Float", "Count": "Int"},
//       "states": {"Idle": {"clip": "Space/Idle"},                               // the first state is the initial one
//                  "Glow": {"clip": "Space/Glow", "speed": 2, "next": "Idle"}},  // `next` follows when the clip ends
//       "transitions": [{"to": "Glow", "when": ["Highlight_On"]},                // from any state
//                       {"from": "Glow", "to": "Idle", "when": ["!IsOn", "Power < 0.5"]}] }
//
// The Animator takes the first transition whose conditions are all met, then resets the triggers among these
// conditions.
#include "engine/animation/Clip.h"

namespace Qz::Engine {

enum class AnimatorParameterType : int32_t { Float = 1, Int = 3, Bool = 4, Trigger = 9 };
void Describe(DescriptionOf<AnimatorParameterType>& type);

class AnimatorController : public Object {
public:
    struct Parameter {
        std::string name;
        AnimatorParameterType type;
    };
    struct State {
        std::string name;
        Ref<Clip> clip; // may be null
        float speed = 1;
        std::string next; // if empty, the animator stays in this state
    };
    struct Condition {
        size_t parameter;
        enum Kind : uint8_t { Is, IsNot, Less, Greater, Equal } kind = Is;
        float value = 0;

        bool Holds(float actual) const;
    };
    struct Transition {
        std::string from; // empty for any state
        std::string to;
        std::vector<Condition> when;
    };

    static Ref<AnimatorController> Read(const JsonValue& node, FieldReader& reader);

    const State* FindState(std::string_view name) const;
    std::optional<size_t> FindParameter(std::string_view name) const;

    std::vector<Parameter> Parameters;
    std::vector<State> States;
    std::vector<Transition> Transitions;

private:
    Condition ReadCondition(const std::string& text) const;
    void RequireState(const std::string& name) const;
};

} // namespace Qz::Engine
