#pragma once
// The content classes of the town game (Town.h): trades, prizes, and new towns. The JSON sources are in content/.
//
// The sources are compiled once. The client loads the entire compiled content at startup. The server loads each object
// when it is first needed. Patches have the same format as the sources. The client applies one patch at a time. The
// server keeps a separate version of the content for each patch.
#include "content/compiler/ProtoDataCompiler.h"
#include "content/patches/DCCPatcher.h"
#include "core/numbers/FixedPointNumber.h"
#include "game/ProtoRequirement.h"

namespace EndToEnd {

using namespace Brackwen;
using namespace Brackwen::Sim::Proto;

class Town;
class Worker;

class ProtoTrade final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoTrade>& type);

    int32_t Price = 0; // the price of hiring a worker with this trade
    Ref<Express::CompiledExpression<Worker, FixedPointNumber>> Wage;
    ProtoRef<ProtoTrade> Apprentice; // the helpers' trade; null if this trade has no helpers
    FixedPointNumber Teaches;        // skill that the master gains per helper
    Ref<ProtoRequirement<Town>> Condition;
};

class ProtoPrize final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPrize>& type);

    int32_t Weight = 0; // probability, relative to the other prizes
    int32_t Coins = 0;
    ProtoRef<ProtoTrade> Winner; // the trade of a worker who moves in with the prize; may be null
};

class ProtoNewTown final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoNewTown>& type);

    int32_t Coins = 0;
    Array<ProtoRef<ProtoTrade>> Trades;
};

// Returns the compiler for this game's content classes.
const ProtoDataCompiler& ContentCompiler();

Ref<ProtoDataRoot> LoadContent(std::span<const uint8_t> compiled, LoadType loadType);
// Applies the patch `json`. The patcher's previous patch is reverted first.
void PatchContent(DCC::Shared::DCCPatcher& patcher, const Ref<ProtoDataRoot>& content, const std::string& json);
std::string NameOfPatch(const std::string& json); // returns a hash that identifies the patched content

} // namespace EndToEnd
