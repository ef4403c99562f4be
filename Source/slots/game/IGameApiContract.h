#pragma once
// Everything that the slot machine engine needs from its host program: responses to requests, files, and the player's
// money. Optional functions have a default implementation.
//
//     class Host final : public IGameApiContract { … };
//     co_await contract->PerformRequest({.BasePath = "v1/fruit/spin"}, [](const std::string& json) { … }, failed);
//     contract->GetAssetFromBundle<SceneObject>("fruit", "Prefabs/Reel.prefab", [](const Ref<SceneObject>& reel) { … });
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ICheatView;
class IProgressivesMetaModel;
class ITextResolver;
class IZodaDerira2BILogger;

struct RequestData {
    enum class HttpMethod : int32_t { Delete, Get, Put, Post };
    std::string BasePath; // ends with the name of the request
    std::string PostData; // JSON
    HttpMethod Method = HttpMethod::Post;
};

enum class ScreenOrientation : int32_t { Portrait, Landscape };

// Chooses a machine's initial bet.
class IGelInitialBetCalculator {
public:
    virtual ~IGelInitialBetCalculator() = default;
    virtual bool RefreshEveryGameEntry() const = 0; // if false, a stored last bet takes precedence over GetInitialWager
    virtual int64_t GetInitialWager() const = 0;
    virtual std::optional<Routine> Initialize() { return {}; } // started with the machine, but not awaited
};

class IGameApiContract {
public:
    using TextCallback = std::function<void(const std::string&)>;
    using AssetCallback = std::function<void(const Ref<Object>& asset)>;

    virtual ~IGameApiContract() = default;

    // Calls `success` or `failure` before it ends, or neither if there is no response.
    virtual Routine PerformRequest(RequestData requestData, TextCallback success, TextCallback failure) = 0;

    // These functions start a routine that loads a file, and return the routine's id.
    virtual RoutineId GetAssetFromBundle(const Type& type, std::string bundleName, std::string assetPath,
                                         AssetCallback success, TextCallback failure) = 0;
    template<class T>
    RoutineId GetAssetFromBundle(std::string bundleName, std::string assetPath,
                                 std::function<void(const Ref<T>&)> success, TextCallback failure = {}) {
        return GetAssetFromBundle(
            TypeOf<T>(), std::move(bundleName), std::move(assetPath),
            [success = std::move(success)](const Ref<Object>& asset) { success(asset.As<T>()); }, std::move(failure));
    }
    virtual RoutineId GetStringFromFile(std::string bundleName, std::string assetPath, TextCallback success,
                                        TextCallback failure) = 0;

    virtual int64_t GetCurrencyBalance() const = 0;
    virtual void ClaimCurrency(int64_t currencyAmount) = 0; // credits a win to the player
    virtual bool SpendCurrency(int64_t currencyAmountSpent, bool canReduceBet) = 0;

    virtual int32_t PlayerLevel() const { return 1; }
    virtual bool ShouldPauseGameplay() const { return false; }
    virtual bool EnableTransitionFlow() const { return false; }
    virtual ZodaDerira2::ScreenOrientation ScreenOrientation() const {
        return ZodaDerira2::ScreenOrientation::Portrait;
    }
    virtual int32_t AllocatedSubSymbols() const { return 0; }
    virtual bool ShowDebugHUD() const { return false; } // if true, the machine's view shows its topHudTemplate

    // Optional services. If the host doesn't provide one, the engine uses its own or does without it.
    virtual Ref<IProgressivesMetaModel> ProgressivesMetaModel() const { return {}; }
    virtual Ref<IZodaDerira2BILogger> ZodaDerira2BILogger() const { return {}; }
    virtual Ref<IGelInitialBetCalculator> InitialBetCalculator() { return {}; }
    virtual std::optional<std::vector<Ref<ITextResolver>>> AdditionalTextResolvers() const { return {}; }
    virtual std::optional<std::vector<int32_t>> BetTierUnlockLevels() const { return {}; }
    virtual JsonObject SpinRequestParams() const { return {}; } // sent with every paid spin
    virtual Ref<ICheatView> CheatView() const { return {}; }
};

} // namespace ZodaDerira2
