#include "features/loading/LoadingTips.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loot/ProtoLoadingTips.h"
#include "game/loot/ProtoRandomTable.h"
#include "simulation/random/EngineRandomNumberGenerator.h"

namespace Brackwen::Client {

namespace {

constexpr const char* cNextTip = "tip_index_Meta";

class LoadingTipContext final : public Object, public ILoadingTipContext {
public:
    explicit LoadingTipContext(Ref<MetaSimulation> sim) : _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<LoadingTipContext>& type) {
        type.Base<Object>().Implements<ILoadingTipContext>();
    }
    Ref<MetaSimulation> Sim() const override { return _sim; }
    Ref<IRandomNumberGenerator> Random() const override {
        return DeferredClient::EngineRandomNumberGenerator::Singleton();
    }

private:
    const Ref<MetaSimulation> _sim;
};

} // namespace

std::string NextLoadingTip(IProtoResolver& resolver, Engine::Preferences& preferences,
                           const Ref<MetaSimulation>& player) {
    const auto tips = resolver.GetOrDefaultByID<ProtoLoadingTips>(HardCodedProtoIDs::LoadingTips);
    if (!tips || !tips->MetaTips) return "";
    std::vector<std::string> messages;
    for (const auto& tip :
         tips->MetaTips->Roll(RandomTables::DefaultRollStrategyFactory::Singleton(), New<LoadingTipContext>(player)))
        messages.push_back(Translated(tip->Message));
    if (messages.empty()) {
        QzLogger::LogError("LoadingScreenDataProvider", "No loading message found in random table");
        return "";
    }
    if (messages.size() == 1) return messages.front();
    auto next = static_cast<size_t>(std::max(preferences.GetInt(cNextTip), 0));
    if (next >= messages.size()) next = 0;
    preferences.SetInt(cNextTip, static_cast<int32_t>(next) + 1);
    return messages[next];
}

} // namespace Brackwen::Client
