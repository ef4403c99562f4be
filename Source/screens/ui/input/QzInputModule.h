#pragma once
// Decides what the fingers on the screen may do, and reports them. The root of all scenes has one.
//
//     input->AddAllowedObject(buyButton);        // nothing else answers to the mouse
//     input->ClearAllowedObjects();
//
// Arrow keys, Enter and Back go to the selected object (INavigationHandler). Touches ignore that list: code that guides
// a player with it covers the rest of the screen.
#include "screens/EngineNames.h"

namespace Qz::Engine {
class Screen;
}

namespace Brackwen::Client {

class IUITelemetry;

class QzInputModule final : public Component {
public:
    static void Describe(DescriptionOf<QzInputModule>& type);

    float InputActionsPerSecond = 10; // while a direction is held
    float RepeatDelay = 0.5f;         // seconds before the first of them

    std::vector<Handle<SceneObject>> AllowedObjects() const { return _allowedObjects; }
    void AddAllowedObject(SceneObject& object) { _allowedObjects.emplace_back(&object); }
    void RemoveAllowedObject(const SceneObject& object);
    void ClearAllowedObjects() { _allowedObjects.clear(); }
    bool IsInteractionBlocked(const SceneObject* object) const; // true if objects are allowed, but not this one

    SceneObject* GetCurrentFocusedSceneObject() const; // the one under the mouse

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void ReportTouch(const Screen& screen) const;
    void Navigate(const Pointer& pointer);
    bool Move(Vec2 way);

    std::vector<Handle<SceneObject>> _allowedObjects;
    Vec2 _lastMove;
    int32_t _movesInARow = 0;
    float _sinceLastMove = 1; // seconds
    Ref<IUITelemetry> _telemetryHelper;
};

} // namespace Brackwen::Client
