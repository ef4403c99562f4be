#pragma once
// The player's group in an A/B test.
//
//     sim->AbMetaData()->Assign("new_lobby", groups, sim->Player()->QzID());
//     if (sim->AbMetaData()->GroupName() == "bright") …
#include "content/ProtoObject.h"
#include "content/patches/Names.h"
#include "simulation/SimObject.h"

namespace DCC::Shared {

class ABGroupProto : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ABGroupProto>& type);

    std::string GroupName;
    int32_t Weight = 0; // the group's share of all players, relative to the other weights
};

class ABMetaData : public SimObject {
public:
    static constexpr std::string_view DEFAULT_GROUP_NAME = "control";

    static void Describe(DescriptionOf<ABMetaData>& type);

    const std::string& GroupName() const noexcept { return _groupName; }
    int64_t AbValue() const noexcept { return _abValue; }
    const std::string& TestId() const noexcept { return _testID; }

    void SetData(std::string testID, std::string groupName, int64_t abValue);
    void ResetToDefault() { SetData({}, std::string(DEFAULT_GROUP_NAME), 0); }
    // Assigns the player to one of the groups. The result is always the same for the same player. If there are no
    // groups, the player gets the default group and isn't part of any test.
    void Assign(const std::string& testID, const std::vector<Ref<ABGroupProto>>& groups, int64_t playerID);

private:
    int64_t _abValue = 0;
    std::string _groupName{DEFAULT_GROUP_NAME};
    std::string _testID;
};

} // namespace DCC::Shared
