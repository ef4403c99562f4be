#pragma once
// All that the engine of the slot machines asks of the program around it: answers to its requests, files, and the
// player's money. What a program doesn't offer has an answer already.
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

// Says with which bet a machine opens.
class IGelInitialBetCalculator {
public:
    virtual ~IGelInitialBetCalculator() = default;
    virtual bool RefreshEveryGameEntry() const = 0; // or only once
    virtual int64_t GetInitialWager() const = 0;
    virtual std::optional<Routine> Initialize() { return {}; } // to be waited for before the first question
};

class IGameApiContract {
public:
    using TextCallback = std::function<void(const std::string&)>;
    using AssetCallback = std::function<void(const Ref<Object>& asset)>;

    virtual ~IGameApiContract() = default;

    // One of the two is called before it ends, or neither: then there is no answer.
    virtual Routine PerformRequest(RequestData requestData, TextCallback success, TextCallback failure) = 0;

    // These run by themselves.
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
    virtual void ClaimCurrency(int64_t currencyAmount) = 0; // the player has won it
    virtual bool SpendCurrency(int64_t currencyAmountSpent, bool canReduceBet) = 0;

    virtual int32_t PlayerLevel() const { return 1; }
    virtual bool ShouldPauseGameplay() const { return false; }
    virtual bool EnableTransitionFlow() const { return false; }
    virtual ZodaDerira2::ScreenOrientation ScreenOrientation() const {
        return ZodaDerira2::ScreenOrientation::Portrait;
    }
    virtual int32_t AllocatedSubSymbols() const { return 0; }
    virtual bool ShowDebugHUD() const { return false; } // what the view of the machines has at its top for it

    // Where there is none, the engine uses its own, or does without.
    virtual Ref<IProgressivesMetaModel> ProgressivesMetaModel() const { return {}; }
    virtual Ref<IZodaDerira2BILogger> ZodaDerira2BILogger() const { return {}; }
    virtual Ref<IGelInitialBetCalculator> InitialBetCalculator() { return {}; }
    virtual std::optional<std::vector<Ref<ITextResolver>>> AdditionalTextResolvers() const { return {}; }
    virtual std::optional<std::vector<int32_t>> BetTierUnlockLevels() const { return {}; }
    virtual JsonObject SpinRequestParams() const { return {}; } // go with every paid spin
    virtual Ref<ICheatView> CheatView() const { return {}; }
};

} // namespace ZodaDerira2
