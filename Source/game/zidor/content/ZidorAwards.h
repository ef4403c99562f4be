#pragma once
// A room's awards for bingos, and the roundels and paytables that tell players about the room's rewards.
//
//     "zidor_awards": {"zidor": {"name": "^Bingo!^", "award": {…}}}
//     "roundel_data": {"double": {"zidor_description": "^Twice the chips!^", "priority_order": 1,
//         "requirements": {"exp": "ZidorRoom.RoomType == @e{ProtoZidorRoom.ERoomType.Classic}"}}}
//     "paytable_pages": {"classic": {"prefab": "PayTable", "text_fields": {"title": "^Bingos^"}}}
#include "core/localization/LocalizedString.h"
#include "game/ProtoRequirement.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Proto {

class ProtoZidorRoom;

// The award for the bingos on one card. A room has one award for each number of bingos.
class ProtoZidorAward final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorAward>& type);

    Ref<LocalizedString> Name, Description;
    Ref<LootTable<IBetContext>> Award;
};

class IZidorRoundelRequirementContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IZidorRoundelRequirementContext>& type);
    virtual Ref<ProtoZidorRoom> ZidorRoom() const = 0;
};

class ZidorRoundelRequirementContext final : public Object, public IZidorRoundelRequirementContext {
public:
    ZidorRoundelRequirementContext(Ref<MetaSimulation> sim, Ref<ProtoZidorRoom> room);
    ~ZidorRoundelRequirementContext() override;
    static void Describe(DescriptionOf<ZidorRoundelRequirementContext>& type);

    Ref<MetaSimulation> Sim() const override;
    Ref<ProtoZidorRoom> ZidorRoom() const override;

private:
    Ref<MetaSimulation> _sim;
    Ref<ProtoZidorRoom> _room;
};

// A badge that a live event displays on rooms.
class ProtoZidorRoundel final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorRoundel>& type);

    // Sorts by ascending PriorityOrder, with null last.
    int32_t CompareTo(const ProtoZidorRoundel* other) const;

    Ref<LocalizedString> ZidorDescription, AwardDescription;
    int32_t PriorityOrder = INT32_MAX;
    std::string ZidorIconTemplate, AwardIconTemplate;
    Ref<ProtoRequirement<IZidorRoundelRequirementContext>> Requirements;
};

// A page of the dialog that explains a room: a client template, and the texts and images for its fields.
class ProtoPayTablePage final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPayTablePage>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::string PageTemplate;
    Dictionary<std::string, Ref<LocalizedString>> TextFields;
    Dictionary<std::string, std::string> ImageFields;
};

// Always empty, because the pages are listed in ProtoZidorRoom::PaytablePages.
class ProtoPayTable final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPayTable>& type);
};

} // namespace Brackwen::Sim::Proto
