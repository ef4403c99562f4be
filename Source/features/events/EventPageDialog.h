#pragma once
// The dialog that contains an event's page. Its timelines control the order in which the page's elements appear, with
// calls such as:
//
//     "calls": [[0.2, "AnimateInStickers"], [0.6, "TurnOnElement", ["Timer"]], [1.4, "BonusRoundIntroFinish"]]
//
//     {"type": "EventPageDialog", "ClosesOn": ["event_popup_close"], "BackAction": "bonus_round_main_screen_close",
//      "StickersParent": "Body/Stickers"}
//
// Each sticker below "Body/Stickers" needs an Animator with the trigger "In".
#include "features/events/EventDialog.h"
#include "features/events/EventPageDataProvider.h"
#include "screens/frame/ISequencer.h"

namespace Brackwen::Client {

class EventPageDialog final : public EventDialog {
public:
    static void Describe(DescriptionOf<EventPageDialog>& type);

    Handle<SceneObject> StickersParent;
    int32_t BonusRoundItemFillDelay = 150; // milliseconds between the animations of two complete stickers

    void Show() override;

    void AnimateInStickers();
    void TurnOnElement(const std::string& elementName); // "HowToPlay", "Play", "Timer" or "TurnIn"
    void BonusRoundIntroFinish();

protected:
    void OnHideComplete() override;

private:
    static Task<> FillStickersOneByOne(Ref<EventPageDataProvider> page, Ref<DeferredClient::ISequencer> sequencer,
                                       int32_t interval);

    Ref<EventPageDataProvider> _eventPageDataProvider; // set while the dialog is shown
    Ref<DeferredClient::ISequencer> _sequencer;
};

} // namespace Brackwen::Client
