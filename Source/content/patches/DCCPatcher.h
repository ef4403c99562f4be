#pragma once
// Applies content patches to a version of the content, and reverts them.
//
//     patcher->Initialize(parser, root);
//     const DCCPatcher::Answer answer = patcher->CanRevert();
//     if (answer.isError) throw InvalidOperationException(std::string(answer.error));
//     if (answer.isYes) patcher->RevertAll();
//     patcher->Apply(manifest.hash, configs);
//
// A patch replaces the content at the same paths for all existing references. Reverting the patch restores the previous
// content. Files are compiled in the order of their names, so that client and server get the same content.
#include "content/patches/DCCConfig.h"
#include "content/patches/DCCParser.h"

#include <list>

namespace DCC::Shared {

class DCCPatcher : public Object {
public:
    enum class Stage : int32_t {
        NOT_READY,
        IDLE,
        REVERTING_THE_LAST_PATCH,
        COMPLETE_REVERTING,
        APPLYING_NEW_PATCH,
        COMPLETE_PATCHING
    };
    struct Answer {
        bool isYes;
        bool isError; // whether the answer is "no" because of an error
        std::string_view error;
    };

    // If the patcher has already applied patches to the same content, they can still be reverted.
    void Initialize(Ref<DCCParser> parser, Ref<ProtoDataRoot> dataRoot);

    Answer CanApply() const;
    Answer CanRevert() const; // "no", but not an error, after a patch that changed nothing

    // Apply() and RevertAll() throw InvalidOperationException at the wrong stage. If they throw, the stage and the
    // content are unchanged. Errors in the entries of files don't cause exceptions: see DCCParser.h.
    void Apply(const std::string& versionHash, const HashToConfigs& configs);
    void RevertAll(); // does nothing if no patch is applied

    Stage CurrentStage() const noexcept { return _stage; }
    const Ref<DCCParser>& GetParser() const noexcept { return _parser; }
    const std::string& GetPatchedVersion() const noexcept { return _version; } // empty if no patch is applied
    std::string ToString() const override;

protected:
    // Reverts only the content at these paths.
    bool Revert(const HashSet<std::string>& protoPaths);

    Ref<ProtoDataRoot> _dataRoot;

private:
    bool CheckRevertible() const;
    void RunInStage(Stage during, Stage after, const std::function<void()>& work);
    void AddToParser(const HashToConfigs& configs);

    Ref<DCCParser> _parser;
    Stage _stage = Stage::NOT_READY;
    std::string _version;
    std::list<ProtoChanges> _patches; // the changes of all patches that had an effect, oldest first
};

void Describe(DescriptionOf<DCCPatcher::Stage>& type);

} // namespace DCC::Shared
