#pragma once
// The portraits, badges and frames that the player owns. Player.h contains the player's current selection.
//
//     portraits->Add(New<PortraitItem>(option, portraits->Count()), true);        // false if already owned
//     portraits->OwnsPortraitItem(option->ProtoID())
//     portraits->RecentAcquired(3, ePortraitOptionType::Badge)                    // latest first
#include "content/ProtoObject.h"
#include "game/resources/UniqueInventory.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

enum class ePortraitOptionType : int32_t { Portrait, Badge, Frame };
void Describe(DescriptionOf<ePortraitOptionType>& type);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

class ProtoQuest;
class ProtoQuestFulfillment;

class ProtoPortraitOption final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPortraitOption>& type);

    std::string FriendlyName, ShortName, FriendlyDescription, LockedDescription;
    std::string Background, Image, LockedImage;
    ePortraitOptionType OptionType = ePortraitOptionType::Portrait;
    std::string DeepLinkURI;
    ProtoRef<ProtoQuestFulfillment> AwardingQuest; // quest that awards the option
    ProtoRef<ProtoQuest> RequiredQuest;            // the option is only offered if this quest's requirements are met

    bool IsValid(const Ref<MetaSimulation>& sim) const; // whether the option is offered to the player
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class PortraitItem final : public Object {
public:
    explicit PortraitItem(const ProtoRef<ProtoPortraitOption>& proto = {}, int32_t orderAcquired = 0);
    static void Describe(DescriptionOf<PortraitItem>& type);

    ProtoRef<ProtoPortraitOption> ProtoRef;
    bool HasSeenUnlocked = false;
    int32_t OrderAcquired; // number of items that the player had before
    ePortraitOptionType Type = ePortraitOptionType::Portrait;
};

struct PortraitItemGrantedEvent {
    Ref<ProtoPortraitOption> Proto;
    static void Describe(DescriptionOf<PortraitItemGrantedEvent>& type);
};

class PortraitItemInventory final : public UniqueInventory<PortraitItem> {
public:
    using PortraitItems = std::vector<Ref<PortraitItem>>;
    static void Describe(DescriptionOf<PortraitItemInventory>& type);

    Ref<PortraitItem> Find(int32_t protoID) const; // null if the player doesn't own it
    bool OwnsPortraitItem(int32_t protoID) const { return static_cast<bool>(Find(protoID)); }
    bool HasSeen(int32_t protoID) const;
    void MarkAsSeen(int32_t protoID);
    void MarkAllAsSeen(ePortraitOptionType type);
    int32_t UnseenPortraitItems(ePortraitOptionType type) const;
    PortraitItems GetByCategory(ePortraitOptionType type) const; // in order of acquisition
    PortraitItems RecentAcquired(int32_t count, ePortraitOptionType type) const;

protected:
    bool AddItem(const Ref<Object>& item, bool honorSoftLimit) override;
};

} // namespace Brackwen::Sim::Meta
