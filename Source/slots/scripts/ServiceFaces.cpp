#include "slots/scripts/ServiceFaces.h"

#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/game/StoredValues.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/WagerController.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/scripts/Userdata.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

void ClaimsFace::Describe(DescriptionOf<ClaimsFace>& type) {
    using Self = Ref<CurrencyClaimer>;
    type.Method("AddCurrencyClaim",
                [](const Self& self, int64_t winnings, CurrencyType currency) {
                    return self->AddCurrencyClaim(winnings, currency);
                },
                {"self", "winnings", "currency"})
        .Defaults({CurrencyType::Chips});
    type.Method("AddChipClaim", [](const Self& self, int64_t winnings) { return self->AddCurrencyClaim(winnings); },
                {"self", "winnings"});
    for (const char* name : {"ClaimCurrency", "ClaimChips"})
        type.Method(name, [](const Self& self, int32_t claim) { self->ClaimCurrency(claim); }, {"self", "claim"});
}

void WagersFace::Describe(DescriptionOf<WagersFace>& type) {
    using Self = Ref<WagerController>;
    const std::vector<std::string> cSelf{"self"};
    type.Property("eWagerType", [](const Self&) { return TypeHandle{&TypeOf<eWagerType>()}; });
    type.Property("Instance", [](const Self& self) { return self; });
    type.Property("totalLines", [](const Self& self) { return self->GetTotalLines(); });
    type.Property("sideWager", [](const Self& self) { return self->GetSideWager(); });
    type.Property("allBets", [](const Self& self) { return self->GetAllBets(); });
    type.Property("_currentBet", [](const Self& self) { return self->CurrentBet(); });
    type.Property("_previousBet", [](const Self& self) { return self->PreviousBet(); });
    type.Property("_useLegacyData", [](const Self& self) { return self->ShouldUseLegacyData(); });
    type.Method(
        "shouldUseLegacyData", [](const Self& self) { return self->ShouldUseLegacyData(); }, cSelf);
    type.Method(
        "GetAllBets", [](const Self& self) { return self->GetAllBets(); }, cSelf);
    type.Method(
        "getTotalWager", [](const Self& self) { return self->GetTotalWager(); }, cSelf);
    type.Method(
        "GetCurrentWagerPerLine", [](const Self& self) { return self->GetCurrentWagerPerLine(); }, cSelf);
    for (const char* name : {"getCurrentWagerPerLineIndex", "static_getCurrentWagerPerLineIndex"})
        type.Method(
            name, [](const Self& self) { return self->GetCurrentWagerPerLineIndex(); }, cSelf);
    type.Method(
        "GetTotalLines", [](const Self& self) { return self->GetTotalLines(); }, cSelf);
    type.Method(
        "GetSideWager", [](const Self& self) { return self->GetSideWager(); }, cSelf);
    type.Method(
        "GetCurrentBetResponse", [](const Self& self) { return self->GetCurrentBetResponse(); }, cSelf);
    type.Method(
        "getMaxBet", [](const Self& self) { return self->GetMaxBet(); }, cSelf);
    type.Method(
        "GetLowestValidBet", [](const Self& self) { return self->GetLowestValidBet(); }, cSelf);
    type.Method(
        "GetHighestAchievedValidBet", [](const Self& self) { return self->GetHighestAchievedValidBet(); }, cSelf);
    type.Method("GetLowestAffordableBet",
                [](const Self& self, double coinMult) { return self->GetLowestAffordableBet(coinMult); },
                {"self", "coinMult"});
    type.Method("findBetByValue", [](const Self& self, int64_t total) { return self->FindBetByValue(total); },
                {"self", "total"});
    type.Method("findBetByIndex", [](const Self& self, int32_t index) { return self->FindBetByIndex(index); },
                {"self", "index"});
    type.Method(
        "GetLevel", [](const Self& self) { return self->GetLevel(); }, cSelf);
    type.Method(
        "GetLineBets", [](const Self& self) { return self->GetLineBetUnlocks(); }, cSelf);
    type.Method(
        "GetPlayerCoins", [](const Self& self) { return self->GetPlayerCoins(); }, cSelf);
}

void JackpotsFace::Describe(DescriptionOf<JackpotsFace>& type) {
    using Self = Ref<NTierProgressiveController>;
    const std::vector<std::string> cSelf{"self"};
    type.Method(
        "IsProgressiveActive", [](const Self& self) { return self->IsProgressiveActive(); }, cSelf);
    type.Method("BuildProgressivePools",
                [](const Self& self, const Value&) { return New<PendingRoutine>(self->BuildProgressivePools()); },
                {"self", "gameName"})
        .Defaults({nullptr});
    type.Method(
        "GetProgressivePools",
        [](const Self& self) {
            std::vector<LuaPool> pools;
            for (const auto& pool : self->GetProgressivePools()) pools.push_back({pool});
            return pools;
        },
        cSelf);
    type.Method(
        "GetProgressivesDisplay", [](const Self& self) { return self->GetProgressivesDisplay(); }, cSelf);
    type.Method(
        "GetEligibleProgressiveIds", [](const Self& self) { return self->GetEligibleProgressiveIds(); }, cSelf);
    type.Method(
        "GetJackpotWonOnSpin", [](const Self& self) { return self->GetJackpotWonOnSpin(); }, cSelf);
    type.Method("GetChargeTierDisplayFromBetTier",
                [](const Self& self, int32_t tier) { return self->GetChargeTierDisplayFromBetTier(tier); },
                {"self", "betTier"});
}

void LuaPool::Describe(DescriptionOf<LuaPool>& type) {
    type.Property("ProgressivePoolId", [](const LuaPool& self) { return self.pool->ProgressivePoolId(); });
    type.Property("RecentWinners", [](const LuaPool& self) { return self.pool->RecentWinners(); });
    type.Property("QualifyingBetTiers", [](const LuaPool& self) { return self.pool->QualifyingBetTiers(); });
    type.Property("IsTqnProgressive", [](const LuaPool& self) { return self.pool->IsTqnProgressive(); });
    type.Property("OffsetMinTimeToUpdate", [](const LuaPool& self) { return self.pool->OffsetMinTimeToUpdate(); });
    type.Method("GetCurrentCreditsAmount", [](const LuaPool& self) { return self.pool->GetCurrentCreditsAmount(); },
                {"self"});
    type.Method("GetCurrentCreditsAmount",
                [](const LuaPool& self, int32_t tier) { return self.pool->GetCurrentCreditsAmount(tier); },
                {"self", "betTier"});
}

// Time.

void LuaTime::Describe(DescriptionOf<LuaTime>& type) {
    type.Property("TimeScale", &LuaTime::GetScale, &LuaTime::SetScale);
    type.Property("ParentScript", [](const Ref<LuaTime>& self) {
        return self->_game.Service<LuaGameScriptsManager>().CallingScript();
    });
    type.Property("DeltaTime", [](const Ref<LuaTime>& self) { return self->_game.GetWorld().FrameSeconds(); });
    type.Property("UnscaledDeltaTime",
                  [](const Ref<LuaTime>& self) { return self->_game.GetWorld().RealFrameSeconds(); });
}

LuaTime::LuaTime(SlotGame& game) : _game(game), _events(game.Events) {
    _events.RegisterEvent(CoreEvents::ON_DESTROY, HandlerOf(this, &LuaTime::Handle_ON_DESTROY));
}

void LuaTime::SetScale(float scale) {
    static constexpr float cFastest = 100;
    if (!(scale >= 0 && scale <= cFastest))
        throw ArgumentOutOfRangeException("scale", "The time scale must be between 0 and 100.");
    if (!_scaleBefore) _scaleBefore = GetScale();
    _game.GetWorld().GameTime.TimeScale = scale;
}

void LuaTime::Handle_ON_DESTROY() {
    if (const auto before = std::exchange(_scaleBefore, std::nullopt)) _game.GetWorld().GameTime.TimeScale = *before;
}

// Settings that outlive the machine.

static constexpr const char* cKeyPrefix = "lua/"; // separates these settings from the program's own
static std::string KeyOf(const std::string& key) { return cKeyPrefix + key; }

// Returns the key under which a setting is stored. Throws if scripts have stored too much, because the program reads
// all settings during startup.
std::string LuaPreferences::KeyToWrite(const std::string& key, size_t length) const {
    static constexpr size_t cMax = 1'000'000; // bytes, for all machines together
    if (_game.Stored->CountBytes(cKeyPrefix) + key.size() + length > cMax)
        throw InvalidOperationException("Scripts have stored too much.");
    return KeyOf(key);
}

void LuaPreferences::Describe(DescriptionOf<LuaPreferences>& type) {
    using Self = Ref<LuaPreferences>;
    const std::vector<std::string> cKey{"self", "key"}, cGet{"self", "key", "default"}, cSet{"self", "key", "value"};
    type.Method(
        "HasKey", [](const Self& self, const std::string& key) { return self->_game.Stored->Has(KeyOf(key)); }, cKey);
    type.Method(
        "DeleteKey", [](const Self& self, const std::string& key) { self->_game.Stored->Delete(KeyOf(key)); }, cKey);
    type.Method("DeleteAll", [](const Self& self) { self->_game.Stored->DeleteAll(cKeyPrefix); }, {"self"});
    type.Method("Save", [](const Self& self) { self->_game.Stored->Save(); }, {"self"});
    type.Method(
            "GetString",
            [](const Self& self, const std::string& key, const std::string& byDefault) {
                return self->_game.Stored->GetText(KeyOf(key), byDefault);
            },
            cGet)
        .Defaults({""});
    type.Method(
        "SetString",
        [](const Self& self, const std::string& key, const std::string& value) {
            self->_game.Stored->SetText(self->KeyToWrite(key, value.size()), value);
        },
        cSet);
    type.Method(
            "GetInt",
            [](const Self& self, const std::string& key, int32_t byDefault) {
                return self->_game.Stored->GetInt(KeyOf(key), byDefault);
            },
            cGet)
        .Defaults({0});
    type.Method(
        "SetInt",
        [](const Self& self, const std::string& key, int32_t value) {
            self->_game.Stored->SetInt(self->KeyToWrite(key), value);
        },
        cSet);
    type.Method(
            "GetFloat",
            [](const Self& self, const std::string& key, float byDefault) {
                return self->_game.Stored->GetFloat(KeyOf(key), byDefault);
            },
            cGet)
        .Defaults({0.0f});
    type.Method(
        "SetFloat",
        [](const Self& self, const std::string& key, float value) {
            self->_game.Stored->SetFloat(self->KeyToWrite(key), value);
        },
        cSet);
    type.Method(
            "GetLong",
            [](const Self& self, const std::string& key, int64_t byDefault) {
                return GetLong(*self->_game.Stored, KeyOf(key), byDefault);
            },
            cGet)
        .Defaults({int64_t{0}});
    type.Method(
        "SetLong",
        [](const Self& self, const std::string& key, int64_t value) {
            SetLong(*self->_game.Stored, self->KeyToWrite(key), value);
        },
        cSet);
    type.Method(
            "GetBool",
            [](const Self& self, const std::string& key, bool byDefault) {
                return GetBool(*self->_game.Stored, KeyOf(key), byDefault);
            },
            cGet)
        .Defaults({false});
    type.Method(
        "SetBool",
        [](const Self& self, const std::string& key, bool value) {
            SetBool(*self->_game.Stored, self->KeyToWrite(key), value);
        },
        cSet);
}

} // namespace ZodaDerira2
