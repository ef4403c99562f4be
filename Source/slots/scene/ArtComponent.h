#pragma once
// What artists put on the objects of a slot machine that must work from the moment the art is there, also on objects
// that aren't active: a tag, or what answers an event.
//
//     class Sparkle : public ArtComponent {
//         void Init() override;                    // once
//     };
//
//     copy->SetParent(&reel);
//     BeginArt(*copy);                             // whoever brings art into a machine says so, once it has its place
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
    void ForgetInit() { _hasInit = false; } // it may come again

private:
    bool _hasInit = false;
};

void BeginArt(const SceneObject& art); // all that stands on it and below it; strategies get the tags they wait for

} // namespace ZodaDerira2
