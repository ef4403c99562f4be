#pragma once
// Says what the fingers on the screen may do, and follows them. One stands on the root of all scenes.
//
//     input->AddAllowedObject(buyButton);        // nothing else answers to the mouse
//     input->ClearAllowedObjects();
//
// Touches aren't held to that list: whoever guides a player with it covers the rest of the screen.
#include "client/EngineNames.h"

namespace Brackwen::Client {

class IUITelemetry;

class QzInputModule final : public Component {
public:
    static void Describe(DescriptionOf<QzInputModule>& type);

    std::vector<Handle<SceneObject>> AllowedObjects() const { return _allowedObjects; }
    void AddAllowedObject(SceneObject& object) { _allowedObjects.emplace_back(&object); }
    void RemoveAllowedObject(const SceneObject& object);
    void ClearAllowedObjects() { _allowedObjects.clear(); }
    bool IsInteractionBlocked(const SceneObject* object) const; // by that list

    SceneObject* GetCurrentFocusedSceneObject() const; // the one under the mouse

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    std::vector<Handle<SceneObject>> _allowedObjects;
    Ref<IUITelemetry> _telemetryHelper;
};

} // namespace Brackwen::Client
