#include "features/events/EventPageDialog.h"

#include "features/events/AwardScreenEventCollectiblesPanel.h"

namespace Brackwen::Client {

void EventPageDialog::Describe(DescriptionOf<EventPageDialog>& type) {
    using Self = EventPageDialog;
    type.Base<EventDialog>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, StickersParent, BonusRoundItemFillDelay)
    type.Method("AnimateInStickers", &Self::AnimateInStickers);
    type.Method("TurnOnElement", &Self::TurnOnElement);
    type.Method("BonusRoundIntroFinish", &Self::BonusRoundIntroFinish);
    type.Injects(&Self::_sequencer);
}

void EventPageDialog::Show() {
    _eventPageDataProvider = GetDataProvider<EventPageDataProvider>();
    EventDialog::Show();
    if (!_eventPageDataProvider) return;
    for (const Ref<ModelBase>& sticker : *_eventPageDataProvider->EventStickers->Stickers)
        sticker.Cast<StickerModel>()->BonusRoundPlayFinishTimeline->Set(false);
}

// Triggers "event_popup_done" only if the page was opened in the lobby, not if it was opened after a round.
void EventPageDialog::OnHideComplete() {
    if (_eventPageDataProvider && !_eventPageDataProvider->PostGameMode->Value())
        _uiActionReg->TryTriggerAction("event_popup_done");
    _eventPageDataProvider = nullptr;
    EventDialog::OnHideComplete();
}

void EventPageDialog::TurnOnElement(const std::string& elementName) {
    if (!_eventPageDataProvider) return;
    const EventPageDataProvider& page = *_eventPageDataProvider;
    const std::pair<const char*, const Ref<BoolModel>&> elements[] = {{"HowToPlay", page.HowToPlayEnabled},
                                                                      {"Play", page.PlayEnabled},
                                                                      {"Timer", page.TimerEnabled},
                                                                      {"TurnIn", page.TurnInEnabled}};
    for (const auto& [name, isOn] : elements)
        if (name == elementName) isOn->Set(true);
}

void EventPageDialog::AnimateInStickers() { AwardScreenEventCollectiblesPanel::AnimateIn(_sequencer, StickersParent); }

void EventPageDialog::BonusRoundIntroFinish() {
    if (!_eventPageDataProvider) return;
    _eventPageDataProvider->SetBonusRoundStickerProgress();
    _sequencer->RunUnsequenced(
        [page = _eventPageDataProvider, sequencer = _sequencer, interval = BonusRoundItemFillDelay] {
            return FillStickersOneByOne(page, sequencer, interval);
        });
}

Task<> EventPageDialog::FillStickersOneByOne(Ref<EventPageDataProvider> page, Ref<DeferredClient::ISequencer> sequencer,
                                             int32_t interval) {
    for (const Ref<ModelBase>& each : ArrayModel::Elements(page->EventStickers->Stickers->Items())) {
        const auto sticker = each.Cast<StickerModel>();
        sticker->BonusRoundPlayFinishTimeline->Set(sticker->IsCompleted->Value());
        if (sticker->IsCompleted->Value()) co_await sequencer->ScaledDelay(interval);
    }
    page->BonusRoundPlayTurnInSequence->Set(page->IsFullStickerProgress->Value());
}

} // namespace Brackwen::Client
