#pragma once
// A slot machine that takes vouchers and pays diamonds. One table determines the symbols, another the payout.
//
//     "brisvanediamonds": {"scatter_pay_symbols": [2],
//         "spin_results_table": {"roll_strategy": "Weighted", "table_entries": [
//             {"weight": 3, "symbol_counts": [7, 6, 2], "totalDiamonds": 2, "pre_jackpot_diamonds": 2}, …]},
//         "payout_table": {"roll_strategy": "SelectAll", "table_entries": [{"loot_type": "Resource",
//             "resource": "resources.gold", "min_amount": "SpinResult.TotalDiamonds * PayoutMultiplier", …}]}}
#include "game/loot/ProtoLootTableEntry.h"
#include "game/zidor/minigames/SlotsGame.h"

namespace Brackwen::Sim::Proto {

class BrisvaneDiamonds_SpinContext final : public MetaSimContext {
public:
    using MetaSimContext::MetaSimContext;
    static void Describe(DescriptionOf<BrisvaneDiamonds_SpinContext>& type);
};

class BrisvaneDiamonds_SpinResultEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<BrisvaneDiamonds_SpinResultEntry>& type);
    void Validate(IValidationServices& services) override;

    Array<int32_t> SymbolCounts; // number of times that each symbol is on the reels
    int32_t PreJackpotDiamonds = 0, JackpotSymbolValueTotal = 0, JackpotDiamonds = 0, TotalDiamonds = 0;
};

class BrisvaneDiamonds_PayoutContext final : public MetaSimContext {
public:
    explicit BrisvaneDiamonds_PayoutContext(Ref<MetaSimulation> sim = {},
                                            Ref<BrisvaneDiamonds_SpinResultEntry> spinResult = {},
                                            int32_t payoutMultiplier = 1)
        : MetaSimContext(std::move(sim)), SpinResult(std::move(spinResult)), PayoutMultiplier(payoutMultiplier) {}
    static void Describe(DescriptionOf<BrisvaneDiamonds_PayoutContext>& type);

    const Ref<BrisvaneDiamonds_SpinResultEntry> SpinResult;
    const int32_t PayoutMultiplier; // depends on the player's bet
};

class ProtoSlotsGame_BrisvaneDiamonds final : public ProtoSlotsGame {
public:
    static void Describe(DescriptionOf<ProtoSlotsGame_BrisvaneDiamonds>& type);

    Array<int32_t> ScatterPaySymbols; // symbols that pay anywhere on the reels
    Ref<ProtoRandomTable<BrisvaneDiamonds_SpinContext, BrisvaneDiamonds_SpinResultEntry>> SpinResultsTable;
    Ref<LootTable<BrisvaneDiamonds_PayoutContext>> PayoutTable;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class SlotsGame_BrisvaneDiamonds final : public SlotsGame {
public:
    struct SerializableTableResult {
        int32_t PreJackpotDiamonds = 0, JackpotSymbolValueTotal = 0, JackpotDiamonds = 0, TotalDiamonds = 0;
        static void Describe(DescriptionOf<SerializableTableResult>& type);
    };

    SlotsGame_BrisvaneDiamonds() = default; // for deserialization
    explicit SlotsGame_BrisvaneDiamonds(const Ref<ProtoSlotsGame>& proto);
    static void Describe(DescriptionOf<SlotsGame_BrisvaneDiamonds>& type);

    JsonObject BuildSpinResponse() const override;

protected:
    int32_t CreditsResourceProtoID() const override;
    int32_t PremiumResourceProtoID() const override;
    std::vector<GeneratedLoot> GameSpecificSpinLogic() override;

private:
    Ref<ProtoSlotsGame_BrisvaneDiamonds> DiamondsProto() const;

    SerializableTableResult _lastSpinResult;
};

} // namespace Brackwen::Sim::Meta
