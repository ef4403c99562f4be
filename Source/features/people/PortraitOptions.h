#pragma once
// A portrait, badge or frame that a player can choose, as lists show it, and the details of one of them.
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
    int32_t OrderAcquired = 0; // among those that the player owns
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<SpriteModel> Icon, LockedIcon;
    Own<BoolModel> Owned, HasSeen, IsSelected;
    Own<BoolModel> CanClaim;          // its quest is done; a tap on it offers to claim it
    Own<BoolModel> IsFacebookDefault; // it stands for the player's picture in the social network
};

class PortraitItemDetailsModel final : public NamedModelCollection {
public:
    explicit PortraitItemDetailsModel(Ref<IDeepLinks> links = {}) : _deepLinkManager(std::move(links)) {}
    static void Describe(DescriptionOf<PortraitItemDetailsModel>& type);
    // With the quest that gives it, if there is one.
    void Set(const PortraitOptionModel& option, const Ref<MetaSimulation>& player, bool isUnlocked);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "Goto"

    Own<SpriteModel> Icon;
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<IntModel> Progress, Goal;
    Own<BoolModel> ShowQuestProgress, Locked;
    Own<BoolModel> CanClaim; // the quest is done, and no other list offers to claim it
    ProtoRef<ProtoQuestFulfillment> AwardingQuest;

private:
    const Ref<IDeepLinks> _deepLinkManager; // may be missing
    std::string _deepLinkAddress;
};

} // namespace Brackwen::Client
