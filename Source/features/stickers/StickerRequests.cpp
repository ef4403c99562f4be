// The sticker book of a member of a club: he may ask it for a sticker, one at a time.
#include "core/logging/QzLogger.h"
#include "features/stickers/StickerBookDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventurePoint.h"
#include "game/clubs/Guild.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/player/Player.h"
#include "game/shared/MetaSharedKeys.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/messages/MessageBoxIntents.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

void StickerBookDataProvider::UpdateStickerRequestButtons() {
    const MetaSimulation& player = *Services().Player;
    StickerDetails->RequestEnabled->Set(
        StickerDetails->RequestOrDonateStickersFeatureEnabled->Value() && player.Guild()->IsValid() &&
        player.StickerRequestCooldownEnd() <= player.Now().ToDateTime() && StickerCollectionPreview->AdventurePoint &&
        StickerCollectionPreview->AdventurePoint->IsOpen());
}

// What the club's document says of the player's own request. A club that can't be asked has none.
Task<std::optional<std::string>> StickerBookDataProvider::FindOpenRequest() {
    if (!Services().Player->Guild()->IsValid()) co_return std::nullopt;
    try {
        const auto fetcher = _container.Lock()->Resolve<SharedValueFetcher>();
        const auto view = co_await fetcher->FetchViewAsync<GuildCollectableRequestsSharedView>(
            New<SharedKeyFetchRequest>(MetaSharedKeys::GuildCollectableRequests), FetchOption::RetrieveValuesOnly);
        for (const auto& [id, request] : view->Requests())
            if (request.MemberId == Services().Player->Player()->QzID() &&
                !request.IsExpired(Services().Time->CoordinatedNow()))
                co_return id;
    } catch (const Exception& e) {
        QzLogger::LogWarning("StickerBookDataProvider", "The club's requests can't be had: {0}", e.what());
    }
    co_return std::nullopt;
}

Task<> StickerBookDataProvider::UpdateGuildRequests() {
    if (!StickerDetails->RequestOrDonateStickersFeatureEnabled->Value()) co_return;
    const Ref<StickerBookDataProvider> self = RefTo(this);
    StickerDetails->WaitingForRequestUpdate->Set(true);
    _openRequest = co_await FindOpenRequest();
    if (ShowStickerDetails->Value()) UpdateStickerRequestButtons();
    StickerDetails->WaitingForRequestUpdate->Set(false);
}

void StickerBookDataProvider::OnRequestStickerFromClub() {
    if (StickerDetails->RequestEnabled->Value())
        DeferredClient::ForgetTask(Ask(New<RequestCollectableFromGuildCmd>(StickerDetails->Sticker->Proto)));
}

void StickerBookDataProvider::OnCancelStickerRequest() {
    if (_openRequest) DeferredClient::ForgetTask(Ask(New<CancelGuildCollectableRequestCmd>(*_openRequest)));
}

// The buttons then show what has come of it.
Task<> StickerBookDataProvider::Ask(Ref<ISimCommand> command) {
    const Ref<StickerBookDataProvider> self = RefTo(this);
    if (!StickerDetails->WaitingForRequestUpdate->Set(true)) co_return; // one thing after the other
    co_await Services().Commands->CheckAndDispatchAsync(command);
    co_await UpdateGuildRequests();
}

void StickerBookDataProvider::OnShowRequestTapTip() {
    if (!StickerDetails->RequestOrDonateStickersFeatureEnabled->Value()) return;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = Services().Text(Strings::GuildCollectibleCannotRequestTaptipTitle);
    tip->Message = Services().Text(Strings::GuildCollectibleCannotRequestTaptipMessage);
    Services().Panels().ActivateTapTip("CollectibleRequest", tip);
}

} // namespace Brackwen::Client
