#include "features/prebingo/CasinoDataProvider.h"

#include "core/stats/ClampedValue.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureEvents.h"
#include "game/quests/StickerCollections.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

void CasinoDataProvider::Describe(DescriptionOf<CasinoDataProvider>& type) {
    using Self = CasinoDataProvider;
    type.Base<BrackwenDataProviderBase>();
    QZ_EACH(QZ_RECORD_FIELD, PropertyName, CasinoStarsModel, ShowStarsInfoCTA, CollectionProgress,
            CollectionProgressPercent, IsCollectionComplete)
    type.Injects(&Self::_actionRegistry, &Self::_commandDispatcher, &Self::_sequencer, &Self::_clock, &Self::_audio,
                 &Self::_gearUtils, &Self::_metaSimProvider, &Self::_protoResolver, &Self::_preferences, &Self::_panels)
        .InjectsIfThere(&Self::_choices, &Self::_dialogs);
}

std::string FirstVisibleMessage(const Sim::Proto::Report& report) {
    const auto& statuses = report.VisibleRequirementStatuses;
    return statuses.empty() ? std::string() : TextOf(statuses.front().UserMessage);
}

void CasinoDataProvider::SetCasino(const Ref<AdventurePoint>& adventurePoint) {
    _adventurePoint = adventurePoint;
    _misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    PropertyName->Set(Translated(adventurePoint->Proto()->FriendlyName));
    CasinoStarsModel->SetCasino(adventurePoint);
    UpdateCollectionProgress();
    UpdateStarsInfoCTA();
}

void CasinoDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](CasinoDataProvider& self, const AdventurePointStarsUpdatedEvent& updated) {
                                     if (updated.Point == self._adventurePoint) self.UpdateCollectionProgress();
                                 }});
}

void CasinoDataProvider::OnRemove() {
    _subscriber.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void CasinoDataProvider::UpdateCollectionProgress() {
    const auto collection = _adventurePoint ? _adventurePoint->CurrentStickerCollection() : nullptr;
    const auto progress =
        collection ? collection->GetCompletionProgress(Player()) : Sim::Proto::ProtoStickerCollection::Progress{};
    if (collection)
        CollectionProgress->SetUntyped(New<IClamped>(0, progress.Required, progress.Collected));
    else
        CollectionProgress->SetUntyped(0);
    CollectionProgressPercent->Set(
        progress.Required < 1 ? 0 : static_cast<float>(progress.Collected) / static_cast<float>(progress.Required));
    IsCollectionComplete->Set(collection && progress.Collected >= progress.Required);
}

void CasinoDataProvider::UpdateStarsInfoCTA() {
    ShowStarsInfoCTA->Set(_preferences->GetInt("has_seen_star_bonus_info_dialog") != 1 &&
                          _misc->IsMet(_misc->ShowStarInfoCTA, Player()));
}

void CasinoDataProvider::ShowPaytable(const Ref<ProtoZidorRoom>& room) const {
    if (!_dialogs) return;
    const auto paytable = New<PayTableIntent>();
    paytable->ZidorRoom = room;
    _dialogs->ShowPaytable(paytable);
}

std::string CasinoDataProvider::RoomPreference() const {
    return "last_zidor_room_selected_" + _adventurePoint->Proto()->Name();
}

} // namespace Brackwen::Client
