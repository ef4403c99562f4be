#include "slots/scripts/ComponentFace.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Body.h"
#include "slots/animation/AnimatorDrivers.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/LuaActions.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/scripts/SceneObjectFace.h"

#include <cmath>

namespace ZodaDerira2 {

using Part = Ref<EngineObject>;

template<size_t cName>
static void SetCallback(const Part& self, const Ref<LuaValue>& function, const VariadicArguments& arguments) {
    static constexpr const char* cNames[] = {"UpdateCallback", "LateUpdateCallback", "FixedUpdateCallback",
                                             "OnDestroyCallback"};
    ScriptMemory::Of(ObjectOf(*self)).SetCallback(*self, cNames[cName], function, arguments.values);
}

void DescribeCommonMembers(TypeDescription& type) {
    type.Property(
        "name", [](const Part& self) { return ObjectOf(*self).Name; },
        [](const Part& self, const std::string& name) { ObjectOf(*self).Name = name; });
    type.Property(
        "hideFlags",
        [](const Part& self) {
            const Value& written = ScriptMemory::Of(ObjectOf(*self)).Settings["hideFlags"];
            return written.IsEmpty() ? Value(0) : written;
        },
        [](const Part& self, const Value& flags) { ScriptMemory::Of(ObjectOf(*self)).Settings["hideFlags"] = flags; });
    type.Property("instanceID", [](const Part& self) { return InstanceIdOf(ObjectOf(*self)); });
    type.Property("_runnerInstance", [](const Part& self) {
        return Ref<Object>(RefTo(&SlotGame::Of(ObjectOf(*self)).Service<LuaActions>()));
    });
    type.Property("_parentScript", [](const Part& self) {
        return SlotGame::Of(ObjectOf(*self)).Service<LuaGameScriptsManager>().CallingScript();
    });
    type.Method("GetInstanceID", [](const Part& self) { return InstanceIdOf(*self); }, {"self"});
    type.Method("ToString", [](const Part& self) { return ObjectOf(*self).Name; }, {"self"});
    type.Method("Destroy",
                [](const Part& self) {
                    Destroy(self);
                    if (auto* memory = ObjectOf(*self).Get<ScriptMemory>()) memory->EndCallbacksOf(*self);
                },
                {"self"});
    const std::vector<std::string> cParameters{"self", "function", "arguments"};
    type.Method("SetUpdateCallback", &SetCallback<0>, cParameters);
    type.Method("SetLateUpdateCallback", &SetCallback<1>, cParameters);
    type.Method("SetFixedUpdateCallback", &SetCallback<2>, cParameters);
    type.Method("SetOnDestroyCallback", &SetCallback<3>, cParameters);
}

void ComponentFace::Describe(DescriptionOf<ComponentFace>& type) {
    DescribeCommonMembers(type);
    for (const char* name : {"SceneObject", "Transform"})
        type.Property(name, [](const Ref<Component>& self) { return RefTo(&self->Owner()); });
    type.Property(
        "Enabled", [](const Ref<Component>& self) { return self->IsEnabled(); },
        [](const Ref<Component>& self, bool isEnabled) { self->SetEnabled(isEnabled); });
}

// Bodies. Their mass is always 1.

namespace {

using BodyRef = Ref<Body>;
constexpr float cDegreesPerRadian = 57.2957795f;

// Returns the factor by which a force is multiplied in this frame. Modes 0 (force) and 5 (acceleration) act over time,
// and the other modes act instantly.
float ForceFactor(const BodyRef& self, int32_t mode) {
    return mode == 0 || mode == 5 ? self->GetWorld().FrameSeconds() : 1;
}

void AddForce(const BodyRef& self, Vec3 force, int32_t mode) {
    self->Velocity = self->Velocity + force * ForceFactor(self, mode);
}

// Uses the moment of inertia of a rectangular plate of the object's size.
void AddTorque(const BodyRef& self, Vec3 torque, int32_t mode) {
    const Vec2 size = self->Owner().Area.size;
    const float inertia = std::max(1.0f, (size.x * size.x + size.y * size.y) / 12);
    self->Spin = self->Spin + torque * (cDegreesPerRadian / inertia * ForceFactor(self, mode));
}

void AddForceAtPosition(const BodyRef& self, const Vec3& force, const Vec3& point, int32_t mode) {
    AddForce(self, force, mode);
    AddTorque(self, Cross(point - self->Owner().WorldPosition(), force), mode);
}

void AddRelativeForce(const BodyRef& self, const Vec3& force, int32_t mode) {
    const Matrix turn = Matrix::Turned(self->Owner().ToWorld().Angles());
    AddForce(self, (turn * Vec4{force.x, force.y, force.z, 0}).Xyz(), mode);
}

// The contact and overlap events for which scripts can set and unset a callback.
constexpr const char* cContactEvents[] = {"OnContactEnter",  "OnContactStay",    "OnContactExit",    "OnOverlapEnter",
                                          "OnOverlapStay",   "OnOverlapExit",    "OnContactEnter2D", "OnContactStay2D",
                                          "OnContactExit2D", "OnOverlapEnter2D", "OnOverlapStay2D",  "OnOverlapExit2D"};

template<size_t cAt> void DescribeContactCallbacks(TypeDescription& type) {
    static const std::string sName = std::string(cContactEvents[cAt]) + "Callback";
    type.Method("Set" + sName,
                [](const BodyRef& self, const Ref<LuaValue>& function, const VariadicArguments& arguments) {
                    ScriptMemory::Of(self->Owner()).SetCallback(*self, sName, function, arguments.values);
                },
                {"self", "function", "arguments"});
    type.Method("Unset" + sName,
                [](const BodyRef& self) { ScriptMemory::Of(self->Owner()).RemoveCallback(*self, sName); }, {"self"});
}

} // namespace

void BodyFace::Describe(DescriptionOf<BodyFace>& type) {
    type.Property(
        "Velocity", [](const BodyRef& self) { return self->Velocity; },
        [](const BodyRef& self, const Vec3& velocity) { self->Velocity = velocity; });
    // A vector in radians per second. Scripts can also assign a number, in degrees per second about the z axis.
    type.Property(
        "AngularVelocity", [](const BodyRef& self) { return self->Spin * (1 / cDegreesPerRadian); },
        [](const BodyRef& self, const Value& spin) {
            self->Spin = spin.Is<double>() ? Vec3{0, 0, static_cast<float>(spin.As<double>())}
                                           : spin.As<Vec3>() * cDegreesPerRadian;
        });
    type.Property(
        "AngularDrag", [](const BodyRef& self) { return self->SpinDrag; },
        [](const BodyRef& self, float drag) { self->SpinDrag = drag; });
    type.Method("AddForce", [](const BodyRef& self, const Vec3& force, int32_t mode) { AddForce(self, force, mode); },
                {"self", "force", "mode"})
        .Defaults({0});
    type.Method("AddForceAtPosition", &AddForceAtPosition, {"self", "force", "position", "mode"}).Defaults({0});
    type.Method("AddRelativeForce", &AddRelativeForce, {"self", "force", "mode"}).Defaults({0});
    type.Method("AddTorque",
                [](const BodyRef& self, const Vec3& torque, int32_t mode) { AddTorque(self, torque, mode); },
                {"self", "torque", "mode"})
        .Defaults({0});
    type.Method("AddTorque",
                [](const BodyRef& self, float torque, int32_t mode) {
                    AddTorque(self, {0, 0, torque}, mode);
                },
                {"self", "torque", "mode"})
        .Defaults({0});
    [&]<size_t... N>(std::index_sequence<N...>) {
        (DescribeContactCallbacks<N>(type), ...);
    }(std::make_index_sequence<std::size(cContactEvents)>());
}

// Animators and curves.

void AnimatorFace::Describe(DescriptionOf<AnimatorFace>& type) {
    using Self = Ref<Animator>;
    type.Method("SetInteger",
                [](const Self& self, const std::string& name, int32_t value) { self->SetInteger(name, value); },
                {"self", "name", "value"});
    type.Method("SetFloat", [](const Self& self, const std::string& name, float value) { self->SetFloat(name, value); },
                {"self", "name", "value"});
    type.Method("GetInteger", [](const Self& self, const std::string& name) { return self->GetInteger(name); },
                {"self", "name"});
    type.Method("GetBool", [](const Self& self, const std::string& name) { return self->GetBool(name); },
                {"self", "name"});
    type.Method("GetFloat", [](const Self& self, const std::string& name) { return self->GetFloat(name); },
                {"self", "name"});
    type.Method("Play",
                [](const Self& self, const std::string& state) {
                    if (CanPlay(self.Get(), state)) self->Play(state);
                },
                {"self", "state"});
}

void CurvesFace::Describe(DescriptionOf<CurvesFace>& type) {
    type.Method("GetCurve",
                [](const Ref<AnimationCurveUtil>& self, const std::string& key) { return self->Curves.At(key); },
                {"self", "key"});
    type.Method("Evaluate",
                [](const Ref<AnimationCurveUtil>& self, const std::string& key, float time) {
                    return self->Curves.At(key).At(time);
                },
                {"self", "key", "time"});
}

} // namespace ZodaDerira2
