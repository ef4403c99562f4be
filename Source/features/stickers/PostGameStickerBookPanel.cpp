#include "features/stickers/PostGameStickerBookPanel.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"
#include "screens/ui/scene/Playables.h"

namespace Brackwen::Client {

static constexpr int32_t cStep = 20;          // milliseconds between checks of the animation
static constexpr int32_t cLongestWait = 4000; // maximum milliseconds to wait for a flight or timeline, which may loop
static constexpr int32_t cRareQuality = 3;    // the minimum quality of a rare sticker

void PostGameStickerBookPanel::Describe(DescriptionOf<PostGameStickerBookPanel>& type) {
    using Self = PostGameStickerBookPanel;
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _collectStartDirector, _collectContinueDirector, _collectEndDirector,
            _dooberSourceLocation, _stickerClaimSound)
    type.Method("Signal_PostGameStickerBook_Doobers", &Self::Signal_PostGameStickerBook_Doobers);
    type.Method("ContinueButton_Click", &Self::ContinueButton_Click);
    type.Method("TapToSkip_Click", &Self::TapToSkip_Click);
    type.Injects(&Self::_sequencer);
}

void PostGameStickerBookPanel::Show() {
    BrackwenStackedPanel::Show();
    _skipActivated = false;
    _actions.UnsubscribeAll();
    _actions.On(_uiActionReg, "post_game_sticker_book_show_stickers", this, &PostGameStickerBookPanel::OnShowStickers);
    _actions.On(_uiActionReg, "post_game_sticker_book_continue", this, &PostGameStickerBookPanel::ContinueButton_Click);
    _actions.On(_uiActionReg, "post_game_sticker_book_skip", this, &PostGameStickerBookPanel::TapToSkip_Click);
}

void PostGameStickerBookPanel::ReleaseAll() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::ReleaseAll();
}

void PostGameStickerBookPanel::OnShowStickers(const Value& stickers) {
    const auto loot =
        stickers.Is<PostGameStickerLoots>() ? stickers.As<PostGameStickerLoots>() : PostGameStickerLoots();
    if (loot.empty() || _collectSequenceRunning) {
        _uiActionReg->TriggerAction("post_game_sticker_book_stickers_finished");
        return;
    }
    _pending = loot;
    DeferredClient::ForgetTask(PlayCollectSequence());
}

Task<> PostGameStickerBookPanel::PlayCollectSequence() {
    _collectSequenceRunning = true;
    _audio->PostEvent(_stickerClaimSound);
    for (auto* director = &_collectStartDirector; !_pending.empty(); director = &_collectContinueDirector) {
        _audio->PostEvent("Play_ui_rewards_box_open");
        _hasSignalled = false;
        Restart(*director);
        for (int32_t waited = 0; waited < cLongestWait && (!_hasSignalled || _flying > 0); waited += cStep) {
            co_await _sequencer->ScaledDelay(cStep);
            if (IsDestroyed()) co_return;
            if (!_hasSignalled && !(*director && (*director)->IsPlaying())) Signal_PostGameStickerBook_Doobers();
        }
        _flying = 0;
        _audio->PostEvent("Play_ui_rewards_collect_item");
    }
    _uiActionReg->TriggerAction("post_game_sticker_book_stickers_finished");
    Restart(_collectEndDirector);
    for (int32_t waited = 0; waited < cLongestWait && _collectEndDirector && _collectEndDirector->IsPlaying();
         waited += cStep) {
        co_await _sequencer->ScaledDelay(cStep);
        if (IsDestroyed()) co_return;
    }
    _collectSequenceRunning = false;
}

void PostGameStickerBookPanel::Signal_PostGameStickerBook_Doobers() {
    if (!_collectSequenceRunning || _hasSignalled || _pending.empty()) {
        QzLogger::LogWarning("PostGameStickerBookPanel",
                             "Null completion task or no remaining sticker loot to display when receiving a doober "
                             "signal, ignoring the signal.");
        return;
    }
    _hasSignalled = true;
    const auto common = static_cast<size_t>(
        std::ranges::count_if(_pending, [](const auto& sticker) { return sticker->Quality < cRareQuality; }));
    _flying = !_skipActivated ? 1 : common > 0 ? common : _pending.size();
    for (size_t left = _flying; left > 0; --left) {
        const Ref<PostGameStickerLoot> sticker = _pending.back();
        _pending.pop_back();
        StartFlight(sticker);
    }
}

void PostGameStickerBookPanel::StartFlight(const Ref<PostGameStickerLoot>& sticker) {
    const Ref<LootVomitData> flight = LootVomitProvider::GenerateLootVomitData(sticker->StickerLoot);
    flight->Type = LootVomitType::ResourceStickers;
    if (_dooberSourceLocation) flight->OriginScreenPosition = ScreenPointOf(*_dooberSourceLocation, nullptr);
    flight->OnEffectFinished.Add([self = WeakTo(this)](LootVomitEffectBase&) {
        if (const auto panel = self.Lock(); panel && panel->_flying > 0) --panel->_flying;
    });
    flight->OnFirstReachDestination.Add([actions = _uiActionReg, sticker] {
        actions->TryTriggerAction("post_game_sticker_book_update_sticker", sticker);
    });
    _uiActionReg->TriggerAction("loot_vomit", flight);
}

void PostGameStickerBookPanel::ContinueButton_Click() {
    if (_collectSequenceRunning) return;
    _uiActionReg->TryTriggerAction("check_for_room_unlock_popup");
    CloseWithoutAction();
}

} // namespace Brackwen::Client
