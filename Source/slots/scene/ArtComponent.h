#pragma once
// The base class of components that must work as soon as a slot machine's art is there, even on inactive objects: tags,
// or components that react to an event.
//
//     class Sparkle : public ArtComponent {
//         void Init() override;                    // once
//     };
//
//     copy->SetParent(&reel);
//     BeginArt(*copy);                             // call this for new art once it has its parent
//
// Build and BuildSceneObject (SceneObjects.h) do that themselves.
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
    void ForgetInit() { _hasInit = false; } // Init may be called again

private:
    bool _hasInit = false;
};

// Initializes all art components of the object and below it, and gives strategies the tagged objects that they wait
// for.
void BeginArt(const SceneObject& art);

} // namespace ZodaDerira2
