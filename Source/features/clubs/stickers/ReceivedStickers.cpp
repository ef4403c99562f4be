#include "features/clubs/stickers/ReceivedStickers.h"

#include "engine/text/RichText.h"
#include "features/MetaServices.h"
#include "features/stickers/StickerBookDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/quests/StickerBook.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

static void OpenBookAt(const MetaServices& services, const ProtoRef<ProtoResource>& resource) {
    const auto adventure = services.Player->AdventureManager()->GetAdventure(
        services.Content<ProtoAdventure>(HardCodedProtoIDs::Adventures::FirstCampaign));
    if (!adventure) return;
    const auto collection = services.Player->StickerBook()->GetCollectionByResource(resource);
    const auto book = New<StickerBookIntent>();
    book->AdventurePoints = adventure->AllPoints();
    const auto casino = std::ranges::find(book->AdventurePoints, collection, &AdventurePoint::CurrentStickerCollection);
    if (casino != book->AdventurePoints.end()) book->ShowAdventurePointCollection = *casino;
    services.Panels().ActivatePanel("StickerBookDialog", UILayerId::LocalPopupLayer5,
                                    {{&TypeOf<StickerBookDataProvider>(), book}});
}

void ShowReceivedStickers(Container& container, const ClaimedGuildCollectableRequestEvent& received) {
    const MetaServices services(container);
    services.Actions->TryTriggerAction("refresh_collection_pages"); // updates pages that are currently open
    services.Actions->TryTriggerAction("update_pips");              // the stickers may have completed a collection
    const ProtoRef<ProtoResource> sticker = received.Collectable->ProtoResource;
    const auto showNotice = [&](int32_t toasterId, const Ref<Object>& key) {
        const auto toaster = services.Resolver->GetOrDefaultByID<ProtoToaster>(toasterId);
        if (!toaster) return;
        const Guild::Member* const donor = services.Player->Guild()->Members().Find(received.ContributorQZID);
        container.Resolve<ToasterManager>()->QueueToaster(
            {.title = TextOf(toaster->TitleText()),
             .message = TextOf(
                 toaster->MessageText()->Format(sticker->FriendlyName, received.QuantityReceived,
                                                donor ? Engine::RichText::Escape(donor->Name) : Translated("Someone"))),
             .iconName = sticker->Icon,
             .backingName = toaster->BackingImage,
             .key = key,
             .onClick = [services, sticker] { OpenBookAt(services, sticker); }});
    };
    using namespace HardCodedProtoIDs;
    if (received.QuantityReceived > 0)
        showNotice(received.MultipleContributors ? CollectionRequestReceivedDonationsMulti
                                                 : CollectionRequestReceivedDonationsSingle,
                   received.Collectable.Proto());
    // A different key prevents this notice from replacing the one above.
    if (received.CompletedRequest)
        showNotice(CollectionRequestComplete, sticker.Proto());
    else if (received.RequestExpired)
        showNotice(CollectionRequestExpired, sticker.Proto());
}

} // namespace Brackwen::Client
