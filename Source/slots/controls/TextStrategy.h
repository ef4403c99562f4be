#pragma once
// One of the machine's labels. Sequences set its text, and events can show and hide it.
//
//     "Title": {"Type": "TextStrategy", "Tags": {"TextSceneObject": "Title"},
//               "MetaData": {"ShowEventsList": ["ChestOpened"], "HideEventsList": ["ChestClosed"]}}
//     "wait Title SetText Free Spins", "wait Title Show true"
#include "engine/ui/Label.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {
namespace Strategies {

class TextStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TextStrategy>& type);
    void FinalizeStrategy() override;

private:
    Routine Show(Words words); // hides the text unless the word is "true"
    Routine SetText(Words words);
    void OnShowEvent() { StartRoutine(Show(ShowParameters)); }
    void OnHideEvent() { StartRoutine(Show(HideParameters)); }

    Handle<SceneObject> TextSceneObject; // this object or one of its descendants has the label
    Handle<Label> TextComponent;
    Words ShowEventsList, HideEventsList;
    Words ShowParameters{"true"}, HideParameters{"false"};
};

} // namespace Strategies

// A hint that bounces in from below, and drops out again if `goAway` is true. Animations and buttons start it.
class HintTextScript final : public Component {
public:
    static void Describe(DescriptionOf<HintTextScript>& type);
    void StartAnimation(bool goAway) { StartRoutine(Animation(goAway)); }

private:
    Routine Animation(bool goAway);
    void MoveBy(float height, float seconds, Ease ease);
};

// Copies a label's text to other labels whenever it changes, for example to the layers of a text effect.
class CopyTextMesh final : public Component {
public:
    static void Describe(DescriptionOf<CopyTextMesh>& type);
    void Created() override { Update(); }
    void Update() override;

private:
    Handle<Label> sourceTextMesh;
    std::vector<Handle<Label>> DestTextMeshes;
    std::string _copied;
};

// Copies a label's text to another label when it starts, and also in every frame if updateEveryFrame is set.
//
//     {"type": "DecoratorTextCopier", "sourceText": "Text:Label", "copyToText": "Shadow:Label", "updateEveryFrame": true}
class DecoratorTextCopier final : public Component {
public:
    static void Describe(DescriptionOf<DecoratorTextCopier>& type);
    void Start() override { CopyText(); }
    void Update() override {
        if (updateEveryFrame) CopyText();
    }
    void CopyText();

private:
    Handle<Label> sourceText, copyToText;
    bool updateEveryFrame = false;
};

} // namespace ZodaDerira2
