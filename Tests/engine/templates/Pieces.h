#pragma once
// A test component with every kind of field that templates can set.
#include "engine/math/Curve.h"
#include "engine/scene/MethodCall.h"

namespace Qz::Engine::Testing {

enum class Shape { Round, Square };
void Describe(DescriptionOf<Shape>& type);

class Lamp : public Component {
public:
    static void Describe(DescriptionOf<Lamp>& type);
    void Switch(bool on, int32_t times) { log += (on ? "on" : "off") + std::to_string(times) + ' '; }
    void Blink() { log += "blink "; }
    void FieldsChanged() override {
        Component::FieldsChanged();
        ++changes;
    }

    Color _color;
    Shape _shape = Shape::Round;
    std::string _text;
    int32_t _watts = 0;
    std::optional<float> _limit;
    std::vector<Vec2> _points;
    Curve _glow;
    Handle<Lamp> _next;
    std::vector<Handle<SceneObject>> _targets;
    Ref<SceneObject> _sparkTemplate;
    std::vector<MethodCall> _onTap;

    std::string log;
    int changes = 0;
};

void RegisterTestComponents();

} // namespace Qz::Engine::Testing
