#include "game/player/PortraitItems.h"

#include "content/ProtoDescription.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Proto {

void ProtoPortraitOption::Describe(DescriptionOf<ProtoPortraitOption>& type) {
    ProtoDescription b(type);
    b.Category("portrait_options");
    QZ_KEY(FriendlyName, "friendly_name").Required().Translated();
    QZ_KEY(ShortName, "short_name");
    QZ_KEY(FriendlyDescription, "description").Translated();
    QZ_KEY(LockedDescription, "locked_description").Translated();
    QZ_KEY(Background, "background");
    QZ_KEY(Image, "icon").Required();
    QZ_KEY(LockedImage, "locked_icon");
    QZ_KEY(OptionType, "type");
    QZ_KEY(DeepLinkURI, "deep_link_uri");
    QZ_KEY(AwardingQuest, "quest");
    QZ_KEY(RequiredQuest, "required_quest");
    b.Method("IsValid", &ProtoPortraitOption::IsValid, {"sim"});
}

bool ProtoPortraitOption::IsValid(const Ref<MetaSimulation>& sim) const {
    return !RequiredQuest || RequiredQuest->CheckQuestRequirements(sim, {});
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

QZ_ENUMERATION(ePortraitOptionType, Portrait, Badge, Frame)
QZ_RECORD(PortraitItemGrantedEvent, Proto)

PortraitItem::PortraitItem(const DeferredSim::ProtoRef<ProtoPortraitOption>& proto, int32_t orderAcquired)
    : ProtoRef(proto), OrderAcquired(orderAcquired) {
    if (proto) Type = proto->OptionType;
}

void PortraitItem::Describe(DescriptionOf<PortraitItem>& type) {
    using Self = PortraitItem;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, ProtoRef, HasSeenUnlocked, OrderAcquired, Type)
}

void PortraitItemInventory::Describe(DescriptionOf<PortraitItemInventory>& type) {
    type.Base<AnyUniqueInventory>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Method("OwnsPortraitItem", &PortraitItemInventory::OwnsPortraitItem, {"protoID"});
    type.Method("HasSeen", &PortraitItemInventory::HasSeen, {"protoID"});
    type.Method("UnseenPortraitItems", &PortraitItemInventory::UnseenPortraitItems, {"type"});
}

bool PortraitItemInventory::AddItem(const Ref<Object>& item, bool honorSoftLimit) {
    return !OwnsPortraitItem(item.Cast<PortraitItem>()->ProtoRef.ProtoID()) &&
           AnyUniqueInventory::AddItem(item, honorSoftLimit);
}

Ref<PortraitItem> PortraitItemInventory::Find(int32_t protoID) const {
    for (const Ref<PortraitItem>& item : Items())
        if (item->ProtoRef.ProtoID() == protoID) return item;
    return {};
}

bool PortraitItemInventory::HasSeen(int32_t protoID) const {
    const Ref<PortraitItem> item = Find(protoID);
    return item && item->HasSeenUnlocked;
}

void PortraitItemInventory::MarkAsSeen(int32_t protoID) {
    if (const Ref<PortraitItem> item = Find(protoID))
        item->HasSeenUnlocked = true;
    else
        QzLogger::LogError("Player", "Trying to mark a portrait item as seen the player does not own");
}

void PortraitItemInventory::MarkAllAsSeen(ePortraitOptionType type) {
    for (const Ref<PortraitItem>& item : GetByCategory(type)) item->HasSeenUnlocked = true;
}

int32_t PortraitItemInventory::UnseenPortraitItems(ePortraitOptionType type) const {
    const PortraitItems items = GetByCategory(type);
    return static_cast<int32_t>(std::ranges::count(items, false, &PortraitItem::HasSeenUnlocked));
}

PortraitItemInventory::PortraitItems PortraitItemInventory::GetByCategory(ePortraitOptionType type) const {
    PortraitItems items = Items();
    std::erase_if(items, [&](const Ref<PortraitItem>& item) { return item->Type != type || !item->ProtoRef; });
    std::ranges::stable_sort(items, {}, &PortraitItem::OrderAcquired);
    return items;
}

PortraitItemInventory::PortraitItems PortraitItemInventory::RecentAcquired(int32_t count,
                                                                           ePortraitOptionType type) const {
    PortraitItems items = GetByCategory(type);
    std::ranges::reverse(items);
    if (std::cmp_greater(items.size(), count)) items.resize(static_cast<size_t>(std::max(count, 0)));
    return items;
}

} // namespace Brackwen::Sim::Meta
