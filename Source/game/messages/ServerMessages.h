#pragma once
// Messages that the server stores for the player until the game has processed them. Mail and winnings from bingo rounds
// are kept in separate boxes.
//
//     {New<MessagesFetchRequest>("zidor_game_results:42")}                     // requests a MessagesSharedView
//     for (const MessageSharedView& message : view->Messages) message.Data["base64_payload"] …
//     sim->Publish(Mail::RequestDeleteMessages{"zidor_game_results:42", ids});
#include "game/shared/FetchRequest.h"
#include "runtime/time/DateTime.h"

#include <optional>

namespace Brackwen::Sim {

class SharedValueViewResolver;

class MessagesFetchRequest final : public FetchRequest {
public:
    explicit MessagesFetchRequest(std::string boxID) : BoxID(std::move(boxID)) {}
    const ISharedKey& SharedKey() const override;
    std::optional<JsonValue> ToJson() const override { return JsonObject{{"box_id", BoxID}}; }

    const std::string BoxID;
};

class UnmarkedMessageBoxSizeFetchRequest final : public FetchRequest {
public:
    explicit UnmarkedMessageBoxSizeFetchRequest(std::string boxID) : BoxID(std::move(boxID)) {}
    const ISharedKey& SharedKey() const override;
    std::optional<JsonValue> ToJson() const override { return JsonObject{{"box_id", BoxID}}; }

    const std::string BoxID;
};

struct MessageSharedView {
    static constexpr std::string_view cTeak = "teak"; // "type" of messages from the Teak service

    static MessageSharedView FromJson(const JsonValue& json);
    static void Describe(DescriptionOf<MessageSharedView>& type);

    std::string ID, BoxID;
    bool HasBeenRead = false;
    DateTime SentTime;
    JsonObject Data; // for messages from Teak, the template and loot are added
    std::optional<DateTime> Expiration;
};

class MessagesSharedView final : public Object {
public:
    explicit MessagesSharedView(const JsonValue& json = {});
    static void Describe(DescriptionOf<MessagesSharedView>& type);
    std::vector<MessageSharedView> Messages;
};

class UnmarkedMessageBoxSizeSharedView final : public Object {
public:
    explicit UnmarkedMessageBoxSizeSharedView(const JsonValue& json = {});
    const int32_t UnreadCount;
};

void RegisterMessageViews(SharedValueViewResolver& views);

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Mail {

// Asks the server to delete these messages once the player's state is stored.
struct RequestDeleteMessages {
    std::string MessageBoxId;
    std::vector<std::string> MessageIds;
    static void Describe(DescriptionOf<RequestDeleteMessages>& type);
};

} // namespace Brackwen::Sim::Mail
