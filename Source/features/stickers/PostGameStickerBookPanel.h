#pragma once
// Animates the stickers won in a round, which fly into the sticker book one by one. After the player taps, the
// remaining common stickers fly together, and then all rare ones.
//
//     {"type": "PostGameStickerBookPanel", "_collectStartDirector": "Pack:TimelinePlayer", "_dooberSourceLocation": "Pack"}
//
// Each run of a timeline releases the next sticker or group: when the timeline calls
// Signal_PostGameStickerBook_Doobers, or at its end if it never does.
#include "engine/animation/TimelinePlayer.h"
#include "features/stickers/PostGameStickerBookDataProvider.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class PostGameStickerBookPanel final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<PostGameStickerBookPanel>& type);

    Handle<TimelinePlayer> _collectStartDirector, _collectContinueDirector; // for the first group, and for later ones
    Handle<TimelinePlayer> _collectEndDirector;                             // may be null
    Handle<SceneObject> _dooberSourceLocation;
    std::string _stickerClaimSound = "Play_ui_doober_chips";

    void Show() override;
    void OnBackButtonPressed() override {} // ignored, because the player must collect the stickers

    void Signal_PostGameStickerBook_Doobers();
    void ContinueButton_Click();
    void TapToSkip_Click() { _skipActivated = true; }

protected:
    void ReleaseAll() override;

private:
    void OnShowStickers(const Value& stickers);
    Task<> PlayCollectSequence();
    void StartFlight(const Ref<PostGameStickerLoot>& sticker);

    PostGameStickerLoots _pending; // stickers that have yet to fly; the last one flies first
    size_t _flying = 0;            // number of stickers that are still flying
    bool _hasSignalled = false, _skipActivated = false, _collectSequenceRunning = false;

    ActionSubscriber _actions;
    Ref<DeferredClient::ISequencer> _sequencer;
};

} // namespace Brackwen::Client
