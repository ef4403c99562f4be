// Sticker requests in the sticker book. Club members can request one sticker at a time from their club.
#include "core/logging/QzLogger.h"
#include "features/clubs/stickers/GuildCollectableRequestsDataProvider.h"
#include "features/stickers/StickerBookDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventurePoint.h"
#include "game/clubs/Guild.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/player/Player.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/messages/MessageBoxIntents.h"
#include "session/commands/CommandBatch.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

void StickerBookDataProvider::UpdateStickerRequestButtons() {
    const MetaSimulation& player = *Services().Player;
    InGuild->Set(player.Guild()->PlayerIsMember());
    StickerDetails->RequestEnabled->Set(
        StickerDetails->RequestOrDonateStickersFeatureEnabled->Value() && InGuild->Value() &&
        player.StickerRequestCooldownEnd() <= player.Now().ToDateTime() && StickerCollectionPreview->AdventurePoint &&
        StickerCollectionPreview->AdventurePoint->IsOpen());
    StickerDetails->CancelEnabled->Set(InGuild->Value() && FindOwnRequest());
}

// Returns the player's own request to the club, or null if there is none.
const GuildCollectableRequest* StickerBookDataProvider::FindOwnRequest() const {
    const auto club =
        _container.Lock()->Resolve<IDataProvidingService>()->GetDataProvider<GuildCollectableRequestsDataProvider>();
    return club && club->GuildCollectableRequests->MyRequest ? &*club->GuildCollectableRequests->MyRequest : nullptr;
}

Task<> StickerBookDataProvider::UpdateGuildRequests(bool forceUpdate) {
    const Ref<IDataProvidingService> providers = _container.Lock()->Resolve<IDataProvidingService>();
    const auto club = providers->GetDataProvider<GuildCollectableRequestsDataProvider>();
    StickerDetails->WaitingForRequestUpdate->Set(club &&
                                                 StickerDetails->RequestOrDonateStickersFeatureEnabled->Value());
    if (!StickerDetails->WaitingForRequestUpdate->Value()) co_return;
    const Task<> update = club->GuildCollectableRequests->UpdateCollectableRequestData(forceUpdate);
    co_await update.End();
    if (update.HasFailed())
        QzLogger::LogWarning("StickerBookDataProvider", "The club's requests can't be fetched: {0}",
                             MessageOf(update.Failure()));
    if (ShowStickerDetails->Value()) UpdateStickerRequestButtons();
    StickerDetails->WaitingForRequestUpdate->Set(false);
}

void StickerBookDataProvider::OnRequestStickerFromClub() {
    if (StickerDetails->RequestEnabled->Value())
        DeferredClient::ForgetTask(
            SendRequestCommand(New<RequestCollectableFromGuildCmd>(StickerDetails->Sticker->Proto)));
}

void StickerBookDataProvider::OnCancelStickerRequest() {
    if (const GuildCollectableRequest* own = FindOwnRequest())
        DeferredClient::ForgetTask(SendRequestCommand(New<CancelGuildCollectableRequestCmd>(own->Id)));
}

// Sends the command to the server before fetching the requests again, so that the buttons show the result.
Task<> StickerBookDataProvider::SendRequestCommand(Ref<ISimCommand> command) {
    if (!StickerDetails->WaitingForRequestUpdate->Set(true)) co_return; // one request at a time
    co_await Services().Commands->CheckAndDispatchAsync(command).End();
    if (const auto services = _container.Lock(); services && services->Has<CommandBatch>())
        co_await services->Resolve<CommandBatch>()->FlushPendingBatchAsync().End();
    co_await UpdateGuildRequests(true);
}

void StickerBookDataProvider::OnShowRequestTapTip() {
    if (!StickerDetails->RequestOrDonateStickersFeatureEnabled->Value()) return;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = Services().Text(Strings::GuildCollectibleCannotRequestTaptipTitle);
    tip->Message = Services().Text(Strings::GuildCollectibleCannotRequestTaptipMessage);
    Services().Panels().ActivateTapTip("CollectibleRequest", tip);
}

} // namespace Brackwen::Client
