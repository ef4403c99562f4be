#pragma once
// Lets sequences send requests to the host.
//
//     "Network": {"Type": "NetworkAdapter"}
//     "wait Network Spin", "wait Network GenericRequest pick {\"Choice\":2}"
#include "slots/model/SymbolValueModels.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class NetworkAdapter : public AViewStrategy {
public:
    static void Describe(DescriptionOf<NetworkAdapter>& type);

protected:
    // Sends a request, and waits for five more seconds if it fails. If `isUnawaited` is set, a failure doesn't abort
    // the sequence.
    Routine Send(std::string strategy, std::string request, Words words = {}, bool isUnawaited = false);

private:
    Routine Spin() { return Send("SpinNetworkStrategy", "SendSpinRequest"); }
    Routine FreeSpin() { return Send("SpinNetworkStrategy", "SendFreeSpinRequest", {FreeSpinEndpoint}); }
    Routine SuperFreeSpin() { return Send("SpinNetworkStrategy", "SendFreeSpinRequest", {SuperFreeSpinEndpoint}); }
    Routine GenericRequest(Words words) { // in a "continue" step, a failure doesn't abort the sequence
        co_await Send("GenericNetworkStrategy", "SendRequest", std::move(words), Game().IsStepUnawaited);
    }
    Routine GetMetaData() { return Send("MetaDataNetworkStrategy", "GetMetaData"); }
    void AddNetworkStrategies(const Words& words);

    std::string FreeSpinEndpoint = "spin", SuperFreeSpinEndpoint = "spin";
};

class QuorrixNetworkAdapter final : public NetworkAdapter {
public:
    static void Describe(DescriptionOf<QuorrixNetworkAdapter>& type);

private:
    Routine QuorrixRespin();
    Ref<ModelStrategies::QuorrixRespinsStateModelStrategy> RespinsStateModel; // state before the last request
};

} // namespace ZodaDerira2::Strategies
