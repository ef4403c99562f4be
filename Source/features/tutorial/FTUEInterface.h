#pragma once
// Shows the tutorial on a panel or in a scene, next to the objects that it explains. The interface has an overlay, an
// arrow, positions for speakers, and names for parts of the panel. All of these are optional. FTUEManager uses its own
// interface for those that are missing.
//
//     {"type": "FTUEInterface", "_ftueKey": "shop", "_overlay": "Overlay:FTUEOverlay", "_arrow": "Arrow:PointerArrow",
//      "_talkingHeadEntries": [{"Key": "left", "Value": "Left:FTUETalkingHead"}],
//      "_interactRectEntries": [{"Key": "buy", "Value": "Card/Buy"}]}
#include "features/tutorial/FTUEOverlay.h"
#include "features/tutorial/FTUETalkingHead.h"
#include "features/tutorial/PointerArrow.h"
#include "screens/binding/TutorialTarget.h"
#include "screens/ui/transitions/DialogTransitionFade.h"

namespace Brackwen::Sim::Proto {
class HideFTUEEffect;
}

namespace Brackwen::Client {

// Makes this component's object available to the tutorial by a key.
class FTUETarget : public TutorialTarget<Component> {
public:
    static void Describe(DescriptionOf<FTUETarget>& type);
    Handle<Engine::Camera> Camera; // the camera that shows objects in the world; null: the first active one
};

class FTUEInterface final : public FTUETarget {
public:
    struct TalkingHeadEntry {
        static void Describe(DescriptionOf<TalkingHeadEntry>& type);
        std::string Key; // name of the speaker's position
        Handle<FTUETalkingHead> Value;
    };
    struct RectEntry {
        static void Describe(DescriptionOf<RectEntry>& type);
        std::string Key;
        Handle<Engine::SceneObject> Value;
    };

    static void Describe(DescriptionOf<FTUEInterface>& type);

    Handle<FTUEOverlay> _overlay;
    Handle<PointerArrow> _arrow;
    std::vector<TalkingHeadEntry> _talkingHeadEntries;
    std::vector<RectEntry> _interactRectEntries; // if several have the same name, the last one is used
    Handle<DialogTransitionFade> Scrim;

    Engine::SceneObject* TryGetTarget(const std::string& name) const; // null if there is none
    std::optional<Rect> TryGetInteractRect(const std::string& name) const;
    void AddAliasMapping(const std::string& name, const std::string& alias); // ignored if the alias is in use

    // For each step, call StartUpdate() and SetTalkingHead(), then HideOrUpdateTalkingHeads(), and ShowTalkingHeads()
    // once nothing moves any more.
    void StartUpdate() { _speaking.clear(); }
    bool SetTalkingHead(const FTUETalkingHead::Info& info); // returns false if there is no such position
    void HideOrUpdateTalkingHeads();
    void ShowTalkingHeads();
    void SetScrim(bool isShown);
    bool HasScrim() const { return Scrim && Scrim->Owner().IsActiveSelf(); } // also true while the scrim fades out

    void Hide(const Ref<Sim::Proto::HideFTUEEffect>& effect); // hides everything; null: uses the default durations
    void HideImmediate();
    bool AreHeadsMoving() const;
    bool IsMoving() const;

private:
    std::vector<FTUETalkingHead::Info> _speaking;
};

} // namespace Brackwen::Client
