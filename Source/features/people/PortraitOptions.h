#pragma once
// Models for the portraits, badges and frames that players can choose: one for a list entry, and one for the details of
// a single option.
//
//     const auto option = New<PortraitOptionModel>();
//     option->Set(proto, *services.Player, false);
//     Details->Set(*option, *services.Player, option->Owned->Value());           // "Goto" shows how to earn it
#include "game/MetaSimulation.h"
#include "game/player/PortraitItems.h"
#include "screens/binding/BinderServices.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class PortraitOptionModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PortraitOptionModel>& type);
    // Doesn't change IsSelected.
    void Set(const Ref<ProtoPortraitOption>& proto, const MetaSimulation& player, bool isFacebookProfile);

    Ref<ProtoPortraitOption> Proto;
    int32_t OrderAcquired = 0; // number of options that the player acquired before this option
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<SpriteModel> Icon, LockedIcon;
    Own<BoolModel> Owned, HasSeen, IsSelected;
    Own<BoolModel> CanClaim;          // the option's quest is complete, and its reward can be claimed
    Own<BoolModel> IsFacebookDefault; // tapping the option logs in to the social network to use the player's picture
};

class PortraitItemDetailsModel final : public NamedModelCollection {
public:
    explicit PortraitItemDetailsModel(Ref<IDeepLinks> links = {}) : _deepLinkManager(std::move(links)) {}
    static void Describe(DescriptionOf<PortraitItemDetailsModel>& type);
    // Also shows the quest that awards the option, if there is one.
    void Set(const PortraitOptionModel& option, const Ref<MetaSimulation>& player, bool isUnlocked);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // handles "Goto"

    Own<SpriteModel> Icon;
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<IntModel> Progress, Goal;
    Own<BoolModel> ShowQuestProgress, Locked;
    Own<BoolModel> CanClaim; // the quest is complete and can be claimed only in this view
    ProtoRef<ProtoQuestFulfillment> AwardingQuest;

private:
    const Ref<IDeepLinks> _deepLinkManager; // may be null
    std::string _deepLinkAddress;
};

} // namespace Brackwen::Client
