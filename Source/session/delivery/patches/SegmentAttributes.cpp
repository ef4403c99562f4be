#include "session/delivery/patches/SegmentAttributes.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

namespace {

// Updates an attribute's count after an action. Returns the value to report, or an empty value to report nothing.
using Effect = Value (*)(int32_t& count, const Value& param);

struct AttributeKind {
    std::string_view name;
    UserAttributeType type;
    Dictionary<std::string, Effect> effects; // by action name
};

Value CountCards(int32_t& count, const Value& param) {
    count = param.Is<StartZidorGameParam>() ? param.As<StartZidorGameParam>().NumCards : 0;
    return {};
}
Value CountStake(int32_t& count, const Value& param) {
    CountCards(count, param);
    if (count > 0) count *= param.As<StartZidorGameParam>().BetLevel->BetAmount;
    return {};
}
Value Increment(int32_t& count, const Value&) {
    ++count;
    return {};
}
Value ResetCount(int32_t& count, const Value&) {
    count = 0;
    return {};
}
Value Report(int32_t& count, const Value&) { return std::exchange(count, 0); }
Value ReportIfAny(int32_t& count, const Value& param) { return count > 0 ? Report(count, param) : Value(); }
template<class T> Value ReportParam(int32_t&, const Value& param) { return param.As<T>(); }

const std::vector<AttributeKind>& Kinds() {
    using enum UserAttributeType;
    static const std::vector<AttributeKind> sKinds{
        {"SegCards", DailyCards, {{"start_zidor_game", &CountCards}, {"started_zidor_game", &ReportIfAny}}},
        {"SegChipSpend", ChipSpend, {{"start_zidor_game", &CountStake}, {"started_zidor_game", &ReportIfAny}}},
        {"SegDaubs",
         DailyDaubs,
         {{"start_zidor_game", &ResetCount}, {"daub_place_complete", &Increment}, {"leaving_zidor_room", &Report}}},
        {"SegIAPPurchase", IapPurchase, {{"iap_complete", &ReportParam<float>}}}, // price in dollars
        {"SegLevelChange", PlayerLevel, {{"player_level_up", &ReportParam<int32_t>}}},
    };
    return sKinds;
}

class SegmentAttribute final : public Object {
public:
    SegmentAttribute(const AttributeKind& kind, const Ref<UIActionRegistry>& actions,
                     Ref<DeferredClient::CommandDispatcher> commands)
        : _kind(kind), _commands(std::move(commands)) {
        for (const auto& [action, effect] : kind.effects)
            _actions.On(actions, action, this, [effect = effect](SegmentAttribute& self, const Value& param) {
                if (Value report = effect(self._count, param); !report.IsEmpty())
                    SendUserAttribute(self._commands, self._kind.type, std::move(report));
            });
    }

private:
    const AttributeKind& _kind;
    const Ref<DeferredClient::CommandDispatcher> _commands;
    ActionSubscriber _actions;
    int32_t _count = 0;
};

Task<> Send(Ref<DeferredClient::CommandDispatcher> commands, Ref<SendUserAttributeCmd> command) {
    try {
        co_await commands->CheckAndDispatchAsync(command);
        QzLogger::LogNormal(SegmentAttributeReporter::LogChannel, "Sent UA with type: {0}, value: {1}", command->Type,
                            command->Value);
    } catch (const Exception& e) {
        QzLogger::LogError(SegmentAttributeReporter::LogChannel,
                           "Send user attributes command failed {0}-{1}; Exception: {2}", command->Type, command->Value,
                           e.Message());
    }
}

} // namespace

void SendUserAttribute(const Ref<DeferredClient::CommandDispatcher>& commands, UserAttributeType type, Value value) {
    const auto command = New<SendUserAttributeCmd>();
    command->Type = type;
    command->Value = std::move(value);
    DeferredClient::ForgetTask(Send(commands, command));
}

void SegmentAttributeReporter::Initialize(IProtoResolver& content) {
    QzLogger::LogNormal(LogChannel, "CirraUserAttributeManager initializes");
    _reporters.clear();
    const auto wanted = content.GetOrDefaultByID<ProtoSegmentAttribute>(HardCodedProtoIDs::SegmentAttribute::ID);
    if (!wanted) return;
    for (const std::string& name : wanted->attributes) {
        const auto kind = std::ranges::find(Kinds(), name, &AttributeKind::name);
        if (kind != Kinds().end())
            _reporters.emplace_back(New<SegmentAttribute>(*kind, _actions, _commands));
        else if (name == "SegRollingOffer")
            _reporters.emplace_back(New<SegRollingOffer>(_actions, _commands, _rollingOffers));
        else
            continue;
        QzLogger::LogNormal(LogChannel, "{0} init.", name);
    }
}

} // namespace Brackwen::Client
