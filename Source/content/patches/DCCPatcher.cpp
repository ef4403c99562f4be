#include "content/patches/DCCPatcher.h"

#include "content/patches/Logger.h"
#include "runtime/types/Describe.h"

#include <chrono>
#include <ranges>

namespace DCC::Shared {

QZ_ENUMERATION(DCCPatcher::Stage, NOT_READY, IDLE, REVERTING_THE_LAST_PATCH, COMPLETE_REVERTING, APPLYING_NEW_PATCH,
               COMPLETE_PATCHING)

namespace {

constexpr std::string_view cNotReady = "The patcher is not initialized yet", cBusy = "The patcher is busy";

// The answers, indexed by stage.
constexpr DCCPatcher::Answer cCanApply[] = {
    {false, true, cNotReady}, {true, false, {}},    {false, true, cBusy},
    {true, false, {}},        {false, true, cBusy}, {false, true, "The patched data needs to be reverted first"},
};
constexpr DCCPatcher::Answer cCanRevert[] = {
    {false, true, cNotReady}, {false, false, "The data was not patched"},
    {false, true, cBusy},     {false, false, "The data was reverted already"},
    {false, true, cBusy},     {true, false, {}},
};

const DCCPatcher::Answer& ThrowIfError(const DCCPatcher::Answer& answer) {
    if (answer.isError) throw InvalidOperationException(std::string(answer.error));
    return answer;
}

bool HasNoEffect(const ProtoChanges& patch) { return patch.ProtoIDs().empty(); }

} // namespace

DCCPatcher::Answer DCCPatcher::CanApply() const { return cCanApply[static_cast<size_t>(_stage)]; }
DCCPatcher::Answer DCCPatcher::CanRevert() const {
    Answer answer = cCanRevert[static_cast<size_t>(_stage)];
    answer.isYes = answer.isYes && !_patches.empty();
    return answer;
}

void DCCPatcher::Initialize(Ref<DCCParser> parser, Ref<ProtoDataRoot> dataRoot) {
    _parser = std::move(parser);
    if (_dataRoot != dataRoot) _patches.clear();
    _dataRoot = std::move(dataRoot);
    _stage = _patches.empty() ? Stage::IDLE : Stage::COMPLETE_PATCHING;
    if (_patches.empty()) _version.clear();
}

void DCCPatcher::RunInStage(Stage during, Stage after, const std::function<void()>& work) {
    const Stage before = std::exchange(_stage, during);
    try {
        work();
        _stage = after;
    } catch (...) {
        _stage = before;
        throw;
    }
}

void DCCPatcher::AddToParser(const HashToConfigs& configs) {
    std::vector<const DCCConfig*> files;
    for (const auto& [fileHash, config] : configs) files.push_back(&config);
    std::ranges::sort(files, {}, [](const DCCConfig* config) { return std::tie(config->name, config->hash); });
    _parser->Reset();
    for (const DCCConfig* config : files) _parser->AddJson(config->content, config->hash);
}

void DCCPatcher::Apply(const std::string& versionHash, const HashToConfigs& configs) {
    ThrowIfError(CanApply());
    const auto start = std::chrono::steady_clock::now();
    const auto report = [&](std::string_view step) {
        const auto taken =
            std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
        Logger::Log(Format("\t{0} @ {1}ms", step, taken.count()));
    };
    RunInStage(Stage::APPLYING_NEW_PATCH, Stage::COMPLETE_PATCHING, [&] {
        report("A2. Prepare for the diff");
        report("A3. Add downloaded JSON to the parser");
        AddToParser(configs);
        report("A4. Put all the static data in the parser to prepare for expression compiler");
        ProtoChanges& changes = _patches.emplace_back(*_dataRoot);
        report("A5. Patch dynamic data");
        _parser->Execute(*_dataRoot, changes);
        report("A6. Save the patch for reversion later");
        _patches.remove_if(&HasNoEffect);
        _version = versionHash;
        report("A7. Finish applying DCC patch");
    });
}

bool DCCPatcher::CheckRevertible() const { return ThrowIfError(cCanRevert[static_cast<size_t>(_stage)]).isYes; }

void DCCPatcher::RevertAll() {
    if (!CheckRevertible()) return;
    RunInStage(Stage::REVERTING_THE_LAST_PATCH, Stage::COMPLETE_REVERTING, [&] {
        for (; !_patches.empty(); _patches.pop_back()) _patches.back().Undo();
        _version.clear();
    });
}

bool DCCPatcher::Revert(const HashSet<std::string>& protoPaths) {
    if (!CheckRevertible()) return false;
    RunInStage(Stage::REVERTING_THE_LAST_PATCH, Stage::COMPLETE_REVERTING, [&] {
        for (ProtoChanges& changes : std::views::reverse(_patches)) changes.UndoFor(protoPaths);
        _patches.remove_if(&HasNoEffect);
    });
    return true;
}

std::string DCCPatcher::ToString() const {
    size_t dynamic = 0;
    for (const ProtoChanges& changes : _patches) dynamic += changes.ProtoIDs().size();
    const size_t all = _dataRoot ? static_cast<size_t>(_dataRoot->Count()) : 0;
    return Format("Patcher({0}): {1} static + {2} dynamic", _stage, all - dynamic, dynamic);
}

} // namespace DCC::Shared
