#include "game/downloads/ProtoContentDownload.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

static constexpr std::string_view cEmptyGroup = "download group cannot be null or empty";

static bool HasEmptyGroup(const std::vector<std::string>& groups) {
    return std::ranges::find(groups, "") != groups.end();
}

void ProtoDownloadStatus::Describe(DescriptionOf<ProtoDownloadStatus>& type) {
    ProtoDescription b(type);
    b.Ignored();
    QZ_KEY(_statusUpdates, "status_updates");
    QZ_KEY(_progressBars, "progress_bars");
}

template<class Expressions>
static void RequireParsed(IValidationServices& services, std::string_view name, const Expressions& expressions) {
    for (size_t i = 0; i < expressions.size(); ++i)
        if (!expressions[i]) services.RecordError(Format("{0}[{1}]: expression failed to parse", name, i));
}

void ProtoDownloadStatus::Validate(IValidationServices& services) {
    RequireParsed(services, "status_update", _statusUpdates);
    RequireParsed(services, "progress_bars", _progressBars);
}

void DownloadConditionContext::Describe(DescriptionOf<DownloadConditionContext>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("Sim", &DownloadConditionContext::Sim);
}

void ProtoConditionalDownload::Describe(DescriptionOf<ProtoConditionalDownload>& type) {
    ProtoDescription b(type);
    QZ_KEY(_exp, "exp");
    QZ_KEY(_downloadGroups, "download_groups");
    QZ_KEY(_downloadStatus, "download_status").Validated();
}

void ProtoConditionalDownload::Validate(IValidationServices& services) {
    if (!_exp)
        services.RecordError("conditional download must have a conditional expression");
    else if (_downloadGroups.empty())
        services.RecordError("conditional download must specify download groups");
    else if (HasEmptyGroup(_downloadGroups))
        services.RecordError(cEmptyGroup);
}

void ProtoContentDownload::Describe(DescriptionOf<ProtoContentDownload>& type) {
    ProtoDescription b(type);
    b.Instance("content_download");
    QZ_KEY(_initialDownloadGroups, "initial_download_groups");
    QZ_KEY(_initialDownloadStatus, "initial_download_status").Validated();
    QZ_KEY(_downloadStatus, "download_status").Validated();
    QZ_KEY(_conditionalDownloads, "conditional_downloads").Validated();
}

void ProtoContentDownload::Validate(IValidationServices& services) {
    if (HasEmptyGroup(_initialDownloadGroups)) services.RecordError(cEmptyGroup);
}

} // namespace Brackwen::Sim::Proto
