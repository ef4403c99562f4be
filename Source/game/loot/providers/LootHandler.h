#pragma once
// Handlers for the loot that players receive over time. The content defines which loot each handler takes:
//
//     "loot_handlers": {"everything": {"loot": [{"all_loot": true}]},
//                       "chips": {"loot": [{"type": "Resource", "key": "resources.stamina"}]}}
//
// ClaimLootHandler gives the loot to the player immediately. LootStore keeps it until the player collects it.
#include "content/ProtoDescription.h"
#include "game/MetaSimObject.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim {

class ILootHandler {
public:
    virtual ~ILootHandler() = default;

    virtual bool CanHandleType(LootType type) const = 0;      // whether the handler takes all loot of this type
    virtual bool CanHandleLoot(const LootKey& key) const = 0; // whether the handler names this loot; checked first
    virtual bool HandleLoot(const GeneratedLoot& loot) = 0;   // returns false if the handler refuses the loot
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

// Selects the loot named by `Key`, or all loot if `AllLoot` is set. `Type` restricts either to a single type.
class LootEntry : public ProtoComponent {
public:
    static void Describe(DescriptionOf<LootEntry>& type);

    bool TakesAll(LootType type) const { return AllLoot && MatchesType(type); }
    bool Takes(const LootKey& key) const { return !AllLoot && Key == key.Proto && MatchesType(key.Type); }

    std::optional<LootType> Type; // empty: any type; "None": the type of the content in `Key`
    ProtoRef<ProtoIdentifiable> Key;
    bool AllLoot = false;

private:
    bool MatchesType(LootType type) const;
};

class ProtoLootHandler final : public ProtoObject {
public:
    enum class HandlerType : int32_t { Claim };

    static void Describe(DescriptionOf<ProtoLootHandler>& type);
    void Validate(IValidationServices& services) override;

    HandlerType Type = HandlerType::Claim;
    Array<Ref<LootEntry>> Loot;
};
void Describe(DescriptionOf<ProtoLootHandler::HandlerType>& type);

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

struct AutoClaimLootEvent {
    Sim::LootKey LootKey;
    GeneratedLoot LootItem; // with the amount that the player received
};

class ClaimLootHandler final : public MetaSimObject, public ILootHandler {
public:
    explicit ClaimLootHandler(const ProtoRef<ProtoLootHandler>& proto = {}) : _proto(proto) {}
    static void Describe(DescriptionOf<ClaimLootHandler>& type);

    bool CanHandleType(LootType type) const override;
    bool CanHandleLoot(const LootKey& key) const override;
    bool HandleLoot(const GeneratedLoot& loot) override;

private:
    ProtoRef<ProtoLootHandler> _proto;
};

} // namespace Brackwen::Sim
