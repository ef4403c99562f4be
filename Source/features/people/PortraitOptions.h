#pragma once
// Models of the portraits, badges and frames that players can choose: an entry of a list, and the details of one
// option.
//
//     const auto option = New<PortraitOptionModel>();
//     option->Set(proto, *services.Player, false);
//     Details->Set(*option, *services.Player, option->Owned->Value());           // "Goto" leads to where it is earned
#include "game/MetaSimulation.h"
#include "game/player/PortraitItems.h"
#include "screens/binding/BinderServices.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class PortraitOptionModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PortraitOptionModel>& type);
    // Leaves IsSelected as it is.
    void Set(const Ref<ProtoPortraitOption>& proto, const MetaSimulation& player, bool isFacebookProfile);

    Ref<ProtoPortraitOption> Proto;
    int32_t OrderAcquired = 0; // how many options the player had before this one
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<SpriteModel> Icon, LockedIcon;
    Own<BoolModel> Owned, HasSeen, IsSelected;
    Own<BoolModel> CanClaim;          // the option's quest is done; a tap on the option offers to claim it
    Own<BoolModel> IsFacebookDefault; // a tap signs in to the social network, to use the player's picture there
};

class PortraitItemDetailsModel final : public NamedModelCollection {
public:
    explicit PortraitItemDetailsModel(Ref<IDeepLinks> links = {}) : _deepLinkManager(std::move(links)) {}
    static void Describe(DescriptionOf<PortraitItemDetailsModel>& type);
    // Also shows the quest that gives the option, if there is one.
    void Set(const PortraitOptionModel& option, const Ref<MetaSimulation>& player, bool isUnlocked);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "Goto"

    Own<SpriteModel> Icon;
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<IntModel> Progress, Goal;
    Own<BoolModel> ShowQuestProgress, Locked;
    Own<BoolModel> CanClaim; // the quest is done, and can only be claimed here
    ProtoRef<ProtoQuestFulfillment> AwardingQuest;

private:
    const Ref<IDeepLinks> _deepLinkManager; // may be null
    std::string _deepLinkAddress;
};

} // namespace Brackwen::Client
