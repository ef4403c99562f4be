#include "endtoend/town/TownContent.h"

#include "core/hashing/FNVHasher.h"
#include "endtoend/town/Town.h"
#include "runtime/types/Types.h"

#include <filesystem>

namespace EndToEnd {

void ProtoTrade::Describe(DescriptionOf<ProtoTrade>& type) {
    ProtoDescription b(type);
    b.Category("trades");
    QZ_KEY(Price, "price").Required();
    QZ_KEY(Wage, "wage").Required();
    QZ_KEY(Apprentice, "apprentice").Resolved();
    QZ_KEY(Teaches, "teaches");
    QZ_KEY(Condition, "condition").Validated();
}

void ProtoPrize::Describe(DescriptionOf<ProtoPrize>& type) {
    ProtoDescription b(type);
    b.Category("prizes");
    QZ_KEY(Weight, "weight");
    QZ_KEY(Coins, "coins");
    QZ_KEY(Winner, "winner").Resolved();
}

void ProtoNewTown::Describe(DescriptionOf<ProtoNewTown>& type) {
    ProtoDescription b(type);
    b.Instance("new_town");
    QZ_KEY(Coins, "coins");
    QZ_KEY(Trades, "trades").Required();
}

const ProtoDataCompiler& ContentCompiler() {
    static const ProtoTypeRegistry sTypes(Types::In("EndToEnd"));
    static const ProtoDataCompiler sCompiler = [] {
        ProtoDataCompilerConfig config;
        config.SourceDir = std::filesystem::path(__FILE__).parent_path() / "content";
        return ProtoDataCompiler(config, sTypes);
    }();
    return sCompiler;
}

Ref<ProtoDataRoot> LoadContent(std::span<const uint8_t> compiled, LoadType loadType) {
    return ProtoDataRoot::LoadFromBinary({compiled.begin(), compiled.end()}, New<Express::ContextResolver>(), loadType);
}

void PatchContent(DCC::Shared::DCCPatcher& patcher, const Ref<ProtoDataRoot>& content, const std::string& json) {
    patcher.Initialize(New<DCC::Shared::DCCParser>(ProtoDataCompilerConfig(), ContentCompiler().Types()), content);
    if (patcher.CanRevert().isYes) patcher.RevertAll();
    patcher.Apply(NameOfPatch(json), {{"patch", {"patch", "patch", json}}});
}

std::string NameOfPatch(const std::string& json) { return std::to_string(Hashing::HashingExt::FNVHash(json)); }

} // namespace EndToEnd
