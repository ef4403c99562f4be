#pragma once
// Lets the stickers of a round fly into the book, one after another. Once the player taps, all common ones fly
// together, and then all rare ones.
//
//     {"type": "PostGameStickerBookPanel", "_collectStartDirector": "Pack:TimelinePlayer", "_dooberSourceLocation": "Pack"}
//
// Each run of a timeline releases the next sticker or group, when it calls Signal_PostGameStickerBook_Doobers or else
// at its end.
#include "engine/animation/TimelinePlayer.h"
#include "features/stickers/PostGameStickerBookDataProvider.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class PostGameStickerBookPanel final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<PostGameStickerBookPanel>& type);

    Handle<TimelinePlayer> _collectStartDirector, _collectContinueDirector; // for the first group, and for the others
    Handle<TimelinePlayer> _collectEndDirector;                             // may be null
    Handle<SceneObject> _dooberSourceLocation;
    std::string _stickerClaimSound = "Play_ui_doober_chips";

    void Show() override;
    void OnBackButtonPressed() override {} // the player has to take the stickers

    void Signal_PostGameStickerBook_Doobers();
    void ContinueButton_Click();
    void TapToSkip_Click() { _skipActivated = true; }

protected:
    void ReleaseAll() override;

private:
    void OnShowStickers(const Value& stickers);
    Task<> Collect();
    void Fly(const Ref<PostGameStickerLoot>& sticker);

    PostGameStickerLoots _pending; // the last one goes first
    size_t _flying = 0;            // stickers of the current group
    bool _hasSignalled = false, _skipActivated = false, _collectSequenceRunning = false;

    ActionSubscriber _actions;
    Ref<DeferredClient::ISequencer> _sequencer;
};

} // namespace Brackwen::Client
