#pragma once
// What the designers of the game write: trades, prizes, and what a new town has. The sources are in content/.
//
// They are compiled once. The client loads the result whole, the server piece by piece as it needs it. Patches are
// written like the sources; the client has one at a time, the server a version of the content for each.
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

    int32_t Price = 0; // the price of hiring somebody who knows it
    Ref<Express::CompiledExpression<Worker, FixedPointNumber>> Wage;
    ProtoRef<ProtoTrade> Apprentice; // the trade of the helpers; null if there are none
    FixedPointNumber Teaches;        // what each helper adds to the master's skill
    Ref<ProtoRequirement<Town>> Condition;
};

class ProtoPrize final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPrize>& type);

    int32_t Weight = 0; // how often it is drawn
    int32_t Coins = 0;
    ProtoRef<ProtoTrade> Winner; // somebody of this trade moves in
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
// Replaces the last patch of that patcher.
void PatchContent(DCC::Shared::DCCPatcher& patcher, const Ref<ProtoDataRoot>& content, const std::string& json);
std::string NameOfPatch(const std::string& json); // identifies a version of the content for client and server

} // namespace EndToEnd
