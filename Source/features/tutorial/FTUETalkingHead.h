#pragma once
// A speaker in the tutorial: a picture or an animation, and a speech bubble with the speaker's name.
//
//     {"type": "FTUETalkingHead", "_character": "Face:Image", "_figure": "Face:CanvasGroup", "_skeletalAnim": "Face/Figure",
//      "_speechBox": "Bubble:CanvasGroup", "_speechLabel": "Bubble/Text:Label", "_nameLabel": "Bubble/Name/Text:Label",
//      "_nameRibbon": "Bubble/Name:Image"}
//
//     head->SetTalkingHead({.Icon = "characters/ada", .Name = "Ada", .Text = "Hello!"});
//     head->Show();
//     head->UpdateTalkingHead(next);            // only the parts that change fade out and in
//     head->Hide();
//
// An animated speaker is a template with a CharacterLibrary. The steps of the animation refer to its timelines by name.
#include "engine/frame/Sequence.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/tutorial/TalkingHeads.h"
#include "screens/EngineNames.h"
#include "screens/ui/transitions/DialogTransitionRectTransform.h"

namespace Brackwen::Client {

class IAssetLoader;

class FTUETalkingHead final : public Component {
public:
    enum class State : int32_t { Hidden, Showing, Visible, Hiding };

    struct Transition { // all times are in seconds
        static void Describe(DescriptionOf<Transition>& type);
        Handle<DialogTransitionRectTransform> RectTransition; // may be null
        float ShowDelay = 0, ShowDuration = 0.25f, HideDelay = 0, HideDuration = 0.25f;
    };
    struct Info {
        std::string Position; // name of the speaker's position
        std::string Icon;     // path of the picture
        Color Tint;
        std::string Name, Text;
        std::string Fx; // path of a template that is shown in front of the picture
        bool UseSkeletalAnim = false;
        Ref<FTUE::SkeletalAnim> SkeletalAnimInfo;
    };

    static void Describe(DescriptionOf<FTUETalkingHead>& type);

    Handle<CanvasGroup> _figure, _speechBox;
    Handle<Image> _character;
    Handle<SceneObject> _skeletalAnim; // the parent of an animated speaker
    Handle<Label> _speechLabel, _nameLabel;
    Handle<Graphic> _nameRibbon;
    Transition _characterTransition, _speechBoxTransition;

    void SetTalkingHead(const Info& info);    // without an animation
    void UpdateTalkingHead(const Info& info); // with an animation; the speaker must be visible
    void Show();
    void Hide();
    void ShowImmediate() { SetShownImmediately(true); }
    void HideImmediate() { SetShownImmediately(false); }

    State CurrentState() const;
    const std::string& CurrentName() const noexcept { return _info.Name; }
    bool IsMoving() const { return GetWorld().Animations.IsRunning(_transition); }

private:
    void SetShownImmediately(bool isShown);
    void StartTransition(bool isShown);
    void AddFade(Sequence& all, CanvasGroup& group, const Transition& part, bool isShown) const;
    void SetFigure();
    void PlayAnimation(SceneObject& figure) const;

    Ref<IAssetLoader> _assetLoader;
    Info _info;
    bool _isShown = false;
    TweenId _transition, _switch;
    Handle<SceneObject> _fx, _animated;
};

} // namespace Brackwen::Client
