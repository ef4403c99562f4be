#pragma once
// Defines which groups of assets the client downloads during startup, and which as soon as a condition is met.
//
//     const auto download = resolver->GetByID<ProtoContentDownload>(HardCodedProtoIDs::ContentDownload);
//     Request(download->InitialDownloadGroups());
//     for (const Ref<ProtoConditionalDownload>& each : download->ConditionalDownloads())
//         if (each->ShouldDownload(context)) Request(each->DownloadGroups());
#include "content/ProtoObject.h"
#include "expressions/CompiledExpression.h"
#include "game/downloads/DownloadContext.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

class ProtoDownloadStatus : public ProtoObject {
public:
    template<class Result> using Updates = std::vector<Ref<Express::CompiledExpression<DownloadContext, Result>>>;

    static void Describe(DescriptionOf<ProtoDownloadStatus>& type);

    const Updates<DownloadText>& StatusUpdates() const noexcept { return _statusUpdates; }
    const Updates<DownloadProgress>& ProgressBars() const noexcept { return _progressBars; }

    void Validate(IValidationServices& services) override;

private:
    Updates<DownloadText> _statusUpdates;
    Updates<DownloadProgress> _progressBars;
};

// The context in which the conditions of downloads are evaluated.
class DownloadConditionContext : public Object {
public:
    explicit DownloadConditionContext(Ref<MetaSimulation> sim) : Sim(std::move(sim)) {}
    static void Describe(DescriptionOf<DownloadConditionContext>& type);

    Ref<MetaSimulation> Sim;
};

class ProtoConditionalDownload : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoConditionalDownload>& type);

    bool ShouldDownload(const Ref<DownloadConditionContext>& context) const { return _exp->Evaluate(context); }
    const std::vector<std::string>& DownloadGroups() const noexcept { return _downloadGroups; }
    const Ref<ProtoDownloadStatus>& DownloadStatus() const noexcept { return _downloadStatus; }

    void Validate(IValidationServices& services) override;

private:
    Ref<Express::CompiledExpression<DownloadConditionContext, bool>> _exp;
    std::vector<std::string> _downloadGroups;
    Ref<ProtoDownloadStatus> _downloadStatus;
};

class ProtoContentDownload : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoContentDownload>& type);

    const std::vector<std::string>& InitialDownloadGroups() const noexcept { return _initialDownloadGroups; }
    const Ref<ProtoDownloadStatus>& InitialDownloadStatus() const noexcept { return _initialDownloadStatus; }
    const Ref<ProtoDownloadStatus>& DownloadStatus() const noexcept { return _downloadStatus; }
    const std::vector<Ref<ProtoConditionalDownload>>& ConditionalDownloads() const noexcept {
        return _conditionalDownloads;
    }

    void Validate(IValidationServices& services) override;

private:
    std::vector<std::string> _initialDownloadGroups;
    Ref<ProtoDownloadStatus> _initialDownloadStatus, _downloadStatus;
    std::vector<Ref<ProtoConditionalDownload>> _conditionalDownloads;
};

} // namespace Brackwen::Sim::Proto
