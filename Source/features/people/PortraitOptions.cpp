#include "features/people/PortraitOptions.h"

#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/quests/ProtoQuest.h"
#include "game/quests/QuestCommands.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(PortraitOptionModel, NamedModelCollection, FriendlyName, FriendlyDescription, Icon, LockedIcon, Owned,
               HasSeen, IsSelected, CanClaim, IsFacebookDefault)
QZ_SCREEN_DATA(PortraitItemDetailsModel, NamedModelCollection, Icon, FriendlyName, FriendlyDescription, Progress, Goal,
               ShowQuestProgress, Locked, CanClaim)

// Returns whether all players own the option from the start.
static bool IsDefaultOption(int32_t option) {
    namespace IDs = HardCodedProtoIDs;
    return option == IDs::DefaultPortraitKey || option == IDs::DefaultBadgeKey || option == IDs::DefaultFrameKey;
}

void PortraitOptionModel::Set(const Ref<ProtoPortraitOption>& proto, const MetaSimulation& player,
                              bool isFacebookProfile) {
    const std::string& ownPicture = player.Player()->FacebookProfileImg();
    const bool showsOwnPicture = proto->ProtoID() == HardCodedProtoIDs::DefaultPortraitKey && !ownPicture.empty();
    const auto item = player.PortraitItems()->Find(proto->ProtoID());
    Proto = proto;
    OrderAcquired = item ? item->OrderAcquired : 0;
    FriendlyName->Set(Translated(proto->FriendlyName));
    FriendlyDescription->Set(Translated(proto->FriendlyDescription));
    Icon->Set(showsOwnPicture ? ownPicture : proto->Image);
    LockedIcon->Set(proto->LockedImage);
    Owned->Set(item || IsDefaultOption(proto->ProtoID()));
    HasSeen->Set(item && item->HasSeenUnlocked);
    IsFacebookDefault->Set(isFacebookProfile);
}

void PortraitItemDetailsModel::Set(const PortraitOptionModel& option, const Ref<MetaSimulation>& player,
                                   bool isUnlocked) {
    const ProtoPortraitOption& proto = *option.Proto;
    Icon->Set(option.Icon->ResourceIDModel->Value());
    FriendlyName->Set(option.FriendlyName->Value());
    _deepLinkAddress = proto.DeepLinkURI;
    AwardingQuest = proto.AwardingQuest;
    CanClaim->Set(ClaimFulfillmentQuestCmd(AwardingQuest).CanClaim(player));
    if (const auto quest = AwardingQuest.Proto()) {
        const auto context = New<Sim::Quests::QuestContext>(player, quest);
        FriendlyDescription->Set(quest->GetFriendlyDescription(context));
        Progress->Set(quest->HasProgress() ? quest->GetProgress(player) : 0);
        Goal->Set(quest->GetGoal(context));
        Locked->Set(true);
        ShowQuestProgress->Set(true);
        return;
    }
    const bool hasOwnText = !isUnlocked && !proto.LockedDescription.empty();
    FriendlyDescription->Set(Translated(hasOwnText ? proto.LockedDescription : proto.FriendlyDescription));
    Locked->Set(!isUnlocked);
    ShowQuestProgress->Set(false); // may still be true from the previous option
}

// Returns false so that other handlers can react to the action as well.
bool PortraitItemDetailsModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams&) {
    if (actionName == "Goto" && _deepLinkManager && !_deepLinkAddress.empty())
        _deepLinkManager->OpenLink(_deepLinkAddress, {});
    return false;
}

} // namespace Brackwen::Client
