#include "slots/network/NetworkAdapter.h"

#include "slots/network/NetworkController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(NetworkAdapter, AViewStrategy, (FreeSpinEndpoint, SuperFreeSpinEndpoint),
            (Spin, FreeSpin, SuperFreeSpin, GenericRequest, GetMetaData, AddNetworkStrategies))
QZ_STRATEGY(QuorrixNetworkAdapter, NetworkAdapter, (RespinsStateModel), (QuorrixRespin))

static constexpr float cSecondsAfterFailure = 5;

Routine NetworkAdapter::Send(std::string strategy, std::string request, Words words, bool isUnawaited) {
    bool hasFailedUnawaited = false;
    co_await Game().Service<NetworkController>().ProcessRequest(
        std::move(strategy), std::move(request), std::move(words), isUnawaited ? &hasFailedUnawaited : nullptr);
    if (isUnawaited ? hasFailedUnawaited : Game().HasRequestFailed)
        co_await TimeSpan::FromSeconds(cSecondsAfterFailure);
}

void NetworkAdapter::AddNetworkStrategies(const Words& words) {
    for (const std::string& name : words) Game().Service<NetworkController>().AddNetworkStrategy(name);
}

Routine QuorrixNetworkAdapter::QuorrixRespin() {
    RespinsStateModel = Model<ModelStrategies::QuorrixRespinsStateModelStrategy>();
    return Send("GenericNetworkStrategy", "SendRequest", {"RespinAdvanceGreedy"});
}

} // namespace ZodaDerira2::Strategies
