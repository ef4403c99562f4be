#pragma once
// Base class of components that must be initialized as soon as a slot machine's art exists, even on inactive objects.
// Examples are tags and components that react to events.
//
//     class Sparkle : public ArtComponent {
//         void Init() override;                    // once
//     };
//
//     copy->SetParent(&reel);
//     InitializeArt(*copy);                             // call this after attaching new art to its parent
//
// Build() and BuildSceneObject() (SceneObjects.h) call InitializeArt() themselves.
#include "slots/Names.h"

namespace ZodaDerira2 {

class ArtComponent : public Component {
public:
    static void Describe(DescriptionOf<ArtComponent>& type);
    void Created() override { InitOnce(); }
    void InitOnce() {
        if (!std::exchange(_hasInit, true)) Init();
    }

protected:
    virtual void Init() = 0;
    void ResetInit() { _hasInit = false; } // allows another call of Init()

private:
    bool _hasInit = false;
};

// Initializes the art components on the object and below it, and passes tagged objects to the strategies that wait for
// them.
void InitializeArt(const SceneObject& art);

} // namespace ZodaDerira2
