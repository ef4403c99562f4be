#pragma once
// The content classes of the town game (Town.h): trades, prizes, and what a new town has. The sources are in content/.
//
// The sources are compiled once. The client loads the whole result at its start; the server loads each object when it
// is needed. Patches have the format of the sources. The client applies one patch at a time; the server keeps a version
// of the content for each patch.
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
    ProtoRef<ProtoTrade> Apprentice; // the trade of the helpers; null if there are none
    FixedPointNumber Teaches;        // what each helper adds to the master's skill
    Ref<ProtoRequirement<Town>> Condition;
};

class ProtoPrize final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPrize>& type);

    int32_t Weight = 0; // how likely it is, compared with the other prizes
    int32_t Coins = 0;
    ProtoRef<ProtoTrade> Winner; // the trade of a worker who moves in with the prize; may be null
};

class ProtoNewTown final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoNewTown>& type);

    int32_t Coins = 0;
    Array<ProtoRef<ProtoTrade>> Trades;
};

// The content classes, and the compiler for them.
const ProtoDataCompiler& ContentCompiler();

Ref<ProtoDataRoot> LoadContent(std::span<const uint8_t> compiled, LoadType loadType);
// Applies the patch `json`. The patcher's previous patch is reverted first.
void PatchContent(DCC::Shared::DCCPatcher& patcher, const Ref<ProtoDataRoot>& content, const std::string& json);
std::string NameOfPatch(const std::string& json); // identifies a version of the content for client and server

} // namespace EndToEnd
