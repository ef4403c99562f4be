#include "game/player/ABMetaData.h"

#include "content/ProtoDescription.h"

namespace DCC::Shared {

void ABGroupProto::Describe(DescriptionOf<ABGroupProto>& type) {
    ProtoDescription b(type);
    QZ_KEY(GroupName, "groupName");
    QZ_KEY(Weight, "weight");
}

void ABMetaData::Describe(DescriptionOf<ABMetaData>& type) {
    using Self = ABMetaData;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _abValue, _groupName, _testID)
    type.Property("GroupName", &ABMetaData::GroupName);
    type.Property("AbValue", &ABMetaData::AbValue);
    type.Property("TestId", &ABMetaData::TestId);
}

void ABMetaData::SetData(std::string testID, std::string groupName, int64_t abValue) {
    _testID = std::move(testID);
    _groupName = std::move(groupName);
    _abValue = abValue;
}

void ABMetaData::Assign(const std::string& testID, const std::vector<Ref<ABGroupProto>>& groups, int64_t playerID) {
    int64_t total = 0;
    for (const Ref<ABGroupProto>& group : groups) total += group->Weight;
    const int64_t value = total >= 1 ? playerID % total : 0;
    int64_t reached = 0;
    for (const Ref<ABGroupProto>& group : groups) {
        reached += group->Weight;
        if (value < reached) return SetData(testID, group->GroupName, value);
    }
    ResetToDefault();
}

} // namespace DCC::Shared
