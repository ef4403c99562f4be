#include "features/pass/ZidorPassManager.h"

#include "core/config/Json.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/LootEvents.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/telemetry/StoreTelemetry.h"
#include "runtime/tasks/Delay.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

static constexpr const char* cLogChannel = ZidorPassMetaData::ZIDOR_PASS_LOG_CHANNEL;

float ZidorPassManager::Goal::Ratio() const {
    return Needed > 0 ? static_cast<float>(Points) / static_cast<float>(Needed) : 1;
}
float ZidorPassManager::Goal::Fill() const { return std::clamp(Ratio(), 0.0f, 1.0f); }
std::string ZidorPassManager::Goal::ToString() const {
    return Format(DeviceCulture(), "{0:N0}/{1:N0}", Points, Needed);
}

ZidorPassManager::ZidorPassManager(Ref<ISimulationProvider<MetaSimulation>> player, Ref<MetaSessionProvider> sessions,
                                   Ref<IClock> clock)
    : _player(std::move(player)), _sessions(std::move(sessions)), _clock(std::move(clock)) {
    Listen();
}

void ZidorPassManager::Listen() {
    const auto on = [this](auto handle) { _subscriber.SubscribeGlobal(Sim::SimEventDomains::Meta(), handle); };
    const auto publishChange = [] {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorPassProgressChanged());
    };
    on([this](const ZidorPassActivateEvent& event) {
        _claims = Claims{.EventId = event.EventId};
        PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorPassEventActivated{event.ProtoZidorPass});
    });
    on([this](const ZidorPassDeactivateEvent& event) {
        _claims.reset();
        PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorPassEventDeactivated{event.ProtoZidorPass});
    });
    const auto isCurrentSeason = [this](const std::string& eventId) { return _claims && _claims->EventId == eventId; };
    on([this, isCurrentSeason, publishChange](const ClaimZidorPassMileStoneRewardEvent& event) {
        if (isCurrentSeason(event.EventId)) (event.IsGolden ? _claims->Golden : _claims->Free).insert(event.TierIndex);
        publishChange();
    });
    on([this, isCurrentSeason, publishChange](const ClaimBonusBankRewardEvent& event) {
        if (isCurrentSeason(event.EventId)) _claims->BonusTiers.insert(event.TierBonusBankIndex);
        publishChange();
    });
    on([this, publishChange](const ResourceGrantedEvent& granted) {
        const auto pass = Pass();
        if (pass && (granted.Proto == pass->PassPointResource || granted.Proto == pass->GoldenPassResource))
            publishChange();
    });
}

// Only reads which rewards were claimed. The player's points determine which rewards can be claimed.
ZidorPassManager::Claims ZidorPassManager::ParseClaims(const JsonValue& answer) {
    const auto isClaimed = [](const JsonValue& reward) {
        return Json::GetValue<int32_t>(reward, "Status", 0) == static_cast<int32_t>(PassRewardStatus::Claimed);
    };
    Claims claims{.EventId = Json::GetValue<std::string>(answer, "CurrentBattlePassEventId", "")};
    if (const auto* milestones = answer["MilestoneRewards"].TryAs<JsonObject>())
        for (const auto& [name, rewards] : *milestones) {
            const auto index = Parse<int32_t>(name);
            if (isClaimed(rewards["Free"])) claims.Free.insert(index);
            if (isClaimed(rewards["Gold"])) claims.Golden.insert(index);
        }
    if (const auto* tiers = answer["BonusBankRewards"].TryAs<JsonArray>())
        for (const JsonValue& tier : *tiers)
            if (isClaimed(tier)) claims.BonusTiers.insert(Json::GetValue<int32_t>(tier, "Tier", 0));
    return claims;
}

Task<std::optional<ZidorPassManager::Claims>> ZidorPassManager::FetchClaims(std::string eventId) const {
    const DateTime now = _clock->UtcNow();
    const auto minutesBehind = static_cast<int32_t>((now - now.ToLocalTime()).TotalMinutes());
    const auto answer = co_await _sessions->Session()->GetUserZidorPassData(eventId, std::to_string(minutesBehind));
    if (!answer) {
        QzLogger::LogError(cLogChannel, "ZIDOR_PASS: Failed to get bingo pass user progress ");
        co_return std::nullopt;
    }
    try {
        const JsonValue json = answer->empty() ? JsonValue() : JsonValue::Parse(*answer);
        const JsonArray* list = json.TryAs<JsonArray>(); // some services write an empty object as an empty list
        if (!json.IsNull() && !json.Is<JsonObject>() && !(list && list->IsEmpty()))
            throw FormatException("It isn't an object");
        Claims claims = json.Is<JsonObject>() ? ParseClaims(json) : Claims();
        claims.EventId = eventId;
        co_return claims;
    } catch (const FormatException& failure) { // for example, if a gateway responds with an error page
        QzLogger::LogError(cLogChannel, "ZIDOR_PASS: The answer can't be read: {0}", failure.Message());
        co_return std::nullopt;
    }
}

Task<> ZidorPassManager::FetchZidorUserProgressData() {
    if (!Season().Activated()) co_return;
    const std::string eventId = EventId();
    // Retries run in the background, so that they don't delay the login.
    if (!co_await UpdateClaims(eventId)) DeferredClient::ForgetTask(AskUntilAnswered(WeakTo(this), _clock, eventId));
}

Task<bool> ZidorPassManager::UpdateClaims(std::string eventId) {
    auto claims = co_await FetchClaims(eventId);
    if (!claims) co_return false;
    if (claims->EventId != EventId()) co_return true; // the next season has begun in the meantime
    _claims = std::move(claims);
    StoreTelemetry::ReportPass(*_player->Sim(), TelemetryType::TrackPassStatus);
    co_return true;
}

// Repeats the request every minute until the server answers. The lobby shows the pass when it next updates its badges.
Task<> ZidorPassManager::AskUntilAnswered(WeakRef<ZidorPassManager> pass, Ref<IClock> clock, std::string eventId) {
    for (bool isKnown = false; !isKnown;) {
        co_await Delay(*clock, TimeSpan::FromMinutes(1));
        const Ref<ZidorPassManager> self = pass.Lock();
        if (!self || !self->_player->Sim() || self->EventId() != eventId || self->_claims) co_return;
        isKnown = co_await self->UpdateClaims(eventId);
    }
}

Task<std::vector<Ref<ISimCommand>>> ZidorPassManager::FindUnclaimedRewards() const {
    std::vector<Ref<ISimCommand>> commands;
    const auto season = Season().LastSeason();
    if (!season) co_return commands;
    const Ref<ProtoZidorPass> pass = season->Pass.Proto();
    const ProtoZidorPass::Level reached = pass->LevelAt(season->PassPoints);
    if (reached.MileStones == 0) co_return commands;
    const auto claimed = co_await FetchClaims(season->EventId);
    if (!claimed) co_return commands;
    const auto addMileStone = [&](int32_t index, bool isGolden) {
        const auto& mileStone = *pass->MileStones[static_cast<size_t>(index)];
        if (!(isGolden ? mileStone.GoldReward : mileStone.NormalReward) ||
            (isGolden ? claimed->Golden : claimed->Free).contains(index))
            return;
        const auto claim = New<ClaimZidorPassMileStoneRewardCmd>();
        claim->EventID = season->EventId;
        claim->TierIndex = index;
        claim->IsGolden = isGolden;
        commands.push_back(claim);
    };
    for (int32_t index = 0; index < reached.MileStones; ++index) {
        addMileStone(index, false);
        if (season->IsPremium) addMileStone(index, true);
    }
    for (int32_t tier = 0; season->IsPremium && tier < reached.BonusTiers; ++tier) {
        if (claimed->BonusTiers.contains(tier)) continue;
        const auto claim = New<ClaimBonusBankRewardCmd>();
        claim->EventID = season->EventId;
        claim->TierBonusBankIndex = tier;
        commands.push_back(claim);
    }
    co_return commands;
}

Ref<ProtoZidorPass> ZidorPassManager::Pass() const {
    return _claims && _player->Sim() && _claims->EventId == EventId() ? Season().ActivePass() : nullptr;
}
Ref<ScheduledEvent> ZidorPassManager::Event() const {
    const Ref<ScheduledEvent>* event = Pass() ? _player->Sim()->EventScheduler()->Events().Find(EventId()) : nullptr;
    return event ? *event : nullptr;
}
int32_t ZidorPassManager::UnlockedLevel() const {
    return _player->Sim()->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->ZidorPassLevelUnlock;
}

// Milestones.

PassRewardStatus ZidorPassManager::StatusOf(int32_t mileStone, bool isGolden) const {
    const auto pass = Pass();
    if (!pass || mileStone < 0 || mileStone >= std::ssize(pass->MileStones)) return PassRewardStatus::UnClaimable;
    if ((isGolden ? _claims->Golden : _claims->Free).contains(mileStone)) return PassRewardStatus::Claimed;
    const auto& proto = *pass->MileStones[static_cast<size_t>(mileStone)];
    const bool hasReward = (isGolden ? proto.GoldReward : proto.NormalReward).HasValue();
    return hasReward && Season().PassPoints() >= proto.PassPoint ? PassRewardStatus::Claimable
                                                                 : PassRewardStatus::UnClaimable;
}

ZidorPassManager::Goal ZidorPassManager::CurrentMileStone() const {
    const auto pass = Pass();
    if (!pass || pass->MileStones.empty()) return {};
    const auto last = static_cast<int32_t>(pass->MileStones.size()) - 1;
    const int32_t index = std::min(pass->LevelAt(Season().PassPoints()).MileStones, last);
    const int32_t needed = pass->PointsTo(index);
    const int32_t before = pass->MileStones[static_cast<size_t>(index)]->PassPoint - needed;
    return {index, std::max(Season().PassPoints() - before, 0), needed};
}

bool ZidorPassManager::IsReachBonusBank() const {
    const auto pass = Pass();
    return pass && !pass->MileStones.empty() && Season().PassPoints() >= pass->MileStones.back()->PassPoint;
}

// The bonus bank.

ZidorPassManager::Goal ZidorPassManager::CurrentBonusTier() const {
    const auto pass = Pass();
    if (!pass || pass->MileStones.empty()) return {};
    const int32_t tier = _claims->BonusTiers.empty() ? 0 : *_claims->BonusTiers.rbegin() + 1;
    int32_t points = std::max(Season().PassPoints() - pass->MileStones.back()->PassPoint, 0);
    for (int32_t before = 0; before < tier; ++before) points -= pass->BonusBank->BalanceForTier(before);
    return {tier, std::max(points, 0), pass->BonusBank->BalanceForTier(tier)};
}

bool ZidorPassManager::HasFullBonusTier() const {
    const Goal tier = CurrentBonusTier();
    return tier.Needed > 0 && tier.Points >= tier.Needed;
}

bool ZidorPassManager::CheckIfHaveClaimableReward() const {
    const auto pass = Pass();
    if (!pass) return false;
    for (int32_t i = 0; i < std::ssize(pass->MileStones); ++i)
        if (StatusOf(i, false) == PassRewardStatus::Claimable ||
            (IsPurchasedGoldenPass() && StatusOf(i, true) == PassRewardStatus::Claimable))
            return true;
    return HasFullBonusTier();
}

} // namespace Brackwen::Client
