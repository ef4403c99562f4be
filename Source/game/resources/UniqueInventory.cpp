#include "game/resources/UniqueInventory.h"

#include "core/logging/QzLogger.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim {

QZ_RECORD(UniqueInventorySoftLimitChangeEvent, OldInventoryLimit)
QZ_RECORD(UniqueInventoryHardLimitChangeEvent, OldInventoryLimit)

void AnyUniqueInventory::Describe(DescriptionOf<AnyUniqueInventory>& type) {
    using Self = AnyUniqueInventory;
    type.Base<SimObject>();
    type.Mark(Serialization::SerializedType().PostDeserializeRoot(&AnyUniqueInventory::ListenToAll));
    QZ_EACH(QZ_SERIALIZED_FIELD, _itemList, _softLimit, _hardLimit)
    type.Property("Count", &AnyUniqueInventory::Count);
    type.Property("SoftLimit", &AnyUniqueInventory::SoftLimit);
    type.Property("HardLimit", &AnyUniqueInventory::HardLimit);
    type.Property("IsAtSoftCap", &AnyUniqueInventory::IsAtSoftCap);
}

void AnyUniqueInventory::SetSoftLimit(int32_t limit) {
    const int32_t old = std::exchange(_softLimit, std::min(limit, _hardLimit));
    if (old != _softLimit) Publish(UniqueInventorySoftLimitChangeEvent{old});
}

void AnyUniqueInventory::SetHardLimit(int32_t limit) {
    const int32_t old = std::exchange(_hardLimit, limit);
    while (Count() > std::max(limit, 0)) RemoveItem(Ref<Object>(_itemList.back()));
    if (old != limit) Publish(UniqueInventoryHardLimitChangeEvent{old});
}

bool AnyUniqueInventory::AddItem(const Ref<Object>& item, bool honorSoftLimit) {
    if (Count() >= _hardLimit || (honorSoftLimit && IsAtSoftCap())) return false;
    _itemList.push_back(item);
    ListenTo(item);
    if (const auto node = item.As<ISimHierarchicalNode>()) AddChild(node);
    ReportChange();
    return true;
}

void AnyUniqueInventory::RemoveItem(const Ref<Object>& item) {
    if (const auto node = item.As<ISimHierarchicalNode>()) RemoveChild(node);
    if (const auto at = std::ranges::find(_itemList, item); at != _itemList.end()) _itemList.erase(at);
    ReportChange();
}

std::vector<Ref<Object>> AnyUniqueInventory::TakeItems() {
    std::vector<Ref<Object>> items = std::exchange(_itemList, {});
    for (const Ref<Object>& item : items)
        if (const auto node = item.As<ISimHierarchicalNode>()) RemoveChild(node);
    ReportChange();
    return items;
}

void AnyUniqueInventory::ClearAndRemoveItemsFromSim() {
    for (const Ref<Object>& item : TakeItems())
        if (const auto instance = item.As<ISimInstance>()) instance->RemoveFromSim();
}

void AnyUniqueInventory::StartSession() {
    for (const Ref<Object>& item : _itemList) {
        const auto node = item.As<ISimHierarchicalNode>();
        if (!node || node->Parent().AsObject() == this) continue;
        AddChild(node);
        QzLogger::LogWarning(LogChannel,
                             "Child item '{0}' of type '{1}' was not parented to its owning inventory '{2}'", item,
                             item->GetType().Name(), *this);
    }
}

void AnyUniqueInventory::ListenToAll() {
    for (const Ref<Object>& item : _itemList) ListenTo(item);
}

} // namespace Brackwen::Sim
