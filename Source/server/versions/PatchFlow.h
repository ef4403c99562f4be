#pragma once
// Applies a patch to a version of the content, and records which segment of players each object was made for.
//
//     DSCFlow flow(parser);
//     flow.Init(root);
//     DCCSegmentTracker tracker(fileHashToSegments);
//     flow.Execute(versionHash, configs, tracker);              // throws if the patch is invalid
//
// DSCFlow reverts the last patch, and then applies the next one. The server uses it. DSCFlow_Incremental only applies
// the differences between the two patches, and labels the content of segments. No program uses DSCFlow_Incremental yet.
#include "content/patches/DCCPatcher_Incremental.h"
#include "content/patches/DCCSegmentTracker.h"
#include "server/versions/DCCSegmentedConfigLabeler.h"

namespace DCC::Shared {

class PatchFlow {
public:
    enum class State : int32_t { UNINITIALIZED, READY, EXECUTING, SUCCESS, FAIL };

    virtual ~PatchFlow() = default;
    virtual void Init(const Ref<ProtoDataRoot>& root) = 0;
    // Only logs an error if there are no files, or if Init() hasn't been called.
    void Execute(const std::string& versionHash, HashToConfigs configs, DCCSegmentTracker& segments);
    virtual const std::string& GetDCCVersionHash() const = 0; // the hash of the last patch
    virtual void Reset() { _state = State::UNINITIALIZED; }
    State Current() const noexcept { return _state; }

protected:
    explicit PatchFlow(Ref<DCCParser> parser) : _parser(std::move(parser)) {}
    void SetReady();
    // Returns false if there is nothing to change.
    virtual bool Patch(const std::string& versionHash, HashToConfigs& configs) = 0;

    const Ref<DCCParser> _parser;

private:
    State _state = State::UNINITIALIZED;
};
void Describe(DescriptionOf<PatchFlow::State>& type);

class DSCFlow final : public PatchFlow {
public:
    explicit DSCFlow(Ref<DCCParser> parser) : PatchFlow(std::move(parser)) {}

    void Init(const Ref<ProtoDataRoot>& root) override;
    const std::string& GetDCCVersionHash() const override { return _patcher->GetPatchedVersion(); }

private:
    bool Patch(const std::string& versionHash, HashToConfigs& configs) override;

    Ref<DCCPatcher> _patcher = New<DCCPatcher>();
};

class DSCFlow_Incremental final : public PatchFlow {
public:
    DSCFlow_Incremental(Ref<DCCParser> parser, Ref<DCCSegmentedConfigLabeler> labeler)
        : PatchFlow(std::move(parser)), _labeler(std::move(labeler)) {}

    void Init(const Ref<ProtoDataRoot>& root) override; // only the first call has an effect, until Reset()
    const std::string& GetDCCVersionHash() const override { return _patcher->GetPatchedVersion(); }
    void Reset() override;

private:
    bool Patch(const std::string& versionHash, HashToConfigs& configs) override;
    void SkipUnchanged(HashToConfigs& configs) const;
    std::vector<int32_t> FindOutdated(const NameToMetaData& newMetaData) const;

    const Ref<DCCPatcher_Incremental> _patcher = New<DCCPatcher_Incremental>();
    const Ref<DCCSegmentedConfigLabeler> _labeler;
};

} // namespace DCC::Shared
